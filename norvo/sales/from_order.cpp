/*
 * Fills a sales document from a customer's order, head and rows, and tells where the two differ.
 * Most questions about the head are answered by running dbor2fmdf on a scratch copy and comparing:
 * a field that still equals what an order, card or causal would give was not typed and may follow.
 * Rows go through Evasion, which counts what is open, gathers the new rows beside the document and
 * inserts them only in finish, so a refusal inserts none. Callers pass the document's rows as last
 * stored, because the order's open quantities already allow for those.
 */
#include "norvo/sales/from_order.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/orders.h"
#include "common/stock.h"
#include "database/network/traffic.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/last_prices.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/order_by_number.h"
#include "norvo/trade/row_windows.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/TBAI.h"
#include "records/TBTD.h"
#include "rules/article_prices.h"
#include "rules/bounds.h"
#include "rules/crate_deposits.h"
#include "rules/returned_goods.h"
#include "rules/stock.h"

#include <utility>

namespace norvo {

using rules::Dec;
using rules::LireEuro;
using OrderRow = RecordView<DBRO::Stored>;
using DocumentRow = RecordRef<DBRI::Stored>;

std::string reference_of(OrderHead order)
{
    return fill_numdoc_from_fields(order[DBOR::number], order[DBOR::suffix]);
}

bool calls_orders_by_internal_number()
{
    return company_status()[SYST::customer_order_recall] == SYST::by_internal_number;
}

// The company's setting decides which of the order's two numbers the typed one is, so the same
// digits may find different orders in two companies. By the ordinary number no suffix is given.
Result find_open_order(std::int32_t number, std::string_view party, Record<DBOR::Stored>& order)
{
    const auto key
        = calls_orders_by_internal_number() ? DBOR::by_internal_number(number) : DBOR::by_number(number);
    return find_open_order<rules::CustomerOrders>(key, party, order);
}

// ---- The head

namespace {

// A field that means the same in both records.
template <class From, class To> struct Twin {
    // Both fields must have the same Value, so a pair of different types does not compile. They
    // are kept as plain Fields, which lets one array hold pairs of many types.
    template <class Value>
    constexpr Twin(const TypedField<From, Value>& from, const TypedField<To, Value>& to)
        : from(from)
        , to(to)
    {
    }
    Field from;
    Field to;
};
using HeadTwin = Twin<DBOR::Stored, DBDF::Stored>;

// Texts are read and written as text; all other values go over byte by byte, which is right only
// because Twin lets no two value types meet. A blank in the source blanks the target too.
template <class Twins> void copy(const Twins& twins, stored::ConstPlace from, stored::Place to)
{
    for (const auto& twin : twins) {
        const bool is_text = twin.to.type == item_type::text;
        is_text ? stored::put_text(twin.to.in(to), stored::text(twin.from.in(from)))
                : stored::put_bytes(twin.to.in(to), twin.from.in(from));
    }
}

// Two orders that differ in these make a poor document together.
constexpr HeadTwin terms[] = {{DBOR::destination, DBDF::destination}, {DBOR::agent, DBDF::agent},
    {DBOR::their_reference, DBDF::their_reference}, {DBOR::payment, DBDF::payment}, {DBOR::bank, DBDF::bank},
    {DBOR::our_bank, DBDF::our_bank}, {DBOR::price_list, DBDF::price_list}, {DBOR::currency, DBDF::currency},
    {DBOR::discount, DBDF::discount}, {DBOR::charges_expenses, DBDF::charges_expenses},
    {DBOR::groups_notes, DBDF::groups_notes}, {DBOR::carried_by, DBDF::carried_by},
    {DBOR::carrier_text, DBDF::carrier_text}, {DBOR::second_carrier_text, DBDF::second_carrier_text},
    {DBOR::traceability, DBDF::traceability}, {DBOR::office_code, DBDF::office_code}};

// An order without a causal leaves those of the document's type.
constexpr HeadTwin of_causal[] = {{DBOR::causal, DBDF::causal},
    {DBOR::transport_reason, DBDF::transport_reason}, {DBOR::from_warehouse, DBDF::from_warehouse},
    {DBOR::from_deposit, DBDF::from_deposit}, {DBOR::to_warehouse, DBDF::to_warehouse},
    {DBOR::to_deposit, DBDF::to_deposit}, {DBOR::to_invoice, DBDF::to_invoice}};

// The part of `of_causal` that says where goods leave and arrive. copy_causal fills these singly,
// take_places takes them all four or none.
constexpr HeadTwin places[]
    = {{DBOR::from_warehouse, DBDF::from_warehouse}, {DBOR::from_deposit, DBDF::from_deposit},
        {DBOR::to_warehouse, DBDF::to_warehouse}, {DBOR::to_deposit, DBDF::to_deposit}};

// These are copied with the head, but check_congruenza does not compare them: orders that differ
// only here count as alike.
constexpr HeadTwin others[] = {{DBOR::party, DBDF::party}, {DBOR::name, DBDF::name},
    {DBOR::more_name, DBDF::more_name}, {DBOR::address, DBDF::address}, {DBOR::town, DBDF::town},
    {DBOR::postcode, DBDF::postcode}, {DBOR::province, DBDF::province}, {DBOR::vat_number, DBDF::vat_number},
    {DBOR::destination_name, DBDF::destination_name},
    {DBOR::destination_more_name, DBDF::destination_more_name},
    {DBOR::destination_address, DBDF::destination_address}, {DBOR::destination_town, DBDF::destination_town},
    {DBOR::destination_postcode, DBDF::destination_postcode},
    {DBOR::destination_province, DBDF::destination_province}, {DBOR::appearance, DBDF::appearance},
    {DBOR::parcels, DBDF::parcels}, {DBOR::weight, DBDF::weight}, {DBOR::volume, DBDF::volume},
    {DBOR::remarks, DBDF::remarks}, {DBOR::intra_eu, DBDF::intra_eu},
    {DBOR::public_document, DBDF::open_item}, {DBOR::agreement, DBDF::agreement},
    {DBOR::transport_mode, DBDF::transport_mode}, {DBOR::public_variation, DBDF::public_variation},
    {DBOR::contact, DBDF::contact}, {DBOR::more_reference, DBDF::more_reference},
    {DBOR::carrier, DBDF::carrier}, {DBOR::second_carrier, DBDF::second_carrier}};

// Quantities, flags and typed terms are absent because move_dbro_to_dbri works them out. The
// order's head and row numbers become the link by which Evasion::open_pieces later finds what the
// document holds of an order row.
constexpr Twin<DBRO::Stored, DBRI::Stored> of_rows[] = {{DBRO::article, DBRI::article},
    {DBRO::article_id, DBRI::article_id}, {DBRO::description, DBRI::description}, {DBRO::unit, DBRI::unit},
    {DBRO::price, DBRI::price}, {DBRO::discount, DBRI::discount}, {DBRO::vat_code, DBRI::vat_code},
    {DBRO::account, DBRI::account}, {DBRO::currency, DBRI::currency}, {DBRO::head, DBRI::order},
    {DBRO::row, DBRI::order_row}, {DBRO::order_number, DBRI::order_number}, {DBRO::agent, DBRI::agent},
    {DBRO::fixed_commission, DBRI::fixed_commission}, {DBRO::variable_commission, DBRI::variable_commission},
    {DBRO::category, DBRI::category}, {DBRO::reference, DBRI::reference}, {DBRO::typology, DBRI::typology},
    {DBRO::surcharge, DBRI::surcharge}, {DBRO::order_mark, DBRI::order_mark},
    {DBRO::order_quantity, DBRI::order_quantity}, {DBRO::purchase_price, DBRI::purchase_price},
    {DBRO::sale_price, DBRI::sale_price}, {DBRO::agreement, DBRI::agreement}, {DBRO::cost, DBRI::cost}};

}

// A pro forma moves no goods, whatever its order's do: its invoice would move them again. A credit note takes
// none in by a causal for goods that leave, nor does an invoice let them leave that are to be fetched.
static bool takes_causal(OrderHead order, DocumentHead head)
{
    const rules::DocumentKind kind = kind_of(head);
    return !order.blank(DBOR::causal) && kind != rules::DocumentKind::pro_forma && !leaves_goods_here(head)
        && (kind != rules::DocumentKind::credit_note
            || ckcaus(kind, find_record(TBCM::by_code(order[DBOR::causal]))).ok());
}

// The causal's places serve where the order names no deposit.
static void copy_causal(OrderHead order, RecordRef<DBDF::Stored> head)
{
    // This also writes the order's blanks over what the head had. If either deposit is named then,
    // the order's places stand as they are, even with a warehouse left blank.
    copy(of_causal, order, head);
    if (!head.blank(DBDF::from_deposit) || !head.blank(DBDF::to_deposit))
        return;
    // take_causal works on a copy, so that nothing but the places comes from it, and the loop
    // fills blanks only: a warehouse that the order names stays.
    Record<DBDF::Stored> by_causal(head.bytes());
    take_causal({document_fields.head, by_causal.bytes()});
    for (const HeadTwin& place : places)
        if (stored::is_blank(place.to, head.bytes()))
            place.to.copy(by_causal.bytes(), head.bytes());
}

// An order may say it in words of its own.
static void take_delivery(OrderHead order, RecordRef<DBDF::Stored> head)
{
    head.set(DBDF::delivery_terms, order[DBOR::delivery_terms]);
    take_delivery_terms({document_fields.head, head.bytes()});
    if (head.blank(DBDF::delivery_text))
        head.set(DBDF::delivery_text, order[DBOR::delivery_text]);
}

// Empty when the order has no reason or the very one that its type proposes. A reason that
// somebody typed but that equals the type's can't be told from a proposal and counts as one.
std::string typed_reason(OrderHead order)
{
    const std::string reason = order[DBOR::reason];
    return reason == find_record(TBTD::by_code(order[DBOR::type]))[TBTD::TDCC] ? "" : reason;
}

std::string split_reason_of_office(DocumentHead document)
{
    if (document.blank(DBDF::office_code))
        return {};
    // The last filled reason in the key's order decides, not the last one that splits the payment.
    // If a document with a split is followed by one without, the answer is empty.
    std::string last;
    for (const auto& earlier : scan(DBDF::by_party(document[DBDF::party])))
        if (!earlier.blank(DBDF::reason))
            last = earlier[DBDF::reason];
    return splits_payment(last) ? last : "";
}

// Renews the reason after the rows have changed, but only while the head bears the mark that
// dbor2fmdf sets. The first order with a typed reason wins. Otherwise the present one stays if the
// type, the office or one of the orders accounts for it. Say R1 came from an order whose rows are
// gone, and the type and the order that is left both propose R2: nothing accounts for R1 any more,
// and R2 is the answer.
std::string reason_by_orders(const Document& document)
{
    const std::string own = document.head[DBDF::reason];
    if (!(document.head[DBDF::typed_terms] & by_orders::reason))
        return own;
    const std::string of_type = suited_reason(kind_of(document.head),
        find_record(TBTD::by_code(document.head[DBDF::type]))[TBTD::TDCC],
        split_reason_of_office(document.head));
    std::string proposed = of_type;
    // An office may have been invoiced otherwise since.
    const bool splits_for_office = !document.head.blank(DBDF::office_code) && splits_payment(own);
    bool is_proposed = own == of_type || splits_for_office, has_order = false;
    std::int32_t before = 0;
    for (const auto& row : document.rows) {
        // Neighbouring rows of one order need it read only once. Lines without ordered goods don't
        // break such a run, as the exchange is not reached for them. An order whose rows are
        // parted by another's is read again, with the same outcome.
        if (!has_ordered_goods(row) || row[DBRI::order] == std::exchange(before, row[DBRI::order]))
            continue;
        const auto order = find_record(DBOR::by_internal_number(row[DBRI::order]));
        if (!order || order[DBOR::party] != document.head[DBDF::party])
            continue;
        if (const std::string typed = typed_reason(order); !typed.empty())
            return suited_reason(kind_of(document.head), of_type, typed);
        has_order = true;
        is_proposed |= own == order[DBOR::reason];
        if (proposed.empty())
            proposed = order[DBOR::reason];
    }
    return is_proposed || !has_order ? own : proposed;
}

// Unlike dbor2fmdf, which overwrites the head's expenses, this hands them back in the document's
// currency and leaves out those that the order has blank. A credit note gets none.
std::vector<OrderedExpense> ordered_expenses(OrderHead order, DocumentHead document)
{
    std::vector<OrderedExpense> expenses;
    if (kind_of(document) == rules::DocumentKind::credit_note)
        return expenses;
    std::vector<std::byte> head(document.bytes().begin(), document.bytes().end());
    for (const auto& [ordered, charged] : expenses_of_both)
        if (!order.blank(ordered))
            expenses.push_back(
                {charged, amount_in_document(order[ordered], order, {document_fields.head, head})});
    return expenses;
}

bool has_agreed_transport(OrderHead order)
{
    return order[DBOR::typed_terms] & transport_term;
}

static std::string vat_code_in_document(OrderRow row, std::int32_t document);

// His card has got his country since, and the order's goods pay no Italian VAT any more.
static bool leaves_for_union_by_now(OrderHead order, RecordView<DBCF::Stored> customer, std::int32_t document)
{
    if (order[DBOR::intra_eu] || !is_intra_eu(customer))
        return false;
    // One row is enough. A row that keeps its ordered code because of an advance gives that same
    // code back here and so doesn't count.
    for (const auto& row : scan(DBRO::by_head(order[DBOR::internal_number])))
        if (const std::string code = vat_code_in_document(row, document);
            code != row[DBRO::vat_code] && find_record(TBAI::by_code(code))[TBAI::rate].sign() == 0)
            return true;
    return false;
}

// Overwrites the head with what the order gives, including fields that somebody has typed. Callers
// that must spare those run it on a copy and take over single fields.
void dbor2fmdf(OrderHead order, RecordRef<DBDF::Stored> head)
{
    // The type has to be settled first: the expenses, the causal and the reason below all depend
    // on the kind of document. A confirmed head keeps its type.
    if (!head[DBDF::confirmed] && order[DBOR::evasion] == DBOR::into_document
        && !order.blank(DBOR::evasion_type)) {
        head.set(DBDF::type, order[DBOR::evasion_type]);
        take_document_type(head);
    }
    copy(terms, order, head);
    copy(others, order, head);
    const bool is_credit = kind_of(head) == rules::DocumentKind::credit_note;
    // The amounts need no exchange, because the order's currency was copied with `terms`. A credit
    // note has each of these expenses set to zero, so none stays from before.
    for (const auto& [ordered, charged] : expenses_of_both)
        head.set(charged, is_credit ? LireEuro() : order[ordered]);
    // This replaces the whole set of marks, so the proposals that follow find nothing marked as
    // typed but the reason, which reason_by_orders may renew later.
    head.set(DBDF::typed_terms, by_orders::reason);  // all others were agreed in the order
    if (takes_causal(order, head))
        copy_causal(order, head);
    const auto customer = find_record(DBCF::by_code(order[DBOR::party]));
    if (leaves_for_union_by_now(order, customer, head[DBDF::internal_number]))
        head.set(DBDF::intra_eu, true);
    propose_bank({document_fields.head, head.bytes()});
    // Has to come after `others` is copied, or the order's name and address would be written over
    // what this brings.
    if (order[DBOR::party_as_on_card])
        take_corrected_identity({document_fields.head, head.bytes()});
    head.set(DBDF::reason,
        order.blank(DBOR::reason)
            ? suited_reason(kind_of(head), head[DBDF::reason], split_reason_of_office(head))
            : order[DBOR::reason]);
    head.set(DBDF::zone, customer[DBCF::CFZN]).set(DBDF::group, customer[DBCF::CFgr]);
    // Lire_rate is emptied so that none stays from an earlier currency, and the order's rate is in
    // place before take_rate_of_day looks at the head.
    head.set(DBDF::lire_rate, {}).set(DBDF::exchange_rate, order[DBOR::exchange_rate]);
    take_rate_of_day({document_fields.head, head.bytes()});
    take_delivery(order, head);
}

static constexpr TypedField<DBDF::Stored, std::string> references[]
    = {DBDF::their_reference, DBDF::traceability, DBDF::contact, DBDF::more_reference, DBDF::remarks};

static std::string office_on_card(OrderHead order)
{
    return find_record(DBCF::by_code(order[DBOR::party]))[DBCF::CFuu];
}

// A rate means something only for its own currency, so an order in another one leaves the head's
// rate alone.
void take_agreed_rate(OrderHead order, RecordRef<DBDF::Stored> head)
{
    if (order[DBOR::currency] != head[DBDF::currency])
        return;
    head.set(DBDF::exchange_rate, order[DBOR::exchange_rate]);
    take_rate_of_day({document_fields.head, head.bytes()});
}

// For an order that joins a document already begun: it fills blank references and replaces none.
// The order is first written whole into a copy, so that its references come out as a document of
// its own would have them.
void take_references(OrderHead order, RecordRef<DBDF::Stored> head)
{
    Record<DBDF::Stored> made(head.bytes());
    dbor2fmdf(order, made);
    for (const auto& reference : references)
        if (head.blank(reference))
            head.set(reference, made[reference]);
    if (lacks_rate(head))
        take_agreed_rate(order, head);
    // The office is replaced only while it is still the one on the customer's card, so a typed one
    // stays. An order that names no office changes nothing.
    if (order[DBOR::party] == head[DBDF::party] && head[DBDF::office_code] == office_on_card(order)
        && !made.blank(DBDF::office_code))
        head.set(DBDF::office_code, made[DBDF::office_code]);
}

static constexpr Field destination[]
    = {DBDF::destination, DBDF::destination_name, DBDF::destination_more_name, DBDF::destination_address,
        DBDF::destination_town, DBDF::destination_postcode, DBDF::destination_province};

// Sends a trial copy to the customer himself and compares all seven fields. One changed line of
// the address is enough for false, even if the destination's code is still the customer's.
static bool goes_to_its_customer(DocumentHead head)
{
    Document usual;
    usual.head.assign(head);
    usual.head.set(DBDF::destination, head[DBDF::party]);
    DocumentTrade trade(usual);
    take_destination(trade);
    return std::ranges::all_of(
        destination, [&](const Field& field) { return field.is_same(usual.head.bytes(), head.bytes()); });
}

// Code, postcode and province don't count here: the goods go elsewhere only if the names, the
// address or the town differ from what the order would give.
bool goes_elsewhere(OrderHead order, DocumentHead head)
{
    Record<DBDF::Stored> made(head.bytes());
    dbor2fmdf(order, made);
    const auto differs = [&](const auto&... fields) { return ((made[fields] != head[fields]) || ...); };
    return differs(DBDF::destination_name, DBDF::destination_more_name, DBDF::destination_address,
        DBDF::destination_town);
}

// Brings the agreed terms into a head that may have been typed in. The bank follows only while it
// is the one on the customer's card, the destination only while it is the customer himself, and
// the other terms only if they are not marked as typed.
void take_agreed_terms(DocumentHead agreed, RecordRef<DBDF::Stored> head)
{
    const TradeHead typed {document_fields.head, head.bytes()};
    if (head[DBDF::bank] == find_record(DBCF::by_code(head[DBDF::party]))[DBCF::CFCB])
        head.set(DBDF::bank, agreed[DBDF::bank]);
    if (goes_to_its_customer(head))
        for (const Field& field : destination)
            field.copy(agreed.bytes(), head.bytes());
    // Has to be asked before the loop, which may replace the payment: afterwards the present
    // charge could no longer be compared with the usual one for the payment it was made for.
    const bool has_usual_charge = head[DBDF::collection] == collection_charge(typed);
    for (const auto& [field, term] : typeable_terms(document_fields.head))
        if (!was_typed(typed, term))
            field.copy(agreed.bytes(), head.bytes());
    if (!has_usual_charge)
        return;
    if (head[DBDF::payment] == agreed[DBDF::payment])
        head.set(DBDF::collection, agreed[DBDF::collection]);
    else
        df_updincasso(typed);  // a typed payment costs what it usually does
}

// True when the currency has changed. It stays if it was typed, if the order is another customer's
// or if it is the same already.
bool take_agreed_currency(OrderHead order, RecordRef<DBDF::Stored> head)
{
    const TradeHead typed {document_fields.head, head.bytes()};
    if (!keeps_book(typed) || was_typed(typed, currency_term) || order[DBOR::party] != head[DBDF::party]
        || order[DBOR::currency] == head[DBDF::currency])
        return false;
    // The currency goes first, since take_agreed_rate does nothing while it differs from the
    // order's.
    head.set(DBDF::currency, order[DBOR::currency]);
    take_agreed_rate(order, head);
    return true;
}

// Does nothing while the currencies differ, so where the order's currency is to be taken,
// take_agreed_currency has to run before this.
void take_agreed_terms(OrderHead order, RecordRef<DBDF::Stored> head)
{
    if (!keeps_book(TradeHead {document_fields.head, head.bytes()}) || order[DBOR::party] != head[DBDF::party]
        || order[DBOR::currency] != head[DBDF::currency])
        return;
    // The terms are made on a copy that then gets the head's own transport back. When the other
    // overload copies that field, it writes the value that was there.
    Record<DBDF::Stored> agreed(head.bytes());
    dbor2fmdf(order, agreed);
    agreed.set(DBDF::transport, head[DBDF::transport]);  // it comes with the other expenses
    take_agreed_terms(DocumentHead(agreed), head);
}

// The head's places follow the order when all four are still as the causal alone proposes them or
// as the former order had them. One place typed otherwise keeps all four. The order must have the
// head's causal and name a deposit that goods leave from.
void take_places(OrderHead order, OrderHead former, RecordRef<DBDF::Stored> head)
{
    if (order[DBOR::causal] != head[DBDF::causal] || order.blank(DBOR::from_deposit)
        || !takes_causal(order, head))
        return;
    Record<DBDF::Stored> by_causal(head.bytes()), by_former(head.bytes());
    take_causal({document_fields.head, by_causal.bytes()});
    copy(places, former, by_former);
    const auto are_as_in = [&](DocumentHead other) {
        return std::ranges::all_of(
            places, [&](const HeadTwin& place) { return place.to.is_same(other.bytes(), head.bytes()); });
    };
    if (are_as_in(by_causal) || are_as_in(by_former))
        copy(places, order, head);
}

// Tells typed references from copied ones by making the head again from the former order. If that
// gave "A1" and the head still has "A1", a new order with "B2" puts "B2" there, and one without a
// reference blanks it; a typed "A1 bis" stays.
void follow_references(OrderHead former, OrderHead order, RecordRef<DBDF::Stored> head)
{
    Record<DBDF::Stored> before(head.bytes()), made(head.bytes());
    dbor2fmdf(former, before);
    dbor2fmdf(order, made);
    for (const auto& reference : references)
        if (head[reference] == before[reference])
            head.set(reference, made[reference]);
    // From here on the head's customer is the former order's, and its office is what that order
    // gave. So where the new order names no office, or belongs to another customer, the office on
    // the former customer's card is the right one to return to.
    if (former[DBOR::party] != head[DBDF::party] || head[DBDF::office_code] != before[DBDF::office_code])
        return;
    const bool names_office = order[DBOR::party] == head[DBDF::party] && !made.blank(DBDF::office_code);
    head.set(DBDF::office_code, names_office ? made[DBDF::office_code] : office_on_card(former));
}

LireEuro rates_of(OrderHead order)
{
    return exchange_rates(order[DBOR::currency], order[DBOR::exchange_rate]);
}

// With the same currency the amount comes back as it is, even if order and document have different
// rates for it; has_other_rate is there to tell that case.
LireEuro amount_in_document(const LireEuro& amount, OrderHead order, TradeHead document, rules::Figure figure)
{
    return order[DBOR::currency] == document[&OfHead::currency]
        ? amount
        : exchanged(amount, rates_of(order), exchange_of(document).rates, figure);
}

// An amount is off the whole order, and no row's.
static bool brings_discount_in_rows(OrderHead order, std::string_view of_document)
{
    // If the document's head has a discount, no row gets the order's. Were it the same discount,
    // it would come off twice.
    return of_document.empty() && !order.blank(DBOR::discount) && !takes_an_amount(order[DBOR::discount]);
}

// A free row, with no price in lire or euro, stays as it is, and so does one for which
// whole_discount_for gives nothing. A row without a discount simply takes the order's.
rules::UnitTerms less_discount_of_order(
    const rules::UnitTerms& terms, OrderRow row, OrderHead order, TradeHead document)
{
    const std::string of_order = whole_discount_for(row[DBRO::typed_terms], order[DBOR::discount]);
    if (terms.price == LireEuro() || of_order.empty()
        || !brings_discount_in_rows(order, document[&OfHead::discount]))
        return terms;
    if (terms.discount.empty())
        return {terms.price, of_order};
    // "10" and then "5" are "10+5". What can't be written together comes off the price.
    const std::string both = terms.discount + '+' + of_order;
    // Both ways come to the same price. At 100.00, "10+5" gives 90.00 and then 85.50. If the
    // joined text has other signs than those of percentages, or is longer than DBRI::discount
    // holds, the row gets 90.00 as its price and "5" as its discount.
    const bool are_percentages = both.find_first_not_of("0123456789,+%") == std::string::npos;
    return are_percentages && both.size() <= DBRI::discount.length
        ? rules::UnitTerms {terms.price, both}
        : rules::UnitTerms {rules::discounted_price(terms.price, terms.discount), of_order};
}

rules::UnitTerms terms_in_document(OrderRow row, OrderHead order, TradeHead document)
{
    const std::string own = row[DBRO::discount];
    const LireEuro price = amount_in_document(row[DBRO::price], order, document, rules::Figure::unit_price);
    const bool has_same_currency = order[DBOR::currency] == document[&OfHead::currency];
    // Price and discount are both in the document's currency before they are joined, because
    // less_discount_of_order may have to take the row's discount off the price.
    return less_discount_of_order(
        {price,
            has_same_currency ? own : discount_at_rates(own, rates_of(order), exchange_of(document).rates)},
        row, order, document);
}

// A rate that is blank on either side makes no difference; it is merely unknown. Only two given
// rates for a currency that has no fixed one can disagree.
bool has_other_rate(OrderHead order, DocumentHead head)
{
    return order[DBOR::currency] == head[DBDF::currency] && lacks_rate(order[DBOR::currency])
        && !order.blank(DBOR::exchange_rate) && !head.blank(DBDF::exchange_rate)
        && order[DBOR::exchange_rate] != head[DBDF::exchange_rate];
}

// Lays the order's terms over a copy of the head and lists the fields that come out otherwise.
// What the order doesn't write stays equal by itself: if it may not bring its causal, none of the
// causal's fields is reported.
Differences check_congruenza(OrderHead order, DocumentHead head)
{
    Record<DBDF::Stored> ordered(head.bytes());
    copy(terms, order, ordered);
    ordered.set(DBDF::typed_terms, 0);  // in the document, not in the order
    propose_bank({document_fields.head, ordered.bytes()});
    if (takes_causal(order, head))
        copy_causal(order, ordered);
    take_delivery(order, ordered);
    // The second value tells whether the order refuses to be grouped, whatever the fields say.
    Differences found {{}, order.denies(DBOR::groups_orders)};
    const auto compare = [&](const Field& field) {
        if (!field.is_same(ordered, head))
            found.fields.push_back(field);
    };
    for (const HeadTwin& twin : of_causal)
        compare(twin.to);
    for (const HeadTwin& twin : terms)
        compare(twin.to);
    compare(DBDF::delivery_text);
    // The order's discount will be in its rows, so a head without one is no difference.
    if (brings_discount_in_rows(order, std::string(head[DBDF::discount])))
        std::erase_if(found.fields, [](const Field& field) { return field.id == DBDF::discount.id; });
    return found;
}

// ---- The rows

// What nobody has typed in the order is as it would be proposed today: the customer's exemption may have come
// or ended since.
static std::string vat_code_today(OrderRow row)
{
    const std::string ordered = row[DBRO::vat_code];
    // Only a row whose typed terms are known, and whose VAT code is not among them, gets today's
    // proposal. With the first mark missing nobody can tell, so the ordered code stays, as it does
    // with both marks set.
    if (!rules::names_article(row[DBRO::article])
        || (row[DBRO::typed_terms] & (typed_terms_are_known | row_term::vat_code)) != typed_terms_are_known)
        return ordered;
    const std::string today = proposed_vat_code(
        find_record(DBCF::by_code(row[DBRO::party])), find_record(DBMG::by_code(row[DBRO::article])));
    return today.empty() ? ordered : today;
}

// The ordered code is held, though another is proposed today, while has_advance_left finds an
// advance of this order with it.
static bool keeps_vat_code(OrderRow row, std::string_view today, std::int32_t document)
{
    const std::string ordered = row[DBRO::vat_code];
    return today != ordered && has_advance_left(row[DBRO::head], ordered, document);
}

// The other side of vat_code_in_document: the code that would be proposed today but is held back
// by an advance. Empty when nothing is held back.
std::string vat_code_without_effect(OrderRow row, std::int32_t document)
{
    const std::string today = vat_code_today(row);
    return keeps_vat_code(row, today, document) ? today : "";
}

// What comes back has the VAT code, the agent and his commission that it was sold with, as if no order had
// announced it. What was typed there stays.
static void take_terms_of_sale(OrderRow row, Trade& document, RecordRef<DBRI::Stored> made)
{
    const DocumentHead head(document.head.bytes);
    const auto order = find_record(DBOR::by_internal_number(row[DBRO::head]));
    // An agent typed in the order's head counts as typed for each of its rows.
    std::uint32_t typed = row[DBRO::typed_terms] & (row_term::vat_code | row_term::agent);
    if (order[DBOR::typed_terms] & agent_term)
        typed |= row_term::agent;
    made.set(DBRI::typed_terms, typed);
    const LireEuro price = exchanged(row[DBRO::fiscal_value], rates_of(order), {}, rules::Figure::unit_price);
    // The row that comes back has a negative quantity in the order, so its pieces are given
    // without a sign to be compared with those of a sale. They are read from `made`, which must
    // have its quantities by now.
    const auto sold = last_prices_for(document).get_last_perlona_price(row[DBRO::article], row[DBRO::party],
        head[DBDF::date] + 1, head[DBDF::internal_number],
        {.pieces = rules::pieces_of(made).absolute(),
            .price = price,
            .vat_code = row[DBRO::vat_code],
            .may_be_free = true});
    if (!sold)
        return;
    if (!(typed & row_term::vat_code))
        made.set(DBRI::vat_code, sold->vat_code);
    if (!(typed & row_term::agent))
        made.set(DBRI::agent, sold->agent);
    // A commission belongs to its agent. If another agent was typed, the one from the order stays;
    // if the goods were sold without an agent, it becomes zero.
    if (made[DBRI::agent] != sold->agent)
        return;
    const rules::Commission paid = sold->agent.empty() ? rules::Commission() : sold->commission;
    made.set(DBRI::fixed_commission, paid.fixed).set(DBRI::variable_commission, paid.variable);
}

static std::string vat_code_in_document(OrderRow row, std::int32_t document)
{
    const std::string today = vat_code_today(row);
    return keeps_vat_code(row, today, document) ? row[DBRO::vat_code] : today;
}

// Price and discount are still the order's here, in its own currency; row_in_document replaces
// them. Of the order row's marks only the typed commission and those of a kit come along.
Record<DBRI::Stored> move_dbro_to_dbri(OrderRow row, const rules::RowQuantity& quantity, Trade& document)
{
    Record<DBRI::Stored> made;
    copy(of_rows, row, made);
    made.set(DBRI::vat_code,
            vat_code_in_document(row, DocumentHead(document.head.bytes)[DBDF::internal_number]))
        .set(DBRI::quantity, quantity)
        .set(DBRI::fiscal_quantity, rules::unit_of<rules::CustomerOrders>(row).pieces_in(quantity))
        .set(DBRI::flags, printed_on::all | (row[DBRO::flags] & typed_commission))
        .set(DBRI::typed_terms, row[DBRO::typed_terms] & row_term::of_kit);
    // What is bought for an order has its cost only afterwards, unless somebody has typed that it has none.
    if (const Article* const article = document.article(row[DBRO::article]); article
        && row[DBRO::cost] == LireEuro() && row[DBRO::price] != LireEuro()
        && !(row[DBRO::typed_terms] & row_term::cost))
        made.set(DBRI::cost, fill_std_ropm(*article));
    // The sign is asked of the order's row and not of `quantity`, which may have been turned for
    // the kind of document by now.
    if (rules::names_article(row[DBRO::article]) && row[DBRO::quantity].sign() < 0)
        take_terms_of_sale(row, document, made);
    return made;
}

// Empty for a row that names no order row, or one that is no longer found.
std::string ordered_vat_code(TradeRow row)
{
    const RecordView<DBRI::Stored> held(row.bytes);
    if (held[DBRI::order] == 0 || held[DBRI::order_row] == 0)
        return {};
    const auto ordered = find_record(DBRO::by_head(held[DBRI::order], held[DBRI::order_row]));
    return ordered ? vat_code_in_document(ordered, held[DBRI::head]) : "";
}

Record<DBRI::Stored> row_in_document(
    OrderRow row, const rules::RowQuantity& quantity, OrderHead order, Trade& document)
{
    const rules::DocumentKind kind = kind_of(DocumentHead(document.head.bytes));
    const rules::UnitTerms terms = terms_in_document(row, order, document.head);
    return move_dbro_to_dbri(row, rules::in_document(quantity, row[DBRO::quantity].sign(), kind), document)
        .set(DBRI::price, terms.price)
        .set(DBRI::discount, terms.discount)
        .set(DBRI::on_order, row[DBRO::on_order])
        .set(DBRI::on_delivery_note, row[DBRO::on_delivery_note])
        .set(DBRI::on_invoice, row[DBRO::on_invoice])
        .set(DBRI::on_picking_list, row[DBRO::on_picking_list]);
}

// Letters are counted, not bytes of UTF-8. A reference of 23 letters makes a line of 30 with its
// title; one of 24 stands without it.
std::string line_about_their_order(const std::string& reference)
{
    constexpr std::size_t longest_with_title = 23;
    return (from_utf8(reference).size() <= longest_with_title ? "Vs Rif " : "") + reference;
}

std::vector<std::string> build_rowagg_ord(OrderHead order)
{
    constexpr std::size_t longest_before_date = 17;
    const auto status = company_status();
    if (!status[SYST::refers_to_order])
        return {};
    std::string numbers
        = status[SYST::refers_by_internal_number] ? std::to_string(order[DBOR::internal_number]) : "";
    if (status[SYST::refers_by_number])
        add_to_list(numbers, std::to_string(order[DBOR::number]), "/");
    std::vector<std::string> lines {std::string(order_title) + (numbers.empty() ? "" : " Nr." + numbers)};
    if (status[SYST::refers_by_date]) {
        // A title line of up to 17 letters takes the date behind it. With a longer one the date
        // goes into a line of its own, which then begins with " del ".
        if (lines.back().size() > longest_before_date)
            lines.emplace_back();
        lines.back() += " del " + date_text(order[DBOR::date], date_form::separators);
    }
    if (status[SYST::refers_by_customer_number] && !order.blank(DBOR::their_reference))
        lines.push_back(line_about_their_order(order[DBOR::their_reference]));
    return lines;
}

// The row's own reference keeps 11 letters before the parcel's code.
static std::string with_parcel(const std::string& reference, const std::string& parcel)
{
    constexpr std::size_t own_letters = 11;
    // Cut before it is turned back into UTF-8, so that no letter is split. "ABCDEFGHIJKLM" with
    // parcel "77" becomes "ABCDEFGHIJK#77"; blanks at the cut go, so none stands before the sign.
    const std::string stored = from_utf8(reference).substr(0, own_letters);
    return to_utf8(trim_end(stored)) + "#" + parcel;
}

bool is_for_document(OrderRow row)
{
    return row[DBRO::on_delivery_note] || row[DBRO::on_invoice] || !row.blank(DBRO::quantity);
}

// Zero for a row that is from no order, and also for one whose article has been changed since: the
// ordered sign says nothing about other goods.
int ordered_sign(RecordView<DBRI::Stored> row)
{
    if (!has_ordered_goods(row))
        return 0;
    const auto ordered = ordered_row(row);
    return ordered[DBRO::article] == row[DBRI::article] ? ordered[DBRO::quantity].sign() : 0;
}

namespace {

// Gathers the rows that one order gives to one document. They wait in `taken`, where they already
// count against what is open and in stock, until finish inserts them. It must be called once, as
// `taken` isn't emptied. The document, the order and the stored rows are only referred to and have
// to outlive this.
class Evasion {
public:
    Evasion(Trade& document, OrderHead order, std::span<const Record<DBRI::Stored>> stored)
        : document(document)
        , order(order)
        , stored(stored)
    {
    }

