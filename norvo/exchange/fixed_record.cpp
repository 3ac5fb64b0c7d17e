#include "norvo/exchange/fixed_record.h"

#include "norvo/exchange/plain_text.h"

namespace norvo::fixed {

Line::Line(std::size_t length)
    : line(length, ' ')
{
}

Line& Line::put(const Column& column, std::string_view text)
{
    std::string field = in_ascii(text).substr(0, column.width);
    if (column.fill == Column::Fill::zeros_before)
        field.insert(0, column.width - field.size(), '0');
    field.resize(column.width, ' ');
    line.replace(column.place, column.width, field);
    return *this;
}

Line& Line::put(const Column& column, const rules::Dec& number)
{
    const std::string text = number.at(0).text();
    sound = sound && number.sign() >= 0 && text.size() <= column.width;
    return put(column, text);
}

}
