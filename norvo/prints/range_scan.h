// No more of an archive than a range of a key's first field allows.
#pragma once

#include "database/records.h"
#include "norvo/prints/range.h"

namespace norvo {

template <class Key, class Value> auto scan_range(const Key& key, const Range<Value>& range)
{
    return scan_between(
        range.from == Value {} ? key() : key(range.from), range.to == Value {} ? key() : key(range.to));
}

}
