/*
 * Turns the rows of warehouse movements into an article's stock counters, and reads quantities,
 * average costs and sums by kind of deposit back from them. The causal's type picks a line of a
 * table that tells whether goods come in or go out and which counters change; transfers have no
 * line and go their own way. A Movement is made once from the head, then local_DoAggMG runs for
 * each row and each warehouse. The year in view and the stock to carry over depend on settings(),
 * and so on the thread's override.
 */
#include "rules/stock.h"

#include "common/errors-warehouse.h"
#include "common/lists.h"
#include "rules/opening_stock.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <cstring>

using namespace rules;
using namespace DBMG::Stock;
using enum MovementType;

StockYear rules::year_in_view()
{
    return settings().works_on_previous_year ? StockYear::previous : StockYear::current;
}

StockYear rules::year_of(RecordView<DBMV::Stored> movement)
{
    return movement[DBMV::previous_year] ? StockYear::previous : StockYear::current;
}

bool rules::is_normal_article(RecordView<DBMG::Stored> article)
{
    return article[DBMG::kind] != DBMG::kit && article[DBMG::kind] != DBMG::associated;
}

std::size_t rules::supplier_in_use(RecordView<DBMG::Stored> article)
{
    // The card counts from 1. Where it has 0, the subtraction wraps to a huge number, so that one
    // comparison catches both this and a number past the last place.
    const auto place = static_cast<std::size_t>(article[DBMG::current_supplier] - 1);
    return place < DBMG::supplier.size() ? place : 0;
}

std::optional<std::size_t> rules::place_of_supplier(
    RecordView<DBMG::Stored> article, std::string_view supplier)
{
    const std::size_t current = rules::supplier_in_use(article);
    const auto party = [&](std::size_t place) -> std::string {
        return article[DBMG::supplier[place]][DBMG::Supplier::party];
    };
    // The current place is tried before the others, so a supplier who stands on the card twice is
    // found there.
    if (supplier.empty() || party(current) == supplier)
        return current;
    for (std::size_t place = 0; place < DBMG::supplier.size(); ++place)
        if (party(place) == supplier)
            return place;
    // A current place without a name serves a supplier who isn't found; with another's name in it,
    // he has no place.
    return party(current).empty() ? std::optional(current) : std::nullopt;
}

std::size_t rules::supplier_who_prices(RecordView<DBMG::Stored> article, std::string_view supplier)
{
    const auto place = place_of_supplier(article, supplier);
    // This asks whether there is a place at all, so place 0 passes. One without a price gives way
    // to the current supplier.
    return place && !article[DBMG::supplier[*place]].blank(DBMG::Supplier::price) ? *place
                                                                                  : supplier_in_use(article);
}

std::string rules::suppliers_code(RecordView<DBMG::Stored> article, std::string_view supplier)
{
    const auto place = place_of_supplier(article, supplier);
    return place ? article[DBMG::supplier[*place]][DBMG::Supplier::own_code] : std::string();
}

// ---- Causals

namespace {

using Quantity = TypedField<DBMG::Stock::Stored, Dec>;
using Value = TypedField<DBMG::Stock::Stored, LireEuro>;

// The kind is the way the goods go, into or out of the deposits; the two fields are the counters
// that the row changes.
struct Counter {
    MovementType type;
    int kind;
    Quantity quantity;
    Value value;
    bool takes_back = false;  // a return lowers what it returns
};

// Each line must change giacenza by as much as put_into changes own_goods. A customer's return of
// 3 after a sale of 10 is a load, so 3 go into the deposit, and it takes back, so sold falls to 7:
// both rise by 3.
constexpr Counter counters[] = {
    {MovementType::initial, DBMV::load, DBMG::Stock::initial, initial_value},
    {purchase, DBMV::load, purchased, purchased_value},
    {customer_return, DBMV::load, sold, sold_value, true},
    {other_load, DBMV::load, loaded, loaded_value},
    {sale, DBMV::unload, sold, sold_value},
    {sale_to_invoice, DBMV::unload, sold, sold_value},
    {supplier_return, DBMV::unload, purchased, purchased_value, true},
    {other_unload, DBMV::unload, unloaded, unloaded_value},
    {consumption, DBMV::unload, unloaded, unloaded_value},
    {correction, DBMV::unload, unloaded, unloaded_value},
};

const Counter* counter_of(MovementType type)
{
    const auto* const found = std::ranges::find(counters, type, &Counter::type);
    return found == std::end(counters) ? nullptr : found;
}

}

