// What the rows of an order get from articles, terms and agents, and what they keep when they move.
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/orders.h"
#include "common/stock.h"
#include "norvo/orders/order_prices.h"
#include "norvo/orders/order_print.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/from_order.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/nations.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/TBCP.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "rules/evaded_value.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

#include <chrono>

using namespace norvo;

namespace {

// These tests take orders through the same sheets a user types into, and through the calls that
// turn an order into a document, then read the stored records back. Most start from an order that
// is typed or confirmed, change something around it (a price list, an agreement, a rate, a
// customer, a delivery), and look at what the rows, the committed stock and the state of the order
// became. The class adds to its fixture a reader of stored orders and a way to put an order into a
// new invoice. It also holds a copy of the program's configuration, which is global and which some
// tests change, so that each test hands it on as it was found.
class OrderRows : public Orders {
protected:
    // Tests switch options such as reseller in the global configuration. Restoring it here also
    // covers a test that an ASSERT ended halfway, because the fixture is destroyed then too.
    ~OrderRows() override { conf_pgm = configured_before; }

    // Reads the order anew from the archive, so a test sees what was saved and not what a sheet
    // still holds. A failed read is reported, but the test goes on with whatever order holds by
    // then.
    static OrderOf<Selling> stored(std::int32_t number)
    {
        OrderOf<Selling> order;
        EXPECT_GE(read_card(number, order), 0);
        return order;
    }
    // Into a new invoice. Answers the row of its last article.
    static Row& invoiced(Sheet& invoice, OrderHead order)
    {
        invoice.card.start_new();
        // The customer goes in before the order, so the order is added to a document that already
        // has its party.
        EXPECT_EQ(invoice.type(DBDF::party, order[DBOR::party]), 0);
        EXPECT_EQ(invoice.choose(DBDF::FM01::BOND, recall_number(order)), 0);
        Rows& rows = invoice.fields().rows();
        // Rows of a sheet count from 1, so the count is also the place of the last one. The rows
        // of a stored order count from 0, and many tests here use both.
        return rows[rows.count()];
    }

    // Initialised when the fixture is built, before the body of any test can change an option.
    const decltype(conf_pgm) configured_before = conf_pgm;
};

}

// Rows are renumbered when others are inserted above them. The evaded quantity has to move with
// its own row, and the delivery note that refers to that row has to follow, although the new row
// above has the same article.
TEST_F(OrderRows, an_evasion_stays_with_its_row_when_the_same_article_is_put_above_it)
{
    deliver(30);
    Sheet sheet(archive(DBOR::code));
    sheet.edit(1);
    Row& above = sheet.fields().rows().insert(1);
    EXPECT_EQ(OrderSheet<Selling>::enter(above, DBRO::article, "TAZ"), 0);
    EXPECT_EQ(OrderSheet<Selling>::enter(above, DBRO::quantity, 2), 0);
    // A "#" makes a row of text. With it the row that was first comes to stand third, so a shift
    // by two is tested and not only by one.
    EXPECT_EQ(OrderSheet<Selling>::enter(sheet.fields().rows().insert(2), DBRO::article, "#"), 0);
    ASSERT_GT(sheet.card.save(), 0);

    const auto order = stored(1);
    EXPECT_EQ(order.rows[0][DBRO::evaded].typed(), 0);
    EXPECT_EQ(order.rows[2][DBRO::evaded].typed(), 30);
    // The delivery note pointed at row 1 of the order and must now point at row 3, where the
    // delivered TAZ went.
    EXPECT_EQ(find_record(DBRI::by_head(1, 1))[DBRI::order_row], 3);
    // The old row has 50 ordered and 30 delivered, so 20 are still committed; the 2 of the new row
    // make 22.
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 22);
    EXPECT_EQ(verifica_ordini({}), 0);
}

// A price agreed when the order was typed belongs to its row. Reading the agreement again later,
// when its days no longer fit, must change neither the order nor what is typed into its note.
TEST_F(OrderRows, a_confirmed_order_keeps_its_prices_when_the_agreement_gets_other_days)
{
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACcl, hotel).set(DBAC::ACal, march(31));
    agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(20));
    ASSERT_GT(add_card(agreement), 0);
    OrderSheet<Selling> sheet(hotel);
    ASSERT_EQ(sheet.type(DBOR::agreement, "GARA"), 0);
    sheet.order("ZUC", 5);
    const std::int32_t number = sheet.save().number();
    ASSERT_EQ(confirm_order<Selling>(number), 0);
    Sheet note(archive(DBDF::code));
    note.card.start_new();
    // The agreement lasts until the end of March, so the date of the note lies inside it, and it
    // is set before anything that asks for a price.
    ASSERT_EQ(note.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(note.type(DBDF::party, hotel), 0);
    ASSERT_EQ(note.choose(DBDF::FM01::BOND, recall_number(stored(number).head)), 0);
    // This row is typed by hand and does not come from the order. It still has to find the agreed
    // 20 and not the usual 26.
    Row& by_hand = note.fields().rows().add();
    ASSERT_EQ(Sheet::enter(by_hand, DBRI::article, "ZUC"), 0);
    EXPECT_EQ(by_hand[DBRI::price].euro, 20) << "whichever was typed first, customer or order";
    // Both days move into April. The stored order already has its price of 20, and only rows that
    // come after this can notice the change.
    change(DBAC::by_code("GARA"), [](auto& renewed) {
        renewed.set(DBAC::ACda, day_number(2026, 4, 1)).set(DBAC::ACal, day_number(2026, 4, 30));
    });
    sheet.edit(number);
    // Opening and saving the order again is enough to show whether the rows are priced anew.
    EXPECT_EQ(sheet.save().rows[0][DBRO::price].euro, 20);
    sheet.edit(number);
    sheet.order("ZUC", 1);
    EXPECT_EQ(sheet.card.check(), refusal::agreement_has_ended) << "what comes now has today's price";
    // The check above refuses the agreement, yet the sheet still saves, so both rows can be
    // compared: 20 for the old one and 26, the price without the agreement, for the new one.
    const OrderOf<Selling> order = sheet.save();
    EXPECT_EQ(order.rows[0][DBRO::price].euro, 20);
    EXPECT_EQ(order.rows[1][DBRO::price].euro, 26);
}

// When an order passes to another customer, only goods that have not left take the new customer's
// price. What was delivered keeps its value, even where one row has both kinds.
TEST_F(OrderRows, what_is_still_to_leave_follows_another_customer_and_what_has_left_keeps_its_value)
{
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, town);
    for (const auto& [article, price] : {std::pair("TAZ", 20), {"ZUC", 24}})
        terms.rows.emplace_back().set(DBRL::RLar, article).set(DBRL::RLpz, euro(price));
    ASSERT_GT(add_card(terms), 0);
    const std::int32_t number = confirmed_order<Selling>(hotel, {{"TAZ", 10}, {"ZUC", 2}}).number();
    // Four of the ten TAZ leave and both ZUC, so one row is delivered in part and the other in
    // full.
    Document note = draft("DT", 10, hotel, {{"TAZ", 4}, {"ZUC", 2}});
    for (int row = 0; row < 2; ++row)
        note.rows[row].set(DBRI::order, number).set(DBRI::order_row, row + 1);
    saved(note);

    Unattended desk;
    // Answers yes to every question the program asks, so that the change of customer is carried
    // out with its new prices.
    desk.decides = [](std::string_view) { return true; };
    OrderSheet<Selling> sheet(hotel);
    sheet.edit(number);
    ASSERT_EQ(sheet.type(DBOR::party, town), 0);
    const OrderOf<Selling> order = sheet.save();
    EXPECT_EQ(order.rows[0][DBRO::price].euro, 20);
    // The 4 TAZ that left were worth 22,50 each, which is 90. At the new price of 20 they would
    // come to 80.
    EXPECT_EQ(::rules::evaded_value<Selling>(order.rows[0]).euro, 90);
    EXPECT_EQ(order.rows[1][DBRO::price].euro, 26) << "nothing of it is still to leave";
    EXPECT_EQ(verifica_ordini({}), 0);
}

