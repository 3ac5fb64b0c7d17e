// Slow hashes of passwords. Checking one takes a while, so it happens outside the engine's lock.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace database {

std::string hash_of(std::string_view password);

// What somebody says at the door, and what the archive knows of that name.
struct Claim {
    std::int32_t user = 0;  // 0 = nobody has that name
    std::string hash;       // empty: he has no password, and enters with an empty one at the desk alone
    std::string password;
    std::uint32_t address = 0;  // 0 = this program's own keyboard
    bool is_at_desk = false;    // where the archive lies, in the account that holds it
};

// The user, or the refusal. A wrong name takes as long as a wrong password, and an address that goes on
// guessing waits longer and longer.
std::int32_t prove(const Claim& claim);

void fill_at_random(std::span<std::byte> bytes);

}
