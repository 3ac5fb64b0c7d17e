// The stock of the year in view as a print shows it: as it is now, or as it was at the end of a day.
#pragma once

#include "norvo/warehouse/rebuilt_stock.h"

#include <vector>

namespace norvo {

// Up to this day the movements of the year in view are folded into the articles; 0 when none are.
DayNumber consolidation_date();
// 0, or the refusal of a day that lies in the consolidated time.
std::int32_t check_stock_date(DayNumber day);

// The one that is named, or all in their order.
std::vector<std::string> warehouse_codes(std::string_view only = {});

class StockAtDate {
public:
    explicit StockAtDate(DayNumber day);  // 0: now

    DayNumber date() const;  // of the figures; for now, that of the last movement
    // The article is the warehouse's.
    Result read(RecordView<DBMG::Stored> article, rules::Warehouse warehouse, rules::Stock& stock);
    // The same for an article of any warehouse; one that this warehouse lacks has no stock.
    Result read(std::int32_t article, std::string_view warehouse, rules::Stock& stock);

private:
    const DayNumber day;
    StockRebuilder rebuilder;
};

// An article's stock in these warehouses together: what was consolidated of it, and all of it.
Result read_consolidated(
    std::int32_t article, const std::vector<std::string>& warehouses, rules::Stock& stock);
Result read_live(std::int32_t article, const std::vector<std::string>& warehouses, rules::Stock& stock);

}
