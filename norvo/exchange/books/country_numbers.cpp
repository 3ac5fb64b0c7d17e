#include "norvo/exchange/books/country_numbers.h"

#include <cstddef>

template <std::size_t count>
static std::int32_t looked_up(
    const std::uint8_t (&numbers)[count], std::int32_t place, std::int32_t otherwise)
{
    return place > 0 && place <= static_cast<std::int32_t>(count) ? numbers[place - 1] : otherwise;
}

std::int32_t convert_iso(std::int32_t country)
{
    static constexpr std::uint8_t numbers[] = {1, 8, 4, 10, 25, 7, 9, 11, 12, 15, 17, 19, 0, 6, 26, 22, 3, 5,
        13, 14, 16, 18, 23, 24, 20, 27, 2, 21, 28, 29, 30};
    return looked_up(numbers, country, 29);
}

std::int32_t convert_iso_paese(std::int32_t country)
{
    constexpr std::int32_t last_named = 28;  // of both lists alike
    return country > 0 && country <= last_named ? convert_iso(country) : country == 31 ? 29 : 28;
}

std::int32_t convert_nazione(std::int32_t country)
{
    static constexpr std::uint8_t numbers[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 155, 193, 10, 11, 12, 13, 14, 15,
        16, 17, 18, 19, 21, 22, 23, 24, 25, 20, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40,
        57, 41, 45, 42, 43, 44, 56, 237, 46, 47, 48, 49, 50, 51, 115, 116, 53, 52, 54, 55, 58, 60, 61, 62, 63,
        230, 66, 67, 68, 70, 69, 71, 173, 72, 73, 77, 78, 79, 80, 81, 108, 109, 82, 59, 111, 83, 85, 84, 86,
        87, 88, 89, 90, 91, 65, 92, 74, 93, 94, 96, 97, 100, 101, 102, 103, 104, 99, 106, 107, 110, 112, 113,
        118, 114, 117, 119, 122, 120, 121, 123, 124, 125, 126, 127, 128, 129, 130, 131, 132, 133, 134, 135,
        105, 163, 148, 136, 137, 138, 139, 140, 141, 142, 143, 145, 146, 147, 149, 150, 151, 152, 153, 158,
        159, 160, 161, 162, 164, 156, 157, 165, 154, 166, 167, 168, 169, 170, 171, 172, 174, 75, 175, 176,
        177, 144, 178, 231, 179, 180, 182, 181, 243, 183, 184, 185, 186, 187, 188, 189, 201, 64, 190, 191, 95,
        192, 194, 195, 196, 197, 198, 213, 199, 200, 202, 204, 205, 206, 232, 203, 207, 208, 209, 211, 212,
        210, 215, 214, 216, 76, 217, 218, 219, 220, 221, 222, 223, 224, 225, 226, 227, 229, 228, 98, 233, 234,
        235, 236, 238, 241, 240, 239, 242, 244, 245, 246};
    return looked_up(numbers, country, 107);
}
