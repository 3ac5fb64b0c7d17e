// Record files: tables of records of one length. A record keeps the number of its slot, from 1 on; deleted
// ones leave free slots, which new ones take.
//
// These calls leave the indexes alone: those of kt4/volumes/data_store.h keep them in step.
#pragma once

#include "kt4/base/flip.h"
#include "kt4/files/replace.h"
#include "kt4/volumes/dictionary.h"

namespace record_error {
inline constexpr std::int32_t free_slots_lost = -899;  // they weren't what they should be, and stay unused
inline constexpr std::int32_t without_free_slots = general_error(-27);
inline constexpr std::int32_t free_slots_in_a_circle = general_error(-25);
}
inline constexpr std::int32_t slot_is_free = 1;  // in place of the record

struct DBRecordFile {
    DBRecordFile() = default;
    ~DBRecordFile();  // what was written stays; its indexes count as out of date
    DBRecordFile(const DBRecordFile&) = delete;
    DBRecordFile& operator=(const DBRecordFile&) = delete;

    FDictEntry entry;
    GFASubVolume* volume = nullptr;
    GFAFile file;
    std::int32_t last_error = 0;
    std::int32_t record = 0;  // the last one read, written or deleted
    std::int32_t changes = 0;
    std::int32_t flags = 0;
    std::int32_t first_free = -1;
    bool is_marked = false;  // as changed, in the file itself

    // For the data store.
    BTCluster index_file;    // or the container
    std::int32_t chunk = 0;  // of the indexes in it
    std::vector<BTIndex> indexes;
    bool lacks_keys = false;  // until all are added anew
    bool is_logged = false;
    std::int32_t first_identifier = 0;
    std::int32_t second_identifier = 0;
};

namespace record_flag {
inline constexpr int changed = 1;  // not closed well since: its indexes may be out of date
}

// The file's name is made of the given one; see record_file_path.
enum class OldFile { stays, goes };
Result DBCreateFile(
    const DBDictionary& dictionary, Code number, const FileSpec& spec, Code creator, Code type, OldFile old);
Result DBDeleteFile(const DBDictionary& dictionary, Code number, const FileSpec& spec);
Result DBOpenFile(DBRecordFile& file, const DBDictionary& dictionary, Code number, const FileSpec& spec,
    int mode);  // file_mode's
Result DBCloseFile(DBRecordFile& file);
Result DBFlushFile(DBRecordFile& file);
const std::vector<DBRecordFile*>& open_record_files();

// ---- Records, with their numbers as in memory or as they lie in the file. The answer slot_is_free comes
// with what is left in the slot.

enum class Numbers { in_memory, as_stored };
Result DBGetRecord(DBRecordFile& file, std::int32_t number, std::span<std::byte> record,
    Numbers numbers = Numbers::in_memory);
// 0 takes a free slot; its number is in `file.record`.
Result DBPutRecord(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record,
    Numbers numbers = Numbers::in_memory);
// One that is free already answers slot_is_free. A file without tags gets the mark in place of the record's
// first four bytes.
Result DBDelRecord(DBRecordFile& file, std::int32_t number, std::int32_t mark = 0);
Result DBGetRecordTag(
    DBRecordFile& file, std::int32_t number, std::int32_t& tag);  // 0, or the next free slot
inline std::int32_t DBRecordID(const DBRecordFile& file)
{
    return file.record;
}

Result DBNumOfExistingRecords(DBRecordFile& file);           // with the free ones
Result DBGetFree(DBRecordFile& file);                        // a slot for a new record
Result DBTakeFree(DBRecordFile& file, std::int32_t number);  // that one, wherever it stands among the free
Result DBCheckDeletedChain(DBRecordFile& file, std::int32_t* last = nullptr);  // how many are free

Result gather_free_slots(DBRecordFile& file);  // all of them, also those that a damage hid

Result DBGetBaseTagFlags(const DBRecordFile& file, int mask);
// What was written until now is safe, and the file says that it was closed well.
Result DBClearDirtyFlag(DBRecordFile& file);
Result mark_as_changed(DBRecordFile& file);

// Writes a whole record file from the first slot to the last. It appears when it is finished.
class RecordFileWriter {
public:
    Result create(const FDictEntry& described, const FileSpec& path);
    // Numbers rise; those left out are free slots.
    Result add(std::int32_t number, std::span<const std::byte> record);
    Result finish(std::int32_t last_slot = 0);

private:
    Result leave_free(std::int32_t before);

    FDictEntry entry;
    NewFile file;
    std::int32_t slots = 0;
    std::int32_t last_free = -1;
};

// ---- Its fields

inline Kt2Image DBKt2Image(const DBRecordFile& file, std::span<std::byte> record)
{
    return {file.entry.items, record};
}
Result DBKt2DataItem(const DBRecordFile& file, Code key, Kt2DataItem* item);
void DBReverseBytes(const DBRecordFile& file, std::span<std::byte> record, FlipMode mode = FlipMode::numbers);
