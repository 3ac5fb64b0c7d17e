// What is paid and still here is committed: nobody else is to get it.
#include "common/errors-sales.h"
#include "database/protocol.h"
#include "norvo/orders/order_verification.h"
#include "norvo/trade/paid_goods.h"
#include "records/DBOR.h"
#include "records/DBRO.h"
#include "tests/database/served.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

// Each test stores documents for the single article TAZ, corrects or deletes them, and reads
// committed() after each step, so an expected number is the running result of all steps before it.
class GoodsToFetch : public Sales {
protected:
    // Stores one document with a single TAZ row and returns it as saved, since later steps need
    // its number. A nonzero invoice makes it a note that fetches goods already sold by that
    // invoice.
    static Document of(std::string_view type, int day, const Dec& cups, std::string_view causal,
        std::int32_t invoice = 0, std::string_view customer = hotel)
    {
        Document document = draft(type, day, customer, {{"TAZ", cups}});
        document.head.set(DBDF::causal, causal).set(DBDF::fetched_invoice, invoice);
        document.head.set(DBDF::to_warehouse, "01").set(DBDF::to_deposit, "01");
        // Goods fetched from an invoice are paid by it, so their note must not be invoiced again.
        if (invoice != 0)
            document.head.set(DBDF::to_invoice, false);
        return saved(document);
    }
    // A failed ASSERT here leaves only this helper; the calling test goes on to its next line.
    static void change_stored(const Document& document, const std::function<void(Document&)>& change)
    {
        // change_card wants a Result from its step, so the comma runs the change and then hands
        // back a default one.
        const std::function<Result(Document&)> step = [&](Document& card) { return change(card), Result(); };
        ASSERT_GE(change_card(document.number(), step), 0);
    }
    // Beside what is ordered.
    Dec committed() const
    {
        // The order check runs before the figure is read, so each call also proves that the kept
        // total agrees with a fresh count, and names the article where it doesn't.
        EXPECT_EQ(verifica_ordini({.differs =
                                       [](const OrderDifference& found) {
                                           ADD_FAILURE() << found.article << ": " << found.kept.text()
                                                         << " kept, " << found.found.text() << " found";
                                       }}),
            0);
        // Negative when an order has been served and its goods are gone: the seed's share falls
        // below the starting figure.
        return find_record(DBMG::by_code("TAZ"))[DBMG::committed] - ordered;
    }

    // Read while the fixture is built, before the test body stores anything, so it holds just the
    // seed's orders.
    const Dec ordered = find_record(DBMG::by_code("TAZ"))[DBMG::committed];
};

// The sum runs 40 sold, less 15 fetched, plus 3 brought back, plus 5 as the note shrinks from 15
// to 10, less 5 credited. Deleting the credit gives back 5, and deleting the note gives back its
// corrected 10, not 15: 40 + 3 = 43.
TEST_F(GoodsToFetch, are_committed_until_their_customer_has_them)
{
    const Document sale = of("FT", 10, 40, "RIT");
    EXPECT_EQ(committed(), 40);
    const Document note = of("DT", 11, 15, "VEN", sale.number());
    EXPECT_EQ(committed(), 25);
    of("DT", 12, 3, "RESC", sale.number());  // in exchange for others
    EXPECT_EQ(committed(), 28);
    change_stored(note, [](Document& fetched) {
        fetched.rows[0].set(DBRI::quantity, rules::RowQuantity(10)).set(DBRI::fiscal_quantity, 10);
    });
    EXPECT_EQ(committed(), 33);
    const Document credited = of("NC", 13, 5, "RIT");
    EXPECT_EQ(committed(), 28);
    of("FT", 13, 6, "VEN");
    of("DT", 13, 6, "VEN");
    EXPECT_EQ(committed(), 28) << "what leaves at once isn't kept for anybody";
    ASSERT_GE(ZRTDeleteArc(DBDF::code, credited.number()), 0);
    EXPECT_EQ(committed(), 33);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    EXPECT_EQ(committed(), 43);
}

// A note counts only while its invoice still keeps goods for the same customer, so each correction
// of the invoice has to weigh its notes again.
TEST_F(GoodsToFetch, follow_their_corrected_invoice)
{
    const Document sale = of("FT", 10, 40, "RIT");
    of("DT", 11, 15, "VEN", sale.number());
    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::causal, "VEN"); });
    EXPECT_EQ(committed(), 0);
    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::causal, "RIT"); });
    EXPECT_EQ(committed(), 25);
    // The note of 15 is the hotel's and the invoice is now the town's, so all 40 are owed again.
    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::party, town); });
    EXPECT_EQ(committed(), 40) << "the note is to be invoiced now";
    of("DT", 12, 4, "VEN", sale.number(), town);
    EXPECT_EQ(committed(), 36);
    // With the invoice gone nothing is kept, although both notes are still stored.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, sale.number()), 0);
    EXPECT_EQ(committed(), 0);
}

