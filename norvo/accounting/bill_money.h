// Money that a bank pays for bills. Its rows have no customer: where VAT waits for it, each names the invoice
// that its bill was drawn for.
#pragma once

#include "database/item_bills.h"
#include "database/item_rows.h"
#include "norvo/accounting/journal_entry.h"
#include "records/DBFD.h"
#include "records/DBRP.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace norvo {

bool collects_bills(const std::string& debit_account, const std::string& credit_account);

// Sales whose VAT still waits, or waited until this stored entry, unless its number is 0, brought their
// money.
std::vector<Filed<DBFD::Stored>> invoices_awaiting_money(std::int32_t entry);
// Those whose bills were carried to the account, and wait for more than the `money` that is being entered, by
// the references of their items. Each is looked up: who only asks whether there are some needn't know all.
std::vector<Filed<DBFD::Stored>> invoices_awaiting_money_on(const std::string& account, std::int32_t entry,
    std::map<std::string, rules::Dec> money = {}, std::size_t at_most = SIZE_MAX);
// What the account still holds of these items' bills, without the entry unless its number is 0. An item is
// missing where no row tells which ones were carried there.
std::map<std::string, rules::Dec> bills_left_on(
    const std::string& account, const std::set<std::string>& references, std::int32_t entry);
// Whether the row of an open item has carried its bills to their account, under any reason.
bool carries_bills(RecordView<DBRP::Stored> row);
// The day of its entry: the row itself may have that of the invoice that it pays.
DayNumber came_on(RecordView<DBRP::Stored> row);
// The item must stay as it is meanwhile.
database::ItemBills bills_of(const database::ItemBills::OpenItem& item);
// The open item of the only sale that money from the account can be for: its VAT waits, and no other bills
// are left there. Else nothing. What the stored entry has taken doesn't count, unless its number is 0.
std::string only_item_on(const std::string& account, std::int32_t entry);
// Money on the account of bills that names no invoice, and has or could have come for this item's.
database::UnnamedMoney unnamed_money_on(
    const std::string& account, const std::string& party, const std::string& reference);
// Whether money that names no invoice could have come for this item's bills, or for others on their account.
bool may_have_unnamed_money(const std::string& party, const std::string& reference);
// The card of deferred VAT of the sale with this open item, 0 if its VAT doesn't wait, or why it can't be
// told. A stored entry, unless its number is 0, goes on collecting for the one that it has.
Result invoice_of_bill(const std::string& reference, std::int32_t entry);

// What the entry has carried to each account of bills.
std::map<std::string, rules::Dec> carried_to_bills(const JournalEntry& entry);
// Whether bills that the entry has carried to their account were paid: they are marked so, or money of their
// amount has come that is nobody else's.
bool carries_collected_bills(const JournalEntry& entry);
// Whether one has come back by another entry, so that without this one its invoice owes more than its total.
bool carries_returned_bills(const JournalEntry& entry);

}
