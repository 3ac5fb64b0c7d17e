// Companies of one file share customers, articles and accounts, or have their own.
#include "database/calls.h"

#include "database/renewed_records.h"
#include "kt4/base/memory.h"
#include "records/CMMN.h"
#include "records/SYST.h"

#include <algorithm>

namespace database {

// The groups of archives that a company has for itself.
static std::int32_t own_groups(ConstBytes status)
{
    return RecordView<SYST::Stored>(status)[SYST::separate_archives];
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

std::int32_t own_groups_in(CompanyFile& file, std::int32_t company)
{
    std::int32_t groups = 0;
    for (const Archive& archive : archives())
        if (const std::int32_t group = group_of(archive.home);
            group != 0 && file.last_id({&archive, company, company}) > 0)
            groups |= group;
    return groups;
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

OwnedArchive Engine::of_company(std::int32_t company, const Archive& archive)
{
    const std::int32_t group = group_of(archive.home);
    const bool own = archive.home == Home::company || (group != 0 && groups_of(company) & group);
    return {&archive, own ? company : 0, company};
}

OwnedArchive Engine::owned(const Session& session, const Archive& archive, std::int32_t warehouse)
{
    OwnedArchive owned = of_company(session.company, archive);
    owned.warehouse = warehouse != 0 ? warehouse : session.warehouse;
    return owned;
}

// Settings of a group that hold for all who share it; who doesn't has them in its own status.
static constexpr struct {
    Home group;
    Field common;
    Field own;
} settings[] = {
    {Home::customers, CMMN::last_customer, SYST::last_customer},
    {Home::customers, CMMN::last_payee, SYST::last_payee},
    {Home::articles, CMMN::last_article, SYST::last_article},
    {Home::accounts, CMMN::account_dots, SYST::account_dots},
    {Home::accounts, CMMN::master_digits, SYST::master_digits},
    {Home::accounts, CMMN::account_digits, SYST::account_digits},
};

void follow_sharing(Call& call, std::int32_t company, ConstBytes old, std::span<std::byte> status)
{
    const std::int32_t separated = own_groups(status) & ~own_groups(old);
    std::int32_t begun = 0;
    for (const Archive& archive : archives())
        if (separated & group_of(archive.home) && call.file.separate(archive, company)) {
            copy_notes(call.file, archive, company);
            begun |= group_of(archive.home);
        }
    const auto common = begun ? call.file.record(shared_by_all(id("CMMN")), 1) : std::nullopt;
    for (const auto& setting : settings)
        if (common && begun & group_of(setting.group))
            std::ranges::copy(setting.common.in(ConstBytes(*common)), setting.own.in(status).begin());
}

}
