// What the card of a normal article shows of its stock, in the session's warehouse and year. Only movements
// change it; the card keeps no more than the second quantity of each deposit.
#pragma once

#include "kt4/base/date.h"

#include <string_view>

namespace norvo {

class CardLogic;
class Rules;

void stock_rules(CardLogic& card, Rules& r);
void show_stock(CardLogic& card);           // from its record; a new card has none
void show_average_markup(CardLogic& card);  // in the currency that is shown
void keep_counted(CardLogic& card);         // into its record

// Whether a movement of that day or a later one has the article. Its opening stock is none: whoever finds out
// later that it has lots corrects that.
bool used_in_dbmv_before_date(std::string_view article, DayNumber date);

}