Causal rules::causal_of(RecordView<TBCM::Stored> record)
{
    const int type = record[TBCM::CMTP];
    // The bound is the last type of the enum: one added after it would be read as none until this
    // line changes.
    const bool known = type > 0 && type <= static_cast<int>(sale_to_fetch);
    return {known ? static_cast<MovementType>(type) : none, record[TBCM::CMme] == lcmm::of_others};
}

// Types without a counter that aren't transfers give 0, and local_DoAggMG then counts nothing for
// them.
int tipo_mov_mag(const Causal& causal)
{
    if (const Counter* counter = counter_of(causal.type))
        return counter->kind;
    if (causal.type == between_deposits)
        return DBMV::between_deposits;
    return causal.type == between_warehouses ? DBMV::between_warehouses : 0;
}

std::int32_t chkdep(std::string_view deposit, const Causal& causal)
{
    // Codes that start with 5 are for the goods of others and no other code is: 51 is refused for
    // our goods, 01 for theirs. An empty code passes as one of ours.
    return deposit.starts_with('5') == causal.goods_of_others ? 0 : refusal::unsuitable_deposit;
}

// ---- Movements

Movement::Movement(RecordView<DBMV::Stored> head, Causal causal)
    : causal(causal)
    , kind(head[DBMV::kind])
    , date(head[DBMV::date])
    , from(get_magaref_from_code(head[DBMV::from_warehouse]))
    , to(get_magaref_from_code(head[DBMV::to_warehouse]))
    , from_deposit(get_offset_from_code_deposito(head.characters(DBMV::from_deposit)))
    , to_deposit(get_offset_from_code_deposito(head.characters(DBMV::to_deposit)))
    , carries_over(head[DBMV::carries_over])
{
    // A movement with one side gets the same deposit on both, so either field can be read. The
    // warehouses aren't copied: concerns() chooses between them by kind.
    if (kind == DBMV::load)
        from_deposit = to_deposit;
    else if (kind != DBMV::between_deposits && kind != DBMV::between_warehouses)
        to_deposit = from_deposit;
}

bool Movement::concerns(Warehouse warehouse) const
{
    switch (kind) {
    case DBMV::load:
    case DBMV::between_deposits:
        return warehouse == to;
    case DBMV::unload:
        return warehouse == from;
    case DBMV::between_warehouses:
        return warehouse == to || warehouse == from;
    default:
        return true;
    }
}

bool rules::is_priced_purchase(const Movement& movement, RecordView<DBRM::Stored> row)
{
    // A quantity of 0 passes if the row has a value; a negative one doesn't.
    return movement.causal.type == purchase && !movement.causal.goods_of_others
        && row[DBRM::fiscal_quantity].sign() >= 0 && row[DBRM::fiscal_value] != LireEuro();
}

bool rules::is_dated_unload(const Movement& movement)
{
    return tipo_mov_mag(movement.causal) == DBMV::unload && !movement.causal.goods_of_others;
}

void rules::note_purchase(StockRef stock, DayNumber date, const LireEuro& cost)
{
    // A purchase on the same day goes on and becomes the last, so among equal dates the row
    // counted later wins. An older one changes nothing, not even the previous cost.
    if (date < stock[last_purchase])
        return;
    // The old last purchase must be saved before the next line overwrites it.
    stock.set(previous_cost, stock[last_cost]).set(previous_purchase, stock[last_purchase]);
    stock.set(last_cost, cost).set(last_purchase, date);
}

