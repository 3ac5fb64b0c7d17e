/*
 * Reads and writes the values of a record's fields as raw bytes, for the typed records of the
 * header. Numbers go through word() and put_word(), which end in put_bytes(); texts are converted,
 * cut to the field and filled with blanks.
 */
#include "rules/record.h"

#include "kt4/base/exception.h"
#include "kt4/base/record.h"
#include "kt4/base/text.h"

#include <cstring>

namespace stored {

void outside_record()
{
    // Mustn't return: the caller would go on to make a span past the record's end.
    Kt2ExcLeave(outside_range, static_cast<std::int32_t>(id("RCRD")));
}

std::string_view characters(ConstPlace place)
{
    // The result points into the record, so it lasts no longer than those bytes.
    std::string_view text(reinterpret_cast<const char*>(place.data()), place.size());
    while (!text.empty() && (text.back() == ' ' || text.back() == '\0'))
        text.remove_suffix(1);
    return text;
}

std::string text(ConstPlace place)
{
    return to_utf8(characters(place));
}

void put_text(Place place, std::string_view text)
{
    put_characters(place, from_utf8(text));
}

void put_characters(Place place, std::string_view characters)
{
    const std::size_t length = std::min(place.size(), characters.size());
    put_bytes(place.first(length), std::as_bytes(std::span(characters.substr(0, length))));
    std::ranges::fill(place.subspan(length), std::byte(' '));
}

std::uint32_t word(ConstPlace place)
{
    std::uint32_t value = 0;
    if (place.size() >= sizeof value)
        std::memcpy(&value, place.data(), sizeof value);
    else
        std::ranges::copy(place, reinterpret_cast<std::byte*>(&value));
    // A shorter field fills the low bytes, as the machine is little-endian: 34 12 reads as 0x1234.
    return value;
}

void put_word(Place place, std::uint32_t word)
{
    put_bytes(place, std::as_bytes(std::span(&word, 1)));
}

void put_bits(Place place, std::uint32_t mask, bool on)
{
    put_word(place, on ? word(place) | mask : word(place) & ~mask);
}

static int bits_of(ConstPlace place)
{
    // Held between 1 and 4 bytes, so that number() never shifts by the full 32 bits, even for an
    // empty place.
    return 8 * static_cast<int>(std::clamp<std::size_t>(place.size(), 1, 4));
}

std::int32_t number(ConstPlace place)
{
    const int unused = 32 - bits_of(place);
    // Shifting up and back spreads the sign: FFFE in two bytes becomes -2.
    return static_cast<std::int32_t>(word(place) << unused) >> unused;
}

void put_number(Place place, std::int64_t number)
{
    // Two bytes hold -32768 to 32767, so 40000 is stored as 32767 instead of wrapping round to a
    // negative.
    const std::int64_t limit = std::int64_t {1} << (bits_of(place) - 1);
    put_word(place, static_cast<std::uint32_t>(std::clamp(number, -limit, limit - 1)));
}

void put_bytes(Place place, ConstPlace bytes)
{
    const std::size_t common = std::min(place.size(), bytes.size());
    // memmove(), as both may lie in the same record; an empty span may have no address to give it.
    if (common > 0)
        std::memmove(place.data(), bytes.data(), common);
    std::ranges::fill(place.subspan(common), std::byte {});
}

void blank(Place record, std::span<const Extent> texts)
{
    std::ranges::fill(record, std::byte {});
    for (const Extent& text : texts) {
        // An extent past the end of a shorter record is cut, since subspan() must not start beyond
        // it.
        const Place rest = record.subspan(std::min<std::size_t>(text.offset, record.size()));
        std::fill_n(rest.begin(), std::min<std::size_t>(text.length, rest.size()), std::byte {' '});
    }
}

bool is_blank(ConstPlace place, std::uint16_t type)
{
    if (item_type::is_text(type))
        return characters(place).empty();
    // A figure is judged by its value, not by its bytes.
    if (type == item_type::fixed)
        return rules::Dec(place).sign() == 0;
    return std::ranges::all_of(place, [](std::byte byte) { return byte == std::byte {}; });
}

}
