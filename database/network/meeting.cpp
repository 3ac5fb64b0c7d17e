// The one source that includes Asio, which is slow to compile.
#include "database/network/meeting.h"

#include "database/password_check.h"
#include "kt4/base/memory.h"
#include "kt4/devices/network.h"

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/udp.hpp>
#include <asio/steady_timer.hpp>

#include <algorithm>
#include <array>
#include <cstring>
#include <fcntl.h>
#include <set>
#include <thread>

namespace database {

using asio::ip::address_v4;
using asio::ip::tcp;
using asio::ip::udp;
using namespace std::chrono_literals;

static std::uint16_t usual_port = 1133;
static Reach widest_reach = Reach::network;

std::uint16_t service_port(std::int32_t configured)
{
    // The service's port is one above the configured: 2000 gives 2001. Zero, negative numbers and
    // 65535 or more fall back to the usual port, as one more than 65535 doesn't fit.
    return configured > 0 && configured < UINT16_MAX ? static_cast<std::uint16_t>(configured + 1)
                                                     : usual_port;
}

// Works on what is opened afterwards; a listener that is already open keeps its address and port.
void confine_network(std::uint16_t port)
{
    usual_port = port;
    widest_reach = Reach::this_machine;
}

static address_v4 own_address(Reach reach)
{
    // std::min relies on this_machine standing before network in Reach: the narrower of the two
    // wins.
    return std::min(reach, widest_reach) == Reach::network ? address_v4::any() : address_v4::loopback();
}

namespace {

// Question and answer are of one length: nobody gains by asking in another's name.
struct Datagram {
    // Sent just as it lies in memory. The members are arrays of single bytes, and one char, so
    // there is no padding and both ends count 144 bytes. A new size makes each end ignore the
    // other, since both compare the length.
    std::array<char, 8> kind {};
    std::array<std::byte, 8> server {};  // the same on all ways by which one is heard
    std::array<char, 64> name {};
    std::array<char, 55> description {};
    char end = 0;
    std::array<std::byte, 8> identity {};  // of the archive
};

constexpr std::array<char, 8> question {'N', 'o', 'r', 'v', 'o', '?'};
constexpr std::array<char, 8> answer {'N', 'o', 'r', 'v', 'o', '!'};

std::string text_in(std::span<const char> field)
{
    // A field that is filled to its last place has no zero; then the whole field is the text.
    std::string text(field.begin(), std::ranges::find(field, '\0'));
    // Control characters are dropped, as the text may come from a stranger. Without the cast,
    // letters above 127 would be negative where char is signed, and would vanish too.
    std::erase_if(text, [](char letter) { return static_cast<unsigned char>(letter) < ' '; });
    return text;
}

// A program started by this one would otherwise inherit the socket and could keep the port taken
// after the listener is gone.
template <class Open> void keep_from_children(Open& socket)
{
    ::fcntl(socket.native_handle(), F_SETFD, FD_CLOEXEC);
}

// Serves connections on `port` and searches on the port before it, both from one thread, so the
// handlers need no locks among themselves. A port that can't be had makes the constructor throw,
// before the thread exists; Listener::open turns that into null.
class AsioListener final : public Listener {
public:
    AsioListener(address_v4 address, std::uint16_t port, Host host)
        : host(std::move(host))
        , acceptor(context, {address, port})
        , searches(context, {address, static_cast<std::uint16_t>(port - 1)})
    {
        keep_from_children(acceptor);
        keep_from_children(searches);
        // reply() sends directly from the thread; a full send buffer must fail there and not hold
        // up the connections.
        searches.non_blocking(true);
        // accept() and hear() each leave an operation pending before run() starts, and their
        // handlers start the next. Without pending work run() would return and the thread would
        // end.
        thread = std::thread([this] {
            accept();
            hear();
            context.run();
        });
    }

    ~AsioListener() override
    {
        // The handlers use the members through `this`, so the thread has to be finished before
        // these are destroyed. A call of `welcome` that is under way is waited for.
        context.stop();
        thread.join();
    }

private:
    void accept()
    {
        acceptor.async_accept(caller, [this](std::error_code failed, tcp::socket socket) {
            if (failed) {  // too many open files, say: it would fail again at once
                pause.expires_after(100ms);
                return pause.async_wait([this](std::error_code) { accept(); });
            }
            // release() takes the descriptor away from Asio, so that Socket alone owns it.
            // `caller` is overwritten by the next accept and is therefore read first. While
            // `welcome` runs, neither connections nor searches are served.
            host.welcome(Socket(socket.release()), {caller.address().to_v4().to_uint(), caller.port()});
            accept();
        });
    }

    void hear()
    {
        searches.async_receive_from(
            asio::buffer(&heard, sizeof heard), seeker, [this](std::error_code failed, std::size_t length) {
                // Anything of another length or kind is ignored; after an error, too, the next
                // datagram is awaited.
                if (!failed && length == sizeof heard && heard.kind == question)
                    reply();
                hear();
            });
    }

    void reply()
    {
        const auto signboard = host.signboard();
        if (!signboard)
            return;
        // `told` carries the answer's kind from the first reply on, so the random number is drawn
        // once and stays for this listener's life. By it Search knows the same server again.
        if (told.kind != answer)
            fill_at_random(told.server);
        // Clears the texts as well: copy() writes no zero, and the end of a longer earlier name
        // would remain behind a shorter one.
        told = {answer, told.server};
        signboard->name.copy(told.name.data(), told.name.size());
        signboard->description.copy(told.description.data(), told.description.size());
        store_little<std::int64_t>(told.identity.data(), signboard->identity);
        std::error_code lost;  // he asks again
        searches.send_to(asio::buffer(&told, sizeof told), seeker, 0, lost);
    }

