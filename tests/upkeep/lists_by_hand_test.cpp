// Lists with a line a card that come back from a spreadsheet, while their cards were corrected at the desk.
#include "database/archive.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "tests/norvo/card_fixture.h"

#include <fstream>
#include <regex>

namespace norvo {
namespace {

using rules::Dec;

class ListsByHand : public Cards {
protected:
    explicit ListsByHand(const std::string& seed = "stockroom")
        : Cards(seed)
    {
    }

    using Lines = std::vector<std::vector<std::string>>;  // the first has the titles

    static const archinfo& archive_of(Code code)
    {
        return code == DBLP::code ? list_prices() : *getnamedarchinfo(code);
    }
    static std::string contents_of(const FileSpec& path)
    {
        std::ifstream in(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    // What a shop asks for: neither stock nor balances.
    void take_out(Code code, const FileSpec& to = {}) const
    {
        const archinfo& archive = archive_of(code);
        TextFields fields = all_text_fields(archive);
        const auto local = database::find_archive(code)->local;
        std::erase_if(fields, [&](const IndexColumn& field) {
            return std::ranges::count(local, field.item.id, &Field::id) > 0;
        });
        EXPECT_GE(do_export({.archive = &archive, .fields = fields}, to.empty() ? file : to), 0);
    }
    // As a spreadsheet saves it.
    static void edit(const FileSpec& from, const FileSpec& to, const std::function<void(Lines&)>& change)
    {
        Lines lines;
        const std::string whole = contents_of(from);
        const char separator
            = whole.find('\n') == whole.npos ? '\t' : ';';  // it has left, or was saved there
        std::istringstream text(std::regex_replace(whole, std::regex("\n"), ""));
        for (std::string line; std::getline(text, line, '\r');) {
            auto& cells = lines.emplace_back();
            for (std::string_view rest = line; !rest.empty();)
                cells.push_back(next_field(rest, separator));
            cells.resize(lines.front().size());
        }
        change(lines);
        std::ofstream out(to, std::ios::binary);
        for (const auto& line : lines) {
            for (std::size_t cell = 0; cell < line.size(); ++cell)
                out << (cell == 0 ? "" : ";") << as_field(line[cell], ';');
            out << "\r\n";
        }
    }
    void edit(const std::function<void(Lines&)>& change) const { edit(file, file, change); }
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
        return [=](Lines& lines) { cell(lines, code, title) = value; };
    }

    // "imported/errors", and what else the person is told.
    std::string take_in(Code code, const FileSpec& from = {}, bool wants_deleted = false)
    {
        Unattended asked;
        asked.decides = [=](std::string_view question) {
            return wants_deleted && question.find("eliminate qui") != question.npos;
        };
        const archinfo& archive = archive_of(code);
        EXPECT_GE(do_import({&archive, all_text_fields(archive)}, from.empty() ? file : from), 0);
        told = asked.said.empty() ? "" : asked.said.back();
        std::smatch counts;
        return std::regex_search(told, counts, std::regex("importate: (\\d+), Errori: (\\d+)"))
            ? counts[1].str() + '/' + counts[2].str()
            : told;
    }
    std::string log() const
    {
        std::string text;
        for (const auto& one : std::filesystem::directory_iterator(scratch.folder))
            if (one.path().extension() == ".err")
                text += contents_of(one.path().string());
        return text;
    }

    // At the desk.
    template <class Of> static void correct(const KeyValue<Of>& key, const auto& field, const auto& value)
    {
        auto record = find_record(key);
        record.set(field, value);
        ASSERT_GE(store_record(record), 0);
    }
    static void price(std::string_view code, int euro)
    {
        correct(DBMG::by_code(code), DBMG::sale_price, rules::LireEuro {0, euro});
    }
    static std::string price_of(std::string_view code)
    {
        return find_record(DBMG::by_code(code))[DBMG::sale_price].euro.at(0).text();
    }

    const Unattended desk;
    const FileSpec file = scratch / "articoli.txt";
    std::string told;
};

class BillsByHand : public ListsByHand {
protected:
    BillsByHand()
        : ListsByHand("billed")
    {
    }
};

}

TEST_F(ListsByHand, bring_only_what_somebody_has_changed_in_them)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    price("TAZ", 11);
    edit(put("MAC", "MGPR", "120"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_NE(told.find("Cambiate qui dopo l'esportazione, e non nel file: 1."), told.npos) << told;
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");

    price("MAC", 125);  // and the sheet comes once more, with another line
    edit(put("TAZ", "MGDE", "Tazzine blu"));
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "125 11");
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
        const database::Archive& stored = *database::find_archive(archive->code);
        std::vector<std::byte> record(stored.length), after(stored.length);
        std::int32_t number = 0;
        {
            database::Walk walk(archive->code, 1);
            number = walk.next(record);
        }
        const Field* const text = name_field(*archive);
        if (number == 0 || !text)
            continue;
        stored::put_text(text->in(std::span(record)), "Qui");
        ASSERT_GE(ZRTPutRecordFromRecID(archive->code, number, record), 0);
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, number, record), 0);  // with its moment
        EXPECT_EQ(take_in(archive->code), "0/0") << archive->definition->name << told << log();
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, number, after), 0);
        EXPECT_TRUE(after == record) << archive->definition->name;
        ++corrected;
    }
    EXPECT_GT(corrected, 15);
}

