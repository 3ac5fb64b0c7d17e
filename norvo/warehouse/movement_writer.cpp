/*
 * Gathers rows in memory and stores them in cards under copies of one head, each as soon as it is
 * full; finish() has to come last, for the remainder.
 */
#include "norvo/warehouse/movement_writer.h"

#include "database/postings/movements.h"
#include "database/records.h"
#include "norvo/trade/table_values.h"

#include <utility>

namespace norvo {

using namespace rules;

static constexpr std::size_t rows_per_movement = 50;

Result MovementWriter::add(
    const Filed<DBMG::Stored>& article, const Dec& quantity, const LireEuro& cost, Lots lots)
{
    Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    rows.push_back(database::movement_row(article, quantity, cost, rate));
    // Lots name their row by its place in the card, from 1, so the row must be in before they are
    // noted.
    if (!lots.empty())
        lots_of_rows.push_back({static_cast<int>(rows.size()), article[DBMG::MGCD], std::move(lots)});
    return rows.size() < rows_per_movement ? Result(0) : finish();
}

Result MovementWriter::finish()
{
    if (rows.empty())
        return written;
    WholeCard<DBMV::Stored, DBRM::Stored> movement;
    movement.head = head;
    // Both lists are emptied before storing, so the next card counts its rows from 1 again.
    movement.rows = std::exchange(rows, {});
    const std::vector<RowWithLots> with_lots = std::exchange(lots_of_rows, {});
    Result result = add_card(movement);
    if (result.ok() && !with_lots.empty())
        result = manage_mv2lotti(movement.head, with_lots);
    return result.ok() ? Result(++written) : result;
}

}
