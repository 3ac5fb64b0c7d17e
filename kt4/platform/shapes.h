// Colours, pens, lines and rectangles on the current port.
#pragma once

#include "kt4/platform/port.h"

#include <optional>

using platform::Colour;

// ---- Standard colours

Colour WPU_SetStdColor(int index);      // 0 to 33; black for others
Colour WPU_SetStdGrayColor(int index);  // 0 black to 4 white

// Ink draws lines and texts; the ground is what erasing leaves.
inline Colour WPU_GetForeColor()
{
    return platform::port().ink;
}
inline void WPU_SetForeColor(Colour colour)
{
    platform::port().ink = colour;
}
inline Colour WPU_GetBackColor()
{
    return platform::port().ground;
}
inline void WPU_SetBackColor(Colour colour)
{
    platform::port().ground = colour;
}
void WPU_SetWindowBkgColor(Window* window, Colour colour);

// ---- Pens. A pattern is painted as the even tone that it makes.

using platform::PenMode;

struct PenChange {
    std::optional<int> size = {};
    std::optional<PenMode> mode = {};
    std::optional<platform::Pattern> pattern = {};
    std::optional<Colour> colour = {};
    bool from_normal = false;  // first a black pen of one point
};

struct SavedPen {
    platform::Pen pen;
    Colour ink;
    Colour ground;
};
SavedPen SavePen();
void RestorePen(const SavedPen& saved);

void WPU_NewPenIndirect(const PenChange& change);
inline void WPU_OpenPen(SavedPen& saved, const PenChange& change)
{
    saved = SavePen();
    WPU_NewPenIndirect(change);
}
inline void WPU_ClosePen(const SavedPen& saved)
{
    RestorePen(saved);
}
PenMode WPU_PenMode(PenMode mode);            // answers the one before
platform::Pattern WPU_StdPenPat(int number);  // 0 black to 4 white

// ---- Lines and rectangles

namespace platform {

void move_to(Point place);
void line_to(Point place);
void paint_rect(const Rect& place);
void frame_rect(const Rect& place);
void erase_rect(const Rect& place);

}

// Level or upright lines of dots. Lines side by side interleave; `phase` 1 draws the dots that 0 leaves out.
void WPU_DrawDotLine(Point from, Point to, int phase = 0);

void WPU_ColorRect(const Rect& place, Colour colour);
void WPU_ColorRgn(const Region& region, Colour colour);
void WPU_ColorClip(Window* window, int index);  // in a standard colour; none = the current port
void WPU_ColorClient(Window* window);

void EnGrayRect(const Rect& place);  // looks disabled

namespace emboss {
inline constexpr unsigned sunken = 1;
inline constexpr unsigned thin = 2;
inline constexpr unsigned from_ground = 0x10;  // shades of the ground colour
inline constexpr unsigned etched = 0x20;
}
void EmbossRect(const Rect& place, unsigned flags, std::optional<Colour> colour = {});
