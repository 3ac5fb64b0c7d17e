// Sources of one made-up table beside the archives, texts and menus of the program, compiled into a folder
// that goes with the test.
#pragma once

#include "tools/compiler/build.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

class ScratchSources {
public:
    ScratchSources()
    {
        char name[] = "/tmp/norvo-sources-XXXXXX";
        folder = mkdtemp(name);
        std::filesystem::create_directory(folder / "panels");
        std::filesystem::create_directory(folder / "layouts");
        for (const char* shared : {"common", "archives", "layouts/page-head.yaml"})
            std::filesystem::copy(std::filesystem::path(DATA_FOLDER) / shared, folder / shared);
    }
    ~ScratchSources() { std::filesystem::remove_all(folder); }
    ScratchSources(const ScratchSources&) = delete;
    ScratchSources& operator=(const ScratchSources&) = delete;

    void write(const std::string& file, const std::string& text) { std::ofstream(folder / file) << text; }
    std::vector<std::string> build() { return compiler::build({folder, shared(), folder / "generated"}); }
    std::string shared() const { return folder / "shared"; }
    std::string generated(const std::string& file) const
    {
        std::ifstream in(folder / "generated" / "records" / file);
        return {std::istreambuf_iterator<char>(in), {}};
    }

private:
    std::filesystem::path folder;
};

// The source of the made-up table
inline std::string colours()
{
    std::ifstream in(std::string(DATA_FOLDER) + "/../tests/tools/TBZZ.yaml");
    return {std::istreambuf_iterator<char>(in), {}};
}
