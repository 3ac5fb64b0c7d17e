// One record changed in two places: each keeps what it changed.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace database {

// Lays over `current` what differs between `seen`, the record as the writer read it, and `written`. Where
// both sides changed neighbouring bytes the writer's hold, so a number is never mixed from two.
void merge_changes(
    std::span<std::byte> current, std::span<const std::byte> seen, std::span<const std::byte> written);

// A counter in a shared record: of two raised values the larger stays; one that the writer lowered is his
// wish.
std::int32_t merged_counter(std::int32_t seen, std::int32_t written, std::int32_t current);

}
