/*
 * Writes suppliers' lists of several kinds and checks what their import makes of articles,
 * categories, producers and prices, and what it says of each line. A list goes to a scratch file,
 * its kind is read off its first letters, and the import for that kind runs with its print and
 * alerts caught. Many tests run a trial first and then the real import on the same content: the
 * trial has to say the same and write nothing. The later tests put files into an incoming folder
 * and call do_auto_import turn by turn until it says that nothing is left.
 */
#include "common/catalogues.h"
#include "common/partners.h"
#include "database/archive.h"
#include "database/marks.h"
#include "database/transaction.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/held_card.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/exchange/schedule.h"
#include "norvo/orders/order_verification.h"
#include "norvo/partners/catalogues/catalogue.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/warehouse/article_pricing.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBMI.h"
#include "records/DBMX.h"
#include "records/TBCT.h"
#include "records/TBOL.h"
#include "tests/exchange/second_company.h"
#include "tests/exchange/told_at_desk.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/own_folder.h"
#include "tests/partners/suppliers_files.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <fstream>

namespace norvo {
namespace {

using Texts = std::vector<std::string>;

// The first line tells the kind of the file and the second has the titles of the columns, so the
// articles begin with the third.
const std::string list_head = "VLMN\r\nCodice\tAltro\r\n";

// A line of the service's catalogue: code, category, price, discounts, and whatever else is placed.
std::string listed(const std::string& code, const std::string& price, const PlacedTexts& more = {})
{
    // Places count from 0. Column 0 stays blank for the "D" that deletes an article; column 1 has
    // the service's code, which differs from the supplier's by an "S", so that a test can tell by
    // which of them an article was found.
    PlacedTexts texts {{1, "S" + code}, {26, code}, {51, "0007"}, {55, "Ceramiche Alte"}, {105, "CAF"},
        {108, "Caffetteria"}, {133, "Articolo " + code}, {173, "Lungo"}, {488, price}};
    // What is added comes last, so that it is written over the usual text at the same place. It
    // covers only its own length: to empty a column or to shorten a text, tests fill it up with
    // blanks.
    texts.insert(texts.end(), more.begin(), more.end());
    return fixed_line(585, texts);
}

// New articles come from supplier F00004 and go into group 10, whose mark-up of 30 is reckoned on
// the cost. A category of the service is appended to the group, so that CAF becomes 10CAF. Tests
// that need other settings change them after this constructor has run.
class Catalogues : public Sales {
protected:
    Catalogues()
    {
        LinkSettings settings = fill_default_datixqvl();
        settings.set(LinkSettings::category_group, "10");
        settings.set_digit(LinkSettings::creates_producers, '1');
        settings.set(LinkSettings::supplier, "F00004");
        keep(settings);
        Record<TBCT::Stored> group;
        group.set(TBCT::CTCD, "10").set(TBCT::CTDE, "Cucina").set(TBCT::CTRI, "30");
        EXPECT_GT(add_card(group.set(TBCT::CTVP, "40.01.001")), 0);
        change_settings([](auto status) { status.set(SYST::markup_on_cost); });
    }
    ~Catalogues() override
    {
        // A test may have turned this option on; it is turned off here even if the test broke off
        // at an ASSERT.
        turn(program_option::codes_by_producer, false);
        end_transfers();  // nobody reads what has arrived
    }

    static void keep(const LinkSettings& settings) { EXPECT_GE(keep_link_settings(settings), 0); }
    static void keep(LinkSettings::Line line, std::string_view text)
    {
        // Begins with the settings in force, so that the other lines that the constructor has set
        // remain.
        LinkSettings settings = dati_conf_qvlk();
        settings.set(line, text);
        keep(settings);
    }
    static void number_articles()
    {
        // From here on new articles get running codes of the company, and tests must look for them
        // by the alternative code, where the supplier's code goes.
        change_settings([](auto status) { status.set(SYST::automatic_article_codes); });
    }
    std::string file(const std::string& content) const
    {
        // Binary, so that the line ends stay as the test wrote them. The stream is a temporary
        // that is closed at the end of this statement, before the import opens the file. Each call
        // overwrites the same file: of two lists only the later one can be read.
        std::ofstream(scratch / "listino.txt", std::ios::binary) << content;
        return scratch / "listino.txt";
    }
    // For an unknown code the record is still returned and tests as false, which is how they check
    // that nothing was made.
    static auto article(std::string_view code) { return find_record(DBMG::by_code(code)); }

    // What the import says of each line.
    struct Said {
        Result result;
        Texts lines;
        Texts alerts;
    };
    Said run(const std::string& content, CatalogueRun how = CatalogueRun::printed) const
    {
        const FileSpec from = file(content);
        // The kind comes from the content, as it does for a user. A list without such a mark has
        // to go through the other overload, which is told the kind.
        const Code kind = is_an_QuarVelFile(from);
        return run(from, how, kind);
    }
    static Said run(const FileSpec& from, CatalogueRun how, Code kind)
    {
        // Catches pages and alerts for this one run. Tests that need a desk of their own, to stop
        // the import for example, have to call the import directly.
        Printed printed;
        const Result result
            = kind == catalogue::stock ? import_disp_quarvgate(from, how) : import_quarvel(from, how, kind);
        // An import that was refused prints no page; then there are no lines, but only alerts.
        return {result, printed.pages.empty() ? Texts() : printed.lines(), printed.desk.said};
    }
    static std::ptrdiff_t count(const Said& said, const Texts& texts)
    {
        // Counts the lines of the print that have all of the texts, not the times that a text
        // occurs.
        return std::ranges::count_if(
            said.lines, [&](const std::string& line) { return printing::line_has(line, texts); });
    }

