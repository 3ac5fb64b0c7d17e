// The lines that a calculated balance sheet is written in, on paper and in its XBRL file alike.
#pragma once

#include "rules/balance_sheet.h"

namespace rules {

struct SheetLine {
    enum Kind { heading, amount, total, account };

    Kind kind = heading;
    SheetLevel level = SheetLevel::detail;
    SheetSection section = SheetSection::none;
    bool computed = false;
    std::string code;  // of its item, or of the account
    std::string label;
    std::string description;
    std::string element;  // its name in the XBRL file; empty for none
    TwoYears amounts;     // an account's are debit less credit
};

enum class SheetAmounts { exact, rounded };
enum class SheetAccounts { none, not_zero, all };

// An item has a heading where lines stand under it, and then a total where they are several.
std::vector<SheetLine> lines_of(const BalanceSheet& sheet, SheetAmounts amounts, SheetAccounts accounts);

}
