// Indexes against a sorted list that holds the same keys.
#include "kt4/volumes/index_check.h"
#include "kt4/volumes/pre_images.h"
#include "tests/files/power_cut.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Equality compares bytes and reference, which is stricter than the order in Less: two keys that
// the set takes for the same may still differ here, so compare() also notices a wrong reference.
struct Key {
    std::string bytes;  // as entries hold them
    std::int32_t reference = 0;
    bool operator==(const Key&) const = default;
};

struct KeyKind {
    std::string name;
    int type;
    int length;
    int extended;
    int flags;
    std::function<std::string(std::mt19937&)> make;
};

// GoogleTest finds this function by the type of its argument and prints a parameter by its name
// instead of its bytes.
void PrintTo(const KeyKind& kind, std::ostream* out)
{
    *out << kind.name;
}

// One number in eight gets a leading zero, so that texts such as "7" and "07" meet in one index.
std::string number_text(std::mt19937& random, unsigned below)
{
    std::string text = std::to_string(random() % below);
    return random() % 8 ? text : "0" + text;
}

// The length runs from 0 to longest inclusive, so empty texts occur too. With ten different
// characters, short texts often come out equal.
std::string letters(std::mt19937& random, std::size_t longest)
{
    std::string text(random() % (longest + 1), ' ');
    // The literal holds ten characters before its closing zero, \xE9 being one of them, so % 10
    // reaches each of them and not the zero.
    for (char& letter : text)
        letter = "abcABC 0\xE9z"[random() % 10];
    return text;
}

// At least a quarter of the bytes are zero on average, so keys hold zeros in their midst and must
// be handled by length, not as C strings.
std::string raw(std::mt19937& random, std::size_t length)
{
    std::string bytes(length, '\0');
    for (char& byte : bytes)
        byte = static_cast<char>(random() % 4 ? random() : 0);
    return bytes;
}

