// The statistics of the sales documents.
#pragma once

#include "norvo/warehouse/statistics/statistic_panel.h"
#include "panels/STVE.h"

namespace norvo {

class SalesStatisticsPanel final : public StatisticPanel<STVE::Options> {
public:
    SalesStatisticsPanel();
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

}
