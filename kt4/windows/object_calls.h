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
