// One running program for a person: a second start brings it to the front, hands its archive over and ends.
#pragma once

#include <string>

namespace norvo {

// True when a running program took the archive: a path, a name, or nothing.
bool hand_over_archive(const std::string& archive);

// The running program's side. What it gets arrives as EventKind::open_file.
void listen_for_starts();
void take_handed_archives();  // at idle
void end_listening();

}
