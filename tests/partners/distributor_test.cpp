/*
 * Checks the files exchanged with a distributor: purchase orders go out as heads, rows and
 * parties, customers' orders as heads and rows, and the answers that come back are searched for
 * refusals. A test saves a confirmed order, adjusts its head or the cards behind it, calls an
 * export and reads the fixed-width files back by field name. Adding an order leaves the files
 * waiting in Prova_Out, where further orders are appended; creating and transmitting moves them on
 * to Prova_Out/Old. The tests share the fixture's agreed settings, which decide dealer number,
 * file suffix and tender, and many of them check that a refused order leaves the waiting files as
 * they were.
 */
#include "common/errors.h"
#include "common/partners.h"
#include "norvo/partners/distributor/customer_files.h"
#include "norvo/partners/distributor/purchase_files.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"
#include "tests/partners/distributor_reader.h"
#include "tests/partners/partner_orders.h"

#include <filesystem>

namespace norvo {
namespace {

using Wanted = std::vector<std::pair<std::string, std::string>>;

// Compares just the fields named, so a test can leave out those it has no opinion on. The field
// name is printed on failure, since the loop would otherwise hide which one differed.
void expect(const DistributorRecord& record, const Wanted& fields)
{
    for (const auto& [name, text] : fields)
        EXPECT_EQ(record[name], text) << name;
}

class Distributor : public PartnerOrders {
protected:
    Distributor()
    {
        // Switched on for the whole program and not for this object, which is why the destructor
        // switches it off again.
        turn(program_option::reseller, true);
        agree(
            "distributore.concessionario = 004711\ndistributore.seconda.concessionario = 004712\n"
            "distributore.seconda.suffisso = SEC\ndistributore.articoli_p = ZUC\n"
            "distributore.ag1 = GARA1\ndistributore.ag1.gara = Scuole\n"
            "distributore.ag13 = GARA13\ndistributore.ag13.gara = Comuni 2026\ndistributore.ag13.cig = 77A\n"
            "distributore.ag18 = GARA18\ndistributore.ag18.cig = 0123456789\n"
            "distributore.corriere = VOLO\ndistributore.appalto.cliente = Ministero\n"
            "distributore.appalto.titolo = Banchi\ndistributore.appalto.lotto = 2\n"
            "distributore.appalto.contratto = C7\ndistributore.appalto.pagamento = 30 giorni\n");
        // Cups are ordered in boxes SC of 12 pieces PZ. The supplier's own code matters for the
        // purchase files, which name the article by it: T-1 and not TAZ.
        change(DBMG::by_code("TAZ"), [](auto& card) {
            card.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
            card.set(DBMG::service_code, "S-1");
            card[DBMG::supplier[0]].set(DBMG::Supplier::own_code, "T-1");
        });
        change(DBMG::by_code("MAC"),
            [](auto& card) { card[DBMG::supplier[0]].set(DBMG::Supplier::own_code, "M-1"); });
    }
    ~Distributor() override
    {
        // The clock outlives the test that installed it, so it is taken out here even for tests
        // that did not touch it.
        install_clock(nullptr);
        turn(program_option::reseller, false);
    }

