// Files as spreadsheets and other programs write them: what a person then finds in the archive, and what he
// is told.
#include "common/lists.h"
#include "common/spreadsheets.h"
#include "kt4/base/date.h"
#include "kt4/files/replace.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/field_checks.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/price_text.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBLI.h"
#include "records/DBLO.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "records/TBCC.h"
#include "records/TBCT.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "rules/charges.h"
#include "rules/deposits.h"
#include "rules/stock.h"
#include "tests/norvo/card_fixture.h"

#include <regex>

namespace norvo {

namespace {

// Runs small lists through the import and compares three things with what a person should find:
// the counts it reports, the text of its logs and the records stored afterwards. Most tests go
// through take, which writes the text to a scratch folder, imports it with nobody at the desk and
// leaves the logs in a member for the checks that follow. Questions are answered by the function
// in decides, which a test may replace between two imports. Cards stay from one import to the next
// within a test, so the order of calls and of table rows matters. Many tables give a row's
// position to its card as a code or document number, and later lines rely on those.
class Spreadsheets : public Cards {
protected:
    Spreadsheets()
        : Cards("stockroom")
    {
    }

    // "imported/errors/warnings", and what the logs say.
    std::string take(Code archive, const std::string& text, Writing pass = Writing::commit,
        const char* name = "foglio.csv")
    {
        // Whatever an earlier import has left beside the lists goes, so that the logs collected
        // below are of this import alone. It has to happen before the list is written: a test may
        // call its list foglio.err, which would be removed here too if it were there already. Such
        // a list is then also read back among the logs, since they are told by not ending in .csv.
        for (const auto& old : std::filesystem::directory_iterator(folder.folder))
            if (old.path().extension() != ".csv")
                std::filesystem::remove(old.path());
        const FileSpec file = folder / name;
        // The text goes to the file as bytes, without any conversion, so a test chooses the
        // encoding and the line ends by what it puts into the string.
        EXPECT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
        // do_import isn't given this object, yet its messages are read from it afterwards, so it
        // has to exist before the import starts and live until the counts have been taken from it.
        Unattended asked;
        // This hands over what the member holds at the moment of the call. A test that assigns
        // another function changes the answers from the next import on, and an empty function
        // stands for somebody who presses Escape.
        asked.decides = decides;
        // The import and the fields that it may fill both follow from this one description. Prices
        // of lists have theirs from list_prices(), the other archives theirs by their code.
        const archinfo* const into = archive == DBLP::code ? &list_prices() : getnamedarchinfo(archive);
        // A cancelled import is a proper end here, because several tests expect that nothing comes
        // in when the person doesn't agree. A result of another kind fails the test at once and
        // prints the list that caused it.
        const Result done
            = do_import({.archive = into, .fields = all_text_fields(*into), .pass = pass}, file);
        EXPECT_TRUE(done.ok() || done == database::code::cancelled) << text;
        // The member holds the logs of the latest import only. A test that needs them after
        // another call of take has to copy them first, as without_codes_get_one_in_their_log does.
        logs.clear();
        for (const auto& log : std::filesystem::directory_iterator(folder.folder))
            if (log.path().extension() != ".csv")
                logs += contents_of(log.path());
        std::smatch counts;
        // These words are those of an import that has written. A mere check says "importare"
        // instead, so its message doesn't match and comes back whole, which is why tests with
        // Writing::check search the result for "importare: 2, Errori: 0". The same holds when a
        // question was the last thing said.
        const std::regex words("importate: (\\d+), Errori: (\\d+), Warning: (\\d+)");
        // The message is copied to a variable of its own since the matches point into it: they
        // would dangle if the search ran on a temporary. Where nothing was said at all, the result
        // is an empty string rather than an access to the last element of an empty list.
        const std::string said = asked.said.empty() ? "" : asked.said.back();
        // "Schede importate: 2, Errori: 0, Warning: 0" becomes "2/0/0". What counts as one is up
        // to the archive: instalments that stand in three lines are one open item, and a list of
        // first stock counts its movements, not its articles.
        return std::regex_search(said, counts, words)
            ? counts[1].str() + '/' + counts[2].str() + '/' + counts[3].str()
            : said;
    }

    Scratch folder;
    std::string logs;
    // Whoever doesn't replace this says no to whatever is asked. Tests that expect a question and
    // no record afterwards depend on it.
    std::function<bool(std::string_view question)> decides = [](std::string_view) { return false; };
};

// Turns UTF-8 text into the single bytes that a Windows program would write, for the letters in
// its table. A letter without a pair here keeps its UTF-8 bytes, so a new case with other accents
// needs them added first, or its Windows variant is the same text as the other one.
std::string in_windows(std::string text)
{
    const std::pair<const char*, const char*> letters[] = {{"À", "\xC0"}, {"È", "\xC8"}, {"Ù", "\xD9"},
        {"Ò", "\xD2"}, {"°", "\xB0"}, {"’", "\x92"}, {"ç", "\xE7"}, {"€", "\x80"}, {"×", "\xD7"},
        {"²", "\xB2"}, {"½", "\xBD"}, {"è", "\xE8"}, {"–", "\x96"}, {"ž", "\x9E"}};
    // After a replacement the search goes on at the same place. It ends all the same, because none
    // of the single bytes in the table is the first byte of one of the UTF-8 sequences, so a
    // replaced letter can't be found again.
    for (const auto& [utf8, byte] : letters)
        for (std::size_t at = 0; (at = text.find(utf8, at)) != text.npos;)
            text.replace(at, std::string_view(utf8).size(), byte);
    return text;
}

// Only the amount in euro is compared, with two decimals and a comma, so ten euro read "10,00".
// The lire beside it don't show in a failure.
std::string shown(const rules::LireEuro& amount)
{
    return amount.euro.at(2).text();
}

// Taxable, VAT, balance, then the instalments.
std::string stored_item(const std::string& document)
{
    // Customer and year are fixed, so this finds only documents that a test has brought in for
    // C00003 with a date in 2026. For other parties or years a test has to look up the record
    // itself.
    const auto item = find_record(DBPA::by_document("C00003", "26", document));
    // The amounts are read before it is known whether there is a record. That is harmless, because
    // the last line throws the text away and returns an empty one if nothing was found, which is
    // how the tables write an item that was refused or has been paid.
    std::string stored
        = shown(item[DBPA::taxable]) + ' ' + shown(item[DBPA::vat]) + ' ' + shown(item[DBPA::balance]);
    // Places without a due date are left out, so the length of the text also tells how many
    // instalments there are. With 1000 taxable, 220 VAT and 31/01/2026 as the due date it reads
    // "1000,00 220,00 1220,00 310126 1220,00": day, month and year have two figures each.
    for (const auto& place : DBPA::instalments)
        if (const DayNumber due = item[place][DBPA::Instalment::due])
            stored += ' ' + date_text(due, 0) + ' ' + shown(item[place][DBPA::Instalment::amount]);
    return item ? stored : "";
}

}

// As Excel's CSV has them, in UTF-8, and as this program wrote them once.
TEST_F(Spreadsheets, have_their_letters_whatever_wrote_them)
{
    // The stored text and the outcome have to be the same whichever encoding the list has. Signs
    // for which the program has no letter are replaced by something readable, as × by x or ½ by
    // 1/2, and that costs a warning. Where there is no replacement the line is refused, and the
    // empty stored text stands for the card that doesn't exist.
    const struct {
        const char* typed;
        const char* stored;
        const char* outcome;
    } cases[] = {
        {"SOCIETÀ AGRICOLA PERÙ", "SOCIETÀ AGRICOLA PERÙ", "1/0/0"}, {"CAFFÈ", "CAFFÈ", "1/0/0"},
        {"Tappo 1°", "Tappo 1°", "1/0/0"},
        {"Vino dell’Etna – François", "Vino dell’Etna – François", "1/0/0"},
        {"Olio € 5", "Olio € 5", "1/0/0"}, {"Vite 5×20", "Vite 5x20", "1/0/1"},
        {"Telo m² 3, 10²", "Telo m2 3, 10^2", "1/0/1"}, {"Torta 1½ kg", "Torta 1 1/2 kg", "1/0/1"},
        {"Knež", "Knez", "1/0/1"}, {"Þór", "", "0/1/0"},  // no letters of the program
    };
    // The loop variable has to be a reference, here and in the other tables: &c - cases is the
    // row's position only while c is the element itself. A copy would make it a difference between
    // unrelated addresses.
    for (const auto& c : cases)
        for (const bool is_utf8 : {true, false}) {
            // The letter U or W keeps the two variants of a row apart. With one code for both, the
            // second would find the first's article unchanged and count nothing as imported.
            const std::string code = std::string(is_utf8 ? "U" : "W") + std::to_string(&c - cases);
            const std::string text = "Codice;Descrizione\r\n" + code + ';' + c.typed + "\r\n";
            EXPECT_EQ(take(DBMG::code, is_utf8 ? text : in_windows(text)), c.outcome) << c.typed << logs;
            EXPECT_EQ(find_record(DBMG::by_code(code))[DBMG::description], c.stored) << is_utf8;
        }
    // These bytes belong to another set of letters than in_windows writes: there è is \xE8, here
    // it is \x8F. The two lines test the choice for the file as a whole, since \xE9 has to become
    // È beside it, while a Windows program would mean é by that byte.
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione\nP1;Caff\x8F e t\x8F\nP2;CAFF\xE9\n"), "2/0/0");
    EXPECT_EQ(find_record(DBMG::by_code("P1"))[DBMG::description], "Caffè e tè");
    EXPECT_EQ(find_record(DBMG::by_code("P2"))[DBMG::description], "CAFFÈ");
    // Each pair is a whole line with its line end, and the description that has to come out. The
    // third is split into two literals because a hexadecimal escape takes all the hexadecimal
    // digits that follow: the A of ANGELO would otherwise be read as part of \xD5.
    const std::pair<std::string, const char*> own[]
        = {{"O1;VIA ROMA N\xA1 5\n", "VIA ROMA N° 5"}, {"O2;\xDB 5\n", "€ 5"},
            {"O3;SANT\xD5"
             "ANGELO\n",
                "SANT’ANGELO"},
            {"O4;JALAPE\x84O\r", "JALAPEÑO"}};
    for (const auto& [line, stored] : own) {
        // The line's own last character also ends the line of titles, so the list with \r has it
        // throughout, as one program would write it.
        EXPECT_EQ(take(DBMG::code, std::string("Codice;Descrizione") + line.back() + line), "1/0/0")
            << stored;
        EXPECT_EQ(find_record(DBMG::by_code(line.substr(0, 2)))[DBMG::description], stored);
    }
}

// What 1.000 means the field tells, or the file's other numbers; or nobody.
TEST_F(Spreadsheets, have_numbers_that_are_read_in_one_way)
{
    // The price is there mostly to show which sign the file uses for decimals. Beside 18,50 a
    // stock of 1.000 is a thousand; beside 12.50 it is one, and 1,000 beside 12.50 contradicts it
    // and is refused. Beside a plain 12 nothing tells what 1.000 means, so that is refused too,
    // but 1.000.000 can only be a million. Pieces in a pack are whole, so 1.000 there is a
    // thousand and 1,5 an error.
    const struct {
        const char* price;
        const char* stock;
        const char* package;
        const char* stored;  // empty: refused
    } cases[] = {
        {"18,50", "1.000", "1.000", "18,50 1000,0 1000"},
        {"1.234,50", "1.500,000", "10", "1234,50 1500,0 10"},
        {"1,234.50", "2.5", "10.00", "1234,50 2,5 10"},
        {"12.50", "1.000", "5", "12,50 1,0 5"},
        {"12.50", "1,000", "5", ""},
        {"12", "1.000", "5", ""},
        {"12", "1,500", "5", "12,00 1,5 5"},  // as the program writes it
        {"12", "1.000.000", "5", "12,00 1000000,0 5"},
        {"€ 12,00", "0.500", "5", "12,00 0,5 5"},
        {"12,00 €", "12.34.567", "5", ""},
        {"12", "10", "1,5", ""},
        {" -   € ", " -   ", "5", "0,00 0,0 5"},
    };
    for (const auto& c : cases) {
        const std::string code = 'N' + std::to_string(&c - cases);
        // Tabs part the cells here, so that numbers with commas need no quotes and no comma can be
        // taken for a separator.
        const std::string line = code + "\tVite\t" + c.price + '\t' + c.stock + '\t' + c.package + "\r\n";
        const std::string outcome
            = take(DBMG::code, "Codice\tDescrizione\tPrezzo\tScorta minima\tPezzi per confezione\r\n" + line);
        EXPECT_EQ(outcome, *c.stored ? "1/0/0" : "0/1/0") << line << logs;
        const auto article = find_record(DBMG::by_code(code));
        // The three numbers are put together before it is known whether the article is there; the
        // comparison below uses them only if it is. The stock is shown with one decimal and the
        // pack without any, as in "12,50 1,0 5".
        const std::string stored = shown(article[DBMG::sale_price]) + ' '
            + article[DBMG::minimum_stock].at(1).text() + ' '
            + std::to_string(article[DBMG::package_quantity]);
        EXPECT_EQ(article ? stored : "", c.stored) << line;
    }
    // No other number in this list says how it writes decimals, and still it is a thousand and not
    // refused like the stock of N5. Here the field has to decide: the cell is an amount of money.
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale;Fido concesso\nC00070;Alfa;1.000\n"), "1/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBCF::by_code("C00070"))[DBCF::CFFI]), "1000,00");
}

// Goods are sold by the second unit, which lists say by what a pack holds.
TEST_F(Spreadsheets, tell_what_the_second_unit_holds)
{
    const std::string titles = "Codice;Descrizione;Unità di misura;Seconda unità;Pezzi per confezione";
    // What the second unit holds is read with one decimal, so twelve bottles in a crate are
    // "12,0". An article for which nothing is known has "1,0", which the table below uses for
    // cells that are left aside.
    const auto held_by = [](const char* article) {
        return find_record(DBMG::by_code(article))[DBMG::conversion].at(1).text();
    };
    // The size of the pack is taken for the second unit only where that can be meant. Without a
    // second unit it stays a mere size, which needs no warning. If the second unit is there but no
    // size, or the units stand the other way round, the card comes in with 1,0 and a warning.
    const struct {
        const char* units;
        const char* outcome;
        const char* holds;
    } cases[] = {
        {"BT;CS;12", "1/0/0", "12,0"},
        {"BT;CS;24", "1/0/0", "24,0"},
        {"BT;;12", "1/0/0", "1,0"},
        {"BT;CS;", "1/0/1", "1,0"},
        {"CS;BT;12", "1/0/1", "1,0"},  // a bottle holds no twelve crates
        {"CT;Pz.;12", "1/0/1", "1,0"},
    };
    for (const auto& c : cases) {
        const std::string code = std::string("ACQ") + std::to_string(&c - cases);
        EXPECT_EQ(take(DBMG::code, titles + '\n' + code + ";Acqua;" + c.units + '\n'), c.outcome)
            << c.units << logs;
        EXPECT_EQ(held_by(code.c_str()), c.holds) << c.units;
    }
    // A column that says outright what the second unit holds goes before the size of the pack:
    // ACQ9 has 12 in one and 6 in the other, and gets 6 without a warning.
    EXPECT_EQ(take(DBMG::code, titles + ";Che contiene\nACQ9;Acqua;BT;CS;12;6\n"), "1/0/0") << logs;
    EXPECT_EQ(held_by("ACQ9"), "6,0");

    // Another crate of the same water; one that a person has said otherwise stays, and the log says so.
    EXPECT_EQ(take(DBMG::code, titles + "\nACQ0;Acqua;BT;CS;6\nACQ9;Acqua;BT;CS;24\n"), "2/0/1") << logs;
    // ACQ0 had its 12 from the pack alone, so the new pack of 6 changes what it holds.
    EXPECT_EQ(held_by("ACQ0"), "6,0");
    // ACQ9 was given its 6 by the column for it. The 24 of the new pack doesn't replace that, and
    // this is the one warning of the two lines.
    EXPECT_EQ(held_by("ACQ9"), "6,0");
}

// Somebody who doesn't answer has imported nothing.
TEST_F(Spreadsheets, whose_prices_would_lose_decimals_ask_first)
{
    const std::string titles = "Codice;Descrizione;Prezzo;Peso\n";
    // No counts come back here but the question itself, being the last thing that was said. It has
    // the title of the column on a line of its own after a colon, and since decides says no, VIT1
    // must not exist afterwards.
    EXPECT_NE(take(DBMG::code, titles + "VIT1;Vite;0,0245;1,2555\n").find(":\nPrezzo\n"), std::string::npos);
    EXPECT_FALSE(has_record(DBMG::by_code("VIT1")));
    // 0,2400 loses nothing when its zeros go, so nobody is asked. 1.234 is one thousand two
    // hundred and thirty-four, as the comma in the other price shows, and has no decimals to lose
    // either.
    EXPECT_EQ(take(DBMG::code, titles + "VIT1;Vite;0,2400;1,50\nVIT2;Vite;1.234;2\n"), "2/0/0") << logs;
}

// The card keeps what a board holds, and each sale of one takes 0,02 out of the stock.
TEST_F(Spreadsheets, whose_second_units_are_rounded_in_each_row_ask_first)
{
    const std::string titles = "Codice;Descrizione;Unità di misura;Seconda unità;Che contiene\n";
    // 0,015 can't be kept with two decimals: a sale of one board would take 0,02 out of the stock.
    // The question names the column, and no article is made as long as nobody agrees.
    EXPECT_NE(
        take(DBMG::code, titles + "TAV1;Tavola;MC;PZ;0,015\n").find(":\nChe contiene\n"), std::string::npos);
    EXPECT_FALSE(has_record(DBMG::by_code("TAV1")));
    // 3,120 has three decimals as written, but only two that count, so it comes in without a
    // question.
    EXPECT_EQ(take(DBMG::code, titles + "OSB1;Pannello;MQ;PZ;3,120\n"), "1/0/0") << logs;
}

TEST_F(Spreadsheets, have_new_articles_whose_price_with_vat_stays_so)
{
    // In all rows the net price comes out as 10,00: 12,20 with 22 per cent, 11 with 10 per cent.
    // Where the column for VAT is missing or empty the article has its proposed rate, and the
    // price has to be reckoned with that one and not without any. The codes in the texts are V and
    // the row's position, which the loop relies on to find the article.
    const struct {
        const char* text;
        const char* with_vat;
    } cases[] = {
        {"Codice;Descrizione;Prezzo con IVA\nV0;Vite;12,20\n", "12,20"},
        {"Codice;Descrizione;IVA;Prezzo con IVA\nV1;Vite;;12,20\n", "12,20"},
        {"Codice;Descrizione;IVA;Prezzo con IVA\nV2;Vite;10;11\n", "11,00"},
        {"Codice;Descrizione;IVA;Prezzo;Prezzo con IVA\nV3;Vite;22;;12,20\n", "12,20"},
        {"Codice;Descrizione;IVA;Prezzo;Prezzo con IVA\nV4;Vite;22;10;\n", "12,20"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBMG::code, c.text), "1/0/0") << c.text << logs;
        const auto article = find_record(DBMG::by_code('V' + std::to_string(&c - cases)));
        EXPECT_EQ(shown(article[DBMG::sale_price]), "10,00") << c.text;
        EXPECT_EQ(shown(article[DBMG::price_with_vat]), c.with_vat) << c.text;
    }
    // The empty price cell between the two semicolons must not win over the price with VAT beside
    // it. The known 12,20 therefore changes nothing, and 24,40 brings the net price to 20,00.
    const std::string again = "Codice;Prezzo;Prezzo con IVA\nV3;;";
    EXPECT_EQ(take(DBMG::code, again + "12,20\n"), "0/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBMG::by_code("V3"))[DBMG::sale_price]), "10,00");
    EXPECT_EQ(take(DBMG::code, again + "24,40\n"), "1/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBMG::by_code("V3"))[DBMG::sale_price]), "20,00");
    // Both, of which one follows from the other.
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;IVA;Prezzo;Prezzo con IVA\nV9;Vite;22;10;15\n"), "1/0/1");
    EXPECT_NE(logs.find("Campo: Prezzo con IVA"), logs.npos) << logs;
}

// A wholesaler's fifty customers abroad hide no wrong number at home.
TEST_F(Spreadsheets, have_vat_numbers_of_other_countries)
{
    // Tests whose outcome depends on how VAT numbers and tax codes are checked call this before
    // their first import, so that the checks are in place when the lists come in.
    install_field_checks();
    // Where the country is known, or the number begins with it, its letters don't belong to the
    // stored number. The U in an Austrian number does, so "AT U12345675" keeps it. An Italian
    // number whose check digit is wrong is stored as it was typed, with a warning, so that
    // somebody can look at it.
    const struct {
        const char* titles;
        const char* line;
        const char* outcome;
        const char* stored;
    } cases[] = {
        {"Codice ISO;Partita IVA", "DE;DE811907980", "1/0/0", "811907980"},
        {"Partita IVA;Codice ISO", "FR40303265045;FR", "1/0/0", "40303265045"},
        {"Partita IVA;Nazione", "AT U12345675;Austria", "1/0/0", "U12345675"},
        {"Partita IVA;Codice ISO", "01234567890;IT", "1/0/1", "01234567890"},
        {"Partita IVA", "FR40303265045", "1/0/0", "40303265045"},
    };
    for (const auto& c : cases) {
        // The codes have six characters, and the position gives the last one, so this table can't
        // have more than ten rows. The same holds for the other tables that build their codes in
        // this way.
        const std::string code = "C0008" + std::to_string(&c - cases);
        EXPECT_EQ(
            take(DBCF::code,
                std::string("Codice;Ragione sociale;") + c.titles + '\n' + code + ";Rhône;" + c.line + '\n'),
            c.outcome)
            << c.line << logs;
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFPI], c.stored) << c.line;
    }
}

// An old program's list has no column for the country, or Italy in all its lines.
TEST_F(Spreadsheets, have_the_country_that_a_vat_number_begins_with)
{
    install_field_checks();
    // A number that begins with a country's letters decides the country if the list has none or
    // has Italy: "IT" beside ATU12345675 becomes Austria. Another country that the list names goes
    // before the number, so the Swiss firm with a German number stays Swiss and the number keeps
    // its letters. CF belongs to no country here, which leaves the card Italian, with a warning.
    const struct {
        const char* titles;
        const char* line;
        const char* outcome;
        const char* stored;
    } cases[] = {
        {"Partita IVA", "SM12345", "1/0/0", "San Marino SM 12345"},
        {"Partita IVA;CAP", "de 811 907 980;80331", "1/0/0", "Germania DE 811907980"},
        {"Nazione;Partita IVA", ";EL123456789", "1/0/0", "Grecia EL 123456789"},
        {"Codice ISO;Partita IVA", "IT;ATU12345675", "1/0/0", "Austria AT U12345675"},
        {"Partita IVA", "CHE-107.787.577 MWST", "1/0/0", "Svizzera Extra UE CHE107787577"},
        {"Nazione;Partita IVA", "Svizzera;DE811907981", "1/0/0", "Svizzera Extra UE DE811907981"},
        {"Partita IVA", "IT12345678903", "1/0/0", "Italia IT 12345678903"},
        {"Partita IVA", "CF12345678", "1/0/1", "Italia IT CF12345678"},
    };
    // Within this test the name hides the function for amounts. It puts nation, country code and
    // VAT number of a party into one text; the first two are stored as places in lists, so they
    // have to be turned back into their words.
    const auto shown = [](const std::string& code) {
        const auto party = find_record(DBCF::by_code(code));
        return list_entry(id("lnaz"), party[DBCF::CFNA]) + ' ' + list_entry(id("liso"), party[DBCF::CFCI])
            + ' ' + party[DBCF::CFPI];
    };
    for (const auto& c : cases) {
        const std::string code = "F0008" + std::to_string(&c - cases);
        const std::string text = std::string("Codice;Ragione sociale;") + c.titles + '\n' + code + ";Rhône "
            + code + ";" + c.line + '\n';
        EXPECT_EQ(take(DBCF::code, text), c.outcome) << c.line << logs;
        EXPECT_EQ(shown(code), c.stored) << c.line;
        // Only imports and errors are compared. A warning may come again with the same list, as
        // with the number that no country fits.
        EXPECT_EQ(take(DBCF::code, text).substr(0, 3), "0/0") << c.line << logs;
    }
    // Who has been moved here since stays there.
    ASSERT_EQ(take(DBCF::code, "Codice;Ragione sociale;Nazione\nF00081;Rhône F00081;Svizzera\n"), "1/0/0")
        << logs;
    const std::string again = "Codice;Ragione sociale;Partita IVA;Telefono\n";
    EXPECT_EQ(take(DBCF::code, again + "F00081;Rhône F00081;DE811907980;089 1\n"), "1/0/0") << logs;
    EXPECT_EQ(shown("F00081").substr(0, 8), "Svizzera");
}

