/*
 * Does arithmetic on integers of a length given in bytes, stored least significant byte first,
 * negative ones in two's complement. The caller owns the bytes, and the arithmetic and bit
 * functions with two operands leave their result in the second. Division and conversion to text
 * work on magnitudes and put the sign back afterwards, while addition, multiplication and shifts
 * run over the raw bytes and pass a carry from one to the next. What outgrows n bytes is cut off
 * at the top, and several functions answer the part that fell out.
 */
#include "kt4/base/integer.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <cstring>
#include <limits>
#include <vector>

namespace {

using Byte = std::uint8_t;
using Number = std::vector<Byte>;

Byte* bytes(void* x)
{
    return static_cast<Byte*>(x);
}
const Byte* bytes(const void* x)
{
    return static_cast<const Byte*>(x);
}

bool negative(int n, const void* x)
{
    return n > 0 && bytes(x)[n - 1] & 0x80;
}

// n must not exceed 8; the bytes above n stay zero.
std::uint64_t load_unsigned(int n, const void* x)
{
    std::uint64_t value = 0;
    std::memcpy(&value, x, n);
    return value;
}

// The ranges may overlap, thanks to memmove. A shorter destination loses the upper bytes without
// notice.
void extend(const void* source, int source_n, void* destination, int destination_n, int fill)
{
    const int common = std::min(source_n, destination_n);
    std::memmove(destination, source, common);
    std::memset(bytes(destination) + common, fill, destination_n - common);
}

int compare_unsigned(int n, const Byte* a, const Byte* b)
{
    for (int i = n - 1; i >= 0; --i)
        if (a[i] != b[i])
            return a[i] < b[i] ? -1 : 1;
    return 0;
}

// The lowest value keeps its bytes: 0x80 negated is 0x80 again, which read as unsigned is the
// right 128.
Number magnitude(int n, const void* x)
{
    Number value(bytes(x), bytes(x) + n);
    AbsBin(n, value.data());
    return value;
}

// Divides magnitudes bit by bit, as on paper.
void divide_long(int n, const Number& divisor, Number& x, Number& rest)
{
    // x gives up its bits at the top and takes in quotient bits at the bottom, so one buffer
    // serves both. rest must start at zero. A carry means that rest outgrew n bytes and so exceeds
    // the divisor; the subtraction wraps back to the right value.
    for (int bit = 0; bit < 8 * n; ++bit) {
        const int out = BinLShift(n, x.data(), 1, 0);
        const int carry = BinLShift(n, rest.data(), 1, out ? 0x80 : 0);
        if (carry || compare_unsigned(n, rest.data(), divisor.data()) >= 0) {
            SubBin(n, divisor.data(), rest.data());
            x[0] |= 1;
        }
    }
}

}

void LongToBin(int n, std::int32_t value, void* out)
{
    BinCopy(&value, sizeof value, out, n);
}

std::int32_t BinToLong(int n, const void* x)
{
    std::int32_t value;
    BinCopy(x, n, &value, sizeof value);
    return value;
}

void BinCopy(const void* source, int source_n, void* destination, int destination_n)
{
    extend(source, source_n, destination, destination_n, negative(source_n, source) ? 0xFF : 0);
}

void BinUnsCopy(const void* source, int source_n, void* destination, int destination_n)
{
    extend(source, source_n, destination, destination_n, 0);
}

std::string unsigned_text(std::span<const std::byte> magnitude)
{
    constexpr std::size_t one_word = 8;
    while (magnitude.size() > one_word && magnitude.back() == std::byte {0})
        magnitude = magnitude.first(magnitude.size() - 1);
    if (magnitude.size() <= one_word)
        return std::to_string(load_unsigned(static_cast<int>(magnitude.size()), magnitude.data()));

    constexpr std::uint64_t chunk = 1'000'000'000;
    Number rest(bytes(magnitude.data()), bytes(magnitude.data()) + magnitude.size());
    std::string reversed;
    while (!rest.empty()) {
        std::uint64_t nine_digits = 0;
        // One pass divides rest by the chunk from the top byte down and leaves the remainder in
        // nine_digits. As that stays below the chunk, no byte of the quotient exceeds 255.
        for (std::size_t i = rest.size(); i-- > 0;) {
            nine_digits = nine_digits << 8 | rest[i];
            rest[i] = static_cast<Byte>(nine_digits / chunk);
            nine_digits %= chunk;
        }
        while (!rest.empty() && rest.back() == 0)
            rest.pop_back();
        // While rest is not empty the group is padded to nine digits, or zeros inside the number
        // would vanish. The topmost group stops at its leading digit.
        for (int i = 0; i < 9 && (nine_digits || !rest.empty()); ++i, nine_digits /= 10)
            reversed += static_cast<char>('0' + nine_digits % 10);
    }
    return {reversed.rbegin(), reversed.rend()};
}

std::string integer_text(int n, const void* x)
{
    if (!negative(n, x))
        return unsigned_text({static_cast<const std::byte*>(x), static_cast<std::size_t>(n)});
    const Number value = magnitude(n, x);
    return '-' + unsigned_text(std::as_bytes(std::span(value)));
}

