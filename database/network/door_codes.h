// What the door answers, beside the codes of the connection.
#pragma once

#include <cstdint>

namespace database::code {
inline constexpr std::int32_t closed_to_others = -8388652;  // than the account that holds the archive
inline constexpr std::int32_t administrator_needs_password = -3901;
}
