/*
 * Converts text between the program's one-byte set, the Windows set and UTF-8, translates line
 * ends, and folds, compares, copies and reads numbers from such text. Most of what it knows of
 * characters stands in a few short lists, from which the maps of 256 bytes for exchange, case and
 * class are made at compile time. `upper_half` links the sets: a character's place in it, plus
 * 0x80, is its byte. Text from outside goes through is_in_utf8 and from_utf8 into the program's
 * set, and to_utf8 leads back. Bytes are made unsigned before they serve as an index, since a char
 * from 0x80 on may be negative.
 */
#include "kt4/base/text.h"

#include "kt4/base/memory.h"
#include "kt4/base/windows_text.h"

#include <algorithm>
#include <array>
#include <climits>

using Bytes = std::array<unsigned char, 256>;

// Several characters without a like one end up as this same byte, so the way back doesn't restore
// them.
static constexpr unsigned char no_counterpart = 0xFE;
static constexpr char ellipsis = '\xC9';

// The characters 0x80 to 0xFF of the program's set.
static constexpr std::u16string_view upper_half = u"ÄÅÇÉÑÖÜáàâäãåçéè"
                                                  u"êëíìîïñóòôöõúùûü"
                                                  u"†°¢£§•¶ß®©™´¨≠ÆØ"
                                                  u"∞±≤≥¥µ∂∑∏π∫ªºΩæø"
                                                  u"¿¡¬√ƒ≈∆«»…\u00A0ÀÃÕŒœ"
                                                  u"–—“”‘’÷◊ÿŸ⁄€‹›ﬁﬂ"
                                                  u"‡·‚„‰ÂÊÁËÈÍÎÏÌÓÔ"
                                                  u"\uF8FFÒÚÛÙıˆ˜¯˘˙˚¸˝˛ˇ";
// The place is the code: Ä at 0 is 0x80, … at 73 is 0xC9. One character too few would shift all
// behind it, and to_utf8 would reach past the end.
static_assert(upper_half.size() == 128);

// The characters 0x80 to 0x9F of the Windows set; from 0xA0 on it counts like Unicode. 0 = none.
static constexpr char16_t windows_half[32]
    = {u'€', 0, u'‚', u'ƒ', u'„', u'…', u'†', u'‡', u'ˆ', u'‰', u'Š', u'‹', u'Œ', 0, u'Ž', 0, 0, u'‘', u'’',
        u'“', u'”', u'•', u'–', u'—', u'˜', u'™', u'š', u'›', u'œ', 0, u'ž', u'Ÿ'};

// Exchanged files have always held these pairs instead of the like characters: program, Windows.
static constexpr unsigned char odd_pairs[][2]
    = {{0xA5, 0xA4}, {0xBC, 0xB0}, {0xD2, 0x94}, {0xD3, 0x93}, {0xD4, 0x92}, {0xD5, 0x91}};

static constexpr char16_t windows_character(int c)
{
    // `c` has to be 0x80 or more, else the index is negative.
    return c < 0xA0 ? windows_half[c - 0x80] : static_cast<char16_t>(c);
}

struct ExchangeTables {
    Bytes to_windows {};
    Bytes from_windows {};
};

static constexpr ExchangeTables make_exchange_tables()
{
    ExchangeTables tables;
    for (int i = 0; i < 256; ++i)
        tables.to_windows[i] = tables.from_windows[i]
            = i < 0x80 ? static_cast<unsigned char>(i) : no_counterpart;
    for (int windows = 0x80; windows < 256; ++windows) {
        // A place that is empty in the Windows set gives 0, which isn't found here, so its byte
        // keeps no_counterpart.
        const std::size_t place = upper_half.find(windows_character(windows));
        if (place != upper_half.npos) {
            tables.from_windows[windows] = static_cast<unsigned char>(0x80 + place);
            tables.to_windows[0x80 + place] = static_cast<unsigned char>(windows);
        }
    }
    // These come last because they overrule what was found: 0xA5 led to 0x95 and now leads to
    // 0xA4. The way from 0x95 to 0xA5 remains, so both Windows bytes arrive at the same character.
    for (const auto& pair : odd_pairs) {
        tables.to_windows[pair[0]] = pair[1];
        tables.from_windows[pair[1]] = pair[0];
    }
    return tables;
}

