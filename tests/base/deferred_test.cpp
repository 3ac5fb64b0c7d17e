/*
 * Checks work that is put off to the main thread, to a worker or until a delay has passed,
 * together with the pool of fixed blocks and the interval timers. post collects what is meant for
 * the main thread and make_posted_calls runs it there, so a posted call comes only when a test
 * asks for it, often through wait_for. The fixture opens a service for each of its tests and
 * counts the calls that arrive.
 */
#include "kt4/base/deferred.h"

#include "kt4/base/worker.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <string>
#include <thread>
#include <vector>

TEST(Dispenser, blocks_go_round_in_their_turn)
{
    Kt2MemDispenser dispenser;
    EXPECT_EQ(Kt2CreateMemDispenser(dispenser, 3, 5), size_too_small);
    ASSERT_EQ(Kt2CreateMemDispenser(dispenser, 3, 6), 0);
    auto* start = static_cast<std::byte*>(Kt2GetMemBlock(dispenser));
    EXPECT_EQ(Kt2GetMemBlock(dispenser), start + 6);
    EXPECT_EQ(Kt2GetMemBlock(dispenser), start + 12);
    EXPECT_EQ(Kt2GetMemBlock(dispenser), nullptr);
    // These are one block before the start, one byte into the second block, and the end of three
    // blocks of 6.
    for (const int wrong : {-6, 7, 18})
        EXPECT_EQ(Kt2ReturnMemBlock(dispenser, start + wrong), bad_argument) << wrong;
    EXPECT_EQ(Kt2ReturnMemBlock(dispenser, start + 6), 0);
    EXPECT_EQ(Kt2ReturnMemBlock(dispenser, start + 6), bad_argument);
    EXPECT_EQ(Kt2ReturnMemBlock(dispenser, start), 0);
    EXPECT_EQ(Kt2NumOfMemDispenserFreeBlocks(dispenser), 2);
    // The first block to come back is the first to go out; a stack would give start here.
    EXPECT_EQ(Kt2GetMemBlock(dispenser), start + 6);
}

// The main thread of these tests: it calls what was posted when it is told to.
static Kt2CriticalSection guard_posted;
static std::vector<std::function<void()>> posted;

static void post(std::function<void()> call)
{
    const std::lock_guard guard(guard_posted);
    posted.push_back(std::move(call));
}

static void make_posted_calls()
{
    std::vector<std::function<void()>> calls;
    {
        // The list is taken out under the lock and run without it, so a call may post others,
        // which wait for the next round.
        const std::lock_guard guard(guard_posted);
        calls.swap(posted);
    }
    for (const auto& call : calls)
        call();
}

