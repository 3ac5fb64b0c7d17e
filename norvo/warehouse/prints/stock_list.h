// The list of stock: what is below its minimum or above its maximum, what moved, and what it is worth.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIMG.h"
#include "rules/decimal.h"

#include <span>

namespace norvo {

struct SurveyedStock {
    std::int32_t article;
    rules::Dec on_hand;
};
// Gets what the inventory has printed when its articles begin with "#INFOSCAN"; the day is that of the stock.
using StockSurvey = void (*)(std::span<const SurveyedStock> stock, DayNumber day);
void install_stock_survey(StockSurvey write);

class StockListPanel final : public Panel<LIMG::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override;
};

}
