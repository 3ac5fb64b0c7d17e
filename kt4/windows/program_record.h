// The record of the running program: what the runtime and the program know of it. Only the main thread reads
// and writes it.
#pragma once

#include "kt4/files/path.h"
#include "kt4/files/small_database.h"
#include "kt4/windows/window.h"

#include <string>

namespace program_state {
inline constexpr unsigned in_background = 2;  // another program of the desktop is in front
}

struct ProgramRecord {
    ProgramRecord() { SDBCreate(sdb); }

    std::string progName;
    FileSpec appSpec;       // the program's own file
    FileSpec progSpec;      // the folder where the companies and shared files lie
    SDB sdb;                // small texts and pictures that forms and prints look up
    MenuChoice menuChoice;  // the last one
    int sleepTicks = 5;     // the longest wait for an event
    unsigned stateFlags = 0;
    std::uint32_t lastKeyTicks = 0;  // when the user typed last
};
extern ProgramRecord AppPars;

inline bool WPU_IsSuspended()
{
    return AppPars.stateFlags & program_state::in_background;
}
