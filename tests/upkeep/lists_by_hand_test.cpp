// Lists with a line a card that come back from a spreadsheet, while their cards were corrected at the desk.
#include "lists_by_hand.h"

#include "common/upkeep.h"
#include "kt4/base/date.h"
#include "kt4/files/replace.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/session/registry.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/kept_lines.h"
#include "records/DBCF.h"
#include "records/DBEF.h"

namespace norvo {
namespace {

using rules::Dec;

// Differs from ListsByHand only in the string handed to the base constructor. TEST_F names the
// suite after the fixture class, so these tests run and are filtered as BillsByHand.
class BillsByHand : public ListsByHand {
protected:
    BillsByHand()
        : ListsByHand("billed")
    {
    }
};

// Besides handing another string to the base, it adds a way to read an archive's present state as
// lines, which its test uses both to pick values and to check what was brought.
class TablesByHand : public ListsByHand {
protected:
    TablesByHand()
        : ListsByHand("counter")
    {
    }

    // Takes the archive out and has edit() hand over its lines; the callback merely copies them.
    // This goes over the fixture's own list, so a test that still needs that list must not call it
    // in between, and should type its changes into another file.
    Lines exported(Code archive) const
    {
        Lines all;
        take_out(archive);
        edit([&](const Lines& lines) { all = lines; });
        return all;
    }
};

}

TEST_F(ListsByHand, bring_only_what_somebody_has_changed_in_them)
{
    // The order matters: both prices leave with the list, then TAZ goes from 10 to 11 here. Its
    // line in the file is stale from then on, while MAC's gets a change of its own.
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    price("TAZ", 11);
    edit(put("MAC", "MGPR", "120"));
    // The outcome reads as cards brought, then lines refused. MAC's 120 differs from the 100 that
    // left, so it counts; TAZ's 10 is as it left and must not go over the 11.
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_NE(told.find("Cambiate qui nel frattempo, e non nel file: 1."), told.npos) << told;
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");

    // The sheet still says 120 for MAC, which it has already brought. Measured against the 100
    // that left, it would look like a fresh change and undo the 125; measured against what came
    // last, it is untouched.
    price("MAC", 125);  // and the sheet comes once more, with another line
    edit(put("TAZ", "MGDE", "Tazzine blu"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "125 11");
    // The same file a further time has nothing new in it, although its prices for both cards
    // differ from those stored here.
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
}

// Of each archive a name, a note or whatever text it has was corrected at the desk.
TEST_F(ListsByHand, of_any_archive_take_back_nothing_when_nobody_has_touched_them)
{
    int corrected = 0;
    for (const archinfo* const archive : archives_as_text(TextWay::in)) {
        if (archive->code == DBLP::code)
            continue;
        take_out(archive->code);
        // The archive tells the length of a record, and both buffers need it: the record is read,
        // changed and compared as raw bytes.
        const database::Archive& stored = *database::find_archive(archive->code);
        std::vector<std::byte> record(stored.length), after(stored.length);
        std::int32_t number = 0;
        {
            // The block ends the walk before the record it found is written back. A number of 0
            // means that the archive has no card, and such an archive is passed over below.
            database::Walk walk(archive->code, 1);
            number = walk.next(record);
        }
        const Field* const text = name_field(*archive);
        if (number == 0 || !text)
            continue;
        stored::put_text(text->in(std::span(record)), "Qui");
        // Writing may alter more of the record than the text, so it is read again. The buffer then
        // holds exactly what stands stored, and the comparison after the list has come back can be
        // made byte for byte.
        ASSERT_GE(ZRTPutRecordFromRecID(archive->code, number, record), 0);
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, number, record), 0);  // with its moment
        EXPECT_EQ(take_in(archive->code), "0/0") << archive->definition->name << told << log();
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, number, after), 0);
        // An outcome of 0/0 alone would not show a card that was written without being counted;
        // equal bytes do.
        EXPECT_TRUE(after == record) << archive->definition->name;
        ++corrected;
    }
    // Archives without a card or a name field are skipped, so the loop could pass without having
    // tried anything. At least 16 archives have to get this far.
    EXPECT_GT(corrected, 15);
}

// Whatever the card's form makes of it: the first card gets each cell of another one.
TEST_F(TablesByHand, of_any_archive_change_any_of_their_cells)
{
    // The changes go into a file of their own, because exported() writes the fixture's list anew
    // after each cell.
    const FileSpec typed = scratch / "modifiche.csv";
    int changed = 0;
    for (const archinfo* const archive : archives_as_text(TextWay::in)) {
        // Left out are archives whose definition has rows, list prices, and those where a line
        // can't be told to belong to one card: there the two-column file below would not say which
        // card it means.
        if (archive->definition->rows || archive->code == DBLP::code
            || !KeptLines::tell_cards_apart(*archive))
            continue;
        const Lines lines = exported(archive->code);
        // It takes the titles, the card that is changed and at least one other card to borrow a
        // value from.
        if (lines.size() < 3)
            continue;
        const std::size_t code = column(lines, code_text(key_field(*archive).id));
        for (std::size_t cell = 0; cell < lines[0].size(); ++cell) {
            // Looks for another card's value that isn't empty and differs from the first card's.
            // For the code's own column nothing is ever found, since another code there would name
            // another card.
            const auto other = std::ranges::find_if(lines.begin() + 1, lines.end(), [&](const auto& line) {
                return cell != code && !line[cell].empty() && line[cell] != lines[1][cell];
            });
            if (other == lines.end())
                continue;
            // Two titles and one line: the card's code and the borrowed cell. The stream is a
            // temporary that ends with this statement, so the file is closed and complete before
            // take_in() reads it.
            std::ofstream(typed) << lines[0][code] << ';' << lines[0][cell] << '\n'
                                 << lines[1][code] << ';' << as_field((*other)[cell], ';') << '\n';
            take_in(archive->code, typed);
            EXPECT_EQ(exported(archive->code)[1][cell], (*other)[cell])
                << archive->definition->name << ' ' << lines[0][cell] << told << log();
            ++changed;
        }
    }
    // Guards against a loop that skips nearly everything: more than 80 cells must really have been
    // tried.
    EXPECT_GT(changed, 80);
}

TEST_F(ListsByHand, of_any_archive_leave)
{
    for (const archinfo* const archive : archives_as_text(TextWay::out)) {
        // Goes through the archives that may leave, not just those that may come in, and takes
        // each with all its text fields, list prices included.
        EXPECT_GE(do_export({.archive = archive, .fields = all_text_fields(*archive)}, file), 0);
        // file_size() throws if there is no file at all, which also fails the test.
        EXPECT_GT(std::filesystem::file_size(file.c_str()), 0u) << archive->definition->name;
    }
}

// Of a card that was changed on both sides each keeps his cells, unless it was the same one.
TEST_F(ListsByHand, change_cards_beside_what_was_corrected_here)
{
    take_out(DBCF::code);
    // The telephone is corrected here and the e-mail in the sheet. They are different cells of one
    // card, so both survive and the card counts as brought.
    change(DBCF::by_code("C00001"), DBCF::CFte, "0522 1");
    edit(put("C00001", "CFEM", "bar@example.com"));
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    const auto customer = find_record(DBCF::by_code("C00001"));
    EXPECT_EQ(customer[DBCF::CFte] + ' ' + customer[DBCF::CFEM], "0522 1 bar@example.com");

    // Now the same cell differs on both sides: "0522 1" here, "0522 2" in the file, and neither is
    // what had left. No side can win, so the line is refused and the card stays as it is.
    edit(put("C00001", "CFte", "0522 2"));
    // The second round shows that a refusal isn't remembered as if the line had been brought: the
    // same file has to be refused again, with the same explanation in the log.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(take_in(DBCF::code), "0/1") << told;
        EXPECT_NE(log().find("è cambiata anche qui"), std::string::npos) << log();
        EXPECT_NE(log().find("// Campo: Telefono"), std::string::npos) << log();
        EXPECT_EQ(find_record(DBCF::by_code("C00001"))[DBCF::CFte], "0522 1");
    }
}

TEST_F(ListsByHand, take_a_price_off_only_where_the_person_wants_that)
{
    // Three cases in one list: MAC keeps its price here and is emptied in the sheet, TAZ leaves
    // without a price and gets 10 here, and CAF goes from 5 to 6 here while the sheet empties it.
    price("MAC", 100);
    price("TAZ", 0);
    price("CAF", 5);
    take_out(DBMG::code);
    price("TAZ", 10);
    price("CAF", 6);
    edit([](Lines& lines) {
        for (const char* const code : {"MAC", "CAF"})
            cell(lines, code, "MGPR") = "";
    });
    const auto prices = [] { return price_of("MAC") + ' ' + price_of("TAZ") + ' ' + price_of("CAF"); };
    // Without the person's consent the emptied cells bring nothing and are not refused either. The
    // wish stays open, however often the file comes: the same file can still empty the prices
    // further down.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
        EXPECT_EQ(prices(), "100 10 6");
    }
    wants_prices_off = true;
    // MAC and CAF lose their prices. CAF's was corrected to 6 here, yet it is emptied and not
    // refused, since the person has agreed to it.
    EXPECT_EQ(take_in(DBMG::code), "2/0") << told << log();
    EXPECT_EQ(prices(), "0 10 0");  // TAZ had none when it left
}

TEST_F(ListsByHand, may_take_back_what_they_have_brought)
{
    price("MAC", 100);
    take_out(DBMG::code);
    // The second value, 100, is what the list had left with. Compared with that it would seem
    // untouched and the card would stay at 120; it has to be compared with the 120 that came last.
    for (const char* euro : {"120", "100", "120"}) {
        edit(put("MAC", "MGPR", euro));
        EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
        EXPECT_EQ(price_of("MAC"), euro);
    }
}

