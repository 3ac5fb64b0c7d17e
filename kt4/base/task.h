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
    int run_conditions = 0;  // of the pass that ran it last, and of the one before
    int previous_run_conditions = 0;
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

// From the program's start until its end the event loop runs the tasks.
void POMInit();  // without any task
void POMInstall();
void POMRemove();

// Runs what is due; answers 1, and runs nothing, inside a task.
int POMSchedule();
int run_tasks(int conditions);
void run_tasks_in_loop();  // for the event loop: nothing unless installed
// Whether one is at work that goes on at every pass, however quiet the desktop is.
bool tasks_hurry();
POMTask* POMGetTaskID();  // whose procedure is running; none is the main program

void POMChangeTaskTiming(POMTask& task, int period, int flags);
void POMResetTaskTiming(POMTask& task);  // the period begins now
void POMSuspendTask(POMTask& task);
void POMResumeTask(POMTask& task);

int POMStartTask(POMTask& task);       // -1 = it is at work
int POMPutTaskToSleep(POMTask& task);  // -1 = it isn't over
void POMAbortTask(POMTask& task);
bool POMTaskIsBusy(const POMTask& task);
inline bool POMTaskIsOver(const POMTask& task)
{
    return task.state == task_state::over;
}
inline bool POMTaskIsSleeping(const POMTask& task)
{
    return task.state == task_state::sleeping;
}
inline std::int32_t POMGetTaskResult(const POMTask& task)
{
    return task.result;
}
std::int32_t POMSetTaskResult(POMTask& task, std::int32_t result);  // answers the one before

// The procedure looks at its timer with Kt2CheckSimpleTimer, and sets timer_state to -1 when it has expired.
void POMSetTaskTimer(POMTask& task, std::uint32_t tenths);
inline bool POMTaskTimedOut(const POMTask& task)
{
    return task.timer_state < 0;
}
int POMGetElapsed(POMTask& task, std::uint32_t& tenths);  // as Kt2STGetElapsed; 0 without timer

// ---- What tasks and the main program use one at a time. A task never waits; the main program lets the tasks
// run until it gets what it waits for.

struct POMCriticalSection {
    const POMTask* owner = nullptr;  // none is the main program
    int depth = 0;                   // 0 = free
};

namespace task_error {
inline constexpr std::int32_t section_busy = general_error(-9);
inline constexpr std::int32_t not_the_owner = general_error(-12);
inline constexpr std::int32_t section_free = general_error(-30);
}

void POMOpenCriticalSection(POMCriticalSection& section);
Result POM_EnterCriticalSection(POMCriticalSection& section);
Result POM_LeaveCriticalSection(POMCriticalSection& section);

enum class Wait { no, until_free };

void POMOpenSemaphore(TestAndSetFlag& flag);
void POMRelinquishSemaphore(TestAndSetFlag& flag);
Result POMGetSemaphore(TestAndSetFlag& flag, Wait wait);  // 1 = taken, or flag_taken
