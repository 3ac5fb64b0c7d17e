// The backup of a damaged archive: it replaces no whole one, and lies beside it.
#pragma once

#include <cstdint>
#include <string>

namespace database {

inline constexpr std::int32_t copied_apart = 1;  // back_up_archive answers it then
std::string damaged_copy_of(const std::string& path);

}
