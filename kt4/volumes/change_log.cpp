// A head, the entries, and a stopper behind the last one. Each of them has a check over its bytes, taken
// while its numbers lay least significant byte first; in the file they lie the other way round, but for the
// times.
#include "kt4/volumes/change_log.h"

#include "kt4/base/flip.h"
#include "kt4/base/memory.h"
#include "kt4/base/sort.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <cstdlib>

// The lengths add up as turn() divides them: 4+4+4+12+4+64+4+4+4 is 104 and 4+4+4+6+2+4+4+4+4 is
// 36. A field that changes its size changes these, the lists in turn() and the offsets in the
// functions that store and load it.
static constexpr std::int32_t head_length = 104;
static constexpr std::int32_t entry_length = 36;
static constexpr std::size_t description_room = 64;
// The head's flag for entries added after it was written; while it is set, the head's last and end
// may lag behind the file.
static constexpr std::uint32_t new_entries = 1u << 31;

static constexpr Code log_marker = id("#LOG");
static constexpr Code entry_marker = id("#ENT");
// Read as an entry like the one above; add() writes only the one above.
static constexpr Code other_entry_marker = id("=ENT");
static constexpr Code stopper_marker = id("#STP");

using Head = std::array<std::byte, head_length>;
using Entry = std::array<std::byte, entry_length>;

// Negative lengths are left as they lie: here the two times, 12 bytes together, and the text of
// the description. Turning twice gives the first order back, so seal() and unseal() share this.
static void turn(Head& head)
{
    FlipRecord(head.data(), {4, 4, 4, -12, 4, -64, 4, 4, 4});
}

static void turn(Entry& entry)
{
    FlipRecord(entry.data(), {4, 4, 4, -6, 2, 4, 4, 4, 4});
}

// The check lies in the last four bytes and is left out of its own sum: it covers 100 bytes of a
// head and 32 of an entry.
template <std::size_t length> static std::uint32_t check_of(const std::array<std::byte, length>& bytes)
{
    return Kt2CRC32(0, std::span(bytes).first(length - sizeof(std::uint32_t)));
}

// Gives the bytes their check, and the order of the file.
template <std::size_t length> static void seal(std::array<std::byte, length>& bytes)
{
    // The check must be in place before the turn: it is taken over the order before it, and is
    // itself turned with the rest.
    store_little<std::uint32_t>(&bytes[length - sizeof(std::uint32_t)], check_of(bytes));
    turn(bytes);
}

// The bytes stay turned even when the check is wrong, so that the caller can still look at the
// marker and tell something foreign from something damaged.
template <std::size_t length> static bool unseal(std::array<std::byte, length>& bytes)
{
    turn(bytes);
    return load_little<std::uint32_t>(&bytes[length - sizeof(std::uint32_t)]) == check_of(bytes);
}

static void store_time(std::byte* to, const Kt2DateTime& time)
{
    // Six bytes, the day in two and the time in four: after a time at 12 the next field begins at
    // 18.
    store_little<std::uint16_t>(to, time.day);
    store_little<std::uint32_t>(to + 2, time.time);
}

static Kt2DateTime load_time(const std::byte* from)
{
    return {load_little<std::uint16_t>(from), load_little<std::uint32_t>(from + 2)};
}

static Kt2DateTime now()
{
    return Kt2LocalOSToDateTime(std::time(nullptr));
}

// read_at() gives the number of bytes, which would pass for success even when it is too small.
// Here a short read becomes end_of_file and a full one 0, so callers need only ask ok().
static Result read_whole(Kt2Log& log, std::span<std::byte> to, std::int64_t at)
{
    const Result got = log.file->read_at(to, at);
    return got.ok() && got < std::ssize(to) ? Result {file_error::end_of_file} : got.ok() ? Result {0} : got;
}

// ---- Heads

