#include "norvo/session/waiting.h"

#include "kt4/windows/window.h"

#include <string>
#include <utility>

namespace norvo {

static constexpr int waiting_window = 1003;
static constexpr std::uint32_t moment = 20;  // ticks
static constexpr Code message_object = id("MESS");
static constexpr Code progress_object = id("INDI");
static constexpr Code stop_button = id("annu");

namespace {

struct Waiting {
    std::string message;
    int total = 0;
    Waits waits = Waits::to_the_end;
    std::uint32_t since = 0;
    WMRecord* window = nullptr;  // none in the first moment
    bool stopped = false;
};

Waiting waiting;

std::int32_t WaitWProc(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t)
{
    if (message == WMMessage::open_layout)
        WMSetText(record, message_object, waiting.message);
    else if (message == WMMessage::set)
        WMSendMsg(window, record, stop_button, WMMessage::hilite, 0, waiting.waits == Waits::can_be_stopped);
    else if ((message == WMMessage::action && object == stop_button) || message == WMMessage::close_box)
        waiting.stopped = waiting.waits == Waits::can_be_stopped;
    return message == WMMessage::close_box;
}

void show_window()
{
    waiting.window = open_modal({.descriptor = waiting_window}, WaitWProc, 0);
    WMSendMsg(nullptr, waiting.window, progress_object, WMMessage::set, 0, waiting.total);
}

}

void Open_Please_Wait(std::string_view message, int total, Waits waits)
{
    Close_Please_Wait();
    platform::set_busy(true);
    waiting = {.message = std::string(message), .total = total, .waits = waits, .since = platform::ticks()};
}

void Close_Please_Wait()
{
    platform::set_busy(false);
    WMDisposeWindow(nullptr, std::exchange(waiting.window, nullptr));
}

void Adjust_Please_Wait(int step)
{
    if (!waiting.window && platform::ticks() - waiting.since >= moment)
        show_window();
    if (!waiting.window)
        return;
    WMSendMsg(nullptr, waiting.window, progress_object, WMMessage::select, 0, step);
    MDFlushMessages(
        waiting.waits == Waits::can_be_stopped ? flush_kind::mouse | flush_kind::keys : flush_kind::updates);
}

void Reset_Please_Wait(int total)
{
    waiting.total = total;
    WMSendMsg(nullptr, waiting.window, progress_object, WMMessage::preset, 0, total);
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
