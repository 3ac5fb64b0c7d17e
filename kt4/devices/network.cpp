#include "kt4/devices/network.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

static Result last_error()
{
    switch (errno) {
    case EINTR:
        return network_error::interrupted;
    case EAGAIN:
        return network_error::would_block;
    case ECONNRESET:
    case EPIPE:
        return network_error::connection_reset;
    default:
        return -errno;
    }
}

static Result as_result(int answer)
{
    return answer < 0 ? last_error() : Result(answer);
}

// ---- Addresses

Result NLStringToAddress(std::int32_t kind, std::string_view text, NLAddress& address)
{
    if (kind != network_kind::tcp && kind != network_kind::udp)
        return network_error::address_kind;
    in_addr number {};
    const std::string dotted(text.substr(0, text.find(':')));
    if (::inet_pton(AF_INET, dotted.c_str(), &number) != 1)
        return bad_argument;
    const std::size_t colon = text.rfind(':');
    const std::int32_t port = colon == text.npos ? 0 : NAsciiToLong(text.substr(colon + 1));
    if (!std::in_range<std::uint16_t>(port))
        return bad_argument;
    address = {};
    address.address = number.s_addr;
    NL_setport_to_nladdress(address, static_cast<std::uint16_t>(port));
    return 0;
}

std::string NLAddressToString(const NLAddress& address)
{
    char text[INET_ADDRSTRLEN] = "";
    ::inet_ntop(AF_INET, &address.address, text, sizeof text);
    return text + (address.port ? ':' + std::to_string(ntohs(address.port)) : "");
}

void NL_sockaddr_in2nladdress(NLAddress& address, const sockaddr_in& from)
{
    address = {};
    address.port = from.sin_port;
    address.address = from.sin_addr.s_addr;
}

void NL_nladdress2sockaddr_in(sockaddr_in& to, const NLAddress& address)
{
    to = {};
    to.sin_family = AF_INET;
    to.sin_port = address.port;
    to.sin_addr.s_addr = address.address;
}

void NL_setport_to_nladdress(NLAddress& address, std::uint16_t port)
{
    address.port = htons(port);
}

// ---- Sockets

NLSocket::~NLSocket()
{
    ignore(close(), "whoever wants to know closes it himself");
}

Result NLSocket::close()
{
    return socket < 0 ? Result(0) : as_result(::close(std::exchange(socket, -1)));
}

static Result open_socket(std::int32_t kind, Blocking blocking, NLSocket& socket)
{
    if (kind != network_kind::tcp && kind != network_kind::udp)
        return network_error::connection_kind;
    const int type = (kind == network_kind::tcp ? SOCK_STREAM : SOCK_DGRAM) | SOCK_CLOEXEC
        | (blocking == Blocking::no ? SOCK_NONBLOCK : 0);
    socket = NLSocket(::socket(AF_INET, type, 0));
    return socket.number() < 0 ? last_error() : Result(0);
}

// What the system's calls want, and what they fill in.
template <class Call> static int with_address(NLAddress& address, const Call& call)
{
    sockaddr_in system;
    NL_nladdress2sockaddr_in(system, address);
    socklen_t length = sizeof system;
    const int answer = call(reinterpret_cast<sockaddr*>(&system), &length);
    if (answer >= 0 && length == sizeof system && system.sin_family == AF_INET)
        NL_sockaddr_in2nladdress(address, system);
    return answer;
}

static Result bind_to(const NLSocket& socket, std::int32_t port)
{
    if (!std::in_range<std::uint16_t>(port))
        return bad_argument;
    NLAddress any;
    NL_setport_to_nladdress(any, static_cast<std::uint16_t>(port));
    return as_result(with_address(any, [&](sockaddr* address, const socklen_t* length) {
        return ::bind(socket.number(), address, *length);
    }));
}

Result NLServerOpen(
    NLServer& server, std::int32_t kind, std::int32_t port, std::intptr_t user, Blocking blocking)
{
    constexpr int most_waiting = 1024;
    server = {.kind = kind, .user = user, .blocking = blocking};
    Result opened = open_socket(kind, blocking, server.socket);
    if (opened.ok())
        opened = bind_to(server.socket, port);
    if (opened.ok() && kind == network_kind::tcp)
        opened = as_result(::listen(server.socket.number(), most_waiting));
    if (opened.ok())
        opened = as_result(with_address(server.address, [&](sockaddr* address, socklen_t* length) {
            return ::getsockname(server.socket.number(), address, length);
        }));
    if (!opened.ok())
        ignore(server.socket.close(), "the first error counts");
    server.port = ntohs(server.address.port);
    return opened;
}

Result NLServerClose(NLServer& server)
{
    return server.socket.close();
}

