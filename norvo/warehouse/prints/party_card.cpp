/*
 * Shows in the viewer the goods that one party's movements loaded and unloaded, row by row, and
 * closes with the value of each side. Heads are walked by party and rows by the head's number;
 * sides_of splits each quantity into loaded and unloaded, and the amounts printed are the ones
 * added to the totals.
 */
#include "norvo/warehouse/prints/party_card.h"

#include "database/records.h"
#include "layouts/LISC.h"
#include "norvo/prints/report.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "records/DBCF.h"
#include "rules/stock.h"

namespace norvo {

using namespace layouts::LISC;

void cfscheda_from_form(std::string_view party)
{
    Report report(layout, {.to_viewer = true});
    if (!report)
        return;
    report.set_selection(Selection().add(party).add(find_record(DBCF::by_code(party))[DBCF::CFDE]));
    auto line = report.band(RXSC);
    auto total = report.band(FXSC);
    auto heads = scan(DBMV::by_party(party));
    for (const auto& head : report.walk(heads)) {
        // The scan covers the party's movements of whatever year, so the others are dropped here,
        // before their rows are read.
        if (rules::year_of(head) != rules::year_in_view())
            continue;
        line.fill(head).set(document, document_of(head));
        auto rows = scan(DBRM::by_head(head[DBMV::number]));
        for (const auto& row : rows) {
            const Sides sides = sides_of(head, row[DBRM::quantity].typed());
            line.fill(row).set(
                description, find_record(DBMG::by_code(row[DBRM::article]))[DBMG::description]);
            line.set(loaded, sides.loaded).set(loaded_value, amount_of(sides.loaded, row[DBRM::unit_value]));
            line.set(unloaded, sides.unloaded)
                .set(unloaded_value, amount_of(sides.unloaded, row[DBRM::unit_value]));
            report.print(line);
            total.add(loaded_value, line[loaded_value]).add(unloaded_value, line[unloaded_value]);
        }
        // The row loop also ends when a read fails, so the result is asked for after it.
        report.fail(rows.result());
    }
    // A party without rows in the year gets no total line.
    if (report.has_printed())
        report.print(total);
    report.finish();
}

}
