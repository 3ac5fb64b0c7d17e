/*
 * Projects each article's stock forward through the goods that open orders will bring in or take
 * out. Rows of purchase orders, then of customer orders, then paid goods still to be fetched
 * gather in one map keyed by article. The print walks that map, adds up the stock on hand over the
 * chosen warehouses and lets future_stock turn both into lines. The map is sorted, so articles
 * come out by code, and one of which nothing is expected has no entry and isn't printed.
 */
#include "norvo/orders/prints/future_stock_print.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "layouts/GIAF.h"
#include "norvo/orders/order.h"
#include "norvo/orders/prints/order_words.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/paid_goods.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "records/DBMG.h"
#include "rules/future_stock.h"

#include <map>

namespace norvo {

using ExpectedByArticle = std::map<std::string, std::vector<rules::ExpectedGoods>>;

// A load is matched only by the warehouse it goes to, an unload only by the one it leaves, and
// other kinds by either. With 02 wanted, a load from 01 to 02 is taken; with 01 wanted it isn't.
// Kind 0 is taken whatever the warehouse.
static bool concerns(const GIAF::Options& wanted, TradeHead order, int kind)
{
    if (wanted.warehouses == GIAF::Warehouses::all || kind == 0)
        return true;
    return (kind != DBMV::load && order[&OfHead::from_warehouse] == wanted.warehouse)
        || (kind != DBMV::unload && order[&OfHead::to_warehouse] == wanted.warehouse);
}

// Only rows due after the end of the period are dropped by date. Those due before its start are
// kept and reach future_stock, which is given that start too.
template <class Side> static bool takes(const GIAF::Options& wanted, RecordView<typename Side::Row> row)
{
    return row[Side::row_counts] && !rules::is_description(row[Side::article])
        && rules::awaited_pieces<Side>(row).sign() != 0 && wanted.articles.holds(row[Side::article])
        && !wanted.period.ends_before(row[Side::row_delivery_date]);
}

template <class Side>
static void collect(const GIAF::Options& wanted, BasicReport& report, ExpectedByArticle& expected)
{
    auto orders = scan(Side::by_internal_number());
    for (auto& order : report.walk(orders)) {
        if (order[Side::fully_evaded])
            continue;
        const TradeHead head(Side::fields.head, order.bytes());
        // The kind comes from the order's causal, so it is found once and goes with each of its
        // rows.
        const int kind = tipo_mov_mag(MVReadCau(head[&OfHead::causal]));
        if (!concerns(wanted, head, kind))
            continue;
        auto rows = scan(Side::rows_by_head(order.id));
        for (const auto& row : rows) {
            if (takes<Side>(wanted, row)) {
                expected[row[Side::article]].push_back({row[Side::row_delivery_date], Side::purchases, kind,
                    rules::awaited_pieces<Side>(row), order.id, head[&OfHead::date], head[&OfHead::party]});
            }
        }
        // The loop ends in the same way whether the rows ran out or the reading failed, so the
        // result is handed to the report afterwards.
        report.fail(rows.result());
    }
}

// What customers have paid and fetch when they want is promised as what they have ordered. Work that was
// invoiced with it is fetched by nobody.
static Result collect_paid_goods(const GIAF::Options& wanted, ExpectedByArticle& expected)
{
    std::map<std::string, rules::Dec> paid;
    const auto add = [&](const auto& sale, const std::string& article, const rules::Dec& pieces) {
        // A sale that names no warehouse counts for whichever one is wanted.
        if (wanted.articles.holds(article)
            && (wanted.warehouses == GIAF::Warehouses::all || sale.blank(DBDF::from_warehouse)
                || sale[DBDF::from_warehouse] == wanted.warehouse))
            paid[article] = paid[article] + pieces;
    };
    const Result read = each_paid_row(add);
    // The pieces are summed by article first, so that negative rows offset positive ones: 5 and -2
    // promise an unload of 3, and a sum of 0 or less promises nothing. The entry names no order,
    // and print_line tells it from ordered goods by that.
    for (const auto& [article, pieces] : paid)
        if (pieces.sign() > 0 && find_record(DBMG::by_code(article))[DBMG::kept_in_stock])
            expected[article].push_back({.kind = DBMV::unload, .quantity = pieces});
    return read;
}

static rules::Dec stock_of(
    const std::string& code, std::span<const std::string> warehouses, const rules::DepositKinds& kinds)
{
    rules::Dec stock;
    for (const std::string& warehouse : warehouses) {
        const auto article = find_record(DBMG::by_code(code), get_magaref_from_code(warehouse));
        stock = stock + calcgiac(rules::stock_on_hand(article), rules::own_deposits, kinds).available;
    }
    return stock;
}

static void print_line(Report<layouts::GIAF::Stored>& report, const rules::FutureStock::Line& future)
{
    using namespace layouts::GIAF;
    const rules::ExpectedGoods& goods = future.first;
    // `goods` is only the first of what the line joins, so its party says nothing of the others
    // when there are several orders.
    const bool has_customer = !future.of_several_orders && !goods.purchase;
    report.show_card(DBCF::by_code(has_customer ? goods.party : ""));
    auto line = report.band(ROGF);
    // The branches below set different fields; clearing first keeps an earlier line's order or
    // party from standing beside "Più ordini".
    line.clear();
    line.set(delivery, goods.delivery).set(before, future.before).set(quantity, future.change);
    // `line[after]` is read back within the same chain, which works because the set before it is
    // complete before the next call's arguments are evaluated. With 5 before and a change of -8,
    // `after` is -3 and the line gets the asterisk.
    line.set(after, future.before + future.change).set(short_of, line[after].sign() < 0 ? "* " : "");
    if (future.of_several_orders) {
        line.set(name, "Più ordini");
    } else if (goods.order == 0) {
        line.set(name, "Già pagata, da ritirare");
    } else {
        line.set(order, goods.order).set(date, goods.order_date).set(party, goods.party);
        line.set(name, find_record(DBCF::by_code(goods.party))[DBCF::CFDE]);
    }
    report.print(line);
}

void giacenza_futura(const GIAF::Options& wanted)
{
    using namespace layouts::GIAF;
    // The steps cover both archives because the two calls of collect walk them one after the other
    // in this report.
    Report report(layout, {.steps = get_num_in_file(DBOR::code) + get_num_in_file(DBAQ::code)});
    if (!report)
        return;
    report.fail(ZRTUpdate_Local_Systatus(zrt_udp.status));
    report.set_selection(
        Selection()
            .add("Articolo", wanted.articles)
            .add("Consegne", wanted.period)
            .add(wanted.warehouses == ::GIAF::Warehouses::one ? "Magazzino " + wanted.warehouse
                                                              : "Tutti i magazzini")
            .add("* la merce non basta")
            .add(wanted.conditions));
    ExpectedByArticle expected;
    collect<Buying>(wanted, report, expected);
    collect<Selling>(wanted, report, expected);
    report.fail(collect_paid_goods(wanted, expected));

    const auto warehouses
        = warehouse_codes(wanted.warehouses == ::GIAF::Warehouses::one ? wanted.warehouse : "");
    const auto kinds = update_tbde_stuff().kinds;
    // This day is only for the heading. future_stock gets the period's own start, which is 0 when
    // none was chosen.
    const DayNumber start = wanted.period.from != 0 ? wanted.period.from : StockAtDate(0).date();
    report.phase(static_cast<std::int32_t>(expected.size()));
    for (const auto& [code, goods] : report.walk(expected)) {
        const auto article = find_record(DBMG::by_code(code));
        if (!article || !wanted.conditions.pass(article))
            continue;
        const auto future = future_stock(stock_of(code, warehouses, kinds), goods, wanted.period.from,
            wanted.joins_days ? rules::FutureLines::one_a_day : rules::FutureLines::one_a_row);
        // This comes before the heading is printed, so an article without lines leaves no heading
        // alone on the page.
        if (future.lines.empty())
            continue;
        const std::string words
            = joined_words({code, article[DBMG::description], titled("giacenza al", day_in_words(start))});
        report.show_card(article);
        report.print_heading(report.band(R1GF).set(heading, words).set(after, future.at_start), ROGF);
        for (const auto& line : future.lines)
            print_line(report, line);
    }
    report.finish();
}

Result FutureStockPanel::run(const Options& wanted)
{
    // giacenza_futura answers nothing and hands its failures to the report, so the 0 below doesn't
    // mean that the print was whole.
    giacenza_futura(wanted);
    return 0;
}

void FutureStockPanel::rules()
{
    enable(options.warehouse, options.warehouses == GIAF::Warehouses::one);
}

Refusal FutureStockPanel::check()
{
    if (options.warehouses == GIAF::Warehouses::one && options.warehouse.empty())
        return {refusal::warehouse_missing, options.warehouse};
    return {};
}

}
