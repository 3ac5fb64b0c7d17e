#include "norvo/shell/archives.h"

#include "norvo/accounting/customers.h"

namespace norvo {

// Archives that aren't named here have no rules beyond their keys.
static constexpr ArchiveMaker makers[] = {
    {id("DBCF"), new_customer, nullptr},
};

std::span<const ArchiveMaker> archive_makers()
{
    return makers;
}

}