constexpr int both = index_flag::doubles | index_flag::counted;
// Three kinds, any_case, compact and fixed, lack the doubles flag and so make add() meet
// double_key. Only fixed lacks the counts, which compare() then expects to be 0.
const KeyKind kinds[] = {
    {"numbers", key_type::unsigned_number, 4, 0, both, [](auto& random) { return raw(random, 4); }},
    {"signed", key_type::signed_number, 4, 4, both, [](auto& random) { return raw(random, 4); }},
    {"texts", key_type::text, 40, 0, both, [](auto& random) { return letters(random, 40); }},
    {"any_case", key_type::text_any_case, 88, 0, index_flag::counted,
        [](auto& random) { return letters(random, 88); }},
    {"compact", key_type::compact, 0, 0, index_flag::counted,
        [](auto& random) { return letters(random, 99); }},
    {"compact_any_case", key_type::compact_any_case, 60, 8, both,
        [](auto& random) { return letters(random, random() % 4 ? 5 : 60); }},
    {"fixed", key_type::fixed, 6, without_extended_data, 0, [](auto& random) { return raw(random, 6); }},
    {"documents", key_type::document, 18, 0, both,
        [](auto& random) {
            // At most two letters are padded to six, so the two digits that follow begin at offset
            // 6. The longest key has 6 + 2 + 6 + 2 = 16 bytes, the number being five digits and a
            // leading zero, and fits into the 18 declared.
            std::string key = letters(random, 2);
            key.resize(6, ' ');
            key += random() % 2 ? "98" : "05";
            return key + number_text(random, 30'000) + (random() % 3 ? "" : "/b");
        }},
    {"document_numbers", key_type::document_number, 12, 0, both,
        [](auto& random) { return number_text(random, 90'000) + (random() % 3 ? "" : "/A"); }},
};

// Each change goes to the index and to a std::set, and the answers are compared at once; compare()
// then walks through both from end to end.
class Index : public testing::TestWithParam<KeyKind> {
protected:
    void SetUp() override
    {
        ASSERT_GE(BTStart(), 0);
        ASSERT_EQ(BTCreateCluster(path, 0, 0, 0), 0);
        open();
        const KeyKind& kind = GetParam();
        ASSERT_EQ(
            BTAddIndex(cluster, volumes::first_chunk, 0, kind.flags, kind.type, kind.length, kind.extended),
            0);
        ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, 0), 0);
    }
    void open() { ASSERT_EQ(BTOpenCluster(cluster, path, 0), 0); }

    static bool doubles() { return GetParam().flags & index_flag::doubles; }
    static bool is_counted() { return GetParam().flags & index_flag::counted; }

    void add(std::mt19937& random)
    {
        EntryBytes entry {};
        // Half of the references come from 0 to 4, so equal keys with equal references turn up as
        // well. The other half use all 32 bits and may be negative.
        const auto reference = static_cast<std::int32_t>(random() % 2 ? random() % 5 : random());
        BTSetEntry(index, entry, GetParam().make(random), reference);
        // The model takes the key out of the finished entry and not from make(), so it holds the
        // bytes in the form that the index gets.
        const bool is_new = model.insert(key_of(entry)).second;
        // With doubles allowed, adding the same key with the same reference again also answers 0,
        // but the set doesn't grow. The index must therefore keep such an entry once, which
        // compare() sees by the number of entries.
        ASSERT_EQ(BTAddKey(index, entry), is_new || doubles() ? 0 : volume_error::double_key);
    }
    void remove(std::mt19937& random)
    {
        EntryBytes entry {};
        // INT32_MIN is the lowest reference there is, so the search lands on the first of several
        // equal keys.
        BTSetEntry(index, entry, GetParam().make(random), INT32_MIN);
        auto key = model.lower_bound(key_of(entry));
        ASSERT_EQ(BTLocateKey(index, entry), key == model.end() ? volume_error::no_more_keys : 0);
        if (key != model.end()) {
            // When no key stands at or after the one sought, the first key of the model is taken
            // instead. So each call removes one key unless the model is empty, and the last loop
            // of the test relies on that to come to an end.
            ASSERT_EQ(key_of(entry), *key);
        } else if ((key = model.begin()) == model.end()) {
            return;
        }
        entry = entry_of(*key);
        ASSERT_EQ(BTDeleteKey(index, entry), 0);
        ASSERT_EQ(BTDeleteKey(index, entry), volume_error::no_key);
        key = model.erase(key);
        // The deleted entry is still good as a starting point: the next key must be the one that
        // followed it, which is what erase() returned.
        ASSERT_EQ(BTNextKey(index, entry), key == model.end() ? volume_error::no_more_keys : 0);
        if (key != model.end()) {
            ASSERT_EQ(key_of(entry), *key) << "a place outlives its key";
        }
    }
    EntryBytes entry_of(const Key& key) const
    {
        EntryBytes entry {};
        // The bytes that key_of() read include what a compact key carries in front of its text.
        // They are cut off here, since BTSetEntry takes the bare text, as in add().
        BTSetEntry(index, entry, key.bytes.substr(index.form.compact), key.reference);
        return entry;
    }
    Key key_of(const EntryBytes& entry) const
    {
        return {std::string(index.form.key(entry.data())), BTGetReference(entry)};
    }

    void compare()
    {
        // The index is closed during the check and opened anew, so that the walk below starts
        // before the first key and not where the last change left off.
        BTCloseIndex(index);
        ASSERT_EQ(BTCheckIndex(cluster, volumes::first_chunk, 0), 0);
        ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, 0), 0);
        ASSERT_EQ(BTIndexNumEntries(index), std::ssize(model));
        EntryBytes entry {};
        std::int32_t place = 0;
        for (const Key& key : model) {
            ASSERT_EQ(BTNextKey(index, entry), 0) << place;
            ASSERT_EQ(key_of(entry), key) << place;
            // Counts start at 1 for the first key. The place moves on only in a counted index and
            // stays 0 in the others; the macro evaluates its arguments once, so the increment is
            // sound.
            ASSERT_EQ(BTGetCount(entry), is_counted() ? ++place : 0);
            if (!is_counted())
                continue;
            // Fetching the key by its number must leave the index on that same key, as the next
            // pass goes on from there with BTNextKey.
            ASSERT_EQ(BTGetNthKey(index, place, entry), 0);
            ASSERT_EQ(key_of(entry), key);
            // The exact search is tried at places 1, 9, 17 and so on, which is enough to reach all
            // parts of the index and saves time.
            if (place % 8 != 1)
                continue;
            ASSERT_EQ(BTFindExact(index, entry), 0);
            ASSERT_EQ(BTGetCount(entry), place);
        }
        ASSERT_EQ(BTNextKey(index, entry), volume_error::no_more_keys);
        if (is_counted()) {
            BTSetEntry(index, entry, "nobody", 0);
            ignore(BTFindKey(index, entry), "there is none");
            // The failed search may leave the index anywhere. Asking for one place past the last
            // must bring it to the end again, because the walk back below expects the last key
            // first.
            ASSERT_EQ(BTGetNthKey(index, place + 1, entry), volume_error::no_key);
        }
        for (const Key& key : std::views::reverse(model)) {
            ASSERT_EQ(BTPrevKey(index, entry), 0);
            ASSERT_EQ(key_of(entry), key);
        }
        ASSERT_EQ(BTPrevKey(index, entry), volume_error::no_more_keys);
        std::array<EntryBytes, 10> loaded {};
        // This is the element at position 5, counted from zero, so loading behind it starts at
        // position 6. With 12 keys 6 are loaded, with 6 keys none; with 5 or fewer the load starts
        // at the beginning.
        const Key* const fifth = model.size() > 5 ? &*std::next(model.begin(), 5) : nullptr;
        const EntryBytes behind = fifth ? entry_of(*fifth) : EntryBytes {};
        const std::int32_t count = BTFindAndLoadNextKeys(index, fifth ? &behind : nullptr, loaded);
        ASSERT_EQ(count, std::min<std::ptrdiff_t>(10, std::ssize(model) - (fifth ? 6 : 0)));
        for (std::int32_t i = 0; fifth && i < count; ++i)
            ASSERT_EQ(key_of(loaded[i]), *std::next(model.begin(), 6 + i));
    }

    // Equal keys stand in the order of their references.
    struct Less {
        // Without the doubles flag the reference plays no part, so the set refuses a second equal
        // key exactly when the index has to answer double_key. In the last line & binds tighter
        // than &&, and so the flag is tested first.
        bool operator()(const Key& a, const Key& b) const
        {
            const int order = comparison_of(GetParam().type)(a.bytes, b.bytes);
            return order != 0 ? order < 0
                              : GetParam().flags & index_flag::doubles && a.reference < b.reference;
        }
    };

    // Members are destroyed from the last to the first, so the index goes before its cluster, and
    // both before the folder that holds their file. Keep this order.
    const Scratch scratch;
    const std::string path = scratch / "keys";
    const UnsyncedFileSystem quick;
    BTCluster cluster;
    BTIndex index;
    std::set<Key, Less> model;
};

}

