// What the rows of an open item, or of an entry that names it, do to what its party owes.
#pragma once

#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/TBXF.h"
#include "rules/account_code.h"
#include "rules/money.h"

#include <cstdlib>
#include <map>
#include <set>
#include <span>
#include <vector>

namespace database {

// What a customer owes more, or is owed more to a supplier, by these two amounts on his account.
inline rules::Dec raised_by(std::string_view party, const rules::Dec& debit, const rules::Dec& credit)
{
    return rules::account_kind(party) == rules::AccountKind::customer ? debit - credit : credit - debit;
}

// What a row of an open item has added to it.
inline rules::Dec raised_by_row(RecordView<DBRP::Stored> row)
{
    const rules::Dec amount = rules::in_account_currency(row[DBRP::amount]);
    return row[DBRP::lowers] ? -amount : amount;
}

// Whether a bill has made the row when it was marked as paid or unpaid. In older ones only the document says
// so. The number is negative once the bill's money was entered and that entry has let go of the item.
inline bool is_of_bill(RecordView<DBRP::Stored> row, std::int32_t bill)
{
    return row[DBRP::bill] != 0 ? std::abs(row[DBRP::bill]) == bill
                                : row[DBRP::entry] == 0 && row[DBRP::document] == std::to_string(bill);
}

// Whether an entry was there before the mark that says whose bill it is about: it stands without that.
inline bool is_named_by_mark(RecordView<DBRP::Stored> row)
{
    return row[DBRP::bill] != 0 && row[DBRP::entry] != 0 && row[DBRP::entry] <= row[DBRP::last_entry];
}

// The bill whose mark as paid or unpaid has made the row, before its money was entered; 0: none. Earlier
// versions tell it of one that came back by reason and document, which counts while its item is open.
std::int32_t marked_bill(
    RecordView<DBRP::Stored> row, RecordView<DBPA::Stored> item, RecordView<TBXF::Stored> fixed);

// Promissory notes leave their item when they are written, under this reason.
inline constexpr const char* reason_of_notes = "VP";
inline bool is_left_by_note(RecordView<DBRP::Stored> row, std::int32_t note)
{
    return row[DBRP::entry] == 0 && row[DBRP::reason] == reason_of_notes && is_of_bill(row, note);
}

// The part of the bill that the item's document has in it; nothing if it was drawn for others.
rules::LireEuro instalment_in_bill(RecordView<DBEF::Stored> bill, RecordView<DBPA::Stored> item);

// A bill is only a promise of money.
inline bool is_transfer_of_bills(const std::string& reason, RecordView<TBXF::Stored> fixed)
{
    return !reason.empty() && (reason == fixed[TBXF::FXGC] || reason == fixed[TBXF::direct_debit_reason]);
}

inline bool is_return_of_bills(const std::string& reason, RecordView<TBXF::Stored> fixed)
{
    return !reason.empty() && reason == fixed[TBXF::SECC];
}

// Where bills stand until their money comes.
std::set<std::string> accounts_of_bills(RecordView<TBXF::Stored> fixed);
bool is_account_of_bills(const std::string& account, RecordView<TBXF::Stored> fixed);

// Money for bills: between their account and another one that is nobody's.
bool collects_bills(const std::string& debited, const std::string& credited, RecordView<TBXF::Stored> fixed);

struct UnnamedMoney {
    std::map<std::int32_t, std::set<std::int32_t>> rows;  // that have brought it, by their entries
    bool is_doubtful = false;                             // more has come, which could be of other bills
};
// Money of this item's bills whose rows don't say so. It is theirs where they were all that the account held
// on that day. The rows are those of the account.
UnnamedMoney unnamed_money_of(const std::string& party, const std::string& reference,
    const std::string& account, std::vector<Record<DBRN::Stored>> rows);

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