TEST_F(GoodsToFetch, of_many_invoices_are_no_wait_for_each)
{
    constexpr int invoices = 20;
    for (int sold = 0; sold < invoices; ++sold)
        of("FT", 10, 2, "RIT");
    // The login below opens another session, so the fixture's own is remembered and put back at
    // the end.
    const std::int32_t own = database::client_session();
    const Served served;
    ZRTSetServer(&served.server);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    Dec left;
    // Counted from after the login, so that only the reading of the rows is measured.
    const std::int64_t before = database::traffic().round_trips;
    EXPECT_GE(each_paid_row([&](auto, const auto&, const Dec& pieces) { left = left + pieces; }), 0);
    // Twenty invoices must take fewer than ten round trips, which one request for each invoice
    // would exceed.
    EXPECT_LT(database::traffic().round_trips - before, invoices / 2);
    EXPECT_EQ(left, 2 * invoices);
    // Logging out has to go through the served connection, so it comes before the server is unset
    // and the old session restored.
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
    database::use_client_session(own);
}

// The seed's order of the bar awaits fifty.
class InvoicedOrder : public GoodsToFetch, public testing::WithParamInterface<std::string_view> { };
// The invoice goes once to the party that ordered and once to another one; the order must be
// served alike.
INSTANTIATE_TEST_SUITE_P(To, InvoicedOrder, testing::Values(bar, hotel));

TEST_P(InvoicedOrder, is_owed_by_its_invoice)
{
    const auto row = find_record(DBRO::by_party(bar, "TAZ"));
    const std::int32_t order = row[DBRO::head];
    const auto evaded = [&] { return find_record(DBRO::by_party(bar, "TAZ"))[DBRO::evaded].typed(); };
    Document sale = draft("FT", 10, GetParam(), {{"TAZ", 40}});
    sale.head.set(DBDF::causal, "RIT");
    sale.rows[0].set(DBRI::order, order).set(DBRI::order_row, row[DBRO::row]);
    sale = saved(sale);
    // The order waits for 40 fewer and the invoice keeps 40 more, so the total doesn't move.
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(0), Dec(40)));

    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::causal, "VEN"); });
    // Sold and taken at once: the order is still served, but nothing is kept, hence 40 below the
    // start.
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(-40), Dec(40)));
    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::causal, "RIT"); });
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(0), Dec(40)));

    // Somebody writes another article above it.
    WholeCard<DBOR::Stored, DBRO::Stored> changed;
    ASSERT_GE(read_card(order, changed), 0);
    Record<DBRO::Stored> other = changed.rows[0];
    other.set(DBRO::article, "MAC").set(DBRO::quantity, rules::RowQuantity(1)).set(DBRO::fiscal_quantity, 1);
    changed.rows.insert(changed.rows.begin(), other);
    const std::function<Result(decltype(changed)&)> insert
        = [&](auto& card) { return card.rows = changed.rows, Result(); };
    ASSERT_GE(change_card(order, insert), 0);
    // The ordered row now stands one place lower, and the correction from 40 to 30 must still
    // reach it and not the new MAC row.
    change_stored(sale, [](Document& invoice) {
        invoice.rows[0].set(DBRI::quantity, rules::RowQuantity(30)).set(DBRI::fiscal_quantity, 30);
    });
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(0), Dec(30)));

    // Of the seed's 50 the order still awaits 20, and 20 of the 30 paid are left to fetch: 40 in
    // all, 10 below the start.
    const Document note = of("DT", 11, 10, "VEN", sale.number(), GetParam());
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(-10), Dec(30)));
    change_stored(sale, [](Document& invoice) { invoice.head.set(DBDF::remarks, "domani"); });
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(-10), Dec(30)));
    // The invoice can't go while a note has fetched its ordered goods; the note has to be deleted
    // first.
    EXPECT_EQ(ZRTDeleteArc(DBDF::code, sale.number()), refusal::ordered_goods_fetched);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, sale.number()), 0);
    EXPECT_EQ(std::pair(committed(), evaded()), std::pair(Dec(0), Dec(0)));
}

}
}
