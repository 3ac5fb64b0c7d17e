/*
 * Sends and receives on a connected TCP socket that never blocks by itself: the waiting is done in
 * wait_until, which polls until the deadline or until go_on answers false. send tries first and
 * waits only when the system takes no more, while receive waits before it reads. Both come back
 * early when shut is called from another thread.
 */
#include "database/network/socket.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace database {

// Small frames go out at once, and a machine that has vanished is noticed in some ten seconds.
Socket::Socket(int connected)
    : file(connected)
{
    // Probes start after 4 s of quiet and follow every 2 s; the last option, in milliseconds,
    // gives up after 10 s without an acknowledgement.
    static constexpr struct {
        int level;
        int name;
        int value;
    } options[]
        = {{IPPROTO_TCP, TCP_NODELAY, 1}, {SOL_SOCKET, SO_KEEPALIVE, 1}, {IPPROTO_TCP, TCP_KEEPIDLE, 4},
            {IPPROTO_TCP, TCP_KEEPINTVL, 2}, {IPPROTO_TCP, TCP_USER_TIMEOUT, 10'000}};
    for (const auto& [level, name, value] : options)
        ::setsockopt(file, level, name, &value, sizeof value);
    ::fcntl(file, F_SETFL, O_NONBLOCK);
    ::fcntl(file, F_SETFD, FD_CLOEXEC);
}

Socket::~Socket()
{
    if (file >= 0)
        ::close(file);
}

bool Socket::wait_until(short ready, Deadline deadline) const
{
    for (;;) {
        using std::chrono::milliseconds;
        const auto left = std::chrono::ceil<milliseconds>(deadline - std::chrono::steady_clock::now());
        // With go_on, 120 ms are waited in turns of 50, 50 and 20. A deadline that has passed
        // gives 0, so poll still looks once.
        const milliseconds turn = std::max(go_on ? std::min(left, between_questions) : left, milliseconds(0));
        pollfd watched {file, ready, 0};
        const int found = ::poll(&watched, 1, static_cast<int>(turn.count()));
        if (found > 0 || (found < 0 && errno != EINTR))
            return found > 0;
        // The order matters: without go_on a turn is never shorter than what is left, so the empty
        // function isn't called.
        if (found == 0 && (turn >= left || !go_on()))
            return false;
    }
}

static bool may_try_again()
{
    return errno == EAGAIN || errno == EINTR;
}

bool Socket::send(std::span<const std::byte> bytes, Deadline deadline)
{
    while (!bytes.empty()) {
        const ssize_t sent = ::send(file, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent > 0)
            bytes = bytes.subspan(static_cast<std::size_t>(sent));
        else if (!may_try_again() || !wait_until(POLLOUT, deadline))
            return false;
    }
    return true;
}

std::size_t Socket::receive(std::span<std::byte> room, Deadline deadline)
{
    while (wait_until(POLLIN, deadline)) {
        const ssize_t received = ::recv(file, room.data(), room.size(), 0);
        if (received >= 0 || !may_try_again())
            return static_cast<std::size_t>(std::max<ssize_t>(received, 0));
    }
    return 0;
}

bool Socket::has_news(Deadline deadline) const
{
    return wait_until(POLLIN | POLLRDHUP, deadline);
}

bool Socket::is_closed_by_peer() const
{
    // The empty deadline lies in the past: this looks once and doesn't wait.
    return wait_until(POLLRDHUP, {});
}

void Socket::shut()
{
    ::shutdown(file, SHUT_RDWR);
}

}
