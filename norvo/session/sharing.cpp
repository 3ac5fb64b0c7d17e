/*
 * Tells from an archive's home in the database whether companies can share it, and lists archives
 * with their companies for work on one company or on all. An archive that the database doesn't
 * know counts as each company's own when asked about, but add_dbspecs2dh adds nothing for it. The
 * two table functions run fixed lists through add_all, which sums what was added.
 */
#include "norvo/session/sharing.h"

#include "database/archive.h"

#include <numeric>
#include <span>

namespace norvo {

using database::Home;

static Home home_of(Code archive)
{
    const database::Archive* known = database::find_archive(archive);
    return known ? known->home : Home::company;
}

bool xx_is_common_db(Code archive)
{
    return home_of(archive) != Home::company;
}

bool xx_is_separate_db(Code archive, int separated)
{
    // With separated = 5, which is 4 + 1, articles and customers are separate and accounts are
    // not. The bits have no effect on Home::shared and Home::company.
    switch (home_of(archive)) {
    case Home::shared:
        return false;
    case Home::customers:
        return separated & 1;
    case Home::accounts:
        return separated & 2;
    case Home::articles:
        return separated & 4;
    case Home::company:
        break;
    }
    return true;
}

int add_dbspecs2dh(std::vector<ArchiveSpec>& specs, Code archive, int company, int companies)
{
    if (!database::find_archive(archive))
        return 0;
    const std::size_t before = specs.size();
    // For company -1 and 3 companies, a common archive gets one entry with -1, while a company's
    // own gets three, for 0, 1 and 2. A company from 0 up gives one entry with its number, even
    // for a common archive.
    if (company >= 0 || xx_is_common_db(archive)) {
        specs.push_back({archive, static_cast<std::int16_t>(company)});
    } else {
        for (int each = 0; each < companies; ++each)
            specs.push_back({archive, static_cast<std::int16_t>(each)});
    }
    // Counts just the new entries: specs may already hold others, and duplicates aren't looked
    // for.
    return static_cast<int>(specs.size() - before);
}

static int add_all(
    std::vector<ArchiveSpec>& specs, std::span<const Code> archives, int company, int companies)
{
    return std::accumulate(archives.begin(), archives.end(), 0,
        [&](int added, Code archive) { return added + add_dbspecs2dh(specs, archive, company, companies); });
}

int add_cmmn_tble_specs(std::vector<ArchiveSpec>& specs, int company, int companies)
{
    // A table's home, not its place in this list, decides whether it gets one entry or one for
    // each company.
    static constexpr Code tables[]
        = {id("TBUT"), id("TBAI"), id("TBPG"), id("TBRG"), id("TBCC"), id("TBCO"), id("TBXE"), id("TBCB"),
            id("TBDE"), id("TBCT"), id("TBOL"), id("TBTP"), id("TBCM"), id("TBZO"), id("TBVE"), id("TBSC"),
            id("TBVA"), id("TBCP"), id("TBQA"), id("TBQC"), id("TBPU"), id("TBMF"), id("DBNO"), id("TBNC")};
    return add_all(specs, tables, company, companies);
}

int add_azie_tble_specs(std::vector<ArchiveSpec>& specs, int company, int companies)
{
    static constexpr Code tables[] = {id("TBRV"), id("TBMA"), id("TBTD"), id("TBPI"), id("TBIC"), id("TBDP")};
    return add_all(specs, tables, company, companies);
}

}
