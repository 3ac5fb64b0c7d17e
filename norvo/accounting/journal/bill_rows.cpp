// Money of bills, and bills that come back, under the customer's name: a bank tells them by their whole
// amount. Of a bill for several invoices each gets a row with its open item, and so they do of bills that the
// bank pays together from the portfolio.
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/bills_at_bank.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/journal/general_rows.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/session/company_records.h"
#include "records/DBBZ.h"
#include "records/DBEF.h"
#include "records/DBRP.h"
#include "rules/bounds.h"
#include "rules/money.h"

#include <array>
#include <limits>
#include <map>
#include <ranges>
#include <set>
#include <utility>

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;
using rules::Dec;
using BillView = RecordView<DBEF::Stored>;

namespace {

struct SharedRow {  // by the program: it has its part, and nothing more is told by its amount
    bool is_shared = false;
};

}

static bool has_one_amount(const Row& row)
{
    return row.blank(debit) || row.blank(credit) || row[debit] == row[credit];
}

static bool asks_for_several(const auto& parts)
{
    return std::ranges::count_if(parts, [](const auto& part) { return part.amount.sign() > 0; }) > 1;
}

// The bank's costs come with the largest. What it has kept comes off its own side alone.
void JournalCard::share_bill(Row& first, std::vector<PartOfBill> parts, const Dec& costs)
{
    auto largest = std::ranges::max_element(
        parts, [](const Dec& one, const Dec& other) { return one.compare(other) < 0; }, &PartOfBill::amount);
    largest->amount = largest->amount + costs;
    const auto whole = Record<DBRN::Stored>(first.record<DBRN::Stored>());
    Dec kept = has_one_amount(first) ? Dec() : whole[credit] - whole[debit];
    for (int number = first.number(); const PartOfBill& part : parts) {
        Row& row = number == first.number() ? first : rows().insert(number);
        ++number;
        row.assign(whole.bytes());
        row.set(open_item, part.reference);
        for (const auto& side : {debit, credit})
            if (!whole.blank(side))
                row.set(side, part.amount);
        if (kept.sign() != 0 && part.amount.sign() > 0) {
            const Dec taken = lesser(kept, part.amount);
            row.set(debit, part.amount - taken);
            kept = kept - taken;
        }
        row.extra<DebitBefore>().amount = row[debit];
        row.extra<SharedRow>().is_shared = true;
        update_desc_saldo_pn(row);
    }
}

// Its mark as unpaid has moved this item, and no entry has told of that yet.
static bool waits_for_return(BillView bill, RecordView<DBPA::Stored> item)
{
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::entry] == 0 && database::raised_by_row(row).sign() > 0
            && database::marked_bill(row, item, fixed_codes()) == bill[DBEF::number])
            return true;
    return false;
}

// The bill of this very amount, or else one that leaves some for the bank's costs, which are less than a
// tenth: first one whose mark waits for this entry, and last one that has come back before.
void JournalCard::share_returned_bill(Row& row, const std::string& party, const Dec& charged)
{
    enum Turn { marked, unmarked, told };
    struct Returned {
        std::int32_t bill;
        Dec costs;
        Turn turn;
        DayNumber due;
        std::vector<PartOfBill> parts;
    };
    std::vector<Returned> returned;
    for (const auto& bill : scan(DBEF::by_party(party))) {
        const Dec costs = charged - in_account_currency(bill[DBEF::amount]);
        if (costs.sign() < 0 || costs.compare(charged.over(10, 2)) > 0
            || bill[DBEF::due] > (*this)[DBPN::date])
            continue;
        const auto parts = parts_of(bill);
        const bool waits = std::ranges::any_of(parts, [&](const PartOfBill& part) {
            return waits_for_return(bill, find_record(database::item_key(party, part.reference)));
        });
        const Turn turn = !bill[DBEF::unpaid] ? unmarked : waits ? marked : told;
        if (!row.was_typed(open_item.id)
            || std::ranges::count(parts, row[open_item], &PartOfBill::reference) > 0)
            returned.push_back({bill[DBEF::number], costs, turn, bill[DBEF::due], parts});
    }
    const auto is_before = [](const Returned& one, const Returned& other) {
        const auto likely = [](const Returned& bill) { return std::pair(bill.costs.sign(), bill.turn); };
        const int order = one.costs.compare(other.costs);
        return likely(one) != likely(other) ? likely(one) < likely(other)
            : order != 0                    ? order < 0
                                            : one.due > other.due;
    };
    const auto meant = std::ranges::min_element(returned, is_before);
    if (meant == returned.end() || !asks_for_several(meant->parts))
        return;
    const int first = row.number();
    share_bill(row, meant->parts, meant->costs);
    if (meant->turn == marked)  // which has moved the items already
        for (std::size_t part = 0; part < meant->parts.size(); ++part)
            rows()[first + static_cast<int>(part)].extra<MoneyOfBill>().bill = meant->bill;
}

