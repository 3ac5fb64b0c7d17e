#include "norvo/upkeep/year_change.h"

#include "common/errors-accounting.h"
#include "common/year-books.h"
#include "database/network/service.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/status.h"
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
            all += (all.empty() ? "" : ", ") + MGetString(archive);
        return all;
    }
};

// The archive's journal would only fill with every record of the company.
struct JournalPause {
    JournalPause() { ignore(ZRTSetJournalMode(0), "then the journal has more lines"); }
    ~JournalPause() { ignore(ZRTSetJournalMode(1), "it fails only where the session has ended"); }
};

}

Range<DayNumber> year_after(DayNumber last_day)
{
    const CalendarDate end = calendar_date(last_day);
    const int day = last_day == EndOfMonth(last_day) ? DaysInMonth(end.month, end.year + 1) : end.day;
    return {static_cast<DayNumber>(last_day + 1), Kt2ToDate(end.year + 1, end.month, day)};
}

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
    status.set(previous_year_entry_date, status[entry_date])
        .set(previous_year_entry_mark, status[entry_mark])
        .set(last_movement_of_previous_year, status[last_movement_date])
        .set(previous_year_consolidated_to, status[consolidated_to])
        .set(previous_year_currency, status[currency])
        .set(previous_year_open);
    return ZRTWrite_Systatus(zrt_udp.status);
}

static Failures open_new_year(Job& job)
{
    const JournalPause pause;
    Transaction transaction;
    if (Failures failures = run_steps(new_year_steps(), job); !failures.last.ok() || job.stopped())
        return failures;
    Result result = turn_company();
    if (result.ok())
        result = turn_status();
    if (result.ok())
        result = transaction.commit();
    return {{TBUT::code}, result};
}

static Failures close_previous_year(Job& job)
{
    if (Failures failures = run_steps(closing_checks(), job); !failures.last.ok() || job.stopped())
        return failures;
    company_status().set(SYST::previous_year_open, false);
    return {{}, ZRTWrite_Systatus(zrt_udp.status)};
}

// Who came in the middle would go on with the old year on his screen.
static Failures turn_year(bool closes, Job& job)
{
    const database::ClosedDoor meanwhile;
    return closes ? close_previous_year(job) : open_new_year(job);
}

// What is left of the previous year, and how it goes away.
static std::string leftovers_text(const Failures& failures)
{
    std::string text = formatted(MGetString(text_id::NOCH), failures.names());
    for (const auto& [archive, way] :
        {std::pair {id("DBDF"), text_id::CHdf}, {id("DBMV"), text_id::CHmv}, {id("DBPN"), text_id::CHpn}})
        if (std::ranges::count(failures.archives, archive))
            text += "\n\n" + MGetString(way);
    return text;
}

static std::string failure_text(const Failures& failures, Code step)
{
    if (step == id("PNES"))
        return formatted(MGetString(text_id::NOAP), failures.names()) + '\n'
            + failure_in_words(failures.last);
    return failures.last == refusal::previous_year_movements
        ? leftovers_text(failures)
        : MGetString(text_id::CHNO) + '\n' + failure_in_words(failures.last);
}

// Also after a failure: the copies may hold what was undone.
static void reread_company()
{
    ignore(tell_failure(read_company_records(), "I dati dell'azienda non sono stati riletti."), "it is told");
    ignore(read_status(), "it is read again in a moment");
    if (!company_status()[SYST::previous_year_open])
        zrt_udp.previous_year = false;
    set_calculation_settings();
    invalidate_all_indexes();
}

Result partenza_chiusura_esercizio()
{
    if (const Result read = read_company_records(); !read.ok())
        return tell_failure(read, MGetString(text_id::PNNU));
    const bool closes = company_status()[SYST::previous_year_open];
    const Code step = closes ? id("CHPR") : id("PNES");
    Job job(step, MGetString(closes ? text_id::CHMS : text_id::PNMS), 1);
    if (!job)
        return database::code::cancelled;
    if (const Result alone = more_than_one_client(); !alone.ok())  // he may have come while it waited
        return alone;
    const Failures failures = turn_year(closes, job);
    reread_company();
    if (!failures.last.ok()) {
        if (failures.last != refusal::previous_year_movements)
            ignore(ZRTAdd_Internal_Err(step, failures.last, step, failures.names()), "the person is told");
        job.note_failure(failures.last);
        job.finish(failure_text(failures, step));
        return failures.last;
    }
    const bool done = company_status()[SYST::previous_year_open] != closes;
    job.finish(MGetString(!done ? text_id::PNNU : closes ? text_id::CHOK : text_id::PNOK));
    return done ? Result() : Result(database::code::cancelled);
}

}
