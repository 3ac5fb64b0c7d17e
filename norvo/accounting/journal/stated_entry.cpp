// Between the card and its forms: an entry as it was stored, and as a person states it.
#include "database/records.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/due_dates.h"

#include <set>

namespace norvo {

using namespace journal;

// Carries an entry between three shapes: the bytes on the card, a JournalEntry, and the fields and
// rows of the form. to_form reads the card into as_read and fills the form from it; entry()
// gathers the form into a JournalEntry again, and to_card turns that into card bytes. as_read
// stays as the entry was before editing, and the marks for assets and payees are decided by
// comparing with it. new_card empties it and forgets what the entry shown before had left behind,
// then proposes dates, number and protocol.
int JournalCard::stored_type()
{
    return stored_head()[DBPN::type];
}

// The last day is lifted to the start of the year: with 20 December stored and a year that starts
// on 1 January, 1 January comes out. Zero means that there is no last day, and the proposed day
// serves instead.
static DayNumber last_entry_date()
{
    const DayNumber last
        = company_status()[zrt_udp.previous_year ? SYST::previous_year_entry_date : SYST::entry_date];
    return last != 0 ? std::max(last, rules::settings().year().start) : rules::proposed_day();
}

// A VAT entry can't have a day that is settled.
DayNumber JournalCard::proposed_date() const
{
    const DayNumber last = defdate != 0 ? defdate : last_entry_date();
    // With VAT settled to 31 March, a last day of 28 March and a proposed day of 10 April, a VAT
    // entry gets 10 April, while a general one keeps 28 March.
    return is_general() || last > company_status()[SYST::settled_to] ? last
                                                                     : std::max(last, rules::proposed_day());
}

void JournalCard::new_card(bool copy)
{
    // Compared before the date is set below, since afterwards the two would differ even where the
    // source had them equal.
    const bool copies_both_dates
        = copy && !blank(DBPN::document_date) && (*this)[DBPN::document_date] == (*this)[DBPN::date];
    as_read = {};
    account_of_party.clear();
    party_of_terms.clear();
    reason_of_rows = text(DBPN::reason);
    party_of_reason.clear();
    vat_proposed.reset();
    invoices_of_bills.clear();
    paid_on_account.clear();
    // A copy keeps the document that to_form took over from its source.
    if (!copy)
        document_of_items = 0;
    set(DBPN::number, NextPNRegNum());
    set(DBPN::date, copy ? std::max(rules::proposed_day(), rules::settings().year().start) : proposed_date());
    if (is_invoice() || copies_both_dates)
        own_document_date.reset();
    else
        own_document_date = (*this)[DBPN::document_date];
    pnalignmodd();
    // Emptied so that propose_protocol doesn't find the place of the previous entry again, take it
    // for unchanged and leave the old number standing.
    protocol_of = {};
    start_allocations(0);
    set(DBPN::paid, false);
    set(DBPN::vat_date, 0);
    if (!copy)
        set(DBPN::of_earlier_years, false);
    if (is_invoice()) {
        allow({DBPN::collection_reason}, !blank(DBPN::collection_reason));
        agreement = {};
        // entry() reads the form as it is now, so the new dates have to be set before this.
        scadenze2form(entry());
    }
    // This sets the reason, from which propose_protocol takes the register, so it has to run
    // first.
    if (type() == DBPN::apportioned_takings)
        fill_corven_form();
    if (!is_general())
        propose_protocol();
    if (!copy)
        return;
    if (is_general())
        name_open_items();
    fill_mogistuff();
    if (is_general() && names_own_document())  // of which less may be left by now
        propose_vat_of_bills();
}

// The template may have brought another reason, and with it another register. Forgetting the place
// makes propose_protocol work out the number anew.
void JournalCard::filled_from_template()
{
    protocol_of = {};
    if (!is_general())
        propose_protocol();
}

Record<DBRN::Stored> journal::as_on_card(const VatRow& line)
{
    // A VatRow has no gross amount, so it is added up here: 100.00 taxable and 22.00 VAT show
    // 122.00 as taken.
    return Record<DBRN::Stored>()
        .set(line_account, line.account)
        .set(amount_taken, line.taxable + line.vat)
        .set(DBRN::taxable, line.taxable)
        .set(DBRN::vat_code, line.vat_code)
        .set(DBRN::vat, line.vat)
        .set(DBRN::taxable_in_currency, line.taxable_in_currency)
        .set(DBRN::description, line.description);
}

void JournalCard::show_rows_of(const JournalEntry& read)
{
    // All rows are loaded first and get their extra data afterwards, by place. Both later loops
    // count from 1, which fits because an entry has either general rows or VAT rows, as entry()
    // builds it.
    rows().start_over();
    for (const GeneralRow& row : read.rows)
        rows().load(stored_row(row));
    for (const VatRow& line : read.vat_rows)
        rows().load(as_on_card(line));
    for (int place = 1; const GeneralRow& row : read.rows)
        rows()[place++].extra<MoneyOfBill>() = {row.bill, row.bill == 0};
    for (int place = 1; const VatRow& line : read.vat_rows) {
        const Row& row = rows()[place++];
        posted_with(row) = line.posted_with;
        row.extra<ConvertedAt>() = {line.converted_at, line.converted_at};
    }
}

// Hands out a reference into the row's own data, so show_rows_of can assign through it and line_of
// reads the same value back.
std::optional<VatTerms>& JournalCard::posted_with(const Row& row)
{
    return row.extra<std::optional<VatTerms>>();
}

void JournalCard::to_form(bool copy)
{
    shows_own_rows = true;
    database::StoredEntry stored;
    stored.head.assign(stored_head());
    for (int row = 1; row <= card->rows(); ++row)
        stored.rows.emplace_back(card->row(row));
    // Has to come before the rows, the lock and the instalments, which are all derived from it.
    as_read = from_stored(stored);
    typed_accounts.clear();
    document_of_items
        = database::collects_vat(reason()[TBCC::vat_handling]) ? 0 : (*this)[DBPN::deferred_document];
    vat_proposed.reset();
    invoices_of_bills.clear();
    paid_on_account.clear();
    const JournalEntry& read = as_read;
    party_of_terms = read.party;
    own_document_date = read.head[DBPN::document_date];
    account_of_party.clear();
    if (has_rows() && !copy)
        show_rows_of(read);
    else if (has_rows())
        for (Row& row : rows()) {
            // Otherwise general_row_of would carry the source's bill into the copy.
            row.extra<MoneyOfBill>() = {};
            take_rates_of_today(row);
        }
    else if (!read.vat_rows.empty())
        set(DBPN::VENH::RNDE, read.vat_rows.front().description);
    // Remembers where the stored protocol holds, so propose_protocol leaves the number alone until
    // the register or the VAT year changes.
    protocol_of = {read.head[DBPN::vat_register], anno_iva_rif(read.head[DBPN::date])};
    if (is_general())
        set(SBIL, imbalance_of(read));
    if (is_invoice()) {
        set(MOCF, read.party);
        set(MOAP, read.open_item);
        set(TOFT, taxable_of(read) + vat_of(read));
        allow({DBPN::collection_reason}, !blank(DBPN::collection_reason));
        pn_fill_scadenze(read);
    }
    currency_of_rows = text(DBPN::currency);
    reason_of_rows = text(DBPN::reason);
    party_of_reason.clear();
    lock_reason = copy ? 0 : lock_of(read.head);
    // new_card calls fill_mogistuff for a copy once the date is set; the lock and the allocations
    // belong to the source alone.
    if (copy)  // which has yet to get its date
        return;
    is_editable = false;
    fill_mogistuff();
    arch_lock(lock_reason);
    load_allocations(read);
}

GeneralRow JournalCard::general_row_of(const Row& row) const
{
    // A reference left on a row that names no item is dropped here, so it doesn't reach the stored
    // entry.
    return {row[DBRN::debit_account], row[DBRN::credit_account], names_item(row) ? row[DBRN::open_item] : "",
        row[DBRN::debit], row[DBRN::credit], row[DBRN::description], row.extra<MoneyOfBill>().bill};
}

VatRow JournalCard::line_of(const Row& row)
{
    return {row[line_account], row[DBRN::taxable], row[DBRN::vat_code], row[DBRN::vat],
        row[DBRN::taxable_in_currency], row[DBRN::description], posted_with(row),
        row.extra<ConvertedAt>().rate};
}

Record<DBPN::Stored> JournalCard::head() const
{
    // A stored entry starts from its stored head, so what the form doesn't show survives the save.
    // The form's values are laid over that, and the type is set last so that it prevails.
    Record<DBPN::Stored> shown;
    if (card->is_new())
        shown.set(DBPN::previous_year, zrt_udp.previous_year);
    else
        shown.assign(stored_head());
    CopyKt2Image(values, {archive->layout, shown.bytes()});
    return shown.set(DBPN::type, type());
}

JournalEntry JournalCard::entry() const
{
    JournalEntry stated {.head = head()};
    if (is_general())
        stated.head.set(DBPN::agent, "");  // its first party's, who may be another by now
    // Such an entry has no rows on the form: its one VAT row is made of two head fields, and the
    // rows are not looked at.
    if (type() == DBPN::apportioned_takings) {
        stated.vat_rows = {{.taxable = (*this)[DBPN::taxable], .description = (*this)[DBPN::VENH::RNDE]}};
        return stated;
    }
    for (const Row& row : rows()) {
        if (is_general())
            stated.rows.push_back(general_row_of(row));
        else
            stated.vat_rows.push_back(line_of(row));
    }
    if (is_invoice()) {
        stated.party = text(MOCF);
        stated.open_item = text(MOAP);
        stated.instalments = instalments();
    }
    return stated;
}

static std::set<std::string> accounts_in(const JournalEntry& entry)
{
    // An empty code gets in too, where there is no party or a row has one side only.
    std::set<std::string> accounts {entry.party};
    for (const GeneralRow& row : entry.rows)
        accounts.insert({row.debit_account, row.credit_account});
    for (const VatRow& line : entry.vat_rows)
        accounts.insert(line.account);
    return accounts;
}

// A purchase makes assets, a credit note moves them: an answer about one says nothing of the other.
static bool turns_round(const std::string& before, const Reason& now)
{
    const Reason was = find_record(TBCC::by_code(before));
    return is_credit_note(was) != is_credit_note(now) || is_purchase(was) != is_purchase(now);
}

// The marks stay once they are set: assets and fees may have been made of the entry. Where a person wanted
// none, only an account or payee that is typed asks again.
void JournalCard::mark_assets_and_payees(JournalEntry& stated) const
{
    // With nothing known, every account on the entry is looked at; otherwise those it had when it
    // was read are passed over, unless typed since.
    const bool is_asked_anew = card->is_new() || turns_round(as_read.head[DBPN::reason], reason());
    std::set<std::string> known = is_asked_anew ? std::set<std::string>() : accounts_in(as_read);
    for (const std::string& typed : typed_accounts)
        known.erase(typed);
    // One payee mark is set at most, and the last match wins: a payee in debit of row 1 and
    // another in credit of row 2 give payee_in_credit.
    std::optional<Bit<DBPN::Stored>> last_payee;
    const auto mark = [&](const std::string& account, const Bit<DBPN::Stored>& payee) {
        if (known.contains(account))
            return;
        if (forn_is_perc(account)) {
            if (is_general() || !find_record(DBCF::by_code(account)).blank(DBCF::CFPX))
                last_payee = payee;
        } else if (!account.empty() && find_record(DBSK::by_code(account))[DBSK::of_assets]) {
            stated.head.set(DBPN::names_asset);
        }
    };
    for (const GeneralRow& row : stated.rows) {
        mark(row.debit_account, DBPN::payee_in_debit);
        mark(row.credit_account, DBPN::payee_in_credit);
        // Comes after both sides of the row, so a debit account with open fees prevails over a
        // payee in credit of the same row.
        if (!known.contains(row.debit_account) && has_open_fees(row.debit_account))
            last_payee = DBPN::payee_in_debit;
    }
    for (const VatRow& line : stated.vat_rows)
        mark(line.account, DBPN::payee_in_debit);
    mark(stated.party, DBPN::payee_in_credit);
    if (last_payee)
        stated.head.set(*last_payee);
}

void JournalCard::to_card()
{
    JournalEntry stated = entry();
    mark_assets_and_payees(stated);
    if (!card->is_new())
        stated.head.set(DBPN::mirrored_entry, 0);  // changed by hand, it is no purchase's mirror any more
    // A VAT date that is already there stays; zero from document_of means that there is no
    // document to take one from.
    if (const std::int32_t document = is_invoice() && blank(DBPN::vat_date) ? document_of(stated) : 0)
        stated.head.set(DBPN::vat_date, vat_date_of_document(document));
    database::StoredEntry stored;
    stored.head = stated.head;
    converted = to_stored(stated, stored);
    std::ranges::copy(stored.head.bytes(), card->bytes().begin());
    // The rows are written anew in the order of the form, so one that was deleted there doesn't
    // linger on the card.
    card->remove_rows();
    for (const auto& row : stored.rows)
        std::ranges::copy(row.bytes(), card->add_row().begin());
}

}
