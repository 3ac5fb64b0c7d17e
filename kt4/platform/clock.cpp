/*
 * Keeps a tick counter and a wall clock that can both be moved, and the one deadline the event
 * loop waits for. Moved ticks advance both clocks, while set_today() shifts only the wall clock,
 * so running timers are not disturbed by a new date.
 */
#include "kt4/platform/clock.h"

#include "kt4/platform/desktop.h"
#include "kt4/platform/player.h"

#include <algorithm>
#include <ctime>
#include <thread>

namespace platform {

using std::chrono::steady_clock;

static const steady_clock::time_point started = steady_clock::now();
static std::int64_t moved_ticks = 0;
static std::chrono::seconds moved {0};
static std::uint32_t deadline = 0;

std::uint32_t ticks()
{
    using Ticks = std::chrono::duration<std::int64_t, std::ratio<1, 60>>;
    const auto passed = std::chrono::duration_cast<Ticks>(steady_clock::now() - started);
    return static_cast<std::uint32_t>(passed.count() + moved_ticks + 1);  // 0 is "no deadline"
}

std::chrono::sys_seconds now()
{
    using namespace std::chrono;
    // The total is divided, not each step: two advances of 30 ticks together move the time by a
    // full second.
    return floor<seconds>(system_clock::now()) + moved + seconds(moved_ticks / 60);
}

static std::tm local_time()
{
    const std::time_t moment = std::chrono::system_clock::to_time_t(now());
    std::tm parts {};
    localtime_r(&moment, &parts);
    return parts;
}

std::chrono::year_month_day today()
{
    const std::tm parts = local_time();
    return std::chrono::year(parts.tm_year + 1900) / (parts.tm_mon + 1) / parts.tm_mday;
}

DateRecord read_clock()
{
    const std::tm parts = local_time();
    const auto small = [](int value) { return static_cast<std::int16_t>(value); };
    // A leap second may come as 60 and is held at 59.
    return {small(parts.tm_year + 1900), small(parts.tm_mon + 1), small(parts.tm_mday), small(parts.tm_hour),
        small(parts.tm_min), small(std::min(parts.tm_sec, 59)), small(parts.tm_wday)};
}

void set_today(std::chrono::year_month_day day)
{
    std::tm noon {};
    noon.tm_year = static_cast<int>(day.year()) - 1900;
    noon.tm_mon = static_cast<int>(static_cast<unsigned>(day.month())) - 1;
    noon.tm_mday = static_cast<int>(static_cast<unsigned>(day.day()));
    noon.tm_hour = 12;
    noon.tm_isdst = -1;
    // now() already contains the earlier shift, so only the difference is added and repeated calls
    // don't pile up.
    moved += std::chrono::sys_seconds(std::chrono::seconds(std::mktime(&noon))) - now();
}

void advance_clock(int ticks)
{
    moved_ticks += ticks;
}

void pause(int ticks)
{
    // With a player, a negative pause must not turn the clock back. Otherwise the 64-bit product
    // keeps long pauses from overflowing int.
    if (player())
        advance_clock(std::max(0, ticks));
    else
        std::this_thread::sleep_for(std::chrono::microseconds(std::int64_t {ticks} * 1'000'000 / 60));
}

void set_next_deadline(std::uint32_t tick)
{
    deadline = tick;
}

int ticks_to_deadline()
{
    if (!deadline)
        return -1;
    // The signed difference also holds across the counter's wrap. A deadline of 100 at tick 130
    // gives -30, answered as 0: due now.
    return std::max(0, static_cast<std::int32_t>(deadline - ticks()));
}

void forget_deadline()
{
    deadline = 0;
}

}
