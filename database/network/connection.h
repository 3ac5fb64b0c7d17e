// A session on a server, over one link after another: when a link breaks, the next request makes a new one.
#pragma once

#include "database/archive.h"
#include "database/network/greeting.h"
#include "database/network/link.h"
#include "database/network/traffic.h"
#include "database/program.h"
#include "database/protocol.h"

#include <atomic>
#include <deque>
#include <future>
#include <set>

namespace database {

using Frame = std::vector<std::byte>;

Frame plain_request(std::int32_t operation);  // that names no archive

struct Destination {
    Endpoint endpoint;
    std::string fingerprint;  // no word is sent to a server with another
    OwnProof proof {};
    std::chrono::seconds patience {10};
};

class ServerConnection {
public:
    explicit ServerConnection(Destination destination);
    ~ServerConnection();  // ends the session

    Result open(std::int32_t client_type);       // answers the session
    void follow(const ServerConnection& ended);  // whose lost writes nobody can tell about any more

    // One round trip for all. `take` gets the replies in their order. Only the first may write.
    Result ask(std::span<const Frame> requests, const std::function<void(std::size_t, Frame&)>& take);
    Result ask(ConstBytes request, Frame& reply);  // answers the reply's status
    void tell(ConstBytes request);                 // whose answer nobody needs

    // Another number after each change that the server has told of.
    std::int64_t version_of(const Archive& archive) const;
    // Waits for what this session has told, if that can change what it would read.
    void catch_up();
    // A sign of life, sent or answered: nobody waits. The answer tells what has changed.
    void touch();
    // For who only looks for news: he doesn't wait long for the status. False: he comes back later.
    bool is_answering();
    // One that came beside, after all that this session has written. The message of an older one, or of a
    // company that it has left, comes with the next.
    bool take_status(Frame& reply);
    std::chrono::steady_clock::duration quiet_for() const
    {
        return std::chrono::steady_clock::now() - last_heard;
    }
    bool is_broken() const { return !link; }
    bool waits_for_server() const { return !link && !has_ended; }
    int open_transactions() const { return transactions; }

    std::int32_t lost_write() const { return last_lost; }  // the serial of the last that answered answer_lost
    Result fate_of_write(std::int32_t serial);
    const Traffic& traffic() const { return so_far; }

private:
    struct Made {
        std::unique_ptr<Link> link;
        Admission admission;
        Result result;
        std::chrono::steady_clock::duration took {};
    };

    static Made make(const Destination& destination, Greeting greeting, const GoOn& go_on);
    void begin_connecting(const Greeting& greeting);
    bool has_connected(std::chrono::milliseconds time) const;  // or has failed
    void connect_beside();
    Result take_new_link();
    Result wait_for_new_link();
    bool goes_on();
    void notice_break();
    bool is_worth_waiting(const Header& ask) const;
    Result mend(bool is_on_purpose);
    bool follow_transactions(const Header& ask);
    Frame numbered(Header ask, ConstBytes data = {});
    void send(const Frame& request);
    void send_journal_before(const Header& ask);
    bool receive(Frame& reply);
    void keep_status(Frame& reply);
    bool receive_told();
    void break_off();

    const Destination destination;
    std::unique_ptr<Link> link;
    Admission admission;
    std::optional<Patience> patience;  // of who waits for an answer
    bool has_ended = false;
    bool is_known_lost = false;  // since the last attempt to connect
    Deadline next_attempt;
    Deadline given_up_until;
    Deadline last_heard;
    std::int32_t serial = 0;
    int transactions = 0;
    std::deque<Frame> told;      // not answered yet
    std::vector<Frame> journal;  // lines that travel with the next request outside a transaction
    bool is_behind = false;      // one of them begins or undoes a transaction
    bool is_called = false;      // one of them asks for the status
    std::int32_t last_lost = 0;
    std::int32_t last_unknown = 0;  // the writes of ended sessions go up to this serial
    std::set<std::int32_t> stored_though_lost;
    std::vector<std::int64_t> versions;
    Frame status;                  // came beside; empty = none
    std::int32_t last_change = 0;  // the serial of what makes an earlier status worthless
    std::vector<std::int64_t> versions_of_status;
    Traffic so_far;
    std::atomic<bool> attempt_has_sense = true;
    int attempted_transactions = 0;
    std::future<Made> attempt;  // to connect; goes on beside
};

Result fingerprint_at(Endpoint server, std::chrono::seconds patience, std::string& fingerprint);

}