// Looks about once a millisecond, for at least five seconds before giving up, and makes the posted
// calls in between, as nothing else would.
static void wait_for(const std::function<bool()>& done)
{
    for (int i = 0; i < 5000 && !done(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        make_posted_calls();
    }
    EXPECT_TRUE(done());
}

class DeferredTest : public testing::Test {
protected:
    void SetUp() override
    {
        install_main_post(post);
        ASSERT_EQ(TMOpenDeferService(service, 2, 4), 0);
        calls = 0;
        on_main = 0;
    }
    void TearDown() override
    {
        EXPECT_EQ(TMCloseDeferService(service), 0);
        EXPECT_EQ(TMCloseDeferService(service), defer_error::not_pending);
        // Posts can outlive the closed service, and posted is shared, so they are run out before
        // the next test.
        make_posted_calls();
        install_main_post(nullptr);
    }
    static void count(TMDeferRef*, void* data)
    {
        int number = 0;
        std::memcpy(&number, data, sizeof number);
        calls += number;
        on_main += std::this_thread::get_id() == main_thread;
    }
    // number is gone when a late call runs, so this counts on the service keeping its own copy of
    // the bytes.
    Result defer(int number, int delay, std::uint32_t mode, TMDeferRef* reference = nullptr)
    {
        return TMDeferProcCall(service, reference, count, delay, mode, &number, sizeof number);
    }

    inline static std::atomic<int> calls = 0;
    inline static std::atomic<int> on_main = 0;
    inline static const std::thread::id main_thread = std::this_thread::get_id();
    TMDeferService service;
};

TEST_F(DeferredTest, a_call_comes_on_the_thread_that_was_asked_for)
{
    // Without mode and delay the call comes at once and gives 0; a deferred one gives 1. The
    // numbers 1, 10 and 100 let the sum show which calls have come.
    EXPECT_EQ(defer(1, 0, 0), 0);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(defer(10, 0, defer_mode::on_worker), 1);
    wait_for([] { return calls == 11; });
    EXPECT_EQ(on_main, 1);
    EXPECT_EQ(defer(100, -50, defer_mode::after_delay | defer_mode::on_worker | defer_mode::on_main), 1);
    wait_for([] { return calls == 111; });
    EXPECT_EQ(on_main, 2);
    const char long_data[33] {};
    EXPECT_EQ(TMDeferProcCall(service, nullptr, count, 0, 0, long_data, 33), defer_error::data_too_long);
}

TEST_F(DeferredTest, a_cancelled_call_never_comes_and_gives_its_room_back)
{
    TMDeferRef own;
    TMInitDeferRef(service, own);
    // This call brings its own reference and takes no room from the pool of 2, so two more fit and
    // the third is refused.
    EXPECT_EQ(defer(1, 1'000'000, defer_mode::after_delay, &own), 1);
    EXPECT_FALSE(TMElapsed(own));
    EXPECT_EQ(defer(1, 0, defer_mode::on_main), 1);
    EXPECT_EQ(defer(1, 0, defer_mode::on_main), 1);
    EXPECT_EQ(defer(1, 0, defer_mode::on_main), table_full);
    EXPECT_EQ(TMNumOfDeferredTasks(service), 3);

    EXPECT_EQ(TMCancelDeferredProcCall(service, own), defer_state::delayed);
    EXPECT_EQ(TMCancelDeferredProcCall(service, own), defer_error::not_pending);
    EXPECT_EQ(TMCancelAllDeferredTasks(service), 0);
    // Its room serves the next call, which the old post must not set off twice.
    EXPECT_EQ(defer(5, 0, defer_mode::on_main), 1);
    make_posted_calls();
    EXPECT_EQ(calls, 5);
}

TEST_F(DeferredTest, a_call_that_is_left_gives_its_room_back)
{
    const auto leave = [](TMDeferRef*, void*) {
        ++calls;
        Kt2ExcLeave(-1, 0);
    };
    ASSERT_EQ(TMDeferProcCall(service, nullptr, leave, 0, defer_mode::on_main), 1);
    EXPECT_THROW(make_posted_calls(), LeaveException);
    ASSERT_EQ(TMDeferProcCall(service, nullptr, leave, 0, defer_mode::on_worker), 1);
    // calls goes up before the leave, so the wait is for the task to be gone and its room free.
    wait_for([this] { return TMNumOfDeferredTasks(service) == 0; });
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(Kt2NumOfMemDispenserFreeBlocks(service.own_pool), 2);
}

TEST(IntervalTimer, none_of_its_calls_outlives_it)
{
    struct Line : TMIntervalTimer {
        std::atomic<int> polls = 0;
    };
    auto line = std::make_unique<Line>();
    const auto poll = [](TMIntervalTimer& timer, std::intptr_t user) {
        static_cast<Line&>(timer).polls += static_cast<int>(user);
        // The pause makes it likely that the removal meets a running call. It must wait for that
        // call, as line is freed right after.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    };
    ASSERT_EQ(TMInstallIntervalTimer(*line, -100, poll, 1), 0);
    wait_for([&] { return line->polls >= 3; });
    TMRemoveIntervalTimer(*line);
    line.reset();

    // One that ends itself from its own call.
    Line once;
    // Removal from inside the call must not wait for that same call to end, or it would hang.
    const auto end = [](TMIntervalTimer& timer, std::intptr_t) {
        TMRemoveIntervalTimer(timer);
        ++static_cast<Line&>(timer).polls;
    };
    ASSERT_EQ(TMInstallIntervalTimer(once, -100, end, 0), 0);
    wait_for([&] { return once.polls == 1; });
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    EXPECT_EQ(once.polls, 1);
    TMRemoveIntervalTimer(once);
}
