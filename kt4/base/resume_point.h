// For procedures that wait in their middle: each call does a step and returns, and the next one goes on
// behind the place where the last one waited. What must outlive a wait lies beside the point, not in local
// variables.
//
//     switch (till.point.resume()) {
//     case ResumePoint::start:
//         send(till, question);
//         return till.point.wait_at(1);
//     case 1:
//         if (!has_answer(till))
//             return till.point.wait_at(1);
//         note_answer(till);
//         return till.point.start_over();
//     }
#pragma once

#include <cstdint>

class ResumePoint {
public:
    static constexpr std::int32_t start = 0;
    enum class State { fresh = -1, runs = 0, waits = 1 };

    // The step to go on with.
    std::int32_t resume()
    {
        now = State::runs;
        return step;
    }
    void wait_at(std::int32_t next)
    {
        step = next;
        now = State::waits;
    }
    void start_over() { wait_at(start); }
    State state() const { return now; }

private:
    std::int32_t step = start;
    State now = State::fresh;
};
