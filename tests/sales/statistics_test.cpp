/*
 * Confirms a few sales, prints the sales statistics and looks for the expected lines in what was
 * printed. The fixture's constructor makes three documents that every test starts from; a test
 * adds its own, fills in the wanted options, prints, and then asks for lines by their texts.
 * Printing has to come before asking, and a later print replaces the earlier one. The options stay
 * as they are between two prints of a test, so whatever the next print shouldn't use has to be
 * reset.
 */
#include "norvo/sales/statistics/sales_statistics.h"

#include "norvo/prints/selection.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <optional>

namespace norvo {

namespace {

// As the panel offers them; in the second choice each is one further down.
enum By { category = 1, article, typology, customer, destination = 11 };

class SalesStatistics : public Sales {
protected:
    // A grinder costs 80 and sells at 190; cups cost 9 and sell at 22,50.
    SalesStatistics()
    {
        // Together these give the figures that the tests build on. Grinders: 2 + 3 - 1 = 4 pieces,
        // sold for 760 and costing 320. Cups: 10 pieces, 225 and 90. In all that is 985 sold and
        // 410 of cost; the bar has 605 of the sales and the hotel 380.
        confirmed(draft("FT", 10, bar, {{"MAC", 2}, {"TAZ", 10}}));
        confirmed(draft("FT", 12, hotel, {{"MAC", 3}}));
        confirmed(draft("NC", 17, hotel, {{"MAC", 1}}));
    }
    void print()
    {
        // A fresh capture for each run, so that no line of an earlier print can satisfy a later
        // check.
        printed.emplace();
        EXPECT_EQ(SalesStatisticsPanel().run(wanted), 0);
    }
    // Needs a print first, because the capture is empty until then. On failure the whole print is
    // shown beside the missing line.
    testing::AssertionResult has(const std::vector<std::string>& texts) const
    {
        return testing::AssertionResult(printed->has_line(texts)) << printed->text();
    }

