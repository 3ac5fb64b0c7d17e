/*
 * Turns stored field values into text to show or to edit, reads edited text back, and converts
 * values of one type into another. Showing and editing share one path: face_of builds the text by
 * type, and the fixed-width callers let write_face lay it out with its fill and sign. Reading back
 * checks the text first and writes the value last, so a refused text leaves a value of a built-in
 * type as it was. Kt2DPConvert goes by the pair of types instead and uses the same store functions
 * where the source is text. The custom conversions and the date check are state shared by the
 * whole file, which the program installs.
 */
#include "kt4/base/convert.h"

#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/fixed.h"
#include "kt4/base/format.h"
#include "kt4/base/integer.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace {

// Decides what becomes of an amount too wide for its field: a display may lose decimals, an edit
// text may not, since storing it again would change the value.
enum class Purpose { display, edit };

// A text and how it takes its room.
struct Face {
    std::string text;
    Fill place = Fill::after;
    char fill = ' ';
    // 0 asks for no sign. A blank is weaker than the other signs: it gives way where the figure
    // fills the width, so 1234 still fits 4 places while -1234 does not.
    char sign = 0;  // in the first column
};

// Shown as the day on which it is looked at.
constexpr DayNumber day_of_today = 0xFFFF;

// Holds 16 bytes widened by 15 decimals.
constexpr int wide = 24;
using WideFixed = std::array<std::byte, wide>;

// Each member is tested before its call: without them a custom value shows as empty text, and
// from_edit answers 0 and leaves the value alone.
CustomConversions custom;
// The initial check accepts everything, which leaves the refusal of bad dates to the conversion in
// store_date. from_edit calls the procedure without a test, so one that can be called must be set
// here at all times.
FieldCheckProcedure date_check = [](int, std::string_view, int) { return Result {}; };

int size_of(std::span<const std::byte> value)
{
    return static_cast<int>(value.size());
}

std::string_view characters(std::span<const std::byte> value)
{
    return {reinterpret_cast<const char*>(value.data()), value.size()};
}

// Characters and raw values belong to the installed conversions when shown or edited. A group is
// none of them, whatever its code bits say.
bool is_custom(int type)
{
    const int code = type & item_type::code_mask;
    return !(type & item_type::group) && (code == item_type::characters || code == item_type::raw);
}

// The places rise and count the separators already inserted: with 2 and 5, 010212 becomes 01/0212
// and then 01/02/12. A place at or past the end is skipped, so 0830 becomes 08:30 without a
// separator behind it.
std::string with_separators(std::string text, char separator, std::initializer_list<int> places)
{
    for (const int place : places)
        if (place < static_cast<int>(text.size()))
            text.insert(place, 1, separator);
    return text;
}

// The caller says which flag the long form stands for, the full year of a date or the seconds of a
// time.
int flags_of(Kt2DisplayItem shown, int long_form)
{
    return (shown & display::long_form ? long_form : 0)
        | (shown & display::separators ? date_form::separators : 0);
}

int decimals_shown(Kt2DisplayItem shown)
{
    // The class bits lie downwards from first_class, and the first one set wins over the decimals
    // given as a number, which has four bits and so ends at 15.
    for (int precision_class = 1; precision_class <= 6; ++precision_class)
        if (shown & display::first_class >> (precision_class - 1))
            return class_decimals(precision_class);
    return static_cast<int>(shown >> display::decimals_shift & 15);
}

Rounding rounding_of(Kt2DisplayItem shown)
{
    return shown & display::round ? Rounding::half_up : Rounding::cut;
}

// A figure is shown whole or not at all; only decimals may be left out, and not where they can be edited.
std::string fit_figure(std::string text, std::size_t width, Purpose purpose)
{
    if (text.size() <= width)
        return text;
    // Without a separator find answers npos, which is beyond the width, so a whole number gets
    // asterisks. With a decimal comma, 1234,56 is 1234,5 in 6 places, 1234 in 4 and *** in 3.
    const bool only_decimals = purpose == Purpose::display && text.find(decimal_separator()) <= width;
    return only_decimals ? text.substr(0, width) : std::string(width, '*');
}

