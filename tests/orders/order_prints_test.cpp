/*
 * Checks what the order prints show: situations of open rows, the future stock, the movements of
 * one order, and the lists that can also delete evaded orders. Each test starts from the same
 * orders and one draft note, made in the constructor, and the expected sums follow from them. A
 * Printed object must exist before the print runs; it gathers the output, which is then searched
 * for lines by some of their cells. Orders and documents are found by internal numbers that follow
 * the sequence of saving, so set-up calls cannot be swapped freely.
 */
#include "norvo/orders/order_print.h"
#include "norvo/orders/order_verification.h"
#include "norvo/orders/prints/future_stock_print.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/orders/prints/order_movements.h"
#include "norvo/orders/prints/situations.h"
#include "records/DBRM.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/firms_layouts.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

using Line = std::vector<std::string>;

// Beside the bar's order: the hotel's 2 and 3, of which the first row is delivered, and one to the
// wholesaler.
class OrderPrints : public Orders {
protected:
    OrderPrints()
    {
        // Becomes internal number 2. It repeats the article in two rows so that one can be evaded
        // while the other keeps 4 open, worth 4 x 190,00 = 760,00.
        confirmed_order<Selling>(hotel, {{"MAC", 1}, {"MAC", 4}}, due(20));
        // Becomes internal number 3, worth 5 x 190,00 = 950,00. Its goods go to the town while the
        // hotel stays the customer, which tells the prints by destination from those by party.
        confirmed_order<Selling>(hotel, {{"MAC", 5}}, [](auto& order) {
            due(25)(order);
            order.head.set(DBOR::destination, town);
        });
        // The 6 pieces, at 90,00 each, arrive on the day order 2 goes out, so the future stock has
        // a day on which two orders meet.
        confirmed_order<Buying>(
            wholesaler, {{"MAC", 6}}, [](auto& order) { order.rows[0].set(DBRA::delivery_date, march(20)); });
        evade(2, 1, 1);
    }

    // Returns a function because confirmed_order takes a step that adjusts the order; the day is
    // captured by value and outlives this call. It dates the rows and leaves the head's own
    // delivery date alone.
    static std::function<void(OrderOf<Selling>&)> due(int day)
    {
        return [=](auto& order) {
            for (auto& row : order.rows)
                row.set(DBRO::delivery_date, march(day));
        };
    }
    // Ties a delivery note to one order row through the reference on the note's row. The note is
    // saved as a draft only, yet the situations already count the quantity as evaded; tests that
    // need more call confirm_drafts afterwards.
    static void evade(std::int32_t order, int row, const Dec& grinders)
    {
        Document note = draft("DT", 10, hotel, {{"MAC", grinders}});
        note.rows[0].set(DBRI::order, order).set(DBRI::order_row, row);
        saved(note);
    }
    // Reads each card whole, since confirm works on the document and not on its head, and passes
    // over those confirmed earlier. The function returns void because ASSERT_GE needs that; a
    // failed read leaves this helper but not the calling test.
    static void confirm_drafts()
    {
        for (const auto& head : all(DBDF::by_internal_number())) {
            Document draft;
            ASSERT_GE(read_card(head[DBDF::internal_number], draft), 0);
            if (!head[DBDF::confirmed]) {
                EXPECT_EQ(confirm(draft), newly_confirmed);
            }
        }
    }
    // Asks for each line exactly once, so a row printed twice fails just as a lacking one does. A
    // line may name only some of the cells, and on failure the whole print is shown.
    static void expect(const std::function<void()>& print, const std::vector<Line>& lines)
    {
        Printed printed;
        print();
        for (const Line& line : lines)
            EXPECT_EQ(printed.count(line), 1) << testing::PrintToString(line) << '\n' << printed.text();
    }
};

}

