// The centres that an entry's amounts go to. They are kept with the rows, and follow accounts and amounts.
#include "common/centres.h"
#include "common/errors-accounting.h"
#include "kt4/windows/object_calls.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/centres/allocation_window.h"
#include "norvo/accounting/centres/counter_accounts.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/named_codes.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "rules/account_code.h"

#include <utility>

namespace norvo {

using namespace journal;
using DBRB::first_account, DBRB::second_account;

namespace {

// The booking is the one that the shares were last fitted to, not what the row says now. The
// difference between the two tells what has changed.
struct AllocatedSide {
    Booking booking;  // as the shares know it
    bool needed = false;
    Allocation shares;
    bool was_read = false;  // and so has the percentages of rounded amounts

    // '-' needs no centres, '*' is wholly allocated and '.' is not; the check before saving
    // refuses a row for its '.'.
    char state() const { return !needed ? '-' : check_val_cori(booking.amount, shares) == 0 ? '*' : '.'; }
};

// Index 0 is the first account and 1 the second. Entries that aren't general use index 0 alone.
struct RowAllocations {
    AllocatedSide sides[2];
    AllocatedSide former[2];  // with the account before, which may have been the right one
    bool as_stored = false;   // its accounts, its amounts and the item that it pays
};

AllocatedSide& side_of(const Row& row, int side)
{
    return row.extra<RowAllocations>().sides[side == second_account];
}

// Its field refuses it next; the shares wait for the right one.
bool is_mistyped(const std::string& account)
{
    return rules::is_sub_account(account) && TipoSchedaSK(account) == 0;
}

bool allocates_by_account()
{
    return company_status()[SYST::uses_cost_centres] && company_status()[SYST::centres_on_all_accounts];
}

}

// What was allocated goes on following its entry after the company has given up its centres, or keeps them
// again from a later day.
bool JournalCard::allocates() const
{
    // The second case is an entry that has a stored movement and whose date, as it was read, was
    // already outside the period. If it was read with a date inside and is then moved out, this is
    // false and its shares are dropped.
    return date_is_in_gest_cori((*this)[DBPN::date])
        || (numintLastMC != 0 && !date_is_in_gest_cori(as_read.head[DBPN::date]));
}

std::vector<int> JournalCard::sides() const
{
    return is_general() ? std::vector<int> {first_account, second_account} : std::vector<int> {first_account};
}

DayNumber JournalCard::accrual_date() const
{
    return (*this)[type() == DBPN::takings || blank(DBPN::document_date) ? DBPN::date : DBPN::document_date];
}

Booking JournalCard::booking_of(const Row& row, int side) const
{
    // Outside general entries the amount isn't a column of the row: it is worked out from the line
    // and the reason.
    if (!is_general())
        return {row[line_account], amount_to_allocate(line_of(row), reason()), accrual_date()};
    return side == first_account ? Booking {row[DBRN::debit_account], row[DBRN::debit], accrual_date()}
                                 : Booking {row[DBRN::credit_account], row[DBRN::credit], accrual_date()};
}

// ---- Following the rows

void JournalCard::show_allocation_state(Row& row) const
{
    std::string states;
    // One sign for each side: "*." in a general row means that the debit is allocated and the
    // credit isn't yet.
    for (const int side : sides())
        states += side_of(row, side).state();
    row.set(RNCR, row.filled() ? states : "");
}

// Gives the side shares for its new account in one of three ways: the user keeps the present ones,
// those set aside for this very account come back, or new ones are made. In the first two cases
// the old amount stays in the booking, and the caller then fits the shares to the new one.
void JournalCard::propose_allocation(Row& row, int side, const Booking& booking)
{
    AllocatedSide& kept = side_of(row, side);
    AllocatedSide& former = row.extra<RowAllocations>().former[side == second_account];
    const CentreKind kind = kind_to_allocate(booking.account);
    // The question comes only if there are shares to lose, the new account takes centres and a
    // window is open. Without a window the shares are replaced unasked.
    if (kind != CentreKind::none && !kept.shares.empty() && window
        && !agreed(MGetString(text_id::CCHN), "&Sostituisci", "&Mantieni")) {
        // Shares booked on some other account keep it; only those on the side's own account move.
        for (CentreShare& share : kept.shares)
            if (share.account == kept.booking.account)
                share.account = booking.account;
        kept.booking.account = booking.account;
        return;
    }
    AllocatedSide next {booking, kind != CentreKind::none};
    if (!former.shares.empty() && former.booking.account == booking.account) {
        next = former;
    } else if (next.needed) {
        ignore(riempieDDSCostiRicavi(next.shares, booking, kind), "a row without its shares isn't saved");
        // The job is taken from the first of the present shares, or from those set aside if there
        // are none now.
        const Allocation& last = kept.shares.empty() ? former.shares : kept.shares;
        for (CentreShare& share : next.shares)  // no template says for which job it was bought
            share.job = last.empty() ? "" : last.front().job;
    }
    // Empty shares never push out those set aside. From account A to B, which takes no centres,
    // and back to A: A's shares are set aside, B has none to put in their place, and A gets its
    // own back.
    if (!kept.shares.empty())
        former = kept;
    kept = std::move(next);
}

// The shares of one side may be booked on the account of the other.
static void follow_counter_account(Allocation& shares, const std::string& before, const std::string& now)
{
    // With no account behind either the old or the new code the shares are left alone.
    if (before == now)
        return;
    const std::string was = account_behind(before);
    const std::string is = account_behind(now);
    for (CentreShare& share : shares)
        if (!was.empty() && !is.empty() && share.account == was)
            share.account = is;
}

// Compares what each side books now with what its shares were fitted to, first the account and
// then the amount, and brings the shares into line. Calling it again without a change does nothing
// to them.
void JournalCard::follow_allocations(Row& row)
{
    if (!allocates())
        return;
    // Copies, since the loop below replaces these bookings and the accounts from before are needed
    // after it.
    const std::string debited = side_of(row, first_account).booking.account;
    const std::string credited = side_of(row, second_account).booking.account;
    for (const int side : sides()) {
        const Booking booking = booking_of(row, side);
        AllocatedSide& kept = side_of(row, side);
        if (booking.account == kept.booking.account && booking.amount == kept.booking.amount)
            continue;
        // The booking stays untouched, even if the amount has changed too, so the next call finds
        // the difference again and the old shares are still there.
        if (booking.account != kept.booking.account && is_mistyped(booking.account))
            continue;
        // The row then gets a new proposal by counter accounts before saving.
        row.extra<RowAllocations>().as_stored = false;
        if (booking.account != kept.booking.account)
            propose_allocation(row, side, booking);
        // New shares were made with the present amount and are done here. Shares that were kept or
        // brought back may still have an older one and go on.
        if (booking.amount == kept.booking.amount)
            continue;
        // This needs the amount that the shares were stored with, so it must come before the
        // booking takes the new one. It happens once after reading.
        if (std::exchange(kept.was_read, false))
            recall_percentages(kept.shares, kept.booking);
        const std::string counter = row[side == first_account ? DBRN::credit_account : DBRN::debit_account];
        riempieDDSCostiRicavifromImporto(kept.shares, booking.amount,
            is_general() && allocates_by_account() ? account_behind(counter) : "");
        kept.booking.amount = booking.amount;
    }
    if (is_general() && allocates_by_account()) {
        auto& allocations = row.extra<RowAllocations>();
        const std::string debited_now = side_of(row, first_account).booking.account;
        const std::string credited_now = side_of(row, second_account).booking.account;
        // Each side follows the account of the other: debit shares the credited one, credit shares
        // the debited one. Those set aside are changed too, or they would come back with an
        // account that the row no longer has.
        for (AllocatedSide* const both : {allocations.sides, allocations.former}) {
            follow_counter_account(both[0].shares, credited, credited_now);
            follow_counter_account(both[1].shares, debited, debited_now);
        }
    }
    show_allocation_state(row);
}

// Shares accrue on the document's day, unless they were given other dates.
void JournalCard::follow_accrual_date(Row& row)
{
    const DayNumber now = accrual_date();
    for (const int side : sides()) {
        AllocatedSide& kept = side_of(row, side);
        // Only dates equal to the former day move. If the day goes from 10 to 12 May, a share from
        // 10 May to 31 December then runs from 12 May to 31 December.
        const DayNumber before = std::exchange(kept.booking.date, now);
        for (CentreShare& share : kept.shares)
            for (DayNumber* date : {&share.accrual_from, &share.accrual_to})
                if (*date == before)
                    *date = now;
    }
}

// After a change in the head: the date may have crossed the day from which the company keeps centres.
void JournalCard::follow_allocations()
{
    if (!has_rows())
        return;
    for (Row& row : rows()) {
        // An emptied booking differs from any filled row, so if the date comes back into the
        // period, shares are proposed anew.
        if (!allocates()) {
            row.extra<RowAllocations>() = {};
            row.clear(RNCR);
        }
        follow_allocations(row);
        follow_accrual_date(row);
    }
}

void JournalCard::allocation_rules(RowRules& r)
{
    r.on({DBRN::debit_account, DBRN::credit_account, DBRN::open_item, DBRN::debit, DBRN::credit,
             DBRN::taxable, DBRN::taxable_in_currency, DBRN::vat_code, DBRN::vat},
        [this](Row& row) { follow_allocations(row); });
    // A copy has the shares of its model but isn't on file itself, so proposals for changed rows
    // must not pass it over.
    r.copied([](Row& row) { row.extra<RowAllocations>().as_stored = false; });
    // Rows that have one side alone take theirs from the others.
    r.changed(DBRN::open_item, [this](Row& paying) {
        // The row that changed and each row with a blank account lose their mark, so their shares
        // are proposed again before saving.
        for (Row& row : rows())
            if (&row == &paying || row.blank(DBRN::debit_account) || row.blank(DBRN::credit_account))
                row.extra<RowAllocations>().as_stored = false;
        return 0;
    });
}

// ---- Reading and saving

void JournalCard::switch_colonna_CR()
{
    // The column stays for an entry with a stored movement even when the company uses no centres.
    if (has_rows())
        hide({RNCR}, !company_status()[SYST::uses_cost_centres] && numintLastMC == 0);
}

void JournalCard::start_allocations(std::int32_t movement)
{
    // Whether the card allocates depends on this number, so it must be set before anything asks.
    numintLastMC = movement;
    aperta_la_finestra_centri_di_costo = false;
    is_editable = card->is_new();
    switch_colonna_CR();
    if (record)
        WMShowIf(record, proposal_button, is_general() && allocates_by_account());
}

// A program may have allocated accounts that the card wouldn't: they keep their shares.
void JournalCard::load_allocations(const JournalEntry& read)
{
    start_allocations(get_mcnumint_from_pnnumint(read.number()));
    if (!has_rows() || !allocates())
        return;
    Allocations stored;
    if (const Result loaded = centriCR2dds(read, stored); !loaded.ok())
        ignore(tell_failure(loaded, MGetString(text_id::CRDD)), "a row without its shares isn't saved");
    for (Row& row : rows()) {
        row.extra<RowAllocations>().as_stored = true;
        for (const int side : sides()) {
            // A side with stored shares counts as needing them whatever its account says; a side
            // without any gets an empty allocation here.
            const Booking booking = booking_of(row, side);
            const Allocation& shares = stored[{row.number(), side}];
            side_of(row, side) = {booking,
                !shares.empty() || kind_to_allocate(booking.account) != CentreKind::none, shares, true};
        }
    }
}

void JournalCard::proponi_ripartizioni_fesqu(Proposal extent)
{
    if (!is_general() || !allocates_by_account() || !allocates())
        return;
    // Stated once, before the loop, so all proposals start from the same entry.
    const JournalEntry stated = entry();
    for (int number = 0; Row & row : rows()) {
        // Counted before the row may be skipped, because the number must remain its place in the
        // entry.
        ++number;
        if (extent == Proposal::for_changed_rows && row.extra<RowAllocations>().as_stored)
            continue;
        for (const int side : sides())
            if (AllocatedSide& kept = side_of(row, side);
                kind_to_allocate(kept.booking.account) != CentreKind::none)
                ignore(propose_by_counter_accounts(stated, {number, side}, kept.shares), "its shares stay");
        show_allocation_state(row);
    }
}

// A centre that somebody has deleted since it was typed, or the account of a share.
static std::optional<NamedCode> deleted_centre(NamedCodes& codes, const Allocation& shares)
{
    for (const CentreShare& share : shares) {
        // The codes are looked up from a record, so the share's centre and account are put into
        // one first.
        Record<DBRB::Stored> named;
        named.set(DBRB::centre, share.centre).set(DBRB::account, share.account);
        if (const auto gone = codes.missing(DBRB::code, named.bytes()))
            return gone;
    }
    return {};
}

// The caret goes to the amount that isn't wholly allocated.
std::int32_t JournalCard::check_congruenza_pn_cr()
{
    if (!has_rows())
        return 0;
    // The shares must fit the rows before they are judged. Proposals come next, but not once the
    // allocation window was opened, since they would replace what was entered there by hand.
    follow_allocations();
    if (!aperta_la_finestra_centri_di_costo)
        proponi_ripartizioni_fesqu(Proposal::for_changed_rows);
    NamedCodes codes;
    for (const Row& row : rows())
        for (const int side : sides()) {
            const auto& amount = side == second_account ? DBRN::credit
                : is_invoice()                          ? DBRN::taxable
                                                        : DBRN::debit;
            if (side_of(row, side).state() == '.')
                return refuse_at(amount, refusal::centres_incomplete, row.number());
            if (auto gone = deleted_centre(codes, side_of(row, side).shares)) {
                gone->row = row.number();
                return refuse_at(amount, refuse_in_words(*this, *gone), row.number());
            }
        }
    return 0;
}

std::int32_t JournalCard::check_allocations_were_seen() const
{
    if (!has_rows() || company_status()[SYST::warns_of_cost_centres] == 0
        || aperta_la_finestra_centri_di_costo)
        return 0;
    for (const Row& row : rows())
        if (side_of(row, first_account).needed || side_of(row, second_account).needed)
            return warning::centres_not_assigned;
    return 0;
}

// Gaps are not stored, so the rows are counted anew.
Result JournalCard::write_allocations() const
{
    // An entry that no longer allocates but has a stored movement still goes on, so that the
    // movement follows what is left of its shares.
    if (!has_rows() || (!allocates() && numintLastMC == 0))
        return 0;
    Allocations allocations;
    for (int number = 0; const Row& row : rows()) {
        ++number;
        for (const int side : sides())
            allocations[{number, side}] = side_of(row, side).shares;
    }
    // The entry is read back from the archive under the card's number, so it must have been saved
    // before this is called.
    JournalEntry saved;
    const Result read = read_entry(card->number(), saved);
    return read.ok() ? manage_pn2movcentricr(saved, allocations) : read;
}

// ---- The window

// Of the current row: the side that the caret is in, or else the other. 0 when neither is allocated.
int JournalCard::side_to_allocate() const
{
    if (!has_rows() || !is_editable || lock_reason)
        return 0;
    // Entries that aren't general have no such table; the caret then counts as being on the first
    // side.
    const FormHandle table = is_general() ? object_form(record, id("GENR")) : nullptr;
    const int field = table ? FMActiveField(*table) : 0;
    const bool in_credit = field != 0
        && (field == FMFieldNumber(*table, DBRN::credit_account.id)
            || field == FMFieldNumber(*table, DBRN::credit.id));
    for (const int side :
        {in_credit ? second_account : first_account, in_credit ? first_account : second_account})
        if (side_of(rows().current(), side).needed)
            return side;
    return 0;
}

void JournalCard::switch_pulsante_cr()
{
    const int side = side_to_allocate();
    // A 0 doesn't wipe out the last side, which is the first that the window tries.
    last_side = side != 0 ? side : last_side;
    press(allocation_button, side != 0);
    press(proposal_button, is_editable && !lock_reason);
}

void JournalCard::edit_allocation()
{
    Row& row = rows().current();
    // The last side may come from another row, so it holds only if the current row needs it.
    const int side = side_of(row, last_side).needed ? last_side : side_to_allocate();
    if (side == 0)
        return platform::beep();
    // From here on saving neither proposes shares nor warns that they weren't seen, even if
    // nothing is changed in the window.
    aperta_la_finestra_centri_di_costo = true;
    changed |= open_pncoriw(booking_of(row, side), side_of(row, side).shares);
    show_allocation_state(row);
}

}
