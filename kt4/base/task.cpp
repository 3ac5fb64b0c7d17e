/*
 * Calls the procedures of tasks in passes: each pass goes through the two queues in the order of
 * priority and runs a task when its conditions, its flags and its time allow it. A pass never
 * begins inside another, and `running` tells whose procedure is at work. Critical sections and
 * semaphores rely on it: a task gets its refusal at once, while the main program makes passes
 * until it is served. All this state is in plain variables, so the calls belong in one thread.
 */
#include "kt4/base/task.h"

#include <algorithm>
#include <chrono>
#include <thread>
#include <utility>

static QUEHeader ready[2];  // by priority
static bool installed = false;
static bool pass_under_way = false;
static POMTask* running = nullptr;  // none is the main program

static std::uint32_t after_period(std::uint32_t tick, int period)
{
    // A sum that wraps round to 0 becomes 1, because 0 in next_run means at once.
    return std::max(tick + static_cast<std::uint32_t>(period) * ticks_a_tenth, 1u);
}

static bool is_due(const POMTask& task, std::uint32_t now)
{
    // The signed difference outlasts the wrap of the tick: with now 5 and next_run 0xFFFFFFFE it
    // is 7, so the task is due.
    return task.next_run == 0 || static_cast<std::int32_t>(now - task.next_run) >= 0;
}

Result POMDeclareTask(POMTask& task, int priority, int period, int flags, int required, int forbidden,
    TaskProcedure procedure, std::intptr_t user)
{
    if (priority != 1 && priority != 2)
        return outside_range;
    // Everything falls back to its default, so the task is sleeping. Passes call its procedure all
    // the same; the state is for the procedure to look at.
    task = {};
    task.priority = priority;
    task.flags = flags;
    task.required = required;
    task.forbidden = forbidden;
    task.procedure = procedure;
    task.user = user;
    POMChangeTaskTiming(task, period, flags);
    QUEAdd(ready[priority - 1], task);
    return 0;
}

Result POMRemoveTask(POMTask& task)
{
    // A task that was never declared has priority 0, which would reach in front of the array.
    if (task.priority != 1 && task.priority != 2)
        return bad_argument;
    return QUERemove(ready[task.priority - 1], task);
}

void POMRemoveAllTasks()
{
    for (QUEHeader& queue : ready)
        queue = {};
}

void POMInit()
{
    POMRemoveAllTasks();
    installed = false;
}

void POMInstall()
{
    installed = true;
}

void POMRemove()
{
    installed = false;
}

static void run(POMTask& task, int conditions, std::uint32_t now)
{
    task.previous_run_conditions = std::exchange(task.run_conditions, conditions);
    running = &task;
    // Also when the work is left: its failure is told once in a period, not at every turn.
    struct NextPeriod {
        POMTask& task;
        std::uint32_t begin;
        ~NextPeriod()
        {
            // Read after the procedure, so a period it has set itself counts already. `begin` is
            // the tick at which the turn of the whole queue began, not this task's start.
            if (task.period)
                task.next_run = after_period(
                    task.flags & task_flag::count_from_end ? tick_count() : begin, task.period);
        }
    } const next {task, now};
    task.procedure(task, task.user, conditions);
}

namespace {

// The tasks of one queue while a pass goes through them; all go back, also when one leaves by an exception.
class Turn {
public:
    explicit Turn(QUEHeader& from)
        : queue(from)
    {
        // The queue is emptied first: what a procedure declares into it meanwhile waits for the
        // next pass.
        QUESteal(left, queue);
    }
    ~Turn()
    {
        while (next()) { }
    }
    Turn(const Turn&) = delete;
    Turn& operator=(const Turn&) = delete;

    POMTask* next()
    {
        // A task goes back only when its procedure has returned. Once the turn is through, current
        // is null, so the destructor adds nothing twice.
        if (current)
            QUEAdd(queue, *current);
        current = static_cast<POMTask*>(QUERemoveFirst(left));
        return current;
    }

private:
    QUEHeader& queue;
    QUEHeader left;
    POMTask* current = nullptr;
};

struct Pass {
    Pass() { pass_under_way = true; }
    ~Pass()
    {
        pass_under_way = false;
        running = nullptr;
    }
};

}

