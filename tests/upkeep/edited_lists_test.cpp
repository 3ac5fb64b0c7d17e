// A list of articles comes back again and again. A spreadsheet has rewritten some of its cells, a person has
// changed others there, and others were corrected at the desk.
#include "lists_by_hand.h"

#include "tests/firm/seeds.h"

#include <array>
#include <random>

namespace norvo {
namespace {

// What a spreadsheet makes of them.
constexpr std::pair<const char*, const char*> texts_there[]
    = {{"=5", "5"}, {"+390522123", "390522123"}, {"1.500", "1500"}, {"3,50", "3,5"}, {"0123", "123"},
        {"0456", "456"}, {"10-12", "10-dic"}, {"3.4", "03-apr"}, {"AB", "AB"}, {"40-50", "40-50"}};
// Each field is paired with the heading under which the file shows it. Every Row holds its cells
// in this same order, so a column's index serves both.
constexpr struct {
    Field field;
    const char* title;
} columns[] = {{DBMG::barcode, "MGBC"}, {DBMG::location, "Ubicazione"}, {DBMG::remarks, "Annotazioni"}};

// On the left stands a code as the books have it, on the right as a spreadsheet leaves it: "0777"
// loses its zero, "12-12" becomes a day. The last six stay as they are.
constexpr std::pair<const char*, const char*> codes[]
    = {{"0777", "777"}, {"12-12", "12-dic"}, {"11/12", "11-dic"}, {"5.500", "5500"}, {"1.10", "01-ott"},
        {"A1", "A1"}, {"A2", "A2"}, {"A3", "A3"}, {"A4", "A4"}, {"A5", "A5"}, {"A6", "A6"}};

// The rows mirror what the books and the file should hold, and every step changes the mirror
// together with the real thing. Articles must exist before any cell is drawn, and the file must
// have been exported before it is edited.
class EditedLists : public ListsByHand, public testing::WithParamInterface<unsigned> {
protected:
    // After an export both texts are equal. They part only when the desk corrects the cell, and
    // the next export brings them together again.
    struct Cell {
        std::string here;           // what the card is to have
        std::string there;          // what the file says, or a spreadsheet writes otherwise
        bool is_corrected = false;  // here, since it left
    };
    using Row = std::array<Cell, std::size(columns)>;

    // Gives 0 up to end - 1, so end must not be 0: below(4) gives 0 to 3.
    int below(std::size_t end) { return static_cast<int>(chance() % end); }

    // A text that is not in the table, such as "LI 3" or "QUI 2", comes back unchanged, while
    // "1.500" gives "1500".
    static std::string as_shown(const std::string& text)
    {
        const auto* const one
            = std::ranges::find(texts_there, text, [](const auto& texts) { return texts.first; });
        return one == std::end(texts_there) ? text : one->second;
    }

    void make_articles()
    {
        for (const auto& [code, shown] : codes) {
            Record<DBMG::Stored> article;
            // The description repeats the code, because a spreadsheet may rewrite the code's cell
            // and the test still has to know whose line it is.
            article.set(DBMG::MGCD, code).set(DBMG::description, code);
            article.set(DBMG::kind, DBMG::normal).set(DBMG::vat_code, "22");
            Row& row = rows[code];
            for (std::size_t column = 0; column < row.size(); ++column) {
                row[column].here = texts_there[below(std::size(texts_there))].first;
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

    // Makes up to three corrections and leaves the file's text as it was, so that a later import
    // meets a cell whose old value is no longer in the books.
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

    // Makes up to four changes, in the mirror only; the test writes them into the file afterwards.
    void change_in_sheet()
    {
        for (int times = below(5); times > 0; --times) {
            const auto [row, column] = any_cell();
            Cell& cell = row->second[column];
            if (cell.is_corrected)
                continue;  // it would be refused
            const std::string text = "LI " + std::to_string(++texts);
            story += row->first + ' ' + columns[column].title + ": " + cell.there + " changed to " + text
                + '\n';
            // The import is expected to bring this text, so the books' side takes it now. The
            // story above needed the old one first.
            cell = {text, text};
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

    // The seed alone decides every draw, so a failing run can be repeated.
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
        // The first round has to export. A later one often goes on with the file already edited,
        // where earlier corrections still count as made since it left.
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
            // The heading line matches no article and is left alone.
            for (auto& line : lines)
                if (const auto row = rows.find(line[name]); row != rows.end())
                    for (std::size_t i = 0; i < std::size(columns); ++i) {
                        const std::string& text = row->second[i].there;
                        // Each cell is drawn by itself: "1.500" may stand as it was or as "1500",
                        // and neither counts as a change by the person.
                        line[column(lines, columns[i].title)] = below(2) == 0 ? text : as_shown(text);
                    }
        });
        // The second import of the same file must find nothing left to do and leave the books
        // alike.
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
