// The trial balance: debits, credits and balance of the accounts, of the customers or of the suppliers.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/BILV.h"

namespace norvo {

void list_bilver(const BILV::Options& wanted);

class TrialBalancePanel final : public Panel<BILV::Options> {
public:
    Result run(const Options& wanted) override { return list_bilver(wanted), 0; }

private:
    void rules() override;
    Refusal check() override;
    bool command_key(char32_t letter) override;
};

}
