// An amount as a person types it: into a field, or to look for what the field holds.
#pragma once

#include "kt4/base/record.h"

#include <string>
#include <string_view>

// Without the points that part thousands. 1.200 is more than a thousand whatever decimals a firm keeps; only
// an exchange rate of 1.085 is little more than one. Any other point is the comma.
std::string typed_amount(std::string_view typed, std::uint16_t type, Kt2DisplayItem shown);
bool is_exchange_rate(std::uint16_t type, Kt2DisplayItem shown);
// What 1.250 would be with a comma, where it could be: 1,250 in a field of more than two decimals. Else
// empty.
std::string with_comma_instead(
    std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length);
// How many decimals such a value keeps of those that are typed.
int kept_decimals(std::uint16_t type, Kt2DisplayItem shown, std::size_t length);
// What is left of a figure that has more of them: 0,02 of 0,0245. Empty when all of it is kept, and for what
// is no plain figure.
std::string rounded_amount(
    std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length);
// Whether the locale says how many there are, rather than the value's own description
bool has_chosen_decimals(std::uint16_t type, Kt2DisplayItem shown);
