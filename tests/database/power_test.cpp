// What the archive keeps when the program is killed, when the power goes, or when one call to the disk fails.
#include "company.h"

#include "database/company_file.h"
#include "database/sqlite.h"
#include "records/DBMG.h"
#include "served.h"
#include "tests/database/tested_disk.h"
#include "tests/files/power_cut.h"

#include <csignal>
#include <list>
#include <random>
#include <sqlite3.h>
#include <sys/wait.h>

static constexpr Code orders = id("DBOR");
// Doubles as the place of the last row: whole_orders asks for detail number 3, so an order whose
// rows stop at 2 isn't taken for whole.
static constexpr int rows = 3;

// An order with three rows; a half-written one would miss some.
static Result save_order(std::string_view party)
{
    // The party lies at byte 38 and is 6 bytes long. whole_orders reads it back from the same
    // place and looks it up by key 4.
    RawRecord order(1608);
    put_text(order, 38, party, 6);
    return send_card(orders, request::write_new, 0, order, std::vector(rows, RawRecord(378))).first;
}

// Saves parties saved + 1 and saved + 2, so 3 gives C00004 and C00005. The && chain stops at the
// first refusal: commit isn't reached then, and the transaction ends uncommitted with its block.
static bool save_two_together(int saved)
{
    Transaction transaction;
    return save_order(numbered('C', saved + 1)).ok() && save_order(numbered('C', saved + 2)).ok()
        && transaction.commit().ok();
}

// The archive is closed again at the end, so that a test can open it in a child process, under a
// TestedDisk, or copy it as a file at rest.
static void create(const std::string& path)
{
    ASSERT_EQ(database::create_archive(path), 0);
    ASSERT_GT(enter(path), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
    ZRTServerUnloadCompany(0, 0);
}

// The orders that are there whole; -1 when the archive is damaged or holds half of one.
static int whole_orders(const std::string& path)
{
    // Zero is a good answer for an archive without orders, so one that can't even be opened has to
    // give something else.
    if (!enter(path).ok())
        return -1;
    int count = 0;
    RawRecord order(1608);
    RawRecord row(378);
    const Result scan = ZRTScanOpen(orders, 1);
    Result next = 0;
    while ((next = ZRTScanNext(orders, scan, order)).ok()) {
        const auto number = load_little<std::int32_t>(order.data());
        // The numbers must run 1, 2, 3 without a gap, the last row must be there, and key 4 must
        // lead from the party back to this order. With orders 1 and 3, the second step compares 3
        // with 2 and fails. The count can't climb back from -1000: the next step makes it -999,
        // which is no order's number, and it falls again.
        if (number != ++count || !ZRTGetNthDetail(id("DBRO"), number, rows, row).ok()
            || ZRTKey2RecID(orders, 4, key_bytes(text_at(order, 38, 6))) != number)
            count = -1000;
    }
    ZRTServerUnloadCompany(0, 0);
    // A walk that broke off with another code than the end of the walk gives -1 too, even if the
    // orders up to there were whole. The file itself is examined last, after it was closed.
    const bool are_whole = next == database::code::end_of_walk && count >= 0;
    return are_whole && database::CompanyFile::is_sound(path) ? count : -1;
}

// Saves without end; a byte through the pipe says that a save was answered.
static int save_until_killed(const std::string& path, int saved, int pipe)
{
    // Both ways out of this function are failures, 1 for an archive that doesn't open and 2 for a
    // refused save. The parent notices them because the child then wasn't ended by the signal.
    if (!enter(path).ok())
        return 1;
    // The byte goes out after the save was answered, so the count of bytes is never ahead of the
    // saves. A kill between the two leaves one saved order without its byte.
    while (save_order(numbered('C', ++saved)).ok() && write(pipe, "+", 1) == 1) { }
    return 2;
}

TEST(Power, every_answered_save_survives_a_kill)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    // The fixed seed gives the same row of delays in each run, though the moment the kill strikes
    // still depends on the machine.
    std::mt19937 random(7);
    int answered = 0;
    for (int round = 0; round < 12; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        // _exit runs no destructors or exit handlers, so the child can't tidy away the Scratch and
        // the test state that it shares with its parent by way of fork.
        if (child == 0)
            _exit(save_until_killed(path, answered, ends[1]));
        ::close(ends[1]);
        char byte;
        // Waits for the first answer, so that the kill falls among saves and not into the opening.
        // It also shows that the child got as far as saving. The parent's writing end is closed by
        // now, so a child that died early makes this read return 0 instead of hanging.
        ASSERT_EQ(read(ends[0], &byte, 1), 1);
        ++answered;
        usleep(random() % 30000);
        kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status)) << "no save is refused";
        // What the child wrote before it died is still in the pipe. The loop ends when the pipe is
        // empty, as nobody holds its writing end any more.
        while (read(ends[0], &byte, 1) == 1)
            ++answered;
        ::close(ends[0]);

        const int found = whole_orders(path);
        // With 7 answered, 7 or 8 may be found: the eighth was stored but its byte not sent. Fewer
        // than 7 means that an answered save was lost.
        ASSERT_GE(found, answered) << "round " << round;
        ASSERT_LE(found, answered + 1) << "round " << round;
        // An order that was stored without its byte counts from here on, so that the next child
        // goes on with the party that follows and the numbers stay without a gap.
        answered = found;
    }
}

