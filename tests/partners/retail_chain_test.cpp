/*
 * Checks what a retail chain receives: the list of articles marked for it, from
 * tarvo_esportazione_dbmg, and single invoices, from tarvo_esportazione_docfisc. Both are files of
 * fixed width, which the tests read back through the two tables of fields below and compare by
 * field name. The supplier's code must be agreed before an invoice can leave. Further tests cover
 * which customers count as the chain's and how their delivery notes are invoiced.
 */
#include "norvo/partners/reports/retail_chain.h"

#include "common/partners.h"
#include "norvo/partners/area.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/unattended.h"
#include "records/DBCF.h"
#include "tests/partners/report_fixture.h"

namespace norvo {
namespace {

// Fields are given as place and width. The record length includes the line end: the last field
// stops at 209 + 13 = 222, and two more make 224.
const DistributorFile articoli {224, "\r\n",
    {{"code", {0, 15}}, {"text", {15, 35}}, {"category", {50, 10}}, {"N", {60, 1}}, {"zeros", {61, 9}},
        {"unit", {70, 5}}, {"more zeros", {75, 3}}, {"price", {78, 13}}, {"vat", {91, 3}},
        {"barcode", {94, 20}}, {"packages", {114, 87}}, {"day", {201, 8}}, {"last zeros", {209, 13}}}};
// Heads (kind 01) and rows (kind 02) share the places from 7 on, so the same characters can be
// read under names of both groups. Only the names that fit the record's kind make sense.
const DistributorFile fattura {130, "\r\n",
    {{"kind", {0, 2}}, {"number", {2, 5}},
        // of the head
        {"number as text", {7, 6}}, {"date", {13, 6}}, {"note", {19, 6}}, {"note date", {25, 6}},
        {"supplier", {31, 16}}, {"shop", {47, 30}}, {"their shop", {77, 16}}, {"credits", {93, 1}},
        {"currency", {94, 34}},
        // of a row
        {"article", {7, 15}}, {"text", {22, 30}}, {"unit", {52, 2}}, {"quantity", {54, 7}},
        {"price", {61, 9}}, {"total", {70, 9}}, {"discount", {79, 4}}, {"vat", {84, 3}}, {"1", {87, 12}},
        {"zeros", {99, 7}}, {"sale price", {106, 22}}}};

class RetailChain : public PartnerReports {
protected:
    RetailChain()
    {
        agree("tarvo.fornitore = F042\n");
        change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFCA, "PV-17"); });
    }

    std::vector<DistributorRecord> sent_records(const Document& document)
    {
        // Cleared so that nothing a former export left out or named is taken for this one's.
        sent = {};
        const Unattended nobody;
        EXPECT_EQ(tarvo_esportazione_docfisc(document.number(), sent), 0);
        return read_records(fattura, contents_of(sent.path));
    }
    Result refused(const Document& document)
    {
        sent = {};
        const Unattended nobody;
        const Result result = tarvo_esportazione_docfisc(document.number(), sent);
        // This looks for a fixed name, so a file numbered 1 that an earlier export of the same
        // test made must be removed first.
        EXPECT_FALSE(std::filesystem::exists(scratch / "Prova_Out/Fattura0000001.txt"));
        return result;
    }
};

