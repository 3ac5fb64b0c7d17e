/*
 * Prints a collected Statistic in one of two layouts: loads against unloads with what remains, or
 * quantities and values on one level or two. print_statistic opens the report, lets the caller
 * collect the rows, sets the page head and then prints; the groups must be complete by then,
 * because shares, ranking and the period all depend on them. Both layouts use print_groups for a
 * single level, which prints in order of key or by rank and answers the sum for the total line.
 * Percentages follow the currency of the report where both are at hand.
 */
#include "norvo/warehouse/statistics/statistic_print.h"

#include "database/records.h"
#include "layouts/STGM.h"
#include "layouts/STMG.h"
#include "norvo/prints/ranking.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

using rules::Dec;
using rules::GroupFigures;
using rules::LireEuro;
using Lines = StatisticPlan::Lines;
using Ranked = StatisticPlan::Ranked;

namespace {

// Adding touches the figures alone; the key stays that of the left side, empty in a total.
struct KeyedFigures {
    std::string key;
    GroupFigures figures;

    void operator+=(const KeyedFigures& other) { figures += other.figures; }
};

}

// ---- What all forms of it share

static void set_page_head(BasicReport& report, const Statistic& statistic)
{
    // Needs the rows to be collected already, since the period shown is that of the rows in the
    // groups and not the one asked for.
    const StatisticPlan& plan = statistic.plan;
    std::string grouped = "Per " + std::string(plan.first->name);
    if (plan.second)
        grouped += " / " + std::string(plan.second->name);
    if (plan.second && plan.lines == Lines::rows)
        grouped += MGetString(id("SMS7"));
    if (plan.with_stock)
        grouped += MGetString(id("SMS5"));
    if (plan.ranked != Ranked::no)
        grouped += MGetString(id("SMS6"));
    report.set_title(plan.title);
    report.set_selection(Selection()
                             .add(grouped)
                             .add(period_in_words(statistic.dates))
                             .add(range_in_words("Codici", plan.codes))
                             .add("Magazzino " + plan.warehouse, !plan.warehouse.empty())
                             .add(plan.selection)
                             .add("Valori con IVA", is_on(program_option::statistics_with_vat)));
}

static Dec shown_half(const BasicReport& report, const rules::Percentages& percentages)
{
    return report.in_euro() ? percentages.euro : percentages.lire;
}

// Measured against the grand total, which also has the rows kept out of the groups. A group of 50
// in a total of 200 has 25%, even if all the groups together make only 100.
static Dec share_of(const BasicReport& report, const Statistic& statistic, const GroupFigures& figures)
{
    return shown_half(report, calc_incidenza(statistic.grand_total.value, figures.value));
}

// Nothing where boxes and kilos would be added.
static Dec summed(const GroupFigures& figures, const Dec& quantity)
{
    return figures.mixes_units ? Dec() : quantity;
}

// Gives an empty figure for groupings other than article, and for articles that aren't kept in
// stock. It reads the card at each call, so it is asked for printed lines only.
static Dec stock_of(const StatInfo& grouped_by, const std::string& key)
{
    if (&grouped_by != &grouping::article)
        return {};
    const auto article = find_record(DBMG::by_code(key));
    return article[DBMG::kept_in_stock] ? giacenza(rules::stock_on_hand(article)) : Dec();
}

// The groups of one level in the order of their keys, or the best of them. Answers their sum.
template <class Print>
static GroupFigures print_groups(BasicReport& report, const Statistic& statistic, const Print& print)
{
    const StatisticPlan& plan = statistic.plan;
    const auto is_above = plan.ranked == Ranked::by_value ? hit_cmp_val : hit_cmp_qta;
    Ranking<KeyedFigures> ranking([&](const KeyedFigures& one, const KeyedFigures& other) {
        return is_above(one.figures, other.figures);
    });
    KeyedFigures total;
    report.phase(static_cast<std::int32_t>(statistic.groups.size()));
    for (const auto& [key, group] : report.walk(statistic.groups)) {
        const KeyedFigures line {key, group.figures};
        total += line;
        // Without a ranking a line is printed as soon as it is met. With one it is only collected,
        // and printhits prints the best afterwards. A ranking by quantity leaves out groups whose
        // quantity is zero or negative.
        if (plan.ranked == Ranked::no)
            print(line);
        else if (plan.ranked == Ranked::by_value || line.figures.quantity.sign() > 0)
            ranking.add(line);
    }
    // With a ranking the sum comes from printhits instead of the total gathered above, which took
    // in every group.
    return (plan.ranked == Ranked::no ? total : printhits(report, ranking, print)).figures;
}

