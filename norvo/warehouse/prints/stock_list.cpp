/*
 * Prints the stock in one of several forms: articles beyond their limits, the inventory, or the
 * valued stock, whose lists come from stock_valuation.h. StockListPanel::run picks out the
 * valuation by layers first and leaves the rest to list_mag. Both lists written here get their
 * articles and stock from walk_stock and decide for each article whether it has a line.
 */
#include "norvo/warehouse/prints/stock_list.h"

#include "layouts/IGIL.h"
#include "layouts/SSIL.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "norvo/warehouse/prints/stock_valuation.h"
#include "norvo/warehouse/prints/stock_walk.h"

namespace norvo {

using LIMG::Kind;
using rules::Dec;

static Dec available_in(rules::StockView stock, const DepositTitles& titles)
{
    return calcgiac(stock, rules::own_deposits, titles.kinds).available;
}

static void list_beyond_limits(const LIMG::Options& wanted)
{
    using namespace layouts::SSIL;
    Report report(layout, stock_list_order());
    if (!report)
        return;
    const bool below = wanted.kind == Kind::below_minimum;
    report.set_title(below ? "Articoli sotto scorta" : "Articoli sopra scorta");
    report.use_header(below ? SSDH : SS2H);
    const DepositTitles titles = update_tbde_stuff();
    auto line = report.band(below ? SSOR : SS2R);
    walk_stock(report, wanted, [&](RecordView<DBMG::Stored> article, rules::StockView stock) {
        const Dec own = available_in(stock, titles);
        // The gap is positive only beyond the limit: a minimum of 10 with 7 available gives 3, a
        // maximum of 50 with 60 gives 10. An article exactly at its limit gives 0 and isn't
        // listed.
        const Dec beyond = below ? article[DBMG::minimum_stock] - own : own - article[DBMG::maximum_stock];
        if (beyond.sign() <= 0)
            return;
        report.print(line.fill(article).set(on_hand, giacenza(stock)).set(available, own).set(gap, beyond));
        if (below && article[DBMG::obsolete])
            report.print(OBSO);
    });
    report.finish();
}

// Stays null until a survey is installed, and list_inventory tests it before the call.
static StockSurvey write_survey = nullptr;

void install_stock_survey(StockSurvey write)
{
    write_survey = write;
}

static void list_inventory(const LIMG::Options& wanted)
{
    using namespace layouts::IGIL;
    Report report(layout, stock_list_order());
    if (!report)
        return;
    const DepositTitles titles = update_tbde_stuff();
    std::vector<SurveyedStock> printed;
    auto line = report.band(IGOR);
    walk_stock(report, wanted, [&](RecordView<DBMG::Stored> article, rules::StockView stock) {
        // Only a stock of exactly zero is left out; a negative one is always listed.
        if (giacenza(stock).sign() == 0 && !wanted.with_zero)
            return;
        line.fill(article).set(on_hand, giacenza(stock)).set(initial, stock[DBMG::Stock::initial]);
        line.set(purchased, stock[DBMG::Stock::purchased]).set(loaded, stock[DBMG::Stock::loaded]);
        line.set(sold, stock[DBMG::Stock::sold]).set(unloaded, stock[DBMG::Stock::unloaded]);
        // Transfers appear as one net figure: 5 in and 8 out give -3.
        line.set(transferred, stock[DBMG::Stock::transferred_in] - stock[DBMG::Stock::transferred_out]);
        // The star compares what is available, not what is on hand, and an article exactly at its
        // minimum gets none.
        line.set(scarce, available_in(stock, titles).compare(article[DBMG::minimum_stock]) < 0 ? "*" : "");
        report.print(line);
        printed.push_back({article[any_card::number], giacenza(stock)});
    });
    // The survey is sent only after the print has finished well. It gets a view of a local vector,
    // so it must copy what it wants to keep.
    if (report.finish() && wanted.articles.from.starts_with("#INFOSCAN") && write_survey)
        write_survey(printed, StockAtDate(wanted.date).date());
}

static void list_mag(const LIMG::Options& wanted)
{
    if (wanted.kind == Kind::valued)
        list_valued_stock(wanted);
    else if (wanted.kind == Kind::inventory)
        list_inventory(wanted);
    else
        list_beyond_limits(wanted);
}

static bool is_layered(const LIMG::Options& options)
{
    return options.kind == Kind::valued && options.method == LIMG::Method::layers;
}

Result StockListPanel::run(const Options& wanted)
{
    if (is_layered(wanted))
        list_mag_lifo_fifo(wanted);
    else
        list_mag(wanted);
    return 0;
}

void StockListPanel::rules()
{
    enable({options.method, options.totals}, options.kind == Kind::valued);
    enable(options.with_zero, options.kind == Kind::valued || options.kind == Kind::inventory);
    // The layers can be shown only when the totals are by article.
    enable(options.with_layers, is_layered(options) && options.totals == LIMG::Totals::articles);
    enable(options.updates_articles, is_layered(options));
}

Refusal StockListPanel::check()
{
    // A code of 0 is no refusal; the date goes along as the option concerned.
    return {check_stock_date(options.date), options.date};
}

}