// Builds the figure without its fill, which write_face adds. A zero gives an empty face unless
// show_zero is set.
Face integer_face(std::span<const std::byte> value, Kt2DisplayItem shown)
{
    const int sign = TstBin(size_of(value), value.data());
    if (sign == 0 && !(shown & display::show_zero))
        return {};

    Face face {integer_text(size_of(value), value.data())};
    const bool column = shown & (display::sign | display::long_form);
    // The sign moves out of the text into the first column. The long form writes A for a negative
    // and D for a positive number; otherwise only the minus is written. Zero leaves the column
    // blank in both.
    if (column) {
        const char negative = shown & display::long_form ? 'A' : '-';
        const char positive = shown & display::long_form && sign > 0 ? 'D' : ' ';
        face.sign = sign < 0 ? negative : positive;
        // Erases one character, the minus now held in face.sign, or none.
        face.text.erase(0, sign < 0);
    }
    if (shown & display::separators)
        face.text = grouped(face.text);
    // The minus must leave the text here, or the zeros would be put before it: -5 in 4 places is
    // -005, not 00-5. With a sign column it has already gone.
    if (shown & display::zero_fill) {
        face.fill = '0';
        if (face.text.starts_with('-')) {
            face.sign = '-';
            face.text.erase(0, 1);
        }
    }
    if (column || shown & display::zero_fill)
        face.place = Fill::before;
    const std::size_t width = Kt2DisplayItemLen(shown);
    // A blank sign takes no room, because write_face leaves it out when the figure needs the first
    // column.
    const std::size_t taken = face.sign && face.sign != ' ' ? 1 : 0;
    if (face.text.size() + taken > width)
        return {std::string(width, '*')};
    return face;
}

Face date_face(std::span<const std::byte> value, Kt2DisplayItem shown)
{
    // Copied without sign, so that a day number with its highest bit set stays positive and
    // day_of_today can be recognised.
    DayNumber day = 0;
    BinUnsCopy(value.data(), size_of(value), &day, sizeof day);
    if (day == 0)
        return {};
    // The edit text also gets the current date in place of day_of_today, so storing that text
    // again fixes the value to this day.
    return {date_text(day == day_of_today ? today() : day, flags_of(shown, date_form::full_year))};
}

Face time_face(std::span<const std::byte> value, Kt2DisplayItem shown)
{
    const auto time = static_cast<Milliseconds>(BinToLong(size_of(value), value.data()));
    // The counterpart of store_time, which writes no_time for an empty text.
    if (time == no_time)
        return {};
    return {time_text(time, flags_of(shown, date_form::seconds))};
}

Face fixed_face(std::span<const std::byte> value, Kt2DisplayItem shown, Purpose purpose)
{
    // The first byte lies apart from the magnitude, so a value is zero when all bytes after it
    // are, whatever its decimals. The test for an empty value must come first, as subspan(1) needs
    // at least one byte.
    if (value.empty() || (is_zero(value.subspan(1)) && !(shown & display::show_zero)))
        return {};
    // Works on a wide copy: more decimals make the number longer, and the stored value must not
    // change by being shown.
    WideFixed number;
    CopyFixed(value.data(), size_of(value), number.data(), wide);
    if (shown & (display::fit_decimals | display::first_class | display::first_class >> 1))
        ChangeFixedDecimals(wide, decimals_shown(shown), rounding_of(shown), number.data());
    std::string text = fixed_text(wide, number.data());
    // Needs decimals, or 100 would become 1. With a decimal comma 12,50 becomes 12,5, and 12,00
    // first becomes 12, with a bare comma, which the second step removes. This comes before
    // grouping, so that grouped sees the final figures.
    if (shown & display::no_last_zeros && GetFixedDecimals(number.data()) > 0) {
        text.erase(text.find_last_not_of('0') + 1);
        if (!is_digit(text.back()))
            text.pop_back();
    }
    if (shown & display::separators)
        text = grouped(text);
    return {fit_figure(text, Kt2DisplayItemLen(shown), purpose)};
}

