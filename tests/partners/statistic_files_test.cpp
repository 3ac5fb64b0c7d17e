// What partners get of the statistics of sales and stock.
#include "norvo/partners/reports/statistic_files.h"

#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/partners/reports/vendor_sell_out.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "tests/partners/edi_reader.h"
#include "tests/partners/report_fixture.h"

namespace norvo {
namespace {

// A field is its name, its offset and its width; the number after the tag is the length of the
// whole record. The last field must end where the record ends: in PRS the day starts at 131 and is
// 28 wide, which gives 159. In CUS the places from 62 to 97 have no name, so no test here sees
// what stands there.
const std::vector<EdiLayout> flash {
    {"HDR", 160,
        {{"format", 3, 9}, {"reseller", 12, 9}, {"name", 21, 35}, {"mail", 56, 70}, {"now", 126, 12},
            {"period", 138, 16}, {"text", 154, 6}}},
    {"CUS", 172,
        {{"code", 3, 24}, {"name", 27, 35}, {"postcode", 97, 9}, {"town", 106, 44}, {"countries", 150, 4},
            {"tax number", 154, 18}}},
    {"PRS", 159,
        {{"receiver", 3, 17}, {"customer", 20, 17}, {"article", 37, 40}, {"quantity", 77, 16},
            {"document", 93, 38}, {"day", 131, 28}}},
    {"TRL", 13, {{"records", 3, 10}}},
};
// PRS keeps the 159 places of the short form and adds 6 + 16 + 6 + 40, which makes 227. Article,
// quantity, document and day aren't named in this form, so a test that wants them here must add
// them.
const std::vector<EdiLayout> flash_with_agreements {flash[0], flash[1],
    {"PRS", 227,
        {{"receiver", 3, 17}, {"customer", 20, 17}, {"difference", 159, 6}, {"agreement", 165, 16},
            {"agreed with", 181, 6}, {"text", 187, 40}}},
    flash[3]};

const std::string plain = "L'\"Eta\"; 5 E  DET fine";  // a wild text, once it has left

class StatisticFiles : public PartnerReports {
protected:
    // These are agreements for both families of files. A later call of agree replaces the whole
    // text and doesn't add to it, so a test that agrees anew must repeat the keys it still needs.
    StatisticFiles()
    {
        agree("flash.identificativo = PAV000042\nflash.nome = Emilia Forniture\nflash.mail = info@emilia.it\n"
              "statistiche.conto = 12345\nstatistiche.cliente = c00002\nstatistiche.marca = Samovar\n"
              "statistiche.concessionario = 7654321\n");
    }
    std::string in_program_folder(const std::string& name) { return program_folder() + "/" + name; }

    // Gives one value for each record with this tag, in the order of the file, so that a single
    // comparison checks number, order and content. An unknown tag gives an empty list, not an
    // error.
    std::vector<std::string> field(
        const std::vector<EdiRecord>& records, std::string_view tag, std::string_view name)
    {
        Texts texts;
        for (const EdiRecord& record : records)
            if (record.tag == tag)
                texts.push_back(record[name]);
        return texts;
    }

    Printed printed;
};

class VendorSellOut : public StatisticFiles {
protected:
    // The invoice of 10 March is billed to bar but delivered to hotel, with an agreement on its
    // rows. The credit note of 12 March goes to hotel itself and has no agreement. Only MAC gets
    // an alternative code, so that rows of TAZ show what happens without one.
    VendorSellOut()
    {
        change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::alternative_code, "HP-1"); });
        Document elsewhere = draft("FT", 10, bar, {{"TAZ", 5}, {"MAC", 2}});
        elsewhere.head.set(DBDF::destination, hotel);
        for (auto& row : elsewhere.rows)
            row.set(DBRI::agreement, "GARA");
        confirmed(elsewhere);
        confirmed(draft("NC", 12, hotel, {{"MAC", 1}}));
        wanted.first = 2;
        wanted.period = {march(1), march(31)};
    }
    // Runs the statistic with this keyword and reads the file it leaves in the program folder. The
    // layouts must fit the keyword: "$A" writes the long PRS records, the "#" forms the short
    // ones.
    std::vector<EdiRecord> report(const std::string& codes, const std::vector<EdiLayout>& layouts = flash)
    {
        wanted.codes.from = codes;
        EXPECT_EQ(SalesStatisticsPanel().run(wanted), 0);
        return read_edi(layouts, contents_of(in_program_folder("FlashPavlot.txt")));
    }

    STVE::Options wanted;
};

