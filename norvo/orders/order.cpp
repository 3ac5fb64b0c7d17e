/*
 * Holds what orders to customers and orders to suppliers have in common, and where they differ.
 * The tables at the top map the roles that the trade code works with to the fields of each side's
 * records, so the same code can fill and price both. New orders start from a side's own proposals
 * and then take what their type says. The remaining functions read figures from an order: what is
 * open or evaded and its value, the advances, the number it is recalled by and its deposit.
 */
#include "norvo/orders/order.h"

#include "common/stock.h"
#include "database/records.h"
#include "norvo/orders/order_prices.h"
#include "norvo/sales/document.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/parts_of_work.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "records/TBCM.h"
#include "rules/evaded_value.h"

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

// ---- Roles

static constexpr OfHead customer_head()
{
    using namespace DBOR;
    // Only the first instalment and the first advance have a role; the second advance is reached
    // through DBOR directly. A new role must be placed where OfHead declares it, as designated
    // initializers have to follow that order.
    return {.type = type,
        .number = number,
        .suffix = suffix,
        .date = date,
        .party = party,
        .address = {name, more_name, address, town, postcode, province},
        .vat_number = vat_number,
        .office_code = office_code,
        .destination = destination,
        .destination_address = {destination_name, destination_more_name, destination_address,
            destination_town, destination_postcode, destination_province},
        .discount = discount,
        .agent = agent,
        .price_list = price_list,
        .agreement = agreement,
        .payment = payment,
        .bank = bank,
        .our_bank = our_bank,
        .reason = reason,
        .currency = currency,
        .exchange_rate = exchange_rate,
        .charges_expenses = charges_expenses,
        .groups_notes = groups_notes,
        .to_invoice = to_invoice,
        .intra_eu = intra_eu,
        .causal = causal,
        .transport_reason = transport_reason,
        .from_warehouse = from_warehouse,
        .to_warehouse = to_warehouse,
        .from_deposit = from_deposit,
        .to_deposit = to_deposit,
        .carried_by = carried_by,
        .transport_mode = transport_mode,
        .parcels = parcels,
        .carrier = carrier,
        .carrier_text = carrier_text,
        .second_carrier = second_carrier,
        .second_carrier_text = second_carrier_text,
        .delivery_terms = delivery_terms,
        .delivery_text = delivery_text,
        .weight = weight,
        .packing = packing,
        .transport = transport,
        .collection = collection,
        .other_expenses = other_expenses,
        .total = total,
        .first_instalment = instalment[0],
        .first_paid_advance = advance[0],
        .paid_deposit = down_payment,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .party_as_on_card = party_as_on_card};
}

static constexpr OfRow customer_row()
{
    using namespace DBRO;
    // Account, category, agent, commissions and cost have a role here but none in the supplier's
    // row, so code that serves both sides can't count on them.
    return {.article = article,
        .description = description,
        .unit = unit,
        .quantity = quantity,
        .price = price,
        .discount = discount,
        .surcharge = surcharge,
        .vat_code = vat_code,
        .vat_rate = vat_rate,
        .article_id = article_id,
        .account = account,
        .reference = reference,
        .category = category,
        .typology = typology,
        .agreement = agreement,
        .agent = agent,
        .fixed_commission = fixed_commission,
        .variable_commission = variable_commission,
        .purchase_price = DBRO::purchase_price,
        .sale_price = sale_price,
        .cost = cost,
        .printed_on = flags,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .currency = currency,
        .net_price = net_price,
        .price_with_vat = price_with_vat,
        .net_total = net_total,
        .fiscal_quantity = fiscal_quantity,
        .fiscal_value = fiscal_value};
}

// The goods don't go to the supplier, and the charge for the collection is his to say: neither has a role.
static constexpr OfHead purchase_head()
{
    using namespace DBAQ;
    // The answer on charging expenses has no role here, so it is set through
    // DBAQ::charges_expenses, both in the proposal below and in a purchase draft. The role of the
    // delivery text falls to the field carriage.
    return {.type = type,
        .number = number,
        .suffix = suffix,
        .date = date,
        .party = party,
        .address = {name, more_name, address, town, postcode, province},
        .vat_number = vat_number,
        .discount = discount,
        .price_list = price_list,
        .agreement = agreement,
        .payment = payment,
        .bank = bank,
        .our_bank = our_bank,
        .reason = reason,
        .currency = currency,
        .exchange_rate = exchange_rate,
        .causal = causal,
        .from_warehouse = from_warehouse,
        .to_warehouse = to_warehouse,
        .from_deposit = from_deposit,
        .to_deposit = to_deposit,
        .carried_by = carried_by,
        .transport_mode = transport_mode,
        .carrier = carrier,
        .carrier_text = carrier_text,
        .second_carrier_text = second_carrier_text,
        .delivery_terms = delivery_terms,
        .delivery_text = carriage,
        .packing = packing,
        .transport = transport,
        .collection = collection,
        .other_expenses = other_expenses,
        .total = total,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .party_as_on_card = party_as_on_card};
}

