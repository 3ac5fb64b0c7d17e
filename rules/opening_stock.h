// What a year's stock begins with: last year's closing stock, but where a person has typed an opening stock.
#pragma once

#include "rules/stock.h"

namespace rules {

using DepositBits = std::uint64_t;  // one for each deposit

// A deposit that has its opening stock, typed or carried over, gets no other from last year: those that have
// one, in this year's stock or in its consolidated part. All of our own where it isn't known.
enum class Part { live, consolidated };
DepositBits opened_deposits(RecordView<DBMG::Stored> article, Part part);
void set_opened_deposits(RecordRef<DBMG::Stored> article, Part part, DepositBits opened);
void forget_opened_deposits(RecordRef<DBMG::Stored> article);
DepositBits deposit_opened_by(const Movement& movement);  // 0: none
DepositBits deposits_with_goods(StockView stock);

// What a person has typed there doesn't follow last year's corrections, also once it is consolidated.
bool is_typed_opening(RecordView<DBMG::Stored> article, int deposit);
void keep_typed_opening(RecordRef<DBMG::Stored> article, DepositBits opened);  // as it is consolidated

// What last year leaves to this one, in the warehouse whose article that is. As long as the settings say that
// it isn't carried over, this year's stock goes on with it: see stock_on_hand().
Stock stock_to_carry_over(RecordView<DBMG::Stored> article);

}
