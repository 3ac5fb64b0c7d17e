/*
 * Drives the cooperative tasks, simple timers, queue, locks, stop watch and thread call against
 * exact answers. The TaskTest cases replace the clock by the variable now, so time passes when a
 * case adds to it, and six ticks make a tenth of a second. Tasks declared through declare() add
 * their letter to runs, which pass() empties before a pass and returns after it. Tasks and tick
 * source outlive a case, so TearDown takes both back. The stop watch reads the real clock instead.
 */
#include "kt4/base/task.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

static std::uint32_t now = 0;
static std::string runs;

class TaskTest : public testing::Test {
protected:
    void SetUp() override
    {
        now = 1000;
        runs.clear();
        install_tick_source([] { return now; });
    }
    void TearDown() override
    {
        POMRemoveAllTasks();
        install_tick_source(nullptr);
    }
    void declare(POMTask& task, char name, int priority, int period = 0, int flags = 0, int required = 0)
    {
        const auto procedure = [](POMTask&, std::intptr_t user, int) { runs += static_cast<char>(user); };
        ASSERT_EQ(POMDeclareTask(task, priority, period, flags, required, 0, procedure, name), 0);
    }
    std::string pass(int conditions = task_condition::in_loop | task_condition::always)
    {
        runs.clear();
        EXPECT_EQ(run_tasks(conditions), 0);
        return runs;
    }
};

// Priority decides first, then the order of declaration: L was declared first but has priority 2
// and runs behind F. A period of 50 is 300 ticks, so after 299 both s and a still rest. Without
// at_once a task sits out its first period, which is why s is missing from the first pass.
TEST_F(TaskTest, due_tasks_run_in_their_order_and_period)
{
    POMTask later, first, slow, slow_at_once, loop_only;
    declare(later, 'L', 2);
    declare(first, 'F', 1);
    declare(slow, 's', 1, 50);
    declare(slow_at_once, 'a', 1, 50, task_flag::at_once);
    declare(loop_only, 'o', 2, 0, 0, task_condition::in_loop);
    EXPECT_EQ(pass(), "FaLo");
    EXPECT_EQ(pass(task_condition::always), "FL");
    now += 299;
    EXPECT_EQ(pass(), "FLo");
    now += 1;
    POMSuspendTask(first);
    EXPECT_EQ(pass(), "saLo");
    POMResumeTask(first);
    EXPECT_EQ(pass(), "FLo");
    EXPECT_EQ(POMRemoveTask(first), 0);
    EXPECT_EQ(POMRemoveTask(first), not_found);
    EXPECT_EQ(POMRemoveTask(later), 0);
    EXPECT_EQ(POMRemoveTask(loop_only), 0);
    EXPECT_EQ(POMDeclareTask(first, 3, 0, 0, 0, 0, nullptr, 0), outside_range);
}

// A pass begun inside a task is turned away with 1, and no task can be removed meanwhile. The
// guard has to be lifted when an exception leaves the pass, or the next pass() would be turned
// away too.
TEST_F(TaskTest, passes_never_nest_and_survive_an_exception)
{
    POMTask curious, thrower, last;
    const auto ask = [](POMTask& task, std::intptr_t, int) {
        EXPECT_EQ(POMSchedule(), 1);
        EXPECT_EQ(POMRemoveTask(task), not_found);
    };
    const auto leave = [](POMTask&, std::intptr_t, int) { Kt2ExcLeave(-1, 0); };
    ASSERT_EQ(POMDeclareTask(curious, 1, 0, 0, 0, 0, ask, 0), 0);
    ASSERT_EQ(POMDeclareTask(thrower, 1, 1, task_flag::at_once, 0, 0, leave, 0), 0);
    declare(last, 'l', 1);
    EXPECT_THROW(run_tasks(3), LeaveException);
    EXPECT_EQ(pass(), "l") << "the thrower waits for its next period";
    now += 6;
    EXPECT_THROW(run_tasks(3), LeaveException);
}

TEST_F(TaskTest, a_task_starts_when_it_rests)
{
    POMTask task;
    EXPECT_EQ(POMStartTask(task), 0);
    EXPECT_EQ(POMStartTask(task), -1);
    EXPECT_EQ(POMPutTaskToSleep(task), -1);
    task.state = task_state::over;
    EXPECT_EQ(POMPutTaskToSleep(task), 0);
}

