// The statistics of the movements of stock.
#pragma once

#include "norvo/warehouse/statistics/statistic_panel.h"
#include "panels/STMG.h"

namespace norvo {

class MovementStatisticsPanel final : public StatisticPanel<STMG::Options> {
public:
    MovementStatisticsPanel();
    Result run(const Options& wanted) override;

private:
    void rules() override;
    static bool can_have_stock(const Options& wanted);
};

}
