// Fixed decimals that needed more bytes than their place has, and so lost their highest digits.
#pragma once

#include <cstdint>

std::int64_t numbers_cut();  // on this thread so far
