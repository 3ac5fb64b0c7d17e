// Article codes as EAN-13: thirteen digits, the last one a check digit.
#pragma once

#include <span>
#include <string>
#include <string_view>

// Of the first twelve digits.
char ean13cksm(std::string_view digits);
bool is_ean13(std::string_view code);
// Which is printed with hyphens or blanks, as in 978-88-01-00001-6. Blank where the text is none.
std::string ean13_in(std::string_view text);
// Turns a code in its field of 16 into EAN-13: the first twelve digits, with zeros before a shorter code, and
// their check digit. Answers 0, or -1 for a blank code.
int normalcode(std::span<char, 16> code);
// 1 for a text without letters and signs up to its first blank, and nothing behind that; also for a blank
// one.
int velto_isnumber(std::string_view text);
// The same when there are only digits; else -1.
int normalcode_if_is_number(std::span<char, 16> code);
