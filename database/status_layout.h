// The database's status as it travels: the file's name, the length of a waiting message (-1 asks the client
// to leave), a line for each archive, then the message.
#pragma once

#include <cstddef>

namespace database::status_layout {

inline constexpr std::size_t name_length = 32;
inline constexpr std::size_t message_length = name_length;  // its place, as of those below
inline constexpr std::size_t first_line = message_length + 2;

// In a line, behind the archive's code
inline constexpr std::size_t records = 4;
inline constexpr std::size_t changes = 8;
inline constexpr std::size_t is_shared = 12;
inline constexpr std::size_t line_length = 14;

// Behind the line of an archive that was asked for alone
inline constexpr std::size_t last_id = line_length;

}