TEST_F(OrderPrints, each_situation_adds_up_the_same_open_rows)
{
    using enum SIOR::Kind;
    // Each kind groups the same two open rows, 4 of order 2 and 5 of order 3: together 9 and
    // 1.710,00. Where a kind splits them, its line shows one part, such as 5,00 and 950,00 for the
    // town as destination.
    const std::pair<SIOR::Kind, Line> cases[] = {
        {articles, {"MAC", "Macinacaffè", "PZ", "9,00", "9,00", "1.710,00"}},
        {rows, {"MAC", "2", "09/03/2026", "20/03/2026", "4,00", "4,00", "760,00"}},
        {parties, {"C00002", "9,00", "1.710,00"}},
        {orders, {"C00002", "3", "09/03/2026", "5,00", "950,00"}},
        {deliveries, {"Totale C00002", "9,00", "1.710,00"}},
        {destinations, {"Totale destinazione C00003", "5,00", "950,00"}},
    };
    SIOR::Options wanted;
    // Starting from the hotel keeps out the bar, C00001, whose order would change the grand total.
    wanted.parties.from = hotel;
    for (const auto& [kind, line] : cases) {
        wanted.kind = kind;
        expect([&] { list_cli_sitord(wanted); }, {line, {"Totale generale", "9,00", "9,00", "1.710,00"}});
    }
    // The kind is still the last of the loop. Only the piece on the draft note is evaded, hence
    // 1,00 and 190,00.
    wanted.rows = SIOR::Rows::evaded;
    expect([&] { list_cli_sitord(wanted); }, {{"Totale generale", "1,00", "1,00", "190,00"}});
}

TEST_F(OrderPrints, articles_and_suppliers_have_theirs)
{
    expect([] { list_forn_sitord({}); }, {{"Totale F00004", "6,00", "6,00", "540,00"}});
    expect([] { list_cli_sitart({}); }, {{"Totale MAC", "9,00", "1.710,00"}, {"Totale TAZ", "50,00"}});
    expect([] { sit_ord_for_from_form("MAC"); }, {{"F00004", "20/03/2026", "6,00", "540,00"}});
    expect([] { situazione_ord_from_form(bar); }, {{"Totale generale", "80,00"}});
}

TEST_F(OrderPrints, a_card_without_open_orders_says_so)
{
    // The town is the destination of order 3 but the customer of none, so its card has nothing
    // open and the message takes the place of a print.
    const Printed printed;
    situazione_ord_from_form(town);
    EXPECT_EQ(printed.desk.said, std::vector<std::string> {"Nessun ordine da evadere."});
}

TEST_F(OrderPrints, unlike_units_have_no_sum)
{
    confirmed_order<Selling>(bar, {{"MAC", 1}});  // beside 80 packs
    Printed printed;
    situazione_ord_from_form(bar);
    // 80 packs and 1 piece must not become 81,00. The amount can still be added up, and is the
    // 190,00 of the one piece.
    EXPECT_FALSE(printed.has_line({"Totale generale", "81,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Totale generale", "190,00"})) << printed.text();
}

TEST_F(OrderPrints, a_sum_says_what_it_counts)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
    });
    const auto in_boxes = [](auto& order) {
        for (auto& row : order.rows)
            row.set(DBRO::unit, "SC");
    };
    SIOR::Options wanted {.kind = SIOR::Kind::rows};
    // The range holds the town alone, so only the orders made here enter the total.
    wanted.parties = {"C00003", "C00003"};
    confirmed_order<Selling>(town, {{"MAC", 2}, {"MAC", 1}}, in_boxes);
    // While all rows share the unit, the total stays in it: 2 + 1 = 3 boxes.
    expect([&] { list_cli_sitord(wanted); }, {{"Totale C00003", "SC", "3,00", "3,00"}});
    confirmed_order<Selling>(town, {{"MAC", 4}});
    // With pieces beside boxes the total turns to the article's first unit: 3 x 12 + 4 = 40.
    expect([&] { list_cli_sitord(wanted); }, {{"Totale C00003", "PZ", "40,00", "40,00"}});
}

