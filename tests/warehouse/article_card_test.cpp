// The card of an article, without its window.
#include "common/corrections.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/stock.h"
#include "database/protocol.h"
#include "norvo/cards/list_view.h"
#include "norvo/cards/rows.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/article_list_price.h"
#include "records/DBCF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/TBCT.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "tests/warehouse/stock_fixture.h"

namespace norvo {

using namespace DBMG;

// The tests type into the sheet as a user would: enter answers 0 or the refusal or warning of that
// field, save answers the record number or a refusal. What was stored is then read back from the
// archive and not from the sheet. Record numbers follow the order of adding, so edit(1) opens the
// first article added.
class ArticleCards : public Stockroom {
protected:
    // The program options live outside the fixture, so whatever a test turned on would otherwise
    // reach the next one.
    ~ArticleCards() override { conf_pgm = configured_before; }

    // Copied while the fixture is built, thus before the body of a test can change an option.
    const decltype(conf_pgm) configured_before = conf_pgm;
    TypedSheet sheet {archive(DBMG::code)};
};

TEST_F(ArticleCards, prices_follow_from_the_catalogue_and_a_bad_markup_changes_none)
{
    // With this off, the markup is a share of the sale price and not of the cost.
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    sheet.card.start_new();
    sheet.enter(MGCI, "22");
    sheet.enter(MGLI, euro(100));
    sheet.enter(BUYS::MGSA, "10+5");
    // The discounts apply one after the other: 100 less 10% is 90, less 5% is 85.50. A single 15%
    // would give 85.
    EXPECT_EQ(sheet[BUYS::purchase_price].euro, Dec(855, 1));
    sheet.enter(MGRI, "10");
    sheet.enter(MGSP, "20");
    // 85.50 / (1 - 0.10) = 95; with 22% tax that is 115.90, and less the discount of 20% it is 76.
    EXPECT_EQ(std::tuple(sheet[MGPR].euro, sheet[MGPV].euro, sheet[FM01::MGPN].euro),
        std::tuple(Dec(95), Dec(1159, 1), Dec(76)));

    // A margin of 100% would divide the cost by 1 - 1 = 0. The refusal leaves the price at 95.
    EXPECT_EQ(sheet.enter(MGRI, "100"), refusal::margin_too_large);
    EXPECT_EQ(sheet[MGPR].euro, 95);

    turn(program_option::sale_prices_with_vat, true);
    // From here on a typed price includes the tax: 122 / 1.22 = 100 without it.
    sheet.enter(MGPR, euro(122));
    EXPECT_EQ(std::pair(sheet[MGPR].euro, sheet[MGPV].euro), std::pair(Dec(100), Dec(122)));
    // A new tax code moves the price without tax and holds the one with it, so going back to 22
    // brings the 100 back.
    sheet.enter(MGCI, "4");
    EXPECT_EQ(sheet[MGPV].euro, 122) << "the customer pays what was typed";
    sheet.enter(MGCI, "22");
    EXPECT_EQ(sheet[MGPR].euro, 100);
    for (const auto& price : {next_price, sale_offer}) {
        sheet.enter(price, euro(61));
        EXPECT_EQ(sheet[price].euro, 50) << "typed as the sale price is";
    }

    change_settings(
        [](auto status) { status.set(SYST::sale_prices_to_step).set(SYST::price_step, euro(Dec(5, 1))); });
    // 10 / 1.22 is 8.20, which goes up to the next step of 0.50, to 8.50; with tax that makes
    // 10.37. The rounding is done on the price without tax, so here the customer doesn't pay
    // exactly what was typed.
    sheet.enter(MGPR, euro(10));
    EXPECT_EQ(std::pair(sheet[MGPR].euro, sheet[MGPV].euro), std::pair(Dec(85, 1), Dec(1037, 2)));
    // 10 / 1.04 is 9.62 and goes up to 10, which is 10.40 with tax.
    sheet.enter(MGCI, "4");
    EXPECT_EQ(std::pair(sheet[MGPR].euro, sheet[MGPV].euro), std::pair(Dec(10), Dec(104, 1)));
}

TEST_F(ArticleCards, a_price_typed_after_the_next_one_has_come_is_the_price)
{
    const auto next = new_article("A").set(MGCI, "22").set(MGPR, euro(190)).set(next_price, euro(210));
    // The next price of A is due today, that of B tomorrow; the day itself already counts as come.
    add(Record<Stored>(next).set(next_price_from, today()));
    add(Record<Stored>(next).set(MGCD, "B").set(next_price_from, today() + 1));
    sheet.edit(1);
    // The card shows the price in force and not the stored 190: 210, and 210 * 1.22 = 256.20.
    EXPECT_EQ(std::pair(sheet[MGPR].euro, sheet[MGPV].euro), std::pair(Dec(210), Dec(2562, 1)));
    // The typed price takes the place of the one that has come. The next price has to be emptied
    // on saving, or it would go on overriding the 220.
    sheet.enter(MGPR, euro(220));
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(sale_price(article("A"), today()).euro, 220);
    EXPECT_TRUE(article("A").blank(next_price));

    for (const auto& [code, wanted] : {std::pair("A", 230), {"B", 230}}) {  // by a program
        // The comma runs the change on the card and then returns the 0 that tells change_card to
        // go on.
        const auto reprice = [](auto& card) { return card.set(MGPR, euro(230)), Result(0); };
        ASSERT_GE(change_card<Stored>(article(code)[any_card::number], reprice), 0);
        // A has no next price any more, so 230 simply holds. B still has one, which must not be
        // lost when a program changes the present price.
        EXPECT_EQ(sale_price(article(code), today()).euro, wanted);
    }
    EXPECT_EQ(sale_price(article("B"), today() + 1).euro, 210) << "that day is still to come";
}

TEST_F(ArticleCards, a_corrected_category_takes_back_what_the_former_one_gave)
{
    const auto category = [](std::string_view code) { return Record<TBCT::Stored>().set(TBCT::CTCD, code); };
    // The first category brings a markup and the flag for lots, the second brings neither, so
    // whatever remains after the second must come from the first.
    ASSERT_GT(store_record(category("ZZ01").set(TBCT::CTRI, "50").set(TBCT::CTLO, true), 0), 0);
    ASSERT_GT(store_record(category("ZZ02"), 0), 0);
    sheet.card.start_new();
    sheet.enter(MGLI, euro(100));
    // First the slip, then its correction on the same open card.
    for (const bool is_slip : {true, false}) {
        EXPECT_EQ(sheet.enter(MGCT, std::string(is_slip ? "ZZ01" : "ZZ02")), 0);
        EXPECT_EQ(
            std::tuple(sheet[MGRI], sheet[MGLO]), std::tuple(std::string(is_slip ? "50" : ""), is_slip));
        // Without a markup the price equals the cost of 100. The slip's 50 must therefore leave
        // the price as well as its own field.
        EXPECT_EQ(sheet[MGPR].euro == Dec(100), !is_slip);
    }
}

TEST_F(ArticleCards, are_listed_with_the_price_of_today)
{
    add(new_article("A").set(MGPR, euro(190)).set(next_price, euro(210)).set(next_price_from, today()));
    ListView view(*getnamedarchinfo(DBMG::code));
    // Reads the record from the view at each call, so the same question can be put before and
    // after the selection.
    const auto price = [&] { return RecordView<Stored>(view.record(1))[MGPR].euro; };
    EXPECT_EQ(price(), 210);
    // Selected records may reach the view by another way than the plain list, and today's price
    // has to be worked out there too.
    view.select({{.id = 1}});
    EXPECT_EQ(price(), 210) << "found";
}

TEST_F(ArticleCards, a_correction_leaves_the_price_of_earlier_days)
{
    const auto next = new_article("A").set(MGCI, "22").set(MGPR, euro(190)).set(next_price, euro(210));
    // 231.80 is 190 with 22% tax: the stored price with tax belongs to the former price, not to
    // the 210 that is in force.
    add(Record<Stored>(next).set(MGPV, euro(Dec(2318, 1))).set(next_price_from, today()));
    // The first round corrects the name alone, since 22 is the code the card has already; the
    // second changes the tax as well.
    for (const auto& [vat_code, with_vat] : {std::pair("22", Dec(2318, 1)), {"4", Dec(1976, 1)}}) {
        sheet.edit(1);
        EXPECT_EQ(sheet[MGPR].euro, 210);
        sheet.enter(MGDE, std::string("Nuovo nome ") + vat_code);
        sheet.enter(MGCI, vat_code);
        ASSERT_GT(sheet.save(), 0);
        // The card shows 210, but saving a correction must not write that over the stored 190,
        // which is still the price of yesterday.
        EXPECT_EQ(sale_price(article("A"), today() - 1).euro, 190);
        EXPECT_EQ(sale_price(article("A"), today()).euro, 210);
        // Goes with the stored 190 in both rounds: 231.80 at 22% and 190 * 1.04 = 197.60 at 4%.
        EXPECT_EQ(article("A")[MGPV].euro, with_vat);
    }
    sheet.edit(1);
    // 190 equals the stored price but not the one shown. A comparison with the stored value alone
    // would take this for no change and leave 210 in force.
    sheet.enter(MGPR, euro(190));
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(sale_price(article("A"), today()).euro, 190) << "who types the former price means it";
}

TEST_F(ArticleCards, a_card_that_stood_open_doesnt_bring_back_what_another_session_sold)
{
    // Kept so that the test can return to the session in which the card stands open.
    const std::int32_t own = database::client_session();
    add(new_article("A"));
    written(movement("ACQ", 1, {{"A", 10, 5}}));
    sheet.edit(1);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    open_company();
    // The case means nothing unless the sale comes from another session than the card.
    ASSERT_NE(database::client_session(), own);
    written(movement("VEN", 2, {{"A", 4, 9}}));
    written(order<::rules::CustomerOrders>({{"A", 3}}));
    // The card was read before the sale and the order, so it still knows 10 pieces and nothing
    // committed.
    database::use_client_session(own);

    sheet.enter(MGDE, "Nuovo nome");
    // Row 2 of the sheet is place 1 of the stored counts: rows count from 1, places from 0.
    sheet.fields().rows_of(DEPO::counted)[2].set(DEPO::counted, 7);
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(article("A")[MGDE], "Nuovo nome");
    // Saving may write what was typed, but not the older figures the card was opened with: 3 stay
    // committed, and 10 - 4 = 6 stay in stock.
    EXPECT_EQ(article("A")[committed], 3);
    EXPECT_EQ(giacenza(stock("A")), 6);
    EXPECT_EQ(stock("A")[Stock::counted[1]], 7);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(ArticleCards, a_corrected_supplier_takes_the_discount_of_his_class_along)
{
    ASSERT_GT(store_record(Record<TBSC::Stored>().set(TBSC::SCCD, "K").set(TBSC::SCSC, "30"), 0), 0);
    // The first supplier belongs to class K with its 30%, the second to no class.
    for (const auto& [code, of_class] : {std::pair("F00001", "K"), {"F00002", ""}}) {
        const auto party = Record<DBCF::Stored>().set(DBCF::CFCD, code).set(DBCF::discount_code, of_class);
        ASSERT_GT(store_record(party, 0), 0);
    }
    // Once without a typed discount and once with one, as the class must not wipe out what was
    // typed.
    for (const char* const typed : {"", "5"}) {
        sheet.card.start_new();
        sheet.enter(MGLI, euro(100));
        sheet.enter(BUYS::MGSA, typed);
        sheet.enter(BUYS::MGCF, "F00001");
        // The discount of the class stands in place of the typed one: 70 in both rounds, where 5%
        // and 30% together would give 66.50.
        EXPECT_EQ(sheet[BUYS::purchase_price].euro, 70);
        sheet.enter(BUYS::MGCF, "F00002");
        // Without a class the typed discount returns, so the price is 95 after "5" and 100 after
        // nothing.
        EXPECT_EQ(sheet[BUYS::MGSA], typed);
        EXPECT_EQ(sheet[BUYS::purchase_price].euro, *typed ? 95 : 100);
    }
}

TEST_F(ArticleCards, a_supplier_who_is_one_of_the_three_comes_with_his_own_terms)
{
    for (const char* const code : {"F00001", "F00002"})
        ASSERT_GT(store_record(Record<DBCF::Stored>().set(DBCF::CFCD, code), 0), 0);
    auto bought = new_article("A");
    bought[supplier[0]].set(Supplier::party, "F00001").set(Supplier::own_code, "UNO");
    // Only the first supplier gets a price here; the second has just a code of his own.
    bought[supplier[0]].set(Supplier::price, euro(7));
    bought[supplier[1]].set(Supplier::party, "F00002").set(Supplier::own_code, "DUE");
    add(bought);
    sheet.edit(1);
    // F00002 already holds the second place, so naming him switches to that place and doesn't
    // overwrite the first.
    sheet.enter(BUYS::MGCF, "F00002");
    EXPECT_EQ(sheet[BUYS::suppliers_code], "DUE");
    EXPECT_EQ(sheet[BUYS::purchase_price].euro, 7) << "he has none of his own";
    ASSERT_GT(sheet.save(), 0);
    const auto kept = article("A");
    // Counts from 1, while the array counts from 0: 2 stands for supplier[1].
    EXPECT_EQ(kept[current_supplier], 2);
    EXPECT_EQ(kept[supplier[0]][Supplier::party], "F00001");

    bought.set(MGCD, "B").set(MGLI, euro(100));
    // This time the second supplier has a discount of his own, which comes along with him: 100
    // less 20% is 80.
    bought[supplier[1]].set(Supplier::discount, "20");
    add(bought);
    sheet.edit(2);
    sheet.enter(BUYS::MGCF, "F00002");
    EXPECT_EQ(sheet[BUYS::MGSA], "20");
    EXPECT_EQ(sheet[BUYS::purchase_price].euro, 80);
}

TEST_F(ArticleCards, a_service_keeps_the_counts_of_the_time_when_it_was_goods)
{
    add(new_article("A"));
    for (const bool by_deposit : {false, true}) {
        turn(program_option::reorders_by_deposit, by_deposit);
        sheet.edit(1);
        sheet.fields().rows_of(DEPO::counted)[2].set(DEPO::counted, 7);
        ASSERT_GT(sheet.save(), 0);
        // Made a service, saved once more as a service, then goods again. The second save starts
        // from a card that is a service already, and it must not drop the count either.
        for (const bool is_kept : {false, false, true}) {
            sheet.edit(1);
            sheet.enter(MGEM, is_kept);
            sheet.enter(MGDE, std::string(is_kept ? "Merce" : "Servizio"));
            ASSERT_GT(sheet.save(), 0);
            EXPECT_EQ(stock("A")[Stock::counted[1]], 7) << by_deposit << is_kept;
        }
    }
}

TEST_F(ArticleCards, a_copy_has_the_suppliers_but_no_stock_orders_or_codes)
{
    auto original = new_article("A");
    // The second supplier is the current one, so his price of 7 is the purchase price that the
    // copy has to show.
    original.set(MGBC, "123").set(alternative_code, "ALT").set(current_supplier, 2);
    original[supplier[1]].set(Supplier::price, euro(7)).set(Supplier::own_code, "SUO");
    original[supplier[2]].set(Supplier::own_code, "TERZO");
    add(original);
    written(movement("ACQ", 1, {{"A", 10, 5}}));
    written(order<::rules::CustomerOrders>({{"A", 3}}));

    ASSERT_GE(sheet.card.show(1), 0);
    // Ten bought less three ordered. The original shows its figures before copying, so the zeros
    // of the copy really come from the copying.
    EXPECT_EQ(sheet[FM01::MGGL], 7);
    sheet.card.start_copy();
    EXPECT_EQ(sheet[BUYS::purchase_price].euro, 7);
    sheet.enter(MGCD, "B");
    ASSERT_GT(sheet.save(), 0);
    const auto copy = article("B");
    // Barcode and alternative code point to one article and can't be shared; the committed pieces
    // belong to the orders of the original.
    EXPECT_EQ(std::tuple(copy[MGBC], copy[alternative_code], copy[committed]), std::tuple("", "", Dec()));
    EXPECT_EQ(copy[supplier[1]][Supplier::price].euro, 7);
    // Goes over all places and not just the current one: the third supplier had a code too.
    for (const auto& place : supplier)
        EXPECT_EQ(copy[place][Supplier::own_code], "");
    EXPECT_EQ(giacenza(stock("B")), 0);
}

TEST_F(ArticleCards, a_copy_with_another_price_leaves_the_next_one_and_the_offer_to_its_original)
{
    auto original = new_article("A");
    original.set(MGPR, euro(10)).set(next_price, euro(12)).set(next_price_from, today() + 1);
    original.set(sale_offer, euro(8)).set(sale_offer_to, today());
    add(original);
    // Typing the same price of 10 keeps the next price and the offer, as nothing differs from the
    // original. With 20 both go, because they were set against the old price.
    for (const bool is_other : {false, true}) {
        ASSERT_GE(sheet.card.show(1), 0);
        sheet.card.start_copy();
        sheet.enter(MGPR, euro(is_other ? 20 : 10));
        EXPECT_EQ(sheet[next_price].euro, is_other ? 0 : 12);
        EXPECT_EQ(sheet[sale_offer].euro, is_other ? 0 : 8);
    }
    ASSERT_GE(sheet.card.show(1), 0);
    sheet.card.start_copy();
    // An offer typed into the copy is the copy's own, so the price changed after it must not take
    // it away.
    sheet.enter(sale_offer, euro(15));
    sheet.enter(MGPR, euro(20));
    EXPECT_EQ(sheet[sale_offer].euro, 15);
}

TEST_F(ArticleCards, a_copied_kit_keeps_the_article_that_bears_its_price)
{
    turn(program_option::kit_priced_as_one, true);
    // Under this option the alternative code names the article that bears the price of the kit, so
    // copying keeps it, unlike the code of an ordinary article.
    add(new_article("KIT").set(kind, kit).set(alternative_code, "WHOLE"));
    ASSERT_GE(sheet.card.show(1), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet[alternative_code], "WHOLE");
}

TEST_F(ArticleCards, proposed_codes_pass_over_those_in_use_and_end_where_they_no_longer_fit)
{
    change_settings([](auto status) {
        status.set(SYST::automatic_article_codes).set(SYST::automatic_barcodes);
        // Nine digits of prefix leave three for the counter before the check digit, so 999 is the
        // last number that fits.
        status.set(SYST::barcode_prefix, "800123456").set(SYST::last_barcode, 998);
    });
    // Takes the first code, so that the proposal has to pass over it.
    add(new_article("000001"));
    sheet.card.start_new();
    EXPECT_EQ(
        std::pair(sheet[MGCD], sheet[MGBC]), std::pair(std::string("000002"), std::string("8001234569990")));

    // The proposed 000002 is now in use, and saving moves on to 000003 without an error. The
    // barcode is still free and stays as proposed.
    add(new_article("000002"));  // another is faster
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(article("000003")[MGBC], "8001234569990");
    sheet.card.start_new();
    EXPECT_EQ(get_current_hULMG(), 3);
    // The counter would be 1000, one digit too many, so no barcode is proposed; the article code
    // is counted apart and goes on.
    EXPECT_EQ(std::pair(sheet[MGCD], sheet[MGBC]), std::pair(std::string("000004"), std::string()));

    // The template brings a code that is in use. The code proposed for the new card has to win
    // over it.
    sheet.card.start_new(0, [this] {
        sheet.card.logic->set(MGCD, "000001");
        sheet.card.logic->filled_from_template();
    });
    EXPECT_EQ(sheet[MGCD], "000004") << "from a template";
}

TEST_F(ArticleCards, a_proposed_code_has_the_producers_letters_as_capitals)
{
    change_settings([](auto status) { status.set(SYST::automatic_article_codes); });
    turn(program_option::codes_by_producer, true);
    const auto rossi = Record<DBCF::Stored>().set(DBCF::CFCD, "F00001").set(DBCF::CFRI, "Rossi");
    ASSERT_GT(store_record(rossi, 0), 0);
    sheet.card.start_new();
    // The producer is entered after the card was begun, so the proposal has to be made again at
    // this point.
    EXPECT_EQ(sheet.enter(DBMG::producer, "F00001"), 0);
    // Looks at the three letters taken from the name and leaves open what follows them.
    EXPECT_EQ(std::string(sheet[MGCD]).substr(0, 3), "ROS");
}

TEST_F(ArticleCards, a_list_price_is_kept_for_an_article_that_is_younger_than_the_list)
{
    ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, 4).set(DBLI::currency, "EU"), 0), 0);
    change_settings([](auto status) { status.set(SYST::till_price_list, 4); });
    sheet.card.start_new();
    sheet.enter(MGCD, "A");
    // The price is typed before the article has a number, yet its record is found by list and
    // article. It can therefore be written only once the article is saved.
    sheet.enter(SELL::MGPX, euro(12));
    const Result number = sheet.save();

    sheet.edit(number.code);
    EXPECT_EQ(sheet[SELL::MGPX].euro, 12);
    sheet.enter(SELL::MGPX, euro(13));
    ASSERT_GT(sheet.save(), 0);
    const auto price = find_record(DBLP::by_list(4, number.code));
    // The id of 1 shows that the correction changed the first price record and didn't add a second
    // for the same list and article.
    EXPECT_EQ(
        std::tuple(price.id, price[DBLP::price].euro, price[DBLP::currency]), std::tuple(1, Dec(13), "EU"));
}

