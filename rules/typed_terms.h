// Documents, quotes and orders keep book of what a person has typed over a proposal. The first bit says so:
// without it a program has written the head or the row, and a blank may mean that it knew no better.
#pragma once

#include <cstdint>

namespace rules {

inline constexpr std::uint32_t typed_terms_are_known = 0x1;

}
