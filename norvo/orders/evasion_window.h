// Evading an order from its card: its open rows, and those chosen from the customer's other orders, go into a
// new document or movement. The orders change when that is saved.
#pragma once

#include <cstdint>

namespace norvo {

void evade_order(std::int32_t internal_number);  // tells whatever it refuses

// A card that an order may be evaded into is open.
bool is_evading();

}
