// The stock of the year in view as a print shows it: as it is now, or as it was at the end of a day.
#pragma once

#include "norvo/warehouse/rebuilt_stock.h"

#include <map>
#include <vector>

namespace norvo {

// Up to this day the movements of the year in view are folded into the articles; 0 when none are.
DayNumber consolidation_date();
// 0, or the refusal of a day that lies in the consolidated time, or whose stock the other year has.
std::int32_t check_stock_date(DayNumber day);

// The one that is named, or all in their order.
std::vector<std::string> warehouse_codes(std::string_view only = {});

class StockAtDate {
public:
    explicit StockAtDate(DayNumber day);  // 0: now

    DayNumber date() const;  // of the figures; for now, today or the last movement's if that is later
    // The article is the warehouse's.
    Result read(RecordView<DBMG::Stored> article, rules::Warehouse warehouse, rules::Stock& stock);
    // The same for an article of any warehouse; one that this warehouse lacks has no stock.
    Result read(std::int32_t article, std::string_view warehouse, rules::Stock& stock);
    Result read_everywhere(std::int32_t article, rules::Stock& stock);
    // At what it values the stock that one warehouse has: goods that it never paid for cost what they cost in
    // all warehouses together.
    Result find_cost(std::int32_t article, rules::StockView stock, rules::LireEuro& cost);

private:
    const DayNumber day;
    const std::vector<std::string> warehouses = warehouse_codes();
    StockRebuilder rebuilder;
};

// The stock of the session's warehouse at the end of several days.
class StockOfDays {
public:
    Result read(RecordView<DBMG::Stored> article, DayNumber day, rules::Stock& stock);

private:
    const DayNumber last_movement = StockAtDate(0).date();
    std::map<DayNumber, StockAtDate> days;
};

// What an article's history in these warehouses begins with: the stock that was consolidated, or is still to
// be carried over from last year.
Result read_opening(std::int32_t article, const std::vector<std::string>& warehouses, rules::Stock& stock);

}
