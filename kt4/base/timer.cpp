/*
 * Measures time in two ways: timers count ticks, and stopwatches read the steady clock themselves.
 * Both are passive: a start stores the moment, and a later question works out the difference.
 * Timers get their ticks through tick_count, so an installed source moves them but not the
 * stopwatches. Open a stopwatch before starting it, because its unit divides the time.
 */
#include "kt4/base/timer.h"

#include <algorithm>
#include <utility>

static constexpr std::uint32_t not_asked = UINT32_MAX;

static TickSource installed_source = nullptr;

static std::uint32_t system_ticks()
{
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 60>>;
    static const auto start = std::chrono::steady_clock::now();
    const auto passed = std::chrono::duration_cast<Ticks>(std::chrono::steady_clock::now() - start);
    // Begins at 1 with the first call, as a start of 0 stands for a timer that never started.
    return static_cast<std::uint32_t>(passed.count()) + 1;
}

std::uint32_t tick_count()
{
    return installed_source ? installed_source() : system_ticks();
}

void install_tick_source(TickSource source)
{
    installed_source = source;
}

void Kt2StartSimpleTimer(Kt2SimpleTimer& timer, std::uint32_t tenths)
{
    timer.duration = tenths * ticks_a_tenth;
    Kt2RestartSimpleTimer(timer);
}

void Kt2RestartSimpleTimer(Kt2SimpleTimer& timer)
{
    timer.start = std::max(tick_count(), 1u);  // 0 would say that it never started
    timer.last_elapsed = not_asked;
}

static std::uint32_t elapsed_ticks(const Kt2SimpleTimer& timer)
{
    const std::uint32_t now = tick_count();
    // Unsigned subtraction stays right when the count wraps: from 0xFFFFFFFA to 4 makes 10 ticks.
    // A start in tick 0 is stored as 1, so asking in that same tick would otherwise give
    // 0xFFFFFFFF and expire the timer.
    return now == 0 && timer.start == 1 ? 0 : now - timer.start;
}

int Kt2CheckSimpleTimer(const Kt2SimpleTimer& timer)
{
    return timer.start && elapsed_ticks(timer) >= timer.duration ? -1 : 0;
}

std::uint32_t Kt2ElapsedSimpleTimer(const Kt2SimpleTimer& timer)
{
    return elapsed_ticks(timer) / ticks_a_tenth;
}

std::uint32_t Kt2RemainigSimpleTimer(const Kt2SimpleTimer& timer)
{
    // Tenths round down, so with 5 ticks left the answer is already 0 though the timer hasn't
    // expired.
    return (timer.duration - std::min(elapsed_ticks(timer), timer.duration)) / ticks_a_tenth;
}

int Kt2STGetElapsed(Kt2SimpleTimer& timer, std::uint32_t& tenths)
{
    tenths = Kt2ElapsedSimpleTimer(timer);
    const std::uint32_t last = timer.last_elapsed;
    timer.last_elapsed = tenths;
    if (tenths == last)
        return 0;
    if (last == not_asked)
        return elapsed_flag::changed | (tenths ? 0 : elapsed_flag::just_started);
    int changes = elapsed_flag::changed | elapsed_flag::asked_before;
    constexpr struct {
        std::uint32_t tenths;
        int flag;
    } units[] = {{10, elapsed_flag::second}, {600, elapsed_flag::minute}, {36'000, elapsed_flag::hour},
        {864'000, elapsed_flag::day}};
    // A larger unit can't turn over unless the smaller one does: from 598 to 601 tenths, second 59
    // becomes 60 and minute 0 becomes 1, but the hour stays 0 and ends the loop.
    for (const auto& unit : units) {
        if (tenths / unit.tenths == last / unit.tenths)
            break;
        changes |= unit.flag;
    }
    return changes;
}

void Kt2OpenSimpleStopWatch(Kt2SimpleStopWatch& watch, StopWatchUnit unit)
{
    using namespace std::chrono_literals;
    watch = {};
    watch.unit = unit == StopWatchUnit::microseconds ? 1us : 1000us;
    watch.cycle = unit == StopWatchUnit::microseconds ? std::chrono::microseconds(2100s) : 24h;
}

void Kt2StartSimpleStopWatch(Kt2SimpleStopWatch& watch)
{
    watch.start = std::chrono::steady_clock::now();
    watch.accumulated = 0;
    watch.running = true;
}

static std::int64_t in_this_cycle(const Kt2SimpleStopWatch& watch)
{
    const std::chrono::nanoseconds passed = std::chrono::steady_clock::now() - watch.start;
    return std::min<std::chrono::nanoseconds>(passed, watch.cycle) / watch.unit;
}

std::int64_t Kt2GetSimpleStopWatch(Kt2SimpleStopWatch& watch)
{
    if (!watch.running)
        return -1;
    const std::int64_t total = watch.accumulated + in_this_cycle(watch);
    // Equal only when in_this_cycle has reached its cap. The restart clears accumulated, so the
    // total must go in after it.
    if (total - watch.accumulated == watch.cycle / watch.unit) {
        Kt2StartSimpleStopWatch(watch);
        watch.accumulated = total;
    }
    return total;
}

std::int64_t Kt2StopSimpleStopWatch(Kt2SimpleStopWatch& watch)
{
    return std::exchange(watch.running, false) ? in_this_cycle(watch) : -1;
}
