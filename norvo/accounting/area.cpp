#include "norvo/accounting/area.h"

#include "norvo/accounting/accounts.h"
#include "norvo/accounting/banks.h"
#include "norvo/accounting/cost_splits.h"
#include "norvo/accounting/customers.h"
#include "norvo/accounting/journal/journal.h"
#include "norvo/accounting/payees.h"

namespace norvo {

static constexpr ArchiveMaker archives[] = {
    {id("DBBA"), nullptr, branch_rules},
    {id("DBBZ"), new_company_bank, nullptr},
    {id("DBCF"), new_customer, nullptr},
    {id("DBDR"), new_cost_split, nullptr},
    {id("DBPE"), nullptr, payee_rules},
    {id("DBPN"), new_journal_card, nullptr},
};

static constexpr Command commands[] = {
    before_opening(id("DBPN"), [] { return chkcocofix().code; }),
};

static constexpr ListMaker lists[] = {
    {id("DBPN"), journal_list},
};

Area accounting_area()
{
    return {.archives = archives, .commands = commands, .lists = lists};
}

}
