// The lines of suppliers' files, and what is read in them.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "norvo/partners/catalogues/article_import.h"
#include "norvo/session/text_lines.h"

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

// Records of one width behind a first line, which names the kind of file. Where one line has another width,
// all behind it would be read wrong: nothing is read then.
class FixedLines {
public:
    Result open(const FileSpec& file, std::size_t width, ArticleImport& into);
    std::optional<std::string_view> next();   // in the program's own characters
    int number() const { return count + 1; }  // of the last one, in the file
    int total() const { return static_cast<int>((lines.size() + end.size()) / (width + end.size())); }

private:
    std::string lines;
    std::string_view end;
    std::size_t width = 0;
    int count = 0;
};

// Each record in its turn, until one says that the import ends.
template <class Take>
Result each_record(const FileSpec& file, std::size_t width, ArticleImport& into, const Take& take)
{
    FixedLines lines;
    if (const Result opened = lines.open(file, width, into); !opened.ok())
        return opened;
    while (const auto record = lines.next()) {
        into.at_line(lines.number());
        take(*record);
        if (!into.go_on(lines.number() - 1, lines.total()))
            break;
    }
    return 0;
}

// Lines whose fields are divided by tabs, behind so many that are no records.
template <class Take>
Result each_line(const FileSpec& file, int headings, ArticleImport& into, const Take& take)
{
    TextLines lines(file);
    while (const std::string* line = lines.next()) {
        if (lines.number() <= headings || line->find_first_not_of("\t ") == line->npos)
            continue;
        into.at_line(lines.number());
        take(std::string_view(from_utf8(*line)));
        if (!into.go_on(lines.position(), lines.length()))
            break;
    }
    return lines.result();
}

// Remembers whether all that was read made sense.
class LineReader {
public:
    rules::Dec figure(std::string_view text, int decimals);
    rules::Dec quantity(std::string_view text);
    rules::LireEuro price(std::string_view euro);
    DayNumber day(std::string_view text);  // 31/12/2026, with any marks between its figures
    std::string discount(std::string_view expression);
    Result result() const;

private:
    bool sound = true;
};

}
