/*
 * Checks how goods reported as shipped get into delivery notes. parse_shipment turns a text into
 * lines with order, article, pieces, parcel and serial numbers, and writes complaints to a
 * journal. add_one_dbro2df takes an order and its shipped rows, adds document rows and notes in
 * each shipped row what it took and where it put it. DocumentCard::take_shipment does this for a
 * note that is being typed, and also settles which terms the note gets.
 */
#include "norvo/cards/card_window.h"
#include "norvo/partners/shipment_import.h"
#include "norvo/sales/document_logic.h"
#include "norvo/sales/from_order.h"
#include "norvo/trade/letter.h"
#include "records/DBLO.h"
#include "tests/orders/orders_fixture.h"
#include "tests/partners/damaged_files.h"
#include "tests/sales/row_sheet.h"

namespace norvo {
namespace {

bool says(const PartnerJournal& journal, std::string_view text)
{
    // Compares whole lines, so a message with anything added or a different line number does not
    // count.
    return std::ranges::count(journal.lines(), text) > 0;
}

class ShippedOrders : public Orders { };

}

TEST_F(ShippedOrders, name_the_serial_numbers_that_lack_or_are_too_many)
{
    PartnerJournal journal("");
    ImportedShipment shipment;
    const auto lines = parse_shipment("2\t7\tT1\t3\t00123\r\n3\tS1\r\n3\tS2\r\n1\t7\tT2\t5\r\n3\tS3\r"
                                      "2\t8\tT1\t1\n3\tS4\n3\tS5\n9\tx\n1\t8\tT1\t12,5\n1\t8\tT1\t-2\n"
                                      "1\t0000000000000008\tT1\t0000000012\n",
        journal, shipment);
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(std::pair(lines[3].order, lines[3].pieces), std::pair(8, 12));
    EXPECT_EQ(lines[0].serials, (std::vector<std::string> {"S1", "S2"}));
    EXPECT_EQ(lines[0].parcel, "00123");
    EXPECT_EQ(std::pair(lines[1].pieces, lines[1].line), std::pair(5, 4));
    EXPECT_TRUE(says(journal, "1 Matricole non presenti riga 4"));
    EXPECT_TRUE(says(journal, "Matricola in eccesso riga 5"));
    EXPECT_TRUE(says(journal, "Matricola in eccesso riga 8"));
    for (const std::string line : {"10", "11"})
        EXPECT_TRUE(says(journal,
            "Riga " + line + ": il numero dell'ordine o la quantità non è un numero intero, o è negativo."));
    EXPECT_EQ(shipment.refused, 2);
}

TEST_F(ShippedOrders, may_come_in_a_damaged_file)
{
    const std::string sample = "2\t7\tT1\t3\t00123\r\n3\tS1\r\n3\tS2\r\n3\tS3\r\n1\t7\tT2\t5\t00124\r\n";
    // A fixed seed gives the same random numbers in each run, so a failure can be repeated.
    // Whatever the damage, no line may end up with more serials than pieces, the rule that later
    // steps can count on.
    std::mt19937 dice(5);
    for (int n = mutations(500); n > 0; --n) {
        PartnerJournal journal("");
        ImportedShipment shipment;
        for (const ShippedLine& line : parse_shipment(damaged(sample, dice), journal, shipment))
            EXPECT_LE(std::ssize(line.serials), line.pieces);
    }
}

TEST_F(ShippedOrders, bring_what_has_left_and_no_more_than_was_open)
{
    const auto order = find_record(DBOR::by_number(1));
    Document document = draft("DT", 19, bar, {});
    DocumentTrade trade(document);
    // Row 1 of the order has 50 pieces open. The first parcel takes 20, so the second gets 30 of
    // its 40; taken tells the caller this, and place is the index of the new row in the document.
    ShippedRow shipped[] = {{.row = 1, .pieces = 20, .parcel = "123", .serials = {}},
        {.row = 1, .pieces = 40, .parcel = "456", .serials = {}}};
    ASSERT_EQ(add_one_dbro2df(trade, order, {}, shipped), 0);
    ASSERT_EQ(document.rows.size(), 3u);
    EXPECT_EQ(document.rows[0][DBRI::description], "P.O.  09/03/26 1");
    EXPECT_EQ(document.rows[1][DBRI::quantity].typed(), 20);
    EXPECT_EQ(document.rows[1][DBRI::reference], "#123");
    EXPECT_EQ(document.rows[2][DBRI::quantity].typed(), 30);
    EXPECT_EQ(std::pair(shipped[1].taken, shipped[1].place), std::pair(Dec(30), std::size_t {2}));

    // Nobody ships what comes back
    const auto with_return = confirmed_order<Selling>(bar, {{"TAZ", -4}, {"MAC", 2}});
    ShippedRow grinder[] = {{.row = 2, .pieces = 1, .parcel = "789", .serials = {}}};
    // The first call adds three rows to the three already there: the order's name, the -4 that
    // come back, although no parcel mentions them, and MAC. The second call adds just MAC, because
    // the name and the return are in the note already.
    for (const std::size_t rows : {6u, 7u}) {
        ASSERT_EQ(add_one_dbro2df(trade, with_return.head, {}, grinder), 0);
        ASSERT_EQ(document.rows.size(), rows) << "it does so once";
        EXPECT_EQ(document.rows[4][DBRI::quantity].typed(), -4);
        EXPECT_EQ(document.rows[grinder[0].place][DBRI::article], "MAC");
    }

    Record<DBOR::Stored> named = order;
    // The changes to named add up from line to line: the reference is still there when the number
    // becomes 0 and drops out, and a reference of 36 characters leaves nothing behind the prefix.
    EXPECT_EQ(fill_desc_rode(named.set(DBOR::their_reference, "A-4711")), "P.O. A-4711 09/03/26 1");
    EXPECT_EQ(fill_desc_rode(named.set(DBOR::number, 0)), "P.O. A-4711 09/03/26");
    EXPECT_EQ(fill_desc_rode(named.set(DBOR::their_reference, std::string(36, 'x'))), "P.O. ");
}

TEST_F(ShippedOrders, have_the_levy_and_the_texts_of_a_row_behind_each_parcel)
{
    const auto order = confirmed_order<Selling>(bar, {{"TAZ", 50}, {"ZUC", 50}, {"MAC", 1}}, [](auto& made) {
        OrderTrade<Selling> trade(made);
        make_description(trade.insert_row(1), "Espositore", "#");
        made.rows[1].set(DBRO::quantity, 1);
    });
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::category, "SVSIAE"); });
    Document document = draft("DT", 19, bar, {});
    DocumentTrade trade(document);
    // Both parcels are from row 1, TAZ, and 20 and 30 of its 50 pieces are taken. ZUC follows with
    // the same quantities though no parcel names it, owing to its category. The stand was ordered
    // once, so its row has 1 behind the first parcel and 0 behind the second. MAC was not shipped
    // and stays out.
    ShippedRow parcels[] = {{.row = 1, .pieces = 20}, {.row = 1, .pieces = 40}};
    ASSERT_EQ(add_one_dbro2df(trade, order.head, {}, parcels), 0);
    std::string rows;
    for (const auto& row : document.rows)
        rows += row[DBRI::article] + " " + figure_in_words(row[DBRI::quantity].typed()) + ", ";
    EXPECT_EQ(rows, "################ 0, TAZ 20, # 1, ZUC 20, TAZ 30, # 0, ZUC 30, ")
        << "there is one display stand";
}

