/*
 * Keeps one session with a server going over links that may break. Requests get serial numbers and
 * answers are matched to them by order alone, so what waits in `told` is answered before any
 * question asked later. A lost link is replaced by a thread beside, which greets the server with
 * the ticket and the count of open transactions; mend then takes over its link and sends again
 * what is left in `told`. Each answer also raises the versions of the archives that have changed,
 * by which Copies judges what it keeps.
 */
#include "database/network/connection.h"

#include "database/engine.h"
#include "database/network/codes.h"
#include "database/network/meeting.h"
#include "database/status_layout.h"
#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

using namespace std::chrono_literals;

static constexpr auto longest_answer = 120s;  // a server that is gone is noticed long before

static Result open_link(
    Endpoint server, Deadline deadline, GoOn go_on, std::unique_ptr<Link>& link, std::string& fingerprint)
{
    Socket socket = connect_to(server, deadline, std::move(go_on));
    if (!socket)
        return code::server_silent;
    link = std::make_unique<Link>(std::move(socket));
    return link->begin_as_client(fingerprint, deadline);
}

Result fingerprint_at(Endpoint server, std::chrono::seconds time, std::string& fingerprint)
{
    Patience patience;
    std::unique_ptr<Link> link;
    return open_link(
        server, in(time), [&] { return patience.lasts(); }, link, fingerprint);
}

ServerConnection::ServerConnection(Destination destination)
    : destination(std::move(destination))
    , versions(archives().size())
{
}

// The server shuts the link once the session has ended: whoever looks then finds it gone.
ServerConnection::~ServerConnection()
{
    if (attempt.valid() && has_connected(0ms))
        ignore(take_new_link(), "then there is nothing to end");
    // A running attempt sees this and gives up. It uses members of this object, and a future of
    // std::async waits for its thread when destroyed; `attempt` is declared last and so goes
    // first, while those members still live.
    attempt_has_sense = false;
    if (!link)
        return;
    send_journal_before({});
    link->add({});
    const Deadline deadline = in(2s);
    for (Frame late; link->receive(late, longest_reply, deadline);) { }
}

// ---- Making and mending

ServerConnection::Made ServerConnection::make(
    const Destination& destination, Greeting greeting, const GoOn& go_on)
{
    const Deadline start = in(0ms);
    // Who comes back with a ticket gets two seconds at most to connect, even if the patience is 10
    // s; a new session gets all of it.
    const Deadline deadline = in(greeting.ticket ? std::min(destination.patience, 2s) : destination.patience);
    Made made;
    std::string fingerprint;
    made.result = open_link(destination.endpoint, deadline, go_on, made.link, fingerprint);
    // Compared before the greeting goes out, because that carries the proof.
    if (made.result.ok() && fingerprint != destination.fingerprint)
        made.result = code::other_server_key;
    if (made.result.ok()) {
        greeting.machine = machine_name();
        greeting.proof = destination.proof;
        made.link->add(frame_of(greeting));
        Frame frame;
        made.result = made.link->receive(frame, longest_request_at_door, in(destination.patience))
            ? read_admission(frame, made.admission)
            : Result(code::server_silent);
    }
    made.took = in(0ms) - start;
    return made;
}

void ServerConnection::begin_connecting(const Greeting& greeting)
{
    attempted_transactions = greeting.transactions;
    // The thread has its own copy of the greeting and reads nothing of the session but the const
    // `destination` and an atomic. Its result waits in the future for take_new_link, so no lock is
    // needed.
    attempt = std::async(std::launch::async, [this, greeting] {
        return make(destination, greeting, [this] { return attempt_has_sense.load(); });
    });
}

bool ServerConnection::has_connected(std::chrono::milliseconds time) const
{
    return attempt.wait_for(time) == std::future_status::ready;
}

Result ServerConnection::take_new_link()
{
    Made made = attempt.get();
    is_known_lost = !made.result.ok();
    if (is_known_lost) {
        // The pause grows with the time that the failure took: 50 ms give 200 ms, and from 250 ms
        // on it is one second.
        next_attempt = in(0ms) + std::min<std::chrono::steady_clock::duration>(4 * made.took, 1s);
        return made.result;
    }
    // After a failure this isn't reached, so the old ticket is still there for the next try.
    admission = made.admission;
    link = std::move(made.link);
    link->socket.go_on = [this] { return goes_on(); };
    last_heard = std::chrono::steady_clock::now();
    return admission.session;
}

// Who has given up once isn't kept waiting again by what follows from that.
bool ServerConnection::goes_on()
{
    // `patience` is set while somebody waits in receive or wait_for_new_link. Once it has run out,
    // mend doesn't wait for a missing link during the next three seconds.
    if (!patience || patience->lasts())
        return true;
    given_up_until = in(3s);
    return false;
}

