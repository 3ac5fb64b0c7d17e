/*
 * Checks the files that a purchase order becomes for its partners: lines split by semicolons from
 * brek_esportazione_dbaq and XML from crea_file_telvane. The fixture agrees the partners' values,
 * prepares the card of TAZ and confirms one order with a text, TAZ by the box and MAC. The tests
 * change stored records or agreed values, then run an export by the order's number. They judge it
 * by its result, by what it left in SentFile, by the file in the scratch folder and by the counter
 * of purchase lists.
 */
#include "common/partners.h"
#include "norvo/partners/distributor/csv_order.h"
#include "norvo/partners/distributor/purchase_files.h"
#include "norvo/partners/distributor/xml_order.h"
#include "norvo/session/unattended.h"
#include "tests/partners/partner_orders.h"

namespace norvo {
namespace {

class OrdersToPartners : public PartnerOrders {
protected:
    OrdersToPartners()
    {
        // agree() writes the settings file anew, so a test that calls it again drops the values it
        // does not repeat.
        agree("brek.identificativo = ACME\nbrek.numero = 00042\n"
              "telvane.schema = urn:ordini\ntelvane.fornitore = V1\ntelvane.nome_fornitore = Noi & Figli\n"
              "telvane.dettagliante = R1\ntelvane.nome_dettagliante = Loro\ntelvane.cliente = 4711\n");
        change(DBMG::by_code("TAZ"), [](auto& card) {
            card.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
            card.set(DBMG::foreign_description, "Cups; \"small\"");
            // This counts from 1 and the array of suppliers from 0: 2 means supplier[1], whose
            // code T-2 the XML must show.
            card.set(DBMG::current_supplier, 2);
            card[DBMG::supplier[1]].set(DBMG::Supplier::own_code, "T-2");
        });
        order = confirmed_order<Buying>(wholesaler, {{"TAZ", 2}, {"MAC", 1}}, [&](auto& typed) {
            typed.rows[0].set(DBRA::unit, "SC");
            typed.rows[1].set(DBRA::description, "Macinino");
            typed.head.set(DBAQ::destination_name, "Bar\nAurora")
                .set(DBAQ::destination_town, "Reggio; Emilia");
            typed.head.set(DBAQ::remarks, "Suonare").set(DBAQ::delivery_date, march(20));
            // Put in last, because rows[0] and rows[1] above mean TAZ and MAC only while no text
            // stands before them.
            describe<Buying>(typed, 0, "Per l'apertura");
        });
    }

    // What the retailer's program would find there.
    std::string found(const std::string& document, const std::string& path) const
    {
        const std::string file = scratch / "one.xml";
        std::ofstream(file) << document;
        const std::string answer = scratch / "answer";
        // The path stands in double quotes for the shell, so texts inside it must use single ones.
        // Error output joins the answer, where the failed check shows it.
        const std::string command
            = "xmllint --nonet --xpath \"" + path + "\" '" + file + "' > '" + answer + "' 2>&1";
        EXPECT_EQ(std::system(command.c_str()), 0) << path << contents_of(answer);
        std::string text = contents_of(answer);
        // An answer of nothing but line ends becomes an empty text, since npos + 1 is 0.
        return text.substr(0, text.find_last_not_of('\n') + 1);
    }

