// Which fields of an archive its text files have, and in what order: chosen by a person, kept in files of his
// own, or told by the first line of a file that is read.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/session/session.h"

#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace norvo {

using TextFields = std::vector<IndexColumn>;

TextFields all_text_fields(const archinfo& archive);  // all that have a name
TextFields::const_iterator find_column(const TextFields& fields, Code id);
bool has_column(const TextFields& fields, Code id);
bool is_party_of_item(Code field);  // of an open item or a bill
IEMType create_iemspec(const TextFields& fields, char separator = '\t');

// What a file begins with: "CFCD \ Codice", or the title alone. No two names are the same.
std::string names_line(const archinfo& archive, const TextFields& fields, char separator = '\t');
// The fields that this line names, by their ids or as people call them; none when it isn't such a line. A
// column that no field is called has no path, and is passed over; its name is its title.
std::optional<TextFields> named_fields(const archinfo& archive, std::string_view line, char separator = '\t');
// Such a column says of whom or what the line's code means what stands on his or its card.
bool repeats_code(const archinfo& archive, std::string_view name);
// Of the customer or supplier whom an open item or a bill names, or of who has goods of ours.
bool repeats_party(const archinfo& archive, std::string_view name);
// So lists of prices call the unit that each is for.
bool names_unit_of_price(const archinfo& archive, std::string_view name);
bool names_price_with_vat(std::string_view name);  // there
// And lists of bills what has become of each.
bool names_state_of_bill(const archinfo& archive, std::string_view name);
// The two columns of an account, as plain_title() has them; or another one says on which side an amount
// stands.
inline constexpr std::string_view debit_title = "DARE", credit_title = "AVERE";
bool names_side_of_item(const archinfo& archive, std::string_view name);
// Such a name, for the person who has typed it: see ColumnNames.
std::string unknown_column(const archinfo& archive, std::string_view name);

// Archives that can be written as text, or read from it, by the user who is logged in: in the order of their
// names.
enum class TextWay { out, in };
std::vector<const archinfo*> archives_as_text(TextWay way);
// Their cards take a line for the head and one for each row: all their fields, always.
bool has_lines_of_rows(const archinfo& archive);
std::vector<const archinfo*> archives_with_rows(TextWay way);

// In a window where fields are added and removed, and lists of them saved and loaded. A list that was loaded
// may be of another archive. False: nothing was changed.
bool choose_text_fields(TextWay way, const archinfo*& archive, TextFields& fields);

// A saved list: ".viel".
Result write_field_list(const FileSpec& file, Code archive, const TextFields& fields);
// Fields that the archive no longer has are left out.
Result read_field_list(const FileSpec& file, Code& archive, TextFields& fields);

}
