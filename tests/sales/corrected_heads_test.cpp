// Party, currency, date and terms are corrected after the rows were typed: as good as typed afresh.
#include "common/advances.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/meanwhile.h"
#include "norvo/accounting/vat_terms.h"
#include "norvo/orders/order.h"
#include "norvo/orders/order_confirmation.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_order.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/proposals.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLO.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "records/DBRL.h"
#include "records/DBRO.h"
#include "records/DBRQ.h"
#include "records/DBRY.h"
#include "records/TBAI.h"
#include "records/TBCP.h"
#include "records/TBPG.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

// Sets up a document card on which a test types a head and rows, then corrects a head field and
// reads prices, codes and totals back. The helpers put terms on file (a class, an agreement, a
// list, a rate), begin and sell fill the sheet as a user would, and price and taxable read the
// result. Questions put to the user go to desk, whose answer comes from recalculates, so a test
// flips that flag just before the correction it is about. Terms are put on file before the row
// that should pick them up, since a row takes its price when its article is typed.
class CorrectedHeads : public Sales {
protected:
    // The seed chooses the data that Sales starts from. The US rate of 1,25 is set for every test
    // here, so a euro price of 160 reads as 200 wherever a test types that currency.
    explicit CorrectedHeads(const std::string& seed = "counter")
        : Sales(seed)
    {
        // The lambda reads recalculates at the moment of each question, not once at set-up, so a
        // test can accept one correction and decline the next. The text of the question is
        // ignored: every question gets the same answer.
        desk.decides = [this](std::string_view) { return recalculates; };
        rate("US", "1,25"_d);
    }

    // Changes the rate in the currency table, not on a document already begun. Tests pass 0 for a
    // currency that has no rate yet.
    static void rate(std::string_view currency, const Dec& rate)
    {
        change(TBVA::by_code(currency), [&](auto& record) { record.set(TBVA::VAEI, rate); });
    }
    static void of_customer(std::string_view code, const auto& set) { change(DBCF::by_code(code), set); }
    // The class card belongs to one customer and holds one article. A price of 0 with a discount
    // means that the discount works on the usual price, as in the kit case where 20 turns 310 into
    // 248.
    static void give_class(
        std::string_view customer, std::string_view article, const Dec& price, std::string_view discount = {})
    {
        WholeCard<DBCS::Stored, DBRL::Stored> terms;
        terms.head.set(DBCS::CScf, customer);
        terms.rows.emplace_back()
            .set(DBRL::RLar, article)
            .set(DBRL::RLpz, euro(price))
            .set(DBRL::RLsc, discount);
        // ASSERT in a helper leaves just the helper, not the test that called it; the failure is
        // still reported, but the test's remaining lines run on.
        ASSERT_GT(add_card(terms), 0);
    }
    // The code is fixed as GARA and the first day as 1 March, so tests vary just the customer,
    // article, price and last day. An empty customer makes an agreement that the hotel can use
    // too.
    static void agree(std::string_view customer, std::string_view article, const Dec& price, DayNumber until)
    {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACda, march(1)).set(DBAC::ACal, until);
        agreement.head.set(DBAC::ACcl, customer);
        agreement.rows.emplace_back().set(DBRQ::article, article).set(DBRQ::sale_price, euro(price));
        ASSERT_GT(add_card(agreement), 0);
    }
    // A list needs two records, its head and one line for each priced article. The line names the
    // article by record id, not by code as classes and agreements do, so the article has to be on
    // file first.
    static void list(int number, std::string_view currency, std::string_view article, const Dec& price)
    {
        Record<DBLI::Stored> head;
        ASSERT_GT(store_record(head.set(DBLI::LINR, number).set(DBLI::currency, currency), 0), 0);
        Record<DBLP::Stored> listed;
        listed.set(DBLP::price_list, number).set(DBLP::article, find_record(DBMG::by_code(article)).id);
        ASSERT_GT(store_record(listed.set(DBLP::price, euro(price)).set(DBLP::currency, currency), 0), 0);
    }

    // The day goes in before the party, so what the customer's card proposes lands on a document
    // that already has its date. Several tests pass another day to stand before or after the end
    // of some term.
    void begin(std::string_view customer, int day = 12)
    {
        sheet.card.start_new();
        EXPECT_EQ(sheet.choose(DBDF::date, march(day)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, customer), 0);
    }
    // Returns a reference that tests go on reading after more rows are added and after the head is
    // corrected, so they see the row's present values and not a copy from when it was typed.
    Row& sell(std::string_view article, const Dec& quantity)
    {
        Row& row = sheet.add(DBRI::article, article);
        EXPECT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(quantity)), 0);
        return row;
    }
    // The member is named euro but holds the amount in the document's own currency: with US at
    // 1,25 an article of 160 is read here as 200.
    static Dec price(const Row& row) { return row[DBRI::price].euro; }
    // Goods and expenses are added up, so charges show in it: one MAC at 190 with 8 of bank
    // charges gives 198.
    Dec taxable()
    {
        return sheet.fields()[DBDF::FM04::goods].euro + sheet.fields()[DBDF::FM04::expenses].euro;
    }

    // The answer to every question the card puts: true takes the newly found prices, false leaves
    // those on the rows.
    bool recalculates = true;
    Unattended desk;
    RowSheet sheet {DBDF::code};
};

// The same helpers on other seed data, used by the tests that sell the kit BAR, whose parts come
// to 310 at usual prices.
class StockroomHeads : public CorrectedHeads {
protected:
    StockroomHeads()
        : CorrectedHeads("stockroom")
    {
    }
};

}

// Classes and agreements are kept in euro, so the price found is multiplied by the rate: 160 x
// 1,25 = 200 from the class and 18 x 1,25 = 22,50 from the agreement. A discount given as an
// amount is converted as well.
TEST_F(CorrectedHeads, what_is_agreed_in_euro_is_converted_into_the_documents_currency)
{
    give_class(hotel, "MAC", 160);
    agree(town, "ZUC", 18, march(31));
    const std::tuple<std::string_view, const char*, const char*, const char*> cases[]
        = {{hotel, "", "MAC", "200"}, {town, "GARA", "ZUC", "22,50"}};
    for (const auto& [customer, agreement, article, wanted] : cases) {
        begin(customer);
        // The hotel's case types an empty agreement, which has to be accepted like any other
        // entry.
        ASSERT_EQ(sheet.type(DBDF::agreement, agreement), 0);
        ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
        EXPECT_EQ(price(sell(article, 1)), Dec::typed(wanted)) << article;
    }
    give_class(bar, "TAZ", 0, "=4");
    begin(bar);
    ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
    // An amount discount starts with "=" and is money, so =4 becomes =5,00. A percentage would
    // have no currency and nothing to convert.
    EXPECT_EQ(sell("TAZ", 1)[DBRI::discount], "=5,00");

    // The setting for price decimals governs the discount too: 0,005 x 1,25 = 0,00625, which four
    // decimals round to 0,0063 and two would round to 0,01.
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    give_class(town, "MAC", 0, "=0,005");
    begin(town);
    ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
    EXPECT_EQ(sell("MAC", 1)[DBRI::discount], "=0,0063");
}

// Three rows get their prices from three sources: class, list and keyboard. With another customer
// the first two are sought again while the third stays, but the VAT code of the typed row still
// follows, since just its price was typed.
TEST_F(CorrectedHeads, prices_follow_another_customer_and_typed_ones_stay)
{
    give_class(hotel, "MAC", 165);
    list(4, "", "TAZ", 21);
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFli, 4).set(DBCF::CFai, "N3.5"); });
    begin(hotel);
    Row& of_class = sell("MAC", 1);
    Row& listed = sell("TAZ", 2);
    Row& typed = sell("ZUC", 1);
    ASSERT_EQ(sheet.enter(typed, DBRI::price, euro(24)), 0);
    EXPECT_EQ(typed[DBRI::vat_code], "N3.5");
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(price(of_class), 190);
    EXPECT_EQ(price(listed), "22,50"_d);
    EXPECT_EQ(price(typed), 24);
    EXPECT_EQ(typed[DBRI::vat_code], "10") << "the exemption was the other's";
    // 190 for one MAC, 2 x 22,50 for TAZ and the typed 24 make 259.
    EXPECT_EQ(taxable(), 259);

    // Declining leaves the prices, but the VAT code isn't up for discussion: the hotel's exemption
    // returns to a row that keeps its 190.
    recalculates = false;
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(price(of_class), 190);
    EXPECT_EQ(of_class[DBRI::vat_code], "N3.5");
}

// Each head term is judged by itself. The agent, carrier and discount came from the hotel's card
// and go with it, while the payment was typed and stays.
TEST_F(CorrectedHeads, terms_that_were_typed_stay_with_another_customer)
{
    ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1"), 0), 0);
    ASSERT_GT(store_record(Record<TBSC::Stored>().set(TBSC::SCCD, "K").set(TBSC::SCSC, "4"), 0), 0);
    of_customer(
        hotel, [](auto& card) { card.set(DBCF::CFAG, "A1").set(DBCF::CFsc, "K").set(DBCF::CFve, "02"); });
    begin(hotel);
    Row& row = sell("MAC", 1);
    EXPECT_EQ(row[DBRI::agent], "A1");
    ASSERT_EQ(sheet.type(DBDF::payment, "BB30"), 0);
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    // The three texts are joined so that one comparison proves all of them empty.
    EXPECT_EQ(sheet.text(DBDF::agent) + row[DBRI::agent] + sheet.text(DBDF::carrier), "");
    EXPECT_EQ(sheet.text(DBDF::discount), "");
    EXPECT_EQ(sheet.text(DBDF::payment), "BB30");
    EXPECT_EQ(sheet.text(DBDF::bank), "B00002");

    // Typed now, the 7 has to outlast the hotel, whose card would propose the discount 4 of its
    // class K.
    ASSERT_EQ(sheet.type(DBDF::discount, "7"), 0);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(sheet.text(DBDF::discount), "7");
}

