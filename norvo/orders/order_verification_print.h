// The verification of orders as a person runs it: with a print of what differs.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/VERO.h"

namespace norvo {

class OrderVerificationPanel final : public Panel<VERO::Options> {
public:
    Result run(const Options& wanted) override;
};

}
