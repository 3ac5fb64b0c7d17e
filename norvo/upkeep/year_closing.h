// The previous year's end: its balances open the accounts of this one, and its journal entries go. They stay
// in a copy of the archive, which opens like any other.
#pragma once

#include "kt4/base/error.h"

#include <string>

namespace norvo {

class Job;

struct ClosingOutcome {
    Result result;      // refusal::previous_year_movements when the year still has cards that can't go
    std::string words;  // what keeps it open, or where its entries are
    bool offers_copy = false;
};

// All or nothing, for who is alone in the archive. Documents and movements go before, by their own jobs;
// entries only once their journal is definitive and their VAT year closed.
ClosingOutcome close_previous_year(Job& job);

// Before a person deletes documents and movements: a copy of the archive with both years, if he wants it.
void offer_copy_of_year(const std::string& question);

}
