// The lists of the cards that trade works with: articles, customers, suppliers, banks, price lists, discount
// classes and agents.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/ARMG.h"

namespace norvo {

class TradeListsPanel final : public Panel<ARMG::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

}
