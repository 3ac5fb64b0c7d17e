// Norvo proposes what to buy from whom, and after the print makes the orders where the person agrees.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/GENA.h"

namespace norvo {

// On any of its bases. 0, `cancelled`, or the refusal of the orders' type; what happens later has been told.
Result gen_ord_acquisto(const GENA::Options& wanted);

class PurchaseGenerationPanel final : public Panel<GENA::Options> {
public:
    Result run(const Options& wanted) override { return gen_ord_acquisto(wanted); }

private:
    void start() override;
    void rules() override;
    Refusal check() override;
    Refusal cfp_gene() const;  // checks the supplier, the date and the type
    Refusal cfp_peri() const;  // checks the periods
};

}
