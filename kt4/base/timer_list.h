// Timers that are called: whoever keeps a list of them walks it now and then, and each one that is due has
// its turn.
#pragma once

#include "kt4/base/queue.h"

#include <cstdint>
#include <functional>

namespace timer_kind {  // who is called; any other one is the walker's
inline constexpr int none = 0;
inline constexpr int own_procedure = 1;
inline constexpr int window = 3;
}

enum class TimerRuns { once, again_and_again };

struct TMTimer;
using TimerProcedure = void (*)(TMTimer& timer);

struct TMTimer : QUEElement {
    std::intptr_t key = 0;
    std::uint32_t last_run = 0;
    std::uint32_t period = 0;         // ticks
    std::uint32_t running_since = 0;  // while its call runs
    std::uint32_t last_walk = 0;
    int kind = timer_kind::none;
    TimerRuns runs = TimerRuns::again_and_again;
    bool of_the_list = false;
    TimerProcedure procedure = nullptr;
    std::intptr_t user_1 = 0;
    std::intptr_t user_2 = 0;
};

// Starts the given timer, which stays the caller's, or one that goes with its last call or its end. None when
// memory is short.
TMTimer* TMStartTimer(QUEHeader& list, TMTimer* timer, std::intptr_t key, int kind, std::uint32_t period,
    TimerRuns runs, TimerProcedure procedure = nullptr, std::intptr_t user_1 = 0, std::intptr_t user_2 = 0);
// walk_under_way while timers have their turn: the timer stays, and may be ended later.
Result TMKillTimer(QUEHeader& list, TMTimer& timer);
inline constexpr std::int32_t walk_under_way = general_error(-12);
TMTimer* TMFindTimer(const QUEHeader& list, std::intptr_t key);

// Calls what is due, each timer once however late it is. With a budget of ticks the rest waits for the next
// walk. A timer's call may start timers and walk the list itself.
void TMWalkTimers(
    QUEHeader& list, const std::function<void(TMTimer&)>& walker = nullptr, std::uint32_t budget = 0);
// The tick when the next one is due; 0 = none is.
std::uint32_t next_timer_run(const QUEHeader& list);
