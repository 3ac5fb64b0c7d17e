/*
 * Shared readings of a commission and of the company's status, on which generating, listing and
 * settling rest. A negative price is turned positive for the calculation and the result turned
 * back, so -100 gives exactly the opposite of what 100 gives. The status functions fetch it at the
 * call, so a day kept across a long job can be outdated.
 */
#include "norvo/sales/commissions/commission.h"

#include "norvo/cards/card_numbers.h"
#include "rules/row_quantity.h"
#include "rules/row_values.h"

namespace norvo {

rules::LireEuro commission_base(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view discount, std::string_view document_discount)
{
    // A discount of a fixed amount would add to a price below 0.
    if (rules::in_account_currency(price).sign() < 0)
        return -calcola_valore_totale_netto(-price, quantity, discount, document_discount);
    return calcola_valore_totale_netto(price, quantity, discount, document_discount);
}

rules::Dec pieces_of(CommissionView commission)
{
    return rules::RowUnit {rules::RowQuantity(commission[DBPR::quantity]), commission[DBPR::pieces]}
        .all_pieces();
}

SoldOn document_of(CommissionView commission)
{
    return {commission[DBPR::date], commission[DBPR::document], commission[DBPR::customer]};
}

DayNumber commissions_settled_to()
{
    return fresh_status()[SYST::commissions_printed];
}

DayNumber commissions_generated_to()
{
    return fresh_status()[SYST::commissions_updated];
}

std::int32_t NextPRRegNum()
{
    return next_card_number(SYST::last_commission);
}

}
