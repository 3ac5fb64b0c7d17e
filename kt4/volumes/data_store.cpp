/*
 * Carries out work on volumes and record files so that the index keys follow the records, and
 * tells a log what changed. Work on open files mostly goes through on_store, which takes the lock
 * of the volumes and needs DSStart to have run. A record that is put is written first, then
 * change_keys brings the indexes up to date, and log_change notes the change last. DSReplayFromLog
 * reads such notes back and sends them through the same writing code with logging switched off.
 * One static store holds the log, the transaction number and the switches that these steps share.
 */
#include "kt4/volumes/data_store.h"

#include "kt4/files/volumes.h"

#include <algorithm>

// A log can hold entries of other kinds as well; DSReplayFromLog passes over those that don't
// carry this one.
static constexpr Code log_kind = id("FILS");

static struct {
    bool started = false;
    // Borrowed: DSStart takes over the pointer and DSEnd just forgets it, so the caller has to
    // keep the log alive in between.
    Kt2Log* log = nullptr;
    // A count and not a switch, so that pairs of DSDisableLog and DSEnableLog can nest. While it
    // is above 0, log_change writes nothing.
    int disabled = 0;
    std::int32_t transaction = 0;
    bool has_gap = false;  // a change that the log couldn't take: later ones would mislead
} store;

static bool has_log()
{
    return Kt2LogIsOpen(store.log);
}

// The lock comes before the look at started, so DSEnd can't slip in between the check and the
// work. DSReplayFromLog, DSApplyLogEntry and DSDelRecord enter here one inside the other on the
// same thread, so the section has to let its holder in again.
template <class Work> static Result on_store(const Work& work)
{
    const std::lock_guard alone(volumes::section());
    return store.started ? Result {work()} : Result {volume_error::not_started};
}

Result DSStart(Kt2Log* log)
{
    const std::lock_guard alone(volumes::section());
    // Assigning the whole struct also puts the count of disabled, the transaction and the gap back
    // to their defaults.
    store = {.started = true, .log = log};
    return 0;
}

Result DSEnd()
{
    const std::lock_guard alone(volumes::section());
    store = {};
    return 0;
}

// ---- Volumes

static Result note_volume(int operation, Result result)
{
    // Having no open log isn't an error: volumes can be opened and closed without one.
    return has_log() ? Kt2LogAddEntryEx(*store.log, log_kind, 0, operation, result) : Result {0};
}

Result DBCreateVolume(const FileSpec& spec, Code creator, Code type, VolumeKind kind)
{
    return GFACreateSubVolume(spec, kind, creator, type);
}

Result DBOpenVolume(GFASubVolume& volume, const FileSpec& spec, int flags, Names names)
{
    const Result opened = names == Names::file_in_folder ? GFAOpenSubVolumeFromFile(volume, spec, flags)
                                                         : GFAOpenSubVolume(volume, spec, flags);
    // The note is written for a failed opening too, with its result. An error of the note shows
    // only when the opening itself went well, so it can't hide the more important one.
    const Result noted = note_volume(log_operation::volume_opened, opened);
    return opened.ok() && !noted.ok() ? noted : opened;
}

Result DBCloseVolume(GFASubVolume& volume)
{
    const Result closed = GFACloseSubVolume(volume);
    const Result noted = note_volume(log_operation::volume_closed, closed);
    return closed.ok() ? noted : closed;
}

Result DBFlushVolume(GFASubVolume& volume, const FileSpec& spec)
{
    // The order matters: the subvolume hands over what it still holds before the volume that spec
    // lies on is flushed.
    const Result flushed = GFAFlushSubVolume(volume);
    return flushed.ok() ? FAFlushVolume(spec) : flushed;
}

// ---- Files

static bool in_container(const GFASubVolume* volume)
{
    return volume && GFASubVolumeIsXJ(*volume);
}

