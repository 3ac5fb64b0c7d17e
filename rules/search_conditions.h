// What a person asks of the records that a search, a print or an elaboration takes: conditions on their
// fields, in one flat block that travels to the database as it stands.
//
// The block begins with the number of archives, then for each its code, its number of conditions and where
// they begin. A condition has 128 bytes: kind, type, offset and length of the field; a value of at most 50
// bytes and its length; a second one, whose length is in a list the number of its values; the field's id. All
// numbers have 32 bits.
#pragma once

#include "kt4/base/code.h"

#include <cstddef>
#include <cstdint>
#include <span>

enum class ConditionKind : std::int32_t {
    less = 1,
    less_or_equal,
    greater,
    greater_or_equal,
    equal,
    between,
    begins,  // numbers: equal
    unlike,
    contains,
    one_of  // this condition's value or one of those that follow it
};

// How many conditions there are for an archive.
std::int32_t some_in_other_options(Code archive, std::span<const std::byte> search_desc);

// Whether a record meets all conditions of its archive. Texts compare by their letters, whatever the case and
// the accents. No record meets a condition that reaches beyond it or beyond the block.
bool pass_other_options(
    Code archive, std::span<const std::byte> record, std::span<const std::byte> search_desc);