// A typed FVSP holds for town and bar but gives way to the usual reason for the hotel. It isn't
// forgotten meanwhile: going back to town brings it up again. Documents and orders run through the
// same steps, with the field codes taken from their own TradeFields.
TEST_F(CorrectedHeads, only_a_public_office_splits_the_payment)
{
    // The code in CFuu is what sets the bar apart from the hotel here; without it, FVSP would not
    // be expected to stay with the bar.
    of_customer(bar, [](auto& customer) { customer.set(DBCF::CFuu, "UFBAR1"); });
    for (const Code archive : {DBDF::code, DBOR::code}) {
        RowSheet card(archive);
        const TradeFields& fields = archive == DBDF::code ? document_fields : Selling::fields;
        const auto reason_for = [&](std::string_view customer) {
            EXPECT_EQ(card.type(fields.head.party, customer), 0);
            return card.text(fields.head.reason);
        };
        const std::string usual = reason_for(town);
        ASSERT_EQ(card.type(fields.head.reason, "FVSP"), 0);
        EXPECT_EQ(reason_for(bar), "FVSP");
        EXPECT_EQ(reason_for(hotel), usual);
        EXPECT_EQ(reason_for(town), "FVSP");
        EXPECT_EQ(reason_for(town), "FVSP") << "typed again";
        // FVD has no such condition, so as a typed reason it stays with the hotel.
        ASSERT_EQ(card.type(fields.head.reason, "FVD"), 0);
        EXPECT_EQ(reason_for(hotel), "FVD") << "somebody has typed it";
        ASSERT_EQ(card.type(fields.head.reason, "FVSP"), 0);
        // The hotel is already the party, so typing it again is no change of customer and FVSP is
        // left alone, unlike when the hotel replaced the bar above.
        EXPECT_EQ(reason_for(hotel), "FVSP") << "the same customer";
    }
}

// Currency and rate were both typed, so neither the town's card nor the US on the bar's card
// replaces them, and 190 x 0,9 = 171 holds for both customers.
TEST_F(CorrectedHeads, a_typed_currency_stays_with_another_customer_and_that_of_his_card_goes)
{
    rate("GB", "0,8"_d);
    of_customer(bar, [](auto& card) { card.set(DBCF::CFva, "US"); });
    const auto currency_and_rate
        = [&] { return sheet.text(DBDF::currency) + " " + sheet.fields()[DBDF::exchange_rate].at(2).text(); };
    begin(hotel);
    Row& row = sell("MAC", 1);
    ASSERT_EQ(sheet.type(DBDF::currency, "GB"), 0);
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "0,9"_d), 0);
    for (const std::string_view customer : {town, bar}) {
        ASSERT_EQ(sheet.type(DBDF::party, customer), 0);
        EXPECT_EQ(currency_and_rate(), "GB 0,90") << customer;
        EXPECT_EQ(price(row), 171) << customer;
    }
    const std::int32_t stored = sheet.save();
    ASSERT_GE(sheet.card.show(stored), 0);
    // The currency goes into the copy, but the typed 0,9 belonged to the day of the original, so
    // the copy takes 0,8 from the table.
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(currency_and_rate(), "GB 0,80") << "a copy has the rate of its day";

    // Now the currency comes from the bar's card: 190 x 1,25 = 237,5. With the town it goes, and
    // the row returns to 190 in the home currency.
    begin(bar);
    Row& proposed = sell("MAC", 1);
    EXPECT_EQ(price(proposed), "237,5"_d);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(sheet.text(DBDF::currency), "");
    EXPECT_EQ(price(proposed), 190);
}

// An agreement can lapse through the date or through the party, and both have to drop it from head
// and row together with its price.
TEST_F(CorrectedHeads, an_agreement_that_no_longer_holds_goes_with_its_prices)
{
    agree(hotel, "ZUC", 19, march(9));
    const std::function<std::int32_t()> corrections[]
        = {[&] { return sheet.choose(DBDF::date, march(11)); }, [&] { return sheet.type(DBDF::party, bar); }};
    for (const auto& correct : corrections) {
        begin(hotel, 8);
        ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
        Row& row = sell("ZUC", 1);
        ASSERT_EQ(price(row), 19);
        // Even with the answer set to no, the price goes from 19 to 26: an agreement that doesn't
        // cover the document can't be kept by declining the new prices.
        recalculates = false;
        ASSERT_EQ(correct(), 0);
        recalculates = true;
        EXPECT_EQ(price(row), 26);
        EXPECT_EQ(row[DBRI::agreement] + sheet.text(DBDF::agreement), "");
        // A row typed after the correction has to find the article's own price too, which it would
        // not if the head still held the agreement.
        EXPECT_EQ(price(sell("ZUC", 2)), 26);
    }
    begin(hotel, 9);
    ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
    sell("ZUC", 1);
    // Here the agreement is shortened behind the open card, so no head field changes and check has
    // to find it out. It refuses once, having already put the price back to 26, and the second
    // call passes.
    change(DBAC::by_code("GARA"), [](auto& agreement) { agreement.set(DBAC::ACal, march(5)); });
    EXPECT_EQ(sheet.card.check(), refusal::agreement_has_ended);
    EXPECT_EQ(taxable(), 26);
    EXPECT_EQ(sheet.card.check(), 0);
}

// A price from a list in the document's currency was never converted, so a new rate leaves its
// 240. TAZ comes from a euro price and is worked out again: 22,50 x 1,25 = 28,13 before and 22,50
// x 1,2 = 27 after.
TEST_F(CorrectedHeads, prices_in_the_documents_own_currency_stay_through_a_change_of_rate)
{
    list(5, "US", "MAC", 240);
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFva, "US").set(DBCF::CFli, 5); });
    begin(hotel);
    Row& listed = sell("MAC", 1);
    Row& own = sell("TAZ", 1);
    ASSERT_EQ(price(own), "28,13"_d);
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "1,2"_d), 0);
    EXPECT_EQ(price(listed), 240);
    EXPECT_EQ(price(own), 27);
}

// The first row is converted at 0,8 and the second is typed while CH has no rate. Once 0,95 is
// entered both have to come to 26 x 0,95 = 24,70, so the card must know which rate each row was
// last converted at.
TEST_F(CorrectedHeads, a_row_typed_before_the_rate_is_converted_with_the_others)
{
    rate("GB", "0,8"_d);
    rate("CH", 0);
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::currency, "GB"), 0);
    Row& before = sell("ZUC", 1);
    ASSERT_EQ(sheet.type(DBDF::currency, "CH"), 0);
    Row& after = sell("ZUC", 1);
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "0,95"_d), 0);
    EXPECT_EQ(price(before), "24,70"_d);
    EXPECT_EQ(price(after), "24,70"_d);
}

// Changing an article's card leaves rows already typed: the first stays at 22,50 while the next
// one takes 23.
TEST_F(CorrectedHeads, an_article_costs_what_its_card_says_when_it_is_typed)
{
    begin(hotel, 9);
    Row& first = sell("TAZ", 1);
    change(DBMG::by_code("TAZ"), [](auto& article) {
        article.set(DBMG::sale_price, euro(23)).set(DBMG::next_price, euro(25));
        article.set(DBMG::next_price_from, march(10));
    });
    EXPECT_EQ(price(sell("TAZ", 1)), 23);
    EXPECT_EQ(price(first), "22,50"_d);
    // The next price applies from its first day on, so a document of the 10th takes 25. Moving it
    // back to the 9th makes the row look for its price again and find 23.
    begin(hotel, 10);
    Row& next = sell("TAZ", 1);
    EXPECT_EQ(price(next), 25);
    ASSERT_EQ(sheet.choose(DBDF::date, march(9)), 0);
    EXPECT_EQ(price(next), 23);
}

// A zero in an agreement or a list means that no price is stated, not that the goods are free, so
// the search goes on to the article's card.
TEST_F(CorrectedHeads, an_agreement_or_a_list_without_a_price_leaves_the_articles)
{
    agree("", "MAC", 0, march(31));
    list(6, "", "TAZ", 0);
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFli, 6); });
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
    EXPECT_EQ(price(sell("MAC", 1)), 190);
    EXPECT_EQ(price(sell("TAZ", 1)), "22,50"_d);
}

// A copy takes the new rate into its head while the row prices stay as they were: 3 x 237,50 + 3 x
// 32,50 = 810. The payment on account isn't carried over. Once it becomes a credit note, it goes
// back to the rate and total of the original.
TEST_F(CorrectedHeads, a_copy_has_the_rate_of_its_day_and_deducts_nothing_again)
{
    const Document advance = confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
    sell("MAC", 3);
    sell("ZUC", 3);
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), 0);
    ASSERT_EQ(sheet.enter(DBDF::down_payment, euro(30)), 0);
    const std::int32_t invoice = sheet.save();
    const Dec total = sheet.fields()[DBDF::total].euro;
    // The table has to change between saving and copying; otherwise the rate of the day and the
    // rate of the invoice would be the same and the two checks below could not tell them apart.
    rate("US", "1,1"_d);
    ASSERT_GE(sheet.card.show(invoice), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet.fields()[DBDF::exchange_rate], "1,1"_d);
    EXPECT_EQ(price(sheet.fields().rows()[1]), "237,50"_d);
    EXPECT_EQ(taxable(), 810);
    EXPECT_EQ(sheet.fields()[DBDF::down_payment].euro, 0);
    // Turning the copy into an NC restores the 1,25 of the invoice it was copied from, so the card
    // must remember its source even after taking the rate of 1,1.
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(sheet.fields()[DBDF::exchange_rate], "1,25"_d) << "it takes back what was invoiced";
    EXPECT_EQ(sheet.fields()[DBDF::total].euro, total);
}

// The delivery day lies before the document's own date, and the copy starts with the field at 0.
TEST_F(CorrectedHeads, a_copy_asks_the_courier_for_no_day_that_has_passed)
{
    begin(hotel);
    sell("MAC", 1);
    ASSERT_EQ(sheet.enter(DBDF::delivered_on, march(2)), 0);
    ASSERT_GE(sheet.card.show(sheet.save()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet.fields()[DBDF::delivered_on], 0);
}

// An advance is deducted from rows with its own VAT code. It was invoiced for ZUC at code 10, so
// an invoice of MAC at code 22 can name it without deducting anything.
TEST_F(CorrectedHeads, an_advance_is_deducted_once_and_where_its_vat_code_is)
{
    const Document advance = confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    // Notes the last warning and answers yes to each, so that check runs to its end and returns 0.
    // The result is the warning, or 0 if none came.
    const auto warned = [&] {
        std::int32_t last = 0;
        EXPECT_EQ(sheet.card.check([&](std::int32_t warning) { return last = warning, true; }), 0);
        return last;
    };
    std::vector<std::int32_t> invoices;
    // The order matters: the MAC invoice is saved first and deducts nothing, so the ZUC invoice
    // after it can still use the advance without a warning.
    for (const auto& [article, warning] : {std::pair {"MAC", warning::advance_not_deducted}, {"ZUC", 0}}) {
        begin(hotel);
        sell(article, 5);
        ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), 0);
        EXPECT_EQ(warned(), warning) << article;
        invoices.push_back(sheet.card.save());
    }
    begin(hotel);
    sell("ZUC", 5);
    // The ZUC invoice has used it up, so a further one is refused when the advance is chosen,
    // before anything is saved.
    EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), refusal::advance_used_up);
    sheet.edit(invoices[0]);
    // The first invoice names the advance already. Adding a row with code 10 makes it deduct as
    // well, which is the second deduction, and it now warns where it had none to make.
    sell("ZUC", 1);
    EXPECT_EQ(warned(), warning::advance_deducted_twice) << "now it is deducted here too";
}

