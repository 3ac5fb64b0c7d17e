// What has come into the incoming folder is read, some of it in each turn: the cards that another
// installation has sent, each exactly once, and files that a partner or a person has put there.
//
// A file that has been read goes into "Old". Cards that couldn't be taken stand in a log beside it;
// corrected, it is imported by "Importa…" or under the name of the file. Those of a newer version of Norvo,
// of a year that nobody has opened here, and of a card that somebody is changing wait in a file of their own,
// which is read again each time.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/date.h"
#include "kt4/files/file.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace norvo {

// Answers 0 when nothing is left; before, how much of the file at hand is read, as a percentage above 0.
int do_auto_import(const FileSpec& incoming);
int percentage_read(std::int64_t done, std::int64_t total);
void tell_refused(int cards, const std::vector<FileSpec>& logs);  // to who sits down later
// In the journal of who looks later what became of a file that nobody has taken in himself.
void note_import(Code archive, int imported, int errors, int warnings);
void stop_auto_import();  // the archive closes; what is left is read another time

// An older copy of the archive has taken its place: the cards of files that were read since then come in
// again. The archive isn't open.
Result read_again_since(const FileSpec& incoming, const Kt2DateTime& copied);

// Other files, by their whole names. Each call reads some of the file, and answers the percentage_read until
// all of it is taken. It has the company that was open at the first one, with all rights, and nobody is asked
// anything; a file whose import fails stays.
using FileReading = std::function<Result()>;
using FileImporter = FileReading (*)(const FileSpec& file);
void install_file_importer(std::string_view name, FileImporter importer);

}
