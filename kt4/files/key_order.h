// How a record's fields become a key, and the orders in which index files keep their keys.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// Appends a field as keys hold it: texts as they are; numbers with their most significant byte first, fixed
// decimals behind their first byte. The type is an item_type of kt4/base/record.h.
void append_key_field(std::string& key, std::string_view field, std::uint16_t type);

// ---- Comparisons of two whole keys: below 0 when the searched one comes first. Files rely on every detail
// of them.

using KeyComparison = int (*)(std::string_view searched, std::string_view entry);

int BT_Compare_UNSIGNED_NUM(std::string_view searched, std::string_view entry);  // plain bytes
int BT_Compare_SIGNED_NUM(std::string_view searched, std::string_view entry);    // 0, 1, 2… then -1, -2…
int BT_Compare_STRING(std::string_view searched, std::string_view entry);
int BT_Compare_NO_CASE(std::string_view searched, std::string_view entry);  // A to Z alone lose their case
int BT_Compare_COMPACT(std::string_view searched, std::string_view entry);  // a length byte comes first
int BT_Compare_COMPACT_NO_CASE(std::string_view searched, std::string_view entry);
int BT_Compare_FIXED(std::string_view searched, std::string_view entry);
int BT_Compare_SUPER_SPECIAL(
    std::string_view searched, std::string_view entry);                     // series 6, year 2, number 10
int BT_Compare_NUM_DOC(std::string_view searched, std::string_view entry);  // by the number ahead

// The comparison of an index by its stored type; an unknown type compares plain bytes.
KeyComparison comparison_of(int key_type);

// ---- What document keys are made of

// Years up to 31 follow 99.
int ordered_year(char tens, char ones);

struct LeadingNumber {
    std::uint64_t value = 0;
    std::size_t digits = 0;  // 0 = the text begins with something else
};
LeadingNumber leading_number(std::string_view text);
