/*
 * Tells whether a container is sound, and gets files out of one that isn't. The checks walk a
 * file's tree block by block and show each step to a visitor; check_container builds on them and
 * lets each chunk, index block, data block and free block be claimed in one shared set, so that a
 * second claim shows up as damage. Rescue has an order: find_files lists the files,
 * BlockOwners::gather notes which blocks their trees still reach, and salvage_file then collects a
 * file's blocks by the marks they carry and lists what is missing.
 */
#include "kt4/volumes/container_check.h"

#include "kt4/volumes/block_map.h"
#include "kt4/volumes/tree.h"

#include <algorithm>

using namespace volumes;

namespace {

// Walks one file's tree from the root down and follows a block only after checking it. Each block
// goes through read, which fills the shared report afresh, then a look at its content, then tell,
// which turns the report into an answer. An object serves for one walk, since visited keeps the
// blocks it has met.
class DataCheck {
public:
    DataCheck(Blocks& of, AfterFault then, XJCheckReport& to, const XJCheckVisit& told)
        : blocks(of)
        , after(then)
        , report(to)
        , visit(told)
    {
    }

    // A level of the tree, which covers the data blocks from `first` on.
    Result map(std::int32_t address, std::int64_t first, std::int32_t span_above);

private:
    Result data(std::int32_t address, std::int64_t number);
    Block read(std::int32_t address, Code expected);
    int problems_of(const Block& block, std::int64_t first, std::int32_t span_above) const;
    Result tell();

    Blocks& blocks;
    AfterFault after;
    XJCheckReport& report;
    const XJCheckVisit& visit;
    Visited visited;
};

}

// Past the memory for blocks: a large container is looked at only once.
Block DataCheck::read(std::int32_t address, Code expected)
{
    // After a fault its content means nothing; callers look into it only while report.problems is
    // 0.
    Block block;
    report.block = address;
    report.expected = expected;
    report.found = 0;
    report.problems = 0;
    report.error = 0;
    // A block that is met a second time counts as a wrong address. That ends loops in a damaged
    // tree, and finds one block used in two places.
    if (!blocks.holds(address) || visited.again(address)) {
        report.problems = block_problem::address;
        return block;
    }
    try {
        blocks.read_raw(address, block.bytes);
        report.found = block.marker();
        // The marker is judged first, so a block of another kind is reported as that, whatever
        // address it carries. A block with the right marker must also name its own address in word
        // 4.
        report.problems = report.found != expected ? block_problem::marker
            : block.word(4) != address             ? block_problem::address
                                                   : 0;
    } catch (const LeaveException& unreadable) {
        report.problems = block_problem::unreadable;
        report.error = unreadable.code;
    }
    return block;
}

// Tells of the block; whoever wants to go on hears of faults there.
Result DataCheck::tell()
{
    // Sound blocks are shown too, and a stop outranks damage.
    if (visit && visit(report))
        return stopped_by_caller;
    return report.problems == 0 ? 0 : volume_error::damaged;
}

int DataCheck::problems_of(const Block& block, std::int64_t first, std::int32_t span_above) const
{
    const int flags = block.half(map_word::flags);
    const std::int32_t span = block.word(map_word::span);
    if (block.word(8) % block_size != 0 || block.word(map_word::parent) % block_size != 0)
        return block_problem::address;
    // Flags of 1 mark the lowest level, whose addresses lead straight to data, so its span must be
    // 1. Spans must shrink on the way down, which also bounds the recursion: below a span of 100,
    // a span of 10 passes and another 100 doesn't.
    if (flags > 1 || span < 1 || span >= span_above || (flags == 1 && span != 1))
        return block_problem::flags;
    // The loop in map runs up to this count and would otherwise read behind the addresses.
    if (block.half(map_word::count) > most_addresses)
        return block_problem::count;
    return block.word(map_word::first) == first ? 0 : block_problem::number;
}

