/*
 * Works out, from an item's rows and the bills drawn on it, what became of each bill: carried on
 * by a transfer, closed by money, come back, or renewed by another bill. The constructor sorts the
 * rows into transfers, money, named payments and marks, and makes a part of the item for each bill
 * or instalment. Most answers then come from spreading sums over those parts by rank, through
 * shares(). What is carried, paid and renewed builds on one another, so the constructor's steps
 * must keep their order. The free functions at the end find the bank's row for a returned bill and
 * split it.
 */
#include "database/item_bills.h"

#include "database/item_rows.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace database {

using rules::Dec;
using rules::in_account_currency;

// Turns the sign round: rows that lower the item by 300 and 200 give 500, and a row that raises it
// again by 200 brings this down to 300.
static Dec taken_by(const std::vector<const ItemBills::Row*>& rows)
{
    Dec taken;
    for (const auto* row : rows)
        taken = taken - raised_by_row(*row);
    return taken;
}

// None where no credit note was set off in the bill.
static Dec left_by_note(RecordView<DBEF::Stored> bill, const Dec& instalment)
{
    // The sum falls below the instalment only if other documents in the bill count as negative. An
    // instalment of 1000 with a credit note of -200 gives 800; with a second invoice of 500 the
    // sum is 1500, so the result is zero.
    Dec sum;
    for (const auto& place : DBEF::document)
        sum = sum + in_account_currency(bill[place][DBEF::Document::instalment]);
    return sum.compare(instalment) < 0 ? rules::not_negative(sum) : Dec();
}

// ---- What the item tells

ItemBills::ItemBills(const OpenItem& item, std::span<const Filed<DBEF::Stored>> bills,
    RecordView<TBXF::Stored> fixed, const std::function<bool(const Row&)>& carries)
    : item(item)
{
    // The bills must be in place before the rows are read, because bill_of() looks them up to
    // check a row's amount. A negative instalment is kept apart in set_off, and only if the item's
    // own total is negative too, as with a credit note.
    for (const auto& bill : bills)
        if (const Dec amount = in_account_currency(instalment_in_bill(bill, item.head)); amount.sign() > 0)
            parts.push_back({.bill = bill[DBEF::number],
                .due = bill[DBEF::due],
                .amount = amount,
                .copy_of = bill[DBEF::copy_of],
                .last_entry = bill[DBEF::last_entry],
                .less_note = left_by_note(bill, amount)});
        else if (amount.sign() < 0 && in_account_currency(item.head[DBPA::total]).sign() < 0)
            set_off[bill[DBEF::number]] = amount;
    // A row's bill decides first, then whether it lowers the item. A later row that raises it for
    // the same bill replaces the earlier mark, so the last mark in row order counts.
    for (const Row& row : item.rows) {
        const std::int32_t bill = bill_of(row, fixed);
        const bool is_note = row[DBRP::lowers] && bill != 0 && row[DBRP::reason] == reason_of_notes;
        if (is_note || (bill == 0 && carries(row)))
            transfers.push_back(&row);
        else if (bill == 0)
            money.push_back(&row);
        else if (Part& part = part_of(bill, row); !row[DBRP::lowers])
            part.mark = &row;
        else if (row[DBRP::entry] == 0 && row[DBRP::bill] > 0) {
            // Such a row names a bill but has no entry yet. The amounts of several add up in
            // awaited, while closing points to the last one.
            part.closing = &row;
            part.awaited = part.awaited - raised_by_row(row);
        } else
            named.push_back(&row);
    }
    add_instalments_without_bill(item.head);
    // From here on the order and the addresses of the parts must stay as they are: Shares uses
    // pointers to parts as keys, and several methods take "earlier" to mean a lower place in this
    // vector.
    std::ranges::sort(parts, {}, [](const Part& part) { return std::tuple(part.due, part.bill); });
    for (Part& part : parts)
        part.is_still_here = has_stayed_here(part);
    // Needs is_still_here of all parts, and must come before money_with(), since it takes the
    // bank's returns out of the money and makes charges of what is left of them.
    set_returns_apart(fixed);
    const Shares paid = money_with(nullptr);
    const bool are_all_carried
        = taken_by(transfers).compare(in_account_currency(item.head[DBPA::total])) >= 0;
    // Once the transfers reach the item's total, no part counts as settled by money. This has to
    // be known before carried_with(0), which ranks settled parts behind those that were more
    // likely carried.
    for (Part& part : parts)
        part.is_settled = !are_all_carried && !part.is_back() && paid.at(&part) == part.amount;
    for (const auto& [part, carried] : carried_with(0))
        parts[static_cast<std::size_t>(part - parts.data())].carried = carried;
}

// A row that an earlier version has marked looks like one that a person has typed, but for the amount.
std::int32_t ItemBills::bill_of(const Row& row, RecordView<TBXF::Stored> fixed) const
{
    // The number may be negative, and its absolute value is the bill. Without a number, the row
    // counts for the bill that marked_bill() gives only if its amount equals that part's to the
    // cent.
    if (row[DBRP::bill] != 0)
        return std::abs(row[DBRP::bill]);
    const Part* const part = find(marked_bill(row, item.head, fixed));
    return part && part->amount == in_account_currency(row[DBRP::amount]) ? part->bill : 0;
}

// A bill that is gone has left its row alone.
ItemBills::Part& ItemBills::part_of(std::int32_t bill, const Row& row)
{
    const auto known = std::ranges::find(parts, bill, &Part::bill);
    // The row's own date and amount stand in for those of the bill. Adding a part may move the
    // vector, so the reference returned holds only until the next part is added.
    return known != parts.end()
        ? *known
        : parts.emplace_back(Part {bill, row[DBRP::date], in_account_currency(row[DBRP::amount])});
}