// Three cards choose the advance while it is still free, so the choice can't refuse any of them.
// The clash shows later, at check or at save.
TEST_F(CorrectedHeads, an_advance_that_two_deduct_at_once_is_asked_about)
{
    const Document advance = confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    RowSheet colleague {DBDF::code}, third {DBDF::code};
    sheet.card.start_new();
    for (RowSheet* const card : {&sheet, &colleague, &third}) {
        ASSERT_EQ(card->choose(DBDF::date, march(12)), 0);
        ASSERT_EQ(card->type(DBDF::party, hotel), 0);
        card->enter(card->add(DBRI::article, "ZUC"), DBRI::quantity, rules::RowQuantity(5));
        ASSERT_EQ(card->choose(DBDF::COST::DFN1, advance.number()), 0);
    }
    // This check has to run before the colleague saves. It passes because the advance is still
    // free, which leaves third with a result that is out of date when it comes to save.
    EXPECT_EQ(third.card.check(), 0);
    ASSERT_EQ(colleague.card.check(), 0);
    ASSERT_GT(colleague.card.save(), 0);
    EXPECT_EQ(sheet.card.check(), warning::advance_deducted_twice) << "though both are proposed one number";
    // Save doesn't rely on the check made before it but finds the change and refuses. Another
    // check is then needed, and that one names the reason.
    EXPECT_EQ(third.card.save(), refusal::taken_meanwhile) << "it came between check and save";
    EXPECT_EQ(third.card.check(), warning::advance_deducted_twice);
}

// A note of MAC alone has no row from which the advance could be deducted, yet naming it reserves
// it, so an invoice of ZUC typed afterwards may not take it.
TEST_F(CorrectedHeads, an_advance_that_a_delivery_note_names_waits_for_its_invoice)
{
    const Document advance = confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    sell("MAC", 5);
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), 0);
    // The callback agrees to whatever is asked without recording it; this test rests on the note
    // being saved, not on which warning came.
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    EXPECT_GT(sheet.card.save(), 0);
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    sell("ZUC", 5);
    EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), refusal::advance_used_up)
        << "other notes may bring its VAT code";
}

// Five ZUC are 130 plus 13 of VAT, or 143. The advance of two took 52 plus 5,20, so 143 - 57,20 =
// 85,80 is left to pay, and with another customer the whole 143 returns.
TEST_F(CorrectedHeads, what_one_customer_has_paid_or_owes_stays_his)
{
    const Document advance = confirmed(draft("FT", 10, hotel, {{"ZUC", 2}}));
    begin(hotel);
    sell("ZUC", 5);
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, advance.number()), 0);
    // Something still owed by the hotel is added under AD03; the total of 85,80 shows that it
    // leaves the amount alone. Both its number and its amount have to go with the hotel.
    ASSERT_EQ(sheet.type(DBDF::MORE::AD03, "261"), 0);
    EXPECT_EQ(sheet.fields()[DBDF::total].euro, "85,80"_d);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(sheet.fields()[DBDF::total].euro, 143);
    EXPECT_EQ(sheet.text(DBDF::MORE::AD03), "");
    EXPECT_EQ(sheet.fields()[DBDF::MORE::first_extra].euro, 0);
}

// An agreement can bring its own commission category, K8 at 8 instead of the agent's K5 at 5. It
// can come from the row or from the head, and either has to reach the commission of the rows that
// it covers and no others.
TEST_F(CorrectedHeads, commissions_follow_the_category_of_the_agreement)
{
    change_settings([](auto status) { status.set(SYST::commission_calculation, SYST::of_agents_category); });
    for (const auto& [code, percentage] : {std::pair {"K5", 5}, {"K8", 8}})
        ASSERT_GT(
            store_record(Record<TBCP::Stored>().set(TBCP::PVCD, code).set(TBCP::PVba, percentage), 0), 0);
    ASSERT_GT(
        store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::commission_category, "K5"), 0),
        0);
    agree(hotel, "ZUC", 18, march(31));
    change(DBAC::by_code("GARA"), [](auto& agreement) { agreement.set(DBAC::ACgr, "K8"); });
    // Both customers have the same agent, so when the party changes it is the end of the agreement
    // that brings 8 back to 5, not another agent.
    for (const std::string_view customer : {hotel, town})
        of_customer(customer, [](auto& card) { card.set(DBCF::CFAG, "A1"); });
    begin(hotel);
    Row& agreed = sell("ZUC", 1);
    Row& other = sell("MAC", 1);
    Row& typed = sell("TAZ", 1);
    // 6 fits neither category. It is set on the row itself and not through the sheet, and each
    // later correction has to leave it.
    typed.set(DBRI::fixed_commission, 6);
    const auto commissions = [&] {
        return std::vector<Dec> {
            agreed[DBRI::fixed_commission], other[DBRI::fixed_commission], typed[DBRI::fixed_commission]};
    };
    EXPECT_EQ(commissions(), (std::vector<Dec> {5, 5, 6}));
    // The agreement is typed on one row, so that row alone goes to 8. Typed in the head
    // afterwards, it takes MAC along as well.
    ASSERT_EQ(sheet.enter(agreed, DBRI::agreement, "GARA"), 0);
    EXPECT_EQ(commissions(), (std::vector<Dec> {8, 5, 6}));
    ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
    EXPECT_EQ(commissions(), (std::vector<Dec> {8, 8, 6}));
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(commissions(), (std::vector<Dec> {5, 5, 6}));
}

// A row follows the head's agent as long as its agent is the one the head had. The third row names
// A3 and keeps both the agent and the 3 through each change.
TEST_F(CorrectedHeads, rows_of_a_confirmed_invoice_follow_its_agent_unless_they_have_their_own)
{
    change_settings([](auto status) { status.set(SYST::commission_calculation, SYST::of_agent); });
    for (const auto& [code, percentage] : {std::pair {"A1", 5}, {"A2", 8}, {"A3", 3}})
        ASSERT_GT(
            store_record(Record<DBAG::Stored>().set(DBAG::agent, code).set(DBAG::commission, percentage), 0),
            0);
    // The document's rows count from 0 and those of the sheet from 1, so rows[2] here is rows[3]
    // below.
    Document invoice = draft("FT", 10, hotel, {{"MAC", 1}, {"ZUC", 1}, {"TAZ", 1}});
    invoice.head.set(DBDF::agent, "A1");
    invoice.rows[1].set(DBRI::article, "#");  // a priced description
    for (const std::size_t i : {0, 1, 2})
        invoice.rows[i].set(DBRI::agent, i == 2 ? "A3" : "A1").set(DBRI::fixed_commission, i == 2 ? 3 : 5);
    invoice = confirmed(invoice);
    sheet.edit(invoice.number());
    // Two changes in a row, to A2 and back, show that rows which have followed once still count as
    // following and aren't taken for rows with an agent of their own.
    for (const auto& [agent, percentage] : {std::pair {"A2", 8}, {"A1", 5}}) {
        ASSERT_EQ(sheet.type(DBDF::agent, agent), 0);
        const Rows& rows = sheet.fields().rows();
        for (const int number : {1, 2}) {
            EXPECT_EQ(rows[number][DBRI::agent], agent);
            EXPECT_EQ(rows[number][DBRI::fixed_commission], percentage);
        }
        EXPECT_EQ(rows[3][DBRI::agent], "A3");
        EXPECT_EQ(rows[3][DBRI::fixed_commission], 3);
    }
}