Face face_of(std::span<const std::byte> value, int type, Kt2DisplayItem shown, Purpose purpose)
{
    Face face;
    // A group has no text of its own and shows as blanks.
    if (type & item_type::group)
        return face;
    switch (type & item_type::code_mask) {
    case item_type::text:
        // Trimmed, so that an alignment moves the words and not the blanks stored with them.
        face.text = trim(characters(value));
        break;
    case item_type::integer:
        face = integer_face(value, shown);
        break;
    case item_type::date:
        face = date_face(value, shown);
        break;
    case item_type::time:
        face = time_face(value, shown);
        break;
    case item_type::fixed:
        face = fixed_face(value, shown, purpose);
        break;
    case item_type::characters:
    case item_type::raw:
        // The procedure gets bits 8 to 15 of the display item as its flags, the same ones that
        // from_edit passes.
        if (custom.to_text)
            face.text = custom.to_text(value, type, Kt2DisplayItemLen(shown), Kt2DisplayItemExtra(shown),
                static_cast<int>(shown >> 8 & 0xFF));
        break;
    default:
        break;
    }
    // Comes after the switch because the faces are assigned whole there. It can only move a text
    // to the right; the place that integer_face chose stays otherwise.
    if (shown & display::alignment_mask)
        face.place = Fill::before;
    // Figures that were too wide are asterisks by now, so this cuts texts, dates, times and custom
    // texts at their end. A shorter text is not filled up.
    face.text.resize(std::min<std::size_t>(face.text.size(), Kt2DisplayItemLen(shown)));
    return face;
}

// Fills exactly width characters, without a closing zero, and answers the length of the text
// without fill and sign.
std::int32_t write_face(const Face& face, char* out, int width)
{
    CopyFill(face.text, out, width, face.place, face.fill);
    // A blank sign is written only where the text leaves room, as it would otherwise wipe out the
    // first figure. For the other signs integer_face has already kept the column free.
    if (face.sign && width > 0 && (face.sign != ' ' || static_cast<int>(face.text.size()) < width))
        *out = face.sign;
    return static_cast<std::int32_t>(face.text.size());
}

// What an edit text shares with its value: width, decimals and how they round.
Kt2DisplayItem edited(int type, Kt2DisplayItem shown)
{
    const bool date = (type & item_type::code_mask) == item_type::date;
    // Clears bits 8 to 15 and then takes back a single flag: long_form for a date, which decides
    // between a short and a full year, and no_last_zeros for the other types.
    return (shown & ~0xFF00u) | (shown & (date ? display::long_form : display::no_last_zeros));
}

Result store_integer(std::string_view text, std::span<std::byte> value)
{
    // 38 digits stay below the sign of 16 bytes.
    std::array<std::byte, 16> number;
    // Leading zeros and signs do not count towards the 38 digits.
    const auto first = text.find_first_not_of("-+0 ");
    if (first != text.npos && text.size() - first > 38)
        return field_check::too_large;
    BufToBin(sizeof number, text, number.data());
    // The number is read at full size first and measured, so 300 is refused for a field of one
    // byte instead of losing its upper part.
    if (LenBin(sizeof number, number.data()) > size_of(value))
        return field_check::too_large;
    BinCopy(number.data(), sizeof number, value.data(), size_of(value));
    return 0;
}

// Below 0 the typed decimals stay.
Result store_fixed(std::string_view text, int decimals, Rounding rounding, std::span<std::byte> value)
{
    // 50 digits and 15 decimals more stay within 32 bytes.
    std::array<std::byte, 33> number;
    // Counts from the first figure that matters to the end, the separator and the decimals
    // included.
    const auto first = text.find_first_not_of("-+0 ");
    if (value.empty() || (first != text.npos && text.size() - first > 50))
        return field_check::too_large;
    BufToFixed(sizeof number, decimals, rounding, text, number.data());
    const std::span<const std::byte> magnitude = std::span(number).subspan(1);
    // The magnitude has its lowest byte first. A field of 8 bytes keeps 7 of them after its first
    // byte, so bytes 7 to 31 must be zero. The test of the sizes keeps subspan within the number
    // when the field is longer.
    if (value.size() < number.size() && !is_zero(magnitude.subspan(value.size() - 1)))
        return field_check::too_large;
    // Keeps only the low four bits of the first byte for a zero, so that a typed -0 leaves no sign
    // behind.
    if (is_zero(magnitude))
        number[0] &= std::byte {0x0F};
    CopyFixed(number.data(), sizeof number, value.data(), size_of(value));
    return 0;
}

