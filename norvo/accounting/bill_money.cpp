/*
 * Works out, for money that a bank pays for customers' bills, which invoices it can be for and how
 * much of their bills is still to come. Nothing is stored here: each answer is computed from the
 * journal rows of the bills' accounts, the rows of the open items, the bills and the cards of
 * deferred VAT. These are joined by a reference, the item's year followed by its document. Most
 * questions take a stored entry whose own effect is left out, with 0 for none. Rows of open items
 * with entry 0 have no journal rows to follow, so they are judged by their reason or mark.
 */
#include "norvo/accounting/bill_money.h"

#include "common/errors-accounting.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/bill_costs.h"
#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/session/company_records.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "rules/account_code.h"
#include "rules/awaited_vat.h"
#include "rules/money.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

namespace norvo {

using rules::Dec;

bool collects_bills(const std::string& debit_account, const std::string& credit_account)
{
    return database::collects_bills(debit_account, credit_account, fixed_codes());
}

// A negative amount waits as well, since only zero counts as settled.
static bool still_waits(RecordView<DBFD::Stored> invoice)
{
    return rules::in_account_currency(invoice[DBFD::outstanding]).sign() != 0;
}

std::vector<Filed<DBFD::Stored>> invoices_awaiting_money(std::int32_t entry)
{
    // What this entry has collected may have nothing outstanding any more. Its invoices are noted
    // first, so that they are still offered while the entry is being changed.
    std::vector<std::int32_t> collected;
    if (entry != 0)
        for (const auto& row : scan(DBRN::by_entry(entry)))
            if (!row[DBRN::no_vat_line])
                collected.push_back(row[DBRN::deferred_document]);
    std::vector<Filed<DBFD::Stored>> waiting;
    for (const auto& invoice : scan(DBFD::by_date()))
        if (invoice[DBFD::register_kind] != lrvt::purchases
            && (still_waits(invoice) || std::ranges::count(collected, invoice[DBFD::number]) > 0))
            waiting.push_back(invoice);
    return waiting;
}

static std::int32_t invoice_so_far(const std::string& reference, std::int32_t entry)
{
    // The card must still exist. Otherwise 0 sends invoice_of_bill on to its search by reference.
    if (entry != 0)
        for (const auto& row : scan(DBRN::by_entry(entry)))
            if (!row[DBRN::no_vat_line] && row[DBRN::open_item] == reference
                && has_record(DBFD::by_number(row[DBRN::deferred_document])))
                return row[DBRN::deferred_document];
    return 0;
}

// ---- What stands on the accounts of bills

bool carries_bills(RecordView<DBRP::Stored> row)
{
    const auto fixed = fixed_codes();
    if (database::is_transfer_of_bills(row[DBRP::reason], fixed))
        return true;
    // Under another reason the journal decides: one row of the entry that debits an account of
    // bills is enough. With entry 0 there is nothing to look up, and the reason alone has to tell.
    if (row[DBRP::lowers] && row[DBRP::entry] != 0)
        for (const auto& carried : scan(DBRN::by_entry(row[DBRP::entry])))
            if (database::is_account_of_bills(carried[DBRN::debit_account], fixed))
                return true;
    return false;
}

DayNumber came_on(RecordView<DBRP::Stored> row)
{
    // Where no entry is found, as for a row with entry 0, the row's own date has to serve.
    const auto entry = find_record(DBPN::by_number(row[DBRP::entry]));
    return entry ? entry[DBPN::date] : row[DBRP::date];
}

static std::vector<Filed<DBEF::Stored>> bills_of_party(const std::string& party)
{
    std::vector<Filed<DBEF::Stored>> bills;
    for (const auto& bill : scan(DBEF::by_party(party)))
        bills.push_back(bill);
    return bills;
}

database::ItemBills bills_of(const database::ItemBills::OpenItem& item)
{
    // All bills of the customer go along, not just those that collect this item. The function
    // carries_bills goes with them, to tell which rows have carried bills.
    return {item, bills_of_party(item.head[DBPA::party]), fixed_codes(), carries_bills};
}

// Carried there, less what came back. What a closed year has left of an entry is its reason.
static Dec bills_carried_to(const std::string& account, RecordView<DBFD::Stored> invoice)
{
    const auto item
        = find_record(DBPA::by_document(invoice[DBFD::party], invoice[DBFD::year], invoice[DBFD::document]));
    if (!item)
        return {};
    const auto fixed = fixed_codes();
    Dec carried;
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number]))) {
        // Bills go to the account on its debit side and come back from it on its credit side, so
        // the side to compare depends on whether the row lowers the item.
        const auto& side = row[DBRP::lowers] ? DBRN::debit_account : DBRN::credit_account;
        // Without an entry the account can't be checked. A row that lowers then counts by its
        // reason, and one that raises counts if it belongs to a marked bill.
        bool is_counted = row[DBRP::entry] == 0
            && (row[DBRP::lowers] ? database::is_transfer_of_bills(row[DBRP::reason], fixed)
                                  : database::marked_bill(row, item, fixed) != 0);
        if (row[DBRP::entry] != 0)
            for (const auto& posted : scan(DBRN::by_entry(row[DBRP::entry])))
                is_counted |= posted[side] == account;
        // A row that lowers the item raises it by a negative amount, hence the minus. 1000 carried
        // gives 0 - (-1000) = 1000, and 400 that came back leaves 600.
        if (is_counted)
            carried = carried - database::raised_by_row(row);
    }
    return carried;
}

