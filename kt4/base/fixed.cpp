/*
 * Does decimal arithmetic on byte strings by loading them into 256-bit magnitudes with a sign and
 * a number of decimals. An operation loads its operands, brings them to common decimals with
 * Value::at, computes on the magnitudes, rounds to the wanted decimals and writes the last operand
 * through store. Sums, products and comparisons first try a path on one machine word for values of
 * up to 8 bytes; where that doesn't apply it has written nothing, so the wide path still finds
 * both operands. Bytes are copied straight into the limbs, which relies on a little-endian
 * machine.
 */
#include "kt4/base/fixed.h"

#include "kt4/base/cut_numbers.h"

#include "kt4/base/integer.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstring>
#include <utility>

namespace {

__extension__ using Uint128 = unsigned __int128;

constexpr int most_decimals = 15;

constexpr auto powers_of_ten = [] {
    // Entries 10^0 to 10^19: the last is the largest power of ten that fits 64 bits, so longer
    // shifts go in chunks of 19 digits.
    std::array<std::uint64_t, 20> powers {1};
    for (std::size_t i = 1; i < powers.size(); ++i)
        powers[i] = powers[i - 1] * 10;
    return powers;
}();
constexpr int largest_power = static_cast<int>(powers_of_ten.size()) - 1;

// 256 bits hold the product and the widened dividend of any two values of 16 bytes.
struct Wide {
    std::array<std::uint64_t, 4> limbs {};

    bool zero() const { return (limbs[0] | limbs[1] | limbs[2] | limbs[3]) == 0; }
    // True for zero too, so callers test a divisor for zero before they divide.
    bool small() const { return (limbs[1] | limbs[2] | limbs[3]) == 0; }
};

int compare(const Wide& a, const Wide& b)
{
    for (int i = 3; i >= 0; --i)
        if (a.limbs[i] != b.limbs[i])
            return a.limbs[i] < b.limbs[i] ? -1 : 1;
    return 0;
}

void add(Wide& to, const Wide& value)
{
    Uint128 carry = 0;
    for (int i = 0; i < 4; ++i) {
        carry += static_cast<Uint128>(to.limbs[i]) + value.limbs[i];
        to.limbs[i] = static_cast<std::uint64_t>(carry);
        carry >>= 64;
    }
}

// Needs from >= value, since a borrow out of the top limb is dropped.
void subtract(Wide& from, const Wide& value)
{
    std::uint64_t borrow = 0;
    for (int i = 0; i < 4; ++i) {
        // Added in 128 bits: in 64, a limb of all ones plus the borrow would wrap to 0 and the
        // borrow would be lost.
        const Uint128 taken = static_cast<Uint128>(value.limbs[i]) + borrow;
        borrow = from.limbs[i] < taken;
        from.limbs[i] -= static_cast<std::uint64_t>(taken);
    }
}

// x = x * factor + digit
void multiply(Wide& x, std::uint64_t factor, std::uint64_t digit = 0)
{
    Uint128 carry = digit;
    for (auto& limb : x.limbs) {
        carry += static_cast<Uint128>(limb) * factor;
        limb = static_cast<std::uint64_t>(carry);
        carry >>= 64;
    }
}

// Goes over the limbs of b from the highest: the result moves up one limb, then a times the next
// limb is added. Operands of up to 16 bytes can't pass 256 bits; anything beyond would be lost.
Wide product(const Wide& a, const Wide& b)
{
    Wide result;
    for (int i = 3; i >= 0; --i) {
        Wide part = a;
        multiply(part, b.limbs[i]);
        result.limbs = {0, result.limbs[0], result.limbs[1], result.limbs[2]};
        add(result, part);
    }
    return result;
}

// Long division from the top limb down. Leaves the quotient in x and answers the remainder.
std::uint64_t divide(Wide& x, std::uint64_t divisor)
{
    std::uint64_t rest = 0;
    for (int i = 3; i >= 0; --i) {
        // With nothing carried down, a limb below the divisor has quotient 0 and is itself the
        // remainder, which saves the costly 128-bit division.
        if (rest == 0 && x.limbs[i] < divisor) {
            rest = std::exchange(x.limbs[i], 0);
            continue;
        }
        if (rest == 0) {
            rest = x.limbs[i] % divisor;
            x.limbs[i] /= divisor;
            continue;
        }
        // The rest is below the divisor, so the quotient of these 128 bits fits one limb.
        const Uint128 part = static_cast<Uint128>(rest) << 64 | x.limbs[i];
        x.limbs[i] = static_cast<std::uint64_t>(part / divisor);
        rest = static_cast<std::uint64_t>(part % divisor);
    }
    return rest;
}

Wide divide(Wide& x, const Wide& divisor)
{
    Wide rest;
    if (divisor.small()) {
        rest.limbs[0] = divide(x, divisor.limbs[0]);
        return rest;
    }
    // Each turn moves the top bit of x into the rest, and the place freed at the bottom of x takes
    // the quotient bit. After 256 turns x holds the quotient alone.
    for (int bit = 0; bit < 256; ++bit) {
        const std::uint64_t top = x.limbs[3] >> 63;
        multiply(x, 2);
        multiply(rest, 2, top);
        if (compare(rest, divisor) >= 0) {
            subtract(rest, divisor);
            x.limbs[0] |= 1;
        }
    }
    return rest;
}

// A count of 0 or less does nothing. That lets Value::at call this and drop_decimals with opposite
// counts: at most one of them acts.
void add_decimals(Wide& x, int count)
{
    for (; count > largest_power; count -= largest_power)
        multiply(x, powers_of_ten[largest_power]);
    if (count > 0)
        multiply(x, powers_of_ten[count]);
}

// Whether what is dropped makes the rest one more.
bool rounds_up(std::uint64_t dropped, std::uint64_t power, Rounding rounding, bool lost = false)
{
    // The power is at least 10, so its half is exact. Half up can ignore `lost`: digits below the
    // last chunk never lift it from under a half to a half.
    return rounding == Rounding::half_up ? dropped >= power / 2
                                         : rounding == Rounding::up && (lost || dropped);
}

void drop_decimals(Wide& x, int count, Rounding rounding)
{
    if (count <= 0)
        return;
    bool lost = false;
    // The lowest digits go first, so the last remainder holds the highest dropped ones. Of 21
    // digits, 19 end up in `lost` and the other 2 decide half up.
    for (; count > largest_power; count -= largest_power)
        lost |= divide(x, powers_of_ten[largest_power]) != 0;
    const std::uint64_t rest = divide(x, powers_of_ten[count]);
    // Adds one: 12.345 brought to 2 decimals half up is 12345 / 10 = 1234, rest 5, so 1235.
    if (rounds_up(rest, powers_of_ten[count], rounding, lost))
        multiply(x, 1, 1);
}

struct Value {
    Wide magnitude;
    int decimals = 0;
    bool negative = false;

