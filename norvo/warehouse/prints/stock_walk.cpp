/*
 * Settles for the stock lists which articles they take, in what order, and with what stock on the
 * wanted day. The options pass through has_category_totals into selection_of, and walk_stock uses
 * that selection for the page heads and for the walk, handing each article and its stock to the
 * caller's visit.
 */
#include "norvo/warehouse/prints/stock_walk.h"

#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/warehouse/prints/stock_at_date.h"

namespace norvo {

PrintOrder stock_list_order()
{
    return {.steps = get_num_in_file(DBMG::code), .action = LIMG::Options::code};
}

static bool goes_by_category(const LIMG::Options& wanted)
{
    return wanted.order == LIMG::Order::category || wanted.order == LIMG::Order::category_and_description;
}

bool has_category_totals(const LIMG::Options& wanted)
{
    return wanted.kind == LIMG::Kind::valued
        && (wanted.totals == LIMG::Totals::both
            || (wanted.totals == LIMG::Totals::categories && goes_by_category(wanted)));
}

ArticleSelection selection_of(const LIMG::Options& wanted)
{
    // Subtotals need the articles grouped, so an order by description with both totals asked
    // becomes an order by category. Otherwise the panel's order is cast as a number, and the two
    // enums must keep equal values.
    const bool is_regrouped = has_category_totals(wanted) && !goes_by_category(wanted);
    return {.order = is_regrouped ? ArticleOrder::category : static_cast<ArticleOrder>(wanted.order),
        .codes = wanted.articles,
        .category = wanted.category,
        .supplier = wanted.supplier,
        .typology = wanted.typology,
        .conditions = wanted.conditions};
}

void walk_stock(BasicReport& report, const LIMG::Options& wanted,
    const std::function<void(const Filed<DBMG::Stored>&, rules::StockView)>& visit)
{
    const ArticleSelection selection = selection_of(wanted);
    StockAtDate at_date(wanted.date);
    report.set_selection(Selection()
                             .add(stock_date_in_words(at_date.date()))
                             .add("Magazzino " + warehouse_code(zrt_udp.warehouse))
                             .add(selection.in_words()));
    // One stock is refilled for each article, so visit must copy what it wants to keep.
    rules::Stock stock;
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles)) {
        if (!selection.takes(article))
            continue;
        if (const Result read = at_date.read(article, zrt_udp.warehouse, stock); !read.ok())
            return report.fail(read);
        visit(article, stock);
    }
}

std::string stock_date_in_words(DayNumber day)
{
    return day == 0 ? "" : "Giacenze al " + day_in_words(day);
}

}
