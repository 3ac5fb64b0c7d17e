// The VAT data on the cards of customers or suppliers, a line each.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/LIDI.h"

namespace norvo {

void list_dati_iva(const LIDI::Options& wanted);

class VatDataPanel final : public Panel<LIDI::Options> {
public:
    Result run(const Options& wanted) override { return list_dati_iva(wanted), 0; }

private:
    void start() override;
    void rules() override;
};

}
