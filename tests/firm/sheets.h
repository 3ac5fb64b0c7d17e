// An exported file as a spreadsheet changes it, and the books of two firms beside each other.
#pragma once

#include "database/archive.h"
#include "database/card_header.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/files/delimited.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBDF.h"
#include "tests/exchange/full_disk.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <random>
#include <regex>
#include <set>
#include <sstream>

namespace norvo {

inline constexpr std::size_t pair_half = 8;

// An exported file as the spreadsheet shows it. How that one saves it, and in which order, is left to chance.
class Sheets {
public:
    Sheets(const archinfo& of, const std::string& text, std::mt19937& chance)
        : archive(of.code)
        , rows(of.definition->rows)
        , chance(chance)
    {
        std::istringstream all(text);
        for (std::string line; std::getline(all, line, '\r');) {
            std::vector<std::string> cells;
            std::istringstream rest(line);
            for (std::string cell; std::getline(rest, cell, '\t');)
                cells.push_back(cell);
            (cells[0] == "TYPE" ? titles : lines).push_back(cells);
        }
    }
    std::string saved()
    {
        const Habits habits {
            any({'\t', '\t', ';', ','}), any({"\r", "\n", "\r\n"}), any({"", "€ "}), any({true, false})};
        if (rows_name_their_cards() && any({true, false, false}))
            sort_by(any({0, 1, 2}));
        std::string all;
        for (const auto* part : {&titles, &lines})
            for (const auto& cells : *part) {
                const bool is_title = part == &titles;
                const auto kind = static_cast<std::size_t>(is_title ? 0 : std::stoi(cells[0]));
                for (std::size_t column = 0; column < titles[0].size() || column < cells.size(); ++column) {
                    const std::string cell = column < cells.size() ? cells[column] : "";
                    all.append(column == 0 ? 0 : 1, habits.separator);
                    all += as_field(
                        is_title ? cell : as_saved(cell, field_in(kind, column), habits), habits.separator);
                }
                all += habits.line_end;
            }
        return all;
    }

    // The line of a card's head. Its rows follow.
    std::size_t find(std::int32_t card) const
    {
        const auto is_head = [&](const auto& cells) {
            return std::stoi(cells[0]) % 2 == 1 && cells[1] == std::to_string(card);
        };
        return static_cast<std::size_t>(std::ranges::find_if(lines, is_head) - lines.begin());
    }
    std::size_t end_of(std::size_t head) const
    {
        std::size_t end = head + 1;
        while (end < lines.size() && std::stoi(lines[end][0]) % 2 == 0)
            ++end;
        return end;
    }
    // Above it, or below all others. Answers the line of the copy's head. Its number and its mark, which is
    // the last column, may stay: both are the original's.
    std::size_t copy(std::size_t head, bool above)
    {
        const auto first = lines.begin() + static_cast<std::ptrdiff_t>(head);
        const std::vector copied(first, lines.begin() + static_cast<std::ptrdiff_t>(end_of(head)));
        const std::size_t place = above ? head : lines.size();
        lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(place), copied.begin(), copied.end());
        if (any({true, false}))
            lines[place][1].clear();
        if (any({true, false}))
            lines[place].back().clear();
        return place;
    }
    // An empty line below a card's others, or below all.
    std::size_t add(int kind, std::size_t place)
    {
        lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(place), std::vector {std::to_string(kind)});
        return place;
    }
    std::string& cell(std::size_t line, const Field& field)
    {
        const int variant = std::stoi(lines[line][0]);
        const auto& names = titles[static_cast<std::size_t>(variant) - 1];
        const auto name = std::ranges::find(names, name_of_column(archive, variant, field.id));
        EXPECT_NE(name, names.end()) << code_text(field.id);
        auto& cells = lines[line];
        const auto place = static_cast<std::size_t>(name - names.begin());
        if (cells.size() <= place)
            cells.resize(place + 1);
        return cells[place];
    }

    // As people type it.
    std::string day(DayNumber day)
    {
        const int form = any({0, date_form::separators, date_form::separators | date_form::full_year});
        return date_text(day, form);
    }

    std::vector<std::vector<std::string>> titles, lines;

