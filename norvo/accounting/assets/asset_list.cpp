/*
 * Prints the chosen assets, either as a list with subtotals and a total or as labels in three
 * columns. list_cespiti picks one of the two; both walk the scan that assets_in_order opens and
 * sift it with is_wanted. The list then reads the card with its movements, takes the values as
 * they stand on it, prints the line and adds that line to the category and to the total, in that
 * order. Labels are filled from the scanned record alone.
 */
#include "norvo/accounting/assets/asset_prints.h"

#include "common/assets.h"
#include "database/records.h"
#include "layouts/ETCE.h"
#include "layouts/LICE.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"

namespace norvo {

// The scan starts at the lower bound of the range it is ordered by. Nothing here stops it at the
// upper one, and by name it runs over all assets, so is_wanted has to test both ranges.
static Scan<DBCE::Stored> assets_in_order(const LICE::Options& wanted)
{
    if (wanted.order == LICE::Order::name)
        return scan(DBCE::by_name());
    if (wanted.order == LICE::Order::category)
        return scan_from(DBCE::by_category(wanted.categories.from));
    return scan_from(DBCE::by_number(wanted.numbers.from));
}

static bool is_wanted(RecordView<DBCE::Stored> asset, const LICE::Options& wanted)
{
    // The chosen states count just for an asset whose state lies from in_use to scrapped; one with
    // another state passes this test and is judged by the rest.
    const int state = asset[DBCE::state];
    return wanted.numbers.holds(asset[DBCE::number]) && wanted.categories.holds(asset[DBCE::category])
        && (state < lces::in_use || state > lces::scrapped || wanted.states.has(state))
        && wanted.conditions.pass(asset);
}

// From the values on the card, which may have been brought from other books.
static rules::AssetValues values_on_card(const Asset& asset)
{
    rules::AssetValues values(asset.head[DBCE::updated], {});
    values.depreciated = asset.head[DBCE::depreciated];
    values.not_taken = asset.head[DBCE::not_taken];
    // The used fund is summed from the rows, so they must have been read with the head. print_list
    // adds it back: an updated value of 1,000 with 200 used is printed as worth 1,200.
    for (const AssetMovement& movement : asset.rows)
        if (movement[DBRC::kind] == lcem::fund_used)
            values.used = rules::sum(values.used, movement[DBRC::amount]);
    return values;
}

static void print_list(const LICE::Options& wanted)
{
    using namespace layouts::LICE;
    Report report(layout, {.steps = get_num_in_file(DBCE::code)});
    if (!report)
        return;
    report.set_selection(
        Selection().add("Numero", wanted.numbers).add("Categoria", wanted.categories).add(wanted.conditions));
    auto line = report.band(ROCE);
    auto subtotal = report.band(RSTC);
    auto total = report.band(FOCE);
    // Runs when the category changes and once after the last asset. Before the first line nothing
    // has been printed, so no empty subtotal comes out. The sums are cleared in the other orders
    // too, where no subtotal is printed.
    const auto close_category = [&] {
        if (wanted.order == ::LICE::Order::category && report.has_printed())
            report.print(subtotal.set(category_name, category_title(subtotal[CECT])));
        subtotal.clear();
    };
    // Before a new year is opened, what was bought in its first days is in the list of the current one.
    const bool is_of_last_year = rules::settings().works_on_previous_year;
    auto assets = assets_in_order(wanted);
    for (const auto& stored : report.walk(assets)) {
        // When working on the previous year, the selection waits until leave_out_next_year has
        // worked on the card; here just later purchases are dropped.
        if (is_of_last_year ? stored[DBCE::bought_on] > rules::settings().year().end
                            : !is_wanted(stored, wanted))
            continue;
        Asset asset;
        report.fail(read_card(stored[DBCE::number], asset));
        if (is_of_last_year)
            leave_out_next_year(asset);
        const auto& head = asset.head;
        if (!is_wanted(head, wanted))
            continue;
        if (head[DBCE::category] != subtotal[CECT])
            close_category();
        const rules::AssetValues values = values_on_card(asset);
        report.print(line.fill(head)
                         .set(worth, rules::sum(values.updated, values.used))
                         .set(residual, values.residual()));
        if (!head.blank(DBCE::more_description))
            report.print(report.band(ROC2).fill(head));
        // Adds up what the line holds, so the line must be filled first. The category set here is
        // what the next asset is compared with.
        subtotal.set(CECT, head[DBCE::category]).add_up(line, worth, CEAM, CENA, residual);
        total.add_up(line, worth, CEAM, CENA, residual);
    }
    close_category();
    if (report.has_printed())
        report.print(total);
    report.finish();
}

static void print_labels(const LICE::Options& wanted)
{
    using namespace layouts::ETCE;
    constexpr int labels_across = 3;
    Report report(layout, {.steps = get_num_in_file(DBCE::code), .action = LICE::Options::code});
    if (!report)
        return;
    report.set_columns(labels_across);
    auto assets = assets_in_order(wanted);
    for (const auto& asset : report.walk(assets))
        if (is_wanted(asset, wanted))
            report.print(report.band(ROEC).fill(asset));
    report.finish();
}

void list_cespiti(const LICE::Options& wanted)
{
    wanted.kind == LICE::Kind::list ? print_list(wanted) : print_labels(wanted);
}

}
