/*
 * Tests containers, single files that hold many named files together with their directory and
 * indexes. The fixture makes a new container in a scratch folder for each test, and its helpers
 * open files in it, fill them and read single words of its blocks. Some tests compare it with a
 * model in memory, others damage a block or a word and expect the files to be found and salvaged,
 * and others return to the last sync point. Reopening shows what really reached the disk, and
 * whoever changes the container's file from outside closes the container first.
 */
#include "tests/volumes/containers.h"

#include "kt4/volumes/block_map.h"
#include "kt4/volumes/pre_images.h"
#include "kt4/volumes/storage.h"

#include <fstream>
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
    // The assert leaves only this helper, so a test goes on after a failed opening unless it asks
    // for fatal failures.
    void open(int flags) { ASSERT_EQ(XJOpen(container, path, flags), 0); }
    void reopen(int flags)
    {
        ASSERT_EQ(XJClose(container), 0);
        open(flags);
    }
    // Expects instead of asserting, because a fatal assertion can't stand in a function that
    // returns a value.
    XJFile file_of(const char* name, int mode = file_mode::read_write)
    {
        XJFile file;
        EXPECT_EQ(XJOpenFile(file, container, name, mode), 0);
        return file;
    }
    // The file comes back open, and its position is behind what was written. A caller who drops
    // the result closes the file at once, while one who keeps it keeps the file in use.
    XJFile new_file(const char* name, std::size_t length)
    {
        EXPECT_EQ(XJCreateFile(container, name, 1, id("TEST")), 0);
        XJFile file = file_of(name);
        XJWriteFile(file, bytes_of(std::string(length, 'x')));
        // Writing answers with a count, so an error has to be asked for separately.
        EXPECT_EQ(XJFileError(file), 0);
        return file;
    }
    // Reads the block as it lies in the container, with its words in big-endian order. The address
    // of a block is its byte offset in the file.
    std::int32_t word(std::int32_t block, int at)
    {
        std::array<std::byte, volumes::block_size> bytes {};
        EXPECT_EQ(XJReadRawBlock(container, bytes, block), 0);
        return load_big<std::int32_t>(bytes.data() + at);
    }

    // The order matters: path is built from scratch, and container, declared last, is destroyed
    // first, while its folder still exists.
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
    // A fatal failure inside the helper leaves only the helper, so both loops ask for it
    // themselves.
    for (int round = 0; round < 12 && !HasFatalFailure(); ++round) {
        // Each third round, beginning with the first, passes the far larger limit, so small and
        // large changes alternate in the same container.
        for (int i = 0; i < 40 && !HasFatalFailure(); ++i)
            change_something(container, expected, random, round % 3 ? 3'000 : 80'000);
        // Switches the way of syncing with each round. The comparison comes after closing, so it
        // is made with what was stored.
        reopen(round % 2 ? cluster_flag::sync_by_call : 0);
        ASSERT_TRUE(contents_of(container) == expected) << round;
    }
}

// 247 addresses fill a block of the tree, and as many of those the next level.
TEST_F(Container, large_files_get_further_levels)
{
    // A data block holds 1004 bytes, so this is 247 * 1004 = 247988 bytes: the longest file whose
    // addresses still fit in one block.
    constexpr int full_leaf = 247 * volumes::data_in_block;
    XJFile file = new_file("large", full_leaf);
    XJDirEntry entry;
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    const std::int32_t leaf = entry.info.data_root;
    // One byte more than the leaf can address, so a new root must be put above it.
    XJWriteFile(file, bytes_of("y"));
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    EXPECT_EQ(word(entry.info.data_root, 24), 247) << "each address covers a leaf";
    EXPECT_EQ(word(leaf, 0), static_cast<std::int32_t>(id("*LSA")));
    // The old root stays where it was as a leaf, and its word at 32 now leads up to the new root.
    EXPECT_EQ(word(leaf, 32), entry.info.data_root);

    const std::string piece(1 << 20, 'z');
    // Two levels reach 247 * 247988 = 61253036 bytes. Ten bytes more force a third level.
    while (XJGetFilePos(file) < 247 * std::int64_t {full_leaf} + 10)
        ASSERT_EQ(XJWriteFile(file, bytes_of(piece)), std::ssize(piece));
    XJCloseFile(file);
    reopen(cluster_flag::read_only);
    ASSERT_EQ(XJFileInfo(container, "large", entry), 0);
    // An address in the root now covers 247 leaves of 247 blocks, 61009 in all.
    EXPECT_EQ(word(entry.info.data_root, 24), 247 * 247);
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), 0);
    std::array<std::byte, 3> border {};
    XJFile again = file_of("large", file_mode::read);
    // Reads across the place where the first leaf ends: the last x, the single y that brought the
    // second level, and the first z.
    EXPECT_EQ(XJReadFile(again, border, From::start, full_leaf - 1), 3);
    EXPECT_EQ(std::string_view(reinterpret_cast<char*>(border.data()), 3), "xyz");
}

