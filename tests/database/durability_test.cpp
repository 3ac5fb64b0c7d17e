// What is left of a program that never closed its archive, and what is said to whoever opens a file that
// can't be opened.
#include "company.h"

#include "database/company_file.h"
#include "database/damaged_copy.h"
#include "database/sqlite.h"

#include <csignal>
#include <fstream>
#include <random>
#include <sqlite3.h>
#include <sys/wait.h>

// Breaks archives on purpose and checks what can still be read, counted and saved afterwards.
// Programs that never close are played by child processes that end without cleaning up; the parent
// then opens the same file. Damage is done by overwriting bytes or by changing tables directly
// through SQLite while the archive is closed. Each test works in a scratch folder of its own, and
// it has to unload the company before the file is touched from outside or another archive is
// entered.
static constexpr Code customers = id("DBCF");

// Runs in a child process, so that its end is that of a real program; answers what it returned.
template <class Work> static int in_child(const Work& work)
{
    const pid_t child = fork();
    // _exit runs no destructors and no exit handlers, so the archive stays as it was at that
    // moment. A plain return would go on with the parent's tests in the child.
    if (child == 0)
        _exit(work());
    int status = 0;
    waitpid(child, &status, 0);
    // An exit status holds 8 bits, so work should answer 0 to 255. A child ended by a signal gives
    // -1, which no work can return.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

TEST(Durability, numbers_and_counts_are_right_after_a_program_that_never_closed)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    // The answers 1, 2 and 3 tell the parent which step failed, since a failed expectation in the
    // child would not reach it.
    const int left = in_child([&] {
        if (!enter(path).ok())
            return 1;
        for (int i = 1; i <= 5; ++i)
            if (ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")) != i)
                return 2;
        return ZRTDeleteRecordFromRecID(customers, 5).ok() ? 0 : 3;
    });
    ASSERT_EQ(left, 0);
    ASSERT_GT(enter(path), 0);
    RawRecord status(14);
    ASSERT_EQ(ZRTGetDBStatus(customers, 0, status), 0);
    // Five were added and one deleted, so 4 are left.
    EXPECT_EQ(load_little<std::int32_t>(status.data() + 4), 4);
    // The number 5 was used and deleted, and it must not be given again although no customer has
    // it now.
    EXPECT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00006", "x")), 6);
    ZRTServerUnloadCompany(0, 0);
}

TEST(Durability, cards_are_counted_right_over_several_programs_that_never_closed)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    // Three programs add two customers each, and the last one also deletes number 2. The count
    // must be 6 - 1 = 5, although none of them closed the archive.
    for (const int first : {1, 3, 5}) {
        const int left = in_child([&] {
            if (!enter(path).ok())
                return 1;
            for (const int i : {first, first + 1})
                if (ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")) != i)
                    return 2;
            // The first two programs stop at the left side and delete nothing.
            return first < 5 || ZRTDeleteRecordFromRecID(customers, 2).ok() ? 0 : 3;
        });
        ASSERT_EQ(left, 0);
    }
    ASSERT_GT(enter(path), 0);
    RawRecord status(14);
    ASSERT_EQ(ZRTGetDBStatus(customers, 0, status), 0);
    EXPECT_EQ(load_little<std::int32_t>(status.data() + 4), 5);
    ZRTServerUnloadCompany(0, 0);
}

// Its first pages go to the log before its end, and some of them come there again.
TEST(Durability, what_is_too_large_for_memory_is_whole_after_a_program_that_never_closed)
{
    constexpr int many = 5'000;
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    const int left = in_child([&] {
        if (!enter(path).ok())
            return 1;
        // One transaction holds all 5,000 customers. At 2176 bytes a record that is nearly 11
        // million bytes, all waiting for one commit.
        Transaction all;
        for (int i = 1; i <= many; ++i)
            if (ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")) != i)
                return 2;
        // Changes the very first record again at the end, after thousands of others have been
        // written.
        const bool is_changed = ZRTPutRecordFromRecID(customers, 1, customer("C00001", "changed")) == 1;
        // The commit comes before the program vanishes, so everything has to be there afterwards.
        return is_changed && all.commit().ok() ? 0 : 3;
    });
    ASSERT_EQ(left, 0);
    ASSERT_GT(enter(path), 0);
    // The last customer is found by its code and the first by its new name, so both ends of the
    // transaction and two keys are checked.
    EXPECT_EQ(ZRTKey2RecID(customers, 1, key_bytes(numbered('C', many))), many);
    EXPECT_EQ(ZRTKey2RecID(customers, 2, key_bytes("changed")), 1);
    ZRTServerUnloadCompany(0, 0);
    EXPECT_TRUE(database::CompanyFile::is_sound(path));
}

TEST(Durability, a_company_that_stops_sharing_gives_no_number_twice)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    const int left = in_child([&] {
        RawRecord status(946);
        if (!enter(path).ok() || ZRTPutRecordFromRecID(id("SYST"), 1, status) != 1)
            return 1;
        for (int i = 1; i <= 2; ++i)
            if (ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")) != i)
                return 2;
        // The second write of the status differs from the first in these 16 bits alone.
        store_little<std::int16_t>(status.data() + 804, 1);
        return ZRTDeleteRecordFromRecID(customers, 2).ok()
                && ZRTPutRecordFromRecID(id("SYST"), 1, status).ok()
            ? 0
            : 3;
    });
    ASSERT_EQ(left, 0);
    ASSERT_GT(enter(path), 0);
    // Number 2 was given and deleted before the status changed, so the next is 3. Counting from
    // the highest customer left would give 2 again.
    EXPECT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00003", "x")), 3);
    ZRTServerUnloadCompany(0, 0);
}

TEST(Durability, a_second_program_is_refused_until_the_first_ends)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    EXPECT_EQ(database::create_archive(path), file_error::exists);
    // The child reports through the pipe when it has opened the archive. Without that the parent
    // might open it first.
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t first = fork();
    if (first == 0) {
        const char opened = database::open_archive(path).ok() ? '+' : '-';
        // The child sleeps with the archive open until it is killed. If nobody could be told, it
        // ends at once.
        if (write(ends[1], &opened, 1) == 1)
            pause();
        _exit(0);
    }
    char opened = 0;
    ASSERT_EQ(read(ends[0], &opened, 1), 1);
    EXPECT_EQ(opened, '+');
    EXPECT_EQ(database::open_archive(path), file_error::open_for_writing);
    // SIGKILL can't be caught, so the child has no chance to close anything. Waiting for it makes
    // sure that its locks are gone before the archive is opened again.
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
    EXPECT_EQ(database::open_archive(path), 0);
    database::close_archive();
}

TEST(Durability, a_file_that_may_not_be_written_says_so)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    ASSERT_EQ(database::create_archive(path), 0);
    // The child may run as another user, who has to get through the folder. What stops him must be
    // the file's own rights.
    std::filesystem::permissions(scratch.folder, std::filesystem::perms(0777));
    for (const int rights : {0444, 0}) {
        std::filesystem::permissions(path, std::filesystem::perms(rights));
        // Giving up the administrator's identity can't be undone, so it is done in a child.
        const int answer = in_child([&] {
            if (getuid() == 0 && setuid(65534) != 0)  // the administrator may write everything
                return 1;
            // Error codes are negative and an exit status is not, so the sign is turned here and
            // back again in the check.
            return -database::open_archive(path);
        });
        EXPECT_EQ(-answer, file_error::write_protected) << rights;
    }
    EXPECT_EQ(database::open_archive(scratch / "Altra.norv"), file_error::not_found);
    // A failed opening must not leave an empty archive behind.
    EXPECT_FALSE(std::filesystem::exists(scratch / "Altra.norv"));
}