    // Say 10 are ordered, 4 are in the stored document and 7 are in it now. The order row shows 6
    // open, unsaved are 7 - 4 = 3, and 3 are left. For goods to come back the pieces count as
    // negative whatever sign the document gives them: -5 ordered with 2 unsaved leaves -3. If more
    // is taken than was open, the sign would turn, and the answer is zero.
    Dec open_pieces(OrderRow row) const
    {
        const int sign = row[DBRO::quantity].sign();
        const Dec unsaved = unsaved_pieces([&](auto held) {
            const bool is_of_row
                = held[DBRI::order] == row[DBRO::head] && held[DBRI::order_row] == row[DBRO::row];
            // The stored document may have been of another kind.
            return !is_of_row ? Dec()
                : sign < 0    ? -rules::pieces_of(held).absolute()
                              : rules::pieces_of(held);
        });
        const Dec open = rules::open_pieces<rules::CustomerOrders>(row) - unsaved;
        return open.sign() == sign ? open : Dec();
    }

    // Answers the quantity taken.
    rules::RowQuantity take_article(OrderRow row, const std::optional<rules::RowQuantity>& at_most)
    {
        // A credit note takes nothing that is to be delivered. It only notes that something is
        // open, so that the refusal can say so.
        if (is_credit_note() && row[DBRO::quantity].sign() > 0) {
            leaves_goods |= open_pieces(row).sign() > 0;
            return {};
        }
        const Article* const article = document.article(row[DBRO::article]);
        const rules::RowUnit unit = rules::unit_of<rules::CustomerOrders>(row);
        rules::RowQuantity quantity = unit.holding(open_pieces(row));
        if (at_most)
            quantity = rules::RowQuantity(rules::part_of(quantity.typed(), at_most->typed()));
        // Stock limits only what leaves, and only after the quantity asked for has been applied.
        // What comes back is never cut.
        if (article && quantity.sign() > 0 && company_status()[SYST::delivers_within_stock])
            quantity = within_stock(row, *article, unit, quantity, at_most.has_value());
        if (!article || quantity.sign() == 0)
            return {};
        add(row, quantity);
        (quantity.sign() > 0 ? has_articles : has_returns) = true;
        return quantity;
    }

