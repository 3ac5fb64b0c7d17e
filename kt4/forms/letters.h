// Letters typed one after the other belong together, to find a text by its beginning; a pause begins anew.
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
        last = platform::ticks();
        return letters += typed;
    }
    bool empty() const
    {
        constexpr std::uint32_t pause = 90;  // ticks
        return letters.empty() || platform::ticks() - last > pause;
    }
    void clear() { letters.clear(); }

private:
    std::string letters;
    std::uint32_t last = 0;
};

}
