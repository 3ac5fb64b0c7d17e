// A serial port whose transfers run beside the caller, who waits for their end or looks at their state. Cash
// registers and label printers are driven through it.
#pragma once

#include "kt4/devices/serial_line.h"

#include <atomic>
#include <span>
#include <string_view>
#include <thread>

struct AsynSerialPort {
    static constexpr std::int32_t running = 1;

    AsynSerialPort() = default;
    ~AsynSerialPort();

    int device = -1;
    int read_limit = 0;  // milliseconds; 0 = none
    int send_limit = 0;
    // `running`, 0 when the transfer is whole, or why it failed.
    std::atomic<std::int32_t> read_state = 0;
    std::atomic<std::int32_t> send_state = 0;
    std::jthread reader;
    std::jthread sender;
};

enum class Transfer { waited_for, in_background };

Result AsynSerialOpen(AsynSerialPort& port, const std::string& path, const devices::LineSettings& line);
void AsynSerialSetTimeouts(AsynSerialPort& port, int read_limit, int send_limit);
void AsynSerialClose(AsynSerialPort& port);  // after a second for the device; running transfers end

// Each ends the one before it in its direction. Answers the last state, or 0 once it runs in the background.
Result AsynSerialSend(AsynSerialPort& port, std::string_view bytes, Transfer how);
Result AsynSerialRead(
    AsynSerialPort& port, std::span<char> bytes, Transfer how);  // which must live that long
Result AsynSerialReady(AsynSerialPort& port);                    // how many bytes are waiting
Result AsynSerialReadByteSync(AsynSerialPort& port);             // the byte, or the failure
inline Result AsynSerialReadByteAsync(AsynSerialPort& port, char& byte)
{
    return AsynSerialRead(port, {&(byte = 0), 1}, Transfer::in_background);
}
