// Record files with their indexes, in folders and containers: held against a model, against the reader of
// another hand, and against power cuts.
#include "kt4/volumes/data_store.h"
#include "kt4/volumes/index_check.h"
#include "kt4/volumes/record_monitor.h"
#include "tests/files/power_cut.h"
#include "tests/volumes/judge.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

namespace {

using Record = std::vector<std::byte>;
using Records = std::map<std::int32_t, Record>;

// Slots count from 1, and the number of slots includes the free ones. A result above 0 marks a
// slot without a live record and is passed over; a negative one fails the test, though the reading
// goes on so that the remaining slots are still compared.
Records records_in(DBRecordFile& file)
{
    Records found;
    const std::int32_t slots = DBNumOfExistingRecords(file);
    // One buffer serves all slots. The map takes a copy, so the next read can't change a record
    // found before.
    Record record(static_cast<std::size_t>(file.entry.length));
    for (std::int32_t number = 1; number <= slots; ++number) {
        const Result read = DBGetRecord(file, number, record);
        EXPECT_GE(read, 0) << number;
        if (read == 0)
            found[number] = record;
    }
    return found;
}

// The live records are gathered once from the data, since the loop evaluates records_in a single
// time, and their entries are then added to cleared indexes. A failed ASSERT leaves this helper
// but not the calling test. Two records with the same unshared key would stop it halfway.
void rebuild_indexes(DBRecordFile& file)
{
    ASSERT_EQ(DSClearIndexes(file), 0);
    for (const auto& [number, record] : records_in(file))
        ASSERT_EQ(DSAddIndex(file, number, record), 0) << number;
}

// Checks both directions: each entry that a record calls for must be found, and the total must
// agree, so that an entry left over from a deleted or changed record shows as well. One index can
// serve several keys, hence the inner loop: four goods give eight entries in their second index.
void expect_keys_of(DBRecordFile& file, const Records& records)
{
    for (int i = 0; i < file.entry.indexes; ++i) {
        int count = 0;
        for (const auto& [number, record] : records)
            for (EntryBytes& entry : entries_of(file, i, record, number)) {
                ++count;
                ASSERT_EQ(BTFindExact(file.indexes[i], entry), 0) << "index " << i << " record " << number;
            }
        EXPECT_EQ(BTIndexNumEntries(file.indexes[i]), count) << "index " << i;
    }
}

// The generator has a fixed seed, so a failing sequence of changes comes back the same on the next
// run.
class RecordFiles : public testing::Test {
protected:
    // An ASSERT returns from its function and can't stand in a constructor, so a failed start is
    // noted with EXPECT.
    RecordFiles()
    {
        EXPECT_GE(XJStart(), 0);
        EXPECT_EQ(DSStart(), 0);
    }

    // Changes records at random, through the store and in a model.
    void change(DBRecordFile& file, Records& model, int times)
    {
        for (int i = 0; i < times; ++i) {
            // Needs a model that isn't empty, as the remainder is taken by its size. Deleting only
            // above five records keeps it so.
            const auto some = std::next(model.begin(), random() % model.size());
            // The new content starts as a copy of a real record, so whatever lies past byte 19
            // stays plausible. Records need at least 20 bytes here.
            Record record = some->second;
            for (int at = 4; at < 20; ++at)
                record[at] = static_cast<std::byte>("aAbB 19"[random() % 7]);
            store_little<std::int32_t>(record.data(), ++last);  // a key that none may share
            const int what = static_cast<int>(random() % 3);
            // With five records or fewer, a drawn 0 falls through to the last branch and adds a
            // record, so a small model grows again.
            if (what == 0 && model.size() > 5) {
                ASSERT_EQ(DSDelRecord(file, some->first), 0);
                // A freed slot must refuse both a second deletion and a write by its number; it
                // comes back into use only when the store itself hands it out.
                EXPECT_EQ(DSDelRecord(file, some->first), slot_is_free);
                EXPECT_EQ(DSPutRecord(file, some->first, record), slot_is_free);
                // Erased last, because the calls above still read the slot number through this
                // iterator.
                model.erase(some);
            } else if (what == 1) {
                ASSERT_EQ(DSPutRecord(file, some->first, record), 0);
                some->second = record;
            } else {
                ASSERT_EQ(DSPutRecord(file, 0, record), 0);
                // Slot 0 asks for any slot, and DBRecordID tells which one was taken. The emplace
                // fails if the model already has that number, so a slot in use that is handed out
                // again is caught.
                ASSERT_TRUE(model.emplace(DBRecordID(file), record).second);
            }
        }
    }