    // Two boxes of cups between two texts, and a machine.
    template <class Side> OrderOf<Side> ordered(std::string_view party)
    {
        return confirmed_order<Side>(party, {{"TAZ", 2}, {"MAC", 1}}, [&](auto& order) {
            // The unit must be set before the texts are put in, because the first text pushes the
            // cups from index 0 to index 1.
            TradeRow(Side::fields.row, order.rows[0].bytes()).set(&OfRow::unit, "SC");
            describe<Side>(order, 0, "Consegnare al piano terra, suonare due vo");
            // Index 2 counts the text just put in front, so this one lands between the cups and
            // the machine. The machine thus becomes row 4 of the order, the number that a refusal
            // reports. The carriage return has to come out as a blank.
            describe<Side>(order, 2, "Citofono\rguasto");
        });
    }
    void rewrite(const OrderOf<Buying>& order, const std::function<void(Record<DBAQ::Stored>&)>& set)
    {
        // Type 16 is what makes a purchase order one for the distributor; without it the export
        // answers not_for_distributor. That is why some tests call this with a function that does
        // nothing. The type is set first, so the caller's function could still override it.
        change(DBAQ::by_internal_number(order.head[DBAQ::internal_number]), [&](auto& head) {
            head.set(DBAQ::type, "16");
            set(head);
        });
    }
    // A customer under a contract.
    static std::string party(const std::string& code)
    {
        // The name has 42 letters and the contact texts are long as well, so that the tests can
        // see where the fields cut them. The second character of the code passed in, such as & or
        // #, is what tells one contract from another.
        Record<DBCF::Stored> card;
        card.set(DBCF::CFCD, code).set(DBCF::CFDE, "Istituto tecnico statale Leonardo da Vinci");
        card.set(DBCF::CFrt, "0522 1234")
            .set(DBCF::CFno, "chiedere di Anna Maria Bianchi")
            .set(DBCF::CFrn, "Anna");
        card.set(DBCF::CF1b, "Segreteria").set(DBCF::CFte, "0522 99").set(DBCF::CF1a, "Aula 3");
        EXPECT_GT(add_card(card), 0);
        return code;
    }
    std::string old(const std::string& name) const
    {
        // Joins the files whose path ends in this name, whatever stands before it, and gives an
        // empty string if there are none. The order of joining is not defined, so a test should
        // expect one match at most. The folder itself must exist, or the iterator throws.
        std::string all;
        for (const auto& file : std::filesystem::directory_iterator(scratch / "Prova_Out/Old"))
            if (file.path().string().ends_with(name))
                all += contents_of(file.path());
        return all;
    }
};

TEST_F(Distributor, gets_a_purchase_order_as_three_files)
{
    const auto order = ordered<Buying>(wholesaler);
    rewrite(order, [](auto& head) {
        // The number has seven digits and the file has room for six: 1234567 becomes 123456, in
        // both places where the head repeats it.
        head.set(DBAQ::invoiced, bar).set(DBAQ::destination, party("C&0001")).set(DBAQ::number, 1'234'567);
        head.set(DBAQ::remarks, "+XY").set(DBAQ::delivery_date, march(20));
    });
    ASSERT_EQ(crea_e_trasmetti_file_halmex(order.number(), sent), 0);
    // The call answers 0 although its message begins with an error: the result and the text have
    // to be checked separately.
    EXPECT_TRUE(sent.said.starts_with("errore = -2412 - in crea_e_trasmetti_file_halmex.")) << sent.said;
    EXPECT_TRUE(sent.path.ends_with("Prova_Out/Old"));

    const auto heads = read_records(axoct, old("AXOCT00F.AXOCTTLV"));
    ASSERT_EQ(heads.size(), 1U);
    // The text ahead of the first article becomes the notes of the head, cut to what fits. Rows
    // counts the articles alone, 002 of four order rows, and the XY after the plus sign in the
    // remarks becomes the type.
    expect(heads[0],
        {{"dealer", "004711"}, {"number", "123456"}, {"type", "XY"}, {"date", "20260320"}, {"company", "AS"},
            {"shipment", "O"}, {"consignee", "D"}, {"number again", "123456"},
            {"notes", "Consegnare al piano terra, suonare"}, {"invoiced", "C00001"},
            {"destination", "C&0001"}, {"choices", "NSN"}, {"only destination", ""}, {"rows", "002"},
            {"I", "I"}, {"agreement", ""}});
    const auto rows = read_records(axocr, old("AXOCR00F.AXOCRTLV"));
    ASSERT_EQ(rows.size(), 2U);
    // Rows are numbered in tens, and 2 boxes are written as 24 pieces. The text that follows an
    // article in the order goes into that article's notes, so the machine has none.
    expect(rows[0],
        {{"order", "123456"}, {"row", "00010"}, {"article", "T-1"}, {"quantity", "24,00"},
            {"date", "20260320"}, {"price kind", "P"}, {"notes", "Citofono guasto"}, {"I", "I"},
            {"price", ""}, {"has agreement", "N"}});
    expect(rows[1], {{"row", "00020"}, {"article", "M-1"}, {"quantity", "01,00"}, {"notes", ""}});
    const auto parties = read_records(axdes, old("AXDES00F.AXDESTLV"));
    ASSERT_EQ(parties.size(), 2U);
    expect(parties[0], {{"code", "C00001"}, {"name", "Bar Aurora"}});
    // The name is cut after 35 letters and its next five go into the field more; the rest is lost.
    // Contact joins telephone and note with a blank and stops after 30.
    expect(parties[1],
        {{"code", "C&0001"}, {"name", "Istituto tecnico statale Leonardo d"}, {"more", "a Vin"},
            {"contact", "0522 1234 chiedere di Anna Mar"}, {"reference", "Anna"}});
}

TEST_F(Distributor, gets_the_head_alone_of_an_order_of_texts)
{
    const auto order = confirmed_order<Buying>(wholesaler, {{"TAZ", 1}}, [](auto& typed) {
        // With the article gone, the text is the order's one row. Such an order is not refused:
        // its head is written with a count of 000 and the file of rows stays empty.
        typed.rows.clear();
        describe<Buying>(typed, 0, "Come per telefono");
    });
    rewrite(order, [](auto& head) { head.set(DBAQ::invoiced, bar); });
    ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
    const auto heads = read_records(axoct, out("AXOCT00F.AXOCTTLV"));
    ASSERT_EQ(heads.size(), 1U);
    expect(heads[0], {{"notes", "Come per telefono"}, {"rows", "000"}});
    EXPECT_EQ(out("AXOCR00F.AXOCRTLV"), "");
}

TEST_F(Distributor, gets_as_many_records_whatever_the_cards_say)
{
    // Quotes, a semicolon, a tab, a euro sign and a line break go into the customer's card, the
    // head and the rows at once. The number of records would change if the line break reached a
    // file.
    const std::string wild = "\"Zoè\";\t5 €\r\nfine";
    const std::string school = party("C&0001");
    change(DBCF::by_code(school),
        [&](auto& card) { card.set(DBCF::CFDE, wild).set(DBCF::CFno, wild).set(DBCF::CFin, wild); });
    const auto order = confirmed_order<Buying>(wholesaler, {{"MAC", 1}}, [&](auto& typed) {
        describe<Buying>(typed, 0, wild);
        describe<Buying>(typed, 2, wild);
    });
    rewrite(order, [&](auto& head) {
        head.set(DBAQ::invoiced, bar)
            .set(DBAQ::destination, school)
            .set(DBAQ::remarks, wild)
            .set(DBAQ::carrier_text, wild);
    });
    ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
    EXPECT_EQ(read_records(axoct, out("AXOCT00F.AXOCTTLV")).size(), 1U);
    EXPECT_EQ(read_records(axocr, out("AXOCR00F.AXOCRTLV")).size(), 1U);
    EXPECT_EQ(read_records(axdes, out("AXDES00F.AXDESTLV")).size(), 2U);
}

TEST_F(Distributor, reads_the_contract_in_the_destination_and_the_agreement)
{
    Record<DBAC::Stored> agreement;
    agreement.set(DBAC::ACCD, "GARA13").set(DBAC::ACcl, bar).set(DBAC::ACri, "RIF-13");
    agreement.set(DBAC::ACda, march(1)).set(DBAC::ACal, march(31));
    // The agreement is stored without rows; its reference, customer and two dates are what the
    // head of the file quotes.
    WholeCard<DBAC::Stored, DBRQ::Stored> card;
    card.head = agreement;
    ASSERT_GT(put_card(card), 0);
    const std::string school = party("C#0001");
    const std::string ministry = party("C_0001");
    const auto order = ordered<Buying>(wholesaler);
    // One order is sent four times with different heads. GARA13 at the school goes to the second
    // dealer and so to the files with the suffix SEC, and its card supplies RIF-13. GARA1 has no
    // card here, and its own code is written instead.
    const struct {
        std::string destination, agreement, marker, remarks, file;
        Wanted fields;
    } cases[] = {
        {school, "GARA13", "", "", "SEC",
            {{"dealer", "004712"}, {"company", "A"}, {"type", "OO"}, {"tender", "Comuni 2026"},
                {"tender id", "77A"}, {"agreement", "RIF-13"}, {"validity", "01/03/2026-31/03/2026"},
                {"agreed with", "Bar Aurora"}, {"carrier", "FN"}, {"service", "C47"}, {"choices", "NSS"},
                {"consignee", "C"}, {"only destination", "C#0001"}}},
        {school, "GARA1", "", "+OBS", "TLV",
            {{"company", "AS"}, {"type", "OD"}, {"tender", "Scuole"}, {"shipment", "P"},
                {"agreement", "GARA1"}}},
        {ministry, "", "FUJITSU", "", "TLV", {{"type", "OA"}, {"shipment", "O"}, {"site", "004711001"}}},
        {"", "GARA1", "STAMPANT", "+OBS", "TLV", {{"type", "OB"}, {"tender", ""}, {"shipment", "P"}}},
    };
    int number = 0;
    for (const auto& c : cases) {
        rewrite(order, [&](auto& head) {
            // A number that already waits in the files would be refused, so the order gets a new
            // one for each case.
            head.set(DBAQ::number, ++number);
            head.set(DBAQ::destination, c.destination).set(DBAQ::agreement, c.agreement);
            head.set(DBAQ::second_carrier_text, c.marker).set(DBAQ::remarks, c.remarks);
            // The text begins with the VOLO agreed as carrier, and the first case expects FN for
            // it. An order without an agreed carrier gets FR in misses_no_agreed_value.
            head.set(DBAQ::carrier_text, "VOLO SPA");
        });
        ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
        const auto heads = read_records(axoct, out("AXOCT00F.AXOCT" + c.file));
        // The files grow from case to case, so the head just written is the last one.
        expect(heads.back(), c.fields);
    }
    // Three of the four cases went to this file with two rows each, which makes 6. Rows 0 and 1
    // belong to GARA1, and rows 2 and 3 to the ministry, whose agreed contract data fill the notes
    // at fixed places.
    const auto rows = read_records(axocr, out("AXOCR00F.AXOCRTLV"));
    ASSERT_EQ(rows.size(), 6U);
    EXPECT_EQ(rows[0]["price kind"], "R");
    EXPECT_EQ(rows[2]["notes"].substr(0, 11), "$$Ministero");
    EXPECT_EQ(rows[2]["notes"].substr(252), "Fornitore :  Tolvanek S.p.a.");
}

TEST_F(Distributor, pays_a_piece_its_share_of_a_box)
{
    const auto order = confirmed_order<Buying>(wholesaler, {{"TAZ", 2}}, [](auto& typed) {
        // An agreement on the row itself brings price and agreement into the file, which otherwise
        // leaves the price empty and says N. The quantity is sent as 24 pieces, so the price of a
        // box has to be divided by 12 to match. Of the reference, the part before the slash
        // becomes the lot.
        typed.rows[0].set(DBRA::unit, "SC").set(DBRA::agreement, "GARA13").set(DBRA::reference, "L7/b");
    });
    rewrite(order, [](auto&) {});
    ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
    expect(read_records(axocr, out("AXOCR00F.AXOCRTLV")).at(0),
        {{"quantity", "24,00"}, {"price", "0000000075000"}, {"agreement", "GARA13"}, {"has agreement", "S"},
            {"lot", "L7"}});
}

TEST_F(Distributor, reads_quantities_of_five_letters)
{
    // Decimals give way as the number grows: 2,5 has room for two, 100,5 for one and 100 for none.
    // 100,25 would need six characters and is refused, since cutting it would change the quantity.
    const struct {
        Dec quantity;
        const char* written;
        Result refused = 0;
    } cases[] = {{"2,5"_d, "02,50"}, {100, "00100"}, {99999, "99999"}, {"100,5"_d, "100,5"},
        {"100,25"_d, "", refusal::figure_too_long}, {100000, "", refusal::figure_too_long},
        {-1, "", refusal::negative_quantity}};
    for (const auto& c : cases) {
        const auto order = confirmed_order<Buying>(wholesaler, {{"MAC", c.quantity}});
        rewrite(order, [](auto&) {});
        EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), c.refused) << c.quantity.text();
        // An empty text marks a refused case, which adds no row to look at. The files are shared
        // by the loop, so the accepted row is the last.
        if (*c.written) {
            EXPECT_EQ(read_records(axocr, out("AXOCR00F.AXOCRTLV")).back()["quantity"], c.written);
        }
    }
}

