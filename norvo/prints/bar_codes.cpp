/*
 * Turns a code into a string of black and white modules, and that into filled rectangles on the
 * page. BarCodeProc finds the code in the record, then picks EAN-13 or Code 39. The drawing
 * functions fit the modules into the place, and add_bars makes one rectangle of each black run. A
 * code that has no bars, or an EAN-13 without room for them, is written out as text instead.
 */
#include "norvo/prints/bar_codes.h"

#include "kt4/base/text.h"
#include "norvo/session/company_records.h"
#include "rules/article_code.h"

namespace norvo {

using platform::Page;

// ---- Modules

std::string ean13_modules(std::string_view code)
{
    static constexpr std::string_view set_a[] = {"0001101", "0011001", "0010011", "0111101", "0100011",
        "0110001", "0101111", "0111011", "0110111", "0001011"};
    // The first digit has no bars of its own: it shows only in which of sets A and B the next six
    // digits use.
    static constexpr std::string_view parities[] = {
        "AAAAAA", "AABABB", "AABBAB", "AABBBA", "ABAABB", "ABBAAB", "ABBBAA", "ABABAB", "ABABBA", "ABBABA"};
    const auto digit
        = [&](std::size_t at) { return at < code.size() && is_digit(code[at]) ? code[at] - '0' : 0; };
    std::string modules = "101";
    // Starts at 1, since digit 0 is in the parities. Seven modules a digit and the guards make 3 +
    // 42 + 5 + 42 + 3 = 95.
    for (std::size_t at = 1; at <= 12; ++at) {
        // Set C is the negative of set A, set B the mirror of set C.
        const char set = at > 6 ? 'C' : parities[digit(0)][at - 1];
        std::string pattern(set_a[digit(at)]);
        // For the digit 0, set A has 0001101, its negative in set C is 1110010, and the mirror of
        // that in set B is 0100111. The negative must come before the mirror test, as set B needs
        // both.
        if (set != 'A')
            for (char& module : pattern)
                module = module == '0' ? '1' : '0';
        if (set == 'B')
            std::ranges::reverse(pattern);
        modules += pattern + (at == 6 ? "01010" : "");
    }
    return modules + "101";
}

// Five bars and the four spaces between them. Forty characters have two wide bars and one wide space, the
// other four three wide spaces.
static std::string code39_character(char character)
{
    // The order carries the pattern: the place modulo 10 picks the bars, the place divided by 10
    // the wide space. 'A' is at 10, so it has bars[0] and one_space[1].
    static constexpr std::string_view with_wide_bars = "1234567890ABCDEFGHIJKLMNOPQRSTUVWXYZ-. *";
    static constexpr std::string_view without = "$/+%";
    static constexpr std::string_view bars[]
        = {"wnnnw", "nwnnw", "wwnnn", "nnwnw", "wnwnn", "nwwnn", "nnnww", "wnnwn", "nwnwn", "nnwwn"};
    static constexpr std::string_view one_space[] = {"nwnn", "nnwn", "nnnw", "wnnn"};
    static constexpr std::string_view three_spaces[] = {"wwwn", "wwnw", "wnww", "nwww"};
    const std::size_t usual = with_wide_bars.find(character);
    const std::size_t rare = without.find(character);
    if (usual == with_wide_bars.npos && rare == without.npos)
        return {};
    const std::string_view black = rare == without.npos ? bars[usual % 10] : "nnnnn";
    const std::string_view white = rare == without.npos ? one_space[usual / 10] : three_spaces[rare];
    std::string modules;
    // A wide element is three modules, a narrow one a single module. After the fifth bar there is
    // no space left in `white`, so a narrow one follows as the gap to the next character. Each
    // character comes to 16 modules.
    for (std::size_t i = 0; i < black.size(); ++i) {
        modules.append(black[i] == 'w' ? 3 : 1, '1');
        modules.append(i < white.size() && white[i] == 'w' ? 3 : 1, '0');
    }
    return modules;
}

std::string code39_modules(std::string_view code)
{
    // The asterisk is the start and stop character; within a code it would end the reading early.
    if (code.find('*') != code.npos)
        return {};
    std::string modules;
    for (const char character : '*' + to_capitals(code) + '*') {
        const std::string pattern = code39_character(character);
        if (pattern.empty())
            return {};
        modules += pattern;
    }
    // Drops the gap after the stop character. Two characters with start and stop thus have 4 * 16
    // - 1 = 63 modules.
    modules.pop_back();
    return modules;
}

// ---- On the page

template <class Bottom>
static void add_bars(Page& page, std::string_view modules, double left, double module, int top, Bottom bottom)
{
    // Each run of ones becomes one bar: 1101 gives a bar from 0 to 2 and one from 3 to 4. A run
    // that reaches the end finds no '0', hence the minimum with the size.
    for (std::size_t from = modules.find('1'); from != modules.npos;) {
        const std::size_t end = std::min(modules.find('0', from), modules.size());
        page.bars.push_back({{left + static_cast<double>(from) * module, static_cast<double>(top)},
            {left + static_cast<double>(end) * module, static_cast<double>(bottom(from))}});
        from = modules.find('1', end);
    }
}

static void write_out(Page& page, std::string_view code, const Rect& place)
{
    page.texts.push_back({.box = place, .text = std::string(code), .font = {.size = 12}, .squeezes = true});
}

static void draw_ean13(Page& page, std::string_view code, const Rect& place)
{
    constexpr int modules = 95;
    constexpr int with_quiet_zones = 113;
    // A module is one unit wide here and isn't scaled, so a place of 95 or less gets the digits as
    // text.
    if (place.width() <= modules)
        return write_out(page, code, place);
    const auto bottom = [&](std::size_t module) {
        // The guards at both ends and in the middle reach the bottom; the other bars stop 5 units
        // above it.
        const bool is_guard = module < 3 || (module >= 45 && module < 50) || module >= 92;
        return is_guard ? place.bottom : place.bottom - 5;
    };
    // In a place of 113 the bars start 11 in and leave 7 at the right; a narrower one gives them
    // only 6 at the left.
    add_bars(page, ean13_modules(code), place.left + (place.width() < with_quiet_zones ? 6 : 11), 1,
        place.top, bottom);
}

static int code39_height()
{
    constexpr int by_code[] = {24, 9, 10, 12, 14, 18, 24, 32};
    // Settings from 0 to 7 pick from the table, larger ones are the height itself: 3 gives 12, 40
    // gives 40. Negative ones count as 0 and give 24.
    const int size = std::max(0, company_status()[SYST::barcode_size]);
    return size < std::ssize(by_code) ? by_code[size] : size;
}

// As wide as suits its height, and as the place allows with a quiet zone at each end.
static void draw_code39(Page& page, std::string_view code, const Rect& place)
{
    constexpr double quiet_zone = 10;  // modules
    const std::string modules = code39_modules(code);
    if (modules.empty())
        return write_out(page, code, place);
    const int height = std::min(code39_height(), place.height());
    // A height of 24 gives modules of width 1, and the width of the place has the last word, even
    // below 0.5. With 63 modules and a height of 32 the wish is 1.33, but a place 83 wide allows
    // 83 / (63 + 20) = 1.
    const double module = std::min(
        std::max(0.5, height / 24.0), place.width() / (static_cast<double>(modules.size()) + 2 * quiet_zone));
    add_bars(page, modules, place.left + quiet_zone * module, module, place.top,
        [&](std::size_t) { return place.top + height; });
}

// Where a label of the layout configurator has an article's bar code, its code and its other code.
static std::span<const std::byte> chosen_code(const Kt2Image& record)
{
    constexpr std::size_t places[] = {78, 0, 62};
    constexpr std::size_t length = 16;
    const int source = company_status()[SYST::label_code];
    // The setting counts from 1. One out of range, or a record too short for the place, gives no
    // code, and BarCodeProc then draws nothing.
    if (source < 1 || source > std::ssize(places) || places[source - 1] + length > record.data.size())
        return {};
    return record.data.subspan(places[source - 1], length);
}

void BarCodeProc(Page& page, const Kt2Image& record, std::int32_t picture, const Rect& place)
{
    // An id has something in its highest byte, so as a signed number it is negative or at least
    // this. Smaller numbers name no field and leave the choice to the label settings, as does an
    // id that the record lacks.
    constexpr std::int32_t first_id = 0x1000000;
    const bool is_id = picture < 0 || picture >= first_id;
    const auto named = is_id ? field_bytes(record, static_cast<Code>(picture)) : std::span<std::byte>();
    const std::string_view code = stored::characters(named.empty() ? chosen_code(record) : named);
    if (code.empty())
        return;
    if (company_status()[SYST::barcode_kind] == SYST::code39 || !is_ean13(code))
        draw_code39(page, code, place);
    else
        draw_ean13(page, code, place);
}

}
