// Work at which nobody sits: the night's, an import's between two batches, what is done at the opening.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// While one lives, jobs start at once and have no window, and no alert opens: each is answered as Escape
// would answer it. What would have been said and asked is kept.
class Unattended {
public:
    Unattended();
    ~Unattended();
    Unattended(const Unattended&) = delete;
    Unattended& operator=(const Unattended&) = delete;

    std::vector<std::string> said;
    std::int32_t stop_after = -1;  // so many steps of a job; below 0: never
    // Whether a job may go on with its work; none: always.
    std::function<bool(std::string_view question)> agrees;
    // The choice between two verbs; none: the second, which loses nothing.
    std::function<bool(std::string_view question)> decides;

private:
    Unattended* const outer;
};

Unattended* unattended();  // the innermost one; none while somebody sits at the desk

}