// Charges are worked out from the present payment and type and aren't kept from an earlier state.
// The bar pays 8 on top of 190, twice the receipt charge of 4, until a credit note or another
// payment takes the charge away.
TEST_F(CorrectedHeads, charges_follow_payment_and_type)
{
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    of_customer(bar, [](auto& card) { card.set(DBCF::CFsp, true); });
    change(TBPG::by_code("BB30"), [](auto& terms) { terms.set(TBPG::CPSC, "2"); });
    begin(bar);
    sell("MAC", 1);
    EXPECT_EQ(taxable(), 198);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(taxable(), 190) << "a credit note gives no charge away";
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    ASSERT_EQ(sheet.type(DBDF::payment, "BB30"), 0);
    // BB30 brings the discount 2 from its own card. Since the payment proposed it, the next
    // payment takes it away again.
    EXPECT_EQ(sheet.text(DBDF::discount), "2");
    ASSERT_EQ(sheet.type(DBDF::payment, "RB3060"), 0);
    EXPECT_EQ(sheet.text(DBDF::discount), "");
    EXPECT_EQ(taxable(), 198);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    // Saved as a credit note the document has no charges. The copy must not take that for a
    // decision of the user: as an FT it charges 8 again.
    ASSERT_GT(sheet.save(), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    EXPECT_EQ(taxable(), 198) << "the copy of a credit note is an invoice like any other";
}

// With a duty of 2 an invoice to the bar bears 4, while the credit note for the same goods bears
// none.
TEST_F(CorrectedHeads, a_credit_note_gives_back_no_duty_on_bills_that_nobody_has_made_out)
{
    rules::Settings with_duty = rules::settings();
    with_duty.duty_brackets[0] = {euro(10000), euro(2)};
    const rules::UsedSettings used(with_duty);
    of_customer(bar, [](auto& card) { card.set(DBCF::CFsp, true); });
    EXPECT_EQ(draft("FT", 12, bar, {{"MAC", 1}}).head[DBDF::stamps].euro, 4);
    EXPECT_EQ(draft("NC", 12, bar, {{"MAC", 1}}).head[DBDF::stamps].euro, 0);
}

// A class can name the kit itself. Its parts come to 310, so a price of 260 replaces that, 20
// percent makes 248, an amount of 5 makes 305, and in US 260 x 1,25 makes 325.
TEST_F(StockroomHeads, a_class_prices_a_whole_kit_whatever_its_parts_cost)
{
    const std::tuple<const char*, const char*, const char*, const char*> cases[]
        = {{"260", "", "", "260"}, {"0", "20", "", "248"}, {"0", "=5", "", "305"}, {"260", "", "US", "325"}};
    for (const auto& [price, discount, currency, wanted] : cases) {
        give_class(hotel, "BAR", Dec::typed(price), discount);
        change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
        Document document = draft("FT", 12, hotel, {});
        document.head.set(DBDF::currency, currency);
        DocumentTrade trade(document);
        // The rate has to be in the head before the kit is laid out in rows, since the parts are
        // priced in the document's currency as they are added.
        take_currency(trade.head);
        SLkit2dfrows(trade, 0, *trade.article("BAR"), 1);
        EXPECT_EQ(total_document(document), 0);
        EXPECT_EQ(document.head[DBDF::taxable].euro, Dec::typed(wanted)) << price << discount << currency;
        // The class card goes at the end of each case, so that the next case's card is the one
        // found for the hotel.
        ASSERT_GE(ZRTDeleteArc(DBCS::code, find_record(DBCS::by_partner(hotel)).id), 0);
    }
}

// Once a note is marked as moved elsewhere, its goods are closed. Typing an article and taking out
// a row are both refused, and stock stays as it was.
TEST_F(CorrectedHeads, goods_that_another_document_has_moved_are_neither_added_nor_changed)
{
    Document note = saved(draft("DT", 10, hotel, {{"MAC", 2}}));
    const Dec before = on_hand("TAZ");
    // The mark is put on the stored note directly, after saving, so the sheet finds it already
    // there when it opens the card.
    note.head.set(DBDF::moved_elsewhere).set(DBDF::invoice_number, 7);
    ASSERT_GT(put_card(note), 0);
    sheet.edit(note.number());
    Row& more = sheet.fields().rows().add();
    EXPECT_EQ(sheet.enter(more, DBRI::article, "TAZ"), refusal::goods_moved_before);
    forms::RowSource& table = sheet.fields().rows();
    EXPECT_EQ(table.take_out(1), refusal::goods_moved_before);
    EXPECT_EQ(on_hand("TAZ"), before);
}

// After storing and reading, the rows must still be known as one kit of two: 190 + 2 x 260 = 710
// for the hotel, and 190 + 2 x 310 = 810 for the bar, which has no class for it.
TEST_F(StockroomHeads, a_kit_follows_another_customer_also_when_it_was_stored)
{
    give_class(hotel, "BAR", 260);
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    Document document = draft("FT", 12, hotel, {{"MAC", 1}});
    DocumentTrade trade(document);
    SLkit2dfrows(trade, 1, *trade.article("BAR"), 2);
    document = saved(document);
    EXPECT_EQ(document.head[DBDF::taxable].euro, 710);
    sheet.edit(document.number());
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(taxable(), 810);
}

// The class, the agreement and the customer's card all change between saving and reopening, so the
// stored 170 and 19 match nothing the hotel would get today. They still have to count as proposed
// and follow the town, so comparing them with present terms would not do.
TEST_F(CorrectedHeads, what_older_cards_had_proposed_follows_too)
{
    for (const std::string_view agent : {"A1", "A2"})
        ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, agent), 0), 0);
    give_class(hotel, "MAC", 170);
    agree(hotel, "ZUC", 19, march(31));
    of_customer(hotel, [](auto& card) {
        card.set(DBCF::CFai, "N3.5").set(DBCF::CFAG, "A1").set(DBCF::CFve, "02").set(DBCF::CFpg, "BB30");
    });
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
    sell("MAC", 1);
    sell("ZUC", 1);
    ASSERT_EQ(sheet.enter(sell("TAZ", 1), DBRI::price, euro(21)), 0);
    const std::int32_t number = sheet.save();

    ASSERT_GE(update_clasco("MAC", euro(165), hotel), 0);
    change(DBRQ::by_article("ZUC", find_record(DBAC::by_code("GARA"))[any_card::number]),
        [](auto& agreed) { agreed.set(DBRQ::sale_price, euro(18)); });
    of_customer(hotel, [](auto& card) {
        card.set(DBCF::CFai, "").set(DBCF::CFAG, "A2").set(DBCF::CFve, "").set(DBCF::CFpg, "BB");
    });
    sheet.edit(number);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    const Rows& rows = sheet.fields().rows();
    EXPECT_EQ(price(rows[1]), 190);
    EXPECT_EQ(price(rows[2]), 26);
    EXPECT_EQ(price(rows[3]), 21) << "it was typed";
    // The joined codes read 22 for MAC and 10 for ZUC, and the row's agent adds nothing because
    // the town has none.
    EXPECT_EQ(rows[1][DBRI::vat_code] + rows[2][DBRI::vat_code] + rows[1][DBRI::agent], "2210");
    EXPECT_EQ(sheet.text(DBDF::agent) + sheet.text(DBDF::carrier), "");
    EXPECT_EQ(sheet.text(DBDF::payment), find_record(DBCF::by_code(town))[DBCF::CFpg]);
}

// Rows with "#" have no article card to take a VAT code from. Once priced they get the default 22
// or the customer's exemption. A typed 10 stays, and a row of text without a price has no code at
// all.
TEST_F(CorrectedHeads, what_has_a_price_and_no_article_is_taxed_as_new_articles_are)
{
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFai, "N3.5"); });
    begin(bar);
    Row &call = sheet.add(DBRI::article, "#"), &advance = sheet.add(DBRI::article, "#"),
        &text = sheet.add(DBRI::article, "#");
    for (Row* row : {&call, &advance}) {
        ASSERT_EQ(sheet.enter(*row, DBRI::quantity, rules::RowQuantity(1)), 0);
        ASSERT_EQ(sheet.enter(*row, DBRI::price, euro(30)), 0);
    }
    ASSERT_EQ(sheet.enter(advance, DBRI::vat_code, "10"), 0);
    const auto codes = [&] { return call[DBRI::vat_code] + advance[DBRI::vat_code] + text[DBRI::vat_code]; };
    EXPECT_EQ(codes(), "2210");
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    // N3.5 for the first row and the typed 10 for the second, run together.
    EXPECT_EQ(codes(), "N3.510");
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(codes(), "2210");
}

// Typing the same party again reads his card afresh: the exemption given in the meantime replaces
// the 22, while the typed price of 30 stays.
TEST_F(CorrectedHeads, a_quote_of_work_that_is_not_on_file_takes_the_exemption_that_its_reader_has_by_now)
{
    RowSheet quote(DBOF::code);
    ASSERT_EQ(quote.type(DBOF::party, hotel), 0);
    Row& work = quote.add(DBRY::article, "LAVORO");
    ASSERT_EQ(quote.enter(work, DBRY::price, euro(30)), 0);
    EXPECT_EQ(work[DBRY::vat_code], "22");
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFai, "N3.5"); });
    ASSERT_EQ(quote.type(DBOF::party, hotel), 0);
    EXPECT_EQ(work[DBRY::vat_code] + ' ' + work[DBRY::price].euro.text(), "N3.5 30");
}

// Declining for another customer turns the kept prices into agreed ones. The 170 came from the
// hotel's class but counts as typed from then on, so it stays with the bar although this time the
// answer is yes.
TEST_F(CorrectedHeads, who_leaves_the_prices_has_agreed_to_them)
{
    give_class(hotel, "MAC", 170);
    begin(hotel);
    Row& row = sell("MAC", 1);
    recalculates = false;
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    recalculates = true;
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(price(row), 170);
}

// Declining after a change of date doesn't bind the price in that way. With the next customer it
// is sought again, and the hotel's 170 replaces the 190.
TEST_F(CorrectedHeads, who_leaves_the_prices_of_another_day_is_asked_again_for_another_customer)
{
    give_class(hotel, "MAC", 170);
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::next_price, euro(210)).set(DBMG::next_price_from, march(20));
    });
    begin(bar);
    Row& row = sell("MAC", 1);
    recalculates = false;
    ASSERT_EQ(sheet.choose(DBDF::date, march(20)), 0);
    ASSERT_EQ(price(row), 190);
    recalculates = true;
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(price(row), 170);
}

// With this option the typed 155 also becomes the class's price, so the row no longer differs from
// what the class proposes. It has to stay typed all the same, or the town would get the usual
// price.
TEST_F(CorrectedHeads, a_typed_price_stays_also_where_it_becomes_the_classs)
{
    turn(program_option::price_updates_class, true);
    give_class(hotel, "MAC", 170);
    begin(hotel);
    Row& row = sell("MAC", 1);
    ASSERT_EQ(sheet.enter(row, DBRI::price, euro(155)), 0);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(price(row), 155);
    turn(program_option::price_updates_class, false);
}

// The class learns from typed prices, but not from these: an offer, a zero, a negative quantity, a
// credit note and a note whose causal is OMAG. After each, a fresh MAC still costs the hotel 170.
TEST_F(CorrectedHeads, a_price_that_nobody_pays_stays_out_of_the_class)
{
    turn(program_option::price_updates_class, true);
    give_class(hotel, "MAC", 170);
    RowSheet quote(DBOF::code);
    ASSERT_EQ(quote.type(DBOF::party, hotel), 0);
    ASSERT_EQ(quote.enter(quote.add(DBRY::article, "MAC"), DBRY::price, euro(155)), 0);
    begin(hotel);
    EXPECT_EQ(price(sell("MAC", 1)), 170) << "it was only offered";
    ASSERT_EQ(sheet.enter(sell("MAC", 1), DBRI::price, euro(0)), 0);
    EXPECT_EQ(price(sell("MAC", 1)), 170) << "one was a gift";
    ASSERT_EQ(sheet.enter(sell("MAC", -1), DBRI::price, euro(20)), 0);
    EXPECT_EQ(price(sell("MAC", 1)), 170) << "a damaged one came back";
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    ASSERT_EQ(sheet.enter(sell("MAC", 1), DBRI::price, euro(20)), 0);
    begin(hotel);
    EXPECT_EQ(price(sell("MAC", 1)), 170) << "a part of the price was credited";
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    ASSERT_EQ(sheet.type(DBDF::causal, "OMAG"), 0);
    ASSERT_EQ(sheet.enter(sell("MAC", 1), DBRI::price, euro(90)), 0);
    begin(hotel);
    EXPECT_EQ(price(sell("MAC", 1)), 170) << "a gift had only its value";
    turn(program_option::price_updates_class, false);
}

