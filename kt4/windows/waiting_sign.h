// Says what a call waits for. None of the program's own code runs meanwhile, so it may come up in the middle
// of anything. Clicks and commands go to the sign and vanish with it. Who types on without looking loses
// nothing: that arrives afterwards, unless he gives up.
#pragma once

#include "kt4/platform/desktop.h"

namespace windows {

class WaitingSign {
public:
    WaitingSign(std::string_view text, std::string_view note);
    ~WaitingSign();
    WaitingSign(const WaitingSign&) = delete;
    WaitingSign& operator=(const WaitingSign&) = delete;

    // Keeps the screen alive: to be asked again and again. True once the user has pressed Escape or the
    // button.
    bool is_given_up();

private:
    const platform::Cursor cursor = platform::shown_cursor();
    std::unique_ptr<platform::Window> window;
    std::vector<platform::Event> typed;
    bool given_up = false;
};

}
