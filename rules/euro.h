// Amounts that are kept in lire and in euro. One half is typed; the other follows once, and never back.
#pragma once

#include <cstddef>
#include <span>

namespace rules {

inline constexpr std::size_t amount_length = 8;

void euro_to_lire(std::span<const std::byte> euro, std::span<std::byte> lire, int decimals);
void lire_to_euro(std::span<const std::byte> lire, std::span<std::byte> euro, int decimals);

}