Result DataCheck::data(std::int32_t address, std::int64_t number)
{
    const Block block = read(address, id("*DAT"));
    if (report.problems == 0 && block.word(12) != number)
        report.problems = block_problem::number;
    return tell();
}

Result DataCheck::map(std::int32_t address, std::int64_t first, std::int32_t span_above)
{
    // Only the walk's first block is met at depth 0, so the depth decides which marker is due.
    const Block block = read(address, report.depth == 0 ? id("*LSR") : id("*LSA"));
    if (report.problems == 0)
        report.problems = problems_of(block, first, span_above);
    // A faulty level isn't followed even when the walk goes on, because its addresses could lead
    // anywhere.
    Result result = tell();
    if (!result.ok())
        return result;
    const std::int32_t span = block.word(map_word::span);
    ++report.depth;
    // Each address covers span data blocks: from first = 0 with a span of 10, the third address
    // must lead to the part that starts at block 20.
    for (int i = 0; i < block.half(map_word::count); ++i, first += span) {
        const std::int32_t next = block.word(map_word::addresses + 4 * i);
        result = block.half(map_word::flags) == 1 ? data(next, first) : map(next, first, span);
        // When the walk goes on, a damaged branch is passed over and its neighbours are still
        // visited. Leaving here skips the decrement below, so the report keeps the depth at which
        // the walk ended.
        if (result == stopped_by_caller || (!result.ok() && after == AfterFault::stop))
            return result;
    }
    --report.depth;
    return 0;
}

Result XJCheckFileDataByRoot(XJContainer& container, std::int32_t root, AfterFault after,
    XJCheckReport& report, const XJCheckVisit& visit)
{
    return guarded([&] {
        // The depth must be back at 0 even if the caller uses a report again, as map recognizes
        // the root by it.
        report = {.block = root};
        // A file without data is sound, and the visitor hears nothing.
        if (root == 0)
            return Result {0};
        if (root % block_size != 0) {
            report.problems = block_problem::root_address;
            return Result {volume_error::damaged};
        }
        const Result result
            = DataCheck(live(container.cluster.blocks), after, report, visit).map(root, 0, INT32_MAX);
        // With go_on the visitor has already heard of a faulty root, so damage isn't answered
        // again; a stop and other errors still are.
        return after == AfterFault::go_on && result == volume_error::damaged ? Result {0} : result;
    });
}

Result XJCheckFileData(XJContainer& container, std::string_view name, AfterFault after, XJCheckReport& report,
    const XJCheckVisit& visit)
{
    XJDirEntry entry;
    const Result found = XJFileInfo(container, name, entry);
    return found.ok() ? XJCheckFileDataByRoot(container, entry.info.data_root, after, report, visit) : found;
}

Result XJCheckFileStructure(XJContainer& container, std::string_view name, XJDirEntry& entry,
    const std::function<bool(int number)>& visit)
{
    return guarded([&] {
        // Only a missing name keeps its own error; whatever else prevents reading the entry counts
        // as damage.
        if (const Result found = XJFileInfo(container, name, entry); !found.ok())
            return found == file_error::not_found ? found : Result {volume_error::damaged};
        const Block& chunk = live(container.cluster.blocks).get(entry.chunk);
        // A record whose root is 0 stands for no index and is passed over.
        for (int i = 0; visit && i < most_indexes; ++i)
            if (index_record(chunk, i).root != 0 && visit(i))
                return Result {stopped_by_caller};
        return Result {0};
    });
}

Result XJFileRebuildCount(XJContainer& container, std::string_view name)
{
    XJDirEntry entry;
    Result rebuilt = 0;
    bool were_wrong = false;
    // A wrong count doesn't end the walk, only an error does. The walk then answers just
    // stopped_by_caller, which is why the error kept in rebuilt goes first below.
    const Result found = XJCheckFileStructure(container, name, entry, [&](int number) {
        rebuilt = BTRebuildCount(container.cluster, entry.chunk, number);
        were_wrong |= rebuilt > 0;
        return !rebuilt.ok();
    });
    if (!rebuilt.ok() || !found.ok())
        return rebuilt.ok() ? found : rebuilt;
    return were_wrong ? volume_error::wrong_counts : 0;
}