TEST_P(Index, agrees_with_a_sorted_list)
{
    std::mt19937 random(GetParam().type + 1);
    constexpr int rounds = 11;  // a million changes for all types
    for (int round = 0; round < rounds && !HasFatalFailure(); ++round) {
        // In most rounds seven changes in ten add a key, so the index grows. Rounds 3 and 7 add
        // one in ten and remove about 9000 keys, so that blocks also empty and merge.
        const unsigned adds = round % 4 == 3 ? 1 : 7;  // of ten
        for (int i = 0; i < 10'000 && !HasFatalFailure(); ++i)
            random() % 10 < adds ? add(random) : remove(random);
        compare();
    }
    // Closing the cluster too makes the next comparison depend on what reached the file.
    BTCloseIndex(index);
    ASSERT_EQ(BTCloseCluster(cluster), 0);
    open();
    compare();
    while (!model.empty() && !HasFatalFailure())
        remove(random);
    // The same comparison with an empty model: both walks must end at once and nothing may be
    // loaded. After that the index has to be back at a single level.
    compare();
    BTIndexRecord record;
    ASSERT_EQ(BTIndexInfo(index, record), 0);
    EXPECT_EQ(record.levels, 1);
}

namespace {

// Three levels of blocks.
class CountedIndex : public testing::Test {
protected:
    void SetUp() override
    {
        ASSERT_GE(BTStart(), 0);
        ASSERT_EQ(BTCreateCluster(scratch / "keys", 0, 0, 0), 0);
        ASSERT_EQ(BTOpenCluster(cluster, scratch / "keys", 0), 0);
        ASSERT_EQ(BTAddIndex(cluster, volumes::first_chunk, 3, index_flag::counted, key_type::text, 30), 0);
        ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, 3), 0);
        // The keys are "1000" to "2999" in rising order, each with its own number as reference, so
        // the key at place n has the reference 999 + n.
        for (int i = 1000; i < 3000; ++i) {
            BTSetEntry(index, entry, std::to_string(i), i);
            ASSERT_EQ(BTAddKey(index, entry), 0);
        }
        // The address is noted while the index is open, because the tests change blocks directly
        // after it has been closed.
        root = index.root;
        BTCloseIndex(index);
    }
    // Overwrites one word through the block calls, past the index code, so counts and links are
    // not adjusted to it. The word must lie inside the 1024 bytes.
    void damage(std::int32_t address, int place, std::int32_t word)
    {
        std::array<std::byte, 1024> block {};
        ASSERT_EQ(BTReadBlock(cluster, address, block), 0);
        store_big<std::int32_t>(&block[place], word);
        ASSERT_EQ(BTWriteBlock(cluster, address, block), 0);
    }

    const Scratch scratch;
    BTCluster cluster;
    BTIndex index;
    EntryBytes entry {};
    std::int32_t root = 0;
};

}

