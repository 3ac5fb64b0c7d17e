/*
 * Gives the trade code shared with other kinds of document its view of a sales document: tables of
 * fields tell it where each value stands in the stored head and rows, and a `DocumentTrade` joins
 * them to one `Document`. Through that object the totals are worked out and written back into the
 * document's own head. Credit is judged afterwards, because it reads the total found there, and
 * the result is kept in the head as its credit state. The remaining functions find documents by
 * number, prepare new ones, and decide whether a stock reason, the fixed codes or a document's
 * state allow the next step.
 */
#include "norvo/sales/document.h"

#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/lists.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/last_prices.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "rules/account_code.h"
#include "rules/exposure.h"
#include "rules/stock.h"

#include <cstdlib>

using rules::DocumentKind;

namespace norvo {

// With `using namespace DBDF` the name after each `=` is the stored field and the one after the
// dot is the shared code's name for it. Of the advances and instalments just the first of each is
// named here; both advances are in `payments`.
static constexpr OfHead head_fields()
{
    using namespace DBDF;
    return {.type = type,
        .number = number,
        .suffix = suffix,
        .date = date,
        .party = party,
        .address = {name, more_name, address, town, postcode, province},
        .vat_number = vat_number,
        .office_code = office_code,
        .zone = zone,
        .group = group,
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
        .lire_rate = lire_rate,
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
        .stamps = stamps,
        .taxable = taxable,
        .vat = vat,
        .total = total,
        .first_advance = advance[0],
        .first_instalment = instalment[0],
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .party_as_on_card = party_as_on_card};
}

// The same for a row. Most names agree on both sides, but `printed_on` is read from the stored
// `flags`.
static constexpr OfRow row_fields()
{
    using namespace DBRI;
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
        .purchase_price = purchase_price,
        .sale_price = sale_price,
        .cost = cost,
        .printed_on = flags,
        .typed_terms = typed_terms,
        .copied_terms = copied_terms,
        .currency = currency,
        .returned_lot = returned_lot,
        .net_price = net_price,
        .price_with_vat = price_with_vat,
        .fiscal_quantity = fiscal_quantity,
        .fiscal_value = fiscal_value};
}

// Amounts that lie inside a group of fields are reached through `amount_in`, which takes the group
// and the member. Taxable amount and VAT of an advance are separate entries, so a further advance
// would need two.
static constexpr OfHead::Amount payments[] = {DBDF::down_payment, DBDF::cash_on_delivery, DBDF::interest,
    amount_in(DBDF::advance[0], DBDF::Advance::taxable), amount_in(DBDF::advance[0], DBDF::Advance::vat),
    amount_in(DBDF::advance[1], DBDF::Advance::taxable), amount_in(DBDF::advance[1], DBDF::Advance::vat),
    amount_in(DBDF::extra[0], DBDF::Extra::amount), amount_in(DBDF::extra[1], DBDF::Extra::amount)};

static constexpr OfHead::Text references[] = {DBDF::their_reference, DBDF::contact, DBDF::more_reference,
    DBDF::carrier_reference, DBDF::traceability, DBDF::remarks};

// The one table that all functions here pass on, whether they build a whole trade or just look at
// a head or a row. The last three entries are functions through which the shared code gets what is
// particular to sales.
constexpr TradeFields document_fields {.head = head_fields(),
    .row = row_fields(),
    .payments = payments,
    .references = references,
    .guards_cost = true,
    .price_paid = take_price_paid,
    .ordered_vat_code = ordered_vat_code,
    .commission_paid = commission_paid};

// The trade works on the bytes of `document` and not on a copy: what it calculates is in the
// document at once, and the document must outlive it. `*this` serves as its rows.
DocumentTrade::DocumentTrade(Document& document)
    : StoredRows(document.rows)
    , Trade(document_fields, document.head.bytes(), *this)
{
    // The member hides the function of the same name, hence the `norvo::`.
    keeps_rates = norvo::keeps_rates(document.head);
}

bool keeps_rates(DocumentHead head)
{
    return head[DBDF::confirmed] || head[DBDF::takes_back];
}

