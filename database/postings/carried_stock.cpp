/*
 * Brings this year's carried-over stock into line when a movement of last year is added, changed
 * or deleted. For each article and warehouse that the movement touches, follow() takes last year's
 * stock as it is now and works out on a copy what it was before. The difference in each deposit,
 * with the old and new average cost, goes to change(), which corrects the carried-over row or,
 * failing that, writes a new movement. The stock must already be posted, because the books are
 * read as the state after the change.
 */
#include "database/postings/carried_stock.h"

#include "database/postings/stock.h"
#include "records/SYST.h"
#include "records/TBAI.h"
#include "records/TBXF.h"
#include "rules/article_prices.h"
#include "rules/opening_stock.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <map>
#include <set>

namespace database {

using namespace rules;

namespace {

class CarriedStock {
public:
    CarriedStock(Books& books, const StockMovement* before, const StockMovement* after)
        : books(books)
        , before(before)
        , after(after)
    {
    }
    void follow();

private:
    // Where one article lies.
    struct Place {
        const Filed<DBMG::Stored>& article;
        int deposit;
    };
    struct Cost {
        LireEuro was;
        LireEuro now;
    };

    std::set<std::pair<std::string, Warehouse>> touched() const;
    void count(
        const StockMovement* movement, const Filed<DBMG::Stored>& article, Stock& stock, Counting counting);
    void change(const Place& place, const Dec& more, const Cost& cost);
    bool change_carried(const Place& place, const Dec& more, const Cost& cost);
    void carry_more(const Place& place, const Dec& more, const LireEuro& cost);