// The row was sold by a box of 12, and the card has since gone over to 10. The typed 270 has to be
// divided by the row's own 12, which gives the class 22,5 a piece; the present 10 would give 27.
TEST_F(CorrectedHeads, the_price_of_a_former_box_is_kept_for_its_own_pieces)
{
    const auto pack = [&](int pieces) {
        change(DBMG::by_code("TAZ"),
            [&](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, pieces); });
    };
    pack(12);
    give_class(hotel, "TAZ", 20);
    begin(hotel);
    Row& row = sell("TAZ", 1);
    ASSERT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    const std::int32_t draft = sheet.save();
    pack(10);
    sheet.edit(draft);
    // The option is on just for this one entry, so saving and the later sale can't be what changes
    // the class from 20.
    turn(program_option::price_updates_class, true);
    ASSERT_EQ(sheet.enter(sheet.fields().rows()[1], DBRI::price, euro(270)), 0);
    turn(program_option::price_updates_class, false);
    sheet.save();
    begin(hotel);
    EXPECT_EQ(price(sell("TAZ", 1)), "22,5"_d);
}

// The typed 16 is in GB at 0,8, which is 20 in euro, and at 0,95 it makes 19. The currency was
// changed to CH without a rate and the card then stored, so what the rows are really in has to be
// stored with them.
TEST_F(CorrectedHeads, rows_saved_before_the_rate_is_known_are_converted_from_their_own_currency)
{
    rate("GB", "0,8"_d);
    rate("CH", 0);
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    ASSERT_EQ(sheet.type(DBDF::currency, "GB"), 0);
    ASSERT_EQ(sheet.enter(sell("ZUC", 1), DBRI::price, euro(16)), 0);
    ASSERT_EQ(sheet.type(DBDF::currency, "CH"), 0);
    sheet.edit(sheet.save());
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "0,95"_d), 0);
    EXPECT_EQ(price(sheet.fields().rows()[1]), 19);
}

// Works on one row's terms without the sheet. The last argument of agreement_given is the
// agreement the row had before: empty when GARA is given, GARA when it is taken away.
TEST_F(CorrectedHeads, an_agreement_of_a_row_gives_its_terms_and_takes_them_along)
{
    agree(hotel, "ZUC", 18, march(31));
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::discount, "10"); });
    begin(hotel);
    for (const bool has_typed_price : {false, true}) {
        // The row's values come from the sheet but are treated as part of another document, whose
        // head brings the hotel and the date that the agreement is judged by.
        const TradeRow row(document_fields.row, sell("ZUC", 1).values.data);
        Document document = new_document("FT", march(12));
        document.head.set(DBDF::party, hotel);
        DocumentTrade trade(document);
        row.set(&OfRow::agreement, "GARA");
        agreement_given(trade, row, "");
        EXPECT_EQ(row[&OfRow::price].euro, 18);
        // The agreement's terms replace the article's as a whole, so its 10 percent isn't taken
        // off the agreed 18 as well.
        EXPECT_EQ(row[&OfRow::discount], "");
        if (has_typed_price) {
            row.set(&OfRow::price, euro(17));
            // Setting the value alone would leave 17 looking like the agreement's price. The note
            // is what keeps it when the agreement goes; without it the row returns to 26.
            note_typed(row, row_term::price);
        }
        row.set(&OfRow::agreement, "");
        agreement_given(trade, row, "GARA");
        EXPECT_EQ(row[&OfRow::price].euro, has_typed_price ? 17 : 26);
        EXPECT_EQ(row[&OfRow::discount], "10");
    }
}

// The same goods at the same 235, one MAC and two TAZ, are entered once as the kit SET and once by
// hand. The hotel's class price of 200 applies to the first alone, so the rows have to carry
// whether they came from a kit.
TEST_F(CorrectedHeads, articles_typed_one_by_one_are_no_kit)
{
    WholeCard<DBMG::Stored, DBMX::Stored> kit;
    kit.head.set(DBMG::MGCD, "SET").set(DBMG::kind, DBMG::kit);
    kit.rows.emplace_back().set(DBMX::article, "MAC").set(DBMX::quantity, 1).set(DBMX::price, euro(-1));
    kit.rows.emplace_back().set(DBMX::article, "TAZ").set(DBMX::quantity, 2).set(DBMX::price, euro(-1));
    ASSERT_GT(add_card(kit), 0);
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    give_class(hotel, "SET", 200);
    for (const bool as_kit : {false, true}) {
        begin(bar);
        if (as_kit) {
            ASSERT_EQ(sheet.enter(sheet.fields().rows().add(), DBRI::article, "SET"), 0);
        } else {
            sell("MAC", 1);
            sell("TAZ", 2);
        }
        EXPECT_EQ(taxable(), 235);
        // Saving and reopening makes the card tell the two apart from what is stored, not from
        // what it remembers of the typing.
        sheet.edit(sheet.save());
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        EXPECT_EQ(taxable(), as_kit ? 200 : 235);
    }
}

// With fixed prices the kit isn't priced as one, and each part looks to its own line of the class.
// The hotel is sold the kit first to have an amount to compare with, and going from bar to hotel
// has to arrive at the same one.
TEST_F(StockroomHeads, the_parts_of_a_kit_with_fixed_prices_follow_the_class_of_each)
{
    change_settings([](auto status) { status.set(SYST::fixed_kit_prices, SYST::kit_keeps_prices); });
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, hotel);
    terms.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "40");
    terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLsc, "40");
    ASSERT_GT(add_card(terms), 0);
    const auto sell_kit = [&](std::string_view customer) {
        begin(customer);
        EXPECT_EQ(sheet.enter(sheet.fields().rows().add(), DBRI::article, "BAR"), 0);
        return taxable();
    };
    const Dec of_class = sell_kit(hotel);
    EXPECT_NE(sell_kit(bar), of_class);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(taxable(), of_class);
}

// Terms typed on a quote that names no customer hold when one is entered later. The loop never
// saves, so its second round opens the same stored quote, again without a party.
TEST_F(CorrectedHeads, what_was_agreed_with_a_quotes_reader_stays_when_he_becomes_a_customer)
{
    RowSheet quote(DBOF::code);
    ASSERT_EQ(quote.type(DBOF::discount, "7"), 0);
    ASSERT_EQ(quote.type(DBOF::payment, "RB3060"), 0);
    Row& row = quote.add(DBRY::article, "MAC");
    ASSERT_EQ(quote.enter(row, DBRY::quantity, rules::RowQuantity(3)), 0);
    ASSERT_EQ(quote.enter(row, DBRY::price, euro(150)), 0);
    const std::int32_t number = quote.save();
    for (const bool is_of_older_version : {false, true}) {
        // Without the marks for typed terms the card can't look up what was typed, yet discount
        // and payment have to stay: no customer could have proposed them.
        if (is_of_older_version)
            change(DBOF::by_internal_number(number), [](auto& head) { head.set(DBOF::typed_terms, 0u); });
        quote.edit(number);
        ASSERT_EQ(quote.type(DBOF::party, town), 0);
        EXPECT_EQ(quote.text(DBOF::discount) + " " + quote.text(DBOF::payment), "7 RB3060");
        EXPECT_EQ(quote.fields()[DBOF::name], "Comune di Valfonda");
    }

    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::payment, "BB30"), 0);
    // Between the hotel and the bar the party is empty for a moment. The typed payment has to
    // survive both steps.
    ASSERT_EQ(sheet.type(DBDF::party, ""), 0);
    ASSERT_EQ(sheet.type(DBDF::party, bar), 0);
    EXPECT_EQ(sheet.text(DBDF::payment), "BB30") << "also when the wrong one was emptied first";
    EXPECT_EQ(sheet.text(DBDF::bank), "B00002");
}

// Credit notes have to give back the amounts of the invoice although the rate of code 22 and the
// treatment of charges have changed since. The second invoice lacks the marks and the expenses'
// VAT terms, so its old treatment has to be worked out from its amounts.
TEST_F(CorrectedHeads, a_credit_note_takes_back_to_the_cent_whatever_the_rates_are_by_now)
{
    std::vector<Document> invoices;
    for (const bool is_of_earlier_version : {false, true}) {
        Document invoice = draft("FT", 10, town, {{"MAC", 1}, {"ZUC", 1}});
        invoice.head.set(DBDF::transport, euro(15));
        invoice = confirmed(invoice);
        if (is_of_earlier_version)
            change(DBDF::by_internal_number(invoice.number()), [](auto& head) {
                head.set(DBDF::kept, 0).set(DBDF::payment_kind, 0);
                head.set(DBDF::expenses_vat_code, "").set(DBDF::expenses_vat_rate, {});
            });
        invoices.push_back(invoice);
    }
    // Charges now go at their own code 4. This and the change of 22 to 23 percent come after both
    // invoices are confirmed, so a calculation by present settings gives other totals.
    change_settings([](auto status) {
        status.set(SYST::charges_at_own_rate).set(SYST::proposed_vat_rate, "4");
        status.set(SYST::charges_at_largest_taxable, false).set(SYST::charges_at_highest_rate, false);
    });
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::AIal, 23); });
    const auto total = [&] { return sheet.fields()[DBDF::total].euro; };
    for (Document& invoice : invoices) {
        ASSERT_GE(read_card(invoice.number(), invoice), 0);
        rules::Totals totals;
        ASSERT_GE(totals_of(invoice, totals), 0);
        EXPECT_EQ(totals.vat.euro, invoice.head[DBDF::vat].euro) << "on its reprint, and in its file";
        ASSERT_GE(sheet.card.show(invoice.number()), 0);
        sheet.card.start_copy();
        EXPECT_NE(total(), invoice.head[DBDF::total].euro) << "a new invoice has the rates of its day";
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        EXPECT_EQ(total(), invoice.head[DBDF::total].euro);
        ASSERT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        // Saving, reopening, a change of remarks and one more save each give the card an occasion
        // to recalculate. The confirmed note has to agree with the invoice after all of them.
        sheet.edit(sheet.save());
        ASSERT_EQ(sheet.type(DBDF::remarks, "Resa"), 0);
        Document note;
        ASSERT_GE(read_card(sheet.save(), note), 0);
        ASSERT_EQ(confirm(note), newly_confirmed);
        for (const auto& amount : {DBDF::taxable, DBDF::vat, DBDF::total})
            EXPECT_EQ(note.head[amount].euro, invoice.head[amount].euro);
    }
    const auto entered = all(DBRN::by_entry(3));
    const auto row = std::ranges::find(entered, "22", [](const auto& one) { return one[DBRN::vat_code]; });
    ASSERT_NE(row, entered.end());
    EXPECT_EQ(vat_terms(*row).rate, 22) << "the register says at which rate";
}

