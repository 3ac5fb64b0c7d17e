// Texts as other programs write them: in UTF-8, or under Windows.
#pragma once

#include <string>
#include <string_view>

// Else it has one byte for a letter, or plain letters alone. Letters may be cut where a column ended, and a
// few be strays of another set.
bool is_in_utf8(std::string_view text);
// Letters and signs of Europe begin so, and no other texts have these bytes beside each other.
bool are_of_utf8(char first, char second);
// By the mark that begins it: what spreadsheets call Unicode text.
bool is_in_utf16(std::string_view text);
// Of the mark that some editors put before a text in UTF-8; 0 without one.
std::size_t length_of_utf8_mark(std::string_view text);

// Of the character set that Windows has in Western Europe. The few bytes that it leaves free become U+FFFD.
std::string windows_to_utf8(std::string_view text);

// Letters that the program lacks, without their accents: Lukasz for Łukasz. In UTF-8.
std::string with_known_letters(std::string text);
// Signs, too, as people write them without them: 5x20 for 5×20.
std::string with_known_signs(std::string text);

// Tells from the accents and signs of a file's text whose characters it has: each stands beside others as in
// Italian texts, which the same bytes of another set hardly ever do.
class AccentCount {
public:
    void add(std::string_view text);  // all of the file, part by part

    // Neither has more where nothing tells them apart. Letters in UTF-8 are left out.
    bool has_more_of_windows() const { return windows > program; }
    bool has_more_of_program() const { return program > windows; }
    // Such a file has them in all its lines, though some may show what somebody has misread: 90Â°.
    bool is_from_windows() const { return has_more_of_windows() && windows >= utf8; }

private:
    void weigh(char behind);

    int windows = 0;
    int program = 0;
    int utf8 = 0;
    char before = 0;
    char last = 0;
};