TEST_F(RetailChain, gets_the_articles_that_are_marked_for_it)
{
    const std::string wild = "Caffè §\"più\"\tda 5 €\r\n";
    change(DBMG::by_code("MAC"), [&](auto& card) {
        card.set(DBMG::remarks, "MORLA dal 2024").set(DBMG::description, wild).set(DBMG::unit, "12");
        card.set(DBMG::next_price, euro("3,5"_d)).set(DBMG::barcode, "8001234500011");
    });
    change(DBMG::by_code("ZUC"),
        [](auto& card) { card.set(DBMG::remarks, "MORLA").set(DBMG::next_price, euro("0,1234"_d)); });
    // Both codes have 16 characters and are the same once cut to the 15 of the field, so the
    // second is left out. They are copied from ZUC after its change and so carry its mark; their
    // next price is emptied.
    for (const char* code : {"LONG-CODE-OF-15A", "LONG-CODE-OF-15B"}) {
        Record<DBMG::Stored> article = find_record(DBMG::by_code("ZUC"));
        article.set(DBMG::MGCD, code).set(DBMG::next_price, {});
        EXPECT_GT(store_record(article, 0), 0);
    }

    EXPECT_EQ(tarvo_esportazione_dbmg(sent), 3);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/Articoli0000001.txt");
    EXPECT_EQ(sent.left_out,
        Texts {"Articolo LONG-CODE-OF-15B: per la catena ha lo stesso codice di LONG-CODE-OF-15A"});
    const auto records = read_records(articoli, contents_of(sent.path));
    // Prices have four decimals: 3,5 gives 35000, and the copies without a next price fall back on
    // 26, giving 260000. A unit that is not a number becomes zeros. In the text, capitals come
    // before the loss of accents, so è ends as a small e; § and the tab become blanks.
    const struct {
        const char* field;
        Texts texts;
    } expected[] = {{"code", {"LONG-CODE-OF-15", "MAC", "ZUC"}},
        {"text", {"ZUCCHERO", "CAFFe  \"PIu\" DA 5 E", "ZUCCHERO"}}, {"N", {"N", "N", "N"}},
        {"unit", {"00000", "00012", "00000"}}, {"price", {"0000000260000", "0000000035000", "0000000001234"}},
        {"vat", {"100", "220", "100"}}, {"barcode", {"", "8001234500011", ""}},
        {"packages", Texts(3, std::string(87, '0'))}, {"day", Texts(3, "20260331")},
        {"last zeros", Texts(3, std::string(13, '0'))}};
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.field), e.texts) << e.field;
}

TEST_F(RetailChain, gets_each_article_whose_code_has_an_accent)
{
    // Each code has 15 characters but 16 bytes in UTF-8. Cut by bytes, both would lose their last
    // digit and count as one article.
    for (const char* code : {"CAFFÈ-MACINATO1", "CAFFÈ-MACINATO2"}) {
        Record<DBMG::Stored> article = find_record(DBMG::by_code("ZUC"));
        article.set(DBMG::MGCD, code).set(DBMG::remarks, "MORLA");
        EXPECT_GT(store_record(article, 0), 0);
    }
    EXPECT_EQ(tarvo_esportazione_dbmg(sent), 2);
}

