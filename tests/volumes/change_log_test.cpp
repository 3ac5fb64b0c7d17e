// Logs are held against the reader of another hand, and cut off at every moment; what they tell is done
// again.
#include "kt4/volumes/data_store.h"
#include "tests/files/power_cut.h"
#include "tests/volumes/judge.h"

#include <gtest/gtest.h>

#include <random>
#include <sstream>

namespace {

// Only a view: the text must outlive the call that gets it, as a temporary in the same expression
// does.
std::span<const std::byte> bytes(std::string_view text)
{
    return std::as_bytes(std::span(text));
}

// The data of all entries but those of repairs.
std::vector<std::string> told_by(Kt2Log& log)
{
    std::vector<std::string> told;
    // A fresh place stands before the first entry, so the first step leads to it.
    Kt2LogPos place;
    while (Kt2LogNextEntry(log, place) == 0) {
        if (place.header.operation == log_operation::repaired)
            continue;
        EXPECT_EQ(Kt2LogLoadEntry(log, place, 0, load_entry::data), 0);
        told.emplace_back(reinterpret_cast<const char*>(place.data.data()), place.data.size());
    }
    // A walk that ran out of entries leaves the offset at -1.
    EXPECT_EQ(place.offset, -1);
    return told;
}

// Only reading fails here. Writing, truncating and syncing succeed, so a repair that took the read
// error for the end of the log could cut it off unhindered, and the test would notice.
class UnreadableFile : public OpenFile {
public:
    Result read_at(std::span<std::byte>, std::int64_t) override { return file_error::input_output; }
    Result write_at(std::span<const std::byte>, std::int64_t) override { return 0; }
    // More than the 104 at which the log is said to end, so there is something behind it that a
    // repair has to read.
    std::int64_t length() override { return 5000; }
    Result truncate(std::int64_t) override { return 0; }
    Result sync() override { return 0; }
};

}

TEST(ChangeLog, lies_as_its_layout_says)
{
    const Scratch scratch;
    const std::string path = scratch / "changes.log";
    ASSERT_EQ(Kt2LogCreate(path, id("FILS"), "Archivio di prova", 0, 0), 0);
    EXPECT_EQ(Kt2LogCreate(path, id("FILS"), "", 0, 0), file_error::exists);
    // 140 is 104 + 36: the head, and as much again as an entry takes beside its data.
    EXPECT_EQ(std::filesystem::file_size(path), 140);
    EXPECT_EQ(judge("log " + path), "");
    Kt2Log log;
    ASSERT_EQ(Kt2LogOpen(log, path), 0);
    // The two parts become one piece of data without anything between them: 12 + 9 = 21 bytes.
    EXPECT_EQ(Kt2LogAddEntry(log, id("FILS"), 7, 64, {bytes("twelve bytes"), bytes("and eight")}), 0);
    EXPECT_EQ(Kt2LogAddEntry(log, id("FILS"), 7, 14), log_error::bad_entry);
    std::int32_t transaction = 0;
    ASSERT_EQ(Kt2LogStartTransaction(log, id("FILS"), transaction), 0);
    // A transaction is known by the offset of its first entry: behind the head of 104 and the
    // first entry of 36 + 21, which is 161. The refused entry before it took no room.
    EXPECT_EQ(transaction, 104 + 36 + 21);
    ASSERT_EQ(Kt2LogAddEntryEx(log, id("FILS"), 0, log_operation::volume_opened, -43), 0);
    ASSERT_EQ(Kt2LogCommitTransaction(log, transaction), 0);
    Kt2LogPos place;
    // From here the walk goes backwards, so the operations come in reverse: commit 1, volume
    // opened 12, start 0, and the 64 added first.
    Kt2LogLastEntry(place);
    for (const int operation : {1, 12, 0, 64}) {
        ASSERT_EQ(Kt2LogPrevEntry(log, place), 0);
        EXPECT_EQ(place.header.operation, operation);
    }
    EXPECT_EQ(Kt2LogPrevEntry(log, place), no_entry_before);
    std::vector<LoggedTransaction> transactions;
    // The log has no checkpoint, so the search runs back to its beginning, and the transactions it
    // met on the way are still handed over.
    EXPECT_EQ(Kt2LogRetrieveLastCheckPoint(log, place, 5, &transactions), no_entry_before);
    ASSERT_EQ(transactions.size(), 1);
    EXPECT_TRUE(transactions[0].committed && transactions[0].start == transaction);
    LogStatistics statistics;
    ASSERT_EQ(Kt2LogComputeStats(log, statistics), 0);
    EXPECT_EQ(statistics.entries, 4);
    EXPECT_EQ(statistics.longest_data, 21);
    // A second commit of the same transaction is written without complaint. Only the search, which
    // has to pair the marks, reports it.
    ASSERT_EQ(Kt2LogCommitTransaction(log, transaction), 0);
    EXPECT_EQ(Kt2LogRetrieveLastCheckPoint(log, place, 5, &transactions), log_error::marked_twice);
    ASSERT_EQ(Kt2LogClose(log), 0);

    // Another hand reads the same, and what it writes is read here.
    const std::string lines = judge("log " + path);
    // The line gives the offset, the operation, the number 7 passed when adding, the file's id and
    // the 21 bytes of data in hex, both parts joined.
    EXPECT_TRUE(lines.starts_with("104\t64\t7\tFILS\t0\t7477656c7665206279746573616e64206569676874\n"))
        << lines;
    EXPECT_NE(lines.find("\t12\t0\tFILS\t"), std::string::npos) << lines;
    std::ofstream(scratch / "lines") << lines;
    // The way back: the other program makes a log from its own lines, and this reader must find
    // the same 21 bytes in it.
    ASSERT_EQ(judge("log-from " + (scratch / "lines") + ' ' + (scratch / "other.log")), "");
    ASSERT_EQ(Kt2LogOpen(log, scratch / "other.log"), 0);
    ASSERT_EQ(Kt2LogNextEntry(log, place = {}), 0);
    EXPECT_EQ(Kt2LogLoadEntry(log, place, 0, load_entry::data), 0);
    EXPECT_EQ(place.data.size(), 21);
    ASSERT_EQ(Kt2LogClose(log), 0);
    EXPECT_EQ(judge("log " + (scratch / "other.log")), lines);
}

