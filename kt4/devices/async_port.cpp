#include "kt4/devices/async_port.h"

#include <cerrno>
#include <chrono>
#include <poll.h>
#include <unistd.h>
#include <utility>

using namespace devices;
using Clock = std::chrono::steady_clock;

// `move` takes the bytes that are done, and answers as read() and write() do.
template <class Move>
static Result transfer(const std::stop_token& stop, pollfd line, std::size_t count, int limit, Move move)
{
    constexpr int glance = 20;  // milliseconds between two looks at `stop`
    const auto end = Clock::now() + std::chrono::milliseconds(limit);
    for (std::size_t done = 0; done < count;) {
        if (stop.stop_requested())
            return -ECANCELED;
        const ssize_t moved = move(done);
        if (moved < 0 && errno != EAGAIN && errno != EINTR)
            return device_failure();
        done += static_cast<std::size_t>(std::max<ssize_t>(moved, 0));
        if (done < count && limit > 0 && Clock::now() >= end)
            return timed_out;
        if (moved <= 0 && poll(&line, 1, glance) > 0 && (line.revents & (POLLHUP | POLLERR)))
            return -EIO;
    }
    return 0;
}

template <class Work>
static Result start(std::jthread& worker, std::atomic<std::int32_t>& state, Transfer how, Work work)
{
    worker = {};
    state = AsynSerialPort::running;
    if (how == Transfer::waited_for)
        return state = work(std::stop_token());
    worker = std::jthread([&state, work](const std::stop_token& stop) { state = work(stop); });
    return 0;
}

static void shut(AsynSerialPort& port)
{
    port.reader = {};
    port.sender = {};
    if (port.device >= 0)
        close(std::exchange(port.device, -1));
}

AsynSerialPort::~AsynSerialPort()
{
    shut(*this);
}

Result AsynSerialOpen(AsynSerialPort& port, const std::string& path, const LineSettings& line)
{
    shut(port);
    AsynSerialSetTimeouts(port, 0, 0);
    const Result opened = open_line(path);
    port.device = opened.ok() ? opened.code : -1;
    if (!opened.ok())
        return opened;
    const Result set = set_line(port.device, line, {});
    ignore(set_dtr(port.device, true), "many lines have no such wire");
    return set;
}

void AsynSerialSetTimeouts(AsynSerialPort& port, int read_limit, int send_limit)
{
    port.read_limit = read_limit;
    port.send_limit = send_limit;
}

void AsynSerialClose(AsynSerialPort& port)
{
    if (port.device >= 0)
        std::this_thread::sleep_for(std::chrono::seconds(1));
    shut(port);
}

Result AsynSerialSend(AsynSerialPort& port, std::string_view bytes, Transfer how)
{
    return start(port.sender, port.send_state, how,
        [device = port.device, limit = port.send_limit, own = std::string(bytes)](
            const std::stop_token& stop) {
            return transfer(stop, {device, POLLOUT, 0}, own.size(), limit,
                [&](std::size_t done) { return write(device, own.data() + done, own.size() - done); });
        });
}

Result AsynSerialRead(AsynSerialPort& port, std::span<char> bytes, Transfer how)
{
    return start(port.reader, port.read_state, how,
        [device = port.device, limit = port.read_limit, bytes](const std::stop_token& stop) {
            return transfer(stop, {device, POLLIN, 0}, bytes.size(), limit,
                [&](std::size_t done) { return read(device, bytes.data() + done, bytes.size() - done); });
        });
}

Result AsynSerialReady(AsynSerialPort& port)
{
    return bytes_waiting(port.device);
}

Result AsynSerialReadByteSync(AsynSerialPort& port)
{
    char byte = 0;
    const Result got = AsynSerialRead(port, {&byte, 1}, Transfer::waited_for);
    return got.ok() ? Result(static_cast<unsigned char>(byte)) : got;
}
