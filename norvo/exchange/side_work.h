// Work on a thread of its own, which a server may keep waiting for ever: whoever began it can go on without
// it. So it keeps all that it needs itself, and touches neither archive nor windows.
#pragma once

#include "common/transfers.h"
#include "kt4/transfers/transfers.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"
#include "norvo/session/waiting.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <thread>

namespace norvo {

template <class Answer> class SideWork {
    using Clock = std::chrono::steady_clock;

public:
    explicit SideWork(std::function<Answer(const CopyProgress& progress)> work)
    {
        std::packaged_task<Answer()> task([work = std::move(work), signs = signs] {
            return work([signs](std::int64_t done, std::int64_t of) {
                signs->last = Clock::now();
                signs->percent = of > 0 ? static_cast<int>(done * 100 / of) : 0;
                return signs->stops.load();
            });
        });
        answer = task.get_future();
        std::thread(std::move(task)).detach();
    }

    std::optional<Answer> ended(std::chrono::milliseconds within = {})  // gives it once
    {
        return answer.wait_for(within) == std::future_status::ready ? std::optional(answer.get())
                                                                    : std::nullopt;
    }
    void stop() { signs->stops = true; }
    int percent() const { return signs->percent; }  // of the present file
    // No sign of life for so long: the server hangs.
    bool is_silent(std::chrono::seconds since) const { return Clock::now() - signs->last.load() > since; }

private:
    struct Signs {
        std::atomic<bool> stops = false;
        std::atomic<int> percent = 0;
        std::atomic<Clock::time_point> last = Clock::now();
    };
    std::shared_ptr<Signs> signs = std::make_shared<Signs>();
    std::future<Answer> answer;
};

inline constexpr std::chrono::seconds longest_silence {180};

// Meanwhile a small window says what goes on, and can stop it. `given_up`: for a server that hangs.
template <class Answer> Answer wait_for(SideWork<Answer> work, const Answer& given_up)
{
    constexpr std::chrono::milliseconds turn {20};
    constexpr std::chrono::seconds after_stop {3};
    const bool is_shown = !unattended();
    if (is_shown)
        Open_Please_Wait(MGetString(text_id::XQDO), 100, Waits::can_be_stopped);
    std::optional<Answer> answer;
    bool stops = false;
    while (!answer && !work.is_silent(stops ? after_stop : longest_silence)) {
        answer = work.ended(turn);
        if (is_shown) {
            Adjust_Please_Wait(work.percent());
            stops = Get_Please_Wait_Status();
        }
        if (stops)
            work.stop();
    }
    if (is_shown)
        Close_Please_Wait();
    return answer.value_or(given_up);
}

inline Result transfer_while_waiting(std::function<Result(const CopyProgress& progress)> work)
{
    return wait_for(SideWork<Result>(std::move(work)), Result {transfer_error::broken_off});
}

}