Result ServerConnection::wait_for_new_link()
{
    patience.emplace();
    bool lasts = true;
    while (!has_connected(between_questions) && lasts)
        lasts = goes_on();
    patience.reset();
    // Giving up leaves the attempt running and valid, so a later mend or touch can still take its
    // link.
    return lasts ? take_new_link() : Result(code::server_silent);
}

Result ServerConnection::open(std::int32_t client_type)
{
    begin_connecting({client_type});
    return wait_for_new_link();
}

void ServerConnection::follow(const ServerConnection& ended)
{
    // Serials go on above those of the ended session, so that a number stays unique across both.
    // If that one ended at 500 and this one has sent nothing yet, the next request gets 501, and
    // fate_of_write(480) finds 480 <= 500: it is either in the set or beyond telling.
    serial += ended.serial;
    last_unknown = ended.serial;
    stored_though_lost = ended.stored_though_lost;
}

// Locks that were given back meanwhile are still to be given back. Transactions go by their number.
void ServerConnection::break_off()
{
    link.reset();
    std::erase_if(told, [](const Frame& request) { return !is(read_header(request), Ask::unlock); });
}

void ServerConnection::notice_break()
{
    if (!link || !link->socket.is_closed_by_peer())
        return;
    // Answers that came before the peer closed can still be read. They take their requests off
    // `told`, so an unlock that was answered isn't sent again.
    receive_told();
    break_off();
}

// Once an attempt has failed the program isn't kept waiting again at each of its reads.
Result ServerConnection::mend(bool is_on_purpose)
{
    notice_break();
    if (link)
        return 0;
    if (has_ended || in(0ms) < given_up_until)
        return has_ended ? code::session_ended : code::connection_lost;
    const bool waits = is_on_purpose || !is_known_lost;
    if (!attempt.valid() && (waits || in(0ms) >= next_attempt))
        begin_connecting({.ticket = admission.ticket, .transactions = transactions});
    if (!waits && !(attempt.valid() && has_connected(0ms)))
        return code::connection_lost;
    if (const Result back = wait_for_new_link(); !back.ok()) {
        // These two are final: mend and connect_beside look at has_ended and try no more. After
        // another failure the session can still be resumed.
        has_ended = back == code::session_ended || back == code::other_version;
        return has_ended ? code::session_ended : code::connection_lost;
    }
    // The server was greeted with an older count. If the attempt began with 1 open and a commit
    // was asked meanwhile, follow_transactions has made that 0 even without a link, and a new
    // greeting has to say so.
    if (attempted_transactions != transactions) {  // one has ended since the attempt began
        link.reset();
        return mend(is_on_purpose);
    }
    if (last_lost != 0 && admission.last_stored == last_lost)
        stored_though_lost.insert(last_lost);
    // Nobody has told what changed during the gap, so every archive counts as changed and no copy
    // from before passes as fresh.
    for (std::int64_t& version : versions)
        ++version;
    for (const Frame& request : told)
        link->add(request);
    return 0;
}

// Looks into the set again after mend, which may have added the number. stored_already means that
// the write must not be repeated; an ok result, that there is a link and the write isn't known to
// be stored.
Result ServerConnection::fate_of_write(std::int32_t lost)
{
    if (lost <= last_unknown && !stored_though_lost.contains(lost))
        return code::answer_lost;
    const Result mended = stored_though_lost.contains(lost) ? Result() : mend(true);
    return stored_though_lost.contains(lost) ? Result(code::stored_already) : mended;
}

// ---- Requests

Frame plain_request(std::int32_t operation)
{
    Header ask;
    ask.operation = operation;
    return request_of(ask);
}

