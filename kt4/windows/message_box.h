// The plain message box: a text, a picture and one of a few sets of buttons. Questions of the program with
// buttons of their own are its alerts.
#pragma once

#include "kt4/base/format.h"

namespace message_box {
inline constexpr std::uint32_t beeps = 1;
// Buttons; none of them = "OK"
inline constexpr std::uint32_t ok = 2;
inline constexpr std::uint32_t ok_cancel = 4;
inline constexpr std::uint32_t retry_cancel = 8;
inline constexpr std::uint32_t yes_no = 0x10;
inline constexpr std::uint32_t yes_no_cancel = 0x20;
// Pictures
inline constexpr std::uint32_t caution = 0x100;
inline constexpr std::uint32_t note = 0x400;
inline constexpr std::uint32_t stop = 0x1000;
// The button that Return presses
inline constexpr std::uint32_t first = 0x10000;
inline constexpr std::uint32_t second = 0x20000;
inline constexpr std::uint32_t third = 0x40000;

// Answers. Yes has the bit of OK.
inline constexpr std::int32_t pressed_ok = 1;
inline constexpr std::int32_t pressed_no = 2;
inline constexpr std::int32_t pressed_retry = 4;
inline constexpr std::int32_t pressed_cancel = 8;  // 0 beside OK
inline constexpr std::int32_t pressed_yes = 0x101;

std::int32_t show(std::uint32_t flags, std::string_view text);
}

// The text is a format with its values.
template <class... Arguments>
std::int32_t WPU_MessageBox(std::uint32_t flags, std::string_view format, const Arguments&... arguments)
{
    return message_box::show(flags, formatted(format, arguments...));
}
