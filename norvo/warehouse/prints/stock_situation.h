// Where the goods lie: by warehouse, by deposit, and how much of them is available.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/SITD.h"

namespace norvo {

class StockSituationPanel final : public Panel<SITD::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

}
