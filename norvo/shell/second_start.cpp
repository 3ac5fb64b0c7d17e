/*
 * Lets a second start give its archive to the program that is already running, over a Unix socket
 * in the session's runtime folder. The new start tries hand_over_archive first and calls
 * listen_for_starts only if nobody took it. The running program collects what has come in at idle
 * through take_handed_archives, and end_listening removes the socket. All of that side shares one
 * listener, which is -1 while this process doesn't listen.
 */
#include "norvo/shell/second_start.h"

#include "kt4/platform/desktop.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace norvo {

namespace fs = std::filesystem;

static int listener = -1;

// The session's own folder, closed to other users. Without one every start stands alone.
static std::optional<sockaddr_un> meeting_place()
{
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    sockaddr_un address {};
    address.sun_family = AF_UNIX;
    if (!folder || !*folder)
        return {};
    const std::string path = fs::path(folder) / "norvo.socket";
    // An equal length is refused too: the address was zeroed, and the last byte must stay zero
    // because unlink reads the path as a C string.
    if (path.size() >= sizeof address.sun_path)
        return {};
    path.copy(address.sun_path, path.size());
    return address;
}

static int open_socket()
{
    // Packets keep their limits, so one send is one archive. Without blocking, accept at idle
    // comes back at once when nobody waits.
    return ::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
}

static const sockaddr* generic(const sockaddr_un& address)
{
    return reinterpret_cast<const sockaddr*>(&address);
}

bool hand_over_archive(const std::string& archive)
{
    const auto place = meeting_place();
    const int running = place ? open_socket() : -1;
    if (running < 0)
        return false;
    std::error_code ignored;  // what is no file here may be a name in the program's folder
    // The running program may work in another folder, so a file is sent with its absolute path.
    // Anything else goes as it was typed.
    const std::string whole
        = fs::is_regular_file(archive, ignored) ? fs::absolute(archive).string() : archive;
    // An empty archive counts as taken as well: an empty packet is sent, and 0 equals its size.
    const bool taken = ::connect(running, generic(*place), sizeof *place) == 0
        && ::send(running, whole.data(), whole.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(whole.size());
    ::close(running);
    return taken;
}

void listen_for_starts()
{
    const auto place = meeting_place();
    if (!place || listener >= 0)
        return;
    listener = open_socket();
    if (listener < 0)
        return;
    // The file of a killed program stays behind and would make bind fail. It may be removed only
    // if nobody answers there, or a living program would lose its socket.
    const int probe = open_socket();
    const bool another_listens = probe >= 0 && ::connect(probe, generic(*place), sizeof *place) == 0;
    if (probe >= 0)
        ::close(probe);
    if (!another_listens)
        ::unlink(place->sun_path);  // left by a program that was killed
    if (another_listens || ::bind(listener, generic(*place), sizeof *place) != 0
        || ::listen(listener, 4) != 0) {
        ::close(listener);
        listener = -1;
    }
}

void take_handed_archives()
{
    constexpr int answer_ms = 100;
    for (int start; listener >= 0 && (start = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        std::array<char, 4096> archive;
        pollfd waiting {start, POLLIN, 0};
        // A start that connects but sends nothing holds up the idle turn for 100 ms at most. It is
        // then handed on as an empty text, like a start without an archive.
        const ssize_t length
            = ::poll(&waiting, 1, answer_ms) > 0 ? ::recv(start, archive.data(), archive.size(), 0) : 0;
        ::close(start);
        platform::hand_over_file({archive.data(), static_cast<std::size_t>(std::max<ssize_t>(length, 0))});
    }
}

void end_listening()
{
    // Who doesn't listen leaves the file alone, since it may belong to another running program.
    if (listener < 0)
        return;
    ::close(listener);
    listener = -1;
    if (const auto place = meeting_place())
        ::unlink(place->sun_path);
}

}