// The count wraps: UINT32_MAX - 2 plus 11 gives 8, and the unsigned difference is still 11 ticks.
// That is 1 whole tenth and one tick short of a period of 2. A timer that wasn't started hasn't
// expired; one with a period of 0 has at once.
TEST_F(TaskTest, a_simple_timer_expires_across_the_end_of_the_count)
{
    Kt2SimpleTimer timer;
    EXPECT_EQ(Kt2CheckSimpleTimer(timer), 0);
    now = UINT32_MAX - 2;
    Kt2StartSimpleTimer(timer, 2);
    now += 11;
    EXPECT_EQ(Kt2CheckSimpleTimer(timer), 0);
    EXPECT_EQ(Kt2ElapsedSimpleTimer(timer), 1u);
    now += 1;
    EXPECT_EQ(Kt2CheckSimpleTimer(timer), -1);
    Kt2StartSimpleTimer(timer, 0);
    EXPECT_EQ(Kt2CheckSimpleTimer(timer), -1);
}

// Flags compare a reading with the one before it, so the rows must stay in this order: the second,
// at the same moment as the first, gives 0. From 599 to 600 tenths a minute fills up and 0x43
// becomes 0x47.
TEST_F(TaskTest, elapsed_time_tells_which_units_changed)
{
    Kt2SimpleTimer timer;
    Kt2StartSimpleTimer(timer, 0);
    const std::pair<std::uint32_t, int> asked[] = {
        {0, 0x21}, {0, 0}, {9, 0x41}, {10, 0x43}, {599, 0x43}, {600, 0x47}, {36'000, 0x4F}, {864'000, 0x5F}};
    for (const auto& [at, flags] : asked) {
        now = 1000 + at * 6;
        std::uint32_t tenths = 0;
        EXPECT_EQ(Kt2STGetElapsed(timer, tenths), flags) << at;
        EXPECT_EQ(tenths, at);
    }
}

// Adding c again after its removal shows that the tail was mended, and taking out b closes a gap
// in the middle. The last removal has to clear the tail, or a later QUEAdd would link to an
// element that has left.
TEST(Queue, elements_join_and_leave_anywhere)
{
    QUEHeader queue;
    QUEElement a, b, c;
    QUEAddFirst(queue, b);
    QUEAdd(queue, c);
    QUEAddFirst(queue, a);
    EXPECT_EQ(QUENextElem(queue, &a), &b);
    EXPECT_EQ(QUERemove(queue, c), 0);
    EXPECT_EQ(QUERemove(queue, c), not_found);
    QUEAdd(queue, c);
    EXPECT_EQ(QUERemove(queue, b), 0);
    QUEHeader other;
    EXPECT_EQ(QUESteal(other, queue), &a);
    EXPECT_EQ(queue.count, 0);
    EXPECT_EQ(QUERemoveFirst(other), &a);
    EXPECT_EQ(QUERemoveFirst(other), &c);
    EXPECT_EQ(QUERemoveFirst(other), nullptr);
    EXPECT_EQ(other.tail, nullptr);
}

TEST(Lock, a_section_entered_twice_is_free_after_two_leaves)
{
    Kt2CriticalSection section;
    // The owner may enter again, so its own thread gets 0 even while it holds the section; it
    // takes another thread to see that it's held. The join precedes the return because the thread
    // writes into a local variable.
    const auto test_elsewhere = [&] {
        std::int32_t answer = 0;
        std::thread([&] { answer = Kt2TestCriticalSection(section); }).join();
        return answer;
    };
    Kt2EnterCriticalSection(section);
    EXPECT_EQ(Kt2TryEnterCriticalSection(section), 0);
    EXPECT_EQ(Kt2TestCriticalSection(section), 0);
    Kt2LeaveCriticalSection(section);
    EXPECT_LT(test_elsewhere(), 0);
    Kt2LeaveCriticalSection(section);
    EXPECT_EQ(test_elsewhere(), 0);
}

