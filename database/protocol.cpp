/*
 * Turns headers into bytes and back through one list of fields and places, so that reading and
 * writing can't disagree. Requests are built as a header with its data behind it, plain replies as
 * a header alone. Beside that it answers which second archive a read of a card or of notes goes
 * to.
 */
#include "database/protocol.h"

#include "database/archive.h"
#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

// Calls `visit` with each field and its place.
template <class Fields, class Visit> static void each_field(Fields& header, const Visit& visit)
{
    // Places count bytes from the start of the header, and a field takes as many as its type has:
    // `key` at 22 takes four, so `value` stands at 26. Bytes between fields, such as 44 to 63, are
    // neither read nor written here.
    visit(0, header.archive);
    visit(4, header.operation);
    visit(10, header.status);
    visit(14, header.number);
    visit(18, header.record);
    visit(22, header.key);
    visit(26, header.value);
    visit(30, header.other);
    visit(34, header.serial);
    visit(38, header.is_guess);
    visit(40, header.is_unheard);
    visit(42, header.beside_windows);
    visit(64, header.variant);
    visit(70, header.option);
    visit(74, header.entries);
    visit(78, header.masters);
    visit(80, header.rows);
    visit(86, header.master_length);
    visit(94, header.row_length);
}

Header read_header(std::span<const std::byte> bytes)
{
    // The caller must hand over at least a whole header, for the length isn't looked at here.
    Header header;
    each_field(header, [&](std::size_t at, auto& field) {
        field = load_little<std::remove_reference_t<decltype(field)>>(bytes.data() + at);
    });
    return header;
}

void write_header(const Header& header, std::span<std::byte> bytes)
{
    each_field(header, [&](std::size_t at, const auto& field) {
        store_little<std::remove_cvref_t<decltype(field)>>(bytes.data() + at, field);
    });
}

std::vector<std::byte> request_of(const Header& header, std::span<const std::byte> data)
{
    std::vector<std::byte> bytes(request::header_length + data.size());
    write_header(header, bytes);
    std::ranges::copy(data, bytes.begin() + request::header_length);
    return bytes;
}

const Archive* archive_read_beside(const Header& ask)
{
    if (is(ask, Ask::read_notes))
        return find_archive(id("DBNO"));
    const Archive* archive = find_archive(ask.archive);
    // The check_only bit is masked out, so a mere check of a card leads to the same rows as
    // reading it.
    return archive && (ask.operation & ~request::check_only) == request::read_card
        ? find_archive(archive->rows)
        : nullptr;
}

Result plain_reply(std::int32_t status, std::vector<std::byte>& reply)
{
    Header answer;
    answer.status = status;
    // Clears whatever the reply held before, so that it is exactly one header long and zero
    // between the fields.
    reply.assign(request::header_length, std::byte {});
    write_header(answer, reply);
    return status;
}

}