static constexpr ExchangeTables exchange = make_exchange_tables();

// Capital and small letters beyond A to Z.
static constexpr unsigned char letter_pairs[][2] = {{0x80, 0x8A}, {0x81, 0x8C}, {0x82, 0x8D}, {0x83, 0x8E},
    {0x84, 0x96}, {0x85, 0x9A}, {0x86, 0x9F}, {0xCB, 0x88}, {0xE7, 0x87}, {0xE9, 0x8F}, {0xEA, 0x92},
    {0xED, 0x93}, {0xEE, 0x97}, {0xF1, 0x98}, {0xF2, 0x9C}, {0xF4, 0x9D}};

// `from` and `to` are columns of letter_pairs, 0 for capitals and 1 for small letters: 0 and 1
// take 0x80, Ä, to 0x8A, ä. The map begins with each byte as itself, so a character that is in no
// pair stays what it is.
static constexpr Bytes make_case_map(int from, int to)
{
    Bytes map {};
    for (int i = 0; i < 256; ++i)
        map[i] = static_cast<unsigned char>(i);
    for (int i = 0; i < 26; ++i)
        map[(from ? 'a' : 'A') + i] = static_cast<unsigned char>((to ? 'a' : 'A') + i);
    for (const auto& pair : letter_pairs)
        map[pair[from]] = pair[to];
    return map;
}

static constexpr Bytes small_map = make_case_map(0, 1);
static constexpr Bytes capital_map = make_case_map(1, 0);

struct ClassRange {
    int first;
    int last;
    int classes;
};

// The ranges may overlap, as their classes add up: 'C' is a hex digit and a capital, 0x09 a
// control character and white space.
static constexpr ClassRange class_ranges[] = {{0x00, 0x1F, char_class::control},
    {0x7F, 0x7F, char_class::control}, {0xFF, 0xFF, char_class::control},
    {0x09, 0x0D, char_class::white_space}, {0x20, 0x20, char_class::blank}, {0xCA, 0xCA, char_class::blank},
    {0x21, 0x2F, char_class::punctuation}, {0x3A, 0x40, char_class::punctuation},
    {0x5B, 0x60, char_class::punctuation}, {0x7B, 0x7E, char_class::punctuation},
    {0xA0, 0xA6, char_class::punctuation}, {0xA8, 0xAD, char_class::punctuation},
    {0xB0, 0xBD, char_class::punctuation}, {0xC0, 0xC9, char_class::punctuation},
    {0xD0, 0xD7, char_class::punctuation}, {0xDA, 0xDD, char_class::punctuation},
    {0xE0, 0xE4, char_class::punctuation}, {0xF0, 0xF0, char_class::punctuation},
    {0xF5, 0xFE, char_class::punctuation}, {'0', '9', char_class::digit | char_class::hex_digit},
    {'A', 'F', char_class::hex_digit}, {'a', 'f', char_class::hex_digit}, {'a', 'z', char_class::small},
    {0x87, 0x9F, char_class::small}, {0xA7, 0xA7, char_class::small}, {0xBE, 0xBF, char_class::small},
    {0xCF, 0xCF, char_class::small}, {0xD8, 0xD8, char_class::small}, {0xDE, 0xDF, char_class::small},
    {'A', 'Z', char_class::capital}, {0x80, 0x86, char_class::capital}, {0xAE, 0xAF, char_class::capital},
    {0xCB, 0xCE, char_class::capital}, {0xD9, 0xD9, char_class::capital}, {0xE5, 0xEF, char_class::capital},
    {0xF1, 0xF4, char_class::capital}};

