/*
 * Carries a company over the turn of its fiscal year by the step that its status asks for: with no
 * previous year open it opens the next one, otherwise it closes the previous one. Opening runs the
 * steps over the archives, then moves the company's dates, the status and the early cards, in one
 * transaction that is committed at the end or not at all. Both ways come back as a ClosingOutcome,
 * and the status read anew, not the result, decides whether the turn is told as done.
 */
#include "norvo/upkeep/year_change.h"

#include "common/year-books.h"
#include "database/network/service.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/status.h"
#include "norvo/upkeep/early_cards.h"
#include "norvo/upkeep/journal_pause.h"
#include "norvo/upkeep/year_closing.h"
#include "norvo/upkeep/year_steps.h"

namespace norvo {

namespace {

// The archives that a run couldn't go through, and the last reason.
struct Failures {
    std::vector<Code> archives;
    Result last;

    std::string names() const
    {
        std::string all;
        for (const Code archive : archives)
            add_to_list(all, MGetString(archive));
        return all;
    }
};

}

// 31 December 2024 gives 1 January to 31 December 2025. The end of the month is followed, not the
// number of the day: 28 February 2023 leads to 29 February 2024, and 29 February 2024 to 28
// February 2025, where the bare number would be no date at all.
Range<DayNumber> year_after(DayNumber last_day)
{
    const CalendarDate end = calendar_date(last_day);
    const int day = last_day == EndOfMonth(last_day) ? DaysInMonth(end.month, end.year + 1) : end.day;
    return {static_cast<DayNumber>(last_day + 1), Kt2ToDate(end.year + 1, end.month, day)};
}

// Goes on after a step that fails, so that the message can name the other archives in trouble too;
// of the reasons the last is kept. A step that was stopped counts as ok here, hence the caller
// asks the job as well.
static Failures run_steps(std::span<const YearStep> steps, Job& job)
{
    Failures failures;
    for (const YearStep& step : steps) {
        job.phase(MGetString(step.archive), get_num_in_file(step.archive));
        if (const Result done = step.run(job); !done.ok()) {
            failures.archives.push_back(step.archive);
            failures.last = done;
        }
    }
    return failures;
}

static Result turn_company()
{
    auto company = record_by_id<TBUT::Stored>(zrt_udp.company + 1);
    if (!company)
        return company.result;
    // Worked out while UTFC still holds the old end; for the same reason the previous pair takes
    // over the current one before that is overwritten.
    const Range<DayNumber> next = year_after(company[TBUT::UTFC]);
    company.set(TBUT::UTIP, company[TBUT::UTIC]).set(TBUT::UTFP, company[TBUT::UTFC]);
    company.set(TBUT::UTIC, next.from).set(TBUT::UTFC, next.to);
    return store_record(company);
}

static Result turn_status()
{
    using namespace SYST;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    auto status = company_status();
    // A proposed date beyond UTFC is held to it: with 31 December there, 10 January becomes 31
    // December.
    status.set(previous_year_entry_date, std::min(status[entry_date], company_record()[TBUT::UTFC]))
        .set(previous_year_entry_mark, status[entry_mark])
        .set(last_movement_of_previous_year, status[last_movement_date])
        .set(previous_year_consolidated_to, status[consolidated_to])
        .set(previous_year_currency, status[currency])
        .set(last_asset_page, 0)  // a year's register is printed once the next one is open
        .set(previous_year_open);
    return ZRTWrite_Systatus(zrt_udp.status);
}

static Failures open_new_year(Job& job, EarlyCards& early)
{
    // Made before the transaction and so ended after it, once that is committed or undone.
    const JournalPause pause;
    Transaction transaction;
    // To leave without the commit undoes the steps. After a stop the last result is still ok, so
    // ok alone doesn't prove that the year is open.
    if (Failures failures = run_steps(new_year_steps(), job); !failures.last.ok() || job.stopped())
        return failures;
    // Read before turn_company gives these fields to the new year.
    const Range<DayNumber> old_year {company_record()[TBUT::UTIC], company_record()[TBUT::UTFC]};
    Result result = turn_company();
    if (result.ok())
        result = turn_status();
    if (result.ok())
        result = take_early_cards_along(job, old_year, early);
    if (result.ok() && !job.stopped())
        result = transaction.commit();
    // One name stands for the company, the status and the early cards together. It is there after
    // a success too, but is read only beside a failure.
    return {{TBUT::code}, result};
}

// Each part appears only where it applies. With no early cards the text is empty, and the message
// says no more than that the year is open.
static std::string what_became_of(const EarlyCards& early)
{
    return (early.taken == 0 ? "" : formatted(MGetString(text_id::PNta), early.taken))
        + (early.with_numbers ? ' ' + MGetString(text_id::PNnu) : "")
        + (early.left.empty() ? "" : MGetString(text_id::PNle, {early.left, failure_in_words(early.why)}));
}

static ClosingOutcome open_and_tell(Job& job)
{
    EarlyCards early;
    const Failures failures = open_new_year(job, early);
    if (failures.last.ok())
        return {{}, job.stopped() ? std::string() : what_became_of(early)};
    // Written when open_new_year has returned and its transaction is over, or the note would be
    // undone with the rest.
    ignore(
        ZRTAdd_Internal_Err(id("PNES"), failures.last, id("PNES"), failures.names()), "the person is told");
    return {failures.last,
        formatted(MGetString(text_id::NOAP), failures.names()) + '\n' + failure_in_words(failures.last)};
}

static ClosingOutcome close_and_tell(Job& job)
{
    ClosingOutcome outcome = close_previous_year(job);
    // Words mean that the closing has explained itself. What goes on from here is a failure
    // without an explanation, and it is logged unless it is a refusal.
    if (outcome.result.ok() || !outcome.words.empty() || job.stopped())
        return outcome;
    if (!refuses(outcome.result))
        ignore(ZRTAdd_Internal_Err(id("CHPR"), outcome.result, id("CHPR"), {}), "the person is told");
    outcome.words = MGetString(text_id::CHNO) + '\n' + failure_in_words(outcome.result);
    return outcome;
}

// Also after a failure: the copies may hold what was undone.
static void reread_company()
{
    ignore(tell_failure(read_company_records(), "I dati dell'azienda non sono stati riletti."), "it is told");
    ignore(read_status(), "it is read again in a moment");
    // A session that worked in the year now closed would otherwise go on pointing to it.
    if (!company_status()[SYST::previous_year_open])
        zrt_udp.previous_year = false;
    set_calculation_settings();
    invalidate_all_indexes();
}

static std::string year_is_open()
{
    const DayNumber begins = company_record()[TBUT::UTIC];
    return MGetString(text_id::PNOK,
        {begins > today() ? MGetString(text_id::PNOn, {day_in_words(begins)}) : MGetString(text_id::PNOp)});
}

// Who came in the middle would go on with the old year on his screen.
static ClosingOutcome turn_year(bool closes)
{
    Job job(closes ? id("CHPR") : id("PNES"), MGetString(closes ? text_id::CHMS : text_id::PNMS), 1);
    if (!job)
        return {database::code::cancelled};
    if (const Result alone = more_than_one_client(); !alone.ok())  // he may have come while it waited
        return {alone};
    // Held until the function returns, so that the session has read the company again before
    // others come in.
    const database::ClosedDoor meanwhile;
    ClosingOutcome outcome = closes ? close_and_tell(job) : open_and_tell(job);
    reread_company();
    // The flag goes from false to true by an opening and from true to false by a closing. A
    // stopped opening has an ok result but an unchanged flag, and turns into cancelled here, so
    // that the caller doesn't take it for a success.
    if (company_status()[SYST::previous_year_open] != closes)
        outcome.words = (closes ? MGetString(text_id::CHOK) : year_is_open()) + outcome.words;
    else if (outcome.words.empty())
        outcome = {database::code::cancelled, MGetString(text_id::PNNU)};
    // Only a code below zero reaches the job as a failure; a positive one is passed on as 0.
    job.note_failure(std::min(outcome.result.code, 0));
    return outcome;
}

Result partenza_chiusura_esercizio(void (*before_telling)())
{
    if (const Result read = read_company_records(); !read.ok())
        return tell_failure(read, MGetString(text_id::PNNU));
    const ClosingOutcome outcome = turn_year(company_status()[SYST::previous_year_open]);
    if (outcome.result.ok() && before_telling)
        before_telling();
    if (outcome.offers_copy)
        offer_copy_of_year(outcome.words + "\n\n" + MGetString(text_id::CHqu));
    else if (!outcome.words.empty())
        say_outcome(outcome.words);
    return outcome.result;
}

}
