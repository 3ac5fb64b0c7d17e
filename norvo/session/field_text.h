// The texts in fields of records and forms, which blanks fill to their width.
#pragma once

#include "kt4/base/field.h"
#include "kt4/base/text.h"

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

// In the program's own characters, without the blanks at the end.
inline std::string_view stored_text(std::span<const std::byte> field)
{
    return trim_end({reinterpret_cast<const char*>(field.data()), field.size()});
}

// In UTF-8, without the blanks around it.
inline std::string field_text(std::span<const std::byte> field)
{
    return to_utf8(trim(stored_text(field)));
}

// Takes the program's own characters; what doesn't fit is cut.
inline void store_text(std::span<std::byte> field, std::string_view text)
{
    CToString(reinterpret_cast<char*>(field.data()), text, static_cast<std::int32_t>(field.size()));
}

// As a key holds it: a shorter code would also find those that begin with it.
inline std::string padded(std::string_view code, const Field& field)
{
    std::string whole(code.substr(0, field.length));
    whole.resize(field.length, ' ');
    return whole;
}

}
