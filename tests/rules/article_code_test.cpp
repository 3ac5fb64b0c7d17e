/*
 * Checks article codes against the EAN-13 check digit, and tax data against what each sort of
 * partner must have. An article code is completed in place or read from print with its dashes and
 * blanks. For tax data, 0 means that nothing is missing.
 */
#include "rules/article_code.h"

#include "rules/tax_data.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <string>

TEST(ArticleCode, turns_to_ean13)
{
    const struct {
        const char* typed;
        int answer;
        // The check digit weighs the digits 1 and 3 in turn: 801234567890 adds up to 93, and 7
        // brings it to 100. Short numbers get zeros in front, sixteen digits are cut to the first
        // twelve, and other text stays as it was.
        const char* code;
    } cases[] = {
        {"801234567890    ", 0, "8012345678907   "},
        {"123             ", 0, "0000000001236   "},
        {"8012345678901234", 0, "8012345678907   "},
        {"                ", -1, "                "},
        {"BULB 40W        ", -1, "BULB 40W        "},
        {"123 45          ", -1, "123 45          "},
    };
    for (const auto& c : cases) {
        std::array<char, 16> code;
        std::copy_n(c.typed, code.size(), code.begin());
        EXPECT_EQ(normalcode_if_is_number(code), c.answer) << c.typed;
        // The array has no closing null, so its size must go with it.
        EXPECT_EQ(std::string(code.data(), code.size()), c.code);
    }
}

TEST(ArticleCode, is_an_ean13_as_it_is_printed)
{
    const struct {
        const char* text;
        const char* code;
    } cases[] = {
        {"9788801000016", "9788801000016"},
        {"978-88-01-00001-6", "9788801000016"},
        {"9 788801 000016", "9788801000016"},
        {"978-88-01-00001-7", ""},
        {"978-88-01-00001", ""},
        {"", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ean13_in(c.text), c.code) << c.text;
}

TEST(TaxData, says_what_is_missing)
{
    const struct {
        rules::TaxData partner;
        // -4037 asks for the tax code, -4038 for the VAT number, and -4039 is for a natural person
        // with neither. A VAT number of blanks counts as missing.
        int answer;
    } cases[] = {
        {{}, 0},
        {{.in_vat_lists = true, .vat_number = "12345678903", .tax_code = "12345678903"}, 0},
        {{.in_vat_lists = true, .vat_number = "            ", .tax_code = "12345678903"}, -4038},
        {{.natural_person = true, .vat_number = "12345678903"}, -4037},
        {{.natural_person = true}, -4039},
        {{.private_customer = true, .tax_code = "RSSMRA80A01H501U"}, 0},
        {{.private_customer = true, .vat_number = "12345678903"}, -4037},
        {{.private_customer = true}, -4037},
    };
    for (const auto& c : cases)
        EXPECT_EQ(warning_on_cf_piva(c.partner), c.answer);
    EXPECT_EQ(codiso_to_nazione(1), "BE");
    EXPECT_EQ(codiso_to_nazione(16), "SM");
    EXPECT_EQ(codiso_to_nazione(28), "RO");
    EXPECT_EQ(codiso_to_nazione(0), "IT");
    EXPECT_EQ(codiso_to_nazione(29), "IT");
}
