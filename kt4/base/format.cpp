/*
 * Builds a text from a format and a list of typed arguments, and turns four-character codes into
 * text and back. format_list copies plain text, lets read_directive parse what follows a '%', and
 * hands the result to shown, whose text append_field pads to the width. One Arguments object is
 * passed along that path and gives out the list front to back, so stars, lengths and values have
 * to be fetched in the order the format needs them. A failure comes back as an empty optional or
 * false, and format_list then copies the format from that '%' on and stops.
 */
#include "kt4/base/format.h"

#include "kt4/base/date.h"
#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <concepts>
#include <cstring>
#include <type_traits>

namespace {

// Bounds width, precision, the text of a real or stored number and the count of %t. read_count
// stops at widest + 1, so a value that is too large can still be told from a valid one.
constexpr int widest = 509;
constexpr int significant_digits = 15;

// One parsed directive. size is 'h', 'l', 'L' or 0; an empty width or precision means that none
// was given, which is not the same as 0.
struct Directive {
    bool left = false;
    bool plus = false;
    bool blank = false;
    bool alternate = false;
    bool zeros = false;
    std::optional<int> width;
    std::optional<int> precision;
    char size = 0;
    char conversion = 0;
};

// Hands out the arguments in their order.
class Arguments {
public:
    explicit Arguments(std::span<const FormatArgument> all)
        : m_rest(all)
    {
    }
    const FormatArgument* next()
    {
        if (m_rest.empty())
            return nullptr;
        const FormatArgument* first = &m_rest.front();
        m_rest = m_rest.subspan(1);
        return first;
    }
    // Uses up the argument even when it is not an integer.
    std::optional<std::int64_t> integer()
    {
        const FormatArgument* argument = next();
        if (!argument || !argument->integer())
            return {};
        return argument->integer()->value;
    }

private:
    std::span<const FormatArgument> m_rest;
};

// Answers false when the digits run above what a width can be, or a star has no number.
bool read_count(std::string_view& format, Arguments& arguments, std::optional<int>& count)
{
    if (format.starts_with('*')) {
        format.remove_prefix(1);
        const auto value = arguments.integer();
        count = static_cast<int>(std::clamp<std::int64_t>(value.value_or(0), -widest - 1, widest + 1));
        return value.has_value();
    }
    while (!format.empty() && is_digit(format.front())) {
        // Capping after each digit keeps the int from overflowing: "1234" runs 1, 12, 123, 510,
        // and read_directive refuses 510. The clamp for a star above does the same in 64 bits.
        count = std::min(count.value_or(0) * 10 + format.front() - '0', widest + 1);
        format.remove_prefix(1);
    }
    return true;
}

// Runs before the width is read, so a leading 0 is a flag and never part of the number. Flags may
// repeat and come in any order.
void read_flags(std::string_view& format, Directive& directive)
{
    for (; !format.empty(); format.remove_prefix(1)) {
        switch (format.front()) {
        case '-':
            directive.left = true;
            break;
        case '+':
            directive.plus = true;
            break;
        case ' ':
            directive.blank = true;
            break;
        case '#':
            directive.alternate = true;
            break;
        case '0':
            directive.zeros = true;
            break;
        default:
            return;
        }
    }
}

bool suits_conversion(Directive& directive)
{
    const auto one_of = [&](std::string_view set) { return set.find(directive.conversion) != set.npos; };
    if (one_of("diouxXBDFRTt")) {
        // A given precision already sets the number of digits, so it switches zero filling off.
        directive.zeros &= !directive.precision;
        return directive.size != 'L';
    }
    if (one_of("eEfgG"))
        return directive.size == 0 || directive.size == 'L';
    if (directive.conversion == 'p') {
        // An address goes on as %#.8lx, so that nothing further down has to know 'p'. Null comes
        // out as 0x00000000.
        directive.conversion = 'x';
        directive.alternate = true;
        directive.zeros = false;
        directive.precision = 8;
        directive.size = 'l';
        return true;
    }
    if (directive.conversion == 'c')
        return directive.size == 0 && !directive.precision;
    return (one_of("s%") && directive.size == 0) || (directive.conversion == 'n' && directive.size != 'L');
}

// Reads what stands after the '%'.
std::optional<Directive> read_directive(std::string_view& format, Arguments& arguments)
{
    Directive directive;
    read_flags(format, directive);
    if (!read_count(format, arguments, directive.width))
        return {};
    // Only a star can bring in a negative width, since a '-' in the format was taken as a flag. -8
    // acts like that flag with width 8.
    if (directive.width.value_or(0) < 0) {
        directive.left = true;
        directive.width = -*directive.width;
    }
    if (format.starts_with('.')) {
        format.remove_prefix(1);
        // A dot without digits means precision 0, while a negative number from a star counts as no
        // precision.
        directive.precision = 0;
        if (!read_count(format, arguments, directive.precision))
            return {};
        if (directive.precision.value_or(0) < 0)
            directive.precision.reset();
    }
    if (!format.empty() && std::string_view("hlL").find(format.front()) != std::string_view::npos) {
        directive.size = format.front();
        format.remove_prefix(1);
    }
    directive.zeros &= !directive.left;
    // An empty optional compares below any number, so a width or precision that was not given
    // passes.
    if (format.empty() || directive.width > widest || directive.precision > widest)
        return {};
    directive.conversion = format.front();
    format.remove_prefix(1);
    return suits_conversion(directive) ? std::optional(directive) : std::nullopt;
}

std::string sign_of(const Directive& directive, bool negative)
{
    return negative ? "-" : directive.plus ? "+" : directive.blank ? " " : "";
}

// Zeros between the sign and the digits, up to the width.
std::string filled_number(const Directive& directive, const std::string& prefix, std::string digits)
{
    // Width 5 with "-" and "42" gives "-0042", and append_field then finds nothing left to fill.
    // Without the flag the whole width is left to append_field.
    const std::size_t width = directive.zeros ? directive.width.value_or(0) : 0;
    if (prefix.size() + digits.size() < width)
        digits.insert(0, width - prefix.size() - digits.size(), '0');
    return prefix + digits;
}

// Shows the value as wide as the argument was, 4 or 8 bytes, or 2 with 'h'. An 'l' in the format
// has no influence on this.
std::optional<std::string> integer_shown(const Directive& directive, const FormatArgument* argument)
{
    if (!argument)
        return {};
    std::int64_t value = 0;
    int size = 4;
    if (const auto* integer = argument->integer()) {
        value = integer->value;
        size = directive.size == 'h' ? 2 : integer->size;
    } else if (const auto address = argument->address(); address && directive.conversion == 'x') {
        value = reinterpret_cast<std::intptr_t>(*address);
    } else {
        return {};
    }

    // Shifting up and back down drops the bits above the size. The signed shift copies the sign
    // bit, the unsigned one brings in zeros: 65535 with 'h' is -1 for %d and 65535 for %u.
    const int unused = 64 - 8 * size;
    const bool with_sign = directive.conversion == 'd' || directive.conversion == 'i';
    const std::int64_t exact
        = static_cast<std::int64_t>(static_cast<std::uint64_t>(value) << unused) >> unused;
    const bool negative = with_sign && exact < 0;
    // Negating as unsigned also works for the lowest 64-bit value, whose magnitude no signed
    // number holds.
    const std::uint64_t magnitude = negative ? -static_cast<std::uint64_t>(exact)
                                             : static_cast<std::uint64_t>(value) << unused >> unused;

    const int radix = directive.conversion == 'o'                    ? 8
        : directive.conversion == 'x' || directive.conversion == 'X' ? 16
                                                                     : 10;
    char buffer[24];
    const char* end = std::to_chars(buffer, buffer + sizeof buffer, magnitude, radix).ptr;
    std::string digits(buffer, end - buffer);
    const std::size_t precision = directive.precision.value_or(1);
    // Zero with precision 0 has no digits at all; '#' in octal still adds its 0.
    if (magnitude == 0 && precision == 0)
        digits.clear();
    if (digits.size() < precision)
        digits.insert(0, precision - digits.size(), '0');
    if (directive.conversion == 'X')
        digits = to_capitals(digits);

    std::string prefix = with_sign ? sign_of(directive, negative) : "";
    if (directive.alternate && radix == 8 && !digits.starts_with('0'))
        digits.insert(0, 1, '0');
    // The prefix stands before zero as well: 0x0. filled_number puts its zeros behind it, so %#08x
    // of 255 gives 0x0000ff.
    if (directive.alternate && radix == 16)
        prefix = directive.conversion == 'X' ? "0X" : "0x";
    return filled_number(directive, prefix, digits);
}

// A number as 15 digits and the power of ten of the first one.
struct Decimal {
    std::string digits;
    int exponent = 0;

