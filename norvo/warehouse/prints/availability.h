// What is on hand of each article, and what will be left of it after the open orders.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/DIMG.h"

namespace norvo {

class AvailabilityPanel final : public Panel<DIMG::Options> {
public:
    Result run(const Options& wanted) override;
};

}
