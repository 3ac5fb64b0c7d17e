/*
 * Runs commissions through their whole life: documents are confirmed for agents, a generation
 * writes commissions for their priced rows, a list prints and may settle them, a deletion clears
 * them away. The tests share the fixture's list options and its printed output, whose desk also
 * records the messages and plays the user's answers. Order matters: a definitive list settles
 * days, and from then on generating, dating or deleting follows other rules. The expected amounts
 * are worked out by hand from MAC at 190, TAZ at 22,50 and ZUC at 26 euro.
 */
#include "common/commissions.h"
#include "common/errors.h"
#include "database/entry_facts.h"
#include "database/protocol.h"
#include "norvo/sales/commissions/commission.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/commissions/listing.h"
#include "norvo/sales/document_listing.h"
#include "norvo/session/unattended.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBLP.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/TBCP.h"
#include "records/TBVA.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <optional>

namespace norvo {

namespace {

// The agents' own percentages, 7 and 3, and the 4 of MAC differ from the 5 and 1 that of_agent()
// puts on rows, so an amount tells which source a generation took. On 190 euro A1's percentage
// gives 13,30, the article's 7,60 and the row's fixed one 9,50.
class Commissions : public Sales {
protected:
    Commissions()
    {
        for (const auto& [code, percentage] : {std::pair {"A1", 7}, {"A2", 3}}) {
            Record<DBAG::Stored> agent;
            agent.set(DBAG::agent, code).set(DBAG::name, "Rossi").set(DBAG::commission, percentage);
            EXPECT_GT(add_card(agent), 0);
        }
        change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::commission, 4); });
        // A generation reports to this output's desk as well, so there has to be one before a test
        // prints its first list.
        printed.emplace();
    }

    // Its rows pay 5 % and 1 %.
    static Document of_agent(std::string_view agent, Document document)
    {
        // The head's agent serves the rows that name none themselves. Rows added after this call
        // don't get the two percentages, so draft() must have filled the document before.
        document.head.set(DBDF::agent, agent);
        for (auto& row : document.rows)
            row.set(DBRI::fixed_commission, 5).set(DBRI::variable_commission, 1);
        return document;
    }
    // A1 sells 380 + 180 and takes back 180; A2 sells 260.
    static void sell_a_month()
    {
        // The four rows become commissions 1 to 4 in this order, with fixed amounts of 19, 9, -9
        // and 13; the tests rely on these numbers. Ten TAZ are 225, less 20 % 180, and "=10" takes
        // ten euro off the 190 of a MAC.
        confirmed(of_agent("A1", draft("FT", 10, bar, {{"MAC", 2}, {"TAZ", 10, "20"}})));
        confirmed(of_agent("A1", draft("NC", 12, bar, {{"MAC", 1, "=10"}})));
        confirmed(of_agent("A2", draft("FT", 20, hotel, {{"ZUC", 10}})));
    }
    static Result generate(const GEPR::Options& wanted = {})
    {
        return CommissionGenerationPanel().run(wanted);
    }
    // Goes round the deletion panel and its condition that the days be settled. The documents
    // stay, so generating unsettled days again writes their commissions anew.
    static void forget_commissions()
    {
        for (const auto& commission : scan(DBPR::by_number()))
            EXPECT_GE(remove_record(commission), 0);
    }
    static std::vector<Dec> fixed_amounts()
    {
        std::vector<Dec> amounts;
        for (const auto& commission : all(DBPR::by_number()))
            amounts.push_back(commission[DBPR::fixed_amount].euro);
        return amounts;
    }
    static std::vector<Dec> totals_of(std::string_view code)
    {
        // What has been settled is added up on the agent's own record. Reading it after a second
        // definitive list shows whether a sale was paid twice.
        const auto agent = find_record(DBAG::by_code(code));
        return {agent[DBAG::sales].euro, agent[DBAG::fixed_earned].euro, agent[DBAG::variable_earned].euro};
    }
    void list()
    {
        // A new Printed drops the former one with its desk, messages and answers. A test that
        // needs a certain answer sets it on the present desk and runs the panel itself, and a
        // reference into said doesn't outlive this call.
        printed.emplace();
        EXPECT_GE(CommissionListPanel().run(wanted), 0);
    }
    testing::AssertionResult has(const std::vector<std::string>& texts) const
    {
        return testing::AssertionResult(printed->has_line(texts)) << printed->text();
    }

    LIPR::Options wanted;
    std::optional<Printed> printed;
};

}

TEST_F(Commissions, are_missed_before_their_documents_are_deleted)
{
    sell_a_month();
    // Nobody sells this one, so it is a fourth document but awaits no commission.
    confirmed(draft("FT", 21, bar, {{"ZUC", 1}}));
    const auto awaited = [] {
        std::vector<std::int32_t> documents;
        for (const auto& head : all(DBDF::by_internal_number()))
            documents.push_back(head[DBDF::internal_number]);
        return documents_awaiting_commissions(documents).size();
    };
    EXPECT_EQ(awaited(), 3u);
    // Covers the invoice of the 10th and the note of the 12th. What A2 sold on the 20th stays
    // open, so one document is still awaited.
    ASSERT_GE(generate({.period = {march(1), march(15)}}), 0);
    EXPECT_EQ(awaited(), 1u);

    // Nobody can be asked while this lives, so the purge has to give up because of the one
    // document that still awaits its commission. All four heads must be there afterwards.
    const Unattended cautious;
    const LIDF::Options purge {.kind = LIDF::Kind::all, .with_invoiced = true, .purges_closed = true};
    EXPECT_LT(DocumentListingPanel().run(purge), 0);
    EXPECT_EQ(all(DBDF::by_internal_number()).size(), 4u);
}

