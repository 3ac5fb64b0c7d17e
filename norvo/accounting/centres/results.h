// What the centres have cost and earned: by centre, by account or by aggregation, and movement by movement.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/BICR.h"
#include "panels/PACR.h"

namespace norvo {

class CentreBalancePanel final : public Panel<BICR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

void list_part_cr(const PACR::Options& wanted);  // the centres' cards, movement by movement

class CentreCardsPanel final : public Panel<PACR::Options> {
public:
    Result run(const Options& wanted) override { return list_part_cr(wanted), 0; }

private:
    void start() override;
    void rules() override { enable(options.centre, options.centres == PACR::Centres::one); }
};

}
