#include "norvo/accounting/bills_at_bank.h"

#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "rules/money.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <set>
#include <tuple>

namespace norvo {

using rules::Dec;

std::vector<PartOfBill> parts_of(RecordView<DBEF::Stored> bill)
{
    using namespace DBEF::Document;
    std::vector<PartOfBill> parts;
    Dec sum;
    for (const auto& place : DBEF::document) {
        const auto document = bill[place];
        const std::string item = database::item_reference(document[date], document[reference]);
        if (document.blank(reference)
            || std::ranges::find(parts, item, &PartOfBill::reference) != parts.end())
            continue;
        const auto found = find_record(database::item_key(bill[DBEF::party], item));
        if (!found)
            return {};
        parts.push_back({item, rules::in_account_currency(database::instalment_in_bill(bill, found))});
        sum = sum + parts.back().amount;
    }
    return sum == rules::in_account_currency(bill[DBEF::amount]) ? parts : std::vector<PartOfBill>();
}

bool was_sent(RecordView<DBEF::Stored> bill)
{
    return bill[DBEF::definitive] || bill[DBEF::in_list];
}

// Those that fall due last are added first.
static void add(BillsTogether& together, const std::vector<PartOfBill>& parts)
{
    for (const PartOfBill& part : parts) {
        const auto known = std::ranges::find(together.parts, part.reference, &PartOfBill::reference);
        if (known == together.parts.end())
            together.parts.insert(together.parts.begin(), part);
        else
            known->amount = known->amount + part.amount;
        together.amount = together.amount + part.amount;
    }
}

// An invoice's bills are paid as they fall due: those that still wait are its last ones.
std::vector<BillsTogether> bills_awaited_on(const std::string& account, DayNumber day, std::int32_t entry)
{
    constexpr int days_before = 90;  // what was due earlier has been paid, or has come back
    std::vector<std::pair<Record<DBEF::Stored>, std::vector<PartOfBill>>> bills;
    std::set<std::string> references;
    for (const auto& bill : scan_from(DBEF::by_due_date(static_cast<DayNumber>(day - days_before))))
        if (!bill[DBEF::unpaid])
            for (const PartOfBill& part : bills.emplace_back(bill, parts_of(bill)).second)
                references.insert(part.reference);
    auto left = bills_left_on(account, references, entry);
    using Which = std::tuple<DayNumber, std::int32_t, DayNumber>;  // due day, list and its date
    std::map<std::pair<std::string, Which>, BillsTogether> together;
    for (const auto& [bill, parts] : bills | std::views::reverse) {
        bool waits = was_sent(bill) && !parts.empty();
        for (const PartOfBill& part : parts) {
            Dec& rest = left[part.reference];
            waits &= part.amount.compare(rest) <= 0;
            rest = rest - part.amount;
        }
        if (!waits)
            continue;
        const DayNumber due = bill[DBEF::due], listed = bill[DBEF::list_date];
        const std::int32_t list = bill[DBEF::list_number];
        std::set<Which> groups {{due, 0, 0}, {0, list, listed}, {due, list, listed}};
        groups.erase(Which());  // of no list
        for (const Which& which : groups) {
            BillsTogether& same = together[{bill[DBEF::our_bank], which}];
            same.bank = bill[DBEF::our_bank];
            same.due = std::get<0>(which);
            add(same, parts);
        }
    }
    std::vector<BillsTogether> all;
    std::ranges::copy(together | std::views::values, std::back_inserter(all));
    return all;
}

}