static Result write_head(Kt2Log& log)
{
    Head head {};
    store_little<Code>(&head[0], log_marker);
    // The flag goes out as the log holds it, so a caller must set or clear has_new_entries before
    // write_head().
    store_little<std::uint32_t>(&head[8], log.has_new_entries ? new_entries : 0);
    store_time(&head[12], log.created);
    store_time(&head[18], log.changed);
    store_little<Code>(&head[24], log.kind);
    std::ranges::copy(
        std::as_bytes(std::span(log.description)).first(std::min(log.description.size(), description_room)),
        &head[28]);
    store_little<std::int32_t>(&head[92], log.last);
    store_little<std::int32_t>(&head[96], log.end);
    seal(head);
    const Result written = log.file->write_at(head, 0);
    // add() relies on this sync: the flag has to be on the disk before the first new entry is
    // written.
    return written.ok() ? log.file->sync() : written;
}

static Result read_head(Kt2Log& log)
{
    Head head {};
    if (const Result read = read_whole(log, head, 0); !read.ok())
        return read;
    const bool is_whole = unseal(head);
    // The marker is asked before the check. Only no_log lets Kt2LogOpen() try to do without the
    // head; a head with its marker but a wrong check counts as damaged.
    if (load_little<Code>(&head[0]) != log_marker)
        return log_error::no_log;
    if (!is_whole)
        return log_error::damaged;
    log.has_new_entries = load_little<std::uint32_t>(&head[8]) & new_entries;
    log.created = load_time(&head[12]);
    log.changed = load_time(&head[18]);
    log.kind = load_little<Code>(&head[24]);
    const auto* const description = reinterpret_cast<const char*>(&head[28]);
    // A description of the full 64 bytes has no zero behind it, so the search stops at the end of
    // its room as well.
    log.description.assign(description, std::find(description, description + description_room, '\0'));
    log.last = load_little<std::int32_t>(&head[92]);
    log.end = load_little<std::int32_t>(&head[96]);
    // A last of 0 means that there are no entries; otherwise the last entry must begin before the
    // end.
    return log.end >= head_length && log.last >= 0 && log.last < log.end ? Result {0}
                                                                         : Result {log_error::damaged};
}

// Marker, back, length and time must be filled in by the caller. Of the operation only the low 16
// bits are kept.
static Entry sealed(const Kt2LogHeader& header)
{
    Entry entry {};
    store_little<Code>(&entry[0], header.marker);
    store_little<std::int32_t>(&entry[4], header.back);
    store_little<std::int32_t>(&entry[8], header.length);
    store_time(&entry[12], header.written);
    store_little<std::uint16_t>(&entry[18], static_cast<std::uint16_t>(header.operation));
    store_little<std::int32_t>(&entry[20], header.transaction);
    store_little<Code>(&entry[24], header.kind);
    store_little<std::int32_t>(&entry[28], header.value);
    seal(entry);
    return entry;
}

// The header is filled in before it is judged, so after bad_entry or damaged it holds whatever was
// read. A stopper passes with its length of 0; an entry must be at least 36 long, so that going on
// by its length always leads forward.
static Result read_header(Kt2Log& log, std::int64_t at, Kt2LogHeader& header)
{
    Entry entry {};
    if (const Result read = read_whole(log, entry, at); !read.ok())
        return read;
    const bool is_whole = unseal(entry);
    header = {.marker = load_little<Code>(&entry[0]),
        .back = load_little<std::int32_t>(&entry[4]),
        .length = load_little<std::int32_t>(&entry[8]),
        .written = load_time(&entry[12]),
        .operation = load_little<std::uint16_t>(&entry[18]),
        .transaction = load_little<std::int32_t>(&entry[20]),
        .kind = load_little<Code>(&entry[24]),
        .value = load_little<std::int32_t>(&entry[28])};
    const bool is_entry = header.marker == entry_marker || header.marker == other_entry_marker;
    if (!is_entry && header.marker != stopper_marker)
        return log_error::bad_entry;
    if (!is_whole)
        return log_error::damaged;
    return !is_entry || header.length >= entry_length ? Result {0} : Result {log_error::bad_entry};
}

// Its back leads to the last entry. In an empty log that is 104 - 0 = 104, which leads to 0, the
// place before the first entry.
static Entry stopper(std::int32_t end, std::int32_t last)
{
    return sealed({.marker = stopper_marker, .back = end - last, .written = now()});
}

// ---- Opening and closing