Result store_date(std::string_view text, std::span<std::byte> value)
{
    // An empty text is stored as day 0, which date_face shows as empty again.
    DayNumber day = 0;
    if (!text.empty()) {
        const Result result = Kt2StringToDate(text, ShortYears::around_now, &day);
        if (!result.ok())
            return result;
    }
    BinUnsCopy(&day, sizeof day, value.data(), size_of(value));
    return 0;
}

Result store_time(std::string_view text, std::span<std::byte> value)
{
    // An empty text stays no_time, so clearing the field removes the time instead of setting a
    // certain hour.
    Milliseconds time = no_time;
    if (!text.empty()) {
        const Result result = ConvString2Time(text, &time);
        if (!result.ok())
            return result;
    }
    BinCopy(&time, sizeof time, value.data(), size_of(value));
    return 0;
}

void fill_text(std::string_view text, std::span<std::byte> value)
{
    // Fills with blanks behind the text and cuts what is too long without an error.
    CopyFill(text, value.data(), size_of(value));
}

// The store functions answer 0 for success; Kt2DPConvert answers a length. Errors pass unchanged.
Result length_or_error(Result result, std::size_t length)
{
    return result.ok() ? Result(static_cast<std::int32_t>(length)) : result;
}

Result text_to_date(std::string_view text, std::span<std::byte> value)
{
    std::string digits(text);
    // The lengths of nothing, 010212, 01022012 or 01/02/12, and 01/02/2012.
    if (!text.empty() && text.size() != 6 && text.size() != 8 && text.size() != 10)
        return bad_argument;
    // Both separators must be the same character, which also tells 01/02/12 from the 8 digits of
    // 01022012. The later one is erased first, so that the earlier one is still at place 2.
    if (text.size() >= 8 && text[2] == text[5] && (text[2] == '-' || text[2] == '/'))
        digits.erase(5, 1).erase(2, 1);
    return length_or_error(store_date(digits, value), sizeof(DayNumber));
}

Result from_text(std::string_view text, const DataPointer& to)
{
    const std::string_view typed = trim(text);
    switch (to.type) {
    case item_type::text:
    case item_type::characters:
        // Takes the text with its blanks, unlike the other types. The answer is the length of the
        // source, even where the field is shorter and cuts it.
        fill_text(text, to.value);
        return static_cast<std::int32_t>(text.size());
    case item_type::integer:
        return length_or_error(store_integer(typed, to.value), to.value.size());
    case item_type::raw:
        BufToBin(size_of(to.value), typed, to.value.data());
        return size_of(to.value);
    case item_type::date:
        return text_to_date(typed, to.value);
    case item_type::time:
        return length_or_error(store_time(typed, to.value), sizeof(Milliseconds));
    case item_type::fixed:
        return length_or_error(store_fixed(typed, -1, Rounding::cut, to.value), to.value.size());
    default:
        return bad_argument;
    }
}

Result to_text(const DataPointer& from, std::span<std::byte> field)
{
    const int n = size_of(from.value);
    std::string text;
    switch (from.type) {
    case item_type::integer:
    case item_type::raw:
        text = fit_figure(integer_text(n, from.value.data()), field.size(), Purpose::edit);
        break;
    case item_type::fixed:
        // An amount may lose decimals to fit the field, but not whole figures.
        text = fit_figure(fixed_text(n, from.value.data()), field.size(), Purpose::display);
        break;
    case item_type::date:
        // Eight places hold 01/02/12; a smaller field gets 010212. The year is short here even if
        // the field has room for a full one.
        text = date_face(from.value, field.size() >= 8 ? display::separators : 0).text;
        break;
    case item_type::time:
        // Seconds are part of the text at any width: 08:30:00 from 8 places on, otherwise 083000.
        text = time_face(from.value, display::long_form | (field.size() >= 8 ? display::separators : 0)).text;
        break;
    default:
        return bad_argument;
    }
    fill_text(text, field);
    return static_cast<std::int32_t>(text.size());
}

// How the bytes of a number become those of another one.
enum class Copy { no, with_sign, with_zeros };

