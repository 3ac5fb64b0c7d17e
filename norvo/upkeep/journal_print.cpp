/*
 * Prints the journal of operations, one row for each line that can be read, oldest or newest first
 * as the options wish. The lines are read by their number from 1 to the count, and
 * convert_logdata_tostring puts them into words.
 */
#include "norvo/upkeep/journal_print.h"

#include "database/archive.h"
#include "database/records.h"
#include "layouts/LILG.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "norvo/session/status.h"
#include "norvo/upkeep/journal_text.h"

namespace norvo {

static std::string archive_name(Code code)
{
    const database::Archive* archive = database::find_archive(code);
    return archive ? std::string(archive->name) : "";
}

static DayNumber day_of(std::int32_t line)
{
    return record_by_id<LGLG::Stored>(line)[LGLG::day];
}

Result JournalPrint::run(const Options& wanted)
{
    using namespace layouts::LILG;
    ignore(read_status(), "the lines of the last moments are missing, then");
    const std::int32_t count = get_num_in_file(LGLG::code);
    if (count == 0) {
        say_outcome(MGetString(id("NOAT")));
        return 0;
    }
    Report report(layout, {.steps = count, .action = Options::code});
    report.set_selection(period_in_words({day_of(1), day_of(count)}));
    auto row = report.band(ROLG);
    for (std::int32_t i = 1; i <= count && report.step(); ++i)
        if (const auto line = record_by_id<LGLG::Stored>(wanted.newest_first ? count + 1 - i : i)) {
            row.fill(line).set(
                words, convert_logdata_tostring(line, archive_name, name_of_work, JournalHeader::without));
            report.print(row);
        }
    report.finish();
    return 0;
}

}
