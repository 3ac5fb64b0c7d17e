// The files are written here as the customers write them.
#include "common/contracts.h"
#include "common/documents.h"
#include "common/errors.h"
#include "common/orders.h"
#include "common/partners.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/marks.h"
#include "norvo/orders/order_verification.h"
#include "norvo/partners/contracts/run.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "tests/database/failing_write.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/partner_orders.h"

namespace norvo {
namespace {

// The two destinations of the tests. In documents in XML they go by the numbers 000711 and 000712,
// which the fixture puts on their cards.
constexpr std::string_view office = "C00002";
constexpr std::string_view town_hall = "C00003";

// For any contract; articles are added by each
const std::string parties = "cliente = C00001;fornitore = F00004;tipo_ordine = OC;tipo_acquisto = OF;";

// Each test agrees on the settings of a contract, writes a customer's file and has it turned into
// orders, then looks at the orders, the journal and the counts in `told`.
class ContractFiles : public PartnerOrders {
protected:
    // The card of `office` is filled because the orders copy from it: "F711", "Neri " and "0522 1"
    // become the remarks "F711#Neri0522 1", and the other two texts become the carrier and the
    // delivery text. `town_hall` has just its number.
    ContractFiles()
    {
        change(DBCF::by_code(office), [](auto& card) {
            card.set(DBCF::CFCA, "000711").set(DBCF::CFRI, "F711").set(DBCF::CFte, "0522 1");
            card.set(DBCF::CF1a, "Corriere").set(DBCF::CF1b, "Neri ").set(DBCF::CF1c, "Porto franco");
        });
        change(DBCF::by_code(town_hall), [](auto& card) { card.set(DBCF::CFCA, "000712"); });
        // How many orders there are before the file is read. `orders` leaves out that many, so a
        // test that reads in a loop sets both counts again for each pass.
        first_sold = count<Selling>();
        first_bought = count<Buying>();
    }

    // Costs 10 from the supplier and 15 for the customer, 12 by the price list to come.
    static void add_article(const std::string& code, const std::string& other_code = {})
    {
        // A copy of TAZ, so that whatever is not set below is filled in as on a usual article. The
        // quantities committed and on order are emptied, or the new article would start with those
        // of TAZ.
        Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
        article.set(DBMG::MGCD, code).set(DBMG::alternative_code, other_code).set(DBMG::description, code);
        article.set(DBMG::purchase_offer, euro(10)).set(DBMG::sale_offer, euro(15));
        article.set(DBMG::next_price, euro(12))
            .set(DBMG::surcharge, 5)
            .set(DBMG::committed, {})
            .set(DBMG::on_order, {});
        ASSERT_GT(store_record(article, 0), 0);
    }
    // "cliente = C00001;articolo.kit = A, B" of one contract; the articles of a value are made.
    static void agree_on(const std::string& contract, const std::string& values)
    {
        // Each value gets its full key: "cliente = C00001" for the contract mepa becomes
        // "contratto.mepa.cliente = C00001".
        std::string lines;
        std::istringstream all(values);
        for (std::string value; std::getline(all, value, ';');)
            lines += "contratto." + contract + "." + value + "\n";
        agree(lines);
        for (const std::string name : {"articolo", "garanzia", "servizio"})
            for (std::size_t at = 0; (at = lines.find("." + name, at)) != lines.npos; ++at) {
                // The text between the `=` and the end of the line. From ".articolo.kit = A1, A2,
                // A3" it takes " A1, A2, A3", which is then read word by word.
                std::istringstream codes(
                    lines.substr(lines.find('=', at) + 1, lines.find('\n', at) - lines.find('=', at) - 1));
                for (std::string code; codes >> code;)
                    if (std::erase(code, ','); !has_record(DBMG::by_code(code)))
                        add_article(code);
            }
    }

    template <class Side> static std::size_t count() { return all(Side::by_internal_number()).size(); }
    // Those that the file has brought.
    template <class Side> std::vector<OrderOf<Side>> orders() const
    {
        // Sales and purchases are counted apart, since a file may bring the first without the
        // second.
        const std::size_t first = Side::purchases ? first_bought : first_sold;
        const auto heads = all(Side::by_internal_number());
        // Relies on new orders having the highest internal numbers: those behind the first `first`
        // heads are the ones from the file. The result is in the order in which they were written.
        std::vector<OrderOf<Side>> orders(heads.size() - first);
        for (std::size_t i = 0; i < orders.size(); ++i)
            EXPECT_GE(read_card(heads[first + i][Side::internal_number], orders[i]), 0);
        return orders;
    }

    // Does what a user would do with the file, with nobody at the screen. The journal and the
    // counts start afresh, so they speak of this reading alone, while the orders of earlier
    // readings remain in the archive.
    Result read(Code command, std::string file, int stop_after = -1)
    {
        // The tests write `|` for a tab to stay legible, so a file cannot contain a real `|`.
        std::ranges::replace(file, '|', '\t');
        const std::string path = scratch / "order.txt";
        // Binary, so that the line ends stay as each test wrote them. The stream is a temporary
        // and is closed at the end of this statement, before the file is read.
        std::ofstream(path, std::ios::binary) << file;
        Unattended nobody;
        nobody.stop_after = stop_after;
        journal = PartnerJournal("");
        told = {};
        return generate_contract_orders(command, path, journal, told);
    }
    // An empty `text` is found in any line, so cases without an expected message pass as long as
    // the journal has a line.
    bool says(std::string_view text) const
    {
        return std::ranges::any_of(
            journal.lines(), [&](const std::string& line) { return line.find(text) != line.npos; });
    }