// It keeps in each block how many keys lie below it.
TEST_F(CountedIndex, has_its_counts_put_right)
{
    ASSERT_EQ(BTRebuildCount(cluster, volumes::first_chunk, 3), 0);
    for (const int wrong : {12, 20 + 8}) {  // of the keys left of all entries, and of the first entry
        damage(root, wrong, 7);
        EXPECT_EQ(BTCheckIndex(cluster, volumes::first_chunk, 3), index_fault::count);
        // The answer is the number of corrections: 0 for the sound index above, 1 after a single
        // wrong count.
        EXPECT_EQ(BTRebuildCount(cluster, volumes::first_chunk, 3), 1);
        EXPECT_EQ(BTCheckIndex(cluster, volumes::first_chunk, 3), 0);
    }
    ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, 3), 0);
    // Place 1501 is found by means of the repaired counts and must give 999 + 1501 = 2500.
    ASSERT_EQ(BTGetNthKey(index, 1501, entry), 0);
    EXPECT_EQ(BTGetReference(entry), 2500);
}

TEST_F(CountedIndex, is_checked_until_somebody_stops_it)
{
    for (const AfterFault after : {AfterFault::stop, AfterFault::go_on}) {
        int asked = 0;
        // The callback is called for a sound index too. Its first answer other than 0, here at the
        // fifth call, ends the check and becomes the result, and no further call may follow,
        // whichever way faults are treated.
        const auto stop = [&](auto, auto, auto, auto) { return ++asked == 5 ? 7 : 0; };
        IndexReport report;
        EXPECT_EQ(BTCheckIndexEx(cluster, volumes::first_chunk, 3, after, report, stop), 7);
        EXPECT_EQ(asked, 5);
    }
}