    OrderOf<Buying> order;
};

TEST_F(OrdersToPartners, leave_as_segments_that_count_pieces)
{
    ASSERT_EQ(brek_esportazione_dbaq(order.number(), sent), 0);
    const std::string number = std::to_string(order.head[DBAQ::internal_number]);
    EXPECT_EQ(sent.said, "E' stato generato il file BREK_0000001_" + number + ".csv");
    const std::string p = "ACME;00042;";
    // The 2 SC of TAZ at 12 each make 24 pieces; with 1 MAC the CTT line counts 2 articles and
    // 25,00 pieces. Semicolons and line breaks inside texts arrive as blanks, which keeps the
    // columns in place. The text row gets no line.
    const std::string expected[] = {"ISA;;;;", "BEG;1;20260309;REG;", "NTE;ORI;Suonare;;",
        "N1;ST;Bar Aurora;92;00042", "N3;Via Roma 8;;;", "N4;Reggio  Emilia;RE;42121;IT",
        "PO1;1;24,00;Cups  'small';", "PO1;2;1,00;MAC;", "CTT;2;25,00;;"};
    std::string all;
    for (const std::string& line : expected)
        all += p + line + "\r\n";
    EXPECT_EQ(out("BREK_0000001_" + number + ".csv"), all);
}

TEST_F(OrdersToPartners, say_how_soon_and_name_what_is_left_out)
{
    // The highest number of seven digits: the next file starts again at 0000001.
    change_settings([](auto status) { status.set(SYST::last_purchase_list, 9'999'999); });
    change(DBAQ::by_internal_number(order.head[DBAQ::internal_number]),
        [](auto& head) { head.set(DBAQ::type, "13").set(DBAQ::remarks, "").set(DBAQ::destination, bar); });
    // The message counts the order's rows with the text among them, so TAZ is row 2, while MAC
    // moves up to the first PO1 line.
    const auto article = find_record(DBMG::by_code("TAZ"));
    ASSERT_GE(remove_record(article), 0);
    ASSERT_EQ(brek_esportazione_dbaq(order.number(), sent), 0);
    const std::string text = contents_of(sent.path);
    EXPECT_NE(sent.path.find("BREK_0000001_"), std::string::npos);
    EXPECT_EQ(sent.left_out, std::vector<std::string> {"Riga 2: l'articolo TAZ non è in archivio"});
    for (const char* part : {";24H;", ";92;\r\n", "PO1;1;1,00;MAC;", "CTT;1;1,00;;"})
        EXPECT_NE(text.find(part), std::string::npos) << part;
    EXPECT_EQ(text.find("NTE"), std::string::npos);
    // With neither article on file the export still succeeds and writes totals of nought.
    ASSERT_GE(remove_record(find_record(DBMG::by_code("MAC"))), 0);
    ASSERT_EQ(brek_esportazione_dbaq(order.number(), sent), 0);
    EXPECT_TRUE(contents_of(sent.path).ends_with("CTT;0;0,00;;\r\n"));
}

TEST_F(OrdersToPartners, use_up_no_number_without_a_file)
{
    {
        const FullDisk full;
        EXPECT_LT(brek_esportazione_dbaq(order.number(), sent), 0);
        EXPECT_LT(crea_file_telvane(order.number(), sent), 0);
    }
    agree("brek.identificativo = ACME\n");
    EXPECT_EQ(brek_esportazione_dbaq(order.number(), sent), refusal::firm_setting_missing);
    EXPECT_EQ(sent.at, "brek.numero");
    // Still 0 after a failed write and a refusal: only a file that was made takes up a number.
    EXPECT_EQ(company_status()[SYST::last_purchase_list], 0);
    EXPECT_EQ(out("telvane.xml"), "");
}

TEST_F(OrdersToPartners, of_texts_alone_leave_for_who_takes_them)
{
    order = confirmed_order<Buying>(wholesaler, {{"TAZ", 1}}, [](auto& typed) {
        typed.rows.clear();
        describe<Buying>(typed, 0, "Come per telefono");
    });
    EXPECT_EQ(brek_esportazione_dbaq(order.number(), sent), refusal::order_without_articles);
    EXPECT_EQ(company_status()[SYST::last_purchase_list], 0);
    ASSERT_EQ(crea_file_telvane(order.number(), sent), 0);
    const std::string text = out("telvane.xml");
    EXPECT_EQ(found(text, "string(//*[local-name()='TotalLineItems'])"), "0");
    EXPECT_EQ(found(text, "count(//*[local-name()='Products']/*)"), "0");
}

// Its number is what the partner calls it by.
TEST_F(OrdersToPartners, leave_once_they_have_their_number)
{
    OrderSheet<Buying> sheet(wholesaler);
    sheet.order("MAC", 1, 90);
    const OrderOf<Buying> typed = sheet.save();
    // Agreeing to a draft beforehand does not help here: the three exports refuse it all the same,
    // and without a word to the desk.
    SentFile agreed {.draft_is_agreed = true};
    for (const auto write : {brek_esportazione_dbaq, crea_file_telvane, crea_e_trasmetti_file_halmex}) {
        EXPECT_EQ(write(typed.number(), agreed), refusal::order_is_draft);
        const Unattended desk;
        EXPECT_EQ(write(typed.number(), sent), refusal::order_is_draft);
        EXPECT_TRUE(desk.said.empty());
    }
    ASSERT_EQ(confirm_order<Buying>(typed.number()), 0);
    ASSERT_EQ(brek_esportazione_dbaq(typed.number(), sent), 0);
    EXPECT_NE(contents_of(sent.path).find(";BEG;2;"), std::string::npos) << contents_of(sent.path);
}

TEST_F(OrdersToPartners, leave_as_xml_in_euros_alone)
{
    // Changed in the stored head, because the export is given a number and not the order held by
    // the fixture.
    change(DBAQ::by_internal_number(order.head[DBAQ::internal_number]),
        [](auto& head) { head.set(DBAQ::currency, "US"); });
    EXPECT_EQ(crea_file_telvane(order.number(), sent), refusal::file_needs_euro);
    EXPECT_EQ(out("telvane.xml"), "");
}

TEST_F(OrdersToPartners, leave_as_xml_one_document_behind_the_other)
{
    ASSERT_EQ(crea_file_telvane(order.number(), sent), 0);
    EXPECT_EQ(sent.said, "result = 0 - file 'telvane.xml' generato nella cartellina Prova_Out.");
    const std::string once = out("telvane.xml");
    ASSERT_EQ(crea_file_telvane(order.number(), sent), 0);
    // The second run appends. Two roots in one file are not well-formed XML, so the paths below
    // are asked of a single document.
    EXPECT_EQ(out("telvane.xml"), once + once);

    EXPECT_EQ(once.find('\n'), std::string::npos);
    EXPECT_TRUE(once.ends_with("\t</PO>\r</POLoop>\r"));
    const std::pair<const char*, const char*> expected[] = {
        {"namespace-uri(/*)", "urn:ordini"},
        {"string(//*[local-name()='PONumber'])", "1"},
        {"string(//*[local-name()='RequestedShipDate'])", "2026-03-20"},
        {"string(//*[local-name()='TotalLineItems'])", "3"},
        {"string(//*[local-name()='VendorBillToID'])", "4711"},
        {"string(//*[local-name()='VendorName'])", "Noi & Figli"},
        {"count(//*[local-name()='Product'])", "2"},
        {"concat(//*[local-name()='VendorSKU'],'|')", "T-2             |"},
        {"string((//*[local-name()='Quantity'])[1])", "2"},
        {"string((//*[local-name()='UnitPrice'])[2])", "90,00"},
        {"string(//*[local-name()='POTotal']/*[local-name()='Amount'])", "270,00"},
        {"string((//*[local-name()='LineNumber'])[1])", "2"},
        {"string-length((//*[local-name()='Description'])[1])", "40"},
    };
    for (const auto& [path, text] : expected)
        EXPECT_EQ(found(once, path), text) << path;
}

}
}
