// The procedures of list, card, find and lookup windows, for the program's table.
#pragma once

#include "kt4/windows/window.h"

namespace norvo {

// The six window procedures share one signature, message and two pointer-sized parameters at the
// end, so one table type can hold them all.
std::int32_t IndexWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t TabixWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t VisXXWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t FindWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HtabWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
std::int32_t HdbxWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);
// Takes a member's number and an MBMessage instead of a window and a WMMessage, so its pointer
// doesn't fit where those above do.
std::int32_t DnorFormWMBProc(int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

}
