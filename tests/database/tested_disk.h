// While it lives, SQLite writes through the program's own file system calls, so that a test can let them fail
// or cut the power between them.
#pragma once

#include "database/log_file.h"
#include "kt4/files/replace.h"

#include <cerrno>
#include <fcntl.h>
#include <new>
#include <sqlite3.h>

// Two layers lie over SQLite's default one. "files" is what SQLite sees: it hands the log to the
// program's own log file code and opens the rest itself. "disk" lies beneath, and leads writing,
// truncating, syncing and deleting through file_system(), while reading and locking go to the
// layer below. Both "below" and "disk" are static, as the callbacks are, so there can be one
// TestedDisk at a time.
class TestedDisk {
public:
    TestedDisk()
    {
        // Has to come before the registration, or it would find this very layer.
        below = sqlite3_vfs_find(nullptr);
        disk = *below;
        // Version 1 keeps SQLite from using the later entries that were copied along.
        disk.iVersion = 1;
        // One piece of memory holds the File and, right behind it, the file of the layer below.
        disk.szOsFile = static_cast<int>(sizeof(File)) + below->szOsFile;
        disk.xOpen = open;
        disk.xDelete = remove;
        files = disk;
        files.zName = "tested";
        files.szOsFile = database::size_of_log_file(disk);
        files.xOpen = open_as_program;
        // The 1 makes it the default, so connections that name no layer use it without knowing.
        sqlite3_vfs_register(&files, 1);
    }
    ~TestedDisk() { sqlite3_vfs_unregister(&files); }
    // SQLite keeps a pointer to "files" while it is registered, so the object must stay where it
    // is.
    TestedDisk(const TestedDisk&) = delete;
    TestedDisk& operator=(const TestedDisk&) = delete;

private:
    // SQLite gives the room for it; the file of the layer below lies behind.
    struct File : sqlite3_file {
        // A second descriptor for the same file. Writes and syncs go through it, reads and locks
        // through the file behind.
        int file = -1;
        bool is_new = false;
        std::string folder;
        sqlite3_file* real() { return reinterpret_cast<sqlite3_file*>(this + 1); }
    };
    static File& self(sqlite3_file* file) { return *static_cast<File*>(file); }
    static sqlite3_file* real(sqlite3_file* file) { return self(file).real(); }

    static int open(sqlite3_vfs*, const char* name, sqlite3_file* place, int flags, int* out_flags)
    {
        // It gets the methods of the layer below, so its writes are neither refused nor counted
        // among the cuts.
        if (!name)  // a passing file, in which SQLite remembers what it may have to undo
            return below->xOpen(below, name, place, flags, out_flags);
        // SQLite gives raw memory, and the string in File has to be constructed in it. The
        // destructor is called by hand, here after a failure or otherwise in close.
        File& file = *new (place) File {};
        // SQLite calls xClose after a failed opening too, unless this is null.
        file.pMethods = nullptr;
        file.folder = std::filesystem::path(name).parent_path();
        // Has to be asked before the opening, which may create the file.
        file.is_new = !std::filesystem::exists(name);
        const int create = flags & SQLITE_OPEN_CREATE ? O_CREAT : 0;
        file.file = file_system().open(name, O_RDWR | create, 0644);
        const int opened
            = file.file < 0 ? SQLITE_CANTOPEN : below->xOpen(below, name, file.real(), flags, out_flags);
        if (opened == SQLITE_OK)
            file.pMethods = &methods;
        else
            file.~File();
        return opened;
    }
    static int open_as_program(sqlite3_vfs*, const char* name, sqlite3_file* place, int flags, int* out_flags)
    {
        return (flags & SQLITE_OPEN_WAL) != 0 ? database::open_log_file(&disk, name, place, flags, out_flags)
                                              : open(&disk, name, place, flags, out_flags);
    }
    static int remove(sqlite3_vfs*, const char* name, int sync)
    {
        // SQLite tells a file that was already gone from one that couldn't be deleted, and takes
        // the first for harmless.
        if (file_system().remove(name) != 0)
            return errno == ENOENT ? SQLITE_IOERR_DELETE_NOENT : SQLITE_IOERR_DELETE;
        const std::string folder = std::filesystem::path(name).parent_path();
        return sync && file_system().sync_folder(folder) != 0 ? SQLITE_IOERR_DIR_FSYNC : SQLITE_OK;
    }

