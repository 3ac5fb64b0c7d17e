// Files and folders by their paths: names, what lies where, making, renaming and deleting.
//
// A path is UTF-8 text. That of a folder ends with '/', so a name set into it lies inside; set into the path
// of a file it lies beside that file.
#pragma once

#include "kt4/base/format.h"

#include <array>
#include <cstdint>
#include <ctime>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

using FileSpec = std::string;

// Keeps what follows the last '/' of the name. An unusable name answers file_error::bad_name and leaves the
// path empty, so that nothing hits another file.
Result FASetFileSpec(FileSpec& spec, const FileSpec& base, std::string_view name);
// The same with a name made by a format (see kt4/base/format.h). One of more than 1,279 characters ends the
// program.
template <class... Arguments>
requires(sizeof...(Arguments) > 0) Result FASetFileSpec(
    FileSpec& spec, const FileSpec& base, std::string_view format, const Arguments&... arguments)
{
    const std::string name = formatted(format, arguments...);
    if (name.size() > 1279)
        Kt2Err(-665, 0, "FASetFileSpec: NAME TOO LONG", 1);
    return FASetFileSpec(spec, base, std::string_view(name));
}
// From a path or a file address, of something that exists.
Result FAFileSpecFromURLString(FileSpec& spec, std::string_view text);
FileSpec FAResolveFileSpec(const FileSpec& spec);  // the folder that it lies in
std::string FAGetFileName(const FileSpec& spec);
// Answers the new name's length; one that is too long answers file_error::bad_name and changes nothing.
Result FAAdjustFileName(FileSpec& spec, std::string_view prefix, std::string_view suffix);
// A name that is free in the folder, as a rule of at most so many bytes: prefix (there is a usual one),
// number, suffix of up to 4.
Result FAUniqueFileName(
    FileSpec& spec, std::string_view prefix = {}, std::string_view suffix = {}, int maximum = 27);

std::string_view FAGetExtensionFromFileName(std::string_view name);  // what follows the last '.'
// "listino.txt" gives 'TXT ', a name without extension 0.
Code FAGetIDFromExtension(std::string_view name);

// ---- What is there. When nothing has exactly that name, the only one that differs in case counts.

// 1 a file, 2 a folder, 0 nothing.
std::int32_t FAFileExists(const FileSpec& spec);
FileSpec as_on_disk(const FileSpec& spec);  // the path with the name as it is written there

struct FAFileInfo {
    std::time_t created = 0;  // 0 where the file system doesn't know it
    std::time_t modified = 0;
    std::int64_t data_length = 0;
    Code type = 0;  // without one of its own, a file has that of its extension
    Code creator = 0;
    bool folder = false;
    bool locked = false;  // may not be written
};

Result FAGetInfo(const FileSpec& spec, FAFileInfo& info);
Result FASetInfo(const FileSpec& spec, const FAFileInfo& info);  // modification, type and creator

// What the desktop keeps with a file: type, creator, then what only the desktop reads.
struct FAShellInfo {
    std::int32_t valid = 0;  // 1 when it was read
    std::array<char, 16> bytes {};
};
Result FAGetShellInfo(const FileSpec& spec, FAShellInfo& info);
Result FASetShellInfo(const FileSpec& spec, const FAShellInfo& info);
// File systems that keep no such attributes lose nothing that the extension doesn't say.
void set_file_type(const FileSpec& spec, Code creator, Code type);

// The folder itself, ready to set names into; not_found when there is none.
Result FAFindDirectory(const FileSpec& spec, FileSpec* folder);
// Makes the last folder of the path, not those before it.
Result FACreateOrFindDirectory(const FileSpec& spec, bool create, FileSpec* folder);

// What lies right in a folder; nothing where it can't be read to its end.
std::vector<std::string> names_in_folder(const FileSpec& folder, Result* read = nullptr);
// Everything inside a folder, at every depth, a folder before its contents.
Result FALoopThruFiles(
    const FileSpec& folder, const std::function<void(const FileSpec& item, bool is_folder)>& visit);

// ---- Changes, by the exact name. An existing target answers file_error::exists and stays.

Result FACreate(const FileSpec& spec, Code creator, Code type);
Result FADelete(const FileSpec& spec);  // a file or an empty folder
Result FARename(const FileSpec& from, const FileSpec& to);
Result FARenameDirect(const FileSpec& spec, std::string_view name);  // in its folder
Result FAMove(const FileSpec& from, const FileSpec& folder);