    void take_shipped(OrderRow row, ShippedRow& shipped)
    {
        const rules::RowUnit unit = rules::unit_of<rules::CustomerOrders>(row);
        const Dec open = open_pieces(row);
        // Earlier parcels are in `taken` and lower what is open. With 10 open, parcels of 6 and 7
        // take 6 and 4.
        shipped.taken = shipped.pieces.compare(open) < 0 ? shipped.pieces : open;
        if (shipped.taken.sign() <= 0)
            return;
        // Counts within `taken` for now; add_one_dbro2df turns it into a row of the document. It
        // has a meaning only where something was taken.
        shipped.place = taken.size();
        add(row, unit.holding(shipped.taken));
        if (!shipped.parcel.empty())
            taken.back().set(DBRI::reference, with_parcel(row[DBRO::reference], shipped.parcel));
        has_articles = true;
    }

    // The texts behind the row that it takes along, and the levy that is owed with so many pieces of it
    void take_following(std::span<const Record<DBRO::Stored>> rows,
        std::span<const std::optional<std::size_t>> takers, std::size_t row, const Dec& pieces)
    {
        constexpr std::string_view levies = "SVSIAE";
        for (std::size_t i = row + 1; i < rows.size(); ++i) {
            const auto& next = rows[i];
            if (rules::is_description(next[DBRO::article])) {
                if (takers[i] == row)
                    take_description(next);
                continue;
            }
            // Only the first article behind the row can be its levy, whatever texts stand between;
            // the search ends there either way. Its quantity comes from the pieces of the goods,
            // not from what is open of the levy itself. Goods that come back pass no pieces and so
            // bring none.
            if (pieces.sign() > 0 && next[DBRO::quantity].sign() >= 0
                && find_record(DBMG::by_code(next[DBRO::article]))[DBMG::category] == levies)
                add(next, rules::unit_of<rules::CustomerOrders>(next).holding(pieces));
            return;
        }
    }

