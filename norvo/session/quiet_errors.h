// Errors that the runtime reports by itself, during work whose end is told anyway.
#pragma once

#include <utility>

namespace norvo {

// While one lives they are only written down.
class QuietErrors {
public:
    QuietErrors()
        : before(std::exchange(are_quiet, true))
    {
    }
    ~QuietErrors() { are_quiet = before; }  // also when an exception leaves
    QuietErrors(const QuietErrors&) = delete;
    QuietErrors& operator=(const QuietErrors&) = delete;

    inline static bool are_quiet = false;

private:
    const bool before;
};

}
