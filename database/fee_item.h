// The open item that a payee's fee belongs to, and how much of what is paid on it the payee gets. The rest is
// withheld, and goes to the tax office.
#pragma once

#include "database/entry_facts.h"
#include "records/DBPM.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBCC.h"
#include "rules/fee_payment.h"

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace database {

using OpenItem = WholeCard<DBPA::Stored, DBRP::Stored>;

// The one that the entry opened; a credit note's is that of the invoice which it names.
std::string item_of(const StoredEntry& invoice);

using ReadEntry = std::function<std::optional<StoredEntry>(std::int32_t number)>;
// That of its invoice, also when another document was typed on its card, or the invoice went with its year.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read);

struct PayeesItem {
    std::string party;
    std::string reference;
    auto operator<=>(const PayeesItem&) const = default;
};

// Taxes and contributions that the payee doesn't get, by the fees of an item's invoice.
struct Withheld {
    rules::Dec by_invoice;
    rules::Dec left;           // by credit notes on it
    rules::Dec contributions;  // a part of it

    Withheld operator+(const Withheld& other) const;
    Withheld operator-() const;
};
Withheld withheld_by(RecordView<DBPM::Stored> fee);

// How a posting or a program reads the books.
struct FeeBooks {
    ReadEntry entry;
    std::function<Record<TBCC::Stored>(const std::string& code)> reason;
    std::function<Record<DBSK::Stored>(const std::string& code)> account;
    // Of the balance sheet, on which the group's accounts stand.
    std::function<std::set<std::string>(const std::string& group)> lines_of_group;
    // Those that have the account in a row.
    std::function<std::set<std::int32_t>(const std::string& account)> entries_with;
    std::function<bool(const std::string& account)> is_payee;  // or was one
    std::function<std::optional<OpenItem>(const PayeesItem& item)> item;
    std::function<Withheld(const PayeesItem& item)> withheld;
    std::string vat_account;  // of sales
};

// As they will be once the entry is stored under its number. Without rows it is gone from there.
FeeBooks with_entry(FeeBooks books, const StoredEntry& entry);

// Whether an amount that an entry takes from a payee goes where what is withheld waits until the tax office,
// or the institute that gets the contributions, is paid.
bool is_withheld(
    const std::string& account, const rules::Dec& amount, const Withheld& withheld, const FeeBooks& books);

// Whether the balance sheet has the account beside that of the VAT, so that it can be no other debt.
bool is_tax_offices_own(const std::string& account, const FeeBooks& books);

// What is withheld for an account: contributions where the debts to their institutes are, taxes beside the
// VAT.
rules::Dec withheld_for(const std::string& account, const Withheld& withheld, const FeeBooks& books);

// Whether a row of a general entry takes a payee's money to one of them. What is withheld leaves the item
// that the row names, also under a reason that moves none.
bool carries_withholding(const std::string& debited, const std::string& credited, const FeeBooks& books);

struct PayeesMoney {
    std::vector<rules::PaymentMade> payments;    // what the payee has got, or a credit note has taken off
    std::map<std::int32_t, rules::Dec> carried;  // to the tax office, by entries: never more than is withheld
    rules::Dec carried_untold;                   // by rows of the item that have lost their entry
    rules::Dec carried_in_all;  // with what went there beyond the withholding, as once that is lowered
    Withheld withheld;
};
// One rule tells whose the money is. What an item's rows take to the tax office's account, or to the
// institute that gets the contributions, is its withholding, up to what its fees withhold; all else is the
// payee's. Where each side of an entry has rows of its own, they don't say from which invoice that was taken:
// then the invoices that it pays share it, by what each has still withheld.
PayeesMoney money_of_payee(const PayeesItem& item, const Withheld& withheld, const FeeBooks& books);

// The same of what an entry pays the party on account, for fees that have no item.
rules::Dec carried_on_account(const StoredEntry& entry, const std::string& party,
    const std::vector<Record<DBPM::Stored>>& fees, const FeeBooks& books);

struct PaidBy {
    std::int32_t entry = 0;
    DayNumber day = 0;

    bool operator==(const PaidBy&) const = default;
};
// The payment on account that covers each of a payee's fees, none of which has an item; blank where none
// does.
std::map<std::int32_t, PaidBy> fees_paid_on_account(
    const std::string& party, std::vector<Record<DBPM::Stored>> fees, const FeeBooks& books);

// The same for many items, while what the books say of them stays. Those that share what an entry has
// carried, and on through their other entries, are worked out once, together.
class MoneyOfPayees {
public:
    explicit MoneyOfPayees(FeeBooks books);

    const PayeesMoney& of(const PayeesItem& item);  // nothing where the party is no payee
    // Those of payees among the items, and all that share with one of them.
    std::set<PayeesItem> sharing_with(const std::set<PayeesItem>& items);

private:
    using Group = std::map<PayeesItem, PayeesMoney>;
    const Group& group_of(const PayeesItem& item);

    const FeeBooks books;
    std::map<PayeesItem, std::shared_ptr<Group>> groups;
};

}
