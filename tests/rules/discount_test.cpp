#include "rules/discount.h"

#include <gtest/gtest.h>

TEST(Discount, is_read_as_people_write_it)
{
    const auto table = [](std::string_view code) -> std::optional<std::string> {
        return code == "A5" ? std::optional<std::string>("50+10+5") : std::nullopt;
    };
    using enum rules::DiscountKind;
    const struct {
        const char* text;
        std::int32_t answer;
        rules::DiscountKind kind;
        std::int64_t value;
    } cases[] = {
        {"", 0, percentage, 0},
        {"10+5", 0, percentage, 145000},
        {"10-5", 0, percentage, 55000},
        {"-10", 0, percentage, -100000},
        {"50+10+5", 0, percentage, 572500},
        {"33,33+33,33", 0, percentage, 555512},
        {"2,5+1,25", 0, percentage, 37188},
        {"30+12,5-3", 0, percentage, 369125},
        {"5+5+5+5", 0, percentage, 185494},
        {"=3", 0, amount, 30000},
        {"*1,5", 0, percentage, 15000},
        {"/A5", 0, from_table, 572500},
        {"/B5", -2015, percentage, 0},
        {"10%", -2004, percentage, 0},
        {"10+", -2004, percentage, 0},
        {"1.5", -2004, percentage, 0},
        {"101", -2062, percentage, 0},
    };
    for (const auto& c : cases) {
        rules::Discount discount;
        EXPECT_EQ(rules::read_discount(c.text, table, discount), c.answer) << c.text;
        if (c.answer == 0) {
            EXPECT_EQ(discount.kind, c.kind) << c.text;
            EXPECT_EQ(discount.value, c.value) << c.text;
        }
    }
}