std::string reference_of(DocumentHead head)
{
    return fill_numdoc_from_fields(head[DBDF::number], head[DBDF::suffix]);
}

// `atoi` stops at the first character that is no digit, so 12/A looks for number 12 and a text
// without leading digits for 0. The scan therefore also meets documents with other suffixes, and
// the caller has to compare the whole reference.
KeyValue<DBDF::Stored> documents_numbered(const std::string& reference, DayNumber date)
{
    return DBDF::by_date(date, std::atoi(reference.c_str()));
}

// Date and number don't identify a note: other types, customers and suffixes can share them, so
// all three are compared. The first match wins; an empty record means that there is none.
Record<DBDF::Stored> note_of(const std::string& reference, DayNumber date, const std::string& party)
{
    for (const auto& document : scan(documents_numbered(reference, date)))
        if (kind_of(document) == DocumentKind::delivery_note && document[DBDF::party] == party
            && reference_of(document) == reference)
            return document;
    return {};
}

// ---- New documents

void make_draft(RecordRef<DBDF::Stored> head)
{
    // Clears what ties a head to invoices and transmissions, so that a head filled from another
    // document starts without them. Type, date and party are left as they are.
    head.set(DBDF::flags, 0)
        .set(DBDF::previous_year, zrt_udp.previous_year)
        .set(DBDF::invoice_number, 0)
        .set(DBDF::invoice_suffix, "")
        .set(DBDF::fetched_invoice, 0)
        .set(DBDF::work_invoice, 0)
        .set(DBDF::transmission, 0)
        .set(DBDF::kept, 0)
        .set(DBDF::payment_kind, 0)
        .set(DBDF::expenses_vat_code, "")
        .set(DBDF::expenses_vat_rate, {});
}

// The type must be in the head already: its record gives the kind, and then `take_type` fills in
// what depends on the type.
void take_document_type(RecordRef<DBDF::Stored> head)
{
    head.set(DBDF::kind, find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDTI]);
    take_type({document_fields.head, head.bytes()});
}

// The type goes in before `take_document_type`, which looks it up. The answers are set to no
// before that call too; afterwards they would overwrite whatever the type has put there.
Document new_document(std::string_view type, DayNumber date)
{
    Document document;
    make_draft(document.head);
    document.head.set(DBDF::type, type).set(DBDF::date, date).set(DBDF::credit_state, DBDF::within_credit);
    for (const auto& answer : {DBDF::charges_expenses, DBDF::groups_notes, DBDF::to_invoice, DBDF::intra_eu,
             DBDF::extras_at_due_dates})
        document.head.set(answer, false);
    take_document_type(document.head);
    return document;
}

// Not before the current year starts: with a year from 1 January, a proposed 30 December becomes 1
// January. A day after the year's end is not held back.
DayNumber proposed_date()
{
    return std::max(rules::proposed_day(), rules::settings().year().start);
}

// ---- Totals

Result total_document(Trade& document, rules::Totals& totals, DueDates due)
{
    // Taken before the calculation, which can replace the due dates in the head; the comparison
    // below needs the old ones.
    const auto before = due_dates_of(document.head);
    if (const Result added = Upd_Castle_and_Tot(document, totals, due); !added.ok())
        return added;
    const bool may_be_typed = due == DueDates::typed_stay && !before.empty()
        && (document.keeps_rates || allows_typed_due_dates(document.head));
    // Skipped in one case: the dates may be somebody's own and the calculation has left them
    // alone. New or changed dates have what is paid at once set apart again.
    if (!may_be_typed || !same_due_dates(document.head, before))
        set_apart_paid_at_once(RecordRef<DBDF::Stored>(document.head.bytes), totals);
    // Without VAT lines an empty one is stored, so that nothing remains of an earlier calculation.
    const rules::VatLine first
        = totals.summary.lines.empty() ? rules::VatLine() : totals.summary.lines.front();
    RecordRef<DBDF::Stored>(document.head.bytes)
        .set(DBDF::first_taxable, first.taxable)
        .set(DBDF::first_vat_code, first.vat_code.code)
        .set(DBDF::first_vat, first.vat);
    return 0;
}

