// How long this machine takes for work of its disk and its processor. No command runs it: whoever looks for
// the reason of a slow installation does, and compares the lines of the file.
#pragma once

#include "kt4/files/file.h"

#include <cstdint>

namespace norvo {

struct Benchmark {
    std::uint32_t start = 0;  // in ticks, 60 a second
    std::uint32_t end = 0;
    std::uint32_t elapsed = 0;
    bool writes = false;
    FAFileHandle file;
};

inline constexpr std::int32_t no_benchmark = -7003;

// An empty name or title is the usual one. None when the file can't be written.
std::unique_ptr<Benchmark> initbench(const std::string& file, const std::string& title, bool writes);
Result startbench(Benchmark* benchmark);
Result stopbench(Benchmark* benchmark);  // adds the ticks to the line in the file
Result disposebench(std::unique_ptr<Benchmark> benchmark);

Result testdisk_RW(int count = 0);  // so many sentences, written and read again; 0 = 20,000
int testcpu(int count = 0);         // sorts so many numbers the slow way; answers the smallest

}
