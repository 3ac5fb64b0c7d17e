/*
 * Ties each archive of the area, by its four-letter id, to the code that runs its cards, and hands
 * the whole list over as an Area.
 */
#include "norvo/tables/area.h"

#include "norvo/tables/payment_terms.h"
#include "norvo/tables/table_rules.h"
#include "norvo/tables/users.h"

namespace norvo {

// Each row fills one of the two places: a function that makes a CardLogic of its own, or a plain
// rules function where rules are enough.
static constexpr ArchiveMaker makers[] = {
    {id("TBAI"), nullptr, vat_rate_rules},
    {id("TBCC"), nullptr, accounting_reason_rules},
    {id("TBCM"), nullptr, stock_reason_rules},
    {id("TBCP"), nullptr, commission_rules},
    {id("TBCR"), nullptr, cost_centre_rules},
    {id("TBCT"), new_category, nullptr},
    {id("TBMA"), nullptr, warehouse_rules},
    {id("TBNC"), new_nomenclature_entry, nullptr},
    {id("TBPG"), new_payment_terms, nullptr},
    {id("TBPU"), new_user, nullptr},
    {id("TBQC"), nullptr, withholding_reason_rules},
    {id("TBRG"), new_customer_group, nullptr},
    {id("TBRV"), nullptr, vat_register_rules},
    {id("TBSC"), nullptr, discount_rules},
    {id("TBTD"), new_document_type, nullptr},
    {id("TBUT"), new_company, nullptr},
    {id("TBVA"), nullptr, currency_rules},
    {id("TBXE"), new_balance_sheet_line, nullptr},
};

Area tables_area()
{
    return {.archives = makers};
}

}