const ItemBills::Part* ItemBills::find(std::int32_t bill) const
{
    const auto found = std::ranges::find(parts, bill, &Part::bill);
    // Parts without a bill have the number 0, so looking for 0 must give nothing instead of the
    // first of them.
    return bill == 0 || found == parts.end() ? nullptr : &*found;
}

// Fills the item up to its total with parts that have no bill. With a total of 1000, a bill of 400
// due on day 10 and instalments of 400 on day 10 and 300 on day 20, it adds 300 for day 20 and the
// last 300 without a due day.
void ItemBills::add_instalments_without_bill(RecordView<DBPA::Stored> head)
{
    Dec rest = in_account_currency(head[DBPA::total]);
    for (const Part& part : parts)
        rest = rest - part.amount;
    const auto add = [&](DayNumber due, const Dec& amount) {
        if (rest.sign() <= 0 || amount.sign() <= 0)
            return;
        parts.push_back({0, due, lesser(amount, rest)});
        rest = rest - parts.back().amount;
    };
    // An instalment whose day a part already has is passed over, also when that part was added
    // just before. Its amount then stays in the rest.
    for (const auto& place : DBPA::instalments)
        if (const DayNumber due = head[place][DBPA::Instalment::due];
            std::ranges::find(parts, due, &Part::due) == parts.end())
            add(due, in_account_currency(head[place][DBPA::Instalment::amount]));
    // The latest possible day makes this part sort behind all that have a due day.
    add(std::numeric_limits<DayNumber>::max(), rest);
}

// The bank's entries that name no bill: some have come back by them that nobody has marked. What such an
// entry has beyond bills are costs.
void ItemBills::set_returns_apart(RecordView<TBXF::Stored> fixed)
{
    // What is back already, or is known to lie here still, can't be what the bank returns. As told
    // is set below, a part that one row has used is no longer on offer to the next row.
    const auto amount_of
        = [](const Part& part) { return part.is_back() || part.is_still_here ? Dec() : part.amount; };
    std::erase_if(money, [&](const Row* row) {
        Dec left = raised_by_row(*row);
        if (left.sign() == 0 || !is_return_of_bills((*row)[DBRP::reason], fixed))
            return false;
        // A return that lowers the item stays in the money and is also remembered in notes_opened,
        // so that set_off_in() doesn't take it for a later use of the note.
        if (left.sign() < 0) {
            notes_opened.push_back(row);
            return false;
        }
        // This goes first, as the bank may have charged only what the credit note left of the
        // bill. If it charges 805 for a bill of 1000 with 800 left, the part is told with 800 and
        // 5 become costs.
        if (const std::int32_t bill = returned_less_note(left); bill != 0) {
            Part& part = *std::ranges::find(parts, bill, &Part::bill);
            part.told = row;
            part.told_less_note = part.less_note;
            if (const Dec costs = left - part.less_note; costs.sign() > 0)
                charges.push_back({.amount = costs, .told = row, .is_charge = true, .is_cost = true});
            return true;
        }
        // The rest is a cost if a mark belongs to the same entry, or if the row also returned a
        // part. Otherwise it is still a charge that money can pay, but costs_left() leaves it out.
        bool is_cost = std::ranges::any_of(parts,
            [&](const Part& part) { return part.mark && (*part.mark)[DBRP::entry] == (*row)[DBRP::entry]; });
        // Parts without a bill have rank 1, which is the first unlikely one here, so numbered
        // bills are tried before them.
        for (const auto& [part, amount] : shares(
                 left, [](const Part* part) { return part->bill == 0; }, 1, amount_of,
                 rules::made_up_with_costs))
            if (amount.sign() > 0) {
                parts[static_cast<std::size_t>(part - parts.data())].told = row;
                left = left - amount;
                is_cost = true;
            }
        if (left.sign() > 0)
            charges.push_back({.amount = left, .told = row, .is_charge = true, .is_cost = is_cost});
        return true;
    });
}

// ---- Where the bills lie

// In the order of their ranks; those from `unlikely` on only where it has to be.
template <class Rank, class Amount>
ItemBills::Shares ItemBills::shares(const Dec& sum, const Rank& rank, int unlikely, const Amount& amount_of,
    decltype(rules::made_up_of)& rule, std::span<const Part> beside) const
{
    Shares shares;
    std::vector<const Part*> order;
    // Looking up each part here gives it an entry of zero even when it has no amount to offer.
    // Callers rely on that when they read a share with at(), which would throw for a missing key.
    for (const std::span<const Part> some : {std::span(parts), beside})
        for (const Part& part : some)
            if (shares[&part]; amount_of(part).sign() > 0)
                order.push_back(&part);
    // The sort is stable, so within a rank the parts keep their order by due day, and those from
    // beside follow them.
    std::ranges::stable_sort(order, {}, rank);
    std::vector<Dec> amounts;
    for (const Part* part : order)
        amounts.push_back(amount_of(*part));
    // The rule is told how many of the sorted amounts are likely. With ranks 0, 0, 1 and 3 and
    // unlikely at 1, that is the first two.
    const auto likely = std::ranges::count_if(order, [&](const Part* part) { return rank(part) < unlikely; });
    const auto taken = rule(amounts, static_cast<std::size_t>(likely), sum);
    for (std::size_t place = 0; place < order.size(); ++place)
        shares[order[place]] = taken[place];
    return shares;
}

