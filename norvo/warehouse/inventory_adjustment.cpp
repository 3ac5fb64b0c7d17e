#include "norvo/warehouse/inventory_adjustment.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/movement_writer.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;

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

Record<DBMV::Stored> InventoryAdjustment::createmv_head(int kind) const
{
    const bool loads = kind == DBMV::load;
    Record<DBMV::Stored> head;
    head.set(DBMV::date, date).set(DBMV::kind, kind);
    head.set(DBMV::causal, loads ? surplus_causal : shortage_causal);
    head.set(loads ? DBMV::to_warehouse : DBMV::from_warehouse, warehouse_code(zrt_udp.warehouse));
    head.set(loads ? DBMV::to_deposit : DBMV::from_deposit, deposit);
    head.set(DBMV::previous_year, year_in_view() == StockYear::previous);
    return head;
}

static LireEuro cost_of(RecordView<DBMG::Stored> article)
{
    const LireEuro average = average_cost(article[live_stock(year_in_view())]);
    return average == LireEuro() ? supplier_price(article) : average;
}

Result InventoryAdjustment::write_movements(int kind, std::span<const CountDifference> differences) const
{
    MovementWriter movements(createmv_head(kind));
    for (const CountDifference& difference : differences) {
        if (difference.surplus.sign() != (kind == DBMV::load ? 1 : -1))
            continue;
        const auto article = find_record(DBMG::by_code(difference.article));
        if (article.missing())
            continue;
        const Result added = article ? movements.add(article, difference.surplus.absolute(), cost_of(article))
                                     : article.result;
        if (!added.ok())
            return added;
    }
    return movements.finish();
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