    // Tests write Tabella.cnf into the program's folder, which therefore has to be one of their
    // own.
    const OwnProgramFolder own_folder {scratch.folder};
};

int cards_in(Code archive)
{
    // The walk fills this buffer with one whole card after another, so it must be as long as a
    // record of that archive.
    std::vector<std::byte> record(database::find_archive(archive)->length);
    database::Walk cards(archive, 1);
    int count = 0;
    while (cards.next(record) != 0)
        ++count;
    return count;
}

}

// The discounts 10, 5 and 2 are added up to 17, not taken one off the other, which would give
// 83,79. So K1 costs 83; with 30% on the cost it sells at 107,90, and with 22% VAT at 131,638,
// rounded to 131,64. Comma and dot are both read as decimal marks.
TEST_F(Catalogues, of_a_service_bring_articles_with_their_category_producer_and_prices)
{
    const Said said = run("QVGT 2026\r\n"
        + listed(
            "K1", "100.00", {{514, "10,00"}, {527, "5.00"}, {540, "2"}, {553, "79,5"}, {566, "31-12-2026"}})
        + listed("K2", "10"));
    EXPECT_EQ(said.result, 0);
    EXPECT_EQ(count(said, {"Importato", "K1"}), 1) << testing::PrintToString(said.lines);
    const auto cup = article("K1");
    ASSERT_GE(cup.result, 0);
    const auto supplier = cup[DBMG::supplier[0]];
    EXPECT_EQ(supplier[DBMG::Supplier::party], "F00004");
    EXPECT_EQ(supplier[DBMG::Supplier::discount], "17,00");
    EXPECT_EQ(supplier[DBMG::Supplier::own_code], "K1");
    EXPECT_EQ(supplier[DBMG::Supplier::price].euro, "83"_d);
    EXPECT_EQ(cup[DBMG::sale_price].euro, "107,90"_d);
    EXPECT_EQ(cup[DBMG::price_with_vat].euro, "131,64"_d);
    EXPECT_EQ(cup[DBMG::purchase_offer].euro, "79,5"_d);
    EXPECT_EQ(cup[DBMG::purchase_offer_to], day_number(2026, 12, 31));
    EXPECT_EQ(cup[DBMG::category], "10CAF");
    EXPECT_EQ(cup[DBMG::sales_account], "40.01.001");
    // The producer's code is the service's with the prefix F_ before it; his card is made along
    // with the article.
    EXPECT_EQ(cup[DBMG::producer], "F_0007");
    EXPECT_EQ(cup[DBMG::service_code], "SK1");
    EXPECT_EQ(cup[DBMG::catalogue_date], today());
    EXPECT_TRUE(cup[DBMG::kept_in_stock]);
    EXPECT_FALSE(cup[DBMG::has_lots]);
    // The service's category keeps a card that points to ours, by which the next list finds it
    // again.
    EXPECT_EQ(find_record(TBOL::by_code("CAF"))[TBOL::OLCT], "10CAF");
    EXPECT_EQ(find_record(DBCF::by_code("F_0007"))[DBCF::CFDE], "Ceramiche Alte");
    EXPECT_EQ(article("K2")[DBMG::supplier[0]][DBMG::Supplier::discount], "0,00");
}

// Suppliers leave the marks between its figures standing, and write "no end" as a day far away.
TEST_F(Catalogues, say_in_many_ways_until_when_an_offer_lasts)
{
    const DayNumber last = day_number(2078, 12, 31);
    // Marks without figures and zeros mean that no last day is given, and a blank may stand for
    // the first figure of the day. Both days far away come out as the last day of 2078.
    const std::pair<std::string, DayNumber> cases[] = {{"  /  /    ", 0}, {"00/00/0000", 0},
        {" 1/06/2026", day_number(2026, 6, 1)}, {"31/12/2099", last}, {"99/99/9999", last}};
    for (const auto& [written, day] : cases) {
        const Said said = run("QVGT\r\n" + listed("K1", "100", {{553, "80"}, {566, written}}));
        // A day that is read in its own way mustn't make the line fail; 31-02-2026 in the next
        // test does.
        EXPECT_EQ(count(said, {"Respinto"}) + count(said, {"Non modificato"}), 0) << written;
        EXPECT_EQ(article("K1")[DBMG::purchase_offer_to], day) << written;
    }
}

TEST_F(Catalogues, are_tried_line_by_line_as_they_are_imported)
{
    number_articles();
    turn(program_option::codes_by_producer, true);
    // Later lines depend on earlier ones: K1 comes twice and is first made, then changed; K3 is
    // made, deleted and made again; K9 can't be deleted because it never was there; K6 uses the
    // category that came with K3 and the producer that came with K5. A trial has to remember all
    // this without having written it.
    const std::string content = "QVGT\r\n" + listed("K1", "100") + listed("K1", "90")
        + listed("K2", "1.000,00") + listed("K3", "5", {{105, "LAT"}}) + listed("", "5")
        + listed("K3", "5", {{0, "D"}}) + listed("K3", "7") + listed("K9", "5", {{0, "D"}})
        + listed("K4", "8", {{566, "31-02-2026"}}) + listed("K5", "8", {{51, "0008"}})
        + listed("K6", "8", {{51, "0008"}, {105, "LAT"}});
    // These four archives are the ones that an import may add cards to, and the trial must leave
    // their numbers as they were.
    const std::array archives {DBMG::code, TBCT::code, TBOL::code, DBCF::code};
    std::array<int, archives.size()> before {};
    std::ranges::transform(archives, before.begin(), cards_in);

    const Said tried = run(content, CatalogueRun::trial);
    std::array<int, archives.size()> after {};
    std::ranges::transform(archives, after.begin(), cards_in);
    EXPECT_EQ(before, after);
    EXPECT_EQ(find_record(DBMG::by_alternative_code("K1")).result, database::code::key_not_found);

    const Said done = run(content);
    Texts words = tried.lines;
    // Apart from the lines that say that it is only a trial, both prints have to agree word for
    // word.
    std::erase_if(words, [](const std::string& line) { return line.find("Solo controllo") != line.npos; });
    EXPECT_EQ(words, done.lines);
    // From 100 to 90: the second line of K1 finds the article that the first one has just made and
    // tells that the price falls.
    EXPECT_EQ(count(done, {"Modificato", "///0000001", "in calo"}), 1);
    EXPECT_EQ(count(done, {"Non cancellato"}), 1);
    EXPECT_EQ(count(done, {"Cancellato"}), 1);
    const auto last = find_record(DBMG::by_alternative_code("K6"));
    EXPECT_EQ(last[DBMG::category], "10LAT");
    EXPECT_EQ(last[DBMG::producer], "F_0008");
    // The 31st of February isn't a day, so this line is refused, and its article with it.
    EXPECT_EQ(find_record(DBMG::by_alternative_code("K4")).result, database::code::key_not_found);
}

TEST_F(Catalogues, in_small_letters_name_the_same_categories_and_producers)
{
    Record<DBCF::Stored> earlier;
    earlier.set(DBCF::CFCD, "F_old").set(DBCF::CFDE, "Vecchi Forni").set(DBCF::summary, 6);
    EXPECT_GT(add_card(earlier), 0);
    // New codes are written in capitals, so "abcd" and "ABCD" are one producer. But "old", with a
    // blank behind it, has to find the card that stands there as F_old instead of making F_OLD.
    run("QVGT\r\n" + listed("K1", "100", {{51, "abcd"}, {105, "caf"}}) + listed("K2", "100", {{51, "ABCD"}})
        + listed("K3", "100", {{51, "old "}}));
    for (const char* code : {"K1", "K2"}) {
        EXPECT_EQ(article(code)[DBMG::category], "10CAF") << code;
        EXPECT_EQ(article(code)[DBMG::producer], "F_ABCD") << code;
    }
    EXPECT_EQ(article("K3")[DBMG::producer], "F_old");
}

TEST_F(Catalogues, leave_what_stock_and_lots_rest_on)
{
    change(DBMG::by_code("TAZ"), [](auto& card) {
        // Quantities on file are counted by these fields: if a list put its own values or blanks
        // there, stock and lots would no longer fit what has been moved.
        card.set(DBMG::conversion, 12).set(DBMG::has_lots, true).set(DBMG::minimum_stock, 5);
    });
    const Dec held = on_hand("TAZ");
    // Here the lines end with a line feed alone, which has to do as well as the usual pair.
    const Said said = run("QVGT\n"
        + fixed_line(585,
            {{26, "TAZ"}, {51, "0007"}, {55, "Alte"}, {105, "CAF"}, {108, "Bar"}, {133, "Tazza"}, {488, "8"}},
            "\n"));
    EXPECT_EQ(count(said, {"Modificato", "TAZ"}), 1) << testing::PrintToString(said.lines);
    const auto cup = article("TAZ");
    EXPECT_EQ(cup[DBMG::description], "Tazza");
    EXPECT_EQ(cup[DBMG::conversion], 12);
    EXPECT_EQ(cup[DBMG::minimum_stock], 5);
    EXPECT_TRUE(cup[DBMG::has_lots]);
    EXPECT_EQ(on_hand("TAZ"), held);
}

TEST_F(Catalogues, name_what_they_could_not_take)
{
    keep(LinkSettings::creates_categories, "0");
    const Said said = run("QVGT\r\n" + listed("K1", "100"));
    EXPECT_EQ(count(said, {"Respinto", "2", "K1"}), 1) << testing::PrintToString(said.lines);
    EXPECT_EQ(count(said, {failure_in_words(refusal::category_unknown)}), 1) << "whole";
    EXPECT_EQ(count(said,
                  {"Importati: 0 · Respinti: 1 · Modificati: 0 · Non modificati: 0 · Cancellati: 0 · "
                   "Non cancellati: 0"}),
        1);
    EXPECT_FALSE(article("K1"));

    // A code that earlier programs kept in small letters is found.
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::service_code, "t-1"); });
    // An availability list changes only articles that exist: t-1 gets its quantities, while T-2 is
    // named as not found and no article is made for it. Its lines end with a carriage return
    // alone.
    const Said stock = run("QVDS\r" + fixed_line(47, {{0, "t-1"}, {25, "12.5"}, {36, "3"}}, "\r")
        + fixed_line(47, {{0, "T-2"}, {25, "1"}}, "\r"));
    EXPECT_EQ(count(stock, {"Modificato", "TAZ", "in aumento"}), 1) << testing::PrintToString(stock.lines);
    EXPECT_EQ(count(stock, {"Codice alternativo", "Disponibilità"}), 1) << "it isn't the cost that rose";
    EXPECT_EQ(count(stock, {"Non modificato", "T-2", "Articolo non trovato"}), 1);
    EXPECT_EQ(article("TAZ")[DBMG::supplier_has], "12,5"_d);
    EXPECT_EQ(article("TAZ")[DBMG::supplier_expects], 3);
    EXPECT_EQ(article("TAZ")[DBMG::supplier_asked_on], today());
}

TEST_F(Catalogues, make_no_category_or_producer_without_a_code_and_a_name)
{
    // The blanks fill whole columns, 25 for the name of a category and 40 for that of a producer,
    // as otherwise the usual text would show through. K1 to K3 each lack something that a new card
    // needs. K4 makes both cards, so K5 needs only their codes.
    const Said said = run("QVGT\r\n" + listed("K1", "8", {{105, "   "}})
        + listed("K2", "8", {{108, std::string(25, ' ')}}) + listed("K3", "8", {{55, std::string(40, ' ')}})
        + listed("K4", "8") + listed("K5", "8", {{55, std::string(40, ' ')}, {108, std::string(25, ' ')}}));
    for (const char* refused : {"K1", "K2", "K3"})
        EXPECT_EQ(count(said, {"Respinto", refused}), 1) << refused;
    EXPECT_EQ(count(said, {"Importato", "K5"}), 1) << "both are on file by then";
    // The three lines that were refused have left no half-made category behind.
    EXPECT_EQ(cards_in(TBOL::code), 1);
}

TEST_F(Catalogues, complete_a_category_that_was_typed_without_ours)
{
    Record<TBOL::Stored> typed;
    // The card lacks the category of ours that it stands for. The first line fills this in, and
    // the second must find it complete.
    ASSERT_GT(add_card(typed.set(TBOL::OLCD, "CAF").set(TBOL::OLDE, "Bar")), 0);
    const Said said = run("QVGT\r\n" + listed("K1", "100") + listed("K2", "100"));
    EXPECT_EQ(count(said, {"Importato"}), 2) << testing::PrintToString(said.lines);
    EXPECT_EQ(article("K2")[DBMG::category], "10CAF");
    EXPECT_EQ(find_record(TBOL::by_code("CAF"))[TBOL::OLCT], "10CAF");
}

TEST_F(Catalogues, say_which_archive_lacks_a_code)
{
    // The cells are our code, his code, barcode, an empty one, name, long description, unit,
    // category, price, discount, producer and supplier; then "1" for unwanted goods, the lock, and
    // a last empty one. NO99 is no category of ours.
    const Said said = run(list_head
        + tabbed(
            {"MAC", "M1", "", "", "Macinino", "", "pz", "NO99", "80.00", "25", "", "F00004", "", "", ""}));
    EXPECT_EQ(count(said, {"Non modificato", "MAC"}), 1) << testing::PrintToString(said.lines);
    EXPECT_TRUE(std::ranges::any_of(
        said.lines, [](const std::string& line) { return line.find("XXCT") != line.npos; }));  // categories
    // The line is refused as a whole: not even his code M1 has reached the article.
    EXPECT_EQ(article("MAC")[DBMG::alternative_code], "");
}

TEST_F(Catalogues, begin_new_articles_as_the_model)
{
    // What holds for goods of a kind, such as the location, is taken from the model. What belongs
    // to this one article isn't: barcode, second unit, offers and the next price. With them K1
    // would be sold at another article's price.
    change(DBMG::by_code("MAC"), [](auto& card) {
        card.set(DBMG::barcode, "8001").set(DBMG::location, "A7");
        card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
        card.set(DBMG::sale_offer, euro(5)).set(DBMG::sale_offer_to, today()).set(DBMG::next_price, euro(7));
    });
    keep(LinkSettings::model_article, "MAC");
    // With an empty prefix the new article is left without a producer.
    keep(LinkSettings::producer_prefix, "");
    run("QVGT\r\n" + listed("K1", "100"));
    const auto made = article("K1");
    EXPECT_EQ(made[DBMG::location], "A7");
    EXPECT_EQ(made[DBMG::barcode], "");
    EXPECT_EQ(made[DBMG::producer], "");
    EXPECT_EQ(made[DBMG::second_unit], "");
    EXPECT_TRUE(made.blank(DBMG::sale_offer));
    EXPECT_TRUE(made.blank(DBMG::next_price));
    EXPECT_EQ(on_hand("K1"), 0);
}