static constexpr Bytes make_class_map()
{
    Bytes map {};
    for (const ClassRange& range : class_ranges)
        for (int c = range.first; c <= range.last; ++c)
            map[c] |= static_cast<unsigned char>(range.classes);
    return map;
}

static constexpr Bytes class_map = make_class_map();

// The plain form of 0x80 to 0xFF; an empty one means the character itself.
static constexpr std::string_view plain_forms[128]
    = {"A", "A", "C", "E", "N", "O", "U", "A", "A", "A", "A", "A", "A", "C", "E", "E", "E", "E", "I", "I",
        "I", "I", "N", "O", "O", "O", "O", "O", "U", "U", "U", "U",                     //
        "", "", "", "", "", "", "", "SS", "", "", "", "'", "", "", "AE", "O",           //
        "", "", "", "", "", "", "", "", "", "", "", "", "", "", "AE", "O",              //
        "", "", "", "", "", "", "", "\"", "\"", "", " ", "A", "A", "O", "OE", "OE",     //
        "-", "-", "\"", "\"", "'", "'", "", "", "Y", "Y", "/", "", "", "", "FI", "FL",  //
        "", "", "", "", "", "A", "E", "A", "E", "E", "I", "I", "I", "I", "O", "O",      //
        "", "O", "U", "U", "U", "I", "", "", "", "", "", "", "", "", "", ""};

// Writes three bytes at most, so `c` may go up to 0xFFFF, which is enough for 16-bit tables. 0xE9,
// é, becomes C3 A9.
static void append_utf8(std::string& out, char32_t c)
{
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6);
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        out += static_cast<char>(0xE0 | c >> 12);
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    }
}

// The bytes of the first character: 1 for a byte that begins none.
static std::size_t utf8_length(std::string_view text)
{
    const auto first = static_cast<unsigned char>(text[0]);
    // 0xC0 and 0xC1 could only begin a needlessly long form, and from 0xF5 on the values lie
    // beyond Unicode. The text must not be empty.
    const std::size_t length = first < 0xC2 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 1;
    const auto follows = [](char c) { return (c & 0xC0) == 0x80; };
    // The size is tested first, so a character that the end of the text cuts off counts as a
    // single byte.
    return text.size() >= length && std::ranges::all_of(text.substr(1, length - 1), follows) ? length : 1;
}

static char32_t utf8_character(std::string_view bytes)
{
    // The mask leaves the first byte's own bits, 0x1F with two bytes and 0x07 with four: C3 A9
    // gives 3, then 3 << 6 | 0x29 = 0xE9.
    char32_t c = static_cast<unsigned char>(bytes[0]) & (0xFF >> (bytes.size() + 1));
    for (const char byte : bytes.substr(1))
        c = c << 6 | (byte & 0x3F);
    return c;
}

// Nothing is lost this way, as upper_half has a character for every byte from 0x80 on.
std::string to_utf8(std::string_view text)
{
    std::string out;
    out.reserve(text.size() + text.size() / 8);
    for (const char c : text) {
        if (const auto byte = static_cast<unsigned char>(c); byte < 0x80)
            out += c;
        else
            append_utf8(out, upper_half[byte - 0x80]);
    }
    return out;
}

struct AccentBehindLetter {
    char32_t accent;
    std::string_view letters;
    std::u16string_view with_it;
};

// A Mac parts accents from their letters, as do texts copied from its PDF files.
static constexpr AccentBehindLetter accents_behind_letters[] = {{0x300, "AEIOUaeiou", u"ÀÈÌÒÙàèìòù"},
    {0x301, "AEIOUaeiou", u"ÁÉÍÓÚáéíóú"}, {0x302, "AEIOUaeiou", u"ÂÊÎÔÛâêîôû"}, {0x303, "ANOano", u"ÃÑÕãñõ"},
    {0x308, "AEIOUYaeiouy", u"ÄËÏÖÜŸäëïöüÿ"}, {0x30A, "Aa", u"Åå"}, {0x327, "Cc", u"Çç"}};