// A discount such as "=40" is an amount of money and not a percentage, so it has to be converted
// with the price when the document is in another currency.
TEST_F(OrderRows, a_discount_that_is_an_amount_enters_a_document_at_its_rate)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 2, "=40"}});
    Document invoice = new_document("FT", march(12));
    DocumentTrade trade(invoice);
    invoice.head.set(DBDF::currency, "US");
    // The rate is taken before the rows come in, since their prices and discounts are converted
    // with it.
    take_currency(trade.head);
    ASSERT_EQ(dbro2fmdf(trade, order.head), 0);
    ASSERT_EQ(total_document(invoice), 0);
    // In euro a piece costs 190 less 40, so two make 300, and 300 at 1,25 is 375. With the 40 left
    // unconverted it would be 237,50 less 40, twice, or 395.
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 375);
}

// A row of text has nothing to deliver and must not keep an order open. The order goes from
// confirmed to partly evaded to evaded and back again, and the state, the committed stock and the
// verification have to agree at each step.
TEST_F(OrderRows, an_order_closes_with_its_description_and_is_verified_at_every_step)
{
    OrderSheet<Selling> sheet(hotel);
    sheet.order("MAC", 10);
    EXPECT_EQ(sheet.enter(sheet.fields().rows().add(), DBRO::article, "#"), 0);
    const std::int32_t number = sheet.save().number();
    ASSERT_EQ(confirm_order<Selling>(number), 0);
    // Reads everything from the archive each time, so it can be called after any delivery or
    // deletion.
    const auto expect = [&](std::int32_t state, int committed) {
        EXPECT_EQ(stored(number).head[DBOR::state], state);
        EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::committed], committed);
        EXPECT_EQ(verifica_ordini({}), 0);
    };
    const auto leave = [&](int pieces) {
        Document note = draft("DT", 10, hotel, {{"MAC", pieces}});
        // The reference to row 1 of the order is what makes this note a delivery of it; without
        // the two fields it would be an ordinary sale.
        note.rows[0].set(DBRI::order, number).set(DBRI::order_row, 1);
        return saved(note).number();
    };
    expect(lors::confirmed, 10);
    leave(4);
    expect(lors::partly_evaded, 6);
    const std::int32_t second = leave(6);
    expect(lors::evaded, 0);
    // Deleting the second note gives back its 6 pieces only. The first still counts, so the order
    // returns to partly evaded and not to confirmed.
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, second), 0);
    expect(lors::partly_evaded, 6);
}

// Order numbers can occur twice, while the internal number is the order's own. When both are open,
// a search by the printed number has to find the later one.
TEST_F(OrderRows, of_two_years_with_one_number_are_those_of_the_last_one)
{
    const auto last_year = confirmed_order<Selling>(hotel, {{"MAC", 2}});
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 4}});
    const std::int32_t number = last_year.head[DBOR::number];
    // Gives the second order the number of the first, which is how two years with the same
    // numbering look to the search.
    change(DBOR::by_internal_number(order.number()), [&](auto& head) { head.set(DBOR::number, number); });
    Record<DBOR::Stored> found;
    ASSERT_EQ(find_open_order(number, hotel, found), 0);
    EXPECT_EQ(found[DBOR::internal_number], order.number());
    // The search answers 0 for a customer who has no such order as well. A caller must therefore
    // compare the party of what was found.
    EXPECT_EQ(find_open_order(number, town, found), 0) << "the caller asks about another customer";
}

// An order with goods to leave and goods to come back is invoiced in one go, with the return
// deducted. The return is no commitment of stock, and deleting the invoice opens the order again.
TEST_F(OrderRows, what_comes_back_is_taken_off_the_first_document)
{
    // Read before and after, because other orders have TAZ committed already.
    const auto committed = [] { return find_record(DBMG::by_code("TAZ"))[DBMG::committed]; };
    const Dec before = committed();
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 5}, {"TAZ", -4}});
    EXPECT_EQ(order.head[DBOR::state], lors::confirmed);
    EXPECT_EQ(committed(), before) << "nobody counts on it before it is there";

    Document invoice = new_document("FT", march(12));
    // The head is copied first and the rows after it, since the trade prices and checks the rows
    // by the head of its document.
    dbor2fmdf(order.head, invoice.head);
    DocumentTrade trade(invoice);
    ASSERT_EQ(dbro2fmdf(trade, order.head), 0);
    invoice = saved(invoice);
    // The return is a negative row in the invoice too, so both totals are the same: five MAC less
    // four TAZ.
    EXPECT_EQ(invoice.head[DBDF::total].euro, order.head[DBOR::total].euro);
    EXPECT_EQ(stored(order.number()).head[DBOR::state], lors::evaded);
    // Everything has been taken, so a second attempt finds nothing, neither the goods nor the
    // return.
    EXPECT_EQ(dbro2fmdf(trade, order.head), refusal::nothing_to_deliver);
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, invoice.number()), 0);
    EXPECT_EQ(stored(order.number()).head[DBOR::state], lors::confirmed);
    EXPECT_EQ(verifica_ordini({}), 0);

    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    // Takes the 6 MAC that are in stock. The 5 of the order can no longer leave, and with
    // deliveries held to the stock the invoice is refused.
    saved(draft("DT", 11, town, {{"MAC", 6}}));
    Document none = new_document("FT", march(12));
    DocumentTrade empty(none);
    // The TAZ that come back need no stock, yet they are not put into an invoice by themselves
    // while the MAC they should be deducted from cannot leave.
    EXPECT_EQ(dbro2fmdf(empty, order.head), refusal::order_not_in_stock) << "it waits for its goods";
}

// An order with nothing but a return ends in a credit note, where its quantity and total are
// positive. Each round reaches that type by another way and must give the same document.
TEST_F(OrderRows, what_comes_back_alone_is_given_back_by_a_credit_note)
{
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    // Taken once, outside the loop. The deletion at the end of each round therefore has to put the
    // stock back, or the next round would be 2 too high.
    const Dec before = on_hand("MAC");
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", -2}});
    RowSheet sheet(DBDF::code);
    // The ways to the type: NC from the start, FT corrected to NC, and NC left for FT and chosen
    // again. The first type is typed before the order is taken, and then the whole list is typed
    // with its rows in place.
    for (const std::vector<const char*>& types : {std::vector {"NC"}, {"FT", "NC"}, {"NC", "FT", "NC"}}) {
        sheet.card.start_new();
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        ASSERT_EQ(sheet.type(DBDF::type, types.front()), 0);
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, order.head[DBOR::number]), 0);
        for (const char* type : types)
            ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        Document note;
        ASSERT_GE(read_card(sheet.save(), note), 0);
        // The order's total is negative, because its goods come back; the credit note states the
        // same amount without the minus.
        EXPECT_EQ(note.head[DBDF::total].euro, -order.head[DBOR::total].euro) << types.size();
        EXPECT_EQ(on_hand("MAC"), before + 2);
        EXPECT_EQ(stored(order.number()).head[DBOR::state], lors::evaded);
        EXPECT_EQ(verifica_ordini({}), 0);
        DocumentTrade trade(note);
        // The rows of the note itself are handed over as well. They already hold the whole return,
        // so nothing is left to take.
        EXPECT_EQ(dbro2fmdf(trade, order.head, note.rows), refusal::nothing_to_deliver);
        ASSERT_EQ(ZRTDeleteArc(DBDF::code, note.number()), 0);
        // The order is open again, which the next round needs in order to take it once more.
        EXPECT_EQ(stored(order.number()).head[DBOR::state], lors::confirmed);
    }
}

