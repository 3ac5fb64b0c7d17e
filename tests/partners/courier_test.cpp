/*
 * Runs the document listing with its courier option and checks the CSV file left in the scratch
 * folder. Python's csv module reads the file back, so quoting and separators are judged by a
 * parser independent of the writer. The fixture saves one invoice full of awkward characters, and
 * list() runs the panel and looks up the path. Two program options choose between three layouts
 * and have to be turned before list() is called.
 */
#include "norvo/partners/reports/courier_file.h"

#include "norvo/sales/document_listing.h"
#include "records/DBCF.h"
#include "tests/partners/report_fixture.h"

#include <cstdio>
#include <memory>

namespace norvo {
namespace {

// Chooses the layout whose first row names the columns.
constexpr ProgramOption names_columns {configuration::more_variants, 0x4};

// As Python reads them, with '|' between the fields.
Texts read_by_python(const std::string& path)
{
    // The empty newline argument leaves line ends to the csv module, as it requires.
    const std::string script = "python3 -c 'import csv, sys\n"
                               "for row in csv.reader(open(sys.argv[1], newline=\"\"), delimiter=\";\"):\n"
                               "    print(\"|\".join(row))' '"
        + path + "'";
    // The pipe is closed by pclose when the function returns.
    const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(script.c_str(), "r"), pclose);
    Texts rows;
    // A row and its line end must fit in 1999 characters, since the last character read is dropped
    // as the line end.
    char line[2000];
    while (std::fgets(line, sizeof line, output.get()))
        rows.emplace_back(line, std::strlen(line) - 1);
    return rows;
}

std::string wide(std::string text, std::size_t width)
{
    // Pads with spaces, but also cuts a text longer than the width.
    text.resize(width, ' ');
    return text;
}

class Couriers : public PartnerReports {
protected:
    Couriers()
    {
        agree("corriere.cliente = 1234567\ncorriere.mittente = 7654321\ncorriere.deposito = 035\n");
        Document document = draft("FT", 19, bar, {{"MAC", 1}});
        // Quotes, a semicolon, an accent, decimal commas and a long remark each meet a different
        // rule of the layouts.
        document.head.set(DBDF::destination_name, "\"Bar Aurora\"; cucina")
            .set(DBDF::destination_address, "Via Città; 3")
            .set(DBDF::destination_town, "Parma")
            .set(DBDF::destination_province, "PR")
            .set(DBDF::destination_postcode, "43121")
            .set(DBDF::parcels, 2)
            .set(DBDF::weight, "12,5")
            .set(DBDF::volume, "0,2 mc")
            .set(DBDF::remarks, "Suonare al campanello di dietro, poi attendere")
            .set(DBDF::their_reference, "Ordine 7")
            .set(DBDF::cash_on_delivery, euro("231,8"_d));
        saved(document);
        change(
            DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFrn, "Anna").set(DBCF::CFrt, "0521 1"); });
    }
    ~Couriers() override
    {
        // Runs after a failed assertion too, so neither option stays on, whatever the test had
        // turned.
        turn(names_columns, false);
        turn(program_option::reseller, false);
    }

    Result list(LIDF::Options wanted = {.kind = LIDF::Kind::all, .courier = true})
    {
        const Result result = DocumentListingPanel().run(wanted);
        // An empty path afterwards means that no CSV file was left. With several in the folder the
        // last one met wins, in no fixed order, so a test should keep just one there.
        path.clear();
        for (const auto& entry : std::filesystem::directory_iterator(scratch.folder))
            if (entry.path().extension() == ".CSV")
                path = entry.path();
        return result;
    }

    Printed printed;
    std::string path;
};

