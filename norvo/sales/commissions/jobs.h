// Commissions are generated from the confirmed documents of a period, and deleted once they are settled.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/CLPR.h"
#include "panels/GEPR.h"

namespace norvo {

// All of a period, or none.
class CommissionGenerationPanel final : public Panel<GEPR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    Refusal check() override;
};

class CommissionDeletionPanel final : public Panel<CLPR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    Refusal check() override;
};

}
