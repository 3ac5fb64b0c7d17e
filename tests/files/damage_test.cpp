// Damaged and hostile copies of our own files: every reader answers with an error or with something sound,
// and comes back. Each round is repeatable by its number.
#include "kt4/files/named_table.h"
#include "kt4/files/preferences.h"
#include "kt4/files/replace.h"
#include "kt4/files/small_database.h"
#include "tests/files/power_cut.h"

#include <gtest/gtest.h>

#include <chrono>
#include <limits>
#include <random>

using Bytes = std::vector<std::byte>;

// Numbers go wrong where lengths and places lie: most blows hit a header of the chain, or the first words of
// what follows it.
static Bytes damaged(const Bytes& whole, unsigned round)
{
    std::mt19937 random(round);
    // Follows the chain from place 0: a header takes 16 bytes and holds at offset 12 the length of
    // what comes after it, so a length of 20 puts the next header at 36. The file must have at
    // least 32 bytes, or the list would end up empty and the draws below would divide by zero.
    std::vector<std::size_t> headers {0};
    while (headers.back() + 32 <= whole.size()) {
        const auto length = load_little<std::uint32_t>(whole.data() + headers.back() + 12);
        headers.push_back(headers.back() + 16 + length);
    }
    // The last place noted is the one that failed the test of the loop, with fewer than 32 bytes
    // behind it.
    headers.pop_back();
    Bytes copy = whole;
    const auto size = static_cast<std::uint32_t>(whole.size());
    // The bound is drawn anew before each blow: the first one is certain, the second comes three
    // times in four, and there are at most four.
    for (unsigned blow = 0; blow <= random() % 4; ++blow) {
        // Besides the limits of signed and unsigned numbers there are values that look right: size
        // - 16 is the last place where a header still fits, and the place of a real header can
        // bend the chain back on itself.
        const std::uint32_t values[] = {0, 1, 0xFFFFFFFF, 0x7FFFFFFF, 0x80000000, size, size - 16,
            static_cast<std::uint32_t>(headers[random() % headers.size()]),
            static_cast<std::uint32_t>(random())};
        // The offset is a multiple of four from 0 to 76, since 79 / 4 * 4 is 76.
        const std::size_t near_header = headers[random() % headers.size()] + random() % 80 / 4 * 4;
        const std::size_t at = random() % 4 ? near_header : random() % size;
        // Close to the end of the file the four bytes may not fit. Such a blow is dropped, so a
        // round can leave the copy as it was.
        if (at + 4 <= copy.size())
            store_little<std::uint32_t>(copy.data() + at, values[random() % std::size(values)]);
    }
    if (random() % 5 == 0)
        copy.resize(random() % copy.size());
    return copy;
}

class Damage : public testing::Test {
protected:
    // Damages a file again and again, for a second or two. The check says whether the file was taken as
    // sound.
    template <class Check> void each_round(const Bytes& whole, const Check& check)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(1500);
        unsigned round = 0;
        unsigned taken = 0;
        constexpr unsigned fewest = 20;  // however slow the machine is
        // Goes on until both the 20 rounds and the time are used up, but stops at the first
        // failure, so that the trace names the round to repeat.
        for (; !HasFailure() && (round < fewest || std::chrono::steady_clock::now() < end); ++round) {
            SCOPED_TRACE(round);
            ASSERT_EQ(replace_file(path, damaged(whole, round)), 0);
            taken += check();
        }
        // Guards the damage itself: if no copy were taken, the checks behind the opening would
        // never run, and if all were, the blows would be too mild.
        EXPECT_GT(taken, 0u);
        EXPECT_LT(taken, round);
    }

    static Bytes bytes_of(const std::string& file)
    {
        // ASSERT cannot be used in a function that returns a value. A failed read is noted
        // instead, and each_round then sees the failure and runs no round.
        Bytes content;
        EXPECT_EQ(read_file(file, content), 0) << file;
        return content;
    }

    // Has to stay ahead of path, whose initializer uses it: members are built in the order of
    // their declaration.
    Scratch scratch;
    std::string path = scratch / "damaged";
    const UnsyncedFileSystem quick;
    SRResFile store;
};

// Tries to load a resource as a table, whatever its type; user is the store being walked. One that
// does not load is passed over with 0. Otherwise the lengths of all entries are added up, and a
// sum that reaches the largest 32-bit number gives 1, which the walk's caller does not accept.
static std::int32_t read_as_table(const SRResHeader& header, std::span<const std::byte>, void* user)
{
    ATTable table;
    if (!ATLoad(table, *static_cast<SRResFile*>(user), header.type, header.id).ok())
        return 0;
    std::size_t length = 0;
    for (std::int32_t place = 1; place <= ATGetNumOfEntries(table); ++place)
        length += ATGet(table, place).size();
    ignore(ATSearchData(table, "zz", Letters::any_case), "any answer is good");
    ATUnload(table);
    return length < std::numeric_limits<std::int32_t>::max() ? 0 : 1;
}

