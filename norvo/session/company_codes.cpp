/*
 * Looks up and changes numbering settings that have two homes, and recognises the summary accounts
 * of customers and suppliers. A Setting ties both homes to the archive whose sharing decides
 * between them; get and set look that up at each call, so a change in sharing counts at once.
 * testfixcf compares with the fixed codes after trying to refresh them, and cpartck builds on it.
 */
#include "norvo/session/company_codes.h"

#include "common/errors-accounting.h"
#include "database/client.h"
#include "kt4/base/text.h"
#include "norvo/session/company_records.h"
#include "norvo/session/registry.h"
#include "rules/account_code.h"

#include <algorithm>

using norvo::common_data;
using norvo::company_status;
using norvo::fixed_codes;

// ---- Settings with two homes

namespace {

struct Setting {
    Code archive;  // who shares it shares the setting
    TypedField<SYST::Stored, std::int32_t> own;
    TypedField<CMMN::Stored, std::int32_t> shared;
};

constexpr Setting dots {id("DBSK"), SYST::account_dots, CMMN::account_dots};
constexpr Setting first_digits {id("DBSK"), SYST::master_digits, CMMN::master_digits};
constexpr Setting second_digits {id("DBSK"), SYST::account_digits, CMMN::account_digits};
constexpr Setting last_article {id("DBMG"), SYST::last_article, CMMN::last_article};
constexpr Setting last_partner {id("DBCF"), SYST::last_customer, CMMN::last_customer};

}

// An archive without a status entry counts as not shared, which leads to the company's own value.
static bool is_shared(Code archive)
{
    const norvo::StatusEntry* status = norvo::status_of(archive);
    return status && status->shared;
}

static std::int32_t get(const Setting& setting)
{
    return is_shared(setting.archive) ? common_data()[setting.shared] : company_status()[setting.own];
}

static std::int32_t set(const Setting& setting, std::int32_t value)
{
    // The company's own field takes the value in either case; the common one changes only with a
    // shared archive, so a company with its own cards leaves the others' value alone.
    company_status().set(setting.own, value);
    if (is_shared(setting.archive))
        common_data().set(setting.shared, value);
    return value;
}

std::int32_t get_current_hSEAU()
{
    return get(dots);
}
std::int32_t get_current_hNMAS()
{
    return get(first_digits);
}
std::int32_t get_current_hNCON()
{
    return get(second_digits);
}
std::int32_t get_current_hULMG()
{
    // The limit applies to reading only: set stores the number as it comes, so what is read back
    // can be smaller.
    return std::min(get(last_article), highest_counted);
}
std::int32_t get_current_hULFO()
{
    return std::min(get(last_partner), highest_counted);
}
std::int32_t set_current_hSEAU(std::int32_t value)
{
    return set(dots, value);
}
std::int32_t set_current_hNMAS(std::int32_t value)
{
    return set(first_digits, value);
}
std::int32_t set_current_hNCON(std::int32_t value)
{
    return set(second_digits, value);
}
std::int32_t set_current_hULMG(std::int32_t value)
{
    return set(last_article, value);
}
std::int32_t set_current_hULFO(std::int32_t value)
{
    return set(last_partner, value);
}

// ---- Fixed accounts

int testfixcf(std::string_view account)
{
    ignore(ZRTUpdate_Local_CoFix(fixed_codes()), "the copy that is there serves");
    const std::string_view wanted = trim_end(account);
    int place = 0;
    // place rises before the comparison, so 0 stays free for no match: the second supplier account
    // gives 5 + 2 = 7. An empty account must not match, or it would equal a summary that was never
    // filled in.
    for (const auto& summaries : {TBXF::customer_summaries, TBXF::supplier_summaries})
        for (const auto& summary : summaries)
            if (++place; !wanted.empty() && fixed_codes()[summary] == wanted)
                return place;
    return 0;
}

std::int32_t cpartck(std::string_view account)
{
    return is_subconto(account) < 0 || testfixcf(account) ? refusal::reserved_row_account : 0;
}
