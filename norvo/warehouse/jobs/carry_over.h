// The end of a warehouse year: what the previous year has left is loaded into the new one, and the inventory
// book goes on to its next year.
#pragma once

#include "database/filed.h"
#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/warehouse/prints/article_history.h"

namespace norvo {

std::int32_t carry_over_obstacle(DayNumber date);  // 0, or why it can't be made on that day
// Articles whose opening stock was typed by an earlier version don't say in which deposits it lies: their
// movements tell. In the caller's transaction, before last year's stock is taken over.
Result find_opened_deposits();
Result find_opened_deposits(Filed<DBMG::Stored>& article, ArticleHistory& history);  // and stores it
// In the caller's transaction: the inventory book goes on to the year after it.
Result close_inventory_of_last_year();
// A full book that a year is missing from has none for the open one: before that is read or written there.
Result make_room_in_inventory_book();
// All or nothing. Answers how many movements it wrote.
Result fineanno(DayNumber date);

}