// By hand they begin with them, too: without one no invoice can be confirmed.
TEST_F(Catalogues, give_new_articles_the_accounts_of_their_category_or_the_usual_ones)
{
    const std::string usual = fixed_codes()[TBXF::article_sales_account];
    const std::string usual_purchase = fixed_codes()[TBXF::article_purchase_account];
    // If the usual accounts were empty, the comparisons below would hold for articles without any
    // account.
    ASSERT_FALSE(usual.empty() || usual_purchase.empty());
    Record<TBCT::Stored> category;
    // Category 20 has no accounts of its own, so its articles take the usual ones. Category 10 has
    // one for sales only: A1 takes that and the usual one for purchases.
    EXPECT_GT(add_card(category.set(TBCT::CTCD, "20").set(TBCT::CTDE, "Carta")), 0);
    keep(LinkSettings::category_group, "20");
    run("QVGT\r\n" + listed("K1", "100"));
    const auto line = [](const std::string& second, const std::string& of) {
        return tabbed({"", second, "", "", "Cartella", "", "pz", of, "4", "", "", "F00004", "0", "", ""});
    };
    run(list_head + line("A1", "10") + line("A2", "20"));
    EXPECT_EQ(article("K1")[DBMG::sales_account], usual);
    EXPECT_EQ(article("K1")[DBMG::purchase_account], usual_purchase);
    EXPECT_EQ(find_record(DBMG::by_alternative_code("A1"))[DBMG::sales_account], "40.01.001");
    EXPECT_EQ(find_record(DBMG::by_alternative_code("A1"))[DBMG::purchase_account], usual_purchase);
    EXPECT_EQ(find_record(DBMG::by_alternative_code("A2"))[DBMG::sales_account], usual);
}

TEST_F(Catalogues, price_the_article_in_use_where_a_deleted_one_has_its_code)
{
    // Both articles have the code K1, and one is marked as deleted. The price must go to the
    // other, and the import mustn't bring the deleted one back.
    for (const char* const code : {"MAC", "TAZ"})
        change(DBMG::by_code(code), [](auto& card) { card.set(DBMG::alternative_code, "K1"); });
    change(DBMG::by_code("MAC"),
        [](auto& card) { database::set_mark(card.bytes(), database::Mark::greyed, true); });
    number_articles();
    run("QVGT\r\n" + listed("K1", "77"));
    EXPECT_TRUE(article("MAC")[any_card::deleted]);
    EXPECT_EQ(article("TAZ")[DBMG::catalogue_price].euro, 77);
}

TEST_F(Catalogues, say_which_articles_stay_because_they_are_in_use)
{
    run("QVGT\r\n" + listed("K1", "5"));
    // An invoice now names K1. Its card can't go without leaving that row without an article, so
    // it is only marked, and the print counts it as changed instead of deleted.
    saved(draft("FT", 5, "C00001", {{"K1", 1}}));
    const std::string content = "QVGT\r\n" + listed("K1", "5", {{0, "D"}});
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed}) {
        const Said said = run(content, how);
        EXPECT_EQ(count(said, {"Modificato", "K1"}), 1);
        EXPECT_EQ(count(said, {"È in uso: resta, segnato come da eliminare."}), 1);
        EXPECT_EQ(count(said, {"Cancellato"}), 0);
    }
    EXPECT_TRUE(article("K1")[any_card::deleted]);
}

// Nobody could sell them, nor deliver what is ordered.
TEST_F(Catalogues, leave_articles_that_are_in_stock_or_on_order)
{
    // Sugar is ordered by a customer and cups lie in stock: each of the two reasons is enough to
    // keep an article, even without the mark of deletion. The trial has to know both reasons as
    // well.
    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::committed, 3); });
    ASSERT_GT(on_hand("TAZ").sign(), 0);
    const std::string content = "QVGT\r\n" + listed("TAZ", "5", {{0, "D"}}) + listed("ZUC", "5", {{0, "D"}});
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed}) {
        const Said said = run(content, how);
        EXPECT_EQ(count(said, {"Non cancellato", "TAZ"}) + count(said, {"Non cancellato", "ZUC"}), 2)
            << testing::PrintToString(said.lines);
        EXPECT_EQ(count(said, {"Resta: ha ancora giacenza o ordini da evadere."}), 2);
    }
    EXPECT_FALSE(article("TAZ")[any_card::deleted]);
    EXPECT_FALSE(article("ZUC")[any_card::deleted]);

    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::committed, 0); });
    add_company("2", "Emilia Due");
    const auto count_companies
        = [](int number) { EXPECT_GE(ZRTWrite_CmmnData(common_data().set(CMMN::companies, number)), 0); };
    // Three companies are announced and only two exist. The third can't be asked whether it awaits
    // the article, and not knowing has to count as a yes.
    count_companies(3);
    run(content);
    EXPECT_FALSE(article("ZUC")[any_card::deleted]) << "a company that can't be read may await it";
    count_companies(2);
    {
        CompanyTurns companies;
        // Companies are counted from 0 here, so 1 is the second. The block ends before the next
        // check, so that the test is back in the first company, where nothing is on order.
        ASSERT_EQ(companies.go_to(1), 0);
        change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::on_order, 3); });
    }
    EXPECT_TRUE(article("ZUC").blank(DBMG::on_order));
    run(content);
    EXPECT_FALSE(article("ZUC")[any_card::deleted]) << "the other company awaits it";
    int asked = 0;
    // The answer is never yes, as the count only grows, so the search can't end early and has to
    // ask all of them. Were the current company asked again among the others, the count would be
    // 3.
    EXPECT_EQ(in_any_sharing_company(SYST::own_articles, [&] { return ++asked < 0; }), 0);
    EXPECT_EQ(asked, 2) << "each of the two once";
}

TEST_F(Catalogues, tell_which_sale_prices_change_and_leave_names_that_they_lack)
{
    const auto content = [](const std::string& price) {
        // The name is blanked out over its whole column of 40.
        return "QVGT\r\n" + listed("K1", price, {{133, std::string(40, ' ')}});
    };
    run("QVGT\r\n" + listed("K1", "100"));
    EXPECT_EQ(count(run(content("100")), {"Prezzo di vendita"}), 0);
    // 110 with 30% on it is 143, against the 130 of before. The trial runs first and has to tell
    // the change without making it, or the second run would have nothing left to tell.
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed})
        EXPECT_EQ(count(run(content("110"), how), {"Prezzo di vendita: era 130,00, ora 143,00."}), 1);
    // 135,50 isn't what cost and mark-up give, so somebody has typed it. The import keeps it and
    // names the 156 that 120 would have given.
    change(DBMG::by_code("K1"), [](auto& card) { card.set(DBMG::sale_price, euro("135,50"_d)); });
    const Texts stays {"Scritti a mano, restano i prezzi di vendita: K1 135,50 (non 156,00)."};
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed})
        EXPECT_EQ(count(run(content("120"), how), stays), 1);
    EXPECT_EQ(article("K1")[DBMG::description], "Articolo K1");
    EXPECT_EQ(article("K1")[DBMG::receipt_description], "Articolo K1");
}

TEST_F(Catalogues, name_the_kits_that_go_on_selling_at_the_former_price)
{
    run("QVGT\r\n" + listed("K1", "100"));
    WholeCard<DBMG::Stored, DBMX::Stored> kit;
    kit.head.set(DBMG::MGCD, "SET").set(DBMG::kind, DBMG::kit);
    // The kit has a price of its own for K1, copied when it was made. A change of K1 doesn't reach
    // it, so the print names the kit; at an unchanged price it must stay silent.
    kit.rows.emplace_back()
        .set(DBMX::article, "K1")
        .set(DBMX::quantity, 6)
        .set(DBMX::price, article("K1")[DBMG::sale_price]);
    EXPECT_GT(put_card(kit), 0);
    const Texts said {"Prezzo di prima nei kit: SET."};
    EXPECT_EQ(count(run("QVGT\r\n" + listed("K1", "100")), said), 0);
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed})
        EXPECT_EQ(count(run("QVGT\r\n" + listed("K1", "120"), how), said), 1);
}

TEST_F(Catalogues, with_discounts_by_category)
{
    // A line has category, discount and mark-up first. Off 50, A01 takes 20% and leaves a cost of
    // 40, and 150% on that gives 100. B02 has no mark-up, so V2 sells at its list price. The last
    // line can't be read and mustn't spoil the others, nor may the mixed line ends.
    std::ofstream(program_folder() + "/Tabella.cnf") << "A01,20,150,0\rB02,10,0,0\r\nC03,x\r";
    const auto line = [](const std::string& code, const std::string& category) {
        return fixed_line(
            63, {{0, code}, {9, "Vassoio " + code}, {44, "pz"}, {46, "50.00"}, {55, category}, {58, "6"}});
    };
    // Z99 isn't in the table. Without a discount there is no cost, so V3 is refused.
    const Said said = run("CRTN\r\n" + line("V1", "A01") + line("V2", "B02") + line("V3", "Z99"));
    EXPECT_EQ(count(said, {"Importato", "V1"}), 1) << testing::PrintToString(said.lines);
    EXPECT_EQ(count(said, {"Respinto", "V3", "Vassoio V3"}), 1);
    const auto tray = article("V1");
    EXPECT_EQ(tray[DBMG::markup], "*150");
    EXPECT_EQ(tray[DBMG::unit], "PZ");
    EXPECT_EQ(tray[DBMG::remarks], "A01");
    EXPECT_EQ(tray[DBMG::minimum_purchase], 6);
    EXPECT_EQ(tray[DBMG::supplier[0]][DBMG::Supplier::price].euro, 40);
    EXPECT_EQ(tray[DBMG::sale_price].euro, 100);
    EXPECT_EQ(article("V2")[DBMG::sale_price].euro, 50);  // without a mark-up

    // The second run has to find V9 by the alternative code, as its own code is now a number of
    // the company.
    number_articles();
    run("CRTN\r\n" + line("V9", "A01"));
    run("CRTN\r\n" + line("V9", "A01"));
    EXPECT_EQ(all(DBMG::by_alternative_code("V9")).size(), 1u);
}