static Result create_index_file(
    const DBDictionary& dictionary, Code number, const FileSpec& spec, Code creator, Code type)
{
    FileSpec index_file = spec;
    const Result named = DBGetIndexFileSpec(dictionary, number, index_file);
    // not_found counts as done, so a record file that has no index file can still be created.
    if (named == not_found)
        return 0;
    return named.ok() ? DBCreateIndexFile(dictionary, number, index_file, creator, type) : named;
}

Result DSCreateIndex(const DBDictionary& dictionary, Code number, const FileSpec& spec)
{
    return on_store([&] {
        // Nothing is left to do in a container, because DSCreate has put the empty indexes there
        // through add_to_container.
        return in_container(dictionary.volume) ? Result {0}
                                               : create_index_file(dictionary, number, spec, 0, 0);
    });
}

// Adds the empty indexes for a record file that was just created in a container. The local
// DBRecordFile is never opened; it only carries the volume and the entry to find_in_container, and
// the index file and chunk on to add_indexes.
static Result add_to_container(const DBDictionary& dictionary, Code number, const FileSpec& spec)
{
    DBRecordFile file;
    file.volume = dictionary.volume;
    FileSpec path;
    Result added = DBLoadFDictEntry(dictionary, number, file.entry);
    if (added.ok())
        added = record_file_path(file.entry, path, spec);
    if (added.ok() && file.entry.indexes > 0)
        added = find_in_container(file, path);
    return added.ok() ? add_indexes(file.index_file, file.chunk, file.entry) : added;
}

Result DSCreate(
    const DBDictionary& dictionary, Code number, const FileSpec& spec, Code creator, Code type, OldFile old)
{
    return on_store([&] {
        // The record file has to exist first: in a container add_to_container looks it up again by
        // its path. When the indexes fail afterwards, the error is returned and the record file
        // stays.
        const Result created = DBCreateFile(dictionary, number, spec, creator, type, old);
        if (!created.ok())
            return created;
        return in_container(dictionary.volume) ? add_to_container(dictionary, number, spec)
                                               : create_index_file(dictionary, number, spec, creator, type);
    });
}

// Opens the indexes of a file whose records are open already. Without indexes it succeeds and
// touches nothing; in a container they are found beside the records, elsewhere they have a file of
// their own.
static Result open_keys(DBRecordFile& file, const FileSpec& spec, int mode)
{
    FileSpec path;
    Result opened = file.entry.indexes > 0 ? record_file_path(file.entry, path, spec) : Result {0};
    if (!opened.ok() || file.entry.indexes == 0)
        return opened;
    if (in_container(file.volume)) {
        opened = find_in_container(file, path);
        return opened.ok() ? open_indexes(file) : opened;
    }
    // The path of the records is turned into that of the index file in place; the former isn't
    // needed any more.
    opened = index_file_path(path, path);
    return opened.ok() ? DBOpenIndexFile(file, path, mode) : opened;
}

Result DSOpen(DBRecordFile& file, const DBDictionary& dictionary, Code number, const FileSpec& spec, int mode)
{
    return on_store([&] {
        Result opened = DBOpenFile(file, dictionary, number, spec, mode);
        if (opened.ok())
            opened = open_keys(file, spec, mode);
        // A file that opened without its keys is closed again, so the caller gets either both or
        // neither. The first error is the one returned.
        if (!opened.ok()) {
            ignore(DBCloseIndexFile(file), "nothing was written");
            ignore(DBCloseFile(file), "nothing was written");
        }
        // Decided once, at opening: a file that was opened while no log was open isn't logged
        // later either, even when DSStart brings one.
        file.is_logged = opened.ok() && has_log();
        return Result {file.last_error = opened};
    });
}

static Result clear_mark(DBRecordFile& file)
{
    // A file that lacks keys keeps its mark, so that the next one to open it can tell that its
    // indexes have to be built again.
    return file.entry.has_tags && !file.lacks_keys ? DBClearDirtyFlag(file) : Result {0};
}