static constexpr OfRow purchase_row()
{
    using namespace DBRA;
    // The purchase account has no role, so whoever adds a row must write DBRA::account directly,
    // as PurchaseDraft does.
    return {.article = article,
        .description = description,
        .unit = unit,
        .quantity = quantity,
        .price = price,
        .discount = discount,
        .surcharge = surcharge,
        .vat_code = vat_code,
        .vat_rate = vat_rate,
        .article_id = article_id,
        .reference = reference,
        .agreement = agreement,
        .printed_on = flags,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .currency = currency,
        .net_price = net_price,
        .price_with_vat = price_with_vat,
        .net_total = net_total,
        .fiscal_quantity = fiscal_quantity,
        .fiscal_value = fiscal_value};
}

// An advance counts as two amounts, taxable and VAT: with the down payment and the cash on
// delivery, two advances make six entries. The advances are listed by index, so another one
// wouldn't be included by itself.
static constexpr OfHead::Amount customer_payments[] = {DBOR::down_payment, DBOR::cash_on_delivery,
    amount_in(DBOR::advance[0], DBOR::Advance::taxable), amount_in(DBOR::advance[0], DBOR::Advance::vat),
    amount_in(DBOR::advance[1], DBOR::Advance::taxable), amount_in(DBOR::advance[1], DBOR::Advance::vat)};

static constexpr OfHead::Text customer_references[]
    = {DBOR::their_reference, DBOR::web_reference, DBOR::contact, DBOR::more_reference, DBOR::telephone,
        DBOR::ticket, DBOR::public_document, DBOR::traceability, DBOR::remarks};
static constexpr OfHead::Text supplier_references[] = {DBAQ::remarks};

// Guards the cost and has its own way to take an agreement, neither of which the purchase fields
// set.
constexpr TradeFields customer_order_fields {.head = customer_head(),
    .row = customer_row(),
    .payments = customer_payments,
    .references = customer_references,
    .guards_cost = true,
    .agreement = take_order_agreement,
    .counts_on_later_rows = true,
    .keeps_last_band = true};
// The price function is the one for orders made by hand or otherwise through these fields;
// PurchaseDraft puts another in its place and keeps head and row.
constexpr TradeFields purchase_order_fields {.head = purchase_head(),
    .row = purchase_row(),
    .references = supplier_references,
    .buys = true,
    .price = price_for_purchase};

// ---- A new one

static void propose(Record<DBOR::Stored>& head)
{
    head.set(DBOR::evasion, DBOR::into_document).set(DBOR::groups_orders, true);
    // The type proposed for the evasion is looked up between these two kinds of document, not
    // among the orders.
    head.set(DBOR::evasion_type, first_type(DocumentKind::delivery_note, DocumentKind::invoice_with_receipt));
    for (const auto& answer : {DBOR::charges_expenses, DBOR::groups_notes, DBOR::to_invoice, DBOR::intra_eu})
        head.set(answer, false);
}

// The company is invoiced, and gets the goods at its own address unless it has one for deliveries.
static void propose(Record<DBAQ::Stored>& head)
{
    using namespace DBAQ;
    using namespace TBUT;
    const auto company = company_record();
    head.set(invoiced_name, company[UTDE]).set(invoiced_address, company[UTin]);
    head.set(invoiced_town, company[UTlo]).set(invoiced_postcode, company[UTcp]);
    head.set(invoiced_province, company[UTpr]).set(charges_expenses, false);
    // One field decides for the whole address, so that two addresses are never mixed. If the
    // delivery address has a name but no town, the town is left as it is there and isn't filled
    // from the company's own.
    const bool elsewhere = !company.blank(UTD1);
    head.set(destination_name, company[elsewhere ? UTD1 : UTDE])
        .set(destination_address, company[elsewhere ? UTID : UTin])
        .set(destination_town, company[elsewhere ? UTLD : UTlo])
        .set(destination_postcode, company[elsewhere ? UTCD : UTcp])
        .set(destination_province, company[elsewhere ? UTPD : UTpr]);
    // The code and the second name exist only for a separate delivery address; otherwise they stay
    // as they were in the new record.
    if (elsewhere)
        head.set(destination, company[UTKD]).set(destination_more_name, company[UTD2]);
}

