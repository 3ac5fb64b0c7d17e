// The checks of Italian codes that fields name by number, and the keys that change a date or an amount where
// it stands: + and - go a day on and back, * makes thousands, E and L say in which currency it was typed.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace norvo {

void install_field_checks();

// Without blanks, and where it is longer than its field without the other signs that part it into groups:
// CHE-107.787.577 MWST.
std::string vat_number_in_one(std::string_view text);
// The nation abroad whose letters such a number begins with, as "SM12345" does: its place in the program's
// list, or 0.
std::int32_t nation_of_vat_number(std::string_view number);
// The same for what stands in a field, which may have had no room for the letters that were typed.
std::int32_t typed_nation_of(std::string_view number);
// What stays of a document's number that is longer than its field: a supplier's invoices are told apart by
// the ends of theirs. It has no blanks around it.
std::string_view end_of_number(std::string_view text, std::size_t length);
bool keeps_end_of_number(Code field);  // of entries and open items: whoever looks for one types it whole

// The numbers by which fields name them.
inline constexpr int vat_number_check = 16;
inline constexpr int tax_code_check = 17;
inline constexpr int foreign_vat_number_check = 18;  // has no check digit that we know
inline constexpr int document_number_check = 19;
inline constexpr int item_reference_check = 20;
inline constexpr int best_before_check = 21;  // a date that may be a month, and is still to come
inline constexpr int month_check = 22;        // a date that may be a month

}