// However it came about, the document is what would have been typed at once.
TEST_F(OrderRows, what_comes_back_has_the_sign_of_its_document_whichever_way_that_was_typed)
{
    // One way of coming to a document: what was ordered, what is typed after the order was taken,
    // and the quantities the rows must have at the end. The first of these is always that of the
    // returned MAC.
    struct Way {
        const char* told;
        std::vector<Sold> ordered;
        std::vector<const char*> typed;  // a type, a quantity of TAZ without an order, or "=": of its row
        std::vector<int> quantities;
    };
    // In a credit note a return is positive and in an invoice negative, so a change of type turns
    // signs. In "two returns, the type last" the order's -2 and the typed -1 become 2 and 1 under
    // NC, and "and back" makes them -2 and -1 again. A quantity typed anew counts from the type it
    // was typed under: in "a sale that was typed anew" the 5 is typed under FT and stays 5 under
    // NC.
    const Way ways[] = {
        {"a slip of the type", {{"MAC", -2}}, {"NC", "1", "FT", "NC"}, {2, 1}},
        {"an invoice for a return and what is sold", {{"MAC", -2}}, {"NC", "1", "DT", "NC", "FT"}, {-2, 1}},
        {"two returns, the type last", {{"MAC", -2}}, {"FT", "-1", "NC"}, {2, 1}},
        {"and back", {{"MAC", -2}}, {"FT", "-1", "NC", "FT"}, {-2, -1}},
        {"and back once it is saved", {{"MAC", -2}}, {"FT", "-1", "NC", "save", "FT"}, {-2, -1}},
        {"a sale in a credit note", {{"MAC", -2}}, {"NC", "-1", "FT"}, {-2, 1}},
        {"the same after a slip", {{"MAC", -2}}, {"NC", "-1", "FT", "save", "NC"}, {2, -1}},
        {"a sale that was typed anew", {{"MAC", -2}}, {"NC", "-1", "FT", "=5", "NC"}, {2, 5}},
        {"a return that was typed anew", {{"MAC", -2}}, {"-1", "NC", "=5", "FT", "NC", "FT"}, {-2, -5}},
        {"a sale instead of it", {{"MAC", -2}}, {"-1", "NC", "=-5", "FT"}, {-2, 5}},
        {"beside goods that wait", {{"TAZ", 5}, {"MAC", -2}}, {"NC"}, {2}},
        {"from the start", {{"TAZ", 5}, {"MAC", -2}}, {}, {2}},
    };
    for (const Way& way : ways) {
        // The transport of 20 is there for the taxable amount further down, where it shows whether
        // the expenses of the order were counted.
        const auto order = confirmed_order<Selling>(
            hotel, way.ordered, [](auto& made) { made.head.set(DBOR::transport, euro(20)); });
        // Taken anew for each way, because the documents are not deleted and every one leaves the
        // stock 2 higher.
        const Dec before = on_hand("MAC");
        RowSheet sheet(DBDF::code);
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        // With nothing to type afterwards the credit note has to be one before the order is taken.
        // All other ways begin as an invoice.
        ASSERT_EQ(sheet.type(DBDF::type, way.typed.empty() ? "NC" : "FT"), 0);
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, order.head[DBOR::number]), 0);
        for (const std::string text : way.typed) {
            if (text == "save") {
                // Opens the saved document again, so the next change of type works from stored
                // rows and not from what the sheet still remembers.
                sheet.edit(sheet.save());
            } else if (std::isalpha(text[0])) {
                ASSERT_EQ(sheet.type(DBDF::type, text), 0);
            } else if (text[0] == '=') {
                // Row 2 is the one typed by hand; row 1 came from the order. Typing over it is not
                // the same as adding a row, since it already has a sign that may have been turned.
                ASSERT_EQ(RowSheet::enter(sheet.fields().rows()[2], DBRI::quantity,
                              rules::RowQuantity(std::stoi(text.substr(1)))),
                    0);
            } else {
                ASSERT_EQ(RowSheet::enter(sheet.add(DBRI::article, "TAZ"), DBRI::quantity,
                              rules::RowQuantity(std::stoi(text))),
                    0);
            }
        }
        Rows& rows = sheet.fields().rows();
        // One row more than expected means that the order's TAZ, which still have to leave, came
        // along in first place. A credit note cannot hold them and the check says so; once the row
        // is removed the document can be saved.
        if (rows.count() > static_cast<int>(way.quantities.size())) {
            EXPECT_EQ(sheet.card.check(), refusal::goods_still_to_leave) << way.told;
            rows.remove(rows[1]);
        }
        // The returned MAC are always first, so a 2 there means the way ended in a credit note and
        // a -2 that it ended in an invoice.
        const bool is_credited = way.quantities[0] > 0;
        Dec goods;
        for (int place = 1; const int quantity : way.quantities) {
            const Row& row = rows[place++];
            EXPECT_EQ(row[DBRI::quantity].typed(), quantity) << way.told;
            // The amount must have turned with the quantity; a sign changed in only one of the two
            // would show here.
            EXPECT_EQ(row[DBDF::FM02::amount].euro, row[DBRI::quantity].at(row[DBRI::price]).euro)
                << way.told;
            goods = goods + row[DBDF::FM02::amount].euro;
        }
        Document made;
        ASSERT_GE(read_card(sheet.save(), made), 0);
        // An invoice charges the transport of the order and a credit note does not. Two MAC and
        // one TAZ credited are therefore worth just their goods, while the invoice has 20 more.
        EXPECT_EQ(made.head[DBDF::taxable].euro, is_credited ? goods : goods + Dec(20)) << way.told;
        EXPECT_EQ(on_hand("MAC"), before + 2) << way.told;
        // The return is the last row of the order in each way, with or without TAZ above it. It
        // counts as evaded by -2 there, whatever sign the document gave it.
        EXPECT_EQ(
            find_record(DBRO::by_head(order.number(), static_cast<int>(order.rows.size())))[DBRO::evaded]
                .typed(),
            -2)
            << way.told;
        EXPECT_EQ(verifica_ordini({}), 0);
    }
}

// When a saved credit note is opened again, its own rows count as taken from the order. If one of
// them is reduced, the order can be chosen a second time and gives just the difference.
TEST_F(OrderRows, a_credit_note_takes_the_rest_that_its_own_rows_have_left)
{
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    confirmed_order<Selling>(hotel, {{"ZUC", 1}});  // the seed's has the number 1, too
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", -3}});
    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    // Chooses the same order each time it is called; the answer depends on what the rows of the
    // sheet hold at that moment.
    const auto take = [&] { return sheet.choose(DBDF::FM01::BOND, order.head[DBOR::number]); };
    ASSERT_EQ(take(), 0);
    sheet.edit(sheet.save());
    // The note has all 3, so there is nothing to add.
    EXPECT_EQ(take(), refusal::order_delivered);
    ASSERT_EQ(RowSheet::enter(sheet.fields().rows()[1], DBRI::quantity, rules::RowQuantity(1)), 0);
    EXPECT_EQ(take(), 0);
    // Of the 3 that come back the first row now has 1, so the new one gets 2.
    EXPECT_EQ(sheet.fields().rows()[2][DBRI::quantity].typed(), 2);
    // Clearing the causal is accepted while typing; the refusal comes only when the whole document
    // is checked.
    EXPECT_EQ(sheet.type(DBDF::causal, ""), 0);
    EXPECT_EQ(sheet.card.check(), refusal::order_without_causal);
}

