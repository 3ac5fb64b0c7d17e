// The parts of a master record that each company, or each of its warehouses, has for itself: balances, stock.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <span>

namespace database {

struct Area {
    std::uint16_t begin;  // in the record
    std::uint16_t length;
    bool of_warehouse;  // else of a company
};

// None for most archives.
std::span<const Area> areas_of(Code archive);

}
