// A row of an exported file: an array of values, and behind them the arrays of the rows that belong to it.
// Texts go out in the program's own characters; quotes and backslashes are escaped, whatever lies below a
// blank vanishes.
//
// Commas, brackets and line ends are set here: whoever writes a table only says values, in the order of its
// columns.
#pragma once

#include "kt4/base/date.h"
#include "norvo/exchange/books/columns.h"
#include "rules/decimal.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace norvo::books {

class Export;
class JsonRows;

// What of the nested rows goes into the index's rows per record.
enum class Counts { rows, group, nothing };

// How nested rows stand on their lines. Those of a card's rows are `on_lines`, and so are most others.
struct RowsForm {
    const char* begin;
    const char* row;      // before each
    const char* between;  // before each but the first
    const char* after_last;
    const char* end;
    const char* another;  // when more nested rows follow
    const char* no_more;
    Counts counts = Counts::rows;
};
inline constexpr RowsForm on_lines {
    "\n\t\t\t\t[ ", "\n\t\t\t\t\t[ ", " ],", " ]", "\n\t\t\t\t]", ",\n", "\n"};
inline constexpr RowsForm on_lines_uncounted = [] {
    RowsForm form = on_lines;
    form.counts = Counts::nothing;
    return form;
}();
// Where there are never any: "[ ]".
inline constexpr RowsForm no_rows {"[ ", "", "", "", "]", ",\n", "\n", Counts::nothing};

class JsonRow {
public:
    JsonRow(Export& run, std::string& file)
        : run(run)
        , file(file)
    {
    }
    ~JsonRow() { file += pending; }
    JsonRow(const JsonRow&) = delete;
    JsonRow& operator=(const JsonRow&) = delete;

    // ---- Values

    void dump_field_empty();
    void dump_field_null();
    void dump_field_string(std::string_view text);  // own characters; blanks at its end don't count
    void dump_field_fixed(const rules::Dec& value);
    void dump_field_bin(std::int64_t number);
    void dump_field_date(DayNumber day);
    void dump_field_time(Milliseconds time);
    void dump_field_datetime(DayNumber day, Milliseconds time);
    void dump_rag_soc_string(std::string_view first_line, std::string_view second_line);
    void dump_field_notes(Code archive, std::string_view key);  // the text that stands there, or ""
    void dump_cstring(std::string_view literal);                // as it is, where a value may stand

    // By the type alone: what a rule works out, or a member of a struct.
    void put(std::string_view text) { dump_field_string(text); }
    void put(const rules::Dec& value) { dump_field_fixed(value); }
    void put(DayNumber day) { dump_field_date(day); }
    void put(std::int32_t number) { dump_field_bin(number); }
    void put(bool answer) { dump_field_bin(answer); }

    // The values of a record, column by column. `number` is what "@numrec", or a row's number, shows.
    template <class Of, std::size_t count, class Source>
    void put(const std::array<ExportColumn<Of>, count>& columns, const Source& source, int number)
    {
        const Exported<Of> from {SourceOf<Of>(source), run, number};
        for (const ExportColumn<Of>& column : columns)
            column.write(*this, from);
    }

    // ---- Nested rows, in the order of the header's "@nested"

    // One row for each of `sources`.
    template <class Of, std::size_t count, class Sources>
    void rows(const std::array<ExportColumn<Of>, count>& columns, const Sources& sources,
        const RowsForm& form = on_lines);
    // Rows that are chosen, or hold rows of their own:
    //     out.rows(on_lines, [&](JsonRows& rows) {
    //         for (const auto& row : card.rows)
    //             rows.add(movement_rows, row, [&](JsonRow& out) { out.rows(lots, lots_of(row)); });
    //     });
    template <std::invocable<JsonRows&> Write> void rows(const RowsForm& form, const Write& write);
    void empty_rows()
    {
        rows(no_rows, [](JsonRows&) {});
    }

private:
    void separate();
    void begin_text();  // the same, with its quote
    void count_rows(int rows);

    Export& run;
    std::string& file;
    bool has_values = false;
    const char* pending = "";  // after the last nested rows, when no more follow
    const char* next = "";     // when more do
    friend class JsonRows;
};

class JsonRows {
public:
    JsonRows(Export& run, std::string& file, const RowsForm& form)
        : run(run)
        , file(file)
        , form(form)
    {
    }

    template <class Of, std::size_t count, class Source>
    void add(const std::array<ExportColumn<Of>, count>& columns, const Source& source)
    {
        add(columns, source, [](JsonRow&) {});
    }
    template <class Of, std::size_t count, class Source, std::invocable<JsonRow&> Nested>
    void add(const std::array<ExportColumn<Of>, count>& columns, const Source& source, const Nested& nested)
    {
        file += written++ ? form.between : "";
        file += form.row;
        JsonRow row(run, file);
        row.put(columns, source, written);
        nested(row);
    }

    int written = 0;

private:
    Export& run;
    std::string& file;
    const RowsForm& form;
};

template <std::invocable<JsonRows&> Write> void JsonRow::rows(const RowsForm& form, const Write& write)
{
    if (*pending)
        file += next;
    else
        separate();
    file += form.begin;
    JsonRows rows(run, file, form);
    write(rows);
    file += rows.written ? form.after_last : "";
    file += form.end;
    pending = form.no_more;
    next = form.another;
    if (form.counts != Counts::nothing)
        count_rows(form.counts == Counts::rows ? rows.written : rows.written > 0);
}

template <class Of, std::size_t count, class Sources>
void JsonRow::rows(
    const std::array<ExportColumn<Of>, count>& columns, const Sources& sources, const RowsForm& form)
{
    rows(form, [&](JsonRows& rows) {
        for (const auto& source : sources)
            rows.add(columns, source);
    });
}

}
