/*
 * Keeps, as one bit for each deposit, which deposits of an article already have an opening stock,
 * and works out what last year's closing stock leaves to the rest. In memory the bits are one
 * 64-bit set; in the article they lie in two 32-bit words, so reading goes through joined() and
 * writing through own_part() and others_part(). stock_to_carry_over() leaves out the deposits
 * noted in this year's live part, so those words have to be up to date before it is called.
 */
#include "rules/opening_stock.h"

#include "rules/stock_value.h"

namespace rules {

using namespace DBMG::Stock;

static DepositBits bit_of(int deposit)
{
    // A negative deposit sets no bit; a shift by it would be undefined.
    return deposit < 0 ? 0 : DepositBits {1} << deposit;
}

// Our own deposits and those of others have a word each.
static DepositBits joined(std::int32_t own, std::int32_t of_others)
{
    // The divisor is a power of two, so the remainder keeps the bits below it: were
    // own_deposits.end 10, an own word of -1 would give 1023.
    return static_cast<std::uint32_t>(own) % bit_of(own_deposits.end)
        | DepositBits {static_cast<std::uint32_t>(of_others)} << own_deposits.end;
}

static std::int32_t own_part(DepositBits deposits)
{
    return static_cast<std::int32_t>(deposits % bit_of(own_deposits.end));
}

static std::int32_t others_part(DepositBits deposits)
{
    return static_cast<std::int32_t>(deposits >> own_deposits.end);
}

DepositBits deposit_opened_by(const Movement& movement)
{
    // The causal has to agree with the deposit about whose goods they are; an initial movement
    // where the two differ opens nothing.
    const bool holds_goods_of_others = movement.to_deposit >= own_deposits.end;
    const bool opens = movement.causal.type == MovementType::initial
        && movement.causal.goods_of_others == holds_goods_of_others;
    return opens ? bit_of(movement.to_deposit) : 0;
}

DepositBits deposits_with_goods(StockView stock)
{
    DepositBits deposits = 0;
    for (int deposit = 0; deposit < deposit_count; ++deposit)
        if (stock[in_deposit[deposit]].sign() != 0)
            deposits |= bit_of(deposit);
    return deposits;
}

DepositBits opened_deposits(RecordView<DBMG::Stored> article, Part part)
{
    const auto place = static_cast<std::size_t>(part);  // as the blocks of this year's stock lie
    const std::int32_t known = article[DBMG::opened_deposits[place]];
    // A word of 0 beside an initial quantity means that the deposits aren't known: -1 then sets
    // every bit, and joined() cuts them down to our own.
    const bool is_opened = article[DBMG::stock[place]][DBMG::Stock::initial].sign() != 0;
    return joined(known == 0 && is_opened ? -1 : known, article[DBMG::opened_for_others[place]]);
}

void set_opened_deposits(RecordRef<DBMG::Stored> article, Part part, DepositBits opened)
{
    const auto place = static_cast<std::size_t>(part);
    article.set(DBMG::opened_deposits[place], own_part(opened))
        .set(DBMG::opened_for_others[place], others_part(opened));
}

void forget_opened_deposits(RecordRef<DBMG::Stored> article)
{
    for (const Part part : {Part::live, Part::consolidated})
        set_opened_deposits(article, part, 0);
    for (const auto& typed : DBMG::typed_deposits)
        article.set(typed, 0);
}

bool is_typed_opening(RecordView<DBMG::Stored> article, int deposit)
{
    const auto has = [&](const auto& own, const auto& of_others) {
        return (joined(article[own], article[of_others]) & bit_of(deposit)) != 0;
    };
    // A deposit opened in the live part but not in the consolidated one counts as typed. The words
    // are read as stored, without the -1 of opened_deposits(), so unknown deposits don't pass for
    // typed ones.
    return has(DBMG::typed_deposits[0], DBMG::typed_deposits[1])
        || (has(DBMG::opened_deposits[0], DBMG::opened_for_others[0])
            && !has(DBMG::opened_deposits[1], DBMG::opened_for_others[1]));
}

void keep_typed_opening(RecordRef<DBMG::Stored> article, DepositBits opened)
{
    // Joined to what is already kept, so a later consolidation doesn't lose earlier marks.
    const DepositBits typed
        = joined(article[DBMG::typed_deposits[0]], article[DBMG::typed_deposits[1]]) | opened;
    article.set(DBMG::typed_deposits[0], own_part(typed)).set(DBMG::typed_deposits[1], others_part(typed));
}

Stock stock_to_carry_over(RecordView<DBMG::Stored> article)
{
    Stock left;
    const StockView closing = article[live_stock(StockYear::previous)];
    const DepositBits opened = opened_deposits(article, Part::live);
    // Starts from the totals and takes off the opened deposits: of a giacenza of 15 with 5 in an
    // opened deposit of our own, 10 are left.
    Dec own = giacenza(closing);
    Dec of_others = closing[goods_of_others];
    for (int deposit = 0; deposit < deposit_count; ++deposit) {
        const Dec held = closing[in_deposit[deposit]];
        Dec& all = deposit < own_deposits.end ? own : of_others;
        if ((opened & bit_of(deposit)) != 0)
            all = all - held;
        else
            left.set(in_deposit[deposit], held);
    }
    // The average cost is that of the whole closing stock, opened deposits included; just the
    // quantity is reduced.
    left.set(DBMG::Stock::initial, own).set(initial_value, amount_of(own, average_cost(closing)));
    return left.set(own_goods, own).set(goods_of_others, of_others);
}

}
