/*
 * Turns what is known of a session into a record of fixed length and back, asks the engine who is
 * connected, and passes locks from one session to the next. One list of byte places, each_number,
 * serves both writing and reading, so the two cannot drift apart. connected_clients and
 * name_of_client both decode their answers with client_in. The lock calls keep no state here; each
 * is a single request to the engine.
 */
#include "database/clients.h"

#include "database/engine_call.h"
#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

// The name has bytes 90 to 127, and record_of leaves the last one zero: 37 characters at most.
static constexpr std::size_t name_place = 90;
enum StateFlag : std::int32_t { leaving = 1, busy = 2, logged_in = 8 };

// The type of each field sets its width in the record, two bytes for kind and four for number, so
// a changed type in Client changes the layout.
template <class Visit> static void each_number(Client& client, std::int32_t& flags, const Visit& visit)
{
    visit(6, client.kind);
    visit(18, client.number);
    visit(26, client.address);
    visit(30, client.port);
    visit(34, client.connected.day);
    visit(36, client.connected.time);
    visit(40, client.last_request.day);
    visit(42, client.last_request.time);
    visit(46, client.requests);
    visit(54, flags);
    visit(58, client.state);
}

ClientRecord record_of(Client client)
{
    ClientRecord record {};
    std::int32_t flags = (client.is_leaving ? leaving : 0) | (client.is_busy ? busy : 0)
        | (client.is_logged_in ? logged_in : 0);
    each_number(client, flags,
        [&]<class Number>(std::size_t at, Number number) { store_little<Number>(&record[at], number); });
    client.name.copy(reinterpret_cast<char*>(&record[name_place]), record.size() - name_place - 1);
    return record;
}

static Client client_in(const ClientRecord& record)
{
    Client client;
    std::int32_t flags = 0;
    each_number(client, flags,
        [&]<class Number>(std::size_t at, Number& number) { number = load_little<Number>(&record[at]); });
    client.is_leaving = flags & leaving;
    client.is_busy = flags & busy;
    client.is_logged_in = flags & logged_in;
    const auto name = std::span(record).subspan(name_place);
    // Without a zero byte the name runs to the record's end.
    client.name.assign(reinterpret_cast<const char*>(name.data()),
        static_cast<std::size_t>(std::ranges::find(name, std::byte {}) - name.begin()));
    return client;
}

std::vector<Client> connected_clients()
{
    std::vector<Client> clients;
    // With two clients it asks for 1, 2 and 3, and the third answer ends the list, as would any
    // failure.
    for (ClientRecord record;
         ZRTClientDataFromNum(record, static_cast<std::int32_t>(clients.size()) + 1, 0).ok();)
        clients.push_back(client_in(record));
    return clients;
}

std::string name_of_client(std::int32_t number)
{
    EngineCall call(Ask::client_data, 0, number);
    if (!call.send().ok())
        return {};
    ClientRecord client {};
    call.give(client);
    return client_in(client).name;
}

Result lock_in_turn(Code archive, std::int32_t id, std::int32_t* holder)
{
    EngineCall call(Ask::lock, archive, id);
    const Result result = call.with(0, waits_in_turn).send();
    if (holder)
        *holder = call.header.value;
    return result;
}

void unlock_after_transaction(Code archive, std::int32_t id)
{
    ignore(EngineCall(Ask::unlock, archive, id).with(after_transaction).send(),
        "a lock that is gone needs no unlocking");
}

bool lock_is_awaited(Code archive, std::int32_t id)
{
    // An error is below 0 and so reads as nobody waiting.
    return EngineCall(Ask::lock_is_awaited, archive, id).send() > 0;
}

}
