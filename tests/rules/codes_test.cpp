/*
 * Checks VAT numbers, tax codes and bank coordinates against their own check characters. The first
 * two answer with an enum that tells a bad length, bad characters and a wrong check apart;
 * check_iban and check_bban answer 0 or -1.
 */
#include "rules/bank_account.h"
#include "rules/tax_code.h"
#include "rules/vat_number.h"

#include <gtest/gtest.h>

TEST(VatNumber, says_what_is_wrong)
{
    using enum rules::VatNumber;
    const struct {
        const char* text;
        rules::VatNumber expected;
    } cases[] = {
        {"00743110157", good},
        {" 12345678903 ", good},
        {"01234567897", good},
        {"98765432103", good},
        {"00743110158", wrong_check},
        {"0074311015", wrong_length},
        {"IT743110157", not_digits},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::check_vat_number(c.text), c.expected) << c.text;
}

TEST(VatNumber, notices_every_single_wrong_digit)
{
    // Digits in even places are doubled, less 9 when the result passes 9, which gives ten
    // different values for ten digits. So one changed digit moves the sum off a multiple of ten.
    const std::string good = "12345678903";
    for (std::size_t place = 0; place < good.size(); ++place)
        for (char digit = '0'; digit <= '9'; ++digit) {
            std::string other = good;
            other[place] = digit;
            EXPECT_EQ(rules::check_vat_number(other) == rules::VatNumber::good, other == good) << other;
        }
}

TEST(TaxCode, says_what_is_wrong)
{
    using enum rules::TaxCode;
    const struct {
        const char* text;
        // Eleven characters are checked as a VAT number, and letters among them give wrong_check.
        // In RSSMRA80A01H50MM a letter replaces the digit 1, which changes the check letter from U
        // to M.
        rules::TaxCode expected;
    } cases[] = {
        {"RSSMRA80A01H501U", good},
        {"BNCLRA92M52F205H", good},
        {"RSSMRA80A01H50MM", good},
        {"12345678903", good},
        {"12345678904", wrong_check},
        {"RSSMRA80A01H501X", wrong_check},
        {"rssmra80a01h501u", wrong_characters},
        {"RSSMRA80A01", wrong_check},
        {"RSSMRA80", wrong_length},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::check_tax_code(c.text), c.expected) << c.text;
}

TEST(BankAccount, coordinates_agree_with_their_cin)
{
    // Five digits of bank, five of branch and twelve of account go into the letter, so a short
    // account needs its zeros first.
    EXPECT_EQ(rules::calc_cin("0542811101000000123456"), 'X');
    EXPECT_EQ(rules::full_account(" 123456 "), "000000123456");
    EXPECT_EQ(rules::check_iban("IT60X0542811101000000123456"), 0);
    EXPECT_EQ(rules::check_iban("IT60Y0542811101000000123456"), -1);
    EXPECT_EQ(rules::check_iban("IT60X054281110100000012345"), -1);
    EXPECT_EQ(rules::check_bban("X05428111010000-0123456"), -1);
}