// Cards that were made before have the letters in their numbers, and keep them.
TEST_F(Spreadsheets, leave_whole_the_foreign_number_of_a_card_that_is_italian)
{
    install_field_checks();
    const std::string numbers[] = {"SM12345", "DE811907980"};
    // As with the tables, the number has to be taken by reference, because its position makes the
    // code of the card.
    for (const std::string& number : numbers) {
        const std::string code = "C0007" + std::to_string(&number - numbers), name = "Rhone " + number;
        ASSERT_EQ(
            take(DBCF::code, "Codice;Ragione sociale;Nazione\n" + code + ";" + name + ";Italia\n"), "1/0/0");
        auto party = find_record(DBCF::by_code(code));
        // The number is set on the record itself and stored without the import. Brought in by a
        // list, SM12345 would be parted into San Marino and 12345, and there would be no card of
        // the old kind to test with.
        party.set(DBCF::CFPI, number);
        ASSERT_GE(store_record(party), 0);
        // This list has no codes, so the card has to be found by its name and by a number that
        // still has its letters. Only the telephone may change: taking the letters off, or the
        // nation from them, would alter an old card that nobody meant to touch.
        EXPECT_EQ(
            take(DBCF::code, "Ragione sociale;Partita IVA;Telefono\n" + name + ";" + number + ";0541 1\n"),
            "1/0/0")
            << logs;
        party = find_record(DBCF::by_code(code));
        EXPECT_EQ(party[DBCF::CFPI], number);
        EXPECT_EQ(party[DBCF::CFte], "0541 1");
        EXPECT_EQ(list_entry(id("lnaz"), party[DBCF::CFNA]), "Italia");
    }
}

// Whoever changes telephones names no country.
TEST_F(Spreadsheets, have_vat_numbers_of_the_country_that_the_card_has)
{
    install_field_checks();
    const std::string cards = "Codice;Ragione sociale;Codice ISO;Partita IVA\n"
                              "C00061;Maier;DE;DE129273398\nC00062;Dubois;FR;FR40303265045\n";
    ASSERT_EQ(take(DBCF::code, cards), "2/0/0") << logs;
    // Once the list has an empty column for the country and once none at all; both have to fall
    // back on the country that the card has. The lines end in an empty cell in both cases, which
    // is one more than the second list has titles, and that must do no harm.
    for (const std::string titles :
        {"Codice;Partita IVA;Telefono;Codice ISO", "Codice;Partita IVA;Telefono"}) {
        // The length of the titles serves as the telephone, so it differs between the two rounds.
        // Without a new value the second list would change nothing, and its count would be 0/0/0
        // instead of 2/0/0.
        const std::string phone = std::to_string(titles.size());
        EXPECT_EQ(take(DBCF::code,
                      titles + "\nc00061;DE129273398;" + phone + ";\nC00062;FR40303265045;" + phone + ";\n"),
            "2/0/0")
            << logs;
        EXPECT_EQ(find_record(DBCF::by_code("C00061"))[DBCF::CFPI], "129273398");
        EXPECT_EQ(find_record(DBCF::by_code("C00062"))[DBCF::CFPI], "40303265045");
        EXPECT_EQ(find_record(DBCF::by_code("C00062"))[DBCF::CFte], phone);
    }
}

TEST_F(Spreadsheets, have_countries_as_the_world_writes_them)
{
    // GR is stored as EL and HR as itself, and such a code leaves the nation as the new card has
    // it. CH or US has no entry of its own, becomes "Extra UE" and names the nation instead. Names
    // work the other way round, also when they are shorter than the entry or turned about, like
    // Repubblica Ceca. A null pointer in both columns marks a line that is refused.
    const struct {
        const char* titles;
        const char* line;
        const char* code;
        const char* nation;
    } cases[] = {
        {"Codice ISO", "GR", "EL", "Italia"},
        {"Codice ISO;Nazione", "CH;", "Extra UE", "Svizzera"},
        {"Codice ISO", "us", "Extra UE", "Stati Uniti d'America"},
        {"Nazione;Codice ISO", "Norvegia;NO", "Extra UE", "Norvegia"},
        {"Nazione", "DE", "DE", "Germania"},
        {"Nazione", "Croazia", "HR", "Croazia"},
        {"Codice ISO", "HR", "HR", "Italia"},
        {"Nazione", "Stati Uniti", "Extra UE", "Stati Uniti d'America"},
        {"Nazione", "Repubblica Ceca", "CZ", "Ceca (Repubblica)"},
        {"Nazione", "Corea", nullptr, nullptr},
        {"Codice ISO", "QQ", nullptr, nullptr},
    };
    for (const auto& c : cases) {
        const std::string code = "C0009" + std::to_string(&c - cases);
        const std::string text
            = std::string("Codice;Ragione sociale;") + c.titles + '\n' + code + ";Rhône;" + c.line + '\n';
        EXPECT_EQ(take(DBCF::code, text), c.code ? "1/0/0" : "0/1/0") << c.line << logs;
        // There is no card behind a refused line, and the null pointers mustn't get into the
        // comparisons below.
        if (!c.code)
            continue;
        const auto party = find_record(DBCF::by_code(code));
        EXPECT_EQ(list_entry(id("liso"), party[DBCF::CFCI]), c.code) << c.line;
        EXPECT_EQ(list_entry(id("lnaz"), party[DBCF::CFNA]), c.nation) << c.line;
        // The same list again must change nothing, although it says GR where EL is stored. The
        // comparison has to be made with what a cell means and not with its letters.
        EXPECT_EQ(take(DBCF::code, text), "0/0/0") << c.line << logs;
    }
}

// A person would pass these fields with Return.
TEST_F(Spreadsheets, leave_what_is_proposed_where_a_new_card_has_an_empty_cell)
{
    EXPECT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale;Partita IVA;Nazione;Codice ISO\n"
                  "C00071;Alfa;01234567897;;\n"),
        "1/0/0")
        << logs;
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale;Partita IVA\nC00072;Beta;12345670017\n"), "1/0/0")
        << logs;
    // An empty cell and a 0 are both a proper answer in a column of yes and no, so neither may
    // have the line refused.
    EXPECT_EQ(
        take(DBCF::code, "Codice;Ragione sociale;Partite aperte\nC00073;Gamma;\nC00074;Delta;0\n"), "2/0/0")
        << logs;
    const auto with = find_record(DBCF::by_code("C00071"));
    const auto without = find_record(DBCF::by_code("C00072"));
    // One list had empty cells for nation and country code, the other no such columns. Both cards
    // must end up with the same proposals; otherwise an empty cell would have cleared a field that
    // a person would have passed over.
    EXPECT_EQ(with[DBCF::CFCI], without[DBCF::CFCI]);
    EXPECT_EQ(with[DBCF::CFCR], without[DBCF::CFCR]);
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;A magazzino;Gestione fiscale\nM1;Vite;;\nM2;Dado;no;\n"),
        "2/0/0");
    EXPECT_TRUE(find_record(DBMG::by_code("M1"))[DBMG::kept_in_stock]);
    EXPECT_FALSE(find_record(DBMG::by_code("M2"))[DBMG::kept_in_stock]);
    // The card is there already this time, and only its description is new. The empty cell has to
    // leave the yes as it is and not read as a no.
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;A magazzino\nM1;Vite lunga;\n"), "1/0/0");
    EXPECT_TRUE(find_record(DBMG::by_code("M1"))[DBMG::kept_in_stock]);
}

TEST_F(Spreadsheets, have_lines_that_are_no_cards)
{
    // An empty text in told is found in whatever log there is, so those rows check the counts
    // alone. Lines with totals have to vanish without an error, while a firm called "Totale 24
    // srl" or an article "Totale 5 L" with a price comes in. Cells that a spreadsheet has spoilt,
    // like 01-feb, 8E+12 or #RIF!, are refused, but codes that only resemble them, like 01-FE or
    // Mar-10, are not.
    const struct {
        Code archive;
        const char* text;
        const char* outcome;
        const char* told;
    } cases[] = {
        {DBCF::code, "Codice;Ragione sociale;Località\nC00080;Alfa;Roma\n;;\n\n;;\n", "1/0/0", ""},
        {DBCF::code, "Codice;Ragione sociale;Località;E-mail\nC00081;Rossi; Bar;Roma;a@b.it\n", "0/1/0",
            "più celle dei titoli"},
        {DBCF::code, "Codice;Ragione sociale;Località;\nC00082;Rossi; Bar;Roma\n", "0/1/0",
            "più celle dei titoli"},
        {DBCF::code, "Codice;Ragione sociale\nC00083;Rossi;;;\n", "1/0/0", ""},
        {DBCF::code, "Codice;Ragione sociale;Località\n;Totale 153 schede;\n", "0/0/0", ""},
        {DBCF::code, "Codice;Ragione sociale\nTotale clienti: 180;\nTotale;clienti: 180\n", "0/0/0", ""},
        {DBCF::code, "Ragione sociale;Località\nTotale;153\nTotale 24 srl;Roma\nTotalfrutta 2;\n", "2/0/0",
            ""},
        {DBPA::code, "Cliente;N. fattura;Data;Totale\nTotale;;;\"1.273,70\"\n;;Totale;30\n", "0/0/0", ""},
        {DBMV::code, "Codice;Giacenza;Costo\nTotale;60;\"1.273,70\"\n", "0/0/0", ""},
        {DBMG::code, "Codice;Descrizione;Prezzo\nG7;;5\n", "1/0/1", "non ha una descrizione"},
        {DBMG::code,
            "Codice;Descrizione;Prezzo\nTotale;;\"1.273,70\"\nTOTALE ARTICOLI;60;\n;Totale;60\n"
            "Totale 5 L;Diserbante;9\nTC;Totale casa;5\n",
            "2/0/0", ""},
        {DBMG::code, "Codice;Descrizione;Giacenza iniziale\nG1;Vite;150\n", "1/0/1", "solo con i movimenti"},
        {DBMG::code, "Codice;Descrizione\n=\"00111\";Vite\n\" 00112 \";Dado\n", "2/0/0", ""},
        {DBMG::code, "Codice;Descrizione;Fornitore\nG2;Vite;F00099\n", "0/1/0", "Clienti e fornitori"},
        {DBMG::code, "Codice;Descrizione;Scorta minima\nG3;Vite;1.234 €\n", "0/1/0", "più di mille"},
        {DBMG::code, "Codice;Descrizione;Codice a barre\nG4;Vite;8E+12\n", "0/1/0", "foglio"},
        {DBCF::code, "Ragione sociale;Località\n#RIF!;Modena\n", "0/1/0", "l'errore di una formula"},
        {DBCF::code, "Codice;Ragione sociale;Località\nC00080;Alfa; #N/D\n", "0/1/0", "Campo: Località"},
        {DBMG::code, "Codice;Descrizione;Prezzo\nG5;Vite;Err:502\n", "0/1/0", "l'errore di una formula"},
        {DBMG::code, "Codice;Descrizione\nG6;#N/D 12\n", "1/0/0", ""},
        {DBMG::code, "Codice;Descrizione\n01-feb;Vite\n30/01/2012;Dado\nset-12;Dado\n", "0/3/0",
            "per una data"},
        {DBMG::code,
            "Codice;Descrizione\n01-FE;Vite\n12/2012;Dado\nSet-4;Bicchieri\nset-6;Bicchieri\nMar-10;Marmo\n",
            "5/0/0", ""},
        {DBCF::code, "sep=;\nCodice;Ragione sociale\n C00084 ; Alfa \n", "1/0/0", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(c.archive, c.text), c.outcome) << c.text << logs;
        EXPECT_NE(logs.find(c.told), logs.npos) << c.text << logs;
    }
    // Neither the formula around 00111 nor the blanks around 00112 may become part of the code,
    // and the zeros in front must have stayed.
    for (const char* code : {"00111", "00112"})
        EXPECT_TRUE(has_record(DBMG::by_code(code))) << code;
    // The line for G1 was imported with a warning: the first stock isn't taken over from a list of
    // articles, so it has to be zero here and not 150.
    EXPECT_TRUE(find_record(DBMG::by_code("G1"))[DBMG::stock[0]][DBMG::Stock::initial].sign() == 0);
}

TEST_F(Spreadsheets, have_titles_as_old_programs_write_them)
{
    // Capitals, abbreviations and a double blank within a title have to be understood without a
    // question. Had a title been unknown, the import would have asked, and the unit or the price
    // would be missing below.
    ASSERT_EQ(take(DBMG::code, "CODICE;DESCRIZIONE;U.M.;PREZZO  VENDITA\nG10;Vite;PZ;1,50\n"), "1/0/0")
        << logs;
    const auto article = find_record(DBMG::by_code("G10"));
    EXPECT_EQ(article[DBMG::unit], "PZ");
    EXPECT_EQ(shown(article[DBMG::sale_price]), "1,50");
    // The first title has a line break within its quotes, so lines can't be parted before the
    // quotes are read. LOCALITA' has an apostrophe for its accent and a blank behind it.
    ASSERT_EQ(take(DBCF::code,
                  "\"RAGIONE\nSOCIALE\";LOCALITA' ;PARTITA  IVA;Data nascita\r\n"
                  "Bar Due;Modena;;28/02/1970\r\n"),
        "1/0/0")
        << logs;
    // The count above makes sure that there is such a card; the loop alone would pass without
    // looking at anything if there were none.
    for (const auto& party : scan(DBCF::by_name("Bar Due")))
        EXPECT_EQ(party[DBCF::CFlo], "Modena");
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale;Codice destinatario\nC00090;Alfa;M5UXCR1\n"), "1/0/1");
    EXPECT_EQ(find_record(DBCF::by_code("C00090"))[DBCF::CFuu], "") << "six of its signs are another's";
    EXPECT_EQ(
        take(DBCF::code, "Codice;Nominativo;CF;Mail;N. telefono;SDI\nC00091;Beta;;b@b.it;0522 1;\n"), "1/0/0")
        << logs;
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;N° fattura;Data doc.;Scad.;Importo rata\nBeta;7;10/02/2026;31/03/2026;10\n"),
        "1/0/0")
        << logs;
    EXPECT_EQ(take(DBAG::code, "Codice;Agente;Provvigione\n90;Rossi;5\n"), "1/0/0") << logs;
    EXPECT_EQ(find_record(DBAG::by_code("90"))[DBAG::AGDE], "Rossi");
    // Titles that nobody knows lead to a question, which comes back as the result and has to name
    // them together, in the order of the columns.
    const std::string asked
        = take(DBCF::code, "Ragione sociale;Località;Colore;Tessera\nBar Tre;Carpi;rosso;7\n");
    EXPECT_NE(asked.find("Colore, Tessera"), asked.npos) << asked;
}

// What wants a look would stand among three hundred others.
TEST_F(Spreadsheets, say_once_what_holds_for_most_cards)
{
    // Each of the three hundred cards has two things worth a warning, the ½ in its name and the
    // code M5UXCR1. Number 350 has a third one, which no other card shares: Roma where two letters
    // are expected.
    std::string text = "Codice;Ragione sociale;Località;Provincia;Cod. SDI\n";
    for (int n = 100; n < 400; ++n)
        text += formatted("C00%d;Bar %d ½;Roma;%s;M5UXCR1\n", n, n, n == 350 ? "Roma" : "RM");
    // Warnings are counted by cards and not by causes: three hundred cards with two causes each
    // make 300 and not 600.
    EXPECT_EQ(take(DBCF::code, text), "300/0/300");
    const auto count = [&](std::string_view words) {
        int found = 0;
        for (std::size_t at = 0; (at = logs.find(words, at)) != logs.npos; ++at)
            ++found;
        return found;
    };
    // For each of the two common causes five cards are told one by one and the other 295 are
    // summed up, hence the two lines with that number. Bar 350 is the sixth line with the code: it
    // is in the log for its province, which must not drown in the summary.
    EXPECT_EQ(count("M5UXCR1"), 6) << logs;
    EXPECT_EQ(count("Bar 350"), 1) << logs;
    EXPECT_EQ(count("Lo stesso vale per altre schede: 295"), 2) << logs;
}

TEST_F(Spreadsheets, may_name_their_separator_and_no_columns)
{
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    const std::string text = "sep=;\nC00085;Alfa\nC00086;Beta\n";
    const FileSpec file = folder / "foglio.csv";
    ASSERT_GE(replace_file(file, std::as_bytes(std::span(text))), 0);
    TextFields fields = all_text_fields(*customers);
    // Without titles in the file, the chosen fields say what the columns are. Only code and name
    // may remain, because the lines have two cells; erasing keeps the order in which the fields
    // stand.
    std::erase_if(fields, [](const IndexColumn& field) {
        return field.item.id != DBCF::CFCD.id && field.item.id != DBCF::CFDE.id;
    });
    // This test calls the import itself, since take would pass all fields. The object has to be
    // there before the call, as it is in take.
    const Unattended asked;
    EXPECT_GE(do_import({customers, fields}, file), 0);
    // The whole message is compared. It has to count two cards and no error, so "sep=;" was taken
    // neither for a card nor for titles.
    EXPECT_EQ(
        asked.said.back(), "Schede importate: 2, Errori: 0, Warning: 0\n\nSchede nuove: 2, cambiate: 0.");
    EXPECT_EQ(find_record(DBCF::by_code("C00086"))[DBCF::CFDE], "Beta");
}

// A firm that moves in has hundreds of articles on its shelves.
TEST_F(Spreadsheets, have_the_stock_that_a_firm_begins_with)
{
    // An empty deposit stands for the first one, and taz has to find TAZ. TAZ may stand here twice
    // because the second line is for another deposit, while the second MAC names the one that its
    // first line already means.
    const std::string list
        = "Codice;Giacenza;Costo;Deposito\n"
          "MAC;6;81,50;\ntaz;40;9;\nCAF;0;12;\nZUC;1;1;\nBAR;2;1;\nTAZ;5;9;02\nMAC;7;80;01\n";
    // The 2 counts movements, one for each deposit: MAC and TAZ go into the first in one movement,
    // the five TAZ into 02 in another.
    EXPECT_EQ(take(DBMV::code, list), "2/3/0") << logs;
    // Deposits count from 0 here, so 0 is the one with the code 01 and 1 the one with 02. The
    // figure is that of the current year, without decimals.
    const auto stock = [](std::string_view article, int deposit) {
        const auto stored = find_record(DBMG::by_code(article), get_magaref_from_code("01"));
        const auto now = stored[rules::live_stock(rules::StockYear::current)];
        return now[DBMG::Stock::in_deposit[deposit]].at(0).text();
    };
    // Six MAC, and not 13, shows that the second line for the same deposit was not added to the
    // first.
    EXPECT_EQ(stock("MAC", 0) + ' ' + stock("TAZ", 0) + ' ' + stock("TAZ", 1), "6 40 5");
    const auto movement = find_record(DBMV::by_number(1));
    EXPECT_EQ(movement[DBMV::causal], "INIZ");
    EXPECT_EQ(movement[DBMV::date], Kt2ToDate(2026, 1, 1));
    // The first line of the first movement is that for MAC, whose 81,50 is written as 815 with one
    // decimal.
    EXPECT_EQ(find_record(DBRM::by_head(1, 1))[DBRM::unit_value].euro, rules::Dec(815, 1));
    EXPECT_EQ(take(DBMV::code, list), "0/3/0") << "it doubles nothing";
    EXPECT_EQ(stock("MAC", 0), "6");
    // The line with a stock but no article is an error. The two behind it have nothing but a total
    // in the last column and count as nothing.
    EXPECT_EQ(take(DBMV::code, "Codice;Giacenza;Costo\nCAF;3;1\n;7;1\n;;Totale\n;;5.040,66\n"), "1/1/0")
        << logs;
}

// Who has counted it today has to add what has been sold.
TEST_F(Spreadsheets, tell_of_first_stock_whose_articles_have_moved)
{
    OpenCard sale(*getnamedarchinfo(DBMV::code));
    sale.start_new(DBMV::unload);
    // Sets a value and then has the row react to it as if somebody had typed it. Setting alone
    // would leave out whatever the row fills in or checks on such an entry, so the sale would not
    // be like one from the desk.
    const auto type = [](auto& into, const auto& field, const auto& value) {
        into.set(field, value);
        return into.typed(field);
    };
    sale.logic->set(DBMV::causal, "VEN");
    // The reason was set on the card directly, so the card has to be told that the field has
    // changed before rows are added to it.
    sale.field_changed(DBMV::causal.id);
    Row& row = sale.logic->rows().add();
    ASSERT_EQ(type(row, DBRM::article, "TAZ"), 0);
    type(row, DBRM::quantity, rules::RowQuantity(20));
    ASSERT_GE(sale.check_and_save([](std::int32_t) { return true; }), 0);
    // The sale has taken nothing out of 02, so the first stock there comes in without a word.
    EXPECT_EQ(take(DBMV::code, "Codice;Giacenza;Costo;Deposito\nTAZ;5;9;02\n"), "1/0/0") << logs;
    // MAC hasn't moved and gives no warning, so the 1 belongs to TAZ. Its log has to say -20, the
    // sale from above, which a person who has counted 1300 today must add by himself.
    EXPECT_EQ(take(DBMV::code, "Codice;Giacenza;Costo\nTAZ;1300;9\nMAC;6;80\n"), "1/0/1") << logs;
    EXPECT_NE(logs.find("Movimenti da allora: -20"), logs.npos) << logs;
}

TEST_F(Spreadsheets, bring_the_rest_of_the_first_stock_when_somebody_has_stopped_it)
{
    const archinfo* const movements = getnamedarchinfo(DBMV::code);
    const FileSpec file = folder / "giacenze.csv";
    // The import is stopped after a different number of steps in each round, and it may have
    // written none, one or both of its two movements by then. Whatever it was, importing the same
    // list again has to lead to the same stock.
    for (const int steps : {0, 1, 2}) {
        // Each round has articles of its own, S10 and S20, then S11 and S21, so that what an
        // earlier round has stored can't make up for a movement that is missing.
        const std::string one = "S1" + std::to_string(steps), other = "S2" + std::to_string(steps);
        ASSERT_EQ(take(DBMG::code, "Codice;Descrizione\n" + one + ";Vite\n" + other + ";Dado\n"), "2/0/0");
        // The two lines go to different deposits, because lines for one deposit would make a
        // single movement and there would be nothing between them to stop at.
        const std::string list
            = "Articolo;Quantità;Valore unitario;Deposito\n" + one + ";3;1;01\n" + other + ";3;1;02\n";
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(list))), 0);
        Unattended desk;
        desk.stop_after = steps;
        EXPECT_GE(do_import({.archive = movements}, file), 0);
        // Only for the import that is stopped at once is it certain that something is left to do;
        // there the message has to tell the person to bring the same file again.
        EXPECT_TRUE(
            steps > 0 || desk.said.back().find("importa di nuovo lo stesso file") != std::string::npos)
            << desk.said.back();
        // The result isn't compared, as it depends on how much had been written before the stop.
        // The stock below has to be right in each case.
        take(DBMV::code, list);
        for (const std::string& article : {one, other}) {
            const auto stored = find_record(DBMG::by_code(article), get_magaref_from_code("01"));
            const auto now = stored[rules::live_stock(rules::StockYear::current)];
            // The comparison serves as an index: false is 0, the first deposit for the first
            // article, and true is 1, the second for the other. A 6 would mean that the second
            // import has doubled it, a 0 that it has left it out.
            EXPECT_EQ(now[DBMG::Stock::in_deposit[article == other]], 3) << article;
        }
    }
}