// Of a card that was changed on both sides each keeps his cells, unless it was the same one.
TEST_F(ListsByHand, change_cards_beside_what_was_corrected_here)
{
    take_out(DBCF::code);
    correct(DBCF::by_code("C00001"), DBCF::CFte, "0522 1");
    edit(put("C00001", "CFEM", "bar@example.com"));
    EXPECT_EQ(take_in(DBCF::code), "1/0") << told << log();
    const auto customer = find_record(DBCF::by_code("C00001"));
    EXPECT_EQ(customer[DBCF::CFte] + ' ' + customer[DBCF::CFEM], "0522 1 bar@example.com");

    edit(put("C00001", "CFte", "0522 2"));
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(take_in(DBCF::code), "0/1") << told;
        EXPECT_NE(log().find("è cambiata anche qui"), std::string::npos) << log();
        EXPECT_NE(log().find("// Campo: Telefono"), std::string::npos) << log();
        EXPECT_EQ(find_record(DBCF::by_code("C00001"))[DBCF::CFte], "0522 1");
    }
}

TEST_F(ListsByHand, may_take_back_what_they_have_brought)
{
    price("MAC", 100);
    take_out(DBMG::code);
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
    const struct {
        const char* what;
        std::function<void(Lines&)> change;
    } cases[] = {
        {"renamed", nothing},
        {"sorted", [](Lines& lines) { std::ranges::reverse(lines.begin() + 1, lines.end()); }},
        {"columns moved",
            [](Lines& lines) {
                for (auto& line : lines)
                    std::ranges::reverse(line);
            }},
        {"columns left out",
            [](Lines& lines) {
                const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
                for (auto& line : lines)
                    line = {line[code], line[euro]};
            }},
        {"numbers with points", [](Lines& lines) { cell(lines, "TAZ", "MGPR") = "1.600,00"; }},
        {"whole numbers with points", [](Lines& lines) { cell(lines, "TAZ", "MGPR") = "1.600"; }},
        {"no other decimals",
            [](Lines& lines) {
                const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
                for (auto& line : lines)
                    line = {line[code], line[euro].substr(0, line[euro].find(','))};
                cell(lines, "TAZ", "MGPR") = "1.600";
            }},
        {"zeros lost", [](Lines& lines) { cell(lines, "TAZ", "MGBC") = "12345678905"; }},
        {"barcode shortened", [](Lines& lines) { cell(lines, "MAC", "MGBC") = "8,00123E+12"; }},
    };
    for (const int machine = 120; const auto& c : cases) {
        price("MAC", 100);
        price("TAZ", 1600);
        correct(DBMG::by_code("TAZ"), DBMG::barcode, "012345678905");
        correct(DBMG::by_code("MAC"), DBMG::barcode, "8001234567897");
        take_out(DBMG::code);
        price("TAZ", 1700);
        correct(DBMG::by_code("TAZ"), DBMG::barcode, "99");
        correct(DBMG::by_code("MAC"), DBMG::barcode, "98");
        take_out(DBMG::code, scratch / "altro.txt");  // somebody makes a list, too
        const FileSpec renamed = scratch / (std::string(c.what) + ".csv").c_str();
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

// What it takes for a number or a day: nobody has changed these cards.
TEST_F(ListsByHand, are_as_they_left_where_a_spreadsheet_has_only_rewritten_them)
{
    const struct {
        const char *left, *shown;
    } cases[] = {{"=5", "5"}, {"+390522123", "390522123"}, {"1.500", "1500"}, {"3,50", "3,5"},
        {"10-12", "10-dic"}, {"3-4", "03/04/2026"}};
    for (const auto& c : cases) {
        correct(DBMG::by_code("TAZ"), DBMG::barcode, c.left);
        take_out(DBMG::code);
        edit([&](Lines& lines) {
            cell(lines, "TAZ", "MGBC") = c.shown;
            cell(lines, "TAZ", "MGDE") += '.';
        });
        EXPECT_EQ(take_in(DBMG::code), "1/0") << c.left << told << log();
        EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::barcode], c.left);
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
    edit([&](Lines& lines) {
        const auto code = static_cast<std::size_t>(column(lines, "MGCD"));
        const auto box = std::ranges::find_if(lines, [&](const auto& line) { return line[code] == "10-20"; });
        auto copy = *box;
        copy[code] = "10-20-30";
        lines.push_back(copy);
    });
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_TRUE(has_record(DBMG::by_code("10-20-30")));
}

TEST_F(ListsByHand, never_write_a_card_over_another_whose_code_a_spreadsheet_shows_alike)
{
    const struct {
        const char *code, *name, *shown;
    } articles[] = {{"0123", "Cucchiai", "123"}, {"123", "Forchette", "123"}, {"1.000", "Piatti", "1000"},
        {"10-12", "Chiavi", "10-dic"}};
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
                    code = one.shown;
                    break;
                }
    };
    const auto prices = [&] {
        std::string all;
        for (const auto& one : articles)
            all += find_record(DBMG::by_code(one.code))[DBMG::description] + ' ' + price_of(one.code) + ' ';
        return all;
    };
    take_out(DBMG::code);
    edit(as_shown);
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 5 Forchette 5 Piatti 5 Chiavi 5 ");
    EXPECT_FALSE(has_record(DBMG::by_code("1000")) || has_record(DBMG::by_code("10-DIC")));

    for (const auto& one : articles)
        edit(put(one.name, "MGPR", "6"));
    EXPECT_EQ(take_in(DBMG::code), "4/0") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 6 Forchette 6 Piatti 6 Chiavi 6 ");

    edit([](Lines& lines) {
        cell(lines, "Cucchiai", "MGDE") = "Mestoli";
        cell(lines, "Forchette", "MGDE") = "Coltelli";
    });
    EXPECT_EQ(take_in(DBMG::code), "0/2") << told << log();
    EXPECT_EQ(prices(), "Cucchiai 6 Forchette 6 Piatti 6 Chiavi 6 ");
}

