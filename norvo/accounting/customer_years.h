// A customer's totals by fiscal year. The record keeps two years; a card shows the one that is worked on.
#pragma once

#include "norvo/cards/card.h"

namespace norvo {

void years_to_form(CardLogic& card);
void years_to_card(CardLogic& card);
void clear_years(CardLogic& card);  // in the record: a copy starts without history

// Debit less credit of the previous year.
rules::Dec previous_balance(CardLogic& card);

}