// The totals themselves are dropped here; what the caller gets is the updated head. The rows are
// brought up to date first, since the totals are made from them.
Result total_document(Document& document, DueDates due)
{
    DocumentTrade trade(document);
    aggiorna_sip_dopo_dfsc(trade);
    rules::Totals totals;
    return total_document(trade, totals, due);
}

// Works on its own copy of the document, so the caller's stays unchanged whatever the calculation
// writes.
Result totals_of(Document document, rules::Totals& totals)
{
    DocumentTrade trade(document);
    find_terms(trade);
    const Result calculated = _upd_Castle_and_Tot(trade, totals);
    // Due dates that the document holds replace the calculated ones: if the terms give two dates
    // and the document has one, the result has that one.
    if (auto due = due_dates_of(trade.head); calculated.ok() && !due.empty())
        totals.due = std::move(due);
    return calculated;
}

// One entry for each row in the same order, so an index into `document.rows` fits here too. The
// discount of the head is passed through `whole_discount_for`, which decides by the row's typed
// terms.
std::vector<rules::RowValues> fill_statinfodata(const Document& document)
{
    std::vector<rules::RowValues> values;
    for (Record<DBRI::Stored> row : document.rows)
        values.push_back(row_values(price_of({document_fields.row, row.bytes()}),
            whole_discount_for(row[DBRI::typed_terms], document.head[DBDF::discount])));
    return values;
}

// `TradeHead` is given a local copy of the bytes, which keeps the caller's head out of its reach.
rules::ExchangeRates exchange_of(DocumentHead head)
{
    Record<DBDF::Stored> copy(head.bytes());
    return exchange_of(TradeHead {document_fields.head, copy.bytes()});
}

bool lacks_rate(DocumentHead head)
{
    return rules::is_foreign(head[DBDF::currency])
        && in_account_currency(exchange_of(head).rates).sign() == 0;
}

rules::Collection collection_of(DocumentHead head)
{
    const auto extra = [&](std::size_t i) { return head[DBDF::extra[i]][DBDF::Extra::amount]; };
    rules::OtherPayments others {sum(extra(0), extra(1)), head[DBDF::extras_at_due_dates],
        head[DBDF::down_payment], head[DBDF::cash_on_delivery]};
    // The amount moves from one field to the other and isn't counted twice: a deposit of 20 with
    // 50 on delivery becomes a deposit of 70 and 0 on delivery.
    if (is_invoice_of_notes(head))  // whose goods were paid for at the door
        others.deposit = sum(others.deposit, std::exchange(others.on_delivery, rules::LireEuro()));
    return calcola_inscad_e_dapag(payment_of(head).value_or(rules::Payment()), head[DBDF::total], others);
}

// ---- Credit

rules::LireEuro exposure_of(DocumentHead stored)
{
    // A confirmed document that makes bills weighs with its whole total in the currency of the
    // accounts, any other with what is still to be invoiced of it.
    return stored[DBDF::confirmed] && makes_bills(kind_of(stored))
        ? do_changeval(exchange_of(stored), stored[DBDF::total])
        : still_to_invoice(stored);
}

rules::LireEuro still_to_invoice(DocumentHead stored)
{
    const rules::LireEuro amount = rules::still_to_invoice(stored);
    // Goods that come back lower the exposure: 100 still to invoice on a return count as -100.
    return amount != rules::LireEuro() && is_return(stored[DBDF::causal]) ? -amount : amount;
}

static bool is_over_credit(
    DocumentHead head, DocumentHead stored, RemainingCredit& credit, const rules::LireEuro& issued)
{
    const auto customer = find_record(DBCF::by_code(head[DBDF::party]));
    if (!customer || rules::is_supplier(customer[DBCF::CFCD]))
        return false;
    // Asked before the kind of document, so a blocked customer is over credit even with a credit
    // note and whatever the amount.
    if (customer[DBCF::CFfs] == lfid::blocked)
        return true;
    if (kind_of(head) == DocumentKind::credit_note || is_return(head[DBDF::causal]))  // owed less by it
        return false;
    const rules::LireEuro total = do_changeval(exchange_of(head), head[DBDF::total]);
    rules::LireEuro left = sum(credit.of(customer), -sum(total, issued));
    // The remaining credit already counts the document as it was stored, so that part is given
    // back. With 1000 left, a stored exposure of 300, a new total of 1200 and nothing in `issued`,
    // 1000 - 1200 + 300 leaves 100. If the customer was changed, the old exposure belongs to
    // somebody else and stays out.
    if (stored[DBDF::party] == head[DBDF::party])
        left = sum(left, exposure_of(stored));
    // Using up the credit exactly is still within it.
    return in_account_currency(left).sign() < 0;
}