TEST_F(ListsByHand, bring_nothing_back_that_a_later_one_of_their_name_had_corrected)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    const FileSpec saved = scratch / "articoli.csv";
    edit(file, saved, put("MAC", "MGPR", "120"));
    price("TAZ", 11);
    take_out(DBMG::code);
    EXPECT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");

    take_out(DBMG::code);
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
    edit(file, saved, [](Lines& lines) {
        cell(lines, "MAC", "MGPR") = "100";
        cell(lines, "TAZ", "MGPR") = "10";
    });
    EXPECT_EQ(take_in(DBMG::code, saved), "2/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "100 10");
}

// A colleague has the same list, and takes his time.
TEST_F(ListsByHand, are_known_however_often_another_comes)
{
    price("TAZ", 10);
    take_out(DBMG::code);
    const FileSpec of_bruno = scratch / "Bruno.csv";
    edit(file, of_bruno, put("TAZ", "MGDE", "Tazzine blu"));
    price("TAZ", 11);
    for (int euro = 100; euro < 125; ++euro) {
        edit(put("MAC", "MGPR", std::to_string(euro)));
        ASSERT_EQ(take_in(DBMG::code), "1/0") << told << log();
    }
    EXPECT_EQ(take_in(DBMG::code, of_bruno), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "124 11");
}

