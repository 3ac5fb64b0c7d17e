#include "database/item_bills.h"

#include "database/item_rows.h"
#include "rules/bounds.h"

#include <algorithm>
#include <limits>
#include <tuple>

namespace database {

using rules::Dec;
using rules::in_account_currency;

static Dec taken_by(const std::vector<const ItemBills::Row*>& rows)
{
    Dec taken;
    for (const auto* row : rows)
        taken = taken - raised_by_row(*row);
    return taken;
}

// ---- What the item tells

ItemBills::ItemBills(const OpenItem& item, std::span<const Filed<DBEF::Stored>> bills,
    RecordView<TBXF::Stored> fixed, const std::function<bool(const Row&)>& carries)
    : item(item)
{
    for (const auto& bill : bills)
        if (const Dec amount = in_account_currency(instalment_in_bill(bill, item.head)); amount.sign() > 0)
            parts.push_back({bill[DBEF::number], bill[DBEF::due], amount});
    for (const Row& row : item.rows) {
        const std::int32_t bill = bill_of(row, fixed);
        const bool is_note = row[DBRP::lowers] && bill != 0 && row[DBRP::reason] == reason_of_notes;
        if (is_note || (bill == 0 && carries(row)))
            transfers.push_back(&row);
        else if (bill == 0)
            money.push_back(&row);
        else if (Part& part = part_of(bill, row); !row[DBRP::lowers])
            part.mark = &row;
        else {
            part.paid = part.paid - raised_by_row(row);
            if (row[DBRP::entry] == 0 && row[DBRP::bill] > 0)
                part.awaited = part.awaited - raised_by_row(row);
        }
    }
    add_instalments_without_bill(item.head);
    set_returns_apart(fixed);
    std::ranges::sort(parts, {}, [](const Part& part) { return std::tuple(part.due, part.bill); });
    const Shares paid = money_with(nullptr, Turn::first);
    for (Part& part : parts)
        part.is_settled = !part.mark && paid.at(&part) == part.amount;
    for (const auto& [part, carried] : carried_with(0))
        parts[static_cast<std::size_t>(part - parts.data())].carried = carried;
}

// A row that an earlier version has marked looks like one that a person has typed, but for the amount.
std::int32_t ItemBills::bill_of(const Row& row, RecordView<TBXF::Stored> fixed) const
{
    if (row[DBRP::bill] != 0)
        return std::abs(row[DBRP::bill]);
    const Part* const part = find(marked_bill(row, item.head, fixed));
    return part && part->amount == in_account_currency(row[DBRP::amount]) ? part->bill : 0;
}

// A bill that is gone has left its row alone.
ItemBills::Part& ItemBills::part_of(std::int32_t bill, const Row& row)
{
    const auto known = std::ranges::find(parts, bill, &Part::bill);
    return known != parts.end()
        ? *known
        : parts.emplace_back(Part {bill, row[DBRP::date], in_account_currency(row[DBRP::amount])});
}

const ItemBills::Part* ItemBills::find(std::int32_t bill) const
{
    const auto found = std::ranges::find(parts, bill, &Part::bill);
    return bill == 0 || found == parts.end() ? nullptr : &*found;
}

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
    for (const auto& place : DBPA::instalments)
        if (const DayNumber due = head[place][DBPA::Instalment::due];
            std::ranges::find(parts, due, &Part::due) == parts.end())
            add(due, in_account_currency(head[place][DBPA::Instalment::amount]));
    add(std::numeric_limits<DayNumber>::max(), rest);
}