TEST(ChangeLog, keeps_every_finished_entry_through_a_power_cut)
{
    const Scratch desk;
    const std::string path = desk / "changes.log";
    ASSERT_EQ(Kt2LogCreate(path, id("FILS"), "", 0, 0), 0);
    PowerCut power(desk.folder);
    Kt2Log log;
    std::vector<std::string> added;
    // The second round opens a log that was closed properly, so cuts also fall into closing and
    // reopening.
    for (int round = 0; round < 2; ++round) {
        ASSERT_EQ(Kt2LogOpen(log, path), 0);
        for (int i = 0; i < 3; ++i) {
            // Entries that hold others, as a record might.
            added.push_back("#ENT" + std::string(static_cast<std::size_t>(i) * 700, 'x') + "#STP");
            ASSERT_EQ(Kt2LogAddEntry(log, id("FILS"), 0, 64, {bytes(added.back())}), 0);
            // Set once the entry was reported as added. From here on a power cut may no longer
            // lose it.
            power.mark();
        }
        ASSERT_EQ(Kt2LogClose(log), 0);
    }
    // Back to the ordinary file system before the states left by the cuts are opened and repaired.
    install_file_system(nullptr);
    int cuts = 0;
    power.visit([&](const std::filesystem::path& left, int marks) {
        SCOPED_TRACE(++cuts);
        const std::string found = left / "changes.log";
        // Opening may answer above 0, as it does for a log that needs repair, so only negative
        // answers are failures.
        ASSERT_GE(Kt2LogOpen(log, found), 0);
        ASSERT_EQ(Kt2LogRepair(log), 0);
        std::vector<std::string> told = told_by(log);
        // Whatever was marked must be there. One entry more is allowed, because it may be whole on
        // disk before its mark was set: with 2 marks, 2 or 3 entries are right.
        ASSERT_GE(std::ssize(told), marks);
        ASSERT_LE(std::ssize(told), marks + 1);
        // What is found must be the first entries in their order, with no gap and no half entry.
        EXPECT_TRUE(std::ranges::equal(told, std::span(added).first(told.size())));
        // A repaired log must also take new entries, and these must be found behind the old ones
        // after reopening.
        ASSERT_EQ(Kt2LogAddEntry(log, id("FILS"), 0, 64, {bytes("later")}), 0);
        ASSERT_EQ(Kt2LogClose(log), 0);
        ASSERT_EQ(Kt2LogOpen(log, found), 0);
        told.emplace_back("later");
        EXPECT_EQ(told_by(log), told);
        ASSERT_EQ(Kt2LogClose(log), 0);
    });
    EXPECT_GT(cuts, 20);
}