// Whatever has become of the sheet: TAZ was corrected here, MAC there.
TEST_F(ListsByHand, are_known_whatever_a_spreadsheet_has_made_of_them)
{
    const auto nothing = [](Lines&) {};
    // Each case says what a spreadsheet does to the list besides the one real change, MAC's price.
    // The label also becomes the file's name and is printed when a case fails.
    const struct {
        const char* what;
        std::function<void(Lines&)> change;
    } cases[] = {
        {"renamed", nothing},
        {"sorted", [](Lines& lines) { std::ranges::reverse(lines.begin() + 1, lines.end()); }},
        {"columns moved",
            [](Lines& lines) {
                // The titles' line is turned round like the others, so each title still stands
                // over its own column.
                for (auto& line : lines)
                    std::ranges::reverse(line);
            }},
        {"columns left out",
            [](Lines& lines) {
                // Both places are looked up before the loop, because the first line it shortens is
                // the titles' own, and after that the old positions would no longer fit.
                const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
                for (auto& line : lines)
                    line = {line[code], line[euro]};
            }},
        {"numbers with points", [](Lines& lines) { cell(lines, "TAZ", "MGPR") = "1.600,00"; }},
        {"whole numbers with points", [](Lines& lines) { cell(lines, "TAZ", "MGPR") = "1.600"; }},
        {"no other decimals",
            [](Lines& lines) {
                // Cuts the decimals off, so "100,00" becomes "100". A text without a comma stays
                // whole, as find() gives npos and substr() then takes everything; the title is
                // such a text.
                const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
                for (auto& line : lines)
                    line = {line[code], line[euro].substr(0, line[euro].find(','))};
                // With no decimals left in the list, "1.600" could be read as 1600 or as little
                // more than one and a half. It has to be recognised as the 1600 that left.
                cell(lines, "TAZ", "MGPR") = "1.600";
            }},
        {"zeros lost", [](Lines& lines) { cell(lines, "TAZ", "MGBC") = "12345678905"; }},
        {"barcode shortened", [](Lines& lines) { cell(lines, "MAC", "MGBC") = "8,00123E+12"; }},
    };
    for (const int machine = 120; const auto& c : cases) {
        // Each round sets all four values anew, since the one before has left MAC at 120, TAZ at
        // 1700 and the barcodes at 98 and 99.
        price("MAC", 100);
        price("TAZ", 1600);
        // The leading zero is there to be lost in the "zeros lost" case, and the 13 digits of
        // MAC's barcode to be shortened to 8,00123E+12.
        change(DBMG::by_code("TAZ"), DBMG::barcode, "012345678905");
        change(DBMG::by_code("MAC"), DBMG::barcode, "8001234567897");
        take_out(DBMG::code);
        // These corrections come after the list has left. Should any reshaped cell be taken for a
        // person's change, it would meet one of them and show up as a refusal or as an old value
        // back on the card.
        price("TAZ", 1700);
        change(DBMG::by_code("TAZ"), DBMG::barcode, "99");
        change(DBMG::by_code("MAC"), DBMG::barcode, "98");
        // This later list already has TAZ at 1700. If the renamed file were measured against it,
        // the 1600 would look typed by somebody and undo the correction.
        take_out(DBMG::code, scratch / "altro.txt");  // somebody makes a list, too
        const FileSpec renamed = scratch / (std::string(c.what) + ".csv").c_str();
        // MAC's price is set first and the case's reshaping done on top of it. The result goes to
        // the new name, and the fixture's own list stays as it left.
        edit(file, renamed, [&](Lines& lines) {
            cell(lines, "MAC", "MGPR") = std::to_string(machine);
            c.change(lines);
        });
        EXPECT_EQ(take_in(DBMG::code, renamed), "1/0") << c.what << told << log();
        EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), std::to_string(machine) + " 1700") << c.what;
        EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::barcode], "99") << c.what;
        EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::barcode], "98") << c.what;
    }
}

// What it takes for a number or a day is the text that left, whoever has written it so.
TEST_F(ListsByHand, are_as_they_left_where_a_spreadsheet_has_only_rewritten_them)
{
    // The text a card has and what a spreadsheet makes of it: a formula worked out, a plus sign or
    // zeros dropped, a point taken for thousands, a last decimal cut, or a day made of "10-12" and
    // "3-4".
    const struct {
        const char *left, *shown;
    } cases[] = {{"=5", "5"}, {"+390522123", "390522123"}, {"1.500", "1500"}, {"3,50", "3,5"},
        {"0123", "123"}, {"10-12", "10-dic"}, {"3-4", "03/04/2026"}};
    for (const auto& c : cases) {
        change(DBMG::by_code("TAZ"), DBMG::barcode, c.left);
        take_out(DBMG::code);
        edit(put("TAZ", "MGBC", c.shown));
        // Twice, since being recognised as merely rewritten must not depend on whether the file
        // has come before.
        for (int times = 0; times < 2; ++times) {
            EXPECT_EQ(take_in(DBMG::code), "0/0") << c.left << told << log();
            // The report counts the rewritten cell. Its wording has 123 and 0123 as a fixed
            // example, so the same text is looked for in each case.
            EXPECT_NE(told.find("come 123 per 0123: 1."), told.npos) << c.left << told;
        }
        // Now the line has a real change in another cell and the card is written. The rewritten
        // barcode must not come along with it: the card keeps "=5" and not "5".
        edit([&](Lines& lines) { cell(lines, "TAZ", "MGDE") += '.'; });
        EXPECT_EQ(take_in(DBMG::code), "1/0") << c.left << told << log();
        EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::barcode], c.left);
        // "7" is no way of showing any of the texts above, so it is a person's change and is
        // brought.
        edit(put("TAZ", "MGBC", "7"));
        EXPECT_EQ(take_in(DBMG::code), "1/0") << c.left << told << log();
        EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::barcode], "7");
    }
}

TEST_F(ListsByHand, bring_a_copied_line_as_a_new_card_though_its_code_looks_like_a_day)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "10-20").set(DBMG::description, "Scatola").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    take_out(DBMG::code);
    // The copy is a value of its own and not a reference into the lines, because push_back() may
    // move them all and leave the iterator pointing nowhere.
    edit([&](Lines& lines) {
        const auto code = static_cast<std::size_t>(column(lines, "MGCD"));
        const auto box = std::ranges::find_if(lines, [&](const auto& line) { return line[code] == "10-20"; });
        auto copy = *box;
        copy[code] = "10-20-30";
        lines.push_back(copy);
    });
    // One card is brought, the new one. The code "10-20-30" must not be taken for a spreadsheet's
    // way of showing "10-20", or the copy would pass for the original's line and no card would be
    // made.
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_TRUE(has_record(DBMG::by_code("10-20-30")));
}

TEST_F(ListsByHand, give_a_copied_article_no_orders_of_its_original_and_no_word_about_them)
{
    // Makes sure that the original really has orders. Without the 50 the zero expected of the copy
    // would prove nothing.
    ASSERT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 50);
    change(DBMG::by_code("TAZ"), DBMG::barcode, "");  // which a copy would have as well
    // The first list is taken out with all text fields and the second with code, description and
    // the committed quantity alone, so the copy is tried with many and with few cells to be known
    // by.
    std::vector<Code> columns;
    for (const IndexColumn& field : all_text_fields(archive_of(DBMG::code)))
        columns.push_back(field.item.id);
    // A list with all figures brings them to a firm that has posted nothing.
    for (const auto& [code, taken_out] :
        {std::pair {"TAZ2", columns}, {"TAZ3", {DBMG::MGCD.id, DBMG::description.id, DBMG::committed.id}}}) {
        take_out_columns(DBMG::code, taken_out);
        // Puts the new code over TAZ in its own line, which leaves all the other cells those of
        // TAZ, the 50 among them.
        edit(put("TAZ", "MGCD", code));
        for (const char* outcome : {"1/0", "0/0"}) {
            EXPECT_EQ(take_in(DBMG::code), outcome) << told << log();
            // The 50 came along by copying and nobody typed it as a change of stock, so the report
            // must not warn of it, neither when the card is made nor when the file comes again.
            EXPECT_NE(told.find("Warning: 0"), told.npos) << told << log();
        }
        EXPECT_EQ(find_record(DBMG::by_code(code))[DBMG::committed], 0);
    }
}