// ---- The whole container

// Faults of an index are positive.
static Result as_error(Result checked)
{
    return checked > 0 ? volume_error::damaged : checked.code;
}

namespace {

// Blocks that were looked at. Now and then it says so, and hears whether to stop.
class BlockCount {
public:
    BlockCount(std::int32_t blocks, const CopyProgress& told)
        : all(blocks)
        , progress(told)
    {
    }
    void add_one()
    {
        constexpr std::int32_t seldom = 250;
        // With 600 blocks it asks at 250 and 500. Blocks that are claimed twice are counted twice,
        // so the count is cut to the total. Once set, was_stopped stays set.
        if (++count % seldom == 0 && progress && progress(std::min(count, all), all))
            was_stopped = true;
    }
    bool was_stopped = false;

private:
    std::int32_t count = 0;
    const std::int32_t all;
    const CopyProgress& progress;
};

// The blocks that have an owner by now.
class Owned : public BlockCount {
public:
    using BlockCount::BlockCount;

    // False when it had one already, which ends any check; so does whoever stops them.
    bool claim(std::int32_t address)
    {
        add_one();
        return !was_stopped && !owned.again(address);
    }

private:
    Visited owned;
};

}

// Claims the chunk, then the blocks of each index, then those of the data. A refused claim or a
// fault ends the index walk, and result keeps the reason, since the walk itself would only say
// that it was stopped.
static Result check_file(XJContainer& container, const XJDirEntry& entry, Owned& owned)
{
    Result result = owned.claim(entry.chunk) ? 0 : volume_error::damaged;
    XJDirEntry again;
    const Result indexes = XJCheckFileStructure(container, entry.name, again, [&](int number) {
        IndexReport report;
        const Result checked = BTCheckIndexEx(container.cluster, entry.chunk, number, AfterFault::stop,
            report, [&](auto, std::int32_t address, auto, auto) {
                return owned.claim(address) ? 0 : volume_error::damaged;
            });
        result = checked == 0 ? result : as_error(checked);
        return !result.ok();
    });
    XJCheckReport report;
    // A block with a fault isn't claimed, as its address may lie outside the container; the check
    // itself answers damaged for it. A refused claim comes back as a stop, which is read as damage
    // below.
    const Result data = XJCheckFileDataByRoot(container, entry.info.data_root, AfterFault::stop, report,
        [&](const XJCheckReport& block) { return block.problems == 0 && !owned.claim(block.block); });
    if (!result.ok())
        return result;
    if (!indexes.ok() || !data.ok())
        return volume_error::damaged;
    return BlockMap(live(container.cluster.blocks), entry.chunk).has_true_length() ? 0
                                                                                   : volume_error::damaged;
}

static Result check_all(XJContainer& container, std::string& damaged_file, Owned& owned)
{
    ignore(owned.claim(first_chunk), "nobody had it");
    IndexReport report;
    // The directory is closed while its index is checked. It is opened again before the result is
    // looked at, so that the container has its directory back even when the check found faults.
    container.directory = {};
    Result result = BTCheckIndexEx(container.cluster, first_chunk, 0, AfterFault::stop, report,
        [&](auto, std::int32_t address, auto, auto) {
            return owned.claim(address) ? 0 : volume_error::damaged;
        });
    if (const Result opened = BTOpenIndex(container.directory, container.cluster, first_chunk, 0);
        !opened.ok())
        return opened;
    if (result != 0)
        return as_error(result);
    XJDirEntry entry;
    while ((result = XJDirNext(container, entry)).ok())
        if (const Result checked = check_file(container, entry, owned); !checked.ok()) {
            damaged_file = entry.name;
            return checked;
        }
    // Running out of names is the normal end; any other error ends the check without naming a
    // file.
    if (result != volume_error::no_more_keys)
        return result;
    // Free blocks come last, when all owners have made their claims: one that is free and in use
    // at once is found here.
    for (const std::int32_t free : live(container.cluster.blocks).free_blocks())
        if (!owned.claim(free))
            return volume_error::damaged;
    return 0;
}

