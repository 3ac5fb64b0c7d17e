// The card of a movement of the centres. One that a journal entry has made is changed through that entry.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

class Row;

std::unique_ptr<CardLogic> new_centre_movement();

std::int32_t NextMCRegNum();  // a proposal: the database gives the number

// A row that is typed, here or as a share of an entry, is no more off the budget than a proposed one.
std::int32_t answer_marks(Row& row);

}
