/*
 * Plays an operator's work on selling and buying orders: a sheet is filled in, its card saved, and
 * the result read back from the sheet, the stored records, a printed list or an invoice made from
 * the order. Saving normally leaves a draft, and confirm_order then gives it a number. Many tests
 * change a customer, supplier, article or numbering record while a sheet is open, to show which
 * values follow the record and which stay as agreed or typed. They share the fixture's stored
 * data, such as order 1 for 50 TAZ and a stock of six MAC, so quantities in one test depend on
 * what it has already saved.
 */
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/orders.h"
#include "common/stock.h"
#include "norvo/orders/delivery_dates.h"
#include "norvo/orders/open_rows.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/purchase_prices.h"
#include "records/DBCS.h"
#include "records/DBRL.h"
#include "records/TBXF.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

// The row is worth 106,87 after 10+5 percent. Three percent off leaves 103,66; with 8 of transport
// the taxable sum is 111,66, the VAT 24,57 and the total 136,23. The cost of 30 becomes 36,60 with
// VAT, and taking it from the total leaves 99,63 to pay.
TEST_F(Orders, totals_tell_what_is_evaded_and_what_is_left)
{
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    OrderSheet<Selling> sheet(hotel);
    CardLogic& fields = sheet.fields();
    Row& row = sheet.order("TAZ", 10, "12,50"_d);
    // Of the ten ordered, four are evaded and one will not be, so five stay open.
    row.set(DBRO::evaded, 4);
    EXPECT_EQ(sheet.enter(row, DBRO::discount, "10+5"), 0);
    EXPECT_EQ(sheet.enter(row, DBRO::not_evadable, 1), 0);
    fields.set(DBOR::transport, euro(8));
    fields.set(DBOR::COST::ORM1, euro(30));
    EXPECT_EQ(sheet.type(DBOR::discount, "3"), 0);

    EXPECT_EQ(row[DBOR::FM02::amount].euro, "106,87"_d);
    EXPECT_EQ(row[DBOR::FM02::ROQV].typed(), 5);
    EXPECT_EQ(fields[DBOR::FM04::vat].euro, "24,57"_d);
    EXPECT_EQ(fields[DBOR::total].euro, "136,23"_d);
    EXPECT_EQ(fields[DBOR::COST::ORT1].euro, "36,60"_d);
    EXPECT_EQ(fields[DBOR::COST::to_pay].euro, "99,63"_d);
    // Both values are shares of the discounted 103,66, without transport or VAT: four tenths give
    // 41,46 and five tenths 51,83. The tenth that is not evadable belongs to neither, so the two
    // don't add up to the whole.
    EXPECT_EQ(fields[DBOR::EVAS::evaded_value].euro, "41,46"_d);
    EXPECT_EQ(fields[DBOR::EVAS::open_value].euro, "51,83"_d);
}

// Entries that are refused answer with their own code, and an accepted one answers 0. Comparing
// the exact code shows that the intended rule spoke and not some other one.
TEST_F(Orders, the_cards_refuse_what_does_not_suit_them)
{
    OrderSheet<Selling> sale(hotel);
    Row& row = sale.order("MAC", 1);
    EXPECT_EQ(sale.enter(row, DBRO::delivery_date, march(8)), refusal::delivery_before_order);
    EXPECT_EQ(sale.choose(DBOR::delivery_date, march(8)), refusal::delivery_before_order);
    // The article "#" makes a row of plain description, which may not have a quantity.
    Row& text = sale.fields().rows().add();
    EXPECT_EQ(sale.enter(text, DBRO::article, "#"), 0);
    EXPECT_EQ(sale.enter(text, DBRO::quantity, 2), refusal::quantity_of_description);
    EXPECT_EQ(sale.type(DBOR::evasion_type, "OF"), refusal::not_a_document_type);
    EXPECT_EQ(sale.type(DBOR::evasion_type, "FT"), 0);
    EXPECT_EQ(sale.type(DBOR::causal, "ACQ"), refusal::unsuitable_stock_reason);
    EXPECT_EQ(sale.type(DBOR::type, "OF"), refusal::not_an_order_type);
    EXPECT_EQ(sale.type(DBOR::party, wholesaler), refusal::customer_needed);

    OrderSheet<Buying> purchase(wholesaler);
    // The same check is asked twice: without rows it refuses, and with a row that has no price it
    // gives a warning.
    EXPECT_EQ(purchase.card.check(), refusal::no_rows);
    purchase.order("MAC", 1);
    EXPECT_EQ(purchase.card.check(), warning::row_without_price);
    EXPECT_EQ(purchase.type(DBAQ::party, hotel), refusal::supplier_needed);
}

