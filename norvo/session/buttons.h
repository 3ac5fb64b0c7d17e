// The buttons of a group, counted from 1, as WMMessage::hilite wants them: one bit each.
#pragma once

#include <cstdint>

namespace norvo {

constexpr std::uint32_t button_bit(int button, bool possible = true)
{
    return possible ? 1u << (button - 1) : 0;
}

}
