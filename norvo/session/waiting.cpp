/*
 * Shows how far long work is, from the shared state `waiting` or from one that the caller owns.
 * Opening the shared one only fills it in; its window comes in Adjust_Please_Wait(), which also
 * serves the events through which WaitWProc() notes a wish to stop. Nothing is interrupted by
 * that: the work has to ask Get_Please_Wait_Status(), which reads the shared state only, and end
 * by itself.
 */
#include "norvo/session/waiting.h"

#include "kt4/windows/object_calls.h"
#include "kt4/windows/window.h"
#include "norvo/session/waiting_menus.h"

#include <string>
#include <utility>

namespace norvo {

static constexpr int waiting_window = 1003;
static constexpr std::uint32_t moment = 20;  // ticks
static constexpr std::uint32_t between_turns = 2;
static constexpr Code message_object = id("MESS");
static constexpr Code progress_object = id("INDI");
static constexpr Code stop_button = id("annu");

namespace {

please_wait_state waiting;
void (*menus_follow)() = nullptr;

std::int32_t WaitWProc(
    Window*, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t)
{
    // This is the address that show_window() passed, so the state has to outlive its window.
    auto& state = *reinterpret_cast<please_wait_state*>(record_owner(record));
    if (message == WMMessage::open_layout)
        WMSetText(record, message_object, state.message);
    else if (message == WMMessage::set)
        WMEnableButtons(record, stop_button, state.waits == Waits::can_be_stopped);
    else if ((message == WMMessage::action && object == stop_button) || message == WMMessage::close_box)
        state.stopped = state.waits == Waits::can_be_stopped;
    return message == WMMessage::close_box;
}

void show_window(please_wait_state& state)
{
    state.window
        = open_modal({.descriptor = waiting_window}, WaitWProc, reinterpret_cast<std::intptr_t>(&state));
    WM_Focus(nullptr, state.window, 0);  // a hasty Return stops nothing
    WMSetValue(state.window, progress_object, state.total);
    if (menus_follow)
        menus_follow();
}

}

void install_menus_behind(void (*follow)())
{
    menus_follow = follow;
}

void Open_Please_WaitEx(please_wait_state* own, std::string_view message, int total, Waits waits)
{
    // A window left from before goes first, as the new state would overwrite its pointer. Closing
    // also ends the busy sign, so that is set afterwards.
    Close_Please_WaitEx(own);
    platform::set_busy(true);
    (own ? *own : waiting)
        = {.message = std::string(message), .total = total, .waits = waits, .since = platform::ticks()};
    if (own) {
        show_window(*own);
        MDFlushMessages(flush_kind::updates);
    }
}

void Close_Please_WaitEx(please_wait_state* own)
{
    platform::set_busy(false);
    WMDisposeWindow(nullptr, std::exchange((own ? *own : waiting).window, nullptr));
}

void Open_Please_Wait(std::string_view message, int total, Waits waits)
{
    Open_Please_WaitEx(nullptr, message, total, waits);
}

void Close_Please_Wait()
{
    Close_Please_WaitEx(nullptr);
}

void Adjust_Please_Wait(int step)
{
    // Work opened at tick 100 gets its window at the first step from tick 120 on; shorter work
    // shows none.
    if (!waiting.window && platform::ticks() - waiting.since >= moment)
        show_window(waiting);
    // Steps that come less than 2 ticks after the last turn end here, so not every step is drawn.
    if (!waiting.window || platform::ticks() - waiting.last_turn < between_turns)
        return;
    waiting.last_turn = platform::ticks();
    WMSelectRow(waiting.window, progress_object, step);
    MDFlushMessages(
        waiting.waits == Waits::can_be_stopped ? flush_kind::mouse | flush_kind::keys : flush_kind::updates);
}

void Reset_Please_Wait(int total)
{
    // Kept even while there is no window: show_window() reads it when one comes.
    waiting.total = total;
    WMBeginProgress(waiting.window, progress_object, total);
}

void SetMsg_Please_Wait(std::string_view message)
{
    waiting.message = message;
    WMSetText(waiting.window, message_object, message);
}

bool Get_Please_Wait_Status()
{
    return waiting.stopped;
}

}