TEST_F(Distributor, is_told_which_article_and_which_euros_are_meant)
{
    const auto order = confirmed_order<Buying>(
        wholesaler, {{"MAC", 1}}, [](auto& typed) { typed.rows[0].set(DBRA::agreement, "GARA13"); });
    // The currency is refused before the article is looked at; it must be in order again for the
    // second refusal to show.
    rewrite(order, [](auto& head) { head.set(DBAQ::currency, "US"); });
    EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), refusal::file_needs_euro);
    rewrite(order, [](auto& head) { head.set(DBAQ::currency, ""); });
    change(
        DBMG::by_code("MAC"), [](auto& card) { card[DBMG::supplier[0]].set(DBMG::Supplier::own_code, ""); });
    EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), refusal::article_without_suppliers_code);
    EXPECT_EQ(sent.at, "Riga 1, articolo MAC");
    // Neither refusal may leave a row behind.
    EXPECT_EQ(out("AXOCR00F.AXOCRTLV"), "");
}

TEST_F(Distributor, gets_whole_orders_or_nothing)
{
    const auto order = ordered<Buying>(wholesaler);
    // The order has not been through rewrite yet and lacks type 16.
    EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), refusal::not_for_distributor);
    rewrite(order, [](auto& head) { head.set(DBAQ::invoiced, bar); });
    ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
    const std::string files[] = {"AXOCT00F.AXOCTTLV", "AXOCR00F.AXOCRTLV", "AXDES00F.AXDESTLV"};
    std::vector<std::string> before;
    for (const std::string& file : files)
        before.push_back(out(file));
    const auto expect_unchanged = [&] {
        for (std::size_t i = 0; i < std::size(files); ++i)
            EXPECT_EQ(out(files[i]), before[i]) << files[i];
    };
    // Until the files are sent, the same number cannot be added twice. The check that writes
    // nothing must give the same answer as the export.
    EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), refusal::order_number_waits);
    EXPECT_EQ(distributor::check_purchase(order.number(), sent), refusal::order_number_waits);
    expect_unchanged();
    rewrite(order, [](auto& head) { head.set(DBAQ::number, 2); });
    // The disk gives out at four settings, 0 to 3, to catch the export between its files. Whatever
    // was already appended must be taken back, in the other files too.
    for (int written = 0; written < 4; ++written) {
        const FullDisk full(written);
        EXPECT_LT(aggiungi_a_file_halmex(order.number(), sent), 0) << written;
        expect_unchanged();
    }
    // A stop has left another order's rows without their head.
    std::ofstream(scratch / "Prova_Out/AXOCT00F.AXOCTTLV.before") << before[0].size() << "\n"
                                                                  << before[1].size() << "\n"
                                                                  << before[2].size() << "\n";
    // The file ending in .before holds the lengths of heads, rows and parties, in that order. The
    // next export must cut the files back to them before it appends; otherwise these 10 characters
    // would shift the rows that follow. Both streams are temporaries and so are closed before the
    // export runs.
    std::ofstream(scratch / "Prova_Out/AXOCR00F.AXOCRTLV", std::ios::app) << "half a row";
    ASSERT_EQ(aggiungi_a_file_halmex(order.number(), sent), 0);
    EXPECT_EQ(read_records(axocr, out(files[1])).size(), 4U);
    for (std::size_t i = 0; i < std::size(files); ++i)
        before[i] = out(files[i]);
    // Number 2 is waiting by now, yet the missing article is the refusal reported, so the articles
    // are checked before the number. The cups ahead of it are valid and still must not be written.
    ASSERT_GE(remove_record(find_record(DBMG::by_code("MAC"))), 0);
    EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent), refusal::not_in_archive);
    EXPECT_EQ(sent.at, "Riga 4, articolo MAC");
    expect_unchanged();
}

