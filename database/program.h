// What the database asks of the program it runs in: progress windows during long work, and events that reach
// it when it is idle. All of it goes through the one procedure that the program hands over at its start, on
// the thread that did so.
#pragma once

#include "database/client.h"

#include <chrono>

namespace database {

enum class Work {
    updating_files,
    backup,  // the user may stop it
};

void use_program(ZRTCallback callback);

// A progress window for as long as it lives, when there is a program to show it and something to do.
class Progress {
public:
    Progress(Work work, int total);
    ~Progress();
    Progress(const Progress&) = delete;
    Progress& operator=(const Progress&) = delete;
    // False once the user has stopped it. May be called again and again when all is done.
    bool go_on(int done);

private:
    bool open = false;
    int total = 0;
    int shown = 0;
    int step = 0;
};

// One wait for another. When it lasts the program says so, and the user may give it up.
class Patience {
public:
    enum class With { server, colleague };
    explicit Patience(With whom = With::server)
        : whom(whom)
    {
    }
    ~Patience();
    Patience(const Patience&) = delete;
    Patience& operator=(const Patience&) = delete;
    bool lasts();  // to be asked again and again

private:
    const With whom;
    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    bool is_shown = false;
};

// That somebody came, left or is about to. It waits for the program's next idle moment, and is told once.
void tell_of_clients();
void deliver_events();

}