TEST_F(Commissions, are_still_the_former_agents_after_his_rows_got_another)
{
    const Document sold = confirmed(of_agent("A1", draft("FT", 10, bar, {{"MAC", 1}, {"ZUC", 10}})));
    // Both rows were sold under A1 of the head. This gives them new agents and asks whether
    // commissions already written would stay with the former one.
    const auto after = [&](std::string_view first, std::string_view second) {
        Document corrected = sold;
        corrected.rows[0].set(DBRI::agent, first);
        corrected.rows[1].set(DBRI::agent, second);
        return former_agent_keeps_commissions(sold, corrected);
    };
    EXPECT_FALSE(after("A2", "A2")) << "nobody has generated them yet";
    ASSERT_GE(generate(), 0);
    EXPECT_TRUE(after("A2", "A2"));
    EXPECT_TRUE(after("A1", "A2"));
    // Naming A1 on the rows changes nothing, since the head had given them A1 already. A lower
    // percentage for the same agent does count as a change, as the 3 instead of 5 % below shows.
    EXPECT_FALSE(after("A1", "A1"));
    Document at_less = sold;
    at_less.rows[0].set(DBRI::fixed_commission, 3);
    EXPECT_TRUE(former_agent_keeps_commissions(sold, at_less));

    // Commission 2 belongs to the second row. Once it stands under A2 it agrees with the corrected
    // invoice.
    change(DBPR::by_number(2), [](auto& commission) { commission.set(DBPR::agent, "A2"); });
    EXPECT_FALSE(after("A1", "A2")) << "somebody has corrected his commission already";

    wanted.kind = LIPR::Kind::definitive;
    list();
    EXPECT_FALSE(after("A1", "A2"));
    // With the records gone, it is the settled days that tell of a payment. The correction to A2
    // went with them, so the second row counts as A1's again.
    forget_commissions();
    EXPECT_TRUE(after("A1", "A2")) << "they were paid, and deleted";
    EXPECT_FALSE(after("A1", "A1"));
}

TEST_F(Commissions, come_from_the_priced_rows_of_confirmed_invoices_and_notes)
{
    sell_a_month();
    // A draft, a delivery note and a gift with the causal OMAG: the expected amounts below hold
    // nothing for these three.
    saved(of_agent("A1", draft("FT", 21, bar, {{"ZUC", 1}})));
    confirmed(of_agent("A1", draft("DT", 21, bar, {{"ZUC", 1}})));
    Document gift = of_agent("A1", draft("FT", 21, hotel, {{"ZUC", 1}}));
    gift.head.set(DBDF::causal, "OMAG");
    confirmed(gift);
    // The head has no agent, so the first row earns nobody anything. The second counts although
    // its article is "#": two at 26 euro are 52, and 5 % of that 2,60. The third has an agent but
    // no price.
    Document mixed = of_agent("", draft("FT", 22, bar, {{"ZUC", 1}, {"ZUC", 2}, {"TAZ", 1}}));
    mixed.rows[1].set(DBRI::agent, "A2").set(DBRI::article, "#");  // a priced description
    mixed.rows[2].set(DBRI::agent, "A2").set(DBRI::price, {});
    confirmed(mixed);
    confirmed(of_agent("A1", draft("FT", 26, bar, {{"ZUC", 1}})));

    // Without a first day the period reaches back to the beginning. Its end keeps the invoice of
    // the 26th out and is remembered, so the next proposal starts on that day.
    EXPECT_GE(generate({.period = {.to = march(25)}}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {19, 9, -9, 13, "2,60"_d}));
    const auto credit = find_record(DBPR::by_number(3));
    EXPECT_EQ(credit[DBPR::document], "1/NC");
    EXPECT_EQ(credit[DBPR::year], 2026);
    EXPECT_EQ(credit[DBPR::net_price].euro, -180);
    EXPECT_EQ(credit[DBPR::variable_amount].euro, "-1,80"_d);

    CommissionGenerationPanel next;
    next.prepare();
    EXPECT_EQ(next.options.period.from, march(26));
}

TEST_F(Commissions, of_an_invoice_in_dollars_are_counted_in_euro_with_its_fixed_discounts)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFva, "US"); });
    // In dollars a MAC costs 237,50, less the fixed 12,50 that makes 225. Two are 450 dollars or
    // 360 euro, and 5 % of these is 18. Taking 12,50 off the euro price would give 17,75.
    confirmed(of_agent("A1", draft("FT", 10, bar, {{"MAC", 2, "=12,50"}})));
    EXPECT_GE(generate(), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {18}));
}

