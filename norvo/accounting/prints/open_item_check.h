// Prints the entries whose open item, or whose row in one, is missing. It changes nothing.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/CKPA.h"

namespace norvo {

void check_primanota_paperte();

class OpenItemCheckPanel final : public Panel<CKPA::Options> {
public:
    Result run(const Options&) override { return check_primanota_paperte(), 0; }
};

}
