// A stream to another program. Every call ends by its deadline; none raises a signal.
#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <utility>

namespace database {

using Deadline = std::chrono::steady_clock::time_point;

inline Deadline in(std::chrono::milliseconds time)
{
    return std::chrono::steady_clock::now() + time;
}

// IPv4; the first of an address's four numbers is its highest byte.
struct Endpoint {
    std::uint32_t address = 0;
    std::uint16_t port = 0;
};

inline constexpr std::uint32_t this_machine = 0x7F000001;

// Asked some twenty times a second by a call that waits. False: it gives up, as at its deadline.
using GoOn = std::function<bool()>;
inline constexpr std::chrono::milliseconds between_questions {50};

class Socket {
public:
    Socket() = default;
    explicit Socket(int connected);  // takes it over
    Socket(Socket&& other) noexcept
        : go_on(std::move(other.go_on))
        , file(std::exchange(other.file, -1))
    {
    }
    Socket& operator=(Socket&& other) noexcept
    {
        std::swap(go_on, other.go_on);
        std::swap(file, other.file);
        return *this;
    }
    ~Socket();
    explicit operator bool() const { return file >= 0; }

    bool send(std::span<const std::byte> bytes, Deadline deadline);
    std::size_t receive(std::span<std::byte> room, Deadline deadline);  // 0: it is closed, or time is up
    bool has_news(Deadline deadline) const;                             // bytes, or its end
    bool is_closed_by_peer() const;
    void shut();  // from any thread: whoever waits comes back

    GoOn go_on;  // none: it waits until the deadline

private:
    bool wait_until(short ready, Deadline deadline) const;

    int file = -1;
};

}
