// Replacing and locking files, for everybody who saves. What was there before stays until the new file is
// safe.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <new>
#include <span>
#include <string>
#include <utility>
#include <vector>

// The few calls that saving makes of the operating system; tests install one that fails, or that records what
// a power cut would leave.
class FileSystem {
public:
    virtual ~FileSystem() = default;
    virtual int open(const std::string& path, int flags, int mode) = 0;
    virtual long write_at(int file, std::span<const std::byte> data, long long at) = 0;
    virtual int truncate(int file, long long length) = 0;
    virtual int sync(int file) = 0;
    virtual int sync_data(int file) { return sync(file); }  // without the time of its last change
    virtual int close(int file) = 0;
    virtual int rename(const std::string& from, const std::string& to) = 0;
    virtual int remove(const std::string& path) = 0;
    virtual int sync_folder(const std::string& path) = 0;
};

FileSystem& file_system();
void install_file_system(FileSystem* other);  // none = the real one

// A file that comes in pieces. It grows beside the old one (with ".new" after its name); once whole it is
// made safe on the disk and takes its place. Without that nothing of it stays. One writer at a time: whoever
// may meet another holds a FileLock.
class NewFile {
public:
    NewFile() = default;
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;
    Result create(const std::string& path);
    Result append(std::span<const std::byte> piece);
    // Writes over the beginning of what was appended: a head that says what follows it.
    Result write_head(std::span<const std::byte> head);
    Result take_place();

private:
    Result write(std::span<const std::byte> bytes, long long& place);
    Result write_small_pieces();

    std::string target;
    int file = -1;
    long long end = 0;
    std::vector<std::byte> small_pieces;  // still to be written
};

// All of that at once.
Result replace_file(const std::string& path, std::span<const std::byte> content);

// The last step of that, for who wrote the new file otherwise; it must be safe on the disk. When it can't
// take the place it is removed.
Result put_in_place(const std::string& beside, const std::string& path);

void* take_file_room(std::size_t length);
void give_file_room_back(void* room);

// Room for large files: it comes in one piece, and isn't cleared before the file is read into it.
template <class Byte> struct FileRoom {
    using value_type = Byte;
    Byte* allocate(std::size_t length) { return static_cast<Byte*>(take_file_room(length)); }
    void deallocate(Byte* room, std::size_t) { give_file_room_back(room); }
    template <class Any> void construct(Any* place) { ::new (static_cast<void*>(place)) Any; }
    template <class Any, class... With> void construct(Any* place, With&&... with)
    {
        ::new (static_cast<void*>(place)) Any(std::forward<With>(with)...);
    }
    bool operator==(const FileRoom&) const = default;
};
using FileImage = std::vector<std::byte, FileRoom<std::byte>>;

// Reads a whole file; only a plain one of less than 2 GB.
Result read_file(const std::string& path, std::vector<std::byte>& content);
Result read_file(const std::string& path, FileImage& content);

// The right to write a file, held while it lives; whoever else asks gets file_error::open_for_writing. It
// lies in a file of its own beside the one it protects (with ".lock" after its name), so that file may be
// replaced.
class FileLock {
public:
    FileLock() = default;
    ~FileLock() { release(); }
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;
    Result take(const std::string& path);
    void release();

private:
    std::string lock_path;
    int file = -1;
};
