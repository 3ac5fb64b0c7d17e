#include "database/program.h"

#include <atomic>
#include <thread>
#include <utility>

namespace database {

// The requests that this side makes; the program knows more of them.
enum Request : std::int32_t {
    open_progress = 0,  // a title that the program knows, how much there is, flags
    step_to = 1,
    close_progress = 2,
    message = 4,
    open_sign = 9,  // that the program waits: 0 for the server, 1 for a colleague
    close_sign = 10,
    poll_sign = 11,  // answers below 0 until the user has given up
    clients_changed = 18,
    stop_asked = 19,  // answers -1 once the user has stopped the work
};

static ZRTCallback program = nullptr;
static std::thread::id program_thread;

static std::atomic<bool> have_clients_changed = false;

void use_program(ZRTCallback callback)
{
    program = callback;
    program_thread = std::this_thread::get_id();
}

static std::int32_t ask(std::int32_t request, std::intptr_t a = 0, std::intptr_t b = 0, std::intptr_t c = 0)
{
    return program ? program(request, a, b, c, 0) : 0;
}

Progress::Progress(Work work, int total)
    : open(program && total > 0 && std::this_thread::get_id() == program_thread)
    , total(total)
    , step(total / 100 + 1)
{
    constexpr std::intptr_t update_title = 515;
    constexpr std::intptr_t can_be_stopped = 1;
    if (!open)
        return;
    if (work == Work::updating_files) {
        ask(open_progress, update_title, total);
        return;
    }
    ask(open_progress, 0, total, can_be_stopped);
    ask(message, 0, reinterpret_cast<std::intptr_t>("Copia di sicurezza in corso"));
}

Progress::~Progress()
{
    if (open)
        ask(close_progress);
}

bool Progress::go_on(int done)
{
    if (!open || (done < shown + step && done < total))
        return true;
    shown = done;
    ask(step_to, 0, done);
    return ask(stop_asked) != -1;
}

Patience::~Patience()
{
    if (is_shown)
        ask(close_sign);
}

bool Patience::lasts()
{
    constexpr std::chrono::seconds unnoticed {1};
    if (!program || std::this_thread::get_id() != program_thread
        || std::chrono::steady_clock::now() - start < unnoticed)
        return true;
    if (!std::exchange(is_shown, true))
        ask(open_sign, static_cast<std::intptr_t>(whom));
    return ask(poll_sign) < 0;
}

void tell_of_clients()
{
    have_clients_changed = true;
}

void deliver_events()
{
    if (have_clients_changed.exchange(false))
        ask(clients_changed);
}

}
