/*
 * Writes small order files, runs them through import_orders and checks the stored order cards, the
 * counts and the journal. The fixture gives one customer the codes that head carries and a list of
 * net prices, so a test needs to add only its own rows. read() builds the file, empties the
 * journal and the counts and imports; says(), count, result and last_order() then show what came
 * of it. The archive lives on between the reads of one test, while journal, count and result
 * belong to the last read alone.
 */
#include "common/errors-sales.h"
#include "common/partners.h"
#include "norvo/orders/order_verification.h"
#include "norvo/partners/edi/order_import.h"
#include "norvo/prints/job.h"
#include "norvo/sales/from_order.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/DBOR.h"
#include "records/DBRL.h"
#include "records/DBRO.h"
#include "records/TBVA.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/own_folder.h"
#include "tests/partners/placed_records.h"
#include "tests/sales/sales_fixture.h"

#include <fstream>

namespace norvo {
namespace {

using Texts = std::vector<std::string>;
using StoredOrder = WholeCard<DBOR::Stored, DBRO::Stored>;

// By Bar Aurora, for its only shop
const std::string head = "BGM 56 09142700351, 115 A-4711, 150 20260330;NAI 3 8098765000013, 20 14;"
                         "NAB 3 8098765000013, 20 14;NAD 3 8098765000020, 20 14;";

class EdiOrders : public Sales {
protected:
    // The codes given to the customer are those of the NAI, NAB and NAD records in head. Change
    // them on one side only and orders fail with CODICE CLIENTE FATT. NON TROVATO or DESTINO NON
    // TROVATO.
    EdiOrders()
    {
        change(DBCF::by_code(bar), [](auto& card) {
            card.set(DBCF::CFRI, "8098765000013").set(DBCF::CFCA, "NAI").set(DBCF::CFR3, "8098765000020");
        });
        // A class with net prices: what the customer should pay
        WholeCard<DBCS::Stored, DBRL::Stored> prices;
        prices.head.set(DBCS::CScf, bar).set(DBCS::kind, DBCS::of_partner);
        // ZUC has no row here, so its lines are told as ARTICOLO NON PRESENTE IN CS, while TAZ is
        // held against 21 and MAC against 100.
        for (const auto& [article, price] : {std::pair("TAZ", "21"_d), std::pair("MAC", "100"_d)})
            prices.rows.emplace_back().set(DBRL::RLar, article).set(DBRL::RLpz, euro(price));
        // EXPECT and not ASSERT, because the ASSERT macros return from the function and can't
        // stand in a constructor. The test body still runs after a failure here.
        EXPECT_GT(put_card(prices), 0);
        // Taken once, after the setup, so last_order() compares with the start of the test and not
        // with the read before.
        before = static_cast<int>(all(DBOR::by_internal_number()).size());
    }

    // The mark goes in front of the first record as it is, outside the text that placed_records
    // sets in columns. The first test passes the three bytes of the UTF-8 mark this way.
    void read(const std::string& records, std::string_view mark_of_editor = "")
    {
        const std::string path = scratch / "orders.txt";
        // The stream is a temporary, closed at the end of this statement, so the file is complete
        // before import_orders opens it. Binary mode keeps the line ends and the single bytes of
        // accents as they are.
        std::ofstream(path, std::ios::binary) << mark_of_editor << placed_records(records);
        // It needs a name to live until the import has returned; an unnamed object would be gone
        // at the semicolon.
        const Unattended nobody;
        // Without a new journal, a check that something is not said would find the lines of an
        // earlier read in the same test.
        journal = PartnerJournal("");
        count = {};
        result = import_orders(path, journal, count);
    }

    bool says(std::string_view text) const
    {
        // The text must lie within one journal line; words spread over two lines are not found.
        return std::ranges::any_of(
            journal.lines(), [&](const std::string& line) { return line.find(text) != line.npos; });
    }

    // Takes the last card by internal number and reads it whole, head and rows. Where a test reads
    // several files, this is the order of the latest one that was stored.
    StoredOrder last_order()
    {
        StoredOrder order;
        const auto orders = all(DBOR::by_internal_number());
        EXPECT_GT(std::ssize(orders), before);
        EXPECT_GE(read_card(orders.back()[DBOR::internal_number], order), 0);
        return order;
    }

