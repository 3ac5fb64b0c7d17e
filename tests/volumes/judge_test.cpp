// Containers go back and forth between the program and a reader of another hand; neither may find a fault in
// the other's, nor another byte.
#include "kt4/files/replace.h"
#include "kt4/volumes/container.h"
#include "kt4/volumes/index.h"
#include "tests/files/power_cut.h"
#include "tests/volumes/judge.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <sstream>

namespace {

using Bytes = std::vector<std::byte>;
using Files = std::map<std::string, Bytes>;

// After erasing, the search goes on at the same place, so parts that follow each other directly
// all go. The part must not be empty: it would be found for ever.
std::string without(std::string text, const std::string& part)
{
    for (std::size_t place = 0; (place = text.find(part, place)) != std::string::npos;)
        text.erase(place, part.size());
    return text;
}

constexpr std::size_t in_block = 1004;
constexpr int safe_writing
    = 0x100;  // what a change overwrites is saved beside the container until all is written

class Judge : public testing::Test {
protected:
    Judge()
    {
        // EXPECT is used because the fatal ASSERT macros can't be used in a constructor.
        EXPECT_GE(XJStart(), 0);
        std::filesystem::create_directory(folder);
    }

    Bytes some_bytes(std::size_t length)
    {
        Bytes bytes(length);
        std::ranges::generate(bytes, [&] { return static_cast<std::byte>(random()); });
        return bytes;
    }
    void add(XJContainer& container, const std::string& name, const Bytes& data)
    {
        // A failed ASSERT leaves only this function, and the calling test goes on with the next
        // step.
        ASSERT_EQ(XJCreateFile(container, name, 1, id("VDTA")), 0) << name;
        XJFile file;
        ASSERT_EQ(XJOpenFile(file, container, name, file_mode::read_write), 0) << name;
        EXPECT_EQ(XJWriteFile(file, data), static_cast<std::int64_t>(data.size())) << name;
        XJCloseFile(file);
    }
    void expect_files(XJContainer& container, const Files& expected)
    {
        for (const auto& [name, data] : expected) {
            XJFile file;
            ASSERT_EQ(XJOpenFile(file, container, name, file_mode::read), 0) << name;
            // One byte more than expected is asked for, so a file that is too long shows up in the
            // number of bytes read. That byte is dropped before the comparison.
            Bytes found(data.size() + 1);
            EXPECT_EQ(XJReadFile(file, found), static_cast<std::int64_t>(data.size())) << name;
            found.pop_back();
            EXPECT_TRUE(found == data) << name;
            XJCloseFile(file);
        }
    }
    // As the other reader takes them out.
    void expect_taken(const Files& expected)
    {
        const std::filesystem::path taken = scratch / "taken";
        // A test may call this several times, and files left from an earlier call would spoil the
        // count below, which is there to find files that nobody expected.
        std::filesystem::remove_all(taken);
        ASSERT_EQ(judge("take " + path + ' ' + taken.string()), "");
        EXPECT_EQ(std::distance(std::filesystem::directory_iterator(taken), {}), std::ssize(expected));
        for (const auto& [name, data] : expected) {
            Bytes found;
            EXPECT_GE(read_file((taken / name).string(), found), 0) << name;
            EXPECT_TRUE(found == data) << name;
        }
    }

    Scratch scratch;
    std::string path = scratch / "archive.NORV";
    std::string folder = scratch / "files";
    // The seed is fixed and GoogleTest builds a new fixture for each test, so a test gets the same
    // bytes whether it runs alone or with the others.
    std::mt19937 random {11};
};

}

