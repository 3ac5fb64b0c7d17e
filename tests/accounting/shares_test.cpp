/*
 * Checks how amounts are divided: depreciation among its three kinds, and a fee into taxable part,
 * withholding and contributions. The parts must add up to the whole after rounding.
 */
#include "norvo/accounting/fees/withholding.h"
#include "rules/depreciation.h"
#include "tests/accounting/ledger_fixture.h"

using namespace norvo;

TEST_F(Ledger, the_last_kind_of_depreciation_takes_what_rounding_leaves)
{
    const struct {
        rules::DepreciationRates rates;
        const char* ordinary;
        const char* anticipated;
        const char* accelerated;
    } cases[] = {
        {{20, 0, 0}, "100", "0", "0"},
        {{20, 10, 0}, "66,6667", "33,3333", "0"},
        {{10, 10, 10}, "33,3333", "33,3333", "33,3334"},
    };
    rules::Settings company = rules::settings();
    company.euro_price_decimals = 4;
    xx_do_local_set(company);
    for (const auto& c : cases) {
        const auto shares = splitammo(c.rates, rules::in_both(100));
        EXPECT_EQ(shares.ordinary.euro, euro(c.ordinary));
        EXPECT_EQ(shares.anticipated.euro, euro(c.anticipated));
        EXPECT_EQ(shares.accelerated.euro, euro(c.accelerated));
    }
    // The exact result is 4,16625; it comes to cents despite the four price decimals set above.
    EXPECT_EQ(Calce_pc(euro("12,5"), euro("33,33")), euro("4,17"));
}

TEST_F(Ledger, a_fee_is_split_by_its_causal)
{
    const rules::LireEuro fee = rules::in_both(1000);
    // AUT leaves 250 untaxed, and 20 percent of the other 750 is 150.
    const FeeParts parts = calc_genpm_non_impo("AUT", fee);
    EXPECT_EQ(shown(parts.not_taxable.euro), "250.00");
    EXPECT_EQ(shown(calc_pm_ritenuta("20", parts.taxable).euro), "150.00");
    EXPECT_EQ(calc_genpm_non_impo("NONE", fee).taxable, fee);
    // The whole is 5.00; the share rounds to 1.67 and the remainder is the difference.
    const Contribution due = split_contrINAIL(euro("0,5"), euro("33,33"), fee);
    EXPECT_EQ(shown(due.share.euro) + " " + shown(due.remainder.euro), "1.67 3.33");
    EXPECT_EQ(shown(split_contrINPS("NONE", 24, fee).total.euro), "0.00");
}
