/*
 * Prints the archive's log of internal errors, one line for each record, and then offers to clear
 * it. print_ierr() reads the log's status to learn which numbers exist, has line_of() word each
 * record, and only after a finished print asks whether to delete up to the last number printed.
 */
#include "norvo/upkeep/error_log_print.h"

#include "common/backup.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "layouts/LIBJ.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "records/IERR.h"

#include <algorithm>
#include <array>

namespace norvo {

namespace {

// A code as its letters; 0 is four blanks.
std::string letters(Code code)
{
    std::string text = code_text(code);
    std::ranges::replace(text, '\0', ' ');
    return text;
}

std::string line_of(RecordView<IERR::Stored> error)
{
    std::string package;
    // Gives back the number to print and, through its last argument, the package that goes with
    // it.
    const std::int32_t number = Kt2NormalizeError(error[IERR::error], nullptr, nullptr, &package);
    return formatted("%s - %s who: %5d arch:%s  err:%10d - %6d %s %s",
        date_text(error[IERR::day], date_form::separators),
        time_text(error[IERR::moment], date_form::separators | date_form::seconds), error[IERR::workstation],
        letters(static_cast<Code>(error[IERR::source])), number, error[IERR::place], package,
        error[IERR::words]);
}

// What came after the last one that was printed stays.
void j_warn_and_delete_client(std::int32_t last_printed)
{
    if (!work_is_agreed(MGetString(text_id::DEIE), "&Cancella"))
        return;
    if (const Result cleared = ZRTDelAdminJourn(last_printed); !cleared.ok())
        Kt2Err(cleared, id("DEIE"), {}, 0);
}

}

void print_ierr()
{
    using namespace layouts::LIBJ;
    ArchiveStatus log;
    // A log that can't be read is reported as an error, an empty one as a plain message; neither
    // starts a report.
    if (const Result read = read_archive_status(IERR::code, log); !read.ok())
        return Kt2Err(read, id("CKIE"), {}, 0);
    if (log.records == 0)
        return say_outcome(MGetString(text_id::NOIE));
    Report report(layout, {.steps = log.records, .action = id("PRIE")});
    report.band(HDBJ).set(archive, zrt_udp.archive_name);
    auto row = report.band(ROBJ);
    // Numbers go on after a clearing: the log is the last ones, without a gap.
    for (std::int32_t number = std::max(1, log.last_id - log.records + 1);
         number <= log.last_id && report.step(); ++number)
        if (const auto error = record_by_id<IERR::Stored>(number))
            report.print(row.set(words, line_of(error)));
    // Clearing is offered only when the report was finished, so that a print broken off doesn't
    // cost entries nobody has seen.
    if (report.finish())
        j_warn_and_delete_client(log.last_id);
}

}