// The VAT is 190 at 22, 26 at 10 and 17,30 at 4 percent: 41,80 + 2,60 + 0,69 = 45,09. With both
// rates raised and the expenses' terms erased, the old 4 has to be found again; 5 percent would
// give 0,87 for the expenses.
TEST_F(CorrectedHeads, an_old_invoice_keeps_the_vat_of_its_expenses_when_their_own_code_has_changed)
{
    change_settings([](auto status) {
        status.set(SYST::charges_at_own_rate).set(SYST::proposed_vat_rate, "4");
        status.set(SYST::charges_at_largest_taxable, false).set(SYST::charges_at_highest_rate, false);
    });
    Document invoice = draft("FT", 10, town, {{"MAC", 1}, {"ZUC", 1}});
    invoice.head.set(DBDF::transport, euro("17,3"_d));
    invoice = confirmed(invoice);
    EXPECT_EQ(invoice.head[DBDF::vat].euro, "45,09"_d);
    change(DBDF::by_internal_number(invoice.number()), [](auto& head) {  // as an earlier version left it
        head.set(DBDF::kept, 0).set(DBDF::payment_kind, 0);
        head.set(DBDF::expenses_vat_code, "").set(DBDF::expenses_vat_rate, {});
    });
    for (const auto& [code, rate] : {std::pair("4", 5), std::pair("22", 23)})
        change(TBAI::by_code(code), [&](auto& vat) { vat.set(TBAI::AIal, rate); });
    ASSERT_GE(read_card(invoice.number(), invoice), 0);
    rules::Totals totals;
    ASSERT_GE(totals_of(invoice, totals), 0);
    EXPECT_EQ(totals.vat.euro, "45,09"_d);
    EXPECT_EQ(totals.summary.lines.back().vat_code.rate, 4);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    const Rows& summary = sheet.fields().rows_of(DBDF::FM03::RIAI);
    EXPECT_EQ(summary[summary.count()][DBDF::FM03::RIIV].euro, "0,69"_d) << "on its card too";
}

// Both rows cost 150, one by the offer and one because it was typed. When the offer no longer
// covers the date, just the first goes to 190, so 2 x 190 + 150 = 530.
TEST_F(CorrectedHeads, the_price_of_an_offer_ends_with_it)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::sale_offer, euro(150)).set(DBMG::sale_offer_from, march(1));
        article.set(DBMG::sale_offer_to, today());
    });
    begin(hotel);
    Row& row = sell("MAC", 2);
    Row& typed = sell("MAC", 1);
    ASSERT_EQ(sheet.enter(typed, DBRI::price, euro(150)), 0);
    ASSERT_EQ(price(row), 150);
    // The last day is included: the document of the 12th is still saved at the offer's price,
    // while the one moved to the 13th loses it.
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::sale_offer_to, march(12)); });
    const std::int32_t saved = sheet.save();
    ASSERT_GE(sheet.card.show(saved), 0);
    sheet.card.start_copy();
    // Check corrects the price and refuses in the same call, so that the new amount can be seen
    // first; the next call passes.
    EXPECT_EQ(sheet.card.check(), refusal::offer_has_ended);
    EXPECT_EQ(taxable(), 2 * 190 + 150);
    EXPECT_EQ(sheet.card.check(), 0);
    sheet.edit(saved);
    ASSERT_EQ(sheet.choose(DBDF::date, march(13)), 0);
    EXPECT_EQ(taxable(), 2 * 190 + 150);
    EXPECT_EQ(sheet.card.check(), 0);
}

// On the 20th both the offer and the agreement have ended, and a sale would be refused or priced
// anew. A credit note gives back what was invoiced, 150 + 19, also after being saved and reopened.
TEST_F(CorrectedHeads, a_credit_note_takes_back_at_terms_that_have_ended_since)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::sale_offer, euro(150)).set(DBMG::sale_offer_from, march(1));
        article.set(DBMG::sale_offer_to, today());
    });
    agree(hotel, "ZUC", 19, march(12));
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
    sell("ZUC", 1);
    sell("MAC", 1);
    ASSERT_EQ(taxable(), 150 + 19);
    Document invoice;
    ASSERT_GE(read_card(sheet.save(), invoice), 0);
    ASSERT_EQ(confirm(invoice), newly_confirmed);

    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::sale_offer_to, march(12)); });
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    ASSERT_EQ(sheet.choose(DBDF::date, march(20)), 0);
    sheet.edit(sheet.save());
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(taxable(), 150 + 19);
}

// The hotel bought MAC twice, and the credit note takes the 10+3 of the second row even when the
// unit is a box. As an invoice the row is a new sale and that discount has to go.
TEST_F(CorrectedHeads, a_credit_note_by_the_box_that_becomes_a_sale_leaves_the_discount_it_took_back)
{
    change(DBMG::by_code("MAC"),
        [](auto& article) { article.set(DBMG::second_unit, "CT").set(DBMG::conversion, 12); });
    begin(hotel);
    sell("MAC", 1);
    ASSERT_EQ(sheet.enter(sell("MAC", 1), DBRI::discount, "10+3"), 0);
    sheet.save();
    begin(hotel);
    ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
    Row& row = sell("MAC", 1);
    ASSERT_EQ(sheet.enter(row, DBRI::unit, "CT"), 0);
    EXPECT_EQ(row[DBRI::discount], "10+3");
    ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
    EXPECT_EQ(row[DBRI::discount], "");
}

// The agreement ends on the 16th. Whether the note starts within it or after it, GARA is accepted
// for an NC and gives 19 on the 20th.
TEST_F(CorrectedHeads, a_credit_note_names_an_ended_agreement_whichever_is_typed_first)
{
    agree(hotel, "ZUC", 19, march(16));
    for (const int first_day : {12, 20}) {
        begin(hotel, first_day);
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        EXPECT_EQ(sheet.type(DBDF::agreement, "GARA"), 0);
        ASSERT_EQ(sheet.choose(DBDF::date, march(20)), 0);
        EXPECT_EQ(price(sell("ZUC", 1)), 19) << first_day;
        EXPECT_EQ(sheet.card.check(), 0);
    }
    // Goes on with the note of the last round. As an FT it loses the agreed price, and going back
    // to NC brings 19 again without the agreement being typed a second time.
    EXPECT_EQ(sheet.type(DBDF::type, "FT"), 0);
    EXPECT_EQ(price(sheet.fields().rows()[1]), 26) << "it has ended for what is sold now";
    EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    EXPECT_EQ(price(sheet.fields().rows()[1]), 19);
}

// Five boxes of 12 are 60 pieces and pass the minimum of 24. Changing the unit leaves the 5, which
// would then be five pieces, so the quantity is raised to 24.
TEST_F(CorrectedHeads, the_least_quantity_counts_in_another_unit_too)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12).set(DBMG::minimum_sale, 24);
    });
    begin(hotel);
    Row& row = sheet.add(DBRI::article, "MAC");
    ASSERT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    ASSERT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(5)), 0);
    ASSERT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    EXPECT_EQ(row[DBRI::quantity].typed(), 24);
}

// Two units of three stand for six pieces of TAZ. The row has to be matched to the kit by pieces
// and not by the typed 2, or the class price of 260 would not be found for the whole.
TEST_F(StockroomHeads, a_part_in_another_unit_belongs_to_its_kit_still)
{
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 3); });
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    give_class(hotel, "BAR", 260);
    begin(bar);
    ASSERT_EQ(sheet.enter(sheet.fields().rows().add(), DBRI::article, "BAR"), 0);
    for (Row& row : sheet.fields().rows())
        if (row[DBRI::article] == "TAZ") {
            ASSERT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
            ASSERT_EQ(sheet.enter(row, DBRI::quantity, rules::RowQuantity(2)), 0);
        }
    sheet.edit(sheet.save());
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    EXPECT_EQ(taxable(), 260);
}

// Each row keeps the pieces of its box: 22,50 x 12 = 270 and 3 x 12 = 36 pieces, although the card
// now says 10, which would make 225 and 30.
TEST_F(CorrectedHeads, a_box_costs_what_it_held_when_it_was_sold)
{
    const auto boxes_of = [](int pieces) {
        change(DBMG::by_code("TAZ"),
            [&](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, pieces); });
    };
    boxes_of(12);
    begin(hotel);
    Row& typed = sheet.add(DBRI::article, "TAZ");
    ASSERT_EQ(sheet.enter(typed, DBRI::unit, "SC"), 0);
    ASSERT_EQ(sheet.enter(typed, DBRI::quantity, rules::RowQuantity(3)), 0);
    const std::int32_t number = sheet.save();
    boxes_of(10);
    sheet.edit(number);
    // Clears what was asked up to here, so that an empty list below proves that this change of
    // party raised no question.
    desk.said.clear();
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    Row& row = sheet.fields().rows()[1];
    EXPECT_EQ(price(row), 270);
    EXPECT_TRUE(desk.said.empty()) << "both customers have the same terms";
    // Goes to another unit and back. On the return the row has to find its former 12 pieces again
    // and not take the 10 from the card.
    for (const char* unit : {"CF", "SC"})
        ASSERT_EQ(sheet.enter(row, DBRI::unit, unit), 0);
    EXPECT_EQ(price(row), 270) << "the unit was a slip";
    EXPECT_EQ(row[DBRI::fiscal_quantity], 36);
}

// Choosing a list by hand reprices rows already typed, though the hotel's card doesn't name it.
TEST_F(CorrectedHeads, another_price_list_gives_its_prices)
{
    list(4, "", "TAZ", 21);
    begin(hotel);
    Row& row = sell("TAZ", 1);
    ASSERT_EQ(sheet.choose(DBDF::price_list, 4), 0);
    EXPECT_EQ(price(row), 21);
}

