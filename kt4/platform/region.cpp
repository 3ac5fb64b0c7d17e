/*
 * Does the arithmetic of areas held as lists of rectangles. common, without and moved each build a
 * new Region and leave their operands alone. Cutting drops empty pieces, so an empty list means an
 * empty area.
 */
#include "kt4/platform/region.h"

namespace platform {

Rect Region::box() const
{
    Rect all = rects.empty() ? Rect {} : rects.front();
    for (const Rect& part : rects)
        all = all.both(part);
    return all;
}

Region Region::common(const Region& other) const
{
    Region result;
    // Each pair of parts is cut. As parts within one region don't overlap, neither do the results.
    for (const Rect& mine : rects) {
        for (const Rect& theirs : other.rects) {
            if (const Rect both = mine.common(theirs); !both.empty())
                result.rects.push_back(both);
        }
    }
    return result;
}

// What lies above, below, left and right of the hole.
Region Region::without(const Rect& hole) const
{
    Region result;
    for (const Rect& part : rects) {
        const Rect cut = part.common(hole);
        if (cut.empty()) {
            result.rects.push_back(part);
            continue;
        }
        // Above and below take the full width, so corners are not covered twice. From 0, 0, 10, 10
        // a hole of 2, 3, 6, 7 leaves 0, 0, 2, 10, then 6, 0, 10, 10, then 2, 0, 6, 3 and 2, 7, 6,
        // 10.
        for (const Rect& rest : {Rect {part.top, part.left, cut.top, part.right},
                 Rect {cut.bottom, part.left, part.bottom, part.right},
                 Rect {cut.top, part.left, cut.bottom, cut.left},
                 Rect {cut.top, cut.right, cut.bottom, part.right}}) {
            if (!rest.empty())
                result.rects.push_back(rest);
        }
    }
    return result;
}

Region Region::moved(int dx, int dy) const
{
    Region result = *this;
    for (Rect& part : result.rects)
        part = part.moved(dx, dy);
    return result;
}

}
