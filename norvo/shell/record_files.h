// Archives as sets of files: taken apart, put together again, and those of earlier installations.
#pragma once

#include <string>

namespace norvo {

// Asks for an archive and takes it apart, then asks for such a folder and puts it together. What can't be
// read is named; all else is there.
void explode_and_implode();

// An archive of an earlier installation, or one that was put together, is kept as it is: work goes on in a
// new one, whose path is answered. Empty when the user doesn't want that, or was told why it failed.
bool is_of_earlier_kind(const std::string& path);
std::string take_up_earlier_archive(const std::string& path);
// One that was just unpacked for this: the new archive takes its place, and nobody is asked.
std::string take_up_unpacked(const std::string& path);

}
