/*
 * Keeps named files inside one cluster. The directory, an index of the first chunk, leads from a
 * name to the address of the file's own chunk, which holds type, length, dates and the root of the
 * data blocks, or the file's indexes. Directory lookups, reads and writes run in in_container,
 * under the one lock, and helpers give up by leaving with an error code. An open XJFile carries
 * its chunk's address, a position that reads and writes move on, and a mark in the blocks' in_use
 * that keeps the file from being deleted or emptied by name. Copies of whole files are built from
 * the same calls, nested under the same lock.
 */
#include "kt4/volumes/container.h"

#include "kt4/files/replace.h"
#include "kt4/volumes/block_map.h"
#include "kt4/volumes/tree.h"

#include <algorithm>

using namespace volumes;

static bool started = false;

// Answers 1 when this call started the containers and 0 when they were started already; only the
// flag here decides that, whatever BTStart says.
Result XJStart()
{
    const std::lock_guard alone(section());
    ignore(BTStart(), "somebody else may have started it");
    return !std::exchange(started, true);
}

// Answers 1 when it ended them now, 0 when they weren't started. BTEnd isn't called, so the
// clusters below stay started for whoever else uses them.
Result XJEnd()
{
    const std::lock_guard alone(section());
    return std::exchange(started, false);
}

// Takes the lock before it looks at the flag, so that XJEnd can't come between the test and the
// work. Calls nest, as when XJCopyFromExtFile calls XJDeleteFile, so the section has to let the
// thread that holds it in again.
template <class Work> static Result in_container(const Work& work)
{
    const std::lock_guard alone(section());
    return started ? guarded(work) : Result {volume_error::not_started};
}

// ---- Containers

static Result add_directory(BTCluster& cluster)
{
    // XJOpen and open_directory find the directory by this same pair, first_chunk and number 0.
    // The three have to agree.
    return BTAddIndex(cluster, first_chunk, 0, 0, key_type::compact_any_case, 0);
}

// One with more than its first two blocks had a directory.
static bool has_lost_directory(const BTCluster& cluster, Result opened)
{
    // The count separates this from a container that was never finished: with two blocks or fewer
    // nothing can have been lost, and lacks_directory takes the case.
    return opened == volume_error::no_index && cluster.blocks->count() > 2
        && cluster.blocks->get(0).marker() == id("*XJM");
}

// One that was cut off while it was made: it holds nothing yet.
static bool lacks_directory(const BTCluster& cluster, Result opened)
{
    // A cluster opened read-only is left out, because the repair in XJOpen writes to it. Block 0
    // must bear the container's marker, so a plain cluster doesn't get a directory by being opened
    // here.
    return opened == volume_error::no_index && !(cluster.blocks->flags & cluster_flag::read_only)
        && cluster.blocks->get(0).marker() == id("*XJM");
}

// Makes the cluster, then opens it once to add the empty directory. A crash between the two leaves
// what lacks_directory recognizes, and the next XJOpen for writing completes it.
Result XJCreate(const FileSpec& spec, Code creator, Code type)
{
    return in_container([&] {
        Result result = BTCreateCluster(spec, creator, type, cluster_flag::container);
        BTCluster cluster;
        if (result.ok())
            result = BTOpenCluster(cluster, spec, 0);
        if (result.ok())
            result = add_directory(cluster);
        // Closing happens on failure too. The first error is the one answered; that of closing
        // counts only when all before it went well, since closing tells whether everything has
        // arrived.
        const Result closed = BTCloseCluster(cluster);
        return result.ok() ? closed : result;
    });
}

// Works on a container of its own and hands it over only on success. After an error the caller's
// container is as it was, and what was opened here is let go.
Result XJOpen(XJContainer& container, const FileSpec& spec, int flags)
{
    return in_container([&] {
        XJContainer opened;
        Result result = BTOpenCluster(opened.cluster, spec, flags);
        if (result.ok())
            result = BTOpenIndex(opened.directory, opened.cluster, first_chunk, 0);
        // This test has to come first. A container with more than two blocks and no directory
        // would pass lacks_directory as well and get a new, empty directory; once the result is
        // damaged, the second test no longer applies.
        if (opened.cluster.blocks && has_lost_directory(opened.cluster, result))
            result = volume_error::damaged;
        if (opened.cluster.blocks && lacks_directory(opened.cluster, result)) {
            result = add_directory(opened.cluster);
            if (result.ok())
                result = BTOpenIndex(opened.directory, opened.cluster, first_chunk, 0);
        }
        // no_index is left out: what still answers it here is no container in need of rescue, but
        // a plain cluster, or an unfinished container that may not be written.
        const bool is_damaged = opened.cluster.blocks && !result.ok() && result != volume_error::no_index;
        // Read-only, a damaged container opens all the same, so that its readable parts can be got
        // at. The caller sees success, though the directory may not be open.
        if (is_damaged && flags & cluster_flag::read_only)
            result = 0;
        if (result.ok())
            container = std::move(opened);
        return result;
    });
}

