// Reading and writing a file from its current position: bytes, lines with any line end, whole copies.
#pragma once

#include "kt4/base/format.h"
#include "kt4/files/path.h"

#include <cstddef>
#include <cstdio>
#include <memory>
#include <span>

// Closes with its scope; who writes calls FAClose, which says whether all has arrived.
struct FAFileHandle {
    struct Closer {
        void operator()(std::FILE* stream) const { std::fclose(stream); }
    };
    using Stream = std::unique_ptr<std::FILE, Closer>;
    Stream stream;
    Stream on_disk;  // of a file held in memory
    FileSpec spec;
    int mode = 0;
    std::int32_t last_error = 0;
    std::int32_t lost = 0;  // why the first bytes that didn't arrive were refused
    bool writing = false;   // the last transfer was a write
    bool changed = false;   // since the last FAFlush
};

namespace file_mode {
inline constexpr int read = 1;
inline constexpr int read_write = 3;        // alone: the next one gets file_error::open_for_writing
inline constexpr int in_memory = 0x4000;    // the file changes as a whole, when it is flushed or closed
inline constexpr int scratch = 0x2000;      // with in_memory: it never changes
inline constexpr int append = 0x400;        // creating: opens an existing file at its end
inline constexpr int open_new = 0x800;      // creating: opens the new file for writing
inline constexpr int replace_old = 0x1000;  // creating: an existing file goes first
inline constexpr int copy_type = 0x200;     // copying: the copy gets the type and creator
}

// Positions that no file has, and that a file in memory doesn't have yet.
inline constexpr std::int32_t before_start = general_error(-20);
inline constexpr std::int32_t behind_end = general_error(-21);

Result FAOpen(FAFileHandle& file, const FileSpec& spec, int mode);
Result FACreateEx(FAFileHandle& file, const FileSpec& spec, Code creator, Code type, int flags);
// A file in memory that can't be saved stays open, so that its contents aren't lost.
Result FAClose(FAFileHandle& file);
Result FAReopen(FAFileHandle& file, int mode);   // from its start
Result FAFlush(FAFileHandle& file);              // what was written is safe on the disk
std::int32_t FAError(const FAFileHandle& file);  // of the last call
inline FileSpec FAGetFileFS(const FAFileHandle& file)
{
    return file.spec;
}
// 0 for a file that is open elsewhere or write-protected.
std::int32_t FAFileIsWriteable(const FileSpec& spec);

enum class From { start = 1, end = 2, here = 3 };
Result FASetPos(FAFileHandle& file, From from, std::int64_t offset);
std::int64_t FAGetPos(FAFileHandle& file);
std::int64_t FAGetEof(FAFileHandle& file);
Result FASetEof(FAFileHandle& file, std::int64_t length);

// How many bytes came, or a negative code; fewer than asked set FAError to file_error::end_of_file.
std::int32_t FARead(
    FAFileHandle& file, std::span<std::byte> to, From from = From::here, std::int64_t offset = 0);
std::int32_t FAWrite(
    FAFileHandle& file, std::span<const std::byte> data, From from = From::here, std::int64_t offset = 0);
std::int32_t FAWrite(FAFileHandle& file, std::string_view text);
// All the bytes, or an error.
Result FAGetBytes(
    FAFileHandle& file, std::span<std::byte> to, From from = From::here, std::int64_t offset = 0);
Result FAPutBytes(
    FAFileHandle& file, std::span<const std::byte> data, From from = From::here, std::int64_t offset = 0);
std::int32_t FAGetc(FAFileHandle& file);  // file_error::end_of_file at the end
std::int32_t FAPutc(FAFileHandle& file, int byte);

// Writes a text made by a format (see kt4/base/format.h), whatever its length.
template <class... Arguments>
std::int32_t FAPrintf(FAFileHandle& file, std::string_view format, const Arguments&... arguments)
{
    return FAWrite(file, formatted(format, arguments...));
}

// How a line ended; as negative as an error when there is no more.
namespace line_kind {
inline constexpr int unfinished = 0;  // the file's last characters
inline constexpr int cr = 256;
inline constexpr int crlf = 257;
inline constexpr int lf = 258;
}

// Reads a line of any length, without its end.
std::int32_t FAReadLine(FAFileHandle& file, std::string& line);
// Reads up to that character and answers it; file_error::end_of_file when the file ends first, after the
// characters that the line has got.
std::int32_t FAReadLine(FAFileHandle& file, std::string& line, char end);
std::int32_t FAWriteEOL(FAFileHandle& file, int kind);  // answers the number of bytes

// Told how far a copy is; true stops it.
using CopyProgress = std::function<bool(std::int64_t copied, std::int64_t of)>;

// Copies into a new file, to the end of an existing one with `append`, or in its place with `replace_old`.
// What was there stays until the copy is whole. Stopped, it answers stopped_by_caller.
inline constexpr std::int32_t stopped_by_caller = general_error(-7);
Result FADataCopy(const FileSpec& to, const FileSpec& from, int flags, const CopyProgress& progress = {});

struct DDS;
// Appends the whole file to the buffer.
Result FAReadDatainDDS(DDS& buffer, const FileSpec& spec, const CopyProgress& progress = {});
