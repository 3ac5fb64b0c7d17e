// A physical inventory counts one deposit, or a group of them as one, on one day. What nobody has counted has
// no count, which is not a 0.
#pragma once

#include "rules/stock.h"

#include <span>
#include <string>
#include <vector>

namespace rules {

struct StockCount {
    Deposits deposits;
    DayNumber day = 0;
    Dec counted;
};

// Today; in an old year that year's last day at most.
DayNumber last_day_to_count();

// Those of an article that lie in these deposits and wait for their corrections.
std::vector<StockCount> counts_of(
    RecordView<DBMG::Stored> article, Deposits deposits, StockYear year = year_in_view());
// Those that a count of these deposits takes back: also that of their whole group, once one is counted alone.
std::vector<StockCount> counts_replaced_by(
    RecordView<DBMG::Stored> article, Deposits deposits, StockYear year = year_in_view());
// A group is counted where its goods are at hand. What is on trial with a customer, at a workshop or on its
// way lies in deposits that are counted one by one. The first of the group has its corrections, and so always
// belongs to it.
bool is_counted_in(Deposits deposits, int deposit, const DepositKinds& kinds);
Dec held_in(StockView stock, Deposits deposits, const DepositKinds& kinds);

// The first of the deposits takes the quantity, and the others have none.
void note_count(RecordRef<DBMG::Stored> article, const StockCount& count, StockYear year = year_in_view());
// They are registered, or were none.
void forget_counts(RecordRef<DBMG::Stored> article, Deposits deposits, StockYear year = year_in_view());
// A deposit's minimum stock lies where its count does, and while one waits among the consolidated stock:
//   article[stock_with_minimum(article, deposit)][DBMG::Stock::counted[deposit]]
decltype(live_stock({})) stock_with_minimum(
    RecordView<DBMG::Stored> article, int deposit, StockYear year = year_in_view());

// Goods that move on the day of a count do so after it, and the count goes with them: what it has found too
// many or too few stays. But where they explain a part of that, they moved before it, and their paper was
// only typed because the count had shown that something was wrong. Answers by how much the count changes.
Dec moved_after_count(const Dec& surplus, const Dec& moved);
// By what a movement of that day has moved, of the article as it was before. Answers whether a count has
// changed.
bool move_counts(RecordRef<DBMG::Stored> article, StockView moved, DayNumber day, bool is_surely_since,
    const DepositKinds& kinds, StockYear year);
bool has_counts_of_day(RecordView<DBMG::Stored> article, DayNumber day, StockYear year);

// ---- What a count has corrected

struct MovedPieces {
    std::string article;
    Warehouse warehouse;
    int deposit;
    Dec pieces;  // below 0 they left

    bool operator==(const MovedPieces&) const = default;
};
std::vector<MovedPieces> moved_pieces(const Movement& movement, std::span<const Record<DBRM::Stored>> rows);
// Whether a movement corrects the stock of that deposit to what was counted there.
bool corrects_count_of(
    RecordView<DBMV::Stored> movement, const MovedPieces& place, const DepositKinds& kinds);

}