Result DSClose(DBRecordFile& file, AtClose mark)
{
    return on_store([&] {
        // The index file is closed before the mark is cleared. The other way round, a failure
        // between the two would leave stale indexes in a file that claims to be in order.
        Result closed = DBCloseIndexFile(file);
        if (closed.ok() && mark == AtClose::clears_mark)
            closed = clear_mark(file);
        // Runs whatever happened before, so the file doesn't stay open after an error; the earlier
        // error wins over this one.
        const Result last = DBCloseFile(file);
        return closed.ok() ? last : closed;
    });
}

Result DSFlush(DBRecordFile& file)
{
    return on_store([&] {
        const bool is_inside = in_container(file.volume);
        // Index blocks go out before the mark is cleared, for the same reason as in DSClose. In a
        // container this step is left out, and without an open index file there are no blocks to
        // write.
        Result flushed = file.index_file.blocks && !is_inside ? BTFlushCluster(file.index_file) : Result {0};
        if (flushed.ok())
            flushed = clear_mark(file);
        return flushed.ok() ? DBFlushFile(file) : flushed;
    });
}

void DSIdentify(DBRecordFile& file, std::int32_t first, std::int32_t second)
{
    // log_change puts both words at the head of an entry, and apply looks the file up by them.
    // They have to be the same again when the log is replayed.
    file.first_identifier = first;
    file.second_identifier = second;
}

Result DSSearchID(std::int32_t first, std::int32_t second, DBRecordFile*& file)
{
    return on_store([&] {
        const auto found = std::ranges::find_if(open_record_files(), [&](const DBRecordFile* open) {
            return open->first_identifier == first && open->second_identifier == second;
        });
        // When two open files carry the same words, the first in the list is taken. Without a
        // match the caller's pointer becomes null.
        file = found == open_record_files().end() ? nullptr : *found;
        return file ? Result {0} : Result {not_found};
    });
}

// The number of an index, from 1, when it can be read.
static Result open_index(const DBRecordFile& file, Code index)
{
    const Result known = DBGetKeyInfo(file, index);
    // The dictionary may know an index that isn't open, as after a DSClearIndexes that failed
    // halfway. Refusing it here lets callers use indexes[known - 1] without a check of their own:
    // index number 3 is element 2.
    return known.ok() && file.indexes.empty() ? Result {bad_argument} : known;
}

Result DSGetInfo(DBRecordFile& file, DSInfo& info, Code index)
{
    return on_store([&] {
        // Filled in before the index is looked at, so that a caller who passes 0 still gets the
        // length and the number of indexes along with bad_argument.
        info = {.record_length = file.entry.length, .indexes = file.entry.indexes};
        const Result known = index != 0 ? open_index(file, index) : Result {bad_argument};
        if (!known.ok())
            return known;
        const Result entries = BTIndexNumEntries(file.indexes[known - 1]);
        // The same number is either a count or an error below 0; an error leaves 0 entries here
        // and is returned on the next line.
        info.entries = std::max(0, entries.code);
        return entries.ok() ? Result {0} : entries;
    });
}

// ---- Keys follow their records

using Record = std::vector<std::byte>;

// What the log needs for doing a change again.
static void log_change(const DBRecordFile& file, int operation, std::int32_t number,
    std::span<const std::byte> record, std::span<const std::byte> old)
{
    // The file must have been opened under a log and still have one. After a gap nothing more is
    // written, since a replay would build on a change that it never saw.
    if (!has_log() || !file.is_logged || store.disabled > 0 || file.first_identifier == never_logged
        || store.has_gap)
        return;
    // The head of an entry: the two identifying words at 0 and 4, the record number at 8 and, at
    // 12, where the old bytes begin behind the head. For a rewritten record of 100 bytes the new
    // ones lie at 16 to 115 and the old ones from 116, so 100 is stored. The order of bytes is
    // fixed, whatever the machine.
    std::array<std::byte, 16> about {};
    store_little<std::int32_t>(&about[0], file.first_identifier);
    store_little<std::int32_t>(&about[4], file.second_identifier);
    store_little<std::int32_t>(&about[8], number);
    store_little<std::int32_t>(
        &about[12], operation == log_operation::rewritten_record ? file.entry.length : 0);
    // The change itself stands even when the log refuses it. The failure is only remembered here
    // and isn't reported to the caller.
    store.has_gap
        = !Kt2LogAddEntry(*store.log, log_kind, store.transaction, operation, {about, record, old}).ok();
}