TEST(Power, every_answered_save_survives_a_cut_at_any_moment)
{
    constexpr int saves = 6;
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    // Made after the archive was created and closed, so the cuts fall into the opening, the saves
    // and the closing below, not into the creation.
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        for (int i = 1; i <= saves; ++i) {
            ASSERT_EQ(save_order(numbered('C', i)), 0);
            // Comes after the save was answered. The visit below hands back the number of these
            // marks as what must have survived.
            power.mark();
        }
        ZRTServerUnloadCompany(0, 0);
    }
    // The leftovers are opened from here on. The block above has already ended the TestedDisk, so
    // SQLite no longer writes through it.
    install_file_system(nullptr);
    int cuts = 0;
    power.visit([&](const std::filesystem::path& left, int answered) {
        ++cuts;
        const int found = whole_orders(left / "Prova.norv");
        EXPECT_GE(found, answered) << "cut " << cuts;
        // One save more than answered may be there, because it can reach the disk before its mark.
        // After the sixth mark the limit stays 6, as there is no seventh save.
        EXPECT_LE(found, std::min(answered + 1, saves)) << "cut " << cuts;
    });
    // A visit that called the function hardly ever would pass without having tested much.
    EXPECT_GT(cuts, 40);
}

TEST(Power, a_save_that_is_repeated_after_the_disk_refused_it_survives_a_cut)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        ASSERT_EQ(save_order(numbered('C', 1)), 0);
        power.mark();
        // This line is answered before it is on the disk, so the refused sync that follows
        // concerns more than the bytes of the save that reports it.
        ASSERT_EQ(ZRTAdd2Journal(id("TEST"), 0, 0, 0, 0, "nobody waits until the disk has this"), 0);
        power.refuse_next_sync();
        EXPECT_EQ(save_order(numbered('C', 2)), file_error::input_output);
        // The same party again. Had the refused order stayed beside the new one, both would be
        // C00002, key 4 would lead to one number for the two, and whole_orders would answer -1.
        ASSERT_EQ(save_order(numbered('C', 2)), 0);
        power.mark();
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    power.visit([&](const std::filesystem::path& left, int answered) {
        const int found = whole_orders(left / "Prova.norv");
        EXPECT_TRUE(found == answered || found == answered + 1) << found;
    });
}

