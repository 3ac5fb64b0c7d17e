/*
 * Moves the session from company to company and brings it back. The constructor of CompanyTurns
 * notes where the session stands, go_to refills it for another company, and go_home, which the
 * destructor calls too, restores what was noted.
 */
#include "norvo/session/company_turns.h"

#include "database/client.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_records.h"

#include <algorithm>

namespace norvo {

int number_of_companies()
{
    // A count of 0 in the common data still means one company.
    return std::max(1, common_data()[CMMN::companies]);
}

int company_limit()
{
    int limit = 0;
    // If several options match, the last one counts.
    for (const FieldOption& option : zrt_udp.field_options) {
        if (option.archive == id("AZIE") && option.field == id("AZIE"))
            limit = option.option;
    }
    return limit;
}

bool may_enter_all_companies()
{
    return company_limit() <= 0 || number_of_companies() == 1;
}

CompanyTurns::CompanyTurns()
    : company(zrt_udp.company)
    , warehouse(zrt_udp.warehouse)
    , previous_year(zrt_udp.previous_year)
{
}

CompanyTurns::~CompanyTurns()
{
    if (const Result home = go_home(); !home.ok())
        Kt2Err(home, id("AZIE"), {}, 0);
}

Result CompanyTurns::go_to(int wanted)
{
    if (now == wanted)
        return 0;
    // Noted before the steps that can fail, so that go_home also returns from a move that was left
    // half done.
    now = wanted;
    zrt_udp.company = wanted;
    if (const Result set = ZRTClientSetCurrentAzienda(wanted + 1); !set.ok())
        return set;
    return upd_zrt_user_data(YearToOpen::current);
}

Result CompanyTurns::go_home()
{
    if (now < 0)
        return 0;
    // Makes go_to reload even if the session already stands in the home company. The same value
    // afterwards marks it as home, so the destructor does nothing more.
    now = -1;
    const Result there = go_to(company);
    now = -1;
    // go_to has put in the first warehouse and the current year, so the person's own can only be
    // restored after it.
    zrt_udp.warehouse = warehouse;
    zrt_udp.previous_year = previous_year;
    set_calculation_settings();
    return there.ok() ? ZRTClientSetREF(warehouse) : there;
}

Result in_any_sharing_company(const Bit<SYST::Stored>& own, const std::function<bool()>& is_so)
{
    if (is_so())
        return 1;
    if (number_of_companies() == 1 || !may_enter_all_companies() || company_status()[own])
        return 0;
    const int asked = zrt_udp.company;
    CompanyTurns companies;
    for (int company = 0; company < number_of_companies(); ++company) {
        // This company has already said no above.
        if (company == asked)
            continue;
        if (const Result there = companies.go_to(company); !there.ok())
            return there;
        if (!company_status()[own] && is_so())
            return 1;
    }
    return 0;
}

}