Result Kt2LogCreate(
    const FileSpec& spec, Code kind, std::string_view description, Code creator, Code type, OldLog old)
{
    if (old == OldLog::stays && FAFileExists(spec) != 0)
        return file_error::exists;
    Kt2Log log {.created = now(), .kind = kind, .description = std::string(description), .end = head_length};
    log.changed = log.created;
    Result made = open_disk_file(log.file, spec, FileAccess::create);
    if (made.ok())
        made = log.file->truncate(0);
    // An empty log is 140 bytes long: the head, and a stopper at 104. The head is written last, so
    // that its sync comes after both.
    if (made.ok())
        made = log.file->write_at(stopper(log.end, 0), log.end);
    if (made.ok())
        made = write_head(log);
    // Without a file there is nothing to close. With one, it is closed and gets its type even
    // after a failed write, and the earlier error is the one returned.
    if (!log.file)
        return made;
    const Result closed = log.file->close();
    set_file_type(spec, creator, type);
    return made.ok() ? closed : made;
}

// Whether nothing was added since the head was written.
static bool ends_as_said(Kt2Log& log)
{
    // With an end of 150 the file must be 186 long. If the head has no flag, that is enough. If it
    // has, an addition may have been cut off before the file grew, so the stopper itself must be
    // there too.
    if (log.file->length() != std::int64_t {log.end} + entry_length)
        return false;
    Kt2LogHeader last;
    return !log.has_new_entries || (read_header(log, log.end, last).ok() && last.marker == stopper_marker);
}

// A power cut can leave zeros where the head was just being written: the entries tell all that matters.
static bool take_up_without_head(Kt2Log& log)
{
    // Taken up only if all 104 bytes are zero and a whole header follows whose back is 104, as the
    // first entry has, or the stopper of an empty log. Times and kind come from that header, the
    // description stays empty, and the end is set to 104 until the repair finds the last entry.
    Head head {};
    Kt2LogHeader first;
    if (!read_whole(log, head, 0).ok() || head != Head() || !read_header(log, head_length, first).ok()
        || first.back != head_length)
        return false;
    log.created = log.changed = first.written;
    log.kind = first.kind;
    log.end = head_length;
    return true;
}

Result Kt2LogOpen(Kt2Log& log, const FileSpec& spec)
{
    log = {};
    Result opened = open_disk_file(log.file, spec, FileAccess::write);
    if (opened.ok())
        opened = read_head(log);
    // The assigned true becomes the result 1, as for any log that needs repair.
    if (opened == log_error::no_log && take_up_without_head(log))
        return log.needs_repair = true;
    if (!opened.ok()) {
        log = {};
        return opened;
    }
    log.needs_repair = !ends_as_said(log);
    // From here on the flag speaks of entries added since this opening, so the first of them
    // writes the head again.
    log.has_new_entries = false;
    return log.needs_repair;
}

Result Kt2LogFlush(Kt2Log& log)
{
    if (!log.file)
        return log_error::not_open;
    // Cleared before the head is written, because write_head() stores it. It comes back if that
    // fails, so that a later flush or close tries again.
    const bool had_new_entries = std::exchange(log.has_new_entries, false);
    const Result written = write_head(log);
    log.has_new_entries = !written.ok() && had_new_entries;
    return written;
}

Result Kt2LogClose(Kt2Log& log)
{
    if (!log.file)
        return log_error::not_open;
    // When a repair is due, last and end can't be relied on, so the head is left alone and the
    // next opening judges by the file. The file is closed and the log emptied whatever the flush
    // gave.
    const Result flushed = log.has_new_entries && !log.needs_repair ? Kt2LogFlush(log) : Result {0};
    const Result closed = log.file->close();
    log = {};
    return flushed.ok() ? closed : flushed;
}

// ---- Repair

// Where an entry ends that lies there whole, behind another one or at the beginning; 0 for none.
static std::int64_t end_of_entry(Kt2Log& log, std::int64_t at, std::int64_t length)
{
    Kt2LogHeader entry;
    if (at < head_length || !read_header(log, at, entry).ok() || entry.marker == stopper_marker
        || at + entry.length > length)
        return 0;
    Kt2LogHeader before;
    // The link back has to fit, so that data which merely look like an entry don't count. With
    // entries at 104, 50 long, and at 154, the second has a back of 50: it leads to 104, and 104 +
    // 50 is 154. The first has a back of 104, which leads to 0.
    const std::int64_t place = at - entry.back;
    const bool follows = place == 0
        ? at == head_length
        : place >= head_length && place < at && read_header(log, place, before).ok()
            && before.marker != stopper_marker && place + before.length == at;
    return follows ? at + entry.length : 0;
}