// An answer of size or more means that the number didn't fit: "-12345" with size 4 gives "-**" and
// answers 6.
std::int32_t fit_number(std::string_view number, char* text, int size)
{
    if (size <= 0)
        return -1;
    const bool sign = number.starts_with('-');
    if (sign && size == 1) {
        *text = '*';
        return 1;
    }
    const int length = static_cast<int>(number.size());
    if (length < size) {
        number.copy(text, length);
        text[length] = 0;
    } else {
        std::memset(text, '*', size - 1);
        if (sign)
            *text = '-';
        text[size - 1] = 0;
    }
    return length;
}

std::int32_t BinToCString(int n, const void* x, char* text, int size)
{
    return fit_number(integer_text(n, x), text, size);
}

bool minus_at_an_end(std::string_view text)
{
    const auto first = text.find_first_not_of(' ');
    return first != text.npos && (text[first] == '-' || text[text.find_last_not_of(' ')] == '-');
}

void BufToBin(int n, std::string_view text, void* out)
{
    ClrBin(n, out);
    // Anything but a digit is passed over, so "1,234.50-" yields -123450. The sign is applied last
    // because the digits build up a magnitude.
    for (const char c : text)
        if (is_digit(c))
            Mul10Bin(n, out, c - '0');
    if (minus_at_an_end(text))
        NegBin(n, out);
}

int AddBin(int n, const void* a, void* b)
{
    int carry = 0;
    for (int i = 0; i < n; ++i) {
        const int sum = bytes(a)[i] + bytes(b)[i] + carry;
        bytes(b)[i] = static_cast<Byte>(sum);
        carry = sum >> 8;
    }
    return carry;
}

// b becomes b - a; answers -1 when a is the larger one, both read as unsigned, and otherwise 0.
int SubBin(int n, const void* a, void* b)
{
    int borrow = 0;
    for (int i = 0; i < n; ++i) {
        const int difference = bytes(b)[i] - bytes(a)[i] - borrow;
        bytes(b)[i] = static_cast<Byte>(difference);
        borrow = difference < 0;
    }
    return -borrow;
}

void NegBin(int n, void* x)
{
    int carry = 1;
    for (int i = 0; i < n; ++i) {
        const int sum = (bytes(x)[i] ^ 0xFF) + carry;
        bytes(x)[i] = static_cast<Byte>(sum);
        carry = sum >> 8;
    }
}

int AbsBin(int n, void* x)
{
    const int sign = TstBin(n, x);
    if (sign < 0)
        NegBin(n, x);
    return sign;
}

void MulBin(int n, const void* a, void* b, void* high)
{
    Number product(2 * n);
    for (int i = 0; i < n; ++i) {
        int carry = 0;
        for (int j = 0; j < n; ++j) {
            // At most 255 * 255 + 255 + 255 = 65535, so the carry fits a byte. b is read in each
            // pass, which is why the product is gathered apart.
            const int sum = bytes(a)[i] * bytes(b)[j] + product[i + j] + carry;
            product[i + j] = static_cast<Byte>(sum);
            carry = sum >> 8;
        }
        product[i + n] = static_cast<Byte>(carry);
    }
    // The low half is right for signed numbers too; high receives the upper half of the unsigned
    // product.
    std::copy_n(product.data(), n, bytes(b));
    if (high)
        std::copy_n(product.data() + n, n, bytes(high));
}

Result DivBin(int n, const void* divisor, void* x, void* remainder)
{
    // The signs must be taken before x is overwritten. The quotient is cut towards zero and the
    // remainder is that of the magnitudes: -7 by 2 gives -3 and 1.
    const bool changes_sign = negative(n, x) != negative(n, divisor);
    const Number by = magnitude(n, divisor);
    Number quotient = magnitude(n, x);
    Number rest(n);
    const bool by_zero = TstBin(n, divisor) == 0;
    // A zero divisor clears x and the remainder before bad_argument is answered.
    if (by_zero) {
        ClrBin(n, quotient.data());
    } else if (n <= 8) {
        const std::uint64_t dividend = load_unsigned(n, quotient.data());
        const std::uint64_t value = load_unsigned(n, by.data());
        const std::uint64_t results[] = {dividend / value, dividend % value};
        std::memcpy(quotient.data(), &results[0], n);
        std::memcpy(rest.data(), &results[1], n);
    } else {
        divide_long(n, by, quotient, rest);
    }

    if (changes_sign)
        NegBin(n, quotient.data());
    std::copy(quotient.begin(), quotient.end(), bytes(x));
    if (remainder)
        std::copy(rest.begin(), rest.end(), bytes(remainder));
    if (by_zero)
        return bad_argument;
    // A remainder that needs more than 32 signed bits is answered as the largest such number; the
    // bytes in remainder are exact.
    return LenBin(n, rest.data()) > 4 ? std::numeric_limits<std::int32_t>::max() : BinToLong(n, rest.data());
}

Result ModBin(int n, const void* divisor, void* x, void* remainder)
{
    Number rest(n);
    const Result result = DivBin(n, divisor, x, rest.data());
    std::copy(rest.begin(), rest.end(), bytes(x));
    if (remainder)
        std::copy(rest.begin(), rest.end(), bytes(remainder));
    return result;
}