TEST_F(Distributor, leaves_the_second_carriers_name_whole)
{
    OrderSheet<Selling> sheet(bar);
    sheet.order("MAC", 1);
    sheet.type(Selling::fields.head.second_carrier_text, "Bartolini Corriere");
    // Saving puts four blanks in front of the text. The second save must find them there and not
    // add four more.
    EXPECT_EQ(sheet.save().head[DBOR::second_carrier_text], "    Bartolini Corriere");
    EXPECT_EQ(sheet.save().head[DBOR::second_carrier_text], "    Bartolini Corriere");
}

// Something of the same name lies in the way of the second file.
TEST_F(Distributor, gets_no_file_without_the_others)
{
    const auto order = ordered<Buying>(wholesaler);
    rewrite(order, [](auto&) {});
    // A standing clock gives both calls the same time, so the second asks for names that are
    // already taken in Old.
    install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 31}; });
    ASSERT_EQ(crea_e_trasmetti_file_halmex(order.number(), sent), 0);
    // Just the heads are taken away: their file can be moved the second time, while the rows meet
    // the copy left from the first call.
    for (const auto& file : std::filesystem::directory_iterator(scratch / "Prova_Out/Old"))
        if (file.path().string().ends_with("AXOCT00F.AXOCTTLV"))
            std::filesystem::remove(file.path());
    ASSERT_EQ(crea_e_trasmetti_file_halmex(order.number(), sent), 0);
    // The files are back together in Prova_Out, ready for another attempt, and the heads that had
    // a free name are not left behind in Old. The call still answers 0, because the order itself
    // was written.
    EXPECT_EQ(read_records(axoct, out("AXOCT00F.AXOCTTLV")).size(), 1U);
    EXPECT_EQ(read_records(axocr, out("AXOCR00F.AXOCRTLV")).size(), 2U);
    EXPECT_EQ(old("AXOCT00F.AXOCTTLV"), "");
}

