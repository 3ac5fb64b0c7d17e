// The program's resource file, from which windows, forms and menus are loaded.

#include "kt4/forms/definitions.h"

namespace forms {

static const SRResFile* resources = nullptr;

void install_resources(const SRResFile* file)
{
    resources = file;
}

std::span<const std::byte> resource(Code type, std::int32_t id)
{
    std::span<const std::byte> data;
    if (!resources || !SRLoadResource(*resources, type, id, data).ok())
        return {};
    return data;
}

}