// Where these bills still wait for their money; empty if they were never carried there, or if money that
// names no invoice may have paid them.
std::string JournalCard::account_with(const std::string& party, const std::vector<PartOfBill>& parts) const
{
    std::set<std::string> references;
    for (const PartOfBill& part : parts)
        references.insert(part.reference);
    for (const std::string& account : database::accounts_of_bills(fixed_codes())) {
        auto left = bills_left_on(account, references, stored_number());
        if (std::ranges::all_of(parts, [&](const PartOfBill& part) {
                if (part.amount.compare(left[part.reference]) > 0)
                    return false;
                const auto unnamed = unnamed_money_on(account, party, part.reference);
                return unnamed.rows.empty() && !unnamed.is_doubtful;
            }))
            return account;
    }
    return {};
}

// He owes this part of its bill again, and no money has come for that since.
bool JournalCard::is_still_back(BillView bill, const PartOfBill& part)
{
    database::ItemBills::OpenItem item;
    const auto head = find_record(database::item_key(bill[DBEF::party], part.reference));
    if (!head || !read_card(head[DBPA::number], item).ok())
        return false;
    const auto bills = bills_of(item);
    const std::int32_t number = bill[DBEF::number];
    return (bill[DBEF::unpaid] || bills.returned_unmarked_on(number) != 0)
        && part.amount.compare(bills.left_of(number)) <= 0;
}

// Of what he owes himself and could pay with the money: the row's item, or any where it names none.
DayNumber JournalCard::first_due(const Row& row, const std::string& party, const Dec& money) const
{
    DayNumber first = std::numeric_limits<DayNumber>::max();
    PartyBills bills;
    for (const auto& item : scan(DBPA::by_document(party)))
        if ((row.blank(open_item) || reference_of(item) == row[open_item])
            && money.compare(left_of_item(row, item)) <= 0)
            for (const ItemDue& due : fill_inscadenza(item, bills))
                first = std::min(first, due.scheduled.due);
    return first;
}

// No bank pays so.
static bool takes_cash(const Rows& rows)
{
    const std::string cash_box = fixed_codes()[TBXF::FXVC];
    for (const Row& row : rows)
        if (!cash_box.empty() && row[debit_account] == cash_box)
            return true;
    return false;
}

// Of the first bill that came back by then, with its costs.
static Dec money_returned(std::span<const ItemDue> dues, DayNumber day)
{
    const auto first = std::ranges::find_if(
        dues, [&](const ItemDue& due) { return due.came_back && due.scheduled.due <= day; });
    Dec returned;
    for (auto due = first; due != dues.end(); ++due)
        if (due->came_back && due->scheduled.due == first->scheduled.due)
            returned = returned + in_account_currency(due->still_due);
    return returned;
}

// What is to be entered next of the item's bills: one that is marked as paid, or else the first to fall due
// of those that the bank has. It may ask for less than the invoice's instalment, with a credit note. Money
// that comes before the bill's day is the customer's own transfer, for one that came back. 0: none.
Dec JournalCard::money_of_next_bill(const Row& row, RecordView<DBPA::Stored> item) const
{
    if (takes_cash(rows()))
        return {};
    auto left = Record<DBPA::Stored>(item);
    left.set(DBPA::balance, rules::in_both(left_of_item(row, item)));
    PartyBills bills;
    const std::vector<ItemDue> dues = fill_inscadenza(left, bills);
    for (const ItemDue& due : dues)
        if (const Dec awaited = in_account_currency(due.awaited); awaited.sign() > 0)
            return awaited;
    const DayNumber day = (*this)[DBPN::date];
    const Dec returned = money_returned(dues, day);
    for (const ItemDue& due : dues)
        for (const auto& bill : bills.of(item))
            if (bill[DBEF::due] == due.scheduled.due && was_sent(bill) && still_asks(bill)) {
                const bool is_back = due.came_back && !due.is_charge();  // though nobody has marked it
                if ((is_back || bill[DBEF::due] > day) && returned.sign() > 0)
                    return returned;
                return lesser(in_account_currency(database::instalment_in_bill(bill, item)),
                    in_account_currency(bill[DBEF::amount]));
            }
    return {};
}