TEST_F(ListsByHand, never_write_a_card_over_another_whose_code_a_spreadsheet_shows_alike)
{
    // Two pairs come to look alike: 0123 and 123 both show as 123, 1.10 and 1.1 both as 1.1. The
    // codes 1.000 and 10-12 turn into 1000 and 10-dic, which no card here has.
    const struct {
        const char *code, *name, *shown;
    } articles[] = {{"0123", "Cucchiai", "123"}, {"123", "Forchette", "123"}, {"1.000", "Piatti", "1000"},
        {"10-12", "Chiavi", "10-dic"}, {"1.10", "Viti", "1.1"}, {"1.1", "Dadi", "1.1"}};
    for (const auto& one : articles) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, one.code).set(DBMG::description, one.name).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
        price(one.code, 5);
    }
    const auto as_shown = [&](Lines& lines) {
        for (auto& line : lines)
            for (const auto& one : articles)
                if (std::string& code = line[column(lines, "MGCD")]; code == one.code) {
                    // The code now holds the shown text, and later rows of the table would be
                    // compared with that instead of the code that left; the break ends the search
                    // here.
                    code = one.shown;
                    break;
                }
    };
    // Puts each card's description beside its price, so that a line written to its lookalike shows
    // in the text even if the number of changes is right.
    const auto prices = [&] {
        std::string all;
        for (const auto& one : articles)
            all += find_record(DBMG::by_code(one.code))[DBMG::description] + ' ' + price_of(one.code) + ' ';
        return all;
    };
    take_out(DBMG::code);
    edit(as_shown);
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 5 Forchette 5 Piatti 5 Chiavi 5 Viti 5 Dadi 5 ");
    // The shown codes must not be taken for new articles either.
    EXPECT_FALSE(has_record(DBMG::by_code("1000")) || has_record(DBMG::by_code("10-DIC")));

    // The lines are found by their names, since the codes in them no longer tell one from the
    // other.
    for (const auto& one : articles)
        edit(put(one.name, "MGPR", "6"));
    // Two lines say 123 and two say 1.1, and still all six prices reach their own cards, because
    // the other cells are as they left.
    EXPECT_EQ(take_in(DBMG::code), "6/0") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 6 Forchette 6 Piatti 6 Chiavi 6 Viti 6 Dadi 6 ");

    // Now the two lines with 123 have names that neither card had. Nothing is left to tell whose
    // line is whose, so both are refused and the names stay.
    edit([](Lines& lines) {
        cell(lines, "Cucchiai", "MGDE") = "Mestoli";
        cell(lines, "Forchette", "MGDE") = "Coltelli";
    });
    EXPECT_EQ(take_in(DBMG::code), "0/2") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 6 Forchette 6 Piatti 6 Chiavi 6 Viti 6 Dadi 6 ");
}

TEST_F(ListsByHand, of_cards_to_delete_mean_those_that_a_spreadsheet_shows_so)
{
    const std::pair<const char*, const char*> articles[]
        = {{"0123", "Cucchiai"}, {"123", "Forchette"}, {"1.10", "Viti"}, {"1.1", "Dadi"}};
    for (const auto& [code, name] : articles) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, name).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    }
    take_out(DBMG::code);
    // Keeps the titles and the lines of 0123 and 1.10, then gives them the codes 123 and 1.1. Read
    // literally, these are the codes of the two cards that were taken off the list and must stay.
    edit([](Lines& lines) {
        std::erase_if(lines, [&, titles = lines[0]](const auto& line) {
            return line != titles
                && std::ranges::count(line, "Cucchiai") + std::ranges::count(line, "Viti") == 0;
        });
        cell(lines, "Cucchiai", "MGCD") = "123";
        cell(lines, "Viti", "MGCD") = "1.1";
    });
    const archinfo& archive = archive_of(DBMG::code);
    EXPECT_GE(do_import({&archive, all_text_fields(archive), TextImport::Does::remove}, file), 0);
    // Expected to remain are exactly those whose codes stand literally in the file; the two that
    // the lines had left for are gone. The comparison is made with std::string so that texts are
    // compared and not pointers.
    for (const auto& [code, name] : articles)
        EXPECT_EQ(has_record(DBMG::by_code(code)), code == std::string("123") || code == std::string("1.1"))
            << name << log();
}

// "PANE" may be another article by then.
TEST_F(ListsByHand, of_cards_to_delete_ask_about_what_was_changed_here_since)
{
    const auto add = [](std::string_view code, std::string_view name) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, name).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    };
    std::string question;
    // Deletes by the fixture's list and returns the names that are left. It says yes only to the
    // question about changes since the export, and only if wants_changed; any other question gets
    // a no. The words of the last such question stay in question for the test to look at.
    const auto left_after_removal = [&](Code code, bool wants_changed) {
        const archinfo& archive = archive_of(code);
        Unattended asked;
        asked.decides = [&](std::string_view words) {
            const bool is_asked = words.find("dopo l'esportazione") != words.npos;
            if (is_asked)
                question = words;
            return is_asked && wants_changed;
        };
        EXPECT_GE(do_import({&archive, all_text_fields(archive), TextImport::Does::remove}, file), 0);
        std::string left;
        for (const char* name : {"LATTE", "PANE", "SALE"}) {
            const auto article = find_record(DBMG::by_code(name));
            // For articles the card itself is looked up, for list prices the article's entry in
            // list 1. Deleting a price leaves its article, so the article's existence alone would
            // say nothing there.
            if (code == DBMG::code ? bool(article) : has_record(DBLP::by_list(1, article.id)))
                left += std::string(name) + ' ';
        }
        return left;
    };
    // The list is also what gets deleted, so every line but the titles and these three has to go
    // first. The titles are captured as a copy, since erase_if() moves lines about while it
    // compares.
    const auto only_those = [](Lines& lines) {
        std::erase_if(lines, [titles = lines[0]](const auto& line) {
            return line != titles && std::ranges::count(line, "LATTE") == 0
                && std::ranges::count(line, "PANE") == 0 && std::ranges::count(line, "SALE") == 0;
        });
    };
    // Writes over the entry in list 1 if there is one, and otherwise makes a new one, with 0 as
    // its number. An ASSERT in a lambda only leaves the lambda; the test itself goes on.
    const auto put_price = [](std::string_view code, int euro) {
        const std::int32_t article = find_record(DBMG::by_code(code)).id;
        auto price = find_record(DBLP::by_list(1, article));
        const std::int32_t known = price ? price.id : 0;
        price.set(DBLP::price_list, 1).set(DBLP::article, article).set(DBLP::price, {0, euro});
        ASSERT_GE(store_record(price, known), 0);
    };
    for (const char* code : {"LATTE", "PANE", "SALE"}) {
        add(code, "Da eliminare");
        put_price(code, 10);
    }
    take_out(DBLP::code);
    edit(only_those);
    put_price("SALE", 11);
    // SALE went from 10 to 11 after the list had left, so it is asked about and kept on a no.
    // LATTE and PANE are as they left and go without being kept back.
    EXPECT_EQ(left_after_removal(DBLP::code, false), "SALE ");
    EXPECT_NE(question.find("SALE · Prezzo: 11,00"), question.npos) << question;
    // The same list comes again and the answer is yes, so the last price goes as well. That the
    // other two are gone already doesn't make the call fail.
    EXPECT_EQ(left_after_removal(DBLP::code, true), "");

    take_out(DBMG::code);
    edit(only_those);
    price("SALE", 12);
    // PANE is deleted and made anew under its old code with another description. The line in the
    // list meant the former card, so the new one may only go if the person agrees.
    ASSERT_GE(dbx_do_deletefiles(archive_of(DBMG::code), find_record(DBMG::by_code("PANE")).id), 0);
    add("PANE", "Pane nero");
    // LATTE alone is as it left. SALE has another price and PANE is another card, and both stay on
    // a no.
    EXPECT_EQ(left_after_removal(DBMG::code, false), "PANE SALE ");
    EXPECT_NE(question.find("PANE · Descrizione: Pane nero"), question.npos) << question;
    EXPECT_EQ(left_after_removal(DBMG::code, true), "");
}

// The other price has followed.
TEST_F(ListsByHand, of_cards_to_delete_may_have_changed_them_before)
{
    const archinfo& archive = archive_of(DBMG::code);
    // The sheet changes one price and the card's other one is worked out from it. The sheet still
    // has the old text for that other one, which looks like a correction made here and must not
    // hold the deletion up. Each round ends with PANE deleted, so the next can add it again.
    for (const char* price : {"MGPR", "MGPV"}) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, "PANE").set(DBMG::description, "Pane").set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
        take_out(DBMG::code);
        edit([&](Lines& lines) {
            std::erase_if(lines, [titles = lines[0]](const auto& line) {
                return line != titles && std::ranges::count(line, "PANE") == 0;
            });
            cell(lines, "PANE", price) = "10";
        });
        EXPECT_EQ(take_in(DBMG::code), "1/0");
        EXPECT_GE(do_import({&archive, all_text_fields(archive), TextImport::Does::remove}, file), 0);
        EXPECT_FALSE(has_record(DBMG::by_code("PANE"))) << price << log();
    }
}

// Copied out of a sheet that had changed them before.
TEST_F(ListsByHand, of_cards_to_delete_know_what_another_list_has_changed)
{
    for (const char* code : {"PANE", "SALE"}) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, code).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    }
    take_out(DBMG::code);
    // Both cards get 12 by the list itself. What they differ by from the first export has
    // therefore come from the file and not from the desk.
    edit([](Lines& lines) { cell(lines, "PANE", "MGPR") = cell(lines, "SALE", "MGPR") = "12"; });
    EXPECT_EQ(take_in(DBMG::code), "2/0") << told << log();
    price("SALE", 13);
    const FileSpec old = scratch / "vecchi.csv";
    // The shorter list is copied from the sheet after it was taken in, so it says 12 for both
    // cards. It relies on the code being the first column.
    edit(file, old, [](Lines& lines) {
        std::erase_if(lines, [titles = lines[0]](const auto& line) {
            return line != titles && line[0] != "PANE" && line[0] != "SALE";
        });
    });
    const archinfo& articles = archive_of(DBMG::code);
    // PANE has the 12 that the list had brought and goes. SALE was set to 13 after that, so it is
    // kept.
    EXPECT_GE(do_import({&articles, all_text_fields(articles), TextImport::Does::remove}, old), 0);
    EXPECT_FALSE(has_record(DBMG::by_code("PANE"))) << log();
    EXPECT_TRUE(has_record(DBMG::by_code("SALE"))) << "changed since";
}

TEST_F(ListsByHand, of_codes_to_delete_may_be_called_as_an_export_was)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "PANE").set(DBMG::description, "Pane").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    take_out(DBMG::code);
    price("PANE", 12);
    constexpr std::string_view own = "Codice;Descrizione\nPANE;Pane\n";
    // Puts a person's own two-column list in the place of the export, under the same name. The
    // price changed since that export must not be a reason to keep the card, as this list never
    // left from here.
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(own))), 0);
    const archinfo& articles = archive_of(DBMG::code);
    EXPECT_GE(do_import({&articles, all_text_fields(articles), TextImport::Does::remove}, file), 0);
    EXPECT_FALSE(has_record(DBMG::by_code("PANE"))) << log();
}

