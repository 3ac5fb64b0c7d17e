/*
 * Looks up the kit whose code is the article's code plus "K" and lists its components at today's
 * price; where no such card exists, or it isn't a kit, the list is empty.
 */
#include "norvo/partners/edi/levies.h"

#include "database/records.h"
#include "norvo/trade/kits.h"

namespace norvo::edi {

std::vector<Levy> levies_of(RecordView<DBMG::Stored> article)
{
    const std::string own = article[DBMG::MGCD];
    // A code that fills the field leaves no room for the "K", so there can be no such kit.
    if (own.size() == DBMG::MGCD.length)
        return {};
    const auto kit = find_record(DBMG::by_code(own + "K"));
    if (!kit || kit[DBMG::kind] != DBMG::kit)
        return {};
    std::vector<Levy> levies;
    for (const auto& component : scan(DBMX::by_head(kit.id))) {
        const auto levy = find_record(DBMG::by_code(component[DBMX::article]));
        if (!levy || component[DBMX::article] == own)
            continue;
        levies.push_back({component[DBMX::article], price_of_part(component, levy, today())});
    }
    return levies;
}

}
