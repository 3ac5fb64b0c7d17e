// While one lives, nothing can be written into a file that is being replaced.
#pragma once

#include "kt4/files/replace.h"

#include <cerrno>
#include <fstream>

class FullDisk final : FileSystem {
public:
    FullDisk() { install_file_system(this); }
    ~FullDisk() override { install_file_system(nullptr); }

private:
    long write_at(int, std::span<const std::byte>, long long) override { return errno = ENOSPC, -1; }

    int open(const std::string& path, int flags, int mode) override { return real.open(path, flags, mode); }
    int truncate(int file, long long length) override { return real.truncate(file, length); }
    int sync(int file) override { return real.sync(file); }
    int close(int file) override { return real.close(file); }
    int rename(const std::string& from, const std::string& to) override { return real.rename(from, to); }
    int remove(const std::string& path) override { return real.remove(path); }
    int sync_folder(const std::string& path) override { return real.sync_folder(path); }

    FileSystem& real = file_system();
};

inline std::string contents_of(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
