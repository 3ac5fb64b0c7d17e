/*
 * Asks the database for the status of the open archive and spreads the reply over the session.
 * read_status sends the request; take_status puts the lines into the status table, raises rereads
 * of changed archives and gathers the server's message. The message and the mark for new settings
 * add up over several readings, until take_server_word and note_settings_followed clear them.
 */
#include "norvo/session/status.h"

#include "database/client.h"
#include "database/status_layout.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "norvo/session/paths.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/registry.h"

#include <algorithm>
#include <filesystem>
#include <utility>

namespace norvo {

namespace layout = database::status_layout;

static ServerWord heard;
static bool has_new_settings;

ServerWord take_server_word()
{
    // Handing over and clearing are one step, so no message is told twice.
    return std::exchange(heard, {});
}

bool settings_are_old()
{
    return has_new_settings;
}

void note_settings_followed()
{
    has_new_settings = false;
}

static StatusEntry status_entry(const std::byte* line)
{
    return {load_little<Code>(line), load_little<std::int32_t>(line + layout::records),
        load_little<std::int32_t>(line + layout::changes),
        load_little<std::int16_t>(line + layout::is_shared) != 0};
}

Result read_archive_status(Code archive, ArchiveStatus& status)
{
    // The number of the newest record comes on top of an ordinary line, hence the extra room. On
    // failure the caller's status stays as it was.
    std::array<std::byte, layout::line_length + sizeof status.last_id> line {};
    const Result read = ZRTGetDBStatus(archive, 0, line);
    if (read.ok())
        status = {status_entry(line.data()), load_little<std::int32_t>(&line[layout::last_id])};
    return read;
}

// A client keeps the files that belong beside the archive in its own folder.
static void take_name_of_archive(std::span<const std::byte> told)
{
    const std::string_view text(reinterpret_cast<const char*>(told.data()), told.size());
    // The folder is cut off, since it is the server's: from "/data/Firm.x" come the file "Firm.x"
    // and the archive name "Firm".
    const std::filesystem::path file
        = std::filesystem::path(to_utf8(text.substr(0, text.find('\0')))).filename();
    zrt_udp.company_file = program_folder() / file;
    zrt_udp.archive_name = file.stem();
}

// Calculations rest on these. Each new number counts as a change of the company's status.
static bool holds_settings(Code archive)
{
    return archive == id("SYST") || archive == id("TBXF") || archive == id("TBUT") || archive == id("TBVA");
}

static Result take_status(std::span<const std::byte> reply, std::int32_t entries)
{
    const std::size_t lines_end
        = layout::first_line + layout::line_length * static_cast<std::size_t>(std::max(0, entries));
    // Tested before anything is stored, so a reply that is too short leaves the session unchanged.
    if (reply.size() < lines_end)
        return bad_argument;
    if (!holds_the_archive())
        take_name_of_archive(reply.first(layout::name_length));
    const std::size_t before = zrt_udp.status_table.size();
    zrt_udp.status_table.resize(static_cast<std::size_t>(entries));
    const std::byte* line = &reply[layout::first_line];
    for (StatusEntry& entry : zrt_udp.status_table) {
        // Takes the old number while storing the new line. From 7 to 8 raises rereads, 7 again
        // does nothing. Entries just added start from 0, so at the first reading any other number
        // counts as a change.
        const std::int32_t changes = std::exchange(entry, status_entry(line)).changes;
        line += layout::line_length;
        if (entry.changes == changes)
            continue;
        // Only ever sets the mark here; a later reading without changes must not hide one that
        // nobody has followed yet.
        has_new_settings |= holds_settings(entry.archive);
        if (archinfo* archive = getnamedarchinfo(entry.archive))
            ++archive->rereads;
    }
    // With the same size the entries were overwritten in place, and the archives' pointers still
    // hold.
    if (zrt_udp.status_table.size() != before)
        refresh_registry();  // it points into the table
    const auto length = load_little<std::int16_t>(&reply[layout::message_length]);
    const auto message = reply.subspan(lines_end);
    // A negative length carries no text but orders the company closed, and a later reading doesn't
    // take that back. A length of 12 takes 12 bytes, or fewer if the reply ends sooner.
    heard.must_leave |= length < 0;
    heard.message += to_utf8({reinterpret_cast<const char*>(message.data()),
        std::min(message.size(), static_cast<std::size_t>(std::max<int>(0, length)))});
    return 0;
}

Result read_status()
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, 0, request::status, 0);
    ZRTRequest* request = ZRTInitNewReq(header);
    if (!request)
        return out_of_memory;
    Result status = ZRTProcessReq(request);
    if (status >= 0)
        status = take_status(ZRTGetRAWDataPtr(request), ZRTGetHeader(request).entries);
    // Destroyed only now, because take_status reads the reply out of the request.
    ZRTDestroyReq(request);
    return status;
}

}