Result NLServerAccept(NLServer& server, NLConnection& connection)
{
    connection = {.kind = server.kind, .socket = server.socket.number()};
    if (server.kind == network_kind::tcp) {
        const int flags = SOCK_CLOEXEC | (server.blocking == Blocking::no ? SOCK_NONBLOCK : 0);
        const int accepted = with_address(server.address, [&](sockaddr* address, socklen_t* length) {
            return ::accept4(server.socket.number(), address, length, flags);
        });
        if (accepted < 0)
            return last_error();
        connection.own = NLSocket(accepted);
        connection.socket = accepted;
    }
    connection.peer = server.address;
    return 0;
}

Result NLClientOpen(NLClient& client, std::int32_t kind, Blocking blocking)
{
    client = {kind, blocking};
    return 0;
}

Result NLClientConnect(const NLClient& client, const NLAddress& address, NLConnection& connection)
{
    connection = {.kind = client.kind, .peer = address};
    if (const Result opened = open_socket(client.kind, client.blocking, connection.own); !opened.ok())
        return opened;
    connection.socket = connection.own.number();
    int answer = 0;
    if (client.kind == network_kind::udp) {
        const int on = 1;
        answer = ::setsockopt(connection.socket, SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
    } else {
        answer = with_address(connection.peer, [&](const sockaddr* to, const socklen_t* length) {
            return ::connect(connection.socket, to, *length);
        });
    }
    const Result connected = answer < 0 && errno != EINPROGRESS ? last_error() : Result(0);
    if (!connected.ok())
        ignore(NLClientDisconnect(connection), "the first error counts");
    return connected;
}

Result NLClientDisconnect(NLConnection& connection)
{
    connection.socket = -1;
    return connection.own.close();
}

// ---- What goes over them

std::int32_t NLWrite(NLConnection& connection, std::span<const std::byte> data)
{
    if (connection.kind == network_kind::tcp)
        return as_result(static_cast<int>(::send(connection.socket, data.data(), data.size(), MSG_NOSIGNAL)));
    return as_result(with_address(connection.peer, [&](const sockaddr* to, const socklen_t* length) {
        return static_cast<int>(
            ::sendto(connection.socket, data.data(), data.size(), MSG_NOSIGNAL, to, *length));
    }));
}

std::int32_t NLRead(NLConnection& connection, std::span<std::byte> to)
{
    return as_result(with_address(connection.peer, [&](sockaddr* from, socklen_t* length) {
        return static_cast<int>(::recvfrom(connection.socket, to.data(), to.size(), 0, from, length));
    }));
}

template <class Bytes, class Step> static std::int32_t repeat(Bytes bytes, const Step& step)
{
    const auto all = static_cast<std::int32_t>(bytes.size());
    while (!bytes.empty()) {
        const std::int32_t done = step(bytes);
        if (done == network_error::interrupted)
            continue;
        if (done <= 0)
            return done;
        bytes = bytes.subspan(static_cast<std::size_t>(done));
    }
    return all;
}

std::int32_t NLWriteNBytes(NLConnection& connection, std::span<const std::byte> data)
{
    return repeat(data, [&](std::span<const std::byte> rest) { return NLWrite(connection, rest); });
}

std::int32_t NLReadNBytes(NLConnection& connection, std::span<std::byte> to)
{
    return repeat(to, [&](std::span<std::byte> rest) { return NLRead(connection, rest); });
}

Result NLSetReadTimeOut(NLConnection& connection, std::int32_t milliseconds)
{
    const timeval limit {milliseconds / 1000, milliseconds % 1000 * 1000};
    return as_result(::setsockopt(connection.socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit));
}

// ---- This machine

static NLAddress address_in(const sockaddr* from)
{
    NLAddress address;
    sockaddr_in system {};
    if (from && from->sa_family == AF_INET)
        std::memcpy(&system, from, sizeof system);
    NL_sockaddr_in2nladdress(address, system);
    return address;
}

Result NLOpenInterfaceList(std::vector<NLInterface>& interfaces)
{
    interfaces.clear();
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) < 0)
        return -errno;
    const std::unique_ptr<ifaddrs, decltype(&::freeifaddrs)> all(first, ::freeifaddrs);
    for (const ifaddrs* one = first; one; one = one->ifa_next) {
        if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET)
            continue;
        NLInterface& found = interfaces.emplace_back();
        found = {one->ifa_name, address_in(one->ifa_addr), address_in(one->ifa_netmask), {}, one->ifa_flags};
        if (one->ifa_flags & IFF_BROADCAST && one->ifa_broadaddr)
            found.broadcast = address_in(one->ifa_broadaddr);
    }
    return static_cast<std::int32_t>(interfaces.size());
}

Result NLCheckPortRange(std::uint16_t first, int count, std::int32_t& tcp_port, std::int32_t& udp_port)
{
    tcp_port = udp_port = -1;
    for (int port = first; port < first + count; ++port) {
        NLServer udp, tcp;
        if (NLServerOpen(udp, network_kind::udp, port, 0, Blocking::yes).ok()
            && NLServerOpen(tcp, network_kind::tcp, port + 1, 0, Blocking::yes).ok()) {
            udp_port = port;
            tcp_port = port + 1;
            return 0;
        }
    }
    return network_error::no_free_ports;
}
