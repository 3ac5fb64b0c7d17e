/*
 * Checks discount expressions, from the text people type to the amount that comes off, and the
 * markups, class discounts and agreements around them. CompSconto answers 0 for percentages, 1 for
 * an amount, 2 for percentages found under a code, and less than zero for a refusal. Codes such as
 * /AB are looked up through the company settings, which SetUp fills before each test.
 */
#include "rules/discount.h"

#include "common/errors.h"
#include "common/stock.h"
#include "rules/discount_class.h"
#include "rules/sale_price.h"
#include "tests/rules/company.h"

#include <map>

using rules::Currency;
using rules::Dec;
using rules::Figure;
using rules::LireEuro;

class Discount : public Company {
protected:
    void SetUp() override
    {
        // The table ends with the call, so the text goes out as a copy. Its codes are in capitals,
        // and /ab must still find AB.
        company.discounts = [](std::string_view code) -> std::optional<std::string> {
            const std::map<std::string_view, std::string> table {
                {"AB", "10+5"}, {"FX", "=3"}, {"PC", "10%+5%"}};
            const auto entry = table.find(code);
            return entry == table.end() ? std::nullopt : std::optional(entry->second);
        };
        xx_do_local_set(company);
    }
    rules::Settings company;
};

TEST_F(Discount, is_read_as_people_write_it)
{
    const struct {
        const char* text;
        int answer;
        // Each part works on what the one before left: 10+5 takes 10 and then 5% of 90, together
        // 14,5. A later minus adds, so 10-5 leaves 90 times 1,05 = 94,5. A minus in front turns
        // the whole result round: -10+5 is -14,5.
        const char* value;
    } cases[] = {
        {"            ", 0, "0"},
        {"10+5        ", 0, "14,5000"},
        {"10-5", 0, "5,5000"},
        {"-10", 0, "-10,0000"},
        {"-10+5", 0, "-14,5000"},
        {"50+50", 0, "75,0000"},
        {"100", 0, "100,0000"},
        {"10,5", 0, "10,5000"},
        {"10+", 0, "10,0000"},
        {"50+10+5", 0, "57,2500"},
        {"33,33+33,33", 0, "55,5512"},
        {"2,5+1,25", 0, "3,7188"},
        {"30+12,5-3", 0, "36,9125"},
        {"5+5+5+5", 0, "18,5494"},
        {"=12,5", 1, "12,5000"},
        {"=", 1, "0,0000"},
        {"*1,5", 0, "1,500"},
        {"/AB", 2, "14,5000"},
        {"/ab", 2, "14,5000"},
        {"/FX", 1, "3,0000"},
        {"/ZZ", -2015, "0"},
        {"/", -2015, "0"},
        {"110", -2062, "0"},
        {"10.5", -2004, "0"},
        {"10%", 0, "10,0000"},
        {"10 % + 5 %", 0, "14,5000"},
        {"1 5", -2004, "0"},
        {"/PC", 2, "14,5000"},
        {"10x", -2004, "0"},
        {"=3+2", -2004, "0"},
    };
    for (const auto& c : cases) {
        // Starting from 77 shows that blank and refused texts set the value to 0.
        Dec value(77);
        EXPECT_EQ(CompSconto(c.text, value), c.answer) << c.text;
        EXPECT_EQ(value.text(), c.value) << c.text;
    }
    Dec value;
    // The buffer needs room for twelve characters, as the expression found under the code is
    // filled up with blanks.
    std::string stored(12, '?');
    EXPECT_EQ(CompSconto("/AB", value, stored.data()), 2);
    EXPECT_EQ(stored, "10+5        ");
}

TEST_F(Discount, comes_off_an_amount)
{
    const struct {
        const char* expression;
        const char* quantity;
        const char* amount;
        const char* discount;
        // An amount is for one piece, so =3 on 4 pieces is 12, and it counts once when the
        // quantity is zero. Percentages ignore the quantity: 14,5% of 8,64 is 1,25.
        bool is_amount;
    } cases[] = {
        {"10", "0", "200,00", "20,00", false},
        {"10+5", "7", "8,64", "1,25", false},
        {"50+10+5", "0", "1234,56", "706,79", false},
        {"/AB", "0", "200,00", "29,00", false},
        {"=3", "4", "200,00", "12,00", true},
        {"=3", "0", "200,00", "3,0000", true},
        {"110", "1", "200,00", "0", false},
    };
    for (const auto& c : cases) {
        const auto [value, is_amount] = rules::discount_on(
            Dec::typed(c.amount), c.expression, Dec::typed(c.quantity), Currency::euro, Figure::amount);
        EXPECT_EQ(value.text(), c.discount) << c.expression;
        EXPECT_EQ(is_amount, c.is_amount) << c.expression;
    }
}

