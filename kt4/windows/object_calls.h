// What a window's procedure usually tells its objects, by name in place of a message with two numbers.
#pragma once

#include "kt4/windows/window.h"

// Of a pop-up the place of its entry, of a list how many rows it has, of a group of buttons a bit for each.
inline void WMSetValue(WMRecord* record, Code object, std::intptr_t value)
{
    WMSendMsg(nullptr, record, object, WMMessage::set, 0, value);
}
inline void WMSelectRow(WMRecord* record, Code object, std::intptr_t row)
{
    WMSendMsg(nullptr, record, object, WMMessage::select, 0, row);
}
inline void WMEnable(WMRecord* record, Code object, bool enabled)
{
    WMSendMsg(nullptr, record, object, WMMessage::enable, 0, enabled);
}
inline void WMEnableButtons(WMRecord* record, Code object, std::intptr_t buttons)  // a bit for each
{
    WMSendMsg(nullptr, record, object, WMMessage::hilite, 0, buttons);
}
// The other buttons stay as they are.
inline void WMEnableSome(WMRecord* record, Code object, std::intptr_t buttons, bool enabled)
{
    WMSendMsg(nullptr, record, object, enabled ? WMMessage::buttons_enable : WMMessage::buttons_disable, 0,
        buttons);
}
inline void WMShowIf(WMRecord* record, Code object, bool shown)
{
    (shown ? WM_Show : WM_Hide)(record, object);
}
inline void WMRedraw(WMRecord* record, Code object)
{
    WMSendMsg(nullptr, record, object, WMMessage::redraw);
}
// What the person has typed so far counts as saved.
inline void WMClearModified(WMRecord* record)
{
    WMSendMsg(nullptr, record, 0, WMMessage::clear_modified);
}
// A pane shows a part of its plane; all in pixels.
inline void WMSetPlane(WMRecord* record, Code pane, const Size& plane)
{
    WMSendMsg(nullptr, record, pane, WMMessage::plane_size, 0, reinterpret_cast<std::intptr_t>(&plane));
}
inline void WMScrollToStart(WMRecord* record, Code pane)
{
    WMSendMsg(nullptr, record, pane, WMMessage::scroll_to);
}
inline void WMScrollBy(WMRecord* record, Code pane, int down, int across)
{
    constexpr int from_here = 3;
    WMSendMsg(nullptr, record, pane, WMMessage::scroll_to, from_here,
        down * 0x10000 | static_cast<std::uint16_t>(across));
}
inline void WMSetLineStep(WMRecord* record, Code pane, int down)
{
    WMSendMsg(nullptr, record, pane, WMMessage::step_down, down);
}
inline void WMBeginProgress(WMRecord* record, Code bar, std::int32_t total)
{
    WMSendMsg(nullptr, record, bar, WMMessage::preset, 0, total);
}
inline void WMSetProgress(WMRecord* record, Code bar, std::int32_t position)
{
    WMSendMsg(nullptr, record, bar, WMMessage::value, 0, position);
}
// Without a title the button has its own again.
inline void WMSetButtonTitle(WMRecord* record, Code object, int number, const char* title)
{
    WMSendMsg(
        nullptr, record, object, WMMessage::button_title, number, reinterpret_cast<std::intptr_t>(title));
}
inline void WMAddToButtonTitle(WMRecord* record, Code object, int number, const char* more)
{
    WMSendMsg(nullptr, record, object, flagged(WMMessage::button_title), number,
        reinterpret_cast<std::intptr_t>(more));
}