// Equal keys stay where they are.
static Result change_keys(DBRecordFile& file, std::int32_t number, std::span<const std::byte> old,
    std::span<const std::byte> record)
{
    // An empty span stands for no record: with old empty all keys are added, with record empty all
    // are removed.
    const auto entries = [&](int index, std::span<const std::byte> from) {
        return from.empty() ? std::vector<EntryBytes>() : entries_of(file, index, from, number);
    };
    for (int i = 0; i < std::ssize(file.indexes); ++i) {
        const auto before = entries(i, old);
        const auto after = entries(i, record);
        Result changed = 0;
        // Works on the difference. When the old record gives A and B and the new one B and C, A is
        // deleted, C is added and B isn't touched. Deleting comes first, so a key that makes way
        // is gone before its successor arrives.
        for (const EntryBytes& entry : before)
            if (changed.ok() && std::ranges::find(after, entry) == after.end())
                changed = BTDeleteKey(file.indexes[i], entry);
        // A key that should have been there is missing. The remaining deletions in this index are
        // passed over, but the new keys still go in, and lacks_keys keeps the file marked.
        if (changed == volume_error::no_key) {  // it was out of date before
            file.lacks_keys = true;
            changed = 0;
        }
        for (const EntryBytes& entry : after)
            if (changed.ok() && std::ranges::find(before, entry) == before.end())
                changed = BTAddKey(file.indexes[i], entry);
        // Indexes before this one have changed already and those behind it haven't, and nothing is
        // taken back, so the file has to count as out of date.
        if (!changed.ok()) {
            file.lacks_keys = true;
            return changed;
        }
    }
    return 0;
}

// Writes one record, then its keys, then the log entry. It expects the caller to hold the lock, as
// on_store does.
static Result put_record(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record)
{
    if (std::ssize(record) < file.entry.length)
        return bad_argument;
    // Cut to the exact length, because the log counts on it for finding the old bytes, and apply
    // passes a span in which more may follow.
    record = record.first(static_cast<std::size_t>(file.entry.length));
    // With 10 slots, 11 is appended and has no old record to read, while 12 goes on to DBGetRecord
    // and is left to its answer.
    const bool is_appended = number != 0 && number == DBNumOfExistingRecords(file) + 1;
    Record old;
    if (number != 0 && !is_appended) {
        old.resize(record.size());
        // The old bytes must be read before they are written over; they are the only source for
        // the keys to be removed. put_logged relies on slot_is_free coming back before anything
        // was written.
        if (const Result read = DBGetRecord(file, number, old); read != 0)
            return read;
    }
    if (const Result written = DBPutRecord(file, number, record); !written.ok())
        return written;
    // For number 0 the slot is known only after writing, and both the keys and the log need the
    // real one.
    const std::int32_t slot = file.record;
    if (const Result changed = change_keys(file, slot, old, record); !changed.ok())
        return changed;
    // Only number 0 is logged as a new record. One that was appended by its number goes in as
    // rewritten, with no old bytes, and a replay appends it again if it is still the next slot.
    log_change(
        file, number == 0 ? log_operation::new_record : log_operation::rewritten_record, slot, record, old);
    return 0;
}

Result DSPutRecord(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record)
{
    return on_store([&] { return put_record(file, number, record); });
}

Result DSDelRecord(DBRecordFile& file, std::int32_t number)
{
    return on_store([&] {
        Record old(static_cast<std::size_t>(file.entry.length));
        if (const Result read = DBGetRecord(file, number, old); read != 0)
            return read;
        // Set before the first key goes, so that work cut off in the middle leaves a file that
        // says so.
        if (const Result marked = mark_as_changed(file); !marked.ok())
            return marked;
        if (const Result changed = change_keys(file, number, old, {}); !changed.ok())
            return changed;
        // The keys are gone by now. If the slot can't be freed, the record is still there without
        // them, hence lacks_keys below.
        const Result deleted = DBDelRecord(file, number);
        if (deleted.ok())
            log_change(file, log_operation::deleted_record, number, old, {});
        else
            file.lacks_keys = true;
        return deleted;
    });
}

