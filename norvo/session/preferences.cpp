#include "norvo/session/preferences.h"

#include "kt4/files/path.h"
#include "kt4/files/preferences.h"
#include "norvo/session/paths.h"

namespace norvo {

std::string preferences_path()
{
    const std::string shared = program_folder() + '/' + preferences_name;
    return FAFileExists(shared) ? shared : settings_folder() + '/' + preferences_name;
}

Result open_preferences(SRResFile& file)
{
    return SR_open_generic_prefs(
        file, preferences_name, {program_folder(), settings_folder()}, id("NORS"), {});
}

Result change_preferences(const std::function<Result(SRResFile&)>& change)
{
    SRResFile file;
    if (const Result opened = open_preferences(file); !opened.ok())
        return opened;
    const Result changed = change(file);
    const Result closed = SR_close_generic_prefs(file);
    return changed.ok() ? closed : changed;
}

std::vector<std::byte> read_preference(Code type, std::int32_t number)
{
    SRResFile file;
    std::span<const std::byte> found;
    if (SROpenResFile(file, preferences_path(), store_flag::read) < 0
        || SRLoadResource(file, type, number, found) < 0)
        return {};
    return {found.begin(), found.end()};
}

Result write_preference(Code type, std::int32_t number, std::span<const std::byte> bytes)
{
    return change_preferences(
        [&](SRResFile& file) { return SR_write_res_in_generic_prefs(file, type, number, bytes); });
}

}
