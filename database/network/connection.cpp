#include "database/network/connection.h"

#include "database/engine.h"
#include "database/network/codes.h"
#include "database/network/meeting.h"

#include <algorithm>

namespace database {

using namespace std::chrono_literals;

static constexpr auto longest_answer = 120s;  // a server that is gone is noticed long before

static Result open_link(
    Endpoint server, Deadline deadline, std::unique_ptr<Link>& link, std::string& fingerprint)
{
    Socket socket = connect_to(server, deadline);
    if (!socket)
        return code::server_silent;
    link = std::make_unique<Link>(std::move(socket));
    return link->begin_as_client(fingerprint, deadline);
}

Result fingerprint_at(Endpoint server, std::chrono::seconds patience, std::string& fingerprint)
{
    std::unique_ptr<Link> link;
    return open_link(server, in(patience), link, fingerprint);
}

ServerConnection::ServerConnection(Destination destination)
    : destination(std::move(destination))
    , versions(archives().size())
{
}

// The server shuts the link once the session has ended: whoever looks then finds it gone.
ServerConnection::~ServerConnection()
{
    if (!link)
        return;
    link->add({});
    const Deadline deadline = in(2s);
    for (Frame late; link->receive(late, longest_reply, deadline);) { }
}

// ---- Making and mending

Result ServerConnection::connect(Greeting greeting)
{
    const Deadline deadline = in(greeting.ticket ? std::min(destination.patience, 2s) : destination.patience);
    std::unique_ptr<Link> fresh;
    std::string fingerprint;
    if (const Result opened = open_link(destination.endpoint, deadline, fresh, fingerprint); !opened.ok())
        return opened;
    if (fingerprint != destination.fingerprint)
        return code::other_server_key;
    greeting.machine = machine_name();
    fresh->add(frame_of(greeting));
    Frame frame;
    if (!fresh->receive(frame, longest_request_at_door, in(destination.patience)))
        return code::server_silent;
    if (const Result admitted = read_admission(frame, admission); !admitted.ok())
        return admitted;
    link = std::move(fresh);
    last_heard = std::chrono::steady_clock::now();
    return admission.session;
}

Result ServerConnection::open(std::int32_t client_type)
{
    return connect({client_type});
}

// Locks that were given back meanwhile are still to be given back. Transactions go by their number.
void ServerConnection::break_off()
{
    link.reset();
    std::erase_if(told, [](const Frame& request) { return !is(read_header(request), Ask::unlock); });
}

// While nobody answers, the program isn't kept waiting again at each of its calls.
Result ServerConnection::mend()
{
    if (link && link->socket.is_closed_by_peer()) {
        receive_told();
        break_off();
    }
    if (link)
        return 0;
    if (has_ended || std::chrono::steady_clock::now() < next_attempt)
        return has_ended ? code::session_ended : code::connection_lost;
    const auto start = std::chrono::steady_clock::now();
    if (const Result back = connect({.ticket = admission.ticket, .transactions = transactions}); !back.ok()) {
        has_ended = back == code::session_ended || back == code::other_version;
        next_attempt = std::chrono::steady_clock::now() + 4 * (std::chrono::steady_clock::now() - start);
        return has_ended ? code::session_ended : code::connection_lost;
    }
    if (last_lost != 0 && admission.last_stored == last_lost)
        stored_though_lost.insert(last_lost);
    for (std::int64_t& version : versions)
        ++version;
    for (const Frame& request : told)
        link->add(request);
    return 0;
}

Result ServerConnection::fate_of_write(std::int32_t lost)
{
    const Result mended = stored_though_lost.contains(lost) ? Result() : mend();
    return stored_though_lost.contains(lost) ? Result(code::stored_already) : mended;
}

// ---- Requests

namespace {

class RoundTrip {
public:
    RoundTrip(Traffic& traffic, const std::unique_ptr<Link>& link)
        : traffic(traffic)
        , link(link)
    {
    }
    ~RoundTrip()
    {
        ++traffic.round_trips;
        traffic.failures += !link;
        traffic.time.count((std::chrono::steady_clock::now() - start) / 1us);
    }

private:
    Traffic& traffic;
    const std::unique_ptr<Link>& link;
    const Deadline start = std::chrono::steady_clock::now();
};

}

// Answers whether the request stores something for good.
bool ServerConnection::follow_transactions(const Header& ask)
{
    if (is(ask, Ask::begin_transaction))
        ++transactions;
    else if ((is(ask, Ask::commit_transaction) || is(ask, Ask::cancel_transaction)) && transactions > 0)
        --transactions;
    return transactions == 0 && (is(ask, Ask::commit_transaction) || is_write(ask.operation));
}

Frame ServerConnection::numbered(Header ask, ConstBytes data)
{
    serial = serial == INT32_MAX ? 1 : serial + 1;
    ask.serial = serial;
    return request_of(ask, data);
}

void ServerConnection::send(const Frame& request)
{
    link->add(request);
    so_far.request_size.count(std::ssize(request));
}

bool ServerConnection::receive(Frame& reply)
{
    if (!link->receive(reply, longest_reply, in(longest_answer)) || reply.size() < request::header_length)
        return false;
    so_far.reply_size.count(std::ssize(reply));
    has_ended = read_header(reply).status == code::no_company;
    last_heard = std::chrono::steady_clock::now();
    for (std::size_t i = 0; i < versions.size(); ++i)
        versions[i] += std::to_integer<int>(reply[changed_archives_place + i / 8] >> i % 8) & 1;
    return !has_ended;
}

bool ServerConnection::receive_told()
{
    for (Frame reply; !told.empty(); told.pop_front())
        if (!receive(reply))
            return false;
    is_behind = false;
    return true;
}

Result ServerConnection::ask(
    std::span<const Frame> requests, const std::function<void(std::size_t, Frame&)>& take)
{
    if (requests[0].size() > longest_request)
        return code::request_too_large;
    const Result mended = mend();
    const bool is_final = follow_transactions(read_header(requests[0]));
    if (!mended.ok())
        return mended;
    const RoundTrip counted(so_far, link);
    for (const Frame& request : requests)
        send(numbered(read_header(request), ConstBytes(request).subspan(request::header_length)));
    const std::int32_t first = serial - static_cast<std::int32_t>(requests.size()) + 1;
    std::size_t answered = 0;
    if (receive_told())
        for (Frame reply; answered < requests.size() && receive(reply); ++answered)
            take(answered, reply);
    if (answered < requests.size())
        break_off();
    if (answered > 0)
        return 0;
    if (Header lock = read_header(requests[0]); is(lock, Ask::lock)) {  // it may have been granted
        lock.operation = static_cast<std::int32_t>(Ask::unlock);
        lock.value = first;
        told.push_back(numbered(lock));
    }
    if (has_ended || !is_final)
        return has_ended ? code::session_ended : code::connection_lost;
    last_lost = first;
    return code::answer_lost;
}

Result ServerConnection::ask(ConstBytes request, Frame& reply)
{
    const Frame one[] = {{request.begin(), request.end()}};
    const Result asked = ask(one, [&](std::size_t, Frame& received) { reply.swap(received); });
    return asked.ok() ? Result(read_header(reply).status) : plain_reply(asked, reply);
}

void ServerConnection::tell(ConstBytes request)
{
    constexpr std::size_t most_unanswered = 64;
    const Result mended = mend();
    Header ask = read_header(request);
    follow_transactions(ask);
    ask.is_unheard = true;
    is_behind |= is(ask, Ask::cancel_transaction) || (is(ask, Ask::begin_transaction) && transactions == 1);
    told.push_back(numbered(ask, request.subspan(request::header_length)));
    if (mended.ok())
        send(told.back());
    if (!mended.ok() || !link->flush(in(longest_answer))
        || (told.size() > most_unanswered && !receive_told()))
        break_off();
}

void ServerConnection::catch_up()
{
    if (!link || !is_behind)
        return;
    const RoundTrip counted(so_far, link);
    if (!receive_told())
        break_off();
}

bool ServerConnection::is_answering()
{
    const bool was_called = std::exchange(is_called, true);
    if (link && !was_called) {
        Header sign;
        sign.operation = static_cast<std::int32_t>(Ask::touch);
        tell(request_of(sign));
    }
    if (link && !told.empty()) {
        if (!link->socket.has_news(in(was_called ? 0ms : 250ms)))
            return false;
        if (!receive_told())
            break_off();
    }
    is_called = false;
    return true;
}

std::int64_t ServerConnection::version_of(const Archive& archive) const
{
    return versions[static_cast<std::size_t>(&archive - archives().data())];
}

}
