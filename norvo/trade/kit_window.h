// Asks how many kits go into a card.
#pragma once

#include "rules/decimal.h"

#include <optional>
#include <string_view>

namespace norvo {

std::optional<rules::Dec> ask_kit_count(std::string_view description);  // nothing: cancelled

}
