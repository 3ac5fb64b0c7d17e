// The yearly lists of customers and of suppliers with their VAT amounts.
#pragma once

#include "norvo/prints/panel.h"
#include "panels/ALLE.h"

namespace norvo {

void list_elenco_iva_cf(const ALLE::Options& wanted);
void list_alle(const ALLE::Options& wanted);  // in the form of the years up to 2005

class VatListsPanel final : public Panel<ALLE::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