    // Stands first among the members, so it is made before the constructor's body works on the
    // archive and goes after the others.
    const OwnProgramFolder own_folder {scratch.folder};
    PartnerJournal journal {""};
    ImportedOrders count;
    Result result;
    int before = 0;
};

// Quantities and prices in the file are whole thousandths: 000000000012000 is 12 and
// 000000000021500 is 21,5. The price of the file is kept even where the list says 21; the
// difference is only told in the journal.
TEST_F(EdiOrders, become_cards_with_the_prices_of_the_file)
{
    read(head
            + "DTM 3 20260410;FTX 6 Consegnare;FTX 6  al mattino;"
              "LIN 82 TAZ, 190 000000000012000, 208 000000000021500;DTR 3 20260412;"
              "LIN 82 ZUC, 190 000000000000500, 208 000000000026000;"
              "CNT 3 000000000012500, 21 000000000002000",
        "\xEF\xBB\xBF");
    ASSERT_EQ(result, 0);
    EXPECT_EQ(count.taken, 1);
    const StoredOrder order = last_order();
    EXPECT_TRUE(says("Ordine numero A-4711 acquisito correttamente con numero int. 2 (OK)"));
    EXPECT_EQ(order.head[DBOR::party], bar);
    EXPECT_EQ(order.head[DBOR::destination], bar);
    EXPECT_EQ(order.head[DBOR::their_reference], "A-4711");
    EXPECT_EQ(order.head[DBOR::remarks], "Consegnare al mattino");
    EXPECT_EQ(order.head[DBOR::date], march(30));
    EXPECT_EQ(order.head[DBOR::payment], "RB3060");
    EXPECT_FALSE(order.head[DBOR::confirmed]);
    ASSERT_EQ(order.rows.size(), 2u);
    EXPECT_EQ(order.rows[0][DBRO::price].euro, "21,5"_d);
    EXPECT_EQ(order.rows[0][DBRO::net_price].euro, "21,5"_d);
    // The forty-third of March is 12 April, since 43 - 31 = 12: the day in the DTR record behind
    // this row.
    EXPECT_EQ(order.rows[0][DBRO::delivery_date], march(43));
    EXPECT_EQ(order.rows[0][DBRO::reference], "A-4711");
    EXPECT_EQ(order.rows[1][DBRO::quantity].typed(), "0,5"_d);
    // 12 x 21,5 = 258 gives 314,76 with its VAT, and 0,5 x 26 = 13 gives 14,30; together 329,06.
    EXPECT_EQ(order.head[DBOR::total].euro, "329,06"_d);  // 258 with 22 %, 13 with 10 %
    EXPECT_TRUE(says("ERRORE PREZZO IN VIGORE (prz ediel = 21,5"));
    EXPECT_TRUE(says("ARTICOLO NON PRESENTE IN CS (prz ediel = 26"));
    // The CNT record agrees with the rows, 12 + 0,5 = 12,5 and two lines, and so gets no mention.
    EXPECT_FALSE(says("CNT"));

    // A number that is already in the archive earns a notice, not a refusal: other tests here read
    // A-4711 again and again, and get a further card each time.
    read(head + "LIN 82 TAZ, 190 000000000001000, 208 000000000021000");
    EXPECT_TRUE(says("L'ordine A-4711 era già in archivio"));
}

TEST_F(EdiOrders, leave_with_the_vat_that_their_customer_pays_by_then)
{
    read(head + "LIN 82 TAZ, 190 000000000012000, 208 000000000021500");
    const StoredOrder order = last_order();
    ASSERT_EQ(order.rows.size(), 1u);
    // The customer's card changes after the order is stored and before its row moves to the note.
    // The row must take the VAT code from the card as it is then, but keep the price of the order.
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFai, "N3.2"); });
    Document note = new_document("DT", march(31));
    DocumentTrade trade(note);
    const auto leaving = move_dbro_to_dbri(order.rows[0], order.rows[0][DBRO::quantity], trade);
    EXPECT_EQ(leaving[DBRI::vat_code], "N3.2");
    EXPECT_EQ(leaving[DBRI::price].euro, "21,5"_d);
}