// The destination's name goes along with the customer's when both were the same, whether the name
// is typed on a confirmed invoice, taken from the card at confirmation, or brought into a deferred
// invoice.
TEST_F(CorrectedHeads, a_corrected_name_is_that_of_the_destination_too)
{
    const auto names
        = [](DocumentHead head) { return head[DBDF::name] + "/" + head[DBDF::destination_name]; };
    Document invoice = confirmed(draft("FT", 10, hotel, {{"MAC", 1}}));
    sheet.edit(invoice.number());
    ASSERT_EQ(sheet.type(DBDF::name, "Gabbiano Snc"), 0);
    ASSERT_GE(read_card(sheet.save(), invoice), 0);
    EXPECT_EQ(names(invoice.head), "Gabbiano Snc/Gabbiano Snc");

    const Document note = confirmed(draft("DT", 10, hotel, {{"MAC", 1}}));
    Document open = saved(draft("DT", 11, hotel, {{"MAC", 1}}));
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFDE, "Gabbiano Srl"); });
    ASSERT_EQ(confirm(open), newly_confirmed);
    EXPECT_EQ(names(open.head), "Gabbiano Srl/Gabbiano Srl");
    std::vector<DeferredInvoice> invoices;
    // The note was confirmed before the card was renamed, so the new name on the invoice has to
    // come from the customer's card and not from the note.
    ASSERT_EQ(group_notes({note}, find_record(TBTD::by_code("FT")), 2, march(31), invoices), 0);
    EXPECT_EQ(names(invoices.at(0).invoice.head), "Gabbiano Srl/Gabbiano Srl");
}

// The table has no rate for US, so the order's own 1,25 is the one to go by. An amount of 10 from
// it becomes 10 / 1,25 = 8 in a euro document.
TEST_F(CorrectedHeads, an_orders_own_rate_stays_where_the_currency_has_none)
{
    rate("US", 0);
    change(DBOR::by_number(1),
        [](auto& order) { order.set(DBOR::currency, "US").set(DBOR::exchange_rate, "1,25"_d); });
    const auto order = find_record(DBOR::by_number(1));
    Document note = new_document("DT", march(12));
    DocumentTrade trade(note);
    EXPECT_EQ(amount_in_document(euro(10), order, trade.head).euro, 8);
    auto own_rate_lacks = order;
    own_rate_lacks.set(DBOR::exchange_rate, {});
    // Refused before a single row is added, so the caller gets no half-filled note.
    EXPECT_EQ(dbro2fmdf(trade, own_rate_lacks), refusal::currency_without_rate);
    EXPECT_TRUE(note.rows.empty());
    // Takes the order's head, with currency and rate, into the note. After it the rows are in the
    // note's own currency and can be added.
    dbor2fmdf(order, note.head);
    ASSERT_EQ(dbro2fmdf(trade, order), 0);
    EXPECT_EQ(note.head[DBDF::exchange_rate], "1,25"_d);
    Document without_rate = note;
    without_rate.head.set(DBDF::exchange_rate, {});
    without_rate = saved(without_rate);
    EXPECT_EQ(confirm(without_rate), refusal::exchange_rate_missing);

    sheet.edit(saved(note).number());
    sheet.card.start_copy();
    // A copy usually takes the table's rate, but a 0 there is no rate, so the document's own is
    // kept.
    EXPECT_EQ(sheet.fields()[DBDF::exchange_rate], "1,25"_d);
}

// A listed price that can't be converted is refused at the step that would need it: at the choice
// of the list if MAC is already on a row, or else when MAC is typed. The refused choice leaves the
// 190.
TEST_F(CorrectedHeads, a_list_in_a_currency_without_a_rate_gives_no_price_and_says_so)
{
    rate("US", 0);
    list(7, "US", "MAC", 250);
    begin(hotel);
    const Row& before = sell("MAC", 1);
    EXPECT_EQ(sheet.choose(DBDF::price_list, 7), refusal::currency_without_rate);
    EXPECT_EQ(price(before), 190);
    begin(hotel);
    Row& row = sell("TAZ", 1);  // it isn't in the list
    ASSERT_EQ(sheet.choose(DBDF::price_list, 7), 0);
    EXPECT_EQ(sheet.enter(row, DBRI::article, "MAC"), refusal::currency_without_rate);
    rate("US", "1,25"_d);
    EXPECT_EQ(sheet.enter(row, DBRI::article, "MAC"), 0);
    // With the rate known, the list's 250 in US comes to 250 / 1,25 = 200 in the euro document.
    EXPECT_EQ(price(row), 200);
}

// The invoice goes from home currency to US without a rate and back. VAT codes change at once,
// while prices wait for the rate: the list then gives 250 as it stands and the typed 24 becomes
// 30. On return, both have to be exactly what they were.
TEST_F(CorrectedHeads, an_invoice_given_to_a_customer_abroad_and_back_has_the_vat_and_the_prices_of_each)
{
    rate("US", 0);
    list(7, "US", "MAC", 250);
    of_customer(hotel, [](auto& card) {
        card.set(DBCF::CFli, 7).set(DBCF::CFva, "US").set(DBCF::CFai, "N3.1").set(DBCF::CFsc, "");
    });
    begin(town);
    Row& listed = sell("MAC", 1);
    Row& other = sell("TAZ", 1);
    Row& typed = sell("ZUC", 1);
    ASSERT_EQ(sheet.enter(typed, DBRI::price, euro(24)), 0);
    const Dec at_home = price(listed);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    for (const Row* row : {&listed, &other, &typed})
        EXPECT_EQ((*row)[DBRI::vat_code], "N3.1") << "without waiting for the rate";
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "1,25"_d), 0);
    EXPECT_EQ(price(listed), 250);
    EXPECT_EQ(price(typed), 30);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    EXPECT_EQ(price(listed), at_home);
    EXPECT_EQ(price(typed), 24);
    EXPECT_EQ(listed[DBRI::vat_code], "22");

    // The same wait through a save: the stored card has to know that its prices aren't converted
    // yet and that the list has one for MAC.
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    sheet.edit(sheet.save());
    ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "1,25"_d), 0);
    EXPECT_EQ(price(sheet.fields().rows()[1]), 250) << "the rate came another day";
}

// Runs the round trip on orders and quotes by passing each one's field codes, so one lambda covers
// both.
TEST_F(CorrectedHeads, so_have_orders_and_quotes)
{
    rate("US", 0);
    list(7, "US", "MAC", 250);
    of_customer(
        hotel, [](auto& card) { card.set(DBCF::CFli, 7).set(DBCF::CFva, "US").set(DBCF::CFai, "N3.1"); });
    const auto check = [](RowSheet& other, const auto& party, const auto& rate, const auto& article,
                           const auto& vat, const auto& price) {
        ASSERT_EQ(other.type(party, town), 0);
        Row& row = other.add(article, "MAC");
        const Dec at_home = row[price].euro;
        ASSERT_EQ(other.type(party, hotel), 0);
        EXPECT_EQ(row[vat], "N3.1");
        ASSERT_EQ(other.enter(rate, "1,25"_d), 0);
        EXPECT_EQ(row[price].euro, 250);
        ASSERT_EQ(other.type(party, town), 0);
        EXPECT_EQ(row[vat] + ' ' + row[price].euro.text(), "22 " + at_home.text());
    };
    RowSheet order(DBOR::code), quote(DBOF::code);
    check(order, DBOR::party, DBOR::exchange_rate, DBRO::article, DBRO::vat_code, DBRO::price);
    check(quote, DBOF::party, DBOF::exchange_rate, DBRY::article, DBRY::vat_code, DBRY::price);
}

// The payment typed is the very one that the hotel's card proposes. It still has to count as
// typed: comparing it with the card would take it for a proposal and replace it with the town's.
TEST_F(CorrectedHeads, a_payment_typed_on_a_draft_made_by_a_program_stays_with_another_customer)
{
    const std::string usual = find_record(DBCF::by_code(hotel))[DBCF::CFpg];
    Document made = draft("FT", 12, hotel, {{"MAC", 1}});
    made.head.set(DBDF::payment, "BB60FM").set(DBDF::typed_terms, 0);
    sheet.edit(saved(made).number());
    ASSERT_EQ(sheet.type(DBDF::payment, usual), 0);
    ASSERT_EQ(sheet.type(DBDF::party, town), 0);
    ASSERT_NE(find_record(DBCF::by_code(town))[DBCF::CFpg], usual);
    EXPECT_EQ(sheet.text(DBDF::payment), usual);
}

// A card saved while its currency had no rate still holds home prices. Confirming it is refused
// even when the table has a rate by then, because the stored amounts haven't been converted.
TEST_F(CorrectedHeads, prices_typed_before_their_currency_had_a_rate_are_converted_before_anything_leaves)
{
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFva, "US"); });
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VALI, 1800); });  // says nothing in euro
    const auto check = [](Code archive, const auto& party, const auto& rate_field, const auto& article,
                           const auto& quantity, const auto& price, const auto& confirms) {
        rate("US", 0);
        RowSheet draft(archive);
        ASSERT_EQ(draft.type(party, hotel), 0);
        Row& row = draft.add(article, "MAC");
        ASSERT_EQ(draft.enter(row, quantity, rules::RowQuantity(1)), 0);
        const Dec at_home = row[price].euro;
        const std::int32_t number = draft.save();
        rate("US", "1,25"_d);
        EXPECT_EQ(confirms(number), refusal::exchange_rate_missing);
        // Opening or copying the card is what converts it: 190 becomes 190 x 1,25 = 237,50, and
        // once saved like that it can be confirmed.
        const auto expect_rate = [&] {
            EXPECT_EQ(draft.fields()[rate_field], "1,25"_d) << "the table has it by now";
            EXPECT_EQ(draft.fields().rows()[1][price].euro, at_home.times("1,25"_d, 2));
            EXPECT_GE(confirms(draft.save()), 0);
        };
        // The copy comes first, while the stored original is still unconverted, so both paths
        // start from the same state.
        ASSERT_GE(draft.card.show(number), 0);
        draft.card.start_copy();
        expect_rate();
        draft.edit(number);
        expect_rate();
    };
    check(DBOR::code, DBOR::party, DBOR::exchange_rate, DBRO::article, DBRO::quantity, DBRO::price,
        [](std::int32_t number) { return confirm_order<Selling>(number).code; });
    check(DBDF::code, DBDF::party, DBDF::exchange_rate, DBRI::article, DBRI::quantity, DBRI::price,
        [](std::int32_t number) {
            Document document;
            EXPECT_GE(read_card(number, document), 0);
            return confirm(document).code;
        });
}