TEST(Durability, a_damaged_file_gives_an_error_and_no_wrong_record)
{
    Scratch scratch;
    const std::string whole = scratch / "Intera.norv";
    ASSERT_EQ(database::create_archive(whole), 0);
    ASSERT_GT(enter(whole), 0);
    Transaction transaction;
    for (int i = 1; i <= 500; ++i)
        ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")), i);
    ASSERT_EQ(transaction.commit(), 0);
    ZRTServerUnloadCompany(0, 0);

    const auto length = static_cast<std::int64_t>(std::filesystem::file_size(whole));
    const std::string path = scratch / "Rovinata.norv";
    // A fixed seed, so that a round that fails can be repeated with the same damage.
    std::mt19937 random(3);
    int refused = 0;
    for (int round = 0; round < 60; ++round) {
        // Each round starts from the whole file, so damage never adds up.
        std::filesystem::copy_file(whole, path, std::filesystem::copy_options::overwrite_existing);
        // Every fourth round, 15 of the 60, cuts the file short. The others overwrite 300 bytes.
        if (round % 4 == 0) {
            std::filesystem::resize_file(path, static_cast<std::uintmax_t>(random() % length));
        } else {
            std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
            // Rounds down to a multiple of 8192, so 20000 becomes 16384. Round 1 always hits the
            // very beginning of the file.
            file.seekp(round == 1 ? 0 : static_cast<std::int64_t>(random() % length) / 8192 * 8192);
            file << std::string(300, static_cast<char>(random()));
        }
        Result result = enter(path);
        if (result.ok()) {
            RawRecord record(2176);
            // The scan is kept apart because result changes with each step, while the walk needs
            // the answer of its opening throughout.
            const Result scan = result = ZRTScanOpen(customers, 1);
            // On a whole file the walk ends with end_of_walk. A record that is handed out must
            // still be a customer with a code in C.
            while (result.ok() && (result = ZRTScanNext(customers, scan, record)).ok())
                ASSERT_EQ(text_at(record, 26, 1), "C");
        }
        ZRTServerUnloadCompany(0, 0);
        // The damage may lie where the walk never reads, so a round may end well. More than half
        // of them must not, or the test would prove little.
        refused += result != database::code::end_of_walk;
        EXPECT_TRUE(result == database::code::end_of_walk || result == database::code::archive_damaged
            || result == database::code::not_an_archive)
            << result << " in round " << round;
    }
    EXPECT_GT(refused, 30);
}

