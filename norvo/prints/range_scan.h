// No more of an archive than a range of a key's first field allows.
#pragma once

#include "database/records.h"
#include "norvo/prints/range.h"

namespace norvo {

template <class Of> struct KeyRange {
    KeyValue<Of> first;
    KeyValue<Of> last;
};

template <class Of, class... Values, class Value>
KeyRange<Of> key_range(const TypedKey<Of, Values...>& key, const Range<Value>& range)
{
    return {range.from == Value {} ? key() : key(range.from), range.to == Value {} ? key() : key(range.to)};
}

template <class Key, class Value> auto scan_range(const Key& key, const Range<Value>& range)
{
    const auto [first, last] = key_range(key, range);
    return scan_between(first, last);
}

}
