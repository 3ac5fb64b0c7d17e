// Reading and writing a file from its current position: bytes, lines with any line end, whole copies.
#pragma once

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
    std::unique_ptr<std::FILE, Closer> stream;
    std::int32_t last_error = 0;
    bool writing = false;  // the last transfer was a write
};

namespace file_mode {
inline constexpr int read = 1;
inline constexpr int read_write = 3;        // alone: the next one gets file_error::open_for_writing
inline constexpr int append = 0x400;        // creating: opens an existing file at its end
inline constexpr int open_new = 0x800;      // creating: opens the new file for writing
inline constexpr int replace_old = 0x1000;  // creating: an existing file goes first
inline constexpr int copy_type = 0x200;     // copying: the copy gets the type and creator
}

Result FAOpen(FAFileHandle& file, const FileSpec& spec, int mode);
Result FACreateEx(FAFileHandle& file, const FileSpec& spec, Code creator, Code type, int flags);
Result FAClose(FAFileHandle& file);
Result FAFlush(FAFileHandle& file);
std::int32_t FAError(const FAFileHandle& file);  // of the last call

// How many bytes came, or a negative code; fewer than asked set FAError to file_error::end_of_file.
std::int32_t FARead(FAFileHandle& file, std::span<std::byte> to);
std::int32_t FAWrite(FAFileHandle& file, std::span<const std::byte> data);
std::int32_t FAWrite(FAFileHandle& file, std::string_view text);
std::int32_t FAGetc(FAFileHandle& file);  // file_error::end_of_file at the end
std::int32_t FAPutc(FAFileHandle& file, int byte);

enum class From { start = 1, end = 2, here = 3 };
Result FASetPos(FAFileHandle& file, From from, std::int64_t offset);
std::int64_t FAGetPos(FAFileHandle& file);
std::int64_t FAGetEof(FAFileHandle& file);
Result FASetEof(FAFileHandle& file, std::int64_t length);

// How a line ended; as negative as an error when there is no more.
namespace line_kind {
inline constexpr int unfinished = 0;  // the file's last characters
inline constexpr int cr = 256;
inline constexpr int crlf = 257;
inline constexpr int lf = 258;
}

// Reads a line of any length, without its end.
std::int32_t FAReadLine(FAFileHandle& file, std::string& line);
std::int32_t FAWriteEOL(FAFileHandle& file, int kind);  // answers the number of bytes

// Told how far a copy is; true stops it.
using CopyProgress = std::function<bool(std::int64_t copied, std::int64_t of)>;

// Copies into a new file, to the end of an existing one with `append`, or in its place with `replace_old`.
// What was there stays until the copy is whole. Stopped, it answers stopped_by_caller.
inline constexpr std::int32_t stopped_by_caller = general_error(-7);
Result FADataCopy(const FileSpec& to, const FileSpec& from, int flags, const CopyProgress& progress = {});
