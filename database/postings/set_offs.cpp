// What an invoice has taken of money on account follows both of them.
#include "database/postings/ledger.h"

#include "database/item_rows.h"
#include "rules/bounds.h"
#include "rules/money.h"

#include <set>
#include <tuple>

namespace database {

using rules::Dec;

static bool is_as_before(Books& books, const StoredEntry& before, const StoredEntry* after)
{
    // The set-offs can stay as they are if the day, both reasons, the item and the debts in their
    // order are equal. A deleted entry counts as changed.
    const auto terms = [&](const StoredEntry& entry) {
        std::vector<std::tuple<std::string, std::string, Dec>> debts;
        for (const Debt& debt : debts_of(books, entry))
            debts.emplace_back(debt.party, debt.reference, debt.amount);
        return std::tuple<DayNumber, std::string, std::string, std::string, decltype(debts)>(
            entry.head[DBPN::date], entry.head[DBPN::reason], entry.head[DBPN::collection_reason],
            item_of(entry), debts);
    };
    return after && terms(before) == terms(*after);
}

// All on the item that the entry has opened, else those that name it as their money.
static std::set<std::int32_t> set_offs_of(Books& books, const StoredEntry& entry)
{
    std::set<std::int32_t> found;
    // On the entry's own item a set-off counts whoever gave the money. Elsewhere it must name this
    // entry as its collection, or it has used somebody else's. The set keeps a number once, though
    // several rows may lead to it.
    const auto add = [&](std::int32_t number, bool is_on_own_item) {
        const auto head = books.read<DBPN::Stored>(number);
        if (head && is_set_off(*head) && (is_on_own_item || (*head)[DBPN::collection] == entry.number()))
            found.insert(number);
    };
    const auto add_those_on = [&](const Filed<DBPA::Stored>& item, bool is_own) {
        for (const auto& row : books.all(DBRP::by_item(item[DBPA::number])))
            add(row[DBRP::entry], is_own);
    };
    for (const auto& item : books.all(DBPA::by_entry(entry.number())))
        add_those_on(item, true);
    for (const Debt& debt : debts_of(books, entry)) {
        // Only a debt below zero is money that a set-off can have taken.
        if (debt.amount.sign() >= 0)
            continue;
        if (debt.reference.empty())
            each_row_of_account(books, debt.party, [&](const auto& row) {
                // Money without a reference has no item to look under, so the account itself is
                // walked for rows that name no item.
                if (row.blank(DBRN::open_item) && row.blank(DBRN::taxable))
                    add(row[DBRN::entry], false);
            });
        else if (const auto item = books.find(item_key(debt.party, debt.reference)))
            add_those_on(*item, false);
    }
    return found;
}

namespace {

// One row takes money from the account, or from an item that has too much; the other pays the invoice. Who
// adds more has made the entry his own.
class Rows {
public:
    // Keeps pointers into the rows of `set_off`, which must stay alive and must not gain or lose
    // rows meanwhile. Unless exactly two rows remain, the party stays empty and the object tests
    // false; the other methods need that test to have held.
    explicit Rows(StoredEntry& set_off)
    {
        for (auto& row : set_off.rows)
            if (!row[DBRN::no_vat_line])
                rows.push_back(&row);
        if (rows.size() != 2)
            return;
        party = (*rows[0])[is_party((*rows[0])[DBRN::debit_account]) ? DBRN::debit_account
                                                                     : DBRN::credit_account];
        // From here on the first row is the source of the money and the second the invoice, in
        // whichever order they were stored.
        if (raised_by(party, (*rows[0])[DBRN::debit], (*rows[0])[DBRN::credit]).sign() < 0)
            std::swap(rows[0], rows[1]);
    }
    explicit operator bool() const { return !party.empty() && !item().empty(); }
    std::string source() const { return (*rows[0])[DBRN::open_item]; }
    std::string item() const { return (*rows[1])[DBRN::open_item]; }
    Dec amount() const { return raised_by(party, (*rows[0])[DBRN::debit], (*rows[0])[DBRN::credit]); }
    void set_amount(const Dec& amount)
    {
        // The amount goes to the side that is already filled, so a debit row stays one.
        for (auto* row : rows)
            row->set(row->blank(DBRN::debit) ? DBRN::credit : DBRN::debit, amount);
    }
    void rename_item(const std::string& before, const std::string& now)
    {
        for (auto* row : rows)
            if ((*row)[DBRN::open_item] == before)
                row->set(DBRN::open_item, now);
    }

