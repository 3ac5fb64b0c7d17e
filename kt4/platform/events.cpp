/*
 * Gathers what toolkit handlers and other threads deliver into one queue, and runs the waits in
 * which the program takes it out. next_event() serves the toolkit, looks for a wanted kind, does
 * idle work and then sleeps until the next deadline or its own end; with a player it moves the
 * clock instead. The queue and the idle work belong to the thread that waits, while posted work
 * crosses over under a mutex. open_queue() must run on that thread once the toolkit has its
 * dispatcher, or post() can't wake a sleeper.
 */
#include "kt4/platform/events.h"

#include "kt4/platform/clock.h"
#include "kt4/platform/player.h"

#include <QAbstractEventDispatcher>
#include <QBasicTimer>
#include <QCoreApplication>

#include <algorithm>
#include <deque>
#include <mutex>
#include <utility>

namespace platform {

static std::deque<Event> queue;

// Posted work comes from any thread; only this part of the module is shared between them.
static std::mutex posting;
static std::vector<std::function<void()>> posted;
// Null before open_queue() and after close_queue(); work posted then is stored, but wakes nobody.
static QAbstractEventDispatcher* dispatcher = nullptr;

static std::function<void()> idle_work;
// In milliseconds. At zero or below, idle work runs once per call of next_event() and not again
// while it waits.
static int idle_every = 0;
static bool idle_runs = false;

// The program gets one wait without an event before the player acts: what it does when idle is then done.
static bool had_quiet_turn = false;
// In ticks, of which sixty make a second.
static constexpr int second = 60;

static constexpr unsigned replaced_by_newer = static_cast<unsigned>(EventKind::mouse_move)
    | static_cast<unsigned>(EventKind::window_resized) | static_cast<unsigned>(EventKind::window_moved)
    | static_cast<unsigned>(EventKind::desk_resized);

void enqueue(Event event)
{
    // Only the last event in the queue can be replaced, and only for the same window. Move, press,
    // move stays three events, so the press keeps its place.
    if (!queue.empty() && queue.back().kind == event.kind && queue.back().window == event.window
        && (static_cast<unsigned>(event.kind) & replaced_by_newer))
        queue.pop_back();
    queue.push_back(std::move(event));
}

void forget(const Window* window)
{
    // Keys lose their window first and so escape the erasing below. Repeats from a held key are
    // not kept.
    for (Event& event : queue)
        if (event.window == window && event.key != Key::none && !event.repeated)
            event.window = nullptr;
    std::erase_if(queue, [=](const Event& event) { return event.window == window; });
}

void post(std::function<void()> task)
{
    const std::lock_guard guard(posting);
    posted.push_back(std::move(task));
    // Still under the lock, so close_queue() can't clear the dispatcher between the test and the
    // call.
    if (dispatcher)
        dispatcher->wakeUp();
}

void open_queue()
{
    const std::lock_guard guard(posting);
    dispatcher = QAbstractEventDispatcher::instance();
}

void close_queue()
{
    const std::lock_guard guard(posting);
    dispatcher = nullptr;
    posted.clear();
    queue.clear();
    idle_work = nullptr;
    had_quiet_turn = false;
}

static void collect_posted()
{
    std::vector<std::function<void()>> tasks;
    {
        const std::lock_guard guard(posting);
        // The swap keeps the lock short: threads that post don't wait while the events are built.
        tasks.swap(posted);
    }
    for (auto& task : tasks) {
        Event event;
        event.kind = EventKind::task;
        event.task = std::move(task);
        queue.push_back(std::move(event));
    }
}

static void serve_toolkit(QEventLoop::ProcessEventsFlags flags = QEventLoop::AllEvents)
{
    QCoreApplication::processEvents(flags);
    // processEvents() leaves deferred deletions alone, so they are sent by hand. Posted work is
    // collected last, to include what the handlers have just posted.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    collect_posted();
}

// `kinds` is a mask of EventKind bits. The oldest match wins, even when events of other kinds wait
// before it.
static auto find(unsigned kinds)
{
    return std::ranges::find_if(
        queue, [=](const Event& event) { return (static_cast<unsigned>(event.kind) & kinds) != 0; });
}

static bool take(Event& event, unsigned kinds)
{
    const auto found = find(kinds);
    if (found == queue.end())
        return false;
    event = std::move(*found);
    queue.erase(found);
    // The program has something new to react to, so it gets its quiet turn again before the player
    // acts.
    had_quiet_turn = false;
    return true;
}

void set_idle(std::function<void()> work, int every_ms)
{
    idle_work = std::move(work);
    idle_every = every_ms;
}

static void do_idle_work()
{
    // Idle work may itself wait for events; this keeps it from starting inside itself.
    if (!idle_work || idle_runs)
        return;
    // A guard object, so the flag is cleared even if the work throws.
    struct Running {
        Running() { idle_runs = true; }
        ~Running() { idle_runs = false; }
    } running;
    const auto work = idle_work;  // it may install other work
    work();
}

static void sleep(int milliseconds)
{
    // Waiting for more events has no time limit of its own. The timer's event ends it, and any
    // earlier event or wakeUp() does so sooner.
    class Alarm : public QObject {
    public:
        QBasicTimer timer;

    protected:
        void timerEvent(QTimerEvent*) override { timer.stop(); }
    } alarm;
    alarm.timer.start(std::max(1, milliseconds), Qt::PreciseTimer, &alarm);
    serve_toolkit(QEventLoop::AllEvents | QEventLoop::WaitForMoreEvents);
}

static void sleep_ticks(int ticks)
{
    // One millisecond more, so as not to wake before the tick: 1 tick gives 17 ms, 60 give 1001.
    // The sum is done in 64 bits and capped at an hour; callers loop, so a shorter sleep does no
    // harm.
    const int wait
        = static_cast<int>(std::min<std::int64_t>(std::int64_t {ticks} * 1000 / 60 + 1, 3'600'000));
    sleep(idle_work && idle_every > 0 ? std::min(wait, idle_every) : wait);
}

// With a player nothing sleeps: the clock is moved to the next moment that somebody waits for. False: there
// is none within a second, so it is the player's turn.
static bool move_clock(int left)
{
    const int due = ticks_to_deadline();
    if (due >= 0 && due <= second && due <= left) {
        advance_clock(due);
        return true;
    }
    // With no deadline and 10 ticks left, the first call moves the clock by 10 and the next
    // returns false, until take() resets the flag. A longer wait returns false without using up
    // the quiet turn.
    if (left > second || std::exchange(had_quiet_turn, true))
        return false;
    advance_clock(left);
    return true;
}

bool next_event(Event& event, int ticks, unsigned kinds)
{
    // In 64 bits, so a very large `ticks` can't overflow. Zero or less means one look without
    // sleeping.
    const std::int64_t end = std::int64_t {platform::ticks()} + std::max(ticks, 0);
    serve_toolkit();
    for (bool first = true;; first = false) {
        if (take(event, kinds))
            return true;
        if (first || idle_every > 0) {
            do_idle_work();
            // Idle work may have queued something, so look again before sleeping.
            if (take(event, kinds))
                return true;
        }
        const int due = ticks_to_deadline();
        if (due == 0) {
            forget_deadline();  // whoever declared it looks at the clock now, and declares the next one
            return false;
        }
        const int left = static_cast<int>(end - platform::ticks());
        if (left <= 0)
            return false;
        if (!player()) {
            sleep_ticks(due > 0 ? std::min(left, due) : left);
        } else if (!move_clock(left)) {
            ask_player();
            serve_toolkit();
        }
    }
}

bool peek_event(Event& event, unsigned kinds)
{
    serve_toolkit();
    const auto found = find(kinds);
    if (found == queue.end())
        return false;
    // A copy: the event stays queued, and the quiet turn is left as it was.
    event = *found;
    return true;
}

bool take_event_of(const Window& window, Event& event)
{
    serve_toolkit();
    // Takes the window's oldest event of whatever kind, without idle work or waiting.
    const auto found = std::ranges::find(queue, &window, &Event::window);
    if (found == queue.end())
        return false;
    event = std::move(*found);
    queue.erase(found);
    return true;
}

void wait_until(const std::function<bool()>& done)
{
    serve_toolkit();
    while (!done()) {
        do_idle_work();
        if (player()) {
            ask_player();
            serve_toolkit();
        } else {
            // `done` is asked again after a second at the latest, even if the toolkit has nothing
            // to report.
            sleep_ticks(second);
        }
    }
}

}
