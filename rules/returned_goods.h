// Rows that were ordered below zero: goods that are to come back, or a rebate.
#pragma once

#include "records/DBMV.h"
#include "rules/evasion.h"

#include <functional>

namespace rules {

// Whether the row has evaded the opposite of what the movement says. Beside goods that leave, what comes back
// stands below zero; a movement the other way, as a credit note makes it, has it above.
template <class Orders>
bool turns(RecordView<typename Orders::Row> ordered, RecordView<DBRM::Stored> by,
    const std::function<int(std::int32_t)>& kind_of_movement)
{
    constexpr int other_way = Orders::purchases ? DBMV::unload : DBMV::load;
    return ordered[Orders::ordered].sign() < 0 && by[DBRM::quantity].sign() > 0
        && kind_of_movement(by[DBRM::head]) == other_way;
}

}
