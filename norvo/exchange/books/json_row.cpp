/*
 * Appends values to the text of a file as JSON, each with the comma that parts it from the one
 * before. The dump_ methods all pass through separate() or begin_text(), which share has_values: a
 * value added past them would upset the commas. Notes are read from the database here, and
 * failures are reported to the run.
 */
#include "norvo/exchange/books/json_row.h"

#include "database/client.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/books/export.h"
#include "norvo/exchange/fixed_formats.h"

#include <algorithm>

namespace norvo::books {

void JsonRow::separate()
{
    if (has_values)
        file += ", ";
    has_values = true;
}

void JsonRow::begin_text()
{
    file += has_values ? std::string_view(", \"") : std::string_view("\"");
    has_values = true;
}

void JsonRow::count_rows(int rows)
{
    // Adds to the index's last entry, which must be there before nested rows are written.
    run.index.back().rows += rows;
}

void JsonRow::dump_cstring(std::string_view literal)
{
    separate();
    file += literal;
}

void JsonRow::dump_field_empty()
{
    dump_cstring("\"\"");
}

void JsonRow::dump_field_null()
{
    dump_cstring("null");
}

void JsonRow::dump_field_string(std::string_view text)
{
    begin_text();
    text = trim_end(text);
    const auto stands_as_it_is = [](char character) {
        // Without the cast, bytes from 0x80 up would be negative where char is signed, and
        // accented letters would vanish.
        return static_cast<unsigned char>(character) >= ' ' && character != '"' && character != '\\';
    };
    // Each pass copies the stretch up to the next character that can't stand, then steps over that
    // one: a"b, a tab and c become a\"bc.
    for (;;) {
        const auto end = std::ranges::find_if_not(text, stands_as_it_is);
        file.append(text.begin(), end);
        if (end == text.end())
            break;
        if (*end == '"' || *end == '\\')
            (file += '\\') += *end;
        text.remove_prefix(static_cast<std::size_t>(end - text.begin()) + 1);
    }
    file += '"';
}

void JsonRow::dump_field_fixed(const rules::Dec& value)
{
    begin_text();
    (file += fixed_to_puntostr(value)) += '"';
}

void JsonRow::dump_field_bin(std::int64_t number)
{
    dump_cstring(std::to_string(number));
}

void JsonRow::dump_field_date(DayNumber day)
{
    begin_text();
    (file += Kt2DateToISO8601String(day)) += '"';
}

void JsonRow::dump_field_time(Milliseconds time)
{
    dump_cstring('"' + Kt2TimeToISO8601String(time) + '"');
}

void JsonRow::dump_field_datetime(DayNumber day, Milliseconds time)
{
    dump_cstring('"' + Kt2DateToISO8601String(day) + 'T' + Kt2TimeToISO8601String(time) + '"');
}

void JsonRow::dump_rag_soc_string(std::string_view first_line, std::string_view second_line)
{
    // Trimming the first line leaves one blank between the two. If the second is empty, that blank
    // goes as well, at the end of the text.
    dump_field_string(std::string(trim_end(first_line)) + ' ' + std::string(second_line));
}

void JsonRow::dump_field_notes(Code archive, std::string_view key)
{
    const database::NamesDamage as_left_out;
    Buffer text;
    const Result read = ZRTRead_Notes2(archive, std::as_bytes(std::span(key)), text);
    // A missing key only means that there are no notes. Other failures are noted, and the column
    // still gets its "".
    if (!read.ok() && read != database::code::key_not_found)
        run.note_unreadable(archive, read, &Export::Unreadable::notes, std::string(key));
    dump_field_string(read.ok() ? dds_text(text) : std::string_view());
}

}