Result XJFlush(XJContainer& container)
{
    return in_container([&] { return BTFlushCluster(container.cluster); });
}

Result XJSync(XJContainer& container, std::int32_t sync_id)
{
    return in_container([&] { return BTSyncCluster(container.cluster, sync_id); });
}

Result XJIsDirty(XJContainer& container)
{
    return in_container([&] { return BTClusterIsDirty(container.cluster); });
}

Result XJGetSyncID(XJContainer& container, std::int32_t& id)
{
    return BTGetSyncID(container.cluster, id);
}

Result XJRecoveryToLastSync(XJContainer& container)
{
    return BTRecoveryFromPreImage(container.cluster);
}

Result XJClose(XJContainer& container)
{
    return in_container([&] {
        // The directory is an open index of this cluster, so it is let go before the cluster
        // closes.
        container.directory = {};
        return BTCloseCluster(container.cluster);
    });
}

std::int32_t XJSuspendControls(XJContainer& container)
{
    return BTDisablePreImage(container.cluster);
}

void XJResumeControls(XJContainer& container, std::int32_t state)
{
    BTRestorePreImage(container.cluster, state);
}

Result XJReadRawBlock(XJContainer& container, std::span<std::byte> block, std::int32_t address)
{
    return in_container([&] { return BTReadBlock(container.cluster, address, block); });
}

// ---- The directory

static Kt2DateTime date_time_at(const Block& chunk, int at)
{
    // A date takes six bytes: the day as a half, then the milliseconds as a word two bytes on.
    // set_now writes the same layout.
    return {.day = chunk.half(at), .time = static_cast<Milliseconds>(chunk.word(at + 2))};
}

static void set_now(Block& chunk, int at)
{
    Kt2DateTime now;
    Kt2TimeNow(&now);
    chunk.set_half(at, now.day);
    chunk.set_word(at + 2, static_cast<std::int32_t>(now.time));
}

static XJFileDirInfo information_of(const Block& chunk)
{
    return {.type = static_cast<Code>(chunk.word(file_word::type)),
        .length = chunk.word(file_word::length),
        .kind = chunk.half(file_word::kind),
        .created = date_time_at(chunk, file_word::created),
        .modified = date_time_at(chunk, file_word::modified),
        .data_root = chunk.word(file_word::root)};
}

// A walk through the container's own goes on from where it stands.
static BTIndex open_directory(XJContainer& container)
{
    BTIndex directory;
    expect(BTOpenIndex(directory, container.cluster, first_chunk, 0));
    return directory;
}

// Leaves with file_error::not_found when there is no such name; other errors of the directory pass
// through unchanged. BTFindKey puts the reference into the entry, and that reference is the
// chunk's address.
static std::int32_t chunk_of(XJContainer& container, std::string_view name)
{
    // Once found has names in it, it stands in for the directory altogether: a name missing there
    // is not found, and the directory isn't asked.
    if (!container.found.empty()) {
        const auto known = container.found.find(name);
        return known != container.found.end() ? known->second : (leave(file_error::not_found), 0);
    }
    BTIndex directory = open_directory(container);
    EntryBytes entry {};
    BTSetEntry(directory, entry, name, 0);
    const Result found = BTFindKey(directory, entry);
    if (!found.ok())
        leave(found == volume_error::no_key ? file_error::not_found : found.code);
    return BTGetReference(entry);
}

// Entries are ordered by chunk, then number, and whole_file is -1, below the index numbers. The
// search thus lands on the chunk's first entry, be it the file or an index. With chunk 5120 and
// only its index 0 open it finds {5120, 0} and leaves; if the next entry is {9216, -1}, the chunk
// is free.
static void expect_closed(const Blocks& blocks, std::int32_t chunk)
{
    const auto used = blocks.in_use.lower_bound({chunk, whole_file});
    if (used != blocks.in_use.end() && used->first.first == chunk)
        leave(volume_error::in_use);
}

