// The costs and revenues of a journal entry, divided among the centres by the templates of their accounts.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "records/DBMC.h"
#include "records/DBRB.h"

namespace norvo {

using CentreMovement = WholeCard<DBMC::Stored, DBRB::Stored>;

struct CentreShare {
    std::string centre;
    rules::Dec percentage;
    rules::Dec value;
};
// By a template's rows; the largest share takes what rounding leaves.
Result splitta_valore_nelle_ripartizioni(
    std::int32_t split, const rules::Dec& amount, std::vector<CentreShare>& shares);

Record<DBMC::Stored> fill_mc_head_from_pn(const JournalEntry& entry);

// Of an entry that a program has just written. Nothing where the company keeps no centres at its date, or no
// template suits any of its accounts.
Result dfpn2movcentricr(const JournalEntry& entry);

std::int32_t get_mcnumint_from_pnnumint(std::int32_t entry);  // the movement made of it, or 0
Result kill_movcori_from_numint(std::int32_t movement);

}