// x becomes x * factor + digit; answers what runs over the top. With a factor up to 256 and a
// digit up to 255, value stays within 65535.
static int multiply_small(int n, void* x, int factor, int digit)
{
    int carry = digit;
    for (int i = 0; i < n; ++i) {
        const int value = bytes(x)[i] * factor + carry;
        bytes(x)[i] = static_cast<Byte>(value);
        carry = value >> 8;
    }
    return carry;
}

void Mul10Bin(int n, void* x, int digit)
{
    multiply_small(n, x, 10, digit);
}
int Mul16Bin(int n, void* x, int digit)
{
    return multiply_small(n, x, 16, digit & 15);
}
int Mul256Bin(int n, void* x, int byte)
{
    return multiply_small(n, x, 256, byte & 255);
}

// Dividing the magnitude cuts towards zero and gives the digit the number's sign: -123 becomes -12
// and answers -3.
int Div10Bin(int n, void* x)
{
    const bool sign = AbsBin(n, x) < 0;
    int rest = 0;
    for (int i = n - 1; i >= 0; --i) {
        const int value = rest << 8 | bytes(x)[i];
        bytes(x)[i] = static_cast<Byte>(value / 10);
        rest = value % 10;
    }
    if (sign)
        NegBin(n, x);
    return sign ? -rest : rest;
}

int Div2Bin(int n, void* x)
{
    return BinRShift(n, x, 1, 0);
}

int BinLShift(int n, void* x, int bits, int fill)
{
    int out = 0;
    for (int byte = fill; bits >= 8; bits -= 8, byte = 0)
        out = Mul256Bin(n, x, byte);
    // The upper bits of fill come in at the bottom: one bit with 0x80 brings in a 1, which is how
    // divide_long moves a bit over.
    if (bits > 0)
        out = out << bits | multiply_small(n, x, 1 << bits, (fill & 255) >> (8 - bits));
    return out;
}

// Goes from the top byte down. fill must be below 1 << bits, or it would not fit the byte it
// enters.
static int shift_right(int n, void* x, int bits, int fill)
{
    int carry = fill;
    for (int i = n - 1; i >= 0; --i) {
        const int pair = carry << 8 | bytes(x)[i];
        bytes(x)[i] = static_cast<Byte>(pair >> bits);
        carry = pair & ((1 << bits) - 1);
    }
    return carry;
}

int BinRShift(int n, void* x, int bits, int fill)
{
    int out = 0;
    int out_bits = 0;
    for (int byte = fill & 255; bits >= 8; bits -= 8, byte = 0, out_bits = 8)
        out = shift_right(n, x, 8, byte);
    // The bits falling out now stood above the whole byte before them: 0x1234 by 12 leaves 1 and
    // answers 0x234.
    if (bits > 0)
        out |= shift_right(n, x, bits, fill & ((1 << bits) - 1)) << out_bits;
    return out;
}

int TstBin(int n, const void* x)
{
    if (negative(n, x))
        return -1;
    return std::any_of(bytes(x), bytes(x) + n, [](Byte b) { return b != 0; });
}

int SgnBin(int n, const void* x)
{
    return negative(n, x) ? -1 : 0;
}

int CmpBin(int n, const void* a, const void* b)
{
    // With equal signs two's complement sorts like unsigned bytes: -1 is 0xFF and -2 is 0xFE.
    const int signs = SgnBin(n, a) - SgnBin(n, b);
    return signs ? signs : compare_unsigned(n, bytes(a), bytes(b));
}

int LenBin(int n, const void* x)
{
    const Byte extension = negative(n, x) ? 0xFF : 0;
    while (n > 0 && bytes(x)[n - 1] == extension)
        --n;
    // If the highest bit left disagrees with the sign, one more byte is needed: 127 takes 1, 128
    // takes 2, -128 takes 1. Both 0 and -1 answer 0.
    return n > 0 && (bytes(x)[n - 1] ^ extension) & 0x80 ? n + 1 : n;
}

void ClrBin(int n, void* x)
{
    std::memset(x, 0, n);
}
void MovBin(int n, const void* source, void* destination)
{
    std::memmove(destination, source, n);
}
// The two numbers must not overlap.
void SwapBin(int n, void* a, void* b)
{
    std::swap_ranges(bytes(a), bytes(a) + n, bytes(b));
}

void ComBin(int n, void* x)
{
    for (int i = 0; i < n; ++i)
        bytes(x)[i] ^= 0xFF;
}

void OrBin(int n, const void* a, void* b)
{
    for (int i = 0; i < n; ++i)
        bytes(b)[i] |= bytes(a)[i];
}

void AndBin(int n, const void* a, void* b)
{
    for (int i = 0; i < n; ++i)
        bytes(b)[i] &= bytes(a)[i];
}

// Passing the same number twice clears it.
void XorBin(int n, const void* a, void* b)
{
    for (int i = 0; i < n; ++i)
        bytes(b)[i] ^= bytes(a)[i];
}