// The position lives in the container's own directory index, so a container has one walk at a
// time, and starting another begins it anew.
Result XJDirStartWalk(XJContainer& container)
{
    return in_container([&] { return BTFirstKey(container.directory); });
}

// An unreadable chunk becomes an entry marked damaged instead of an error, so that a walk gets
// past it and XJDeleteFile can still remove its name.
XJDirEntry directory_entry(XJContainer& container, std::string_view name, std::int32_t chunk)
{
    XJDirEntry entry {.name = std::string(name), .chunk = chunk};
    try {
        entry.info = information_of(live(container.cluster.blocks).get(chunk, id("*CHK")));
    } catch (const LeaveException&) {
        entry.damaged = true;
    }
    return entry;
}

Result XJDirNext(XJContainer& container, XJDirEntry& entry)
{
    return in_container([&] {
        EntryBytes found {};
        const Result next = BTNextKey(container.directory, found);
        // At the end, or on an error, the caller's entry keeps its former content.
        if (next.ok())
            entry = directory_entry(
                container, BTNormalizeKey(container.directory, found), BTGetReference(found));
        return next;
    });
}

// Unlike a walk, this answers an error for an unreadable chunk and leaves the entry untouched. The
// name in the entry is spelled as the caller gave it, not as the directory keeps it.
Result XJFileInfo(XJContainer& container, std::string_view name, XJDirEntry& entry)
{
    return in_container([&] {
        const std::int32_t chunk = chunk_of(container, name);
        entry = {
            std::string(name), chunk, information_of(live(container.cluster.blocks).get(chunk, id("*CHK")))};
        return Result {0};
    });
}

// A file of data gets its block map when it is made. One of indexes gets just the chunk, to which
// XJAddIndex adds later; its root of 0 is how open_file tells the two apart.
enum class Holds { data, indexes };

static Result create_file(XJContainer& container, std::string_view name, int kind, Code type, Holds what)
{
    return in_container([&] {
        Blocks& blocks = live(container.cluster.blocks);
        blocks.trim();
        // Asked before anything changes, so that a refusal leaves neither a chunk without a name
        // nor a name without a chunk.
        blocks.expect_room(8);
        BTIndex directory = open_directory(container);
        EntryBytes entry {};
        BTSetEntry(directory, entry, name, 0);
        // A name can be given and still have nothing left as a key; the normalized form is what
        // counts.
        if (BTNormalizeKey(directory, entry).empty())
            return Result {bad_argument};
        // Here no_key is the good answer. Success means that the name is taken, and any other
        // error is passed on.
        if (const Result found = BTFindKey(directory, entry); found != volume_error::no_key)
            return found.ok() ? Result {volume_error::name_exists} : found;
        Block& chunk = blocks.add(id("*CHK"));
        chunk.set_word(file_word::type, static_cast<std::int32_t>(type));
        chunk.set_half(file_word::kind, kind);
        set_now(chunk, file_word::created);
        set_now(chunk, file_word::modified);
        if (what == Holds::data)
            BlockMap(blocks, chunk.word(4)).create();
        // Word 4 of a block is its own address. The entry is set again because the search used 0
        // for it, and the key is added last, so that the name leads to a chunk that is already
        // filled in.
        BTSetEntry(directory, entry, name, chunk.word(4));
        return BTAddKey(directory, entry);
    });
}

Result XJCreateFile(XJContainer& container, std::string_view name, int kind, Code type)
{
    return create_file(container, name, kind, type, Holds::data);
}

Result XJCreateIndexFile(XJContainer& container, std::string_view name, Code type)
{
    return create_file(container, name, 0, type, Holds::indexes);
}

Result XJDeleteFile(XJContainer& container, std::string_view name)
{
    return in_container([&] {
        Blocks& blocks = live(container.cluster.blocks);
        const std::int32_t chunk = chunk_of(container, name);
        // Comes before the first change: an open file, or one with an open index, stays whole.
        expect_closed(blocks, chunk);
        BTIndex directory = open_directory(container);
        EntryBytes entry {};
        BTSetEntry(directory, entry, name, chunk);
        // The name goes first: what follows may find damaged parts, which then belong to nobody.
        if (const Result gone = BTDeleteKey(directory, entry); !gone.ok())
            return gone;
        // Without a readable chunk the root of the data is unknown, so its blocks can't be freed.
        // The name is gone, and that counts as success.
        if (directory_entry(container, name, chunk).damaged)
            return Result {0};
        // The data goes before the chunk, because the map is reached through the root in the
        // chunk.
        BlockMap(blocks, chunk).free();
        return BTRemoveChunk(container.cluster, chunk);
    });
}