TEST_F(Catalogues, with_unwanted_articles)
{
    // Remarks that begin with "=" lock an article: its name stays, though its prices go on
    // changing. The line of TAZ brings such a lock, which is put before the remarks that are
    // there.
    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::remarks, "=Nostro"); });
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::remarks, "Fragile"); });
    const auto line = [](const std::string& code, const std::string& second, const std::string& kind,
                          const std::string& lock) {
        return tabbed({code, second, "80017", "Breve", "Monitor 19\"", "Esteso", "pz", "", "80.00", "25.0",
            "", "F00004", kind, lock, ""});
    };
    // N1 is new and has no code of ours, so it gets the next number. U1 is unwanted and goes into
    // an archive of its own; since it comes twice it is first made and then changed, which the
    // trial must foresee as well.
    const std::string content = list_head + line("", "N1", "", "") + line("ZUC", "Z1", "0", "")
        + line("TAZ", "T1", "0", "=") + line("", "U1", "1", "") + line("", "U1", "1", "");
    const Said tried = run(content, CatalogueRun::trial);
    const Said said = run(content);
    EXPECT_EQ(count(said, {"Importato", "U1"}), 1) << testing::PrintToString(said.lines);
    EXPECT_EQ(count(said, {"Modificato", "U1"}), 1);
    EXPECT_EQ(count(tried, {"Modificato", "U1"}), 1);
    const auto made = find_record(DBMG::by_alternative_code("N1"));
    EXPECT_EQ(made[DBMG::MGCD], "000001");
    EXPECT_EQ(made[DBMG::description], "Monitor 19\"");
    EXPECT_EQ(made[DBMG::supplier[0]][DBMG::Supplier::price].euro, 60);
    // 80 less 25% costs 60; the 20 between them are a third of the cost, kept as 33.
    EXPECT_EQ(made[DBMG::markup], "33,00");
    const auto sugar = article("ZUC");
    EXPECT_EQ(sugar[DBMG::description], "Zucchero");
    // 80 with 10% VAT, by the article's own code, and not the 22% of the others.
    EXPECT_EQ(sugar[DBMG::price_with_vat].euro, 88);  // its own rate
    EXPECT_EQ(article("TAZ")[DBMG::remarks], "=Fragile");
    // Of two locks in one list the later stands, and "=" replaces "!" instead of being added to
    // it.
    run(list_head + line("POSA", "P1", "0", "!") + line("POSA", "P1", "0", "="));
    EXPECT_EQ(article("POSA")[DBMG::remarks], "=");
    const auto unwanted = find_record(DBMI::by_code("U1"));
    EXPECT_EQ(unwanted[DBMI::purchase_price].euro, 60);
    EXPECT_EQ(unwanted[DBMI::alternative_code], "80017");
}

TEST_F(Catalogues, find_an_article_again_that_got_a_code_of_ours)
{
    const std::string content = list_head
        + tabbed({"X77", "CAFFÈ7", "", "", "Nuovo", "", "pz", "", "80", "", "", "F00004", "", "", ""});
    // The second part repeats the line without the two of the heading. So the article comes twice
    // in one list, once as new and once as known, although a trial has saved nothing in between.
    const Said tried = run(content + content.substr(content.find("X77")), CatalogueRun::trial);
    EXPECT_EQ(count(tried, {"Importato", "CAFFÈ7"}) + count(tried, {"Modificato", "CAFFÈ7"}), 2)
        << testing::PrintToString(tried.lines);
    for (int times = 0; times < 2; ++times)
        run(content);
    EXPECT_EQ(all(DBMG::by_alternative_code("CAFFÈ7")).size(), 1u);
}

// A line without a code of ours is known by his, or by its barcode; another supplier's may be alike.
TEST_F(Catalogues, find_an_article_again_that_has_no_code_of_ours)
{
    const auto list = [](const std::string& supplier) {
        const std::string lines
            = tabbed({"", "a1", "", "", "Cartella", "", "pz", "", "4,00", "25", "", supplier, "0", "", ""})
            + tabbed({"", "", "800123", "", "Cestino", "", "pz", "", "8,00", "", "", supplier, "0", "", ""});
        // Each line stands there twice, so that the repeated one has to find the article that the
        // first has just made.
        return list_head + lines + lines;
    };
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed}) {
        const Said said = run(list("F00004"), how);
        EXPECT_EQ(count(said, {"Importato"}), 2) << testing::PrintToString(said.lines);
        EXPECT_EQ(count(said, {"Modificato"}), 2);
    }
    // F00005 offers goods with the same code and barcode. He gets two articles of his own at his
    // first list and no more at the second, and those of F00004 stay as they were.
    for (const char* const supplier : {"F00004", "F00005", "F00005", "F00004"})
        run(list(supplier));
    // The code was written "a1" and is kept in capitals.
    for (const auto& key : {DBMG::by_alternative_code("A1"), DBMG::by_barcode("800123")}) {
        const auto articles = all(key);
        ASSERT_EQ(articles.size(), 2u);
        EXPECT_EQ(articles[0][DBMG::supplier[0]][DBMG::Supplier::party], "F00004");
        EXPECT_EQ(articles[1][DBMG::supplier[0]][DBMG::Supplier::party], "F00005");
    }

    // This marks the first of the two, that of F00004. As it is the only article that his line can
    // mean, it is used again and loses the mark; a third one isn't made.
    change(DBMG::by_alternative_code("A1"),
        [](auto& card) { database::set_mark(card.bytes(), database::Mark::greyed, true); });
    run(list("F00004"));
    const auto restored = all(DBMG::by_alternative_code("A1"));
    ASSERT_EQ(restored.size(), 2u);
    EXPECT_FALSE(restored[0][any_card::deleted]);
}

// Lines are "his code|barcode|name", of lists that one supplier sends month after month.
TEST_F(Catalogues, know_which_goods_of_a_supplier_a_line_is_about)
{
    // "8,00123E+12" has lost its last figures and would be alike for many goods, so it is neither
    // kept nor used to tell them apart; the full number is added when a later list has it. "0" and
    // "-" count as no barcode.
    const struct {
        const char* what;
        Texts first, next;
        Texts articles;  // "barcode name" after the second list, in the order in which they were made
    } cases[] = {
        {"sizes that share his code", {"C|801|S", "C|802|M", "C|803|L"}, {"C|803|L", "C|804|XL", "C|801|S"},
            {"801 S", "802 M", "803 L", "804 XL"}},
        {"the same without barcodes", {"C||S", "C||M"}, {"C||XS", "C||M", "C||S"}, {" S", " M", " XS"}},
        {"sizes of one name", {"C|801|Camicia", "C|802|Camicia"}, {"C|802|Camicia", "C|801|Camicia"},
            {"801 Camicia", "802 Camicia"}},
        {"another name", {"C|801|Forno"}, {"C|801|Forno piccolo"}, {"801 Forno piccolo"}},
        {"another name, no barcode", {"C||Forno"}, {"C||Forno piccolo"}, {" Forno piccolo"}},
        {"another barcode", {"C|801|Forno"}, {"C|802|Forno"}, {"802 Forno"}},
        {"other goods with his code", {"C|801|S"}, {"C|802|M"}, {"801 S", "802 M"}},
        {"barcodes that a spreadsheet has shortened", {"|8,00123E+12|Forno", "|8,00123E+12|Cella"},
            {"|8,00123E+12|Cella", "|8001230000001|Forno"}, {"8001230000001 Forno", " Cella"}},
        {"no barcode", {"C|0|S", "C|0|M"}, {"C|-|M"}, {" S", " M"}},
        {"a line that stands there twice", {"C||S", "C||S"}, {"C||S", "C||S"}, {" S"}},
        {"a barcode alone", {"|801|Forno"}, {"|801|Forno piccolo"}, {"801 Forno piccolo"}},
        {"another code of his", {"C|801|Forno"}, {"D|801|Forno piccolo"}, {"801 Forno piccolo"}},
        {"a box with the barcode of what is in it", {"C|801|Uno", "D|801|Sei"},
            {"E|801|Dodici", "D|801|Sei", "C|801|Uno"}, {"801 Uno", "801 Sei", "801 Dodici"}},
    };
    const auto list = [](const Texts& lines, const std::string& supplier) {
        std::string content = list_head;
        for (const std::string& line : lines) {
            std::string_view rest = line;
            // next_field cuts the text up to the mark off the front, so that what is left in the
            // end is the name.
            const std::string his = next_field(rest, '|');
            const std::string barcode = next_field(rest, '|');
            content += tabbed({"", his, barcode, "", std::string(rest), "", "pz", "", "8", "", "", supplier});
        }
        return content;
    };
    const auto articles_of = [](const std::string& supplier) {
        Texts articles;
        for (const auto& article : all(DBMG::by_code()))
            if (article[DBMG::supplier[0]][DBMG::Supplier::party] == supplier)
                articles.push_back(article[DBMG::barcode] + ' ' + article[DBMG::description]);
        return articles;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Whatever a case has written is undone at the end of its turn, so that each begins with
        // the same articles.
        const Transaction taken_back;
        // Another supplier has the same goods first. They must never be taken for those of F00004,
        // which the last check of the turn proves.
        run(list(c.first, "F00005"));
        const Texts of_another = articles_of("F00005");
        // The first list comes twice in effect, as a trial and for good, then the next one
        // likewise. The trial has to make out the same goods as new or known as the import after
        // it.
        for (const Texts& lines : {c.first, c.next}) {
            const Said tried = run(list(lines, "F00004"), CatalogueRun::trial);
            const Said said = run(list(lines, "F00004"));
            EXPECT_EQ(count(tried, {"Importato"}), count(said, {"Importato"}));
            EXPECT_EQ(count(tried, {"Modificato"}), count(said, {"Modificato"}));
        }
        // This is compared by content and order, so that a double, a lost article or a name on the
        // wrong one would all show.
        EXPECT_EQ(articles_of("F00004"), c.articles);
        EXPECT_EQ(articles_of("F00005"), of_another);
    }
}

