/*
 * Opens, closes and syncs cluster files and passes single blocks in and out, handing the work to
 * the Blocks object that a BTCluster holds. That object is shared: an InUse keeps it alive and
 * counts its claim in the in_use table, even after the cluster has let go of it. Starting and
 * ending are a plain switch for the whole process, changed under one common lock.
 */
#include "kt4/volumes/cluster.h"

#include "kt4/volumes/blocks.h"
#include "kt4/volumes/index.h"

#include <algorithm>

namespace volumes {

static bool started = false;

Kt2CriticalSection& section()
{
    // Made on the first call, so it can be used even while other static objects are being set up.
    static Kt2CriticalSection all;
    return all;
}

bool is_started()
{
    return started;
}

InUse::InUse(std::shared_ptr<Blocks> of, std::int32_t chunk, int number)
    : blocks(std::move(of))
    , key(chunk, number)
{
    // A key that is new to the table starts from 0. The member is used here because the parameter
    // has been moved from.
    ++blocks->in_use[key];
}

InUse::~InUse()
{
    release();
}

InUse::InUse(InUse&& other) noexcept
{
    *this = std::move(other);
}

// The two swap, so a claim held here before passes to the other object and ends with that one, not
// at once. In the move constructor this side is still empty, which leaves the other with nothing
// to release.
InUse& InUse::operator=(InUse&& other) noexcept
{
    std::swap(blocks, other.blocks);
    std::swap(key, other.key);
    return *this;
}

// The last claim takes its key out of the table, so that only claimed keys stay listed. Letting go
// of blocks makes a second call do nothing.
void InUse::release()
{
    if (blocks && --blocks->in_use[key] == 0)
        blocks->in_use.erase(key);
    blocks.reset();
}

}

using namespace volumes;

Result BTStart()
{
    const std::lock_guard alone(section());
    // 1 when this call did the starting, 0 when it was done already. Starts are not counted: a
    // single BTEnd() undoes any number of them.
    return !std::exchange(started, true);
}

Result BTEnd()
{
    const std::lock_guard alone(section());
    return std::exchange(started, false);
}

static Result reported(Result result, std::string_view what)
{
    if (!result.ok())
        Kt2Err(result, id("btm "), what, 0);
    return result;
}

static Result add_default_index(const FileSpec& spec, int flags)
{
    BTCluster cluster;
    Result added = BTOpenCluster(cluster, spec, 0);
    if (added.ok())
        added = BTAddIndex(cluster, first_chunk, 0, flags & 0xFF, key_type::compact, 0);
    // Closed even when the index couldn't be added, and after a failed opening this has nothing to
    // do. The earlier error is the one returned.
    const Result closed = BTCloseCluster(cluster);
    return added.ok() ? closed : added;
}

Result BTCreateCluster(const FileSpec& spec, Code creator, Code type, int flags, DefaultIndex index)
{
    return guarded([&] {
        const Code marker = flags & cluster_flag::container ? id("*XJM") : id("*CLU");
        const Result created = Blocks::create(spec, creator, type, marker);
        return created.ok() && index == DefaultIndex::of_texts ? add_default_index(spec, flags) : created;
    });
}

Result BTOpenCluster(BTCluster& cluster, const FileSpec& spec, int flags)
{
    return guarded([&] {
        auto blocks = std::make_shared<Blocks>();
        const Result opened = reported(blocks->open(spec, flags), "OX");
        // The cluster gets the new blocks only once they are open; after a failure it keeps what
        // it had.
        if (opened.ok())
            cluster.blocks = std::move(blocks);
        return opened;
    });
}

Result BTCloseCluster(BTCluster& cluster, std::int32_t sync_id)
{
    return guarded([&] {
        // Taken out of the cluster first, so that it counts as closed even if closing fails;
        // closing it again gives 0.
        const auto blocks = std::exchange(cluster.blocks, nullptr);
        return blocks ? reported(blocks->close(sync_id), "FX") : Result {0};
    });
}

Result BTFlushCluster(BTCluster& cluster)
{
    return guarded([&] { return reported(live(cluster.blocks).flush(), "HX"); });
}

Result BTSyncCluster(BTCluster& cluster, std::int32_t sync_id)
{
    return guarded([&] { return reported(live(cluster.blocks).sync(sync_id), "HX"); });
}

Result BTRecoveryFromPreImage(BTCluster& cluster)
{
    return guarded([&] { return live(cluster.blocks).roll_back(); });
}

Result BTClusterIsDirty(BTCluster& cluster)
{
    return guarded([&] { return Result {live(cluster.blocks).is_changed()}; });
}

Result BTGetSyncID(BTCluster& cluster, std::int32_t& id)
{
    return guarded([&] {
        id = live(cluster.blocks).sync_id();
        return Result {0};
    });
}

std::int32_t BTDisablePreImage(BTCluster& cluster)
{
    return guarded([&] {
        int& flags = live(cluster.blocks).flags;
        // Gives the flag's old bit, or 0, for BTRestorePreImage() to put back.
        const Result state = flags & cluster_flag::sync_by_call;
        flags &= ~cluster_flag::sync_by_call;
        return state;
    });
}

void BTRestorePreImage(BTCluster& cluster, std::int32_t state)
{
    // A negative state is an error from BTDisablePreImage(), which then had changed nothing, so
    // there is nothing to restore.
    if (cluster.blocks && state >= 0)
        cluster.blocks->flags = (cluster.blocks->flags & ~cluster_flag::sync_by_call) | state;
}

Result BTSetPreImageDebug(BTCluster& cluster, int flags)
{
    return guarded([&] { return Result {std::exchange(live(cluster.blocks).debug, flags)}; });
}

Result BTGetFreeBlock(BTCluster& cluster)
{
    return guarded([&] { return Result {live(cluster.blocks).add(id("*NUL")).word(4)}; });
}

Result BTReleaseToFree(BTCluster& cluster, std::int32_t address)
{
    return guarded([&] {
        live(cluster.blocks).free(address);
        return Result {0};
    });
}

Result BTReadBlock(BTCluster& cluster, std::int32_t address, std::span<std::byte> to)
{
    return guarded([&] {
        live(cluster.blocks).read_raw(address, to);
        return Result {0};
    });
}

Result BTWriteBlock(BTCluster& cluster, std::int32_t address, std::span<const std::byte> data)
{
    return guarded([&] {
        Blocks& blocks = live(cluster.blocks);
        blocks.expect_writable();
        // From 8 bytes on, the data include the block's own address at 4, which must be the one
        // written to.
        if (data.size() > block_size
            || (data.size() >= 8 && load_big<std::int32_t>(data.data() + 4) != address))
            return Result {volume_error::other_address};
        // A full block replaces every byte. A shorter one is laid over the beginning of the
        // present block, whose remaining bytes stay.
        Block& block = data.size() == block_size ? blocks.place_of(address) : blocks.get(address);
        std::ranges::copy(data, block.bytes.begin());
        block.checked = 0;
        blocks.touch(block);
        return Result {0};
    });
}

void BTClearStats(BTCluster& cluster)
{
    if (cluster.blocks)
        cluster.blocks->reads = cluster.blocks->writes = 0;
}

void BTGetStats(const BTCluster& cluster, std::uint64_t& reads, std::uint64_t& writes)
{
    reads = cluster.blocks ? cluster.blocks->reads : 0;
    writes = cluster.blocks ? cluster.blocks->writes : 0;
}