// Keeps the chunk, its address and the name, and replaces just the data. Room is asked before the
// old map is freed, so that a refusal doesn't leave the file without one. A file of indexes has
// root 0 and stays as it is.
static void empty_file(Blocks& blocks, std::int32_t chunk)
{
    blocks.expect_room(1);
    BlockMap map(blocks, chunk);
    if (map.file().word(file_word::root) == 0)
        return;
    map.free();
    map.create();
    map.file().set_word(file_word::length, 0);
}

Result XJVoidFileData(XJContainer& container, std::string_view name)
{
    return in_container([&] {
        const std::int32_t chunk = chunk_of(container, name);
        expect_closed(live(container.cluster.blocks), chunk);
        empty_file(live(container.cluster.blocks), chunk);
        return Result {0};
    });
}

// ---- Files

static Result open_file(XJFile& file, XJContainer& container, std::string_view name, int mode, Holds what)
{
    return in_container([&] {
        const auto& blocks = container.cluster.blocks;
        const std::int32_t chunk = chunk_of(container, name);
        if (blocks->get(chunk, id("*CHK")).word(file_word::root) == 0 && what == Holds::data)
            return Result {general_error(-6)};
        // The mark lasts as long as the XJFile does; expect_closed finds it under the chunk's
        // address.
        file = {.blocks = blocks, .chunk = chunk, .mode = mode, .open = InUse(blocks, chunk, whole_file)};
        return Result {0};
    });
}

Result XJOpenFile(XJFile& file, XJContainer& container, std::string_view name, int mode)
{
    return open_file(file, container, name, mode, Holds::data);
}

Result XJOpenIndexFile(XJFile& file, XJContainer& container, std::string_view name, int mode)
{
    return open_file(file, container, name, mode, Holds::indexes);
}

// Letting go of the mark changes the in_use that all users of the cluster share, hence the lock.
// It doesn't ask whether containers are started, so a file can be closed after XJEnd too.
void XJCloseFile(XJFile& file)
{
    const std::lock_guard alone(section());
    file = {};
}

Result XJFlushFile(XJFile& file)
{
    return file.last_error = in_container([&] { return live(file.blocks).flush(); });
}

// Leaves when it can't be read.
static std::int64_t length_of(const XJFile& file)
{
    // A negative length, as a damaged chunk may hold, counts as 0.
    return std::max(0, live(file.blocks).get(file.chunk, id("*CHK")).word(file_word::length));
}

// Answers 0 on failure as well; last_error tells that from an empty file.
std::int64_t XJGetFileEof(XJFile& file)
{
    std::int64_t length = 0;
    file.last_error = in_container([&] {
        length = length_of(file);
        return Result {0};
    });
    return length;
}

// Leaves when there is no such place.
static std::int64_t place(const XJFile& file, From from, std::int64_t offset)
{
    // The sum is handed back unchecked, negative or behind the end, and the callers compare it
    // with their own limits. With a length of 1000, -200 from the end gives 800.
    const std::int64_t base = from == From::start ? 0 : from == From::here ? file.position : length_of(file);
    return base + offset;
}

Result XJSetFilePos(XJFile& file, From from, std::int64_t offset)
{
    return file.last_error = in_container([&] {
        const std::int64_t to = place(file, from, offset);
        // The end itself is a valid position, where the next write appends. A refused position
        // leaves the old one in place.
        if (to < 0 || to > length_of(file))
            return Result {to < 0 ? bad_argument : file_error::end_of_file};
        file.position = to;
        return Result {0};
    });
}

// How much of a block lies from this place on.
static std::size_t left_in_block(std::int64_t position, std::size_t wanted)
{
    // At 2 * data_in_block + 300 at most data_in_block - 300 bytes are left; at the start of a
    // block it is a whole one.
    return std::min<std::size_t>(wanted, data_in_block - position % data_in_block);
}

