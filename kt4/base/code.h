// Four-character codes: the names of archives, fields, window objects, menu commands and resources.
#pragma once

#include <cstdint>
#include <string>

using Code = std::uint32_t;

// id("DBCF"): the first character lies in the highest byte, so codes compare in the order of their letters.
constexpr Code id(const char (&text)[5])
{
    Code code = 0;
    for (int i = 0; i < 4; ++i)
        code = code << 8 | static_cast<unsigned char>(text[i]);
    return code;
}

// The code's four characters.
inline std::string code_text(Code code)
{
    return {static_cast<char>(code >> 24), static_cast<char>(code >> 16), static_cast<char>(code >> 8),
        static_cast<char>(code)};
}
