// Texts in the program's own character set, one byte a character: what kind each character is, its capital,
// its form in UTF-8 and in exchanged files, and the small services for texts in fields of fixed width.
//
// Records, keys and forms hold such texts. Files outside, paths and the desktop speak UTF-8: convert at the
// door, and tell the user which character can't be stored.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// ---- Between the program and the world

std::string to_utf8(std::string_view text);
// Characters that the program's set lacks are left out, and added to `refused` as UTF-8.
std::string from_utf8(std::string_view utf8, std::string* refused = nullptr);
// The text of a file that may hold UTF-8 or the program's own characters.
std::string from_file_text(std::string text, std::string* refused = nullptr);

// Plain capitals, for keys and finds: accents, ligatures and typographic quotes fall away.
std::string folded(std::string_view text);

// The set that exchanged Windows files are written in; a character without counterpart becomes 0xFE.
int MacAsciiCharToWin(int c);
int WinAsciiCharToMac(int c);
void MacAsciiStringToWin(std::span<char> text);
void WinAsciiStringToMac(std::span<char> text);

// ---- Kinds of characters; only the low byte counts

namespace char_class {
inline constexpr int control = 0x01;
inline constexpr int white_space = 0x02;
inline constexpr int blank = 0x04;
inline constexpr int punctuation = 0x08;
inline constexpr int digit = 0x10;
inline constexpr int hex_digit = 0x20;
inline constexpr int small = 0x40;
inline constexpr int capital = 0x80;
}

// The classes of a character, as bits.
int char_classes(int c);

inline int kt2isalnum(int c)
{
    return char_classes(c) & 0xD0;
}
inline int kt2isalpha(int c)
{
    return char_classes(c) & 0xC0;
}
inline int kt2iscntrl(int c)
{
    return char_classes(c) & 0x01;
}
inline int kt2isdigit(int c)
{
    return char_classes(c) & 0x10;
}
inline int kt2isgraph(int c)
{
    return char_classes(c) & 0xD8;
}
inline int kt2islower(int c)
{
    return char_classes(c) & 0x40;
}
inline int kt2isprint(int c)
{
    return char_classes(c) & 0xDC;
}
inline int kt2ispunct(int c)
{
    return char_classes(c) & 0x08;
}
inline int kt2isspace(int c)
{
    return char_classes(c) & 0x06;
}
inline int kt2isupper(int c)
{
    return char_classes(c) & 0x80;
}
inline int kt2isxdigit(int c)
{
    return char_classes(c) & 0x20;
}
int kt2tolower(int c);
int kt2toupper(int c);

constexpr bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}

std::string to_capitals(std::string_view text);
std::string utf8_to_capitals(std::string_view utf8);

// "12" in five characters is "00012"; a longer text stays as it is.
std::string with_zeros(std::string_view digits, std::size_t length);

// "14" behind "12, 13" makes "12, 13, 14".
void add_to_list(std::string& list, std::string_view item, std::string_view between = ", ");

// Differences of the first unlike characters; only A to Z lose their case.
int stricmp(std::string_view a, std::string_view b);
int strnicmp(std::string_view a, std::string_view b, std::size_t n);

// ---- Fields of fixed width

// Without the blanks at the end, or at both ends.
constexpr std::string_view trim_end(std::string_view text)
{
    return text.substr(0, text.find_last_not_of(' ') + 1);
}
constexpr std::string_view trim(std::string_view text)
{
    const std::size_t first = text.find_first_not_of(' ');
    return first == text.npos ? std::string_view {} : trim_end(text.substr(first));
}

std::int32_t TrimLead(const char* text, std::int32_t n);   // how many blanks lead
std::int32_t TrimTrail(const char* text, std::int32_t n);  // the length without the blanks at the end

// Fills the field: the text, cut to the width, then blanks. Answers the text's length.
std::int32_t CToString(char* field, std::string_view text, std::int32_t width);
// Takes the text out of its field; below 0 the width says to keep the blanks at the end.
std::int32_t StringToC(char* text, const char* field, std::int32_t width);

// A length byte, then at most 255 characters.
std::int32_t CToPascal(unsigned char* out, std::string_view text);
std::int32_t PascalToC(char* out, const unsigned char* text);
// The same where the text lies; an empty one stays as it is.
char* MakePascalString(char* text);
char* MakeCString(char* text);

namespace copy_flag {
inline constexpr int ellipsis = 1;         // a cut text ends in an ellipsis
inline constexpr int ellipsis_middle = 2;  // or has it in its middle
inline constexpr int small = 8;
inline constexpr int capital = 0x10;
inline constexpr int first_capital = 0x20;
inline constexpr int swap_case = 0x40;
inline constexpr int fill_zeros = 0x80;
inline constexpr int fill_blanks = 0x100;  // to the very end, without closing zero
}

// Copies into `size` bytes, the closing zero among them; below 0 the size is the text's own. Answers the size
// when the text was cut or the field filled, else the text's length.
std::int32_t strcpylimit(char* out, std::string_view text, std::int32_t size, int flags);

// ---- File names

struct FileExtension {
    Code type;
    std::string_view text;
};

// The extension that the table gives a type; without one the type's first characters, up to a zero.
std::string GetFileExtFromID(Code type, std::span<const FileExtension> table = {}, std::size_t length = 3);

namespace extension_flag {
inline constexpr int cut = 1;
inline constexpr int cut_equal = 2;  // only when it is the given one
inline constexpr int append = 4;     // the given one
inline constexpr int blanks = 8;     // the answer ends in blanks, not in zeros
}

// Answers the extension that the name had, as a code; 0 for none, or one of more than four characters.
Code SetFileExt(std::string& name, int flags, std::string_view extension = {});

// ---- Whole numbers as text

namespace number_flag {
inline constexpr int binary = 1;
inline constexpr int octal = 2;
inline constexpr int hexadecimal = 8;
inline constexpr int skip_blanks = 0x10;        // before and after the sign
inline constexpr int skip_others = 0x20;        // characters that aren't digits
inline constexpr int skip_blanks_first = 0x40;  // before the sign alone
}

std::int32_t NAsciiToLong(std::string_view text);
// `used` gets the number of characters read, without the one that ended the number.
std::int32_t NAsciiToLongEx(std::string_view text, std::int32_t* used, int flags);
// A radix from 2 to 16, below 0 for signed values. The text is filled with zeros to `width` characters.
std::string LongToAscii(std::int32_t value, int radix, int width = 1);

// ---- Line ends

namespace line_end {
inline constexpr int from_lf = 1;
inline constexpr int from_cr = 2;
inline constexpr int from_crlf = 4;
inline constexpr int to_lf = 0x100;
inline constexpr int to_cr = 0x200;
inline constexpr int to_crlf = 0x400;
inline constexpr int close_with_zero = 0x10000;
inline constexpr int keep_characters = 0x20000;
}

// From CR to CR LF the characters turn to the Windows set, from CR LF to CR they come back from it, unless
// keep_characters says no. Without a source or a target the answer is empty.
std::string EOLTranslate(std::string_view text, int flags);
