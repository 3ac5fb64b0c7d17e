// Each article's stock, day by day along the deliveries that its open orders promise.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/GIAF.h"

namespace norvo {

void giacenza_futura(const GIAF::Options& wanted);  // prints it

class FutureStockPanel final : public Panel<GIAF::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

}
