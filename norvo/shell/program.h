// The program's life: start, idle turns, end. The runtime calls Prog_Manager; everything else hangs on it.
#pragma once

#include "kt4/windows/window.h"
#include "norvo/session/company_member.h"

#include <string>

namespace norvo {

// How this process works with its company.
enum class ProcessMode { client = 0, single = 2, server = 3 };
ProcessMode ZRTGetMode();

struct StartOptions {
    ProcessMode mode = ProcessMode::server;
    std::string archive;  // path or name; empty = none was asked for
};

std::int32_t Prog_Manager(ProgramMessage message, std::intptr_t data);
void set_start_options(StartOptions options);

// The first free member of the tree.
inline constexpr int program_member = 1;

const ProcedureTable& Kt2_ProcTable();

}
