/*
 * Lets other programs work in the archive that is open here. A Service owns the listener, the key
 * and the list of guests; the listener's thread calls welcome, which makes a Guest with a thread
 * of its own. That thread greets the client, then receives, handles and answers its requests until
 * it leaves, falls silent or is hung up on. The wanted settings are kept outside the Service, so
 * that listen_again can apply them whenever it is started or its door opens again.
 */
#include "database/network/service.h"

#include "database/engine.h"
#include "database/network/codes.h"
#include "database/network/door_codes.h"
#include "database/network/greeting.h"
#include "database/network/link.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <atomic>
#include <list>
#include <mutex>
#include <sodium.h>
#include <thread>

namespace database {

using namespace std::chrono_literals;

namespace {

// One client, served on a thread of its own: its request may wait for another's transaction.
class Guest {
public:
    Guest(Socket socket, Endpoint from, ServiceSettings settings, std::function<Result(ServerKey&)> key)
        : from(from)
        , settings(settings)
        , link(std::move(socket))
        , thread([this, key = std::move(key)] { run(key); })
    {
    }

    ~Guest()
    {
        // Shutting the socket brings the thread back from a wait on it; without that, join could
        // last as long as the client's silence is allowed to.
        hang_up();
        thread.join();
    }

    void hang_up()
    {
        // From here on make_room_for neither counts this guest nor picks him again, though his
        // thread may still be running.
        is_waiting = false;
        link.socket.shut();
    }

    const Endpoint from;
    std::atomic<bool> is_waiting = true;  // at the door: he hasn't logged in
    std::atomic<bool> has_left = false;

private:
    void run(const std::function<Result(ServerKey&)>& load_key)
    {
        try {
            if (ServerKey key; load_key(key).ok() && greet(key))
                serve();
        } catch (...) {  // no memory for this client's frame: the others go on
        }
        suspend_session(admission.session);
        link.socket.shut();
        // Set last: the listener's thread may now destroy this guest, and its join has only the
        // end of this function to wait for.
        has_left = true;
    }

    bool greet(const ServerKey& key)
    {
        // One deadline covers the whole greeting, from the start of the link to the flushed
        // answer, so a slow client can't win time step by step.
        const Deadline deadline = in(10s);
        std::vector<std::byte> frame;
        if (!link.begin_as_server(key, deadline) || !link.receive(frame, longest_request_at_door, deadline))
            return false;
        Greeting greeting;
        Result status = read_greeting(frame, greeting);
        // The proof shows whether the client has access to this server's own key. sodium_memcmp
        // takes the same time wherever the bytes differ.
        const Visitor visitor {from.address, from.port, greeting.client_type, greeting.machine,
            sodium_memcmp(greeting.proof.data(), key.proof.data(), key.proof.size()) == 0};
        if (status.ok() && !visitor.is_own && settings.reach != Reach::network)
            status = code::closed_to_others;
        if (status.ok())
            status = greeting.ticket ? readmit(visitor, *greeting.ticket, greeting.transactions, admission)
                                     : admit(visitor, settings.capacity, admission);
        // A refusal is sent as well, so that the client learns the reason before the line is shut.
        link.add(frame_of(status, admission));
        return link.flush(deadline) && status.ok();
    }

    // Neither at the door nor with the file in his hands can a client stay for ever, however much he talks.
    Deadline next_word_by(Standing standing)
    {
        // The total time starts anew only when the standing changes. As known_standing begins as
        // gone, which serve never passes in, the first call sets it too.
        if (standing != std::exchange(known_standing, standing))
            standing_ends = in(standing == Standing::at_the_door ? 10min : 30min);
        if (standing == Standing::inside)
            return in(settings.silence);
        const bool holds_file = standing == Standing::holds_the_file;
        // With a silence of 3 minutes, a client at the door who speaks in minute 9 has until
        // minute 10, not 12: the earlier limit counts.
        return std::min(standing_ends, in(holds_file ? settings.silence_in_transaction : settings.silence));
    }

    void serve()
    {
        std::vector<std::byte> request;
        std::vector<std::byte> reply;
        for (Standing standing = standing_of(admission.session); standing != Standing::gone;) {
            if (standing != Standing::at_the_door)
                is_waiting = false;
            const std::size_t longest
                = standing == Standing::at_the_door ? longest_request_at_door : longest_request;
            if (!link.receive(request, longest, next_word_by(standing)))
                return;
            // An empty frame is the client's farewell and closes the session; a line that merely
            // breaks leaves it to run, which suspends it.
            if (request.empty()) {
                close_session(admission.session);
                return;
            }
            if (handle(admission.session, request, reply, &standing) == code::answer_lost)
                return;  // he notices
            link.add(reply);
        }
        // The last reply still has to go out after the session is gone, and gets a second for it.
        link.flush(in(1s));
    }

    const ServiceSettings settings;
    Link link;
    Admission admission;
    Standing known_standing = Standing::gone;
    Deadline standing_ends;
    // Declared last, so that the thread starts when the members it uses exist.
    std::thread thread;
};

class Service {
public:
    explicit Service(std::string key_file)
        : key_file(std::move(key_file))
    {
    }

    ~Service() { close(); }

    // One may be waiting for another's transaction: that ends with its line.
    void close()
    {
        // The listener goes first, as its thread also changes the list. Then all lines are cut
        // before any guest is joined: if the first waits for a transaction of the second, joining
        // him alone might not end.
        listener.reset();
        for (Guest& guest : guests)
            guest.hang_up();
        guests.clear();
    }

