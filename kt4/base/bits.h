// Maps of bits, kept in arrays of words. Bit 0 is the lowest of the first word; the caller gives the map
// room.
#pragma once

#include <bit>
#include <concepts>
#include <cstdint>

// `bit` must not be negative and must lie within the map. With bytes, bit 10 is in word 1 under
// the mask 4.
template <std::unsigned_integral Word> void set_bit(Word* map, std::int32_t bit)
{
    constexpr int width = sizeof(Word) * 8;
    map[bit / width] |= static_cast<Word>(Word {1} << bit % width);
}

template <std::unsigned_integral Word> void clear_bit(Word* map, std::int32_t bit)
{
    constexpr int width = sizeof(Word) * 8;
    // The complement of a short word is an int with its upper bits set; the cast cuts it back to
    // the word.
    map[bit / width] &= static_cast<Word>(~(Word {1} << bit % width));
}

template <std::unsigned_integral Word> int test_bit(const Word* map, std::int32_t bit)
{
    constexpr int width = sizeof(Word) * 8;
    // Shifts the bit down to the lowest place, so that the answer is 0 or 1 and not the mask.
    return map[bit / width] >> bit % width & 1;
}

// The lowest bit of that kind, or -1.
template <std::unsigned_integral Word> int find_one(Word word)
{
    // Zero needs its own case, because the library would answer with the width of the word.
    return word == 0 ? -1 : std::countr_zero(word);
}

template <std::unsigned_integral Word> int find_zero(Word word)
{
    // Without the cast a full byte would turn into a negative int and not into 0, which stands for
    // "none clear".
    return find_one(static_cast<Word>(~word));
}

// The lowest bit below `count` that is set, or with wanted 0 the lowest clear one, or -1.
template <std::unsigned_integral Word>
std::int32_t search_bit(const Word* map, std::int32_t count, int wanted)
{
    constexpr int width = sizeof(Word) * 8;
    for (std::int32_t at = 0; at < count; at += width) {
        const int found = wanted ? find_one(map[at / width]) : find_zero(map[at / width]);
        // The last word is read whole, even beyond `count`. With bytes and a count of 10, a first
        // hit at bit 3 of word 1 would be bit 11, so the answer is -1; no later word is left to
        // look at.
        if (found >= 0)
            return at + found < count ? at + found : -1;
    }
    return -1;
}

// Each name fixes the width of the word, and the caller must keep to one width for a map.
inline constexpr auto Kt2BitSet = set_bit<std::uint8_t>;
inline constexpr auto Kt2BitSet16 = set_bit<std::uint16_t>;
inline constexpr auto Kt2BitSet32 = set_bit<std::uint32_t>;
inline constexpr auto Kt2BitClear = clear_bit<std::uint8_t>;
inline constexpr auto Kt2BitClear16 = clear_bit<std::uint16_t>;
inline constexpr auto Kt2BitClear32 = clear_bit<std::uint32_t>;
inline constexpr auto Kt2BitTest = test_bit<std::uint8_t>;
inline constexpr auto Kt2BitTest16 = test_bit<std::uint16_t>;
inline constexpr auto Kt2BitTest32 = test_bit<std::uint32_t>;
inline constexpr auto Kt2BitSearch = search_bit<std::uint8_t>;
inline constexpr auto Kt2BitSearch16 = search_bit<std::uint16_t>;
inline constexpr auto Kt2BitSearch32 = search_bit<std::uint32_t>;
inline constexpr auto Kt2Bit8FindOne = find_one<std::uint8_t>;
inline constexpr auto Kt2Bit16FindOne = find_one<std::uint16_t>;
inline constexpr auto Kt2Bit32FindOne = find_one<std::uint32_t>;
inline constexpr auto Kt2Bit8FindZero = find_zero<std::uint8_t>;
inline constexpr auto Kt2Bit16FindZero = find_zero<std::uint16_t>;
inline constexpr auto Kt2Bit32FindZero = find_zero<std::uint32_t>;