void rules::note_unload(StockRef stock, DayNumber date)
{
    // Rows can come out of date order; an older unload must not set the date back.
    stock.set(last_unload, std::max(stock[last_unload], date));
}

static void put_into(StockRef stock, int deposit, const Causal& causal, const Dec& quantity)
{
    // Without a deposit the goods still count in the total, so the deposits may add up to less
    // than it.
    if (deposit != no_deposit)
        stock.add(in_deposit[deposit], quantity);
    stock.add(causal.goods_of_others ? goods_of_others : own_goods, quantity);
}

// Between deposits both halves fall on the same stock: 5 pieces add and take 5, and the total
// stays. Between warehouses each stock gets only its own half, so the caller must come once for
// each warehouse.
static void transfer(const Movement& movement, const Dec& quantity, StockRef stock, Warehouse warehouse)
{
    const bool inside = movement.causal.type == between_deposits;
    const bool is_counted = !inside && !movement.causal.goods_of_others;
    if (inside || warehouse == movement.to) {
        put_into(stock, movement.to_deposit, movement.causal, quantity);
        if (is_counted)
            stock.add(transferred_in, quantity);
    }
    if (inside || warehouse == movement.from) {
        put_into(stock, movement.from_deposit, movement.causal, -quantity);
        if (is_counted)
            stock.add(transferred_out, quantity);
    }
}

void local_DoAggMG(const Movement& movement, RecordView<DBRM::Stored> row, StockRef stock,
    Warehouse warehouse, Counting counting, std::optional<RecordRef<DBMG::Purchases::Stored>> free_purchases)
{
    if (tipo_mov_mag(movement.causal) == 0 || !movement.concerns(warehouse))
        return;
    const bool adds = counting == Counting::add;
    // Undoing is adding with the sign turned, through the same steps, which brings sums back but
    // not dates or last costs.
    const Dec quantity = adds ? row[DBRM::fiscal_quantity] : -row[DBRM::fiscal_quantity];
    const Counter* counter = counter_of(movement.causal.type);
    // Only transfers get here without a counter: the other types that have none left at the first
    // test.
    if (!counter)
        return transfer(movement, quantity, stock, warehouse);
    if (counter->kind == DBMV::load)
        put_into(stock, movement.to_deposit, movement.causal, quantity);
    else
        put_into(stock, movement.from_deposit, movement.causal, -quantity);
    // Deposits and the total of others' goods are done by now; the counters and values below are
    // for our own goods alone.
    if (movement.causal.goods_of_others)
        return;

    // A return of 4 to a supplier at 10 each has taken 4 from the deposit; here it becomes -4, so
    // purchased falls by 4 and its value by 40. Undoing it turns both signs again.
    const Dec counted = counter->takes_back ? -quantity : quantity;
    const LireEuro value = amount_of(counted, row[DBRM::fiscal_value]);
    stock.add(counter->quantity, counted).add(counter->value, value);
    if (free_purchases && movement.causal.type == purchase && row.blank(DBRM::agreement))
        free_purchases->add(DBMG::Purchases::quantity, counted).add(DBMG::Purchases::value, value);
    if (adds && is_priced_purchase(movement, row))
        note_purchase(stock, movement.date, row[DBRM::fiscal_value]);
    if (adds && is_dated_unload(movement))
        note_unload(stock, movement.date);
}

// ---- Figures

Dec giacenza(StockView stock)
{
    // Returns have no term of their own, as they were already taken off purchased or sold. Moves
    // between deposits don't show here either.
    return stock[DBMG::Stock::initial] + stock[purchased] + stock[loaded] + stock[transferred_in]
        - stock[sold] - stock[unloaded] - stock[transferred_out];
}

LireEuro val_medio(const Dec& quantity, const LireEuro& value)
{
    return unit_price_of(value, quantity);
}

