// A customer's order becomes a document: its head, and those of its rows that are still to deliver.
#pragma once

#include "database/records.h"
#include "norvo/sales/document.h"
#include "norvo/trade/texts_of_goods.h"
#include "records/DBOR.h"
#include "records/DBRO.h"

#include <array>
#include <ranges>
#include <utility>

namespace norvo {

using OrderHead = RecordView<DBOR::Stored>;

std::string reference_of(OrderHead order);  // "12/NC"

// The order's row whose goods a document's row has.
template <class Row> Found<DBRO::Stored> ordered_row(const Row& row)
{
    return find_record(DBRO::by_head(row[DBRI::order], row[DBRI::order_row]));
}

// Else the company calls a customer's order by its own number.
bool calls_orders_by_internal_number();
// By the number that the company calls its orders by. Refuses one that isn't confirmed, or is fully evaded.
// Numbers begin again every year: the party's own comes first, and of those the one that is open.
Result find_open_order(std::int32_t number, std::string_view party, Record<DBOR::Stored>& order);

// The VAT code that the order's row would have today, where it keeps its own: an advance was invoiced with
// that, only comes off goods that have it, and the document can still deduct some of it. Else empty.
std::string vat_code_without_effect(RecordView<DBRO::Stored> row, std::int32_t document = 0);

// What the order has in its currency, in the document's.
rules::LireEuro amount_in_document(const rules::LireEuro& amount, OrderHead order, TradeHead document,
    rules::Figure figure = rules::Figure::amount);

// Bits of a document's `typed_terms`: what its orders have proposed and nobody has typed over. Until the
// customer is asked for the money, it follows them.
namespace by_orders {
inline constexpr std::uint32_t payments = 0x2000;  // down payment and cash on delivery
inline constexpr std::uint32_t advances = 0x4000;
inline constexpr std::uint32_t reason = 0x8000;
inline constexpr std::uint32_t all = payments | advances | reason;
}

// The accounting reason that a person gave it; blank while it has its type's.
std::string typed_reason(OrderHead order);
// That of a public office's last document, if it splits the payment; else blank.
std::string split_reason_of_office(DocumentHead document);
// The document's, unless the orders of its goods have proposed it and say something else by now.
std::string reason_by_orders(const Document& document);
// All but its prepayments.
void dbor2fmdf(OrderHead order, RecordRef<DBDF::Stored> head);
// What the customer pays by, such as the tender, and the agreed rate of his currency: a head that has begun
// with him leaves them to its first order.
void take_references(OrderHead order, RecordRef<DBDF::Stored> head);
// Payment, discount, carrier, destination and the like, unless somebody has typed others: an order's, or
// those that a head of the same customer had.
void take_agreed_terms(OrderHead order, RecordRef<DBDF::Stored> head);
void take_agreed_terms(DocumentHead agreed, RecordRef<DBDF::Stored> head);
// The same for its currency, at its rate; true if the head has another one by this. What is there isn't
// converted.
bool take_agreed_currency(OrderHead order, RecordRef<DBDF::Stored> head);
// Where the goods leave, unless somebody has chosen another place than the causal's or the former order's.
void take_places(OrderHead order, OrderHead former, RecordRef<DBDF::Stored> head);
// The order's in place of a former one's, which was the wrong one. What was typed over them stays.
void follow_references(OrderHead former, OrderHead order, RecordRef<DBDF::Stored> head);
// Where both have the same currency. What the document has isn't converted by this.
void take_agreed_rate(OrderHead order, RecordRef<DBDF::Stored> head);
// Each as the order has it and as the document does.
inline constexpr std::array expenses_of_both {std::pair(DBOR::packing, DBDF::packing),
    std::pair(DBOR::transport, DBDF::transport), std::pair(DBOR::collection, DBDF::collection),
    std::pair(DBOR::other_expenses, DBDF::other_expenses)};
inline constexpr auto order_expenses = std::views::values(expenses_of_both);  // the document's fields
// Expenses that the order names, in the document's currency. A credit note has those that are typed: none.
struct OrderedExpense {
    TypedField<DBDF::Stored, rules::LireEuro> field;
    rules::LireEuro amount;
};
std::vector<OrderedExpense> ordered_expenses(OrderHead order, DocumentHead document);
// At which its goods leave: today's, or its own where the table has none. See money_of for what was paid.
rules::LireEuro rates_of(OrderHead order);
// It was typed in the order, whatever its rows give: the document's rows don't change it either.
bool has_agreed_transport(OrderHead order);
// A document without a discount of its own, which has other goods beside the order's, has that of the whole
// order in its rows.
rules::UnitTerms less_discount_of_order(
    const rules::UnitTerms& terms, RecordView<DBRO::Stored> row, OrderHead order, TradeHead document);
// A row's price and discount, in the document's currency
rules::UnitTerms terms_in_document(RecordView<DBRO::Stored> row, OrderHead order, TradeHead document);
// An agreed rate holds where the currency's table has none, and a document has one for all its orders.
bool has_other_rate(OrderHead order, DocumentHead head);
// As the batch tells its documents apart: a site may be typed, without a code.
bool goes_elsewhere(OrderHead order, DocumentHead head);
// The fields of the head in which the order differs; `stands_alone` when it wants a document of its own.
struct Differences {
    std::vector<Field> fields;
    bool stands_alone = false;
};
Differences check_congruenza(OrderHead order, DocumentHead head);

// Printed everywhere. Its net and fiscal values follow when the document is totalled.
Record<DBRI::Stored> move_dbro_to_dbri(
    RecordView<DBRO::Stored> row, const rules::RowQuantity& quantity, Trade& document);
std::string ordered_vat_code(TradeRow row);  // that it would bring today; empty where no order has brought it
// The same in the document's currency and on its side, printed where the order's row is.
Record<DBRI::Stored> row_in_document(
    RecordView<DBRO::Stored> row, const rules::RowQuantity& quantity, OrderHead order, Trade& document);
inline constexpr std::string_view order_title = "Ordine";
// The lines that name an order before its rows, beginning with the title; none where the company wants none.
std::vector<std::string> build_rowagg_ord(OrderHead order);
std::string line_about_their_order(const std::string& reference);  // which the customer has given it

GoodsLine line_of(RecordView<DBRO::Stored> order_row);
bool is_for_document(RecordView<DBRO::Stored> order_row);  // else it is a text for the storekeeper, say

// One row of the order, with the texts about it.
struct RowToDeliver {
    int row = 0;
    std::optional<rules::RowQuantity> at_most;
    rules::RowQuantity taken;  // the answer
};

// Adds rows behind the document's last, after the order's references where the company wants them: the wanted
// ones, or all where none is named. What the document holds beyond `stored`, its rows as the archive has
// them, is no longer open. A credit note takes what comes back, and leaves what is still to be delivered.
// Refuses when there is nothing for the document.
Result dbro2fmdf(Trade& document, OrderHead order, std::span<const Record<DBRI::Stored>> stored = {},
    std::span<RowToDeliver> wanted = {});

// The sign that its goods were ordered with: below 0 they are to come back, or are a rebate, which a credit
// note has above (rules/returned_goods.h). 0 where no order has them, or no longer.
int ordered_sign(RecordView<DBRI::Stored> row);

// ---- Shipments of somebody else's warehouse

// So much of a row of an order has left in one parcel, whatever our own stock says.
struct ShippedRow {
    int row = 0;
    rules::Dec pieces;
    std::string parcel = {};  // its code goes into the row's reference
    std::vector<std::string> serials = {};
    // The answers: at most what was open, and where the document has it
    rules::Dec taken = {};
    std::size_t place = 0;
};

// A line that names an order: "P.O. A-4711 09/03/26 12", as far as 40 letters have room.
std::string fill_desc_rode(OrderHead order);
// The pieces of an order's row that neither stored documents nor this one have taken.
rules::Dec open_beside(
    Trade& document, std::span<const Record<DBRI::Stored>> stored, RecordView<DBRO::Stored> row);
// Adds the rows under that line, each with the texts that it takes along (norvo/trade/texts_of_goods.h) and
// the levy that follows it in the order, and what was ordered below 0.
Result add_one_dbro2df(Trade& document, OrderHead order, std::span<const Record<DBRI::Stored>> stored,
    std::span<ShippedRow> shipped);

}