TEST(Power, an_archive_whose_last_lines_the_disk_refused_as_it_closed_opens_after_a_cut)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        // No later save waits for these lines, so it falls to the closing to bring them to the
        // disk, and there the sync is refused.
        for (int line = 0; line < 2; ++line)
            ASSERT_EQ(ZRTAdd2Journal(id("TEST"), 0, 0, 0, 0, "nobody waits until the disk has this"), 0);
        power.refuse_next_sync();
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    // Zero and not -1: there are no orders, but the archive must open, be walked to its end and be
    // found sound.
    power.visit(
        [](const std::filesystem::path& left, int) { EXPECT_EQ(whole_orders(left / "Prova.norv"), 0); });
}

// The server waits for the disk while others work.
TEST(Power, what_a_client_was_answered_survives_a_cut_also_where_the_disk_refused_it_first)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        {
            const Served served;
            Colleague anna(served.server);
            // Being client 2 shows that the colleague works in a session of its own beside that of
            // the test.
            ASSERT_EQ(anna.does([] { return ZRTClientNum(); }), 2);
            for (int saved = 0; saved < 6; ++saved) {
                // The fourth save meets the refusal, yet the client must be answered 0. The same
                // refusal is passed on to the caller in the test above that saves without the
                // service.
                if (saved == 3)
                    power.refuse_next_sync();
                ASSERT_EQ(anna.does([&] { return save_order(numbered('C', saved + 1)).code; }), 0);
                power.mark();
            }
            ASSERT_TRUE(anna.does([] { return save_two_together(6); }));
            power.mark();
        }
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    power.visit([&](const std::filesystem::path& left, int answered) {
        // Six single saves give six marks, and the pair gives the seventh, so 7 marks stand for 8
        // orders. With fewer marks each stands for one order.
        EXPECT_GE(whole_orders(left / "Prova.norv"), answered == 7 ? 8 : answered);
    });
}

// Its pages are others than those of the saves before it, which the disk has.
TEST(Power, a_transaction_is_whole_after_a_cut_while_a_log_that_the_disk_refused_is_mended)
{
    constexpr Code customers = id("DBCF");
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    ASSERT_GT(enter(path), 0);
    // These customers are stored and the archive closed before PowerCut begins, so they belong to
    // what each cut starts from.
    for (int i = 1; i <= 50; ++i)
        ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "old")), i);
    ZRTServerUnloadCompany(0, 0);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        {
            const Served served;
            Colleague anna(served.server);
            ASSERT_EQ(anna.does([] { return ZRTClientNum(); }), 2);
            // No mark follows this order. Until the transaction is answered the visit counts 0,
            // and either no order or one may be found.
            ASSERT_EQ(anna.does([] { return save_order("C00001").code; }), 0);
            power.refuse_next_sync();
            // The transaction touches two archives, a new order and the new name of customer 1, so
            // that a half of it can be told by comparing the two.
            EXPECT_TRUE(anna.does([] {
                Transaction both;
                return save_order("C00002").ok()
                    && ZRTPutRecordFromRecID(customers, 1, customer("C00001", "new")).ok()
                    && both.commit().ok();
            }));
            power.mark();
        }
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    power.visit([&](const std::filesystem::path& left, int answered) {
        const std::string archive = left / "Prova.norv";
        const int found = whole_orders(archive);
        ASSERT_GT(enter(archive), 0);
        // The new name goes with two orders, the old name with at most one. Two orders under the
        // old name give min(2, 1) = 1, which differs from 2 and fails.
        EXPECT_EQ(found, ZRTKeyExists(customers, 2, key_bytes("new")) ? 2 : std::min(found, 1));
        // The one mark stands for two orders. This line also catches the -1 of a damaged archive,
        // which the comparison above would let pass, since min(-1, 1) is -1.
        EXPECT_GE(found, 2 * answered);
        ZRTServerUnloadCompany(0, 0);
    });
}

