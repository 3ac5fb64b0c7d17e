// Invoices whose VAT falls due when they are paid: their card, and what is still outstanding of them.
#pragma once

#include "norvo/cards/makers.h"
#include "norvo/prints/panel.h"
#include "panels/SIVD.h"

namespace norvo {

struct ListLogic;

std::unique_ptr<CardLogic> new_deferred_vat();
void deferred_reasons_lookup(ListLogic& list);  // those of the card's kind of deferral
std::int32_t NextFDRegNum();                    // a proposal: the database gives the number

// The invoices of a period, as they stood at its end.
void list_situazione_iva_diff(const SIVD::Options& wanted);
// The same for a year, with the earlier invoices that were outstanding or moved in it.
void list_riep_anno_iva_diff(const SIVD::Options& wanted);

class DeferredVatPanel final : public Panel<SIVD::Options> {
public:
    Result run(const Options& wanted) override;

private:
    void start() override;
    void rules() override;
    Refusal check() override;
};

}