TEST_F(Commissions, of_what_was_invoiced_in_advance_are_earned_once)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    // The advance of 225 earns 11,25 and the goods of 380 earn 19; what is deducted goes off at
    // the same 5 %. In the credit note goods and deduction change their signs. In the last case
    // 380 and 125 are dollars at 1,25, thus 304 and 100 euro, which give 15,20 and -5.
    const struct {
        const char* type;
        const char* currency;
        Dec deducted;
        std::vector<Dec> earned;
    } cases[] = {
        {"FT", "", 225, {"11,25"_d, 19, "-11,25"_d}},
        {"FT", "", 100, {"11,25"_d, 19, -5}},
        {"NC", "", 100, {"11,25"_d, -19, 5}},
        {"FT", "US", 125, {"11,25"_d, "15,20"_d, -5}},
    };
    // Two days a round keep the invoices in the order of their dates, which confirming demands.
    // The generation starts on the round's first day, or documents of earlier rounds, whose
    // commissions have been forgotten, would earn again.
    for (int day = 10; const auto& c : cases) {
        const Document advance = confirmed(of_agent("A1", draft("FT", day, bar, {{"TAZ", 10}})));
        // The goods are A2's so that the deduction, which has to fall back on A1, can be told from
        // them.
        Document goods = of_agent("A2", draft(c.type, day + 1, bar, {{"MAC", 2}}));
        goods.head.set(DBDF::currency, c.currency);
        if (*c.currency)
            goods.head.set(DBDF::exchange_rate, "1,25"_d);
        deduct(goods, advance, c.deducted);
        confirmed(goods);
        ASSERT_GE(generate({.period = {.from = march(day)}}), 0);
        EXPECT_EQ(fixed_amounts(), c.earned) << c.type << c.currency << c.deducted.text();
        EXPECT_EQ(all(DBPR::by_number()).back()[DBPR::agent], "A1") << "who has sold the advance";
        forget_commissions();
        day += 2;
    }
}

TEST_F(Commissions, of_an_advance_are_earned_once_where_its_customer_withholds_tax)
{
    Document advance = of_agent("A1", draft("FT", 10, bar, {{"TAZ", 10}}));
    // The 45 withheld are 20 % of 225; with the 20 of expenses they make the advance's total
    // differ from its goods. of_agent() has run before, so these two rows don't get its
    // percentages.
    add_in_words(advance, "Ritenuta d'acconto 20%", -1, 45, "N1");
    add_in_words(advance, "Spese anticipate", 1, 20, "N1");
    advance = confirmed(advance);
    Document goods = of_agent("A1", draft("FT", 11, bar, {{"MAC", 2}}));
    deduct(goods, advance, 225);
    confirmed(goods);
    ASSERT_GE(generate(), 0);
    // How the amounts spread over the rows doesn't matter here. The advance and its deduction have
    // to cancel out and leave 5 % of 380.
    Dec earned;
    for (const Dec& amount : fixed_amounts())
        earned = earned + amount;
    EXPECT_EQ(earned, 19);
}

TEST_F(Commissions, of_an_advance_are_taken_off_as_somebody_has_corrected_them)
{
    const Document advance = confirmed(of_agent("A1", draft("FT", 10, bar, {{"TAZ", 10}})));
    ASSERT_GE(generate({.period = {.to = march(10)}}), 0);
    // Generated were 11,25 fixed and 2,25 variable for A1. Agent, fixed amount and the dropped
    // variable part all have to come back in the deduction.
    change(DBPR::by_number(1), [](auto& earned) {
        earned.set(DBPR::agent, "A2").set(DBPR::fixed_amount, euro(9)).set(DBPR::variable_amount, {});
    });
    Document goods = of_agent("A1", draft("FT", 11, bar, {{"MAC", 2}}));
    // 75 of the advance's 225 are a third, so a third of the corrected 9 goes off: -3, where 5 %
    // of 75 would be -3,75.
    deduct(goods, advance, 75);
    confirmed(goods);
    ASSERT_GE(generate({.period = {.from = march(11)}}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {9, 19, -3}));
    EXPECT_TRUE(all(DBPR::by_number()).back().blank(DBPR::variable_amount));
    EXPECT_EQ(all(DBPR::by_number()).back()[DBPR::agent], "A2");
}

TEST_F(Commissions, of_an_advance_that_was_paid_and_dated_anew_are_taken_off)
{
    const Document advance = confirmed(of_agent("A1", draft("FT", 10, bar, {{"TAZ", 10}})));
    ASSERT_GE(generate(), 0);
    wanted.kind = LIPR::Kind::definitive;
    list();
    // The list has settled the 10th and the new date lies after it, so the advance falls into the
    // next generation's days although it is paid. The deduction must still find what was earned on
    // it.
    ASSERT_GE(change_card<DBDF::Stored>(
                  advance.number(), [](auto& head) { return head.set(DBDF::date, march(12)), 0; }),
        0);
    Document goods = of_agent("A1", draft("FT", 13, bar, {{"MAC", 2}}));
    deduct(goods, advance, 75);
    confirmed(goods);
    ASSERT_GE(generate({.period = {.from = march(12)}}), 0);
    EXPECT_LT(fixed_amounts().back().sign(), 0);
}

