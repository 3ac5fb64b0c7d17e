/*
 * Turns invoices and credit notes into journal entries and tells beforehand whether that will
 * work. figures_of() computes totals, exchange and journal parts into a Figures, on which posting,
 * its checks and the receivable rest. create_pn_from_df() then writes the VAT entry, its centre
 * movements and the collection of what is paid at once, in that order and in one transaction. For
 * a company that doesn't post to accounts, posting and its check answer 0, which is success. The
 * remaining functions judge whether VAT was charged, or left out, where it deserves a warning.
 */
#include "norvo/sales/document_entry.h"

#include "common/abroad.h"
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/vat_cards/vat_tables.h"
#include "norvo/cards/handed_over.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/registry.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "records/DBBZ.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "records/TBTD.h"
#include "rules/declared_goods.h"
#include "rules/evasion.h"

#include <set>

namespace norvo {

using rules::DocumentKind;
using rules::PaymentKind;

namespace {

// Filled by figures_of() in one go. The parts are computed from the totals and the exchange, so
// the three belong to the same document and shouldn't be mixed.
struct Figures {
    rules::Totals totals;
    rules::ExchangeRates exchange;
    rules::JournalParts parts;
};

// What has no article goes with the other goods of its VAT code, or else where the sales of new articles go.
// Nothing is sold with what comes off: the tax that a customer withholds has an account of its own.
void give_accounts(const Document& document, std::vector<rules::RevenueRow>& rows)
{
    // A row can lend its account when it has one and its value isn't zero; a line of mere text or
    // a gift can't.
    const auto takes_others = [](const rules::RevenueRow& row) {
        return !row.account.empty() && row.values.unit_value != rules::LireEuro();
    };
    // Judged by the whole amount in the currency of the accounts, so a negative quantity counts as
    // much as a negative price.
    const auto comes_off = [](const rules::RevenueRow& row) {
        return in_account_currency(amount_of(row.values.quantity, row.values.unit_value)).sign() < 0;
    };
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const auto goes_along = [&](const rules::RevenueRow& other) {
            // A deduction may go along with any row of its VAT code, but goods can't go along with
            // a deduction. A row with an account and a value also meets this test against itself
            // and so keeps its own account.
            return other.vat_code == rows[i].vat_code && takes_others(other)
                && (comes_off(rows[i]) || !comes_off(other));
        };
        // Example: a row without article is worth 10, and the only other row of its code is a
        // deduction of 3 with an account. None will take it, so it gets the fixed sales account.
        // The rows match those of the document by index, which is why both are read with i.
        if (!rules::names_article(document.rows[i][DBRI::article]) && std::ranges::none_of(rows, goes_along))
            rows[i].account = fixed_codes()[TBXF::article_sales_account];
    }
}

// An advance that its invoice has booked among the debts comes off there: the goods are sold for all they
// cost.
std::string debt_of(RecordView<DBDF::Advance::Stored> advance)
{
    // An empty answer means that no debt account was found: the advance names no document, its
    // invoice can't be read, or the accounts there leave a doubt.
    if (advance.blank(DBDF::Advance::document))
        return {};
    Document invoice;
    const auto found = find_record(DBDF::by_internal_number(advance[DBDF::Advance::document]));
    if (!found || !read_card(found.id, invoice).ok())
        return {};
    const auto has_its_code
        = [&](const auto& row) { return row[DBRI::vat_code] == advance[DBDF::Advance::vat_code]; };
    // When no row of the advance's invoice has its VAT code, the code tells nothing about the
    // rows, and then all those with an account are looked at.
    const bool has_code_of_goods = std::ranges::none_of(invoice.rows, has_its_code);
    std::set<std::string> accounts;
    for (const auto& row : invoice.rows)
        if (!row.blank(DBRI::account) && (has_code_of_goods || has_its_code(row)))
            accounts.insert(row[DBRI::account]);
    // One distinct account is needed, and it has to be among the liabilities. Two rows on the same
    // account still count as one, while two different accounts give an empty answer.
    const bool is_debt = accounts.size() == 1 && gettipoconto(*accounts.begin()) == lskt::liabilities;
    return is_debt ? *accounts.begin() : "";
}

// The totals come first because the journal parts are derived from them, and a failure there ends
// the work. A row without account isn't a failure here: it is noted in the parts, and each caller
// decides what to do about it.
Result figures_of(const Document& document, Figures& figures)
{
    if (const Result added = totals_of(document, figures.totals); !added.ok())
        return added;
    std::vector<rules::RevenueRow> rows;
    for (const auto& row : document.rows)
        rows.push_back(
            {row[DBRI::vat_code], row[DBRI::account], {row[DBRI::fiscal_quantity], row[DBRI::fiscal_value]}});
    give_accounts(document, rows);
    const auto codes = fixed_codes();
    const rules::ExpenseAccounts accounts {codes[TBXF::FXSI], codes[TBXF::FXST], codes[TBXF::FXIN],
        codes[TBXF::FXSV], codes[TBXF::FXSB], codes[TBXF::excluded_vat_rate]};
    Record<DBDF::Stored> copy = document.head;
    rules::DocumentConditions conditions = conditions_of({document_fields.head, copy.bytes()});
    // Conditions and head keep the advances in the same order, so the index alone pairs them. The
    // account has to be set before journal_parts() spreads the amounts.
    for (std::size_t i = 0; i < conditions.advances.size(); ++i)
        conditions.advances[i].account = debt_of(document.head[DBDF::advance[i]]);
    figures.exchange = conditions.exchange;
    figures.parts = journal_parts(rows, conditions, figures.totals, accounts);
    return 0;
}

// The beginning that the VAT entry and the collection share, so that both carry the same date,
// reference and traceability.
JournalEntry entry_of(DocumentHead head, int type, std::string_view reason)
{
    JournalEntry entry = new_entry(type, reason, head[DBDF::date]);
    entry.head.set(DBPN::document, reference_of(head)).set(DBPN::traceability, head[DBDF::traceability]);
    return entry;
}

// A document that keeps its rates has them in the register too, whatever the table says by now.
VatTerms terms_on_document(const std::string& vat_code, const rules::VatSummary& summary)
{
    // The terms come from the table, and only the rate gives way to the one in the document's
    // totals. A code without a line there keeps the rate of the table.
    VatTerms terms = vat_terms(vat_code);
    if (const auto* const line = summary.line_of(vat_code))
        terms.rate = line->vat_code.rate;
    return terms;
}

JournalEntry vat_entry(DocumentHead head, const Figures& figures)
{
    const rules::JournalParts& parts = figures.parts;
    using Answer = stored::As<bool>;
    // Decides the type of the entry as well as its amounts in foreign currency. For other sales
    // the currency stays blank and that amount zero.
    const bool intra_eu = rules::is_sold_within_union(head);
    JournalEntry entry = entry_of(head, intra_eu ? DBPN::intra_eu : DBPN::invoice, head[DBDF::reason]);
    entry.head.set(DBPN::terms, head[DBDF::payment])
        .set(DBPN::agent, head[DBDF::agent])
        .set(DBPN::currency, intra_eu ? head[DBDF::currency] : "")
        .set(DBPN::document_mark, head[DBDF::public_variation] ? Answer::yes : Answer::no);
    entry.party = head[DBDF::party];
    entry.open_item = head[DBDF::open_item];
    entry.instalments = parts.due;
    // Each part becomes one VAT row, with its amounts turned into the currency of the accounts.
    // One part on an account of assets is enough to mark the whole entry.
    for (const rules::JournalPart& part : parts.parts) {
        entry.vat_rows.push_back(
            {part.account, in_account_currency(part.taxable), part.vat_code, in_account_currency(part.vat),
                intra_eu ? in_account_currency(part.taxable_in_currency) : rules::Dec(), {},
                terms_on_document(part.vat_code, figures.totals.summary)});
        if (find_record(DBSK::by_code(part.account))[DBSK::of_assets])
            entry.head.set(DBPN::names_asset);  // who saves it is asked which one was sold
    }
    return entry;
}

struct Collected {
    std::string account;
    std::string reason;
};

// Nothing comes back unless the company's settings ask for a second entry. Bills are tried first;
// when their transfer is switched off they reach the test for cash below, fail it and are left
// open.
std::optional<Collected> collected_at_once(DocumentHead head)
{
    const auto status = company_status();
    const auto codes = fixed_codes();
    // When the payment isn't found, the kind of a default Payment decides.
    const PaymentKind kind = payment_of(head).value_or(rules::Payment()).kind;
    if (status[SYST::transfers_bills] != 0 && is_paid_by_bills(kind)) {
        if (kind == PaymentKind::direct_debit)
            return Collected {codes[TBXF::FXRD], codes[TBXF::direct_debit_reason]};
        // Direct debits have a reason of their own. Bank receipts and the other bills share one
        // and differ in their account.
        return Collected {
            codes[kind == PaymentKind::bank_receipt ? TBXF::FXRB : TBXF::FXTR], codes[TBXF::FXGC]};
    }
    if (status[SYST::closes_invoices] == 0 || kind != PaymentKind::cash)
        return {};
    const std::string bank = find_record(DBBZ::by_code(head[DBDF::our_bank]))[DBBZ::BZs1];
    // The bank's own account is used only if the setting asks for it and the bank on the document
    // has one. In every other case the fixed account takes the money.
    return Collected {
        status[SYST::bank_subaccount] != 0 && !bank.empty() ? bank : codes[TBXF::FXVC], codes[TBXF::FXPA]};
}

// Where another installation keeps the journal, entries go there and aren't stored here.
bool hands_entries_over()
{
    constexpr std::int32_t exported = 2;
    // The setting is made of bits: 2 and 3 hand the entries over, 1 doesn't.
    return (company_status()[SYST::posting_to_accounts] & exported) != 0;
}

// Builds a card of the journal in memory, with the bytes of the converted head and one added row
// for each stored row, and hands it over together with the head of the document. Nothing is
// written to the journal here.
Result hand_entry_over(const JournalEntry& entry, DocumentHead document)
{
    database::StoredEntry stored;
    if (const Result made = to_stored(entry, stored); !made.ok())
        return made;
    const archinfo& journal = *getnamedarchinfo(DBPN::code);
    Card card(journal);
    std::ranges::copy(stored.head.bytes(), card.bytes().begin());
    for (const auto& row : stored.rows)
        std::ranges::copy(row.bytes(), card.add_row().begin());
    return hand_over(journal, card, document.bytes());
}

// The VAT entry and the collection both pass through here, so they can't end up in two different
// journals.
Result post(JournalEntry& entry, DocumentHead document)
{
    return hands_entries_over() ? hand_entry_over(entry, document) : write_entry(entry);
}

Result write_collection(DocumentHead head, const rules::Dec& owed)
{
    // Credit notes get no collection, whatever their terms of payment say.
    const auto collected
        = kind_of(head) == DocumentKind::credit_note ? std::nullopt : collected_at_once(head);
    // With 20 owed to the customer on terms of bank receipt, nothing is written, since no bill can
    // be drawn for it. In cash the entry is made with -20. Having nothing to write is answered
    // with 0, like success.
    const bool has_no_bill = owed.sign() < 0 && !is_paid_in_cash(head);  // what is owed to him stays his
    if (!collected || owed.sign() == 0 || has_no_bill)
        return 0;
    JournalEntry entry = entry_of(head, DBPN::general, collected->reason);
    entry.rows.push_back({collected->account, head[DBDF::party],
        database::item_reference(head[DBDF::date], reference_of(head)), owed, owed, {}});
    return post(entry, head);
}

Result check_figures(const Document& document, Figures& figures)
{
    // The fixed codes are brought up to date before figures_of() picks accounts from them.
    if (const Result read = ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes); !read.ok())
        return read;
    const int kind = ReadCausCont(document.head[DBDF::reason]);
    // The reason has to suit the kind of document: that of a credit note for credit notes, that of
    // a sales invoice for everything else that is posted.
    if (kind
        != (kind_of(document.head) == DocumentKind::credit_note ? lcat::sales_credit_note
                                                                : lcat::sales_invoice))
        return refusal::reason_against_document;
    if (const Result figured = figures_of(document, figures); !figured.ok())
        return figured;
    if (figures.totals.summary.lines.empty())
        return refusal::nothing_to_post;
    // Here a row without account stops the posting. Who wants to know which row it is asks
    // row_without_account().
    return figures.parts.row_without_account ? refusal::row_without_account : 0;
}

}

