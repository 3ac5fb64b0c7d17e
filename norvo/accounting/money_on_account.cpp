/*
 * Finds the money that a party has on account, offers it for an invoice and posts the set-off if
 * the person agrees. money_on_account works the amounts out anew from the account's rows and the
 * open items; ask_about_money_on_account filters and orders them, asks, and hands what is accepted
 * to set_off. That one looks again inside its transaction whether the money is still there. The
 * entry it writes names the money's entry, by which take_back later finds what was used.
 */
#include "norvo/accounting/money_on_account.h"

#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/reasons.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "rules/bounds.h"

#include <map>

namespace norvo {

using rules::Dec;

static std::string reference_of(RecordView<DBPA::Stored> item)
{
    return item[DBPA::year] + item[DBPA::document];
}

// What went back was all of the last such money before it, or is of the money that it names, or else of the
// last before it. A receipt without an invoice may have come before its payment.
static void take_back(std::vector<MoneyOnAccount>& money, MoneyOnAccount back)
{
    // This relies on the money still being in the order of its entry numbers, so it has to happen
    // before the sorting by date.
    const auto latest_first = std::views::reverse(money);
    const auto is_whole = [&](const MoneyOnAccount& one) { return one.amount == -back.amount; };
    // What went back is negative, hence the changed sign. An earlier entry of the same amount is
    // preferred; a later one is tried if there is none.
    auto whole = std::ranges::find_if(
        latest_first, [&](const MoneyOnAccount& one) { return is_whole(one) && one.entry < back.entry; });
    if (whole == latest_first.end())
        whole = std::ranges::find_if(latest_first, is_whole);
    if (whole != latest_first.end()) {
        whole->amount = {};
        return;
    }
    const auto entry = find_record(DBPN::by_number(back.entry));
    // Beyond an exact match, amounts are taken off for general entries alone.
    if (entry[DBPN::type] != DBPN::general)
        return;
    for (MoneyOnAccount& one : latest_first)
        if (database::is_set_off(entry) ? one.entry == entry[DBPN::collection] : one.entry < back.entry) {
            // Of 50 and then 80, a return of 100 takes the whole 80 and 20 of the 50, which leaves
            // 30. A set-off takes from the entry that it names and from no other.
            const Dec taken = lesser(one.amount, -back.amount);
            one.amount = one.amount - taken;
            one.is_rest = true;
            back.amount = back.amount + taken;
        }
}

// By the last entry that has lowered the item.
static MoneyOnAccount left_by(RecordView<DBPA::Stored> item)
{
    // The balance of such an item is below zero, so its negative is the money. Entry and date stay
    // 0 if no entry has lowered the item.
    MoneyOnAccount left {0, 0, -in_account_currency(item[DBPA::balance]), reference_of(item)};
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::lowers] && row[DBRP::entry] != 0) {
            left.entry = row[DBRP::entry];
            left.date = row[DBRP::date];
        }
    return left;
}

std::vector<MoneyOnAccount> money_on_account(const std::string& party, std::int32_t but_of_entry)
{
    // Several rows of one entry add up to one amount, and the map keeps the entries in the order
    // that take_back needs.
    std::map<std::int32_t, MoneyOnAccount> moved;
    each_row_of_account(party, [&](const auto& row) {
        // Rows with a taxable amount belong to an invoice and aren't money on account.
        const bool is_of_invoice = !row.blank(DBRN::taxable);
        if (row.blank(DBRN::open_item) && !is_of_invoice && row[DBRN::entry] != but_of_entry) {
            MoneyOnAccount& all = moved[row[DBRN::entry]];
            // What raises the party's balance is subtracted, so money given counts as positive and
            // money that went back as negative.
            all = {row[DBRN::entry], row[DBRN::date],
                all.amount
                    - database::raised_by(party, row[DBRN::debit_account] == party ? row[DBRN::debit] : Dec(),
                        row[DBRN::credit_account] == party ? row[DBRN::credit] : Dec())};
        }
        return true;
    });
    std::vector<MoneyOnAccount> money;
    for (const auto& [entry, amount] : moved)
        if (amount.amount.sign() > 0)
            money.push_back(amount);
    // A second pass, once the positive amounts are collected: what went back can then find money
    // with a later entry number too.
    for (const auto& [entry, amount] : moved)
        if (amount.amount.sign() < 0)
            take_back(money, amount);
    std::erase_if(money, [](const MoneyOnAccount& one) { return one.amount.sign() == 0; });
    // An invoice paid beyond its total: with a total of 100 and a balance of -20, 20 are on
    // account. Items whose total is itself negative are left out.
    for (const auto& item : scan(DBPA::by_document(party)))
        if (in_account_currency(item[DBPA::balance]).sign() < 0
            && in_account_currency(item[DBPA::total]).sign() > 0)
            money.push_back(left_by(item));
    // Money of the same date keeps its order: by entry number, with overpaid items last.
    std::ranges::stable_sort(money, {}, &MoneyOnAccount::date);
    return money;
}

