/*
 * Reads and writes raw deflate data in files through zlib, or plain bytes through the same calls,
 * and packs long data as several streams on several threads. One buffer per open stream holds the
 * packed side: input when reading, output when writing. SQFRead refills it and unpacks straight
 * into the caller's memory; SQFWrite packs into it, and it goes to the file when full or flushed.
 * A failure stays in the status, so later calls answer it too. StreamPacker needs no file: it cuts
 * its input into pieces, packs each on its own thread and gives the results to its sink in order.
 */
#include "kt4/files/deflate_stream.h"

#include "kt4/base/sort.h"

#include <algorithm>
#include <array>
#include <thread>
#include <utility>
#include <zlib.h>

// Negative bits make zlib neither write nor expect a head and checksum; 15 stands for a window of
// 32 KB. Reader and both writers share it, so what one packs the other can unpack.
static constexpr int no_head = -15;  // window bits
static constexpr int memory_level = 8;

struct SQFState {
    FAFileHandle file;
    int mode = stream_mode::read;
    z_stream packed {};
    bool is_ready = false;  // zlib's part
    int status = Z_OK;      // its last result, or damaged
    bool at_end = false;    // of the file
    // Tells a file that ends between two streams, which is its proper end, from one that ends
    // inside a stream. It starts as false, so an empty file reads as 0 bytes and not as damaged.
    bool is_open = false;   // a stream has begun and not ended
    std::array<std::byte, 64 * 1024> buffer {};

    ~SQFState()
    {
        if (is_ready && mode & stream_mode::write)
            deflateEnd(&packed);
        else if (is_ready)
            inflateEnd(&packed);
    }
};

void SQFCloser::operator()(SQFState* state) const
{
    delete state;
}

static Bytef* bytes_of(std::span<const std::byte> data)
{
    return reinterpret_cast<Bytef*>(const_cast<std::byte*>(data.data()));  // zlib writes none of its input
}

static Result fail(SQFState& stream)
{
    stream.status = stream_error::damaged;
    return stream.status;
}

// zlib is set up before the file is touched, so a level it refuses doesn't cost the old file,
// which FACreateEx replaces.
SQFStream SQFOpen(const FileSpec& spec, int mode, int level, Code creator, Code type)
{
    SQFStream stream(new SQFState);
    stream->mode = mode;
    const bool writes = mode & stream_mode::write;
    if (!(mode & stream_mode::plain)) {
        const int ready = writes
            ? deflateInit2(&stream->packed, level, Z_DEFLATED, no_head, memory_level, Z_DEFAULT_STRATEGY)
            : inflateInit2(&stream->packed, no_head);
        stream->is_ready = ready == Z_OK;
        if (!stream->is_ready)
            return {};
    }
    const Result opened = writes ? FACreateEx(stream->file, spec, creator, type,
                              file_mode::read_write | file_mode::open_new | file_mode::replace_old)
                                 : FAOpen(stream->file, spec, file_mode::read);
    if (!opened.ok())
        return {};
    stream->packed.next_out = bytes_of(stream->buffer);
    // For reading this stays 0: SQFRead points the output at the caller's memory in each call, and
    // the buffer takes packed input instead.
    stream->packed.avail_out = writes ? static_cast<uInt>(stream->buffer.size()) : 0;
    return stream;
}

FAFileHandle& SQFFileHandle(const SQFStream& stream)
{
    return stream->file;
}

// ---- Reading

static Result read_more(SQFState& stream)
{
    // Call it only when all input is used up, since it overwrites the buffer. A read of 0 bytes is
    // what marks the end of the file.
    const std::int32_t got = FARead(stream.file, stream.buffer);
    if (got < 0)
        return fail(stream);
    stream.at_end = got == 0;
    stream.packed.next_in = bytes_of(stream.buffer);
    stream.packed.avail_in = static_cast<uInt>(got);
    return 0;
}