// It shows 1600 as 1.600, and no other number of the list tells that this isn't little more than one.
TEST_F(ListsByHand, with_whole_numbers_alone_are_read_as_they_left)
{
    correct(DBMG::by_code("MAC"), DBMG::minimum_purchase, Dec(1600));
    take_out(DBMG::code);
    correct(DBMG::by_code("MAC"), DBMG::minimum_purchase, Dec(1700));
    edit([](Lines& lines) {
        const std::size_t code = column(lines, "MGCD"), least = column(lines, "MGMR");
        for (auto& line : lines)
            line = {line[code], line[least].substr(0, line[least].find(','))};
        cell(lines, "MAC", "MGMR") = "1.600";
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
        const std::string machine = has_commas ? "130" : "120";
        const FileSpec saved = scratch / "articoli.csv";
        edit(file, saved, [&](Lines& lines) {
            const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPR");
            cell(lines, "MAC", "MGPR") = machine;
            for (auto& line : lines)
                line = {line[code], line[euro]};
            if (!has_commas)
                lines[0] = {"Codice", "Prezzo"};
        });
        if (has_commas) {
            const std::string text = std::regex_replace(contents_of(saved), std::regex(","), ".");
            std::ofstream(saved, std::ios::binary) << std::regex_replace(text, std::regex(";"), ",");
        }
        EXPECT_EQ(take_in(DBMG::code, saved), "1/0") << told << log();
        EXPECT_NE(told.find("Cambiate qui dopo l'esportazione, e non nel file: 1."), told.npos) << told;
        EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), machine + " 11");
    }
}

TEST_F(ListsByHand, that_others_have_made_are_read_as_they_are)
{
    price("TAZ", 10);
    take_out(DBMG::code);
    price("TAZ", 11);
    const FileSpec of_others = scratch / "fornitore.csv";
    std::ofstream(of_others) << "Codice;Prezzo\nTAZ;10\n";
    for (const char* outcome : {"1/0", "0/0"})
        EXPECT_EQ(take_in(DBMG::code, of_others), outcome) << told << log();
    price("TAZ", 11);
    EXPECT_EQ(take_in(DBMG::code, of_others), "1/0") << told << log();
    EXPECT_EQ(price_of("TAZ"), "10");
}

TEST_F(ListsByHand, have_refused_lines_that_come_in_by_their_corrected_log)
{
    price("MAC", 100);
    price("TAZ", 10);
    take_out(DBMG::code);
    price("TAZ", 11);
    edit([](Lines& lines) {
        cell(lines, "TAZ", "MGDE") = "Tazzine da the";
        cell(lines, "TAZ", "MGCI") = "ZZ";
        cell(lines, "MAC", "MGPR") = "120";
    });
    EXPECT_EQ(take_in(DBMG::code), "1/1") << told;
    const FileSpec corrected = scratch / "corretto.err";
    std::ofstream(corrected, std::ios::binary) << std::regex_replace(log(), std::regex("\\bZZ\\b"), "22");
    EXPECT_EQ(take_in(DBMG::code, corrected), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "120 11");
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::description], "Tazzine da the");
}