TEST_F(Spreadsheets, have_a_line_for_each_lot_of_the_first_stock)
{
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::uses_barcodes)), 0);  // no line is a reading
    // LA2 comes twice, once without its expiry date, and la1 is written small. The lines of an
    // article differ by their lots, so unlike two equal lines in a plain list of stock they have
    // to be added up.
    const std::string list
        = "Articolo;Quantità;Valore unitario;Lotto;Scadenza\n"
          "CAF;100;12;la1;30/06/2026\nCAF;50;11;LA2;31/07/2026\nCAF;1;11;LA2;\nMAC;2;80;M1;\n"
          "MAC;3;80;M2;\n";
    EXPECT_EQ(take(DBMV::code, list), "1/0/2") << logs;
    EXPECT_NE(logs.find("senza il suo lotto"), logs.npos) << logs;
    const auto stock = [](std::string_view article) {
        const auto stored = find_record(DBMG::by_code(article), get_magaref_from_code("01"));
        return stored[rules::live_stock(rules::StockYear::current)][DBMG::Stock::in_deposit[0]].at(0).text();
    };
    // 100 and 50 and 1 make 151 for CAF, 2 and 3 make 5 for MAC.
    EXPECT_EQ(stock("CAF") + ' ' + stock("MAC"), "151 5");
    const auto lot = find_record(DBLO::by_article("CAF", "LA2"));
    EXPECT_EQ(lot[DBLO::on_hand], 51) << "it lies in two places";
    // The second line for LA2 has no date. It must not clear the one that the first has brought.
    EXPECT_EQ(lot[DBLO::expires], Kt2ToDate(2026, 7, 31));
    EXPECT_EQ(find_record(DBLO::by_article("CAF", "LA1"))[DBLO::on_hand], 100);
    EXPECT_EQ(take(DBMV::code, list), "0/0/0") << "it doubles nothing";
}

// A list without costs would leave a stock that is worth nothing, and refuse the right one after it.
TEST_F(Spreadsheets, have_stock_without_values_only_when_the_person_agrees)
{
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;A magazzino\nW1;Vite;\nW2;Dado;\nW3;Posa;no\n"), "3/0/0");
    // There is no column for a cost at all, so the import asks before it writes. The answer is no
    // by default, and no movement may be left behind.
    const std::string told = take(DBMV::code, "Articolo;Quantità\nW1;100\nW2;5\n");
    EXPECT_NE(told.find("entrerebbe a zero"), told.npos) << told;
    EXPECT_FALSE(has_record(DBMV::by_number(1)));
    // With a column for costs there is no question; each line is judged by itself. W1 comes in
    // with 2, W2 has no cost and gives the warning, and W3 isn't kept in stock and is refused. The
    // two that are accepted share one movement.
    EXPECT_EQ(take(DBMV::code, "Articolo;Quantità;Costo medio\nW1;100;2\nW2;5;\nW3;1;1\n"), "1/1/1") << logs;
    EXPECT_NE(logs.find("entra a zero"), logs.npos);
    EXPECT_NE(logs.find("non è tenuto a magazzino"), logs.npos);
    EXPECT_EQ(find_record(DBRM::by_head(1, 1))[DBRM::unit_value].euro, rules::Dec(2));
}

// Most inventories say what all pieces of an article are worth, many of them nothing else.
TEST_F(Spreadsheets, have_stock_by_what_it_is_worth)
{
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione\nV1;Vite\nV2;Dado\nV3;Rondella\n"), "3/0/0");
    // 250 for 100 pieces makes 2,50 for one. The second line has no article and no quantity, only
    // the sum of the column, and must not count as an error.
    EXPECT_EQ(take(DBMV::code, "Articolo;Quantità;Valore\nV1;100;250,00\n;;250,00\n"), "1/0/0") << logs;
    EXPECT_EQ(find_record(DBRM::by_head(1, 1))[DBRM::unit_value].euro, rules::Dec(25, 1));
    EXPECT_EQ(
        take(DBMV::code, "Articolo;Quantità;Costo medio;Valore\nV2;3;0,33;1,00\nV3;4;;10,00\n"), "1/0/0")
        << logs;
    // Where the list has a cost for one piece, that is used as it stands and isn't reckoned again
    // from the value: 1,00 for 3 pieces would give other decimals than 0,33. V3 has no cost, so
    // its 10,00 is divided by 4.
    EXPECT_EQ(find_record(DBRM::by_head(2, 1))[DBRM::unit_value].euro, rules::Dec(33, 2));
    EXPECT_EQ(find_record(DBRM::by_head(2, 2))[DBRM::unit_value].euro, rules::Dec(25, 1));
}

// Whatever columns the other program's list has, the item falls due for what is left of it.
TEST_F(Spreadsheets, have_open_items_that_fall_due)
{
    // The stored text is what stored_item builds: taxable, VAT, balance, then the day and amount
    // of each instalment. Without a due date in the list it is reckoned from the terms, which for
    // this customer's 10/01/2026 gives 100226. If the balance is less than the document, the item
    // is kept for the balance alone, and its VAT is 0. Amounts that contradict each other, as 100
    // and 22 against a total of 124, are taken with a warning.
    const struct {
        const char* titles;
        const char* values;
        const char* stored;  // empty: refused
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Pagamento;Imponibile;IVA", ";100;22", "100,00 22,00 122,00 100226 122,00"},  // his terms
        {"Imponibile;IVA", "100;22", "100,00 22,00 122,00 100226 122,00"},
        {"Imponibile;IVA;Scadenza", "1000;220;31/01/2026", "1000,00 220,00 1220,00 310126 1220,00"},
        {"Pagamento;Imponibile;IVA;Scadenza", "BB30;1000;220;31/01/2026",
            "1000,00 220,00 1220,00 310126 1220,00"},
        {"Totale", "1220", "1220,00 0,00 1220,00 100226 1220,00"},
        {"Scadenza;Importo", "31/01/2026;1220", "1220,00 0,00 1220,00 310126 1220,00"},
        {"Totale;Saldo", "1220;600", "600,00 0,00 600,00 100226 600,00"},
        {"Imponibile;IVA;Saldo;Scadenza", "1000;220;600;31/01/2026", "600,00 0,00 600,00 310126 600,00"},
        {"Imponibile;IVA;Totale;Saldo", "100;22;124;60", "60,00 0,00 60,00 100226 60,00", "1/0/1"},
        {"Imponibile;IVA;Totale", "100;22;124", "102,00 22,00 124,00 100226 124,00", "1/0/1"},
        {"Imponibile;IVA;Saldo", "100;22;0", "", "0/0/0"},  // paid
        {"Imponibile;IVA", ";", "", "0/1/0"},
        {"Totale;Scadenza;Importo;Scadenza 2;Importo 2", "100;31/01/2026;60;28/02/2026;40",
            "100,00 0,00 100,00 310126 60,00 280226 40,00"},
        {"Totale;Scadenza;Scadenza 2", "100;31/01/2026;28/02/2026", "", "0/1/0"},
        {"Totale;Scadenza;Importo;Scadenza 2;Importo 2", "845,50;31/01/2026;;;",
            "845,50 0,00 845,50 310126 845,50"},
        {"Totale;Scadenza;Importo", "70;;", "70,00 0,00 70,00 100226 70,00"},
        {"Scadenza;Importo scadenza", "28/02/2026;70", "70,00 0,00 70,00 280226 70,00"},
        {"Pagamento;Importo", "RB3060;122", "122,00 0,00 122,00 280226 61,00 310326 61,00"},
        {"Pagamento;Totale;Scadenza;Importo", "RB3060;122;;122",
            "122,00 0,00 122,00 280226 61,00 310326 61,00"},
        {"Imponibile;IVA;Totale;Saldo", ";;845,50;", "845,50 0,00 845,50 100226 845,50"},
        {"Imponibile;IVA;Totale;Saldo", ";;;70", "70,00 0,00 70,00 100226 70,00"},
        // Some have been paid, though the list still has them.
        {"Totale;Saldo;Scadenza;Importo;Scadenza 2;Importo 2;Scadenza 3;Importo 3",
            "1000;667;31/01/2026;333;28/02/2026;333;31/03/2026;334",
            "667,00 0,00 667,00 280226 333,00 310326 334,00"},
        {"Totale;Saldo;Scadenza;Importo;Scadenza 2;Importo 2", "100;30;28/02/2026;60;31/01/2026;40",
            "30,00 0,00 30,00 280226 30,00"},
        {"Saldo;Scadenza;Importo;Scadenza 2;Importo 2", "50;31/01/2026;60;28/02/2026;40",
            "50,00 0,00 50,00 310126 10,00 280226 40,00"},
        {"Totale;Saldo;Scadenza;Importo;Scadenza 2;Importo 2", "100;30;31/01/2026;60;28/02/2026;60",
            "30,00 0,00 30,00 310126 60,00 280226 60,00", "1/0/1"},
        {"Totale;Scadenza;Importo", "100;28/02/2026;40", "40,00 0,00 40,00 280226 40,00"},
        {"Importo;Totale", "150;165", "165,00 0,00 165,00 100226 165,00"},  // without its VAT
        {"Importo;Totale", "300;326", "326,00 0,00 326,00 100226 326,00"},  // of two rates
        {"Importo totale;Importo residuo", "122;22", "22,00 0,00 22,00 100226 22,00"},
        {"Imponibile;IVA;Scadenza;Importo", "100;22;28/02/2026;61", "61,00 0,00 61,00 280226 61,00"},
        {"Totale;Scadenza;Importo;Scadenza 2;Importo 2", "100;31/01/2026;30;28/02/2026;40",
            "70,00 0,00 70,00 310126 30,00 280226 40,00"},
        {"IVA;Totale;Scadenza;Importo", "22;122;28/02/2026;100",  // what the VAT is of
            "100,00 22,00 122,00 280226 122,00", "1/0/1"},
        // So have those that its terms make of the whole.
        {"Pagamento;Totale;Importo", "RB3060;1830;915", "915,00 0,00 915,00 310326 915,00"},
        {"Pagamento;Totale;Saldo", "RB3060;1830;915", "915,00 0,00 915,00 310326 915,00"},
        {"Pagamento;Totale;Saldo", "rb3060;1830;1000", "1000,00 0,00 1000,00 280226 85,00 310326 915,00"},
        {"Pagamento;Imponibile;IVA;Saldo", "RB3060;1500;330;900", "900,00 0,00 900,00 310326 900,00"},
        {"Pagamento;Totale;Saldo", "RB3060;1830;1830", "1830,00 0,00 1830,00 280226 915,00 310326 915,00"},
    };
    for (const auto& c : cases) {
        // The numbers start at 1 and follow the rows. The payments further down need numbers 1, 5
        // and 7 to be the rows with 100 and 22, with a total of 1220, and with 600 left of 1220,
        // so a new row belongs behind these.
        const std::string document = std::to_string(&c - cases + 1);
        const std::string text = std::string("Cliente/fornitore;Causale;Documento n.;Data documento;")
            + c.titles + "\nC00003;FV;" + document + ";10/01/2026;" + c.values + '\n';
        EXPECT_EQ(take(DBPA::code, text), c.outcome) << text << logs;
        // What has been paid is taken from the earliest instalments by date, not by column. Of
        // 1000 with 667 left, 333 is paid, so the first instalment goes and two remain. Of 60 in
        // February and 40 in January with 30 left, 70 is paid: January's 40 go whole and 30 of
        // February's 60. Of two instalments of 915 that terms make of 1830, with 1000 left, 85 and
        // 915 remain.
        EXPECT_EQ(stored_item(document), c.stored) << text;
        // Warnings may come again, but nothing may be imported or refused. This holds for an item
        // that came in changed, with a balance instead of its total, and also for one that was
        // left out as paid. Only refused lines are refused once more.
        const bool is_known_again = take(DBPA::code, text).starts_with("0/0/");
        EXPECT_EQ(is_known_again, std::string_view(c.outcome) != "0/1/0") << text << logs;
    }
    EXPECT_EQ(
        take(DBPA::code,
            "Cliente/fornitore;Causale;Documento n.;Data documento;Totale\nC00003;NCV;99;10/01/2026;122\n"),
        "1/0/0")
        << logs;
    // The list has 122 without a sign, and the reason alone makes it a credit note with a negative
    // balance.
    EXPECT_EQ(shown(find_record(DBPA::by_document("C00003", "26", "99"))[DBPA::balance]), "-122,00");
    // Document 1 is still open here with its 122, and the list says that nothing is left of it.
    // Clearing it would lose the payment, so the line has to be refused.
    EXPECT_EQ(
        take(DBPA::code, "Cliente;Documento n.;Data documento;Importo;Saldo\nC00003;1;10/01/2026;122;0\n"),
        "0/1/0")
        << "its payment is missing here";
    EXPECT_NE(logs.find("qui è ancora aperta"), logs.npos) << logs;
    // Pays part of an item in the way a payment at the desk leaves it: a row of its own, with the
    // day of the document, that lowers the balance. The record is looked up first for its id and
    // its date.
    const auto pay = [](const char* document, int amount) {
        const auto left = find_record(DBPA::by_document("C00003", "26", document));
        const Result paid = change_card<DBPA::Stored, DBRP::Stored>(left.id, [&](auto& item) {
            item.rows.emplace_back()
                .set(DBRP::date, left[DBPA::document_date])
                .set(DBRP::amount, rules::in_both(amount, rules::Currency::euro))
                .set(DBRP::lowers);
            return 0;
        });
        EXPECT_TRUE(paid.ok());
    };
    // Document 7 came in with 600 left, so this pays all of it.
    pay("7", 600);
    // 1220 less 720 leaves 500 of document 5, the figure that the lists below name.
    pay("5", 720);
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Data documento;Totale;Saldo\nC00003;7;10/01/2026;1220;0\n"
                  "C00003;5;10/01/2026;1220;500\n"),
        "0/0/0")
        << "the same was paid here" << logs;
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Data documento;Totale;Saldo\nC00003;7;10/01/2026;1220;\n"
                  "C00003;5;10/01/2026;1220;500\n"),
        "0/0/0")
        << "nor is an empty cell asked about then" << logs;
    // A due date with an amount may stand for what is left. 500 agrees with the balance here and
    // is nothing new, while 400 would need a payment that isn't recorded, so it is refused and the
    // balance stays.
    for (const auto& [left, outcome] : {std::pair("500", "0/0/0"), {"400", "0/1/0"}}) {
        EXPECT_EQ(take(DBPA::code,
                      std::string("Cliente;Documento n.;Data documento;Totale;Scadenza;Importo\n"
                                  "C00003;5;10/01/2026;1220;31/03/2026;")
                          + left + '\n'),
            outcome)
            << logs;
        EXPECT_EQ(shown(find_record(DBPA::by_document("C00003", "26", "5"))[DBPA::balance]), "500,00");
    }
}

TEST_F(Spreadsheets, correct_an_open_item_that_nothing_has_come_for)
{
    const auto list = [this](const std::string& lines) {
        return take(DBPA::code, "Cliente;Causale;Documento n.;Data documento;Saldo\n" + lines);
    };
    EXPECT_EQ(list("C00003;FV;500;10/01/2026;90\n"), "1/0/0");
    // The same document with another balance corrects the item instead of adding a second one, and
    // its single instalment has to follow from 90 to 80.
    EXPECT_EQ(list("C00003;FV;500;10/01/2026;80\n"), "1/0/0") << logs;
    EXPECT_EQ(stored_item("500"), "80,00 0,00 80,00 100226 80,00");
    // Same customer and number, but another reason or another day: that can't be a correction of
    // the invoice, and overwriting would lose what is owed. Both lines are refused, and the item
    // keeps its 80.
    for (const char* another : {"NCV;500;10/01/2026;70", "FV;500;11/01/2026;70"})
        EXPECT_EQ(list(std::string("C00003;") + another + '\n'), "0/1/0") << "it is another document";
    EXPECT_EQ(stored_item("500"), "80,00 0,00 80,00 100226 80,00");
}

// Who has corrected the list in a spreadsheet would owe them twice.
TEST_F(Spreadsheets, know_invoices_and_bills_whose_numbers_it_has_rewritten)
{
    // The lists have file names of their own, as when a person saves a corrected copy beside the
    // first one. A document has to be known again by what its line says and not by the file that
    // it came from.
    const auto list = [this](const std::string& line, const char* name) {
        return take(DBPA::code, "Fornitore;Documento n.;Data documento;Saldo\nF00004;" + line + '\n',
            Writing::commit, name);
    };
    EXPECT_EQ(list("004400123;10/01/2026;244", "partite.csv"), "1/0/0") << logs;
    EXPECT_EQ(list("4400123;10/01/2026;244", "corrette.csv"), "0/0/0") << logs;
    // The number without its zeros, with the same day, still means the stored item, so the new
    // amount goes to 004400123. The two checks below make sure that no second item with the short
    // number was made by it.
    EXPECT_EQ(list("4400123;10/01/2026;254", "corrette.csv"), "1/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBPA::by_document("F00004", "26", "004400123"))[DBPA::balance]), "254,00");
    EXPECT_FALSE(has_record(DBPA::by_document("F00004", "26", "4400123")));
    EXPECT_EQ(list("4400123;11/01/2026;90", "altre.csv"), "1/0/0") << "it is another document" << logs;

    EXPECT_EQ(list("3/2026;10/01/2026;30", "partite.csv"), "1/0/0") << logs;
    // A spreadsheet makes a date of 3/2026, and shows the third month of that year as mar-26. With
    // the same day and balance it has to be known as the same invoice.
    EXPECT_EQ(list("mar-26;10/01/2026;30", "corrette.csv"), "0/0/0") << logs;
    EXPECT_EQ(list("77;10/01/2026;50", "partite.csv"), "1/0/0") << logs;
    // It works in the other direction as well: here the stored number is the short one, and the
    // list has filled it up with zeros.
    EXPECT_EQ(list("000077;10/01/2026;50", "intere.csv"), "0/0/0") << logs;

    const std::string bill
        = "Cliente;Fattura;Data;Scadenza;Importo\nC00003;000901;28/11/2025;28/02/2026;50\n";
    EXPECT_EQ(take(DBEF::code, bill, Writing::commit, "effetti.csv"), "1/0/0") << logs;
    // Only the number differs from the first bill; customer, due date and amount are the same, by
    // which it has to be recognised.
    EXPECT_EQ(
        take(DBEF::code, std::regex_replace(bill, std::regex("000901"), "901"), Writing::commit, "ri.csv"),
        "0/0/0")
        << "the bank would collect it twice" << logs;
}

// In a line each, or all in one.
TEST_F(Spreadsheets, correct_single_instalments_of_an_open_item)
{
    // Both lists owe the same, 60 in January and 40 in February. The steps in the loop are the
    // same for both, so that a correction can't depend on how the instalments are laid out.
    const std::pair<std::string, std::string> lists[] = {
        {"501",
            "Cliente;Causale;Documento n.;Data documento;Totale;Scadenza;Importo\n"
            "C00003;FV;501;10/01/2026;100;31/01/2026;60\nC00003;FV;501;10/01/2026;100;28/02/2026;40\n"},
        {"502",
            "Cliente;Causale;Documento n.;Data documento;Totale;Scadenza;Importo;Scadenza 2;Importo 2\n"
            "C00003;FV;502;10/01/2026;100;31/01/2026;60;28/02/2026;40\n"},
    };
    for (const auto& [document, list] : lists) {
        EXPECT_EQ(take(DBPA::code, list), "1/0/0") << logs;
        // Only the first due date changes, from January to the 15th of February. The instalment
        // has to be moved and not added, or there would be three of them.
        const std::string later = std::regex_replace(list, std::regex("31/01"), "15/02");
        EXPECT_EQ(take(DBPA::code, later), "1/0/0") << logs;
        EXPECT_EQ(stored_item(document), "100,00 0,00 100,00 150226 60,00 280226 40,00");
        // The replacement works on all places, so in the first list the total changes in both
        // lines. The total goes from 100 to 120 and the second instalment from 40 to 60, which
        // makes 60 and 60 and keeps the sum right.
        const std::string more = std::regex_replace(
            std::regex_replace(later, std::regex("100;"), "120;"), std::regex(";40"), ";60");
        EXPECT_EQ(take(DBPA::code, more), "1/0/0") << logs;
        EXPECT_EQ(stored_item(document), "120,00 0,00 120,00 150226 60,00 280226 60,00");
        EXPECT_EQ(take(DBPA::code, more), "0/0/0") << logs;
    }
}

// A slip in the year, at which the desk asks too.
TEST_F(Spreadsheets, tell_of_open_items_and_bills_of_another_time)
{
    // The texts start in the middle of a line of titles, because the loop puts the customer and
    // the number before them. Years like 2052 are stored all the same, with a warning that names
    // the field or the reason. A due date four years on is unusual but gets none.
    const struct {
        Code archive;
        const char* text;
        const char* warned;  // empty: nobody is
    } cases[] = {
        {DBPA::code, "Data documento;Totale\nC00003;1;02/03/2052;122", "Campo: Data documento"},
        {DBPA::code, "Data documento;Totale\nC00003;2;;122", "Senza la data del documento"},
        {DBPA::code, "Data documento;Scadenza;Totale\nC00003;3;10/01/2026;31/01/2052;122", "dieci anni"},
        {DBPA::code, "Data documento;Scadenza;Totale\nC00003;4;10/01/2026;31/01/2030;122", ""},
        {DBEF::code, "Data;Scadenza;Importo\nC00003;5;28/11/2025;31/01/2052;50", "Campo: Scadenza"},
        {DBEF::code, "Data;Scadenza;Importo\nC00003;6;28/11/2052;31/01/2026;50", "è nel futuro"},
        {DBEF::code, "Data;Scadenza;Importo\nC00003;7;28/11/2025;31/01/2030;50", ""},
    };
    for (const auto& c : cases) {
        const std::string number = c.archive == DBPA::code ? "Documento n." : "Fattura";
        const bool is_warned = *c.warned != 0;
        EXPECT_EQ(take(c.archive, "Cliente;" + number + ';' + c.text + '\n'), is_warned ? "1/0/1" : "1/0/0")
            << c.text << logs;
        // For rows without a warning the text is empty and found in any log; there the count above
        // is what is tested.
        EXPECT_NE(logs.find(c.warned), logs.npos) << c.text << logs;
    }
}

// Schedules of other programs have all amounts without a sign.
TEST_F(Spreadsheets, say_which_open_items_are_credit_notes)
{
    // An empty reason is that of an ordinary invoice, whose balance stays positive. Words for
    // credit notes choose the reason by the party, NCV for a customer and NCA for a supplier, and
    // turn the sign. In a column Tipo the way of payment, like RB, is passed over, but under
    // Causale it would be a reason that doesn't exist, and is refused. Words that could be either,
    // like Storno, are refused too.
    const struct {
        const char* title;
        const char* party;
        const char* says;
        const char* reason;
        const char* balance;
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Tipo doc.", "C00003", "FT", "", "122,00"},
        {"Tipo doc.", "C00003", "NC", "NCV", "-122,00"},
        {"Tipo", "F00004", "Nota di credito", "NCA", "-122,00"},
        {"Tipo documento", "C00003", "Fattura immediata", "", "122,00"},
        {"Tipo documento", "C00003", "FAT", "", "122,00"},
        {"Tipo documento", "C00003", "TD02", "", "122,00"},
        {"Tipo documento", "C00003", "ncsp", "NCSP", "-122,00"},
        {"Tipo documento", "C00003", "N/C", "NCV", "-122,00"},
        {"Tipo", "C00003", "C", "", "122,00"},
        {"Tipo", "C00003", "RB", "", "122,00"},
        {"Tipo", "C00003", "FA", "", "122,00"},
        {"Tipo", "C00003", "CONT", "", "122,00"},
        {"Tipo", "C00003", "Cliente", "", "122,00"},
        {"Tipo", "C00003", "Bonifico 30 gg", "", "122,00"},
        {"Tipo", "C00003", "", "", "122,00"},
        {"Tipo", "C00003", "Nota a credito", "NCV", "-122,00"},
        {"Tipo", "F00004", "TD08", "NCA", "-122,00"},
        {"Tipo", "C00003", "Accredito", "", "", "0/1/0"},
        {"Tipo", "C00003", "Fattura a credito", "", "", "0/1/0"},
        {"Tipo", "C00003", "Storno", "", "", "0/1/0"},
        {"Causale", "C00003", "BO", "", "", "0/1/0"},
        {"Causale", "C00003", "RB", "", "", "0/1/0"},
    };
    for (const auto& c : cases) {
        const std::string document = std::to_string(&c - cases + 301);
        const std::string text = std::string("Cliente/fornitore;") + c.title + ";Numero;Data;Scadenza;Saldo\n"
            + c.party + ';' + c.says + ';' + document + ";10/01/2026;31/01/2026;122\n";
        EXPECT_EQ(take(DBPA::code, text), c.outcome) << text << logs;
        const auto item = find_record(DBPA::by_document(c.party, "26", document));
        EXPECT_EQ(item[DBPA::reason], c.reason) << text;
        EXPECT_EQ(item ? shown(item[DBPA::balance]) : "", c.balance) << text;
        // The sign and the reason were not in the list as they are stored, so this shows that they
        // are derived again before the comparison. A refused line is refused once more.
        EXPECT_EQ(take(DBPA::code, text), item ? "0/0/0" : c.outcome) << text << logs;
    }
}

// Or write it into the number, and its day behind that: ten letters from the end were the day alone.
TEST_F(Spreadsheets, may_write_out_the_document_of_an_open_item)
{
    // The words before the number and the day behind it have to go, but a series like PA belongs
    // to the number: 812 and PA 812 are two documents of the same day. "NC 16" keeps its letters
    // as a number and still counts as a credit note.
    const struct {
        const char* says;
        const char* number;
        const char* balance = "122,00";
    } cases[] = {
        {"Fattura n. 812 del 10/01/2026", "812"},
        {"Fattura n. 813 del 10/01/2026", "813"},
        {"Fatt. PA 812 del 10/01/26", "PA 812"},
        {"Nota di credito n. 15 del 10/01/2026", "15", "-122,00"},
        {"NC 16", "NC 16", "-122,00"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBPA::code,
                      std::string("Cliente;Documento;Data;Scadenza;Importo\nC00003;") + c.says
                          + ";10/01/2026;31/01/2026;122\n"),
            "1/0/0")
            << c.says << logs;
        const auto item = find_record(DBPA::by_document("C00003", "26", c.number));
        EXPECT_EQ(item ? shown(item[DBPA::balance]) : "", c.balance) << c.says;
    }
}

