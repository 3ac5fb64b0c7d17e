// The print of the bills: their lists, their forms and the files for the bank.
#pragma once

#include "norvo/exchange/bill.h"
#include "norvo/prints/panel.h"
#include "panels/LIEF.h"

namespace norvo {

// `printed` gets the bills of a whole print, and of a bank file only once that is on the disk, at `path`.
// What is wrong with a bank or a bill is told here, and answers `cancelled`.
Result print_bills(const LIEF::Options& wanted, const std::string& path, PrintedBills& printed,
    const BillNumbers& left_out = {});

// The same for a person, who names the file before and is offered to mark the bills afterwards. He is asked
// about bills whose money has come already.
Result stampa_effetti(LIEF::Options wanted);

class BillsPrint final : public Panel<LIEF::Options> {
public:
    Result run(const Options& wanted) override { return stampa_effetti(wanted); }

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    void propose_last_due();

    DayNumber proposed_last_due = 0;
};

}