// One amount for each bill, in the order in which they fall due; none that another row tells.
std::vector<Dec> JournalCard::marks_to_enter(const Row& row, RecordView<DBPA::Stored> item, bool raises) const
{
    std::map<std::pair<DayNumber, std::int32_t>, Dec> marks;
    for (const auto& [bill, raised] : marks_of_bills(item, raises))
        if (raised.sign() != 0)
            marks[{find_record(DBEF::by_number(bill))[DBEF::due], bill}] = raised;
    if (!marks.empty())
        for (const ItemPayment& payment : item_payments())
            if (payment.row != row.number() && rows()[payment.row][open_item] == reference_of(item))
                std::erase_if(marks, [&](const auto& mark) {
                    return std::ranges::count(payment.bills, mark.first.second) > 0;
                });
    std::vector<Dec> amounts;
    std::ranges::copy(marks | std::views::values, std::back_inserter(amounts));
    return amounts;
}

// On the customer's account the money of a bill that was carried to the portfolio would pay his next one.
// Nobody is asked. It is for what falls due first, and rather for a bill that is due than for a part of an
// invoice; of equal bills for the one that came back.
void JournalCard::share_collected_bill(Row& row, const std::string& party, const Dec& money)
{
    const auto left_of = [&](const std::string& reference) {
        const auto item = find_record(database::item_key(party, reference));
        return item ? left_of_item(row, item) : Dec();
    };
    const bool is_typed = row.was_typed(open_item.id);
    const Dec left = left_of(row[open_item]);
    if (is_typed && (row.blank(open_item) || left.compare(money) >= 0))
        return;
    struct Collected {
        Filed<DBEF::Stored> bill;
        std::vector<PartOfBill> parts;
    };
    std::vector<Collected> bills;
    for (const auto& bill : scan(DBEF::by_party(party)))
        if (in_account_currency(bill[DBEF::amount]) == money)
            if (const auto parts = parts_of(bill); !parts.empty()
                && (!is_typed || std::ranges::count(parts, row[open_item], &PartOfBill::reference) > 0))
                bills.push_back({bill, parts});
    if (bills.empty())
        return;
    std::ranges::stable_sort(bills, {}, [](const Collected& one) { return int(one.bill[DBEF::due]); });
    const DayNumber own_due = first_due(row, party, money);
    const auto comes_first = [&](BillView bill) {
        return is_typed || bill[DBEF::due] < own_due
            || (left != money && bill[DBEF::due] <= (*this)[DBPN::date]);
    };
    const bool is_cash = takes_cash(rows());
    const auto is_owed
        = [&](const PartOfBill& part) { return part.amount.compare(left_of(part.reference)) <= 0; };
    for (const auto& [bill, parts] : bills)
        if (comes_first(bill) && std::ranges::all_of(parts, [&](const PartOfBill& part) {
                return is_owed(part) && is_still_back(bill, part);
            }))
            return share_bill(row, parts, {});
    for (const auto& [bill, parts] : bills) {
        const bool is_at_bank = !is_cash && !bill[DBEF::unpaid] && was_sent(bill);
        const std::string account = is_at_bank && comes_first(bill) ? account_with(party, parts) : "";
        if (!account.empty()) {
            row.set(credit_account, account);
            return share_bill(row, parts, {});
        }
        if (row.blank(open_item) && !bill[DBEF::unpaid] && asks_for_several(parts)
            && std::ranges::all_of(parts, is_owed))
            return share_bill(row, parts, {});
    }
}

// From the account to which they were carried, while the VAT of some of their invoices waits for it.
bool JournalCard::takes_money_of_bills(const Row& row) const
{
    const std::string account = row[credit_account];
    return !row.blank(debit_account) && database::is_account_of_bills(account, fixed_codes())
        && collects_bills(row[debit_account], account) && moves_open_items(reason()) && !names_own_document()
        && !invoices_awaiting_money_on(account, stored_number(), {}, 1).empty();
}

static bool pays_with(const std::string& bank, const Row& row)
{
    const auto own = find_record(DBBZ::by_code(bank));
    const std::string account = row[debit_account];
    return is_of_other_rows(row, debit_account) || own.blank(DBBZ::BZs1)
        || std::ranges::any_of(std::array {DBBZ::BZs1, DBBZ::BZs2, DBBZ::BZs3},
            [&](const auto& of_bank) { return own[of_bank] == account; });
}