    Books& books;
    const StockMovement* const before;
    const StockMovement* const after;
};

}

static bool is_of_last_year(const StockMovement* movement)
{
    return movement && movement->head[DBMV::previous_year];
}

// Both versions count, since a change may drop an article or a warehouse. The set names each pair
// once: with two rows of one article moved between two warehouses it holds two pairs, and no
// difference is carried twice.
std::set<std::pair<std::string, Warehouse>> CarriedStock::touched() const
{
    std::set<std::pair<std::string, Warehouse>> all;
    for (const StockMovement* movement : {before, after})
        if (is_of_last_year(movement))
            for (const auto& row : movement->rows)
                for (const auto& side : {DBMV::from_warehouse, DBMV::to_warehouse})
                    if (!movement->head.blank(side))
                        all.emplace(row[DBRM::article], get_magaref_from_code(movement->head[side]));
    return all;
}

void CarriedStock::count(
    const StockMovement* movement, const Filed<DBMG::Stored>& article, Stock& stock, Counting counting)
{
    if (!is_of_last_year(movement))
        return;
    const Movement moved(movement->head, read_causal(books, movement->head[DBMV::causal]));
    for (const auto& row : movement->rows)
        if (row.characters(DBRM::article) == article.characters(DBMG::MGCD))
            local_DoAggMG(moved, row, stock, article.warehouse, counting);
}

// Goods without a price are worth the last cost, and what is counted back would leave its own there.
static void take_back_last_cost(const StockMovement* movement, std::string_view article, StockRef stock)
{
    using namespace DBMG::Stock;
    if (!is_of_last_year(movement))
        return;
    const auto is_last = [&](const auto& row) {
        return movement->head[DBMV::date] == stock[last_purchase] && row.characters(DBRM::article) == article
            && row[DBRM::fiscal_value] == stock[last_cost];
    };
    // At most two rounds, as the stock knows only the last cost and the one before. If the
    // movement gave both, the first round moves the previous one up and the second clears it too.
    for (int known = 0; known < 2 && std::ranges::any_of(movement->rows, is_last); ++known) {
        stock.set(last_cost, stock[previous_cost]).set(last_purchase, stock[previous_purchase]);
        stock.set(previous_cost, {}).set(previous_purchase, 0);
    }
}

// A quantity follows; a cost does as long as it is the one that was carried over. Answers false when nothing
// was carried over there.
bool CarriedStock::change_carried(const Place& place, const Dec& more, const Cost& cost)
{
    const std::string code = place.article[DBMG::MGCD];
    std::optional<std::pair<std::int32_t, int>> found;
    const auto of_this_year = DBRM::by_article(code, StockYear::current);
    books.each(of_this_year, of_this_year, [&](const Filed<DBRM::Stored>& row) {
        const auto head = books.read<DBMV::Stored>(row[DBRM::head]);
        if (head && (*head)[DBMV::carries_over]
            && get_magaref_from_code((*head)[DBMV::to_warehouse]) == place.article.warehouse
            && get_offset_from_code_deposito((*head)[DBMV::to_deposit]) == place.deposit)
            found = {row[DBRM::head], row[DBRM::row]};
        return !found;
    });
    auto carried = found ? books.read_card<StockMovement>(found->first) : std::nullopt;
    if (!carried)
        return false;
    // Rows are numbered from 1 and stored from 0.
    auto& row = carried->rows.at(static_cast<std::size_t>(found->second) - 1);
    const bool has_its_cost = row[DBRM::fiscal_value] == cost.was;
    // A cost that is no longer the carried one stays as it is. With no quantity to add there is
    // nothing to do, yet the answer is true, as the row exists.
    if (more.sign() == 0 && !has_its_cost)
        return true;
    row.set(DBRM::quantity, RowQuantity(row[DBRM::quantity].typed() + more)).add(DBRM::fiscal_quantity, more);
    if (has_its_cost) {
        row.set(DBRM::unit_value, cost.now).set(DBRM::fiscal_value, cost.now);
        row.set(DBRM::value_with_vat, calc_p_con_iva_noarr(cost.now, row[DBRM::vat_rate]));
    }
    // A row down to 0 goes, and a card without rows is deleted. After the erasure row must not be
    // used any more.
    if (row[DBRM::fiscal_quantity].sign() == 0)
        carried->rows.erase(carried->rows.begin() + found->second - 1);
    if (carried->rows.empty())
        books.delete_card(*carried);
    else
        books.write_card(*carried);
    return true;
}

// Nothing of it was there when the stock was carried over.
void CarriedStock::carry_more(const Place& place, const Dec& more, const LireEuro& cost)
{
    const auto fixed = books.fixed_codes();
    const auto& article = place.article;
    StockMovement movement;
    movement.head.set(DBMV::date, settings().this_year.start).set(DBMV::kind, DBMV::load);
    movement.head.set(DBMV::causal, fixed[place.deposit < own_deposits.end ? TBXF::FXZP : TBXF::FXZT]);
    movement.head.set(DBMV::to_warehouse, warehouse_code(article.warehouse));
    // By carries_over, warehouse and deposit change_carried() finds this movement the next time,
    // instead of another being written.
    movement.head.set(DBMV::to_deposit, depocode_from_index(place.deposit)).set(DBMV::carries_over);
    const auto vat = books.find(TBAI::by_code(article[DBMG::vat_code]));
    movement.rows.push_back(movement_row(article, more, cost, vat ? (*vat)[TBAI::rate] : Dec()));
    books.write_card(movement);
}

void CarriedStock::change(const Place& place, const Dec& more, const Cost& cost)
{
    const StockView closing = place.article[live_stock(StockYear::previous)];
    // A new cost matters only where pieces were left: from 10 to 11 it changes the row of a
    // deposit that closed with 5, but not of one that closed with 0.
    const bool is_worth_other
        = cost.was != cost.now && closing[DBMG::Stock::in_deposit[place.deposit]].sign() != 0;
    if (more.sign() == 0 && !is_worth_other)
        return;
    // The order counts: change_carried() has to run first, for its effect. Only when it finds no
    // row, the quantity differs and the opening stock wasn't typed by hand is a new movement
    // written.
    if (!change_carried(place, more, cost) && more.sign() != 0
        && !is_typed_opening(place.article, place.deposit))
        carry_more(place, more, cost.now);
}

void CarriedStock::follow()
{
    for (const auto& [code, warehouse] : touched()) {
        const auto article = books.find(DBMG::by_code(code), warehouse);
        if (!article || !is_normal_article(*article) || !(*article)[DBMG::kept_in_stock])
            continue;
        const StockView now = (*article)[live_stock(StockYear::previous)];
        Stock was(now.bytes());
        // Now, less after, plus before, gives what was: with 15 pieces now, 8 loaded by after and
        // 5 by before, it was 12, so 3 more are carried. The last cost is taken back in between,
        // since later it could remove one that before has just set.
        count(after, *article, was, Counting::undo);
        take_back_last_cost(after, code, was);
        count(before, *article, was, Counting::add);
        for (int deposit = 0; deposit < deposit_count; ++deposit)
            change({*article, deposit},
                now[DBMG::Stock::in_deposit[deposit]] - was[DBMG::Stock::in_deposit[deposit]],
                {average_cost(was), average_cost(now)});
    }
}

void post_carried_stock(Books& books, const StockMovement* before, const StockMovement* after)
{
    // While stock_to_carry_over is set, there is no carried stock to correct. The status is read
    // only for movements of last year.
    if ((is_of_last_year(before) || is_of_last_year(after)) && books.status()[SYST::previous_year_open]
        && !settings().stock_to_carry_over)
        CarriedStock(books, before, after).follow();
}

}
