// Open items: an invoice opens one, later entries add their rows to it, and its party's exposure follows its
// balance.
#include "database/postings/ledger.h"

#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/client.h"
#include "database/item_bills.h"
#include "database/item_rows.h"
#include "records/DBEF.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "rules/money.h"

#include <optional>
#include <set>

namespace database {

using rules::Dec;
using rules::in_account_currency;
using rules::LireEuro;

// ---- The item's own card

static void expose(Books& books, const OpenItem& item, const LireEuro& more)
{
    // The amount is a difference and may be negative. A party without a card is passed over
    // without refusal.
    if (auto party = books.find(DBCF::by_code(item.head[DBPA::party]))) {
        party->add(DBCF::open_items, more);
        books.write(*party);
    }
}

// A mark is a row without an entry: one that lowers the item stands for a paid bill, one that
// doesn't for a returned bill. What a promissory note has left also has no entry, so it is ruled
// out here. The pointer goes into the item's rows and is good only until a row is added or erased.
static Record<DBRP::Stored>* mark_of(OpenItem& item, std::int32_t bill, bool lowers)
{
    const auto mark = std::ranges::find_if(item.rows, [&](const auto& row) {
        return row[DBRP::entry] == 0 && row[DBRP::bill] == bill && row[DBRP::lowers] == lowers
            && !is_left_by_note(row, bill);
    });
    return mark == item.rows.end() ? nullptr : &*mark;
}

static bool moves_nothing(const Record<DBRP::Stored>& row)
{
    return in_account_currency(row[DBRP::amount]).sign() == 0;
}

// ---- What the marks of bills do to it
//
// They follow all else that has moved the item, as item_bills.h has it.

// What a mark has moved, or will once the transfer of its bill is there.
static Dec amount_of_mark(Books& books, const OpenItem& item, const Record<DBRP::Stored>& mark)
{
    // A returned bill's mark may still stand at zero; its amount is then worked out from the
    // item's instalment in the bill, or is zero if the bill isn't found.
    if (mark[DBRP::lowers] || !moves_nothing(mark))
        return in_account_currency(mark[DBRP::amount]);
    const auto bill = books.find(DBEF::by_number(marked_bill(mark, item.head, books.fixed_codes())));
    return bill ? in_account_currency(instalment_in_bill(*bill, item.head)) : Dec();
}

using Bills = std::vector<Filed<DBEF::Stored>>;

static Bills bills_of_party(Books& books, const OpenItem& item)
{
    return books.all(DBEF::by_party(item.head[DBPA::party]));
}

// The entry in hand isn't stored yet.
static ItemBills bills_of(
    Books& books, const OpenItem& item, const Bills& of_party, const StoredEntry* in_hand)
{
    // The known entries live inside the function object, so what they hold lasts from one row to
    // the next.
    return {item, of_party, books.fixed_codes(),
        [&books, entries = KnownEntries(books, in_hand)](
            const auto& row) mutable { return carries_bills(books, row, entries); }};
}

// The row itself may have the date of the invoice that it pays.
static DayNumber day_of_entry(Books& books, const Record<DBRP::Stored>& row, const StoredEntry* in_hand)
{
    // The entry in hand goes first, since the stored one may still have the date from before the
    // correction. A row without an entry falls back on its own date.
    const std::int32_t number = row[DBRP::entry];
    if (in_hand && number == in_hand->number())
        return in_hand->head[DBPN::date];
    const auto entry = number != 0 ? books.find(DBPN::by_number(number)) : std::nullopt;
    return entry ? (*entry)[DBPN::date] : row[DBRP::date];
}

// An entry that was there before the mark is free to be its own; one that came after it only where the
// amounts are the same, or another entry is corrected or gone.
static bool name_entered_return(
    Books& books, OpenItem& item, const Bills& of_party, const StoredEntry* before, const StoredEntry* after)
{
    // Looks for a mark of a returned bill whose money has also been entered as a row, and merges
    // the two so that the return isn't counted twice. It stops after the first merge, because the
    // places of the rows have shifted; follow_marks calls it again until it answers false.
    const auto fixed = books.fixed_codes();
    for (std::size_t place = 0; place < item.rows.size(); ++place) {
        // A copy, because the row is erased before the mark is used for the last time.
        Record<DBRP::Stored> mark = item.rows[place];
        const std::int32_t bill = marked_bill(mark, item.head, fixed);
        if (mark[DBRP::entry] != 0 || mark[DBRP::lowers] || bill == 0)
            continue;
        const Dec amount = amount_of_mark(books, item, mark);
        const auto entered = entered_return(
            item, bill, amount, fixed, [&] { return bills_of(books, item, of_party, after); },
            [&](const auto& row) { return day_of_entry(books, row, after); });
        if (!entered)
            continue;
        const auto told = item.rows[*entered];
        const bool is_exact = in_account_currency(told[DBRP::amount]) == amount;
        // Take a mark of 100 whose last entry is 40, and rows of 90. The row of entry 38 is
        // accepted; that of entry 45 is passed over, unless an entry is being corrected or
        // deleted. A row of exactly 100 would do in either case.
        if (!is_exact && !before && told[DBRP::entry] > mark[DBRP::last_entry])
            continue;
        // The bill is stored as a negative number where the row found belongs to no entry. The
        // mark's day goes into marked_on, from which take_rows_back can restore it.
        mark.set(DBRP::bill, told[DBRP::entry] != 0 ? bill : -bill)
            .set(DBRP::amount, is_exact ? told[DBRP::amount] : rules::in_both(amount))
            .set(DBRP::marked_on, mark[DBRP::date]);
        item.rows.erase(item.rows.begin() + static_cast<std::ptrdiff_t>(place));
        // Erasing the mark moves later rows down by one: with the mark at 2, a row found at 5 is
        // now at 4, while one found at 1 stays there.
        name_bill(item, *entered > place ? *entered - 1 : *entered, mark);
        return true;
    }
    return false;
}

static void open_returned_bills(
    Books& books, OpenItem& item, const Bills& of_party, const StoredEntry* in_hand)
{
    const auto fixed = books.fixed_codes();
    // Amounts are worked out from this unchanged copy, so that a mark already set in the loop
    // doesn't influence the next. Rows are neither added nor removed meanwhile, so a place means
    // the same row in both.
    const OpenItem was = item;
    const ItemBills bills = bills_of(books, was, of_party, in_hand);
    const auto came_on = [&](const auto& row) { return day_of_entry(books, row, in_hand); };
    for (std::size_t place = 0; place < was.rows.size(); ++place) {
        const auto& mark = was.rows[place];
        // Zero stands for a row that isn't the mark of a returned bill, and such a row is skipped.
        const std::int32_t bill
            = mark[DBRP::entry] == 0 && !mark[DBRP::lowers] ? marked_bill(mark, was.head, fixed) : 0;
        const auto opened = bill != 0 ? bills.opened_by(mark, came_on) : std::nullopt;
        if (opened && *opened != in_account_currency(mark[DBRP::amount]))
            item.rows[place].set(DBRP::bill, bill).set(DBRP::amount, rules::in_both(*opened));
        if (opened && bills.is_open_after_all(mark))
            item.rows[place].set(DBRP::lay, DBRP::still_open);
    }
}

static void close_paid_bills(Books& books, OpenItem& item, const Bills& of_party, const StoredEntry* in_hand)
{
    // A bill without a mark in the item is passed over, and a mark that already has the right
    // amount is left untouched.
    for (const auto& [bill, closed] : bills_of(books, item, of_party, in_hand).closed_by_marks())
        if (auto* const mark = mark_of(item, bill, true);
            mark && in_account_currency((*mark)[DBRP::amount]) != closed)
            mark->set(DBRP::amount, rules::in_both(closed));
}

static void follow_marks(Books& books, OpenItem& item, const StoredEntry* before, const StoredEntry* after)
{
    const auto fixed = books.fixed_codes();
    // Without a marked bill there is nothing to work out, and the party's bills needn't be read.
    if (std::ranges::none_of(
            item.rows, [&](const auto& row) { return marked_bill(row, item.head, fixed) != 0; }))
        return;
    const Bills bills = bills_of_party(books, item);
    // This ends, because each true answer has removed one row. It comes first so that returns
    // already entered are no longer loose marks when the others get their amounts; what payments
    // close is worked out last, from the item as the returns have left it.
    while (name_entered_return(books, item, bills, before, after)) { }
    open_returned_bills(books, item, bills, after);
    close_paid_bills(books, item, bills, after);
}

static bool has_other_instalments(const OpenItem& before, const OpenItem& after)
{
    return std::ranges::any_of(DBPA::instalments, [&](const auto& place) {
        const auto was = before.head[place];
        const auto now = after.head[place];
        return was[DBPA::Instalment::due] != now[DBPA::Instalment::due]
            || was[DBPA::Instalment::amount] != now[DBPA::Instalment::amount];
    });
}

// Else whoever corrects the entry later would bring back the days that were agreed to first.
static void tell_entry_of_instalments(Books& books, const OpenItem& item)
{
    auto entry = books.find(DBPN::by_number(item.head[DBPA::entry]));
    // A general entry is left as it is: its terms and instalments aren't rewritten from the item.
    if (!entry || (*entry)[DBPN::type] == DBPN::general)
        return;
    entry->set(DBPN::terms, item.head[DBPA::terms]);
    // Places are matched by index, so the entry must have at least as many instalments as the
    // item.
    for (std::size_t n = 0; n < DBPA::instalments.size(); ++n) {
        const auto agreed = item.head[DBPA::instalments[n]];
        // An item has a credit note's instalments with the opposite sign: -50 here is 50 in the
        // entry. take_instalments turns the sign on the way back, so the two must stay in step.
        const LireEuro amount = agreed[DBPA::Instalment::amount];
        (*entry)[DBPN::instalments[n]]
            .set(DBPN::Instalment::due, agreed[DBPA::Instalment::due])
            .set(DBPN::Instalment::amount, (*entry)[DBPN::credit_note] ? -amount : amount);
    }
    books.write(*entry);
}

// Entries name it by these.
static KeyValue<DBPA::Stored> key_in_entries(const OpenItem& item)
{
    return DBPA::by_document(item.head[DBPA::party], item.head[DBPA::year], item.head[DBPA::document]);
}

void post_open_item(Books& books, const OpenItem* before, OpenItem* after)
{
    // This part is for an item corrected as its own card. The postings of entries and notes call
    // follow_marks themselves before they write the item.
    if (before && after && !books.posts_for_another_card()) {
        // Entries find the item by party, year and document, so once a row belongs to an entry, a
        // changed key would cut that entry off.
        if (key_in_entries(*before).value != key_in_entries(*after).value
            && std::ranges::any_of(before->rows, [](const auto& row) { return row[DBRP::entry] != 0; }))
            books.refuse(refusal::already_paid);
        if (has_other_instalments(*before, *after) || before->head[DBPA::terms] != after->head[DBPA::terms])
            tell_entry_of_instalments(books, *after);
        keep_posted_rows(*before, *after, DBRP::entry, DBRP::date);
        follow_marks(books, *after, nullptr, nullptr);
    }
    post_vat_of_item(books, before, after);
    // The old balance is taken off the old party and the new one added to the new party, which
    // stays right when the party changes. From 100 to 70 with the same party, the exposure goes
    // down by 30.
    if (before)
        expose(books, *before, -before->head[DBPA::balance]);
    if (!after)
        return;
    auto& head = after->head;
    // The item may find itself under its own key; another one there would make the key ambiguous
    // for entries.
    for (const auto& other : books.all(key_in_entries(*after)))
        if (other.id != after->number())
            books.refuse(refusal::document_registered);
    head.set(DBPA::total, head[DBPA::taxable]).add(DBPA::total, head[DBPA::vat]);
    // The balance is built anew from the rows, whatever the card had in it: taxable 100 and VAT
    // 22, with one lowering row of 50, give 72.
    head.set(DBPA::balance, head[DBPA::total]);
    for (const auto& row : after->rows)
        head.add(DBPA::balance, row[DBRP::lowers] ? -row[DBRP::amount] : row[DBRP::amount]);
    expose(books, *after, head[DBPA::balance]);
}

// ---- What a promissory note has taken off them

static std::set<std::int32_t> items_in_bill(Books& books, const Record<DBEF::Stored>& bill)
{
    using namespace DBEF::Document;
    // A set, because several documents in the bill may lead to the same item. Documents without a
    // reference, or whose item isn't found, are left out.
    std::set<std::int32_t> items;
    for (const auto& place : DBEF::document)
        if (const auto document = bill[place]; !document.blank(reference))
            if (const auto item = books.find(
                    item_key(bill[DBEF::party], item_reference(document[date], document[reference]))))
                items.insert(item->id);
    return items;
}

// Once it was paid or came back, its money has, or its mark.
void post_items_of_note(Books& books, const Record<DBEF::Stored>& before, const Record<DBEF::Stored>* after)
{
    const auto is_note = [](const auto& bill) { return bill[DBEF::kind] == DBEF::promissory_note; };
    // Nothing is done for a bill that wasn't a promissory note or was unpaid, nor when a paid one
    // is deleted.
    if (!is_note(before) || before[DBEF::unpaid] || (!after && before[DBEF::paid]))
        return;
    const auto is_left = [&](const auto& row) { return is_left_by_note(row, before[DBEF::number]); };
    // A note that is deleted, has become another kind of bill or has gone to another party takes
    // nothing off, so its row disappears.
    const auto taken_off = [&](const OpenItem& item) {
        return after && is_note(*after) && (*after)[DBEF::party] == item.head[DBPA::party]
            ? instalment_in_bill(*after, item.head)
            : LireEuro();
    };
    // Items of both states are needed: a correction may drop one document and add another.
    std::set<std::int32_t> numbers = items_in_bill(books, before);
    if (after)
        numbers.merge(items_in_bill(books, *after));
    std::vector<OpenItem> items;
    // It serves as the pattern for the rows written below. The items are all read first, so that a
    // row found in the last one can also serve the first.
    std::optional<Record<DBRP::Stored>> row_of_note;  // none if the person has left the items alone
    for (const std::int32_t number : numbers) {
        items.push_back(*books.read_card<OpenItem>(number));
        if (const auto left = std::ranges::find_if(items.back().rows, is_left);
            left != items.back().rows.end())
            row_of_note = *left;
    }
    for (OpenItem& item : items) {
        const LireEuro amount = taken_off(item);
        const auto known = std::ranges::find_if(item.rows, is_left);
        const LireEuro was = known == item.rows.end() ? LireEuro() : (*known)[DBRP::amount];
        // If a note had taken 100 off one item and now has 60 of it and 40 of another, the first
        // gets a row of 60 in place of the old one and the second a copy with 40. An item whose
        // amount is unchanged isn't written.
        if (!row_of_note || amount == was)
            continue;
        if (known != item.rows.end())
            item.rows.erase(known);
        if (amount != LireEuro())
            item.rows.push_back(row_of_note->set(DBRP::amount, amount));
        follow_marks(books, item, nullptr, nullptr);
        books.write_card(item);
    }
}

// ---- What an entry does to them

static std::vector<Debt> debts_in_rows(Books& books, const StoredEntry& entry)
{
    std::vector<Debt> debts;
    for (const auto& row : entry.rows) {
        const std::string debited = row[DBRN::debit_account];
        const std::string credited = row[DBRN::credit_account];
        const std::string reference = row[DBRN::open_item];
        // With a party on both sides, one reference can't tell whose item is meant. Without a
        // reference both debts are on account and the row is allowed.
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
    // A general entry may concern several parties, row by row. Another type gives at most one
    // debt, with reference and description from its first row, so it must have a row once its
    // party is known.
    std::vector<Debt> debts;
    if (entry.head[DBPN::type] == DBPN::general)
        debts = debts_in_rows(books, entry);
    else if (const std::string party = party_of(entry); is_party(party))
        debts = {{party, entry.rows[0][DBRN::open_item], owed_by(entry), entry.rows[0][DBRN::description]}};
    const auto fixed = books.fixed_codes();
    std::erase_if(debts, [&](const Debt& debt) { return mirrors_purchase(entry.head, debt.party, fixed); });
    return debts;
}

std::set<PayeesItem> items_moved_by(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    // Both states count, so a correction that turns from one item to another names the two. Debts
    // on account name none.
    std::set<PayeesItem> items;
    for (const StoredEntry* entry : {before, after})
        if (moves_open_items(books, entry))
            for (const Debt& debt : debts_of(books, *entry))
                if (!debt.reference.empty())
                    items.insert({debt.party, debt.reference});
    return items;
}

static void take_instalments(Books& books, OpenItem& item, EntryHead head)
{
    const auto terms = books.find(TBPG::by_code(head[DBPN::terms]));
    const bool preset = terms && (*terms)[TBPG::CPTI] == lcpt::one_by_one;
    item.head.set(DBPA::type, preset ? DBPA::preset : DBPA::by_terms);
    // Cleared first, so that instalments the entry no longer has don't stay behind.
    for (const auto& place : DBPA::instalments)
        item.head[place].clear();
    // Places without a due date are skipped and the rest move up: due dates in the entry's first
    // and third place end up in the item's first and second.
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
    // A general entry has no taxable amount of its own to use, so the whole debt counts as taxable
    // and the VAT comes to zero. Otherwise a debt of 122 with 100 taxable leaves 22.
    const Dec taxable = head[DBPN::type] == DBPN::general ? owed : head[DBPN::taxable];
    const LireEuro total = rules::in_both(owed);
    // The year is the reference made without a document, so that year and document joined give the
    // full reference that open_items compares with.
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

// An item keeps its number through every change. One that others have moved must keep its key too.
static void open_items(
    Books& books, EntryHead head, const std::vector<Debt>& debts, std::vector<OpenItem> opened)
{
    // A general entry may have several rows for one party, yet opens one item for it: 100 and -30
    // open an item of 70.
    std::map<std::string, Dec> owed;
    for (const Debt& debt : debts)
        owed[debt.party] = owed[debt.party] + debt.amount;
    const std::string reference = item_reference(document_date_of(head), head[DBPN::document]);
    std::vector<OpenItem> spare;
    // An item that still fits its party and reference is described anew. One that doesn't fit is
    // kept for reuse if its rows move nothing; if they do, the change is refused.
    for (OpenItem& item : opened) {
        const auto same = owed.find(item.head[DBPA::party]);
        if (same != owed.end() && item.head[DBPA::year] + item.head[DBPA::document] == reference) {
            describe(books, item, head, same->first, same->second);
            books.write_card(item);
            // What remains in the map still needs an item. A second item of the same party
            // therefore finds nothing and is treated as spare.
            owed.erase(same);
        } else if (std::ranges::all_of(item.rows, moves_nothing)) {
            item.rows.clear();
            spare.push_back(item);
        } else {
            books.refuse(refusal::already_paid);
        }
    }
    // More spare items than debts are deleted, so an entry that opens nothing any longer loses all
    // of them.
    for (; spare.size() > owed.size(); spare.pop_back())
        books.delete_card(spare.back());
    // After the loop above this can only add: with one spare item and three parties, one card is
    // reused and two new ones are made.
    spare.resize(owed.size());
    auto item = spare.begin();
    for (const auto& [party, amount] : owed) {
        describe(books, *item, head, party, amount);
        books.write_card(*item++);
    }
}

// ---- The rows of an entry
//
// Some of them are the money of bills that are marked as paid or unpaid. What such a mark has moved already
// is the entry's from then on, and the mark's again without it.

namespace {

// The items that the entry moves, or has moved until now, with the bills that its rows there had named.
using MovedItems = std::map<std::int32_t, std::set<std::int32_t>>;

}

static MovedItems take_rows_back(Books& books, std::int32_t entry)
{
    MovedItems moved;
    // The item is listed even if the row names no bill, so that its rows are taken back too.
    for (const auto& row : books.all(DBRP::by_entry(entry)))
        if (auto& bills = moved[row[DBRP::item]]; row[DBRP::bill] > 0)
            bills.insert(row[DBRP::bill]);
    for (const auto& [number, bills] : moved)
        if (auto item = books.read_card<OpenItem>(number)) {
            for (auto& row : item->rows) {
                if (row[DBRP::entry] != entry || row[DBRP::bill] == 0)
                    continue;
                // If a mark is still there, the entry had paid part of the bill: a mark of 40 gets
                // its 60 back and stands at 100. Otherwise the row itself turns into the mark
                // again, with the day on which the bill was marked.
                if (auto* const mark = mark_of(*item, row[DBRP::bill], row[DBRP::lowers]))
                    mark->add(DBRP::amount, row[DBRP::amount]);
                else
                    row.set(DBRP::entry, 0)
                        .set(DBRP::date, row[row.blank(DBRP::marked_on) ? DBRP::date : DBRP::marked_on])
                        .set(DBRP::marked_on, 0);
            }
            // Rows that became marks have entry 0 by now and so survive this; it must stay after
            // the loop.
            std::erase_if(item->rows, [&](const auto& row) { return row[DBRP::entry] == entry; });
            books.write_card(*item);
        }
    return moved;
}

static Record<DBRP::Stored> row_of_entry(EntryHead head, const Debt& debt)
{
    // Amount, side and bill are left for the caller to set.
    return Record<DBRP::Stored>()
        .set(DBRP::entry, head[DBPN::number])
        .set(DBRP::date, document_date_of(head))
        .set(DBRP::document, head[DBPN::document])
        .set(DBRP::reason, head[DBPN::reason])
        .set(DBRP::description, debt.description);
}

// Money may be for a part of a bill, whose mark closes the rest; a bill that came back did so whole. Answers
// what is left of the entry's amount.
static Dec take_over_mark(
    Books& books, OpenItem& item, std::size_t place, EntryHead head, const Debt& debt, const Dec& left)
{
    auto& mark = item.rows[place];
    const bool lowers = mark[DBRP::lowers];
    const Dec marked = amount_of_mark(books, item, mark);
    // With 60 left and a mark of 100, a payment takes 60 and the mark keeps 40, but a return takes
    // nothing, as it can't be for part of a bill. With 100 left and a mark of 70, either takes 70
    // and leaves 30.
    const Dec part = marked.compare(left) <= 0 ? marked : lowers ? left : Dec();
    if (part.sign() <= 0)
        return left;
    Record<DBRP::Stored> own = lowers ? row_of_entry(head, debt) : mark;
    own.set(DBRP::bill, marked_bill(mark, item.head, books.fixed_codes()))
        .set(DBRP::entry, head[DBPN::number])
        .set(DBRP::amount, rules::in_both(part))
        .set(DBRP::marked_on, mark[DBRP::date])
        .set(DBRP::date, document_date_of(head));
    if (!lowers) {
        mark = own;
        return left - part;
    }
    // This has to come before the insertion, which may move the rows and leave the reference
    // dangling. The mark stays even at zero, and follow_marks later sets what it closes.
    mark.set(DBRP::amount, rules::in_both(marked - part));
    own.set(DBRP::lowers);
    // The new row goes in front, so the caller's loop meets the same mark again at the next place.
    // That does no harm: either the mark or the amount left is zero by then.
    item.rows.insert(item.rows.begin() + static_cast<std::ptrdiff_t>(place), own);
    return left - part;
}

// An entry names the first of the bills whose money it is; others are meant too where they make up all of it,
// or came back with it. Answers what is left of its amount.
static Dec take_over_marks(
    Books& books, OpenItem& item, EntryHead head, const Debt& debt, std::set<std::int32_t> named)
{
    const auto fixed = books.fixed_codes();
    const bool lowers = debt.amount.sign() < 0;
    if (debt.bill != 0) {
        // The bills named by the entry's former rows are already in the set, so a correction can
        // take over the same marks again; those that go with the bill it names now are added.
        const ItemBills bills = bills_of(books, item, bills_of_party(books, item), nullptr);
        named.insert(debt.bill);
        named.merge(
            lowers ? bills.paid_with(-debt.amount, debt.bill) : bills.returned_with(debt.amount, debt.bill));
    }
    // Marks are taken over in the order of the rows, with a positive amount that shrinks as they
    // are used; the sign comes back at the end.
    Dec left = debt.amount.absolute();
    for (std::size_t place = 0; place < item.rows.size(); ++place)
        if (const auto& row = item.rows[place]; row[DBRP::entry] == 0 && row[DBRP::lowers] == lowers
            && named.contains(marked_bill(row, item.head, fixed)))
            left = take_over_mark(books, item, place, head, debt, left);
    return lowers ? -left : left;
}

// The side of the account gives the sign, so that an item moves as its party's balance does: one entry can
// set a credit note against an invoice.
static void add_row(Books& books, EntryHead head, const Debt& debt, MovedItems& moved)
{
    const auto found = books.find(item_key(debt.party, debt.reference));
    if (!found)
        books.refuse(refusal::no_such_open_item);
    OpenItem item = *books.read_card<OpenItem>(found->id);
    // Looking the number up also lists an item that wasn't there yet, so that post_items_of_entry
    // follows its marks too.
    const Dec amount = take_over_marks(books, item, head, debt, moved[item.number()]);
    // This must be searched for after the marks were taken over, since that may insert rows and
    // spoil an earlier position.
    const auto later = std::ranges::find_if(  // a corrected entry keeps its place
        item.rows, [&](const auto& row) { return row[DBRP::entry] > head[DBPN::number]; });
    // No row is needed if marks took up the whole amount: of -100 with marks of 70, a lowering row
    // of 30 is left. A debt of zero still gets its row.
    if (amount.sign() != 0 || debt.amount.sign() == 0)
        item.rows.insert(later,
            row_of_entry(head, debt)
                .set(DBRP::amount, rules::in_both(amount.absolute()))
                .set(DBRP::lowers, amount.sign() < 0));
    books.write_card(item);
}

void post_items_of_entry(Books& books, const StoredEntry* before, const StoredEntry* after)
{
    const bool counts = is_after_take_over(books, after);
    // Nothing happens if neither state is after the take-over, or if the entry's former state was
    // unlinked from its items.
    if ((!is_after_take_over(books, before) && !counts) || (before && before->head[DBPN::items_unlinked]))
        return;
    const StoredEntry& entry = after ? *after : *before;
    const auto reason = counts ? books.find(TBCC::by_code(entry.head[DBPN::reason])) : std::nullopt;
    const int handling = reason ? (*reason)[TBCC::open_items] : lcap::none;
    std::vector<OpenItem> opened;
    MovedItems moved;
    // Everything the former state did is undone before the new state is applied. The opened items
    // are read after their rows were taken back; earlier copies would restore those rows when
    // written.
    if (before) {
        moved = take_rows_back(books, entry.number());
        opened = items_opened_by(books, entry.number());
    }
    // Without debts, whatever the entry had opened is deleted, or refused if others have moved it.
    open_items(
        books, entry.head, handling == lcap::opens ? debts_of(books, entry) : std::vector<Debt>(), opened);
    if (moves_open_items(books, after))
        for (const Debt& debt : debts_of(books, entry))
            if (!debt.reference.empty())  // else it is on account
                add_row(books, entry.head, debt, moved);
    // By now this lists the items of both states. One may have been deleted above and is then
    // skipped; the others are written only if following their marks has changed a row.
    for (const auto& [number, bills] : moved)
        if (const auto item = books.read_card<OpenItem>(number)) {
            OpenItem followed = *item;
            follow_marks(books, followed, before, after);
            if (followed.rows != item->rows)
                books.write_card(followed);
        }
}

}
