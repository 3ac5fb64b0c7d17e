// Folders that every program finds in the same place: settings, logs, documents; and the program's own.
#pragma once

#include "kt4/files/path.h"

namespace special_folder {
inline constexpr int documents = 0x80;
inline constexpr int preferences = 0x400;
inline constexpr int logs = 0x1000;

// Whose; the person's as a rule.
inline constexpr int system = 1;
inline constexpr int user = 0x2000;
inline constexpr int local = 0x4000;

inline constexpr int create = 2;  // when it is missing
}

// Ready to set names into; file_error::not_found when there is none.
Result FAFindSpecialFolder(int flags, FileSpec& folder);
Result FAGetProgramFileSpec(FileSpec& folder);

// Where a person's files of one kind lie: as the variable says, else at that place below his home.
FileSpec user_folder(const char* variable, const char* below_home);
