// Cards with rows that a person exports, changes in a spreadsheet and imports, also where a branch exchanges
// them.
#include "common/arrivals.h"
#include "common/fees.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/files/delimited.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/codes_there.h"
#include "norvo/orders/jobs/order_purge.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/program_options.h"
#include "norvo/session/registry.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/lots.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBLO.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPE.h"
#include "records/DBPM.h"
#include "records/DBPN.h"
#include "records/DBRE.h"
#include "records/DBRP.h"
#include "records/DBRQ.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBCR.h"
#include "records/TBPU.h"
#include "records/TBVA.h"
#include "records/TBZO.h"
#include "rules/receipt.h"
#include "rules/user_operations.h"
#include "tests/exchange/cards_fixture.h"

#include <cstdlib>
#include <fcntl.h>
#include <random>
#include <regex>
#include <unistd.h>

namespace norvo {

namespace {

// The person's, with his documents.
class Home {
public:
    // Points both variables at a folder while the object lives, so that whatever asks for the
    // person's folders is led there. Two of these may nest, as they are destroyed in reverse order
    // and each puts back the HOME that it found. XDG_CONFIG_HOME is removed at the end, whatever
    // it was before.
    explicit Home(const std::string& folder)
    {
        ::setenv("HOME", folder.c_str(), 1);
        ::setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
    }
    ~Home()
    {
        ::setenv("HOME", before.c_str(), 1);
        ::unsetenv("XDG_CONFIG_HOME");
    }
    // A copy would set the variables back a second time, and too early.
    Home(const Home&) = delete;
    Home& operator=(const Home&) = delete;

private:
    // Initialised before the constructor's body runs, so it still sees the former value. It is a
    // string of its own because the text that getenv points to may change with setenv. Without a
    // HOME the root folder is put back.
    const std::string before = std::getenv("HOME") ? std::getenv("HOME") : "/";
};

// Carries the round trip that the tests below are built from: take_out writes the cards of an
// archive into one shared text file, edit changes that text on disk, take_in reads it and answers
// the final message. An edit stays in the file until take_out writes it anew, so several imports
// in a row often work on the same, further changed sheet. Logs appear in the scratch folder with
// the endings .err for refused cards and .msg for warnings.
class ByHand : public ArrivingCards {
protected:
    explicit ByHand(const std::string& seed = "counter")
        : ArrivingCards(seed)
    {
    }

    void take_out(Code cards, bool names = true)
    {
        // More than zero means that something was written. An empty or failed export stops here,
        // before later steps work on an old file.
        ASSERT_GT(do_export({.archive = archive_to_exchange(cards), .names = names, .all = true}, file), 0);
    }
    // What the person is told.
    std::string take_in(Code cards, const FileSpec& from = {}, Writing pass = Writing::commit)
    {
        Unattended asked;
        // A question about anything but unknown columns is answered with no, so an import that
        // asks for more goes no further on that point.
        asked.decides = [](std::string_view question) {  // though a column's name is damaged
            return question.find("Norvo non conosce") != question.npos;
        };
        // Without a path of its own the import reads the shared file. The pass decides whether
        // cards are stored or merely checked; a check says importare in its summary and an import
        // says importate, which the searches below depend on.
        const Result done
            = do_import({.archive = archive_to_exchange(cards), .pass = pass}, from.empty() ? file : from);
        EXPECT_TRUE(done.ok() || done == refusal::rows_needed) << done;  // where the first line is damaged
        // The last thing said is the summary with the counts. An empty text stands for silence and
        // makes each search for an outcome fail.
        return asked.said.empty() ? "" : asked.said.back();
    }
    void edit(const std::function<void(std::string&)>& change) const
    {
        std::string text = contents_of(file);
        change(text);
        // Written in binary, as lines end with a bare carriage return and the text must reach the
        // import byte for byte.
        std::ofstream(file, std::ios::binary) << text;
    }
    static void replace_all(std::string& text, const std::string& pattern, const std::string& by)
    {
        // Works on the whole text with a regular expression. Patterns that match a cell often end
        // in a look-ahead for the tab, because two neighbouring cells share that tab and the
        // second would otherwise be missed.
        text = std::regex_replace(text, std::regex(pattern), by);
    }
    // Of the first line of this kind: 1 a head, 2 a row.
    static void put_cell(std::string& text, int kind, const std::string& column, const std::string& value)
    {
        // Finds the line with the names of this kind: the first line of names for heads, the next
        // one for rows. The file has to begin with the names of the heads, since the search for
        // the next TYPE starts at position 1.
        std::size_t names = 0;
        for (int before = 1; before < kind; ++before)
            names = text.find("TYPE\t", names + 1);
        // The leading tab makes sure that a whole name is met and not the end of a longer one.
        // Whichever ending doesn't occur gives npos, the largest value, so min leaves the real
        // position.
        const std::size_t name
            = std::min(text.find('\t' + column + '\t', names), text.find('\t' + column + '\r', names));
        ASSERT_NE(name, text.npos) << column;
        // The line of this kind that stands first in the text is changed, whichever card it
        // belongs to. Tests that mean the last card cut the others away before.
        std::size_t cell = text.find('\r' + std::to_string(kind) + '\t') + 1;
        // The tabs in front of the name are counted, the one directly before it included, and as
        // many are passed in the line of data. For the fourth column that makes three, which leads
        // to the beginning of its cell.
        for (auto left = std::count(text.begin() + static_cast<std::ptrdiff_t>(names),
                 text.begin() + static_cast<std::ptrdiff_t>(name) + 1, '\t');
             left > 0; --left)
            cell = text.find('\t', cell) + 1;
        // The cell ends at the next tab or at the end of the line, so an empty cell and the last
        // one can be replaced, too.
        text.replace(cell, text.find_first_of("\t\r", cell) - cell, value);
    }
    // As a person types it below the others, with all other cells empty.
    static std::string typed_line(
        const std::string& text, int kind, const std::map<std::string, std::string>& cells)
    {
        // Looks for the names of this kind as put_cell does, and expects them to begin the text in
        // the same way.
        std::size_t names = 0;
        for (int before = 1; before < kind; ++before)
            names = text.find("TYPE\t", names + 1);
        std::string_view columns = std::string_view(text).substr(names, text.find('\r', names) - names);
        std::string line = std::to_string(kind);
        std::size_t found = 0;
        // TYPE is dropped before the loop, since the kind stands in its place. Then each column
        // gets its cell, wanted or empty, so the new line has as many cells as there are names.
        for (next_field(columns); !columns.empty();) {
            const std::string column = next_field(columns);
            // Callers give the short code alone, such as RIQT; the name in the file may go on with
            // a backslash and its Italian word.
            const auto cell = cells.find(column.substr(0, column.find(" \\ ")));
            found += cell != cells.end();
            line += '\t' + (cell == cells.end() ? "" : cell->second);
        }
        // Counts the cells that found their column. A misspelt code would otherwise leave an empty
        // cell, and the test would check something else.
        EXPECT_EQ(found, cells.size()) << text.substr(names, 200);
        return line + '\r';
    }
    // As a spreadsheet does that has read it.
    static std::string saved_again(std::string_view exported, char separator, std::string_view line_end)
    {
        std::string text;
        // Splits the text at carriage returns and the lines at tabs, then writes the fields with
        // another separator and line end. as_field gets the separator, so that a field which
        // contains it can be quoted.
        while (!exported.empty()) {
            std::string_view line = exported.substr(0, exported.find('\r'));
            // The line's own carriage return goes as well. The text has to end with one, as
            // exports do, because the prefix must not be longer than what is left.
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
        // Being stable, the sort leaves heads in their order and rows in theirs, which is all that
        // still ties a row to its card. Lines of names count as 100 and so come behind the lines
        // of lots, which begin with 99.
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
        // The sorted sheet says the same as before, so the import must count no card, no error and
        // no warning. The second export shows that nothing was changed silently; marks are cut out
        // of both texts before they are compared.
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
        // The list grows by one entry with each line of names, and entry n - 1 belongs to the
        // lines that begin with n.
        std::vector<std::vector<bool>> stays;  // by the lines' kinds
        std::string left;
        for (std::string line; std::getline(lines, line, '\r'); left += '\r') {
            std::vector<std::string> cells;
            for (std::string_view rest = line; !rest.empty();)
                cells.push_back(next_field(rest));
            if (cells[0] == "TYPE") {
                auto& columns = stays.emplace_back();
                // TYPE always stays, as it holds the kind of the line. The others are compared by
                // what stands before the backslash, so RICA is enough for the articles' column.
                for (const std::string& name : cells)
                    columns.push_back(name == "TYPE" || wanted.contains(name.substr(0, name.find(" \\ "))));
            }
            // A line of names belongs to the entry that was just added. Lines with another
            // beginning must start with a number, or stoul throws.
            const auto kind = cells[0] == "TYPE" ? stays.size() : std::stoul(cells[0]);
            // A kind without names is copied with all its cells, and a cell beyond the last name
            // is dropped. Tabs are written before the second and later cells that stay; the first
            // one stays in both cases.
            for (std::size_t i = 0; i < cells.size(); ++i)
                if (kind > stays.size() || (i < stays[kind - 1].size() && stays[kind - 1][i]))
                    left += (i == 0 ? "" : "\t") + cells[i];
        }
        return left;
    }
    std::string without_marks(std::string text) const
    {
        // Takes the marks out of every line, so that texts can be compared by what a person sees.
        replace_all(text, mark_column, "");
        return text;
    }
    FileSpec log_here(const char* extension) const
    {
        // Answers whichever matching file the folder lists first. Tests that expect a fresh log
        // therefore remove the former one between two imports.
        for (const auto& entry : std::filesystem::directory_iterator(scratch.folder))
            if (entry.path().extension() == extension)
                return entry.path().string();
        return {};
    }
    FileSpec error_log() const { return log_here(".err"); }
    static std::size_t documents_here() { return all(DBDF::by_internal_number()).size(); }

    const Unattended desk;
    const FileSpec file = scratch / "schede.txt";
    // Matches a tab and 28 to 36 hexadecimal digits directly before the carriage return, which
    // itself is left alone. Without this cell an import has to recognise a card by its numbers and
    // contents.
    const std::string mark_column = "\t[0-9A-F]{28,36}(?=\r)";
};

// Journal entries on a seed that has cost centres. The tests compare the shares of the centres as
// one line of text, so a share that is missing, doubled or in another order shows at once.
class EntriesByHand : public ByHand {
protected:
    EntriesByHand()
        : ByHand("centred")
    {
    }

    static std::string shares_of(std::int32_t entry)
    {
        // Gives centre and amount with two decimals, in the order of the scan and each followed by
        // a blank, such as SEDE -70,00 and then the next one.
        std::string shares;
        for (const auto& share : scan(DBRB::by_entry(entry)))
            shares += share[DBRB::centre] + ' ' + share[DBRB::amount].at(2).text() + ' ';
        return shares;
    }
};

// A till has written the file: its lines have no marks.
class TillByHand : public ByHand {
protected:
    TillByHand()
    {
        // Lets receipts take goods out of stock. The option outlasts the test, so the destructor
        // switches it off again.
        turn(program_option::receipts_move_goods, true);
        // Two tills use the same number 8 on the same day, so neither the day nor the number alone
        // tells the receipts apart. Each sells two TAZ.
        for (const int till : {1, 2}) {
            WholeCard<DBSN::Stored, DBRS::Stored> receipt;
            receipt.head.set(DBSN::date, march(12)).set(DBSN::till, till).set(DBSN::number, 8);
            receipt.head.set(DBSN::customer, bar);
            receipt.rows.emplace_back()
                .set(DBRS::kind, rules::ReceiptRowKind::sale)
                .set(DBRS::article, "TAZ")
                .set(DBRS::quantity, 2)
                .set(DBRS::value, {0, 20});
            // A constructor can't use ASSERT, which would return a value from it.
            EXPECT_GT(add_card(receipt), 0);
        }
        // The order matters: the receipts are exported first, then deleted, and their marks are
        // cut from the text. The tests thus begin with a sheet of two receipts that aren't stored
        // and carry nothing but their own data.
        take_out(DBSN::code);
        remove_receipts();
        edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    }
    ~TillByHand() override { turn(program_option::receipts_move_goods, false); }

    static auto receipts() { return all(DBSN::by_internal_number()); }
    static void remove_receipts()
    {
        // The list is gathered before the first deletion, so the loop doesn't walk over an index
        // that changes beneath it.
        for (const auto& receipt : receipts())
            EXPECT_GE(ZRTDeleteArc(DBSN::code, receipt[DBSN::internal_number]), 0);
    }

    // The till's own file, which comes by itself (F), or by a person's hand (H).
    void bring(char way, const std::string& text)
    {
        if (way == 'F')
            return receive("700_scontrini.txt", text);
        // By hand the whole file is replaced with this text, so what a test had in it before is
        // gone.
        edit([&](std::string& all) { all = text; });
        take_in(DBSN::code);
    }
    // A head of 12 March for the given number and one row that sells two TAZ for 20,00. A test
    // adds further rows by appending lines that begin with 2.
    static std::string receipt_of_till(int number)
    {
        return formatted("1\t1\t%d\t0\t120326\t000000\t\t\r2\t0\t1\tTAZ\t2\t20,00\t0\t0\t\r", number);
    }
    static void add_article(const std::string& code)
    {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, code).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article), 0);
    }
    // Sets by which code the till's files name an article. With another code than the one used in
    // the text, TAZ can't be found.
    static void till_knows(std::int32_t code)
    {
        change_settings([code](auto status) { status.set(SYST::till_code, code); });
    }

    // Initialised before the constructor's body, so it is the stock before any receipt of this
    // test was written.
    const Dec before = on_hand("TAZ");
};

}

TEST_F(TillByHand, receipts_come_once_and_their_goods_leave_once)
{
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 0"), std::string::npos)
        << contents_of(error_log());
    // Two receipts with two pieces each make four. When the sheet comes a second time, both are
    // known and nothing leaves again.
    EXPECT_EQ(on_hand("TAZ"), before - 4);
    EXPECT_NE(take_in(DBSN::code).find("importate: 0, Errori: 0"), std::string::npos);
    // Another customer changes the two receipts that are there. They are counted as imported and
    // bring a warning each, but the goods have already left, so the stock stays where it is.
    edit([](std::string& text) { replace_all(text, "C00001", "C00003"); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    ASSERT_EQ(receipts().size(), 2);
    EXPECT_EQ(receipts()[0][DBSN::customer], "C00003");
    EXPECT_EQ(on_hand("TAZ"), before - 4);

    // Exports the changed receipts, deletes them and takes their file in again. The stock must end
    // four below the beginning and not eight, whatever became of the first movements in between.
    take_out(DBSN::code);
    remove_receipts();
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before - 4) << "deleted and taken in again";
}

TEST_F(TillByHand, receipts_are_deleted_by_the_file_that_brought_them)
{
    take_in(DBSN::code);
    ASSERT_EQ(receipts().size(), 2);
    // With remove the file is read as a list of what is to be deleted. The lines have no marks, so
    // the receipts must be found by their own data.
    EXPECT_TRUE(
        do_import({.archive = archive_to_exchange(DBSN::code), .does = TextImport::Does::remove}, file).ok());
    EXPECT_EQ(receipts().size(), 0) << contents_of(error_log());
}

// The till has sent its file again, or a person has taken it in before.
TEST_F(TillByHand, receipts_leave_the_stock_once_whoever_brings_their_file)
{
    int number = 20;
    // The letters tell how the same text comes the first and the second time, F by itself and H by
    // hand. Each round has a receipt number of its own, so the four mixtures don't disturb one
    // another.
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        const std::string text = receipt_of_till(++number);
        const Dec there = on_hand("TAZ");
        const auto known = receipts().size();
        // Two arrivals, one receipt more and two pieces less.
        for (const char way : ways)
            bring(way, text);
        EXPECT_EQ(on_hand("TAZ"), there - 2) << ways;
        EXPECT_EQ(receipts().size(), known + 1) << ways;
    }
    // The same till number with 21,00 in place of 20,00 counts as a new receipt. Four rounds with
    // two pieces and these two make the ten.
    receive("700_scontrini.txt", std::regex_replace(receipt_of_till(number), std::regex("20,00"), "21,00"));
    EXPECT_EQ(on_hand("TAZ"), before - 10) << "another one, though the till has numbered it alike";
}

TEST_F(TillByHand, receipts_of_goods_that_are_not_here_come_with_a_warning)
{
    // No article is called TAZZA. The receipts are taken in all the same, since the sale did
    // happen, and each brings a warning because its goods can't leave the stock.
    edit([this](std::string& text) { replace_all(text, "TAZ", "TAZZA"); });
    EXPECT_NE(take_in(DBSN::code, {}, Writing::check).find("importare: 2, Errori: 0, Warning: 2"),
        std::string::npos);
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    // Nothing is new in the receipts, but their goods still haven't moved, so the two warnings are
    // repeated. Silence would let a person believe that the stock was right.
    EXPECT_NE(take_in(DBSN::code).find("importate: 0, Errori: 0, Warning: 2"), std::string::npos);
    // With the right code the stored receipts change, and now their goods leave for the first
    // time: four pieces, without a warning.
    edit([this](std::string& text) { replace_all(text, "TAZZA", "TAZ"); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(on_hand("TAZ"), before - 4) << "the file was corrected";
}

// They came while the company's settings had another code for its articles.
TEST_F(TillByHand, receipts_move_goods_that_were_unknown_when_they_come_again)
{
    int number = 30;
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        const std::string text = receipt_of_till(++number);
        const Dec there = on_hand("TAZ");
        const auto known = receipts().size();
        // While the setting names another code, TAZ in the file isn't recognised. The receipt is
        // stored and the stock stays as it is, which is checked before the setting is put right.
        till_knows(SYST::till_knows_barcode);
        bring(ways[0], text);
        EXPECT_EQ(on_hand("TAZ"), there) << ways;
        till_knows(0);
        // The first repetition has to move the goods that were left behind, the second has to
        // leave them alone. Moving them twice would show as four pieces in place of two.
        for (int times = 0; times < 2; ++times)
            bring(ways[1], text);
        EXPECT_EQ(on_hand("TAZ"), there - 2) << ways;
        EXPECT_EQ(receipts().size(), known + 1) << ways;
    }
    // Somebody has deleted the last one's movement.
    ASSERT_GE(ZRTDeleteArc(DBMV::code, all(DBMV::by_number()).back()[DBMV::number]), 0);
    // Read after the deletion, so it contains the two pieces that came back. A file that arrives
    // by itself must respect what somebody has deleted, while a person who takes the file in wants
    // the movement again.
    const Dec there = on_hand("TAZ");
    bring('F', receipt_of_till(number));
    EXPECT_EQ(on_hand("TAZ"), there);
    bring('H', receipt_of_till(number));
    EXPECT_EQ(on_hand("TAZ"), there - 2);
}

TEST_F(TillByHand, receipts_move_an_article_that_is_typed_later_when_they_come_again)
{
    int number = 50;
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        // The second row names an article that is typed later. The third has a 2 where the sales
        // have a 1, and its piece comes back: ZUC rises by one.
        const std::string article = "NEW" + std::to_string(++number);
        const std::string text = receipt_of_till(number) + "2\t0\t1\t" + article + "\t3\t30,00\t0\t0\t\r"
            + "2\t0\t2\tZUC\t1\t10,00\t0\t0\t\r";
        const Dec cups = on_hand("TAZ");
        const Dec sugar = on_hand("ZUC");
        bring(ways[0], text);
        // The rows whose articles are known don't wait for the unknown one; the two cups leave on
        // the first arrival.
        EXPECT_EQ(on_hand("TAZ"), cups - 2) << ways;
        // From here on the article exists. Two more arrivals must take out its three pieces once,
        // giving -3 from nothing, and must not repeat the two rows that had moved before.
        add_article(article);
        for (int times = 0; times < 2; ++times)
            bring(ways[1], text);
        EXPECT_EQ(on_hand(article), Dec(-3)) << ways;
        EXPECT_EQ(on_hand("TAZ"), cups - 2) << ways;
        EXPECT_EQ(on_hand("ZUC"), sugar + 1) << ways;
    }
}

