// Damaged and hostile containers: every reader answers with an error or with something sound, and comes back.
// Each round is repeatable by its number.
#include "tests/volumes/containers.h"

#include "kt4/volumes/pre_images.h"

namespace {

constexpr std::size_t block = volumes::block_size;

// A container of every kind of block: files of one and of two levels, indexes, free blocks.
std::vector<std::byte> rich_container(const std::string& path)
{
    EXPECT_EQ(XJCreate(path, 0, 0), 0);
    XJContainer container;
    EXPECT_EQ(XJOpen(container, path, 0), 0);
    std::mt19937 random(1);
    Contents expected;
    for (int i = 0; i < 12; ++i)
        change_something(container, expected, random, i == 3 ? 260'000 : 2'000);
    EXPECT_EQ(XJCreateIndexFile(container, "index", 0), 0);
    XJFile file;
    BTIndex index;
    EXPECT_EQ(XJOpenIndexFile(file, container, "index", file_mode::read_write), 0);
    EXPECT_EQ(XJAddIndex(file, 0, index_flag::counted | index_flag::doubles, key_type::compact, 0), 0);
    EXPECT_EQ(XJOpenIndex(file, index, 0), 0);
    EntryBytes entry {};
    for (int i = 0; i < 900; ++i) {
        BTSetEntry(index, entry, some_text(random, 60), i);
        EXPECT_EQ(BTAddKey(index, entry), 0);
    }
    // The index was opened through the file, so it is let go before the file is closed;
    // change_all() keeps the same order.
    index = {};
    XJCloseFile(file);
    // Deleting a file as the last change leaves free blocks in the container that later damage can
    // hit. It needs at least one file left in expected.
    EXPECT_EQ(XJDeleteFile(container, expected.begin()->first), 0);
    EXPECT_EQ(XJClose(container), 0);
    std::vector<std::byte> whole;
    EXPECT_EQ(read_file(path, whole), 0);
    return whole;
}

// Most blows hit a word of a block's head or of what follows it, and many of them address another block.
std::vector<std::byte> damaged(std::vector<std::byte> copy, std::mt19937& random)
{
    const auto size = static_cast<std::uint32_t>(copy.size());
    // The limit is drawn anew before each pass. The first pass is certain, since 0 <= anything,
    // the second has five chances in six, and a seventh is impossible because the draw is at most
    // 5. So a copy gets one to six blows.
    for (unsigned blow = 0; blow <= random() % 6; ++blow) {
        const std::size_t at = random() % (size / block) * block;
        const auto other = static_cast<std::uint32_t>(random() % (size / block) * block);
        // Three of the ten values are the start of another block, so a link often leads somewhere
        // plausible but wrong. The value size is the first address past the end.
        const std::uint32_t values[] = {0, 1, 0xFFFFFFFF, 0x7FFFFFFF, 0x80000000, size, other, other, other,
            static_cast<std::uint32_t>(random())};
        // Three words in four start at an even offset from 0 to 38 (a draw of 13 gives 12). The
        // rest start anywhere up to block - 5, so that the four bytes still end inside the block.
        const std::size_t word = random() % 4 ? random() % 40 / 2 * 2 : random() % (block - 4);
        if (random() % 8 == 0)
            std::copy_n(copy.begin() + other, block, copy.begin() + at);
        else
            store_big<std::uint32_t>(&copy[at + word], values[random() % std::size(values)]);
        // Half of the blows put the block's own address back at byte 4, even after a whole block
        // was copied over it. Such damage gets past the check of the place and reaches the code
        // behind it.
        if (random() % 2)  // a block that lies about its place is found out at once
            store_big<std::uint32_t>(&copy[at + 4], static_cast<std::uint32_t>(at));
    }
    // One copy in eight is cut at a random length, which may be 0 or lie in the middle of a block.
    if (random() % 8 == 0)
        copy.resize(random() % size);
    return copy;
}

void read_all(XJContainer& container, const std::string& outside)
{
    std::vector<XJDirEntry> files;
    ignore(find_files(container, files), "any answer is good");
    XJDirEntry entry;
    ignore(XJDirStartWalk(container), "any answer is good");
    // Damaged links may lead in a circle, so each walk here has a limit of its own and ends even
    // if the reader goes on giving answers.
    for (int names = 0; names < 100 && XJDirNext(container, entry).ok(); ++names) {
        XJFile file;
        std::array<std::byte, 5000> bytes {};
        if (XJOpenFile(file, container, entry.name, file_mode::read).ok()) {
            XJReadFile(file, bytes);
            XJReadFile(file, bytes, From::end, -2000);
        }
        std::unique_ptr<OpenFile> out;
        ASSERT_EQ(open_disk_file(out, outside, FileAccess::create), 0);
        std::vector<FileGap> gaps;
        if (names < 3)
            ignore(salvage(container, files, entry, *out, gaps), "any answer is good");
        // The indexes are opened by the chunk in the directory entry, whether or not the file
        // itself could be opened.
        for (int i = 0; i < most_indexes; ++i) {
            BTIndex index;
            EntryBytes key {};
            if (!BTOpenIndex(index, container.cluster, entry.chunk, i).ok())
                continue;
            for (int keys = 0; keys < 2000 && BTNextKey(index, key).ok(); ++keys)
                ;
            // Asks for the places 1, 3, 7 and so on up to 1023, the last of which lies beyond the
            // 900 keys that rich_container() adds.
            for (int n = 1; n < 2000; n = n * 2 + 1)
                ignore(BTGetNthKey(index, n, key), "any answer is good");
            for (int keys = 0; keys < 500 && BTPrevKey(index, key).ok(); ++keys)
                ;
        }
    }
}

void change_all(XJContainer& container, std::mt19937& random)
{
    XJDirEntry entry;
    std::vector<std::string> names;
    ignore(XJDirStartWalk(container), "any answer is good");
    // The names are collected before anything is changed, because the loop below deletes files and
    // would disturb a directory walk still under way.
    while (names.size() < 100 && XJDirNext(container, entry).ok())
        names.push_back(entry.name);
    for (const std::string& name : names) {
        XJFile file;
        if (XJOpenFile(file, container, name, file_mode::read_write).ok())
            XJWriteFile(file, bytes_of(some_text(random, 9'000)), From::end);
        BTIndex index;
        if (XJFileInfo(container, name, entry).ok()
            && BTOpenIndex(index, container.cluster, entry.chunk, 0).ok()) {
            EntryBytes key {};
            for (int i = 0; i < 60; ++i) {
                BTSetEntry(index, key, some_text(random, 60), i);
                ignore(BTAddKey(index, key), "any answer is good");
                if (BTNextKey(index, key).ok())
                    ignore(BTDeleteKey(index, key), "any answer is good");
            }
        }
        // Both are let go before the file they belong to may be deleted or emptied below.
        index = {};
        XJCloseFile(file);
        if (random() % 2)
            ignore(random() % 2 ? XJDeleteFile(container, name) : XJVoidFileData(container, name),
                "any answer is good");
    }
    ignore(XJCreateFile(container, "new", 1, 0), "any answer is good");
}

}

TEST(DamagedContainer, is_read_and_changed_without_harm)
{
    ASSERT_GE(XJStart(), 0);
    // Faults are expected by the hundred here, so their reports are swallowed until the end of the
    // test puts nullptr back.
    install_error_reporter([](std::int32_t, Code, std::string_view, int) {});
    const Scratch scratch;
    const std::string path = scratch / "damaged.NORV";
    const std::vector<std::byte> whole = rich_container(path);
    const UnsyncedFileSystem quick;
    int opened = 0;
    int sound = 0;
    for (unsigned round = 0; round < 50 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        std::mt19937 random(round);
        // Each round starts from the sound bytes, so damage doesn't add up from round to round,
        // and a round's generator depends on nothing but its number.
        ASSERT_EQ(replace_file(path, damaged(whole, random)), 0);
        if (random() % 8 == 0) {
            // The first bytes of the container itself, up to 8999 of them, pose as its pre-images.
            // The span needs whole to be at least that long.
            ASSERT_EQ(
                replace_file(volumes::pre_image_path(path), std::span(whole).first(random() % 9000)), 0);
        }
        XJContainer container;
        std::string file;
        if (!XJOpen(container, path, cluster_flag::read_only).ok())
            continue;
        ++opened;
        sound += check_container(container, file).ok();
        read_all(container, scratch / "out");
        ASSERT_EQ(XJClose(container), 0);
        if (!XJOpen(container, path, cluster_flag::sync_by_call).ok())
            continue;
        change_all(container, random);
        ignore(XJClose(container), "any answer is good");
    }
    // Guards the test itself: some damage must go unnoticed by the check and some must be found,
    // or the rounds would try just one of the two cases.
    EXPECT_GT(sound, 0);
    EXPECT_LT(sound, opened);
    install_error_reporter(nullptr);
}
