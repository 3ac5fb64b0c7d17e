#include "norvo/shell/archives.h"

#include "norvo/accounting/customers.h"
#include "norvo/cards/users.h"

namespace norvo {

// Archives that aren't named here have no rules beyond their keys.
static constexpr ArchiveMaker makers[] = {
    {id("DBCF"), new_customer, nullptr},
    {id("TBPU"), new_user, nullptr},
};

std::span<const ArchiveMaker> archive_makers()
{
    return makers;
}

}
