// Brings the supplier's catalogue and stock into the articles, fetched from his service or from a file that a
// person has.
#pragma once

#include "norvo/partners/supplier/service.h"
#include "norvo/prints/panel.h"
#include "panels/QVLK.h"

namespace norvo {

class SupplierUpdates final : public Panel<QVLK::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
};

// The changes since yesterday, without a word: for work by the clock. The day of the last update stays.
Result quarvel_auto_connect();

}