    Value at(int wanted, Rounding rounding = Rounding::cut) const
    {
        Value result = *this;
        add_decimals(result.magnitude, wanted - decimals);
        drop_decimals(result.magnitude, decimals - wanted, rounding);
        result.decimals = wanted;
        return result;
    }
};

unsigned char first_byte(const void* f)
{
    return *static_cast<const unsigned char*>(f);
}

Value load(int n, const void* f)
{
    Value value;
    value.decimals = first_byte(f) & 15;
    value.negative = first_byte(f) & 0x80;
    const auto* magnitude = static_cast<const char*>(f) + 1;
    std::memcpy(value.magnitude.limbs.data(), magnitude, std::min<std::size_t>(n - 1, sizeof(Wide)));
    return value;
}

// Results that lost digits in store on this thread. It is never reset, so a caller can compare
// numbers_cut before and after its work.
thread_local std::int64_t cut = 0;

void store(const Value& value, int n, void* f)
{
    const auto kept = std::min<std::size_t>(n - 1, sizeof(Wide));
    Wide stored;
    std::memcpy(stored.limbs.data(), value.magnitude.limbs.data(), kept);
    // Compares the whole magnitude with what n - 1 bytes keep: 70000 in 3 bytes leaves 70000 -
    // 65536 = 4464 and is counted.
    if (stored.limbs != value.magnitude.limbs && ++cut)
        std::fprintf(stderr, "A number needs more than its %d bytes and lost its highest digits\n", n);

    auto* to = static_cast<char*>(f);
    std::memset(to, 0, n);
    std::memcpy(to + 1, stored.limbs.data(), kept);
    // Zero is written without a sign, because TstFixed answers from the sign bit alone.
    const bool negative = value.negative && !stored.zero();
    *to = static_cast<char>((negative ? 0x80 : 0) | value.decimals);
}

// `first` and `second` are the decimals of a and b. Plain numbers are brought into 0 to 15, what
// four bits of byte 0 can hold: 20 becomes 15.
int resolve(int decimals, int first, int second)
{
    switch (decimals) {
    case first_decimals:
        return first;
    case second_decimals:
        return second;
    case larger_decimals:
        return std::max(first, second);
    case smaller_decimals:
        return std::min(first, second);
    default:
        return std::clamp(decimals, 0, most_decimals);
    }
}

// Both must have the same decimals. With unlike signs the smaller magnitude is taken from the
// larger, whose sign stays: -5.00 and 3.00 give -2.00. Equal magnitudes may leave a zero with a
// sign, so store and CmpFixed look at the magnitude first.
Value sum(const Value& a, const Value& b)
{
    Value result = b;
    if (a.negative == b.negative) {
        add(result.magnitude, a.magnitude);
    } else if (compare(b.magnitude, a.magnitude) >= 0) {
        subtract(result.magnitude, a.magnitude);
    } else {
        result = a;
        subtract(result.magnitude, b.magnitude);
    }
    return result;
}

// A value of up to 8 bytes as one word: the sign and decimals lie in its lowest byte.
std::uint64_t load_word(int n, const void* f)
{
    std::uint64_t word = 0;
    if (n == sizeof word)
        std::memcpy(&word, f, sizeof word);
    else
        std::memcpy(&word, f, static_cast<std::size_t>(n));
    return word;
}

std::int64_t signed_value(std::uint64_t word)
{
    // At most 56 bits remain, so neither the negation nor the sum of two such values in add_small
    // can overflow.
    const auto magnitude = static_cast<std::int64_t>(word >> 8);
    return word & 0x80 ? -magnitude : magnitude;
}

// Most amounts and their results fit a machine word. False: this one doesn't, and nothing is done.
bool store_word(std::uint64_t magnitude, bool negative, int decimals, int n, void* f)
{
    // With n = 4 the magnitude has 24 bits, so 16,777,216 and more are left to the wide path,
    // whose store cuts and counts them. n must be 1 to 8 for the shift to be valid.
    if (magnitude >> (8 * (n - 1)))
        return false;
    const std::uint64_t word
        = magnitude << 8 | (negative && magnitude ? 0x80 : 0) | static_cast<std::uint64_t>(decimals);
    if (n == sizeof word)
        std::memcpy(f, &word, sizeof word);
    else
        std::memcpy(f, &word, static_cast<std::size_t>(n));
    return true;
}

// Sums of equal decimals.
bool add_small(int n, int decimals, std::int64_t sign, const void* a, void* b)
{
    if (n > 8)
        return false;
    const std::uint64_t first = load_word(n, a);
    const std::uint64_t second = load_word(n, b);
    const int same = first & 15;
    // When operands and result share their decimals no digit is dropped, which is why this path
    // takes no rounding.
    if (same != static_cast<int>(second & 15) || resolve(decimals, same, same) != same)
        return false;
    // The sign applies to a: -1 makes this b - a.
    const std::int64_t total = sign * signed_value(first) + signed_value(second);
    return store_word(static_cast<std::uint64_t>(total < 0 ? -total : total), total < 0, same, n, b);
}

bool multiply_small(int n, int decimals, Rounding rounding, const void* a, void* b)
{
    if (n > 8)
        return false;
    const std::uint64_t first = load_word(n, a);
    const std::uint64_t second = load_word(n, b);
    const int of_first = first & 15;
    const int of_second = second & 15;
    const int wanted = resolve(decimals, of_first, of_second);
    // The raw product has the decimals of both: 1.25 * 1.5 is 125 * 15 = 1875 with 3 decimals.
    // With 2 wanted one digit goes: 187, rest 5, half up 188, or 1.88.
    const int dropped = of_first + of_second - wanted;
    std::uint64_t product = 0;
    if (dropped < 0 || dropped > largest_power || __builtin_mul_overflow(first >> 8, second >> 8, &product))
        return false;
    if (dropped > 0) {
        const std::uint64_t power = powers_of_ten[dropped];
        const std::uint64_t rest = product % power;
        product = product / power + rounds_up(rest, power, rounding);
    }
    return store_word(product, (first ^ second) & 0x80, wanted, n, b);
}

Result add_to(int n, int decimals, Rounding rounding, const Value& a, void* b)
{
    const Value other = load(n, b);
    // Taking the larger number of decimals loses nothing before the sum, so rounding happens once,
    // on the total: 1.5 + 0.25 is 150 + 25.
    const int working = std::max(a.decimals, other.decimals);
    const Value total = sum(a.at(working), other.at(working));
    store(total.at(resolve(decimals, a.decimals, other.decimals), rounding), n, b);
    return 0;
}

}

