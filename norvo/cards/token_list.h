// Elements of one length, found by the bytes that each begins with: codes already seen, totals by key, rows
// to print. Places count from 1; 0 is none. A place that isn't there changes nothing.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/record.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace norvo {

struct tok_list {
    std::int32_t element_length = 0;  // set before opening, like the key's
    std::int32_t key_length = 0;
    std::int32_t count = 0;
    std::vector<std::byte> elements = {};
};

Result open_tok_list(tok_list& list);  // empties it
Result add_tok(tok_list& list, std::span<const std::byte> element);
std::int32_t find_tok(const tok_list& list, std::span<const std::byte> key);
std::int32_t find_next_tok(const tok_list& list, std::int32_t from, std::span<const std::byte> key);
void get_tok(const tok_list& list, std::int32_t place, std::span<std::byte> element);
void put_tok(tok_list& list, std::int32_t place, std::span<const std::byte> element);
Result close_tok_list(tok_list& list);

// What a person typed to look for, as a record stores it: answers the bytes written. One that can't be read
// gives nothing.
std::int32_t convert_str2dataitem(std::string_view text, std::span<std::byte> value, const Kt2DataItem& item);
// 0 when the part stands anywhere in the text, whatever its case; else 1.
std::int32_t ric_contains(std::string_view text, std::string_view part);

}