    // A full disk keeps its own code, so that the caller can tell it from a broken one.
    static int failure(int otherwise) { return errno == ENOSPC ? SQLITE_FULL : otherwise; }

    static int close(sqlite3_file* file)
    {
        (void)file_system().close(self(file).file);
        // The file below lies in the same memory, so it is closed before the File is destroyed.
        const int closed = real(file)->pMethods->xClose(real(file));
        self(file).~File();
        return closed;
    }
    static int read(sqlite3_file* file, void* to, int length, sqlite3_int64 at)
    {
        return real(file)->pMethods->xRead(real(file), to, length, at);
    }
    static int write(sqlite3_file* file, const void* from, int length, sqlite3_int64 at)
    {
        const std::span data(static_cast<const std::byte*>(from), static_cast<std::size_t>(length));
        // A write that stored fewer bytes than asked counts as failed.
        return file_system().write_at(self(file).file, data, at) == length ? SQLITE_OK
                                                                           : failure(SQLITE_IOERR_WRITE);
    }
    static int truncate(sqlite3_file* file, sqlite3_int64 length)
    {
        return file_system().truncate(self(file).file, length) == 0 ? SQLITE_OK : SQLITE_IOERR_TRUNCATE;
    }
    static int sync(sqlite3_file* file, int)
    {
        if (file_system().sync(self(file).file) != 0)
            return SQLITE_IOERR_FSYNC;
        // The first sync of a new file syncs its folder too, since without that the name could be
        // lost with the power though the content is on the disk.
        if (std::exchange(self(file).is_new, false) && file_system().sync_folder(self(file).folder) != 0)
            return SQLITE_IOERR_DIR_FSYNC;
        return SQLITE_OK;
    }
    static int size(sqlite3_file* file, sqlite3_int64* length)
    {
        return real(file)->pMethods->xFileSize(real(file), length);
    }
    static int lock(sqlite3_file* file, int kind) { return real(file)->pMethods->xLock(real(file), kind); }
    static int unlock(sqlite3_file* file, int kind)
    {
        return real(file)->pMethods->xUnlock(real(file), kind);
    }
    static int reserved(sqlite3_file* file, int* held)
    {
        return real(file)->pMethods->xCheckReservedLock(real(file), held);
    }
    static int control(sqlite3_file* file, int what, void* about)
    {
        return real(file)->pMethods->xFileControl(real(file), what, about);
    }
    static int sector(sqlite3_file* file) { return real(file)->pMethods->xSectorSize(real(file)); }
    static int device(sqlite3_file* file) { return real(file)->pMethods->xDeviceCharacteristics(real(file)); }

    // What connections to one file share in memory.
    static int map(sqlite3_file* file, int region, int size, int extend, void volatile** to)
    {
        return real(file)->pMethods->xShmMap(real(file), region, size, extend, to);
    }
    static int lock_map(sqlite3_file* file, int offset, int count, int flags)
    {
        return real(file)->pMethods->xShmLock(real(file), offset, count, flags);
    }
    static void order(sqlite3_file* file) { real(file)->pMethods->xShmBarrier(real(file)); }
    static int unmap(sqlite3_file* file, int remove)
    {
        return real(file)->pMethods->xShmUnmap(real(file), remove);
    }

    // Version 2 brings the shared memory calls that SQLite needs for its log. The two nulls belong
    // to version 3 and aren't asked for. The order is that of the struct's fields.
    static constexpr sqlite3_io_methods methods {2, close, read, write, truncate, sync, size, lock, unlock,
        reserved, control, sector, device, map, lock_map, order, unmap, nullptr, nullptr};
    static inline sqlite3_vfs* below = nullptr;
    static inline sqlite3_vfs disk {};
    sqlite3_vfs files {};
};
