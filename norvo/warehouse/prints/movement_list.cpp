/*
 * Lists the warehouse movements of the year in view, each under a heading and with its rows.
 * list_movmag() walks the heads by number or by date, and takes_head() and then takes_causal()
 * sort out what isn't wanted. Just for those left is the whole card read into one reused
 * `movement` and handed to print_movement_rows(). The panel's rules() lets a warehouse or a
 * deposit be typed where one alone is asked for.
 */
#include "norvo/warehouse/prints/movement_list.h"

#include "norvo/prints/range_scan.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "norvo/warehouse/prints/movement_lines.h"
#include "norvo/warehouse/statistics/head_selection.h"
#include "records/DBCF.h"
#include "rules/stock.h"

#include <algorithm>

namespace norvo {

static bool takes_head(const LIMV::Options& wanted, RecordView<DBMV::Stored> head)
{
    // Number and period are both tested here, because the walk is bounded by just one of them.
    return rules::year_of(head) == rules::year_in_view() && wanted.numbers.holds(head[DBMV::number])
        && wanted.period.holds(head[DBMV::date]) && places_of(wanted).touches(head)
        && wanted.conditions.pass(head);
}

static bool takes_causal(const LIMV::Options& wanted, const rules::Causal& causal)
{
    const LIMV::Goods goods = causal.goods_of_others ? LIMV::Goods::of_others : LIMV::Goods::own;
    // A causal without a type has no box that could be ticked, so the types don't exclude it; the
    // choice of goods still can.
    return (wanted.goods == LIMV::Goods::all || wanted.goods == goods)
        && (causal.type == rules::MovementType::none || wanted.types.has(static_cast<int>(causal.type)));
}

static std::string causals_in_words(const LIMV::Options& wanted)
{
    // With every type ticked there is no limit to mention.
    if (std::ranges::count(wanted.types.checked, false) == 0)
        return {};
    return types_in_words([&](rules::MovementType type) { return wanted.types.has(static_cast<int>(type)); });
}

static std::string movement_in_words(RecordView<DBMV::Stored> head, const std::string& causal)
{
    return joined_words(
        {"N. " + std::to_string(head[DBMV::number]) + " del " + day_in_words(head[DBMV::date]), causal,
            route_of(head), find_record(DBCF::by_code(head[DBMV::party]))[DBCF::CFDE], document_of(head)});
}

static void list_movmag(const LIMV::Options& wanted)
{
    using namespace layouts::LIMV;
    Report report(layout, {.steps = get_num_in_file(DBMV::code)});
    if (!report)
        return;
    report.set_title("Movimenti di magazzino");
    report.set_selection(Selection()
                             .add("Numero", wanted.numbers)
                             .add(period_in_words(wanted.period))
                             .add(places_of(wanted).in_words())
                             .add(goods_in_words(wanted.goods))
                             .add(causals_in_words(wanted))
                             .add("Valori con IVA", is_on(program_option::statistics_with_vat))
                             .add(wanted.conditions));
    report.use_header(HDRM);
    WholeCard<DBMV::Stored, DBRM::Stored> movement;
    // The order also decides the bounds: by number the period doesn't shorten the walk, and by
    // date the numbers don't.
    auto heads = wanted.order == ::LIMV::Order::number ? scan_range(DBMV::by_number, wanted.numbers)
                                                       : scan_range(DBMV::by_date, wanted.period);
    for (const auto& head : report.walk(heads)) {
        if (!takes_head(wanted, head))
            continue;
        const auto causal = find_record(TBCM::by_code(head[DBMV::causal]));
        // A movement whose causal isn't found stays in the list, whatever goods and types are
        // asked for: there is nothing to test them on.
        if (causal && !takes_causal(wanted, rules::causal_of(causal)))
            continue;
        // Read after both tests, so that movements left out don't cost the reading of their rows.
        report.fail(read_card(head[DBMV::number], movement));
        report.print_heading(
            report.band(TEMV).set(heading, movement_in_words(head, causal[TBCM::CMDE])), RORM);
        print_movement_rows(report, movement);
    }
    report.finish();
}

Result MovementListPanel::run(const Options& wanted)
{
    list_movmag(wanted);
    return 0;
}

void MovementListPanel::rules()
{
    enable(options.warehouse, options.warehouses == LIMV::Warehouses::one);
    enable(options.deposit, options.deposits == LIMV::Deposits::one);
}

}