// Dates and times widen with zeros when they become numbers: a date stored in two bytes as 40000
// must not turn into -25536. A date does not become a time, nor a time a date.
Copy copy_between(int from, int to)
{
    const bool number = to == item_type::integer || to == item_type::raw;
    const bool moment = to == item_type::date || to == item_type::time;
    switch (from) {
    case item_type::integer:
        return number ? Copy::with_sign : moment ? Copy::with_zeros : Copy::no;
    case item_type::raw:
        return number || moment ? Copy::with_sign : Copy::no;
    case item_type::date:
    case item_type::time:
        return number || to == from ? Copy::with_zeros : Copy::no;
    default:
        return Copy::no;
    }
}

// Tries the plain copies first and then the pairs with a fixed number, which go with integers and
// fixed numbers but not with raw values, dates or times. Any other pair is refused before anything
// is written. The answer is the length of the source.
Result number_to_number(const DataPointer& from, const DataPointer& to)
{
    const int n = size_of(from.value);
    const int to_n = size_of(to.value);
    const Copy copy = copy_between(from.type, to.type);
    if (copy == Copy::with_sign)
        BinCopy(from.value.data(), n, to.value.data(), to_n);
    else if (copy == Copy::with_zeros)
        BinUnsCopy(from.value.data(), n, to.value.data(), to_n);
    else if (from.type == item_type::integer && to.type == item_type::fixed)
        BinToFixed(0, from.value.data(), n, to.value.data(), to_n);
    else if (from.type == item_type::fixed && to.type == item_type::fixed)
        CopyFixed(from.value.data(), n, to.value.data(), to_n);
    else if (from.type == item_type::fixed && to.type == item_type::integer)
        FixedToBin(0, from.value.data(), n, to.value.data(), to_n);
    else
        return bad_argument;
    return n;
}

}

std::string to_display(std::span<const std::byte> value, std::uint16_t type, Kt2DisplayItem shown)
{
    // The text has the full width of the item from the start, as write_face writes into it without
    // growing it.
    std::string text(Kt2DisplayItemLen(shown), ' ');
    write_face(face_of(value, type, shown, Purpose::display), text.data(), Kt2DisplayItemLen(shown));
    return text;
}

std::string to_edit(std::span<const std::byte> value, std::uint16_t type, Kt2DisplayItem shown)
{
    return face_of(value, type, edited(type, shown), Purpose::edit).text;
}

Result from_edit(std::string_view text, std::uint16_t type, Kt2DisplayItem shown, std::span<std::byte> value)
{
    // Comes before the trimming, so that a custom conversion receives the text exactly as it
    // stands in the field.
    if (is_custom(type)) {
        const int flags = static_cast<int>(shown >> 8 & 0xFF);
        if (!custom.from_edit)
            return 0;
        return custom.from_edit(text, type, Kt2DisplayItemExtra(shown), flags, value);
    }
    const std::string_view typed = trim(text);
    Result result = 0;
    // The group bit stays in the compared value, so a group matches no case and is refused.
    switch (type & (item_type::group | item_type::code_mask)) {
    case item_type::text:
        fill_text(typed, value);
        return 0;
    case item_type::integer:
        // The check has to come first: store_integer reports numbers that are too large, but not
        // characters that do not belong in a number.
        result = CKFieldSyntax(field_check::integer, typed);
        return result.ok() ? store_integer(typed, value) : result;
    case item_type::date:
        result = date_check(2, typed, Kt2DisplayItemExtra(shown));
        return result.ok() ? store_date(typed, value) : result;
    case item_type::time:
        return store_time(typed, value);
    case item_type::fixed:
        result = CKFieldSyntax(field_check::decimal, typed);
        if (!result.ok())
            return result;
        // With two decimals 12,345 is stored as 12,35 when rounded and as 12,34 when cut;
        // typed_decimals keeps all three.
        return store_fixed(
            typed, shown & display::typed_decimals ? -1 : decimals_shown(shown), rounding_of(shown), value);
    default:
        return bad_argument;
    }
}

// Views the caller's memory without copying it. The length must not be negative, as the cast would
// make it huge.
static std::span<const std::byte> stored(const void* value, int length)
{
    return {static_cast<const std::byte*>(value), static_cast<std::size_t>(length)};
}

// out must have room for the whole width of the item. The answer is the length of the text without
// its fill.
std::int32_t ToString(const void* value, int type, int length, char* out, Kt2DisplayItem shown)
{
    return write_face(
        face_of(stored(value, length), type, shown, Purpose::display), out, Kt2DisplayItemLen(shown));
}

