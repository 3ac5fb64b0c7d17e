// What is evaded of an order follows from the movements that name it.
#include "common/stock.h"
#include "database/transaction.h"
#include "norvo/orders/order_verification.h"
#include "tests/warehouse/stock_fixture.h"

#include <map>
#include <random>

namespace norvo {

using rules::CustomerOrders;
using rules::PurchaseOrders;

// Checks that the evaded quantity and state of an order, and the pieces committed or on order for
// its articles, are worked out from the movements that name its rows. The tests write orders and
// movements, then change, move or delete either side and read the stored records again. A movement
// names an order by its number and a row counted from 1. The last test does this with random
// changes and compares the result with a plain sum over the tables.
class OrderPostings : public Stockroom {
protected:
    OrderPostings()
    {
        add(new_article("A"));
        add(new_article("B"));
    }
};

TEST_F(OrderPostings, an_order_opens_and_closes_with_its_movements)
{
    auto made = order<CustomerOrders>({{"A", 10}, {"####", 0}});
    // The row starts with an evaded quantity and flags that no movement bears out. Writing the
    // order must replace the 99 with 0 and raise the flags from 0x0F to 0x2F.
    for (auto& row : made.rows)
        row.set(DBRO::flags, 0x0F).set(DBRO::evaded, 99);
    made = written(made);
    const auto state = [&] {
        const auto now = as_stored(made);
        return std::tuple(now.rows[0][DBRO::evaded].typed(), now.rows[0][DBRO::flags],
            now.rows[1][DBRO::flags], now.head[DBOR::flags], now.head[DBOR::state],
            article("A")[DBMG::committed]);
    };
    using State = decltype(state());
    EXPECT_EQ(state(), State(0, 0x2F, 0x2F, 1, lors::confirmed, 10));

    // Delivers 4 of 10. The order is partly evaded, 6 stay committed, and the stock goes down to
    // -4 because nothing was ever loaded.
    written(movement("VEN", 1, {{"A", 4, 1, {made.number()}, 1}}));
    const State partly(4, 0x6F, 0x2F, 5, lors::partly_evaded, 6);
    EXPECT_EQ(state(), partly);
    EXPECT_EQ(giacenza(stock("A")), -4);

    const StockMovement rest = written(movement("VEN", 2, {{"A", 6, 1, {made.number()}, 1}}));
    EXPECT_TRUE(rest.head[DBMV::evades_orders]);
    EXPECT_EQ(state(), State(10, 0x3F, 0x3F, 3, lors::evaded, 0));
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, rest.number()), 0);
    EXPECT_EQ(state(), partly);

    // This copy dates from before the deliveries and still says that nothing is evaded. Storing it
    // must not wipe out the 4 that the movement gives.
    written(made);  // as a card that stood open all the while
    EXPECT_EQ(state(), partly);
    ASSERT_EQ(ZRTDeleteArc(DBOR::code, made.number()), 0);
    EXPECT_EQ(article("A")[DBMG::committed], 0);
}

TEST_F(OrderPostings, what_cannot_be_evaded_closes_a_purchase_and_a_new_row_opens_it_again)
{
    const auto sale = written(order<CustomerOrders>({{"A", 10}}));
    auto purchase = written(order<PurchaseOrders>({{"A", 10}}));
    // Both orders carry the same number, so only the true in the movement's reference tells the
    // purchase from the sale. The 10 committed for the sale must stay as they are to the end.
    ASSERT_EQ(sale.number(), purchase.number());
    const StockMovement first = written(movement("ACQ", 1, {{"A", 4, 1, {purchase.number(), true}, 1}}));
    written(movement("ACQ", 2, {{"A", 3, 1, {purchase.number(), true}, 1}}));
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, first.number()), 0);
    EXPECT_EQ(article("A")[DBMG::on_order], 7);

    // With 3 delivered and 7 given up, all 10 are accounted for. The order closes and nothing
    // stays on order, but the evaded quantity remains 3.
    purchase.rows[0].set(DBRA::not_evadable, 7);
    purchase = written(purchase);
    EXPECT_EQ(purchase.rows[0][DBRA::evaded].typed(), 3);
    EXPECT_EQ(purchase.head[DBAQ::state], lors::evaded);
    EXPECT_EQ(article("A")[DBMG::on_order], 0);
    EXPECT_EQ(article("A")[DBMG::committed], 10);

    purchase.rows.push_back(order<PurchaseOrders>({{"B", 1}}).rows[0]);
    EXPECT_EQ(written(purchase).head[DBAQ::state], lors::partly_evaded);
}