TEST_F(EdiOrders, written_under_windows_have_their_accents_and_columns)
{
    // Here each accent is one byte, while the expected remark below is UTF-8. In such literals a
    // letter from a to f directly behind the escape would be read as part of it.
    read(head
        + "FTX 6 Consegnare al caff\xE8 della Libert\xE0;"
          "LIN 82 TAZ, 130 Caff\xE8, 190 000000000012000, 205 PCE, 208 000000000021000");
    const StoredOrder order = last_order();
    EXPECT_EQ(order.head[DBOR::remarks], "Consegnare al caffè della Libertà");
    ASSERT_EQ(order.rows.size(), 1u);
    EXPECT_EQ(order.rows[0][DBRO::quantity].typed(), 12);
}

TEST_F(EdiOrders, in_utf8_count_letters_or_bytes)
{
    // In UTF-8 the accented letter takes two bytes. The first row sets what follows it one place
    // further on, the second leaves it where it was, and both must give quantity 12 and price 21.
    for (const char* row : {"LIN 82 TAZ, 130 Caffè, 191 000000000012000, 206 PCE, 209 000000000021000",
             "LIN 82 TAZ, 130 Caffè, 190 000000000012000, 205 PCE, 208 000000000021000"}) {
        read(head + "FTX 6 Però presto;" + row);
        const StoredOrder order = last_order();
        EXPECT_EQ(order.head[DBOR::remarks], "Però presto");
        ASSERT_EQ(order.rows.size(), 1u) << row;
        EXPECT_EQ(order.rows[0][DBRO::quantity].typed(), 12) << row;
        EXPECT_EQ(order.rows[0][DBRO::price].euro, 21) << row;
    }
}

TEST_F(EdiOrders, have_their_charges_in_euro_too)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBCF::by_code(bar),
        [](auto& card) { card.set(DBCF::CFva, "US").set(DBCF::CFtr, euro(8)).set(DBCF::CFsp, true); });
    fixed_codes().set(TBXF::bank_receipt_charge, euro(3));
    read(head + "LIN 82 TAZ, 190 000000000001000, 208 000000000021000");
    const StoredOrder order = last_order();
    // The customer has a currency at 1,25, yet the order stays in euro: transport remains 8, where
    // a conversion would give 10 or 6,40. The collection of 6 is twice the charge of 3 set above.
    EXPECT_EQ(order.head[DBOR::currency], "");
    EXPECT_EQ(order.head[DBOR::transport].euro, 8);
    EXPECT_EQ(order.head[DBOR::collection].euro, 6);
}

TEST_F(EdiOrders, find_articles_by_all_their_codes)
{
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::alternative_code, "0800123450002"); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::barcode, "8001234500011"); });
    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::barcode, "800123450003"); });
    change(DBMG::by_code("BAR"), [](auto& card) { card.set(DBMG::alternative_code, "KIT"); });
    // The rows try a code at place 82, then one at place 9 with an unknown one at 82, a barcode of
    // 13 digits, one of 12 and small letters. The archive has the alternative code of TAZ with a
    // leading zero that the file lacks. The last row names the kit by its alternative code and is
    // not found.
    read(head
        + "LIN 9 X, 82 800123450002, 190 000000000001000, 208 000000000021000;"
          "LIN 9 800123450002, 82 X, 190 000000000001000, 208 000000000021000;"
          "LIN 82 8001234500011, 190 000000000001000, 208 000000000100000;"
          "LIN 82 800123450003, 190 000000000001000, 208 000000000026000;"
          "LIN 82 taz, 190 000000000001000, 208 000000000021000;"
          "LIN 82 KIT, 190 000000000001000, 208 000000000021000");
    std::string ordered;
    for (const auto& row : last_order().rows)
        ordered += row[DBRO::article] + " ";
    EXPECT_EQ(ordered, "TAZ TAZ MAC ZUC TAZ ");
    // The four records of head come first, so the six LIN records are numbers 5 to 10 and KIT is
    // the last.
    EXPECT_TRUE(says("num. rec 10 - LIN - cod_for_tu = KIT - prz ediel = 21,00 - ARTICOLO NON TROVATO"));
    EXPECT_TRUE(says("ARTICOLO NON TROVATO"));
    EXPECT_TRUE(says("Controlla l'ordine A-4711. Righe del file non entrate"));
    EXPECT_EQ(count.to_check, 1);
}

