#include "kt4/files/path.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/file_types.h"

#include <array>
#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace fs = std::filesystem;

static constexpr std::size_t longest_name = 255;
static constexpr auto type_attribute = "user.kt2.finfo";
using TypeAttribute = std::array<char, 16>;  // type, creator, then room that nobody reads here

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

Result FAUniqueFileName(FileSpec& spec, std::string_view prefix, std::string_view suffix)
{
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

Code FAGetIDFromExtension(std::string_view name)
{
    const std::string_view extension = extension_of(name);
    if (extension.empty())
        return 0;
    std::string letters = to_capitals(extension.substr(1, 8));
    letters.resize(std::max<std::size_t>(letters.size(), 4), ' ');
    return load_big<Code>(letters.data() + letters.size() - 4);
}

std::string without_extension(std::string_view name, Code type)
{
    const std::string_view extension = extension_of(name);
    if (extension.empty() || (type && FAGetIDFromExtension(name) != type))
        return std::string(name);
    return std::string(name.substr(0, name.size() - extension.size()));
}

std::int32_t FAFileExists(const FileSpec& spec)
{
    struct stat about { };
    if (::stat(spec.c_str(), &about) == 0)
        return S_ISDIR(about.st_mode) ? 2 : 1;
    const std::int32_t error = code_from_errno(errno);
    return error == file_error::not_found ? 0 : error;
}

FileSpec as_on_disk(const FileSpec& spec)
{
    if (FAFileExists(spec) != 0)
        return spec;
    const std::string wanted = to_capitals(from_utf8(after_last_slash(spec)));
    const std::string folder(folder_part(spec));
    FileSpec found;
    std::error_code unreadable;
    for (const auto& entry : fs::directory_iterator(folder.empty() ? "." : folder, unreadable)) {
        const std::string name = entry.path().filename();
        if (to_capitals(from_utf8(name)) != wanted)
            continue;
        if (!found.empty())
            return spec;
        found = folder + name;
    }
    return found.empty() ? spec : found;
}

Result FAGetInfo(const FileSpec& spec, FAFileInfo& info)
{
    struct stat about { };
    if (::stat(spec.c_str(), &about) < 0)
        return code_from_errno(errno);
    info = {.modified = about.st_mtime, .data_length = about.st_size};
    info.folder = S_ISDIR(about.st_mode);
    if (info.folder) {
        info.data_length = 0;
        return 0;
    }
    TypeAttribute attribute {};
    if (::getxattr(spec.c_str(), type_attribute, attribute.data(), attribute.size()) >= 8) {
        info.type = load_big<Code>(attribute.data());
        info.creator = load_big<Code>(attribute.data() + 4);
    }
    if (!info.type)
        info.type = type_from_name(spec);
    return 0;
}

Result FASetInfo(const FileSpec& spec, const FAFileInfo& info)
{
    set_file_type(spec, info.creator, info.type);
    const timespec times[2] = {{.tv_sec = 0, .tv_nsec = UTIME_OMIT}, {.tv_sec = info.modified, .tv_nsec = 0}};
    return answer(::utimensat(AT_FDCWD, spec.c_str(), times, 0));
}

void set_file_type(const FileSpec& spec, Code creator, Code type)
{
    TypeAttribute attribute {};
    store_big<Code>(attribute.data(), type);
    store_big<Code>(attribute.data() + 4, creator);
    [[maybe_unused]] const int kept
        = ::setxattr(spec.c_str(), type_attribute, attribute.data(), attribute.size(), 0);
}

Result FAFindDirectory(const FileSpec& spec, FileSpec* folder)
{
    if (FAFileExists(spec) != 2)
        return not_found;
    if (folder)
        *folder = spec.ends_with('/') ? spec : spec + "/";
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

Result FAMove(const FileSpec& from, const FileSpec& folder)
{
    FileSpec to;
    const Result named = FASetFileSpec(to, folder, after_last_slash(from));
    return named.ok() ? FARename(from, to) : named;
}