    // Keeps the first digits only, rounded half up.
    void round_to(int count)
    {
        if (count >= static_cast<int>(digits.size()))
            return;
        // A negative count means that the number is too small for the last place shown: no digit
        // stays, and at() gives zeros. With count 0 the first digit alone decides, so 0.6 without
        // decimals becomes 1.
        const bool up = count >= 0 && digits[count] >= '5';
        digits.resize(std::max(count, 0));
        if (!up)
            return;
        std::size_t last = digits.size();
        // Nines turn to zeros until a digit can take the carry. If none can, a 1 goes in front and
        // the exponent grows: 9.96 to one decimal keeps 99, becomes 100 with exponent 1 and shows
        // as 10.0.
        while (last > 0 && digits[last - 1] == '9')
            digits[--last] = '0';
        if (last > 0) {
            ++digits[last - 1];
        } else {
            digits.insert(0, 1, '1');
            ++exponent;
        }
    }
    // The digit that stands for this power of ten.
    char at(int power) const
    {
        const int place = exponent - power;
        return place >= 0 && place < static_cast<int>(digits.size()) ? digits[place] : '0';
    }
};

// Expects a finite value without sign, which real_shown sees to. A double holds 2.675 as slightly
// less; rounded to 15 digits it is 2.675 again, so that half up gives 2.68.
Decimal decimal_of(long double value)
{
    char buffer[40];
    const auto end = std::to_chars(
        buffer, buffer + sizeof buffer, value, std::chars_format::scientific, significant_digits - 1);
    const std::string_view text(buffer, end.ptr - buffer);
    const std::size_t mark = text.find('e');
    Decimal decimal {std::string(1, text[0]).append(text.substr(2, mark - 2))};
    const bool negative = text[mark + 1] == '-';
    // from_chars takes no plus sign, so the sign is skipped here and applied by hand.
    std::from_chars(text.data() + mark + 2, text.data() + text.size(), decimal.exponent);
    if (negative)
        decimal.exponent = -decimal.exponent;
    return decimal;
}

std::string plain_digits(const Decimal& decimal, int precision)
{
    std::string text;
    // Starting at power 0 or above gives 0.05 its zero before the point. The point is written even
    // when nothing follows; real_shown removes it unless '#' is set.
    for (int power = std::max(decimal.exponent, 0); power >= -precision; --power) {
        text += decimal.at(power);
        if (power == 0)
            text += '.';
    }
    return text;
}

std::string scientific_digits(const Decimal& decimal, int precision)
{
    std::string text;
    for (int i = 0; i <= precision; ++i) {
        text += decimal.at(decimal.exponent - i);
        if (i == 0)
            text += '.';
    }
    return text;
}

std::string exponent_of(const Decimal& decimal, char mark)
{
    const int power = std::abs(decimal.exponent);
    return std::string {mark, decimal.exponent < 0 ? '-' : '+'} + (power < 10 ? "0" : "")
        + std::to_string(power);
}

std::optional<std::string> real_shown(const Directive& directive, const FormatArgument* argument)
{
    if (!argument || !argument->real())
        return {};
    const long double value = *argument->real();
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return "Inf";

    const char kind = static_cast<char>(directive.conversion | 0x20);
    const char mark = directive.conversion == 'E' || directive.conversion == 'G' ? 'E' : 'e';
    int precision = directive.precision.value_or(6);
    Decimal decimal = decimal_of(std::abs(value));
    bool scientific = kind == 'e';
    if (kind == 'g') {
        precision = std::max(precision, 1);
        // Rounding comes before the choice of notation because it can raise the exponent: 999999.5
        // with 6 digits becomes 1000000, exponent 6, and so shows as 1e+06.
        decimal.round_to(precision);
        scientific = decimal.exponent < -4 || decimal.exponent >= precision;
        // Turns significant digits into decimals: 1234.5 has exponent 3, so 6 digits leave 2
        // decimals.
        precision -= scientific ? 1 : decimal.exponent + 1;
    } else {
        decimal.round_to(scientific ? precision + 1 : decimal.exponent + 1 + precision);
    }

    std::string digits
        = scientific ? scientific_digits(decimal, precision) : plain_digits(decimal, precision);
    // The zeros have to go before the point does. In "100000." the point stops the search, so the
    // zeros of the whole number stay.
    if (kind == 'g' && !directive.alternate)
        digits.erase(digits.find_last_not_of('0') + 1);
    if (!directive.alternate && digits.ends_with('.'))
        digits.pop_back();
    if (scientific)
        digits += exponent_of(decimal, mark);
    // signbit also sees the minus of -0.0 and of numbers that were rounded to zero, so these keep
    // it.
    const std::string text = filled_number(directive, sign_of(directive, std::signbit(value)), digits);
    return text.size() > widest ? std::nullopt : std::optional(text);
}

std::optional<std::string> text_shown(const Directive& directive, const FormatArgument* argument)
{
    if (!argument)
        return {};
    const std::size_t most = directive.precision.value_or(std::string::npos);
    if (argument->text())
        return std::string(argument->text()->substr(0, most));
    const char* text = argument->c_text();
    if (!text)
        return {};
    if (directive.alternate)
        return std::string(text + 1, std::min<std::size_t>(static_cast<unsigned char>(*text), most));
    // With a precision, strnlen looks at no more than that many bytes, so a text that long needs
    // no closing zero.
    return std::string(text, directive.precision ? strnlen(text, most) : std::strlen(text));
}

// Takes both arguments, the length first, before either is checked. A length below 1 or a null
// address gives nothing.
std::optional<std::string> stored_number_shown(const Directive& directive, Arguments& arguments)
{
    const auto length = arguments.integer();
    const FormatArgument* argument = arguments.next();
    const void* number = argument ? argument->address().value_or(nullptr) : nullptr;
    if (!length || *length < 1 || !number)
        return {};
    const int n = static_cast<int>(*length);
    const std::string text = directive.conversion == 'B' ? integer_text(n, number) : fixed_text(n, number);
    if (text.size() > widest)
        return {};
    return directive.alternate ? text : grouped(text);
}

std::optional<std::string> fill_shown(const Directive& directive, std::int64_t count)
{
    if (count > widest)
        return {};
    // The width carries a character code: %42t with 3 gives three asterisks. A negative count
    // gives an empty text.
    const char standard = directive.alternate ? ' ' : '\t';
    return std::string(
        std::max<std::int64_t>(count, 0), static_cast<char>(directive.width.value_or(standard)));
}

// The text of one directive without its field; nothing when the argument doesn't suit.
std::optional<std::string> shown(const Directive& directive, Arguments& arguments)
{
    const int separators = directive.alternate ? 0 : date_form::separators;
    switch (directive.conversion) {
    case '%':
        return "%";
    case 's':
        return text_shown(directive, arguments.next());
    case 'e':
    case 'E':
    case 'f':
    case 'g':
    case 'G':
        return real_shown(directive, arguments.next());
    case 'B':
    case 'F':
        return stored_number_shown(directive, arguments);
    case 'c':
    case 'D':
    case 'R':
    case 'T':
    case 't':
        break;
    default:
        return integer_shown(directive, arguments.next());
    }

    const auto value = arguments.integer();
    if (!value)
        return {};
    char code[4];
    switch (directive.conversion) {
    case 'c':
        return std::string(1, static_cast<char>(*value));
    case 'D':
        return date_text(static_cast<DayNumber>(*value), separators);
    case 'T':
        return time_text(
            static_cast<Milliseconds>(*value), separators | (directive.plus ? date_form::seconds : 0));
    // code has room for four characters only, hence no closing zero. The blanks flag keeps a zero
    // byte from ending the loop early, which would leave part of code unset.
    case 'R':
        ID2String(static_cast<Code>(*value), code,
            code_form::no_closing_zero | code_form::blanks
                | (directive.alternate ? code_form::printable : 0));
        return std::string(code, sizeof code);
    default:
        return fill_shown(directive, *value);
    }
}

void append_field(std::string& out, const Directive& directive, const std::string& text)
{
    // For %t the width was already used as the character; the other four ignore it.
    const bool has_width = std::string_view("BDFTt").find(directive.conversion) == std::string_view::npos;
    const std::size_t width = has_width ? directive.width.value_or(0) : 0;
    const std::size_t fill = width > text.size() ? width - text.size() : 0;
    // Finite numbers were filled by filled_number, so a '0' here goes to other texts: "ab" with
    // %05s becomes 000ab.
    if (!directive.left)
        out.append(fill, directive.zeros ? '0' : ' ');
    out += text;
    if (directive.left)
        out.append(fill, ' ');
}

}