TEST_F(Distributor, misses_no_agreed_value)
{
    // These settings replace the fixture's. The main dealer number is missing, ag14 has no gara,
    // and ag12 has neither gara nor cig.
    agree("distributore.seconda.concessionario = 004712\ndistributore.seconda.suffisso = SEC\n"
          "distributore.ag13.gara = Comuni 2026\ndistributore.ag14 = GARA14\ndistributore.ag14.cig = 77B\n"
          "distributore.ag12 = GARA12\n");
    const auto order = ordered<Buying>(wholesaler);
    // The missing names come back together in sent.at, separated by commas. C*0001 needs ag16
    // without naming an agreement, so the destination's code alone can choose one. An empty text
    // in the last column means the order is accepted.
    const struct {
        std::string destination, agreement, marker, missing;
    } cases[] = {
        {"C#0001", "", "FUJITSU", "distributore.concessionario"},
        {"C*0001", "", "", "distributore.ag16"},
        {"C_0001", "", "",
            "distributore.appalto.cliente, distributore.appalto.titolo, distributore.appalto.lotto, "
            "distributore.appalto.contratto, distributore.appalto.pagamento"},
        {"C#0001", "GARA12", "", "distributore.ag12.gara, distributore.ag12.cig"},
        {"C#0001", "GARA14", "", ""},
    };
    for (const auto& c : cases) {
        rewrite(order, [&](auto& head) {
            head.set(DBAQ::destination, c.destination).set(DBAQ::agreement, c.agreement);
            head.set(DBAQ::second_carrier_text, c.marker).set(DBAQ::remarks, "+OAG");
        });
        EXPECT_EQ(aggiungi_a_file_halmex(order.number(), sent),
            c.missing.empty() ? Result() : Result(refusal::firm_setting_missing));
        EXPECT_EQ(sent.at, c.missing);
    }
    // GARA14 has a cig of its own but takes the tender from ag13, which is why its missing gara
    // was not reported. It is the first head in this file because the cases before it were
    // refused.
    expect(read_records(axoct, out("AXOCT00F.AXOCTSEC")).at(0),
        {{"tender", "Comuni 2026"}, {"tender id", "77B"}, {"carrier", "FR"}});
}

