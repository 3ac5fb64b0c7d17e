// What the program does by itself, while nobody or somebody with few rights sits at the desk: upgrades, the
// exchange with other installations, the night's work.
//
//     const ProgramSession session(company);
//     if (!session.result().ok())
//         return session.result();
//     ... the calls of this thread have all rights, in that company
//
// Only in the program that holds the archive: a client hears not_permitted. It is a session of its own: cards
// that the user is changing are held elsewhere for it, it has its own copies of the shared records, and it
// can't write while a Transaction of the user's session is open. Nobody sees it among the clients.
#pragma once

#include "database/client.h"

class ProgramSession {
public:
    explicit ProgramSession(std::int32_t company);  // from 1
    ~ProgramSession();                              // the calls go through the session before
    ProgramSession(const ProgramSession&) = delete;
    ProgramSession& operator=(const ProgramSession&) = delete;

    Result result() const { return begun; }

private:
    const std::int32_t before;
    Result begun;
};