TEST_F(OrderPrints, the_future_stock_marks_the_day_that_falls_short)
{
    GIAF::Options wanted;
    wanted.articles = {"MAC", "MAC"};
    const auto print = [&] { giacenza_futura(wanted); };
    // On the 20th the 6 bought and the 4 sold join into one line, 5 + 6 - 4 = 7; on the 25th the 5
    // of order 3 leave 2.
    expect(
        print, {{"20/03/2026", "Più ordini", "5,00", "2,00", "7,00"}, {"C00002", "7,00", "-5,00", "2,00"}});
    // Apart, the sale comes before the purchase of the same day, so the stock passes through 1
    // before it reaches 7.
    wanted.joins_days = false;
    expect(print, {{"C00002", "5,00", "-4,00", "1,00"}, {"F00004", "1,00", "6,00", "7,00"}});

    // The purchase moves to another warehouse and no longer helps 01, while order 3 without a
    // causal still counts there. What falls before the period goes into the opening stock: 5 - 4 =
    // 1, then 1 - 5 = -4, which earns the asterisk.
    change(DBAQ::by_internal_number(1), [](auto& order) { order.set(DBAQ::to_warehouse, "02"); });
    change(DBOR::by_internal_number(3), [](auto& order) { order.set(DBOR::causal, ""); });
    wanted.warehouses = GIAF::Warehouses::one;
    wanted.warehouse = "01";
    wanted.period.from = march(21);
    expect(print, {{"25/03/2026", "1,00", "-5,00", "-4,00", "*"}});
}

TEST_F(OrderPrints, the_future_stock_counts_the_pieces_of_boxes)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
    });
    confirmed_order<Selling>(bar, {{"MAC", 2}}, [](auto& order) {
        due(27)(order);
        order.rows[0].set(DBRO::unit, "SC");
    });
    GIAF::Options wanted;
    wanted.articles = {"MAC", "MAC"};
    // The 2 left after the 25th meet 2 boxes of 12 pieces: 2 - 24 = -22.
    expect([&] { giacenza_futura(wanted); }, {{"27/03/2026", "C00001", "2,00", "-24,00", "-22,00", "*"}});
}

TEST_F(OrderPrints, goods_that_are_paid_leave_the_future_stock_and_work_does_not)
{
    // One row is goods and the other, POSA, is work. With this causal the goods are paid but still
    // to be collected, so they lower the future stock by 2; the work must not appear at all.
    Document invoice = draft("FT", 12, bar, {{"MAC", 2}, {"POSA", 1}});
    invoice.head.set(DBDF::causal, "RIT");
    saved(invoice);
    Printed printed;
    giacenza_futura({});
    EXPECT_TRUE(printed.has_line({"Già pagata, da ritirare", "-2,00"})) << printed.text();
    EXPECT_EQ(printed.text().find("POSA"), std::string::npos) << printed.text();
}

TEST_F(OrderPrints, an_order_shows_its_own_movements)
{
    Record<DBOR::Stored> head = find_record(DBOR::by_internal_number(2));
    expect(
        [&] {
            print_situazione({2, false}, {Selling::fields.head, head.bytes()});
        },
        {{"1", "MAC", "10/03/2026", "Bozza", "1,00", "190,00"}});
    // Confirmed first, this note takes number 1, so the hotel's becomes DdT 2. The bar's note also
    // keeps a foreign movement of the same article around.
    confirmed(draft("DT", 10, bar, {{"MAC", 1}}));
    Document note;
    ASSERT_EQ(read_card(1, note), 0);
    confirmed(note);
    Printed printed;
    print_situazione({2, false}, {Selling::fields.head, head.bytes()});
    EXPECT_TRUE(printed.has_line({"MAC", "DdT 2", "1,00"})) << printed.text();
    // Without emptying the pages, the line of the print before would still be found.
    printed.pages.clear();
    print_situazione({2, true}, {Selling::fields.head, head.bytes()});
    EXPECT_FALSE(printed.has_line({"MAC"}));
}

