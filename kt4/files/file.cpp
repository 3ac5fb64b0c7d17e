/*
 * Opens, reads, writes and copies regular files through C streams, and keeps the last error in the
 * handle. Reads and writes first pass through turn(), which checks the mode and seeks where the
 * stream needs it. A failed write is also held in `lost`, so a later flush or close still reports
 * it. A file opened in memory works on an unnamed copy while the one on the disk stays open for
 * its lock; FAFlush and FAClose then save the copy by replacing the file.
 */
#include "kt4/files/file.h"

#include "kt4/base/dds.h"
#include "kt4/files/replace.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

static Result keep(FAFileHandle& file, std::int32_t error)
{
    file.last_error = error;
    return error;
}

static Result keep_errno(FAFileHandle& file)
{
    const std::int32_t error = code_from_errno(errno);
    // Only the first lost write is kept. The stream may drop the bytes it couldn't write, and a
    // later flush that succeeds would otherwise hide the gap.
    if (file.writing && file.lost == 0)
        file.lost = error;
    return keep(file, error);
}

// A stream wants to be told when it turns from reading to writing or back.
static Result turn(FAFileHandle& file, bool writing, From from, std::int64_t offset)
{
    if (!file.stream)
        return keep(file, bad_argument);
    if (writing && (file.mode & 3) == file_mode::read && !(file.mode & file_mode::scratch))
        return keep(file, file_error::write_protected);
    // C demands a seek or flush between writing and reading on one stream, and even a move by 0
    // from here does that. `writing` still has its old value meanwhile, so if the seek fails to
    // write out buffered bytes, they count as lost.
    if (file.writing != writing || from != From::here || offset != 0)
        if (const Result placed = FASetPos(file, from, offset); !placed.ok())
            return placed;
    file.writing = writing;
    file.changed |= writing;
    return keep(file, 0);
}

// Copies from the present position of the source to its end. The progress is asked before each
// chunk and once more behind the last; any answer but 0 stops the copy.
static Result copy_rest(FAFileHandle& to, FAFileHandle& from, const CopyProgress& progress)
{
    const std::int64_t length = FAGetEof(from);
    std::vector<std::byte> chunk(256 * 1024);
    for (std::int64_t copied = 0;;) {
        if (progress && progress(copied, length))
            return stopped_by_caller;
        const std::int32_t got = FARead(from, chunk);
        if (got <= 0)
            return got;
        if (const Result written = FAWrite(to, std::span(chunk).first(got)); !written.ok())
            return written;
        copied += got;
    }
}

// A file in memory is one without a name. The one on the disk stays open, and with it the lock.
static Result load(FAFileHandle& file)
{
    FAFileHandle memory;
    const int opened = ::memfd_create("file", MFD_CLOEXEC);
    if (opened < 0)
        return keep_errno(file);
    memory.stream.reset(::fdopen(opened, "w+b"));
    if (const Result copied = copy_rest(memory, file, {}); !copied.ok())
        return copied;
    if (const Result ready = FASetPos(memory, From::start, 0); !ready.ok())
        return ready;
    // The changes were marked in the local handle, so the file itself still counts as unchanged
    // and closing it right away saves nothing.
    file.on_disk = std::exchange(file.stream, std::move(memory.stream));
    return 0;
}

static Result save(FAFileHandle& file)
{
    if (!file.changed || file.mode & file_mode::scratch)
        return 0;
    std::vector<std::byte> content;
    // Opening the descriptor by its /proc name reads from the start without moving the stream's
    // own position. The stream must have been flushed before, or its last bytes would be missing.
    const Result read = read_file("/proc/self/fd/" + std::to_string(::fileno(file.stream.get())), content);
    const Result saved = read.ok() ? replace_file(file.spec, content) : read;
    // A failed save leaves the mark set, so the next flush or close tries again.
    file.changed = !saved.ok();
    return saved;
}

