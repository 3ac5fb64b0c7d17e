#include "kt4/base/format.h"

#include "kt4/base/locale.h"

void NumberFormat(std::string& text, int sign, int tail, int group, char separator)
{
    for (int place = static_cast<int>(text.size()) - tail - group; place > sign; place -= group)
        text.insert(place, 1, separator);
}

std::string grouped(std::string number)
{
    const std::size_t decimals = number.find(decimal_separator());
    const std::size_t tail = decimals == number.npos ? 0 : number.size() - decimals;
    NumberFormat(number, number.starts_with('-'), static_cast<int>(tail), 3, thousands_separator());
    return number;
}
