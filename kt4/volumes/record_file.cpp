// A file with tags begins with one of its own: whether it changed since it was last closed well, and its
// first free slot. Before each record lies 0, or the next free slot when it is deleted; -1 ends that chain.
#include "kt4/volumes/record_file.h"

#include <algorithm>

// The last field begins at 22 and takes four bytes, which makes 26. The first record's tag follows
// at once, so words in the file needn't be aligned.
static constexpr std::int32_t base_length = 26;
static constexpr std::int32_t tag_length = 4;
static constexpr Code base_mark = id("btag");
static constexpr std::int32_t end_of_chain = -1;

// Holds bare pointers: DBOpenFile adds one when all went well, DBCloseFile and the destructor take
// it out. A DBRecordFile can't be copied, so its address holds as long as it lives.
static std::vector<DBRecordFile*> open_files;

const std::vector<DBRecordFile*>& open_record_files()
{
    return open_files;
}

// ---- Numbers as the file has them

static std::int32_t load_word(const DBRecordFile& file, const std::byte* from)
{
    return file.entry.big_endian ? load_big<std::int32_t>(from) : load_little<std::int32_t>(from);
}

static void store_word(const FDictEntry& entry, std::byte* to, std::int32_t value)
{
    if (entry.big_endian)
        store_big<std::int32_t>(to, value);
    else
        store_little<std::int32_t>(to, value);
}

static std::int32_t slot_length(const DBRecordFile& file)
{
    return file.entry.length + (file.entry.has_tags ? tag_length : 0);
}

// Slots count from 1. With tags and records of 100 bytes, slot 3 begins at 26 + 2 * 104 = 234;
// without tags at 200. The product is made in 64 bits, as it may pass what 32 hold.
static std::int64_t slot_place(const DBRecordFile& file, std::int32_t number)
{
    return (file.entry.has_tags ? base_length : 0) + std::int64_t {number - 1} * slot_length(file);
}

// Builds the whole tag anew, with zeros between the three fields, so each write replaces all 26
// bytes and needs no read before it.
static std::array<std::byte, base_length> base_tag(
    const FDictEntry& entry, std::int32_t flags, std::int32_t first_free)
{
    std::array<std::byte, base_length> tag {};
    store_word(entry, &tag[0], static_cast<std::int32_t>(base_mark));
    store_word(entry, &tag[12], flags);
    store_word(entry, &tag[22], first_free);
    return tag;
}

static Result write_base_tag(DBRecordFile& file)
{
    return GFAAtomicWrite(file.file, base_tag(file.entry, file.flags, file.first_free), From::start);
}

// Container and record files in it return to one moment together; others need the disk to keep the order.
static Result sync_folder_file(DBRecordFile& file)
{
    return file.file.in_container ? Result {0} : GFAFlush(file.file);
}

// Has to run before the first change to the records, so that the file already says "changed" when
// the change arrives. Later calls only count, because is_marked is set. When the write or the
// flush fails, is_marked stays false and the next call tries again.
Result mark_as_changed(DBRecordFile& file)
{
    ++file.changes;
    if (!file.entry.has_tags || file.is_marked)
        return 0;
    file.flags |= record_flag::changed;
    Result marked = write_base_tag(file);
    if (marked.ok())
        marked = sync_folder_file(file);
    file.is_marked = marked.ok();
    return marked;
}

// The records go to the disk before the flag falls, and the flag's own write is flushed after
// that. In the other order a loss of power could leave a file that claims to be closed well but
// lacks records.
Result DBClearDirtyFlag(DBRecordFile& file)
{
    if (!file.entry.has_tags)
        return bad_argument;
    if (!(file.flags & record_flag::changed))
        return 0;
    if (const Result safe = sync_folder_file(file); !safe.ok())
        return safe;
    file.flags &= ~record_flag::changed;
    Result cleared = write_base_tag(file);
    if (cleared.ok())
        cleared = sync_folder_file(file);
    // The file may still say "changed", so the flag in memory returns and another call does the
    // work again instead of answering 0 at once.
    if (!cleared.ok())
        file.flags |= record_flag::changed;
    // Also after a success: the next change has to write the flag into the file anew.
    file.is_marked = false;
    return cleared;
}