TEST_F(ListsByHand, bring_nothing_back_that_a_later_one_of_their_name_had_corrected)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    const FileSpec saved = scratch / "articoli.csv";
    // Saved from the first export: MAC gets 120, TAZ still says 10. The second export, made after
    // TAZ had gone to 11, then takes the place of the first.
    edit(file, saved, put("MAC", "MGPR", "120"));
    price("TAZ", 11);
    take_out(DBMG::code);
    // Against the later export TAZ's 10 would look like a change from 11. The file has to be
    // recognised as coming from the earlier one, where 10 is simply what left.
    EXPECT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");

    take_out(DBMG::code);
    // Here the 10 is typed into a list that left with 11, so the same number is a decision this
    // time and is brought.
    edit(put("TAZ", "MGPR", "10"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("TAZ"), "10") << "who has seen the 11 wants it so";
}

TEST_F(ListsByHand, take_prices_back_to_what_an_earlier_one_of_their_name_said)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    price("MAC", 120);
    price("TAZ", 12);
    take_out(DBMG::code);
    const FileSpec saved = scratch / "articoli.csv";
    // Made from the second export, which said 120 and 12, and set back to what the first one had
    // said. The prices match the older list, yet they are changes and have to be brought.
    edit(file, saved, [](Lines& lines) {
        cell(lines, "MAC", "MGPR") = "100";
        cell(lines, "TAZ", "MGPR") = "10";
    });
    EXPECT_EQ(take_in(DBMG::code, saved), "2/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "100 10");
}

// Saved as text first, and then with semicolons.
TEST_F(ListsByHand, are_the_same_under_another_ending)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    // One list goes under three names: untouched as .tsv, changed to 120 in place, and changed
    // again to 130 as .csv.
    const FileSpec untouched = scratch / "articoli.tsv", saved = scratch / "articoli.csv";
    edit(file, untouched, [](Lines&) {});
    edit(put("MAC", "MGPR", "120"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    edit(file, saved, put("MAC", "MGPR", "130"));
    // The .csv is measured against what its sibling has brought, so going from 120 to 130 is a
    // change and no clash between two corrections.
    EXPECT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
    // The untouched copy still says 100 for MAC. That is what left, so it must not take the card
    // back from 130.
    EXPECT_EQ(take_in(DBMG::code, untouched), "0/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "130 10");
}

// Only what leaves counts among the lists that are remembered.
TEST_F(ListsByHand, are_known_however_many_others_have_come_back)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    const FileSpec other = scratch / "altro.txt";
    take_out(DBMG::code, other);
    price("TAZ", 11);
    // Twenty-two files, from 101 to 122, each with a name of its own. MAC is put back to 100 after
    // each, so the next one has something to bring.
    for (int euro = 101; euro < 123; ++euro) {
        const FileSpec saved = scratch / ("altro" + std::to_string(euro) + ".csv").c_str();
        edit(other, saved, put("MAC", "MGPR", std::to_string(euro)));
        ASSERT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
        price("MAC", 100);
    }
    // If lists that come in crowded out those that left, this one would pass for a person's own by
    // now, and its 10 would go over the 11.
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    EXPECT_EQ(price_of("TAZ"), "11");
}

// A colleague has the same list, and takes his time.
TEST_F(ListsByHand, are_known_however_often_another_comes)
{
    price("TAZ", 10);
    take_out(DBMG::code);
    const FileSpec of_bruno = scratch / "Bruno.csv";
    edit(file, of_bruno, put("TAZ", "MGDE", "Tazzine blu"));
    price("TAZ", 11);
    // The same file comes 25 times, with 100 to 124 for MAC, while the colleague's copy of the
    // list waits.
    for (int euro = 100; euro < 125; ++euro) {
        edit(put("MAC", "MGPR", std::to_string(euro)));
        ASSERT_EQ(take_in(DBMG::code), "1/0") << told << log();
    }
    // The colleague's copy has a new name for TAZ, and besides it the old prices of both cards.
    // The name alone is brought: MAC keeps the 124 and TAZ the 11 from here.
    EXPECT_EQ(take_in(DBMG::code, of_bruno), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "124 11");
}

// It shows 1600 as 1.600, and no other number of the list tells that this isn't little more than one.
TEST_F(ListsByHand, with_whole_numbers_alone_are_read_as_they_left)
{
    change(DBMG::by_code("MAC"), DBMG::minimum_purchase, Dec(1600));
    take_out(DBMG::code);
    change(DBMG::by_code("MAC"), DBMG::minimum_purchase, Dec(1700));
    // Leaves the code and one column of quantities without decimals, so nothing in the file shows
    // what a point stands for.
    edit([](Lines& lines) {
        const std::size_t code = column(lines, "MGCD"), least = column(lines, "MGMR");
        for (auto& line : lines)
            line = {line[code], line[least].substr(0, line[least].find(','))};
        cell(lines, "MAC", "MGMR") = "1.600";
        // MAC's "1.600" is the 1600 that had left, so the card keeps its 1700. TAZ's "2.400" was
        // typed there and has to be read the same way, as 2400.
        cell(lines, "TAZ", "MGMR") = "2.400";
    });
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::minimum_purchase], Dec(1700));
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::minimum_purchase], Dec(2400));
}

TEST_F(ListsByHand, are_known_without_the_ids_in_their_titles_and_with_commas)
{
    for (const bool has_commas : {false, true}) {
        price("MAC", 100);
        price("TAZ", 10);
        take_out(DBMG::code);
        price("TAZ", 11);
        // Another number in the second round keeps its file from being the one that had come in
        // the first.
        const std::string machine = has_commas ? "130" : "120";
        const FileSpec saved = scratch / "articoli.csv";
        edit(file, saved, [&](Lines& lines) {
            const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
            cell(lines, "MAC", "MGPR") = machine;
            for (auto& line : lines)
                line = {line[code], line[euro]};
            // The first round has bare titles, the second keeps those of the export but has commas
            // between the cells.
            if (!has_commas)
                lines[0] = {"Codice", "Prezzo"};
        });
        if (has_commas) {
            // Commas within numbers have to become points before the semicolons become commas; the
            // other way round the new separators would be turned into points too. The text is read
            // whole before the stream empties the same file.
            const std::string text = std::regex_replace(contents_of(saved), std::regex(","), ".");
            std::ofstream(saved, std::ios::binary) << std::regex_replace(text, std::regex(";"), ",");
        }
        EXPECT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
        EXPECT_NE(told.find("Cambiate qui nel frattempo, e non nel file: 1."), told.npos) << told;
        EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), machine + " 11");
    }
}

// A shop's price list, then that of a promotion, and the first one again.
TEST_F(ListsByHand, that_never_left_from_here_bring_all_that_stands_in_them_each_time)
{
    // Returns the outcome and the prices of TAZ and MAC in one text. It also checks that the
    // report says nothing of changes made here meanwhile, which would make no sense for a list
    // that has brought other values each time.
    const auto bring = [&](const char* name, const char* text) {
        const FileSpec own = scratch / name;
        std::ofstream(own) << text;
        const std::string outcome = take_in(DBMG::code, own);
        EXPECT_EQ(told.find("nel frattempo"), told.npos) << told;
        return outcome + ' ' + price_of("TAZ") + ' ' + price_of("MAC");
    };
    price("TAZ", 11);
    // An export that has left just before must not become the measure for these lists: TAZ's 10
    // differs from its 11 and is to be brought in full.
    take_out(DBMG::code);
    const char* const usual = "Codice;Prezzo\nTAZ;10\nMAC;100\n";
    EXPECT_EQ(bring("listino.csv", usual), "2/0 10 100") << log();
    EXPECT_EQ(bring("promo.csv", "Codice;Prezzo\nTAZ;8\nMAC;80\n"), "2/0 8 80") << log();
    // Word for word the file that came first. As the promotion came in between, its prices are
    // wanted again; comparing it with its own last arrival would find nothing to do.
    EXPECT_EQ(bring("listino.csv", usual), "2/0 10 100") << log();
    EXPECT_EQ(bring("listino.csv", usual), "0/0 10 100") << log();

    change(DBMG::by_code("TAZ"), DBMG::minimum_stock, Dec(5));
    // A zero that stands in the cell is a value, unlike an empty cell, and takes the minimum stock
    // from 5 to nothing.
    EXPECT_EQ(bring("listino.csv", "Codice;Scorta minima\nTAZ;0\n"), "1/0 10 100") << log();
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::minimum_stock], Dec());
}

