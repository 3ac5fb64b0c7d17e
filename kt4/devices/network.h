// Connections to other machines over IPv4, and the interfaces of this one. Each record belongs to its caller
// and closes with its scope; an explicit close answers whether it went well. A broken line is an error, no
// signal.
#pragma once

#include "kt4/base/error.h"

#include <array>
#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct sockaddr_in;

namespace network_kind {
inline constexpr std::int32_t tcp = 0;
inline constexpr std::int32_t udp = 2;
}

namespace network_error {
inline constexpr std::int32_t interrupted = error_code(Package::network_layer, -1);
inline constexpr std::int32_t address_kind = error_code(Package::network_layer, -2);
inline constexpr std::int32_t connection_kind = error_code(Package::network_layer, -3);
inline constexpr std::int32_t would_block = error_code(Package::network_layer, -4);
inline constexpr std::int32_t connection_reset = error_code(Package::network_layer, -5);
inline constexpr std::int32_t no_free_ports = error_code(Package::network_layer, -6);
}

// ---- Addresses

// As records hold them. Port and address lie most significant byte first.
struct NLAddress {
    std::int32_t kind = 0;  // 0 = IPv4
    std::uint8_t length = 16;
    std::uint8_t family = 2;
    std::uint16_t port = 0;
    std::uint32_t address = 0;
    std::array<std::byte, 120> rest {};
};
static_assert(sizeof(NLAddress) == 132);

// "192.168.1.10:8080"; the port may be missing.
Result NLStringToAddress(std::int32_t kind, std::string_view text, NLAddress& address);
std::string NLAddressToString(const NLAddress& address);  // a port of 0 isn't shown
void NL_sockaddr_in2nladdress(NLAddress& address, const sockaddr_in& from);
void NL_nladdress2sockaddr_in(sockaddr_in& to, const NLAddress& address);
void NL_setport_to_nladdress(NLAddress& address, std::uint16_t port);

// ---- Connections

class NLSocket {
public:
    NLSocket() = default;
    explicit NLSocket(int opened)
        : socket(opened)
    {
    }
    NLSocket(NLSocket&& other) noexcept
        : socket(std::exchange(other.socket, -1))
    {
    }
    NLSocket& operator=(NLSocket&& other) noexcept
    {
        std::swap(socket, other.socket);
        return *this;
    }
    ~NLSocket();
    Result close();
    int number() const { return socket; }

private:
    int socket = -1;
};

enum class Blocking { no, yes };

struct NLServer {
    std::int32_t kind = network_kind::tcp;
    std::int32_t port = 0;
    std::intptr_t user = 0;
    NLSocket socket;
    NLAddress address;  // its own; after an accept that of the other side
    Blocking blocking = Blocking::yes;
};

struct NLClient {
    std::int32_t kind = network_kind::tcp;
    Blocking blocking = Blocking::yes;
};

struct NLConnection {
    std::int32_t kind = network_kind::tcp;
    int socket = -1;
    NLSocket own;  // of a connection by UDP to a server none: it speaks through the server's
    NLAddress peer;
};

// On all addresses of this machine; port 0 takes any free one, which the record then has.
Result NLServerOpen(
    NLServer& server, std::int32_t kind, std::int32_t port, std::intptr_t user, Blocking blocking);
Result NLServerClose(NLServer& server);
Result NLServerAccept(NLServer& server, NLConnection& connection);
Result NLClientOpen(NLClient& client, std::int32_t kind, Blocking blocking);
// One that doesn't block may still be on its way: what is written meanwhile would block.
Result NLClientConnect(const NLClient& client, const NLAddress& address, NLConnection& connection);
Result NLClientDisconnect(NLConnection& connection);

// How many bytes went or came.
std::int32_t NLWrite(NLConnection& connection, std::span<const std::byte> data);
std::int32_t NLRead(NLConnection& connection, std::span<std::byte> to);
// All of them. Reading answers 0 when the other side has closed the connection before.
std::int32_t NLWriteNBytes(NLConnection& connection, std::span<const std::byte> data);
std::int32_t NLReadNBytes(NLConnection& connection, std::span<std::byte> to);
Result NLSetReadTimeOut(NLConnection& connection, std::int32_t milliseconds);

// ---- This machine

struct NLInterface {
    std::string name;
    NLAddress address;
    NLAddress netmask;
    std::optional<NLAddress> broadcast;
    std::uint32_t flags = 0;  // the system's
};
// Those that have an IPv4 address.
Result NLOpenInterfaceList(std::vector<NLInterface>& interfaces);

// Two neighbouring ports that nobody uses: the first for UDP, the next one for TCP.
Result NLCheckPortRange(std::uint16_t first, int count, std::int32_t& tcp_port, std::int32_t& udp_port);
