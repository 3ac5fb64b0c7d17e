// The dialogs that ask for a file or folder. They answer an empty path when the person changes his mind.
#pragma once

#include "kt4/files/file_types.h"
#include "kt4/files/path.h"

#include <functional>

// Files of the table's types, or all. `start` is a folder, or the file that is proposed.
FileSpec WPU_GetFileBox(const FileExtTable& types, std::string_view prompt, std::string_view start = {});
FileSpec choose_folder(std::string_view prompt, std::string_view start = {});
// The name gets the first type's extension when the person gives none. An existing file is replaced only when
// he agrees. It closes by itself, as cancelled, as soon as it `is_over`.
FileSpec WPU_PutFileBox(const FileExtTable& types, std::string_view prompt, std::string_view name,
    const std::function<bool()>& is_over = {});
