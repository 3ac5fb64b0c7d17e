// Records of fixed width, written by tables of their fields. The compiler proves a table sound:
//
//     constexpr Column count = digits(45, 7), total = digits(52, 15);
//     static_assert(well_formed({count, total}, 120));
#pragma once

#include "rules/decimal.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace norvo::fixed {

struct Column {
    enum class Fill { blanks_behind, zeros_before };

    std::size_t place;  // from 0
    std::size_t width;
    Fill fill;
};

constexpr Column letters(std::size_t place, std::size_t width)
{
    return {place, width, Column::Fill::blanks_behind};
}

constexpr Column digits(std::size_t place, std::size_t width)
{
    return {place, width, Column::Fill::zeros_before};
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

class Line {
public:
    explicit Line(std::size_t length);

    Line& put(const Column& column, std::string_view text);  // in plain letters; what is too long is cut
    // A whole number. One that is negative or too long spoils the line.
    Line& put(const Column& column, const rules::Dec& number);

    bool is_sound() const { return sound; }
    const std::string& text() const { return line; }

private:
    std::string line;
    bool sound = true;
};

}
