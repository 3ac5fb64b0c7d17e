// The physical inventory: a sheet to count on, the counts, and the differences that correct the stock.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/INFI.h"

namespace norvo {

class InventoryPanel final : public Panel<INFI::Options> {
public:
    Result run(const Options& wanted) override;
    Result run_second(const Options& wanted) override;  // the counts

private:
    void rules() override;
    Refusal check() override;
};

}
