/*
 * Finds how much of its instalment a returned bill still owes. returned_bills rebuilds from the
 * item's rows what each bill has opened again and what its marks as paid have closed.
 * money_of_returned then estimates the money that came without naming a bill, and is_of_others
 * tells whether that amount rather fits another bill. still_owed combines the three and limits the
 * result to the instalment and the item's balance.
 */
#include "norvo/accounting/returned_bills.h"

#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/session/company_records.h"
#include "rules/money.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace norvo {

using rules::Dec;
using rules::in_account_currency;

namespace {

// What a bill has opened of the item, or still owed when it was marked before its transfer, less what its
// mark as paid has closed since.
struct ReturnedBill {
    Dec open;
    // The date of the last row read that opened the bill; plain money counts as come for it from
    // that day on.
    DayNumber since = 0;
    // Set by a mark that closes just a part too, so `open` needn't be 0 then.
    bool is_paid = false;
};

using ReturnedBills = std::map<std::int32_t, ReturnedBill>;

}

bool is_plain_money(RecordView<DBRP::Stored> row)
{
    return row[DBRP::bill] == 0 && !carries_bills(row);
}

static bool was_marked_while_open(RecordView<DBRP::Stored> row)
{
    return row[DBRP::entry] == 0 && row[DBRP::bill] > 0 && !row[DBRP::lowers] && !row.blank(DBRP::marked_on);
}

static Dec owed_when_marked(RecordView<DBRP::Stored> row, const ItemWithRows& item)
{
    // For such a row the amount comes from the bill itself, as the instalment it holds of this
    // item, and not from the row.
    return was_marked_while_open(row) ? in_account_currency(
               database::instalment_in_bill(find_record(DBEF::by_number(row[DBRP::bill])), item.head))
                                      : database::raised_by_row(row);
}

static ReturnedBills returned_bills(std::int32_t own, const ItemWithRows& item)
{
    const auto bill_of = [&](const auto& row) {
        return database::is_of_bill(row, own) ? own
            : row[DBRP::bill] != 0            ? std::abs(row[DBRP::bill])
                                              : database::marked_bill(row, item.head, fixed_codes());
    };
    ReturnedBills returned;
    for (const auto& row : item.rows) {
        const Dec raised = owed_when_marked(row, item);
        const std::int32_t number = raised.sign() > 0 ? bill_of(row) : 0;
        if (number == 0)
            continue;
        ReturnedBill& bill = returned[number];
        bill.open = bill.open + raised;
        bill.since = row[DBRP::date];
    }
    // A second pass, because a mark may stand before the row that opens its bill. With 500 open, a
    // mark of 200 that has the bill's number leaves 300; without a number it is ignored, and only
    // one of exactly 500 would count.
    for (auto& [number, bill] : returned)
        for (const auto& row : item.rows) {
            const Dec left = bill.open + database::raised_by_row(row);
            const bool is_mark = row[DBRP::lowers] && row[DBRP::reason] != reason_of_notes
                && database::is_of_bill(row, number)
                && (row[DBRP::bill] != 0 || left.sign() == 0);  // an older one may be other money
            if (is_mark) {
                bill.open = left;
                bill.is_paid = true;
            }
        }
    return returned;
}

// What has come for bills that nobody has marked as paid yet: it is missing in the balance, or has come since
// this one is back.
static Dec money_of_returned(const ReturnedBills& returned, const ReturnedBill& own, const ItemWithRows& item)
{
    Dec missing = -in_account_currency(item.head[DBPA::balance]);
    Dec come;
    for (const auto& [number, bill] : returned)
        if (&bill == &own || !bill.is_paid)
            missing = missing + bill.open;
        else
            come = come - bill.open;
    for (const auto& row : item.rows)
        if (row[DBRP::date] >= own.since && is_plain_money(row))
            come = come - database::raised_by_row(row);
    // With a balance of 700 against two unpaid bills of 500 and 400, 200 is missing. The larger of
    // the two figures is used, not their sum, since the same money can show up in both.
    return missing.compare(come) < 0 ? come : missing;
}

// As much as one of the others owes, or several of them, was theirs.
static bool is_of_others(const Dec& money, const ReturnedBills& returned, std::int32_t own)
{
    Dec all;
    return std::ranges::any_of(returned, [&](const auto& other) {
        const auto& [number, bill] = other;
        if (number == own || bill.is_paid)
            return false;
        // The sum grows in order of bill number: if 100 and 200 are open, money of 300 is taken as
        // theirs.
        all = all + bill.open;
        return money == bill.open || money == all;
    });
}

rules::LireEuro still_owed(
    RecordView<DBEF::Stored> bill, const ItemWithRows& item, const rules::LireEuro& instalment)
{
    const std::int32_t number = bill[DBEF::number];
    const Dec whole = in_account_currency(instalment);
    Dec owed = whole;
    const ReturnedBills returned = returned_bills(number, item);
    if (const auto own = returned.find(number); own != returned.end()) {
        const Dec money = money_of_returned(returned, own->second, item);
        owed = own->second.open;
        // Money equal to what this bill owes goes to it, even if another owes the same. With 500
        // owed, 300 that matches another bill changes nothing, while an unmatched 200 leaves 300.
        if (money.sign() > 0 && (money == owed || !is_of_others(money, returned, number)))
            owed = owed - money;
    }
    for (const Dec& limit : {whole, in_account_currency(item.head[DBPA::balance])})
        if (limit.compare(owed) < 0)
            owed = limit;
    // An unchanged amount returns the instalment as it was given, without converting it again. A
    // negative one, as from an item in credit, becomes 0.
    return owed.compare(whole) == 0 ? instalment : rules::in_both(owed.sign() < 0 ? Dec() : owed);
}

}
