// The whole compiler in one call.
#pragma once

#include <string>
#include <vector>

namespace compiler {

struct Folders {
    std::string sources;    // data/
    std::string shared;     // gets norvo.res and NorvoDic.vdic
    std::string generated;  // gets records/
};

// Reads every source and writes all files, or writes nothing and says what is wrong: a line for each source.
std::vector<std::string> build(const Folders& folders);

}
