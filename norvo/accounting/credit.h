// What a customer still owes where bills collect it. Until a bill is carried to the portfolio it stands
// beside the open item of its invoice: both are the same money.
#pragma once

#include "database/filed.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "records/DBCF.h"
#include "records/DBEF.h"

#include <map>
#include <vector>

namespace norvo {

bool still_asks(RecordView<DBEF::Stored> bill);  // for its money: it is neither paid nor back

class PartysBills {
public:
    explicit PartysBills(const std::string& party);

    // Of the bills that wait for their money, the part that the balances of open items have too.
    rules::Dec also_in_items() const;
    // What each of these bills has beside the items, by its number: the first ones were carried over first.
    std::map<std::int32_t, rules::Dec> beside_items() const;
    // What is left for each bill to collect, by its number. Payments settle the first instalments, and so do
    // the credit notes that are still open, once they cover what he owes without bills. A bill whose invoice
    // has no open item is believed, and so is one that came back; one that is paid isn't there.
    std::map<std::int32_t, rules::Dec> still_due(EntriesWithoutItem& entries) const;
    // How much of a new credit note he pays all the same: the bank has bills of his that aren't due yet, and
    // collects them whole, and he owes too little else.
    rules::Dec collected_beyond(const rules::Dec& credited) const;

private:
    struct Item {
        rules::Dec still_asked() const { return waiting - came_back; }
        rules::Dec beside_bills() const { return balance + in_portfolio - still_asked(); }

        rules::Dec waiting;          // of all bills that aren't paid
        rules::Dec came_back;        // of these: he owes it without a bill, or another one asks for it
        std::int32_t open_item = 0;  // its number; 0: there is none
        rules::Dec balance;
        rules::Dec in_portfolio;  // what those have taken off the balance
        rules::Dec unbilled;      // that he owes without a bill
    };

    void take_back_settlement(RecordView<DBEF::Stored> bill);
    rules::Dec owed_without_item(RecordView<DBEF::Stored> returned) const;
    rules::Dec credit(EntriesWithoutItem& entries) const;
    std::map<std::int32_t, rules::Dec> due_by_invoices() const;
    rules::Dec settle(std::map<std::int32_t, rules::Dec>& due, rules::Dec left) const;

    std::string party;
    std::vector<Filed<DBEF::Stored>> bills;  // by due date
    std::map<std::string, Item> items;       // by their references
};

// The money of bills that are marked as paid, while their open items still ask for it. What he has on account
// may be the same.
rules::Dec paid_without_entry(const std::string& party, const rules::Dec& on_account);

// The credit limit less all that the customer owes or hasn't been invoiced for. What he has paid on account
// is in no item, and he owes so much less.
rules::LireEuro remaining_credit(RecordView<DBCF::Stored> customer);
rules::LireEuro remaining_credit(RecordView<DBCF::Stored> customer, EntriesWithoutItem& entries);

// The same for an open card, which asks at each of its cells. His bills are read again once the totals on the
// customer's card have moved, or a bill was changed: one that comes back unpaid may leave them as they are.
class RemainingCredit {
public:
    rules::LireEuro of(RecordView<DBCF::Stored> customer);

private:
    Record<DBCF::Stored> customer_before;
    std::int32_t bills_seen = 0;
    rules::LireEuro before;
};

}
