/*
 * Checks how an account code is sorted by its form, how it is cut into levels, and which of the
 * two codes on a journal row is the partner. The kinds are powers of two from 1 to 32, with 0 for
 * text that fits no form. Negative answers for a row tell its failures apart.
 */
#include "rules/account_code.h"

#include <gtest/gtest.h>

TEST(AccountCode, says_what_it_names)
{
    const struct {
        const char* code;
        std::int32_t kind;
    } cases[] = {
        {"C00012", 1},
        {"F00012    ", 2},
        {"C", 0},
        {"01", 4},
        {"01.100", 8},
        {"01.100.00025", 16},
        {"01:100:00025", 16},
        {"01..5", 0},
        {"01.100.", 0},
        {"1.2.3.4", 0},
        {"#AB", 32},
        {"", 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(GetTipoPNCode(c.code), c.kind) << c.code;
}

TEST(AccountCode, gives_its_levels)
{
    std::string master, account, sub;
    EXPECT_EQ(countpoint("01.100.00025", master, account, sub, true), 2);
    EXPECT_EQ(master, "01");
    EXPECT_EQ(account, "01.100");
    EXPECT_EQ(sub, "01.100.00025");
    // A fourth level is counted, but sub stops at the third.
    EXPECT_EQ(countpoint("1.2.3.4", master, account, sub, true), 3);
    EXPECT_EQ(sub, "1.2.3");
    EXPECT_EQ(countpoint("01.", master, account, sub, true), -1);
    EXPECT_EQ(countpoint("01.100", master, account, sub, false), 0);

    int second = 0;
    EXPECT_EQ(findpoint("01.100.00025", &second), 3);
    // Both positions are one past the point: the points are at 2 and 6, so the answers are 3 and
    // 7, where the next level begins.
    EXPECT_EQ(second, 7);
    EXPECT_EQ(findpoint("01", &second), 0);
    EXPECT_EQ(findpoint("1.2.3.4", &second), -1);
}

TEST(AccountCode, a_journal_row_has_one_partner)
{
    const struct {
        const char* first;
        const char* second;
        // 1 or 2 is the place of the partner; -2 means two partners and -1 two accounts without
        // one.
        int side;
    } cases[] = {
        {"C00012", "01.100.00025", 1},
        {"01.100.00025", "F00012", 2},
        {"#AB", "F00012", 2},
        {"C00012", "F00012", -2},
        {"01.100.1", "01.100.2", -1},
        {"01.100.1", "#AB", 0},
        {"#AB", "01.100.1", 0},
        {"#AB", "#CD", -3},
        {"", "", -3},
        {"01", "F00012", -4},
        {"01.100.1", "01", -4},
    };
    for (const auto& c : cases) {
        std::string partner;
        rules::Dec amount;
        EXPECT_EQ(GetPACode(c.first, c.second, 10, 20, &partner, &amount), c.side) << c.first << c.second;
        if (c.side > 0) {
            EXPECT_EQ(partner, c.side == 1 ? c.first : c.second);
            // The amount must come from the same side as the partner, 10 from the first or 20 from
            // the second.
            EXPECT_EQ(amount, rules::Dec(10 * c.side));
        }
    }
    // The key has fixed widths: the code, 7 as two digits, and the number filled up with blanks to
    // ten.
    EXPECT_EQ(FillPAKey("C00012", 7, "2026/15"),
        "C0001207"
        "2026/15   ");
}