// Looks from the end backwards; 0 when there is none, an error when the file can't be read.
static std::int64_t last_whole_entry(Kt2Log& log, std::int64_t length)
{
    constexpr std::int64_t piece = 1 << 16;
    const std::string_view marker = "#ENT";
    std::string found;
    for (std::int64_t end = length; end > head_length;) {
        // Pieces of 65536 bytes, the lowest beginning behind the head. Each reads up to three
        // bytes of the piece above it again: with a border at 1000, a marker at 998 ends at 1001
        // and is still seen whole.
        const std::int64_t begin = std::max<std::int64_t>(head_length, end - piece);
        // A marker may lie across the border.
        found.resize(static_cast<std::size_t>(std::min(length, end + std::ssize(marker) - 1) - begin));
        if (const Result read = read_whole(log, std::as_writable_bytes(std::span(found)), begin); !read.ok())
            return read.code;
        // Goes on to the next marker further down. At 0 there is none, and at - 1 would wrap round
        // and start the search from the end again.
        for (std::size_t at = found.rfind(marker); at != found.npos;
             at = at == 0 ? found.npos : found.rfind(marker, at - 1))
            if (end_of_entry(log, begin + static_cast<std::int64_t>(at), length) != 0)
                return begin + static_cast<std::int64_t>(at);
        end = begin;
    }
    return 0;
}

// Finds the last whole entry, puts a stopper behind it, cuts the file there, writes the head and
// logs the repair as an entry. A log that needs none is left as it is, and so is delta.
Result Kt2LogRepair(Kt2Log& log, std::int32_t* delta)
{
    if (!log.file)
        return log_error::not_open;
    if (!log.needs_repair)
        return 0;
    const std::int64_t length = log.file->length();
    std::int32_t moved = 0;
    Kt2LogHeader end;
    const std::int64_t end_place = length - entry_length;
    // The short way first: if the file ends with a stopper, and the entry it leads back to ends
    // just before it, the entries are complete and only the head lags behind. Only otherwise is
    // the file searched.
    const bool has_stopper = read_header(log, end_place, end).ok() && end.marker == stopper_marker;
    std::int64_t last = end_place - end.back;
    const bool is_empty = has_stopper && last == 0 && end_place == head_length;
    if (!is_empty && (!has_stopper || end_of_entry(log, last, length) != end_place)) {
        last = last_whole_entry(log, length);
        if (last < 0)
            return static_cast<std::int32_t>(last);
        if (last == 0 && log.last != 0)
            return log_error::bad_entry;  // there were some once: nothing is thrown away
        // Negative, counted from the old end of the file: a last entry at 300 in a file of 500
        // bytes gives -200.
        moved = static_cast<std::int32_t>(last - length);
    }
    const std::int64_t new_end = last == 0 ? head_length : end_of_entry(log, last, length);
    log.last = static_cast<std::int32_t>(last);
    log.end = static_cast<std::int32_t>(new_end);
    Result repaired = log.file->write_at(stopper(log.end, log.last), log.end);
    if (repaired.ok())
        repaired = log.file->truncate(new_end + entry_length);
    if (repaired.ok())
        repaired = write_head(log);
    if (!repaired.ok())
        return repaired;
    // Must be cleared before the entry is added below, since add() calls this function again and
    // would otherwise never come to an end.
    log.needs_repair = false;
    // 1 means that the last entry ended exactly where the file did, so that only the stopper was
    // missing. 0 means that no search was needed.
    if (delta)
        *delta = moved != 0 && new_end == length ? 1 : moved;
    return Kt2LogAddEntry(log, 0, 0, log_operation::repaired);
}

// ---- Adding

static bool is_known(int operation)
{
    // The first range runs from 0 to 13, so 10 and 11 pass as well, though they have no name.
    return (operation >= 0 && operation <= log_operation::volume_closed)
        || (operation >= log_operation::new_record && operation <= log_operation::deleted_record);
}