// Reads from the file's position on, all before its end.
static void read_here(XJFile& file, std::span<std::byte> to)
{
    // From four blocks on, neighbouring blocks are read in one go instead of one by one through
    // the map.
    constexpr std::size_t worth_a_run = 4 * data_in_block;
    std::vector<std::byte> blocks;
    while (!to.empty()) {
        live(file.blocks).trim();
        BlockMap map(live(file.blocks), file.chunk);
        auto number = static_cast<std::int32_t>(file.position / data_in_block);
        // Skips the block's head and moves both the target and the file's position. Only the first
        // block can begin in the middle; after it the position lies at the start of a block.
        const auto take = [&](const std::byte* block) {
            const std::size_t piece = left_in_block(file.position, to.size());
            std::copy_n(block + head_size + file.position % data_in_block, piece, to.begin());
            to = to.subspan(piece);
            file.position += piece;
        };
        if (to.size() < worth_a_run) {
            take(map.data(number).bytes.data());
            continue;
        }
        // Rounded down to whole blocks, so that what the run yields fits into the target even when
        // it starts in the middle of a block. The run may be shorter than asked; the loop then
        // goes on behind it.
        const BlockMap::Run run = map.run(number, to.size() / data_in_block);
        blocks.resize(static_cast<std::size_t>(run.count) * block_size);
        live(file.blocks).read_run(run.address, blocks);
        for (std::size_t at = 0; at < blocks.size(); at += block_size, ++number) {
            const std::byte* const block = &blocks[at];
            // The run arrives as raw bytes, so each block has to prove here that it holds data and
            // bears the number expected at this place. Blocks before a bad one are already copied
            // and count in the answer.
            if (load_big<Code>(block) != id("*DAT") || load_big<std::int32_t>(block + 12) != number)
                leave(volume_error::damaged);
            take(block);
        }
    }
}

// Answers how many bytes came from the file; the rest of the target is filled with zeros. In a
// file of 100 bytes, 100 wanted from 40 give 60 bytes, 40 zeros and end_of_file. Errors are found
// in last_error.
std::int32_t XJReadFile(XJFile& file, std::span<std::byte> to, From from, std::int64_t offset)
{
    // Starts as the current position, so that the difference answered is 0 when the read is turned
    // away early.
    std::int64_t begin = file.position;
    file.last_error = in_container([&] {
        const std::int64_t length = length_of(file);
        const std::int64_t wanted = place(file, from, offset);
        if (wanted < 0)
            return Result {outside_range};
        if (wanted > length) {  // the position stays
            std::ranges::fill(to, std::byte {});
            return Result {0};
        }
        file.position = begin = wanted;
        const auto there = static_cast<std::size_t>(
            std::clamp<std::int64_t>(length - begin, 0, static_cast<std::int64_t>(to.size())));
        read_here(file, to.first(there));
        std::ranges::fill(to.subspan(there), std::byte {});
        // Starting exactly at the end gives end_of_file only if the last block is partly filled.
        // If the length is a multiple of data_in_block, which includes an empty file, the answer
        // is 0 bytes without an error.
        const bool behind = begin == length && length % data_in_block == 0;
        return Result {there < to.size() && !behind ? file_error::end_of_file : 0};
    });
    return static_cast<std::int32_t>(file.position - begin);
}

// Writes from the file's position on, which isn't behind its end.
static void write_here(XJFile& file, std::span<const std::byte> data)
{
    while (!data.empty()) {
        live(file.blocks).trim();
        BlockMap map(live(file.blocks), file.chunk);
        const auto number = static_cast<std::int32_t>(file.position / data_in_block);
        // A position just behind the last block asks for a new one. One block at a time can be
        // added this way, which is why the position must not lie behind the end.
        Block& block = number == map.data_blocks() ? map.add_data() : map.data(number);
        const int at = static_cast<int>(file.position % data_in_block);
        const std::size_t piece = left_in_block(file.position, data.size());
        std::ranges::copy(data.first(piece), block.bytes.begin() + head_size + at);
        data = data.subspan(piece);
        file.position += piece;
        // Only a file that grows changes its length and the count of bytes used in the block, half
        // 16. Writing 50 bytes at data_in_block + 100 to the end sets the count to 150;
        // overwriting inside leaves both alone.
        if (file.position > map.file().word(file_word::length)) {
            map.file().set_word(file_word::length, static_cast<std::int32_t>(file.position));
            block.set_half(16, at + static_cast<int>(piece));
            live(file.blocks).touch(map.file());
        }
        live(file.blocks).touch(block);
    }
}

