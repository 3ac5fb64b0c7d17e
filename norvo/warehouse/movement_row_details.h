// What a movement's row has beside its columns: references, VAT, the agent.
#pragma once

#include <cstdint>

namespace norvo {

class Row;

// In a window over the card. With a reason they are only shown, and who types is told it.
void edit_row_details(Row& row, int kind, std::int32_t locked);

}