TEST_F(VendorSellOut, names_customers_and_what_they_bought)
{
    const auto records = report("#12");
    EXPECT_TRUE(printed.has_line({"MAC"}));
    // Seven records: a head, two customers, three rows and the end, which counts itself too. The
    // text of the head is the code filled with zeros to five places and a 0 behind it, so "#12"
    // gives 000120. The customer stays empty where the goods went to the customer who was billed,
    // and the credit note has a negative quantity.
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {{"HDR", "format", {"FLASH2001"}}, {"HDR", "reseller", {"PAV000042"}},
        {"HDR", "now", {"202603311405"}}, {"HDR", "period", {"2026030120260331"}},
        {"HDR", "text", {"000120"}}, {"CUS", "code", {"C00001", "C00002"}},
        {"CUS", "countries", {"ITIT", "ITIT"}}, {"PRS", "receiver", {"C00002", "C00002", "C00002"}},
        {"PRS", "customer", {"C00001", "C00001", ""}}, {"PRS", "article", {"HP-1", "", "HP-1"}},
        {"PRS", "quantity", {"      2,00", "      5,00", "     -1,00"}},
        {"PRS", "document", Texts(3, std::string(29, '0') + "1")},
        {"PRS", "day", {"20260310", "20260310", "20260312"}}, {"TRL", "records", {"0000000007"}}};
    for (const auto& e : expected)
        EXPECT_EQ(field(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(VendorSellOut, proposes_nothing_that_comes_again_in_an_invoice)
{
    confirmed(draft("PF", 11, bar, {{"MAC", 2}}));
    confirmed(draft("DT", 11, bar, {{"MAC", 2}}));  // and perhaps next month's
    // This replaces the options of the fixture as a whole, the period too, which is why it is set
    // again. The two documents of 11 March must then be missing from the days.
    wanted = proposed_for_vendor();
    wanted.period = {march(1), march(31)};
    EXPECT_EQ(field(report("#"), "PRS", "day"), (Texts {"20260310", "20260310", "20260312"}));
}

TEST_F(VendorSellOut, tells_the_agreements_where_they_are_asked_for)
{
    Record<DBAC::Stored> agreement;
    // The agreement must be on file, because the "agreed with" below comes from its record and not
    // from the invoice.
    EXPECT_GT(store_record(agreement.set(DBAC::ACCD, "GARA").set(DBAC::ACcl, town), 0), 0);
    const auto records = report("$A", flash_with_agreements);
    EXPECT_EQ(field(records, "HDR", "text"), Texts {"0000A0"});
    // The third row is the credit note without an agreement: its added fields stay empty, but its
    // text is there.
    EXPECT_EQ(field(records, "PRS", "difference"), (Texts {"<DIFF>", "<DIFF>", ""}));
    EXPECT_EQ(field(records, "PRS", "agreement"), (Texts {"GARA", "GARA", ""}));
    EXPECT_EQ(field(records, "PRS", "agreed with"), (Texts {"C00003", "C00003", ""}));
    EXPECT_EQ(field(records, "PRS", "text"), (Texts {"Macinacaffe", "Tazzine", "Macinacaffe"}));
}

TEST_F(VendorSellOut, takes_any_text)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFDE, wild).set(DBCF::CFlo, wild); });
    // The tab and the line end in these texts would split a record if they were written as they
    // are.
    change(DBMG::by_code("MAC"),
        [](auto& card) { card.set(DBMG::description, wild).set(DBMG::alternative_code, "\"M\t;\r\n1"); });
    const auto records = report("$A", flash_with_agreements);
    EXPECT_EQ(field(records, "TRL", "records"), Texts {"0000000007"});
    // The end record counts what was written, this counts what was read; they agree only if no
    // text has started a new line.
    EXPECT_EQ(records.size(), 7u);
    EXPECT_EQ(field(records, "CUS", "name")[0], plain);
    EXPECT_EQ(field(records, "PRS", "text")[0], plain);
}

