/*
 * Marks an asset as disposed of or back in use, and corrects its depreciations when its value
 * changes. follow_value steps two running values, of the old card and of the new, through the
 * movements in order. A corrected amount thus already counts for the movements after it.
 */
#include "database/asset_value.h"

#include "common/assets.h"

#include <algorithm>

namespace database {

// Whatever isn't a sale counts as scrapping, so leaves_firm has to be asked first, as
// is_disposed_by does.
static int state_after(RecordView<DBRC::Stored> movement)
{
    return movement[DBRC::kind] == lcem::sale ? lces::sold : lces::scrapped;
}

bool leaves_firm(RecordView<DBRC::Stored> movement)
{
    return movement[DBRC::kind] == lcem::sale || movement[DBRC::kind] == lcem::scrapping;
}

void dispose_of(RecordRef<DBCE::Stored> asset, RecordView<DBRC::Stored> movement)
{
    asset.set(DBCE::state, state_after(movement)).set(DBCE::disposed_on, movement[DBRC::date]);
}

bool is_disposed_by(RecordView<DBCE::Stored> asset, RecordView<DBRC::Stored> movement)
{
    return leaves_firm(movement) && asset[DBCE::state] == state_after(movement)
        && asset[DBCE::disposed_on] == movement[DBRC::date];
}

void take_back(RecordRef<DBCE::Stored> asset)
{
    asset.set(DBCE::state, lces::in_use).set(DBCE::disposed_on, 0);
}

rules::DepreciationRates rates_of(RecordView<DBRC::Stored> movement)
{
    return {
        movement[DBRC::ordinary_rate], movement[DBRC::anticipated_rate], movement[DBRC::accelerated_rate]};
}

void follow_value(const WholeCard<DBCE::Stored, DBRC::Stored>& was, WholeCard<DBCE::Stored, DBRC::Stored>& is,
    DayNumber first_open_day)
{
    rules::AssetValues old_values(was.head[DBCE::depreciable], {});
    rules::AssetValues values(is.head[DBCE::depreciable], {});
    // Movements that only `is` has stay as they are.
    for (std::size_t i = 0; i < std::min(was.rows.size(), is.rows.size()); ++i) {
        const auto& before = was.rows[i];
        auto& movement = is.rows[i];
        if (movement[DBRC::entry] == 0 && movement[DBRC::date] >= first_open_day)
            movement.set(DBRC::amount,
                corrected_depreciation(
                    rates_of(movement), movement[DBRC::amount], old_values.updated, values.updated));
        // Only after the correction, which needs both values as they stood before this movement.
        old_values.move(before[DBRC::kind], {}, before[DBRC::amount]);
        values.move(movement[DBRC::kind], {}, movement[DBRC::amount]);
    }
}

}
