// What the rows of an open item, or of an entry that names it, do to what its party owes.
#pragma once

#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/TBXF.h"
#include "rules/account_code.h"
#include "rules/money.h"

#include <map>
#include <span>

namespace database {

// What a customer owes more, or is owed more to a supplier, by these two amounts on his account.
inline rules::Dec raised_by(std::string_view party, const rules::Dec& debit, const rules::Dec& credit)
{
    return rules::account_kind(party) == rules::AccountKind::customer ? debit - credit : credit - debit;
}

// A bill is only a promise of money.
inline bool is_transfer_of_bills(const std::string& reason, RecordView<TBXF::Stored> fixed)
{
    return !reason.empty() && (reason == fixed[TBXF::FXGC] || reason == fixed[TBXF::direct_debit_reason]);
}

// What an item's rows have taken off it, by their entries. 0 is the money that no entry tells: typed on its
// card, or of a printed journal.
template <class Rows>
std::map<std::int32_t, rules::Dec> money_by_entries(Rows&& rows_of_item, RecordView<TBXF::Stored> fixed)
{
    std::map<std::int32_t, rules::Dec> paid;
    for (const auto& row : rows_of_item) {
        if (row[DBRP::entry] == 0 && is_transfer_of_bills(row[DBRP::reason], fixed))
            continue;
        const rules::Dec amount = rules::in_account_currency(row[DBRP::amount]);
        rules::Dec& sum = paid[row[DBRP::entry]];
        sum = row[DBRP::lowers] ? sum + amount : sum - amount;
    }
    return paid;
}

// What of an item's payment were bills, or came back as such: their VAT falls due with the money. Of an entry
// between accounts, whose rows without a second account go by the others of their kind.
rules::Dec paid_by_bills(const std::string& reason, std::span<const Record<DBRN::Stored>> rows,
    const std::string& party, const std::string& reference, const rules::Dec& paid,
    RecordView<TBXF::Stored> fixed);

}
