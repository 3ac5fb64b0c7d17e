/*
 * Splits the balance of an open item into dues, each with its day, and tells which of them wait on
 * bills. schedule_of gives the instalments by day, and PartyBills::of the bills that collect the
 * item, read anew when the party changes. Where a bill or the bank's entry marks something,
 * fill_inscadenza goes through dues_by_bills: returned bills take their part of the balance first,
 * and the rest is spread over the instalments in the order of Turn. Otherwise the balance is
 * spread over the schedule by days alone. dues_to_party starts from that answer and takes withheld
 * tax out of it.
 */
#include "norvo/accounting/prints/item_dues.h"

#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/table_values.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"

#include <algorithm>
#include <ranges>
#include <set>

namespace norvo {

using database::ItemBills;
using rules::Dec;
using rules::in_account_currency;
using rules::in_both;
using rules::LireEuro;

using Bills = std::span<const Filed<DBEF::Stored>>;

rules::PaymentTerms defpag(const Found<TBPG::Stored>& record)
{
    rules::PaymentTerms terms = record ? payment_terms(record.bytes()) : rules::PaymentTerms();
    terms.instalments = std::max(terms.instalments, 1);
    return terms;
}

// Places without a day are skipped wherever they stand: days in the first and third place give two
// instalments. They come in stored order, which schedule_of still has to sort, and an empty answer
// sends it to the payment terms.
std::vector<rules::Instalment> fill_scad_preimpo(ItemHead item)
{
    std::vector<rules::Instalment> preset;
    for (const auto& place : DBPA::instalments)
        if (const DayNumber due = item[place][DBPA::Instalment::due])
            preset.push_back({due, item[place][DBPA::Instalment::amount]});
    return preset;
}

void preset_instalments(RecordRef<DBPA::Stored> item, std::span<const rules::Instalment> schedule)
{
    // The head has a fixed number of places: a longer schedule is cut there, and a shorter one
    // leaves the places behind it as they were.
    for (std::size_t n = 0; n < std::min(schedule.size(), DBPA::instalments.size()); ++n)
        item[DBPA::instalments[n]]
            .set(DBPA::Instalment::due, schedule[n].due)
            .set(DBPA::Instalment::amount, schedule[n].amount);
}

// A person may have typed an earlier day behind the others, and a month without payments may put one off
// beyond the next.
std::vector<rules::Instalment> schedule_of(ItemHead item)
{
    std::vector<rules::Instalment> schedule = fill_scad_preimpo(item);
    if (schedule.empty())
        schedule = fill_scadenze(item[DBPA::document_date], item[DBPA::taxable], item[DBPA::vat],
            defpag(find_record(TBPG::by_code(item[DBPA::terms]))));
    // number_in and in_turn count places in this order, so the number of an instalment is its rank
    // by day. Equal days keep the order they had.
    std::ranges::stable_sort(schedule, {}, &rules::Instalment::due);
    return schedule;
}

rules::LireEuro total_of_document(ItemHead item)
{
    const rules::LireEuro whole = item[DBPA::whole_document], total = item[DBPA::total];
    const bool was_more
        = in_account_currency(whole).absolute().compare(in_account_currency(total).absolute()) > 0;
    return was_more ? whole : total;
}

static Dec amount_of(RecordView<DBEF::Stored> bill, ItemHead item)
{
    return in_account_currency(database::instalment_in_bill(bill, item));
}

// It may have come back as well.
static bool replaces(RecordView<DBEF::Stored> bill, RecordView<DBEF::Stored> returned)
{
    return returned[DBEF::unpaid] && bill[DBEF::copy_of] == returned[DBEF::number];
}

static bool renews(RecordView<DBEF::Stored> bill, RecordView<DBEF::Stored> returned)
{
    return !bill[DBEF::unpaid] && replaces(bill, returned);
}

// The one for which this one was written, maybe after others that came back, too; else itself.
static const Filed<DBEF::Stored>& first_of(const Filed<DBEF::Stored>& bill, Bills bills)
{
    // The lower number is required so that the search ends, even if the links were to form a ring.
    // With 12 written for 9 and 9 for 5, it goes from 12 to 5. The answer refers into `bills` or
    // is the argument itself, so callers may compare addresses.
    const auto replaced = std::ranges::find_if(bills,
        [&](const auto& other) { return other[DBEF::number] < bill[DBEF::number] && replaces(bill, other); });
    return replaced == bills.end() ? bill : first_of(*replaced, bills);
}

bool is_renewal(RecordView<DBEF::Stored> bill, Bills bills)
{
    return std::ranges::any_of(bills, [&](const auto& other) { return renews(bill, other); });
}

// Who has typed a new bill, where he could have copied the one that came back, means the same: with it, all
// of them come to more than the item.
static void take_typed_for_copies(std::span<Filed<DBEF::Stored>> bills, ItemHead item)
{
    const auto left_of = [&](const auto& returned) {
        Dec left = returned[DBEF::unpaid] ? amount_of(returned, item) : Dec();
        for (const auto& bill : bills)
            left = left - (replaces(bill, returned) ? amount_of(bill, item) : Dec());
        return left;
    };
    // Begins below zero by the item's total; the loop adds each bill that is the first of its
    // chain. Above zero, it is what the bills ask for too much. With a total of 1000 and bills of
    // 400 (came back), 600 and 400 (typed last), it is 400.
    Dec beyond = -in_account_currency(item[DBPA::total]);
    std::map<std::int32_t, Filed<DBEF::Stored>*> by_number;
    for (auto& bill : bills) {
        beyond = beyond + (&first_of(bill, bills) == &bill ? amount_of(bill, item) : Dec());
        by_number[bill[DBEF::number]] = &bill;
    }
    // A replacement has a higher number than what it replaces, so the highest are tried first. In
    // the example the typed 400 fits into the excess and is linked to the returned 400; the excess
    // falls to 0, and the other bills stay as they are.
    for (auto& [number, bill] : std::views::reverse(by_number)) {
        const Dec amount = amount_of(*bill, item);
        if ((*bill)[DBEF::copy_of] != 0 || amount.compare(beyond) > 0)
            continue;
        const auto suits = [&](const auto& returned) {
            return std::pair(!returned[DBEF::paid], left_of(returned) == amount);
        };
        const Filed<DBEF::Stored>* meant = nullptr;
        for (const auto& returned : bills)
            if (returned[DBEF::number] < number && left_of(returned).sign() > 0
                && (!meant || suits(returned) > suits(*meant)))
                meant = &returned;
        if (meant) {
            bill->set(DBEF::copy_of, (*meant)[DBEF::number]);
            beyond = beyond - amount;
        }
    }
}

std::span<const Filed<DBEF::Stored>> PartyBills::of(ItemHead item)
{
    // The bills stay in by_item until another party is asked for. That clears the map, so a span
    // from an earlier call is good no longer than until then.
    if (const std::string owing = item[DBPA::party]; owing != party) {
        party = owing;
        by_item.clear();
        for (const auto& bill : scan(DBEF::by_party(party)))
            for (const auto& place : DBEF::document)
                if (const auto document = bill[place]; !document.blank(DBEF::Document::reference)) {
                    auto& own = by_item[database::item_reference(
                        document[DBEF::Document::date], document[DBEF::Document::reference])];
                    // A bill can name the same document in several places. These are read one
                    // after the other, so a look at the last bill kept is enough to hold it once.
                    if (own.empty() || own.back().id != bill.id)
                        own.push_back(bill);
                }
        for (auto& [reference, bills] : by_item)
            std::ranges::stable_sort(bills, {}, [](const auto& bill) { return bill[DBEF::due]; });
    }
    const auto own = by_item.find(item[DBPA::year] + item[DBPA::document]);
    if (own == by_item.end())
        return {};
    take_typed_for_copies(own->second, item);
    return own->second;
}

// Counted from 1; 0 where no instalment falls due on that day. Of two on one day the first is
// given.
static int number_in(std::span<const rules::Instalment> schedule, DayNumber due)
{
    const auto found = std::ranges::find(schedule, due, &rules::Instalment::due);
    return found == schedule.end() ? 0 : static_cast<int>(found - schedule.begin()) + 1;
}

// Copies were written in its place: each grants the customer its own part until then. The one for which money
// comes first stands last.
static std::vector<const Filed<DBEF::Stored>*> renewals_of(RecordView<DBEF::Stored> returned, Bills bills)
{
    std::vector<const Filed<DBEF::Stored>*> renewals;
    // Unmarked copies come before those marked as paid, each group from the latest day back.
    // returned_dues serves them in this order, so if less is owed than they ask, the last in this
    // list goes short.
    for (const bool is_paid : {false, true})
        for (const auto& bill : std::views::reverse(bills))
            if (renews(bill, returned) && bill[DBEF::paid] == is_paid)
                renewals.push_back(&bill);
    return renewals;
}

// A new bill may ask for several that came back: it is a copy of one, and `more` is what it has beyond that.
static void ask_for_others(std::vector<ItemDue>& dues, std::map<std::int32_t, Dec> more)
{
    // returned_dues filled the list from the last bill back, so the inner walk backwards begins
    // with the first bill. If a new bill has 100 beyond its own and two others are due with 60 and
    // 80, it takes 60 and then 40, and the second keeps 40. The sum of the dues stays the same.
    for (ItemDue& asking : dues)
        for (ItemDue& other : std::views::reverse(dues)) {
            if (asking.new_bill == 0 || other.new_bill != 0)
                continue;
            Dec& left = more[asking.new_bill];
            const Dec part = lesser(left, in_account_currency(other.still_due));
            left = left - part;
            asking.still_due = sum(asking.still_due, in_both(part));
            other.still_due = sum(other.still_due, in_both(-part));
        }
    std::erase_if(dues, [](const ItemDue& due) { return in_account_currency(due.still_due).sign() == 0; });
}

// What the customer still owes of them, and of the bank's costs: those are due with the first one, unless a
// copy asks for them, too.
static std::vector<ItemDue> returned_dues(ItemHead item, const ItemBills& owed,
    const ItemBills& without_renewals, Bills bills, std::span<const rules::Instalment> schedule)
{
    std::vector<ItemDue> dues;
    const auto add = [&](int number, const rules::Instalment& scheduled, const Dec& still_due,
                         std::int32_t new_bill = 0) {
        if (still_due.sign() != 0 || new_bill != 0)  // that may ask for others alone
            dues.push_back({{number, scheduled, in_both(still_due)}, new_bill == 0, {}, false, {}, new_bill});
    };
    std::map<std::int32_t, Dec> asked_again;  // of the first ones, by those that came back in their place
    const Filed<DBEF::Stored>* first = nullptr;
    const Dec balance = in_account_currency(item[DBPA::balance]);
    Dec costs = lesser(balance, without_renewals.costs_left());
    Dec left = balance - costs;
    std::map<std::int32_t, Dec> more;  // that new bills ask for
    for (const auto& bill : std::views::reverse(bills)) {
        if (!bill[DBEF::unpaid])
            continue;
        const auto& original = first_of(bill, bills);
        Dec& again = asked_again[original[DBEF::number]];
        // A chain of bills that came back asks for the same money, which must count once. If bill
        // 5 of 500 came back and so did its copy 9, and the walk meets 9 first, that one claims
        // all 500 and 0 remains for 5.
        const Dec own = not_negative(lesser(amount_of(bill, item), amount_of(original, item) - again));
        again = again + own;
        Dec still_due = lesser(left, lesser(own, without_renewals.left_of(bill[DBEF::number])));
        left = left - still_due;
        // Ends as the earliest bill in the list that still has something due, or as the last one
        // if none has. The costs fall due on its day.
        if (!first || still_due.sign() != 0)
            first = &bill;
        const int number = number_in(schedule, bill[DBEF::due]);
        // Counted apart from still_due, which payments may have lowered: if 200 of a returned 500
        // is paid, its copy of 500 still renews all 500, and the paid 200 doesn't pass for money
        // asked on behalf of other bills.
        Dec to_renew = amount_of(bill, item);
        for (const auto* renewal : renewals_of(bill, bills)) {
            const LireEuro amount = database::instalment_in_bill(*renewal, item);
            const Dec part = lesser(still_due, in_account_currency(amount));
            const Dec asked = owed.still_here((*renewal)[DBEF::number]).value_or(Dec());
            // What the copy asks beyond the returned amount goes to the costs first. With 500
            // returned, 20 of costs and a copy of 520, part is 500, of_costs 20 and the due 520,
            // and nothing is left in `more`.
            const Dec of_costs = lesser(costs, not_negative(asked - part));
            still_due = still_due - part;
            costs = costs - of_costs;
            add(number, {(*renewal)[DBEF::due], amount}, part + of_costs, (*renewal)[DBEF::number]);
            const Dec renewed = lesser(to_renew, in_account_currency(amount));
            to_renew = to_renew - renewed;
            more[(*renewal)[DBEF::number]] = not_negative(asked - renewed - of_costs);
        }
        add(number, {bill[DBEF::due], database::instalment_in_bill(bill, item)}, still_due);
    }
    // Has to run before the costs are added: they would stand there as a due without a new bill,
    // and a copy could take them.
    ask_for_others(dues, std::move(more));
    if (first)
        add(0, {(*first)[DBEF::due], {}}, costs);
    return dues;
}

namespace {

// In which they have left the item.
enum class Turn { returned, unbilled, collected, carried, paid, open };

struct Instalment {
    Turn turn;
    int number;
    rules::Instalment scheduled;
};

}

// Those that lie in the portfolio: money apart, the item owes all others. One that it owes makes a difference
// to what it owes for bills.
static std::set<std::int32_t> carried_bills(
    ItemBills::OpenItem item, Bills bills, std::span<const rules::Instalment> schedule)
{
    std::erase_if(item.rows,
        [](const auto& row) { return row[DBRP::lowers] && row[DBRP::bill] == 0 && !carries_bills(row); });
    preset_instalments(item.head, schedule);
    const auto owed_for = [&](Bills some) {
        return ItemBills(item, some, fixed_codes(), carries_bills).still_here().value_or(Dec());
    };
    // The debt with all bills is the measure. Each bill that hasn't come back is then left out
    // once and the debt worked out again, so five bills take up to six calculations.
    const Dec owed = owed_for(bills);
    std::set<std::int32_t> carried;
    for (const auto& bill : bills) {
        std::vector<Filed<DBEF::Stored>> others(bills.begin(), bills.end());
        std::erase_if(others, [&](const auto& other) { return other.id == bill.id; });
        if (!bill[DBEF::unpaid] && owed_for(others) == owed)
            carried.insert(bill[DBEF::number]);
    }
    return carried;
}

static Turn turn_of(RecordView<DBEF::Stored> bill, const std::set<std::int32_t>& carried)
{
    if (bill[DBEF::unpaid])
        return Turn::returned;
    if (carried.contains(bill[DBEF::number]))
        return bill[DBEF::paid] ? Turn::collected : Turn::carried;
    return bill[DBEF::paid] ? Turn::paid : Turn::open;
}

// An instalment without a bill is paid before those with one, unless the bill of an earlier one has gone. One
// that is marked as paid has gone once its money is there.
static Turn turn_without_bill(
    DayNumber due, Bills bills, const std::set<std::int32_t>& carried, const ItemBills& owed)
{
    // Bills that came back or are open don't count. For an instalment of 31 March without a bill,
    // a carried bill of 28 February makes it open, and so settled last; if that February bill is
    // open itself, the instalment is unbilled and settled before it.
    const bool comes_later = std::ranges::any_of(bills, [&](const auto& bill) {
        const Turn turn = turn_of(bill, carried);
        return bill[DBEF::due] < due && turn != Turn::returned && turn != Turn::open
            && (turn != Turn::paid || owed.still_here(bill[DBEF::number]).value_or(Dec()).sign() == 0);
    });
    return comes_later ? Turn::open : Turn::unbilled;
}

static std::vector<Instalment> in_turn(std::span<const rules::Instalment> schedule, Bills bills,
    const std::set<std::int32_t>& carried, const ItemBills& owed)
{
    std::vector<Instalment> instalments;
    for (int number = 0; const rules::Instalment& scheduled : schedule) {
        const auto bill
            = std::ranges::find(bills, scheduled.due, [](const auto& one) { return one[DBEF::due]; });
        const Turn turn = bill == bills.end() ? turn_without_bill(scheduled.due, bills, carried, owed)
                                              : turn_of(*bill, carried);
        instalments.push_back({turn, ++number, scheduled});
    }
    // The order of the names in Turn is the order of settling, so moving one there changes which
    // dues stay open. Within a turn the instalments stay in the order of their days.
    std::ranges::stable_sort(instalments, {}, &Instalment::turn);
    return instalments;
}

// Where nobody has marked it, the bank's entry tells that one came back: of equal ones the last that was due
// by then, and rather one that isn't marked as paid.
static std::vector<Filed<DBEF::Stored>> with_entered_returns(
    ItemHead item, const ItemBills& owed, Bills bills)
{
    // Works on a copy and keeps its places: fill_inscadenza later carries the links back to its
    // own list by index, so nothing may be sorted or removed here.
    std::vector<Filed<DBEF::Stored>> known(bills.begin(), bills.end());
    for (auto& bill : std::views::reverse(known)) {
        const DayNumber day = owed.returned_unmarked_on(bill[DBEF::number]);
        if (day == 0 || bill[DBEF::unpaid])
            continue;
        bill.set(DBEF::unpaid);
        const auto turn = [](const auto& one) { return std::pair(!one[DBEF::paid], one[DBEF::due]); };
        for (auto& other : known)
            if (!other[DBEF::unpaid] && turn(other) > turn(bill) && other[DBEF::due] <= day
                && database::instalment_in_bill(other, item) == database::instalment_in_bill(bill, item)) {
                // The two exchange day and paid mark, not numbers. With equal unmarked bills for
                // the ends of January, February and March and a return entered on 5 March for the
                // first, that one takes February's day and the February bill gets January's; March
                // wasn't due yet. The old values are read out first because the next line
                // overwrites them.
                const auto [is_open, due] = turn(other);
                other.set(DBEF::due, bill[DBEF::due]).set(DBEF::paid, bill[DBEF::paid]);
                bill.set(DBEF::due, due).set(DBEF::paid, !is_open);
            }
    }
    return known;
}

static bool is_marked(Bills bills)
{
    return std::ranges::any_of(
        bills, [](const auto& bill) { return bill[DBEF::paid] || bill[DBEF::unpaid]; });
}

// Sums what has lowered the item from that day on, the day included; rows that carry bills are no
// money. For 500 due on 31 March, 300 on 2 April and 200 on 10 April are enough, while 300 on 30
// March wouldn't count.
static bool has_come_since(DayNumber due, const Dec& amount, const ItemBills::OpenItem& item)
{
    Dec money;
    for (const auto& row : item.rows) {
        const bool is_awaited = row[DBRP::entry] == 0 && row[DBRP::bill] > 0;
        if (row[DBRP::lowers] && !is_awaited && came_on(row) >= due && !carries_bills(row))
            money = money - database::raised_by_row(row);
    }
    return money.compare(amount) >= 0;
}

// Of those that are marked as paid.
static bool have_all_brought_their_money(Bills bills, const ItemBills::OpenItem& item)
{
    Dec paid;
    DayNumber first = 0;
    for (const auto& bill : std::views::reverse(bills))
        if (bill[DBEF::paid] && !bill[DBEF::unpaid]) {
            paid = paid + amount_of(bill, item.head);
            first = bill[DBEF::due];
        }
    return has_come_since(first, paid, item);
}

// Money that has come since is for the bill that is marked as paid, and not for those that came back: who may
// still owe them, or a part, is asked for it.
static void ask_for_returned(std::vector<ItemDue>& dues, ItemDue& paid, const ItemBills::OpenItem& whole,
    Bills bills, std::span<const rules::Instalment> schedule)
{
    if (!has_come_since(paid.scheduled.due, in_account_currency(paid.scheduled.amount), whole))
        return;
    // Until all marked bills have their money, a returned bill is asked for here if its amount
    // equals that of the paid one; afterwards the amounts may differ.
    const bool is_none_awaited = have_all_brought_their_money(bills, whole);
    for (const auto& bill : std::views::reverse(bills)) {
        const auto replaces_it = [&](const auto& other) { return replaces(other, bill); };
        const rules::Instalment own {bill[DBEF::due], database::instalment_in_bill(bill, whole.head)};
        const Dec left = in_account_currency(paid.still_due);
        if (left.sign() == 0 || !bill[DBEF::unpaid] || bill[DBEF::paid]
            || (!is_none_awaited && own.amount != paid.scheduled.amount)
            || std::ranges::any_of(bills, replaces_it))
            continue;
        auto due = std::ranges::find_if(dues, [&](const ItemDue& one) {
            return one.came_back && !one.is_charge() && one.scheduled.due == own.due;
        });
        // The insertion may move the elements of `dues`, so `paid` mustn't be one of them;
        // dues_by_bills passes one that it hasn't added yet.
        if (due == dues.end())
            due = dues.insert(due, {{number_in(schedule, own.due), own, {}}, true, {}});
        // At most what the returned bill asked for and doesn't show as due yet. If 500 is open on
        // the paid one, and 200 of a returned 500 is listed, 300 moves over and 200 stays. The sum
        // of both is unchanged.
        const LireEuro part
            = in_both(lesser(left, not_negative(in_account_currency(sum(own.amount, -due->still_due)))));
        due->still_due = sum(due->still_due, part);
        paid.still_due = sum(paid.still_due, -part);
    }
}

// A bill that is marked as paid brings what it asked for: less than its instalment, where a credit note paid
// the rest.
static Dec money_to_come(
    ItemHead item, const rules::Instalment& own, Bills bills, const ItemBills& owed, const Dec& of_all)
{
    Dec asked, awaited;
    for (const auto& bill : bills)
        if (bill[DBEF::due] == own.due) {
            asked = asked + amount_of(bill, item);
            awaited = awaited + owed.still_here(bill[DBEF::number]).value_or(Dec());
        }
    // For an instalment of 1000 with a bill of 800, all of it awaited, the answer is 800 even if
    // `of_all` is 1000. Bills that cover their instalment may draw on everything that is still
    // awaited.
    return asked.compare(in_account_currency(own.amount)) < 0 ? lesser(awaited, of_all) : of_all;
}

static std::vector<ItemDue> dues_by_bills(ItemHead item, const ItemBills::OpenItem& whole,
    const ItemBills& owed, const ItemBills& without_renewals, Bills bills)
{
    const auto schedule = schedule_of(item);
    // Falls by each part that is noted as awaited, so that the same money isn't expected for two
    // dues.
    Dec here = owed.still_here().value_or(Dec());
    const auto note_awaited = [&](ItemDue& due, const Dec& at_most) {
        const Dec awaited = lesser(not_negative(at_most), in_account_currency(due.still_due));
        here = here - awaited;
        due.awaited = in_both(awaited);
    };
    std::vector<ItemDue> dues = returned_dues(item, owed, without_renewals, bills, schedule);
    LireEuro rest = item[DBPA::balance];
    for (ItemDue& due : dues) {
        rest = sum(rest, -due.still_due);
        const auto asks_for_it
            = [&](const auto& bill) { return bill[DBEF::paid] && bill[DBEF::number] == due.new_bill; };
        if (std::ranges::any_of(bills, asks_for_it))
            note_awaited(due, owed.still_here(due.new_bill).value_or(Dec()));
    }
    std::vector<Filed<DBEF::Stored>> first(bills.begin(), bills.end());
    // A copy has its due already, from returned_dues. Left in here, it could be matched with an
    // instalment by its day and count a second time.
    std::erase_if(first, [&](const auto& bill) { return is_renewal(bill, bills); });
    const auto instalments = in_turn(schedule, first, carried_bills(whole, first, schedule), owed);
    std::vector<rules::Instalment> scheduled;
    std::ranges::transform(instalments, std::back_inserter(scheduled), &Instalment::scheduled);
    for (const auto& unpaid : rules::unpaid_instalments(scheduled, item[DBPA::total], rest)) {
        // unpaid.number is a place in the list as sorted by turn, not by day. If that list holds
        // the instalments 2, 1, 3, its 1 means instalment 2, and the true number comes from there.
        const auto& [turn, number, own] = instalments[static_cast<std::size_t>(unpaid.number - 1)];
        ItemDue due {{number, own, unpaid.still_due}, turn == Turn::returned, {}};
        if (turn == Turn::paid) {
            // Comes before note_awaited, which limits the awaited part by still_due: that has to
            // be lowered first. It may end at zero, and the due is then dropped.
            ask_for_returned(dues, due, whole, bills, schedule);
            note_awaited(due, money_to_come(item, own, first, owed, here));
        }
        if (in_account_currency(due.still_due).sign() != 0)
            dues.push_back(due);
    }
    std::ranges::stable_sort(dues, {}, [](const ItemDue& due) { return due.scheduled.due; });
    return dues;
}

// It falls due with them, and its customer is asked for all that he owes beside that.
static std::vector<ItemDue> set_off_in(Bills bills, ItemHead note, LireEuro& left)
{
    std::vector<ItemDue> dues;
    for (const auto& bill : bills) {
        const LireEuro own = database::instalment_in_bill(bill, note);
        const Dec open = in_account_currency(left);
        if (bill[DBEF::paid] || bill[DBEF::unpaid] || in_account_currency(own).sign() >= 0
            || open.sign() == 0)
            continue;
        // Both amounts are below zero, so the greater one is nearer to it: -300 in the bill
        // against -200 left gives -200, and -100 gives -100 with -100 left for the next bill. The
        // caller spreads what remains in `left`.
        const LireEuro part = in_account_currency(own).compare(open) > 0 ? own : left;
        const int number = static_cast<int>(dues.size()) + 1;
        dues.push_back({{number, {bill[DBEF::due], part}, part}, false, {}, true});
        left = sum(left, -part);
    }
    return dues;
}

// Takes the rows off that have come since, and what they have marked off the bills.
static void go_back_to(DayNumber day, ItemBills::OpenItem& item, std::span<Filed<DBEF::Stored>> bills)
{
    // Rows of the day itself stay. The marks are cleared while the row is still at hand: one that
    // lowers the item clears the paid mark of its bill, another one the mark for coming back.
    std::erase_if(item.rows, [&](const auto& row) {
        if (row[DBRP::date] <= day)
            return false;
        for (auto& bill : bills)
            if (database::is_of_bill(row, bill[DBEF::number]))
                bill.set(row[DBRP::lowers] ? DBEF::paid : DBEF::unpaid, false);
        return true;
    });
}

std::vector<ItemDue> fill_inscadenza(ItemHead item, PartyBills& bills_of_party, DayNumber until)
{
    const int balance = in_account_currency(item[DBPA::balance]).sign();
    if (balance == 0)
        return {};
    const Bills stored = bills_of_party.of(item);
    // Bills are looked into for an item that still owes something. If its card can't be read, no
    // error is passed on: the balance is spread by days, as without bills.
    if (ItemBills::OpenItem whole;
        balance > 0 && !stored.empty() && read_card(item[DBPA::number], whole).ok()) {
        // Marks are changed and renewals erased below, which mustn't reach the list that
        // PartyBills keeps for later calls.
        std::vector<Filed<DBEF::Stored>> bills(stored.begin(), stored.end());
        if (until != 0)
            go_back_to(until, whole, bills);
        const ItemBills owed(whole, bills, fixed_codes(), carries_bills);
        if (auto known = with_entered_returns(item, owed, bills); is_marked(known)) {
            take_typed_for_copies(known, item);
            for (std::size_t n = 0; n < bills.size(); ++n)
                bills[n].set(DBEF::copy_of, known[n][DBEF::copy_of]);
            // What came back is owed whole: the new bills only grant it a later day.
            if (std::erase_if(bills, [&](const auto& bill) { return is_renewal(bill, known); }) == 0)
                return dues_by_bills(item, whole, owed, owed, known);
            // `owed` includes the copies and tells what they ask; this one tells what is left of
            // the bills that came back, as if no copy had been written. Without renewals one
            // object serves for both.
            const ItemBills without_renewals(whole, bills, fixed_codes(), carries_bills);
            return dues_by_bills(item, whole, owed, without_renewals, known);
        }
    }
    LireEuro left = item[DBPA::balance];
    std::vector<ItemDue> dues;
    if (balance < 0)
        dues = set_off_in(stored, item, left);
    for (const auto& unpaid : rules::unpaid_instalments(schedule_of(item), item[DBPA::total], left))
        dues.push_back({unpaid});
    return dues;
}

std::vector<ItemDue> dues_to_party(ItemHead item, PartyBills& bills)
{
    std::vector<ItemDue> dues = fill_inscadenza(item, bills);
    const Withheld withheld = dues.empty() ? Withheld() : withheld_from_item(item);
    const Dec invoiced = in_account_currency(item[DBPA::total]);
    const Dec own_withheld = invoiced.sign() < 0 ? withheld.left : withheld.by_invoice;  // of a credit note
    // Without a withheld amount the dues keep what the bills told. A total of zero leaves here
    // too, as the shares below are measured against it.
    if (own_withheld.sign() == 0 || invoiced.sign() == 0)
        return dues;
    Dec left = invoiced - own_withheld;
    const LireEuro total = in_both(left);
    std::vector<rules::Instalment> schedule = schedule_of(item);
    // Each instalment gives up its share, and the last one takes the remainder, so that rounding
    // can't move the sum away from the total. With 1000 in 600 and 400 and 200 withheld, the first
    // becomes 600 - 120 = 480 and the last 800 - 480 = 320.
    for (rules::Instalment& instalment : schedule) {
        const Dec whole = in_account_currency(instalment.amount);
        const Dec own
            = &instalment == &schedule.back() ? left : whole - rules::share(own_withheld, whole, invoiced);
        instalment.amount = in_both(own);
        left = left - own;
    }
    const Dec balance = in_account_currency(item[DBPA::balance]);
    // The list is made anew from the lowered schedule and balance, so came_back, awaited and
    // new_bill keep their defaults in this answer.
    dues.clear();
    for (const auto& unpaid :
        rules::unpaid_instalments(schedule, total, in_both(balance - still_withheld(item, withheld))))
        dues.push_back({unpaid});
    return dues;
}

}
