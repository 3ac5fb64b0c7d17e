#include "kt4/base/worker.h"

#include "kt4/base/error.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <list>
#include <mutex>
#include <thread>

using std::chrono::microseconds;
using std::chrono::steady_clock;

namespace {

struct Call {
    const void* owner;
    steady_clock::time_point due;
    std::function<void()> procedure;
    microseconds period;
};

class Worker {
public:
    ~Worker()
    {
        {
            const std::lock_guard guard(m_lock);
            m_ending = true;
        }
        m_changed.notify_all();
        if (m_thread.joinable())
            m_thread.join();
    }

    void add(Call call)
    {
        const std::lock_guard guard(m_lock);
        if (!m_thread.joinable())
            m_thread = std::thread([this] { run(); });
        m_calls.push_back(std::move(call));
        m_changed.notify_all();
    }

    void forget(const void* owner)
    {
        std::unique_lock lock(m_lock);
        m_calls.remove_if([=](const Call& call) { return call.owner == owner; });
        if (m_running != owner)
            return;
        m_running_again = false;
        if (std::this_thread::get_id() != m_thread.get_id())
            m_changed.wait(lock, [=, this] { return m_running != owner; });
    }

private:
    void run()
    {
        std::unique_lock lock(m_lock);
        while (!m_ending) {
            const auto next = std::ranges::min_element(m_calls, {}, &Call::due);
            if (next == m_calls.end())
                m_changed.wait(lock);
            else if (const auto due = next->due; due > steady_clock::now())
                m_changed.wait_until(lock, due);
            else
                make(next, lock);
        }
    }

    void make(std::list<Call>::iterator which, std::unique_lock<std::mutex>& lock)
    {
        std::list<Call> call;
        call.splice(call.begin(), m_calls, which);
        m_running = call.front().owner;
        m_running_again = call.front().period > microseconds::zero();
        lock.unlock();
        const bool done = is_done(call.front().procedure);
        lock.lock();
        if (done && m_running_again) {
            call.front().due = steady_clock::now() + call.front().period;
            m_calls.splice(m_calls.end(), call);
        }
        m_running = nullptr;
        m_changed.notify_all();
    }

    // False: the work was left. The person hears of it on the main thread.
    static bool is_done(const std::function<void()>& work)
    {
        try {
            work();
            return true;
        } catch (const LeaveException& left) {
            post_to_main([left] { Kt2Err(left.code, static_cast<Code>(left.id), {}, 0); });
            return false;
        }
    }

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::list<Call> m_calls;
    const void* m_running = nullptr;  // whose call is under way
    bool m_running_again = false;     // it stays after that call
    bool m_ending = false;
    std::thread m_thread;
};

Worker& worker()
{
    static Worker one;
    return one;
}

std::atomic<void (*)(std::function<void()>)> main_post = nullptr;

}

microseconds timer_period(int count)
{
    return count < 0 ? -microseconds(count) : std::chrono::milliseconds(count);
}

void call_later(const void* owner, microseconds delay, std::function<void()> call, microseconds period)
{
    worker().add({owner, steady_clock::now() + delay, std::move(call), period});
}

void forget_calls(const void* owner)
{
    worker().forget(owner);
}

void post_to_main(std::function<void()> call)
{
    if (const auto post = main_post.load())
        post(std::move(call));
    else
        call();
}

void install_main_post(void (*post)(std::function<void()>))
{
    main_post = post;
}