const char* FormatArgument::c_text() const
{
    const auto* text = std::get_if<const char*>(&m_value);
    return text ? *text : nullptr;
}

// A null address is an optional that holds null, unlike an argument that is no address at all.
// const char* is left out because it counts as text.
std::optional<const void*> FormatArgument::address() const
{
    return std::visit(
        [](const auto& value) -> std::optional<const void*> {
            using Value = std::remove_cvref_t<decltype(value)>;
            if constexpr (std::is_pointer_v<Value> && !std::same_as<Value, const char*>)
                return value;
            else
                return {};
        },
        m_value);
}

bool FormatArgument::store_count(int count, bool half) const
{
    // The place must match the size: int without 'h', 16 bits with it. Otherwise nothing is
    // stored.
    if (auto* const* place = std::get_if<int*>(&m_value); place && !half)
        **place = count;
    else if (auto* const* short_place = std::get_if<std::int16_t*>(&m_value); short_place && half)
        **short_place = static_cast<std::int16_t>(count);
    else
        return false;
    return true;
}

std::string format_list(std::string_view format, std::span<const FormatArgument> list)
{
    Arguments arguments(list);
    std::string out;
    while (true) {
        const std::size_t start = std::min(format.find('%'), format.size());
        out += format.substr(0, start);
        format.remove_prefix(start);
        if (format.empty())
            return out;

        // Parsing works on a copy, so format still starts at the '%' when something fails and is
        // copied from there: "a%d b%q c" with 5 gives "a5 b%q c".
        std::string_view rest = format.substr(1);
        const auto directive = read_directive(rest, arguments);
        if (!directive)
            return out.append(format);
        if (directive->conversion == 'n') {
            const FormatArgument* place = arguments.next();
            if (!place || !place->store_count(static_cast<int>(out.size()), directive->size == 'h'))
                return out.append(format);
        } else {
            const auto text = shown(*directive, arguments);
            if (!text)
                return out.append(format);
            append_field(out, *directive, *text);
        }
        format = rest;
    }
}

