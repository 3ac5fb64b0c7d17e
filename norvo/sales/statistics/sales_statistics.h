// The statistics of the sales documents.
#pragma once

#include "norvo/warehouse/statistics/statistic_panel.h"
#include "panels/STVE.h"

namespace norvo {

// A row that a statistic has taken.
struct SoldRow {
    std::int32_t document = 0;  // its number
    DayNumber date = 0;
    std::string customer, destination, article, agreement;
    rules::Dec pieces;  // a credit note's are negative
};

struct SalesFiles {
    PartnerFile (*asked_for)(const STVE::Options& wanted);                  // before the print
    void (*write)(const STVE::Options& wanted, std::vector<SoldRow> rows);  // once all of it was printed
};
void install_sales_files(const SalesFiles& files);

class SalesStatisticsPanel final : public StatisticPanel<STVE::Options> {
public:
    SalesStatisticsPanel();
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

}