    Scratch scratch;
    std::mt19937 random {7};
    // Goes on rising over all files of a test, so two changes never write the same key.
    std::int32_t last = 100'000;
};

// A table of goods: codes that none may share, and names.
FDictEntry goods(bool big_endian)
{
    // The three segments fill the record without gaps: 0 to 3, 4 to 13 and 14 to 23, together the
    // length of 24. A change to one means changing the length, the items and goods_record with it.
    const DBKey::Segment code {0, 4, item_type::integer};
    const DBKey::Segment name {4, 10, item_type::text};
    const DBKey::Segment other_name {14, 10, item_type::text};
    // Three keys share two indexes: the number after each id is the index, counted from 0, so name
    // and othe both lie in the second. Their text keys end with the code, 10 + 4 = 14 bytes, which
    // keeps the entries of equal names apart.
    return {.length = 24,
        .has_tags = true,
        .big_endian = big_endian,
        .pattern = "*.dad",
        .items = {{id("code"), item_type::integer, 4, 0, 1}, {id("name"), item_type::text, 10, 4, 2}},
        .indexes = 2,
        .keys = {{id("code"), 0, index_flag::counted, key_type::signed_number, 4, {code}},
            {id("name"), 1, index_flag::counted | index_flag::doubles, key_type::text, 14, {name, code}},
            {id("othe"), 1, 0, key_type::text, 14, {other_name, code}}}};
}

// Blanks fill what a name leaves free: "Vite" takes bytes 4 to 7, and 8 to 13 stay blank. A name
// may have 10 bytes at most; a longer first one would run into the second, a longer second one
// past the end. The code is little-endian whatever order the file has.
Record goods_record(std::int32_t code, std::string_view name, std::string_view other)
{
    Record record(24, std::byte {' '});
    store_little<std::int32_t>(record.data(), code);
    std::ranges::copy(std::as_bytes(std::span(name)), &record[4]);
    std::ranges::copy(std::as_bytes(std::span(other)), &record[14]);
    return record;
}

class Goods : public RecordFiles {
protected:
    // Starts from a new dictionary, so a test can call it once for each folder it works in. The
    // path has no extension; the data and the index add .dad and .dax to it.
    void make(const std::string& folder, bool big_endian = false)
    {
        dictionary = {};
        path = folder + "/A1";
        ASSERT_EQ(SRCreateResFile(folder + "/goods.vdic", 0, 0, store_flag::create_swapped), 0);
        ASSERT_EQ(DBOpenDic(dictionary, nullptr, folder + "/goods.vdic", nullptr,
                      store_flag::write | store_flag::swapped),
            0);
        ASSERT_EQ(DBWriteFDictEntry(dictionary, number, goods(big_endian)), 0);
        ASSERT_EQ(flush_store(dictionary.store), 0);
        ASSERT_EQ(DSCreate(dictionary, number, path, 0, 0), 0);
    }
    void open(DBRecordFile& file, const DBDictionary& from, const std::string& folder)
    {
        ASSERT_EQ(DSOpen(file, from, number, folder + "/A1", file_mode::read_write), 0);
    }

    static constexpr Code number = id("TBGO");
    DBDictionary dictionary;
    std::string path;
};

}

