/*
 * Packs an archive into a backup and makes the archive again from one. A backup is a head of 124
 * bytes with a packed stream behind it; write_backup leaves room for the head and fills it in
 * last, when the check is known. read_backup_header must come before restore_one_backupfile, which
 * learns from the header where the stream begins and what must come out of it. The identity in the
 * seal also lets backup_folder tell archives of one name apart. In both directions the new file is
 * built aside and takes its place at the end.
 */
#include "norvo/upkeep/backup_file.h"

#include "common/backup.h"
#include "database/engine.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/base/sort.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/deflate_stream.h"
#include "kt4/files/replace.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

namespace norvo {

namespace fs = std::filesystem;

// Of the archive that a copy was made of, packed or plain; none for other files.
static std::optional<std::int64_t> identity_in(const fs::path& copy)
{
    // A packed copy without a seal has no identity, and a plain archive whose identity reads as 0
    // counts as having none.
    BackupHeader header;
    if (copy.extension() == backup_ending && read_backup_header(copy, header).ok() && header.seal)
        return header.seal->identity;
    const std::int64_t plain = copy.extension() == ".SOLV" ? database::identity_of_archive(copy) : 0;
    return plain != 0 ? std::optional(plain) : std::nullopt;
}

// A folder belongs to another archive if it holds copies with an identity and none of them is this
// one. A single match makes it ours, and a folder without recognised copies is free.
static bool is_another_archives(const fs::path& folder, std::int64_t identity)
{
    bool holds_others = false;
    for (const std::string& name : names_in_folder(folder)) {
        const auto found = identity_in(folder / name);
        if (found == identity)
            return false;
        holds_others |= found.has_value();
    }
    return holds_others;
}

FileSpec backup_folder(const FileSpec& below, const std::string& archive, std::int64_t identity)
{
    const fs::path first = fs::path(below) / (backup_folder_mark + archive);
    fs::path folder = first;
    // Tries "BackUp EMILIA", then "BackUp EMILIA (2)", then "BackUp EMILIA (3)". Each name is
    // built from the first, so the numbers don't pile up.
    for (int n = 2; is_another_archives(folder, identity); ++n)
        folder = first.string() + " (" + std::to_string(n) + ')';
    return folder;
}

FileSpec todays_copy(const FileSpec& folder, const std::string& archive)
{
    // Day 3 gives "EMILIA_3.sqzz". complete_name cuts at the last underscore, so nothing else may
    // follow it but the day.
    return fs::path(folder) / (archive + '_' + std::to_string(Kt2DayOfWeek(today())) + backup_ending);
}

// ---- The head: the kind, a word, then what is known of the saved file. All numbers lie most significant
// byte first.

static constexpr std::size_t head_length = 124;
static constexpr Code backup_kind = id("BKUP");
static constexpr Code our_mark = id("Nrv1");  // in the first of five words that nobody else uses
namespace place {
// The five words of the seal fill bytes 8 to 27, the name 34 to 97, and the six words from 98 end
// at byte 121. Moving a place would make existing backups unreadable.
static constexpr std::size_t seal = 8;
static constexpr std::size_t name = 34;
static constexpr std::size_t name_room = 64;
static constexpr std::size_t about = 98;  // created, modified, two lengths, type, creator
}

static std::uint32_t disk_time(std::time_t moment)
{
    std::uint32_t seconds = 0;
    ignore(Kt2DateTimeToDiskFormat(Kt2LocalOSToDateTime(moment), seconds), "the nearest day will do");
    // A moment of 0 means that no date is known, and it stays 0 instead of becoming a date in
    // 1970.
    return moment ? seconds : 0;
}

static std::time_t system_time(std::uint32_t seconds)
{
    Kt2DateTime moment;
    // The counterpart of disk_time: 0, or a number that is no date, gives 0 for an unknown moment.
    return seconds && Kt2DateTimeFromDiskFormat(seconds, moment).ok() ? Kt2DateTimeToLocalOS(moment) : 0;
}

using Head = std::array<std::byte, head_length>;

// The seal must be set, for it is read without a test. Bytes that aren't written stay zero, among
// them the end of the name and the second of the two lengths.
static Head stored_head(const BackupHeader& header)
{
    Head head {};
    const auto put = [&](std::size_t at, std::uint32_t word) { store_big<std::uint32_t>(&head[at], word); };
    put(0, backup_kind);
    put(place::seal, our_mark);
    put(place::seal + 4, header.seal->check);
    put(place::seal + 8, header.seal->length);
    store_big<std::int64_t>(&head[place::seal + 12], header.seal->identity);
    // A long name loses whole letters.
    std::size_t length = std::min(header.name.size(), place::name_room - 1);
    // At most 63 bytes are kept, so that a zero follows. If a letter of two bytes lies at 62 and
    // 63, the cut at 63 would split it; the second byte is a continuation, so the length goes back
    // to 62.
    while (length < header.name.size() && (header.name[length] & 0xC0) == 0x80)
        --length;
    std::ranges::copy(std::as_bytes(std::span(header.name)).first(length), &head[place::name]);
    put(place::about, disk_time(header.about.created));
    put(place::about + 4, disk_time(header.about.modified));
    put(place::about + 8, header.seal->length);
    put(place::about + 16, header.about.type);
    put(place::about + 20, header.about.creator);
    return head;
}

// Earlier installations wrote it as their system did, with one byte for a letter.
static std::string name_in_utf8(const std::string& name)
{
    // Names in plain ASCII return here too, as they are valid UTF-8.
    if (is_in_utf8(name))
        return name;
    AccentCount accents;
    accents.add(name);
    accents.add("\n");  // it may end with an accent
    return accents.has_more_of_windows() ? windows_to_utf8(name) : to_utf8(name);
}

// The file is called after the whole name, where the head has room for a part of it.
static void complete_name(std::string& name, const fs::path& file)
{
    constexpr std::size_t longest_letter = 4;
    const std::string own = file.stem();
    // "EMILIA_3" gives "EMILIA.SOLV". A name that stored_head cut has 60 to 63 bytes, since up to
    // three bytes of a split letter go with the cut; a shorter one is whole. It must also be how
    // the file's name begins, or a renamed backup would give its archive a wrong name.
    const std::string whole = own.substr(0, own.rfind('_')) + ".SOLV";
    if (name.size() + longest_letter >= place::name_room && whole.starts_with(name))
        name = whole;
}

Result read_backup_header(const FileSpec& file, BackupHeader& header)
{
    header = {};
    FAFileHandle open;
    if (const Result opened = FAOpen(open, file, file_mode::read); !opened.ok())
        return opened;
    Head head {};
    const std::int32_t got = FARead(open, head);
    if (got < 0)
        return got;
    const auto word = [&](std::size_t at) { return load_big<std::uint32_t>(&head[at]); };
    // With fewer than 8 bytes nothing is said about the kind, and the file is refused whatever it
    // is.
    if (got < 8)
        return backup_error::short_head;
    header.kind = word(0);
    if (header.kind != backup_kind)
        return 0;
    // The full head is demanded only once the kind is known: a file of 50 bytes is an error if it
    // begins as a backup, and otherwise has already been accepted.
    if (got < std::ssize(head))
        return backup_error::short_head;
    const auto* const name = reinterpret_cast<const char*>(&head[place::name]);
    // The search stops at the end of the room, so a name that fills all 64 bytes without a zero is
    // read no further.
    header.name = name_in_utf8({name, std::find(name, name + place::name_room, '\0')});
    complete_name(header.name, file);
    header.about.created = system_time(word(place::about));
    header.about.modified = system_time(word(place::about + 4));
    header.about.type = word(place::about + 16);
    header.about.creator = word(place::about + 20);
    // Without our mark these bytes mean nothing to us; the seal stays empty, and unpack has
    // nothing to compare.
    if (word(place::seal) == our_mark)
        header.seal
            = {word(place::seal + 4), word(place::seal + 8), load_big<std::int64_t>(&head[place::seal + 12])};
    return 0;
}

std::string plain_file_name(const std::string& name, const std::string& otherwise)
{
    // "a/b.SOLV" gives "b.SOLV". Without a slash the search gives npos, which plus one is 0, so
    // the whole name is taken; "a/" leaves nothing and gives the other name.
    const std::string last = name.substr(name.find_last_of('/') + 1);
    return last.empty() || last == "." || last == ".." ? otherwise : last;
}

std::string backup_error_text(std::int32_t code)
{
    static constexpr std::pair<std::int32_t, Code> texts[] = {
        {backup_error::destination, text_id::BKX2},
        {backup_error::source, text_id::BKX3},
        {backup_error::damaged, text_id::BKX4},
        {backup_error::writing, text_id::BKX5},
        {backup_error::closing, text_id::BKX5},
        {backup_error::short_head, text_id::BKX4},
    };
    const auto* const known = std::ranges::find(texts, code, &std::pair<std::int32_t, Code>::first);
    return known == std::end(texts) ? std::string() : MGetString(known->second);
}

// ---- Packing

Result write_backup(const FileSpec& source, const FileSpec& destination, const std::string& name,
    std::int64_t identity, const CopyProgress& progress)
{
    FAFileHandle archive;
    if (const Result opened = FAOpen(archive, source, file_mode::read); !opened.ok())
        return opened;
    BackupHeader header {.kind = backup_kind, .name = name};
    ignore(FAGetInfo(source, header.about), "the dates are a help, no more");
    NewFile backup;
    Result result = backup.create(destination);
    // An empty head holds the first 124 bytes, so that the packed data can be written straight
    // behind it.
    if (result.ok())
        result = backup.append(Head {});
    StreamPacker packer([&](std::span<const std::byte> packed) { return backup.append(packed); });
    const std::int64_t length = FAGetEof(archive);
    std::vector<std::byte> piece(1 << 20);
    for (std::int64_t done = 0; result.ok();) {
        // Asked before each piece, the first included. A stop leaves before take_place, so an
        // older backup remains.
        if (progress && progress(done, length))
            return stopped_by_caller;
        const std::int32_t got = FARead(archive, piece);
        // Zero is the end of the file and a negative number an error; as a result, the first reads
        // as success and the second as the failure.
        if (got <= 0) {
            result = got;
            break;
        }
        result = packer.append(std::span(piece).first(static_cast<std::size_t>(got)));
        done += got;
    }
    if (result.ok())
        result = packer.finish();
    // The length was taken before the reading, so the source must not grow or shrink meanwhile, or
    // unpack will count differently and refuse the backup. Just the low 32 bits are kept:
    // 5,368,709,120 bytes become 1,073,741,824.
    header.seal = {packer.check(), static_cast<std::uint32_t>(length), identity};
    if (result.ok())
        result = backup.write_head(stored_head(header));
    // The last step: until here a failure leaves the earlier backup under its name.
    return result.ok() ? backup.take_place() : result;
}

// ---- Unpacking

// Only a name that the desktop can't know by itself.
static Code creator_of(const BackupHeader& header)
{
    if (header.about.creator != 0)
        return header.about.creator;
    return header.about.type == id("PWXL") ? id("PRDO")
        : header.about.type == id("VLTE")  ? id("VLTO")
                                           : id("NORS");
}

static Result unpack(
    const FileSpec& source, NewFile& archive, const BackupHeader& header, const CopyProgress& progress)
{
    const SQFStream stream = SQFOpen(source, stream_mode::read | stream_mode::several);
    if (!stream)
        return backup_error::source;
    FAFileHandle& file = SQFFileHandle(stream);
    const std::int64_t total = FAGetEof(file);
    // Behind our kind of head the stream begins at byte 124; a file without one is read from its
    // first byte.
    if (header.kind == backup_kind)
        if (const Result placed = FASetPos(file, From::start, head_length); !placed.ok())
            return backup_error::damaged;
    std::uint32_t check = 0;
    std::uint32_t length = 0;
    std::vector<std::byte> piece(1 << 20);
    while (true) {
        // Both numbers count packed bytes, as the full length isn't known for backups without a
        // seal.
        if (progress && progress(FAGetPos(file), total))
            return stopped_by_caller;
        const std::int32_t got = SQFRead(stream, piece);
        if (got < 0)
            return backup_error::damaged;
        if (got == 0)
            break;
        const auto read = std::span(piece).first(static_cast<std::size_t>(got));
        check = Kt2CRC32(check, read);
        // Wraps around at 32 bits just as the sealed length does, so the two can still be compared
        // for large archives.
        length += static_cast<std::uint32_t>(got);
        if (!archive.append(read).ok())
            return backup_error::writing;
    }
    // With a seal both the check and the length must agree. Without one there is nothing to
    // compare, and only an empty outcome or an error of the stream shows damage.
    const bool is_whole = !header.seal || (header.seal->check == check && header.seal->length == length);
    return is_whole && length > 0 ? 0 : backup_error::damaged;
}

Result keep_under_another_name(const FileSpec& file, const FileSpec& kept)
{
    // A link can't be made under a name that exists, so an earlier file there goes first.
    file_system().remove(kept);
    std::error_code failed;
    fs::create_hard_link(file, kept, failed);
    if (!failed)
        return 0;
    // For disks without hard links. A link shares the file's own rights, but a copy is a new file
    // and has to be made private; half a copy is removed.
    const Result copied = FADataCopy(kept, file, 0);
    if (copied.ok())
        keep_private(kept);
    else
        file_system().remove(kept);
    return copied;
}

// An archive that was never closed has its last changes in a file beside it.
static constexpr const char* parts_of_archive[] = {"", "-wal"};

static void forget_archive(const FileSpec& archive)
{
    for (const char* const part : parts_of_archive)
        file_system().remove(archive + part);
}

static Result keep_archive(const FileSpec& archive, const FileSpec& kept)
{
    Result result;
    for (const char* const part : parts_of_archive)
        if (result.ok() && fs::exists(archive + part))
            result = keep_under_another_name(archive + part, kept + part);
    // Keeps the parts together or not at all: the main file without the one beside it would lack
    // the last changes.
    if (!result.ok())
        forget_archive(kept);
    return result;
}

// An empty file that nobody else may read: what takes its place is as private from its first byte.
struct Draft {
    explicit Draft(const FileSpec& path)
        : path(path)
    {
        // The stream is a temporary that creates the file and closes it at once, before its rights
        // are changed.
        std::ofstream {path};
        keep_private(path);
    }
    // A copy would remove the same path a second time, perhaps while the other still needs it.
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;
    // Runs on each way out of restore_one_backupfile, so a failed or stopped restore leaves no
    // draft behind.
    ~Draft() { file_system().remove(path); }

