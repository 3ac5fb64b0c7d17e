// Open items: an invoice opens one, later entries add their rows to it, and its party's exposure follows its
// balance.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/client.h"
#include "database/item_rows.h"
#include "records/DBEF.h"
#include "records/SYST.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "records/TBXF.h"
#include "rules/money.h"

#include <set>

namespace database {

using rules::Dec;
using rules::in_account_currency;
using rules::LireEuro;

// ---- The item's own card

static void expose(Books& books, const OpenItem& item, const LireEuro& more)
{
    if (auto party = books.find(DBCF::by_code(item.head[DBPA::party]))) {
        party->add(DBCF::open_items, more);
        books.write(*party);
    }
}

// An entry's rows follow it alone, but the mark of a bill that came back may say whose they were.
static void keep_entries_rows(const OpenItem& before, OpenItem& after)
{
    std::vector<Record<DBRP::Stored>> marked;
    std::ranges::copy_if(after.rows, std::back_inserter(marked),
        [](const auto& row) { return row[DBRP::entry] != 0 && row[DBRP::bill] != 0; });
    keep_posted_rows(before, after, DBRP::entry, DBRP::date);
    for (const auto& mark : marked) {
        const auto is_same = [&](const auto& row) {
            return row[DBRP::entry] == mark[DBRP::entry] && row[DBRP::lowers] == mark[DBRP::lowers]
                && row[DBRP::amount] == mark[DBRP::amount];
        };
        const auto is_told
            = [&](const auto& row) { return is_same(row) && row[DBRP::bill] == mark[DBRP::bill]; };
        if (std::ranges::any_of(after.rows, is_told))
            continue;
        const auto own = std::ranges::find_if(
            after.rows, [&](const auto& row) { return is_same(row) && row[DBRP::bill] == 0; });
        if (own != after.rows.end())
            own->set(DBRP::bill, mark[DBRP::bill]).set(DBRP::marked_on, mark[DBRP::marked_on]);
    }
}

void post_open_item(Books& books, const OpenItem* before, OpenItem* after)
{
    if (before)
        expose(books, *before, -before->head[DBPA::balance]);
    if (!after)
        return;
    if (before && !books.posts_for_another_card())
        keep_entries_rows(*before, *after);
    auto& head = after->head;
    for (const auto& other :
        books.all(DBPA::by_document(head[DBPA::party], head[DBPA::year], head[DBPA::document])))
        if (other.id != after->number())
            books.refuse(refusal::document_registered);
    head.set(DBPA::total, head[DBPA::taxable]).add(DBPA::total, head[DBPA::vat]);
    head.set(DBPA::balance, head[DBPA::total]);
    for (const auto& row : after->rows)
        head.add(DBPA::balance, row[DBRP::lowers] ? -row[DBRP::amount] : row[DBRP::amount]);
    expose(books, *after, head[DBPA::balance]);
}

// ---- What an entry does to them

static std::vector<Debt> debts_in_rows(Books& books, const StoredEntry& entry)
{
    std::vector<Debt> debts;
    for (const auto& row : entry.rows) {
        const std::string debited = row[DBRN::debit_account];
        const std::string credited = row[DBRN::credit_account];
        const std::string reference = row[DBRN::open_item];
        if (is_party(debited) && is_party(credited) && !reference.empty())
            books.refuse(refusal::row_without_party);
        if (is_party(debited))
            debts.push_back({debited, reference, raised_by(debited, row[DBRN::debit], {}),
                row[DBRN::description], row[DBRN::bill]});
        if (is_party(credited))
            debts.push_back({credited, reference, raised_by(credited, {}, row[DBRN::credit]),
                row[DBRN::description], row[DBRN::bill]});
    }
    return debts;
}

std::vector<Debt> debts_of(Books& books, const StoredEntry& entry)
{
    std::vector<Debt> debts;
    if (entry.head[DBPN::type] == DBPN::general)
        debts = debts_in_rows(books, entry);
    else if (const std::string party = party_of(entry); is_party(party))
        debts = {{party, entry.rows[0][DBRN::open_item], owed_by(entry), entry.rows[0][DBRN::description]}};
    const auto fixed = books.fixed_codes();
    std::erase_if(debts, [&](const Debt& debt) { return mirrors_purchase(entry.head, debt.party, fixed); });
    return debts;
}

static void take_instalments(Books& books, OpenItem& item, EntryHead head)
{
    const auto terms = books.find(TBPG::by_code(head[DBPN::terms]));
    const bool preset = terms && (*terms)[TBPG::CPTI] == lcpt::one_by_one;
    item.head.set(DBPA::type, preset ? DBPA::preset : DBPA::by_terms);
    for (const auto& place : DBPA::instalments)
        item.head[place].clear();
    auto next = DBPA::instalments.begin();
    for (const auto& place : DBPN::instalments) {
        const LireEuro amount = head[place][DBPN::Instalment::amount];
        if (const DayNumber due = head[place][DBPN::Instalment::due])
            item.head[*next++]
                .set(DBPA::Instalment::due, due)
                .set(DBPA::Instalment::amount, head[DBPN::credit_note] ? -amount : amount);
    }
}

static void describe(Books& books, OpenItem& item, EntryHead head, const std::string& party, const Dec& owed)
{
    const Dec taxable = head[DBPN::type] == DBPN::general ? owed : head[DBPN::taxable];
    const LireEuro total = rules::in_both(owed);
    item.head.set(DBPA::party, party)
        .set(DBPA::year, item_reference(document_date_of(head), {}))
        .set(DBPA::document, head[DBPN::document])
        .set(DBPA::document_date, document_date_of(head))
        .set(DBPA::reason, head[DBPN::reason])
        .set(DBPA::terms, head[DBPN::terms])
        .set(DBPA::taxable, rules::in_both(taxable))
        .set(DBPA::vat, total)  // so that both halves add up to what a payment in full has
        .add(DBPA::vat, -rules::in_both(taxable))
        .set(DBPA::entry, head[DBPN::number])
        .set(DBPA::protocol, head[DBPN::protocol])
        .set(DBPA::agent, head[DBPN::agent])
        .set(DBPA::paid, head[DBPN::paid])
        .set(DBPA::traceability, head[DBPN::traceability]);
    take_instalments(books, item, head);
}

static std::vector<OpenItem> items_opened_by(Books& books, std::int32_t entry)
{
    std::vector<OpenItem> items;
    for (const auto& head : books.all(DBPA::by_entry(entry)))
        items.push_back(*books.read_card<OpenItem>(head.id));
    return items;
}

static bool moves_nothing(const Record<DBRP::Stored>& row)
{
    return in_account_currency(row[DBRP::amount]).sign() == 0;
}

// An item keeps its number through every change. One that others have moved must keep its key too.
static void open_items(
    Books& books, EntryHead head, const std::vector<Debt>& debts, std::vector<OpenItem> opened)
{
    std::map<std::string, Dec> owed;
    for (const Debt& debt : debts)
        owed[debt.party] = owed[debt.party] + debt.amount;
    const std::string reference = item_reference(document_date_of(head), head[DBPN::document]);
    std::vector<OpenItem> spare;
    for (OpenItem& item : opened) {
        const auto same = owed.find(item.head[DBPA::party]);
        if (same != owed.end() && item.head[DBPA::year] + item.head[DBPA::document] == reference) {
            describe(books, item, head, same->first, same->second);
            books.write_card(item);
            owed.erase(same);
        } else if (std::ranges::all_of(item.rows, moves_nothing)) {
            item.rows.clear();
            spare.push_back(item);
        } else {
            books.refuse(refusal::already_paid);
        }
    }
    for (; spare.size() > owed.size(); spare.pop_back())
        books.delete_card(spare.back());
    spare.resize(owed.size());
    auto item = spare.begin();
    for (const auto& [party, amount] : owed) {
        describe(books, *item, head, party, amount);
        books.write_card(*item++);
    }
}

// ---- Bills that came back
//
// Each has opened again what had closed its instalment. Without that the item owes the instalment anyway:
// then the bill's row is left there without an amount, until bills are carried to the portfolio once more, or
// money that had come before the bill went back is typed again. One that was marked while its item was open
// has opened what is carried beyond the other bills: it may never have been at the bank.

namespace {

enum class ClosedBy { anything, money, transfers_of_bills };

class ReturnedBills {
public:
    ReturnedBills(Books& books, ClosedBy by, const StoredEntry* before, const StoredEntry* after)
        : books(books)
        , fixed(books.fixed_codes())
        , by(by)
        , before(before)
        , after(after)
    {
    }

