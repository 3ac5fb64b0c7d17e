/*
 * Finds out how much of what is booked to a payee's invoice or fee is his own money and how much
 * only carries what was withheld from him. The account of a row's other side decides first, by its
 * place among the debts in the balance sheet, and the amount where the account leaves doubt.
 * PaidItems gathers the items that are tied together by entries with lone rows, then goes through
 * those entries in order, since what is open and still to be carried depends on the ones before.
 * Fees without an item are instead matched with the party's payments by date. All data comes
 * through the functions in FeeBooks, which with_entry() wraps so that an entry counts as if it
 * were stored.
 */
#include "database/fee_item.h"

#include "common/ledger.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"
#include "rules/money.h"
#include "rules/withheld_shares.h"

#include <algorithm>
#include <map>
#include <utility>

namespace database {

using rules::Dec;

std::string item_of(const StoredEntry& invoice)
{
    // A credit note belongs to the item its first row names. Without a row, or with that field
    // blank, it gets a reference of its own from document date and number, as an invoice does.
    if (invoice.head[DBPN::credit_note] && !invoice.rows.empty() && !invoice.rows[0].blank(DBRN::open_item))
        return invoice.rows[0][DBRN::open_item];
    return item_reference(document_date_of(invoice.head), invoice.head[DBPN::document]);
}

// Earlier versions gave a credit note's fee an item of its own.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read)
{
    // The item noted in the fee holds only for a gross amount of zero or more. A negative one asks
    // the entry of its invoice first and falls back on the noted item if that entry can't be read.
    const bool is_known = !fee.blank(DBPM::open_item);
    if (is_known && rules::in_account_currency(fee[DBPM::gross]).sign() >= 0)
        return fee[DBPM::open_item];
    if (const auto invoice = fee[DBPM::entry] != 0 ? read(fee[DBPM::entry]) : std::nullopt)
        return item_of(*invoice);
    return is_known ? fee[DBPM::open_item] : item_reference(fee[DBPM::document_date], fee[DBPM::document]);
}

static bool is_of_debts(const std::string& account, const FeeBooks& books)
{
    // The part before the first dot decides the kind, so 221.01 is judged by 221. Parties are left
    // out before the books are asked.
    return !account.empty() && !is_party(account)
        && books.account(account.substr(0, account.find('.')))[DBSK::kind] == lskt::liabilities;
}

namespace {

// Whom money goes to that a row takes to an account.
enum class Place { payee, tax_office, vat, institutes, unknown };
}

// An account without a line of the balance sheet, such as the firm adds, stands where the others of its group
// do.
static std::set<std::string> lines_of(const std::string& account, const FeeBooks& books)
{
    if (const std::string line = books.account(account)[DBSK::layout_line]; !line.empty())
        return {line};
    std::set<std::string> lines;
    // Goes up one group at a time and stops at the first that has lines: for 221.01.3 it asks
    // 221.01, then 221. The set stays empty if none has any, which place_of() takes as unknown.
    for (std::size_t end = account.rfind('.'); lines.empty() && end != std::string::npos;
         end = account.rfind('.', end - 1))
        lines = books.lines_of_group(account.substr(0, end));
    return lines;
}

// What is withheld waits where the VAT does; contributions wait behind it, where the law has the debts to
// their institutes. Those to banks, credit cards among them, come before: that is the payee's money, like all
// that is no debt.
static Place place_of(const std::string& account, const FeeBooks& books)
{
    if (!is_of_debts(account, books))
        return Place::payee;
    // The line of the VAT account is the fixed point that the others are compared with. Without it
    // no debt can be placed.
    const std::string of_vat = books.account(books.vat_account)[DBSK::layout_line];
    if (of_vat.empty())
        return Place::unknown;
    const std::set<std::string> lines = lines_of(account, books);
    if (lines.empty())
        return Place::unknown;
    // The set is sorted, so its ends tell where the whole group lies. Lines are compared as text.
    const std::string& first = *lines.begin();
    const std::string& last = *lines.rbegin();
    // After the first two tests the VAT's line lies between the ends or on one of them. If both
    // ends are equal, they are that line; if not, the group spreads around it and only the amount
    // can tell.
    return last < of_vat ? Place::payee
        : first > of_vat ? Place::institutes
        : first == last  ? Place::tax_office
                         : Place::unknown;
}

bool is_tax_offices_own(const std::string& account, const FeeBooks& books)
{
    return place_of(account, books) == Place::tax_office;
}

// What a row to this account would have to carry. With 300 left, of which 100 are contributions,
// an account of the institutes gets 100 and one of the tax office 200. If contributions take up
// all that is left, the tax office's account is given the whole instead of nothing. Other places,
// the unknown among them, get zero.
Dec withheld_for(const std::string& account, const Withheld& withheld, const FeeBooks& books)
{
    const Place place = place_of(account, books);
    const Dec taxes = withheld.left - withheld.contributions;
    return place == Place::institutes ? withheld.contributions
        : place != Place::tax_office  ? Dec()
        : taxes.sign() > 0            ? taxes
                                      : withheld.left;
}

// Goes by the accounts alone, without an amount. That is why an unknown place doesn't count here,
// though is_withheld() may accept it.
bool carries_withholding(const std::string& debited, const std::string& credited, const FeeBooks& books)
{
    if (!is_party(debited) || !books.is_payee(debited))
        return false;
    const Place place = place_of(credited, books);
    return place == Place::tax_office || place == Place::institutes;
}

Withheld Withheld::operator+(const Withheld& other) const
{
    return {by_invoice + other.by_invoice, left + other.left, contributions + other.contributions};
}

Withheld Withheld::operator-() const
{
    return {-by_invoice, -left, -contributions};
}

// Only `left` keeps the sign of what the fee withholds. Added up over an item, a credit note's fee
// thus lowers what is left, while `by_invoice` goes on telling what was withheld before it.
Withheld withheld_by(RecordView<DBPM::Stored> fee)
{
    const Dec all = rules::in_account_currency(rules::withheld_from(fee));
    return {not_negative(all), all, not_negative(rules::in_account_currency(rules::contributions_of(fee)))};
}

// The account tells it. Only where that may be another debt's, the amount does.
static bool is_withheld(const Dec& amount, Place place, const Withheld& withheld)
{
    // Zero has to go first: it would equal the amounts of an item from which nothing is withheld.
    if (amount.sign() == 0 || place == Place::payee)
        return false;
    const Dec own = amount.absolute();  // a negative row undoes another
    const Dec left = withheld.left.absolute();
    const auto is_part_of = [&](const Dec& whole) { return own.compare(whole) < 0; };
    // Any amount will do at the tax office; elsewhere it must fit. With 200 withheld, 50 of it
    // contributions, a row of 30 to an institute counts as a part of the 50, but one of 120
    // doesn't. At an unknown place 120 counts as a part of the 200. Among the VAT's debts only a
    // whole amount does, such as 200 or 50.
    return place == Place::tax_office || own == withheld.by_invoice || own == left
        || own == withheld.contributions || (place == Place::institutes && is_part_of(withheld.contributions))
        || (place == Place::unknown && (is_part_of(withheld.by_invoice) || is_part_of(left)));
}

bool is_withheld(
    const std::string& account, const Dec& amount, const Withheld& withheld, const FeeBooks& books)
{
    return is_withheld(amount, place_of(account, books), withheld);
}

// ---- The rows of an entry

namespace {

// Names the account and amount fields of one side, so that the same code reads an entry in both
// directions. Payments have the payee on the debit side; what comes back has him on the credit
// side.
struct Side {
    decltype(DBRN::debit_account) account;
    decltype(DBRN::debit) amount;
};
const Side debited {DBRN::debit_account, DBRN::debit};
const Side credited {DBRN::credit_account, DBRN::credit};

// Rows with an account on one side only, as a bank's order is typed.
struct LoneRows {
    std::map<PayeesItem, Dec> items;
    Dec others;                                // that is paid beside them
    std::vector<std::pair<Place, Dec>> debts;  // on the other side, where the tax office's may be
};

}

static bool stands_alone(const std::string& other_account)
{
    return other_account.empty() || other_account.starts_with(other_rows);  // words may follow the sign
}

// Without an item beside it, a debt among those of the VAT is most likely one of them.
static Place place_of_lone(const std::string& account, const FeeBooks& books)
{
    // A code without a dot is its own group, as substr() then takes all of it. The result `vat`
    // makes is_withheld() ask for an equal amount, so that a payment of VAT isn't taken for
    // withheld tax.
    const auto group_of = [](const std::string& code) { return code.substr(0, code.rfind('.')); };
    const Place place = place_of(account, books);
    return place == Place::tax_office && group_of(account) == group_of(books.vat_account) ? Place::vat
                                                                                          : place;
}

// Sorts the rows with one account by whose they are. Say an order debits payee A with 800 and B
// with 500 for their items and credits the bank with 1000 and the tax office with 300: `items`
// gets 800 and 500, `debts` the 300. The bank's row is left out, for its place is the payee's.
static LoneRows lone_rows(
    const StoredEntry& entry, const Side& of_payee, const Side& other, const FeeBooks& books)
{
    LoneRows lone;
    for (const auto& row : entry.rows) {
        const std::string account = row[of_payee.account];
        const std::string against = row[other.account];
        // Rows with both accounts tell by themselves what they carry, and rows with none tell
        // nothing.
        if (stands_alone(account) == stands_alone(against))
            continue;
        if (stands_alone(account)) {
            if (const Place place = place_of_lone(against, books); place != Place::payee)
                lone.debts.emplace_back(place, row[other.amount]);
            continue;
        }
        const bool is_payee = is_party(account) && books.is_payee(account);
        if (is_party(account) && !is_payee)
            continue;  // nothing is withheld from him
        // Several rows for one item add up. A payee's row without an item counts among the others,
        // as does an account that is no party.
        Dec& sum = is_payee && !row.blank(DBRN::open_item) ? lone.items[{account, row[DBRN::open_item]}]
                                                           : lone.others;
        sum = sum + row[of_payee.amount];
    }
    return lone;
}

namespace {

struct LoneAmounts {
    std::vector<Dec> withheld;
    rules::PaidWith with = rules::PaidWith::invoices_alone;
};

}

// Picks the lone debts that fit one of the items or all of them together. One row may carry the
// contributions of several: 100 for items with 40 and 60 fits neither alone, but their sum. Hence
// the sum is appended as if it were a further item.
static LoneAmounts withheld_among(const LoneRows& lone, std::vector<Withheld> items)
{
    Withheld together;
    for (const Withheld& item : items)
        together = together + item;
    items.push_back(together);
    LoneAmounts amounts;
    Dec sum;
    for (const auto& [place, amount] : lone.debts)
        if (std::ranges::any_of(
                items, [&](const Withheld& item) { return is_withheld(amount, place, item); })) {
            amounts.withheld.push_back(amount);
            sum = sum + amount;
        }
    // If what else is paid is at least as much as the debts found, these may belong to it. With
    // 300 found, others of 500 give `other_things`, others of 200 don't.
    if (lone.others.sign() > 0 && lone.others.compare(sum) >= 0)
        amounts.with = rules::PaidWith::other_things;
    return amounts;
}

// What the rows of one side carry for this item alone: they name it, or the entry pays nothing else.
static Dec carried_on(const Side& of_payee, const Side& other, const StoredEntry& entry,
    const PayeesItem& item, const Withheld& withheld, const FeeBooks& books)
{
    Dec carried;
    for (const auto& row : entry.rows)
        if (row[of_payee.account] == item.party && row[DBRN::open_item] == item.reference
            && is_withheld(row[other.amount], place_of(row[other.account], books), withheld))
            carried = carried + row[other.amount];
    // Lone rows count here only if this is the one item they pay. If there are several, or other
    // things beside it, shares_of() divides the amounts; counting them here too would carry them
    // twice.
    const LoneRows lone = lone_rows(entry, of_payee, other, books);
    if (lone.items.size() != 1 || !lone.items.contains(item))
        return carried;
    const auto [amounts, with] = withheld_among(lone, {withheld});
    if (with == rules::PaidWith::invoices_alone)
        for (const Dec& amount : amounts)
            carried = carried + amount;
    return carried;
}

// What was too much comes back to the item.
static Dec carried_alone(
    const StoredEntry& entry, const PayeesItem& item, const Withheld& withheld, const FeeBooks& books)
{
    // The credit side is read by the same rules and taken off, so an entry that reverses a payment
    // gives a negative amount. Entries of other types carry nothing.
    return entry.head[DBPN::type] != DBPN::general
        ? Dec()
        : carried_on(debited, credited, entry, item, withheld, books)
            - carried_on(credited, debited, entry, item, withheld, books);
}

// ---- The payments of items

namespace {

struct PaidItem {
    Withheld withheld;
    Dec total;    // the whole invoice
    // Falls while the entries are gone through: add() takes off credit notes and other entries
    // that aren't general, begin_with_untold() the untold payments, follow() the rest one by one.
    Dec open;     // once its credit notes are off it, and the entries so far
    // May grow beyond what is withheld. Whoever reads it for the item's money caps it by `left`.
    Dec carried;  // by these
    std::map<std::int32_t, rules::PaymentMade> payments;  // by their entries
    std::set<std::int32_t> unlinked;                      // of these, by the journal's definitive print
    // Payments in the item's rows whose entry couldn't be found, so that nothing but date and
    // amount is known of them.
    std::vector<rules::PaymentMade> untold;
    PayeesMoney money;
};

// The items that share what their entries have carried, gone through in the order of these.
class PaidItems {
public:
    PaidItems(const PayeesItem& first, const FeeBooks& books);