// Of an entry that left with its year, the row has lost the number, and its reason may tell no transfer.
bool ItemBills::is_open_after_all(const Row& mark) const
{
    const auto may_have_closed_it = [&](const Row* row) {
        const std::int32_t entry = (*row)[DBRP::entry];
        return (*row)[DBRP::lowers] && (entry == 0 || entry == mark[DBRP::closed_by]);
    };
    // The mark says that the bill lay in the portfolio, but no transfer or money row that lowers
    // the item could be what closed it. Then the mark isn't believed, and lay_of() reports the
    // bill as still open.
    return mark[DBRP::lay] == DBRP::in_portfolio && std::ranges::none_of(transfers, may_have_closed_it)
        && std::ranges::none_of(money, may_have_closed_it);
}

// Earlier versions told it by a day alone, and only where the item still owed the bill.
int ItemBills::lay_of(const Row& mark) const
{
    // A blank lay alone isn't enough: the mark must also have no entry, but a day on which it was
    // made. Any other mark with a blank lay gives 0, which callers treat as not known.
    const bool was_open = mark[DBRP::lay] == 0 && mark[DBRP::entry] == 0 && !mark.blank(DBRP::marked_on);
    return was_open || is_open_after_all(mark) ? DBRP::still_open : int(mark[DBRP::lay]);
}

// Whether the bill came back after its money.
bool ItemBills::is_of_money(const Part& marked) const
{
    // An unknown lay counts as money only while nothing of the part was carried. As carried is set
    // at the end of the constructor, an earlier call sees it without that amount.
    const int lay = lay_of(*marked.mark);
    return (lay == DBRP::in_money || lay == 0) && marked.carried.sign() == 0;
}

// Above zero if the parts together ask for more than the item, as when one was written in place of
// another: an item of 1000 with a returned bill of 1000 and its copy of 1000 gives 1000.
Dec ItemBills::beyond_item() const
{
    Dec beyond = -in_account_currency(item.head[DBPA::total]);
    for (const Part& part : parts)
        beyond = beyond + part.amount;
    return beyond;
}

bool ItemBills::has_copy(const Part& part) const
{
    // Without the check for 0, a part that has no bill would match each part that is no copy,
    // whose copy_of is 0 as well.
    return part.bill != 0 && std::ranges::find(parts, part.bill, &Part::copy_of) != parts.end();
}

// Whether it was written in place of one that came back, and the transfers since are for others.
bool ItemBills::has_stayed_here(const Part& copy) const
{
    // This can be asked only of a copy whose forerunner is known and marked, and only while the
    // parts exceed the item. For a part that copies nothing, find(0) gives null and the answer is
    // no.
    const Part* const renewed = find(copy.copy_of);
    if (!renewed || !renewed->mark || beyond_item().sign() <= 0)
        return false;
    const Row& mark = *renewed->mark;
    const DayNumber returned_on = mark[mark.blank(DBRP::marked_on) ? DBRP::date : DBRP::marked_on];
    // Of a closed year's transfers only what they have done is known.
    const bool was_carried = lay_of(mark) == DBRP::still_open ? raised_by_row(mark).sign() == 0
                                                              : carried_again().compare(copy.amount) >= 0;
    // A transfer counts if its date isn't before the return and its entry is later than the last
    // one when the copy was written. Without an entry number, was_carried decides instead.
    Rows since;
    std::ranges::copy_if(transfers, std::back_inserter(since), [&](const Row* row) {
        const std::int32_t entry = (*row)[DBRP::entry];
        return (*row)[DBRP::date] >= returned_on && (entry == 0 ? was_carried : entry > copy.last_entry);
    });
    // The copy and the unmarked parts come first, other marked ones only for what these can't
    // explain. If the later transfers still leave the copy without a share, it has stayed.
    const auto rank = [&](const Part* part) { return part->mark && part != &copy ? 1 : 0; };
    const auto amount_of = [](const Part& part) { return part.amount; };
    return shares(taken_by(since), rank, 1, amount_of).at(&copy).sign() == 0;
}

// Those that came back from the portfolio were among the bills that were carried there; those that came back
// before are so only where the others don't account for all.
ItemBills::Shares ItemBills::carried_with(std::int32_t returning) const
{
    // The order is the meaning: shares() serves lower ranks first, and from returned_before on a
    // part is taken only where the likely ones don't explain the transfers.
    enum { returned, returns, never_marked, returned_before, closed_by_money, never_carried };
    const auto rank = [&](const Part* part) {
        const int lay = part->mark ? lay_of(*part->mark) : 0;
        if (part->is_still_here)
            return never_carried;
        if (part->is_settled || lay == DBRP::in_money)
            return closed_by_money;
        // Without a mark, the bill that is just coming back ranks before those of which nothing is
        // known, but behind those that are known to be back. Parts without a bill must not match
        // when returning is 0.
        if (!part->mark)
            return returning != 0 && part->bill == returning ? returns : part->told ? returned : never_marked;
        return lay == DBRP::still_open ? returned_before : returned;
    };
    return shares(taken_by(transfers), rank, returned_before, [](const Part& part) { return part.amount; });
}

// As if all were laid one after the other: those of the same amount, or else all.
std::int32_t ItemBills::entry_that_has(
    const Part& wanted, const std::vector<Credit>& credits, const Shares& shares) const
{
    // Say three bills of 100 are all covered, and the credits are 100 by entry 7 and 200 by entry
    // 9. For the third, 200 lie ahead. The exact pass uses only the 100 and finds nothing; the
    // second pass goes from 200 to 100 to -100 and gives entry 9.
    for (const bool is_exact : {true, false}) {
        const auto counts = [&](const Dec& amount) { return !is_exact || amount == wanted.amount; };
        Dec ahead;
        // The wanted part must be an element of parts, not a copy, because its place is worked out
        // from its address.
        for (const Part& part : std::span(parts).first(static_cast<std::size_t>(&wanted - parts.data())))
            if (counts(part.amount))
                ahead = ahead + shares.at(&part);
        for (const auto& [row, left] : credits) {
            if (counts(left))
                ahead = ahead - left;
            if (ahead.sign() < 0)
                return (*row)[DBRP::entry];
        }
    }
    // The credits ran out before they reached the part, so no entry can be named.
    return 0;
}

