// Lines in the archive's journal for steps that somebody may want to follow later.
#pragma once

#include "database/client.h"
#include "kt4/base/text.h"

namespace norvo {

enum class Outcome : std::uint32_t { done = 0x8000000, failed = 0x80000000 };

// `code` is that of an entry of a table, of two characters.
inline void note_in_journal(
    Code action, Outcome outcome, std::int32_t value, std::string_view code, std::int32_t detail)
{
    std::string own = from_utf8(code);
    own.resize(2, ' ');
    const auto as_number = static_cast<std::int16_t>(
        static_cast<std::uint8_t>(own[0]) << 8 | static_cast<std::uint8_t>(own[1]));
    ignore(ZRTAdd2Journal(action, static_cast<std::int32_t>(outcome), value, as_number, detail, {}),
        "the journal tells what happened, and changes nothing of it");
}

}
