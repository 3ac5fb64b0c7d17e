/*
 * Gathers what calculations need from a company's records, which it reads through a callback.
 * company_settings fetches the records and lets three helpers each fill their own fields of one
 * Settings object. Fields whose record is missing are filled from a blank one. The result keeps a
 * copy of the callback and calls it for every discount looked up, so whatever the callback refers
 * to must live as long as the settings do.
 */
#include "database/company_settings.h"

#include "database/keys.h"
#include "records/SYST.h"
#include "records/TBSC.h"
#include "records/TBUT.h"
#include "records/TBVA.h"
#include "records/TBXF.h"

namespace database {

// Blank where there is none.
template <class Of> static Record<Of> record_of(const CompanyRecords& read, std::string_view code = {})
{
    Record<Of> record;
    read(Of::code, code, record.bytes());
    return record;
}

static void take_years(
    rules::Settings& settings, RecordView<SYST::Stored> status, RecordView<TBUT::Stored> company)
{
    const auto currency = [](int stored) {
        return stored == static_cast<int>(rules::Currency::lire) ? rules::Currency::lire
                                                                 : rules::Currency::euro;
    };
    settings.this_year = {currency(status[SYST::currency]), company[TBUT::UTIC], company[TBUT::UTFC]};
    settings.previous_year
        = {currency(status[SYST::previous_year_currency]), company[TBUT::UTIP], company[TBUT::UTFP]};
    settings.shown_currency = currency(status[SYST::price_currency]);
    // Needs previous_year, set just above. If that year ends in 2023 and is still open, a last
    // inventory of 2022 gives true and one of 2023 false.
    settings.stock_to_carry_over = status[SYST::previous_year_open]
        && status[SYST::last_inventory_year] < calendar_date(settings.previous_year.end).year;
}

static void take_options(rules::Settings& settings, RecordView<SYST::Stored> status)
{
    settings.quantity_decimals = status[SYST::quantity_decimals];
    settings.lire_decimals = status[SYST::lire_decimals];
    settings.lire_price_decimals = status[SYST::lire_price_decimals];
    settings.euro_decimals = status[SYST::euro_decimals];
    settings.euro_price_decimals = status[SYST::euro_price_decimals];
    settings.markup_on_cost = status[SYST::markup_on_cost];
    settings.sale_prices_to_step = status[SYST::sale_prices_to_step];
    settings.prices_with_vat_to_step = status[SYST::prices_with_vat_to_step];
    settings.price_step = status[SYST::price_step];
    settings.due_day = status[SYST::fixed_due_day];
}

static void take_duties(rules::Settings& settings, RecordView<TBXF::Stored> fixed_codes)
{
    settings.duty_per_mille = fixed_codes[TBXF::draft_duty_per_mille];
    // Limit and duty belong together by index, so both lists in TBXF need at least as many
    // elements as there are brackets.
    for (std::size_t i = 0; i < settings.duty_brackets.size(); ++i)
        settings.duty_brackets[i] = {fixed_codes[TBXF::duty_limits[i]], fixed_codes[TBXF::duties[i]]};
}

rules::Settings company_settings(const CompanyRecords& read)
{
    rules::Settings settings;
    const auto status = record_of<SYST::Stored>(read);
    // The record is a temporary that ends with this statement, so the helper has to copy values
    // out of it.
    take_years(settings, status, record_of<TBUT::Stored>(read));
    take_options(settings, status);
    take_duties(settings, record_of<TBXF::Stored>(read));
    // A missing entry reads as 0 and leaves the rate that Settings starts with, so no 0 rate gets
    // through to a conversion.
    if (const rules::Dec rate = record_of<TBVA::Stored>(read, "EU")[TBVA::VALI]; rate.sign() != 0)
        settings.lire_per_euro = rate;
    settings.discounts = [read](std::string_view code) -> std::optional<std::string> {
        Record<TBSC::Stored> entry;
        // An empty code must stop here: to read it would mean the company's own record.
        if (code.empty() || !read(TBSC::code, code, entry.bytes()))
            return {};
        // Copied, because entry is gone after the return.
        return std::string(text_at(entry.bytes(), TBSC::SCSC.offset, TBSC::SCSC.length));
    };
    return settings;
}

DayNumber first_open_day(RecordView<SYST::Stored> status)
{
    // The dates come from the settings in force, just the open flag from status; both must be of
    // the same company.
    const rules::Settings& settings = rules::settings();
    return (status[SYST::previous_year_open] ? settings.previous_year : settings.this_year).start;
}

}
