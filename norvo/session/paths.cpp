#include "norvo/session/paths.h"

#include "kt4/base/date.h"
#include "kt4/base/format.h"

#include <cstdlib>
#include <filesystem>

namespace norvo {

namespace fs = std::filesystem;

// The program's data lie in share/norvo of its own folder, or of the nearest one above that has it. What a
// person puts beside his companies goes before them.
std::string resource_file(const std::string& name)
{
    std::error_code ignored;
    if (const fs::path own = fs::path(program_folder()) / name; fs::exists(own, ignored))
        return own;
    const fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
    for (fs::path folder = program; folder != folder.root_path(); folder = folder.parent_path()) {
        const fs::path file = folder / "share" / "norvo" / name;
        if (fs::exists(file, ignored))
            return file;
    }
    return program / name;
}

static std::string user_folder(const char* variable, const char* below_home)
{
    const char* set = std::getenv(variable);
    const char* home = std::getenv("HOME");
    const fs::path base = set && *set ? fs::path(set) : fs::path(home ? home : "/") / below_home;
    const fs::path folder = base / "norvo";
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    return folder;
}

std::string program_folder()
{
    return user_folder("XDG_DATA_HOME", ".local/share");
}

std::string settings_folder()
{
    return user_folder("XDG_CONFIG_HOME", ".config");
}

}

Result xx_put_file_in_old(const FileSpec& file)
{
    Kt2DateTime now;
    Kt2TimeNow(&now);
    FileSpec folder;
    FileSpec target;
    Result result = FASetFileSpec(folder, file, "Old");
    if (result.ok())
        result = FACreateOrFindDirectory(folder, true, &folder);
    if (result.ok())
        result
            = FASetFileSpec(target, folder, formatted("%#D%#+T%s", now.day, now.time, FAGetFileName(file)));
    return result.ok() ? FARename(file, target) : result;
}
