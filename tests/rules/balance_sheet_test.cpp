/*
 * Checks how a balance sheet adds up its items, works out formulas, rounds to whole euros and lays
 * out its lines. Sheet builds a small chart from codes, post puts accounts on it, and calculate
 * must run before amounts or lines are read. It gets a SheetRounding for the rounded amounts and
 * null where the tests need the exact ones.
 */
#include "rules/balance_sheet_lines.h"

#include "common/ledger.h"

#include <gtest/gtest.h>

#include <random>

namespace rules {
namespace {

// Each digit of a code is a level. 1 is the assets, 2 the liabilities with the reserves in 2111.
struct Sheet : BalanceSheet {
    Sheet(std::initializer_list<std::string_view> codes)
    {
        for (const std::string_view code : codes)
            add(std::string(code));
    }
    void add(const std::string& code)
    {
        items.push_back({.code = code,
            .level = static_cast<SheetLevel>(code.size()),
            .section = static_cast<SheetSection>(code[0] - '0')});
    }
    // The code must have been added before, because the result of the search is dereferenced at
    // once.
    SheetItem& operator[](std::string_view code) { return *std::ranges::find(items, code, &SheetItem::code); }
    void compute(std::string_view code, std::string formula)
    {
        (*this)[code].computed = true;
        (*this)[code].formula = formula;
    }
    void post(std::string item, std::int64_t cents)
    {
        add_account({item, "c", {}, {Dec(cents, 2), {}}}, {}, 0);
    }
    std::string outline() const
    {
        std::string text;
        // The letters follow the values of line.kind: heading, item, total, account.
        for (const SheetLine& line : lines_of(*this, SheetAmounts::rounded, SheetAccounts::not_zero))
            text += std::string(1, "H=T:"[line.kind]) + line.code + ' ';
        return text;
    }
};

const SheetRounding rounding {"1", "2", "2111", "4111", "4"};

TEST(BalanceSheet, what_rounding_leaves_goes_to_the_reserves)
{
    Sheet sheet {"1", "11", "111", "1111", "1112", "2", "21", "211", "2111", "2112"};
    sheet.post("1111", 10050);
    sheet.post("1112", 20050);
    sheet.post("2112", -30100);
    // 100,50 and 200,50 round to 101 and 201, so the assets are 302 against 301. The missing 1
    // goes to 2111 through an added account, where it is -1 because liabilities are posted as
    // negative balances.
    sheet.calculate(&rounding);
    EXPECT_EQ(sheet["1"].rounded.current, 302);
    EXPECT_EQ(sheet["2"].rounded.current, 302);
    EXPECT_EQ(sheet["2111"].rounded.current, 1);
    EXPECT_EQ(std::ranges::find(sheet.accounts, "9999999999", &SheetAccount::code)->balance.current, -1);
    EXPECT_TRUE(sheet.imbalance.is_zero());
}

TEST(BalanceSheet, an_item_adds_up_nothing_of_one_whose_code_begins_alike)
{
    // B.I is also the beginning of B.II, so the sum must compare whole parts between the points.
    // Otherwise B.I would be 3 instead of 1.
    Sheet sheet {};
    for (const char* code : {"B", "B.I", "B.I.1", "B.I.1.a", "B.II", "B.II.1", "B.II.1.a"})
        sheet.items.push_back({.code = code,
            .level = static_cast<SheetLevel>(1 + std::ranges::count(std::string_view(code), '.')),
            .section = SheetSection::assets});
    sheet.post("B.I.1.a", 100);
    sheet.post("B.II.1.a", 200);
    sheet.calculate(nullptr);
    EXPECT_EQ(sheet["B.I"].exact.current, 1);
    EXPECT_EQ(sheet["B.II"].exact.current, 2);
    EXPECT_EQ(sheet["B"].exact.current, 3);
}

TEST(BalanceSheet, formulas_subtract_subtractions_and_survive_a_circle)
{
    Sheet sheet {"1", "11", "111", "1111", "1112", "4", "41", "42", "43", "44"};
    sheet.post("1111", 500);
    sheet.post("1112", 200);
    // The numbers are item codes: 42 is -2 - 7 = -9, so 41 is 5 + 9 = 14, and 99, which isn't on
    // the sheet, adds nothing.
    sheet.compute("41", "1111 - 42+99");
    sheet.compute("42", "-1112+-1");
    // 43 and 44 need each other. The circle is reported and adds nothing, which leaves 43 with the
    // 7 of item 1.
    sheet.compute("43", "+44+1");
    sheet.compute("44", "+43");
    sheet.calculate(nullptr);
    EXPECT_EQ(sheet["41"].exact.current, 14);
    EXPECT_EQ(sheet["43"].exact.current, 7);
    EXPECT_EQ(sheet.cycles, std::vector<std::string> {"43 > 44 > 43"});
}

TEST(BalanceSheet, each_year_of_an_account_goes_to_its_own_side)
{
    Sheet sheet {"1", "11", "111", "1111", "2", "21", "211", "2111"};
    // The -30 of the current year moves to 2111 as 30, while the 70 of the other year stays in
    // 1111.
    sheet.add_account({"1111", "bank", {}, {-30, 70}}, "2111", lskt::assets);
    sheet.calculate(nullptr);
    EXPECT_EQ(sheet["1"].exact, (TwoYears {0, 70}));
    EXPECT_EQ(sheet["2"].exact, (TwoYears {30, 0}));
}

TEST(BalanceSheet, headings_and_totals_stand_only_where_they_add_something)
{
    Sheet sheet {
        "1", "11", "111", "1111", "112", "1121", "1122", "12", "121", "1211", "13", "131", "1311", "2"};
    for (const char* hidden : {"121", "1211", "1311"})
        sheet[hidden].shown = false;
    sheet.compute("2", "+1");
    sheet.post("1211", 100);
    sheet.calculate(nullptr);
    // 112 has two items below it and gets a total; 111 has one and gets none. What is below 12 is
    // hidden, so 12 becomes a plain line and the account of 1211 comes right under it. The
    // computed item 2 has a total without a heading.
    EXPECT_EQ(sheet.outline(), "H1 H11 H111 =1111 H112 =1121 =1122 T112 T11 =12 :c H13 =131 T1 T2 ");
}

TEST(BalanceSheet, any_books_that_balance_still_do_in_whole_euros)
{
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        Sheet sheet {};
        std::vector<std::string> details;
        for (const std::string section : {"1", "2", "3", "4"}) {
            for (const char* below : {"", "1", "11"})
                sheet.add(section + below);
            // Each section gets one to eight details, so 2111 and 4111, which the rounding names,
            // exist in every round.
            for (char last = '1', end = static_cast<char>('2' + random() % 8); last < end; ++last)
                sheet.add(details.emplace_back(section + "11" + last));
            sheet.add(section + "2");
        }
        // 22 brings the result of sections 3 and 4 to the liabilities, without which the sides
        // would differ. 32 and 42 form a circle that must not upset the balance.
        sheet.compute("22", "+3+4");
        sheet.compute("32", "+42");
        sheet.compute("42", "-32");
        for (int entry = 0; entry < 20; ++entry) {
            const std::int64_t cents = random() % 100000;
            sheet.post(details[random() % details.size()], cents);
            sheet.post(details[random() % details.size()], -cents);
        }
        BalanceSheet exact = sheet;
        exact.calculate(nullptr);
        const SheetRounding with_result {"1", "2", "2111", "4111", "22"};
        sheet.calculate(&with_result);
        ASSERT_EQ(sheet["1"].rounded, sheet["2"].rounded);
        // The result must be its exact amount rounded once, not a sum of rounded items.
        ASSERT_EQ(sheet["22"].rounded.current,
            std::ranges::find(exact.items, "22", &SheetItem::code)->exact.current.at(0));
    }
}

}
}
