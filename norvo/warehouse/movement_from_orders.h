// A movement's card takes the open rows of an order. The order changes only when the movement is written.
#pragma once

#include "records/DBAQ.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBRA.h"
#include "records/DBRM.h"
#include "records/DBRO.h"

#include <span>

namespace norvo {

class MovementCard;

// A load from an order to a supplier, any other kind from a customer's; by the number that the company knows
// its orders by. 0, or why nothing was taken.
std::int32_t get_mov_from_ord(MovementCard& card, std::int32_t number);

// Before a save, where open orders of its party await what was typed without them, or the party has some of
// ours, and where rolls of an order were shorter. 0, or why the card can't be saved.
std::int32_t ask_about_orders(MovementCard& card);

// Chosen rows of a customer's order, by its internal number. Each is told what was taken of it, which may be
// less where the company delivers only what it has.
struct WantedRow {
    int row = 0;
    rules::RowQuantity quantity;
    rules::RowQuantity taken = {};
};
// Takes these rows of the order over; 0, or why the card can't.
std::int32_t list_2_mov(MovementCard& card, std::int32_t order, std::span<WantedRow> wanted);

// What any movement takes from an order, in the company's currency; a row comes with its open quantity.
Record<DBMV::Stored> movement_head_of(RecordView<DBOR::Stored> order);
Record<DBRM::Stored> movement_row_of(RecordView<DBOR::Stored> order, RecordView<DBRO::Stored> line);
Record<DBMV::Stored> movement_head_of(RecordView<DBAQ::Stored> order);
Record<DBRM::Stored> movement_row_of(RecordView<DBAQ::Stored> order, RecordView<DBRA::Stored> line);

}
