// The list of stock: what is below its minimum or above its maximum, what moved, and what it is worth.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIMG.h"

namespace norvo {

class StockListPanel final : public Panel<LIMG::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

}