// ---- Loads against unloads

// The plain mean, of the groups that sold something.
static Dec mean_margin(const BasicReport& report, const Statistic& statistic)
{
    Dec margins;
    int count = 0;
    for (const auto& [key, group] : statistic.groups)
        if (const rules::StockBalance balance = close_rstat(group.figures); balance.unloaded.sign() != 0) {
            // Each group weighs the same, however much it sold: margins of 10, 20 and 25 give 55 /
            // 3 = 18.33, with further decimals cut off. A group that unloaded nothing doesn't
            // raise the count either.
            margins = margins + shown_half(report, balance.margin);
            ++count;
        }
    return margins.over(count, 2, Rounding::cut);
}

static void print_with_stock(Report<layouts::STGM::Stored>& report, const Statistic& statistic)
{
    using namespace layouts::STGM;
    const StatInfo& grouped_by = *statistic.plan.first;
    // Shared by lines and totals. Where units are mixed, the quantities and the prices per unit
    // are left empty, while the values, which can still be added, are shown.
    const auto filled = [&](auto name, const GroupFigures& figures) {
        const rules::StockBalance balance = close_rstat(figures);
        return report.band(name)
            .set(loaded, summed(figures, figures.loaded))
            .set(average_cost, figures.mixes_units ? LireEuro() : balance.average_cost)
            .set(loaded_value, figures.loaded_value)
            .set(unloaded, summed(figures, balance.unloaded))
            .set(average_price, figures.mixes_units ? LireEuro() : balance.average_price)
            .set(unloaded_value, figures.unloaded_value)
            .set(margin, shown_half(report, balance.margin))
            .set(remaining, summed(figures, figures.quantity))
            .set(remaining_value, balance.remaining_value)
            .set(net_value, figures.value)
            .set(share, share_of(report, statistic, figures));
    };
    report.band(HST4).set(on_hand_title, &grouped_by == &grouping::article ? "Giacenza" : "");
    // Unlike goods have no mean cost: what is left of them is worth what its lines say.
    LireEuro left_of_selected;
    const GroupFigures selected = print_groups(report, statistic, [&](const KeyedFigures& line) {
        // Summed inside the callback, so that with a ranking it covers the lines printed and not
        // all groups.
        left_of_selected = sum(left_of_selected, close_rstat(line.figures).remaining_value);
        report.print(filled(RSMG, line.figures)
                         .set(key, line.key)
                         .set(description, grouped_by.describe(line.key, report.band(RSMG).image))
                         .set(on_hand, stock_of(grouped_by, line.key)));
    });
    if (statistic.groups.empty())
        report.print(NONE);
    report.keep_together(FSM2, FSM3);
    // The two later set() calls replace what filled() worked out from the summed figures, which
    // would treat all the goods as one article with one mean cost.
    report.print(filled(FSM2, selected)
                     .set(margin, mean_margin(report, statistic))
                     .set(remaining_value, left_of_selected));
    // Each group is closed by itself and only then added, the left out ones included, for the same
    // reason as above. The grand total alone no longer tells which goods its loads belonged to.
    LireEuro left_of_all;
    for (const auto& [key, group] : statistic.groups)
        left_of_all = sum(left_of_all, close_rstat(group.figures).remaining_value);
    for (const auto& [key, figures] : statistic.left_out)
        left_of_all = sum(left_of_all, close_rstat(figures).remaining_value);
    report.print(filled(FSM3, statistic.grand_total).set(remaining_value, left_of_all));
}

// ---- Quantities and values