TEST_F(Commissions, take_the_percentage_of_the_heads_agent_or_of_the_article)
{
    Document invoice = of_agent("A1", draft("FT", 10, bar, {{"MAC", 1}, {"ZUC", 10}}));
    // A2's own percentage is 3, yet the row takes the 7 of the head's agent: 18,20 on 260, not
    // 7,80. The commission itself goes to A2.
    invoice.rows[1].set(DBRI::agent, "A2");
    confirmed(invoice);
    EXPECT_GE(generate({.source = GEPR::Source::agent}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {"13,30"_d, "18,20"_d}));
    EXPECT_EQ(find_record(DBPR::by_number(2))[DBPR::agent], "A2");
    EXPECT_TRUE(find_record(DBPR::by_number(1)).blank(DBPR::variable_amount));
    forget_commissions();
    EXPECT_GE(generate({.source = GEPR::Source::article}), 0);
    // MAC pays its 4 %, 7,60 on 190. ZUC has no percentage, but its row still gets a commission,
    // of 0.
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {"7,60"_d, 0}));
}

TEST_F(Commissions, of_a_deposit_are_nothing_by_the_agents_own_percentage)
{
    // With the VAT code N1 the row earns nothing by the agent's 7 %, while the 2 % of the article
    // itself still count: 5,20 on 260.
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::vat_code, "N1").set(DBMG::commission, 2); });
    confirmed(of_agent("A1", draft("FT", 10, bar, {{"MAC", 1}, {"ZUC", 10}})));
    EXPECT_GE(generate({.source = GEPR::Source::agent}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {"13,30"_d, 0}));
    forget_commissions();
    EXPECT_GE(generate({.source = GEPR::Source::article}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {"7,60"_d, "5,20"_d}));
}

TEST_F(Commissions, of_a_sale_in_dollars_are_in_euro)
{
    Document abroad = of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}}));
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    confirmed(abroad);
    EXPECT_GE(generate({.source = GEPR::Source::agent}), 0);
    EXPECT_EQ(fixed_amounts(), std::vector<Dec> {14}) << "7 % of 260 dollars, which are 200 euro";
}

TEST_F(Commissions, come_to_the_same_cent_as_a_foreign_invoice)
{
    // 1000 × 0,07 less 10 % is 63 dollars or 50,40 euro; a unit price rounded to cents first,
    // 0,05, would give 50. In the last case 0,70 less 0,07 is 0,63, so 630, less 10 % 567, and
    // 453,60 in euro.
    const struct {
        const char* quantity;
        const char* price;
        const char* discount;
        const char* sold;  // in euro, at 1,25 and less 10 %
    } cases[] = {
        {"1000", "0,07", "", "50,40"},
        {"12", "11,67", "", "100,83"},
        {"1000", "0,70", "=0,07", "453,60"},
    };
    int day = 10;
    for (const auto& c : cases) {
        Document abroad
            = of_agent("A1", draft("FT", ++day, bar, {{"ZUC", Dec::typed(c.quantity), c.discount}}));
        abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d).set(DBDF::discount, "10");
        abroad.rows[0].set(DBRI::price, euro(Dec::typed(c.price)));
        DocumentTrade trade(abroad);
        aggiorna_sip_dopo_dfsc(trade);
        confirmed(abroad);
        EXPECT_GE(generate({.period = {.from = march(day)}}), 0);
        const auto commission = all(DBPR::by_number()).at(0);
        EXPECT_EQ(commission_base(commission).euro, Dec::typed(c.sold)) << c.price;
        // Quantity times the stored net price has to reach the same cent, which a price cut to two
        // decimals wouldn't.
        EXPECT_EQ(rules::amount_of(commission[DBPR::quantity], commission[DBPR::net_price]).euro,
            Dec::typed(c.sold))
            << c.price;
        forget_commissions();
    }
}

TEST_F(Commissions, a_later_invoice_gets_its_own_and_the_others_get_none_twice)
{
    sell_a_month();
    EXPECT_GE(generate(), 0);
    confirmed(of_agent("A1", draft("FT", 20, bar, {{"ZUC", 1}})));
    // The three documents of the first run have theirs already, so this one writes a single
    // commission and names the others as left out.
    EXPECT_GE(generate(), 0);
    const std::string& said = printed->desk.said.back();
    EXPECT_TRUE(said.starts_with("Provvigioni generate: 1. Documenti lasciati fuori")) << said;
    EXPECT_NE(said.find("\nN. 1/NC del 12/03/2026\n"), std::string::npos) << said;
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {19, 9, -9, 13, "1,30"_d}));
}

TEST_F(Commissions, follow_an_invoice_whose_number_day_and_customer_are_corrected)
{
    const Document sold = confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}})));
    ASSERT_GE(generate(), 0);
    // The change has to carry number, day and customer over to the commission. Otherwise the next
    // generation could find none for invoice 7 and write a second 13.
    ASSERT_GE(change_card<DBDF::Stored>(sold.number(),
                  [](auto& head) {
                      head.set(DBDF::number, 7).set(DBDF::date, march(12)).set(DBDF::party, hotel);
                      return 0;
                  }),
        0);
    const auto commission = find_record(DBPR::by_number(1));
    EXPECT_EQ(commission[DBPR::document], "7");
    EXPECT_EQ(commission[DBPR::date], march(12));
    EXPECT_EQ(commission[DBPR::customer], hotel);
    EXPECT_GE(generate(), 0);
    EXPECT_EQ(fixed_amounts(), std::vector<Dec> {13}) << "it isn't earned twice";
}