// Typed in before his first list came. A shop writes the supplier's code beside his name, or none at all.
TEST_F(Catalogues, know_the_goods_that_a_shop_has_already)
{
    const struct {
        const char *what, *supplier, *his_code, *alternative_code, *barcode;
        bool is_known;
    } cases[] = {
        {"his code beside his name", "F00004", "C1", "", "", true},
        {"the same on an article with another code of our own", "F00004", "C1", "VECCHIO", "", true},
        {"his barcode", "F00004", "", "", "801", true},
        {"a barcode, and no supplier", "", "", "", "801", true},
        {"his code on another's article", "F00005", "C1", "C1", "801", false},
        {"his code on one of our own", "", "", "C1", "", false},
        {"one that stands elsewhere in his list", "F00004", "C2", "", "801", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Transaction taken_back;
        change(DBMG::by_code("TAZ"), [&](auto& card) {
            // TAZ is the article that the shop has typed. Each case gives it another set of marks
            // by which the line with C1 might know it.
            card.set(DBMG::alternative_code, c.alternative_code).set(DBMG::barcode, c.barcode);
            card[DBMG::supplier[0]]
                .set(DBMG::Supplier::party, c.supplier)
                .set(DBMG::Supplier::own_code, c.his_code);
        });
        const int articles = cards_in(DBMG::code);
        const std::string list = list_head
            + tabbed({"", "C1", "801", "", "Forno", "", "pz", "", "8", "", "", "F00004"})
            + tabbed({"", "C2", "", "", "Cella", "", "pz", "", "9", "", "", "F00004"});
        run(list);
        // Now another article without a supplier gets the same barcode. C1 has its article since
        // the first run, so the second must go on with that one and not turn to MAC.
        change(DBMG::by_code("MAC"), [](auto& twin) {
            twin.set(DBMG::barcode, "801");
            twin[DBMG::supplier[0]].set(DBMG::Supplier::party, "");
        });
        run(list);
        EXPECT_NE(article("MAC")[DBMG::sale_price].euro, 8);
        EXPECT_EQ(article("TAZ")[DBMG::sale_price].euro == 8, c.is_known);
        // Where TAZ is known as C1, only C2 is new; where it is known as C2, only C1 is. In the
        // other cases both lines make an article.
        EXPECT_EQ(cards_in(DBMG::code), articles + (c.is_known || c.his_code == std::string("C2") ? 1 : 2));
        if (c.alternative_code == std::string("VECCHIO"))
            for (const char* const ours : {"", "TAZ", "TAZ"}) {
                // Neither a line without our code nor one that names it may put his C1 in the
                // place of VECCHIO. It is run twice with our code, as the first run might only
                // have prepared the change.
                run(list_head + tabbed({ours, "C1", "", "", "Forno", "", "pz", "", "8", "", "", "F00004"}));
                EXPECT_EQ(article("TAZ")[DBMG::alternative_code], "VECCHIO") << "by which the shop finds it";
            }
    }
}

// The same of a service's catalogue, whose new articles bear his code.
TEST_F(Catalogues, of_a_service_know_the_goods_that_a_shop_has_already)
{
    using namespace DBMG::Supplier;
    // The code beside his name counts before the alternative one: an article that has C2 there
    // isn't C1, whatever else it bears. The alternative code counts only on an article that has
    // him among its suppliers.
    const struct {
        const char *what, *supplier, *his_code, *alternative_code;
        bool is_known;
    } cases[] = {
        {"his code beside his name", "F00004", "C1", "", true},
        {"his code as the alternative one", "F00004", "", "C1", true},
        {"another code beside his name", "F00004", "C2", "C1", false},
        {"his code on another's article", "F00006", "C1", "C1", false},
        {"his code on one of our own", "", "", "C1", false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Transaction taken_back;
        change(DBMG::by_code("TAZ"), [&](auto& card) {
            card.set(DBMG::alternative_code, c.alternative_code);
            // Another supplier comes first on the card, with his discount, which must outlast the
            // import.
            card[DBMG::supplier[0]].set(party, "F00005").set(discount, "25");
            card[DBMG::supplier[1]].set(party, c.supplier).set(own_code, c.his_code);
        });
        const int articles = cards_in(DBMG::code);
        // The second real run shows that the article is found again and not made a second time.
        for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed, CatalogueRun::printed})
            run("QVGT\r\n" + listed("C1", "77"), how);
        const auto cups = article("TAZ");
        EXPECT_EQ(cups[DBMG::catalogue_price].euro == 77, c.is_known);
        EXPECT_EQ(cards_in(DBMG::code), articles + (c.is_known ? 0 : 1));
        // If the goods are his, he becomes the first supplier and F00005 moves to the second place
        // with his 25%. Otherwise the card stays as it was.
        const auto anothers = cups[DBMG::supplier[c.is_known ? 1 : 0]];
        EXPECT_EQ(anothers[party] + ' ' + anothers[discount], "F00005 25");

        // Deletion reaches only the article that the catalogue has made. One that the shop had
        // before isn't even marked, although the line knows it.
        run("QVGT\r\n" + listed("C1", "77", {{0, "D"}}));
        EXPECT_FALSE(article("C1")) << "which he alone had made";
        EXPECT_FALSE(article("TAZ")[any_card::deleted]);
    }
    // Two articles with his code leave it open which is meant, and the import makes C1 rather than
    // guess.
    for (const char* const code : {"TAZ", "ZUC"})
        change(DBMG::by_code(code),
            [](auto& card) { card[DBMG::supplier[0]].set(party, "F00004").set(own_code, "C1"); });
    run("QVGT\r\n" + listed("C1", "77"));
    EXPECT_TRUE(article("C1")) << "two have his code";
    change(DBMG::by_code("C1"),
        [](auto& card) { database::set_mark(card.bytes(), database::Mark::greyed, true); });
    // With the code gone from ZUC only TAZ is left to be meant. It gets the new price, and C1
    // stays deleted instead of being brought back.
    change(DBMG::by_code("ZUC"), [](auto& card) { card[DBMG::supplier[0]].set(own_code, ""); });
    run("QVGT\r\n" + listed("C1", "78"));
    EXPECT_TRUE(article("C1")[any_card::deleted]) << "the double that somebody has deleted";
    EXPECT_EQ(article("TAZ")[DBMG::catalogue_price].euro, 78);
}

// Where the company numbers its articles, the new ones bear his code as the alternative one.
TEST_F(Catalogues, know_the_goods_of_a_shop_that_numbers_its_articles)
{
    using namespace DBMG::Supplier;
    // This article bears his code as its own. It has to be found by that even after the company
    // has begun to number.
    run("QVGT\r\n" + listed("K1", "100"));
    number_articles();  // only now
    EXPECT_EQ(count(run("QVGT\r\n" + listed("K1", "90")), {"Modificato", "K1"}), 1);
    change(DBMG::by_code("TAZ"), [](auto& card) {
        card.set(DBMG::alternative_code, "VECCHIO");
        card[DBMG::supplier[0]].set(party, "F00004").set(own_code, "C1");
    });
    const int articles = cards_in(DBMG::code);
    // The service's code may be another than the supplier's or the same. The blank behind "C1"
    // covers the last letter of the usual "SC1".
    for (const std::string service : {"SC1", "C1 "})
        for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed, CatalogueRun::printed})
            EXPECT_EQ(
                count(run("QVGT\r\n" + listed("C1", "77", {{1, service}}), how), {"Modificato", "TAZ"}), 1);
    EXPECT_EQ(article("TAZ")[DBMG::catalogue_price].euro, 77);
    EXPECT_EQ(article("TAZ")[DBMG::alternative_code], "VECCHIO") << "by which the shop finds it";
    EXPECT_EQ(cards_in(DBMG::code), articles);
    // "SC3" is the service's code of the first article and the supplier's code of the second. Were
    // the two kinds of code mixed up, the second line would change the first article.
    run("QVGT\r\n" + listed("C3", "5") + listed("SC3", "6"));  // the service calls C3 so
    EXPECT_EQ(cards_in(DBMG::code), articles + 2);
    // Neither of his codes leads to the article by its own or its alternative code any more; the
    // service's code, kept beside them, still does.
    change(DBMG::by_alternative_code("C3"), [](auto& card) { card.set(DBMG::alternative_code, "FORNO"); });
    for (const std::string price : {"7", "8"})
        run("QVGT\r\n" + listed("C3", price));
    EXPECT_EQ(cards_in(DBMG::code), articles + 2) << "the shop calls it otherwise since";
    EXPECT_EQ(find_record(DBMG::by_alternative_code("FORNO"))[DBMG::catalogue_price].euro, 8);
}

TEST_F(Catalogues, number_new_articles_also_where_the_counter_was_typed_too_high)
{
    number_articles();
    constexpr int of_articles = -1;
    // The counter now stands at the highest number that it can hold, so the next one can't be had
    // by adding 1 to it.
    ASSERT_EQ(ZRTUpdateULXX(highest_counted, of_articles), highest_counted);
    const std::string content = "QVGT\r\n" + listed("K1", "100") + listed("K2", "100");
    for (const CatalogueRun how : {CatalogueRun::trial, CatalogueRun::printed})
        EXPECT_EQ(count(run(content, how), {"Importato"}), 2);
    const auto code = [](std::string_view of_service) {
        return std::stoi(find_record(DBMG::by_alternative_code(of_service))[DBMG::MGCD]);
    };
    // Both have real numbers, one after the other: the second mustn't get the same number as the
    // first.
    EXPECT_EQ(code("K2"), code("K1") + 1);
}

TEST_F(Catalogues, leave_the_terms_of_another_supplier)
{
    using namespace DBMG::Supplier;
    const std::string list
        = list_head + tabbed({"TAZ", "C1", "", "", "Tazzine", "", "pz", "", "100", "", "", "F00004"});
    for (const bool is_second : {true, false}) {
        // In the first turn he is the second supplier already. His price becomes 100 less his 40%,
        // while the catalogue price and the 50 of the first supplier stay; 100 against 50 is a
        // mark-up of 100%. In the second turn he isn't on the card, so he takes the first place
        // and F00005 moves back with his terms.
        change(DBMG::by_code("TAZ"), [&](auto& card) {
            card.set(DBMG::catalogue_price, euro(70));
            card[DBMG::supplier[0]].set(party, "F00005").set(price, euro(50)).set(discount, "25");
            card[DBMG::supplier[1]]
                .set(party, is_second ? "F00004" : "")
                .set(discount, is_second ? "40" : "");
        });
        run(list);
        const auto cups = article("TAZ");
        const auto his = cups[DBMG::supplier[is_second ? 1 : 0]];
        const auto anothers = cups[DBMG::supplier[is_second ? 0 : 1]];
        EXPECT_EQ(his[party], "F00004");
        EXPECT_EQ(his[price].euro, is_second ? 60 : 100);
        EXPECT_EQ(cups[DBMG::catalogue_price].euro, is_second ? 70 : 100) << "the current supplier's";
        EXPECT_EQ(anothers[party] + ' ' + anothers[discount], "F00005 25");
        EXPECT_EQ(anothers[price].euro, 50);
        EXPECT_EQ(cups[DBMG::markup], is_second ? "*100,00" : "0,00");
    }
    // The catalogue of the service does the same: its supplier comes first and the former one goes
    // behind him, discount included.
    change(DBMG::by_code("TAZ"), [](auto& card) {
        card[DBMG::supplier[0]].set(party, "F00005").set(discount, "30");
        card[DBMG::supplier[1]].set(party, "");
    });
    run("QVGT\r\n" + listed("TAZ", "100"));
    const auto cups = article("TAZ");
    EXPECT_EQ(cups[DBMG::supplier[0]][party], "F00004");
    EXPECT_EQ(cups[DBMG::supplier[1]][party] + ' ' + cups[DBMG::supplier[1]][discount], "F00005 30");
}

TEST_F(Catalogues, mark_articles_up_as_the_firm_does)
{
    // 100 less 60% costs 40. The difference of 60 is 150% of the cost, but 60% of the sale price,
    // and the firm's setting says which of the two is kept.
    for (const bool on_cost : {true, false}) {
        change_settings([&](auto status) { status.set(SYST::markup_on_cost, on_cost); });
        run(list_head + tabbed({"TAZ", "", "", "", "Tazzine", "", "pz", "", "100", "60", "", "F00004"}));
        EXPECT_EQ(article("TAZ")[DBMG::markup], on_cost ? "*150,00" : "60,00");
        change(DBMG::by_code("TAZ"), [](auto& cups) {
            // Reckoned again, the card must come back to the same sale price. A mark-up kept in
            // the wrong way would move it.
            EXPECT_EQ(calc_all_prices_file(cups, cups, rules::PricesFrom::sale), 0);
            EXPECT_EQ(cups[DBMG::sale_price].euro, 100);
        });
    }
}

