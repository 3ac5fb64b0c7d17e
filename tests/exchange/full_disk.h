// While one lives, nothing can be written into a file that is being replaced; some may still find room
// before.
#pragma once

#include "kt4/files/replace.h"

#include <cerrno>
#include <fstream>

class FullDisk final : FileSystem {
public:
    explicit FullDisk(int files_before = 0)
        : room(files_before)
    {
        install_file_system(this);
    }
    ~FullDisk() override { install_file_system(nullptr); }

private:
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return room > 0 ? real.write_at(file, data, at) : (errno = ENOSPC, -1);
    }

    int open(const std::string& path, int flags, int mode) override { return real.open(path, flags, mode); }
    int truncate(int file, long long length) override { return real.truncate(file, length); }
    int sync(int file) override { return real.sync(file); }
    int close(int file) override { return real.close(file); }
    int rename(const std::string& from, const std::string& to) override
    {
        --room;
        return real.rename(from, to);
    }
    int remove(const std::string& path) override { return real.remove(path); }
    int sync_folder(const std::string& path) override { return real.sync_folder(path); }

    FileSystem& real = file_system();
    int room;
};

inline std::string contents_of(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
