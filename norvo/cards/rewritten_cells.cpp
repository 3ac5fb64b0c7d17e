/*
 * Finds out whether a cell is an earlier text that a spreadsheet has turned into a number or a
 * day. Texts are brought to a common form first: number_in gives a number with a decimal comma and
 * no needless zeros, day_in gives the numbers of a day or month. as_rewritten joins the two into
 * one string for comparing, is_rewritten holds a cell against the text that left, and kept_as_text
 * uses the same form to see which texts need protecting.
 */
#include "norvo/cards/rewritten_cells.h"

#include "kt4/base/check.h"
#include "kt4/base/text.h"
#include "norvo/cards/lost_digits.h"
#include "rules/record.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <vector>

namespace norvo {

// 1.500 gives 1500, because a point before exactly three last digits parts thousands; 1.10 gives
// 1,1, because any other last point stands for the comma if there is none. Empty: no number.
static std::string number_in(std::string_view text)
{
    constexpr std::size_t with_point = 4;  // three digits
    text.remove_prefix(text.starts_with('='));
    text.remove_prefix(text.starts_with('+'));
    std::size_t comma = text.find(',');
    if (const std::size_t point = text.rfind('.');
        comma == text.npos && point != text.npos && text.size() - point != with_point)
        comma = point;
    const std::string_view whole = text.substr(0, comma);
    std::string number;
    // A point in any other place stays in the number and fails the test for digits: 1.10.5 is no
    // number.
    for (std::size_t i = 0; i < whole.size(); ++i)
        if (const bool parts_thousands = whole[i] == '.' && i > 0 && (whole.size() - i) % with_point == 0;
            !parts_thousands)
            number += whole[i];
    std::string_view decimals = comma == text.npos ? "0" : text.substr(comma + 1);
    if (!has_only_digits(number) || !has_only_digits(decimals))
        return {};
    // The last digit stays even if it is a zero, so 000 becomes 0.
    number.erase(0, std::min(number.find_first_not_of('0'), number.size() - 1));
    decimals = decimals.substr(0, decimals.find_last_not_of('0') + 1);
    return decimals.empty() ? number : number + ',' + std::string(decimals);
}

// Day first, then month. No year is looked at, so 29 February is a day.
static bool is_day(const std::vector<int>& parts)
{
    return std::chrono::month_day(std::chrono::month(static_cast<unsigned>(parts[1])),
        std::chrono::day(static_cast<unsigned>(parts[0])))
        .ok();
}

// The numbers of 10-12, 10-dic or 10/12/2026, or of a month as ott-26 or 10/2026; none: it is neither.
static std::vector<int> day_in(std::string_view text)
{
    constexpr std::size_t year = 2;
    std::vector<int> parts;
    while (!text.empty()) {
        const std::string part(text.substr(0, text.find_first_of("-/")));
        text.remove_prefix(std::min(part.size() + 1, text.size()));
        const int month = month_called(part);
        // Four digits can be a year, but not in first place; of 2026 only 26 is kept, so that it
        // equals a year written with two digits.
        const bool is_number
            = has_only_digits(part) && (part.size() <= 2 || (part.size() == 4 && !parts.empty()));
        if (month == 0 && !is_number)
            return {};
        parts.push_back(is_number ? std::atoi(part.c_str()) % 100 : month);
    }
    // Two parts may be a month and its year, as 10 and 26 from ott-26, or a day and its month, as
    // 13 and 12; either reading will do.
    const bool is_month = parts.size() == year && parts[0] >= 1 && parts[0] <= 12;
    const bool has_year = parts.size() == year + 1;
    return is_month || ((parts.size() == year || has_year) && is_day(parts)) ? parts : std::vector<int>();
}

std::string as_rewritten(std::string_view text)
{
    std::string written;
    for (const int part : day_in(text))
        add_to_list(written, std::to_string(part), " ");
    return written.empty() ? number_in(text) : written;
}

// 0123 would become 123 and is wrapped; 123 stays as it is, and so does a text that is no number
// or day. A number longer than eleven characters is wrapped even if its form wouldn't change.
std::string kept_as_text(const std::string& text)
{
    constexpr std::size_t longest_number = 11;  // whose digits are all shown
    const std::string written = as_rewritten(text);
    const bool stays = written.empty() || (written == text && text.size() <= longest_number);
    return stays ? text : "=\"" + text + '"';
}

std::string as_day(std::string_view text)
{
    std::string day(text);
    std::ranges::replace(day, '.', '-');
    return day;
}

bool shows_day(std::string_view cell)
{
    constexpr std::size_t whole = 10, with_month = 6;  // characters
    const bool is_whole = cell.size() == whole && cell.find('/') != cell.npos;
    // set-6 fails by its length, Set-12 by its capital.
    const bool has_month = cell.size() == with_month && cell.find('-') != cell.npos
        && std::ranges::any_of(cell, kt2islower) && std::ranges::none_of(cell, kt2isupper);
    return (is_whole || has_month) && !day_in(cell).empty();
}

std::string without_year(const std::string& rewritten)
{
    // 10 12 26 becomes 10 12. With fewer than two spaces the second search finds nothing and the
    // whole text stays.
    return rewritten.substr(0, rewritten.find(' ', rewritten.find(' ') + 1));
}

bool is_rewritten(std::string_view cell, std::string_view left)
{
    if (cell == left || cell.empty())
        return false;
    // The cell may have a decimal point: 1.1 is compared as 1,1 and matches a 1.10 that left. A
    // text that is no number gives an empty string, which can't match, since the cell isn't empty
    // here.
    std::string number(cell);
    std::ranges::replace(number, '.', ',');
    if (number == number_in(left))
        return true;
    // The points of what left are read as those of a day, so 1.10 gives 1 and 10, as 01-ott does.
    const std::vector<int> shown = day_in(cell), typed = day_in(as_day(left));
    const bool is_written_out
        = (shown.size() > 2 && cell.find('/') != cell.npos) || std::ranges::any_of(cell, kt2isalpha);
    // The cell may have more parts than the text: 10-12 matches 10/12/2026 by its first two.
    return is_written_out && !typed.empty() && typed.size() <= shown.size()
        && std::ranges::equal(typed, std::span(shown).first(typed.size()));
}

bool is_rewritten(const Field& field, std::span<const std::byte> line, std::span<const std::byte> left)
{
    return item_type::is_text(field.type)
        && is_rewritten(stored::characters(field.in(line)), stored::characters(field.in(left)));
}

}
