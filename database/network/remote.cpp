/*
 * Answers a thread's requests from its session on a server, and holds which server that is.
 * Remote::handle tries the walks first, then the kept copies, then the connection, and after a
 * success brings its own note of locks and warehouse up to date. Hints such as will_find build the
 * same plain request that handle later looks up, so both sides pass through in_plain_words.
 * ZRTSetServer has to come before open_remote_session, which reads the choice; while a thread has
 * no session, the hints do nothing.
 */
#include "database/network/remote.h"

#include "database/engine_call.h"
#include "database/keys.h"
#include "database/network/codes.h"
#include "database/network/servers.h"
#include "database/network/service.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <filesystem>
#include <ranges>

namespace database {

using namespace std::chrono_literals;

// The port and the patience are shared by all threads, unlike the chosen server and the session
// below.
static std::int32_t configured_port = 0;
static std::chrono::seconds patience = 10s;

static thread_local std::optional<server_record> chosen;
static thread_local std::unique_ptr<Remote> session;

// ---- Requests

Remote::Remote(Destination destination)
    : connection(std::move(destination))
{
}

// A card's code may come from a field that has room for longer ones.
static ConstBytes plain_key(const Header& ask, ConstBytes key)
{
    // The archive must be a known one, even where the key is then returned as it came.
    const Archive& archive = *find_archive(ask.archive);
    // Only a key of a single segment may be cut: with several, the bytes after the first belong to
    // the next.
    if (!is(ask, Ask::read_by_key) || !has_key(archive, ask.key)
        || key_of(archive, ask.key).segments.size() > 1)
        return key;
    // With a segment of 6 and a key of 10 bytes, the first 6 remain if trim leaves nothing of the
    // last 4; otherwise all 10 do.
    const std::size_t length = key_of(archive, ask.key).segments[0].length;
    const bool is_longer = key.size() > length && trim(text_at(key, length, key.size() - length)).empty();
    return is_longer ? key.first(length) : key;
}

// Requests that come to the same have the same bytes, and so the same copy.
Frame Remote::in_plain_words(ConstBytes request) const
{
    Header ask = read_header(request);
    ask.variant = 0;
    ask.beside_windows = ask.operation == request::read_card;  // no lock is held: it is all one who reads
    // The session's own warehouse may be named or left at 0: in warehouse 3, a request with 3 and
    // one with 0 share a copy.
    if (ask.other == warehouse)
        ask.other = 0;
    // This has to come before plain_key, which shortens the key of a read_by_key only. A will_find
    // for a record has the value 0 and ends up here; one for a row has 1 and stays a find_key.
    if (is(ask, Ask::find_key) && ask.value == 0)
        ask.operation = static_cast<std::int32_t>(Ask::read_by_key);
    return request_of(ask, plain_key(ask, request.subspan(request::header_length)));
}

void Remote::expect(Ask operation, Code archive, int key, ConstBytes value, std::int32_t number)
{
    Header ask;
    ask.operation = static_cast<std::int32_t>(operation);
    ask.archive = archive;
    ask.key = key;
    ask.value = number;
    // The hint is put in the same plain words as the request that follows it, or the copy wouldn't
    // be found.
    copies.expect(in_plain_words(request_of(ask, value)));
}

void Remote::will_read_record(Code archive, std::int32_t number)
{
    Header ask;
    ask.operation = request::read_master;
    ask.archive = archive;
    ask.record = number;
    copies.expect(in_plain_words(request_of(ask)));
}

bool Remote::needs_no_answer(const Header& ask) const
{
    // These are sent with tell, and handle makes up their successful reply itself. A commit is
    // among them only while more than one transaction is open: the outermost one has to be asked,
    // since its outcome matters to the caller.
    return is(ask, Ask::unlock) || is(ask, Ask::declare_state) || is(ask, Ask::journal_action)
        || is(ask, Ask::begin_transaction) || is(ask, Ask::cancel_transaction)
        || (is(ask, Ask::commit_transaction) && connection.open_transactions() > 1);
}

// What a request that has succeeded has made of the session.
void Remote::follow(const Header& ask)
{
    // Copies were read for the old company, warehouse or user. As plain requests write the current
    // warehouse as 0, old copies would otherwise answer for the new one.
    if (is(ask, Ask::set_company) || is(ask, Ask::set_warehouse) || is(ask, Ask::authenticate))
        copies.forget_all();
    if (is(ask, Ask::set_warehouse))
        warehouse = ask.value;
    if (is(ask, Ask::lock))
        locks.emplace(ask.archive, ask.record);
    // A card may be locked more than once. This takes out one entry, where erase by value would
    // take them all: after two locks and one unlock the card still counts as locked.
    if (is(ask, Ask::unlock))
        locks.extract({ask.archive, ask.record});
}

// Of a write whose answer was lost. Most breaks last a moment, and then a commit that was stored has
// succeeded.
Result Remote::learn_fate(const Header& ask, Frame& reply)
{
    const Result fate = connection.fate_of_write(connection.lost_write());
    // A stored commit becomes a plain success; another stored write is reported as stored_already.
    // A fate of 0 means that nothing was stored, and the caller gets connection_lost. If the fate
    // can't be learned, it remains answer_lost.
    if (fate == code::stored_already)
        return plain_reply(is(ask, Ask::commit_transaction) ? 0 : fate.code, reply);
    return plain_reply(fate.ok() ? code::connection_lost : code::answer_lost, reply);
}

// The engine notes what is read of a card under a lock: the write starts from that.
Result Remote::handle(ConstBytes request, Frame& reply)
{
    const Header ask = read_header(request);
    if (Walks::answer_to(ask))
        return walks.handle(request, reply);
    if (Copies::are_kept_of(ask)
        && !(ask.operation == request::read_card && locks.contains({ask.archive, ask.record})))
        return copies.read(in_plain_words(request), reply);
    // A status that the connection already holds is used up here; without one, the request goes on
    // to the server like others.
    if (ask.operation == request::status && connection.take_status(reply)) {
        copies.learn_from(ask, reply);
        return read_header(reply).status;
    }
    // Settled before anything is sent, as it depends on how many transactions are open at this
    // moment.
    const bool is_told = needs_no_answer(ask);
    const bool is_check = ask.operation == (request::check_only | request::check_new)
        || ask.operation == (request::check_only | request::check_existing);
    const bool reads_next
        = is_check || is(ask, Ask::commit_transaction) || (is(ask, Ask::lock) && ask.value == waits_in_turn);
    if (is_told)
        connection.tell(request);
    Result status = is_told ? plain_reply(0, reply)
        : reads_next        ? copies.ask(request, reply)
                            : connection.ask(request, reply);
    if (status == code::answer_lost)
        status = learn_fate(ask, reply);
    // A request that failed leaves the locks, the warehouse and the copies as they were.
    if (status.ok()) {
        follow(ask);
        copies.learn_from(ask, reply);
    }
    return status;
}

// Who is at work finds what he has read still good at his next key, and needn't wait for the server.
void Remote::keep_alive()
{
    const bool reads = copies.are_in_use() && !connection.is_broken();
    // After 60 ms of quiet the connection is touched if copies are in use, but otherwise only
    // after more than 5 s.
    const std::chrono::milliseconds silence = reads ? 50ms : 5s;
    if (connection.quiet_for() > silence)
        connection.touch();  // the next status tells of a broken one
}

// ---- The thread's session

bool has_server()
{
    return chosen.has_value();
}

Remote* remote_session()
{
    return session.get();
}

Result open_remote_session(std::int32_t client_type)
{
    // The old session ends before the new one is tried, so after a failure the thread has none. A
    // server must have been chosen by now.
    session.reset();
    auto fresh = std::make_unique<Remote>(
        Destination {chosen->endpoint, chosen->fingerprint, chosen->proof, patience});
    const Result opened = fresh->connection.open(client_type);
    if (opened.ok())
        session = std::move(fresh);
    return opened;
}

Result begin_anew(const std::function<Result()>& is_the_same)
{
    // Taken out first, because open_remote_session would end it; so it can still be put back.
    std::unique_ptr<Remote> ended = std::move(session);
    Result begun = open_remote_session(0);
    if (begun.ok() && ended)
        session->connection.follow(ended->connection);
    // Runs with the new session already in place, so that the calls it makes go there.
    if (begun.ok())
        begun = is_the_same();
    // This also ends the new session, if one was opened.
    if (!begun.ok())
        session = std::move(ended);
    return begun;
}

bool close_remote_session()
{
    return std::exchange(session, nullptr) != nullptr;
}

Result meet_server(server_record& server)
{
    const Result met = fingerprint_at(server.endpoint, patience, server.fingerprint);
    if (met != code::server_silent || server.second_port == 0)
        return met;
    // The second port is used up by the exchange, so the call below is the last one. The record
    // then holds the port that was tried last.
    server.endpoint.port = std::exchange(server.second_port, 0);
    return meet_server(server);
}

bool is_own_server(server_record& server, const std::string& key_file)
{
    ServerKey key;
    std::error_code unknown;
    // A missing file ends the test before load_server_key is called. With the error code, a path
    // that can't be examined counts as missing instead of throwing.
    const bool is_own = std::filesystem::exists(key_file, unknown) && load_server_key(key_file, key).ok()
        && key.fingerprint == server.fingerprint;
    // Set in both cases, so that a record used before doesn't keep an earlier proof.
    server.proof = is_own ? key.proof : OwnProof {};
    return is_own;
}

void will_read_cards(Code archive, std::span<const std::int32_t> numbers)
{
    if (session)
        session->will_read_cards(archive, numbers);
}

void will_read_record(Code archive, std::int32_t number)
{
    if (session)
        session->will_read_record(archive, number);
}

void will_find(Code archive, int key, ConstBytes value, Sought sought)
{
    if (session)
        session->expect(Ask::find_key, archive, key, value, sought == Sought::row);
}

void will_search(Code archive, int key, ConstBytes value, int from_start)
{
    if (session)
        session->expect(Ask::find_partial, archive, key, value, from_start);
}

void will_walk(Code archive, int key, ConstBytes value)
{
    if (session)
        session->will_walk(archive, key, value);
}

bool server_is_answering()
{
    // Without a session there is no server to wait for, so the caller may go on at once.
    return !session || session->connection.is_answering();
}

bool server_is_away()
{
    return session && session->connection.waits_for_server();
}

std::int32_t last_lost_write()
{
    return session ? session->connection.lost_write() : 0;
}

Result fate_of_write(std::int32_t write)
{
    return session ? session->connection.fate_of_write(write) : Result(code::session_ended);
}

Traffic traffic()
{
    return session ? session->connection.traffic() : Traffic {};
}

}