TEST_F(ArticleCards, a_list_price_is_worth_the_same_when_the_list_gets_another_currency_meanwhile)
{
    auto dollar = find_record(TBVA::by_code("US"));
    // Sets 1.25 dollars to the euro, which makes the conversion below easy to follow.
    ASSERT_GE(store_record(dollar.set(TBVA::VAEI, Dec(125, 2)), dollar.id), 0);
    const Result list = store_record(Record<DBLI::Stored>().set(DBLI::LINR, 4), 0);
    ASSERT_GT(list, 0);
    change_settings([](auto status) { status.set(SYST::till_price_list, 4); });
    add(new_article("A"));
    sheet.edit(1);
    // Typed while the list has no foreign currency, so 16 means euro.
    sheet.enter(SELL::MGPX, euro(16));
    auto changed = record_by_id<DBLI::Stored>(list.code);
    ASSERT_GE(store_record(changed.set(DBLI::currency, "US"), list.code), 0);
    ASSERT_GT(sheet.save(), 0);
    const auto price = find_record(DBLP::by_list(4, 1));
    // The currency is read again on saving: 16 * 1.25 = 20 dollars, the same worth as typed.
    // Keeping the bare 16 would have changed the price.
    EXPECT_EQ(std::tuple(price[DBLP::price].euro, price[DBLP::currency]), std::tuple(Dec(20), "US"));
}