std::int32_t ToEdit(const void* value, int type, int length, char* out, Kt2DisplayItem shown)
{
    return write_face(face_of(stored(value, length), type, edited(type, shown), Purpose::edit), out,
        Kt2DisplayItemLen(shown));
}

// text is both input and output and is read at the full width of the item, without looking for a
// closing zero.
Result FromEdit(void* value, int type, int length, char* text, Kt2DisplayItem shown)
{
    const std::span<std::byte> into {static_cast<std::byte*>(value), static_cast<std::size_t>(length)};
    const std::string_view typed {text, static_cast<std::size_t>(Kt2DisplayItemLen(shown))};
    const Result result = from_edit(typed, static_cast<std::uint16_t>(type), shown, into);
    // An accepted text is replaced by the value as displayed. A refused one stays as typed, and so
    // does a custom one.
    if (result.ok() && !is_custom(type))
        ToString(value, type, length, text, shown);
    return result;
}

std::int32_t DataToDisplay(
    std::span<const Kt2DataItem> items, const void* record, char* out, std::span<const Kt2DisplayItem> shown)
{
    // The values must follow each other in the record without gaps: the position comes from adding
    // up the lengths, not from the offsets of the items.
    const auto* value = static_cast<const std::byte*>(record);
    int width = 0;
    for (std::size_t i = 0; i < std::min(items.size(), shown.size()); ++i) {
        width = Kt2DisplayItemLen(shown[i]);
        ToString(value, items[i].type, items[i].length, out, shown[i]);
        value += items[i].length;
        out += width;
    }
    return width;
}

void install_custom_conversions(const CustomConversions& conversions)
{
    custom = conversions;
}

void kt2_set_field_check_proc(FieldCheckProcedure procedure)
{
    date_check = procedure;
}

DataPointer Kt2DataItemToDataPointer(
    const Kt2DataItem& item, std::span<std::byte> record, Kt2DisplayItem shown)
{
    // An item reaching beyond the record gives an empty pointer, which Kt2DPConvert then answers
    // with bad_argument.
    if (item.offset + item.length > std::ssize(record))
        return {};
    return {record.subspan(item.offset, item.length), item.type, shown};
}

DataPointer Kt2ImageElemToDataPointer(const Kt2Image& image, Code key, Kt2DisplayItem shown)
{
    // A single key is a path of one step.
    const std::int32_t path[] = {static_cast<std::int32_t>(key)};
    return Kt2ImageElemToDataPointerEx(image, path, shown);
}

DataPointer Kt2ImageElemToDataPointerEx(
    const Kt2Image& image, std::span<const std::int32_t> path, Kt2DisplayItem shown)
{
    Kt2DataItem item;
    if (SearchKt2DataItemEx(image, path, &item) < 0)
        return {};
    return Kt2DataItemToDataPointer(item, image.data, shown);
}

// The order of the tests matters: groups are settled before the types are compared, and sources of
// text before the choice between to_text and number_to_number.
Result Kt2DPConvert(const DataPointer& source, const DataPointer& destination)
{
    if (source.value.empty() || destination.value.empty())
        return bad_argument;
    // A group goes only into a group of the same size, byte by byte, as nothing here knows its
    // parts.
    if ((source.type | destination.type) & item_type::group) {
        if (!(source.type & destination.type & item_type::group)
            || source.value.size() != destination.value.size())
            return bad_argument;
        std::ranges::copy(source.value, destination.value.begin());
        return size_of(source.value);
    }
    if (source.type == item_type::text)
        return from_text(characters(source.value), destination);
    if (source.type == item_type::characters) {
        const bool text = item_type::is_text(destination.type);
        return text ? from_text(characters(source.value), destination) : Result(bad_argument);
    }
    // Characters take the text of an integer but not of a raw value, an amount, a date or a time;
    // those reach number_to_number and are refused.
    const bool as_text = destination.type == item_type::text
        || (destination.type == item_type::characters && source.type == item_type::integer);
    return as_text ? to_text(source, destination.value) : number_to_number(source, destination);
}

