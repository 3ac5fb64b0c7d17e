/*
 * Replaces and reads files whole, so that a name stands for the old content or the complete new
 * one. NewFile writes to a file beside the target: create opens it, append and write_head fill it,
 * take_place syncs it and renames it over the old one. Dropped before that, it removes its file.
 * These steps go through file_system(), which can be exchanged; reading and locking call the
 * system directly. NewFile takes no FileLock, so callers that share a path take one themselves.
 */
#include "kt4/files/replace.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <string_view>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <utility>

namespace {

class RealFileSystem : public FileSystem {
public:
    int open(const std::string& path, int flags, int mode) override
    {
        return ::open(path.c_str(), flags | O_CLOEXEC, mode);
    }
    long write_at(int file, std::span<const std::byte> data, long long at) override
    {
        return ::pwrite(file, data.data(), data.size(), at);
    }
    int truncate(int file, long long length) override { return ::ftruncate(file, length); }
    int sync(int file) override { return ::fsync(file); }
    int sync_data(int file) override { return ::fdatasync(file); }
    int close(int file) override { return ::close(file); }
    int rename(const std::string& from, const std::string& to) override
    {
        return ::rename(from.c_str(), to.c_str());
    }
    int remove(const std::string& path) override { return ::unlink(path.c_str()); }
    int sync_folder(const std::string& path) override
    {
        const int folder = ::open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
        if (folder < 0)
            return -1;
        // Some file systems keep folders safe by themselves and refuse the call.
        const int synced = ::fsync(folder) < 0 && errno != EINVAL && errno != ENOTSUP ? -1 : 0;
        // close may change errno, from which the caller reads why fsync failed.
        const int error = errno;
        ::close(folder);
        errno = error;
        return synced;
    }
};

}

static FileSystem* installed = nullptr;

FileSystem& file_system()
{
    static RealFileSystem real;
    return installed ? *installed : real;
}

void install_file_system(FileSystem* other)
{
    // The pointer is not owned: what it points to has to live as long as it is installed, and
    // nullptr brings the real one back. Exchange it while no NewFile is open, for its descriptor
    // belongs to the system that opened it.
    installed = other;
}

static std::string folder_of(const std::string& path)
{
    const std::size_t slash = path.rfind('/');
    return slash == path.npos ? "." : slash == 0 ? "/" : path.substr(0, slash);
}

// Behind a symbolic link lies the file to replace; the link stays.
static std::string behind_links(const std::string& path)
{
    // realpath fails for a file that doesn't exist yet; then the path stays as given.
    const std::unique_ptr<char, decltype(&std::free)> real(::realpath(path.c_str(), nullptr), &std::free);
    return real ? real.get() : path;
}

static Result last_error()
{
    return code_from_errno(errno);
}

static std::string beside(const std::string& path)
{
    // In the same folder and so on the same file system, since rename can't cross to another.
    return path + ".new";
}

// The new file takes over the rights and the attributes of the old one.
static void take_over(const std::string& from, const std::string& to)
{
    struct stat old { };
    if (::stat(from.c_str(), &old) < 0)
        return;
    if (::chmod(to.c_str(), old.st_mode & 07777) < 0)
        return;
    std::vector<char> names(4096);
    const ssize_t length = ::listxattr(from.c_str(), names.data(), names.size());
    // Each name in the list ends with a zero, hence the one more that is cut off. After an error
    // length is below 0 and the loop doesn't run.
    for (std::string_view rest(names.data(), length > 0 ? length : 0); !rest.empty();) {
        const std::string name(rest.substr(0, rest.find('\0')));
        rest.remove_prefix(name.size() + 1);
        char value[1024];
        const ssize_t size = ::getxattr(from.c_str(), name.c_str(), value, sizeof value);
        if (!name.starts_with("user.") || size < 0)
            continue;
        // A file system without attributes has none to lose.
        [[maybe_unused]] const int kept = ::setxattr(to.c_str(), name.c_str(), value, size, 0);
    }
}

Result put_in_place(const std::string& beside, const std::string& path)
{
    if (file_system().rename(beside, path) < 0) {
        const Result refused = last_error();
        file_system().remove(beside);
        return refused;
    }
    // An error here comes after the exchange: the new content already has the name, but may not
    // outlast a power failure.
    return file_system().sync_folder(folder_of(path)) < 0 ? last_error() : Result {0};
}

NewFile::~NewFile()
{
    if (file < 0)
        return;
    file_system().close(file);
    file_system().remove(beside(target));
}

Result NewFile::create(const std::string& path)
{
    target = behind_links(path);
    // O_TRUNC empties what a run that broke off left behind. O_NOFOLLOW refuses a link under this
    // name instead of writing to its target.
    file = file_system().open(beside(target), O_WRONLY | O_CREAT | O_TRUNC | O_NOFOLLOW, 0666);
    if (file < 0)
        return last_error();
    take_over(target, beside(target));
    return 0;
}

Result NewFile::write(std::span<const std::byte> bytes, long long& place)
{
    while (!bytes.empty()) {
        const long written = file_system().write_at(file, bytes, place);
        if (written < 0 && errno == EINTR)
            continue;
        // pwrite may take less than it is given, so the loop goes on behind what was written. An
        // answer of 0 would keep it going for ever and counts as a full disk.
        if (written <= 0)
            return written < 0 ? last_error() : Result {file_error::disk_full};
        bytes = bytes.subspan(static_cast<std::size_t>(written));
        place += written;
    }
    return 0;
}