// An order can name the type of document it should become. That is a proposal for a document
// without a type and must not replace one that was typed.
TEST_F(OrderRows, enter_a_document_of_the_type_that_was_typed)
{
    change(DBOR::by_internal_number(1),
        [](auto& order) { order.set(DBOR::evasion, DBOR::into_document).set(DBOR::evasion_type, "DT"); });
    // Neither document is saved, so the order is still open for the second round.
    for (const char* typed : {"", "FT"}) {
        Sheet document(archive(DBDF::code));
        document.card.start_new();
        if (*typed) {
            EXPECT_EQ(document.type(DBDF::type, typed), 0);
        }
        EXPECT_EQ(document.choose(DBDF::FM01::BOND, 1), 0);
        EXPECT_EQ(document.text(DBDF::type), *typed ? typed : "DT");
        // The customer comes from the order, since none was typed before it.
        EXPECT_EQ(document.text(DBDF::party), bar);
    }
}

// A note was begun for the wrong customer, and the order is corrected meanwhile. When the right
// customer is typed the rows take the order's present prices, except one whose price was typed by
// hand.
TEST_F(OrderRows, whose_customer_was_corrected_have_the_prices_of_the_order_in_its_note_too)
{
    confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    const auto order = confirmed_order<Selling>(bar, {{"MAC", 5}, {"TAZ", 5}});
    RowSheet note(DBDF::code);
    EXPECT_EQ(note.type(DBDF::party, bar), 0);
    EXPECT_EQ(note.choose(DBDF::FM01::BOND, recall_number(order.head)), 0);
    Rows& rows = note.fields().rows();
    // Searches by article, so the order of the rows does not matter. If the article is missing the
    // answer is zero, which fits none of the prices expected below.
    const auto price_of = [&](std::string_view article) {
        for (const Row& row : rows)
            if (row[DBRI::article] == article)
                return row[DBRI::price].euro;
        return Dec();
    };
    for (Row& row : rows)
        if (row[DBRI::article] == "TAZ") {
            // A price typed by hand, before the customer changes; it has to survive the change.
            EXPECT_EQ(note.enter(row, DBRI::price, euro(20)), 0);
        }
    // The order is corrected in the archive while the sheet is open: first its customer, then each
    // price, to 15.
    change(DBOR::by_internal_number(order.number()), [](auto& head) { head.set(DBOR::party, hotel); });
    for (const auto& ordered : order.rows)
        change(DBRO::by_head(order.number(), ordered[DBRO::row]),
            [](auto& row) { row.set(DBRO::price, euro(15)); });
    EXPECT_EQ(note.type(DBDF::party, hotel), 0);
    EXPECT_EQ(price_of("MAC"), 15);
    EXPECT_EQ(price_of("TAZ"), 20) << "typed";
}

// The price of an order may rise for what is still to be delivered. A note that was saved earlier
// has its goods at the old price, and typing the same customer again must not bring in the new
// one.
TEST_F(OrderRows, whose_price_rises_for_the_rest_keep_it_in_a_note_when_its_customer_is_typed_again)
{
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    const auto order = confirmed_order<Selling>(bar, {{"MAC", 5}});
    RowSheet note(DBDF::code);
    EXPECT_EQ(note.type(DBDF::party, bar), 0);
    EXPECT_EQ(note.choose(DBDF::FM01::BOND, recall_number(order.head)), 0);
    const std::int32_t saved = note.save();
    // Raises the price only in the stored order. The copy in order still has the old one, which is
    // what the last line compares with.
    change(DBRO::by_head(order.number(), 1), [](auto& row) { row.set(DBRO::price, euro(250)); });
    note.edit(saved);
    EXPECT_EQ(note.type(DBDF::party, bar), 0);
    EXPECT_EQ(note.fields().rows()[1][DBRI::price].euro, order.rows[0][DBRO::price].euro);
}

// A pro forma takes the rows of an order but delivers nothing, so the stock stays at the 6 MAC it
// had.
TEST_F(OrderRows, a_pro_forma_moves_no_goods_of_its_order)
{
    const auto order = confirmed_order<Selling>(
        hotel, {{"MAC", 5}}, [](auto& made) { made.head.set(DBOR::evasion_type, "PF"); });
    // Makes sure the order has a causal, so that the comparison of the two heads below is made
    // with one set.
    ASSERT_FALSE(order.head.blank(DBOR::causal));
    Document offer = new_document("PF", march(12));
    dbor2fmdf(order.head, offer.head);
    // No field is reported as different, so the head made for the pro forma passes as that of its
    // order.
    EXPECT_TRUE(check_congruenza(order.head, offer.head).fields.empty());
    DocumentTrade trade(offer);
    ASSERT_EQ(dbro2fmdf(trade, order.head), 0);
    saved(offer);
    EXPECT_EQ(on_hand("MAC"), 6);
}

// An order that comes from elsewhere can have far more rows than anyone types. Opening, changing
// and saving it must neither cut rows off nor lose their commitments.
TEST_F(OrderRows, a_long_imported_order_passes_through_the_card_whole)
{
    auto order = stored(1);
    // Repeats the second row, 30 ZUC, up to 250 rows. The first stays TAZ, so 249 of them are ZUC.
    order.rows.resize(250, order.rows[1]);
    ASSERT_GT(put_card(order), 0);
    Sheet sheet(archive(DBOR::code));
    sheet.edit(1);
    // Changes the very last row, which would be the first to be lost if the card had room for
    // fewer.
    EXPECT_EQ(OrderSheet<Selling>::enter(sheet.fields().rows()[250], DBRO::quantity, 1), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.card.save(), 0);
    EXPECT_EQ(stored(1).rows.size(), 250u);
    // 248 rows still have 30 and the last has 1, so 7441 are committed.
    EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::committed], 248 * 30 + 1);
}

// Choosing a payment with a discount has to change the open value of the order while it is typed,
// without waiting for it to be saved.
TEST_F(OrderRows, the_discount_of_the_payment_reaches_the_rows_at_once)
{
    change(TBPG::by_code("BB30"), [](auto& terms) { terms.set(TBPG::CPSC, "10"); });
    OrderSheet<Buying> sheet(wholesaler);
    sheet.order("MAC", 2, 100);
    EXPECT_EQ(sheet.type(DBAQ::payment, "BB30"), 0);
    // Two at 100 are 200, and the 10 percent of the payment leaves 180.
    EXPECT_EQ(sheet.fields()[DBAQ::EVAS::open_value].euro, 180);
}

// An article's category has bands of discount, each with an upper limit and a percentage. The
// commission comes from the first band whose limit is not below the discount of the row.
TEST_F(OrderRows, the_commission_is_that_of_the_band_that_holds_the_discount)
{
    Record<TBCP::Stored> category;
    category.set(TBCP::PVCD, "C1");
    // Three bands: up to 5 earns 8, up to 10 earns 6, up to 20 earns 4. The index rises after both
    // fields are set, and the remaining bands stay blank.
    for (std::size_t i = 0; const auto& [limit, percentage] : {std::pair("5", 8), {"10", 6}, {"20", 4}})
        category.set(TBCP::PVS[i], limit).set(TBCP::PVP[i], percentage), ++i;
    ASSERT_GT(store_record(category, 0), 0);
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::commission_category, "C1"); });
    change_settings(
        [](auto status) { status.set(SYST::commission_calculation, SYST::of_articles_category); });
    OrderSheet<Selling> sheet(hotel);
    Row& row = sheet.order("MAC", 1);
    // Entering the discount is what works the commission out, so each call replaces what the row
    // had before.
    const auto commission_at = [&](const char* discount) {
        EXPECT_EQ(sheet.enter(row, DBRO::discount, discount), 0);
        return row[DBRO::variable_commission];
    };
    EXPECT_EQ(commission_at("7"), 6);
    EXPECT_EQ(commission_at("12"), 4);
    // 25 is above the last limit of 20, and the bands after it are blank, so there is no
    // commission.
    EXPECT_EQ(commission_at("25"), 0);
    row.set(DBRO::variable_commission, 9);
    // Typing a description has nothing to do with the commission and must leave the 9 alone.
    EXPECT_EQ(sheet.enter(row, DBRO::description, "Macinacaffè rosso"), 0);
    EXPECT_EQ(row[DBRO::variable_commission], 9) << "one that was typed stays";

    // Fills all the bands that were blank with a limit of 21 and 1 percent, so that no blank one
    // marks the end.
    change(TBCP::by_code("C1"), [](auto& full) {
        for (std::size_t i = 3; i < TBCP::PVS.size(); ++i)
            full.set(TBCP::PVS[i], "21").set(TBCP::PVP[i], 1);
    });
    EXPECT_EQ(commission_at("7"), 6);
    // With every band filled, a discount above all limits gets the last percentage, where the same
    // case earned nothing while blank bands followed.
    EXPECT_EQ(commission_at("26"), 1) << "past all ten, the last holds";
}