TEST_F(EdiOrders, are_to_be_checked_where_an_article_is_marked_as_deleted)
{
    change(DBMG::by_code("MAC"), any_card::deleted, true);
    read(head + "LIN 82 MAC, 190 000000000001000, 208 000000000100000");
    // An order to be checked is also taken: to_check counts a part of taken, not a group of its
    // own.
    EXPECT_EQ(std::pair(count.taken, count.to_check), std::pair(1, 1));
    EXPECT_TRUE(says("num. rec 5 - MAC: Questo codice è stato eliminato dall'archivio."));

    // Both articles now answer to M1, and the one not deleted must win.
    for (const char* const code : {"MAC", "TAZ"})
        change(DBMG::by_code(code), [](auto& card) { card.set(DBMG::alternative_code, "M1"); });
    read(head + "LIN 82 M1, 190 000000000001000, 208 000000000100000");
    EXPECT_EQ(last_order().rows[0][DBRO::article], "TAZ") << "it has taken the place of the other";

    // The deleted article now has M1 as its barcode too, and still must not win over the other
    // one's alternative code.
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::barcode, "M1"); });
    read(head + "LIN 82 M1, 190 000000000001000, 208 000000000100000");
    EXPECT_EQ(last_order().rows[0][DBRO::article], "TAZ") << "though it has that as its other code";
}

TEST_F(EdiOrders, are_to_be_checked_where_a_kit_would_leave_without_its_articles)
{
    // Named by its own code the kit does enter, unlike the alternative code in the test of all
    // codes, but the order must be looked at.
    read(head + "LIN 82 BAR, 190 000000000002000, 208 000000000099000");
    EXPECT_EQ(std::pair(count.taken, count.to_check), std::pair(1, 1));
    EXPECT_TRUE(says("num. rec 5 - BAR è un kit: elimina la sua riga nell'ordine"));
}

// A shop has changed hands, and his next owner has its numbers.
TEST_F(EdiOrders, go_to_a_deleted_customer_only_where_no_other_fits)
{
    // Gives any customer the same three codes, so that only the deleted mark can decide between
    // two of them.
    const auto mark = [](std::string_view code, bool is_deleted) {
        change(DBCF::by_code(code), [&](auto& card) {
            card.set(DBCF::CFRI, "8098765000013").set(DBCF::CFCA, "NAI").set(DBCF::CFR3, "8098765000020");
            card.set(any_card::deleted, is_deleted);
        });
    };
    const std::string row = "LIN 82 TAZ, 190 000000000001000, 208 000000000021000";
    mark(bar, true);
    read(head + row);
    EXPECT_EQ(last_order().head[DBOR::party], bar);
    EXPECT_EQ(std::pair(count.taken, count.to_check), std::pair(1, 1));
    EXPECT_TRUE(says("C00001: Questo codice è stato eliminato dall'archivio."));

    // Both customers now fit the file. The one still in use takes the order, and nothing is left
    // to check.
    mark(hotel, false);
    read(head + row);
    EXPECT_EQ(last_order().head[DBOR::party], hotel);
    EXPECT_EQ(last_order().head[DBOR::destination], hotel);
    EXPECT_EQ(std::pair(count.taken, count.to_check), std::pair(1, 0));
}

