// The program asks for texts by their ids all day long; keys and whole files go through containers when the
// archive of an earlier installation is opened.
#include "kt4/files/named_table.h"
#include "kt4/volumes/container.h"
#include "tests/bench/bench.h"

#include <filesystem>
#include <random>
#include <sqlite3.h>
#include <unordered_map>

namespace bench {

static constexpr int entries = 5000;

// The name is fixed, so a run can meet what an interrupted one left behind. That is why the store
// is created with replace and BareKeys removes its path first.
static std::string place_of(const char* name)
{
    return std::filesystem::temp_directory_path() / (std::string("norvo-bench.") + name);
}

static void measure_texts(Table& table)
{
    const std::string path = place_of("store");
    SRResFile file;
    std::unordered_map<std::int32_t, std::string> map;
    ignore(create_store(file, path, id("NORS"), id("VDIC"), store_flag::replace),
        "the measure would show nothing found");
    for (int i = 1; i <= entries; ++i) {
        const std::string text = "Testo numero " + std::to_string(i);
        map[i] = text;
        ignore(SRAddResource(file, id("cstr"), i, std::as_bytes(std::span(text))), "as above");
    }
    table.compare(
        "a text by its id, 5000 in the store",
        [&] {
            // Takes ids 1, 8, 15 and so on up to 4999, which makes 715 lookups; the other side
            // takes the same.
            for (int i = 1; i <= entries; i += 7) {
                std::span<const std::byte> data;
                keep(SRLoadResource(file, id("cstr"), i, data).code);
                keep(data.size());
            }
        },
        "unordered_map",
        [&] {
            // find is used without a check because the loop above has put in every id from 1 to
            // 5000.
            for (int i = 1; i <= entries; i += 7)
                keep(map.find(i)->second.size());
        },
        3);
    ignore(SRCloseResFile(file), "the file goes");
    std::filesystem::remove(path);
}

// ---- Keys

// As a table in a bare file that holds the same.
class BareKeys {
public:
    BareKeys()
    {
        // A table left by an earlier run would make the create fail and its keys collide with the
        // new ones. Without rowid the primary key is the table itself, so each key is stored once,
        // in one tree.
        std::filesystem::remove(path);
        sqlite3_open(path.c_str(), &connection);
        sqlite3_exec(connection,
            "create table k(key blob, reference int, primary key(key, reference)) without rowid", nullptr,
            nullptr, nullptr);
    }
    ~BareKeys()
    {
        sqlite3_close(connection);
        std::filesystem::remove(path);
    }
    // Serves for inserting and for finding: either statement takes a key and its index in the
    // list, and one transaction spans the whole list.
    void run(const char* statement, const std::vector<std::string>& keys)
    {
        sqlite3_stmt* prepared = nullptr;
        sqlite3_prepare_v2(connection, statement, -1, &prepared, nullptr);
        sqlite3_exec(connection, "begin", nullptr, nullptr, nullptr);
        for (std::size_t i = 0; i < keys.size(); ++i) {
            // SQLITE_STATIC means that SQLite makes no copy, so the keys must stay as they are
            // until the step is done.
            sqlite3_bind_blob(prepared, 1, keys[i].data(), static_cast<int>(keys[i].size()), SQLITE_STATIC);
            sqlite3_bind_int64(prepared, 2, static_cast<std::int64_t>(i));
            keep(sqlite3_step(prepared));
            // A statement that was stepped takes no new bindings until it is reset.
            sqlite3_reset(prepared);
        }
        sqlite3_exec(connection, "commit", nullptr, nullptr, nullptr);
        sqlite3_finalize(prepared);
    }

private:
    const std::string path = place_of("sqlite");
    sqlite3* connection = nullptr;
};

class OurKeys {
public:
    OurKeys()
    {
        constexpr int flags = index_flag::counted | index_flag::doubles;
        // The order matters: the file is created and opened, then gets its one index, and only
        // then can that be opened. The destructor goes the other way, index before cluster, and
        // removes the file last.
        keep(BTCreateCluster(path, 0, 0, 0).code);
        keep(BTOpenCluster(cluster, path, cluster_flag::sync_by_call).code);
        keep(BTAddIndex(cluster, volumes::first_chunk, 0, flags, key_type::text, 20).code);
        keep(BTOpenIndex(index, cluster, volumes::first_chunk, 0).code);
    }
    ~OurKeys()
    {
        BTCloseIndex(index);
        keep(BTCloseCluster(cluster).code);
        std::filesystem::remove(path);
    }
    void write(const std::vector<std::string>& keys)
    {
        EntryBytes entry {};
        for (std::size_t i = 0; i < keys.size(); ++i) {
            // The reference is the key's position in the list, the same number that BareKeys
            // binds.
            BTSetEntry(index, entry, keys[i], static_cast<std::int32_t>(i));
            keep(BTAddKey(index, entry).code);
        }
        // One sync after the last key, to match the single commit on the other side.
        keep(BTSyncCluster(cluster).code);
    }
    void find(const std::vector<std::string>& keys)
    {
        EntryBytes entry {};
        for (const std::string& key : keys) {
            // Passes 0 and not the reference the key was written with, since the SQLite query
            // doesn't know that either.
            BTSetEntry(index, entry, key, 0);
            keep(BTFindKey(index, entry).code);
        }
    }
    void find_by_place(std::size_t count)
    {
        EntryBytes entry {};
        // Places count from 1. As 7919 is prime and doesn't divide 300,000, the product visits
        // each place exactly once but out of order: i = 1 gives place 7920, i = 38 gives 300,922 %
        // 300,000 + 1 = 923. A count divisible by 7919 would visit only some.
        for (std::size_t i = 0; i < count; ++i)
            keep(BTGetNthKey(index, static_cast<std::int32_t>(i * 7919 % count) + 1, entry).code);
    }

private:
    const std::string path = place_of("keys");
    BTCluster cluster;
    BTIndex index;
};

static void measure_keys(Table& table)
{
    // The fixed seed gives the same keys at every run.
    std::mt19937 random(1);
    std::vector<std::string> keys(300'000);
    for (std::string& key : keys)
        for (int i = 0; i < 20; ++i)
            key += static_cast<char>('A' + random() % 26);
    constexpr auto insert = "insert into k values (?, ?)";
    // The second condition holds for every index that run binds; it is there because run binds two
    // values to each statement.
    constexpr auto find = "select reference from k where key = ? and ? >= 0 order by key, reference limit 1";
    // The objects are made inside the closures, so each run starts from an empty file, and
    // creating and removing it is part of the time.
    table.compare(
        "300,000 keys written and synced", [&] { OurKeys().write(keys); }, "SQLite, one transaction",
        [&] { BareKeys().run(insert, keys); }, 1);
    // Made only after the comparison above: its temporaries use the same two paths and remove them
    // when they go.
    OurKeys ours;
    BareKeys bare;
    ours.write(keys);
    bare.run(insert, keys);
    table.compare(
        "each of them found", [&] { ours.find(keys); }, "SQLite", [&] { bare.run(find, keys); }, 1);
    table.compare(
        "each found by its place", [&] { ours.find_by_place(keys.size()); }, "by its value",
        [&] { ours.find(keys); }, 1.5);
}

// ---- Files

static void copy_plainly(const std::string& from, const std::string& to)
{
    FAFileHandle in;
    FAFileHandle out;
    std::vector<std::byte> piece(1 << 20);
    keep(FAOpen(in, from, file_mode::read).code);
    keep(
        FACreateEx(out, to, 0, 0, file_mode::open_new | file_mode::replace_old | file_mode::read_write).code);
    // A result of 0 or below ends the loop. The last piece may be short, so only the bytes that
    // were read are written.
    for (std::int32_t got = 0; (got = FARead(in, piece)) > 0;)
        keep(FAWrite(out, std::span(piece).first(static_cast<std::size_t>(got))));
    // Flushed before closing, so that the copy is on equal terms with a container that is synced.
    keep(FAFlush(out).code);
    keep(FAClose(out).code);
}

static void measure_containers(Table& table)
{
    constexpr std::int64_t megabytes = 500;
    const std::string outside = place_of("large");
    const std::string copy = place_of("copy");
    const std::string path = place_of("container");
    FAFileHandle large;
    keep(
        FACreateEx(large, outside, 0, 0, file_mode::open_new | file_mode::replace_old | file_mode::read_write)
            .code);
    // Each megabyte is filled with one byte value of its own, which starts again at 0 with
    // megabyte 256.
    for (int i = 0; i < megabytes; ++i)
        keep(FAWrite(large, std::string(1 << 20, static_cast<char>(i))));
    keep(FAClose(large).code);

    XJContainer container;
    const auto plain = [&] { copy_plainly(outside, copy); };
    table.compare(
        "500 MB into a container",
        [&] {
            // Every run creates the container anew; the one left by the last run is what the next
            // comparison reads.
            keep(XJCreate(path, 0, 0).code);
            keep(XJOpen(container, path, cluster_flag::sync_by_call).code);
            keep(XJCopyFromExtFile(container, "large", outside, 1, 0, copy_flag::create).code);
            keep(XJClose(container).code);
        },
        "a plain copy, synced", plain, 2);
    keep(XJOpen(container, path, cluster_flag::read_only).code);
    table.compare(
        "out of it again",
        [&] { keep(XJCopyToExtFile(container, copy, "large", 0, 0, copy_flag::replace).code); },
        "a plain copy, synced", plain, 2);
    keep(XJClose(container).code);
    for (const std::string& used : {outside, copy, path})
        std::filesystem::remove(used);
}

void measure_stores(Table& table)
{
    measure_texts(table);
    // Has to come before the keys and containers; the texts above do without it.
    ignore(XJStart(), "it can't fail");
    measure_keys(table);
    measure_containers(table);
}

}
