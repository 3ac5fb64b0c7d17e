// The folders of two branches on their server, linked with each other as doc/exchange.md says.
#pragma once

#include <filesystem>

inline void link_branches(const std::filesystem::path& server)
{
    const std::filesystem::path sides[] = {"sede1", "sede2"};
    for (const int side : {0, 1}) {
        const std::filesystem::path here = server / sides[side];
        const std::filesystem::path there = ".." / sides[1 - side];
        std::filesystem::create_directories(here / "out");
        std::filesystem::create_directory_symlink(there / "out", here / "in");
        std::filesystem::create_symlink(there / "in_tx.txt", here / "in_mix.txt");
    }
}