// The last day of the month before, when an invoice of delivery notes may still count for that
// month's VAT, or 0 when it gets no date of its own.
DayNumber vat_date_of_notes(const Document& invoice)
{
    if (!is_invoice_of_notes(invoice.head) || kind_of(invoice.head) == DocumentKind::credit_note)
        return 0;
    const CalendarDate date = calendar_date(invoice.head[DBDF::date]);
    // The first of the invoice's month less one day: an invoice of 10 April gives 31 March.
    const auto month_before = static_cast<DayNumber>(Kt2ToDate(date.year, date.month, 1) - 1);
    // That day has to lie after the last settled one, close a VAT period and belong to VAT that
    // isn't deferred. With quarterly periods, an invoice of 10 March fails, because 28 February
    // closes none.
    if (month_before <= fresh_status()[SYST::settled_to]
        || fill_period_liqiva(month_before).last_day != month_before
        || database::defers_vat(find_record(TBCC::by_code(invoice.head[DBDF::reason]))[TBCC::vat_handling]))
        return 0;
    DayNumber last = 0;
    for (const auto& [line, note] : notes_named_in(invoice))
        last = std::max(last, note[DBDF::date]);
    // The latest note decides. For an invoice of 10 April, notes of 5 and 28 March give 31 March;
    // one more of 2 April gives 0, and so does an invoice that names no notes.
    return last != 0 && EndOfMonth(last) == month_before ? month_before : 0;
}

