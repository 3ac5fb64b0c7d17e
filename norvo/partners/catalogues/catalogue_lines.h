// The lines of suppliers' files, and what is read in them.
#pragma once

#include "common/catalogues.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/files/record_text.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/partners/catalogues/formats.h"
#include "norvo/session/records.h"
#include "norvo/session/text_lines.h"

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace norvo {

// Records of one width behind a first line, which names the kind of file. In UTF-8 the width counts bytes or
// letters. Where one line has another width, all behind it would be read wrong: nothing is read then. Only
// the last may be shorter; it is named, and not read.
class FixedLines {
public:
    Result open(const FileSpec& file, std::size_t width, ArticleImport& into);
    std::optional<fixed::Fields> next();
    int number() const { return count + 1; }  // of the last one, in the file
    bool is_short() const { return lines.size() < place_of(count) - end.size(); }  // the last one
    int total() const { return static_cast<int>((lines.size() + place_of(1) - 1) / place_of(1)); }

private:
    int damaged_line() const;  // 0: none
    std::size_t place_of(int record) const { return static_cast<std::size_t>(record) * (width + end.size()); }

    std::string lines;
    fixed::Encoding encoding = fixed::Encoding::of_program;
    std::string_view end;
    std::size_t width = 0;
    int count = 0;
};

template <class Take> class EachRecord final : public CatalogueLines {
public:
    EachRecord(ArticleImport& into, Take take)
        : into(into)
        , take(std::move(take))
    {
    }

    Result open(const FileSpec& file, std::size_t width) { return lines.open(file, width, into); }
    bool take_next() override
    {
        const auto record = lines.next();
        if (record) {
            into.at_line(lines.number());
            if (lines.is_short())
                into.refuse({}, refusal::line_too_short);
            else
                take(*record);
        }
        return record.has_value();
    }
    Result result() const override { return 0; }
    std::int64_t done() override { return lines.number() - 1; }
    std::int64_t total() override { return lines.total(); }

private:
    FixedLines lines;
    ArticleImport& into;
    const Take take;
};

// Lines whose fields are divided by tabs, behind so many that are no records. A field in quotes may have
// several, as a spreadsheet's cell.
class TabbedLines {
public:
    TabbedLines(const FileSpec& from, int headings)
        : file(from)
        , headings(headings)
    {
    }

    const std::string* next();                     // valid until the next call; none at the end
    int number() const { return current.number; }  // where it begins, from 1
    // A title of one cell, or the last line, cut: it has no end, and less than any before.
    bool is_short() const { return lacks_cells; }
    TextLines file;

private:
    struct Line {
        int number = 0;
        std::string text;
    };
    bool read_on();
    bool read_line();

    const int headings;
    Line current;
    bool lacks_cells = false;
    std::ptrdiff_t fewest_tabs = 0;  // of a line so far
    std::deque<Line> ahead;
};

template <class Take> class EachLine final : public CatalogueLines {
public:
    EachLine(const FileSpec& file, int headings, ArticleImport& into, Take take)
        : lines(file, headings)
        , into(into)
        , take(std::move(take))
    {
    }

    bool take_next() override
    {
        const std::string* const line = lines.next();
        if (line) {
            into.at_line(lines.number());
            if (lines.is_short())
                into.refuse({}, refusal::line_too_short);
            else
                take(std::string_view(from_utf8(*line)));
        }
        return line != nullptr;
    }
    Result result() const override { return lines.file.result(); }
    std::int64_t done() override { return lines.file.position(); }
    std::int64_t total() override { return lines.file.length(); }

private:
    TabbedLines lines;
    ArticleImport& into;
    const Take take;
};

// What `take` is called with outlives the caller: it owns what it needs, but for the import.
template <class Take>
OpenCatalogue each_record(const FileSpec& file, std::size_t width, ArticleImport& into, Take take)
{
    auto records = std::make_unique<EachRecord<Take>>(into, std::move(take));
    if (const Result opened = records->open(file, width); !opened.ok())
        return opened;
    return std::unique_ptr<CatalogueLines>(std::move(records));
}

// A spreadsheet may have saved it with other signs between the columns.
bool has_tabs(const FileSpec& file, int headings);

template <class Take>
OpenCatalogue each_line(const FileSpec& file, int headings, ArticleImport& into, Take take)
{
    if (!has_tabs(file, headings))
        return Result(refusal::columns_without_tabs);
    return std::unique_ptr<CatalogueLines>(
        std::make_unique<EachLine<Take>>(file, headings, into, std::move(take)));
}

// In the window of the job, where there is one.
void begin_progress(std::int64_t total);
bool shows_progress(std::int64_t done);  // false once it is to stop

// Before the first line is taken.
template <class Look> void look_ahead(const FileSpec& file, int headings, const Look& look)
{
    TabbedLines lines(file, headings);
    begin_progress(lines.file.length());
    while (const std::string* const line = lines.next()) {
        if (!lines.is_short())
            look(std::string_view(from_utf8(*line)));
        if (!shows_progress(lines.file.position()))
            break;
    }
}

template <class Look> void look_at_articles(const Look& look)
{
    begin_progress(get_num_in_file(DBMG::code));
    int articles = 0;
    for (const auto& article : scan(DBMG::by_code())) {
        look(article);
        if (!shows_progress(++articles))
            break;
    }
}

// Without marks between its thousands. refusal::thousands_or_decimals where the list doesn't tell what 1.250
// is.
Result make_plain(std::string& price, DecimalSigns of_list);

// In capitals; blank for what is none: a 0, or what a spreadsheet has left of one, as 8,00123E+12.
std::string barcode_in(std::string_view field);

// Remembers whether all that was read made sense.
class LineReader {
public:
    LineReader() = default;
    explicit LineReader(DecimalSigns of_list)  // whose prices may have marks between their thousands
        : signs(of_list)
    {
    }

    rules::Dec figure(std::string_view text, int decimals);
    rules::Dec quantity(std::string_view text);
    rules::LireEuro price(std::string_view euro);
    // None where all is blank. A year beyond the calendar means that there is no end.
    DayNumber day(std::string_view day, std::string_view month, std::string_view year);
    std::string discount(std::string_view expression);
    Result result() const;

private:
    const std::optional<DecimalSigns> signs;
    bool sound = true;
    bool unclear = false;
};

}
