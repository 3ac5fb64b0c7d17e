// Companies of one file share customers, articles and accounts, or have their own.
#include "database/calls.h"

#include "kt4/base/memory.h"

namespace database {

// In a company's status: the groups of archives that it has for itself.
static constexpr std::size_t own_groups_place = 804;

static std::int32_t own_groups(ConstBytes status)
{
    return load_little<std::int32_t>(status.data() + own_groups_place);
}

static std::int32_t group_of(Home home)
{
    switch (home) {
    case Home::customers:
        return 1;
    case Home::accounts:
        return 2;
    case Home::articles:
        return 4;
    default:
        return 0;
    }
}

std::int32_t Engine::groups_of(std::int32_t company)
{
    const OwnedArchive statuses = shared_by_all(id("SYST"));
    if (const std::int32_t changes = file.changes(statuses); changes != changes_seen) {
        company_groups.clear();
        changes_seen = changes;
    }
    if (const auto known = company_groups.find(company); known != company_groups.end())
        return known->second;
    const auto status = file.record(statuses, company);
    return company_groups[company] = status ? own_groups(*status) : 0;
}

OwnedArchive Engine::owned(const Session& session, const Archive& archive, std::int32_t warehouse)
{
    const std::int32_t group = group_of(archive.home);
    const bool own = archive.home == Home::company || (group != 0 && groups_of(session.company) & group);
    return {
        &archive, own ? session.company : 0, session.company, warehouse != 0 ? warehouse : session.warehouse};
}

void follow_sharing(Call& call, std::int32_t company, ConstBytes old, ConstBytes status)
{
    const std::int32_t separated = own_groups(status) & ~own_groups(old);
    for (const Archive& archive : archives())
        if (separated & group_of(archive.home)) {
            call.file.separate(archive, company);
            copy_notes(call.file, archive, company);
        }
}

}
