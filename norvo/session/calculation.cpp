// What calculations know of the open company, gathered from its records.
#include "database/client.h"
#include "kt4/base/memory.h"
#include "norvo/session/session.h"
#include "records/SYST.h"
#include "records/TBSC.h"
#include "records/TBUT.h"
#include "records/TBVA.h"
#include "records/TBXF.h"
#include "rules/settings.h"

namespace norvo {

using Bytes = std::span<const std::byte>;

static int number(const Field& field, Bytes record)
{
    return load_little<std::int16_t>(field.in(record).data());
}

static DayNumber day(const Field& field, Bytes record)
{
    return load_little<DayNumber>(field.in(record).data());
}

static rules::Currency currency(const Field& field, Bytes status)
{
    return number(field, status) == 1 ? rules::Currency::lire : rules::Currency::euro;
}

static std::optional<std::string> discount_of_table(std::string_view code)
{
    std::array<std::byte, 40> record {};
    if (ZRTGetRecordFromKey(id("TBSC"), 1, key_bytes(code), record) < 0)
        return {};
    const auto text = TBSC::SCSC.in(Bytes(record));
    return std::string(reinterpret_cast<const char*>(text.data()), text.size());
}

static void take_duties(rules::Settings& settings, Bytes fixed_codes)
{
    using namespace TBXF;
    static constexpr Field limits[] = {XFl1, XFl2, XFl3, XFl4, XFl5};
    static constexpr Field duties[] = {XFd1, XFd2, XFd3, XFd4, XFd5};
    settings.duty_per_mille = rules::Dec(XFbt.in(fixed_codes));
    for (std::size_t i = 0; i < settings.duty_brackets.size(); ++i)
        settings.duty_brackets[i] = {limits[i].in(fixed_codes), duties[i].in(fixed_codes)};
}

void set_calculation_settings()
{
    const Bytes status = zrt_udp.status;
    const Bytes company = zrt_udp.company_record;
    rules::Settings settings;
    settings.this_year = {currency(SYST::STva, status), day(TBUT::UTIC, company), day(TBUT::UTFC, company)};
    settings.previous_year
        = {currency(SYST::STvp, status), day(TBUT::UTIP, company), day(TBUT::UTFP, company)};
    settings.works_on_previous_year = zrt_udp.previous_year;
    settings.shown_currency = settings.year().currency;
    std::array<std::byte, 102> euro {};
    if (ZRTGetRecordFromKey(id("TBVA"), 1, key_bytes("EU"), euro) >= 0) {
        if (const rules::Dec rate(TBVA::VALI.in(Bytes(euro))); rate != rules::Dec())
            settings.lire_per_euro = rate;
    }
    settings.quantity_decimals = number(SYST::STdq, status);
    settings.lire_decimals = number(SYST::STdv, status);
    settings.lire_price_decimals = number(SYST::STd1, status);
    settings.euro_decimals = number(SYST::STde, status);
    settings.euro_price_decimals = number(SYST::STdu, status);
    settings.markup_on_cost = number(SYST::STcv, status) & 1;
    settings.sale_prices_to_step = number(SYST::STar, status) & 1;
    settings.prices_with_vat_to_step = number(SYST::STar, status) & 2;
    settings.price_step = SYST::STaa.in(status);
    settings.due_day = number(SYST::STgf, status);
    take_duties(settings, zrt_udp.fixed_codes);
    settings.discounts = discount_of_table;
    xx_do_local_set(std::move(settings));
}

}