TEST_F(VendorSellOut, counts_parts_and_names_what_is_not_on_file)
{
    // Half a piece must stay 0,50 and not be rounded. ZUC is removed after the invoice is
    // confirmed, so the row points to an article without a card: it is left out of the file and
    // named to the user with its document.
    confirmed(draft("FT", 13, hotel, {{"TAZ", "0,5"_d}, {"ZUC", 1}}));
    ASSERT_GE(remove_record(find_record(DBMG::by_code("ZUC"))), 0);
    const auto records = report("#12");
    EXPECT_EQ(
        field(records, "PRS", "quantity"), (Texts {"      2,00", "      5,00", "     -1,00", "      0,50"}));
    const std::string& said = printed.desk.said.back();
    EXPECT_NE(said.find("Documento 2, articolo ZUC"), said.npos) << said;

    // A period without sales still gives a file, with no customers and no rows in it.
    wanted.period = {march(25), march(31)};
    EXPECT_EQ(report("#12").size(), 2u) << "a head and an end";
}

TEST_F(VendorSellOut, of_a_stopped_statistic_is_no_file)
{
    wanted.codes.from = "#12";
    {
        // The result is 0 even though the print fails, so only the missing file shows that the
        // export was held back. The block ends the broken printer before the next run.
        const BrokenPrinter printer;
        EXPECT_EQ(SalesStatisticsPanel().run(wanted), 0);
    }
    EXPECT_FALSE(std::filesystem::exists(in_program_folder("FlashPavlot.txt")));
    // Now only the name is agreed. The run is cancelled and the message lists the two missing keys
    // together.
    agree("flash.nome = X\n");
    EXPECT_EQ(SalesStatisticsPanel().run(wanted), database::code::cancelled);
    EXPECT_NE(printed.desk.said.back().find("flash.identificativo, flash.mail"), std::string::npos)
        << printed.desk.said.back();
}

// ---- Of the warehouse

class StockFiles : public StatisticFiles {
protected:
    // The new article is a copy of ZUC, opening stock of 70 included, so after the 3 sold here it
    // has 67. Grouping by article is first = 2, without which these files are refused. The opening
    // movements are unchecked; a test that wants them counted checks them again.
    StockFiles()
    {
        Record<DBMG::Stored> article = find_record(DBMG::by_code("ZUC"));
        article.set(DBMG::MGCD, "2000000000000007").set(DBMG::alternative_code, "S7");
        EXPECT_GT(add_card(article), 0);
        change(DBMG::by_code("MAC"), [](auto& card) {
            card[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(80));
            card.set(DBMG::parcels, 2);
            card.set(DBMG::barcode, "8001234500011").set(DBMG::alternative_code, "M-1");
        });
        saved(draft("FT", 10, bar, {{"MAC", 2}, {"TAZ", "2,5"_d}, {"2000000000000007", 3}}));
        wanted.first = 2;
        wanted.period = {march(1), march(19)};
        wanted.types.checked.fill(true);
        wanted.types[STMG::Types::initial] = false;
    }
    std::string report(const std::string& keyword, const std::string& name)
    {
        wanted.codes.from = keyword;
        EXPECT_EQ(MovementStatisticsPanel().run(wanted), 0);
        return contents_of(in_program_folder(name));
    }

    STMG::Options wanted;
};

TEST_F(StockFiles, tell_the_reseller_of_one_family)
{
    // The dates have the month first, and the last day stands before the first one. The agreed
    // number 12345 is the name of the file and is filled to ten digits inside it. The code is
    // padded to 16 places.
    EXPECT_EQ(report("#X", "12345"),
        "0000012345\t03/19/2026\t03/01/2026\t0000012345\tEU\tMSIT\tMFG\t0\t0\r\n"
        "S7              \t67,00\t30,00\t3,00\r\n"
        "TOTAL\t67,00\t30,00\t3,00\t3\r\n");
}