TEST_F(Spreadsheets, may_call_invoices_f_and_credit_notes_c)
{
    ASSERT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale\nC00031;Clinica Villa Igea\nF00032;Molino Po\n"
                  "C00033;Bar Sport\nF00034;Bar Sport\n"),
        "4/0/0")
        << logs;
    // C beside F may mean a credit note or a customer, and the parties decide. Where both lines
    // are of customers, or both of suppliers, F is an invoice and C a credit note, so its balance
    // is -122. Where F stands with a supplier and C with a customer, the letters name the parties
    // and both balances are positive. Bar Sport is both, so there the title or the other line has
    // to tell which card is meant.
    const struct {
        const char* titles;
        const char* parties[2];  // of F and of C
        const char* codes[2];
        const char* balance;  // of C
    } cases[] = {
        {"Cliente;Tipo", {"C00031", "C00031"}, {"C00031", "C00031"}, "-122,00"},
        {"Cliente;Tipo", {"Clinica Villa Igea", "Bar Sport"}, {"C00031", "C00033"}, "-122,00"},
        {"Ragione sociale;Tipo", {"Clinica Villa Igea", "C00031"}, {"C00031", "C00031"}, "-122,00"},
        {"Fornitore;Tipo", {"F00032", "F00032"}, {"F00032", "F00032"}, "-122,00"},
        {"Cliente/fornitore;Tipo", {"F00032", "C00031"}, {"F00032", "C00031"}, "122,00"},
        {"Ragione sociale;Tipo", {"Molino Po", "Clinica Villa Igea"}, {"F00032", "C00031"}, "122,00"},
        {"Ragione sociale;Tipo", {"Molino Po", "Bar Sport"}, {"F00032", "C00033"}, "122,00"},
    };
    for (const auto& c : cases) {
        // Two numbers are used up for each row, one for each line, hence the step of 2. The first
        // row has 401 and 402, the next 403 and 404.
        const int number = 401 + 2 * static_cast<int>(&c - cases);
        std::string text = c.titles + std::string(";Numero;Data;Saldo\n");
        for (const int line : {0, 1})
            text += std::string(c.parties[line]) + ';' + "FC"[line] + ';' + std::to_string(number + line)
                + ";10/01/2026;122\n";
        EXPECT_EQ(take(DBPA::code, text), "2/0/0") << text << logs;
        const auto balance = [&](int line) {
            return shown(find_record(
                DBPA::by_document(c.codes[line], "26", std::to_string(number + line)))[DBPA::balance]);
        };
        EXPECT_EQ(balance(0), "122,00") << text;
        EXPECT_EQ(balance(1), c.balance) << text;
    }
    const std::string titles = "Ragione sociale;Tipo;Numero;Data;Saldo\n";
    // The refused line is written to the log with NC in place of C. Alone in a file, without the
    // line with F beside it, C could no longer be understood.
    EXPECT_EQ(take(DBPA::code, titles + "C00031;F;501;10/01/2026;9\nC00099;C;502;10/01/2026;9\n"), "1/1/0");
    EXPECT_NE(logs.find("C00099;NC;502"), logs.npos) << "it comes in again without the others" << logs;
    // F stands here with a supplier and with a customer, so it doesn't say what C means. The two
    // lines with F come in, the one with C is refused, and the question mark in the log shows the
    // cell that a person has to complete.
    EXPECT_EQ(
        take(DBPA::code,
            titles + "F00032;F;503;10/01/2026;9\nC00031;F;504;10/01/2026;9\nC00031;C;505;10/01/2026;9\n"),
        "2/1/0");
    EXPECT_NE(logs.find("C00031;C?;505"), logs.npos) << "whose it is, or a credit note" << logs;
}

// Another program counts both from 1, and not all of them have come.
TEST_F(Spreadsheets, tell_customers_items_from_suppliers)
{
    // The other program's numbers are kept as alternative codes, and 1 and 4 belong to a customer
    // and a supplier at once. 2 and 5 are known for customers only, 3 for a supplier only; the
    // lists below use these gaps.
    ASSERT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale;Codice alternativo\nC00041;Caffè Uno;1\nC00042;Caffè Due;2\n"
                  "F00041;Forno Uno;1\nF00043;Forno Tre;3\nC00044;Immobiliare Bianchi;4\n"
                  "F00044;Immobiliare Verdi;4\nC00045;Immobiliare Neri;5\n"),
        "7/0/0")
        << logs;
    // Both 4s are called Immobiliare, but only the supplier is Verdi, and the srl behind it does
    // no harm. The only 5 here is called Neri, so a line for Viola shares just the first word with
    // it and is refused.
    EXPECT_EQ(take(DBPA::code,
                  "Codice;Ragione sociale;Numero;Data;Saldo\n4;Immobiliare Verdi srl;615;10/01/2026;9\n"
                  "5;Immobiliare Viola;616;10/01/2026;9\n"),
        "1/1/0")
        << "many are called Immobiliare" << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("F00044", "26", "615")));
    // Here the letters name the parties, as the names beside them bear out. F with 2 and C with 3
    // are refused: the number exists, but on the other side, and taking that card would put the
    // debt on the wrong party.
    EXPECT_EQ(take(DBPA::code,
                  "Tipo;Codice;Ragione sociale;Numero;Data;Saldo\nC;1;Caffè Uno;601;10/01/2026;9\n"
                  "C;2;Caffè Due;602;10/01/2026;9\nF;1;Forno Uno;603;10/01/2026;9\n"
                  "F;2;Forno Due;604;10/01/2026;9\nC;3;Caffè Tre;605;10/01/2026;9\n"),
        "3/2/0")
        << logs;
    EXPECT_EQ(shown(find_record(DBPA::by_document("C00041", "26", "601"))[DBPA::balance]), "9,00");
    EXPECT_TRUE(has_record(DBPA::by_document("F00041", "26", "603")));
    // The word clienti in the file's name says whose items these are. So 1 is C00041, and 3, which
    // only a supplier has, is refused rather than given to him.
    EXPECT_EQ(take(DBPA::code,
                  "Codice;Ragione sociale;Numero;Data;Saldo\n1;Caffè Uno srl;606;10/01/2026;9\n"
                  "3;Caffè Tre;607;10/01/2026;9\n",
                  Writing::commit, "scadenzario clienti.csv"),
        "1/1/0")
        << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("C00041", "26", "606"))) << logs;
    // Capitals, an apostrophe for the accent, a legal form behind the name or a word before it
    // must not hinder the comparison. Where the name doesn't fit the card that has the number, the
    // line is refused.
    EXPECT_EQ(take(DBPA::code,
                  "Codice;Ragione sociale;Numero;Data;Saldo\n1;CAFFE' UNO S.R.L.;608;10/01/2026;9\n"
                  "1;Forno Uno;609;10/01/2026;9\n2;Ditta Caffè Due;610;10/01/2026;9\n"
                  "2;Forno Due;611;10/01/2026;9\n3;Caffè Tre;612;10/01/2026;9\n"),
        "3/2/0")
        << "nothing but their names tells" << logs;
    for (const auto& [party, document] : {std::pair("C00041", "608"), {"F00041", "609"}, {"C00042", "610"}})
        EXPECT_TRUE(has_record(DBPA::by_document(party, "26", document))) << document << logs;
    EXPECT_EQ(take(DBPA::code, "Tipo;Codice;Numero;Data;Saldo\nC;1;613;10/01/2026;9\nF;1;614;10/01/2026;9\n"),
        "2/0/0")
        << "they have no names" << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("F00041", "26", "614")));

    std::string of_suppliers
        = "Tipo;Codice;Ragione sociale;Numero;Data;Saldo\nC;1;Forno Uno srl;620;10/01/2026;9\n";
    // Eleven invoices with F, and the one line with C before them, make the twelve that are
    // expected. C is with a supplier by its name, so it can't mean customer, and the balance has
    // to be negative.
    for (int number = 621; number < 632; ++number)
        of_suppliers += "F;3;Forno Tre srl;" + std::to_string(number) + ";10/01/2026;9\n";
    EXPECT_EQ(take(DBPA::code, of_suppliers), "12/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBPA::by_document("F00041", "26", "620"))[DBPA::balance]), "-9,00")
        << "the only credit note among their invoices";
}

// Its numbers stand for suppliers, too, and nothing else tells.
TEST_F(Spreadsheets, of_customers_items_may_have_their_numbers_alone)
{
    ASSERT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale;Codice alternativo\nC00041;Caffè Uno;1\nC00042;Caffè Due;2\n"
                  "F00041;Forno Uno;1\nF00043;Forno Tre;3\n"),
        "4/0/0")
        << logs;
    const std::string items
        = "Codice;Numero;Data;Saldo\n1;601;10/01/2026;9\n2;602;10/01/2026;9\n3;603;10/01/2026;9\n";
    // With nobody to answer, the import has to stop before it writes. Even 602 is not there
    // afterwards, although its number 2 belongs to a customer alone.
    decides = {};  // Escape
    take(DBPA::code, items);
    EXPECT_FALSE(has_record(DBPA::by_document("C00042", "26", "602")));
    int asked = 0;
    // Counts only the question whose items they are, and answers it with no, which stands for
    // customers. The other questions get a no as well but don't count.
    decides = [&](std::string_view question) {
        asked += question.find("Di chi sono") != question.npos;
        return false;  // customers'
    };
    // After the answer 1 and 2 are customers. 3 belongs to a supplier, so its line is refused, and
    // no item is made for him.
    EXPECT_EQ(take(DBPA::code, items), "2/1/0") << logs;
    EXPECT_EQ(asked, 1);
    EXPECT_TRUE(has_record(DBPA::by_document("C00041", "26", "601")));
    EXPECT_FALSE(has_record(DBPA::by_document("F00043", "26", "603"))) << "a customer who isn't here";
    // The log has the answer in its title, Codice cliente instead of Codice, so what was refused
    // can be mended and imported without the question.
    EXPECT_NE(logs.find("Codice cliente;Numero;Data;Saldo"), logs.npos) << "nor when it comes again" << logs;
    EXPECT_EQ(take(DBPA::code, "Codice;Numero;Data;Saldo\n2;604;10/01/2026;9\n"), "1/0/0") << logs;
    EXPECT_EQ(asked, 1) << "only one has that number";
    EXPECT_EQ(take(DBPA::code, "Tipo;Codice;Numero;Data;Saldo\nFA;1;605;10/01/2026;9\n"), "1/0/0") << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("C00041", "26", "605"))) << "FA is any invoice there";
    // With FV beside it FA means an invoice from a supplier, so 1 is a customer in one line and
    // F00041 in the next. The 2 with FA is refused, as no supplier has it.
    EXPECT_EQ(take(DBPA::code,
                  "Tipo;Codice;Numero;Data;Saldo\nFV;1;606;10/01/2026;9\nFA;1;607;10/01/2026;9\n"
                  "FA;2;608;10/01/2026;9\n"),
        "2/1/0")
        << "customers alone have a 2" << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("F00041", "26", "607")));
    // The second question was that for FA alone, which doesn't say whose invoice it is. The last
    // list must not have asked.
    EXPECT_EQ(asked, 2) << "FV and FA tell";
}

// To the state, or with the money.
TEST_F(Spreadsheets, have_invoices_whose_vat_is_owed_otherwise)
{
    // With split payment or reverse charge the VAT isn't owed to the supplier, so the item has the
    // taxable amount alone: 3000 of 3660. With deferred VAT the item is whole and a second card
    // holds the VAT that waits; if only part is left, both are cut in proportion, so 610 of 1220
    // makes 500 and 110. Where the list has a total only, the VAT can't be told and there is a
    // warning.
    const struct {
        const char* reason;
        const char* titles;
        const char* values;
        const char* item;     // taxable, VAT, balance
        const char* waiting;  // taxable and VAT of its card of deferred VAT
        const char* outcome = "1/0/0";
    } cases[] = {
        {"FVSP", "Imponibile;IVA", "3000;660", "3000,00 0,00 3000,00", ""},
        {"fvsp", "Imponibile;IVA;Totale", "3000;660;3660", "3000,00 0,00 3000,00", ""},
        {"FVSP", "IVA;Totale", "660;3660", "3000,00 0,00 3000,00", ""},
        {"FVSP", "Imponibile;IVA;Saldo", "3000;660;1000", "1000,00 0,00 1000,00", ""},
        {"FVSP", "Imponibile;IVA;Scadenza", "3000;660;31/01/2026", "3000,00 0,00 3000,00", ""},
        {"FVSP", "Totale", "3660", "3660,00 0,00 3660,00", "", "1/0/1"},
        {"FVSP", "Imponibile;IVA;Scadenza;Importo;Scadenza 2;Importo 2",
            "3000;660;31/01/2026;1830;28/02/2026;1830", "3000,00 0,00 3000,00", ""},
        {"NCSP", "Imponibile;IVA", "300;66", "-300,00 0,00 -300,00", ""},
        {"FAUE", "Imponibile;IVA", "1000;220", "1000,00 0,00 1000,00", ""},
        {"FARC", "Imponibile;IVA", "1000;220", "1000,00 0,00 1000,00", ""},
        {"FVC", "Imponibile;IVA", "1000;220", "1000,00 220,00 1220,00", "1000,00 220,00"},
        {"FAC", "Imponibile;IVA;Saldo", "1000;220;610", "500,00 110,00 610,00", "500,00 110,00"},
        {"FVC", "IVA;Saldo", "220;1220", "1000,00 220,00 1220,00", "1000,00 220,00", "1/0/1"},
        {"NCVC", "Imponibile;IVA", "100;22", "-100,00 -22,00 -122,00", "-100,00 -22,00"},
        {"FVC", "Totale", "1220", "1220,00 0,00 1220,00", "", "1/0/1"},
        {"FVC", "Imponibile;IVA", "1000;0", "1000,00 0,00 1000,00", ""},
    };
    for (const auto& c : cases) {
        const std::string document = std::to_string(&c - cases + 1);
        // The second letter of the reason tells the side: FAUE, FARC and FAC go to a supplier, the
        // rest to a customer. The small fvsp counts as the customer's as well, since v isn't A.
        const std::string party = c.reason[1] == 'A' ? "F00004" : "C00003";
        const std::string text = std::string("Cliente/fornitore;Causale;Documento n.;Data documento;")
            + c.titles + '\n' + party + ';' + c.reason + ';' + document + ";10/01/2026;" + c.values + '\n';
        EXPECT_EQ(take(DBPA::code, text), c.outcome) << text << logs;
        const auto item = find_record(DBPA::by_document(party, "26", document));
        EXPECT_EQ(
            shown(item[DBPA::taxable]) + ' ' + shown(item[DBPA::vat]) + ' ' + shown(item[DBPA::balance]),
            c.item)
            << text;
        // The card of deferred VAT is looked up by the same party, year and number as the item.
        // Where none is expected, the comparison gives an empty text, so a card that was made
        // without need fails the test too.
        const auto waiting = find_record(DBFD::by_document(party, "26", document));
        EXPECT_EQ(
            waiting ? shown(waiting[DBFD::taxable]) + ' ' + shown(waiting[DBFD::outstanding]) : "", c.waiting)
            << text;
    }
}

// Who has had them in another program knows none of their codes here.
TEST_F(Spreadsheets, name_customers_as_they_are_called)
{
    // The cards are chosen for their overlaps: a customer and a supplier with one name, two
    // customers with one name, a name that fills two lines, and a customer and a supplier that
    // share both name and alternative code.
    ASSERT_EQ(
        take(DBCF::code,
            "Codice;Ragione sociale;Seconda riga;Codice alternativo\nC00031;Clinica Villa Igea;;1045123\n"
            "F00032;Clinica Villa Igea;;\nC00033;Rossi Mario;;\nC00034;Rossi Mario;;\n"
            "C00035;Azienda Ospedaliero-Universitaria delle;Marche - Torrette;1045124\nC00036;Caffè "
            "Perù;;\nF00037;Molino Po;;9045\nC00038;Molino Po;;9045\n"),
        "8/0/0")
        << logs;
    // Under Causale the reasons of this program hold: FV is a sale and picks the customer, FA a
    // purchase and picks the supplier. Under Tipo they are another program's words, where FA may
    // be any invoice, so it doesn't decide between two parties of one name. A part of a name or of
    // a code is not enough, and two customers of one name are refused.
    const struct {
        const char* called;
        const char* reason;
        const char* party;  // none: refused
        const char* title = "Causale";
    } cases[] = {
        {"clinica villa igea", "FV", "C00031"},
        {"Clinica Villa Igea", "FA", "F00032"},
        {"Clinica Villa Igea", "FV", "C00031", "Tipo"},
        {"Clinica Villa Igea", "FA", nullptr, "Tipo"},  // any invoice elsewhere
        {"Caffè Perù", "FA", "C00036", "Tipo"},
        {"CAFFÈ PERÙ", "FV", "C00036"},
        {"1045123", "FV", "C00031"},
        {"1045124", "FV", "C00035"},
        {"Azienda Ospedaliero-Universitaria delle Marche - Torrette", "FV", "C00035"},
        {"c00033", "FV", "C00033"},
        {"Rossi Mario", "FV", nullptr},
        {"Clinica Villa", "FV", nullptr},
        {"104512", "FV", nullptr},
    };
    for (const auto& c : cases) {
        const std::string document = std::to_string(900 + (&c - cases));
        EXPECT_EQ(take(DBPA::code,
                      std::string("Cliente/fornitore;") + c.title + ";Documento n.;Data documento;Totale\n"
                          + c.called + ';' + c.reason + ';' + document + ";10/01/2026;50\n"),
            c.party ? "1/0/0" : "0/1/0")
            << c.called << logs;
        // The null pointer stands for a refused line and must not reach the lookup, which the
        // first half of the condition prevents.
        EXPECT_TRUE(!c.party || has_record(DBPA::by_document(c.party, "26", document))) << c.called;
    }
    // Both words in one list make the difference clear again: if sales are called FV there, FA
    // must be the purchases.
    EXPECT_EQ(take(DBPA::code,
                  "Ragione sociale;Tipo;Numero;Data;Saldo\nClinica Villa Igea;FV;915;10/01/2026;50\n"
                  "Clinica Villa Igea;FA;916;10/01/2026;50\n"),
        "2/0/0")
        << logs;
    EXPECT_TRUE(has_record(DBPA::by_document("F00032", "26", "916"))) << "sales have another word";
    Record<TBCC::Stored> sale = find_record(TBCC::by_code("FV"));
    // From here on FT is also the code of a reason in this firm, made from the one for FV. Under
    // the title Tipo that must not count, because the other program's FT has nothing to do with
    // it, so the name that two parties share is refused.
    ASSERT_TRUE(store_record(sale.set(TBCC::CACD, "FT"), 0).ok());
    EXPECT_EQ(
        take(DBPA::code, "Ragione sociale;Tipo;Numero;Data;Saldo\nClinica Villa Igea;FT;917;10/01/2026;50\n"),
        "0/1/0")
        << "so is FT, whatever it is here" << logs;
    // Without a reason the title tells which one.
    for (const auto& [title, party] : {std::pair("Cliente", "C00031"), {"Codice cliente", "C00031"},
             {"Fornitore", "F00032"}, {"Cliente/fornitore", ""}}) {
        // The length of the title makes the number: 927, 934, 929 and 937. They are different only
        // because the four titles differ in length, and they stay below the 940 with which the
        // next table begins.
        const std::string document = std::to_string(920 + std::string_view(title).size());
        EXPECT_EQ(take(DBPA::code,
                      std::string(title) + ";Documento n.;Data documento;Totale\nClinica Villa Igea;"
                          + document + ";10/01/2026;50\n"),
            *party ? "1/0/0" : "0/1/0")
            << title << logs;
        EXPECT_EQ(has_record(DBPA::by_document(party, "26", document)), *party != 0) << title;
    }
    // Beside their old codes, which some customers haven't got here.
    const struct {
        const char* titles;
        const char* line;
        const char* party;
    } coded[] = {
        {"Cliente;Codice cliente", "Clinica Villa Igea;1045123", "C00031"},
        {"Codice cliente;Ragione sociale", "77;Caffè Perù", "C00036"},
        {"Codice cliente;Ragione sociale", "77;Clinica Villa Igea", ""},
        {"Codice cliente;Ragione sociale", ";Caffè Perù", "C00036"},
        {"Codice cliente;Ragione sociale", ";Nessuno", ""},
        {"Codice;Ragione sociale", "C00033;Rossi Mario", "C00033"},
        {"Codice;Cliente", "9045;Molino Po", "C00038"},
        {"Codice;Fornitore", "9045;Molino Po", "F00037"},
        {"Codice cliente;Cliente;Fornitore", "77;Caffè Perù;", "C00036"},
        {"Codice cliente;Codice fornitore", "C00036;", "C00036"},
        {"Codice cliente;Codice fornitore", ";F00032", "F00032"},
        {"Codice cliente;Codice fornitore", ";9045", "F00037"},
        {"Cliente;Fornitore", "Clinica Villa Igea;", "C00031"},
        {"Cliente;Fornitore", ";Clinica Villa Igea", "F00032"},
        {"Codice fornitore;Codice cliente;Ragione sociale", "F00032;;Clinica Villa Igea", "F00032"},
    };
    for (const auto& c : coded) {
        const std::string document = std::to_string(940 + (&c - coded));
        const std::string text = std::string(c.titles) + ";N. fattura;Data;Totale\n" + c.line + ';' + document
            + ";10/01/2026;50\n";
        EXPECT_EQ(take(DBPA::code, text), *c.party ? "1/0/0" : "0/1/0") << text << logs;
        EXPECT_EQ(has_record(DBPA::by_document(c.party, "26", document)), *c.party != 0) << text;
    }
    // Both lines have an empty code, the same number and the same day. They are documents of two
    // customers and must not be put together as instalments of one.
    EXPECT_EQ(
        take(DBPA::code,
            "Codice cliente;Ragione sociale;N. fattura;Data;Scadenza;Importo\n"
            ";Caffè Perù;960;10/01/2026;31/01/2026;50\n;Clinica Villa Igea;960;10/01/2026;31/01/2026;60\n"),
        "2/0/0")
        << logs;
    // Bills are drawn on customers, so the name that a supplier has as well needs nothing more to
    // be understood here.
    EXPECT_EQ(take(DBEF::code,
                  "Cliente;Scadenza;Fattura;Data;Importo\nClinica Villa Igea;31/01/2026;900;10/01/2026;50\n"),
        "1/0/0")
        << logs;
}

