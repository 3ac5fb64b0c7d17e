#include "kt4/windows/timers.h"

#include "kt4/windows/record.h"

#include <algorithm>

using namespace windows;

namespace {

struct Timer {
    int number;
    Window* window;
    std::intptr_t parameter;
    int interval;
    TimerRuns runs;
    std::uint32_t due;
};

std::vector<Timer> timers;
int last_number = 0;

bool is_due(const Timer& timer)
{
    return static_cast<std::int32_t>(platform::ticks() - timer.due) >= 0;
}

}

int MDStartTimer(Window* window, std::intptr_t parameter, int ticks, TimerRuns runs)
{
    const int interval = std::max(1, ticks);
    const auto due = platform::ticks() + static_cast<std::uint32_t>(interval);
    timers.push_back({++last_number, window, parameter, interval, runs, due});
    return last_number;
}

void MDKillTimer(int timer)
{
    std::erase_if(timers, [=](const Timer& other) { return other.number == timer; });
}

// Procedures start and end timers: each one is looked up anew.
void windows::run_timers()
{
    std::erase_if(timers, [](const Timer& timer) { return !find(timer.window); });
    std::vector<int> due;
    for (const Timer& timer : timers) {
        if (is_due(timer))
            due.push_back(timer.number);
    }
    for (const int number : due) {
        const auto found = std::ranges::find(timers, number, &Timer::number);
        if (found == timers.end())
            continue;
        const Timer timer = *found;
        if (timer.runs == TimerRuns::once)
            timers.erase(found);
        else
            found->due = platform::ticks() + static_cast<std::uint32_t>(timer.interval);
        WProcCall(timer.window, WProcMessage::timer, timer.parameter, timer.number);
    }
}

std::uint32_t windows::next_timer()
{
    if (timers.empty())
        return 0;
    const auto now = platform::ticks();
    const auto next = std::ranges::min_element(
        timers, {}, [now](const Timer& timer) { return static_cast<std::int32_t>(timer.due - now); });
    return std::max(1u, next->due);
}
