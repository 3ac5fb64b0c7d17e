/*
 * Asks the platform and the system for pauses, held modifiers, names, free memory and the limit on
 * open files; nothing is kept between calls. Both pauses flush the windows' updates before they
 * wait.
 */
#include "kt4/windows/services.h"

#include "kt4/windows/window.h"

#include <algorithm>
#include <cerrno>
#include <climits>
#include <pwd.h>
#include <sys/resource.h>
#include <unistd.h>

bool WPU_Sleep(int ticks)
{
    MDFlushMessages(flush_kind::updates);
    platform::pause(ticks);
    return WPU_LookForEvent(platform::all_events);
}

std::uint32_t WPU_DelayNTicks(int ticks)
{
    // Compared through a signed difference, so the wait also works when the tick counter wraps
    // round.
    const std::uint32_t end = platform::ticks() + static_cast<std::uint32_t>(std::max(0, ticks));
    do {
        MDFlushMessages(flush_kind::updates);
        // Slices of two ticks at most let the windows paint during a long wait.
        platform::pause(std::min(static_cast<std::int32_t>(end - platform::ticks()), 2));
    } while (static_cast<std::int32_t>(end - platform::ticks()) > 0);
    return platform::ticks();
}

unsigned WPU_GetAsyncModifiers()
{
    const unsigned held = platform::held_modifiers();
    return held | (held & platform::modifier::command ? held_key::control : 0);
}

std::string WPU_GetComputerName()
{
    // The last byte stays zero, so a name that was cut still ends.
    char name[256] = {};
    return ::gethostname(name, sizeof name - 1) == 0 ? name : "";
}

std::string WPU_GetUserName()
{
    const passwd* user = ::getpwuid(::getuid());
    return user ? user->pw_name : "";
}

std::int64_t WPU_MemoryInfo()
{
    return std::int64_t {::sysconf(_SC_AVPHYS_PAGES)} * ::sysconf(_SC_PAGESIZE);
}

Result WPU_SetMaximumOpenFiles(int files)
{
    rlimit limit {};
    if (::getrlimit(RLIMIT_NOFILE, &limit) != 0)
        return code_from_errno(errno);
    // Never lowers the present limit: 256 with 100 asked stays 256.
    limit.rlim_cur = std::max(limit.rlim_cur, std::min<rlim_t>(static_cast<rlim_t>(files), limit.rlim_max));
    return ::setrlimit(RLIMIT_NOFILE, &limit) == 0 ? 0 : code_from_errno(errno);
}

int WPU_GetMaximumOpenFiles()
{
    rlimit limit {};
    if (::getrlimit(RLIMIT_NOFILE, &limit) != 0)
        return 0;
    return static_cast<int>(std::min<rlim_t>(limit.rlim_max, INT_MAX));  // it may have no end
}