    PartnerJournal journal {""};
    ContractOrders told;
    // The orders there were on each side before the file; see `orders`.
    std::size_t first_sold = 0;
    std::size_t first_bought = 0;
};

// "2 PRN, 'Piano terra'"
template <class Side> std::string goods_of(const OrderOf<Side>& order)
{
    // The two kinds of rows have different fields. `if constexpr` in a generic lambda compiles
    // only the branch that fits the side.
    const auto description = [](const auto& row) {
        if constexpr (Side::purchases)
            return std::string(row[DBRA::description]);
        else
            return std::string(row[DBRO::description]);
    };
    std::string goods;
    for (const auto& row : order.rows) {
        const std::string article = row[Side::article];
        // An article that starts with `#` marks a row of text, which is shown in quotes. Other
        // rows are shown as quantity and code, such as "2 PRN".
        const std::string text = article.starts_with('#')
            ? "'" + description(row) + "'"
            : row[Side::ordered].typed().at(0).text() + " " + article;
        goods += (goods.empty() ? "" : ", ") + text;
    }
    return goods;
}

// A file of each, and what becomes of it.
struct ContractCase {
    // Four letters that `load_big` turns into the code of the command.
    const char* command;
    const char* contract;
    std::string values;
    // With `|` for the tabs, which `read` puts in.
    std::string file;
    std::string sold;
    // Empty where the contract makes no order to the supplier.
    std::string bought;
    const char* journal;
};

// Each case goes with the shared `parties`, so `values` holds just what is special to its
// contract. The texts for `sold` and `bought` are in the form of `goods_of`, and the order of the
// rows counts.
std::vector<ContractCase> contract_cases()
{
    // The row of dashes that one contract puts between its texts and its goods.
    const std::string line = "'" + std::string(40, '-') + "'";
    // Some rows come from more than one number. In the first case for MLPC, 3 and 2 machines give
    // 3 DSK and 2 LAP but 5 DSP, as each of them gets a display. In the first case the guarantees
    // G62 and G20 are sold and not bought. A quantity of 0 can still make an order of texts, as
    // the second GNRC shows. The first four files end in "\n", "\r\n", "\r" and nothing, and all
    // must be read alike.
    return {
        {"KPZS", "stampanti",
            "articolo.6200 = P62;garanzia.6200 = G62;articolo.2090 = P20;garanzia.2090 = G20",
            "C00002|2|0|1|200326|25032026|Piano terra\n", "'Piano terra', 2 P62, 2 G62, 1 P20, 1 G20",
            "'Piano terra', 2 P62, 1 P20", "preparata la riga d'ordine tipo 6200 qta 2 dest: C00002"},
        {"KPZR", "reintegro", "articolo.6200 = K62;articolo.3000 = K30", "C00002|2|5|1|200326||x\r\n",
            "5 K30, 2 K62", "5 K30, 2 K62", "tipo 3000 qta 5 dest: C00002"},
        {"XERO", "xerox", "articolo.P1210 = P12;articolo.cons_al_piano = PIANO",
            "C00002|1||||||||||1|200326|Uno|Due\r", "'Uno', 'Due', 1 P12, 1 PIANO",
            "'Uno', 'Due', 1 P12, 1 PIANO", "tipo cons_al_piano qta 1 dest: C00002"},
        {"GNRC", "generica", "articolo.GENERICA = PC;servizio.GENERICA = CONS;cig = 123;repertorio = R-4",
            "C00002|3|200326|250326|Scuola", "'Codice CIG : 123', 'Repertorio : R-4', 3 PC, 1 CONS",
            "'Codice CIG : 123', 'Repertorio : R-4', 3 PC, 1 CONS", "tipo GENERICA qta 3 dest: C00002"},
        {"GNRC", "generica", "cig = 123;repertorio = R-4", "C00002|0|200326|250326|Scuola",
            "'Codice CIG : 123', 'Repertorio : R-4'", "'Codice CIG : 123', 'Repertorio : R-4'", ""},
        {"MERC", "vrt2009", "articolo.kit = A1, A2, A3;nome.kit = KIT", "c00001|c00002|2|200326|Ufficio",
            "'Ufficio', 'PREAVVISO TELEFONICO', " + line + ", 2 A1, 2 A2, 2 A3", "",
            "preparata la riga d'ordine tipo KIT qta 2 dest: c00002"},
        {"MLTS", "mepa", "articolo.STP_A = PRN;servizio = PIANO",
            "C00002|2|9|3|200326|250326|260326|Uno|Due|C00001|4711|270326|100326|10",
            "'Uno', 'Due', 2 PRN, 'ETH,DOTAZ.TONER 10K, CAVO COLL.', 1 PIANO", "",
            "preparata la riga d'ordine tipo STP_A qta 2 dest: C00002"},
        {"MLTS", "mepa", "servizio = PIANO", "C00002|0||||||Uno|Due|C00001|4712", "'Uno', 'Due', 1 PIANO", "",
            ""},
        {"MLPC", "postazioni",
            "articolo.ref_dsk_dsk_i = R1;articolo.ref_dsk_lap_i = R3;articolo.DESKTOP = DSK;articolo.DISPLAY "
            "= "
            "DSP;articolo.LAPTOP = LAP;articolo.MOUSE = MOU;articolo.CASE = CAS;articolo.LOCK = "
            "LOK;articolo.KEYBOARD = KEY;articolo.DOCK = DOK",
            "C00002|3||2|||||||||||||||250326|200326|0",
            "3 R1, 2 R3, 3 DSK, 5 DSP, 2 LAP, 2 MOU, 2 CAS, 2 LOK, 2 KEY, 2 DOK", "",
            "preparata la riga d'ordine tipo DISPLAY qta 5 dest: C00002"},
        {"MLPC", "postazioni",
            "articolo.rit_lap = R12;articolo.colonna9 = R9;articolo.ref_dsk_lap_nd_i = R18;articolo.LAPTOP = "
            "LAP;articolo.MOUSE = MOU;articolo.CASE = CAS;articolo.LOCK = LOK;articolo.KEYBOARD = "
            "KEY;articolo.DOCK = DOK;articolo.qta_reb_dsk_ram3 = R17;articolo.RAM_PC3 = RA3",
            "C00002||||||||1|||4|||||6|7|250326|200326|12",
            "7 R18, 1 R9, 4 R12, 6 R17, 7 LAP, 7 MOU, 7 CAS, 7 LOK, 7 KEY, 7 DOK, 6 RA3", "",
            "preparata la riga d'ordine tipo rit_lap 4 dest: C00002"},
    };
}

}

TEST_F(ContractFiles, become_the_rows_that_each_contract_wants)
{
    for (const ContractCase& c : contract_cases()) {
        SCOPED_TRACE(std::string(c.command) + " " + c.file);
        // The cases share one archive, so each has to count anew what the ones before it left.
        first_sold = count<Selling>();
        first_bought = count<Buying>();
        agree_on(c.contract, parties + c.values);
        ASSERT_EQ(read(load_big<Code>(c.command), c.file), 0) << told.missing;
        const auto sold = orders<Selling>();
        const auto bought = orders<Buying>();
        ASSERT_EQ(sold.size(), 1u) << journal.lines().back();
        EXPECT_EQ(goods_of<Selling>(sold[0]), c.sold);
        // That there is no purchase is checked as well: a contract with an empty `bought` must not
        // write one, although `parties` names a supplier.
        ASSERT_EQ(bought.size(), c.bought.empty() ? 0u : 1u);
        if (!bought.empty()) {
            EXPECT_EQ(goods_of<Buying>(bought[0]), c.bought);
        }
        EXPECT_TRUE(says(c.journal)) << c.journal;
        EXPECT_EQ(told.sold, 1);
    }
}

TEST_F(ContractFiles, bring_terms_and_prices)
{
    agree_on("stampanti", parties + "agente = AG;articolo.6200 = P62;garanzia.6200 = G62");
    // The year may have four digits and the date slashes, where other files have 250326 or
    // 25032026.
    ASSERT_EQ(read(id("KPZS"), "C00002|2||||25/03/2026|Piano terra"), 0);
    const auto sold = orders<Selling>().at(0);
    const auto bought = orders<Buying>().at(0);
    EXPECT_EQ(sold.head[DBOR::party], bar);
    // The contract's name in capitals, as far as its eighth letter. The order to the supplier has
    // the same text in another field.
    EXPECT_EQ(sold.head[DBOR::weight], "STAMPANT");
    EXPECT_EQ(sold.head[DBOR::their_reference], "Piano terra");
    EXPECT_EQ(sold.head[DBOR::installation_date], march(25));
    EXPECT_EQ(sold.head[DBOR::remarks], "F711#Neri0522 1");
    EXPECT_EQ(sold.head[DBOR::delivery_text], "Porto franco");
    EXPECT_EQ(sold.head[DBOR::destination_name], find_record(DBCF::by_code(office))[DBCF::CFDE]);
    // Ties the sale to the purchase that was made for it: the second advance holds the internal
    // number of the other order.
    EXPECT_EQ(sold.head[DBOR::advance[1]][DBOR::Advance::number], bought.head[DBAQ::internal_number]);
    EXPECT_TRUE(sold.head[DBOR::confirmed]);
    // Row 0 is the text "Piano terra", so the goods begin at row 1.
    EXPECT_EQ(sold.rows[1][DBRO::price].euro, 15);
    // The cost comes from the price to come, 12, and not from the 10 of the supplier's offer,
    // which is the price on the purchase.
    EXPECT_EQ(sold.rows[1][DBRO::cost].euro, 12);
    EXPECT_EQ(sold.rows[1][DBRO::agent], "AG");
    EXPECT_EQ(sold.rows[1][DBRO::net_total].euro, 30);
    // 2 P62 and 2 G62 at 15 make 60, and 22 per cent on top makes 73,2.
    EXPECT_EQ(sold.head[DBOR::total].euro, "73,2"_d);

    EXPECT_EQ(bought.head[DBAQ::party], "F00004");
    EXPECT_EQ(bought.head[DBAQ::destination], office);
    EXPECT_EQ(bought.head[DBAQ::invoiced], bar);
    EXPECT_EQ(bought.head[DBAQ::second_carrier_text], "STAMPANT");
    EXPECT_EQ(bought.head[DBAQ::carrier_text], "Corriere");
    EXPECT_EQ(bought.head[DBAQ::remarks], "F711#Neri0522 1");
    EXPECT_TRUE(bought.head[DBAQ::confirmed]);
    EXPECT_EQ(bought.rows[1][DBRA::price].euro, 10);
    EXPECT_EQ(bought.rows[1][DBRA::net_total].euro, 20);
}

// `FailingWrite` is the first base, so it is set up before the fixture and taken down after it.
class AgreedContracts : protected FailingWrite, public ContractFiles { };

TEST_F(AgreedContracts, have_the_prices_of_their_agreement_or_no_order)
{
    // Of the three articles the agreement below knows P12 and GRATIS. N45 is left out on purpose
    // and has to get its usual prices.
    agree_on("xerox",
        parties + "accordo = GARA;articolo.P1210 = P12;articolo.N4525 = N45;articolo.KitN4525 = GRATIS");
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA");
    agreement.rows.emplace_back()
        .set(DBRQ::RQCA, "P12")
        .set(DBRQ::purchase_price, euro(10))
        .set(DBRQ::purchase_discount, "20")
        .set(DBRQ::sale_price, euro(14))
        .set(DBRQ::sale_discount, "5");
    // Listed without a price, which means that the contract includes it: it is sold and bought at
    // 0, and the journal does not complain of a missing price.
    agreement.rows.emplace_back().set(DBRQ::RQCA, "GRATIS");
    ASSERT_GT(put_card(agreement), 0);
    ASSERT_EQ(read(id("XERO"), "C00002|1|1|1||||||||||Uno|Due"), 0);
    const auto sold = orders<Selling>().at(0);
    const auto bought = orders<Buying>().at(0);
    EXPECT_EQ(sold.rows[2][DBRO::price].euro, 14);
    EXPECT_EQ(sold.rows[2][DBRO::discount], "5");
    // 10 less the discount of 20 per cent is 8. The purchase has this 8 as its price, while the
    // sale keeps 14 and its discount of 5 apart.
    EXPECT_EQ(sold.rows[2][DBRO::cost].euro, 8);
    EXPECT_EQ(sold.rows[2][DBRO::agreement], "GARA");
    EXPECT_EQ(bought.rows[2][DBRA::price].euro, 8);
    EXPECT_EQ(sold.rows[3][DBRO::price].euro, 15);
    EXPECT_EQ(sold.rows[3][DBRO::cost].euro, 12);
    EXPECT_EQ(bought.rows[3][DBRA::price].euro, 10);
    EXPECT_EQ(sold.rows[4][DBRO::price].euro, 0) << "the contract includes it";
    EXPECT_EQ(sold.rows[4][DBRO::cost].euro, 0);
    EXPECT_EQ(bought.rows[4][DBRA::price].euro, 0);
    EXPECT_FALSE(says("l'articolo GRATIS è senza prezzo"));

    // Makes the rows of every agreement unreadable. The upper 16 bits of `place` are the number of
    // the archive, so the records of other archives are not touched.
    execute("UPDATE record SET data = x'00' WHERE place >> 48 = "
        + std::to_string(database::find_archive(DBRQ::code)->number));
    EXPECT_EQ(read(id("XERO"), "C00002|1|1|1||||||||||Uno|Due"), 0);
    // The one order is that of the first reading. Falling back on the usual prices here would sell
    // at a price that nobody agreed on, so the order is refused instead.
    EXPECT_EQ(orders<Selling>().size(), 1u) << "without the agreed price there is no other";
    EXPECT_EQ(told.refused, 1);
    EXPECT_TRUE(says("manca un ordine. L'archivio è danneggiato"));
}

TEST_F(ContractFiles, cost_euro_also_where_a_partner_counts_in_dollars)
{
    agree_on("reintegro", parties + "articolo.3000 = K30");
    // The rate is needed before a partner can count in dollars; without one the contract is
    // refused, as the next test shows.
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    for (const std::string_view partner : {bar, std::string_view("F00004")})
        change(DBCF::by_code(partner), [](auto& card) { card.set(DBCF::CFva, "US"); });
    ASSERT_EQ(read(id("KPZR"), "C00002||4"), 0);
    const auto sold = orders<Selling>().at(0);
    EXPECT_EQ(sold.head[DBOR::currency], "");
    // The sale stays in euro although the customer's card says US: 4 at 15 are 60.
    EXPECT_EQ(sold.rows[0][DBRO::net_total].euro, 60);
    const auto bought = orders<Buying>().at(0);
    EXPECT_EQ(bought.head[DBAQ::currency], "US");
    // The purchase is in the supplier's currency: 4 at 10 are 40, and at the rate of 1,25 that is
    // 50.
    EXPECT_EQ(bought.rows[0][DBRA::net_total].euro, 50);
}

TEST_F(ContractFiles, write_nothing_when_a_value_of_the_firm_is_wrong)
{
    const std::pair<const char*, Result> cases[] = {
        {"cliente = C99999", refusal::not_in_archive},
        {"tipo_ordine = OF", refusal::not_an_order_type},
        {"fornitore = F99999", refusal::not_in_archive},
        {"fornitore = F00005", refusal::currency_without_rate},
        {"tipo_acquisto = ZZ", refusal::document_type_missing},
    };
    // This supplier counts in dollars and no rate has been set in this test, which makes the
    // fourth case.
    change(DBCF::by_code("F00005"), [](auto& card) { card.set(DBCF::CFva, "US"); });
    for (const auto& [value, why] : cases) {
        // The wrong value comes before the right one in `parties`, and the first of two equal keys
        // is the one that counts.
        agree_on("reintegro", std::string(value) + ";" + parties + "articolo.3000 = K30");
        EXPECT_EQ(read(id("KPZR"), "C00002||1"), why);
        EXPECT_EQ(told.missing, std::string("contratto.reintegro.") + value);
    }
    // Checked after all the cases: none of them may have left an order, on either side.
    EXPECT_TRUE(orders<Selling>().empty());
    EXPECT_TRUE(orders<Buying>().empty());
}

TEST_F(ContractFiles, keep_the_numbers_and_discounts_that_they_name)
{
    // The payment that the order is expected to carry. The file does not name it, so the code has
    // to be on file here.
    ASSERT_GT(add_card(Record<TBPG::Stored>().set(TBPG::CPCD, "332")), 0);
    agree_on("mepa", parties + "articolo.STP_A = PRN;servizio = PIANO");
    // The first line names number 4711, its date 100326 and a discount of 10. The second has 0 for
    // a number and no dates, and so gets the type's next number and the day of today.
    ASSERT_EQ(read(id("MLTS"),
                  "C00002|2|9|3|200326|250326|260326|Uno|Due|C00001|4711|270326|100326|10\n"
                  "C00003|||||||Uno|Due|C00001|0"),
        0);
    const auto sold = orders<Selling>();
    ASSERT_EQ(sold.size(), 2u);
    const auto& head = sold[0].head;
    EXPECT_EQ(head[DBOR::number], 4711);
    EXPECT_EQ(head[DBOR::date], march(10));
    EXPECT_EQ(head[DBOR::their_reference], "Due");
    EXPECT_EQ(head[DBOR::payment], "332");
    EXPECT_EQ(head[DBOR::appearance], "F711");
    EXPECT_EQ(head[DBOR::obsolete_quantity], 3);
    EXPECT_EQ(head[DBOR::second_review_date], march(26));
    EXPECT_EQ(head[DBOR::their_protocol_date], march(27));
    // The discount holds for the goods: 15 less 10 per cent is 13,5. The service two rows below
    // keeps its 15.
    EXPECT_EQ(sold[0].rows[2][DBRO::net_price].euro, "13,5"_d);
    EXPECT_EQ(sold[0].rows[4][DBRO::net_price].euro, 15);
    EXPECT_EQ(sold[1].head[DBOR::number], 1);  // the type's next
    EXPECT_EQ(sold[1].head[DBOR::date], today());
}

// Some destinations are refused, and the others are served.
TEST_F(ContractFiles, name_what_is_not_on_file)
{
    agree_on("reintegro", parties + "articolo.3000 = K30");
    // The empty line between the two is passed over and is not counted as refused.
    ASSERT_EQ(read(id("KPZR"), "C99999||1\n\nC00002||1\n"), 0);
    EXPECT_TRUE(says("get_cfdata - C99999"));
    EXPECT_TRUE(says("C99999 non è in archivio."));
    EXPECT_EQ(orders<Selling>().size(), 1u);
    EXPECT_EQ(told.refused, 1);

    // The setting still names K30, but its card is gone, so this shows only when an order is being
    // made.
    ASSERT_GE(remove_record(find_record(DBMG::by_code("K30"))), 0);
    ASSERT_EQ(read(id("KPZR"), "C00002|0|0\nC00002||1\nC00003||1\n"), 0);
    EXPECT_TRUE(says("non ho trovato il codice articolo - K30"));
    EXPECT_TRUE(says("dalla riga 2 in poi"));
    EXPECT_EQ(std::pair(told.sold, told.refused), std::pair(0, 2));

    agree_on("reintegro", "cliente = C00001;tipo_ordine = OC;fornitore = F00004");
    EXPECT_EQ(read(id("KPZR"), "C00002||1\n"), refusal::firm_setting_missing);
    // All the settings that are missing are named together, so that the firm can add them in one
    // go.
    EXPECT_EQ(told.missing, "contratto.reintegro.tipo_acquisto, contratto.reintegro.articolo.3000");
}

TEST_F(ContractFiles, name_the_articles_that_are_marked_as_deleted)
{
    agree_on("reintegro", parties + "articolo.3000 = K30");
    // The card is still there and is only marked. The order is made all the same, and the journal
    // warns of it.
    change(DBMG::by_code("K30"),
        [](auto& article) { database::set_mark(article.bytes(), database::Mark::greyed, true); });
    ASSERT_EQ(read(id("KPZR"), "C00002||1\n"), 0);
    EXPECT_EQ(told.sold, 1);
    EXPECT_TRUE(says("K30: Questo codice è stato eliminato dall'archivio."));
}

TEST_F(ContractFiles, write_no_order_whose_amounts_have_no_room)
{
    agree_on("reintegro", parties + "articolo.3000 = K30");
    // The first quantity is a valid number, but its amounts do not fit. That destination is
    // refused on both sides, and the next is served.
    ASSERT_EQ(read(id("KPZR"), "C00002||999999999\nC00003||1\n"), 0);
    EXPECT_EQ(std::pair(told.sold, told.refused), std::pair(1, 1));
    EXPECT_EQ(orders<Selling>().size(), 1u);
    EXPECT_EQ(orders<Buying>().size(), 1u);
    EXPECT_TRUE(says("Il numero è troppo grande"));
}

TEST_F(ContractFiles, write_nothing_when_they_are_unreadable)
{
    agree_on("stampanti", parties + "articolo.6200 = P62;garanzia.6200 = G62");
    // A line without fault stands before each bad one. That no order comes of it shows that the
    // file is read whole before anything is written.
    const std::string good = "C00002|1|||200326|200326|x\n";
    const struct {
        std::string file;
        const char* said;
    } cases[] = {
        {good + "C00002|2x", "Riga 2, campo 2: «2x» non è un numero intero."},
        {good + "C00002|-2", "Riga 2, campo 2: la quantità «-2» è negativa."},
        {good + "C00002|2,5", "«2,5» non è un numero intero."},
        {good + "C00002|1|||31022026", "Riga 2, campo 5: «31022026» non è una data."},
        {good + std::string(40, 'C') + "|1", "è troppo lungo per un codice."},
        {good + std::string(1'000'000, '9'), "è troppo lungo per un codice."},
        {good + "%PDF-1.4 \x01\x02", "è troppo lungo per un codice."},
    };
    for (const auto& c : cases) {
        // The command itself ends well: what is wrong stands in the journal, whose last line is
        // the closing text.
        EXPECT_EQ(read(id("KPZS"), c.file), 0);
        // Cut to 200 characters, as one of the files has a million digits in a single field.
        EXPECT_TRUE(says(c.said)) << c.said << journal.lines().front().substr(0, 200);
        EXPECT_EQ(journal.lines().back(), MGetString(text_id::COUN));
        EXPECT_EQ(told.sold, 0);
    }
    EXPECT_EQ(read(id("KPZS"), ""), refusal::no_contract_orders);
    // The two bytes in front mark a text as UTF-16, which gets its own refusal and is not taken
    // for strange codes.
    EXPECT_EQ(read(id("KPZS"), "\xFF\xFE|2"), refusal::text_is_utf16);
    EXPECT_TRUE(orders<Selling>().empty());
}

// However early it is stopped, each order that is there is in the journal.
TEST_F(ContractFiles, leave_only_what_the_journal_names)
{
    agree_on("reintegro", parties + "articolo.3000 = K30");
    // Stops after each number of steps in turn, from none to 6, so that the break falls at a
    // different point of writing two sales and two purchases.
    for (int steps = 0; steps <= 6; ++steps) {
        first_sold = count<Selling>();
        first_bought = count<Buying>();
        ASSERT_EQ(read(id("KPZR"), "C00002||1\nC00003||1\n", steps), 0);
        const auto sold = orders<Selling>();
        const auto bought = orders<Buying>();
        EXPECT_EQ(std::pair(told.sold, told.bought),
            std::pair(static_cast<int>(sold.size()), static_cast<int>(bought.size())));
        for (const auto& order : bought)
            EXPECT_TRUE(says("a fornitore nr " + std::to_string(order.head[DBAQ::internal_number]) + " ["));
        // The purchase is written before its sale. A stop between the two leaves the supplier's
        // order alone, and the journal has to say so.
        EXPECT_EQ(says("manca: c'è solo quello al fornitore"), sold.size() != bought.size()) << steps;
        // With fewer than two purchases part of the file is still to be done, and the journal says
        // from which line.
        EXPECT_EQ(says("in poi"), bought.size() < 2) << steps;
        // Each of the two destinations counts once, as sold or as refused, wherever the stop fell.
        EXPECT_EQ(told.sold + told.refused, 2) << steps;
    }
}

// ---- Documents in XML

namespace {

// "X:1234567890:12.000" is an item for the destination X; "X:" alone is the head's.
std::string sap_document(const std::string& items)
{
    std::string text = "<?xml version=\"1.0\"?><ORDERS05><IDOC><E1EDK01><BELNR>4500000001</BELNR></E1EDK01>";
    std::istringstream all(items);
    int number = 0;
    for (std::string item; all >> item;) {
        const std::size_t first = item.find(':');
        const std::size_t second = item.find(':', first + 1);
        const std::string place = item.substr(0, first);
        // Without a second colon it is the head's destination. It takes no item number.
        if (second == item.npos) {
            text += "<E1EDKA1><NAME3>" + place + "</NAME3></E1EDKA1>";
            continue;
        }
        // The items are numbered 10, 20, 30 and so on, in the order in which they are given.
        text += "<E1EDP01><POSEX>" + std::to_string(++number * 10) + "</POSEX><MENGE>"
            + item.substr(second + 1) + "</MENGE>";
        // An item without a place gets no destination of its own, and that of the head has to
        // serve.
        if (!place.empty())
            text += "<E1EDPA1><NAME3>" + place + "</NAME3></E1EDPA1>";
        // The code has line ends and blanks around it, and a second code follows in another
        // segment. The reader has to trim the first and leave the other alone.
        text += "<E1EDP19><IDTNR>\n            00001000" + item.substr(first + 1, second - first - 1)
            + "\n          </IDTNR></E1EDP19><E1EDP19><IDTNR>00001000OTHER</IDTNR></E1EDP19></E1EDP01>";
    }
    return text + "</IDOC></ORDERS05>";
}

}

// Codes in the documents start with the prefix, which is taken off. TONER1 is then replaced by
// TONER2.
const std::string supplies = "prefisso = 00001000;sostituzioni = TONER1 > TONER2;accordo = GARA";

class SapDocuments : public ContractFiles {
protected:
    // The settings name no articles, so they are made here. The documents use the second code of
    // each: TONER1 would be NERO, but the replacement makes it BLU.
    SapDocuments()
    {
        agree_on("consumabili", parties + supplies);
        add_article("NERO", "TONER1");
        add_article("BLU", "TONER2");
        add_article("CARTA", "CARTA");
    }
    ~SapDocuments() override { install_clock(nullptr); }

