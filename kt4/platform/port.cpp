/*
 * Keeps track of the port that drawing goes to and turns its places into those of the painter.
 * `current` refers to a port without owning it: window ports live in window_ports, painted ones in
 * their PaintedPort. draw and tell take the origin from port() and pass the work to a painter or a
 * window. Drawing scopes change origin and clip of whichever port is current, so a scope must end
 * on the port where it began.
 */
#include "kt4/platform/port.h"

#include <map>
#include <utility>

namespace platform {

static std::map<const Window*, std::shared_ptr<Port>> window_ports;
static std::weak_ptr<Port> current;

Rect Port::bounds() const
{
    const Size size = window ? Size {window->content().width(), window->content().height()} : page;
    return {origin.y, origin.x, origin.y + size.height, origin.x + size.width};
}

Port& port()
{
    static Port nowhere;
    if (const auto found = current.lock())
        return *found;
    // Reset at each call, so nothing set on it reaches the next caller.
    return nowhere = Port {};
}

static std::shared_ptr<Port> port_of(Window* window)
{
    // No window means the current port, which may be gone, so callers must expect null.
    if (!window)
        return current.lock();
    std::shared_ptr<Port>& found = window_ports[window];
    if (!found)
        found = std::make_shared<Port>(Port {.window = window});
    return found;
}

void forget_port(const Window* window)
{
    window_ports.erase(window);
}

static void paint_on(const Port& on, const Rect& clip, const std::function<void(Painter&)>& work)
{
    if (on.painter)
        work(*on.painter);
    else if (on.window && !clip.empty())
        on.window->draw_over(clip, work);
}

void draw(const std::function<void(Painter&, Point)>& work)
{
    const Port& on = port();
    const Point shift {-on.origin.x, -on.origin.y};
    // The clip is cut to the bounds and then moved to the painter's places. The work runs once for
    // each part that remains, or not at all, so it must not count on a single run.
    const Region clip = on.clip.common(on.bounds()).moved(shift.x, shift.y);
    paint_on(on, clip.box(), [&](Painter& painter) {
        for (const Rect& part : clip.parts()) {
            painter.push_clip(part);
            work(painter, shift);
            painter.pop_clip();
        }
    });
}

void tell(Shown thing)
{
    const Port& on = port();
    thing.place = thing.place.moved(-on.origin.x, -on.origin.y);
    paint_on(on, thing.place, [&thing](Painter& painter) { painter.tell(thing); });
}

// `mine` is declared before `before` and so is set first; it must outlast the exchange, because
// `current` alone would not keep the port alive.
PaintedPort::PaintedPort(Painter& painter, Size page)
    : mine(std::make_shared<Port>(Port {.painter = &painter, .page = page}))
    , before(std::exchange(current, mine))
{
}

PaintedPort::~PaintedPort()
{
    current = before;
}

}

using platform::current;
using platform::port;
using platform::port_of;

void WPU_SaveOldStdDC(SavedPort& before)
{
    before = {current, true};
}

void WPU_SetNewStdDC(Window* window, SavedPort* before)
{
    if (before)
        WPU_SaveOldStdDC(*before);
    current = port_of(window);
}

void WPU_RestoreOldStdDC(const SavedPort& before)
{
    if (before.saved)
        current = before.port;
}

Rect WPU_WindowClientRect(Window* window)
{
    const auto found = port_of(window);
    return found ? found->bounds() : Rect {};
}

Region WPU_GetClipRectRgn(Window* window)
{
    const auto found = port_of(window);
    return found ? found->clip : Region();
}

Region WPU_RgnAndClipRgn(Window* window, const Region& region)
{
    return WPU_GetClipRectRgn(window).common(region);
}

// ---- Drawing scopes

static bool is_open(const Region& clip)
{
    return clip.box() == platform::whole_plane;
}

// The whole plane has no edge that could move.
static Region moved(const Region& clip, Point way)
{
    return is_open(clip) ? clip : clip.moved(way.x, way.y);
}

// Brings an area into places of the new origin; without a flag it counts from the port's corner.
// With old origin x 4 and new 10, a left edge of 5 becomes 11 if it follows, 5 if it is new, else
// 15.
static Region placed(const Region& area, Point origin, Point way, bool follows, bool is_new)
{
    return follows ? area.moved(way.x, way.y) : is_new ? area : area.moved(origin.x, origin.y);
}

static void set_origin_and_clip(
    const DrawState& state, Point origin, const Region* region, const Rect* rect, unsigned flags)
{
    platform::Port& on = port();
    if (flags & draw_flag::relative_origin)
        origin = {origin.x + on.origin.x, origin.y + on.origin.y};
    // Counted from the scope's saved origin, because the saved clip and the areas that follow are
    // in its places.
    const Point way {origin.x - state.origin.x, origin.y - state.origin.y};
    on.origin = origin;
    if (flags & draw_flag::clip_follows)
        on.clip = moved(on.clip, way);
    // A null region or rectangle sets no limit, but an empty one leaves nothing to draw on.
    Region clip = platform::whole_plane;
    if (region)
        clip = placed(
            *region, origin, way, flags & draw_flag::region_follows, flags & draw_flag::region_is_new);
    if (rect)
        clip = clip.common(
            placed(*rect, origin, way, flags & draw_flag::rect_follows, flags & draw_flag::rect_is_new));
    on.clip = flags & draw_flag::inside_clip ? clip.common(on.clip) : clip;
}

void Kt2BeginDraw(DrawState& state, Point origin, const Region* region, const Rect* rect, unsigned flags)
{
    state = Kt2GetDrawEnvironment();
    set_origin_and_clip(state, origin, region, rect, flags);
}

void Kt2NewClipDraw(
    const DrawState& state, Point origin, const Region* region, const Rect* rect, unsigned flags)
{
    // Starts from the saved clip, so that inside_clip does not cut by what an earlier call in this
    // scope left.
    port().clip = state.clip;
    set_origin_and_clip(state, origin, region, rect, flags);
}

// Only origin and clip come back; font, pen and colours stay as the scope left them.
void Kt2EndDraw(const DrawState& state)
{
    port().origin = state.origin;
    port().clip = state.clip;
}

DrawState Kt2GetDrawEnvironment()
{
    return {port().clip, port().origin};
}

void Kt2AdjustClipRgn(Point way)
{
    port().clip = moved(port().clip, way);
}

void Kt2OpenContestEnvironmentDirect(DrawContext& context, Window* window, const DrawState& environment)
{
    // The port is switched first, so that the environment saved is the other window's. Closing
    // undoes both in reverse order.
    WPU_SetNewStdDC(window, &context.before);
    context.environment = Kt2GetDrawEnvironment();
    Kt2SetDrawEnvironment(environment);
}

void Kt2CloseContestEnvironment(const DrawContext& context)
{
    Kt2EndDraw(context.environment);
    WPU_RestoreOldStdDC(context.before);
}
