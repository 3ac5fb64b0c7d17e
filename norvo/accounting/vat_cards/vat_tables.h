// The cards of VAT settlements, declarations and progressives.
#pragma once

#include "kt4/base/date.h"
#include "norvo/cards/card.h"
#include "records/TBDP.h"

namespace norvo {

// The month, or the quarter where the company settles so; the other is 0.
struct SettlementPeriod {
    int month = 0;
    int quarter = 0;
    DayNumber last_day = 0;
};
SettlementPeriod fill_period_liqiva(DayNumber day);  // that the day is settled in

std::int32_t NextDPRegNum();  // a proposal: the next declaration's number
std::int32_t NextLQRegNum();  // the next settlement's

namespace declaration {
inline constexpr int periodic = 1;
inline constexpr int annual = 2;
}

// Fills in who declares, and for which period: the one after the last settlement.
void begin_declaration(RecordRef<TBDP::Stored> declared, int kind);
// Works out the amounts that follow from the others.
void complete_declaration(RecordRef<TBDP::Stored> declared);

std::unique_ptr<CardLogic> new_vat_settlement();
std::unique_ptr<CardLogic> new_vat_declaration();
std::unique_ptr<CardLogic> new_vat_totals();  // a register or a rate has many, so their keys repeat
std::unique_ptr<CardLogic> new_register_totals();

}
