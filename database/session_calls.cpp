// Sessions: where they work, who is connected, messages between them, and locks.
#include "database/calls.h"
#include "database/engine.h"
#include "database/program.h"
#include "database/references.h"
#include "database/users.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <ranges>
#include <unistd.h>
#include <utility>

namespace database {

std::int32_t set_company(Call& call)
{
    const std::int32_t company = call.ask.value;
    if (company < 1 || company > 0x7FFF
        || (call.session.is_remote() && !call.file.exists(shared_by_all(id("SYST")), company)))
        return bad_argument;
    if (const std::int32_t limit = call.session.permits.company; limit != 0 && company != limit)
        return code::not_permitted;
    call.session.company = company;
    call.session.status_table.clear();  // its counts were another company's
    return 0;
}

std::int32_t set_warehouse(Call& call)
{
    call.session.warehouse = call.ask.value;
    return 0;
}

std::string machine_name()
{
    char name[48] {};
    return ::gethostname(name, sizeof name - 1) == 0 ? name : "";
}

static std::string machine_of(const Session& session)
{
    return from_utf8(session.is_remote() ? session.visitor.machine : machine_name());
}

// While another's transaction holds the file there is no such line. Who can't write may still read.
static void journal_work(Engine& engine, const Session& session, std::int32_t action, std::string_view name)
{
    if (engine.writer != 0)
        return;
    const std::int32_t about[] = {0, session.id, 0, 0};
    engine.file.write_lightly([&] { add_to_journal(engine.file, session, action, about, key_bytes(name)); });
}

void begin_work(Engine& engine, Session& session)
{
    constexpr std::int32_t workstation_start = 38;
    if (!std::exchange(session.at_work, true))
        journal_work(engine, session, workstation_start, machine_of(session));
}

void end_work(Engine& engine, Session& session)
{
    constexpr std::int32_t workstation_close = 39;
    if (std::exchange(session.at_work, false))
        journal_work(engine, session, workstation_close, {});
}

static auto clients_of(const Engine& engine)
{
    return engine.sessions | std::views::values | std::views::filter(&Session::is_client);
}

std::int32_t client_count(Call& call)
{
    return static_cast<std::int32_t>(std::ranges::distance(clients_of(call.engine)));
}

// Without passwords everybody works as the administrator: his machine tells who he is.
static std::string name_of(CompanyFile& file, const Session& session)
{
    if (!passwords_are_on(file))
        return machine_of(session);
    const auto record = file.record(shared_by_all(id("TBPU")), session.user);
    if (!record)
        return {};
    const std::string_view name = trim_end(text_at(*record, 26, 40));
    return std::string(name.substr(name.starts_with('*')));
}

// One client, by the number of its session in `record`, or by its place from 1.
std::int32_t client_data(Call& call)
{
    auto clients = clients_of(call.engine);
    const auto found = call.ask.record != 0
        ? std::ranges::find(clients, call.ask.record, &Session::id)
        : std::ranges::next(clients.begin(), std::max(1, call.ask.value) - 1, clients.end());
    if (found == clients.end() || (call.ask.record == 0 && call.ask.value < 1))
        return not_found;
    const Session& session = *found;
    call.append(record_of({static_cast<std::int16_t>(session.client_type), session.id,
        session.visitor.address, session.visitor.port, session.connected, moment_of(session.last_request),
        session.requests, session.state, session.must_leave.has_value(), session.state != 0,
        session.logged_in, name_of(call.file, session)}));
    return 0;
}

// Calls the procedure for one client, or for all others when the number is -1.
template <class Visit> static std::int32_t for_clients(Call& call, const Visit& visit)
{
    std::int32_t reached = 0;
    for (auto& [number, session] : call.engine.sessions)
        if (number == call.ask.value || (call.ask.value == -1 && number != call.session.id)) {
            visit(session);
            ++reached;
        }
    return reached;
}

// Of messages that a client hasn't asked for yet only the latest are kept.
std::int32_t send_message(Call& call)
{
    constexpr std::size_t longest_message = 1000;
    constexpr std::size_t most_waiting = 4000;
    if (call.data.size() > longest_message)
        return code::request_too_large;
    return for_clients(call, [&](Session& session) {
        if (!session.message.empty())
            session.message += '\n';
        session.message += call.text();
        session.message.erase(0, session.message.size() - std::min(session.message.size(), most_waiting));
    });
}

void ask_to_leave(Session& session)
{
    session.must_leave = session.must_leave.value_or(std::chrono::steady_clock::now());
    tell_of_clients();
}

// No client sends away the program that holds the archive: it would stay, and hear no more messages.
std::int32_t remove_client(Call& call)
{
    return for_clients(call, [&](Session& session) {
        if (session.is_remote() || !call.session.is_remote())
            ask_to_leave(session);
    });
}

// A sign of life; like every reply it tells what has changed.
std::int32_t touch(Call&)
{
    return 0;
}

std::int32_t declare_state(Call& call)
{
    call.session.state = call.ask.value;
    return 0;
}

// The answer names the holder.
std::int32_t lock(Call& call)
{
    if (call.session.is_remote() && call.engine.locks.count(call.session.id) >= call.session.most_locks)
        return table_full;
    const std::int32_t holder = call.engine.locks.take(call.owned, call.ask.record, call.session.id);
    call.answer.value = holder;
    if (holder != call.session.id)
        return code::held_elsewhere;
    call.session.last_lock = call.ask.serial;
    return 0;
}

// Who was away may find that a colleague has his card. He goes on with it once that one has left it as it
// was.
std::int32_t take_lapsed_lock(Call& call)
{
    const RecordPlace place = place_of(call.owned, call.ask.record);
    if (call.session.lost_locks.contains(place))
        return code::write_refused;
    if (!call.session.lapsed_locks.contains(place))
        return 0;
    call.engine.locks.give_back(call.session.lapsed_locks, call.session.id);
    return call.session.lapsed_locks.contains(place) ? code::locked_by_another : 0;
}

void end_lapsed_locks(Call& call)
{
    const RecordPlace place = place_of(call.owned, call.ask.record);
    for (auto* const sessions : {&call.engine.sessions, &call.engine.away})
        for (auto& [number, other] : *sessions)
            if (other.lapsed_locks.erase(place))
                other.lost_locks.insert(place);
}

// A client that doesn't know whether an unlock has arrived sends it again, and one that doesn't know whether
// it got a lock gives that one back by its number. Neither may free a record that the client holds once more.
static bool has_nothing_to_unlock(const Call& call)
{
    constexpr std::int32_t half_round = 1 << 30;  // after the largest number they begin again
    const std::int32_t last = call.session.last_unlock;
    const bool is_repeated = call.ask.serial <= last && last - call.ask.serial < half_round;
    return call.session.is_remote()
        && (is_repeated || (call.ask.value != 0 && call.ask.value != call.session.last_lock));
}

std::int32_t unlock(Call& call)
{
    if (has_nothing_to_unlock(call))
        return 0;
    call.session.last_unlock = call.ask.serial;
    const RecordPlace place = place_of(call.owned, call.ask.record);
    if (call.session.lost_locks.erase(place) + call.session.lapsed_locks.erase(place) != 0)
        call.session.seen.erase(place);
    if (call.ask.key == after_transaction && !call.session.transactions.empty())
        call.session.to_unlock.push_back(place);
    else if (call.engine.locks.release(place, call.session.id))
        call.session.seen.erase(place);
    else
        return 0;
    release_if_marked(call.engine, {call.owned, call.ask.record});
    return 0;
}

std::int32_t is_awaited(Call& call)
{
    return call.engine.locks.is_awaited(call.owned, call.ask.record);
}

}
