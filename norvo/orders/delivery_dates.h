// When goods can be promised to a customer: today if they are in stock, else when enough of them have come
// from the suppliers.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <string_view>
#include <vector>

namespace norvo {

struct GoodsToCome {
    DayNumber date = 0;
    std::int32_t order = 0;  // its internal number
    std::int32_t row = 0;
    rules::Dec quantity;
};
// What the orders to suppliers still have to bring of an article, by date and order, undated goods last.
std::vector<GoodsToCome> get_list_aq_consegne(std::string_view article);

// 0 when the open purchases don't cover the quantity. The steps are written into a file in the program's
// folder, where that is possible.
DayNumber get_data_consegna_vantor(std::string_view article, const rules::Dec& wanted,
    const rules::Dec& in_stock, const rules::Dec& committed);

}
