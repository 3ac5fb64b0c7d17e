// A file that is read and written at any place: one of the disk, or one that lies in a container.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>

class OpenFile {
public:
    virtual ~OpenFile() = default;  // closes it
    // How many bytes came: fewer than asked at the end of the file, 0 behind it.
    virtual Result read_at(std::span<std::byte> to, std::int64_t at) = 0;
    virtual Result write_at(std::span<const std::byte> data, std::int64_t at)
        = 0;  // all of them, or an error
    virtual std::int64_t length() = 0;
    virtual Result truncate(std::int64_t length) = 0;  // or makes it longer, with zeros
    virtual Result sync() = 0;                         // what was written is safe on the disk
    // Says whether all has arrived; afterwards nothing else may be called.
    virtual Result close() { return 0; }
};

enum class FileAccess {
    read,
    read_unchanged,  // refused while somebody writes it, and keeps writers out
    write,           // alone: the next one gets file_error::open_for_writing
    create           // the same; it is made if it isn't there
};

Result open_disk_file(std::unique_ptr<OpenFile>& file, const std::string& path, FileAccess access);