TEST(Power, what_several_were_answered_at_once_survives_a_cut)
{
    Scratch scratch;
    const std::string path = scratch / "Prova.norv";
    create(path);
    PowerCut power(scratch.folder);
    {
        const TestedDisk disk;
        ASSERT_GT(enter(path), 0);
        {
            const Served served;
            // A slow sync gives the other desks time to come with their saves while one is still
            // under way.
            power.sync_takes = std::chrono::milliseconds(3);
            const auto save = [&](char desk) {
                int answered = 0;
                for (int n = 1; n <= 5 && save_order(numbered(desk, n)).ok(); ++n, ++answered)
                    power.mark();
                return answered;
            };
            // A Colleague holds a mutex and a thread that points back to it, so it can't be moved.
            // The list builds it in place and leaves it there.
            std::list<Colleague> colleagues;
            std::list<std::future<int>> saving;
            // begins returns at once, so the three colleagues and the test itself, as desk S, save
            // side by side. The letter is captured by value because the loop variable is gone
            // before the work is done.
            for (const char desk : {'A', 'B', 'C'})
                saving.push_back(colleagues.emplace_back(served.server).begins([&, desk] {
                    return ZRTClientNum() > 0 ? save(desk) : 0;
                }));
            EXPECT_EQ(save('S'), 5);
            for (std::future<int>& answered : saving)
                EXPECT_EQ(answered.get(), 5);
        }
        ZRTServerUnloadCompany(0, 0);
    }
    install_file_system(nullptr);
    power.visit([&](const std::filesystem::path& left, int answered) {
        // There is no upper limit here: each of the four desks may have an order on the disk that
        // it hasn't marked yet.
        EXPECT_GE(whole_orders(left / "Prova.norv"), answered);
    });
}

// An article's stock in a warehouse, which lies apart from its record.
static constexpr std::int32_t rome = 0x3230;
static constexpr std::size_t stock_place = 1012;

// A refusal comes back as the text of its code, so that a failed comparison shows the reason
// instead of an empty stock.
static std::string stock_in_rome(const std::string& path)
{
    RawRecord article(DBMG::Stored::length);
    const Result read = enter(path).ok() ? ZRTGetArchFromREFRecID(id("DBMG"), 1, rome, article) : Result(-1);
    ZRTServerUnloadCompany(0, 0);
    return read.ok() ? text_at(article, stock_place, 4) : std::to_string(read.code);
}

TEST(Power, an_older_file_is_brought_up_to_date_whole_or_not_at_all)
{
    constexpr int saves = 3;
    // Each text of SQL takes a file of today back to an older layout. The stock beside it is what
    // must be read after the update: the first layout has no area table, so the stock is dropped
    // with it and four zero bytes are expected. The other two keep it.
    const struct {
        const char* as_it_was;
        std::string stock;
    } versions[] = {
        {"ALTER TABLE record DROP COLUMN sum; DROP TABLE area; PRAGMA user_version = 1",
            std::string(4, '\0')},
        {"ALTER TABLE area RENAME TO later;"
         "CREATE TABLE area (place INTEGER, owner INTEGER, begin INTEGER, data BLOB NOT NULL,"
         " PRIMARY KEY (place, owner, begin)) WITHOUT ROWID;"
         "INSERT INTO area SELECT place, owner, begin, data FROM later; DROP TABLE later;"
         "ALTER TABLE record DROP COLUMN sum; PRAGMA user_version = 2",
            "7,50"},
        {"ALTER TABLE record DROP COLUMN sum; ALTER TABLE area DROP COLUMN sum; PRAGMA user_version = 3",
            "7,50"},
    };
    for (const auto& [as_it_was, stock] : versions) {
        Scratch scratch;
        const std::string path = scratch / "Prova.norv";
        create(path);
        ASSERT_GT(enter(path), 0);
        for (int i = 1; i <= saves; ++i)
            ASSERT_EQ(save_order(numbered('C', i)), 0);
        RawRecord article(DBMG::Stored::length);
        put_text(article, stock_place, "7,50", 4);
        ASSERT_EQ(ZRTPutArchFromREFRecID(id("DBMG"), 0, rome, article), 1);
        ZRTServerUnloadCompany(0, 0);
        // The mark goes to 0 as well, so that the opening has the keys to make anew besides the
        // layout. The connection is a temporary and gone after each change.
        for (const char* change : {"UPDATE layout SET mark = 0", as_it_was})
            database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(), change);
        const Scratch full;
        const std::string copy = full / "Prova.norv";
        bool failed = true;
        // Call 0 fails in the first round, call 1 in the second, and so on, each time on a fresh
        // copy. The first round in which nothing failed has gone past the last call of the opening
        // and ends the loop.
        for (int call = 0; failed; ++call) {
            std::filesystem::copy_file(path, copy, std::filesystem::copy_options::overwrite_existing);
            {
                const FailingCall failing(call, ENOSPC);
                const TestedDisk disk;
                // Whether this opening succeeds doesn't matter. The checks below open the copy
                // again with no call failing, and must then find the three orders and the stock.
                ignore(ZRTServerLoadCompanyEx(copy, 0, 0, 0), "it may be refused");
                ZRTServerUnloadCompany(0, 0);
                failed = failing.failed();
            }
            EXPECT_EQ(whole_orders(copy), saves) << "call " << call;
            EXPECT_EQ(stock_in_rome(copy), stock) << "call " << call;
        }

        PowerCut power(scratch.folder);
        {
            const TestedDisk disk;
            // The update happens in this opening. Nothing else is written, so the cuts fall into
            // the update and the closing.
            ASSERT_EQ(ZRTServerLoadCompanyEx(path, 0, 0, 0), 0);
            ZRTServerUnloadCompany(0, 0);
        }
        install_file_system(nullptr);
        int cuts = 0;
        power.visit([&](const std::filesystem::path& left, int) {
            ++cuts;
            EXPECT_EQ(whole_orders(left / "Prova.norv"), saves) << "cut " << cuts;
            EXPECT_EQ(stock_in_rome(left / "Prova.norv"), stock) << "cut " << cuts;
        });
        EXPECT_GT(cuts, 10);
    }
}

