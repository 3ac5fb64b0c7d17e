// A character printer on a serial line, and the stored description of its kind.
#pragma once

#include "kt4/devices/serial_port.h"
#include "kt4/printing/session.h"

#include <array>
#include <chrono>

namespace printing {

inline constexpr Code printer_resource = id("prde");

struct DirectPrinter {
    std::int32_t id = 0;
    std::string name;  // UTF-8
    devices::LineSettings line;
    bool hardware_handshake = false;
    bool xon_xoff = false;
    bool feeds_forms = false;
    bool feeds_lines = false;
    bool seven_bits = false;               // what lies above prints as a blank
    std::array<std::string, 15> commands;  // printer_command 1 first
    std::map<char, std::string> substitutes;
};
// Leaves with outside_range when its commands or substitutes have no room.
std::vector<std::byte> stored_printer(DirectPrinter printer);
Result read_printer(std::span<const std::byte> stored, DirectPrinter& printer);

// How a printer that takes nothing is waited for. Either answers false to give the print up.
struct Patience {
    std::function<bool()> go_on;      // asked all the while
    std::function<bool()> try_again;  // asked after each `limit`
    std::chrono::milliseconds limit = std::chrono::seconds(60);
};

// The system takes a short text even when the printer is off: this says whether it has left.
Result wait_until_sent(SEExtPort& port, const Patience& patience);

std::unique_ptr<Destination> serial_destination(DirectPrinter printer, std::string port, Patience patience);

}
