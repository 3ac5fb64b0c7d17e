// Where the program's files lie: its own data, the companies, a person's settings.
#pragma once

#include "kt4/files/path.h"

#include <string>

namespace norvo {

std::string resource_file(const std::string& name);  // of the program's own data
std::string installed_resources();                   // where they were installed
std::string program_folder();                        // the companies live here, each in its folder
std::string settings_folder();                       // the person's settings; made when it is missing

// Where an archive of that name can lie: NAME, or NAME-2 and so on while there is one. It has a folder of its
// own among the companies, but stands right beside an archive that lies elsewhere.
std::string new_archive(const std::string& name, const std::string& beside = {});

// Archives and their copies belong to their user alone.
void keep_private(const std::string& path);
Result make_private_folder(const std::string& path);  // or keeps the one that is there

}

// Puts a file away into the folder "Old" beside it, with date and time before its name.
Result xx_put_file_in_old(const FileSpec& file);
FileSpec last_in_old(const FileSpec& folder, std::string_view name);  // the youngest of that name; or empty
