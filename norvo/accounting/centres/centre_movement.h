// The allocations of a journal entry are kept as one movement of the centres, in which costs are below 0.
#pragma once

#include "norvo/accounting/centres/allocation.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/reasons.h"
#include "records/DBMC.h"
#include "records/DBRB.h"

#include <compare>
#include <map>
#include <span>

namespace norvo {

using CentreMovement = WholeCard<DBMC::Stored, DBRB::Stored>;

// Where an account stands in an entry. Only general rows have a second one, their credit.
struct EntryPlace {
    int row = 0;  // from 1, as the card states them
    int side = DBRB::first_account;
    auto operator<=>(const EntryPlace&) const = default;
};
using Allocations = std::map<EntryPlace, Allocation>;

// Of a row in the ledger. What no card states has row 0: the party's own, the cash of takings, the VAT's.
EntryPlace place_on_card(database::EntryHead head, RecordView<DBRN::Stored> row, int side);

Booking booking_at(const JournalEntry& entry, EntryPlace place);
// Of a VAT line the centres bear the taxable, and what a buyer can't deduct.
rules::Dec amount_to_allocate(const VatRow& line, const Reason& reason);

// Of a stored entry, with the signs of its card.
Result centriCR2dds(const JournalEntry& entry, Allocations& allocations);
// They take the place of what the entry had; without any share it is left without a movement.
Result manage_pn2movcentricr(const JournalEntry& entry, const Allocations& allocations);
// Of an entry that a program has just written: its costs and revenues, by the templates of their accounts.
// Nothing where the company keeps no centres at its date.
Result dfpn2movcentricr(const JournalEntry& entry);
// Of an entry that was changed as a whole, and not on its card. `shares` are those that came with it, by the
// rows that it had; without any it keeps its own. They follow their rows, and keep their percentage of a new
// amount, also where that was stored before they came again; another account is allocated anew. Others that
// don't make up their amount are refusal::centres_incomplete.
// A copy has those of its original, which is `before` it.
Result follow_changed_entry(
    const JournalEntry& before, const JournalEntry& entry, std::span<const Record<DBRB::Stored>> shares);
// Whether the stored entry is divided so already.
bool has_shares(
    const JournalEntry& before, const JournalEntry& entry, std::span<const Record<DBRB::Stored>> shares);

// A movement's head, from the entry.
void fill_mc_head_from_pn(RecordRef<DBMC::Stored> head, const JournalEntry& entry);
std::int32_t get_mcnumint_from_pnnumint(std::int32_t entry);  // the movement made of it, or 0
Result kill_movcori_from_numint(std::int32_t movement);       // removes a movement for good

}
