// The first frame of a connection, and its answer. Requests and replies follow, one for one; an empty frame
// ends the session.
#pragma once

#include "database/visitors.h"

#include <optional>
#include <span>
#include <vector>

namespace database {

inline constexpr std::size_t longest_request = 16 << 20;
inline constexpr std::size_t longest_request_at_door = 1024;
inline constexpr std::size_t longest_reply = 256 << 20;

struct Greeting {
    std::int32_t client_type = 0;
    std::string machine;
    std::optional<Ticket> ticket;  // of a session that is to go on
    int transactions = 0;          // that are open in it
    OwnProof proof {};
};

std::vector<std::byte> frame_of(const Greeting& greeting);
Result read_greeting(std::span<const std::byte> frame, Greeting& greeting);  // of this version alone

std::vector<std::byte> frame_of(Result status, const Admission& admission);
Result read_admission(std::span<const std::byte> frame, Admission& admission);

}
