// Money that a customer or supplier has on account: no invoice has had it.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "norvo/prints/range.h"

#include <map>
#include <string>
#include <string_view>

namespace norvo {

// The description of its row in the entry with which a year's closing opens the accounts.
inline constexpr std::string_view money_in_opening = "In acconto";

// What has moved a party's account beside its items. An opening has rows of everybody: whoever asks for one
// party after the other keeps this, and reads it whole for the first of them alone.
class EntriesWithoutItem {
public:
    std::vector<JournalEntry> of(const std::string& party);

private:
    std::map<std::int32_t, Record<DBPN::Stored>> openings;
};

// As far as entries have brought it, `without` what this stored entry did.
rules::Dec money_on_account(const std::string& party, const JournalEntry& without);
rules::Dec money_on_account(
    const std::string& party, const JournalEntry& without, EntriesWithoutItem& entries);
// By their codes, read once for a whole list; who has none isn't there. The bounds are the beginnings of
// codes. Of some days it is what came then and was still there on the last one.
std::map<std::string, rules::Dec> money_on_account(
    const Range<std::string>& parties, const Range<DayNumber>& days = {});
std::map<std::string, rules::Dec> money_on_account_of_previous_year();
// The part of it that pays what is open. The rest was paid for orders, and waits for their invoices.
rules::Dec free_to_set_off(const std::string& party, const rules::Dec& money);
rules::Dec money_to_set_off(const std::string& party, const JournalEntry& without);
rules::Dec money_to_set_off(const std::string& party, EntriesWithoutItem& entries);
// What a customer has paid for orders, as far as no invoice has taken it off. The rooms of sales install it.
inline rules::Dec (*paid_for_orders)(const std::string& customer) = nullptr;
// What his invoices have taken off, as long as their items ask for it. That of `item` doesn't count.
inline rules::Dec (*taken_off_by_invoices)(const std::string& customer, const std::string& item) = nullptr;
// What the stored entry itself gave back was there before it.
bool has_money_on_account(const std::string& party, const JournalEntry& stored);
// Whether less would be left there than open items have already been paid with: the schedule would ask for
// too little. An empty `after` deletes the entry, an empty `before` is none.
bool overdraws_account(const JournalEntry& before, const JournalEntry& after);
// For who has just invoiced the item: how money that came before it is set off, as it would be paid twice.
// Empty where there is none, or the item owes nothing.
std::string how_to_set_off(const std::string& party, const std::string& item);
// The same where the item was collected in cash at once: that money may have been for it, or for what he buys
// next. Empty where his other items ask for it.
std::string how_to_correct_cash(const std::string& party, const std::string& item);
// For who is about to invoice him: what he has paid before can still stand on the invoice, in whose currency
// it is told.
std::string how_to_take_off(const std::string& party, const rules::LireEuro& rates);

}
