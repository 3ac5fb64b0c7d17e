/*
 * Prints the stock of each article taken, what of it stands in own deposits, and what the open
 * orders will leave. disp_magazzino() tests with one selection and may walk the archive with
 * another, then fills one band for each article and reads its cells back for the sums.
 */
#include "norvo/warehouse/prints/availability.h"

#include "layouts/DIMG.h"
#include "norvo/prints/report.h"
#include "norvo/session/records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/prints/article_selection.h"

namespace norvo {

using namespace rules;

static void disp_magazzino(const DIMG::Options& wanted)
{
    using namespace layouts::DIMG;
    Report report(layout, {.steps = get_num_in_file(DBMG::code)});
    if (!report)
        return;
    // In every order the range is one of article codes.
    const auto order = static_cast<ArticleOrder>(wanted.order);
    const ArticleSelection selection {.codes = wanted.articles,
        .category = wanted.category,
        .supplier = wanted.supplier,
        .conditions = wanted.conditions};
    report.set_selection(
        Selection().add("Magazzino " + warehouse_code(zrt_udp.warehouse)).add(selection.in_words()));
    const DepositKinds kinds = update_tbde_stuff().kinds;
    auto line = report.band(RODM);
    // articles() would take the codes for bounds of whatever key it walks. So other orders walk
    // without them, and takes() tests them on a selection whose order is still `code`.
    auto articles = order == ArticleOrder::code
        ? selection.articles()
        : ArticleSelection {.order = order, .category = wanted.category}.articles();
    for (const auto& article : report.walk(articles)) {
        if (!selection.takes(article))
            continue;
        const Stock stock = stock_on_hand(article);
        line.fill(article)
            .set(on_hand, giacenza(stock))
            .set(in_deposits, calcgiac(stock, own_deposits, kinds).available);
        line.set(for_customers, article[DBMG::committed]).set(from_suppliers, article[DBMG::on_order]);
        // The second sum needs the first one already set: with 10 in the deposits, 4 committed and
        // 3 on order, 6 are available and 9 in future.
        line.set(available, line[in_deposits] - line[for_customers])
            .set(in_future, line[available] + line[from_suppliers]);
        const bool is_idle = line.blank(on_hand) && line.blank(in_deposits) && line.blank(for_customers)
            && line.blank(from_suppliers);
        if (wanted.with_zero || !is_idle)
            report.print(line);
    }
    report.finish();
}

Result AvailabilityPanel::run(const Options& wanted)
{
    disp_magazzino(wanted);
    return 0;
}

}