TEST(Durability, a_backup_takes_the_place_of_an_archive_that_was_never_closed)
{
    Scratch scratch;
    const std::string copy = scratch / "Copia.norv";
    // Leaves an archive with customer C00009 and a log that was never merged into it.
    const auto save_and_vanish = [&] {
        return enter(copy).ok() && ZRTPutRecordFromRecID(customers, 0, customer("C00009", "old")) == 1 ? 0
                                                                                                       : 1;
    };
    ASSERT_EQ(database::create_archive(copy), 0);
    ASSERT_EQ(in_child(save_and_vanish), 0);
    // If the log were gone, the rest of the test would pass without showing anything.
    ASSERT_TRUE(std::filesystem::exists(copy + "-wal"));
    ASSERT_EQ(database::create_archive(scratch / "Prova.norv"), 0);
    ASSERT_GT(enter(scratch / "Prova.norv"), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "new")), 1);
    ASSERT_EQ(back_up_archive(copy), 0);
    ZRTServerUnloadCompany(0, 0);
    ASSERT_GT(enter(copy), 0);
    EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes("C00001")));
    // C00009 lives in the old log. Finding it would mean that the log was applied to the archive
    // that took its place.
    EXPECT_FALSE(ZRTKeyExists(customers, 1, key_bytes("C00009")));
    ZRTServerUnloadCompany(0, 0);

    // The same for a new archive, when all but its name was thrown away.
    std::filesystem::remove(copy);
    ASSERT_EQ(database::create_archive(copy), 0);
    ASSERT_EQ(in_child(save_and_vanish), 0);
    // Removes the archive's own file and not its log, which still holds C00009.
    std::filesystem::remove(copy);
    ASSERT_EQ(database::put_archive_in_place(scratch / "Prova.norv", copy), 0);
    ASSERT_GT(enter(copy), 0);
    EXPECT_FALSE(ZRTKeyExists(customers, 1, key_bytes("C00009")));
    ZRTServerUnloadCompany(0, 0);
}

TEST(Durability, a_damaged_archive_never_replaces_a_good_backup)
{
    // The place is 8 shifted by 48 bits plus the record number, so the first, second and fourth
    // hit customer 1. The third spoils a key entry and leaves the record alone.
    for (const char* damage : {"UPDATE record SET data = x'00' WHERE place = (8 << 48) + 1",
             "UPDATE record SET data = zeroblob(2176) WHERE place = (8 << 48) + 1",
             "UPDATE entry SET key = x'41' WHERE part = (8 << 24) + 2",
             "DELETE FROM record WHERE place = (8 << 48) + 1"}) {
        Scratch scratch;
        const std::string path = scratch / "Prova.norv";
        const std::string copy = scratch / "Copia.norv";
        ASSERT_EQ(database::create_archive(path), 0);
        ASSERT_GT(enter(path), 0);
        ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Rossi")), 1);
        // This first backup is the good one that has to survive.
        ASSERT_EQ(back_up_archive(copy), 0);
        ZRTServerUnloadCompany(0, 0);
        // The connection lives until the end of this statement, so it is closed before the archive
        // is entered again.
        database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(), damage);

        ASSERT_GT(enter(path), 0);
        ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00002", "Neri")), 2);
        // The damaged archive is still saved, but under another name, and the answer says so.
        // C00002 must be in that copy, as it was written after the good backup.
        EXPECT_EQ(back_up_archive(copy), database::copied_apart) << damage;
        ZRTServerUnloadCompany(0, 0);
        ASSERT_GT(enter(database::damaged_copy_of(copy)), 0);
        EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes("C00002"))) << damage;
        ZRTServerUnloadCompany(0, 0);
        ASSERT_GT(enter(copy), 0);
        RawRecord kept = customer("", "");
        // The good backup still has customer 1, which it would have lost had it been replaced.
        EXPECT_GE(ZRTGetRecordFromRecID(customers, 1, kept), 0) << damage;
        ZRTServerUnloadCompany(0, 0);
    }
}

