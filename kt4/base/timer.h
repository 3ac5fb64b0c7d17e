// The program's tick, 60 a second, and timers and stopwatches that are asked, not called.
#pragma once

#include <chrono>
#include <cstdint>

inline constexpr std::uint32_t ticks_a_tenth = 6;

// Ticks since the program's start. The desktop installs its own count, which tests and stories can move.
std::uint32_t tick_count();
using TickSource = std::uint32_t (*)();
void install_tick_source(TickSource source);  // none = the system's clock

// All zeros: never started, never expires.
struct Kt2SimpleTimer {
    std::uint32_t start = 0;
    std::uint32_t duration = 0;
    std::uint32_t last_elapsed = 0;
};
static_assert(sizeof(Kt2SimpleTimer) == 12);

void Kt2StartSimpleTimer(Kt2SimpleTimer& timer, std::uint32_t tenths);
void Kt2RestartSimpleTimer(Kt2SimpleTimer& timer);                  // for the same time again
int Kt2CheckSimpleTimer(const Kt2SimpleTimer& timer);               // -1 = expired
std::uint32_t Kt2ElapsedSimpleTimer(const Kt2SimpleTimer& timer);   // in tenths of a second
std::uint32_t Kt2RemainigSimpleTimer(const Kt2SimpleTimer& timer);  // 0 once expired

// What has changed since the last question.
namespace elapsed_flag {
inline constexpr int changed = 1;
inline constexpr int second = 2;
inline constexpr int minute = 4;
inline constexpr int hour = 8;
inline constexpr int day = 0x10;
inline constexpr int just_started = 0x20;
inline constexpr int asked_before = 0x40;
}
int Kt2STGetElapsed(Kt2SimpleTimer& timer, std::uint32_t& tenths);

// For short waits: counts milliseconds, or microseconds up to 2,100 seconds.
struct Kt2SimpleStopWatch {
    std::chrono::microseconds unit {};
    std::chrono::microseconds cycle {};
    std::chrono::steady_clock::time_point start;
    std::int64_t accumulated = 0;
    bool running = false;
};

enum class StopWatchUnit { milliseconds, microseconds };

void Kt2OpenSimpleStopWatch(Kt2SimpleStopWatch& watch, StopWatchUnit unit);
void Kt2StartSimpleStopWatch(Kt2SimpleStopWatch& watch);
// -1 when it isn't running. A watch that nobody reads for more than a day counts one day for that time.
std::int64_t Kt2GetSimpleStopWatch(Kt2SimpleStopWatch& watch);
std::int64_t Kt2StopSimpleStopWatch(Kt2SimpleStopWatch& watch);  // answers the time since the last whole day
inline void Kt2CloseSimpleStopWatch(Kt2SimpleStopWatch& watch)
{
    watch.running = false;
}
