/*
 * Collects remarks while a partner's file is worked on and prints them as one report afterwards.
 * add() keeps the text and its stamp in two vectors that share their indexes, and show() walks
 * both together. The two print_ functions add lines for callers that hold only a journal.
 */
#include "norvo/partners/journal.h"

#include "common/partners.h"
#include "kt4/base/format.h"
#include "kt4/files/path.h"
#include "layouts/LILG.h"
#include "norvo/prints/report.h"
#include "norvo/session/clock.h"
#include "norvo/session/session.h"

namespace norvo {

// The time is that of the remark, not of the printing. Both vectors must grow together, or show()
// would pair a line with another's stamp.
void PartnerJournal::add(std::string text, std::int32_t record)
{
    all.push_back(std::move(text));
    stamps.push_back({record, moment_now()});
}

void PartnerJournal::show(std::string_view summary, std::string_view file) const
{
    using namespace layouts::LILG;
    // Only the collected lines count as steps; the summary and the closing line come on top.
    const auto count = static_cast<std::int32_t>(all.size());
    Report report(layout, {.steps = count, .session = id("JOUR"), .to_viewer = true, .name = title});
    report.set_title(title);
    report.use_header(HDLJ);
    auto row = report.band(ROLJ);
    const auto print = [&](std::string_view text, const Stamp& stamp) {
        row.set(record, stamp.record).set(day, stamp.at.day).set(moment, stamp.at.time);
        report.print(row.set(finding, text));
    };
    print(summary, {0, moment_now()});
    for (std::size_t i = 0; i < all.size(); ++i) {
        print(all[i], stamps[i]);
        report.step();
    }
    if (!file.empty())
        print(MGetString(
                  text_id::EDFI, {FAGetFileName(std::string(file)), FAResolveFileSpec(std::string(file))}),
            {0, moment_now()});
    report.finish();
}

}

void print_generic_prnt_line(norvo::PartnerJournal& journal, std::string_view text)
{
    journal.add(std::string(text));
}

void print_kpz_error_line(
    norvo::PartnerJournal& journal, std::int32_t code, std::string_view text, std::int32_t record)
{
    // Code 12 with the text "abc" gives "--------> ERRORE 12 - abc".
    journal.add(formatted("--------> ERRORE %d - %s", code, text), record);
}