TEST_F(ShippedOrders, have_a_title_with_the_goods_below_it)
{
    const auto order = confirmed_order<Selling>(bar, {{"TAZ", 1}, {"MAC", 1}, {"ZUC", 1}}, [](auto& made) {
        // Inserted from the back, so that the places still to come do not shift. The order then
        // reads Sala, TAZ, Blu, blank, Cucina, MAC, ZUC, blank, Fragile. A blank row ends a group:
        // Cucina belongs to both MAC and ZUC, Blu to TAZ, and Fragile, which has no goods of its
        // own, comes with any of them.
        for (const auto& [place, text] :
            {std::pair {3, "Fragile"}, {3, ""}, {1, "Cucina"}, {1, ""}, {1, "Blu"}, {0, "Sala"}})
            make_description(
                {Selling::fields.row, made.rows.emplace(made.rows.begin() + place)->bytes()}, text);
    });
    for (const auto& [article, wanted] : {std::pair {"TAZ", "Sala.TAZ.Blu..Fragile."},
             {"MAC", ".Cucina.MAC..Fragile."}, {"ZUC", ".Cucina.ZUC..Fragile."}}) {
        const auto row
            = std::ranges::find(order.rows, article, [](const auto& r) { return r[DBRO::article]; });
        ShippedRow parcel[] = {{.row = (*row)[DBRO::row], .pieces = 1}};
        Document document = draft("DT", 19, bar, {});
        DocumentTrade trade(document);
        ASSERT_EQ(add_one_dbro2df(trade, order.head, {}, parcel), 0);
        std::string rows;
        for (const auto& taken : document.rows | std::views::drop(1))  // the first one names the order
            rows += (rules::is_description(taken[DBRI::article]) ? taken[DBRI::description]
                                                                 : taken[DBRI::article])
                + ".";
        EXPECT_EQ(rows, wanted);
        EXPECT_EQ(document.rows[parcel[0].place][DBRI::article], article);
    }
}

