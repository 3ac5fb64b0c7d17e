// Cards with rows that a person exports, changes in a spreadsheet and imports, also where a branch exchanges
// them.
#pragma once

#include "common/arrivals.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "records/TBUT.h"
#include "tests/exchange/cards_fixture.h"

#include <cstdlib>
#include <regex>

namespace norvo {

// Sends cards to a text file, alters the text and takes it in again. take_out writes the shared
// file, edit rewrites it on disk, and take_in answers the last message that the person would see.
// Edits add up until the next take_out replaces the file.
class ByHand : public ArrivingCards {
protected:
    explicit ByHand(const std::string& seed = "counter")
        : ArrivingCards(seed)
    {
        if (seed == "counter")
            change(DBCF::by_code("C00003"), [](auto& town) { town.set(DBCF::CFuu, ""); });
    }

    static void open_previous_year()
    {
        // Opens the previous year and gives the company the bounds 1 January and 31 December 2025,
        // so that days of 2025 have a year to fall into.
        change_settings([](auto status) { status.set(SYST::previous_year_open); });
        auto company = record_by_id<TBUT::Stored>(1);
        company.set(TBUT::UTIP, Kt2ToDate(2025, 1, 1)).set(TBUT::UTFP, Kt2ToDate(2025, 12, 31));
        ASSERT_GE(store_record(company), 0);
    }

