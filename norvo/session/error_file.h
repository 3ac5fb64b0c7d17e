// The error file of an import or a repair: a line for each thing that went wrong. Without lines there is no
// file.
#pragma once

#include "kt4/files/file.h"

#include <string>
#include <string_view>

namespace norvo {

struct ErrorFile {
    FAFileHandle file;
    FileSpec spec;
    int lines = 0;
};

// One that can't be made has been told; every write to it then fails.
ErrorFile open_error_file(const FileSpec& spec);
Result put_err_in_file(ErrorFile& errors, std::string_view line);
// Names the archive, the error and, where there are any, its words.
Result put_generic_err(ErrorFile& errors, std::int32_t code, Code archive);
void close_error_file(ErrorFile& errors);

// The database names an archive that holds no such code by the archive's last two letters.
constexpr std::int32_t code_missing_in(Code archive)
{
    return static_cast<std::int32_t>(archive & 0xFFFF) - 131072;
}
std::string get_cm_error_message(std::int32_t code);  // empty when there are no words for it
// What a warning says before it asks: whoever reads a log isn't asked any more.
std::string_view without_question(std::string_view words);

}
