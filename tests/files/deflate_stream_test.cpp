/*
 * Writes content through streams, reads it back and compares. One helper makes content that packs
 * well in some places and badly in others, another drains a stream and keeps both the content and
 * the last answer. The tests go through wrong modes, many different lengths, several streams one
 * behind the other in a file, cut and altered files, and an output that refuses its data.
 */
#include "kt4/files/deflate_stream.h"

#include "kt4/files/replace.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <random>
#include <zlib.h>

namespace {

using Bytes = std::vector<std::byte>;

// The first 700 of each 1000 bytes repeat the number of their block and the other 300 are noise:
// byte 2500 is 2, byte 2800 is random. The fixed seed gives the same bytes each time.
Bytes sample(std::size_t length)
{
    std::mt19937 random(3);
    Bytes bytes(length);
    for (std::size_t i = 0; i < length; ++i)
        bytes[i] = static_cast<std::byte>(i % 1000 < 700 ? i / 1000 : random());
    return bytes;
}

struct ReadBack {
    Bytes content;
    std::int32_t answer = 0;  // the last one
};

// Reads pieces until the answer is 0 for the end or negative for an error, and keeps what came
// before it. A start other than 0 skips a head in front of the stream, so the position has to be
// set before the first read.
ReadBack read_back(const std::string& path, int mode, std::int64_t from = 0)
{
    ReadBack back;
    SQFStream stream = SQFOpen(path, mode);
    EXPECT_TRUE(stream);
    EXPECT_GE(FASetPos(SQFFileHandle(stream), From::start, from), 0);
    Bytes piece(51'200);
    while ((back.answer = SQFRead(stream, piece)) > 0)
        back.content.insert(back.content.end(), piece.begin(), piece.begin() + back.answer);
    // The last answer has to stay: another read repeats it, and closing gives it as well.
    EXPECT_EQ(SQFRead(stream, piece), back.answer);
    EXPECT_EQ(SQFClose(stream), back.answer);
    return back;
}

}

TEST(DeflateStream, gives_back_what_was_written)
{
    Scratch scratch;
    const std::string path = scratch / "stream";
    // Length 0 makes a stream without content; length 1 makes middle 0, so that the first write is
    // empty.
    for (const std::size_t length : {0, 1, 65'536, 900'000})
        for (const int mode : {0, stream_mode::plain}) {
            const Bytes content = sample(length);
            SQFStream stream = SQFOpen(path, stream_mode::write | mode);
            ASSERT_TRUE(stream);
            const auto middle = length / 3;
            EXPECT_EQ(SQFWrite(stream, std::span(content).first(middle)), middle);
            // A flush between the two writes must not look like the end when the stream is read.
            EXPECT_EQ(SQFFlush(stream, Z_SYNC_FLUSH), 0);
            EXPECT_EQ(SQFWrite(stream, std::span(content).subspan(middle)), length - middle);
            Bytes one(1);
            // The refused read must not spoil the stream, which still closes with 0 and reads back
            // whole.
            EXPECT_EQ(SQFRead(stream, one), stream_error::wrong_mode);
            EXPECT_EQ(SQFClose(stream), 0);
            EXPECT_EQ(SQFClose(stream), stream_error::wrong_mode);
            const ReadBack back = read_back(path, stream_mode::read | mode);
            EXPECT_EQ(back.answer, 0);
            EXPECT_TRUE(back.content == content) << length;
        }
    EXPECT_FALSE(SQFOpen(scratch / "none/stream", stream_mode::write));
    EXPECT_FALSE(SQFOpen(scratch / "none", stream_mode::read));
    const SQFStream reader = SQFOpen(path, stream_mode::read);
    EXPECT_EQ(SQFWrite(reader, Bytes(1)), stream_error::wrong_mode);
    EXPECT_EQ(SQFFlush(reader, Z_FINISH), stream_error::wrong_mode);
}

TEST(DeflateStream, has_its_end_whatever_fills_a_buffer)
{
    Scratch scratch;
    const std::string path = scratch / "stream";
    std::mt19937 random(11);
    Bytes noise(300'000);
    std::ranges::generate(noise, [&] { return static_cast<std::byte>(random() % 40); });
    for (int i = 0; i < 120; ++i) {
        // The length is at most 299,999 and so stays within the noise. Changing lengths let the
        // end of the packed data fall at many different places of a buffer.
        const auto content = std::span(noise).first(60'000 + random() % 240'000);
        SQFStream stream = SQFOpen(path, stream_mode::write);
        EXPECT_EQ(SQFWrite(stream, content), std::ssize(content));
        ASSERT_EQ(SQFClose(stream), 0);
        ASSERT_TRUE(std::ranges::equal(read_back(path, stream_mode::read).content, content))
            << content.size();
    }
    SQFStream stream = SQFOpen(path, stream_mode::write, 1);
    EXPECT_EQ(SQFWrite(stream, Bytes(1000)), 1000);
    EXPECT_EQ(SQFClose(stream), 0);
    stream = SQFOpen(path, stream_mode::read);
    Bytes piece(100);
    // Ten pieces use up the 1000 bytes exactly, so the tenth read is still full and only the
    // eleventh tells the end.
    for (int i = 0; i <= 10; ++i)
        EXPECT_EQ(SQFRead(stream, piece), i < 10 ? 100 : 0) << i;
}

TEST(DeflateStream, several_streams_follow_each_other_and_a_cut_one_is_damaged)
{
    Scratch scratch;
    const std::string path = scratch / "stream";
    // Five streams of 1 MiB and a sixth with the last 77 bytes.
    const Bytes content = sample((5 << 20) + 77);
    Bytes packed(10);  // somebody's head
    std::vector<std::size_t> ends;
    StreamPacker packer([&](std::span<const std::byte> piece) {
        packed.insert(packed.end(), piece.begin(), piece.end());
        // Each call brings one whole stream, so these are the places in the file where streams
        // end.
        ends.push_back(packed.size());
        return Result(0);
    });
    // Portions of 300,000 do not divide 1 MiB, so the packer has to carry data across the borders
    // of its streams.
    for (std::size_t place = 0; place < content.size(); place += 300'000)
        ASSERT_EQ(packer.append(std::span(content).subspan(
                      place, std::min<std::size_t>(300'000, content.size() - place))),
            0);
    ASSERT_EQ(packer.finish(), 0);
    ASSERT_EQ(ends.size(), 6u);
    ASSERT_GE(replace_file(path, packed), 0);
    EXPECT_TRUE(read_back(path, stream_mode::several, 10).content == content);
    // Without several, reading ends after the first stream.
    EXPECT_EQ(read_back(path, stream_mode::read, 10).content.size(), 1u << 20);

    // The cuts leave one byte of the first stream, all but its last byte, one byte of the second
    // stream, a part of the fifth, and all but the last byte of the sixth.
    for (const std::size_t length :
        {std::size_t {11}, ends[0] - 1, ends[0] + 1, ends[3] + 5'000, ends[5] - 1}) {
        ASSERT_GE(replace_file(path, std::span(packed).first(length)), 0);
        const ReadBack cut = read_back(path, stream_mode::several, 10);
        EXPECT_EQ(cut.answer, stream_error::damaged) << length;
        // Streams that lie wholly before the cut must come back in full: a cut at ends[0] + 1
        // leaves one, so at least 1 MiB. The short sixth stream is never among them.
        const auto whole = std::ranges::count_if(ends, [&](std::size_t end) { return end <= length; });
        EXPECT_GE(std::ssize(cut.content), whole << 20) << length;
    }
    packed[ends[1] + 3] ^= std::byte {0xFF};
    ASSERT_GE(replace_file(path, packed), 0);
    const ReadBack damaged = read_back(path, stream_mode::several, 10);
    // Either answer will do: the flipped byte is noticed, or it shows in the content.
    EXPECT_TRUE(damaged.answer == stream_error::damaged || damaged.content != content);
}

TEST(DeflateStream, packing_ends_with_the_first_error)
{
    int taken = 0;
    StreamPacker packer([&](std::span<const std::byte>) { return ++taken < 2 ? 0 : file_error::disk_full; });
    const Bytes piece(1 << 20);
    Result answer;
    // The 40 is only a bound, in case the packer never passes the error on.
    for (int i = 0; i < 40 && answer.ok(); ++i)
        answer = packer.append(piece);
    // finish repeats the error without offering the output another piece, so taken stays at 2.
    EXPECT_EQ(packer.finish(), file_error::disk_full);
    EXPECT_EQ(taken, 2);
}