TEST_F(StockFiles, tell_the_institute_what_came_and_went)
{
    wanted.with_stock = true;
    // With the opening movements checked, the 6 pieces that MAC started with count as loaded.
    wanted.types[STMG::Types::initial] = true;
    const std::string text = report("#INFOSCAN", "140509310326InfoscanCS.txt");
    // The length of 134 includes the two characters of the line end: the last field ends at 132.
    // The name of the file starts with the time of the run, 14:05:09, and its day, 31 March 2026.
    const DistributorFile records {134, "\r\n",
        {{"code", {0, 16}}, {"barcode", {16, 13}}, {"text", {29, 40}}, {"unit", {69, 9}}, {"maker", {78, 22}},
            {"loaded", {100, 7}}, {"unloaded", {107, 7}}, {"value", {114, 8}}, {"price", {122, 6}},
            {"end", {128, 4}}}};
    const auto read = read_records(records, text);
    ASSERT_EQ(read.size(), 5u) << text;
    EXPECT_EQ(text.substr(0, 39), "0GBEmilia Forniture Srl0103202619032026");
    // The field is 16 wide and the leading 2 takes one place, so the article's code of 16 digits
    // loses its last one, the 7.
    EXPECT_EQ(read[1]["code"], "2200000000000000");
    EXPECT_EQ(read[2]["code"], "2MAC");
    EXPECT_EQ(read[2]["barcode"], "8001234500011");
    EXPECT_EQ(read[2]["unit"], "PZ0000000");
    EXPECT_EQ(read[2]["loaded"] + read[2]["unloaded"], "00000060000002");
    // Amounts are written in cents without a comma: 2 pieces at 190,00 are 380,00, hence 00038000
    // and a price of 019000.
    EXPECT_EQ(read[2]["value"], "00038000");
    EXPECT_EQ(read[2]["price"] + read[2]["end"], "01900022HO");
}

TEST_F(StockFiles, tell_the_manufacturer_of_his_week_and_the_reseller_with_him)
{
    const std::string text = report("#SAMOVAR", "quelp202612.txt");
    const DistributorFile records {171, "\r\n",
        {{"dealer", {0, 20}}, {"company", {20, 30}}, {"article", {50, 18}}, {"alternative", {68, 18}},
            {"barcode", {86, 18}}, {"text", {104, 30}}, {"week", {134, 6}}, {"stock", {140, 10}},
            {"sold", {150, 10}}, {"day", {160, 9}}}};
    const auto read = read_records(records, text);
    EXPECT_EQ(all(read, "article"), (Texts {"2000000000000007", "MAC", "POSA", "TAZ", "ZUC"}));
    // The stock is what is left after the sales: 70 - 3 = 67, 6 - 2 = 4 and 70 - 2,5 = 67,50. POSA
    // and ZUC are listed although nothing of them was sold.
    EXPECT_EQ(
        all(read, "stock"), (Texts {"0000067,00", "0000004,00", "0000000,00", "0000067,50", "0000070,00"}));
    EXPECT_EQ(
        all(read, "sold"), (Texts {"0000003,00", "0000002,00", "0000000,00", "0000002,50", "0000000,00"}));
    // The week is that of the period's end, 19 March, but the day behind the P is that of the run,
    // 31 March.
    EXPECT_EQ(read[1]["dealer"] + read[1]["week"] + read[1]["day"], "7654321202612P20260331");

    // The keyword begins with #S: the reseller's document leaves too.
    export_saved_cards();
    const std::string sent = contents_of(scratch / "Prova_Out/300_docfiscali.txt");
    EXPECT_NE(sent.find("MAC"), std::string::npos) << sent;
    EXPECT_EQ(sent.find("2000000000000007"), std::string::npos) << sent;
    EXPECT_NE(sent.find("80,40"), std::string::npos) << sent;
}

// By ISO 8601 the 31 December 2025 is in week 1 of 2026. Here it stays in its own year as week 53,
// and the year and the week in the name must be changed together if at all.
TEST_F(StockFiles, count_the_week_from_its_own_new_year)
{
    wanted.period = {Kt2ToDate(2025, 12, 25), Kt2ToDate(2025, 12, 31)};
    EXPECT_NE(report("#SAMOVAR", "quelp202553.txt"), "");
}

