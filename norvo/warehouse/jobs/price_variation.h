// Rewrites one price of many articles.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/VARL.h"

namespace norvo {

class PriceVariationPanel final : public Panel<VARL::Options> {
public:
    // A stop keeps the prices that are varied, and names the last; a failure of the whole keeps none.
    Result run(const Options& wanted) override;

    std::int32_t new_list = 0;  // just made: the goods that are chosen for it are all that it has

private:
    void rules() override;
    Refusal check() override;
};

// For the card of a price list
void open_varl(const VARL::Options& preset, std::int32_t new_list);

}
