/*
 * Goes through the tree of an index from its root, to list the addresses of its blocks, show them
 * to a visitor, check them or put their counts right. Each pass is a recursion that refuses an
 * address the blocks don't hold, one met before, or one too deep, so a damaged tree can't send it
 * round in a ring. Check first tests a raw copy of each block, its head before its entries, and
 * goes on to the sons only when both are sound. It refuses an index that is in use, and only the
 * rebuilding writes.
 */
#include "kt4/volumes/index_check.h"

#include "kt4/volumes/tree.h"

#include <algorithm>

namespace volumes {

static constexpr int deepest = 32;

namespace {

struct Removal {
    Blocks& blocks;
    const EntryForm& form;
    const BlockVisit& visit;
    std::vector<std::int32_t>& addresses;
    Visited visited = {};

    std::int32_t gather(std::int32_t address, int depth);
    std::int32_t ask(std::int32_t fault, std::int32_t address, const Block* block, int depth) const
    {
        const auto bytes = block ? std::span<const std::byte>(block->bytes) : std::span<const std::byte> {};
        return visit ? visit(fault, address, bytes, depth) : 0;
    }
};

}

std::int32_t Removal::gather(std::int32_t address, int depth)
{
    // The root has depth 0, so 32 levels are followed, 0 to 31. A refused address isn't listed;
    // the visitor decides whether the rest goes on, and without a visitor it does.
    if (!blocks.holds(address) || depth >= deepest || visited.again(address))
        return ask(volume_error::bad_address, address, nullptr, depth);
    const Block* block = nullptr;
    std::int32_t fault = 0;
    try {
        block = &blocks.get(address, depth == 0 ? id("*BRO") : id("*BTR"));
        fault = fault_of(blocks, form, *block);
    } catch (const LeaveException& unreadable) {
        fault = unreadable.code;
    }
    // A block that answers bad_address still has entries that can be followed, so it passes as
    // sound here and each son is tested when its turn comes. With another fault, neither the block
    // nor what lies below it is listed.
    const bool has_sound_entries = block && (fault == 0 || fault == volume_error::bad_address);
    const std::int32_t stopped = ask(has_sound_entries ? 0 : fault, address, block, depth);
    if (stopped != 0 || !has_sound_entries)
        return stopped;
    if (left_son(*block) != -1)
        for (int at = -1; at < end_of(*block); at = behind(form, *block, at))
            if (const std::int32_t below = gather(son_at(*block, at), depth + 1); below != 0)
                return below;
    // Comes after the sons, so that a block stands in the list behind those below it.
    addresses.push_back(address);
    return 0;
}

std::int32_t blocks_below(Blocks& blocks, const EntryForm& form, std::int32_t root, const BlockVisit& visit,
    std::vector<std::int32_t>& addresses)
{
    return Removal {blocks, form, visit, addresses}.gather(root, 0);
}

namespace {

class Check {
public:
    Check(BTCluster& cluster, std::int32_t chunk, int number)
        : blocks(live(cluster.blocks))
        , record(existing_index(blocks, chunk, number))
        , form(entry_form(record, 0))
    {
        if (blocks.in_use.contains({chunk, number}))
            leave(volume_error::in_use);
    }

    std::int32_t walk(std::int32_t address, int depth, const BlockVisit& visit);

    struct Below {
        std::int32_t fault = 0;
        std::int64_t keys = 0;
    };
    // With an expected number of keys below 0, any is right.
    Below check(std::int32_t address, int depth, std::int64_t expected);
    std::int64_t rebuild(std::int32_t address, int depth);