TEST_F(TillByHand, receipts_name_the_articles_that_are_not_here)
{
    // One row is known and one isn't, which gives a single warning for the receipt. It comes again
    // with the second import, as the goods of NEW are still waiting.
    edit([](std::string& all) { all = receipt_of_till(60) + "2\t0\t1\tNEW\t3\t30,00\t0\t0\t\r"; });
    for (int times = 0; times < 2; ++times) {
        const std::string told = take_in(DBSN::code);
        EXPECT_NE(told.find("Errori: 0, Warning: 1"), std::string::npos) << told;
    }
    EXPECT_NE(contents_of(log_here(".msg")).find("Codici: NEW"), std::string::npos);
    // The row now names sugar. Its three pieces leave with the first of two imports, while the
    // cups of the other row, which moved at the start, aren't taken a second time.
    edit([](std::string& all) { replace_all(all, "NEW", "ZUC"); });
    const Dec sugar = on_hand("ZUC");
    for (int times = 0; times < 2; ++times)
        take_in(DBSN::code);
    EXPECT_EQ(on_hand("ZUC"), sugar - 3) << "the file was corrected";
    EXPECT_EQ(on_hand("TAZ"), before - 2);
}

TEST_F(TillByHand, receipts_bring_back_the_one_movement_that_was_deleted)
{
    // A sale of two cups and the return of one piece of sugar in a single receipt. One lowers and
    // the other raises the stock, so they are two movements, and a person may delete either.
    const std::string text = receipt_of_till(70) + "2\t0\t2\tZUC\t1\t10,00\t0\t0\t\r";
    const Dec sugar = on_hand("ZUC");
    bring('H', text);
    const auto movements = all(DBMV::by_number());
    // The list was read before the loop, so the second round deletes the other movement of the
    // first import and not the one that was just made anew.
    for (const auto& movement : {movements.back(), movements[movements.size() - 2]}) {
        ASSERT_GE(ZRTDeleteArc(DBMV::code, movement[DBMV::number]), 0);
        bring('F', text);
        // Exactly one of the two comparisons may hold: the movement that is left still counts, and
        // the deleted one hasn't been brought back by a file that came by itself.
        EXPECT_NE(on_hand("TAZ") == before - 2, on_hand("ZUC") == sugar + 1) << "by a person's hand alone";
        // By hand the missing movement is made again, and the second import finds nothing more to
        // do. Both stocks are then as after the first import.
        for (int times = 0; times < 2; ++times)
            bring('H', text);
        EXPECT_EQ(on_hand("TAZ"), before - 2);
        EXPECT_EQ(on_hand("ZUC"), sugar + 1);
    }
}

TEST_F(TillByHand, receipts_count_in_a_check_as_they_will_come)
{
    // The text has receipt 40 twice and between them 41, whose article doesn't exist.
    edit([](std::string& all) {
        all = receipt_of_till(40) + std::regex_replace(receipt_of_till(41), std::regex("TAZ"), "TAZZA")
            + receipt_of_till(40);
    });
    const std::string checked = take_in(DBSN::code, {}, Writing::check);
    // A check stores nothing, yet it has to see that the third receipt repeats the first. It
    // counts two that would come, one that is equal and one warning.
    EXPECT_NE(checked.find("importare: 2, Errori: 0, Warning: 1"), std::string::npos) << checked;
    EXPECT_NE(checked.find("Già uguali al file: 1"), std::string::npos) << checked;
    EXPECT_EQ(on_hand("TAZ"), before);
    // The real import must give the same counts as the check that preceded it.
    const std::string taken = take_in(DBSN::code);
    EXPECT_NE(taken.find("importate: 2, Errori: 0, Warning: 1"), std::string::npos) << taken;
    EXPECT_NE(taken.find("Già uguali al file: 1"), std::string::npos) << taken;
}

TEST_F(TillByHand, receipts_of_a_day_with_final_stock_cards_come_and_move_nothing)
{
    // The receipts are of 12 March, the last day on which stock movements are final. They are
    // stored with a warning each, and no goods move on such a day.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(12)); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos)
        << contents_of(error_log());
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before);
    EXPECT_NE(contents_of(log_here(".msg")).find("ancora in magazzino"), std::string::npos);
    // Coming again doesn't wear the rule down: still two receipts, and the stock unchanged.
    take_in(DBSN::code);
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before);
}

TEST_F(TillByHand, receipts_have_moved_goods_that_were_consolidated)
{
    take_in(DBSN::code);
    // The goods must have left before the day becomes final; otherwise the later checks would pass
    // without showing anything.
    ASSERT_EQ(on_hand("TAZ"), before - 4);
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(12)); });
    // Consolidation up to the day of the receipts keeps the stock as it is. The import afterwards
    // must still know that these goods have left, and say so by counting two equal receipts
    // without a warning.
    ASSERT_EQ(ConsolidationPanel().run({.cut_off = march(12)}), 0);
    ASSERT_EQ(on_hand("TAZ"), before - 4);
    const std::string again = take_in(DBSN::code);
    EXPECT_NE(again.find("importate: 0, Errori: 0, Warning: 0"), std::string::npos)
        << again << contents_of(log_here(".msg"));
    EXPECT_NE(again.find("Già uguali al file: 2"), std::string::npos) << again;
}

TEST_F(EntriesByHand, keep_their_shares_of_the_cost_centres_and_these_follow_the_amounts)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    // The first account gives its 70 to one centre, the second divides 100 among three. Each share
    // is rounded to 33,33 and the last one takes the rest, 33,34.
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}, {"30.01.001", "14.01.001", {}, 100, 100, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    const std::string before = shares_of(entry.number());
    ASSERT_EQ(before, "SEDE -70,00 BAR -33,33 HOTEL -33,33 SEDE -33,34 ");

    take_out(DBPN::code);
    // A sheet that wasn't changed is counted as equal. Neither the shares nor the number of centre
    // movements may differ afterwards.
    EXPECT_NE(take_in(DBPN::code).find("uguali al file: 1"), std::string::npos);
    EXPECT_EQ(shares_of(entry.number()), before);
    EXPECT_EQ(all(DBMC::by_number()).size(), 1);

    // The first row is gone, the other one costs twice as much.
    edit([](std::string& text) {
        // Cuts from the carriage return before the first row up to the one that ends it, so the
        // lines around it stay complete.
        const std::size_t first = text.find("\r2\t");
        text.erase(first, text.find('\r', first + 1) - first);
        const std::size_t row = text.find("\r2\t");
        const std::size_t end = text.find('\r', row + 1);
        // Changes the amounts within this one row, as other lines may hold a 100 as well.
        text.replace(row, end - row,
            std::regex_replace(text.substr(row, end - row), std::regex("\t100(,0*)?(?=\t)"), "\t200"));
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos)
        << contents_of(error_log());
    // The shares are scaled and not divided afresh: twice 33,33 and twice 33,34 give 66,66, 66,66
    // and 66,68.
    EXPECT_EQ(shares_of(entry.number()), "BAR -66,66 HOTEL -66,66 SEDE -66,68 ");
}

TEST_F(EntriesByHand, are_corrected_in_their_file_after_a_first_import)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"30.01.001", "31.02.005", {}, 500, 500, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    // 500 was divided among three centres with 166,65 twice and the rest of 166,70, and the other
    // side has a share of its own.
    ASSERT_EQ(shares_of(entry.number()), "BAR -166,65 HOTEL -166,65 SEDE -166,70 SEDE 500,00 ");
    take_out(DBPN::code);

    // Each step takes the same file in after a further edit, and compares both what was said and
    // the shares that are then stored.
    const auto expect = [&](const char* outcome, const char* shares) {
        const std::string said = take_in(DBPN::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(error_log());
        EXPECT_EQ(shares_of(entry.number()), shares);
    };
    // One of the two equal amounts becomes 550. 166,65 times 1,1 is rounded to 183,32, and the
    // last of the three takes what is missing, 183,36.
    edit([](std::string& text) { replace_all(text, "\t500(,0*)?\t500(,0*)?(?=\t)", "\t550\t500"); });
    expect("importate: 1, Errori: 0, Warning: 0", "BAR -183,32 HOTEL -183,32 SEDE -183,36 SEDE 550,00 ");
    // Now both amounts are 600, while the file still holds the shares of 500. They are worked out
    // from these once more: 166,65 times 1,2 is 199,98, and the rest is 200,04.
    edit([](std::string& text) { replace_all(text, "\t550\t500(?=\t)", "\t600\t600"); });
    expect("importate: 1, Errori: 0", "BAR -199,98 HOTEL -199,98 SEDE -200,04 SEDE 600,00 ");

    // Who types one share is to type the others, too.
    edit([](std::string& text) { replace_all(text, "-166,70?(?=\t)", "-200"); });
    // One share typed as 200 no longer fits the two that were left, so the entry is refused and
    // keeps the shares of the step before.
    expect("importate: 0, Errori: 1", "BAR -199,98 HOTEL -199,98 SEDE -200,04 SEDE 600,00 ");
}

TEST_F(EntriesByHand, take_the_shares_that_were_typed_for_another_account)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    ASSERT_EQ(shares_of(entry.number()), "SEDE -70,00 ");
    take_out(DBPN::code);
    // Account and centre are changed together. The centre that was typed has to win over whatever
    // the new account would propose.
    edit([](std::string& text) {
        replace_all(text, "31\\.02\\.005", "31.02.006");
        replace_all(text, "\tSEDE\t", "\tHOTEL\t");
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(shares_of(entry.number()), "HOTEL -70,00 ");

    // A check tells what the import would.
    edit([](std::string& text) { replace_all(text, "\tHOTEL\t", "\tNIDO\t"); });
    // Both passes must refuse the centre NIDO. The search leaves out the verb before the colon,
    // because it differs between a check and an import.
    for (const Writing pass : {Writing::check, Writing::commit}) {
        const std::string said = take_in(DBPN::code, {}, pass);
        EXPECT_NE(said.find(": 0, Errori: 1"), said.npos) << said;
        EXPECT_NE(contents_of(error_log()).find("NIDO"), std::string::npos);
        // Removed so that the import has to write its own log and isn't judged by that of the
        // check.
        std::filesystem::remove(error_log());
    }
    EXPECT_EQ(shares_of(entry.number()), "HOTEL -70,00 ");
}

TEST_F(EntriesByHand, find_their_centres_though_a_spreadsheet_has_taken_their_zeros)
{
    // The centre's code is 01, which a spreadsheet shows as 1. The file is changed in just this
    // way, and the share must be found under 01.
    ASSERT_GE(store_record(Record<TBCR::Stored>().set(TBCR::CRCD, "01").set(TBCR::CRDE, "Officina"), 0), 0);
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    ASSERT_GE(dfpn2movcentricr(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) { replace_all(text, "\tSEDE\t", "\t1\t"); });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    EXPECT_EQ(shares_of(entry.number()), "01 -70,00 ");
}

TEST_F(EntriesByHand, that_another_one_has_made_come_with_it)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    // The reason for collection makes the invoice bring a payment with it, as an entry of its own.
    entry.head.set(DBPN::document, "78").set(DBPN::collection_reason, "PAG");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    EXPECT_NE(take_in(DBPN::code).find("importate: 0, Errori: 0"), std::string::npos);
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);
    // Deleting the invoice has taken its payment along. The import counts a single card, the
    // invoice, and the payment is made anew beside it.
    ASSERT_EQ(all(DBPN::by_number()).size(), 0);
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(all(DBPN::by_number()).size(), 2);  // the invoice and its payment
}

TEST_F(EntriesByHand, that_no_longer_balance_come_with_a_warning)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    EXPECT_NE(take_in(DBPN::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos);
    // 71 on one side and 69 on the other leave the entry unbalanced by 2. It is taken in, since it
    // may be mended later, but the person is told.
    edit([](std::string& text) {
        put_cell(text, 2, "RNID \\ Dare", "71");
        put_cell(text, 2, "RNIA \\ Avere", "69");
    });
    EXPECT_NE(take_in(DBPN::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("non quadra"), std::string::npos);
}

TEST_F(EntriesByHand, whose_total_somebody_has_changed_keep_it_and_do_not_count_as_equal)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // The taxable total says 90, while its row still has 100. The stored entry isn't changed, so
    // nothing counts as imported, and yet the sheet mustn't be called equal to it.
    edit([](std::string& text) { put_cell(text, 3, "MOTM \\ Imponibile", "90"); });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    EXPECT_EQ(said.find("uguali al file"), said.npos) << said;
}

// The books have its totals: who has changed a quantity alone hears that they don't follow from it.
TEST_F(ByHand, documents_whose_figures_contradict_each_other_come_with_a_warning)
{
    const Document invoice = confirmed(draft("FT", 10, bar, {{"MAC", 2}}));
    // A second document, so that a warning about the first one isn't due to being the only card in
    // the file.
    saved(draft("DT", 11, hotel, {{"TAZ", 1}, {"ZUC", 3}}));
    take_out(DBDF::code);
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos)
        << contents_of(log_here(".msg"));
    // Only the total of the first head is altered; quantities and values of the rows still follow
    // from each other.
    edit([](std::string& text) { put_cell(text, 1, "RITF \\ Totale", "1000"); });
    ASSERT_GE(ZRTDeleteArc(DBDF::code, invoice.number()), 0);  // a new card has what its file says
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const std::string warnings = contents_of(log_here(".msg"));
    EXPECT_NE(warnings.find("non corrispondono alle righe"), std::string::npos) << warnings;
    // The rows are in order, so the log mustn't name them. A warning about the wrong figure would
    // send the person to the wrong cell.
    EXPECT_EQ(warnings.find("Quantità fiscale è"), std::string::npos) << warnings;
    EXPECT_EQ(warnings.find("Valore fiscale è"), std::string::npos) << warnings;
}

