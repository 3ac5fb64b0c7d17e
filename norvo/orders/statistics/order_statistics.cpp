/*
 * Counts the rows of customer orders or supplier orders into a printed statistic over a period.
 * One set of templates serves both sides, and OrdersOf supplies the record layout, title and
 * groupings that go with the panel's options. A run scans the order heads by date, drops those
 * whose state, conditions or causal don't fit, and turns the rows of the rest into quantities and
 * values for the statistic. The chosen basis steers the test of the head, the quantity and the
 * value alike, so a change to one basis has to be carried through all three.
 */
#include "norvo/orders/statistics/order_statistics.h"

#include "norvo/orders/order.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/trade_head.h"
#include "norvo/warehouse/statistics/head_selection.h"
#include "norvo/warehouse/statistics/statistic_print.h"
#include "rules/article_prices.h"
#include "rules/evaded_value.h"

#include <optional>

namespace norvo {

namespace {

// Declared without a body, so that using the panel with any other options type fails to compile.
template <class Options> struct OrdersOf;

// Only what differs between the order statistics is set here; the head and row types, their fields
// and the scans that the templates ask of Side come from the base.
template <> struct OrdersOf<STOR::Options> : Selling {
    static constexpr const char* title = "Statistiche degli ordini clienti";
    static constexpr auto destination = DBOR::destination;
    static constexpr const StatInfo* groupings[]
        = {&grouping::category, &grouping::article, &grouping::typology, &grouping::customer,
            &grouping::agent, &grouping::agreement, &grouping::party_group, &grouping::zone,
            &grouping::producer, &grouping::category_group, &grouping::destination};
};

template <> struct OrdersOf<STAQ::Options> : Buying {
    static constexpr const char* title = "Statistiche degli ordini a fornitori";
    static constexpr auto destination = DBAQ::destination;
    static constexpr const StatInfo* groupings[] = {&grouping::article, &grouping::supplier,
        &grouping::agreement, &grouping::category, &grouping::typology, &grouping::party_group,
        &grouping::zone, &grouping::producer, &grouping::category_group, &grouping::destination};
};

// As both panels offer them.
enum class Basis { evaded = 1, open, ordered };

}

// Two levels take confirmed orders and drafts alike, and go by the marks of the rows alone.
template <class Side>
static bool takes_state(
    const auto& wanted, const StatisticPlan& plan, const Record<typename Side::Head>& head)
{
    if (plan.second)
        return true;
    if (!(head[Side::confirmed] ? wanted.confirmed : wanted.unconfirmed))
        return false;
    // The panel's number is cast as it stands, so the enumerators of Basis must keep the numbers
    // that the panels store.
    const auto basis = static_cast<Basis>(wanted.basis);
    if (basis == Basis::evaded)
        return head[Side::fully_evaded] || head[Side::partly_evaded];
    // A partly evaded order passes for evaded and for open: with 10 pieces ordered and 4 gone, it
    // has something to show under both.
    return basis == Basis::ordered || !head[Side::fully_evaded];
}

static bool takes_causal(GoodsOfCausal goods, const StatisticPlan& plan, TradeHead head)
{
    // The causal must deal in the wanted goods, and together with the head's two warehouses it
    // must touch the warehouse of the plan.
    const auto causal = find_record(TBCM::by_code(head[&OfHead::causal]));
    return has_goods(causal, goods)
        && moves_through(plan.warehouse, rules::causal_of(causal), head[&OfHead::from_warehouse],
            head[&OfHead::to_warehouse]);
}

// None for a row that doesn't count.
template <class Side>
static std::optional<rules::RowQuantity> quantity_of(const Record<typename Side::Row>& row, Basis basis)
{
    // A row without an ordered quantity is out on every basis, whatever its marks say.
    if (row.blank(Side::ordered))
        return {};
    if (basis == Basis::ordered)
        return row[Side::ordered];
    if (basis == Basis::evaded && (row[Side::row_fully_evaded] || row[Side::row_partly_evaded]))
        return row[Side::evaded];
    // A partly evaded row gives its evaded quantity on one basis and its open quantity on the
    // other; a fully evaded one has nothing open.
    if (basis == Basis::open && !row[Side::row_fully_evaded])
        return rules::open_in_row<Side>(row);
    return {};
}

// What has left keeps the price at which it left; a job has left what was agreed, less its parts.
template <class Side>
static rules::LireEuro value_of(const Record<typename Side::Row>& record, const TradeRow& row,
    const rules::RowQuantity& quantity, Basis basis, const rules::ExchangeRates& exchange)
{
    rules::LireEuro value = quantity.at(counted_price(row[&OfRow::net_price], row[&OfRow::price_with_vat]));
    // The correction to quantity times price, net of VAT; on the ordered basis nothing is put in
    // it. Say 3 pieces are open at 100 net and 250 is left to bill: more is 250 - 300 = -50.
    rules::LireEuro more;
    if (basis == Basis::evaded)
        more = record[Side::evaded_difference];
    else if (basis == Basis::open)
        more = sum(value_left(record), -quantity.at(row[&OfRow::net_price]));
    // The correction gets the row's VAT before it joins a price that may include it. With 22% VAT,
    // 3 at 122 make 366, and -50 becomes -61, which gives 305, or 250 plus VAT.
    value = sum(value, counted_price(more, calc_p_con_iva_noarr(more, row[&OfRow::vat_rate])));
    // The exchange comes last, on the finished sum, so price and correction must both still be in
    // the order's currency.
    return do_changeval(exchange, value);
}

template <class Side>
static Result count_rows(RecordRef<typename Side::Head> order, Basis basis, Statistic& statistic)
{
    // The side's field table maps the common names of OfHead onto this record, so the code below
    // needn't know which kind of order it reads.
    const TradeHead head(Side::fields.head, order.bytes());
    // Filled once with what holds for the whole order; the loop then overwrites only what belongs
    // to the row. A head numbered 0 is shown as still to be confirmed, without its suffix.
    CountedRow counted {.date = head[&OfHead::date],
        .document = "Ordine "
            + (head[&OfHead::number] == 0
                    ? "da confermare"
                    : fill_numdoc_from_fields(head[&OfHead::number], head[&OfHead::suffix])),
        .party = head[&OfHead::party],
        .destination = order[Side::destination]};
    const rules::ExchangeRates exchange {
        .rates = exchange_rates(head[&OfHead::currency], head[&OfHead::exchange_rate])};
    auto rows = scan(Side::rows_by_head(order[Side::internal_number]));
    for (auto& record : rows) {
        const auto quantity = quantity_of<Side>(record, basis);
        // This asks whether there is a quantity at all; one that is there but zero still counts.
        if (!quantity)
            continue;
        const TradeRow row(Side::fields.row, record.bytes());
        counted.article = row[&OfRow::article];
        counted.agent = row[&OfRow::agent];
        counted.agreement = row[&OfRow::agreement];
        if (row.has(&OfRow::category)) {
            counted.category = row[&OfRow::category];
            counted.typology = row[&OfRow::typology];
        }
        // The statistic adds up pieces, while value_of gets the quantity as the row states it,
        // because the row's price belongs to that.
        counted.figures = {.quantity = rules::unit_of<Side>(record).pieces_in(*quantity),
            .value = value_of<Side>(record, row, *quantity, basis, exchange)};
        statistic.count(counted);
    }
    // The loop ends the same way whether the rows ran out or the scan failed; only this result
    // tells, and run passes it to the report.
    return rows.result();
}

static std::string basis_in_words(Basis basis)
{
    if (basis == Basis::ordered)
        return "Quantità ordinate";
    return basis == Basis::evaded ? "Quantità evase" : "Quantità da evadere";
}

static std::string states_in_words(const auto& wanted, const StatisticPlan& plan)
{
    // With a second level takes_state ignores both switches, so the heading names both states
    // whatever was chosen.
    if (plan.second || wanted.confirmed == wanted.unconfirmed)
        return "Ordini confermati e da confermare";
    return wanted.confirmed ? "Ordini confermati" : "Ordini da confermare";
}

template <class Options>
OrderStatisticsPanel<Options>::OrderStatisticsPanel()
    : StatisticPanel<Options>(OrdersOf<Options>::groupings)
{
}

template <class Options> Result OrderStatisticsPanel<Options>::run(const Options& wanted)
{
    using Side = OrdersOf<Options>;
    const auto basis = static_cast<Basis>(wanted.basis);
    StatisticPlan plan = this->plan_of(wanted, Side::title);
    // The basis and the states go in front of the selection that plan_of has already put into
    // words.
    plan.selection = joined_words({basis_in_words(basis), states_in_words(wanted, plan), plan.selection});
    print_statistic(plan, Side::Head::code, [&](BasicReport& report, Statistic& statistic) {
        auto orders = scan_range(Side::by_date, wanted.period);
        for (auto& order : report.walk(orders)) {
            const TradeHead head(Side::fields.head, order.bytes());
            // The causal is tested last because it takes a record lookup, which heads already
            // ruled out are spared.
            if (takes_state<Side>(wanted, plan, order) && wanted.conditions.pass(order)
                && takes_causal(static_cast<GoodsOfCausal>(wanted.goods), plan, head))
                report.fail(count_rows<Side>(order, basis, statistic));
        }
    });
    return 0;
}

template <class Options> void OrderStatisticsPanel<Options>::rules()
{
    StatisticPanel<Options>::rules();
    const Options& chosen = this->options;
    // The two switches can be changed only with one level, since takes_state doesn't look at them
    // when there is a second.
    this->enable({chosen.confirmed, chosen.unconfirmed}, chosen.second == this->one_level);
}

// The bodies of the template are in this source file, so each options type in use must be
// instantiated here, or its users won't link.
template class OrderStatisticsPanel<STOR::Options>;
template class OrderStatisticsPanel<STAQ::Options>;

}
