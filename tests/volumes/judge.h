// What volume.py says of our containers, record files, logs and backups. It was written apart from the code
// that it judges, and shares nothing with it.
#pragma once

#include "tests/devices/outside.h"

// Runs one of its commands, such as "check FILE" or "write FOLDER FILE --shape 3"; `volume.py --help` lists
// them. Answers what it writes, "failed: " before it when something is wrong; a sound file gives nothing.
inline std::string judge(const std::string& command)
{
    return output_of("python3 " + beside_tests("volumes/volume.py") + ' ' + command);
}
