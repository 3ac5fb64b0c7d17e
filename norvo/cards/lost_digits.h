// Codes and numbers that a spreadsheet has taken for amounts: 00123 has become 123, and a barcode
// 8,00123E+12.
#pragma once

#include "norvo/session/session.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// The card that a line is about. None where it is a new one; where it isn't sure, a person has to say.
struct KnownCard {
    std::string code;
    std::string name;
    bool is_sure = false;
    std::vector<Field> kept = {};  // of which the card knows better than the line
};

bool has_only_digits(std::string_view text);  // at least one
// The digits are what stands there, but for zeros before them.
bool is_but_for_zeros(std::string_view digits, std::string_view whole);
// So a stored card keeps its telephones, accounts and barcodes.
void keep_zeros(
    std::span<const Field> fields, std::span<const std::byte> stored, std::span<std::byte> record);

// These digits, then behind one zero, two, and as many as this length has room for.
std::vector<std::string> behind_zeros(std::string_view digits, std::size_t length);

bool has_card_with_code(Code archive, std::string code);
// Of the only card that has these digits behind zeros, or more zeros behind their comma. Empty when there is
// none or several, or when the digits alone are a code.
std::string code_with_zeros(Code archive, std::string_view digits);
// The same of whatever else has codes of this length.
std::string code_with_zeros(std::string_view digits, std::size_t length,
    const std::function<bool(const std::string& code)>& is_there);
// What a table or archive says of a code, or null.
const Field* name_field(const archinfo& archive);
// Of a line whose code isn't there, but is with zeros before it. `last` is the newest record that may be
// meant.
KnownCard find_with_zeros(const archinfo& archive, std::span<const std::byte> line, std::int32_t last);

// The whole of what these digits are the end of; empty when nothing is missing, or it isn't sure.
std::string vat_number_with_zeros(std::string_view digits);
std::string postcode_with_zeros(std::string_view digits, std::string_view province);

// 8001234500011 as 8,00123E+12, and 8000000000000 as 8E+12.
bool is_shortened(std::string_view text);
bool is_short_for(std::string_view text, std::string_view whole);
// What the card with the line's code has in this field, where the line has it shortened; else empty. The code
// may have lost its zeros, too: see find_with_zeros.
std::string number_behind(const archinfo& archive, std::span<const std::byte> line, const Field& field,
    std::string_view text, std::int32_t last);

}
