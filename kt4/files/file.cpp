#include "kt4/files/file.h"

#include "kt4/files/replace.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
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
    return keep(file, code_from_errno(errno));
}

// A stream wants to be told when it turns from reading to writing or back.
static Result turn(FAFileHandle& file, bool writing)
{
    if (!file.stream)
        return keep(file, bad_argument);
    if (file.writing != writing && ::fseeko(file.stream.get(), 0, SEEK_CUR) < 0)
        return keep_errno(file);
    file.writing = writing;
    return keep(file, 0);
}

Result FAOpen(FAFileHandle& file, const FileSpec& spec, int mode)
{
    file = {};
    const bool reading = (mode & 3) == file_mode::read;
    const int opened
        = ::open(as_on_disk(spec).c_str(), (reading ? O_RDONLY : O_RDWR) | O_CLOEXEC | O_NONBLOCK);
    if (opened < 0)
        return keep_errno(file);
    file.stream.reset(::fdopen(opened, reading ? "rb" : "r+b"));
    struct stat about { };
    const bool plain = ::fstat(opened, &about) == 0 && S_ISREG(about.st_mode);
    if (plain && (reading || ::flock(opened, LOCK_EX | LOCK_NB) == 0))
        return 0;
    file.stream.reset();
    return keep(file, plain ? file_error::open_for_writing : file_error::not_found);
}

Result FACreateEx(FAFileHandle& file, const FileSpec& spec, Code creator, Code type, int flags)
{
    file = {};
    if (flags & file_mode::replace_old)
        if (const Result gone = FADelete(spec); !gone.ok() && gone != file_error::not_found)
            return keep(file, gone);
    const Result created = FACreate(spec, creator, type);
    if (!created.ok() && !(created == file_error::exists && flags & file_mode::append))
        return keep(file, created);
    if (!(flags & (file_mode::append | file_mode::open_new)))
        return 0;
    const Result opened = FAOpen(file, spec, file_mode::read_write);
    return opened.ok() && flags & file_mode::append ? FASetPos(file, From::end, 0) : opened;
}

Result FAClose(FAFileHandle& file)
{
    if (!file.stream)
        return keep(file, bad_argument);
    // Bytes that were refused once are missing, whatever went well since.
    const bool incomplete = std::ferror(file.stream.get());
    const std::int32_t refusal = file.last_error < 0 ? file.last_error : file_error::input_output;
    if (std::fclose(file.stream.release()) != 0)
        return keep_errno(file);
    return keep(file, incomplete ? refusal : 0);
}

Result FAFlush(FAFileHandle& file)
{
    if (!file.stream)
        return keep(file, bad_argument);
    return std::fflush(file.stream.get()) == 0 ? keep(file, 0) : keep_errno(file);
}

std::int32_t FAError(const FAFileHandle& file)
{
    return file.last_error;
}

std::int32_t FARead(FAFileHandle& file, std::span<std::byte> to)
{
    if (const Result ready = turn(file, false); !ready.ok())
        return ready;
    const std::size_t got = std::fread(to.data(), 1, to.size(), file.stream.get());
    if (got < to.size() && std::ferror(file.stream.get()))
        return keep_errno(file);
    file.last_error = got < to.size() ? file_error::end_of_file : 0;
    return static_cast<std::int32_t>(got);
}

std::int32_t FAWrite(FAFileHandle& file, std::span<const std::byte> data)
{
    if (const Result ready = turn(file, true); !ready.ok())
        return ready;
    const std::size_t written = std::fwrite(data.data(), 1, data.size(), file.stream.get());
    return written < data.size() ? keep_errno(file) : Result {static_cast<std::int32_t>(written)};
}

std::int32_t FAWrite(FAFileHandle& file, std::string_view text)
{
    return FAWrite(file, std::as_bytes(std::span(text)));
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
    return count == 1 ? byte & 0xFF : count;
}

Result FASetPos(FAFileHandle& file, From from, std::int64_t offset)
{
    if (!file.stream)
        return keep(file, bad_argument);
    const int whence = from == From::start ? SEEK_SET : from == From::end ? SEEK_END : SEEK_CUR;
    return ::fseeko(file.stream.get(), offset, whence) < 0 ? keep_errno(file) : keep(file, 0);
}

std::int64_t FAGetPos(FAFileHandle& file)
{
    return file.stream ? ::ftello(file.stream.get()) : bad_argument;
}

std::int64_t FAGetEof(FAFileHandle& file)
{
    struct stat about { };
    if (const Result written = FAFlush(file); !written.ok())
        return written;
    return ::fstat(::fileno(file.stream.get()), &about) < 0 ? keep_errno(file).code : about.st_size;
}

Result FASetEof(FAFileHandle& file, std::int64_t length)
{
    if (const Result written = FAFlush(file); !written.ok())
        return written;
    return ::ftruncate(::fileno(file.stream.get()), length) < 0 ? keep_errno(file) : keep(file, 0);
}

std::int32_t FAReadLine(FAFileHandle& file, std::string& line)
{
    line.clear();
    if (const Result ready = turn(file, false); !ready.ok())
        return ready;
    std::FILE* stream = file.stream.get();
    for (int c = std::getc(stream); c != EOF; c = std::getc(stream)) {
        if (c == '\n')
            return line_kind::lf;
        if (c != '\r') {
            line += static_cast<char>(c);
            continue;
        }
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

std::int32_t FAWriteEOL(FAFileHandle& file, int kind)
{
    constexpr std::string_view ends[] = {"\r", "\r\n", "\n", "\r"};
    return kind >= line_kind::cr && kind <= 259 ? FAWrite(file, ends[kind - line_kind::cr]) : 0;
}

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

static Result append_file(const FileSpec& to, FAFileHandle& from, const CopyProgress& progress)
{
    FAFileHandle end;
    if (const Result opened = FACreateEx(end, to, 0, 0, file_mode::append); !opened.ok())
        return opened;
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
    const FileSpec beside = to + ".new";
    FAFileHandle copy;
    if (const Result made = FACreateEx(copy, beside, 0, 0, file_mode::replace_old | file_mode::open_new);
        !made.ok())
        return made;
    Result result = copy_rest(copy, from, progress);
    if (const Result synced = FAFlush(copy); result.ok())
        result = synced;
    if (result.ok() && ::fsync(::fileno(copy.stream.get())) < 0)
        result = code_from_errno(errno);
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
    if (std::filesystem::equivalent(to, from, other))
        return bad_argument;
    const Result copied = flags & file_mode::append
        ? append_file(to, source, progress)
        : copy_file(to, source, flags & file_mode::replace_old, progress);
    if (FAFileInfo info; copied.ok() && flags & file_mode::copy_type && FAGetInfo(from, info).ok())
        set_file_type(to, info.creator, info.type);
    return copied;
}
