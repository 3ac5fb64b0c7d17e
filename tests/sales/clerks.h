// Client processes that confirm invoices as fast as they can. They are copies of this process, made before it
// has any thread, and so begin with its session's settings.
#pragma once

#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/sales/confirmation.h"
#include "norvo/session/session.h"
#include "norvo/session/unattended.h"

#include <atomic>
#include <csignal>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace norvo {

// Writes a copy of the draft and confirms it. Who finds the numbers in use waits for them, without a window.
inline bool confirm_another(Document draft)
{
    const Unattended nobody;
    if (!add_card(draft).ok())
        return false;
    Result confirmed = database::code::cancelled;  // as after a long wait
    while (confirmed == database::code::cancelled)
        confirmed = confirm_document(draft.number(), {{}, [](const Document&) { return true; }});
    return confirmed == newly_confirmed;
}

class Clerks {
public:
    Clerks(int count, const Document& draft)
        : board(*new (
            ::mmap(nullptr, sizeof(Board), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Board)
    {
        while (std::ssize(processes) < count) {
            const pid_t process = ::fork();
            if (process == 0)
                std::_Exit(work(draft) ? 0 : 1);
            if (process < 0)
                break;
            processes.push_back(process);
        }
    }
    ~Clerks()
    {
        while (!processes.empty())
            kill_one();
        ::munmap(&board, sizeof board);
    }

    void start(const server_record& server)
    {
        server.fingerprint.copy(board.fingerprint, sizeof board.fingerprint - 1);
        board.proof = server.proof;
        board.port = server.endpoint.port;
    }

    // The invoice at which each of them is gets done.
    void pause()
    {
        board.pauses = true;
        while (board.resting < board.at_work)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void go_on() { board.pauses = false; }

    int at_work() const { return board.at_work; }
    int confirmed() const { return board.confirmed; }  // as far as they have heard

    void kill_one()
    {
        ::kill(processes.back(), SIGKILL);
        wait_for_one();
    }

    bool stop()  // false when one of them had a failure
    {
        board.stops = true;
        bool all_well = true;
        while (!processes.empty())
            all_well = wait_for_one() && all_well;
        return all_well;
    }

private:
    struct Board {
        char fingerprint[64] {};
        decltype(server_record::proof) proof {};
        std::atomic<std::uint16_t> port;
        std::atomic<int> at_work;
        std::atomic<int> confirmed;
        std::atomic<bool> pauses;
        std::atomic<int> resting;
        std::atomic<bool> stops;
    };

    bool wait_for_one()
    {
        int status = -1;
        ::waitpid(processes.back(), &status, 0);
        processes.pop_back();
        return status == 0;
    }

    void rest()
    {
        if (!board.pauses)
            return;
        for (++board.resting; board.pauses && !board.stops;)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        --board.resting;
    }

    bool work(const Document& draft)
    {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        while (board.port == 0)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        server_record server;
        server.endpoint = {database::this_machine, board.port};
        server.fingerprint = board.fingerprint;
        server.proof = board.proof;
        ZRTSetServer(&server);
        if (!ZRTInternalLogin(0).ok() || !ZRTClientSetREF(zrt_udp.warehouse).ok())
            return false;
        for (++board.at_work; !board.stops; ++board.confirmed) {
            rest();
            if (!confirm_another(draft)) {
                --board.at_work;
                return false;
            }
        }
        return ZRTLogout().ok();
    }

    Board& board;
    std::vector<pid_t> processes;
};

}
