#include "kt4/files/path.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/file_types.h"

#include <array>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace fs = std::filesystem;

static constexpr std::size_t longest_name = 255;
static constexpr auto type_attribute = "user.kt2.finfo";

static Result answer(int done)
{
    return done < 0 ? code_from_errno(errno) : 0;
}

static std::string_view after_last_slash(std::string_view path)
{
    return path.substr(path.rfind('/') + 1);
}

static std::string_view folder_part(std::string_view path)
{
    return path.substr(0, path.rfind('/') + 1);
}

static std::string_view extension_of(std::string_view name)
{
    const std::size_t dot = after_last_slash(name).rfind('.');
    return dot == name.npos ? std::string_view {} : after_last_slash(name).substr(dot);
}

Result FASetFileSpec(FileSpec& spec, const FileSpec& base, std::string_view name)
{
    const std::string_view last = after_last_slash(name);
    if (last.empty() || last == "." || last == ".." || last.size() > longest_name
        || last.find('\0') != last.npos) {
        spec.clear();
        return file_error::bad_name;
    }
    spec = std::string(folder_part(base)) + std::string(last);
    return 0;
}

static std::string without_escapes(std::string_view text)
{
    std::string out;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool escape
            = text[i] == '%' && i + 2 < text.size() && kt2isxdigit(text[i + 1]) && kt2isxdigit(text[i + 2]);
        out += escape
            ? static_cast<char>(NAsciiToLongEx(text.substr(i + 1, 2), nullptr, number_flag::hexadecimal))
            : text[i];
        i += escape ? 2 : 0;
    }
    return out;
}

Result FAFileSpecFromURLString(FileSpec& spec, std::string_view text)
{
    constexpr std::string_view scheme = "file://";
    std::string path(text);
    if (text.starts_with(scheme)) {
        const std::string_view rest = text.substr(scheme.size());
        const std::size_t slash = rest.find('/');  // a host may stand before the path
        path = slash == rest.npos ? "" : without_escapes(rest.substr(slash));
    }
    path = as_on_disk(path);
    if (FAFileExists(path) < 1)
        return file_error::not_found;
    spec = path;
    return 0;
}

std::string FAGetFileName(const FileSpec& spec)
{
    return std::string(after_last_slash(spec));
}

FileSpec FAResolveFileSpec(const FileSpec& spec)
{
    const std::string_view folder = folder_part(spec);
    return folder.empty() ? "./" : FileSpec(folder);
}

Result FAAdjustFileName(FileSpec& spec, std::string_view prefix, std::string_view suffix)
{
    const std::string name = std::string(prefix) + FAGetFileName(spec) + std::string(suffix);
    FileSpec adjusted;
    if (name.find('/') != name.npos || !FASetFileSpec(adjusted, spec, name).ok())
        return file_error::bad_name;
    spec = adjusted;
    return static_cast<std::int32_t>(name.size());
}

// Never ends within a character.
static std::string_view first_bytes(std::string_view utf8, std::size_t most)
{
    if (utf8.size() <= most)
        return utf8;
    while (most > 0 && (utf8[most] & 0xC0) == 0x80)
        --most;
    return utf8.substr(0, most);
}

Result FAUniqueFileName(FileSpec& spec, std::string_view prefix, std::string_view suffix, int maximum)
{
    constexpr int digits = 3;
    const int before = maximum - static_cast<int>(suffix.size()) - digits;
    if (suffix.size() > 4 || maximum > 31 - static_cast<int>(suffix.size()) || before < 1)
        return bad_argument;
    prefix = first_bytes(prefix.empty() ? "_$$_$" : prefix, before);
    for (int number = 1;; ++number) {
        FileSpec free;
        const std::string name = std::string(prefix) + std::to_string(number) + std::string(suffix);
        if (const Result named = FASetFileSpec(free, spec, name); !named.ok())
            return named;
        const std::int32_t there = FAFileExists(free);
        if (there < 0)
            return there;
        if (there == 0) {
            spec = free;
            return 0;
        }
    }
}

std::string_view FAGetExtensionFromFileName(std::string_view name)
{
    const std::string_view extension = extension_of(name);
    return extension.substr(extension.empty() ? 0 : 1);
}

Code FAGetIDFromExtension(std::string_view name)
{
    const std::string_view extension = extension_of(name);
    if (extension.empty())
        return 0;
    std::string letters = to_capitals(extension.substr(1, 8));
    letters.resize(std::max<std::size_t>(letters.size(), 4), ' ');
    return load_big<Code>(letters.data() + letters.size() - 4);
}

// Only what has exactly that name.
static std::int32_t kind_of(const FileSpec& spec)
{
    struct stat about { };
    if (::stat(spec.c_str(), &about) == 0)
        return S_ISDIR(about.st_mode) ? 2 : 1;
    const std::int32_t error = code_from_errno(errno);
    return error == file_error::not_found ? 0 : error;
}

std::int32_t FAFileExists(const FileSpec& spec)
{
    return kind_of(as_on_disk(spec));
}

// None for a name with characters that the program's set lacks: it can't be compared.
static std::optional<std::string> in_capitals(std::string_view name)
{
    std::string refused;
    const std::string text = from_utf8(name, &refused);
    return refused.empty() ? std::optional(to_capitals(text)) : std::nullopt;
}

FileSpec as_on_disk(const FileSpec& spec)
{
    const auto wanted = in_capitals(after_last_slash(spec));
    if (!wanted || kind_of(spec) != 0)
        return spec;
    const std::string folder(folder_part(spec));
    FileSpec found;
    for (const std::string& name : names_in_folder(folder.empty() ? "." : folder)) {
        if (in_capitals(name) != wanted)
            continue;
        if (!found.empty())
            return spec;
        found = folder + name;
    }
    return found.empty() ? spec : found;
}

