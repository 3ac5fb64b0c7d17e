/*
 * Compares a typed code with a stored one after both have lost their blanks and their case;
 * strokes count only if the typed code has one.
 */
#include "rules/said_code.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <string>

namespace rules {

enum class Strokes { said, left_out };

static std::string as_said(std::string_view code, Strokes strokes)
{
    std::string said = to_capitals(code);
    std::erase_if(
        said, [=](char sign) { return sign == ' ' || (strokes == Strokes::left_out && !kt2isalnum(sign)); });
    std::ranges::replace_if(
        said, [](char sign) { return !kt2isalnum(sign); }, '-');
    return said;
}

bool is_said_so(std::string_view code, std::string_view typed)
{
    const std::string said = as_said(typed, Strokes::said);
    // Typed 125 finds 12-5, but typed 12.5 becomes 12-5 and misses 125.
    return said == as_said(code, said.find('-') == said.npos ? Strokes::left_out : Strokes::said);
}

}
