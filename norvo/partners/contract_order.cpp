/*
 * Turns contract orders into orders of customers and purchase orders to suppliers. Both ways start
 * a draft, fill its head, add the rows and only then have the draft generate the order, so an
 * early return leaves that last step undone. On the head, later steps may overwrite earlier ones,
 * which makes their order part of the result. The helpers for contact, carriage and address read
 * the card of the destination and keep its use alike in both kinds of order.
 */
#include "norvo/partners/contract_order.h"

#include "common/errors.h"
#include "common/partners.h"
#include "database/records.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/trade/trade_head.h"
#include "records/DBDF.h"
#include "records/TBPG.h"

namespace norvo {

using Head = RecordRef<DBOR::Stored>;
using Place = RecordView<DBCF::Stored>;

// A reseller's cards of destinations have contacts where others have a further address.
static std::string contact_in_one_remark(Place place)
{
    constexpr std::size_t width = 60;
    // The '#' parts the first field from the other two, which follow each other without a sign
    // between them. The limit applies to the joined text, so a long first field pushes out the
    // end.
    return first_letters(place[DBCF::CFRI] + "#" + place[DBCF::CF1b] + place[DBCF::CFte], width);
}

static std::string carriage_to(Place place)
{
    constexpr std::size_t width = 30;
    return first_letters(place[DBCF::CF1c], width);
}

// The order of the six parts is fixed: take_address for suppliers pairs them by position with the
// fields of the head.
DestinationAddress address_on_card(Place party)
{
    return {party[DBCF::CFDE], party[DBCF::CFDX], party[DBCF::CFin], party[DBCF::CFlo], party[DBCF::CFcp],
        party[DBCF::CFpr]};
}

// ---- To customers

static void take_contact(Head head, Place place, const ContractTerms& terms)
{
    using enum ContractTerms::Contact;
    using enum ContractTerms::OwnReference;
    // Runs after take_terms and take_order, so what is set here wins over what they wrote. A
    // contact of neither kind leaves those fields as they are.
    if (terms.contact == of_destination) {
        head.set(DBOR::contact, place[DBCF::CFrn]).set(DBOR::telephone, place[DBCF::CFrt]);
        head.set(DBOR::remarks, place[DBCF::CFrm]).set(DBOR::more_reference, place[DBCF::CFr2]);
    } else if (terms.contact == in_one_remark) {
        head.set(DBOR::remarks, contact_in_one_remark(place));
        // The contract's carriage goes before the one on the card. Where the contract installs but
        // names no carriage, take_terms has emptied the text and the card fills it again here.
        if (terms.carriage.empty())
            head.set(DBOR::delivery_text, carriage_to(place));
        // The card's carrier is used only if neither the contract nor the head already has one.
        if (terms.carrier.empty() && head.blank(DBOR::carrier))
            head.set(DBOR::carrier_text, place[DBCF::CF1a]);
    }
    // The appearance is replaced even by a blank reference, while the order's reference gives way
    // only to one that is filled in.
    if (terms.own_reference == as_appearance)
        head.set(DBOR::appearance, place[DBCF::CFRI]);
    else if (terms.own_reference == as_order_reference && !place.blank(DBCF::CFRI))
        head.set(DBOR::their_reference, place[DBCF::CFRI]);
}

static void take_terms(Head head, const ContractTerms& terms)
{
    // An empty term means that the contract says nothing, so the value that the draft already has
    // stays.
    const auto replace = [&](const auto& field, std::string_view text) {
        if (!text.empty())
            head.set(field, text);
    };
    head.set(DBOR::weight, terms.tag);
    // An evasion type without a record is passed over and does not stop the order.
    if (has_record(TBTD::by_code(terms.evasion_type)))
        head.set(DBOR::evasion_type, terms.evasion_type);
    replace(DBOR::agent, terms.agent);
    // The coded terms are emptied together with the text being set, so that the two cannot
    // disagree. A contract that installs and gives no carriage leaves both empty.
    if (terms.installs || !terms.carriage.empty())
        head.set(DBOR::delivery_terms, "").set(DBOR::delivery_text, terms.carriage);
    replace(DBOR::appearance, terms.appearance);
    if (!terms.causal.empty()) {
        // The causal must be on the head before take_causal is called, since that gets only the
        // head.
        head.set(DBOR::causal, terms.causal);
        take_causal({customer_order_fields.head, head.bytes()});
    }
    if (!terms.carrier.empty()) {
        head.set(DBOR::carrier_text, terms.carrier).set(DBOR::carried_by, DBDF::by_carrier);
        // The result is dropped on purpose: a failure here does not refuse the order, and the
        // carrier's text is already set.
        ignore(def_vettore({customer_order_fields.head, head.bytes()}), "a carrier transports");
    }
}

static void take_order(Head head, const ContractOrder& order, const ContractTerms& terms)
{
    // The parcels are the count of all rows, text rows included: two articles and one text give 3.
    head.set(DBOR::their_reference, order.reference)
        .set(DBOR::delivery_date, order.delivery)
        .set(DBOR::installation_date, order.installation)
        .set(DBOR::agreement, order.agreement)
        .set(DBOR::parcels, static_cast<std::int32_t>(order.rows.size()))
        .set(DBOR::obsolete_quantity, order.obsolete_quantity)
        .set(DBOR::second_review_date, order.latest_installation)
        .set(DBOR::their_protocol_date, order.protocol_date);
    if (terms.installs)
        head[DBOR::advance[1]].set(DBOR::Advance::number, order.purchase);
    if (terms.number == CustomerOrderDraft::Number::given)
        head.set(DBOR::number, order.number);
}

// A '#' at the start of the article marks a row of text, which always counts as added. For other
// rows false means that the article was not taken, and the caller then refuses the whole order. A
// row without a delivery day of its own gets the order's.
static bool add_row(CustomerOrderDraft& draft, const ContractRow& row, DayNumber delivery)
{
    if (row.article.starts_with('#'))
        return draft.add_text_row(row.text, row.printed_on), true;
    // The callback puts the contract's own discount, costs and references on the row that the
    // draft has made.
    return draft.ro_to_ord(
        row.article, row.quantity, row.price, row.delivery ? row.delivery : delivery, [&](TradeRow made) {
            made.set(&OfRow::discount, row.discount);
            made.set(&OfRow::cost, row.cost);
            made.set(&OfRow::purchase_price, row.purchase_price);
            made.set(&OfRow::agreement, row.agreement);
            made.set(&OfRow::agent, row.agent);
            made.set(&OfRow::reference, row.reference);
        });
}

// The destination and payment are settled before the terms, so that the contract's terms have the
// last word on the head. Rows come after the head is complete.
Result genera_dbor_from_rowlist(const ContractOrder& order, const ContractTerms& terms)
{
    CustomerOrderDraft draft(order.customer, order.type, order.date);
    draft.use_own_currency();
    if (!order.destination.empty() && !draft.take_destination(order.destination))
        return refusal::order_without_place;
    Head head = draft.head();
    // Looked up by the code on the head, not the one in the order, so that an order without a
    // destination still uses the one that its draft has.
    const auto place = find_record(DBCF::by_code(head[DBOR::destination]));
    if (!order.destination.empty())
        take_address({customer_order_fields.head, head.bytes()},
            customer_order_fields.head.destination_address, place, PartyAddress::own);
    // An unknown payment code leaves the payment that the draft has.
    if (has_record(TBPG::by_code(terms.payment)))
        draft.use_payment(terms.payment);
    take_terms(head, terms);
    take_order(head, order, terms);
    take_contact(head, place, terms);
    for (const ContractRow& row : order.rows) {
        if (!add_row(draft, row, order.delivery))
            return refusal::not_in_archive;
    }
    // A contract that should give the number but has 0 gets the next free one instead; 125 would
    // be kept as given.
    const bool lacks_number = terms.number == CustomerOrderDraft::Number::given && order.number == 0;
    return draft.genera_dbor_from_rowlist(lacks_number ? CustomerOrderDraft::Number::next : terms.number);
}

// ---- To suppliers

static void take_address(RecordRef<DBAQ::Stored> head, const DestinationAddress& address)
{
    // These fields stand in the same order as the parts from address_on_card; a change to one list
    // needs the same change in the other.
    constexpr std::array fields {DBAQ::destination_name, DBAQ::destination_more_name,
        DBAQ::destination_address, DBAQ::destination_town, DBAQ::destination_postcode,
        DBAQ::destination_province};
    for (std::size_t i = 0; i < fields.size(); ++i)
        head.set(fields[i], address[i]);
}

static void take_place(RecordRef<DBAQ::Stored> head, const ContractPurchase& order, Place place)
{
    constexpr std::size_t office_code = 4;
    head.set(DBAQ::destination, order.destination);
    take_address(head, address_on_card(place));
    // Before confirmation the purchase order gets only the destination's code and address, without
    // contact, carrier or carriage.
    if (!order.confirmed)
        return;
    std::string remarks = contact_in_one_remark(place);
    // Four blanks take the place of the first four letters, so the rest keeps its position:
    // "1234#abc" becomes "    #abc". The length comes from first_letters because a letter may take
    // more than one byte. A shorter remark becomes just the blanks.
    if (order.hides_office_code)
        remarks = std::string(office_code, ' ') + remarks.substr(first_letters(remarks, office_code).size());
    head.set(DBAQ::remarks, remarks)
        .set(DBAQ::carrier_text, place[DBCF::CF1a])
        .set(DBAQ::delivery_terms, "")
        .set(DBAQ::carriage, carriage_to(place));
}

static bool add_row(PurchaseDraft& draft, const ContractRow& row, DayNumber delivery)
{
    if (row.article.starts_with('#'))
        return draft.add_text_row(row.text, row.printed_on), true;
    const TradeHead head(purchase_order_fields.head, draft.head().bytes());
    // The row's price is turned into the currency of this order's head, so the head must have its
    // currency before rows are added.
    const rules::LireEuro price = in_currency(row.price, {}, head, rules::Figure::unit_price);
    return draft.ro_to_acq(
        row.article, row.quantity, price, row.delivery ? row.delivery : delivery, [&](TradeRow made) {
            // The surcharge is emptied so that nothing is added to the contract's price. The row's
            // discount, cost and agent are not passed on to the supplier's order.
            made.set(&OfRow::surcharge, {});
            made.set(&OfRow::agreement, row.agreement);
            made.set(&OfRow::reference, row.reference);
        });
}

Result genera_dbaq_from_rowlist(const ContractPurchase& order)
{
    PurchaseDraft draft(order.supplier, order.type, order.date);
    RecordRef<DBAQ::Stored> head = draft.head();
    if (!order.destination.empty()) {
        const auto place = find_record(DBCF::by_code(order.destination));
        // A destination without a record gets its own refusal, while another failure to read is
        // returned as it is.
        if (!place)
            return place.missing() ? Result(refusal::order_without_place) : place.result;
        take_place(head, order, place);
    }
    // Comes after take_place, so an address given with the order replaces the one on the card.
    if (order.address)
        take_address(head, *order.address);
    head.set(DBAQ::delivery_date, order.delivery)
        .set(DBAQ::invoiced, order.invoiced)
        .set(DBAQ::agreement, order.agreement)
        .set(DBAQ::second_carrier_text, order.tag);
    if (!order.payment.empty()) {
        // The old payment is kept because take_payment needs it beside the new one, which is
        // already on the head by then.
        const std::string before = head[DBAQ::payment];
        head.set(DBAQ::payment, order.payment);
        take_payment({purchase_order_fields.head, head.bytes()}, before);
    }
    // Its prices are what he is paid: his usual discount has come off them.
    if (head[DBAQ::discount] == own_discount(find_record(DBCF::by_code(order.supplier))))
        head.set(DBAQ::discount, "");
    // An unconfirmed order stands with number 0 and is generated with at_confirmation; a confirmed
    // one takes the next number at once.
    if (!order.confirmed)
        head.set(DBAQ::number, 0);
    for (const ContractRow& row : order.rows) {
        if (!add_row(draft, row, order.delivery))
            return refusal::not_in_archive;
    }
    return draft.genera_dbaq_from_rowlist(order.confirmed ? OrderNumber::next : OrderNumber::at_confirmation);
}

}
