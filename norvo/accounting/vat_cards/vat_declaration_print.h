// The declarations of the table of VAT forms, line by line as the official form has them.
#pragma once

#include "records/TBDP.h"
#include "rules/decimal.h"

namespace norvo {

void print_one_tbdp(std::int32_t number);   // a periodic declaration
void print_one_tbdp2(std::int32_t number);  // the year's communication, in whole euro
bool print_periodic_declaration(const Record<TBDP::Stored>& declared);  // true when it went out whole

// To whole euro.
inline rules::Dec round_euro_valuneuro(const rules::Dec& amount)
{
    return amount.sign() < 0 ? -(-amount).at(0) : amount.at(0);
}

}