TEST(Durability, damage_is_told_by_whoever_meets_it_and_ends_nothing)
{
    constexpr auto reads_notes = [] {
        Buffer notes;
        return ZRTRead_Notes2(customers, key_bytes("C00001"), notes);
    };
    // Each damage comes with the call that runs into it. Two spoil the notes, one sets the last
    // number to the largest there is, so that no next one fits, and one gives a key entry an
    // impossible record number.
    const struct {
        const char* damage;
        Result (*meets_it)();
    } cases[] = {
        {"DELETE FROM record WHERE place >> 48 = 90", reads_notes},
        {"UPDATE record SET data = zeroblob(length(data)) WHERE place >> 48 = 90", reads_notes},
        {"UPDATE tally SET last = 2147483647",
            [] { return ZRTPutRecordFromRecID(customers, 0, customer("C00002", "Neri")); }},
        {"UPDATE entry SET id = -2147483648 WHERE part = (8 << 24) + 1",
            [] {
                KeyEntry entry;
                RawRecord record(2176);
                return ZRTGetData(customers, 1, data_nth, 1, entry, record);
            }},
    };
    for (const auto& [damage, meets_it] : cases) {
        Scratch scratch;
        const std::string path = scratch / "Prova.norv";
        ASSERT_EQ(database::create_archive(path), 0);
        ASSERT_GT(enter(path), 0);
        ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Rossi")), 1);
        Buffer notes;
        ASSERT_GE(DDSStuff(notes, "note", 4), 0);
        ASSERT_EQ(ZRTWrite_Notes(customers, 1, key_bytes("C00001"), 1, 0, notes), 1);
        // The call succeeds on the whole archive first, so the later error can only come from the
        // damage.
        ASSERT_GE(meets_it(), 0);
        ZRTServerUnloadCompany(0, 0);
        database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(), damage);

        ASSERT_GT(enter(path), 0);
        EXPECT_EQ(meets_it(), database::code::archive_damaged) << damage;
        RawRecord kept = customer("", "");
        // The customer can be read right after the error, so one damaged part doesn't close the
        // archive.
        EXPECT_GE(ZRTGetRecordFromRecID(customers, 1, kept), 0) << damage;
        ZRTServerUnloadCompany(0, 0);
    }
}

TEST(Durability, a_backup_is_a_whole_archive_and_can_be_stopped)
{
    Scratch scratch;
    const std::string copy = scratch / "Copia.norv";
    ASSERT_EQ(database::create_archive(scratch / "Prova.norv"), 0);
    ASSERT_GT(enter(scratch / "Prova.norv"), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "x")), 1);
    // The function is called while the copy is made and reads from the archive. Its answer decides
    // whether the backup goes on: true continues, false stops it.
    ASSERT_EQ(
        back_up_archive(copy, [](int, int) { return ZRTKeyExists(customers, 1, key_bytes("C00001")); }), 0)
        << "others go on working";
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00002", "x")), 2);
    EXPECT_EQ(back_up_archive(scratch / "Prova.norv"), file_error::busy) << "never over itself";
    // A stopped backup must leave the earlier copy as it was, which is why C00001 is found in it
    // below and C00002 is not.
    EXPECT_EQ(back_up_archive(copy, [](int, int) { return false; }), database::code::cancelled);
    ZRTServerUnloadCompany(0, 0);

    ASSERT_GT(enter(copy), 0);
    EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes("C00001")));
    EXPECT_FALSE(ZRTKeyExists(customers, 1, key_bytes("C00002")));
    ZRTServerUnloadCompany(0, 0);
    // The two are the archive and its copy. A log or a half-made copy left in the folder would
    // raise the count.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(scratch.folder), {}), 2)
        << "nothing is left beside them";
}
