/*
 * Prints the statutory register of the assets and, if the user agrees, stores the number of its
 * last page. list_beamm refreshes the company's data, walks the assets by number and hands each
 * card to print_asset, which replays the movements from the opening values and prints the standing
 * after each. One set of values is carried from row to row, so a row that is skipped or taken out
 * of order would falsify those below it. store_last_page runs after the report has finished.
 */
#include "norvo/accounting/assets/asset_prints.h"

#include "common/assets.h"
#include "common/meanwhile.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/BEAM.h"
#include "norvo/accounting/assets/asset.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"

#include <algorithm>

namespace norvo {

using namespace layouts::BEAM;
using Register = decltype(Report(layout));

// With the values as they are after it.
static void prCesrow(Register& report, const rules::AssetValues& values)
{
    // Completes the ROBE line that its caller has begun: the band keeps what was set on it before.
    // The movement must already be in the values when this is called.
    auto line = report.band(ROBE);
    report.print(
        line.set(value, values.updated).set(fund, values.depreciated).set(residual, values.residual()));
}

// A line for each kind; the fund grows from line to line.
static void print_depreciation(Register& report, const AssetMovement& movement, rules::AssetValues& values)
{
    const rules::DepreciationRates rates = rates_of(movement);
    const rules::DepreciationShares shares = rules::booked_shares(rates, movement[DBRC::amount]);
    auto line = report.band(ROBE);
    // The ordinary share is moved with the rates and yields the shortfall; the other shares follow
    // as plain depreciation, without rates, so the shortfall is reckoned once.
    const rules::Shortfall shortfall = values.move(lcem::depreciation, rates, shares.ordinary);
    line.set(rate, rates.ordinary).set(share, shares.ordinary);
    line.set(lost_rate, shortfall.rate).set(lost, shortfall.amount);
    prCesrow(report, values);

    const auto print_share
        = [&](std::string_view name, const rules::Dec& its_rate, const rules::LireEuro& amount) {
              // With 10 percent ordinary and 10 anticipated, the total of 20 is above 10 and a
              // second line is printed; accelerated, at zero, gets none. Where the total is not
              // above the ordinary rate, the first line stands alone.
              if (its_rate.sign() == 0 || rates.total().compare(rates.ordinary) <= 0)
                  return;
              values.move(lcem::plain_depreciation, {}, amount);
              // The band still holds the shortfall of the first line, which would be printed again
              // if it were not emptied.
              line.set(label, name).set(rate, its_rate).set(share, amount).set(lost_rate, {}).set(lost, {});
              prCesrow(report, values);
          };
    print_share("Anticipato", rates.anticipated, shares.anticipated);
    print_share("Accelerato", rates.accelerated, shares.accelerated);
}

static void print_asset(Register& report, const Asset& asset)
{
    const auto& head = asset.head;
    auto values = opening_values(head[DBCE::depreciable], head[DBCE::fiscal_rate]);
    report.print(report.band(HDB2).fill(head).set(category_name, category_title(head[DBCE::category])));
    // Set after the asset's own title is printed and emptied after its last row, so that the
    // heading does not go on naming it.
    report.band(HDBE).set(continued, std::to_string(asset.number()) + " · " + head[DBCE::description]);
    auto line = report.band(ROBE);
    line.clear();
    // The purchase is not among the rows: its line is made from the head, with the opening value
    // as the amount moved.
    line.set(RCDT, head[DBCE::bought_on]).set(RCCA, lcem::purchase).set(label, "");
    line.set(RCND, head[DBCE::document]).set(moved, values.updated);
    prCesrow(report, values);
    for (const AssetMovement& movement : asset.rows) {
        line.clear();
        line.fill(movement);
        if (movement[DBRC::kind] == lcem::depreciation) {
            print_depreciation(report, movement, values);
        } else {
            line.set(moved, movement[DBRC::amount]);
            apply_movement(values, movement);
            prCesrow(report, values);
        }
    }
    report.band(HDBE).set(continued, "");
}

// In spring it is last year's register that is printed, with what was sold then.
static bool left_in_earlier_years(const Asset& asset)
{
    // A single movement on or after the first open day keeps a disposed asset in the register. One
    // without any rows counts as gone.
    return is_disposed_of(asset.head) && std::ranges::none_of(asset.rows, [](const AssetMovement& movement) {
        return movement[DBRC::date] >= first_open_day();
    });
}

static Result store_last_page(int before, int page)
{
    // The status is read again inside the transaction and compared with the number that printing
    // began from: if that was 40 and 43 is stored now, the new number is refused. Both returns
    // before the write leave the stored number as it was.
    Transaction transaction;
    if (const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status); !read.ok())
        return read;
    if (company_status()[SYST::last_asset_page] != before)  // a colleague's pages have the same numbers
        return refusal::printed_data_changed;
    company_status().set(SYST::last_asset_page, page);
    const Result written = ZRTWrite_Systatus(zrt_udp.status);
    return written.ok() ? transaction.commit() : written;
}

Result list_beamm(const BEAM::Options& wanted)
{
    if (const Result read = refresh_company(); !read.ok())
        return read;
    Report report(layout, {.steps = get_num_in_file(DBCE::code)});
    if (!report)
        return 0;
    report.set_selection(Selection().add("Numero", wanted.numbers).add("Categoria", wanted.categories));
    // Read after refresh_company and kept: the heading is given this number, and store_last_page
    // compares with it.
    const int pages_before = company_status()[SYST::last_asset_page];
    report.band(HDBE).set(fiscal_heading,
        fill_intestazione_fiscali(
            report, MGetString(text_id::LBEA), pages_before, rules::settings().year().end));
    auto heads = scan_from(DBCE::by_number(wanted.numbers.from));
    for (const auto& head : report.walk(heads)) {
        if (!wanted.numbers.holds(head[DBCE::number]) || !wanted.categories.holds(head[DBCE::category])
            || head[DBCE::bought_on] > rules::settings().year().end)
            continue;
        Asset asset;
        report.fail(read_card(head[DBCE::number], asset));
        leave_out_next_year(asset);
        if (!wanted.long_gone && left_in_earlier_years(asset))
            continue;
        wanted.shared_pages ? report.keep_together(HDB2, ROBE) : report.new_page();
        print_asset(report, asset);
    }
    const int last_page = report.page_number();
    const bool has_pages = report.has_printed();
    // The order matters: the question comes last, so it is not put for a report that did not
    // finish, that printed nothing, or whose pages are not numbered by the program. Declining is
    // no failure.
    const bool stores = report.finish() && has_pages && is_on(program_option::numbers_statutory_pages)
        && work_is_agreed(MGetString(text_id::SRBA), "&Registra");
    return stores ? store_last_page(pages_before, last_page) : Result();
}

}
