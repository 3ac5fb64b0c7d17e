// The years of an article in the inventory book: what its closing stock is worth, and how the oldest make
// room.
#pragma once

#include "records/DBIN.h"

#include <vector>

namespace rules {

inline constexpr int inventory_slots = std::ssize(DBIN::years);

// The first year in the book, and the last one that is closed.
struct InventoryYears {
    int first = 0;
    int last = 0;

    int open() const { return last + 1; }
    bool is_full() const { return open() - first >= inventory_slots; }  // the open one has no place
    int offsanno(int year) const { return std::clamp(year - first, 0, inventory_slots - 1); }
    int open_slot() const { return offsanno(open()); }
};

// What was left at the end of one year is worth; never below 0.
struct YearValue {
    int slot = 0;
    LireEuro average_cost;  // of a piece, among what the year began with and what it loaded
    LireEuro last_cost;     // of a piece, in the latest year that has one
    LireEuro lifo;
    LireEuro fifo;
    LireEuro at_average_cost;
    LireEuro at_last_cost;
};

// Each of the years that ended with stock, without a gap, up to that slot; none when it has no stock itself.
// A year without an average cost takes that of the one before. One that doesn't say what it began with began
// with what the one before had left.
std::vector<YearValue> value_years(RecordView<DBIN::Stored> card, int slot);

// The years move down by so many places; the last one that leaves is merged into the first that stays.
void roll_years(Record<DBIN::Stored>& card, int by);

}
