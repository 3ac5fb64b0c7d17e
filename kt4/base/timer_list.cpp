/*
 * Runs the timers in a caller's queue: a walk finds one that is due, gives it its turn and begins
 * the search anew. The turn marks the timer as running, then notes its last run and unlinks it if
 * it runs once. All lists share two counters: the walks under way, which hold back TMKillTimer,
 * and the latest walk's number, which shows who was called.
 */
#include "kt4/base/timer_list.h"

#include "kt4/base/timer.h"

#include <algorithm>
#include <memory>
#include <new>

static int walks_under_way = 0;
static std::uint32_t last_walk = 0;

static TMTimer* after(const QUEHeader& list, const TMTimer* timer)
{
    return static_cast<TMTimer*>(QUENextElem(list, timer));
}

static Result unlink(QUEHeader& list, TMTimer& timer)
{
    const Result removed = QUERemove(list, timer);
    // Only a timer that TMStartTimer allocated is deleted, and only once it has left the list.
    if (removed.ok() && timer.of_the_list)
        std::default_delete<TMTimer>()(&timer);
    return removed;
}

// The first run is due a full period after the start. The timer takes the latest walk's number, so
// a walk under way passes it by even when its period is 0.
TMTimer* TMStartTimer(QUEHeader& list, TMTimer* timer, std::intptr_t key, int kind, std::uint32_t period,
    TimerRuns runs, TimerProcedure procedure, std::intptr_t user_1, std::intptr_t user_2)
{
    const bool of_the_list = !timer;
    if (of_the_list)
        timer = new (std::nothrow) TMTimer;
    if (!timer)
        return nullptr;
    *timer
        = {{}, key, tick_count(), period, 0, last_walk, kind, runs, of_the_list, procedure, user_1, user_2};
    QUEAdd(list, *timer);
    return timer;
}

Result TMKillTimer(QUEHeader& list, TMTimer& timer)
{
    // A Turn still writes to its timer after the call, so none may be ended while a walk runs, on
    // whichever list.
    return walks_under_way ? Result(walk_under_way) : unlink(list, timer);
}

TMTimer* TMFindTimer(const QUEHeader& list, std::intptr_t key)
{
    TMTimer* timer = after(list, nullptr);
    while (timer && timer->key != key)
        timer = after(list, timer);
    return timer;
}

namespace {

// One timer's turn: it ends as the timer's rule says, also when the call leaves by an exception.
class Turn {
public:
    Turn(QUEHeader& of, TMTimer& whose, std::uint32_t now)
        : list(of)
        , timer(whose)
        , start(now)
    {
        timer.running_since = std::max(now, 1u);
    }
    ~Turn()
    {
        timer.running_since = 0;
        // The next period counts from the walk's start, not the call's end, and missed periods are
        // dropped. Unlinking comes last because it may delete the timer.
        timer.last_run = start;
        if (timer.runs == TimerRuns::once)
            ignore(unlink(list, timer), "it may have left by itself");
    }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

private:
    QUEHeader& list;
    TMTimer& timer;
    std::uint32_t start;
};

struct Walk {
    Walk() { ++walks_under_way; }
    ~Walk() { --walks_under_way; }
    const std::uint32_t number = ++last_walk;
};

}

static bool is_due(const TMTimer& timer, std::uint32_t now)
{
    return !timer.running_since && now - timer.last_run >= timer.period;
}

static void call(
    QUEHeader& list, TMTimer& timer, std::uint32_t now, const std::function<void(TMTimer&)>& walker)
{
    const Turn turn(list, timer, now);
    if (timer.kind == timer_kind::own_procedure)
        timer.procedure(timer);
    else if (timer.kind != timer_kind::none && walker)
        walker(timer);
}

// Nothing but the list itself is remembered over a call, which may change it: the search for the next timer
// begins anew, and passes by those that this walk, or a later one within it, has called.
void TMWalkTimers(QUEHeader& list, const std::function<void(TMTimer&)>& walker, std::uint32_t budget)
{
    const Walk walk;
    const std::uint32_t now = tick_count();
    TMTimer* timer = after(list, nullptr);
    // The budget is checked between calls; it doesn't cut one short.
    while (timer && (!budget || tick_count() - now <= budget)) {
        // The signed difference survives a wrap of the counter. If walk 8 ran within walk 7 and
        // called this timer, 8 - 7 is 1, and walk 7 passes it by.
        if (static_cast<std::int32_t>(timer->last_walk - walk.number) >= 0 || !is_due(*timer, now)) {
            timer = after(list, timer);
            continue;
        }
        // Noted before the call, since the timer may be gone afterwards.
        timer->last_walk = walk.number;
        call(list, *timer, now, walker);
        timer = after(list, nullptr);
    }
}

std::uint32_t next_timer_run(const QUEHeader& list)
{
    const std::uint32_t now = tick_count();
    std::uint32_t soonest = 0;
    for (const TMTimer* timer = after(list, nullptr); timer; timer = after(list, timer)) {
        if (timer->running_since)
            continue;
        // An overdue timer counts as due now, and tick 0 becomes 1 because 0 means none.
        const std::uint32_t due = std::max(is_due(*timer, now) ? now : timer->last_run + timer->period, 1u);
        if (!soonest || static_cast<std::int32_t>(due - soonest) < 0)
            soonest = due;
    }
    return soonest;
}