    const FileSpec path;
};

Result restore_one_backupfile(const FileSpec& source, const FileSpec& destination, Code type,
    const BackupHeader& header, const CopyProgress& progress, const FileSpec& replaced)
{
    std::error_code missing;
    // Held until the function returns, so that it covers the unpacking as well as the exchange at
    // the end.
    FileLock place;  // a program may have that file open as its archive
    // A backup must not be replaced by its own contents. If one of the paths doesn't exist, the
    // error goes into missing and the answer is false, so a new destination is allowed.
    if (fs::equivalent(source, destination, missing) || !place.take(destination).ok())
        return backup_error::destination;
    // Put together under another name: beside an old archive may lie what belongs to that one alone.
    const Draft whole(destination + ".ripreso");
    // Declared after the draft and so destroyed before it: the file is done with by the time its
    // path is removed.
    NewFile archive;
    if (!archive.create(whole.path).ok())
        return backup_error::destination;
    if (const Result unpacked = unpack(source, archive, header, progress); !unpacked.ok())
        return unpacked;
    // This gives the unpacked file the draft's name, not yet the destination's; the old archive is
    // still untouched.
    if (!archive.take_place().ok())
        return backup_error::closing;
    // The old archive gets its second name before the new one comes. If that fails the restore
    // ends here, with the old one still in place.
    if (!replaced.empty() && !keep_archive(destination, replaced).ok())
        return backup_error::writing;
    if (!database::put_archive_in_place(whole.path, destination).ok()) {
        // The exchange failed and the old archive keeps its name, so its second name isn't needed.
        if (!replaced.empty())
            forget_archive(replaced);
        return backup_error::closing;
    }
    FAFileInfo about = header.about;
    // A file without our head tells nothing of itself, so the type comes from the caller.
    if (header.kind != backup_kind)
        about = {.type = type, .creator = id("NORS")};
    else
        about.creator = creator_of(header);
    // A backup without a date of change takes that of the file just made; otherwise 0 would be set
    // as its date.
    if (FAFileInfo now; about.modified == 0 && FAGetInfo(destination, now).ok())
        about.modified = now.modified;
    ignore(FASetInfo(destination, about), "its dates and its type are a help, no more");
    return 0;
}

}