// Its codes are those that it got here. Somebody mends what was refused, and brings the whole list in again.
TEST_F(Spreadsheets, without_codes_may_come_again)
{
    install_field_checks();
    const std::string titles = "Codice;Ragione sociale;Località;Indirizzo;Partita IVA;Telefono;Pagamento\n";
    ASSERT_EQ(take(DBCF::code, titles + "C00040;Primo;;;;;\n"), "1/0/0")
        << logs;  // the numbers go on behind it
    // A single letter as the code asks for a new card of that kind. The customer and the supplier
    // called Hotel Adria share their VAT number and still become two cards, and so do the two
    // Conad with one number and different streets. The line that names the terms ROS is the one
    // refused, and it comes again in the table below.
    ASSERT_EQ(take(DBCF::code,
                  titles
                      + "C;Hotel Adria;Ancona;;00207110420;;\nC;Forno Neri;;;;;ROS\n"
                        "C;Conad;Ancona;Via Po 1;00217110428;;\nC;Conad;Ancona;Via Roma 2;00217110428;;\n"
                        "F;Hotel Adria;Ancona;;00207110420;;\n"),
        "4/1/0")
        << logs;
    ASSERT_EQ(take(DBCF::code, titles + "C00050;Bar Lux di Rossi;;Via Po 1;;;\n"), "1/0/0") << logs;
    const auto count = [] {
        int all = 0;
        for ([[maybe_unused]] const auto& party : scan(DBCF::by_code()))
            ++all;
        return all;
    };
    // Counted before the table, so that its last column can say how many cards have been added
    // since the start. That column is a running total and not the number for a row: after the
    // second Forno Neri it is still 2.
    const int before = count();
    // A card is known by its name together with its number or address, and then changed or left
    // alone. If several fit and the street is a new one, or the number belongs to another name,
    // the line is refused instead of making a double. Only another town with another number, or
    // another street for Bar Lux, makes a new card.
    const struct {
        const char* line;
        const char* outcome;
        int more;
    } cases[] = {
        {"C;Hotel Adria;Ancona;;00207110420;071 1;", "1/0/0", 0},
        {"C;hotel adria;;;;071 1;", "1/0/0", 0},
        {"F;Hotel Adria;Ancona;;00207110420;;", "0/0/0", 0},
        {"C;Conad;Ancona;Via Roma 2;00217110428;071 2;", "1/0/0", 0},
        {"C;Conad;Ancona;Via Verdi 3;00217110428;;", "0/1/0", 0},
        {"C;Albergo Adria;Ancona;;00207110420;;", "0/1/0", 0},
        {"C;Hotel Adria;Rimini;;00227110426;;", "1/0/0", 1},
        {"C;Forno Neri;;;;;", "1/0/0", 2},
        {"C;Forno Neri;;;;;", "0/0/0", 2},
        {"C;Bar Lux;;Via Po 1;;;", "0/1/0", 2},  // the desk has completed his name since
        {"C;Bar Lux;;Via Po 2;;;", "1/0/0", 3},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBCF::code, titles + c.line + '\n'), c.outcome) << c.line << logs;
        EXPECT_EQ(count(), before + c.more) << c.line;
    }
}

// Somebody has mended their cards since, or the list parts their names and numbers otherwise.
TEST_F(Spreadsheets, without_codes_mean_whoever_has_their_numbers_or_name_and_town)
{
    install_field_checks();
    const std::string titles
        = "Codice;Ragione sociale;Seconda riga;Località;Partita IVA;Codice fiscale;Telefono";
    // The lists later leave out the country, shorten numbers, or part name and second line in
    // another way. The six cards each stand for one of these: lost zeros, a foreign number, a name
    // in two lines or in one, and tax codes with and without a VAT number.
    const std::string lines
        = "C00061;Forno Neri;;Ancona;00207110420;;;IT\nC00062;Feinkost Klein;;Berlin;129273398;;;DE\n"
          "C00063;Istituto Comprensivo Statale;A. Volta;Pesaro;;;;IT\n"
          "C00064;Scuola Media G. Leopardi;;Fano;;;;IT\nC00065;Rossi Mario;;Roma;;RSSMRA80A01H501U;;IT\n"
          "C00066;Bianchi Ada;;Jesi;00217110428;BNCDAA80A41H501O;;IT\n";
    ASSERT_EQ(take(DBCF::code, titles + ";Codice ISO\n" + lines), "6/0/0") << logs;
    // Names and numbers of all parties in one text. Comparing it after each row shows both that no
    // card was added and that nothing but a field outside it, such as the telephone, was changed.
    const auto parties = [] {
        std::string all;
        for (const auto& party : scan(DBCF::by_code()))
            all += party[DBCF::CFDE] + '|' + party[DBCF::CFDX] + '|' + party[DBCF::CFPI] + '|'
                + party[DBCF::CFcf] + '\n';
        return all;
    };
    const std::string before = parties();
    // What the list says in another form counts as the same, also where the second line is written
    // into the first. A number that is wrong by itself gives a warning and the card keeps its own.
    // Another valid code for a person who has one, or another name for a code, is refused, because
    // it may be somebody else.
    const struct {
        const char* line;
        const char* outcome;
    } cases[] = {
        {"C;Forno Neri;;Ancona;207110421;;", "0/0/1"}, {"C;Feinkost Klein;;Berlin;DE129273398;;", "0/0/0"},
        {"C;Istituto Comprensivo Statale A. Volta;;Pesaro;;;", "0/0/0"},
        {"C;Istituto Comprensivo Statale A. Volta;;Pesaro;;;071 1", "1/0/0"},
        {"C;Scuola Media;G. Leopardi;Fano;;;", "0/0/0"}, {"C;Rossi Mario;;;;RSSMRA80A01H501U;", "0/0/0"},
        {"C;Rossi M.;;Roma;;RSSMRA80A01H501U;", "0/1/0"},
        {"C;Bianchi Ada;;Jesi;00217110428;00217110428;", "0/0/1"},  // her own tax code was typed since
        {"C;Bianchi Ada;;Jesi;00217110428;RSSMRA80A01H501U;", "0/1/0"},
        {"C;Bianchi Ada;;Jesi;00207110420;;", "0/1/0"},  // or a new VAT number
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBCF::code, titles + '\n' + c.line + '\n'), c.outcome) << c.line << logs;
        EXPECT_EQ(parties(), before) << c.line;
    }
}

// Other programs have one column for both.
TEST_F(Spreadsheets, have_tax_codes_in_the_column_of_vat_numbers)
{
    install_field_checks();
    const std::string titles = "Codice;Ragione sociale;Partita IVA;Codice fiscale\n";
    ASSERT_EQ(take(DBCF::code, titles + "C00061;Rossi Mario;00207110420;\n"), "1/0/0") << logs;
    // A tax code in the column for VAT numbers goes into its own field, in capitals, and leaves
    // the VAT number of the card as it was. If both columns have the same code it is taken once;
    // if they differ, or the code is wrong, the line is refused. C00063 is used three times
    // because no card ever comes of it.
    const struct {
        const char* line;
        const char* outcome;
        const char* vat_number;
        const char* tax_code;
    } cases[] = {
        {"C00061;Rossi Mario;rssmra80a01h501u;", "1/0/0", "00207110420", "RSSMRA80A01H501U"},  // his stays
        {"C00062;Rossi Mario;RSSMRA80A01H501U;RSSMRA80A01H501U", "1/0/0", "", "RSSMRA80A01H501U"},
        {"C00063;Rossi Mario;RSSMRA80A01H501U;BNCDAA80A41H501O", "0/1/0", "", ""},
        {"C00063;Rossi Mario;RSSMRA80A01H501X;", "0/1/0", "", ""},
        {"C00063;Rossi Mario;RSSMRA80A01H501U;00207110420", "0/1/0", "", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBCF::code, titles + c.line + '\n'), c.outcome) << c.line << logs;
        // The first six characters of a line are the code of the card.
        const auto party = find_record(DBCF::by_code(std::string(c.line, 6)));
        EXPECT_EQ(party[DBCF::CFPI], c.vat_number) << c.line;
        EXPECT_EQ(party[DBCF::CFcf], c.tax_code) << c.line;
    }
    // This list has no column for tax codes at all, so the field has to be filled although no
    // title names it.
    EXPECT_EQ(
        take(DBCF::code, "Codice;Ragione sociale;P.IVA\nC00064;Bianchi Ada;BNCDAA80A41H501O\n"), "1/0/0")
        << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00064"))[DBCF::CFcf], "BNCDAA80A41H501O");
}

// He may be another Mario Rossi, whose tax code would come to a card with invoices.
TEST_F(Spreadsheets, without_codes_are_asked_about_where_a_namesake_has_neither_town_nor_number)
{
    ASSERT_EQ(take(DBCF::code, "Codice;Ragione sociale\nC00061;Rossi Mario\n"), "1/0/0") << logs;
    const std::string titles = "Codice;Ragione sociale;Località;Codice fiscale;Telefono\nC;Rossi Mario;";
    // The line has a town and a tax code and the card has neither, so nothing speaks for its being
    // the same person but the name. It is refused, and the log names the card in question.
    EXPECT_EQ(take(DBCF::code, titles + "Pesaro;RSSMRA80A01H501U;\n"), "0/1/0") << logs;
    EXPECT_NE(logs.find("Scheda: C00061 Rossi Mario"), logs.npos) << logs;
    // Without town and code in the line, nothing speaks against the card of that name, and the
    // telephone goes there.
    EXPECT_EQ(take(DBCF::code, titles + ";;0721 1\n"), "1/0/0") << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00061"))[DBCF::CFte], "0721 1");
}

// With a second namesake nobody knows whose card it is.
TEST_F(Spreadsheets, without_codes_mean_a_card_without_a_town_only_where_nobody_else_is_called_so)
{
    const std::string titles = "Codice;Ragione sociale;Località;Telefono\n";
    ASSERT_EQ(take(DBCF::code, titles + "C00061;Rossi Mario;;\nC00062;Rossi Mario;Fano;\n"), "2/0/0") << logs;
    // One namesake has no town and the other lives elsewhere, so Pesaro fits neither for certain.
    // With Fano in the next list the second card is clear.
    EXPECT_EQ(take(DBCF::code, titles + "C;Rossi Mario;Pesaro;0721 1\n"), "0/1/0") << logs;
    EXPECT_EQ(take(DBCF::code, titles + "C;Rossi Mario;Fano;0721 2\n"), "1/0/0") << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00062"))[DBCF::CFte], "0721 2");
    ASSERT_EQ(take(DBCF::code, titles + "C00063;Forno Neri;;\n"), "1/0/0") << logs;
    // Here the name exists once, so a card without a town may be meant although the line has one.
    // That is the difference to the refused line above.
    EXPECT_EQ(take(DBCF::code, titles + "C;Forno Neri;Jesi;0731 1\n"), "1/0/0") << logs;
}

// The number that he had in the program before, unless several have it.
TEST_F(Spreadsheets, without_codes_mean_who_has_the_other_code)
{
    const std::string titles = "Codice;Ragione sociale;Località;Codice alternativo;Telefono\n";
    // 1002 belongs to one customer, while P stands on two cards and identifies nobody.
    ASSERT_EQ(take(DBCF::code,
                  titles
                      + "C00061;Enoteca Divino S.r.l.;Siena;1002;\nC00062;Bar Uno;Fano;P;\n"
                        "C00063;Bar Due;Fano;P;\n"),
        "3/0/0")
        << logs;
    // The first name has changed its legal form, but the alternative code finds the card, and the
    // new name is taken over. For P the name has to decide between the two, and the telephone goes
    // to Bar Due.
    EXPECT_EQ(
        take(DBCF::code, titles + "C;Enoteca Divino S.p.A.;;1002;0577 1\nC;Bar Due;Fano;P;0721 2\n"), "2/0/0")
        << logs;
    const auto shop = find_record(DBCF::by_code("C00061"));
    EXPECT_EQ(shop[DBCF::CFDE] + shop[DBCF::CFte], "Enoteca Divino S.p.A.0577 1");
    EXPECT_EQ(find_record(DBCF::by_code("C00063"))[DBCF::CFte], "0721 2");
    // C00064 would be the next free code after C00063; were it there, one of the lines would have
    // made a new card.
    EXPECT_FALSE(has_record(DBCF::by_code("C00064")));
    // A code of this shape can't be one of the program's own. The log has to tell which title
    // would keep it as the other program's code.
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale\nB/1003;Bar Tre\n"), "0/1/0");
    EXPECT_NE(logs.find("il titolo Codice alternativo"), logs.npos) << logs;
}

// The log has a column for the code that it asks for.
TEST_F(Spreadsheets, without_codes_get_one_in_their_log)
{
    ASSERT_EQ(
        take(DBCF::code, "Codice;Ragione sociale;Partita IVA\nC00061;Forno Neri;00217110428\n"), "1/0/0")
        << logs;
    // Forno Neri is here with another VAT number, so that line is refused, and Bar Uno comes in as
    // a new customer. The list had no column for codes.
    ASSERT_EQ(take(DBCF::code, "Ragione sociale;Partita IVA\nForno Neri;00207110420\nBar Uno;\n"), "1/1/0");
    // The refused line has an empty first cell for the code that somebody is to fill in. The
    // number is written as a formula with quotes, which keeps a spreadsheet from taking off its
    // zeros.
    const std::string refused = "\r;Forno Neri;=\"00207110420\"\r";
    ASSERT_TRUE(logs.starts_with("Codice;Ragione sociale;Partita IVA\r") && logs.ends_with(refused)) << logs;
    // The next import replaces the logs, and the two after it start from this text as well.
    const std::string log = logs;
    EXPECT_EQ(take(DBCF::code, log), "0/1/0") << "nobody has written it";
    // With the code of the existing card the line means that card, and its VAT number is changed.
    // With a code that nobody has, as in the last list, it makes a new card with exactly that one.
    EXPECT_EQ(take(DBCF::code, std::regex_replace(log, std::regex("\r;Forno"), "\rC00061;Forno")), "1/0/0")
        << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00061"))[DBCF::CFPI], "00207110420");
    EXPECT_EQ(take(DBCF::code, std::regex_replace(log, std::regex("\r;Forno"), "\rC00999;Forno")), "1/0/0")
        << logs;
    EXPECT_TRUE(has_record(DBCF::by_code("C00999")));
}

TEST_F(Spreadsheets, without_codes_may_have_a_line_twice)
{
    const std::string titles = "Codice;Ragione sociale;Località;Telefono\n";
    const std::string line = "C;Vivaio Verdi;Jesi;0731 1\n";
    ASSERT_EQ(take(DBCF::code, titles + "C00040;Primo;;\n"), "1/0/0") << logs;  // the numbers go on behind it
    // Two equal lines count as one card, and already in the check, so that it promises no more
    // than the import brings.
    EXPECT_NE(take(DBCF::code, titles + line + line, Writing::check).find("importare: 1, Errori: 0"),
        std::string::npos);
    EXPECT_EQ(take(DBCF::code, titles + line + line + "C;Vivaio Verdi;Jesi;0731 2\n"), "1/1/0") << logs;
    EXPECT_NE(logs.find("Righe del file con questo codice: 2 e 4"), logs.npos) << logs;
    // The first line was kept, and the one that contradicts it has left no trace on the card.
    EXPECT_EQ(find_record(DBCF::by_name("Vivaio Verdi"))[DBCF::CFte], "0731 1");
}

// The schools of a town are called alike in their first line.
TEST_F(Spreadsheets, without_codes_tell_cards_apart_by_the_second_line)
{
    const std::string titles = "Codice;Ragione sociale;Seconda riga;Località;Telefono\n";
    const std::string school = ";Istituto Comprensivo Statale;";
    ASSERT_EQ(take(DBCF::code, titles + "C00051" + school + "G. Marconi;Ancona;\n"), "1/0/0") << logs;
    // Name and town are those of C00051, but the second line names another school. Taking it for
    // the same would overwrite Marconi with Volta, so the line is refused and the log shows the
    // card that it resembles.
    EXPECT_EQ(take(DBCF::code, titles + "C" + school + "A. Volta;Ancona;071 1\n"), "0/1/0");
    EXPECT_NE(logs.find("Scheda: C00051 Istituto Comprensivo Statale G. Marconi"), logs.npos) << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00051"))[DBCF::CFDX], "G. Marconi");
    ASSERT_EQ(take(DBCF::code, titles + "C00052" + school + "A. Volta;Ancona;\n"), "1/0/0") << logs;
    // With both schools on cards of their own, the second line decides, whether in capitals or
    // not.
    EXPECT_EQ(take(DBCF::code, titles + "C" + school + "A. VOLTA;Ancona;071 1\n"), "1/0/0") << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00052"))[DBCF::CFte], "071 1");
}

// 00207110420 and 00185 were numbers to it.
TEST_F(Spreadsheets, get_back_the_zeros_of_their_numbers)
{
    install_field_checks();
    // The three stored texts are joined by blanks, so two blanks in a row mean that there is no
    // tax code. Zeros come back where that gives a right number: 207110420 becomes 00207110420.
    // 207110421 is wrong with its zeros too, and stays as typed, with a warning. 9100 becomes
    // 09100 beside its province but stays short without one, and nothing is filled up for Germany
    // or Switzerland.
    const struct {
        const char* titles;
        const char* line;
        const char* stored;  // VAT number, tax code, postcode
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Partita IVA;Codice fiscale;CAP", "207110420;207110420;185", "00207110420 00207110420 00185"},
        {"Partita IVA;CAP;Provincia", "2480360425;9100;CA", "02480360425  09100"},
        {"Partita IVA;CAP;Provincia", "02480360425;60121;AN", "02480360425  60121"},
        {"Partita IVA;CAP", "207110421;9100", "207110421  9100", "1/0/1"},  // no right number
        {"Codice ISO;Partita IVA;CAP", "DE;207110420;185", "207110420  185"},
        {"Nazione;CAP;Provincia", "Svizzera;6900;", "  6900"},
    };
    for (const auto& c : cases) {
        const std::string code = "C0007" + std::to_string(&c - cases);
        EXPECT_EQ(
            take(DBCF::code,
                std::string("Codice;Ragione sociale;") + c.titles + '\n' + code + ";Gamma;" + c.line + '\n'),
            c.outcome)
            << c.line << logs;
        const auto party = find_record(DBCF::by_code(code));
        EXPECT_EQ(party[DBCF::CFPI] + ' ' + party[DBCF::CFcf] + ' ' + party[DBCF::CFcp], c.stored) << c.line;
    }
    // The card has its full number already, and the list has the short one again. Only the
    // telephone may change, and the zeros must not go.
    EXPECT_EQ(take(DBCF::code, "Codice;Partita IVA;CAP;Telefono\nC00070;207110420;185;071 1\n"), "1/0/0")
        << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00070"))[DBCF::CFPI], "00207110420");
}

TEST_F(Spreadsheets, have_swiss_vat_numbers_as_they_are_written_there)
{
    const std::pair<const char*, const char*> cases[]
        = {{"CHE-107.787.577", "CHE107787577"}, {"CHE-116.281.710 MWST", "CHE116281710"}};
    // The counter is declared in the loop itself and gives the codes F00087 and F00088; it has to
    // be increased once in each round.
    for (int place = 87; const auto& [number, stored] : cases) {
        const std::string code = "F000" + std::to_string(place++);
        EXPECT_EQ(take(DBCF::code,
                      "Codice;Ragione sociale;Nazione;Partita IVA\n" + code + ";Firma " + code + ";Svizzera;"
                          + number + '\n'),
            "1/0/0")
            << logs;
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFPI], stored);
    }
}

TEST_F(Spreadsheets, may_say_that_somebody_has_no_code_for_electronic_invoices)
{
    // Zeros or X in place of a code say that there is none, and so does a single 0 to which a
    // spreadsheet has shortened them. Nothing is stored and nothing is said. M5UXCR1 isn't stored
    // either, but it looks like a real code, so it costs a warning.
    const std::pair<const char*, const char*> cases[]
        = {{"0000000", "1/0/0"}, {"XXXXXXX", "1/0/0"}, {"0", "1/0/0"}, {"M5UXCR1", "1/0/1"}};
    for (int number = 91; const auto& [code, outcome] : cases) {
        const std::string own = "C000" + std::to_string(number++);
        EXPECT_EQ(
            take(DBCF::code, "Codice;Ragione sociale;Codice destinatario\n" + own + ";Bar Po;" + code + '\n'),
            outcome)
            << code << logs;
        EXPECT_EQ(find_record(DBCF::by_code(own))[DBCF::CFuu], "") << code;
    }
}

TEST_F(Spreadsheets, have_long_names_that_go_on_in_the_second_line)
{
    const std::string name = "Azienda Ospedaliero-Universitaria delle Marche - Torrette";
    // A name that is too long is parted between two words and goes on in the second line, so
    // nothing is lost and nobody is warned. If the list has a second line of its own, that is
    // stored instead and the name is cut, with a warning. The first two rows are the same list:
    // compared with the parted name, the whole one must count as unchanged.
    const struct {
        std::string text;  // the titles, then the line
        const char* stored;
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Codice;Ragione sociale\nC00081;" + name,
            "Azienda Ospedaliero-Universitaria delle|Marche - Torrette"},
        {"Codice;Ragione sociale\nC00081;" + name,
            "Azienda Ospedaliero-Universitaria delle|Marche - Torrette", "0/0/0"},
        {"Codice;Ragione sociale\nC00081;Ospedale Torrette", "Ospedale Torrette|"},
        {"Codice;Ragione sociale;Seconda riga\nC00082;" + name + ";Farmacia",
            "Azienda Ospedaliero-Universitaria delle|Farmacia", "1/0/1"},
        {"Codice;Ragione sociale\nC00083;Studio Dentistico Dott.ssa Bianca D'Errico",
            "Studio Dentistico Dott.ssa Bianca|D'Errico"},
        {"Codice;Ragione sociale\nC00084;Società Vicentina Trasporti di Niccolò Dal Prà & C.",
            "Società Vicentina Trasporti di Niccolò|Dal Prà & C."},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBCF::code, c.text + '\n'), c.outcome) << c.text << logs;
        // The code stands behind the line of titles, so it is cut from the text there. The texts
        // must have one line break before the card and codes of six characters.
        const auto party = find_record(DBCF::by_code(c.text.substr(c.text.find('\n') + 1, 6)));
        EXPECT_EQ(party[DBCF::CFDE] + '|' + party[DBCF::CFDX], c.stored) << c.text;
    }
}

