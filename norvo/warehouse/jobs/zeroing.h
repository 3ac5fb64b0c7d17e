// Sets the counters of articles, of the inventory book and of agents to zero, each archive whole or not at
// all.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/AZZM.h"

namespace norvo {

class ZeroingPanel final : public Panel<AZZM::Options> {
public:
    Result run(const Options& wanted) override;
};

}
