// The few colours of the desk and of the frames around its windows. The look of what lies inside them begins
// with these and adds its own.
#pragma once

#include "kt4/platform/desktop.h"

namespace platform {

struct FrameColours {
    Colour desk = 0xFFDDE3EA;
    Colour veil = 0x2A1B2631;  // over what waits for a modal window
    Colour window = 0xFFFFFFFF;
    Colour back_title = 0xFFF5F7F9;
    Colour accent = 0xFF1F62C9;
    Colour accent_soft = 0xFFDBE8FB;
    Colour border = 0xFF97A2AC;
    Colour back_border = 0xFFA9B5C1;
    Colour text = 0xFF1B2631;
    Colour muted = 0xFF66727E;
    Colour label = 0xFF52606D;
    Colour line = 0xFFD9E0E7;
    Colour selected_text = 0xFFB9D4F8;
};

inline constexpr FrameColours colours;

}
