/*
 * Checks decimal amounts of 4, 8 and 16 bytes: arithmetic, rounding, reading, writing and
 * comparing. The first byte holds the sign in its top bit and the number of decimals in its low
 * bits; the rest is the magnitude, low byte first. The operations put their result into the second
 * operand, so that one has to be a variable. amount and text turn strings into values and back.
 */
#include "kt4/base/fixed.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <random>

namespace {

using Amount = std::array<unsigned char, 8>;

Amount amount(std::string_view text)
{
    Amount value;
    BufToFixed(8, -1, Rounding::cut, text, value.data());
    return value;
}

std::string text(const Amount& value)
{
    return fixed_text(8, value.data());
}

}

TEST(Fixed, calculates_exactly_and_rounds_once)
{
    // The first operand is the one subtracted or divided by: 10,00 and 0,01 give -9,99. 2 by 3
    // gives 0,66 from operands with two decimals but 0,67 from three, as rounding needs a third
    // digit to see. A result that rounds to zero has no minus.
    const struct {
        decltype(&AddFixed) operation;
        int decimals;
        Rounding rounding;
        const char* a;
        const char* b;
        const char* result;
    } cases[] = {
        {AddFixed, larger_decimals, Rounding::cut, "1,5", "2,25", "3,75"},
        {AddFixed, smaller_decimals, Rounding::half_up, "1,5", "2,25", "3,8"},
        {AddFixed, 2, Rounding::half_up, "-0,10", "0,10", "0,00"},
        {SubFixed, 2, Rounding::half_up, "10,00", "0,01", "-9,99"},
        {SubFixed, first_decimals, Rounding::cut, "-0,5", "72057594037927", "72057594037927,5"},
        {MulFixed, 2, Rounding::half_up, "1,005", "3", "3,02"},
        {MulFixed, 2, Rounding::cut, "1,005", "3", "3,01"},
        {MulFixed, 2, Rounding::half_up, "-1,005", "3", "-3,02"},
        {MulFixed, 2, Rounding::half_up, "-0,001", "3", "0,00"},
        {MulFixed, 0, Rounding::up, "0,00000001", "0,00000001", "1"},
        {MulFixed, 2, Rounding::half_up, "0,000000000000015", "0,000000000000015", "0,00"},
        {DivFixed, 2, Rounding::half_up, "3,00", "2,00", "0,66"},
        {DivFixed, 2, Rounding::half_up, "3,000", "2,000", "0,67"},
        {DivFixed, 2, Rounding::half_up, "-3,0000", "700000000000000,00", "-233333333333333,33"},
        {DivFixed, 0, Rounding::half_up, "0,000000000000001", "7", "7000000000000000"},
    };
    for (const auto& c : cases) {
        Amount b = amount(c.b);
        EXPECT_TRUE(c.operation(8, c.decimals, c.rounding, amount(c.a).data(), b.data()).ok());
        EXPECT_EQ(text(b), c.result) << c.a << " and " << c.b;
    }
}

TEST(Fixed, short_values_calculate_as_long_ones_do)
{
    std::mt19937_64 random(1);
    const auto any_amount = [&random] {
        Amount value {};
        // The shift by 8 to 63 gives magnitudes of at most 56 bits down to a single one, so small
        // values are as common as large ones.
        const std::uint64_t magnitude = random() >> (8 + random() % 56);
        std::memcpy(value.data() + 1, &magnitude, 7);
        value[0] = static_cast<unsigned char>((random() % 2 && magnitude ? 0x80 : 0) | random() % 6);
        return value;
    };
    // A product of two 56-bit magnitudes has at most 112 bits, and 16 bytes leave 120, so the long
    // product is complete before rounding.
    constexpr int longer = 16;
    using Long = std::array<unsigned char, longer>;
    const auto lengthened = [](const Amount& value) {
        Long copy;
        CopyFixed(value.data(), 8, copy.data(), longer);
        return copy;
    };
    const auto operations = {AddFixed, SubFixed, MulFixed};
    for (int round = 0; round < 30'000; ++round) {
        const Amount a = any_amount();
        Amount b = any_amount();
        const Long long_a = lengthened(a);
        Long long_b = lengthened(b);
        ASSERT_EQ(CmpFixed(8, a.data(), b.data()), CmpFixed(longer, long_a.data(), long_b.data()));
        const auto operation = std::data(operations)[round % 3];
        const int decimals = static_cast<int>(random() % 8) - 4;
        const auto rounding = static_cast<Rounding>(random() % 3);
        ignore(operation(longer, decimals, rounding, long_a.data(), long_b.data()), "it always works");
        // A short value has bytes 0 to 7, so anything above them means that the result does not
        // fit and cannot be compared.
        const bool fits = std::all_of(long_b.begin() + 8, long_b.end(), [](auto byte) { return byte == 0; });
        if (!fits)
            continue;
        ignore(operation(8, decimals, rounding, a.data(), b.data()), "it always works");
        ASSERT_EQ(text(b), fixed_text(longer, long_b.data())) << text(a) << " round " << round;
    }
}

TEST(Fixed, division_by_zero_gives_zero_and_says_so)
{
    // The old 12,50 must not stay in b: the result is zero with the two decimals asked for.
    Amount b = amount("12,50");
    EXPECT_EQ(DivFixed(8, 2, Rounding::half_up, amount("0").data(), b.data()), bad_argument);
    EXPECT_EQ(text(b), "0,00");
}

