#include "database/network/copies.h"

#include "database/keys.h"
#include "database/network/codes.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <ranges>

namespace database {

static constexpr std::chrono::milliseconds trusted_for {250};
static constexpr std::size_t most_bytes = 16 << 20;
static constexpr std::size_t most_guesses = 200;

static std::string_view as_key(ConstBytes request)
{
    return text_at(request, 0, request.size());
}

Copies::Copies(ServerConnection& connection)
    : connection(connection)
{
}

// The engine notes who reads a card or a shared record by its number: his next write starts from that.
bool Copies::are_kept_of(const Header& ask)
{
    constexpr Ask reads[] = {Ask::read_by_key, Ask::find_key, Ask::locate_key, Ask::read_nth, Ask::read_next,
        Ask::read_range, Ask::read_notes, Ask::read_shared, Ask::key_info};
    if (!find_archive(ask.archive))
        return false;
    if (ask.operation == request::read_master)
        return !is_shared_record(ask.archive);
    return ask.operation == request::count_key
        || std::ranges::any_of(reads, [&](Ask read) { return is(ask, read); });
}

std::int64_t Copies::version_for(const Header& ask) const
{
    return connection.version_of(*find_archive(ask.archive))
        + (is(ask, Ask::read_notes) ? connection.version_of(*find_archive(id("DBNO"))) : 0);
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

Copies::Copy& Copies::keep(ConstBytes request, const Frame& reply)
{
    if (bytes_kept > most_bytes)
        forget_all();
    Copy* copy = find(request);
    if (!copy) {
        copy = &copies.emplace_front(Copy {{request.begin(), request.end()}});
        by_request.emplace(as_key(copy->request), copies.begin());
        bytes_kept += request.size();
    }
    bytes_kept += reply.size() - copy->reply.size();
    copy->reply = reply;
    copy->version = version_for(read_header(request));
    copy->was_used = false;
    return *copy;
}

void Copies::forget_all()
{
    by_request.clear();
    copies.clear();
    bytes_kept = 0;
}

// ---- Guesses

void Copies::expect_references(const Archive& archive, ConstBytes record)
{
    for (const Reference& reference : archive.references) {
        const std::size_t length = key_of(*find_archive(reference.archive), 1).segments[0].length;
        if (reference.offset + length > record.size() || expected.size() >= most_guesses)
            continue;
        const ConstBytes code = record.subspan(reference.offset, length);
        if (trim(as_key(code)).empty() || code[0] == std::byte {})
            continue;
        Header ask;
        ask.operation = static_cast<std::int32_t>(Ask::read_by_key);
        ask.archive = reference.archive;
        ask.key = 1;
        expected.insert(request_of(ask, code));
    }
}

void Copies::expect_references(const Header& ask, ConstBytes reply)
{
    const Archive* archive = find_archive(ask.archive);
    ConstBytes rest = reply.subspan(request::header_length);
    const auto take = [&](const Archive& of, std::size_t length) {
        expect_references(of, rest.first(std::min(length, rest.size())));
        rest = rest.subspan(std::min(length, rest.size()));
    };
    if (archive && ask.operation == request::read_card) {
        expected.clear();
        take(*archive, archive->length);
        for (const Archive* rows = find_archive(archive->rows); rows && !rest.empty();)
            take(*rows, rows->length);
    } else if (archive && is(ask, Ask::read_block) && rest.size() > sizeof(KeyEntry) && ask.row_length > 0) {
        expected.clear();
        for (rest = rest.subspan(sizeof(KeyEntry)); !rest.empty();)
            take(*archive, static_cast<std::size_t>(ask.row_length));
    }
}

// Who reads a row by its number, or the n-th record of a key, goes on with the next.
void Copies::expect_next_rows(ConstBytes request)
{
    constexpr int rows_ahead = 24;
    constexpr std::size_t row_place = request::header_length + sizeof(std::int32_t);
    Header ask = read_header(request);
    const bool by_row_number = is(ask, Ask::read_by_key) && ask.key == 1
        && is_detail(*find_archive(ask.archive)) && request.size() == row_place + sizeof(std::int16_t);
    Frame next(request.begin(), request.end());
    for (int ahead = 0; ahead < rows_ahead; ++ahead) {
        if (by_row_number) {
            store_little<std::uint16_t>(&next[row_place],
                static_cast<std::uint16_t>(load_little<std::uint16_t>(&next[row_place]) + 1));
        } else if (is(ask, Ask::read_nth) && ask.value < INT32_MAX) {
            ++ask.value;
            write_header(ask, next);
        }
        expected.insert(next);
    }
}

static Frame as_guess(Frame request)
{
    Header ask = read_header(request);
    ask.is_guess = 1;
    write_header(ask, request);
    return request;
}

// What was used of late and has changed since is likely to be used again. A shared record is read only by who
// takes it for his own copy.
std::vector<Frame> Copies::with_guesses(ConstBytes request)
{
    constexpr std::size_t of_late = 100;
    constexpr std::size_t longest_guess = 8 * 1024;
    expect_next_rows(request);
    for (const Copy& copy : copies | std::views::take(of_late))
        if (copy.was_used && copy.reply.size() <= longest_guess && !is_fresh(copy)
            && !is(read_header(copy.request), Ask::read_shared))
            expected.insert(copy.request);
    std::vector<Frame> requests {{request.begin(), request.end()}};
    for (const Frame& guess : std::exchange(expected, {})) {
        const auto known = by_request.find(as_key(guess));
        if (guess != requests[0] && (known == by_request.end() || !is_fresh(*known->second)))
            requests.push_back(as_guess(guess));
    }
    return requests;
}

// ---- Reading

static bool is_worth_keeping(const Frame& reply)
{
    const std::int32_t status = read_header(reply).status;
    return status >= 0 || status == code::key_not_found || status == code::end_of_walk;
}

// Without a connection the windows go on showing what was read; nothing can be written then anyway.
Result Copies::read(ConstBytes request, Frame& reply)
{
    const auto usable = [&]() -> Copy* {
        Copy* copy = find(request);
        return copy && is_fresh(*copy) ? copy : nullptr;
    };
    if (usable())
        connection.catch_up();
    Copy* copy = usable();
    if (!copy || connection.quiet_for() > trusted_for || connection.is_broken()) {
        std::vector<Frame> requests = with_guesses(request);
        const Result asked = connection.ask(requests, [&](std::size_t place, Frame& received) {
            Header ask = read_header(requests[place]);
            ask.is_guess = 0;
            write_header(ask, requests[place]);
            if (is_worth_keeping(received))
                keep(requests[place], received).was_used = place == 0;
            if (place == 0)
                reply.swap(received);
        });
        if (asked.ok())
            return read_header(reply).status;
        if (copy = usable(); !copy || connection.in_transaction())
            return plain_reply(asked, reply);
    }
    copy->was_used = true;
    reply = copy->reply;
    return read_header(reply).status;
}

}
