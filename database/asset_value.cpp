#include "database/asset_value.h"

#include <algorithm>

namespace database {

rules::DepreciationRates rates_of(RecordView<DBRC::Stored> movement)
{
    return {
        movement[DBRC::ordinary_rate], movement[DBRC::anticipated_rate], movement[DBRC::accelerated_rate]};
}

void follow_value(const WholeCard<DBCE::Stored, DBRC::Stored>& was, WholeCard<DBCE::Stored, DBRC::Stored>& is)
{
    rules::AssetValues old_values(was.head[DBCE::depreciable], {});
    rules::AssetValues values(is.head[DBCE::depreciable], {});
    for (std::size_t i = 0; i < std::min(was.rows.size(), is.rows.size()); ++i) {
        const auto& before = was.rows[i];
        auto& movement = is.rows[i];
        if (movement[DBRC::entry] == 0)
            movement.set(DBRC::amount,
                corrected_depreciation(
                    rates_of(movement), movement[DBRC::amount], old_values.updated, values.updated));
        old_values.move(before[DBRC::kind], {}, before[DBRC::amount]);
        values.move(movement[DBRC::kind], {}, movement[DBRC::amount]);
    }
}

}
