// An article's stock in one warehouse and year: the counters that the rows of movements add to, and the
// figures read from them. The database posts with these rules; whoever checks or rebuilds stock uses the
// same.
#pragma once

#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/TBCM.h"
#include "rules/deposits.h"
#include "rules/money.h"

#include <optional>

namespace rules {

using Stock = Record<DBMG::Stock::Stored>;
using StockView = RecordView<DBMG::Stock::Stored>;
using StockRef = RecordRef<DBMG::Stock::Stored>;

// The year that a movement's row belongs to, as its keys have it.
enum class StockYear { current = 0, previous = 1 };
StockYear year_in_view();
StockYear year_of(RecordView<DBMV::Stored> movement);

// An article has two blocks for each year: the live one is the consolidated one and all movements since.
//   giacenza(article[live_stock(year_in_view())])
constexpr auto live_stock(StockYear year)
{
    return DBMG::stock[2 * static_cast<std::size_t>(year)];
}
constexpr auto consolidated_stock(StockYear year)
{
    return DBMG::stock[2 * static_cast<std::size_t>(year) + 1];
}

// Any kind that isn't known counts as a normal article; only those have stock.
bool is_normal_article(RecordView<DBMG::Stored> article);
// Its place among the three, from 0; the first where the article names none.
std::size_t supplier_in_use(RecordView<DBMG::Stored> article);
// None for who isn't on the card. What stands there beside no name is anybody's; a blank means the current
// one.
std::optional<std::size_t> place_of_supplier(RecordView<DBMG::Stored> article, std::string_view supplier);
// Whose terms a supplier has: his own where the card has a price of him, else those of the current one, who
// is also meant by a blank.
std::size_t supplier_who_prices(RecordView<DBMG::Stored> article, std::string_view supplier);
// His own code for the article; none for who isn't on its card.
std::string suppliers_code(RecordView<DBMG::Stored> article, std::string_view supplier);

// ---- Causals

enum class MovementType {
    none,
    initial,
    purchase,
    customer_return,
    other_load,
    sale,
    sale_to_invoice,
    supplier_return,
    other_unload,
    consumption,
    correction,
    between_deposits,
    between_warehouses,
    sale_to_fetch,  // invoiced now, it moves nothing: the goods leave with the notes of who fetches them
};

// What a causal does. The goods of others are counted in their deposits alone, without values.
struct Causal {
    MovementType type = MovementType::none;
    bool goods_of_others = false;
    bool is_return() const  // of our goods, from a customer
    {
        return type == MovementType::customer_return && !goods_of_others;
    }
    bool is_transfer() const  // from one of our deposits or warehouses to another
    {
        return type == MovementType::between_deposits || type == MovementType::between_warehouses;
    }
};
Causal causal_of(RecordView<TBCM::Stored> record);

}

// The kind of the movements that a causal makes, DBMV::load and so on; 0 for one without a type.
int tipo_mov_mag(const rules::Causal& causal);
// 0, or the refusal of a deposit that isn't for the causal's goods.
std::int32_t chkdep(std::string_view deposit, const rules::Causal& causal);

namespace rules {

// ---- Movements

// What a head means for each of its rows. A load has only the side `to`, an unload only `from`.
struct Movement {
    Movement(RecordView<DBMV::Stored> head, Causal causal);
    bool concerns(Warehouse warehouse) const;

    Causal causal;
    int kind = 0;
    DayNumber date = 0;
    Warehouse from = 0;
    Warehouse to = 0;
    int from_deposit = no_deposit;
    int to_deposit = no_deposit;
    bool carries_over = false;  // last year's closing stock
};

enum class Counting { add, undo };

// The dates and costs of the last purchases and the last unload go by the order of the rows: undoing a row
// can't bring the earlier ones back, and leaves them.
bool is_priced_purchase(const Movement& movement, RecordView<DBRM::Stored> row);
bool is_dated_unload(const Movement& movement);
void note_purchase(StockRef stock, DayNumber date, const LireEuro& cost);
void note_unload(StockRef stock, DayNumber date);

}

// Counts one row in the stock of a warehouse; nothing when the movement doesn't concern it. `free_purchases`
// also gets the purchases that name no agreement.
void local_DoAggMG(const rules::Movement& movement, RecordView<DBRM::Stored> row, rules::StockRef stock,
    rules::Warehouse warehouse, rules::Counting counting = rules::Counting::add,
    std::optional<RecordRef<DBMG::Purchases::Stored>> free_purchases = {});

// ---- Figures

rules::Dec giacenza(rules::StockView stock);  // on hand, without the goods of others
rules::LireEuro val_medio(const rules::Dec& quantity, const rules::LireEuro& value);  // 0 without a quantity

struct AverageOf {  // the purchases, and
    bool initial = false;
    bool other_loads = false;
};
// Nothing where returns at a higher price have taken more than was paid.
rules::LireEuro PrezzoMedio(rules::StockView stock, AverageOf loads);
// As a percentage of the cost, cut at each step; nothing when either is 0.
std::optional<rules::Dec> ricaricomedio(const rules::Dec& sale, const rules::Dec& cost);

// The quantities of some deposits, by what their kinds say of them.
struct StockByKind {
    rules::Dec without_kind;
    rules::Dec available;  // with those without a kind
    rules::Dec unavailable;
    rules::Dec with_others;
    rules::Dec total;

    void add(rules::DepositKind kind, const rules::Dec& quantity);
};
StockByKind calcgiac(rules::StockView stock, rules::Deposits deposits, const rules::DepositKinds& kinds);

namespace rules {

// Until last year's closing stock is carried over, or typed anew, this year goes on with it. To a stock of
// this year, in the warehouse whose article that is:
void add_stock_to_carry_over(StockRef stock, RecordView<DBMG::Stored> article);
// What there is to see, to sell and to count.
Stock stock_on_hand(RecordView<DBMG::Stored> article, StockYear year = year_in_view());

// By value: 0 equals 0,00. Counted quantities are no part of what movements make.
bool same_counters(StockView a, StockView b);
bool same_deposits(StockView a, StockView b);
// All that movements make; the counted quantities stay.
void take_counters(StockRef to, StockView from);

}
