// Tests that run side by side would read each other's agreed values.
#pragma once

#include <cstdlib>
#include <string>

namespace norvo {

struct OwnProgramFolder {
    explicit OwnProgramFolder(const std::string& folder) { setenv("XDG_DATA_HOME", folder.c_str(), 1); }
    ~OwnProgramFolder() { unsetenv("XDG_DATA_HOME"); }
    OwnProgramFolder(const OwnProgramFolder&) = delete;
    OwnProgramFolder& operator=(const OwnProgramFolder&) = delete;
};

}
