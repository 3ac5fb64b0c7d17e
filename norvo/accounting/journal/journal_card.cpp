#include "norvo/accounting/journal/journal_card.h"

#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/journal.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/assets/entry_windows.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/entry_windows.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/money_on_account.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/opening.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/year_question.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBSK.h"
#include "records/TBRV.h"
#include "rules/document_kind.h"
#include "rules/due_dates.h"

#include <set>

namespace norvo {

using namespace journal;

std::unique_ptr<CardLogic> new_journal_card()
{
    return std::make_unique<JournalCard>();
}

void open_entry_card(std::int32_t number)
{
    if (number == 0
        || !open_form_from_key(DBPN::code, DBPN::by_number.number, DBPN::by_number(number).bytes()))
        platform::beep();
}

std::int32_t NextPNRegNum()
{
    return next_card_number(SYST::last_entry);
}

Reason JournalCard::reason() const
{
    return find_record(TBCC::by_code((*this)[DBPN::reason]));
}

RecordView<DBPN::Stored> JournalCard::stored_head() const
{
    return RecordView<DBPN::Stored>(card->bytes());
}

// ---- Rules

void JournalCard::on_change(Rules& r, FieldId field, std::int32_t (JournalCard::*rule)())
{
    r.changed(field, [this, rule](CardLogic&) { return (this->*rule)(); });
}

void JournalCard::rules(Rules& r)
{
    on_change(r, DBPN::date, &JournalCard::date_changed);
    on_change(r, DBPN::reason, &JournalCard::accept_reason);
    r.changed(DBPN::reason, [this](CardLogic&) { return reason_changed(), 0; });
    r.changed(DBPN::document_date, [this](CardLogic&) {
        own_document_date = (*this)[DBPN::document_date];
        return 0;
    });
    r.changed(DBPN::deferred_document, [this](CardLogic&) { return deferred_document_changed(); });
    if (!is_general())
        vat_head_rules(r);
    r.on({DBPN::reason, DBPN::currency, MOCF}, [this](CardLogic&) { allow_fields(); });
    r.on({DBPN::date, DBPN::reason, DBPN::document_date}, [this](CardLogic&) { follow_allocations(); });
    r.saving([this](CardLogic&) {
        if (is_general())
            share_withholdings();
        agreed_payments = payments_to_agree_to();
        return 0;
    });
}

void JournalCard::row_rules(RowRules& r)
{
    is_general() ? general_rules(r) : line_rules(r);
    r.on({DBRN::debit_account, DBRN::credit_account}, [this](Row& row) { update_desc_saldo_pn(row); });
    allocation_rules(r);
    r.entered([this](Row& row) { update_desc_saldo_pn(row); });
}

std::int32_t JournalCard::check_date()
{
    const DateCheck extent = is_general() ? DateCheck::start_of_year : DateCheck::whole_year;
    const Result checked = CheckDataRegPN((*this)[DBPN::date], extent);
    return !checked.ok() ? checked.code : is_general() ? 0 : check_register_is_open();
}

// No document is registered before it was written. One that was lowered for a slip comes back with the date.
void JournalCard::pnalignmodd()
{
    const DayNumber date = (*this)[DBPN::date];
    set(DBPN::document_date, std::min(own_document_date.value_or(date), date));
}

std::int32_t JournalCard::date_changed()
{
    if (const std::int32_t refusal = check_date())
        return refusal;
    const DayNumber before = (*this)[DBPN::document_date];
    pnalignmodd();
    if (before == 0 || (*this)[DBPN::document_date] != before) {
        const auto own = own_document_date;
        ignore(Result(typed(DBPN::document_date)), "only the instalments follow");
        own_document_date = own;
    }
    is_general() ? fill_mogistuff() : propose_protocol();
    return 0;
}

std::int32_t JournalCard::check_reason(std::string_view code) const
{
    if (const std::int32_t refusal = ChkCausCont(code, type()))
        return refusal;
    Reason before;
    if (card->is_new() || !ReadCausCont(stored_head()[DBPN::reason], &before))
        return 0;
    const Result change = check_change_of_reason(before, find_record(TBCC::by_code(code)));
    // What its rows pay falls due under any reason; only a document that the head names needs one of its
    // kind.
    const std::int32_t named = (*this)[DBPN::deferred_document];
    const bool frees_by_items = named == 0 || named == document_of_items;
    return change == refusal::other_deferred_vat && frees_by_items ? 0 : change.code;
}

std::int32_t JournalCard::accept_reason()
{
    if (blank(DBPN::reason))
        return 0;
    if (const std::int32_t refusal = check_reason(text(DBPN::reason)))
        return refusal;
    if (const std::int32_t refusal = is_general() ? 0 : check_register_is_open())
        return refusal;
    const bool has_own_party = is_invoice() && text(MOCF) != party_of_reason;
    return has_own_party ? accept_party() : 0;
}

void JournalCard::reason_changed()
{
    if (blank(DBPN::reason))
        return;
    const Reason chosen = reason();
    if (!is_general())
        propose_protocol();
    set(DBPN::vat_handling, chosen[TBCC::vat_handling]);
    const Reason before = find_record(TBCC::by_code(reason_of_rows));
    if (is_invoice() && !moves_open_items(chosen))
        clear(MOAP);
    else if (is_invoice() && !moves_open_items(before) && blank(MOAP))
        set(MOAP, try_to_fill_andoc(text(MOCF)));
    fill_mogistuff();
    withdraw_proposals_of(std::exchange(reason_of_rows, text(DBPN::reason)));
    is_general() ? gen_contiprop(chosen) : iva_contiprop(chosen);
    if (is_general() && !moves_open_items(before))
        propose_items();
    if (is_general())
        propose_amounts();
    pnprop_desc_agg(chosen[TBCC::row_text]);
    if (is_invoice()) {
        const bool waits_for_money = blank(DBPN::collection_reason) && is_paid_at_once(before);
        enable_mocn();
        if (waits_for_money)  // as somebody has said
            clear(DBPN::collection_reason);
        follow_totals();
    }
}

std::int32_t JournalCard::deferred_document_changed()
{
    const std::int32_t number = (*this)[DBPN::deferred_document];
    const auto document = find_record(DBFD::by_number(number));
    if (number != 0 && !document)
        return refusal::not_in_archive;
    if (is_general() && number != document_of_items)
        propose_vat_of_bills();
    enable_mofd_stuff(true);
    return 0;
}

// Under a reason that collects none, what stands there is what the rows have paid.
bool JournalCard::names_own_document() const
{
    const std::int32_t named = (*this)[DBPN::deferred_document];
    return named != 0 && named != document_of_items && database::collects_vat(reason()[TBCC::vat_handling]);
}

void JournalCard::enable_mofd_stuff(bool collects)
{
    allow({DBPN::deferred_document}, collects);
    if (!is_general())
        return;
    const bool is_of_items = document_of_items != 0 && (*this)[DBPN::deferred_document] == document_of_items;
    allow({DBPN::vat}, collects && !is_of_items);  // else it follows what the rows pay
    hide({DBPN::deferred_document, DBPN::vat}, !collects);
}

void JournalCard::allow_fields()
{
    const Reason chosen = reason();
    enable_mofd_stuff(database::collects_vat(chosen[TBCC::vat_handling]));
    if (is_general()) {
        allow({DBRN::open_item}, moves_open_items(chosen));
    } else if (is_invoice()) {
        allow({MOAP}, moves_open_items(chosen));
        allow({DBPN::foreign_supplier}, !blank(MOCF) && text(MOCF) == fixed_codes()[TBXF::intra_eu_customer]);
        list_open_items(text(MOCF));
    }
    if (type() == DBPN::intra_eu)
        follow_currency();
    // The amount in a currency gives the other one; without a currency that is typed, as in any invoice.
    if (const FormHandle table
        = record && type() == DBPN::intra_eu ? object_form(record, id("CEER")) : nullptr)
        ignore(FMSetOpt(*table, DBRN::taxable.id, forms::field_flag::passed, !blank(DBPN::currency)),
            "it is in the table");
}

// ---- Proposals: they fill only what is blank

void JournalCard::prop_one_conto(const Account& column, int row, const std::string& account)
{
    if (account.empty())
        return;
    while (rows().count() < row)
        rows().add();
    if (Row& proposed = rows()[row]; proposed.blank(column)) {
        proposed.set(column, account);
        update_desc_saldo_pn(proposed);
        follow_allocations(proposed);
    }
    rows().go_to(rows()[1]);
}

// Of a reason that was the wrong one: its words, and its accounts where nothing is typed beside them. Another
// one may take another amount of the same item.
void JournalCard::withdraw_proposals_of(std::string_view code)
{
    const Reason before = find_record(TBCC::by_code(code));
    if (code.empty() || code == text(DBPN::reason))
        return;
    if (is_general() && moves_open_items(reason()))
        for (Row& row : rows())
            if (!row.blank(DBRN::open_item))
                withdraw_proposed_amounts(row);
    const auto withdraw = [this](Row& row, const Account& column, const std::string& account) {
        if (account.empty() || row[column] != account || !row.blank(DBRN::debit) || !row.blank(DBRN::credit)
            || !row.blank(DBRN::taxable))
            return;
        row.clear(column);
        update_desc_saldo_pn(row);
        follow_allocations(row);
    };
    for (int number = 1; number <= std::min<int>(rows().count(), std::ssize(TBCC::CAD)); ++number) {
        Row& row = rows()[number];
        const auto place = static_cast<std::size_t>(number) - 1;
        const std::string debited = before[TBCC::CAD[place]];
        const std::string credited = before[TBCC::CAA[place]];
        if (is_general()) {
            withdraw(row, DBRN::debit_account, debited);
            withdraw(row, DBRN::credit_account, credited);
        } else {
            withdraw(row, line_account, is_purchase(before) ? debited : credited);
        }
    }
    if (rows()[1][DBRN::description] == before[TBCC::row_text])
        rows()[1].clear(DBRN::description);
    if (is_invoice() && !blank(MOCF) && text(MOCF) == party_of_reason)
        withdraw_party();
}

void JournalCard::pnprop_desc_agg(const std::string& text)
{
    if (rows()[1].blank(DBRN::description))
        rows()[1].set(DBRN::description, text);
}

void JournalCard::update_desc_saldo_pn(Row& row)
{
    const AccountState debited = account_state(row[DBRN::debit_account]);
    row.set(RNDD, debited.name);
    if (has(MSLD))
        set(MSLD, debited.balance);
    if (!is_general())
        return;
    const AccountState credited = account_state(row[DBRN::credit_account]);
    row.set(RNDV, credited.name);
    set(MSLA, credited.balance);
    if (&row == &rows().current())
        list_open_items(party_of(row));
}

// ---- Between the card and its forms

int JournalCard::stored_type()
{
    return stored_head()[DBPN::type];
}

static DayNumber last_entry_date()
{
    const DayNumber last
        = company_status()[zrt_udp.previous_year ? SYST::previous_year_entry_date : SYST::entry_date];
    return last != 0 ? std::max(last, rules::settings().year().start) : rules::proposed_day();
}

void JournalCard::new_card(bool copy)
{
    const bool copies_both_dates
        = copy && !blank(DBPN::document_date) && (*this)[DBPN::document_date] == (*this)[DBPN::date];
    as_read = {};
    account_of_party.clear();
    reason_of_rows = text(DBPN::reason);
    party_of_reason.clear();
    vat_proposed.reset();
    invoices_of_bills.clear();
    if (!copy)
        document_of_items = 0;
    set(DBPN::number, NextPNRegNum());
    set(DBPN::date, defdate != 0 ? defdate : last_entry_date());
    if (is_invoice() || copies_both_dates)
        own_document_date.reset();
    else
        own_document_date = (*this)[DBPN::document_date];
    pnalignmodd();
    protocol_of = {};
    start_allocations(0);
    set(DBPN::paid, false);
    if (!copy)
        set(DBPN::of_earlier_years, false);
    if (is_invoice()) {
        allow({DBPN::collection_reason}, !blank(DBPN::collection_reason));
        scadenze2form(entry());
    }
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

static bool is_of_other_year(database::EntryHead head)
{
    return head[DBPN::previous_year] != static_cast<bool>(zrt_udp.previous_year);
}

// Why a stored entry can't be changed, or 0.
static std::int32_t lock_of(database::EntryHead head)
{
    const auto status = fresh_status();
    const DayNumber date = head[DBPN::date];
    if (is_of_other_year(head))
        return refusal::of_other_year;
    if (date <= status[SYST::journal_printed_to])
        return refusal::journal_printed;
    if (head[DBPN::type] != DBPN::general
        && (date <= status[SYST::settled_to]
            || date <= find_record(TBRV::by_code(head[DBPN::vat_register]))[TBRV::printed_to]))
        return refusal::register_printed;
    return head[DBPN::automatic] ? refusal::automatic_entry : 0;
}

Record<DBRN::Stored> journal::as_on_card(const GeneralRow& row)
{
    return Record<DBRN::Stored>()
        .set(DBRN::debit_account, row.debit_account)
        .set(DBRN::credit_account, row.credit_account)
        .set(DBRN::open_item, row.open_item)
        .set(DBRN::debit, row.debit)
        .set(DBRN::credit, row.credit)
        .set(DBRN::description, row.description);
}

Record<DBRN::Stored> journal::as_on_card(const VatRow& line)
{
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
    rows().start_over();
    for (const GeneralRow& row : read.rows)
        rows().load(as_on_card(row));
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
    as_read = from_stored(stored);
    typed_accounts.clear();
    document_of_items
        = database::collects_vat(reason()[TBCC::vat_handling]) ? 0 : (*this)[DBPN::deferred_document];
    vat_proposed.reset();
    invoices_of_bills.clear();
    const JournalEntry& read = as_read;
    own_document_date = read.head[DBPN::document_date];
    account_of_party.clear();
    if (has_rows() && !copy)
        show_rows_of(read);
    else if (has_rows())
        for (Row& row : rows()) {
            row.extra<MoneyOfBill>() = {};
            take_rates_of_today(row);
        }
    else if (!read.vat_rows.empty())
        set(DBPN::VENH::RNDE, read.vat_rows.front().description);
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
    if (copy)  // which has yet to get its date
        return;
    fill_mogistuff();
    if (is_general())
        set(DBPN::vat, read.head[DBPN::vat]);
    recall_vat_of_bills();
    arch_lock(lock_reason);
    load_allocations(read);
}

GeneralRow JournalCard::general_row_of(const Row& row) const
{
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
    const bool is_asked_anew = card->is_new() || turns_round(as_read.head[DBPN::reason], reason());
    std::set<std::string> known = is_asked_anew ? std::set<std::string>() : accounts_in(as_read);
    for (const std::string& typed : typed_accounts)
        known.erase(typed);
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
    database::StoredEntry stored;
    stored.head = stated.head;
    converted = to_stored(stated, stored);
    std::ranges::copy(stored.head.bytes(), card->bytes().begin());
    card->remove_rows();
    for (const auto& row : stored.rows)
        std::ranges::copy(row.bytes(), card->add_row().begin());
}

// ---- Saving and deleting

// A colleague may have deleted the invoice since the row was typed.
static bool names_lost_item(const Row& row)
{
    const std::string debited = row[DBRN::debit_account];
    const std::string credited = row[DBRN::credit_account];
    if (row.blank(DBRN::open_item) || collects_bills(debited, credited))
        return false;
    const std::string& party = database::is_party(debited) ? debited : credited;
    return find_record(database::item_key(party, row[DBRN::open_item])).missing();
}

// What others rest on is refused where it was corrected.
void JournalCard::refused_by_database(std::int32_t why)
{
    if (why == refusal::no_such_open_item && is_general())
        for (const Row& row : rows())
            if (names_lost_item(row)) {
                refuse_at(DBRN::open_item, why, row.number());
                return;
            }
    if (why != refusal::fee_already_remitted && why != refusal::already_paid && why != refusal::vat_settled)
        return;
    const JournalEntry stated = entry();
    const auto differs = [&](const auto& field) { return stated.head[field] != as_read.head[field]; };
    if (card->is_new() ? why == refusal::vat_settled : differs(DBPN::date))
        refuse_at(DBPN::date, why);
    else if (!card->is_new() && stated.party != as_read.party)
        refuse_at(MOCF, why);
    else if (!card->is_new() && differs(DBPN::document))
        refuse_at(DBPN::document, why);
    else if (!card->is_new() && differs(DBPN::document_date))
        refuse_at(DBPN::document_date, why);
    else if (!card->is_new() && differs(DBPN::reason))
        refuse_at(DBPN::reason, why);
    else
        refuse_at(is_general() ? FieldId(DBRN::debit) : FieldId(DBRN::taxable), why, 1);
}

// The date may be a proposal that nobody has typed.
std::int32_t JournalCard::check()
{
    if (lock_reason)
        return lock_reason;
    if (!card->is_new() && lock_of(as_read.head))
        return refuse_at(DBPN::date, refusal::printed_meanwhile);
    if (const std::int32_t refusal = check_date())
        return refuse_at(DBPN::date, refusal);
    if (type() == DBPN::apportioned_takings && card->is_new()) {
        fill_corven_form();
        propose_protocol();
    }
    if (type() == DBPN::apportioned_takings && blank(DBPN::reason))
        return refusal::apportioned_reason_missing;
    if (const std::int32_t refusal = is_invoice() ? check_invoice() : 0)
        return refusal;
    if (has_rows() && rows().empty())
        return refuse_at(line_account, refusal::entry_without_rows, 1);
    database::StoredEntry stored;
    if (const Result made = to_stored(entry(), stored); !made.ok())
        return refuse_at(DBPN::reason, made.code);
    if (const std::int32_t incomplete = check_congruenza_pn_cr())
        return incomplete;
    return is_general() ? 0 : check_allocations_were_seen();
}

// A corrected transfer carries less than has been paid from the account of its bills.
bool JournalCard::leaves_collected_bills_short() const
{
    if (card->is_new() || !database::is_transfer_of_bills(as_read.head[DBPN::reason], fixed_codes()))
        return false;
    auto carried = carried_to_bills(entry());
    return std::ranges::any_of(carried_to_bills(as_read), [&](const auto& before) {
        const auto& [account, amount] = before;
        const rules::Dec& now = carried[account];
        return now.compare(amount) < 0 && (account_state(account).balance - amount + now).sign() < 0;
    });
}

std::int32_t JournalCard::ask_before_save(std::int32_t warning)
{
    return !window                                        ? warning
        : agreed(form_error_text(warning), "Salva &così") ? 0
                                                          : database::code::cancelled;
}

std::int32_t JournalCard::checked()
{
    const bool is_later = (*this)[DBPN::document_date] > (*this)[DBPN::date];
    if (is_later && (*this)[DBPN::document_date] != as_read.head[DBPN::document_date])
        if (const std::int32_t answer = ask_before_save(warning::document_after_entry))
            return refuse_at(DBPN::document_date, answer);
    if (is_general()) {
        if (const std::int32_t answer
            = ask_about_year(*this, "la registrazione", (*this)[DBPN::date], as_read.head[DBPN::date]))
            return refuse_at(DBPN::date, answer);
        // The caret stays: the row in hand is the one to go on with, also after a hasty Return.
        if (!blank(SBIL) && window && !agreed(form_error_text(warning::entry_unbalanced), "Salva &così"))
            return database::code::cancelled;
        if (const std::int32_t answer
            = leaves_collected_bills_short() ? ask_before_save(warning::bills_collected) : 0)
            return answer;
        ask_for_bills();
        if (const auto paid_out
            = std::ranges::find(agreed_payments, warning::withholding_paid_out, &ItemPayment::warning);
            paid_out != agreed_payments.end())
            if (const std::int32_t answer = ask_before_save(paid_out->warning))
                return refuse_at(DBRN::debit, answer, paid_out->row);
        for (const Row& row : rows())
            if (!row.blank(DBRN::debit) || !row.blank(DBRN::credit))
                return check_allocations_were_seen();
        return ask_before_save(warning::entry_without_amounts);
    }
    if (const std::int32_t refusal = check_number())
        return refusal;
    if (const std::int32_t differs = has(CHKT) ? check_control_total() : 0)
        return differs;
    if (!is_invoice())
        return 0;
    if (const std::int32_t answer = ask_about_money_of_invoice())
        return answer;
    for (const Row& row : rows())
        if (!row.blank(DBRN::taxable) || !row.blank(DBRN::vat))
            return 0;
    if (payments_exceed_invoice() != 0)  // that was asked about
        return 0;
    return refuse_at(DBRN::taxable, ask_before_save(warning::entry_without_amounts), 1);
}

void JournalCard::carry_into_assets_and_fees(bool was_new)
{
    JournalEntry saved;
    if (!(stored_head()[DBPN::names_asset] || names_payee(stored_head()))
        || !read_entry(card->number(), saved).ok())
        return;
    platform::set_busy(false);
    manage_pn2cespiti(saved);
    if ((was_new || (names_new_payee(as_read, saved) && !has_paid_its_fees(saved)))
        && read_entry(card->number(), saved).ok())
        manage_pn2percipienti(saved);
}

// Somebody has deleted the mirror, or made another entry of it.
static bool is_nowhere(const Result& mirror)
{
    return mirror == refusal::not_in_archive;
}

Result JournalCard::writing()
{
    const Result result = converted.ok() ? write_allocations() : converted;
    mirror_updated = 0;
    if (!result.ok() || is_general())
        return result;
    JournalEntry saved;
    if (const Result read = read_entry(card->number(), saved); !read.ok())
        return read;
    return carry_into_mirror(as_read, saved, mirror_updated);
}

static void tell_if_mirror_stays(const Result& updated)
{
    if (!updated.ok())
        GenericAlert(MGetString(text_id::PNMR), 1, id("fmbt"));
}

void JournalCard::after_save(bool was_new)
{
    defdate = (*this)[DBPN::date];
    if (window)
        carry_into_assets_and_fees(was_new);
    if (window && is_invoice() && (was_new || text(MOCF) != as_read.party))
        ask_about_money_on_account(card->number());
    if (!was_new && window)
        tell_if_mirror_stays(mirror_updated);
    if (!was_new || is_general())
        return;
    JournalEntry saved;
    const Result read = read_entry(card->number(), saved);
    if (const std::int32_t wanted = (*this)[DBPN::protocol];
        read.ok() && window && wanted != 0 && wanted != saved.head[DBPN::protocol])
        GenericAlert(
            MGetString(text_id::PNPR, {std::to_string(wanted), std::to_string(saved.head[DBPN::protocol])}),
            1, id("fmbt"));
}

// Nothing would make it again.
static bool opens_the_year(database::EntryHead entry)
{
    return entry[DBPN::type] == DBPN::general && !entry.blank(DBPN::reason)
        && entry[DBPN::reason] == fixed_codes()[TBXF::opening_reason];
}

// The confirmed sales document that the entry has in the books; 0: none.
static std::int32_t document_of(const JournalEntry& entry)
{
    if (entry.party.empty())
        return 0;
    for (const auto& document : scan(DBDF::by_date(database::document_date_of(entry.head))))
        if (document[DBDF::confirmed] && document[DBDF::party] == entry.party
            && is_posted_to_the_ledger(static_cast<rules::DocumentKind>(document[DBDF::kind]))
            && fill_numdoc_from_fields(document[DBDF::number], document[DBDF::suffix])
                == entry.head[DBPN::document])
            return document[DBDF::internal_number];
    return 0;
}

// The customer has it with the amounts of before.
bool JournalCard::leaves_document_behind() const
{
    const JournalEntry stated = entry();
    const bool is_same = stated.party == as_read.party && taxable_of(stated) == taxable_of(as_read)
        && vat_of(stated) == vat_of(as_read);
    return !is_same && document_of(as_read) != 0;
}

// Its document has been deleted, or there was none. Without the item that the entry has opened nobody sees
// that they ask for money.
static bool leaves_bills(const JournalEntry& invoice)
{
    using namespace DBEF::Document;
    const std::string number = invoice.head[DBPN::document];
    if (invoice.party.empty() || number.empty())
        return false;
    const DayNumber day = database::document_date_of(invoice.head);
    for (const auto& bill : scan(DBEF::by_party(invoice.party)))
        for (const auto& place : DBEF::document)
            if (!bill[DBEF::paid] && bill[place][reference] == number && bill[place][date] == day)
                return true;
    return false;
}

// It may be posted again from its card.
static Result take_out_of_the_books(std::int32_t document)
{
    return document == 0
        ? Result()
        : change_card<DBDF::Stored>(document, [](auto& head) { return head.set(DBDF::not_in_accounts), 0; });
}

std::int32_t JournalCard::may_delete(std::int32_t record)
{
    const auto stored = record_by_id<DBPN::Stored>(record);
    if (stored && is_of_other_year(stored))
        return refusal::of_other_year;
    JournalEntry purchase;
    if (!read_entry(record, purchase).ok())
        return 0;
    if (const std::int32_t mirror = mirror_of_purchase(purchase))
        return lock_of(record_by_id<DBPN::Stored>(mirror));
    if (opens_the_year(purchase.head))
        return warning::opening_entry;
    if (document_of(purchase) != 0)
        return warning::entry_of_document;
    if (leaves_bills(purchase))
        return warning::bills_of_entry_stay;
    return carries_collected_bills(purchase) ? warning::bills_collected : 0;
}

// What was made of the entry goes with it, or nothing does.
void JournalCard::before_delete(std::int32_t record)
{
    deletion.emplace();
    numintMC2del = get_mcnumint_from_pnnumint(record);
    deleted = {};
    ignore(read_entry(record, deleted), "then it has no mirror either");
}

void JournalCard::after_delete()
{
    const std::int32_t movement = std::exchange(numintMC2del, 0);
    Result gone = movement != 0 ? kill_movcori_from_numint(movement) : Result();
    if (gone.ok())
        gone = take_out_of_the_books(document_of(deleted));
    const Result mirror = gone.ok() ? update_mirror(deleted, {}) : Result();
    if (gone.ok())
        gone = mirror.ok() || is_nowhere(mirror) ? deletion->commit() : mirror;
    deletion.reset();
    if (tell_failure(gone, MGetString(id("NODE"))).ok())
        tell_if_mirror_stays(mirror);
}

// ---- Words and keys

static std::string lock_in_words(std::int32_t reason)
{
    static constexpr std::pair<std::int32_t, Code> words[]
        = {{refusal::automatic_entry, text_id::PNAU}, {refusal::register_printed, text_id::PNRV},
            {refusal::journal_printed, text_id::PNBO}, {refusal::of_other_year, text_id::PNAL}};
    for (const auto& [code, text] : words)
        if (code == reason)
            return MGetString(text);
    return {};
}

Heading JournalCard::heading()
{
    Heading words {MGetString(text_id::PNRG) + " " + std::to_string((*this)[DBPN::number]),
        reason()[TBCC::description], lock_in_words(lock_reason)};
    if (is_invoice() && !blank(MOCF))
        words.name += " · " + account_state(text(MOCF)).name;
    return words;
}

std::string JournalCard::about(const Row& row)
{
    std::string accounts = row[RNDD];
    if (is_general() && !row.blank(RNDV))
        accounts += (row.blank(RNDD) ? "a " : " a ") + row[RNDV];
    const std::string line = MGetString(text_id::PNRI) + " " + std::to_string(row.number());
    return accounts.empty() ? line : line + " · " + accounts;
}

void JournalCard::idle()
{
    press(print_button,
        !card->is_new() && !holder->arch_modified() && get_permission(LIPN::Options::code, right::any) != 0);
    switch_pulsante_cr();
}

void JournalCard::command(Code object, int)
{
    if (object == print_button && !card->is_new() && permitted_from_id(LIPN::Options::code, right::any))
        list_primanota_from_form(card->number());
    if (object == allocation_button)
        edit_allocation();
    if (object == item_rows)
        take_clicked_item();
    if (object == proposal_button) {
        proponi_ripartizioni_fesqu(Proposal::for_all_rows);
        changed = true;
    }
}

bool JournalCard::key(const platform::Event& event)
{
    const bool up = event.key == platform::Key::up;
    if (!(event.modifiers & platform::modifier::command) || !(up || event.key == platform::Key::down))
        return false;
    up ? apri_pa_from_pnt() : apri_pa_from_pnr();
    return true;
}

}
