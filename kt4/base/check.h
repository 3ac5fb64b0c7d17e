// What a field takes: each key, the whole text on leaving, and how a text is completed before that.
//
// Fields name their checks by number, 1 to 64. The built-in ones are there from the start; the program adds
// its own. A number without check takes everything.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <variant>

struct re_pattern_buffer;

namespace field_check {
inline constexpr int integer = 1;
inline constexpr int unsigned_integer = 2;
inline constexpr int decimal = 3;
inline constexpr int unsigned_decimal = 4;
inline constexpr int date = 5;
inline constexpr int time = 6;

inline constexpr Result bad_date = error_code(Package::check, -5);
inline constexpr Result too_large = error_code(Package::check, -6);
inline constexpr Result bad_time = error_code(Package::check, -7);
}

// A regular expression over the program's one-byte characters.
class Pattern {
public:
    // One that can't be read is reported on the error output and takes every text, but no single character.
    explicit Pattern(std::string_view expression);
    bool covers(std::string_view text) const;
    bool finds(char character) const;

private:
    std::shared_ptr<re_pattern_buffer> m_compiled;
};

struct CharacterSet {
    std::string characters;
};

// Answers the character to insert, possibly another one, or a negative refusal.
using CharacterProcedure = int (*)(std::intptr_t data, int argument, int character);
using SyntaxProcedure = Result (*)(std::string_view text, int argument);

using CharacterCheck = std::variant<std::monostate, CharacterProcedure, CharacterSet, Pattern>;
struct SyntaxCheck {
    std::variant<std::monostate, SyntaxProcedure, Pattern> check;
    std::int32_t error = 0;  // answered for every refusal; 0 leaves the check's own
};
struct AdjustProcedures {
    void (*complete)(std::string& text) = nullptr;  // of a typed text, on leaving
    // Of the stored value, by the command key with which the field was left.
    Result (*command)(int command, std::span<std::byte> value) = nullptr;
    bool keeps_blanks = false;  // those of a pasted text; otherwise they only part it into groups
};

// Back to the built-in checks.
void CKOpen();

// Install a check and hand out the one before, unless that is null. A number outside 1 to 64 is a
// bad_argument.
Result CKSetByCharCheck(int number, CharacterCheck check, CharacterCheck* old = nullptr);
Result CKSetSyntaxCheck(int number, SyntaxCheck check, SyntaxCheck* old = nullptr);
Result CKSetAdjustProc(int number, AdjustProcedures procedures, AdjustProcedures* old = nullptr);

int CKFieldByChar(int number, std::intptr_t data, int argument, int character);
Result CKFieldSyntax(int number, std::string_view text, int argument = 0);
// Brings a text that is being left into the form that the checks and conversions read: amounts and dates as
// below, then what the program installed.
void CKFieldAdjust(int number, std::string& text);
Result CKFieldAdjust(int number, int command, std::span<std::byte> value);
bool CKKeepsBlanks(int number);  // so does a field without check

// An amount typed as it is shown: 1.234,56 is 1234,56. Other texts with several separators stay, to be
// refused.
std::string plain_amount(std::string_view typed);
// The points of 1.200 and 1.200.000 part thousands; every other one is the comma.
std::string without_points(std::string_view typed);
// A date typed with separators: 1/2/12 is 010212, and 1/2 is 0102.
std::string plain_date(std::string_view typed);
int month_called(std::string_view name);  // 2 for "feb" or "Febbraio"; 0 for no month
// A month by itself as its last day: 9/2026, 09/26, 2026-09, set-26 and "settembre 2026" are 30/9. What can
// be a day, as 9/11, and any other text stay; but a day of 32 is one of 2032.
std::string last_day_of_month(std::string_view typed);
// An hour as people write it, in digits: 9, 830, 8.30 and 8:30 are 0900 and 0830.
std::string plain_time(std::string_view typed);

Result CKTimeSyntax(
    std::string_view text, int argument = 0);  // hours, minutes and perhaps seconds of a day, or nothing
// A date of the calendar, or nothing, as digits; leaves it in the date record.
Result CKDateSyntax(std::string_view text, int argument = 0);
int CKSignedByChar(std::intptr_t data, int argument, int character);
