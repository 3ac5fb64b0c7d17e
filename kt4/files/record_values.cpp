/*
 * Turns a field's bytes into text for a line, and such text back into the field's bytes. text_of
 * and read_value are the two ends; both look at the column's conversion first and then at the
 * field's type. A typed number loses its euro sign, number_in finds what its points and commas may
 * say, and plain_number settles an unclear one by the field's decimals and by the signs that
 * DecimalSigns::learn has gathered. So learn has to see the file's numbers before the values are
 * read. What passes goes on to convert_text or from_edit, which fill the field.
 */
#include "kt4/files/record_values.h"

#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"
#include "kt4/base/typed_amount.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace record_values {

namespace {

Kt2DisplayItem conversion_of(const IEMColumn& column)
{
    constexpr Kt2DisplayItem widest = 40;
    return static_cast<Kt2DisplayItem>(column.conversion | value_in_file) << display::conversion_shift
        | widest;
}

// Two digits for the year where everybody will read the same one for a long time.
std::string day_text(std::span<const std::byte> value)
{
    DayNumber day = 0;
    BinUnsCopy(value.data(), static_cast<int>(value.size()), &day, sizeof day);
    if (day == 0)
        return {};
    const int year = calendar_date(day).year;
    // 1950 to 2031 go out with two digits, so 2031 ends in 31 while 2032 is written in full. A
    // wider range must still agree with how the reading side completes two digits, or dates come
    // back in another century.
    return date_text(day, year >= 1950 && year <= 2031 ? 0 : date_form::full_year);
}

std::string time_value_text(std::span<const std::byte> value)
{
    const auto time = static_cast<Milliseconds>(BinToLong(static_cast<int>(value.size()), value.data()));
    return time_text(time, date_form::seconds);
}

std::string one_line(std::span<const std::byte> value)
{
    std::string text(reinterpret_cast<const char*>(value.data()), value.size());
    // A TAB or CR left in the text would end the field or the record on reading. Without the cast,
    // characters from 0x80 on would be below zero where char is signed, and accented letters would
    // become blanks.
    std::ranges::replace_if(
        text, [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    return text;
}

}

std::string text_of(const DataPointer& field, const IEMColumn& column)
{
    const int length = static_cast<int>(field.value.size());
    if (column.conversion)
        return std::string(trim(to_edit(field.value, field.type, conversion_of(column))));
    switch (field.type & item_type::group ? item_type::group : field.type & item_type::code_mask) {
    case item_type::text:
    case item_type::characters:
        return one_line(field.value);
    case item_type::integer:
    case item_type::raw:
        return integer_text(length, field.value.data());
    case item_type::fixed:
        return fixed_text(length, field.value.data());
    case item_type::date:
        return day_text(field.value);
    case item_type::time:
        return time_value_text(field.value);
    default:
        return {};
    }
}

// Room for the largest value without sign: 65535 has 5 digits, 4294967295 has 10, and six bytes
// reach 281474976710655 with 15. 0 means no filling, as for texts, times and integers of other
// sizes.
std::size_t width_of(const DataPointer& field)
{
    switch (field.type) {
    case item_type::integer:
    case item_type::raw:
        return field.value.size() == 2 ? 5 : field.value.size() == 4 ? 10 : field.value.size() == 6 ? 15 : 0;
    case item_type::date:
        return 6;
    case item_type::fixed:
        return 15;
    default:
        return 0;
    }
}

bool is_number(std::string_view text, int separators)
{
    if (text.starts_with('-') || text.starts_with('+'))
        text.remove_prefix(1);
    else if (text.ends_with('-') || text.ends_with('+'))
        text.remove_suffix(1);
    bool has_digit = false;
    for (const char c : text) {
        has_digit |= is_digit(c);
        // The count goes down at a point or comma alone. With one separator allowed, 12,5 passes
        // and 1.234,5 fails at its comma, where the count falls to -1.
        if (!is_digit(c) && ((c != ',' && c != '.') || --separators < 0))
            return false;
    }
    return has_digit;
}

Result convert_text(std::string_view text, const DataPointer& field, std::uint16_t type)
{
    static constexpr std::string_view blank = " ";
    // An empty text is converted as one blank, so that an empty field in the line empties the one
    // in the record.
    const std::string_view source = text.empty() ? blank : text;
    auto* const bytes = reinterpret_cast<std::byte*>(const_cast<char*>(source.data()));  // they are only read
    return Kt2DPConvert({{bytes, source.size()}, item_type::text}, {field.value, type});
}

namespace {

// What points and commas in a number may say.
struct TypedNumber {
    std::string plain;  // with the decimal separator alone
    char decimals = 0;  // the sign that parts decimals, as far as this number shows it
    char unclear = 0;   // the one of 1.234: more than a thousand, or little more than one
};

// Wants at least one sign, one to three characters before the first and exactly three behind each:
// 12.345.678 passes, 1234.567 and 1.23 don't. The distance of 4 is the sign with its three digits.
// That they are digits is not checked here.
bool parts_thousands(std::string_view whole, char by)
{
    whole.remove_prefix(whole.starts_with('-') || whole.starts_with('+'));
    std::size_t end = whole.find(by);
    if (end == 0 || end > 3)
        return false;
    for (; end != whole.npos; end = whole.find(by, end + 1))
        if (std::min(whole.find(by, end + 1), whole.size()) - end != 4)
            return false;
    return true;
}

// Nothing for a text whose signs no number has.
std::optional<TypedNumber> number_in(std::string_view text)
{
    const std::size_t last = text.find_last_of(".,");
    if (last == text.npos)
        return TypedNumber {std::string(text)};
    const char by = text[last];
    const char other = by == '.' ? ',' : '.';
    const std::string_view whole = text.substr(0, last);
    const bool has_both = whole.find(other) != whole.npos;
    const bool is_repeated = whole.find(by) != whole.npos;
    const std::size_t end = text.find_last_of("0123456789") + 1;  // a sign may follow
    TypedNumber number {std::string(text), by};
    if (has_both || is_repeated) {
        // Both at once, as in 1,234.567,8, is no number, nor are groups that aren't in threes.
        // This also turns away a date such as 01.03.2026.
        if (has_both == is_repeated
            || !parts_thousands(has_both ? whole : text.substr(0, end), has_both ? other : by))
            return {};
        std::erase(number.plain, has_both ? other : by);
        number.decimals = has_both ? by : other;
    } else if (end - std::min(last, end) == 4 && parts_thousands(text.substr(0, end), by)
        && whole.find_first_of("123456789") != whole.npos) {
        // 1.234 can be read in two ways, so it shows no decimal sign. 0.125 doesn't get here,
        // since thousands don't begin with a lone 0; its point parts decimals.
        number.unclear = std::exchange(number.decimals, 0);
    }
    // The signs between thousands are gone by now. An unclear sign is replaced as well, which is
    // why plain_number can make thousands of it by erasing decimal_separator().
    std::ranges::replace(number.plain, by, decimal_separator());
    return number;
}

// Spreadsheets write the sign of the euro, or EUR, on either side of an amount, brackets around one below
// zero, and blanks that hold lines together.
std::string without_euro_sign(std::string_view text)
{
    constexpr char euro = '\xDB';
    constexpr char firm_blank = '\xCA';
    std::string number(text);
    std::ranges::replace(number, firm_blank, ' ');
    // EURO has to come first, or EUR would leave its O behind.
    for (const std::string_view letters : {"EURO", "EUR"})
        if (const std::size_t at = to_capitals(number).find(letters); at != number.npos)
            number.replace(at, letters.size(), 1, euro);
    // Brackets go before the euro sign does: (EUR 12,50) gets its minus here, and the last line
    // closes the gap that the sign leaves, which gives -12,50.
    if (const std::string_view whole = trim(number); whole.starts_with('(') && whole.ends_with(')'))
        number = std::string("-").append(trim(whole.substr(1, whole.size() - 2)));
    const std::size_t sign = number.find(euro);
    if (sign == number.npos)
        return std::string(trim(number));
    constexpr std::string_view digits = "0123456789";
    if (number.find_first_of(digits) > sign || number.find_last_of(digits) < sign)
        number[sign] = ' ';
    const std::string_view amount = trim(number);
    return amount.starts_with('-') ? std::string("-").append(trim(amount.substr(1))) : std::string(amount);
}

enum class Decimals { at_most_two, more };  // of the field

// In one way for all fields. What may be two numbers is refused, unless the field or the file's other numbers
// tell.
std::optional<std::string> plain_number(std::string_view text, DecimalSigns file, Decimals decimals)
{
    std::optional<TypedNumber> number = number_in(text);
    if (!number || !number->unclear)
        return number ? std::optional(number->plain) : std::nullopt;
    const bool has_few = decimals == Decimals::at_most_two;
    // An unclear comma is read as decimals or refused, not as thousands. 1,234 passes if the file
    // has shown decimal commas, or if it has shown nothing and the field keeps more than two
    // decimals.
    if (number->unclear == ',')
        return file.comma || (!file.point && !has_few) ? std::optional(number->plain) : std::nullopt;
    // Decimal points elsewhere in the file make 1.234 little more than one. If the file has shown
    // commas too, or the field keeps two decimals at most, the hints contradict each other and it
    // is refused.
    if (file.point)
        return file.comma || has_few ? std::nullopt : std::optional(number->plain);
    if (!file.comma && !has_few)
        return {};
    // Here the file has shown no decimal points, and either it has shown commas or the field has
    // no room for three decimals: 1.234 is 1234.
    std::erase(number->plain, decimal_separator());
    return number->plain;
}

// Tills and programs part no thousands: their 12,345 has three decimals, though the field may keep two.
std::optional<std::string> plain_amount(std::string_view text, const IEMType& type, Decimals decimals)
{
    if (type.for_spreadsheets)
        return plain_number(text, type.decimals, decimals);
    const std::optional<TypedNumber> number = number_in(text);
    return number ? std::optional(number->plain) : std::nullopt;
}

Result read_number(std::string_view typed, const DataPointer& field, const IEMType& type)
{
    const bool is_fixed = field.type == item_type::fixed;
    std::optional<std::string> number = is_fixed ? plain_amount(typed, type, Decimals::more)
                                                 : plain_number(typed, type.decimals, Decimals::at_most_two);
    // For an integer, 12,00 loses its comma and zeros. 12,50 keeps them and is refused by
    // is_number, which allows no separator there. An empty text passes and empties the field.
    if (number && !is_fixed)  // 12,00
        if (const std::size_t comma = number->find(decimal_separator());
            comma != number->npos && number->find_first_not_of('0', comma + 1) == number->npos)
            number->resize(comma);
    if (!number || (!number->empty() && !is_number(*number, is_fixed)))
        return bad_argument;
    constexpr std::size_t longest_integer = 16;
    const bool is_long = field.value.size() > longest_integer;  // bytes that are written as a number
    return convert_text(*number, field,
        is_fixed      ? item_type::fixed
            : is_long ? item_type::raw
                      : item_type::integer);
}

Result read_amount(
    std::string_view typed, const DataPointer& field, Kt2DisplayItem shown, const IEMType& type)
{
    // In a spreadsheet's file this decides about 1.234: with two decimals or fewer it may become
    // 1234, with more the file's other numbers have to tell. from_edit takes the same display word
    // that text_of writes with.
    const bool has_few = kept_decimals(field.type, shown, field.value.size()) <= 2;
    const auto amount = plain_amount(typed, type, has_few ? Decimals::at_most_two : Decimals::more);
    return amount ? from_edit(*amount, field.type, shown, field.value) : Result(bad_argument);
}

// 2026-03-01 as 01032026; another text stays.
std::string with_day_first(std::string_view typed)
{
    const bool has_year_first = typed.size() == 10 && typed[4] == '-' && typed[7] == '-'
        && std::ranges::count_if(typed, is_digit) == 8;
    return has_year_first ? std::string(typed.substr(8)).append(typed.substr(5, 2)).append(typed.substr(0, 4))
                          : std::string(typed);
}

// Databases write the hour behind a day, as 15/12/2025 00:00: of these only a midnight is nothing but the
// day.
std::string_view without_midnight(std::string_view typed)
{
    const std::size_t hour = typed.find_first_of(" T");
    const std::string_view zeros = hour == typed.npos ? "" : typed.substr(hour + 1);
    // At least four characters, so that 0:00 counts and a lone 0 doesn't; 00:30 stays with its
    // day. A T within a month's name, as in 15-OTT-25, changes nothing, since what follows it
    // isn't zeros.
    const bool is_midnight = zeros.size() >= 4 && zeros.find_first_not_of("0:.") == zeros.npos;
    return is_midnight ? typed.substr(0, hour) : typed;
}

std::string_view without_weekday(std::string_view typed)
{
    constexpr std::string_view days = "LUN MAR MER GIO VEN SAB DOM";
    const std::size_t blank = typed.find(' ');
    // With no blank among the first three characters, they can't match across two names in the
    // list. 15 mar 2025 has its blank at 2 and so keeps its day.
    const bool has_day
        = blank != typed.npos && blank >= 3 && days.find(to_capitals(typed.substr(0, 3))) != days.npos;
    return has_day ? trim(typed.substr(blank)) : typed;
}

// 15-dic-25 as 15-12-25, and so "lunedì 15 dicembre 2025".
std::string with_month_as_number(std::string_view typed)
{
    const std::string_view day = without_weekday(typed);
    const std::size_t begin = day.find_first_of("-/ ");
    const std::size_t end = begin == day.npos ? begin : day.find_first_of("-/ ", begin + 1);
    const int month = end == day.npos ? 0 : month_called(day.substr(begin + 1, end - begin - 1));
    if (month == 0)
        return std::string(typed);
    return std::string(day.substr(0, begin)) + '-' + std::to_string(month) + '-'
        + std::string(day.substr(end + 1));
}

// A spreadsheet drops the first zero of 010326, and parts the numbers as its user likes.
Result read_date(const std::string& typed, const DataPointer& field)
{
    // The order counts: 2026-03-01 00:00:00 must lose its hour first, or it isn't the ten
    // characters that with_day_first looks for.
    std::string digits = plain_date(with_day_first(with_month_as_number(without_midnight(typed))));
    if (digits.size() % 2 == 1)
        digits.insert(0, 1, '0');
    if (!std::ranges::all_of(digits, is_digit))
        return bad_argument;
    // Zeros alone and an empty text stand for no date and skip the check; other digits must pass
    // it before the field is touched.
    if (digits.find_first_not_of('0') != digits.npos)
        if (const Result known = CKDateSyntax(digits); !known.ok())
            return known;
    return convert_text(digits, field, field.type);
}

// A spreadsheet drops the first zeros of 003000.
Result read_time(std::string_view typed, const DataPointer& field)
{
    std::string digits = plain_time(typed);
    const bool is_number = !typed.empty() && typed.size() < 6 && std::ranges::all_of(typed, is_digit);
    // One or two digits are seconds: 30 becomes 000030. With three to five, the reading of
    // plain_time goes first, and zeros are put in front only if that is no time.
    if (is_number && (typed.size() <= 2 || !CKTimeSyntax(digits).ok()))
        digits = with_zeros(typed, 6);
    return CKTimeSyntax(digits).ok() ? convert_text(digits, field, field.type) : Result(bad_argument);
}

}

Result read_value(
    std::string_view text, const DataPointer& field, const IEMColumn& column, const IEMType& type)
{
    const auto number = [&] {
        const std::string typed = without_euro_sign(text);
        // Called in the cases of numbers alone, so that a text keeps its EUR and its brackets.
        return type.for_spreadsheets && typed == "-" ? "0" : typed;  // as they show nothing in accounts
    };
    if (column.conversion)
        return read_amount(number(), field, conversion_of(column), type);
    switch (field.type) {
    case item_type::integer:
    case item_type::raw:
    case item_type::fixed:
        return read_number(number(), field, type);
    case item_type::date:
        return read_date(
            column.may_be_month ? last_day_of_month(trim(text)) : std::string(trim(text)), field);
    case item_type::time:
        return read_time(trim(text), field);
    default:
        return convert_text(text, field, field.type);
    }
}

}

using namespace record_values;

bool is_unclear_number(std::string_view text)
{
    const std::optional<TypedNumber> number = number_in(without_euro_sign(text));
    return number && number->unclear && is_number(number->plain, 1);
}

std::optional<std::string> plain_number(std::string_view text, DecimalSigns file)
{
    // The third argument picks the function in record_values; without it this one would call
    // itself.
    return plain_number(without_euro_sign(text), file, Decimals::more);
}

int decimals_in(std::string_view text, DecimalSigns file)
{
    const auto number = plain_number(without_euro_sign(text), file, Decimals::at_most_two);
    const std::size_t comma = number && is_number(*number, 1) ? number->find(decimal_separator()) : text.npos;
    if (comma == text.npos)
        return 0;
    // In 12,50 the last digit other than 0 stands at 3 and the comma at 2, which makes one
    // decimal. In 12,00 it stands before the comma, which makes none.
    const std::size_t last = number->find_last_of("123456789");
    return last == text.npos || last < comma ? 0 : static_cast<int>(last - comma);
}

void DecimalSigns::learn(std::string_view text)
{
    const std::string typed = without_euro_sign(text);
    const std::optional<TypedNumber> number = number_in(typed);
    if (!number || !is_number(number->plain, 1))
        return;
    // The flags add up over the file, so both can be set. 1.234.567 sets comma although it has
    // none, because its points part thousands; an unclear number sets neither.
    comma |= number->decimals == ',';
    point |= number->decimals == '.';
}