TEST_F(Discount, makes_a_sale_price_of_a_cost)
{
    using enum rules::Markup;
    const struct {
        const char* expression;
        rules::Markup markup;
        const char* step;
        const char* price;
        // 75 plus 25% is 93,75, while 25% of the price means 75 / 0,75 = 100. A markup on cost may
        // pass 100, but not in parts.
        int answer;
    } cases[] = {
        {"25", on_cost, "0", "93,7500", 0},
        {"25", on_price, "0", "100,00", 0},
        {"25", on_cost, "0,5", "94,0000", 0},
        {"150", on_cost, "0", "187,5000", 0},
        {"150+10", on_cost, "0", "9,99", refusal::markup_in_parts},
        {"-110", on_cost, "0", "9,99", -2062},
        {"100", on_price, "0", "9,99", refusal::margin_too_large},
        {"1.5", on_cost, "0", "9,99", -2004},
    };
    for (const auto& c : cases) {
        // A refusal must leave the price as it was, so 9,99 comes back.
        Dec price = "9,99"_d;
        EXPECT_EQ(
            rules::sale_price("75"_d, price, c.expression, c.markup, Dec::typed(c.step), Currency::euro),
            c.answer);
        EXPECT_EQ(price.text(), c.price) << c.expression;
    }

    const LireEuro price("1000"_d, "10"_d);
    const LireEuro step("0"_d, "0,5"_d);
    // 10 plus 3% is 10,30, which lies between the steps 10 and 10,50. The lire step is zero, so
    // 1030 isn't rounded.
    EXPECT_EQ(rules::varied(price, "3"_d, step, rules::ToStep::up), LireEuro("1030"_d, "10,5"_d));
    EXPECT_EQ(rules::varied(price, "3"_d, step, rules::ToStep::down), LireEuro("1030"_d, "10"_d));
}

TEST_F(Discount, of_a_class_takes_the_closest_row)
{
    const rules::ArticleKind article {"BULB            ", "AB1234", "ACME  "};
    const rules::ClassRow main {"", "AB", "", "1", {}};
    const rules::ClassRow producer {"", "", "ACME", "2", {}};
    const rules::ClassRow category {"", "AB1234", "", "3", {}};
    const rules::ClassRow both {"", "AB1234", "ACME", "4", {}};
    const rules::ClassRow other {"", "AB1234", "OTHER", "5", {}};
    const rules::ClassRow own {"BULB", "", "", "6", {}};
    const rules::ClassRow net {"BULB", "", "", "", {"1936"_d, "1"_d}};
    const struct {
        // A row for the article itself comes first, then category with producer, category,
        // producer, and main category. A row with another producer is left out even if its
        // category fits. Of two rows for the article the first wins, so net before own gives an
        // empty expression.
        std::vector<rules::ClassRow> rows;
        const char* expression;
    } cases[] = {
        {{other}, ""},
        {{main, other}, "1"},
        {{producer, main}, "2"},
        {{producer, category, main}, "3"},
        {{both, category, producer}, "4"},
        {{both, own, net}, "6"},
        {{both, net, own}, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::class_discount(article, c.rows).expression, c.expression);
    EXPECT_EQ(rules::class_discount(article, std::vector {both, net}).net_price, net.net_price);
    EXPECT_EQ(test_categ("AB1234", "AB    "), 0);
    // Two characters followed by blanks stand for a main category; a longer beginning such as AB12
    // doesn't match.
    EXPECT_NE(test_categ("AB1234", "AB12  "), 0);
}

TEST_F(Discount, needs_an_agreement_that_is_valid)
{
    const auto day = [](int month, int day) { return static_cast<DayNumber>(day_number(2026, month, day)); };
    const rules::Agreement march {day(3, 1), day(3, 31), "C00012"};
    // An end of 0 means no end, and an empty partner fits whoever asks.
    const rules::Agreement open {day(3, 1), 0, ""};
    EXPECT_EQ(rules::check_agreement(march, day(3, 31), "C00012"), 0);
    EXPECT_EQ(rules::check_agreement(march, day(4, 1), "C00012"), -2289);
    EXPECT_EQ(rules::check_agreement(march, day(3, 31), "C00013"), -4028);
    EXPECT_EQ(rules::check_agreement(open, day(12, 31), "C00013"), 0);
    EXPECT_EQ(rules::check_agreement(open, day(2, 28), ""), -2289);
}