    // To be called once: it lowers the payments, adds to what is carried and moves the results out
    // of the items.
    std::map<PayeesItem, PayeesMoney> money();

private:
    void add(const PayeesItem& key);
    void add_unlinked(const PayeesItem& key, PaidItem& item);
    void begin_with_untold(const PayeesItem& key, PaidItem& item);
    std::map<PayeesItem, Dec> shares_of(const StoredEntry& entry) const;
    void follow(const StoredEntry& entry);

    // Only a reference, so the books must live as long as this object.
    const FeeBooks& books;
    std::map<std::int32_t, StoredEntry> entries;
    std::map<PayeesItem, PaidItem> items;
};

}

// One of that day, or else of any.
static auto find_payment(std::vector<rules::PaymentMade>& payments, DayNumber day, const Dec& amount)
{
    // Equal amounts are common with instalments, hence the day goes first. The end is returned if
    // no amount fits.
    const auto that_day = std::ranges::find_if(payments,
        [&](const rules::PaymentMade& payment) { return payment.date == day && payment.amount == amount; });
    return that_day != payments.end() ? that_day
                                      : std::ranges::find(payments, amount, &rules::PaymentMade::amount);
}

// Above zero if the row lowers what the party is owed, so raised_by() is negated. A side that
// names another party counts as zero.
static Dec paid_by_row(const Record<DBRN::Stored>& row, const std::string& party)
{
    return -raised_by(party, row[DBRN::debit_account] == party ? row[DBRN::debit] : Dec(),
        row[DBRN::credit_account] == party ? row[DBRN::credit] : Dec());
}

static void add_payment(PaidItem& item, const StoredEntry& entry, const rules::PaymentMade& payment)
{
    // Rows of one entry become one payment. Its date and whether it is a credit note stay as the
    // first row gave them.
    Dec& amount = item.payments
                      .try_emplace(entry.number(),
                          rules::PaymentMade {entry.head[DBPN::date], {}, payment.is_credit_note})
                      .first->second.amount;
    amount = amount + payment.amount;
}

// An item that the books don't have leaves no trace in `items`, and the constructor then passes
// over it.
void PaidItems::add(const PayeesItem& key)
{
    const auto card = books.item(key);
    if (!card)
        return;
    PaidItem& item = items[key];
    item.open = item.total = rules::in_account_currency(card->head[DBPA::total]);
    for (const auto& row : card->rows) {
        const bool is_note = books.reason(row[DBRP::reason])[TBCC::kind] == lcat::purchase_credit_note;
        const rules::PaymentMade payment {row[DBRP::date], -raised_by_row(row), is_note};
        const std::int32_t number = row[DBRP::entry];
        if (number != 0 && !entries.contains(number))
            if (auto entry = books.entry(number))
                entries.emplace(number, std::move(*entry));
        if (const auto entry = entries.find(number); entry != entries.end())
            add_payment(item, entry->second, payment);
        else
            item.untold.push_back(payment);
    }
    if (!item.untold.empty())
        add_unlinked(key, item);
    // These come off at once, whatever their date. An invoice of 1000 with a credit note of 200
    // and a payment of 300 thus begins with 800 open, and the payment lowers it to 500 in its
    // turn.
    for (const auto& [number, payment] : item.payments)
        if (entries.at(number).head[DBPN::type] != DBPN::general)
            item.open = item.open - payment.amount;
}

// The journal's definitive print unties entries and item; the rows of its party still tell them, until the
// closing of their year removes them.
void PaidItems::add_unlinked(const PayeesItem& key, PaidItem& item)
{
    for (const std::int32_t number : books.entries_with(key.party)) {
        const auto entry = books.entry(number);
        if (!entry || !entry->head[DBPN::items_unlinked])
            continue;
        // Each row takes one untold payment with it. Erasing that one keeps a second row of the
        // same amount from claiming it again.
        for (const auto& row : entry->rows)
            if (row[DBRN::open_item] == key.reference)
                if (const auto told
                    = find_payment(item.untold, document_date_of(entry->head), paid_by_row(row, key.party));
                    told != item.untold.end()) {
                    add_payment(item, *entry, *told);
                    item.untold.erase(told);
                    item.unlinked.insert(number);
                    entries.emplace(number, *entry);
                }
    }
}

// Without their entries, only the amounts can tell which of these payments carried what was
// withheld. Needs `withheld` to be set, and runs before follow(), which builds on `carried` and
// `open`.
void PaidItems::begin_with_untold(const PayeesItem& key, PaidItem& item)
{
    std::vector<Dec> amounts;
    // Points into `untold`, which therefore must not grow or shrink until carry() has run for the
    // last time.
    std::vector<rules::PaymentMade*> payments;
    for (rules::PaymentMade& payment : item.untold) {
        item.open = item.open - payment.amount;
        if (!payment.is_credit_note && payment.amount.sign() > 0) {
            amounts.push_back(payment.amount);
            payments.push_back(&payment);
        }
    }
    const auto& [by_invoice, left, contributions] = item.withheld;
    if (amounts.empty() || by_invoice.sign() == 0)
        return;
    // What known entries carry for this item by themselves is no longer to be sought among the
    // untold payments.
    Dec told;
    for (const auto& [number, payment] : item.payments)
        told = told + carried_alone(entries.at(number), key, item.withheld, books);
    const auto carry = [&](const std::vector<Dec>& withheld) {
        for (std::size_t i = 0; i < payments.size(); ++i) {
            item.carried = item.carried + withheld[i];
            payments[i]->amount = payments[i]->amount - withheld[i];
        }
    };
    carry(rules::withheld_in(amounts, left - rules::no_more_than(left, told), left, item.total));
    // Without a find, the amount is tried as it stood before a credit note lowered it.
    if (item.carried.sign() == 0 && told.sign() == 0)  // before a credit note
        carry(rules::withheld_in(amounts, by_invoice, by_invoice, item.total));
    // What goes beyond `left` is the payee's money again. If 200 were carried and a credit note
    // leaves 150, 150 count as carried and 50 return as a payment without a date.
    item.money.carried_untold = rules::no_more_than(left, item.carried);
    if (const Dec beyond = item.carried - item.money.carried_untold; beyond.sign() != 0)
        item.untold.push_back({0, beyond, false});
}

PaidItems::PaidItems(const PayeesItem& first, const FeeBooks& books)
    : books(books)
{
    add(first);
    // Follows the ties from item to item: an entry with lone debts brings in all items it pays,
    // and their entries may bring in more. Leaving one out would give its share to the others.
    std::vector<PayeesItem> next {first};
    while (!next.empty()) {
        const auto item = items.find(next.back());
        next.pop_back();
        if (item == items.end())
            continue;
        for (const auto& [number, payment] : item->second.payments)
            if (const StoredEntry& entry = entries.at(number); entry.head[DBPN::type] == DBPN::general)
                if (const LoneRows lone = lone_rows(entry, debited, credited, books); !lone.debts.empty())
                    for (const auto& [other, paid] : lone.items)
                        if (!items.contains(other)) {
                            // Inserts into `items` and `entries` while both are being read. This
                            // works because std::map keeps its references valid on insertion.
                            add(other);
                            next.push_back(other);
                        }
    }
}

std::map<PayeesItem, Dec> PaidItems::shares_of(const StoredEntry& entry) const
{
    const LoneRows lone = lone_rows(entry, debited, credited, books);
    std::vector<PayeesItem> keys;
    std::vector<rules::PartPaid> parts;
    std::vector<Withheld> withheld;
    for (const auto& [key, paid] : lone.items)
        if (const auto found = items.find(key); found != items.end()) {
            const PaidItem& item = found->second;
            const auto& [by_invoice, left, contributions] = item.withheld;
            keys.push_back(key);
            // An item takes part with what it still has to carry, not with all that was withheld.
            // `keys`, `parts` and the shares go by the same index.
            parts.push_back({paid, item.open, left - rules::no_more_than(left, item.carried), contributions});
            withheld.push_back(item.withheld);
        }
    const auto [amounts, with] = withheld_among(lone, withheld);
    if (amounts.empty() || (lone.items.size() == 1 && with == rules::PaidWith::invoices_alone))
        return {};  // carried_alone() has them
    const std::vector<Dec> own = rules::share_withheld(parts, amounts, with);
    std::map<PayeesItem, Dec> shares;
    for (std::size_t i = 0; i < keys.size(); ++i)
        shares[keys[i]] = own[i];
    return shares;
}

void PaidItems::follow(const StoredEntry& entry)
{
    // Must come before the loop, since it reads `open` and `carried` of all items as they stood
    // before this entry.
    auto shares = shares_of(entry);
    for (auto& [key, item] : items) {
        const auto payment = item.payments.find(entry.number());
        if (payment == item.payments.end())
            continue;
        item.open = item.open - payment->second.amount;
        // Only the growth below the cap is this entry's. With 200 left and 150 carried so far, an
        // entry that carries 100 gets 50, and its payment falls by 50; `carried` itself goes to
        // 250.
        const Dec before = rules::no_more_than(item.withheld.left, item.carried);
        item.carried = item.carried + shares[key] + carried_alone(entry, key, item.withheld, books);
        const Dec carried = rules::no_more_than(item.withheld.left, item.carried) - before;
        payment->second.amount = payment->second.amount - carried;
        if (item.unlinked.contains(entry.number()))
            item.money.carried_untold = item.money.carried_untold + carried;
        else
            item.money.carried[entry.number()] = carried;
    }
}

std::map<PayeesItem, PayeesMoney> PaidItems::money()
{
    // All items need this before the first entry is followed, as one entry may share among several
    // of them.
    for (auto& [key, item] : items)
        item.withheld = books.withheld(key);
    for (auto& [key, item] : items)
        begin_with_untold(key, item);
    // Sorted by the place of the payer, not by entry number, because each entry is judged by what
    // the ones before it have left.
    std::map<PlaceOfPayer, const StoredEntry*> in_order;
    for (const auto& [number, entry] : entries)
        if (entry.head[DBPN::type] == DBPN::general)
            in_order[place_of_payer(entry.head)] = &entry;
    for (const auto& [place, entry] : in_order)
        follow(*entry);
    std::map<PayeesItem, PayeesMoney> money;
    for (auto& [key, item] : items) {
        item.money.withheld = item.withheld;
        item.money.carried_in_all = item.carried;
        item.money.payments = item.untold;
        for (const auto& [number, payment] : item.payments)
            item.money.payments.push_back(payment);
        money[key] = std::move(item.money);
    }
    return money;
}

// Reckons with the given amounts for this item and with the books' own for those it is tied to. An
// item that the books don't have gives an empty result.
PayeesMoney money_of_payee(const PayeesItem& item, const Withheld& withheld, const FeeBooks& books)
{
    FeeBooks known = books;
    known.withheld
        = [&](const PayeesItem& other) { return other == item ? withheld : books.withheld(other); };
    return PaidItems(item, known).money()[item];
}

MoneyOfPayees::MoneyOfPayees(FeeBooks books)
    : books(std::move(books))
{
}

// A group is reckoned once and shared by all its items, so asking for another of them costs no
// second pass and gives figures that fit together.
const MoneyOfPayees::Group& MoneyOfPayees::group_of(const PayeesItem& item)
{
    if (!groups.contains(item)) {
        const auto group = std::make_shared<Group>(PaidItems(item, books).money());
        if (!group->contains(item))  // its invoice may still have a fee
            (*group)[item].withheld = books.withheld(item);
        for (const auto& [other, money] : *group)
            groups.emplace(other, group);
    }
    return *groups.at(item);
}

const PayeesMoney& MoneyOfPayees::of(const PayeesItem& item)
{
    // Static, because a reference is returned also for a party that is no payee.
    static const PayeesMoney none;
    return books.is_payee(item.party) ? group_of(item).at(item) : none;
}

// The result holds the given items too, except those of parties that are no payees. An item
// already in it brings nothing new, as its whole group came along.
std::set<PayeesItem> MoneyOfPayees::sharing_with(const std::set<PayeesItem>& items)
{
    std::set<PayeesItem> all;
    for (const PayeesItem& item : items)
        if (!all.contains(item) && books.is_payee(item.party))
            for (const auto& [other, money] : group_of(item))
                all.insert(other);
    return all;
}

// ---- The payments of fees without an item

// Of rows that stand alone, all payees bear what was withheld by what each is paid.
static Dec carried_by_lone_rows(const StoredEntry& entry, const std::string& party,
    const std::vector<Withheld>& withheld, const FeeBooks& books)
{
    const LoneRows lone = lone_rows(entry, debited, credited, books);
    Dec paid;
    Dec paid_to_all;
    for (const auto& row : entry.rows)
        if (const std::string account = row[DBRN::debit_account];
            stands_alone(row[DBRN::credit_account]) && is_party(account) && books.is_payee(account)) {
            // The divisor takes in payments with an item as well, while only those without one
            // count for this party. If 300 were withheld and he gets 400 of 1200, 100 are his.
            paid_to_all = paid_to_all + row[DBRN::debit];
            if (account == party && row.blank(DBRN::open_item))
                paid = paid + row[DBRN::debit];
        }
    Dec carried;
    for (const Dec& amount : withheld_among(lone, withheld).withheld)
        carried = carried + amount;
    return paid.sign() > 0 ? rules::share(carried, paid, paid_to_all) : Dec();
}

Dec carried_on_account(const StoredEntry& entry, const std::string& party,
    const std::vector<Record<DBPM::Stored>>& fees, const FeeBooks& books)
{
    // The sum in front lets one row carry what several fees withhold together, where the place is
    // certain enough.
    std::vector<Withheld> withheld(1);  // first of all together
    for (const auto& fee : fees) {
        withheld.push_back(withheld_by(fee));
        withheld[0] = withheld[0] + withheld.back();
    }
    Dec carried = carried_by_lone_rows(entry, party, withheld, books);
    for (const auto& row : entry.rows) {
        if (row[DBRN::debit_account] != party || !row.blank(DBRN::open_item))
            continue;
        const Place place = place_of(row[DBRN::credit_account], books);
        const auto is_of = [&](const Withheld& fee) { return is_withheld(row[DBRN::credit], place, fee); };
        // Some receipts together withhold more than many a payment of one.
        const int first = place == Place::unknown ? 1 : 0;
        if (std::any_of(withheld.begin() + first, withheld.end(), is_of))
            carried = carried + row[DBRN::debit];
    }
    return carried;
}

static std::map<std::int32_t, rules::PaymentMade> payments_on_account(
    const std::string& party, const std::vector<Record<DBPM::Stored>>& fees, const FeeBooks& books)
{
    std::map<std::int32_t, rules::PaymentMade> payments;
    for (const std::int32_t number : books.entries_with(party)) {
        const auto entry = books.entry(number);
        if (!entry || entry->head[DBPN::type] != DBPN::general)
            continue;
        // Begins below zero by what is carried, and the rows then add all that is booked. From 800
        // to the bank and 200 to the tax office, 1000 less 200 remain as paid to him; an entry
        // that leaves nothing is no payment.
        rules::PaymentMade payment {entry->head[DBPN::date], -carried_on_account(*entry, party, fees, books)};
        for (const auto& row : entry->rows)
            if (row.blank(DBRN::open_item))
                payment.amount = payment.amount + paid_by_row(row, party);
        if (payment.amount.sign() > 0)
            payments.emplace(number, payment);
    }
    return payments;
}

std::map<std::int32_t, PaidBy> fees_paid_on_account(
    const std::string& party, std::vector<Record<DBPM::Stored>> fees, const FeeBooks& books)
{
    const auto by_entry = payments_on_account(party, fees, books);
    std::vector<std::pair<std::int32_t, rules::PaymentMade>> in_order(by_entry.begin(), by_entry.end());
    // The map gives them by entry number, and a stable sort keeps that order within a day.
    // `in_order` and `payments` must keep the same order, since one index serves both below.
    std::ranges::stable_sort(in_order, {}, [](const auto& payment) { return payment.second.date; });
    std::vector<rules::PaymentMade> payments;
    for (const auto& [entry, payment] : in_order)
        payments.push_back(payment);
    std::ranges::stable_sort(fees, {}, [](const auto& fee) { return DayNumber(fee[DBPM::document_date]); });
    std::vector<rules::FeeOnAccount> owed;
    // A fee whose paying entry is among these payments is handed over without its day of payment,
    // so that its cover is found anew. One paid otherwise keeps its day.
    for (const auto& fee : fees)
        owed.push_back({rules::in_account_currency(rules::due_on_account(fee)), fee[DBPM::document_date],
            by_entry.contains(fee[DBPM::paying_entry]) ? DayNumber {0} : DayNumber(fee[DBPM::paid_on])});
    const auto covering = rules::payments_covering(owed, payments);
    std::map<std::int32_t, PaidBy> paid;
    for (std::size_t i = 0; i < fees.size(); ++i)
        paid[fees[i][DBPM::number]]
            = covering[i] ? PaidBy {in_order[*covering[i]].first, payments[*covering[i]].date} : PaidBy();
    return paid;
}

// ---- An entry that isn't stored yet

FeeBooks with_entry(FeeBooks books, const StoredEntry& entry)
{
    // Without a number the entry couldn't be told from others, so the books stay as they are.
    if (entry.number() == 0)
        return books;
    // Each new function holds the former one and a copy of the entry. They can thus be wrapped
    // again, and outlive the entry that was passed in.
    books.entries_with = [read = books.entries_with, entry](const std::string& account) {
        auto entries = read(account);
        entries.insert(entry.number());
        return entries;
    };
    books.entry = [read = books.entry, entry](std::int32_t number) {
        return number == entry.number() ? std::optional(entry) : read(number);
    };
    books.item = [read = books.item, entry](const PayeesItem& key) {
        auto item = read(key);
        if (!item)
            return item;
        // Rows that the item already has from this entry go first; otherwise a stored entry that
        // is being changed would count twice.
        std::erase_if(item->rows, [&](const auto& row) { return row[DBRP::entry] == entry.number(); });
        // Stored as an amount without sign, with `lowers` for the direction. Rows that name
        // another item, or change nothing for the party, add none.
        for (const auto& row : entry.rows)
            if (const Dec paid = paid_by_row(row, key.party);
                row[DBRN::open_item] == key.reference && paid.sign() != 0)
                item->rows.emplace_back()
                    .set(DBRP::entry, entry.number())
                    .set(DBRP::date, entry.head[DBPN::date])
                    .set(DBRP::lowers, paid.sign() > 0)
                    .set(DBRP::amount, rules::in_both(paid.absolute()));
        return item;
    };
    return books;
}

}
