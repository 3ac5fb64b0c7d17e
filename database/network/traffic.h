// What the program asks of its database, and what of that has travelled between a client and its server.
#pragma once

#include "database/network/codes.h"

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <utility>

namespace database {

struct Figures {
    std::int64_t least = 0;
    std::int64_t most = 0;
    std::int64_t total = 0;

    void count(std::int64_t one)
    {
        least = total == 0 ? one : std::min(least, one);
        most = std::max(most, one);
        total += one;
    }
};

struct Traffic {
    std::int64_t round_trips = 0;
    std::int64_t failures = 0;  // the connection broke in them
    Figures request_size;       // in bytes
    Figures reply_size;
    Figures time;  // of a round trip, in microseconds
};

// The calls of a thread, also those that need no server, and how they fill its seconds.
class Load {
public:
    using Moment = std::chrono::steady_clock::time_point;

    struct Second {
        std::int64_t busy = 0;  // microseconds
        std::int64_t calls = 0;
        std::int64_t idle_turns = 0;
    };

    void count_call(Moment start, Moment end)
    {
        last_time = std::chrono::duration_cast<std::chrono::microseconds>(end - start).count();
        time.count(last_time);
        Second& now = second_of(end);
        now.busy += last_time;
        ++now.calls;
    }
    void count_unanswered(std::int32_t why)
    {
        ++unanswered;
        why_unanswered = why;
    }
    void count_idle_turn() { ++second_of(std::chrono::steady_clock::now()).idle_turns; }

    Figures time;  // in microseconds
    std::int64_t last_time = 0;
    std::int64_t unanswered = 0;  // the server couldn't be asked, or a record couldn't be read
    std::int32_t why_unanswered = 0;
    Second last_second;           // the last that is over
    std::int64_t most_calls = 0;  // in one second

private:
    Second& second_of(Moment moment)
    {
        if (moment >= end_of_second) {
            last_second = std::exchange(current, {});
            most_calls = std::max(most_calls, last_second.calls);
            end_of_second = moment + std::chrono::seconds(1);
        }
        return current;
    }

    Second current;
    Moment end_of_second;
};

const Load& load();  // of this thread

// Tells whether all calls since it was made had their answer: 0, or why one had none: the server is away, the
// disk fails, a record is damaged. "There is none" is an answer. What was read meanwhile may lack a price, a
// name or a VAT rate.
class AnswerWatch {
public:
    std::int32_t result() const { return load().unanswered == before ? 0 : load().why_unanswered; }

private:
    std::int64_t before = load().unanswered;
};

// While one lives its owner looks at each answer for damage, and names the records that can't be read: no
// watch counts them.
class NamesDamage {
public:
    NamesDamage();
    ~NamesDamage();
    NamesDamage(const NamesDamage&) = delete;
    NamesDamage& operator=(const NamesDamage&) = delete;
};

}