std::int32_t SQFRead(const SQFStream& handle, std::span<std::byte> to)
{
    if (!handle || handle->mode & stream_mode::write)
        return stream_error::wrong_mode;
    SQFState& stream = *handle;
    if (stream.status < 0)
        return stream_error::damaged;
    if (stream.mode & stream_mode::plain) {
        const std::int32_t got = FARead(stream.file, to);
        return got < 0 ? fail(stream).code : got;
    }
    z_stream& packed = stream.packed;
    packed.next_out = bytes_of(to);
    packed.avail_out = static_cast<uInt>(to.size());
    while (packed.avail_out > 0) {
        // Without `several` the first stream's end is the end of the data, whatever follows it in
        // the file.
        if (stream.status == Z_STREAM_END && !(stream.mode & stream_mode::several))
            break;
        if (packed.avail_in == 0 && !stream.at_end && !read_more(stream).ok())
            break;
        if (packed.avail_in == 0 && stream.at_end && !stream.is_open)
            break;
        // The reset leaves the input alone, so the next stream starts at the very byte behind the
        // last one.
        if (stream.status == Z_STREAM_END)
            inflateReset(&packed);
        stream.status = inflate(&packed, Z_NO_FLUSH);
        stream.is_open = stream.status != Z_STREAM_END;
        // Z_BUF_ERROR says that inflate could do nothing. Once the file has ended, that means the
        // stream was cut short, which counts as damage.
        const bool wants_more = stream.status == Z_BUF_ERROR && !stream.at_end;
        if (stream.status != Z_OK && stream.status != Z_STREAM_END && !wants_more) {
            ignore(fail(stream), "what came before the fault goes out first");
            break;
        }
    }
    const auto got = static_cast<std::int32_t>(to.size() - packed.avail_out);
    // If 100 bytes are wanted and a fault comes after 40, this call answers 40 and the next one
    // answers damaged.
    return got == 0 && stream.status < 0 ? stream_error::damaged : got;
}

// ---- Writing

static Result write_packed(SQFState& stream)
{
    const std::size_t length = stream.buffer.size() - stream.packed.avail_out;
    const std::int32_t written = FAWrite(stream.file, std::span(stream.buffer).first(length));
    stream.packed.next_out = bytes_of(stream.buffer);
    stream.packed.avail_out = static_cast<uInt>(stream.buffer.size());
    // A short write counts as a failure as well. The comparison is safe for a negative answer,
    // which would turn into a huge number beside an unsigned length.
    return std::cmp_equal(written, length) ? Result(0) : fail(stream);
}

static bool is_writing(const SQFStream& stream)
{
    return stream && stream->mode & stream_mode::write;
}

std::int32_t SQFWrite(const SQFStream& handle, std::span<const std::byte> data)
{
    if (!is_writing(handle))
        return stream_error::wrong_mode;
    SQFState& stream = *handle;
    // This also holds after Z_FINISH, which leaves Z_STREAM_END here: a finished stream takes no
    // more data.
    if (stream.status != Z_OK)
        return 0;
    if (stream.mode & stream_mode::plain) {
        const std::int32_t written = FAWrite(stream.file, data);
        if (std::cmp_not_equal(written, data.size()))
            ignore(fail(stream), "the next calls answer it");
        return std::max(written, 0);
    }
    stream.packed.next_in = bytes_of(data);
    stream.packed.avail_in = static_cast<uInt>(data.size());
    while (stream.packed.avail_in > 0) {
        stream.status = deflate(&stream.packed, Z_NO_FLUSH);
        const bool is_full = stream.packed.avail_out == 0;  // zlib takes a flush for done without room
        if (stream.status != Z_OK || (is_full && !write_packed(stream).ok()))
            break;
    }
    // Counts what zlib has taken, not what has reached the file. A failed write of the buffer may
    // show only in the answer of a later flush or close.
    return static_cast<std::int32_t>(data.size() - stream.packed.avail_in);
}

Result SQFFlush(const SQFStream& handle, int flush)
{
    if (!is_writing(handle))
        return stream_error::wrong_mode;
    SQFState& stream = *handle;
    bool is_done = stream.mode & stream_mode::plain;
    while (!is_done && stream.status == Z_OK) {
        stream.packed.avail_in = 0;
        const int status = deflate(&stream.packed, flush);
        // Room left in the buffer proves that zlib holds nothing back; a buffer filled to its last
        // byte may mean there is more, so the loop goes round again. Z_STREAM_END stays in the
        // status, and a second finishing flush, as from SQFClose, then packs nothing.
        is_done = status == Z_STREAM_END || status == Z_BUF_ERROR || stream.packed.avail_out > 0;
        stream.status = status == Z_BUF_ERROR ? Z_OK : status;  // there was nothing to do
        if (const Result written = write_packed(stream); !written.ok())
            return written;
    }
    const Result safe = FAFlush(stream.file);
    return stream.status < 0 ? Result(stream.status) : safe.ok() ? safe : fail(stream);
}