// An agreement can be typed on a single row. It is refused where it doesn't list the article, and
// where it does it changes only the side it speaks of, the sale or the purchase.
TEST_F(OrderRows, a_typed_agreement_must_have_the_article)
{
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA");
    agreement.rows.emplace_back()
        .set(DBRQ::article, "TAZ")
        .set(DBRQ::purchase_price, euro(10))
        .set(DBRQ::purchase_discount, "30");
    ASSERT_GT(add_card(agreement), 0);
    auto order = stored(1);
    OrderTrade<Selling> trade(order);
    // Works on the order in memory: sets the code on a row, counted from 0, and answers what
    // taking the agreement says. Nothing is saved in between, so each call starts from what the
    // one before left.
    const auto typed = [&](std::size_t row, const char* code) {
        order.rows[row].set(DBRO::agreement, code);
        return take_order_agreement(trade, trade.row(row));
    };
    EXPECT_EQ(typed(1, "GARA"), refusal::article_not_in_agreement);
    EXPECT_EQ(typed(0, "GARA"), 0);
    // The agreement has only purchase terms, so price and discount are still those of the sale.
    // The cost is its 10 less 30 percent, which is 7.
    EXPECT_EQ(order.rows[0][DBRO::price].euro, "22,50"_d);
    EXPECT_EQ(order.rows[0][DBRO::discount], "10");
    EXPECT_EQ(order.rows[0][DBRO::cost].euro, 7);
    // Taking the agreement away must also take away its cost, so the row goes back to 9.
    EXPECT_EQ(typed(0, ""), 0);
    EXPECT_EQ(order.rows[0][DBRO::cost].euro, 9) << "its average cost";
    WholeCard<DBAC::Stored, DBRQ::Stored> of_sales;
    of_sales.head.set(DBAC::ACCD, "VENDITE");
    of_sales.rows.emplace_back().set(DBRQ::article, "TAZ").set(DBRQ::sale_price, euro(30));
    ASSERT_GT(add_card(of_sales), 0);
    EXPECT_EQ(typed(0, "VENDITE"), 0);
    EXPECT_EQ(order.rows[0][DBRO::cost].euro, 9) << "the agreement says nothing of it";

    turn(program_option::reseller, true);
    // For a reseller, once a part of the order has left, even an agreement that was accepted
    // before is refused.
    order.head.set(DBOR::partly_evaded);
    EXPECT_EQ(typed(0, "GARA"), refusal::row_of_evaded_order);
}

// With barcodes in use, reading an article again raises the quantity of the row that has it and
// adds no second one. What was typed on that row stays.
TEST_F(OrderRows, a_scanned_article_counts_on_the_row_that_has_it_and_leaves_what_was_typed)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    // The minimum of 6 is for buying. The sale below counts one piece for each reading, and the
    // purchase counts six.
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::minimum_purchase, 6); });
    OrderSheet<Selling> sale(hotel);
    Row& first = sale.fields().rows().add();
    EXPECT_EQ(sale.enter(first, DBRO::article, "MAC"), 0);
    // A VAT code typed by hand, to see that later readings do not bring back the article's own.
    EXPECT_EQ(sale.enter(first, DBRO::vat_code, "10"), 0);
    EXPECT_EQ(sale.enter(sale.fields().rows().add(), DBRO::article, "MAC"), 0);
    // Read above the row and not below it, so the search must look in both directions. The row
    // keeps the count, now 3, and the new one disappears.
    EXPECT_EQ(sale.enter(sale.fields().rows().insert(1), DBRO::article, "MAC"), 0);
    EXPECT_EQ(first[DBOR::FM02::ROQV].typed(), 3);
    EXPECT_EQ(first[DBRO::vat_code], "10");
    EXPECT_EQ(sale.save().rows.size(), 1u);

    OrderSheet<Selling> exchange(hotel);
    // A row of -1 is a return. Adding a reading to it would cancel it, so the reading gets a row
    // of its own.
    exchange.order("MAC", -1);
    EXPECT_EQ(exchange.enter(exchange.fields().rows().add(), DBRO::article, "MAC"), 0);
    EXPECT_EQ(exchange.fields().rows()[1][DBRO::quantity].typed(), -1) << "the one that comes back stays";
    EXPECT_EQ(exchange.fields().rows()[2][DBRO::quantity].typed(), 1);

    OrderSheet<Buying> purchase(wholesaler);
    for (int reading = 0; reading < 2; ++reading)
        EXPECT_EQ(purchase.enter(purchase.fields().rows().add(), DBRA::article, "MAC"), 0);
    // Two readings of the minimum of 6 each.
    EXPECT_EQ(purchase.fields().rows()[1][DBRA::quantity].typed(), 12);
}

// A row that was delivered in part keeps its ordered quantity. The readings that follow are
// collected on one new row at the end.
TEST_F(OrderRows, a_scanned_article_gets_a_row_of_its_own_beside_one_that_was_delivered_in_part)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    deliver(2);
    Sheet sheet(archive(DBOR::code));
    sheet.edit(1);
    for (int reading = 0; reading < 2; ++reading) {
        Row& row = sheet.fields().rows().add();
        EXPECT_EQ(Sheet::enter(row, DBRO::article, "TAZ"), 0);
    }
    EXPECT_EQ(sheet.card.check(), 0);
    OrderOf<Selling> order;
    ASSERT_GE(read_card(sheet.card.save(), order), 0);
    // The two rows of the order and one for both readings; the second reading found the row that
    // the first had made.
    ASSERT_EQ(order.rows.size(), 3u);
    // Still the 50 that were ordered, with 2 of them delivered. Had the readings been added here
    // it would be 52.
    EXPECT_EQ(order.rows[0][DBRO::quantity].typed(), 50);
    EXPECT_EQ(order.rows[2][DBRO::quantity].typed(), 2);
}

// The rows of a kit belong to it in fixed proportions. TAZ is one of its parts, so a reading of
// TAZ must not raise that row but start one of its own.
TEST_F(OrderRows, a_scanned_article_isnt_one_more_part_of_a_kit)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    OrderSheet<Selling> sale(hotel);
    {
        // The question about the kit is answered only within this block; the object ends before
        // the readings begin.
        const Unattended desk;  // one kit
        ASSERT_EQ(sale.enter(sale.fields().rows().add(), DBRO::article, "BAR"), 0);
    }
    for (int reading = 0; reading < 2; ++reading)
        ASSERT_EQ(sale.enter(sale.fields().rows().add(), DBRO::article, "TAZ"), 0);
    const auto rows = sale.save().rows;
    ASSERT_EQ(rows.back()[DBRO::article], "TAZ");
    // Both readings are together on the last row, beside the TAZ of the kit.
    EXPECT_EQ(rows.back()[DBRO::quantity].typed(), 2);
}