int run_tasks(int conditions)
{
    // An inner pass would clear `running` at its end, while the outer procedure is still at work.
    if (pass_under_way)
        return 1;
    const Pass pass;
    for (QUEHeader& queue : ready) {
        const std::uint32_t now = tick_count();
        Turn turn(queue);
        while (POMTask* task = turn.next()) {
            // All required bits and no forbidden one: a task that requires in_loop is passed over
            // by POMSchedule, which gives only always.
            const bool fits
                = (conditions & task->required) == task->required && !(conditions & task->forbidden);
            if (fits && !(task->flags & task_flag::suspended) && is_due(*task, now))
                run(*task, conditions, now);
        }
    }
    return 0;
}

int POMSchedule()
{
    return run_tasks(task_condition::always);
}

void run_tasks_in_loop()
{
    if (installed)
        run_tasks(task_condition::in_loop | task_condition::always);
}

bool tasks_hurry()
{
    for (const QUEHeader& queue : ready) {
        for (const QUEElement* at = QUEGetFirst(queue); at; at = QUENextElem(queue, at)) {
            const auto& task = static_cast<const POMTask&>(*at);
            if (task.period == 0 && POMTaskIsBusy(task) && !(task.flags & task_flag::suspended))
                return installed;
        }
    }
    return false;
}

POMTask* POMGetTaskID()
{
    return running;
}

void POMChangeTaskTiming(POMTask& task, int period, int flags)
{
    task.period = period;
    // These flags decide only about the first run; count_from_end is read from task.flags, which
    // stay as they are.
    task.next_run = period && !(flags & task_flag::at_once) ? after_period(tick_count(), period) : 0;
}

void POMResetTaskTiming(POMTask& task)
{
    POMChangeTaskTiming(task, task.period, 0);
}

void POMSuspendTask(POMTask& task)
{
    task.flags |= task_flag::suspended;
}

void POMResumeTask(POMTask& task)
{
    task.flags &= ~task_flag::suspended;
}

bool POMTaskIsBusy(const POMTask& task)
{
    return task.state != task_state::over && task.state != task_state::sleeping;
}

int POMStartTask(POMTask& task)
{
    if (POMTaskIsBusy(task))
        return -1;
    task.result = 0;
    task.timer_state = 0;
    task.state = task_state::start_requested;
    return 0;
}

int POMPutTaskToSleep(POMTask& task)
{
    if (task.state != task_state::over)
        return -1;
    task.state = task_state::sleeping;
    return 0;
}

void POMAbortTask(POMTask& task)
{
    // The task stays busy until its procedure sees this and sets another state.
    task.state = task_state::abort_requested;
}

std::int32_t POMSetTaskResult(POMTask& task, std::int32_t result)
{
    return std::exchange(task.result, result);
}

void POMSetTaskTimer(POMTask& task, std::uint32_t tenths)
{
    Kt2StartSimpleTimer(task.timer, tenths);
    task.timer_state = 1;
}

int POMGetElapsed(POMTask& task, std::uint32_t& tenths)
{
    return task.timer_state == 0 ? 0 : Kt2STGetElapsed(task.timer, tenths);
}

// Only a task can free what the main program waits for.
static void let_tasks_run()
{
    // Not run_tasks_in_loop, which would do nothing unless installed, and the wait would have no
    // end.
    run_tasks(task_condition::in_loop | task_condition::always);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void POMOpenCriticalSection(POMCriticalSection& section)
{
    section = {};
}

Result POM_EnterCriticalSection(POMCriticalSection& section)
{
    while (section.depth > 0 && section.owner != running) {
        // A task can't wait here: no other task runs before its procedure returns, so the owner
        // couldn't leave.
        if (running)
            return task_error::section_busy;
        let_tasks_run();
    }
    section.owner = running;
    ++section.depth;
    return 0;
}

Result POM_LeaveCriticalSection(POMCriticalSection& section)
{
    if (section.depth == 0)
        return task_error::section_free;
    if (section.owner != running)
        return task_error::not_the_owner;
    // The owner's name stays behind at depth 0; the depth alone tells that the section is free.
    --section.depth;
    return 0;
}

void POMOpenSemaphore(TestAndSetFlag& flag)
{
    SYNInitTS(flag);
}

void POMRelinquishSemaphore(TestAndSetFlag& flag)
{
    SYNClearTS(flag);
}

Result POMGetSemaphore(TestAndSetFlag& flag, Wait wait)
{
    while (true) {
        const Result taken = SYNTestAndSetTS(flag);
        if (taken.ok() || wait == Wait::no || running)
            return taken;
        let_tasks_run();
    }
}
