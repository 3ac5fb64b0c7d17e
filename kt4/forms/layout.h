// Places that follow their container: windows change their size without code.
#pragma once

#include "kt4/forms/definitions.h"

namespace forms {

inline constexpr int just_outside = 32001;  // one pixel beyond the container's edge
inline constexpr int collapsed = 32000;     // of a right or bottom: the container's near edge

}

// Left and top count from the container's near edge, below 0 from the far one. Right and bottom count from
// the far edge when they are 0 or less.
constexpr Rect AdjustRect(const forms::LayoutRect& layout, const Rect& container)
{
    using namespace forms;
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

// The layout that gives this place; each edge goes on following what it followed before.
constexpr forms::LayoutRect CounterAdjustRect(
    const forms::LayoutRect& before, const Rect& place, const Rect& container)
{
    using namespace forms;
    const auto first = [](int value, int old, int near, int far) {
        return old == just_outside ? old : value - (old < 0 ? far : near);
    };
    const auto last = [](int value, int old, int near, int far) {
        return old == just_outside || old == collapsed ? old : value - (old <= 0 ? far : near);
    };
    return {first(place.top, before.top, container.top, container.bottom),
        first(place.left, before.left, container.left, container.right),
        last(place.bottom, before.bottom, container.top, container.bottom),
        last(place.right, before.right, container.left, container.right)};
}