TEST_F(Orders, a_purchase_has_the_transport_of_its_supplier_until_another_is_typed)
{
    // The supplier's 8 is proposed when the sheet is opened for him and drops to 0 with F00005.
    // Once 20 has been typed, going back to the first supplier must not bring his 8 back.
    change(DBCF::by_code(wholesaler), [](auto& supplier) { supplier.set(DBCF::CFtr, euro(8)); });
    OrderSheet<Buying> sheet(wholesaler);
    EXPECT_EQ(sheet.fields()[DBAQ::transport].euro, 8);
    ASSERT_EQ(sheet.type(DBAQ::party, "F00005"), 0);
    EXPECT_EQ(sheet.fields()[DBAQ::transport].euro, 0);
    ASSERT_EQ(sheet.enter(DBAQ::transport, euro(20)), 0);
    ASSERT_EQ(sheet.type(DBAQ::party, wholesaler), 0);
    EXPECT_EQ(sheet.fields()[DBAQ::transport].euro, 20);
}

TEST_F(Orders, a_purchase_proposes_the_price_that_the_company_wants)
{
    // The supplier's price is 91 and not 90, which is what 100 less 10 percent would give. The
    // result therefore tells whether a price was read from his entry or worked out from the
    // catalogue.
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::catalogue_price, euro(100));
        article[DBMG::supplier[0]].set(DBMG::Supplier::discount, "10").set(DBMG::Supplier::price, euro(91));
    });
    // This stored card of the same supplier has a row for ZUC and none for MAC, so no choice below
    // may take a price for MAC from it.
    WholeCard<DBCS::Stored, DBRL::Stored> of_sugar_alone;
    of_sugar_alone.head.set(DBCS::CScf, wholesaler);
    of_sugar_alone.rows.emplace_back().set(DBRL::RLar, "ZUC").set(DBRL::RLsc, "20");
    ASSERT_GT(put_card(of_sugar_alone), 0);
    // Choices 1 and 3 give the catalogue price with the supplier's discount beside it. Choice 2
    // gives his own price with an empty discount, as 91 is already net.
    const std::tuple<int, Dec, std::string> cases[] = {{1, 100, "10"}, {2, 91, ""}, {3, 100, "10"}};
    for (const auto& [choice, price, discount] : cases) {
        change_settings([&](auto status) { status.set(SYST::proposed_price, choice); });
        OrderSheet<Buying> sheet(wholesaler);
        Row& row = sheet.order("MAC", 2);
        EXPECT_EQ(row[DBRA::price].euro, price) << choice;
        EXPECT_EQ(row[DBRA::discount], discount) << choice;
        // The cost is worked out apart from the proposal, so it has to stay 91 under all three
        // settings.
        EXPECT_EQ(cost_of_purchase(find_record(DBMG::by_code("MAC")), wholesaler, march(9)).euro, 91)
            << "whatever an order proposes";
        // Another article on the same row must not keep the discount that was proposed for MAC.
        EXPECT_EQ(sheet.enter(row, DBRA::article, "TAZ"), 0);
        EXPECT_EQ(row[DBRA::discount], "") << choice;
    }
}

TEST_F(Orders, each_supplier_of_an_article_has_his_own_price_and_code)
{
    // Builds one supplier's entry as a record of its own, which is then assigned to one of the
    // article's numbered places.
    const auto supplier = [](const char* code, const char* discount, int price, const char* own_code) {
        using namespace DBMG::Supplier;
        return Record<Stored>()
            .set(party, code)
            .set(DBMG::Supplier::discount, discount)
            .set(DBMG::Supplier::price, euro(price))
            .set(DBMG::Supplier::own_code, own_code);
    };
    // F00005 isn't stored here because the fixture already has it; the others must exist before a
    // sheet can be opened for them.
    for (const char* code : {"F00006", "F00007", "F00008"})
        ASSERT_GT(store_record(Record<DBCF::Stored>().set(DBCF::CFCD, code), 0), 0);
    struct Case {
        const char* party;
        int price;
        const char* discount;
        const char* code;
    };
    // Opens a new purchase for each case, so that no price, discount or code is carried over from
    // the supplier before.
    const auto expect = [](std::initializer_list<Case> cases) {
        for (const auto& c : cases) {
            OrderSheet<Buying> sheet(c.party);
            const Row& row = sheet.order("MAC", 2);
            EXPECT_EQ(row[DBRA::price].euro, c.price) << c.party;
            EXPECT_EQ(row[DBRA::discount], c.discount) << c.party;
            EXPECT_EQ(rules::suppliers_code(find_record(DBMG::by_code("MAC")), c.party), c.code) << c.party;
        }
    };
    change(DBMG::by_code("MAC"), [&](auto& article) {
        // The current supplier is counted from 1 while the places are indexed from 0, so 2 means
        // supplier[1], which is F00005.
        article.set(DBMG::catalogue_price, euro(100)).set(DBMG::current_supplier, 2);
        article[DBMG::supplier[0]].assign(supplier("F00006", "20", 80, "A"));
        article[DBMG::supplier[1]].assign(supplier("F00005", "10", 90, "B"));
        article[DBMG::supplier[2]].assign(supplier("F00007", "", 105, "C"));
    });
    const Case others[] = {{"F00006", 100, "20", "A"}, {"F00007", 105, "", "C"}};
    // F00008 has no entry on the article. He gets the price and discount of the current supplier,
    // but an empty code, since a code belongs to one supplier alone.
    expect({others[0], {"F00005", 100, "10", "B"}, others[1], {"F00008", 100, "10", ""}});

    // The offer isn't theirs who have a price beside it. Who has none yet asks what the current one does.
    change(DBMG::by_code("MAC"), [&](auto& article) {
        article.set(DBMG::purchase_offer, euro(70)).set(DBMG::purchase_offer_from, march(1));
    });
    // The offer of 70 replaces the price of F00005 and clears his discount, and F00008 follows
    // him. F00006 and F00007 keep what they had.
    expect({others[0], {"F00005", 70, "", "B"}, others[1], {"F00008", 70, "", ""}});
    change(DBMG::by_code("MAC"), [&](auto& article) {
        article.set(DBMG::purchase_offer, {}).set(DBMG::catalogue_price, {});
        article[DBMG::supplier[2]].set(DBMG::Supplier::price, {});
    });
    // Without a catalogue price or an offer, F00005 is left with his own 90. F00007 has lost his
    // price, so he takes those 90 too, yet keeps his code "C".
    expect({{"F00005", 90, "", "B"}, {"F00007", 90, "", "C"}});

    // Who is chosen in place of another one asks what he did before, whatever that one's catalogue says.
    change(DBMG::by_code("MAC"), [&](auto& article) {
        article.set(DBMG::catalogue_price, euro(100)).set(DBMG::current_supplier, 3);
        article[DBMG::supplier[2]].assign(supplier("F00007", "10", 81, "C"));
    });
    // The catalogue price less 10 percent would be 90, so 81 can only come from the entry of
    // F00007 himself.
    expect({others[0], {"F00007", 81, "", "C"}});
}