static bool is_money_of_bills(RecordView<DBRN::Stored> row, const std::string& account)
{
    // A credit against a customer is a bill that came back, not money from the bank.
    return row[DBRN::credit_account] == account && !database::is_party(row[DBRN::debit_account]);
}

std::vector<Filed<DBFD::Stored>> invoices_awaiting_money_on(
    const std::string& account, std::int32_t entry, std::map<std::string, Dec> money, std::size_t at_most)
{
    // The map is the caller's amounts by value, and what the account's rows have brought is added
    // to it. The entry's stored rows are skipped, as its new amounts are already in there.
    const auto all = invoices_awaiting_money(entry);
    if (!all.empty())
        each_row_of_account(account, [&](const auto& row) {
            if (is_money_of_bills(row, account) && (entry == 0 || row[DBRN::entry] != entry))
                money[row[DBRN::open_item]] = money[row[DBRN::open_item]] + row[DBRN::credit];
            return true;
        });
    std::vector<Filed<DBFD::Stored>> waiting;
    for (const auto& invoice : all) {
        // Tested before the next invoice's item and its rows are read, which is the costly part. A
        // caller who must only tell one from several passes 2.
        if (waiting.size() == at_most)
            break;
        const Dec& collected = money[invoice[DBFD::year] + invoice[DBFD::document]];
        // Strictly more: of 1000 carried, 600 received leaves the invoice waiting and 1000
        // doesn't. An invoice without carried bills drops out too, as 0 isn't more than 0.
        if (bills_carried_to(account, invoice).compare(collected) > 0)
            waiting.push_back(invoice);
    }
    return waiting;
}

// By references. Of those entries only the items' rows are left; those that a definitive journal has untied
// still stand.
static std::map<std::string, Dec> carried_in_closed_years(
    const std::string& party, const std::set<std::string>& references)
{
    std::map<std::string, Dec> carried;
    const auto fixed = fixed_codes();
    for (const std::string& reference : references) {
        Dec bills;
        if (const auto item = find_record(database::item_key(party, reference)))
            for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
                if (row[DBRP::entry] == 0 && database::is_transfer_of_bills(row[DBRP::reason], fixed))
                    bills = bills - database::raised_by_row(row);
        // Sums of zero are left out, so that the account of the customer is only walked if there
        // is something to correct.
        if (bills.sign() != 0)
            carried[reference] = bills;
    }
    // Rows of an entry that was untied have entry 0 in the item, yet still stand in the journal,
    // where the callers count them. They are taken off here, or they would count twice: of 500 and
    // 300 without an entry, the 300 still in the journal, 500 is left.
    if (!carried.empty())
        each_row_of_account(party, [&](const auto& row) {
            const auto bills = carried.find(row[DBRN::open_item]);
            if (bills != carried.end() && row[DBRN::credit_account] == party)
                if (const auto entry = record_by_id<DBPN::Stored>(row[DBRN::entry]);
                    entry[DBPN::items_unlinked] && database::is_transfer_of_bills(entry[DBPN::reason], fixed))
                    bills->second = bills->second - row[DBRN::credit];
            return true;
        });
    return carried;
}

