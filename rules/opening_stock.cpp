#include "rules/opening_stock.h"

#include "rules/stock_value.h"

namespace rules {

using namespace DBMG::Stock;

static std::uint32_t bit_of(int deposit)
{
    return deposit >= 0 && deposit < own_deposits.end ? 1u << deposit : 0u;
}

std::uint32_t deposit_opened_by(const Movement& movement)
{
    const bool opens = movement.causal.type == MovementType::initial && !movement.causal.goods_of_others;
    return opens ? bit_of(movement.to_deposit) : 0u;
}

std::uint32_t opened_deposits(RecordView<DBMG::Stored> article, Part part)
{
    const auto place = static_cast<std::size_t>(part);  // as the blocks of this year's stock lie
    const std::int32_t known = article[DBMG::opened_deposits[place]];
    const bool is_opened = article[DBMG::stock[place]][DBMG::Stock::initial].sign() != 0;
    return known == 0 && is_opened ? ~0u : static_cast<std::uint32_t>(known);
}

Stock stock_to_carry_over(RecordView<DBMG::Stored> article)
{
    Stock left;
    const StockView closing = article[live_stock(StockYear::previous)];
    const std::uint32_t opened = opened_deposits(article, Part::live);
    Dec own = giacenza(closing);
    for (int deposit = 0; deposit < deposit_count; ++deposit) {
        const Dec held = closing[in_deposit[deposit]];
        if ((opened & bit_of(deposit)) != 0)
            own = own - held;
        else
            left.set(in_deposit[deposit], held);
    }
    left.set(DBMG::Stock::initial, own).set(initial_value, amount_of(own, average_cost(closing)));
    return left.set(own_goods, own).set(goods_of_others, closing[goods_of_others]);
}

}