TEST_F(Orders, without_the_rate_of_its_currency_an_order_stays_a_draft)
{
    // Saves a draft, gives it a foreign currency without a rate and expects confirmation to
    // refuse. With a rate on the same draft, confirmation must succeed, which shows that the
    // failed attempt did not spoil the order.
    const auto try_to_confirm = []<class Side>(OrderSheet<Side> sheet, std::int32_t expected) {
        sheet.order("MAC", 4, 90);
        OrderOf<Side> order = sheet.save();
        // The head works directly on the bytes of the order, so what is set through it is already
        // in the order that put_card stores. One lambda can thus serve selling and buying, whose
        // records differ.
        const TradeHead head(Side::fields.head, order.head.bytes());
        head.set(&OfHead::currency, "US");
        ASSERT_GT(put_card(order), 0);
        EXPECT_EQ(confirm_order<Side>(order.number()), expected);
        head.set(&OfHead::exchange_rate, "1,25"_d);
        ASSERT_GT(put_card(order), 0);
        EXPECT_EQ(confirm_order<Side>(order.number()), 0);
    };
    try_to_confirm(OrderSheet<Selling>(hotel), refusal::exchange_rate_missing);
    try_to_confirm(OrderSheet<Buying>(wholesaler), refusal::supplier_rate_missing);
}

