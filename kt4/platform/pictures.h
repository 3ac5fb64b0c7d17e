// Pictures on the current port: PNG, JPEG and what else the desktop reads, and images of one bit a point.
#pragma once

#include "kt4/base/memory.h"
#include "kt4/platform/port.h"

using Picture = std::span<const std::byte>;

Rect WPU_GetPicFrame(Picture picture);  // its size, from 0, 0; empty when it can't be read

namespace picture_flag {
inline constexpr unsigned fit = 1;         // as large as the place allows, in its own proportions
inline constexpr unsigned whole_size = 2;  // not cut by the place
}
// Without flags at its own size from the place's top left, cut where the place ends. False: it can't be read.
bool WPU_DrawPict(Picture picture, const Rect& place, unsigned flags = 0);

// The same for a picture in a block of memory.
inline bool WPU_DrawKt2BM(Handle picture, const Rect& place, unsigned flags = 0)
{
    return WPU_DrawPict(handle_bytes(picture), place, flags);
}

// Rows of (width + 7) / 8 bytes, the highest bit at the left. Missing bytes are blank.
void WPU_DrawBits(std::span<const std::byte> bits, const Rect& place);