Result FAGetInfo(const FileSpec& spec, FAFileInfo& info)
{
    struct statx about { };
    const FileSpec item = as_on_disk(spec);
    if (::statx(AT_FDCWD, item.c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &about) < 0)
        return code_from_errno(errno);
    info = {.created = about.stx_btime.tv_sec, .modified = about.stx_mtime.tv_sec};
    info.folder = S_ISDIR(about.stx_mode);
    info.locked = ::faccessat(AT_FDCWD, item.c_str(), W_OK, AT_EACCESS) < 0;
    if (info.folder)
        return 0;
    info.data_length = static_cast<std::int64_t>(about.stx_size);
    FAShellInfo shell;
    if (FAGetShellInfo(item, shell).ok()) {
        info.type = load_big<Code>(shell.bytes.data());
        info.creator = load_big<Code>(shell.bytes.data() + 4);
    }
    if (!info.type)
        info.type = type_from_name(spec);
    return 0;
}

Result FASetInfo(const FileSpec& spec, const FAFileInfo& info)
{
    const FileSpec item = as_on_disk(spec);
    set_file_type(item, info.creator, info.type);
    const timespec times[2] = {{.tv_sec = 0, .tv_nsec = UTIME_OMIT}, {.tv_sec = info.modified, .tv_nsec = 0}};
    return answer(::utimensat(AT_FDCWD, item.c_str(), times, 0));
}

Result FAGetShellInfo(const FileSpec& spec, FAShellInfo& info)
{
    info = {};
    const FileSpec item = as_on_disk(spec);
    if (kind_of(item) < 1)
        return file_error::not_found;
    if (::getxattr(item.c_str(), type_attribute, info.bytes.data(), info.bytes.size()) < 0)
        info.bytes = {};  // nobody has set any
    info.valid = 1;
    return 0;
}

Result FASetShellInfo(const FileSpec& spec, const FAShellInfo& info)
{
    if (info.valid <= 0)
        return general_error(-14);
    return answer(
        ::setxattr(as_on_disk(spec).c_str(), type_attribute, info.bytes.data(), info.bytes.size(), 0));
}

void set_file_type(const FileSpec& spec, Code creator, Code type)
{
    FAShellInfo shell;
    if (!FAGetShellInfo(spec, shell).ok())
        return;
    store_big<Code>(shell.bytes.data(), type);
    store_big<Code>(shell.bytes.data() + 4, creator);
    ignore(FASetShellInfo(spec, shell), "the extension says the type too");
}

Result FAFindDirectory(const FileSpec& spec, FileSpec* folder)
{
    const FileSpec found = as_on_disk(spec);
    if (kind_of(found) != 2)
        return not_found;
    if (folder)
        *folder = found.ends_with('/') ? found : found + "/";
    return 0;
}

Result FACreateOrFindDirectory(const FileSpec& spec, bool create, FileSpec* folder)
{
    const Result found = FAFindDirectory(spec, folder);
    if (found.ok() || !create)
        return found;
    const Result made = answer(::mkdir(spec.c_str(), 0777));
    return made.ok() ? FAFindDirectory(spec, folder) : made;
}

std::vector<std::string> names_in_folder(const FileSpec& folder, Result* read)
{
    std::vector<std::string> names;
    std::error_code unreadable;
    for (fs::directory_iterator entry(folder, unreadable), end; entry != end; entry.increment(unreadable))
        names.push_back(entry->path().filename());
    if (unreadable)
        names.clear();
    if (read)
        *read = unreadable ? code_from_errno(unreadable.value()) : 0;
    return names;
}

Result FALoopThruFiles(
    const FileSpec& folder, const std::function<void(const FileSpec& item, bool is_folder)>& visit)
{
    const std::int32_t there = FAFileExists(folder);
    if (there != 2)
        return there == 1 ? bad_argument : not_found;
    std::error_code unreadable;
    const auto skipping = fs::directory_options::skip_permission_denied;
    for (fs::recursive_directory_iterator item(folder, skipping, unreadable), end; !unreadable && item != end;
         item.increment(unreadable)) {
        std::error_code gone;
        visit(item->path(), item->is_directory(gone));
    }
    return unreadable ? code_from_errno(unreadable.value()) : 0;
}

Result FACreate(const FileSpec& spec, Code creator, Code type)
{
    const int file = ::open(spec.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0)
        return code_from_errno(errno);
    ::close(file);
    set_file_type(spec, creator, type);
    return 0;
}

Result FADelete(const FileSpec& spec)
{
    return answer(std::remove(spec.c_str()));
}

Result FARename(const FileSpec& from, const FileSpec& to)
{
    const int renamed = ::renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE);
    if (renamed == 0 || errno != EINVAL)
        return answer(renamed);
    // This file system can't refuse by itself.
    return ::access(to.c_str(), F_OK) == 0 ? Result {file_error::exists}
                                           : answer(::rename(from.c_str(), to.c_str()));
}

Result FARenameDirect(const FileSpec& spec, std::string_view name)
{
    FileSpec to;
    const Result named = FASetFileSpec(to, spec, name);
    return named.ok() ? FARename(spec, to) : named;
}

Result FAMove(const FileSpec& from, const FileSpec& folder)
{
    FileSpec to;
    const Result named = FASetFileSpec(to, folder, after_last_slash(from));
    return named.ok() ? FARename(from, to) : named;
}