TEST_F(CountedIndex, goes_when_nobody_objects_but_for_what_is_damaged)
{
    int asked = 0;
    const auto object = [&](auto, auto, auto, auto) { return ++asked == 9 ? 7 : 0; };
    EXPECT_EQ(BTRemoveIndex(cluster, volumes::first_chunk, 3, object), 7);
    // An objection at the ninth question must leave the index whole, so nothing may be freed
    // before all questions have been answered.
    EXPECT_EQ(BTCheckIndex(cluster, volumes::first_chunk, 3), 0);

    std::array<std::byte, 12> head {};
    ASSERT_EQ(BTReadBlock(cluster, root, head), 0);
    // The son's address comes from the root at byte 8 and was read before the root is damaged in
    // turn.
    damage(load_big<std::int32_t>(&head[8]), 0, 7);  // the marker of one son, and the address of another
    damage(root, 20, 7);
    std::map<std::int32_t, int> faults;
    // The comma operator counts the fault and still answers 0, so the removal goes on past the
    // damage.
    const auto note = [&](std::int32_t fault, auto, auto, auto) { return ++faults[fault], 0; };
    ASSERT_EQ(BTRemoveIndex(cluster, volumes::first_chunk, -1, note), 0);
    EXPECT_EQ(faults[volume_error::bad_marker], 1);
    EXPECT_EQ(faults[volume_error::bad_address], 1);
    EXPECT_GT(faults[0], 20);
    // Calls with fault 0 stand for sound blocks, and exactly as many must be free afterwards. A
    // block behind a bad marker or address isn't handed out for new use.
    EXPECT_EQ(std::ssize(cluster.blocks->free_blocks()), faults[0]);
    EXPECT_EQ(BTChunkNumIndex(cluster, volumes::first_chunk), 0);
}

TEST(Cluster, has_room_for_data_behind_texts_of_any_length)
{
    ASSERT_GE(BTStart(), 0);
    const Scratch scratch;
    BTCluster cluster;
    BTIndex index;
    ASSERT_EQ(BTCreateCluster(scratch / "keys", 0, 0, 0), 0);
    ASSERT_EQ(BTOpenCluster(cluster, scratch / "keys", 0), 0);
    ASSERT_EQ(BTAddIndex(cluster, volumes::first_chunk, 0, 0, key_type::compact, 0, 4), 0);
    ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, 0), 0);
    EntryBytes entry {};
    const std::array<std::byte, 4> data {std::byte {7}};
    // A text of 99 bytes with 4 bytes of data fills the entry to its last byte. One byte more is
    // refused below, where an index for texts of 100 is asked for.
    EXPECT_EQ(BTSetEntryExt(index, entry, std::string(99, 'x'), 1, data), std::ssize(entry));
    ASSERT_EQ(BTAddKey(index, entry), 0);
    ASSERT_EQ(BTFindKey(index, entry), 0);
    EXPECT_TRUE(std::ranges::equal(BTGetExtendedData(index, entry), data));
    EXPECT_LT(BTAddIndex(cluster, volumes::first_chunk, 1, 0, key_type::compact, 100), 0);
}

TEST(Cluster, may_have_an_index_from_the_start)
{
    ASSERT_GE(BTStart(), 0);
    const Scratch scratch;
    BTCluster cluster;
    BTIndex index;
    ASSERT_EQ(BTCreateCluster(scratch / "keys", 0, 0, index_flag::doubles, DefaultIndex::of_texts), 0);
    ASSERT_EQ(BTOpenCluster(cluster, scratch / "keys", 0), 0);
    ASSERT_EQ(BTDefaultIndex(index, cluster), 0);
    EntryBytes entry {};
    for (const int reference : {1, 2}) {
        BTSetEntry(index, entry, std::string(99, 'x'), reference);
        EXPECT_EQ(BTAddKey(index, entry), 0);
    }
    EXPECT_EQ(BTIndexNumEntries(index), 2);

    ASSERT_EQ(BTFirstKey(index), 0);
    ASSERT_EQ(BTNextKey(index, entry), 0);
    // The index stands on reference 1, so each pass goes to 2 and back to 1. A step that failed to
    // turn round would run out of the two keys.
    for (int i = 0; i < 1000; ++i) {
        ASSERT_EQ(BTNextKey(index, entry), 0) << "to and fro isn't without end: " << i;
        ASSERT_EQ(BTPrevKey(index, entry), 0) << i;
    }
    EXPECT_EQ(BTGetReference(entry), 1);
}

