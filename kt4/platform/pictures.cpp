/*
 * Draws encoded pictures and one-bit images on the current port. Each routine works out rectangles
 * in the port's places and hands them to platform::draw, whose shift turns them into the
 * painter's.
 */
#include "kt4/platform/pictures.h"

using platform::Painter;

Rect WPU_GetPicFrame(Picture picture)
{
    const Size size = platform::picture_size(picture);
    return {0, 0, size.height, size.width};
}

bool WPU_DrawPict(Picture picture, const Rect& place, unsigned flags)
{
    const Rect frame = WPU_GetPicFrame(picture);
    if (frame.empty())
        return false;
    const Rect own = frame.moved(place.left, place.top);
    // With whole_size the clip is the picture's own frame, and fit then changes nothing, since
    // clip and own are the same.
    const Rect clip = flags & picture_flag::whole_size ? own : place;
    const Rect target = flags & picture_flag::fit ? clip : own;
    platform::draw([&](Painter& painter, Point shift) {
        painter.push_clip(clip.moved(shift.x, shift.y));
        painter.image(target.moved(shift.x, shift.y), picture);
        painter.pop_clip();
    });
    return true;
}

void WPU_DrawBits(std::span<const std::byte> bits, const Rect& place)
{
    const auto row_bytes = static_cast<std::size_t>(place.width() + 7) / 8;
    const auto is_set = [&](int x, int y) {
        const std::size_t at = static_cast<std::size_t>(y) * row_bytes + static_cast<std::size_t>(x) / 8;
        // For width 12 a row takes 2 bytes, so point 10 of row 1 is in byte 3, shifted left by 2
        // to bring its bit to the top.
        return at < bits.size() && std::to_integer<int>(bits[at] << (x & 7) & std::byte {0x80});
    };
    platform::draw([&](Painter& painter, Point shift) {
        const Rect on = place.moved(shift.x, shift.y);
        for (int y = 0; y < place.height(); ++y) {
            // Set points are filled as runs. Point `end` is blank or past the edge, so the next
            // search starts after it.
            for (int x = 0, end = 0; x < place.width(); x = end + 1) {
                for (end = x; end < place.width() && is_set(end, y); ++end) { }
                if (end > x)
                    painter.fill(
                        {on.top + y, on.left + x, on.top + y + 1, on.left + end}, platform::port().ink);
            }
        }
    });
}