namespace {

// Counts in its destructor, so every way out of the caller is covered. It refers to the unique_ptr
// itself in order to see whether break_off has emptied it by then, which makes the trip a failure.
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

// What a person does on purpose: he saves, or wants to change a card. The rest of a save follows its
// beginning.
bool ServerConnection::is_worth_waiting(const Header& ask) const
{
    return transactions == 0
        && (is_write(ask.operation) || is(ask, Ask::begin_transaction) || is(ask, Ask::lock));
}

// A number that nobody uses, or an error that is noted twice, does no harm.
static bool may_be_repeated(const Header& write)
{
    return is(write, Ask::next_number) || is(write, Ask::add_error);
}

// Answers whether the request stores for good what must not be stored twice.
bool ServerConnection::follow_transactions(const Header& ask)
{
    if (is(ask, Ask::begin_transaction))
        ++transactions;
    else if ((is(ask, Ask::commit_transaction) || is(ask, Ask::cancel_transaction)) && transactions > 0)
        --transactions;
    // Two begins and two commits take the count through 1, 2, 1, 0, and of these the last commit
    // alone gives true. A write inside a transaction isn't final, since the commit decides about
    // it.
    return transactions == 0
        && (is(ask, Ask::commit_transaction) || (is_write(ask.operation) && !may_be_repeated(ask)));
}

Frame ServerConnection::numbered(Header ask, ConstBytes data)
{
    // After the largest number comes 1 and not 0, because 0 in last_lost stands for no lost write.
    serial = serial == INT32_MAX ? 1 : serial + 1;
    ask.serial = serial;
    return request_of(ask, data);
}

void ServerConnection::send(const Frame& request)
{
    link->add(request);
    so_far.request_size.count(std::ssize(request));
}

// Others may wait for a transaction, and for locks that end with it.
void ServerConnection::send_journal_before(const Header& ask)
{
    // Both callers come here before follow_transactions, so the final commit still finds a count
    // of 1 and the lines wait for the request after it.
    if (transactions > 0 || is(ask, Ask::begin_transaction))
        return;
    for (const Frame& line : std::exchange(journal, {})) {
        told.push_back(numbered(read_header(line), ConstBytes(line).subspan(request::header_length)));
        send(told.back());
    }
}

// What colleagues write comes with one status only. One that asks the client to leave has no room for it.
static void add_message(const Frame& earlier, Frame& status)
{
    constexpr std::size_t place = request::header_length + status_layout::message_length;
    constexpr std::size_t longest = 0x7FFF;
    const std::size_t lines_end
        = request::header_length + status_layout::first_line + status_layout::line_length * archives().size();
    if (earlier.size() <= lines_end || status.size() < lines_end
        || load_little<std::int16_t>(&status[place]) < 0)
        return;
    Frame message(earlier.begin() + static_cast<std::ptrdiff_t>(lines_end), earlier.end());
    if (status.size() > lines_end)
        message.push_back(std::byte {'\n'});
    status.insert(status.begin() + static_cast<std::ptrdiff_t>(lines_end), message.begin(), message.end());
    // The length is stored as a signed 16-bit number, so at most 32767 bytes of text stay. The
    // earlier text stands in front, so the cut takes from the newer.
    status.resize(std::min(status.size(), lines_end + longest));
    store_little<std::int16_t>(&status[place], static_cast<std::int16_t>(status.size() - lines_end));
}

bool ServerConnection::receive(Frame& reply)
{
    patience.emplace();
    const bool has_come = link->receive(reply, longest_reply, in(longest_answer));
    patience.reset();
    if (!has_come || reply.size() < request::header_length)
        return false;
    so_far.reply_size.count(std::ssize(reply));
    has_ended = read_header(reply).status == code::no_company;
    last_heard = std::chrono::steady_clock::now();
    // One bit for each archive, in the order of archives(): index 10 is bit 2 of the second byte.
    // A set bit adds 1, so versions never go down.
    for (std::size_t i = 0; i < versions.size(); ++i)
        versions[i] += std::to_integer<int>(reply[changed_archives_place + i / 8] >> i % 8) & 1;
    // The newer status replaces one that nobody has taken, but the text of the older moves over to
    // it.
    if (read_header(reply).operation == request::status)
        add_message(std::exchange(status, {}), reply);
    return !has_ended;
}

void ServerConnection::keep_status(Frame& reply)
{
    status.swap(reply);
    versions_of_status = versions;
}

bool ServerConnection::receive_told()
{
    for (Frame reply; !told.empty(); told.pop_front()) {
        if (!receive(reply))
            return false;
        if (read_header(told.front()).operation == request::status)
            keep_status(reply);
    }
    is_behind = false;
    return true;
}

// The others follow its answers: a server whose answers nobody reads yet doesn't read on either.
static constexpr std::size_t most_on_their_way = 200;

Result ServerConnection::ask(
    std::span<const Frame> requests, const std::function<void(std::size_t, Frame&)>& take)
{
    if (requests[0].size() > longest_request)
        return code::request_too_large;
    const Result mended = mend(is_worth_waiting(read_header(requests[0])));
    if (mended.ok())
        send_journal_before(read_header(requests[0]));
    // Counted even if there is no link, because the caller's transaction begins or ends all the
    // same and the next greeting must name the right number.
    const bool is_final = follow_transactions(read_header(requests[0]));
    if (!mended.ok())
        return mended;
    const RoundTrip counted(so_far, link);
    std::size_t sent = 0;
    const auto send_up_to = [&](std::size_t place) {
        for (; sent < std::min(place, requests.size()); ++sent)
            send(numbered(
                read_header(requests[sent]), ConstBytes(requests[sent]).subspan(request::header_length)));
    };
    // Of 450 requests 200 go at once, and from the second answer on each lets one more out. With
    // 40 sent and the serial now at 340, the first had 301.
    send_up_to(most_on_their_way);
    const std::int32_t first = serial - static_cast<std::int32_t>(sent) + 1;
    if (const Header ask = read_header(requests[0]); is_write(ask.operation) || is(ask, Ask::set_company))
        last_change = first;
    std::size_t answered = 0;
    if (receive_told())
        for (Frame reply; answered < requests.size() && receive(reply); ++answered) {
            send_up_to(answered + most_on_their_way);
            // A status that wasn't the question itself is set aside for take_status and doesn't
            // reach `take`, though it keeps its place in the count.
            const bool is_beside = answered > 0 && read_header(reply).operation == request::status;
            is_beside ? keep_status(reply) : take(answered, reply);
        }
    if (answered < requests.size())
        break_off();
    if (answered > 0)
        return 0;
    if (Header lock = read_header(requests[0]); is(lock, Ask::lock)) {  // it may have been granted
        lock.operation = static_cast<std::int32_t>(Ask::unlock);
        // The unlock names the serial of the lock that it undoes. It enters `told` after break_off
        // and goes out with the next link.
        lock.value = first;
        told.push_back(numbered(lock));
    }
    if (has_ended || !is_final)
        return has_ended ? code::session_ended : code::connection_lost;
    // mend compares this with the serial that the server names as stored last.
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
    Header ask = read_header(request);
    ask.is_unheard = true;
    if (is(ask, Ask::journal_action)) {
        journal.push_back(request_of(ask, request.subspan(request::header_length)));
        return;
    }
    const Result mended = mend(is_worth_waiting(ask));
    if (mended.ok())
        send_journal_before(ask);
    follow_transactions(ask);
    // This request is already counted, so 1 means the outermost begin. After that or a cancel a
    // read may give something else, and catch_up has to wait for the answer.
    is_behind |= is(ask, Ask::cancel_transaction) || (is(ask, Ask::begin_transaction) && transactions == 1);
    // Queued even without a link: break_off below then keeps an unlock for the next link and drops
    // anything else.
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

// Whoever is typing doesn't wait for it.
void ServerConnection::connect_beside()
{
    notice_break();
    if (!link && !has_ended && !attempt.valid() && std::chrono::steady_clock::now() >= next_attempt)
        begin_connecting({.ticket = admission.ticket, .transactions = transactions});
}

// Also behind a question that nobody answers a client comes back, before another takes his locks.
void ServerConnection::touch()
{
    connect_beside();
    if (!link && attempt.valid() && has_connected(0ms))
        ignore(mend(false), "the next status tells of it");
    if (link && told.empty())
        tell(plain_request(static_cast<std::int32_t>(Ask::touch)));
    else if (link && link->socket.has_news({}) && !receive_told())
        break_off();
}

bool ServerConnection::is_answering()
{
    // Looked at before connect_beside may begin an attempt: the first call after a break waits up
    // to 100 ms, later ones just look.
    const bool is_waiting = attempt.valid() || is_known_lost;
    connect_beside();
    if (!link && attempt.valid())
        return has_connected(is_waiting ? 0ms : 100ms);
    // The status is asked for once. Later calls look for its answer, and is_called is cleared when
    // it has come or the link is gone.
    const bool was_called = std::exchange(is_called, true);
    if (link && !was_called)
        tell(plain_request(request::status));
    if (link && !told.empty()) {
        if (!link->socket.has_news(in(was_called ? 0ms : 100ms)))
            return false;
        if (!receive_told())
            break_off();
    }
    is_called = false;
    return true;
}

bool ServerConnection::take_status(Frame& reply)
{
    // A status that is refused here stays, so that receive can move its text into the next one.
    if (has_ended || status.empty() || read_header(status).serial < last_change)
        return false;
    reply = std::exchange(status, {});
    if (versions != versions_of_status) {  // its counts are older than what was read since
        Header header = read_header(reply);
        header.value = 0;
        write_header(header, reply);
    }
    return true;
}

std::int64_t ServerConnection::version_of(const Archive& archive) const
{
    // The place in archives() is the index, so `archive` must be an element of that list and not a
    // copy of one.
    return versions[static_cast<std::size_t>(&archive - archives().data())];
}

}
