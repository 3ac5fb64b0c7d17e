/*
 * Keeps the quantities on the cards of lots in step with the movements of lots, and ties those
 * movements to the stock movements they belong to. A changed movement is posted as the difference
 * between its two versions, summed by lot, and on-hand stock is worked out anew from the totals.
 * The other functions find the lots through the stock movement's number to rename, read or delete
 * them, or hand part of them over to another movement.
 */
#include "database/postings/lots.h"

#include "common/errors-warehouse.h"
#include "records/SYST.h"
#include "rules/evasion.h"

#include <map>

namespace database {

using rules::Dec;

static void work_out_on_hand(Record<DBLO::Stored>& lot)
{
    lot.set(DBLO::on_hand, lot[DBLO::loaded] - lot[DBLO::unloaded]);
}

void post_lot(Books&, const Record<DBLO::Stored>*, Record<DBLO::Stored>* after)
{
    if (after)
        work_out_on_hand(*after);
}

// The row of the stock's movement tells whether its goods have moved since the count.
static bool moves_count(Books& books, const LotMovement& movement, const Filed<DBLO::Stored>& lot)
{
    // The first row with this lot decides. Only a movement dated on the day of the count needs the
    // look into the stock's row, and a row tied to no stock movement never counts.
    const auto row = std::ranges::find_if(
        movement.rows, [&](const auto& one) { return one[DBRT::lot] == lot[DBLO::number]; });
    if (movement.head[DBML::date] != lot[DBLO::counted_on] || row == movement.rows.end()
        || (*row)[DBRT::movement] == 0)
        return false;
    const auto moved = books.find(DBRM::by_head((*row)[DBRT::movement], (*row)[DBRT::movement_row]));
    return moved && (*moved)[DBRM::since_count];
}

void post_lot_movement(Books& books, const LotMovement* before, LotMovement* after)
{
    struct Change {
        Dec loaded;
        Dec unloaded;
    };
    // The old version is taken out and the new one put in before any card is read. An unloading
    // cut from 5 to 3 gives -5 + 3 = -2, and a lot dropped from the movement gets its whole
    // quantity back. Each version uses its own kind, so a load turned into an unloading corrects
    // both totals.
    std::map<std::int32_t, Change> changes;
    const auto count = [&changes](const LotMovement& movement, int sign) {
        const auto side = movement.head[DBML::kind] == DBML::load ? &Change::loaded : &Change::unloaded;
        for (const auto& row : movement.rows) {
            Dec& sum = changes[row[DBRT::lot]].*side;
            sum = sign < 0 ? sum - row[DBRT::quantity] : sum + row[DBRT::quantity];
        }
    };
    if (before)
        count(*before, -1);
    if (after)
        count(*after, 1);

    const bool limited = books.status()[SYST::checks_lot_stock];
    for (const auto& [number, change] : changes) {
        auto lot = books.read<DBLO::Stored>(number);
        if (!lot)
            continue;
        if ((before && moves_count(books, *before, *lot)) || (after && moves_count(books, *after, *lot)))
            lot->add(DBLO::counted, change.loaded - change.unloaded);
        lot->add(DBLO::loaded, change.loaded).add(DBLO::unloaded, change.unloaded);
        work_out_on_hand(*lot);
        // Refuses only a change that itself lowers the stock, so a lot already below zero can
        // still be loaded. A load cut by 5 has -5 loaded against 0 unloaded, and is refused as
        // goods that have left; an unloading of 5 too many, as a lot too small. On-hand stock must
        // be worked out before this test.
        if (limited && change.unloaded.compare(change.loaded) > 0 && (*lot)[DBLO::on_hand].sign() < 0)
            Books::refuse(change.loaded.sign() < 0 ? refusal::lot_has_left : refusal::lot_too_small);
        books.write(*lot);
    }
}

void name_after_movement(Record<DBML::Stored>& head, RecordView<DBMV::Stored> movement)
{
    head.set(DBML::date, movement[DBMV::date]).set(DBML::party, movement[DBMV::party]);
    head.set(DBML::note_number, movement[DBMV::note_number]).set(DBML::note_date, movement[DBMV::note_date]);
    head.set(DBML::invoice_number, movement[DBMV::invoice_number]);
    head.set(DBML::invoice_date, movement[DBMV::invoice_date]);
}

void rename_lots_of_movement(Books& books, RecordView<DBMV::Stored> movement)
{
    // One row is enough, since it names its head; without any row there is nothing to rename.
    const auto row = books.find(DBRT::by_movement(movement[DBMV::number]));
    if (auto head = row ? books.read<DBML::Stored>((*row)[DBRT::head]) : std::nullopt) {
        name_after_movement(*head, movement);
        books.write(*head);
    }
}

std::optional<LotMovement> lots_of_movement(Books& books, std::int32_t stock_movement)
{
    const auto row = books.find(DBRT::by_movement(stock_movement));
    return row ? books.read_card<LotMovement>((*row)[DBRT::head]) : std::nullopt;
}

void delete_lots_of_movement(Books& books, std::int32_t stock_movement)
{
    if (const auto lots = lots_of_movement(books, stock_movement))
        books.delete_card(*lots);
}

// Lowers the rows of `lots` in memory only; what is written here is the new card with the part
// taken. `movement` must have its number already, as the new rows refer to it.
void hand_lots_over(Books& books, LotMovement& lots, const WholeCard<DBMV::Stored, DBRM::Stored>& movement)
{
    LotMovement taken;
    taken.head.set(DBML::kind, lots.head[DBML::kind]);
    name_after_movement(taken.head, movement.head);
    for (const auto& row : movement.rows) {
        Dec missing = row[DBRM::fiscal_quantity];
        for (auto& lot : lots.rows) {
            const auto card = books.read<DBLO::Stored>(lot[DBRT::lot]);
            const Dec part = rules::part_of(lot[DBRT::quantity], missing);
            if (part.sign() == 0 || !card || (*card)[DBLO::article] != row[DBRM::article])
                continue;
            // Both sides shrink: a row of 10 that got 6 from one lot asks the next for 4, and what
            // a lot has given is no longer there for later rows.
            missing = missing - part;
            lot.add(DBRT::quantity, -part);
            // The movement and its row are what `moves_count` looks up to learn whether the goods
            // moved since the count.
            taken.rows.emplace_back()
                .set(DBRT::lot, card->id)
                .set(DBRT::quantity, part)
                .set(DBRT::movement, movement.number())
                .set(DBRT::movement_row, row[DBRM::row])
                .set(DBRT::by_expiry, lot[DBRT::by_expiry]);
        }
    }
    if (!taken.rows.empty())
        books.write_card(taken);
}

}