TEST_F(ByHand, a_value_that_the_stock_would_not_follow_comes_with_a_warning)
{
    take_out(DBMV::code);
    // A new unit value on a card that is already there is taken over without a warning.
    edit([](std::string& text) { put_cell(text, 2, "RMVA \\ Valore unitario", "15"); });
    EXPECT_NE(take_in(DBMV::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    edit([](std::string& text) { put_cell(text, 2, "Valore fiscale", "14"); });
    EXPECT_NE(take_in(DBMV::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos);
    // The sheet now has a unit value of 15 and a fiscal value of 14. As a new card it keeps both
    // as typed, and the warning names the fiscal value, which the stock uses.
    ASSERT_GE(ZRTDeleteArc(DBMV::code, 1), 0);  // a new card has what its file says
    EXPECT_NE(take_in(DBMV::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("Valore fiscale è"), std::string::npos);
}

TEST_F(ByHand, instalments_of_another_amount_or_day_come_with_a_warning)
{
    WholeCard<DBPA::Stored, DBRP::Stored> item;
    item.head.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "88").set(DBPA::terms, "BB30");
    item.head.set(DBPA::document_date, march(1)).set(DBPA::type, DBPA::by_terms);
    item.head.set(DBPA::taxable, rules::in_both(100, rules::Currency::euro));
    // The schedule is worked out from the terms and amounts in the head, and its one instalment is
    // written into the card, so the item is consistent when it is stored.
    const auto instalments = schedule_of(item.head);
    ASSERT_EQ(instalments.size(), 1u);
    item.head[DBPA::instalments[0]]
        .set(DBPA::Instalment::due, instalments[0].due)
        .set(DBPA::Instalment::amount, instalments[0].amount);
    ASSERT_GT(add_card(item), 0);
    take_out(DBPA::code);
    // Changes one cell and imports at once. The file isn't written anew between the calls, so each
    // one meets the cells that earlier calls have changed.
    const auto change = [&](const char* column, const char* value) {
        edit([&](std::string& text) { put_cell(text, 1, column, value); });
        return take_in(DBPA::code);
    };
    // A cell that has nothing to do with amounts or days brings no warning.
    EXPECT_NE(
        change("PATR \\ Tracciabilità", "Z1").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    // The taxable amount is 1000 now, and the instalment in the sheet is still that of 100. Both
    // are kept as they were typed, with a warning; it ends when the instalment is given the same
    // amount.
    EXPECT_NE(
        change("PAII \\ Imponibile", "1000").find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(change("Importo", "1000").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    // Another date of the document calls for another due day, while the sheet still has the former
    // one.
    EXPECT_NE(change("PADD \\ Data documento", "150226").find("importate: 1, Errori: 0, Warning: 1"),
        std::string::npos);
    change("Importo", "");
    // With day and amount of the instalment both empty, they follow from the terms again. One
    // instalment of 1000 results, the amount that was typed before.
    EXPECT_NE(change("Scadenza", "").find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    const auto stored = find_record(DBPA::by_document(bar, "26", "88"));
    ASSERT_EQ(schedule_of(stored).size(), 1u);
    EXPECT_EQ(schedule_of(stored)[0].amount.euro, 1000);
}

// A box holds twelve pieces when the row is written, and ten by now.
TEST_F(ByHand, boxes_that_were_changed_take_their_pieces_with_them)
{
    // Sets how many pieces a box has on the article's card. Rows that were written earlier keep
    // the pieces of their own day.
    const auto boxes_of = [](int pieces) {
        auto article = find_record(DBMG::by_code("TAZ"));
        article.set(DBMG::second_unit, "SC").set(DBMG::conversion, pieces);
        ASSERT_GE(store_record(article), 0);
    };
    boxes_of(12);
    Document invoice = draft("FT", 10, bar, {{"TAZ", 2}});
    // The quantity in pieces is emptied, so that the call below has to work it out: two boxes with
    // twelve pieces are 24.
    invoice.rows[0].set(DBRI::unit, "SC").set(DBRI::fiscal_quantity, 0);
    {
        DocumentTrade trade(invoice);
        scrivo_rigastato(trade, trade.row(0));
    }
    ASSERT_EQ(invoice.rows[0][DBRI::fiscal_quantity], 24);
    ASSERT_GE(total_document(invoice), 0);
    invoice = saved(std::move(invoice));
    take_out(DBDF::code);
    boxes_of(10);
    // Three boxes at the row's own twelve pieces are 36. With the ten that the card has by now it
    // would be 30.
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << contents_of(log_here(".msg"));
    const auto stored = all(DBRI::by_head(invoice.number()));
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0][DBRI::fiscal_quantity], 36);
    // The document's total has to follow the new quantity as well.
    EXPECT_EQ(find_record(DBDF::by_internal_number(invoice.number()))[DBDF::total].euro,
        stored[0][DBRI::quantity].at(stored[0][DBRI::price_with_vat]).euro);
    // The sheet still holds the former pieces. Taken in once more it must neither change them back
    // nor multiply them again.
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said;
    take_out(DBDF::code);
    edit([](std::string& text) {  // its row is copied below
        const std::size_t row = text.find("\r2\t");
        // Keeps the row as it is, then turns the line in the text into row 2 with one box and puts
        // the kept one in front. The card thus gets three boxes and one box.
        const std::string before = text.substr(row, text.find('\r', row + 1) - row);
        put_cell(text, 2, "Riga", "2");
        put_cell(text, 2, "RIQT \\ Quantità", "1");
        text.insert(row, before);
    });
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << contents_of(log_here(".msg"));
    const auto both = all(DBRI::by_head(invoice.number()));
    ASSERT_EQ(both.size(), 2u);
    EXPECT_EQ(both[0][DBRI::fiscal_quantity], 36);
    // The copied row follows the same twelve pieces as its original, so its single box holds
    // twelve.
    EXPECT_EQ(both[1][DBRI::fiscal_quantity], 12);

    boxes_of(12);
    const Dec before = on_hand("TAZ");
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(1)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    load.rows.emplace_back().set(DBRM::article, "TAZ").set(DBRM::unit, "SC");
    // The same rule for a movement: five boxes were loaded as 60 pieces.
    load.rows[0].set(DBRM::quantity, rules::RowQuantity(5)).set(DBRM::fiscal_quantity, 60);
    ASSERT_GT(add_card(load), 0);
    boxes_of(10);
    take_out(DBMV::code);
    // Six boxes at twelve pieces are 72, and the stock must grow by that and not by 60 or 66.
    edit([](std::string& text) { replace_all(text, "\tSC\t5(,0*)?\t", "\tSC\t6\t"); });
    said = take_in(DBMV::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said;
    EXPECT_EQ(on_hand("TAZ"), before + 72);
}

TEST_F(ByHand, another_customer_brings_what_his_card_says_but_for_what_the_file_has_changed)
{
    const Document invoice = saved(draft("FT", 10, bar, {{"MAC", 2}}));
    take_out(DBDF::code);
    // The customer's code changes, while name, VAT number and the rest in the sheet are still
    // those of the former one. The address is typed as well, so it differs from what was exported.
    edit([](std::string& text) {
        replace_all(text, "\tC00001(?=\t)", "\tC00003");
        put_cell(text, 1, "DFIN \\ Indirizzo", "Via Nuova 1");
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    const auto came = find_record(DBDF::by_internal_number(invoice.number()));
    const auto customer = find_record(DBCF::by_code("C00003"));
    EXPECT_EQ(came[DBDF::party], "C00003");
    // Cells that nobody has touched follow the new customer's card; the address that was typed
    // stays.
    EXPECT_EQ(came[DBDF::vat_number], customer[DBCF::CFPI]);
    EXPECT_EQ(came[DBDF::name], customer[DBCF::CFDE]);
    EXPECT_EQ(came[DBDF::address], "Via Nuova 1");

    // The same sheet once more, in which something else has been mended.
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    const auto again = find_record(DBDF::by_internal_number(invoice.number()));
    EXPECT_EQ(
        again[DBDF::name] + ' ' + again[DBDF::vat_number], customer[DBCF::CFDE] + ' ' + customer[DBCF::CFPI]);
}

// The desk locks them, too: the invoice's entry, its open item and the customer's paper say the same.
TEST_F(ByHand, invoices_keep_what_the_books_have_of_them)
{
    const Document invoice = confirmed(draft("FT", 10, bar, {{"MAC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // Each line names a cell that the entry, the open item or the printed invoice depends on, in
    // the head as well as in the row.
    const struct {
        int line;
        const char* column;
        const char* value;
    } cells[] = {{1, "DFCC \\ Cliente", "C00002"}, {1, "DFDT \\ Data", "050326"},
        {1, "DFPG \\ Pagamento", "BB"}, {1, "DFTX \\ Tipo", "DT"}, {1, "DFVA \\ Valuta", "US"},
        {1, "RITF \\ Totale", "1000"}, {2, "RIQT \\ Quantità", "3"}, {2, "RICA \\ Articolo", "ZUC"},
        {2, "RIPU \\ Prezzo", "1"}, {2, "RIMA \\ Maggiorazione %", "5"}};
    for (const auto& cell : cells) {
        // Starts from the exported text each time, so one round tries a single cell.
        edit([&](std::string& text) {
            text = exported;
            put_cell(text, cell.line, cell.column, cell.value);
        });
        const std::string said = take_in(DBDF::code);
        // The change is turned down with a warning and isn't an error. The sheet mustn't be called
        // equal either, or the person would think that the change was taken.
        EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << cell.column << said;
        EXPECT_EQ(said.find("uguali al file"), said.npos) << said;
        const std::string warnings = contents_of(log_here(".msg"));
        EXPECT_NE(warnings.find("Fattura 1 · Bar Aurora"), said.npos) << warnings;
        EXPECT_NE(warnings.find(cell.column), said.npos) << warnings;
        // The next round must find its own warning and not this one.
        std::filesystem::remove(std::filesystem::path(log_here(".msg")));
        Document stored;
        ASSERT_GE(read_card(invoice.number(), stored), 0);
        // Compared byte for byte, so a change in any field would show, not just one in the cell
        // that was tried.
        EXPECT_TRUE(std::ranges::equal(stored.head.bytes(), invoice.head.bytes())) << cell.column;
        EXPECT_TRUE(std::ranges::equal(stored.rows[0].bytes(), invoice.rows[0].bytes())) << cell.column;
    }
    // Two changes in one card: a copy of its last row, which the books forbid, and an address,
    // which they don't mind.
    edit([&](std::string& text) {  // a row copied below, and an address that was wrong
        text = exported + exported.substr(exported.rfind("\r2\t") + 1);
        put_cell(text, 1, "DFIN \\ Indirizzo", "Via Nuova 1");
    });
    const std::string said = take_in(DBDF::code);
    // The card counts as imported because of the address, and the warning is for the row that was
    // left out.
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 1"), said.npos) << said;
    Document stored;
    ASSERT_GE(read_card(invoice.number(), stored), 0);
    EXPECT_EQ(stored.rows.size(), 1u);
    EXPECT_EQ(stored.head[DBDF::address], "Via Nuova 1");
}

TEST_F(ByHand, delivery_notes_keep_what_their_invoice_says)
{
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 2}}));
    // Tries the same change of customer each time and compares what becomes of it. The sheet is
    // written anew, since the note has changed between the calls.
    const auto expect_customer = [&](const char* outcome, std::string_view customer) {
        take_out(DBDF::code);
        edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C00002"); });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(error_log());
        EXPECT_EQ(find_record(DBDF::by_internal_number(note.number()))[DBDF::party], customer);
    };
    // A note that names its invoice must keep the customer whom that invoice has. Once the number
    // is back to 0 the same change is accepted.
    change(DBDF::by_internal_number(note.number()), [](auto& head) { head.set(DBDF::invoice_number, 5); });
    expect_customer("importate: 0, Errori: 0, Warning: 1", bar);
    change(DBDF::by_internal_number(note.number()), [](auto& head) { head.set(DBDF::invoice_number, 0); });
    expect_customer("importate: 1, Errori: 0, Warning: 0", hotel);
}

TEST_F(ByHand, fees_that_were_remitted_stay)
{
    Record<DBPE::Stored> payee;
    payee.set(DBPE::PECD, "P00010").set(DBPE::PECO, "Bianchi").set(DBPE::PECR, "PROF");
    ASSERT_GT(store_record(payee, 0), 0);
    WholeCard<DBPM::Stored, DBRE::Stored> fee;
    fee.head.set(DBPM::type, lpmt::fee).set(DBPM::payee, "P00010").set(DBPM::gross, euro(1000));
    // The fee starts at 1000 and belongs to no remittance.
    ASSERT_GT(add_card(fee), 0);
    for (const auto& [remittance, outcome] :
        {std::pair(0, "importate: 1, Errori: 0"), std::pair(9, "importate: 0, Errori: 1")}) {
        // The first round has no remittance and takes the 500. In the second the fee belongs to
        // remittance 9, so the 509 that is tried is refused and the 500 of the first round stays.
        change(DBPM::by_number(fee.number()), [&](auto& head) { head.set(DBPM::remittance, remittance); });
        take_out(DBPM::code);
        edit([&](std::string& text) {
            put_cell(text, 1, "PMCO \\ Compenso", std::to_string(500 + remittance));
        });
        const std::string said = take_in(DBPM::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(error_log());
        EXPECT_EQ(find_record(DBPM::by_number(fee.number()))[DBPM::gross].euro, 500);
    }
    // The log must give the reason, as nothing in the sheet itself looks wrong.
    EXPECT_NE(contents_of(error_log()).find("già in un versamento"), std::string::npos);
}

TEST_F(ByHand, movements_count_in_the_year_of_their_new_day)
{
    // Opens 2025 as the previous year beside the current one, so that a movement can be moved
    // between them.
    change_settings([](auto status) { status.set(SYST::previous_year_open); });
    auto company = record_by_id<TBUT::Stored>(1);
    company.set(TBUT::UTIP, Kt2ToDate(2025, 1, 1)).set(TBUT::UTFP, Kt2ToDate(2025, 12, 31));
    ASSERT_GE(store_record(company), 0);
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    load.rows.emplace_back().set(DBRM::article, "TAZ").set(DBRM::unit, "CF");
    load.rows[0].set(DBRM::quantity, rules::RowQuantity(5)).set(DBRM::fiscal_quantity, 5);
    ASSERT_GT(add_card(load), 0);
    // The first day, 10 December 2025, moves the load into the previous year, and the second, 6
    // March 2026, brings it back.
    for (const auto& [day, is_earlier] : {std::pair("101225", true), std::pair("060326", false)}) {
        take_out(DBMV::code);
        edit([&](std::string& text) {
            // Cuts everything between the first head and the last one, so put_cell, which changes
            // the first head, meets the load that was just added.
            text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
            put_cell(text, 1, "MVDT \\ Data", day);
        });
        const std::string said = take_in(DBMV::code);
        EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
        EXPECT_EQ(find_record(DBMV::by_number(load.number()))[DBMV::previous_year], is_earlier);
        // The pieces have to leave the totals of one year and enter those of the other. A flag
        // changed without the totals would be found here.
        EXPECT_EQ(verifica_giacenze({}), 0) << day;
    }
}

// What the card of a movement refuses, no sheet brings either.
TEST_F(ByHand, movements_are_refused_as_at_the_desk)
{
    take_out(DBMV::code);
    const std::string exported = contents_of(file);
    // The last column is a word that the log must contain, so that the person learns which rule
    // was broken.
    const struct {
        int line;
        const char* column;
        const char* value;
        const char* words;
    } cells[] = {{1, "MVCS \\ Causale", "RESF", "causale"}, {2, "RMCA \\ Articolo", "BAR", "kit"},
        {2, "RMCA \\ Articolo", "", "manca il suo codice"}, {1, "MVDT \\ Data", "", "data"},
        {1, "MVCS \\ Causale", "", "causale"}};
    const Dec before = on_hand("TAZ");
    for (const auto& cell : cells) {
        // One wrong cell at a time in an otherwise unchanged text. The file may hold further
        // movements, and these mustn't add errors of their own.
        edit([&](std::string& text) {
            text = exported;
            put_cell(text, cell.line, cell.column, cell.value);
        });
        const std::string said = take_in(DBMV::code);
        EXPECT_NE(said.find("importate: 0, Errori: 1"), said.npos) << cell.column << said;
        EXPECT_NE(contents_of(error_log()).find(cell.words), said.npos) << contents_of(error_log());
        std::filesystem::remove(std::filesystem::path(error_log()));
    }
    // None of the refused changes may have touched the stock.
    EXPECT_EQ(on_hand("TAZ"), before);
}

TEST_F(ByHand, movements_whose_rows_were_all_taken_out_move_nothing)
{
    const Dec before = on_hand("MAC");
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    // Two rows of the same article, twelve pieces together, as the last movement in the file.
    for (const int pieces : {10, 2}) {
        load.rows.emplace_back().set(DBRM::article, "MAC").set(DBRM::unit, "PZ");
        load.rows.back()
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, Dec(pieces));
    }
    ASSERT_GT(add_card(load), 0);
    take_out(DBMV::code);
    // Cuts from the first row behind the last head to the end of the text. The head stays without
    // rows and is still a valid card.
    edit([](std::string& text) { text.erase(text.find("\r2\t", text.rfind("\r1\t")) + 1); });
    const std::string said = take_in(DBMV::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    // Both rows have to be given back, all twelve pieces of them.
    EXPECT_EQ(on_hand("MAC"), before);
}

TEST_F(ByHand, orders_keep_the_rows_that_were_delivered)
{
    const std::int32_t order = confirmed_order<Selling>(bar, {{"ZUC", 3}, {"TAZ", 5}}).number();
    Document note = draft("DT", 11, bar, {{"ZUC", 3}});
    // Ties the delivered row to the first row of the order, so that all three pieces ordered there
    // count as delivered.
    note.rows[0].set(DBRI::order, order).set(DBRI::order_row, 1);
    confirmed(std::move(note));
    take_out(DBOR::code);
    edit([&](std::string& text) {  // the others stay out
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        // One piece is less than the three that were delivered, so the change is turned down with
        // a warning and the order keeps its three.
        put_cell(text, 2, "ROQT \\ Quantità", "1");
    });
    std::string said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order)).at(0)[Selling::ordered].typed(), 3);
    // Takes the delivered row out of the sheet and leaves the other one. The order must still have
    // both, since a delivery refers to the first.
    edit([](std::string& text) {
        text.erase(text.find("\r2\t") + 1, text.rfind("\r2\t") - text.find("\r2\t"));
    });
    said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0, Warning: 1"), said.npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order)).size(), 2);
}

TEST_F(ByHand, rows_of_one_article_stay_apart_where_each_reading_counts_a_piece)
{
    // With barcodes, reading an article again may add a piece to its row. In a sheet two lines are
    // two rows, even of one article.
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    Document note = saved(draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 5}}));
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
    load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    // The load has the same two articles as the note, so one loop can try both archives with the
    // same edit.
    for (const auto& [article, pieces] : {std::pair("MAC", 10), std::pair("ZUC", 5)}) {
        load.rows.emplace_back().set(DBRM::article, article).set(DBRM::unit, "PZ");
        load.rows.back()
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, Dec(pieces));
    }
    ASSERT_GT(add_card(load), 0);
    for (const Code archive : {DBDF::code, DBMV::code}) {
        take_out(archive);
        edit([](std::string& text) {  // of the last card
            // The last ZUC in the text becomes MAC. Both codes have three letters, so the cell can
            // be replaced in place.
            const std::size_t sugar = text.rfind("\tZUC\t");
            text.replace(sugar + 1, 3, "MAC");
        });
        const std::string said = take_in(archive);
        EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    }
    ASSERT_GE(read_card(note.number(), note), 0);
    ASSERT_EQ(note.rows.size(), 2u);
    // Two rows with 2 and 5 pieces, not one with 7; the same holds for the 10 and 5 of the
    // movement.
    EXPECT_EQ(note.rows[0][DBRI::fiscal_quantity], 2);
    EXPECT_EQ(note.rows[1][DBRI::fiscal_quantity], 5);
    ASSERT_GE(read_card(load.number(), load), 0);
    ASSERT_EQ(load.rows.size(), 2u);
    EXPECT_EQ(load.rows[0][DBRM::fiscal_quantity], 10);
    EXPECT_EQ(load.rows[1][DBRM::fiscal_quantity], 5);
}

TEST_F(ByHand, lots_follow_the_goods_of_a_load)
{
    // Lots are asked for on loads from 1 March on, and the article is one that has them.
    change_settings([](auto status) { status.set(SYST::lots_on_loads, true).set(SYST::LGID, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    // Stores a movement with one row for each list of lots, then assigns them. The row's quantity
    // is the sum of its lots, so both agree when the card is written.
    const auto load = [&](const std::vector<Lots>& lots) {
        WholeCard<DBMV::Stored, DBRM::Stored> movement;
        movement.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        movement.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        std::vector<RowWithLots> rows;
        for (const Lots& of_row : lots) {
            const Dec pieces = quantity_of(of_row);
            movement.rows.emplace_back().set(DBRM::article, "MAC").set(DBRM::unit, "PZ");
            movement.rows.back()
                .set(DBRM::quantity, rules::RowQuantity(pieces))
                .set(DBRM::fiscal_quantity, pieces);
            rows.push_back({static_cast<int>(rows.size()) + 1, "MAC", of_row});
        }
        EXPECT_GT(add_card(movement), 0);
        EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_number(movement.number())), rows), 0);
        return movement.number();
    };
    // Puts row, lot and quantity into one text, ordered by row, so that an expectation reads like
    // 1 A1 9 2 B1 4.
    const auto lots_of = [](std::int32_t movement) {
        std::map<int, Lots> lots;
        EXPECT_GE(lotti2dds(movement, lots), 0);
        std::string words;
        for (const auto& [row, of_row] : lots)
            for (const LotEntry& lot : of_row)
                words += std::to_string(row) + ' ' + lot.code + ' ' + lot.quantity.at(0).text() + ' ';
        return words;
    };
    // Leaves the movement that was added last as the only card, which is the one that put_cell
    // then changes.
    const auto only_last = [](std::string& text) {
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
    };
    const auto expect = [&](const char* outcome) {
        const std::string said = take_in(DBMV::code);
        EXPECT_NE(said.find(outcome), said.npos)
            << said << contents_of(log_here(".msg")) << contents_of(error_log());
    };
    const std::int32_t one = load({{{0, "A1", 20}}, {{0, "B1", 4}}});
    // First the file has no lines of lots and the quantity falls from 20 to 7, then it has them
    // and says 9. In both cases the row has a single lot, so the lot can simply take the row's new
    // quantity.
    for (const bool with_lots : {false, true}) {
        ASSERT_GT(
            do_export({.archive = &archive(DBMV::code), .names = true, .all = true, .lots = with_lots}, file),
            0);
        edit([&](std::string& text) {
            only_last(text);
            put_cell(text, 2, "RMQT \\ Quantità", with_lots ? "9" : "7");
        });
        expect("importate: 1, Errori: 0, Warning: 0");
        EXPECT_EQ(lots_of(one), with_lots ? "1 A1 9 2 B1 4 " : "1 A1 7 2 B1 4 ");
        // In the second round the sheet's lines of lots still have the old quantity. Coming again,
        // they mustn't undo the change.
        expect("importate: 0, Errori: 0, Warning: 0");
    }
    EXPECT_EQ(find_record(DBLO::by_article("MAC", "A1"))[DBLO::on_hand], 9);
    take_out(DBMV::code);
    // A copy of the card with another day is a new movement. Its file says nothing of lots, so it
    // takes those of the original, and the warning asks the person to look at them.
    edit([&](std::string& text) {
        only_last(text);
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "050326", "060326");
        text += copy;
    });
    expect("importate: 1, Errori: 0, Warning: 1");
    EXPECT_NE(contents_of(log_here(".msg")).find("hanno preso il lotto"), std::string::npos);
    EXPECT_EQ(lots_of(all(DBMV::by_number()).back()[DBMV::number]), "1 A1 9 2 B1 4 ");
    // Removes the copy from the text and then the first row of the original. What was row 2
    // becomes row 1, and its lot has to move along with the goods.
    edit([&](std::string& text) {  // the first row is taken out of the original
        text.erase(text.rfind("\r1\t") + 1);
        text.erase(text.find("\r2\t") + 1, text.rfind("\r2\t") - text.find("\r2\t"));
    });
    expect("importate: 1, Errori: 0, Warning: 0");
    EXPECT_EQ(lots_of(one), "1 B1 4 ");

    // Six pieces in two lots. When the row says five, nobody can tell which lot has one less, so
    // both stay at 3 and a warning reports the difference.
    const std::int32_t several = load({{{0, "C1", 3}, {0, "C2", 3}}});
    take_out(DBMV::code);
    edit([&](std::string& text) {
        only_last(text);
        put_cell(text, 2, "RMQT \\ Quantità", "5");
    });
    expect("importate: 1, Errori: 0, Warning: 1");
    EXPECT_NE(contents_of(log_here(".msg")).find("I lotti non corrispondono"), std::string::npos);
    EXPECT_EQ(lots_of(several), "1 C1 3 1 C2 3 ");

    // A serial number stands for one piece. Raising the row to three mustn't give number S1 three
    // pieces; it keeps its one.
    change_settings([](auto status) { status.set(SYST::lots_in_documents, SYST::serial_numbers); });
    const std::int32_t machine = load({{{0, "S1", 1}}});
    take_out(DBMV::code);
    edit([&](std::string& text) {
        only_last(text);
        put_cell(text, 2, "RMQT \\ Quantità", "3");
    });
    expect("importate: 1, Errori: 0, Warning: 1");
    EXPECT_EQ(lots_of(machine), "1 S1 1 ") << "the other two have numbers of their own";
}

// They are counted by the rows of its movement, which has no lines of text.
TEST_F(ByHand, lots_follow_the_goods_of_a_document)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads, true).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Document note = draft("DT", 10, bar, {{"ZUC", 1}, {"MAC", 2}});
    // A line of text goes in front of the goods. The document then has text, sugar and machine,
    // the movement just sugar and machine.
    Record<DBRI::Stored> text;
    text.set(DBRI::article, "#").set(DBRI::description, "Come d'accordo").set(DBRI::article_id, -1);
    note.rows.insert(note.rows.begin(), text);
    note = saved(std::move(note));
    const auto movement = find_record(DBMV::by_document(note.number()));
    // The machine is row 2 of the movement, though it is the third line of the document.
    const RowWithLots row {2, "MAC", {{0, "S1", 2}}};
    ASSERT_GE(manage_mv2lotti(movement, {&row, 1}), 0);
    take_out(DBDF::code);
    edit([](std::string& sheet) {  // the sugar stays here, and a third machine leaves
        // Finds the whole line around the sugar, from behind the previous carriage return up to
        // its own. Without the sugar the machine is the movement's first row.
        const std::size_t sugar = sheet.find("\tZUC\t");
        const std::size_t begin = sheet.rfind('\r', sugar) + 1;
        sheet.erase(begin, sheet.find('\r', sugar) + 1 - begin);
        replace_all(sheet, "\tPZ\t2(,0*)?\t", "\tPZ\t3\t");
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos)
        << said << contents_of(log_here(".msg"));
    std::map<int, Lots> lots;
    ASSERT_GE(lotti2dds(find_record(DBMV::by_document(note.number())).id, lots), 0);
    ASSERT_EQ(lots.size(), 1u);
    // The lot must have followed from row 2 to row 1 and taken the new quantity of 3.
    ASSERT_EQ(lots[1].size(), 1u);
    EXPECT_EQ(lots[1][0].quantity, 3);

    change_settings([](auto status) { status.set(SYST::checks_lot_expiry); });
    // The lot expires on 10 March, the day of the note. Moving the note to the 11th makes it a
    // delivery of expired goods, which is refused.
    change(DBLO::by_article("MAC", "S1"), [](auto& lot) { lot.set(DBLO::expires, march(10)); });
    take_out(DBDF::code);
    edit([](std::string& sheet) { replace_all(sheet, "\t100326\t", "\t110326\t"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("scaduto"), std::string::npos) << contents_of(error_log());

    take_out(DBDF::code);
    edit([](std::string& sheet) {  // another day's note: nobody knows yet which machines leave
        std::string copy = sheet.substr(sheet.rfind("\r1\t") + 1);
        replace_all(copy, "\t100326\t", "\t110326\t");
        sheet += copy;
    });
    // The copied note has no lots yet and says so. Its warning counts the rows of the document,
    // where the text is 1 and the machine 2.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("Riga 2: MAC"), std::string::npos)
        << contents_of(log_here(".msg"));
}

TEST_F(ByHand, another_type_makes_a_document_of_its_kind)
{
    Document note = saved(draft("DT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // The draft turns from a delivery note into an invoice. Whatever depends on the type, such as
    // the reason, has to be that of an invoice; a fresh draft gives the value to compare with.
    edit([](std::string& text) { put_cell(text, 1, "DFTX \\ Tipo", "FT"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    ASSERT_GE(read_card(note.number(), note), 0);
    EXPECT_EQ(kind_of(note.head), rules::DocumentKind::invoice);
    EXPECT_EQ(note.head[DBDF::reason], draft("FT", 10, bar, {{"ZUC", 2}}).head[DBDF::reason]);
    // Confirming shows that the result works as an invoice: it leaves one open item for the
    // customer.
    ASSERT_EQ(confirm(note), newly_confirmed);
    EXPECT_EQ(all(DBPA::by_document(bar)).size(), 1u);

    take_out(DBDF::code);
    // The copy is made of the invoice that was just confirmed, and its type becomes that of a
    // credit note.
    edit([](std::string& text) {  // its lines are copied below, for what comes back
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "\tFT\t", "\tNC\t");
        text += copy;  // whatever its number says
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    Document credit;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], credit), 0);
    EXPECT_EQ(kind_of(credit.head), rules::DocumentKind::credit_note);
    EXPECT_EQ(credit.head[DBDF::reason], draft("NC", 10, bar, {{"ZUC", 2}}).head[DBDF::reason]);
    // The copy's lines come a second time and must be known as the credit note that they have
    // already made.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
}

// The same sheet may come again, and once more when something else in it has been mended.
TEST_F(ByHand, another_article_is_sold_at_its_own_price_and_vat)
{
    auto sugar = find_record(DBMG::by_code("ZUC"));
    // Gives the sugar another VAT code than the machine has, so that a code left over from the
    // sugar would show.
    sugar.set(DBMG::vat_code, "10");
    ASSERT_GE(store_record(sugar), 0);
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    // A draft that was written with the other article from the start is the measure for the row
    // that the import changes.
    const Document afresh = draft("FT", 10, bar, {{"MAC", 2}});
    take_out(DBDF::code);
    const auto expect_machines = [&](int quantity) {
        const auto row = all(DBRI::by_head(invoice.number())).at(0);
        // These fields come from the article. The sheet still has the sugar's values in them, and
        // since nobody has touched those cells, they must give way.
        for (const Field& field : std::initializer_list<Field> {
                 DBRI::article, DBRI::description, DBRI::unit, DBRI::price, DBRI::vat_code, DBRI::vat_rate})
            EXPECT_TRUE(field.is_same(row.bytes(), afresh.rows[0].bytes())) << code_text(field.id);
        EXPECT_EQ(row[DBRI::quantity].typed(), quantity);
    };
    edit([](std::string& text) { put_cell(text, 2, "RICA \\ Articolo", "MAC"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    expect_machines(2);
    // The sheet contradicts the stored row in all those cells now, but it is the same sheet as
    // before, so nothing is to be done.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    // One more edit makes the card change again. The sugar's old cells mustn't come in along with
    // the new quantity.
    edit([](std::string& text) { put_cell(text, 2, "RIQT \\ Quantità", "3"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    expect_machines(3);

    take_out(DBDF::code);  // another sheet: what the first one had left is typed into this one
    // In a sheet written after the change, 10 is a value that somebody has typed. The same figure
    // that was ignored as a leftover above has to count here.
    edit([](std::string& text) { put_cell(text, 2, "RICI \\ IVA", "10"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(invoice.number())).at(0)[DBRI::vat_code], "10");

    confirmed_order<Selling>(bar, {{"ZUC", 3}});
    take_out(DBOR::code);
    // An order's row takes VAT code and price from the new article in the same way, and the second
    // import finds nothing to change.
    edit([](std::string& text) {
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        put_cell(text, 2, "ROCA \\ Articolo", "MAC");
    });
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_NE(take_in(DBOR::code).find("importate: 0, Errori: 0"), std::string::npos);
    const auto order = all(DBOR::by_internal_number()).back();
    const auto ordered = all(DBRO::by_head(order[DBOR::internal_number])).at(0);
    EXPECT_EQ(ordered[DBRO::vat_code], afresh.rows[0][DBRI::vat_code]);
    EXPECT_EQ(ordered[DBRO::price].euro, afresh.rows[0][DBRI::price].euro);
}

// At the desk the save asks about it.
TEST_F(EntriesByHand, of_a_payee_that_were_copied_say_that_her_fee_is_missing)
{
    auto payee = find_record(DBCF::by_code("F00004"));
    payee.set(DBCF::CFPE, true).set(DBCF::CFPX, "P1");
    ASSERT_GE(store_record(payee), 0);
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    // The supplier is marked as a payee and the entry as one that concerns her credit, which calls
    // for a fee beside it.
    entry.head.set(DBPN::document, "78").set(DBPN::payee_in_credit);
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) {
        // Copies the lines of the invoice, whose head has kind 3, and gives the copy another
        // document number so that it counts as an invoice of its own.
        std::string copy = text.substr(text.find("\r3\t") + 1);
        replace_all(copy, "\t78\t", "\t79\t");
        text += copy;
    });
    const std::string said = take_in(DBPN::code);
    // The entry itself comes in; the fee can't be made from the sheet, so the warning names what
    // is left to do.
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 1"), said.npos)
        << said << contents_of(error_log());
    EXPECT_NE(contents_of(log_here(".msg")).find("percipiente"), std::string::npos);
}

TEST_F(EntriesByHand, are_owed_with_the_instalments_of_their_new_amount)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 1000, "22", 220, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    edit([](std::string& text) {
        // The edit leaves the line with the instalment untouched, so the file says 1100 and 242 in
        // its rows and still 1220 as the amount due.
        const std::size_t rows = text.find("\r4\t");  // the instalment stands before them
        std::string changed = text.substr(rows);
        replace_all(changed, "\t1000(,0*)?(?=\t)", "\t1100");
        replace_all(changed, "\t220(,0*)?(?=\t)", "\t242");
        replace_all(changed, "\t1220(,0*)?(?=\t)", "\t1342");
        text = text.substr(0, rows) + changed;
    });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos)
        << said << contents_of(log_here(".msg"));
    const auto item = find_record(DBPA::by_document("F00004", "26", "78"));
    // 1100 and 242 make 1342. The single instalment has to follow, or the open item would be owed
    // with one amount and scheduled with another.
    EXPECT_EQ(item[DBPA::balance].euro, 1342);
    ASSERT_EQ(schedule_of(item).size(), 1u);
    EXPECT_EQ(schedule_of(item)[0].amount.euro, 1342);
}

// The desk works the VAT out anew as well.
TEST_F(EntriesByHand, whose_rate_alone_was_changed_owe_its_vat)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "79").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 800, "22", 176, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // Only the rate changes; the file still says 176 of VAT, which was 22 percent of 800.
    edit([](std::string& text) { replace_all(text, "\t22\t", "\t10\t"); });
    // The first import works out 80 from the new rate, and 880 in all. The second meets the same
    // old 176 in the sheet and mustn't take it back in.
    for (const char* outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBPN::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(log_here(".msg"));
        const auto item = find_record(DBPA::by_document("F00004", "26", "79"));
        EXPECT_EQ(item[DBPA::balance].euro, 880);
        EXPECT_EQ(schedule_of(item).at(0).amount.euro, 880);
        JournalEntry came;
        ASSERT_EQ(read_entry(entry.number(), came), 0);
        EXPECT_EQ(came.vat_rows.at(0).vat, 80);
        EXPECT_EQ(came.vat_rows[0].terms().rate, 10);
    }
}

// Its VAT follows the rate where nobody has typed it.
TEST_F(EntriesByHand, owe_the_vat_of_a_row_that_was_typed_below_the_others)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "79").set(DBPN::terms, "BB30");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 1000, "22", 220, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    const std::string exported = contents_of(file);
    // Reads the kind from the beginning of the last line. The search starts before the final
    // carriage return, which would otherwise be the one found.
    const int kind_of_rows
        = std::atoi(exported.substr(exported.rfind('\r', exported.size() - 2) + 1).c_str());
    edit([&](std::string& text) {
        // Account, taxable amount and VAT code are typed, the VAT itself is left empty. 10 percent
        // of 300 is 30, so 1220 and 330 make the 1550 that are owed.
        text += typed_line(text, kind_of_rows, {{"RNDA", "31.02.005"}, {"RNIM", "300"}, {"RNCI", "10"}});
    });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    EXPECT_EQ(find_record(DBPA::by_document("F00004", "26", "79"))[DBPA::balance].euro, 1550);
}

// After a restore they were typed by hand, and then their file is found. The order is the seed's.
TEST_F(ByHand, documents_that_were_typed_again_do_not_come_a_second_time)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed_order<Buying>(wholesaler, {{"ZUC", 1}});
    const std::pair<Code, const char*> numbers[]
        = {{DBDF::code, "DFNR \\ Numero"}, {DBOR::code, "ORNP \\ Numero"}, {DBAQ::code, "AQNP \\ Numero"}};
    for (const auto& [cards, number] : numbers) {
        take_out(cards);
        // Makes the text look as if it came from elsewhere, so the cards aren't recognised as
        // those that are stored here.
        edit([](std::string& text) { text = of_other(text); });
        // The card is new by its mark but has the number of one that is there. Storing it would
        // give two documents with one number.
        EXPECT_NE(take_in(cards).find("importate: 0, Errori: 1"), std::string::npos) << number;
        EXPECT_NE(contents_of(error_log()).find("con lo stesso numero"), std::string::npos);
        std::filesystem::remove(error_log());
        // With a number that nobody uses the same lines are accepted, so the number was the one
        // thing in their way.
        edit([&](std::string& text) { put_cell(text, 1, number, "77"); });
        EXPECT_NE(take_in(cards).find("importate: 1, Errori: 0"), std::string::npos) << number;
    }
}

TEST_F(ByHand, numbers_far_behind_the_last_one_come_with_a_warning)
{
    const Document last = confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    // The number is counted on from that of the last invoice.
    const auto number = [&](int behind) { return std::to_string(last.head[DBDF::number] + behind); };
    take_out(DBDF::code);
    for (const auto& [behind, outcome] : {std::pair(1, "importate: 1, Errori: 0, Warning: 0"),
             std::pair(4950, "importate: 1, Errori: 0, Warning: 1")}) {
        // Deletes the invoice that is there, so the same file brings a new one in each round.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
        // One further is simply the next number. 4950 further would leave a long gap behind it and
        // is probably a slip of the hand, but the card is taken.
        edit([&](std::string& text) { put_cell(text, 1, "DFNR \\ Numero", number(behind)); });
        EXPECT_NE(take_in(DBDF::code).find(outcome), std::string::npos);
    }
    EXPECT_NE(contents_of(log_here(".msg")).find("salta oltre"), std::string::npos);
}

TEST_F(ByHand, orders_of_years_ago_leave_the_numbers_of_the_previous_one)
{
    change_settings([](auto status) { status.set(SYST::previous_year_open); });
    auto company = record_by_id<TBUT::Stored>(1);
    company.set(TBUT::UTIP, Kt2ToDate(2025, 1, 1)).set(TBUT::UTFP, Kt2ToDate(2025, 12, 31));
    ASSERT_GE(store_record(company), 0);
    const std::string type = confirmed_order<Selling>(bar, {{"ZUC", 1}}).head[DBOR::type];
    // Reads the counter that the order's type keeps for the previous year.
    const auto last = [&] { return find_record(TBTD::by_code(type))[TBTD::TDu2]; };
    const std::int32_t before = last();
    take_out(DBOR::code);
    edit([](std::string& text) {
        put_cell(text, 1, "ORNP \\ Numero", "777");
        put_cell(text, 1, "ORDT \\ Data", "10/03/2023");
    });
    // The order that the sheet's first line describes is deleted, so that it comes in as a new
    // one.
    ASSERT_GE(ZRTDeleteArc(DBOR::code, 1), 0);
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    // An order of 2023 belongs neither to this year nor to the previous one, so its 777 leaves the
    // counter alone. With a day in 2025 the same number has to raise it.
    EXPECT_EQ(last(), before);
    edit([](std::string& text) { put_cell(text, 1, "ORDT \\ Data", "10/03/2025"); });
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(last(), 777);
}

TEST_F(ByHand, texts_that_are_too_long_are_cut_with_a_warning_and_codes_refused)
{
    saved(draft("DT", 11, hotel, {{"MAC", 1}}));
    take_out(DBDF::code);
    const std::string before = contents_of(file);
    // 200 letters don't fit into a description. What is cut off is lost, so the person is warned.
    edit([](std::string& text) { put_cell(text, 2, "RIDE \\ Descrizione", std::string(200, 'x')); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    // Starts from the original text again, so that the long description doesn't take part in the
    // next case.
    std::ofstream(file, std::ios::binary) << before;
    // One digit too many. Cut like a text, C000022 would become C00002, which is another customer,
    // so a code has to be refused.
    edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C000022"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
}

// Logs of what another installation has changed.
TEST_F(ByHand, changes_whose_code_was_mistyped_touch_no_other_card)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    // In the first case 778 shortened to two digits would be 77 and change a zone that nobody
    // meant. The last line names 77 itself and comes last, because it does change it.
    const struct {
        std::string line;
        const char* outcome;
    } cases[] = {
        {"#MOD\tTBZO\t0\r778\tLaghi\r", "importate: 0, Errori: 1"},
        {"#ADD\tTBZO\t0\r78\tZażółć\r", "importate: 0, Errori: 1"},
        {"#ADD\tTBZO\t0\r78\t" + std::string(50, 'x') + '\r', "importate: 1, Errori: 0, Warning: 1"},
        {"#MOD\tTBZO\t0\r77\tLaghi\r", "importate: 1, Errori: 0, Warning: 0"},
    };
    for (const auto& c : cases) {
        // Checked before each case, so a change by the one before it is caught at once.
        EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
        edit([&](std::string& text) { text = c.line; });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find(c.outcome), said.npos) << c.line << said;
    }
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Laghi");
}

TEST_F(ByHand, changes_come_from_whatever_a_spreadsheet_makes_of_their_log)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    // The log is tried with a tab, a semicolon and a comma between its cells.
    for (const char separator : {'\t', ';', ','}) {
        // The name holds quotes and ends with the separator's character code, such as 59 for the
        // semicolon. It differs in each round, so there is a change to import each time.
        const std::string name = std::string("\"Laghi\" ") + std::to_string(separator);
        edit([&](std::string& text) {
            // Quotes within a quoted cell are doubled, as spreadsheets write them. The empty cells
            // at the line's end are what a spreadsheet adds to fill up its columns.
            text = "#MOD;TBZO;0;;\n77;\"" + std::regex_replace(name, std::regex("\""), "\"\"") + "\";;\n";
            std::ranges::replace(text, ';', separator);
        });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << said;
        EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], name);
    }
}