// A number is used up when an order is really confirmed, not when it is drafted, refused or
// cancelled. The second half follows the number as the type of a confirmed order is changed.
TEST_F(Orders, a_number_is_taken_only_by_an_order_that_is_confirmed)
{
    const auto last_number = [] { return find_record(TBTD::by_code("OF"))[TBTD::TDu1]; };
    const auto written = [] {
        OrderSheet<Buying> sheet(wholesaler);
        sheet.order("MAC", 4, 90);
        return sheet.save();
    };
    const auto first = written();
    const auto set_type = [&](std::string_view type) {
        change(DBAQ::by_internal_number(first.number()), [&](auto& order) { order.set(DBAQ::type, type); });
    };
    set_type("XX");
    // The missing numbering must be found before the callback is asked. The comma expression
    // reports a failure if it is called after all, and still returns a Result as the signature
    // requires.
    EXPECT_EQ(confirm_order<Buying>(first.number(), [](const auto&) { return ADD_FAILURE(), Result(); }),
        refusal::numbering_missing);
    set_type("OF");
    // Here the callback itself stops the confirmation. Its code comes back unchanged, and the last
    // number below is still 0.
    EXPECT_EQ(
        confirm_order<Buying>(first.number(), [](const auto&) { return Result(database::code::cancelled); }),
        database::code::cancelled);
    EXPECT_EQ(last_number(), 0);

    // With this setting a purchase is confirmed as it is saved, so the second order gets the
    // number 1 before the first one has any.
    change_settings([](auto status) { status.set(SYST::confirms_supplier_orders, 1); });
    const auto second = written();
    EXPECT_EQ(second.head[DBAQ::state], lors::confirmed);
    EXPECT_EQ(second.head[DBAQ::number], 1);

    // Confirming again succeeds without doing anything twice: the number stays 2, and the quantity
    // on order is 8, four from each of the two orders.
    for (int again = 0; again < 2; ++again)
        EXPECT_EQ(confirm_order<Buying>(first.number()), 0);
    EXPECT_EQ(find_record(DBAQ::by_internal_number(first.number()))[DBAQ::number], 2);
    EXPECT_EQ(last_number(), 2);
    EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::on_order], 8);

    // The OF record is stored under the id 0, which adds a new record instead of replacing the one
    // that was read. OW starts with 6 as its last number.
    ASSERT_GT(store_record(find_record(TBTD::by_code("OF")).set(TBTD::TDCD, "OW").set(TBTD::TDu1, 6), 0), 0);
    OrderSheet<Buying> corrected(wholesaler);
    corrected.edit(first.number());
    EXPECT_EQ(corrected.type(DBAQ::type, "OW"), 0);
    // The numbering moves from 6 to 7 while the sheet is open. The order must get 8 on saving, so
    // the number has to be settled then and not when the type was typed.
    change(TBTD::by_code("OW"), [](auto& at_other_desk) { at_other_desk.set(TBTD::TDu1, 7); });
    EXPECT_EQ(corrected.save().head[DBAQ::number], 8);
    EXPECT_EQ(last_issued("OW").number, 8) << "the next one is another";
    corrected.edit(second.number());
    // Going to OW and back to OF before saving leaves the order with its old number 1.
    for (const char* const type : {"OW", "OF"})
        EXPECT_EQ(corrected.type(DBAQ::type, type), 0);
    EXPECT_EQ(corrected.save().head[DBAQ::number], 1) << "it was a slip";
    // The numbering now stands at 3, below the 8 that the order has. A detour through OF must
    // neither change that 8 nor push the numbering up to it.
    change(TBTD::by_code("OW"), [](auto& next_year) { next_year.set(TBTD::TDu1, 3); });
    corrected.edit(first.number());
    for (const char* const type : {"OF", "OW"})
        EXPECT_EQ(corrected.type(DBAQ::type, type), 0);
    EXPECT_EQ(corrected.save().head[DBAQ::number], 8);
    EXPECT_EQ(last_issued("OW").number, 3) << "that number is last year's";
    corrected.edit(second.number());
    EXPECT_EQ(corrected.type(DBAQ::type, "OW"), 0);
    // A number entered by hand wins over the one that the numbering would give.
    EXPECT_EQ(corrected.enter(DBAQ::number, 20), 0);
    EXPECT_EQ(corrected.save().head[DBAQ::number], 20) << "it was typed";
    corrected.edit(second.number());
    EXPECT_EQ(corrected.type(DBAQ::type, "OF"), 0);
    // Zero counts as no number, so the order takes the next one of OF, which is 3 after the 2
    // issued before.
    EXPECT_EQ(corrected.enter(DBAQ::number, 0), 0);
    EXPECT_EQ(corrected.save().head[DBAQ::number], 3) << "none was typed";
}

template <class Side> static std::string name_in(const OrderOf<Side>& order)
{
    return stored::text(Side::fields.head.address.name.in(order.head.bytes()));
}

// Runs the whole life of an order twice, once with the name left to the party's card and once with
// a typed one. In the first run the name follows each correction until confirmation and then
// stays; in the second it is "Chiosco" throughout.
template <class Side, class List> static void expect_corrected_name(std::string_view party, const List& list)
{
    // Reads the card again on each call and stores it over its own id, so that it corrects the
    // party instead of adding another.
    const auto correct = [=](std::string_view name) {
        auto card = find_record(DBCF::by_code(party));
        ASSERT_GE(store_record(card.set(DBCF::CFDE, name), card.id), 0);
    };
    const auto& name = Side::fields.head.address.name;
    for (const std::string typed : {"", "Chiosco"}) {
        const std::string expected = typed.empty() ? "Nome nuovo" : typed;
        correct("Nome di ieri");
        OrderSheet<Side> sheet(party);
        if (!typed.empty()) {
            ASSERT_EQ(sheet.type(name, typed), 0);
        }
        sheet.order("TAZ", 2, 5);
        const auto order = sheet.save();
        // The card is corrected after the draft was saved. Showing the draft and printing the list
        // must both give the new name, although the order was written with the old one.
        correct("Nome nuovo");
        ASSERT_GE(sheet.card.show(order.number()), 0);
        EXPECT_EQ(sheet.text(name), expected);
        // Made before the list is run, and read afterwards, so that its text is that of this list.
        const Printed printed;
        list();
        EXPECT_NE(printed.text().find(expected), std::string::npos) << printed.text();

        ASSERT_GE(sheet.card.edit(), 0);
        // The correction comes while the order is being edited, so the sheet was filled with "Nome
        // nuovo". Saving must still store "Nome di oggi".
        correct("Nome di oggi");  // by a colleague
        ASSERT_EQ(sheet.choose(Side::delivery_date, march(31)), 0);
        const std::string now = typed.empty() ? "Nome di oggi" : typed;
        EXPECT_EQ(name_in<Side>(sheet.save()), now);
        // The draft handed to the callback must already have the current name, since this is what
        // gets confirmed. An empty Result lets the confirmation go on.
        const auto on_screen = [&](const auto& draft) {
            EXPECT_EQ(name_in<Side>(draft), now);
            return Result();
        };
        ASSERT_EQ(confirm_order<Side>(order.number(), on_screen), 0);

        // From here the order is confirmed, so the new correction must not reach it. A copy is a
        // draft again and takes the name from the card, unless one was typed.
        correct("Nome di domani");
        ASSERT_GE(sheet.card.show(order.number()), 0);
        EXPECT_EQ(sheet.text(name), now);
        sheet.card.start_copy();
        EXPECT_EQ(sheet.text(name), typed.empty() ? "Nome di domani" : typed);
    }
}