TEST_F(StockFiles, leave_out_and_name_what_has_no_room)
{
    wanted.with_stock = true;
    // The price has six digits, two of them cents, so 9999,99 is the most it can hold. 12345,00
    // would need seven; the article is left out rather than cut.
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::sale_price, euro(12345)); });
    const std::string text = report("#INFOSCAN", "140509310326InfoscanCS.txt");
    EXPECT_EQ(text.find("2TAZ"), text.npos);
    EXPECT_NE(printed.desk.said.back().find("Articolo TAZ: una cifra"), std::string::npos)
        << printed.desk.said.back();
}

TEST_F(StockFiles, of_a_month_without_sales_say_so)
{
    wanted.period = {march(25), march(31)};
    // The sold quantity falls to 0,00 while the last figure of the total stays at 3, so that
    // figure doesn't count sales.
    EXPECT_TRUE(report("#X", "12345").ends_with("TOTAL\t67,00\t30,00\t0,00\t3\r\n"));
    wanted.codes.from = "#S";
    EXPECT_EQ(MovementStatisticsPanel().run(wanted), 0);
    EXPECT_NE(printed.desk.said.back().find("non ha articoli per questo documento"), std::string::npos)
        << printed.desk.said.back();
}

TEST_F(StockFiles, take_any_text)
{
    for (const char* article : {"MAC", "2000000000000007"})
        change(DBMG::by_code(article),
            [](auto& card) { card.set(DBMG::description, wild).set(DBMG::alternative_code, "\"M\t;\r\n1"); });
    // The tab and the two characters of the line end become one blank each, so the code keeps its
    // seven characters and is padded with nine blanks.
    EXPECT_NE(
        report("#X", "12345").find("\r\n\"M ;  1         \t67,00\t30,00\t3,00\r\nTOTAL"), std::string::npos);
    const DistributorFile of_week {171, "\r\n", {{"text", {104, 30}}}};
    // This file has no head, so MAC, the second article, is record 1. In the one below a head
    // comes first and MAC is record 2.
    EXPECT_EQ(read_records(of_week, report("#SAMOVAR", "quelp202612.txt")).at(1)["text"], plain);
    // Set only now, because "#X" is refused when the stock is asked for.
    wanted.with_stock = true;
    const DistributorFile of_survey {134, "\r\n", {{"text", {29, 40}}}};
    EXPECT_EQ(
        read_records(of_survey, report("#INFOSCAN", "140509310326InfoscanCS.txt")).at(2)["text"], plain);
}

TEST_F(StockFiles, name_what_the_document_has_for_nothing)
{
    // A price of zero doesn't stop the document: the article goes in at 0 and the user is told
    // which one it is.
    change(DBMG::by_code("TAZ"),
        [](auto& card) { card[DBMG::supplier[0]].set(DBMG::Supplier::price, rules::LireEuro()); });
    wanted.codes.from = "#S";
    EXPECT_EQ(MovementStatisticsPanel().run(wanted), 0);
    EXPECT_TRUE(printed.desk.said.back().starts_with("Senza prezzo di acquisto, e quindi a 0: TAZ."))
        << printed.desk.said.back();
}

TEST_F(StockFiles, of_a_stopped_statistic_are_none)
{
    const BrokenPrinter printer;
    wanted.codes.from = "#X";
    // As with the sales, a failed print still returns 0, and the file is what must be missing.
    EXPECT_EQ(MovementStatisticsPanel().run(wanted), 0);
    EXPECT_FALSE(std::filesystem::exists(in_program_folder("12345")));
}

TEST_F(StockFiles, count_articles_or_nothing)
{
    wanted.with_stock = true;
    wanted.codes.from = "#X";
    EXPECT_EQ(MovementStatisticsPanel().run(wanted), database::code::cancelled) << "its sign would turn";
    wanted.with_stock = false;
    // With the first grouping no longer by article there is nothing to list, and the message says
    // which grouping is needed.
    wanted.first = 1;
    wanted.codes.from = "#";
    EXPECT_EQ(MovementStatisticsPanel().run(wanted), database::code::cancelled);
    EXPECT_NE(printed.desk.said.back().find("raggruppa per articolo"), std::string::npos);
    EXPECT_EQ(data2cpqfmt(Kt2ToDate(1999, 1, 2)), "01/02/1999");
}

}
}