// The first that lowers items and goes through no account of its own.
static Filed<TBCC::Stored> reason_of_set_offs()
{
    for (const auto& reason : scan(TBCC::by_code()))
        if (suits_entry(reason, DBPN::general) && reason[TBCC::open_items] == lcap::lowers
            && reason[TBCC::vat_handling] == lcai::none && reason.blank(TBCC::CAD[0])
            && reason.blank(TBCC::CAA[0])
            && !database::is_transfer_of_bills(reason[TBCC::CACD], fixed_codes()))
            return reason;
    // The blank record has the id 0, which set_off answers with a refusal.
    return {};
}

Result set_off(const MoneyOnAccount& money, RecordView<DBPA::Stored> item, const Dec& most)
{
    const auto reason = reason_of_set_offs();
    if (reason.id == 0)
        return refusal::set_off_reason_missing;
    const std::string party = item[DBPA::party];
    Transaction transaction;
    // The list may be old by the time the person has answered. The money must still be there just
    // as it was offered, or nothing is posted.
    if (std::ranges::count(money_on_account(party), money) == 0)
        return refusal::money_given_meanwhile;
    // Money of 150 for an invoice that still owes 100 gives 100; the other 50 stay on account.
    const Dec amount = lesser(money.amount, most);
    JournalEntry entry = new_entry(DBPN::general, reason[TBCC::CACD], money.date);
    database::date_set_off(entry.head, find_record(DBPN::by_number(item[DBPA::entry])),
        find_record(DBPN::by_number(money.entry)));
    // take_back reads this to lower the very money that was used, not the last before it.
    entry.head.set(DBPN::collection, money.entry);
    const std::string others(database::other_rows);
    // The party is debited and credited with the same amount, so the entry balances and just the
    // items move. For a customer the debit belongs to the money and the credit to the invoice; for
    // a supplier the two items change places.
    GeneralRow debited {party, others, money.open_item, amount, {}, reason[TBCC::row_text]};
    GeneralRow credited {others, party, reference_of(item), {}, amount, reason[TBCC::row_text]};
    if (rules::account_kind(party) == rules::AccountKind::supplier)
        std::swap(debited.open_item, credited.open_item);
    entry.rows = {debited, credited};
    const Result written = write_entry(entry);
    return written.ok() ? transaction.commit() : written;
}

Dec taken_from_account(RecordView<DBPA::Stored> item)
{
    Dec taken;
    // Set-offs lower the item, so subtracting what they raise gives a positive sum. Rows without
    // an entry are passed over before the lookup.
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::entry] != 0 && database::is_set_off(find_record(DBPN::by_number(row[DBRP::entry]))))
            taken = taken - database::raised_by_row(row);
    return taken;
}

// ---- Which money is offered

namespace {

// The party's other items.
struct OtherItems {
    explicit OtherItems(RecordView<DBPA::Stored> opened)
    {
        for (const auto& item : scan(DBPA::by_document(opened[DBPA::party])))
            if (item[DBPA::number] != opened[DBPA::number]) {
                balances.push_back(in_account_currency(item[DBPA::balance]));
                // Tells whether an opening came after the party's other items.
                last_entry = std::max(last_entry, item[DBPA::entry]);
            }
    }

    std::vector<Dec> balances;
    std::int32_t last_entry = 0;
};

}