TEST_F(Commissions, whoever_an_invoice_is_given_to_asks_for_its_money)
{
    const Document sold = confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}})));
    // Gives the invoice to an agent, checks that the open item and its ledger entry agree on who
    // asks for the money, and returns him.
    const auto asks_after = [&](std::string_view agent) {
        EXPECT_GE(change_card<DBDF::Stored>(
                      sold.number(), [&](auto& head) { return head.set(DBDF::agent, agent), 0; }),
            0);
        const auto item = find_record(
            database::item_key(bar, database::item_reference(march(10), reference_of(sold.head))));
        EXPECT_EQ(item[DBPA::agent], find_record(DBPN::by_number(item[DBPA::entry]))[DBPN::agent]);
        return item[DBPA::agent];
    };
    EXPECT_EQ(asks_after("A1"), "A1");
    EXPECT_EQ(asks_after("A2"), "A2");
    // The entry now names another agent than the invoice's A2. From then on what was typed there
    // stays, even when the invoice loses its agent.
    for (const auto& item : scan(DBPA::by_number()))
        ASSERT_GE(change_card<DBPN::Stored>(
                      item[DBPA::entry], [](auto& entry) { return entry.set(DBPN::agent, "A1"), 0; }),
            0);
    EXPECT_EQ(asks_after(""), "A1") << "it was typed in the ledger";
}

TEST_F(Commissions, that_are_paid_arent_earned_again_when_the_invoice_gets_an_open_day)
{
    const Document sold = confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}})));
    ASSERT_GE(generate(), 0);
    wanted.kind = LIPR::Kind::definitive;
    list();
    // Both days lie after the 10th, which the first list has settled, so the generation's period
    // covers the paid invoice again. The totals must stay those of one sale: 260, 13 and 2,60.
    for (const int day : {12, 14}) {
        ASSERT_GE(change_card<DBDF::Stored>(
                      sold.number(), [day](auto& head) { return head.set(DBDF::date, march(day)), 0; }),
            0);
        ASSERT_GE(generate({.period = {.from = march(day)}}), 0);
        list();
        EXPECT_EQ(totals_of("A1"), (std::vector<Dec> {260, 13, "2,60"_d})) << day;
    }
}

TEST_F(Commissions, a_stopped_generation_leaves_nothing)
{
    sell_a_month();
    const GEPR::Options month {.period = {.to = march(31)}};
    // Stops the run after 0 to 6 of its seven steps, thus before the first read and up to the last
    // write. What was written until then has to be undone, and the end of the period must not be
    // remembered.
    for (int steps = 0; steps < 7; ++steps) {  // three documents are read, four commissions written
        printed->desk.stop_after = steps;
        EXPECT_EQ(generate(month), database::code::cancelled) << steps;
        EXPECT_TRUE(fixed_amounts().empty());
        EXPECT_EQ(commissions_generated_to(), 0);
    }
    printed->desk.stop_after = -1;
    EXPECT_GE(generate(month), 0);
    EXPECT_EQ(fixed_amounts().size(), 4u);
}

TEST_F(Commissions, are_listed_by_row_or_by_document)
{
    sell_a_month();
    EXPECT_GE(generate(), 0);
    wanted.percentages = true;
    list();
    // The fixed 5 and the variable 1 are printed as one percentage with one amount, 10,80 on 180.
    // A1's total is 560 less the 180 taken back.
    EXPECT_TRUE(has({"TAZ", "10,00", "180,00", "6,00", "10,80"}));
    EXPECT_TRUE(has({"Totale A1", "380,00", "6,00", "22,80"}));
    EXPECT_TRUE(has({"Totale A2", "260,00", "6,00", "15,60"}));

    wanted.each_row = wanted.percentages = false;
    wanted.agents.to = "A1";
    list();
    // By document, the first invoice's two rows become 560 with 33,60. This list isn't definitive,
    // so no day is settled afterwards.
    EXPECT_TRUE(has({"10/03/2026", "Bar Aurora", "560,00", "33,60"}));
    EXPECT_FALSE(has({"560,00", "6,00"}));
    EXPECT_FALSE(has({"Totale A2"}));
    EXPECT_EQ(commissions_settled_to(), 0);
}

TEST_F(Commissions, of_two_documents_of_a_day_make_two_lines)
{
    confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}, {"MAC", 2}})));
    confirmed(of_agent("A1", draft("FT", 10, hotel, {{"ZUC", 1}, {"MAC", 1}})));
    EXPECT_GE(generate(), 0);
    wanted.each_row = false;
    list();
    EXPECT_TRUE(has({"1", "Bar Aurora", "640,00"}));
    EXPECT_TRUE(has({"2", "Hotel Gabbiano", "216,00"}));
}