    Result listen(const ServiceSettings& wanted)
    {
        // A change of port or reach needs a new listener; other settings just apply to the next
        // guests, as each has his own copy. The old listener goes before settings_lock is taken,
        // because its thread takes that lock in welcome.
        if (!listener || wanted.port != settings.port || wanted.reach != settings.reach)
            listener.reset();
        {
            const std::lock_guard guard(settings_lock);
            settings = wanted;
        }
        if (!listener)
            listener = Listener::open(wanted.port, wanted.reach,
                {[this](Socket socket, Endpoint from) { welcome(std::move(socket), from); }, signboard});
        return listener ? 0 : code::port_in_use;
    }

    bool is_listening() const { return listener != nullptr; }

    Result load_key(ServerKey& copy)
    {
        const std::lock_guard guard(key_lock);
        // Guests' threads may ask at the same time. Once the key has a context it is not loaded
        // again; until then each call tries anew.
        const Result loaded = key.context ? Result() : load_server_key(key_file, key);
        copy = key;
        return loaded;
    }

private:
    static std::optional<Signboard> signboard()
    {
        const std::string archive = name_of_open_archive();
        if (archive.empty())
            return {};
        return Signboard {from_utf8(machine_name()), from_utf8(archive), identity_of_open_archive()};
    }

    // Those who only stand there keep nobody out: who waits longest gives way to who comes new, first those
    // of his own address.
    void make_room_for(Endpoint from)
    {
        constexpr int most_waiting = 64;
        constexpr int most_of_one_address = 32;
        const auto waits = [](const Guest& guest) { return guest.is_waiting.load(); };
        const auto waits_beside
            = [&](const Guest& guest) { return guest.is_waiting && guest.from.address == from.address; };
        // New guests are added at the end, so the first that waits has waited longest. With 32
        // waiting from one address and 40 in all, a newcomer from that address displaces one of
        // them, but one from elsewhere displaces nobody.
        if (std::ranges::count_if(guests, waits_beside) >= most_of_one_address)
            std::ranges::find_if(guests, waits_beside)->hang_up();
        else if (std::ranges::count_if(guests, waits) >= most_waiting)
            std::ranges::find_if(guests, waits)->hang_up();
    }

    void welcome(Socket socket, Endpoint from)
    {
        // Guests who have left go first, or they would still be counted as waiting if they never
        // got past the door.
        guests.remove_if([](const Guest& guest) { return guest.has_left.load(); });
        make_room_for(from);
        const std::lock_guard guard(settings_lock);
        try {
            guests.emplace_back(
                std::move(socket), from, settings, [this](ServerKey& copy) { return load_key(copy); });
        } catch (const std::system_error&) {  // no thread for him: he finds the door shut
        }
    }

    const std::string key_file;
    std::mutex key_lock;
    ServerKey key;
    std::mutex settings_lock;
    ServiceSettings settings;
    std::list<Guest> guests;  // the listener's thread alone looks at them, and ends before them
    std::unique_ptr<Listener> listener;
};

ServiceSettings configured;
bool others_stay_out = false;
std::unique_ptr<Service> service;

Result listen_again()
{
    // The reach is narrowed in a copy: configured stays as it is, and applies again when others
    // may come in.
    ServiceSettings settings = configured;
    if (others_stay_out)
        settings.reach = Reach::this_machine;
    return service ? service->listen(settings) : Result();
}

}

Result configure_service(const ServiceSettings& settings)
{
    configured = settings;
    return listen_again();
}

Result keep_others_out(bool out)
{
    // Nothing is done when the door is already as wanted.
    return std::exchange(others_stay_out, out) == out ? Result() : listen_again();
}

bool service_is_listening()
{
    return service && service->is_listening();
}

ClosedDoor::ClosedDoor()
{
    // The Service itself stays, with its key and its file, so that the destructor can listen
    // again.
    if (service)
        service->close();
}

ClosedDoor::~ClosedDoor()
{
    ignore(listen_again(), "the window of connected users says so");
}

Result own_fingerprint(std::string& fingerprint)
{
    ServerKey key;
    const Result loaded = service ? service->load_key(key) : Result(not_found);
    fingerprint = key.fingerprint;
    return loaded;
}

}

Result ZRTServerSetConfPGM(ConstBytes configuration)
{
    constexpr std::size_t length = 1202;
    enum Place {
        clients = 14,
        locks = 66,
        in_transaction = 74,
        silence = 76,
        open_to_network = 86,
        port = 92
    };
    // Checked before any offset is used. The last field read, the port, takes bytes 92 to 95.
    if (configuration.size() != length)
        return bad_argument;
    const auto word = [&](Place place) { return load_little<std::int16_t>(&configuration[place]); };
    const auto number = [&](Place place) { return load_little<std::int32_t>(&configuration[place]); };
    return database::configure_service({database::service_port(number(port)),
        word(open_to_network) ? database::Reach::network : database::Reach::this_machine,
        {word(clients), number(locks)}, std::chrono::seconds(word(in_transaction)),
        std::chrono::seconds(word(silence))});
}

Result ZRTServerStartService(const std::string& key_file)
{
    // The old service must let go of its port before the new one listens. The identity comes
    // before listening, since the signboard shows it.
    database::service.reset();
    database::give_identity_to_open_archive();
    database::service = std::make_unique<database::Service>(key_file);
    return database::listen_again();
}

Result ZRTServerStopService(int)
{
    // Returns only when the threads of the listener and of all guests have ended.
    database::service.reset();
    return 0;
}