// When a kit is opened into its parts, the supplier's terms are looked up for each part. A price
// listed for the kit as a whole is not spread over them.
TEST_F(OrderRows, a_suppliers_class_prices_the_components_of_a_kit_and_not_the_whole)
{
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, wholesaler);
    // The price of 1 for the whole kit is there to be ignored; if it were used, the prices of the
    // parts would show it.
    terms.rows.emplace_back().set(DBRL::RLar, "BAR").set(DBRL::RLpz, euro(1));
    terms.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLpz, euro(8));
    ASSERT_GT(add_card(terms), 0);
    OrderOf<Buying> order;
    order.head.set(DBAQ::party, wholesaler);
    OrderTrade<Buying> trade(order);
    ASSERT_EQ(SLkit2dfrows(trade, 0, *trade.article("BAR"), 2), 2u);
    EXPECT_EQ(order.rows[0][DBRA::price].euro, 8);
    // The terms have no line for the second part, so it has its usual 45.
    EXPECT_EQ(order.rows[1][DBRA::price].euro, 45);
}

// Terms that list only another article have nothing to say about the parts of the kit, so these
// keep the discount they would have without them.
TEST_F(OrderRows, a_suppliers_class_of_other_goods_leaves_the_discounts_in_a_kit)
{
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, wholesaler);
    // CAF is not the part that is looked at below. Its 5 must not appear there in place of the 10.
    terms.rows.emplace_back().set(DBRL::RLar, "CAF").set(DBRL::RLsc, "5");
    ASSERT_GT(add_card(terms), 0);
    OrderOf<Buying> order;
    order.head.set(DBAQ::party, wholesaler);
    OrderTrade<Buying> trade(order);
    ASSERT_EQ(SLkit2dfrows(trade, 0, *trade.article("BAR"), 2), 2u);
    EXPECT_EQ(order.rows[0][DBRA::discount], "10");
}

// For a reseller, the contact on an order follows the place the goods go to: first the customer's
// own card, then that of the destination once one is typed.
TEST_F(OrderRows, a_resellers_order_names_the_contact_of_its_destination)
{
    turn(program_option::reseller, true);
    change(DBCF::by_code(town), [](auto& place) { place.set(DBCF::CFrn, "Sig. Neri"); });
    OrderSheet<Selling> sheet(town);
    EXPECT_EQ(sheet.fields()[DBOR::contact], "Sig. Neri");
    EXPECT_EQ(sheet.type(DBOR::destination, hotel), 0);
    // The card of the destination has no contact, so the field becomes blank. Keeping the earlier
    // one would name somebody from another place.
    EXPECT_EQ(sheet.fields()[DBOR::contact], "");
}

// Equal rows can be joined when an order is printed. The joined line must show the sum of the
// rounded amounts, or the lines would not add up to the total beneath them.
TEST_F(OrderRows, joined_on_paper_they_are_worth_what_the_total_counts)
{
    change_settings([](auto status) { status.set(SYST::joins_customer_order_rows, 1); });
    turn(other_order_layout, true);
    // The first and third rows are equal and have another between them; the last has no discount
    // and must stay apart.
    auto order = confirmed_order<Selling>(hotel, {{"TAZ", 1, "7"}, {"MAC", 1}, {"TAZ", 1, "7"}, {"TAZ", 1}});
    const rules::LireEuro price = order.rows[2][DBRO::price];
    // Only the number of decimals differs. Rows are joined by the value of their price, so this
    // one still belongs with the first.
    order.rows[2].set(DBRO::price, {price.lire, price.euro.widened(4)});  // equal, with other decimals
    Printed printed;
    ASSERT_TRUE(print_order(order));
    // One piece at 22,50 less 7 percent is 20,925, counted as 20,92; two make 41,84. Worked out on
    // both together it would be 41,85.
    EXPECT_TRUE(printed.has_line({"TAZ", "2", "22,50", "7", "41,84"}))
        << testing::PrintToString(printed.lines());
    EXPECT_TRUE(printed.has_line({"TAZ", "1", "22,50", "22,50"}));
    // 41,84 and 22,50 for the TAZ and 190 for the MAC.
    EXPECT_TRUE(printed.has_line({"Imponibile", "254,34"}));
}

// A text under an article is part of what makes rows equal. Those with the same text are joined
// and print it once, and one with another text stays by itself.
TEST_F(OrderRows, joined_on_paper_they_keep_the_texts_under_them)
{
    change_settings([](auto status) { status.set(SYST::joins_customer_order_rows, 1); });
    const auto order = confirmed_order<Selling>(
        hotel, {{"TAZ", 1}, {"ZUC", 2}, {"TAZ", 3}, {"TAZ", 5}}, [](OrderOf<Selling>& typed) {
            OrderTrade<Selling> trade(typed);
            // Inserted from the bottom up, so that each place is still right when its turn comes.
            // The result is TAZ, Rosso, ZUC, Rosso, TAZ, Rosso, TAZ, Blu.
            for (const auto& [row, text] : {std::pair(4, "Blu"), {3, "Rosso"}, {2, "Rosso"}, {1, "Rosso"}})
                make_description(trade.insert_row(static_cast<std::size_t>(row)), text);
        });
    Printed printed;
    ASSERT_TRUE(print_order(order));
    std::string goods_and_texts;
    // Reduces the printed lines to the words that matter here, in their order on paper.
    for (const std::string& line : printed.lines())
        for (const std::string word : {"TAZ", "ZUC", "Rosso", "Blu"})
            if (line.starts_with(word))
                goods_and_texts += word + ' ';
    EXPECT_EQ(goods_and_texts, "TAZ Rosso ZUC Rosso TAZ Blu ") << printed.text();
    // The 1 and the 3 with the same text; the 5 with the other text are not counted in.
    EXPECT_TRUE(printed.has_line({"TAZ", "4"})) << printed.text();
}

// While an offer lasts, its price is what is paid, and the supplier's discount is not taken off it
// again. Outside its days, or without a price, catalogue price and discount apply.
TEST_F(OrderRows, a_suppliers_offer_is_what_he_is_paid)
{
    // Writes everything again each time, so a call also restores the offer price that another step
    // may have cleared. Only the last day differs.
    const auto offer_to = [](DayNumber last) {
        change(DBMG::by_code("MAC"), [last](auto& article) {
            article[DBMG::supplier[0]].set(DBMG::Supplier::discount, "10");
            article.set(DBMG::catalogue_price, euro(60)).set(DBMG::purchase_offer, euro(45));
            article.set(DBMG::purchase_offer_from, march(1)).set(DBMG::purchase_offer_to, last);
        });
    };
    const auto price_of = [](Row& row) { return std::pair(row[DBRA::price].euro, row[DBRA::discount]); };
    // An offer whose last day is today still holds.
    offer_to(today());
    EXPECT_EQ(price_of(OrderSheet<Buying>(wholesaler).order("MAC", 1)), std::pair(Dec(45), std::string()));
    offer_to(march(2));
    EXPECT_EQ(
        price_of(OrderSheet<Buying>(wholesaler).order("MAC", 1)), std::pair(Dec(60), std::string("10")));
    offer_to(today());
    // The days are right but the price is blank. That means no offer, and not goods for nothing.
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::purchase_offer, {}); });
    EXPECT_EQ(price_of(OrderSheet<Buying>(wholesaler).order("MAC", 1)), std::pair(Dec(60), std::string("10")))
        << "nobody has said what it costs";
}

