// The fields that a line of a list fills.
#pragma once

#include "kt4/base/field.h"

#include <algorithm>
#include <span>
#include <vector>

namespace norvo {

inline bool is_among(std::span<const Field> fields, const Field& wanted)
{
    return std::ranges::count(fields, wanted.id, &Field::id) > 0;
}

inline void add_once(std::vector<Field>& fields, const Field& field)
{
    if (!is_among(fields, field))
        fields.push_back(field);
}

}
