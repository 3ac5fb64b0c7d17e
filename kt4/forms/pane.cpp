#include "kt4/forms/pane.h"

#include "kt4/forms/look.h"

#include <cstdlib>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Key;

void SCSubPane::set_frame(const Rect& place)
{
    frame = place;
    lay_out();
}

void SCSubPane::set_extent(Size size)
{
    extent = size;
    lay_out();
}

// A bar takes room from the other direction, which may then need one too.
void SCSubPane::lay_out()
{
    const auto room_beside = [](int room, bool bar) { return room - (bar ? measure::scroll_bar : 0); };
    bool below = extent.width > frame.width();
    const bool beside = extent.height > room_beside(frame.height(), below);
    below = extent.width > room_beside(frame.width(), beside);
    seen = frame;
    seen.right = frame.left + room_beside(frame.width(), beside);
    seen.bottom = frame.top + room_beside(frame.height(), below);
    down.set({seen.top, seen.right, seen.bottom, frame.right}, seen.height(), extent.height);
    across.set({seen.bottom, seen.left, frame.bottom, seen.right}, seen.width(), extent.width);
}

void SCSubPane::set_step(Axis axis, int pixels)
{
    if (pixels > 0)
        (axis == Axis::vertical ? step.height : step.width) = pixels;
}

Rect SCSubPane::plane() const
{
    return Rect {0, 0, std::max(extent.height, seen.height()), std::max(extent.width, seen.width())}.moved(
        seen.left - across.first(), seen.top - down.first());
}

bool SCSubPane::move_to(Point to)
{
    const bool moved_across = across.move_to(to.x);
    return down.move_to(to.y) || moved_across;
}

// By the shortest way, with a little air; of what is larger than the view, its beginning.
bool SCSubPane::bring_to_view(const Rect& place)
{
    constexpr int air = 5;
    const auto way = [](int from, int to, int near, int far) {
        if (from >= near && to <= far)
            return 0;
        return from < near || to - from > far - near ? from - near - air : to - far + air;
    };
    return !place.empty()
        && move_by(way(place.left, place.right, seen.left, seen.right),
            way(place.top, place.bottom, seen.top, seen.bottom));
}

bool SCSubPane::turn_wheel(int lines)
{
    return down.last() ? move_by(0, lines * step.height) : move_by(lines * step.width, 0);
}

bool SCSubPane::key(const Event& event)
{
    switch (event.key) {
    case Key::up:
        return move_by(0, -step.height);
    case Key::down:
        return move_by(0, step.height);
    case Key::left:
        return move_by(-step.width, 0);
    case Key::right:
        return move_by(step.width, 0);
    case Key::page_up:
        return move_by(0, step.height - seen.height());
    case Key::page_down:
        return move_by(0, seen.height() - step.height);
    case Key::home:
        return move_to({0, 0});
    case Key::end:
        return move_to({0, down.last()});
    default:
        return false;
    }
}

bool SCSubPane::idle()
{
    const bool moved_across = across.idle();
    return down.idle() || moved_across;
}

bool SCSubPane::take_hold(Point at)
{
    if (!seen.holds(at) || limit() == Point {})
        return false;
    hold = Hold {at, position()};
    return true;
}

bool SCSubPane::click(const Event& event)
{
    constexpr int still = 3;  // a hand that trembles moves nothing
    if (!hold)
        return down.click(event) || across.click(event);
    const Point way {event.at.x - hold->mouse.x, event.at.y - hold->mouse.y};
    hold->moves |= std::abs(way.x) > still || std::abs(way.y) > still;
    if (hold->moves)
        move_to({hold->position.x - way.x, hold->position.y - way.y});
    if (event.kind == EventKind::mouse_up)
        hold.reset();
    return true;
}

void SCSubPane::paint(platform::Painter& painter) const
{
    paint_scroll_bar(painter, down.thumb());
    paint_scroll_bar(painter, across.thumb());
}
