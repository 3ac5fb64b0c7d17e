// Keys as bytes whose plain order is the order of the key, whatever its fields are.
#pragma once

#include "database/archive.h"

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace database {

using ConstBytes = std::span<const std::byte>;

// Bytes of a record as they stand, with their filling.
inline std::string_view text_at(ConstBytes record, std::size_t offset, std::size_t length)
{
    return {reinterpret_cast<const char*>(record.data()) + offset, length};
}

// Where a card of this archive has the code by which others name it.
inline const Segment& code_of(const Archive& archive)
{
    return key_of(archive, 1).segments[0];
}

// The key's own fields as the record stores them, one after the other: the form in which callers give keys.
// `side` 1 is the second entry of a record that has two.
std::string native_key(const Key& key, ConstBytes record, int side = 0);

// What a search looks for: all keys that begin with these bytes.
struct Search {
    std::string from;
    std::string native;  // when not empty, the record's own fields must begin with it too
};

// A value may stop after any whole field or inside a text; one that is longer than the key must end in
// blanks. Nothing when no record can have it.
std::optional<Search> encode(const Key& key, std::string_view native);

// The whole key of a stored record.
std::string encode_whole(const Key& key, std::string_view native);

// Whether a record's fields begin with what a search left over.
bool begins_with(std::string_view native, std::string_view wanted);

}