// The zone 07, its agent 0012 and a barcode were numbers to the spreadsheet, which has put the comment in
// quotes.
TEST_F(ByHand, changes_keep_the_card_that_they_mean_when_their_codes_have_lost_zeros)
{
    ASSERT_GE(store_record(Record<DBAG::Stored>().set(DBAG::AGCD, "0012").set(DBAG::AGDE, "Neri"), 0), 0);
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "07").set(TBZO::ZODE, "Isole"), 0), 0);
    const std::string comment = "\"// Questo codice non c'è, ma forse un altro; se è quello scrivilo\"";
    // 7 and 12 have lost the zeros of 07 and 0012. The name Isole confirms that zone 07 is meant.
    // With Laghi the line could be about another zone, and 78 isn't known at all, so both are
    // refused.
    const struct {
        const char* line;
        const char* outcome;
    } cases[] = {
        {"7;Isole;12", "importate: 1, Errori: 0, Warning: 0"},
        {"7;Laghi;12", "importate: 0, Errori: 1, Warning: 0"},
        {"78;8,00123E+12;", "importate: 0, Errori: 1, Warning: 0"},
    };
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            // The comment contains a semicolon, which is why it stands in quotes. It has to be
            // passed over both before and behind the line that opens the log.
            text = comment + ";;\n#MOD;TBZO;0\n" + comment + ";;\n" + c.line + '\n';
        });
        const std::string said = take_in(TBZO::code);
        EXPECT_NE(said.find(c.outcome), said.npos) << c.line << said << contents_of(error_log());
        const auto zone = find_record(TBZO::by_code("07"));
        // Name and agent are compared together: the agent must have been found as 0012 and not
        // stored as 12.
        EXPECT_EQ(zone[TBZO::ZODE] + zone[TBZO::ZOag], "Isole0012") << c.line;
        // No zone may have been made under a shortened or unknown code.
        EXPECT_FALSE(has_record(TBZO::by_code("7")) || has_record(TBZO::by_code("78"))) << c.line;
    }
}