    // The constructor fills these in the order they are declared: the record is read through the
    // blocks, and the form comes from the record.
    Blocks& blocks;
    BTIndexRecord record;
    EntryForm form;
    // Remembers what a pass has met, so a Check is good for one pass: a second would take the root
    // for a repeated block.
    Visited visited;
    IndexReport report;
    AfterFault after = AfterFault::stop;
    BlockVisit visit;
    std::int32_t stopped = 0;  // what `visit` ended the check with
    bool were_wrong = false;

private:
    std::int32_t fault_of_head(std::int32_t address, int depth, Block& copy);
};

}

// Reads a block as it is; a negative answer says that it couldn't.
std::int32_t Check::fault_of_head(std::int32_t address, int depth, Block& copy)
{
    if (!blocks.holds(address) || depth >= deepest || visited.again(address))
        return index_fault::address;
    try {
        blocks.read_raw(address, copy.bytes);
    } catch (const LeaveException& unreadable) {
        return unreadable.code;
    }
    if (copy.marker() != (depth == 0 ? id("*BRO") : id("*BTR"))) {
        report.marker = copy.marker();
        return index_fault::marker;
    }
    // The callers look at the entries only when this answers 0, so that no step through them
    // relies on a length beyond the block's room.
    return copy.word(4) != address ? index_fault::address : used(copy) > entry_room ? index_fault::used : 0;
}

std::int32_t Check::walk(std::int32_t address, int depth, const BlockVisit& visit)
{
    Block block;
    std::int32_t fault = fault_of_head(address, depth, block);
    if (fault == 0 && fault_of(blocks, form, block) != 0)
        fault = index_fault::entry;
    // The sons of a faulty block are passed over, since their addresses can't be relied on; the
    // block itself is still shown.
    if (fault == 0 && left_son(block) != -1)
        for (int at = -1; at < end_of(block); at = behind(form, block, at))
            if (const std::int32_t stopped = walk(son_at(block, at), depth + 1, visit); stopped != 0)
                return stopped;
    const bool readable = fault >= 0 && blocks.holds(address);
    return visit(fault, address,
        readable ? std::span<const std::byte>(block.bytes) : std::span<const std::byte> {}, depth);
}

Check::Below Check::check(std::int32_t address, int depth, std::int64_t expected)
{
    report.block = address;
    Block block;
    Below all {.fault = fault_of_head(address, depth, block)};
    // Keeps the first fault, so one found in a son goes up as far as the root, whatever comes
    // later.
    const auto note = [&all](std::int32_t fault) { all.fault = all.fault != 0 ? all.fault : fault; };
    if (all.fault == 0 && fault_of(blocks, form, block) != 0)
        all.fault = index_fault::entry;
    if (all.fault == 0) {
        const bool leaf = left_son(block) == -1;
        const auto goes_on = [&] { return stopped == 0 && (all.fault == 0 || after == AfterFault::go_on); };
        for (int at = -1; at < end_of(block) && goes_on(); at = behind(form, block, at)) {
            // In a counted index the counts here say how many keys each son should have, and the
            // son is held to that. A left count of 3 and an entry with 5 make 3 + 4 + 1 = 8 keys.
            const std::int64_t below = at == -1 ? left_count(block) : std::int64_t {count_at(block, at)} - 1;
            all.keys += below + (at != -1);
            if (leaf && form.counted && below != 0)
                note(index_fault::count);
            if (!leaf)
                note(check(son_at(block, at), depth + 1, form.counted ? below : -1).fault);
        }
        // After a fault the loop may have ended early with an incomplete sum, so the number is
        // compared only without one.
        if (form.counted && expected >= 0 && all.keys != expected && (all.fault == 0))
            all.fault = index_fault::count;
    }
    report.block = address;
    if (all.fault < 0)
        report.error = all.fault;
    if (visit && stopped == 0)
        stopped = visit(all.fault, address, block.bytes, depth);
    return all;
}

std::int64_t Check::rebuild(std::int32_t address, int depth)
{
    Block copy;
    if (const std::int32_t fault = fault_of_head(address, depth, copy); fault != 0)
        leave(fault < 0 ? fault : volume_error::damaged);
    Block& block = blocks.get(address);
    if (const std::int32_t fault = fault_of(blocks, form, block); fault != 0)
        leave(fault);
    const bool leaf = left_son(block) == -1;
    std::int64_t keys = 0;
    for (int at = -1; at < end_of(block); at = behind(form, block, at)) {
        // Sons come first, because a count rests on those below it. Two leaves of 3 keys with one
        // entry above them give 3 in the head and 4 in the entry, 7 together.
        const std::int64_t below = leaf ? 0 : rebuild(son_at(block, at), depth + 1);
        const auto right = static_cast<std::int32_t>(below + (at != -1));
        const int place = at == -1 ? 12 : at + 8;
        if (block.word(place) != right) {
            block.set_word(place, right);
            blocks.touch(block);
            were_wrong = true;
        }
        keys += right;
    }
    return keys;
}

}

using namespace volumes;

Result BTWalkIndex(BTCluster& cluster, std::int32_t chunk, int number, const BlockVisit& visit)
{
    return guarded([&] {
        Check check(cluster, chunk, number);
        return Result {check.walk(check.record.root, 0, visit)};
    });
}

Result BTCheckIndexEx(BTCluster& cluster, std::int32_t chunk, int number, AfterFault after,
    IndexReport& report, const BlockVisit& visit)
{
    return guarded([&] {
        Check check(cluster, chunk, number);
        check.after = after;
        check.visit = visit;
        const std::int64_t expected = check.form.counted ? check.record.entries : -1;
        const Check::Below all = check.check(check.record.root, 0, expected);
        report = check.report;
        report.keys = static_cast<std::int32_t>(all.keys);
        // What the visitor answered goes before any fault that was found.
        return Result {check.stopped != 0 ? check.stopped : all.fault};
    });
}

Result BTCheckIndex(BTCluster& cluster, std::int32_t chunk, int number, AfterFault after)
{
    IndexReport report;
    return BTCheckIndexEx(cluster, chunk, number, after, report);
}

Result BTRebuildCount(BTCluster& cluster, std::int32_t chunk, int number)
{
    return guarded([&] {
        Check check(cluster, chunk, number);
        if (!check.form.counted)
            return Result {0};
        check.blocks.expect_writable();
        const auto keys = static_cast<std::int32_t>(check.rebuild(check.record.root, 0));
        // The total in the record is compared as well: it may be wrong while the counts in the
        // blocks are right.
        const bool were_wrong = check.were_wrong || check.record.entries != keys;
        check.record.entries = keys;
        Block& block = check.blocks.get(chunk, id("*CHK"));
        set_index_record(block, number, check.record);
        check.blocks.touch(block);
        ++check.blocks.changes;
        return Result {were_wrong};
    });
}