// Answers how many bytes of the data were written, without the zeros that fill a gap before them.
// After a failure in the middle it is the part that got in.
std::int32_t XJWriteFile(XJFile& file, std::span<const std::byte> data, From from, std::int64_t offset)
{
    std::int64_t begin = file.position;
    bool ready = false;
    file.last_error = in_container([&] {
        live(file.blocks).expect_writable();
        if ((file.mode & 3) == file_mode::read)
            return Result {file_error::write_protected};
        begin = place(file, from, offset);
        const std::int64_t length = length_of(file);
        if (begin < 0)
            return Result {outside_range};
        // The length is kept in a signed word of the chunk, so the end of the data must not pass
        // INT32_MAX.
        if (begin + std::ssize(data) > INT32_MAX)
            return Result {volume_error::no_block};
        // Nothing to write also means that no gap is filled and the file doesn't grow.
        if (data.empty())
            return Result {0};
        static constexpr std::array<std::byte, 1 << 16> zeros {};
        // Sets the position and fills a gap up to it. If begin lies within the file, the position
        // becomes begin and the loop doesn't run. With a length of 100 and begin at 200000, it
        // writes three pieces of 65536 zeros and one of 3292.
        for (file.position = std::min(begin, length); file.position < begin;)
            write_here(
                file, std::span(zeros).first(std::min<std::int64_t>(begin - file.position, zeros.size())));
        ready = true;
        write_here(file, data);
        // Reached only when all data is in; a write that left halfway keeps the former date of
        // change.
        Block& chunk = live(file.blocks).get(file.chunk);
        set_now(chunk, file_word::modified);
        live(file.blocks).touch(chunk);
        return Result {0};
    });
    return ready ? static_cast<std::int32_t>(file.position - begin) : 0;
}

// Empties a file or lengthens it; cutting it to a length between 0 and the present one is refused.
// The present length itself changes nothing, unless it is 0.
Result XJSetFileEof(XJFile& file, std::int64_t length)
{
    return file.last_error = in_container([&] {
        const std::int64_t now = length_of(file);
        if (length != 0 && length < now)
            return Result {bad_argument};
        live(file.blocks).expect_writable();
        if (length == 0)
            empty_file(live(file.blocks), file.chunk);
        else if (length > now)
            XJWriteFile(file, std::array {std::byte {}}, From::start, length - 1);
        // The inner write has put its error in last_error, which the outer assignment overwrites;
        // handing it on here keeps it.
        return Result {length > now ? file.last_error : 0};
    });
}

// ---- Indexes of a file

Result XJAddIndex(XJFile& file, int number, int flags, int key_type, int key_length, int extended_length)
{
    return file.last_error = in_container([&] {
        // The calls for indexes want a cluster, and a file knows only its blocks. This one shares
        // them for the length of the call.
        BTCluster cluster {file.blocks};
        return BTAddIndex(cluster, file.chunk, number, flags, key_type, key_length, extended_length);
    });
}

Result XJOpenIndex(XJFile& file, BTIndex& index, int number)
{
    return file.last_error = in_container([&] {
        BTCluster cluster {file.blocks};
        return BTOpenIndex(index, cluster, file.chunk, number);
    });
}

Result XJRemoveOpenFileIndex(XJFile& file, int number)
{
    return file.last_error = in_container([&] {
        BTCluster cluster {file.blocks};
        return BTRemoveIndex(cluster, file.chunk, number);
    });
}

Result XJFileIndexInfo(XJContainer& container, std::string_view name, int number, BTIndexRecord& record)
{
    return in_container(
        [&] { return BTChunkIndexInfo(container.cluster, chunk_of(container, name), number, record); });
}

Result XJRemoveFileIndexEx(XJContainer& container, std::string_view name, int number, const BlockVisit& visit)
{
    return in_container(
        [&] { return BTRemoveIndex(container.cluster, chunk_of(container, name), number, visit); });
}

