// Records in memory: what fields they have, and their values as text for screens and edit fields.
//
// A list of items describes a record; an image binds the list to the record's bytes. Forms edit images,
// prints and exports read them.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace item_type {
inline constexpr std::uint16_t text = 0;        // filled with blanks
inline constexpr std::uint16_t integer = 3;     // signed, any length
inline constexpr std::uint16_t date = 5;        // day number, 2 bytes, 0 = none
inline constexpr std::uint16_t time = 7;        // milliseconds, 4 bytes, -1 = none
inline constexpr std::uint16_t characters = 8;  // shown through the program's own conversions
inline constexpr std::uint16_t raw = 9;         // the same, for numbers
inline constexpr std::uint16_t fixed = 11;      // fixed decimal, any length
inline constexpr std::uint16_t group = 0x8000;  // the other bits count the members that follow
inline constexpr std::uint16_t code_mask = 0x3FFF;

constexpr bool is_text(std::int32_t type)
{
    return type == text || type == characters;
}
}

// Stored as it stands, 12 bytes.
struct Kt2DataItem {
    Code id = 0;
    std::uint16_t type = 0;
    std::uint16_t length = 0;  // of one value, or of one repetition of a group
    std::uint16_t offset = 0;  // in the record; of a member, in its group
    std::uint16_t repeat = 1;
};
static_assert(sizeof(Kt2DataItem) == 12);

struct Kt2Image {
    std::span<const Kt2DataItem> items;
    std::span<std::byte> data;
};

// How a value is shown; the bits are those of the stored display word.
using Kt2DisplayItem = std::uint32_t;

namespace display {
inline constexpr Kt2DisplayItem width_mask = 0xFF;
inline constexpr Kt2DisplayItem alignment_mask = 0x300;
inline constexpr Kt2DisplayItem right = 0x100;
inline constexpr Kt2DisplayItem separators = 0x400;
inline constexpr Kt2DisplayItem long_form = 0x800;  // four-digit years, seconds, D and A for signs
inline constexpr Kt2DisplayItem sign = 0x1000;
inline constexpr Kt2DisplayItem zero_fill = 0x2000;
inline constexpr Kt2DisplayItem no_last_zeros = 0x4000;  // among the decimals: 4 and 2,5
inline constexpr Kt2DisplayItem show_zero = 0x8000;
inline constexpr int decimals_shift = 16;    // 4 bits
inline constexpr int conversion_shift = 16;  // of characters and raw bytes: the program's conversion
inline constexpr Kt2DisplayItem first_class = 1u << 28;  // then 27 to 23: decimals by the locale's class
inline constexpr Kt2DisplayItem typed_decimals = 1u << 29;
inline constexpr Kt2DisplayItem fit_decimals = 1u << 30;
inline constexpr Kt2DisplayItem round = 1u << 31;
}

// ---- Finding items. A key is a field's id, or its place in the list from 1. Answers the place, or
// not_found.

std::int32_t SearchKt2DataItem(const Kt2Image& image, Code key, Kt2DataItem* item);
std::int32_t SubSearchKt2DataItem(std::span<const Kt2DataItem> items, Code key, Kt2DataItem* item);
// Along a path: group, repetition, field, repetition. Offsets of members grow by their repetition.
std::int32_t SearchKt2DataItemEx(
    const Kt2Image& image, std::span<const std::int32_t> path, Kt2DataItem* item);
std::int32_t SearchKt2DataItemExAlt(
    std::span<const Kt2DataItem> items, std::span<const std::int32_t> path, Kt2DataItem* item);

// Prints count their rows in eight variables, 'A' to 'H'; in a path, dollar_var('B') is the repetition that
// $B holds. Setting answers the value before; another letter is -1.
constexpr std::int32_t dollar_var(char letter)
{
    return -33'554'432 + letter - 'A' + 1;
}
std::int32_t Kt2SetDollarVar(char letter, std::int32_t value);
std::int32_t Kt2GetDollarVar(char letter);

// The bytes of one field; empty when it isn't there.
std::span<std::byte> field_bytes(const Kt2Image& image, Code key);

// ---- Whole images

void ZeroKt2DataItem(std::span<const Kt2DataItem> items, std::span<std::byte> data);
void ZeroKt2Image(const Kt2Image& image);
// Each field of the source goes to the field of the same id, converted where their types differ.
void CopyKt2Image(const Kt2Image& source, const Kt2Image& destination);
std::int32_t CopyKt2ImageRaw(std::span<const std::byte> source, const Kt2Image& image);

// One value on a walk through a record, and the repetition of the group around it.
struct Kt2Visit {
    const Kt2DataItem& item;
    int repetition = 1;
    std::span<std::byte> value;
    const Kt2Visit* group = nullptr;
};
// Calls for every value of every item, groups repetition by repetition. An answer other than 0 ends the walk
// and is answered.
int VisitKt2Image(const Kt2Image& image, const std::function<int(const Kt2Visit&)>& visitor);

// ---- Text and value. Texts are in the program's one-byte characters.

// The text of a value, filled to the width of `shown`; a number that doesn't fit shows as asterisks.
std::string to_display(std::span<const std::byte> value, std::uint16_t type, Kt2DisplayItem shown);
// The plainer text that a person edits: no separators, no fill.
std::string to_edit(std::span<const std::byte> value, std::uint16_t type, Kt2DisplayItem shown);
// Reads an edit text into the value; a refusal leaves the value as it was.
Result from_edit(std::string_view text, std::uint16_t type, Kt2DisplayItem shown, std::span<std::byte> value);

// The same under the names and arguments that the record layer's callers use.
std::int32_t ToString(const void* value, int type, int length, char* out, Kt2DisplayItem shown);
std::int32_t ToEdit(const void* value, int type, int length, char* out, Kt2DisplayItem shown);
Result FromEdit(void* value, int type, int length, char* text, Kt2DisplayItem shown);
std::int32_t DataToDisplay(
    std::span<const Kt2DataItem> items, const void* record, char* out, std::span<const Kt2DisplayItem> shown);

// The program's own conversions of characters and raw bytes, installed at start.
struct CustomConversions {
    std::string (*to_text)(std::span<const std::byte> value, int type, int width, int conversion, int flags)
        = nullptr;
    Result (*from_edit)(
        std::string_view text, int type, int conversion, int flags, std::span<std::byte> value)
        = nullptr;
};
void install_custom_conversions(const CustomConversions& conversions);
