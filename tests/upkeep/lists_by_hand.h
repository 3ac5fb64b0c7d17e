// Lists with a line a card that a person exports, changes in a spreadsheet and imports.
#pragma once

#include "database/archive.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/card_import.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "tests/norvo/card_fixture.h"

#include <fstream>
#include <regex>

namespace norvo {

class ListsByHand : public Cards {
protected:
    explicit ListsByHand(const std::string& seed = "stockroom")
        : Cards(seed)
    {
    }

    using Lines = std::vector<std::vector<std::string>>;  // the first has the titles

    // The price lists go through list_prices() and not through the archive's own description, for
    // export and import alike.
    static const archinfo& archive_of(Code code)
    {
        return code == DBLP::code ? list_prices() : *getnamedarchinfo(code);
    }
    // What a shop asks for: neither stock nor balances.
    void take_out(Code code, const FileSpec& to = {}) const
    {
        const archinfo& archive = archive_of(code);
        TextFields fields = all_text_fields(archive);
        const auto local = database::find_archive(code)->local;
        // Drops the fields that the archive counts as local.
        std::erase_if(fields, [&](const IndexColumn& field) {
            return std::ranges::count(local, field.item.id, &Field::id) > 0;
        });
        EXPECT_GE(do_export({.archive = &archive, .fields = fields}, to.empty() ? file : to), 0);
    }
    void take_out_columns(Code code, const std::vector<Code>& columns) const
    {
        const archinfo& archive = archive_of(code);
        TextFields fields = all_text_fields(archive);
        // Leaves the columns in the archive's order, whatever the order of the codes asked for.
        std::erase_if(fields,
            [&](const IndexColumn& field) { return std::ranges::count(columns, field.item.id) == 0; });
        EXPECT_GE(do_export({.archive = &archive, .fields = fields}, file), 0);
    }
    // As a spreadsheet saves it.
    static void edit(const FileSpec& from, const FileSpec& to, const std::function<void(Lines&)>& change)
    {
        Lines lines;
        const std::string whole = contents_of(from);
        // An export ends its lines with a carriage return alone and has tabs between its cells.
        // What edit() writes has both line end characters and semicolons, so a file can be edited
        // again.
        const char separator
            = whole.find('\n') == whole.npos ? '\t' : ';';  // it has left, or was saved there
        std::istringstream text(std::regex_replace(whole, std::regex("\n"), ""));
        for (std::string line; std::getline(text, line, '\r');) {
            auto& cells = lines.emplace_back();
            for (std::string_view rest = line; !rest.empty();)
                cells.push_back(next_field(rest, separator));
            // The loop ends when nothing is left of the line, so an empty last cell is not added.
            // Each line is brought to the number of titles, and a change can reach every column.
            cells.resize(lines.front().size());
        }
        change(lines);
        // Opened after all has been read, since from and to can be the same file.
        std::ofstream out(to, std::ios::binary);
        for (const auto& line : lines) {
            for (std::size_t cell = 0; cell < line.size(); ++cell)
                out << (cell == 0 ? "" : ";") << as_field(line[cell], ';');
            out << "\r\n";
        }
    }
    void edit(const std::function<void(Lines&)>& change) const { edit(file, file, change); }
    // A title can consist of two names with a backslash between them, and either one finds the
    // column, as does the whole.
    static std::size_t column(const Lines& lines, std::string_view title)
    {
        const auto found = std::ranges::find_if(lines[0], [&](const std::string& name) {
            return name == title || name.starts_with(std::string(title) + " \\ ")
                || name.ends_with(" \\ " + std::string(title));
        });
        EXPECT_NE(found, lines[0].end()) << title;
        return static_cast<std::size_t>(found - lines[0].begin());
    }
    // Of the line with this code.
    static std::string& cell(Lines& lines, std::string_view code, std::string_view title)
    {
        for (auto& line : lines)
            if (std::ranges::count(line, code) > 0)
                return line[column(lines, title)];
        ADD_FAILURE() << code;
        return lines[0][0];
    }
    static std::function<void(Lines&)> put(
        std::string_view code, std::string_view title, std::string_view value)
    {
        // Copies the views and not their characters, so the texts must live until the change has
        // run.
        return [=](Lines& lines) { cell(lines, code, title) = value; };
    }

    // "imported/errors", and what else the person is told.
    std::string take_in(Code code, const FileSpec& from = {}, bool wants_deleted = false)
    {
        Unattended asked;
        // Says yes to the two questions a test can ask for and no to all others, so nothing is
        // deleted and no price removed unless it was wanted.
        asked.decides = [=, this](std::string_view question) {
            return (wants_deleted && question.find("eliminate qui") != question.npos)
                || (wants_prices_off && question.find("togliere questi prezzi") != question.npos);
        };
        const archinfo& archive = archive_of(code);
        EXPECT_GE(do_import({&archive, all_text_fields(archive)}, from.empty() ? file : from), 0);
        told = asked.said.empty() ? "" : asked.said.back();
        std::smatch counts;
        // "importate: 12, Errori: 1" becomes "12/1". A message without these counts is returned
        // whole, so a refusal shows up in the comparison.
        return std::regex_search(told, counts, std::regex("importate: (\\d+), Errori: (\\d+)"))
            ? counts[1].str() + '/' + counts[2].str()
            : told;
    }
    std::string log() const
    {
        // Joins all error files in the scratch folder, in whatever order the folder gives them.
        std::string text;
        for (const auto& one : std::filesystem::directory_iterator(scratch.folder))
            if (one.path().extension() == ".err")
                text += contents_of(one.path().string());
        return text;
    }

    // A list that says the same of a card again changes nothing: who brings one again needs another card.
    static std::string copy_of(std::string_view article)
    {
        // Goes on through the whole run and over all articles: the first copy of "A" is "A1" and a
        // following one of "B" is "B2".
        static int copies = 0;
        const std::string code = std::string(article) + std::to_string(++copies);
        Record<DBMG::Stored> copy = find_record(DBMG::by_code(article));
        // Stored with id 0, so it becomes a card of its own and the article stays.
        EXPECT_GT(store_record(copy.set(DBMG::MGCD, code), 0), 0);
        return code;
    }
    static void price(std::string_view code, int euro)
    {
        // The lire are set to zero along with it.
        change(DBMG::by_code(code), DBMG::sale_price, rules::LireEuro {0, euro});
    }
    static std::string price_of(std::string_view code)
    {
        return find_record(DBMG::by_code(code))[DBMG::sale_price].euro.at(0).text();
    }

    const Unattended desk;
    const FileSpec file = scratch / "articoli.txt";
    // The last message of the latest take_in(), empty if there was none.
    std::string told;
    bool wants_prices_off = false;  // where their cells are empty
};

}
