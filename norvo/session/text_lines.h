// Text files that come from outside, line by line and field by field.
//
//     TextLines lines(file);
//     while (const std::string* line = lines.next()) {
//         std::string_view rest = *line;
//         const std::string code = next_field(rest);
//         const std::string price = next_field(rest);
//         ...
//     }
//     return lines.result();
#pragma once

#include "kt4/files/delimited.h"
#include "kt4/files/file.h"
#include "rules/decimal.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

// Lines with any end and of any length, in UTF-8 whatever the file has. Letters that the program doesn't know
// are left out, signs are spelt out.
class TextLines {
public:
    explicit TextLines(const FileSpec& from);

    const std::string* next();                   // valid until the next call; none at the end
    Result result() const { return failure; }    // why it couldn't be opened, or read to its end
    int number() const { return count; }         // of the last line, from 1
    bool has_no_end() const { return endless; }  // that line: the file may have been cut there
    std::int64_t length();                       // of the file, in bytes
    std::int64_t position();                     // how much of them is read

private:
    FAFileHandle file;
    Result failure;
    bool has_windows_letters = false;  // in the lines that aren't in UTF-8
    std::string line;
    bool endless = false;
    int count = 0;
};

// ---- Fields of fixed width, in the characters that the file has

// Copies the next field over the beginning of `to`; what is longer is cut. Nothing is cleared: a missing or
// shorter field leaves what the caller put there.
void getfield(std::string_view& rest, std::span<char> to);
// next_field(), but only so many of its first characters, in UTF-8 and without the blanks around them.
std::string next_field_within(std::string_view& line, std::size_t width);
// A figure with a point or a comma before its decimals; 0 for a blank one. None for words, and for one that
// would lose its highest digits in its field, as a barcode in the wrong column would.
std::optional<rules::Dec> figure_in(std::string_view text, int decimals);
// The digits among the first characters of a text: as many as `size`, less one for the end, lets in; 0 = all.
std::string string_copy_to_integer_cstring(std::string_view text, std::int32_t size = 0);

Result std_imp_open(FAFileHandle& file, const FileSpec& from);  // to be read; a failure leaves the handle
Result std_imp_close(FAFileHandle& file);
// Writes the text and a tabulator. An error stays in the handle, for FAError or FAClose.
void fa_writefield(FAFileHandle& file, std::string_view text);

}
