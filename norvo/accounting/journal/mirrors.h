// Purchases whose VAT the buyer owes go into a sales register too, under a fixed reason and customer: those
// within the European Union, those under reverse charge, and self-invoices.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "records/TBXF.h"

namespace norvo {

// When the purchase has been written, changed or deleted: nothing is before the first, or after the last.
// Answers the number of a mirror that was written; 0 where none is due, or the fixed codes name no reason for
// it. A mirror that somebody has changed since is his: it stays, and the answer is a refusal.
Result update_mirror(const JournalEntry& before, const JournalEntry& after);
// The same in the transaction that saves the purchase: why that is refused, too. Else `updated` is what
// update_mirror has answered.
Result carry_into_mirror(const JournalEntry& before, const JournalEntry& after, Result& updated);
std::int32_t mirror_of_purchase(const JournalEntry& purchase);  // its number, or 0
bool needs_mirror(const JournalEntry& entry);
// Whether this is the integration of a document that another entry has integrated already. It needn't name
// its supplier: of two with one number and day the amount tells whose it is.
bool is_integrated_already(const JournalEntry& integration);

// Whether its reason was that fixed one when it was typed: the mark says so, but for earlier versions'
// entries.
bool has_fixed_reason(database::EntryHead entry, const Bit<DBPN::Stored>& mark,
    const TypedField<TBXF::Stored, std::string>& reason);

}