// The data and what follows them are safe before the header says that they are there. Until then the log ends
// where it did.
static Result add(Kt2Log& log, Kt2LogHeader header, std::initializer_list<std::span<const std::byte>> data)
{
    if (!log.file)
        return log_error::not_open;
    if (!is_known(header.operation))
        return log_error::bad_entry;
    if (const Result repaired = Kt2LogRepair(log); !repaired.ok())
        return repaired;
    std::vector<std::byte> rest;
    for (const auto& piece : data)
        rest.insert(rest.end(), piece.begin(), piece.end());
    // In an empty log, 10 bytes of data give an end of 104 + 36 + 10 = 150. The data go to 140,
    // the new stopper to 150 with a back of 46, and the header to 104 with a back of 104 and a
    // length of 46. Afterwards last is 104 and end 150.
    const std::int64_t end = std::int64_t {log.end} + entry_length + std::ssize(rest);
    // Leaves room for the stopper too, so that every place in the file fits into 32 bits.
    if (end > INT32_MAX - entry_length)
        return file_error::disk_full;
    const Entry next = stopper(static_cast<std::int32_t>(end), log.end);
    rest.insert(rest.end(), next.begin(), next.end());
    header.marker = entry_marker;
    header.back = log.end - log.last;
    header.length = static_cast<std::int32_t>(end - log.end);
    header.written = now();
    Result added = 0;
    // The head gets its flag once, before the first entry since it was last flushed, and still
    // names the old end. Later entries leave it alone.
    if (!std::exchange(log.has_new_entries, true))
        added = write_head(log);
    if (added.ok())
        added = log.file->write_at(rest, log.end + entry_length);
    if (added.ok())
        added = log.file->sync();
    // This overwrites the old stopper; with this one write the entry becomes part of the log.
    if (added.ok())
        added = log.file->write_at(sealed(header), log.end);
    if (added.ok())
        added = log.file->sync();
    // After a failure last and end stay as they were, and the next addition repairs the log before
    // it writes.
    log.needs_repair = !added.ok();
    if (!added.ok())
        return added;
    log.last = std::exchange(log.end, static_cast<std::int32_t>(end));
    log.changed = header.written;
    return 0;
}

Result Kt2LogAddEntry(Kt2Log& log, Code kind, std::int32_t transaction, int operation,
    std::initializer_list<std::span<const std::byte>> data)
{
    return add(log, {.operation = operation, .transaction = transaction, .kind = kind}, data);
}

Result Kt2LogAddEntryEx(Kt2Log& log, Code kind, std::int32_t transaction, int operation, std::int32_t value)
{
    return add(log, {.operation = operation, .transaction = transaction, .kind = kind, .value = value}, {});
}

static Result start(Kt2Log& log, Code kind, int operation, std::int32_t& id)
{
    // The repair can't be left to add(): it may move the end and adds an entry of its own, so an
    // id taken before it would name the wrong place. An id is at least 104, which leaves 0 to mean
    // no transaction.
    if (const Result repaired = Kt2LogRepair(log); !repaired.ok())
        return repaired;
    id = log.end;
    return Kt2LogAddEntry(log, kind, id, operation);
}

Result Kt2LogStartTransaction(Kt2Log& log, Code kind, std::int32_t& id)
{
    return start(log, kind, log_operation::start_transaction, id);
}

Result Kt2LogCommitTransaction(Kt2Log& log, std::int32_t id)
{
    return Kt2LogAddEntry(log, 0, id, log_operation::commit_transaction);
}

Result Kt2LogRollbackTransaction(Kt2Log& log, std::int32_t id)
{
    return Kt2LogAddEntry(log, 0, id, log_operation::roll_back_transaction);
}

Result Kt2LogStartCheckPoint(Kt2Log& log, Code kind, std::int32_t& id)
{
    return start(log, kind, log_operation::start_checkpoint, id);
}

Result Kt2LogCommitCheckPoint(Kt2Log& log, std::int32_t id)
{
    return Kt2LogAddEntry(log, 0, id, log_operation::commit_checkpoint);
}

