#include "norvo/sales/statistics/sales_statistics.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <optional>

namespace norvo {

namespace {

// As the panel offers them; in the second choice each is one further down.
enum By { category = 1, article, typology, customer };

class SalesStatistics : public Sales {
protected:
    // A grinder costs 80 and sells at 190; cups cost 9 and sell at 22,50.
    SalesStatistics()
    {
        saved(draft("FT", 10, bar, {{"MAC", 2}, {"TAZ", 10}}));
        saved(draft("FT", 12, hotel, {{"MAC", 3}}));
        saved(draft("NC", 17, hotel, {{"MAC", 1}}));
    }
    void print()
    {
        printed.emplace();
        EXPECT_EQ(SalesStatisticsPanel().run(wanted), 0);
    }
    testing::AssertionResult has(const std::vector<std::string>& texts) const
    {
        return testing::AssertionResult(printed->has_line(texts)) << printed->text();
    }

    STVE::Options wanted;
    std::optional<Printed> printed;
};

}

TEST_F(SalesStatistics, articles_have_their_cost_and_credit_notes_reduce)
{
    wanted.first = By::article;
    change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
    print();
    EXPECT_TRUE(has({"Costo", "%Marg."}));
    EXPECT_TRUE(has({"MAC", "Macinacaffè", "4,00", "760,00", "77,15", "320,00", "57,89"}));
    EXPECT_TRUE(has({"Totale selezionato", "14,00", "985,00", "100,00", "410,00", "58,38"}));

    change_settings([](auto status) { status.set(SYST::markup_on_cost); });
    wanted.ranks = true;
    wanted.measure = STVE::Measure::quantity;
    print();
    EXPECT_TRUE(has({"Costo", "%Ric."}));
    EXPECT_TRUE(has({"MAC", "320,00", "137,50"}));
    EXPECT_LT(printed->text().find("TAZ"), printed->text().find("MAC"));
}

TEST_F(SalesStatistics, a_sale_in_dollars_counts_at_the_rate_of_its_document)
{
    Document abroad = draft("FT", 18, hotel, {{"ZUC", 10}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    saved(abroad);
    wanted.first = By::article;
    print();
    EXPECT_TRUE(has({"ZUC", "10,00", "200,00"}));
}

TEST_F(SalesStatistics, takes_documents_by_kind_and_causal)
{
    saved(draft("DT", 20, town, {{"ZUC", 1}}));
    Document invoiced = draft("DT", 20, town, {{"ZUC", 2}});
    invoiced.head.set(DBDF::invoice_number, 7);
    saved(invoiced);
    Document over_the_counter = draft("FT", 21, town, {{"ZUC", 4}});
    over_the_counter.head.set(DBDF::causal, "BAN");
    saved(over_the_counter);
    saved(draft("ND", 22, town, {{"POSA", 1}}));
    wanted.first = By::customer;
    print();
    EXPECT_TRUE(has({"C00003", "Comune di Valfonda", "66,00"}));

    wanted.types[STVE::Types::sale] = true;
    wanted.kinds[STVE::Kinds::notes] = wanted.kinds[STVE::Kinds::credit_notes] = false;
    print();
    EXPECT_TRUE(has({"C00003", "144,00"}));
    EXPECT_TRUE(has({"C00002", "570,00"}));
}

TEST_F(SalesStatistics, conditions_on_articles_leave_the_grand_total_and_those_on_documents_do_not)
{
    wanted.first = By::customer;
    ASSERT_GE(wanted.conditions.set(DBMG::code, DBMG::MGDE, "Tazz"), 0);
    print();
    EXPECT_TRUE(has({"Totale selezionato", "225,00"}));
    EXPECT_TRUE(has({"Totale generale", "985,00"}));

    ASSERT_GE(wanted.conditions.set(DBDF::code, DBDF::party, "=C00001"), 0);
    print();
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

}
