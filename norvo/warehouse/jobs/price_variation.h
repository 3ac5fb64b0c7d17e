// Rewrites one price of many articles.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/VARL.h"

namespace norvo {

class PriceVariationPanel final : public Panel<VARL::Options> {
public:
    // A stop keeps the prices that are varied, and names the last; a failure of the whole keeps none.
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

void open_varl(const VARL::Options& preset);  // for the card of a price list

}
