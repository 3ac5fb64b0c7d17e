/*
 * Prints a range of numbered pages that carry a heading with words and a year and nothing else.
 * The year is proposed from the start of the current one in the settings.
 */
#include "norvo/upkeep/register_pages.h"

#include "common/errors.h"
#include "layouts/LINT.h"
#include "layouts/VINT.h"
#include "norvo/prints/report.h"
#include "norvo/session/program_options.h"
#include "rules/settings.h"

namespace norvo {

void RegisterPages::start()
{
    options.year = calendar_date(rules::settings().year().start).year;
}

Refusal RegisterPages::check()
{
    if (changed(options) || (options.last >= 1 && options.last >= options.first))
        return {};
    return {refusal::wrong_page_range, options.last};
}

Result RegisterPages::run(const Options& wanted)
{
    using namespace layouts::LINT;
    const bool upright = is_on(program_option::upright_registers);
    // A first page below 1 counts as 1: from 0 to 5 gives pages 1 to 5 and five steps.
    const int first = std::max(wanted.first, 1);
    Report report(layout,
        {.steps = wanted.last - first + 1,
            .action = Options::code,
            .layout = upright ? layouts::VINT::Stored::code : 0});
    auto heading = report.band(upright ? BandName<Stored> {layouts::VINT::VINT.id} : HINT);
    heading.set(words, wanted.words).set(year, wanted.year);
    report.set_page_number(first);
    // The report can end the loop early through step; it is finished all the same.
    for (int page = first; page <= wanted.last && report.step(); ++page) {
        report.new_page();
        report.print(heading);
    }
    report.finish();
    return 0;
}

}
