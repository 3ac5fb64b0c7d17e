// Sources of one made-up table beside the archives, texts and menus of the program, compiled into a folder
// that goes with the test.
#pragma once

#include "tests/files/scratch.h"
#include "tools/compiler/build.h"

#include <string>
#include <vector>

class ScratchSources : Scratch {
public:
    ScratchSources()
    {
        std::filesystem::create_directory(folder / "panels");
        std::filesystem::create_directory(folder / "layouts");
        for (const char* shared : {"common", "archives", "layouts/page-head.yaml"})
            std::filesystem::copy(std::filesystem::path(DATA_FOLDER) / shared, folder / shared);
    }

    void write(const std::string& file, const std::string& text) { std::ofstream(folder / file) << text; }
    std::vector<std::string> build() { return compiler::build({folder, shared(), folder / "generated"}); }
    std::string shared() const { return folder / "shared"; }
    std::string generated(const std::string& file) const
    {
        return contents_of(folder / "generated" / "records" / file);
    }
};

// The source of the made-up table
inline std::string colours()
{
    return contents_of(std::string(DATA_FOLDER) + "/../tests/tools/TBZZ.yaml");
}
