// The keys that windows of all kinds understand in the same way.
#pragma once

#include "kt4/base/text.h"
#include "kt4/platform/desktop.h"

#include <string_view>

inline bool is_with_command(const platform::Event& event)
{
    return event.modifiers & platform::modifier::command;
}

// The caller's letter may be small or capital, but the event's is compared with the capital alone.
// The -1 counts as true, which key_is_goaway relies on.
inline int key_is_cmd_char(const platform::Event& event, char letter)  // -1: yes
{
    return is_with_command(event) && event.letter == static_cast<char32_t>(kt2toupper(letter)) ? -1 : 0;
}
inline bool key_is_goaway(const platform::Event& event)
{
    return event.key == platform::Key::escape || key_is_cmd_char(event, 'W');
}

inline constexpr int up_arrow = 30;
inline constexpr int down_arrow = 31;
// One of these, or 0.
inline int key_is_arrow(const platform::Event& event, unsigned modifier)
{
    // One matching bit is enough: other modifiers held at the same time don't prevent the arrow
    // from counting.
    if (!(event.modifiers & modifier))
        return 0;
    return event.key == platform::Key::up ? up_arrow : event.key == platform::Key::down ? down_arrow : 0;
}
inline int key_is_cmd_arrow(const platform::Event& event)
{
    return key_is_arrow(event, platform::modifier::command);
}
inline int key_is_shift_arrow(const platform::Event& event)
{
    return key_is_arrow(event, platform::modifier::shift);
}

// Ctrl with 1, 2, 3, 5 and 6 are 1 to 5.
inline int is_cmd_number(const platform::Event& event)
{
    static constexpr std::string_view numbers = "12356";
    const auto place = numbers.find(static_cast<char>(event.letter));
    // The place in the string counts, not the digit: Ctrl with 5 is found at place 3 and gives 4,
    // while 4 isn't found and gives 0.
    return is_with_command(event) && event.letter && place != numbers.npos ? static_cast<int>(place) + 1 : 0;
}