    static void set_today(int day)
    {
        // Static, because the lambda captures nothing and still has to see the day. A later call
        // changes the day for a clock that is already in place.
        static int day_of_march;
        day_of_march = day;
        install_clock([] {
            return DateRecord {.year = 2026, .month = 3, .day = static_cast<std::int16_t>(day_of_march)};
        });
    }
};

TEST_F(SapDocuments, become_an_order_for_each_run_of_a_destination)
{
    // Only neighbours with the same destination share an order. The last item is for 000711 again,
    // but 000712 came between, so there are three orders and not two.
    ASSERT_EQ(read(id("KPZC"),
                  sap_document("000711:CARTA:12.000 000711:TONER1:3.000 000712:CARTA:0.500 000711:CARTA:1")),
        0);
    const auto sold = orders<Selling>();
    const auto bought = orders<Buying>();
    ASSERT_EQ(sold.size(), 3u) << journal.lines().back();
    ASSERT_EQ(bought.size(), 3u);
    // Each article is followed by a row of text that names the customer's order and position, on
    // the sale and on the purchase.
    const std::string first = "12 CARTA, 'XML 4500000001 POS: 10', 3 BLU, 'XML 4500000001 POS: 20'";
    EXPECT_EQ(goods_of<Selling>(sold[0]), first);
    EXPECT_EQ(goods_of<Buying>(bought[0]), first);
    EXPECT_EQ(goods_of<Selling>(sold[1]), "0 CARTA, 'XML 4500000001 POS: 30'");
    EXPECT_EQ(sold[1].head[DBOR::destination], town_hall);
    EXPECT_EQ(sold[2].head[DBOR::destination], office);
    EXPECT_EQ(sold[0].head[DBOR::their_reference], "VS. ORD. XML 4500000001");
    EXPECT_EQ(sold[0].rows[0][DBRO::reference], "XML 4500000001 POS: 10");
    EXPECT_EQ(bought[0].rows[0][DBRA::reference], "XML 4500000001 POS: 10");
    EXPECT_EQ(sold[0].rows[0][DBRO::cost].euro, 10);
    EXPECT_EQ(sold[0].rows[0][DBRO::agreement], "GARA");

    EXPECT_FALSE(says("era già in archivio"));
    // The same order number once more: the journal warns of it, and the reading still ends well.
    ASSERT_EQ(read(id("KPZC"), sap_document("000711:CARTA:12.000")), 0);
    EXPECT_TRUE(says("L'ordine 4500000001 era già in archivio"));
}

TEST_F(SapDocuments, take_the_destination_of_their_head)
{
    ASSERT_EQ(read(id("KPZC"), sap_document("000712: :CARTA:1 :CARTA:2")), 0);
    const auto sold = orders<Selling>();
    ASSERT_EQ(sold.size(), 1u);
    EXPECT_EQ(sold[0].head[DBOR::destination], town_hall);
    // Two items, each with its row of text.
    EXPECT_EQ(sold[0].rows.size(), 4u);
}

TEST_F(SapDocuments, are_delivered_on_a_working_day)
{
    // A week later, and on to Monday if that falls on a weekend: the 14th gives Saturday the 21st
    // and so the 23rd, the 15th gives Sunday the 22nd and also the 23rd.
    const std::pair<int, int> days[] = {{13, 20}, {14, 23}, {15, 23}};  // Friday, Saturday, Sunday
    for (const auto& [ordered, delivered] : days) {
        first_sold = count<Selling>();
        set_today(ordered);
        ASSERT_EQ(read(id("KPZX"), "4500000001|10|000711|00001000CARTA|2\n"), 0);
        EXPECT_EQ(orders<Selling>().at(0).head[DBOR::delivery_date], march(delivered));
    }
}

TEST_F(SapDocuments, may_have_longer_item_numbers_and_codes_in_small_letters)
{
    change(DBCF::by_code(office), [](auto& card) { card.set(DBCF::CFCA, "FIL711"); });
    // Both the destination and the article are found though the file has them in small letters. Of
    // the item number 000010 the text shows the first five characters.
    ASSERT_EQ(read(id("KPZX"), "4500000001|000010|fil711|00001000toner1|2\n"), 0);
    const auto sold = orders<Selling>();
    ASSERT_EQ(sold.size(), 1u) << journal.lines().back();
    EXPECT_EQ(goods_of<Selling>(sold[0]), "2 BLU, 'XML 4500000001 POS: 00001'");
    EXPECT_EQ(sold[0].head[DBOR::destination], office);
}

TEST_F(SapDocuments, are_taken_whole_or_not_at_all)
{
    // The first line is right and the other seven are wrong, each in its own way: prefix, article,
    // destination, a letter in the quantity, no destination, too many digits, two separators.
    ASSERT_EQ(read(id("KPZX"),
                  "1|10|000711|00001000CARTA|2\n1|20|000711|99991000CARTA|2\n1|30|000711|00001000GOMMA|2\n"
                  "1|40|000999|00001000CARTA|2\n1|50|000711|00001000CARTA|2x\n1|60||00001000|2\n"
                  "1|70|000711|00001000CARTA|123456789012345\n1|80|000711|00001000CARTA|1,2.3\n"),
        0);
    EXPECT_TRUE(says("ERRORE -2 - Codice articolo senza premessa = 99991000CARTA"));
    EXPECT_TRUE(says("codice = GOMMA"));
    EXPECT_TRUE(says("ERRORE -3 - Destinatario non trovato codice = 000999"));
    EXPECT_TRUE(says("Quantità illeggibile = 2x"));
    EXPECT_TRUE(says("Quantità illeggibile = 123456789012345"));
    EXPECT_EQ(told.refused, 7);

    // A stop during the reading leaves one line in the journal and no order, although both lines
    // are right.
    ASSERT_EQ(read(id("KPZX"), "1|10|000711|00001000CARTA|2\n1|20|000711|00001000CARTA|2\n", 1), 0);
    EXPECT_EQ(journal.lines(), std::vector {MGetString(text_id::COXX)});
    EXPECT_TRUE(orders<Selling>().empty());

    // A document with an entity of its own is treated like one that is no XML, and brings no
    // order.
    const std::string entities = "<!DOCTYPE a [<!ENTITY x \"y\">]><a>&x;</a>";
    for (const std::string& file : {std::string("no XML"), entities, sap_document(""), std::string()})
        EXPECT_EQ(read(id("KPZC"), file), refusal::no_contract_orders);
}

// Nothing breaks on a damaged file, and whatever still became an order counts right.
TEST_F(SapDocuments, and_all_other_files_may_be_damaged)
{
    const int damages = mutations(200);
    // Writing costs time, so the first few damaged files of each kind may make orders. After that
    // the settings are emptied and the reading ends at the missing ones.
    const int written = mutations(5);  // of each kind; the others only read
    std::vector<ContractCase> samples = contract_cases();
    for (const auto& [command, file] :
        {std::pair("KPZC", sap_document("000711:CARTA:12.000 000712:TONER1:3")),
            std::pair("KPZX",
                std::string("4500000001|10|000711|00001000CARTA|2\n4500000001|20|000711|00001000CARTA|1\n"))})
        samples.push_back({.command = command, .contract = "consumabili", .values = supplies, .file = file});
    // A fixed seed, so that a failure comes back with the same damage on the next run.
    std::mt19937 random(4711);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    for (const ContractCase& sample : samples) {
        // Gives each sample its settings again, after the sample before it ended with none.
        agree_on(sample.contract, parties + sample.values);
        for (int i = 0; i < damages; ++i) {
            if (i == written)
                agree("");
            std::string file = sample.file;
            // One to three edits. The loop ends when nothing is left of the file, since `below(0)`
            // would divide by zero.
            for (std::size_t edits = 1 + below(3); edits > 0 && !file.empty(); --edits) {
                constexpr std::string_view letters = "|\n\r09<>&-\"\xE0\x01";
                const std::size_t at = below(file.size());
                // One edit in three takes out up to 8 characters. The others put in one letter up
                // to 20 times, which makes fields too long as well as wrong.
                if (below(3) == 0)
                    file.erase(at, 1 + below(8));
                else
                    file.insert(at, 1 + below(20), letters[below(letters.size())]);
            }
            const Result result = read(load_big<Code>(sample.command), file);
            // Whatever the damage, the reading may end in these three ways only; any other refusal
            // or a crash fails the test.
            EXPECT_TRUE(result.ok() || result == refusal::no_contract_orders
                || result == refusal::firm_setting_missing)
                << sample.command << result.code;
        }
    }
    // Makes sure that some damaged files still became orders, or the check below would have
    // nothing to count.
    EXPECT_FALSE(orders<Selling>().empty());
    EXPECT_EQ(verifica_ordini({}), 0);
}

}