// Whoever mends a line of it brings the whole list again, and may have called it otherwise.
TEST_F(ListsByHand, that_never_left_from_here_leave_what_was_corrected_since_they_came)
{
    const auto bring = [&](Code archive, const char* name, const std::string& text) {
        const FileSpec own = scratch / name;
        std::ofstream(own) << text;
        return take_in(archive, own);
    };
    const std::string titles = "Codice;Descrizione;Prezzo\n";
    EXPECT_EQ(bring(DBMG::code, "articoli.csv", titles + "TAZ;Tazze;10\nMAC;Macinino;100\n"), "2/0") << log();
    price("TAZ", 11);
    price("MAC", 105);
    // Only TAZ's description differs from what had come under the other name. Its price of 10 and
    // MAC's of 100 are as they came, so the 11 and the 105 from here stay.
    EXPECT_EQ(bring(DBMG::code, "articoli 2.csv", titles + "TAZ;Tazze blu;10\nMAC;Macinino;100\n"), "1/0");
    EXPECT_NE(told.find("Cambiate qui nel frattempo, e non nel file: 1."), told.npos) << told;
    EXPECT_EQ(price_of("TAZ") + ' ' + price_of("MAC"), "11 105");
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::description], "Tazze blu");
    // 12 is neither the 10 that had come nor the 11 from here, and it is brought all the same, not
    // refused as in a list that had left. MAC's 105 is what its card already has.
    EXPECT_EQ(bring(DBMG::code, "articoli.csv", titles + "TAZ;Tazze blu;12\nMAC;Macinino;105\n"), "1/0");
    EXPECT_EQ(price_of("TAZ") + ' ' + price_of("MAC"), "12 105");

    // The list gives the new customer no code, so the test finds by name the one that was assigned
    // here. Without such a customer it returns an empty text.
    const auto customer = [] {
        for (const auto& one : scan(DBCF::by_name("Bar Nuovo")))
            return one[DBCF::CFCD];
        return std::string();
    };
    const std::string parties = "Cliente;Località;Telefono\nBar Nuovo;Parma;0521 1\n";
    EXPECT_EQ(bring(DBCF::code, "clienti.csv", parties), "1/0") << told << log();
    change(DBCF::by_code(customer()), DBCF::CFte, "0521 9");
    // The line without a code has to lead to the same customer again: no second one is made, and
    // the corrected number stays.
    EXPECT_EQ(bring(DBCF::code, "clienti.csv", parties), "0/0") << told << log();
    EXPECT_EQ(find_record(DBCF::by_code(customer()))[DBCF::CFte], "0521 9");

    const std::string prices = "Listino;Codice;Prezzo\n1;MAC;80\n";
    const auto listed = [] { return find_record(DBLP::by_list(1, find_record(DBMG::by_code("MAC")).id)); };
    EXPECT_EQ(bring(DBLP::code, "listino.csv", prices), "1/0") << told << log();
    auto corrected = listed();
    corrected.set(DBLP::price, {0, 85});
    ASSERT_GE(store_record(corrected), 0);
    EXPECT_EQ(bring(DBLP::code, "listino.csv", prices), "0/0") << told << log();
    EXPECT_EQ(listed()[DBLP::price].euro.at(0).text(), "85");
    // The list raises the price from 80 to 90, so it goes over the 85 from here. The next round
    // has the same 90 on both sides, and nothing may be reported as changed here.
    const std::string raised = "Listino;Codice;Prezzo\n1;MAC;90\n";
    EXPECT_EQ(bring(DBLP::code, "listino.csv", raised), "1/0") << told << log();
    EXPECT_EQ(bring(DBLP::code, "listino.csv", raised), "0/0") << told << log();
    EXPECT_EQ(told.find("Cambiate qui nel frattempo"), told.npos) << told;
}

// The clerk may not change prices, and gives the supplier's list to who may.
TEST_F(ListsByHand, bring_to_the_next_person_what_the_first_one_may_only_read)
{
    const FileSpec prices = scratch / "listino.csv";
    std::ofstream(prices) << "Codice;Prezzo\nTAZ;10\n";
    price("TAZ", 9);
    // Makes the sale price read-only and refreshes the registry, so that the setting counts for
    // the next call. The checks are EXPECT and not ASSERT, so the setting is taken back even if
    // they fail.
    zrt_udp.field_options = {{DBMG::code, id("FM01"), DBMG::sale_price.id, field_right::read_only}};
    refresh_registry();
    EXPECT_EQ(take_in(DBMG::code, prices), "0/0") << told << log();
    zrt_udp.field_options.clear();
    refresh_registry();
    EXPECT_EQ(price_of("TAZ"), "9");
    // What the first person could not bring must not be remembered as having come. Otherwise the
    // 10 would look untouched the second time, and the 9 would stay.
    EXPECT_EQ(take_in(DBMG::code, prices), "1/0") << told << log();
    EXPECT_EQ(price_of("TAZ"), "10");
}

// They get their codes here.
TEST_F(ListsByHand, bring_new_customers_whose_corrections_here_stay)
{
    take_out(DBCF::code);
    // Adds a line with as many empty cells as there are titles and fills three of them, leaving
    // the code out.
    edit([](Lines& lines) {
        auto& added = lines.emplace_back(lines[0].size());
        added[column(lines, "CFDE")] = "Bar Nuovo";
        added[column(lines, "Località")] = "Parma";
        added[column(lines, "CFte")] = "0521 1";
    });
    const auto added = [] {
        for (const auto& customer : scan(DBCF::by_code()))
            if (customer[DBCF::CFDE] == "Bar Nuovo")
                return customer[DBCF::CFCD];
        return std::string();
    };
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    change(DBCF::by_code(added()), DBCF::CFte, "0521 9");
    // The file still has no code and the old number. Its line has to be known as that of the
    // customer it made the first time, so that it neither makes a second one nor undoes the
    // correction.
    EXPECT_EQ(take_in(DBCF::code), "0/0") << told << log();
    EXPECT_EQ(find_record(DBCF::by_code(added()))[DBCF::CFte], "0521 9");
}

TEST_F(ListsByHand, know_a_supplier_whose_line_has_no_code)
{
    take_out(DBCF::code);
    edit([](Lines& lines) {
        lines.push_back(*std::ranges::find_if(lines,
            [&, code = column(lines, "CFCD")](const auto& line) { return line[code].starts_with('F'); }));
        // Both are emptied because either would lead back to the supplier whose line was copied.
        for (const char* emptied : {"CFCD", "CFPI"})
            lines.back()[column(lines, emptied)].clear();
        lines.back()[column(lines, "CFDE")] = "Officina Nuova";
    });
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    // The line doesn't say a code, yet the new card has to get one that starts with F like the
    // original's, so its other cells must decide that.
    EXPECT_TRUE(find_record(DBCF::by_name("Officina Nuova"))[DBCF::CFCD].starts_with('F'));

    take_out(DBCF::code);
    edit([](Lines& lines) {
        // The place is looked up once, in the loop's first part, because the titles' line loses
        // that very column in the first round. Without any codes each line must still find its
        // card.
        for (const auto code = static_cast<std::ptrdiff_t>(column(lines, "CFCD")); auto& line : lines)
            line.erase(line.begin() + code);
    });
    EXPECT_EQ(take_in(DBCF::code), "0/0") << told << log();
}

// Inserted above or below: nobody can tell which one is the card's unless it is as it left.
TEST_F(ListsByHand, refuse_a_copied_line_whose_code_was_forgotten)
{
    price("MAC", 100);
    price("TAZ", 10);
    for (const bool is_above : {true, false})
        for (const bool is_changed : {false, true}) {  // the original, too
            take_out(DBMG::code);
            edit([&](Lines& lines) {
                const auto name = column(lines, "MGDE"), euro = column(lines, "MGPR");
                // The copy is taken before the original is changed and before insert(), which may
                // move the lines and make the iterator useless. MAC's line is looked up anew
                // afterwards.
                const auto original = std::ranges::find_if(
                    lines, [&](const auto& line) { return std::ranges::count(line, "TAZ") > 0; });
                auto copy = *original;
                copy[name] = "Tazzine blu";
                copy[euro] = "24";
                if (is_changed)
                    (*original)[euro] = "12";
                lines.insert(original + (is_above ? 0 : 1), copy);
                // Gives 122, 123, 120 and 121 over the four rounds, so MAC has one real change in
                // each and shows that the refused lines don't hold up the rest.
                cell(lines, "MAC", "MGPR") = std::to_string(120 + 2 * is_above + is_changed);
            });
            // If the original is as it left, it is known as TAZ's and the copy alone is refused.
            // If it was changed to 12, either line could be the card's, so both are refused and
            // the price stays 10.
            EXPECT_EQ(take_in(DBMG::code), is_changed ? "1/2" : "1/1") << is_above << told << log();
            EXPECT_NE(log().find("anche in un'altra riga"), std::string::npos) << log();
            EXPECT_EQ(price_of("TAZ"), "10") << is_above << is_changed;
        }
}

// His numbers would make it the same customer.
TEST_F(ListsByHand, refuse_a_copied_customer_beside_his_own_line)
{
    for (const bool is_above : {true, false}) {
        take_out(DBCF::code);
        edit([&](Lines& lines) {
            const auto original = std::ranges::find_if(
                lines, [](const auto& line) { return std::ranges::count(line, "C00001") > 0; });
            auto copy = *original;
            copy[column(lines, "CFCD")].clear();
            copy[column(lines, "CFte")] = "0721 1";
            lines.insert(original + (is_above ? 0 : 1), copy);
        });
        // The original's line is untouched and brings nothing, and the copy without a code is
        // refused, whether it stands above or below. Its telephone must not reach the customer's
        // card.
        EXPECT_EQ(take_in(DBCF::code), "0/1") << told << log();
        EXPECT_NE(find_record(DBCF::by_code("C00001"))[DBCF::CFte], "0721 1");
    }
}

TEST_F(ListsByHand, refuse_a_new_card_whose_code_another_one_has_got_here_meanwhile)
{
    take_out(DBCF::code);
    Record<DBCF::Stored> customer;
    // The card is made after the list has left, so the list knows nothing of it. Somebody then
    // gives the same code to another customer there, and the line must not be written over this
    // one.
    ASSERT_GT(add_card(customer.set(DBCF::CFCD, "C00088").set(DBCF::CFDE, "Trattoria Uno")), 0);
    edit([](Lines& lines) {
        auto& line = lines.emplace_back(lines[0].size());
        line[column(lines, "CFCD")] = "C00088";
        line[column(lines, "CFDE")] = "Forno Neri";
    });
    EXPECT_EQ(take_in(DBCF::code), "0/1") << told;
    EXPECT_NE(log().find("Trattoria Uno"), std::string::npos) << log();
    EXPECT_EQ(find_record(DBCF::by_code("C00088"))[DBCF::CFDE], "Trattoria Uno");
}