// Copies the records of all places, used or not, so that XJIndexNext needs neither the lock nor
// the file and indexes added or removed meanwhile don't disturb it. Answers how many indexes there
// are. If the chunk can't be read, the walk stays empty and XJIndexNext answers not_started.
Result XJIndexStartWalk(XJContainer& container, XJIndexWalk& walk, std::int32_t chunk)
{
    walk = {};
    return in_container([&] {
        const Block& block = live(container.cluster.blocks).get(chunk, id("*CHK"));
        for (int i = 0; i < most_indexes; ++i)
            walk.all.push_back(index_record(block, i));
        return Result {number_of_indexes(block)};
    });
}

Result XJIndexNext(XJIndexWalk& walk)
{
    if (walk.all.empty())
        return volume_error::not_started;
    // Places with root 0 are unused and skipped. The answer is the place plus one, so it is never
    // 0: with indexes at 0 and 3 it is 1, then 4, then no_more_indexes.
    while (walk.number < most_indexes)
        if (walk.index = walk.all[walk.number++]; walk.index.root != 0)
            return walk.number;
    return no_more_indexes;
}

// ---- Whole files in and out

// Hands the pieces of a file on, until it ends or somebody stops it.
template <class Read, class Write>
static Result copy(std::int64_t length, const CopyProgress& progress, const Read& read, const Write& write)
{
    std::vector<std::byte> piece(1 << 20);
    for (std::int64_t copied = 0;;) {
        // Asked before each read, also before the one that finds the end. With full pieces, 2.5
        // MiB are reported as 0, 1, 2 and 2.5 MiB copied.
        if (progress && progress(copied, length))
            return stopped_by_caller;
        const Result got = read(piece);
        // One number serves as both count and error: above 0 it is bytes read, 0 is the good end,
        // and what is below goes to the caller.
        if (got <= 0)
            return got;
        if (const Result written = write(std::span<const std::byte>(piece).first(got)); !written.ok())
            return written;
        copied += got;
    }
}

Result XJCopyFromExtFile(XJContainer& container, std::string_view name, const FileSpec& from, int kind,
    Code type, int flags, const CopyProgress& progress)
{
    return in_container([&] {
        std::unique_ptr<OpenFile> source;
        // The source is opened before the old file is deleted, so that a missing source doesn't
        // cost the container its file.
        Result result = open_disk_file(source, from, FileAccess::read);
        if (result.ok() && flags & copy_flag::replace)
            if (result = XJDeleteFile(container, name); result == file_error::not_found)
                result = 0;
        if (result.ok() && flags & copy_flag::create)
            result = XJCreateFile(container, name, kind, type);
        XJFile file;
        if (result.ok())
            result = XJOpenFile(file, container, name, file_mode::read_write);
        if (!result.ok())
            return result;
        std::int64_t at = 0;
        return copy(
            source->length(), progress,
            [&](std::span<std::byte> piece) {
                const Result got = source->read_at(piece, at);
                at += got.ok() ? got.code : 0;
                return got;
            },
            [&](std::span<const std::byte> piece) {
                // The count doesn't say why a write fell short, so last_error is what decides.
                XJWriteFile(file, piece);
                return Result {file.last_error};
            });
    });
}

Result XJCopyToExtFile(XJContainer& container, const FileSpec& to, std::string_view name, Code creator,
    Code type, int flags, const CopyProgress& progress)
{
    return in_container([&] {
        XJFile file;
        if (const Result opened = XJOpenFile(file, container, name, file_mode::read); !opened.ok())
            return opened;
        // Checked before anything is made on disk.
        if (!BlockMap(live(file.blocks), file.chunk).has_true_length())
            return Result {volume_error::damaged};
        if (!(flags & copy_flag::replace) && FAFileExists(to) != 0)
            return Result {file_error::exists};
        NewFile out;
        Result result = out.create(to);
        if (result.ok())
            result = copy(
                XJGetFileEof(file), progress,
                [&](std::span<std::byte> piece) {
                    const std::int32_t got = XJReadFile(file, piece);
                    // The last piece is usually shorter than the buffer and comes with
                    // end_of_file, which is no failure here: its bytes still have to be written.
                    // The next read gives 0 and ends the copy.
                    const bool failed = file.last_error != 0 && file.last_error != file_error::end_of_file;
                    return Result {failed ? file.last_error : got};
                },
                [&](std::span<const std::byte> piece) { return out.append(piece); });
        // Happens only after every piece has been appended; an error or a stop by the caller skips
        // it, and the type is set only once the file has its place.
        if (result.ok())
            result = out.take_place();
        if (result.ok())
            set_file_type(to, creator, type);
        return result;
    });
}
