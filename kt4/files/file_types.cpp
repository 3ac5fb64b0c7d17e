#include "kt4/files/file_types.h"

#include "kt4/base/text.h"
#include "kt4/files/path.h"

#include <algorithm>

namespace {

// Types whose letters are not those of their extension.
constexpr struct {
    Code type;
    std::string_view extension;
} named_types[] = {{id("TEXT"), "txt"}};

}

std::string GetFileExtFromID(Code type)
{
    for (const auto& named : named_types)
        if (named.type == type)
            return std::string(named.extension);
    const std::string letters = code_text(type);
    return std::string(trim_end(letters.substr(0, std::min<std::size_t>(letters.find('\0'), 4))));
}

Code type_from_name(std::string_view name)
{
    const Code letters = FAGetIDFromExtension(name);
    for (const auto& named : named_types)
        if (FAGetIDFromExtension("." + std::string(named.extension)) == letters)
            return named.type;
    return letters;
}