    Host host;
    asio::io_context context {1};
    tcp::acceptor acceptor;
    udp::socket searches;
    asio::steady_timer pause {context};
    tcp::endpoint caller;
    udp::endpoint seeker;
    Datagram heard;
    Datagram told;
    std::thread thread;
};

// A server that listens on its own machine alone hears no broadcast.
std::vector<address_v4> where_to_ask(Reach reach)
{
    // This machine is asked in any case, even if the list of interfaces can't be read.
    std::vector<address_v4> addresses {address_v4::loopback()};
    std::vector<NLInterface> interfaces;
    if (own_address(reach).is_loopback() || !NLOpenInterfaceList(interfaces).ok())
        return addresses;
    for (const NLInterface& one : interfaces)
        if (one.broadcast)
            addresses.emplace_back(ntohl(one.broadcast->address));
    return addresses;
}

class Search {
public:
    Search(std::uint16_t port, Reach reach)
        : port(port)
        , addresses(where_to_ask(reach))
        , socket(context, {own_address(reach), 0})
    {
        // Without this option the system refuses to send to a broadcast address.
        socket.set_option(udp::socket::broadcast(true));
        hear();
    }

    void ask_and_wait(std::chrono::milliseconds time)
    {
        const Datagram asked {question};
        std::error_code unreachable;  // another way may lead there
        for (const address_v4& address : addresses)
            socket.send_to(asio::buffer(&asked, sizeof asked),
                {address, static_cast<std::uint16_t>(port - 1)}, 0, unreachable);
        // hear() keeps an operation pending, so this runs for the whole time and collects answers
        // meanwhile.
        context.run_for(time);
    }

    std::vector<FoundServer> found;

private:
    void hear()
    {
        constexpr std::size_t most_servers = 1024;
        socket.async_receive_from(
            asio::buffer(&heard, sizeof heard), sender, [this](std::error_code failed, std::size_t length) {
                // A server heard over several interfaces sends the same number each time, so only
                // its first answer counts. The insertion stands last, so that a number is noted
                // only for an answer that is taken.
                if (!failed && length == sizeof heard && heard.kind == answer && found.size() < most_servers
                    && known.insert(heard.server).second)
                    found.push_back({{text_in(heard.name), text_in(heard.description),
                                         load_little<std::int64_t>(heard.identity.data())},
                        {sender.address().to_v4().to_uint(), port}});
                hear();
            });
    }

    const std::uint16_t port;
    const std::vector<address_v4> addresses;
    asio::io_context context {1};
    udp::socket socket;
    udp::endpoint sender;
    Datagram heard;
    std::set<decltype(Datagram::server)> known;
};

}

std::unique_ptr<Listener> Listener::open(std::uint16_t port, Reach reach, Host host)
{
    try {
        return std::make_unique<AsioListener>(own_address(reach), port, std::move(host));
    } catch (const std::system_error&) {
        return nullptr;
    }
}

Socket connect_to(Endpoint server, Deadline deadline, GoOn go_on)
{
    try {
        asio::io_context context {1};
        tcp::socket socket(context);
        bool connected = false;
        socket.async_connect(
            {address_v4(server.address), server.port}, [&](std::error_code failed) { connected = !failed; });
        // Waits in short turns so that go_on is asked in between; an empty go_on means yes. The
        // context stops once the connect handler has run, having no more work, whether it
        // succeeded or not.
        while (!context.stopped() && std::chrono::steady_clock::now() < deadline && (!go_on || go_on()))
            context.run_until(std::min(deadline, in(between_questions)));
        if (!connected)
            return {};
        Socket made(socket.release());
        // The socket goes on asking the same question that could break off the connecting.
        made.go_on = std::move(go_on);
        return made;
    } catch (const std::system_error&) {
        return {};
    }
}

std::vector<FoundServer> search_servers(
    std::uint16_t port, Reach reach, Deadline deadline, const std::function<bool()>& go_on)
{
    try {
        Search search(port, reach);
        // go_on must hold a function here, unlike in connect_to. Each round asks again, as a
        // datagram may get lost.
        while (std::chrono::steady_clock::now() < deadline && go_on()) {
            search.ask_and_wait(150ms);
            if (!search.found.empty())
                deadline = std::min(deadline, in(300ms));
        }
        return std::move(search.found);
    } catch (const std::system_error&) {
        return {};
    }
}

std::string told_in_search(const std::string& text)
{
    decltype(Datagram::description) field {};
    // Goes through the same field and filter as a real answer: at most 55 bytes, without control
    // characters.
    text.copy(field.data(), field.size());
    return text_in(field);
}

std::optional<std::uint32_t> address_of_host(const std::string& name)
{
    asio::io_context context {1};
    std::error_code unknown;
    // Limited to IPv4, since the result has to fit into 32 bits. Of several addresses the first is
    // taken.
    const auto found = tcp::resolver(context).resolve(tcp::v4(), name, "", tcp::resolver::flags(), unknown);
    if (found.empty())
        return {};
    return found.begin()->endpoint().address().to_v4().to_uint();
}

std::string address_text(std::uint32_t address)
{
    return address_v4(address).to_string();
}

}
