// The VAT of a period, worked out from its journal entries, and what storing it does to the company's status.
// A settlement posts nothing.
#pragma once

#include "norvo/accounting/prints/vat_progressives.h"
#include "records/TBLQ.h"

namespace norvo {

using SettlementFigures = Record<TBLQ::Stored>;

struct Settlement {
    SettlementFigures figures;
    std::vector<VatProgressive> rows;  // by register and VAT code
    std::map<std::string, rules::Dec> for_resale;
    rules::Dec apportioned_takings;
    rules::Dec declared_sales;  // taxable, as the periodic declaration counts them
    rules::Dec declared_purchases;
    std::string activity;  // whose registers alone are counted; empty: all

    Period period() const { return {figures[TBLQ::from], figures[TBLQ::to]}; }
    bool operator==(const Settlement&) const = default;
};

struct SettlementRequest {
    DayNumber to = 0;  // it begins where the last one ended
    std::string description;
    rules::Dec credit_used;
    std::string activity;  // only its registers, and nothing of other periods; empty = the whole company
};

bool ends_year(DayNumber day);

// These four go by the session's copy of the status.
DayNumber first_unsettled_day();
DayNumber first_unsettled_entry();  // of the year's VAT, or the first payment that made some due; 0 = none
rules::Dec available_credit();
Result check_settlement(const SettlementRequest& request);

// The rows, and the figures up to the debit or credit of the period.
Result sum_period(const Period& period, std::string_view activity, Settlement& settlement, Waits waits);
Result calculate_settlement(
    const SettlementRequest& request, Settlement& settlement, Waits waits = Waits::can_be_stopped);
rules::Dec carried_forward(const SettlementFigures& figures);  // a credit; below 0 a debt too small to pay

// Whole or not at all, and only while the period still gives what was printed. Answers its number.
Result store_settlement(const SettlementRequest& request, const Settlement& printed);
// It was deleted, with its days open again: the next one begins with the credit or debt that it had found,
// unless somebody has typed another.
Result take_back_credits(const SettlementFigures& deleted);
Result read_settlement(std::int32_t number, Settlement& settlement);
std::vector<SettlementFigures> settlements_of(int year);

}
