#include "kt4/base/task.h"

#include <algorithm>

static QUEHeader ready[2];  // by priority
static bool pass_under_way = false;

static std::uint32_t after_period(std::uint32_t tick, int period)
{
    return std::max(tick + static_cast<std::uint32_t>(period) * ticks_a_tenth, 1u);
}

static bool is_due(const POMTask& task, std::uint32_t now)
{
    return task.next_run == 0 || static_cast<std::int32_t>(now - task.next_run) >= 0;
}

Result POMDeclareTask(POMTask& task, int priority, int period, int flags, int required, int forbidden,
    TaskProcedure procedure, std::intptr_t user)
{
    if (priority != 1 && priority != 2)
        return outside_range;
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
    if (task.priority != 1 && task.priority != 2)
        return bad_argument;
    return QUERemove(ready[task.priority - 1], task);
}

void POMRemoveAllTasks()
{
    for (QUEHeader& queue : ready)
        queue = {};
}

static void run(POMTask& task, int conditions, std::uint32_t now)
{
    task.procedure(task, task.user, conditions);
    if (task.period)
        task.next_run
            = after_period(task.flags & task_flag::count_from_end ? tick_count() : now, task.period);
}

namespace {

// The tasks of one queue while a pass goes through them; all go back, also when one leaves by an exception.
class Turn {
public:
    explicit Turn(QUEHeader& from)
        : queue(from)
    {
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
    ~Pass() { pass_under_way = false; }
};

}

int run_tasks(int conditions)
{
    if (pass_under_way)
        return 1;
    const Pass pass;
    for (QUEHeader& queue : ready) {
        const std::uint32_t now = tick_count();
        Turn turn(queue);
        while (POMTask* task = turn.next()) {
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

std::uint32_t next_task_run()
{
    const std::uint32_t now = tick_count();
    std::uint32_t soonest = 0;
    for (const QUEHeader& queue : ready) {
        for (const QUEElement* at = QUENextElem(queue, nullptr); at; at = QUENextElem(queue, at)) {
            const auto& task = static_cast<const POMTask&>(*at);
            if (task.flags & task_flag::suspended)
                continue;
            const std::uint32_t due = is_due(task, now) ? std::max(now, 1u) : task.next_run;
            if (!soonest || static_cast<std::int32_t>(due - soonest) < 0)
                soonest = due;
        }
    }
    return soonest;
}

void POMChangeTaskTiming(POMTask& task, int period, int flags)
{
    task.period = period;
    task.next_run = period && !(flags & task_flag::at_once) ? after_period(tick_count(), period) : 0;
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
    task.state = task_state::abort_requested;
}

void POMSetTaskTimer(POMTask& task, std::uint32_t tenths)
{
    Kt2StartSimpleTimer(task.timer, tenths);
    task.timer_state = 1;
}