// 0: this isn't an accent, or the letter has no such one.
static char32_t with_accent(char letter, char32_t accent)
{
    // Letter and result stand at the same place in their two texts: e with 0x301 is at 6, and so
    // is é. Both must keep the same length and order.
    for (const auto& one : accents_behind_letters)
        if (one.accent == accent)
            if (const std::size_t at = one.letters.find(letter); at != one.letters.npos)
                return one.with_it[at];
    return 0;
}

std::string from_utf8(std::string_view utf8, std::string* refused)
{
    std::string out;
    out.reserve(utf8.size());
    while (!utf8.empty()) {
        if (static_cast<unsigned char>(utf8[0]) < 0x80) {
            out += utf8[0];
            utf8.remove_prefix(1);
            continue;
        }
        const std::string_view bytes = utf8.substr(0, utf8_length(utf8));
        utf8.remove_prefix(bytes.size());
        // A byte that begins no character becomes U+FFFD, which upper_half doesn't hold, so it is
        // treated like any other character the set lacks.
        char32_t c = bytes.size() > 1 ? utf8_character(bytes) : U'\uFFFD';
        // The accent comes behind its letter, which is already in `out`: it is taken back and the
        // compound looked up in its stead. Each compound of the table is in upper_half; a new one
        // that wasn't would lose its letter as well.
        if (const char32_t accented = out.empty() ? 0 : with_accent(out.back(), c)) {
            out.pop_back();
            c = accented;
        }
        // Without the test the cast would cut larger values, and U+100C4 would pass for Ä.
        const std::size_t place = c <= 0xFFFF ? upper_half.find(static_cast<char16_t>(c)) : upper_half.npos;
        // What has no place is handed to `refused` as it came, a stray byte as U+FFFD; without
        // `refused` it falls away.
        if (place != upper_half.npos)
            out += static_cast<char>(0x80 + place);
        else if (refused)
            refused->append(bytes.size() > 1 ? bytes : "\uFFFD");
    }
    return out;
}

std::string windows_to_utf8(std::string_view text)
{
    std::string out;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        const char16_t character = byte < 0x80 ? byte : windows_character(byte);
        // 0 means an empty place of the Windows set, except for a zero byte in the text, which
        // stays one.
        append_utf8(out, character || !byte ? character : U'\uFFFD');
    }
    return out;
}

// Two of the program's characters that look like one of UTF-8: ’è is an Armenian capital there.
static bool is_sign_with_letter(std::string_view bytes)
{
    constexpr std::string_view signs = "\xC9\xCA\xD5";  // … a firm blank ’
    // 0x80 to 0x9F are letters in the program's set, so ’è, D5 8F, reads as U+054F. The ə, C9 99,
    // is left out of this and counts as a letter of UTF-8.
    return bytes.size() == 2 && signs.find(bytes[0]) != signs.npos && (bytes[1] & 0xE0) == 0x80
        && bytes != "ə";
}

bool is_in_utf8(std::string_view text)
{
    const auto is_plain = [](char c) { return static_cast<unsigned char>(c) < 0x80; };
    const auto is_cut = [](char c) { return are_of_utf8(c, '\x80'); };  // alone at the end of a column
    int letters = 0;
    int strays = 0;  // of another set
    bool has_letter = false;
    while (!text.empty()) {
        const std::size_t length = is_plain(text[0]) ? 1 : utf8_length(text);
        letters += length > 1 && are_of_utf8(text[0], text[1]);
        strays += length == 1 && !is_plain(text[0]) && !is_cut(text[0]);
        has_letter |= length > 1 && !is_sign_with_letter(text.substr(0, length));
        text.remove_prefix(length);
    }
    // One stray byte needs two letters to outvote it; without strays a single character that isn't
    // a sign with a letter is enough. Plain ASCII answers false, which does no harm, as it is the
    // same in both sets.
    return letters > strays || (strays == 0 && has_letter);
}

