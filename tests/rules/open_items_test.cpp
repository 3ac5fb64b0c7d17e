/*
 * Checks what is still open on documents: which instalments a balance belongs to, how old amounts
 * are, how document numbers sort and how long payment took.
 */
#include "rules/open_items.h"

#include <gtest/gtest.h>

using rules::Dec;
using rules::in_both;

TEST(OpenItems, the_balance_covers_the_last_instalments)
{
    // Payments are taken to have settled the earliest instalments, so the balance is laid on from
    // the last one back. What exceeds the schedule, or has the opposite sign, goes to the first. A
    // credit note works the same with its signs turned.
    const struct {
        int each;
        Dec balance;
        const char* unpaid;
    } cases[] = {
        {100, 150, "2:50,00 3:100,00 "},
        {100, 350, "1:150,00 2:100,00 3:100,00 "},
        {100, -50, "1:-50,00 "},
        {100, -150, "1:-150,00 "},
        {-100, -150, "2:-50,00 3:-100,00 "},
        {100, {1, 2}, "3:0,01 "},
        {100, 0, ""},
    };
    for (const auto& c : cases) {
        const std::vector<rules::Instalment> schedule(3, {0, in_both(c.each)});
        std::string unpaid;
        for (const auto& one : rules::unpaid_instalments(schedule, in_both(3 * c.each), in_both(c.balance)))
            unpaid += std::to_string(one.number) + ':' + one.still_due.euro.at(2).text() + ' ';
        EXPECT_EQ(unpaid, c.unpaid);
    }
}

TEST(OpenItems, day_30_is_in_the_first_month)
{
    rules::AmountsByAge amounts;
    for (const int days : {0, 30, 31, 60, 61, 90, 91, 400})
        add369o(in_both(1), amounts, days);
    // Eight amounts of 1, two for each age, with both edges of each range among them.
    for (const auto& amount : amounts)
        EXPECT_EQ(amount.euro, 2);
}

TEST(OpenItems, document_numbers_sort_by_their_value)
{
    // Equal values still have an order, 7 before 007. Letters compare without regard to case, and
    // a number that begins with one is compared as text, so A10 comes before A9.
    const char* order[] = {"7", "007", "9", "10", "10a", "10B", "A10", "A9"};
    for (std::size_t i = 1; i < std::size(order); ++i) {
        EXPECT_LT(numdoc_cmp(order[i - 1], order[i]), 0) << order[i];
        EXPECT_GT(numdoc_cmp(order[i], order[i - 1]), 0) << order[i];
    }
}

TEST(OpenItems, only_settled_documents_have_payment_days)
{
    using Payments = std::vector<rules::PaymentDays::Payment>;
    rules::PaymentDays days;
    EXPECT_FALSE(days.add_document(-30, {}));
    EXPECT_FALSE(days.add_document(100, Payments {{60, 30}}));
    EXPECT_FALSE(days.average());
    // Weighted by amount: (60 x 30 + 40 x 90) / 100 = 54.
    EXPECT_EQ(days.add_document(100, Payments {{60, 30}, {40, 90}}), Dec(54));
    EXPECT_EQ(days.add_document(300, Payments {{300, 10}}), Dec(10));
    // The two documents refused above don't count: (100 x 54 + 300 x 10) / 400 = 21.
    EXPECT_EQ(days.average(), Dec(21));
}
