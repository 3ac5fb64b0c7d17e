// What an entry is checked for and asks before it is saved or deleted, and what goes along with it.
#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/journal.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/assets/entry_windows.h"
#include "norvo/accounting/bill_dues.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/entry_windows.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/journal/mirrors.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/known_here.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/year_question.h"
#include "records/DBDF.h"
#include "records/TBRV.h"
#include "rules/document_kind.h"

namespace norvo {

using namespace journal;

// The session works in one of two years, and an entry belongs to it only when its own flag for the
// previous year agrees. Both the lock and the deletion ask this first.
static bool is_of_other_year(database::EntryHead head)
{
    return head[DBPN::previous_year] != static_cast<bool>(zrt_udp.previous_year);
}

// Gives the first reason that holds an entry fast, or 0 when it is free. The year comes first,
// then the printed journal, then what concerns VAT, and last the automatic entries. The limits are
// inclusive: with the journal printed to the 31st, an entry of the 31st is locked and one of the
// 1st goes on to the next test.
std::int32_t journal::lock_of(database::EntryHead head)
{
    const auto status = fresh_status();
    const DayNumber date = head[DBPN::date];
    if (is_of_other_year(head))
        return refusal::of_other_year;
    if (date <= status[SYST::journal_printed_to])
        return refusal::journal_printed;
    // Two different dates count here: the settlement is compared with the VAT date, the print of
    // the register with the date of the entry. General entries stand in no register and skip both.
    if (head[DBPN::type] != DBPN::general
        && (database::vat_date_of(head) <= status[SYST::settled_to]
            || date <= find_record(TBRV::by_code(head[DBPN::vat_register]))[TBRV::printed_to]))
        return refusal::register_printed;
    return head[DBPN::automatic] ? refusal::automatic_entry : 0;
}

// A colleague may have deleted the invoice since the row was typed.
static bool names_lost_item(const Row& row)
{
    const std::string debited = row[DBRN::debit_account];
    const std::string credited = row[DBRN::credit_account];
    if (row.blank(DBRN::open_item) || collects_bills(debited, credited))
        return false;
    // Where both accounts are parties, the debited one is taken as the owner of the item.
    const std::string& party = database::is_party(debited) ? debited : credited;
    return find_record(database::item_key(party, row[DBRN::open_item])).missing();
}

// What others rest on is refused where it was corrected.
void JournalCard::refused_by_database(std::int32_t why)
{
    // Only the first row whose item is gone gets the message. If none is found, the code matches
    // none of the three below and nothing is marked.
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
    // The caret goes to the first field that differs from the stored entry, in the order date,
    // party, document, document date, reason. A new entry has nothing to differ from: a settled
    // period points to its date, and the other two codes to the amount in the first row.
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
    // Locked again by the stored head, not by what was typed: the journal or the register may have
    // been printed while the card stood open.
    if (!card->is_new() && lock_of(as_read.head))
        return refuse_at(DBPN::date, refusal::printed_meanwhile);
    if (const std::int32_t refusal = check_date())
        return refuse_at(DBPN::date, refusal);
    // Both run before the checks below, which therefore judge the card with whatever has been
    // filled in here.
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
    // A stored entry keeps its reason without this check, so it can still be corrected when the
    // reason would no longer be accepted for a new one.
    if (const std::int32_t refusal = card->is_new() ? check_reason(text(DBPN::reason)) : 0)
        return refuse_at(DBPN::reason, refusal);
    // The converted entry is thrown away. It is made only to learn whether the conversion fails,
    // while the fields can still be corrected.
    database::StoredEntry stored;
    if (const Result made = to_stored(entry(), stored); !made.ok())
        return refuse_at(DBPN::reason, made.code);
    if (const std::int32_t incomplete = check_congruenza_pn_cr())
        return incomplete;
    // A general entry has this check at the end of its questions, and only if a row carries an
    // amount.
    return is_general() ? 0 : check_allocations_were_seen();
}

// A corrected transfer carries less than has been paid from the account of its bills.
bool JournalCard::leaves_collected_bills_short() const
{
    if (card->is_new() || !database::is_transfer_of_bills(as_read.head[DBPN::reason], fixed_codes()))
        return false;
    // Not const, because the lookup below adds an account that the corrected entry no longer
    // names, which then counts as carrying nothing.
    auto carried = carried_to_bills(entry());
    return std::ranges::any_of(carried_to_bills(as_read), [&](const auto& before) {
        const auto& [account, amount] = before;
        const rules::Dec& now = carried[account];
        // The old amount is taken out of the balance and the new one put in. With a balance of 300
        // and 1000 carried before, 600 gives 300 - 1000 + 600 = -100 and is asked about, while 800
        // leaves 100 and is not.
        return now.compare(amount) < 0 && (account_state(account).balance - amount + now).sign() < 0;
    });
}

std::int32_t JournalCard::ask_before_save(std::int32_t warning, FieldId field, int row)
{
    // The qualifier is needed: the member of the same name hides the free function that does the
    // asking.
    return norvo::ask_before_save(*this, warning, field, row);
}

// What was received last year is still deducted in this one.
std::int32_t JournalCard::question_about_document_date() const
{
    const DayNumber day = (*this)[DBPN::date];
    const DayNumber document_day = (*this)[DBPN::document_date];
    // A date that was not touched raises no question again when a stored entry is saved.
    if (document_day == as_read.head[DBPN::document_date])
        return 0;
    if (document_day > day)
        return warning::document_after_entry;
    if (document_day == 0 || !is_invoice())
        return 0;
    // For an entry of 2024 the limit is 2023: a document of 2022 is old, one of January 2023 is
    // not, though it may still be more than 300 days back and get the milder question.
    const bool is_old = calendar_date(document_day).year < calendar_date(day).year - 1;
    constexpr int ten_months = 300;
    return is_old && is_purchase(reason()) ? warning::document_of_earlier_years
        : day - document_day > ten_months  ? warning::document_months_old
                                           : 0;
}

// Any answer other than 0 stops the save. The document date is asked about first, for both kinds
// of entry.
std::int32_t JournalCard::checked()
{
    if (const std::int32_t question = question_about_document_date())
        if (const std::int32_t answer = ask_before_save(question, DBPN::document_date))
            return answer;
    return is_general() ? ask_about_general_entry() : ask_about_vat_entry();
}

std::int32_t JournalCard::ask_about_general_entry()
{
    if (const std::int32_t answer
        = ask_about_year(*this, "la registrazione", DBPN::date, as_read.head[DBPN::date]))
        return answer;
    // The row in hand is the one to go on with. The caret has left an empty one for the button.
    if (!blank(SBIL) && window && !agreed(form_error_text(warning::entry_unbalanced), "Salva &così")) {
        // Whoever declines stays in the row he was typing. If that row is empty, the caret is put
        // on its debit account; the save is cancelled either way.
        const Row& in_hand = rows().current();
        return in_hand.filled() ? database::code::cancelled
                                : refuse_at(DBRN::debit_account, database::code::cancelled, in_hand.number());
    }
    if (const std::int32_t answer
        = leaves_collected_bills_short() ? ask_before_save(warning::bills_collected) : 0)
        return answer;
    // The stored entry and the typed one are both handed over, so that the account is judged by
    // the change between them.
    if (const std::int32_t answer
        = overdraws_account(as_read, entry()) ? ask_before_save(warning::account_overdrawn) : 0)
        return answer;
    ask_for_bills();
    if (const auto paid_out
        = std::ranges::find(agreed_payments, warning::withholding_paid_out, &ItemPayment::warning);
        paid_out != agreed_payments.end())
        if (const std::int32_t answer = ask_before_save(paid_out->warning, DBRN::debit, paid_out->row))
            return answer;
    if (const std::int32_t answer = ask_about_same_money())
        return answer;
    // One row with a debit or a credit is enough to pass on to the allocations. The question about
    // missing amounts is left for an entry that has none at all.
    for (const Row& row : rows())
        if (!row.blank(DBRN::debit) || !row.blank(DBRN::credit))
            return check_allocations_were_seen();
    return ask_before_save(warning::entry_without_amounts);
}

std::int32_t JournalCard::ask_about_vat_entry()
{
    if (const std::int32_t refusal = check_number())
        return refusal;
    // Unlike the other answers, a code here need not end the save: goes_on decides whether it
    // does.
    if (const std::int32_t differs = has(CHKT) ? check_control_total() : 0; !goes_on(differs))
        return differs;
    if (!is_invoice())
        return ask_about_same_money();
    if (const std::int32_t answer = ask_about_invoice())
        return answer;
    if (const std::int32_t answer = ask_about_money_of_invoice())
        return answer;
    for (const Row& row : rows())
        if (!row.blank(DBRN::taxable) || !row.blank(DBRN::vat))
            return 0;
    if (payments_exceed_invoice() != 0)  // that was asked about
        return 0;
    return ask_before_save(warning::entry_without_amounts, DBRN::taxable, 1);
}

void JournalCard::carry_into_assets_and_fees(bool was_new)
{
    JournalEntry saved;
    // The stored head is tested first, so that the whole entry is read only if it names an asset
    // or a payee.
    if (!(stored_head()[DBPN::names_asset] || names_payee(stored_head()))
        || !read_entry(card->number(), saved).ok())
        return;
    platform::set_busy(false);
    manage_pn2cespiti(saved);
    // A new entry always gets here, a corrected one only if its payee is new and its fees are
    // unpaid. The entry is read again because the step for assets has run since the first reading.
    if ((was_new || (names_new_payee(as_read, saved) && !has_paid_its_fees(saved)))
        && read_entry(card->number(), saved).ok())
        manage_pn2percipienti(saved);
}

// Without an entry it may be posted again from its card.
static Result note_in_document(const JournalEntry& entry, bool is_in_accounts)
{
    const std::int32_t number = document_of(entry);
    // The two flags have opposite senses, so unequal values mean that the document already says
    // the right thing. On posting, a document with not_in_accounts false is left alone, and one
    // with true is rewritten.
    if (number == 0 || find_record(DBDF::by_internal_number(number))[DBDF::not_in_accounts] != is_in_accounts)
        return 0;
    return change_card<DBDF::Stored>(
        number, [=](auto& head) { return head.set(DBDF::not_in_accounts, !is_in_accounts), 0; });
}

Result JournalCard::writing()
{
    const Result result = converted.ok() ? write_allocations() : converted;
    // Cleared at each save, before any early return, or after_save would tell of the mirror and
    // the bills of an earlier one.
    mirror_updated = 0;
    bills_left.clear();
    if (!result.ok() || is_general())
        return result;
    if (const auto item = find_record(DBPA::by_number(item_before[DBPA::number])))
        if (const Result carried = carry_into_bills(item_before, item, bills_left); !carried.ok())
            return carried;
    // Read back from the archive, so that the document and the mirror follow what was stored and
    // not what the card shows.
    JournalEntry saved;
    if (const Result read = read_entry(card->number(), saved); !read.ok())
        return read;
    if (const Result noted = note_in_document(saved, true); !noted.ok())
        return noted;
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
    if (was_new)
        note_known_here(DBPN::code, card->number());
    if (window)
        carry_into_assets_and_fees(was_new);
    if (!was_new && window) {
        tell_if_mirror_stays(mirror_updated);
        tell_what_stays(text_id::EFVS, bills_left);
    }
    // The hint is for an invoice whose party is not the one read before, and it is kept only if
    // there is something to set off.
    if (window && is_invoice() && text(MOCF) != as_read.party)
        if (const std::string words = how_to_set_off(text(MOCF), own_reference()); !words.empty())
            paid_before = "Salvato: " + MGetString(text_id::PNRG) + " " + std::to_string(card->number())
                + ". " + words;
    if (!was_new || is_general())
        return;
    JournalEntry saved;
    const Result read = read_entry(card->number(), saved);
    // The number stored may differ from the one on the card: with 57 wanted and 58 saved, the user
    // is told both. A protocol of 0 asked for nothing.
    if (const std::int32_t wanted = (*this)[DBPN::protocol];
        read.ok() && window && wanted != 0 && wanted != saved.head[DBPN::protocol])
        GenericAlert(
            MGetString(text_id::PNPR, {std::to_string(wanted), std::to_string(saved.head[DBPN::protocol])}),
            1, id("fmbt"));
}

// Nothing would make it again.
static bool opens_the_year(database::EntryHead entry)
{
    // The test for a blank reason matters where no opening reason is configured: two empty codes
    // would otherwise be equal.
    return entry[DBPN::type] == DBPN::general && !entry.blank(DBPN::reason)
        && entry[DBPN::reason] == fixed_codes()[TBXF::opening_reason];
}

// Entry and document hold no link that is used here. They are matched by document date, party and
// the number joined with its suffix, among confirmed documents of a kind that is posted. The first
// match wins, and 0 means none.
std::int32_t journal::document_of(const JournalEntry& entry)
{
    if (entry.party.empty())
        return 0;
    for (const auto& document : scan(DBDF::by_date(database::document_date_of(entry.head))))
        if (document[DBDF::confirmed] && document[DBDF::party] == entry.party
            && is_posted_to_the_ledger(rules::kind_of(document))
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
    // Sought by the entry as it was read, since after a change of party the typed one would no
    // longer match its document.
    return !is_same && document_of(as_read) != 0;
}

// Its document has been deleted, or there was none. A credit note has no bills, but perhaps the number of an
// invoice that has some.
static bool leaves_bills(const JournalEntry& invoice)
{
    return !invoice.party.empty() && !invoice.head[DBPN::credit_note]
        && has_unpaid_bills(invoice.party,
            database::item_reference(database::document_date_of(invoice.head), invoice.head[DBPN::document]));
}

// Who has marked it has said so, too.
static bool tells_of_marked_return(std::int32_t entry)
{
    for (const auto& row : scan(DBRP::by_entry(entry)))
        if (row[DBRP::bill] != 0 && !row[DBRP::lowers])
            return true;
    return false;
}

// Gives the first obstacle, be it a refusal or a warning, or 0 for none. The order matters: unpaid
// bills are looked for only when no document matches the entry.
std::int32_t JournalCard::may_delete(std::int32_t record)
{
    const auto stored = record_by_id<DBPN::Stored>(record);
    if (stored && is_of_other_year(stored))
        return refusal::of_other_year;
    JournalEntry purchase;
    if (!read_entry(record, purchase).ok())
        return 0;
    // With a mirror, its lock is the whole answer, even when that is 0, and the questions below
    // are not reached.
    if (const std::int32_t mirror = mirror_of_purchase(purchase))
        return lock_of(record_by_id<DBPN::Stored>(mirror));
    if (database::mirrors_purchase(purchase.head, purchase.party, fixed_codes()))
        return warning::integration_of_purchase;
    if (opens_the_year(purchase.head))
        return warning::opening_entry;
    if (document_of(purchase) != 0)
        return warning::entry_of_document;
    if (leaves_bills(purchase))
        return warning::bills_of_entry_stay;
    if (carries_collected_bills(purchase))
        return warning::bills_collected;
    if (carries_returned_bills(purchase))
        return warning::bills_returned;
    if (tells_of_marked_return(purchase.number()))
        return warning::bill_stays_returned;
    // The empty entry stands for what remains afterwards, so the account is judged as if all the
    // amounts were taken away.
    return overdraws_account(purchase, {}) ? warning::account_overdrawn : 0;
}

// What was made of the entry goes with it, or nothing does.
void JournalCard::before_delete(std::int32_t record)
{
    // All of this must happen while the record still exists: after_delete can no longer read the
    // entry or find its movement, and works from what is kept here.
    deletion.emplace();
    numintMC2del = get_mcnumint_from_pnnumint(record);
    deleted = {};
    ignore(read_entry(record, deleted), "then it has no mirror either");
}

void JournalCard::after_delete()
{
    // The number is taken and cleared in one step, so that it can't be used for a later deletion.
    const std::int32_t movement = std::exchange(numintMC2del, 0);
    Result gone = movement != 0 ? kill_movcori_from_numint(movement) : Result();
    if (gone.ok())
        gone = note_in_document(deleted, false);
    const Result mirror = gone.ok() ? update_mirror(deleted, {}) : Result();
    // Each step runs only if the one before succeeded, and the commit comes last. A mirror that is
    // not in the archive doesn't hold up the deletion; any other failure of the mirror leaves it
    // uncommitted.
    if (gone.ok())  // somebody may have deleted the mirror, or made another entry of it
        gone = mirror.ok() || mirror == refusal::not_in_archive ? deletion->commit() : mirror;
    // Ended before the messages, so that nothing stays open while the user reads them.
    deletion.reset();
    if (tell_failure(gone, MGetString(id("NODE"))).ok())
        tell_if_mirror_stays(mirror);
}

}