Result FAOpen(FAFileHandle& file, const FileSpec& spec, int mode)
{
    // The new value is complete before the old handle is overwritten, which FAReopen needs, as it
    // passes the handle's own spec.
    file = {.spec = as_on_disk(spec), .mode = mode};
    const bool reading = (mode & 3) == file_mode::read;
    // O_NONBLOCK keeps the open from hanging on a pipe that nobody writes to; the check for a
    // regular file then turns it away.
    const int opened = ::open(file.spec.c_str(), (reading ? O_RDONLY : O_RDWR) | O_CLOEXEC | O_NONBLOCK);
    if (opened < 0)
        return keep_errno(file);
    file.stream.reset(::fdopen(opened, reading ? "rb" : "r+b"));
    struct stat about { };
    Result result = 0;
    if (!file.stream)
        result = out_of_memory;
    else if (::fstat(opened, &about) < 0 || !S_ISREG(about.st_mode))
        result = file_error::not_found;
    else if (!reading && ::flock(opened, LOCK_EX | LOCK_NB) < 0)
        result = file_error::open_for_writing;
    else if (mode & file_mode::in_memory)
        result = load(file);
    if (!result.ok())
        file.stream.reset();
    return keep(file, result);
}

Result FACreateEx(FAFileHandle& file, const FileSpec& spec, Code creator, Code type, int flags)
{
    file = {};
    if (flags & file_mode::replace_old)
        if (const Result gone = FADelete(spec); !gone.ok() && gone != file_error::not_found)
            return keep(file, gone);
    const Result created = FACreate(spec, creator, type);
    // A file that exists already is just what appending wants.
    if (!created.ok() && !(created == file_error::exists && flags & file_mode::append))
        return keep(file, created);
    // Without either flag the file is only made, and the handle stays empty.
    if (!(flags & (file_mode::append | file_mode::open_new)))
        return 0;
    const Result opened = FAOpen(file, spec, flags);
    return opened.ok() && flags & file_mode::append ? FASetPos(file, From::end, 0) : opened;
}

static Result write_out(FAFileHandle& file)
{
    if (!file.stream)
        return keep(file, bad_argument);
    if (file.writing && std::fflush(file.stream.get()) != 0)
        return keep_errno(file);
    // Answers an earlier lost write even when this flush went well.
    return keep(file, file.lost);
}

Result FAClose(FAFileHandle& file)
{
    const Result written = write_out(file);
    if (!file.stream)
        return written;
    if (file.on_disk) {
        // Content that isn't complete is not saved over the file. On either failure both streams
        // stay open, so the handle can still be used.
        if (const Result saved = written.ok() ? save(file) : written; !saved.ok())
            return keep(file, saved);
        file.on_disk.reset();
    }
    // Released before closing, because fclose ends the stream even when it reports an error, and a
    // second close must not follow. An earlier error takes precedence over this one.
    const std::int32_t refused = std::fclose(file.stream.release()) == 0 ? 0 : code_from_errno(errno);
    return keep(file, written.ok() ? refused : written.code);
}

Result FAReopen(FAFileHandle& file, int mode)
{
    const Result closed = FAClose(file);
    return closed.ok() ? FAOpen(file, file.spec, mode) : closed;
}

// Saving has put another file in the place of the locked one.
static Result lock_saved(FAFileHandle& file)
{
    FAFileHandle saved;
    const Result opened = FAOpen(saved, file.spec, file_mode::read_write);
    if (opened.ok())
        file.on_disk = std::move(saved.stream);
    return opened;
}

Result FAFlush(FAFileHandle& file)
{
    if (const Result written = write_out(file); !written.ok() || !file.changed)
        return written;
    if (file.on_disk) {
        const Result saved = save(file);
        // A scratch file isn't saved and stays marked as changed; its file on the disk was not
        // replaced, so the old lock still holds.
        return keep(file, saved.ok() && !file.changed ? lock_saved(file) : saved);
    }
    if (::fsync(::fileno(file.stream.get())) < 0)
        return keep_errno(file);
    file.changed = false;
    return 0;
}

std::int32_t FAError(const FAFileHandle& file)
{
    return file.last_error;
}

// Finds out by opening the file for writing, which takes its lock for a moment: 1 when that works,
// 0 when it is refused, and otherwise the error, such as a missing file.
std::int32_t FAFileIsWriteable(const FileSpec& spec)
{
    FAFileHandle file;
    const Result opened = FAOpen(file, spec, file_mode::read_write);
    const bool refused = opened == file_error::open_for_writing || opened == file_error::busy
        || opened == file_error::write_protected;
    return opened.ok() ? 1 : refused ? 0 : opened.code;
}

Result FASetPos(FAFileHandle& file, From from, std::int64_t offset)
{
    if (!file.stream)
        return keep(file, bad_argument);
    const std::int64_t base = from == From::start ? 0 : from == From::end ? FAGetEof(file) : FAGetPos(file);
    if (base < 0)
        return file.last_error;
    if (base + offset < 0)
        return keep(file, before_start);
    // A copy in memory can't be placed behind its end, while a file on the disk can.
    if (file.on_disk && base + offset > FAGetEof(file))
        return keep(file, behind_end);
    return ::fseeko(file.stream.get(), base + offset, SEEK_SET) < 0 ? keep_errno(file) : keep(file, 0);
}

