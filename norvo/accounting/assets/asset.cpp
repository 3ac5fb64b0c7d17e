/*
 * Proposes numbers for new assets and works out an asset's values by starting from opening_values
 * and applying its movements one after another. update_one_cespite writes the result on the head,
 * so it must run again when the movements change, as leave_out_next_year does after dropping the
 * later ones.
 */
#include "norvo/accounting/assets/asset.h"

#include "common/assets.h"
#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "records/TBCB.h"

namespace norvo {

std::int32_t NextCENum(DayNumber bought)
{
    const auto status = fresh_status();
    const int current = status[SYST::vat_year];
    const int year = bought ? calendar_date(bought).year : current;
    const std::int32_t last = status[year == current ? SYST::last_asset : SYST::last_asset_next_year];
    // Starts after the last number on record and steps over those already in use: if the first two
    // are taken, the third is proposed.
    std::int32_t number = rules::asset_number(year, last + 1);
    while (has_record(DBCE::by_number(number)))
        ++number;
    return number;
}

int year_of_depreciation()
{
    return calendar_date(rules::settings().year().end).year;
}

std::string category_title(std::string_view code)
{
    return find_record(TBCB::by_code(code))[TBCB::CBDE];
}

bool is_disposed_of(RecordView<DBCE::Stored> asset)
{
    return asset[DBCE::state] == lces::sold || asset[DBCE::state] == lces::scrapped;
}

rules::AssetValues opening_values(const rules::LireEuro& depreciable, const rules::Dec& fiscal_rate)
{
    return {depreciable, Calce_pc(fixed_codes()[TBXF::least_depreciation], fiscal_rate)};
}

rules::Shortfall apply_movement(rules::AssetValues& values, RecordView<DBRC::Stored> movement)
{
    return values.move(movement[DBRC::kind], rates_of(movement), movement[DBRC::amount]);
}

rules::AssetValues values_of(const Asset& asset, DayNumber last)
{
    auto values = opening_values(asset.head[DBCE::depreciable], asset.head[DBCE::fiscal_rate]);
    // A movement works on the values left by those before it, so they are applied in the order of
    // the rows; one dated on the last day still counts.
    for (const AssetMovement& movement : asset.rows)
        if (movement[DBRC::date] <= last)
            apply_movement(values, movement);
    return values;
}

void update_one_cespite(Asset& asset)
{
    const auto values = values_of(asset);
    asset.head.set(DBCE::updated, values.updated).set(DBCE::depreciated, values.depreciated);
    asset.head.set(DBCE::not_taken, values.not_taken);
}

void leave_out_next_year(Asset& asset)
{
    const DayNumber last = rules::settings().year().end;
    const auto is_later = [last](const AssetMovement& movement) { return movement[DBRC::date] > last; };
    const bool has_later = std::erase_if(asset.rows, is_later) > 0;
    if (has_later)
        update_one_cespite(asset);
    // A disposal after the year's end is undone too: with a year ending on 31 December, an asset
    // sold on 10 January has its disposal taken back.
    if (is_disposed_of(asset.head) && (has_later || asset.head[DBCE::disposed_on] > last))
        database::take_back(asset.head);
}

}
