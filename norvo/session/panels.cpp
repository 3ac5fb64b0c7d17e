/*
 * Loads a window's description from its 'WCDA' and hands it to the member that opens it; the
 * arithmetic for centring stands apart and moves nothing itself.
 */
#include "norvo/session/panels.h"

#include "kt4/windows/member_calls.h"

static bool read_window(int window, forms::WindowData& data)
{
    return forms::load(id("WCDA"), window, forms::read_window_data, data).ok();
}

std::int32_t open_wndpanel(int member, int window)
{
    forms::WindowData data;
    // A member that has its window already gets empty data, and nothing is read.
    if (!MBMemberPtr(member)->window && !read_window(window, data))
        return 0;
    MBOpenWindow(member, data);
    return -1;
}

std::int32_t open_member_in_custom_rect(int member, int window, const Rect& place)
{
    forms::WindowData data;
    if (!read_window(window, data))
        return -1;
    data.place = place;
    return MBOpenWindow(member, data);
}

void chiudi_palette(int member)
{
    MBExec(member, MBMessage::close);
}

static int placed(int wanted, int present, int size, int room)
{
    if (wanted)
        return wanted;
    // On a desk 1000 wide a window of 600 gets its left edge at 200; one of 1200 stays where it
    // is.
    return size < room ? (room - size) / 2 : present;
}

Rect center_window_rect(const Rect& window, int top, int left)
{
    const Size desk = platform::desk_size();
    const int new_top = placed(top, window.top, window.height(), desk.height);
    const int new_left = placed(left, window.left, window.width(), desk.width);
    return {new_top, new_left, new_top + window.height(), new_left + window.width()};
}
