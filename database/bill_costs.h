// What banks charge with the bills that come back. A customer owes it in his open item, but it is no part of
// the invoice: none of its VAT falls due with that money.
#pragma once

#include "database/item_bills.h"

#include <map>
#include <span>

namespace database {

// By the entries that have charged the costs (above 0) or brought their money (below), of these, which stand
// in the order in which they count. Those of entries that went with their year aren't told apart.
std::map<std::int32_t, rules::Dec> bill_costs_by_entries(const ItemBills::OpenItem& item,
    std::span<const Filed<DBEF::Stored>> bills, RecordView<TBXF::Stored> fixed,
    const std::function<bool(const ItemBills::Row&)>& carries, std::span<const std::int32_t> entries);

// Whether an entry has brought a bill back.
bool is_entered_return(RecordView<DBRP::Stored> row, RecordView<TBXF::Stored> fixed);

// What of an entry's money is the invoice's.
rules::Dec without_bill_costs(const rules::Dec& money, const rules::Dec& costs);

}