    STVE::Options wanted;
    std::optional<Printed> printed;
};

}

// The margin is worked out on the sale or on the cost, as the setting says. For the grinders the
// gain is 760 - 320 = 440, which is 57,89 % of 760 and 137,50 % of 320. The column heading changes
// with it.
TEST_F(SalesStatistics, articles_have_their_cost_and_credit_notes_reduce)
{
    wanted.first = By::article;
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    print();
    EXPECT_TRUE(has({"Costo", "%Marg."}));
    // The share is 760 / 985 = 77,157 %, printed as 77,15 and so not rounded up, whereas the
    // total's margin of 58,376 % appears as 58,38.
    EXPECT_TRUE(has({"MAC", "Macinacaffè", "4,00", "760,00", "77,15", "320,00", "57,89"}));
    EXPECT_TRUE(has({"Totale selezionato", "985,00", "100,00", "410,00", "58,38"}));
    EXPECT_FALSE(has({"Totale selezionato", "14,00"})) << "pieces and boxes";

    change_settings([](auto status) { status.set(SYST::markup_on_cost); });
    wanted.ranks = true;
    wanted.measure = STVE::Measure::quantity;
    print();
    EXPECT_TRUE(has({"Costo", "%Ric."}));
    EXPECT_TRUE(has({"MAC", "320,00", "137,50"}));
    // Ranked by quantity, ten cups come before four grinders, although the grinders bring in more
    // money.
    EXPECT_LT(printed->text().find("TAZ"), printed->text().find("MAC"));
}

TEST_F(SalesStatistics, a_sale_in_dollars_counts_at_the_rate_of_its_document)
{
    Document abroad = draft("FT", 18, hotel, {{"ZUC", 10}});
    // The currency is set after the rows were priced, so their 26 each now stands for dollars: 260
    // / 1,3 = 200 euro.
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    confirmed(abroad);
    wanted.first = By::article;
    print();
    EXPECT_TRUE(has({"ZUC", "10,00", "200,00"}));
}

// Rounding has to wait for the whole row: 1000 x 0,07 = 70 dollars, and 70 / 1,25 = 56 euro. A
// unit price rounded to 0,06 euro first would give 60.
TEST_F(SalesStatistics, screws_at_seven_cents_of_a_dollar_leave_the_stock_for_what_they_were_sold)
{
    Document abroad = draft("FT", 18, hotel, {{"ZUC", 1000}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    abroad.rows[0].set(DBRI::price, euro("0,07"_d));
    DocumentTrade trade(abroad);
    aggiorna_sip_dopo_dfsc(trade);
    confirmed(abroad);
    const auto left = all(DBRM::by_article("ZUC")).back();
    EXPECT_EQ(left[DBRM::quantity].at(left[DBRM::unit_value]).euro, 56);
    EXPECT_EQ(rules::amount_of(left[DBRM::fiscal_quantity], left[DBRM::fiscal_value]).euro, 56);
}

TEST_F(SalesStatistics, an_allowance_lowers_the_price_and_brings_no_goods_back)
{
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    Document allowance = draft("NC", 18, bar, {{"TAZ", 10}});
    // Without a causal the credit note moves no goods. It takes 10 x 4,50 = 45 off the 225 of the
    // cups, while the quantity stays 10 and the cost 90, so the margin is 90 / 180 = 50 %.
    allowance.head.set(DBDF::causal, "");
    allowance.rows[0].set(DBRI::price, euro("4,50"_d));
    confirmed(allowance);
    wanted.first = By::article;
    print();
    EXPECT_TRUE(has({"TAZ", "10,00", "180,00", "90,00", "50,00"}));

    wanted.first = By::customer;
    wanted.second = By::article + 1;
    wanted.details = true;
    print();
    EXPECT_TRUE(has({"18/03/2026", "-45,00"}));
    // With no cost behind it, the row would otherwise show a margin of 100 %.
    EXPECT_FALSE(has({"18/03/2026", "-45,00", "100,00"})) << "it has no goods to earn on";
}

// The advance is 5 x 26 = 130. The goods cost 190, less 100 already invoiced, which leaves 90 on
// the second invoice and 220 for the customer.
TEST_F(SalesStatistics, an_advance_counts_once)
{
    const Document advance = confirmed(draft("FT", 18, town, {{"ZUC", 5}}));
    const auto deliver = [&](std::string_view type) {
        Document goods = draft(type, 19, town, {{"MAC", 1}});
        deduct(goods, advance, 100);
        confirmed(goods);
    };
    deliver("FT");
    wanted.first = By::customer;
    print();
    EXPECT_TRUE(has({"C00003", "220,00"}));
    wanted.first = By::article;
    print();
    // The 100 deducted comes off the article of the advance, 130 - 100 = 30, and not off the
    // grinder that was delivered.
    EXPECT_TRUE(has({"ZUC", "5,00", "30,00"}));

    wanted.first = By::customer;
    // Leaves out the advance of the 18th, so only the 90 of the second invoice remains.
    wanted.period.from = march(19);
    print();
    EXPECT_TRUE(has({"C00003", "90,00"})) << "it was sold before";
    wanted.period = {};
    // The credit note carries the same deduction as the invoice, so it takes back 90 and not 190:
    // 220 - 90 = 130.
    deliver("NC");
    print();
    EXPECT_TRUE(has({"C00003", "130,00"}));
}

TEST_F(SalesStatistics, boxes_count_their_pieces)
{
    change(DBMG::by_code("ZUC"),
        [](auto& sugar) { sugar.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    Document boxed = draft("FT", 18, bar, {{"ZUC", 1}, {"ZUC", 5}});
    // The quantity stays 1 but now means one box of twelve. With the second row that makes 12 + 5
    // = 17 pieces, 300 + 130 = 430 sold and 17 x 14 = 238 of cost.
    boxed.rows[0].set(DBRI::unit, "SC").set(DBRI::price, euro(300));
    DocumentTrade trade(boxed);
    aggiorna_sip_dopo_dfsc(trade);
    confirmed(boxed);
    wanted.first = By::article;
    wanted.ranks = true;
    wanted.measure = STVE::Measure::quantity;
    print();
    EXPECT_TRUE(has({"ZUC", "17,00", "430,00", "238,00"}));
    EXPECT_LT(printed->text().find("ZUC"), printed->text().find("TAZ")) << "17 of 12, 10 and 4";
}

TEST_F(SalesStatistics, goods_cost_what_they_did_in_the_year_that_sold_them)
{
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    // As the turn of the year leaves them.
    change(DBMG::by_code("MAC"), [](auto& article) {
        // The figures move to the previous year before the current ones are cleared. A statistic
        // that looked at the current year would find no cost for the grinders and miss the 320.
        article[rules::live_stock(rules::StockYear::previous)].assign(
            article[rules::live_stock(rules::StockYear::current)]);
        article[rules::live_stock(rules::StockYear::current)].clear();
    });
    // The heads are collected before the first change, so the changes can't disturb the scan they
    // came from.
    for (const auto& head : all(DBDF::by_number()))
        change(DBDF::by_internal_number(head[DBDF::internal_number]),
            [](auto& sold) { sold.set(DBDF::previous_year); });
    wanted.first = By::article;
    print();
    EXPECT_TRUE(has({"MAC", "4,00", "760,00", "320,00", "57,89"}));
    SalesStatisticsPanel panel;
    panel.prepare();
    // A newly prepared panel proposes the fiscal year as its period.
    EXPECT_EQ(panel.options.period, fiscal_year());
}

TEST_F(SalesStatistics, what_is_lost_on_returned_goods_is_no_gain)
{
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    confirmed(draft("FT", 18, bar, {{"ZUC", 3, "90"}}));
    Document credit_note = draft("NC", 18, bar, {{"ZUC", 2}});
    credit_note.rows[0].set(DBRI::discount, "");
    confirmed(credit_note);
    wanted.first = By::article;
    // The margin is taken on the size of the sale, whatever its sign: -44,20 - 14,00 = -58,20, and
    // 58,20 / 44,20 is 131,67 %. Dividing by the negative sale itself would turn the loss into a
    // gain.
    print();
    // 7,80 were taken and 52,00 given back; one is still out, and cost 14,00.
    EXPECT_TRUE(has({"ZUC", "1,00", "-44,20", "14,00", "-131,67"}));
}

TEST_F(SalesStatistics, goods_that_come_back_with_a_note_come_off_once)
{
    const Unattended nobody;
    const auto bring_back = [](bool to_invoice, std::string_view causal = "RESC", int pieces = 1) {
        Document note = draft("DT", 18, hotel, {{"MAC", pieces}});
        note.head.set(DBDF::causal, causal);
        take_causal(DocumentTrade(note).head);
        // Set after take_causal, so that the test's choice stands whatever the causal brings
        // along.
        note.head.set(DBDF::to_invoice, to_invoice);
        return confirmed(note);
    };
    // A return that isn't to be invoiced takes back goods and cost but no money: the hotel keeps
    // its 380 of sales, and its cost falls from 160 to 80.
    bring_back(false);
    wanted.first = By::customer;
    wanted.second = By::article + 1;
    wanted.codes.from = hotel;
    wanted.details = true;
    print();
    EXPECT_TRUE(has({"18/03/2026", "-1,00", "-80,00"}));
    EXPECT_FALSE(has({"18/03/2026", "-80,00", "-100,00"})) << "nothing is lost on it";
    EXPECT_TRUE(has({"Totale", "380,00", "80,00"}));

    // Money without goods this time: 190 less and no piece back. With the four grinders sold next
    // and the one returned by the note to invoice, that makes 4 - 1 + 4 - 1 = 6 pieces and 760 -
    // 190 + 760 - 190 = 1.140.
    Document credit = draft("NC", 19, hotel, {{"MAC", 1}});
    credit.head.set(DBDF::causal, "");
    confirmed(credit);
    confirmed(draft("FT", 19, hotel, {{"MAC", 4}}));
    const Document note = bring_back(true);
    wanted = {.first = By::article};
    // The figures must be the same before and after the note is invoiced; counting both the note
    // and its invoice would take the grinder off twice.
    for (const bool is_invoiced : {false, true}) {
        EXPECT_EQ(invoiced(is_invoiced ? std::vector {note} : std::vector<Document>()).size(), is_invoiced);
        print();
        EXPECT_TRUE(has({"MAC", "6,00", "1.140,00", "480,00"})) << is_invoiced;
    }
    // Here the quantity itself is negative under an ordinary causal: one piece and 80 of cost
    // less, the sales unchanged.
    bring_back(false, "VEN", -1);
    print();
    EXPECT_TRUE(has({"MAC", "5,00", "1.140,00", "400,00"})) << "whatever its causal";
}

// The sugar is sold in 1, 2, 4, 8 and 16 pieces at 26, so each sum tells which documents were
// counted.
TEST_F(SalesStatistics, takes_documents_by_kind_and_causal)
{
    confirmed(draft("DT", 20, town, {{"ZUC", 1}}));
    const Document invoiced = confirmed(draft("DT", 20, town, {{"ZUC", 2}}));
    // An invoice number on the note is enough for it to be left to its invoice.
    change(
        DBDF::by_internal_number(invoiced.number()), [](auto& head) { head.set(DBDF::invoice_number, 7); });
    Document over_the_counter = draft("FT", 21, town, {{"ZUC", 4}});
    over_the_counter.head.set(DBDF::causal, "BAN");
    confirmed(over_the_counter);
    Document fitting = draft("ND", 22, town, {{"POSA", 1}});
    fitting.rows[0].set(DBRI::account, "40.01.001");
    confirmed(fitting);
    saved(draft("FT", 22, town, {{"ZUC", 8}}));       // a draft is no sale yet
    confirmed(draft("PF", 22, town, {{"ZUC", 16}}));  // nor is a pro forma
    wanted.first = By::customer;
    print();
    // The open note gives 26 and the fitting 40. The invoiced note, the invoice with causal BAN,
    // the draft and the pro forma stay out.
    EXPECT_TRUE(has({"C00003", "Comune di Valfonda", "66,00"}));

    wanted.types[STVE::Types::sale] = true;
    wanted.kinds[STVE::Kinds::notes] = wanted.kinds[STVE::Kinds::credit_notes] = false;
    print();
    // Now the invoice with causal BAN counts, 104 + 40, while the note has gone. The hotel shows 3
    // x 190, as its credit note is left out too.
    EXPECT_TRUE(has({"C00003", "144,00"}));
    EXPECT_TRUE(has({"C00002", "570,00"}));

    wanted.kinds = {};
    wanted.kinds[STVE::Kinds::pro_forma] = true;
    print();
    EXPECT_TRUE(has({"C00003", "416,00"}));
    // Pro formas are printed alone: 16 x 26 is the whole grand total.
    EXPECT_TRUE(has({"Totale generale", "416,00"}));
}

TEST_F(SalesStatistics, conditions_on_articles_leave_the_grand_total_and_those_on_documents_do_not)
{
    wanted.first = By::customer;
    ASSERT_GE(wanted.conditions.set(DBMG::code, DBMG::MGDE, "Tazz"), 0);
    print();
    // Only the ten cups meet the condition, yet the grand total keeps the grinders.
    EXPECT_TRUE(has({"Totale selezionato", "225,00"}));
    EXPECT_TRUE(has({"Totale generale", "985,00"}));

    ASSERT_GE(wanted.conditions.set(DBDF::code, DBDF::party, "=C00001"), 0);
    print();
    // The condition on the customer is added to the one on the article, and this one narrows the
    // grand total to the bar's 380 + 225.
    EXPECT_TRUE(has({"Totale generale", "605,00"}));
}

TEST_F(SalesStatistics, a_customers_margin_is_the_same_however_many_lines_are_printed)
{
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    wanted.first = By::customer;
    wanted.second = By::article + 1;
    wanted.codes.from = hotel;
    const struct {
        bool details, totals_only;
        std::ptrdiff_t articles, rows;
    } cases[] = {{false, false, 1, 0}, {true, false, 1, 1}, {false, true, 0, 0}};
    // The three layouts print an article line, that line with its documents, or totals alone. The
    // sums below are the same in each, 380 sold and 160 of cost, so they can't depend on which
    // lines reach the paper. The grand total also keeps the bar, which the range of codes leaves
    // out.
    for (const auto& c : cases) {
        wanted.details = c.details;
        wanted.totals_only = c.totals_only;
        print();
        EXPECT_EQ(printed->count({"MAC"}), c.articles);
        EXPECT_EQ(printed->count({"-1,00", "-190,00", "-80,00"}), c.rows);
        EXPECT_TRUE(has({"Totale", "380,00", "38,57", "160,00", "57,89"}));
        EXPECT_TRUE(has({"Totale selezionato", "380,00", "160,00", "57,89"}));
        EXPECT_TRUE(has({"Totale generale", "985,00", "100,00"}));
    }
}

TEST_F(SalesStatistics, of_a_joint_invoice_tell_where_each_notes_goods_went)
{
    const Unattended nobody;
    std::vector<Document> notes;
    for (const std::string_view destination : {hotel, town}) {
        Document note = draft("DT", 20, bar, {{"ZUC", destination == hotel ? 1 : 2}});
        // Both notes ask to be grouped, which lets two destinations share the bar's one invoice.
        // The quantities differ so that each destination can be told by its amount.
        note.head.set(DBDF::groups_notes, true).set(DBDF::destination, destination);
        notes.push_back(confirmed(note));
    }
    ASSERT_EQ(invoiced(notes).size(), 1u);
    wanted.first = By::destination;
    print();
    // The hotel has 380 of its own and 26 from the note. Passing data() works because these views
    // cover whole string literals, which end in a null.
    EXPECT_TRUE(has({hotel.data(), "406,00"}));  // with what it has bought itself
    EXPECT_TRUE(has({town.data(), "52,00"}));
}

}
