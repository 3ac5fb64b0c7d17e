/*
 * Tells bills apart from other money in the rows of items and entries. One short list of fixed
 * places decides which accounts are those of bills, and the tests of accounts, of account pairs
 * and of payments share it. Money that names no item is found by following the account's running
 * balance. Nothing is kept between calls.
 */
#include "database/item_rows.h"

#include "database/entry_facts.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <tuple>

namespace database {

using rules::Dec;

static constexpr std::array fixed_accounts_of_bills {TBXF::FXRB, TBXF::FXTR, TBXF::FXRD};

std::set<std::string> accounts_of_bills(RecordView<TBXF::Stored> fixed)
{
    std::set<std::string> accounts;
    for (const auto& account : fixed_accounts_of_bills)
        if (!fixed.blank(account))
            accounts.insert(fixed[account]);
    return accounts;
}

bool is_account_of_bills(const std::string& account, RecordView<TBXF::Stored> fixed)
{
    // Ruled out first, so that an empty account can't match a place left blank.
    return !account.empty() && std::ranges::any_of(fixed_accounts_of_bills, [&](const auto& place) {
        return fixed[place] == account;
    });
}

bool collects_bills(const std::string& debited, const std::string& credited, RecordView<TBXF::Stored> fixed)
{
    return !is_party(debited) && !is_party(credited)
        && (is_account_of_bills(debited, fixed) || is_account_of_bills(credited, fixed));
}

std::int32_t marked_bill(
    RecordView<DBRP::Stored> row, RecordView<DBPA::Stored> item, RecordView<TBXF::Stored> fixed)
{
    const bool may_be_older = row[DBRP::bill] == 0 && row[DBRP::entry] == 0 && !row[DBRP::lowers]
        && is_return_of_bills(row[DBRP::reason], fixed)
        && rules::in_account_currency(item[DBPA::balance]).sign() != 0;
    // A negative number becomes 0: that bill's money was entered, so the row no longer counts as
    // its mark.
    if (!may_be_older)
        return std::max(row[DBRP::bill], 0);
    const std::string document = row[DBRP::document];
    std::int32_t bill = 0;
    // The whole document must be a number: "123" gives 123, "123/A" gives 0. An empty or too large
    // one leaves the 0.
    const auto read = std::from_chars(document.data(), document.data() + document.size(), bill);
    return read.ptr == document.data() + document.size() ? bill : 0;
}

rules::LireEuro instalment_in_bill(RecordView<DBEF::Stored> bill, RecordView<DBPA::Stored> item)
{
    using namespace DBEF::Document;
    const std::string wanted = item[DBPA::year] + item[DBPA::document];
    rules::LireEuro collected;
    // The first place with neither reference nor instalment ends the search; a document found in
    // several places has its instalments summed.
    for (const auto& place : DBEF::document)
        if (bill[place].blank(reference) && bill[place].blank(instalment))
            break;
        else if (item_reference(bill[place][date], bill[place][reference]) == wanted)
            collected = rules::sum(collected, bill[place][instalment]);
    return collected;
}

UnnamedMoney unnamed_money_of(const std::string& party, const std::string& reference,
    const std::string& account, std::vector<Record<DBRN::Stored>> rows)
{
    const auto is_carried = [&](const auto& row) { return row[DBRN::debit_account] == account; };
    // Within a day, bills are carried in before money goes out, or that money would find own still
    // at 0 and be passed over.
    std::ranges::stable_sort(rows, {}, [&](const auto& row) {
        return std::tuple(DayNumber(row[DBRN::date]), !is_carried(row), std::int32_t(row[DBRN::entry]));
    });
    UnnamedMoney money;
    Dec own;
    Dec all;
    for (const auto& row : rows) {
        const Dec moved = is_carried(row) ? row[DBRN::debit] : -row[DBRN::credit];
        const bool is_unnamed = !is_carried(row) && !is_party(row[DBRN::debit_account])
            && row.blank(DBRN::open_item) && row[DBRN::deferred_document] == 0;
        if (is_unnamed && own.sign() > 0) {
            // With 100 of this item alone on the account, a credit of 60 is taken and leaves 40 in
            // both sums. With another 50 there, all is 150 against 100, so the credit is left out
            // and makes the result doubtful.
            const bool is_own = all == own && (own + moved).sign() >= 0;
            money.is_doubtful |= !is_own;
            if (is_own) {
                money.rows[row[DBRN::entry]].insert(row[DBRN::row]);
                own = own + moved;
            }
        } else if (row[DBRN::open_item] == reference
            && (!is_carried(row) || row[DBRN::credit_account] == party)) {
            own = own + moved;
        }
        // Rows left out count here too, so all can come down to own again.
        all = all + moved;
    }
    return money;
}

Dec paid_by_bills(const std::string& reason, std::span<const Record<DBRN::Stored>> rows,
    const std::string& party, const std::string& reference, const Dec& paid, RecordView<TBXF::Stored> fixed)
{
    if (is_transfer_of_bills(reason, fixed))
        return paid;
    const auto is_bill = [&](const std::string& account) { return is_account_of_bills(account, fixed); };
    // A row without a second account counts if some row of the entry, with none on the party's
    // side, has one of bills on the other.
    const auto against_bills = [&](const auto& counted, const auto& own, const auto& other) {
        return counted[own] == party
            && (is_bill(counted[other])
                || (counted[other].empty() && std::ranges::any_of(rows, [&](const auto& row) {
                       return row[own].empty() && is_bill(row[other]);
                   })));
    };
    Dec bills;
    for (const auto& row : rows) {
        if (row[DBRN::open_item] != reference)
            continue;
        if (against_bills(row, DBRN::credit_account, DBRN::debit_account))
            bills = bills + row[DBRN::credit];
        // Only a negative payment counts the party's debits: 100 against bills gives -100.
        if (paid.sign() < 0 && against_bills(row, DBRN::debit_account, DBRN::credit_account))
            bills = bills - row[DBRN::debit];
    }
    return bills;
}

}
