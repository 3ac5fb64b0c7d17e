// Where drawing calls draw: the current port. It is a window, at any moment, or whatever a painter paints: a
// printed page, or a window that renews itself. Each port has its own origin, clip, font, pen and colours.
//
// Places are the port's own: its origin is the place of its top left corner. What is drawn over a window
// lasts until the window paints that part again.
#pragma once

#include "kt4/platform/desktop.h"
#include "kt4/platform/region.h"

#include <functional>
#include <memory>

using platform::Window;

namespace platform {

enum class PenMode {
    copy,     // the pattern's gaps show the ground colour
    overlay,  // its gaps leave what is there
    erase     // its ink is the ground colour, its gaps leave what is there
};

using Pattern = std::uint64_t;  // 8 rows of 8 points, from the highest bit on
namespace pattern {
inline constexpr Pattern black = ~Pattern {0};
inline constexpr Pattern dark_grey = 0xDD77DD77DD77DD77;
inline constexpr Pattern grey = 0xAA55AA55AA55AA55;
inline constexpr Pattern light_grey = 0x8822882288228822;
inline constexpr Pattern white = 0;
}

struct Pen {
    Point at;  // where the next line or text begins
    int size = 1;
    PenMode mode = PenMode::copy;
    Pattern pattern = pattern::black;
};

struct Port {
    Window* window = nullptr;
    Painter* painter = nullptr;  // of a port without window
    Size page;
    Point origin;
    Region clip = whole_plane;
    Font font;
    Pen pen;
    Colour ink = 0xFF000000;
    Colour ground = 0xFFFFFFFF;

    Rect bounds() const;
};

Port& port();  // without a current one, a port on which nothing appears

// Calls the work with the painter of the current port for each part of its clip. `shift` leads from the
// port's places to the painter's.
void draw(const std::function<void(Painter& painter, Point shift)>& work);
// Enters what was drawn there into the list of what is shown.
void tell(Shown thing);

// The painter's picture is the current port for as long as this lives.
class PaintedPort {
public:
    PaintedPort(Painter& painter, Size page);
    ~PaintedPort();
    PaintedPort(const PaintedPort&) = delete;
    PaintedPort& operator=(const PaintedPort&) = delete;

private:
    std::shared_ptr<Port> mine;
    std::weak_ptr<Port> before;
};

void forget_port(const Window* window);  // of a window that is gone

}

// ---- The current port

struct SavedPort {
    std::weak_ptr<platform::Port> port;
    bool saved = false;
};
void WPU_SaveOldStdDC(SavedPort& before);
void WPU_SetNewStdDC(Window* window, SavedPort* before = nullptr);
void WPU_RestoreOldStdDC(const SavedPort& before);
inline Window* WPU_GetCurrentWindow()
{
    return platform::port().window;
}

// ---- Places and clips. Without a window they are those of the current port.

Rect WPU_WindowClientRect(Window* window = nullptr);
inline Rect WPU_WindowRect(const Window& window)  // on the desk
{
    return window.content();
}
inline Point WPU_GetWindowOrigin()
{
    return platform::port().origin;
}
inline void WPU_SetClipRgn(const Region& clip)
{
    platform::port().clip = clip;
}
inline void WPU_SetClipRect(const Rect& clip)
{
    WPU_SetClipRgn(clip);
}
Region WPU_GetClipRectRgn(Window* window = nullptr);
Region WPU_RgnAndClipRgn(Window* window, const Region& region);  // what of the region lies in the clip
Region WPU_GetVisibleRgn(const Window& window);  // what no other window covers, in places of its content

// ---- Drawing scopes: what is saved at the begin is put back at the end.

struct DrawState {
    Region clip;
    Point origin;
};

namespace draw_flag {
inline constexpr unsigned inside_clip = 1;       // the new clip lies within the old one
inline constexpr unsigned region_follows = 2;    // the region keeps its pixels under the new origin
inline constexpr unsigned rect_follows = 4;      // the rectangle does
inline constexpr unsigned relative_origin = 8;   // the origin counts from the old one
inline constexpr unsigned clip_follows = 0x10;   // the old clip keeps its pixels
inline constexpr unsigned region_is_new = 0x20;  // the region is in places of the new origin already
inline constexpr unsigned rect_is_new = 0x40;
}

// The clip becomes what the region and the rectangle have in common; without them all can be drawn on.
void Kt2BeginDraw(DrawState& state, Point origin = {}, const Region* region = nullptr,
    const Rect* rect = nullptr, unsigned flags = 0);
// Another origin and clip within the scope, as if it began anew.
void Kt2NewClipDraw(const DrawState& state, Point origin = {}, const Region* region = nullptr,
    const Rect* rect = nullptr, unsigned flags = 0);
void Kt2EndDraw(const DrawState& state);

DrawState Kt2GetDrawEnvironment();
inline void Kt2SetDrawEnvironment(const DrawState& state)
{
    Kt2EndDraw(state);
}
void Kt2AdjustClipRgn(Point way);

// Draws in another window under its own origin and clip, and comes back.
struct DrawContext {
    SavedPort before;
    DrawState environment;  // of the other window
};
void Kt2OpenContestEnvironmentDirect(DrawContext& context, Window* window, const DrawState& environment);
void Kt2CloseContestEnvironment(const DrawContext& context);
