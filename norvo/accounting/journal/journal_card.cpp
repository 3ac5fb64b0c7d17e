/*
 * Ties the head and rows of a journal entry to their rules, and serves the window's headings,
 * buttons and keys. A changed date moves the document's date, then what follows from that, then
 * the deferred VAT of a general entry or the protocol of the others. Which fields are open depends
 * on the reason, and for deferred VAT also on whether its document comes from the rows' items or
 * was named by a person. At the save of a general entry, withholdings, bills and VAT are settled
 * in that order before the payments to agree to are taken.
 */
#include "norvo/accounting/journal/journal_card.h"

#include "common/errors-accounting.h"
#include "common/journal.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/opening.h"
#include "norvo/session/company_records.h"
#include "records/DBFD.h"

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

// Looked up by the code that stands in the head now, so it follows what is typed and not the
// stored entry.
Reason JournalCard::reason() const
{
    return find_record(TBCC::by_code((*this)[DBPN::reason]));
}

RecordView<DBPN::Stored> JournalCard::stored_head() const
{
    return RecordView<DBPN::Stored>(card->bytes());
}

void JournalCard::on_change(Rules& r, FieldId field, std::int32_t (JournalCard::*rule)())
{
    r.changed(field, [this, rule](CardLogic&) { return (this->*rule)(); });
}

void JournalCard::rules(Rules& r)
{
    on_change(r, DBPN::date, &JournalCard::date_changed);
    on_change(r, DBPN::reason, &JournalCard::accept_reason);
    // Unlike accept_reason, this rule can't refuse: it returns 0 whatever reason_changed does.
    r.changed(DBPN::reason, [this](CardLogic&) { return reason_changed(), 0; });
    // The typed date is kept apart from the field, because pnalignmodd may lower the field to the
    // entry's date.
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
        if (is_general()) {
            share_withholdings();
            share_bills();
            // Last, because it tries the posting on the rows as they now stand. It waits for
            // others who write; otherwise the trial could fail on their account and leave no VAT.
            fill_mogistuff(WhileOthersWrite::wait);
        }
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
    // The register is asked about only after the date itself has passed, and not for a general
    // entry.
    return !checked.ok() ? checked.code : is_general() ? 0 : check_register_is_open();
}

// No document is registered before it was written. One that was lowered for a slip comes back with the date.
void JournalCard::pnalignmodd()
{
    // With a document typed as of 10 March, an entry dated 5 March shows 5 March, and one dated 20
    // March shows 10 March again. While no date has been typed, the document takes the entry's.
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
        // The rule run by the next line stores the field as the person's own date. Without putting
        // the old value back, a document lowered from 10 to 5 March would stay at 5 March when the
        // entry's date moves on.
        const auto own = own_document_date;
        ignore(Result(typed(DBPN::document_date)), "only the instalments follow");
        own_document_date = own;
    }
    // Before fill_mogistuff, which works out the VAT from the rows as they stand.
    if (is_general())
        propose_money_of_bills();
    is_general() ? fill_mogistuff() : propose_protocol();
    return 0;
}

std::int32_t JournalCard::deferred_document_changed()
{
    const std::int32_t number = (*this)[DBPN::deferred_document];
    const auto document = find_record(DBFD::by_number(number));
    if (number != 0 && !document)
        return refusal::not_in_archive;
    // Typing the document that the rows' items gave returns the VAT to following the rows. Another
    // one counts as the person's choice: if the items gave 41 and 57 is typed, the VAT is proposed
    // for 57.
    if (is_general() && number == document_of_items) {
        fill_mogistuff();
    } else if (is_general()) {
        propose_vat_of_bills();
        name_document_of_head();
    }
    enable_mofd_stuff(true);
    return 0;
}

// Under a reason that collects none, what stands there is what the rows have paid.
bool JournalCard::names_own_document() const
{
    const std::int32_t named = (*this)[DBPN::deferred_document];
    return named != 0 && named != document_of_items && database::collects_vat(reason()[TBCC::vat_handling]);
}

void JournalCard::locked()
{
    is_editable = true;
    // The stored VAT stays in the field; what is gained is vat_proposed. If the two are equal,
    // later changes to the rows go on updating the VAT, and if not, it is kept as a person's
    // amount.
    recall_vat_of_bills();
}

void JournalCard::enable_mofd_stuff(bool collects)
{
    allow({DBPN::deferred_document}, collects);
    if (!is_general())
        return;
    // Depends on document_of_items, so whoever changes that has to call this again, as
    // fill_mogistuff does.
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
        hide({DBPN::vat_date}, blank(DBPN::vat_date));
        allow({MOAP}, moves_open_items(chosen));
        // The test for a blank party is needed because it would equal a fixed code that is blank
        // too.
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
    // The list of open items belongs to the current row. Without this test, refreshing another row
    // would put a different party's items beside it.
    if (&row == &rows().current())
        list_open_items(party_of(row));
}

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
    // The names come from update_desc_saldo_pn. Both sides give "Cassa a Vendite", a credit alone
    // "a Vendite", and a row without names just its number.
    if (is_general() && !row.blank(RNDV))
        accounts += (row.blank(RNDD) ? "a " : " a ") + row[RNDV];
    const std::string line = MGetString(text_id::PNRI) + " " + std::to_string(row.number());
    return accounts.empty() ? line : line + " · " + accounts;
}

void JournalCard::idle()
{
    // Off while changes are unsaved, so that printing starts from an entry as it is stored.
    press(print_button,
        !card->is_new() && !holder->arch_modified() && get_permission(LIPN::Options::code, right::any) != 0);
    switch_pulsante_cr();
    // Emptied before the message is shown, so a further call of idle doesn't tell it twice.
    if (!paid_before.empty())
        open_card_window(*archive)->tell(std::exchange(paid_before, {}));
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
    // Other keys return false and are left to the caller. The two arrows count as handled even
    // where no item can be opened and there is only a beep.
    if (!(event.modifiers & platform::modifier::command) || !(up || event.key == platform::Key::down))
        return false;
    up ? apri_pa_from_pnt() : apri_pa_from_pnr();
    return true;
}

}
