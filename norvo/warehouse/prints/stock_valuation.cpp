/*
 * Values the stock in two ways: one warehouse at average and last cost, or all warehouses together
 * at FIFO and LIFO. Both ways open a report, pass each article's line through ValueTotals before
 * it is printed, and close with the grand total and the loads that have no price. The first gets
 * its articles from walk_stock, while the second walks them itself and replays each history
 * through ArticleLayers, which calls back at its steps. FIFO values are gathered during the walk
 * and written to the articles only after a report that was not stopped.
 */
#include "norvo/warehouse/prints/stock_valuation.h"

#include "database/transaction.h"
#include "layouts/AVIL.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/trade/paid_goods.h"
#include "norvo/warehouse/failure_log.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "norvo/warehouse/prints/stock_walk.h"
#include "norvo/warehouse/unpriced_loads.h"
#include "records/TBCT.h"
#include "rules/evasion.h"
#include "rules/stock_value.h"

#include <map>
#include <optional>
#include <set>
#include <utility>

namespace norvo {

using namespace layouts::AVIL;
using LIMG::Totals;
using rules::LireEuro;

namespace {

using Sheets = decltype(Report(layout));
using Line = decltype(std::declval<Sheets>().band(LVOR));

// The two values of the articles' lines, added up for each category and for all.
class ValueTotals {
public:
    ValueTotals(Sheets& report, const LIMG::Options& wanted, Sheets::Name of_category, Sheets::Name of_all)
        : report(report)
        , by_category(has_category_totals(wanted))
        , subtotal(report.band(of_category))
        , total(report.band(of_all))
    {
        if (wanted.totals == Totals::both)
            report.ends_with(of_category, of_all);
    }

    // Before the line is printed: it may end a category.
    void count(const std::string& category, const Line& line)
    {
        // Articles must come grouped by category, since a subtotal ends wherever the category
        // changes. For A, A, B the line of B prints the subtotal of A first, and B then starts
        // from nothing. At the very first article current holds no value, which differs from any
        // string, and end_category returns at once.
        if (category != current)
            end_category();
        current = category;
        for (Line* sum : {&subtotal, &total})
            sum->add(first_value, line[first_value]).add(second_value, line[second_value]);
    }

    void finish()
    {
        // No further article comes to close the last category, so it is closed here. The grand
        // total is printed only if at least one line was counted.
        end_category();
        if (current)
            report.print(total);
    }

private:
    void end_category()
    {
        if (!by_category || !current)
            return;
        // An empty string is a category too, that of the articles without one, and gets its own
        // words. It is not the same as current holding no value, which means that nothing was
        // counted yet.
        const std::string name = find_record(TBCT::by_code(*current))[TBCT::CTDE];
        subtotal.set(group, current->empty() ? "Senza categoria" : joined_words({*current, name}));
        report.print(subtotal);
        subtotal.clear();
    }