TEST_F(Orders, a_draft_follows_its_partys_corrected_card_until_it_is_confirmed_unless_another_name_was_typed)
{
    expect_corrected_name<Selling>(bar, [] { ASSERT_GE(lista_ord_cli({}), 0); });
    expect_corrected_name<Buying>(wholesaler, [] { ASSERT_GE(lista_ord_acq({}), 0); });
}

TEST_F(Orders, an_evasion_survives_a_card_that_was_open_meanwhile_and_no_copy_has_it)
{
    Sheet sheet(archive(DBOR::code));
    sheet.edit(1);
    // The delivery is stored behind the open sheet, which still has all 50 as open. Saving the
    // sheet must not write that old state back: 20 have to remain.
    deliver(30);
    EXPECT_EQ(sheet.type(DBOR::their_reference, "77"), 0);
    ASSERT_GT(sheet.card.save(), 0);
    ASSERT_GE(sheet.card.show(1), 0);
    EXPECT_EQ(sheet.fields().rows()[1][DBOR::FM02::ROQV].typed(), 20);
    EXPECT_EQ(sheet.fields().heading().chip, "Evaso in parte");

    // The row gets a date first, so that the copy has something to drop.
    sheet.fields().rows()[1].set(DBRO::delivery_date, march(10));
    sheet.card.start_copy();
    EXPECT_EQ(sheet.fields()[DBOR::internal_number], 2);
    EXPECT_TRUE(sheet.fields().rows()[1].blank(DBRO::delivery_date));
    EXPECT_EQ(sheet.fields().rows()[1][DBOR::FM02::ROQV].typed(), 50);
    EXPECT_EQ(sheet.card.check(), 0);
    OrderOf<Selling> copy;
    ASSERT_GE(read_card(sheet.card.save(), copy), 0);
    EXPECT_EQ(copy.head[DBOR::state], lors::to_confirm);
    // The original still commits 20 and its copy all 50, which makes 70. A draft therefore commits
    // goods before it is confirmed.
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 70);
}

// The order's payment, discount, transport and collection must reach the invoice whether the
// customer is typed before the order, after it or not at all.
TEST_F(Orders, an_invoice_has_what_was_agreed_whenever_its_customer_is_typed)
{
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    // The customer's usual payment differs from the agreed one both times, and his transport of 12
    // is in neither case. The second case agrees on zeros, which must win over his 12 as well and
    // not be taken for missing values.
    for (const auto& [usual, agreed, charge, transport] :
        {std::tuple("BB", "RB3060", 8, 25), std::tuple("RB3060", "BB", 0, 0)}) {
        change(DBCF::by_code(hotel), [&](auto& customer) {
            customer.set(DBCF::CFsp, true).set(DBCF::CFpg, usual).set(DBCF::CFtr, euro(12));
        });
        const auto order = confirmed_order<Selling>(hotel, {{"MAC", 1}}, [&](auto& made) {
            made.head.set(DBOR::payment, agreed)
                .set(DBOR::discount, "10")
                .set(DBOR::transport, euro(transport))
                .set(DBOR::collection, euro(charge));
        }).head[DBOR::number];
        for (const std::string typed : {"order", "customer, order", "customer, order, another, customer"}) {
            RowSheet sheet(DBDF::code);
            EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
            if (typed != "order") {
                EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
            }
            EXPECT_EQ(sheet.choose(DBDF::FM01::BOND, order), 0);
            // Another customer gives a warning because the order isn't his. Going back to the
            // first one must restore the terms of the order and not the customer's usual ones.
            if (typed.ends_with("another, customer")) {
                EXPECT_EQ(sheet.type(DBDF::party, town), warning::order_of_another);
                EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
            }
            EXPECT_EQ(
                sheet.text(DBDF::payment) + ' ' + sheet.text(DBDF::discount), agreed + std::string(" 10"))
                << typed;
            EXPECT_EQ(sheet.fields()[DBDF::transport].euro, transport) << typed;
            EXPECT_EQ(sheet.fields()[DBDF::collection].euro, charge) << typed;
        }
    }
}

