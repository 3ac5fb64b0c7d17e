// The statutory balance sheet: accounts are added into its items, the items into their totals, and what
// rounding to whole euros leaves over is booked so that it still balances.
#pragma once

#include "rules/decimal.h"

#include <string>
#include <string_view>
#include <vector>

namespace rules {

struct TwoYears {
    Dec current;
    Dec previous;

    bool is_zero() const { return current.sign() == 0 && previous.sign() == 0; }
    TwoYears operator+(const TwoYears& more) const
    {
        return {current + more.current, previous + more.previous};
    }
    TwoYears operator-() const { return {-current, -previous}; }
    bool operator==(const TwoYears&) const = default;
};

enum class SheetLevel { section = 1, item, sub_item, detail };
enum class SheetSection { none, assets, liabilities, costs, revenues, memorandum };

struct SheetItem {
    std::string code;  // those below it follow it: B.I.1 is one of B.I, and B.II isn't
    SheetLevel level = SheetLevel::detail;
    SheetSection section = SheetSection::none;  // that of the section before it counts
    bool shown = true;
    bool computed = false;  // by its formula, "+10-20"; else of what lies one level below
    std::string formula;
    std::string label;
    std::string description;
    std::string element;  // in the XBRL file
    std::string total_element;

    // Worked out. Assets are positive in debit, all else in credit: costs are negative.
    TwoYears exact;
    TwoYears rounded;
};

struct FormulaTerm {
    std::string code;
    int sign = 1;
};
// "+10 -20": a sign holds until the next one.
std::vector<FormulaTerm> terms_of_formula(std::string_view formula);

// Items stand in its order, so that what lies below one follows it: 17.1 comes before 17-BIS.
std::string place_in_sheet(std::string code);

struct SheetAccount {
    std::string item;
    std::string code;
    std::string description;
    TwoYears balance;  // debit less credit
};

// The items that rounding concerns. Without `result` only the two sides are made equal.
struct SheetRounding {
    std::string assets;
    std::string liabilities;
    std::string reserves;
    std::string extraordinary;
    std::string result;
};

struct BalanceSheet {
    std::vector<SheetItem> items;  // by place_in_sheet
    std::vector<SheetAccount> accounts;

    std::vector<std::string> cycles;  // of formulas that name each other: "A > B > A"
    TwoYears imbalance;               // liabilities less assets, before any rounding

    // An account whose balance is on the unusual side goes to its other item, if it has one; year by year.
    void add_account(const SheetAccount& account, const std::string& other_item, int kind_of_group);
    // Once all items and accounts are there.
    void calculate(const SheetRounding* rounding);
};

}