Result DSClearIndexes(DBRecordFile& file)
{
    return on_store([&] {
        // A file without indexes is marked as changed and is then finished.
        if (const Result marked = mark_as_changed(file); !marked.ok() || file.entry.indexes == 0)
            return marked;
        // Stays true through the whole rebuilding, so that any step that fails leaves the file
        // counted as out of date. The open indexes are dropped before what they refer to is
        // removed.
        file.lacks_keys = true;
        file.indexes.clear();
        Result cleared = BTRemoveIndex(file.index_file, file.chunk, -1);
        if (cleared.ok())
            cleared = add_indexes(file.index_file, file.chunk, file.entry);
        if (cleared.ok())
            cleared = open_indexes(file);
        // From here the empty indexes count as complete, and DSClose or DSFlush would clear the
        // mark. The caller therefore has to pass the existing records to DSAddIndex first.
        file.lacks_keys = !cleared.ok();
        return cleared;
    });
}

Result DSAddIndex(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record)
{
    return on_store([&] {
        if (std::ssize(record) < file.entry.length)
            return Result {bad_argument};
        const Result marked = mark_as_changed(file);
        // With no old record every key counts as new. The record itself isn't written, and the log
        // hears nothing of it.
        return marked.ok() ? change_keys(file, number, {}, record) : marked;
    });
}

// ---- Reading

static Result step(BTIndex& index, int mode, EntryBytes& entry, std::int32_t count)
{
    Result moved = 0;
    // The low byte chooses the step; the flags, such as 0x2000 and 0x8000, lie above it and are
    // left to DSGetRecordExt.
    switch (mode & 0xFF) {
    case key_step::first:
        // Going to the first or last key only sets the position; the entry comes from the step
        // after it.
        moved = BTFirstKey(index);
        return moved.ok() ? BTNextKey(index, entry) : moved;
    case key_step::last:
        moved = BTLastKey(index);
        return moved.ok() ? BTPrevKey(index, entry) : moved;
    case key_step::next:
        return BTNextKey(index, entry);
    case key_step::previous:
        return BTPrevKey(index, entry);
    case key_step::next_n:
        return BTNextNKeys(index, entry, count);
    case key_step::find:
        return BTFindKey(index, entry);
    case key_step::locate:
        return BTLocateKey(index, entry);
    case key_step::find_next:
        return BTFindNextKey(index, entry);
    case key_step::nth:
        return BTGetNthKey(index, count, entry);
    default:
        return bad_argument;
    }
}

Result DSGetRecordExt(DBRecordFile& file, std::span<std::byte> record, Code index, int mode,
    EntryBytes& entry, std::int32_t count, const ReadingHook& hook)
{
    return on_store([&] {
        const Result known = open_index(file, index);
        Result result = known.ok() ? step(file.indexes[known - 1], mode, entry, count) : known;
        if (!result.ok())
            return result;
        // Taken from the entry as the index gave it, before its data may be turned for the caller.
        const std::int32_t number = BTGetReference(entry);
        if (mode & (key_step::turns_key | 0x4000))
            ignore(DBFlipBTENTRYData(file, index, 0, entry), "the index is known");
        // Without room for a record the caller wants just the key, and the hook isn't called.
        if (record.empty())
            return result;
        // A refusal ends the call with the hook's own answer, but the entry already holds the key
        // that was found.
        if (hook)
            if (const Result wanted = hook(Reading::begins, file, number); !wanted.ok())
                return wanted;
        const bool as_stored = mode & key_step::record_as_stored;
        result = DBGetRecord(file, number, record, as_stored ? Numbers::as_stored : Numbers::in_memory);
        // The hook is told of the end even when reading failed, so it can undo what it did at the
        // beginning. Its error counts only after a good read.
        if (hook)
            if (const Result told = hook(Reading::is_done, file, number); result.ok() && !told.ok())
                return told;
        return result;
    });
}