TEST_F(Spreadsheets, leave_no_end_of_a_former_name_to_whom_another_programs_code_names)
{
    // Imports the name under the other program's code and shows both lines of it, parted by a
    // stroke. The calls below build on each other: each finds the card as the former one has left
    // it.
    const auto take_name = [this](const std::string& name) {
        take(DBCF::code, "Codice cliente;Ragione sociale\n0971;" + name + '\n');
        const auto party = find_record(DBCF::by_other_code("0971"));
        return party[DBCF::CFDE] + '|' + party[DBCF::CFDX];
    };
    EXPECT_EQ(take_name("Trasporti Vicentini Pubblici Riuniti Valli S.p.A."),
        "Trasporti Vicentini Pubblici Riuniti|Valli S.p.A.");
    EXPECT_EQ(take_name("Trasporti Vicentini Pubblici Riuniti Monti S.r.l."),
        "Trasporti Vicentini Pubblici Riuniti|Monti S.r.l.");
    // The name is short now. "Monti S.r.l." in the second line was the end of the former name and
    // has to go with it.
    EXPECT_EQ(take_name("TVP S.p.A."), "TVP S.p.A.|");
    auto party = find_record(DBCF::by_other_code("0971"));
    // This second line was written by a person and is no end of a name. Neither a short name nor a
    // long one may replace it from here on.
    party.set(DBCF::CFDX, "Ufficio acquisti");
    ASSERT_GE(store_record(party), 0);
    EXPECT_EQ(take_name("Trasporti Pubblici"), "Trasporti Pubblici|Ufficio acquisti");
    // The second line is taken, so the long name can't go on there. It is cut after forty
    // characters, in the middle of a word.
    EXPECT_EQ(take_name("Trasporti Vicentini Pubblici Riuniti Valli S.p.A."),
        "Trasporti Vicentini Pubblici Riuniti Val|Ufficio acquisti");
}

TEST_F(Spreadsheets, have_long_descriptions_that_go_on_in_the_extended_one)
{
    const std::string wine = "Lambrusco Grasparossa Fattoria Zerbina 2017";
    // Works as with names: the end goes into the extended description and is replaced or removed
    // with the next import. That may happen only while the extended description is such an end.
    // "Secco" was given in a column of its own, so it stays when the description of W83 changes,
    // and where it comes together with a long description that one is cut, with a warning.
    const struct {
        std::string text;
        const char* stored;
        const char* outcome;
    } cases[] = {
        {"Codice;Descrizione\nW81;" + wine, "Lambrusco Grasparossa Fattoria Zerbina|2017", "1/0/0"},
        {"Codice;Descrizione\nW81;" + wine, "Lambrusco Grasparossa Fattoria Zerbina|2017", "0/0/0"},
        {"Codice;Descrizione\nW81;Lambrusco Grasparossa Fattoria Zerbina 2018",
            "Lambrusco Grasparossa Fattoria Zerbina|2018", "1/0/0"},
        {"Codice;Descrizione\nW81;Lambrusco Zerbina", "Lambrusco Zerbina|", "1/0/0"},
        {"Codice;Descrizione\nW84;Lambrusco di qualità però più caro perché già maturo",
            "Lambrusco di qualità però più caro|perché già maturo", "1/0/0"},
        {"Codice;Descrizione;Descrizione estesa\nW83;Lambrusco Grasparossa;Secco",
            "Lambrusco Grasparossa|Secco", "1/0/0"},
        {"Codice;Descrizione\nW83;Lambrusco Zerbina", "Lambrusco Zerbina|Secco", "1/0/0"},
        {"Codice;Descrizione;Descrizione estesa\nW82;" + wine + ";Secco",
            "Lambrusco Grasparossa Fattoria Zerbina 2|Secco", "1/0/1"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBMG::code, c.text + '\n'), c.outcome) << c.text << logs;
        const auto article = find_record(DBMG::by_code(c.text.substr(c.text.find('\n') + 1, 3)));
        EXPECT_EQ(article[DBMG::description] + '|' + article[DBMG::long_description], c.stored) << c.text;
    }
}

TEST_F(Spreadsheets, have_private_customers_by_their_surnames)
{
    const std::string titles = "Codice;Cognome;Nome\n";
    const auto name_of = [](const char* code) { return find_record(DBCF::by_code(code))[DBCF::CFDE]; };
    EXPECT_EQ(take(DBCF::code, titles + "C00084;D'Errico;Anna\n"), "1/0/0") << logs;
    EXPECT_EQ(name_of("C00084"), "D'Errico Anna");
    // The name is kept before the import, so the test doesn't depend on what the prepared customer
    // is called. Surname and first name make a name only for a card that has none.
    const std::string known = name_of("C00001");
    take(DBCF::code, titles + "C00001;Verdi;Anna\n");
    EXPECT_EQ(name_of("C00001"), known) << "he had his name";
    // Without a column for surnames Nome can only mean the whole name, which is how a bar comes to
    // have one.
    EXPECT_EQ(take(DBCF::code, "Codice cliente;Nome;Via\nC00086;Bar Sport;Via Po 1\n"), "1/0/0") << logs;
    EXPECT_EQ(name_of("C00086"), "Bar Sport");
}

TEST_F(Spreadsheets, have_provinces_by_their_letters_alone)
{
    const std::string titles = "Codice;Ragione sociale;Provincia\n";
    const auto province = [] { return find_record(DBCF::by_code("C00085"))[DBCF::CFpr]; };
    // The first two letters of Parma would be those of another province, so the word isn't
    // shortened. The field stays empty, with a warning, until the list has the letters themselves.
    EXPECT_EQ(take(DBCF::code, titles + "C00085;Forno Neri;Parma\n"), "1/0/1") << logs;
    EXPECT_EQ(province(), "") << "PA is Palermo";
    EXPECT_EQ(take(DBCF::code, titles + "C00085;Forno Neri;pr\n"), "1/0/0") << logs;
    EXPECT_EQ(province(), "PR");
}

// 00123 was exported, and a spreadsheet has made 123 of it.
TEST_F(Spreadsheets, whose_codes_have_lost_their_zeros_change_the_same_cards)
{
    // 0456 and 456 are both there from the start and differ only by the zero, so the later lists
    // can tell whether an exact code goes before one that has lost its zeros.
    ASSERT_EQ(
        take(DBMG::code, "Codice;Descrizione;Prezzo\n00123;Caffè;10\n0456;Tè;5\n456;Tè verde;6\n"), "3/0/0")
        << logs;
    // 123 exists only as 00123 and means that article. 456 exists as it is, so the 7 goes there
    // and 0456 keeps its 5,00.
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;Prezzo\n123;Caffè;12\n456;Tè verde;7\n"), "2/0/0") << logs;
    EXPECT_EQ(shown(find_record(DBMG::by_code("00123"))[DBMG::sale_price]), "12,00");
    EXPECT_EQ(shown(find_record(DBMG::by_code("0456"))[DBMG::sale_price]), "5,00");
    EXPECT_FALSE(has_record(DBMG::by_code("123")));
    // The description is another one, so this may be a new article whose code really is 123. It is
    // refused, and the log names the card that it was compared with.
    EXPECT_EQ(take(DBMG::code, "Codice;Descrizione;Prezzo\n123;Zucchero;2\n"), "0/1/0");
    EXPECT_NE(logs.find("Scheda: 00123 Caff"), logs.npos);
    EXPECT_EQ(take(DBMV::code, "Articolo;Quantità;Valore unitario\n123;5;3\n"), "1/0/0") << logs;
    // 789 could now be 0789 without its zero, or the barcode of OLIO, which it matches exactly.
    ASSERT_EQ(take(DBMG::code, "Codice;Descrizione;Codice a barre\n0789;Orzo;\nOLIO;Olio;789\n"), "2/0/0")
        << logs;
    // The exact barcode has to win. The next line shows that it did: OLIO is refused a first stock
    // because it already has these five pieces.
    EXPECT_EQ(take(DBMV::code, "Articolo;Quantità;Valore unitario\n789;5;3\n"), "1/0/0") << logs;
    EXPECT_EQ(take(DBMV::code, "Articolo;Quantità;Valore unitario\nOLIO;5;3\n"), "0/1/0") << "it has them";
}

// CO is the group of CONS, and comes before it.
TEST_F(Spreadsheets, with_categories_say_which_group_is_missing)
{
    const std::string titles = "Codice;Descrizione\n";
    // The code says which group a category belongs to. QZ doesn't exist, so the line is refused
    // and the log names what is missing. With both in one list the group comes first and both are
    // accepted.
    EXPECT_EQ(take(TBCT::code, titles + "QZNS;Consumo\n"), "0/1/0");
    EXPECT_NE(logs.find("Manca: QZ"), logs.npos) << logs;
    EXPECT_EQ(take(TBCT::code, titles + "QZ;Consumo\nQZNS;Guanti\n"), "2/0/0") << logs;

    // Without its zeros it is in no group.
    ASSERT_EQ(take(TBCT::code, titles + "01;Abiti\n0101;Scarpe\n"), "2/0/0") << logs;
    // With the description of 0101 this is that category and no change. With another description
    // it is refused below, since 101 as a new code would belong to no group.
    EXPECT_EQ(take(TBCT::code, titles + "101;Scarpe\n"), "0/0/0") << logs;
    EXPECT_EQ(take(TBCT::code, titles + "101;Stivali\n"), "0/1/0") << logs;
    EXPECT_NE(logs.find("Scheda: 0101 Scarpe"), logs.npos) << logs;
}

// They differ in their last figures.
TEST_F(Spreadsheets, have_long_numbers_of_documents_by_their_ends)
{
    // Both numbers are too long and would be the same if they were cut at their ends. They are
    // shortened from the front, so 2025/0007782 is kept as 25/0007782, with a warning for each.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente/fornitore;Causale;Documento n.;Data documento;Totale\n"
                  "C00003;FV;2025/0007781;15/01/2026;100\nC00003;FV;2025/0007782;15/01/2026;200\n"),
        "2/0/2")
        << logs;
    EXPECT_EQ(shown(find_record(DBPA::by_document("C00003", "26", "25/0007782"))[DBPA::total]), "200,00");
}

// Payments look for an open item by the year of its document.
TEST_F(Spreadsheets, have_open_items_of_the_year_of_their_document)
{
    // The day of the document goes before the column for the year: 28/12/2025 is stored under 25
    // although the list says 2026. Only without a day does the year count, in two figures or four,
    // and then the missing date is worth a warning.
    const struct {
        const char* date;
        const char* year;
        const char* stored;
    } cases[] = {{"", "2026", "26"}, {"", "26", "26"}, {"10/01/2026", "2026", "26"},
        {"28/12/2025", "2026", "25"}, {"28/12/2025", "26", "25"}};
    for (const auto& c : cases) {
        const std::string document = "Y" + std::to_string(&c - cases);
        const std::string list
            = "Cliente/fornitore;Causale;Documento n.;Data documento;Anno;Totale\nC00003;FV;" + document + ';'
            + c.date + ';' + c.year + ";100\n";
        EXPECT_EQ(take(DBPA::code, list), *c.date ? "1/0/0" : "1/0/1") << logs;
        EXPECT_EQ(take(DBPA::code, list), "0/0/0") << logs;
        EXPECT_TRUE(has_record(DBPA::by_document("C00003", c.stored, document))) << c.date << ' ' << c.year;
    }
}

TEST_F(Spreadsheets, have_vat_codes_as_percentages)
{
    // The table of VAT codes is searched for the number that is meant, so the sign, the blanks and
    // the empty decimals fall away. For 22,5 there is no code, and the field must stay empty
    // rather than become 22.
    const std::pair<const char*, const char*> cases[]
        = {{"22%", "22"}, {"10,00%", "10"}, {" 4 % ", "4"}, {"22", "22"}, {"22.0", "22"}, {"22,5%", ""}};
    for (int number = 0; const auto& [typed, stored] : cases) {
        const std::string code = 'Q' + std::to_string(++number);
        // The counts aren't compared, because the last row is not accepted like the others. What
        // is stored tells enough.
        take(DBMG::code, "Codice;Descrizione;IVA\n" + code + ";Vite;" + typed + '\n');
        EXPECT_EQ(find_record(DBMG::by_code(code))[DBMG::vat_code], stored) << typed << logs;
    }
}

TEST_F(Spreadsheets, have_discounts_by_their_codes_or_as_they_are)
{
    // The code K now stands for 10+7. The list may name it by its code, by the same discount or by
    // that with blanks and a sign, and the card has K in each of these cases.
    ASSERT_GT(store_record(Record<TBSC::Stored>().set(TBSC::SCCD, "K").set(TBSC::SCSC, "10+7"), 0), 0);
    const std::string list = "Codice;Ragione sociale;Sconto\n";
    for (const char* const typed : {"k", "10+7", "10 + 7%", ""}) {
        EXPECT_EQ(take(DBCF::code, list + "C00080;Alfa;" + typed + "\n"), "1/0/0") << typed << logs;
        EXPECT_EQ(find_record(DBCF::by_code("C00080"))[DBCF::discount_code], *typed ? "K" : "") << typed;
        // The card is removed again so that the next spelling meets a new one. Left there, K would
        // be stored already and the import would count as 0/0/0.
        ASSERT_EQ(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code("C00080")).id), 0);
    }
    // No entry of the table has 31, and the import makes none by itself. The log has to say where
    // a person can add it.
    EXPECT_EQ(take(DBCF::code, list + "C00080;Alfa;31\n"), "0/1/0");
    EXPECT_NE(logs.find("Vendite > Tabelle > Sconti"), logs.npos) << logs;
    // A discount of nothing needs no entry.
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale;Sconto %\nC00080;Alfa;0,00\n"), "1/0/0") << logs;
}

TEST_F(Spreadsheets, have_currencies_by_their_signs)
{
    // Known currencies are found by their international code, by their sign, by name or by the
    // short code that is stored. An unknown one leaves the field empty.
    const std::pair<const char*, const char*> cases[] = {
        {"USD", "US"}, {"gbp ", "GB"}, {"US", "US"}, {"$", "US"}, {"€", "EU"}, {"Euro", "EU"}, {"XYZ", ""}};
    for (int number = 80; const auto& [typed, stored] : cases) {
        const std::string code = "C000" + std::to_string(++number);
        take(DBCF::code, "Codice;Ragione sociale;Valuta\n" + code + ";Importer " + code + ';' + typed + '\n');
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFva], stored) << typed << logs;
    }
    auto dollar = find_record(TBVA::by_code("US"));
    // Now the table itself has a sign for the dollar, which must lead to the same entry as the
    // built-in knowledge did before.
    dollar.set(TBVA::symbol, "$");
    ASSERT_GE(store_record(static_cast<const Filed<TBVA::Stored>&>(dollar)), 0);
    take(DBCF::code, "Codice;Ragione sociale;Valuta\nC00090;Importer;$\n");
    EXPECT_EQ(find_record(DBCF::by_code("C00090"))[DBCF::CFva], "US") << "the firm's own sign" << logs;
}

// Their form has fields of its own for regular distances and for what each instalment is worth.
TEST_F(Spreadsheets, have_payment_terms_with_their_days_and_shares)
{
    struct Case {
        const char* columns;
        const char* cells;
        const char* counts;
        std::vector<int> stored;  // kind, instalments, calculation, days
    };
    const char* const all = "Pagamento;Numero di rate;Rate;Calcolo delle rate;Rata 1;Rata 2;Rata 3";
    // The rows are steps on one card, BBFM, so their order matters: each names some columns and
    // expects the rest as the row before has left it. A 60 for the first instalment alone changes
    // only that number, and an empty cell changes nothing. Turning from 2 to 1 and back leaves the
    // three distances where they are.
    const Case cases[] = {
        {all, "6;2;1;1;45;30;", "1/0/0", {1, 2, 1, 45, 30, 0}},
        {all, "6;2;1;1;45;30;", "0/0/0", {1, 2, 1, 45, 30, 0}},
        {"Rata 1", "60", "1/0/0", {1, 2, 1, 60, 30, 0}},
        {"Rata 1", "", "0/0/0", {1, 2, 1, 60, 30, 0}},
        {"Calcolo delle rate", "5", "1/0/0", {1, 2, 5, 60, 30, 0}},
        {all, "6;3;2;1;10;20;40", "1/0/0", {2, 3, 1, 10, 20, 40}},
        {"Rate", "1", "1/0/0", {1, 3, 1, 10, 20, 40}},
        {"Rate", "2", "1/0/0", {2, 3, 1, 10, 20, 40}},
    };
    for (const auto& [columns, cells, counts, stored] : cases) {
        const std::string list
            = std::string("Codice;Descrizione;") + columns + "\nBBFM;Bonifico;" + cells + '\n';
        EXPECT_EQ(take(TBPG::code, list), counts) << list << logs;
        const auto terms = find_record(TBPG::by_code("BBFM"));
        EXPECT_EQ((std::vector<int> {terms[TBPG::CPTI], terms[TBPG::CPnr], terms[TBPG::CPca],
                      terms[TBPG::CPI1], terms[TBPG::CPI2], terms[TBPG::CPI3]}),
            stored)
            << list << logs;
    }
}

TEST_F(Spreadsheets, have_new_payment_terms_by_their_days_alone)
{
    struct Case {
        const char* columns;
        const char* cells;
        std::vector<int> stored;  // kind, instalments, days
    };
    // Without a column for the kind or the number, the days tell both. One number of days is one
    // instalment; 30, 30 and 40 are uneven distances and need the kind 2 with each of them stored.
    // Twelve instalments after 60 days and then every 30 are regular, so two numbers are enough
    // for them.
    const Case cases[] = {
        {"Rata 1", "30", {1, 1, 30, 0, 0}},
        {"Rata 1;Rata 2;Rata 3", "30;30;40", {2, 3, 30, 30, 40}},
        {"Numero di rate;Rata 1;Rata 2;Rata 3", "3;0;30;30", {1, 3, 0, 30, 0}},
        {"Numero di rate;Rata 1;Rata 2;Rate", "12;60;30;", {1, 12, 60, 30, 0}},
        {"Numero di rate;Giorni prima rata;Giorni tra le rate", "3;60;30", {1, 3, 60, 30, 0}},
        {"Numero di rate;Giorni prima rata;Giorni tra le rate", "1;0;30", {1, 1, 0, 30, 0}},
    };
    // The letter counts up with the rows, so the terms are called NA, NB and so on and each row
    // meets a new card.
    for (char letter = 'A'; const auto& [columns, cells, stored] : cases) {
        const std::string code {'N', letter++};
        const std::string list
            = std::string("Codice;Descrizione;") + columns + '\n' + code + ";Bonifico;" + cells + '\n';
        EXPECT_EQ(take(TBPG::code, list), "1/0/0") << list << logs;
        const auto terms = find_record(TBPG::by_code(code));
        EXPECT_EQ((std::vector<int> {terms[TBPG::CPTI], terms[TBPG::CPnr], terms[TBPG::CPI1],
                      terms[TBPG::CPI2], terms[TBPG::CPI3]}),
            stored)
            << list << logs;
    }
}