// The collection of 8 was agreed for RB3060. Once BB is typed, that charge must go to 0 with the
// payment it belonged to, even though the order still says 8.
TEST_F(Orders, a_payment_typed_over_the_agreed_one_has_its_own_charge)
{
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFsp, true); });
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 1}}, [](auto& made) {
        made.head.set(DBOR::payment, "RB3060").set(DBOR::collection, euro(8));
    }).head[DBOR::number];
    // The payment is typed either before the order is chosen, or while another customer stands on
    // the invoice. In both cases what comes afterwards must not put RB3060 back.
    for (const bool is_first : {true, false}) {
        RowSheet sheet(DBDF::code);
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
        if (is_first) {
            EXPECT_EQ(sheet.type(DBDF::payment, "BB"), 0);
        }
        EXPECT_EQ(sheet.choose(DBDF::FM01::BOND, order), 0);
        if (!is_first) {
            EXPECT_EQ(sheet.type(DBDF::party, town), warning::order_of_another);
            EXPECT_EQ(sheet.type(DBDF::payment, "BB"), 0);
            EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
        }
        EXPECT_EQ(sheet.text(DBDF::payment), "BB") << is_first;
        EXPECT_EQ(sheet.fields()[DBDF::collection].euro, 0) << is_first;
    }
}

TEST_F(Orders, who_pays_the_vat_is_as_an_order_says_on_each_kind_of_invoice)
{
    const auto order_for = [](const char* reason) {
        return confirmed_order<Selling>(town, {{"MAC", 1}}, [&](auto& order) {
            order.head.set(DBOR::reason, reason);
        }).head[DBOR::number];
    };
    order_for("");  // the seed's has the number 1, too
    const std::int32_t split = order_for("FVSP"), usual = order_for("");
    // Plays the steps on a new invoice and returns the reason it ends with. A step that isn't one
    // of the four words tested here is typed as the document type.
    const auto reason_with = [](std::int32_t order, const std::vector<std::string>& steps) {
        RowSheet sheet(DBDF::code);
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        for (const std::string& step : steps) {
            const std::int32_t answer = step == "order" ? sheet.choose(DBDF::FM01::BOND, order)
                : step == "customer"                    ? sheet.type(DBDF::party, town)
                : step == "another"                     ? sheet.type(DBDF::party, hotel)
                : step == "FVD"                         ? sheet.type(DBDF::reason, step)
                                                        : sheet.type(DBDF::type, step);
            // "another" is expected to warn, so a list may have it only after "order": without an
            // order there would be nobody else's to warn about.
            EXPECT_EQ(answer, step == "another" ? warning::order_of_another : 0) << step;
        }
        return sheet.fields()[DBDF::reason];
    };
    EXPECT_EQ(reason_with(split, {"DT", "order", "FT"}), "FVSP");
    EXPECT_EQ(reason_with(split, {"customer", "FT", "order"}), "FVSP");
    // The reason follows the type of document in both directions: FVSP becomes NCSP on an NC and
    // turns back when FT is typed again.
    EXPECT_EQ(reason_with(split, {"DT", "order", "NC"}), "NCSP");
    EXPECT_EQ(reason_with(split, {"DT", "order", "NC", "FT"}), "FVSP");
    EXPECT_EQ(reason_with(split, {"customer", "FT", "FVD", "order"}), "FVD") << "somebody has typed it";
    // With another customer the order's reason no longer applies and the usual FV returns, whether
    // the type was typed before or after him. Coming back to the first customer brings FVSP again.
    EXPECT_EQ(reason_with(split, {"DT", "order", "FT", "another"}), "FV");
    EXPECT_EQ(reason_with(split, {"DT", "order", "another", "FT"}), "FV");
    EXPECT_EQ(reason_with(split, {"DT", "order", "FT", "another", "customer"}), "FVSP");
    EXPECT_EQ(reason_with(usual, {"DT", "order", "FT"}), "FV");
    EXPECT_EQ(reason_with(usual, {"customer", "FT", "order"}), "FV");
}

TEST_F(Orders, credit_granted_for_one_is_not_granted_for_its_copy)
{
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFfs, lfid::blocked); });
    OrderSheet<Selling> sheet(hotel);
    sheet.order("MAC", 1);
    EXPECT_EQ(sheet.fields()[DBOR::credit_state], DBDF::over_credit);
    ASSERT_EQ(sheet.enter(DBOR::credit_state, DBDF::credit_granted), 0);
    const auto order = sheet.save();
    EXPECT_EQ(order.head[DBOR::credit_state], DBDF::credit_granted);
    ASSERT_GE(sheet.card.show(order.number()), 0);
    // The stored order keeps its grant, but the copy is judged anew, and the customer is still
    // blocked.
    sheet.card.start_copy();
    EXPECT_EQ(sheet.fields()[DBOR::credit_state], DBDF::over_credit);
}