// They take away no money that has come for another bill. What such an entry has beyond its bills are costs,
// unless it could be a further one.
void ItemBills::set_returns_apart(RecordView<TBXF::Stored> fixed)
{
    std::erase_if(money, [&](const Row* row) {
        const Dec raised = raised_by_row(*row);
        const auto has_told
            = [&](const Part& part) { return part.mark && (*part.mark)[DBRP::entry] == (*row)[DBRP::entry]; };
        const auto could_be
            = [&](const Part& part) { return !part.mark && part.amount.compare(raised) <= 0; };
        if (raised.sign() <= 0 || (*row)[DBRP::entry] == 0 || (*row)[DBRP::reason] != fixed[TBXF::SECC])
            return false;
        const bool is_cost = std::ranges::any_of(parts, has_told) && std::ranges::none_of(parts, could_be);
        charges.push_back({.amount = raised, .is_cost = is_cost});
        return true;
    });
}

// ---- Where the bills lie

// In the order of their ranks; those from `unlikely` on only where it has to be.
template <class Rank, class Amount>
ItemBills::Shares ItemBills::shares(const Dec& sum, const Rank& rank, int unlikely, const Amount& amount_of,
    decltype(rules::made_up_of)& rule, std::span<const Part> beside) const
{
    std::vector<const Part*> order;
    for (const Part& part : parts)
        order.push_back(&part);
    for (const Part& part : beside)
        order.push_back(&part);
    std::ranges::stable_sort(order, {}, rank);
    std::vector<Dec> amounts;
    for (const Part* part : order)
        amounts.push_back(not_negative(amount_of(*part)));
    const auto likely = std::ranges::count_if(order, [&](const Part* part) { return rank(part) < unlikely; });
    const auto taken = rule(amounts, static_cast<std::size_t>(likely), sum);
    Shares shares;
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
    return mark[DBRP::lay] == DBRP::in_portfolio && std::ranges::none_of(transfers, may_have_closed_it)
        && std::ranges::none_of(money, may_have_closed_it);
}

// Earlier versions told it by a day alone, and only where the item still owed the bill.
int ItemBills::lay_of(const Row& mark) const
{
    const bool was_open = mark[DBRP::lay] == 0 && mark[DBRP::entry] == 0 && !mark.blank(DBRP::marked_on);
    return was_open || is_open_after_all(mark) ? DBRP::still_open : int(mark[DBRP::lay]);
}

// Whether the bill came back after its money.
bool ItemBills::is_of_money(const Part& marked) const
{
    const int lay = lay_of(*marked.mark);
    return (lay == DBRP::in_money || lay == 0) && marked.carried.sign() == 0;
}

// Those that came back from the portfolio were among the bills that were carried there; those that came back
// before are so only where the others don't account for all.
ItemBills::Shares ItemBills::carried_with(std::int32_t returning) const
{
    enum { returned, returns, never_marked, returned_before, closed_by_money };
    const auto rank = [&](const Part* part) {
        const int lay = part->mark ? lay_of(*part->mark) : 0;
        if (part->is_settled || lay == DBRP::in_money)
            return closed_by_money;
        if (!part->mark)
            return returning != 0 && part->bill == returning ? returns : never_marked;
        return lay == DBRP::still_open ? returned_before : returned;
    };
    return shares(taken_by(transfers), rank, returned_before, [](const Part& part) { return part.amount; });
}

