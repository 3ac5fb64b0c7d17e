// A folder for one test, gone with it. It lies in memory where there is such a place: the tests save
// thousands of times, and a killed program loses nothing of it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>
#include <unistd.h>

class Scratch {
public:
    Scratch()
    {
        const bool in_memory = ::access("/dev/shm", W_OK) == 0;
        std::string name = std::string(in_memory ? "/dev/shm" : "/tmp") + "/norvo-XXXXXX";
        folder = ::mkdtemp(name.data());
    }
    ~Scratch() { std::filesystem::remove_all(folder); }
    Scratch(const Scratch&) = delete;
    Scratch& operator=(const Scratch&) = delete;
    std::string operator/(const char* name) const { return (folder / name).string(); }

    std::filesystem::path folder;
};