// Orders to him name it.
TEST_F(Catalogues, keep_the_suppliers_code_where_he_does_not_know_ours)
{
    run(list_head + tabbed({"", "C2", "", "", "Forno", "", "pz", "", "100", "40", "", "F00004"}));
    const auto oven = find_record(DBMG::by_alternative_code("C2"));
    EXPECT_EQ(oven[DBMG::supplier[0]][DBMG::Supplier::own_code], "C2");
}

TEST_F(Catalogues, leave_what_the_shop_has_where_a_column_is_empty)
{
    const auto list = [](const std::string& price, const std::string& discount, const Texts& more) {
        return list_head
            + tabbed({"TAZ", more[0], more[1], "", "Tazzine", more[2], "", more[3], price, discount, more[4],
                more[5]});
    };
    const Texts nothing(6);
    // 100 less 25% makes a cost of 75. The other cells fill the fields that the next lists leave
    // empty.
    run(list("100", "25", {"T1", "800123", "Da espresso", "10", "F00005", "F00004"}));
    // Typed by hand, so that a list without a price would betray itself if it reckoned the price
    // anew.
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::sale_price, euro(190)); });
    run(list("", "", nothing));
    // 0,00 is read as "no price", not as free of charge. With nothing to take the 30% off, that
    // discount isn't taken either: cost and sale price stay.
    run(list("0,00", "30", nothing));
    const auto on_request = article("TAZ");
    EXPECT_EQ(on_request[DBMG::sale_price].euro, 190);
    EXPECT_EQ(on_request[DBMG::supplier[0]][DBMG::Supplier::price].euro, 75);
    // A price without a discount goes with the 25% on the card: 200 becomes a cost of 150.
    run(list("200", "", nothing));
    const auto cups = article("TAZ");
    EXPECT_EQ(cups[DBMG::sale_price].euro, 200);
    EXPECT_EQ(cups[DBMG::supplier[0]][DBMG::Supplier::price].euro, 150);
    EXPECT_EQ(cups[DBMG::supplier[0]][DBMG::Supplier::party], "F00004");
    EXPECT_EQ(cups[DBMG::alternative_code], "T1");
    EXPECT_EQ(cups[DBMG::barcode], "800123");
    EXPECT_EQ(cups[DBMG::long_description], "Da espresso");
    EXPECT_EQ(cups[DBMG::category], "10");
    EXPECT_EQ(cups[DBMG::producer], "F00005");
}

// The sender had misread the degrees himself.
TEST_F(Catalogues, written_under_windows_may_hold_letters_in_utf8)
{
    // One file has both ways of writing letters. The single bytes of the first line show that it
    // isn't UTF-8 as a whole, and the two bytes of the second mustn't change how the first is
    // read. The blank at the end covers the last letter of the usual name.
    run("QVGT\r\n" + listed("K1", "100", {{133, "Caff\xE8 e t\xE8 "}})
        + listed("K2", "7", {{133, "Max 90\xC2\xB0"}}));
    EXPECT_EQ(article("K1")[DBMG::description], "Caffè e tè");
    run(list_head
        + tabbed({"TAZ", "", "", "", "Caff\xE8 e t\xE8", "", "pz", "", "8", "", "", "F00004", "", "", ""})
        + tabbed({"ZUC", "", "", "", "Max 90\xC2\xB0", "", "pz", "", "8", "", "", "F00004", "", "", ""}));
    EXPECT_EQ(article("TAZ")[DBMG::description], "Caffè e tè");
}

TEST_F(Catalogues, may_come_from_a_spreadsheet)
{
    // Spreadsheets put a cell in quotes when it has marks of its own and double the quotes within
    // it. The outer ones must go and the doubled ones become one, in the price as well as in the
    // name.
    run(list_head
        + tabbed({"TAZ", "", "", "", "\"Vite 3/4\"\" zincata, lunga\"", "", "pz", "", "\"8,50\"", "", "",
            "F00004", "", "", ""}));
    EXPECT_EQ(article("TAZ")[DBMG::description], "Vite 3/4\" zincata, lunga");
    EXPECT_EQ(article("TAZ")[DBMG::sale_price].euro, Dec(850, 2));
}

TEST_F(Catalogues, of_spreadsheets_have_cells_of_several_lines_and_quotes_of_their_own)
{
    const auto line = [](const std::string& code, const std::string& text, const std::string& price) {
        return tabbed({code, "", "", "", "Forno", text, "pz", "", price, "", "", "F00004", "", "", ""});
    };
    // A quoted cell may run over several lines, and each line end in it becomes a blank. The quote
    // before "Alto" is never closed in its cell and is plain text; if it opened a cell up to the
    // quote behind "Basso", the lines of ZUC and MAC would become one.
    run(list_head + line("TAZ", "\"Acciaio \"\"inox\"\"\n\nCon piedini\"", "8") + line("ZUC", "\"Alto", "9")
        + line("MAC", "Basso\"", "10"));
    EXPECT_EQ(article("TAZ")[DBMG::long_description], "Acciaio \"inox\"  Con piedini");
    EXPECT_EQ(article("TAZ")[DBMG::sale_price].euro, 8);
    EXPECT_EQ(article("ZUC")[DBMG::long_description], "\"Alto");
    EXPECT_EQ(article("MAC")[DBMG::sale_price].euro, 10);
}

// A list whose prices don't tell what such a number is has to say so.
TEST_F(Catalogues, may_have_prices_with_marks_between_thousands)
{
    // "1.250" alone can be either number. With 850,40 beside it the comma marks the decimals, so
    // it is 1250; with 0.85 the dot does, so it is 1,25. With a plain 850 nothing decides, and the
    // line is refused rather than priced at a guess.
    const struct {
        const char *price, *other;
        const char* read;
    } cases[] = {{"1.250,40", "", "1250,40"}, {"1.250", "850,40", "1250"}, {"1.250", "0.85", "1,25"},
        {"1,250.40", "", "1250,40"}, {"1250,4", "", "1250,40"}, {"\xE2\x82\xAC 1.250,40", "", "1250,40"},
        {"1.250 \xE2\x82\xAC", "850", "7"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.price) + ' ' + c.other);
        // 7 stands in none of the lists, so that a price left alone can be told from one that was
        // taken.
        change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::sale_price, euro(7)); });
        std::string content = list_head;
        for (const auto& [code, price] : {std::pair("TAZ", c.price), {"ZUC", c.other}})
            content += tabbed({code, "", "", "", "Forno", "", "pz", "", price, "", "", "F00004"});
        const Said said = run(content);
        EXPECT_EQ(article("TAZ")[DBMG::sale_price].euro, Dec::typed(c.read));
        EXPECT_EQ(count(said, {"Respinto"}), Dec::typed(c.read) == 7 ? 1 : 0);
    }
}

TEST_F(Catalogues, may_end_with_the_mark_of_old_programs)
{
    const int articles = cards_in(DBMG::code);
    // The byte 1A closed text files under DOS. It isn't a further line, and must neither be
    // reported nor become an article.
    const Said said = run(list_head
        + tabbed({"TAZ", "", "", "", "Tazza", "", "pz", "", "8", "", "", "F00004", "", "", ""}) + "\x1A");
    EXPECT_EQ(count(said, {"Modificato", "TAZ"}), 1) << testing::PrintToString(said.lines);
    EXPECT_EQ(cards_in(DBMG::code), articles);
}

TEST_F(Catalogues, say_where_they_were_stopped)
{
    // While it looks for articles that the shop has typed, or in the first line.
    for (const auto& [turns, line] : {std::pair(0, "0"), {cards_in(DBMG::code), "2"}}) {
        Printed printed;
        printed.desk.stop_after = turns;
        const Job job(id("QVLK"), "", 0);
        // Called directly, because run() would set up a desk of its own that doesn't stop.
        EXPECT_EQ(import_quarvel(
                      file("QVGT\r\n" + listed("K1", "8")), CatalogueRun::printed, catalogue::of_service),
            stopped_by_caller);
        EXPECT_TRUE(printed.has_line({"Interrotto dopo la riga " + std::string(line) + "."}))
            << printed.text();
    }
}

// An availability list has no tabs: each of its lines would be a new article.
TEST_F(Catalogues, of_graphics_supplies_are_no_file_of_another_kind)
{
    constexpr ProgramOption graphics_supplier {configuration::more_variants, 0x2000};
    turn(graphics_supplier, true);
    const int articles = cards_in(DBMG::code);
    Printed printed;
    EXPECT_EQ(take_catalogue(
                  file("QVDS\r\n" + fixed_line(47, {{0, "S1"}, {25, "3"}})), CatalogueOf::articles, false),
        0u);
    // Turned off before the checks, since a failing ASSERT would leave the test with the option
    // still on.
    turn(graphics_supplier, false);
    EXPECT_EQ(cards_in(DBMG::code), articles);
    ASSERT_EQ(printed.desk.said.size(), 1u);
    EXPECT_TRUE(printed.desk.said[0].starts_with("Questo non è un file valido"));
}

TEST_F(Catalogues, saved_as_unicode_text_say_how_to_save_them_again)
{
    const Printed printed;
    // FF FE opens a text of two bytes a letter, of which even the kind in the first line can't be
    // read. The alert has to say how to save it, not just that the file is invalid.
    EXPECT_EQ(take_catalogue(file("\xFF\xFEV"), CatalogueOf::articles, false), 0u);
    EXPECT_NE(printed.desk.said.back().find("Unicode"), std::string::npos) << printed.desk.said.back();
}