Result DSGetNextKeys(DBRecordFile& file, Code index, const EntryBytes* behind, std::span<EntryBytes> entries)
{
    return on_store([&] {
        const Result known = open_index(file, index);
        return known.ok() ? BTFindAndLoadNextKeys(file.indexes[known - 1], behind, entries) : known;
    });
}

std::string DSNormalizeKey(const DBRecordFile& file, Code index, const EntryBytes& entry)
{
    const Result known = open_index(file, index);
    // An index that can't be read gives an empty string, since there is no Result to carry the
    // error.
    return known.ok() ? std::string(BTNormalizeKey(file.indexes[known - 1], entry)) : std::string();
}

// ---- The log

std::int32_t DSDisableLog()
{
    // Answers the count from before, while DSEnableLog answers what is left: two calls here give 0
    // and 1, and the two that undo them give 1 and 0.
    return store.disabled++;
}

std::int32_t DSEnableLog()
{
    return --store.disabled;
}

std::int32_t DSStartForceLog()
{
    // The answer has to be kept for DSEndForceLog, which puts the count back as it was.
    return std::exchange(store.disabled, 0);
}

std::int32_t DSEndForceLog(std::int32_t before)
{
    return store.disabled = before;
}

std::int32_t DSSetCurrentTRID(std::int32_t transaction)
{
    // Gives back the former number, so a caller can set its own for a while and restore it.
    return std::exchange(store.transaction, transaction);
}

std::int32_t DSGetCurrentTRID()
{
    return store.transaction;
}

std::int32_t DSStartTransaction()
{
    // Without a log the current transaction stays as it was; when starting fails, it becomes 0.
    if (!has_log())
        return 0;
    std::int32_t id = 0;
    const Result started = Kt2LogStartTransaction(*store.log, log_kind, id);
    return store.transaction = started.ok() ? id : 0;
}

Result DSCommitTransaction(std::int32_t transaction)
{
    // The current transaction isn't reset: later changes carry the same number until
    // DSSetCurrentTRID or DSStartTransaction sets another.
    return has_log() ? Kt2LogCommitTransaction(*store.log, transaction) : Result {log_error::not_open};
}

Result DSRollbackTransaction(std::int32_t transaction)
{
    return has_log() ? Kt2LogRollbackTransaction(*store.log, transaction) : Result {log_error::not_open};
}

Result DSCheckPointVolume(GFASubVolume* volume)
{
    // Held from the first step to the last, so that no change through on_store falls between the
    // log's checkpoint and the sync. Unlike the calls that use on_store, this one doesn't ask for
    // DSStart.
    const std::lock_guard alone(volumes::section());
    if (!in_container(volume) || GFASubVolumeIsDirty(*volume) == 0)
        return 0;
    std::int32_t id = 0;
    if (has_log())
        if (const Result started = Kt2LogStartCheckPoint(*store.log, log_kind, id); !started.ok())
            return started;
    Result synced = 0;
    // The marks are cleared before the sync, so that the state a container returns to has them
    // cleared too. Files that lack keys keep theirs.
    for (DBRecordFile* file : open_record_files())
        if (file->volume == volume && synced.ok())
            synced = clear_mark(*file);  // there, its keys are those of its records
    // The checkpoint's id goes along with the sync; is_in_container later compares the places of
    // log entries with the container's sync ID. Without a log it is 0.
    if (synced.ok())
        synced = GFASyncSubVolume(*volume, id);
    if (!has_log())
        return synced;
    if (!synced.ok()) {
        ignore(Kt2LogAbortCheckPoint(*store.log, id), "the first error counts");
        return synced;
    }
    // The sync has reached the disk state that a replay starts from, so log_change may write again
    // after a gap.
    store.has_gap = false;
    return Kt2LogCommitCheckPoint(*store.log, id);
}

