// Makes the keys of chosen archives anew, after the file was damaged.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/RICO.h"

namespace norvo {

class IndexRebuild final : public Panel<RICO::Options> {
public:
    Result run(const Options& wanted) override;
    Result run_second(const Options& wanted) override;  // ticks all archives, then none

private:
    std::int32_t may_open() override;
};

}
