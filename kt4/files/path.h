// Files and folders by their paths: names, what lies where, making, renaming and deleting.
//
// A path is UTF-8 text. That of a folder ends with '/', so a name set into it lies inside; set into the path
// of a file it lies beside that file.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <ctime>
#include <functional>
#include <string>
#include <string_view>

using FileSpec = std::string;

// Keeps what follows the last '/' of the name. An unusable name answers file_error::bad_name and leaves the
// path empty, so that nothing hits another file.
Result FASetFileSpec(FileSpec& spec, const FileSpec& base, std::string_view name);
// From a path or a file address, of something that exists.
Result FAFileSpecFromURLString(FileSpec& spec, std::string_view text);
std::string FAGetFileName(const FileSpec& spec);
// A name that is free in the folder: prefix, number, suffix.
Result FAUniqueFileName(FileSpec& spec, std::string_view prefix, std::string_view suffix);

// "listino.txt" gives 'TXT ', a name without extension 0.
Code FAGetIDFromExtension(std::string_view name);
// Without its extension when that reads as the given type; 0 stands for any.
std::string without_extension(std::string_view name, Code type);

// ---- What is there

// 1 a file, 2 a folder, 0 nothing.
std::int32_t FAFileExists(const FileSpec& spec);
// The path as it is written on the disk: when nothing has exactly that name, the only one that differs in
// case.
FileSpec as_on_disk(const FileSpec& spec);

struct FAFileInfo {
    std::time_t modified = 0;
    std::int64_t data_length = 0;
    Code type = 0;  // without one of its own, a file has that of its extension
    Code creator = 0;
    bool folder = false;
};

Result FAGetInfo(const FileSpec& spec, FAFileInfo& info);
Result FASetInfo(const FileSpec& spec, const FAFileInfo& info);  // date, type and creator
// File systems that keep no such attributes lose nothing that the extension doesn't say.
void set_file_type(const FileSpec& spec, Code creator, Code type);

// The folder itself, ready to set names into; not_found when there is none.
Result FAFindDirectory(const FileSpec& spec, FileSpec* folder);
// Makes the last folder of the path, not those before it.
Result FACreateOrFindDirectory(const FileSpec& spec, bool create, FileSpec* folder);

// Everything inside a folder, at every depth, a folder before its contents.
Result FALoopThruFiles(
    const FileSpec& folder, const std::function<void(const FileSpec& item, bool is_folder)>& visit);

// ---- Changes. An existing target answers file_error::exists and stays.

Result FACreate(const FileSpec& spec, Code creator, Code type);
Result FADelete(const FileSpec& spec);  // a file or an empty folder
Result FARename(const FileSpec& from, const FileSpec& to);
Result FAMove(const FileSpec& from, const FileSpec& folder);
