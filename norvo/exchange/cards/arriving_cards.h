// What has come into the incoming folder is read, some of it in each turn: the cards that another
// installation has sent, each exactly once, and files that a partner or a person has put there.
//
// A file that has been read goes into "Old". Cards that couldn't be taken stand in a log beside it;
// corrected, it is imported by "Importa…" or under the name of the file. Those of a newer version of Norvo,
// of a year that nobody has opened here, and of a card that somebody is changing wait in a file of their own,
// which is read again each time.
#pragma once

#include "kt4/files/file.h"

#include <string_view>

namespace norvo {

// Answers whether there is more.
bool do_auto_import(const FileSpec& incoming);
void stop_auto_import();  // the archive closes; what is left is read another time

// Other files, by their whole names. The importer has the company that is open, with all rights, and nobody
// is asked anything; a file whose import fails stays.
using FileImporter = Result (*)(const FileSpec& file);
void install_file_importer(std::string_view name, FileImporter importer);

}