TEST_F(Catalogues, of_spare_parts_change_prices_and_make_nothing)
{
    change(DBMG::by_code("MAC"), [](auto& card) {
        // The first 16 letters of the remarks belong to the list and the rest to the shop. "2nd"
        // therefore is filled up with blanks to 16 before RESTO.
        card.set(DBMG::alternative_code, "P-1").set(DBMG::remarks, "0123456789abcdefRESTO");
    });
    const int articles = cards_in(DBMG::code);
    // The first line raises the price; the second has the same one in another notation, so it
    // changes the article without a rise; P-2 is unknown and isn't made; the last has no price and
    // changes nothing.
    const Said said = run("PRCP\r\n" + tabbed({"P-1", "", "2nd", "Cinghia", "70.00", "x"})
        + tabbed({"P-1", "", "2nd", "Cinghia", "70,00", "x"}) + tabbed({"P-2", "", "", "Altro", "1", ""})
        + tabbed({"P-1", "", "", "Senza", "", ""}));
    EXPECT_EQ(count(said, {"Modificato", "MAC", "in aumento"}), 1) << testing::PrintToString(said.lines);
    EXPECT_EQ(count(said, {"Modificato", "MAC"}), 2);
    EXPECT_EQ(count(said, {"Non modificato", "MAC"}), 1);
    EXPECT_EQ(cards_in(DBMG::code), articles);
    auto part = article("MAC");
    EXPECT_EQ(part[DBMG::description], "Cinghia");
    // The list has the cost, which is 70% of the sale price: 70 gives 100, and further down 140
    // gives 200 and an offer of 35 gives 50.
    EXPECT_EQ(part[DBMG::sale_price].euro, 100);
    EXPECT_EQ(part[DBMG::catalogue_price].euro, 100);
    EXPECT_EQ(part[DBMG::price_with_vat].euro, 122);
    EXPECT_EQ(part[DBMG::remarks], "2nd             RESTO");

    change(DBMG::by_code("MAC"), [](auto& card) {
        // A next price whose day has passed counts as the price. It has to go when the list sets a
        // new one, or it would go on hiding the 200.
        card.set(DBMG::next_price, {0, 150})
            .set(DBMG::next_price_from, today() - 5);  // it is the price by now
    });
    // The hex escape for the last 2 ends the one before it, which would otherwise swallow the
    // figure. The multiplication sign is written as a plain x.
    run("PRAP\r\n" + tabbed({"P-1", "Met\xE0 cinghia 5\xD7\x32", "140", "35", "", "Nuovo"}));
    part = article("MAC");
    EXPECT_EQ(part[DBMG::description], "Metà cinghia 5x2");
    EXPECT_EQ(part[DBMG::sale_price].euro, 200);
    EXPECT_TRUE(part.blank(DBMG::next_price));
    EXPECT_EQ(part[DBMG::purchase_offer].euro, 35);
    EXPECT_EQ(part[DBMG::sale_offer].euro, 50);
    EXPECT_EQ(part[DBMG::remarks], "Nuovo");

    // 1.050,00 and 7,50 show that the comma marks the decimals, so 1.400 is 1400 and sells at
    // 2000.
    run("PRAP\r\n" + tabbed({"P-1", "", "1.400", "1.050,00", "", ""})
        + tabbed({"P-2", "", "7,50", "", "", ""}));
    part = article("MAC");
    EXPECT_EQ(part[DBMG::sale_price].euro, 2000);
    EXPECT_EQ(part[DBMG::sale_offer].euro, 1500);

    // A list without an offer ends the one that an earlier list had brought. An offer that the
    // shop has typed since isn't the list's to end.
    const std::string without_offer = "PRAP\r\n" + tabbed({"P-1", "", "1400", "", "", "x"});
    run(without_offer);
    EXPECT_EQ(article("MAC")[DBMG::sale_offer].euro, 0);
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::sale_offer, euro(1700)); });
    run(without_offer);
    EXPECT_EQ(article("MAC")[DBMG::sale_offer].euro, 1700) << "the shop's own";
}

TEST_F(Catalogues, of_graphics_supplies_leave_the_prices_of_what_is_in_stock)
{
    const auto line = [](const std::string& code, const std::string& price, const char* barcode = "8009") {
        // Of the 25 cells the code is the first; name, sale price, purchase price and discount
        // stand at 16, 18, 19 and 21.
        Texts fields(25);
        fields[0] = code;
        fields[1] = "S" + code;
        fields[2] = barcode;
        fields[16] = "Carta " + code;
        fields[18] = price;
        fields[19] = "2,5";
        fields[20] = "4";
        fields[21] = "10.5+5";
        return tabbed(fields);
    };
    // The first line has no mark of a kind, so each run is told that this is the graphics list. No
    // other list may be written before the last of these runs, as it would take the place of this
    // file.
    const FileSpec from = file("codice\r\n" + line("G1", "5.00", "8,00123E+12") + line("TAZ", "5,00")
        + line("POSA", "5") + line("G2", "1.250,40 \xE2\x82\xAC"));
    // The supplier and the sales account come from the firm's settings. Without them the list is
    // refused as a whole, before an article is made.
    const Said without = run(from, CatalogueRun::printed, catalogue::graphics);
    EXPECT_EQ(without.result, refusal::firm_setting_missing);
    EXPECT_FALSE(article("G1"));

    std::ofstream(firm_settings_file()) << "grafica.fornitore = F00005\ngrafica.conto_vendite = 40.01.001\n";
    const auto buy = [](const char* known, std::string_view supplier) {
        change(DBMG::by_code(known), [&](auto& card) {
            card[DBMG::supplier[0]].set(DBMG::Supplier::party, supplier).set(DBMG::Supplier::discount, "20");
        });
    };
    buy("TAZ", "F00005");
    buy("POSA", "F00005");
    // A shortened barcode on the card gives way to the full one of the list, whereas G1 gets none
    // from a shortened one.
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::barcode, "8,00123E+12"); });
    const Said said = run(from, CatalogueRun::printed, catalogue::graphics);
    EXPECT_EQ(count(said, {"Importato", "G1"}), 1) << testing::PrintToString(said.lines);
    const auto paper = article("G1");
    EXPECT_EQ(paper[DBMG::supplier[0]][DBMG::Supplier::party], "F00005");
    EXPECT_EQ(paper[DBMG::supplier[0]][DBMG::Supplier::price].euro, "2,5"_d);
    EXPECT_EQ(paper[DBMG::sale_price].euro, 5);
    EXPECT_EQ(article("G2")[DBMG::sale_price].euro, "1250,4"_d);
    EXPECT_EQ(paper[DBMG::barcode], "") << "a spreadsheet has shortened it";
    // TAZ is in stock and keeps its sale price and its discount. POSA isn't, so it takes both from
    // the list.
    EXPECT_EQ(article("TAZ")[DBMG::sale_price].euro, "22,5"_d);
    EXPECT_EQ(article("TAZ")[DBMG::barcode], "8009");
    EXPECT_EQ(article("POSA")[DBMG::sale_price].euro, 5);
    EXPECT_EQ(article("TAZ")[DBMG::supplier[0]][DBMG::Supplier::discount], "20");
    EXPECT_EQ(article("POSA")[DBMG::supplier[0]][DBMG::Supplier::discount], "10,5+5");

    // Where the firm proposes no VAT code, an article keeps its own; and always another supplier's terms.
    buy("POSA", "F00004");
    // POSA now belongs to another supplier. His price, discount and day, and the catalogue price
    // they refer to, have to stay together, or his discount would be taken off a price that isn't
    // his.
    change(DBMG::by_code("POSA"), [](auto& card) {
        card.set(DBMG::vat_code, "10");
        card.set(DBMG::catalogue_price, euro("3,75"_d));
        card[DBMG::supplier[0]].set(DBMG::Supplier::price, {0, 3}).set(DBMG::Supplier::terms_date, march(1));
    });
    fixed_codes().set(TBXF::article_vat_code, "");
    run(from, CatalogueRun::printed, catalogue::graphics);
    EXPECT_EQ(article("POSA")[DBMG::vat_code], "10");
    EXPECT_EQ(article("POSA")[DBMG::supplier[0]][DBMG::Supplier::discount], "20");
    EXPECT_EQ(article("POSA")[DBMG::supplier[0]][DBMG::Supplier::price].euro, 3);
    EXPECT_EQ(article("POSA")[DBMG::supplier[0]][DBMG::Supplier::terms_date], march(1));
    EXPECT_EQ(article("POSA")[DBMG::catalogue_price].euro, "3,75"_d) << "off which orders take his discount";
}

TEST_F(Catalogues, have_their_letters_and_columns_whatever_wrote_them)
{
    // In UTF-8 the accented letters take two bytes. In this line the columns were counted in
    // bytes, so that the text runs out earlier.
    const std::string by_bytes = "Caffè 5×20 m²";
    std::string by_letters = listed("K2", "100", {{133, "Caff~ 5#20 m^"}});
    by_letters.replace(by_letters.find('~'), 1, "è")
        .replace(by_letters.find('^'), 1, "²")
        .replace(by_letters.find('#'), 1, "×");
    // K3 has è as old Macs wrote it and K5 as Windows does. In K6 the column's end has cut a
    // letter after its first byte; that half goes, and the rest is still read as UTF-8.
    for (const std::string& line :
        {listed("K1", "100", {{133, by_bytes}}), by_letters, listed("K3", "100", {{133, "Caff\x8F 5x20 m2"}}),
            listed("K6", "100", {{133, by_bytes}, {173, "Lungo\xC3"}}),  // by its column's end
            listed("K5", "100", {{133, "Caff\xE8 5\xD7\x32\x30 m\xB2"}})}) {
        EXPECT_EQ(run("QVGT\r\n" + line + listed("K4", "7")).result, 0);
        // The code stands before the accented letters, so its place is the same in all these
        // lines.
        const std::string code = line.substr(26, 2);
        EXPECT_EQ(article(code)[DBMG::description], "Caffè 5x20 m2") << code;
        EXPECT_EQ(article(code)[DBMG::long_description], "Lungo") << code;
        EXPECT_EQ(article(code)[DBMG::catalogue_price].euro, 100) << code;
    }
}

TEST_F(Catalogues, may_end_with_a_shorter_line)
{
    // Only the last line may be too short, whether it is a closing word or an article cut off. It
    // is refused by its number, and the lines before it count.
    for (const std::string& last : {std::string("FINE\r\n"), listed("K9", "5").substr(0, 400)}) {
        const Said said = run("QVGT\r\n" + listed("K1", "100") + last);
        EXPECT_EQ(said.result, 0);
        EXPECT_EQ(count(said, {"Respinto", "3"}), 1) << testing::PrintToString(said.lines);
        EXPECT_EQ(count(said, {failure_in_words(refusal::line_too_short)}), 1);
        EXPECT_TRUE(article("K1"));
        EXPECT_FALSE(article("K9"));
    }
    // Of 80,50 the file has the first digit; titles stand between its lines.
    const std::string list = list_head + "Bar\r\n" + tabbed({"", "", "", "", "Dolci", "", "", "", "", "", ""})
        + tabbed({"ZUC", "", "", "", "Zucchero", "", "kg", "", "9", "", ""})
        + tabbed({"TAZ", "", "", "", "Tazzine", "", "pz", "", "80,50", "", ""});
    // The list ends within the price, after the 8. TAZ is refused together with the two titles,
    // since 8 would be a wrong price that looks like a right one.
    EXPECT_EQ(count(run(list.substr(0, list.find("80,50") + 1)), {"Respinto"}), 3);
    EXPECT_NE(article("TAZ")[DBMG::sale_price].euro, 8);
    // Here only the line end is missing. The empty cells behind the price show that it is whole.
    EXPECT_EQ(count(run(list.substr(0, list.size() - 2)), {"Modificato"}), 2) << "it lacks its end alone";
    // Nor does what is left of 2.500,00 tell what the dots of the others are.
    run(list_head + tabbed({"ZUC", "", "", "", "Zucchero", "", "kg", "", "1.250", "", ""})
        + "TAZ\t\t\t\tTazzine\t\tpz\t\t2.50");
    EXPECT_EQ(article("ZUC")[DBMG::sale_price].euro, 9);
}

