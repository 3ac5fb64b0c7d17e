#include "norvo/exchange/fixed_formats.h"

#include "norvo/exchange/plain_text.h"

#include <gtest/gtest.h>

using norvo::Sign;
using rules::Dec;

TEST(FixedFormats, fill_their_places)
{
    const std::pair<std::string, const char*> cases[] = {
        {fixed2ediel_fmt(Dec(125, 1), 5, 3, Sign::none), "00012500"},
        {fixed2ediel_fmt(Dec(-125, 1), 5, 3, Sign::first), "-00012500"},
        {fixed2ediel_fmt(Dec(123456, 4), 5, 2, Sign::none), "0001234"},
        {fixed2ediel_fmt(7, 2, 1, Sign::first), "+070"},
        {bin2ediel_fmt(1234567, 6), "123456"},
        {ediel_format_filename("F/T", 125), "FT0000125.txt"},
        {ltoformat(1234567, 12), "   1.234.567"},
        {ltoformat(-123, 0), "-123"},
        {Kt2DateToISO8601String(0), "0000-00-00"},
        {fixed_to_puntostr(Dec(-5, 2)), "-0.05"},
        {vkm_filter_buffer("a\x01\x8E\tb"), "a  \tb"},
        {norvo::in_ascii("Caffè d’Ÿ\r\nß€ÿÀ"), "Caffe d'?  sEyA"},
        {norvo::within_latin_1("È 5 €—Œ"), "È 5 EUR-?"},
    };
    for (const auto& [made, expected] : cases)
        EXPECT_EQ(made, expected);
}
