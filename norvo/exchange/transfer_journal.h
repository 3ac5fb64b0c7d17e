// Lines of the archive's journal about files that travel.
#pragma once

#include "database/client.h"
#include "kt4/base/text.h"

namespace norvo {

inline void note_transfer(Code action, Code step, int number, std::int32_t result, std::string_view text)
{
    ignore(ZRTAdd2Journal(action, static_cast<std::int32_t>(step), number, result, 0, from_utf8(text)),
        "the files count, not their mark");
}

}