TEST_F(Judge, reads_what_we_write)
{
    Files files;
    // The lengths lie on both sides of two edges: 1004 bytes fill one block and 1005 need a
    // second, and 247 * 1004 = 247'988 is followed by one byte more.
    for (const std::size_t length :
        {0UL, 1UL, in_block, in_block + 1, 247 * in_block, 247 * in_block + 1, 3'000'000UL})
        files["file of " + std::to_string(length)] = some_bytes(length);
    for (int i = 0; i < 400; ++i)
        files["DShopl" + std::to_string(i * i) + ".TBAI"] = some_bytes(random() % 3000);
    ASSERT_EQ(XJCreate(path, id("NORS"), id("NORV")), 0);
    XJContainer container;
    ASSERT_EQ(XJOpen(container, path, 0), 0);
    for (const auto& [name, data] : files)
        add(container, name, data);
    // About one file in three goes. The loop has no step of its own, since erase() already returns
    // the following file.
    for (auto file = files.begin(); file != files.end();) {  // the blocks of some are used again
        if (random() % 3) {
            ++file;
            continue;
        }
        EXPECT_EQ(XJDeleteFile(container, file->first), 0);
        file = files.erase(file);
    }
    for (int i = 0; i < 50; ++i) {
        const std::string name = "later " + std::to_string(i);
        // The assignment stores the bytes in the model and passes them on in one go, so both sides
        // hold the same data.
        add(container, name, files[name] = some_bytes(random() % 20'000));
    }
    ASSERT_EQ(XJClose(container), 0);
    expect_taken(files);
}

TEST_F(Judge, writes_what_we_read_and_change)
{
    Files files;
    for (int i = 0; i < 300; ++i)
        files["Name " + std::to_string(i) + std::string(i % 80, 'x')] = some_bytes(random() % 3000);
    files["long"] = some_bytes(700'000);
    for (const auto& [name, data] : files)
        ASSERT_GE(replace_file(folder + '/' + name, data), 0);
    for (const char* options : {"", "--shape 1", "--shape 2 --crashed"}) {
        SCOPED_TRACE(options);
        // Each layout starts from a copy, as the changes below would otherwise leave the next one
        // with the wrong expectations.
        Files now = files;
        ASSERT_EQ(judge("write " + folder + ' ' + path + ' ' + options), "");
        XJContainer container;
        // Read first without leave to write, so even the container left by --crashed must show all
        // its files before anything on disk may be put right.
        ASSERT_EQ(XJOpen(container, path, cluster_flag::read_only), 0);
        expect_files(container, now);
        ASSERT_EQ(XJClose(container), 0);

        ASSERT_EQ(XJOpen(container, path, safe_writing), 0);
        expect_files(container, now);
        for (int i = 0; i < 200; ++i) {
            // One file goes and one comes in each pass, so there are 301 at each draw and the
            // remainder is never taken of zero.
            const auto gone = std::next(now.begin(), random() % now.size());
            EXPECT_EQ(XJDeleteFile(container, gone->first), 0) << gone->first;
            now.erase(gone);
            const std::string name = std::to_string(i) + " is new";
            add(container, name, now[name] = some_bytes(random() % 5000));
        }
        ASSERT_EQ(XJClose(container), 0);
        expect_taken(now);
    }
}

TEST_F(Judge, finds_the_last_sync_point_after_a_power_cut)
{
    for (int i = 0; i < 20; ++i)
        ASSERT_GE(replace_file(folder + "/first " + std::to_string(i), some_bytes(random() % 3000)), 0);
    // The container gets a folder of its own, because PowerCut follows that folder. The copies
    // made for the cuts go to the other one.
    const Scratch desk;
    const std::string archive = desk / "archive.NORV";
    ASSERT_EQ(judge("write " + folder + ' ' + archive + " --shape 4"), "");
    // The path is taken out of the text, so that the state of a copy in another folder can be
    // compared with it.
    const auto shown = [&] { return without(judge("show " + archive), archive); };

    std::vector<std::string> sync_points {shown()};
    PowerCut power(desk.folder);
    XJContainer container;
    ASSERT_EQ(XJOpen(container, archive, safe_writing), 0);
    for (int round = 0; round < 3; ++round) {
        for (int i = 0; i < 3; ++i) {
            add(container, "new " + std::to_string(round * 3 + i), some_bytes(random() % 9000));
            EXPECT_EQ(XJDeleteFile(container, "first " + std::to_string(round * 3 + i)), 0);
        }
        // Two rounds end with a sync and the third with the closing. With the state before the
        // first change that makes four sync points, numbered 0 to 3.
        ASSERT_EQ(round < 2 ? XJSync(container, round) : XJClose(container), 0);
        // The mark follows the finished sync, so a cut seen with n marks lies after point n was
        // safely reached.
        power.mark();
        sync_points.push_back(shown());
    }
    std::vector<std::pair<std::string, int>> cuts;
    power.visit([&](const std::filesystem::path& left, int marks) {
        const std::filesystem::path kept = scratch.folder / ("cut" + std::to_string(cuts.size()));
        // What is left after a cut is copied out during the visit, so that all the copies can be
        // judged later in a single run.
        std::filesystem::copy(left, kept);
        cuts.emplace_back(kept / "archive.NORV", marks);
    });
    const std::string all = judge("show " + scratch.folder.string() + "/cut*/archive.NORV");
    std::map<std::string, std::string> found;
    std::istringstream lines(all);
    for (std::string line; std::getline(lines, line);) {
        // Each line begins with the path of its container and a tab, by which the common output is
        // sorted out again by cut.
        const std::string cut = line.substr(0, line.find('\t'));
        found[cut] += without(line + '\n', cut);
    }
    EXPECT_GT(cuts.size(), 50);
    for (const auto& [cut, marks] : cuts) {
        const std::string& old = sync_points[marks];
        // After one mark, state 1 or, if the next sync had just come through, state 2 is right;
        // anything between them is a fault. After the third mark there is no later state, hence
        // the limit of 3.
        const std::string& next = sync_points[std::min<std::size_t>(marks + 1, 3)];
        ASSERT_TRUE(found[cut] == old || found[cut] == next) << cut << " after " << marks << '\n'
                                                             << found[cut];
    }
}

TEST_F(Judge, orders_keys_as_we_do)
{
    for (const char* shape : {"1", "2"}) {
        ASSERT_EQ(judge("sample " + path + " --shape " + shape), "");
        // Maps a file and the number of its index to the references in the order in which the
        // other reader lists the keys.
        std::map<std::pair<std::string, int>, std::vector<std::int32_t>> indexes;
        std::istringstream keys(judge("keys " + path));
        std::string name, number, reference, key;
        while (std::getline(keys, name, '\t') && std::getline(keys, number, '\t')
            && std::getline(keys, reference, '\t') && std::getline(keys, key))
            indexes[{name, std::stoi(number)}].push_back(std::stoi(reference));
        EXPECT_EQ(indexes.size(), 30);

        XJContainer container;
        ASSERT_EQ(XJOpen(container, path, safe_writing), 0);
        for (const auto& [place, references] : indexes) {
            SCOPED_TRACE(place.first + ' ' + std::to_string(place.second));
            XJFile file;
            ASSERT_EQ(XJOpenFile(file, container, place.first, file_mode::read_write), 0);
            BTIndex index;
            ASSERT_EQ(XJOpenIndex(file, index, place.second), 0);
            std::vector<EntryBytes> entries(references.size());
            // The entries are kept as they were read, since the changes below delete and add
            // exactly these.
            for (std::size_t i = 0; i < entries.size(); ++i) {
                ASSERT_EQ(BTNextKey(index, entries[i]), 0);
                EXPECT_EQ(BTGetReference(entries[i]), references[i]) << i;
            }
            EntryBytes none {};
            EXPECT_EQ(BTNextKey(index, none), volume_error::no_more_keys);
            // Half of the entries are deleted in random order and then added in another. The index
            // ends with the keys it had, but its blocks have been changed on the way.
            for (const auto change : {&BTDeleteKey, &BTAddKey}) {
                std::shuffle(entries.begin(), entries.begin() + entries.size() / 2, random);
                for (std::size_t i = 0; i < entries.size() / 2; ++i)
                    ASSERT_EQ(change(index, entries[i]), 0) << i;
            }
            BTCloseIndex(index);
            XJCloseFile(file);
        }
        ASSERT_EQ(XJClose(container), 0);
        EXPECT_EQ(judge("check " + path), "");
    }
}

TEST_F(Judge, reads_index_files)
{
    const struct {
        int number;
        int type;
        int length;
        int extended;
    } indexes[]
        = {{0, 0, 4, 0}, {3, 4, 50, 4}, {4, 6, 8, 255}, {9, 3, 80, 12}, {23, 5, 0, 0}};  // gaps between them
    ASSERT_EQ(BTCreateCluster(path, 0, 0, 0), 0);
    BTCluster cluster;
    ASSERT_EQ(BTOpenCluster(cluster, path, 0), 0);
    for (const auto& each : indexes) {
        SCOPED_TRACE(each.number);
        ASSERT_EQ(BTAddIndex(cluster, volumes::first_chunk, each.number, 1 | 8, each.type, each.length,
                      each.extended),
            0);
        BTIndex index;
        ASSERT_EQ(BTOpenIndex(index, cluster, volumes::first_chunk, each.number), 0);
        for (int reference = 1; reference <= 1000; ++reference) {
            // The index with length 0 gets keys of 20 bytes, the others keys of their full length.
            std::string key(each.length ? each.length : 20, ' ');
            // Seven characters stand before the closing zero, two of them above 0x7F, where signed
            // and unsigned comparison part. Keys of 4 bytes have 7^4 = 2401 forms, so among 1000
            // some are equal and only their references tell them apart.
            std::ranges::generate(key, [&] { return "aAbB \x80\xff"[random() % 7]; });
            EntryBytes entry {};
            BTSetEntry(index, entry, key, reference);
            ASSERT_EQ(BTAddKey(index, entry), 0);
        }
        BTCloseIndex(index);
    }
    ASSERT_EQ(BTCloseCluster(cluster), 0);
    EXPECT_EQ(judge("check " + path), "");

    ASSERT_EQ(BTOpenCluster(cluster, path, 0), 0);
    // Removing an index from between the others widens a gap in the numbers and frees its blocks;
    // the other reader must find both in order.
    ASSERT_EQ(BTRemoveIndex(cluster, volumes::first_chunk, 3), 0);
    ASSERT_EQ(BTCloseCluster(cluster), 0);
    EXPECT_EQ(judge("check " + path), "");
}
