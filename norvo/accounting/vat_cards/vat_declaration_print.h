// The declarations of the table of VAT forms, line by line as the official form has them.
#pragma once

#include "kt4/base/date.h"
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

// As forms with a box for each character take it: a blank before every one.
std::string string_2_IVAstring(std::string_view text);
std::string fixed_2_IVAstring(const rules::Dec& figure);
std::string num_2_IVAstring(std::int32_t number);
std::string date_2_IVAstring(DayNumber day);  // day, month and year in eight digits

}