TEST_F(Container, says_where_a_file_ends)
{
    XJFile file = new_file("short", 1500);
    XJFile full = new_file("full", volumes::data_in_block);
    XJFile empty = new_file("empty", 0);
    // The end is reported only from a block that the file has. 1500 lies in the second block, 1004
    // to 2007, which is partly filled, so reading there tells the end. 9000, 1004 in the full file
    // and 0 in the empty one lie in blocks that don't exist, and give no bytes and no error. A
    // caller can't take a missing error for more data.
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
    std::array<std::byte, 50> bytes {};
    ASSERT_EQ(XJSetFilePos(file, From::start, 7), 0);
    EXPECT_EQ(XJReadFile(file, bytes, From::start, 9000), 0);
    EXPECT_EQ(XJGetFilePos(file), 7) << "who goes on writing there leaves no hole";
    // The end itself is a position, where writing goes on. One byte behind it is refused.
    EXPECT_EQ(XJSetFilePos(file, From::end, 0), 0);
    EXPECT_EQ(XJSetFilePos(file, From::end, 1), file_error::end_of_file);
}

TEST_F(Container, names_are_one_whatever_their_case)
{
    ASSERT_EQ(XJCreateFile(container, "hopl.TBAI", 1, 0), 0);
    EXPECT_EQ(XJCreateFile(container, "HOPL.tbai", 1, 0), volume_error::name_exists);
    // A name of nothing but blanks is refused.
    EXPECT_EQ(XJCreateFile(container, "  ", 1, 0), bad_argument);
    // A name of 99 characters is accepted and must come back uncut.
    const std::string longest(99, 'n');
    ASSERT_EQ(XJCreateFile(container, longest, 1, 0), 0);
    EXPECT_TRUE(contents_of(container).contains(longest));
    EXPECT_EQ(XJDeleteFile(container, "nobody"), file_error::not_found);
}

TEST_F(Container, a_walk_goes_on_while_files_come_and_go)
{
    for (const char* name : {"a", "b", "c", "d"})
        ASSERT_EQ(XJCreateFile(container, name, 1, 0), 0);
    ASSERT_EQ(XJDirStartWalk(container), 0);
    XJDirEntry entry;
    std::string met;
    while (XJDirNext(container, entry).ok()) {
        met += entry.name;
        // The change is made in the middle of the walk and ahead of it: c must no longer be met,
        // though it was there at the start, and e must be, though it wasn't.
        if (entry.name == "a") {
            ASSERT_EQ(XJDeleteFile(container, "c"), 0);
            ASSERT_EQ(XJCreateFile(container, "e", 1, 0), 0);
        }
    }
    EXPECT_EQ(met, "abde");
}

TEST_F(Container, keeps_open_files)
{
    XJFile file = new_file("kept", 5000);
    BTIndex index;
    ASSERT_EQ(XJAddIndex(file, 2, index_flag::counted, key_type::text, 8), 0);
    ASSERT_EQ(XJOpenIndex(file, index, 2), 0);
    EXPECT_EQ(XJDeleteFile(container, "kept"), volume_error::in_use);
    EXPECT_EQ(XJVoidFileData(container, "kept"), volume_error::in_use);
    // From here only the index is open, and that alone must keep the file from being deleted and
    // the index from being removed or checked.
    XJCloseFile(file);
    EXPECT_EQ(XJRemoveFileIndex(container, "kept", 2), volume_error::in_use);
    EXPECT_EQ(BTCheckIndex(container.cluster, index.chunk, 2), volume_error::in_use);
    EXPECT_EQ(XJDeleteFile(container, "kept"), volume_error::in_use);
    BTCloseIndex(index);
    EXPECT_EQ(XJDeleteFile(container, "kept"), 0);
    EXPECT_TRUE(contents_of(container).empty());
}

