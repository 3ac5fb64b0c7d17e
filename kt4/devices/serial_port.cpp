#include "kt4/devices/serial_port.h"

#include <chrono>
#include <poll.h>
#include <sys/ioctl.h>
#include <termios.h>
#include <thread>
#include <unistd.h>
#include <utility>

using namespace devices;
using namespace std::chrono_literals;

static bool becomes_ready(const SEExtPort& port, short what, int milliseconds)
{
    pollfd asked {port.device, what, 0};
    return port.device < 0 || poll(&asked, 1, milliseconds) > 0;  // a closed one fails at once
}

static int milliseconds(int limit)
{
    return limit > 0 ? 100 * limit : -1;
}

SEExtPort::~SEExtPort()
{
    if (device < 0)
        return;
    tcflush(device, TCOFLUSH);
    close(device);
}

// ---- Settings

Result SENamedConfigure(
    SEExtPort& port, bool apply, std::string_view path, int speed, int data_bits, char parity, int stop_bits)
{
    LineSettings& line = port.line;
    port.path = path.empty() ? port.path : path;
    line = {speed > 0 ? speed : line.speed, data_bits > 0 ? data_bits : line.data_bits,
        parity ? parity : line.parity, stop_bits > 0 ? stop_bits : line.stop_bits};
    return apply ? SEReset(port) : Result();
}

Result SEOpen(SEExtPort& port)
{
    SEClose(port);
    const Result opened = open_line(port.path);
    if (!opened.ok())
        return opened;
    port.device = opened.code;
    const Result set = SEReset(port);
    if (!set.ok())
        close(std::exchange(port.device, -1));
    return set;
}

Result SEReset(SEExtPort& port)
{
    port.pushed_back.reset();
    const Result set = SESetHandShake(port, port.handshake);
    ignore(set_dtr(port.device, true), "many lines have no such wire");
    return set;
}

void SEClose(SEExtPort& port)
{
    if (port.device < 0)
        return;
    tcdrain(port.device);
    std::this_thread::sleep_for(1s);
    close(std::exchange(port.device, -1));
    port.line = {};
    port.handshake = {};
    port.pushed_back.reset();
}

Result SESetHandShake(SEExtPort& port, const Handshake& handshake)
{
    port.handshake = handshake;
    return port.device < 0 ? Result() : set_line(port.device, port.line, handshake);
}

Result SEEnableXon(SEExtPort& port, int bits)
{
    port.handshake.xon_input = bits & flow::xon_input;
    port.handshake.xon_output = bits & flow::xon_output;
    return SESetHandShake(port, port.handshake);
}

Result SEEnableCTS_DTR(SEExtPort& port, int bits)
{
    port.handshake.dtr_input = bits & flow::dtr_input;
    port.handshake.cts_output = bits & flow::cts_output;
    return SESetHandShake(port, port.handshake);
}

Result SEFlowControl(SEExtPort& port, int bits)
{
    const Result software = SEEnableXon(port, bits);
    return software.ok() ? SEEnableCTS_DTR(port, bits) : software;
}

Result SESetDTR(SEExtPort& port, bool up)
{
    return set_dtr(port.device, up);
}

Result SEGetDCD(SEExtPort& port)
{
    int wires = 0;
    return ioctl(port.device, TIOCMGET, &wires) < 0 ? device_failure() : Result(wires & TIOCM_CD ? 1 : 0);
}

Result SEGetCarrier(SEExtPort& port)
{
    return port.senses_carrier ? SEGetDCD(port) : Result(1);
}

// ---- Out

Result SEPutnc(SEExtPort& port, std::string_view bytes)
{
    const auto written = write(port.device, bytes.data(), bytes.size());
    return written < 0 ? device_failure() : Result(static_cast<std::int32_t>(written));
}

Result SEPutc(SEExtPort& port, char byte)
{
    const Result written = SEPutnc(port, {&byte, 1});
    return written.ok() ? Result(static_cast<unsigned char>(byte)) : written;
}

Result SEPutcTimed(SEExtPort& port, char byte, int limit)
{
    return SEClearOutbound(port, limit).ok() ? SEPutc(port, byte) : Result(timed_out);
}

bool SEBusy(SEExtPort& port)
{
    return !becomes_ready(port, POLLOUT, 0);
}

int bytes_unsent(SEExtPort& port)
{
    int count = 0;
    return ioctl(port.device, TIOCOUTQ, &count) < 0 ? 0 : count;
}

Result SEClearOutbound(SEExtPort& port, int limit)
{
    return becomes_ready(port, POLLOUT, milliseconds(limit)) ? 0 : -1;
}

// ---- In

Result SEGetnc(SEExtPort& port, std::span<char> bytes)
{
    const bool has_first = port.pushed_back && !bytes.empty();
    if (has_first)
        bytes[0] = static_cast<char>(*std::exchange(port.pushed_back, std::nullopt));
    const auto got = read(port.device, bytes.data() + has_first, bytes.size() - has_first);
    return got >= 0 ? Result(static_cast<std::int32_t>(got) + has_first)
        : has_first ? Result(1)
                    : device_failure();
}

Result SEGetc(SEExtPort& port)
{
    char byte = 0;
    const Result got = SEGetnc(port, {&byte, 1});
    return !got.ok() ? got.code : got == 0 ? timed_out : static_cast<unsigned char>(byte);
}

Result SEGetcTimed(SEExtPort& port, int limit)
{
    return port.pushed_back || becomes_ready(port, POLLIN, milliseconds(limit)) ? SEGetc(port)
                                                                                : Result(timed_out);
}

int SEPeek(SEExtPort& port)
{
    const Result next = SEGetc(port);
    if (next.ok())
        port.pushed_back = static_cast<unsigned char>(next.code);
    return next.ok() ? next.code : -1;
}

Result SEReady(SEExtPort& port)
{
    const Result waiting = bytes_waiting(port.device);
    return waiting.ok() ? Result(waiting + port.pushed_back.has_value()) : waiting;
}

Result SEClearInbound(SEExtPort& port, int limit)
{
    constexpr int quiet = 5;
    const auto end = std::chrono::steady_clock::now() + limit * 100ms;
    for (int silent = 0; silent < quiet;) {
        if (limit > 0 && std::chrono::steady_clock::now() >= end)
            return -1;
        silent = SEGetcTimed(port, 1).ok() ? 0 : silent + 1;
    }
    return 0;
}