bool is_in_utf16(std::string_view text)
{
    // Told by the mark alone, in either byte order; UTF-16 without one isn't recognized.
    return text.starts_with("\xFF\xFE") || text.starts_with("\xFE\xFF");
}

std::size_t length_of_utf8_mark(std::string_view text)
{
    constexpr std::string_view mark = "\xEF\xBB\xBF";
    return text.starts_with(mark) ? mark.size() : 0;
}

std::string from_file_text(std::string text, std::string* refused)
{
    // What isn't taken for UTF-8 comes back byte for byte, as text of the program's set. A UTF-8
    // mark isn't cut off here: U+FEFF has no place in the set and would land in `refused`.
    return is_in_utf8(text) ? from_utf8(text, refused) : text;
}

std::string folded(std::string_view text)
{
    std::string out;
    out.reserve(text.size());
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        const std::string_view plain = byte < 0x80 ? std::string_view {} : plain_forms[byte - 0x80];
        // The result can be longer than the text, as some plain forms have two letters: Straße
        // becomes STRASSE.
        if (plain.empty())
            out += static_cast<char>(capital_map[byte]);
        else
            out += plain;
    }
    return out;
}

int MacAsciiCharToWin(int c)
{
    // The mask also takes a char that arrives as a negative number: -54 counts as 0xCA.
    return exchange.to_windows[c & 0xFF];
}

int WinAsciiCharToMac(int c)
{
    return exchange.from_windows[c & 0xFF];
}

void MacAsciiStringToWin(std::span<char> text)
{
    for (char& c : text)
        c = static_cast<char>(MacAsciiCharToWin(c));
}

void WinAsciiStringToMac(std::span<char> text)
{
    for (char& c : text)
        c = static_cast<char>(WinAsciiCharToMac(c));
}

int char_classes(int c)
{
    return class_map[c & 0xFF];
}

int kt2tolower(int c)
{
    // A negative number comes back unchanged, so an end-of-file value passes through. A char from
    // 0x80 on must therefore be made unsigned first, unlike for char_classes.
    return c < 0 ? c : small_map[c & 0xFF];
}

int kt2toupper(int c)
{
    return c < 0 ? c : capital_map[c & 0xFF];
}

std::string to_capitals(std::string_view text)
{
    std::string out(text);
    for (char& c : out)
        c = static_cast<char>(capital_map[static_cast<unsigned char>(c)]);
    return out;
}

std::string utf8_to_capitals(std::string_view utf8)
{
    // On the way through the one-byte set, characters that it lacks are lost.
    return to_utf8(to_capitals(from_utf8(utf8)));
}

std::string with_zeros(std::string_view digits, std::size_t length)
{
    // The minimum keeps the unsigned difference from wrapping: 12 at length 5 gives 00012, and
    // 12345 at length 3 stays whole.
    return std::string(length - std::min(length, digits.size()), '0').append(digits);
}

void add_to_list(std::string& list, std::string_view item, std::string_view between)
{
    // An empty first item leaves the list empty, so the next one gets no separator either.
    if (!list.empty())
        list += between;
    list += item;
}

static int small_ascii(char c)
{
    const int byte = static_cast<unsigned char>(c);
    // Only A to Z, without the case maps: ä and Ä differ in a comparison, and both come behind z.
    return byte >= 'A' && byte <= 'Z' ? byte + 32 : byte;
}

int stricmp(std::string_view a, std::string_view b)
{
    const std::size_t common = std::min(a.size(), b.size());
    for (std::size_t i = 0; i < common; ++i)
        if (const int difference = small_ascii(a[i]) - small_ascii(b[i]))
            return difference;
    if (a.size() == b.size())
        return 0;
    // As if the shorter text ended with a zero: ab against abc gives -99, the negative of c.
    return a.size() > common ? small_ascii(a[common]) : -small_ascii(b[common]);
}