// Does the same work in a container and in a folder that was taken from it, then lets the other
// reader check the result. An empty answer from the judge means that it has nothing to object to.
TEST_F(RecordFiles, of_earlier_archives_are_read_and_changed)
{
    const std::string archive = scratch / "archive.NORV";
    const std::string folder = scratch / "taken";
    ASSERT_EQ(judge("sample " + archive + " --shape 1"), "");
    const struct {
        Code number;
        const char* name;
    } files[] = {{id("TBAI"), "hopl"}, {id("DBCF"), "hopl001"}, {id("DBCF"), "hopl002"}};
    // Taken before the loop changes the archive, so both places start with the same records.
    ASSERT_EQ(judge("take " + archive + ' ' + folder), "");
    for (const std::string& place : {archive, folder}) {
        SCOPED_TRACE(place);
        const std::string before = judge("records " + place);
        GFASubVolume volume;
        // The result tells the two kinds apart: 1 for a container, 0 for a plain folder, which is
        // what the comparison yields as a number.
        ASSERT_EQ(DBOpenVolume(volume, place, cluster_flag::sync_by_call), place == archive);
        DBDictionary dictionary;
        ASSERT_EQ(
            DBOpenDic(dictionary, &volume, "DShopl.vdic", &volume, store_flag::read | store_flag::swapped),
            0);
        EXPECT_EQ(record_files_of(dictionary).size(), 4);
        std::vector<Records> models;
        for (const auto& [number, name] : files) {
            SCOPED_TRACE(name);
            DBRecordFile file;
            if (place == folder) {
                // In the folder the index has to be made before the file can be opened with it,
                // and rebuild_indexes fills it afterwards. In the container the indexes are used
                // as they come, so their order is tested too.
                ASSERT_EQ(DSCreateIndex(dictionary, number, name), 0);
            }
            ASSERT_EQ(DSOpen(file, dictionary, number, name, file_mode::read_write), 0);
            if (place == folder)
                rebuild_indexes(file);
            models.push_back(records_in(file));
            // Each of the 300 slots is either live or in the chain of free ones; a slot missing
            // from both would make the sum too small.
            EXPECT_EQ(models.back().size() + DBCheckDeletedChain(file), 300);
            expect_keys_of(file, models.back());
            change(file, models.back(), 400);
            ASSERT_EQ(DSClose(file), 0);
        }
        // Closed before the judge looks, since it reads the place by itself and not through this
        // volume.
        ASSERT_EQ(DBCloseVolume(volume), 0);
        EXPECT_EQ(judge("check " + place), "");
        // Guards against changes that went nowhere: an untouched place would pass the check just
        // as well.
        EXPECT_NE(judge("records " + place), before);

        ASSERT_EQ(DBOpenVolume(volume, place, cluster_flag::read_only), place == archive);
        for (std::size_t i = 0; i < std::size(files); ++i) {
            DBRecordFile file;
            ASSERT_EQ(DSOpen(file, dictionary, files[i].number, files[i].name, file_mode::read), 0);
            EXPECT_TRUE(records_in(file) == models[i]);
            EXPECT_EQ(DSClose(file), 0);
        }
        EXPECT_EQ(DBCloseVolume(volume), 0);
    }
}

// Pins the bytes on disk in both byte orders: a header of 26 bytes, then slots of 28, made of a
// tag of 4 and the record of 24.
TEST_F(Goods, lie_where_their_layout_says)
{
    for (const bool big_endian : {false, true}) {
        const Scratch desk;
        make(desk.folder, big_endian);
        EXPECT_EQ(std::filesystem::file_size(path + ".dad"), 26);
        EXPECT_TRUE(std::filesystem::exists(path + ".dax"));
        DBRecordFile file;
        open(file, dictionary, desk.folder);
        for (int code = 1; code <= 5; ++code)
            ASSERT_EQ(DSPutRecord(file, 0, goods_record(code, "Vite", "Dado")), 0);
        EXPECT_EQ(DSDelRecord(file, 3), 0);
        EXPECT_EQ(DSDelRecord(file, 5), 0);
        // The slot freed last is used first: 3 and then 5 were deleted, so 5 comes back before 3,
        // and with none left the file grows to 6.
        for (const int slot : {5, 3, 6}) {
            ASSERT_EQ(DSPutRecord(file, 0, goods_record(10 + slot, "Asse", "Asse")), 0);
            EXPECT_EQ(DBRecordID(file), slot);
        }
        // The number just after the last slot is accepted and lengthens the file.
        EXPECT_EQ(DSPutRecord(file, 7, goods_record(258, "Chiodo", "")), 0);
        ASSERT_EQ(DSClose(file), 0);
        std::vector<std::byte> content;
        ASSERT_GE(read_file(path + ".dad", content), 0);
        EXPECT_EQ(content.size(), 26 + 7 * 28);
        const std::byte* last = &content[26 + 6 * 28];
        // 258 is 01 02 in hexadecimal, so a wrong byte order can't pass unseen. In the big-endian
        // file tag and code are read as one number of 8 bytes, which is 258 only if the tag of a
        // record in use is 0.
        EXPECT_EQ(
            big_endian ? load_big<std::int64_t>(last) : std::int64_t {load_little<std::int32_t>(last + 4)},
            258);
        EXPECT_EQ(judge("check " + path + ".dax"), "");
    }
}

