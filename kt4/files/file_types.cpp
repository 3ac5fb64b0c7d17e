#include "kt4/files/file_types.h"

#include "kt4/base/text.h"
#include "kt4/files/path.h"

// Types whose letters are not those of their extension.
static constexpr FileExtension named_types[] = {{id("TEXT"), "txt"}};

std::string extension_of_type(Code type)
{
    return std::string(trim_end(GetFileExtFromID(type, named_types, 4)));
}

Code type_from_name(std::string_view name)
{
    const Code letters = FAGetIDFromExtension(name);
    for (const auto& named : named_types)
        if (FAGetIDFromExtension("." + std::string(named.text)) == letters)
            return named.type;
    return letters;
}
