/*
 * Calculates with signed integers whose length in bytes is given at each call. Values mostly enter
 * as typed text through BufToBin, are changed in place, and are compared again as text or as
 * native numbers. What a result cannot hold, such as a carry, a high half or bits shifted out, has
 * to come back separately, and the tests check that part too.
 */
#include "kt4/base/integer.h"

#include <gtest/gtest.h>

#include <array>

// Parses at the full 16 bytes. As the low bytes come first, the tests can also use the value at a
// shorter length, such as -1234 at 8 bytes.
static std::array<std::uint8_t, 16> stored(std::string_view text)
{
    std::array<std::uint8_t, 16> x {};
    BufToBin(16, text, x.data());
    return x;
}

TEST(Integer, texts_go_in_and_come_back)
{
    // The sign may stand before or behind the digits, blanks around them are skipped, and an empty
    // text counts as 0. -32768 is the lowest value of two bytes.
    const struct {
        int n;
        const char* typed;
        const char* text;
    } cases[] = {
        {4, "-17", "-17"},
        {4, "", "0"},
        {4, "1250-", "-1250"},
        {4, "+5", "5"},
        {4, " 12 ", "12"},
        {2, "-32768", "-32768"},
        {16, "12345678901234567890123456789", "12345678901234567890123456789"},
        {12, "-1000000000000000000000", "-1000000000000000000000"},
    };
    for (const auto& c : cases) {
        const auto x = [&] {
            std::array<std::uint8_t, 16> value {};
            BufToBin(c.n, c.typed, value.data());
            return value;
        }();
        EXPECT_EQ(integer_text(c.n, x.data()), c.text) << c.typed;
    }
}

TEST(Integer, a_text_without_room_becomes_asterisks_and_says_what_it_needs)
{
    const auto x = stored("-1234");
    char text[10] = "#########";
    // Here the limit includes the closing zero. A limit of 4 leaves three characters for the five
    // of -1234, so the sign and two asterisks appear, while the answer still tells the five
    // needed.
    EXPECT_EQ(BinToCString(8, x.data(), text, 10), 5);
    EXPECT_STREQ(text, "-1234");
    EXPECT_EQ(BinToCString(8, x.data(), text, 4), 5);
    EXPECT_STREQ(text, "-**");
    // The mark shows that with a limit of 1 only the asterisk is written, without a zero behind
    // it.
    text[1] = '#';
    EXPECT_EQ(BinToCString(8, x.data(), text, 1), 1);
    EXPECT_EQ((std::string_view {text, 2}), "*#");
    EXPECT_EQ(BinToCString(8, x.data(), text, 0), -1);
}

TEST(Integer, divides_toward_zero_at_any_length)
{
    // The remainder comes without a sign: -7 divided by 3 gives -2 and 1, where C++ would give -1.
    const struct {
        const char* dividend;
        const char* divisor;
        const char* quotient;
        const char* remainder;
    } cases[] = {
        {"-7", "3", "-2", "1"},
        {"7", "-3", "-2", "1"},
        {"100000000000000000003", "10000000000", "10000000000", "3"},
        {"-340282366920938463463374607431", "99999999999999999999", "-3402823669", "20938463466777431100"},
    };
    for (const auto& c : cases) {
        auto x = stored(c.dividend);
        const auto divisor = stored(c.divisor);
        auto remainder = stored("");
        // The divisor comes first; the quotient replaces the dividend.
        EXPECT_TRUE(DivBin(16, divisor.data(), x.data(), remainder.data()).ok());
        EXPECT_EQ(integer_text(16, x.data()), c.quotient);
        EXPECT_EQ(integer_text(16, remainder.data()), c.remainder);
    }
    auto x = stored("-25");
    // In contrast to DivBin, the remainder returned here keeps the sign: -25 gives -2 and -5.
    EXPECT_EQ(Div10Bin(4, x.data()), -5);
    EXPECT_EQ(BinToLong(4, x.data()), -2);
    // Division by zero reports an error and also sets the dividend to 0.
    EXPECT_EQ(DivBin(4, stored("0").data(), x.data()), bad_argument);
    EXPECT_EQ(TstBin(4, x.data()), 0);
}

TEST(Integer, what_does_not_fit_a_byte_is_answered)
{
    std::uint8_t a = 1;
    std::uint8_t b = 255;
    // 255 + 1 leaves 0 and a carry of 1; taking 1 off again borrows, which is answered as -1.
    EXPECT_EQ(AddBin(1, &a, &b), 1);
    EXPECT_EQ(b, 0);
    EXPECT_EQ(SubBin(1, &a, &b), -1);
    EXPECT_EQ(b, 255);
    std::uint8_t high = 0;
    a = 255;
    MulBin(1, &a, &b, &high);
    // 255 * 255 is 0xFE01: the low byte stays in b, the high one goes to its own place.
    EXPECT_EQ(high << 8 | b, 65025);

    std::uint16_t bits = 0x8123;
    // The bits pushed out are returned as a number: 0x8123 moved left by 12 keeps 0x3000 and hands
    // out 0x812. To the right, zeros move in even though the top bit was set.
    EXPECT_EQ(BinLShift(2, &bits, 12, 0), 0x812);
    EXPECT_EQ(bits, 0x3000);
    bits = 0x8123;
    EXPECT_EQ(BinRShift(2, &bits, 12, 0), 0x123);
    EXPECT_EQ(bits, 0x0008);
}

TEST(Integer, compares_and_measures_with_the_sign)
{
    // The length must leave room for the sign, so 128 takes two bytes and -128 one; 0 and -1
    // consist of sign bits alone and take none.
    const struct {
        int value;
        int length;
    } cases[] = {{128, 2}, {-128, 1}, {-129, 2}, {127, 1}, {0, 0}, {-1, 0}, {70000, 3}};
    for (const auto& c : cases)
        EXPECT_EQ(LenBin(4, &c.value), c.length) << c.value;
    // The difference of these two would overflow an int, so a comparison by subtraction would show
    // here.
    const int low = std::numeric_limits<int>::min();
    const int high = std::numeric_limits<int>::max();
    EXPECT_EQ(CmpBin(4, &low, &high), -1);
    EXPECT_EQ(CmpBin(4, &high, &low), 1);
    EXPECT_EQ(CmpBin(4, &low, &low), 0);
}
