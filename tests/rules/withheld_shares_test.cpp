/*
 * Finds how much of each payment is tax that was withheld from the payee. The first test starts
 * from the amounts withheld that were entered and shares them among invoices paid in part; the
 * second has no such entries and must tell it from the payments. Both recognise a part of what the
 * payee gets, a part of the whole, or either with the tax on top.
 */
#include "rules/withheld_shares.h"

#include <gtest/gtest.h>

using rules::Dec;

namespace {

Dec euro(const char* amount)
{
    return Dec::typed(amount).at(2);
}

struct Invoice {
    const char* paid;
    const char* open;
    const char* withheld;
    // Contained in what is withheld, but not among the taxes that are shared.
    const char* contributions = "0";
};

std::string shown(const std::vector<Dec>& amounts)
{
    std::string all;
    for (const Dec& amount : amounts)
        all += amount.at(2).text() + ' ';
    return all;
}

}

// Of 1.220 the payee gets 1.020, of 610 she gets 510.
TEST(WithheldShares, are_told_by_what_is_paid)
{
    constexpr auto alone = rules::PaidWith::invoices_alone;
    constexpr auto others = rules::PaidWith::other_things;
    const struct {
        const char* what;
        std::vector<Invoice> invoices;
        std::vector<const char*> amounts;
        rules::PaidWith with;
        const char* shares;
    } cases[] = {
        {"both whole", {{"610", "610", "100"}, {"1220", "1220", "200"}}, {"300"}, alone, "100,00 200,00 "},
        {"one whole, one half with its part", {{"305", "610", "100"}, {"1220", "1220", "200"}}, {"250"},
            alone, "50,00 200,00 "},
        {"half with all that is withheld", {{"355", "610", "100"}, {"340", "1220", "200"}}, {"100"}, alone,
            "100,00 0,00 "},
        {"each half with its part", {{"305", "610", "100"}, {"610", "1220", "200"}}, {"150"}, alone,
            "50,00 100,00 "},
        {"twins, each half with its part", {{"305", "610", "100"}, {"305", "610", "100"}}, {"100"}, alone,
            "50,00 50,00 "},
        {"twins, one without any", {{"510", "610", "100"}, {"355", "610", "100"}}, {"100"}, alone,
            "0,00 100,00 "},
        {"twins, one with nothing else", {{"255", "610", "100"}, {"100", "610", "100"}}, {"100"}, alone,
            "0,00 100,00 "},
        {"twins, a round sum each, one with its part", {{"660", "976", "160"}, {"500", "976", "160"}},
            {"160"}, alone, "160,00 0,00 "},
        {"the sum of their parts is all of one",
            {{"18,30", "36,60", "6"}, {"8,13", "24,40", "4"}, {"10,17", "30,50", "5"}}, {"6"}, alone,
            "3,00 1,33 1,67 "},
        {"nothing for the payee", {{"152", "1854,40", "304"}, {"126,22", "1732,40", "284"}}, {"278,22"},
            alone, "152,00 126,22 "},
        {"a third of one, all that is withheld from the other",
            {{"406,67", "1220", "200"}, {"355", "610", "100"}}, {"166,67"}, alone, "66,67 100,00 "},
        {"taxes without the contributions", {{"1335", "2440", "570", "170"}, {"355", "610", "100"}}, {"500"},
            alone, "400,00 100,00 "},
        {"more than a lowered fee withholds", {{"532,50", "915", "120"}, {"408", "1464", "240"}}, {"150"},
            alone, "150,00 0,00 "},
        {"more than a corrected invoice withholds", {{"1464", "1464", "240"}, {"1220", "1098", "180"}},
            {"440"}, alone, "240,00 200,00 "},
        {"another debt", {{"510", "1220", "200"}}, {"150"}, others, "0,00 "},
        {"beside other things", {{"710", "1220", "200"}}, {"200"}, others, "200,00 "},
    };
    for (const auto& c : cases) {
        // Both lists keep the order of the table, since the shares are compared by their place.
        std::vector<rules::PartPaid> parts;
        for (const auto& [paid, open, withheld, contributions] : c.invoices)
            parts.push_back({euro(paid), euro(open), euro(withheld), euro(contributions)});
        std::vector<Dec> amounts;
        for (const char* amount : c.amounts)
            amounts.push_back(euro(amount));
        EXPECT_EQ(shown(rules::share_withheld(parts, amounts, c.with)), c.shares) << c.what;
    }
}

TEST(WithheldShares, are_told_by_amounts_alone_once_no_entry_does)
{
    // The whole is 1220 with 200 withheld. 510 is half of the 1020 for the payee, so what comes
    // after it is tax; 710 is that half with the whole 200, and 610 is half of everything with
    // 100.
    const struct {
        std::vector<const char*> paid;
        const char* left;
        const char* withheld;
    } cases[] = {
        {{"1020"}, "200", "0,00 "},
        {{"1220"}, "200", "200,00 "},
        {{"1020", "200"}, "200", "0,00 200,00 "},
        {{"510", "120", "80"}, "200", "0,00 120,00 80,00 "},
        {{"510", "100"}, "200", "0,00 100,00 "},
        {{"710"}, "200", "200,00 "},
        {{"610"}, "200", "100,00 "},
        {{"710"}, "0", "0,00 "},
    };
    for (const auto& c : cases) {
        std::vector<Dec> paid;
        for (const char* amount : c.paid)
            paid.push_back(euro(amount));
        EXPECT_EQ(shown(rules::withheld_in(paid, euro(c.left), euro("200"), euro("1220"))), c.withheld)
            << testing::PrintToString(c.paid);
    }
}
