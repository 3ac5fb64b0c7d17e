#include "norvo/warehouse/movement_writer.h"

#include "database/records.h"
#include "norvo/trade/table_values.h"
#include "rules/article_prices.h"

#include <utility>

namespace norvo {

using namespace rules;

static constexpr std::size_t rows_per_movement = 50;

Result MovementWriter::add(
    const Filed<DBMG::Stored>& article, const Dec& quantity, const LireEuro& cost, Lots lots)
{
    Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    auto& row = rows.emplace_back();
    row.set(DBRM::article, article[DBMG::MGCD]).set(DBRM::article_id, article.id);
    row.set(DBRM::category, article[DBMG::category]).set(DBRM::typology, article[DBMG::typology]);
    row.set(DBRM::unit, article[DBMG::unit]);
    row.set(DBRM::quantity, rules::RowQuantity(quantity)).set(DBRM::fiscal_quantity, quantity);
    row.set(DBRM::unit_value, cost).set(DBRM::fiscal_value, cost);
    row.set(DBRM::vat_code, article[DBMG::vat_code]).set(DBRM::vat_rate, rate);
    row.set(DBRM::value_with_vat, calc_p_con_iva_noarr(cost, rate));
    if (!lots.empty())
        lots_of_rows.push_back({static_cast<int>(rows.size()), article[DBMG::MGCD], std::move(lots)});
    return rows.size() < rows_per_movement ? Result(0) : finish();
}

Result MovementWriter::finish()
{
    if (rows.empty())
        return written;
    WholeCard<DBMV::Stored, DBRM::Stored> movement;
    movement.head = head;
    movement.rows = std::exchange(rows, {});
    const std::vector<RowWithLots> with_lots = std::exchange(lots_of_rows, {});
    Result result = add_card(movement);
    if (result.ok() && !with_lots.empty())
        result = manage_mv2lotti(movement.head, with_lots);
    return result.ok() ? Result(++written) : result;
}

}
