// The list of movements, each with its rows and its total.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIMV.h"

namespace norvo {

class MovementListPanel final : public Panel<LIMV::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void rules() override;
};

}
