// An order to a supplier, made without a card: his terms, the company's address, and rows at the prices that
// stand in the articles and in his price list.
//
//     PurchaseDraft draft("F00004", "OF", today());
//     draft.ro_to_acq("TAZ", 60);
//     return draft.genera_dbaq_from_rowlist();
#pragma once

#include "database/network/traffic.h"
#include "norvo/orders/jobs/order_draft.h"

namespace norvo {

// Refuses a type that isn't one of orders to suppliers.
Result check_purchase_type(std::string_view type);

class PurchaseDraft {
public:
    // A deposit is one of the session's warehouse. Without it the goods go where the type's causal says.
    PurchaseDraft(
        std::string_view supplier, std::string_view type, DayNumber date, std::string_view deposit = {});

    // For what a flow wants otherwise: destination, delivery, agreement, payment, texts.
    RecordRef<DBAQ::Stored> head() { return RecordRef<DBAQ::Stored>(order.head.bytes()); }

    // Never less than the article's least purchase, and due after its days of reordering. False for an
    // article that isn't on file. One whose price nobody can convert is refused when the order is written.
    bool ro_to_acq(std::string_view article, const rules::Dec& quantity);
    // The same, in just this quantity, for this day and at this price, which is in the order's currency.
    bool ro_to_acq(std::string_view article, const rules::Dec& quantity, const rules::LireEuro& price,
        DayNumber delivery, const SettleRow& settle = {});
    void add_text_row(std::string_view text, std::uint32_t printed_on);
    // Totals and writes it. Answers its internal number.
    Result genera_dbaq_from_rowlist(OrderNumber number = OrderNumber::at_confirmation);
    // The one that it is refused for, if it is.
    const std::string& currency_without_rate() const { return awaited; }

private:
    const database::AnswerWatch answers;  // it isn't written if something couldn't be read, or had no room
    OrderOf<Buying> order;
    StoredRows<DBRA::Stored> rows {order.rows};
    Trade trade;
    std::string awaited;  // a currency without a rate, in which the supplier's list has a price
};

}