std::int64_t FAGetPos(FAFileHandle& file)
{
    return file.stream ? ::ftello(file.stream.get()) : keep(file, bad_argument).code;
}

std::int64_t FAGetEof(FAFileHandle& file)
{
    struct stat about { };
    // fstat sees only what has left the stream's buffer, so written bytes must go out first to be
    // counted.
    if (const Result written = write_out(file); !written.ok())
        return written;
    return ::fstat(::fileno(file.stream.get()), &about) < 0 ? keep_errno(file).code : about.st_size;
}

Result FASetEof(FAFileHandle& file, std::int64_t length)
{
    if (length < 0)
        return keep(file, before_start);
    if (const Result ready = turn(file, true, From::here, 0); !ready.ok())
        return ready;
    // Bytes still in the buffer would otherwise be written after the cut and could lengthen the
    // file again.
    if (const Result written = write_out(file); !written.ok())
        return written;
    return ::ftruncate(::fileno(file.stream.get()), length) < 0 ? keep_errno(file) : keep(file, 0);
}

std::int32_t FARead(FAFileHandle& file, std::span<std::byte> to, From from, std::int64_t offset)
{
    if (const Result ready = turn(file, false, from, offset); !ready.ok())
        return ready;
    const std::size_t got = to.empty() ? 0 : std::fread(to.data(), 1, to.size(), file.stream.get());
    if (got < to.size() && std::ferror(file.stream.get()))
        return keep_errno(file);
    // A short read answers its count and leaves end_of_file as the error. With 10 bytes wanted and
    // 4 left, FARead answers 4, while FAGetBytes, which looks at the error alone, answers
    // end_of_file.
    file.last_error = got < to.size() ? file_error::end_of_file : 0;
    return static_cast<std::int32_t>(got);
}

std::int32_t FAWrite(FAFileHandle& file, std::span<const std::byte> data, From from, std::int64_t offset)
{
    if (const Result ready = turn(file, true, from, offset); !ready.ok())
        return ready;
    // Success means that the stream has taken the bytes; a full disk may show only at a flush or
    // close.
    const std::size_t written
        = data.empty() ? 0 : std::fwrite(data.data(), 1, data.size(), file.stream.get());
    return written < data.size() ? keep_errno(file) : Result {static_cast<std::int32_t>(written)};
}

std::int32_t FAWrite(FAFileHandle& file, std::string_view text)
{
    return FAWrite(file, std::as_bytes(std::span(text)));
}

Result FAGetBytes(FAFileHandle& file, std::span<std::byte> to, From from, std::int64_t offset)
{
    FARead(file, to, from, offset);
    return file.last_error;
}

Result FAPutBytes(FAFileHandle& file, std::span<const std::byte> data, From from, std::int64_t offset)
{
    FAWrite(file, data, from, offset);
    return file.last_error;
}

std::int32_t FAGetc(FAFileHandle& file)
{
    std::byte byte {};
    const std::int32_t got = FARead(file, std::span(&byte, 1));
    return got == 1 ? std::to_integer<std::int32_t>(byte) : file.last_error;
}

std::int32_t FAPutc(FAFileHandle& file, int byte)
{
    const auto written = static_cast<std::byte>(byte);
    const std::int32_t count = FAWrite(file, std::span(&written, 1));
    // Masked so that a byte passed as -1 comes back as 255 and isn't mistaken for an error.
    return count == 1 ? byte & 0xFF : count;
}

std::int32_t FAReadLine(FAFileHandle& file, std::string& line)
{
    line.clear();
    // One turn serves the whole line; the letters then come straight from the stream.
    if (const Result ready = turn(file, false, From::here, 0); !ready.ok())
        return ready;
    std::FILE* stream = file.stream.get();
    for (int c = std::getc(stream); c != EOF; c = std::getc(stream)) {
        if (c == '\n')
            return line_kind::lf;
        if (c != '\r') {
            line += static_cast<char>(c);
            continue;
        }
        // A CR may be half of a CR LF, which only the next letter can tell; any other letter is
        // put back for the next line. So "ab", CR, "cd" gives "ab" with cr, then "cd" as
        // unfinished, then end_of_file.
        const int next = std::getc(stream);
        if (next == '\n')
            return line_kind::crlf;
        if (next != EOF)
            std::ungetc(next, stream);
        return line_kind::cr;
    }
    if (std::ferror(stream))
        return keep_errno(file);
    return line.empty() ? keep(file, file_error::end_of_file) : Result {line_kind::unfinished};
}

