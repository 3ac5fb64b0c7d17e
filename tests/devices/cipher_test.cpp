/*
 * Checks the cipher in two layers: single blocks of 8 bytes against a published result, then whole
 * buffers of different lengths. Both go there and back, because a mistake made alike in the two
 * directions would show only against the published value.
 */
#include "kt4/devices/cipher.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

using Bytes = std::vector<std::byte>;

TEST(Cipher, agrees_with_the_published_values)
{
    const struct {
        CRPKey key;
        std::uint8_t plain[8];
        std::uint8_t enciphered[8];
    } cases[] = {
        {{}, {}, {0x41, 0xEA, 0x3A, 0x0A, 0x94, 0xBA, 0xA9, 0x40}},
    };
    for (const auto& c : cases) {
        Bytes block(8);
        std::ranges::transform(c.plain, block.begin(), [](std::uint8_t b) { return std::byte {b}; });
        const Bytes plain = block;
        CRP_TEAencipher(block.data(), c.key, 32);
        EXPECT_TRUE(std::ranges::equal(
            block, c.enciphered, {}, [](std::byte b) { return std::to_integer<std::uint8_t>(b); }));
        CRP_TEAdecipher(block.data(), c.key, 32);
        EXPECT_EQ(block, plain);
    }
}

TEST(Cipher, every_length_comes_back)
{
    CRPKey key;
    CRPSetKey(key, "Chiave di prova, lunga");
    // The key's words take the text high byte first: "Chia" is 43 68 69 61.
    EXPECT_EQ(key[0], 0x43686961u);
    // A fixed seed gives the same bytes on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (const int count : {8, 8 | cipher::whole_blocks})
        for (std::int32_t length = 0; length < 40; ++length) {
            // Rounds up to whole blocks: 13 becomes 20 / 8 * 8 = 16. With whole_blocks the answer
            // is 16, without it 13.
            const std::int32_t room = (length + 7) / 8 * 8;
            const std::int32_t expected = count & cipher::whole_blocks ? room : length;
            Bytes plain(static_cast<std::size_t>(room));
            std::generate_n(plain.begin(), length, [&] { return static_cast<std::byte>(random()); });
            Bytes beside(plain.size());
            Bytes in_place = plain;
            EXPECT_EQ(CRPEncipher(beside.data(), plain.data(), length, key, count), expected);
            // Without a target the work is done in place and has to give the same bytes as with a
            // separate one.
            EXPECT_EQ(CRPEncipher(nullptr, in_place.data(), length, key, count), expected);
            EXPECT_EQ(in_place, beside) << length;
            EXPECT_TRUE(length == 0 || in_place != plain);
            EXPECT_EQ(CRPDecipher(nullptr, length, in_place.data(), key, count), expected);
            // Only the first length bytes are compared, as the rest of the last block is just
            // room.
            in_place.resize(static_cast<std::size_t>(length));
            plain.resize(static_cast<std::size_t>(length));
            EXPECT_EQ(in_place, plain) << length;
        }
}