// Writes into the mark how the bill was closed and, where it can be told, by which entry. It
// starts from still open; a share in the transfers goes before money, and money counts only if it
// covers the whole bill together with what the credit note had left.
void ItemBills::tell_place(std::int32_t bill, Row& mark) const
{
    if (set_off.contains(bill)) {
        const bool is_closed = set_off_in(bill, nullptr).sign() != 0;
        mark.set(DBRP::lay, is_closed ? DBRP::in_portfolio : DBRP::still_open);
        return;
    }
    const Part* const part = find(bill);
    mark.set(DBRP::lay, DBRP::still_open);
    if (!part)
        return;
    const Shares carried = carried_with(bill);
    const Shares paid = money_with(nullptr);
    if (carried.at(part).sign() > 0) {
        std::vector<Credit> credits;
        for (const Row* row : transfers)
            credits.push_back({row, -raised_by_row(*row)});
        mark.set(DBRP::lay, DBRP::in_portfolio).set(DBRP::closed_by, entry_that_has(*part, credits, carried));
    } else if ((paid.at(part) + part->told_less_note).compare(part->amount) >= 0) {
        // What money_with() holds as paid because a copy took the bill's place wasn't paid by any
        // money row, so it must go before the rows are matched with the parts.
        Shares by_money = paid;
        for (const auto& [other, amount] : renewed(nullptr))
            by_money[other] = by_money[other] - amount;
        mark.set(DBRP::lay, DBRP::in_money)
            .set(DBRP::closed_by, entry_that_has(*part, money_left_by_bank(), by_money));
    }
}

// Gives the bills that a charge by the bank may be for: the returning one first, then marked ones.
// Bills that were never marked can take a share, but aren't named in the result.
std::set<std::int32_t> ItemBills::returned_with(const Dec& charged, std::int32_t returning) const
{
    enum { returns, returned, never_marked };
    std::map<const Part*, int> ranks;
    for (const Part& part : parts)
        ranks[&part] = part.bill == returning                  ? returns
            : part.mark && !was_renewed_before_bank(part.bill) ? returned
                                                               : never_marked;
    const auto rank = [&](const Part* part) { return ranks.at(part); };
    const auto amount_of = [&](const Part& part) {
        const bool stays = part.is_still_here && part.bill != returning;
        // A bill that lies here still can't be charged, except for the one that is asked about.
        return part.is_told() || stays ? Dec() : part.amount;
    };
    std::set<std::int32_t> bills;
    for (const auto& [part, amount] :
        shares(charged, rank, never_marked, amount_of, rules::made_up_with_costs))
        if (amount.sign() > 0 && rank(part) != never_marked)
            bills.insert(part->bill);
    return bills;
}

std::int32_t ItemBills::returned_less_note(const Dec& charged) const
{
    const Part* meant = nullptr;
    // The limit on costs shrinks with each match, so the closest one wins, and of equally close
    // ones the last.
    Dec costs = charged.over(10, 2);
    const auto leaves_less = [&](const Dec& bill) {
        return bill.sign() > 0 && bill.compare(charged) <= 0 && (charged - bill).compare(costs) <= 0;
    };
    for (const Part& part : parts)
        if (leaves_less(part.less_note) && !part.told && !part.is_told()) {
            meant = &part;
            costs = charged - part.less_note;
        }
    // By now costs is that of the best match. If some part's full amount fits the charge at least
    // as closely, the charge is taken to be for that. With 805 charged, 800 left by a note loses
    // to a full bill of 803.
    const bool is_of_another = std::ranges::any_of(parts, leaves_less, &Part::amount);
    return !meant || is_of_another ? 0 : meant->bill;
}

// ---- Whose the money is

// When things were entered tells, not their own dates. A mark may say whose return an earlier entry is.
static bool has_come_since(const ItemBills::Row& money, const ItemBills::Row& back)
{
    const std::int32_t entry = back[DBRP::entry];
    const std::int32_t marked = back[DBRP::last_entry];
    // Suppose a mark has entry 12 and was made when 20 was the last entry. Then entry 12 is the
    // return, and money of entry 15 has come since. If the mark has no entry, 20 is the limit, and
    // the same money came before.
    const bool is_told_first = entry != 0 && (back[DBRP::bill] == 0 || entry < marked);
    return money[DBRP::entry] != 0 ? money[DBRP::entry] > (is_told_first ? entry : marked)
                                   : money[DBRP::date] >= back[DBRP::date];
}

// What a credit note has open again once its bill is back: as much as the bill had closed of it, less what
// the bank's own entry has opened. What has used the note since doesn't count.
Dec ItemBills::set_off_in(std::int32_t bill, const Row* mark) const
{
    const auto is_among
        = [](const Rows& rows, const Row& row) { return std::ranges::find(rows, &row) != rows.end(); };
    const auto has_used_it_since = [&](const Row& row) {
        // A row that names this bill, or has come after the mark, has used the note again.
        // Transfers and the rows by which the bank opened the note are no such use and still
        // count.
        return !is_among(transfers, row) && !is_among(notes_opened, row)
            && (std::abs(row[DBRP::bill]) == bill || has_come_since(row, *mark));
    };
    const auto is_of_another = [&](const Row& row) {  // that was renewed by this one, or renews it
        return mark && row[DBRP::entry] == 0 && !row[DBRP::lowers] && row[DBRP::bill] != bill
            && set_off.contains(row[DBRP::bill]);
    };
    // The mark must be a row of this item, as its address tells which rows lie before it. For an
    // earlier mark of another set-off bill, what that one opened is worked out the same way; each
    // such call looks at a mark further up, so it ends.
    Dec closed;
    for (const Row& row : item.rows)
        if (is_of_another(row))
            closed = closed - (&row < mark ? set_off_in(row[DBRP::bill], &row) : Dec());
        else if (!mark || (&row != mark && !has_used_it_since(row)))
            closed = closed - raised_by_row(row);
    return rules::no_more_than(closed, set_off.at(bill));
}

