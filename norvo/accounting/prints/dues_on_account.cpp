/*
 * Spreads the money a party has on account over his open instalments, the earliest due first. The
 * constructor keeps what is free to set off; dues_of shares it out when asked about another party
 * than last time and holds the result in paid, for that one party only. Callers do best to go
 * party by party, or the sharing is repeated.
 */
#include "norvo/accounting/prints/dues_on_account.h"

#include "norvo/accounting/journal/money_on_account.h"
#include "rules/bounds.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace norvo {

DuesOnAccount::DuesOnAccount(std::map<std::string, rules::Dec> on_account)
    : money(std::move(on_account))
{
    for (auto& [party, left] : money)
        left = free_to_set_off(party, left);
}

void DuesOnAccount::share_out(const std::string& party, rules::Dec money)
{
    struct Due {
        DayNumber day;
        std::int32_t item;
        std::size_t place;
        rules::Dec amount;
    };
    std::vector<Due> dues;
    PartyBills bills;
    paid.clear();
    for (const auto& item : scan(DBPA::by_document(party))) {
        const std::vector<ItemDue> of_item = dues_to_party(item, bills);
        const std::int32_t number = item[DBPA::number];
        paid[number].resize(of_item.size());
        // Credits count as 0 and take no money, yet keep their place in the item's list.
        for (std::size_t place = 0; place < of_item.size(); ++place)
            dues.push_back({of_item[place].scheduled.due, number, place,
                rules::not_negative(in_account_currency(of_item[place].still_due))});
    }
    std::ranges::stable_sort(dues, {}, &Due::day);
    for (const Due& due : dues) {
        // 500 on dues of 300, 400 and 200 gives 300, 200 and 0; what exceeds the dues is left
        // unassigned.
        const rules::Dec part = rules::lesser(due.amount, money);
        paid[due.item][due.place] = part;
        money = money - part;
    }
}

std::span<const rules::Dec> DuesOnAccount::dues_of(ItemHead item)
{
    const std::string party = item[DBPA::party];
    const auto has = money.find(party);
    if (has == money.end())
        return {};
    if (shared_out != party)
        share_out(shared_out = party, has->second);
    // The span points into paid, so sharing out for the next party ends its use.
    return paid[item[DBPA::number]];
}

rules::Dec DuesOnAccount::paid_of(ItemHead item, std::size_t place)
{
    const auto dues = dues_of(item);
    return place < dues.size() ? dues[place] : rules::Dec();  // else a colleague has just changed it
}

rules::Dec DuesOnAccount::paid_of(ItemHead item)
{
    const auto dues = dues_of(item);
    return std::accumulate(dues.begin(), dues.end(), rules::Dec());
}

}
