// Small services of the machine: pauses, held keys, names, memory.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/text.h"
#include "kt4/platform/desktop.h"

#include <string>

// Waits without serving events; what the windows have painted appears first, also with 0. Says whether events
// wait.
bool WPU_Sleep(int ticks);
// Waits and lets the windows paint meanwhile; answers the tick.
std::uint32_t WPU_DelayNTicks(int ticks);

// Looks, and takes nothing: kinds of platform::EventKind.
inline bool WPU_LookForEvent(unsigned kinds)
{
    platform::Event event;
    return platform::peek_event(event, kinds);
}

namespace held_key {
inline constexpr unsigned shift = 1;
inline constexpr unsigned command = 2;
inline constexpr unsigned option = 4;
inline constexpr unsigned control = 8;
}
// The keys held now. Ctrl counts as command and as control.
unsigned WPU_GetAsyncModifiers();

// The clipboard's text, in the program's characters.
inline void WPU_AddClipBoard(std::string_view text)
{
    platform::set_clipboard_text(to_utf8(text));
}
inline std::string WPU_GetClipBoard()
{
    return from_utf8(platform::clipboard_text());
}

std::string WPU_GetComputerName();
std::string WPU_GetUserName();
std::int64_t WPU_MemoryInfo();  // free bytes

// Raises how many files the program may have open, as far as the machine lets it.
Result WPU_SetMaximumOpenFiles(int files);
int WPU_GetMaximumOpenFiles();
