// The VAT summary of a document, a quote, an order or a purchase: a line for each VAT code of its rows.
#pragma once

#include "kt4/base/error.h"
#include "rules/money.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace rules {

inline constexpr std::size_t most_vat_codes = 8;
inline constexpr std::int32_t too_many_vat_codes = -985;

// Codes are without blanks at their end.
struct VatCode {
    std::string code;
    Dec rate;
};

// A row without a VAT code stays outside the summary. Of those with one code, the first gives the rate.
struct TaxedRow {
    VatCode vat;
    LireEuro gross;
    LireEuro net;
    LireEuro cost;  // of the whole row, for the margin
    bool bears_footer_discount = true;
};

// Expenses go whole to one line. The lines are asked in their order, and the last that a rule chooses wins;
// when none does, the first line.
struct ExpenseRule {
    bool largest_taxable = false;
    bool highest_rate = false;
    std::optional<VatCode> own_code;  // gets a line of its own when no line is chosen
};

struct VatLine {
    VatCode vat_code;
    LireEuro gross;
    LireEuro net;
    LireEuro footer_discount;
    LireEuro taxable;  // with the expenses, on their line
    LireEuro vat;
    bool takes_expenses = false;  // not one of deposits alone: transport would go without VAT
};

struct VatSummary {
    std::vector<VatLine> lines;
    std::optional<std::size_t> expense_line;  // none when there is no line at all
    LireEuro cost;

    const VatLine* line_of(std::string_view code) const;
    LireEuro taxable() const;  // with what advances have paid
};

// Refuses a ninth code, also that of the expenses, and then leaves the summary as it was.
Result summarize(std::span<const TaxedRow> rows, std::string_view footer_discount, const LireEuro& expenses,
    const ExpenseRule& rule, VatSummary& summary);

}
