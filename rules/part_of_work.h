// Work that was ordered at a lump sum is charged as it goes on: by quantity, as half of it, or by an amount.
#pragma once

#include <string_view>

namespace rules {

// The unit of a part that has an amount, whatever its article's is (stato di avanzamento lavori). The pieces
// of one are its share of the whole.
inline constexpr std::string_view part_of_work = "SAL";

}
