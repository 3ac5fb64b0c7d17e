/*
 * Checks the arithmetic on amounts, quantities and percentages: rounding, limits, division by zero
 * and the lire and euro sides of a value. Many operations write their result into the second
 * operand, which may be a number or bytes in a record. Some results depend on the currency of the
 * session's years, so those tests set the company first.
 */
#include "tests/rules/company.h"

#include "kt4/base/locale.h"
#include "rules/amounts.h"

#include <vector>

using rules::Currency;
using rules::Dec;
using rules::LireEuro;

class Money : public Company { };

TEST_F(Money, results_have_the_decimals_of_what_they_are)
{
    // Halves are rounded away from zero, on both sides of it. Division takes the second operand by
    // the first, 2 / 3 = 0,67, and by zero it gives zero.
    const struct {
        void (*operation)(const Dec&, StdVal);
        Dec a;
        Dec b;
        const char* result;
    } cases[] = {
        {StdAddVal, "1,005"_d, "0"_d, "1,01"},
        {StdAddVal, "-1,005"_d, "0"_d, "-1,01"},
        {StdSubVal, "0,1"_d, "0,1"_d, "0,00"},
        {StdMulVal, "1,2345"_d, "7"_d, "8,64"},
        {StdDivVal, "3"_d, "2,00"_d, "0,67"},
        {StdDivVal, "0"_d, "2,00"_d, "0,00"},
    };
    for (const auto& c : cases) {
        // A copy, because the operation overwrites it and the message still needs the operand.
        Dec b = c.b;
        c.operation(c.a, b);
        EXPECT_EQ(b.text(), c.result) << c.a.text() << " and " << c.b.text();
    }
}

TEST_F(Money, is_calculated_where_records_hold_it)
{
    // Four fields one after the other, of 8, 6, 4 and 16 bytes; the spans below are views of the
    // same record, so each operation changes it in place.
    std::vector<std::byte> record(8 + 6 + 4 + 16);
    const std::span<std::byte> all(record);
    const auto amount = all.subspan(0, 8);
    const auto quantity = all.subspan(8, 6);
    const auto percentage = all.subspan(14, 4);
    const auto pair = all.subspan(18, 16);

    StdMovVal("-12,34"_d, amount);
    // Source and target are the same bytes: the source has to be read before the result is
    // written.
    StdAddVal(amount, amount);
    EXPECT_EQ(Dec(amount).text(), "-24,68");
    StdMovQta("3"_d, quantity);
    StdDivQta("7"_d, quantity);
    EXPECT_EQ(Dec(quantity).text(), "0,43");
    StdMovPrc("200000,00"_d, percentage);
    EXPECT_EQ(Dec(percentage).text(), "167772,15") << "held at the largest percentage";
    fill_doublefixed_from_stdval(amount, pair);
    LIEUAddVal(pair, pair);
    EXPECT_EQ(LireEuro(pair), LireEuro("-95574"_d, "-49,36"_d));
    // Says only whether there is an amount: a negative one gives 1 as well.
    EXPECT_EQ(LIEUTstVal(pair), 1);
    LIEUClrVal(pair);
    EXPECT_EQ(LIEUTstVal(pair), 0);
}

TEST_F(Money, converts_at_the_fixed_rate)
{
    EXPECT_EQ(rules::to_euro("1000"_d, 2), "0,52"_d);
    EXPECT_EQ(rules::to_euro("-1000"_d, 2), "-0,52"_d);
    EXPECT_EQ(rules::to_lire("1"_d, 0), "1936"_d);
    LireEuro price("10000"_d, "5,16"_d);
    // Each side is divided by itself and rounded to its own decimals, 3333 lire and 1,72 euro.
    LIEUDivQtaVal("3"_d, price);
    EXPECT_EQ(price, LireEuro("3333"_d, "1,72"_d));
    LIEUDivQtaVal("0"_d, price);
    EXPECT_EQ(price, LireEuro());
}

TEST_F(Money, percentages_come_out_the_same_everywhere)
{
    // The exact result is 0,33495, which rounded once would be 0,33. The 0,34 comes from rounding
    // by way of 0,335, and whoever recalculates it must do the same.
    EXPECT_EQ(rules::percent("14,5"_d, "2,31"_d, Currency::euro), "0,34"_d);

    const struct {
        const char* amount;
        const char* rate;
        const char* vat;
    } cases[] = {
        {"33,33", "22", "7,33"},
        {"10,25", "10", "1,03"},
        {"-10,25", "10", "-1,03"},
        {"1234,56", "22", "271,60"},
        {"10,01", "20", "2,00"},
    };
    for (const auto& c : cases) {
        Dec vat;
        PercentoIVAinValutaConto(Dec::typed(c.rate), Dec::typed(c.amount), vat);
        EXPECT_EQ(vat.text(), c.vat) << c.amount << " at " << c.rate;
    }
}

TEST_F(Money, vat_in_lire_rounds_up)
{
    rules::Settings in_lire;
    in_lire.this_year.currency = in_lire.previous_year.currency = Currency::lire;
    xx_do_local_set(in_lire);
    // 20 percent of 1001 is 200,2, and any fraction of a lira goes up; a whole result stays as it
    // is.
    EXPECT_EQ(rules::vat_on("20"_d, "1001"_d, Currency::lire), "201"_d);
    EXPECT_EQ(rules::vat_on("20"_d, "1000"_d, Currency::lire), "200"_d);
}

TEST_F(Money, ratios_know_their_limits)
{
    // Margin is the gain on the price, markup the gain on the cost: 20 of 100 and 20 of 80. The
    // sign of the cost doesn't matter. Where the divisor is zero a limit of 99999 stands in,
    // unless both are zero.
    const struct {
        const char* cost;
        const char* price;
        const char* margin;
        const char* markup;
    } cases[] = {
        {"80", "100", "20", "25"},
        {"-80", "100", "20", "25"},
        {"80", "0", "-99999", "-100"},
        {"0", "100", "100", "99999"},
        {"0", "0", "0", "0"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(rules::margin(Dec::typed(c.cost), Dec::typed(c.price)), Dec::typed(c.margin)) << c.cost;
        EXPECT_EQ(rules::markup(Dec::typed(c.cost), Dec::typed(c.price)), Dec::typed(c.markup)) << c.cost;
    }
    std::array<std::byte, 4> share;
    StdMovPrc(rules::exact_incidence("50"_d, "2"_d), std::span<std::byte>(share));
    // The same digits as the 167772,15 of a percentage with two decimals: more decimals leave less
    // room before the comma.
    EXPECT_EQ(Dec(share).text(), "1677,7215") << "2500 % doesn't fit with 4 decimals";
}

TEST_F(Money, the_session_year_decides_the_account_currency)
{
    rules::Settings company;
    company.previous_year.currency = Currency::lire;
    // From here on the previous year decides, so amounts are taken as lire, and 1936 of them make
    // 1 euro.
    company.works_on_previous_year = true;
    xx_do_local_set(company);
    EXPECT_EQ(get_valuta_di_conto(), Currency::lire);
    EXPECT_TRUE(rules::first_year_in_euro());
    EXPECT_EQ(rules::in_both("1936"_d), LireEuro("1936"_d, "1"_d));
    EXPECT_EQ(class_decimals(1), 0);
    EXPECT_EQ(class_decimals(4), 4);
}