Result DBGetBaseTagFlags(const DBRecordFile& file, int mask)
{
    return file.entry.has_tags ? Result {file.flags & mask} : Result {not_found};
}

// ---- Files

// Loads the entry and finds the path.
static Result find_file(
    const DBDictionary& dictionary, Code number, const FileSpec& spec, FDictEntry& entry, FileSpec& path)
{
    const Result loaded = DBLoadFDictEntry(dictionary, number, entry);
    return loaded.ok() ? record_file_path(entry, path, spec) : loaded;
}

// Makes the file and, when it has tags, writes a first one with no flags and an empty chain;
// without tags the file stays empty. It is closed again in either case, and an error in writing
// goes before one in closing.
Result DBCreateFile(
    const DBDictionary& dictionary, Code number, const FileSpec& spec, Code creator, Code type, OldFile old)
{
    FDictEntry entry;
    FileSpec path;
    if (const Result found = find_file(dictionary, number, spec, entry, path); !found.ok())
        return found;
    if (old == OldFile::goes)
        ignore(GFADelete(dictionary.volume, path), "one that stays makes the next step fail");
    const Result created = GFACreate(dictionary.volume, path, creator, type);
    if (!created.ok() || !entry.has_tags)
        return created;
    GFAFile file;
    Result written = GFAOpen(file, dictionary.volume, path, file_mode::read_write);
    if (written.ok())
        written = GFAAtomicWrite(file, base_tag(entry, 0, end_of_chain));
    if (written.ok() && !file.in_container)
        written = GFAFlush(file);
    const Result closed = GFAClose(file);
    return written.ok() ? closed : written;
}

Result DBDeleteFile(const DBDictionary& dictionary, Code number, const FileSpec& spec)
{
    FDictEntry entry;
    FileSpec path;
    const Result found = find_file(dictionary, number, spec, entry, path);
    return found.ok() ? GFADelete(dictionary.volume, path) : found;
}

// Needs file.entry loaded, for the byte order and the number of indexes. A tag of nothing but
// zeros passes as a changed file with an empty chain; its free slots come back only through
// gather_free_slots. Any other tag without the mark is refused.
static Result read_base_tag(DBRecordFile& file)
{
    std::array<std::byte, base_length> tag {};
    if (const Result read = GFAAtomicRead(file.file, tag, From::start); !read.ok())
        return read;
    const bool was_being_written = tag == decltype(tag)();  // when the power went
    if (!was_being_written && load_word(file, &tag[0]) != static_cast<std::int32_t>(base_mark))
        return bad_argument;
    file.flags = was_being_written ? record_flag::changed : load_word(file, &tag[12]);
    file.first_free = was_being_written ? end_of_chain : load_word(file, &tag[22]);
    // After a bad close the indexes can't be relied on; a file without indexes has none to miss.
    file.lacks_keys = file.entry.indexes > 0 && file.flags & record_flag::changed;
    return 0;
}

// Closes what the object held before, which also keeps it from standing twice in open_files. The
// entry comes first, since it gives the path and tells whether there is a base tag to read. After
// a failure file.file is empty, and that is what the record calls test.
Result DBOpenFile(
    DBRecordFile& file, const DBDictionary& dictionary, Code number, const FileSpec& spec, int mode)
{
    ignore(DBCloseFile(file), "whoever writes closes it himself, and hears of it");
    FileSpec path;
    file.volume = dictionary.volume;
    Result opened = find_file(dictionary, number, spec, file.entry, path);
    if (opened.ok())
        opened = GFAOpen(file.file, dictionary.volume, path, mode);
    if (opened.ok() && file.entry.has_tags)
        opened = read_base_tag(file);
    if (opened.ok())
        open_files.push_back(&file);
    else
        file.file = {};
    return file.last_error = opened;
}

DBRecordFile::~DBRecordFile()
{
    std::erase(open_files, this);
}

// Doesn't clear the changed flag in the file: DBClearDirtyFlag has to run before, or the next
// opening finds the file changed. DBCloseIndexFile belongs before this too, as it needs
// file.volume to tell a cluster of its own from the container's.
Result DBCloseFile(DBRecordFile& file)
{
    const Result closed = GFAClose(file.file);
    std::erase(open_files, &file);
    file.entry = {};
    file.volume = nullptr;
    file.last_error = file.record = file.changes = file.flags = 0;
    file.first_free = end_of_chain;
    file.is_marked = file.lacks_keys = file.is_logged = false;
    file.first_identifier = file.second_identifier = 0;
    return closed;
}