TEST_F(ArticleCards, a_copy_is_in_the_lists_of_its_original)
{
    for (const int list : {4, 5, 6}) {
        ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, list), 0), 0);
        Record<DBLP::Stored> price;
        // The prices are written for article 1 before it exists; the article added next gets that
        // number. List 6 holds a price of 0.
        price.set(DBLP::price_list, list).set(DBLP::article, 1).set(DBLP::price, euro(list == 6 ? 0 : list));
        ASSERT_GT(store_record(price, 0), 0);
    }
    change_settings([](auto status) { status.set(SYST::till_price_list, 4); });
    add(new_article("A"));
    ASSERT_GE(sheet.card.show(1), 0);
    sheet.card.start_copy();
    // List 4 is the one on the card, so the copy shows the original's price there before anything
    // is saved.
    EXPECT_EQ(sheet[SELL::MGPX].euro, 4);
    sheet.enter(MGCD, "B");
    sheet.enter(SELL::MGPX, euro(7));
    const Result copy = sheet.save();
    const auto price = [](int list, std::int32_t article) {
        return find_record(DBLP::by_list(list, article))[DBLP::price].euro;
    };
    // List 4 takes the typed 7, while list 5, which isn't on the card, is copied with its 5.
    EXPECT_EQ(std::pair(price(4, copy.code), price(5, copy.code)), std::pair(Dec(7), Dec(5)));
    EXPECT_EQ(price(4, 1), 4);
    // A price of 0 is not carried over, so the copy gets no record in list 6.
    EXPECT_FALSE(find_record(DBLP::by_list(6, copy.code)));
}