template <class Side> std::string proposed_type()
{
    // The same kind is given at both ends, which leaves only types of that kind.
    return first_type(Side::document, Side::document);
}

// Side selects the record, the proposal and the role table. The order comes back in memory only:
// nothing is written here, and it has no party yet.
template <class Side> Record<typename Side::Head> new_order(DayNumber date)
{
    Record<typename Side::Head> order;
    order.set(Side::state, lors::to_confirm).set(Side::partial_evasion, true);
    propose(order);
    // A view on the order's own bytes, so what is set through it lands in the record that is
    // returned.
    const TradeHead head(Side::fields.head, order.bytes());
    head.set(&OfHead::date, date);
    head.set(&OfHead::type, proposed_type<Side>());
    // Must follow the setting of the type, as the head is all it is given. It also runs after the
    // proposals, so whatever it writes prevails over them.
    take_type(head);
    return order;
}

// ---- Figures

LireEuro value_left(RecordView<DBRO::Stored> row)
{
    const rules::RowQuantity open = rules::open_in_row<Selling>(row);
    const LireEuro net = row[DBRO::net_price];
    // The price of the rest applies only if all three hold: something positive is open, a
    // difference was recorded, and the row is charged by amounts. Other rows, with nothing or a
    // negative quantity open too, are worth the open quantity at the net price.
    return open.sign() > 0 && !row.blank(DBRO::evaded_difference) && is_charged_by_amounts(row)
        ? price_of_rest(row, open.typed(), net)
        : open.at(net);
}

LireEuro value_left(RecordView<DBRA::Stored> row)
{
    // Supplier rows have no case of charging by amounts, so the open quantity at the net price is
    // enough.
    return rules::open_in_row<Buying>(row).at(row[DBRA::net_price]);
}

// Adds up, row by row, the pieces and the value that are open and those evaded. The rows are read
// as records of Side, so the trade must belong to an order of that side, and the totals must be of
// the same order.
template <class Side> OrderProgress progress_of(const Trade& order, const rules::Totals& totals)
{
    OrderProgress progress;
    bool all_arrives = true;
    for (std::size_t i = 0; i < order.row_count(); ++i) {
        const TradeRow row = order.row(i);
        // Rows without a VAT code are passed over like blank ones: they add nothing, and don't
        // keep the order from having all arrived.
        if (is_blank(row) || row[&OfRow::vat_code].empty())
            continue;
        const RecordView<typename Side::Row> line {row.bytes};
        const rules::RowQuantity open = rules::open_in_row<Side>(line);
        progress.open = progress.open + rules::open_pieces<Side>(line);
        progress.open_value = sum(progress.open_value, value_left(line));
        // The evaded quantity is turned into pieces by the row's unit before it is added, as rows
        // may be in different units.
        progress.evaded = progress.evaded + rules::unit_of<Side>(line).pieces_in(line[Side::evaded]);
        progress.evaded_value = sum(progress.evaded_value, rules::evaded_value<Side>(line));
        // One row is enough to make this false: something still open, a mark as not evadable, or a
        // recorded difference.
        all_arrives = all_arrives && open.sign() == 0 && line.blank(Side::not_evadable)
            && line.blank(Side::evaded_difference);
    }
    // What has all arrived is worth what was ordered, without the cents that rounded unit prices lose.
    if (Side::purchases && all_arrives && progress.evaded.sign() != 0)
        progress.evaded_value = sum(totals.taxable, -expenses_of(order.head).total());
    return progress;
}

LireEuro advance_of(RecordView<DBOR::Stored> order, std::size_t index)
{
    const auto advance = order[DBOR::advance[index]];
    // The advance with its VAT: 100.00 taxable and 22.00 VAT give 122.00.
    return sum(advance[DBOR::Advance::taxable], advance[DBOR::Advance::vat]);
}

