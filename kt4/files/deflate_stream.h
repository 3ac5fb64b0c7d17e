// Files of raw deflate data, without head or checksum, as backups hold them behind their own head.
#pragma once

#include "kt4/files/file.h"

#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <vector>

namespace stream_mode {
inline constexpr int read = 0;
inline constexpr int write = 1;
inline constexpr int plain = 2;    // nothing is packed
inline constexpr int several = 4;  // reading: one stream after the other, to the end of the file
}

namespace stream_error {
inline constexpr std::int32_t damaged = -1;  // the file can't be read, or isn't what was written
inline constexpr std::int32_t wrong_mode = -2;
}

// Closes with its scope; who writes calls SQFClose, which says whether all has arrived.
struct SQFState;
struct SQFCloser {
    void operator()(SQFState* state) const;
};
using SQFStream = std::unique_ptr<SQFState, SQFCloser>;

// None when the file can't be opened or made. Levels are zlib's, 1 to 9; -1 is the usual one.
SQFStream SQFOpen(const FileSpec& spec, int mode, int level = -1, Code creator = 0, Code type = 0);
// How many bytes came; 0 at the end. A file that ends within a stream is damaged.
std::int32_t SQFRead(const SQFStream& stream, std::span<std::byte> to);
std::int32_t SQFWrite(const SQFStream& stream, std::span<const std::byte> data);
Result SQFFlush(
    const SQFStream& stream, int flush);  // a flush mode of zlib; then the file is safe on the disk
Result SQFClose(SQFStream& stream);
// Who reads may place it before the first SQFRead, and see how far it has come.
FAFileHandle& SQFFileHandle(const SQFStream& stream);

// Packs what it gets as several streams, on all cores, and hands them on in their order. An error of who
// takes them is answered, and ends it.
class StreamPacker {
public:
    using Sink = std::function<Result(std::span<const std::byte> packed)>;
    explicit StreamPacker(Sink sink);

    Result append(std::span<const std::byte> data);
    Result finish();
    std::uint32_t check() const { return checked; }  // the CRC-32 of all that it got, once it has finished

private:
    struct Piece {
        std::vector<std::byte> plain;
        std::vector<std::byte> packed;  // as long as it may get
        std::size_t packed_length = 0;
        std::uint32_t check = 0;
    };
    static Piece packed(Piece piece);
    void pack_piece();
    Result hand_on(std::size_t most_waiting);

    Sink sink;
    Piece piece;
    std::deque<std::future<Piece>> waiting;
    std::vector<Piece> handed;  // their room serves again
    Result handed_on;
    std::uint32_t checked = 0;
};