TEST(Power, a_disk_call_that_fails_loses_nothing_and_the_next_save_works)
{
    Scratch scratch;
    const std::string whole = scratch / "Intera.norv";
    create(whole);
    const std::string path = scratch / "Prova.norv";
    bool failed = true;
    int refused = 0;
    for (int call = 0; failed; ++call) {
        std::filesystem::copy_file(whole, path, std::filesystem::copy_options::overwrite_existing);
        int answered = 0;
        {
            // Even calls fail with EIO and odd ones with ENOSPC, so both kinds of failure turn up
            // along the way.
            FailingCall failing(call, call % 2 ? ENOSPC : EIO);
            const TestedDisk disk;
            Result opened = ZRTServerLoadCompanyEx(path, 0, 0, 0);
            if (!opened.ok()) {
                ++refused;
                // One call fails in a round, so an opening that was refused must work the second
                // time.
                opened = ZRTServerLoadCompanyEx(path, 0, 0, 0);
            }
            ASSERT_EQ(opened, 0) << "call " << call;
            ASSERT_GT(ZRTInternalLogin(0), 0);
            // Three saves have four tries, which leaves room for one refusal. The party comes from
            // the number answered, so a refused save is tried again under the same one.
            for (int tries = 0; answered < 3 && tries < 4; ++tries) {
                const Result saved = save_order(numbered('C', answered + 1));
                answered += saved.ok();
                refused += !saved.ok();
                EXPECT_TRUE(saved.ok() || saved == file_error::disk_full || saved == file_error::input_output)
                    << saved << " at call " << call;
            }
            // Here answered is 3 and a pair takes it to 5. The second try is for the case that the
            // failing call falls into the transaction.
            for (int tries = 0; answered < 5 && tries < 2; ++tries)
                answered += save_two_together(answered) ? 2 : 0;
            ZRTServerUnloadCompany(0, 0);
            failed = failing.failed();
        }
        EXPECT_EQ(answered, 5) << "call " << call;
        EXPECT_EQ(whole_orders(path), 5) << "call " << call;
    }
    // Shows that failures do reach the caller, since the loop would also pass if no call ever led
    // to a refusal.
    EXPECT_GT(refused, 10);
}
