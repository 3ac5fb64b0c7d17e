// Guards what several threads share. The thread that holds a section may enter it again.
#pragma once

#include "kt4/base/error.h"

#include <cerrno>
#include <mutex>

using Kt2CriticalSection = std::recursive_mutex;  // for a whole scope: std::lock_guard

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
