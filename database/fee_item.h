// The open item that a payee's fee belongs to, and whose payments pay it.
#pragma once

#include "database/entry_facts.h"
#include "records/DBPM.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBCC.h"
#include "rules/fee_payment.h"

#include <functional>
#include <optional>
#include <set>
#include <vector>

namespace database {

// The one that the entry opened; a credit note's is that of the invoice which it names.
std::string item_of(const StoredEntry& invoice);

using ReadEntry = std::function<std::optional<StoredEntry>(std::int32_t number)>;
// That of its invoice, also when another document was typed on its card, or the invoice went with its year.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read);

struct PayeesItem {
    std::string party;
    std::string reference;
    rules::Dec total;  // the whole invoice
    rules::Dec withheld;
};
PayeesItem payees_item(RecordView<DBPA::Stored> item, const rules::Dec& withheld);

// How a posting or a program reads the books.
struct FeeBooks {
    ReadEntry entry;
    std::function<Record<TBCC::Stored>(const std::string& code)> reason;
    std::function<Record<DBSK::Stored>(const std::string& code)> account;
    // Those that have the account in a row.
    std::function<std::set<std::int32_t>(const std::string& account)> entries_with;
    std::function<bool(const std::string& account)> is_payee;         // or was one
    std::function<rules::Dec(const PayeesItem& item)> contributions;  // a part of what its fees withhold
    std::string vat_account;                                          // of sales
};

// Whether an amount of a payee's item goes where what is withheld waits until the tax office is paid.
bool is_for_tax_office(
    const std::string& account, const rules::Dec& amount, const rules::Dec& withheld, const FeeBooks& books);
// What the entry has taken there from the item, or to the institute that gets the contributions.
rules::Dec carried_to_tax_office(const StoredEntry& entry, const PayeesItem& item, const FeeBooks& books);
// What of that is still to be carried, once the others have: the withholding may have been lowered since, and
// what goes beyond it counts as paid.
rules::Dec take_withheld(rules::Dec& left, const rules::Dec& carried);
// Which of the amounts that have lowered the item went there, when no entry tells it any more. `left` is what
// the others leave of the withholding, `total` the whole invoice.
std::vector<rules::Dec> carried_by_untold(const std::vector<rules::Dec>& untold, const rules::Dec& left,
    const rules::Dec& withheld, const rules::Dec& total);

struct PayeesMoney {
    std::vector<rules::PaymentMade> payments;  // what the payee has got, or a credit note has taken off
    rules::Dec carried_untold;  // to the tax office, by rows of the item that have lost their entry
};
PayeesMoney money_of_payee(RecordView<DBPA::Stored> item, const std::vector<Record<DBRP::Stored>>& rows,
    const rules::Dec& withheld, const FeeBooks& books);

}