TEST_F(ListsByHand, know_a_customer_written_here_since_by_what_their_line_says_of_him)
{
    take_out(DBCF::code);
    Record<DBCF::Stored> customer;
    customer.set(DBCF::CFCD, "C00088").set(DBCF::CFDE, "Trattoria Uno").set(DBCF::CFCA, "17");
    ASSERT_GT(add_card(customer), 0);
    // The new line has no code and a longer name, but the same CFCA of 17 as the card written here
    // since. That is enough to change this customer instead of making another.
    edit([](Lines& lines) {
        auto& line = lines.emplace_back(lines[0].size());
        line[column(lines, "CFDE")] = "Trattoria Uno di Rossi";
        line[column(lines, "CFCA")] = "17";
    });
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    EXPECT_EQ(find_record(DBCF::by_code("C00088"))[DBCF::CFDE], "Trattoria Uno di Rossi");
}

// A person's own list may be called as one that has left.
TEST_F(ListsByHand, of_a_person_change_articles_that_were_made_here_since)
{
    take_out(DBMG::code);
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "B1").set(DBMG::description, "Bicchieri").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    const FileSpec own = scratch / "articoli.csv";
    std::ofstream(own) << "Codice;Descrizione;Prezzo\nB1;Bicchieri blu;7\n";
    // The file is named like an export but has a person's own titles. B1 isn't in the export that
    // left, which must not make its line a clash: the article is changed as the list says.
    EXPECT_EQ(take_in(DBMG::code, own), "1/0") << told << log();
    EXPECT_EQ(find_record(DBMG::by_code("B1"))[DBMG::description] + price_of("B1"), "Bicchieri blu7");
}

// A spreadsheet shows 1.10 as a day.
TEST_F(ListsByHand, with_few_columns_know_their_cards_too)
{
    for (const char* code : {"1.1", "1.10"}) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, code).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
        price(code, 5);
    }
    take_out_columns(DBMG::code, {DBMG::MGCD.id, DBMG::description.id, DBMG::sale_price.id});
    // The price is set while the code still says 1.10. Then the first column, the code, is shown
    // as days: 1.1 as 01-gen and 1.10 as 01-ott. The description keeps the old text, and so the
    // line can still be traced to its card.
    edit([](Lines& lines) {
        cell(lines, "1.10", "MGPR") = "7";
        for (auto& line : lines)
            line[0] = line[0] == "1.1" ? "01-gen" : line[0] == "1.10" ? "01-ott" : line[0];
    });
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("1.1") + ' ' + price_of("1.10"), "5 7");
}

TEST_F(ListsByHand, leave_the_country_in_a_vat_number_that_had_left_with_it)
{
    auto customer = find_record(DBCF::by_code("C00001"));
    // A foreign customer whose number starts with the country's letters. The columns taken out
    // below say nothing else about the country, so the number alone has to carry it.
    customer.set(DBCF::CFNA, 0).set(DBCF::CFCI, iso_place(nation_called("Germania")));
    customer.set(DBCF::CFPI, "DE811907980");
    ASSERT_GE(store_record(customer), 0);
    take_out_columns(DBCF::code, {DBCF::CFCD.id, DBCF::CFPI.id, DBCF::CFte.id});
    EXPECT_EQ(take_in(DBCF::code), "0/0") << told << log();
    edit(put("C00001", "CFte", "0721 1"));
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    customer = find_record(DBCF::by_code("C00001"));
    // The telephone is brought, and the card is written with the number as it was, letters
    // included.
    EXPECT_EQ(customer[DBCF::CFte] + ' ' + customer[DBCF::CFPI], "0721 1 DE811907980");
}

TEST_F(ListsByHand, tell_that_they_change_no_stock)
{
    const archinfo& articles = archive_of(DBMG::code);
    // All text fields are taken out, so that stock figures stand in the list too.
    EXPECT_GE(do_export({.archive = &articles, .fields = all_text_fields(articles)}, file), 0);
    change(DBMG::by_code("MAC"), DBMG::on_order, Dec(7));  // nobody has touched that there
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told;
    // MAC's figure differs from the file because it changed here, which is no reason for a
    // warning; nobody wanted to change stock by the list.
    EXPECT_NE(told.find("Warning: 0"), told.npos) << told;
    edit(put("TAZ", "MGQO", "5"));
    // TAZ's figure was typed in the sheet. It isn't brought, and the person is told so each time
    // the file comes, not just the first time.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(take_in(DBMG::code), "0/0") << told;
        EXPECT_NE(told.find("Warning: 1"), told.npos) << told;
    }
    EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::on_order], Dec(7));
    EXPECT_NE(find_record(DBMG::by_code("TAZ"))[DBMG::on_order], Dec(5));
}

TEST_F(ListsByHand, have_refused_lines_that_come_in_by_their_corrected_log)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    price("TAZ", 11);
    edit([](Lines& lines) {
        cell(lines, "TAZ", "MGDE") = "Tazzine da the";
        // The VAT code ZZ has TAZ's line refused with everything in it, while MAC's comes in.
        cell(lines, "TAZ", "MGCI") = "ZZ";
        cell(lines, "MAC", "MGPR") = "120";
    });
    EXPECT_EQ(take_in(DBMG::code), "1/1") << told;
    const FileSpec corrected = scratch / "corretto.err";
    // The log can itself be taken in as a list, so mending the code in it is enough. The word
    // boundaries keep the replacement from touching longer words.
    std::ofstream(corrected, std::ios::binary) << std::regex_replace(log(), std::regex("\\bZZ\\b"), "22");
    // TAZ's line from the log still says 10, as it had left. It has to be measured against the
    // export just like the list itself, or the 11 from here would be lost.
    EXPECT_EQ(take_in(DBMG::code, corrected), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::description], "Tazzine da the");
}

// It takes the zeros off each number that doesn't stand as ="0011", and shortens long ones.
TEST_F(ListsByHand, keep_their_codes_in_a_log_that_a_spreadsheet_has_saved)
{
    const FileSpec own = scratch / "nuovi.csv", corrected = scratch / "corretto.err";
    const std::string text = "Codice;Descrizione;IVA;Codice a barre;Prezzo\n"
                             "0010;Tazza;22;;4,50\n0011;Piatto;ZZ;8001234567897;3\n";
    std::ofstream(own) << text;
    EXPECT_EQ(take_in(DBMG::code, own), "1/1") << told << log();
    std::string saved = log();
    // The order counts: zeros are taken off while the code still stands as ="0011", where a quote
    // and no separator comes before them. Only then is the wrapping removed, so 0011 survives. The
    // barcode is shortened and ZZ mended on the way.
    for (const auto& [written, becomes] : {std::pair("([;\r\n])0+([0-9]+)", "$1$2"),
             {";8001234567897", ";8,00123E+12"}, {"=\"([^\"]*)\"", "$1"}, {"ZZ", "22"}})
        saved = std::regex_replace(saved, std::regex(written), becomes);
    std::ofstream(corrected, std::ios::binary) << saved;
    EXPECT_EQ(take_in(DBMG::code, corrected), "1/0") << told << log();
    // The shortened barcode no longer has its last digits. The card gets all 13, so they come from
    // the line as it had been refused and not from the saved log.
    EXPECT_EQ(find_record(DBMG::by_code("0011"))[DBMG::barcode], "8001234567897");
    // The person's own list with the same correction finds both cards as it says, and so brings
    // nothing more.
    std::ofstream(own) << std::regex_replace(text, std::regex("ZZ"), "22");
    EXPECT_EQ(take_in(DBMG::code, own), "0/0") << told << log();
}

TEST_F(ListsByHand, leave_cards_deleted_unless_somebody_wants_them_back)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "B1").set(DBMG::description, "Bicchieri").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    take_out(DBMG::code);
    ASSERT_GE(ZRTDeleteArc(DBMG::code, find_record(DBMG::by_code("B1")).id), 0);
    edit(put("MAC", "MGPR", "120"));
    // The deleted card's line is as it left, so it doesn't make the card again. It is reported
    // both times, even when the file brings nothing else.
    for (const char* outcome : {"1/0", "0/0"}) {
        EXPECT_EQ(take_in(DBMG::code), outcome) << told << log();
        EXPECT_NE(told.find("Eliminate qui nel frattempo: 1."), told.npos) << told;
        EXPECT_FALSE(has_record(DBMG::by_code("B1")));
    }
    std::size_t others = 0;
    edit([&](Lines& lines) {
        cell(lines, "B1", "MGDE") = "Bicchieri blu";
        // All lines but the titles and that of B1.
        others = lines.size() - 2;
    });
    // The third argument says that deleted cards are wanted back. B1 returns with its new name,
    // and all the other lines, MAC's included, count as equal to the file.
    EXPECT_EQ(take_in(DBMG::code, {}, true), "1/0") << told << log();
    EXPECT_NE(told.find("Già uguali al file: " + std::to_string(others)), told.npos) << told;
    EXPECT_EQ(find_record(DBMG::by_code("B1"))[DBMG::description], "Bicchieri blu");
}

TEST_F(ListsByHand, ask_again_about_a_card_that_was_wanted_back_and_refused)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "B1").set(DBMG::description, "Bicchieri").set(DBMG::kind, DBMG::normal);
    // The category ZZ is accepted here when the card is added, but it has the line refused when
    // the list is to bring the card back.
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22").set(DBMG::category, "ZZ")), 0);
    take_out(DBMG::code);
    ASSERT_GE(ZRTDeleteArc(DBMG::code, find_record(DBMG::by_code("B1")).id), 0);
    // Refused twice: the first attempt must not settle the matter, or the second would report
    // nothing to do while the card is still deleted.
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(take_in(DBMG::code, {}, true), "0/1") << told << log();
}

