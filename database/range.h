// A piece of a walk, asked for in one request. The engine remembers nothing: the client says where it stands.
#pragma once

#include "database/protocol.h"

#include <optional>
#include <string>

namespace database {

struct Range {
    Code archive = 0;
    std::int32_t warehouse = 0;
    int key = 0;                // 0: in the order of ids
    std::string first;          // values of the key; empty = no limit
    std::string last;           // takes in all keys that begin with it
    std::int32_t after_id = 0;  // the place reached, as the engine gave it; 0 = none yet
    std::string after_key;
    std::int32_t most = 0;
    bool with_entries = false;  // a KeyEntry stands before each record
};

inline constexpr std::int32_t range_is_complete = 1;  // the reply's status; 0 when more may follow

std::vector<std::byte> request_for(const Range& range);
std::optional<Range> range_in(const Header& ask, std::string_view data);

// In the reply each record begins with its place.
void append_place(std::vector<std::byte>& reply, std::int32_t id, std::string_view key);
bool take_place(ConstBytes& rest, Range& reached);  // false when there is none

}
