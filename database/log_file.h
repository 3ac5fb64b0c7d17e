// The log of an archive, to which SQLite gives one page after the other: some eighty for an invoice. The
// system gets those of a commit in one write.
#pragma once

#include <mutex>
#include <string>

struct sqlite3;
struct sqlite3_file;
struct sqlite3_vfs;

namespace database {

// How much a log needs at its place in memory, on that disk.
int size_of_log_file(const sqlite3_vfs& disk);

// As the disk's own opening.
int open_log_file(sqlite3_vfs* disk, const char* name, sqlite3_file* place, int flags, int* out_flags);

// What a commit waits for: the disk, or only the log, which others bring there.
enum class Until { on_disk, in_log };

// While it lives, the connection ends its transaction. At any other time the log has at once what SQLite
// writes: it may go on after a failure, and then reads there.
class WholeCommit {
public:
    WholeCommit(sqlite3* connection, Until until);
    ~WholeCommit();
    WholeCommit(const WholeCommit&) = delete;
    WholeCommit& operator=(const WholeCommit&) = delete;

private:
    sqlite3_file* log;
};

// A system forgets what a disk has refused to take, and with it lines of the log for which nobody had waited.
// What follows such a gap would be lost too, and what goes to its place from behind it would meet older pages
// after a power cut. Answers SQLite's code: once it is 0 the disk has the whole log.
int write_log_again(sqlite3* connection);

// Brings to the disk what the log has so far. On any thread, also while the archive goes on and is closed.
class LogSync {
public:
    explicit LogSync(const std::string& archive);
    ~LogSync();
    LogSync(const LogSync&) = delete;
    LogSync& operator=(const LogSync&) = delete;

    // After a failure all others fail too: what follows a gap in the log would be lost with it.
    bool run();

private:
    std::mutex turn;
    int file;
    bool is_good;
};

}