TEST_F(EdiOrders, go_to_no_agent_who_has_left)
{
    ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1"), 0), 0);
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFAG, "A1"); });
    const std::string row = "LIN 82 TAZ, 190 000000000001000, 208 000000000021000";
    read(head + row);
    EXPECT_EQ(last_order().head[DBOR::agent], "A1");
    // The customer's card still names A1; the order must leave its agent blank because the agent's
    // own card is deleted.
    change(DBAG::by_code("A1"), any_card::deleted, true);
    read(head + row);
    EXPECT_EQ(last_order().head[DBOR::agent], "");
}

TEST_F(EdiOrders, are_held_against_the_customers_own_price_list)
{
    constexpr std::int32_t list = 3;
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFli, list); });
    Record<DBLP::Stored> listed;
    listed.set(DBLP::price_list, list).set(DBLP::article, find_record(DBMG::by_code("ZUC")).id);
    ASSERT_GE(store_record(listed.set(DBLP::price, euro("10,8"_d)), 0), 0);
    read(head + "LIN 82 ZUC, 190 000000000001000, 208 000000000010800");
    EXPECT_FALSE(says("ERRORE PREZZO IN VIGORE"));
    read(head + "LIN 82 ZUC, 190 000000000001000, 208 000000000026000");
    EXPECT_TRUE(says("ERRORE PREZZO IN VIGORE (prz ediel = 26,00 velto = 10,80)"));

    auto abroad = find_record(DBLP::by_list(list, find_record(DBMG::by_code("ZUC")).id));
    // Stored under its own id, so the price of 10,80 stays but can't be turned into euro. The same
    // file that passed before is then held against 26, the price without a list.
    ASSERT_GE(store_record(abroad.set(DBLP::currency, "ZZ"), abroad.id), 0);  // which has no rate
    read(head + "LIN 82 ZUC, 190 000000000001000, 208 000000000010800");
    EXPECT_TRUE(says("ERRORE PREZZO IN VIGORE (prz ediel = 10,80 velto = 26,00)"));
}

TEST_F(EdiOrders, name_what_the_firm_has_no_decimals_for)
{
    // 1000 pieces at 0,125: the price is rounded to 0,13 while the quantity fits. The journal
    // gives the price both as it stands in the file and as it enters.
    read(head + "LIN 82 ZUC, 190 000000001000000, 208 000000000000125");
    EXPECT_TRUE(says("num. rec 5 - Controlla il prezzo di ZUC: nel file è 0,125, nell'ordine 0,13"));
    EXPECT_TRUE(says("PRESENTE IN CS (prz ediel = 0,125"));
    EXPECT_FALSE(says("Controlla la quantità"));
    // Two notices about one order still count once.
    EXPECT_EQ(count.to_check, 1);
    read(head + "LIN 82 ZUC, 190 000000000000125, 208 000000000026000");
    EXPECT_TRUE(says("Controlla la quantità di ZUC: nel file è 0,125, nell'ordine 0,13"));
    EXPECT_FALSE(says("Controlla il prezzo"));
    // MAC's base price of 33,333 is held against the 100 of the list. The 0,004 of TAZ rounds to
    // zero, so its row stays out and one row is left.
    read(head
        + "LIN 82 MAC, 190 000000000001000, 208 000000000030000;"
          "ALD 3 A, 66 0100000, 73 000000000033333;LIN 82 TAZ, 190 000000000000004, 208 000000000021000");
    EXPECT_TRUE(says("ERRORE PREZZO BASE (base ediel = 33,333 BASE-CS = 100,00)"));
    EXPECT_EQ(last_order().rows.size(), 1u);
    EXPECT_TRUE(says(
        "Righe del file non entrate, perché il loro articolo non è in archivio o la quantità è zero: 1."));
}

TEST_F(EdiOrders, at_our_prices_want_them_before_they_are_confirmed)
{
    // Without a price at place 208 the row enters at 0, not at the 26 of the archive, and the
    // order is marked to be checked.
    read(head + "LIN 82 ZUC, 190 000000000001000, 285 x");
    EXPECT_TRUE(says("ERRORE PREZZO IN VIGORE (prz ediel = 0,00 velto = 26,00)"));
    EXPECT_EQ(std::pair(count.taken, count.to_check), std::pair(1, 1));
    EXPECT_EQ(last_order().rows[0][DBRO::price].euro, 0);
}