TEST_F(Orders, a_copy_has_neither_the_review_nor_the_past_installation_of_its_original)
{
    OrderSheet<Selling> sheet(hotel);
    sheet.order("MAC", 1);
    ASSERT_EQ(sheet.choose(DBOR::review_date, march(9)), 0);
    ASSERT_EQ(sheet.choose(DBOR::installation_date, march(10)), 0);
    const auto order = sheet.save();
    EXPECT_EQ(order.head[DBOR::review_date], march(9));
    ASSERT_GE(sheet.card.show(order.number()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet.fields()[DBOR::review_date], 0);
    EXPECT_EQ(sheet.fields()[DBOR::installation_date], 0);
}

TEST_F(Orders, credit_granted_to_one_customer_is_not_granted_to_another)
{
    // Both customers are blocked. The second one must therefore show over_credit by himself, and a
    // grant left over from the first would be noticed.
    for (const auto& party : {hotel, town})
        change(DBCF::by_code(party), [](auto& customer) { customer.set(DBCF::CFfs, lfid::blocked); });
    OrderSheet<Selling> sheet(hotel);
    sheet.order("MAC", 1);
    ASSERT_EQ(sheet.enter(DBOR::credit_state, DBDF::credit_granted), 0);
    EXPECT_EQ(sheet.type(DBOR::party, hotel), 0);
    EXPECT_EQ(sheet.fields()[DBOR::credit_state], DBDF::credit_granted) << "typed again";
    EXPECT_EQ(sheet.type(DBOR::party, town), 0);
    EXPECT_EQ(sheet.fields()[DBOR::credit_state], DBDF::over_credit);
}

template <class Side> static void expect_rows_to_follow_delivery(std::string_view party)
{
    OrderSheet<Side> sheet(party);
    sheet.order("MAC", 4, 90);
    EXPECT_EQ(sheet.enter(sheet.order("TAZ", 3, 5), Side::row_delivery_date, march(15)), 0);
    Row& blank = sheet.order("MAC", 1, 90);
    // On the 15th the whole order has the same day as the row with its own date. The 31st then
    // shows that this row is still left alone, so comparing its date with the order's old one
    // isn't enough to tell whose it is.
    for (const DayNumber day : {march(20), march(15), march(31)}) {
        // The date is emptied before each change, so this row tests an empty date while row 1
        // tests one that came from the order.
        blank.set(Side::row_delivery_date, 0);
        ASSERT_EQ(sheet.choose(Side::delivery_date, day), 0);
        EXPECT_EQ(sheet.fields().rows()[1][Side::row_delivery_date], day);
        EXPECT_EQ(sheet.fields().rows()[2][Side::row_delivery_date], march(15)) << "it has its own";
        EXPECT_EQ(blank[Side::row_delivery_date], day) << "it had none";
    }
}

TEST_F(Orders, another_day_of_delivery_is_that_of_the_rows_without_their_own)
{
    expect_rows_to_follow_delivery<Selling>(hotel);
    expect_rows_to_follow_delivery<Buying>(wholesaler);
}

// The rows are a text, MAC, a text and ZUC, and none of the ZUC can be evaded. The result starts
// at MAC, leaving out the text before it, and keeps the text in row 3 but not the ZUC.
TEST_F(Orders, open_rows_begin_with_the_first_article_that_has_something_to_evade)
{
    OrderSheet<Selling> sheet(bar);
    for (const char* article : {"MAC", "ZUC"}) {
        EXPECT_EQ(sheet.enter(sheet.fields().rows().add(), DBRO::article, "#"), 0);
        sheet.order(article, 3);
    }
    EXPECT_EQ(sheet.enter(sheet.fields().rows()[4], DBRO::not_evadable, 3), 0);
    const auto order = sheet.save();
    std::vector<OpenOrderRows> open;
    ASSERT_EQ(righe_altri_ord(bar, open), 0);
    // The draft isn't among the open orders yet: the one found is there already, and confirming
    // adds the second.
    EXPECT_EQ(open.size(), 1u);

    ASSERT_EQ(confirm_order<Selling>(order.number()), 0);
    open.clear();
    ASSERT_EQ(righe_altri_ord(bar, open), 0);
    ASSERT_EQ(open.size(), 2u);
    ASSERT_EQ(open[1].rows.size(), 2u);
    EXPECT_EQ(open[1].rows[0].code, "MAC");
    EXPECT_EQ(open[1].rows[0].available, 6);
    EXPECT_EQ(open[1].rows[1].row[DBRO::row], 3);
}

TEST_F(Orders, goods_are_promised_for_the_day_that_enough_has_arrived)
{
    OrderSheet<Buying> sheet(wholesaler);
    EXPECT_EQ(sheet.enter(sheet.order("MAC", 4, 90), DBRA::delivery_date, march(20)), 0);
    EXPECT_EQ(sheet.enter(sheet.order("MAC", 3, 90), DBRA::delivery_date, march(15)), 0);
    sheet.order("MAC", 5, 90);  // nobody knows when
    sheet.save();
    install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 17}; });
    // Six are in stock, three come on the 15th, four on the 20th and five without a date. Nine are
    // there today because the 15th has passed; 11 need the 20th, when there are 13; 14 would need
    // the undated ones, so no day is given. The clock must be set before today() is read here.
    const std::pair<Dec, DayNumber> cases[] = {{6, today()}, {9, today()}, {11, march(20)}, {14, 0}};
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    for (const auto& [wanted, day] : cases)
        EXPECT_EQ(get_data_consegna_vantor("MAC", wanted, 10, 4), day) << wanted.text();
    // The environment and the clock belong to the whole process, so both are put back before the
    // next test.
    unsetenv("XDG_DATA_HOME");
    install_clock(nullptr);
    EXPECT_FALSE(std::filesystem::is_empty(scratch.folder / "norvo")) << "the steps are written there";
}

