// The program's life: start, idle turns, end. The runtime calls Prog_Manager; everything else hangs on it.
#pragma once

#include "kt4/windows/window.h"
#include "norvo/session/company_member.h"
#include "norvo/session/process_mode.h"

#include <string>

namespace norvo {

struct StartOptions {
    ProcessMode mode = ProcessMode::server;
    std::string archive;  // path or name; empty = none was asked for
    std::string server;   // of a client: "host" or "host:port"; empty = it is looked for
};
const StartOptions& start_options();

std::int32_t Prog_Manager(ProgramMessage message, std::intptr_t data);
void end_after_fatal_error();
void set_start_options(StartOptions options);
// Who has chosen the office's archive in the wizard joins its server at each start, until he chooses again.
bool works_in_office();
void work_in_office(bool office);  // for now; changed only while no company is open
void choose_office(bool office);   // at the next starts too

// The first free member of the tree.
inline constexpr int program_member = 1;

const ProcedureTable& Kt2_ProcTable();

}