TEST_F(OrderPrints, the_list_deletes_what_is_evaded_and_leaves_its_documents)
{
    // Order 2 is now evaded in full, 1 + 4, by drafts; order 3 has 1 of 5 evaded and must survive
    // the purge.
    evade(2, 2, 4);
    evade(3, 1, 1);
    LIOR::Options wanted;
    wanted.purges = true;
    {
        Printed printed;
        // A refusal gives a negative result and deletes nothing. Agreement alone does not suffice
        // either: order 2 is kept, and counted in the message, until its notes are confirmed.
        printed.desk.agrees = [](std::string_view) { return false; };
        EXPECT_LT(lista_ord_cli(wanted), 0);
        EXPECT_EQ(all(DBOR::by_internal_number()).size(), 3);
        printed.desk.agrees = [](std::string_view) { return true; };
        EXPECT_EQ(lista_ord_cli(wanted), 0);
        EXPECT_TRUE(printed.desk.said.back().ends_with("ancora da confermare: 1."))
            << "drafts may be deleted";
        EXPECT_TRUE(has_record(DBOR::by_internal_number(2)));
    }
    confirm_drafts();
    // The columns are 5 ordered, 1 evaded and 4 open, with the amount of the whole row, 5 x
    // 190,00.
    expect([&] { EXPECT_EQ(lista_ord_cli(wanted), 0); },
        {{"MAC", "25/03/2026", "5,00", "1,00", "4,00", "950,00"}});
    EXPECT_FALSE(has_record(DBOR::by_internal_number(2)));
    EXPECT_FALSE(has_record(DBRM::by_order(2)));
    // Document 2 stays but loses its reference to the deleted order, while document 3 still names
    // order 3. The stock is unchanged by the purge.
    EXPECT_EQ(find_record(DBRI::by_head(2, 1))[DBRI::order], 0);
    EXPECT_EQ(find_record(DBRI::by_head(3, 1))[DBRI::order], 3);
    EXPECT_EQ(on_hand("MAC"), 0);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(OrderPrints, an_invoice_that_another_customer_pays_names_a_deleted_order_no_longer)
{
    // The bar is invoiced for row 2 of the hotel's order, so the reference must be cleared by
    // order number; looking through the customer's own documents would miss it.
    Document invoice = draft("FT", 12, bar, {{"MAC", 4}});
    invoice.head.set(DBDF::causal, "RIT");
    invoice.rows[0].set(DBRI::order, 2).set(DBRI::order_row, 2);
    // The saved copy is needed for the number by which the row is looked up at the end.
    invoice = saved(invoice);
    confirm_drafts();
    LIOR::Options wanted;
    wanted.purges = true;
    const Printed printed;
    EXPECT_EQ(lista_ord_cli(wanted), 0);
    EXPECT_FALSE(has_record(DBOR::by_internal_number(2)));
    EXPECT_EQ(find_record(DBRI::by_head(invoice.number(), 1))[DBRI::order], 0);
}

TEST_F(OrderPrints, deleting_an_order_to_a_supplier_leaves_the_customers_of_the_same_number)
{
    deliver(30);
    WholeCard<DBMV::Stored, DBRM::Stored> load;
    load.head.set(DBMV::date, march(20)).set(DBMV::causal, "ACQ").set(DBMV::kind, DBMV::load);
    load.head.set(DBMV::party, wholesaler).set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, "01");
    // Purchase 1 and the bar's order 1 share a number, and the stored form keeps them apart.
    // Deleting by the bare number would take the bar's movements too.
    const std::int32_t purchase = rules::OrderReference {1, true}.to_store();
    auto& row = load.rows.emplace_back().set(DBRM::article, "MAC").set(DBRM::quantity, 6);
    row.set(DBRM::fiscal_quantity, 6).set(DBRM::order, purchase).set(DBRM::order_row, 1);
    ASSERT_GT(add_card(load), 0);
    LIAQ::Options wanted;
    wanted.purges = true;
    expect([&] { EXPECT_EQ(lista_ord_acq(wanted), 0); }, {{"MAC", "6,00", "6,00", "540,00"}});
    EXPECT_FALSE(has_record(DBAQ::by_internal_number(1)));
    EXPECT_FALSE(has_record(DBRM::by_order(purchase)));
    EXPECT_TRUE(has_record(DBRM::by_order(1)));
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(OrderPrints, agent_zone_group_and_delivery_choose_the_orders_of_the_list)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFZN, "N"); });
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFgr, "ALB"); });
    change(DBOR::by_internal_number(2), [](auto& order) { order.set(DBOR::agent, "A1"); });
    change(DBOR::by_internal_number(3), [](auto& order) { order.set(DBOR::delivery_date, march(25)); });
    // Each case sets one filter and names the internal numbers expected, written together: "23"
    // means orders 2 and 3. The lambdas capture nothing, so they convert to plain function
    // pointers.
    const std::pair<void (*)(LIOR::Options&), std::string> cases[] = {
        {[](LIOR::Options& wanted) {
             wanted.zones = {"N", "N"};
         },
            "1"},
        {[](LIOR::Options& wanted) { wanted.group = "ALB"; }, "23"},
        {[](LIOR::Options& wanted) { EXPECT_GE(wanted.conditions.set(DBCF::code, DBCF::CFgr, "!ALB"), 0); },
            "1"},
        {[](LIOR::Options& wanted) {
             wanted.agents = {"A1", "A1"};
         },
            "2"},
        {[](LIOR::Options& wanted) { wanted.deliveries.from = march(25); }, "3"},
    };
    for (const auto& [choose, expected] : cases) {
        const Printed printed;
        LIOR::Options wanted;
        choose(wanted);
        EXPECT_EQ(lista_ord_cli(wanted), 0);
        std::string listed;
        for (const std::string number : {"1", "2", "3"})
            listed += printed.text().find("(interno " + number + ")") == std::string::npos ? "" : number;
        EXPECT_EQ(listed, expected);
    }
}