TEST_F(Distributor, delivers_to_our_customers)
{
    change(DBCF::by_code(hotel), [](auto& card) {
        card.set(DBCF::CFDE, "Caffè Più").set(DBCF::CFno, "Al mattino").set(DBCF::CFEM, "bar@example.it");
    });
    const auto order = ordered<Selling>(bar);
    change(DBOR::by_internal_number(order.head[DBOR::internal_number]), [](auto& head) {
        // The order was saved with a destination already typed. Those fields must be emptied,
        // because typed text goes before the card of the new destination.
        head.set(DBOR::destination, hotel).set(DBOR::causal, "9095").set(DBOR::agreement, "GARA18");
        for (const auto& typed :
            {DBOR::destination_name, DBOR::destination_more_name, DBOR::destination_address,
                DBOR::destination_town, DBOR::destination_postcode, DBOR::destination_province})
            head.set(typed, "");
    });
    ASSERT_EQ(cdep_crea_e_trasmetti_file_halmex(order.number(), sent), 0);
    // Here too the result is 0 while the message carries a negative number.
    EXPECT_NE(sent.said.find(
                  "result = -2412 (t = 0, r = 0) - generati nella cartellina Prova_In. (0 ordini 0 righe)"),
        std::string::npos)
        << sent.said;
    // These files identify the order by its internal number and not by the number that the export
    // is called with.
    const std::string number = std::to_string(order.head[DBOR::internal_number]);
    // Accented letters become blanks, so Caffè Più loses two of them. The delivery on 9 March 2026
    // is a Monday, and ready falls on the Friday before. The ticket is the cig agreed for GARA18.
    const auto heads = read_records(xsmtcti, old("XSMTCTITLV.TLV"));
    ASSERT_EQ(heads.size(), 1U);
    expect(heads[0],
        {{"account", "ITL695"}, {"order", number}, {"ready", "20260306"}, {"date", "20260309"},
            {"notes", "&l mattino"}, {"customer", "Bar Aurora"}, {"customer country", "IT"},
            {"destination", "Caff  Pi"}, {"service", "B32"}, {"I", "I"}, {"rows", "002"},
            {"mail", "bar@example.it"}, {"ticket", "0123456789"}});
    const auto rows = read_records(xsmtcri, old("XSMTCRITLV.TLV"));
    ASSERT_EQ(rows.size(), 2U);
    expect(rows[0],
        {{"order", number}, {"row", "00010"}, {"article", "TAZ"}, {"service code", "S-1"},
            {"suppliers code", "T-1"}, {"quantity", "00024000,00"}, {"date", "20260309"}, {"note", ""}});
    // Unlike in the purchase files, the first text does not go to the head but to the note of row
    // 00020. Its 41 letters are split after 35, five more follow in the next field and the last
    // one is dropped.
    expect(rows[1],
        {{"row", "00020"}, {"note", "Consegnare al piano terra, suonare"}, {"rest of note", "due v"},
            {"second note", ""}});
}