// A record that the log adds goes where it was; one that is there already is only written over.
static Result put_logged(DBRecordFile& file, std::int32_t number, std::span<const std::byte> record)
{
    // Tries the usual way first, which covers a record that is there and one that is next in line.
    // Only slot_is_free needs the steps below: the slot is taken out of the free ones by its
    // number, and with no old record all keys are added.
    const Result put = put_record(file, number, record);
    if (put != slot_is_free)
        return put;
    if (const Result marked = mark_as_changed(file); !marked.ok())
        return marked;
    if (const Result taken = DBTakeFree(file, number); !taken.ok())
        return taken;
    const Result written = DBPutRecord(file, number, record);
    return written.ok() ? change_keys(file, number, {}, record) : written;
}

static Result apply(const Kt2LogPos& place)
{
    constexpr std::size_t about_length = 16;
    if (place.data.size() < about_length)
        return log_error::bad_entry;
    const auto word = [&](std::size_t at) { return load_little<std::int32_t>(&place.data[at]); };
    DBRecordFile* file = nullptr;
    // An unknown file gives its error, while a file that isn't to be logged ends here with 0.
    if (const Result found = DSSearchID(word(0), word(4), file); !found.ok() || word(0) == never_logged)
        return found;
    const std::int32_t number = word(8);
    // For a rewritten record this holds the new bytes followed by the old ones; put_record cuts it
    // to the first length bytes.
    const auto record = std::span(place.data).subspan(about_length);
    if (number < 1 || std::ssize(record) < file->entry.length)
        return log_error::bad_entry;
    switch (place.header.operation) {
    case log_operation::new_record:
        return put_logged(*file, number, record);
    case log_operation::rewritten_record:
        return put_record(*file, number, record);
    case log_operation::deleted_record:
        // The keys to remove come from the record in the file; of the logged bytes only the length
        // was checked.
        return DSDelRecord(*file, number);
    default:
        return 0;
    }
}

Result DSApplyLogEntry(Kt2LogPos& place)
{
    return on_store([&] {
        if (!has_log())
            return Result {log_error::not_open};
        if (place.header.marker != id("#ENT") || place.header.length <= 36)
            return Result {0};
        if (const Result loaded = Kt2LogLoadEntry(*store.log, place, 0, load_entry::data); !loaded.ok())
            return loaded;
        // Set to 1 outright, so that doing a change again isn't logged again, however the count
        // stood. The former value returns on success and on failure.
        const int before = std::exchange(store.disabled, 1);
        const Result applied = apply(place);
        store.disabled = before;
        return applied;
    });
}

// Whether the file's container has this change already.
static bool is_in_container(const Kt2LogPos& place)
{
    DBRecordFile* file = nullptr;
    std::int32_t checkpoint = 0;
    return place.data.size() >= 8
        && DSSearchID(
            load_little<std::int32_t>(&place.data[0]), load_little<std::int32_t>(&place.data[4]), file)
               .ok()
        && file->volume && GFAGetSubVolumeSyncID(*file->volume, checkpoint).ok()
        && place.offset <= checkpoint;
}

Result DSReplayFromLog(Kt2LogPos* from)
{
    return on_store([&] {
        if (!has_log())
            return Result {log_error::not_open};
        // A copy: the caller's position doesn't move with the walk.
        Kt2LogPos place = from ? *from : Kt2LogPos();
        Result next = 0;
        while ((next = Kt2LogNextEntry(*store.log, place)) == 0) {
            if (place.header.kind != log_kind || place.header.length <= 36)
                continue;
            if (!from) {
                // 8 bytes are enough for the two words that identify the file; DSApplyLogEntry
                // loads the rest if the entry is to be done.
                if (const Result loaded = Kt2LogLoadEntry(*store.log, place, 0, load_entry::data, 8);
                    !loaded.ok())
                    return loaded;
                if (is_in_container(place))
                    continue;
            }
            ignore(DSApplyLogEntry(place), "the others still can be done");
        }
        // Whatever ended the walk: 1 at the end of the log, or the error of reading on.
        return next;
    });
}