bool is_watched(DocumentHead head)
{
    return is_watched(find_record(DBCF::by_code(head[DBDF::party])));
}

bool is_watched(RecordView<DBCF::Stored> customer)
{
    return !rules::is_supplier(customer[DBCF::CFCD])
        && (company_status()[SYST::checks_credit] || !customer.blank(DBCF::CFFI)
            || customer[DBCF::CFfs] == lfid::blocked);
}

// Credit that somebody granted stays granted. Otherwise the state is decided anew each time and
// can go either way, so the head needs its final total before this call. One `credit` can be
// passed for several documents.
void update_dfsf(
    RecordRef<DBDF::Stored> head, DocumentHead stored, RemainingCredit& credit, const rules::LireEuro& issued)
{
    if (head[DBDF::credit_state] != DBDF::credit_granted)
        head.set(DBDF::credit_state,
            is_over_credit(head, stored, credit, issued) ? DBDF::over_credit : DBDF::within_credit);
}

void update_dfsf(RecordRef<DBDF::Stored> head, DocumentHead stored, const rules::LireEuro& issued)
{
    RemainingCredit afresh;
    update_dfsf(head, stored, afresh, issued);
}

}

Result ckcaus(DocumentKind kind, RecordView<TBCM::Stored> record)
{
    using enum DocumentKind;
    const rules::Causal causal = rules::causal_of(record);
    bool suits = true;
    // This type of movement is decided first: a credit note with it suits without being a return.
    // Kinds that no branch names suit with any other reason.
    if (causal.type == rules::MovementType::sale_to_fetch)
        suits = is_sales_invoice(kind) || kind == pro_forma || kind == credit_note;
    else if (kind == credit_note)
        suits = causal.is_return();
    else if (is_sales_invoice(kind)
        || (kind == fiscal_receipt && !norvo::is_on(norvo::program_option::reseller)))
        suits = tipo_mov_mag(causal) == DBMV::unload && !record.denies(TBCM::CMBF);
    return suits ? 0 : refusal::unsuitable_stock_reason;
}

// Nothing is required of a company that doesn't post to its accounts. The codes for bills and for
// closing invoices count only when the company uses these, the others always.
Result chkfattfix()
{
    const auto status = norvo::company_status();
    if (!status[SYST::posts_to_accounts])
        return 0;
    const auto codes = norvo::fixed_codes();
    const auto account = [&](const auto& field) { return has_record(DBSK::by_code(codes[field])); };
    const auto reason = [&](const auto& field) { return has_record(TBCC::by_code(codes[field])); };
    using namespace TBXF;
    const std::array accounts {FXIV, FXIA, FXC[0], FXSI, FXST, FXSB, FXIN, FXSV};
    // Announces the accounts together before the first is looked up, so that a client waits once
    // and not for each.
    for (const auto& field : accounts)
        database::will_find(DBSK::by_code(codes[field]));
    const bool complete = std::ranges::all_of(accounts, account)
        && (status[SYST::transfers_bills] == 0 || (reason(FXGC) && account(FXRB) && account(FXTR)))
        && (status[SYST::closes_invoices] == 0 || (reason(FXPA) && account(FXVC)))
        && has_record(TBAI::by_code(codes[excluded_vat_rate]));
    return complete ? 0 : refusal::invoice_codes_missing;
}

// The draft comes first: an unconfirmed document is one even if it is meant to be invoiced.
DocumentState get_stato_docfisc(norvo::DocumentHead head)
{
    if (!head[DBDF::confirmed])
        return DocumentState::draft;
    return rules::waits_for_invoice(head) ? DocumentState::to_invoice : DocumentState::closed;
}
