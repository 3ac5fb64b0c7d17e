#include "rules/check_letter.h"

#include "kt4/base/text.h"

namespace rules {

// A digit's value, or a letter's place in the alphabet.
static int place_of(char c)
{
    if (is_digit(c))
        return c - '0';
    return c >= 'A' && c <= 'Z' ? c - 'A' : -1;
}

char check_letter(std::string_view text)
{
    // The 1st, 3rd … character counts by this table, the others as they are.
    static constexpr int odd_values[]
        = {1, 0, 5, 7, 9, 13, 15, 17, 19, 21, 2, 4, 18, 20, 11, 3, 6, 8, 12, 14, 16, 10, 22, 25, 24, 23};
    int sum = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const int place = place_of(text[i]);
        if (place < 0)
            return 0;
        sum += i % 2 ? place : odd_values[place];
    }
    return static_cast<char>('A' + sum % 26);
}

}
