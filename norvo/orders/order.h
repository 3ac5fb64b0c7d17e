// An order as a value. Those of customers and those to suppliers are twins: code for both takes one of the
// two descriptions below.
//
//     OrderOf<Selling> order;
//     order.head = new_order<Selling>(today());
//     OrderTrade<Selling> trade(order);              // all of norvo/trade works on it
#pragma once

#include "norvo/accounting/credit.h"
#include "norvo/trade/trade_totals.h"
#include "records/SYST.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"

namespace norvo {

extern const TradeFields customer_order_fields;
extern const TradeFields purchase_order_fields;

struct Selling : rules::CustomerOrders {
    static constexpr const TradeFields& fields = customer_order_fields;
    static constexpr auto document = rules::DocumentKind::customer_order;
    static constexpr Code confirming = id("COOR");  // the right to
    static constexpr auto confirms_at_once = SYST::confirms_customer_orders;
    static constexpr auto joins_printed_rows = SYST::joins_customer_order_rows;
    static constexpr auto last_internal_number = SYST::last_customer_order;

    static constexpr auto internal_number = DBOR::internal_number;
    static constexpr auto marks = DBOR::flags;
    static constexpr auto partial_evasion = DBOR::partial_evasion;
    static constexpr auto delivery_date = DBOR::delivery_date;
    static constexpr auto row_delivery_date = DBRO::delivery_date;

    static constexpr auto by_date = DBOR::by_date;
    static constexpr auto by_party = DBOR::by_party;
    static constexpr auto party_of_row = DBRO::party;
    static constexpr auto rows_by_party_and_date = DBRO::by_party_and_date;
};

struct Buying : rules::PurchaseOrders {
    static constexpr const TradeFields& fields = purchase_order_fields;
    static constexpr auto document = rules::DocumentKind::purchase_order;
    static constexpr Code confirming = id("COAQ");
    static constexpr auto confirms_at_once = SYST::confirms_supplier_orders;
    static constexpr auto joins_printed_rows = SYST::joins_supplier_order_rows;
    static constexpr auto last_internal_number = SYST::last_supplier_order;

    static constexpr auto internal_number = DBAQ::internal_number;
    static constexpr auto marks = DBAQ::flags;
    static constexpr auto partial_evasion = DBAQ::partial_evasion;
    static constexpr auto delivery_date = DBAQ::delivery_date;
    static constexpr auto row_delivery_date = DBRA::delivery_date;

    static constexpr auto by_date = DBAQ::by_date;
    static constexpr auto by_party = DBAQ::by_party;
    static constexpr auto party_of_row = DBRA::party;
    static constexpr auto rows_by_party_and_date = DBRA::by_party_and_date;
};

template <class Side> using OrderOf = WholeCard<typename Side::Head, typename Side::Row>;

template <class Side> class OrderTrade : private StoredRows<typename Side::Row>, public Trade {
public:
    explicit OrderTrade(OrderOf<Side>& order)
        : StoredRows<typename Side::Row>(order.rows)
        , Trade(Side::fields, order.head.bytes(), *this)
    {
    }
};

template <class Side> std::string proposed_type();  // the company's first for such orders
// The head of a draft of that type, with what it proposes.
template <class Side> Record<typename Side::Head> new_order(DayNumber date);

// Of the rows that have a VAT code: pieces, and what they are worth at their net prices.
struct OrderProgress {
    rules::Dec evaded;
    rules::LireEuro evaded_value;
    rules::Dec open;
    rules::LireEuro open_value;
};
template <class Side> OrderProgress progress_of(const Trade& order, const rules::Totals& totals);
// Of a row. A job that is charged by amounts has left what was agreed, less those.
rules::LireEuro value_left(RecordView<DBRO::Stored> row);
rules::LireEuro value_left(RecordView<DBRA::Stored> row);

// Invoiced beforehand, with their VAT: one of the two, and both
rules::LireEuro advance_of(RecordView<DBOR::Stored> order, std::size_t index);
rules::LireEuro advances_of(RecordView<DBOR::Stored> order);
bool has_second_advance(RecordView<DBOR::Stored> order);
// The purchase order behind a customer's order, by its internal number; 0 none. It stands where a second
// advance invoice has its number.
std::int32_t purchase_behind(RecordView<DBOR::Stored> order);
// The words of a party's card that has no delivery terms yet.
void take_older_carriage(TradeHead order, RecordView<DBCF::Stored> party);
// An order is within the customer's credit when a new document of its total would be.
void update_orsf(RecordRef<DBOR::Stored> order, RemainingCredit& credit);
// The number by which the company asks for this order in a document or a movement.
std::int32_t recall_number(RecordView<DBOR::Stored> order);
std::int32_t recall_number(RecordView<DBAQ::Stored> order);
// Which its goods leave or reach: the causal's, where the order names none.
std::string deposit_of(RecordView<DBOR::Stored> order);
std::string deposit_of(RecordView<DBAQ::Stored> order);

// Whether the user may make what an order is evaded into, on its card or by the batch.
bool may_deliver();

}
