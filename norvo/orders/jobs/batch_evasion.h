// Customers' orders are evaded many at a time: a list of what can leave and, when asked, its documents or
// movements. Each is written once it is printed; a stop or a refusal ends the run, and what is written stays.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/EVAS.h"

namespace norvo {

// 0, or a failure that has been told.
Result evasione_ordini(const EVAS::Options& wanted);

class BatchEvasionPanel final : public Panel<EVAS::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