TEST_F(ByHand, changes_are_no_list_of_what_is_to_be_deleted)
{
    ASSERT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
    edit([](std::string& text) { text = "#MOD\tTBZO\t0\r77\tLaghi\r"; });
    // A log of changes names cards, too, but it doesn't ask for their deletion. The call has to
    // fail and leave the zone as it was.
    EXPECT_LT(do_import({.archive = &archive(DBCF::code), .does = TextImport::Does::remove}, file), 0);
    EXPECT_EQ(find_record(TBZO::by_code("77"))[TBZO::ZODE], "Isole");
}

TEST_F(ByHand, logs_of_the_exchange_name_whom_they_mean_whatever_has_saved_them)
{
    const Document note = saved(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Notes that the other side's code C00001 stands for the customer who is C00003 here.
    std::string known_there = std::string(bar);
    ASSERT_GE(note_code_there(
                  DBCF::code, find_record(DBCF::by_code("C00003")).id, std::as_bytes(std::span(known_there))),
        0);
    const std::string exported = contents_of(file);
    // The comment line says that the codes are those of the other side. A spreadsheet may pad it
    // with separators, change its line end or put a byte order mark in front of it.
    const struct {
        const char* comment;
        char separator;
        const char* line_end;
    } cases[] = {{"//CODES", '\t', "\r"}, {"//CODES", '\t', "\n"}, {"//CODES\t\t\t", '\t', "\r\n"},
        {"\xEF\xBB\xBF//CODES;;;", ';', "\r\n"}, {"//CODES,,", ',', "\n"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = std::string(c.comment) + c.line_end + saved_again(exported, c.separator, c.line_end);
        });
        const std::string said = take_in(DBDF::code);
        // Exactly one document, the one that came in: the former one was deleted before, and each
        // round deletes its own.
        ASSERT_EQ(documents_here(), 1) << c.comment << said << contents_of(error_log());
        const auto came = all(DBDF::by_internal_number())[0];
        // If the comment line weren't recognised, C00001 would be taken for the customer who has
        // this code here.
        EXPECT_EQ(came[DBDF::party], "C00003") << c.comment;
        ASSERT_GE(ZRTDeleteArc(DBDF::code, came[DBDF::internal_number]), 0);
    }
}

TEST_F(ByHand, lots_keep_their_day_and_quantity_as_people_write_them)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const Document note = saved(draft("DT", 10, bar, {{"MAC", 2}}));
    // Two pieces of lot S1 that expire on 1 March 2027.
    const RowWithLots row {1, "MAC", {{0, "S1", 2, 0, Kt2ToDate(2027, 3, 1)}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    ASSERT_GT(do_export({.archive = &archive(DBDF::code), .all = true, .lots = true}, file), 0);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    const std::string exported = contents_of(file);
    // The first three write the same quantity and day in ways that people and spreadsheets use;
    // 1032027 has lost its leading zero. The last two can't be read, a word for the quantity and a
    // day that February doesn't have.
    const struct {
        const char* quantity;
        const char* expires;
        bool is_known = true;
    } cases[] = {{"2", "1032027"}, {"2,00", "01/03/2027"}, {"2", "2027-03-01"}, {"due", "01032027", false},
        {"2", "31/02/2027", false}};
    for (const auto& c : cases) {
        // Each case has a lot of its own, S10, S11 and so on, so the day that is found below can't
        // be left over from an earlier one.
        const std::string lot = "S" + std::to_string(10 + (&c - cases));
        edit([&](std::string& text) {
            text = std::regex_replace(exported, std::regex("99\tMAC\tS1\t2\t1\t\t01032027"),
                "99\tMAC\t" + lot + '\t' + c.quantity + "\t1\t\t" + c.expires);
        });
        const std::string said = take_in(DBDF::code);
        // Where a value can't be read the whole document stays out, rather than coming in without
        // its lot.
        ASSERT_EQ(documents_here(), c.is_known) << c.quantity << c.expires << said;
        if (!c.is_known)
            continue;
        EXPECT_EQ(find_record(DBLO::by_article("MAC", lot))[DBLO::expires], Kt2ToDate(2027, 3, 1))
            << c.expires;
        ASSERT_GE(ZRTDeleteArc(DBDF::code, all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
    }
}

TEST_F(ByHand, cards_keep_what_their_file_has_no_column_for)
{
    confirmed(draft("DT", 10, bar, {{"MAC", 1}, {"TAZ", 5}, {"ZUC", 3}}));
    take_out(DBDF::code);
    // Holds the complete sheet as it should look after each step. The import gets some of its
    // columns, and a full export is compared with this text.
    std::string expected = contents_of(file);
    const std::string mark = "Contrassegno: lascialo com'è";
    // The cases leave out more and more of what identifies a row: first its number, then its
    // article as well. The last has no mark but the card's number, day and customer.
    const std::set<std::string> cases[] = {{mark, "Riga", "RICA", "RIDE"}, {mark, "RICA", "RIDE"},
        {mark, "RIDE"}, {"Numero interno", "DFDT", "DFCC", "RICA", "RIDE"}};
    for (const auto& columns : cases) {
        // A new name in each case gives the import one thing to change; everything that has no
        // column must stay.
        const std::string name = "Macinino " + std::to_string(&columns - cases);
        replace_all(expected, "Macin[^\t]*", name);
        edit([&](std::string& text) { text = only_columns(expected, columns); });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), said.npos) << said;
        take_out(DBDF::code);
        EXPECT_EQ(without_marks(contents_of(file)), without_marks(expected));
    }

    // Another article has its own price, and no quantity yet; a row that is gone leaves the others as they
    // were.
    edit([&](std::string& text) {
        text = only_columns(text, {mark, "RICA", "RIDE"});
        // Drops the machine's row and turns the sugar's row into one with a machine. There is no
        // column for quantities, so the warning is for the article that now has none.
        text.erase(text.find("2\tMAC"), text.find("2\tTAZ") - text.find("2\tMAC"));
        replace_all(text, "2\tZUC", "2\tMAC");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const auto rows = all(DBRI::by_head(1));
    ASSERT_EQ(rows.size(), 2);
    // The cups are the first row now and keep their price of 22,50 and their five pieces. The
    // other row gets 190, the price of the machine.
    EXPECT_EQ(rows[0][DBRI::price].euro, "22,50"_d);
    EXPECT_EQ(rows[0][DBRI::quantity].typed(), Dec(5));
    EXPECT_EQ(rows[1][DBRI::price].euro, 190);
}

TEST_F(ByHand, cards_whose_columns_tell_too_little_say_which_is_missing)
{
    confirmed(draft("DT", 10, bar, {{"MAC", 1}, {"TAZ", 5}, {"ZUC", 3}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    const std::string mark = "Contrassegno: lascialo com'è";
    const struct {
        std::set<std::string> columns;
        // The first case lacks the mark. The second has it, but knows its rows by their
        // description alone, and with one row gone it can't tell which of them is left.
        const char* missing;
    } cases[] = {{{"Numero interno", "Riga", "RICA", "RIDE"}, "Contrassegno: lascialo com'è"},
        {{mark, "RIDE"}, "Riga"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = only_columns(exported, c.columns);
            // Cuts the first row away, from behind its preceding carriage return up to the next
            // row.
            text.erase(
                text.find("\r2\t") + 1, text.find("\r2\t", text.find("\r2\t") + 1) - text.find("\r2\t"));
        });
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
        const std::string log = contents_of(error_log());
        EXPECT_NE(log.find(std::string("// Manca la colonna: ") + c.missing + '\r'), log.npos) << log;
        take_out(DBDF::code);
        // A refused card leaves no trace: the export is the same text as before, marks included.
        EXPECT_EQ(contents_of(file), exported);
    }
}

TEST_F(ByHand, new_cards_want_the_columns_that_nobody_types)
{
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 1}}));
    take_out(DBDF::code);
    // The note is deleted, so the import has to make a new card from what the sheet says.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Gives one column a name that the program doesn't know. take_in agrees to go on without it,
    // and the card is then refused with the column's real name in the log.
    edit([](std::string& text) { replace_all(text, "\tYmCD\t", "\tNota\t"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("// Manca la colonna: YmCD\r"), std::string::npos)
        << contents_of(error_log());
}

TEST_F(EntriesByHand, are_of_the_type_that_their_line_tells)
{
    JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
    entry.head.set(DBPN::document, "78");
    entry.party = "F00004";
    entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // Deleted, so that the type can't be taken from a stored entry.
    ASSERT_GE(ZRTDeleteArc(DBPN::code, entry.number()), 0);
    // The column with the type isn't recognised any more. The kind of the line has to tell that
    // this is an invoice.
    edit([](std::string& text) { replace_all(text, "\tTipo\t", "\tNon so\t"); });
    const std::string said = take_in(DBPN::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    EXPECT_EQ(all(DBPN::by_number()).back()[DBPN::type], DBPN::invoice);
}

TEST_F(ByHand, goods_leave_once_with_documents_and_movements)
{
    const Dec before = on_hand("MAC");
    const Document note = confirmed(draft("DT", 10, bar, {{"MAC", 2}}));
    take_out(DBMV::code);
    // The movements are set aside under another name, because the next export writes the shared
    // file anew.
    const FileSpec movements = scratch / "movimenti.txt";
    std::filesystem::rename(file, movements);
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Deleting the note has brought its goods back, so the imports start from the full stock.
    ASSERT_EQ(on_hand("MAC"), before);
    // The document comes first and takes two pieces out. The file of movements describes the same
    // goods and mustn't take them a second time.
    take_in(DBDF::code);
    take_in(DBMV::code, movements);
    EXPECT_EQ(on_hand("MAC"), before - 2);
}

TEST_F(ByHand, documents_that_were_purged_find_the_goods_that_they_have_moved)
{
    // How much of the first row of order 1 has been delivered.
    const auto delivered = [] { return all(DBRO::by_head(1)).at(0)[DBRO::evaded].typed(); };
    for (const bool is_changed : {false, true}) {
        SCOPED_TRACE(is_changed);
        const Dec sugar = on_hand("ZUC");
        const Dec cups = on_hand("TAZ");
        const Dec before = delivered();
        Document invoice = draft("FT", 11, bar, {{"ZUC", 4}, {"TAZ", 5}});
        // The five cups are delivered against the order, so the import also has to count them
        // there just once.
        invoice.rows[1].set(DBRI::order, 1).set(DBRI::order_row, 1);
        invoice = confirmed(invoice);
        take_out(DBDF::code);
        // Purging takes the document away and leaves its movement, which is remembered here to be
        // compared later.
        const std::int32_t movement = find_record(DBMV::by_document(invoice.number())).id;
        ASSERT_GE(purge_document(invoice.number()), 0);
        // In the second round the movement is altered while the document is gone, from four pieces
        // of sugar to three.
        if (is_changed) {
            ASSERT_GE((change_card<DBMV::Stored, DBRM::Stored>(movement,
                          [](auto& goods) {
                              goods.rows[0].set(DBRM::quantity, 3).set(DBRM::fiscal_quantity, 3);
                              return 0;
                          })),
                0);
        }
        const std::string taken = take_in(DBDF::code);
        EXPECT_NE(taken.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << taken;
        // The stock follows the movement that has stayed, and the document that comes back moves
        // nothing itself.
        EXPECT_EQ(on_hand("ZUC"), sugar - (is_changed ? 3 : 4));
        EXPECT_EQ(on_hand("TAZ"), cups - 5);
        EXPECT_EQ(delivered(), before + 5);
        const auto came = all(DBDF::by_internal_number()).back();
        // An unchanged movement belongs to the document again. An altered one no longer matches
        // it, so it stays apart and the document notes that its goods were moved elsewhere.
        EXPECT_EQ(came[DBDF::moved_elsewhere], is_changed);
        EXPECT_EQ(find_record(DBMV::by_document(came[DBDF::internal_number])).id, is_changed ? 0 : movement);
        // Deleting the document shows the difference: with its own movement the cups come back,
        // without it they stay out of stock.
        ASSERT_GE(ZRTDeleteArc(DBDF::code, came[DBDF::internal_number]), 0);
        EXPECT_EQ(on_hand("TAZ"), cups - (is_changed ? 5 : 0));
    }
}

TEST_F(ByHand, documents_that_were_purged_keep_their_lots_and_come_back_to_final_days)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 2}, {"ZUC", 1}}));
    const std::int32_t movement = find_record(DBMV::by_document(invoice.number())).id;
    // Two pieces in two lots, one of which has a day of expiry.
    const RowWithLots row {1, "MAC", {{0, "S1", 1, 0, march(30)}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(invoice.number())), {&row, 1}), 0);
    const Dec left = on_hand("MAC");
    take_out(DBDF::code);
    ASSERT_GE(purge_document(invoice.number()), 0);
    // The movement's day becomes final before the document returns. As no goods have to move, this
    // must be no obstacle.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(31)); });
    const std::string taken = take_in(DBDF::code);
    EXPECT_NE(taken.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << taken;
    EXPECT_EQ(on_hand("MAC"), left);
    EXPECT_FALSE(all(DBDF::by_internal_number()).back()[DBDF::moved_elsewhere]);
    std::map<int, Lots> lots;
    // The document has its old movement again and with it both lots.
    ASSERT_EQ(lotti2dds(movement, lots), 0);
    EXPECT_EQ(lots[1].size(), 2);
}

TEST_F(ByHand, cards_that_were_purged_come_back_for_whoever_may_change_none)
{
    switch_on(0);
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"ZUC", 4}}));
    const Dec left = on_hand("ZUC");
    take_out(DBDF::code);
    ASSERT_GE(purge_document(invoice.number()), 0);
    const auto person = zrt_udp.user;
    // Leaves the person the right to open documents and to add new ones, and none to change what
    // is there. The registry has to be read again for this to count.
    const rules::ListedOperation adds[] = {{DBDF::code, right::open | right::create}};
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), adds);
    refresh_registry();
    const std::string taken = take_in(DBDF::code);
    // The former person is put back before anything is checked, so the checks and later tests run
    // with the usual rights.
    zrt_udp.user = person;
    refresh_registry();
    EXPECT_NE(taken.find("importate: 1, Errori: 0"), std::string::npos) << taken;
    EXPECT_EQ(on_hand("ZUC"), left);
    // The document is accepted and the stock isn't touched, but it isn't tied to its former
    // movement either.
    EXPECT_TRUE(all(DBDF::by_internal_number()).back()[DBDF::moved_elsewhere]);
}

TEST_F(ByHand, orders_that_were_purged_stay_delivered)
{
    // The pieces of TAZ that orders still have reserved.
    const auto committed = [] { return find_record(DBMG::by_code("TAZ"))[DBMG::committed]; };
    for (const bool movements_may_come : {true, false}) {
        SCOPED_TRACE(movements_may_come);
        switch_on(movements_may_come ? 0x7F : 0);
        const std::int32_t number = all(DBOR::by_internal_number()).back()[DBOR::internal_number];
        // Delivers both rows of the last order in full, 50 and 30 pieces, so that the order can be
        // purged as finished.
        Document note = draft("DT", 10, bar, {{"TAZ", 50}, {"ZUC", 30}});
        for (int row = 1; row <= 2; ++row)
            note.rows[static_cast<std::size_t>(row) - 1].set(DBRI::order, number).set(DBRI::order_row, row);
        confirmed(note);
        take_out(DBOR::code);
        OrderOf<Selling> order;
        ASSERT_GE(read_card(number, order), 0);
        ASSERT_TRUE(order.head[DBOR::fully_evaded]);
        ASSERT_GE(purge_order<Selling>({number, Fingerprint(order)}), 0);
        const Dec before = committed();
        const std::string taken = take_in(DBOR::code);
        EXPECT_NE(taken.find("importate: 1, Errori: 0"), std::string::npos) << taken;
        const auto came = all(DBOR::by_internal_number()).back();
        // Where movements may still come in from elsewhere, the order returns as undelivered, as
        // they will bring its deliveries. Otherwise it stays closed, since nothing would ever do
        // so.
        EXPECT_EQ(came[DBOR::fully_evaded], !movements_may_come);
        // An open order reserves its 50 pieces again; a closed one reserves nothing.
        EXPECT_EQ(committed(), before + (movements_may_come ? 50 : 0));
        EXPECT_EQ(contents_of(log_here(".msg")).find("di nuovo da evadere") != std::string::npos,
            movements_may_come);
        // The second round looks for a message that must be absent, so the log of the first has to
        // go.
        std::filesystem::remove(log_here(".msg"));
    }
}

TEST_F(ByHand, purchase_orders_that_were_purged_stay_received)
{
    switch_on(0);
    // One row orders three machines, the other sends four cups back, which gives a negative
    // quantity.
    const auto order = confirmed_order<Buying>(wholesaler, {{"MAC", 3}, {"TAZ", -4}});
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(20)).set(DBMV::causal, "ACQ").set(DBMV::kind, DBMV::load);
    load.head.set(DBMV::party, wholesaler).set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    const std::int32_t reference = rules::OrderReference {order.number(), true}.to_store();
    // Two of three machines come and all four cups go back, so the order is delivered in part and
    // not in full.
    for (const auto& [article, pieces] : {std::pair("MAC", 2), {"TAZ", -4}}) {
        auto& row = load.rows.emplace_back().set(DBRM::article, article).set(DBRM::quantity, pieces);
        row.set(DBRM::fiscal_quantity, pieces).set(DBRM::order, reference);
        row.set(DBRM::order_row, static_cast<int>(load.rows.size()));
    }
    ASSERT_GT(add_card(load), 0);
    take_out(DBAQ::code);
    OrderOf<Buying> received;
    ASSERT_GE(read_card(order.number(), received), 0);
    ASSERT_TRUE(received.head[DBAQ::partly_evaded]);
    ASSERT_GE(purge_order<Buying>({order.number(), Fingerprint(received)}), 0);
    take_in(DBAQ::code);
    const auto came = all(DBAQ::by_internal_number()).back();
    EXPECT_TRUE(came[DBAQ::partly_evaded]);
    // The received quantities have to return with the card, the negative one with its sign.
    for (const auto& [row, pieces] : {std::pair(1, 2), {2, -4}})
        EXPECT_EQ(
            find_record(DBRA::by_head(came[DBAQ::internal_number], row))[DBRA::evaded].typed(), Dec(pieces));
}