// As the preset ones have them, which somebody has made by hand.
TEST_F(Spreadsheets, have_new_payment_terms_by_what_they_are_called)
{
    constexpr int month_end = lcpg::month_end, invoice_day = lcpg::invoice_day;
    // Days in a name count from the invoice, while the card stores distances: 30/60/90 becomes 30
    // and 30 with three regular instalments, and 30/60/120 becomes 30, 30 and 60 of the uneven
    // kind. If the name has something that isn't understood, like "+ 10" or "escluso agosto", no
    // days are taken from it and there is a warning. Filled columns go before the name, so "30/60
    // gg FM" with one instalment has one.
    const struct {
        const char* columns;
        const char* cells;
        std::vector<int> stored;  // day, kind, instalments, days
        const char* outcome = "1/0/0";
    } cases[] = {
        {"", "RiBa 30/60/90 gg fine mese", {month_end, 1, 3, 30, 30, 0}},
        {"", "60gg FM Ri.Ba. s.b.f.", {month_end, 1, 1, 60, 0, 0}},
        {"", "RB 60-90 d.f.f.m.", {month_end, 1, 2, 60, 30, 0}},
        {"", "Bonifico 45 gg data fattura", {invoice_day, 1, 1, 45, 0, 0}},
        {"", "Bonifico 30, 60, 120 giorni", {invoice_day, 2, 3, 30, 30, 60}},
        {"", "Bonifico a vista fattura", {invoice_day, 1, 1, 0, 0, 0}},
        {"", "Bonifico fine mese", {month_end, 1, 1, 0, 0, 0}},
        {"", "BB 30 GG DF FM", {month_end, 1, 1, 30, 0, 0}},
        {"", "RICEVUTA BANCARIA 30/60 GG DATA FATTURA FINE MESE", {month_end, 1, 2, 30, 30, 0},
            "1/0/1"},  // cut
        {"", "Contanti", {invoice_day, 1, 0, 0, 0, 0}},
        {"", "Bonifico", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "Bonifico 10", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "RiBa 60 gg fine mese + 10", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "3 RiBa 30/60/90 gg", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "RiBa 45/75 gg", {invoice_day, 1, 2, 45, 30, 0}},
        {"", "RiBa 60 gg FM 75", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "RiBa 30 gg escluso agosto", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {"", "Bonifico 30% subito, 60 gg", {invoice_day, 1, 0, 0, 0, 0}, "1/0/1"},
        {";N. rate;Giorni prima rata", "RiBa 30/60 gg FM;2;30", {month_end, 1, 2, 30, 30, 0}},
        {";N. rate;Giorni prima rata", "RiBa 30/60 gg FM;1;30", {month_end, 1, 1, 30, 0, 0}},
        {";N. rate;Giorni prima rata", "RiBa;2;30", {invoice_day, 1, 2, 30, 0, 0}, "1/0/1"},
        {";N. rate;Giorni prima rata", "RiBa 60 gg FM + 10;1;60", {invoice_day, 1, 1, 60, 0, 0}, "1/0/1"},
        {";Rata 1;Rata 2;Rata 3", "RiBa FM;30;60;90", {month_end, 1, 3, 30, 30, 0}},
        {";Rata 1;Rata 2", "RiBa 60 gg;0;0", {invoice_day, 1, 1, 60, 0, 0}},
        {";Giorno", "RiBa 30 gg FM;Data della fattura", {invoice_day, 1, 1, 30, 0, 0}},
        {";N. rate;Rata 1;Rata 2;Rata 3", "RiBa;3;30;60;90", {invoice_day, 1, 3, 30, 30, 0}},
        {";N. rate;Rata 1;Rata 2;Rata 3", "RiBa;2;60;90;", {invoice_day, 1, 2, 60, 30, 0}},
        {";Rata 1;Rata 2;Rata 3", "RiBa;30;60;120", {invoice_day, 2, 3, 30, 30, 60}},
        {";Giorni prima rata;Giorni tra le rate", "RiBa;30;60", {invoice_day, 1, 2, 30, 60, 0}},
        {";Rata 1;Rata 2;Rata 3", "RiBa 30/60/120;30;60;120", {invoice_day, 2, 3, 30, 30, 60}},
    };
    for (int number = 0; const auto& [columns, cells, stored, outcome] : cases) {
        const std::string code = "D" + std::to_string(++number);
        // The extra titles begin with their own semicolon, because they are put directly behind
        // Descrizione; a row without extra columns leaves them empty.
        const std::string list
            = std::string("Codice;Descrizione") + columns + '\n' + code + ';' + cells + '\n';
        EXPECT_EQ(take(TBPG::code, list), outcome) << list << logs;
        // The same list comes a second time before the card is read. Days that were derived from
        // the name must not be derived or added once more.
        take(TBPG::code, list);
        const auto terms = find_record(TBPG::by_code(code));
        EXPECT_EQ((std::vector<int> {terms[TBPG::CPTG], terms[TBPG::CPTI], terms[TBPG::CPnr],
                      terms[TBPG::CPI1], terms[TBPG::CPI2], terms[TBPG::CPI3]}),
            stored)
            << list << logs;
    }
}

TEST_F(Spreadsheets, correct_the_days_of_payment_terms)
{
    // The text ends in the middle of the description, so that the lines below can go on with
    // different names for the same card. The five semicolons behind them are empty cells for the
    // discount, the number of instalments, two distances and the day.
    const std::string list = "Codice;Descrizione;Sconto;N. rate;Rata 1;Rata 2;Giorno\nD1;Bonifico";
    const auto card = [] { return find_record(TBPG::by_code("D1")); };
    for (const char* const outcome : {"1/0/1", "0/0/1"})
        EXPECT_EQ(take(TBPG::code, "Codice;Descrizione;Sconto\nD1;Bonifico;2\n"), outcome) << logs;
    EXPECT_EQ(take(TBPG::code, list + " 60/90 gg FM;;;;;\n"), "1/0/0") << logs;
    EXPECT_TRUE(card().blank(TBPG::CPSC)) << "as the list has it now";
    EXPECT_EQ(take(TBPG::code, list + " 60/90 gg FM;;;;;\n"), "0/0/0") << logs;
    EXPECT_EQ(card()[TBPG::CPI1], 60);
    // This changes the card as somebody at the desk would, behind the back of the list.
    EXPECT_TRUE(change_card<TBPG::Stored>(card().id, [](auto& terms) {
        terms.set(TBPG::CPI1, 75);
        return 0;
    }).ok());
    // The name in the list is the one that the card has, so it is no reason to set the days again.
    // Otherwise each import would undo what was chosen by hand.
    EXPECT_EQ(take(TBPG::code, list + " 60/90 gg FM;;;;;\n"), "0/0/0") << "somebody has chosen them" << logs;
    // With a new name the days follow it again: one instalment after 30 days, counted from the day
    // of the invoice and no longer from the end of the month.
    EXPECT_EQ(take(TBPG::code, list + " 30 gg;;;;;\n"), "1/0/0") << logs;
    EXPECT_EQ((std::vector<int> {card()[TBPG::CPTG], card()[TBPG::CPnr], card()[TBPG::CPI1]}),
        (std::vector<int> {lcpg::invoice_day, 1, 30}));
    // The new name is taken, but its "+ 10" isn't understood. The 30 days stay, with a warning
    // once; the second time the name is known and nothing is said.
    EXPECT_EQ(take(TBPG::code, list + " 60 gg + 10;;;;;\n"), "1/0/1") << logs;
    EXPECT_EQ(take(TBPG::code, list + " 60 gg + 10;;;;;\n"), "0/0/0") << "as he has left them" << logs;
    EXPECT_EQ(card()[TBPG::CPI1], 30);
    for (const char* const outcome : {"1/0/0", "0/0/0"})
        EXPECT_EQ(take(TBPG::code, "Codice;Descrizione\nD2;Contanti\n"), outcome) << logs;
}

TEST_F(Spreadsheets, have_payment_terms_that_were_typed_below_exported_ones)
{
    std::string titles, cells;
    for (const IndexColumn& column : all_text_fields(*getnamedarchinfo(TBPG::code))) {
        titles += column.title + ';';
        cells += ';';
    }
    // The first semicolon of the empty cells is left out because the line already has one between
    // code and description. So it has as many cells as there are titles, provided that code and
    // description are the first two fields.
    EXPECT_EQ(take(TBPG::code, titles + "\nD1;RiBa 30/60 gg FM" + cells.substr(1) + '\n'), "1/0/0") << logs;
    const auto terms = find_record(TBPG::by_code("D1"));
    // Columns for kind, day and number are all there, but empty. They must not keep the name from
    // being read, so the card has bank receipts at the end of the month, two instalments and 30
    // days.
    EXPECT_EQ((std::vector<int> {terms[TBPG::CPtp], terms[TBPG::CPTG], terms[TBPG::CPnr], terms[TBPG::CPI1]}),
        (std::vector<int> {static_cast<int>(rules::PaymentKind::bank_receipt), lcpg::month_end, 2, 30}));
}

TEST_F(Spreadsheets, name_price_lists_by_number_or_name)
{
    // Two lists are called Mense, which is why that name is refused below, and one has a name that
    // begins with a number, which must not be read as list 2026.
    ASSERT_EQ(take(DBLI::code, "Numero;Descrizione\n7;Bar\n8;Mense\n9;Mense\n10;2026 Bar\n"), "4/0/0")
        << logs;
    const std::string titles = "Codice;Ragione sociale;Listino\n";
    EXPECT_EQ(take(DBCF::code,
                  titles
                      + "C00051;Caffè Uno;bar\nC00052;Caffè Due;8\nC00053;Caffè Tre;Mense\n"
                        "C00054;Caffè Quattro;2026 Bar\n"),
        "3/1/0")
        << logs;
    EXPECT_NE(logs.find("numero del listino"), logs.npos) << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00051"))[DBCF::CFli], 7);
    EXPECT_EQ(find_record(DBCF::by_code("C00052"))[DBCF::CFli], 8);
    EXPECT_EQ(find_record(DBCF::by_code("C00054"))[DBCF::CFli], 10);
    // In prices, too, the list may be named instead of numbered.
    EXPECT_EQ(take(DBLP::code, "Listino;Articolo;Prezzo\nBar;MAC;80\n"), "1/0/0") << logs;
}

// In a list of prices each is for the unit beside it.
TEST_F(Spreadsheets, may_have_prices_for_a_pack)
{
    ASSERT_EQ(take(DBMG::code,
                  "Codice;Descrizione;Unità di misura;Seconda unità;Che contiene\nMG1;Mangime;KG;SC;20\n"),
        "1/0/0")
        << logs;
    // 63 for a sack of 20 kilos is 3,15 for one. The rows work on the same price one after the
    // other, so 63 for a kilo changes it once and the same price without a unit, or with Kg., no
    // longer does. CF is none of the article's units and is refused without touching the price.
    const struct {
        const char* unit;
        const char* outcome;
        const char* price;
    } cases[] = {{"sc", "1/0/0", "3,15"}, {"KG", "1/0/0", "63,00"}, {"", "0/0/0", "63,00"},
        {"Kg.", "0/0/0", "63,00"}, {"CF", "0/1/0", "63,00"}};
    for (const auto& c : cases) {
        EXPECT_EQ(
            take(DBLP::code, std::string("Listino;Codice;UM;Prezzo\n1;MG1;") + c.unit + ";63\n"), c.outcome)
            << c.unit << logs;
        const auto price = find_record(DBLP::by_list(1, find_record(DBMG::by_code("MG1")).id));
        EXPECT_EQ(shown(price[DBLP::price]), c.price) << c.unit;
    }
}

TEST_F(Spreadsheets, name_payment_terms_by_their_description)
{
    const std::string whole = "RICEVUTA BANCARIA 30/60 GG DATA FATTURA FINE MESE";  // which is cut
    // D2 is stored with a shortened description, hence the one warning, and D3 and D4 are called
    // the same on purpose.
    ASSERT_EQ(take(TBPG::code,
                  "Codice;Descrizione\nD1;Bonifico 30 gg\nD2;" + whole + "\nD3;RiBa 60 gg\nD4;RiBa 60 gg\n"),
        "4/0/1")
        << logs;
    // The customer's list has the whole description, and the stored one has been cut. The
    // comparison has to allow for that, or nobody with long terms would find them.
    EXPECT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale;Pagamento\nC00051;Caffè Uno;BONIFICO 30 GG\nC00052;Caffè Due;"
                      + whole + "\nC00053;Caffè Tre;RiBa 60 gg\n"),
        "2/1/0")
        << "two are called RiBa 60 gg" << logs;
    EXPECT_EQ(find_record(DBCF::by_code("C00051"))[DBCF::payment], "D1");
    EXPECT_EQ(find_record(DBCF::by_code("C00052"))[DBCF::payment], "D2");
}

// Without it customers' invoices have no bank receipts.
TEST_F(Spreadsheets, have_payment_terms_that_say_how_they_are_paid)
{
    // The words in the description or in the column for the kind have to lead to one way of
    // payment. Where they name two, or one that doesn't say how, nothing is stored and there is a
    // warning. A short code like RB or BB in the column is understood too.
    const struct {
        const char* description;
        const char* kind;
        rules::PaymentKind stored;
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Ric. bancaria 30 gg", "", rules::PaymentKind::bank_receipt},
        {"30/60 gg Ri.Ba. f.m.", "", rules::PaymentKind::bank_receipt},
        {"Bonifico per IBAN", "", rules::PaymentKind::transfer},
        {"A 30 giorni", "RB", rules::PaymentKind::bank_receipt},
        {"A 30 giorni", "Tratta", rules::PaymentKind::draft},
        {"Bonifico o RiBa", "", rules::PaymentKind::none, "1/0/1"},
        {"Rimessa diretta", "Rimessa diretta", rules::PaymentKind::none, "1/0/1"},
        {"Bonifico 45 gg", "BB", rules::PaymentKind::transfer},
        {"SDD 30 gg", "SDD", rules::PaymentKind::direct_debit},
    };
    for (const auto& c : cases) {
        const std::string code = "K" + std::to_string(&c - cases);
        const std::string text = "Codice;Descrizione;Tipo;Numero rate;Giorni prima rata\n" + code + ';'
            + c.description + ';' + c.kind + ";1;30\n";
        EXPECT_EQ(take(TBPG::code, text), c.outcome) << text << logs;
        EXPECT_EQ(find_record(TBPG::by_code(code))[TBPG::CPtp], static_cast<int>(c.stored)) << text;
        // Terms without a way of payment are warned about with each import as long as nobody has
        // chosen one, although nothing on the card changes.
        const bool is_unknown = c.stored == rules::PaymentKind::none;
        EXPECT_EQ(take(TBPG::code, text), is_unknown ? "0/0/1" : "0/0/0") << text << logs;
        // Only the unclear ones get a kind here, as if a person had chosen it at the desk. The
        // others are stored again unchanged. After that the same list has to be silent for all of
        // them: the choice stands and needs no more reminding.
        const Result chosen
            = change_card<TBPG::Stored>(find_record(TBPG::by_code(code)).id, [&](auto& terms) {
                  if (is_unknown)
                      terms.set(TBPG::CPtp, static_cast<int>(rules::PaymentKind::cash));
                  return 0;
              });
        EXPECT_TRUE(chosen.ok());
        EXPECT_EQ(take(TBPG::code, text), "0/0/0") << "somebody has chosen it" << text << logs;
    }
    // The titles have the names of the fields before them, as in a list that was exported from
    // here. K0 has its kind already; "Rimessa" says nothing that could replace it, so there is a
    // warning and no change.
    EXPECT_EQ(take(TBPG::code, "CPCD \\ Codice;CPtp \\ Pagamento\nK0;Rimessa\n"), "0/0/1")
        << "typed into a list from here, and not taken" << logs;
}

// Whoever has changed an address keeps all numbers that the spreadsheet has shortened.
TEST_F(Spreadsheets, leave_stored_texts_their_zeros)
{
    const std::string of_party = "Codice;Ragione sociale;Telefono;Conto corrente;E-mail\nC00061;Forno Neri;";
    // The full numbers are stored first. All lists after this have them without the zeros in
    // front, as a spreadsheet saves them.
    ASSERT_EQ(take(DBCF::code, of_party + "0712071234;000012345678;\n"), "1/0/0") << logs;
    EXPECT_EQ(take(DBCF::code, of_party + "712071234;12345678;\n"), "0/0/0") << logs;
    // The address makes this card a changed one. The danger is in what comes with it: the short
    // telephone and account would be written too if the whole line were simply stored.
    EXPECT_EQ(take(DBCF::code, of_party + "712071234;12345678;neri@forno.example\n"), "1/0/0") << logs;
    const auto party = [] { return find_record(DBCF::by_code("C00061")); };
    EXPECT_EQ(party()[DBCF::CFte] + ' ' + party()[DBCF::CFCC] + ' ' + party()[DBCF::CFEM],
        "0712071234 000012345678 neri@forno.example");
    // The last figure differs, so this is no shortened form of the stored number, and it is taken
    // as it stands.
    EXPECT_EQ(take(DBCF::code, of_party + "712071235;12345678;neri@forno.example\n"), "1/0/0") << logs;
    EXPECT_EQ(party()[DBCF::CFte], "712071235") << "another number";
    const std::string of_article = "Codice;Descrizione;Codice a barre;Codice alternativo\nB1;Vite;";
    ASSERT_EQ(take(DBMG::code, of_article + "012345678905;004512\n"), "1/0/0") << logs;
    EXPECT_EQ(take(DBMG::code, of_article + "12345678905;4512\n"), "0/0/0") << logs;
}

TEST_F(Spreadsheets, leave_stored_texts_the_digits_that_they_show_shortened)
{
    const std::string titles = "Codice;Descrizione;Codice a barre;Prezzo\n";
    ASSERT_EQ(take(DBMG::code, titles + "B2;Vite;8001234567903;22,50\n"), "1/0/0") << logs;
    // The stored barcode is 8,001234567903 times ten to the twelfth. A cell fits if it is that
    // number rounded to the decimals that it shows: 8,00123 does, and so does 8,0012346, where the
    // last figure is rounded up. 8,00124 or another power doesn't and is refused. The new price
    // counts as a change in the first row only, so the two others that fit give 0/0/0.
    const struct {
        const char* barcode;
        const char* outcome;
    } cases[] = {{"8,00123E+12", "1/0/0"}, {"8,0012346E+12", "0/0/0"}, {"8E+12", "0/0/0"},
        {"8,00124E+12", "0/1/0"}, {"8,00123E+11", "0/1/0"}};
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBMG::code, titles + "B2;Vite;" + c.barcode + ";23,75\n"), c.outcome)
            << c.barcode << logs;
        const auto article = find_record(DBMG::by_code("B2"));
        EXPECT_EQ(article[DBMG::barcode], "8001234567903") << c.barcode;
        EXPECT_EQ(article[DBMG::sale_price].euro.at(2).text(), "23,75") << c.barcode;
    }
}

// The code was a number to it, too.
TEST_F(Spreadsheets, leave_stored_barcodes_whole_though_the_code_has_lost_its_zeros)
{
    const std::string titles = "Codice;Descrizione;Codice a barre;Prezzo\n";
    ASSERT_EQ(take(DBMG::code, titles + "00123;Vite;8001234567903;22,50\n"), "1/0/0") << logs;
    // Two things have to be restored at once: 123 is 00123, and only after that card is found can
    // the shortened barcode be compared with the whole one.
    EXPECT_EQ(take(DBMG::code, titles + "123;Vite;8,00123E+12;23,75\n"), "1/0/0") << logs;
    const auto article = find_record(DBMG::by_code("00123"));
    EXPECT_EQ(article[DBMG::barcode] + ' ' + shown(article[DBMG::sale_price]), "8001234567903 23,75");
    EXPECT_EQ(take(DBMG::code, titles + "123;Dado;8,00123E+12;23,75\n"), "0/1/0") << "another article";
}

// An exported list has the supplier's place as a number, which the form may write in another way.
TEST_F(Spreadsheets, that_come_again_change_no_article)
{
    const std::string titles = "Codice;Descrizione;Prezzo;Fornitore attuale\n";
    // The article is made without the import, so its field for the supplier is as a new record
    // leaves it. The first list may still change the card, also by the price, but the second must
    // find nothing that differs in form alone.
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "B3").set(DBMG::description, "Vite").set(DBMG::kind, DBMG::normal);
    ASSERT_GT(add_card(article), 0);
    EXPECT_EQ(take(DBMG::code, titles + "B3;Vite;10;0\n"), "1/0/0") << logs;
    EXPECT_EQ(take(DBMG::code, titles + "B3;Vite;10;0\n"), "0/0/0") << logs;
}

TEST_F(Spreadsheets, have_what_a_card_proposes_in_lines_typed_below_an_exported_list)
{
    const archinfo& articles = *getnamedarchinfo(DBMG::code);
    const TextFields fields = all_text_fields(articles);
    // A line with a cell for each field of the archive, of which only code and description are
    // filled, as when somebody types an article below an exported list. The order of the cells is
    // that of the fields, which names_line gets as well for the titles.
    std::string line;
    for (const IndexColumn& field : fields)
        line += (field.item.id == DBMG::MGCD.id                 ? "B2"
                        : field.item.id == DBMG::description.id ? "Bicchieri"
                                                                : "")
            + std::string(";");
    EXPECT_EQ(take(DBMG::code, names_line(articles, fields, ';') + '\n' + line + '\n'), "1/0/0") << logs;
    // The cell for VAT is there and empty, and the article has to get the code that a new card
    // proposes.
    EXPECT_EQ(find_record(DBMG::by_code("B2"))[DBMG::vat_code], "22");
}

// The card has it in parts, and a bank of its own.
TEST_F(Spreadsheets, have_accounts_as_an_iban)
{
    const std::string titles = "Codice;Ragione sociale;Città;Prov.;P.IVA;IBAN\n";
    EXPECT_EQ(
        take(DBCF::code, titles + "F00071;Ricambi;Modena;MO;;IT60 X054 2811 1010 0000 0123 456\n"), "1/0/0")
        << logs;
    const auto party = find_record(DBCF::by_code("F00071"));
    EXPECT_EQ(party[DBCF::CFlo] + party[DBCF::CFpr], "ModenaMO");
    // An Italian IBAN has its parts at fixed places: behind the country come two check digits, one
    // letter, five figures each for bank and branch, and twelve for the account. The blanks in the
    // list don't count.
    EXPECT_EQ(party[DBCF::CFIC] + party[DBCF::CFII] + party[DBCF::CFCC], "60X000000123456");
    // The ten figures in the middle aren't stored with the party but lead to a record of the bank,
    // to which the party's card refers.
    const auto bank = find_record(DBBA::by_code(party[DBCF::CFCB]));
    EXPECT_EQ(bank[DBBA::BAAB] + bank[DBBA::BACA], "0542811101");
    EXPECT_EQ(take(DBCF::code, titles + "F00072;Altri;Modena;MO;;IT60X0542811101000000123456\n"), "1/0/0")
        << logs;
    // The second supplier has the same bank, and no second record may be made for it.
    EXPECT_EQ(find_record(DBCF::by_code("F00072"))[DBCF::CFCB], party[DBCF::CFCB]);
    // The first of these has a changed last figure that no longer agrees with its check digits,
    // the second is of another country and has no such parts. The suppliers come in with a
    // warning, and no part of the account is stored.
    for (const auto& [code, account] :
        {std::pair("F00073", "IT60X0542811101000000123457"), std::pair("F00074", "DE89370400440532013000")}) {
        EXPECT_EQ(take(DBCF::code, titles + code + ";Terzi;Modena;MO;;" + account + '\n'), "1/0/1") << logs;
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFCC], "") << account;
    }
}