std::int64_t numbers_cut()
{
    return cut;
}

Result AddFixed(int n, int decimals, Rounding rounding, const void* a, void* b)
{
    return add_small(n, decimals, 1, a, b) ? Result(0) : add_to(n, decimals, rounding, load(n, a), b);
}

Result SubFixed(int n, int decimals, Rounding rounding, const void* a, void* b)
{
    if (add_small(n, decimals, -1, a, b))
        return 0;
    Value value = load(n, a);
    // b - a is b + (-a). The sign is turned in the loaded copy; a itself stays as it is.
    value.negative = !value.negative;
    return add_to(n, decimals, rounding, value, b);
}

Result MulFixed(int n, int decimals, Rounding rounding, const void* a, void* b)
{
    if (multiply_small(n, decimals, rounding, a, b))
        return 0;
    const Value first = load(n, a);
    const Value second = load(n, b);
    // The decimals add up, to 30 at most. Byte 0 couldn't hold that, so the result is brought to
    // the resolved number before store.
    const Value result {product(first.magnitude, second.magnitude), first.decimals + second.decimals,
        first.negative != second.negative};
    store(result.at(resolve(decimals, first.decimals, second.decimals), rounding), n, b);
    return 0;
}

Result DivFixed(int n, int decimals, Rounding rounding, const void* a, void* b)
{
    const Value divisor = load(n, a);
    const Value dividend = load(n, b);
    const int wanted = resolve(decimals, divisor.decimals, dividend.decimals);
    if (divisor.magnitude.zero()) {
        store({{}, wanted}, n, b);
        return bad_argument;
    }
    const int working = std::max({divisor.decimals, dividend.decimals, wanted});
    // Twice the working decimals over once leaves a quotient with the working ones: 10.00 / 3.0
    // with 2 wanted is 100000 / 300 = 333, or 3.33. The remainder is dropped, so rounding sees
    // just the digits between working and wanted.
    Value quotient = dividend.at(2 * working);
    divide(quotient.magnitude, divisor.at(working).magnitude);
    quotient.decimals = working;
    quotient.negative = divisor.negative != dividend.negative;
    store(quotient.at(wanted, rounding), n, b);
    return 0;
}