Result ZRTClientSetConfPGM(ConstBytes configuration)
{
    constexpr std::size_t length = 36;
    enum Place { patience = 12, port = 28 };
    // The size must match exactly, which also keeps both reads below within the block: the port
    // takes bytes 28 to 31 of 36.
    if (configuration.size() != length)
        return bad_argument;
    database::patience = std::chrono::seconds(load_little<std::int16_t>(&configuration[patience]));
    database::configured_port = load_little<std::int32_t>(&configuration[port]);
    return 0;
}

std::vector<server_record> ZRTGetServerList(int most, const std::function<bool()>& go_on)
{
    using namespace database;
    const auto found = search_servers(service_port(configured_port), Reach::network, in(3s), go_on);
    std::vector<server_record> servers;
    // The limit only shortens the list, not the search. The records have no fingerprint yet;
    // meet_server fills it in.
    for (const FoundServer& server : found | std::views::take(most))
        servers.push_back({server});
    return servers;
}

void ZRTSetServer(const server_record* server)
{
    // The record is copied, so the caller's may go. A session that is already open isn't touched.
    database::chosen = server ? std::optional(*server) : std::nullopt;
}

Result ZRTClientEXECMD(std::string_view command, DDS& answer)
{
    database::EngineCall call(database::Ask::console);
    const Result lines = call.send(key_bytes(command));
    const Result kept = lines.ok() ? call.append_to(answer) : lines;
    // On success the caller gets the result of send, which carries the number of lines; a failure
    // to append takes precedence over it.
    return kept.ok() ? lines : kept;
}