std::int32_t FAReadLine(FAFileHandle& file, std::string& line, char end)
{
    line.clear();
    for (std::int32_t c = FAGetc(file);; c = FAGetc(file)) {
        // FAGetc answers 0 to 255, so the end is compared unsigned; a plain char above 127 could
        // be negative and would never match. If the file ends first, the error is answered and the
        // line holds what came before.
        if (c < 0 || c == static_cast<unsigned char>(end))
            return c;
        line += static_cast<char>(c);
    }
}

std::int32_t FAWriteEOL(FAFileHandle& file, int kind)
{
    constexpr std::string_view ends[] = {"\r", "\r\n", "\n", "\r"};
    // A kind outside the table writes nothing and answers 0.
    return kind >= line_kind::cr && kind <= 259 ? FAWrite(file, ends[kind - line_kind::cr]) : 0;
}

static Result append_file(const FileSpec& to, FAFileHandle& from, const CopyProgress& progress)
{
    FAFileHandle end;
    if (const Result opened = FACreateEx(end, to, 0, 0, file_mode::append); !opened.ok())
        return opened;
    // The length to go back to if the copy fails. The file is closed before it is cut, so no
    // buffered bytes can arrive afterwards.
    const std::int64_t before = FAGetEof(end);
    const Result copied = copy_rest(end, from, progress);
    const Result closed = FAClose(end);
    if (copied.ok() && closed.ok())
        return 0;
    if (::truncate(to.c_str(), before) < 0)
        return code_from_errno(errno);
    return copied.ok() ? closed : copied;
}

static Result copy_file(const FileSpec& to, FAFileHandle& from, bool replace, const CopyProgress& progress)
{
    if (!replace && FAFileExists(to) != 0)
        return file_error::exists;
    // The copy grows under another name and takes its place only when complete, so a failure or
    // stop leaves an existing target untouched.
    const FileSpec beside = to + ".new";
    FAFileHandle copy;
    if (const Result made = FACreateEx(copy, beside, 0, 0, file_mode::replace_old | file_mode::open_new);
        !made.ok())
        return made;
    Result result = copy_rest(copy, from, progress);
    if (result.ok())
        result = FAFlush(copy);
    if (const Result closed = FAClose(copy); result.ok())
        result = closed;
    if (result.ok() && replace)
        result = put_in_place(beside, to);
    else if (result.ok())
        result = FARename(beside, to);
    if (!result.ok())
        ignore(FADelete(beside), "the first error counts");
    return result;
}

Result FADataCopy(const FileSpec& to, const FileSpec& from, int flags, const CopyProgress& progress)
{
    FAFileHandle source;
    if (const Result opened = FAOpen(source, from, file_mode::read); !opened.ok())
        return opened;
    std::error_code other;
    // Appending a file to itself would never reach the end, as each chunk written adds more to
    // read. This form reports a missing target through `other` instead of throwing.
    if (std::filesystem::equivalent(to, source.spec, other))
        return bad_argument;
    const Result copied = flags & file_mode::append
        ? append_file(to, source, progress)
        : copy_file(to, source, flags & file_mode::replace_old, progress);
    // Whether the type could be set doesn't change the answer; the data has been copied by then.
    if (FAFileInfo info; copied.ok() && flags & file_mode::copy_type && FAGetInfo(source.spec, info).ok())
        set_file_type(to, info.creator, info.type);
    return copied;
}

// Reads until nothing more comes, so the length serves the progress alone. For 2,500,000 bytes it
// is called at 0, 1,048,576, 2,097,152 and 2,500,000.
Result FAReadDatainDDS(DDS& buffer, const FileSpec& spec, const CopyProgress& progress)
{
    FAFileHandle file;
    if (const Result opened = FAOpen(file, spec, file_mode::read); !opened.ok())
        return opened;
    const std::int64_t length = FAGetEof(file);
    std::vector<std::byte> chunk(1 << 20);
    for (std::int64_t read = 0;;) {
        if (progress && progress(read, length))
            return stopped_by_caller;
        const std::int32_t got = FARead(file, chunk);
        if (got <= 0)
            return got;
        if (const Result added = DDSStuff(buffer, chunk.data(), got); !added.ok())
            return added;
        read += got;
    }
}
