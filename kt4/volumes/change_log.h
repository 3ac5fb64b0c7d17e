// Logs of changes: files to which entries are only ever added, so that after a crash all that was done can be
// done again.
//
// An entry is on the disk when the call that adds it comes back. A log that was cut off says so when it
// opens; repaired, it ends with its last whole entry.
#pragma once

#include "kt4/base/date.h"
#include "kt4/files/path.h"
#include "kt4/volumes/open_file.h"

#include <initializer_list>
#include <vector>

namespace log_error {
inline constexpr std::int32_t not_open = general_error(-24);
inline constexpr std::int32_t bad_entry = general_error(-22);  // an unknown operation, or no entry there
inline constexpr std::int32_t no_log = general_error(-28);
inline constexpr std::int32_t damaged = general_error(-29);
inline constexpr std::int32_t marked_twice = general_error(-16);  // a transaction's start, or its end
}

namespace log_operation {
inline constexpr int start_transaction = 0;
inline constexpr int commit_transaction = 1;
inline constexpr int roll_back_transaction = 2;
inline constexpr int start_checkpoint = 3;
inline constexpr int commit_checkpoint = 4;
inline constexpr int abort_checkpoint = 5;
inline constexpr int start_backup = 6;
inline constexpr int commit_backup = 7;
inline constexpr int abort_backup = 8;
inline constexpr int repaired = 9;
inline constexpr int volume_opened = 12;
inline constexpr int volume_closed = 13;
inline constexpr int new_record = 64;
inline constexpr int rewritten_record = 65;
inline constexpr int deleted_record = 66;
}

struct Kt2Log {
    std::unique_ptr<OpenFile> file;
    Kt2DateTime created;
    Kt2DateTime changed;
    Code kind = 0;
    std::string description;
    std::int32_t last = 0;         // where the last entry lies
    std::int32_t end = 0;          // where the next one will
    bool has_new_entries = false;  // that the head in the file doesn't tell of
    bool needs_repair = false;
};

struct Kt2LogHeader {
    Code marker = 0;
    std::int32_t back = 0;    // to the entry before
    std::int32_t length = 0;  // with the header; 0 at the end of the log
    Kt2DateTime written;
    int operation = 0;
    std::int32_t transaction = 0;
    Code kind = 0;
    std::int32_t value = 0;
};

// A place in a log: an entry with its data, once they are loaded; before the first one, or after the last.
struct Kt2LogPos {
    std::int32_t offset = 0;
    Kt2LogHeader header;
    std::vector<std::byte> data;
};

enum class OldLog { stays, goes };
Result Kt2LogCreate(const FileSpec& spec, Code kind, std::string_view description, Code creator, Code type,
    OldLog old = OldLog::stays);
Result Kt2LogOpen(Kt2Log& log, const FileSpec& spec);  // 1 when it needs repair
inline bool Kt2LogIsOpen(const Kt2Log* log)
{
    return log && log->file;
}
// Nothing that it cuts off was ever whole. `delta` says where the last entry lies from the old end.
Result Kt2LogRepair(Kt2Log& log, std::int32_t* delta = nullptr);
Result Kt2LogClose(Kt2Log& log);
Result Kt2LogFlush(Kt2Log& log);

// ---- Adding

Result Kt2LogAddEntry(Kt2Log& log, Code kind, std::int32_t transaction, int operation,
    std::initializer_list<std::span<const std::byte>> data = {});
Result Kt2LogAddEntryEx(Kt2Log& log, Code kind, std::int32_t transaction, int operation, std::int32_t value);

// The id of a transaction, checkpoint or backup is the place of its start in the log.
Result Kt2LogStartTransaction(Kt2Log& log, Code kind, std::int32_t& id);
Result Kt2LogCommitTransaction(Kt2Log& log, std::int32_t id);
Result Kt2LogRollbackTransaction(Kt2Log& log, std::int32_t id);
Result Kt2LogStartCheckPoint(Kt2Log& log, Code kind, std::int32_t& id);
Result Kt2LogCommitCheckPoint(Kt2Log& log, std::int32_t id);
Result Kt2LogAbortCheckPoint(Kt2Log& log, std::int32_t id);
Result Kt2LogStartBackup(Kt2Log& log, Code kind, std::int32_t& id);
Result Kt2LogCommitBackup(Kt2Log& log, const FileSpec& backup, std::int32_t id);
Result Kt2LogAbortBackup(Kt2Log& log, std::int32_t id);

// How a log names a file: the day it was made, its type and its name.
using FileIdentifier = std::array<std::byte, 72>;
Result Kt2MakeFileIdentifier(const FileSpec& spec, FileIdentifier& identifier);

// ---- Reading

inline void Kt2LogFirstEntry(Kt2LogPos& place)
{
    place.offset = 0;
}
inline void Kt2LogLastEntry(Kt2LogPos& place)
{
    place.offset = -1;
}
inline constexpr std::int32_t no_entry_after = 1;
inline constexpr std::int32_t no_entry_before = 2;
Result Kt2LogNextEntry(Kt2Log& log, Kt2LogPos& place);
Result Kt2LogPrevEntry(Kt2Log& log, Kt2LogPos& place);

namespace load_entry {
inline constexpr int header = 1;
inline constexpr int data = 2;
}
// Of the entry at the offset, or of the place's own; `most` limits the data.
Result Kt2LogLoadEntry(Kt2Log& log, Kt2LogPos& place, std::int32_t offset, int parts, std::int32_t most = 0);

// 0 when an entry lies there that was written around that moment, 1 when there is none, 2 when it is another.
Result Kt2LogSearchBackup(
    Kt2Log& log, Kt2LogPos& place, std::int32_t offset, const Kt2DateTime* written = nullptr);

struct LoggedTransaction {
    std::int32_t id = 0;
    std::int32_t start = 0;
    std::int32_t end = 0;
    int marks = 0;
    bool committed = false;
    bool rolled_back = false;
};
// Goes back from the end to where this checkpoint was finished, and tells the transactions on the way.
Result Kt2LogRetrieveLastCheckPoint(Kt2Log& log, Kt2LogPos& place, std::int32_t checkpoint,
    std::vector<LoggedTransaction>* transactions = nullptr);

struct LogStatistics {
    std::int32_t length = 0;
    std::int32_t entries = 0;
    std::int32_t longest_data = 0;
};
Result Kt2LogComputeStats(
    Kt2Log& log, LogStatistics& statistics, std::vector<std::int32_t>* offsets = nullptr);
