/*
 * Gathers the rows of a document into a line for each VAT code, takes the footer discount off,
 * puts the expenses on one line and only then reckons the VAT, so that the expenses bear it too.
 * summarize builds all this in a summary of its own and hands it over at the end, which is how a
 * refusal leaves the caller's untouched. Lines keep the order in which their codes first appear,
 * and the choice of the expense line depends on it.
 */
#include "rules/vat_summary.h"

#include "rules/row_values.h"

#include <algorithm>
#include <map>

namespace rules {

const VatLine* VatSummary::line_of(std::string_view code) const
{
    const auto found = std::ranges::find_if(lines, [&](const VatLine& l) { return l.vat_code.code == code; });
    return found == lines.end() ? nullptr : &*found;
}

// The code's line, made when it is new; none when there is no room for it.
static VatLine* line_for(const VatCode& vat, VatSummary& summary)
{
    // line_of gives a const line, so its place is used to reach the one that can be changed. The
    // pointer holds only until another line is added.
    if (const VatLine* line = summary.line_of(vat.code))
        return &summary.lines[static_cast<std::size_t>(line - summary.lines.data())];
    if (summary.lines.size() == most_vat_codes)
        return nullptr;
    summary.lines.emplace_back().vat_code = vat;
    return &summary.lines.back();
}

static std::optional<std::size_t> chosen_line(std::span<const VatLine> lines, const ExpenseRule& rule)
{
    std::optional<std::size_t> chosen;
    // Both start at 0, so the first two rules pass over a line whose taxable amount or rate isn't
    // above it.
    Dec largest;
    Dec highest;
    const bool has_deposits_alone = std::ranges::none_of(lines, &VatLine::takes_expenses);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (rule.largest_taxable && (lines[i].takes_expenses || has_deposits_alone)
            && in_account_currency(lines[i].taxable).compare(largest) > 0) {
            largest = in_account_currency(lines[i].taxable);
            chosen = i;
        }
        // With both rules on, 100 at 22% and then 500 at 10% choose the second line: it comes
        // later and has the larger taxable amount.
        if (rule.highest_rate && lines[i].vat_code.rate.compare(highest) > 0) {
            highest = lines[i].vat_code.rate;
            chosen = i;
        }
        if (rule.own_code && lines[i].vat_code.code == rule.own_code->code)
            chosen = i;
    }
    return chosen;
}

static Result add_expenses(const LireEuro& expenses, const ExpenseRule& rule, VatSummary& summary)
{
    summary.expense_line = chosen_line(summary.lines, rule);
    if (!summary.expense_line && rule.own_code && expenses != LireEuro()) {
        if (!line_for(*rule.own_code, summary))
            return too_many_vat_codes;
        // chosen_line would have found this code among the lines, so line_for has just added it at
        // the end.
        summary.expense_line = summary.lines.size() - 1;
    }
    if (summary.lines.empty())
        return 0;
    if (!summary.expense_line) {
        const auto first = std::ranges::find(summary.lines, true, &VatLine::takes_expenses);
        summary.expense_line
            = first == summary.lines.end() ? 0 : static_cast<std::size_t>(first - summary.lines.begin());
    }
    LireEuro& taxable = summary.lines[*summary.expense_line].taxable;
    taxable = sum(taxable, expenses);
    return 0;
}

// The amounts of rows are rounded already.
static void add(LireEuro& total, const LireEuro& amount)
{
    total = {total.lire + amount.lire, total.euro + amount.euro};
}

LireEuro VatSummary::taxable() const
{
    LireEuro total;
    for (const VatLine& line : lines)
        add(total, line.taxable);
    return total;
}

Result summarize(std::span<const TaxedRow> rows, std::string_view footer_discount, const LireEuro& expenses,
    const ExpenseRule& rule, VatSummary& summary)
{
    VatSummary made;
    std::map<std::string, LireEuro> discounted;  // by VAT code
    for (const TaxedRow& row : rows) {
        if (row.vat.code.empty())
            continue;
        VatLine* const line = line_for(row.vat, made);
        if (!line)
            return too_many_vat_codes;
        add(line->gross, row.gross);
        add(line->net, row.net);
        if (row.bears_footer_discount) {
            add(discounted[row.vat.code], row.net);
            line->takes_expenses = true;
        }
        add(made.cost, row.cost);
    }
    for (VatLine& line : made.lines) {
        // The discount is worked out once for each code, on the sum of the rows that bear it.
        if (const auto goods = discounted.find(line.vat_code.code); goods != discounted.end())
            line.footer_discount = discount_of(goods->second, footer_discount);
        line.taxable = sum(line.net, -line.footer_discount);
    }
    if (const Result added = add_expenses(expenses, rule, made); !added.ok())
        return added;
    for (VatLine& line : made.lines)
        line.vat = vat_on(line.vat_code.rate, line.taxable);
    summary = std::move(made);
    return 0;
}

}