TEST(Cluster, lets_nobody_in_before_its_pre_images_have_gone)
{
    // While it exists it stands between the program and the files. At the moment when a file is to
    // be removed it tries to open the container for writing, and only then lets the removal
    // happen.
    struct Colleague : PassingFileSystem {
        int remove(const std::string& gone) override
        {
            std::unique_ptr<OpenFile> second;
            opened = open_disk_file(second, wanted, FileAccess::write);
            return real.remove(gone);
        }
        std::string wanted;
        Result opened;
    };
    ASSERT_GE(BTStart(), 0);
    const Scratch scratch;
    BTCluster cluster;
    ASSERT_EQ(BTCreateCluster(scratch / "blocks", 0, 0, 0), 0);
    ASSERT_EQ(BTOpenCluster(cluster, scratch / "blocks", 0), 0);
    // Taking a block changes the cluster, so that there are pre-images for the closing to remove.
    ASSERT_GT(BTGetFreeBlock(cluster), 0);
    Colleague colleague;
    colleague.wanted = scratch / "blocks";
    // The removal must come while the container is still held, so the colleague's attempt has to
    // fail. Were the container released first, he could open it beside pre-images that no longer
    // fit.
    EXPECT_EQ(BTCloseCluster(cluster), 0);
    EXPECT_EQ(colleague.opened, file_error::open_for_writing);
}

TEST(Cluster, lets_look_into_its_pre_images)
{
    ASSERT_GE(BTStart(), 0);
    const Scratch scratch;
    const std::string path = scratch / "blocks";
    // Gives the length of the pre-image file in blocks, or -1 when there is no such file, which
    // differs from 0 for an empty one.
    const auto saved = [&] {
        std::error_code none;
        const auto length = std::filesystem::file_size(volumes::pre_image_path(path), none);
        return none ? -1 : static_cast<int>(length / volumes::block_size);
    };
    using namespace pre_image_debug;
    // In the last row the two saved blocks outlive the closing, so the next opening puts them back
    // and finds point 1. With keeps_file alone the file remains but is empty, and point 2 stands.
    const struct {
        int debug, after_flush, after_sync, after_close;
        std::int32_t id;  // of the point to which the next opening returns
    } cases[] = {{0, 2, 0, -1, 2}, {saves_nothing, 0, 0, -1, 2}, {keeps_file, 2, 0, 0, 2},
        {keeps_contents, 2, 2, -1, 2}, {keeps_file | keeps_contents, 2, 2, 2, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.debug);
        BTCluster cluster;
        ASSERT_EQ(BTCreateCluster(path, 0, 0, 0), 0);
        ASSERT_EQ(BTOpenCluster(cluster, path, cluster_flag::sync_by_call), 0);
        const std::int32_t block = BTGetFreeBlock(cluster);
        ASSERT_EQ(BTSyncCluster(cluster, 1), 0);
        // The setting comes after the first sync point, so point 1 is made in the normal way in
        // all cases and only the release of the block is affected.
        EXPECT_EQ(BTSetPreImageDebug(cluster, c.debug), 0);
        ASSERT_EQ(BTReleaseToFree(cluster, block), 0);
        ASSERT_EQ(BTFlushCluster(cluster), 0);
        EXPECT_EQ(saved(), c.after_flush);
        ASSERT_EQ(BTSyncCluster(cluster, 2), 0);
        EXPECT_EQ(saved(), c.after_sync);
        ASSERT_EQ(BTCloseCluster(cluster), 0);
        EXPECT_EQ(saved(), c.after_close);
        ASSERT_EQ(BTOpenCluster(cluster, path, 0), 0);
        std::int32_t id = 0;
        ASSERT_EQ(BTGetSyncID(cluster, id), 0);
        EXPECT_EQ(id, c.id);
    }
}

TEST(Cluster, takes_the_place_of_one_in_other_capitals)
{
    ASSERT_GE(BTStart(), 0);
    const Scratch scratch;
    // The second cluster must replace the first even where the file system tells capitals apart,
    // so one entry is left in the folder.
    for (const char* name : {"keys", "KEYS"})
        ASSERT_EQ(BTCreateCluster(scratch / name, 0, 0, 0), 0);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 1);
}

// GoogleTest takes only letters, digits and underscores in these names and wants each of them
// once, which binds the names in kinds.
INSTANTIATE_TEST_SUITE_P(
    Types, Index, testing::ValuesIn(kinds), [](const auto& kind) { return kind.param.name; });