TEST_F(Commissions, an_invoice_and_a_credit_note_of_one_number_make_two_lines)
{
    // Without TDsu the note's number loses its "/NC" and is a plain 1 like the invoice's, so the
    // number can't keep the two lines apart.
    change(TBTD::by_code("NC"), [](auto& type) { type.set(TBTD::TDsu, ""); });
    confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", 10}})));
    confirmed(of_agent("A1", draft("NC", 11, hotel, {{"MAC", 1}})));
    EXPECT_GE(generate(), 0);
    wanted.each_row = false;
    list();
    EXPECT_TRUE(has({"10/03/2026", "1", "Bar Aurora", "260,00"}));
    EXPECT_TRUE(has({"11/03/2026", "1", "Hotel Gabbiano", "-190,00"}));
}

TEST_F(Commissions, the_documents_of_a_day_are_listed_by_their_numbers)
{
    // Invoice 9 comes to 9 × 26 = 234 and invoice 10 to 260. Sorted as text, 10 would stand before
    // 9.
    for (int number = 1; number <= 10; ++number)
        confirmed(of_agent("A1", draft("FT", 10, bar, {{"ZUC", number}})));
    EXPECT_GE(generate(), 0);
    wanted.each_row = false;
    list();
    const std::string text = printed->text();
    EXPECT_LT(text.find("234,00"), text.find("260,00")) << text;
}