TEST_F(ArticleCards, a_copy_that_costs_something_else_says_where_it_has_its_originals_price)
{
    ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, 4), 0), 0);
    Record<DBLP::Stored> price;
    ASSERT_GT(
        store_record(price.set(DBLP::price_list, 4).set(DBLP::article, 1).set(DBLP::price, euro(9)), 0), 0);
    add(new_article("A").set(MGPR, euro(10)));
    // Bound to the fields of the sheet, so it follows what is shown and typed there; load has to
    // be called again after the card has become a copy.
    ArticleListPrice lists(sheet.fields());
    ASSERT_GE(sheet.card.show(1), 0);
    lists.load();
    sheet.card.start_copy();
    lists.load();
    // As long as the copy costs the same, the list price of its original fits it and there is
    // nothing to report.
    EXPECT_EQ(lists.left_behind(), "");
    // Now the copied 9 in list 4 belongs to an article that costs 10 and not 20, and the message
    // names the list.
    sheet.enter(MGPR, euro(20));
    EXPECT_EQ(lists.left_behind(), " Restano i prezzi scritti a mano nei listini: 4.");
}

TEST_F(ArticleCards, wrong_values_are_refused_at_their_field)
{
    change_settings([](auto status) {
        // Lots are required from day 5 on, which divides the two articles below.
        status.set(SYST::lots_on_loads).set(SYST::LGID, day(5)).set(SYST::barcode_is_ean13);
    });
    ASSERT_GT(store_record(Record<TBCT::Stored>().set(TBCT::CTCD, "ZZ"), 0), 0);
    add(new_article("OLD"));
    add(new_article("NEW"));
    written(movement("ACQ", 4, {{"OLD", 1}}));
    written(movement("ACQ", 5, {{"NEW", 1}}));

    sheet.edit(1);
    // OLD moved on day 4, before lots began, so the flag may still be set. NEW moved on day 5
    // itself and would have a movement without a lot.
    EXPECT_EQ(sheet.enter(MGLO, true), 0);
    sheet.edit(2);
    EXPECT_EQ(sheet.enter(MGLO, true), refusal::lots_after_movements);
    // The category exists in the archive, but its code is too short to be given to an article.
    EXPECT_EQ(sheet.enter(MGCT, "ZZ"), refusal::code_too_short);
    EXPECT_EQ(sheet.enter(MGCC, 0), refusal::conversion_is_zero);
    EXPECT_EQ(sheet.enter(MGCC, -5), refusal::conversion_is_zero);
    EXPECT_EQ(sheet.enter(MGBC, "12A"), refusal::number_needed);
    EXPECT_EQ(sheet.enter(MGBC, "123"), 0);
    // Filled up with zeros to twelve digits, then the check digit: 3 * 1 + 2 + 3 * 3 = 14, and 6
    // are missing to 20.
    EXPECT_EQ(sheet[MGBC], "0000000001236");
}

