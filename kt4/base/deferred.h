// Procedures that are called later, with a few bytes of data: after a delay, on the program's worker thread
// or between two events of the main thread. Interval timers call again and again. On the worker no window may
// be touched.
#pragma once

#include "kt4/base/dispenser.h"

#include <array>
#include <atomic>
#include <cstdint>

// ---- Interval timers

struct TMIntervalTimer;
using IntervalProcedure = void (*)(TMIntervalTimer& timer, std::intptr_t user);

// Belongs to whoever installs it, often as the beginning of a larger record.
struct TMIntervalTimer {
    int period = 0;  // milliseconds above 0, microseconds below
    IntervalProcedure procedure = nullptr;
    std::intptr_t user = 0;
};

Result TMInstallIntervalTimer(
    TMIntervalTimer& timer, int period, IntervalProcedure procedure, std::intptr_t user);
// Waits for a call that is under way; after it the timer's record is free.
void TMRemoveIntervalTimer(TMIntervalTimer& timer);

// ---- Deferred calls

namespace defer_mode {  // without any: at once
inline constexpr std::uint32_t after_delay = 1u << 31;
inline constexpr std::uint32_t on_main = 1u << 30;  // wins over on_worker
inline constexpr std::uint32_t on_worker = 1u << 29;
}

namespace defer_state {
inline constexpr std::int32_t idle = 0;
inline constexpr std::int32_t delayed = 1;
inline constexpr std::int32_t on_worker = 2;
inline constexpr std::int32_t on_main = 3;
inline constexpr std::int32_t cancelled = general_error(-7);
}

namespace defer_error {
inline constexpr std::int32_t not_pending = general_error(-24);  // also: the service isn't open
inline constexpr std::int32_t data_too_long = general_error(-26);
}

struct TMDeferService {
    Kt2MemDispenser own_pool;
    Kt2MemDispenser* pool = nullptr;  // its own, or its master's
    QUEHeader pending;                // those that can still be cancelled
    std::atomic<int> count = 0;       // scheduled and not yet done
    bool open = false;
};

// One call. Those of a service's pool are followed by the extra bytes that the service was opened with.
struct TMDeferRef : QUEElement {
    std::atomic<std::int32_t> state = defer_state::idle;
    std::uint32_t mode = 0;
    bool from_pool = false;
    bool give_back = false;    // when the call has ended
    std::uint64_t number = 0;  // another one each time it is sent
    TMDeferService* service = nullptr;
    void (*procedure)(TMDeferRef* reference, void* data) = nullptr;
    std::array<std::byte, 32> data {};
};
using DeferredProcedure = void (*)(TMDeferRef* reference, void* data);

// With a pool of so many calls, or with that of another service.
Result TMOpenDeferService(TMDeferService& service, std::int32_t blocks, std::int32_t extra = 0);
Result TMOpenSlaveDeferService(TMDeferService& service, TMDeferService& master);
// Cancels what is pending and waits for the rest: not from one of its calls. A master closes after those that
// share its pool.
Result TMCloseDeferService(TMDeferService& service);

// Answers 0 when it called at once, with the caller's own data, and 1 when it will call, with a copy. Without
// a reference it takes one from the pool: table_full when there is none.
Result TMDeferProcCall(TMDeferService& service, TMDeferRef* reference, DeferredProcedure procedure, int delay,
    std::uint32_t mode, const void* data = nullptr, std::int32_t length = 0);
bool TMElapsed(const TMDeferRef& reference);  // false while its delay runs
// Answers the state that the call had, or not_pending when it is too late.
Result TMCancelDeferredProcCall(TMDeferService& service, TMDeferRef& reference);
std::int32_t TMCancelAllDeferredTasks(TMDeferService& service);  // answers how many are left
std::int32_t TMNumOfDeferredTasks(const TMDeferService& service);

TMDeferRef* TMGetDeferRef(TMDeferService& service);
void TMReleaseDeferRef(TMDeferRef& reference);
void TMInitDeferRef(TMDeferService& service, TMDeferRef& reference);  // one of the caller's own
