// A VAT register is printed for a period, as a trial or for good.
#pragma once

#include "norvo/accounting/prints/vat_sums.h"
#include "norvo/prints/panel.h"
#include "panels/REGV.h"

namespace norvo {

Result list_regiva(const REGV::Options& wanted);

// Stores a definitive print, whole or not at all; `book` and `printed` are what went onto the pages. Days
// that were printed before aren't counted again, and those that an earlier end opens again are taken back.
Result close_register(
    const VatRegister& book, const Period& period, const RegisterSums& printed, int last_page);

class VatRegisterPanel final : public Panel<REGV::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    void set_regiva_info();  // proposes what comes after the last print
};

}