// Where more was given back than taken, the goods that stayed out are a loss as a whole.
static Dec calc_ric_medio(const LireEuro& value, const LireEuro& cost)
{
    // Chooses the base of the percentage: the cost for a markup, the value for a margin. Both
    // amounts are taken in euro, whatever currency the report shows.
    const bool on_cost = company_status()[SYST::markup_on_cost];
    if (value.euro.sign() == 0 && cost.euro.sign() < 0)  // goods came back, and are still to be credited
        return {};
    // With opposite signs the difference is measured against the size of the base, so that the
    // sign of the result is that of the difference. A value of -100 with a cost of 50 differs by
    // -150, set against 100, or against 50 where the markup is on cost.
    if (value.euro.sign() * cost.euro.sign() < 0)
        return rules::exact_incidence(value.euro - cost.euro, (on_cost ? cost.euro : value.euro).absolute())
            .at(2);
    return on_cost ? rules::markup(cost.euro, value.euro) : rules::margin(cost.euro, value.euro);
}

namespace {

using namespace layouts::STMG;

// Prints quantities and values for one report. The constructor picks the set of bands, with or
// without costs, and fills in the column titles; then one of the two print methods is called,
// once.
class ValuePrint {
public:
    ValuePrint(Report<Stored>& report, const Statistic& statistic)
        : report(report)
        , statistic(statistic)
        , plan(statistic.plan)
        , table(plan.has_costs() ? with_costs : plain)
    {
        // The last level decides, since its keys are the ones on the detail lines: articles under
        // a customer have stock on hand, customers under an article don't.
        const bool lists_articles = (plan.second ? plan.second : plan.first) == &grouping::article;
        const bool has_lines = !plan.second || plan.lines != Lines::none;
        report.use_header(table.header);
        report.band(table.header)
            .set(on_hand_title, lists_articles && has_lines ? "Giacenza" : "")
            .set(quantity_title, has_lines && (plan.second || plan.sums_quantities) ? "Quantità" : "")
            .set(margin_title, company_status()[SYST::markup_on_cost] ? "%Ric." : "%Marg.");
    }

    void print_one_level()
    {
        // Two totals, as printed below: that of the printed lines and the grand total.
        report.ends_with(table.total, table.total);
        const GroupFigures selected = print_groups(report, statistic, [this](const KeyedFigures& line) {
            report.print(named(filled(table.group, line.figures), *plan.first, line.key)
                             .set(share, share_of(report, statistic, line.figures)));
        });
        if (statistic.groups.empty())
            report.print(NONE);
        print_total(id("SMSS"), selected);
        print_grand_total();
    }

    void print_two_levels()
    {
        if (statistic.groups.empty())
            return;
        // The same bands in the same order as they close the print: the last group's total, a
        // space, then the two final totals.
        report.ends_with(table.total, SPAC, table.total, table.total);
        GroupFigures selected;
        report.phase(static_cast<std::int32_t>(statistic.groups.size()));
        for (const auto& [first_key, group] : report.walk(statistic.groups)) {
            // The bands named after the heading are those that can come next: a subgroup's line or
            // a single row.
            report.print_heading(named(report.band(RS21), *plan.first, first_key), table.group, table.row);
            for (const auto& [second_key, subgroup] : group.subgroups)
                print_subgroup(second_key, subgroup);
            print_total(id("SMS1"), group.figures);
            selected += group.figures;
        }
        report.end_groups();
        report.print(SPAC);
        // Only the rows in the groups have a cost.
        if (selected.value == statistic.grand_total.value)
            return print_total(id("SMS4"), selected);
        // Here rows outside the groups make a difference in value, so the selected total, with its
        // margin, is followed by the grand total without one.
        print_total(id("SMSS"), selected);
        print_grand_total();
    }

private:
    struct Table {
        BandName<Stored> header, group, row, total;
    };
    static constexpr Table plain {HSTM, RS22, RS2D, RS2P};
    static constexpr Table with_costs {HSTV, RS32, RS3D, RS3P};

