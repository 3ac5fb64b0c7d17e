// The records that a company begins with, from a source that names their fields: data/templates for new
// companies, tests/seeds for tests.
#pragma once

#include "kt4/base/code.h"

#include <cstddef>
#include <string>
#include <vector>

namespace seeds {

struct Entry {
    Code archive = 0;
    std::vector<std::byte> bytes;  // the whole record; its header is empty
    std::vector<std::vector<std::byte>> rows;
    bool is_card = false;  // written as a card is: it gets its number, and is posted
    std::string place;     // "file:line"
};

// In the order written, those that it builds on first. `data` is the folder of all sources. Both throw
// compiler::Refusal (tools/compiler/source.h) with file and line.
std::vector<Entry> read(const std::string& data, const std::string& file);
// Takes the place of an archive that is there; no other may be open.
void make_archive(const std::vector<Entry>& entries, const std::string& path);

}
