// Points and rectangles in logical pixels. A rectangle covers left and top, not right and bottom.
#pragma once

#include <algorithm>

struct Point {
    int x = 0;
    int y = 0;
    bool operator==(const Point&) const = default;
};

struct Size {
    int width = 0;
    int height = 0;
    bool operator==(const Size&) const = default;
};

// The members run top, left, bottom, right, and the lists in braces below depend on that order.
struct Rect {
    int top = 0;
    int left = 0;
    int bottom = 0;
    int right = 0;

    bool operator==(const Rect&) const = default;
    int width() const { return right - left; }
    int height() const { return bottom - top; }
    bool empty() const { return right <= left || bottom <= top; }
    bool holds(Point p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
    // Rectangles that share only an edge don't touch, since right and bottom lie outside.
    bool touches(const Rect& other) const
    {
        return left < other.right && other.left < right && top < other.bottom && other.top < bottom;
    }
    Rect moved(int dx, int dy) const { return {top + dy, left + dx, bottom + dy, right + dx}; }
    // Negative amounts enlarge. Too large ones cross the edges, and empty() then holds.
    Rect inset(int dx, int dy) const { return {top + dy, left + dx, bottom - dy, right - dx}; }
    // Without an overlap the edges come out crossed, such as left 20 and right 10, which empty()
    // reports.
    Rect common(const Rect& o) const
    {
        return {std::max(top, o.top), std::max(left, o.left), std::min(bottom, o.bottom),
            std::min(right, o.right)};
    }
    // An empty rectangle counts too: a default one stretches the result to the origin.
    Rect both(const Rect& o) const
    {
        return {std::min(top, o.top), std::min(left, o.left), std::max(bottom, o.bottom),
            std::max(right, o.right)};
    }
};
