/*
 * Stands between SQLite and the disk for an archive's log and joins the small writes of a commit
 * into few large ones. open_log_file puts a LogFile before the disk's own file and gives SQLite
 * the methods below, which hand their calls on to it. While a WholeCommit lives, write gathers
 * adjoining bytes until the commit's last page has come; calls that read, measure, cut or sync the
 * log first write out what waits. LogSync works beside this with a descriptor of its own, for
 * commits that waited for the log alone.
 */
#include "database/log_file.h"

#include "kt4/files/replace.h"

#include <fcntl.h>
#include <sqlite3.h>

#include <algorithm>
#include <cstddef>
#include <new>
#include <span>
#include <utility>
#include <vector>

namespace database {

namespace {

constexpr std::size_t most_at_once = 0x1FFFF;  // SQLite writes no more to a disk

// The disk's own file lies behind it.
struct LogFile : sqlite3_file {
    bool gathers = false;
    std::vector<std::byte> waiting;  // of the commit that is being written
    sqlite3_int64 begin = 0;         // its place in the file
    bool ends_commit = false;        // with the page that comes next
    Until until = Until::on_disk;

    // size_of_log_file asks for room for both, so the disk's file begins right behind this object.
    sqlite3_file* real() { return reinterpret_cast<sqlite3_file*>(this + 1); }
};

}

static LogFile& self(sqlite3_file* file)
{
    return *static_cast<LogFile*>(file);
}

// When the disk refuses it, SQLite takes back the whole transaction, and nothing of it waits any more.
static int write_waiting(LogFile& log)
{
    if (log.waiting.empty())
        return SQLITE_OK;
    const int written = log.real()->pMethods->xWrite(
        log.real(), log.waiting.data(), static_cast<int>(log.waiting.size()), log.begin);
    log.waiting.clear();
    return written;
}

// What waits must be in the file before the call looks at it. If that write fails, its code is the
// answer and the call isn't made.
template <class Call> static int after_writing(sqlite3_file* file, const Call& call)
{
    const int written = write_waiting(self(file));
    return written == SQLITE_OK ? call(self(file).real()) : written;
}

// Before each page stands a line, which says of a commit's last one how long the archive is then.
static bool is_line_of_last_page(std::span<const std::byte> written)
{
    // A page has at least 512 bytes and the head of a log 32, so the length alone tells such a
    // line.
    constexpr std::size_t length_of_line = 24;
    return written.size() == length_of_line
        && std::ranges::any_of(written.subspan(4, 4), [](std::byte byte) { return byte != std::byte {}; });
}

static int write(sqlite3_file* file, const void* from, int length, sqlite3_int64 at)
{
    LogFile& log = self(file);
    if (!log.gathers)
        return log.real()->pMethods->xWrite(log.real(), from, length, at);
    const std::span bytes(static_cast<const std::byte*>(from), static_cast<std::size_t>(length));
    const auto end = log.begin + static_cast<sqlite3_int64>(log.waiting.size());
    // What waits must be one stretch of the file. With pages of 4096 bytes, 31 of them with their
    // lines, and the line of the next, make 127744 bytes; that next page would pass 131071, so
    // they go out first.
    if (at != end || log.waiting.size() + bytes.size() > most_at_once)
        if (const int written = write_waiting(log); written != SQLITE_OK)
            return written;
    if (log.waiting.empty())
        log.begin = at;
    log.waiting.insert(log.waiting.end(), bytes.begin(), bytes.end());
    // exchange answers for the write before this one. The line of the last page sets ends_commit,
    // but its page is still to come; the write that brings the page finds the flag set and sends
    // everything off.
    if (!std::exchange(log.ends_commit, is_line_of_last_page(bytes)))
        return SQLITE_OK;
    log.gathers = false;
    return write_waiting(log);
}

static int close(sqlite3_file* file)
{
    // SQLite frees this memory without running a destructor, so the LogFile is destroyed by hand
    // once the disk's file is closed.
    const int closed = self(file).real()->pMethods->xClose(self(file).real());
    self(file).~LogFile();
    return closed;
}

static int read(sqlite3_file* file, void* to, int length, sqlite3_int64 at)
{
    return after_writing(
        file, [&](sqlite3_file* real) { return real->pMethods->xRead(real, to, length, at); });
}

static int truncate(sqlite3_file* file, sqlite3_int64 size)
{
    return after_writing(file, [&](sqlite3_file* real) { return real->pMethods->xTruncate(real, size); });
}

// SQLite asks for it once a commit has been written, and before that for the head of a new log.
static int sync(sqlite3_file* file, int how)
{
    // Leaves out one sync: exchange puts until back to on_disk, so the next one reaches the disk.
    // While bytes are still being gathered, until stays as it is and the sync is a real one.
    if (!self(file).gathers && std::exchange(self(file).until, Until::on_disk) == Until::in_log)
        return SQLITE_OK;
    return after_writing(file, [&](sqlite3_file* real) { return real->pMethods->xSync(real, how); });
}

static int size(sqlite3_file* file, sqlite3_int64* size)
{
    return after_writing(file, [&](sqlite3_file* real) { return real->pMethods->xFileSize(real, size); });
}

static int lock(sqlite3_file* file, int kind)
{
    return self(file).real()->pMethods->xLock(self(file).real(), kind);
}

static int unlock(sqlite3_file* file, int kind)
{
    return self(file).real()->pMethods->xUnlock(self(file).real(), kind);
}

static int is_locked(sqlite3_file* file, int* locked)
{
    return self(file).real()->pMethods->xCheckReservedLock(self(file).real(), locked);
}

static int control(sqlite3_file* file, int what, void* about)
{
    return self(file).real()->pMethods->xFileControl(self(file).real(), what, about);
}

static int sector_size(sqlite3_file* file)
{
    return self(file).real()->pMethods->xSectorSize(self(file).real());
}

static int traits(sqlite3_file* file)
{
    return self(file).real()->pMethods->xDeviceCharacteristics(self(file).real());
}

// Version 1 ends with xDeviceCharacteristics, so SQLite doesn't call the null entries behind it.
static constexpr sqlite3_io_methods methods {1, close, read, write, truncate, sync, size, lock, unlock,
    is_locked, control, sector_size, traits, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr};

int size_of_log_file(const sqlite3_vfs& disk)
{
    return static_cast<int>(sizeof(LogFile)) + disk.szOsFile;
}

int open_log_file(sqlite3_vfs* disk, const char* name, sqlite3_file* place, int flags, int* out_flags)
{
    auto* const log = new (place) LogFile {};
    const int opened = disk->xOpen(disk, name, log->real(), flags, out_flags);
    if (opened == SQLITE_OK) {
        log->pMethods = &methods;
    } else {
        log->~LogFile();
        // Tells SQLite that nothing is open here, so that it doesn't call close.
        place->pMethods = nullptr;
    }
    return opened;
}

// Null until something was written.
static sqlite3_file* log_of(sqlite3* connection)
{
    sqlite3_file* file = nullptr;
    const int found = sqlite3_file_control(connection, "main", SQLITE_FCNTL_JOURNAL_POINTER, &file);
    // self casts without a check, so a file with other methods must not get through.
    return found == SQLITE_OK && file && file->pMethods == &methods ? file : nullptr;
}

WholeCommit::WholeCommit(sqlite3* connection, Until until)
    : log(log_of(connection))
{
    if (!log)
        return;
    self(log).waiting.reserve(most_at_once);  // no exception may pass through SQLite
    self(log).gathers = true;
    self(log).ends_commit = false;
    self(log).until = until;
}

WholeCommit::~WholeCommit()
{
    if (!log)
        return;
    self(log).gathers = false;
    self(log).until = Until::on_disk;
    self(log).waiting.clear();  // of a commit that failed
}

int write_log_again(sqlite3* connection)
{
    sqlite3_file* const log = log_of(connection);
    if (!log)
        return SQLITE_OK;
    const sqlite3_io_methods& file = *log->pMethods;
    (void)file.xSync(log, SQLITE_SYNC_NORMAL);  // it tells once of what was lost
    sqlite3_int64 size = 0;
    int result = file.xFileSize(log, &size);
    std::vector<std::byte> piece(0x10000);
    // Bytes written back to their own place count as changed for the system, so the last sync
    // takes them to the disk. A log of 150000 bytes goes in pieces of 65536, 65536 and 18928.
    for (sqlite3_int64 at = 0; result == SQLITE_OK && at < size; at += std::ssize(piece)) {
        const int length = static_cast<int>(std::min<sqlite3_int64>(std::ssize(piece), size - at));
        result = file.xRead(log, piece.data(), length, at);
        if (result == SQLITE_OK)
            result = file.xWrite(log, piece.data(), length, at);
    }
    return result == SQLITE_OK ? file.xSync(log, SQLITE_SYNC_NORMAL) : result;
}

// is_good is set from file, which must stay declared before it. The log isn't created here: if it
// can't be opened, run answers false.
LogSync::LogSync(const std::string& archive)
    : file(file_system().open(archive + "-wal", O_RDWR | O_CLOEXEC, 0))
    , is_good(file >= 0)
{
}

LogSync::~LogSync()
{
    if (file >= 0)
        (void)file_system().close(file);
}

bool LogSync::run()
{
    const std::lock_guard guard(turn);
    // The lock guards is_good too; once that is false, sync_data isn't called any more.
    is_good = is_good && file_system().sync_data(file) == 0;
    return is_good;
}

}