TEST_F(Commissions, settled_twice_count_once_and_may_then_be_deleted)
{
    sell_a_month();
    EXPECT_GE(generate(), 0);
    wanted.kind = LIPR::Kind::definitive;
    wanted.agents.from = "A2";  // doesn't count
    wanted.period.to = march(15);
    // Set on the present desk, with the panel run directly, since list() would bring a new desk. A
    // no must leave the days unsettled.
    printed->desk.agrees = [](std::string_view) { return false; };
    EXPECT_LT(CommissionListPanel().run(wanted), 0);
    EXPECT_EQ(commissions_settled_to(), 0);
    list();
    // The typed end was the 15th, but settled is up to the last commission listed, that of A1's
    // note, although the list was to begin at A2. One day more is refused to the deletion, and a
    // settled first day to the generation.
    EXPECT_EQ(commissions_settled_to(), march(12));

    CommissionDeletionPanel deletion;
    deletion.prepare();
    deletion.options.up_to = march(13);
    EXPECT_EQ(deletion.refusal().code, refusal::commissions_not_settled);
    EXPECT_EQ(generate({.period = {.from = march(12)}}), refusal::commissions_settled);

    wanted.period.to = 0;
    // Lists those already settled together with A2's of the 20th. A1's totals must still hold one
    // month.
    list();
    EXPECT_EQ(totals_of("A1"), (std::vector<Dec> {380, 19, "3,80"_d}));
    EXPECT_EQ(totals_of("A2"), (std::vector<Dec> {260, 13, "2,60"_d}));
    for (int steps = 0; steps < 7; ++steps) {  // four commissions are read, three go
        printed->desk.stop_after = steps;
        EXPECT_EQ(deletion.run({.up_to = march(12)}), database::code::cancelled) << steps;
        EXPECT_EQ(fixed_amounts().size(), 4u);
    }
    printed->desk.stop_after = -1;

    std::int32_t of_credit_note = 0;
    for (const auto& commission : scan(DBPR::by_agent()))
        if (commission[DBPR::date] == march(12))
            of_credit_note = commission.id;
    // Logging in makes the new session the current one, so the test's own is kept to return to.
    // The colleague holds the credit note's commission while the deletion runs, which has to skip
    // and name it and delete the other two.
    const std::int32_t mine = database::client_session();
    const std::int32_t colleague = ZRTInternalLogin(0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(ZRTLock(DBPR::code, of_credit_note), 0);
    database::use_client_session(mine);
    EXPECT_GE(deletion.run({.up_to = march(12)}), 0);
    EXPECT_EQ(fixed_amounts(), (std::vector<Dec> {-9, 13})) << "the others go";
    EXPECT_TRUE(printed->desk.said.back().starts_with("Provvigioni eliminate: 2. Rimaste"));
    EXPECT_TRUE(printed->desk.said.back().ends_with("\nN. 1/NC del 12/03/2026, MAC"))
        << printed->desk.said.back();
    database::use_client_session(colleague);
    ASSERT_GE(ZRTLogout(), 0);
    database::use_client_session(mine);
    EXPECT_GE(deletion.run({.up_to = march(12)}), 0);
    EXPECT_EQ(fixed_amounts(), std::vector<Dec> {13});
}

TEST_F(Commissions, go_on_after_the_settled_days_and_what_those_have_missed_is_named_until_it_is_written)
{
    const auto proposed = [] {
        CommissionGenerationPanel next;
        next.prepare();
        return next.options;
    };
    const auto generated = [&] {
        EXPECT_GE(generate(proposed()), 0);
        return printed->desk.said.back();
    };
    sell_a_month();
    generated();
    // A run without an end leaves none to go on from. After the list it is the last settled day,
    // the 20th, that moves the proposal.
    EXPECT_EQ(proposed().period.from, 0);
    wanted.kind = LIPR::Kind::definitive;
    list();
    EXPECT_EQ(proposed().period.from, march(21)) << "nobody has typed an end";

    // The first two come late, on a settled day. The message names the credit note alone, as the
    // invoice beside it has no agent to be paid.
    confirmed(of_agent("A1", draft("NC", 20, hotel, {{"ZUC", 5}})));
    confirmed(of_agent("", draft("FT", 20, bar, {{"ZUC", 5}})));
    confirmed(of_agent("A1", draft("FT", 21, bar, {{"ZUC", 10}})));
    const std::string said = generated();
    EXPECT_TRUE(said.starts_with("Provvigioni generate: 1.")) << said;
    EXPECT_TRUE(said.ends_with(":\nN. 2/NC del 20/03/2026")) << said;

    // A commission typed for the same document and customer silences the message, though its day
    // is the 31st. That day also keeps it out of the clearing below, which takes the settled ones.
    Record<DBPR::Stored> by_hand;
    by_hand.set(DBPR::document, "2/NC").set(DBPR::customer, hotel).set(DBPR::date, march(31));
    ASSERT_GT(add_card(by_hand), 0);
    EXPECT_EQ(generated().find("2/NC"), std::string::npos);
    for (const auto& commission : scan(DBPR::by_number()))
        if (commission[DBPR::date] <= commissions_settled_to()) {
            EXPECT_GE(remove_record(commission), 0);
        }
    EXPECT_EQ(generated().find("20/03/2026"), std::string::npos) << "nobody can tell any more";
}

TEST_F(Commissions, missed_by_a_late_invoice_are_told_while_they_can_be_generated)
{
    const auto generated_from = [&](DayNumber day) {
        EXPECT_GE(generate({.period = {.from = day}}), 0);
        return printed->desk.said.back();
    };
    sell_a_month();
    generated_from(0);
    confirmed(of_agent("A1", draft("NC", 19, bar, {{"ZUC", 1}})));
    confirmed(of_agent("A2", draft("FT", 20, hotel, {{"ZUC", 2}})));
    // Both documents came after their days had been generated, and this period starts behind them.
    // Nothing is settled, so they can still be generated, and the message gives the earlier of
    // their days to start from.
    const std::string said = generated_from(march(21));
    EXPECT_TRUE(said.ends_with("senza provvigioni: 2. Ripeti la generazione dal 19/03/2026:"
                               "\nN. 2/NC del 19/03/2026\nN. 3 del 20/03/2026"))
        << said;
    generated_from(march(19));
    EXPECT_EQ(generated_from(march(21)), "Provvigioni generate: 0.");
}

TEST_F(Commissions, missed_after_the_settled_days_are_told_also_once_those_are_deleted)
{
    sell_a_month();
    ASSERT_GE(generate({.period = {.to = march(25)}}), 0);
    wanted.kind = LIPR::Kind::definitive;
    list();
    forget_commissions();
    // The list has settled up to the 20th, the last commission's day, though the generation
    // reached the 25th. This invoice lies between and is told; the three whose commissions were
    // deleted count as paid.
    confirmed(of_agent("A1", draft("FT", 24, bar, {{"ZUC", 1}})));
    ASSERT_GE(generate({.period = {.from = march(26)}}), 0);
    const std::string& said = printed->desk.said.back();
    EXPECT_TRUE(said.ends_with("Ripeti la generazione dal 24/03/2026:\nN. 3 del 24/03/2026")) << said;
}

TEST_F(Commissions, the_markups_of_a_credit_note_mirror_those_of_its_invoice)
{
    change(DBMG::by_code("MAC"),
        [](auto& article) { article[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(80)); });
    sell_a_month();
    EXPECT_GE(generate(), 0);
    // With this as first agent the lines show what was sold, its cost and the difference: 380 less
    // 2 × 80 leaves 220. The ten euro off the note make its markup -100 instead of -110.
    wanted.agents.from = "^^^^";
    list();
    EXPECT_TRUE(has({"MAC", "2,00", "380,00", "160,00", "220,00"}));
    EXPECT_TRUE(has({"MAC", "1,00", "-180,00", "-80,00", "-100,00"}));
    EXPECT_TRUE(has({"ZUC", "10,00", "260,00", "140,00", "120,00"})) << "no supplier's price, but its loads";
}

TEST_F(Commissions, the_markup_of_a_box_counts_the_cost_of_its_pieces)
{
    // A box SC holds 12 pieces, and the supplier's 5 euro are for one piece. Two boxes at 90 sell
    // for 180 and cost 2 × 12 × 5 = 120. A quantity of 3 typed on the card later costs 180 in the
    // same way.
    change(DBMG::by_code("TAZ"), [](auto& cups) {
        cups.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
        cups[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(5));
    });
    Document invoice = of_agent("A1", draft("FT", 10, bar, {{"TAZ", 2}}));
    invoice.rows[0].set(DBRI::unit, "SC").set(DBRI::price, euro(90));
    DocumentTrade trade(invoice);
    aggiorna_sip_dopo_dfsc(trade);
    confirmed(invoice);
    EXPECT_GE(generate(), 0);
    wanted.agents.from = "^^^^";
    list();
    EXPECT_TRUE(has({"TAZ", "2,00", "180,00", "120,00", "60,00"}));

    Sheet sheet(archive(DBPR::code));
    sheet.edit(1);
    EXPECT_EQ(sheet.enter(DBPR::quantity, 3), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GE(sheet.card.save(), 0);
    list();
    EXPECT_TRUE(has({"TAZ", "3,00", "270,00", "180,00", "90,00"}));
}

TEST_F(Commissions, the_card_takes_its_article_and_works_out_the_amounts)
{
    change_settings([](auto status) { status.set(SYST::commissions_printed, march(12)); });
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFli, 2); });
    Record<DBLP::Stored> listed;
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    // The customer buys by list 2, where TAZ costs 25 dollars, 20 euro at 1,25. Ten are 200, less
    // 10 % 180, and 5 % of that is 9.
    listed.set(DBLP::price_list, 2).set(DBLP::price, euro(25)).set(DBLP::currency, "US");
    ASSERT_GT(
        store_record(listed.set(DBLP::article, find_record(DBMG::by_code("TAZ"))[any_card::number]), 0), 0);

    Sheet sheet(archive(DBPR::code));
    sheet.card.start_new();
    CardLogic& card = sheet.fields();
    EXPECT_EQ(sheet.card.check(), refusal::value_needed) << "no list would have it";
    EXPECT_EQ(sheet.choose(DBPR::date, march(12)), refusal::commissions_settled);
    EXPECT_EQ(sheet.choose(DBPR::date, march(13)), 0);
    EXPECT_EQ(sheet.type(DBPR::customer, bar), 0);
    EXPECT_EQ(sheet.type(DBPR::article, "NONE"), refusal::not_in_archive);
    EXPECT_EQ(sheet.type(DBPR::article, "TAZ"), 0);
    card.set(DBPR::quantity, 10);
    card.set(DBPR::fixed_percentage, 5);
    EXPECT_LT(sheet.type(DBPR::discount, "1x"), 0);
    EXPECT_EQ(sheet.type(DBPR::discount, "10"), 0);
    EXPECT_EQ(card[DBPR::FM01::PRTN].euro, 180);
    EXPECT_EQ(card[DBPR::FM01::PRUN].euro, 18);
    EXPECT_EQ(card[DBPR::FM01::PRTO].euro, 9);

    EXPECT_EQ(sheet.type(DBPR::article, "MAC"), 0);
    // Plays a colleague who settles the 13th while the card is open. The day was accepted when it
    // was chosen, so check() has to ask again before the card is saved.
    change_settings([](auto status) { status.set(SYST::commissions_printed, march(13)); });
    EXPECT_EQ(sheet.card.check(), refusal::commissions_settled) << "meanwhile";
    EXPECT_EQ(sheet.choose(DBPR::date, march(14)), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    const auto stored = find_record(DBPR::by_number(sheet.card.save().code));
    // 5 % of one MAC at 190. The ten pieces and the 10 % typed for TAZ no longer count, while the
    // typed percentage does.
    EXPECT_EQ(stored[DBPR::fixed_amount].euro, "9,50"_d);
    EXPECT_EQ(stored[DBPR::net_price].euro, 190);
}

