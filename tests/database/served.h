// The open archive, served on a free port of this machine to everybody, and colleagues who work in it from
// there as from another machine.
#pragma once

#include "database/network/codes.h"
#include "database/network/servers.h"
#include "database/network/service.h"
#include "tests/files/scratch.h"

#include <condition_variable>
#include <functional>
#include <future>
#include <mutex>
#include <random>
#include <thread>

class Served {
public:
    explicit Served(database::ServiceSettings wanted = {})
        : settings(wanted)
    {
        settings.reach = database::Reach::network;
        for (std::random_device random; !database::service_is_listening();) {
            settings.port = static_cast<std::uint16_t>(30'000 + random() % 2'700);
            database::confine_network(settings.port);
            ignore(database::configure_service(settings), "the start tells");
            ignore(ZRTServerStartService(keys / "key"), "another port is tried");
        }
        server.endpoint = {database::this_machine, settings.port};
        ignore(database::own_fingerprint(server.fingerprint), "no client gets in without it");
    }
    ~Served() { ignore(ZRTServerStopService(0), "it can't fail"); }

    Scratch keys;
    database::ServiceSettings settings;
    server_record server;
};

// A client on a thread of its own, which keeps its session from one piece of work to the next.
class Colleague {
public:
    explicit Colleague(const server_record& server)
    {
        session = does([&] { return ZRTSetServer(&server), ZRTInternalLogin(0).code; });
    }
    ~Colleague()
    {
        hand_over({});
        thread.join();
    }

    template <class Work> std::future<std::invoke_result_t<Work>> begins(Work work)
    {
        auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work>()>>(std::move(work));
        hand_over([task] { (*task)(); });
        return task->get_future();
    }
    template <class Work> std::invoke_result_t<Work> does(Work work) { return begins(std::move(work)).get(); }

    std::int32_t session = 0;  // or the refusal

private:
    void hand_over(std::function<void()> work)
    {
        const std::lock_guard guard(lock);
        waiting.push_back(std::move(work));
        arrived.notify_one();
    }

    void run()
    {
        for (std::size_t next = 0;; ++next) {
            std::unique_lock guard(lock);
            arrived.wait(guard, [&] { return next < waiting.size(); });
            const std::function<void()> work = waiting[next];
            guard.unlock();
            if (!work)
                return;
            work();
        }
    }

    std::mutex lock;
    std::condition_variable arrived;
    std::vector<std::function<void()>> waiting;
    std::thread thread {[this] { run(); }};
};

// What another thread brings about in a moment.
inline bool comes_true(const std::function<bool()>& condition)
{
    const database::Deadline deadline = database::in(std::chrono::seconds(60));
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return true;
}
