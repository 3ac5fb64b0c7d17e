#include "kt4/devices/serial_line.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/ioctl.h>
#include <termios.h>
#include <vector>

namespace devices {

Result device_failure()
{
    return errno == EAGAIN ? would_block : -errno;
}

Result open_line(const std::string& path)
{
    const int device = open(path.c_str(), O_RDWR | O_NONBLOCK | O_NOCTTY | O_CLOEXEC);
    return device < 0 ? device_failure() : Result(device);
}

Result set_line(int device, const LineSettings& line, const Handshake& handshake)
{
    static constexpr std::pair<int, speed_t> speeds[] = {{110, B110}, {150, B150}, {300, B300}, {600, B600},
        {1200, B1200}, {1800, B1800}, {2400, B2400}, {4800, B4800}, {9600, B9600}, {19200, B19200},
        {38400, B38400}, {57600, B57600}, {115200, B115200}, {230400, B230400}};
    const auto speed = std::ranges::find(speeds, line.speed, &std::pair<int, speed_t>::first);
    if (speed == std::end(speeds))
        return bad_argument;
    termios settings {};
    cfmakeraw(&settings);
    settings.c_cflag = CREAD | CLOCAL;
    settings.c_cflag |= line.data_bits == 8 ? CS8
        : line.data_bits == 7               ? CS7
        : line.data_bits == 6               ? CS6
                                            : CS5;
    settings.c_cflag |= line.parity == 'N' ? 0 : line.parity == 'O' ? PARENB | PARODD : PARENB;
    settings.c_cflag |= (line.stop_bits == 1 ? 0 : CSTOPB) | (handshake.cts_output ? CRTSCTS : 0);
    settings.c_iflag |= (handshake.xon_output ? IXON : 0) | (handshake.xon_input ? IXOFF : 0);
    settings.c_cc[VSTART] = handshake.xon;
    settings.c_cc[VSTOP] = handshake.xoff;
    cfsetspeed(&settings, speed->second);
    return tcsetattr(device, TCSANOW, &settings) < 0 ? device_failure() : Result();
}

Result set_dtr(int device, bool up)
{
    const int wire = TIOCM_DTR;
    return ioctl(device, up ? TIOCMBIS : TIOCMBIC, &wire) < 0 ? device_failure() : Result();
}

Result bytes_waiting(int device)
{
    int count = 0;
    return ioctl(device, FIONREAD, &count) < 0 ? device_failure() : Result(count);
}

// The system also lists consoles, dozens of them (tty1), and sockets of the main board that have no chip
// behind them.
static bool is_port(const std::filesystem::path& terminal, PortKind kind)
{
    const std::string name = terminal.filename();
    if (name.starts_with("tty") && name.size() > 3 && is_digit(name[3]))
        return false;
    std::error_code unreadable;
    int chip = 0;
    if (!exists(terminal / "device", unreadable) || (std::ifstream(terminal / "type") >> chip && chip == 0))
        return false;
    const bool is_modem = name.starts_with("ttyACM");
    return kind == PortKind::any || is_modem == (kind == PortKind::modem);
}

}

std::int32_t WalkThruSerialPorts(devices::PortKind kind,
    const std::function<int(const std::string&, const std::string&)>& procedure, const std::string& terminals)
{
    std::vector<std::string> names;
    std::error_code no_terminals;
    for (const auto& terminal : std::filesystem::directory_iterator(terminals, no_terminals))
        if (devices::is_port(terminal.path(), kind))
            names.push_back(terminal.path().filename());
    std::ranges::sort(names);
    return static_cast<std::int32_t>(std::ranges::find_if(names, [&](const std::string& name) {
        return procedure(name, "/dev/" + name) < 0;
    }) - names.begin());
}

Result GetSerialPortNameFromOffset(devices::PortKind kind, int n, std::string* name, std::string* path)
{
    int seen = 0;
    WalkThruSerialPorts(kind, [&](const std::string& its_name, const std::string& its_path) {
        if (++seen != n)
            return 0;
        if (name)
            *name = its_name;
        if (path)
            *path = its_path;
        return -1;
    });
    return n >= 1 && seen == n ? n : not_found;
}
