/*
 * Writes and reads the mark that ties a line of a sheet to its card, and sums up the cells of
 * lines to tell whether somebody has changed them. A mark is one field of hexadecimal digits with
 * parts of fixed length, so text and in must agree on their order. Before summing, cells are
 * brought to one form, since a spreadsheet may show the same value otherwise.
 */
#include "norvo/exchange/cards/head_mark.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_columns.h"
#include "norvo/exchange/cards/card_marks.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <span>

namespace norvo {

static constexpr std::size_t card_digits = 16;
static constexpr std::size_t company_digits = 4;
static constexpr std::size_t lines_digits = 8;

// In the field before it.
static constexpr std::string_view comes_home = "<";

std::string HeadMark::text() const
{
    return (returns ? std::string(comes_home) + '\t' : "") + card + formatted("%04X", company) + columns
        + lines;
}

static bool is_mark(std::string_view field)
{
    constexpr std::size_t digits = card_digits + company_digits + columns_digits;
    // The sum of the lines may be missing; any other length is no mark.
    return (field.size() == digits || field.size() == digits + lines_digits)
        && std::ranges::all_of(field, [](char c) { return std::isxdigit(static_cast<unsigned char>(c)); });
}

HeadMark HeadMark::in(std::string_view line)
{
    std::string_view field;
    // Searches from the end of the line, as cells may follow the mark. Each turn cuts off the last
    // field, so `line` ends up as what stands before the mark.
    do {
        const std::size_t before = line.rfind('\t');
        field = line.substr(before + 1);
        line = line.substr(0, before == line.npos ? 0 : before);
    } while (!line.empty() && !is_mark(field));
    if (!is_mark(field))
        return {};
    HeadMark mark {std::string(field.substr(0, card_digits)), 0,
        std::string(field.substr(card_digits + company_digits, columns_digits))};
    mark.lines = field.substr(card_digits + company_digits + columns_digits);
    const std::string_view company = field.substr(card_digits, company_digits);
    std::from_chars(company.data(), company.data() + company.size(), mark.company, 16);
    // `line` now ends just before the mark, so its last field is the one that may say the card
    // returns.
    mark.returns = line.substr(line.rfind('\t') + 1) == comes_home;
    return mark;
}

// A column of amounts may be shown as € 1.234,50.
static std::string without_money_format(std::string cell)
{
    constexpr std::string_view euro = "€";
    const bool has_sign = cell.find(euro) != cell.npos;
    // Without the sign, a figure needs both a point and a comma: 1.234,50 becomes 1234,50, but
    // 1.234 stays, as its point may mean something else.
    if (!has_sign && (cell.find('.') == cell.npos || cell.find(',') == cell.npos))
        return cell;
    std::string figure = cell;
    for (const std::string_view mark : {euro, std::string_view("\u00A0"), std::string_view(" ")})
        for (std::size_t at = 0; has_sign && (at = figure.find(mark)) != figure.npos;)
            figure.erase(at, mark.size());
    if (figure.find_first_not_of("-0123456789.,") != figure.npos)
        return cell;
    std::erase(figure, '.');
    return figure;
}

// Zeros come and go around numbers, and empty cells at the end of a line.
static std::string_view without_zeros(std::string_view cell)
{
    const bool is_number = cell.find_first_not_of("-0123456789,") == cell.npos;
    if (!is_number)
        return cell;
    // So 007,50 becomes 7,5 and 3,00 becomes 3. Zeros at the end go only after a comma, or 100
    // would become 1. A plain 0 becomes empty, like a blank cell.
    if (cell.find(',') != cell.npos)
        cell = cell.substr(0, cell.find_last_not_of('0') + 1);
    if (cell.ends_with(','))
        cell.remove_suffix(1);
    return cell.substr(std::min(cell.find_first_not_of('0'), cell.size()));
}

std::vector<LineCells> cells_of_lines(std::string_view text)
{
    std::vector<LineCells> lines;
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\r'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        LineCells& cells = lines.emplace_back();
        while (!line.empty()) {
            const std::string cell = without_money_format(next_field(line));
            const std::string_view value = without_zeros(trim(cell));
            // A mark counts as an empty cell: it contains the sum itself, which would otherwise
            // change what is summed.
            cells.emplace_back(is_mark(value) ? std::string_view() : value);
        }
    }
    return lines;
}

std::string sum_of_cells(const std::vector<LineCells>& lines)
{
    MarkSum sum;
    for (const LineCells& line : lines)
        for (const std::string& cell : line)
            sum.add(std::as_bytes(std::span(cell)));
    return sum.digits(lines_digits);
}

std::string sum_of_lines(std::string_view text)
{
    return sum_of_cells(cells_of_lines(text));
}

}
