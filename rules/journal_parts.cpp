/*
 * Splits an invoice into parts by VAT code and account that agree with its VAT summary, and
 * converts them to the currency of the books. One vector of parts goes through all the steps:
 * revenue, expenses, fitting to the summary lines, advances, stamp duty, conversion. Each step
 * builds on the amounts that the one before left, so their order matters. Differences from
 * rounding go through bring_to onto the largest part of a VAT code. Where a code has no part to
 * take an amount, the answer is a refusal without parts.
 */
#include "rules/journal_parts.h"

#include <algorithm>
#include <map>

namespace rules {

namespace {

using Parts = std::vector<JournalPart>;
using Column = LireEuro JournalPart::*;

// There is one part for each pair of VAT code and account; a second amount is added to it. The
// reference points into the vector and holds only until another part is added.
JournalPart& AddCPart(
    Parts& parts, const std::string& vat_code, const std::string& account, const LireEuro& amount)
{
    const auto same
        = [&](const JournalPart& part) { return part.vat_code == vat_code && part.account == account; };
    const auto found = std::ranges::find_if(parts, same);
    if (found == parts.end())
        return parts.emplace_back(JournalPart {vat_code, account, amount, {}, {}});
    found->taxable = sum(found->taxable, amount);
    return *found;
}

void add_expenses(
    Parts& parts, const std::string& vat_code, const Expenses& expenses, const ExpenseAccounts& accounts)
{
    const std::pair<const LireEuro&, const std::string&> all[]
        = {{expenses.packing, accounts.packing}, {expenses.transport, accounts.transport},
            {expenses.collection, accounts.collection}, {expenses.other, accounts.other}};
    for (const auto& [amount, account] : all) {
        if (amount != LireEuro())
            AddCPart(parts, vat_code, account, amount);
    }
}

// The first of the largest above 0; where none is, the first of the largest below it.
JournalPart* largest(Parts& parts, std::string_view vat_code, Column column)
{
    // Of -50, 10 and 30 this prefers 30; of -50 and -20 it prefers -50.
    const auto is_larger = [](const Dec& a, const Dec& b) {
        if ((a.sign() > 0) != (b.sign() > 0))
            return a.sign() > 0;
        return a.absolute().compare(b.absolute()) > 0;
    };
    JournalPart* found = nullptr;
    for (JournalPart& part : parts) {
        if (part.vat_code == vat_code
            && (!found || is_larger(in_account_currency(part.*column), in_account_currency(found->*column))))
            found = &part;
    }
    return found;
}

// Puts what the code's parts lack of `wanted` on the largest of them; false when there is none to take it.
bool bring_to(const LireEuro& wanted, Parts& parts, std::string_view vat_code, Column column)
{
    // Three parts of 33.33 with 100.00 wanted lack 0.01, which makes the first 33.34. Without a
    // part it still succeeds when nothing is wanted.
    LireEuro lacking = wanted;
    for (const JournalPart& part : parts) {
        if (part.vat_code == vat_code)
            lacking = sum(lacking, -(part.*column));
    }
    JournalPart* const part = largest(parts, vat_code, column);
    if (part)
        part->*column = sum(part->*column, lacking);
    return part || lacking == LireEuro();
}

// Revenue without an account goes with other goods of its VAT code, never with the expenses.
bool lacks_account(std::span<const RevenueRow> rows, const Parts& of_goods, const VatLine& line, Goods goods)
{
    // One part of the code is enough, since fit_to_line can put the amounts of rows without an
    // account on it.
    if (std::ranges::find(of_goods, line.vat_code.code, &JournalPart::vat_code) != of_goods.end())
        return false;
    LireEuro revenue;
    for (const RevenueRow& row : rows)
        if (row.vat_code == line.vat_code.code)
            revenue = sum(revenue, amount_of(row.values.quantity, row.values.unit_value));
    // The taxable amount of goods that aren't sold is cleared in the end, so their missing account
    // matters only where VAT is due on them.
    return revenue != LireEuro()
        && (goods == Goods::sold || vat_on(line.vat_code.rate, revenue) != LireEuro());
}

bool fit_to_line(Parts& parts, const VatLine& line, Goods goods)
{
    const std::string& code = line.vat_code.code;
    for (JournalPart& part : parts) {
        if (part.vat_code == code)
            part.vat = vat_on(line.vat_code.rate, part.taxable);
    }
    // VAT rounded part by part can miss the line's VAT by a few cents, which are put right here.
    // The taxable amount is fitted only for goods sold, as it is dropped for others.
    return bring_to(line.vat, parts, code, &JournalPart::vat)
        && (goods != Goods::sold || bring_to(line.taxable, parts, code, &JournalPart::taxable));
}

// Answers the code of an advance that no part can take.
std::optional<std::string> take_advances(
    Parts& parts, const DocumentConditions& conditions, const VatSummary& summary)
{
    for (const Advance& advance : conditions.advances) {
        if (!summary.line_of(advance.vat_code) || sum(advance.taxable, advance.vat) == LireEuro())
            continue;
        // With an account of its own an advance always finds a part, made with an amount of 0 if
        // need be. Without one it goes to the largest, sought anew for each advance because the
        // one before may have lowered it.
        JournalPart* const part = advance.account.empty()
            ? largest(parts, advance.vat_code, &JournalPart::taxable)
            : &AddCPart(parts, advance.vat_code, advance.account, {});
        if (!part)
            return advance.vat_code;
        part->taxable = sum(part->taxable, -advance.taxable);
        part->vat = sum(part->vat, -advance.vat);
    }
    return {};
}

JournalParts refusal(std::span<const RevenueRow> rows, const std::string& vat_code)
{
    JournalParts refused;
    refused.row_without_account = std::ranges::find(rows, vat_code, &RevenueRow::vat_code) - rows.begin();
    return refused;
}

// What each VAT code has is converted as a whole, so that its tax still fits what is taxed.
void convert(Parts& parts, Column column, const ExchangeRates& exchange)
{
    std::map<std::string, LireEuro> sums;
    for (JournalPart& part : parts) {
        // The sum takes the amount before the next step overwrites it with the converted one.
        LireEuro& of_code = sums[part.vat_code];
        of_code = sum(of_code, part.*column);
        part.*column = do_changeval(exchange, part.*column);
    }
    for (const auto& [vat_code, amount] : sums)
        bring_to(do_changeval(exchange, amount), parts, vat_code, column);
}

JournalParts in_the_books(Parts parts, const DocumentConditions& conditions, const Totals& totals)
{
    const ExchangeRates& exchange = conditions.exchange;
    // Has to come before the conversion, which replaces the taxable amount in place.
    for (JournalPart& part : parts)
        part.taxable_in_currency = part.taxable;
    convert(parts, &JournalPart::taxable, exchange);
    convert(parts, &JournalPart::vat, exchange);
    LireEuro owed;
    // With split payment the customer doesn't owe the VAT: 100 plus 22 makes 100 owed instead of
    // 122.
    for (const JournalPart& part : parts)
        owed = sum(owed, conditions.split_payment ? part.taxable : sum(part.taxable, part.vat));
    return {std::move(parts), owed, converted(totals.due, exchange, owed), {}};
}

}

JournalParts journal_parts(std::span<const RevenueRow> rows, const DocumentConditions& conditions,
    const Totals& totals, const ExpenseAccounts& accounts)
{
    const VatSummary& summary = totals.summary;
    Parts parts;
    for (const RevenueRow& row : rows) {
        if (!row.vat_code.empty() && !row.account.empty() && row.values.unit_value != LireEuro())
            AddCPart(parts, row.vat_code, row.account, amount_of(row.values.quantity, row.values.unit_value));
    }
    // Checked before the expenses come in: a part made for them would carry the same VAT code and
    // hide that the revenue has no account.
    for (const VatLine& line : summary.lines) {
        if (lacks_account(rows, parts, line, conditions.goods))
            return refusal(rows, line.vat_code.code);
    }
    if (summary.expense_line)
        add_expenses(
            parts, summary.lines[*summary.expense_line].vat_code.code, conditions.expenses, accounts);
    for (const VatLine& line : summary.lines) {
        if (!fit_to_line(parts, line, conditions.goods))
            return refusal(rows, line.vat_code.code);
    }
    if (const auto code = take_advances(parts, conditions, summary))
        return refusal(rows, *code);
    // Cleared only after fitting and advances, since the first works out VAT from the taxable
    // amount and the second looks for the largest one.
    if (conditions.goods != Goods::sold) {
        for (JournalPart& part : parts)
            part.taxable = {};
    }
    // Only now: the duty is in no line of the summary, so fitting would take it off again.
    if (totals.stamp_duty != LireEuro())
        AddCPart(parts, accounts.stamp_duty_vat_code, accounts.stamp_duty, totals.stamp_duty);
    return in_the_books(std::move(parts), conditions, totals);
}

std::vector<Instalment> converted(
    std::vector<Instalment> due, const ExchangeRates& exchange, const LireEuro& owed)
{
    LireEuro rest = owed;
    // The last instalment is known by its address, not its amount, as two may be equal. Where 100
    // is owed and each of three converts to 33.33, the last becomes 33.34.
    for (Instalment& instalment : due) {
        instalment.amount = &instalment == &due.back() ? rest : do_changeval(exchange, instalment.amount);
        rest = sum(rest, -instalment.amount);
    }
    return due;
}

}