TEST_F(OrderPrints, a_long_order_is_listed_and_printed_whole)
{
    // Each row is 2 x 26,00 = 52,00, and 250 of them make 13.000,00. Counting the rows shows that
    // none is lost or repeated, in the list or in the letters.
    confirmed_order<Selling>(town, std::vector<Sold>(250, {"ZUC", 2}));
    LIOR::Options wanted;
    wanted.parties.from = town;
    for (const auto kind : {LIOR::Kind::list, LIOR::Kind::letters}) {
        Printed printed;
        wanted.kind = kind;
        EXPECT_EQ(lista_ord_cli(wanted), 0);
        EXPECT_EQ(printed.count({"ZUC", "52,00"}), 250);
        EXPECT_TRUE(printed.has_line({"13.000,00"}));
    }
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(OrderPrints, a_firms_own_layouts_show_any_field_of_the_cards_in_question)
{
    FirmsLayouts layouts(scratch.folder);
    // The first layout bears the name of the list's own, whereas MIO1 has a name of its own and is
    // used only when an order type asks for it.
    layouts.add(id("LORD"), id("LORD"), {{id("TELO"), DBCF::CFrn}, {{}, DBMG::location}});
    layouts.add(id("MIO1"), id("ORD1"), {{id("HDDF"), DBCF::CFrn}, {{}, DBMG::location}});
    layouts.add(id("GIAF"), id("GIAF"), {{id("ROGF"), DBCF::CFrn}});
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFrn, "Marta Neri"); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::location, "Corsia 7"); });
    LIOR::Options wanted;
    wanted.numbers = {2, 2};  // of the internal 3
    expect([&] { EXPECT_EQ(lista_ord_cli(wanted), 0); }, {{"Marta Neri"}, {"Corsia 7"}});
    expect([] { giacenza_futura({}); }, {{"Marta Neri"}});  // not where several orders share a line

    OrderOf<Selling> order;
    ASSERT_GE(read_card(find_record(DBOR::by_internal_number(3)).id, order), 0);
    // The order's type names the layout to print with, so pointing it to MIO1 is what makes
    // print_order use that one. Order 3 has a single row, so the location appears exactly once.
    change(TBTD::by_code(order.head[DBOR::type]),
        [](auto& type) { stored::put_word(TBTD::TDla.in(type.bytes()), id("MIO1")); });
    expect([&] { EXPECT_TRUE(print_order(order)); }, {{"Marta Neri"}, {"Corsia 7"}});
}
