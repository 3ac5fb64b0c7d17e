// The balance sheet is asked for: its print and, where that is wanted, its XBRL file.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/STCE.h"

namespace norvo {

// Without a path there is no file, and none after a print that wasn't whole.
Result list_bilcee(const STCE::Options& wanted, const std::string& xbrl_path = {});

class BalanceSheetPanel final : public Panel<STCE::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