Result DBFlushFile(DBRecordFile& file)
{
    return file.file.file ? GFAFlush(file.file) : Result {0};
}

// ---- Records

static bool is_right(const DBRecordFile& file, std::int32_t number, std::size_t length)
{
    // A longer buffer is fine; the callers use only its first entry.length bytes.
    return file.file.file && number >= 1 && length >= static_cast<std::size_t>(file.entry.length);
}

// Fills in tag even when the read fails, so the answer has to be looked at first.
Result DBGetRecordTag(DBRecordFile& file, std::int32_t number, std::int32_t& tag)
{
    if (!file.entry.has_tags || number < 1)
        return bad_argument;
    std::array<std::byte, tag_length> stored {};
    const Result read = GFAAtomicRead(file.file, stored, From::start, slot_place(file, number));
    tag = load_word(file, stored.data());
    return read;
}

// In a file without tags slot_place is the start of the record itself, so this writes over its
// first four bytes; DBDelRecord puts its mark there that way.
static Result write_tag(DBRecordFile& file, std::int32_t number, std::int32_t tag)
{
    std::array<std::byte, tag_length> stored {};
    store_word(file.entry, stored.data(), tag);
    return GFAAtomicWrite(file.file, stored, From::start, slot_place(file, number));
}

// Reads tag and record in one go and hands out the last entry.length bytes of the slot. The bytes
// of a free slot are copied and turned as well before slot_is_free is answered.
Result DBGetRecord(DBRecordFile& file, std::int32_t number, std::span<std::byte> record, Numbers numbers)
{
    if (!is_right(file, number, record.size()))
        return bad_argument;
    std::vector<std::byte> slot(static_cast<std::size_t>(slot_length(file)));
    if (const Result read = GFAAtomicRead(file.file, slot, From::start, slot_place(file, number)); !read.ok())
        return read;
    file.record = number;
    const auto length = static_cast<std::size_t>(file.entry.length);
    std::ranges::copy(std::span(slot).last(length), record.begin());
    if (file.entry.big_endian && numbers == Numbers::in_memory)
        DBReverseBytes(file, record.first(length));
    return file.entry.has_tags && load_word(file, slot.data()) != 0 ? slot_is_free : 0;
}

// Number 0 asks DBGetFree for a slot, a negative one is refused. A given number that is still in
// the chain has to leave it through DBTakeFree first: the tag written here is 0, which would cut
// the chain at that slot.
Result DBPutRecord(
    DBRecordFile& file, std::int32_t number, std::span<const std::byte> record, Numbers numbers)
{
    if (!is_right(file, std::max(number, 1), record.size()) || number < 0)
        return bad_argument;
    // Before DBGetFree, because taking a slot already changes the chain in the file.
    if (const Result marked = mark_as_changed(file); !marked.ok())
        return marked;
    if (number == 0) {
        const Result free = DBGetFree(file);
        if (!free.ok())
            return free;
        number = free;
    }
    // Starts as zeros, so the tag in front of the record says that the slot is in use.
    std::vector<std::byte> slot(static_cast<std::size_t>(slot_length(file)));
    const auto data = std::span(slot).last(static_cast<std::size_t>(file.entry.length));
    std::ranges::copy(record.first(data.size()), data.begin());
    if (file.entry.big_endian && numbers == Numbers::in_memory)
        DBReverseBytes(file, data);
    file.record = number;
    return GFAAtomicWrite(file.file, slot, From::start, slot_place(file, number));
}

// Puts the slot at the head of the chain. With first_free at 5, deleting 9 writes 5 as the tag of
// 9, and 9 becomes first_free. In an empty chain the tag is -1, which still differs from the 0 of
// a slot in use.
Result DBDelRecord(DBRecordFile& file, std::int32_t number, std::int32_t mark)
{
    if (!is_right(file, number, file.entry.length) || number > DBNumOfExistingRecords(file))
        return bad_argument;
    std::int32_t tag = 0;
    if (file.entry.has_tags)
        if (const Result read = DBGetRecordTag(file, number, tag); !read.ok() || tag != 0)
            return read.ok() ? Result {slot_is_free} : read;
    if (const Result marked = mark_as_changed(file); !marked.ok())
        return marked;
    file.record = number;
    if (!file.entry.has_tags)
        return write_tag(file, number, mark);
    // The link goes in before the head. If the second write fails, the chain in the file is still
    // the old one and only this slot is missing from it.
    if (const Result freed = write_tag(file, number, file.first_free); !freed.ok())
        return freed;
    file.first_free = number;
    return write_base_tag(file);
}

