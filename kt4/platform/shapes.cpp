/*
 * Paints areas, lines and frames on the current port, in colours worked out beforehand from the
 * port's ink, ground and pen. Plain areas go through fill(), which adds the shift that draw()
 * hands over, so callers stay in the port's own coordinates. Pen, ink and ground live in the port,
 * and nothing but constant tables is kept here; who changes them for a while puts SavePen() before
 * and RestorePen() after. Functions that take a window make its port the current one, do their
 * work and put the old port back.
 */
#include "kt4/platform/shapes.h"

#include <array>
#include <bit>
#include <cstdlib>
#include <utility>

using platform::draw;
using platform::Painter;
using platform::port;

// ---- Colours

Colour WPU_SetStdColor(int index)
{
    static constexpr std::array<Colour, 34> colours {0xFF000000, 0xFFFCF305, 0xFFF20884, 0xFFDD0806,
        0xFF02ABEA, 0xFF008011, 0xFF0000D4, 0xFFFFFFFF, 0xFF555555, 0xFF777777, 0xFFCCCCCC, 0xFFAAAAAA,
        0xFFCCCCCC, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFF000000, 0xFF808000, 0xFF800080, 0xFF800000,
        0xFF008080, 0xFF008000, 0xFF000080, 0xFFFFFFFF, 0xFFC0DCC0, 0xFFA6CAF0, 0xFFFFFBF0, 0xFFFFFFFF,
        0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFFFFFFFF, 0xFF000000, 0xFF000000};
    const auto place = static_cast<std::size_t>(index);
    return index >= 0 && place < colours.size() ? colours[place] : colours[0];
}

Colour WPU_SetStdGrayColor(int index)
{
    static constexpr std::array<Colour, 5> greys {0xFF000000, 0xFF555555, 0xFF777777, 0xFFBBBBBB, 0xFFFFFFFF};
    const auto place = static_cast<std::size_t>(index);
    return index >= 0 && place < greys.size() ? greys[place] : greys[0];
}

void WPU_SetWindowBkgColor(Window* window, Colour colour)
{
    SavedPort before;
    WPU_SetNewStdDC(window, &before);
    port().ground = colour;
    WPU_RestoreOldStdDC(before);
}

// `share` 0 gives `from`, 255 gives `to`, each channel for itself.
static Colour mixed(Colour from, Colour to, unsigned share)
{
    Colour result = 0;
    for (const int shift : {0, 8, 16, 24}) {
        const unsigned a = from >> shift & 0xFF;
        const unsigned b = to >> shift & 0xFF;
        // Adding 127 rounds to the nearest value: 0 and 255 at share 128 give (255 * 128 + 127) /
        // 255 = 128. Equal channels stay as they are, so two opaque colours make an opaque one. A
        // share above 255 would wrap, as the sum is unsigned.
        result |= (a * (255 - share) + b * share + 127) / 255 << shift;
    }
    return result;
}

// Scales the alpha that the colour already has and leaves red, green and blue: 0xFFFFFFFF at share
// 128 becomes 0x80FFFFFF.
static Colour with_strength(Colour colour, unsigned share)
{
    return (colour & 0xFFFFFF) | (colour >> 24) * share / 255 << 24;
}

// ---- Pens

SavedPen SavePen()
{
    return {port().pen, port().ink, port().ground};
}

void RestorePen(const SavedPen& saved)
{
    port().pen = saved.pen;
    port().ink = saved.ink;
    port().ground = saved.ground;
}

void WPU_NewPenIndirect(const PenChange& change)
{
    platform::Port& on = port();
    // The reset comes first, so that fields given along with it still count. It keeps the pen's
    // place and the ground.
    if (change.from_normal) {
        on.pen = {.at = on.pen.at};
        on.ink = WPU_SetStdColor(0);
    }
    on.pen.size = change.size.value_or(on.pen.size);
    on.pen.mode = change.mode.value_or(on.pen.mode);
    on.pen.pattern = change.pattern.value_or(on.pen.pattern);
    on.ink = change.colour.value_or(on.ink);
}

PenMode WPU_PenMode(PenMode mode)
{
    return std::exchange(port().pen.mode, mode);
}

platform::Pattern WPU_StdPenPat(int number)
{
    using namespace platform::pattern;
    static constexpr std::array patterns {black, dark_grey, grey, light_grey, white};
    const auto place = static_cast<std::size_t>(number);
    return number >= 0 && place < patterns.size() ? patterns[place] : black;
}

// Of a pattern's 64 dots the set ones count as ink. With 32 set the share is 32 * 255 / 64 = 127,
// and a copy pen with black ink on white ground gives 0xFF808080. Copy mixes the ground in;
// overlay and erase lower the alpha instead, so what lies below shows through.
static Colour pen_colour()
{
    const platform::Port& on = port();
    const auto share = static_cast<unsigned>(std::popcount(on.pen.pattern)) * 255 / 64;
    switch (on.pen.mode) {
    case PenMode::copy:
        return mixed(on.ground, on.ink, share);
    case PenMode::overlay:
        return with_strength(on.ink, share);
    case PenMode::erase:
        return with_strength(on.ground, share);
    }
    return on.ink;
}

// ---- Lines and rectangles

static void fill(const Rect& place, Colour colour)
{
    draw([&](Painter& painter, Point shift) { painter.fill(place.moved(shift.x, shift.y), colour); });
}

