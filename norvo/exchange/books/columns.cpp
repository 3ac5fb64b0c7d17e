/*
 * Turns the stored bytes of a record's fields into the values of an exported row, and lists of
 * column names into header text. The writing functions share one signature, so that a column can
 * hold a pointer to any of them; ExportColumn::write cuts the places out of the record and passes
 * them on. Only two_lines reads the second place and only bit the mask. They keep no state between
 * calls.
 */
#include "norvo/exchange/books/columns.h"

#include "kt4/base/format.h"
#include "norvo/exchange/books/country_numbers.h"
#include "norvo/exchange/books/json_row.h"
#include "norvo/trade/nations.h"
#include "rules/nations.h"

namespace norvo::books {

// ---- Ways

namespace written {

// Takes the field at its full length, with whatever fills its end.
static std::string_view characters(Place place)
{
    return {reinterpret_cast<const char*>(place.data()), place.size()};
}

void text(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_string(characters(place));
}

void number(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_bin(stored::number(place));
}

void date(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_date(static_cast<DayNumber>(stored::word(place)));
}

void time(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_time(stored::word(place));
}

void yes(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_bin(stored::As<bool>::read(place));
}

void decimal(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_fixed(place);
}

void euro(JsonRow& out, Place place, Place, std::uint32_t)
{
    // The euro is the second half of the pair: of 16 bytes, the last 8.
    out.dump_field_fixed(place.last(place.size() / 2));
}

void bit(JsonRow& out, Place place, Place, std::uint32_t mask)
{
    out.dump_field_bin((stored::word(place) & mask) != 0);
}

void two_lines(JsonRow& out, Place first, Place second, std::uint32_t)
{
    out.dump_rag_soc_string(characters(first), characters(second));
}

void less_one(JsonRow& out, Place place, Place, std::uint32_t)
{
    // None and the first entry both give 0.
    out.dump_field_bin(std::max(0, stored::number(place) - 1));
}

void list_number(JsonRow& out, Place place, Place, std::uint32_t)
{
    const std::int32_t number = stored::number(place);
    // 42 gives "00000042"; a longer number isn't cut.
    out.dump_field_string(number == 0 ? std::string() : formatted("%08d", number));
}

void currency(JsonRow& out, Place place, Place, std::uint32_t)
{
    const std::string_view code = stored::characters(place);
    out.dump_field_string(code.empty() ? "EUR" : code);
}

void rate(JsonRow& out, Place place, Place, std::uint32_t)
{
    const rules::Dec rate = place;
    // A rate of zero means none was entered, and 1 leaves amounts unchanged.
    if (rate.sign() == 0)
        out.dump_field_bin(1);
    else
        out.dump_field_fixed(rate);
}

void country(JsonRow& out, Place place, Place, std::uint32_t)
{
    // The number is first moved to its place in the earlier list, which convert_nazione expects.
    out.dump_field_bin(convert_nazione(rules::place_in_earlier_list(stored::number(place))));
}

void eu_country(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_bin(convert_iso(stored::number(place)));
}

void eu_country_of_goods(JsonRow& out, Place place, Place, std::uint32_t)
{
    out.dump_field_bin(convert_iso_paese(iso_place(stored::number(place))));
}

}

// ---- Names

void Names::add(std::string_view column)
{
    const bool stands_as_it_is = column.find_first_of("@.") != column.npos;
    // "Codice" in QX_Banche becomes "QX_Banche.Codice"; "@numrec" stays.
    columns.push_back((stands_as_it_is ? "" : table + '.') + std::string(column));
}

// The names, and in the same way those of the rows within, each level two tabs further to the right.
static std::string named_columns(const Names& names, std::size_t tabs)
{
    const std::string margin(tabs, '\t');
    std::string text = margin + "\"@names\": [ ";
    // The first name is known by its address, so the loop must go by reference.
    for (const std::string& column : names.columns)
        text += (&column == &names.columns.front() ? "\"" : ", \"") + column + '"';
    text += " ]";
    if (!names.nested.empty())
        text += ",\n" + margin + "\"@nested\": [\n";
    for (const NestedNames& rows : names.nested) {
        text += margin + "\t{\n" + margin + "\t\t\"@id\": \"" + rows.id + "\",\n"
            + named_columns(rows.names, tabs + 2) + margin
            + (&rows == &names.nested.back() ? "\t}\n" : "\t},\n");
    }
    // Closes the bracket only if one was opened above.
    return text + (names.nested.empty() ? "\n" : margin + "]\n");
}

std::string Names::json() const
{
    return "\t\t\"column_names\": {\n " + named_columns(*this, 3) + "\t\t},\n ";
}

}
