// What a year's stock begins with: last year's closing stock, but where a person has typed an opening stock.
#pragma once

#include "rules/stock.h"

namespace rules {

// A deposit that has its opening stock, typed or carried over, gets no other from last year. A bit for each
// that has one, in this year's stock or in its consolidated part; all where it isn't known.
enum class Part { live, consolidated };
std::uint32_t opened_deposits(RecordView<DBMG::Stored> article, Part part);
std::uint32_t deposit_opened_by(const Movement& movement);  // 0: none

// What last year leaves to this one, in the warehouse whose article that is. As long as the settings say that
// it isn't carried over, this year's stock goes on with it: see stock_on_hand().
Stock stock_to_carry_over(RecordView<DBMG::Stored> article);

}