TEST_F(Container, tells_the_indexes_of_a_file)
{
    XJFile file = new_file("keys", 10);
    // Added in the order 5, 2 and met below as 2, 5. Each has its own number as key length, so it
    // can be recognised.
    for (const int number : {5, 2})
        ASSERT_EQ(XJAddIndex(file, number, 0, key_type::text, number), 0);
    XJCloseFile(file);
    XJDirEntry entry;
    ASSERT_EQ(XJFileInfo(container, "keys", entry), 0);
    XJIndexWalk walk;
    EXPECT_EQ(XJIndexNext(walk), volume_error::not_started);
    // The walk wants the file's chunk. The root of its data is a block of another kind, and its
    // marker gives that away.
    EXPECT_EQ(XJIndexStartWalk(container, walk, entry.info.data_root), volume_error::bad_marker);
    ASSERT_EQ(XJIndexStartWalk(container, walk, entry.chunk), 2);
    for (const int number : {2, 5}) {
        // The answer is the index's number plus one, here 3 and then 6.
        EXPECT_EQ(XJIndexNext(walk), number + 1);
        EXPECT_EQ(walk.index.key_length, number);
    }
    EXPECT_EQ(XJIndexNext(walk), no_more_indexes);
    // The caller's function can object to the removal: its answer other than 0 is handed back, and
    // the index stays, as the successful removal after it shows.
    const auto object = [](auto, auto, auto, auto) { return 7; };
    EXPECT_EQ(XJRemoveFileIndexEx(container, "keys", 2, object), 7);
    EXPECT_EQ(XJRemoveFileIndex(container, "keys", 2), 0);
    EXPECT_EQ(XJIndexStartWalk(container, walk, entry.chunk), 1);
}

TEST_F(Container, whole_files_go_in_and_out)
{
    const std::string outside = scratch / "outside";
    std::mt19937 random(2);
    const std::string text = some_text(random, 3'000'000);
    ASSERT_EQ(replace_file(outside, bytes_of(text)), 0);
    // With both flags a first copy makes the file and a second one takes its place. With create
    // alone an existing name is refused.
    const int create = copy_flag::create | copy_flag::replace;
    ASSERT_EQ(XJCopyFromExtFile(container, "in", outside, 1, id("TEST"), create), 0);
    ASSERT_EQ(XJCopyFromExtFile(container, "in", outside, 1, id("TEST"), create), 0) << "in its place";
    EXPECT_EQ(
        XJCopyFromExtFile(container, "in", outside, 1, 0, copy_flag::create), volume_error::name_exists);
    EXPECT_TRUE(read_inside(container, "in") == text);

    EXPECT_EQ(XJCopyToExtFile(container, outside, "in", 0, 0, 0), file_error::exists);
    const std::string out = scratch / "out";
    // Lets the copy begin and stops it after the first piece. The unfinished file outside must
    // then be gone.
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
    // The first 20 bytes stay, so the block still has its marker, but the addresses of the file's
    // data are gone.
    std::ranges::fill(std::span(lost).subspan(20), std::byte {0x77});
    ASSERT_EQ(BTWriteBlock(container.cluster, hurt.info.data_root, lost), 0);

    reopen(cluster_flag::read_only);
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), volume_error::damaged);
    EXPECT_EQ(damaged, "table 7");
    XJFile file = file_of("table 7", file_mode::read);
    std::array<std::byte, 10> bytes {};
    // No bytes come back, and only the error tells this from an empty file.
    EXPECT_EQ(XJReadFile(file, bytes), 0);
    EXPECT_EQ(XJFileError(file), volume_error::damaged);

    std::unique_ptr<OpenFile> out;
    ASSERT_EQ(open_disk_file(out, scratch / "salvaged", FileAccess::create), 0);
    std::vector<XJDirEntry> files;
    ASSERT_EQ(find_files(container, files), 0);
    std::vector<FileGap> gaps;
    // The data blocks themselves are undamaged, so the file is put together without the block that
    // led to them, and no gap remains.
    ASSERT_EQ(salvage(container, files, hurt, *out, gaps), 0);
    EXPECT_TRUE(gaps.empty());
    std::vector<std::byte> back;
    ASSERT_EQ(read_file(scratch / "salvaged", back), 0);
    EXPECT_TRUE(std::ranges::equal(back, bytes_of(expected["table 7"])));

    // All of it may take minutes: who waits sees how far it is, and can stop it.
    std::int64_t done = 0;
    // Stops as soon as there is progress, but not at the very end, where stopping would no longer
    // differ from finishing.
    const auto stop = [&](std::int64_t blocks, std::int64_t of) {
        done = blocks;
        return blocks > 0 && blocks < of;
    };
    EXPECT_EQ(check_container(container, damaged, stop), stopped_by_caller);
    // Set back to 0, so that the next check sees the progress of the second call and not what the
    // first one left.
    EXPECT_GT(std::exchange(done, 0), 0);
    EXPECT_EQ(BlockOwners().gather(container, files, stop), stopped_by_caller);
    EXPECT_GT(done, 0);
}

