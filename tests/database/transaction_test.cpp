// Transactions inside each other and beside those of another session.
#include "company.h"

#include "database/network/codes.h"
#include "database/protocol.h"

#include <future>

using namespace std::chrono_literals;

// The helpers are static, so a lambda on another thread can call them without the fixture. They
// work on whichever session is current there, which lets one test write for two sessions.
class Transactions : public Company {
protected:
    static Result add(std::string_view code)
    {
        // Record number 0 asks for a new record, and a positive answer is the number it got.
        return ZRTPutRecordFromRecID(id("DBCF"), 0, customer(code, "x"));
    }

    static bool is_there(std::string_view code) { return ZRTKeyExists(id("DBCF"), 1, key_bytes(code)); }

    // As a list shows them: by their places in the key.
    static std::string listed()
    {
        // Walks key 1 from place 1 until a read fails and takes one letter from each record. The
        // order is that of the key: B and D give "BD" although D was written first.
        std::string codes;
        KeyEntry entry {};
        auto record = customer("", "");
        for (int row = 1; ZRTGetData(id("DBCF"), 1, data_nth, row, entry, record).ok(); ++row)
            codes += text_at(record, 26, 1);
        return codes;
    }
};

TEST_F(Transactions, an_inner_one_takes_back_its_own_writes_and_falls_with_the_outer_one)
{
    // The first round drops the outer transaction and has to leave the archive empty, or the
    // second round would not find "D" alone.
    for (const bool committed : {false, true}) {
        {
            Transaction outer;
            ASSERT_GT(add("D"), 0);
            EXPECT_EQ(listed(), "D");
            {
                Transaction failing;
                ASSERT_GT(add("A"), 0);
                // Number 1 is D, the first record of an empty archive. The deletion belongs to the
                // inner transaction, so D is back once that one ends without a commit.
                ASSERT_EQ(ZRTDeleteRecordFromRecID(id("DBCF"), 1), 0);
                EXPECT_EQ(add("A"), database::code::key_present);
                EXPECT_EQ(listed(), "A") << "a refused write ends nothing else";
                EXPECT_TRUE(is_there("A") && !is_there("D"));
            }
            EXPECT_EQ(listed(), "D");
            EXPECT_TRUE(is_there("D") && !is_there("A"));
            // An inner commit only hands its writes to the outer transaction: in the first round B
            // disappears although this commit answers 0.
            Transaction inner;
            ASSERT_GT(add("B"), 0);
            ASSERT_EQ(inner.commit(), 0);
            if (committed) {
                ASSERT_EQ(outer.commit(), 0);
            }
        }
        EXPECT_EQ(listed(), committed ? "BD" : "");
    }
    close();
    open();
    EXPECT_EQ(listed(), "BD");
}

// SQLite's passing files have no name any more: only this program still sees them.
static bool has_passing_file()
{
    // Each entry is a link to an open file. One that closes between listing and reading gives an
    // empty path instead of an exception.
    return std::ranges::any_of(
        std::filesystem::directory_iterator("/proc/self/fd"), [](const std::filesystem::path& file) {
            std::error_code closed_meanwhile;
            return std::filesystem::read_symlink(file, closed_meanwhile).string().find("/etilqs_")
                != std::string::npos;
        });
}

TEST_F(Transactions, a_long_one_needs_no_disk_but_the_archives)
{
    constexpr int customers = 200;
    {
        Transaction all;
        for (int n = 1; n <= customers; ++n)
            ASSERT_EQ(add(numbered('A', n)), n);
        ASSERT_EQ(all.commit(), 0);
    }
    {
        Transaction outer;
        // With one transaction inside another, the old state of 200 records must be kept for
        // taking back. The check for files comes while both are open, as their end would remove
        // the traces.
        Transaction inner;
        for (int n = 1; n <= customers; ++n)
            ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), n, customer(numbered('B', n), "y")), n);
        EXPECT_FALSE(has_passing_file());
    }
    EXPECT_EQ(listed(), std::string(customers, 'A'));
}