TEST_F(ShippedOrders, name_lots_in_capitals_as_the_stock_does)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 1}});
    RowSheet note(DBDF::code);
    EXPECT_EQ(note.type(DBDF::type, "DT"), 0);
    ShippedRow parcel[] = {{.row = 1, .pieces = 1, .parcel = "", .serials = {"sn-1"}}};
    // The cast is unchecked and holds because the sheet was made for DBDF::code. The serial typed
    // as sn-1 must reach the stock as SN-1, or the unloading would not be found under that lot.
    ASSERT_EQ(static_cast<DocumentCard&>(note.fields()).take_shipment(order.head, parcel), 0);
    EXPECT_GT(note.save(), 0);
    EXPECT_EQ(find_record(DBLO::by_article("MAC", "SN-1"))[DBLO::unloaded], 1);
}

TEST_F(ShippedOrders, give_their_terms_to_a_note_that_has_no_goods_yet)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 4}}, [](auto& made) {
        made.head.set(DBOR::payment, "BB30").set(DBOR::discount, "7").set(DBOR::destination, bar);
    });
    const struct {
        const char *first_row, *payment, *discount, *destination;
    } cases[] = {{"", "BB30", "7", "C00001"}, {"#", "BB30", "7", "C00001"}, {"MAC", "BB", "", "C00002"}};
    // A note that is empty or has just a text row takes payment, discount and destination from the
    // order. Once it has goods, here MAC, it keeps the terms it had, since those already apply to
    // the goods in it.
    for (const auto& c : cases) {
        RowSheet note(DBDF::code);
        EXPECT_EQ(note.type(DBDF::type, "DT"), 0);
        EXPECT_EQ(note.type(DBDF::party, hotel), 0);
        if (*c.first_row)
            note.add(DBRI::article, c.first_row).set(DBRI::description, "Consegnare al bar");
        ShippedRow parcel[] = {{.row = 1, .pieces = 4}};
        auto& card = static_cast<DocumentCard&>(note.fields());
        ASSERT_EQ(card.take_shipment(order.head, parcel), 0);
        EXPECT_EQ(card.text(DBDF::payment), c.payment) << c.first_row;
        EXPECT_EQ(card.text(DBDF::discount), c.discount) << c.first_row;
        EXPECT_EQ(card.text(DBDF::destination), c.destination) << c.first_row;
    }
}

}
