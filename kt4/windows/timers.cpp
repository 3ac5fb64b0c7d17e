/*
 * Keeps the timers of all windows in one list and sends each that is due to its window as
 * WProcMessage::timer. The list holds the window only as an address, so end_timers must run before
 * a window is gone. A procedure may end timers while the walk is calling it; end_timer allows for
 * that.
 */
#include "kt4/windows/timers.h"

#include "kt4/windows/record.h"

#include <algorithm>

using namespace windows;

static QUEHeader timers;  // by number; user_1 is the parameter, user_2 the window
static int last_number = 0;

static std::intptr_t address(const Window* window)
{
    return reinterpret_cast<std::intptr_t>(window);
}

// While others have their turn a timer only falls silent, and the walk takes it out.
static void end_timer(TMTimer& timer)
{
    if (TMKillTimer(timers, timer) != walk_under_way)
        return;
    timer.kind = timer_kind::none;
    timer.runs = TimerRuns::once;
    timer.period = 0;
}

int MDStartTimer(Window* window, std::intptr_t parameter, int ticks, TimerRuns runs)
{
    // At least one tick: 0 or -5 becomes 1.
    const auto period = static_cast<std::uint32_t>(std::max(1, ticks));
    TMStartTimer(timers, nullptr, ++last_number, timer_kind::window, period, runs, nullptr, parameter,
        address(window));
    return last_number;
}

void MDKillTimer(int number)
{
    if (TMTimer* timer = TMFindTimer(timers, number))
        end_timer(*timer);
}

void windows::end_timers(const Window* window)
{
    for (QUEElement* next = QUEGetFirst(timers); next;) {
        auto& timer = static_cast<TMTimer&>(*next);
        // Taken before the timer ends, since ending it may remove it from the list.
        next = QUENextElem(timers, next);
        if (timer.user_2 == address(window))
            end_timer(timer);
    }
}

void windows::run_timers()
{
    TMWalkTimers(timers, [](const TMTimer& timer) {
        WProcCall(reinterpret_cast<Window*>(timer.user_2), WProcMessage::timer, timer.user_1, timer.key);
    });
}

std::uint32_t windows::next_timer()
{
    return next_timer_run(timers);
}
