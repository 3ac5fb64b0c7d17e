// The word of marks in the header of every stored record.
#pragma once

#include "database/archive.h"
#include "kt4/base/memory.h"

#include <cstddef>
#include <cstdint>
#include <span>

namespace database {

enum class Mark : std::uint16_t {
    has_notes = 0x8000,
    greyed = 0x4000,            // deleted, but others still need it
    password_is_token = 0x2000  // of a user: what the database shows in place of his password
};

inline constexpr std::size_t marks_offset = 10;

inline bool is_marked(std::span<const std::byte> record, Mark mark)
{
    return load_little<std::uint16_t>(&record[marks_offset]) & static_cast<std::uint16_t>(mark);
}

// The card stays, marked, while others need it.
inline bool is_deleted(const Archive& archive, std::span<const std::byte> record)
{
    return has_card_header(archive) && is_marked(record, Mark::greyed);
}

inline void set_mark(std::span<std::byte> record, Mark mark, bool present)
{
    const auto bit = static_cast<std::uint16_t>(mark);
    const auto others = load_little<std::uint16_t>(&record[marks_offset]) & ~bit;
    store_little<std::uint16_t>(
        &record[marks_offset], static_cast<std::uint16_t>(present ? others | bit : others));
}

}