TEST_F(ByHand, cards_still_leave_for_the_other_branch_and_come_there_once)
{
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    take_out(DBDF::code);
    // The mark of the invoice's head in the file that was written by hand. It is compared below
    // with the one that is sent to the other branch.
    const std::string by_hand
        = HeadMark::in(contents_of(file).substr(0, contents_of(file).find("\r2\t"))).card;
    // Taking one's own file in again changes nothing and mustn't make the card look as if it had
    // come from outside, or it would no longer be sent.
    take_in(DBDF::code);
    export_saved_cards();
    const Lines sent = lines_of(documents);
    ASSERT_EQ(sent.size(), 2);
    // Both files name the same card, so a branch that gets it on both ways can recognise it.
    EXPECT_EQ(HeadMark::in(sent[0]).card, by_hand);
    EXPECT_EQ(kinds(documents), "1 2 ");

    // Deleted and taken in again before it has left, it is a new one that nobody else has.
    const Document second = confirmed(draft("FT", 12, hotel, {{"ZUC", 1}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, second.number()), 0);
    take_in(DBDF::code);
    EXPECT_EQ(documents_here(), 2);
    export_saved_cards();
    // One head and one row are sent: the deleted card isn't, and the new one goes out once.
    EXPECT_EQ(kinds(documents), "1 2 ");
}

TEST_F(ByHand, refused_cards_come_in_by_their_corrected_log)
{
    saved(draft("FT", 10, bar, {{"ZUC", 1}}));
    for (const bool names : {true, false}) {
        take_out(DBDF::code, names);
        // No customer has the code C99999, so the card is refused and its lines go to the log.
        edit([](std::string& text) { replace_all(text, "C00001", "C99999"); });
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
        const FileSpec log = error_log();
        std::string text = contents_of(log);
        replace_all(text, "C99999", "C00003");
        std::ofstream(log, std::ios::binary) << text;
        // The log itself is imported after the customer was corrected in it. It must be complete
        // enough to change the stored card and keep its row, with column names and without.
        EXPECT_NE(take_in(DBDF::code, log).find("importate: 1, Errori: 0"), std::string::npos) << text;
        ASSERT_EQ(documents_here(), 1);
        const auto document = all(DBDF::by_internal_number())[0];
        EXPECT_EQ(document[DBDF::party], "C00003");
        EXPECT_EQ(all(DBRI::by_head(document[DBDF::internal_number])).size(), 1);
        std::filesystem::remove(log);
        // Brings the document back to its first customer, so the second round starts like the
        // first.
        edit([](std::string& text) { replace_all(text, "C99999", "C00001"); });
        take_in(DBDF::code);
    }
}

// A restore has the branch's file read again: it is refused once more, and gives a second log.
TEST_F(ByHand, lines_that_a_branch_has_typed_come_once_though_both_their_logs_are_corrected)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    export_saved_cards();
    std::string typed;
    for (std::string line : lines_of(documents)) {
        // The last tab stands before the mark. Searching backwards from there for anything but a
        // tab finds the last filled cell, and the rest of the line is cut off.
        if (line.starts_with('1'))  // without its mark, and whatever is blank before that
            line.erase(line.find_last_not_of('\t', line.rfind('\t')) + 1);
        typed += line + '\r';
    }
    replace_all(typed, std::string(bar), "C99999");
    receive(documents, typed);
    for (int round = 0; round < 2; ++round) {
        // Fetches the branch's file from where it was put after reading and gives it the name of
        // one whose reading was interrupted, so it is read a second time.
        if (round > 0) {
            const std::filesystem::path old = incoming() + "Old";
            std::filesystem::rename(
                std::filesystem::directory_iterator(old)->path(), incoming() + documents + ".reading");
            import();
        }
        std::string refused = log(".err");
        ASSERT_NE(refused.find("C99999"), refused.npos) << round;
        // Removes the log, so the next round has to write another.
        for (const auto& entry : std::filesystem::directory_iterator(incoming()))
            if (entry.path().extension() == ".err")
                std::filesystem::remove(entry.path());
        replace_all(refused, "C99999", "C00003");
        std::ofstream(scratch / ("corretto" + std::to_string(round)).c_str(), std::ios::binary) << refused;
    }
    // The two corrected logs describe one card. The first brings it in, the second must find it
    // there although the lines have no mark.
    for (const auto& [corrected, outcome] : {std::pair("corretto0", "importate: 1, Errori: 0"),
             std::pair("corretto1", "importate: 0, Errori: 0")}) {
        EXPECT_NE(take_in(DBDF::code, scratch / corrected).find(outcome), std::string::npos)
            << contents_of(error_log());
        EXPECT_EQ(documents_here(), 2) << corrected;
    }
    const auto came = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(came[DBDF::party], "C00003");
    EXPECT_EQ(came[DBDF::number], all(DBDF::by_internal_number()).front()[DBDF::number]);
}

TEST_F(ByHand, cards_keep_what_the_person_may_only_read)
{
    saved(draft("FT", 10, bar, {{"ZUC", 1}}));
    // The person may see the document's party but not change it.
    zrt_udp.field_options = {{DBDF::code, id("FM01"), DBDF::party.id, field_right::read_only}};
    refresh_registry();
    take_out(DBDF::code);
    // An unchanged cell of a protected field is no offence; otherwise nobody with such a right
    // could import anything.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    edit([](std::string& text) { put_cell(text, 1, "DFCC \\ Cliente", "C00002"); });
    // The whole card is refused, and the log names the field as it is called in the window.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_EQ(all(DBDF::by_internal_number())[0][DBDF::party], bar);
    EXPECT_NE(contents_of(error_log()).find("Campo: Cliente"), std::string::npos);
    // These options belong to the session and would go on restricting later tests.
    zrt_udp.field_options.clear();
    refresh_registry();
}

TEST_F(ByHand, nothing_behind_a_damaged_line_is_missed_without_a_word)
{
    // Three ways of breaking off: a line whose beginning is misspelt, a log without the line that
    // it announces, and a head that ends too soon. The message must give the number of the line,
    // as what stands behind it isn't read.
    const struct {
        Code archive;
        const char* text;
        const char* said;
    } cases[] = {
        {id("TBZO"), "#ADD\tTBZO\t0\r77\tIsole\r#AD\tTBZO\t0\r78\tLaghi\r", "La riga 3 del file schede.txt"},
        {id("TBZO"), "#ADD\tTBZO\t0\r", "La riga 2 del file"},
        {DBDF::code, "1\t0\tFT", "La riga 1 del file"},
    };
    for (const auto& c : cases) {
        std::ofstream(file, std::ios::binary) << c.text;
        const std::string said = take_in(c.archive);
        EXPECT_NE(said.find(c.said), said.npos) << said;
    }
}

TEST_F(ByHand, refused_receipts_come_in_too)
{
    const std::string receipts = "700_scontrini.txt";
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::date, march(12)).set(DBSN::till, 1).set(DBSN::number, 8).set(DBSN::customer, bar);
    receipt.rows.emplace_back().set(DBRS::article, "TAZ").set(DBRS::quantity, 1);
    ASSERT_GT(add_card(receipt), 0);
    // A receipt as another branch would send it, with a customer who isn't known here. It is
    // refused, so the number of receipts stays at one.
    std::string sent = sent_by_other(receipts);
    replace_all(sent, "C00001", "C99999");
    receive(receipts, sent);
    ASSERT_EQ(all(DBSN::by_internal_number()).size(), 1);
    std::string refused = log(".err");
    replace_all(refused, "C99999", "C00003");
    std::ofstream(file, std::ios::binary) << refused;
    // Takes the archive from the list that the program offers for imports, so the test fails if
    // receipts weren't offered at all.
    const auto offered = archives_with_rows(TextWay::in);
    const auto of_receipts = std::ranges::find(offered, DBSN::code, &archinfo::code);
    ASSERT_NE(of_receipts, offered.end());
    EXPECT_GE(do_import({.archive = *of_receipts}, file), 0);
    EXPECT_EQ(all(DBSN::by_internal_number()).size(), 2) << refused;
}

TEST_F(ByHand, cards_are_known_by_their_numbers_without_marks)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}}));
    confirmed(draft("FT", 11, hotel, {{"MAC", 1}}));
    const Dec left = on_hand("MAC");
    take_out(DBDF::code);
    // Without marks the internal numbers have to tell which cards are meant. Nothing is new then,
    // and no goods move.
    edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    EXPECT_EQ(documents_here(), 2);
    EXPECT_EQ(on_hand("MAC"), left);

    // In another archive these numbers are other documents.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, 2), 0);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, 1), 0);
    // This note gets the internal number 3, which the edit below puts into the first head of the
    // old file.
    confirmed(draft("DT", 20, town, {{"TAZ", 1}}));
    edit([](std::string& text) {
        const std::size_t head = text.find("\r1\t") + 3;
        text.replace(head, text.find('\t', head) - head, "3");
    });
    // The first card now has the number of a stranger's document and is refused, since taking it
    // for a change would overwrite that one. The second has a number that is free and comes in.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 1"), std::string::npos);
    EXPECT_EQ(find_record(DBDF::by_internal_number(3))[DBDF::party], town);
}

TEST_F(ByHand, movements_of_the_same_day_are_not_the_same_without_marks)
{
    // Two movements from this helper differ in nothing but the article, having the same day,
    // causal, places and quantity.
    const auto load = [](std::string_view article) {
        WholeCard<DBMV::Stored, DBRM::Stored> movement;
        movement.head.set(DBMV::date, march(1)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        movement.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        movement.rows.emplace_back()
            .set(DBRM::article, article)
            .set(DBRM::quantity, rules::RowQuantity(5))
            .set(DBRM::fiscal_quantity, 5);
        const Result added = add_card(movement);
        EXPECT_GT(added, 0);
        return added.code;
    };
    const Dec before = on_hand("ZUC");
    load("MAC");
    take_out(DBMV::code);
    edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    EXPECT_NE(take_in(DBMV::code).find("Errori: 0"), std::string::npos) << contents_of(error_log());
    const std::int32_t other = load("ZUC");
    edit([other](std::string& text) {
        // Gives the last card in the file, the load of machines, the number of the load of sugar.
        // Likeness in day and causal mustn't be enough to replace it.
        const std::size_t head = text.rfind("\r1\t") + 3;
        text.replace(head, text.find('\t', head) - head, std::to_string(other));
    });
    const std::string told = take_in(DBMV::code);
    EXPECT_NE(told.find("Errori: 1"), std::string::npos) << told;
    // The sugar keeps its five pieces, so its movement wasn't turned into one of machines.
    EXPECT_EQ(on_hand("ZUC"), before + 5);
}

TEST_F(ByHand, cards_with_columns_of_a_newer_version_are_refused)
{
    // FFFF stands among the columns, and the program has no such field. Reading on would put cells
    // into the wrong fields, so the card is refused with a hint at the version.
    std::ofstream(file, std::ios::binary) << "//COLUMNS DBDF 0A0B0C0D 1\tFFFF\r1\t1\tFT\r";
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("versione"), std::string::npos) << contents_of(error_log());
}

TEST_F(ByHand, lines_that_were_copied_are_a_new_card)
{
    confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // The copy is added once as it is and once for another customer. The first says the same
        // under the same mark and makes nothing; the second becomes a card.
        std::string copy = text.substr(text.find("\r1\t") + 1);
        text += copy;  // twice the same
        replace_all(copy, "C00001", "C00003");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(documents_here(), 2);
}

TEST_F(ByHand, copies_are_a_card_each_though_they_say_the_same)
{
    confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    // Adds two equal copies of the first card, changed by the pattern, and takes the sheet in
    // twice. Both copies must become cards, and the second import must know them again.
    const auto expect_copies = [&](const char* pattern, const char* by, std::size_t documents) {
        take_out(DBDF::code);
        edit([&](std::string& text) {
            const std::size_t first = text.find("\r1\t") + 1;
            // Reaches to the next head, with the carriage return before it. If there is no other
            // head, the length becomes larger than the text and substr stops at its end.
            std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
            replace_all(copy, pattern, by);
            text += copy + copy;
        });
        for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
            const std::string said = take_in(DBDF::code);
            EXPECT_NE(said.find(outcome), std::string::npos) << said << contents_of(log_here(".err"));
            EXPECT_EQ(documents_here(), documents);
        }
    };
    // The first pattern empties the internal number, which makes 3 documents out of 1. The second
    // keeps the number and changes the customer, which makes 5 out of 3.
    expect_copies("1\\t1\\tDT", "1\t\tDT", 3);
    expect_copies("C00001", "C00003", 5);

    for (const auto& document : all(DBDF::by_internal_number()))
        ASSERT_GE(ZRTDeleteArc(DBDF::code, document[DBDF::internal_number]), 0);
    // The file lists the three documents of its export and the two copies. With none of them
    // stored, each must come in as a card of its own.
    EXPECT_NE(take_in(DBDF::code).find("importate: 5, Errori: 0"), std::string::npos);
}

// The copy's totals are wrong, and its log says so.
TEST_F(ByHand, lines_that_were_copied_are_corrected_by_their_log_and_known_when_they_come_again)
{
    const Document original = confirmed(draft("DT", 10, bar, {{"ZUC", 1}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        replace_all(copy, "C00001", "C00003");
        // The total of 26 becomes 27 in the copy, which doesn't follow from its row. This is what
        // brings the card into the log.
        replace_all(copy, "\\t26(,0*)?(?=\\t)", "\t27");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    ASSERT_EQ(documents_here(), 2);
    // The name in the copied lines was still the original customer's; the stored one has to be
    // that of C00003.
    EXPECT_EQ(
        all(DBDF::by_internal_number()).back()[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 0"), std::string::npos)
        << said << contents_of(log_here(".msg"));
    ASSERT_EQ(documents_here(), 2);

    const FileSpec log = log_here(".msg");
    std::string text = contents_of(log);
    replace_all(text, "\\tZucchero\\t", "\tZucchero a velo\t");
    std::ofstream(log, std::ios::binary) << text;
    // The corrected log must reach the copy that it was written for. Its lines come from the
    // original's, so the risk is that the original is changed or a third document is made.
    EXPECT_NE(take_in(DBDF::code, log).find("importate: 1, Errori: 0"), std::string::npos) << text;
    ASSERT_EQ(documents_here(), 2);
    EXPECT_EQ(find_record(DBDF::by_internal_number(original.number()))[DBDF::party], bar);
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::party], "C00003");
    EXPECT_EQ(copy[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    EXPECT_EQ(all(DBRI::by_head(copy[DBDF::internal_number]))[0][DBRI::description], "Zucchero a velo");
}

TEST_F(ByHand, copies_that_were_refused_first_are_as_good_once_their_log_is_corrected)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "C00001", "C00003");
        // Two copies for the same customer: a good one, and a second with an article that doesn't
        // exist.
        text += copy;
        replace_all(copy, "\\tZUC\\t", "\tZUX\t");  // mistyped
        text += copy;
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said;
    std::string text = contents_of(error_log());
    replace_all(text, "\\tZUX\\t", "\tZUC\t");
    std::ofstream(file, std::ios::binary) << text;
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos) << text;
    // The copy that came late, by way of its log, is compared with the one that came at once.
    const auto documents = all(DBDF::by_internal_number());
    ASSERT_EQ(documents.size(), 3u);
    // Fields up to the rows entry of the card's header are passed over, as they may differ between
    // two cards. Beyond them both copies must hold the same.
    for (const Field& field : database::find_archive(DBDF::code)->fields)
        EXPECT_TRUE(field.offset <= database::card_header::rows.offset
            || holds_the_same(field, field.in(documents[1].bytes()), field.in(documents[2].bytes())))
            << code_text(field.id);
}

TEST_F(ByHand, drafts_take_from_a_sheet_what_their_card_takes)
{
    // Turns the machine into a kit, which the last case then tries to sell.
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::kind, DBMG::kit); });
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // No customer, a supplier in his place, a type that these documents don't take, and a kit. The
    // last column is a word from the reason in the log.
    const struct {
        int variant;
        const char* column;
        const char* value;
        const char* reason;
    } cases[] = {{1, "DFCC \\ Cliente", "", "cliente"}, {1, "DFCC \\ Cliente", "F00004", "cliente"},
        {1, "DFTX \\ Tipo", "PR", "Tipo"}, {2, "RICA \\ Articolo", "MAC", "kit"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = exported;
            put_cell(text, c.variant, c.column, c.value);
        });
        // The log is removed at the end of each round, so the reason that is found belongs to the
        // present case.
        EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 1"), std::string::npos)
            << c.column << c.value;
        EXPECT_NE(contents_of(error_log()).find(c.reason), std::string::npos) << contents_of(error_log());
        std::filesystem::remove(error_log());
    }
    EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
}

// The card would raise the quantity and take the VAT out of the price; it asks about the one, and files have
// the other as it is stored.
TEST_F(ByHand, drafts_have_the_quantities_and_prices_that_their_sheet_says)
{
    // The article's smallest sale is ten pieces, and prices of rows are typed with VAT. Both rules
    // would alter what is typed into the card's window.
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::minimum_sale, 10); });
    turn(program_option::row_prices_with_vat, true);
    const Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 12}}));
    take_out(DBDF::code);
    // The edits add up: the price stays 30 in the later cases, and the quantity stays 3 in the
    // last one.
    const struct {
        const char* column;
        const char* value;
        const char* outcome;
        int quantity;
        int price;
    } cases[] = {{"RIPU \\ Prezzo", "30", "importate: 1, Errori: 0, Warning: 0", 12, 30},
        {"RIQT \\ Quantità", "3", "importate: 1, Errori: 0, Warning: 1", 3, 30},
        {"DFX3 \\ Riferimento", "Bancone", "importate: 1, Errori: 0, Warning: 0", 3, 30}};
    for (const auto& c : cases) {
        edit([&](std::string& text) { put_cell(text, 2, c.column, c.value); });
        // Three pieces are below the smallest sale and are kept with a warning. The last case
        // changes another cell, and isn't warned about the quantity again.
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(c.outcome), std::string::npos)
            << c.column << said << contents_of(log_here(".msg"));
        const auto row = all(DBRI::by_head(invoice.number()))[0];
        EXPECT_EQ(row[DBRI::quantity].typed(), c.quantity) << c.column;
        EXPECT_EQ(row[DBRI::fiscal_quantity], c.quantity) << c.column;
        EXPECT_EQ(row[DBRI::price].euro, c.price) << c.column;
    }
    EXPECT_NE(contents_of(log_here(".msg")).find("quantità minima"), std::string::npos);
    // Program options outlast the test and have to be put back.
    turn(program_option::row_prices_with_vat, false);
}

TEST_F(ByHand, drafts_take_the_details_of_their_rows_as_their_window_does)
{
    // Two agreements for customer C00003: one runs until 31 March, the other ended on the 5th,
    // before the invoice's day.
    for (const auto& [code, until] : {std::pair {"GARA", march(31)}, {"FINITA", march(5)}}) {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, code).set(DBAC::ACda, march(1)).set(DBAC::ACal, until);
        agreement.head.set(DBAC::ACcl, "C00003");
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(18));
        ASSERT_GT(add_card(agreement), 0);
    }
    const std::int32_t invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    const auto first_row = [&] { return all(DBRI::by_head(invoice))[0]; };
    // Writes the sheet anew for each change, so every cell but one is as stored.
    const auto bring = [&](int kind, const char* column, const char* value) {
        take_out(DBDF::code);
        edit([&](std::string& text) { put_cell(text, kind, column, value); });
        return take_in(DBDF::code);
    };
    EXPECT_NE(bring(1, "DFGS \\ Accordo quadro", "GARA").find("Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("accordo"), std::string::npos);  // it is another customer's
    // Empties the agreement of the head again, so it has no part in what follows.
    bring(1, "DFGS \\ Accordo quadro", "");
    bring(2, "RICP \\ Conto", "40.01.002");
    bring(2, "RIPM \\ Costo di riferimento", "9,5");
    // Account and cost were typed for this row. The new customer brings his own data, but mustn't
    // sweep these two away.
    bring(1, "DFCC \\ Cliente", "C00003");
    EXPECT_EQ(first_row()[DBRI::account], "40.01.002");
    EXPECT_EQ(first_row()[DBRI::cost].euro, Dec(95, 1));
    // The agreement belongs to this customer by now and covers the sugar, so the row takes its
    // price of 18, and the net price follows.
    bring(2, "RIGS \\ Accordo quadro", "GARA");
    EXPECT_EQ(first_row()[DBRI::price].euro, 18);
    EXPECT_EQ(first_row()[DBRI::net_price].euro, 18);
    EXPECT_NE(bring(2, "RIGS \\ Accordo quadro", "FINITA").find("Errori: 1"), std::string::npos);
}

TEST_F(ByHand, copies_are_of_today_where_others_were_issued_after_their_original)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    // An invoice of the 12th exists. A copy that kept the 10th and got the next number would break
    // the order of days.
    confirmed(draft("FT", 12, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t first = text.find("\r1\t") + 1;
        std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
        // The first copy keeps the original's day, so it is given today's, with a warning. In the
        // second somebody has typed the 11th; that can't be replaced silently, and as it is too
        // early the card is refused.
        replace_all(copy, "C00001", "C00003");
        text += copy;
        replace_all(copy, "C00003", "C00002");
        replace_all(copy, "100326", "110326");  // somebody wants this day
        text += copy;
    });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 1, Warning: 1"), std::string::npos) << said;
    EXPECT_NE(contents_of(error_log()).find("data più recente"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("data di oggi"), std::string::npos);
    Sheet desk_copy(archive(DBDF::code));
    // Copies the same invoice in its window and compares the days, so the sheet and the desk are
    // held to one rule.
    EXPECT_GE(desk_copy.card.show(all(DBDF::by_internal_number())[0][DBDF::internal_number]), 0);
    desk_copy.card.start_copy();
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::party], "C00003");
    EXPECT_EQ(copy[DBDF::date], desk_copy.number(DBDF::date));
}