    Band<Stored> filled(BandName<Stored> name, const GroupFigures& figures)
    {
        // The margin is worked out on the value less its VAT, because the value may include it
        // when the settings ask for prices with VAT.
        return report.band(name)
            .set(quantity, summed(figures, figures.quantity))
            .set(fiscal_quantity, summed(figures, figures.quantity))
            .set(value, figures.value)
            .set(cost, figures.cost)
            .set(margin, calc_ric_medio(sum(figures.value, -figures.vat), figures.cost));
    }

    static Band<Stored> named(Band<Stored> band, const StatInfo& grouped_by, const std::string& code)
    {
        // A key that is a description leaves the code column empty, but still goes whole to
        // describe() and stock_of().
        return band.set(key, rules::is_description(code) ? std::string() : code)
            .set(description, grouped_by.describe(code, band.image))
            .set(on_hand, stock_of(grouped_by, code));
    }

    void print_subgroup(const std::string& code, const Statistic::Subgroup& subgroup)
    {
        // With Lines::none nothing is printed here, and the first level shows its totals alone.
        if (plan.lines == Lines::groups)
            report.print(named(filled(table.group, subgroup.figures), *plan.second, code));
        if (plan.lines != Lines::rows)
            return;
        // The figures are left empty in this heading, because the rows below it carry them.
        report.print_heading(named(filled(table.group, {}), *plan.second, code), table.row);
        // Sorted in a copy, as the statistic is const and may still be handed on. The sort is
        // stable, so rows of the same day keep the order in which they were counted.
        std::vector<Statistic::Line> lines = subgroup.lines;
        std::ranges::stable_sort(lines, {}, &Statistic::Line::date);
        for (const Statistic::Line& line : lines) {
            auto row = filled(table.row, line.figures).set(date, line.date).set(document, line.document);
            if (line.figures.quantity.sign() == 0)  // an allowance has no goods to earn on
                row.set(margin, {});
            report.print(row);
        }
    }

    Band<Stored> total_line(BandName<Stored> name, Code words, const GroupFigures& figures)
    {
        return filled(name, figures)
            .set(label, MGetString(words))
            .set(share, share_of(report, statistic, figures));
    }
    void print_total(Code words, const GroupFigures& figures)
    {
        report.print(total_line(table.total, words, figures));
    }
    void print_grand_total()
    {
        // The margin is blanked because Statistic::count adds to the grand total before it asks
        // for a cost: worked out from a cost of zero, it would mislead.
        report.print(total_line(table.total, id("SMS4"), statistic.grand_total).set(margin, {}));
    }

    Report<Stored>& report;
    const Statistic& statistic;
    // Must stay declared before table, whose initializer asks this plan whether it has costs.
    const StatisticPlan& plan;
    const Table table;
};

}

static void print_values(Report<layouts::STMG::Stored>& report, const Statistic& statistic)
{
    ValuePrint print(report, statistic);
    if (statistic.plan.second)
        print.print_two_levels();
    else
        print.print_one_level();
}

// Answers the statistic only when the report was opened and finished; otherwise the result is
// empty, and callers take that as a print that wasn't completed. `collect` runs once, with the
// report already open, so that it can show its progress and report failures there.
std::optional<Statistic> print_statistic(
    const StatisticPlan& plan, Code heads, const std::function<void(BasicReport&, Statistic&)>& collect)
{
    std::optional<Statistic> whole;
    // Generic because the two layouts give reports of different types; each print function must
    // accept the one made from its layout.
    const auto run = [&](auto layout, Code stored_as, auto print) {
        Report report(layout,
            {.steps = get_num_in_file(heads), .action = plan.print, .layout = stored_as, .name = plan.title});
        if (!report)
            return;
        Statistic statistic(plan);
        collect(report, statistic);
        set_page_head(report, statistic);
        print(report, statistic);
        // Moved out only after the last use by the print. The groups move, while the const plan is
        // copied, along with whatever its article test refers to by reference.
        if (report.finish())
            whole.emplace(std::move(statistic));
    };
    if (plan.with_stock)
        run(layouts::STGM::layout, 0, print_with_stock);
    else
        run(layouts::STMG::layout, plan.print, print_values);
    return whole;
}

}
