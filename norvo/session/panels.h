// Opens the windows that belong to members: panels and palettes that stay while people work elsewhere.
#pragma once

#include "kt4/windows/window.h"

// The member's window, by its 'WCDA'; one that is open comes forward. 0: there is no such window, else -1.
std::int32_t open_wndpanel(int member, int window);
// The same at a place of the caller's; answers what the member says, -1 without window.
std::int32_t open_member_in_custom_rect(int member, int window, const Rect& place);
void chiudi_palette(int member);  // closes the member's window

// The same size at this top and left edge; 0 puts it in the middle of the desk, where it fits.
Rect center_window_rect(const Rect& window, int top, int left);

// The arrow instead of the sign for long work, when the flag is 1.
inline void set_standard_cursor(int flag)
{
    if (flag == 1)
        platform::set_busy(false);
}