    Sheets& report;
    const bool by_category;
    // These two bands are both the running sums and the lines that get printed.
    Line subtotal;
    Line total;
    std::optional<std::string> current;
};

// Until last year's stock is carried over, its loads count too.
void name_unpriced_loads(
    Sheets& report, const std::set<std::string>& articles, DayNumber last, rules::Warehouse into = 0)
{
    if (articles.empty())
        return;
    const rules::Settings& company = rules::settings();
    const bool follows_last_year
        = company.stock_to_carry_over && rules::year_in_view() == rules::StockYear::current;
    const DayNumber first = follows_last_year ? company.previous_year.start : fiscal_year().from;
    std::vector<std::string> loads;
    // For a stopped report the search is left out, loads stays empty, and neither heading nor rows
    // follow.
    if (!report.stopped())
        report.fail(find_unpriced_loads(first, last, loads, &articles, into));
    if (!loads.empty())
        report.print_heading(report.band(FREE), FRE2);
    for (const std::string& load : loads)
        report.print(report.band(FRE2).set(unpriced, load));
}

struct FifoValue {
    std::int32_t article;
    rules::Dec quantity;
    LireEuro value;
};

// All or none.
Result store_fifo_values(std::span<const FifoValue> values, DayNumber date)
{
    PleaseWait wait("Scrittura dei valori FIFO", static_cast<std::int32_t>(values.size()));
    // The commit at the end is what makes the writes count, so each early return leaves before it.
    Transaction transaction;
    for (const FifoValue& fifo : values) {
        wait.step();
        auto article = record_by_id<DBMG::Stored>(fifo.article);
        // An article that is gone by now is passed over, while any other failed read ends the
        // whole run.
        if (article.missing())
            continue;
        if (!article)
            return article.result;
        // The article keeps one closing for each stock year, and the year in view is the index of
        // the one to fill.
        auto closing = article[DBMG::fifo[static_cast<std::size_t>(rules::year_in_view())]];
        closing.set(DBMG::Fifo::date, date).set(DBMG::Fifo::quantity, fifo.quantity);
        closing.set(DBMG::Fifo::value, fifo.value);
        if (const Result stored = store_record(article); !stored.ok())
            return stored;
    }
    return transaction.commit();
}

class LayeredList {
public:
    LayeredList(Sheets& report, const LIMG::Options& wanted)
        : report(report)
        , wanted(wanted)
        , totals(report, wanted, RCT2, FOLF)
    {
        if (detailed)
            report.ends_with(RLFT, FOLF);
    }
    void print();

private:
    void print_article(const Filed<DBMG::Stored>& article);
    Result read_layers(const Filed<DBMG::Stored>& article);
    void print_layer(const ArticleLayers::Step& step);