TEST_F(ArticleCards, work_that_was_sold_as_goods_leaves_the_stock_and_goods_stay)
{
    add(new_article("WORK"));
    add(new_article("GOODS"));
    written(movement("ACQ", 4, {{"GOODS", 3}}));
    // Both end below zero, WORK at -5 and GOODS at 3 - 5 = -2. The difference is that GOODS was
    // also bought, so it is real stock.
    written(movement("VEN", 5, {{"WORK", 5}, {"GOODS", 5}}));
    sheet.edit(1);
    EXPECT_EQ(sheet.enter(MGEM, false), 0);
    ASSERT_GT(sheet.save(), 0);
    sheet.edit(1);
    // A way back exists, but with a warning, as the earlier sales without stock would count again.
    EXPECT_EQ(sheet.enter(MGEM, true), warning::sold_without_stock);
    sheet.edit(2);
    EXPECT_EQ(sheet.enter(MGEM, false), refusal::stock_left);
}

TEST_F(ArticleCards, goods_that_move_while_the_card_is_open_hold_its_unit_stock_and_lots)
{
    change_settings([](auto status) { status.set(SYST::lots_on_loads).set(SYST::LGID, day(5)); });
    // Each case is a change that is allowed until goods move, the step that takes it back, and the
    // refusal expected in between.
    const struct {
        std::function<std::int32_t(TypedSheet&)> enter, take_back;
        std::int32_t refusal;
    } cases[] = {
        {[](auto& sheet) { return sheet.enter(DBMG::unit, "CF"); },
            [](auto& sheet) { return sheet.enter(DBMG::unit, "PZ"); }, refusal::unit_in_use},
        {[](auto& sheet) { return sheet.enter(MGEM, false); },
            [](auto& sheet) { return sheet.enter(MGEM, true); }, refusal::stock_left},
        {[](auto& sheet) { return sheet.enter(MGLO, true); },
            [](auto& sheet) { return sheet.enter(MGLO, false); }, refusal::lots_after_movements},
    };
    // Serves as the code's ending and as the record number, which agree because each round adds
    // one article.
    int number = 0;
    for (const auto& c : cases) {
        const std::string code = "A" + std::to_string(++number);
        add(new_article(code));
        sheet.edit(number);
        sheet.enter(MGDE, "Tazza");
        // Accepted at the field, since nothing has moved yet. The same condition has to be checked
        // again on saving.
        EXPECT_EQ(c.enter(sheet), 0) << number;
        written(movement("ACQ", 5, {{code, 40}}));
        EXPECT_EQ(sheet.save(), c.refusal);
        // The first refusal must not leave anything behind that lets a second attempt through.
        EXPECT_EQ(sheet.save(), c.refusal) << "however often";
        EXPECT_EQ(c.take_back(sheet), 0) << number;
        EXPECT_GT(sheet.save(), 0) << number;
        // Taking back the one change is enough: the name typed before it is still there, and the
        // 40 pieces that came meanwhile are not overwritten.
        EXPECT_EQ(article(code)[MGDE], "Tazza");
        EXPECT_EQ(giacenza(stock(code)), Dec(40));
    }
}