// The same 40 percent can stand on the supplier's card, on the article and in an agreement.
// Whichever of them has it, the net price must have it taken off just once.
TEST_F(OrderRows, the_discount_on_a_suppliers_card_comes_off_once)
{
    ASSERT_GT(store_record(Record<TBSC::Stored>().set(TBSC::SCCD, "K").set(TBSC::SCSC, "40"), 0), 0);
    change(DBCF::by_code(wholesaler), [](auto& supplier) { supplier.set(DBCF::discount_code, "K"); });
    // Saves an order for two MAC and returns it, so that each case below reads the net price of a
    // finished order.
    const auto ordered = []() -> OrderOf<Buying> {
        OrderSheet<Buying> sheet(wholesaler);
        sheet.order("MAC", 2);
        return sheet.save();
    };
    // The article either repeats the discount, with 60 as its price, or has none, with 100. Both
    // must come to 60; taking 40 percent off twice would give 36.
    for (const char* const of_article : {"40", ""}) {
        change(DBMG::by_code("MAC"), [&](auto& article) {
            article.set(DBMG::catalogue_price, euro(100));
            article[DBMG::supplier[0]]
                .set(DBMG::Supplier::discount, of_article)
                .set(DBMG::Supplier::price, euro(*of_article ? 60 : 100));
        });
        const OrderOf<Buying> order = ordered();
        EXPECT_EQ(order.head[DBAQ::discount], "40") << of_article;
        EXPECT_EQ(order.rows[0][DBRA::net_price].euro, 60) << of_article;
    }

    // The article's current supplier is now the second, so the catalogue price of 100 is not this
    // one's. His 54 is already 90 less 40 percent and must not be reduced again.
    change(DBMG::by_code("MAC"), [](auto& article) {  // the catalogue is another one's: his list says 90
        article.set(DBMG::current_supplier, 2);
        article[DBMG::supplier[0]]
            .set(DBMG::Supplier::party, wholesaler)
            .set(DBMG::Supplier::discount, "40")
            .set(DBMG::Supplier::price, euro(54));
    });
    EXPECT_EQ(ordered().rows[0][DBRA::net_price].euro, 54);
    // Back to the first supplier, now with an offer of 45. It is a net price; with the 40 taken
    // off it would be 27.
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::current_supplier, 1).set(DBMG::purchase_offer, euro(45));
        article.set(DBMG::purchase_offer_from, march(1));
    });
    EXPECT_EQ(ordered().rows[0][DBRA::net_price].euro, 45);

    // The terms of an agreement, and the net price that must follow from them.
    struct Agreed {
        int price;
        const char* discount;
        int paid;
    };
    // Just the agreement's own discount comes off: 100 less 40 is 60, 48 stays 48 and 60 less 10
    // is 54. The offer of 45 is still on the article, so these also show that an agreement goes
    // before it.
    constexpr Agreed agreements[] = {{100, "40", 60}, {48, "", 48}, {60, "10", 54}};
    for (const Agreed& agreed : agreements) {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        const std::string code = "A" + std::to_string(agreed.price);
        agreement.head.set(DBAC::ACCD, code).set(DBAC::ACfo, wholesaler);
        agreement.rows.emplace_back()
            .set(DBRQ::RQCA, "MAC")
            .set(DBRQ::purchase_price, euro(agreed.price))
            .set(DBRQ::purchase_discount, agreed.discount);
        ASSERT_GT(put_card(agreement), 0);
        OrderSheet<Buying> sheet(wholesaler);
        EXPECT_EQ(sheet.type(DBAQ::agreement, code), 0);
        sheet.order("MAC", 2);
        EXPECT_EQ(sheet.save().rows[0][DBRA::net_price].euro, agreed.paid) << code;
    }
}

// The supplier's terms are in euro and his order is in dollars, so the price has to pass through
// the rate on its way into the row.
TEST_F(OrderRows, a_suppliers_class_is_converted_into_the_orders_currency)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBCF::by_code(wholesaler), [](auto& supplier) { supplier.set(DBCF::CFva, "US"); });
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, wholesaler);
    terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(84));
    ASSERT_GT(add_card(terms), 0);
    // 84 at 1,25. The bare 84 would mean that the price was taken without its currency.
    EXPECT_EQ(OrderSheet<Buying>(wholesaler).order("MAC", 1)[DBRA::price].euro, 105);
}

// A supplier who is paid in dollars does not change his price because the rate moves. The price
// once ordered is proposed again until the price on the article's card changes, and one typed for
// a single order is not carried on.
TEST_F(OrderRows, a_supplier_in_dollars_asks_the_same_when_their_rate_moves)
{
    change(DBCF::by_code(wholesaler), [](auto& supplier) { supplier.set(DBCF::CFva, "US"); });
    // The cases depend on each other and run in this order. 120 at 1,1 gives 132, which stays at
    // 1,2 where a fresh conversion would give 144; a box of 12 costs 1584. When the card goes to
    // 125 at 1,4 the price becomes 175. The typed 180 is not proposed again, but 165 is: at 1,1 it
    // was worth 150 euro, and that is what the card says in the last case.
    const struct {
        const char* what;
        Dec rate, on_card;
        std::string_view unit;
        Dec proposed, typed;
    } orders[] = {
        {"the first", "1,1"_d, 120, "PZ", 132, {}},
        {"the dollar has fallen", "1,2"_d, 120, "PZ", 132, {}},
        {"by the box", "1,3"_d, 120, "SC", 1584, {}},
        {"and again", "1,4"_d, 120, "PZ", 132, {}},
        {"he has raised it", "1,4"_d, 125, "PZ", 175, {}},
        {"after that", "1,2"_d, 125, "PZ", 175, 180},
        {"that was for once", "1,1"_d, 125, "PZ", 175, 165},
        {"written on the card", "1,2"_d, 150, "PZ", 165, {}},
    };
    for (const auto& c : orders) {
        change(TBVA::by_code("US"), [&](auto& dollar) { dollar.set(TBVA::VAEI, c.rate); });
        change(DBMG::by_code("MAC"), [&](auto& article) {
            article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
            article[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(c.on_card));
        });
        OrderSheet<Buying> sheet(wholesaler);
        Row& row = sheet.order("MAC", 1);
        // Entered after the article, so the price must follow the unit: the same 132 a piece
        // becomes twelve times that for a box.
        EXPECT_EQ(OrderSheet<Buying>::enter(row, DBRA::unit, c.unit), 0);
        EXPECT_EQ(row[DBRA::price].euro, c.proposed) << c.what;
        // A zero means that nothing is typed and the proposed price is ordered.
        if (c.typed.sign() != 0) {
            EXPECT_EQ(OrderSheet<Buying>::enter(row, DBRA::price, euro(c.typed)), 0);
        }
        // Saved and confirmed before the rate moves, so the next case starts from what this order
        // has left behind.
        EXPECT_EQ(confirm_order<Buying>(sheet.save().number()), 0);
    }
}

// A commission set on the row of an order is an agreement about those goods. Invoicing only some
// of them works the row out again, and the agent's usual 5 must not come back in.
TEST_F(OrderRows, a_commission_agreed_in_an_order_holds_for_a_part_of_it)
{
    change_settings([](auto status) { status.set(SYST::commission_calculation, SYST::of_agent); });
    ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::commission, 5), 0), 0);
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFAG, "A1"); });
    const auto order = confirmed_order<Selling>(
        hotel, {{"TAZ", 10}}, [](auto& typed) { typed.rows[0].set(DBRO::fixed_commission, 8); });
    Sheet invoice(archive(DBDF::code));
    Row& row = invoiced(invoice, order.head);
    // Four of the ten; entering a quantity is the step that could replace the 8.
    EXPECT_EQ(OrderSheet<Selling>::enter(row, DBRI::quantity, rules::RowQuantity(4)), 0);
    EXPECT_EQ(row[DBRI::fixed_commission], 8);
}