TEST_F(ListsByHand, know_a_card_that_has_another_code_by_now)
{
    take_out(DBMG::code);
    change(DBMG::by_code("TAZ"), DBMG::MGCD, "TAZZA");
    // The line says TAZ and the card is called TAZZA by now. It has to be known as the same card,
    // or the list would make a second article under the old code.
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    edit(put("TAZ", "MGPR", "12"));
    // With a change in the line the two codes stand against each other, so it is refused; neither
    // may the code TAZ come back.
    EXPECT_EQ(take_in(DBMG::code), "0/1") << told;
    EXPECT_FALSE(has_record(DBMG::by_code("TAZ")));
}

TEST_F(ListsByHand, of_prices_bring_only_those_that_somebody_has_changed)
{
    const auto price_in_list = [](std::string_view code) {
        return find_record(DBLP::by_list(1, find_record(DBMG::by_code(code)).id));
    };
    const auto put_price = [&](std::string_view code, int euro) {
        auto price = price_in_list(code);
        const std::int32_t known = price ? price.id : 0;
        price.set(DBLP::price_list, 1).set(DBLP::article, find_record(DBMG::by_code(code)).id);
        price.set(DBLP::price, {0, euro});
        ASSERT_GE(store_record(price, known), 0);
    };
    // MAC and TAZ leave with 100 and 10. TAZ then gets 11 here and MAC 120 in the sheet, and each
    // keeps its own change.
    put_price("MAC", 100);
    put_price("TAZ", 10);
    take_out(DBLP::code);
    put_price("TAZ", 11);
    edit(put("MAC", "Prezzo", "120"));
    EXPECT_EQ(take_in(DBLP::code), "1/0") << told << log();
    EXPECT_EQ(price_in_list("MAC")[DBLP::price].euro.at(0).text(), "120");
    EXPECT_EQ(price_in_list("TAZ")[DBLP::price].euro.at(0).text(), "11");
    edit(put("TAZ", "Prezzo", "12"));
    // TAZ's price now differs on both sides from the 10 that left, 11 here and 12 in the file, so
    // the line is refused.
    EXPECT_EQ(take_in(DBLP::code), "0/1") << told;
    EXPECT_NE(log().find("Campo: Prezzo"), std::string::npos) << log();

    // The same 12 for TAZ comes in a list typed by a person, which brings what stands in it. MAC
    // goes back to 100, and its empty description is no hindrance.
    const FileSpec typed = scratch / "nuovi prezzi.txt";
    std::ofstream(typed) << "Listino;Codice;Descrizione;Prezzo\n1;TAZ;Tazzine;12\n1;MAC;;100\n";
    EXPECT_EQ(take_in(DBLP::code, typed), "2/0") << told << log();
    EXPECT_EQ(price_in_list("MAC")[DBLP::price].euro.at(0).text(), "100");
    EXPECT_EQ(price_in_list("TAZ")[DBLP::price].euro.at(0).text(), "12");
}

// Nobody has touched the price with VAT, from which the other would be worked out.
TEST_F(ListsByHand, with_prices_with_vat_alone_leave_those_that_nobody_has_touched)
{
    const auto euro = [](const char* amount) { return rules::LireEuro {0, rules::Dec::typed(amount)}; };
    // By 22 percent, 8,2 makes 10,00 when rounded. TAZ later gets 11 and 13,42, a pair that fits
    // as well.
    for (const char* code : {"MAC", "TAZ"}) {
        change(DBMG::by_code(code), DBMG::sale_price, euro("8,2"));
        change(DBMG::by_code(code), DBMG::price_with_vat, euro("10"));
    }
    take_out(DBMG::code);
    price("TAZ", 11);
    change(DBMG::by_code("TAZ"), DBMG::price_with_vat, euro("13,42"));
    // The list comes back with the price with VAT alone. MAC's 12,20 makes a price of 10. TAZ's
    // line still has its old 10, and working the price out from that would undo the 11.
    edit([](Lines& lines) {
        const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPV");
        for (auto& line : lines)
            line = {line[code], line[euro]};
        cell(lines, "MAC", "MGPV") = "12,20";
    });
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "10 11");
}

TEST_F(ListsByHand, of_prices_say_their_price_list_and_have_its_currency)
{
    const FileSpec typed = scratch / "nuovi prezzi.txt";
    const std::pair<const char*, const char*> cases[]
        = {{"EUR", "1/0"}, {"€", "1/0"}, {"eu", "1/0"}, {"", "1/0"}, {"US", "0/1"}, {"$", "0/1"}};
    // The price rises by one in each round, from 71 to 76, so an accepted line has something to
    // change in every case and can't pass as 0/0.
    for (int euro = 70; const auto& [currency, counts] : cases) {
        std::ofstream(typed) << "Listino;Codice;Prezzo;Valuta\n1;MAC;" << ++euro << ';' << currency << '\n';
        EXPECT_EQ(take_in(DBLP::code, typed), counts) << currency << told << log();
    }
    std::ofstream(typed) << "Listino;Codice;Prezzo\n;MAC;80\n";
    // The column is there but its cell is empty, so just this line is refused.
    EXPECT_EQ(take_in(DBLP::code, typed), "0/1");
    const archinfo& prices = list_prices();
    for (const char* const titles : {"Codice;Prezzo", "Codice;Descrizione;Listino 1;Listino 2"}) {
        std::ofstream(typed) << titles << "\nMAC;80;80;80\n";
        // Without a column for the price list no line could be placed, so the whole file is turned
        // down by the returned code before any of them is looked at. Titles such as "Listino 1"
        // don't make up for it.
        EXPECT_EQ(do_import({&prices, all_text_fields(prices)}, typed), refusal::price_list_missing)
            << "once, and not for each line";
    }
}

// The grinder costs 210 by now, and its card still has what it cost before.
TEST_F(ListsByHand, bring_prices_beside_one_that_has_come_into_force)
{
    const DayNumber since = today() - 5;
    const std::string day = date_text(since, 0);
    // The next price on the card, what is typed, the outcome, and then the price and next price
    // stored. With 190 on the card and 210 in force, typing 210 changes nothing, whereas 190 is a
    // change that clears the next price. If the next price and its day are typed as well, 190
    // means the stored one.
    const struct {
        int next;
        std::string columns, cells;
        const char* counts;
        const char* stored;
    } cases[] = {
        {210, "Prezzo", "220", "1/0", "220 0"},
        {210, "Prezzo", "190", "1/0", "190 0"},
        {210, "Prezzo", "210", "0/0", "190 210"},
        {210, "Descrizione", "Macinino", "1/0", "190 210"},
        {210, "Prezzo;Prossimo prezzo;In vigore dal", "190;210;" + day, "0/0", "190 210"},
        {210, "Prezzo;Prossimo prezzo;In vigore dal", "190;230;" + day, "1/0", "190 230"},
        {0, "Prossimo prezzo;In vigore dal", "210;" + day, "1/0", "190 210"},
    };
    const FileSpec typed = scratch / "listino.txt";
    for (const auto& c : cases) {
        // Each case gets a fresh copy of the article, so neither the card nor what is remembered
        // of an earlier list plays into the next.
        const std::string code = copy_of("MAC");
        price(code, 190);
        change(DBMG::by_code(code), DBMG::next_price, rules::LireEuro {0, c.next});
        change(DBMG::by_code(code), DBMG::next_price_from, c.next ? since : 0);
        std::ofstream(typed) << "Codice;" + c.columns + '\n' + code + ';' + c.cells + '\n';
        EXPECT_EQ(take_in(DBMG::code, typed), c.counts) << c.columns << c.cells << told << log();
        const auto article = find_record(DBMG::by_code(code));
        EXPECT_EQ(price_of(code) + ' ' + article[DBMG::next_price].euro.at(0).text(), c.stored)
            << c.columns << c.cells;
    }
    price("MAC", 190);
    change(DBMG::by_code("MAC"), DBMG::next_price, rules::LireEuro {0, 210});
    change(DBMG::by_code("MAC"), DBMG::next_price_from, since);
    // The export shows the 210 in force, although 190 is stored as the price. Coming back
    // untouched it must not be written over the 190.
    take_out(DBMG::code);
    edit([](Lines& lines) { EXPECT_EQ(cell(lines, "MAC", "Prezzo"), "210,00"); });
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    const archinfo& articles = archive_of(DBMG::code);
    EXPECT_GE(do_import({&articles, all_text_fields(articles), TextImport::Does::remove}, file), 0);
    // The same difference must not hold up the deletion by that list, so nothing is logged.
    EXPECT_EQ(log(), "") << "deleted by their own list";
}

