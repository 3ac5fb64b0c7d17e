#include "norvo/exchange/books/digest.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <vector>

// ---- The block cipher: Blowfish's sixteen rounds under a key schedule of our own

namespace {

struct KeySchedule {
    std::array<std::uint32_t, 18> round {};
    std::array<std::array<std::uint32_t, 256>, 4> table {};
};

// The words follow from one number that never changes: every digest rests on it.
constexpr KeySchedule make_key_schedule()
{
    std::uint64_t state = 0x4E6F72766F;
    const auto next_word = [&] {
        state += 0x9E3779B97F4A7C15;
        std::uint64_t mixed = (state ^ (state >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return static_cast<std::uint32_t>((mixed ^ (mixed >> 31)) >> 32);
    };
    KeySchedule keys;
    for (std::uint32_t& word : keys.round)
        word = next_word();
    for (auto& table : keys.table)
        for (std::uint32_t& word : table)
            word = next_word();
    return keys;
}

constexpr KeySchedule keys = make_key_schedule();

}

static std::uint32_t F(std::uint32_t x)
{
    const auto& [a, b, c, d] = keys.table;
    return ((a[x >> 24] + b[x >> 16 & 0xFF]) ^ c[x >> 8 & 0xFF]) + d[x & 0xFF];
}

static std::uint32_t big_word(const std::uint8_t* bytes)
{
    return std::uint32_t {bytes[0]} << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

static void put_big_word(std::uint32_t word, std::uint8_t* bytes)
{
    for (int i = 0; i < 4; ++i)
        bytes[i] = static_cast<std::uint8_t>(word >> (24 - 8 * i));
}

static void encrypt_block(std::uint8_t* block)
{
    std::uint32_t left = big_word(block);
    std::uint32_t right = big_word(block + 4);
    for (std::size_t round = 0; round < 16; ++round) {
        left ^= keys.round[round];
        right ^= F(left);
        std::swap(left, right);
    }
    std::swap(left, right);
    put_big_word(left ^ keys.round[17], block);
    put_big_word(right ^ keys.round[16], block + 4);
}

void Encrypt(std::span<std::uint8_t> buffer)
{
    constexpr std::size_t block = 8;
    constexpr int turns = 3;
    constexpr std::uint8_t step = 0x5B;
    for (; buffer.size() >= block; buffer = buffer.subspan(block))
        encrypt_block(buffer.data());
    std::uint8_t mask = 0;
    for (std::uint8_t& byte : buffer)
        byte = static_cast<std::uint8_t>(std::rotl(byte, turns) ^ (mask += step));
}

// ---- The hash, by RFC 1321

static std::uint32_t little_word(const std::uint8_t* bytes)
{
    return std::uint32_t {bytes[3]} << 24 | bytes[2] << 16 | bytes[1] << 8 | bytes[0];
}

static std::array<std::uint32_t, 64> sines()
{
    std::array<std::uint32_t, 64> words {};
    for (std::size_t i = 0; i < words.size(); ++i)
        words[i]
            = static_cast<std::uint32_t>(std::floor(std::abs(std::sin(static_cast<double>(i + 1))) * 0x1p32));
    return words;
}

static void hash_block(const std::uint8_t* block, std::array<std::uint32_t, 4>& state)
{
    static const std::array<std::uint32_t, 64> added = sines();
    static constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    auto [a, b, c, d] = state;
    for (std::uint32_t i = 0; i < 64; ++i) {
        const std::uint32_t round = i / 16;
        const std::uint32_t mixed = round == 0 ? (b & c) | (~b & d)
            : round == 1                       ? (d & b) | (~d & c)
            : round == 2                       ? b ^ c ^ d
                                               : c ^ (b | ~d);
        constexpr std::uint32_t step[] = {1, 5, 3, 7};
        constexpr std::uint32_t first[] = {0, 1, 5, 0};
        const std::uint32_t word = little_word(block + 4 * ((step[round] * i + first[round]) % 16));
        const std::uint32_t sum = a + mixed + added[i] + word;
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, turns[round][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

std::string MD5(std::span<const std::uint8_t> data)
{
    constexpr std::size_t block = 64;
    std::vector<std::uint8_t> padded(data.begin(), data.end());
    padded.push_back(0x80);
    padded.resize((padded.size() + 8 + block - 1) / block * block);
    for (std::size_t i = 0; i < 8; ++i)
        padded[padded.size() - 8 + i] = static_cast<std::uint8_t>(std::uint64_t {data.size()} * 8 >> (8 * i));
    std::array<std::uint32_t, 4> state {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (std::size_t at = 0; at < padded.size(); at += block)
        hash_block(&padded[at], state);
    std::array<std::uint8_t, 16> digest {};
    for (std::size_t i = 0; i < digest.size(); ++i)
        digest[i] = static_cast<std::uint8_t>(state[i / 4] >> (8 * (i % 4)));
    return GetHexDump(digest);
}

std::string GetHexDump(std::span<const std::uint8_t> data)
{
    constexpr char digits[] = "0123456789ABCDEF";
    std::string text;
    for (const std::uint8_t byte : data) {
        text += digits[byte >> 4];
        text += digits[byte & 0xF];
    }
    return text;
}

// ---- The password field

std::uint32_t GetCheckSum(std::string_view text)
{
    const std::string closed = std::string(text) + '\0';
    std::uint32_t sum = 0;
    auto add = [&, at = std::size_t {0}](std::size_t bytes) mutable {
        for (std::size_t i = 0; i < bytes; ++i)
            sum += std::uint32_t {static_cast<std::uint8_t>(closed[at + i])} << (8 * i);
        at += bytes;
    };
    if (closed.size() % 2 == 1)
        add(1);
    if (closed.size() % 4 >= 2)
        add(2);
    for (std::size_t words = closed.size() / 4; words > 0; --words)
        add(4);
    return sum;
}

std::string GetPassword(std::string_view text)
{
    text = text.substr(0, std::min(text.find('\0'), text.find_last_not_of(' ') + 1));
    std::vector<std::uint8_t> buffer(text.begin(), text.end());
    buffer.push_back(0);
    const std::uint32_t sum = GetCheckSum(text);
    for (int i = 0; i < 4; ++i)
        buffer.push_back(static_cast<std::uint8_t>(sum >> (8 * i)));
    Encrypt(buffer);
    return MD5(buffer);
}
