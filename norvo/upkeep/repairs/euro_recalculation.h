// Euro amounts made anew from those in lire, which stay as they are.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/RIEU.h"

#include <string>

namespace norvo {

class EuroRecalculation final : public Panel<RIEU::Options> {
public:
    Result run(const Options& wanted) override;

private:
    bool runs_unchanged() override { return false; }
};

// `archives` as in "DBPA DBRP"; company from 1, or 0 for all. What companies share is converted once.
Result ricalcola_euro(const std::string& archives, int company);

}
