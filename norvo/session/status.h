// The status of the open archive: how many records each of its parts has, and what its server has to say.
#pragma once

#include "kt4/base/error.h"
#include "norvo/session/session.h"

#include <string>

namespace norvo {

// Fills the session's status table. Lists and counts that rest on it notice by themselves.
Result read_status();

struct ArchiveStatus : StatusEntry {
    std::int32_t last_id = 0;  // the number of its newest record
};
Result read_archive_status(Code archive, ArchiveStatus& status);  // of one, as the database has it now

// Somebody, perhaps a colleague, has written what calculations rest on since follow_company_records().
bool settings_are_old();
void note_settings_followed();

// What came with the status since the last question, whoever read it.
struct ServerWord {
    std::string message;      // for the user
    bool must_leave = false;  // the company has to be closed here
};
ServerWord take_server_word();

}
