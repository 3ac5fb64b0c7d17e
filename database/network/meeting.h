// How client and server find each other: the server listens on its port for connections, and on the one
// before it for the question who is there.
#pragma once

#include "database/network/socket.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace database {

enum class Reach { this_machine, network };

// The settings name the port before the service's own; 0 = the usual one.
std::uint16_t service_port(std::int32_t configured);

// For tests: whatever the settings say nothing leaves this machine, and the usual port is this one.
void confine_network(std::uint16_t port);

// What a server says of itself to anybody.
struct Signboard {
    std::string name;
    std::string description;
    std::int64_t identity = 0;  // of its archive; 0 = it doesn't tell
};

std::string told_in_search(const std::string& text);  // as much of it as an answer has room for

// Has a thread of its own, on which the two procedures are called.
class Listener {
public:
    struct Host {
        std::function<void(Socket, Endpoint from)> welcome;
        std::function<std::optional<Signboard>()> signboard;  // none: the search gets no answer
    };
    static std::unique_ptr<Listener> open(
        std::uint16_t port, Reach reach, Host host);  // null: the port is taken
    virtual ~Listener() = default;
};

Socket connect_to(Endpoint server, Deadline deadline, GoOn go_on = {});

struct FoundServer : Signboard {
    Endpoint endpoint;
};

// Asks until the deadline, or until a moment after the first answer. `go_on` is called now and then.
std::vector<FoundServer> search_servers(
    std::uint16_t port, Reach reach, Deadline deadline, const std::function<bool()>& go_on);

std::optional<std::uint32_t> address_of_host(const std::string& name);  // or of its four numbers
std::string address_text(std::uint32_t address);

}
