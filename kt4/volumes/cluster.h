// Clusters: files of blocks that hold indexes, as earlier installations kept their keys and containers in
// them.
//
// A file returns to its last sync point whatever happens: before blocks change in it, their old content lies
// safe in a second file beside it, whose name begins with "ß". Who opens it next puts that back.
#pragma once

#include "kt4/base/lock.h"
#include "kt4/files/path.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <utility>

namespace volume_error {
inline constexpr std::int32_t not_started = general_error(-30);
inline constexpr std::int32_t damaged = general_error(-8);
inline constexpr std::int32_t name_exists = general_error(-10);
inline constexpr std::int32_t in_use = general_error(-12);  // open, so that it can't be checked or removed
inline constexpr std::int32_t no_key = error_code(Package::file_index, -1);
inline constexpr std::int32_t no_more_keys = error_code(Package::file_index, -2);
inline constexpr std::int32_t no_index = error_code(Package::file_index, -3);
inline constexpr std::int32_t index_exists = error_code(Package::file_index, -4);
inline constexpr std::int32_t double_key = error_code(Package::file_index, -5);
inline constexpr std::int32_t bad_address = error_code(Package::file_index, -6);
inline constexpr std::int32_t bad_entry = error_code(Package::file_index, -7);
inline constexpr std::int32_t bad_marker = error_code(Package::file_index, -8);
inline constexpr std::int32_t other_address = error_code(Package::file_index, -9);
inline constexpr std::int32_t wrong_counts = error_code(Package::file_index, -11);
inline constexpr std::int32_t no_block = error_code(Package::file_index, -12);  // the file would pass 2 GB
}

namespace volumes {

inline constexpr std::int32_t first_chunk = 1024;  // the address of the chunk that every file has

// One lock for all containers, indexes and record files.
Kt2CriticalSection& section();

class Blocks;

// Whoever has an index or a file open says so as long as it lives.
class InUse {
public:
    InUse() = default;
    InUse(std::shared_ptr<Blocks> of, std::int32_t chunk, int number);
    ~InUse();
    InUse(InUse&& other) noexcept;
    InUse& operator=(InUse&& other) noexcept;
    void release();

private:
    std::shared_ptr<Blocks> blocks;
    std::pair<std::int32_t, int> key;
};
inline constexpr int whole_file = -1;

}

// 1 when it starts or ends the room now, 0 when it was so already.
Result BTStart();
Result BTEnd();

// One closes with the last object that refers to it; who writes calls BTCloseCluster, which says whether all
// has arrived.
struct BTCluster {
    std::shared_ptr<volumes::Blocks> blocks;
};

namespace cluster_flag {
inline constexpr int container = 0x4000;  // creating
inline constexpr int read_only = 0x1000;  // opening: never written, also after a crash
inline constexpr int sync_by_call
    = 0x100;  // only BTSyncCluster and closing make sync points; else every flush
inline constexpr int without_places = 0x400;  // keys aren't counted
}

// Replaces an old file. With an index of texts at once, the lowest byte of the flags has its index_flag's;
// BTDefaultIndex opens it.
enum class DefaultIndex { none, of_texts };
Result BTCreateCluster(
    const FileSpec& spec, Code creator, Code type, int flags, DefaultIndex index = DefaultIndex::none);
// One program at a time opens it for writing. A file that was left in the middle of a change opens as its
// last sync point.
Result BTOpenCluster(BTCluster& cluster, const FileSpec& spec, int flags);
Result BTCloseCluster(BTCluster& cluster, std::int32_t sync_id = -1);
Result BTFlushCluster(BTCluster& cluster);
Result BTSyncCluster(BTCluster& cluster, std::int32_t sync_id = -1);
// Back to the last sync point. With open indexes or files it answers volume_error::in_use: they might not
// have been there; a container's directory may be open.
Result BTRecoveryFromPreImage(BTCluster& cluster);
Result BTClusterIsDirty(BTCluster& cluster);
Result BTGetSyncID(BTCluster& cluster, std::int32_t& id);

// Lets every flush be a sync point for a while; the answer, unless it is an error, brings the former state
// back.
std::int32_t BTDisablePreImage(BTCluster& cluster);
void BTRestorePreImage(BTCluster& cluster, std::int32_t state);

// To look into what a cluster saves of its blocks. Whoever opens it next returns to what is left there.
namespace pre_image_debug {
inline constexpr int saves_nothing = 1;
inline constexpr int keeps_file = 2;      // when the cluster closes
inline constexpr int keeps_contents = 4;  // at sync points
}
Result BTSetPreImageDebug(BTCluster& cluster, int flags);  // until it closes; answers the former ones

// Blocks for the owner's own purposes. The address, or an error.
Result BTGetFreeBlock(BTCluster& cluster);
Result BTReleaseToFree(BTCluster& cluster, std::int32_t address);
Result BTReadBlock(BTCluster& cluster, std::int32_t address, std::span<std::byte> to);
Result BTWriteBlock(BTCluster& cluster, std::int32_t address, std::span<const std::byte> data);

void BTClearStats(BTCluster& cluster);
void BTGetStats(const BTCluster& cluster, std::uint64_t& reads, std::uint64_t& writes);