    void remember(const OpenItem& item);  // as it is before the entry moves it
    void follow();                        // once it has
    // Of one that was marked once the entry, whose rows don't name it, had told of it.
    std::int32_t marked_since(const OpenItem& item) const;

private:
    using Row = Record<DBRP::Stored>;
    void follow_money(OpenItem& item, const OpenItem& was) const;
    std::int32_t returned(const Row& row, const OpenItem& item) const;
    Dec opened(const OpenItem& item) const;
    bool closes(const Row& row, const OpenItem& item) const;
    Dec closed(const OpenItem& item) const;
    Dec closed_by(DayNumber day, const OpenItem& item, const StoredEntry* entry) const;
    bool was_marked_while_open(const Row& row, const OpenItem& item) const;
    Dec in_other_bills(const OpenItem& item) const;
    Dec follow_transfers(OpenItem& item) const;
    void follow(OpenItem& item, const OpenItem& was);

    Books& books;
    const Filed<TBXF::Stored> fixed;
    const ClosedBy by;
    const StoredEntry* const before;
    const StoredEntry* const after;
    std::map<std::int32_t, OpenItem> items;
};

}

// The bill, unless an entry has its row by now.
std::int32_t ReturnedBills::returned(const Row& row, const OpenItem& item) const
{
    return row[DBRP::entry] != 0 || row[DBRP::lowers] ? 0 : marked_bill(row, item.head, fixed);
}

bool ReturnedBills::closes(const Row& row, const OpenItem& item) const
{
    return row[DBRP::lowers] && marked_bill(row, item.head, fixed) == 0
        && (by != ClosedBy::transfers_of_bills || is_transfer_of_bills(row[DBRP::reason], fixed));
}

Dec ReturnedBills::closed(const OpenItem& item) const
{
    Dec closed;
    for (const Row& row : item.rows)
        if (closes(row, item))
            closed = closed - raised_by_row(row);
    return closed;
}

// With the entry as it was, or is. A row may have the date of the invoice that it pays.
Dec ReturnedBills::closed_by(DayNumber day, const OpenItem& item, const StoredEntry* entry) const
{
    const auto came_on = [&](const Row& row) -> DayNumber {
        const std::int32_t number = row[DBRP::entry];
        if (entry && number == entry->number())
            return entry->head[DBPN::date];
        const auto other = number != 0 ? books.find(DBPN::by_number(number)) : std::nullopt;
        return other ? (*other)[DBPN::date] : row[DBRP::date];
    };
    Dec closed;
    for (const Row& row : item.rows)
        if (closes(row, item) && came_on(row) <= day)
            closed = closed - raised_by_row(row);
    return closed;
}

Dec ReturnedBills::opened(const OpenItem& item) const
{
    Dec opened;
    for (const Row& row : item.rows)
        if (returned(row, item) != 0)
            opened = opened + raised_by_row(row);
    return opened;
}

void ReturnedBills::remember(const OpenItem& item)
{
    items.try_emplace(item.number(), item);
}

std::int32_t ReturnedBills::marked_since(const OpenItem& item) const
{
    const auto was = items.find(item.number());
    if (before && was != items.end())
        for (const Row& row : was->second.rows)
            if (row[DBRP::entry] == before->number() && row[DBRP::bill] > 0)
                return row[DBRP::bill];
    return 0;
}

static LireEuro instalment(Books& books, std::int32_t number, const OpenItem& item)
{
    const auto bill = books.find(DBEF::by_number(number));
    return bill ? instalment_in_bill(*bill, item.head) : LireEuro();
}

bool ReturnedBills::was_marked_while_open(const Row& row, const OpenItem& item) const
{
    return returned(row, item) != 0 && !row.blank(DBRP::marked_on);
}

// Than those that were marked while the item was open.
Dec ReturnedBills::in_other_bills(const OpenItem& item) const
{
    Dec sum;
    for (const auto& bill : books.all(DBEF::by_party(item.head[DBPA::party])))
        if (std::ranges::none_of(item.rows, [&](const Row& row) {
                return was_marked_while_open(row, item) && is_of_bill(row, bill[DBEF::number]);
            }))
            sum = sum + in_account_currency(instalment_in_bill(bill, item.head));
    return sum;
}

// Answers what they have opened of it.
Dec ReturnedBills::follow_transfers(OpenItem& item) const
{
    Dec opened;
    if (std::ranges::none_of(item.rows, [&](const Row& row) { return was_marked_while_open(row, item); }))
        return opened;
    Dec left = closed(item) - in_other_bills(item);
    for (Row& row : item.rows)
        if (was_marked_while_open(row, item)) {
            const Dec whole = in_account_currency(instalment(books, row[DBRP::bill], item));
            const Dec part = left.sign() <= 0 ? Dec() : left.compare(whole) < 0 ? left : whole;
            row.set(DBRP::amount, rules::in_both(part));
            left = left - part;
            opened = opened + part;
        }
    return opened;
}

void ReturnedBills::follow(OpenItem& item, const OpenItem& was)
{
    // Bills may have opened what nothing seems to have closed.
    const Dec beyond = opened(was) - closed(was);
    Dec room = closed(item) + (beyond.sign() > 0 ? beyond : Dec());
    const bool follows_transfers = by == ClosedBy::transfers_of_bills;
    if (follows_transfers)
        room = room - follow_transfers(item);
    const auto takes = [&](const LireEuro& amount) {
        const Dec left = room - in_account_currency(amount);
        const bool fits = left.sign() >= 0;
        room = fits ? left : room;
        return fits;
    };
    std::vector<Row*> without_amount;
    for (Row& row : item.rows)
        if (const std::int32_t bill = returned(row, item);
            bill == 0 || (follows_transfers && was_marked_while_open(row, item)))
            continue;
        else if (moves_nothing(row))
            without_amount.push_back(&row);
        else if (!takes(row[DBRP::amount]))
            row.set(DBRP::bill, bill).set(DBRP::amount, LireEuro());
    // What came after the bill went back has paid it. What was there all the time has been counted.
    const auto closes_again = [&](const Row& row, const LireEuro& amount) {
        const Dec needed = opened(item) + in_account_currency(amount);
        return closed_by(row[DBRP::date], was, before).compare(needed) < 0
            && closed_by(row[DBRP::date], item, after).compare(needed) >= 0;
    };
    const auto is_closed_again = [&](const Row& row, const LireEuro& amount) {
        const bool was_open_then = !row.blank(DBRP::marked_on);  // no money had closed it before
        return follows_transfers || (by == ClosedBy::money && !was_open_then && closes_again(row, amount));
    };
    for (Row* row : without_amount)
        if (const LireEuro amount = instalment(books, (*row)[DBRP::bill], item);
            is_closed_again(*row, amount) && takes(amount))
            row->set(DBRP::amount, amount);
    if (by == ClosedBy::money && before)
        follow_money(item, was);
}

// The mark as paid of a bill that had come back has closed what its money had left open until then: all, once
// that money goes, and nothing when it was the whole after all.
void ReturnedBills::follow_money(OpenItem& item, const OpenItem& was) const
{
    const auto carries
        = [&](const auto& row) { return is_account_of_bills(row[DBRN::debit_account], fixed); };
    const auto money_in = [&](const OpenItem& of) {
        Dec money;
        for (const Row& row : of.rows)
            if (row[DBRP::entry] == before->number() && marked_bill(row, of.head, fixed) == 0)
                money = money - raised_by_row(row);
        return money;
    };
    const Dec came = money_in(was);
    const Dec comes = money_in(item);
    if (came == comes || came.sign() <= 0 || std::ranges::any_of(before->rows, carries))
        return;
    for (Row& mark : item.rows) {
        const std::int32_t bill = mark[DBRP::entry] == 0 && mark[DBRP::lowers] ? int(mark[DBRP::bill]) : 0;
        Dec opened;
        for (const Row& row : item.rows)
            if (bill > 0 && !row[DBRP::lowers] && is_of_bill(row, bill))
                opened = opened
                    + (was_marked_while_open(row, item) ? in_account_currency(instalment(books, bill, item))
                                                        : raised_by_row(row));
        if (opened.sign() == 0 || opened + raised_by_row(mark) != came)
            continue;
        const Dec left = opened - comes;
        mark.set(DBRP::amount, rules::in_both(left.sign() > 0 ? left : Dec()));
        return;
    }
}

void ReturnedBills::follow()
{
    for (const auto& [number, was] : items)
        if (const auto moved = books.read_card<OpenItem>(number)) {
            OpenItem item = *moved;
            follow(item, was);
            if (item.rows != moved->rows)
                books.write_card(item);
        }
}

static void take_rows_back(Books& books, std::int32_t entry, ReturnedBills& bills)
{
    std::set<std::int32_t> moved;
    for (const auto& row : books.all(DBRP::by_entry(entry)))
        moved.insert(row[DBRP::item]);
    for (const std::int32_t number : moved)
        if (auto item = books.read_card<OpenItem>(number)) {
            bills.remember(*item);
            std::erase_if(item->rows,
                [&](const auto& row) { return row[DBRP::entry] == entry && row[DBRP::bill] == 0; });
            for (auto& row : item->rows)
                if (row[DBRP::entry] == entry)
                    row.set(DBRP::entry, 0)
                        .set(DBRP::date, row[row.blank(DBRP::marked_on) ? DBRP::date : DBRP::marked_on])
                        .set(DBRP::marked_on, 0);
            books.write_card(*item);
        }
}

// A bill that came back, or was paid after all, has moved the item when it was marked so, or will once its
// transfer is there again. Those rows are this entry's from now on, and follow it. Answers what is left of
// its amount.
static Dec take_over_bills(Books& books, OpenItem& item, EntryHead head, const Debt& debt)
{
    Dec left = debt.amount;
    const auto fixed = books.fixed_codes();
    const auto take = [&](const auto& is_meant) {
        for (auto& row : item.rows) {
            const std::int32_t bill = marked_bill(row, item.head, fixed);
            if (row[DBRP::entry] != 0 || !is_meant(bill))
                continue;
            const bool awaits_transfer = moves_nothing(row) && !row[DBRP::lowers];
            const LireEuro amount = awaits_transfer ? instalment(books, bill, item) : row[DBRP::amount];
            const Dec moved = row[DBRP::lowers] ? -in_account_currency(amount) : in_account_currency(amount);
            if (moved.sign() != 0 && moved.sign() == left.sign()
                && moved.absolute().compare(left.absolute()) <= 0) {
                row.set(DBRP::entry, head[DBPN::number])
                    .set(DBRP::bill, bill)
                    .set(DBRP::amount, amount)
                    .set(DBRP::marked_on, row[DBRP::date])
                    .set(DBRP::date, document_date_of(head));
                left = left - moved;
            }
        }
    };
    if (debt.bill != 0) {
        take([&](std::int32_t bill) { return bill == debt.bill; });
        take([](std::int32_t bill) { return bill != 0; });
    }
    return left;
}

// The side of the account gives the sign, so that an item moves as its party's balance does: one entry can
// set a credit note against an invoice.
static void add_row(Books& books, EntryHead head, Debt debt, ReturnedBills& bills)
{
    const auto found = books.find(item_key(debt.party, debt.reference));
    if (!found)
        books.refuse(refusal::no_such_open_item);
    OpenItem item = *books.read_card<OpenItem>(found->id);
    bills.remember(item);
    if (debt.bill == 0)
        debt.bill = bills.marked_since(item);
    const Dec amount = take_over_bills(books, item, head, debt);
    const auto later = std::ranges::find_if(  // a corrected entry keeps its place
        item.rows, [&](const auto& row) { return row[DBRP::entry] > head[DBPN::number]; });
    if (amount.sign() != 0 || debt.bill == 0)
        item.rows.emplace(later)
            ->set(DBRP::entry, head[DBPN::number])
            .set(DBRP::date, document_date_of(head))
            .set(DBRP::document, head[DBPN::document])
            .set(DBRP::reason, head[DBPN::reason])
            .set(DBRP::amount, rules::in_both(amount.absolute()))
            .set(DBRP::description, debt.description)
            .set(DBRP::lowers, amount.sign() < 0);
    books.write_card(item);
}

void post_items_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    const bool counts = is_after_take_over(books, after);
    if ((!is_after_take_over(books, before) && !counts) || (before && before->head[DBPN::items_unlinked]))
        return;
    const StoredEntry& entry = after ? *after : *before;
    const auto reason = counts ? books.find(TBCC::by_code(entry.head[DBPN::reason])) : std::nullopt;
    const int handling = reason ? (*reason)[TBCC::open_items] : lcap::none;
    std::vector<OpenItem> opened;
    const bool carries_bills = is_transfer_of_bills(entry.head[DBPN::reason], books.fixed_codes());
    ReturnedBills bills(books,
        carries_bills                                 ? ClosedBy::transfers_of_bills
            : entry.head[DBPN::type] == DBPN::general ? ClosedBy::money
                                                      : ClosedBy::anything,
        before, after);
    if (before) {
        take_rows_back(books, entry.number(), bills);
        opened = items_opened_by(books, entry.number());
    }
    open_items(
        books, entry.head, handling == lcap::opens ? debts_of(books, entry) : std::vector<Debt>(), opened);
    if (handling == lcap::raises || handling == lcap::lowers)
        for (const Debt& debt : debts_of(books, entry))
            if (!debt.reference.empty())  // else it is on account
                add_row(books, entry.head, debt, bills);
    bills.follow();
}

}
