// How the company numbers and writes its codes, and the accounts that postings take by themselves.
#pragma once

#include <cstdint>
#include <string_view>

// These settings belong to the company, or to all companies that share the archive. They stand in the
// session's copies of the status and the common data, which whoever changes one writes back. Setting answers
// the value.
std::int32_t get_current_hSEAU();  // accounts get their dots by themselves
std::int32_t get_current_hNMAS();  // digits of an account's first level
std::int32_t get_current_hNCON();  // and of its second
std::int32_t get_current_hULMG();  // the last article's number
std::int32_t get_current_hULFO();  // the last customer's or supplier's
std::int32_t set_current_hSEAU(std::int32_t value);
std::int32_t set_current_hNMAS(std::int32_t value);
std::int32_t set_current_hNCON(std::int32_t value);
std::int32_t set_current_hULMG(std::int32_t value);
std::int32_t set_current_hULFO(std::int32_t value);

// The account's place among the summary accounts of customers (1 to 5) and suppliers (6 to 10); 0: none of
// them.
int testfixcf(std::string_view account);
// 0 for a sub-account that people may post on, else -2068.
std::int32_t cpartck(std::string_view account);
