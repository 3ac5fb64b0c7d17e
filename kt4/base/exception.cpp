#include "kt4/base/exception.h"

namespace {

struct Retry {
    const Kt2Exc* frame;
};

thread_local Kt2ExcContext current;

}

Kt2Exc::Kt2Exc(std::int32_t id)
    : m_enclosing(current)
{
    current = {.frame = id};
}

Kt2Exc::~Kt2Exc()
{
    current = m_enclosing;
}

void Kt2Exc::run(const std::function<void()>& work, const std::function<void()>& handler)
{
    while (true) {
        try {
            try {
                return work();
            } catch (const LeaveException& left) {
                current = {left.code, left.id, left.frame, -1};
                return handler();
            }
        } catch (const Retry& retry) {
            if (retry.frame != this)
                throw;
            current.state = 1;
        }
    }
}

void Kt2ExcLeave(std::int32_t code, std::int32_t id)
{
    throw LeaveException {code, id, current.frame};
}

void Kt2FatalExit(std::int32_t code, std::int32_t id)
{
    current.code = code;
    current.id = id;
    current.state = -2;
    throw FatalExit {code, id};
}

void Kt2ExcPropagate(const Kt2Exc&)
{
    throw LeaveException {current.code, current.id, current.frame};
}

void Kt2ExcRetry(Kt2Exc& frame)
{
    ++frame.tries;
    throw Retry {&frame};
}

const Kt2ExcContext& kt2_exc_env()
{
    return current;
}
