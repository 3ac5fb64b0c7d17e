#include "tests/volumes/containers.h"

#include "kt4/volumes/block_map.h"
#include "kt4/volumes/storage.h"

#include <ranges>

namespace {

class Container : public testing::Test {
protected:
    void SetUp() override
    {
        ASSERT_GE(XJStart(), 0);
        ASSERT_EQ(XJCreate(path, id("NORS"), id("NORV")), 0);
        open(0);
    }
    void open(int flags) { ASSERT_EQ(XJOpen(container, path, flags), 0); }
    void reopen(int flags)
    {
        ASSERT_EQ(XJClose(container), 0);
        open(flags);
    }
    XJFile file_of(const char* name, int mode = file_mode::read_write)
    {
        XJFile file;
        EXPECT_EQ(XJOpenFile(file, container, name, mode), 0);
        return file;
    }
    XJFile new_file(const char* name, std::size_t length)
    {
        EXPECT_EQ(XJCreateFile(container, name, 1, id("TEST")), 0);
        XJFile file = file_of(name);
        XJWriteFile(file, bytes_of(std::string(length, 'x')));
        EXPECT_EQ(XJFileError(file), 0);
        return file;
    }
    std::int32_t word(std::int32_t block, int at)
    {
        std::array<std::byte, volumes::block_size> bytes {};
        EXPECT_EQ(XJReadRawBlock(container, bytes, block), 0);
        return load_big<std::int32_t>(bytes.data() + at);
    }

    const Scratch scratch;
    const std::string path = scratch / "one.NORV";
    const UnsyncedFileSystem quick;
    XJContainer container;
};

}

TEST_F(Container, holds_what_was_written_through_all_changes)
{
    std::mt19937 random(1);
    Contents expected;
    for (int round = 0; round < 12 && !HasFatalFailure(); ++round) {
        for (int i = 0; i < 40 && !HasFatalFailure(); ++i)
            change_something(container, expected, random, round % 3 ? 3'000 : 80'000);
        reopen(round % 2 ? cluster_flag::sync_by_call : 0);
        ASSERT_TRUE(contents_of(container) == expected) << round;
    }
}

// 247 addresses fill a block of the tree, and as many of those the next level.
TEST_F(Container, large_files_get_further_levels)
{
    constexpr int full_leaf = 247 * volumes::data_in_block;
    XJFile file = new_file("large", full_leaf);
    XJDirEntry entry;
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    const std::int32_t leaf = entry.info.data_root;
    XJWriteFile(file, bytes_of("y"));
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    EXPECT_EQ(word(entry.info.data_root, 24), 247) << "each address covers a leaf";
    EXPECT_EQ(word(leaf, 0), static_cast<std::int32_t>(id("*LSA")));
    EXPECT_EQ(word(leaf, 32), entry.info.data_root);

    const std::string piece(1 << 20, 'z');
    while (XJGetFilePos(file) < 247 * std::int64_t {full_leaf} + 10)
        ASSERT_EQ(XJWriteFile(file, bytes_of(piece)), std::ssize(piece));
    XJCloseFile(file);
    reopen(cluster_flag::read_only);
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    EXPECT_EQ(word(entry.info.data_root, 24), 247 * 247);
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), 0);
    std::array<std::byte, 3> border {};
    XJFile again = file_of("large", file_mode::read);
    EXPECT_EQ(XJReadFile(again, border, From::start, full_leaf - 1), 3);
    EXPECT_EQ(std::string_view(reinterpret_cast<char*>(border.data()), 3), "xyz");
}

TEST_F(Container, says_where_a_file_ends)
{
    XJFile file = new_file("short", 1500);
    XJFile full = new_file("full", volumes::data_in_block);
    XJFile empty = new_file("empty", 0);
    struct {
        XJFile& file;
        std::int64_t at;
        std::int32_t got;
        std::int32_t error;
    } const cases[] = {
        {file, 1400, 50, 0},
        {file, 1480, 20, file_error::end_of_file},
        {file, 1500, 0, file_error::end_of_file},
        {file, 9000, 0, 0},
        {full, 1000, 4, file_error::end_of_file},
        {full, 1004, 0, 0},
        {empty, 0, 0, 0},
        {file, -1, 0, outside_range},
    };
    for (const auto& c : cases) {
        std::array<std::byte, 50> bytes {};
        EXPECT_EQ(XJReadFile(c.file, bytes, From::start, c.at), c.got) << c.at;
        EXPECT_EQ(XJFileError(c.file), c.error) << c.at;
    }
    EXPECT_EQ(XJSetFilePos(file, From::end, 0), 0);
    EXPECT_EQ(XJSetFilePos(file, From::end, 1), file_error::end_of_file);
}