// Some programs write no cells behind the last one that has something, and no end of the last line.
TEST_F(Catalogues, may_have_lines_with_more_or_fewer_cells)
{
    // The price ends the file here, too, yet it is whole. It is accepted as the only line, and
    // also beside MAC, which ends at the same cell and has its line end.
    const std::string last = "TAZ\t\t\t\tTazzine\t\tpz\t\t8";
    const std::string longer = "ZUC\t\t\t\tZucchero\t\tkg\t\t9\t\t\tF00004\r\n";
    const std::string heading = "VLMN\r\nCodice" + std::string(14, '\t') + "Altro\r\n";
    for (const std::string& before : {std::string(), "MAC\t\t\t\tMacinino\t\tpz\t\t7\r\n" + longer})
        EXPECT_EQ(count(run(heading + before + last), {"Modificato", "TAZ"}), 1);
}

TEST_F(Catalogues, that_are_damaged_change_nothing)
{
    const std::string sound = listed("K1", "100");
    std::string with_semicolons = list_head + tabbed({"TAZ", "", "", "", "Tazza", "", "pz", "", "8", "", ""});
    std::ranges::replace(with_semicolons, '\t', ';');
    // A short line in the middle, or one that has lost its first letter, shifts what follows; a
    // line of ten million letters has no end; the fourth lacks its table, and the last has
    // semicolons for tabs. Each is refused as a whole with one alert that names the line or the
    // reason.
    const struct {
        std::string content;
        std::string says;
    } cases[] = {
        {"QVGT\r\n" + sound + sound.substr(0, 400) + "\r\n" + sound, "la riga 3"},
        {"QVGT\r\n" + sound.substr(1) + sound, "la riga 2"},
        {"QVGT\r\n" + std::string(10'000'000, 'x'), "la riga 2"},
        {"CRTN\r\n" + fixed_line(63, {{0, "V1"}}), "Tabella.cnf"},
        {with_semicolons, "tabulazioni"},
    };
    const int articles = cards_in(DBMG::code);
    for (const auto& c : cases) {
        const Said said = run(c.content);
        EXPECT_LT(said.result, 0);
        ASSERT_EQ(said.alerts.size(), 1u);
        EXPECT_NE(said.alerts[0].find(c.says), std::string::npos) << said.alerts[0];
        EXPECT_EQ(cards_in(DBMG::code), articles);
    }
    // The kind is told by four capitals at the very start, with or without a line end behind them.
    // What can't be told or opened gives 0.
    for (const char* other : {"", "QVG", "qvgt\r\n", "Listino\r\n"})
        EXPECT_EQ(is_an_QuarVelFile(file(other)), 0u) << other;
    EXPECT_EQ(is_an_QuarVelFile(file("QVGT2026")), catalogue::of_service);
    EXPECT_EQ(is_an_QuarVelFile(scratch / "missing"), 0u);
}

// Somebody is typing into a card meanwhile: he goes on between two turns, and no print takes his keyboard.
TEST_F(Catalogues, that_arrive_by_themselves_disturb_nobody)
{
    const auto incoming = scratch.folder / "Prova_In";
    std::filesystem::create_directory(incoming);
    std::string content = "QVGT\r\n";
    // At 200 articles a turn 450 need three, so the file has to be remembered from one turn to the
    // next.
    for (int n = 0; n < 450; ++n)
        content += listed("K" + std::to_string(n), "100");
    std::ofstream(incoming / "qvgt", std::ios::binary) << content;
    const Printed printed;
    int turns = 0;
    // The import answers true as long as work is left. The limit ends the test if that never
    // changes.
    while (do_auto_import(incoming) && turns < 1000)
        ++turns;
    EXPECT_GT(turns, 2) << "at most 200 articles in each";
    EXPECT_EQ(article("K449")[DBMG::catalogue_price].euro, 100);
    EXPECT_FALSE(std::filesystem::exists(incoming / "qvgt"));
    EXPECT_TRUE(printed.pages.empty());
}

TEST_F(Catalogues, that_arrive_make_way_for_the_next_one_when_they_are_damaged)
{
    const auto incoming = scratch.folder / "Prova_In";
    std::filesystem::create_directory(incoming);
    // The second file has the same name as the first. It can come in only if the damaged one has
    // been moved away, and in the folder Old both must keep a place of their own.
    for (const std::string& content :
        {std::string("QVGT\r\nhalf a line"), "QVGT\r\n" + listed("K1", "100")}) {
        std::ofstream(incoming / "qvgt", std::ios::binary) << content;
        int turns = 0;
        while (do_auto_import(incoming) && turns < 20)
            ++turns;
        EXPECT_LT(turns, 20) << "it is tried again for ever";
    }
    EXPECT_TRUE(article("K1"));
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(incoming / "Old")), 2);
}

TEST_F(Catalogues, that_arrive_without_their_table_wait_for_it)
{
    const auto incoming = scratch.folder / "Prova_In";
    std::filesystem::create_directory(incoming);
    std::ofstream(incoming / "crtn", std::ios::binary)
        << "CRTN\r\n" + fixed_line(63, {{0, "V1"}, {9, "Vassoio"}, {46, "50.00"}, {55, "A01"}, {58, "6"}});
    // Takes turns until the import has nothing more to do. A file that has to wait must end the
    // loop as well.
    const auto read = [&] {
        int turns = 0;
        while (do_auto_import(incoming) && turns < 20)
            ++turns;
        EXPECT_LT(turns, 20) << "it is tried again for ever";
    };
    read();
    // The desk is told which file waits, since nobody called this import and would look for an
    // answer.
    const std::string told = told_at_desk();
    EXPECT_NE(told.find("Prova_In/crtn."), told.npos) << told;

    std::ofstream(program_folder() + "/Tabella.cnf") << "A01,20,150,0\r";
    // The file has stayed in the folder. It is tried anew after this, now that the table is there.
    stop_auto_import();  // the archive is opened again
    read();
    EXPECT_TRUE(article("V1"));
}

// The archive was closed in the middle of it.
TEST_F(Catalogues, that_arrive_begin_again_after_an_interruption)
{
    const auto incoming = scratch.folder / "Prova_In";
    std::filesystem::create_directory(incoming);
    std::string content = "QVGT\r\n";
    for (int n = 0; n < 250; ++n)
        content += listed("K" + std::to_string(n), "100");
    std::ofstream(incoming / "qvgt", std::ios::binary) << content;
    // One turn takes at most 200 of the 250 articles, so that the stop falls in the middle of the
    // file.
    EXPECT_TRUE(do_auto_import(incoming));
    stop_auto_import();
    EXPECT_FALSE(article("K249"));
    // The lines already taken are read again and find their articles. The file goes to Old once,
    // when it is finished.
    for (int turns = 0; do_auto_import(incoming) && turns < 1000;)
        ++turns;
    EXPECT_TRUE(article("K249"));
    EXPECT_EQ(std::ranges::distance(std::filesystem::directory_iterator(incoming / "Old")), 1);
}

// Whatever a file has become on its way, no article loses its stock.
TEST_F(Catalogues, survive_any_damage)
{
    // Table, settings and the code P-1 are there so that the damaged lists get as far as the
    // articles, instead of being refused at the door for want of them.
    std::ofstream(program_folder() + "/Tabella.cnf") << "A01,20,150,0\r";
    std::ofstream(firm_settings_file()) << "grafica.fornitore = F00005\ngrafica.conto_vendite = 40.01.001\n";
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::alternative_code, "P-1"); });
    Texts graphics(25, "1");
    graphics[0] = "ZUC";
    const std::pair<Code, std::string> samples[] = {
        {catalogue::of_service,
            "QVGT\r\n" + listed("TAZ", "100") + listed("K2", "5") + listed("K2", "5", {{0, "D"}})},
        {catalogue::stock, "QVDS\r\n" + fixed_line(47, {{0, "SK2"}, {25, "12.5"}, {36, "3"}})},
        {catalogue::price_list,
            "CRTN\r\n" + fixed_line(63, {{0, "TAZ"}, {9, "Vassoio"}, {46, "50.00"}, {55, "A01"}, {58, "6"}})},
        {catalogue::second_price_list,
            "VLMN\r\nTitoli\r\n"
                + tabbed({"ZUC", "Z1", "80017", "", "Zucchero", "", "pz", "", "80.00", "25", "", "F00004",
                    "0", ""})
                + tabbed({"", "U1", "", "", "Altro", "", "", "", "8", "10+5", "", "F00004", "1", ""})},
        {catalogue::compaq_parts, "PRCP\r\n" + tabbed({"P-1", "", "2nd", "Cinghia", "70.00", "x"})},
        {catalogue::apple_parts, "PRAP\r\n" + tabbed({"P-1", "Cinghia", "140", "35", "", "Nuovo"})},
        {catalogue::graphics, "codice\r\n" + tabbed(graphics)},
    };
    const Printed printed;
    // With a fixed seed the damage is the same at each run, so that a failure can be repeated.
    std::mt19937 dice(17);
    for (const auto& [kind, sample] : samples)
        for (int n = mutations(25); n > 0; --n) {
            // The first six bytes stay, so that each sample is still of the kind whose import it
            // is meant to reach.
            constexpr std::size_t mark = 6;  // says which kind of file it is
            const std::string changed = sample.substr(0, mark) + damaged(sample.substr(mark), dice);
            ignore(kind == catalogue::stock ? import_disp_quarvgate(file(changed), CatalogueRun::unprinted)
                                            : import_quarvel(file(changed), CatalogueRun::unprinted, kind),
                "taken or refused, the stock must stand");
        }
    // Stock and orders are compared with their movements after all the runs, so that a single card
    // overwritten on the way would show.
    EXPECT_EQ(verifica_giacenze({}), 0);
    EXPECT_EQ(verifica_ordini({}), 0);
    EXPECT_EQ(on_hand("TAZ"), 70);
}

}
