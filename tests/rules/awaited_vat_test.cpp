/*
 * Checks VAT that waits for the money of an invoice: pay and credit return what falls due, and vat
 * holds what still waits. The first test replays the events of each case in every order and
 * expects the same end. The second follows one invoice step by step as money goes back and
 * returns.
 */
#include "rules/awaited_vat.h"

#include <gtest/gtest.h>

#include <numeric>

using rules::Dec;

// An invoice of 1.000 and 220 of VAT.
TEST(AwaitedVat, falls_due_with_the_money_that_is_kept_whatever_came_first)
{
    struct Event {
        int money;
        int vat = 0;  // of a credit note
    };
    const struct {
        std::vector<Event> events;
        int due;
        int waits = 0;
    } cases[] = {
        {{{1098}, {244, 44}, {-122}}, 176},
        {{{500}, {598}, {244, 44}, {-50}, {-72}}, 176},
        {{{1220}, {244, 44}, {-244}}, 176},
        {{{1220}, {220, 20}, {-220}}, 200},
        {{{1098}, {122}, {-122}, {122}}, 220},
        {{{1220}, {1220, 220}, {-1220}}, 0},
        {{{610}, {244, 44}}, 110, 66},
        {{{610}, {-610}, {244, 44}, {976}}, 176},
        {{{1220}, {-610}}, 110, 110},
        {{{1220}, {-1220}}, 0, 220},
        {{{610}, {-1220}, {1220}}, 110, 110},
        {{{1098}, {244, 44}, {-610}}, 88, 88},
    };
    for (const auto& c : cases)
        for (const int sign : {1, -1}) {  // a credit note may wait for its money, too
            std::vector<std::size_t> order(c.events.size());
            std::iota(order.begin(), order.end(), 0);
            do {
                rules::AwaitedVat awaited {1220 * sign, 220 * sign};
                Dec due;
                for (const std::size_t i : order) {
                    const auto& [money, vat] = c.events[i];
                    // The VAT of a credit note comes off at once. After 1098 is paid, 198 is due;
                    // a note for 244 leaves 976, which is fully paid, so the last 22 falls due and
                    // 44 comes off: 176.
                    due = due
                        + (vat != 0 ? awaited.credit(money * sign, vat * sign) - vat * sign
                                    : awaited.pay(money * sign));
                }
                EXPECT_EQ(due.at(2).text() + ' ' + awaited.vat.at(2).text(),
                    Dec(c.due * sign).at(2).text() + ' ' + Dec(c.waits * sign).at(2).text())
                    << testing::PrintToString(order) << " of case " << &c - cases;
            } while (std::ranges::next_permutation(order).found);
        }
}

TEST(AwaitedVat, goes_back_with_the_money_and_waits_again)
{
    rules::AwaitedVat awaited {1220, 220};
    awaited.pay(1098);
    awaited.credit(244, 44);
    // Of the 976 left, the first 122 going back was paid in excess and moves no VAT. The other 488
    // is half of the invoice and takes 88 with it.
    EXPECT_EQ(awaited.pay(-122 - 488), Dec(-88));
    EXPECT_EQ(awaited.vat, Dec(88));
    EXPECT_EQ(awaited.pay(244), Dec(44));
    EXPECT_EQ(awaited.pay(-732), Dec(-132));
    EXPECT_EQ(awaited.vat, Dec(176));
}
