/*
 * Reads and writes a regular file of the disk at any place, behind the OpenFile interface.
 * open_disk_file gets a descriptor, hands it to a DiskFile, and then refuses what isn't a regular
 * file or is locked by somebody else. DiskFile repeats short or interrupted reads and writes until
 * all is done, the file ends or an error comes, and turns errno into the program's own codes.
 */
#include "kt4/volumes/open_file.h"

#include "kt4/files/path.h"
#include "kt4/files/replace.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

static Result last_error()
{
    return code_from_errno(errno);
}

static Result answer(int called)
{
    return called < 0 ? last_error() : Result {0};
}

namespace {

class DiskFile : public OpenFile {
public:
    explicit DiskFile(int opened)
        : file(opened)
    {
    }
    ~DiskFile() override
    {
        if (file >= 0)
            file_system().close(file);
    }
    DiskFile(const DiskFile&) = delete;
    DiskFile& operator=(const DiskFile&) = delete;

    Result read_at(std::span<std::byte> to, std::int64_t at) override
    {
        std::size_t got = 0;
        while (got < to.size()) {
            const ssize_t piece = ::pread(
                file, to.data() + got, to.size() - got, static_cast<off_t>(at) + static_cast<off_t>(got));
            if (piece < 0 && errno != EINTR)
                return last_error();
            if (piece == 0)
                break;
            got += piece > 0 ? static_cast<std::size_t>(piece) : 0;
        }
        return static_cast<std::int32_t>(got);
    }
    Result write_at(std::span<const std::byte> data, std::int64_t at) override
    {
        while (!data.empty()) {
            const long written = file_system().write_at(file, data, at);
            if (written < 0 && errno == EINTR)
                continue;
            // Nothing written and no error counts as a full disk; trying again could go on for
            // ever.
            if (written <= 0)
                return written < 0 ? last_error() : Result {file_error::disk_full};
            data = data.subspan(static_cast<std::size_t>(written));
            at += written;
        }
        return 0;
    }
    std::int64_t length() override
    {
        struct stat about { };
        return ::fstat(file, &about) < 0 ? last_error().code : about.st_size;
    }
    Result truncate(std::int64_t length) override { return answer(file_system().truncate(file, length)); }
    Result sync() override { return answer(file_system().sync(file)); }
    // The descriptor is given up before the call, so the destructor can't close it a second time,
    // even when this close fails.
    Result close() override { return answer(file_system().close(std::exchange(file, -1))); }

private:
    int file;
};

}

Result open_disk_file(std::unique_ptr<OpenFile>& file, const std::string& path, FileAccess access)
{
    const bool reads = access == FileAccess::read || access == FileAccess::read_unchanged;
    const int flags = (reads ? O_RDONLY : O_RDWR) | (access == FileAccess::create ? O_CREAT : 0);
    // A pipe under that name must not keep the program waiting.
    const int opened = file_system().open(as_on_disk(path), flags | O_NONBLOCK, 0666);
    if (opened < 0)
        return last_error();
    // The object owns the descriptor from here on, so file.reset() closes it after a refusal.
    file = std::make_unique<DiskFile>(opened);
    struct stat about { };
    // Plain read takes no lock and so opens a file that is being written; read_unchanged takes a
    // shared lock, write and create an exclusive one. LOCK_NB answers at once instead of waiting
    // for the other holder.
    Result result = 0;
    if (::fstat(opened, &about) < 0 || !S_ISREG(about.st_mode))
        result = file_error::not_found;
    else if (access != FileAccess::read && ::flock(opened, (reads ? LOCK_SH : LOCK_EX) | LOCK_NB) < 0)
        result = errno == EWOULDBLOCK ? Result {file_error::open_for_writing}
            : reads                   ? Result {0}  // a share without locks
                                      : last_error();
    if (!result.ok())
        file.reset();
    return result;
}