// Two threads raise and lower one count 10,000 times each; a step lost between them would leave it
// off 0. The other count is entered once and not left, so its 1 shows that the two are kept apart.
TEST(RecordMonitor, counts_the_reads_of_all_threads)
{
    DSInitializeNewGetRecord_monitor();
    DSEnterNewGetRecord_monitor();
    const auto read = [] {
        for (int i = 0; i < 10'000; ++i) {
            DBEnterNewGetRecord_monitor();
            DBLeaveNewGetRecord_monitor();
        }
    };
    std::thread other(read);
    read();
    other.join();
    EXPECT_EQ(DSReadDBGetRecord_monitor(), 0);
    EXPECT_EQ(DSReadDSGetRecord_monitor(), 1);
}

TEST_F(Goods, are_found_by_their_keys)
{
    make(scratch.folder);
    DBRecordFile file;
    open(file, dictionary, scratch.folder);
    Record record = goods_record(0, "", "");
    for (const int code : {300, 2, -7, 258})
        ASSERT_EQ(DSPutRecord(file, 0, goods_record(code, "Vite " + std::to_string(code), "Dado")), 0);
    EntryBytes entry {};
    // The remaining two bytes are 0, so this is 258 in little-endian order: 2 + 1 * 256.
    const std::array<std::byte, 4> code {std::byte {2}, std::byte {1}};
    ASSERT_EQ(DBBuildKeyEntry(file, entry, 1, {{reinterpret_cast<const char*>(code.data()), 4}}), 0);
    // Inside an entry the key starts at byte 12 and lies big-endian. With turns_key the search
    // hands it back in the order of the record, as the check after it shows.
    EXPECT_EQ(load_big<std::int32_t>(&entry[12]), 258);
    ASSERT_EQ(DSGetRecord(file, record, id("code"), key_step::find | key_step::turns_key, entry), 0);
    EXPECT_EQ(record, goods_record(258, "Vite 258", "Dado"));
    EXPECT_EQ(load_little<std::int32_t>(&entry[12]), 258);
    // Built for othe but found through name, as both keys share the second index. No entry equals
    // "Vite 3", so locate stops at the next one, "Vite 300".
    ASSERT_EQ(DBBuildPartialKeyEntry(file, entry, id("othe"), "Vite 3"), 0);
    ASSERT_GE(DSGetRecord(file, record, 2, key_step::locate, entry), 0);
    EXPECT_EQ(record, goods_record(300, "Vite 300", "Dado"));
    // Positions count from 0 and numbers sort with their sign: -7, 2, 258, 300, so position 2 is
    // 258. As text, -7 and 300 would sort otherwise.
    ASSERT_EQ(DSGetRecord(file, record, 1, key_step::nth, entry, 2), 0);
    EXPECT_EQ(record, goods_record(258, "Vite 258", "Dado"));
    // There are three keys but two indexes, and the number here means an index, counted from 1.
    EXPECT_EQ(DSGetRecord(file, record, 3, key_step::first, entry), bad_argument);
    DSInfo info;
    EXPECT_EQ(DSGetInfo(file, info, 2), 0);
    EXPECT_EQ(info.entries, 8);
    EXPECT_EQ(DSGetInfo(file, info, 0), bad_argument);
    EXPECT_EQ(info.record_length, 24);

    // A code that is taken: the record stays, and the file says that its keys have to be made anew.
    EXPECT_EQ(DSPutRecord(file, 0, goods_record(2, "Altra", "")), volume_error::double_key);
    ASSERT_EQ(DSClose(file), 0);
    open(file, dictionary, scratch.folder);
    EXPECT_EQ(DBGetBaseTagFlags(file, record_flag::changed), 1);
    EXPECT_EQ(records_in(file).size(), 5);
    // The refused record lies in slot 5 with a code that slot 2 has already. It must go before the
    // rebuilding, which would otherwise meet the same double key.
    ASSERT_EQ(DSDelRecord(file, 5), 0);
    rebuild_indexes(file);
    ASSERT_EQ(DSClose(file), 0);
    open(file, dictionary, scratch.folder);
    EXPECT_EQ(DBGetBaseTagFlags(file, record_flag::changed), 0);
    expect_keys_of(file, records_in(file));

    // Closed, then open without its indexes.
    ASSERT_EQ(DSClose(file), 0);
    EXPECT_EQ(DSPutRecord(file, 1, record), bad_argument);
    EXPECT_EQ(DBGetFree(file), bad_argument);
    ASSERT_EQ(DBOpenFile(file, dictionary, number, path, file_mode::read), 0);
    EXPECT_EQ(DSGetRecord(file, record, 1, key_step::first, entry), bad_argument);
    EXPECT_EQ(DSGetInfo(file, info, 1), bad_argument);
}