TEST_F(Orders, goods_that_the_order_has_already_are_promised_for_today_when_it_is_corrected)
{
    turn(program_option::dates_from_purchases, true);
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    OrderSheet<Selling> sheet(hotel);
    sheet.order("MAC", 6);
    const std::int32_t order = sheet.save().number();
    Sheet copy(archive(DBOR::code));
    ASSERT_GE(copy.card.show(order), 0);
    EXPECT_EQ(copy.fields().rows()[1][DBRO::delivery_date], today());
    copy.card.start_copy();
    // The saved order has taken all six in stock, so nothing is left to promise to the copy.
    EXPECT_EQ(copy.fields().rows()[1][DBRO::delivery_date], 0) << "the first order has them";
    sheet.edit(order);
    Row& row = sheet.fields().rows()[1];
    // While the order is being corrected its own six count as available to it. Five can be
    // promised for today, and the next row finds one left where it wants two.
    EXPECT_EQ(sheet.enter(row, DBRO::quantity, 5), 0);
    EXPECT_EQ(row[DBRO::delivery_date], today());
    Row& more = sheet.order("MAC", 2);
    EXPECT_EQ(more[DBRO::delivery_date], 0) << "one is left";
    Row& cups = sheet.order("TAZ", 2);
    EXPECT_EQ(cups[DBRO::delivery_date], today());
    // The quantity stays 2, but the conversion makes it 24 of the first unit. The date must be
    // worked out again when the unit alone changes.
    EXPECT_EQ(sheet.enter(cups, DBRO::unit, "SC"), 0);
    EXPECT_EQ(cups[DBRO::delivery_date], 0) << "twenty are left, and two boxes hold 24";
    turn(program_option::dates_from_purchases, false);
}

TEST_F(Orders, scanned_goods_are_promised_for_a_day_as_typed_ones_are)
{
    turn(program_option::dates_from_purchases, true);
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    OrderSheet<Selling> sheet(hotel);
    Row& row = sheet.fields().rows().add();
    EXPECT_EQ(sheet.enter(row, DBRO::article, "MAC"), 0);
    EXPECT_EQ(row[DBRO::delivery_date], today());
    // Entering the same article on a new row adds one to the row that has it already. One and six
    // readings make seven, one more than the stock, so the date promised before has to be emptied.
    for (int reading = 0; reading < 6; ++reading)
        EXPECT_EQ(sheet.enter(sheet.fields().rows().add(), DBRO::article, "MAC"), 0);
    EXPECT_EQ(row[DBRO::quantity].typed(), 7);
    EXPECT_EQ(row[DBRO::delivery_date], 0) << "six are in stock";
    turn(program_option::dates_from_purchases, false);
}

TEST_F(Orders, a_row_that_is_delivered_while_it_is_removed_comes_back)
{
    const Unattended desk;
    Sheet sheet(archive(DBOR::code));
    sheet.edit(1);
    // The row is removed from the open sheet while the stored order still has it, and the delivery
    // of eight then goes to that stored row.
    sheet.fields().rows().remove(sheet.fields().rows()[1]);
    deliver(8);
    EXPECT_EQ(sheet.card.save(), refusal::row_evaded) << "also after a check that had seen it open";
    EXPECT_EQ(sheet.card.check(), refusal::row_evaded);
    // The refusal also puts the row back with its current state, 42 open out of 50. The next check
    // and save can therefore pass without typing it again.
    const Row& back = sheet.fields().rows()[1];
    EXPECT_EQ(back[DBRO::article], "TAZ");
    EXPECT_EQ(back[DBRO::quantity].typed(), 50);
    EXPECT_EQ(back[DBOR::FM02::ROQV].typed(), 42);
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_GT(sheet.card.save(), 0);
    // Saving must not lose the delivery: eight stay evaded and 42 committed, the same 50 as
    // before.
    EXPECT_EQ(find_record(DBRO::by_head(1, 1))[DBRO::evaded].typed(), 8);
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 42);
}