TEST_F(ByHand, rows_find_their_card_though_somebody_has_sorted_the_sheet)
{
    // Three documents have the same day and partly the same articles, so after sorting neither of
    // these can tell whose row it is.
    saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    saved(draft("FT", 10, "C00002", {{"TAZ", 4}}));
    saved(draft("FT", 10, "C00003", {{"ZUC", 5}, {"MAC", 1}}));
    for (const auto& [customer, pieces] : {std::pair("C00001", 3), std::pair("C00002", 6)})
        confirmed_order<Selling>(customer, {{"ZUC", pieces}, {"TAZ", 5}});
    for (const int pieces : {10, 20}) {
        WholeCard<DBMV::Stored, DBRM::Stored> load;
        load.head.set(DBMV::date, march(5)).set(DBMV::kind, DBMV::load).set(DBMV::causal, "ACQ");
        load.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
        for (const char* article : {"TAZ", "ZUC"}) {
            load.rows.emplace_back().set(DBRM::article, article).set(DBRM::unit, "PZ");
            load.rows.back()
                .set(DBRM::quantity, rules::RowQuantity(pieces))
                .set(DBRM::fiscal_quantity, Dec(pieces));
        }
        ASSERT_GT(add_card(load), 0);
    }
    for (const Code archive : {DBDF::code, DBOR::code, DBMV::code}) {
        SCOPED_TRACE(code_text(archive));
        // Documents, orders and movements have to survive the sorting without any change.
        expect_unchanged_once_sorted(archive);
    }
    take_out(DBDF::code);
    edit([&](std::string& text) {
        // Changes a row of the last document before sorting. The new article has to arrive in that
        // card, though the row then stands below the heads of others.
        text.replace(text.rfind("\tMAC\t") + 1, 3, "TAZ");
        text = sorted(text);
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 0"), std::string::npos);
    const std::int32_t last = all(DBDF::by_internal_number()).back()[DBDF::internal_number];
    // Still two rows: the changed one wasn't added to them, nor did it slip into another document.
    ASSERT_EQ(all(DBRI::by_head(last)).size(), 2u);
    EXPECT_EQ(all(DBRI::by_head(last))[1][DBRI::article], "TAZ");
}

TEST_F(EntriesByHand, find_their_rows_though_somebody_has_sorted_the_sheet)
{
    // Without cost centres, so that this import is about heads and rows alone.
    change_settings([](auto status) { status.set(SYST::uses_cost_centres, false); });
    for (const int amount : {70, 90}) {
        JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
        entry.rows = {{"31.02.005", "14.01.001", {}, amount, amount, {}},
            {"14.01.001", "31.02.005", {}, amount + 1, amount + 1, {}}};
        ASSERT_GT(write_entry(entry), 0);
        JournalEntry bought = new_entry(DBPN::invoice, "FA", march(15));
        bought.head.set(DBPN::document, std::to_string(amount)).set(DBPN::terms, "BB30");
        bought.party = "F00004";
        // The amounts are 700 and 900, with 22 percent of VAT: 70 times 22 with one decimal is
        // 154.
        bought.vat_rows = {{"31.02.005", amount * 10, "22", Dec(amount * 22, 1), {}, {}}};
        ASSERT_GT(write_entry(bought), 0);
    }
    // The file mixes general entries and invoices, whose heads and rows have different kinds and
    // so are torn apart even further.
    expect_unchanged_once_sorted(DBPN::code);
}

TEST_F(ByHand, rows_below_another_card_belong_to_it_only_if_they_were_copied)
{
    const std::int32_t first = saved(draft("FT", 10, bar, {{"ZUC", 2}})).number();
    const std::int32_t second = saved(draft("FT", 10, "C00002", {{"TAZ", 4}, {"MAC", 1}})).number();
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // From here on the text is the second document's: its head, the row of cups and the row with
    // the machine. The cases are put together from these pieces.
    const std::size_t head = exported.rfind("\r1\t") + 1;
    const std::size_t row = exported.find("\r2\t", head) + 1;
    const std::size_t last_row = exported.find("\r2\t", row) + 1;
    const struct {
        // Below the first document stands the second one's last row in the first two cases. If it
        // is missing at its own place it was moved and stays where it belongs; if it is there as
        // well it was copied and becomes the first document's.
        const char* change;
        std::string text;
        const char* outcome;
        std::size_t rows_of_first;
        std::size_t rows_of_second;
    } cases[] = {
        {"moved",
            exported.substr(0, head) + exported.substr(last_row) + exported.substr(head, last_row - head),
            "importate: 0, Errori: 0, Warning: 1", 1, 2},
        {"copied", exported.substr(0, head) + exported.substr(last_row) + exported.substr(head),
            "importate: 1, Errori: 0, Warning: 0", 2, 2},
        {"left without their head", exported.substr(0, head) + exported.substr(row),
            "importate: 1, Errori: 0, Warning: 1", 3, 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.change);
        edit([&](std::string& text) { text = c.text; });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(c.outcome), said.npos)
            << said << contents_of(error_log()) << contents_of(log_here(".msg"));
        // In the last case the head of the second document is gone. Its two rows then make three
        // in the first, while the second keeps its own, as a card that a sheet doesn't mention
        // isn't changed.
        EXPECT_EQ(all(DBRI::by_head(first)).size(), c.rows_of_first);
        EXPECT_EQ(all(DBRI::by_head(second)).size(), c.rows_of_second);
    }
}

// Two cards may claim the rows, and the new one comes with none.
TEST_F(ByHand, rows_of_a_sorted_sheet_with_copies_wait_for_a_person)
{
    const std::int32_t original = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    take_out(DBDF::code);
    edit([&](std::string& text) {
        const std::size_t head = text.rfind("\r1\t") + 1;
        const std::size_t rows = text.find("\r2\t", head) + 1;
        // Copies the head alone and empties its internal number, as one does for a new card.
        std::string copy = text.substr(head, rows - head);
        copy.replace(2, copy.find('\t', 2) - 2, "");
        const std::string lines = text.substr(rows);
        // Puts the copied head below the original and the same rows twice below both, which is
        // what sorting makes of a copied document.
        text.insert(rows, copy);
        text += lines;
    });
    // Both heads are refused. Giving the rows to one of them might leave an invoice with double
    // rows and another with none.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 2"), std::string::npos);
    EXPECT_NE(contents_of(error_log()).find("nell'ordine che aveva"), std::string::npos);
    // The stored document keeps its two rows.
    EXPECT_EQ(all(DBRI::by_head(original)).size(), 2u);
}

TEST_F(ByHand, rows_above_the_first_head_find_their_card)
{
    const std::int32_t first = saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}})).number();
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t head = text.find("\r1\t") + 1;
        const std::size_t row = text.rfind("\r2\t") + 1;
        // Moves the last row above the head, where no card has begun yet. It still has to be
        // recognised as a row of this document.
        text = text.substr(0, head) + text.substr(row) + text.substr(head, row - head);
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(all(DBRI::by_head(first)).size(), 2u);
}

// An empty cell leaves what the article proposes; a zero gives it away.
TEST_F(ByHand, rows_that_were_typed_below_others_are_sold_at_their_price)
{
    const std::int32_t invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}})).number();
    const std::int32_t order = confirmed_order<Selling>(bar, {{"ZUC", 3}}).number();
    take_out(DBDF::code);
    edit([](std::string& text) {
        // The first typed row has no price, the second has a zero. An empty cell and a zero
        // mustn't be read alike.
        text += typed_line(text, 2, {{"RICA", "TAZ"}, {"RIQT", "4"}})
            + typed_line(text, 2, {{"RICA", "MAC"}, {"RIQT", "1"}, {"RIPU", "0"}});
    });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0, Warning: 0"), std::string::npos) << said;
    // A draft with the same articles shows which price the customer would have got at the desk.
    const Document like = draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 4}});
    const auto rows = all(DBRI::by_head(invoice));
    ASSERT_EQ(rows.size(), 3u);
    // Makes sure that the price isn't zero, or the comparison in the next line could hold without
    // a price on either side.
    EXPECT_GT(rows[1][DBRI::price].euro.sign(), 0);
    EXPECT_EQ(rows[1][DBRI::price].euro, like.rows[1][DBRI::price].euro);
    EXPECT_EQ(rows[2][DBRI::price].euro, 0);

    take_out(DBOR::code);
    // A row that is typed into an order is treated alike and gets the same price as in the
    // invoice.
    edit([](std::string& text) { text += typed_line(text, 2, {{"ROCA", "TAZ"}, {"ROQT", "4"}}); });
    said = take_in(DBOR::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), std::string::npos) << said;
    EXPECT_EQ(all(DBRO::by_head(order))[1][DBRO::price].euro, rows[1][DBRI::price].euro);
}

TEST_F(ByHand, documents_that_were_typed_into_a_sheet_are_as_good_as_at_the_desk)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // The head has three cells and the row three more. Name, payment, description and totals
        // are left for the program to find.
        text += typed_line(text, 1, {{"DFTX", "FT"}, {"DFDT", "120326"}, {"DFCC", "C00003"}})
            + typed_line(text, 2, {{"RICA", "TAZ"}, {"RIQT", "4"}, {"RIPU", "20"}});
    });
    // The lines have neither number nor mark, so the second import has to recognise the document
    // by what was typed.
    for (const char* outcome : {"importate: 1, Errori: 0, Warning: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), std::string::npos)
            << said << contents_of(log_here(".msg")) << contents_of(log_here(".err"));
        ASSERT_EQ(documents_here(), 2);
    }
    Document typed;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], typed), 0);
    const auto customer = find_record(DBCF::by_code("C00003"));
    EXPECT_EQ(typed.head[DBDF::name], customer[DBCF::CFDE]);
    EXPECT_EQ(typed.head[DBDF::payment], customer[DBCF::CFpg]);
    // Four pieces at 20 make 80, so the totals were worked out although the sheet has none for
    // this card.
    EXPECT_EQ(typed.head[DBDF::taxable].euro, 80);
    EXPECT_EQ(typed.rows.at(0)[DBRI::description], find_record(DBMG::by_code("TAZ"))[DBMG::description]);
    // Confirming is what fails when something that the desk fills in is missing. The document must
    // give one journal entry, and the stock must agree.
    ASSERT_EQ(confirm(typed), newly_confirmed);
    EXPECT_EQ(all(DBPN::by_number()).size(), 1u);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// A spreadsheet inserts copied cells above those that they come from.
TEST_F(ByHand, lines_keep_their_card_below_their_copies)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // Both copies are inserted at the same place, each above the lines that are there, so the
        // original's lines end up last.
        const std::size_t place = text.rfind("\r1\t") + 1;
        const std::string lines = text.substr(place);
        for (const char* customer : {"C00003", "C00002"}) {
            std::string copy = lines;
            replace_all(copy, "C00001", customer);
            text.insert(place, copy);
        }
    });
    // The first lines with the original's number belong to a copy. The original must be given to
    // the lines that say what it says, in the second import as well.
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), std::string::npos) << said;
        EXPECT_EQ(documents_here(), 3);
        EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
    }
}

// Its own lines are as they left; a spreadsheet has saved them.
TEST_F(ByHand, lines_keep_a_card_that_has_changed_since_they_left)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        const std::size_t place = text.rfind("\r1\t") + 1;
        // The copy for another customer goes above the original's lines, which then have to be
        // told apart from it.
        std::string copy = text.substr(place);
        replace_all(copy, "C00001", "C00003");
        text.insert(place, copy);
        // Cuts the decimals and changes the separator, so the lines differ from the exported text
        // in their writing but not in what they say.
        replace_all(text, ",00(?=\t)", "");
        text = saved_again(text, ';', "\n");
    });
    // The stored card changes as well. Now neither group of lines is equal to it, but one still
    // says what it said when it was written.
    change(DBDF::by_internal_number(original.number()),
        [](auto& document) { document.set(DBDF::their_reference, "4711"); });
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("Errori: 0"), std::string::npos) << said << contents_of(error_log());
    // One document more, for the copy, while the original stays with its customer.
    EXPECT_EQ(documents_here(), 2);
    EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar);
}

// Both say something else than the card, and either could be its copy.
TEST_F(ByHand, lines_of_one_card_that_have_all_changed_wait_in_their_log_for_a_person)
{
    const Document original = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        // The copy gets another customer and the original's own lines a mistyped article, so
        // neither group says what the card says.
        replace_all(copy, "C00001", "C00003");
        replace_all(text, "\\tZUC\\t", "\tZUX\t");  // mistyped
        text += copy;
    });
    // Checks that the original still has its customer and that each further document is the copy
    // for C00003.
    const auto expect_original_and = [&](std::size_t copies, const std::string& said) {
        EXPECT_EQ(documents_here(), 1 + copies) << said;
        EXPECT_EQ(record_by_id<DBDF::Stored>(original.number())[DBDF::party], bar) << said;
        for (const auto& document : all(DBDF::by_internal_number()))
            EXPECT_EQ(
                document[DBDF::party], document[DBDF::internal_number] == original.number() ? bar : "C00003")
                << said;
    };
    std::string said = take_in(DBDF::code);
    // Either group could be the original. Guessing wrong would overwrite a good card, so both are
    // refused.
    EXPECT_NE(said.find("importate: 0, Errori: 2"), std::string::npos) << said;
    expect_original_and(0, said);

    // Once the copy has no number it is one, whatever the other says.
    const FileSpec log = error_log();
    std::string text = contents_of(log);
    EXPECT_NE(text.find("svuota il numero interno"), std::string::npos) << text;
    // The copy is the last head in the log. Emptying its internal number is what the log asks for.
    const std::size_t number = text.rfind("\r1\t") + 3;
    text.erase(number, text.find('\t', number) - number);
    std::filesystem::remove(std::filesystem::path(log));
    std::ofstream(file, std::ios::binary) << text;
    said = take_in(DBDF::code);
    // The copy comes in. The other lines are now clearly the original's and are refused for their
    // article alone.
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said << contents_of(error_log());
    expect_original_and(1, said);
    // The same text again makes no second copy, and the article is still wrong.
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 0, Errori: 1"), std::string::npos) << said;
    expect_original_and(1, said);

    text = contents_of(error_log());
    // Once the article is right nothing is refused, and there are still two documents.
    replace_all(text, "\\tZUX\\t", "\tZUC\t");
    std::ofstream(file, std::ios::binary) << text;
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("Errori: 0"), std::string::npos) << said;
    expect_original_and(1, said);
}

TEST_F(ByHand, copies_with_the_code_of_their_original_are_refused)
{
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "BAR").set(DBAC::ACDE, "Primavera");
    agreement.rows.emplace_back().set(DBRQ::article, "ZUC");
    ASSERT_GT(add_card(agreement), 0);
    take_out(DBAC::code);
    edit([](std::string& text) {
        // The first copy keeps the code BAR with another description, the second gets a code of
        // its own.
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "Primavera", "Estate");
        text += copy;
        replace_all(copy, "\tBAR\t", "\tBAR2\t");
        text += copy;
    });
    const std::string said = take_in(DBAC::code);
    EXPECT_NE(said.find("Errori: 1"), std::string::npos) << said << contents_of(error_log());
    // The copy mustn't replace the description of the agreement that has the code; it is refused,
    // while BAR2 is a new card.
    EXPECT_EQ(find_record(DBAC::by_code("BAR"))[DBAC::ACDE], "Primavera");
    EXPECT_EQ(find_record(DBAC::by_code("BAR2"))[DBAC::ACDE], "Estate");
}