// What a credit note has open, so that it goes on being set off in a bill that is paid after all.
Dec ItemBills::still_to_set_off(std::int32_t bill, const Row& closing) const
{
    Dec open = in_account_currency(item.head[DBPA::total]);
    for (const Row& row : item.rows)
        if (&row != &closing)
            open = open + raised_by_row(row);
    return rules::no_more_than(open, set_off.at(bill));
}

// It takes back what it had credited for a bill that came back.
std::vector<ItemBills::Credit> ItemBills::money_left_by_bank() const
{
    // If a bill of 400 comes back that entry 30 had credited with rows of 300 and 200, the first
    // row keeps 0 and the second 100. What one row can't bear goes on to the next of the same
    // entry.
    std::map<std::int32_t, Dec> taken_back;  // by the entry that had credited it
    for (const Part& part : parts)
        if (part.mark && (*part.mark)[DBRP::lay] == DBRP::in_money && (*part.mark)[DBRP::closed_by] != 0) {
            Dec& taken = taken_back[(*part.mark)[DBRP::closed_by]];
            taken = taken + part.amount;
        }
    std::vector<Credit> credits;
    for (const Row* row : money) {
        Dec left = -raised_by_row(*row);
        if (const auto taken = taken_back.find((*row)[DBRP::entry]);
            taken != taken_back.end() && left.sign() > 0) {
            const Dec part = lesser(left, taken->second);
            left = left - part;
            taken->second = taken->second - part;
        }
        credits.push_back({row, left});
    }
    return credits;
}

// What has gone back out of the item's money. For marked parts that money had closed it is what
// the mark raised, plus what the bank's row charged after a credit note. Unmarked returns count
// only if the item has no transfers, as the bill may otherwise have been carried.
Dec ItemBills::taken_back() const
{
    Dec taken;
    for (const Part& part : parts)
        if (part.mark && is_of_money(part))
            taken = taken + raised_by_row(*part.mark) + part.told_less_note;
        else if (part.told && !part.mark && transfers.empty())
            taken = taken + (part.told_less_note.sign() > 0 ? part.told_less_note : part.amount);
    return taken;
}

// As they were marked.
std::vector<const ItemBills::Part*> ItemBills::marked_as_paid() const
{
    std::vector<const Part*> marked;
    for (const Part& part : parts)
        if (part.closing)
            marked.push_back(&part);
    // Sorted by the last entry when each was marked. Their places here become their ranks in
    // money_with(), and marks_before() counts along the same order.
    std::ranges::stable_sort(
        marked, {}, [](const Part* part) { return std::int32_t((*part->closing)[DBRP::last_entry]); });
    return marked;
}

// How many bills were marked as paid before it came, and it isn't for them: who enters their money says so.
std::size_t ItemBills::marks_before(const Row& row, std::span<const Part* const> marked) const
{
    const auto is_of_entry = [&](const Row* other) {
        return other == &row || (row[DBRP::entry] != 0 && (*other)[DBRP::entry] == row[DBRP::entry]);
    };
    // If the entry has a row that names a bill, none of the marks is held against its money.
    if (std::ranges::any_of(named, is_of_entry))
        return 0;
    return static_cast<std::size_t>(std::ranges::count_if(marked, [&](const Part* part) {
        const Row& mark = *part->closing;
        return row[DBRP::entry] != 0 ? row[DBRP::entry] > mark[DBRP::last_entry]
                                     : row[DBRP::date] > mark[DBRP::date];
    }));
}

// Money is for what was owed by then, and for what came back later only where it is too much.
template <class Part> static bool was_owed(const Part& part, const ItemBills::Row& money)
{
    if (money[DBRP::entry] != 0 && money[DBRP::entry] <= part.last_entry)
        return false;  // it was written anew after it
    return (!part.mark && !part.told) || (part.mark && has_come_since(money, *part.mark))
        || (part.told && has_come_since(money, *part.told));
}

std::vector<ItemBills::Money> ItemBills::money_in_order(std::span<const Part* const> marked) const
{
    // Money that found the same number of parts owed and the same number of marks made is spread
    // as one sum. The map's order puts first what came when less was owed.
    std::map<std::pair<std::ptrdiff_t, std::size_t>, Money> by_turns;
    std::vector<Credit> credits = money_left_by_bank();
    for (const Row* row : named)
        credits.push_back({row, -raised_by_row(*row)});
    for (const auto& [row, amount] : credits) {
        const auto is_owed = [&](const Part& part) { return was_owed(part, *row); };
        const auto owed = std::ranges::count_if(parts, is_owed) + std::ranges::count_if(charges, is_owed);
        const std::size_t marks = marks_before(*row, marked);
        Money& turn = by_turns[{owed, marks}];
        turn = {row, marks, turn.sum + amount};
    }
    // The first turn is empty, so that what the transfers brought beyond the item is used before
    // any money.
    std::vector<Money> in_order(1);
    const auto use_what_is_left = [&] { in_order.push_back({nullptr, in_order.back().marks, {}}); };
    for (const auto& [turn, come] : by_turns) {
        // Once more marks count, their bills are closed to later money. What is left so far must
        // therefore be spread under the old number of marks first.
        if (come.marks > in_order.back().marks)
            use_what_is_left();
        in_order.push_back(come);
    }
    // A turn without a last row skips the check on what was owed by then, so a surplus can still
    // go to what came back later.
    use_what_is_left();
    return in_order;
}

