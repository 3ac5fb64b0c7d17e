/*
 * Checks how a typed figure is read when it's rounded, stored or offered in a second reading, with
 * a comma before decimals and points between thousands. An empty answer means that there is
 * nothing to offer: rounding would change no value, or the point has no second meaning to propose.
 */
#include "kt4/base/typed_amount.h"

#include <gtest/gtest.h>

// Four digits behind a point can't be a group of thousands, so 12.3456 is taken as 12,3456 and
// becomes 12,35. 1,500 loses nothing as 1,50 and gives an empty answer; so do 10/3,125 and
// 1,2,345, which aren't one plain figure.
TEST(TypedAmount, what_is_left_of_a_figure_with_more_decimals)
{
    constexpr Kt2DisplayItem two_decimals = 14 | display::round | 2u << display::decimals_shift;
    const struct {
        const char* typed;
        const char* left;
    } cases[] = {
        {"0,0245", "0,02"},
        {"0,004", "0"},
        {"-1.234,567", "-1234,57"},
        {"12.3456", "12,35"},
        {"1,995", "2,00"},
        {"1,500", ""},
        {"1.234", ""},
        {"1.234,5", ""},
        {"7", ""},
        {"10/3,125", ""},
        {"1,2,345", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rounded_amount(c.typed, item_type::fixed, two_decimals, 8), c.left) << c.typed;
}

// Whoever comes to keep four decimals goes on typing as before.
TEST(TypedAmount, reads_a_point_in_one_way_however_many_decimals_are_kept)
{
    constexpr Kt2DisplayItem of_quantity = 12 | display::no_last_zeros | 4u << display::decimals_shift;
    constexpr Kt2DisplayItem of_rate = 14 | display::fit_decimals | 6u << display::decimals_shift;
    const struct {
        const char* typed;
        const char* quantity;
        const char* rate;
    } cases[] = {
        {"1.085", "1085", "1,085"},
        {"25.1", "25,1", "25,1"},
        {"1.936,27", "1.936,27", "1.936,27"},
        {"1.234.567", "1234567", "1234567"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(typed_amount(c.typed, item_type::fixed, of_quantity), c.quantity);
        // The shift binds before the or, so this adds the flag one bit below first_class. The
        // reading must not change with it.
        EXPECT_EQ(
            typed_amount(c.typed, item_type::fixed, of_quantity | display::first_class >> 1), c.quantity);
        EXPECT_EQ(typed_amount(c.typed, item_type::fixed, of_rate), c.rate);
    }
}

TEST(TypedAmount, tells_what_a_point_could_have_meant)
{
    // A quantity takes 1.085 for 1085, so 1.250 may have been meant as 1,250. A rate reads such a
    // point as a comma already, and in 1.250,5 the comma settles what the point is.
    constexpr Kt2DisplayItem of_quantity = 12 | display::no_last_zeros | 4u << display::decimals_shift;
    constexpr Kt2DisplayItem of_rate = 14 | display::fit_decimals | 6u << display::decimals_shift;
    constexpr Kt2DisplayItem of_money = 14 | display::fit_decimals | 2u << display::decimals_shift;
    const struct {
        const char* typed;
        Kt2DisplayItem shown;
        const char* other;
    } cases[] = {{"1.250", of_quantity, "1,250"}, {"1.250", of_money, ""}, {"1.250", of_rate, ""},
        {"1.25", of_quantity, ""}, {"0.125", of_quantity, ""}, {"1250", of_quantity, ""},
        {"1.250,5", of_quantity, ""}, {"1.250.000", of_quantity, ""}};
    for (const auto& c : cases)
        EXPECT_EQ(with_comma_instead(c.typed, item_type::fixed, c.shown, 8), c.other) << c.typed;
}
