#include "norvo/warehouse/inventory_adjustment.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/table_values.h"
#include "rules/article_prices.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;

static constexpr std::size_t rows_per_movement = 50;

// The company's causals are for its own goods; those of others take the first that does the same for them.
static std::string causal_for(const std::string& deposit, const std::string& fixed, int kind)
{
    const Causal causal = MVReadCau(fixed);
    if (tipo_mov_mag(causal) != kind)
        return "";
    if (chkdep(deposit, causal) == 0)
        return fixed;
    const MovementType plain = kind == DBMV::load ? MovementType::other_load : MovementType::other_unload;
    for (const MovementType type : {causal.type, plain})
        for (const auto& other : scan(TBCM::by_code()))
            if (causal_of(other).type == type && chkdep(deposit, causal_of(other)) == 0)
                return other[TBCM::CMCD];
    return "";
}

InventoryAdjustment::InventoryAdjustment(DayNumber date, Deposits counted)
    : date(date)
    , deposit(depocode_from_index(counted.first))
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the session's copy serves");
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the session's copy serves");
    surplus_causal = causal_for(deposit, fixed_codes()[TBXF::loading_correction_reason], DBMV::load);
    shortage_causal = causal_for(deposit, fixed_codes()[TBXF::unloading_correction_reason], DBMV::unload);
}

std::int32_t InventoryAdjustment::obstacle() const
{
    if (date <= company_status()[SYST::movements_final_to])
        return warning::inventory_before_final;
    return surplus_causal.empty() || shortage_causal.empty() ? warning::inventory_reasons_missing : 0;
}

InventoryAdjustment::Movement InventoryAdjustment::createmv_head(int kind) const
{
    const bool loads = kind == DBMV::load;
    Movement movement;
    movement.head.set(DBMV::date, date).set(DBMV::kind, kind);
    movement.head.set(DBMV::causal, loads ? surplus_causal : shortage_causal);
    movement.head.set(loads ? DBMV::to_warehouse : DBMV::from_warehouse, warehouse_code(zrt_udp.warehouse));
    movement.head.set(loads ? DBMV::to_deposit : DBMV::from_deposit, deposit);
    movement.head.set(DBMV::previous_year, year_in_view() == StockYear::previous);
    return movement;
}

static Record<DBRM::Stored> row_of(const Filed<DBMG::Stored>& article, const Dec& quantity)
{
    const LireEuro average = average_cost(article[live_stock(year_in_view())]);
    const LireEuro cost = average == LireEuro() ? supplier_price(article) : average;
    Dec rate;
    PercIva(article[DBMG::vat_code], rate);
    Record<DBRM::Stored> row;
    row.set(DBRM::article, article[DBMG::MGCD]).set(DBRM::article_id, article.id);
    row.set(DBRM::category, article[DBMG::category]).set(DBRM::typology, article[DBMG::typology]);
    row.set(DBRM::unit, article[DBMG::unit])
        .set(DBRM::quantity, quantity)
        .set(DBRM::fiscal_quantity, quantity);
    row.set(DBRM::unit_value, cost).set(DBRM::fiscal_value, cost);
    row.set(DBRM::vat_code, article[DBMG::vat_code]).set(DBRM::vat_rate, rate);
    row.set(DBRM::value_with_vat, price_plus_vat(cost, rate));
    return row;
}

Result InventoryAdjustment::write_movements(int kind, std::span<const CountDifference> differences) const
{
    Movement movement = createmv_head(kind);
    for (const CountDifference& difference : differences) {
        if (difference.surplus.sign() != (kind == DBMV::load ? 1 : -1))
            continue;
        const auto article = find_record(DBMG::by_code(difference.article));
        if (article.failed())
            return article.result;
        if (article)
            movement.rows.push_back(row_of(article, difference.surplus.absolute()));
        if (movement.rows.size() < rows_per_movement)
            continue;
        if (const Result written = write_card(movement); !written.ok())
            return written;
        movement = createmv_head(kind);
    }
    return movement.rows.empty() ? Result(0) : write_card(movement);
}

Result InventoryAdjustment::agg_genera_mv(std::span<const CountDifference> differences) const
{
    Transaction transaction;
    for (const int kind : {DBMV::load, DBMV::unload})
        if (const Result written = write_movements(kind, differences); !written.ok())
            return written;
    return transaction.commit();
}

}