int strnicmp(std::string_view a, std::string_view b, std::size_t n)
{
    return stricmp(a.substr(0, n), b.substr(0, n));
}

std::int32_t TrimLead(const char* text, std::int32_t n)
{
    return static_cast<std::int32_t>(std::find_if(text, text + n, [](char c) { return c != ' '; }) - text);
}

std::int32_t TrimTrail(const char* text, std::int32_t n)
{
    return static_cast<std::int32_t>(trim_end({text, static_cast<std::size_t>(n)}).size());
}

std::int32_t CToString(char* field, std::string_view text, std::int32_t width)
{
    const std::string_view fitting = text.substr(0, static_cast<std::size_t>(width));
    std::fill(std::ranges::copy(fitting, field).out, field + width, ' ');
    // The whole length, not the part that fitted: more than `width` tells that the text was cut.
    // The field gets blanks but no closing zero, and `width` must not be negative.
    return static_cast<std::int32_t>(text.size());
}

std::int32_t StringToC(char* text, const char* field, std::int32_t width)
{
    // A negative width stands for an exact length: -8 takes 8 characters with their blanks at the
    // end, 8 drops those. `text` needs one more byte for the zero.
    const std::int32_t length = width < 0 ? -width : TrimTrail(field, width);
    std::copy_n(field, length, text);
    text[length] = 0;
    return length;
}

std::int32_t CToPascal(unsigned char* out, std::string_view text)
{
    // The length has a single byte, so characters behind the 255th are left out.
    const std::string_view fitting = text.substr(0, 255);
    *out = static_cast<unsigned char>(fitting.size());
    std::ranges::copy(fitting, out + 1);
    return *out;
}

std::int32_t PascalToC(char* out, const unsigned char* text)
{
    const int length = *text;
    std::copy_n(text + 1, length, out);
    out[length] = 0;
    return length;
}

char* MakePascalString(char* text)
{
    const std::size_t length = std::min<std::size_t>(std::char_traits<char>::length(text), 255);
    // An empty text needs no change: its zero is also the length 0.
    if (length > 0) {
        // Source and target overlap, so the copy runs from the end. It covers the closing zero,
        // whose place makes room for the length, and the text needs no more memory than before.
        std::copy_backward(text, text + length, text + length + 1);
        *text = static_cast<char>(length);
    }
    return text;
}

char* MakeCString(char* text)
{
    const std::size_t length = static_cast<unsigned char>(*text);
    // The length is read as unsigned, else more than 127 would count as negative. Moving the
    // characters forward frees the last place for the zero.
    if (length > 0) {
        std::copy_n(text + 1, length, text);
        text[length] = 0;
    }
    return text;
}

static void change_case(std::span<char> text, int flags)
{
    bool first = true;
    for (char& c : text) {
        const int byte = static_cast<unsigned char>(c);
        // The order decides when several flags are set: small wins over everything. first_capital
        // makes only the very first character a capital and all others small, also at the
        // beginning of further words.
        if (flags & copy_flag::small || (flags & copy_flag::first_capital && !first))
            c = static_cast<char>(kt2tolower(byte));
        else if (flags & (copy_flag::capital | copy_flag::first_capital))
            c = static_cast<char>(kt2toupper(byte));
        else if (flags & copy_flag::swap_case && byte < 0x80 && kt2isalpha(byte))
            c = static_cast<char>(byte ^ 0x20);
        first = false;
    }
}

// Exactly `length` characters of a text that is longer.
static std::string shortened(std::string_view text, std::size_t length, int flags)
{
    std::string out(text.substr(0, length));
    // Either sign keeps the length: one replaces the last character, the other is put in and the
    // last one dropped. `length` must be at least 1, which strcpylimit ensures by answering a room
    // of 0 or 1 before.
    if (flags & copy_flag::ellipsis)
        out.back() = ellipsis;
    else if (flags & copy_flag::ellipsis_middle)
        out.insert(length / 2, 1, ellipsis).pop_back();
    return out;
}