// An opening has the money of many, and can't say of one that it is for something else: he is asked with his
// first invoice after it, and as long as invoices take from it.
static bool is_opening(database::EntryHead entry)
{
    return entry[DBPN::reason] == fixed_codes()[TBXF::opening_reason];
}

static bool may_be_for_invoice(
    const MoneyOnAccount& money, database::EntryHead entry, const OtherItems& others)
{
    // Money that is exactly the balance of another item probably pays that one, so it isn't
    // offered here.
    if (std::ranges::count(others.balances, money.amount) != 0)
        return false;
    // The opening is offered if part of it has been used already, or if no other item is later
    // than it.
    if (is_opening(entry))
        return money.is_rest || money.entry > others.last_entry;
    return moves_open_items(find_record(TBCC::by_code(entry[DBPN::reason])))
        && !has_record(DBPM::by_paying_entry(entry[DBPN::number]));
}

// Nothing is posted, and what a colleague has changed meanwhile stays.
static void remember_as_paid(std::int32_t number)
{
    Transaction transaction;
    // The head is read anew inside the transaction, so the mark goes onto its present state and
    // not onto the copy that the question was asked with.
    if (auto entry = find_record(DBPN::by_number(number))) {
        entry.set(DBPN::paid, true);
        if (store_record(entry).ok())
            ignore(transaction.commit(), "it is asked about again");
    }
}

// What isn't is remembered as paid, which its card shows among the further data, and asked about again only
// by an invoice that it fits.
static bool is_for_invoice(const MoneyOnAccount& money, bool fits, database::EntryHead entry)
{
    // A mark from an earlier answer spares the question, unless the amount fits this invoice.
    if (entry[DBPN::paid] && !fits)
        return false;
    if (agreed(MGetString(text_id::PNOA,
                   {grouped(money.amount.at(2).text()), std::to_string(money.entry),
                       date_text(money.date, date_form::separators | date_form::full_year)}),
            "È per &questa fattura", "È per &altro"))
        return true;
    if (!is_opening(entry))
        remember_as_paid(money.entry);
    return false;
}

bool ask_about_money_on_account(std::int32_t invoice, const Dec& announced)
{
    const auto opened = find_record(DBPA::by_entry(invoice));
    // There must be something left to pay, and the person must be allowed to create entries, since
    // agreeing posts one.
    if (!opened || in_account_currency(opened[DBPA::balance]).sign() <= 0
        || get_permission(DBPN::code, right::create) == 0)
        return false;
    auto waiting = money_on_account(opened[DBPA::party]);
    if (waiting.empty())
        return false;
    const OtherItems others(opened);
    auto payees = money_of_payees({});
    Dec owed = owed_to_party(opened, payees);
    // `whole` is a copy of what was owed at the start, so the comparison stays the same while
    // `owed` falls.
    const auto fits = [&, whole = owed](const Dec& amount) { return amount == whole || amount == announced; };
    // The latest money comes first, then what fits moves ahead of the rest. The partition is
    // stable, so both groups stay latest first.
    std::ranges::reverse(waiting);
    std::ranges::stable_partition(waiting, fits, &MoneyOnAccount::amount);
    constexpr std::size_t few = 3;  // who leaves all payments on account is asked once
    bool was_given = false;
    for (const MoneyOnAccount& money : waiting) {
        if (owed.sign() <= 0)
            break;
        const auto entry = find_record(DBPN::by_number(money.entry));
        if (!may_be_for_invoice(money, entry, others))
            continue;
        if (!is_for_invoice(money, fits(money.amount), entry)) {
            // The size counts what was waiting at the start, including what isn't offered: with
            // four, one no ends the questions; with three they go on.
            if (waiting.size() > few)
                break;
            continue;
        }
        // A failed set-off is told to the person and leaves `owed` as it was, so the next money is
        // still offered.
        if (tell_failure(set_off(money, opened, owed), MGetString(text_id::PNON)).ok()) {
            // The whole money is subtracted though set_off used no more than was owed: 150 against
            // 100 gives -50, which ends the loop.
            owed = owed - money.amount;
            was_given = true;
        }
    }
    return was_given;
}

}