std::int32_t Kt2vsprintf(
    char* buffer, std::int32_t limit, std::string_view format, std::span<const FormatArgument> arguments)
{
    if (limit == 0)
        return bad_argument;
    const std::string text = format_list(format, arguments);
    // The cut comes after formatting, so a count stored by %n can be higher than the number
    // answered here. The buffer needs one byte more than written, for the zero.
    const std::size_t written = limit < 0 ? text.size() : std::min<std::size_t>(text.size(), limit);
    text.copy(buffer, written);
    buffer[written] = 0;
    return static_cast<std::int32_t>(written);
}

// Goes from right to left, so that an insertion doesn't move the places still to come.
// "-1234567.89" with sign 1, tail 3 and group 3 gets separators at 5 and 2 and becomes
// -1,234,567.89. Comparing with sign keeps a separator from following the minus directly. group
// must be positive, or place would not fall.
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

// text needs five bytes for a full code with its closing zero. printable wins over blanks and,
// like it, keeps a zero byte from ending the text.
int ID2String(Code code, char* text, int flags)
{
    int length = 0;
    for (const char c : code_text(code)) {
        if (flags & code_form::printable)
            text[length] = kt2isprint(c) ? c : '.';
        else if (c == 0 && !(flags & code_form::blanks))
            break;
        else
            text[length] = c ? c : ' ';
        ++length;
    }
    if (!(flags & code_form::no_closing_zero))
        text[length] = 0;
    return length;
}

Code String2ID(std::string_view text, int flags)
{
    Code code = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        const char missing = flags & code_form::blanks ? ' ' : 0;
        // The first character ends up in the highest byte: "AB" gives 0x41420000, or 0x41422020
        // with blanks. Without the cast a negative char would set the bits of the characters
        // before it.
        code = code << 8 | static_cast<unsigned char>(i < text.size() ? text[i] : missing);
    }
    return code;
}
