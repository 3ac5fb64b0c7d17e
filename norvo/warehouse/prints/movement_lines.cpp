/*
 * Prints the rows of one movement, each with its order, its quantities in and out and its amount,
 * then their total. print_movement_rows() goes through the card already read, looks up the article
 * of each row, and has print_lots() add the lots given for that row's number.
 */
#include "norvo/warehouse/prints/movement_lines.h"

#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/letter.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "records/DBMG.h"
#include "rules/evasion.h"
#include "rules/money.h"

namespace norvo {

using namespace layouts::LIMV;

static std::string order_of(RecordView<DBRM::Stored> row)
{
    // A row's reference holds the order and whether it is a purchase, which decides the archive to
    // read. Without an order, or with one that has no number, the cell stays empty.
    const auto [order, is_purchase] = rules::OrderReference::stored(row[DBRM::order]);
    if (order == 0)
        return "";
    const std::int32_t number = is_purchase ? record_by_id<DBAQ::Stored>(order)[DBAQ::number]
                                            : record_by_id<DBOR::Stored>(order)[DBOR::number];
    return number == 0 ? "" : (is_purchase ? "OF " : "OC ") + std::to_string(number);
}

// Lots are counted in the article's first unit, also under a row in boxes.
static void print_lots(MovementSheets& report, const Lots& lots, const std::string& unit)
{
    for (const LotEntry& entry : lots)
        report.print(report.band(LOMV).set(
            lot, lot_in_words(entry) + " · " + joined_words({figure_in_words(entry.quantity), unit}, " ")));
}

void print_movement_rows(MovementSheets& report, const WholeCard<DBMV::Stored, DBRM::Stored>& movement,
    const std::map<int, Lots>& lots)
{
    const bool with_vat = is_on(program_option::statistics_with_vat);
    auto line = report.band(RORM);
    auto total = report.band(FORM);
    // The list prints many movements on one report, so the sums have to start afresh for each.
    total.clear();
    for (const auto& row : movement.rows) {
        const Sides sides = sides_of(movement.head, row[DBRM::quantity].typed());
        const rules::LireEuro value = row[with_vat ? DBRM::value_with_vat : DBRM::unit_value];
        const auto article = find_record(DBMG::by_code(row[DBRM::article]));
        line.fill(row).set(description, article[DBMG::description]);
        line.set(ordered_by, order_of(row)).set(loaded, sides.loaded).set(unloaded, sides.unloaded);
        // When the report takes no more lines, the total is skipped too: it would cover just part
        // of the rows.
        if (!report.print(line.set(RMVA, value).set(amount, row[DBRM::quantity].at(value))))
            return;
        // Added from the printed cell, so that the total agrees with the amounts above it.
        total.add(amount, line[amount]);
        if (const auto its = lots.find(row[DBRM::row]); its != lots.end())
            print_lots(report, its->second, article[DBMG::unit]);
    }
    if (!movement.rows.empty())
        report.print(total);
}

}
