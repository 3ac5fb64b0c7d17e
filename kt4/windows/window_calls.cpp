/*
 * Moves windows, has them painted again and tells what is still unpainted, going through the
 * record that windows::find gives for a window. Where there is no record, moving and repainting do
 * nothing and the update rectangle comes back empty.
 */
#include "kt4/windows/window_calls.h"

#include "kt4/windows/record.h"

using windows::RecordHandle;

void WPU_WindowMoveAndResize(Window& window, int left, int top, int width, int height, unsigned flags)
{
    const RecordHandle record = windows::find(&window);
    if (!record)
        return;
    const Rect now = window.content();
    const auto chosen = [flags](int value, int current, unsigned keep, unsigned relative) {
        // Keeping comes before adding, so as_it_is is never used as an amount. With from_left, a
        // left of 100 and a value of 20 give 120.
        return flags & keep || value == as_it_is ? current : flags & relative ? current + value : value;
    };
    left = chosen(left, now.left, move_flag::keep_place, move_flag::from_left);
    top = chosen(top, now.top, move_flag::keep_place, move_flag::from_top);
    width = chosen(width, now.width(), move_flag::keep_size, move_flag::from_width);
    height = chosen(height, now.height(), move_flag::keep_size, move_flag::from_height);
    windows::move_window(*record, {top, left, top + height, left + width});
}

void WPU_InvalidateRect(Window& window, const Rect& place)
{
    if (const RecordHandle record = windows::find(&window))
        windows::repaint(*record, place.empty() ? windows::whole_content(*record) : place);
}

Rect WPU_GetUpdateRect(const Window& window)
{
    const RecordHandle record = windows::find(&window);
    return record ? record->unpainted : Rect {};
}
