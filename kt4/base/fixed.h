// Fixed decimals: amounts, prices, quantities and percentages, exact to the last digit.
//
// A value of n bytes is a sign and its number of decimals (0 to 15) in byte 0, then the magnitude, least
// significant byte first. Rounding works on the magnitude: a credit note mirrors its invoice. The last
// operand receives the result; one that needs more bytes keeps its low ones and leaves a trace on the error
// output.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <string>
#include <string_view>

// How digits that are not kept change the last one that is.
enum class Rounding {
    cut,      // not at all
    half_up,  // one more from 5 on
    up,       // one more for anything but zeros
    none      // RoundFixed alone: leaves the value as it is
};

// Where a number of decimals is asked for, these name that of an operand.
inline constexpr int first_decimals = -1;
inline constexpr int second_decimals = -2;
inline constexpr int larger_decimals = -3;
inline constexpr int smaller_decimals = -4;

Result AddFixed(int n, int decimals, Rounding rounding, const void* a, void* b);  // b += a
Result SubFixed(int n, int decimals, Rounding rounding, const void* a, void* b);  // b -= a
Result MulFixed(int n, int decimals, Rounding rounding, const void* a, void* b);  // b *= a
// b /= a. The quotient has the decimals of the operand or result that has most, and digits beyond them are
// cut: to round, give the divisor more. Division by zero gives 0 and bad_argument.
Result DivFixed(int n, int decimals, Rounding rounding, const void* a, void* b);

void LongToFixed(int decimals, std::int32_t value, void* out, int n);
void BinToFixed(int decimals, const void* x, int x_n, void* out, int n);
// The integer part, cut toward zero; answers how many decimals there were. `mode` has no effect.
int FixedToBin(int mode, const void* f, int n, void* out, int out_n);
// Turns an integer into a fixed decimal where it lies.
void MakeFixed(int n, void* x);
void CopyFixed(const void* source, int source_n, void* destination, int destination_n);

// Brings a value to other decimals; -1 keeps them.
void ChangeFixedDecimals(int n, int decimals, Rounding rounding, void* f);
// Brings a value to a multiple of `step`, a fixed decimal of the same length; a step of zero changes nothing.
void RoundFixed(int n, Rounding rounding, void* f, const void* step);

int CmpFixed(int n, const void* a, const void* b);  // -1, 0 or 1
int TstFixed(int n, const void* f);                 // the same against zero
int NegFixed(int n, void* f);                       // answers the sign there was
void ClrFixed(int n, void* f);
int GetFixedDecimals(const void* f);
int SetFixedDecimals(void* f, int decimals);  // moves the separator; answers the old decimals
void SetFixedMax(int n, void* f);
void SetFixedMin(int n, void* f);

// The text with the locale's decimal separator, without thousands separators; `size` as in BinToCString.
std::int32_t FixedToCString(int n, const void* f, char* text, int size);
std::string fixed_text(int n, const void* f);
// Reads digits with a sign at either end; what follows the last ',' or '.' are decimals, anything else is
// skipped. With decimals below 0 the typed ones stay. Answers byte 0.
int BufToFixed(int n, int decimals, Rounding rounding, std::string_view text, void* out);
