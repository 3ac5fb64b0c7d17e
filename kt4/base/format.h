// Texts made of values, by a format as printf has it, with the program's own kinds of values added.
//
//   %d %i %u %o %x %X %e %f %g %c %s %p %n %%   as everywhere; %f rounds half up on 15 digits, %#s takes a
//   text
//                                               that begins with its length
//   %B %F   length and address of an integer or fixed decimal, with thousands separators; not with '#'
//   %D %T   a day number, milliseconds; '#' without separators, '+' with seconds; the width has no effect
//   %R      a four-character code; '#' shows what can't be printed as dots
//   %t      that many tabs, or blanks with '#'; a width is the character to repeat
//
// A directive that is wrong, or that its argument doesn't suit, ends the formatting: the rest of the format
// is copied as it stands.
#pragma once

#include "kt4/base/dds.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

class FormatArgument {
public:
    struct Integer {
        std::int64_t value;
        int size;
    };

    template <class T>
    requires(std::convertible_to<T, std::int64_t> && !std::floating_point<T>) FormatArgument(T value)
        : m_value(Integer {static_cast<std::int64_t>(value), sizeof(T) > 4 ? 8 : 4})
    {
    }
    FormatArgument(std::floating_point auto value)
        : m_value(static_cast<long double>(value))
    {
    }
    // Read up to its closing zero, or to the precision.
    FormatArgument(const char* text)
        : m_value(text)
    {
    }
    FormatArgument(std::string_view text)
        : m_value(text)
    {
    }
    FormatArgument(const std::string& text)
        : m_value(std::string_view(text))
    {
    }
    FormatArgument(const void* address)
        : m_value(address)
    {
    }
    FormatArgument(int* count)
        : m_value(count)
    {
    }
    FormatArgument(std::int16_t* count)
        : m_value(count)
    {
    }

    const Integer* integer() const { return std::get_if<Integer>(&m_value); }
    const long double* real() const { return std::get_if<long double>(&m_value); }
    const std::string_view* text() const { return std::get_if<std::string_view>(&m_value); }
    const char* c_text() const;
    std::optional<const void*> address() const;
    // Where %n stores; false when this is not such a place.
    bool store_count(int count, bool half) const;

private:
    std::variant<Integer, long double, const char*, std::string_view, const void*, int*, std::int16_t*>
        m_value;
};

std::string format_list(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Arguments> std::string formatted(std::string_view format, const Arguments&... arguments)
{
    const std::array<FormatArgument, sizeof...(arguments)> list {FormatArgument(arguments)...};
    return format_list(format, list);
}

// Writes at most `limit` characters (-1: all) and a closing zero after them; answers their number. A limit of
// 0 is a bad_argument.
std::int32_t Kt2vsprintf(
    char* buffer, std::int32_t limit, std::string_view format, std::span<const FormatArgument> arguments);

template <class... Arguments>
std::int32_t Kt2sprintf(
    char* buffer, std::int32_t limit, std::string_view format, const Arguments&... arguments)
{
    const std::array<FormatArgument, sizeof...(arguments)> list {FormatArgument(arguments)...};
    return Kt2vsprintf(buffer, limit, format, list);
}

// The same for a whole array, its last byte kept for the closing zero.
template <std::size_t size, std::convertible_to<std::string_view> Format, class... Arguments>
std::int32_t Kt2sprintf(char (&buffer)[size], const Format& format, const Arguments&... arguments)
{
    return Kt2sprintf(buffer, static_cast<std::int32_t>(size - 1), format, arguments...);
}

template <class... Arguments>
Result DDSPrintf(DDS& dds, std::string_view format, const Arguments&... arguments)
{
    const std::string text = formatted(format, arguments...);
    return DDSStuff(dds, text.data(), static_cast<std::int32_t>(text.size()));
}

template <class... Arguments>
Result DDSPrintfInsert(DDS& dds, std::int32_t offset, std::string_view format, const Arguments&... arguments)
{
    const std::string text = formatted(format, arguments...);
    return DDSInsert(dds, offset, text.data(), static_cast<std::int32_t>(text.size()));
}

// Sets a separator between groups of digits, counted from the right. `sign` characters at the start and
// `tail` ones at the end (the decimals with their separator) stay out of it.
void NumberFormat(std::string& text, int sign, int tail, int group, char separator);
// The same by the locale, for a number with or without sign and decimals.
std::string grouped(std::string number);

namespace code_form {
inline constexpr int no_closing_zero = 1;
inline constexpr int blanks = 2;     // for zero bytes; without it the first one ends the text
inline constexpr int printable = 4;  // others as dots
}

int ID2String(Code code, char* text, int flags);
// The first four characters; missing ones are zeros, or blanks by the flag.
Code String2ID(std::string_view text, int flags);