void LongToFixed(int decimals, std::int32_t value, void* out, int n)
{
    BinToFixed(decimals, &value, sizeof value, out, n);
}

// The integer is copied before store writes, so `x` and `out` may be the same bytes, as in
// MakeFixed. 7 with 2 decimals becomes 700; negative decimals count as 0.
void BinToFixed(int decimals, const void* x, int x_n, void* out, int n)
{
    Value value;
    BinCopy(x, x_n, value.magnitude.limbs.data(), sizeof(Wide));
    value.negative = AbsBin(sizeof(Wide), value.magnitude.limbs.data()) < 0;
    store(value.at(std::clamp(decimals, 0, most_decimals)), n, out);
}

int FixedToBin(int /* mode */, const void* f, int n, void* out, int out_n)
{
    const int decimals = GetFixedDecimals(f);
    // Cutting the magnitude goes toward zero: -1.99 gives -1.
    Value value = load(n, f).at(0);
    if (value.negative)
        NegBin(sizeof(Wide), value.magnitude.limbs.data());
    BinCopy(value.magnitude.limbs.data(), sizeof(Wide), out, out_n);
    return decimals;
}

void MakeFixed(int n, void* x)
{
    BinToFixed(0, x, n, x, n);
}

void CopyFixed(const void* source, int source_n, void* destination, int destination_n)
{
    // Read before anything is written, so it survives when both values start at the same address.
    const auto sign_and_decimals = static_cast<char>(first_byte(source));
    BinUnsCopy(static_cast<const char*>(source) + 1, source_n - 1, static_cast<char*>(destination) + 1,
        destination_n - 1);
    *static_cast<char*>(destination) = sign_and_decimals;
}

void ChangeFixedDecimals(int n, int decimals, Rounding rounding, void* f)
{
    // Any negative number keeps the decimals, not just -1.
    if (decimals >= 0 && decimals != GetFixedDecimals(f))
        store(load(n, f).at(std::min(decimals, most_decimals), rounding), n, f);
}

