// Places that follow their container: windows change their size without code.
#pragma once

#include "kt4/forms/definitions.h"

namespace forms {

inline constexpr int just_outside = 32001;  // one pixel beyond the container's edge
inline constexpr int collapsed = 32000;     // of a right or bottom: the container's near edge

// Left and top count from the container's near edge, below 0 from the far one. Right and bottom count from
// the far edge when they are 0 or less.
constexpr Rect resolve(const LayoutRect& layout, const Rect& container)
{
    const auto first = [](int value, int near, int far) {
        return value == just_outside ? near - 1 : value < 0 ? far + value : near + value;
    };
    const auto last = [](int value, int near, int far) {
        return value == just_outside ? far + 1
            : value == collapsed     ? near
            : value <= 0             ? far + value
                                     : near + value;
    };
    return {first(layout.top, container.top, container.bottom),
        first(layout.left, container.left, container.right),
        last(layout.bottom, container.top, container.bottom),
        last(layout.right, container.left, container.right)};
}

}
