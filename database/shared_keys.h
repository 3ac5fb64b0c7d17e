// Keys that several cards may share, as an alternative code or a supplier's.
#pragma once

#include "database/records.h"

namespace norvo {

// One that is marked as deleted comes last.
template <class Of> Found<Of> find_in_use(const KeyValue<Of>& key)
{
    const Found<Of> first = find_record(key);
    if (first && first[any_card::deleted])
        for (const auto& card : scan(key))
            if (!card[any_card::deleted])
                return {card, 0};
    return first;
}

}