// What the transfers took beyond the item's total: with an item of 1000 and transfers of 1000 and
// 400, bills of 400 must have been carried a second time.
Dec ItemBills::carried_again() const
{
    return not_negative(taken_by(transfers) - in_account_currency(item.head[DBPA::total]));
}

// The bills that came back and were written anew: with the new ones, all come to more than the item. One that
// is marked as paid, or the `last` one, is so only where more was carried than the item.
ItemBills::Shares ItemBills::renewed(const Part* last) const
{
    const Dec beyond = beyond_item();
    const auto rank = [this](const Part* part) { return has_copy(*part) ? 0 : 1; };
    Shares renewed;
    Dec sum;
    // The first pass takes the parts of which it is sure, the second those marked as paid and the
    // last one, with a tighter limit. Both draw on the same excess, hence the sum that is taken
    // off.
    for (const bool is_sure : {true, false}) {
        const auto amount_of = [&](const Part& part) {
            return part.is_back() && (!part.closing && &part != last) == is_sure ? part.amount : Dec();
        };
        const Dec left = not_negative((is_sure ? beyond : lesser(beyond, carried_again())) - sum);
        for (const auto& [part, amount] : shares(left, rank, 1, amount_of)) {
            // The last of a row of copies counts as renewed in full or not at all. What is refused
            // here isn't added to the sum, so the second pass may still use it.
            const bool is_last_copy = part->copy_of != 0 && !has_copy(*part);
            if (is_last_copy && amount != part->amount)
                continue;  // it asks for more than the one that it renews
            renewed[part] = renewed[part] + amount;
            sum = sum + amount;
        }
    }
    return renewed;
}

bool ItemBills::was_renewed_before_bank(std::int32_t bill) const
{
    const Part* const part = find(bill);
    return part && part->mark && part->carried.sign() == 0 && lay_of(*part->mark) == DBRP::still_open
        && renewed(nullptr)[part].sign() > 0;
}

bool ItemBills::was_written_after(std::int32_t bill, std::int32_t entry) const
{
    const Part* const part = find(bill);
    return part && entry != 0 && entry <= part->last_entry;
}

// What is left of it, or lacks because more has gone back, goes on to the next. A second transfer of bills is
// for those that came back, too.
ItemBills::Shares ItemBills::money_with(const Part* last) const
{
    const std::vector<const Part*> marked = marked_as_paid();
    const int returned = static_cast<int>(marked.size());  // after those that are marked as paid
    const int comes_last = returned + 1;
    const int charge = returned + 2;
    const int never_back = returned + 3;
    const auto rank = [&](const Part* part) {
        return part->is_charge ? charge
            : !part->is_back() ? never_back
            : part == last     ? comes_last
                               : static_cast<int>(std::ranges::find(marked, part) - marked.begin());
    };
    // Bills in whose place others were written start as paid, so that no money is spread on them.
    // Their amount comes off what was carried again, because that was for the new bills.
    Shares paid = renewed(last);
    Dec in_place_of_others;
    for (const auto& [part, amount] : paid)
        in_place_of_others = in_place_of_others + amount;
    Dec left = not_negative(carried_again() - in_place_of_others) - taken_back();
    // taken_back() and money_left_by_bank() both take off a returned bill. For a credit of 500
    // with 200 gone back, left is -200 and the credit 300; adding the 200 here brings left to 0,
    // and 300 remain to spread.
    for (const auto& [row, amount] : money_left_by_bank())
        left = left - raised_by_row(*row) - amount;  // it lacks there already
    for (const Money& come : money_in_order(marked)) {
        const auto owed = [&](const Part& part) {
            // Only a returned bill can rank below the number of marks. One marked as paid before
            // this money came is closed to it, so the money goes to others.
            const bool was_closed = part.closing && rank(&part) < static_cast<int>(come.marks);
            return was_closed || (come.last && !was_owed(part, *come.last))
                ? Dec()
                : part.amount - paid[&part] - (part.is_back() ? Dec() : part.carried);
        };
        left = left + come.sum;
        for (const auto& [part, amount] : shares(left, rank, never_back, owed, rules::made_up_of, charges)) {
            paid[part] = paid[part] + amount;
            left = left - amount;
        }
    }
    return paid;
}

// What money hasn't covered of the bill when it ranks behind the others that came back. Zero for
// an unknown bill and for one that is already marked as paid.
Dec ItemBills::left_of(std::int32_t bill) const
{
    const Part* const part = find(bill);
    return part && !part->closing ? part->amount - money_with(part).at(part) : Dec();
}

DayNumber ItemBills::returned_unmarked_on(std::int32_t bill) const
{
    const Part* const part = find(bill);
    return part && part->told ? DayNumber((*part->told)[DBRP::date]) : 0;
}

// Charges that aren't costs are left out of the result, although they too have taken their share
// of the money.
Dec ItemBills::costs_left() const
{
    const Shares paid = money_with(nullptr);
    Dec left;
    for (const Part& charge : charges)
        if (charge.is_cost)
            left = left + charge.amount - paid.at(&charge);
    return left;
}