    void take_description(OrderRow row)
    {
        if (is_for_document(row))
            add(row, rules::unit_of<rules::CustomerOrders>(row).holding(open_pieces(row)));
    }

    std::ptrdiff_t end() const { return std::ssize(taken); }

    void put_description(std::ptrdiff_t place, OrderRow row)
    {
        // The text is appended and then turned into its place: with A, B taken and T for place 1,
        // A B T becomes A T B. If the text isn't meant for documents, nothing was appended and
        // nothing moves.
        const std::ptrdiff_t last = end();
        take_description(row);
        std::rotate(taken.begin() + place, taken.begin() + last, taken.end());
    }

    // Into the document, behind its last row and the lines that name the order. Answers where they begin.
    std::size_t finish(const std::vector<std::string>& lines)
    {
        std::size_t at = end_of_rows(document);
        // If the last row that names an order names this one, its lines stand above already and
        // are not repeated.
        if (last_order() != order[DBOR::internal_number]) {
            for (const std::string& line : lines)
                make_description(document.insert_row(at++), line);
        }
        const std::size_t first = at;
        for (const auto& row : taken)
            std::ranges::copy(row.bytes(), document.insert_row(at++).bytes.begin());
        aggiorna_sip_dopo_dfsc(document);
        return first;
    }

