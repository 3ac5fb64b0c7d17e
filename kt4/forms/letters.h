// Letters typed one after the other belong together, to find a text by its beginning; a pause begins anew.
// After letters that find nothing a short one does: whoever types on at once hasn't seen it yet.
#pragma once

#include "kt4/platform/desktop.h"

#include <string>
#include <string_view>

namespace forms {

class Letters {
public:
    const std::string& add(std::string_view typed)
    {
        if (empty())
            letters.clear();
        note_key();
        return letters += typed;
    }
    bool take_back()  // the last one; false: none is still being looked for
    {
        if (letters.empty() || (empty() && !found_nothing))
            return false;
        while (letters.size() > 1 && (letters.back() & 0xC0) == 0x80)  // the rest of a character
            letters.pop_back();
        letters.pop_back();
        note_key();
        return true;
    }
    void refuse() { found_nothing = true; }
    void clear() { letters.clear(); }
    const std::string& text() const { return letters; }
    bool empty() const
    {
        const std::uint32_t pause = found_nothing ? 30 : 90;  // ticks: half a second, or one and a half
        return letters.empty() || platform::ticks() - last > pause;
    }

private:
    void note_key()
    {
        last = platform::ticks();
        found_nothing = false;
    }

    std::string letters;
    std::uint32_t last = 0;
    bool found_nothing = false;
};

}
