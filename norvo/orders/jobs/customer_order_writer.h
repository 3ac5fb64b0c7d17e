// A customer's order, made without a card: his terms, and rows at prices that are given.
//
//     CustomerOrderDraft draft("C00001", "OC", today());
//     draft.head().set(DBOR::their_reference, "4711");
//     draft.take_destination("C00007");
//     draft.ro_to_ord("TAZ", 60, price);
//     return draft.genera_dbor_from_rowlist();
#pragma once

#include "database/network/traffic.h"
#include "norvo/orders/jobs/order_draft.h"

namespace norvo {

class CustomerOrderDraft {
public:
    CustomerOrderDraft(std::string_view customer, std::string_view type, DayNumber date);

    // The discount of the whole order counts in the rows' net prices: set it before them.
    RecordRef<DBOR::Stored> head() { return RecordRef<DBOR::Stored>(order.head.bytes()); }
    std::span<const Record<DBRO::Stored>> rows() const { return order.rows; }
    void use_own_currency();                   // instead of the customer's, for prices that are in euro
    void use_payment(std::string_view terms);  // instead of the customer's, with their discount and charge
    bool take_destination(std::string_view customer);  // with its address; false for one that isn't on file

    // False for an article that isn't on file. The price is in the order's currency.
    bool ro_to_ord(std::string_view article, const rules::Dec& quantity, const rules::LireEuro& price,
        DayNumber delivery = 0, const SettleRow& settle = {});
    void describe(std::string_view text);  // in rows of 40 letters
    void add_text_row(std::string_view text, std::uint32_t printed_on);
    void refer_rows_to(std::string_view reference);  // those of articles that it has so far

    using Number = OrderNumber;
    // Totals and writes it; whole or not at all. Answers its internal number.
    Result genera_dbor_from_rowlist(Number number = Number::at_confirmation);

private:
    const database::AnswerWatch answers;  // it isn't written if something couldn't be read, or had no room
    OrderOf<Selling> order;
    StoredRows<DBRO::Stored> stored_rows {order.rows};
    Trade trade;
};

}