TEST_F(Distributor, delivers_where_somebody_has_typed)
{
    const auto order = ordered<Selling>(bar);
    // No code is given for a destination here, and the typed name and town are enough to replace
    // the customer's own.
    change(DBOR::by_internal_number(order.head[DBOR::internal_number]), [](auto& head) {
        head.set(DBOR::destination_name, "Cantiere").set(DBOR::destination_town, "Carpi");
    });
    ASSERT_EQ(cdep_crea_e_trasmetti_file_halmex(order.number(), sent), 0);
    const auto heads = read_records(xsmtcti, old("XSMTCTITLV.TLV"));
    ASSERT_EQ(heads.size(), 1U);
    expect(heads[0],
        {{"customer", "Bar Aurora"}, {"destination", "Cantiere"}, {"town", "Carpi"}, {"country", "IT"}});
}

TEST_F(Distributor, is_told_of_an_order_that_waits_on)
{
    // A plain file takes the name of the folder Old, so the finished files cannot be moved there.
    // Its parent must exist first, or the stream would not open.
    std::filesystem::create_directories(scratch / "Prova_Out");
    std::ofstream(scratch / "Prova_Out/Old") << "no folder";
    ASSERT_EQ(cdep_crea_e_trasmetti_file_halmex(ordered<Selling>(bar).number(), sent), 0);
    EXPECT_TRUE(sent.said.starts_with("errore = -")) << sent.said;
    EXPECT_NE(sent.said.find(" - in cdep_crea_e_trasmetti_file_halmex."), std::string::npos) << sent.said;
    // The path leads to the file that stayed behind and not to the folder it should have reached.
    EXPECT_TRUE(sent.path.ends_with("XSMTCTITLV.TLV")) << sent.path;
}

