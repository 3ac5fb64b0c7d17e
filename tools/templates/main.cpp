// Makes an archive of a template or a seed: norvo-template DATA_FOLDER SOURCE.yaml ARCHIVE.SOLV
#include "tools/compiler/source.h"
#include "tools/templates/seed.h"

#include <filesystem>
#include <iostream>

int main(int argc, char** argv)
{
    if (argc != 4) {
        std::cerr << "norvo-template DATA_FOLDER SOURCE.yaml ARCHIVE.SOLV\n";
        return 2;
    }
    try {
        seeds::make_archive(seeds::read(argv[1], argv[2]), argv[3]);
    } catch (const compiler::Refusal& refusal) {
        std::cerr << refusal.message << '\n';
        std::filesystem::remove(argv[3]);
        return 1;
    }
    return 0;
}