// Amounts typed while US is the currency but has no rate are meant in US, while those typed before
// or proposed from euro still await conversion. The four ways try whether this distinction
// outlasts a change of party, a save and a copy.
TEST_F(CorrectedHeads, what_is_typed_beside_dollars_without_a_rate_is_in_dollars)
{
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFva, "US").set(DBCF::CFtr, euro(12)); });
    enum Way { at_once, after_a_slip, another_day, on_a_copy };
    for (const Way way : {at_once, after_a_slip, another_day, on_a_copy}) {
        SCOPED_TRACE(way);
        rate("US", 0);
        begin(town);
        // Typed while the town is the customer, so in euro: at 1,25 it becomes 30.
        ASSERT_EQ(sheet.enter(sell("ZUC", 1), DBRI::price, euro(24)), 0);
        ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        ASSERT_EQ(sheet.enter(sell("MAC", 1), DBRI::price, euro(100)), 0);
        const Dec usual = price(sell("TAZ", 1));
        // Just the discount is typed here. The price was proposed in euro and is converted like
        // that of the row before, while the =2 is in US already and stays.
        ASSERT_EQ(sheet.enter(sell("TAZ", 1), DBRI::discount, "=2"), 0);
        ASSERT_EQ(sheet.enter(DBDF::packing, euro(8)), 0);
        ASSERT_EQ(sheet.enter(DBDF::down_payment, euro(50)), 0);
        if (way == after_a_slip) {
            ASSERT_EQ(sheet.type(DBDF::party, town), 0);
            ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
        } else if (way != at_once) {
            const std::int32_t draft = sheet.save();
            way == another_day ? sheet.edit(draft) : sheet.card.start_copy();
        }
        ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "1,25"_d), 0);
        const Rows& rows = sheet.fields().rows();
        EXPECT_EQ(price(rows[1]), 30) << "typed in euro";
        EXPECT_EQ(price(rows[2]), 100);
        EXPECT_EQ(price(rows[3]), usual.times("1,25"_d, 2));
        EXPECT_EQ(price(rows[4]), price(rows[3]));
        EXPECT_EQ(rows[4][DBRI::discount], "=2");
        EXPECT_EQ(sheet.fields()[DBDF::packing].euro, 8);
        // Transport came from the hotel's card as 12 in euro, so it is converted to 15, unlike the
        // typed packing beside it.
        EXPECT_EQ(sheet.fields()[DBDF::transport].euro, 15);
        EXPECT_EQ(sheet.fields()[DBDF::down_payment].euro, way == on_a_copy ? 0 : 50);
        // From the first rate on, each amount is in US at 1,25 and a second rate applies to all
        // alike: 100 / 1,25 x 1,5 = 120 and 8 / 1,25 x 1,5 = 9,6.
        ASSERT_EQ(sheet.enter(DBDF::exchange_rate, "1,5"_d), 0);
        EXPECT_EQ(price(rows[2]), 120) << "as any other from now on";
        EXPECT_EQ(sheet.fields()[DBDF::packing].euro, "9,6"_d);
    }
}

// Deleting an agent whom other cards still name succeeds but leaves his record. Proposals have to
// look at more than whether the record exists, while a document that has him already keeps him and
// passes its check.
TEST_F(CorrectedHeads, an_agent_who_has_left_is_proposed_no_more)
{
    const std::int32_t agent
        = store_record(Record<DBAG::Stored>().set(DBAG::agent, "GIO").set(DBAG::name, "Gio"), 0);
    ASSERT_GT(agent, 0);
    of_customer(hotel, [](auto& card) { card.set(DBCF::CFAG, "GIO"); });
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::agent, "GIO"); });
    begin(hotel);
    EXPECT_EQ(sheet.text(DBDF::agent) + sell("TAZ", 1)[DBRI::agent], "GIOGIO");
    // Stored before the deletion, so that it has the agent in its own right.
    const Document earlier = saved(draft("FT", 12, hotel, {{"TAZ", 1}}));
    ASSERT_GE(ZRTDeleteArc(DBAG::code, agent), 0);
    ASSERT_TRUE(find_record(DBAG::by_code("GIO"))) << "others need his card";
    begin(hotel);
    EXPECT_EQ(sheet.text(DBDF::agent) + sell("TAZ", 1)[DBRI::agent], "");
    sheet.edit(earlier.number());
    EXPECT_EQ(sheet.text(DBDF::agent), "GIO") << "he has sold it";
    EXPECT_EQ(sheet.card.check(), 0);
}

// With one open invoice the credit note finds its item itself. With two it leaves the field empty
// and warns, until the user names one.
TEST_F(CorrectedHeads, a_credit_note_lowers_the_customers_only_open_item_or_asks_which)
{
    const Document invoice = confirmed(draft("FT", 10, town, {{"MAC", 1}}));
    // Builds the item's code as the card shows it: 26 followed by the invoice number.
    const std::string item = "26" + std::to_string(invoice.head[DBDF::number]);
    const auto credit = [&] {
        begin(town);
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
        sell("MAC", 1);
        // The reason is typed last, once party, type and goods are there, and the item is looked
        // for in that state.
        EXPECT_EQ(sheet.type(DBDF::reason, "NCVF"), 0);
    };
    credit();
    EXPECT_EQ(sheet.text(DBDF::open_item), item);
    EXPECT_EQ(sheet.card.check(), 0);
    confirmed(draft("FT", 11, town, {{"MAC", 1}}));
    credit();
    EXPECT_EQ(sheet.text(DBDF::open_item), "");
    EXPECT_EQ(sheet.card.check(), warning::no_item_lowered);
    ASSERT_EQ(sheet.type(DBDF::open_item, item), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.save(), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet.text(DBDF::open_item), "") << "the next one is for another invoice";
}

// TAZ is listed in US, which has no rate. The kit is refused if its parts take listed prices, but
// goes in if it keeps its own prices or is priced as one, since neither needs that rate.
TEST_F(CorrectedHeads, a_kit_awaits_only_the_rates_that_its_prices_need)
{
    WholeCard<DBMG::Stored, DBMX::Stored> kit;
    kit.head.set(DBMG::MGCD, "SET").set(DBMG::kind, DBMG::kit);
    kit.rows.emplace_back().set(DBMX::article, "MAC").set(DBMX::quantity, 1).set(DBMX::price, euro(150));
    kit.rows.emplace_back().set(DBMX::article, "TAZ").set(DBMX::quantity, 2);  // goes with it for nothing
    ASSERT_GT(add_card(kit), 0);
    rate("US", 0);
    list(7, "US", "TAZ", 20);
    begin(hotel);
    sell("POSA", 1);
    // Accepted because POSA isn't in the list, so no row needs a conversion yet.
    ASSERT_EQ(sheet.choose(DBDF::price_list, 7), 0);
    const auto sell_kit = [&] { return sheet.enter(sheet.fields().rows().add(), DBRI::article, "SET"); };
    EXPECT_EQ(sell_kit(), refusal::currency_without_rate);
    change_settings([](auto status) { status.set(SYST::fixed_kit_prices, SYST::kit_keeps_prices); });
    EXPECT_EQ(sell_kit(), 0);
    // Put back before the other option is tried, so that each is shown to be enough by itself.
    change_settings([](auto status) { status.set(SYST::fixed_kit_prices, 0); });
    turn(program_option::kit_priced_as_one, true);
    EXPECT_EQ(sell_kit(), 0);
    turn(program_option::kit_priced_as_one, false);
}

// A refused article has to leave the row as it was, down to its stored number, since the lots hang
// on that number. If the row were replaced, saving would lose lot L.
TEST_F(CorrectedHeads, a_row_keeps_its_lots_when_an_article_without_a_price_is_refused)
{
    rate("US", 0);
    list(7, "US", "TAZ", 20);
    change_settings([](auto status) { status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Record<DBLO::Stored> lot;
    const std::int32_t number
        = add_card(lot.set(DBLO::article, "MAC").set(DBLO::lot, "L").set(DBLO::loaded, 5));
    const Document note = saved(draft("DT", 12, hotel, {{"MAC", 2}}));
    // Row 1 of the note takes both its pieces from the one lot; this number has to match the
    // note's row, which is also the key under which the lots are read back.
    const RowWithLots taken {1, "MAC", {{number, "L", 2}}};
    // Looks the movement up at each call, so that the reading after the save doesn't rest on a
    // record found before it.
    const auto movement = [&] { return find_record(DBMV::by_document(note.number())); };
    ASSERT_GE(manage_mv2lotti(movement(), {&taken, 1}), 0);
    sheet.edit(note.number());
    ASSERT_EQ(sheet.choose(DBDF::price_list, 7), 0);
    Row& row = sheet.fields().rows()[1];
    EXPECT_EQ(sheet.enter(row, DBRI::article, "TAZ"), refusal::currency_without_rate);
    EXPECT_EQ(sheet.enter(row, DBRI::article, "MAC"), 0);
    EXPECT_EQ(row.stored_number(), 1);
    sheet.save();
    std::map<int, Lots> kept;
    ASSERT_GE(lotti2dds(movement().id, kept), 0);
    ASSERT_EQ(kept[1].size(), 1u);
    EXPECT_EQ(kept[1][0].code, "L");
}

// The row is tied to an order of the bar. Another customer brings a warning, a code not on file is
// refused ahead of that question, and the bar itself raises none.
TEST_F(CorrectedHeads, the_orders_goods_for_another_customer_are_asked_about)
{
    begin(hotel);
    Row& row = sell("TAZ", 1);
    row.set(DBRI::order, 1);  // of the bar
    row.set(DBRI::order_row, 1);
    EXPECT_EQ(sheet.type(DBDF::party, town), warning::order_of_another);
    EXPECT_EQ(sheet.type(DBDF::party, "COMUNE"), refusal::not_in_table) << "asked once it is a code";
    EXPECT_EQ(sheet.type(DBDF::party, bar), 0);
}

// The deferred invoice has two rows, one for the note and one for its article. Just the article is
// copied, and it moves up to row 1.
TEST_F(CorrectedHeads, the_copy_of_a_deferred_invoice_names_no_note)
{
    const Document invoice = invoiced({confirmed(draft("DT", 10, hotel, {{"MAC", 1}}))}).at(0).invoice;
    ASSERT_EQ(invoice.rows.size(), 2u);
    ASSERT_GE(sheet.card.show(invoice.number()), 0);
    sheet.card.start_copy();
    ASSERT_EQ(sheet.fields().rows().count(), 1);
    EXPECT_EQ(sheet.fields().rows()[1][DBRI::article], "MAC");
}
