// What a journal entry with a payee does to his fees: an invoice becomes a fee for each of its instalments, a
// payment marks as paid those that it covers.
#pragma once

#include "database/fee_item.h"
#include "norvo/accounting/fees/fee.h"
#include "norvo/accounting/journal_entry.h"
#include "records/DBPA.h"
#include "records/DBRP.h"

#include <set>
#include <string>
#include <vector>

namespace norvo {

bool forn_is_perc(std::string_view code);  // a supplier whose card says so
// A payment to him may pay some, also once he is no payee any more.
bool has_open_fees(std::string_view supplier);
bool names_payee(database::EntryHead entry);
// Whether one has come into a saved entry, which may then make or pay fees: what it had made for another went
// with him.
bool names_new_payee(const JournalEntry& before, const JournalEntry& saved);
// Whether it pays items whose fees are all marked as paid: there is nothing left to ask.
bool has_paid_its_fees(const JournalEntry& payment);
bool has_payees_on_both_sides(const JournalEntry& entry);  // of one row
Result set_percipienti_pnflags(std::int32_t entry);        // it names no payee any more

// ---- Registering

struct FeeProposal {
    Fee fee;
    std::string terms;

    bool operator==(const FeeProposal&) const = default;
};
// Of an invoice, or of a general entry of one row.
FeeProposal move_data_in_genpe(const JournalEntry& entry);
// For the transaction that writes what a person has completed. Where a colleague has corrected the entry
// since, the fee is proposed anew, and the answer is rows_changed; where he has deleted it, key_not_found.
Result follow_entry(FeeProposal& proposal);
// The gross fee is shared by the terms, and what goes with it in proportion.
std::vector<Fee> fees_by_instalment(const Fee& whole, std::string_view terms);
Result pn2pe_write(std::vector<Fee> fees);  // all, or none

// ---- Paying

struct OpenFee {
    Fee fee;
    bool has_item = false;  // of its invoice, whose payments then tell whether it is covered
    bool covered = false;
    rules::Dec begun;               // how much of its gross they pay, where they don't cover it
    DayNumber paid_on = 0;          // by those payments
    std::int32_t paying_entry = 0;  // on account: 0 is the entry that is asked about

    bool operator==(const OpenFee&) const = default;
};
struct FeePayment {
    std::int32_t entry = 0;
    DayNumber date = 0;
    rules::LireEuro total;  // that the entry pays to payees
    std::vector<OpenFee> fees;

    bool operator==(const FeePayment&) const = default;
};
Result fees_paid_by(const JournalEntry& entry, FeePayment& payment);
// As for a proposal; fees that he has changed count, too.
Result follow_entry(FeePayment& payment);
// Its invoice's open item, also when another document was typed on its card. A credit note's is that of the
// invoice which it names.
std::string item_of_fee(RecordView<DBPM::Stored> fee);
using database::Withheld;
Withheld withheld_from_item(RecordView<DBPA::Stored> item);  // by all fees of its invoice
// The same for many items of a party, whose fees are read once.
class FeesOfParty {
public:
    explicit FeesOfParty(const std::string& party);
    Withheld withheld_from(RecordView<DBPA::Stored> item) const;

private:
    std::vector<std::pair<std::string, Record<DBPM::Stored>>> fees;  // by the items of their invoices
};
// Whether an amount that a payee's rows take to an account is withheld from her, and not her money.
bool is_withheld(const std::string& account, const rules::Dec& amount, const Withheld& withheld);
bool is_tax_offices_own(const std::string& account);  // where the taxes withheld wait
rules::Dec withheld_for(const std::string& account, const Withheld& withheld);  // taxes, or contributions
// Whether a row takes either there from a payee: that leaves her item under any reason.
bool carries_withholding(const std::string& debited, const std::string& credited);
// How much of what was paid on their items payees have got, once `entry` is stored as it is being typed.
database::MoneyOfPayees money_of_payees(const database::StoredEntry& entry);
// What of an item's balance has yet to be carried there. Less than nothing where the tax office got more than
// a credit note, or a correction, has left to withhold. The balance may be that without an entry, which then
// has carried nothing either.
rules::Dec still_withheld(
    RecordView<DBPA::Stored> item, const Withheld& withheld, std::int32_t without_entry = 0);
// What entries have taken there without naming an item, while items still wait for it: it stands on the
// payee's account, and isn't money that she has had.
rules::Dec carried_beside_items(const std::string& party);
// What of an item's balance is for the payee: not what is `withheld` from its fees, until only that is left.
// It has the other sign where he has to give money back, though more than that is withheld.
rules::Dec payable_to_payee(
    RecordView<DBPA::Stored> item, const Withheld& withheld, std::int32_t without_entry = 0);
rules::Dec payable_to_payee(const rules::Dec& balance, const rules::Dec& still_withheld);
// What a row that pays from this balance takes, when so much of it is `payable` to him. From one who has to
// give money back, only what is withheld leaves, for the account where it waits for the tax office.
rules::Dec paid_to(const std::string& account, const rules::Dec& balance, const rules::Dec& payable);
// The items of these fees' invoices that owe nothing but what is withheld: an entry has yet to carry that to
// the account from which the tax office is paid.
std::vector<std::string> items_with_withholding(const std::vector<std::int32_t>& fees);
// Payments on account that had come before these fees, and cover some of them. What each of them pays is
// asked.
std::set<std::int32_t> earlier_payments_of(const JournalEntry& fees);
// A fee that the payments of its item don't cover follows the entry that pays it on account.
Result mark_fee_paid(const OpenFee& open, DayNumber day, std::int32_t entry);
// Of a fee that is paid in parts, the tax is due by the day of each: what is left becomes a fee of its own.
std::vector<Fee> parts_of_begun(const OpenFee& open);  // what was paid, and the rest
Result mark_part_paid(const OpenFee& open, DayNumber day);
// A payment that was typed after later ones pays the first part: its tax is due by its own day.
void share_by_days(const FeePayment& payment);

}