TEST_F(ListsByHand, leave_cards_deleted_unless_somebody_wants_them_back)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "B1").set(DBMG::description, "Bicchieri").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article.set(DBMG::vat_code, "22")), 0);
    take_out(DBMG::code);
    ASSERT_GE(ZRTDeleteArc(DBMG::code, find_record(DBMG::by_code("B1")).id), 0);
    edit(put("MAC", "MGPR", "120"));
    for (const char* outcome : {"1/0", "0/0"}) {
        EXPECT_EQ(take_in(DBMG::code), outcome) << told << log();
        EXPECT_NE(told.find("Eliminate qui dopo l'esportazione: 1."), told.npos) << told;
        EXPECT_FALSE(has_record(DBMG::by_code("B1")));
    }
    std::size_t others = 0;
    edit([&](Lines& lines) {
        cell(lines, "B1", "MGDE") = "Bicchieri blu";
        others = lines.size() - 2;
    });
    EXPECT_EQ(take_in(DBMG::code, {}, true), "1/0") << told << log();
    EXPECT_NE(told.find("Già uguali al file: " + std::to_string(others)), told.npos) << told;
    EXPECT_EQ(find_record(DBMG::by_code("B1"))[DBMG::description], "Bicchieri blu");
}

TEST_F(ListsByHand, know_a_card_that_has_another_code_by_now)
{
    take_out(DBMG::code);
    correct(DBMG::by_code("TAZ"), DBMG::MGCD, "TAZZA");
    EXPECT_EQ(take_in(DBMG::code), "0/0") << told << log();
    edit(put("TAZ", "MGPR", "12"));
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
    put_price("MAC", 100);
    put_price("TAZ", 10);
    take_out(DBLP::code);
    put_price("TAZ", 11);
    edit(put("MAC", "Prezzo", "120"));
    EXPECT_EQ(take_in(DBLP::code), "1/0") << told << log();
    EXPECT_EQ(price_in_list("MAC")[DBLP::price].euro.at(0).text(), "120");
    EXPECT_EQ(price_in_list("TAZ")[DBLP::price].euro.at(0).text(), "11");
    edit(put("TAZ", "Prezzo", "12"));
    EXPECT_EQ(take_in(DBLP::code), "0/1") << told;

    const FileSpec typed = scratch / "nuovi prezzi.txt";
    std::ofstream(typed) << "Listino;Articolo;Prezzo;Valuta\n1;TAZ;12;\n1;MAC;100;\n";
    EXPECT_EQ(take_in(DBLP::code, typed), "2/0") << told << log();
    EXPECT_EQ(price_in_list("MAC")[DBLP::price].euro.at(0).text(), "100");
    EXPECT_EQ(price_in_list("TAZ")[DBLP::price].euro.at(0).text(), "12");
}

// Nobody has touched the price with VAT, from which the other would be worked out.
TEST_F(ListsByHand, with_prices_with_vat_alone_leave_those_that_nobody_has_touched)
{
    const auto euro = [](const char* amount) { return rules::LireEuro {0, rules::Dec::typed(amount)}; };
    for (const char* code : {"MAC", "TAZ"}) {
        correct(DBMG::by_code(code), DBMG::sale_price, euro("8,2"));
        correct(DBMG::by_code(code), DBMG::price_with_vat, euro("10"));
    }
    take_out(DBMG::code);
    price("TAZ", 11);
    correct(DBMG::by_code("TAZ"), DBMG::price_with_vat, euro("13,42"));
    edit([](Lines& lines) {
        const std::size_t code = column(lines, "MGCD"), euro = column(lines, "MGPV");
        for (auto& line : lines)
            line = {line[code], line[euro]};
        cell(lines, "MAC", "MGPV") = "12,20";
    });
    EXPECT_EQ(take_in(DBMG::code), "1/0") << told << log();
    EXPECT_EQ(price_of("MAC") + ' ' + price_of("TAZ"), "10 11");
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
    const int before = bills();
    take_out(DBEF::code);
    EXPECT_EQ(take_in(DBEF::code), "0/" + std::to_string(before)) << told;
    EXPECT_EQ(bills(), before);
}

}
