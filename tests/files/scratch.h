// A folder for one test, gone with it. It lies in memory where there is such a place: the tests save
// thousands of times, and a killed program loses nothing of it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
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

// All of a file; nothing where there is none.
inline std::string contents_of(const std::filesystem::path& file)
{
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}
