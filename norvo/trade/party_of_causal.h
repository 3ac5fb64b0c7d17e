// A causal says who is meant by a number that a customer and a supplier both have: goods are bought from
// suppliers and sold to customers, unless they go back.
#pragma once

#include "rules/stock.h"

#include <string>
#include <string_view>

namespace norvo {

// What his code begins with: F or C. Empty: the goods may be anybody's, as those that are given away or
// repaired.
std::string letter_of_party(const rules::Causal& causal);
// Where the party is of the other kind, and no movement yet has such goods of his.
std::string question_about_party(std::string_view party, std::string_view causal);

}
