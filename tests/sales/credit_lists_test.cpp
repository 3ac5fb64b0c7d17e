#include "norvo/sales/credit_lists.h"

#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

TEST_F(Sales, a_customer_is_listed_only_beyond_credit_and_tolerance)
{
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFFI, euro(200)); });
    confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    Printed printed;
    EXPECT_EQ(OverCreditPanel().run({.tolerance = euro("31,80"_d)}), 0);
    EXPECT_TRUE(printed.pages.empty()) << printed.text();
    EXPECT_EQ(OverCreditPanel().run({.details = true}), 0);
    EXPECT_TRUE(printed.has_line({"Hotel Gabbiano", "200,00", "231,80", "-31,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Partita 1", "12/03/2026", "231,80"})) << printed.text();
}

TEST_F(Sales, documents_that_wait_are_listed_apart_from_those_that_were_granted)
{
    for (const auto& [party, state] :
        {std::pair(hotel, DBDF::over_credit), std::pair(bar, DBDF::credit_granted)}) {
        Document document = draft("FT", 12, party, {{"MAC", 1}});
        document.head.set(DBDF::credit_state, state);
        saved(document);
    }
    Printed printed;
    EXPECT_EQ(AuthorisationsPanel().run({.archives = DFDA::Archives::both}), 0);
    EXPECT_TRUE(printed.has_line({"FT 1", "Hotel Gabbiano", "231,80"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"Bar Aurora"}));
    EXPECT_EQ(AuthorisationsPanel().run({.state = DFDA::State::any}), 0);
    EXPECT_TRUE(printed.has_line({"Bar Aurora"})) << printed.text();
}

TEST_F(Sales, the_details_of_a_credit_are_unpaid_bills_and_notes_to_invoice)
{
    confirmed(draft("FT", 12, bar, {{"TAZ", 4}}));
    for (const bool to_invoice : {true, false}) {
        Document note = draft("DT", 13, bar, {{"ZUC", 1}});
        note.head.set(DBDF::to_invoice, to_invoice);
        confirmed(note);
    }
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(10)); });
    Printed printed;
    EXPECT_EQ(OverCreditPanel().run({.details = true}), 0);
    EXPECT_EQ(printed.count({"54,90"}), 2) << printed.text();
    EXPECT_TRUE(printed.has_line({"DdT 1", "13/03/2026", "28,60"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"DdT 2"}));
}

}
}