// Who pays the VAT to the state has paid theirs there, too.
LireEuro advances_of(RecordView<DBOR::Stored> order)
{
    // Read once, as the order's reason holds for all its advances. Advances of 100.00 plus 22.00
    // and 50.00 plus 11.00 come to 183.00, or to 150.00 where the payment is split.
    const bool without_vat = splits_payment(order[DBOR::reason]);
    LireEuro paid;
    for (std::size_t i = 0; i < DBOR::advance.size(); ++i)
        paid
            = sum(paid, without_vat ? order[DBOR::advance[i]][DBOR::Advance::taxable] : advance_of(order, i));
    return paid;
}

bool has_second_advance(RecordView<DBOR::Stored> order)
{
    // A date or a taxable amount makes it an advance. A number alone doesn't, because
    // purchase_behind reads that as something else.
    const auto place = order[DBOR::advance[1]];
    return !place.blank(DBOR::Advance::date) || !place.blank(DBOR::Advance::taxable);
}

// The place of the second advance serves two ends: when it holds no advance, its number is that of
// the purchase behind the order. The answer is 0 if an advance is there, so that its number isn't
// taken for a purchase.
std::int32_t purchase_behind(RecordView<DBOR::Stored> order)
{
    return has_second_advance(order) ? 0 : order[DBOR::advance[1]][DBOR::Advance::number];
}

void take_older_carriage(TradeHead order, RecordView<DBCF::Stored> party)
{
    // Terms on the party's card come first; the older field is looked at only when there are none.
    if (!party.blank(DBCF::delivery_terms))
        return;
    const std::int32_t carriage = party[DBCF::carriage];
    // Any other value leaves the delivery text of the order untouched.
    if (carriage == DBCF::franco || carriage == DBCF::assegnato)
        order.set(&OfHead::delivery_text, carriage == DBCF::franco ? "Franco" : "Assegnato");
}

// Uses the credit check made for documents: party, total and credit state are put into a temporary
// document, and only the state is copied back. The document itself is never stored here.
void update_orsf(RecordRef<DBOR::Stored> order, RemainingCredit& credit)
{
    Record<DBDF::Stored> document;
    document.set(DBDF::party, order[DBOR::party]);
    // The total is converted with the order's own rates before it is compared as a document's.
    document.set(DBDF::total, do_changeval({.rates = rates_of(order)}, order[DBOR::total]));
    document.set(DBDF::credit_state, order[DBOR::credit_state]);
    update_dfsf(document, Record<DBDF::Stored>(), credit);
    order.set(DBOR::credit_state, document[DBDF::credit_state]);
}

std::int32_t recall_number(RecordView<DBOR::Stored> order)
{
    // The setting chooses the field, so a number shown to the user must be looked up under the
    // same setting.
    return order[calls_orders_by_internal_number() ? DBOR::internal_number : DBOR::number];
}

std::int32_t recall_number(RecordView<DBAQ::Stored> order)
{
    // Any setting other than by order number means the internal number. Customers' orders follow a
    // different setting, so the two sides may differ.
    const bool by_own = company_status()[SYST::supplier_order_recall] == SYST::by_order_number;
    return order[by_own ? DBAQ::number : DBAQ::internal_number];
}

std::string deposit_of(RecordView<DBOR::Stored> order)
{
    const std::string own = order[DBOR::from_deposit];
    // The deposit written in the order wins; the causal's is used only when there is none. For a
    // customer it is the one the goods leave from.
    return own.empty() ? find_record(TBCM::by_code(order[DBOR::causal]))[TBCM::from_deposit] : own;
}

std::string deposit_of(RecordView<DBAQ::Stored> order)
{
    const std::string own = order[DBAQ::to_deposit];
    // As for customers, but with the deposit that the goods arrive in.
    return own.empty() ? find_record(TBCM::by_code(order[DBAQ::causal]))[TBCM::to_deposit] : own;
}

// The templates are defined in this source, so other sources can link only to the versions named
// here. A further side would need its own lines.
template std::string proposed_type<Selling>();
template std::string proposed_type<Buying>();
template Record<DBOR::Stored> new_order<Selling>(DayNumber);
template Record<DBAQ::Stored> new_order<Buying>(DayNumber);
template OrderProgress progress_of<Selling>(const Trade&, const rules::Totals&);
template OrderProgress progress_of<Buying>(const Trade&, const rules::Totals&);

}