// The program's own texts, lists and windows.
TEST_F(Damage, the_programs_resources)
{
    // Goes up two steps from the running program: /x/bin/test leads to /x/share/norvo.
    const auto shared
        = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "share" / "norvo";
    for (const char* name : {"NorvoDic.vdic", "norvo.res"})
        each_round(bytes_of(shared / name), [&] {
            if (!SROpenResFile(store, path, store_flag::write).ok())
                return false;
            EXPECT_EQ(
                SRWalkThru(store, static_cast<Code>(store_flag::any), store_flag::any, read_as_table, &store),
                0);
            // A file that was taken as sound must also bear a change, and the saved result must
            // open again. The literal brings its closing zero along, so four bytes are added.
            EXPECT_EQ(SRAddResource(store, id("cstr"), 1, std::as_bytes(std::span("new"))), 0);
            EXPECT_EQ(SRCloseResFile(store), 0);
            EXPECT_EQ(SROpenResFile(store, path, store_flag::read), 0) << "what was saved is sound";
            return SRCloseResFile(store).ok();
        });
}

TEST_F(Damage, a_small_database)
{
    SDB tree;
    SDBCreate(tree);
    const std::int32_t info = SDBNewDir(tree, 2, 0, "Info");
    const std::int32_t texts = SDBNewQList(tree, 3, info, "Texts", list_item::text, list_item::up_to_255);
    const std::int32_t values = SDBNewQList(tree, 4, info, "Values", 4, list_item::any_length);
    // The contents grow from empty to 39 characters, 780 in each list.
    for (int i = 0; i < 40; ++i) {
        ASSERT_EQ(SDBAddToQList(tree, texts, "F" + std::to_string(i), std::string(i, 'x')), 0);
        ASSERT_EQ(SDBAddToQList(tree, values, std::to_string(1000 + i), std::string(i, 'y')), 0);
    }
    ASSERT_GT(SDBNewHFile(tree, id("pict"), 9, 0, "Logo", std::string(300, 'z')), 0);
    ASSERT_EQ(SRCreateResFile(path, 0, 0, 0), 0);
    ASSERT_EQ(SROpenResFile(store, path, store_flag::write), 0);
    ASSERT_EQ(SDBSaveToSR(tree, store), 0);
    ASSERT_EQ(SRCloseResFile(store), 0);
    // The sound bytes are read before the first round, which overwrites the same path.
    each_round(bytes_of(path), [&] {
        SDB loaded;
        if (!SROpenResFile(store, path, store_flag::read).ok() || !SDBLoadFromSR(loaded, store).ok())
            return false;
        ignore(SDBGSearchFromPath(loaded, "/Info/Texts", nullptr), "any answer is good");
        // Each node is asked both as a list and as a file, whatever it really is.
        for (std::int32_t node = 0; node < static_cast<std::int32_t>(loaded.nodes.size()); ++node) {
            std::string_view value;
            ignore(SDBSearchInQList(loaded, node, "F7", &value), "any answer is good");
            // The sound tree holds about 2 KB, so a length beyond this bound can only come from a
            // damaged number.
            EXPECT_LE(value.size() + SDBGetHFile(loaded, node).size(), 100000u);
        }
        return true;
    });
}

TEST_F(Damage, preferences_start_anew_at_worst)
{
    const PreferencesPlaces places {scratch / "program", scratch.folder};
    install_error_reporter([](std::int32_t, Code, std::string_view, int) {});
    const auto open = [&] {
        // The callback fills a new file with nine resources of 0 to 320 bytes and hands on the
        // first error.
        return SR_open_generic_prefs(store, "damaged", places, 0, [](SRResFile& file) {
            for (int i = 0; i < 9; ++i)
                if (const Result added = SRAddResource(file, id("CPGM"), i, Bytes(40 * i)); !added.ok())
                    return added;
            return Result {0};
        });
    };
    ASSERT_EQ(open(), 0);
    ASSERT_EQ(SR_close_generic_prefs(store), 0);
    // The name damaged in the scratch folder is the same file as path, so open meets the bytes
    // that the round has just written.
    each_round(bytes_of(path), [&] {
        EXPECT_EQ(open(), 0);
        EXPECT_EQ(SR_write_res_in_generic_prefs(store, id("CPGM"), 3, Bytes(7)), 0);
        EXPECT_EQ(SR_close_generic_prefs(store), 0);
        EXPECT_EQ(open(), 0);
        // Starts as 1, so that the zero expected below must have come from the resource. One byte
        // is asked for although seven are stored, and that still answers 0.
        std::byte kept[] {std::byte {1}};
        EXPECT_EQ(SR_read_res_from_generic_prefs(store, id("CPGM"), 3, kept), 0);
        EXPECT_EQ(kept[0], std::byte {});
        EXPECT_EQ(SR_close_generic_prefs(store), 0);
        // If there was a file of this name to remove, the damaged preferences were put aside and
        // the round does not count as taken. Removing it also clears the way for the next round.
        return !std::filesystem::remove(path + ".danneggiato");
    });
    install_error_reporter(nullptr);
}