std::map<std::string, Dec> bills_left_on(
    const std::string& account, const std::set<std::string>& references, std::int32_t entry)
{
    std::map<std::string, std::set<std::string>> carried;  // by its customer
    std::map<std::string, Dec> moved;
    each_row_of_account(account, [&](const auto& row) {
        const std::string reference = row[DBRN::open_item];
        if (!references.contains(reference) || (entry != 0 && row[DBRN::entry] == entry))
            return true;
        const bool is_debited = row[DBRN::debit_account] == account;
        // Only a row that credits a customer tells whose bills these are. The customer is needed
        // to find the item, since a reference alone doesn't name one.
        if (is_debited && database::is_party(row[DBRN::credit_account]))
            carried[row[DBRN::credit_account]].insert(reference);
        moved[reference]
            = is_debited ? moved[reference] + row[DBRN::debit] : moved[reference] - row[DBRN::credit];
        return true;
    });
    std::map<std::string, Dec> left;
    for (const auto& [party, items] : carried) {
        auto earlier = carried_in_closed_years(party, items);
        for (const std::string& reference : items) {
            // Two customers can have the same reference. What has moved is put in once, by the
            // first of them, and each adds only his closed years: 700 moved, with 100 and 50 from
            // earlier, gives 850 and not 1550.
            Dec& bills = left.try_emplace(reference, moved[reference]).first->second;
            bills = bills + earlier[reference];
        }
    }
    return left;
}

// A closed year has left no word of the money that it brought. But VAT waits for the rest alone.
static bool is_all_that_waits(RecordView<DBFD::Stored> invoice, const Dec& money)
{
    // Here the money is what is still to come. With 1000 taxable, 220 VAT and 610 to come, 610 of
    // 1220 has been paid, which frees 110 of VAT. The other 110 must be exactly what is
    // outstanding.
    const Dec vat = rules::in_account_currency(invoice[DBFD::vat]);
    const Dec whole = rules::in_account_currency(invoice[DBFD::taxable]) + vat;
    return vat - rules::share(vat, whole - money, whole)
        == rules::in_account_currency(invoice[DBFD::outstanding]);
}

std::string only_item_on(const std::string& account, std::int32_t entry)
{
    // Two are enough to know that it isn't the only one.
    const auto waiting = invoices_awaiting_money_on(account, entry, {}, 2);
    if (waiting.size() != 1)
        return {};
    const std::string party = waiting.front()[DBFD::party];
    const std::string reference = waiting.front()[DBFD::year] + waiting.front()[DBFD::document];
    const Dec carried_earlier = carried_in_closed_years(party, {reference})[reference];
    Dec left = carried_earlier;
    Dec all;
    // Two sums side by side: everything that moved on the account, and the part that belongs to
    // this item. If they differ, something else may be there.
    each_row_of_account(account, [&](const auto& row) {
        if (entry != 0 && row[DBRN::entry] == entry)
            return true;
        const bool is_carried = row[DBRN::debit_account] == account;
        const Dec moved = is_carried ? row[DBRN::debit] : -row[DBRN::credit];
        all = all + moved;
        // A debit must also come from this customer, as another one's item may have the same
        // reference. Money has no customer, so its reference has to do.
        if (row[DBRN::open_item] == reference && (!is_carried || row[DBRN::credit_account] == party))
            left = left + moved;
        return true;
    });
    const auto item = find_record(database::item_key(party, reference));
    // Money of a closed year may be missing from the item's part, so the sums can differ though
    // nothing else is there. Say 1220 was carried then and the account's rows come to 610: with
    // nothing left on the item, 610 is to come, and the VAT outstanding must agree with that.
    const bool is_its_own = all == left
        || (carried_earlier.sign() > 0
            && is_all_that_waits(waiting.front(), all + rules::in_account_currency(item[DBPA::balance])));
    return left.sign() > 0 && is_its_own ? reference : "";
}

database::UnnamedMoney unnamed_money_on(
    const std::string& account, const std::string& party, const std::string& reference)
{
    std::vector<Record<DBRN::Stored>> rows;
    // Each row is copied for the call below, and the value after the comma keeps the walk going.
    each_row_of_account(account, [&](const auto& row) { return rows.emplace_back(row), true; });
    return database::unnamed_money_of(party, reference, account, std::move(rows));
}

