/*
 * Gives the time as the program's own day and time, and keeps the table of record locks. Each
 * locked place has one entry with its session and how often that session took it. Locks can be
 * taken out of the table for a session whose connection broke and put back later under its new
 * number, as far as nobody else holds them by then.
 */
#include "database/sessions.h"

#include "kt4/base/date.h"

#include <algorithm>

namespace database {

Moment moment_of(std::time_t time)
{
    const Kt2DateTime date = Kt2LocalOSToDateTime(time);
    return {date.day, date.time};
}

Moment now()
{
    return moment_of(std::time(nullptr));
}

std::int32_t Locks::take(const OwnedArchive& owned, std::int32_t id, std::int32_t session)
{
    // A record nobody holds gets a new entry with a count of 0, which the next test treats as
    // free.
    Held& lock = held[place_of(owned, id)];
    if (lock.times > 0 && lock.session != session) {
        lock.refused = std::chrono::steady_clock::now();
        return lock.session;
    }
    lock.session = session;
    ++lock.times;
    return session;
}

bool Locks::release(const RecordPlace& place, std::int32_t session)
{
    const auto found = held.find(place);
    // The count goes down only once the holder is known to be this session. Taken twice, the first
    // release leaves 1 and answers false.
    if (found == held.end() || found->second.session != session || --found->second.times > 0)
        return false;
    held.erase(found);
    return true;
}

HeldLocks Locks::release_all(std::int32_t session)
{
    HeldLocks released;
    std::erase_if(held, [&](const auto& lock) {
        return lock.second.session == session && released.emplace(lock.first, lock.second.times).second;
    });
    return released;
}

void Locks::give_back(HeldLocks& locks, std::int32_t session)
{
    std::erase_if(locks, [&](const auto& lock) {
        // An entry that exists already, whoever holds it, is left alone, and the lock stays with
        // the caller.
        return held.try_emplace(lock.first, Held {session, lock.second, {}}).second;
    });
}

int Locks::count(std::int32_t session) const
{
    return static_cast<int>(
        std::ranges::count_if(held, [&](const auto& lock) { return lock.second.session == session; }));
}

// Who waits asks again every few moments.
bool Locks::is_awaited(const OwnedArchive& owned, std::int32_t id) const
{
    constexpr std::chrono::seconds just_now {5};
    const auto found = held.find(place_of(owned, id));
    return found != held.end() && std::chrono::steady_clock::now() - found->second.refused < just_now;
}

std::int32_t Locks::holder(const RecordPlace& place) const
{
    const auto found = held.find(place);
    return found == held.end() ? 0 : found->second.session;
}

}
