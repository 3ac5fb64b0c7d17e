// Nations as the program's lists number them.
#pragma once

#include <cstdint>

namespace norvo {

inline constexpr int outside_union = 30;

// The place in the list of the European Union's country codes that belongs to a place in the list of nations.
int iso_place(std::int64_t nation);

}