Result Kt2LogAbortCheckPoint(Kt2Log& log, std::int32_t id)
{
    return Kt2LogAddEntry(log, 0, id, log_operation::abort_checkpoint);
}

Result Kt2LogStartBackup(Kt2Log& log, Code kind, std::int32_t& id)
{
    return start(log, kind, log_operation::start_backup, id);
}

Result Kt2LogCommitBackup(Kt2Log& log, const FileSpec& backup, std::int32_t id)
{
    FileIdentifier identifier {};
    const Result made = Kt2MakeFileIdentifier(backup, identifier);
    // The 72 bytes become the entry's data, which makes it 108 long. If the file can't be asked
    // about, nothing is added.
    return made.ok() ? Kt2LogAddEntry(log, 0, id, log_operation::commit_backup, {identifier}) : made;
}

Result Kt2LogAbortBackup(Kt2Log& log, std::int32_t id)
{
    return Kt2LogAddEntry(log, 0, id, log_operation::abort_backup);
}

Result Kt2MakeFileIdentifier(const FileSpec& spec, FileIdentifier& identifier)
{
    // The name has 64 bytes behind the day and the type; 63 leave at least one zero after it. It
    // is cut after its conversion, so the limit counts converted bytes.
    constexpr std::size_t longest_name = 63;
    identifier = {};
    FAFileInfo about;
    if (const Result known = FAGetInfo(spec, about); !known.ok())
        return known;
    std::uint32_t created = 0;
    ignore(Kt2DateTimeToDiskFormat(Kt2LocalOSToDateTime(about.created), created), "the nearest day will do");
    store_little<std::uint32_t>(&identifier[0], created);
    store_little<Code>(&identifier[4], about.type);
    const std::string name = from_utf8(FAGetFileName(spec)).substr(0, longest_name);
    std::ranges::copy(std::as_bytes(std::span(name)), &identifier[8]);
    return 0;
}

// ---- Reading

Result Kt2LogLoadEntry(Kt2Log& log, Kt2LogPos& place, std::int32_t offset, int parts, std::int32_t most)
{
    if (!log.file)
        return log_error::not_open;
    // An offset of 0 keeps the place's own. Old data are dropped, as they belong to the entry
    // before. Whoever asks for data alone must have loaded the header already.
    if (parts & load_entry::header) {
        place.offset = offset != 0 ? offset : place.offset;
        place.data.clear();
        if (const Result read = read_header(log, place.offset, place.header); !read.ok())
            return read;
    }
    if (!(parts & load_entry::data))
        return 0;
    const std::int32_t length = place.header.length - entry_length;
    // An entry without data ends here, and so does a stopper, whose length of 0 gives -36.
    if (length <= 0)
        return bad_argument;
    const std::int64_t begin = std::int64_t {place.offset} + entry_length;
    // Asked before the buffer is sized, so that a length reaching beyond the file reserves no
    // memory.
    if (begin + length > log.file->length())
        return log_error::damaged;
    place.data.resize(static_cast<std::size_t>(most > 0 ? std::min(most, length) : length));
    return read_whole(log, place.data, begin);
}

Result Kt2LogNextEntry(Kt2Log& log, Kt2LogPos& place)
{
    if (!log.file)
        return log_error::not_open;
    // -1 is the place after the last entry, 0 the one before the first. Going on from the first
    // stays there; going on from the second begins behind the head.
    if (place.offset == -1)
        return no_entry_after;
    const std::int64_t next
        = place.offset == 0 ? head_length : std::int64_t {place.offset} + place.header.length;
    if (next > INT32_MAX)
        return log_error::bad_entry;
    const Result loaded = Kt2LogLoadEntry(log, place, static_cast<std::int32_t>(next), load_entry::header);
    if (!loaded.ok() || place.header.marker != stopper_marker)
        return loaded;
    // The stopper is not shown as an entry. From -1, Kt2LogPrevEntry() finds its way back to the
    // last one.
    place.offset = -1;
    return no_entry_after;
}