TEST(Fixed, a_result_without_room_keeps_its_low_bytes)
{
    std::array<unsigned char, 4> percentage {};
    std::array<unsigned char, 4> one {};
    // 167772,00 is 16777200 units and 1,00 more makes 16777300. Three bytes hold up to 16777215,
    // so 84 units are left, which is 0,84, and the call still reports success.
    LongToFixed(2, 167772, percentage.data(), 4);
    LongToFixed(2, 1, one.data(), 4);
    ASSERT_TRUE(AddFixed(4, 2, Rounding::half_up, one.data(), percentage.data()).ok());
    EXPECT_EQ(fixed_text(4, percentage.data()), "0,84");
}

TEST(Fixed, changes_decimals_and_rounds_to_steps)
{
    // Negative values round by their magnitude: -1,245 becomes -1,25.
    const struct {
        const char* value;
        Rounding rounding;
        const char* result;
    } changes[] = {
        {"1,241", Rounding::up, "1,25"},
        {"1,241", Rounding::half_up, "1,24"},
        {"1,245", Rounding::half_up, "1,25"},
        {"-1,245", Rounding::half_up, "-1,25"},
        {"-0,004", Rounding::half_up, "0,00"},
        {"7", Rounding::cut, "7,00"},
    };
    for (const auto& c : changes) {
        Amount value = amount(c.value);
        ChangeFixedDecimals(8, 2, c.rounding, value.data());
        EXPECT_EQ(text(value), c.result) << c.value;
    }

    // The result keeps the decimals of the value, not of the step: -1,3 cut to whole steps is
    // -1,0. A value on a step stays there even with Rounding::up, and a step of 0 changes nothing.
    const struct {
        const char* value;
        const char* step;
        Rounding rounding;
        const char* result;
    } steps[] = {
        {"1,02", "0,05", Rounding::half_up, "1,05"},
        {"1,01", "0,05", Rounding::half_up, "1,00"},
        {"1,02", "0,01", Rounding::half_up, "1,02"},
        {"-1,3", "1", Rounding::cut, "-1,0"},
        {"1,01", "0,5", Rounding::up, "1,50"},
        {"1,50", "0,5", Rounding::up, "1,50"},
        {"1,3", "0", Rounding::up, "1,3"},
    };
    for (const auto& c : steps) {
        Amount value = amount(c.value);
        RoundFixed(8, c.rounding, value.data(), amount(c.step).data());
        EXPECT_EQ(text(value), c.result) << c.value << " to " << c.step;
    }
}

TEST(Fixed, reads_numbers_as_people_and_files_write_them)
{
    // A point is the decimal sign in 7.5 but parts thousands in 1.234,56, where a comma follows.
    // The minus may stand behind the number. The last case has 17 decimals, of which 15 are kept,
    // so its end 34567 is rounded to 346.
    const struct {
        const char* typed;
        int decimals;
        const char* value;
    } cases[] = {
        {"12,345", 2, "12,35"},
        {"7.5", -1, "7,5"},
        {"1.234,56", -1, "1234,56"},
        {"1250-", 0, "-1250"},
        {"+5 ", 0, "5"},
        {"€ 12,50", 2, "12,50"},
        {",5", 2, "0,50"},
        {"", 2, "0,00"},
        {"0,12345678901234567", -1, "0,123456789012346"},
    };
    for (const auto& c : cases) {
        Amount value;
        BufToFixed(8, c.decimals, Rounding::half_up, c.typed, value.data());
        EXPECT_EQ(text(value), c.value) << c.typed;
    }
}

TEST(Fixed, knows_its_sign)
{
    Amount zero = amount("0,00");
    EXPECT_EQ(NegFixed(8, zero.data()), 0);
    EXPECT_EQ(text(zero), "0,00");
    EXPECT_EQ(TstFixed(8, amount("-0").data()), -1);
    // Amounts are compared by value: 150 with two decimals equals 15 with one.
    EXPECT_EQ(CmpFixed(8, amount("1,50").data(), amount("1,5").data()), 0);
    EXPECT_EQ(CmpFixed(8, amount("-1,51").data(), amount("-1,5").data()), -1);
    EXPECT_EQ(CmpFixed(8, amount("0,001").data(), amount("-3").data()), 1);
}

TEST(Fixed, goes_to_integers_and_back)
{
    std::int16_t whole = 0;
    EXPECT_EQ(FixedToBin(0, amount("-2,99").data(), 8, &whole, 2), 2);
    EXPECT_EQ(whole, -2);
    std::int64_t integer = -1234;
    // The integer is turned into an amount within its own 8 bytes, so it is read as an amount from
    // here on.
    MakeFixed(8, &integer);
    EXPECT_EQ(fixed_text(8, &integer), "-1234");
    std::array<unsigned char, 16> longer;
    CopyFixed(amount("-12,34").data(), 8, longer.data(), 16);
    EXPECT_EQ(fixed_text(16, longer.data()), "-12,34");
    char narrow[5];
    // The text needs 6 characters, which is what comes back, but narrow has room for 4 and the
    // closing zero, so stars follow the sign.
    EXPECT_EQ(FixedToCString(8, amount("-12,34").data(), narrow, 5), 6);
    EXPECT_STREQ(narrow, "-***");
}
