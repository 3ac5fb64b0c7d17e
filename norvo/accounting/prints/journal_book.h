// The journal book: every entry of a period in the order of their dates, as a trial or for good.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/GIOR.h"

namespace norvo {

// A definitive print closes the period and unlinks its open items, all or nothing.
Result list_giorcont(const GIOR::Options& wanted);

class JournalBookPanel final : public Panel<GIOR::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
