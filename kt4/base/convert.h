// Stored values from one type to another, and the helpers of their texts. Texts for screens and edit fields
// are in record.h.
#pragma once

#include "kt4/base/record.h"

// One stored value, wherever it lies.
struct DataPointer {
    std::span<std::byte> value;
    std::uint16_t type = 0;
    Kt2DisplayItem shown = 0;
};

// The item's value in a record; without bytes when the record is too short.
DataPointer Kt2DataItemToDataPointer(
    const Kt2DataItem& item, std::span<std::byte> record, Kt2DisplayItem shown = 0);
// The value of a field, by its id or along a path; a value without bytes when it isn't there.
DataPointer Kt2ImageElemToDataPointer(const Kt2Image& image, Code key, Kt2DisplayItem shown = 0);
DataPointer Kt2ImageElemToDataPointerEx(
    const Kt2Image& image, std::span<const std::int32_t> path, Kt2DisplayItem shown = 0);

// Turns a value into another type and length; answers the length written. What has no meaning there, or does
// not fit, is a negative code and leaves the destination as it was. A number without room in a text shows as
// asterisks.
Result Kt2DPConvert(const DataPointer& source, const DataPointer& destination);
// The same for the values at two addresses.
Result Convert(const Kt2DataItem& source, const void* value, const Kt2DataItem& destination, void* result);

// A field's values, one after the other, with all that follows them in the record.
struct RepeatedValue {
    std::span<std::byte> from_first;
    std::uint16_t type = 0;
    std::size_t length = 0;  // of one
    int repeat = 1;
};
// Converts as many as both have. Numbers that are only divided otherwise keep their bytes.
void copy_values(const RepeatedValue& source, const RepeatedValue& destination);

constexpr int Kt2DisplayItemLen(Kt2DisplayItem shown)
{
    return static_cast<int>(shown & display::width_mask);
}
constexpr int Kt2DisplayItemExtra(Kt2DisplayItem shown)
{
    return static_cast<std::int32_t>(shown) >> 16;
}

// Shows an amount or a quantity whole, where the place itself marks what it lacks room for.
constexpr Kt2DisplayItem shown_whole(std::uint16_t type, Kt2DisplayItem shown)
{
    return type != item_type::integer && shown & display::alignment_mask ? shown | display::width_mask
                                                                         : shown;
}

// Of a conversion's code: the value is for a file, not for the person at the desk. The program's entries
// begin at even places.
inline constexpr int value_in_file = 1;

enum class Fill { after, before };
// Puts a text into m bytes, cut or filled.
void CopyFill(std::string_view source, void* destination, int m, Fill place = Fill::after, char fill = ' ');
// Blanks for all these widths, one after the other.
void BlankDisplay(char* out, std::span<const Kt2DisplayItem> shown);

// What stands in an empty field: `pattern` has the fill of texts, the fill of numbers, eight characters for a
// date and six for a time.
std::string PuppetString(std::string_view pattern, int type, Kt2DisplayItem shown);

// Asked before a date is read from an edit text; the standard one accepts everything.
using FieldCheckProcedure = Result (*)(int kind, std::string_view text, int argument);
void kt2_set_field_check_proc(FieldCheckProcedure procedure);
