// Backups of the open company: one for each day of the week, in a folder beside the companies.
#pragma once

#include "kt4/files/file.h"

#include <string>

namespace norvo {

void do_backup();  // says where the copy lies, or why there is none
void make_todays_copy();
void expand_sqzed();  // makes an archive of a packed copy, wherever it lies

void remind_of_backup();      // a company has opened: where work is in no copy, or the last one is old
void back_up_what_changed();  // a company closes
// In idle turns. An archive that stays open is copied each day, while nobody types. Who works in it from
// another desk hears, once a day, of work that is in no copy.
void look_after_backups();

// A company has opened that was made of a copy of the one whose files this computer exchanges, or the other
// way round: only one of them may, and the person says which.
void ask_who_exchanges();

// Work in a backup would be lost when the next one takes its place: it goes on in a new archive, whose path
// is answered. Empty when the user doesn't want that, or was told why it failed.
bool is_backup(const std::string& path);
std::string resume_backup(const std::string& path);

// Shows how far work is, in hundredths. The person may stop it.
CopyProgress shown_progress(Code message);

}