TEST_F(ListsByHand, of_purchase_prices_move_what_is_sold_at_a_markup)
{
    // Each article starts at 100 bought, a markup of 100 and 200 sold, 244 with VAT. Bought at 120
    // it sells at 240, and with a markup of 40 at 168. A price typed beside it decides instead:
    // 305 with VAT makes 250. A discount of 10 makes 90 bought and 180 sold, unless a purchase
    // price is typed too.
    const struct {
        const char* columns;
        const char* cells;
        const char* bought_and_sold_at;
    } cases[] = {
        {"Prezzo di acquisto", "120", "120 240"},
        {"Prezzo di acquisto", "100", "100 200"},
        {"Prezzo di acquisto", "", "100 200"},  // the person is asked, and leaves it
        {"Prezzo di acquisto", "0", "0 200"},
        {"Prezzo di acquisto;Prezzo", "120;230", "120 230"},
        {"Prezzo di acquisto;Prezzo con IVA", "120;244", "120 200"},
        {"Prezzo di acquisto;Prezzo con IVA", "120;305", "120 250"},
        {"Prezzo di acquisto;Prezzo;Prezzo con IVA", "120;;244", "120 200"},
        {"Codice IVA;Prezzo con IVA", "10;244", "100 222"},
        {"Prezzo di acquisto;Ricarico", "120;40", "120 168"},
        {"Prezzo di acquisto;Ricarico", "120;150", "120 300"},
        {"Sconto (fornitore)", "10", "90 180"},
        {"Sconto (fornitore);Prezzo", "10;230", "90 230"},
        {"Sconto (fornitore);Prezzo", "10;200", "90 200"},
        {"Sconto (fornitore);Prezzo di acquisto", "10;100", "100 200"},
        {"Sconto (fornitore);Prezzo di acquisto", "10;95", "95 190"},
    };
    const FileSpec typed = scratch / "listino.txt";
    // Hides the fixture's own put(), which is why that one is called as ListsByHand::put() further
    // down.
    const auto put = [](std::string_view code) {
        auto article = find_record(DBMG::by_code(code));
        article.set(DBMG::catalogue_price, {0, 100}).set(DBMG::markup, "100").set(DBMG::sale_price, {0, 200});
        article.set(DBMG::price_with_vat, {0, 244});
        article[DBMG::supplier[0]].set(DBMG::Supplier::price, {0, 100}).set(DBMG::Supplier::discount, "");
        ASSERT_GE(store_record(article), 0);
    };
    const auto bought_at = [](std::string_view code) {
        const auto article = find_record(DBMG::by_code(code));
        return article[DBMG::supplier[0]][DBMG::Supplier::price].euro.at(0).text();
    };
    for (const auto& [columns, cells, bought_and_sold_at] : cases) {
        const std::string code = copy_of("MAC");
        put(code);
        std::ofstream(typed) << "Codice;" << columns << '\n' << code << ';' << cells << '\n';
        take_in(DBMG::code, typed);
        EXPECT_EQ(bought_at(code) + ' ' + price_of(code), bought_and_sold_at)
            << columns << ' ' << cells << told << log();
    }
    // The empty purchase price and price are worked out as if their columns weren't there: 100
    // less 10 percent is 90, and with a markup of 100 that sells at 180.
    std::ofstream(typed) << "Codice;Descrizione;Ricarico;Prezzo di catalogo;Sconto (fornitore);Prezzo di "
                            "acquisto;Prezzo\nVUOTO;Nuovo;100;100;10;;\n";
    EXPECT_EQ(take_in(DBMG::code, typed), "1/0") << told << log();
    EXPECT_EQ(bought_at("VUOTO") + ' ' + price_of("VUOTO"), "90 180") << "cells that nobody has filled";
    put("MAC");
    price("MAC", 90);
    change(DBMG::by_code("MAC"), DBMG::markup, "");
    std::ofstream(typed) << "Codice;Prezzo di acquisto\nMAC;120\n";
    EXPECT_EQ(take_in(DBMG::code, typed), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC"), "90") << "without a markup";
    put("MAC");
    // Finds the first supplier's price by its place in the record, the supplier's offset plus that
    // of the price within it, since the field is nested and the list of columns wants the id of
    // the whole field.
    const Field purchase_price = *std::ranges::find(archive_of(DBMG::code).definition->fields,
        DBMG::supplier[0].offset + DBMG::Supplier::price.offset, &Field::offset);
    take_out_columns(DBMG::code, {DBMG::MGCD.id, DBMG::markup.id, purchase_price.id});
    change(DBMG::by_code("MAC"), DBMG::markup, "60");
    edit(ListsByHand::put("MAC", "Prezzo di acquisto", "120"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    // With the markup now at 60, the old purchase price of 100 would have made 160 and not the 200
    // on the card. The price was therefore not made by the markup, and the new purchase price
    // leaves it alone.
    EXPECT_EQ(price_of("MAC"), "200") << "which isn't what the markup had made";
    put("MAC");
    take_out(DBMG::code);
    // The discount was changed in the sheet and the purchase price beside it was not. The
    // untouched 100 must not count as typed, so the 90 that the discount makes is stored.
    edit(ListsByHand::put("MAC", "Sconto (fornitore)", "10"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(bought_at("MAC"), "90") << "though the price that it had left with stands beside it";
    std::ofstream(typed) << "Codice;Descrizione;Prezzo di acquisto;Ricarico\nNUOVO;Filtri;120;50\n";
    EXPECT_EQ(take_in(DBMG::code, typed), "1/0") << told << log();
    EXPECT_EQ(price_of("NUOVO"), "180");
    price("NUOVO", 0);
    // The price is 0 before the file comes, so the empty cell takes nothing off, and 100 with a
    // markup of 50 gives 150.
    std::ofstream(typed) << "Codice;Prezzo di acquisto;Prezzo\nNUOVO;100;\n";
    EXPECT_EQ(take_in(DBMG::code, typed), "1/0") << told << log();
    EXPECT_EQ(price_of("NUOVO"), "150") << "had none that the cell could empty";
}

// Their own are left out there: the bank would get each twice.
TEST_F(BillsByHand, without_their_numbers_are_not_made_again)
{
    const auto bills = [] {
        int count = 0;
        for ([[maybe_unused]] const auto& bill : scan(DBEF::by_number()))
            ++count;
        return count;
    };
    // The number of bills is compared as well as the outcome, so that bills made a second time
    // would show even if they weren't counted.
    const int before = bills();
    take_out(DBEF::code);
    EXPECT_EQ(take_in(DBEF::code), "0/0") << told << log();
    EXPECT_EQ(bills(), before);
}

// Their instalments have followed.
TEST_F(BillsByHand, may_be_deleted_by_the_list_that_has_changed_their_amounts)
{
    const archinfo& bills = archive_of(DBEF::code);
    ASSERT_GE(do_export({.archive = &bills, .fields = all_text_fields(bills)}, file), 0);
    edit([](Lines& lines) {
        // Leaves the titles and the first bill, as the whole list is deleted further down.
        lines.resize(2);
        lines[1][column(lines, "EFIM")] = "900";
    });
    EXPECT_EQ(take_in(DBEF::code), "1/0") << told << log();
    EXPECT_GE(do_import({&bills, all_text_fields(bills), TextImport::Does::remove}, file), 0);
    EXPECT_FALSE(has_record(DBEF::by_number(1))) << log();
}

// The card only works it out.
TEST_F(BillsByHand, have_an_amount_that_is_their_one_documents)
{
    using namespace DBEF::Document;
    const archinfo& bills = archive_of(DBEF::code);
    const auto bring = [&](int number, const std::map<std::string, std::string>& cells) {
        edit([&](Lines& lines) {
            for (const auto& [title, value] : cells)
                lines[static_cast<std::size_t>(number)][column(lines, title)] = value;
        });
        std::string says = take_in(DBEF::code);
        says += told.find("Warning: 1") == told.npos ? "" : "!";
        const auto bill = find_record(DBEF::by_number(number));
        says += ' ' + bill[DBEF::amount].euro.text();
        for (const auto& place : DBEF::document)
            if (bill[place][instalment].euro.sign() != 0)
                says += ' ' + bill[place][instalment].euro.text();
        return says;
    };
    const auto take_all_out
        = [&] { EXPECT_GE(do_export({.archive = &bills, .fields = all_text_fields(bills)}, file), 0); };
    take_all_out();
    // Bill 1 has one document, so the 900 typed as its amount goes to that document's instalment,
    // and the amount follows.
    EXPECT_EQ(bring(1, {{"EFIM", "900"}}), "1/0 900,00 900,00") << log();
    EXPECT_EQ(bring(1, {}), "0/0 900,00 900,00") << log();
    EXPECT_EQ(told.find("Cambiate qui"), told.npos) << told;
    // An amount of 0 is not taken over: the bill stays at 900 and the person is warned.
    EXPECT_EQ(bring(1, {{"EFIM", "0"}}), "0/0! 900,00 900,00") << log();
    EXPECT_EQ(bring(1, {{"EFIM", "850"}}), "1/0 850,00 850,00") << log();
    // Both were typed and don't agree. The instalment decides, so the amount becomes 700, and the
    // warning tells that the 800 was not used.
    EXPECT_EQ(bring(2, {{"EFIM", "800"}, {"Rata", "700"}}), "1/0! 700,00 700,00") << log();
    take_all_out();
    // A second document of 50 beside the 700 makes 750, just what was typed as the amount, so
    // there is nothing to warn about.
    EXPECT_EQ(bring(2, {{"EFIM", "750"}, {"Fattura 2", "77"}, {"Rata 2", "50"}}), "1/0 750,00 700,00 50,00")
        << log();
    // With two documents nobody can say which of them the 650 should change, so nothing is brought
    // and a warning is given.
    EXPECT_EQ(bring(2, {{"EFIM", "650"}}), "0/0! 750,00 700,00 50,00") << log();

    take_out_columns(DBEF::code, {DBEF::number.id, DBEF::amount.id});
    EXPECT_EQ(bring(1, {{"EFIM", "840"}}), "1/0 840,00 840,00") << log();
    // The short list has no column for this field. Changing it here must neither hold up the new
    // amount nor be lost when the bill is written.
    change(DBEF::by_number(1), DBEF::traceability, "K1");
    EXPECT_EQ(bring(1, {{"EFIM", "830"}}), "1/0 830,00 830,00") << log();
    EXPECT_EQ(find_record(DBEF::by_number(1))[DBEF::traceability], "K1");
}

}
