/*
 * Works out the opening stock of a new year from an article's closing figures of the year before.
 * It first finds the deposits whose opening was typed by hand, then goes through last year's
 * deposits: an untyped one is carried over, a typed one is left out and taken off the total.
 */
#include "norvo/warehouse/stock_to_carry_over.h"

#include "norvo/warehouse/prints/article_history.h"
#include "rules/stock_value.h"

#include <bitset>

namespace norvo {

using namespace rules;
using DBMG::Stock::initial;
using OwnDeposits = std::bitset<own_deposits.end>;

static Result find_typed_openings(const Filed<DBMG::Stored>& article, OwnDeposits& typed)
{
    if (article[live_stock(StockYear::current)][initial].sign() == 0)
        return 0;
    if (article[consolidated_stock(StockYear::current)][initial].sign() != 0) {
        typed.set();
        return 0;
    }
    const auto note = [&](const ArticleHistory::Entry& entry) {
        const Movement& movement = entry.movement;
        if (movement.causal.type == MovementType::initial && !movement.causal.goods_of_others
            && movement.to == article.warehouse && movement.to_deposit != no_deposit)
            typed.set(static_cast<std::size_t>(movement.to_deposit));
        return true;
    };
    return ArticleHistory().walk(article[DBMG::MGCD], {}, note, StockYear::current);
}

Result read_stock_to_carry_over(const Filed<DBMG::Stored>& article, Stock& left)
{
    using namespace DBMG::Stock;
    left.clear();
    OwnDeposits typed;
    const Result read = find_typed_openings(article, typed);
    const StockView closing = article[live_stock(StockYear::previous)];
    // Begins as the whole closing stock and loses each typed deposit: with 10 in all and 4 in a
    // typed deposit, 6 are left to open with, valued at last year's average cost.
    Dec own = giacenza(closing);
    for (int deposit = 0; deposit < deposit_count; ++deposit) {
        const Dec held = closing[in_deposit[deposit]];
        // Deposits from own_deposits.end on have no bit in the set, so the range is tested first;
        // they are carried over whatever was typed.
        if (deposit < own_deposits.end && typed[static_cast<std::size_t>(deposit)])
            own = own - held;
        else
            left.set(in_deposit[deposit], held);
    }
    left.set(DBMG::Stock::initial, own).set(initial_value, amount_of(own, average_cost(closing)));
    left.set(own_goods, own).set(goods_of_others, closing[goods_of_others]);
    return read;
}

}