// Of the bills marked as paid whose money is awaited, gives those that this sum would pay,
// starting with the one named. Other open parts and charges may take some of it, but aren't named.
std::set<std::int32_t> ItemBills::paid_with(const Dec& money, std::int32_t paying) const
{
    Shares paid = money_with(nullptr);
    enum { pays, awaited, open };
    const auto rank = [&](const Part* part) {
        return part->awaited.sign() <= 0 ? open : part->bill == paying ? pays : awaited;
    };
    const auto amount_of = [&](const Part& part) {
        return part.closing ? part.awaited
                            : part.amount - paid[&part] - (part.is_back() ? Dec() : part.carried);
    };
    // Costs are allowed for only while the item has a balance above zero.
    const bool owes_more = in_account_currency(item.head[DBPA::balance]).sign() > 0;
    const auto& rule = owes_more ? rules::made_up_with_costs : rules::made_up_of;
    std::set<std::int32_t> bills;
    for (const auto& [part, amount] : shares(money, rank, open, amount_of, rule, charges))
        if (amount.sign() > 0 && rank(part) != open)
            bills.insert(part->bill);
    return bills;
}

Dec ItemBills::smallest() const
{
    Dec amount = in_account_currency(item.head[DBPA::total]);
    for (const Part& part : parts)
        amount = lesser(amount, part.amount);
    return amount;
}

// Bill 0 asks for all bills together. No value means that there is no such bill, while zero means
// that there is one but nothing of it lies here, as when it is marked as paid.
std::optional<Dec> ItemBills::still_here(std::int32_t bill) const
{
    std::optional<Dec> here;
    for (const auto& [part, money] : money_with(nullptr))
        if (part->bill != 0 && (bill == 0 || part->bill == bill))
            here = here.value_or(Dec())
                + (part->closing ? Dec() : not_negative(part->amount - part->carried - money));
    return here;
}

// ---- What the marks have opened

std::optional<Dec> ItemBills::opened_by(
    const Row& mark, const std::function<DayNumber(const Row&)>& came_on) const
{
    if (set_off.contains(mark[DBRP::bill]))
        return set_off_in(mark[DBRP::bill], &mark);
    // The mark is compared by address, so it must be the item's own row. An older mark that a
    // later one has replaced gives no value, as does a row that marks nothing.
    const auto part = std::ranges::find(parts, &mark, &Part::mark);
    if (part == parts.end())
        return {};
    return rules::not_negative(closed_before(*part, came_on) - part->told_less_note);
}

// What of the item had closed the bill when it came back.
Dec ItemBills::closed_before(const Part& part, const std::function<DayNumber(const Row&)>& came_on) const
{
    const Row& mark = *part.mark;
    const int lay = lay_of(mark);
    if (part.carried.sign() > 0 || lay == DBRP::still_open || (lay == 0 && !transfers.empty()))
        return part.carried;
    Rows own;
    if (mark[DBRP::closed_by] != 0)
        std::ranges::copy_if(money, std::back_inserter(own),
            [&](const Row* row) { return (*row)[DBRP::entry] == mark[DBRP::closed_by]; });
    if (!own.empty()) {
        // The entry's credit is used up by the parts in their order. With 500 credited and two
        // marked bills of 300, the first had 300 closed and the second 200.
        Dec credited = taken_by(own);
        for (const Part& other : std::span(parts.data(), &part))
            if (other.mark && (*other.mark)[DBRP::closed_by] == mark[DBRP::closed_by])
                credited = credited - other.amount;
        return lesser(part.amount, not_negative(credited));
    }
    // Its money may have been deleted and typed again: then its day tells it from what has come since.
    Dec credits;
    for (const auto& [row, left] : money_left_by_bank())
        if ((*row)[DBRP::lowers] && came_on(*row) <= mark[DBRP::date]
            && ((*row)[DBRP::entry] == 0 || (lay != DBRP::in_portfolio && has_come_since(*row, mark))))
            credits = credits + left;
    const auto rank = [&](const Part* other) { return other->mark ? !is_of_money(*other) : 1; };
    const Dec closed = shares(credits, rank, 1, [](const Part& other) { return other.amount; }).at(&part);
    // Without the entry as proof, a share that doesn't cover the whole part counts as nothing.
    return closed == part.amount ? closed : Dec();
}

// Tells how much each mark as paid closes, going by the marks made while entries existed. With 300
// open and two bills of 200 on which no money has come, the first closes 200 and the second 100.
std::map<std::int32_t, Dec> ItemBills::closed_by_marks() const
{
    const Shares paid = money_with(nullptr);
    const auto follows
        = [](const Part& part) { return part.closing && (*part.closing)[DBRP::last_entry] != 0; };
    // The marks in question are left out of what is open, since their amounts are what is worked
    // out here.
    Dec open = in_account_currency(item.head[DBPA::total]);
    for (const Row& row : item.rows)
        if (std::ranges::none_of(
                parts, [&](const Part& part) { return part.closing == &row && follows(part); }))
            open = open + raised_by_row(row);
    std::map<std::int32_t, Dec> closed;
    for (const Part& part : parts)
        if (follows(part) && set_off.contains(part.bill))
            closed[part.bill] = still_to_set_off(part.bill, *part.closing);
        else if (follows(part)) {
            closed[part.bill] = lesser(part.amount - paid.at(&part), not_negative(open));
            open = open - closed[part.bill];
        }
    return closed;
}

// ---- The bank's entry and the mark tell of the same return

// Whether others than it may have come back, all before it. Among equal ones it doesn't matter.
bool ItemBills::comes_back_last(const Part& own) const
{
    const auto may_be_back = [&](const Part& other) {
        return other.amount != own.amount && !other.is_told() && !other.is_settled;
    };
    // The part itself is no candidate, as its own amount is excluded. The answer is yes if all
    // candidates lie before it, and there is at least one.
    const auto place = parts.begin() + (&own - parts.data());
    return std::any_of(parts.begin(), place, may_be_back) && std::none_of(place, parts.end(), may_be_back);
}

