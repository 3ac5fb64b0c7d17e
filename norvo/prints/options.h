// What the options of panels are made of. The generated headers panels/XXXX.h use these.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/date.h"
#include "norvo/cards/conditions.h"
#include "norvo/prints/range.h"
#include "rules/decimal.h"

#include <array>
#include <cstdint>
#include <string>

namespace norvo {

// A check box for each value of `Item`, which count from 1.
template <class Item, std::size_t count> struct Checks {
    std::array<bool, count> checked {};

    bool has(Item item) const { return has(static_cast<int>(item)); }
    bool has(int number) const { return number >= 1 && number <= int {count} && checked[number - 1]; }
    bool operator==(const Checks&) const = default;
    bool& operator[](Item item) { return checked[static_cast<std::size_t>(item) - 1]; }
};

}