void RoundFixed(int n, Rounding rounding, void* f, const void* step)
{
    const Value value = load(n, f);
    const int working = std::max(value.decimals, GetFixedDecimals(step));
    // The step's magnitude alone counts, so its sign has no effect.
    const Wide unit = load(n, step).at(working).magnitude;
    if (rounding == Rounding::none || unit.zero())
        return;

    Value result = value.at(working);
    Wide multiple = result.magnitude;
    // The remainder is what is needed here; `multiple` is a scratch copy. 1.75 in steps of 0.50,
    // half up: 175 leaves 25, then 150 + 50 = 200, or 2.00.
    const Wide rest = divide(multiple, unit);
    Wide half = unit;
    divide(half, 2);
    subtract(result.magnitude, rest);
    const bool goes_up = rounding == Rounding::half_up ? compare(rest, half) >= 0 : rounding == Rounding::up;
    // A value that is already a multiple stays; without the test for zero, rounding up would add a
    // whole step.
    if (goes_up && !rest.zero())
        add(result.magnitude, unit);
    store(result.at(value.decimals), n, f);
}

int CmpFixed(int n, const void* a, const void* b)
{
    if (n <= 8 && GetFixedDecimals(a) == GetFixedDecimals(b)) {
        const std::int64_t x = signed_value(load_word(n, a));
        const std::int64_t y = signed_value(load_word(n, b));
        return (x > y) - (x < y);
    }
    const Value first = load(n, a);
    Value second = load(n, b);
    second.negative = !second.negative;
    const int working = std::max(first.decimals, second.decimals);
    const Value difference = sum(first.at(working), second.at(working));
    return difference.magnitude.zero() ? 0 : difference.negative ? -1 : 1;
}

int TstFixed(int n, const void* f)
{
    return first_byte(f) & 0x80 ? -1 : !load(n, f).magnitude.zero();
}

int NegFixed(int n, void* f)
{
    const bool is_nothing = is_zero({static_cast<const std::byte*>(f) + 1, static_cast<std::size_t>(n - 1)});
    // Zero stays without a sign. Otherwise the sign bit is turned and the old sign answered.
    const int sign = is_nothing ? 0 : first_byte(f) & 0x80 ? -1 : 1;
    *static_cast<char*>(f) = static_cast<char>((sign > 0 ? 0x80 : 0) | GetFixedDecimals(f));
    return sign;
}

void ClrFixed(int n, void* f)
{
    std::memset(f, 0, n);
}

int GetFixedDecimals(const void* f)
{
    return first_byte(f) & 15;
}

// The magnitude stays, so the value changes: 12.34 set to 1 decimal reads 123.4.
// ChangeFixedDecimals keeps the value instead.
int SetFixedDecimals(void* f, int decimals)
{
    const int old = GetFixedDecimals(f);
    *static_cast<char*>(f) = static_cast<char>((first_byte(f) & 0x80) | (decimals & 15));
    return old;
}

// Positive, without decimals, and all magnitude bits set: 4 bytes give 16,777,215.
void SetFixedMax(int n, void* f)
{
    std::memset(f, 0xFF, n);
    *static_cast<char*>(f) = 0;
}

void SetFixedMin(int n, void* f)
{
    SetFixedMax(n, f);
    *static_cast<char*>(f) = static_cast<char>(0x80);
}

std::int32_t FixedToCString(int n, const void* f, char* text, int size)
{
    return fit_number(fixed_text(n, f), text, size);
}

std::string fixed_text(int n, const void* f)
{
    const auto* magnitude = static_cast<const std::byte*>(f) + 1;
    std::string text = unsigned_text({magnitude, static_cast<std::size_t>(n - 1)});
    const std::size_t decimals = GetFixedDecimals(f);
    if (decimals > 0) {
        // Zeros in front leave a digit before the separator: 5 with 2 decimals becomes 005, then
        // 0.05.
        if (text.size() <= decimals)
            text.insert(0, decimals + 1 - text.size(), '0');
        text.insert(text.end() - decimals, decimal_separator());
    }
    if (first_byte(f) & 0x80)
        text.insert(0, 1, '-');
    return text;
}

int BufToFixed(int n, int decimals, Rounding rounding, std::string_view text, void* out)
{
    Value value;
    int typed = 0;
    bool separated = false;
    for (const char c : text) {
        if (c == '.' || c == decimal_separator()) {
            separated = true;
            // Each separator starts the count again, so earlier ones act as thousands separators:
            // 1.234,56 gives the digits 123456 with 2 decimals.
            typed = 0;
        } else if (is_digit(c)) {
            multiply(value.magnitude, 10, c - '0');
            typed += separated;
        }
    }
    value.decimals = typed;
    store(value.at(std::min(decimals < 0 ? typed : decimals, most_decimals), rounding), n, out);
    if (minus_at_an_end(text))
        *static_cast<unsigned char*>(out) |= 0x80;
    return first_byte(out);
}
