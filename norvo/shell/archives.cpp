#include "norvo/shell/archives.h"

#include "norvo/accounting/banks.h"
#include "norvo/accounting/customers.h"
#include "norvo/accounting/payees.h"
#include "norvo/cards/users.h"

namespace norvo {

// Archives that aren't named here have no rules beyond their keys.
static constexpr ArchiveMaker makers[] = {
    {id("DBBA"), nullptr, branch_rules},
    {id("DBBZ"), new_company_bank, nullptr},
    {id("DBCF"), new_customer, nullptr},
    {id("DBPE"), nullptr, payee_rules},
    {id("TBPU"), new_user, nullptr},
};

std::span<const ArchiveMaker> archive_makers()
{
    return makers;
}

}
