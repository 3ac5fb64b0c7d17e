// A list of articles comes back again and again. A spreadsheet has rewritten some of its columns, a person
// has changed single cells there, and others were corrected at the desk.
#include "lists_by_hand.h"

#include "kt4/base/text.h"
#include "tests/firm/seeds.h"

#include <array>
#include <random>
#include <set>

namespace norvo {
namespace {

// What a spreadsheet makes of them. Those of a line are rewritten alike.
constexpr std::array<std::pair<const char*, const char*>, 2> rewritten[]
    = {{{{"=5", "5"}, {"=7", "7"}}}, {{{"+390522123", "390522123"}, {"+390521456", "390521456"}}},
        {{{"1.500", "1500"}, {"2.500", "2500"}}}, {{{"3,50", "3,5"}, {"4,50", "4,5"}}},
        {{{"0123", "123"}, {"0456", "456"}}}, {{{"10-12", "10-dic"}, {"11-12", "11-dic"}}}};
constexpr const char* stays[] = {"AB", "40-50"};
constexpr struct {
    Field field;
    const char* title;
} columns[] = {{DBMG::barcode, "MGBC"}, {DBMG::location, "Ubicazione"}, {DBMG::remarks, "Annotazioni"}};

constexpr std::pair<const char*, const char*> codes[]
    = {{"0777", "777"}, {"12-12", "12-dic"}, {"11/12", "11-dic"}, {"5.500", "5500"}, {"A1", "A1"},
        {"A2", "A2"}, {"A3", "A3"}, {"A4", "A4"}, {"A5", "A5"}, {"A6", "A6"}};

class EditedLists : public ListsByHand, public testing::WithParamInterface<unsigned> {
protected:
    struct Cell {
        std::string here;           // what the card is to have
        std::string there;          // what the file says
        bool is_corrected = false;  // here, since it left
    };
    using Row = std::array<Cell, std::size(columns)>;

    int below(std::size_t end) { return static_cast<int>(chance() % end); }

    // Which line of the table has the text; below 0: no spreadsheet rewrites it.
    static int kind_of(const std::string& text, std::string* shown = nullptr)
    {
        for (const auto& texts : rewritten)
            for (const auto& [left, as_shown] : texts)
                if (text == left) {
                    if (shown)
                        *shown = as_shown;
                    return static_cast<int>(&texts - rewritten);
                }
        return -1;
    }

    std::string any_text()
    {
        const auto kind = static_cast<std::size_t>(below(std::size(rewritten) + 1));
        const auto which = static_cast<std::size_t>(below(2));
        return kind == std::size(rewritten) ? stays[which] : rewritten[kind][which].first;
    }

    void make_articles()
    {
        for (const auto& [code, shown] : codes) {
            Record<DBMG::Stored> article;
            article.set(DBMG::MGCD, code).set(DBMG::description, code);
            article.set(DBMG::kind, DBMG::normal).set(DBMG::vat_code, "22");
            Row& row = rows[code];
            for (std::size_t column = 0; column < row.size(); ++column) {
                row[column].here = any_text();
                stored::put_text(columns[column].field.in(article.bytes()), row[column].here);
            }
            ASSERT_GT(add_card(article), 0);
        }
    }

    // An article, and one of its columns.
    std::pair<std::map<std::string, Row>::iterator, std::size_t> any_cell()
    {
        auto row = rows.begin();
        std::advance(row, below(rows.size()));
        return {row, static_cast<std::size_t>(below(std::size(columns)))};
    }

    void correct_at_desk()
    {
        for (int times = below(4); times > 0; --times) {
            const auto [row, column] = any_cell();
            auto article = find_record(DBMG::by_code(row->first));
            Cell& cell = row->second[column];
            cell.here = "QUI " + std::to_string(++texts);
            cell.is_corrected = true;
            stored::put_text(columns[column].field.in(article.bytes()), cell.here);
            ASSERT_GE(store_record(article), 0);
            story += row->first + ' ' + columns[column].title + " corrected to " + cell.here + '\n';
        }
    }

    // It rewrites whole columns, unless they are text there. Then the person may type what it would have made
    // of a cell, as long as others of the kind tell that it hasn't.
    void change_in_sheet()
    {
        std::array<bool, std::size(columns)> is_text {};
        for (std::size_t column = 0; column < is_text.size(); ++column) {
            is_text[column] = below(2) == 0;
            story
                += std::string(columns[column].title) + (is_text[column] ? " is text\n" : " is rewritten\n");
            for (auto& [code, row] : rows)
                if (!is_text[column])
                    kind_of(row[column].there, &row[column].there);
        }
        std::set<std::pair<std::size_t, int>> typed;
        for (int times = below(5); times > 0; --times) {
            const auto [row, column] = any_cell();
            Cell& cell = row->second[column];
            if (cell.is_corrected)
                continue;  // it would be refused
            std::string shown;
            const int kind = kind_of(cell.there, &shown);
            if (typed.contains({column, kind}))
                continue;  // this one tells whose change that is
            const bool has_others = std::ranges::count_if(rows, [&, at = column](const auto& other) {
                return kind_of(other.second[at].there) == kind;
            }) > 1;
            const bool is_as_shown = kind >= 0 && has_others && typed.emplace(column, kind).second;
            const std::string text = is_as_shown ? shown : "LI " + std::to_string(++texts);
            story += row->first + ' ' + columns[column].title + ": " + cell.there + " changed to " + text
                + '\n';
            const bool has_capitals = columns[column].field.id == DBMG::barcode.id;
            cell = {has_capitals ? to_capitals(text) : text, text};
        }
    }

    std::string in_books(const std::string& code) const
    {
        const auto article = find_record(DBMG::by_code(code));
        std::string all;
        for (const auto& column : columns)
            all += '/' + stored::text(column.field.in(article.bytes()));
        return all;
    }

    std::mt19937 chance {GetParam()};
    std::map<std::string, Row> rows;
    std::string story;
    int texts = 0;
};

}

TEST_P(EditedLists, bring_what_the_person_has_changed_and_nothing_else)
{
    make_articles();
    for (int round = 0; round < 4 && !HasFailure(); ++round) {
        if (round == 0 || below(2) == 0) {
            story += "exported\n";
            for (auto& [code, row] : rows)
                for (Cell& cell : row)
                    cell = {cell.here, cell.here};
            take_out(DBMG::code);
        }
        correct_at_desk();
        change_in_sheet();
        edit([&](Lines& lines) {
            const std::size_t code = column(lines, "MGCD"), name = column(lines, "MGDE");
            if (below(2) == 0)
                for (auto& line : lines)
                    for (const auto& [left, shown] : codes)
                        line[code] = line[code] == left ? shown : line[code];
            for (auto& line : lines)
                if (const auto row = rows.find(line[name]); row != rows.end())
                    for (std::size_t i = 0; i < std::size(columns); ++i)
                        line[column(lines, columns[i].title)] = row->second[i].there;
        });
        for (int times = 0; times < 2; ++times) {
            const std::string outcome = take_in(DBMG::code);
            EXPECT_TRUE(outcome.ends_with("/0") && (times == 0 || outcome == "0/0")) << outcome << '\n'
                                                                                     << story << log();
            for (const auto& [code, row] : rows) {
                std::string expected;
                for (const Cell& cell : row)
                    expected += '/' + cell.here;
                EXPECT_EQ(in_books(code), expected) << code << '\n' << story << log();
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(, EditedLists, seeds(6));

}