    // What comes back, or is taken off the price, waits for the goods that it was ordered with.
    bool has_anything() const { return has_articles || (has_returns && !lacks_stock); }

    bool has_articles = false;
    bool has_returns = false;
    bool lacks_stock = false;   // for a row that is open
    bool leaves_goods = false;  // to another document than this credit note

    bool is_credit_note() const { return kind() == rules::DocumentKind::credit_note; }

private:
    rules::DocumentKind kind() const { return kind_of(DocumentHead(document.head.bytes)); }
    DocumentRow held(std::size_t index) const { return DocumentRow(document.row(index).bytes); }

    // What the document, with the rows taken so far, holds beyond what is stored of it.
    template <class Pieces> Dec unsaved_pieces(const Pieces& pieces_in) const
    {
        // Below zero when the document has given up rows since it was stored; what is open or in
        // stock grows by as much. The caller's function picks the rows, by order row or by
        // article, and gives zero for the others.
        Dec more;
        const auto count = [&](RecordView<DBRI::Stored> row, int sign) {
            more = sign > 0 ? more + pieces_in(row) : more - pieces_in(row);
        };
        for (std::size_t i = 0; i < document.row_count(); ++i)
            count(held(i), 1);
        for (const auto& row : taken)
            count(row, 1);
        for (const auto& row : stored)
            count(row, -1);
        return more;
    }