TEST_F(Goods, lose_no_record_to_a_damaged_chain_of_free_ones)
{
    for (const std::int32_t wrong : {0, 2, 99, -5}) {  // in use, itself, outside
        SCOPED_TRACE(wrong);
        const Scratch desk;
        make(desk.folder);
        DBRecordFile file;
        open(file, dictionary, desk.folder);
        for (int code = 1; code <= 3; ++code)
            ASSERT_EQ(DSPutRecord(file, 0, goods_record(code, "", "")), 0);
        ASSERT_EQ(DSDelRecord(file, 2), 0);
        ASSERT_EQ(DSClose(file), 0);
        std::fstream raw(path + ".dad", std::ios::in | std::ios::out | std::ios::binary);
        // Overwrites the tag of slot 2, behind the header and one slot of 28 bytes. In a free slot
        // the tag links to the next free one.
        raw.seekp(26 + 28).write(reinterpret_cast<const char*>(&wrong), 4);
        raw.close();
        open(file, dictionary, desk.folder);
        const Result put = DSPutRecord(file, 0, goods_record(4, "", ""));
        // The first call reports the loss and writes nothing; the chain is then given up, so the
        // second call takes the new slot 4.
        EXPECT_EQ(put, record_error::free_slots_lost);
        EXPECT_EQ(DSPutRecord(file, 0, goods_record(4, "", "")), 0);
        EXPECT_EQ(DBRecordID(file), 4);
        EXPECT_EQ(gather_free_slots(file), 0);
        // A tag of 0 makes slot 2 look in use, so gathering finds nothing to free. Under the other
        // three values it is known as free again.
        EXPECT_EQ(DBCheckDeletedChain(file), wrong == 0 ? 0 : 1);
        EXPECT_EQ(DSClose(file), 0);
    }
}

TEST_F(Goods, survive_a_power_cut)
{
    const Scratch desk;
    make(desk.folder);
    std::vector<Records> states;
    // Starts after make, so the cuts fall within the rounds below and not in the creation of the
    // files.
    PowerCut power(desk.folder);
    DBRecordFile file;
    for (int round = 0; round < 3; ++round) {
        open(file, dictionary, desk.folder);
        for (int i = 0; i < 3; ++i)
            ASSERT_EQ(DSPutRecord(file, 0, goods_record(1 + round * 10 + i, "Vite", "Dado")), 0);
        // Deletes slots 1, 2 and 1 in turn. The next round's first record fills the gap, so each
        // round reuses a slot, adds new ones and overwrites slot 3.
        ASSERT_EQ(DSDelRecord(file, 1 + round % 2), 0);
        ASSERT_EQ(DSPutRecord(file, 3, goods_record(100 + round, "Asse", "")), 0);
        states.push_back(records_in(file));
        ASSERT_EQ(DSClose(file), 0);
        power.mark();
    }
    // The recording ends here; opening and rebuilding the states left behind must not be recorded
    // in turn.
    install_file_system(nullptr);
    int cuts = 0;
    power.visit([&](const std::filesystem::path& left, int marks) {
        SCOPED_TRACE(++cuts);
        DBRecordFile found;
        const Result opened
            = DSOpen(found, dictionary, number, (left / "A1").string(), file_mode::read_write);
        ASSERT_EQ(opened, 0);
        const Records records = records_in(found);
        // A file marked as changed has indexes that may lag behind its records, so they are
        // rebuilt before the keys are compared.
        if (DBGetBaseTagFlags(found, record_flag::changed) != 0) {
            rebuild_indexes(found);
        } else if (marks > 0) {
            // After a mark the file holds that round or, if the next was under way, the next one
            // complete. With marks at 1 this allows states 0 and 1; after the third there is no
            // next.
            EXPECT_TRUE(records == states[marks - 1] || (marks < 3 && records == states[marks]));
        }
        expect_keys_of(found, records);
        EXPECT_EQ(DSClose(found), 0);
    });
    EXPECT_GT(cuts, 50);
}

