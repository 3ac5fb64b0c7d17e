// The lire that follow from a typed amount in euro, where records hold both.
#pragma once

#include <cstddef>
#include <span>

namespace rules {

inline constexpr std::size_t amount_length = 8;

void euro_to_lire(std::span<const std::byte> euro, std::span<std::byte> lire, int decimals);

}
