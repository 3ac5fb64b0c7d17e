/*
 * Prints the movements of a period, one line for each row, with what it loaded and unloaded. The
 * panel hands its period to list_giormag, which walks the heads by date and, for each, its rows by
 * the head's number; one band serves all lines, filled from the head and then from each row.
 */
#include "norvo/warehouse/prints/stock_journal.h"

#include "layouts/GIOM.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "records/DBRM.h"

namespace norvo {

static void list_giormag(const Range<DayNumber>& period)
{
    using namespace layouts::GIOM;
    Report report(layout, {.steps = get_num_in_file(DBMV::code)});
    if (!report)
        return;
    report.set_selection(period_in_words(period));
    auto line = report.band(ROGM);
    auto heads = scan_range(DBMV::by_date, period);
    for (const auto& head : report.walk(heads)) {
        line.fill(head).set(document, document_of(head)).set(place, route_of(head));
        auto rows = scan(DBRM::by_head(head[DBMV::number]));
        for (const auto& row : rows) {
            const auto article = find_record(DBMG::by_code(row[DBRM::article]));
            // Only an article that is found and not kept in stock is skipped. A row whose code
            // matches no article is still printed.
            if (article && !article[DBMG::kept_in_stock])
                continue;
            const Sides sides = sides_of(head, row[DBRM::quantity].typed());
            line.fill(row).set(description, article[DBMG::description]);
            report.print(line.set(loaded, sides.loaded).set(unloaded, sides.unloaded));
        }
        report.fail(rows.result());
    }
    report.finish();
}

Result StockJournalPanel::run(const Options& wanted)
{
    list_giormag(wanted.period);
    return 0;
}

}