TEST_F(EdiOrders, check_allowances_to_the_cent)
{
    // With three decimals 81,005 enters as it is; otherwise rounding would bring a notice of its
    // own.
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 3); });
    const auto with_price = [&](const std::string& price) {
        read(head + "LIN 82 MAC, 190 000000000001000, 208 " + price
            + ";ALD 3 A, 66 0100000, 73 000000000100000;ALD 3 A, 66 0100000, 73 000000000100000");
    };
    // Two allowances of 10 % on 100 give 100 x 0,9 x 0,9 = 81. The row may differ by 0,005, but
    // 0,02 is told.
    with_price("000000000081005");
    EXPECT_FALSE(says("PREZZO RIGA DIVERSO"));
    EXPECT_FALSE(says("ERRORE PREZZO BASE"));
    with_price("000000000081020");
    EXPECT_TRUE(says("PREZZO RIGA DIVERSO DA PREZZO SCONTATO (LIN = 81,020 prz scnt = 81,000)"));
}

TEST_F(EdiOrders, bring_the_levy_of_the_companion_kit)
{
    // The card of TAZ serves as the model: with another code, and stored under 0 instead of its
    // id, it becomes a second article.
    auto levy = find_record(DBMG::by_code("TAZ"));
    levy.set(DBMG::MGCD, "SIAE").set(DBMG::long_description, "");
    EXPECT_GT(store_record(static_cast<const Record<DBMG::Stored>&>(levy), 0), 0);
    WholeCard<DBMG::Stored, DBMX::Stored> kit;
    // The companion has the code of the article with a K behind it. It holds one TAZ and one levy
    // at 0,69, the amount that the file is compared with.
    kit.head.set(DBMG::MGCD, "TAZK").set(DBMG::kind, DBMG::kit);
    kit.rows.emplace_back().set(DBMX::article, "TAZ").set(DBMX::quantity, 1);
    kit.rows.emplace_back()
        .set(DBMX::article, "SIAE")
        .set(DBMX::quantity, 1)
        .set(DBMX::price, euro("0,69"_d));
    EXPECT_GT(put_card(kit), 0);
    std::ofstream(program_folder() + "/ORDERS-CONFIG.TXT") << "# cliente\nc00001\tc00001\tN\tS\n";

    // The file's price includes the levy: 21,69 - 0,69 = 21, which agrees with the list. The levy
    // becomes a row of its own, 2 x 0,69 = 1,38.
    read(head + "LIN 82 TAZ, 190 000000000002000, 208 000000000021690;ALD 3 C, 44 SIAE, 50 +000000000000690");
    // Removed before the ASSERT below, which would leave the test at once and the file in place.
    std::filesystem::remove(program_folder() + "/ORDERS-CONFIG.TXT");
    const StoredOrder order = last_order();
    ASSERT_EQ(order.rows.size(), 2u);
    EXPECT_EQ(order.rows[0][DBRO::price].euro, "21"_d);
    EXPECT_EQ(order.rows[1][DBRO::article], "SIAE");
    EXPECT_EQ(order.rows[1][DBRO::net_total].euro, "1,38"_d);
    EXPECT_FALSE(says("SIAE DIFFERENTE"));
    EXPECT_FALSE(says("ERRORE PREZZO"));
}