// Runs the same work again and again, each time with a later call failing, until a run gets
// through without meeting its failure.
TEST_F(Goods, lose_nothing_unsaid_when_a_call_fails)
{
    for (int which = 0;; ++which) {
        SCOPED_TRACE(which);
        const Scratch desk;
        make(desk.folder);
        Records model;
        DBRecordFile file;
        // Stays set once any call has reported an error. Silence is a promise: the records must
        // then equal the model, and the file must not be marked as changed.
        bool said = false;
        bool failed = false;
        {
            FailingCall failing(which, EIO);
            const auto note = [&](Result result) {
                said |= !result.ok();
                return result.ok();
            };
            if (note(DSOpen(file, dictionary, number, path, file_mode::read_write))) {
                for (int code = 1; code <= 4; ++code)
                    if (note(DSPutRecord(file, 0, goods_record(code, "Vite", "Dado"))))
                        model[DBRecordID(file)] = goods_record(code, "Vite", "Dado");
                note(DSDelRecord(file, 2));
                // Taken from the model even if the deletion failed, because slot 2 may then hold
                // the record or not. The comparison below asks only for the records that were
                // confirmed.
                model.erase(2);
                note(DSClose(file));
            }
            // Asked before the block ends, which also takes the failing call away, so the file is
            // opened again under normal conditions.
            failed = failing.failed();
        }
        ASSERT_EQ(DSOpen(file, dictionary, number, path, file_mode::read_write), 0);
        const Records found = records_in(file);
        if (!said) {
            EXPECT_TRUE(found == model);
            EXPECT_EQ(DBGetBaseTagFlags(file, record_flag::changed), 0);
        }
        for (const auto& [slot, record] : model)
            EXPECT_TRUE(found.contains(slot) && found.at(slot) == record) << slot;
        if (DBGetBaseTagFlags(file, record_flag::changed) != 0)
            rebuild_indexes(file);
        expect_keys_of(file, found);
        ASSERT_EQ(DSClose(file), 0);
        if (!failed)
            break;
    }
}

TEST_F(RecordFiles, bad_dictionaries_are_refused)
{
    const std::string path = scratch / "bad.vdic";
    DBDictionary dictionary;
    ASSERT_EQ(SRCreateResFile(path, 0, 0, 0), 0);
    ASSERT_EQ(DBOpenDic(dictionary, nullptr, path, nullptr, store_flag::write), 0);
    ASSERT_EQ(DBWriteFDictEntry(dictionary, 1, goods(false)), 0);
    std::span<const std::byte> stored;
    ASSERT_EQ(SRLoadResource(dictionary.store, id("fdic"), 1, stored), 0);
    // A copy, since the span only points to bytes that belong to the store, and the loop writes to
    // that store.
    const Record good(stored.begin(), stored.end());
    int refused = 0;
    for (int i = 0; i < 20'000; ++i) {
        Record bad = good;
        for (int j = 0; j < 1 + i % 3; ++j)
            bad[random() % bad.size()] = static_cast<std::byte>(random());
        // The remainder is always smaller than the size, so every tenth definition is truly cut
        // short, at times down to nothing.
        if (i % 10 == 0)
            bad.resize(random() % bad.size());
        ASSERT_EQ(SRAddResource(dictionary.store, id("fdic"), 2, bad), 0);
        FDictEntry entry;
        if (!DBLoadFDictEntry(dictionary, 2, entry).ok()) {
            ++refused;
            continue;
        }
        // What is accepted must also be usable: turning the items and reading the key segments has
        // to stay within the stated length.
        Record record(static_cast<std::size_t>(entry.length));
        FlipCard({entry.items, record}, FlipMode::numbers);
        for (const DBKey& key : entry.keys)
            for (const DBKey::Segment& segment : key.segments)
                ASSERT_LE(segment.offset + segment.length, entry.length);
    }
    // Keeps the test from passing with a loader that accepts whatever it is given.
    EXPECT_GT(refused, 1000);
}