private:
    struct Habits {
        char separator;
        const char* line_end;
        const char* currency;
        bool takes_zeros;
    };

    template <class T> T any(std::initializer_list<T> all) { return all.begin()[chance() % all.size()]; }

    // A row that was copied or typed there tells nobody whose it is once others stand between.
    bool rows_name_their_cards() const
    {
        std::set<std::pair<std::string, std::string>> known;
        return std::ranges::all_of(lines, [&](const auto& cells) {
            const int kind = std::stoi(cells[0]);
            return kind < 90 && cells.size() > 2 && !cells[1].empty()
                && known.emplace(cells[1], kind % 2 == 1 ? "head" : cells[2]).second;
        });
    }
    // By the kind, the card's number or the row's, which keep the order of its rows.
    void sort_by(std::size_t column)
    {
        std::ranges::stable_sort(lines, {},
            [=](const auto& cells) { return column < cells.size() ? cells[column] : std::string(); });
    }

    const Field* field_in(std::size_t kind, std::size_t column)
    {
        const bool is_head = kind % 2 == 1;
        if (kind > titles.size() || column >= titles[kind - 1].size())
            return nullptr;
        if (fields[is_head].empty())
            for (const Field& field : database::find_archive(is_head ? archive : rows)->fields)
                fields[is_head][name_of_column(archive, static_cast<int>(kind), field.id)] = &field;
        const auto found = fields[is_head].find(titles[kind - 1][column]);
        return found == fields[is_head].end() ? nullptr : found->second;
    }
    // All that looks like a number is one to it.
    static std::string as_saved(const std::string& cell, const Field* field, const Habits& habits)
    {
        static const std::regex zeros("0+(\\d+)"), decimals("(-?\\d+)(?:,0+|(,\\d*[1-9])0+)"),
            amount("\\d+(,\\d+)?");
        std::smatch number;
        if (field && field->type != item_type::text && field->length == 2 * pair_half
            && std::regex_match(cell, amount))
            return habits.currency + cell;
        return habits.takes_zeros && std::regex_match(cell, number, zeros) ? number[1].str()
            : std::regex_match(cell, number, decimals)                     ? number[1].str() + number[2].str()
                                                                           : cell;
    }

    const Code archive, rows;
    std::mt19937& chance;
    std::map<std::string, const Field*> fields[2];  // of rows and of heads, by their titles
};

// Why its cards were refused.
inline std::string refusals_beside(const FileSpec& file)
{
    for (const auto& other : std::filesystem::directory_iterator(std::filesystem::path(file).parent_path()))
        if (other.path().extension() == ".err") {
            const std::string log = contents_of(other.path().string());
            return log.substr(std::min(log.find("//"), log.size()));
        }
    return {};
}

// Takes out all cards of the archive, changes them there, and takes them in again and again. Answers what the
// person is told each time.
inline std::vector<std::string> through_sheet(const archinfo& archive, const FileSpec& file,
    const std::function<void(Sheets&)>& edit, int times, const Unattended& desk, std::mt19937& chance)
{
    std::vector<std::string> told;
    EXPECT_GT(do_export({.archive = &archive, .all = true}, file), 0);
    Sheets sheets(archive, contents_of(file), chance);
    edit(sheets);
    std::ofstream(file, std::ios::binary) << sheets.saved();
    while (times-- > 0) {
        EXPECT_GE(do_import({.archive = &archive}, file), 0);
        told.push_back(desk.said.back());
    }
    return told;
}

// ---- The books

using Place = std::pair<Code, Code>;                    // archive and field
using Differences = std::map<Place, std::string_view>;  // that may be, and why
struct Value {
    Place place;
    std::int32_t card = 0;
    int row = 0;
    auto operator<=>(const Value&) const = default;
};
using Books = std::map<Value, std::string>;

inline void expect_same(Books typed, Books edited, const Differences& may_differ)
{
    int shown = 0;
    for (const auto& [value, text] : typed)
        edited[value];  // blank there
    for (const auto& [value, text] : edited)
        if (!may_differ.contains(value.place) && text != typed[value] && ++shown < 20)
            ADD_FAILURE() << code_text(value.place.first) << ' ' << value.card << '/' << value.row << ' '
                          << code_text(value.place.second) << " is " << text << " and not " << typed[value];
}

// Equal values have equal texts; of a pair the half that the books are in.
inline std::string as_text(const Field& field, std::span<const std::byte> value)
{
    if (field.type == item_type::text)
        return stored::text(value);
    const bool is_pair = value.size() == 2 * pair_half;
    if (is_pair || field.type == item_type::fixed)
        return rules::Dec(is_pair ? value.subspan(pair_half) : value).at(6).text();
    std::string text;
    for (const std::byte byte : value)
        text += std::to_string(std::to_integer<int>(byte)) + ' ';
    return text;
}
inline void add(Books& books, Value value, Code archive, std::span<const std::byte> record)
{
    const std::size_t own = value.row == 0 ? database::card_header::rows.offset + 4 : 6;
    for (const Field& field : database::find_archive(archive)->fields) {
        value.place = {archive, field.id};
        if (std::string text = as_text(field, field.in(record)); field.offset >= own && text != "0,000000")
            books[value] = std::move(text);
    }
}
template <class Of> void add_records(Books& books, const KeyValue<Of>& key)
{
    for (const auto& record : scan(key))
        add(books, {{}, record.id}, Of::code, record.bytes());
}
template <class Head, class Row> void add_cards(Books& books, const KeyValue<Head>& key)
{
    for (const auto& head : scan(key)) {
        WholeCard<Head, Row> card;
        EXPECT_GE(read_card(head.id, card), 0);
        if constexpr (Head::code == DBDF::code) {
            if (!card.head[DBDF::confirmed])
                card.head.set(DBDF::number, 0);  // only proposed
        }
        add(books, {{}, head.id}, Head::code, card.head.bytes());
        for (int place = 1; const auto& row : card.rows)
            add(books, {{}, head.id, place++}, Row::code, row.bytes());
    }
}

}
