// Sessions of other programs, as the network service opens, follows and ends them. Any thread may ask.
#pragma once

#include "kt4/base/error.h"

#include <array>
#include <cstdint>
#include <string>

namespace database {

struct Visitor {
    std::uint32_t address = 0;  // 0 = this program's own
    std::uint16_t port = 0;
    std::int32_t client_type = 0;
    std::string machine;
    bool is_own = false;  // of the account that holds the archive: he has proved it
};

// Known to a session's client alone; with it he gets the session back after a broken connection.
using Ticket = std::array<std::byte, 32>;

// Made of the server's private key: who has it is the account that holds the archive. Zeros prove nothing.
using OwnProof = std::array<std::byte, 32>;

struct Admission {
    std::int32_t session = 0;
    Ticket ticket {};
    std::int32_t last_stored = 0;  // the serial of his last request that stored something for good
};

struct Capacity {
    int clients = 16;  // this program's own among them
    int locks = 2000;  // for each
};

Result admit(const Visitor& visitor, Capacity capacity, Admission& admission);
// Under a new number. The transactions that the client takes to be open have failed.
Result readmit(const Visitor& visitor, const Ticket& ticket, int transactions, Admission& admission);
// His connection broke: what he had begun is undone, and others may take his locks.
void suspend_session(std::int32_t session);

enum class Standing { gone, at_the_door, inside, holds_the_file };
Standing standing_of(std::int32_t session);

}
