// What the program usually tells its members, by name in place of a message with two numbers.
#pragma once

#include "kt4/windows/window.h"

// One that is open comes forward instead. A number is that of a stored window, its 'WCDA'.
inline std::int32_t MBOpenWindow(int member, std::int32_t window)
{
    return MBExec(member, MBMessage::open, 0, window);
}
inline std::int32_t MBOpenWindow(int member, const forms::WindowData& window)
{
    return MBExec(member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&window));
}
// Where its content is to lie on the desk.
inline void MBMoveWindow(int member, const Rect& place)
{
    MBExec(member, MBMessage::move, 0, reinterpret_cast<std::intptr_t>(&place));
}
