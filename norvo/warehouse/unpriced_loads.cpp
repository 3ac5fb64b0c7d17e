/*
 * Lists in words the rows of purchases and other loads between two days that came in without a
 * unit value. Heads are picked first, by causal and warehouse, then their rows are read and
 * tested. A null `of` admits all articles, and a zero `into` all warehouses.
 */
#include "norvo/warehouse/unpriced_loads.h"

#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBCF.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/stock.h"

namespace norvo {

// The article's card is looked up last, for rows that have a quantity and no value.
static bool lacks_value(RecordView<DBRM::Stored> row)
{
    return row[DBRM::fiscal_quantity].sign() > 0 && row[DBRM::unit_value] == rules::LireEuro()
        && find_record(DBMG::by_code(row[DBRM::article]))[DBMG::kept_in_stock];
}

Result find_unpriced_loads(DayNumber first, DayNumber last, std::vector<std::string>& loads,
    const std::set<std::string>* of, rules::Warehouse into)
{
    std::vector<Record<DBMV::Stored>> movements;
    auto heads = scan_between(DBMV::by_date(first), DBMV::by_date(last));
    for (const auto& head : heads) {
        const rules::Causal causal = MVReadCau(head[DBMV::causal]);
        const bool has_cost
            = causal.type == rules::MovementType::purchase || causal.type == rules::MovementType::other_load;
        const bool is_there = into == 0 || get_magaref_from_code(head[DBMV::to_warehouse]) == into;
        if (has_cost && !causal.goods_of_others && is_there)
            movements.push_back(head);
    }
    // All scans are announced before the first is read, which needs the picked heads gathered in a
    // list beforehand.
    for (const auto& head : movements)
        database::will_scan(DBRM::by_head(head[DBMV::number]));
    for (const auto& head : movements) {
        auto rows = scan(DBRM::by_head(head[DBMV::number]));
        for (const auto& row : rows)
            if ((!of || of->contains(row[DBRM::article])) && lacks_value(row))
                loads.push_back(joined_words(
                    {day_in_words(head[DBMV::date]),
                        find_record(DBCF::by_code(head[DBMV::party]))[DBCF::CFDE], row[DBRM::article]},
                    ", "));
        // What was found so far stays in `loads`, so a short or empty list means something only
        // together with a good Result.
        if (!rows.result().ok())
            return rows.result();
    }
    return heads.result();
}

}