// Both pointers lead to the values themselves; the offsets of the items are not added.
Result Convert(const Kt2DataItem& source, const void* value, const Kt2DataItem& destination, void* result)
{
    // The source is only read.
    auto* from = static_cast<std::byte*>(const_cast<void*>(value));
    return Kt2DPConvert({{from, source.length}, source.type},
        {{static_cast<std::byte*>(result), destination.length}, destination.type});
}

void copy_values(const RepeatedValue& source, const RepeatedValue& destination)
{
    const std::size_t whole = source.length * source.repeat;
    const bool numbers = source.type & destination.type & 1;
    // The same bytes divided differently, such as four values of 2 bytes and two of 4, are copied
    // as one block of 8. If either side has less memory than that, nothing is copied.
    if (numbers && source.repeat != destination.repeat && whole == destination.length * destination.repeat) {
        if (whole <= std::min(source.from_first.size(), destination.from_first.size()))
            std::copy_n(source.from_first.begin(), whole, destination.from_first.begin());
        return;
    }
    const auto value = [](const RepeatedValue& of, std::size_t i) -> DataPointer {
        // A value that would reach beyond the memory becomes an empty pointer. The conversion
        // refuses it, and the loop goes on.
        if ((i + 1) * of.length > of.from_first.size())
            return {};
        return {of.from_first.subspan(i * of.length, of.length), of.type};
    };
    // Runs to the smaller count; further values of the destination stay as they are.
    for (int i = 0; i < std::min(source.repeat, destination.repeat); ++i)
        ignore(Kt2DPConvert(value(source, i), value(destination, i)),
            "a value without meaning in the other type leaves the field as it is");
}

// Writes exactly m characters, or none if m is negative. With Fill::before, AB in 5 places gets
// three blanks in front. A source that is too long loses its end in either case.
void CopyFill(std::string_view source, void* destination, int m, Fill place, char fill)
{
    auto* out = static_cast<char*>(destination);
    const std::size_t width = std::max(m, 0);
    const std::size_t copied = std::min(source.size(), width);
    const std::size_t before = place == Fill::before ? width - copied : 0;
    std::fill_n(out, before, fill);
    std::copy_n(source.data(), copied, out + before);
    std::fill_n(out + before + copied, width - before - copied, fill);
}

// Blanks the same row of adjoining fields that DataToDisplay fills.
void BlankDisplay(char* out, std::span<const Kt2DisplayItem> shown)
{
    for (const Kt2DisplayItem item : shown)
        out = std::fill_n(out, Kt2DisplayItemLen(item), ' ');
}

// Builds a sample of a field from the pattern: character 0 stands for text, 1 for a figure, 2 to 9
// for a date and 10 to 15 for a time. The pattern must reach as far as the chosen type needs.
// Dates and times have their own length, whatever the width.
std::string PuppetString(std::string_view pattern, int type, Kt2DisplayItem shown)
{
    const int width = Kt2DisplayItemLen(shown);
    const bool separators = shown & display::separators;
    const bool long_form = shown & display::long_form;
    std::string text;
    switch (type & item_type::code_mask) {
    case item_type::date:
        // The short form takes the last two of the four characters of the year.
        text = std::string(pattern.substr(2, 4))
                   .append(long_form ? pattern.substr(6, 4) : pattern.substr(8, 2));
        return separators ? with_separators(text, date_separator(), {2, 5}) : text;
    case item_type::time:
        text = pattern.substr(10, long_form ? 6 : 4);
        return separators ? with_separators(text, time_separator(), {2, 5}) : text;
    case item_type::integer:
    case item_type::raw:
    case item_type::fixed:
        text.assign(width, shown & display::zero_fill ? '0' : pattern[1]);
        break;
    default:
        return std::string(width, pattern[0]);
    }
    // The separators replace figures, so the width stays: in 9 places they go to 5 and 1, as in
    // 9.999.999.
    for (int place = width - 4; separators && place >= 0; place -= 4)
        text[place] = thousands_separator();
    // Comes after the separators, since the first column belongs to the sign, as in integer_face
    // for a positive number. An empty text has no such column.
    if ((type & item_type::code_mask) == item_type::integer && shown & (display::sign | display::long_form)
        && width)
        text[0] = long_form ? 'D' : ' ';
    return text;
}