TEST_F(Transactions, a_second_session_waits_and_then_writes)
{
    // Held in an optional so that reset() can end it uncommitted in the middle of the test.
    std::optional<Transaction> mine(std::in_place);
    ASSERT_GT(add("A"), 0);
    auto other = std::async(std::launch::async, [] {
        EXPECT_GT(ZRTInternalLogin(0), 0);
        Transaction theirs;
        EXPECT_GT(add("A"), 0) << "the first session's is gone by now";
        return theirs.commit();
    });
    // Still no answer after 100 ms shows that the other session waits rather than fails. This one
    // can go on writing meanwhile.
    EXPECT_EQ(other.wait_for(100ms), std::future_status::timeout);
    ASSERT_GT(add("B"), 0);
    // Must come before get(), which would otherwise wait for a thread that is waiting for this
    // transaction. A and B both go, so the other session's A meets no duplicate.
    mine.reset();
    EXPECT_EQ(other.get(), 0);
    EXPECT_EQ(listed(), "A");
}

TEST_F(Transactions, a_job_in_portions_lets_those_work_who_waited_for_it)
{
    constexpr int saves = 20;
    const auto begin = std::chrono::steady_clock::now();
    for (int n = 0; n < saves; ++n)
        ASSERT_GT(add(numbered('C', n)), 0);
    // The time of 20 saves without a rival measures the disk, for the limit at the end.
    const auto alone = std::chrono::steady_clock::now() - begin;
    auto other = std::async(std::launch::async, [] {
        EXPECT_GT(ZRTInternalLogin(0), 0);
        for (int n = 0; n < saves; ++n)
            EXPECT_GT(add(numbered('B', n)), 0);
    });
    int portions = 0;
    for (; other.wait_for(0ms) != std::future_status::ready; ++portions) {
        Transaction portion;
        ASSERT_GT(add(numbered('A', portions)), 0);
        // Keeps the transaction open long enough for the other session to be waiting when it ends.
        std::this_thread::sleep_for(20ms);
        ASSERT_EQ(portion.commit(), 0);
    }
    // If the 20 saves alone took 90 ms, the limit is 10 + 3 = 13, so at most 12 portions may pass
    // before the other session has finished.
    EXPECT_LT(portions, saves / 2 + alone / 30ms) << "a slow disk has room for fewer saves in a turn";
}

TEST_F(Transactions, one_that_could_not_begin_stores_nothing)
{
    const std::int32_t first = database::client_session();
    Transaction holding;
    ASSERT_GT(add("A"), 0);
    const std::int32_t second = ZRTInternalLogin(0);
    // Begins in the second session while the first holds the archive, so it fails to begin.
    Transaction late;
    database::use_client_session(first);
    ASSERT_EQ(ZRTLogout(), 0) << "a session that goes leaves nothing half done";
    database::use_client_session(second);
    // The archive is free by now, but a write inside the failed transaction is still refused, or
    // it would be stored on its own. The commit reports the same code and ends that state, so C
    // can be written.
    EXPECT_EQ(add("B"), database::code::archive_busy);
    EXPECT_EQ(late.commit(), database::code::archive_busy);
    EXPECT_GT(add("C"), 0);
    EXPECT_EQ(listed(), "C");
}

TEST_F(Transactions, a_change_that_was_taken_back_counts_as_a_change_when_it_is_written_again)
{
    ASSERT_EQ(add("A"), 1);
    ASSERT_EQ(ZRTLock(id("DBCF"), 1), 0);
    ASSERT_EQ(send_card(id("DBCF"), request::read_card, 1, {}, {}).first, 0);
    {
        Transaction given_up;
        ASSERT_EQ(send_card(id("DBCF"), request::write_existing, 1, customer("B", "x"), {}).first, 0);
    }
    // Sends the same card again. It has to be compared with the stored A: measured against the B
    // that was taken back, it would look unchanged and not be written.
    ASSERT_EQ(send_card(id("DBCF"), request::write_existing, 1, customer("B", "x"), {}).first, 0);
    EXPECT_EQ(listed(), "B");
}