// The next instalment of the invoice that the row names, or else all bills of the last day.
void JournalCard::propose_money_of_bills(Row& row)
{
    if (!row.blank(debit) || !row.blank(credit) || !takes_money_of_bills(row))
        return;
    const std::string account = row[credit_account], reference = row[open_item];
    for (const Row& other : rows())
        if (other.number() != row.number() && other[credit_account] == account
            && other[open_item] == reference)
            return;
    const DayNumber day = (*this)[DBPN::date];
    DayNumber due = 0;
    Dec money;
    for (const BillsTogether& bills : bills_awaited_on(account, day, stored_number())) {
        const auto part = std::ranges::find(bills.parts, reference, &PartOfBill::reference);
        const bool is_next = reference.empty() ? bills.due <= day && bills.due > due
                                               : part != bills.parts.end() && (due == 0 || bills.due < due);
        if (bills.due == 0 || bills.has_unpaid || !is_next || !pays_with(bills.bank, row))
            continue;
        due = bills.due;
        money = reference.empty() ? bills.amount : lesser(part->amount, bills.amount);  // less a credit note
    }
    if (due == 0 && !reference.empty())  // none of its bills was sent
        money = bills_left_on(account, {reference}, stored_number())[reference];
    if (money.sign() <= 0)
        return;
    row.set(credit, money);
    if (!is_of_other_rows(row, debit_account))
        row.set(debit, money);
    row.extra<DebitBefore>().amount = row[debit];
    row.extra<ProposedAmounts>() = {.party = account, .own = money, .other = row[debit]};
}

// Not where somebody has typed what the bank has paid of it.
void JournalCard::withdraw_money_of_bills()
{
    for (Row& row : rows())
        if (collects_bills(row[debit_account], row[credit_account]) && !row.was_typed(debit.id)
            && !row.was_typed(credit.id))
            withdraw_proposed_amounts(row);
}

void JournalCard::propose_money_of_bills()
{
    withdraw_money_of_bills();
    for (Row& row : rows())
        propose_money_of_bills(row);
}

// The bank pays all of a list, or of a day, in one amount: each of their invoices gets a row. Of equal
// amounts the one is meant that fell due last; none comes before others that fall due earlier.
void JournalCard::share_money_of_bank(Row& row)
{
    const DayNumber day = (*this)[DBPN::date];
    std::vector<BillsTogether> meant = bills_awaited_on(row[credit_account], day, stored_number());
    const auto is_at_another = [&](const BillsTogether& bills) { return !pays_with(bills.bank, row); };
    if (!std::ranges::all_of(meant, is_at_another))
        std::erase_if(meant, is_at_another);
    DayNumber last = 0;
    DayNumber next = std::numeric_limits<DayNumber>::max();
    for (const BillsTogether& bills : meant)
        if (bills.due > day)
            next = std::min(next, bills.due);
        else if (bills.amount == row[credit])
            last = std::max(last, bills.due);
    std::erase_if(meant, [&](const BillsTogether& bills) {
        return bills.amount != row[credit] || (last != 0 ? bills.due != last : bills.due > next);
    });
    const auto is_first = [&](const BillsTogether& bills) { return bills.parts == meant.front().parts; };
    if (!meant.empty() && std::ranges::all_of(meant, is_first))  // else nobody knows which of them
        share_bill(row, meant.front().parts, {});
}

void JournalCard::share_bills()
{
    const std::string code = text(DBPN::reason);
    if (!moves_open_items(reason()) || database::is_transfer_of_bills(code, fixed_codes()))
        return;
    const bool returns_bills = database::is_return_of_bills(code, fixed_codes());
    for (Row& row : rows()) {
        const std::string party = party_of(row);
        if (row.stored_number() != 0 || row.extra<SharedRow>().is_shared)
            continue;
        if (row.blank(open_item) && takes_money_of_bills(row))
            share_money_of_bank(row);
        if (rules::account_kind(party) != rules::AccountKind::customer || has_two_parties(row)
            || !has_one_amount(row))
            continue;
        const Dec raised = raised_by(general_row_of(row), party);
        if (returns_bills && raised.sign() > 0)
            share_returned_bill(row, party, raised);
        else if (!returns_bills && raised.sign() < 0)
            share_collected_bill(row, party, -raised);
    }
}

}