Result create_pn_from_df(const Document& document)
{
    if (!company_status()[SYST::posts_to_accounts])
        return 0;
    Figures figures;
    if (const Result checked = check_figures(document, figures); !checked.ok())
        return checked;
    JournalEntry entry = vat_entry(document.head, figures);
    entry.head.set(DBPN::vat_date, vat_date_of_notes(document));
    // Opened before the first write and committed only at the very end, so an entry isn't kept
    // without its centre movements or its collection.
    Transaction transaction;
    Result result = post(entry, document.head);
    if (result == refusal::document_registered)  // another type counts from 1 too
        result = refusal::number_issued_before;
    // Centre movements belong to an entry that is stored here. One that was handed over has none
    // to be tied to.
    if (result.ok() && !hands_entries_over())
        result = dfpn2movcentricr(entry);
    rules::LireEuro collected = figures.parts.owed;
    // What was paid at once is already the first instalment and mustn't be collected twice: with
    // 100 owed and a first instalment of 30, 70 are left. If nothing is left, write_collection()
    // writes nothing.
    if (begins_with_paid_at_once(document.head, figures.totals.owed))
        collected = sum(collected, -figures.parts.due.front().amount);
    if (result.ok())
        result = write_collection(document.head, in_account_currency(collected));
    return result.ok() ? transaction.commit() : result;
}