// The next list would pay it once more.
TEST_F(Commissions, that_are_settled_keep_their_date)
{
    sell_a_month();
    ASSERT_GE(generate(), 0);
    Sheet sheet(archive(DBPR::code));
    sheet.edit(1);
    const DayNumber day = sheet.fields()[DBPR::date];
    // The day is settled first with the card already open, then before it is opened again. Both
    // times another day can be chosen and it is check() that refuses; with the old day back the
    // card passes.
    change_settings([&](auto status) { status.set(SYST::commissions_printed, day); });
    ASSERT_EQ(sheet.choose(DBPR::date, static_cast<DayNumber>(day + 1)), 0);
    EXPECT_EQ(sheet.card.check(), refusal::commission_paid);
    ASSERT_GE(sheet.card.show(1), 0) << "settled before it is opened again";
    ASSERT_GE(sheet.card.edit(), 0);
    ASSERT_EQ(sheet.choose(DBPR::date, static_cast<DayNumber>(day + 1)), 0);
    EXPECT_EQ(sheet.card.check(), refusal::commission_paid);
    sheet.fields().set(DBPR::date, day);
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(Commissions, an_agent_takes_a_suppliers_name_and_his_categorys_percentage)
{
    ASSERT_GT(store_record(Record<TBCP::Stored>().set(TBCP::PVCD, "K").set(TBCP::PVba, 8), 0), 0);
    Sheet sheet(archive(DBAG::code));
    sheet.card.start_new();
    EXPECT_EQ(sheet.type(DBAG::agent, "A1"), refusal::code_taken);
    EXPECT_EQ(sheet.type(DBAG::supplier, "F00005"), 0);
    // Taking the supplier off again must leave the name and AGPI that came with him on the card.
    EXPECT_EQ(sheet.type(DBAG::supplier, ""), 0);
    EXPECT_EQ(sheet.type(DBAG::commission_category, "K"), 0);
    EXPECT_EQ(sheet.text(DBAG::name), "Officina Belli");
    EXPECT_EQ(sheet.text(DBAG::AGPI), "09527140207");
    EXPECT_EQ(sheet.fields()[DBAG::commission], 8);
}

}
