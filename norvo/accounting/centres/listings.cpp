/*
 * Prints the archives of the centres as lists of heads with their rows. Each list walks its
 * archive in the order asked for, passes over the records outside the selection, prints the head
 * and then scans the rows that belong to it. A scan of rows that fails is handed to the report, so
 * that an incomplete list doesn't pass for a full one. The list of movements also adds up amounts,
 * from rows to movement and from movements to the end of the print.
 */
#include "norvo/accounting/centres/listings.h"

#include "database/records.h"
#include "layouts/MVCC.h"
#include "layouts/PLCA.h"
#include "layouts/PRRI.h"
#include "norvo/accounting/accounts.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "records/DBCA.h"
#include "records/DBDR.h"
#include "records/DBMC.h"
#include "records/DBRB.h"
#include "records/DBRF.h"
#include "records/DBRH.h"
#include "records/TBCC.h"
#include "records/TBCR.h"

namespace norvo {

static std::string name_of_centre(std::string_view code)
{
    return find_record(TBCR::by_code(code))[TBCR::CRDE];
}

// ---- Templates and aggregations

static Selection in_words(const PRRI::Options& wanted)
{
    return Selection().add("Codice", wanted.codes).add("Numero", wanted.numbers);
}

static void list_splits(const PRRI::Options& wanted)
{
    using namespace layouts::PRRI;
    Report report(layout, {.steps = get_num_in_file(DBDR::code)});
    if (!report)
        return;
    report.set_selection(in_words(wanted));
    // The scan gets just the lower bound of the range that it is ordered by. The upper bound, and
    // the whole of the other range, are tested for each record below: with codes B to D it starts
    // at B, and E is passed over.
    auto splits = scan_from(wanted.order == ::PRRI::Order::number ? DBDR::by_number(wanted.numbers.from)
                                                                  : DBDR::by_code(wanted.codes.from));
    for (const auto& split : report.walk(splits)) {
        if (!wanted.numbers.holds(split[DBDR::number]) || !wanted.codes.holds(split[DBDR::DRCD]))
            continue;
        // Asked for before the head is printed, so that the head isn't left at the foot of a page
        // without a row.
        report.keep_together(RRRI, RRRH);
        report.print(report.band(RRRI).fill(split));
        auto rows = scan(DBRH::by_split(split[DBDR::number]));
        for (const auto& row : rows)
            report.print(report.band(RRRH).fill(row).set(name, name_of_centre(row[DBRH::RHCC])));
        // Known only after the loop, since a failed scan ends it just as the last row does.
        report.fail(rows.result());
    }
    report.finish();
}

static void list_aggregations(const PRRI::Options& wanted)
{
    using namespace layouts::PLCA;
    Report report(layout, {.steps = get_num_in_file(DBCA::code), .session = PRRI::Options::code});
    if (!report)
        return;
    report.set_selection(in_words(wanted));
    // As with the templates, one range sets the start and both are tested in the loop.
    auto aggregations = scan_from(wanted.order == ::PRRI::Order::number ? DBCA::by_number(wanted.numbers.from)
                                                                        : DBCA::by_code(wanted.codes.from));
    for (const auto& aggregation : report.walk(aggregations)) {
        if (!wanted.numbers.holds(aggregation[DBCA::number]) || !wanted.codes.holds(aggregation[DBCA::CZCD]))
            continue;
        report.keep_together(RLCA, RRCA);
        report.print(report.band(RLCA).fill(aggregation));
        auto rows = scan(DBRF::by_aggregation(aggregation[DBCA::number]));
        for (const auto& row : rows)
            report.print(report.band(RRCA).fill(row).set(name,
                row.blank(DBRF::RFCA) ? name_of_centre(row[DBRF::RFCC])
                                      : find_record(DBCA::by_code(row[DBRF::RFCA]))[DBCA::description]));
        report.fail(rows.result());
    }
    report.finish();
}

void list_prri_cr(const PRRI::Options& wanted)
{
    wanted.archive == PRRI::Archive::splits ? list_splits(wanted) : list_aggregations(wanted);
}

// ---- Movements

static Scan<DBMC::Stored> movements_in_order(const MVCC::Options& wanted)
{
    // One range limits the scan, by the order chosen. The other has no part in it, which is why
    // is_wanted() tests both.
    return wanted.order == MVCC::Order::date ? scan_range(DBMC::by_date, wanted.dates)
                                             : scan_range(DBMC::by_number, wanted.numbers);
}

static bool is_wanted(RecordView<DBMC::Stored> movement, const MVCC::Options& wanted)
{
    // The reason is compared by its beginning: "1" also lets "10" and "12" pass, and an empty one
    // lets all pass.
    return wanted.numbers.holds(movement[DBMC::number]) && wanted.dates.holds(movement[DBMC::date])
        && movement[DBMC::reason].starts_with(wanted.reason) && wanted.conditions.pass(movement);
}

void list_movcentridicosto(const MVCC::Options& wanted)
{
    using namespace layouts::MVCC;
    Report report(layout, {.steps = get_num_in_file(DBMC::code)});
    if (!report)
        return;
    report.set_selection(Selection()
                             .add("Movimenti", wanted.dates)
                             .add("Numero", wanted.numbers)
                             .add("Causali che iniziano con " + wanted.reason, !wanted.reason.empty())
                             .add(wanted.conditions));
    // These two bands are filled anew for each row and each movement, rather than made each time.
    auto line = report.band(RDRB);
    auto total = report.band(TOMC);
    auto movements = movements_in_order(wanted);
    for (const auto& movement : report.walk(movements)) {
        if (!is_wanted(movement, wanted))
            continue;
        // The date of the document is shown as 0 where the movement has no document, whatever the
        // date field holds.
        report.print_heading(
            report.band(ROMC)
                .fill(movement)
                .set(reason_name, find_record(TBCC::by_code(movement[DBMC::reason]))[TBCC::description])
                .set(MCDD, movement.blank(DBMC::document) ? 0 : movement[DBMC::document_date])
                .set(party_name, account_state(movement[DBMC::party]).name),
            RDRB, TOMC);
        // The band still has the sums of the movement before. Without this, movements of 100 and
        // 40 would show 100 and 140.
        total.clear();
        auto rows = scan(DBRB::by_head(movement[DBMC::number]));
        for (const auto& row : rows) {
            // Both names are set for each row, so none is left over from the row before.
            line.fill(row).set(centre_name, name_of_centre(row[DBRB::centre]));
            report.print(line.set(account_name, account_state(row[DBRB::account]).name));
            // The amount is read from the printed line, so the line must be filled first.
            total.add_up(line, RBIM);
        }
        report.fail(rows.result());
        report.print(total);
        // The final total grows by whole movements, and so has to take this one before the next
        // clears it.
        report.band(MCFO).add_up(total, RBIM);
    }
    // A selection that finds nothing gets no final total.
    if (report.has_printed())
        report.print(MCFO);
    report.finish();
}

}