bool may_have_unnamed_money(const std::string& party, const std::string& reference)
{
    // Stops at the first account where there is doubt.
    return std::ranges::any_of(database::accounts_of_bills(fixed_codes()),
        [&](const std::string& account) { return unnamed_money_on(account, party, reference).is_doubtful; });
}

// Its bills were carried over, or it is a sale all the same.
static bool is_invoice(const std::string& reference)
{
    bool is_carried = false;
    // The accounts are asked first; all open items are read only if no carried bill has the
    // reference.
    for (const std::string& account : database::accounts_of_bills(fixed_codes()))
        each_row_of_account(account, [&](const auto& row) {
            is_carried |= row[DBRN::open_item] == reference && database::is_party(row[DBRN::credit_account]);
            return !is_carried;
        });
    if (is_carried)
        return true;
    // A supplier's document can have the same reference, so the account must be a customer's.
    for (const auto& item : scan(DBPA::by_number()))
        if (item[DBPA::year] + item[DBPA::document] == reference
            && rules::account_kind(item[DBPA::party]) == rules::AccountKind::customer)
            return true;
    return false;
}

// One that waits is meant before one that has been paid.
Result invoice_of_bill(const std::string& reference, std::int32_t entry)
{
    // The invoice that the entry already has comes before any search, so a second one of the same
    // reference can't make it unclear.
    if (const std::int32_t known = invoice_so_far(reference, entry))
        return known;
    const auto named = [&](RecordView<DBFD::Stored> invoice) {
        return invoice[DBFD::register_kind] != lrvt::purchases
            && invoice[DBFD::year] + invoice[DBFD::document] == reference;
    };
    constexpr int this_century = 2000;
    // The reference starts with two digits of the year: "26" gives 2026, and the cards from 1
    // January 2026 to 31 December 2027 are read. The dates only narrow the search; the whole
    // reference is still compared.
    const int year = this_century + std::atoi(reference.substr(0, 2).c_str());
    std::vector<std::int32_t> waiting;
    std::vector<std::int32_t> paid;
    for (const auto& invoice :
        scan_between(DBFD::by_date(Kt2ToDate(year, 1, 1)), DBFD::by_date(Kt2ToDate(year + 1, 12, 31))))
        if (named(invoice))
            (still_waits(invoice) ? waiting : paid).push_back(invoice[DBFD::number]);
    const auto& meant = waiting.empty() ? paid : waiting;
    // No card, but a known sale: its VAT doesn't wait, and 0 says so. Only an unknown reference is
    // refused.
    if (meant.empty())
        return is_invoice(reference) ? 0 : refusal::no_such_open_item;
    return meant.size() == 1 ? meant.front() : refusal::invoice_of_bill_unclear;
}

// ---- Bills that were collected

namespace {

// Of one customer's invoice, on the account of its bills.
struct CarriedBills {
    std::string party;
    std::string reference;
    std::string account;
    Dec amount;
    // Looked up while the object is built, from the party and reference above it. They must stay
    // declared before it.
    Found<DBPA::Stored> item = find_record(database::item_key(party, reference));

    // Zero for another customer's bill or without an item, so callers can test the sign alone.
    Dec part_of(RecordView<DBEF::Stored> bill) const
    {
        return item && bill[DBEF::party] == party
            ? rules::in_account_currency(database::instalment_in_bill(bill, item))
            : Dec();
    }
};

}

static bool has_paid_bill(const CarriedBills& carried)
{
    // A bill that is marked as unpaid too doesn't count as paid here.
    for (const auto& bill : scan(DBEF::by_party(carried.party)))
        if (bill[DBEF::paid] && !bill[DBEF::unpaid] && carried.part_of(bill).sign() != 0)
            return true;
    return false;
}