    // The deposit on crates goes with the goods, not with its own stock, unless somebody has said how many.
    rules::RowQuantity within_stock(OrderRow row, const Article& article, const rules::RowUnit& unit,
        const rules::RowQuantity& open, bool is_chosen)
    {
        const bool is_deposit = is_excluded_from_vat(row[DBRO::vat_code]);
        const bool is_kept = article[DBMG::kept_in_stock] && !is_deposit;
        const rules::RowQuantity leaving = is_kept
            ? rules::within_stock(unit, left_in_stock(article), open, order[DBOR::partial_evasion])
            : open;
        // Only goods kept in stock can set this: for all others `leaving` is the open quantity,
        // which is above zero here.
        lacks_stock |= leaving.sign() <= 0;
        if (!is_deposit) {
            if (is_kept)
                crates.add(open.typed(), leaving.typed());
            return leaving;
        }
        // The crates are reckoned from the goods added so far, so the goods must be taken before
        // the row with their deposit. A quantity that somebody chose is not lowered.
        return is_chosen ? leaving
                         : rules::RowQuantity(lesser(leaving.typed(), crates.charged(open.typed())));
    }

    // The goods leave from the document's deposit, which may be another than the order's.
    std::string deposit() const
    {
        const std::string own = document.head[&OfHead::from_deposit];
        return own.empty() ? order[DBOR::from_deposit] : own;
    }

