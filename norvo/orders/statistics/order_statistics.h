// The statistics of customers' orders and of orders to suppliers.
#pragma once

#include "norvo/warehouse/statistics/statistic_panel.h"
#include "panels/STAQ.h"
#include "panels/STOR.h"

namespace norvo {

// Lets one panel serve both kinds of order, told apart by its options type; run prints the
// statistic, and rules keeps the panel's switches in step with its levels.
template <class Options> class OrderStatisticsPanel final : public StatisticPanel<Options> {
public:
    OrderStatisticsPanel();
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

using CustomerOrderStatisticsPanel = OrderStatisticsPanel<STOR::Options>;
using PurchaseOrderStatisticsPanel = OrderStatisticsPanel<STAQ::Options>;

}
