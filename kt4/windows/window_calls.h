// Whole windows from outside: their titles, their places on the desk, and what is painted again.
#pragma once

#include "kt4/base/format.h"
#include "kt4/windows/window.h"

// A title made of values, by a format.
template <class... Arguments>
void WPU_SetWindowTitle(Window& window, std::string_view format, const Arguments&... arguments)
{
    window.set_title(formatted(format, arguments...));
}
inline std::string WPU_GetWindowTitle(const Window& window)
{
    return window.title();
}

inline void WPU_DestroyWindow(Window* window)
{
    WMDisposeWindow(window, nullptr);
}

// A piece of the program's resource file; empty when it isn't there.
inline std::span<const std::byte> WPU_GetResource(Code type, std::int32_t number)
{
    return forms::resource(type, number);
}

// The room for windows.
inline Rect WPU_GetApplicationRect()
{
    const Size desk = platform::desk_size();
    return {0, 0, desk.height, desk.width};
}

namespace move_flag {
inline constexpr unsigned keep_place = 4;
inline constexpr unsigned keep_size = 8;
inline constexpr unsigned from_top = 0x10;  // added to what it is now
inline constexpr unsigned from_left = 0x20;
inline constexpr unsigned from_height = 0x40;
inline constexpr unsigned from_width = 0x80;
}
inline constexpr int as_it_is = -32768;  // for each of the four values
// The content's left, top and size. The window stays on the desk.
void WPU_WindowMoveAndResize(Window& window, int left, int top, int width, int height, unsigned flags = 0);

// What is painted again before the program waits; without a place the whole window.
void WPU_InvalidateRect(Window& window, const Rect& place = {});
Rect WPU_GetUpdateRect(const Window& window);
