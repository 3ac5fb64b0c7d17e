#include "database/sessions.h"

namespace database {

std::int32_t Locks::take(const OwnedArchive& owned, std::int32_t id, std::int32_t session)
{
    Held& lock = held[{owned.archive->number, owned.home, id}];
    if (lock.times > 0 && lock.session != session)
        return lock.session;
    lock.session = session;
    ++lock.times;
    return session;
}

void Locks::release(const OwnedArchive& owned, std::int32_t id, std::int32_t session)
{
    const auto found = held.find({owned.archive->number, owned.home, id});
    if (found != held.end() && found->second.session == session && --found->second.times == 0)
        held.erase(found);
}

void Locks::release_all(std::int32_t session)
{
    std::erase_if(held, [&](const auto& lock) { return lock.second.session == session; });
}

std::int32_t Locks::holder(const OwnedArchive& owned, std::int32_t id) const
{
    const auto found = held.find({owned.archive->number, owned.home, id});
    return found == held.end() ? 0 : found->second.session;
}

}
