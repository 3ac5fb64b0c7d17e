// Which of several amounts make up a sum, where nothing but the amounts can tell.
#pragma once

#include "rules/decimal.h"

#include <vector>

namespace rules {

// What each of them has of it. The first ones that give it to the cent are meant; those after the first
// `likely` ones only if it can't be without them. Where none do, the first ones have it as far as it reaches.
std::vector<Dec> made_up_of(const std::vector<Dec>& amounts, std::size_t likely, const Dec& sum);
// The same where the sum has each of them whole or not at all, and maybe costs: if none give it to the cent,
// the likely ones that leave the least are meant. Where that is more than a tenth of it, others are so beside
// them, or else in their place, if they leave less than that.
std::vector<Dec> made_up_with_costs(const std::vector<Dec>& amounts, std::size_t likely, const Dec& sum);

}
