#include "norvo/warehouse/unpriced_loads.h"

#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBCF.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "rules/stock.h"

namespace norvo {

Result find_unpriced_loads(DayNumber first, DayNumber last, std::vector<std::string>& loads)
{
    auto heads = scan_between(DBMV::by_date(first), DBMV::by_date(last));
    for (const auto& head : heads) {
        if (MVReadCau(head[DBMV::causal]).type != rules::MovementType::purchase)
            continue;
        auto rows = scan(DBRM::by_head(head[DBMV::number]));
        for (const auto& row : rows)
            if (row[DBRM::fiscal_quantity].sign() > 0 && row[DBRM::unit_value] == rules::LireEuro())
                loads.push_back(joined_words(
                    {day_in_words(head[DBMV::date]),
                        find_record(DBCF::by_code(head[DBMV::party]))[DBCF::CFDE], row[DBRM::article]},
                    ", "));
        if (!rows.result().ok())
            return rows.result();
    }
    return heads.result();
}

}
