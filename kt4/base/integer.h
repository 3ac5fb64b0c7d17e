// Integers of any length, as records store them: two's complement, least significant byte first.
//
// The first argument is the length in bytes of every operand; the last operand receives the result.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// ---- Between lengths, 32-bit values and texts. A value that is too long keeps its low bytes.

void LongToBin(int n, std::int32_t value, void* out);
std::int32_t BinToLong(int n, const void* x);
void BinCopy(const void* source, int source_n, void* destination, int destination_n);
void BinUnsCopy(const void* source, int source_n, void* destination, int destination_n);

// Writes the decimal text into `size` bytes, its closing zero included, and answers the length it needs. When
// that is more than fits, asterisks stand for the digits.
std::int32_t BinToCString(int n, const void* x, char* text, int size);
std::string integer_text(int n, const void* x);
// Digits with a sign at either end; anything else between them is skipped.
void BufToBin(int n, std::string_view text, void* out);

// ---- Arithmetic

int AddBin(int n, const void* a, void* b);  // b += a; answers the carry
int SubBin(int n, const void* a, void* b);  // b -= a; -1 when it borrowed
void NegBin(int n, void* x);
int AbsBin(int n, void* x);  // answers the sign there was
// Unsigned: b receives the low half of the product, `high` (may be null) the other half.
void MulBin(int n, const void* a, void* b, void* high = nullptr);
// Cuts toward zero. The remainder (may be null) is never negative; it is answered too, as far as 31 bits go.
// Division by zero gives 0 and bad_argument.
Result DivBin(int n, const void* divisor, void* x, void* remainder = nullptr);
Result ModBin(int n, const void* divisor, void* x, void* remainder = nullptr);

void Mul10Bin(int n, void* x, int digit);  // x = 10 x + digit
int Div10Bin(int n, void* x);              // answers the remainder, with the sign of x
int Mul16Bin(int n, void* x, int digit);   // these two answer what left the top
int Mul256Bin(int n, void* x, int byte);
int Div2Bin(int n, void* x);
// Shifts; the new bits come from `fill`, the answer is what fell out.
int BinLShift(int n, void* x, int bits, int fill);
int BinRShift(int n, void* x, int bits, int fill);

// ---- Tests and bits

int TstBin(int n, const void* x);  // -1, 0 or 1
inline bool is_zero(std::span<const std::byte> bytes)
{
    return TstBin(static_cast<int>(bytes.size()), bytes.data()) == 0;
}
int SgnBin(int n, const void* x);  // -1 for negative values, else 0
int CmpBin(int n, const void* a, const void* b);
// The fewest bytes that hold the value with its sign; 0 for 0 and -1.
int LenBin(int n, const void* x);
void ClrBin(int n, void* x);
void MovBin(int n, const void* source, void* destination);
void SwapBin(int n, void* a, void* b);
void ComBin(int n, void* x);
void OrBin(int n, const void* a, void* b);
void AndBin(int n, const void* a, void* b);
void XorBin(int n, const void* a, void* b);

// ---- Shared by the number texts

// The digits of an unsigned number of any length.
std::string unsigned_text(std::span<const std::byte> magnitude);
// Puts a number's text into `size` bytes by the rule of BinToCString.
std::int32_t fit_number(std::string_view number, char* text, int size);
// Says whether a typed number is negative: -5 and 5- are.
bool minus_at_an_end(std::string_view text);
