/*
 * Writes and reads records of fixed width by the columns that a caller describes. A Line starts as
 * blanks, and its put methods shape a value and hand it to place, which overwrites just that
 * column. Numbers that don't fit leave a lasting mark on the line, so ask is_sound once after the
 * last put and before the text is used. Fields goes the other way: it cuts a column out, trims it,
 * and gives nothing where the content can't be a number or a day.
 */
#include "norvo/exchange/fixed_record.h"

#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "norvo/exchange/plain_text.h"

#include <algorithm>

namespace norvo::fixed {

using rules::Dec;

Line::Line(std::size_t length, Letters letters)
    : line(length, ' ')
    , letters(letters)
{
}

std::string in_one_line(std::string text)
{
    std::ranges::replace_if(text, kt2iscntrl, ' ');
    return text;
}

Line& Line::place(const Column& column, std::string field)
{
    // Too long a field loses its end here. From there on it has exactly the column's width, or the
    // replacement would shift all columns behind it.
    field.resize(std::min(field.size(), column.width));
    if (column.fill != Column::Fill::blanks_behind)
        field.insert(0, column.width - field.size(), column.fill == Column::Fill::zeros_before ? '0' : ' ');
    field.resize(column.width, ' ');
    line.replace(column.place, column.width, field);
    return *this;
}

Line& Line::put(const Column& column, std::string_view text)
{
    return place(column, letters == Letters::plain ? in_ascii(text) : in_one_line(from_utf8(text)));
}

Line& Line::put(const Column& column, const Dec& number)
{
    using enum Column::Sign;
    Dec value = column.has_comma ? number : number.at(column.decimals, column.rounding);
    // Asked after the rounding: -0.001 in a column of two decimals is already zero and needs no
    // sign.
    const bool is_negative = value.sign() < 0;
    const char* const mark = is_negative && column.sign != none ? "-"
        : column.sign == always_first                           ? "+"
                                                                : "";
    const std::size_t room = column.width - std::string_view(mark).size();
    std::string digits = value.absolute().text();
    // Gives up one decimal at a time until it fits: 1234,567 in six places becomes 1234,57, then
    // 1234,6. Whole digits are never given up.
    while (column.has_comma && digits.size() > room && value.decimals() > 0) {
        value = value.at(value.decimals() - 1);
        digits = value.absolute().text();
    }
    if (!column.has_comma)
        std::erase(digits, ',');
    // The zero before the comma may go when room is short: 0,50 in two places is written as 50.
    if (digits.size() > room)
        digits.erase(0, digits.find_first_not_of('0'));
    sound = sound && digits.size() <= room && (!is_negative || column.sign != none);
    // The zeros must stand between sign and digits; left to place, they would come before the
    // sign.
    if (column.fill == Column::Fill::zeros_before)
        digits.insert(0, room - std::min(room, digits.size()), '0');
    return place(column, mark + digits);
}

Line& Line::put_day(const Column& column, DayNumber day)
{
    const CalendarDate date = day == 0 ? CalendarDate() : calendar_date(day);
    return put(column, std::to_string(10000 * date.year + 100 * date.month + date.day));
}

// ---- Reading

std::string_view Fields::field(const Column& column) const
{
    // Starting beyond the end would throw, so a column that a short record lacks is read as empty.
    return trim(line.substr(std::min(column.place, line.size()), column.width));
}

std::string Fields::text(const Column& column) const
{
    const std::string_view text = field(column);
    return to_utf8(in_one_line(
        encoding == Encoding::utf8 ? from_utf8(with_known_signs(std::string(text))) : std::string(text)));
}

std::optional<Dec> Fields::number(const Column& column) const
{
    constexpr std::size_t most_digits = 16;
    std::string_view digits = field(column);
    if (digits.empty())
        return Dec();
    const bool has_sign = column.sign != Column::Sign::none && !is_digit(digits.front());
    const bool is_negative = has_sign && digits.front() != '+';
    digits.remove_prefix(has_sign ? 1 : 0);
    if (digits.empty() || !std::ranges::all_of(digits, is_digit))
        return {};
    // Leading zeros don't count towards the limit, but the last digit stays, so that 0000 is read
    // as 0. Sixteen digits fit into 64 bits, and stoll can't overflow.
    digits.remove_prefix(std::min(digits.find_first_not_of('0'), digits.size() - 1));
    if (digits.size() > most_digits)
        return {};
    const std::int64_t units = std::stoll(std::string(digits));
    return Dec(is_negative ? -units : units, column.decimals);
}

std::optional<DayNumber> Fields::day(const Column& column) const
{
    const auto digits = Fields(line).number({column.place, column.width, column.fill});
    if (!digits)
        return {};
    const std::int64_t written = std::stoll(digits->text());
    const CalendarDate date {static_cast<int>(written / 10000), static_cast<int>(written / 100 % 100),
        static_cast<int>(written % 100)};
    if (written == 0)
        return DayNumber {0};
    constexpr int first_year = 1901;
    constexpr int last_year = 2078;  // that a day number has room for
    if (date.year < first_year || date.year > last_year || date.month < 1 || date.month > 12)
        return {};
    const auto day = static_cast<DayNumber>(day_number(date.year, date.month, date.day));
    // A day that the calendar lacks, like 20260230, doesn't come back as the same date.
    return calendar_date(day) == date ? std::optional(day) : std::nullopt;
}

}
