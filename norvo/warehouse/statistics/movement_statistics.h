// The statistics of the movements of stock.
#pragma once

#include "norvo/warehouse/statistics/statistic_panel.h"
#include "panels/STMG.h"

namespace norvo {

struct MovementFiles {
    PartnerFile (*asked_for)(const STMG::Options& wanted);                   // before the print
    void (*write)(const STMG::Options& wanted, const Statistic& statistic);  // once all of it was printed
};
void install_movement_files(const MovementFiles& files);

class MovementStatisticsPanel final : public StatisticPanel<STMG::Options> {
public:
    MovementStatisticsPanel();
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    static bool can_have_stock(const Options& wanted);
};

}
