// What the closing stock of the inventory book's open year is worth; after that print the year can be closed.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/RIMF.h"

namespace norvo {

class ClosingStockPanel final : public Panel<RIMF::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

}