// The agreement has a commission category of its own, which goes before that of the agent. The
// result must not depend on which was typed first, nor on whether the order already had an agent.
TEST_F(OrderRows, an_agent_typed_before_the_agreement_earns_what_one_typed_after_it_does)
{
    change_settings([](auto status) { status.set(SYST::commission_calculation, SYST::of_agents_category); });
    for (const auto& [code, percentage] : {std::pair {"K5", 5}, {"K8", 8}})
        ASSERT_GT(
            store_record(Record<TBCP::Stored>().set(TBCP::PVCD, code).set(TBCP::PVba, percentage), 0), 0);
    for (const std::string_view agent : {"A1", "A2"}) {
        Record<DBAG::Stored> card;
        ASSERT_GT(store_record(card.set(DBAG::agent, agent).set(DBAG::commission_category, "K5"), 0), 0);
    }
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACgr, "K8");
    ASSERT_GT(add_card(agreement), 0);
    // All give 8, the percentage of the agreement's category. A 5 would mean that the agent's
    // category had won because it was typed last or came with the order.
    const struct {
        std::string_view ordered_by;
        FieldId first, second;
        Dec commission;
    } cases[] = {
        {"", DBDF::agent, DBDF::agreement, 8},
        {"", DBDF::agreement, DBDF::agent, 8},
        {"A2", DBDF::agent, DBDF::agreement, 8},
        {"A2", DBDF::agreement, DBDF::agent, 8},
    };
    for (const auto& c : cases) {
        // Changed before the order is made, so the order and its invoice start with this agent or
        // with none.
        change(DBCF::by_code(hotel), [&](auto& customer) { customer.set(DBCF::CFAG, c.ordered_by); });
        Sheet invoice(archive(DBDF::code));
        const Row& row = invoiced(invoice, confirmed_order<Selling>(hotel, {{"TAZ", 1}}).head);
        for (const FieldId field : {c.first, c.second})
            ASSERT_EQ(invoice.type(field, field == DBDF::agent.id ? "A1" : "GARA"), 0);
        EXPECT_EQ(row[DBRI::article], "TAZ");
        EXPECT_EQ(row[DBRI::fixed_commission], c.commission) << c.ordered_by << code_text(c.first);
    }
}

// When an invoice takes several orders, the transport is that of the first as long as its goods
// are there. Once they are removed that of the next order applies, and without orders the
// customer's own. A transport typed by hand stays throughout.
TEST_F(OrderRows, the_expenses_of_an_order_go_with_the_last_of_its_goods_and_those_of_the_next_come)
{
    const auto order = [](std::string_view article, int transport) {
        return confirmed_order<Selling>(hotel, {{std::string(article), 1}}, [&](auto& made) {
            made.head.set(DBOR::transport, euro(transport)).set(DBOR::evasion_type, "FT");
        }).head;
    };
    const struct {
        int first, second, typed;
        std::vector<int> transport;  // of both, of the second alone, of none
    } cases[] = {{20, 30, 0, {20, 30, 12}}, {20, 0, 0, {20, 0, 12}}, {0, 30, 0, {0, 30, 12}},
        {20, 30, 25, {25, 25, 25}}};
    // The charge on the customer's card. It is 0 while the orders are made and 12 afterwards, so a
    // 12 on the invoice can only have come from the card.
    const auto charge = [](int transport) {
        change(DBCF::by_code(hotel), [&](auto& customer) { customer.set(DBCF::CFtr, euro(transport)); });
    };
    for (const auto& c : cases) {
        charge(0);
        Sheet invoice(archive(DBDF::code));
        invoiced(invoice, order("MAC", c.first));
        // Made with the same transport as the first, so the two join without a difference. Its
        // real amount is written to the stored order only after that.
        const auto second = order("TAZ", c.first);
        ASSERT_EQ(invoice.choose(DBDF::FM01::BOND, recall_number(second)), 0);
        change(DBOR::by_internal_number(second[DBOR::internal_number]),
            [&](auto& corrected) { corrected.set(DBOR::transport, euro(c.second)); });
        charge(12);
        if (c.typed != 0) {
            ASSERT_EQ(invoice.enter(DBDF::transport, euro(c.typed)), 0);
        }
        Rows& rows = invoice.fields().rows();
        for (const int transport : c.transport) {
            EXPECT_EQ(invoice.fields()[DBDF::transport].euro, transport) << c.first << '/' << c.second;
            // Each round takes one order's goods away, together with any texts above them. The
            // count is looked at first, because in the last round no rows are left.
            while (rows.count() > 0 && rules::is_description(rows[1][DBRI::article]))
                rows.remove(rows[1]);
            if (rows.count() > 0)
                rows.remove(rows[1]);
            // The transport is compared at the start of the next round, after the rows have been
            // settled without the goods just removed.
            rows.settle();
        }
    }
}

// Whether a sale is within the union is decided when the document is made, from the customer's
// card as it is then and not as it was when the order was typed. An advance already invoiced with
// VAT stops the change.
TEST_F(OrderRows, of_a_customer_who_turns_out_to_be_in_the_union_are_sold_there)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 1}});
    // Passes the same head from the first order every time. What differs between the calls is in
    // the archive: the customer's card, and later the advance on the stored order.
    const auto is_sold_there = [&] {
        Record<DBDF::Stored> document;
        dbor2fmdf(order.head, document);
        return document[DBDF::intra_eu];
    };
    EXPECT_FALSE(is_sold_there());
    change(DBCF::by_code(hotel),
        [](auto& card) { card.set(DBCF::CFCI, san_marino_iso_code).set(DBCF::CFai, "N3.2"); });
    EXPECT_TRUE(is_sold_there());
    // An advance of 50 with 22 percent, which is 11, is written to the stored order only.
    change(DBOR::by_internal_number(order.number()), [](auto& paid) {
        paid[DBOR::advance[0]]
            .set(DBOR::Advance::number, 1)
            .set(DBOR::Advance::taxable, euro(50))
            .set(DBOR::Advance::vat_code, "22")
            .set(DBOR::Advance::vat, euro(11));
    });
    EXPECT_FALSE(is_sold_there()) << "its goods keep the VAT of the advance";
}

// Orders joined in one document can differ in their expenses. A question is asked only when the
// new order has an amount of its own that is not the document's; one without any joins silently.
TEST_F(OrderRows, whoever_joins_an_order_with_other_expenses_is_asked)
{
    const auto order = [](int transport) {
        return confirmed_order<Selling>(hotel, {{"TAZ", 1}}, [&](auto& made) {
            made.head.set(DBOR::transport, euro(transport));
        }).head;
    };
    Sheet note(archive(DBDF::code));
    invoiced(note, order(20));
    Unattended desk;
    // The answers add up in one list, so the numbers are those asked so far: none for the same 20,
    // none for 0, and the first for 30. The order is taken in each case.
    for (const auto& [transport, questions] : {std::pair(20, 0u), {0, 0u}, {30, 1u}}) {
        EXPECT_EQ(note.choose(DBDF::FM01::BOND, recall_number(order(transport))), 0);
        EXPECT_EQ(desk.said.size(), questions) << transport;
    }
    EXPECT_NE(desk.said.back().find("diverso dal documento in: Trasporto"), std::string::npos);
}

// A return looks for the sale it came from. That search must not go through all sales again for
// every row, or a long return becomes slower with each of them.
TEST_F(OrderRows, many_that_come_back_are_credited_without_reading_all_sales_for_each)
{
    saved(draft("DT", 2, hotel, {{"MAC", 5}}));
    // Many sales of another article, so that reading all of them for each row would take
    // noticeable time.
    for (int sale = 0; sale < 150; ++sale)
        saved(draft("DT", 3, hotel, {{"TAZ", 1}}));
    auto order = confirmed_order<Selling>(hotel, {{"MAC", -1}});
    const auto time_to_credit = [&](std::size_t rows) {
        // Makes the order as long as wanted by repeating its first row, and stores it again. The
        // note is never saved, so the order is still open for the second measurement.
        order.rows.resize(rows, order.rows[0]);
        EXPECT_GT(put_card(order), 0);
        Document note = new_document("NC", march(12));
        dbor2fmdf(order.head, note.head);
        DocumentTrade trade(note);
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(dbro2fmdf(trade, order.head), 0);
        EXPECT_EQ(note.rows.size(), rows);
        return std::chrono::steady_clock::now() - start;
    };
    const auto one = time_to_credit(1);
    // Compared with one row on the same machine, so no fixed time is needed. A hundred rows may
    // take fifty times as long, where a full search for each would come near a hundred.
    EXPECT_LT(time_to_credit(100), 50 * one);
}