// A movement holds the number of its order row, which has to be rewritten when rows are put in
// between or swapped. The first row has the same article A, so the article alone does not tell
// which row was meant.
TEST_F(OrderPostings, movements_follow_the_rows_of_an_order_when_these_move)
{
    auto made = order<CustomerOrders>({{"A", 1}, {"B", 2}, {"A", 3}});
    made.rows[1].set(DBRO::carried_over, 1);
    made = written(made);
    const StockMovement third = written(movement("VEN", 1, {{"A", 3, 1, {made.number()}, 3}}));

    auto changed = order<CustomerOrders>({{"A", 1}, {"#", 0}, {"#", 0}, {"B", 2}, {"A", 3}});
    // With the old head the new rows replace those of the stored order. They are built afresh, so
    // the piece carried over on B has to come from the row that was there before.
    changed.head = made.head;
    changed = written(changed);
    EXPECT_EQ(as_stored(third).rows[0][DBRM::order_row], 5);
    EXPECT_EQ(changed.rows[0][DBRO::evaded].typed(), 0);
    EXPECT_EQ(changed.rows[3][DBRO::evaded].typed(), 1);

    std::swap(changed.rows[3], changed.rows[4]);
    changed = written(changed);
    EXPECT_EQ(as_stored(third).rows[0][DBRM::order_row], 4);
    EXPECT_EQ(std::pair(changed.rows[3][DBRO::evaded].typed(), changed.rows[4][DBRO::evaded].typed()),
        std::pair(Dec(3), Dec(1)));
    // A awaits 1 + (3 - 3) pieces, B the 2 ordered less the 1 carried over.
    EXPECT_EQ(
        std::pair(article("A")[DBMG::committed], article("B")[DBMG::committed]), std::pair(Dec(1), Dec(1)));
}

// The 97,4 metres count as both rolls because that delivery was marked as completing the order. A
// third roll brings the order to 150 metres, and its 50 are measured anew: 48 / 50 = 0,96 gives
// 2,96, and 2 metres more make it 3.
TEST_F(OrderPostings, who_has_said_that_two_rolls_are_all_has_said_nothing_of_a_third)
{
    auto rolls = order<CustomerOrders>({{"A", 2}});
    rolls.rows[0].set(DBRO::fiscal_quantity, 100);
    rolls = written(rolls);
    const auto deliver = [&](const Dec& metres, bool are_all) {
        StockMovement sale = movement("VEN", 1, {{"A", metres, 1, {rolls.number()}, 1}});
        sale.rows[0].set(DBRM::completes_order, are_all);
        return written(sale);
    };
    const StockMovement two = deliver(Dec(974, 1), true);
    rolls.rows[0].set(DBRO::quantity, 3).set(DBRO::fiscal_quantity, 150);
    rolls = written(rolls);
    EXPECT_EQ(rolls.rows[0][DBRO::evaded].typed(), 2);
    deliver(48, false);
    EXPECT_EQ(as_stored(rolls).rows[0][DBRO::evaded].typed(), Dec(296, 2));
    written(two);  // corrected, it comes first still
    EXPECT_EQ(as_stored(rolls).rows[0][DBRO::evaded].typed(), Dec(296, 2));
    deliver(2, false);
    EXPECT_EQ(as_stored(rolls).rows[0][DBRO::evaded].typed(), 3);
    EXPECT_EQ(verifica_ordini({}), 0);
}

// The seed is fixed, so a step that fails will fail again at the same number. Quantities may be
// negative and an article may be "#", to mix returns and rows without a real article into the
// changes.
TEST_F(OrderPostings, after_any_changes_the_rows_and_the_articles_say_what_the_movements_say)
{
    std::mt19937 random(21);
    const auto below = [&](std::size_t limit) { return static_cast<int>(random() % limit); };
    const auto lines = [&] {
        std::vector<Line> made(1 + below(4));
        for (Line& line : made)
            line = {std::array {"A", "B", "#"}[below(3)], below(12) - 3};
        return made;
    };
    constexpr int orders = 4;
    constexpr int movements = 10;
    // Keeps the many writes within one transaction instead of one for each.
    Transaction quickly;
    // The movements exist from the start, empty, so that each step below replaces a stored one and
    // its old effect on the orders has to be taken back.
    for (int n = 1; n <= movements; ++n)
        written(movement("VEN", 1, {}));
    for (int n = 1; n <= orders; ++n)
        written(order<CustomerOrders>(lines()));

    // About one step in three rewrites an order, and the others point a movement at a random row
    // of one.
    for (int step = 0; step < 300; ++step) {
        auto changed = order<CustomerOrders>(lines());
        changed.head.set(DBOR::internal_number, 1 + below(orders));
        if (below(3) == 0) {
            written(changed);
        } else {
            // Reads the stored order before its rows are counted, because the rows drawn above are
            // only used when the order itself is rewritten.
            const int place = below((changed = as_stored(changed)).rows.size());
            StockMovement taken = movement("VEN", 1,
                {{changed.rows[place][DBRO::article], below(7) - 2, 1, {changed.number()}, place + 1}});
            taken.head.set(DBMV::number, 1 + below(movements));
            written(taken);
        }

        std::map<std::string, Dec> open;
        for (const auto& row : scan(DBRO::by_head())) {
            Dec moved;
            // A movement counts only while its article is still that of the row, since a rewritten
            // order may have another article in that place.
            for (const auto& by : scan(DBRM::by_order(row[DBRO::head], row[DBRO::row])))
                moved = by[DBRM::article] == row[DBRO::article] ? moved + by[DBRM::quantity].typed() : moved;
            ASSERT_EQ(row[DBRO::evaded].typed(), moved) << "step " << step;
            open[row[DBRO::article]] = open[row[DBRO::article]] + rules::awaited_pieces<CustomerOrders>(row);
        }
        for (const char* code : {"A", "B"})
            ASSERT_EQ(article(code)[DBMG::committed], open[code]) << "step " << step;
    }
}

}