    std::string party;

private:
    std::vector<Record<DBRN::Stored>*> rows;
};

}

static Dec on_account(Books& books, const StoredEntry* entry, const std::string& party)
{
    // Debts of -100 and -20 without a reference make 120. Without an entry, or with one of another
    // type, the answer is zero.
    Dec money;
    if (entry && entry->head[DBPN::type] == DBPN::general)
        for (const Debt& debt : debts_of(books, *entry))
            if (debt.party == party && debt.reference.empty())
                money = money - debt.amount;
    return money;
}

// Takes the set-offs out of the books: their cards are written without rows, and their full form
// waits in `taken_off`. give_again has to come once the entry's new state is in the books, because
// it goes by the items as it finds them.
SetOffs::SetOffs(Books& books, const StoredEntry* before, const StoredEntry* after)
    : books(books)
{
    if (!before || books.posts_for_another_card() || is_set_off(before->head)
        || is_as_before(books, *before, after))
        return;
    std::map<std::string, Dec> given;
    for (const std::int32_t number : set_offs_of(books, *before)) {
        StoredEntry set_off = *books.read_card<StoredEntry>(number);
        StoredEntry without_rows = set_off;
        Rows rows(set_off);
        if (!rows)
            continue;
        if (after && party_of(*after) == rows.party)
            rows.rename_item(item_of(*before), item_of(*after));
        if (set_off.head[DBPN::collection] == before->number() && rows.source().empty()) {
            const Dec left = on_account(books, after, rows.party) - given[rows.party];
            // A set-off that had used all the money goes on doing so: 100 of 100 becomes 120 if
            // 120 is there now. One of 60 out of 100 stays at 60, or falls to 50 if only 50 is
            // left. `given` keeps the next one from taking the same money again.
            const bool was_all = rows.amount() == on_account(books, before, rows.party);
            rows.set_amount(was_all ? left : rules::lesser(rows.amount(), left));
            given[rows.party] = given[rows.party] + rows.amount();
        }
        taken_off.push_back(set_off);
        without_rows.rows.clear();
        without_rows.head.set(DBPN::deferred_document, 0);
        books.write_card(without_rows);
    }
}

void SetOffs::give_again()
{
    MoneyOfPayees payees(fee_books(books, nullptr));
    for (StoredEntry& set_off : taken_off) {
        Rows rows(set_off);
        const auto item = books.find(item_key(rows.party, rows.item()));
        Dec amount = item ? rules::lesser(rows.amount(), owed_to_party(*item, payees)) : Dec();
        // An item gives no more than it has too much: with its balance at -30, a set-off of 80 on
        // an invoice that still owes 50 becomes 30.
        if (!rows.source().empty())
            if (const auto source = books.find(item_key(rows.party, rows.source())))
                amount = rules::lesser(amount, -rules::in_account_currency((*source)[DBPA::balance]));
        // This is also the way out when the invoice's item is gone, as the amount is zero then.
        // Below it `item` is therefore set.
        if (amount.sign() <= 0) {
            books.delete_card(set_off);
            continue;
        }
        rows.set_amount(amount);
        if (const auto invoice = books.read<DBPN::Stored>((*item)[DBPA::entry])) {
            const auto money = books.read<DBPN::Stored>(set_off.head[DBPN::collection]);
            // If the entry that gave the money can't be read, the invoice stands in for it.
            date_set_off(set_off.head, *invoice, money ? *money : *invoice);
        }
        books.write_card(set_off);
    }
}

}
