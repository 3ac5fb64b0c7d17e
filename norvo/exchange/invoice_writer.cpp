/*
 * Writes values as elements of the invoice, each first brought into the signs and the length that
 * its place takes. A value which doesn't fit its shape is written nevertheless and noted in
 * doubts, under the card that from_card named last; so from_card has to come before the values it
 * is about. The doubts gather over the writer's life, equal ones once.
 */
#include "norvo/exchange/invoice_writer.h"

#include "common/exchange.h"
#include "kt4/base/text.h"
#include "norvo/exchange/fixed_formats.h"
#include "norvo/exchange/plain_text.h"

#include <algorithm>

namespace norvo::fatturapa {

namespace {

enum class Signs { latin, ascii, code, digits, letters, mail };

struct Shape {
    int field;
    Signs signs;
    std::size_t least;
    std::size_t most;
};

}

// The lengths are counted in letters, not bytes, and after the value has been converted and
// trimmed.
static constexpr Shape shapes[] = {
    {lfef::address, Signs::latin, 1, 60},
    {lfef::town, Signs::latin, 1, 60},
    {lfef::postcode, Signs::digits, 5, 5},
    {lfef::province, Signs::letters, 2, 2},
    {lfef::register_office, Signs::letters, 2, 2},
    {lfef::tax_code, Signs::code, 11, 16},
    {lfef::office_code, Signs::code, 6, 6},
    {lfef::phone, Signs::ascii, 5, 12},
    {lfef::fax, Signs::ascii, 5, 12},
    {lfef::mail, Signs::mail, 7, 256},
    {lfef::description, Signs::latin, 1, 100},
    {lfef::reference, Signs::ascii, 1, 20},
    {lfef::iban, Signs::code, 27, 27},
};

static std::string in_signs(std::string_view value, Signs signs)
{
    if (signs == Signs::latin)
        return within_latin_1(value);
    return signs == Signs::code || signs == Signs::letters ? to_capitals(in_ascii(value)) : in_ascii(value);
}

static bool has_signs(std::string_view value, Signs signs)
{
    const auto is_capital = [](char c) { return c >= 'A' && c <= 'Z'; };
    const std::size_t at = value.find('@', 1);
    switch (signs) {
    case Signs::code:
        return std::ranges::all_of(value, [&](char c) { return is_capital(c) || is_digit(c); });
    case Signs::digits:
        return std::ranges::all_of(value, is_digit);
    case Signs::letters:
        return std::ranges::all_of(value, is_capital);
    case Signs::mail:
        return at != value.npos && value.find('.', at + 2) < value.size() - 1;
    default:
        return true;
    }
}

void Writer::from_card(int card, std::string which)
{
    source = {card, std::move(which)};
}

void Writer::words(const char* name, std::string_view value, std::size_t most)
{
    // Trimmed after the cut, which may fall just behind a blank.
    text(name, std::string(trim_end(first_letters(within_latin_1(value), most))));
}

void Writer::code(const char* name, std::string_view value)
{
    if (const std::string plain(trim_end(in_ascii(value))); !plain.empty())
        text(name, plain);
}

void Writer::amount(const char* name, const rules::Dec& value)
{
    text(name, fixed_to_puntostr(value.at(2)));
}

void Writer::exact(const char* name, const rules::Dec& value)
{
    // At least two decimals, then as many as lose nothing: 2.5 is written as 2.50, and 1.125
    // stays.
    int decimals = 2;
    while (value.at(decimals) != value)
        ++decimals;
    text(name, fixed_to_puntostr(value.at(decimals)));
}

void Writer::date(const char* name, DayNumber value)
{
    text(name, Kt2DateToISO8601String(value));
}

void Writer::checked(const char* name, std::string_view value, int field)
{
    // The field must be one of those in shapes, as the row found is used at once.
    const Shape& shape = *std::ranges::find(shapes, field, &Shape::field);
    const std::string written(trim_end(in_signs(value, shape.signs)));
    const std::size_t length = count_letters(written);
    if (length < shape.least || length > shape.most || !has_signs(written, shape.signs))
        doubt(field, written);
    text(name, written);
}

void Writer::checked_if_any(const char* name, std::string_view value, int field)
{
    // Only an empty value is left out. One of mere blanks goes on, is trimmed to nothing and
    // becomes a doubt.
    if (!value.empty())
        checked(name, value, field);
}

void Writer::doubt(int field, std::string value)
{
    const Doubt found {source.card, source.which, field, std::move(value)};
    if (std::ranges::find(doubts, found) == doubts.end())
        doubts.push_back(found);
}

}