    void take_out(Code cards, bool names = true)
    {
        ASSERT_GT(do_export({.archive = archive_to_exchange(cards), .names = names, .all = true}, file), 0);
    }
    // What the person is told.
    std::string take_in(Code cards, const FileSpec& from = {}, Writing pass = Writing::commit)
    {
        Unattended asked;
        // Answers the questions of the import. It agrees to go on without unknown columns, and to
        // deletions while wants_deleted is set; any other question is answered with no.
        asked.decides = [this](std::string_view question) {  // though a column's name is damaged
            return question.find("Norvo non conosce") != question.npos
                || (wants_deleted && question.find("eliminate qui") != question.npos);
        };
        const Result done
            = do_import({.archive = archive_to_exchange(cards), .pass = pass}, from.empty() ? file : from);
        EXPECT_TRUE(done.ok() || done == refusal::rows_needed) << done;  // where the first line is damaged
        // The summary with its counts comes last, which is what callers search. If nothing was
        // said, the answer is empty and their search fails.
        return asked.said.empty() ? "" : asked.said.back();
    }
    void expect_taken(Code archive, const char* outcome, const FileSpec& from = {})
    {
        const std::string said = take_in(archive, from);
        EXPECT_NE(said.find(outcome), said.npos)
            << outcome << '\n'
            << said << contents_of(error_log()) << contents_of(log_here(".msg"));
    }
    void edit(const std::function<void(std::string&)>& change) const
    {
        std::string text = contents_of(file);
        change(text);
        std::ofstream(file, std::ios::binary) << text;
    }
    static void replace_all(std::string& text, const std::string& pattern, const std::string& by)
    {
        // The pattern is a regular expression: a literal dot needs a backslash, and the
        // replacement may use groups such as $1.
        text = std::regex_replace(text, std::regex(pattern), by);
    }
    // Of the first line of this kind: 1 a head, 2 a row.
    static void put_cell(std::string& text, int kind, const std::string& column, const std::string& value)
    {
        // The names of kind n stand in the nth line that begins with TYPE. The search for a second
        // one starts behind position 0, so the first line of names is expected at the beginning of
        // the text.
        std::size_t names = 0;
        for (int before = 1; before < kind; ++before)
            names = text.find("TYPE\t", names + 1);
        // A name ends at a tab or, in the last column, at the carriage return. npos is the largest
        // value, so the smaller position is the one that was found.
        const std::size_t name
            = std::min(text.find('\t' + column + '\t', names), text.find('\t' + column + '\r', names));
        ASSERT_NE(name, text.npos) << column;
        std::size_t cell = text.find('\r' + std::to_string(kind) + '\t') + 1;
        // Counts the tabs up to the one before the name and passes as many in the first line of
        // this kind. The third column has two tabs before it, so two are skipped.
        for (auto left = std::count(text.begin() + static_cast<std::ptrdiff_t>(names),
                 text.begin() + static_cast<std::ptrdiff_t>(name) + 1, '\t');
             left > 0; --left)
            cell = text.find('\t', cell) + 1;
        text.replace(cell, text.find_first_of("\t\r", cell) - cell, value);
    }
    // As a person types it below the others, with all other cells empty.
    static std::string typed_line(
        const std::string& text, int kind, const std::map<std::string, std::string>& cells)
    {
        std::size_t names = 0;
        for (int before = 1; before < kind; ++before)
            names = text.find("TYPE\t", names + 1);
        std::string_view columns = std::string_view(text).substr(names, text.find('\r', names) - names);
        std::string line = std::to_string(kind);
        std::size_t found = 0;
        for (next_field(columns); !columns.empty();) {
            const std::string column = next_field(columns);
            const auto cell = cells.find(column.substr(0, column.find(" \\ ")));
            found += cell != cells.end();
            line += '\t' + (cell == cells.end() ? "" : cell->second);
        }
        // A wanted column that the file lacks would otherwise be lost without a word.
        EXPECT_EQ(found, cells.size()) << text.substr(names, 200);
        return line + '\r';
    }
    // As a spreadsheet does that has read it.
    static std::string saved_again(std::string_view exported, char separator, std::string_view line_end)
    {
        std::string text;
        while (!exported.empty()) {
            std::string_view line = exported.substr(0, exported.find('\r'));
            // Passes the line and its carriage return, so the text must end with one. A line
            // without any text leaves none behind.
            exported.remove_prefix(line.size() + 1);
            while (!line.empty()) {
                text += as_field(next_field(line), separator);
                text += line.empty() ? line_end : std::string_view(&separator, 1);
            }
        }
        return text;
    }
    // By the first column, as a spreadsheet does: all heads, then all rows, then what isn't a number.
    static std::string sorted(const std::string& text)
    {
        std::vector<std::string> lines;
        std::istringstream all(text);
        for (std::string line; std::getline(all, line, '\r');)
            lines.push_back(line + '\r');
        // Stable, so lines of one kind keep their order. 100 puts the names behind the kinds of
        // cards, rows and lots, the last of which have 99.
        std::ranges::stable_sort(lines, {},
            [](const std::string& line) { return line.starts_with("TYPE") ? 100 : std::atoi(line.c_str()); });
        std::string result;
        for (const std::string& line : lines)
            result += line;
        return result;
    }
    void expect_unchanged_once_sorted(Code cards)
    {
        take_out(cards);
        const std::string before = contents_of(file);
        // Sorting moves rows away from their heads. The import must find nothing to change, and a
        // second export must say the same as the first, apart from the marks.
        edit([](std::string& text) { text = sorted(text); });
        const std::string said = take_in(cards);
        EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 0"), said.npos)
            << said << contents_of(error_log()) << contents_of(log_here(".msg"));
        take_out(cards);
        EXPECT_EQ(without_marks(contents_of(file)), without_marks(before));
    }
    // As a person leaves the others out: those of heads in the odd lines, those of rows in the even ones.
    static std::string only_columns(const std::string& text, const std::set<std::string>& wanted)
    {
        std::istringstream lines(text);
        // Entry n - 1 tells which columns of kind n stay. It is filled when the line of names is
        // met, so names must come before the lines they describe.
        std::vector<std::vector<bool>> stays;  // by the lines' kinds
        std::string left;
        for (std::string line; std::getline(lines, line, '\r'); left += '\r') {
            std::vector<std::string> cells;
            for (std::string_view rest = line; !rest.empty();)
                cells.push_back(next_field(rest));
            if (cells[0] == "TYPE") {
                auto& columns = stays.emplace_back();
                for (const std::string& name : cells)
                    columns.push_back(name == "TYPE" || wanted.contains(name.substr(0, name.find(" \\ "))));
            }
            // Any other line must begin with a number, or stoul throws. Kinds without names of
            // their own, such as those of lots, are kept whole.
            const auto kind = cells[0] == "TYPE" ? stays.size() : std::stoul(cells[0]);
            for (std::size_t i = 0; i < cells.size(); ++i)
                if (kind > stays.size() || (i < stays[kind - 1].size() && stays[kind - 1][i]))
                    left += (i == 0 ? "" : "\t") + cells[i];
        }
        return left;
    }
    std::string without_marks(std::string text) const
    {
        replace_all(text, mark_column, "");
        return text;
    }
    FileSpec log_here(const char* extension) const
    {
        // Takes the first match in no fixed order, so an older log with the same ending should be
        // removed before another is expected.
        for (const auto& entry : std::filesystem::directory_iterator(scratch.folder))
            if (entry.path().extension() == extension)
                return entry.path().string();
        return {};
    }
    FileSpec error_log() const { return log_here(".err"); }
    static std::size_t documents_here() { return all(DBDF::by_internal_number()).size(); }

    const Unattended desk;
    const FileSpec file = scratch / "schede.txt";
    bool wants_deleted = true;  // back
    // The mark is the last cell of its line, 28 to 36 hexadecimal digits. The look-ahead leaves
    // the carriage return in the text.
    const std::string mark_column = "\t[0-9A-F]{28,36}(?=\r)";
};

}