Result check_container(XJContainer& container, std::string& damaged_file, const CopyProgress& progress)
{
    return guarded([&] {
        damaged_file.clear();
        Owned owned(live(container.cluster.blocks).count(), progress);
        const Result checked = check_all(container, damaged_file, owned);
        // After a stop each claim is refused, which looks like damage on its way up; was_stopped
        // tells the two apart.
        return owned.was_stopped ? Result {stopped_by_caller} : checked;
    });
}

// ---- What can still be had

namespace {

// A container's blocks as they were at its last sync point: after a crash they lie so in memory alone.
class SyncedBlocks : public OpenFile {
public:
    explicit SyncedBlocks(Blocks& of)
        : blocks(of)
    {
    }
    Result read_at(std::span<std::byte> to, std::int64_t at) override
    {
        return guarded([&] {
            blocks.read_run(static_cast<std::int32_t>(at), to);
            return Result {static_cast<std::int32_t>(to.size())};
        });
    }
    Result write_at(std::span<const std::byte>, std::int64_t) override { return file_error::write_protected; }
    std::int64_t length() override { return std::int64_t {blocks.count()} * block_size; }
    Result truncate(std::int64_t) override { return file_error::write_protected; }
    Result sync() override { return file_error::write_protected; }

private:
    Blocks& blocks;
};

// Finds files by the blocks of the directory, and where those are lost by their chunks.
class Search {
public:
    explicit Search(XJContainer& in)
        : container(in)
        , blocks(live(in.cluster.blocks))
    {
    }
    void take_names(const Block& block);
    bool leads_astray() const;  // some name
    void look_everywhere();
    std::vector<XJDirEntry> files(bool has_all_names) const;

private:
    bool may_name_files(const Block& block) const;
    bool leads_astray(std::int32_t chunk) const;

    XJContainer& container;
    Blocks& blocks;
    const EntryForm form = entry_form({.key_type = key_type::compact_any_case}, 0);
    std::map<std::string, std::int32_t> names;
    // A chunk that two names lead to gets 2 here, and then neither name is believed.
    std::map<std::int32_t, int> times_named;  // each chunk
    std::vector<std::int32_t> chunks;         // all that there are, once it looked everywhere
};

}

// Collects the names of one directory block with the chunks they lead to. A name that is known
// already keeps its first chunk and isn't counted again, so a block met both in the directory walk
// and in the search everywhere doesn't make its chunks look twice named.
void Search::take_names(const Block& block)
{
    for (int at = head_size; at < end_of(block); at += size_at(form, block, at))
        if (const std::int32_t chunk = block.word(at + 4);
            names.emplace(form.key(&block.bytes[at]).substr(form.compact), chunk).second)
            ++times_named[chunk];
}

// A damaged address leads to no block at all, to one of another kind, or to another file's chunk: then nobody
// knows which of both names is the right one.
bool Search::leads_astray(std::int32_t chunk) const
{
    // The lookup throws for a chunk that was never counted, so this may be asked only about chunks
    // taken from names.
    if (chunk <= first_chunk || !blocks.holds(chunk) || times_named.at(chunk) > 1)
        return true;
    // Only these markers prove that the address is wrong. With any other marker the chunk is taken
    // to be damaged itself, and the name keeps it.
    static constexpr Code others[]
        = {id("*DAT"), id("*LSR"), id("*LSA"), id("*BRO"), id("*BTR"), id("*FRE"), id("*NUL")};
    try {
        return std::ranges::find(others, blocks.get(chunk).marker()) != std::end(others);
    } catch (const LeaveException&) {
        return false;  // the chunk itself is lost
    }
}

