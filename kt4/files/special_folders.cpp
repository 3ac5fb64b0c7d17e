/*
 * Turns a choice of flags into a folder path: logs, preferences or documents, the person's or the
 * machine's. A person's places come from environment variables, from the desktop's list of folders
 * or from defaults below HOME. FAFindSpecialFolder makes the folder if asked and hands the path to
 * FAFindDirectory. The program's own folder is found through /proc instead.
 */
#include "kt4/files/special_folders.h"

#include "kt4/files/file.h"

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

static std::string home()
{
    const char* home = std::getenv("HOME");
    return home ? home : "/";
}

FileSpec user_folder(const char* variable, const char* below_home)
{
    // A relative or empty value is ignored, and the place below home is taken.
    const char* set = std::getenv(variable);
    return set && *set == '/' ? fs::path(set) : fs::path(home()) / below_home;
}

static FileSpec settings_of_person()
{
    return user_folder("XDG_CONFIG_HOME", ".config");
}

// The desktop calls it in the person's language, in a line like XDG_DOCUMENTS_DIR="$HOME/Documenti".
static FileSpec documents_of_person()
{
    constexpr std::string_view start = "XDG_DOCUMENTS_DIR=\"";
    FAFileHandle names;
    std::string line;
    if (FAOpen(names, settings_of_person() + "/user-dirs.dirs", file_mode::read).ok())
        while (FAReadLine(names, line) >= 0) {
            if (!line.starts_with(start))
                continue;
            const std::string place = line.substr(start.size(), line.rfind('"') - start.size());
            // From $HOME/Documenti the five letters of $HOME are cut, and /Documenti is put after
            // home().
            if (place.starts_with("$HOME/"))
                return home() + place.substr(5);
            if (place.starts_with('/'))
                return place;
        }
    return home();
}

static FileSpec place_of(int flags)
{
    // System wins over user, and user over local; with none of the three it is the person's.
    const bool of_person = !(flags & special_folder::system)
        && (flags & special_folder::user || !(flags & special_folder::local));
    if (flags & special_folder::logs)
        return of_person ? user_folder("XDG_STATE_HOME", ".local/state") : "/var/log";
    if (flags & special_folder::preferences)
        return of_person ? settings_of_person() : "/etc";
    return of_person ? documents_of_person() : "";
}

Result FAFindSpecialFolder(int flags, FileSpec& folder)
{
    if (!(flags & (special_folder::logs | special_folder::preferences | special_folder::documents)))
        return bad_argument;
    const FileSpec place = place_of(flags);
    std::error_code refused;
    // The place of the machine's documents is empty, so there is nothing to create.
    if (flags & special_folder::create && !place.empty())
        fs::create_directories(place, refused);
    if (refused)
        return code_from_errno(refused.value());
    return FAFindDirectory(place, &folder).ok() ? 0 : file_error::not_found;
}

Result FAGetProgramFileSpec(FileSpec& folder)
{
    std::error_code unknown;
    const fs::path program = fs::read_symlink("/proc/self/exe", unknown);
    return unknown ? Result {file_error::not_found} : FAFindDirectory(program.parent_path(), &folder);
}
