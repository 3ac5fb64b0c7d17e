// All books leave each night by themselves, from yesterday's or today's copy of the archive: what people type
// meanwhile can't tear them. Nobody is asked anything; a log in the person's folder "Logs" says how it went.
//
// "vam_prefs.txt" beside the companies may name, a line each, the archive, the folder of its copies, the one
// that it is restored to, and the time as HHMM. Without it the archive is the one that was open last.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/path.h"

#include <functional>
#include <string>
#include <string_view>

namespace norvo {

struct NightSettings {
    bool are_given = false;  // all four lines are there
    std::string archive;     // its name alone
    FileSpec copies;
    FileSpec restored;
    std::string time = "0100";
};
NightSettings read_night_settings(const FileSpec& file);

// What only the shell can do.
struct NightDoors {
    // Closes the company, if one is open, with a copy of today. False: somebody is at work.
    bool (*close_company)();
    FileSpec (*last_archive)();  // that was open on this machine
    // Opens an archive that nobody else sees, works in it with all rights, and closes it. Answers why it
    // couldn't, or what `work` did.
    Result (*work_in)(const FileSpec& archive, const std::function<Result()>& work);
    Result (*open_again)() = nullptr;  // what close_company() has closed, for whoever worked there
};
void watch_for_night(const NightDoors& doors);  // at the program's start

void batch_export_dumal();  // then the company is open again

}

bool vam_pref_file_is_present(const FileSpec& file, norvo::NightSettings& settings);
void vam_debug_log_message(std::string_view text);