TEST_F(Container, one_that_was_cut_off_while_it_was_made_opens_empty)
{
    ASSERT_EQ(XJClose(container), 0);
    // Makes the cluster alone, without the directory that XJCreate adds. This is the state after
    // being cut off, and opening for writing has to complete it.
    ASSERT_EQ(BTCreateCluster(path, id("NORS"), id("NORV"), cluster_flag::container), 0);
    open(0);
    new_file("first", 10);
    reopen(cluster_flag::read_only);
    XJDirEntry entry;
    EXPECT_EQ(XJFileInfo(container, "first", entry), 0);
}

TEST_F(Container, one_that_lost_its_directory_is_not_taken_for_new)
{
    new_file("kept", 3'000);
    std::array<std::byte, volumes::block_size> chunk {};
    ASSERT_EQ(BTReadBlock(container.cluster, volumes::first_chunk, chunk), 0);
    // The chunk keeps its first 20 bytes and is otherwise zero, so the directory can't be reached
    // through it, while the blocks of a file still lie behind it.
    std::ranges::fill(std::span(chunk).subspan(20), std::byte {});
    ASSERT_EQ(BTWriteBlock(container.cluster, volumes::first_chunk, chunk), 0);
    ASSERT_EQ(XJClose(container), 0);
    // Writing is refused, because a new directory would give up the files that are still there.
    // Reading only is allowed, and finds them by their own blocks.
    EXPECT_EQ(XJOpen(container, path, 0), volume_error::damaged);
    open(cluster_flag::read_only);
    std::vector<XJDirEntry> files;
    EXPECT_EQ(find_files(container, files), volume_error::damaged);
    ASSERT_EQ(files.size(), 1);
    EXPECT_EQ(read_inside(container, "kept"), std::string(3'000, 'x'));
}

TEST_F(Container, a_damaged_block_can_be_written_over)
{
    new_file("table", 3000);
    XJDirEntry table;
    ASSERT_EQ(XJFileInfo(container, "table", table), 0);
    std::array<std::byte, volumes::block_size> block {};
    ASSERT_EQ(BTReadBlock(container.cluster, table.info.data_root, block), 0);
    ASSERT_EQ(XJClose(container), 0);
    // Written past the cluster while it is closed, so the block is bad in the file itself. Its
    // address serves directly as the position in the file.
    std::fstream(path, std::ios::in | std::ios::out | std::ios::binary)
        .seekp(table.info.data_root)
        .write(std::string(block.size(), 'x').data(), block.size());
    open(0);
    // Must succeed without first reading the bad block, or it could never be replaced.
    ASSERT_EQ(BTWriteBlock(container.cluster, table.info.data_root, block), 0);
    reopen(cluster_flag::read_only);
    std::string damaged;
    EXPECT_EQ(check_container(container, damaged), 0) << damaged;
}

TEST_F(Container, files_are_found_without_their_directory)
{
    std::set<std::string> names;
    // The set keeps the names sorted, as find_files returns them, and its elements don't move, so
    // the pointer to the name stays valid.
    for (int i = 0; i < 200; ++i)
        new_file(names.insert("a rather long name " + std::to_string(i)).first->c_str(), 10);
    std::vector<XJDirEntry> files;
    ASSERT_EQ(find_files(container, files), 0);
    EXPECT_TRUE(std::ranges::equal(files, names, {}, &XJDirEntry::name));

    BTIndexRecord directory;
    ASSERT_EQ(BTIndexInfo(container.directory, directory), 0);
    // The word at 8 in the directory's root leads to a leaf. Two hundred names don't fit in one
    // block, so the root has leaves below it.
    const std::int32_t leaf = word(directory.root, 8);
    std::array<std::byte, volumes::block_size> lost {};
    ASSERT_EQ(BTReadBlock(container.cluster, leaf, lost), 0);
    // Spoils only the marker, which is enough for the block not to be taken for a leaf.
    lost[0] = std::byte {'?'};
    ASSERT_EQ(BTWriteBlock(container.cluster, leaf, lost), 0);
    reopen(cluster_flag::read_only);
    EXPECT_EQ(find_files(container, files), volume_error::damaged);
    // No file is lost with the leaf, only names are. Files without a name sort to the front, and
    // the last name, in another leaf, is still known.
    ASSERT_EQ(files.size(), names.size());
    EXPECT_EQ(files.front().name, "");
    EXPECT_EQ(files.front().info.length, 10);
    EXPECT_EQ(files.back().name, *names.rbegin());
}

// A damaged address in the directory: its name is known all the same, and the file lies there.
TEST_F(Container, a_name_that_leads_astray_finds_its_file)
{
    for (const char* name : {"first", "hurt", "last"})
        new_file(name, 3'000);
    XJDirEntry hurt;
    XJDirEntry last;
    ASSERT_EQ(XJFileInfo(container, "hurt", hurt), 0);
    ASSERT_EQ(XJFileInfo(container, "last", last), 0);
    BTIndexRecord directory;
    ASSERT_EQ(BTIndexInfo(container.directory, directory), 0);
    std::array<std::byte, volumes::block_size> sound {};
    ASSERT_EQ(BTReadBlock(container.cluster, directory.root, sound), 0);
    std::size_t at = 0;
    // Looks at each byte offset for the address of the chunk. There is no limit, because with
    // three files the entry surely stands in this block.
    while (load_big<std::int32_t>(&sound[at]) != hurt.chunk)
        ++at;
    // Four ways to be wrong: between two blocks, far behind the end, negative, and a real block
    // that is no chunk. Each starts again from the undamaged block.
    for (const std::int32_t wrong : {hurt.chunk + 1, 1 << 30, -1, hurt.info.data_root}) {
        std::array<std::byte, volumes::block_size> names = sound;
        store_big<std::int32_t>(&names[at], wrong);
        ASSERT_EQ(BTWriteBlock(container.cluster, directory.root, names), 0);
        std::vector<XJDirEntry> files;
        EXPECT_EQ(find_files(container, files), volume_error::damaged);
        ASSERT_EQ(files.size(), 3) << wrong;
        // The files come sorted by name, so the second one is "hurt", with its true chunk instead
        // of the damaged address.
        EXPECT_EQ(files[1].chunk, hurt.chunk);
        EXPECT_EQ(read_inside(container, "hurt"), std::string(3'000, 'x'));
    }
    std::array<std::byte, volumes::block_size> names = sound;
    store_big<std::int32_t>(&names[at], last.chunk);  // nobody knows which of both names it has
    ASSERT_EQ(BTWriteBlock(container.cluster, directory.root, names), 0);
    std::vector<XJDirEntry> files;
    EXPECT_EQ(find_files(container, files), volume_error::damaged);
    // "hurt" and "last" both point to one chunk. So both names are listed without a chunk, and
    // both chunks without a name, rather than giving a file a name that may be wrong.
    EXPECT_EQ(std::ranges::count(files, "", &XJDirEntry::name), 2);
    EXPECT_EQ(std::ranges::count(files, XJDirEntry::no_chunk, &XJDirEntry::chunk), 2);
    ASSERT_EQ(BTWriteBlock(container.cluster, directory.root, sound), 0);
}

TEST_F(Container, a_wrong_end_of_all_blocks_hides_none)
{
    new_file("early", 3'000);
    new_file("late", 3'000);
    ASSERT_EQ(XJClose(container), 0);
    std::vector<std::byte> whole;
    ASSERT_EQ(read_file(path, whole), 0);
    std::vector<std::byte> hurt = whole;
    // The word at 28 of the first block says where the blocks end. Each file has 3 blocks of data
    // beside its chunk and its root, so two files need more than the 8 blocks claimed here, and
    // part of them lies behind that end.
    store_big<std::int32_t>(&hurt[28], 8 * volumes::block_size);
    ASSERT_EQ(replace_file(path, hurt), 0);
    open(cluster_flag::read_only);
    EXPECT_EQ(contents_of(container).size(), 2);
    ASSERT_EQ(XJClose(container), 0);
    XJContainer written;
    EXPECT_EQ(XJOpen(written, path, 0), volume_error::damaged) << "new blocks would lie over others";
    ASSERT_EQ(replace_file(path, whole), 0);
    open(0);
}

// Every file lies there whole, whichever of the blocks that lead to it is lost.
TEST_F(Container, one_lost_block_takes_no_other_with_it)
{
    Contents expected;
    for (int i = 0; i < 50; ++i) {
        // Long names fill the blocks of the directory quickly, so fifty files are enough to give
        // it more than its root.
        const std::string name = std::string(60, 'n') + std::to_string(i);
        // Length and letter change from file to file, 1500 to 1549 bytes and a to t, so a block
        // put into the wrong file would show.
        expected[name] = std::string(1500 + i, static_cast<char>('a' + i % 20));
        // XJWriteFile wants an object it can change, which a returned value isn't. The temporary
        // ends with the statement, and the file is closed with it.
        XJWriteFile(*std::make_unique<XJFile>(new_file(name.c_str(), 0)), bytes_of(expected[name]));
    }
    XJDirEntry first;
    ASSERT_EQ(XJFileInfo(container, expected.begin()->first, first), 0);
    BTIndexRecord directory;
    ASSERT_EQ(BTIndexInfo(container.directory, directory), 0);
    ASSERT_EQ(XJClose(container), 0);
    std::vector<std::byte> whole;
    ASSERT_EQ(read_file(path, whole), 0);
    // Starts from the whole container each time, so exactly one block is lost in each case.
    const auto lose = [&](std::int32_t block) {
        std::vector<std::byte> hurt = whole;
        std::fill_n(hurt.begin() + block, volumes::block_size, std::byte {'x'});
        ASSERT_EQ(replace_file(path, hurt), 0);
    };
    // names_lost is the most that may be nameless afterwards. The files themselves must be there
    // in each case, and only losing the directory's root may cost names.
    const struct {
        const char* what;
        std::int32_t block;
        std::ptrdiff_t names_lost;
    } cases[] = {{"the first one", 0, 0}, {"the directory's chunk", volumes::first_chunk, 0},
        {"the directory's root", directory.root, 13}, {"a file's chunk", first.chunk, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        lose(c.block);
        GFASubVolume volume;
        ASSERT_EQ(GFAOpenSubVolume(volume, path, cluster_flag::read_only), 1);
        std::vector<XJDirEntry> files;
        // A report of damage is fine here. What counts is that the list is complete.
        ASSERT_NE(find_files(volume.container, files), bad_argument);
        ASSERT_EQ(files.size(), expected.size());
        EXPECT_LE(std::ranges::count(files, "", &XJDirEntry::name), c.names_lost);
        for (const XJDirEntry& file : files) {
            if (file.name.empty())
                continue;
            // An undamaged file must be readable by its name. One marked as damaged has lost a
            // block on the way to its data and must be salvaged whole instead.
            if (!file.damaged) {
                EXPECT_EQ(read_inside(volume.container, file.name), expected[file.name]);
                continue;
            }
            std::unique_ptr<OpenFile> out;
            std::vector<FileGap> gaps;
            std::vector<std::byte> back;
            ASSERT_EQ(open_disk_file(out, scratch / "out", FileAccess::create), 0);
            ASSERT_EQ(salvage(volume.container, files, file, *out, gaps), 0);
            EXPECT_TRUE(gaps.empty());
            ASSERT_EQ(read_file(scratch / "out", back), 0);
            EXPECT_TRUE(std::ranges::equal(back, bytes_of(expected[file.name]))) << file.name;
        }
    }
    ASSERT_EQ(replace_file(path, whole), 0);
    open(0);
}

TEST_F(Container, a_length_that_cannot_be_true_is_not_believed)
{
    const std::string text(5'000, 'x');
    new_file("hurt", text.size());
    XJDirEntry hurt;
    // One length is too short for the 5 blocks of data that 5000 bytes take, the other far longer
    // than they could hold.
    for (const std::int32_t length : {1'000, 0x77777777}) {
        ASSERT_EQ(XJFileInfo(container, "hurt", hurt), 0);
        std::array<std::byte, volumes::block_size> chunk {};
        ASSERT_EQ(BTReadBlock(container.cluster, hurt.chunk, chunk), 0);
        store_big<std::int32_t>(&chunk[volumes::file_word::length], length);
        ASSERT_EQ(BTWriteBlock(container.cluster, hurt.chunk, chunk), 0);
        EXPECT_EQ(XJCopyToExtFile(container, scratch / "out", "hurt", 0, 0, 0), volume_error::damaged);
        std::vector<XJDirEntry> files;
        ASSERT_EQ(find_files(container, files), 0);
        std::unique_ptr<OpenFile> out;
        std::vector<FileGap> gaps;
        ASSERT_EQ(open_disk_file(out, scratch / "salvaged", FileAccess::create), 0);
        ASSERT_EQ(salvage(container, files, files[0], *out, gaps), 0);
        // The length comes from the data that was found and not from the chunk, so it is 5000 in
        // both rounds.
        EXPECT_EQ(out->length(), std::ssize(text));
        EXPECT_TRUE(gaps.empty());
    }
}

// After a crash the blocks as they were lie beside the container, and who only reads has them in memory
// alone.
TEST_F(Container, is_salvaged_as_it_was_at_its_last_sync_point)
{
    new_file("hurt", 5'000);
    // Opened this way, the container keeps its last sync point until it is told to make a new one.
    reopen(cluster_flag::sync_by_call);
    XJFile file = file_of("hurt");
    XJWriteFile(file, bytes_of(std::string(5'000, 'y')));
    // Brings the new bytes to the disk without making a sync point, so the file has y while the
    // point to return to still has x.
    ASSERT_EQ(XJFlush(container), 0);
    const std::string after_crash = scratch / "crash.NORV";
    std::filesystem::copy_file(path, after_crash);
    // The earlier blocks lie in a file of their own beside the container. Without it the copy
    // could not be taken back.
    std::filesystem::copy_file(volumes::pre_image_path(path), volumes::pre_image_path(after_crash));
    XJContainer crashed;
    ASSERT_EQ(XJOpen(crashed, after_crash, cluster_flag::read_only), 0);
    std::vector<XJDirEntry> files;
    ASSERT_EQ(find_files(crashed, files), 0);
    std::unique_ptr<OpenFile> out;
    std::vector<FileGap> gaps;
    ASSERT_EQ(open_disk_file(out, scratch / "salvaged", FileAccess::create), 0);
    ASSERT_EQ(salvage(crashed, files, files[0], *out, gaps), 0);
    std::vector<std::byte> back;
    ASSERT_EQ(read_file(scratch / "salvaged", back), 0);
    EXPECT_TRUE(std::ranges::equal(back, bytes_of(std::string(5'000, 'x'))));
}

TEST_F(Container, a_closed_one_refuses_its_files)
{
    // The first round creates the file, the second opens the one that is already there.
    for (const int flags : {0, cluster_flag::sync_by_call}) {
        reopen(flags);
        XJFile file = flags == 0 ? new_file("late", 3'000) : file_of("late");
        ASSERT_EQ(XJClose(container), 0);
        std::array<std::byte, 10> bytes {};
        EXPECT_EQ(XJReadFile(file, bytes, From::start), 0);
        EXPECT_LT(XJFileError(file), 0) << "not the file's end";
        EXPECT_LT(XJFlushFile(file), 0);
        // Nothing is asked of these two calls but that they return on a closed container.
        XJResumeControls(container, XJSuspendControls(container));
        BTClearStats(container.cluster);
        open(0);
    }
}

TEST_F(Container, goes_back_to_its_last_sync_point)
{
    std::mt19937 random(5);
    Contents synced;
    for (int i = 0; i < 20; ++i)
        change_something(container, synced, random, 9'000);
    ASSERT_EQ(XJSync(container, 7), 0);
    reopen(cluster_flag::sync_by_call);
    // The model splits here: synced stays at the sync point, while later follows the container
    // through the changes that will be undone.
    Contents later = synced;
    for (int i = 0; i < 20; ++i) {
        change_something(container, later, random, 9'000);
        // Flushes after the 8th and the 16th change, so part of what must be undone has already
        // reached the disk.
        ASSERT_EQ(i % 8 == 7 ? XJFlush(container) : Result {0}, 0);
    }
    {
        // An open file blocks the way back. The block closes it again before the next attempt.
        const XJFile open = new_file("open", 1);
        EXPECT_EQ(XJRecoveryToLastSync(container), volume_error::in_use);
    }
    ASSERT_EQ(XJRecoveryToLastSync(container), 0);
    EXPECT_TRUE(contents_of(container) == synced);
    std::int32_t sync_id = 0;
    EXPECT_EQ(XJGetSyncID(container, sync_id), 0);
    EXPECT_EQ(sync_id, 7);
    // After the return the container must take changes again, and the model goes on from the sync
    // point.
    for (int i = 0; i < 20; ++i)
        change_something(container, synced, random, 9'000);
    reopen(0);
    EXPECT_TRUE(contents_of(container) == synced);
}

TEST_F(Container, keeps_its_sync_point_when_the_way_back_fails)
{
    new_file("kept", 5'000);
    reopen(cluster_flag::sync_by_call);
    XJFile file = file_of("kept");
    XJWriteFile(file, bytes_of(std::string(5'000, 'y')));
    XJCloseFile(file);
    ASSERT_EQ(XJFlush(container), 0);
    const std::string images = volumes::pre_image_path(path);
    std::vector<std::byte> sound;
    ASSERT_EQ(read_file(images, sound), 0);
    // Where the last two blocks of the pre-image file begin. The byte changed 100 further on lies
    // in the last but one.
    const auto before_the_last = static_cast<std::streamoff>(sound.size() - 2 * volumes::block_size);
    std::fstream(images, std::ios::in | std::ios::out | std::ios::binary)
        .seekp(before_the_last + 100)
        .write("?", 1);
    EXPECT_EQ(XJRecoveryToLastSync(container), volume_error::damaged);
    // Closing fails too, and must leave the pre-images in place, because they are the only way to
    // the sync point.
    EXPECT_LT(XJClose(container), 0);
    ASSERT_EQ(std::filesystem::file_size(images), sound.size());
    ASSERT_EQ(replace_file(images, sound), 0);
    // With the pre-images whole again, opening completes the return, and the file has x once more.
    open(0);
    EXPECT_EQ(read_inside(container, "kept"), std::string(5'000, 'x'));
}

TEST_F(Container, a_key_goes_with_its_own_record_alone)
{
    XJFile file = new_file("keys", 0);
    BTIndex index;
    ASSERT_EQ(XJAddIndex(file, 0, 0, key_type::text, 8), 0);
    ASSERT_EQ(XJOpenIndex(file, index, 0), 0);
    EntryBytes first {};
    EntryBytes second {};
    BTSetEntry(index, first, "one", 1);
    BTSetEntry(index, second, "one", 2);
    ASSERT_EQ(BTAddKey(index, first), 0);
    // The index was made without flags and takes a key only once, even for another record.
    // Deleting is just as strict: the key is found, but it belongs to record 1, so record 2 can't
    // remove it.
    EXPECT_EQ(BTAddKey(index, second), volume_error::double_key);
    EXPECT_EQ(BTDeleteKey(index, second), volume_error::no_key);
    EXPECT_EQ(BTDeleteKey(index, first), 0);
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
    // A file that is no container stands for the folder it lies in, so that folder becomes the
    // volume.
    EXPECT_EQ(GFAOpenSubVolumeFromFile(volume, scratch / "text", 0), 0);
    EXPECT_EQ(volume.folder, scratch / "");

    // The same calls must give the same answers in a container and in a folder. Opening tells the
    // two apart by answering 1 or 0.
    for (const bool inside : {true, false}) {
        ASSERT_EQ(GFAOpenSubVolume(volume, inside ? path : scratch / "folder", 0), inside);
        // Only what follows the colon is the file's name, as the opening without the path shows.
        ASSERT_EQ(GFACreate(&volume, "/else/where:Citt\xC3\xA0", 0, id("TEST")), 0);
        GFAFile file;
        ASSERT_EQ(GFAOpen(file, &volume, "Citt\xC3\xA0", file_mode::read_write), 0);
        // Writes behind the end of an empty file: 2005 + 3 = 2008, which is exactly two blocks of
        // 1004 in a container. Reading at 2008 therefore asks for a block that doesn't exist, and
        // must still report the end.
        ASSERT_EQ(GFAAtomicWrite(file, bytes_of("abc"), From::start, 2005), 0);
        std::array<std::byte, 4> bytes {};
        EXPECT_EQ(GFAAtomicRead(file, std::span(bytes).first(3), From::end, -3), 0);
        // Four bytes are asked for where three are left. An atomic read gives the whole or an
        // error, never a part that looks like success.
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