TEST(ChangeLog, is_not_cut_off_where_it_cannot_be_read)
{
    Kt2Log log;
    log.file = std::make_unique<UnreadableFile>();
    log.end = 104;  // as the head says until the log is closed
    log.needs_repair = true;
    EXPECT_EQ(Kt2LogRepair(log), file_error::input_output);
    // The mark has to stay, so that a later attempt still knows there is something to repair.
    EXPECT_TRUE(log.needs_repair);
}

TEST(ChangeLog, survives_calls_that_fail)
{
    // Lets call 0 fail, then call 1, and so on, each time with a new log, and ends with the first
    // round in which no call was left to fail.
    for (int which = 0;; ++which) {
        SCOPED_TRACE(which);
        const Scratch desk;
        const std::string path = desk / "changes.log";
        ASSERT_EQ(Kt2LogCreate(path, id("FILS"), "", 0, 0), 0);
        Kt2Log log;
        std::vector<std::string> added;
        bool said = false;
        bool failed = false;
        {
            FailingCall failing(which, ENOSPC);
            said = !Kt2LogOpen(log, path).ok();
            // Goes on after a failure: an entry that is then reported as added must really be in
            // the log.
            for (const std::string text : {"one", "two", "three"}) {
                if (Kt2LogAddEntry(log, id("FILS"), 0, 64, {bytes(text)}).ok())
                    added.push_back(text);
                else
                    said = true;
            }
            said |= !Kt2LogClose(log).ok();
            // Asked before the block ends, because the object that counts the calls goes with it.
            failed = failing.failed();
        }
        // Holds in both directions: no failure is kept quiet, and none is reported where nothing
        // failed.
        EXPECT_EQ(said, failed);
        ASSERT_GE(Kt2LogOpen(log, path), 0);
        ASSERT_EQ(Kt2LogRepair(log), 0);
        const std::vector<std::string> told = told_by(log);
        // Only entries reported as added are demanded. One whose adding failed may be there or
        // not.
        for (const std::string& text : added)
            EXPECT_NE(std::ranges::find(told, text), told.end()) << text;
        EXPECT_EQ(Kt2LogClose(log), 0);
        if (!failed)
            break;
    }
}

