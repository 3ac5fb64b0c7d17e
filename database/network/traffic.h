// What has travelled between a client and its server.
#pragma once

#include <algorithm>
#include <cstdint>

namespace database {

struct Traffic {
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

    std::int64_t round_trips = 0;
    std::int64_t failures = 0;  // the connection broke in them
    Figures request_size;       // in bytes
    Figures reply_size;
    Figures time;  // of a round trip, in microseconds
};

}
