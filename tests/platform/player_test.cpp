/*
 * Puts a scripted Player in the place of a user and checks when the platform turns to it; the last
 * two tests do without one and look at the clock and at idle work. Script takes one step from its
 * queue per call of idle() and answers false when none is left. The keys a step plays come back as
 * events or steer an open menu. Times are in ticks, 60 to the second.
 */
#include "desk_fixture.h"

#include <deque>

using namespace platform;

namespace {

// Does one thing each time the program is idle.
class Script : public Player {
public:
    std::deque<std::function<void()>> steps;
    bool idle() override
    {
        if (steps.empty())
            return false;
        // Taken off the queue before it runs, so a step may add steps or lead to another idle()
        // call without running twice.
        const auto step = std::move(steps.front());
        steps.pop_front();
        step();
        return true;
    }
    std::optional<std::string> file(std::string_view) override { return "/tmp/PROVA.SOLV"; }
};

class PlayerTest : public DeskTest {
protected:
    void SetUp() override
    {
        DeskTest::SetUp();
        install_player(&script);
    }
    void TearDown() override
    {
        // Takes back the pointer to script, which dies with the fixture object.
        install_player(nullptr);
        DeskTest::TearDown();
    }
    static constexpr int minute = 3600;
    static constexpr unsigned keys = static_cast<unsigned>(EventKind::key);
    Script script;
};

}

TEST_F(PlayerTest, acts_when_nothing_is_due_within_a_second)
{
    const auto window = open({100, 100, 300, 400});
    next();
    bool asked = false;
    script.steps.push_back([&] {
        asked = true;
        type("a");
    });
    Event event;
    const std::uint32_t begin = ticks();
    // 50 ticks are less than a second, so the script is passed over; the 600 ticks below leave it
    // room to act.
    set_next_deadline(begin + 50);
    EXPECT_FALSE(next_event(event, minute, keys)) << "the clock moves to the timer instead of sleeping";
    EXPECT_GE(ticks(), begin + 50);
    EXPECT_FALSE(asked);
    set_next_deadline(ticks() + 10 * 60);
    ASSERT_TRUE(next_event(event, minute, keys));
    EXPECT_EQ(event.text, "a");
    set_next_deadline(0);
}

TEST_F(PlayerTest, lets_the_program_finish_its_idle_work_first)
{
    const auto window = open({100, 100, 300, 400});
    next();
    std::string order;
    script.steps.push_back([&] {
        order += "player ";
        type("a");
    });
    Event event;
    // A turn without an event adds idle; the limit of 3 ends the loop should the player never be
    // asked.
    for (int turn = 0; turn < 3 && !next_event(event, 5, keys); ++turn)
        order += "idle ";
    EXPECT_EQ(order, "idle player ");
}

TEST_F(PlayerTest, chooses_in_a_popup_menu_and_answers_the_file_dialog)
{
    const auto window = open({100, 100, 300, 400});
    script.steps = {[] { play_key(Key::down, "", 0); }, [] { play_key(Key::enter, "\r", 0); }};
    // One press of down has to reach Due, past the empty entry; escape below answers 0.
    EXPECT_EQ(popup_menu(*window, {10, 10}, {{"Uno", 1, "", {}}, {"", 0, "", {}}, {"Due", 2, "", {}}}), 2);
    script.steps = {[] { play_key(Key::escape, "", 0); }};
    EXPECT_EQ(popup_menu(*window, {10, 10}, {{"Uno", 1, "", {}}}), 0);
    type("a");
    EXPECT_EQ(next().text, "a") << "the keyboard is back in the window";
    EXPECT_EQ(ask_open_file("Apri", {"Archivi", {".SOLV"}}, ""), "/tmp/PROVA.SOLV");
}

TEST_F(DeskTest, the_clock_goes_where_a_test_puts_it)
{
    using namespace std::chrono;
    const auto day = 2026y / March / 12;
    set_today(day);
    EXPECT_EQ(today(), day);
    // 11 hours after noon is 23:00 on the same day; the 24 hours below then cross one midnight.
    advance_clock(11 * 3600 * 60);
    EXPECT_EQ(today(), day) << "it was noon, far from midnight";
    const auto before = ticks();
    advance_clock(24 * 3600 * 60);
    EXPECT_EQ(today(), 2026y / March / 13);
    EXPECT_GE(ticks() - before, 24u * 3600 * 60);
    set_today(day);
}

TEST_F(DeskTest, idle_work_runs_while_the_program_waits)
{
    int runs = 0;
    set_idle([&] { ++runs; }, 5);
    Event event;
    while (next_event(event, 6)) { }
    EXPECT_GE(runs, 5);
    // The callback refers to runs, so it has to go before runs does.
    set_idle(nullptr, 0);
}
