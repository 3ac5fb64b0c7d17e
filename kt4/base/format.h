// Texts made of values.
#pragma once

#include <string>

// Sets a separator between groups of digits, counted from the right. `sign` characters at the start and
// `tail` ones at the end (the decimals with their separator) stay out of it.
void NumberFormat(std::string& text, int sign, int tail, int group, char separator);
// The same by the locale, for a number with or without sign and decimals.
std::string grouped(std::string number);
