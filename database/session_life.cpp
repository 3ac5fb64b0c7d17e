// Sessions begin, lose their connection, come back and end.
#include "database/calls.h"
#include "database/program.h"
#include "database/users.h"
#include "records/SYST.h"
#include "records/TBUT.h"

#include <sodium.h>

#include <algorithm>

namespace database {

// A connection may outlast its archive: it must never meet another's session under its old number.
static std::int32_t next_session_number()
{
    static std::int32_t last = 0;
    last = last == INT32_MAX ? 1 : last + 1;
    return last;
}

Session& begin_session(Engine& engine, std::int32_t client_type)
{
    const std::int32_t number = next_session_number();
    Session& session = engine.sessions[number];
    session.id = number;
    session.client_type = client_type;
    session.connected = now();
    session.last_request = std::time(nullptr);
    tell_of_clients();
    return session;
}

// Who hasn't said who he is takes no colleague's place. Without passwords nobody has to say it.
bool has_place_for_client(Engine& engine, int most)
{
    const bool all_count = !passwords_are_on(engine.file);
    return std::ranges::count_if(engine.sessions, [&](const auto& one) {
        return all_count || one.second.logged_in || !one.second.is_remote();
    }) < most;
}

static void give_up_work(Engine& engine, Session& session)
{
    while (!session.transactions.empty())
        give_up_transaction(engine, session);
    session.lapsed_locks.merge(engine.locks.release_all(session.id));
    tell_of_clients();
}

static OpenYears open_years(CompanyFile& file, std::int32_t company)
{
    OpenYears years;
    if (const auto record = file.record(shared_by_all(TBUT::code), company))
        years.end = RecordView<TBUT::Stored>(*record)[TBUT::UTFC];
    if (const auto status = file.record(shared_by_all(SYST::code), company))
        years.has_previous = RecordView<SYST::Stored>(*status)[SYST::previous_year_open];
    return years;
}

void end_session(Engine& engine, std::int32_t number)
{
    const auto found = engine.sessions.find(number);
    if (found == engine.sessions.end())
        return;
    give_up_work(engine, found->second);
    end_work(engine, found->second);
    engine.sessions.erase(found);
}

void put_session_away(Engine& engine, std::int32_t number)
{
    constexpr std::size_t most_kept = 128;
    const auto found = engine.sessions.find(number);
    if (found == engine.sessions.end())
        return;
    if (!found->second.logged_in || found->second.must_leave)
        return end_session(engine, number);
    give_up_work(engine, found->second);
    found->second.scans.clear();
    found->second.copies_on_their_way.clear();
    try {
        found->second.years = open_years(engine.file, found->second.company);
    } catch (const LeaveException&) {  // nobody could tell later whether they are still the same
        return end_session(engine, number);
    }
    engine.away.insert(engine.sessions.extract(found));
    if (engine.away.size() > most_kept)
        engine.away.erase(engine.away.begin());
}

static auto with_ticket(std::map<std::int32_t, Session>& sessions, const Ticket& ticket)
{
    return std::ranges::find_if(sessions, [&](const auto& one) {
        return one.second.is_remote()
            && sodium_memcmp(one.second.ticket.data(), ticket.data(), ticket.size()) == 0;
    });
}

// The client may notice the break before the server does. Who stayed away while a year of his company began
// or was closed still has the old ones on his screen: he must start again.
Session* bring_session_back(Engine& engine, const Ticket& ticket)
{
    if (const auto present = with_ticket(engine.sessions, ticket); present != engine.sessions.end())
        put_session_away(engine, present->first);
    const auto found = with_ticket(engine.away, ticket);
    if (found == engine.away.end())
        return nullptr;
    auto kept = engine.away.extract(found);
    if (kept.mapped().years != open_years(engine.file, kept.mapped().company))
        return nullptr;
    kept.key() = next_session_number();
    kept.mapped().id = kept.key();
    Session& session = engine.sessions.insert(std::move(kept)).position->second;
    engine.locks.give_back(session.lapsed_locks, session.id);
    tell_of_clients();
    return &session;
}

// Who was asked to leave has some time to save what he is typing.
void end_overdue_sessions(Engine& engine)
{
    constexpr std::chrono::seconds grace {60};
    const auto overdue = std::ranges::find_if(engine.sessions, [&](const auto& one) {
        return one.second.is_remote() && one.second.must_leave
            && std::chrono::steady_clock::now() - *one.second.must_leave > grace;
    });
    if (overdue != engine.sessions.end())
        end_session(engine, overdue->first);
}

}
