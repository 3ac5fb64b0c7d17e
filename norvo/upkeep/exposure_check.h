// What every customer and supplier owes is added up anew from open items, bills and delivery notes. Cards
// that say otherwise are corrected, and a file in the program's folder lists them.
#pragma once

#include "kt4/base/error.h"

#include <functional>
#include <string>
#include <string_view>

namespace norvo {

struct ExposureCheck {
    int corrected = 0;     // cards
    int passed_over = 0;   // that somebody was changing
    std::string log = {};  // a line for each amount that differed
};

// `step` hears each card's code, and may stop the check. A card that can't be added up or written stays as it
// is; the first such failure is answered once the others are checked.
Result check_exposures(ExposureCheck& check, const std::function<bool(std::string_view party)>& step);

}

void verifica_esposizione_CF();  // for a person
