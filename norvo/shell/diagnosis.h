// What support staff look at in a running program.
#pragma once

#include <string>

namespace norvo {

void open_memory_window();
// A line to type commands in: stat, recinfo, and the few words that the database knows; `help` lists those.
void open_error();

// How many records each archive has, in a text file of the program's folder.
void dump_dbstatus();
void dump_trace();  // the last commands, errors and refusals, without a word of the firm's
std::string status_dump();

}
