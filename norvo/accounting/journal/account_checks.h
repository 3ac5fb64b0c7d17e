// Which reason an entry may have, and which accounts its rows may name: 0, a refusal or a warning.
#pragma once

#include <cstdint>
#include <string_view>

std::int32_t ChkCausCont(std::string_view reason, int type);  // a type of 'DBPN'
std::int32_t gencksk(std::string_view account);               // in a general row
// Warns of an account that moves only on the other side; `side` is an entry of the list 'lskm'.
std::int32_t ComeSiMuove(std::string_view account, int side);
std::int32_t ivacksk(std::string_view account, int side);  // in a VAT line
std::int32_t check_on_file(std::string_view account);      // it may have been deleted since it was typed
