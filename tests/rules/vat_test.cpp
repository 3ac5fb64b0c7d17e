/*
 * Checks VAT found within an amount or added to a price, and the duty on bank receipts and other
 * instalments. Amounts are worked out in lire and euro side by side, each with its own rounding.
 * Steps, rates and brackets come from the settings, so these are set with xx_do_local_set before
 * the calls.
 */
#include "rules/vat.h"

#include "rules/stamp_duty.h"
#include "tests/rules/company.h"

using rules::Currency;
using rules::Dec;
using rules::LireEuro;

class Vat : public Company { };

TEST_F(Vat, is_found_in_amounts_that_include_it)
{
    const struct {
        const char* amount;
        const char* rate;
        const char* vat;
    } cases[] = {
        {"122,00", "22", "22,00"},
        {"100,00", "22", "18,03"},
        {"99,99", "22", "18,03"},
        {"19,90", "22", "3,59"},
        {"10,00", "10", "0,91"},
        {"50,00", "5", "2,38"},
        {"1234,56", "4", "47,48"},
        {"0,02", "22", "0,00"},
        {"-100,00", "22", "-18,03"},
    };
    // 100 × 22 / 122 is 18,0328 and gives 18,03. An amount below zero gives the same figure with
    // its sign.
    for (const auto& c : cases) {
        Dec vat;
        Scorpora(Dec::typed(c.rate), Dec::typed(c.amount), vat, Currency::euro);
        EXPECT_EQ(vat.text(), c.vat) << c.amount << " at " << c.rate;
    }
    EXPECT_EQ(rules::vat_within("22"_d, "1220"_d, Currency::lire), "220"_d);
    // 166,67 becomes whole lire, while the VAT in a unit price keeps four decimals.
    EXPECT_EQ(rules::vat_within("20"_d, "1000"_d, Currency::lire), "167"_d);
    EXPECT_EQ(rules::vat_within("22"_d, "2,0000"_d, Currency::euro, rules::Figure::unit_price), "0,3607"_d);
}

TEST_F(Vat, makes_prices_that_include_it)
{
    rules::Settings company;
    company.price_step = {"100"_d, "0,05"_d};
    xx_do_local_set(company);
    const LireEuro price("1000"_d, "1,2345"_d);
    LireEuro out;
    cl_calcPconiva(out, price, "22"_d, rules::PriceVat::with_price);
    EXPECT_EQ(out, LireEuro("1220"_d, "1,5061"_d));
    cl_calcPconiva(out, price, "22"_d, rules::PriceVat::alone);
    EXPECT_EQ(out, LireEuro("220"_d, "0,2716"_d));
    // The step has no effect until this is set. Then prices go up to it: 1220 to 1300 and 1,5061
    // to 1,55, where the nearest steps would be 1200 and 1,50.
    company.prices_with_vat_to_step = true;
    xx_do_local_set(company);
    cl_calcPconiva(out, price, "22"_d, rules::PriceVat::with_price);
    EXPECT_EQ(out, LireEuro("1300"_d, "1,55"_d));
}

TEST_F(Vat, stamp_duty_counts_itself)
{
    rules::Settings company;
    company.duty_per_mille = "12"_d;
    company.duty_brackets[0] = {{"250000"_d, "129,11"_d}, {"3500"_d, "1,81"_d}};
    company.duty_brackets[1] = {{"500000"_d, "258,23"_d}, {"5000"_d, "2,58"_d}};
    xx_do_local_set(company);
    EXPECT_EQ(rules::bank_receipt_duty("100"_d, Currency::euro), "1,81"_d);
    // 128 would fit the first bracket, but with its duty of 1,81 it is 129,81 and passes 129,11,
    // so the next one applies. 300 is beyond the last and bears none.
    EXPECT_EQ(rules::bank_receipt_duty("128"_d, Currency::euro), "2,58"_d);
    EXPECT_EQ(rules::bank_receipt_duty("300"_d, Currency::euro), "0"_d);

    const rules::Instalment half {0, {"160000"_d, "83"_d}};
    // Each half is judged for itself: twice 3500 lire and twice 1,81.
    EXPECT_EQ(rules::stamp_duty(std::vector {half, half}, rules::paid_by_bank_receipt),
        LireEuro("7000"_d, "3,62"_d));
    // 12 per mille of 83 is 0,996; of 84 it passes the whole euro.
    EXPECT_EQ(rules::stamp_duty(std::vector {half, half}, 1), LireEuro("3800"_d, "0"_d));
    EXPECT_EQ(rules::per_mille_duty("84"_d, Currency::euro), "1"_d);
}