// A container returns to its last checkpoint; the log brings what came after it.
TEST(ChangeLog, brings_a_container_up_to_date)
{
    ASSERT_GE(XJStart(), 0);
    const Scratch scratch;
    const std::string archive = scratch / "archive.NORV";
    const std::string crashed = scratch / "crashed.NORV";
    ASSERT_EQ(judge("sample " + archive), "");
    ASSERT_EQ(Kt2LogCreate(scratch / "changes.log", id("FILS"), "", 0, 0), 0);
    Kt2Log log;
    ASSERT_EQ(Kt2LogOpen(log, scratch / "changes.log"), 0);
    ASSERT_EQ(DSStart(&log), 0);
    GFASubVolume volume;
    DBDictionary dictionary;
    DBRecordFile file;
    const auto open = [&](const std::string& path) {
        // The answer 1 says that the volume is a container and not a folder.
        ASSERT_EQ(DBOpenVolume(volume, path, cluster_flag::sync_by_call), 1);
        ASSERT_EQ(
            DBOpenDic(dictionary, &volume, "DShopl.vdic", &volume, store_flag::read | store_flag::swapped),
            0);
        ASSERT_EQ(DSOpen(file, dictionary, id("DBCF"), "hopl001", file_mode::read_write), 0);
        DSIdentify(file, 1, 2);
    };
    std::mt19937 random {3};
    // Counts on through both calls of change, so that no two records written get the same number.
    std::int32_t last = 5000;
    const auto change = [&] {
        std::vector<std::byte> record(static_cast<std::size_t>(file.entry.length));
        for (int i = 0; i < 200; ++i) {
            // Slots 1 to 300 are drawn, and those without a record are passed over, so fewer than
            // 200 changes may be made.
            const auto slot = static_cast<std::int32_t>(random() % 300 + 1);
            if (DBGetRecord(file, slot, record) != 0)
                continue;
            store_little<std::int32_t>(record.data(), ++last);
            // With i % 3, 0 deletes the record, 1 puts it with slot 0, which is never drawn, and 2
            // writes it back to its own slot.
            const Result changed
                = i % 3 == 0 ? DSDelRecord(file, slot) : DSPutRecord(file, i % 3 == 1 ? 0 : slot, record);
            ASSERT_EQ(changed, 0) << i;
        }
    };
    open(archive);
    change();
    ASSERT_EQ(DSCheckPointVolume(&volume), 0);
    std::filesystem::copy_file(archive, crashed);  // as it is after a crash: at the last checkpoint
    // The copy knows nothing of these changes, so it can get them from the log alone.
    change();
    ASSERT_EQ(DSClose(file), 0);
    ASSERT_EQ(DBCloseVolume(volume), 0);
    const std::string wanted = judge("records " + archive);

    open(crashed);
    EXPECT_EQ(DSEnableLog(), -1);  // once too often: the log must not grow while it is read
    // Reaching the end of the log is how a complete replay ends, so this answer means success.
    EXPECT_EQ(DSReplayFromLog(), no_entry_after);
    ASSERT_EQ(DSClose(file), 0);
    ASSERT_EQ(DBCloseVolume(volume), 0);
    EXPECT_TRUE(judge("records " + crashed) == wanted);
    EXPECT_EQ(judge("check " + crashed), "");
    // DSStart was given the address of the log, so this comes before the log is closed.
    ASSERT_EQ(DSEnd(), 0);
    ASSERT_EQ(Kt2LogClose(log), 0);
}

TEST(ChangeLog, is_read_and_repaired_whatever_lies_in_it)
{
    const Scratch scratch;
    const std::string path = scratch / "changes.log";
    ASSERT_EQ(Kt2LogCreate(path, id("FILS"), "", 0, 0), 0);
    Kt2Log log;
    ASSERT_EQ(Kt2LogOpen(log, path), 0);
    // The data is 0, 7, 14 and so on up to 273 bytes long, so an entry without data is among them.
    for (int i = 0; i < 40; ++i)
        ASSERT_GE(
            Kt2LogAddEntry(log, id("DBCF"), 0, log_operation::new_record, {bytes(std::string(i * 7, 'a'))}),
            0);
    ASSERT_EQ(Kt2LogClose(log), 0);
    std::vector<std::byte> whole;
    ASSERT_GE(read_file(path, whole), 0);
    std::mt19937 random {17};
    int readable = 0;
    for (int round = 0; round < 400; ++round) {
        SCOPED_TRACE(round);
        std::vector<std::byte> changed = whole;
        // The limit is drawn anew at each pass, which gives one to four blows. Two of three fall
        // into the first 200 bytes, where the head and the first entries lie, since random blows
        // over the whole file would seldom hit the head.
        for (unsigned blows = 0; blows <= random() % 4; ++blows)
            changed[random() % 3 ? random() % 200 : random() % changed.size()]
                = static_cast<std::byte>(random());
        if (round % 8 == 0)
            changed.resize(random() % changed.size());
        ASSERT_GE(replace_file(path, changed), 0);
        const Result opened = Kt2LogOpen(log, path);
        if (!opened.ok())
            continue;
        LogStatistics statistics;
        ignore(Kt2LogComputeStats(log, statistics), "any answer is good");
        Kt2LogPos place;
        // The log had 40 entries. The limit of 100 ends the round even if damage keeps the walk
        // from coming to an end.
        for (int i = 0; i < 100 && Kt2LogNextEntry(log, place) == 0; ++i)
            readable += Kt2LogLoadEntry(log, place, 0, load_entry::data).ok();
        if (opened == 1)
            ignore(Kt2LogRepair(log), "any answer is good");
        ignore(Kt2LogClose(log), "any answer is good");
    }
    // Makes sure that the damage left enough to read. If opening refused nearly every round, the
    // test would pass without trying much.
    EXPECT_GT(readable, 1000);
}