bool Search::leads_astray() const
{
    return std::ranges::any_of(names, [&](const auto& name) { return leads_astray(name.second); });
}

// Entries of other indexes have other forms, or refer to records.
bool Search::may_name_files(const Block& block) const
{
    // The form is checked before the loop below, which steps by sizes read from the block.
    if ((block.marker() != id("*BTR") && block.marker() != id("*BRO")) || used(block) == 0
        || fault_of(blocks, form, block) != 0)
        return false;
    for (int at = head_size; at < end_of(block); at += size_at(form, block, at))
        if (block.word(at + 4) <= first_chunk || !blocks.holds(block.word(at + 4)))
            return false;
    return true;
}

void Search::look_everywhere()
{
    SyncedBlocks file(blocks);
    std::vector<std::byte> piece(1 << 20);
    std::vector<Block> with_names;
    Block block;
    for (std::int64_t at = 0; at < file.length(); at += block_size) {
        const std::int64_t within = at % std::ssize(piece);
        if (within == 0)
            read_what_can_be(file, piece, at);
        std::copy_n(piece.begin() + within, block_size, block.bytes.begin());
        // Whatever doesn't carry its own address is passed over, and so are the directory's chunk
        // and all before it.
        if (block.word(4) != at || at <= first_chunk)
            continue;
        if (block.marker() == id("*CHK"))
            chunks.push_back(static_cast<std::int32_t>(at));
        else if (may_name_files(block))
            with_names.push_back(block);
    }
    // This waits until all chunks are known, since a directory block may lie before the chunks it
    // names. Addresses were added in rising order, as the binary search needs.
    for (const Block& names : with_names)
        if (std::ranges::binary_search(chunks, names.word(head_size + 4)))
            take_names(names);
}

std::vector<XJDirEntry> Search::files(bool has_all_names) const
{
    std::vector<XJDirEntry> files;
    std::vector<std::string> astray;
    // Starts with all chunks found by the search, or none if there was no search; those that a
    // name leads to are struck out.
    std::vector<std::int32_t> nameless = chunks;
    for (const auto& [name, chunk] : names)
        if (leads_astray(chunk)) {
            astray.push_back(name);
        } else {
            files.push_back(directory_entry(container, name, chunk));
            std::erase(nameless, chunk);
        }
    // With all names known, one astray name and one chunk left over must belong together: of A, B
    // and C only C leads nowhere, and A and B account for all chunks but one. With two of each
    // nobody could say which goes with which, so they are listed apart.
    if (has_all_names && astray.size() == 1 && nameless.size() == 1) {
        files.push_back(directory_entry(container, astray[0], nameless[0]));
        return files;
    }
    for (const std::int32_t chunk : nameless)
        files.push_back(directory_entry(container, {}, chunk));
    for (const std::string& name : astray)
        files.push_back({.name = name, .chunk = XJDirEntry::no_chunk, .damaged = true});
    return files;
}

Result find_files(XJContainer& container, std::vector<XJDirEntry>& files)
{
    return guarded([&] {
        // What an earlier search found must not answer for this one.
        container.found.clear();
        container.directory = {};
        Search search(container);
        bool damaged = false;
        const Result walked = BTWalkIndex(container.cluster, first_chunk, 0,
            [&](std::int32_t fault, auto, std::span<const std::byte> bytes, auto) {
                damaged |= fault != 0;
                Block block;
                std::ranges::copy(bytes, block.bytes.begin());
                if (fault == 0)
                    search.take_names(block);
                return 0;
            });
        const Result reopened = BTOpenIndex(container.directory, container.cluster, first_chunk, 0);
        damaged |= !walked.ok() || !reopened.ok();
        // Taken before astray names count as damage: a wrong address spoils an entry, but no name
        // is missing for it, and only then may files pair the last name with the last chunk.
        const bool has_all_names = !damaged;
        damaged |= search.leads_astray();
        // Only this search fills the list of chunks, so it is needed for a single astray name too.
        if (damaged)
            search.look_everywhere();
        files = search.files(has_all_names);
        std::ranges::stable_sort(files, {}, &XJDirEntry::name);
        // Only names with a chunk can be opened this way, and only a damaged directory needs it.
        for (const XJDirEntry& file : files)
            if (damaged && !file.name.empty() && file.chunk != XJDirEntry::no_chunk)
                container.found.emplace(file.name, file.chunk);
        return Result {damaged ? volume_error::damaged : 0};
    });
}

