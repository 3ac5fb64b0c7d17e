// Types of files: what a file dialog offers, and which extension belongs to a type.
#pragma once

#include "kt4/base/code.h"

#include <string>
#include <string_view>
#include <vector>

struct FileType {
    Code type = 0;
    std::string description;  // "Text File"
    std::string extension;    // "txt"; empty = the one that belongs to the type
};
using FileExtTable = std::vector<FileType>;

std::string extension_of_type(Code type);
// The type of a file that has none of its own; 0 without an extension.
Code type_from_name(std::string_view name);