// "Fornitore" and "Cliente" may stand over names or over codes.
TEST_F(Spreadsheets, of_suppliers_or_customers_alone_bring_them_as_such)
{
    // Agrees to nothing but the question whether only some of the columns are to be imported, so
    // the lists pass that one and a no stands for whatever else is asked.
    decides
        = [](std::string_view question) { return question.find("Vuoi importare soltanto") != question.npos; };
    ASSERT_EQ(take(DBCF::code,
                  "Codice;Ragione sociale;Partita IVA\nF00061;Grossista Due;00217110428\nC00062;Bar Blu;\n"),
        "2/0/0")
        << logs;
    // The title that names the parties also tells the kind of a new card, F or C. "Nostro codice
    // fornitore" is our number with them and says the opposite: who has given us a supplier's
    // number is a customer. A cell that looks like a code is one: c00062 finds the card, and
    // C00999, which doesn't exist, is refused instead of becoming a name.
    const struct {
        const char* text;
        const char* outcome;
        const char* name;
        const char* code;  // or its letter, if he is new
    } cases[] = {
        {"Fornitore;Partita IVA;Telefono\nGrossista Due;00217110428;0721 1\n", "1/0/0", "Grossista Due",
            "F00061"},
        {"Ragione sociale;Partita IVA;Telefono\nGrossista Due;00217110428;0721 1\n", "0/0/0", "Grossista Due",
            "F00061"},
        {"Fornitore;Telefono\nGrossista Uno;0721 1\n", "1/0/0", "Grossista Uno", "F"},
        {"Cliente;Telefono\nBar Nuovo;0721 1\n", "1/0/0", "Bar Nuovo", "C"},
        {"Cliente;Telefono\nc00062;0721 1\n", "1/0/0", "Bar Blu", "C00062"},
        {"Cliente;Telefono\nC00999;0721 1\n", "0/1/0", "C00999", nullptr},
        {"Ragione sociale;Nostro codice fornitore;Telefono\nBar Rosa;47;0721 1\n", "1/0/0", "Bar Rosa", "C"},
        {"Fornitore;Nostro codice cliente;Telefono\nGrossista Tre;8;0721 1\n", "1/0/0", "Grossista Tre", "F"},
        {"Codice cliente;Ragione sociale;Telefono\n17;Bar Verde;0721 1\n", "1/0/0", "Bar Verde", "C"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(take(DBCF::code, c.text), c.outcome) << c.text << logs;
        const auto party = find_record(DBCF::by_name(c.name));
        EXPECT_EQ(bool(party), c.code != nullptr) << c.text;
        // The expected text is a whole code for a known card and a single letter for a new one,
        // whose number depends on the cards made before. Comparing the beginning serves both.
        EXPECT_TRUE(!c.code || party[DBCF::CFCD].starts_with(c.code)) << c.text << party[DBCF::CFCD];
        EXPECT_EQ(party[DBCF::CFte], c.code ? "0721 1" : "") << c.text;
    }
}

// Nothing else may tell suppliers from customers than the file's name, or the person.
TEST_F(Spreadsheets, of_suppliers_may_say_so_in_their_name_alone)
{
    int asked = 0;
    decides = [&](std::string_view question) {
        const bool is_about_them = question.find("clienti o fornitori") != question.npos;
        asked += is_about_them;
        return is_about_them;
    };
    // Imports two new firms from a file of the given name and checks three things: how often the
    // person was asked, which letter the new codes have, and that the number from the list is kept
    // as the other program's code.
    const auto expect_new = [&](const char* file, const char* titles, const char* letter, int questions) {
        // The numbers go on from one call to the next, so each file has two firms that aren't
        // there yet. Starting again at 100 would find the cards of the file before.
        static int number = 100;
        asked = 0;
        std::string text = titles;
        for (const int last = number + 2; number < last; ++number)
            text += "\n" + std::to_string(number) + ";Ditta " + std::to_string(number);
        EXPECT_EQ(take(DBCF::code, text + '\n', Writing::commit, file), "2/0/0") << file << logs;
        EXPECT_EQ(asked, questions) << file;
        // The loop has moved the counter one past the last firm, so number - 1 is the second of
        // the two.
        const auto party = find_record(DBCF::by_name("Ditta " + std::to_string(number - 1)));
        EXPECT_TRUE(party[DBCF::CFCD].starts_with(letter)) << file << party[DBCF::CFCD];
        EXPECT_EQ(party[DBCF::CFCA], std::to_string(number - 1));
    };
    // The file's name is enough, and nobody is asked. In the third call the title says cliente and
    // goes before a file called fornitori. With a name that tells nothing the person is asked
    // once, and the answer here makes them suppliers.
    expect_new("Fornitori 2026.csv", "Codice;Ragione sociale", "F", 0);
    expect_new("fornitori.csv", "Codice alternativo;Ragione sociale", "F", 0);
    expect_new("fornitori.csv", "Codice cliente;Ragione sociale", "C", 0);
    expect_new("anagrafica.csv", "Codice alternativo;Ragione sociale", "F", 1);
    expect_new("anagrafica.csv", "Codice;Ragione sociale", "F", 1);
    // The account that a party belongs to tells its side as well: 1 gives a customer here and 6 a
    // supplier, both in one list.
    const char* const with_accounts = "Ragione sociale;Riepilogativo n.\nBar Conto;1\nGrossista Conto;6\n";
    EXPECT_EQ(take(DBCF::code, with_accounts), "2/0/0") << logs;
    EXPECT_TRUE(find_record(DBCF::by_name("Bar Conto"))[DBCF::CFCD].starts_with('C'));
    EXPECT_TRUE(find_record(DBCF::by_name("Grossista Conto"))[DBCF::CFCD].starts_with('F'));
}

// Other programs count customers and suppliers apart, each from 1.
TEST_F(Spreadsheets, of_suppliers_leave_the_customers_with_the_same_codes)
{
    int asked = 0;
    // The answer is kept in a variable that the function refers to, so the test can change it
    // later without replacing the function.
    bool are_suppliers = true;
    decides = [&](std::string_view question) {
        asked += question.find("clienti o fornitori") != question.npos;
        return are_suppliers;
    };
    const auto named = [](const char* code) { return find_record(DBCF::by_code(code))[DBCF::CFDE]; };
    ASSERT_EQ(take(DBCF::code,
                  "Codice;Codice alternativo;Ragione sociale;Partita IVA\nC00051;1;Bar Uno;00217110428\n"),
        "1/0/0")
        << logs;
    const std::string suppliers = "Codice;Ragione sociale\n1;Ferramenta\n2;Gomme\n";
    // The check only counts what would be imported and must not trouble anybody with the question.
    EXPECT_NE(take(DBCF::code, suppliers, Writing::check).find("importare: 2, Errori: 0"), std::string::npos);
    EXPECT_EQ(asked, 0) << "the import asks";
    // 1 is also the alternative code of the customer Bar Uno. As the person has said that these
    // are suppliers, two new cards are made and the customer keeps his name.
    EXPECT_EQ(take(DBCF::code, suppliers), "2/0/0") << logs;
    EXPECT_EQ(take(DBCF::code, suppliers), "0/0/0") << logs;
    // One question for two imports: the second time the numbers are known for suppliers of these
    // names, so there is nothing to ask.
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(named("C00051") + named("F00052") + named("F00053"), "Bar UnoFerramentaGomme");
    // The second line is the customer C00051 by name and VAT number. As a supplier he is new and
    // gets a card beside the other one; F00055 follows F00054, which Vivaio has taken.
    const std::string both = "Ragione sociale;Partita IVA\nVivaio;\nBar Uno;00217110428\n";
    EXPECT_EQ(take(DBCF::code, both), "2/0/0") << logs;
    EXPECT_EQ(named("F00055"), "Bar Uno") << "he sells, too";

    are_suppliers = false;
    // With the other answer the same number 1 means the customer, who is renamed, while the
    // supplier with that number stays.
    EXPECT_EQ(take(DBCF::code, "Codice;Ragione sociale\n1;Bar Primo\n"), "1/0/0") << logs;
    EXPECT_EQ(named("C00051") + named("F00052"), "Bar PrimoFerramenta");

    decides = {};  // Escape
    const std::string others = "Codice;Ragione sociale\nC00051;Bar Antico\n8;Lamiere\n9;Viti\n";
    // C00051 is a code of this program and needs no answer, so its line is imported. The two other
    // numbers could be of either kind, and without an answer they are left out and not counted as
    // errors.
    EXPECT_EQ(take(DBCF::code, others), "1/0/0") << logs;
    EXPECT_EQ(named("C00051"), "Bar Antico");
    EXPECT_FALSE(find_record(DBCF::by_name("Lamiere")) || find_record(DBCF::by_name("Viti")));
}

// They may stand apart, and the list may go on without those that have been paid.
TEST_F(Spreadsheets, may_have_a_line_for_each_instalment)
{
    // The lines of one document become one item, whose balance is the sum of what they have left.
    // A total of 183 with two lines of 61 gives 122, as the third has been paid. Lines that can't
    // be instalments are refused as a whole: twice the same day, or amounts that exceed the total.
    // If the day is the same but the amounts stay just below the total, as 100 and 200 under 342,
    // they are the sums for two VAT rates, and the total is owed once.
    const struct {
        const char* titles;
        std::vector<const char*> lines;
        const char* stored;  // empty: refused, or paid
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Scadenza;Importo", {"20/02/2026;244", "20/03/2026;244"},
            "488,00 0,00 488,00 200226 244,00 200326 244,00"},
        {"Scadenza;Saldo", {"20/02/2026;244", "20/03/2026;100", "20/04/2026;60"},
            "404,00 0,00 404,00 200226 244,00 200326 100,00 200426 60,00"},
        {"Imponibile;IVA;Scadenza;Importo", {"100;22;20/02/2026;61", "100;22;20/03/2026;61"},
            "100,00 22,00 122,00 200226 61,00 200326 61,00"},
        {"Totale;Scadenza;Importo", {"183;20/02/2026;61", ";20/03/2026;61"},
            "122,00 0,00 122,00 200226 61,00 200326 61,00"},
        {"Importo;Scadenza;Residuo", {"100;20/02/2026;0", "100;20/03/2026;40", "100;20/04/2026;100"},
            "140,00 0,00 140,00 200326 40,00 200426 100,00"},
        {"Importo;Scadenza;Residuo", {"100;20/02/2026;", "144;20/03/2026;144"}, "", "0/1/0"},
        {"Totale;Importo;Scadenza;Residuo", {"244;100;20/02/2026;0", "244;144;20/03/2026;0"}, "", "0/0/0"},
        {"Importo;Scadenza;Residuo", {"144;20/02/2026;100", "100;20/03/2026;100"}, "", "0/1/0"},
        {"Totale;Saldo;Scadenza;Importo", {"300;200;20/02/2026;100", "300;200;20/03/2026;100"},
            "200,00 0,00 200,00 200226 100,00 200326 100,00"},
        {"Totale;Scadenza;Residuo", {"244;20/02/2026;244", "244;20/03/2026;244"}, "", "0/1/0"},
        {"Totale;Scadenza;Residuo", {"488;20/02/2026;244", "488;20/03/2026;244"}, "", "0/1/0"},
        {"Totale;Scadenza;Importo", {"244;20/02/2026;244", "244;20/03/2026;244"}, "", "0/1/0"},
        {"Scadenza;Importo", {"20/02/2026;244", "20/02/2026;100"}, "", "0/1/0"},
        {"Scadenza;Importo", {"20/02/2026;244", "20/02/2026;244"}, "", "0/1/0"},
        {"Scadenza;Importo", {"20/02/2026;244", "20/03/2026;244", "20/02/2026;244"}, "", "0/1/0"},
        {"Scadenza;Importo", {"20/02/2026;244", ";244"}, "", "0/1/0"},
        // A line for each VAT rate, with what that is of.
        {"Totale;Importo", {"232;100", "232;100"}, "232,00 0,00 232,00 100226 232,00"},
        {"Totale;Scadenza;Importo", {"342;28/02/2026;100", "342;28/02/2026;200"},
            "342,00 0,00 342,00 280226 342,00"},
        {"Totale;Saldo;Scadenza;Importo", {"342;42;28/02/2026;100", "342;42;28/02/2026;200"},
            "42,00 0,00 42,00 280226 42,00"},
        {"Totale;Scadenza;Importo", {"500;28/02/2026;100", "500;28/02/2026;200"}, "", "0/1/0"},
        {"Scadenza;Importo", {"20/02/2026;244", "20/03/2026;molti"}, "", "0/2/0"},
        {"Scadenza;Importo", {"20/03/2026;molti", "20/02/2026;244", "20/04/2026;244"}, "", "0/2/0"},
    };
    for (const auto& c : cases) {
        const std::string document = std::to_string(500 + (&c - cases));
        std::string text
            = std::string("Cliente/fornitore;Causale;Documento n.;Data documento;") + c.titles + '\n';
        // Customer, number and day are repeated in each line, which is what makes them one
        // document.
        for (const char* line : c.lines) {
            text += "C00003;FV;" + document + ";10/01/2026;" + line + '\n';
        }
        EXPECT_EQ(take(DBPA::code, text), c.outcome) << text << logs;
        EXPECT_EQ(stored_item(document), c.stored) << text;
    }
    // The lines of 600 don't stand together, as 601 is between them. They have to be collected
    // from the whole file before anything is stored, or the item would have 10 and not 30.
    EXPECT_EQ(
        take(DBPA::code,
            "Cliente;Documento n.;Data documento;Scadenza;Importo\nC00003;600;10/01/2026;20/02/2026;10\n"
            "C00003;601;10/01/2026;20/02/2026;5\nC00003;600;10/01/2026;20/03/2026;20\n"),
        "2/0/0")
        << logs;
    EXPECT_EQ(stored_item("600"), "30,00 0,00 30,00 200226 10,00 200326 20,00");
    // Without a date the year tells the documents apart: 602 of 2025 has 10, and that of 2026 has
    // 5 and 20, which must not be added to it.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Anno;Scadenza;Residuo\nC00003;602;2025;20/02/2026;10\n"
                  "C00003;602;2026;20/02/2026;5\nC00003;602;2026;20/03/2026;20\n"),
        "2/0/0")
        << "one number in two years" << logs;
    EXPECT_EQ(stored_item("602"), "25,00 0,00 25,00 200226 5,00 200326 20,00");
    // The years differ but the day is the same, and it is the day that counts, so this is one
    // document with two instalments.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Data documento;Anno;Scadenza;Residuo\n"
                  "C00003;603;10/01/2026;2025;20/02/2026;5\nC00003;603;10/01/2026;2026;20/03/2026;20\n"),
        "1/0/0")
        << "its day tells the year" << logs;
    // Small letters and a year of two figures must not part a document in two. It is stored in the
    // form with capitals.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Anno;Scadenza;Residuo\nC00003;604a;26;20/02/2026;5\n"
                  "c00003;604A;2026;20/03/2026;20\n"),
        "1/0/0")
        << "one document, written in two ways" << logs;
    EXPECT_EQ(stored_item("604A"), "25,00 0,00 25,00 200226 5,00 200326 20,00");
    // BB and RB under this title say how an instalment is paid, not what the document is, so they
    // don't make two of it.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Tipo;Documento n.;Data documento;Scadenza;Residuo\n"
                  "C00003;BB;605;10/01/2026;20/02/2026;5\nC00003;RB;605;10/01/2026;20/03/2026;20\n"),
        "1/0/0")
        << "each is paid otherwise" << logs;
    // The whole item comes again in its two lines. With 20 it is what is stored; with 21 the
    // second instalment is corrected.
    for (const auto& [amount, outcome] : {std::pair("20", "0/0/0"), {"21", "1/0/0"}})
        EXPECT_EQ(take(DBPA::code,
                      std::string("Cliente;Documento n.;Data documento;Scadenza;Importo\n"
                                  "C00003;600;10/01/2026;20/02/2026;10\nC00003;600;10/01/2026;20/03/2026;")
                          + amount + '\n'),
            outcome)
            << logs;
}

TEST_F(Spreadsheets, warn_of_the_document_whose_lines_stand_apart)
{
    const std::string number = "FATTURA-2026-000000120";
    // The long number is shortened, which is worth one warning for the document and not one for
    // each line. The third figure would be 2 if each line counted.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente;Documento n.;Data documento;Scadenza;Importo\nC00003;" + number
                      + ";10/01/2026;20/02/2026;10\nC00003;7;10/01/2026;20/02/2026;5\nC00003;" + number
                      + ";10/01/2026;20/03/2026;20\n"),
        "2/0/1");
    EXPECT_NE(logs.find(number), logs.npos) << logs;
    // The document 7 stands between the lines that gave the warning and has nothing wrong with it,
    // so the log mustn't have its line.
    EXPECT_EQ(logs.find("C00003;7;"), logs.npos) << logs;
}

TEST_F(Spreadsheets, with_commas_have_logs_that_come_in_again)
{
    // ZZ is no VAT code, so both lines are refused. They have commas within their cells, and
    // quotes that have to be written to the log as well, or "3,50" would come back as two cells.
    EXPECT_EQ(take(DBMG::code,
                  "Codice,Descrizione,Ubicazione,IVA\nK1,Tazza,\"3,50\",ZZ\nK2,\"Piatto, fondo\",,ZZ\n"),
        "0/2/0");
    // This is what a person does: he corrects the log and imports it. The replacement makes a new
    // text before take clears the member that it comes from.
    EXPECT_EQ(take(DBMG::code, std::regex_replace(logs, std::regex("ZZ"), "22")), "2/0/0") << logs;
    EXPECT_EQ(find_record(DBMG::by_code("K1"))[DBMG::location], "3,50");
}

// The first line alone would be half of what is owed.
TEST_F(Spreadsheets, with_a_line_for_each_instalment_leave_the_document_out)
{
    // The two lines for 400 have a due date each and the same total, but nothing says what is due
    // on which day. The document is left out as one error, and 401 between them comes in.
    EXPECT_EQ(take(DBPA::code,
                  "Cliente/fornitore;Causale;Documento n.;Data documento;Totale;Scadenza\n"
                  "C00003;FV;400;15/01/2026;1.220,00;30/06/2026\nC00003;FV;401;15/01/2026;500;30/06/2026\n"
                  "C00003;FV;400;15/01/2026;1.220,00;31/07/2026"),
        "1/1/0")
        << logs;
    EXPECT_FALSE(has_record(DBPA::by_document("C00003", "26", "400")));
}

// A zero that its program leaves empty isn't the whole document.
TEST_F(Spreadsheets, that_say_what_is_left_say_it_on_each_line)
{
    // The first line is a document that is complete and shows that the list names what is left.
    // For the second document that cell is empty, so it can't be taken for the total; it is
    // refused. If another cell of the line gives the amount, as in the rows with 2/0/0, both come
    // in.
    const struct {
        Code archive;
        const char* titles;
        const char* full;
        std::vector<const char*> lines;
        const char* outcome = "1/1/0";
    } cases[] = {
        {DBPA::code, "Totale;Saldo", "122;122", {"100;"}},
        {DBPA::code, "Totale;Saldo", "122;0", {"100;"}, "0/1/0"},
        {DBPA::code, "Totale;Importo;Residuo", "122;122;122", {"300;100;", "300;200;"}},
        {DBPA::code, "Totale;Importo;Residuo", "122;122;122", {"300;100;", "300;100;"}},
        {DBPA::code, "Totale;Imponibile;Saldo", "122;;122", {";100;100"}, "2/0/0"},
        {DBEF::code, "Totale;Importo", "1830;915", {"1830;"}},
        {DBEF::code, "Totale;Rata", "1830;915", {"1830;0"}},
        {DBEF::code, "Importo;Rata", "915;", {";915"}, "2/0/0"},
    };
    for (const auto& c : cases) {
        // Each row uses two numbers, an even one for the complete document and the odd one behind
        // it for the one in doubt.
        const std::string number = std::to_string(800 + 2 * (&c - cases));
        const std::string other = std::to_string(801 + 2 * (&c - cases));
        const std::string titles = std::string("Cliente;Fattura;Data;Scadenza;") + c.titles + '\n';
        const std::string full = "C00003;" + number + ";10/01/2026;20/02/2026;" + c.full + '\n';
        std::string lines;
        // The first line is due in February and the ones after it in March, so several lines are
        // instalments with different days.
        for (const char* day = "20/02/2026;"; const char* line : c.lines) {
            lines += "C00003;" + other + ";10/01/2026;" + day + line + '\n';
            day = "20/03/2026;";
        }
        EXPECT_EQ(take(c.archive, titles + full + lines), c.outcome) << lines << logs;
        if (std::string_view(c.outcome) == "1/1/0") {
            // Alone in a file, without the complete document to show what the column means, the
            // lines must be refused again. The file is called .err, the way a log comes back after
            // somebody has opened it.
            EXPECT_EQ(take(c.archive, titles + lines, Writing::commit, "foglio.err"), "0/1/0")
                << "the log has none of those that came in: " << lines << logs;
        }
    }
}

// The bank gets a receipt of this amount.
TEST_F(Spreadsheets, have_bills_with_their_amount)
{
    // The amount of the instalment goes before the total of the invoice, so 1830 with 915 makes a
    // bill of 915; a total alone is taken as the amount. A bill for two invoices needs a share for
    // each: 600 and 315 make its 915, but without them it is refused. An amount that contradicts
    // the share is replaced by it, with a warning.
    const struct {
        const char* titles;
        const char* values;
        const char* stored;  // the bill, then its documents; empty: refused
        const char* outcome = "1/0/0";
    } cases[] = {
        {"Importo", "915,00", "915,00 915,00"},
        {"Rata", "915,00", "915,00 915,00"},
        {"Totale;Rata", "1830;915,00", "915,00 915,00"},
        {"Totale", "915", "915,00 915,00"},
        {"Totale;Importo", "1830;915", "915,00 915,00"},
        {"Totale;Rata;Rata 2", "915;;", "915,00 915,00"},
        {"Importo;Rata", "915;900", "900,00 900,00", "1/0/1"},
        {"Importo;Fattura 2;Data 2", "915;342;28/11/2025", "", "0/1/0"},
        {"Importo;Rata;Fattura 2;Data 2;Rata 2", "915;600;342;28/11/2025;315", "915,00 600,00 315,00"},
        {"Tipo", "", "", "0/1/0"},
    };
    for (const auto& c : cases) {
        const auto number = static_cast<std::int32_t>(&c - cases);
        const std::string text = std::string("Cliente;Scadenza;Fattura;Data;") + c.titles
            + "\nC00003;31/01/2026;" + std::to_string(number) + ";28/11/2025;" + c.values + '\n';
        EXPECT_EQ(take(DBEF::code, text), c.outcome) << text << logs;
        std::string stored;
        // The bill is looked for by the reference of its first document, because its own number
        // isn't known here. The parts that are not zero follow the amount, so a bill for one
        // invoice has two equal figures.
        for (const auto& bill : scan(DBEF::by_party("C00003")))
            if (bill[DBEF::document[0]][DBEF::Document::reference] == std::to_string(number)) {
                stored = shown(bill[DBEF::amount]);
                for (const auto& place : DBEF::document)
                    if (const rules::LireEuro part = bill[place][DBEF::Document::instalment];
                        part != rules::LireEuro())
                        stored += ' ' + shown(part);
            }
        EXPECT_EQ(stored, c.stored) << text;
    }
    EXPECT_EQ(take(DBEF::code,
                  "Cliente;Scadenza;N. fattura;Data fattura;Importo\nC00003;31/01/2026;80;28/11/2025;50\n"),
        "1/0/0")
        << logs;
    // A number is that of the other program; a second time the bank would get them twice.
    const std::string list
        = "Numero;Cliente;Scadenza;N. fattura;Data fattura;Importo\n1;C00003;28/02/2026;90;28/11/2025;50\n";
    // There is a bill number 1 here already, from the first row of the table. The 1 in this list
    // is another program's, so a new bill is made, and the second import has to know it by its
    // invoice.
    EXPECT_EQ(take(DBEF::code, list), "1/0/0") << logs;
    EXPECT_EQ(take(DBEF::code, list), "0/0/0") << logs;
    // Customer, day, invoice and amount are the same and only one column differs. It is neither
    // taken for a new bill nor written over the one that is here.
    EXPECT_EQ(take(DBEF::code,
                  "Cliente;Scadenza;Fattura;Data;Importo;Tracciabilità\n"
                  "C00003;28/02/2026;90;28/11/2025;50;K1\n"),
        "0/1/0");
    // Number 1 still has its 915,00, so the list with a number 1 of 50 hasn't touched it.
    EXPECT_EQ(shown(find_record(DBEF::by_number(1))[DBEF::amount]), "915,00");
    // This list has no invoices, so here the number can only mean the bill of this program, and
    // its due date is changed.
    EXPECT_EQ(take(DBEF::code, "Numero;Cliente;Scadenza\n1;C00003;15/02/2026\n"), "1/0/0") << logs;
    EXPECT_EQ(date_text(find_record(DBEF::by_number(1))[DBEF::due], 0), "150226");
}

// The bank has them from the program before.
TEST_F(Spreadsheets, have_bills_that_no_file_sends_again)
{
    // A number or a day of the bank's list says that the bill was handed in before, so it is
    // marked as sent and as listed, and no file takes it again. A day alone doesn't say so if the
    // titles are those of a list exported from here, while a number does there too. An empty cell
    // says nothing.
    const struct {
        const char* title;
        const char* value;
        bool is_sent;
        const char* party = "Cliente";
    } cases[]
        = {{"Distinta n.", "45", true}, {"Data distinta", "18/12/2025", true}, {"Data distinta", "", false},
            {"Data distinta", "18/12/2025", false, "EFCL \\ Cliente"},  // Norvo's own: it was given a bank
            {"Distinta n.", "45", true, "EFCL \\ Cliente"}};
    for (const auto& c : cases) {
        const std::string number = std::to_string(&c - cases);
        EXPECT_EQ(take(DBEF::code,
                      std::string(c.party) + ";Scadenza;Fattura;Data;Importo;" + c.title
                          + "\nC00003;31/01/2026;" + number + ";10/12/2025;139,70;" + c.value + '\n'),
            "1/0/0")
            << logs;
        // The customer has the bills of all rows so far; the reference picks the one that was just
        // imported.
        for (const auto& bill : scan(DBEF::by_party("C00003")))
            if (bill[DBEF::document[0]][DBEF::Document::reference] == number) {
                EXPECT_EQ(bill[DBEF::definitive], c.is_sent) << c.title;
                EXPECT_EQ(bill[DBEF::in_list], c.is_sent) << c.title;
            }
    }
}

// Another program's list may call a bill presented that was sent from here, and still awaits its own list.
TEST_F(Spreadsheets, leave_bills_alone_that_were_sent_or_paid_here)
{
    // The first bill is left as it was imported, and the others get one mark each, as if they had
    // been sent or paid at the desk. Only the first may be changed by what the other program says.
    const struct {
        const Bit<DBEF::Stored>* here;
        bool is_listed;
    } cases[] = {{nullptr, true}, {&DBEF::definitive, false}, {&DBEF::paid, false}};
    for (const auto& c : cases) {
        const std::string line = "\nC00003;31/01/2026;" + std::to_string(&c - cases) + ";10/12/2025;139,70;";
        const std::string titles = "Cliente;Scadenza;Fattura;Data;Importo;Stato";
        ASSERT_EQ(take(DBEF::code, titles + line + "Da presentare\n"), "1/0/0") << logs;
        // The number is taken right after the import, while the new bill is the latest one. It
        // serves as the bill's id below.
        const std::int32_t number = get_num_in_file(DBEF::code);
        if (c.here) {
            // The comma sets the mark first and then gives 0 as the result of the change.
            ASSERT_GT(change_card<DBEF::Stored>(number, [&](auto& bill) { return bill.set(*c.here), 0; }), 0);
        }
        // The same line comes again with another state, Presentato. For a bill that was sent or
        // paid here it counts as no change and not as an error, so the rest of a list isn't held
        // up by it.
        EXPECT_EQ(take(DBEF::code, titles + line + "Presentato\n"), c.is_listed ? "1/0/0" : "0/0/0") << logs;
        EXPECT_EQ(record_by_id<DBEF::Stored>(number)[DBEF::in_list], c.is_listed) << line;
    }
}

TEST_F(Spreadsheets, that_are_workbooks_are_no_text)
{
    const FileSpec file = folder / "clienti.xlsx";
    const archinfo* const customers = getnamedarchinfo(DBCF::code);
    // These are the first bytes of the two kinds of workbook: a zip archive, as in .xlsx, and the
    // older compound file. The import has to tell them by their contents and say so, instead of
    // reading them as text and refusing line after line.
    for (const std::string_view mark : {"PK\x03\x04 and so on", "\xD0\xCF\x11\xE0 and so on"}) {
        ASSERT_GE(replace_file(file, std::as_bytes(std::span(mark))), 0);
        EXPECT_EQ(do_import({customers, all_text_fields(*customers)}, file), refusal::file_is_workbook);
    }
}

}