// Goes through the same figures as the posting but writes nothing, so a refusal can be told before
// the document gets its number. The first failure is the one that is answered.
Result check_posting(const Document& document)
{
    if (!company_status()[SYST::posts_to_accounts])
        return 0;
    // Comes before the figures, which need the rate to convert the amounts.
    if (lacks_rate(document.head))
        return refusal::exchange_rate_missing;
    Figures figures;
    Result result = check_figures(document, figures);
    if (result.ok())
        result = chkfattfix();
    const DocumentKind kind = kind_of(document.head);
    // Only plain invoices and credit notes have their date checked against the whole year; the
    // check that VAT is still open on that date holds for the other kinds, too.
    if (result.ok() && (kind == DocumentKind::invoice || kind == DocumentKind::credit_note))
        result = CheckDataRegPN(document.head[DBDF::date], DateCheck::whole_year);
    return result.ok() ? check_vat_is_open(document.head[DBDF::date], document.head[DBDF::reason]) : result;
}

static bool invoices_may_split_payment()
{
    for (const auto& type : scan(TBTD::by_code()))
        if (rules::makes_bills(kind_of(type)) && splits_payment(type[TBTD::TDCC]))
            return true;
    return false;
}

static bool asks_for_money(DocumentHead head)
{
    const DocumentKind kind = kind_of(head);
    // A delivery note asks for money only if an invoice is to follow. For the rest the kind
    // decides.
    return kind == DocumentKind::delivery_note ? head[DBDF::to_invoice] : rules::makes_bills(kind);
}

