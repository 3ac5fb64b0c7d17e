// What both kinds of serial port share: the settings of a line, and the machine's list of ports.
#pragma once

#include "kt4/base/error.h"

#include <functional>
#include <string>

namespace devices {

inline constexpr std::int32_t timed_out = general_error(-17);
inline constexpr std::int32_t would_block = -35;

struct LineSettings {
    int speed = 9600;
    int data_bits = 8;  // 8, 7, 6; any other is 5
    char parity = 'N';  // none, 'O' odd; any other is even
    int stop_bits = 1;  // any other is 2
};

struct Handshake {
    bool xon_output = false;  // the device's XOFF stops what we send
    bool cts_output = false;
    unsigned char xon = 17;
    unsigned char xoff = 19;
    bool xon_input = false;
    bool dtr_input = false;  // the system has only one kind of hardware handshake: it comes with cts_output
};

// Failures of a device are the system's error numbers, negated.
Result device_failure();
Result open_line(const std::string& path);  // answers its descriptor
// Raw. A speed that the system doesn't know is a bad_argument.
Result set_line(int device, const LineSettings& line, const Handshake& handshake);
Result set_dtr(int device, bool up);
Result bytes_waiting(int device);

enum class PortKind { any = 1, rs232, modem };

}

// The procedure gets the port's name and its path; an answer below 0 ends the walk. Answers how many it took.
std::int32_t WalkThruSerialPorts(devices::PortKind kind,
    const std::function<int(const std::string& name, const std::string& path)>& procedure,
    const std::string& terminals = "/sys/class/tty");
// The n-th of them, from 1. Answers n, or not_found.
Result GetSerialPortNameFromOffset(devices::PortKind kind, int n, std::string* name, std::string* path);
