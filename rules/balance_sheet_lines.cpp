/*
 * Turns the items of a calculated sheet into lines in one pass. Since an item's form depends on
 * what follows it, items and sub-items are held back: the first shown line below brings out their
 * headings, and the next item of the same or a higher level closes them with a total or, if
 * nothing stood below, a single amount line. Accounts wait likewise until there is a line with
 * amounts to stand under. The lines are complete once the last section has been closed.
 */
#include "rules/balance_sheet_lines.h"

#include <map>
#include <utility>

namespace rules {

namespace {

// An item whose lines below are still to come.
struct Pending {
    const SheetItem* item = nullptr;
    // Set once the heading's turn has come, even if a hidden item writes none.
    bool has_heading = false;
    int lines_below = 0;
};

class Outline {
public:
    Outline(const BalanceSheet& sheet, SheetAmounts amounts, SheetAccounts accounts);

    void take(const SheetItem& next);
    void close_section();

    std::vector<SheetLine> lines;

private:
    void write(SheetLine::Kind kind, const SheetItem& of);
    void write_heading(Pending& pending);
    void write_waiting_accounts();
    void take_detail(const SheetItem& detail);
    void printsubvoce();
    void printvoce();

    const SheetAmounts amounts;
    // Points into the sheet, which must outlive the outline. Accounts of one item keep the sheet's
    // order.
    std::multimap<std::string, const SheetAccount*> accounts_by_item;
    std::vector<std::string> waiting;  // details whose accounts stand under the next line with amounts
    const SheetItem* section = nullptr;
    Pending item;
    Pending sub_item;
};

}

Outline::Outline(const BalanceSheet& sheet, SheetAmounts amounts, SheetAccounts accounts)
    : amounts(amounts)
{
    for (const SheetAccount& account : sheet.accounts)
        if (accounts == SheetAccounts::all
            || (accounts == SheetAccounts::not_zero && !account.balance.is_zero()))
            accounts_by_item.emplace(account.item, &account);
}

void Outline::write(SheetLine::Kind kind, const SheetItem& of)
{
    SheetLine& line = lines.emplace_back(
        SheetLine {kind, of.level, of.section, of.computed, of.code, of.label, of.description});
    if (kind == SheetLine::heading)
        return;
    line.element = kind == SheetLine::total ? of.total_element : of.element;
    line.amounts = amounts == SheetAmounts::exact ? of.exact : of.rounded;
    // Must come last: the account lines are added to the same vector, which may move and leave
    // `line` dangling.
    if (kind == SheetLine::amount)
        write_waiting_accounts();
}

void Outline::write_heading(Pending& pending)
{
    if (pending.item && !std::exchange(pending.has_heading, true) && pending.item->shown)
        write(SheetLine::heading, *pending.item);
}

void Outline::write_waiting_accounts()
{
    // The list is emptied as it is read, so that no account is written twice.
    for (const std::string& detail : std::exchange(waiting, {}))
        for (auto [found, end] = accounts_by_item.equal_range(detail); found != end; ++found)
            lines.push_back({.kind = SheetLine::account,
                .code = found->second->code,
                .description = found->second->description,
                .amounts = found->second->balance});
}

void Outline::take_detail(const SheetItem& detail)
{
    // Before the test for shown: the accounts of a hidden detail still appear, under the next
    // amount line or at the latest before the section's total.
    waiting.push_back(detail.code);
    if (!detail.shown)
        return;
    write_heading(item);
    // A sub-item with its details counts as one line of the item, so this must be asked before its
    // heading is written. Without a sub-item, each shown detail counts.
    if (!sub_item.has_heading)
        ++item.lines_below;
    write_heading(sub_item);
    ++sub_item.lines_below;
    write(SheetLine::amount, detail);
}

void Outline::printsubvoce()
{
    const Pending closed = std::exchange(sub_item, {});
    if (!closed.item || !closed.item->shown)
        return;
    // No shown detail came, so the sub-item stands as one amount line itself and may be the first
    // to bring out the item's heading.
    if (!closed.has_heading) {
        write_heading(item);
        ++item.lines_below;
        write(SheetLine::amount, *closed.item);
    } else if (closed.lines_below > 1) {
        write(SheetLine::total, *closed.item);
    }
}

void Outline::printvoce()
{
    // The sub-item goes first: closing it can still give the item its heading and one more line,
    // which decide below between amount and total.
    printsubvoce();
    const Pending closed = std::exchange(item, {});
    if (!closed.item || !closed.item->shown)
        return;
    if (!closed.has_heading)
        write(SheetLine::amount, *closed.item);
    else if (closed.lines_below > 1)
        write(SheetLine::total, *closed.item);
}

void Outline::close_section()
{
    printvoce();
    write_waiting_accounts();
    if (section && section->shown)
        write(SheetLine::total, *section);
}

void Outline::take(const SheetItem& next)
{
    switch (next.level) {
    case SheetLevel::section:
        close_section();
        section = &next;
        // A computed section has its total alone, written when it is closed.
        if (next.shown && !next.computed)
            write(SheetLine::heading, next);
        break;
    case SheetLevel::item:
        printvoce();
        item = {&next};
        break;
    case SheetLevel::sub_item:
        printsubvoce();
        sub_item = {&next};
        break;
    case SheetLevel::detail:
        take_detail(next);
        break;
    }
}

std::vector<SheetLine> lines_of(const BalanceSheet& sheet, SheetAmounts amounts, SheetAccounts accounts)
{
    Outline outline(sheet, amounts, accounts);
    for (const SheetItem& item : sheet.items)
        outline.take(item);
    // No further section follows to close the last one.
    outline.close_section();
    return std::move(outline.lines);
}

}