// ---- Free slots

Result DBNumOfExistingRecords(DBRecordFile& file)
{
    if (!file.file.file)
        return bad_argument;
    const std::int64_t records = GFAGetEof(file.file) - (file.entry.has_tags ? base_length : 0);
    // Rounds up, so a slot cut short at the end counts. With slots of 104 bytes, 250 bytes behind
    // the base tag are 3 slots. A file shorter than its base tag gives a number below 1, which
    // clamp turns into 0.
    const std::int64_t number = (records + slot_length(file) - 1) / slot_length(file);
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(number, 0, INT32_MAX));
}

// What follows it in the chain; outside_range when it isn't one that may be taken.
static Result after_free(DBRecordFile& file, std::int32_t number, std::int32_t slots, std::int32_t& next)
{
    if (number < 1 || number > slots)
        return outside_range;
    if (const Result read = DBGetRecordTag(file, number, next); !read.ok())
        return read;
    // A 0 means that the slot is in use, so it has no business in the chain. A slot that names
    // itself would be handed out again and again.
    const bool goes_on = next == end_of_chain || (next >= 1 && next <= slots && next != number);
    return goes_on ? Result {0} : Result {outside_range};
}

// Takes the head out of the chain and writes the new head at once. When the chain is unsound all
// of it is dropped and free_slots_lost answered; the next call then goes to the end of the file.
// The caller has to mark the file as changed first.
Result DBGetFree(DBRecordFile& file)
{
    if (!file.file.file)
        return bad_argument;
    if (file.entry.has_tags && file.first_free != end_of_chain) {
        const std::int32_t free = file.first_free;
        const Result sound = after_free(file, free, DBNumOfExistingRecords(file), file.first_free);
        if (!sound.ok())
            file.first_free = end_of_chain;
        const Result written = write_base_tag(file);
        return !written.ok() ? written : sound.ok() ? Result {free} : Result {record_error::free_slots_lost};
    }
    const std::int64_t records = GFAGetEof(file.file) - (file.entry.has_tags ? base_length : 0);
    // Rounds down, unlike DBNumOfExistingRecords: after 250 bytes of slots of 104 it gives 3, so a
    // slot cut short is written over. Nothing is reserved here: until a record is put there, a
    // second call gives the same number.
    return static_cast<std::int32_t>(std::min<std::int64_t>(records / slot_length(file) + 1, INT32_MAX));
}

// Goes along the chain with the slot before in hand. In 9, 5, 2 taking 5 writes 2 as the tag of 9;
// taking 9 makes 5 the head. The slot's own tag keeps its old link until a record is put there.
// Counting the steps ends a chain that runs in a circle.
Result DBTakeFree(DBRecordFile& file, std::int32_t number)
{
    const std::int32_t slots = DBNumOfExistingRecords(file);
    std::int32_t before = 0;
    std::int32_t free = file.first_free;
    for (std::int32_t met = 0; met < slots && free != end_of_chain; ++met) {
        std::int32_t next = 0;
        if (const Result sound = after_free(file, free, slots, next); !sound.ok())
            return sound;
        if (free == number) {
            if (before != 0)
                return write_tag(file, before, next);
            file.first_free = next;
            return write_base_tag(file);
        }
        before = std::exchange(free, next);
    }
    return not_found;
}

// Only reads. A sound chain meets each slot once at most, so more steps than slots mean a circle.
// With an empty chain *last isn't touched.
Result DBCheckDeletedChain(DBRecordFile& file, std::int32_t* last)
{
    if (!file.entry.has_tags)
        return record_error::without_free_slots;
    const std::int32_t slots = DBNumOfExistingRecords(file);
    std::int32_t count = 0;
    for (std::int32_t free = file.first_free; free != end_of_chain;) {
        if (free < 1 || free > slots)
            return outside_range;
        if (++count > slots)
            return record_error::free_slots_in_a_circle;
        if (last)
            *last = free;
        // The number goes in by value and the tag comes back by reference, so one variable can
        // serve as both.
        if (const Result read = DBGetRecordTag(file, free, free); !read.ok())
            return read;
    }
    return count;
}

