#include "kt4/base/windows_text.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <utility>

namespace {

bool is_plain(char c)
{
    return static_cast<unsigned char>(c) < 0x80;
}

bool is_capital(char c)
{
    return c >= 'A' && c <= 'Z';
}

bool is_letter(char c)
{
    return is_capital(c) || (c >= 'a' && c <= 'z');
}

constexpr int surest = 3;

// How likely an Italian text has this character between two others, from 0 on. Accents end a word, or are
// one. Behind a capital, Windows' É and the program's … are the same byte: PERCHÉ, but ORDINE… and ECC…
int likelihood(std::string_view character, char before, char behind)
{
    const auto is_one_of = [&](std::string_view these) { return these.find(character) != these.npos; };
    const bool may_precede_dots = std::string_view("AEIOUC").find(before) != std::string_view::npos;
    const bool follows_letter = is_letter(before);
    const bool ends_word = !is_letter(behind);
    if (ends_word && is_one_of(follows_letter ? "àèìòù" : "èÈàÀ"))  // CAFFè, with the capitals locked
        return surest;
    if (ends_word && is_capital(before) && (is_one_of("ÀÈÌÒÙ") || (character == "É" && !may_precede_dots)))
        return surest;
    if (is_one_of("°ºª") && (!follows_letter || before == 'N' || before == 'n'))
        return surest;
    if (character == "’" || (ends_word && is_one_of("”»…®™")))
        return static_cast<unsigned char>(before) > ' ' ? 2 : 0;
    if (is_one_of("“‘«–—€Ø×²³½·•"))
        return ends_word || !follows_letter ? 2 : 0;
    if (character == "é" && ends_word)
        return follows_letter ? 2 : 0;
    if (is_one_of("èéàäëöüáâçêîñôß"))
        return follows_letter && !is_capital(behind) ? 1 : 0;
    return is_one_of("ÈÉÄËÖÜÂÇÊÎÑÔ") && is_capital(before) ? 1 : 0;
}

}

bool are_of_utf8(char first, char second)
{
    constexpr std::string_view leads = "\xC2\xC3\xC4\xC5\xE2\xEF";
    const bool is_accent_of_letter_before = first == '\xCC' && (second == '\x80' || second == '\x81');
    return (leads.find(first) != leads.npos && (second & 0xC0) == 0x80) || is_accent_of_letter_before;
}

void AccentCount::add(std::string_view text)
{
    for (const char c : text) {
        if (!is_plain(last) && are_of_utf8(last, c)) {
            utf8 += surest;
            before = 0;
            continue;  // the first byte stays for a third one
        }
        if (!is_plain(last))
            weigh(c);
        before = std::exchange(last, c);
    }
}

void AccentCount::weigh(char behind)
{
    constexpr int enough = 100'000;
    if (windows + program > enough)
        return;
    const std::string_view byte(&last, 1);
    windows += likelihood(windows_to_utf8(byte), before, behind);
    program += likelihood(to_utf8(byte), before, behind);
}

// Of two bytes each.
static constexpr std::pair<char, std::string_view> accented_letters[]
    = {{'A', "ĀĂĄ"}, {'a', "āăą"}, {'C', "ĆĈĊČ"}, {'c', "ćĉċč"}, {'D', "ĎĐÐ"}, {'d', "ďđð"}, {'E', "ĒĔĖĘĚ"},
        {'e', "ēĕėęě"}, {'G', "ĜĞĠĢ"}, {'g', "ĝğġģ"}, {'H', "ĤĦ"}, {'h', "ĥħ"}, {'I', "ĨĪĬĮİ"}, {'i', "ĩīĭį"},
        {'J', "Ĵ"}, {'j', "ĵ"}, {'K', "Ķ"}, {'k', "ķ"}, {'L', "ĹĻĽĿŁ"}, {'l', "ĺļľŀł"}, {'N', "ŃŅŇ"},
        {'n', "ńņň"}, {'O', "ŌŎŐ"}, {'o', "ōŏő"}, {'R', "ŔŖŘ"}, {'r', "ŕŗř"}, {'S', "ŚŜŞŠȘ"}, {'s', "śŝşšș"},
        {'T', "ŢŤŦȚ"}, {'t', "ţťŧț"}, {'U', "ŨŪŬŮŰŲ"}, {'u', "ũūŭůűų"}, {'W', "Ŵ"}, {'w', "ŵ"}, {'Y', "ÝŶ"},
        {'y', "ýŷ"}, {'Z', "ŹŻŽ"}, {'z', "źżž"}};

std::string with_known_letters(std::string text)
{
    for (std::size_t at = 0; at + 1 < text.size(); ++at) {
        if (text[at] < '\xC3' || text[at] > '\xC8')
            continue;
        const auto letter = std::string_view(text).substr(at, 2);
        const auto found = std::ranges::find_if(
            accented_letters, [&](const auto& one) { return one.second.find(letter) != letter.npos; });
        if (found != std::end(accented_letters))
            text.replace(at, 2, 1, found->first);
    }
    return text;
}

std::string with_known_signs(std::string text)
{
    text = with_known_letters(std::move(text));
    constexpr struct {
        std::string_view sign;
        std::string_view written;
        std::string_view behind_digit;  // stands between: 1 1/2, 10^2
    } signs[] = {{"×", "x", ""}, {"²", "2", "^"}, {"³", "3", "^"}, {"½", "1/2", " "}, {"¼", "1/4", " "},
        {"¾", "3/4", " "}, {"\u2010", "-", ""}, {"\u2011", "-", ""}, {"\u2212", "-", ""}, {"\u2009", " ", ""},
        {"\u202F", " ", ""},
        // Nobody sees these, which telephones and web pages put around numbers and in words.
        {"\u00AD", "", ""}, {"\u200B", "", ""}, {"\u200E", "", ""}, {"\u202A", "", ""}, {"\u202C", "", ""},
        {"\u2060", "", ""}, {"\uFEFF", "", ""}};
    for (const auto& one : signs)
        for (std::size_t at = 0; (at = text.find(one.sign, at)) != text.npos;) {
            const bool is_behind = at > 0 && is_digit(text[at - 1]);
            text.replace(
                at, one.sign.size(), std::string(is_behind ? one.behind_digit : "").append(one.written));
        }
    return text;
}