// Each is one order whose fault is told, beside a good one that is taken all the same.
TEST_F(EdiOrders, that_cannot_be_taken_are_named)
{
    // Ends with a semicolon, as head does, so that another order can be put before it or behind
    // it.
    const std::string good = head + "LIN 82 TAZ, 190 000000000001000, 208 000000000021000;";
    // Changes the first occurrence only. If from is not there, find gives npos and replace throws,
    // so a case that no longer fits head can't pass by accident.
    const auto replaced = [](std::string text, const std::string& from, const std::string& to) {
        return text.replace(text.find(from), from.size(), to);
    };
    // Each bad order is made from the good one by a single change. Record 1 is BGM and record 5
    // the first LIN, which explains the numbers in the expected texts.
    const struct {
        const char* what;
        std::string bad;
        const char* said;
    } cases[] = {
        {"letters in a quantity", replaced(good, "000000000001000", "00000000000I000"),
            "num. rec 5 - Ordine A-4711"},
        {"31 February", replaced(good, "20260330", "20260231"), "num. rec 1 - Ordine A-4711"},
        {"cut inside a record", replaced(good, "208 000000000021000", "208 0000000"),
            "num. rec 5 - Ordine A-4711"},
        {"unknown customer", replaced(good, "NAI 3 8098765000013, 20 14;NAB 3 8098765000013", "NAB 3 1"),
            "CODICE CLIENTE FATT. NON TROVATO"},
        {"no code of a shop", replaced(good, "NAB 3 8098765000013, 20 14;NAD 3 8098765000020", "NAD 3 "),
            "DESTINO NON TROVATO"},
        {"unknown shop", replaced(good, "8098765000020", "8098765000999"), "DESTINO NON TROVATO"},
        {"an article of 40 letters", replaced(good, "TAZ", std::string(40, 'X')),
            "Nessuna sua riga ha un articolo in archivio e una quantità."},
        {"a quantity that is nothing here", replaced(good, "000000000001000", "000000000000001"),
            "num. rec 5 - La riga di TAZ non entra: la sua quantità nel file è 0,001, e per la ditta è "
            "zero."},
        {"no rows", head, "Nessuna sua riga ha un articolo in archivio e una quantità."},
    };
    for (const auto& c : cases) {
        // Counted anew for each case, because the good order adds a card every time.
        const auto stored = all(DBOR::by_internal_number()).size();
        // The bad order comes first, so the good one is taken only if the reading goes on after a
        // refusal.
        read(c.bad + good);
        EXPECT_EQ(std::pair(count.taken, count.refused), std::pair(1, 1)) << c.what;
        EXPECT_TRUE(says(c.said)) << c.what;
        EXPECT_EQ(all(DBOR::by_internal_number()).size(), stored + 1) << c.what;
    }
    // Without any head there is no order to refuse, and the file as a whole is turned down.
    read("LIN 82 TAZ");
    EXPECT_EQ(result, refusal::no_edi_orders);
}

TEST_F(EdiOrders, may_come_damaged)
{
    // Set in columns first and damaged afterwards, so the damage falls on the records as they
    // stand in the file.
    const std::string sample = placed_records(head
        + "DTM 3 20260410;FTX 6 Consegnare;LIN 82 TAZ, 190 000000000012000, 208 000000000021500;"
          "DTR 3 20260412;ALD 3 A, 66 0100000, 73 000000000100000;"
          "LIN 82 ZUC, 190 000000000000500, 208 000000000026000;CNT 3 000000000012500");
    const std::string path = scratch / "orders.txt";
    const Unattended nobody;
    // A fixed seed makes mt19937 give the same numbers in every run, so a failure can be repeated.
    std::mt19937 dice(23);
    for (int n = mutations(50); n > 0; --n) {
        std::ofstream(path, std::ios::binary) << damaged(sample, dice);
        PartnerJournal unread("");
        ImportedOrders some;
        ignore(import_orders(path, unread, some), "taken or refused, the orders must stand");
    }
    // One check over the archive after all the files: whatever was taken must have left sound
    // orders behind.
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(EdiOrders, of_more_than_a_hundred_rows_end_the_reading)
{
    std::string rows;
    for (int i = 0; i < 101; ++i)
        rows += "LIN 82 TAZ, 190 000000000001000, 208 000000000021000;";
    // Three orders: one row, then 101 rows, the first count above the limit, then a bare head. The
    // first stays taken, the second is refused, and the third is only named as unread.
    read(head + "LIN 82 TAZ, 190 000000000001000, 208 000000000021000;" + head + rows + head);
    EXPECT_EQ(std::tuple(count.taken, count.refused, count.unread), std::tuple(1, 1, 1));
    EXPECT_TRUE(says("IMPOSSIBILE ACQUISIRE UN ORDINE > 100 RIGHE"));
    EXPECT_TRUE(says("Ordine A-4711 non letto."));
}

}
}
