/*
 * Reads and writes the fields of a form's record as text, as numbers or as bytes, found by id.
 * Access goes through place(), which takes a missing field for a fault, while value(), has() and
 * blank() accept one. Each setter writes the record first and then calls show(), which draws only
 * where there is a window.
 */
#include "norvo/cards/form_values.h"

#include "kt4/base/integer.h"
#include "kt4/base/memory.h"
#include "norvo/session/field_text.h"

#include <algorithm>

namespace norvo {

std::span<std::byte> FormValues::value(FieldId field) const
{
    return field ? field_bytes(values, field) : std::span<std::byte> {};
}

std::span<std::byte> FormValues::place(FieldId field) const
{
    const auto bytes = value(field);
    if (bytes.empty())
        Kt2ExcLeave(not_found, static_cast<std::int32_t>(field.code));
    return bytes;
}

void FormValues::clear(FieldId field)
{
    Kt2DataItem item;
    // Empty text is spaces, an empty figure is zero bytes.
    const bool text = SearchKt2DataItem(values, field, &item) >= 0 && item_type::is_text(item.type);
    std::ranges::fill(place(field), text ? std::byte {' '} : std::byte {});
    show(field);
}

bool FormValues::has(FieldId field) const
{
    return !value(field).empty();
}

std::string FormValues::text(FieldId field) const
{
    return field_text(place(field));
}

void FormValues::set_text(FieldId field, std::string_view text)
{
    store_text(place(field), from_utf8(text));
    show(field);
}

std::int64_t FormValues::number(FieldId field) const
{
    const auto bytes = place(field);
    Kt2DataItem item;
    // A date of two bytes is read by the rule for dates; the rest is copied as a binary integer of
    // the field's own length.
    if (SearchKt2DataItem(values, field, &item) >= 0 && item.type == item_type::date && bytes.size() == 2)
        return stored::As<holds::Date>::read(bytes);
    std::int64_t number = 0;
    BinCopy(bytes.data(), static_cast<int>(bytes.size()), &number, sizeof number);
    return number;
}

void FormValues::set_number(FieldId field, std::int64_t number)
{
    const auto bytes = place(field);
    BinCopy(&number, sizeof number, bytes.data(), static_cast<int>(bytes.size()));
    show(field);
}

void FormValues::show(FieldId field)
{
    if (form && has(field))
        ignore(FMFieldUpdate(*form, field), "a field outside the visible part is drawn when it comes in");
}

bool FormValues::blank(FieldId field) const
{
    Kt2DataItem item;
    // A field that the form lacks counts as blank.
    if (SearchKt2DataItem(values, field, &item) < 0)
        return true;
    if (item.type == item_type::fixed)  // a zero may have decimals
        return stored::is_blank(value(field), item.type);
    const std::byte empty = item_type::is_text(item.type) ? std::byte {' '} : std::byte {};
    // Text that mixes spaces and zero bytes is still blank. In other types a space is a value: the
    // byte of 32 isn't blank.
    return std::ranges::all_of(
        value(field), [empty](std::byte b) { return b == empty || b == std::byte {}; });
}

}