Result Kt2LogPrevEntry(Kt2Log& log, Kt2LogPos& place)
{
    if (!log.file)
        return log_error::not_open;
    if (place.offset == 0)
        return no_entry_before;
    // The stopper at log.end is loaded for its back, which leads to the last entry.
    if (place.offset == -1) {
        if (const Result loaded = Kt2LogLoadEntry(log, place, log.end, load_entry::header); !loaded.ok())
            return loaded;
        if (place.header.marker != stopper_marker)
            return log_error::bad_entry;
    }
    // A back of 0 would stay on the spot for ever, and one larger than the offset would lead
    // before the file. One equal to it belongs to the first entry and gives 0.
    if (place.header.back <= 0 || place.header.back > place.offset)
        return log_error::bad_entry;
    place.offset -= place.header.back;
    return place.offset == 0 ? Result {no_entry_before} : Kt2LogLoadEntry(log, place, 0, load_entry::header);
}

Result Kt2LogSearchBackup(Kt2Log& log, Kt2LogPos& place, std::int32_t offset, const Kt2DateTime* written)
{
    constexpr int seconds_apart = 10;
    const Result loaded = Kt2LogLoadEntry(log, place, offset, load_entry::header);
    // Only these two mean that no entry lies there; other errors, such as a failed read, go to the
    // caller as they are.
    if (loaded == log_error::damaged || loaded == log_error::bad_entry)
        return 1;
    if (!loaded.ok() || !written)
        return loaded;
    // Either direction counts: 10 seconds apart is still the same entry, 11 is another.
    return std::abs(Kt2SecondsElapsed(place.header.written, *written)) > seconds_apart ? 2 : 0;
}

// Notes a transaction's mark; one that it had already is an error.
static Result note_mark(std::vector<LoggedTransaction>& transactions, const Kt2LogPos& place)
{
    const auto [marker, back, length, written, operation, id, kind, value] = place.header;
    // Entries without a transaction and operations above 2, such as checkpoints and backups, are
    // passed over without an error.
    if (id == 0 || operation > log_operation::roll_back_transaction)
        return 0;
    auto found = std::ranges::find(transactions, id, &LoggedTransaction::id);
    if (found == transactions.end())
        found = transactions.insert(found, {.id = id});
    ++found->marks;
    const bool starts = operation == log_operation::start_transaction;
    found->committed |= operation == log_operation::commit_transaction;
    found->rolled_back |= operation == log_operation::roll_back_transaction;
    // Commit and rollback share the end, so having both is an error like having one twice. No
    // entry lies at 0, so 0 means that the mark wasn't seen yet.
    const std::int32_t before = std::exchange(starts ? found->start : found->end, place.offset);
    return before == 0 ? Result {0} : Result {log_error::marked_twice};
}

Result Kt2LogRetrieveLastCheckPoint(
    Kt2Log& log, Kt2LogPos& place, std::int32_t checkpoint, std::vector<LoggedTransaction>* transactions)
{
    if (transactions)
        transactions->clear();
    Kt2LogLastEntry(place);
    while (true) {
        // The way leads backwards, so a transaction's end is noted before its start. One whose
        // start stays 0 began before the checkpoint was committed; one whose end stays 0 was
        // neither committed nor rolled back. If the checkpoint isn't found, the result is
        // no_entry_before.
        if (const Result moved = Kt2LogPrevEntry(log, place); moved != 0)
            return moved;
        if (place.header.operation == log_operation::commit_checkpoint
            && place.header.transaction == checkpoint)
            return 0;
        if (transactions)
            if (const Result noted = note_mark(*transactions, place); !noted.ok())
                return noted;
    }
}

Result Kt2LogComputeStats(Kt2Log& log, LogStatistics& statistics, std::vector<std::int32_t>* offsets)
{
    if (!log.file)
        return log_error::not_open;
    statistics = {.length = static_cast<std::int32_t>(std::min<std::int64_t>(log.file->length(), INT32_MAX))};
    if (offsets)
        offsets->clear();
    Kt2LogPos place;
    Result next = 0;
    while ((next = Kt2LogNextEntry(log, place)) == 0) {
        ++statistics.entries;
        statistics.longest_data = std::max(statistics.longest_data, place.header.length - entry_length);
        if (offsets)
            offsets->push_back(place.offset);
    }
    // The walk ends with no_entry_after, which is no error and becomes 0. After a real error the
    // numbers cover the entries up to there.
    return next.ok() ? Result {0} : next;
}