// As if all were laid one after the other: those of the same amount, or else all.
std::int32_t ItemBills::entry_that_has(
    const Part& wanted, const std::vector<Credit>& credits, const Shares& shares) const
{
    for (const bool is_exact : {true, false}) {
        const auto counts = [&](const Dec& amount) { return !is_exact || amount == wanted.amount; };
        Dec ahead;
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
    return 0;
}

void ItemBills::tell_place(std::int32_t bill, Row& mark) const
{
    const Part* const part = find(bill);
    mark.set(DBRP::lay, DBRP::still_open);
    if (!part)
        return;
    const Shares carried = carried_with(bill);
    const Shares paid = money_with(nullptr, Turn::first);
    if (carried.at(part).sign() > 0) {
        std::vector<Credit> credits;
        for (const Row* row : transfers)
            credits.push_back({row, -raised_by_row(*row)});
        mark.set(DBRP::lay, DBRP::in_portfolio).set(DBRP::closed_by, entry_that_has(*part, credits, carried));
    } else if (paid.at(part) == part->amount) {
        mark.set(DBRP::lay, DBRP::in_money)
            .set(DBRP::closed_by, entry_that_has(*part, money_left_by_bank(), paid));
    }
}

std::set<std::int32_t> ItemBills::returned_with(const Dec& charged, std::int32_t returning) const
{
    enum { returns, returned, never_marked };
    const auto rank = [&](const Part* part) {
        return part->bill == returning ? returns : part->mark ? returned : never_marked;
    };
    const auto amount_of = [](const Part& part) {
        const bool is_told = part.bill == 0 || (part.mark && (*part.mark)[DBRP::entry] != 0);
        return is_told ? Dec() : part.amount;
    };
    std::set<std::int32_t> bills;
    for (const auto& [part, amount] :
        shares(charged, rank, never_marked, amount_of, rules::made_up_with_costs))
        if (amount.sign() > 0 && rank(part) != never_marked)
            bills.insert(part->bill);
    return bills;
}

// ---- Whose the money is

bool has_come_since(const ItemBills::Row& money, const ItemBills::Row& mark)
{
    return money[DBRP::entry] != 0 ? money[DBRP::entry] > mark[DBRP::last_entry]
                                   : money[DBRP::date] >= mark[DBRP::date];
}

// It takes back what it had credited for a bill that came back.
std::vector<ItemBills::Credit> ItemBills::money_left_by_bank() const
{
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

// What was taken back is nobody's. What has come since a bill is back may be for that one, where the wanted
// one has its turn; the rest is for what falls due first.
ItemBills::Shares ItemBills::money_with(const Part* wanted, Turn turn) const
{
    const auto come_since = [&](const Part& part) {
        Rows since;
        std::ranges::copy_if(money, std::back_inserter(since),
            [&](const Row* row) { return has_come_since(*row, *part.mark); });
        return not_negative(taken_by(since));
    };
    Dec earlier = taken_by(money);
    Dec taken_back;
    std::map<const Part*, Dec> since;
    for (const Part& part : parts)
        if (part.mark) {
            since[&part] = come_since(part);
            if (is_of_money(part))
                taken_back = taken_back + raised_by_row(*part.mark);
        }
    Dec later;
    for (const auto& [part, come] : since)
        later = later.compare(come) < 0 ? come : later;
    earlier = earlier - later - taken_back;
    if (earlier.sign() < 0)
        later = later + earlier;
    std::map<const Part*, Dec> left_of_charge;
    for (const Part& charge : charges) {
        const Dec part = charge.is_cost ? Dec() : lesser(charge.amount, not_negative(earlier));
        left_of_charge[&charge] = charge.amount - part;
        earlier = earlier - part;
    }
    const auto left = [](const Part& part) { return part.amount - part.paid; };
    Shares paid = shares(
        not_negative(earlier), [](const Part*) { return 0; }, 1,
        [&](const Part& part) { return part.mark ? Dec() : left(part) - part.carried; });
    enum { comes_first, returned, comes_last, charge, never_marked };
    const auto rank = [&](const Part* part) {
        return part == wanted               ? (turn == Turn::first ? comes_first : comes_last)
            : part->mark                    ? returned
            : left_of_charge.contains(part) ? charge
                                            : never_marked;
    };
    const auto owed = [&](const Part& part) {
        if (part.mark)
            return since.at(&part).sign() > 0 ? left(part) : Dec();
        const auto charge = left_of_charge.find(&part);
        return charge != left_of_charge.end() ? charge->second : left(part) - part.carried - paid.at(&part);
    };
    Shares all = shares(later, rank, never_marked, owed, rules::made_up_of, charges);
    for (const auto& [part, amount] : paid)
        all[part] = part->mark ? lesser(all[part], since.at(part)) : amount + all[part];
    return all;
}

Dec ItemBills::money_for(std::int32_t bill, Turn turn) const
{
    const Part* const part = find(bill);
    return part ? money_with(part, turn).at(part) : Dec();
}

Dec ItemBills::left_of(std::int32_t bill) const
{
    const Part* const part = find(bill);
    return part ? part->amount - part->paid : Dec();
}

Dec ItemBills::costs_left(std::int32_t bill) const
{
    const Shares paid = money_with(find(bill), Turn::first);
    Dec left;
    for (const Part& charge : charges)
        if (charge.is_cost)
            left = left + charge.amount - paid.at(&charge);
    return left;
}

std::set<std::int32_t> ItemBills::paid_with(const Dec& money, std::int32_t paying) const
{
    enum { pays, awaited, open };
    const auto rank = [&](const Part* part) {
        return part->awaited.sign() <= 0 ? open : part->bill == paying ? pays : awaited;
    };
    const auto amount_of = [](const Part& part) {
        return part.awaited.sign() > 0 ? part.awaited
            : part.is_settled          ? Dec()
            : part.mark                ? part.amount - part.paid
                                       : part.amount - part.paid - part.carried;
    };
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

std::optional<Dec> ItemBills::still_here() const
{
    std::optional<Dec> here;
    for (const auto& [part, money] : money_with(nullptr, Turn::first))
        if (part->bill != 0)
            here = here.value_or(Dec()) + not_negative(part->amount - part->paid - part->carried - money);
    return here;
}

// ---- What the marks have opened

std::optional<Dec> ItemBills::opened_by(
    const Row& mark, const std::function<DayNumber(const Row&)>& came_on) const
{
    const auto part = std::ranges::find(parts, &mark, &Part::mark);
    if (part == parts.end())
        return {};
    const int lay = lay_of(mark);
    if (part->carried.sign() > 0 || lay == DBRP::still_open || (lay == 0 && !transfers.empty()))
        return part->carried;
    Rows own;
    if (mark[DBRP::closed_by] != 0)
        std::ranges::copy_if(money, std::back_inserter(own),
            [&](const Row* row) { return (*row)[DBRP::entry] == mark[DBRP::closed_by]; });
    if (!own.empty()) {
        Dec credited = taken_by(own);
        for (const Part& other : std::span(parts.begin(), part))
            if (other.mark && (*other.mark)[DBRP::closed_by] == mark[DBRP::closed_by])
                credited = credited - other.amount;
        return lesser(part->amount, not_negative(credited));
    }
    // Its money may have been deleted and typed again: then its day tells it from what has come since.
    Dec credits;
    for (const auto& [row, left] : money_left_by_bank())
        if ((*row)[DBRP::lowers] && came_on(*row) <= mark[DBRP::date]
            && ((*row)[DBRP::entry] == 0 || (lay != DBRP::in_portfolio && has_come_since(*row, mark))))
            credits = credits + left;
    const auto rank = [&](const Part* other) { return other->mark ? !is_of_money(*other) : 1; };
    const Dec closed = shares(credits, rank, 1, [](const Part& other) { return other.amount; }).at(&*part);
    return closed == part->amount ? closed : Dec();
}

void name_bill(ItemBills::OpenItem& item, std::size_t place, const ItemBills::Row& named)
{
    ItemBills::Row rest = item.rows[place];
    rest.add(DBRP::amount, -named[DBRP::amount]);
    item.rows[place]
        .set(DBRP::amount, named[DBRP::amount])
        .set(DBRP::bill, named[DBRP::bill])
        .set(DBRP::closed_by, named[DBRP::closed_by])
        .set(DBRP::last_entry, named[DBRP::last_entry])
        .set(DBRP::lay, named[DBRP::lay])
        .set(DBRP::marked_on, named[DBRP::marked_on]);
    if (in_account_currency(rest[DBRP::amount]).sign() != 0)
        item.rows.insert(item.rows.begin() + static_cast<std::ptrdiff_t>(place) + 1, rest);
}

}
