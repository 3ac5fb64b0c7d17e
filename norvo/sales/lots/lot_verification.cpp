/*
 * Adds up the movements of each lot and compares the sums with the quantities the lot carries,
 * then adds up the lots of each stock row and compares those with the row. Differences go out
 * through callbacks, and only the first check can write. Results carry three meanings: below zero
 * a failure or a stop, zero agreement, above zero a count of differences.
 */
#include "norvo/sales/lots/lot_verification.h"

#include "database/records.h"
#include "database/transaction.h"
#include "rules/evasion.h"

namespace norvo {

Result each_row_of_lot(std::int32_t lot, const LotRowVisit& visit)
{
    auto rows = scan(DBRT::by_lot(lot));
    for (const auto& row : rows) {
        const auto head = find_record(DBML::by_number(row[DBRT::head]));
        // A failed read ends the walk, since sums made without that row would be wrong. A head
        // that simply isn't there is logged and the walk goes on.
        if (head.failed())
            return head.result;
        if (head)
            visit(head, row);
        else
            Kt2Err(head.result, id("VERL"), {}, 0);
    }
    return rows.result();
}

// Answers 1 when the lot differs from its movements.
static Result compare(RecordView<DBLO::Stored> kept, LotDifference& difference)
{
    // The found record starts as a copy of the kept one, so that storing it changes the three
    // quantities and no other field. Loads of 10 and 5 and an unload of 4 give 15, 4 and 11; a lot
    // that carries 12 on hand then answers 1.
    difference.kept.assign(kept);
    auto& found = difference.found = difference.kept;
    found.set(DBLO::loaded, {}).set(DBLO::unloaded, {});
    const Result walked = each_row_of_lot(kept[DBLO::number], [&](auto head, auto row) {
        found.add(head[DBML::kind] == DBML::load ? DBLO::loaded : DBLO::unloaded, row[DBRT::quantity]);
    });
    if (!walked.ok())
        return walked;
    found.set(DBLO::on_hand, found[DBLO::loaded] - found[DBLO::unloaded]);
    const auto same = [&](const auto& field) { return kept[field] == found[field]; };
    return same(DBLO::loaded) && same(DBLO::unloaded) && same(DBLO::on_hand) ? 0 : 1;
}

// Inside a transaction, so that another user's save is neither reported nor undone.
static Result look_again(std::int32_t id, const LotVerification& verification)
{
    LotDifference difference;
    Result written;
    {
        // The lot is read again by its id, as the one from the scan may be old by now. If it
        // agrees now, or the reading fails, the function leaves without a commit.
        Transaction transaction;
        const auto lot = record_by_id<DBLO::Stored>(id);
        if (const Result differs = lot ? compare(lot, difference) : lot.result; differs <= 0)
            return differs;
        if (verification.corrects)
            written = store_record(difference.found, id);
        if (written.ok())
            written = transaction.commit();
    }
    // Called once the transaction's block is closed, so that printing or a message doesn't hold it
    // open.
    verification.differs(difference, written);
    return 1;
}

Result verifica_lotti(const LotVerification& verification)
{
    std::int32_t differing = 0;
    auto lots = scan(DBLO::by_article());
    for (const auto& lot : lots) {
        if (!verification.goes_on())
            return database::code::cancelled;
        LotDifference difference;
        // This first look is made without a transaction; only a lot that seems to differ is worth
        // one. look_again's answer replaces it, so a lot put right meanwhile adds 0.
        Result differs = compare(lot, difference);
        if (differs > 0)
            differs = look_again(lot.id, verification);
        if (!differs.ok())
            return differs;
        differing += differs.code;
    }
    return lots.result().ok() ? Result(differing) : lots.result();
}

// Movements that a consolidation has taken away say nothing.
static void compare_with_row(std::int32_t movement, int number, const rules::Dec& of_lots,
    const std::function<void(const RowDifference&)>& differs)
{
    const auto row = find_record(DBRM::by_head(movement, number));
    if (row && rules::pieces_of(row).compare(of_lots) != 0)
        differs({find_record(DBMV::by_number(movement)), row, of_lots});
}

Result compare_lots_with_rows(
    const std::function<bool()>& goes_on, const std::function<void(const RowDifference&)>& differs)
{
    // The stock row whose lots are being summed. The scan brings rows of the same place together,
    // so a new place closes the sum before it: 3 and 2 for row 1 of movement 7 are compared as 5
    // when row 2 arrives.
    std::pair<std::int32_t, int> open;
    rules::Dec sum;
    // From 1, as rows with movement 0 belong to no movement of stock.
    auto rows = scan_from(DBRT::by_movement(1));
    for (const auto& row : rows) {
        if (!goes_on())
            return database::code::cancelled;
        const std::pair<std::int32_t, int> place(row[DBRT::movement], row[DBRT::movement_row]);
        if (place != open) {
            compare_with_row(open.first, open.second, sum, differs);
            open = place;
            sum = {};
        }
        sum = sum + row[DBRT::quantity];
    }
    // No further row comes to close the last sum, so it is compared here.
    compare_with_row(open.first, open.second, sum, differs);
    return rows.result();
}

}
