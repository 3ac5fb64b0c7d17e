/*
 * Prints price tags for the shop window from the rows of a movement. A first pass looks for an
 * article with a window format, so that without one the person gets a message and no report is
 * opened. The second pass prints one tag per article, however many rows name it.
 */
#include "norvo/warehouse/labels/shop_window_labels.h"

#include "database/records.h"
#include "layouts/ETVE.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/labels/label.h"
#include "records/DBMG.h"
#include "rules/money.h"

#include <algorithm>
#include <set>

namespace norvo {

using namespace layouts::ETVE;

// take_next_price comes before the band is filled, so the tag shows the record as that leaves it.
// An article without a window format is passed over, since one such article among the rows is
// enough to start the report.
static void print_one_etich_vetrina(Report<Stored>& report, std::string_view code)
{
    auto article = find_record(DBMG::by_code(code));
    take_next_price(article, today());
    if (article.failed())
        report.fail(article.result);
    else if (!article.blank(DBMG::window_label))
        report.print(report.band(RETV)
                         .fill(article)
                         .set(price_with_vat, rules::readable_price(article[DBMG::price_with_vat]))
                         .set(per_unit, unit_of_price(article)));
}

void print_shop_window_labels(std::span<const Record<DBRM::Stored>> rows)
{
    const auto has_format = [](const auto& row) {
        return !find_record(DBMG::by_code(row[DBRM::article])).blank(DBMG::window_label);
    };
    if (std::ranges::none_of(rows, has_format))
        return say_outcome(
            "Nessun articolo del movimento ha un «Formato per vetrina» nella sua scheda, in Altri dati.");
    Report report(layout, {.steps = static_cast<std::int32_t>(rows.size()), .action = id("ETIC")});
    if (!report)
        return;
    report.set_columns(2);
    std::set<std::string> done;
    // The step comes first, so that repeated articles move the bar too, as its length is the
    // number of rows. Rows A, B, A give two tags.
    for (const auto& row : rows)
        if (report.step() && done.insert(row[DBRM::article]).second)
            print_one_etich_vetrina(report, row[DBRM::article]);
    report.finish();
}

}
