// What the calls of the database answer when there is a network between them and the archive.
#pragma once

#include <cstdint>

namespace database::code {
inline constexpr std::int32_t no_free_connection = -8388618;
inline constexpr std::int32_t server_silent = -8388620;     // nobody answers at that address
inline constexpr std::int32_t connection_lost = -8388640;   // nothing was stored; a later call tries again
inline constexpr std::int32_t answer_lost = -8388641;       // the write may be stored: see fate_of_write
inline constexpr std::int32_t stored_already = -8388642;    // its answer was lost
inline constexpr std::int32_t session_ended = -8388643;     // the server doesn't know it any more
inline constexpr std::int32_t other_server_key = -8388644;  // than the one that was confirmed
inline constexpr std::int32_t other_version = -8388645;     // of Norvo at the other end
inline constexpr std::int32_t port_in_use = -8388646;
inline constexpr std::int32_t no_encryption = -8388647;  // OpenSSL is missing or fails
inline constexpr std::int32_t archive_busy = -8388648;   // another's long transaction is changing it
inline constexpr std::int32_t server_disk_full = -8388650;
inline constexpr std::int32_t server_disk_fails = -8388651;
inline constexpr std::int32_t too_many_attempts = -8388649;  // with wrong passwords
}
