// Replacing and locking files, for everybody who saves. What was there before stays until the new file is
// safe.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <span>
#include <string>

// The few calls that saving makes of the operating system; tests install one that fails, or that records what
// a power cut would leave.
class FileSystem {
public:
    virtual ~FileSystem() = default;
    virtual int open(const std::string& path, int flags, int mode) = 0;
    virtual long write_at(int file, std::span<const std::byte> data, long long at) = 0;
    virtual int truncate(int file, long long length) = 0;
    virtual int sync(int file) = 0;
    virtual int close(int file) = 0;
    virtual int rename(const std::string& from, const std::string& to) = 0;
    virtual int remove(const std::string& path) = 0;
    virtual int sync_folder(const std::string& path) = 0;
};

FileSystem& file_system();
void install_file_system(FileSystem* other);  // none = the real one

// Writes the file beside the old one, makes it safe on the disk, then puts it in its place.
Result replace_file(const std::string& path, std::span<const std::byte> content);

// Held while it lives; another process that asks gets file_error::open_for_writing.
class FileLock {
public:
    FileLock() = default;
    ~FileLock() { release(); }
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;
    Result take(const std::string& path);
    void release();

private:
    int file = -1;
};
