/*
 * Checks when timers are called, in what order and how they leave the list, with a clock that the
 * cases move by hand. walk() lets ticks pass and returns the keys of the called timers as letters.
 * The clock starts 64 ticks before its 32-bit count wraps, so due times fall on both sides of
 * zero.
 */
#include "kt4/base/timer_list.h"

#include "kt4/base/timer.h"

#include <gtest/gtest.h>

#include <string>

static std::uint32_t now = 0;

class TimerListTest : public testing::Test {
protected:
    void SetUp() override
    {
        now = 0xFFFFFFC0;  // the count soon begins anew
        install_tick_source([] { return now; });
    }
    void TearDown() override
    {
        while (auto* timer = static_cast<TMTimer*>(QUEGetFirst(list)))
            EXPECT_EQ(TMKillTimer(list, *timer), 0);
        install_tick_source(nullptr);
    }
    TMTimer& start(char name, std::uint32_t period, TimerRuns runs = TimerRuns::again_and_again)
    {
        return *TMStartTimer(list, nullptr, name, timer_kind::window, period, runs);
    }
    std::string walk(std::uint32_t ticks_later, std::uint32_t budget = 0)
    {
        now += ticks_later;
        std::string called;
        TMWalkTimers(
            list, [&](TMTimer& timer) { called += static_cast<char>(timer.key); }, budget);
        return called;
    }

    QUEHeader list;
};

// b is due 100 ticks after 0xFFFFFFC0, which wraps to 0x24 and must still count as later at tick
// 60. At tick 560 a has missed several turns but is called once, and its next turn is at 620,
// counted from that call, not at 600.
TEST_F(TimerListTest, a_late_timer_is_called_once_and_a_single_one_goes)
{
    start('a', 60);
    start('b', 100, TimerRuns::once);
    EXPECT_EQ(walk(59), "");
    EXPECT_EQ(walk(1), "a");
    EXPECT_EQ(next_timer_run(list), now + 40);
    EXPECT_EQ(walk(500), "ab");
    EXPECT_EQ(walk(59), "");
    EXPECT_EQ(walk(1), "a");
    EXPECT_EQ(TMFindTimer(list, 'b'), nullptr);
    EXPECT_EQ(list.count, 1);
}

TEST_F(TimerListTest, calls_may_change_the_list_but_not_end_timers)
{
    std::string called;
    // The call for a starts n and walks again: b, c and n have their turn inside, a isn't called
    // twice, and the outer walk finds nothing left.
    std::function<void(TMTimer&)> walker = [&](TMTimer& timer) {
        called += static_cast<char>(timer.key);
        EXPECT_EQ(TMKillTimer(list, timer), walk_under_way);
        if (timer.key != 'a')
            return;
        start('n', 0);
        TMWalkTimers(list, walker);  // the others have their turn here, and 'b' goes
        called += ')';
    };
    start('a', 0);
    start('b', 0, TimerRuns::once);
    start('c', 0);
    TMWalkTimers(list, walker);
    EXPECT_EQ(called, "abcn)");
    EXPECT_EQ(list.count, 3);
}

TEST_F(TimerListTest, what_the_budget_leaves_comes_with_the_next_walk)
{
    const auto slow = [](TMTimer&) { now += 10; };
    // One call takes 10 ticks against a budget of 3, so the first walk stops before own[1]. Both
    // must have left the list by the end, as they are locals and TearDown kills what it still
    // holds.
    TMTimer own[2];
    for (TMTimer& timer : own)
        EXPECT_EQ(TMStartTimer(list, &timer, 1, timer_kind::own_procedure, 5, TimerRuns::once, slow), &timer);
    walk(5, 3);
    EXPECT_EQ(list.head, &own[1]);
    walk(0, 3);
    EXPECT_EQ(list.count, 0);
}