TEST_F(ArticleCards, a_kit_is_made_of_articles_and_an_associated_article_has_a_normal_master)
{
    add(new_article("A").set(MGPR, euro(30)));
    add(new_article("B").set(MGPR, euro(10)));
    sheet.card.start_new(kit);
    sheet.enter(MGCD, "KIT");
    sheet.enter(1, DBMX::MXCD, "A");
    sheet.enter(2, DBMX::MXCD, "B");
    sheet.enter(2, DBMX::MXQT, 2);
    // 30 + 2 * 10.
    EXPECT_EQ(sheet[KITT::MGTO].euro, 50);
    sheet.enter(2, DBMX::MXPR, euro(-1));
    EXPECT_EQ(sheet[KITT::MGTO].euro, 50) << "-1 is the article's own price";
    sheet.enter(KITH::MGWI, euro(100));
    EXPECT_EQ(sheet[KITT::MGTO].euro, 100);
    const Result number = sheet.save();
    // The total of 100 is twice the 50 of the parts, so each part's price is doubled: 10 becomes
    // 20, and 60 + 2 * 20 makes 100.
    EXPECT_EQ(find_record(DBMX::by_head(number.code, 2))[DBMX::price].euro, 20);
    sheet.edit(1);
    // A is now part of a kit, whose quantities are in A's unit, so the unit is held.
    EXPECT_EQ(sheet.enter(DBMG::unit, "CF"), refusal::unit_of_kit);

    sheet.card.start_new(kit);
    EXPECT_EQ(sheet.enter(1, DBMX::MXCD, "KIT"), refusal::kit_in_kit);
    sheet.card.start_new(associated);
    // An associated article needs a normal one as its master, and a kit is none.
    EXPECT_EQ(sheet.enter(MGCG, "KIT"), refusal::main_article_not_normal);
    EXPECT_EQ(sheet.enter(MGCG, "A"), 0);
    sheet.enter(MGCD, "ALIAS");
    ASSERT_GE(sheet.card.show(sheet.save().code), 0);
    EXPECT_EQ(sheet.fields().type(), associated);
    EXPECT_EQ(sheet[ASSO::MGDK], "A");
    // Saving the master through its card passes the new description on to the associated article
    // at once.
    sheet.edit(find_record(by_code("A")).id);
    sheet.enter(description, "Tazza");
    ASSERT_GE(sheet.save(), 0);
    EXPECT_EQ(find_record(by_code("ALIAS"))[description], "Tazza");
    auto renamed = find_record(by_code("A"));
    renamed.set(description, "Coppa");
    // Stored without the card, the change doesn't pass through that step; the associated article
    // picks it up when it is saved itself.
    ASSERT_GE(store_record(renamed), 0);
    sheet.edit(find_record(by_code("ALIAS")).id);
    ASSERT_GE(sheet.save(), 0);
    EXPECT_EQ(find_record(by_code("ALIAS"))[description], "Coppa");
}

