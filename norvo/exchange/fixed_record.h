// Records of fixed width, written and read by tables of their fields. The compiler proves a table sound:
//
//     constexpr Column count = digits(45, 7), price = digits(52, 15, 3), total = signed_digits(67, 16, 3);
//     static_assert(well_formed({count, price, total}, 120));
//
//     Line line(120);
//     line.put(count, 12).put(price, article[DBMG::sale_price].euro);
//     const Dec read = *Fields(line.text()).number(price);
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

namespace norvo::fixed {

std::string in_one_line(std::string text);  // with blanks for the ends of its lines

struct Column {
    enum class Fill { blanks_behind, zeros_before, blanks_before };
    enum class Sign { none, always_first, first_if_negative };  // of numbers; none refuses a negative one

    std::size_t place;  // from 0
    std::size_t width;  // with the sign
    Fill fill;
    int decimals = 0;  // implied: no comma is written
    Sign sign = Sign::none;
    Rounding rounding = Rounding::half_up;
    bool has_comma = false;  // see as_written
};

constexpr Column letters(std::size_t place, std::size_t width)
{
    return {place, width, Column::Fill::blanks_behind};
}

constexpr Column digits(std::size_t place, std::size_t width, int decimals = 0)
{
    return {place, width, Column::Fill::zeros_before, decimals};
}

constexpr Column signed_digits(std::size_t place, std::size_t width, int decimals = 0)
{
    return {place, width, Column::Fill::zeros_before, decimals, Column::Sign::always_first};
}

constexpr Column right_aligned(std::size_t place, std::size_t width, int decimals = 0)
{
    return {place, width, Column::Fill::blanks_before, decimals, Column::Sign::first_if_negative};
}

// A number as people write it, with its own decimals behind a comma. They are rounded where there is no room.
constexpr Column as_written(Column column)
{
    column.has_comma = true;
    return column;
}

// For who wants the decimals that have no room cut off.
constexpr Column cut(Column column)
{
    column.rounding = Rounding::cut;
    return column;
}

// In their order, none over another and none beyond the record's end.
constexpr bool well_formed(std::initializer_list<Column> columns, std::size_t length)
{
    std::size_t end = 0;
    for (const Column& column : columns) {
        if (column.place < end)
            return false;
        end = column.place + column.width;
    }
    return end <= length;
}

// How letters are written. As stored, accents are in the program's own character set. A control character
// always becomes a blank, or a name could forge a record.
enum class Letters { plain, as_stored };

class Line {
public:
    explicit Line(std::size_t length, Letters letters = Letters::plain);

    Line& put(const Column& column, std::string_view text);  // UTF-8; what is too long is cut
    // One that has no room spoils the line, and so does a negative one in a column without sign.
    Line& put(const Column& column, const rules::Dec& number);
    Line& put_day(const Column& column, DayNumber day);  // year, month, day; zeros for none

    bool is_sound() const { return sound; }
    const std::string& text() const { return line; }

private:
    Line& place(const Column& column, std::string field);

    std::string line;
    Letters letters;
    bool sound = true;
};

// A record that came in, which must outlive this. One that ends early has blanks in its last columns. In
// UTF-8 its places count bytes.
enum class Encoding { of_program, utf8 };
class Fields {
public:
    explicit Fields(std::string_view line, Encoding encoding = Encoding::of_program)
        : line(line)
        , encoding(encoding)
    {
    }

    std::string text(const Column& column) const;  // UTF-8, without the blanks at both ends
    // 0 where all is blank; nothing for what isn't a number.
    std::optional<rules::Dec> number(const Column& column) const;
    // No day where all is blank or zeros; nothing for a day that the calendar lacks.
    std::optional<DayNumber> day(const Column& column) const;

private:
    std::string_view field(const Column& column) const;

    std::string_view line;
    Encoding encoding;
};

}