Result NewFile::write_small_pieces()
{
    const Result written = write(small_pieces, end);
    small_pieces.clear();
    return written;
}

Result NewFile::append(std::span<const std::byte> piece)
{
    constexpr std::size_t worth_a_write = 1 << 16;
    // With 60000 bytes waiting, a piece of 5000 is kept, while one of 6000 makes 66000 and both
    // are written, the waiting ones first. For a kept piece the 0 doesn't mean written; its error
    // comes from a later call.
    if (small_pieces.size() + piece.size() < worth_a_write) {
        small_pieces.insert(small_pieces.end(), piece.begin(), piece.end());
        return 0;
    }
    const Result written = write_small_pieces();
    return written.ok() ? write(piece, end) : written;
}

Result NewFile::write_head(std::span<const std::byte> head)
{
    long long start = 0;
    // Waiting pieces go first, or they could later be written over the head. end isn't moved by
    // the head, so an append must have made room for it at the start.
    const Result written = write_small_pieces();
    return written.ok() ? write(head, start) : written;
}

Result NewFile::take_place()
{
    Result result = write_small_pieces();
    // Without this sync before the rename, a power failure could leave the name with a file that
    // lacks its content.
    if (result.ok() && file_system().sync(file) < 0)
        result = last_error();
    // file becomes -1 whatever close answers, so the destructor has nothing left to do. The first
    // error is the one that is kept.
    if (file_system().close(std::exchange(file, -1)) < 0 && result.ok())
        result = last_error();
    if (result.ok())
        return put_in_place(beside(target), target);
    file_system().remove(beside(target));
    return result;
}

Result replace_file(const std::string& path, std::span<const std::byte> content)
{
    NewFile file;
    Result result = file.create(path);
    if (result.ok())
        result = file.append(content);
    return result.ok() ? file.take_place() : result;
}

// Many small steps into memory that isn't there yet cost more than a large file itself.
void* take_file_room(std::size_t length)
{
    constexpr std::size_t large_page = 2 << 20;
    // aligned_alloc wants a multiple of the alignment: 3 MiB become 4.
    const std::size_t whole_pages = (length + large_page - 1) / large_page * large_page;
    const bool is_large = length > large_page / 8;
    void* const room = is_large ? std::aligned_alloc(large_page, whole_pages) : std::malloc(length);
    if (!room)
        throw std::bad_alloc();
    if (is_large) {
        ::madvise(room, whole_pages, MADV_HUGEPAGE);
        ::madvise(room, length, MADV_POPULATE_WRITE);  // where the system has no large ones
    }
    return room;
}

void give_file_room_back(void* room)
{
    // free takes room from malloc and from aligned_alloc alike.
    std::free(room);
}

template <class Bytes> static Result read_open_file(int file, Bytes& content)
{
    struct stat about { };
    if (::fstat(file, &about) < 0)
        return last_error();
    if (!S_ISREG(about.st_mode) || about.st_size > INT32_MAX)
        return bad_argument;
    content.resize(static_cast<std::size_t>(about.st_size));
    std::size_t at = 0;
    while (at < content.size()) {
        const ssize_t got = ::pread(file, content.data() + at, content.size() - at, static_cast<off_t>(at));
        if (got < 0 && errno != EINTR)
            return last_error();
        // The file has become shorter since fstat. An interrupted call, in contrast, adds 0 below
        // and is tried again.
        if (got == 0)
            return file_error::end_of_file;
        at += got > 0 ? static_cast<std::size_t>(got) : 0;
    }
    return 0;
}

template <class Bytes> static Result read_whole(const std::string& path, Bytes& content)
{
    // A pipe under that name must not keep the program waiting.
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (file < 0)
        return last_error();
    const Result result = read_open_file(file, content);
    ::close(file);
    return result;
}

Result read_file(const std::string& path, std::vector<std::byte>& content)
{
    return read_whole(path, content);
}

Result read_file(const std::string& path, FileImage& content)
{
    return read_whole(path, content);
}

// Whoever held the lock before may have removed its file meanwhile: then the lock counts for nothing.
static bool still_there(int file, const std::string& path)
{
    struct stat locked { };
    struct stat present { };
    return ::fstat(file, &locked) == 0 && ::stat(path.c_str(), &present) == 0
        && locked.st_ino == present.st_ino && locked.st_dev == present.st_dev;
}

Result FileLock::take(const std::string& path)
{
    release();
    lock_path = behind_links(path) + ".lock";
    for (;;) {
        file = ::open(lock_path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0666);
        if (file < 0)
            return last_error();
        const bool locked = ::flock(file, LOCK_EX | LOCK_NB) == 0;
        const int error = errno;
        if (locked && still_there(file, lock_path))
            return 0;
        ::close(std::exchange(file, -1));
        // Another round follows an interrupted call, or a lock won on a file that has lost its
        // name. A lock held elsewhere is answered at once, without waiting.
        if (!locked && error != EINTR)
            return error == EWOULDBLOCK ? Result {file_error::open_for_writing}
                                        : Result {code_from_errno(error)};
    }
}

// The file is removed while the lock still holds. The other way round, someone could take the lock
// between the two calls and have the file removed under it. Whoever gets the lock on the removed
// file learns of it from still_there.
void FileLock::release()
{
    if (file < 0)
        return;
    ::unlink(lock_path.c_str());
    ::close(std::exchange(file, -1));
}
