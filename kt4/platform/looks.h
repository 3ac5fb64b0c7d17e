// What a drawing changes for itself and puts back: the font and the colours, or the whole port.
#pragma once

#include "kt4/platform/program_fonts.h"
#include "kt4/platform/shapes.h"

struct Look {
    Font font;
    Colour ink;
    Colour ground;
    bool operator==(const Look&) const = default;
};

inline Look Kt2GetLook()
{
    return {SaveFont(), WPU_GetForeColor(), WPU_GetBackColor()};
}
inline void Kt2SetLook(const Look& look)
{
    RestoreFont(look.font);
    WPU_SetForeColor(look.ink);
    WPU_SetBackColor(look.ground);
}
inline void Kt2OpenLook(Look& saved, const FontDescription& font, Colour ink, Colour ground)
{
    saved = Kt2GetLook();
    Kt2SetLook({saved.font, ink, ground});
    WPU_NewFontIndirect(font);
}
inline void Kt2CloseLook(const Look& saved)
{
    Kt2SetLook(saved);
}

struct SavedEnvironment {
    SavedPort port;
    SavedPen pen;
    Font font;
};

// Draws in this window until RestoreEnv.
inline void SaveEnv(Window* window, SavedEnvironment& saved)
{
    saved.pen = SavePen();
    saved.font = SaveFont();
    WPU_SetNewStdDC(window, &saved.port);
}
inline void RestoreEnv(const SavedEnvironment& saved)
{
    WPU_RestoreOldStdDC(saved.port);
    RestorePen(saved.pen);
    RestoreFont(saved.font);
}
