/*
 * Moves the bar of running work, serves events in between, and keeps the list of the work that
 * runs. advance() and attend() both come to take_turn() when it is due, and a wish to quit found
 * there asks every entry of the list to stop.
 */
#include "norvo/prints/progress.h"

#include "kt4/base/task.h"
#include "kt4/windows/object_calls.h"
#include "kt4/windows/window.h"

#include <algorithm>
#include <vector>

namespace norvo {

static constexpr Code bar_object = id("INDI");

void Progress::reset(std::int32_t steps)
{
    total = std::max(steps, 1);
    reached = 0;
    if (window)
        WMBeginProgress(window, bar_object, total);
}

void Progress::show(std::int32_t position) const
{
    if (window)
        WMSetProgress(window, bar_object, position);
}

// Left in the queue, the wish to quit would seem unheard, and end the program when the work is done.
static void stop_for_quitting()
{
    platform::Event quit;
    if (platform::next_event(quit, 0, static_cast<unsigned>(platform::EventKind::quit)))
        stop_running_work();
}

bool Progress::is_due() const
{
    constexpr std::uint32_t longest_wait = 6;  // ticks
    return platform::ticks() - last_turn >= longest_wait;
}

void Progress::take_turn()
{
    // The time is taken before the messages are served, so a call made from within them isn't due
    // again at once.
    last_turn = platform::ticks();
    show(reached);
    MDFlushMessages();
    stop_for_quitting();
}

void Progress::advance(std::int32_t position)
{
    constexpr unsigned calls_of_a_turn = 16;
    reached = position;
    if (++calls % calls_of_a_turn == 0 || is_due())
        take_turn();
    POMSchedule();
}

void Progress::attend()
{
    if (is_due())
        take_turn();
}

void Progress::run_to_end(std::int32_t position)
{
    // With 60 of 100 reached the step is 10: the bar shows 70, 80, 90 and then 100.
    const std::int32_t step = std::max((total - position) / 4, 1);
    for (position += step; position < total; position += step) {
        show(position);
        MDFlushMessages();
    }
    show(total);
}

// ---- Work that runs

static std::vector<RunningWork*> running;

RunningWork::RunningWork(std::function<void()> stop)
    : stop(std::move(stop))
{
    running.push_back(this);
}

RunningWork::~RunningWork()
{
    std::erase(running, this);
}

bool work_is_running()
{
    return !running.empty();
}

bool stop_running_work()
{
    // A stop() must not create or destroy a RunningWork here, as that would change the list under
    // the loop.
    for (const RunningWork* work : running)
        work->stop();
    return work_is_running();
}

}
