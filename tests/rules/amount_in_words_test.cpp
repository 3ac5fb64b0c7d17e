/*
 * Checks amounts written out as Italian words, first against fixed examples and then against the
 * spellout tool for about three thousand amounts. The second test needs that tool installed, as it
 * has nothing else to compare with.
 */
#include "rules/amount_in_words.h"

#include "tests/devices/outside.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>
#include <vector>

using rules::LastThree;

TEST(AmountInWords, reads_as_on_a_bill)
{
    const std::pair<int, const char*> cases[] = {{0, ""}, {88, "ottantotto"}, {108, "centootto"},
        {21018, "ventunomiladiciotto"}, {2500000, "duemilionicinquecentomila"}, {1001000, "unmilionemille"},
        {1'234'000'001, "novecentonovantanovemilioniuno"}};
    for (const auto& [amount, words] : cases)
        EXPECT_EQ(itaincifre(amount, LastThree::in_words), words);
    EXPECT_EQ(itaincifre(1001, LastThree::in_digits), "mille/1");
    EXPECT_EQ(euro_in_lettere(rules::Dec::typed("1234,05"), 60), "milleduecentotrentaquattro/05");
    EXPECT_EQ(euro_in_lettere(20, 9), "venti");
}

TEST(AmountInWords, agrees_with_spellout_but_for_blanks_and_accents)
{
    std::vector<int> amounts;
    for (int amount = 1; amount <= 2100; ++amount)
        amounts.push_back(amount);
    // A fixed seed draws the same amounts on each run, so a failure can be repeated.
    std::mt19937 dice(7);
    for (const unsigned below : {100'000u, 3'000'000u, 999'999'999u})
        for (int count = 0; count < 300; ++count)
            amounts.push_back(1 + static_cast<int>(dice() % below));
    std::string command = "PATH=$PATH:/usr/lib/libnumbertext spellout -l it";
    for (const int amount : amounts)
        command += ' ' + std::to_string(amount);
    // The tool answers with a line for each amount in the order given, which keeps the loop below
    // in step.
    std::istringstream spelt(output_of(command + " | sed 's/ //g; s/é/e/g'"));
    for (const int amount : amounts) {
        std::string words;
        std::getline(spelt, words);
        ASSERT_EQ(itaincifre(amount, LastThree::in_words), words) << amount;
    }
}
