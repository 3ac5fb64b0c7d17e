// Old movements leave the archive; what they did to the stock and to orders stays.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/RIPG.h"

namespace norvo {

// Of the year in view, and all or nothing.
class ConsolidationPanel final : public Panel<RIPG::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    Refusal check() override;
};

}
