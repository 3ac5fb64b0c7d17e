// Who works in the open archive, as ZRTClientDataFromNum tells it.
#pragma once

#include "database/client.h"

#include <vector>

namespace database {

struct Moment {
    std::uint16_t day = 0;
    std::uint32_t time = 0;  // milliseconds since midnight
};

struct Client {
    std::int16_t kind = 0;
    std::int32_t number = 0;
    std::uint32_t address = 0;  // 0 = the server's own program
    std::int32_t port = 0;
    Moment connected;
    Moment last_request;
    std::int32_t requests = 0;
    std::int32_t state = 0;  // what he says he is doing
    bool is_leaving = false;
    bool is_busy = false;
    bool is_logged_in = false;
    std::string name;  // of his user, or of his machine where nobody logs in
};

using ClientRecord = std::array<std::byte, client_record_length>;
ClientRecord record_of(Client client);

std::vector<Client> connected_clients();
std::string name_of_client(std::int32_t number);  // empty when he has gone

// A lock that colleagues hold one after another. It waits a moment for its turn; who hears `held_elsewhere`
// and asks again at once keeps his place among those who wait.
Result lock_in_turn(Code archive, std::int32_t id, std::int32_t* holder = nullptr);
// The next one gets it with the open transaction's end, and so finds what that has written. Without one: now.
void unlock_after_transaction(Code archive, std::int32_t id);
// Somebody else waits for a lock that this session holds.
bool lock_is_awaited(Code archive, std::int32_t id);

}
