// The database's status and the journal's own entries.
#include "database/calls.h"
#include "database/status_layout.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <filesystem>

namespace database {

// The line is 14 bytes long: the code at 0, the count of records at 4, the count of changes at 8,
// and at 12 two bytes that are 1 when the archive's home is 0, so shared.
static void append_status(Call& call, const Archive& archive)
{
    const OwnedArchive owned = call.engine.owned(call.session, archive);
    std::array<std::byte, status_layout::line_length> line {};
    store_little<std::uint32_t>(line.data(), archive.code);
    store_little<std::int32_t>(line.data() + status_layout::records, call.file.count(owned));
    store_little<std::int32_t>(line.data() + status_layout::changes, call.file.changes(owned));
    store_little<std::int16_t>(line.data() + status_layout::is_shared, owned.home == 0);
    call.append(line.data(), line.size());
}

// While another's transaction is open a session hears what it heard before.
static void append_status_table(Call& call)
{
    call.answer.value = 0;
    std::vector<std::byte>& told = call.session.status_table;
    // A session that has not been told anything yet gets fresh counts even while another one
    // writes, as there is no earlier table to repeat. The value stays 0 when an old table is sent,
    // and is status_is_current otherwise.
    if (call.engine.writer != 0 && call.engine.writer != call.session.id && !told.empty())
        return call.append(told);
    call.answer.value = status_is_current;
    // The reply already holds the first line, so the place where the table begins is noted and
    // only what follows is kept for later. It is an index because the reply may move in memory as
    // it grows.
    const auto start = std::ssize(call.reply);
    for (const Archive& archive : archives())
        append_status(call, archive);
    told.assign(call.reply.begin() + start, call.reply.end());
}

std::int32_t database_status(Call& call)
{
    using status_layout::name_length;
    const std::string name = from_utf8(std::filesystem::path(call.engine.path).filename().string());
    std::array<std::byte, status_layout::first_line> head {};
    // At most 31 bytes of the name are copied, so the zeroed field of 32 keeps a zero at its end.
    std::copy_n(std::as_bytes(std::span(name)).begin(), std::min(name.size(), name_length - 1), head.begin());
    // Taken out of the session, so that it is told once. The cut at 0x7FFF keeps the length within
    // 16 bits and positive, apart from the -1 that asks the client to leave.
    const std::string message = std::exchange(call.session.message, {}).substr(0, 0x7FFF);
    store_little<std::int16_t>(head.data() + status_layout::message_length,
        call.session.must_leave ? std::int16_t {-1} : static_cast<std::int16_t>(message.size()));
    call.append(head.data(), head.size());
    append_status_table(call);
    call.append(message.data(), message.size());
    call.answer.entries = static_cast<std::int32_t>(archives().size());
    return 0;
}

std::int32_t archive_status(Call& call)
{
    append_status(call, *call.owned.archive);
    const std::int32_t last = call.file.last_id(call.owned);
    call.append(&last, sizeof last);
    return 0;
}

// Four numbers, then the text.
std::int32_t journal_action(Call& call)
{
    constexpr std::size_t numbers_length = 16;
    if (call.data.size() < numbers_length)
        return bad_argument;
    // Little-endian numbers at bytes 0, 4, 8 and 12; whatever follows byte 16 is the text, which
    // may be empty.
    std::int32_t about[4];
    for (std::size_t i = 0; i < 4; ++i)
        about[i] = load_little<std::int32_t>(call.data.data() + 4 * i);
    add_to_journal(call.file, call.session, call.ask.value, about, call.data.subspan(numbers_length));
    return 0;
}

// Builds the record by hand: day at 0, time at 2, session at 6, the caller's two numbers at 8 and
// 12, the archive at 16, and the text from 20 on. A text too long for the record is cut, a shorter
// one leaves zeros behind it.
std::int32_t add_error(Call& call)
{
    constexpr std::size_t text_place = 20;
    const OwnedArchive errors = shared_by_all(id("IERR"));
    std::vector<std::byte> record(errors.archive->length);
    const Moment moment = now();
    store_little<std::uint16_t>(record.data(), moment.day);
    store_little<std::uint32_t>(record.data() + 2, moment.time);
    store_little<std::int16_t>(record.data() + 6, static_cast<std::int16_t>(call.session.id));
    store_little<std::int32_t>(record.data() + 8, call.ask.value);
    store_little<std::int32_t>(record.data() + 12, call.ask.other);
    store_little<std::uint32_t>(record.data() + 16, call.ask.archive);
    std::copy_n(call.data.begin(), std::min(call.data.size(), record.size() - text_place),
        record.begin() + text_place);
    return call.file.add(errors, 0, std::move(record));
}

// Those up to the given one.
std::int32_t delete_errors(Call& call)
{
    // Each round reads from the start again, as the entries before were removed. With ids 1 to
    // 3000 and a limit of 2500, the third round reads 2001 to 3000, removes up to 2500 and ends
    // because 3000 is past the limit. A short batch ends it as well, and is tested first since an
    // empty one has no last entry.
    constexpr int at_once = 1000;
    const OwnedArchive errors = shared_by_all(id("IERR"));
    while (true) {
        const auto oldest = call.file.entries_after(errors, by_id, before({}), at_once);
        std::vector<std::int32_t> told;
        for (const Entry& error : oldest)
            if (error.id <= call.ask.value)
                told.push_back(error.id);
        call.file.remove(errors, told);
        if (oldest.size() < at_once || oldest.back().id >= call.ask.value)
            return 0;
    }
}

std::int32_t set_journal_mode(Call& call)
{
    call.session.journal = call.ask.value != 0;
    return 0;
}

// Takes exactly one of the two flags at a time; ask.other says whether it is set or cleared, and
// the session's other flags stay as they are.
std::int32_t set_common_flag(Call& call)
{
    const std::int32_t flag = call.ask.value;
    if (flag != stock_is_rebuilt && flag != movements_are_deleted)
        return bad_argument;
    if (call.ask.other != 0)
        call.session.common_flags |= flag;
    else
        call.session.common_flags &= ~flag;
    return 0;
}

}
