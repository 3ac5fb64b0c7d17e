// Countries under the numbers of the program that receives the books.
#pragma once

#include <cstdint>

// From places in the lists of our cards; what isn't in them gets a number too.
std::int32_t convert_iso(
    std::int32_t country);  // of the EU's, for companies, payees, customers and suppliers
std::int32_t convert_iso_paese(std::int32_t country);  // of the EU's, for goods
std::int32_t convert_nazione(std::int32_t country);    // of all, in the list of earlier installations
