#include "norvo/upkeep/error_log_print.h"

#include "common/backup.h"
#include "database/records.h"
#include "database/status_layout.h"
#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "kt4/base/memory.h"
#include "layouts/LIBJ.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "records/IERR.h"

#include <algorithm>
#include <array>

namespace norvo {

namespace {

struct ErrorLog {
    std::int32_t count = 0;
    std::int32_t last = 0;  // the number of the newest one
};

Result read_status(ErrorLog& log)
{
    std::array<std::byte, database::status_layout::line_length + sizeof(std::int32_t)> status {};
    const Result read = ZRTGetDBStatus(IERR::code, 0, status);
    log.count = load_little<std::int32_t>(&status[database::status_layout::records]);
    log.last = load_little<std::int32_t>(&status[database::status_layout::last_id]);
    return read;
}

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
    ErrorLog log;
    if (const Result read = read_status(log); !read.ok())
        return Kt2Err(read, id("CKIE"), {}, 0);
    if (log.count == 0)
        return say_outcome(MGetString(text_id::NOIE));
    Report report(layout, {.steps = log.count, .action = id("PRIE")});
    report.band(HDBJ).set(archive, zrt_udp.archive_name);
    auto row = report.band(ROBJ);
    // Numbers go on after a clearing: the log is the last ones, without a gap.
    for (std::int32_t number = std::max(1, log.last - log.count + 1); number <= log.last && report.step();
         ++number)
        if (const auto error = record_by_id<IERR::Stored>(number))
            report.print(row.set(words, line_of(error)));
    if (report.finish())
        j_warn_and_delete_client(log.last);
}

}