    Dec left_in_stock(const Article& article) const
    {
        const std::string code = article[DBMG::MGCD];
        // The stock already allows for the stored document, so only what goes beyond it comes off.
        // Two rows of one article share it: with 10 there and 8 taken by the first, the second
        // finds 2.
        return stock_in(article, deposit()) - unsaved_pieces([&](auto row) {
            return row[DBRI::article] == code ? rules::pieces_of(row) : Dec();
        });
    }

    void add(OrderRow row, const rules::RowQuantity& quantity)
    {
        taken.push_back(row_in_document(row, quantity, order, document));
        follow_charged_parts(taken.back(), row);
    }

    // Looks from the end and passes over rows without an order, so typed lines below the goods
    // don't hide it. Zero when no row has one.
    std::int32_t last_order() const
    {
        for (std::size_t i = document.row_count(); i > 0; --i) {
            if (const std::int32_t number = held(i - 1)[DBRI::order])
                return number;
        }
        return 0;
    }

    Trade& document;
    const OrderHead order;
    const std::span<const Record<DBRI::Stored>> stored;
    std::vector<Record<DBRI::Stored>> taken;
    rules::GoodsInCrates crates;
};

}

// Its prices would stand in the document as if they were in the document's currency.
static bool lacks_rate_for(TradeHead document, OrderHead order)
{
    return order[DBOR::currency] != document[&OfHead::currency]
        && lacks_rate(order[DBOR::currency], order[DBOR::exchange_rate]);
}

GoodsLine line_of(OrderRow row)
{
    return line_of(row[DBRO::article], row.blank(DBRO::description) && row.blank(DBRO::quantity));
}

// Delivers all articles of the order if `wanted` is empty, else only the rows named there, each up
// to its limit, and writes into them what was taken. Articles are taken first, since only then is
// it known which of them go and so which texts have to go along.
Result dbro2fmdf(Trade& document, OrderHead order, std::span<const Record<DBRI::Stored>> stored,
    std::span<RowToDeliver> wanted)
{
    if (lacks_rate_for(document.head, order))
        return refusal::currency_without_rate;
    const database::AnswerWatch answers;
    Evasion evasion(document, order, stored);
    std::vector<Record<DBRO::Stored>> rows;
    std::vector<GoodsLine> lines;
    std::vector<bool> goes;
    std::vector<std::ptrdiff_t> places;
    for (const auto& row : scan(DBRO::by_head(order[DBOR::internal_number]))) {
        rows.push_back(row);
        lines.push_back(line_of(row));
        // Where in `taken` this row would stand. For an article the end moves past it if it was
        // taken; a text keeps the place to be put in later.
        places.push_back(evasion.end());
        const auto named = std::ranges::find(wanted, row[DBRO::row], &RowToDeliver::row);
        if (lines.back() == GoodsLine::article && named != wanted.end())
            named->taken = evasion.take_article(row, named->at_most);
        else if (lines.back() == GoodsLine::article && wanted.empty())
            evasion.take_article(row, {});
        goes.push_back(evasion.end() > places.back());
    }
    const auto takers = takers_of(lines, goes);
    // From the last to the first, so that the places of earlier rows stay true. With A and B taken
    // and T1, T2 between them, both have place 1: T2 gives A T2 B, then T1 gives A T1 T2 B.
    for (std::size_t i = rows.size(); i-- > 0;)
        if (lines[i] != GoodsLine::article && takers[i])
            evasion.put_description(places[i], rows[i]);
    // A failed read could look like an order with nothing open, so it is reported before the
    // refusals below, and before a row is inserted.
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    if (!evasion.has_anything())
        return evasion.lacks_stock ? refusal::order_not_in_stock
            : evasion.leaves_goods ? refusal::nothing_to_give_back
                                   : refusal::nothing_to_deliver;
    evasion.finish(build_rowagg_ord(order));
    return 0;
}

// ---- Shipments

std::string fill_desc_rode(OrderHead order)
{
    constexpr std::size_t longest = 40;
    std::string line = "P.O. ";
    const std::int32_t number = order[DBOR::number];  // none before it is confirmed
    const std::string parts[]
        = {order[DBOR::their_reference], " " + date_text(order[DBOR::date], date_form::separators),
            number == 0 ? "" : " " + std::to_string(number)};
    // Stops at the first part that doesn't fit, even if a later one would. After a reference of 30
    // letters the line has 35; the date no longer fits, and a short number isn't added either.
    for (const std::string& part : parts) {
        if (from_utf8(line + part).size() > longest)
            break;
        line += part;
    }
    return line;
}

Dec open_beside(Trade& document, std::span<const Record<DBRI::Stored>> stored, OrderRow row)
{
    // A blank order will do, because open_pieces reads only the row, the document and the stored
    // rows.
    const Record<DBOR::Stored> any;
    return Evasion(document, any, stored).open_pieces(row);
}

// Makes a row of its own for each parcel, with the goods' texts and levy behind each, where
// dbro2fmdf makes one row for an order row. Stock is not asked here.
Result add_one_dbro2df(Trade& document, OrderHead order, std::span<const Record<DBRI::Stored>> stored,
    std::span<ShippedRow> shipped)
{
    if (lacks_rate_for(document.head, order))
        return refusal::currency_without_rate;
    const database::AnswerWatch answers;
    Evasion evasion(document, order, stored);
    std::vector<Record<DBRO::Stored>> rows;
    std::vector<GoodsLine> lines;
    std::vector<bool> goes;
    for (const auto& row : scan(DBRO::by_head(order[DBOR::internal_number]))) {
        rows.push_back(row);
        lines.push_back(line_of(row));
        const bool has_left = std::ranges::any_of(shipped, [&](const ShippedRow& parcel) {
            return parcel.row == row[DBRO::row] && parcel.pieces.sign() > 0;
        });
        // Which rows go is settled before any is taken, because each parcel lowers what
        // open_pieces answers.
        goes.push_back(lines.back() == GoodsLine::article && (has_left || row[DBRO::quantity].sign() < 0)
            && evasion.open_pieces(row).sign() != 0);
    }
    const auto takers = takers_of(lines, goes);
    // The last article passed. take_following looks only behind its row, so a text that goes with
    // goods further down has to be taken in this loop.
    std::optional<std::size_t> above;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto& row = rows[i];
        if (lines[i] != GoodsLine::article) {
            if (takers[i] && takers[i] != above)  // else it has gone behind each parcel of those goods
                evasion.take_description(row);
            continue;
        }
        above = i;
        if (row[DBRO::quantity].sign() < 0) {  // nobody ships it, but it goes with the first goods
            if (evasion.take_article(row, {}).sign() != 0)
                evasion.take_following(rows, takers, i, {});
            continue;
        }
        for (ShippedRow& parcel : shipped) {
            if (parcel.row != row[DBRO::row])
                continue;
            evasion.take_shipped(row, parcel);
            if (parcel.taken.sign() > 0)
                evasion.take_following(rows, takers, i, parcel.taken);
        }
    }
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    // Goods that come back are no shipment by themselves, whereas dbro2fmdf may let them go alone.
    if (!evasion.has_articles)
        return refusal::nothing_to_deliver;
    const std::size_t first = evasion.finish({fill_desc_rode(order)});
    // With four rows in the document and one line about the order, the new rows begin at 5, and
    // place 2 becomes 7.
    for (ShippedRow& row : shipped)
        row.place += first;
    return 0;
}

}
