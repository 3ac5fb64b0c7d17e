// Tests that run side by side would read each other's agreed values and settings.
#pragma once

#include <cstdlib>
#include <string>

namespace norvo {

struct OwnProgramFolder {
    explicit OwnProgramFolder(const std::string& folder)
    {
        for (const char* home : homes)
            setenv(home, folder.c_str(), 1);
    }
    ~OwnProgramFolder()
    {
        for (const char* home : homes)
            unsetenv(home);
    }
    OwnProgramFolder(const OwnProgramFolder&) = delete;
    OwnProgramFolder& operator=(const OwnProgramFolder&) = delete;

private:
    static constexpr const char* homes[] = {"XDG_DATA_HOME", "XDG_CONFIG_HOME"};
};

}