Result SQFClose(SQFStream& handle)
{
    if (!handle)
        return stream_error::wrong_mode;
    // The caller's handle is empty from here on whatever happens, so a second close answers
    // wrong_mode. The file is closed even when the flush has failed.
    const SQFStream stream = std::move(handle);
    const Result flushed = is_writing(stream) ? SQFFlush(stream, Z_FINISH) : Result(0);
    const Result closed = FAClose(stream->file);
    if (!closed.ok())
        return stream_error::damaged;
    return stream->status < 0 ? Result(stream->status) : flushed;
}

// ---- Several streams

static constexpr std::size_t piece_length = 1 << 20;

// Runs on a thread of its own, so it works on the piece alone and touches nothing of the packer. A
// packed_length of 0 reports failure, as even empty data packs to more than nothing.
StreamPacker::Piece StreamPacker::packed(Piece piece)
{
    constexpr int fastest = 1;
    piece.packed_length = 0;
    piece.check = Kt2CRC32(0, piece.plain);
    z_stream stream {};
    if (deflateInit2(&stream, fastest, Z_DEFLATED, no_head, memory_level, Z_DEFAULT_STRATEGY) != Z_OK)
        return piece;
    // With deflateBound's room a single call with Z_FINISH is enough. The vector never shrinks, so
    // a piece that serves again needn't be filled anew.
    piece.packed.resize(
        std::max<std::size_t>(piece.packed.size(), deflateBound(&stream, piece.plain.size())));
    stream.next_in = bytes_of(piece.plain);
    stream.avail_in = static_cast<uInt>(piece.plain.size());
    stream.next_out = bytes_of(piece.packed);
    stream.avail_out = static_cast<uInt>(piece.packed.size());
    if (deflate(&stream, Z_FINISH) == Z_STREAM_END)
        piece.packed_length = piece.packed.size() - stream.avail_out;
    deflateEnd(&stream);
    return piece;
}

StreamPacker::StreamPacker(Sink to)
    : sink(std::move(to))
{
}

// Cuts the data at each full piece of 1,048,576 bytes. Of 2,500,000 bytes, two pieces are packed
// and 402,848 bytes wait for more data or for finish().
Result StreamPacker::append(std::span<const std::byte> data)
{
    while (handed_on.ok() && !data.empty()) {
        piece.plain.reserve(piece_length);
        const auto next = data.first(std::min(data.size(), piece_length - piece.plain.size()));
        piece.plain.insert(piece.plain.end(), next.begin(), next.end());
        data = data.subspan(next.size());
        if (piece.plain.size() == piece_length)
            pack_piece();
    }
    return handed_on;
}

Result StreamPacker::finish()
{
    if (!piece.plain.empty())
        pack_piece();
    return hand_on(0);
}

void StreamPacker::pack_piece()
{
    // The explicit policy starts the work now; the default one might put it off until get().
    waiting.push_back(std::async(std::launch::async, packed, std::exchange(piece, {})));
    // Limits how much lies in memory: with 8 cores the ninth piece waits for the first to be done.
    // If the number of cores is unknown it is 0, and each piece is waited for.
    ignore(hand_on(std::thread::hardware_concurrency()), "it stays for the next answer");
    if (!handed.empty()) {
        piece = std::move(handed.back());
        handed.pop_back();
        piece.plain.clear();
    }
}

// Takes results from the front only, so the sink gets them in order even if a later piece is ready
// first.
Result StreamPacker::hand_on(std::size_t most_waiting)
{
    while (waiting.size() > most_waiting) {
        const Piece& next = handed.emplace_back(waiting.front().get());
        waiting.pop_front();
        // Joins two checksums from the length of the second part alone, without reading the data
        // again.
        checked = static_cast<std::uint32_t>(
            ::crc32_combine(checked, next.check, static_cast<z_off_t>(next.plain.size())));
        // After an error the remaining pieces are still waited for, but the sink isn't called any
        // more.
        if (handed_on.ok())
            handed_on = next.packed_length == 0 ? Result(out_of_memory)
                                                : sink(std::span(next.packed).first(next.packed_length));
    }
    return handed_on;
}