Result XJExtractFile(XJFile& file, OpenFile& to, std::int64_t& count, const CopyProgress& progress)
{
    count = 0;
    std::vector<std::byte> piece(1 << 18);
    for (const std::int64_t length = XJGetFileEof(file);;) {
        if (progress && progress(count, length))
            return stopped_by_caller;
        const std::int32_t got = XJReadFile(file, piece, From::start, count);
        if (file.last_error != 0 && file.last_error != file_error::end_of_file)
            return file.last_error;
        // The end shows in an empty read, because the error may be 0 there. A file of 300,000
        // bytes comes as 262,144, then 37,856, then nothing.
        if (got == 0)
            return 0;
        if (const Result written = to.write_at(std::span(piece).first(got), count); !written.ok())
            return written;
        count += got;
    }
}

Result XJRecoverFile(OpenFile& damaged, OpenFile& to, std::int32_t chunk, std::int32_t& count,
    const std::function<bool(std::int32_t address, std::int32_t number)>& belongs_to_another,
    const CopyProgress& progress)
{
    count = 0;
    // Refused before the target is emptied, so a bad address leaves it as it was.
    if (chunk % block_size != 0)
        return volume_error::bad_address;
    if (const Result emptied = to.truncate(0); !emptied.ok())
        return emptied;
    // A part of a block at the end is left out, and addresses must fit into 32 bits.
    const std::int64_t end = std::min<std::int64_t>(damaged.length() / block_size * block_size, INT32_MAX);
    constexpr int blocks_at_once = 1024;
    std::vector<std::byte> piece(blocks_at_once * block_size);
    Block block;
    for (std::int64_t at = 0; at < end; at += block_size) {
        const std::int64_t within = at % std::ssize(piece);
        if (within == 0) {
            if (progress && progress(at, end))
                return stopped_by_caller;
            read_what_can_be(damaged, piece, at);
        }
        std::copy_n(piece.begin() + within, block_size, block.bytes.begin());
        // A block keeps only the low 16 bits of its chunk's address, so chunks that lie 0x10000
        // apart look the same here. That is why belongs_to_another is asked as well, and only
        // about blocks that pass this test.
        const bool is_own = block.marker() == id("*DAT") && block.word(4) == at
            && block.half(18) == (chunk & 0xFFFF) && block.word(12) >= 0
            && block.word(12) < INT32_MAX / block_size;
        if (!is_own
            || (belongs_to_another && belongs_to_another(static_cast<std::int32_t>(at), block.word(12))))
            continue;
        // A length of 100 means 100 bytes; 0, or one that can't be true, is taken as a full block.
        const int used
            = block.half(16) > 0 && block.half(16) < data_in_block ? block.half(16) : data_in_block;
        // The block's number alone decides its place, so blocks may come in any order; of two with
        // one number the later overwrites the earlier.
        const Result written = to.write_at(
            std::span(block.bytes).subspan(head_size, used), std::int64_t {block.word(12)} * data_in_block);
        if (!written.ok())
            return written;
        ++count;
    }
    return 0;
}