TEST_F(Container, names_are_one_whatever_their_case)
{
    ASSERT_EQ(XJCreateFile(container, "hopl.TBAI", 1, 0), 0);
    EXPECT_EQ(XJCreateFile(container, "HOPL.tbai", 1, 0), volume_error::name_exists);
    EXPECT_EQ(XJCreateFile(container, "  ", 1, 0), bad_argument);
    const std::string longest(99, 'n');
    ASSERT_EQ(XJCreateFile(container, longest, 1, 0), 0);
    EXPECT_TRUE(contents_of(container).contains(longest));
    EXPECT_EQ(XJDeleteFile(container, "nobody"), file_error::not_found);
}

TEST_F(Container, keeps_open_files)
{
    XJFile file = new_file("kept", 5000);
    BTIndex index;
    ASSERT_EQ(XJAddIndex(file, 2, index_flag::counted, key_type::text, 8), 0);
    ASSERT_EQ(XJOpenIndex(file, index, 2), 0);
    EXPECT_EQ(XJDeleteFile(container, "kept"), volume_error::in_use);
    EXPECT_EQ(XJVoidFileData(container, "kept"), volume_error::in_use);
    XJCloseFile(file);
    EXPECT_EQ(XJRemoveFileIndex(container, "kept", 2), volume_error::in_use);
    EXPECT_EQ(BTCheckIndex(container.cluster, index.chunk, 2), volume_error::in_use);
    EXPECT_EQ(XJDeleteFile(container, "kept"), volume_error::in_use);
    BTCloseIndex(index);
    EXPECT_EQ(XJDeleteFile(container, "kept"), 0);
    EXPECT_TRUE(contents_of(container).empty());
}

TEST_F(Container, whole_files_go_in_and_out)
{
    const std::string outside = scratch / "outside";
    std::mt19937 random(2);
    const std::string text = some_text(random, 3'000'000);
    ASSERT_EQ(replace_file(outside, bytes_of(text)), 0);
    const int create = copy_flag::create | copy_flag::replace;
    ASSERT_EQ(XJCopyFromExtFile(container, "in", outside, 1, id("TEST"), create), 0);
    ASSERT_EQ(XJCopyFromExtFile(container, "in", outside, 1, id("TEST"), create), 0) << "in its place";
    EXPECT_EQ(
        XJCopyFromExtFile(container, "in", outside, 1, 0, copy_flag::create), volume_error::name_exists);
    EXPECT_TRUE(read_inside(container, "in") == text);

    EXPECT_EQ(XJCopyToExtFile(container, outside, "in", 0, 0, 0), file_error::exists);
    const std::string out = scratch / "out";
    const auto stop = [](std::int64_t copied, std::int64_t) { return copied > 0; };
    EXPECT_EQ(XJCopyToExtFile(container, out, "in", 0, 0, 0, stop), stopped_by_caller);
    EXPECT_FALSE(std::filesystem::exists(out));
    ASSERT_EQ(XJCopyToExtFile(container, out, "in", id("NORS"), id("TEST"), 0), 0);
    std::vector<std::byte> back;
    ASSERT_EQ(read_file(out, back), 0);
    EXPECT_TRUE(std::ranges::equal(back, bytes_of(text)));
}

TEST_F(Container, what_is_damaged_is_told_and_salvaged)
{
    std::mt19937 random(3);
    Contents expected;
    for (int i = 0; i < 70; ++i) {  // more than can be told apart by what data blocks say of their owner
        const std::string name = "table " + std::to_string(i);
        expected[name] = some_text(random, 9'000);
        XJFile file = new_file(name.c_str(), 0);
        XJWriteFile(file, bytes_of(expected[name]));
    }
    XJDirEntry hurt;
    ASSERT_EQ(XJFileInfo(container, "table 7", hurt), 0);
    std::array<std::byte, volumes::block_size> lost {};
    ASSERT_EQ(BTReadBlock(container.cluster, hurt.info.data_root, lost), 0);
    std::ranges::fill(std::span(lost).subspan(20), std::byte {0x77});
    ASSERT_EQ(BTWriteBlock(container.cluster, hurt.info.data_root, lost), 0);

    reopen(cluster_flag::read_only);
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), volume_error::damaged);
    EXPECT_EQ(damaged, "table 7");
    XJFile file = file_of("table 7", file_mode::read);
    std::array<std::byte, 10> bytes {};
    EXPECT_EQ(XJReadFile(file, bytes), 0);
    EXPECT_EQ(XJFileError(file), volume_error::damaged);

    std::unique_ptr<OpenFile> out;
    ASSERT_EQ(open_disk_file(out, scratch / "salvaged", FileAccess::create), 0);
    std::int32_t blocks = 0;
    ASSERT_EQ(salvage_file(container, hurt, *out, blocks), 0);
    std::vector<std::byte> back;
    ASSERT_EQ(read_file(scratch / "salvaged", back), 0);
    EXPECT_TRUE(std::ranges::equal(back, bytes_of(expected["table 7"])));
}