std::int32_t strcpylimit(char* out, std::string_view text, std::int32_t size, int flags)
{
    // The size includes the closing zero, so 5 holds 4 characters. Below 0 there is no limit, and
    // `out` must have room for the whole text.
    const auto room = size < 0 ? text.size() + 1 : static_cast<std::size_t>(size);
    if (room == 0)
        return 0;
    if (room == 1) {
        *out = 0;
        return 0;
    }
    const bool fits = text.size() < room;
    std::string copy = fits ? std::string(text) : shortened(text, room - 1, flags);
    change_case(copy, flags);
    const bool filled = fits && flags & (copy_flag::fill_zeros | copy_flag::fill_blanks);
    char* end = std::ranges::copy(copy, out).out;
    // Filling goes to the very end of the room: with blanks no zero closes the text, with zeros at
    // least one does, since a text that fits is shorter than the room.
    if (filled)
        std::fill(end, out + room, flags & copy_flag::fill_blanks ? ' ' : '\0');
    else
        *end = 0;
    // With a room of 5, abc answers 3, but 5 when it is filled up; abcdef is cut to 4 characters
    // and answers 5.
    return static_cast<std::int32_t>(fits && !filled ? text.size() : room);
}

std::string GetFileExtFromID(Code type, std::span<const FileExtension> table, std::size_t length)
{
    const auto known = std::ranges::find(table, type, &FileExtension::type);
    if (known != table.end())
        return std::string(known->text);
    // A type that the table doesn't know lends its own characters, up to `length` or the first
    // zero.
    const std::string text = code_text(type).substr(0, length);
    return text.substr(0, text.find('\0'));
}

Code SetFileExt(std::string& name, int flags, std::string_view extension)
{
    // Only a dot behind the last separator begins an extension: in a.b/c the slash is found, so
    // there is none.
    const std::size_t mark = name.find_last_of(".:/");
    const bool has_one = mark != name.npos && name[mark] == '.';
    // Copied before the name changes, because the answer is about the extension that was there.
    std::string old = has_one ? name.substr(mark + 1) : std::string();
    if (has_one && (flags & extension_flag::cut || (flags & extension_flag::cut_equal && old == extension)))
        name.resize(mark);
    if (flags & extension_flag::append)
        name.append(1, '.').append(extension);
    // Only 1 to 4 characters make a code; they are filled up to four, so txt with blanks counts as
    // "txt ".
    if (old.empty() || old.size() > 4)
        return 0;
    old.resize(4, flags & extension_flag::blanks ? ' ' : '\0');
    return load_big<Code>(old.data());
}

std::int32_t NAsciiToLong(std::string_view text)
{
    const bool negative = text.starts_with('-');
    std::uint32_t value = 0;
    // Only the low four bits count and nothing is checked, so a blank is a 0: "12 " gives 120. Too
    // large a number wraps round, as the sum is unsigned.
    for (const char c : text.substr(negative))
        value = value * 10 + (c & 0xF);
    return static_cast<std::int32_t>(negative ? 0 - value : value);
}

static int digit_value(char c)
{
    if (is_digit(c))
        return c - '0';
    const int letter = small_ascii(c);
    // INT_MAX is above any radix, so the caller's one comparison with the radix turns away other
    // characters too.
    return letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : INT_MAX;
}

static std::size_t skip_blanks(std::string_view text, std::size_t from)
{
    // A text of nothing but blanks gives its size instead of npos, so the result can be used as a
    // place.
    return std::min(text.find_first_not_of(" \t", from), text.size());
}

