// A disk without room, as long as it lives.
#pragma once

#include "tests/files/power_cut.h"

// Nothing can be written into a file that is being replaced; some may still find room before.
class FullDisk final : PassingFileSystem {
public:
    explicit FullDisk(int files_before = 0)
        : room(files_before)
    {
    }

private:
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return room > 0 ? real.write_at(file, data, at) : (errno = ENOSPC, -1);
    }
    int rename(const std::string& from, const std::string& to) override
    {
        --room;
        return real.rename(from, to);
    }

    int room;
};