// At the desk a copy is a draft, too.
TEST_F(ByHand, copies_of_what_was_issued_get_a_number_of_their_own)
{
    const Document original = confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    confirmed_order<Selling>(bar, {{"ZUC", 3}});
    // Serves for invoices and orders alike: the last card in the file is copied for another
    // customer, with the number of its original.
    const auto copy_for_another = [](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "C00001", "C00003");
        text += copy;
    };
    take_out(DBDF::code);
    edit(copy_for_another);
    // A number that was issued can't be given twice. The copy comes without it, as a draft, and
    // the warning says that it will get its own.
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    EXPECT_NE(contents_of(log_here(".msg")).find("avrà il suo"), std::string::npos);
    Document copy;
    ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], copy), 0);
    EXPECT_FALSE(copy.head[DBDF::confirmed]);
    // First the log is taken in, then the sheet. Neither may add a document, nor confirm the draft
    // because the lines say that they are confirmed.
    for (const auto& [log, what] : {std::pair {log_here(".msg"), "its log"}, {file, "the same sheet"}}) {
        take_in(DBDF::code, log);
        EXPECT_EQ(documents_here(), 2) << what;
        EXPECT_FALSE(record_by_id<DBDF::Stored>(copy.number())[DBDF::confirmed]) << what;
    }
    ASSERT_EQ(confirm(copy), newly_confirmed);
    // The same sheet once more, now that the copy was issued. It must keep the next number after
    // the original's and stay confirmed.
    take_in(DBDF::code);
    const auto issued = record_by_id<DBDF::Stored>(copy.number());
    EXPECT_EQ(issued[DBDF::number], original.head[DBDF::number] + 1);
    EXPECT_TRUE(issued[DBDF::confirmed]);

    take_out(DBOR::code);
    edit(copy_for_another);
    EXPECT_NE(take_in(DBOR::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    const auto order = all(DBOR::by_internal_number()).back();
    EXPECT_EQ(order[DBOR::party], "C00003");
    // An order's copy has the number 0 until it is confirmed, which must then succeed.
    EXPECT_EQ(order[DBOR::number], 0);
    EXPECT_EQ(confirm_order<Selling>(order[DBOR::internal_number]), 0);
}

TEST_F(ByHand, copies_and_drafts_in_another_currency_have_its_rate_of_the_day)
{
    // Sets the dollar's rate on its card. Dec(105, 2) is 1,05.
    const auto dollars_at = [](const Dec& rate) {
        auto dollar = find_record(TBVA::by_code("US"));
        dollar.set(TBVA::VAEI, rate);
        ASSERT_GE(store_record(dollar), 0);
    };
    dollars_at(Dec(105, 2));
    Document invoice = draft("FT", 10, bar, {{"ZUC", 2}});
    invoice.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, Dec(105, 2));
    ASSERT_GE(total_document(invoice), 0);
    confirmed(std::move(invoice));
    take_out(DBDF::code);
    // The rate changes between the export and the import, so the sheet still has 1,05 for both.
    dollars_at(Dec(120, 2));
    edit([](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        replace_all(copy, "C00001", "C00003");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    const auto documents = all(DBDF::by_internal_number());
    ASSERT_EQ(documents.size(), 2u);
    // The issued invoice keeps the rate of its day; the copy is a new document and gets 1,20.
    EXPECT_EQ(documents[0][DBDF::exchange_rate], Dec(105, 2));
    EXPECT_EQ(documents[1][DBDF::exchange_rate], Dec(120, 2));

    const Document draft_in_euro = saved(draft("FT", 11, hotel, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([](std::string& text) {
        // Leaves the last document alone in the sheet, the draft in euro, whose currency is then
        // changed.
        text.erase(text.find("\r1\t") + 1, text.rfind("\r1\t") - text.find("\r1\t"));
        put_cell(text, 1, "DFVA \\ Valuta", "US");
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    EXPECT_EQ(record_by_id<DBDF::Stored>(draft_in_euro.number())[DBDF::exchange_rate], Dec(120, 2));
    // The prices were typed in euro. The program would ask at the desk whether to work them out
    // anew, and here the question appears among the warnings.
    EXPECT_NE(contents_of(log_here(".msg")).find("Vuoi ricalcolare prezzi"), std::string::npos);
}

// For a new card the program asks to empty its internal number; somebody has emptied the mark, too.
TEST_F(ByHand, copies_of_what_was_issued_are_drafts_though_nothing_tells_their_original)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    edit([this](std::string& text) {
        std::string copy = text.substr(text.rfind("\r1\t") + 1);
        // Empties the second cell, the internal number. With the mark gone, too, what is left is
        // an invoice that claims to be confirmed under a number that is taken.
        copy.erase(2, copy.find('\t', 2) - 2);
        replace_all(copy, "C00001", "C00003");
        replace_all(copy, mark_column, "");
        text += copy;
    });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0, Warning: 1"), std::string::npos);
    // Known again by its contents alone, though the stored draft differs from its lines in name
    // and number.
    EXPECT_NE(take_in(DBDF::code).find("importate: 0, Errori: 0"), std::string::npos);
    const auto copy = all(DBDF::by_internal_number()).back();
    EXPECT_EQ(copy[DBDF::name], find_record(DBCF::by_code("C00003"))[DBCF::CFDE]);
    EXPECT_FALSE(copy[DBDF::confirmed]);
    EXPECT_EQ(documents_here(), 2);
}

TEST_F(ByHand, copies_of_drafts_are_their_own_customers_though_nothing_tells_their_original)
{
    saved(draft("FT", 10, bar, {{"ZUC", 2}, {"TAZ", 1}}));
    saved(draft("FT", 10, hotel, {{"MAC", 2}}));
    take_out(DBDF::code);
    edit([this](std::string& text) {
        // Copies the first of two documents, so that there are lines of another card between the
        // original and the second copy.
        const std::size_t first = text.find("\r1\t") + 1;
        std::string copy = text.substr(first, text.find("\r1\t", first) - first + 1);
        copy.erase(2, copy.find('\t', 2) - 2);
        replace_all(copy, "C00001", "C00003");
        replace_all(copy, mark_column, "");
        // One copy stands above its original and the other below the last card. In neither place
        // may the program depend on the lines next to it.
        text.insert(first, copy);  // above them, and below
        replace_all(copy, "C00003", "C00002");
        text += copy;
    });
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 0"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), std::string::npos) << said << contents_of(log_here(".err"));
        ASSERT_EQ(documents_here(), 4);
    }
    // Every document is compared with the card of its own customer. A copy that had kept the
    // original's name or payment would be found here.
    for (const auto& document : all(DBDF::by_internal_number())) {
        const auto customer = find_record(DBCF::by_code(document[DBDF::party]));
        EXPECT_EQ(document[DBDF::name], customer[DBCF::CFDE]);
        EXPECT_EQ(document[DBDF::vat_number], customer[DBCF::CFPI]);
        EXPECT_EQ(document[DBDF::payment], customer[DBCF::CFpg]);
    }
}

// The file was written before, and something else in it has been mended.
TEST_F(ByHand, drafts_that_were_confirmed_since_stay_so)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    // Confirmed after the export, so the sheet still describes a draft without a number.
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    edit([](std::string& text) { put_cell(text, 1, "Vostro ordine", "4711"); });
    EXPECT_NE(take_in(DBDF::code).find("importate: 1, Errori: 0"), std::string::npos);
    // The reference that was typed arrives, while the sheet's old state must neither take the
    // confirmation back nor empty the number.
    const auto now = record_by_id<DBDF::Stored>(invoice.number());
    EXPECT_TRUE(now[DBDF::confirmed]);
    EXPECT_EQ(now[DBDF::number], invoice.head[DBDF::number]);
    EXPECT_EQ(now[DBDF::their_reference], "4711");
}

// Such as a share that one may only read. What was refused stands in the person's documents.
TEST_F(ByHand, cells_that_were_refused_are_told_each_time_that_their_sheet_comes)
{
    Document invoice = saved(draft("FT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    // Two changes in a confirmed invoice: the quantity, which is locked, and the customer's
    // reference, which isn't.
    edit([](std::string& text) {
        put_cell(text, 2, "RIQT \\ Quantità", "20");
        put_cell(text, 1, "Vostro ordine", "PO 77");
    });
    // The first import takes the reference and warns about the quantity. In the second nothing is
    // left to take, but the 20 still stands in the sheet, so the warning comes again and the card
    // isn't called equal.
    for (const char* outcome :
        {"importate: 1, Errori: 0, Warning: 1", "importate: 0, Errori: 0, Warning: 1"}) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(log_here(".msg"));
        EXPECT_EQ(said.find("Già uguali"), said.npos) << said;
    }
    EXPECT_EQ(all(DBRI::by_head(invoice.number()))[0][DBRI::quantity].typed(), 2);
}

TEST_F(ByHand, cards_come_from_where_nobody_may_write)
{
    const Document changed = saved(draft("DT", 10, bar, {{"ZUC", 1}}));
    saved(draft("DT", 10, hotel, {{"TAZ", 1}}));
    take_out(DBDF::code);
    // One card with a change that is fine and one with an article that doesn't exist, so there is
    // something to store and something for a log.
    edit([](std::string& text) {
        put_cell(text, 1, "Vostro ordine", "4711");
        replace_all(text, "\\tTAZ\\t", "\tTAX\t");
        text = saved_again(text, ';', "\n");
    });
    // Logs are normally written beside the file. This gives the program a home that it can use
    // where that isn't possible.
    const Home home(scratch.folder);
    const int opened = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
    // Names the open file by its descriptor. No new file can be made in that folder, whoever runs
    // the test.
    const FileSpec only_read = "/proc/self/fd/" + std::to_string(opened);
    std::string said = take_in(DBDF::code, only_read);
    EXPECT_NE(said.find("importate: 1, Errori: 1"), std::string::npos) << said;
    // The message has to tell where the log is, since it isn't where one would look for it.
    EXPECT_NE(said.find(error_log()), std::string::npos) << said;
    EXPECT_NE(contents_of(error_log()).find("Manca: Articoli TAX"), std::string::npos);
    EXPECT_EQ(record_by_id<DBDF::Stored>(changed.number())[DBDF::their_reference], "4711");

    // Now the home can't be written to either. The first card is already stored, so nothing is
    // imported, and the message must say that the refused one could be kept nowhere.
    const Home nowhere("/proc");
    said = take_in(DBDF::code, only_read);
    EXPECT_NE(said.find("importate: 0, Errori: 1"), std::string::npos) << said;
    EXPECT_NE(said.find("da nessuna parte"), std::string::npos) << said;
    ::close(opened);
}

TEST_F(EntriesByHand, that_were_typed_into_a_file_come_once)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}};
    ASSERT_GT(write_entry(entry), 0);
    take_out(DBPN::code);
    // A copy with another day and without its mark, as if somebody had typed it.
    edit([this](std::string& text) {
        std::string copy = text.substr(text.find("\r1\t") + 1);
        replace_all(copy, "150326", "300426");
        replace_all(copy, mark_column, "");
        text += copy;
    });
    // The copy comes in once. The second import must recognise it by its contents, though it has
    // neither a mark nor a number of its own.
    for (const char* outcome : {"importate: 1, Errori: 0", "importate: 0, Errori: 0"}) {
        EXPECT_NE(take_in(DBPN::code).find(outcome), std::string::npos) << contents_of(error_log());
        EXPECT_EQ(all(DBPN::by_number()).size(), 2) << outcome;
    }
}

// Whatever is wrong with a file, a card comes in whole or stands in the log.
TEST_F(ByHand, damaged_files_leave_the_stock_as_their_cards_say)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"MAC", 2}}));
    confirmed(draft("DT", 11, hotel, {{"TAZ", 1}}));
    take_out(DBDF::code);
    const std::string by_hand = contents_of(file);
    const std::string sent = sent_by_other(documents);
    // A fixed seed repeats the same damage in each run.
    std::mt19937 random(39);
    // Cuts the text short, puts in a line of an odd kind, adds a long run of letters, replaces
    // everything with noise or spoils twenty single characters.
    const auto damaged = [&](std::string text) {
        const auto place = [&] { return random() % text.size(); };
        switch (random() % 5) {
        case 0:
            return text.substr(0, place());
        case 1:  // a variant that no card has
            return text.insert(text.find('\r', place()) + 1, std::to_string(random() % 200) + "\tx\r");
        case 2:
            return text.insert(place(), std::string(600, 'x'));
        case 3:
            std::ranges::generate(text, [&] { return static_cast<char>(random()); });
            return text;
        default:
            for (int n = 0; n < 20; ++n)
                text[place()] = static_cast<char>(random());
            return text;
        }
    };
    // Each round damages the file for a person's import and the one from the other branch, both
    // made from the intact text. Cards may be changed or added on the way; what counts is the
    // state afterwards.
    for (int round = 0; round < 40; ++round) {
        std::ofstream(file, std::ios::binary) << damaged(by_hand);
        take_in(DBDF::code);
        receive(documents, damaged(sent));
    }
    // However many cards came in, the stock must agree with them, and none may have been stored
    // without its rows.
    EXPECT_EQ(verifica_giacenze({}), 0);
    for (const auto& document : all(DBDF::by_internal_number()))
        EXPECT_FALSE(all(DBRI::by_head(document[DBDF::internal_number])).empty());
}

TEST_F(ByHand, cards_come_from_whatever_a_spreadsheet_makes_of_their_file)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"MAC", 2}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    for (const char separator : {';', ','}) {
        edit([&](std::string& text) {
            // The quoted line contains both separators that are tried. It mustn't be taken for the
            // line from which the separator is learnt.
            text = "\"// Una riga del registro, con virgola; e altro\"\n"
                + saved_again(exported, separator, "\n");
        });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find("importate: 0, Errori: 0"), said.npos) << said << contents_of(error_log());
        // The one card was read in full and found equal, so the import hasn't just passed over a
        // text that it didn't understand.
        EXPECT_NE(said.find("uguali al file: 1"), said.npos) << said;
    }
}

TEST_F(ByHand, cards_find_their_articles_though_a_spreadsheet_has_taken_their_zeros)
{
    Record<DBMG::Stored> article;
    ASSERT_GE(store_record(article.set(DBMG::MGCD, "00123").set(DBMG::description, "Filtro"), 0), 0);
    const Document note = saved(draft("DT", 10, bar, {{"00123", 2}}));
    take_out(DBDF::code);
    // The code 00123 becomes 123, as after a spreadsheet. The card that is there still has 00123,
    // and the two must count as the same.
    edit([](std::string& text) { replace_all(text, "\t00123\t", "\t123\t"); });
    std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("uguali al file: 1"), said.npos) << said << contents_of(error_log());
    // Without the stored card there is nothing to compare with, so the article itself has to be
    // found by its shortened code.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    EXPECT_EQ(all(DBRI::by_head(all(DBDF::by_internal_number())[0][DBDF::internal_number]))[0][DBRI::article],
        "00123");
}

// Of his VAT number and postcode; a draft goes on following his card.
TEST_F(ByHand, new_documents_have_their_party_as_on_his_card_though_a_spreadsheet_has_taken_zeros)
{
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFcp, "00184").set(DBCF::CFpr, "RM"); });
    const Document note = saved(draft("DT", 10, bar, {{"ZUC", 2}}));
    take_out(DBDF::code);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    // Takes the leading zeros from each cell that is a plain number. $1 is the rest of the number;
    // a lone zero stays, as the pattern asks for a digit from 1 to 9.
    edit([](std::string& text) { replace_all(text, "\t0+([1-9]\\d*)(?=\t)", "\t$1"); });
    // Makes sure that the VAT number did lose its zero; otherwise the test would show nothing.
    ASSERT_NE(contents_of(file).find("\t9235810349\t"), std::string::npos) << contents_of(file);
    const std::string said = take_in(DBDF::code);
    EXPECT_NE(said.find("importate: 1, Errori: 0"), said.npos) << said << contents_of(error_log());
    const auto taken = all(DBDF::by_internal_number())[0];
    // The zeros return from the customer's card. The document also has to count as agreeing with
    // that card, or it wouldn't follow later changes of it.
    EXPECT_EQ(taken[DBDF::vat_number] + ' ' + taken[DBDF::postcode], "09235810349 00184");
    EXPECT_TRUE(taken[DBDF::party_as_on_card]);
}

// One number that somebody has typed as text has its zero, all others have lost theirs; or one alone lacks
// it.
TEST_F(ByHand, documents_keep_their_zeros_whatever_the_others_have)
{
    for (const int quantity : {1, 2, 3})
        saved(draft("DT", 10, bar, {{"ZUC", quantity}}));
    take_out(DBDF::code);
    const std::string exported = contents_of(file);
    // In the first case the numbers have lost their zeros and one was typed anew, which is a real
    // change. In the second one number alone lacks its zero among others that have theirs, so it
    // is reported and not stored.
    const struct {
        bool is_shortened;
        const char* number;
        const char* outcome;
    } cases[] = {{true, "01234567897", "importate: 1, Errori: 0, Warning: 0"},
        {false, "9235810349", "importate: 0, Errori: 0, Warning: 1"}};
    for (const auto& c : cases) {
        edit([&](std::string& text) {
            text = exported;
            if (c.is_shortened)
                replace_all(text, "\t09235810349\t", "\t9235810349\t");
            put_cell(text, 1, "DFPI \\ Partita IVA", c.number);
        });
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(c.outcome), said.npos) << said << contents_of(log_here(".msg"));
        const auto documents = all(DBDF::by_internal_number());
        // The documents that nobody has edited keep their full number in both cases.
        EXPECT_EQ(documents[1][DBDF::vat_number], "09235810349");
        EXPECT_EQ(documents[2][DBDF::vat_number], "09235810349");
        // Puts the number of the first document back for the next case.
        change(DBDF::by_internal_number(documents[0][DBDF::internal_number]),
            [](auto& document) { document.set(DBDF::vat_number, "09235810349"); });
    }
}

// Of the article 00123, its lot 0457 and its serial number 010326.
TEST_F(ByHand, cards_find_their_lots_though_a_spreadsheet_has_taken_their_zeros)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "00123").set(DBMG::description, "Filtro").set(DBMG::has_lots, true);
    ASSERT_GE(store_record(article, 0), 0);
    const Document note = saved(draft("DT", 10, bar, {{"00123", 3}}));
    // Three pieces: two of lot 0457 and one of 010326, which looks like a date without its zero,
    // too.
    const RowWithLots row {1, "00123", {{0, "0457", 2}, {0, "010326", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    ASSERT_GT(
        do_export({.archive = &archive(DBDF::code), .names = true, .all = true, .lots = true}, file), 0);
    edit([](std::string& text) { replace_all(text, "\t0+([1-9]\\d*)(?=\t)", "\t$1"); });
    ASSERT_NE(contents_of(file).find("99\t123\t457\t2"), std::string::npos) << contents_of(file);
    // After each import there must still be two lots with 2 and 1 unloaded. A code taken as it
    // stands in the sheet would have made a third.
    const auto expect_lots = [&](const char* outcome) {
        const std::string said = take_in(DBDF::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(error_log());
        EXPECT_EQ(all(DBLO::by_number()).size(), 2) << outcome;
        EXPECT_EQ(find_record(DBLO::by_article("00123", "0457"))[DBLO::unloaded], 2) << outcome;
        EXPECT_EQ(find_record(DBLO::by_article("00123", "010326"))[DBLO::unloaded], 1) << outcome;
    };
    expect_lots("uguali al file: 1");
    // A quantity with decimals is the same quantity, so the card still counts as equal.
    edit([](std::string& text) { replace_all(text, "99\t123\t457\t2\t", "99\t123\t457\t2,00\t"); });
    expect_lots("uguali al file: 1");
    edit([](std::string& text) { replace_all(text, "Filtro", "Filtro nuovo"); });
    expect_lots("importate: 1, Errori: 0");
    // As a new card the note has to find article and lots by their shortened codes, with nothing
    // stored to lead the way.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    expect_lots("importate: 1, Errori: 0");
    // Article 124 doesn't exist, with zeros or without. The note is refused, and the lots stay as
    // they were.
    edit([](std::string& text) { replace_all(text, "99\t123\t457", "99\t124\t457"); });
    expect_lots("importate: 0, Errori: 1");
    EXPECT_NE(contents_of(error_log()).find("Manca: Articoli 124"), std::string::npos);
}

// Those of the program that the firm has had, a line each.
TEST_F(ByHand, open_items_come_without_rows_and_only_once)
{
    edit([](std::string& text) {
        // The headings are Italian words without codes. The two lines write their dates and
        // amounts differently, and the second has a letter in its number and no terms of payment.
        text = "Cliente/fornitore;Causale;Documento n.;Data documento;Pagamento;Imponibile;IVA\n"
               "C00001;FV;88;15/11/2025;BB30;100,00;22,00\nC00002;FV;A/91;2025-12-10;;1.000,00;220,00\n";
    });
    // The second time both lines are refused: the items are there already, and the lines carry
    // nothing that would make them changes.
    for (const char* outcome : {"importate: 2, Errori: 0", "importate: 0, Errori: 2"}) {
        const std::string said = take_in(DBPA::code);
        EXPECT_NE(said.find(outcome), said.npos) << said << contents_of(error_log());
    }
    // The year 25 comes from the document's date. 100 and 22 of VAT give 122, all in one
    // instalment.
    const auto item = find_record(DBPA::by_document("C00001", "25", "88"));
    EXPECT_EQ(item[DBPA::balance].euro, 122);
    EXPECT_EQ(item[DBPA::instalments[0]][DBPA::Instalment::amount].euro, 122);
    // An open item makes sense without rows. A movement without them would move nothing, so the
    // same kind of file is refused for that archive.
    EXPECT_EQ(do_import({.archive = &archive(DBMV::code)}, file), refusal::movement_rows_needed);
}

TEST_F(ByHand, files_for_spreadsheets_are_refused)
{
    confirmed(draft("FT", 10, bar, {{"ZUC", 1}, {"TAZ", 1}}));
    for (const bool names : {true, false}) {
        // Puts the head's cells beside each row, which repeats the head for every row of a
        // document.
        ASSERT_GT(
            do_export({.archive = &archive(DBDF::code), .names = names, .heads_beside_rows = true}, file), 0);
        // Such a file is for reading in a spreadsheet and is refused as a whole, with names and
        // without, before any card is touched.
        EXPECT_EQ(do_import({.archive = &archive(DBDF::code)}, file), refusal::only_for_spreadsheets);
        EXPECT_EQ(documents_here(), 1);
    }
}

}
