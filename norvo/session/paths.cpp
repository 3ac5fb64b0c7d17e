/*
 * Works out where resources, companies and settings lie, and puts old files away. A resource is
 * looked for in the person's own folder first, then upwards from the program's. Asking for the
 * program's or the settings folder also makes it, closed to other users, so callers needn't
 * prepare it. The functions for "Old" belong together: one puts the original name last, and the
 * other searches by that ending.
 */
#include "norvo/session/paths.h"

#include "kt4/base/date.h"
#include "kt4/base/format.h"
#include "kt4/files/special_folders.h"

#include <filesystem>

namespace norvo {

namespace fs = std::filesystem;

// The program's data lie in share/norvo of its own folder, or of the nearest one above that has it.
static std::string installed(const std::string& name)
{
    std::error_code ignored;
    const fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
    // From /opt/norvo/bin it tries bin, norvo and opt, but not the root itself. Where none has the
    // file, the answer is a path beside the program, which may not exist.
    for (fs::path folder = program; folder != folder.root_path(); folder = folder.parent_path()) {
        const fs::path file = folder / "share" / "norvo" / name;
        if (fs::exists(file, ignored))
            return file;
    }
    return program / name;
}

// What a person puts beside his companies goes before the program's own.
std::string resource_file(const std::string& name)
{
    std::error_code ignored;
    const fs::path own = fs::path(program_folder()) / name;
    return fs::exists(own, ignored) ? own.string() : installed(name);
}

std::string installed_resources()
{
    return installed("");
}

std::string new_archive(const std::string& name, const std::string& beside)
{
    const std::string companies = program_folder();
    // The slash keeps a folder whose name merely begins like that of the companies from counting
    // as theirs.
    const bool is_elsewhere = !beside.empty() && !beside.starts_with(companies + '/');
    const auto place = [&](const std::string& own) {
        // With the name VERDI this gives VERDI/VERDI.SOLV among the companies, or VERDI.SOLV
        // beside the other archive. If that exists, VERDI-2 takes the place of both names.
        return (is_elsewhere ? fs::path(beside).parent_path() : fs::path(companies) / own) / (own + ".SOLV");
    };
    fs::path archive = place(name);
    std::error_code unreadable;
    for (int n = 2; fs::exists(archive, unreadable); ++n)
        archive = place(name + '-' + std::to_string(n));
    return archive;
}

void keep_private(const std::string& path)
{
    using enum fs::perms;
    std::error_code ignored;  // not every disk knows of owners
    // Takes away the rights of group and others; the owner's stay as they are.
    fs::permissions(path, group_all | others_all, fs::perm_options::remove, ignored);
}

// The program asks for its folders again and again: one that is as it should be isn't touched.
static bool is_private_folder(const std::string& path)
{
    std::error_code missing;
    const fs::file_status found = fs::status(path, missing);
    return fs::is_directory(found)
        && (found.permissions() & (fs::perms::group_all | fs::perms::others_all)) == fs::perms::none;
}

Result make_private_folder(const std::string& path)
{
    if (is_private_folder(path))
        return 0;
    std::error_code error;
    // Makes missing parents too, but keep_private then closes the last folder alone.
    fs::create_directories(path, error);
    if (error)
        return code_from_errno(error.value());
    keep_private(path);
    return 0;
}

static std::string own_folder(const char* variable, const char* below_home)
{
    const fs::path folder = fs::path(user_folder(variable, below_home)) / "norvo";
    ignore(make_private_folder(folder), "whoever writes there hears of it");
    return folder;
}

std::string program_folder()
{
    return own_folder("XDG_DATA_HOME", ".local/share");
}

std::string settings_folder()
{
    return own_folder("XDG_CONFIG_HOME", ".config");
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
    // If a step before has failed, the file stays where it was and the caller gets that step's
    // error.
    return result.ok() ? FARename(file, target) : result;
}

FileSpec last_in_old(const FileSpec& folder, std::string_view name)
{
    std::pair last {std::filesystem::file_time_type::min(), FileSpec()};
    std::error_code gone;
    for (const std::string& put_away : names_in_folder(folder + "Old"))
        if (put_away.ends_with(name)) {
            const FileSpec file = folder + "Old/" + put_away;
            // The date of the last write decides, not the one in the name; the path counts between
            // equal dates. Without a match the empty FileSpec remains.
            last = std::max(last, {std::filesystem::last_write_time(file, gone), file});
        }
    return last.second;
}
