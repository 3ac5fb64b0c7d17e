/*
 * Hands out document numbers from the counters in the records of the document types, so that no
 * two users get the same one. TypeLock::take() locks the record that counts, which is another
 * type's where numbers are borrowed, and reads it afresh. next_number() and check_date() work on
 * that copy, store() writes the number within the document's transaction, and release() ends the
 * lock. Questions and prints that run meanwhile go through gives_way(), which cuts them short once
 * others wait. zrt_udp.previous_year picks the year's counter, except where an IssuedNumber brings
 * its own.
 */
#include "norvo/trade/numbering.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/meanwhile.h"
#include "database/clients.h"
#include "database/records.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/base/timer.h"
#include "kt4/windows/window.h"
#include "norvo/cards/held_card.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/viewer.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/journal.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/trade_head.h"
#include "rules/document_numbers.h"

namespace norvo {

static std::int32_t last_number(DocumentType type)
{
    return rules::last_number(type, zrt_udp.previous_year);
}

static auto last_date()
{
    return rules::last_date(zrt_udp.previous_year);
}

static std::string suffix_of(std::string_view type)
{
    return find_record(TBTD::by_code(type))[TBTD::TDsu];
}

// A branch has types of its own, whose numbers bear its suffix.
static std::string own_type(const std::string& first, rules::DocumentKind kind)
{
    const std::string own_suffix = suffix_of(company_status()[SYST::proposed_document_type]);
    if (suffix_of(first) != own_suffix)
        for (const auto& type : scan(TBTD::by_code()))
            if (!type[any_card::deleted] && kind_of(type) == kind && type[TBTD::TDsu] == own_suffix
                && type[TBTD::TDCD] != get_indirect_tdcd(kind))
                return type[TBTD::TDCD];
    return first;
}

std::string first_type(rules::DocumentKind from, rules::DocumentKind to)
{
    std::string lender;
    for (const auto& type : scan(TBTD::by_code())) {
        if (type[any_card::deleted] || kind_of(type) < from || kind_of(type) > to)
            continue;
        // The type that lends its numbers to others is a last resort: it is answered only where no
        // other type of these kinds exists.
        if (type[TBTD::TDCD] != get_indirect_tdcd(kind_of(type)))
            return own_type(type[TBTD::TDCD], kind_of(type));
        if (lender.empty())
            lender = type[TBTD::TDCD];
    }
    return lender;
}

Found<TBTD::Stored> counter_of(std::string_view code, bool of_previous_year)
{
    const auto type = find_record(TBTD::by_code(code));
    return rules::last_number(type, of_previous_year) == rules::borrows_numbers
        ? find_record(TBTD::by_code(get_indirect_tdcd(kind_of(type))))
        : type;
}

LastIssued last_issued(std::string_view type)
{
    const auto counter = counter_of(type, zrt_udp.previous_year);
    return {last_number(counter), counter[last_date()]};
}

std::int32_t counter_behind(const IssuedNumber& document)
{
    // A document with another suffix belongs to another series, which this counter doesn't count.
    if (find_record(TBTD::by_code(document.type))[TBTD::TDsu] != document.suffix)
        return 0;
    const auto counter = counter_of(document.type, document.previous_year);
    const bool is_behind = rules::last_number(counter, document.previous_year) < document.issued.number;
    return counter && is_behind ? counter.id : 0;
}

Result count_on_behind(const IssuedNumber& document)
{
    const std::int32_t number = counter_behind(document);
    if (number == 0)
        return 0;
    RecordLock lock;
    if (const Result held = hold_card(TBTD::code, number, lock); !held.ok())
        return held;
    // Read only under the lock, as the counter may have moved since counter_behind() looked. The
    // greater number stays: document 57 lifts a counter at 54 to 57, but leaves one at 60 alone.
    // The date is treated likewise.
    Filed<TBTD::Stored> counter = record_by_id<TBTD::Stored>(number);
    const auto date = rules::last_date(document.previous_year);
    const std::int32_t last = rules::last_number(counter, document.previous_year);
    rules::set_last_number(counter, document.previous_year, std::max(document.issued.number, last));
    counter.set(date, std::max(document.issued.date, counter[date]));
    return store_record(counter);
}

static Result check_not_before(DayNumber earliest, DayNumber date)
{
    // A date of 0 passes, and so does the very day of the last document.
    return date != 0 && date < earliest ? refusal::later_documents_exist : 0;
}

void take_type(TradeHead head)
{
    const auto type = find_record(TBTD::by_code(head[&OfHead::type]));
    if (!type)
        return;
    // Only a proposal: nothing is locked here, so somebody else may get this number first.
    head.set(&OfHead::number, last_number(counter_of(type[TBTD::TDCD], zrt_udp.previous_year)) + 1);
    head.set(&OfHead::suffix, type[TBTD::TDsu]);
    head.set(&OfHead::reason, type[TBTD::TDCC]);
    // Kept before it is overwritten, because take_causal() wants the old one beside the new.
    const std::string causal_before = head[&OfHead::causal];
    head.set(&OfHead::causal, type[TBTD::TDCM]);
    take_causal(head, causal_before);
}

void take_suffix_of_type(TradeHead head)
{
    if (const std::string suffix = suffix_of(head[&OfHead::type]); !suffix.empty() && !zrt_udp.previous_year)
        head.set(&OfHead::suffix, suffix);
}

Result df_chk_lastdate(TradeHead head)
{
    return check_not_before(last_issued(head[&OfHead::type]).date, head[&OfHead::date]);
}

// ---- The lock

static std::int32_t type_held = 0;  // by this program; one at a time

static void note(Code step, std::int32_t value, const Filed<TBTD::Stored>& type)
{
    note_in_journal(step, Outcome::done, value, type[TBTD::TDCD], type.id);
}

static Result wait_for(const Filed<TBTD::Stored>& type, std::int32_t holder)
{
    constexpr std::uint32_t ticks_between_notes = 20;
    constexpr std::uint32_t longest_alone = 120;  // where nobody can press the button
    const std::string name = to_utf8(database::name_of_client(holder));
    MessageAlertHandle alert = OpenMessageAlert(
        name.empty() ? MGetString(text_id::TDLK) : MGetString(text_id::TDLN, {name}), 1, id("annu"));
    const std::uint32_t start = tick_count();
    // Each round tries for the lock again, until the button is pressed or, where nobody is there,
    // the time is up. Messages must be handled in between, or the press would never arrive.
    // Differences of unsigned ticks stay right even when the count wraps.
    for (std::uint32_t noted = start;
         Listen2MessageAlert(alert) < 0 && !(unattended() && tick_count() - start > longest_alone);) {
        MDFlushMessages();
        const Result locked = database::lock_in_turn(TBTD::code, type.id);
        const bool is_held = locked == database::code::held_elsewhere;
        // The journal hears of the end of the wait, an error included, but of a lock still held
        // only every 20 ticks.
        if (!is_held || tick_count() - noted >= ticks_between_notes) {
            note(locked.ok() ? id("LCK2") : id("LCK3"), locked, type);
            noted = tick_count();
        }
        if (!is_held)
            return locked;
    }
    return database::code::cancelled;
}

Result TypeLock::lock(std::string_view code)
{
    const auto type = find_record(TBTD::by_code(code));
    if (!type)
        return type.missing() ? Result(refusal::numbering_missing) : type.result;
    std::int32_t holder = 0;
    Result locked = database::lock_in_turn(TBTD::code, type.id, &holder);
    if (locked == database::code::held_elsewhere) {
        note(id("LCK1"), locked, type);
        locked = wait_for(type, holder);
    }
    if (!locked.ok())
        return locked;
    type_held = type.id;
    // The record found above dates from before the lock. Whoever held it may have issued numbers
    // since, so the counter and the earliest date come from a fresh read.
    const auto fresh = record_by_id<TBTD::Stored>(type.id);
    counter = fresh;
    earliest_date = counter[last_date()];
    note(id("LOCK"), next_number(), counter);
    return fresh.result;
}

Result TypeLock::take(std::string_view type)
{
    // type_held has room for one type, so an earlier lock goes first.
    release();
    const auto wanted = find_record(TBTD::by_code(type));
    // A type that borrows numbers has no count of its own: what must be locked is the lender's
    // record.
    Result locked
        = lock(last_number(wanted) == rules::borrows_numbers ? get_indirect_tdcd(kind_of(wanted)) : type);
    if (locked.ok() && next_number() <= 0)
        locked = refusal::numbering_missing;
    if (!locked.ok())
        release();
    return locked;
}

void TypeLock::release()
{
    release_others();
    if (counter.id == 0)
        return;
    note(stored_number != 0 ? id("UNLK") : id("ULK1"), stored_number, counter);
    // With For::one_document, store() has already left the unlocking to the end of the
    // transaction. Doing it here would let others in before the new number is final.
    if (use == For::many || stored_number == 0)
        ZRTUnlock(TBTD::code, counter.id);
    type_held = 0;
    counter = {};
    stored_number = 0;
}

// Who holds the numbers has two minutes for an answer, and then until somebody wants them.
static bool gives_way(std::uint32_t asked)
{
    constexpr std::uint32_t second = 10 * ticks_a_tenth;
    static std::uint32_t looked = 0;
    const std::uint32_t now = tick_count();
    // This is asked again and again while a question is open, so it looks at the lock at most
    // every two seconds.
    if (type_held == 0 || now - asked < 120 * second || now - looked < 2 * second)
        return false;
    looked = now;
    return database::lock_is_awaited(TBTD::code, type_held);
}

Result ask_to_confirm(std::string_view question, std::string_view verb)
{
    PrintPatience patience(gives_way);  // also for a file that he wants first
    const auto is_over = PrintPatience::from_now();
    const auto answer = ask_under_print(question, verb, is_over);
    const bool agreed = answer ? *answer : confirmed(question, verb, is_over);
    // Whether patience ended comes first: a question that was cut short has no agreement either,
    // and would otherwise pass for the user's own refusal.
    return patience.has_ended() ? refusal::others_waited : agreed ? 0 : database::code::cancelled;
}

Result print_numbered(const std::function<Result()>& print)
{
    PrintPatience patience(gives_way);
    const Result printed = print();
    // Once patience has ended, this refusal replaces whatever the print itself reported.
    return patience.has_ended() ? Result(refusal::others_waited) : printed;
}

Result tell_before_print(std::string_view text)
{
    PrintPatience patience(gives_way);
    tell_until(text, PrintPatience::from_now());
    return patience.has_ended() ? refusal::others_waited : 0;
}

Result ask_before_print(std::string_view question, std::string_view verb)
{
    PrintPatience patience(gives_way);
    const bool is_agreed = agreed(question, verb, "Annu&lla", PrintPatience::from_now());
    return patience.has_ended() ? refusal::others_waited : is_agreed ? 0 : database::code::cancelled;
}

Result choose_before_print(std::string_view question, std::string_view doing, std::string_view leaving)
{
    PrintPatience patience(gives_way);
    const bool is_done = confirmed(question, doing, PrintPatience::from_now(), leaving);
    return patience.has_ended() ? refusal::others_waited : is_done ? 0 : database::code::cancelled;
}

std::int32_t TypeLock::next_number() const
{
    // Reckoned from the copy that store() brings up to date, so a lock for many documents gets the
    // following number each time.
    return last_number(counter) + 1;
}

Result TypeLock::check_date(DayNumber date) const
{
    return check_not_before(earliest_date, date);
}

// After a long silence the lock may have been a colleague's for a while.
Result TypeLock::check_next(const Found<TBTD::Stored>& now) const
{
    const std::int32_t last = last_number(counter);
    // The copy must still match the stored record. With 41 in the copy, a stored 40 means that the
    // last document was deleted, and 43 that others have gone on.
    if (!now || last_number(now) == last)
        return now.result;
    return last_number(now) < last ? refusal::last_document_deleted : refusal::numbers_went_on;
}

// From here on the transaction of the document keeps everybody else from the numbers.
Result TypeLock::store(std::int32_t number, DayNumber date)
{
    const auto now = record_by_id<TBTD::Stored>(counter.id);
    if (const Result is_next = check_next(now); !is_next.ok())
        return is_next;
    Filed<TBTD::Stored> changed = now;
    // A number below the last one doesn't set the counter back: after 41, storing 42 gives 42, but
    // storing 30 leaves 41.
    rules::set_last_number(changed, zrt_udp.previous_year, std::max(number, last_number(counter)));
    changed.set(last_date(), std::max(date, changed[last_date()]));
    const Result written = store_record(changed);
    if (!written.ok())
        return written;
    // The copy changes only after a successful write. check_next() compares against it next time
    // and would otherwise take this program's own number for a colleague's.
    counter = changed;
    stored_number = number;
    if (use == For::one_document)
        database::unlock_after_transaction(TBTD::code, counter.id);
    return written;
}

}

Result upd_unlock_td_num(norvo::TypeLock& lock, std::int32_t number, DayNumber date)
{
    // Number 0 means that no document was stored: the lock just ends. It ends after a failed
    // store, too, and the caller gets that failure.
    const Result written = number != 0 ? lock.store(number, date) : Result();
    lock.release();
    return written;
}

Code get_printlayout_from_tbtd(norvo::DocumentType type)
{
    // A type without a layout of its own prints with the usual one of its kind.
    const Code own = stored::word(type[TBTD::TDla]);
    return own != 0 ? own : usual_layout(norvo::kind_of(type));
}
