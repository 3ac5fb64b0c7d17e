/*
 * Maps slot numbers to the platform's pointer shapes through one table, and remembers the last
 * slot set by WPU_SetCursor() so that a shape shown with WPU_SetCursorWeak() can be undone.
 */
#include "kt4/platform/cursors.h"

#include "kt4/platform/desktop.h"

#include <algorithm>

using platform::Cursor;

static constexpr struct {
    int slot;
    Cursor cursor;
} shapes[] = {{cursor_slot::arrow, Cursor::arrow}, {cursor_slot::text, Cursor::text},
    {cursor_slot::cross, Cursor::cross}, {cursor_slot::watch, Cursor::busy},
    {cursor_slot::hand, Cursor::hand}};

static int main_slot = cursor_slot::arrow;

Result WPU_SetCursorWeak(int slot)
{
    constexpr int slots = 64;
    if (slot < 0 || slot >= slots)
        return bad_argument;
    const auto* found = std::ranges::find_if(shapes, [=](const auto& shape) { return shape.slot == slot; });
    if (found == std::end(shapes))
        return not_found;
    platform::set_cursor(found->cursor);
    return 0;
}

Result WPU_SetCursor(int slot)
{
    const int wanted = slot == cursor_slot::main ? main_slot : slot;
    const Result set = WPU_SetCursorWeak(wanted);
    // Remembered only after success, so a refused slot can't become the one to come back to.
    if (set.ok())
        main_slot = wanted;
    return set;
}

int WPU_GetCursor()
{
    // The result is dereferenced unchecked: every Cursor value needs its entry in shapes.
    return std::ranges::find_if(shapes, [](const auto& shape) {
        return shape.cursor == platform::shown_cursor();
    })->slot;
}