TEST(DistributorBid, is_read_from_the_agreements_code)
{
    // The bid fills ten places in each case, with blanks behind a shorter one or none at all.
    // Letters between prefix and digits are skipped, as in AQ-Z.
    const struct {
        const char *agreement, *bid;
    } cases[] = {
        {"", "          "},
        {"AQ", "          "},
        {"AQ7", "7         "},
        {"AQ0123456789X", "0123456789"},  // one letter more than there is room for
        {"AQ-Z0123456789", "0123456789"},
        {"GARA-Z0123456789", "0123456789"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(take_bid(c.agreement), c.bid) << c.agreement;
}

TEST_F(Distributor, answers_with_the_first_refused_record)
{
    // Builds an answer from blank records laid end to end without line breaks, each with a code
    // written at the given place. Every call overwrites the same file.
    const auto answered = [&](std::size_t length, std::size_t place, const std::vector<std::string>& codes) {
        std::string text;
        for (const std::string& code : codes) {
            text += std::string(length, ' ');
            // The record just added starts at size minus length. As many characters are replaced
            // as the code has, so the record keeps its length.
            text.replace(text.size() - length + place, code.size(), code);
        }
        std::ofstream(scratch / "answer") << text;
        return scratch / "answer";
    };
    HalmexAnswers answers;
    // A blank code means accepted. The first refusal counts, 0123 in record 2, and comes back as
    // -123; the later 0007 changes nothing.
    EXPECT_EQ(check_halmex_testate(answered(1173, 187, {"    ", "0123", "0007"}), answers), -123);
    EXPECT_EQ(answers.last_num_testate, 3);
    EXPECT_EQ(answers.last_err_testate, 2);
    // The rows have not been checked yet, which -1 tells apart from the 0 of a check without
    // refusals.
    EXPECT_EQ(answers.last_err_righe, -1);
    EXPECT_EQ(check_halmex_righe(answered(790, 605, {"    ", "    "}), answers), 0);
    EXPECT_EQ(answers.last_num_righe, 2);
    EXPECT_EQ(answers.last_err_righe, 0);
    // A code that is no number must still give a negative result, and so must an answer without
    // records.
    EXPECT_LT(check_halmex_righe(answered(790, 605, {"ERR "}), answers), 0);
    EXPECT_EQ(check_halmex_righe(answered(790, 605, {}), answers), -1);
}

}
}