namespace platform {

void move_to(Point place)
{
    port().pen.at = place;
}

void line_to(Point place)
{
    // The pen moves on for level, upright and slanted lines alike, so calls in a row draw a
    // connected path.
    const Point from = std::exchange(port().pen.at, place);
    const int size = port().pen.size;
    if (from.x == place.x || from.y == place.y) {
        // Both end points are covered.
        const auto [left, right] = std::minmax(from.x, place.x);
        const auto [top, bottom] = std::minmax(from.y, place.y);
        // The pen hangs to the right of the path and below it: from x 10 to 20 at y 5 with size 1,
        // the rectangle spans 10 to 21 and 5 to 6.
        fill({top, left, bottom + size, right + size}, pen_colour());
        return;
    }
    draw([&](Painter& painter, Point shift) {
        painter.line(
            {from.x + shift.x, from.y + shift.y}, {place.x + shift.x, place.y + shift.y}, pen_colour(), size);
    });
}

void paint_rect(const Rect& place)
{
    fill(place, pen_colour());
}

void frame_rect(const Rect& place)
{
    draw([&](Painter& painter, Point shift) {
        painter.frame(place.moved(shift.x, shift.y), pen_colour(), port().pen.size);
    });
}

void erase_rect(const Rect& place)
{
    fill(place, port().ground);
}

}

void WPU_DrawDotLine(Point from, Point to, int phase)
{
    const bool level = std::abs(to.x - from.x) >= std::abs(to.y - from.y);
    const Point step = level ? Point {2, 0} : Point {0, 2};
    // The loop below counts upwards, so the end with the smaller coordinate has to come first.
    if (level ? to.x < from.x : to.y < from.y)
        std::swap(from, to);
    // Dots stand where x + y + phase is even. From x 3 to 8 at y 0 the start moves on to 4, giving
    // 4, 6 and 8; at y 1 it stays, giving 3, 5 and 7.
    if ((from.x + from.y + phase) & 1)
        from = {from.x + step.x / 2, from.y + step.y / 2};
    draw([&](Painter& painter, Point shift) {
        for (Point dot = from; dot.x <= to.x && dot.y <= to.y; dot = {dot.x + step.x, dot.y + step.y})
            painter.fill(Rect {dot.y, dot.x, dot.y + 1, dot.x + 1}.moved(shift.x, shift.y), port().ink);
    });
}

void WPU_ColorRect(const Rect& place, Colour colour)
{
    fill(place, colour);
}

void WPU_ColorRgn(const Region& region, Colour colour)
{
    for (const Rect& part : region.parts())
        fill(part, colour);
}

// Both callers work out `place` before the port changes here.
static void colour_area(Window* window, const Rect& place, Colour colour)
{
    SavedPort before;
    WPU_SetNewStdDC(window, &before);
    fill(place, colour);
    WPU_RestoreOldStdDC(before);
}

void WPU_ColorClip(Window* window, int index)
{
    colour_area(window, WPU_GetClipRectRgn(window).box(), WPU_SetStdColor(index));
}

void WPU_ColorClient(Window* window)
{
    constexpr int client_colour = 3;
    colour_area(window, WPU_WindowClientRect(window), WPU_SetStdColor(client_colour));
}

void EnGrayRect(const Rect& place)
{
    constexpr unsigned half = 128;
    // This goes over what is already drawn: black turns mid grey, white stays. So it comes after
    // the drawing, and a second call pales the place further.
    fill(place, with_strength(WPU_SetStdGrayColor(4), half));
}

// ---- Raised, sunken and etched frames

static void draw_upper_left(const Rect& r, int t, Colour colour)
{
    // The strips stop short of the top right and bottom left corners, which draw_lower_right()
    // fills. In a square of 10 with `t` 2 the top strip ends at 8, where the right one begins.
    fill({r.top, r.left, r.top + t, r.right - t}, colour);
    fill({r.top, r.left, r.bottom - t, r.left + t}, colour);
}

static void draw_lower_right(const Rect& r, int t, Colour colour)
{
    fill({r.top, r.right - t, r.bottom, r.right}, colour);
    fill({r.bottom - t, r.left, r.bottom, r.right}, colour);
}

void EmbossRect(const Rect& place, unsigned flags, std::optional<Colour> colour)
{
    constexpr unsigned half = 128;
    const int thick = flags & emboss::thin ? 1 : 2;
    const Colour white = WPU_SetStdGrayColor(4);
    const Colour own
        = flags & emboss::from_ground ? mixed(port().ground, 0xFF000000, half) : WPU_SetStdGrayColor(2);
    const Colour base = colour.value_or(own);
    // Two rings, each `thick` wide, with dark and light swapped between them, look like a groove.
    // `sunken` has no effect here.
    if (flags & emboss::etched) {
        draw_upper_left(place, thick, base);
        draw_lower_right(place.inset(thick, thick), thick, base);
        draw_upper_left(place.inset(thick, thick), thick, white);
        draw_lower_right(place, thick, white);
        return;
    }
    // With from_ground the base is shaded once more to both sides. A ground of 0xCC a channel
    // gives a base of 0x66, then 0x33 for dark and 0xB3 for light. A colour handed in takes the
    // place of that base.
    const bool shaded = flags & emboss::from_ground;
    const Colour dark = shaded ? mixed(base, 0xFF000000, half) : base;
    const Colour light = shaded ? mixed(base, white, half) : white;
    draw_upper_left(place, thick, flags & emboss::sunken ? dark : light);
    draw_lower_right(place, thick, flags & emboss::sunken ? light : dark);
}
