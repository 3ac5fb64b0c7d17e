// An area made of rectangles: what a clip leaves of a picture, what can be seen of a window.
#pragma once

#include "kt4/base/geometry.h"

#include <vector>

namespace platform {

// As far as places reach in every direction.
inline constexpr Rect whole_plane {-32766, -32766, 32766, 32766};

class Region {
public:
    Region() = default;  // empty
    Region(const Rect& place)
    {
        if (!place.empty())
            rects.push_back(place);
    }

    bool empty() const { return rects.empty(); }
    Rect box() const;
    const std::vector<Rect>& parts() const { return rects; }  // none touches another

    Region common(const Region& other) const;
    Region without(const Rect& hole) const;
    Region moved(int dx, int dy) const;

private:
    std::vector<Rect> rects;
};

}

using platform::Region;

// Whether `inner` lies within `outer`; edges may touch.
inline bool WPU_EnclosesRect(const Rect& outer, const Rect& inner)
{
    return outer.both(inner) == outer;
}