TEST_F(Couriers, get_a_plain_line_for_each_document)
{
    // Three hotel invoices follow with less and less usual destinations: none at all, an address
    // without a name, and a name without an address.
    Document own = draft("FT", 20, hotel, {{"MAC", 1}});
    for (const auto& place : {DBDF::destination, DBDF::destination_name, DBDF::destination_address})
        own.head.set(place, "");
    saved(own);
    Document with_address_alone = draft("FT", 21, hotel, {{"MAC", 1}});
    with_address_alone.head.set(DBDF::destination_name, "").set(DBDF::destination_address, "Via Roma 1");
    saved(with_address_alone);
    Document with_name_alone = draft("FT", 22, hotel, {{"MAC", 1}});
    for (const auto& place : {DBDF::destination_address, DBDF::destination_town})
        with_name_alone.head.set(place, "");
    with_name_alone.head.set(DBDF::destination_name, "Portineria").set(DBDF::address, "Via Po 3");
    saved(with_name_alone);
    EXPECT_EQ(list(), 0);
    EXPECT_EQ(path, scratch / "VETTORE_31032026_140509.CSV");
    EXPECT_NE(printed.desk.said.back().find(path), std::string::npos) << printed.desk.said.back();
    const Texts rows = read_by_python(path);
    ASSERT_EQ(rows.size(), 4);
    // Double quotes become single and the accent is lost, yet the semicolon survives inside its
    // field. The postcode is padded to 6, the weight to 8, and 231,8 gains its second decimal.
    EXPECT_EQ(rows[0],
        wide("'Bar Aurora'; cucina", 80) + '|' + wide("Via Citta; 3", 40) + '|' + wide("Parma", 40)
            + "|PR|43121 |2|" + wide("Ordine 7", 40) + "|1|12,5    |231,80");
    // A missing name is taken from the customer's card, even where the destination has its own
    // address.
    const std::string name = wide(find_record(DBCF::by_code(hotel))[DBCF::CFDE], 80) + '|';
    EXPECT_NE(rows[1].find(name), std::string::npos) << rows[1];
    EXPECT_TRUE(rows[2].starts_with(name + wide("Via Roma 1", 40))) << rows[2];
    // A name without an address is completed with the address in the document's head.
    EXPECT_TRUE(rows[3].starts_with(wide("Portineria", 80) + '|' + wide("Via Po 3", 40))) << rows[3];
}

TEST_F(Couriers, get_their_own_columns)
{
    turn(names_columns, true);
    EXPECT_EQ(list(), 0);
    EXPECT_EQ(path, scratch / "FNVAB_31032026_140509.CSV");
    Texts rows = read_by_python(path);
    EXPECT_EQ(rows[0], "VABCCM|VABCTR|VABRMN|VABRSD|VABIND|VABLOD|VABPRD|VABCAD|VABNCL|VABPKB|VABCAS|VABTIC");
    EXPECT_EQ(rows[1],
        "1234567|000|1|" + wide("'Bar Aurora'; cucina", 80) + '|' + wide("Via Citta; 3", 40) + '|'
            + wide("Parma", 40) + "|PR|43121 |2|12,5    |231,80|BM");
    // The next list writes a file of another name; with this one gone, list() can find only that.
    std::filesystem::remove(path);

    turn(names_columns, false);
    turn(program_option::reseller, true);
    EXPECT_EQ(list(), 0);
    rows = read_by_python(path);
    ASSERT_EQ(rows.size(), 2);
    // Twenty-two bars separate 23 fields.
    EXPECT_EQ(std::ranges::count(rows[0], '|'), 22);
    // Here the semicolon turns into a comma and the weight 12,5 is cut to 12. The remark is split
    // after 35 characters, even inside a word: "po" ends one field and "i attendere" begins the
    // next.
    EXPECT_EQ(rows[1],
        "1|1|" + wide("'Bar Aurora', cucina", 35) + '|' + wide("", 35) + '|' + wide("Via Citta, 3", 40)
            + "|43121 |" + wide("Parma", 40) + "|PR|2|12|" + wide("0,2 mc", 30)
            + "|Suonare al campanello di dietro, po|" + wide("i attendere", 25) + "|00000000| |190,00|EUR|"
            + wide("Anna", 40) + '|' + wide("0521 1", 40) + "|1|000|7654321|035");

    // A second list of the same second goes on in that file.
    EXPECT_EQ(list(), 0);
    // The first list left two rows and the second adds two more.
    EXPECT_EQ(read_by_python(path).size(), 4);
}

TEST_F(Couriers, get_nothing_of_a_list_that_was_stopped_or_lacks_their_codes)
{
    turn(names_columns, true);
    agree("");
    // This layout needs the customer code, so the list is cancelled and the message names the
    // missing key.
    EXPECT_EQ(list(), database::code::cancelled);
    EXPECT_NE(printed.desk.said.back().find("corriere.cliente"), std::string::npos)
        << printed.desk.said.back();
    // Back to the plain layout, so that the printer alone makes the list fail.
    turn(names_columns, false);
    const BrokenPrinter printer;
    EXPECT_LT(list(), 0);
    EXPECT_EQ(path, "");
}

}
}
