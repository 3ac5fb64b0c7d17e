// One way to scroll, for lists, forms, panes and bars that stand alone: a thumb to drag, and pages beside it
// that go on turning while the mouse is held there.
#pragma once

#include "kt4/base/geometry.h"
#include "kt4/platform/desktop.h"

#include <optional>

namespace forms {

// What is held with the mouse acts at once, after a pause again, and then on and on.
class Held {
public:
    void start();
    bool due();  // asked with every idle turn

private:
    std::uint32_t next = 0;
};

enum class Axis { vertical, horizontal };

// `shown` of `all` units are seen: rows, lines or pixels. The first of them counts from 0.
class Scroll {
public:
    explicit Scroll(Axis axis = Axis::vertical)
        : m_axis(axis)
    {
    }

    void set(const Rect& bar, int shown, int all);  // what is seen stays, as far as it can
    int first() const { return m_first; }
    int last() const { return std::max(0, m_all - m_shown); }  // where the end is seen
    int shown() const { return m_shown; }
    bool needed() const { return m_all > m_shown && !m_bar.empty(); }
    const Rect& bar() const { return m_bar; }
    Rect thumb() const;  // empty when all is seen

    // False: it was there already.
    bool move_to(int first);
    bool move_by(int units) { return move_to(m_first + units); }
    bool show(int unit) { return move_to(std::clamp(m_first, unit - m_shown + 1, unit)); }

    // Presses, drags and releases. True: they were the bar's, whether or not it moved.
    bool click(const platform::Event& event);
    bool is_held() const { return m_grabbed || m_paging; }
    bool idle();  // while the mouse is held; true when it moved

private:
    int along(Point at) const { return m_axis == Axis::vertical ? at.y : at.x; }
    int start_of(const Rect& place) const { return m_axis == Axis::vertical ? place.top : place.left; }
    int length_of(const Rect& place) const
    {
        return m_axis == Axis::vertical ? place.height() : place.width();
    }
    bool turn_page();

    Axis m_axis;
    Rect m_bar;
    int m_first = 0;
    int m_shown = 0;
    int m_all = 0;
    std::optional<int> m_grabbed;  // the thumb, so far from its start
    std::optional<int> m_paging;   // towards the mouse
    Held m_held;
};

}
