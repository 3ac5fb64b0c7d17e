// Work that goes on between the user's steps, without threads: a task's procedure is called again and again,
// and does a little each time. The event loop runs the tasks that are due; long work lets them run between
// its steps through POMSchedule.
#pragma once

#include "kt4/base/queue.h"
#include "kt4/base/timer.h"

#include <cstdint>

namespace task_state {  // any other value is a step of the task's own
inline constexpr int sleeping = 0;
inline constexpr int over = -1;
inline constexpr int start_requested = -2;
inline constexpr int waiting = -3;  // for the awaited task's result
inline constexpr int abort_requested = -4;
}

namespace task_condition {  // in which passes a task runs
inline constexpr int in_loop = 1;
inline constexpr int always = 2;
}

namespace task_flag {
inline constexpr int at_once = 0x10000;         // the first run doesn't wait for a period
inline constexpr int count_from_end = 0x40000;  // the next period begins when the run ends
inline constexpr int suspended = 0x80000;
}

struct POMTask;
using TaskProcedure = void (*)(POMTask& task, std::intptr_t user, int conditions);

// Belongs to whoever declares it, and lives until POMRemoveTask has answered success.
struct POMTask : QUEElement {
    std::int32_t result = 0;
    std::int32_t state = task_state::sleeping;
    std::int32_t resume_state = 0;
    std::int32_t timer_state = 0;  // 1 running, -1 timed out
    int priority = 0;              // 1 or 2: the first ones run before the others
    std::uint32_t next_run = 0;    // a tick; 0 = at the next pass
    int period = 0;                // tenths of a second; 0 = at every pass
    int required = 0;              // conditions
    int forbidden = 0;
    int flags = 0;
    Kt2SimpleTimer timer;
    POMTask* awaited = nullptr;
    TaskProcedure procedure = nullptr;
    std::intptr_t user = 0;
};

Result POMDeclareTask(POMTask& task, int priority, int period, int flags, int required, int forbidden,
    TaskProcedure procedure, std::intptr_t user);
// not_found while a pass has the task in its hands, also from its own procedure: it stays declared.
Result POMRemoveTask(POMTask& task);
void POMRemoveAllTasks();

// Runs what is due; answers 1, and runs nothing, inside a task.
int POMSchedule();
int run_tasks(int conditions);  // the event loop's: in_loop | always
std::uint32_t next_task_run();  // the tick when the next one is due; 0 = none is

void POMChangeTaskTiming(POMTask& task, int period, int flags);
void POMSuspendTask(POMTask& task);
void POMResumeTask(POMTask& task);

int POMStartTask(POMTask& task);       // -1 = it is at work
int POMPutTaskToSleep(POMTask& task);  // -1 = it isn't over
void POMAbortTask(POMTask& task);
bool POMTaskIsBusy(const POMTask& task);
void POMSetTaskTimer(POMTask& task, std::uint32_t tenths);