    Sheets& report;
    const LIMG::Options& wanted;
    // Layers are printed only with Totals::articles, for which has_category_totals is false, so no
    // subtotal falls between them.
    const bool detailed = wanted.with_layers && wanted.totals == Totals::articles;
    const DayNumber stock_date = StockAtDate(wanted.date).date();
    ValueTotals totals;
    ArticleLayers history;
    // Refers to the layers that history hands out and follows them as it reads. Members are built
    // in the order of their declaration, so history must stand before it.
    const rules::StockLayers& layers = history.layers();
    std::set<std::string> listed;
    bool is_announced = false;  // the article's name stands over its layers
    std::vector<FifoValue> to_store;
};

void LayeredList::print_layer(const ArticleLayers::Step& step)
{
    if (!detailed)
        return;
    // The heading goes out with the first step only. The flag also tells print_article afterwards
    // that layers of this article are on the page.
    if (!std::exchange(is_announced, true))
        report.print_heading(report.band(RVLM), RVLF);
    const rules::Layer layer = layers.last();
    auto line = report.band(RVLF);
    line.set(moved_on, step.day).set(reason, step.what).set(loaded, step.loaded).set(unloaded, step.unloaded);
    line.set(on_hand, layer.stock).set(first_cost, layer.unit_value);
    report.print(line.set(first_value, layers.fifo()).set(second_value, layers.lifo()));
}

Result LayeredList::read_layers(const Filed<DBMG::Stored>& article)
{
    // Reset before the read, because print_layer is called from within it.
    is_announced = false;
    return history.read(article, wanted.date, [this](const ArticleLayers::Step& step) {
        print_layer(step);
        return !report.stopped();
    });
}

void LayeredList::print_article(const Filed<DBMG::Stored>& article)
{
    // Filled before the history is read, since print_layer prints this band as the heading during
    // that read.
    report.band(RVLM).fill(article);
    report.fail(read_layers(article));
    if (layers.empty() || report.stopped())
        return;
    // Stands before the test for zero, so an article whose stock has run out gets its FIFO value
    // stored even if its line is not printed.
    if (wanted.updates_articles)
        to_store.push_back({article.id, layers.last().stock, layers.fifo()});
    // If layers were printed, the closing line must follow them even at zero. An article with 5
    // loaded and 5 unloaded thus shows its line in the detailed list, but not in the plain one
    // unless zeros are wanted.
    if (layers.last().stock.sign() == 0 && !is_announced && !wanted.with_zero)
        return;
    auto line = report.band(detailed ? RLFT : FLVR);
    line.fill(article).set(on_hand, layers.last().stock);
    line.set(first_value, layers.fifo()).set(second_value, layers.lifo());
    totals.count(article[DBMG::category], line);
    listed.insert(article[DBMG::MGCD]);
    if (wanted.totals != Totals::categories)
        report.print(line);
}

void LayeredList::print()
{
    const ArticleSelection selection = selection_of(wanted);
    report.set_title("Giacenze a FIFO e LIFO");
    report.set_selection(
        Selection().add(stock_date_in_words(stock_date)).add("Tutti i magazzini").add(selection.in_words()));
    report.use_header(wanted.totals == Totals::categories ? FLST : detailed ? FLDD : FLDH);
    auto articles = selection.articles();
    for (const auto& article : report.walk(articles))
        if (selection.takes(article))
            print_article(article);
    totals.finish();
    name_unpriced_loads(report, listed, stock_date);
    // Kept before the report is finished and used after it: a list that was stopped halfway knows
    // only some of the values, and none of them is stored.
    const bool is_whole = !report.stopped();
    report.finish();
    if (!is_whole || to_store.empty())
        return;
    const Result stored = store_fifo_values(to_store, stock_date);
    log_failure(DBMG::code, stored, FailedAt::fifo_value);
    ignore(tell_failure(stored, "Il valore FIFO non è stato scritto negli articoli."), "it is told");
}

}

// What customers have paid and not fetched yet: its price is in the ledger, and it is still in the stock.
static Result read_paid_goods(DayNumber date, std::map<std::string, rules::Dec>& paid)
{
    // Only confirmed sales count, and those that name no warehouse count for whichever one the
    // session is in. An article's first row starts from the empty quantity that the map creates.
    const auto add = [&](const auto& sale, const std::string& article, const rules::Dec& pieces) {
        if (sale[DBDF::confirmed]
            && (sale.blank(DBDF::from_warehouse)
                || get_magaref_from_code(sale[DBDF::from_warehouse]) == zrt_udp.warehouse))
            paid[article] = paid[article] + pieces;
    };
    return each_paid_row(add, date);
}

void list_valued_stock(const LIMG::Options& wanted)
{
    Report report(layout, stock_list_order());
    if (!report)
        return;
    report.use_header(wanted.totals == Totals::categories ? HVST : HDVL);
    ValueTotals totals(report, wanted, RTCT, FOVA);
    auto line = report.band(LVOR), already_sold = report.band(FOPA);
    std::map<std::string, rules::Dec> paid;
    // Must be complete before the walk, which looks up each article's paid pieces.
    report.fail(read_paid_goods(wanted.date, paid));
    std::set<std::string> listed;
    StockAtDate at_date(wanted.date);
    walk_stock(report, wanted, [&](const Filed<DBMG::Stored>& article, rules::StockView stock) {
        if (giacenza(stock).sign() == 0 && !wanted.with_zero)
            return;
        LireEuro average;
        report.fail(at_date.find_cost(article.id, stock, average));
        const rules::StockValue value = rules::value_of(article, stock, average);
        line.fill(article).set(on_hand, giacenza(stock));
        line.set(first_cost, value.average_cost).set(first_value, value.at_average_cost);
        line.set(second_cost, value.last_cost).set(second_value, value.at_last_cost);
        totals.count(article[DBMG::category], line);
        listed.insert(article[DBMG::MGCD]);
        // Paid pieces stay in the totals and are only summed apart, at the same two costs as the
        // article's line. With 3 such pieces at an average cost of 2, the first value grows by 6.
        if (const rules::Dec sold = rules::part_of(giacenza(stock), paid[article[DBMG::MGCD]]);
            sold.sign() > 0)
            already_sold.add(first_value, rules::amount_of(sold, value.average_cost))
                .add(second_value, rules::amount_of(sold, value.last_cost));
        if (wanted.totals != Totals::categories)
            report.print(line);
    });
    totals.finish();
    if (already_sold[first_value] != LireEuro() || already_sold[second_value] != LireEuro())
        report.print(already_sold);
    // Only loads into the session's warehouse are named here. The FIFO and LIFO list leaves this
    // argument at 0, as it covers all warehouses.
    name_unpriced_loads(report, listed, at_date.date(), zrt_udp.warehouse);
    report.finish();
}

void list_mag_lifo_fifo(const LIMG::Options& wanted)
{
    Report report(layout, stock_list_order());
    if (report)
        LayeredList(report, wanted).print();
}

}
