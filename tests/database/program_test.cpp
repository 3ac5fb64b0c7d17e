// What the program is asked and told by the database.
#include "company.h"

#include "database/protocol.h"

#include <vector>

// Gives the engine a callback that writes down what it is asked. The callback gets no object, so
// the list and the switch are static, and SetUp has to reset them for each test.
class Program : public Company {
protected:
    Program() { EXPECT_EQ(ZRTClientInit(note), 0); }
    ~Program() override { ZRTClientEnd(); }

    static std::int32_t note(std::int32_t request, std::intptr_t, std::intptr_t, std::intptr_t, std::intptr_t)
    {
        asked.push_back(request);
        // A negative answer to this one request means stop. Everything else is answered 0.
        return request == stop_asked && stops ? -1 : 0;
    }

    static constexpr std::int32_t open_window = 0;
    static constexpr std::int32_t close_window = 2;
    static constexpr std::int32_t clients_changed = 18;
    static constexpr std::int32_t stop_asked = 19;
    static inline std::vector<std::int32_t> asked;
    static inline bool stops = false;

    void SetUp() override
    {
        // Fetches the news left over from the opening before the list is cleared, or it would turn
        // up in the middle of a test.
        ZRTClientIdle();
        asked.clear();
        stops = false;
    }
};

TEST_F(Program, shows_how_far_a_backup_is_and_may_stop_it)
{
    const std::string copy = scratch / "Copia.norv";
    ASSERT_EQ(back_up_archive(copy), 0);
    // The window's opening and closing make two, so at least two more requests came in between.
    ASSERT_GT(asked.size(), 3u);
    EXPECT_EQ(asked.front(), open_window);
    EXPECT_EQ(asked.back(), close_window);
    stops = true;
    EXPECT_EQ(back_up_archive(copy), database::code::cancelled);
    // The window must be closed after a cancelled backup too.
    EXPECT_EQ(asked.back(), close_window);
}

TEST_F(Program, hears_of_other_clients_when_it_is_idle)
{
    const std::int32_t own = database::client_session();
    ASSERT_GT(ZRTInternalLogin(6), 0);
    ZRTDeclareClientState(static_cast<std::int32_t>(id("FIND")));
    EXPECT_TRUE(asked.empty());
    ZRTServerIdle(0);
    ZRTClientIdle();
    // A login and a declared state have happened, but the program hears of them once, and not
    // before the idle calls.
    EXPECT_EQ(asked, std::vector {clients_changed});

    // The login made the new client the current one. Its record is read from the first client's
    // session.
    database::use_client_session(own);
    RawRecord client(client_record_length);
    ASSERT_EQ(ZRTClientDataFromNum(client, 2, 0), 0);
    EXPECT_EQ(load_little<std::int16_t>(client.data() + 6), 6) << "its kind";
    EXPECT_EQ(load_little<std::int32_t>(client.data() + 54), 2 | 8) << "busy, logged in";
    EXPECT_EQ(load_little<Code>(client.data() + 58), id("FIND"));
}

TEST_F(Program, finds_in_the_journal_who_was_at_work)
{
    ASSERT_EQ(ZRTClientSetUserID(7), 0);
    ASSERT_EQ(ZRTClientSetUserID(7), 0);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBLI"), 0, RawRecord(116)), 1);
    ASSERT_EQ(ZRTKillArchFromRecID(id("DBLI"), 1), 0);
    close();
    open();
    std::vector<std::int32_t> actions;
    RawRecord line(82);
    // The lines are numbered from 1, so the first number that isn't found ends the journal.
    for (std::int32_t n = 1; ZRTGetRecordFromRecID(id("LGLG"), n, line).ok(); ++n) {
        actions.push_back(load_little<std::int32_t>(line.data() + 14));
        EXPECT_EQ(load_little<std::int16_t>(line.data() + 10), 7);
    }
    EXPECT_EQ(actions, (std::vector {38, 2, 43, 39}));
}