// Money doesn't say whose bill it is, unless its row names the invoice; its amount does, as long as no other
// bill has the same.
static bool has_come_in(const CarriedBills& carried, std::int32_t entry)
{
    bool is_named = false;
    std::vector<Dec> money;
    std::vector<Dec> of_others;
    // Sorts the account's rows into money without a reference and bills that other entries have
    // carried there. Money that names this invoice settles the question and ends the walk; money
    // that names another is passed over.
    each_row_of_account(carried.account, [&](const auto& row) {
        const bool is_money = is_money_of_bills(row, carried.account);
        if (is_money && row.blank(DBRN::open_item))
            money.push_back(row[DBRN::credit]);
        else if (is_money)
            is_named |= row[DBRN::open_item] == carried.reference;
        else if (row[DBRN::debit_account] == carried.account && row[DBRN::entry] != entry)
            of_others.push_back(row[DBRN::debit]);
        return !is_named;
    });
    if (is_named || money.empty())
        return is_named;
    // The bank may pay the amount carried for this invoice, or the whole of a bill that collects
    // others as well, so both are looked for.
    std::vector<Dec> own {carried.amount};
    std::vector<Dec> other_bills;
    for (const auto& bill : scan(DBEF::by_number()))
        (carried.part_of(bill).sign() != 0 ? own : other_bills)
            .push_back(rules::in_account_currency(bill[DBEF::amount]));
    // The larger count is taken and not the sum, since the same bill can be among the carried ones
    // and in the list of bills. Two payments of 500 against one other bill of 500 leave one for
    // this invoice; against two others they prove nothing.
    return std::ranges::any_of(own, [&](const Dec& worth) {
        return std::ranges::count(money, worth)
            > std::max(std::ranges::count(of_others, worth), std::ranges::count(other_bills, worth));
    });
}

std::map<std::string, Dec> carried_to_bills(const JournalEntry& entry)
{
    const auto fixed = fixed_codes();
    std::map<std::string, Dec> carried;
    for (const GeneralRow& row : entry.rows)
        if (database::is_account_of_bills(row.debit_account, fixed))
            carried[row.debit_account] = carried[row.debit_account] + row.debit;
    return carried;
}

// Or there is money for more bills than would be left.
bool carries_collected_bills(const JournalEntry& entry)
{
    if (!database::is_transfer_of_bills(entry.head[DBPN::reason], fixed_codes()))
        return false;
    const auto carried = carried_to_bills(entry);
    for (const GeneralRow& row : entry.rows)
        if (!carried.empty() && database::is_party(row.credit_account)) {
            // A customer's row may have no account of bills on its own debit side, when the entry
            // has that in another row. The first account that the entry debits is taken then; the
            // test for an empty map above makes this possible.
            const std::string& account
                = carried.contains(row.debit_account) ? row.debit_account : carried.begin()->first;
            const CarriedBills bills {row.credit_account, row.open_item, account, row.credit};
            if (has_paid_bill(bills) || has_come_in(bills, entry.number()))
                return true;
        }
    // Takes the entry's bills off the balance as it is now. With 200 on the account and 500
    // carried by the entry, -300 would be left: 300 of them have been paid.
    return std::ranges::any_of(carried, [](const auto& of_account) {
        return (account_state(of_account.first).balance - of_account.second).sign() < 0;
    });
}

bool carries_returned_bills(const JournalEntry& entry)
{
    const auto fixed = fixed_codes();
    if (!database::is_transfer_of_bills(entry.head[DBPN::reason], fixed))
        return false;
    return std::ranges::any_of(entry.rows, [&](const GeneralRow& carried) {
        const auto item = find_record(database::item_key(carried.credit_account, carried.open_item));
        // Rebuilt from the total and the rows of the other entries. For an invoice of 1000 that
        // this entry carried and another brought back, 1000 + 1000 = 2000 would be owed, more than
        // its total.
        Dec owed = rules::in_account_currency(item[DBPA::total]);
        bool came_back = false;
        for (const auto& row : scan(DBRP::by_item(item[DBPA::number]))) {
            const bool is_of_mark = row[DBRP::entry] == 0 && database::marked_bill(row, item, fixed) != 0;
            if (row[DBRP::entry] != entry.number() && !is_of_mark)  // a mark opens nothing then
                owed = owed + database::raised_by_row(row);
            came_back |= database::is_entered_return(row, fixed);
        }
        // Both are needed: other rows can raise an item above its total without any bill having
        // come back.
        return came_back && owed.compare(rules::in_account_currency(item[DBPA::total])) > 0;
    });
}

}
