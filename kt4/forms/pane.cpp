/*
 * Shows a part of a larger plane in a frame and turns wheel, keys, bars and dragging into moves of
 * it. The position lives in two Scrolls, one for each direction, and moves end in their move_to,
 * which keeps them within the limit. A new frame or extent is laid out at once, so that view, bars
 * and limits fit each other. Mouse events go to click; take_hold comes first when the ground
 * itself is to be dragged. A bar held with the mouse goes on turning pages only while idle is
 * called.
 */
#include "kt4/forms/pane.h"

#include "kt4/forms/look.h"

#include <cstdlib>
#include <utility>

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
    seen = frame;
    seen.left += flags & pane_flag::ruler_left ? measure::ruler : 0;
    seen.top += flags & pane_flag::ruler_top ? measure::ruler : 0;
    const Size room {seen.width(), seen.height()};
    bool below = extent.width > room.width;
    const bool beside = extent.height > room_beside(room.height, below);
    // Asked a second time, since the bar beside may have taken the room. In a frame of 100 by 100
    // without rulers, an extent of 95 by 120 fits in width at first; the bar for the height leaves
    // 88, so both bars are needed.
    below = extent.width > room_beside(room.width, beside);
    seen.right = seen.left + room_beside(room.width, beside);
    seen.bottom = seen.top + room_beside(room.height, below);
    // Without a bar, the view reaches the frame's edge and the place given here is empty, so that
    // no thumb is shown.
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
    // Moved before the ||, which would skip the second direction once the first had moved.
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
        // In a view from 0 to 100, a place from 120 to 140 gives 45 and comes to end at 95; one
        // from -10 to 10 gives -15 and comes to begin at 5, unless the limit stops it sooner.
        return from < near || to - from > far - near ? from - near - air : to - far + air;
    };
    return !place.empty()
        && move_by(way(place.left, place.right, seen.left, seen.right),
            way(place.top, place.bottom, seen.top, seen.bottom));
}

bool SCSubPane::turn_wheel(int lines)
{
    // Where nothing can move up or down, the wheel moves the plane sideways.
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
        // One step less than the view, so that a strip of the old page stays in sight.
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
    // The hold carries the hand cursor with it: made here, it sets the hand, and its reset sets
    // the arrow again.
    hold.emplace(at, position());
    return true;
}

bool SCSubPane::click(const Event& event)
{
    constexpr int still = 3;  // a hand that trembles moves nothing
    if (!hold)
        return down.click(event) || across.click(event);
    const Point way {event.at.x - hold->mouse.x, event.at.y - hold->mouse.y};
    // Once the mouse has passed the limit, the plane follows it even back to where it was pressed.
    hold->moves |= std::abs(way.x) > still || std::abs(way.y) > still;
    // Counted from the start of the hold, not from the last event, so that ground and hand don't
    // drift apart at the limit. Held at x 100 with position 50, a mouse at 110 gives 40.
    if (hold->moves)
        move_to({hold->position.x - way.x, hold->position.y - way.y});
    if (event.kind == EventKind::mouse_up)
        hold.reset();
    return true;
}

Rect SCSubPane::ruler(Axis axis) const
{
    return axis == Axis::horizontal ? Rect {frame.top, seen.left, seen.top, seen.right}
                                    : Rect {seen.top, frame.left, seen.bottom, seen.left};
}

bool SCSubPane::follow(Point at)
{
    // Outside the view the mouse is forgotten. That is a change too, so the lines it left are
    // painted away.
    const std::optional<Point> now = seen.holds(at) ? std::optional(at) : std::nullopt;
    return std::exchange(mouse, now) != now && flags & (pane_flag::needles | pane_flag::aim);
}

void SCSubPane::paint_aim(platform::Painter& painter) const
{
    if (mouse && flags & pane_flag::aim)
        forms::paint_aim(painter, seen, *mouse);
}

void SCSubPane::paint(platform::Painter& painter) const
{
    if (!ruler(Axis::horizontal).empty() && !ruler(Axis::vertical).empty())
        paint_foot_ground(painter, {frame.top, frame.left, seen.top, seen.left});
    for (const Axis axis : {Axis::horizontal, Axis::vertical}) {
        const Rect place = ruler(axis);
        if (place.empty())
            continue;
        const bool lies = axis == Axis::horizontal;
        // The origin is the plane's edge, not the view's, so the numbers move with the plane.
        paint_ruler(painter, place, lies ? plane().left : plane().top);
        if (mouse && flags & pane_flag::needles)
            forms::paint_aim(painter, place, lies ? Point {mouse->x, -1} : Point {-1, mouse->y});
    }
    paint_scroll_bar(painter, down.thumb());
    paint_scroll_bar(painter, across.thumb());
}
