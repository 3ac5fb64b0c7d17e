#include "norvo/accounting/area.h"

#include "norvo/accounting/banks.h"
#include "norvo/accounting/cost_splits.h"
#include "norvo/accounting/customers.h"
#include "norvo/accounting/payees.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {id("DBBA"), nullptr, branch_rules},
    {id("DBBZ"), new_company_bank, nullptr},
    {id("DBCF"), new_customer, nullptr},
    {id("DBDR"), new_cost_split, nullptr},
    {id("DBPE"), nullptr, payee_rules},
};

Area accounting_area()
{
    return {.archives = archives};
}

}
