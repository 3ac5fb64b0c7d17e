// Units as lists write them: "Kg.", "pezzi", "conf.".
#pragma once

#include "rules/row_values.h"

#include <string>
#include <string_view>

namespace norvo {

// That of the article's own which is meant; else what was typed, in capitals.
std::string unit_called(std::string_view typed, const rules::Units& article);

}
