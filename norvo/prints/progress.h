// What prints and jobs share while they run: a bar that keeps the program alive, and the promise that the
// company stays open under them.
#pragma once

#include <cstdint>
#include <functional>

struct WMRecord;

namespace norvo {

// The bar 'INDI' of a window. Without a window it only lets events and tasks have their turn.
class Progress {
public:
    explicit Progress(WMRecord* window = nullptr)
        : window(window)
    {
    }

    void reset(std::int32_t total);  // 0 counts as 1
    // Events are served at every 16th call, and whenever 100 ms have passed: the stop button always answers.
    void advance(std::int32_t position);
    void attend();  // within a long step: events are served whenever 100 ms have passed
    void run_to_end(std::int32_t position);

private:
    void show(std::int32_t position) const;
    bool is_due() const;
    void take_turn();

    WMRecord* window;
    std::int32_t total = 1;
    std::int32_t reached = 0;
    unsigned calls = 0;
    std::uint32_t last_turn = 0;  // ticks
};

// While one lives, whoever would close the company, change the year or quit asks it to stop, and is refused.
class RunningWork {
public:
    explicit RunningWork(std::function<void()> stop);
    ~RunningWork();
    RunningWork(const RunningWork&) = delete;
    RunningWork& operator=(const RunningWork&) = delete;

private:
    friend bool stop_running_work();
    std::function<void()> stop;
};

bool work_is_running();
bool stop_running_work();  // false: there is none

}