// Trusts no old link: any tag but 0 makes a slot free, and each gets the one found before it. With
// 3 and 7 free, 3 gets -1, 7 gets 3, and 7 becomes the head. The base tag is written last, when
// all links are in place.
Result gather_free_slots(DBRecordFile& file)
{
    if (!file.entry.has_tags)
        return record_error::without_free_slots;
    if (const Result marked = mark_as_changed(file); !marked.ok())
        return marked;
    file.first_free = end_of_chain;
    const std::int32_t slots = DBNumOfExistingRecords(file);
    for (std::int32_t number = 1; number <= slots; ++number) {
        std::int32_t tag = 0;
        Result linked = DBGetRecordTag(file, number, tag);
        if (linked.ok() && tag != 0)
            linked = write_tag(file, number, std::exchange(file.first_free, number));
        if (!linked.ok())
            return linked;
    }
    return write_base_tag(file);
}

// ---- A whole file at once

Result RecordFileWriter::create(const FDictEntry& described, const FileSpec& path)
{
    entry = described;
    const Result created = file.create(path);
    // This tag only keeps the place: the head of the chain is known in finish, which writes it
    // again.
    return created.ok() && entry.has_tags ? file.append(base_tag(entry, 0, end_of_chain)) : created;
}

static Result append_slot(
    NewFile& file, const FDictEntry& entry, std::int32_t tag, std::span<const std::byte> record)
{
    std::array<std::byte, tag_length> stored {};
    store_word(entry, stored.data(), tag);
    const Result tagged = entry.has_tags ? file.append(stored) : Result {0};
    return tagged.ok() ? file.append(record) : tagged;
}

// Fills the slots up to the one before `before` with zeros and chains them. After slot 2, add(5)
// leaves 3 with the tag -1 and 4 with the tag 3, and last_free is 4. Without tags they are just
// records of zeros.
Result RecordFileWriter::leave_free(std::int32_t before)
{
    const std::vector<std::byte> empty(static_cast<std::size_t>(entry.length));
    for (; slots + 1 < before; ++slots) {
        const Result left = append_slot(file, entry, last_free, empty);
        if (!left.ok())
            return left;
        last_free = slots + 1;
    }
    return 0;
}

// The file is only appended to, so a number that isn't above the last slot can't be placed any
// more. The length has to fit exactly, where DBPutRecord also takes longer buffers.
Result RecordFileWriter::add(std::int32_t number, std::span<const std::byte> record)
{
    if (number <= slots || std::ssize(record) != entry.length)
        return bad_argument;
    if (const Result left = leave_free(number); !left.ok())
        return left;
    slots = number;
    if (!entry.big_endian)
        return append_slot(file, entry, 0, record);
    // Turned in a copy, as the caller's record is only lent.
    std::vector<std::byte> turned(record.begin(), record.end());
    FlipCard({entry.items, turned}, FlipMode::numbers);
    return append_slot(file, entry, 0, turned);
}

Result RecordFileWriter::finish(std::int32_t last_slot)
{
    // INT32_MAX has no successor, so adding 1 would overflow. The usual 0 leaves nothing free
    // behind the last record, and so does any number up to the slots already written.
    Result finished = last_slot == INT32_MAX ? Result {outside_range} : leave_free(last_slot + 1);
    if (finished.ok() && entry.has_tags)
        finished = file.write_head(base_tag(entry, 0, last_free));
    return finished.ok() ? file.take_place() : finished;
}

// ---- Fields

Result DBKt2DataItem(const DBRecordFile& file, Code key, Kt2DataItem* item)
{
    const std::int32_t place = SubSearchKt2DataItem(file.entry.items, key, item);
    return place < 0 ? bad_argument : place;
}

// Works in place and serves both ways: DBGetRecord turns what it read, DBPutRecord what it will
// write.
void DBReverseBytes(const DBRecordFile& file, std::span<std::byte> record, FlipMode mode)
{
    FlipCard(DBKt2Image(file, record), mode);
}