TEST_F(ArticleCards, what_a_colleague_deleted_meanwhile_comes_into_no_kit_and_leads_no_article)
{
    for (const char* code : {"A", "B"})
        add(new_article(code));
    sheet.card.start_new(kit);
    sheet.enter(MGCD, "KIT");
    sheet.enter(1, DBMX::MXCD, "A");
    sheet.enter(2, DBMX::MXCD, "B");
    TypedSheet alias(archive(DBMG::code));
    alias.card.start_new(associated);
    alias.enter(MGCD, "ALIAS");
    alias.enter(MGCG, "B");
    // Giving B another code stands in for the deletion: the record remains, but nothing is found
    // under "B" any more.
    auto renamed = find_record(by_code("B"));
    renamed.set(MGCD, "OLD");
    ASSERT_GE(store_record(renamed), 0);
    // The code was valid when typed, so both cards have to look it up again on saving, the kit for
    // its rows and the alias for its master.
    EXPECT_EQ(sheet.save(), refusal::not_in_archive);
    EXPECT_EQ(alias.save(), refusal::not_in_archive);

    // The card stays usable after the refusal: replacing the one row is enough to save the kit.
    sheet.enter(2, DBMX::MXCD, "OLD");
    const Result saved = sheet.save();
    ASSERT_GT(saved, 0);

    add(new_article("C"));
    ASSERT_GE(sheet.card.show(saved.code), 0);
    sheet.enter(2, DBMX::MXCD, "C");
    // The same trick with C, this time while a kit that is already stored is being corrected.
    auto last = find_record(by_code("C"));
    last.set(MGCD, "D");
    ASSERT_GE(store_record(last), 0);
    EXPECT_EQ(sheet.save(), refusal::not_in_archive) << "a corrected kit too";
}

}
