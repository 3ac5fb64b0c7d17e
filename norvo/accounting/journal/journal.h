// The journal's card and list, for the area's tables.
#pragma once

#include "kt4/base/date.h"

#include <cstdint>
#include <memory>

namespace norvo {

class CardLogic;
struct ListLogic;

std::unique_ptr<CardLogic> new_journal_card();
void open_entry_card(std::int32_t number);  // beeps where there is none to be shown
void journal_list(ListLogic& list);
void items_lookup(ListLogic& list);  // those of the customer or supplier that the card is about
void entry_reasons_lookup(ListLogic& list);
void entry_parties_lookup(ListLogic& list);
void entry_accounts_lookup(ListLogic& list);
void collection_reasons_lookup(ListLogic& list);

// The last day of the month in whose settlement a stored sales document counts, where that isn't its own; 0:
// it is. The rooms of sales install it.
inline DayNumber (*vat_date_of_document)(std::int32_t document) = nullptr;

std::int32_t NextPNRegNum();  // a proposal: the write gives the number

}
