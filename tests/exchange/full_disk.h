// Disks on which something happens while files are written; each counts as long as it lives.
#pragma once

#include "kt4/files/replace.h"

#include <cerrno>
#include <fstream>
#include <functional>

class WatchedDisk : FileSystem {
protected:
    WatchedDisk() { install_file_system(this); }
    ~WatchedDisk() override { install_file_system(nullptr); }

    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return real.write_at(file, data, at);
    }
    int open(const std::string& path, int flags, int mode) override { return real.open(path, flags, mode); }
    int truncate(int file, long long length) override { return real.truncate(file, length); }
    int sync(int file) override { return real.sync(file); }
    int close(int file) override { return real.close(file); }
    int rename(const std::string& from, const std::string& to) override { return real.rename(from, to); }
    int remove(const std::string& path) override { return real.remove(path); }
    int sync_folder(const std::string& path) override { return real.sync_folder(path); }

private:
    FileSystem& real = file_system();
};

// Nothing can be written into a file that is being replaced; some may still find room before.
class FullDisk final : WatchedDisk {
public:
    explicit FullDisk(int files_before = 0)
        : room(files_before)
    {
    }

private:
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return room > 0 ? WatchedDisk::write_at(file, data, at) : (errno = ENOSPC, -1);
    }
    int rename(const std::string& from, const std::string& to) override
    {
        --room;
        return WatchedDisk::rename(from, to);
    }

    int room;
};

// Others work on after each file.
class BusyDisk final : WatchedDisk {
public:
    explicit BusyDisk(std::function<void()> work)
        : work(std::move(work))
    {
    }

private:
    int rename(const std::string& from, const std::string& to) override
    {
        work();
        return WatchedDisk::rename(from, to);
    }

    std::function<void()> work;
};

inline std::string contents_of(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}
