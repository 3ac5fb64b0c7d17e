// A glazier's goods: a row's quantity is its surface, and what is no larger than the least is a piece of
// another article.
#include "common/documents.h"
#include "norvo/session/program_options.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/TBVA.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

using platform::Key;

class AreaRows : public Desk {
protected:
    AreaRows()
        : Desk("counter")
    {
        turn(program_option::area_rows, true);
        // With 2 as the least and TAZ as its leader, a surface of 3 stays MAC and one of 1,5
        // becomes TAZ.
        change(DBMG::by_code("MAC"), [](auto& article) {
            article.set(DBMG::in_packages, true).set(DBMG::package_quantity, 2).set(DBMG::leader, "TAZ");
        });
    }
    ~AreaRows() override { conf_pgm = configured_before; }

    static void list_in_dollars(int number, std::string_view article)
    {
        // The article's one price in this list is 25 in US. No rate is stored with it, so it can't
        // be converted until a test sets one.
        Record<DBLI::Stored> list;
        ASSERT_GT(store_record(list.set(DBLI::LINR, number).set(DBLI::currency, "US"), 0), 0);
        Record<DBLP::Stored> price;
        price.set(DBLP::price_list, number).set(DBLP::article, find_record(DBMG::by_code(article)).id);
        ASSERT_GT(store_record(price.set(DBLP::price, euro(25)).set(DBLP::currency, "US"), 0), 0);
    }

    // What the row says to the article, whose base is one.
    std::int32_t sell(Row& row, const std::string& height)
    {
        std::int32_t answer = 0;
        // The article is entered inside play() because the entry asks for the measures, which the
        // following keys answer: Enter keeps the base of one, then the height is typed. The lambda
        // sets the answer, so it is known only after play() returns.
        play({[&] { when_idle([&] { answer = RowSheet::enter(row, DBRI::article, "MAC"); }); }, [] {},
            key(Key::enter), type(height), key(Key::enter), key(Key::enter)});
        return answer;
    }

    // A member's initializer runs before the constructor's body, so this copy is older than turn()
    // and the destructor can put it back.
    const decltype(conf_pgm) configured_before = conf_pgm;
};

}

TEST_F(AreaRows, have_the_surface_or_a_piece_of_the_smaller_article)
{
    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    const struct {
        const char *height, *article, *quantity, *price, *text;
    } cases[] = {{"3", "MAC", "3", "190", "1 x 3"}, {"1,5", "TAZ", "1", "22,5", "1 x 1,5"}};
    // 1 x 3 is above the least of 2 and sells 3 of MAC; 1 x 1,5 is not, and sells one whole TAZ.
    // The measure is the text of the row below.
    for (const auto& c : cases) {
        Row& row = sheet.fields().rows().add();
        const int number = row.number();
        EXPECT_EQ(sell(row, c.height), 0);
        EXPECT_EQ(row[DBRI::article], c.article);
        EXPECT_EQ(row[DBRI::quantity].typed(), Dec::typed(c.quantity)) << c.height;
        EXPECT_EQ(row[DBRI::price].euro, Dec::typed(c.price)) << c.height;
        EXPECT_EQ(sheet.fields().rows()[number + 1][DBRI::description], c.text);
    }
}

TEST_F(AreaRows, take_their_measure_with_them)
{
    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    Row& row = sheet.fields().rows().add();
    EXPECT_EQ(sell(row, "3"), 0);
    EXPECT_EQ(sheet.fields().rows().count(), 2);
    // The measure means nothing to another article, so its row must go and not stay under ZUC.
    EXPECT_EQ(RowSheet::enter(row, DBRI::article, "ZUC"), 0);
    EXPECT_EQ(sheet.fields().rows().count(), 1);
}

TEST_F(AreaRows, are_refused_where_the_smaller_article_has_no_price_that_can_be_converted)
{
    list_in_dollars(7, "TAZ");
    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    ASSERT_EQ(sheet.choose(DBDF::price_list, 7), 0);
    Row& row = sheet.add(DBRI::article, "ZUC");
    // A surface of 1 falls to TAZ, priced only in dollars. The refusal may leave no measure row
    // behind. At 1,25 the same entry gives 25 / 1,25 = 20.
    EXPECT_EQ(sell(row, "1"), refusal::currency_without_rate);
    EXPECT_EQ(sheet.fields().rows().count(), 1);
    change(TBVA::by_code("US"), [](auto& currency) { currency.set(TBVA::VAEI, "1,25"_d); });
    EXPECT_EQ(sell(row, "1"), 0);
    EXPECT_EQ(row[DBRI::price].euro, 20);
}
