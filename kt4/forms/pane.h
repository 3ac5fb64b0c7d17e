// Scroll panes: a part of a larger plane is seen, with a bar at each side that is too small for the whole.
// Places are those of the window's content, where the plane moves under its pane.
#pragma once

#include "kt4/forms/definitions.h"
#include "kt4/forms/scroll.h"

class SCSubPane {
public:
    explicit SCSubPane(std::uint32_t flags = 0)  // forms::pane_flag
        : flags(flags)
    {
    }

    void set_frame(const Rect& place);
    void set_extent(Size size);                   // of the plane
    void set_step(forms::Axis axis, int pixels);  // of one turn of the wheel or one arrow key

    const Rect& view() const { return seen; }  // the frame without its bars
    Rect plane() const;                        // the whole of it, where it lies now
    Point position() const
    {
        return {across.first(), down.first()};
    }  // the plane's point at the view's corner
    Point limit() const { return {across.last(), down.last()}; }

    // All answer whether the plane moved.
    bool move_to(Point position);  // kept within the limit
    bool move_by(int x, int y) { return move_to({position().x + x, position().y + y}); }
    bool bring_to_view(const Rect& place);
    bool turn_wheel(int lines);
    bool key(const platform::Event& event);
    bool idle();

    // Of the bars; or the ground is taken hold of and follows the mouse. True: the mouse is the pane's.
    bool click(const platform::Event& event);
    bool take_hold(Point at);
    bool is_held() const { return hold || across.is_held() || down.is_held(); }

    // The mouse is here. True when something that shows it must be painted anew.
    bool follow(Point at);

    void paint(platform::Painter& painter) const;      // bars and rulers
    void paint_aim(platform::Painter& painter) const;  // over what lies on the plane

private:
    void lay_out();
    Rect ruler(forms::Axis axis) const;  // empty when there is none

    std::uint32_t flags;
    Rect frame;
    Rect seen;
    Size extent;
    forms::Scroll across {forms::Axis::horizontal};
    forms::Scroll down;
    Size step {20, 20};
    struct Hold {
        Point mouse;
        Point position;
        bool moves = false;
        struct HandCursor {
            HandCursor() { platform::set_cursor(platform::Cursor::hand); }
            ~HandCursor() { platform::set_cursor(platform::Cursor::arrow); }
            HandCursor(const HandCursor&) = delete;
            HandCursor& operator=(const HandCursor&) = delete;
        } cursor {};
    };
    std::optional<Hold> hold;
    std::optional<Point> mouse;  // while it is over the view
};
