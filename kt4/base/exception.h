// Leaving deep work at once, and the frames in which the program goes on after it. Each thread has frames of
// its own; nothing leaves across the desktop's loop.
#pragma once

#include <cstdint>
#include <functional>

// Thrown by Kt2ExcLeave; caught by a frame, or by whoever can go on without the work's result.
struct LeaveException {
    std::int32_t code;
    std::int32_t id;
    std::int32_t frame = 0;  // the one that was left
};

// Ends the program: caught in its outermost call alone.
struct FatalExit {
    std::int32_t code;
    std::int32_t id;
};

[[noreturn]] void Kt2ExcLeave(std::int32_t code, std::int32_t id);
[[noreturn]] void Kt2FatalExit(std::int32_t code, std::int32_t id);

struct Kt2ExcContext {
    std::int32_t code = 0;
    std::int32_t id = 0;
    std::int32_t frame = 0;
    int state = 0;  // 0 at first, 1 after a retry, -1 while a handler runs, -2 at the program's end
};

// A stretch of work that may be left from any depth. The frame is open as long as it lives, and knows the one
// around it.
class Kt2Exc {
public:
    explicit Kt2Exc(std::int32_t id);
    ~Kt2Exc();
    Kt2Exc(const Kt2Exc&) = delete;
    Kt2Exc& operator=(const Kt2Exc&) = delete;

    // When the work is left, the handler follows. It ends the matter, unless it calls Kt2ExcPropagate or
    // Kt2ExcRetry.
    void run(const std::function<void()>& work, const std::function<void()>& handler);

    int tries = 1;

private:
    Kt2ExcContext m_enclosing;
};

[[noreturn]] void Kt2ExcPropagate(const Kt2Exc& frame);  // hands code and id to the frame around
[[noreturn]] void Kt2ExcRetry(Kt2Exc& frame);            // begins the work anew

// Of the current frame.
const Kt2ExcContext& kt2_exc_env();
inline bool Kt2ExcActive()
{
    return kt2_exc_env().state < 0;
}
inline std::int32_t Kt2ExcCode()
{
    return kt2_exc_env().code;
}
inline std::int32_t Kt2ExcID()
{
    return kt2_exc_env().id;
}
inline std::int32_t Kt2ExcProc()
{
    return kt2_exc_env().frame;
}