// Of two blocks with one number neither counts: one is another file's.
static Result fill_gaps(
    OpenFile& to, std::int64_t length, const std::vector<std::uint8_t>& found, std::vector<FileGap>& gaps)
{
    static constexpr std::array<std::byte, data_in_block> zeros {};
    // Gives the file its final length first. Then with found = {1, 2} and a length of two and a
    // half blocks, block 0 stays, block 1 is zeroed and listed, and block 2 is listed as a gap of
    // half a block.
    Result result = to.truncate(length);
    for (std::int64_t at = 0; result.ok() && at < length; at += data_in_block) {
        const std::size_t number = at / data_in_block;
        const std::int64_t end = std::min<std::int64_t>(at + data_in_block, length);
        const int blocks = number < found.size() ? found[number] : 0;
        if (blocks > 1)
            result = to.write_at(std::span(zeros).first(end - at), at);
        if (blocks != 1)
            gaps.push_back({at, end});
    }
    return result;
}

// Differs from 0 and from each chunk's address, so is_of_another refuses such a block to all
// files.
static constexpr std::int32_t several = -1;  // files claim that block

Result BlockOwners::gather(
    XJContainer& container, std::span<const XJDirEntry> files, const CopyProgress& progress)
{
    return guarded([&] {
        const std::int32_t count = live(container.cluster.blocks).count();
        chunks.assign(static_cast<std::size_t>(count), 0);
        BlockCount done(count, progress);
        for (const XJDirEntry& file : files) {
            XJCheckReport report;
            const auto claim = [&](const XJCheckReport& block) {
                done.add_one();
                if (block.problems == 0) {
                    std::int32_t& owner = chunks[static_cast<std::size_t>(block.block / block_size)];
                    // The first file to claim a block owns it, and a second one turns the entry
                    // into several, which no later claim changes back.
                    owner = owner == 0 || owner == file.chunk ? file.chunk : several;
                }
                return done.was_stopped;
            };
            if (!file.damaged)
                ignore(
                    XJCheckFileDataByRoot(container, file.info.data_root, AfterFault::go_on, report, claim),
                    "what is damaged claims nothing");
            if (done.was_stopped)
                return Result {stopped_by_caller};
        }
        return Result {0};
    });
}

// A block that no tree reached, or that lies outside the table, answers false: then its own marks
// decide.
bool BlockOwners::is_of_another(std::int32_t address, std::int32_t chunk) const
{
    const auto block = static_cast<std::size_t>(address / block_size);
    return block < chunks.size() && chunks[block] != 0 && chunks[block] != chunk;
}

Result salvage_file(XJContainer& container, const BlockOwners& owners, const XJDirEntry& entry, OpenFile& to,
    std::vector<FileGap>& gaps, const CopyProgress& progress)
{
    return guarded([&] {
        Blocks& blocks = live(container.cluster.blocks);
        gaps.clear();
        std::vector<std::uint8_t> found;  // how many blocks have each number; 2 stands for more
        SyncedBlocks synced(blocks);
        std::int32_t count = 0;
        const auto is_of_another = [&](std::int32_t address, std::int32_t number) {
            // A file can't have more data blocks than the container has blocks. This also keeps a
            // damaged number from blowing up found.
            if (owners.is_of_another(address, entry.chunk) || number >= blocks.count())
                return true;
            found.resize(std::max<std::size_t>(found.size(), number + 1));
            found[number] = found[number] == 0 ? 1 : 2;
            return false;
        };
        const Result result = entry.chunk == XJDirEntry::no_chunk
            ? to.truncate(0)
            : XJRecoverFile(synced, to, entry.chunk, count, is_of_another, progress);
        if (!result.ok())
            return result;
        // The entry's damage is asked first, so no map is made from a chunk that is known to be
        // bad. If the length can't be relied on, the file ends where its last collected block
        // ended.
        const bool is_known = !entry.damaged && BlockMap(blocks, entry.chunk).has_true_length()
            && entry.info.length / data_in_block < blocks.count();
        const Result filled = fill_gaps(to, is_known ? entry.info.length : to.length(), found, gaps);
        // Only a file's last block isn't full: where none was found, others may have followed.
        if (!is_known && to.length() % data_in_block == 0)
            gaps.push_back({to.length(), FileGap::unknown_end});
        return filled;
    });
}
