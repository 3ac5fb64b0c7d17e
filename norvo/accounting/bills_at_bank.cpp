/*
 * Breaks bills down into the invoices they collect, and works out which of them still wait for
 * their money on a bank account. instalments_in reads a bill's documents and the other breakdowns
 * build on it: invoices_in joins them by reference and checks the sum, parts_of also asks for the
 * open items. bills_awaited_on sets such parts against what the account's rows leave on each
 * reference, then gathers the waiting bills by bank, due day and list.
 */
#include "norvo/accounting/bills_at_bank.h"

#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/account_rows.h"
#include "rules/money.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <set>
#include <tuple>

namespace norvo {

using rules::Dec;
using BillView = RecordView<DBEF::Stored>;

std::vector<PartOfBill> instalments_in(BillView bill)
{
    using namespace DBEF::Document;
    std::vector<PartOfBill> instalments;
    for (const auto& place : DBEF::document)
        if (const auto document = bill[place]; !document.blank(reference))
            instalments.push_back({database::item_reference(document[date], document[reference]),
                rules::in_account_currency(document[instalment])});
    return instalments;
}

// Those of one document together; none where they don't make up the bill.
static std::vector<PartOfBill> invoices_in(BillView bill)
{
    std::vector<PartOfBill> parts;
    Dec sum;
    for (const PartOfBill& part : instalments_in(bill)) {
        const auto known = std::ranges::find(parts, part.reference, &PartOfBill::reference);
        if (known == parts.end())
            parts.push_back(part);
        else
            known->amount = known->amount + part.amount;
        // Each instalment counts here, joined or not: 60 and 40 of one invoice with 50 of another
        // give parts of 100 and 50, and the bill must be 150.
        sum = sum + part.amount;
    }
    return sum == rules::in_account_currency(bill[DBEF::amount]) ? parts : std::vector<PartOfBill>();
}

std::vector<PartOfBill> parts_of(BillView bill)
{
    auto parts = invoices_in(bill);
    const auto has_item = [&](const PartOfBill& part) {
        return has_record(database::item_key(bill[DBEF::party], part.reference));
    };
    // One part without its item empties the whole answer, so a caller doesn't get a bill in
    // pieces.
    return std::ranges::all_of(parts, has_item) ? parts : std::vector<PartOfBill>();
}

bool was_sent(BillView bill)
{
    return bill[DBEF::definitive] || bill[DBEF::in_list];
}

bool has_unpaid_bills(const std::string& party, const std::string& reference)
{
    // Goes by instalments_in, not invoices_in: a bill whose documents don't add up still asks for
    // its money.
    for (const auto& bill : scan(DBEF::by_party(party)))
        if (!bill[DBEF::paid])
            for (const PartOfBill& part : instalments_in(bill))
                if (part.reference == reference)
                    return true;
    return false;
}

// Those that fall due last are added first.
static void add(BillsTogether& together, const std::vector<PartOfBill>& parts)
{
    for (const PartOfBill& part : parts) {
        const auto known = std::ranges::find(together.parts, part.reference, &PartOfBill::reference);
        // Putting new ones in front turns the backward walk round again. An invoice already there
        // keeps the place that its last bill gave it.
        if (known == together.parts.end())
            together.parts.insert(together.parts.begin(), part);
        else
            known->amount = known->amount + part.amount;
        together.amount = together.amount + part.amount;
    }
}

// By references. Who types waits for this: no item is looked up. What a closed year has carried is left out.
static std::map<std::string, Dec> left_on(const std::string& account, std::int32_t entry)
{
    std::map<std::string, Dec> left;
    each_row_of_account(account, [&](const auto& row) {
        // With entry 0 every row counts; otherwise the rows of that entry are passed over, as if
        // it weren't booked yet.
        if (entry == 0 || row[DBRN::entry] != entry) {
            Dec& bills = left[row[DBRN::open_item]];
            bills
                = row[DBRN::debit_account] == account ? bills + row[DBRN::debit] : bills - row[DBRN::credit];
        }
        return true;
    });
    return left;
}

// An invoice's bills are paid as they fall due: those that still wait are its last ones. One that came back
// may have brought its money before.
std::vector<BillsTogether> bills_awaited_on(const std::string& account, DayNumber day, std::int32_t entry)
{
    constexpr int days_before = 90;  // what was due earlier has been paid, or has come back
    std::vector<Record<DBEF::Stored>> bills;
    // The day sets only where the scan starts: bills due after it are taken too, as they have the
    // first claim on what is left.
    for (const auto& bill : scan_from(DBEF::by_due_date(static_cast<DayNumber>(day - days_before))))
        bills.push_back(bill);
    auto left = left_on(account, entry);
    using Which = std::tuple<DayNumber, std::int32_t, DayNumber>;  // due day, list and its date
    std::map<std::tuple<std::string, Which, bool>, BillsTogether> together;
    // With 200 left on an invoice of three bills of 100, the last finds 200 and waits, the one
    // before finds 100 and waits, the first finds 0 and counts as paid.
    for (const auto& bill : bills | std::views::reverse) {
        const auto parts = invoices_in(bill);
        bool waits = was_sent(bill) && !parts.empty();
        for (const PartOfBill& part : parts) {
            Dec& rest = left[part.reference];
            // No early way out: a bill that doesn't wait must still take all its parts from the
            // rest, or earlier bills would find too much.
            waits &= part.amount.compare(rest) <= 0;
            rest = rest - part.amount;
        }
        if (!waits)
            continue;
        const DayNumber due = bill[DBEF::due], listed = bill[DBEF::list_date];
        const std::int32_t list = bill[DBEF::list_number];
        // A set, because a bill in no list gives {due, 0, 0} twice, and its amount would be added
        // twice to the same group.
        for (const Which& which : std::set<Which> {{due, 0, 0}, {0, list, listed}, {due, list, listed}})
            for (const bool has_unpaid : {false, true}) {
                // One that came back goes only into the groups that allow for it; the others go
                // into both kinds.
                if (bill[DBEF::unpaid] && !has_unpaid)
                    continue;
                BillsTogether& same = together[{bill[DBEF::our_bank], which, has_unpaid}];
                same.bank = bill[DBEF::our_bank];
                same.due = std::get<0>(which);
                same.has_unpaid = has_unpaid;
                add(same, parts);
            }
    }
    std::vector<BillsTogether> all;
    std::ranges::copy(together | std::views::values, std::back_inserter(all));
    return all;
}

}