TEST_F(TaskTest, tasks_and_the_main_program_share_a_section)
{
    static POMCriticalSection section;
    static TestAndSetFlag flag;
    POMOpenCriticalSection(section);
    POMOpenSemaphore(flag);
    // In the first pass the owner reaches state 1 and takes both, while other isn't due yet. Six
    // ticks later the owner counts to 2 and other finds both taken; it isn't made to wait, even
    // with until_free. At 3 the owner gives both back.
    const auto work = [](POMTask& task, std::intptr_t user, int) {
        EXPECT_EQ(POMGetTaskID(), &task);
        if (user == 2) {
            EXPECT_EQ(POM_EnterCriticalSection(section), task_error::section_busy);
            EXPECT_EQ(POM_LeaveCriticalSection(section), task_error::not_the_owner);
            EXPECT_EQ(POMGetSemaphore(flag, Wait::until_free), flag_taken);
        } else if (++task.state == 3) {
            EXPECT_EQ(POM_LeaveCriticalSection(section), 0);
            POMRelinquishSemaphore(flag);
            POMSuspendTask(task);
        } else if (task.state == 1) {
            EXPECT_EQ(POM_EnterCriticalSection(section), 0);
            EXPECT_EQ(POMGetSemaphore(flag, Wait::no), 1);
        }
    };
    POMTask owner, other;
    ASSERT_EQ(POMDeclareTask(owner, 1, 0, 0, task_condition::in_loop, 0, work, 1), 0);
    ASSERT_EQ(POMDeclareTask(other, 1, 1, 0, 0, 0, work, 2), 0);
    pass();
    now += 6;
    pass();
    // The main program waits for as long as the owner has to work.
    EXPECT_EQ(POM_EnterCriticalSection(section), 0);
    // The owner's third turn took place inside the entry above: a waiting main program runs tasks,
    // with in_loop among the conditions, since the owner requires it.
    EXPECT_EQ(owner.state, 3);
    EXPECT_EQ(POMGetSemaphore(flag, Wait::until_free), 1);
    EXPECT_EQ(POM_EnterCriticalSection(section), 0);
    EXPECT_EQ(POM_LeaveCriticalSection(section), 0);
    EXPECT_EQ(POM_LeaveCriticalSection(section), 0);
    EXPECT_EQ(POM_LeaveCriticalSection(section), task_error::section_free);
}

// runs isn't emptied in between, so the single t at the end stands for one run in three calls. A
// started task makes tasks_hurry true, but not once POMRemove was called.
TEST_F(TaskTest, the_loop_runs_tasks_only_while_they_are_installed)
{
    POMTask task;
    POMInit();
    declare(task, 't', 1);
    run_tasks_in_loop();
    EXPECT_EQ(runs, "");
    POMInstall();
    run_tasks_in_loop();
    EXPECT_FALSE(tasks_hurry());
    EXPECT_EQ(POMStartTask(task), 0);
    EXPECT_TRUE(tasks_hurry());
    POMRemove();
    EXPECT_FALSE(tasks_hurry());
    run_tasks_in_loop();
    EXPECT_EQ(runs, "t");
}

TEST(StopWatch, counts_while_it_runs)
{
    Kt2SimpleStopWatch watch;
    Kt2OpenSimpleStopWatch(watch, StopWatchUnit::microseconds);
    EXPECT_EQ(Kt2GetSimpleStopWatch(watch), -1);
    Kt2StartSimpleStopWatch(watch);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_GE(Kt2GetSimpleStopWatch(watch), 5'000);
    EXPECT_LT(Kt2StopSimpleStopWatch(watch), 1'000'000);
    EXPECT_EQ(Kt2StopSimpleStopWatch(watch), -1);

    // Nobody looked for 30 hours: that counts one day, and the next one has begun.
    constexpr int day = 86'400'000;
    Kt2OpenSimpleStopWatch(watch, StopWatchUnit::milliseconds);
    Kt2StartSimpleStopWatch(watch);
    watch.start -= std::chrono::hours(30);
    EXPECT_EQ(Kt2GetSimpleStopWatch(watch), day);
    watch.start -= std::chrono::hours(1);
    // The reading after 30 hours set start anew, so this one gives a day and one hour, not 31
    // hours. Dividing by 1000 drops the milliseconds that the case itself takes.
    EXPECT_EQ(Kt2GetSimpleStopWatch(watch) / 1000, (day + 3'600'000) / 1000);
    EXPECT_EQ(Kt2StopSimpleStopWatch(watch) / 1000, 3'600);
}

TEST(Thread, runs_its_procedure_with_its_argument)
{
    int answer = 0;
    const auto set = [](void* argument) -> void* {
        *static_cast<int*>(argument) = 42;
        return nullptr;
    };
    pthread_t thread {};
    ASSERT_EQ(Kt4ThreadCreate(thread, set, &answer), 0);
    EXPECT_EQ(pthread_join(thread, nullptr), 0);
    EXPECT_EQ(answer, 42);
    EXPECT_EQ(Kt4ThreadCreate(thread, nullptr, nullptr), thread_error::bad_argument);
}