std::int32_t NAsciiToLongEx(std::string_view text, std::int32_t* used, int flags)
{
    const int radix = flags & number_flag::binary ? 2
        : flags & number_flag::octal              ? 8
        : flags & number_flag::hexadecimal        ? 16
                                                  : 10;
    // Both flags skip blanks in front of the sign, but only skip_blanks skips those behind it too.
    std::size_t i
        = flags & (number_flag::skip_blanks | number_flag::skip_blanks_first) ? skip_blanks(text, 0) : 0;
    const bool negative = i < text.size() && text[i] == '-';
    i += negative;
    if (flags & number_flag::skip_blanks)
        i = skip_blanks(text, i);
    std::uint32_t value = 0;
    for (; i < text.size(); ++i) {
        const int digit = digit_value(text[i]);
        // From 1,234 this makes 1 and stops at the comma; with skip_others it goes on and makes
        // 1234.
        if (digit < radix)
            value = value * radix + digit;
        else if (!(flags & number_flag::skip_others))
            break;
    }
    // Counts everything passed, blanks and sign too, even when no digit followed.
    if (used)
        *used = static_cast<std::int32_t>(i);
    return static_cast<std::int32_t>(negative ? 0 - value : value);
}

std::string LongToAscii(std::int32_t value, int radix, int width)
{
    // A negative radix asks for a sign: -1 gives -1 with radix -10, but ffffffff with 16.
    const bool negative = radix < 0 && value < 0;
    const std::uint32_t base = static_cast<std::uint32_t>(std::clamp(std::abs(radix), 2, 16));
    // Negated as unsigned, since the lowest number has no positive counterpart in 32 bits.
    std::uint32_t rest = negative ? 0 - static_cast<std::uint32_t>(value) : static_cast<std::uint32_t>(value);
    std::string text;
    // The digits come last one first, and at least one is written, so 0 gives 0. Zeros and sign
    // are added behind them before everything is turned round.
    do {
        text += "0123456789abcdef"[rest % base];
        rest /= base;
    } while (rest);
    // The width includes the sign: -5 with radix -10 and width 4 grows to 500, then 500-, and
    // turned round it is -005.
    text.resize(std::max<std::size_t>(text.size(), std::max(width - negative, 0)), '0');
    if (negative)
        text += '-';
    std::ranges::reverse(text);
    return text;
}

// The line ends that `from` counts become `to`; a lone half of another convention falls away.
static std::string change_line_ends(std::string_view text, std::string_view from, std::string_view to)
{
    std::string out;
    out.reserve(text.size());
    while (!text.empty()) {
        // From "\r\n" to "\n", a\r\nb\rc becomes a\nbc: the whole pair is exchanged, the single \r
        // dropped.
        const bool ends_line = text.starts_with(from);
        if (ends_line)
            out += to;
        else if (text[0] != '\r' && text[0] != '\n')
            out += text[0];
        text.remove_prefix(ends_line ? from.size() : 1);
    }
    return out;
}

std::string EOLTranslate(std::string_view text, int flags)
{
    constexpr std::string_view ends[] = {"", "\n", "\r", "", "\r\n"};
    // The low byte tells the present ends and the next one the wanted ends: 0x0402 goes from "\r"
    // to "\r\n".
    const int from = flags & 0xFF;
    const int to = flags >> 8 & 0xFF;
    // With 0 or more than 4 on either side the answer is empty, without even the closing zero.
    if (!from || !to || from > 4 || to > 4)
        return {};
    std::string out = from == to ? std::string(text) : change_line_ends(text, ends[from], ends[to]);
    // Two directions change the characters along with the ends. It can follow the ends because
    // both tables leave everything below 0x80, and so \r and \n, as it is.
    if (!(flags & line_end::keep_characters)) {
        if (from == line_end::from_cr && to == 4)
            MacAsciiStringToWin(out);
        else if (from == line_end::from_crlf && to == 2)
            WinAsciiStringToMac(out);
    }
    // This zero counts in the size of the string.
    if (flags & line_end::close_with_zero)
        out += '\0';
    return out;
}