// Below zero it is given back.
static bool asks_for_vat(DocumentHead head)
{
    return in_account_currency(head[DBDF::vat]).sign() > 0 && asks_for_money(head);
}

// Only the number makes a sale within the Union one without VAT.
static bool lacks_number_to_be_exempt(DocumentHead head, RecordView<DBCF::Stored> customer)
{
    const bool is_exempt = asks_for_money(head) && in_account_currency(head[DBDF::total]).sign() > 0
        && head.blank(DBDF::vat) && is_intra_eu(customer) && customer[DBCF::CFCI] != san_marino_iso_code
        && !customer[DBCF::CFPV];
    // A number in either place is enough, that of the customer or that written on the document.
    if (!is_exempt || !customer.blank(DBCF::CFPI) || !head.blank(DBDF::vat_number))
        return false;
    const auto code = find_record(TBAI::by_code(customer[DBCF::CFai]));
    // The customer's VAT code has to exist and have a rate of zero. If it is unknown or carries a
    // rate, the missing number isn't held to be what leaves the VAT out.
    return code && code[TBAI::rate].sign() == 0;
}

// Looks at both mistakes: no VAT for a firm of the Union that has no number, and VAT for a
// customer who may not owe it. A customer of the Union on a document that isn't marked as a sale
// within it is taken to be taxed here and gives no warning.
std::int32_t warning_about_charged_vat(DocumentHead head, RecordView<DBCF::Stored> customer)
{
    if (lacks_number_to_be_exempt(head, customer))
        return warning::eu_firm_without_number;
    const bool is_taxed_here = is_intra_eu(customer) && !head[DBDF::intra_eu];
    return is_taxed_here || !asks_for_vat(head) ? 0 : warning_about_vat(customer);
}

// Judges by the customer on file and by the VAT alone; the exception that
// warning_about_charged_vat() makes for sales taxed here doesn't count.
bool asks_abroad_for_vat(DocumentHead head)
{
    return asks_for_vat(head) && warning_about_vat(find_record(DBCF::by_code(head[DBDF::party]))) != 0;
}

bool asks_office_for_vat(DocumentHead head)
{
    if (head.blank(DBDF::office_code) || !asks_for_vat(head))
        return false;
    // Without a reason on the document the types of document have to answer: as soon as one that
    // makes bills splits the payment, the office isn't held to be charged. With a reason, its own
    // handling of VAT decides.
    return head.blank(DBDF::reason) ? !invoices_may_split_payment()
                                    : owes_vat(find_record(TBCC::by_code(head[DBDF::reason])));
}

std::optional<std::size_t> row_without_account(const Document& document)
{
    // Uses figures_of() and not check_figures(), which would refuse just the document whose row is
    // wanted. The answer is also empty when the figures can't be worked out.
    Figures figures;
    return figures_of(document, figures).ok() ? figures.parts.row_without_account : std::nullopt;
}

Result receivable_of(const Document& document, Receivable& receivable)
{
    Figures figures;
    if (const Result figured = figures_of(document, figures); !figured.ok())
        return figured;
    receivable.total = do_changeval(figures.exchange, figures.totals.total);
    // While a row has no account, the instalments of the journal parts aren't used; they are
    // converted from the totals instead, so a draft can still show what will be due.
    receivable.due = figures.parts.row_without_account
        ? converted(figures.totals.due, figures.exchange, do_changeval(figures.exchange, figures.totals.owed))
        : figures.parts.due;
    // The first instalment has been paid with the document itself and is no longer to be received,
    // so it leaves the list. The total keeps it.
    if (begins_with_paid_at_once(document.head, figures.totals.owed))
        receivable.due.erase(receivable.due.begin());
    return 0;
}

}
