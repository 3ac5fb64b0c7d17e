/*
 * Turns UTF-8 into what narrower programs can read, and reads texts of unknown origin into lines.
 * The conversions go letter by letter, where a letter is a first byte with the continuation bytes
 * behind it; begins_letter decides where one starts, and splitting, counting and cutting rest on
 * it. read_text joins both halves: it has the marks stripped, and turns what came from Windows
 * into the program's characters.
 */
#include "norvo/exchange/plain_text.h"

#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "kt4/files/path.h"
#include "kt4/files/replace.h"

#include <algorithm>

namespace norvo {

static bool begins_letter(char byte)
{
    // Continuation bytes are 10xxxxxx. "à" is C3 A0: C3 & C0 is C0 and begins a letter, A0 & C0 is
    // 80 and doesn't.
    return (static_cast<unsigned char>(byte) & 0xC0) != 0x80;
}

static std::vector<std::string_view> letters_of(std::string_view text)
{
    std::vector<std::string_view> letters;
    while (!text.empty()) {
        // The search starts behind the first byte, so that a stray continuation byte in front
        // still makes a piece and the loop moves on.
        const auto next = std::find_if(text.begin() + 1, text.end(), begins_letter);
        letters.emplace_back(text.begin(), next);
        text.remove_prefix(letters.back().size());
    }
    return letters;
}

// UTF-8 sorts as the code points do.
static bool is_control(std::string_view letter)
{
    // The upper range takes in DEL, U+0080 to U+009F and the no-break space.
    return letter < " " || (letter >= "\x7F" && letter <= "\u00A0");
}

static char typed_plainly(std::string_view letter)
{
    static constexpr std::pair<std::string_view, char> signs[]
        = {{"‘’‚‹›´", '\''}, {"“”„«»", '"'}, {"–—", '-'}, {"°º", 'o'}, {"ª", 'a'}, {"…·•", '.'}, {"€", 'E'}};
    for (const auto& [typographic, plain] : signs)
        if (typographic.find(letter) != typographic.npos)
            return plain;
    return '?';
}

static char without_accent(std::string_view letter)
{
    static constexpr std::string_view from_a_grave
        = "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYTsaaaaaaaceeeeiiiidnooooo:ouuuuyty";
    // À to ÿ are C3 80 to C3 BF, so the low six bits of the second byte are the place in the
    // table: é is C3 A9, A9 & 3F is 41, and there stands an 'e'.
    if (letter.size() == 2 && letter >= "À" && letter <= "ÿ")
        return from_a_grave[static_cast<unsigned char>(letter[1]) & 0x3F];
    return typed_plainly(letter);
}

std::string in_ascii(std::string_view text)
{
    if (std::ranges::all_of(text, [](char byte) { return byte >= ' ' && byte < '\x7F'; }))
        return std::string(text);  // as nearly all are
    std::string plain;
    for (const std::string_view letter : letters_of(text))
        plain += is_control(letter) ? ' ' : letter < "\x7F" ? letter[0] : without_accent(letter);
    return plain;
}

std::string within_latin_1(std::string_view text)
{
    std::string plain;
    for (const std::string_view letter : letters_of(text)) {
        // The euro is asked about before typed_plainly, which would give an 'E' alone.
        if (is_control(letter))
            plain += ' ';
        else if (letter <= "ÿ")
            plain += letter;
        else if (letter == "€")
            plain += "EUR";
        else
            plain += typed_plainly(letter);
    }
    return plain;
}

// For a sign that the program lacks: 5x20, m2. Blank where that takes more than a character, as in 10^2.
static char sign_behind(std::string_view before, std::string_view sign)
{
    const std::string_view last = before.empty() ? before : before.substr(before.size() - 1);
    const std::string written = from_utf8(with_known_signs(to_utf8(last).append(sign)));
    return written.size() == last.size() + 1 ? written.back() : ' ';
}

std::string letter_by_letter(std::string_view utf8)
{
    std::string own;
    own.reserve(utf8.size());
    while (!utf8.empty()) {
        if (static_cast<unsigned char>(utf8[0]) < 0x80) {
            own += utf8[0];
            utf8.remove_prefix(1);
            continue;
        }
        const std::string letter = first_letters(utf8, 1);
        const std::string known = from_utf8(letter);
        own += known.empty() ? sign_behind(own, letter) : known[0];
        utf8.remove_prefix(letter.size());
    }
    return own;
}

std::string in_places(std::string_view line, std::size_t length)
{
    return line.size() != length && is_in_utf8(line) ? letter_by_letter(line) : std::string(line);
}

Result read_text_as_written(const std::string& path, std::string& text)
{
    std::vector<std::byte> content;
    const Result read = read_file(as_on_disk(path), content);
    text.assign(reinterpret_cast<const char*>(content.data()), content.size());
    if (is_in_utf16(text))
        return refusal::text_is_utf16;
    text.erase(0, length_of_utf8_mark(text));
    // For a text with nothing to keep find_last_not_of gives npos, and npos + 1 is 0, so it ends
    // up empty.
    text.resize(text.find_last_not_of('\x1A') + 1);  // with which old programs end a text
    return read;
}

Result read_text(const std::string& path, std::string& text)
{
    const Result read = read_text_as_written(path, text);
    AccentCount accents;
    accents.add(text);
    accents.add("\n");  // the file may end with an accent
    if (accents.is_from_windows())
        text = letter_by_letter(windows_to_utf8(text));
    return read;
}

std::vector<std::string_view> lines_in(std::string_view text)
{
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        lines.push_back(text.substr(0, end));
        // CR and LF together count as one ending: "a\r\n\nb" gives "a", "" and "b". The last line
        // may lack its ending, hence the min below. An ending at the very end starts no further
        // line.
        const std::size_t ending = text.substr(end, 2) == "\r\n" ? 2 : 1;
        text.remove_prefix(std::min(end + ending, text.size()));
    }
    return lines;
}

std::size_t count_letters(std::string_view text)
{
    return static_cast<std::size_t>(std::ranges::count_if(text, begins_letter));
}

std::string first_letters(std::string_view text, std::size_t count)
{
    // The count falls only at the first byte of a letter, and the letter that meets 0 is the end.
    // "però" with 3: p, e and r bring it to 0, ò stops, "per" is left. A shorter text comes back
    // whole.
    const auto end
        = std::ranges::find_if(text, [&](char byte) { return begins_letter(byte) && count-- == 0; });
    return {text.begin(), end};
}

}
