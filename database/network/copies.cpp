/*
 * Answers reads from kept replies while the versions of their archives stand still, and asks the
 * server otherwise. A question goes out through fetch, which adds guesses at what will be read
 * next, so that one round trip brings them all. The replies are kept under the bytes of their
 * requests, and the reply to the question itself teaches learn_from what to expect for the next
 * trip. The versions come from the ServerConnection, which is held by reference and has to outlive
 * this object.
 */
#include "database/network/copies.h"

#include "database/keys.h"
#include "database/range.h"
#include "database/status_layout.h"
#include "kt4/base/memory.h"

#include <algorithm>
#include <ranges>

namespace database {

static constexpr std::chrono::milliseconds trusted_for {250};
// 16 MiB of requests and replies together. keep looks at it before it adds, so the last reply may
// go beyond it.
static constexpr std::size_t most_bytes = 16 << 20;

static std::string_view as_key(ConstBytes request)
{
    return text_at(request, 0, request.size());
}

Copies::Copies(ServerConnection& connection)
    : connection(connection)
{
}

// The engine notes who reads a shared record by its number: his next write starts from that.
bool Copies::are_kept_of(const Header& ask)
{
    constexpr Ask reads[]
        = {Ask::read_by_key, Ask::find_key, Ask::locate_key, Ask::read_nth, Ask::read_next, Ask::read_block,
            Ask::read_range, Ask::read_notes, Ask::read_shared, Ask::key_info, Ask::find_partial};
    // version_for uses the archive without looking whether it was found, so a request without one
    // must not get as far as being kept.
    if (!find_archive(ask.archive))
        return false;
    if (ask.operation == request::read_master || ask.operation == request::read_card)
        return !is_shared_record(ask.archive);
    return ask.operation == request::count_key
        || std::ranges::any_of(reads, [&](Ask read) { return is(ask, read); });
}

// ---- Keeping

std::int64_t Copies::version_for(const Header& ask) const
{
    // Versions don't go down, so the sum changes when either archive does: 12 and 5 give 17, and a
    // change in the one beside gives 18.
    const Archive* beside = archive_read_beside(ask);
    return connection.version_of(*find_archive(ask.archive)) + (beside ? connection.version_of(*beside) : 0);
}

bool Copies::is_fresh(const Copy& copy) const
{
    return copy.version == version_for(read_header(copy.request));
}

Copies::Copy* Copies::find(ConstBytes request)
{
    const auto found = by_request.find(as_key(request));
    if (found == by_request.end())
        return nullptr;
    copies.splice(copies.begin(), copies, found->second);
    return &copies.front();
}

// What a firm doesn't use, lots or discount classes, needs no asking.
Copies::Copy* Copies::find_fresh(ConstBytes request)
{
    if (Copy* copy = find(request); copy && is_fresh(*copy))
        return copy;
    const Header ask = read_header(request);
    const auto empty = empty_archives.find(ask.archive);
    // If the archive was empty at this very version, the answer is known: the key isn't there, or
    // the range is complete without a row. It is kept like a reply of the server.
    if ((!is(ask, Ask::read_by_key) && !is(ask, Ask::read_range)) || empty == empty_archives.end()
        || empty->second != version_for(ask))
        return nullptr;
    Frame nothing;
    ignore(plain_reply(is(ask, Ask::read_range) ? range_is_complete : code::key_not_found, nothing),
        "it is kept");
    return &keep(request, nothing);
}

Copies::Copy& Copies::keep(ConstBytes request, const Frame& reply)
{
    if (bytes_kept > most_bytes)
        forget_all();
    Copy* copy = find(request);
    if (copy) {
        // A copy that is read anew loses its mark until somebody uses it. with_guesses passes over
        // spare ones unless a lock is asked, so what nobody reads any more is refreshed once and
        // not after each change.
        copy->use = Use::spare;
    } else {
        copy = &copies.emplace_front(Copy {{request.begin(), request.end()}});
        // The key is a view of the request inside the list node, which stays in place when find
        // moves the node to the front. For that reason forget_all clears the index before the
        // list.
        by_request.emplace(as_key(copy->request), copies.begin());
        bytes_kept += request.size();
    }
    // The difference may wrap around below zero, but the unsigned sum still comes out right: 100
    // kept, 40 replaced by 30, gives 90.
    bytes_kept += reply.size() - copy->reply.size();
    copy->reply = reply;
    // The connection has counted the changes told by this reply before it hands it over, so the
    // copy starts out fresh.
    copy->version = version_for(read_header(request));
    return *copy;
}

void Copies::forget_all()
{
    by_request.clear();
    copies.clear();
    bytes_kept = 0;
    empty_archives.clear();
}

// ---- Looking ahead

void Copies::note_empty_archives(ConstBytes status)
{
    using status_layout::line_length;
    constexpr std::size_t first_line = request::header_length + status_layout::first_line;
    if (read_header(status).value != status_is_current
        || status.size() < first_line + line_length * archives().size())
        return;
    for (std::size_t at = first_line; const Archive& archive : archives()) {
        // Entries for archives that have filled since can stay, as find_fresh heeds an entry only
        // while its version is the same.
        if (load_little<std::int32_t>(&status[at + status_layout::records]) == 0)
            empty_archives[archive.code] = connection.version_of(archive);
        at += line_length;
    }
}

void Copies::learn_from(const Header& ask, ConstBytes reply)
{
    if (ask.operation == request::status)
        return note_empty_archives(reply);
    if (is(ask, Ask::find_partial) || is(ask, Ask::find_conditions))
        return found.take(ask, reply);
    if (is(ask, Ask::read_block))
        list_keys[ask.archive] = ask.key;
    else if (ask.operation == request::count_key)
        list_keys.try_emplace(ask.archive, ask.option);
    if (Guesses likely
        = guesses_after(ask, reply, list_keys.contains(ask.archive) ? list_keys[ask.archive] : 0);
        !likely.empty())
        expected = std::move(likely);
    // The first record in an archive that was empty: its list will want its first rows. erase
    // answers 0 the next time, so this happens once for each note.
    if (ask.operation == request::write_new && list_keys.contains(ask.archive)
        && empty_archives.erase(ask.archive) != 0)
        expected.insert(first_rows(*find_archive(ask.archive), list_keys[ask.archive]));
}

// The mark is part of the request's bytes and so of the key. Copies are kept without it, or a
// later read would not find what was guessed.
static Frame marked(Frame request, bool as_guess)
{
    Header ask = read_header(request);
    ask.is_guess = as_guess;
    write_header(ask, request);
    return request;
}

// What was used of late and has changed since is likely to be used again, and so is what was foreseen in the
// archive that is asked now. A shared record is read only by who takes it for his own copy, and a search
// costs more than a wait.
std::vector<Frame> Copies::with_guesses(ConstBytes request)
{
    constexpr std::size_t of_late = 200;
    const Code archive = read_header(request).archive;
    // Until he gets a lock for which he waits, what he has read of that archive changes, and then others wait
    // for him.
    const bool waits = is(read_header(request), Ask::lock);
    if (waits)
        expected = {locked_record(read_header(request))};
    guess_next_rows(request, expected);
    found.guess_next(read_header(request), expected);
    // The list has the last used in front, so this takes the 200 most recent.
    for (const Copy& copy : copies | std::views::take(of_late)) {
        const Header ask = read_header(copy.request);
        const bool is_likely = waits
            ? ask.archive == archive
            : copy.use == Use::used || (copy.use == Use::foreseen && ask.archive == archive);
        if (is_likely && !is(ask, Ask::read_shared) && !is(ask, Ask::find_partial)
            && (waits || copy.version != version_for(ask)))
            expected.insert(copy.request);
    }
    std::vector<Frame> requests {{request.begin(), request.end()}};
    if (is(read_header(request), Ask::commit_transaction))
        requests.push_back(plain_request(request::status));  // the lists show what was saved
    for (const Frame& guess : std::exchange(expected, {})) {
        // Looked up directly, because find would move the copy to the front as if it had been
        // used.
        const auto known = by_request.find(as_key(guess));
        if (guess != requests[0] && (waits || known == by_request.end() || !is_fresh(*known->second)))
            requests.push_back(marked(guess, true));
    }
    return requests;
}

// ---- Reading

static bool is_worth_keeping(const Frame& reply)
{
    const std::int32_t status = read_header(reply).status;
    // That something isn't there is an answer too and worth keeping; after other negative statuses
    // the same read asks again.
    return status >= 0 || status == code::key_not_found || status == code::end_of_walk
        || status == code::nothing_found;
}

// Answers whether the server has answered.
Result Copies::fetch(ConstBytes request, Frame& reply)
{
    const std::vector<Frame> requests = with_guesses(request);
    return connection.ask(requests, [&](std::size_t place, Frame& received) {
        const bool is_kept = are_kept_of(read_header(requests[place])) && is_worth_keeping(received);
        Copy* const copy = is_kept ? &keep(marked(requests[place], false), received) : nullptr;
        if (place > 0)
            return;
        if (copy)
            copy->use = Use::used;
        reply.swap(received);
        learn_from(read_header(request), reply);
    });
}

Result Copies::ask(ConstBytes request, Frame& reply)
{
    const Result answered = fetch(request, reply);
    return answered.ok() ? Result(read_header(reply).status) : plain_reply(answered, reply);
}

bool Copies::are_in_use() const
{
    return std::chrono::steady_clock::now() - last_read < std::chrono::seconds(30);
}

// Without a connection the windows go on showing what was read; nothing can be written then anyway.
Result Copies::read(ConstBytes request, Frame& reply)
{
    last_read = std::chrono::steady_clock::now();
    // Catching up may raise versions, so the copy is looked for again below. Without a fresh one
    // there is no need, as fetch reads those answers first anyway.
    if (find_fresh(request))
        connection.catch_up();
    Copy* copy = find_fresh(request);
    if (!copy || connection.quiet_for() > trusted_for || connection.is_broken()) {
        const Result fetched = fetch(request, reply);
        if (fetched.ok())
            return read_header(reply).status;
        // fetch may have dropped or replaced copies, hence the new look. While no link comes back
        // the versions stand still and a copy stays fresh, but within a transaction the failure is
        // answered instead.
        if (copy = find_fresh(request); !copy || connection.open_transactions() > 0)
            return plain_reply(fetched, reply);
    }
    copy->use = Use::used;
    reply = copy->reply;
    // A copy doesn't pass through learn_from, so `found` gets the reply here.
    if (const Header ask = read_header(request); is(ask, Ask::find_partial))
        found.take(ask, reply);
    return read_header(reply).status;
}

}
