// A cable between one client at a time and a server, which a test can cut.
#pragma once

#include "served.h"

#include <atomic>

// Two carrier threads pass bytes between near, the client's side, and far, the server's. The
// countdown has its own mutex because count_answer runs on a carrier: cut joins the carriers while
// it holds lock, so taking lock there would deadlock.
class Cable {
public:
    explicit Cable(const server_record& server)
        : end(server)
        , far_end(server.endpoint)
    {
        // Draws ports from 30000 to 32699 until one can be opened, so a port already in use costs
        // just another round.
        for (std::random_device random; !listener;) {
            end.endpoint.port = static_cast<std::uint16_t>(30'000 + random() % 2'700);
            listener = database::Listener::open(end.endpoint.port, database::Reach::this_machine,
                {[this](database::Socket client, database::Endpoint) { plug_in(std::move(client)); },
                    [] { return std::nullopt; }});
        }
    }
    ~Cable()
    {
        listener.reset();
        cut();
    }

    void cut()
    {
        is_cut = true;
        const std::lock_guard guard(lock);
        unplug();
    }

    enum class Break { lasting, momentary };  // the next connection finds it whole

    void loses_answer_after(int answers, Break wanted = Break::lasting)
    {
        const std::lock_guard guard(counting);
        answers_left = answers;
        kind = wanted;
    }

    bool mend()  // answers whether it was cut
    {
        const std::lock_guard guard(counting);
        answers_left = -1;
        kind = Break::lasting;
        return is_cut.exchange(false);
    }

    std::atomic<bool> hangs = false;  // what is on its way arrives afterwards

    server_record end;  // where the client connects

private:
    void unplug()
    {
        // The sockets are shut first to wake carriers that wait in receive; clearing the vector
        // then joins them.
        near.shut();
        far.shut();
        carriers.clear();
    }

    void plug_in(database::Socket client)
    {
        const std::lock_guard guard(lock);
        // The old carriers hold references to near and far, so they must have ended before the
        // sockets are replaced.
        unplug();
        if (kind == Break::momentary)
            is_cut = false;
        if (is_cut)
            return;
        near = std::move(client);
        far = database::connect_to(far_end, soon());
        carriers.emplace_back([this] { carry(near, far); });
        carriers.emplace_back([this] { carry(far, near); });
    }

    void count_answer()
    {
        const std::lock_guard guard(counting);
        // With 2, two pieces pass (2 to 1, 1 to 0) and the third cuts the cable, leaving -1, which
        // counts nothing.
        if (answers_left >= 0 && answers_left-- == 0)
            is_cut = true;
    }

    void carry(database::Socket& from, database::Socket& to)
    {
        std::array<std::byte, 16384> bytes;
        while (const std::size_t length = from.receive(bytes, soon())) {
            while (hangs)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            // Counted before is_cut is looked at, so the piece that ends the countdown is itself
            // lost. An answer longer than 16384 bytes counts more than once.
            if (&to == &near)
                count_answer();
            if (is_cut || !to.send(std::span(bytes).first(length), soon()))
                break;
        }
        from.shut();
        to.shut();
    }

    static database::Deadline soon() { return database::in(std::chrono::seconds(60)); }

    const database::Endpoint far_end;
    std::atomic<bool> is_cut = false;
    std::atomic<Break> kind = Break::lasting;
    std::mutex counting;  // an answer that nobody waits for may pass while the cable is mended
    int answers_left = -1;
    std::mutex lock;
    database::Socket near;
    database::Socket far;
    std::vector<std::jthread> carriers;
    std::unique_ptr<database::Listener> listener;
};
