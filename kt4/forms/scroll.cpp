/*
 * Keeps the first unit seen between 0 and last(), and turns presses and drags on a bar into moves
 * of it. set gives the bar and its amounts; thumb derives its place from them, and click and
 * turn_page measure the mouse against that place. A press on the thumb drags it, one beside it
 * turns pages, which idle continues until the release.
 */
#include "kt4/forms/scroll.h"

#include <cmath>
#include <utility>

namespace forms {

using platform::EventKind;

void Held::start()
{
    constexpr std::uint32_t pause = 20;  // ticks
    next = platform::ticks() + pause;
}

bool Held::due()
{
    constexpr std::uint32_t rate = 4;
    const std::uint32_t now = platform::ticks();
    if (now < next)
        return false;
    // Counted from now, so a late idle turn makes one move, not several to catch up.
    next = now + rate;
    return true;
}

void Scroll::set(const Rect& bar, int shown, int all)
{
    m_bar = bar;
    // At least 1, or a page would move nothing.
    m_shown = std::max(1, shown);
    m_all = all;
    move_to(m_first);
}

bool Scroll::move_to(int first)
{
    first = std::clamp(first, 0, last());
    return std::exchange(m_first, first) != first;
}

Rect Scroll::thumb() const
{
    constexpr double shortest = 28;
    if (!needed())
        return {};
    const int room = length_of(m_bar);
    const double length
        = std::min<double>(room, std::max(shortest, static_cast<double>(room) * m_shown / m_all));
    // In a bar of 200 pixels with 100 of 400 units shown, the thumb is 50 long; at unit 150 of 300
    // it begins 75 pixels in. needed() has made sure that last() isn't 0.
    const int from = start_of(m_bar) + static_cast<int>(std::lround((room - length) * m_first / last()));
    const int to = from + static_cast<int>(length);
    return m_axis == Axis::vertical ? Rect {from, m_bar.left, to, m_bar.right}
                                    : Rect {m_bar.top, from, m_bar.bottom, to};
}

// Until the thumb has come under the mouse.
bool Scroll::turn_page()
{
    const Rect now = thumb();
    const int way = *m_paging < start_of(now) ? -1 : *m_paging >= start_of(now) + length_of(now) ? 1 : 0;
    return way && move_by(way * m_shown);
}

bool Scroll::click(const platform::Event& event)
{
    if (event.kind == EventKind::mouse_up) {
        const bool held = m_grabbed || m_paging;
        m_grabbed.reset();
        m_paging.reset();
        return held;
    }
    if (event.kind == EventKind::mouse_move) {
        const int way = length_of(m_bar) - length_of(thumb());
        // The reverse of thumb(): 75 of 150 free pixels give unit 150 of 300. A thumb that fills
        // its bar leaves no way to divide by.
        if (m_grabbed && way > 0)
            move_to(static_cast<int>(std::lround(
                static_cast<double>(along(event.at) - *m_grabbed - start_of(m_bar)) * last() / way)));
        if (m_paging)
            m_paging = along(event.at);
        return m_grabbed || m_paging;
    }
    if (event.kind != EventKind::mouse_down || !needed() || !m_bar.holds(event.at))
        return false;
    if (thumb().holds(event.at)) {
        // Remembered so that the thumb doesn't jump to put its start under the mouse.
        m_grabbed = along(event.at) - start_of(thumb());
        return true;
    }
    m_paging = along(event.at);
    m_held.start();
    turn_page();
    return true;
}

bool Scroll::idle()
{
    // The order matters: turn_page reads m_paging, and due() sets the next time as it answers.
    return m_paging && m_held.due() && turn_page();
}

}
