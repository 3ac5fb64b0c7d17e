// Which accounts the rows of an entry may name: 0, a refusal or a warning.
#pragma once

#include <cstdint>
#include <string_view>

std::int32_t gencksk(std::string_view account);  // in a general row
// Warns of an account that moves only on the other side; `side` is an entry of the list 'lskm'.
std::int32_t ComeSiMuove(std::string_view account, int side);
std::int32_t ivacksk(std::string_view account, int side);  // in a VAT line
