// Guards what several threads share, and threads of one's own.
#pragma once

#include "kt4/base/error.h"

#include <atomic>
#include <cerrno>
#include <mutex>
#include <pthread.h>

// Open as long as it lives. The thread that holds it may enter it again; for a whole scope: std::lock_guard.
using Kt2CriticalSection = std::recursive_mutex;

inline void Kt2EnterCriticalSection(Kt2CriticalSection& section)
{
    section.lock();
}

inline void Kt2LeaveCriticalSection(Kt2CriticalSection& section)
{
    section.unlock();
}

// Without waiting: 0 when entered, negative when another thread is inside.
inline Result Kt2TryEnterCriticalSection(Kt2CriticalSection& section)
{
    return section.try_lock() ? 0 : -EBUSY;
}

// The same answer, and leaves the section as it was.
inline Result Kt2TestCriticalSection(Kt2CriticalSection& section)
{
    const Result entered = Kt2TryEnterCriticalSection(section);
    if (entered.ok())
        section.unlock();
    return entered;
}

// A flag that one of several takes.
using TestAndSetFlag = std::atomic<std::int32_t>;
inline constexpr std::int32_t flag_taken = general_error(-14);

inline void SYNInitTS(TestAndSetFlag& flag)
{
    flag = -1;
}
inline void SYNClearTS(TestAndSetFlag& flag)
{
    flag = -1;
}
// 1 for whoever takes it, flag_taken for all others.
inline Result SYNTestAndSetTS(TestAndSetFlag& flag)
{
    std::int32_t clear = -1;
    return flag.compare_exchange_strong(clear, 0) ? Result(1) : Result(flag_taken);
}

namespace thread_error {
inline constexpr std::int32_t no_resources = error_code(Package::thread, -1);
inline constexpr std::int32_t bad_argument = error_code(Package::thread, -2);
}

using ThreadProcedure = void* (*)(void* argument);

// Starts a thread. Whoever starts it joins or detaches it.
Result Kt4ThreadCreate(pthread_t& thread, ThreadProcedure procedure, void* argument);
Result Kt4ThreadCancel(pthread_t thread);