// Costs are mostly the same: with those of its own entry, the others tell of bills to the cent. Else a bill
// comes back when it has fallen due, the first one first, and the bank tells so in that order. An entry that
// is larger by another bill is for both.
std::size_t ItemBills::own_return(std::int32_t bill, const Dec& instalment, std::span<const std::size_t> told,
    const std::function<DayNumber(const Row&)>& came_on) const
{
    const Part* const own = find(bill);
    const auto amount_of
        = [&](std::size_t place) { return in_account_currency(item.rows[place][DBRP::amount]); };
    // The lowest tuple wins, and its members count in order. For a bill of 200 beside one of 300,
    // told 205 and 305, the first has costs of 5, which also explain 305 as 300 + 5. That gives it
    // -1 against 0, so 205 is chosen.
    const auto rank = [&](std::size_t place) {
        const Dec costs = amount_of(place) - instalment;
        const auto is_of_another = [&](std::size_t other) {
            return other != place && std::ranges::any_of(parts, [&](const Part& part) {
                return &part != own && !part.is_told() && part.amount + costs == amount_of(other);
            });
        };
        const bool is_of_several = std::ranges::any_of(parts, [&](const Part& part) {
            return &part != own && !part.is_told() && costs.compare(part.amount) >= 0;
        });
        // Turns the order of days and entries round when the bill is the last to come back, so
        // that the latest row wins instead of the first.
        const int turn = own && comes_back_last(*own) ? -1 : 1;
        const int day = came_on(item.rows[place]);
        return std::tuple(-std::ranges::count_if(told, is_of_another), own && day < own->due, turn * day,
            is_of_several, is_of_several ? 0 : turn * item.rows[place][DBRP::entry]);
    };
    // There must be at least one place to choose from. Of equal ones the first wins, so the order
    // in which the caller passes them matters.
    return *std::ranges::min_element(told, {}, rank);
}

// Finds the row by which the bank has already entered this bill's return, or nothing. Rows of the
// exact amount go first; larger ones are looked at only if none of those is left.
std::optional<std::size_t> entered_return(const ItemBills::OpenItem& item, std::int32_t bill,
    const Dec& instalment, RecordView<TBXF::Stored> fixed, const std::function<ItemBills()>& bills,
    const std::function<DayNumber(const ItemBills::Row&)>& came_on)
{
    const auto amount_of
        = [&](std::size_t place) { return in_account_currency(item.rows[place][DBRP::amount]); };
    std::vector<std::size_t> exact;
    std::vector<std::size_t> larger;  // for several bills, or with the bank's costs
    for (std::size_t place = 0; place < item.rows.size(); ++place) {
        const auto& row = item.rows[place];
        const bool is_entered = row[DBRP::entry] != 0 || row.blank(DBRP::document);  // or of a closed period
        if (!is_entered || row[DBRP::bill] != 0 || row[DBRP::lowers]
            || !is_return_of_bills(row[DBRP::reason], fixed))
            continue;
        if (const int order = amount_of(place).compare(instalment); order >= 0)
            (order == 0 ? exact : larger).push_back(place);
    }
    if (exact.empty() && larger.empty())
        return {};
    // The bills are asked for only once there is a candidate. They must be those of this same
    // item, because the places found here are used on the rows there.
    const ItemBills all = bills();
    const auto came_before
        = [&](std::size_t place) { return all.was_written_after(bill, item.rows[place][DBRP::entry]); };
    // An entry that was there before the bill was written can't be its return.
    std::erase_if(exact, came_before);
    std::erase_if(larger, came_before);
    if ((exact.empty() && larger.empty()) || all.was_renewed_before_bank(bill))
        return {};
    if (exact.size() == 1)
        return exact.front();
    if (!exact.empty())
        return all.own_return(bill, instalment, exact, came_on);
    // A larger row may stand for several bills or include costs. It stays only if spreading its
    // amount gives this bill a share.
    std::erase_if(
        larger, [&](std::size_t place) { return !all.returned_with(amount_of(place), bill).contains(bill); });
    // As own_return() takes the first of equals, sorting by amount lets the smallest row win a
    // tie.
    std::ranges::stable_sort(
        larger, [](const Dec& one, const Dec& other) { return one.compare(other) < 0; }, amount_of);
    return larger.empty() ? std::nullopt : std::optional(all.own_return(bill, instalment, larger, came_on));
}

// Gives the bill its own row and leaves the rest as a second row right behind it. A row of 305
// named for a bill of 300 becomes 300 with the bill and 5 without.
void name_bill(ItemBills::OpenItem& item, std::size_t place, const ItemBills::Row& named)
{
    // The copy must be taken before the row is changed, so that the rest keeps what the row said
    // before.
    ItemBills::Row rest = item.rows[place];
    rest.add(DBRP::amount, -named[DBRP::amount]);
    item.rows[place]
        .set(DBRP::amount, named[DBRP::amount])
        .set(DBRP::bill, named[DBRP::bill])
        .set(DBRP::closed_by, named[DBRP::closed_by])
        .set(DBRP::last_entry, named[DBRP::last_entry])
        .set(DBRP::lay, named[DBRP::lay])
        .set(DBRP::marked_on, named[DBRP::marked_on]);
    // Inserting may move the rows, so pointers to them, such as those that ItemBills holds, must
    // not be used on this item afterwards.
    if (in_account_currency(rest[DBRP::amount]).sign() != 0)
        item.rows.insert(item.rows.begin() + static_cast<std::ptrdiff_t>(place) + 1, rest);
}

}
