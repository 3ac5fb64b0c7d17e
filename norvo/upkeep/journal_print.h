// The print of the archive's journal of operations.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/JOUR.h"

namespace norvo {

class JournalPrint final : public Panel<JOUR::Options> {
public:
    Result run(const Options& wanted) override;
};

}