TEST_F(RetailChain, gets_its_invoices)
{
    change(DBMG::by_code("MAC"),
        [](auto& card) { card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    Document document = draft("FT", 19, bar, {{"MAC", 2}, {"ZUC", "0,5"_d, "10"}, {"TAZ", 1}});
    DocumentTrade trade(document);
    trade.row(0).set(&OfRow::unit, "SC");
    trade.row(0).set(&OfRow::price, euro(2280));
    scrivo_rigastato(trade, trade.row(0));
    document.rows[2].set(DBRI::article, "GONE");
    // Put in last, as the row numbers used above do not count it; GONE thus becomes row 4. It gets
    // no record of its own: its text supplies the note's number and date in the head, 512 and
    // 160403.
    document.rows.emplace(document.rows.begin())
        ->set(DBRI::article, "################")
        .set(DBRI::description, "DdT nr. 512/A del 03/04/16");
    const auto records = sent_records(saved(document));
    EXPECT_EQ(sent.said, "Generato il file Fattura0000001.txt (fattura nr. 1).");
    EXPECT_EQ(sent.left_out, Texts {"Riga 4: l'articolo GONE non è in archivio"});
    ASSERT_EQ(all(records, "kind"), (Texts {"01", "02", "02"}));
    // Row figures are per piece: 2 SC at 2280 become 24 at 190, with two decimals for the quantity
    // (2400) and three for the price (190000). The discount is already in the price: 26 less 10
    // percent is 23,40, and half of that 11,70.
    const struct {
        int record;
        const char *field, *text;
    } expected[] = {{0, "number", "00001"}, {0, "number as text", "     1"}, {0, "date", "260319"},
        {0, "note", "   512"}, {0, "note date", "160403"}, {0, "supplier", "F042"}, {0, "shop", "C00001"},
        {0, "their shop", "          PV-17"}, {0, "credits", "F"}, {0, "currency", "EUR"},
        {1, "article", "MAC"}, {1, "text", "Macinacaffe"}, {1, "unit", "PZ"}, {1, "quantity", "0002400"},
        {1, "price", "000190000"}, {1, "total", "004560000"}, {1, "discount", "0000"}, {1, "vat", "22"},
        {1, "1", "1"}, {1, "zeros", "00000"}, {1, "sale price", "0190000"}, {2, "quantity", "0000050"},
        {2, "price", "000023400"}, {2, "total", "000011700"}};
    for (const auto& e : expected)
        EXPECT_EQ(records[e.record][e.field], e.text) << e.record << " " << e.field;
}

TEST_F(RetailChain, reads_the_sign_of_returned_goods_before_their_digits)
{
    const auto records = sent_records(saved(draft("FT", 19, bar, {{"MAC", 3}, {"ZUC", -1, "10"}})));
    // The zeros are filled in before the sign: -1,00 is -100, widened to seven places. The price
    // stays positive and the total carries the sign.
    EXPECT_EQ(all(records, "quantity")[2], "000-100");
    EXPECT_EQ(all(records, "price")[2], "000023400");
    EXPECT_EQ(all(records, "total")[2], "000-23400");
}

TEST_F(RetailChain, gets_the_invoices_of_its_own_customers_alone)
{
    agree("tarvo.fornitore = F042\ntarvo.clienti = C00009, C00001\n");
    turn(program_option::picks_by_location, true);
    EXPECT_TRUE(is_invoice_for_chain(draft("FT", 19, bar, {}).head.bytes()));
    EXPECT_TRUE(is_invoice_for_chain(draft("NC", 19, bar, {}).head.bytes()));
    EXPECT_FALSE(is_invoice_for_chain(draft("DT", 19, bar, {}).head.bytes()));
    EXPECT_FALSE(is_invoice_for_chain(draft("FT", 19, hotel, {}).head.bytes()));

    // Who reads one file gets no second one
    agree("tarvo.fornitore = F042\ntarvo.clienti = C00001\nedi.mittente = 8012345000017\n");
    // With a second partner's sender agreed as well, an invoice could match two files. One must
    // apply to bar, who is on the chain's list, and one to hotel, who is not.
    const auto files = partners_area().files;
    for (const std::string_view customer : {bar, hotel})
        EXPECT_EQ(std::ranges::count_if(files,
                      [&](const CardFile& file) {
                          return file.archive == DBDF::code
                              && file.applies(draft("FT", 19, customer, {}).head.bytes());
                      }),
            1)
            << customer;
    // The checks above are EXPECTs, which carry on after a failure, so the option is switched back
    // even then.
    turn(program_option::picks_by_location, false);
}

TEST_F(RetailChain, gets_an_invoice_for_each_delivery_note)
{
    agree("tarvo.fornitore = F042\ntarvo.clienti = C00001\n");
    turn(program_option::picks_by_location, true);
    const auto invoices_of = [](std::string_view customer) {
        Document note = draft("DT", 12, customer, {{"MAC", 1}});
        // Both customers' notes ask to be grouped, yet bar gets two invoices: the head of the
        // chain's file has room for just one note number and date.
        note.head.set(DBDF::groups_notes, true);
        std::vector<DeferredInvoice> invoices;
        EXPECT_EQ(group_notes({confirmed(note), confirmed(note)}, find_record(TBTD::by_code("FT")), 5,
                      march(31), invoices),
            0);
        return invoices.size();
    };
    EXPECT_EQ(invoices_of(bar), 2u);
    EXPECT_EQ(invoices_of(hotel), 1u);
    turn(program_option::picks_by_location, false);
}

TEST_F(RetailChain, refuses_what_it_could_misread)
{
    using Case = std::pair<Result, std::string>;
    Document credit = draft("NC", 19, bar, {{"MAC", 1}});
    EXPECT_EQ(sent_records(saved(credit))[0]["credits"], "N");
    // refused() expects no file of this name, and the credit note has just made one.
    std::filesystem::remove(sent.path);

    // With two decimals 100000 needs eight digits, and the quantity has seven places. The pair
    // takes sent.at by reference and copies it after refused() has run, so it holds the new value
    // in whichever order the arguments are evaluated.
    EXPECT_EQ(Case(refused(saved(draft("FT", 19, bar, {{"MAC", 1}, {"TAZ", 100000}}))), sent.at),
        Case(refusal::figure_too_long, "Riga 2, articolo TAZ"));
    Document abroad = draft("FT", 19, bar, {{"MAC", 1}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    EXPECT_EQ(refused(saved(abroad)), refusal::file_needs_euro);
    // The same credit note that went out above is now refused, and the missing setting is named.
    agree("");
    EXPECT_EQ(Case(refused(saved(credit)), sent.at), Case(refusal::firm_setting_missing, "tarvo.fornitore"));
}

}
}
