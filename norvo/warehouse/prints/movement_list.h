// The list of movements, each with its rows and its total.
#pragma once

#include "norvo/prints/panel.h"
#include "norvo/trade/year_question.h"
#include "panels/LIMV.h"

namespace norvo {

class MovementListPanel final : public Panel<LIMV::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
    Refusal check() override { return check_period_in_year(options.period); }
};

}