TEST_F(Container, files_are_found_without_their_directory)
{
    std::set<std::string> names;
    for (int i = 0; i < 200; ++i)
        new_file(names.insert("a rather long name " + std::to_string(i)).first->c_str(), 10);
    std::vector<XJDirEntry> files;
    ASSERT_EQ(find_files(container, files), 0);
    EXPECT_TRUE(std::ranges::equal(files, names, {}, &XJDirEntry::name));

    BTIndexRecord directory;
    ASSERT_EQ(BTIndexInfo(container.directory, directory), 0);
    const std::int32_t leaf = word(directory.root, 8);
    std::array<std::byte, volumes::block_size> lost {};
    ASSERT_EQ(BTReadBlock(container.cluster, leaf, lost), 0);
    lost[0] = std::byte {'?'};
    ASSERT_EQ(BTWriteBlock(container.cluster, leaf, lost), 0);
    reopen(cluster_flag::read_only);
    EXPECT_EQ(find_files(container, files), volume_error::damaged);
    ASSERT_EQ(files.size(), names.size());
    EXPECT_EQ(files.front().name, "");
    EXPECT_EQ(files.front().info.length, 10);
    EXPECT_EQ(files.back().name, *names.rbegin());
}

TEST_F(Container, goes_back_to_its_last_sync_point)
{
    std::mt19937 random(5);
    Contents synced;
    for (int i = 0; i < 20; ++i)
        change_something(container, synced, random, 9'000);
    ASSERT_EQ(XJSync(container, 7), 0);
    reopen(cluster_flag::sync_by_call);
    Contents later = synced;
    for (int i = 0; i < 20; ++i) {
        change_something(container, later, random, 9'000);
        ASSERT_EQ(i % 8 == 7 ? XJFlush(container) : Result {0}, 0);
    }
    {
        const XJFile open = new_file("open", 1);
        EXPECT_EQ(XJRecoveryToLastSync(container), volume_error::in_use);
    }
    ASSERT_EQ(XJRecoveryToLastSync(container), 0);
    EXPECT_TRUE(contents_of(container) == synced);
    std::int32_t sync_id = 0;
    EXPECT_EQ(XJGetSyncID(container, sync_id), 0);
    EXPECT_EQ(sync_id, 7);
    for (int i = 0; i < 20; ++i)
        change_something(container, synced, random, 9'000);
    reopen(0);
    EXPECT_TRUE(contents_of(container) == synced);
}

TEST_F(Container, is_one_volume_beside_folders)
{
    ASSERT_EQ(XJClose(container), 0);
    ASSERT_EQ(GFACreateSubVolume(scratch / "folder", VolumeKind::folder, 0, 0), 0);
    EXPECT_EQ(GFACreateSubVolume(scratch / "folder", VolumeKind::folder, 0, 0), volume_error::name_exists);
    ASSERT_EQ(replace_file(scratch / "text", bytes_of("none")), 0);
    GFASubVolume volume;
    EXPECT_EQ(GFAOpenSubVolume(volume, scratch / "text", 0), not_a_container);
    EXPECT_EQ(GFAOpenSubVolume(volume, scratch / "missing", 0), file_error::not_found);
    EXPECT_EQ(GFAOpenSubVolumeFromFile(volume, scratch / "text", 0), 0);
    EXPECT_EQ(volume.folder, scratch / "");

    for (const bool inside : {true, false}) {
        ASSERT_EQ(GFAOpenSubVolume(volume, inside ? path : scratch / "folder", 0), inside);
        ASSERT_EQ(GFACreate(&volume, "/else/where:Citt\xC3\xA0", 0, id("TEST")), 0);
        GFAFile file;
        ASSERT_EQ(GFAOpen(file, &volume, "Citt\xC3\xA0", file_mode::read_write), 0);
        ASSERT_EQ(GFAAtomicWrite(file, bytes_of("abc"), From::start, 2005), 0);
        std::array<std::byte, 4> bytes {};
        EXPECT_EQ(GFAAtomicRead(file, std::span(bytes).first(3), From::end, -3), 0);
        EXPECT_EQ(GFAAtomicRead(file, bytes, From::end, -3), file_error::end_of_file);
        EXPECT_EQ(GFAAtomicRead(file, bytes, From::start, 2008), file_error::end_of_file) << "never zeros";
        EXPECT_EQ(GFAGetEof(file), 2008);
        ASSERT_EQ(GFAClose(file), 0);
        EXPECT_EQ(GFADelete(&volume, "Citt\xC3\xA0"), 0);
        EXPECT_EQ(GFAOpen(file, &volume, "Citt\xC3\xA0", file_mode::read), file_error::not_found);
        ASSERT_EQ(GFACloseSubVolume(volume), 0);
    }
    open(0);
}
