// The records that a new company begins with: data/templates, read into the bytes that the database keeps.
#pragma once

#include "kt4/base/code.h"

#include <cstddef>
#include <string>
#include <vector>

namespace compiler {

struct SeedRecord {
    Code archive = 0;
    std::vector<std::byte> bytes;  // the whole record; its header is empty
};

// In the order written, those that it builds on first. Throws Refusal (source.h) with file and line.
std::vector<SeedRecord> read_template(const std::string& sources, const std::string& name);

}
