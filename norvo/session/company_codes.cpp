#include "norvo/session/company_codes.h"

#include "database/client.h"
#include "kt4/base/integer.h"
#include "norvo/session/field_text.h"
#include "norvo/session/registry.h"
#include "norvo/session/session.h"
#include "records/CMMN.h"
#include "records/SYST.h"
#include "records/TBXF.h"
#include "rules/account_code.h"

#include <algorithm>

using norvo::zrt_udp;

// ---- Settings with two homes

namespace {

struct Setting {
    Code archive;  // who shares it shares the setting
    Field own;
    Field shared;
};

constexpr Setting dots {id("DBSK"), SYST::STss, CMMN::CMpu};
constexpr Setting first_digits {id("DBSK"), SYST::STm1, CMMN::CMcm};
constexpr Setting second_digits {id("DBSK"), SYST::STm2, CMMN::CMcn};
constexpr Setting last_article {id("DBMG"), SYST::STua, CMMN::CMua};
constexpr Setting last_partner {id("DBCF"), SYST::STuc, CMMN::CMuc};

}

static bool is_shared(Code archive)
{
    const norvo::StatusEntry* status = norvo::status_of(archive);
    return status && status->shared;
}

static std::int32_t get(const Setting& setting)
{
    const auto place = is_shared(setting.archive) ? setting.shared.in(std::span<std::byte>(zrt_udp.common))
                                                  : setting.own.in(std::span<std::byte>(zrt_udp.status));
    return BinToLong(static_cast<int>(place.size()), place.data());
}

static std::int32_t set(const Setting& setting, std::int32_t value)
{
    LongToBin(setting.own.length, value, setting.own.in(std::span<std::byte>(zrt_udp.status)).data());
    if (is_shared(setting.archive))
        LongToBin(
            setting.shared.length, value, setting.shared.in(std::span<std::byte>(zrt_udp.common)).data());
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
    return get(last_article);
}
std::int32_t get_current_hULFO()
{
    return get(last_partner);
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
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the copy that is there serves");
    static constexpr Field fixed[] = {TBXF::FXC1, TBXF::FXC2, TBXF::FXC3, TBXF::FXC4, TBXF::FXC5, TBXF::FXF1,
        TBXF::FXF2, TBXF::FXF3, TBXF::FXF4, TBXF::FXF5};
    const std::string_view wanted = trim_end(account);
    const auto found = std::ranges::find_if(fixed, [wanted](const Field& field) {
        return norvo::stored_text(field.in(std::span<const std::byte>(zrt_udp.fixed_codes))) == wanted;
    });
    return wanted.empty() || found == std::end(fixed) ? 0 : static_cast<int>(found - std::begin(fixed)) + 1;
}

std::int32_t cpartck(std::string_view account)
{
    return is_subconto(account) < 0 || testfixcf(account) ? -2068 : 0;
}
