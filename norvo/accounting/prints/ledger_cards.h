// Ledger cards: all that has moved an account, a customer or a supplier, with the running balance.
#pragma once

#include "norvo/prints/panel.h"
#include "norvo/trade/year_question.h"
#include "panels/PART.h"

namespace norvo {

void list_partitari(const PART::Options& wanted);
void partitari_from_form(std::string_view code);  // of one, for the whole year

class LedgerCardsPanel final : public Panel<PART::Options> {
public:
    Result run(const Options& wanted) override { return list_partitari(wanted), 0; }

private:
    void rules() override
    {
        if (changed(options.accounts.from))
            options.accounts.to = options.accounts.from;
    }
    Refusal check() override { return check_period_in_year(options.dates); }
};

}