// What was sold last year before it was loaded has no cost yet: this year's loads tell it.
LireEuro PrezzoMedio(StockView stock, AverageOf loads)
{
    Dec quantity = stock[purchased];
    LireEuro value = stock[purchased_value];
    // An opening stock of 10 worth 50 and 10 bought for 100 average 7.50. With an opening stock of
    // -4 the average stays 10, that of the purchases alone.
    if (loads.initial && stock[DBMG::Stock::initial].sign() > 0) {
        quantity = quantity + stock[DBMG::Stock::initial];
        value = sum(value, stock[initial_value]);
    }
    if (loads.other_loads) {
        quantity = quantity + stock[loaded];
        value = sum(value, stock[loaded_value]);
    }
    const LireEuro average = val_medio(quantity, value);
    // The sign is judged on the account currency's half, but both halves are dropped together.
    return in_account_currency(average).sign() < 0 ? LireEuro() : average;
}

std::optional<Dec> ricaricomedio(const Dec& sale, const Dec& cost)
{
    constexpr int decimals = 4;
    if (sale.sign() == 0 || cost.sign() == 0)
        return {};
    // Selling at 10 what costs 3 gives 3.3333, then 2.3333, then 233.33: cutting the quotient
    // first loses the digits that a single division at the end would keep.
    return (sale.over(cost, decimals, Rounding::cut) - 1).times(100, decimals, Rounding::cut);
}

void StockByKind::add(DepositKind kind, const Dec& quantity)
{
    total = total + quantity;
    // A deposit without a kind is added here and to the available ones, so without_kind is a part
    // of available and mustn't be summed with it.
    if (kind == DepositKind::none)
        without_kind = without_kind + quantity;
    if (kind == DepositKind::none || kind == DepositKind::available)
        available = available + quantity;
    if (kind == DepositKind::unavailable)
        unavailable = unavailable + quantity;
    if (kind == DepositKind::with_others)
        with_others = with_others + quantity;
}

StockByKind calcgiac(StockView stock, Deposits deposits, const DepositKinds& kinds)
{
    StockByKind sums;
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit)
        sums.add(kinds[deposit], stock[in_deposit[deposit]]);
    return sums;
}

void rules::add_stock_to_carry_over(StockRef stock, RecordView<DBMG::Stored> article)
{
    if (settings().stock_to_carry_over)
        add_counters(stock, stock_to_carry_over(article));
}

Stock rules::stock_on_hand(RecordView<DBMG::Stored> article, StockYear year)
{
    // This is a copy: what is carried over is added to it alone, and the article's own counters
    // stay as they were. Last year's stock never gets that addition.
    Stock stock(article[live_stock(year)].bytes());
    if (year == StockYear::current)
        add_stock_to_carry_over(stock, article);
    return stock;
}

// As nearly all are that get compared.
static bool identical(StockView a, StockView b)
{
    return std::memcmp(a.bytes().data(), b.bytes().data(), DBMG::Stock::Stored::length) == 0;
}

bool rules::same_counters(StockView a, StockView b)
{
    const auto same = [&](const auto&... field) { return ((a[field] == b[field]) && ...); };
    // Equal bytes settle it at once. Different ones prove nothing, as one number can be written in
    // more ways, so the fields are then compared by value.
    return identical(a, b)
        || same(DBMG::Stock::initial, initial_value, purchased, purchased_value, loaded, loaded_value, sold,
            sold_value, unloaded, unloaded_value, transferred_in, transferred_out, previous_cost, last_cost,
            previous_purchase, last_purchase, last_unload);
}

bool rules::same_deposits(StockView a, StockView b)
{
    return identical(a, b)
        || std::ranges::all_of(in_deposit, [&](const Quantity& field) { return a[field] == b[field]; });
}

void rules::take_counters(StockRef to, StockView from)
{
    // The copy must come first, because assign overwrites the whole block, counted quantities
    // included; the loop then puts those back.
    const Stock before(to.bytes());
    to.assign(from);
    for (const Quantity& field : counted)
        to.set(field, before[field]);
}
