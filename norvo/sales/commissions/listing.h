// The list of commissions, agent by agent; the definitive one settles them.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIPR.h"

namespace norvo {

class CommissionListPanel final : public Panel<LIPR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

}
