// The program's own names for fonts, each with a font of the machine behind it, and the font of the current
// port. Prints and labels name their fonts so; windows take theirs from the look.
#pragma once

#include "kt4/platform/port.h"

#include <cstdint>
#include <string>
#include <string_view>

using platform::Font;

// ---- The table: 40 slots, the last eight free for the program

int WPU_FontFromWPUName(std::string_view name);  // -1 = none; capitals don't count
int WPU_FontFromLocalName(std::string_view name);
std::string WPU_FontName(int slot);       // empty outside the table
std::string WPU_FontLocalName(int slot);  // outside the table that of the first slot
int font_slot_size(int slot);             // 0 = it has none of its own
// An empty name leaves what is there. False: no such slot.
bool WPU_SetFontNames(int slot, std::string_view name, std::string_view local_name);
int WPU_MacFontNumber(int slot);  // its family, see platform::Font

inline bool WPU_font_name_exists(std::string_view local_name)
{
    return platform::font_is_installed(local_name);
}

// ---- The current font

struct FontDescription {
    static constexpr int as_it_is = 255;  // a slot without a name, or nothing to change
    static constexpr int same_size = -1;

    int slot = as_it_is;
    int face = as_it_is;   // platform::font_style
    int size = same_size;  // 0 = the slot's own
    bool operator==(const FontDescription&) const = default;
};

FontDescription WPU_GetCurrentFont();
void WPU_NewFontIndirect(const FontDescription& font);

inline Font SaveFont()
{
    return platform::port().font;
}
inline void RestoreFont(const Font& saved)
{
    platform::port().font = saved;
}
inline void WPU_OpenFont(Font& saved, const FontDescription& font)
{
    saved = SaveFont();
    WPU_NewFontIndirect(font);
}
inline void WPU_CloseFont(const Font& saved)
{
    RestoreFont(saved);
}

struct FontInfo {
    double ascent = 0;
    double descent = 0;
    double leading = 0;
    double widest = 0;
    double line_height() const { return ascent + descent + leading; }
};
FontInfo WPU_GetFontInfo();
