// Record files whose indexes follow every change of a record, and whose changes go into a log.
//
// A file that was cut off in the middle of its work says so (record_flag::changed): its indexes may be out of
// date until DSClearIndexes and, for each record, DSAddIndex. In a container it returns to the last sync
// point instead. Calls for open files may come from any thread.
#pragma once

#include "kt4/volumes/change_log.h"
#include "kt4/volumes/record_keys.h"

#include <functional>

Result DSStart(Kt2Log* log = nullptr);  // forgets what an earlier call said
Result DSEnd();

// ---- Volumes; the log notes when they open and close

Result DBCreateVolume(const FileSpec& spec, Code creator, Code type, VolumeKind kind);
enum class Names { volume, file_in_folder };  // the second: a container, or the folder of that file
Result DBOpenVolume(GFASubVolume& volume, const FileSpec& spec, int flags, Names names = Names::volume);
Result DBCloseVolume(GFASubVolume& volume);
Result DBFlushVolume(GFASubVolume& volume, const FileSpec& spec);

// ---- Files

Result DSCreate(const DBDictionary& dictionary, Code number, const FileSpec& spec, Code creator, Code type,
    OldFile old = OldFile::stays);
Result DSCreateIndex(const DBDictionary& dictionary, Code number, const FileSpec& spec);  // an empty one
Result DSOpen(
    DBRecordFile& file, const DBDictionary& dictionary, Code number, const FileSpec& spec, int mode);
enum class AtClose { clears_mark, leaves_mark };
Result DSClose(DBRecordFile& file, AtClose mark = AtClose::clears_mark);
Result DSFlush(DBRecordFile& file);

// By these words a log finds the file again; one whose first is never_logged isn't logged.
inline constexpr std::int32_t never_logged = static_cast<std::int32_t>(id("LGLG"));
void DSIdentify(DBRecordFile& file, std::int32_t first, std::int32_t second);
Result DSSearchID(std::int32_t first, std::int32_t second, DBRecordFile*& file);

struct DSInfo {
    std::int32_t record_length = 0;
    std::int32_t indexes = 0;
    std::int32_t entries = 0;  // of one index
};
Result DSGetInfo(
    DBRecordFile& file, DSInfo& info, Code index);  // without an index: bad_argument, all else is there

// ---- Records

// 0 takes a free slot; the number of slots + 1 adds one; any other number rewrites a record. A key that is
// taken is refused after the record was written: the record stays, and the indexes count as out of date.
Result DSPutRecord(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record);
Result DSDelRecord(DBRecordFile& file, std::int32_t number);

Result DSClearIndexes(DBRecordFile& file);
Result DSAddIndex(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record);

// ---- Reading in the order of an index

namespace key_step {
inline constexpr int first = 1;
inline constexpr int last = 2;
inline constexpr int next = 3;
inline constexpr int previous = 4;
inline constexpr int next_n = 5;
inline constexpr int find = 6;
inline constexpr int locate = 7;
inline constexpr int find_next = 8;
inline constexpr int nth = 9;
inline constexpr int turns_key = 0x2000;  // its numbers come back as records have them
inline constexpr int record_as_stored = 0x8000;
}
// Called before the record is read, when it may refuse that, and after it.
enum class Reading { begins, is_done };
using ReadingHook = std::function<Result(Reading when, DBRecordFile& file, std::int32_t number)>;
// The entry is the key to begin from, then the one that was found. Without room the record isn't read.
Result DSGetRecordExt(DBRecordFile& file, std::span<std::byte> record, Code index, int mode,
    EntryBytes& entry, std::int32_t count, const ReadingHook& hook);
inline Result DSGetRecord(DBRecordFile& file, std::span<std::byte> record, Code index, int mode,
    EntryBytes& entry, std::int32_t count = 0)
{
    return DSGetRecordExt(file, record, index, mode, entry, count, {});
}
Result DSGetNextKeys(DBRecordFile& file, Code index, const EntryBytes* behind, std::span<EntryBytes> entries);
std::string DSNormalizeKey(const DBRecordFile& file, Code index, const EntryBytes& entry);

// ---- The log

std::int32_t DSDisableLog();  // nests; answers how often it was off before
std::int32_t DSEnableLog();
std::int32_t DSStartForceLog();  // on, however often it was switched off
std::int32_t DSEndForceLog(std::int32_t before);
std::int32_t DSSetCurrentTRID(std::int32_t transaction);
std::int32_t DSGetCurrentTRID();
// They mark what belongs together; records aren't changed back.
std::int32_t DSStartTransaction();
Result DSCommitTransaction(std::int32_t transaction);
Result DSRollbackTransaction(std::int32_t transaction);

// Where a container returns to after a crash; the log knows the place.
Result DSCheckPointVolume(GFASubVolume* volume);
// Does again what the log tells of the files that are open and identified: from this place on, or what each
// one's container doesn't have yet. 1 at the end of the log. A change that can't be done is passed over.
Result DSReplayFromLog(Kt2LogPos* from = nullptr);
Result DSApplyLogEntry(Kt2LogPos& place);
