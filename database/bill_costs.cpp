/*
 * Splits the costs of returned bills among entries by working out the open item anew as of each
 * entry and taking the difference from the one before.
 */
#include "database/bill_costs.h"

#include "database/item_rows.h"
#include "rules/awaited_vat.h"

#include <algorithm>

namespace database {

using rules::Dec;

bool is_entered_return(RecordView<DBRP::Stored> row, RecordView<TBXF::Stored> fixed)
{
    return row[DBRP::entry] != 0 && !row[DBRP::lowers] && is_return_of_bills(row[DBRP::reason], fixed);
}

std::map<std::int32_t, Dec> bill_costs_by_entries(const ItemBills::OpenItem& item,
    std::span<const Filed<DBEF::Stored>> bills, RecordView<TBXF::Stored> fixed,
    const std::function<bool(const ItemBills::Row&)>& carries, std::span<const std::int32_t> entries)
{
    std::map<std::int32_t, Dec> costs;
    // Without an entered return the map stays empty, rather than holding a zero for each entry.
    if (std::ranges::none_of(item.rows, [&](const auto& row) { return is_entered_return(row, fixed); }))
        return costs;
    Dec left;
    for (std::size_t count = 1; count <= entries.size(); ++count) {
        const auto later = entries.subspan(count);
        ItemBills::OpenItem so_far = item;
        // Rows without an entry, or of one not in `entries`, stay in every round, so what they
        // leave counts with the first entry.
        std::erase_if(so_far.rows, [&](const auto& row) {
            return row[DBRP::entry] != 0 && std::ranges::find(later, row[DBRP::entry]) != later.end();
        });
        const Dec now = ItemBills(so_far, bills, fixed, carries).costs_left();
        // Costs left of 5 and then 2 give 5 and -3.
        costs[entries[count - 1]] = now - left;
        left = now;
    }
    return costs;
}

Dec without_bill_costs(const Dec& money, const Dec& costs)
{
    return money + rules::no_more_than(-money, costs);
}

}
