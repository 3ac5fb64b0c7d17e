// The whole program as one call.
#pragma once

namespace norvo {

// Runs Norvo until the user quits. Answers the exit code of the process: 0, or 2 for a wrong argument.
int run(int argc, char** argv);

}
