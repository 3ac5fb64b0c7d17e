/*
 * Counts the rows of stock movements into a Statistic and has it printed. The panel's run() turns
 * its options into a plan, statisticheMG walks the heads of the period and drops those of other
 * types, conditions or warehouses, and count_rows turns each remaining row into a CountedRow. A
 * partner's file, if one is asked for, is settled before the print and written after it, from the
 * same statistic.
 */
#include "norvo/warehouse/statistics/movement_statistics.h"

#include "norvo/prints/range_scan.h"
#include "norvo/session/session.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/statistics/head_selection.h"
#include "norvo/warehouse/statistics/statistic_print.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"

namespace norvo {

using rules::MovementSigns;
using rules::MovementType;
using MovementHead = RecordView<DBMV::Stored>;

// The options hold positions in this list, counted from 1, so its order matters. The first two
// must stay those whose quantities can be summed, as last_with_quantities and can_have_stock() go
// by position.
static constexpr const StatInfo* movement_groupings[] = {&grouping::category, &grouping::article,
    &grouping::typology, &grouping::party, &grouping::zone, &grouping::agent, &grouping::party_group,
    &grouping::agreement, &grouping::producer, &grouping::category_group, &grouping::destination};

// A causal without a type passes whatever was chosen.
static bool checktipo(const STMG::Options& wanted, MovementType type)
{
    return type == MovementType::none || wanted.types.has(static_cast<int>(type));
}

static bool takes_row(const STMG::Options& wanted, RecordView<DBRM::Stored> row)
{
    return wanted.goods == STMG::Goods::all
        || wanted.goods == (row[DBRM::goods_of_others] ? STMG::Goods::of_others : STMG::Goods::own);
}

static std::string reference_in_words(Code kind, const std::string& number, DayNumber date)
{
    // With neither number nor date there is no reference at all, not even its kind. With a date
    // alone the space before "del" is left out.
    if (number.empty() && date == 0)
        return {};
    const std::string day = date == 0 ? "" : "del " + day_in_words(date);
    return MGetString(kind) + number + (number.empty() || day.empty() ? "" : " ") + day;
}

// All that its rows have in common.
static CountedRow counted_head(MovementHead head)
{
    using namespace DBMV;
    return {.date = head[date],
        .document = joined_words({"Mov. " + std::to_string(head[number]),
            reference_in_words(id("SMS2"), head[note_number], head[note_date]),
            reference_in_words(id("SMS3"), head[invoice_number], head[invoice_date])}),
        .party = head[party],
        .destination = head[party],
        .zone = head[zone]};
}

static Result count_rows(
    const STMG::Options& wanted, MovementHead head, MovementType type, Statistic& statistic)
{
    using namespace DBRM;
    // The stock needs signs of its own, so it goes before the wish that loads reduce.
    const MovementSigns signs = statistic.plan.with_stock ? MovementSigns::with_stock
        : wanted.loads_reduce                             ? MovementSigns::loads_reduce
                                                          : MovementSigns::all_add;
    // One object serves all rows of the head: what they share is set here once, and each field
    // that a row changes must be set again in the loop, the figures emptied included.
    CountedRow counted = counted_head(head);
    auto rows = scan(by_head(head[DBMV::number]));
    for (const auto& one : rows) {
        if (!takes_row(wanted, one))
            continue;
        counted.article = one[article];
        counted.agent = one[agent];
        counted.agreement = one[agreement];
        counted.category = one[category];
        counted.typology = one[typology];
        counted.figures = {};
        const rules::Dec pieces = rules::pieces_of(one);
        rules::LireEuro price = counted_price(one[unit_value], one[value_with_vat]);
        // Where the pieces differ from the quantity as typed, the price is worked out again from
        // the row's value. Say 2 boxes at 30 hold 12 pieces: the value of 60 gives 5 a piece.
        if (pieces != one[quantity].typed())
            price = unit_price_that_gives(one[quantity].at(price), pieces);
        upd_rstat(counted.figures, type, pieces, price, signs);
        statistic.count(counted);
    }
    return rows.result();
}

// Until others are installed no file is asked for, so the null writer is never called. An
// asked_for that can answer wanted needs a write beside it.
static MovementFiles files {[](const STMG::Options&) { return PartnerFile::none; }, nullptr};

void install_movement_files(const MovementFiles& given)
{
    files = given;
}

static std::optional<Statistic> statisticheMG(const STMG::Options& wanted, const StatisticPlan& plan)
{
    return print_statistic(plan, DBMV::code, [&](BasicReport& report, Statistic& statistic) {
        auto heads = scan_range(DBMV::by_date, wanted.period);
        for (const auto& head : report.walk(heads)) {
            const rules::Causal causal = MVReadCau(head[DBMV::causal]);
            if (checktipo(wanted, causal.type) && wanted.conditions.pass(head)
                && moves_through(
                    plan.warehouse, causal, head[DBMV::from_warehouse], head[DBMV::to_warehouse]))
                report.fail(count_rows(wanted, head, causal.type, statistic));
        }
    });
}

MovementStatisticsPanel::MovementStatisticsPanel()
    : StatisticPanel(movement_groupings)
{
}

Result MovementStatisticsPanel::run(const Options& wanted)
{
    const PartnerFile file = files.asked_for(wanted);
    if (file == PartnerFile::refused)
        return database::code::cancelled;
    StatisticPlan plan = plan_of(wanted, "Statistiche di magazzino");
    // The choice counts only where can_have_stock() allows it, by the same test that enables the
    // field.
    plan.with_stock = wanted.with_stock && can_have_stock(wanted);
    ArticleSelection articles {
        .category = wanted.category, .supplier = wanted.supplier, .typology = wanted.typology};
    // Taken before the conditions are added, so the words tell of the three codes alone; plan_of()
    // has already mentioned the conditions.
    const std::string which_articles = articles.in_words();
    articles.conditions = wanted.conditions;
    // This replaces the test that plan_of() may have set, which is why the conditions were copied
    // into the selection. It refers to the local object, which must outlive both the print and the
    // writing of the file.
    if (!which_articles.empty())
        plan.takes_article = [&](auto article) { return articles.matches(article); };
    plan.selection = joined_words({plan.selection, which_articles,
        types_in_words([&](MovementType type) { return checktipo(wanted, type); })});
    // Empty when the print didn't reach its end, and then no file is written.
    const std::optional<Statistic> whole = statisticheMG(wanted, plan);
    if (whole && file == PartnerFile::wanted)
        files.write(wanted, *whole);
    return 0;
}

bool MovementStatisticsPanel::can_have_stock(const Options& wanted)
{
    // Of these groupings only category and article pass, and only on one level.
    return wanted.first <= last_with_quantities && wanted.second == one_level;
}

void MovementStatisticsPanel::start()
{
    StatisticPanel::start();
    if (options.period.is_open())
        options.period = fiscal_year();
}

void MovementStatisticsPanel::rules()
{
    StatisticPanel::rules();
    enable(options.with_stock, can_have_stock(options));
    // Matches count_rows, where the signs for the stock would override this choice.
    enable(options.loads_reduce, !options.with_stock || !can_have_stock(options));
}

}
