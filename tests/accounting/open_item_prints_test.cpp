/*
 * Prints the lists, statements and reminders of open items and compares the texts on their pages
 * with figures worked out from the entries of MarchBooks. A test may add invoices, payments or
 * bills, fills LIPA::Options through asked or aged_statement, and calls list_paperte while a
 * Printed collects the pages and the questions to the person. Bills decide what a reminder may ask
 * for, and money on account is set against what is due first. One test compares the totals of
 * random items across the groupings, and the last reads the text file of the dump.
 */
#include "norvo/accounting/prints/open_item_prints.h"

#include "database/records.h"
#include "norvo/accounting/prints/due_list.h"
#include "norvo/exchange/due_dates_dump.h"
#include "norvo/session/paths.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "tests/accounting/bill_card.h"
#include "tests/accounting/month_fixture.h"

#include <random>
#include <set>

namespace norvo {

using enum LIPA::Print;
using OpenItemPrints = MarchBooks;

// Sets the kind and the detail and nothing else; the tests narrow the remaining options
// themselves.
static LIPA::Options asked(LIPA::Print print, LIPA::Detail detail = LIPA::Detail::instalments)
{
    LIPA::Options wanted;
    wanted.print = print;
    wanted.detail = detail;
    return wanted;
}

// The statement of one customer, with the age of what he owes.
static LIPA::Options aged_statement(const std::string& customer, DayNumber until = 0)
{
    LIPA::Options wanted = asked(customer_statements);
    wanted.ageing = true;
    // The same code at both ends makes a range of one. An until of 0 sets no last day.
    wanted.parties = {customer, customer};
    wanted.dates.to = until;
    return wanted;
}

// The bill of each instalment.
static void draw_bills(ItemHead item, const std::function<void(Record<DBEF::Stored>&)>& mark)
{
    // mark runs when the bill is filled in but not yet stored, so it can set flags and also
    // replace the amount.
    for (const rules::Instalment& instalment : schedule_of(item)) {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, item[DBPA::party]).set(DBEF::due, instalment.due);
        // The bill has no id of the item: document, date and amount tie the two together.
        bill[DBEF::document[0]]
            .set(DBEF::Document::reference, item[DBPA::document])
            .set(DBEF::Document::date, item[DBPA::document_date])
            .set(DBEF::Document::instalment, instalment.amount);
        mark(bill);
        // A failure here leaves draw_bills, but the test that called it goes on.
        ASSERT_TRUE(add_card(bill).ok());
    }
}

TEST_F(OpenItemPrints, all_give_the_figures_of_the_month)
{
    // On 31 March the customers' 2.341,54 is the credit note of 198,19, already past its day, set
    // against 2.539,73 to come: 984,87, 984,86 and 570,00. Suppliers have 381,13 and 1.491,20,
    // together 1.872,33. The cash flow takes this from the customers' columns: 1.554,87 less
    // 1.872,33 is -317,46, and 2.539,73 less 1.872,33 is 667,40. The invoices come to 2.872,33
    // because the 1.000,00 paid is not taken off there. The 4,00 days run from the invoice of the
    // 12th to its payment on the 16th.
    const std::pair<LIPA::Print, std::vector<std::vector<std::string>>> cases[] = {
        {LIPA::Print::archive,
            {{"F00004", "214", "2.491,20", "1.491,20"}, {"PAG", "-1.000,00"},
                {"C00002", "1.364,39", "0,00"}}},
        {customers,
            {{"30/04/2026", "984,87"}, {"31/05/2026", "984,86"}, {"17/03/2026", "-198,19"},
                {"19/04/2026", "570,00"}, {"Totale generale", "-198,19", "2.539,73", "2.341,54"}}},
        {suppliers, {{"30/04/2026", "1.491,20"}, {"06/04/2026", "381,13"}, {"Totale generale", "1.872,33"}}},
        {customers_by_date,
            {{"19/04/2026", "Comune di Valfonda", "570,00"}, {"Totale generale", "2.341,54"}}},
        {suppliers_by_date, {{"Totale generale", "1.872,33"}}},
        {customer_statements, {{"Saldo", "(media gg. 4,00)", "0,00"}, {"Saldo Totale", "-198,19"}}},
        {supplier_statements, {{"Saldo", "1.491,20"}}},
        {customers_by_age,
            {{"ALTR", "-198,19", "-198,19"}, {"Totale", "1.554,87", "0,00", "984,86", "2.539,73"}}},
        {suppliers_by_age, {{"ALTR", "1.872,33", "1.872,33"}}},
        {cash_flow, {{"ALTR", "-317,46", "984,86", "667,40"}}},
        {customers_by_agent, {{"Totale agente: Nessun agente", "2.341,54"}, {"Totale generale", "2.341,54"}}},
        {suppliers_by_bank, {{"Totale Nessuna banca assegnata", "1.872,33"}}},
        {payments, {{"Totale", "1.000,00"}}},
        {invoices, {{"Totale", "2.872,33"}}},
    };
    for (const auto& [print, lines] : cases)
        expect_lines(list_paperte, asked(print), lines);
}

TEST_F(OpenItemPrints, summaries_have_a_line_for_each_group_of_customers)
{
    // The group is set after the invoice was written, and the page still follows it: ENTI takes
    // its 570,00 out of the 1.554,87 and the 2.539,73 that ALTR had.
    change(DBCF::by_code("C00003"), DBCF::CFgr, "ENTI");
    expect_lines(list_paperte, asked(customers_by_age),
        {{"ENTI", "570,00", "570,00"}, {"ALTR", "984,87", "1.969,73"}});
}

TEST_F(OpenItemPrints, summaries_have_all_customers_after_the_statement_of_one)
{
    OpenItemPrintsPanel panel;
    panel.options = aged_statement("C00002");
    // prepare runs again after each change of print. For the summary the choice of C00002 must not
    // count, or 2.539,73 could not come out; back at the statements the choice must be there
    // again.
    panel.prepare();
    panel.options.print = customers_by_age;
    panel.prepare();
    expect_lines(list_paperte, panel.options, {{"Totale", "1.554,87", "0,00", "984,86", "2.539,73"}});
    panel.options.print = customer_statements;
    panel.prepare();
    EXPECT_EQ(panel.options.parties.from, "C00002");
    EXPECT_EQ(panel.options.parties.to, "C00002");
}

TEST_F(OpenItemPrints, no_page_has_totals_alone)
{
    // Adds fifty invoices one at a time and prints after each, so that the end of the list moves
    // down the page step by step and over its edge. number / 2 keeps the days between 5 and 29
    // March.
    for (int number = 10; number < 60; ++number) {
        invoice(number / 2, "FV", "C00002", std::to_string(number) + "/NC", "BB",
            {line(sales, "10", "22", "2,20")});
        for (const LIPA::Print print : {customers_by_date, customers_by_agent, reminders}) {
            LIPA::Options wanted = asked(print);
            wanted.parties = {"C00002", "C00002"};
            Printed printed;
            list_paperte(wanted);
            // The agent's heading is repeated on the pages after the first, and the other two
            // prints do not have it.
            EXPECT_EQ(printed.count({"Agente: Nessun agente (segue)"}),
                print == customers_by_agent ? std::ssize(printed.pages) - 1 : 0);
            EXPECT_EQ(printed.count({"Scadenza"}), std::ssize(printed.pages));
            // The open documents of C00002 end in /NC, the fixture's credit note too, so a page
            // without such a text would have nothing but headings and totals.
            for (const platform::Page& page : printed.pages)
                EXPECT_TRUE(std::ranges::any_of(
                    page.texts, [](const auto& text) { return text.text.ends_with("/NC"); }))
                    << number << ", print " << static_cast<int>(print);
        }
    }
}

TEST_F(OpenItemPrints, totals_stand_under_their_columns)
{
    for (const LIPA::Print print : {customers, customers_by_agent, suppliers, suppliers_by_bank}) {
        Printed printed;
        list_paperte(asked(print));
        // Figures line up on the right, so right edges are compared, and a set lets the same edge
        // come up more than once. For suppliers 1.872,33 stands under both headings, as nothing of
        // it is overdue.
        std::set<int> headings, totals;
        for (const auto& text : printed.pages.at(0).texts)
            if (text.text == "A scadere" || text.text == "Residuo")
                headings.insert(text.box.right);
            else if (text.text == "2.341,54" || text.text == "2.539,73" || text.text == "1.872,33")
                totals.insert(text.box.right);
        EXPECT_EQ(totals, headings) << static_cast<int>(print);
    }
}

TEST_F(OpenItemPrints, take_only_what_is_selected)
{
    LIPA::Options wanted = asked(customers);
    // Takes 984,87 of 30 April and 570,00 of 19 April; the other instalment of C00001 falls in
    // May.
    wanted.dates = {on(19, 4), on(30, 4)};
    expect_lines(list_paperte, wanted, {{"Totale generale", "1.554,87"}});
    // The range now ends at a supplier, yet a print of customers leaves out F00004, whose 1.491,20
    // is due on 30 April.
    wanted.parties = {"C00002", "F00005"};
    expect_lines(list_paperte, wanted, {{"Totale generale", "570,00"}});
    // BB does not match BB30, the terms of C00003, and a list without items has no page at all.
    wanted.terms = "BB";
    Printed nothing;
    list_paperte(wanted);
    EXPECT_TRUE(nothing.pages.empty());
}

TEST_F(OpenItemPrints, bound_and_rank_what_is_overdue)
{
    // This invoice and the next are due on 31 March, the clock's own day, and that already counts
    // as overdue.
    invoice(31, "FV", "C00003", "4", "BB", {line(sales, "100", "22", "22")});
    invoice(31, "FV", "C00001", "5", "BB", {line(sales, "10", "22", "2,20")});
    LIPA::Options wanted = asked(customers, LIPA::Detail::lines);
    // The upper end belongs to the range: the 122,00 of C00003 is in, while the 12,20 of C00001
    // and the credit of C00002 are out. The 570,00 that C00003 owes for April still comes along,
    // which makes 692,00.
    wanted.overdue = {rules::in_both(100), rules::in_both(122)};
    expect_lines(list_paperte, wanted, {{"Totale generale", "122,00", "570,00", "692,00"}});
    Printed bounded;
    list_paperte(wanted);
    EXPECT_NE(bounded.text().find("Scaduto da 100,00 a 122,00"), std::string::npos) << bounded.text();

    Printed ranking;
    list_paperte(asked(customers, LIPA::Detail::ranking));
    // The 122,00 overdue comes before the 12,20, while the order of the codes would put Bar Aurora
    // first. The total of 134,20 leaves the credit note out.
    EXPECT_LT(ranking.text().find("Valfonda"), ranking.text().find("Aurora"));
    EXPECT_TRUE(ranking.has_line({"Totale generale", "134,20"})) << ranking.text();
}

TEST_F(OpenItemPrints, reminders_are_a_letter_to_each_who_owes)
{
    for (const auto print : {reminders, reminders_by_agent}) {
        LIPA::Options wanted = asked(print);
        // Up to this day the letters ask for 984,87 and 570,00, and not for the instalment of 31
        // May.
        wanted.dates.to = on(30, 4);
        Printed printed;
        list_paperte(wanted);
        EXPECT_EQ(printed.pages.size(), 2u) << "not to Hotel Gabbiano, who has only a credit note";
        EXPECT_TRUE(printed.has_line({"Totale", "984,87"})) << printed.text();
    }
}

TEST_F(OpenItemPrints, no_reminder_speaks_of_a_bill_that_was_paid)
{
    LIPA::Options wanted = asked(reminders);
    wanted.dates.to = on(30, 4);
    // Both instalments get a paid bill, though no payment is entered in the journal. The one page
    // that is left is the letter to C00003.
    for (const auto& item : scan(DBPA::by_document("C00001")))
        draw_bills(item, [](auto& bill) { bill.set(DBEF::paid); });
    Printed printed;
    list_paperte(wanted);
    EXPECT_EQ(printed.pages.size(), 1u);
    EXPECT_FALSE(printed.has_line({"Totale", "984,87"})) << printed.text();
}

TEST_F(OpenItemPrints, who_has_paid_the_second_bill_is_reminded_of_the_first)
{
    for (const auto& item : scan(DBPA::by_document("C00001")))
        draw_bills(item, [](auto& bill) { bill.set(DBEF::paid, bill[DBEF::due] == on(31, 5)); });
    LIPA::Options wanted = asked(reminders);
    wanted.dates.to = on(31, 5);
    wanted.parties = {"C00001", "C00001"};
    expect_lines(list_paperte, wanted, {{"30/04/2026", "984,87"}, {"Totale", "984,87"}});
    // Now the money for the paid bill reaches the books. Set against the older instalment it would
    // leave 0,01 of April to ask for; the letter must stay as it was.
    transfer(31, "INC", bank, "C00001", "263", "984,86");
    expect_lines(list_paperte, wanted, {{"30/04/2026", "984,87"}, {"Totale", "984,87"}});
}

// He would pay twice. Once its day is over the bill may have come back: the person knows.
TEST_F(OpenItemPrints, no_reminder_asks_for_what_the_bank_collects)
{
    const auto send = [](auto& bill) { bill.set(DBEF::definitive); };
    for (const auto& item : scan(DBPA::by_document("C00001")))
        draw_bills(item, send);
    // Due on 20 March, so the day of this bill is over, while those of April and May are still to
    // come.
    invoice(20, "FV", "C00001", "7", "BB", {line(sales, "100", "22", "22")});
    draw_bills(find_record(DBPA::by_document("C00001", "26", "7")), send);
    // of_collected is the person's answer about bills whose day is over. It has to be in place
    // before the print starts, and the message must name the bill whichever answer follows.
    const auto reminded_until = [](DayNumber until, bool of_collected) {
        LIPA::Options wanted = asked(reminders);
        wanted.parties = {"C00001", "C00001"};
        wanted.dates.to = until;
        Printed printed;
        printed.desk.decides = [=](auto) { return of_collected; };
        list_paperte(wanted);
        EXPECT_NE(printed.desk.said.at(0).find("20/03/26, Bar Aurora: 122,00"), std::string::npos);
        return printed.text();
    };
    for (const DayNumber until : {on(30, 4), on(31, 5)}) {
        // After a no there is nothing to ask for, since the bank has the other two bills as well.
        EXPECT_EQ(reminded_until(until, false), "");
        EXPECT_NE(reminded_until(until, true).find("122,00"), std::string::npos);
    }
    // Bill 1 was drawn first and is that of 30 April. Once it is unpaid its 984,87 is asked for
    // again, while the no still keeps the 122,00 out.
    BillCard(archive(DBEF::code)).press(1, unpaid);
    const std::string letter = reminded_until(on(31, 5), false);
    EXPECT_NE(letter.find("984,87"), std::string::npos);
    EXPECT_EQ(letter.find("122,00"), std::string::npos);
}

TEST_F(OpenItemPrints, no_reminder_asks_for_either_of_two_bills_of_a_day)
{
    // Two rounds put two bills on the same day: 500,00 paid and 484,87 sent to the bank make up
    // the 984,87 of 30 April.
    for (const auto& [amount, mark] : {std::pair("500", DBEF::paid), {"484,87", DBEF::definitive}})
        for (const auto& item : scan(DBPA::by_document("C00001")))
            draw_bills(item, [&](auto& bill) {
                bill.set(mark);
                // Replaces the full instalment that draw_bills has just filled in.
                bill[DBEF::document[0]].set(
                    DBEF::Document::instalment, rules::in_both(rules::Dec::typed(amount)));
            });
    LIPA::Options wanted = asked(reminders);
    wanted.parties = {"C00001", "C00001"};
    wanted.dates.to = on(30, 4);
    Printed printed;
    list_paperte(wanted);
    EXPECT_TRUE(printed.pages.empty()) << printed.text();
}

TEST_F(OpenItemPrints, a_credit_note_is_set_off_in_its_bill_alone)
{
    using namespace DBEF::Document;
    invoice(20, "FV", "C00002", "7", "BB", {line(sales, "350", "22", "77")});
    invoice(21, "FV", "C00002", "8", "BB30FM", {line(sales, "500", "22", "110")});
    Record<DBEF::Stored> bill;
    bill.set(DBEF::party, "C00002").set(DBEF::due, on(30, 4));
    // The bill is for 610,00 less the credit note of 198,19, that is 411,81.
    bill[DBEF::document[0]].set(reference, "8").set(date, on(21)).set(instalment, rules::in_both(610));
    bill[DBEF::document[1]].set(reference, "1/NC").set(date, on(17));
    bill[DBEF::document[1]].set(instalment, rules::in_both(rules::Dec::typed("-198,19")));
    const std::int32_t number = add_card(bill).code;
    ASSERT_GT(number, 0);
    LIPA::Options wanted = asked(reminders);
    wanted.parties = {"C00002", "C00002"};
    // Invoice 7 is due and the bill is not. The credit note belongs to the bill, so it takes
    // nothing off the 427,00.
    expect_lines(list_paperte, wanted, {{"Totale", "427,00"}});
    wanted.dates.to = on(30, 4);
    // Now the bill's day is included, and its 411,81 comes on top of the 427,00.
    expect_lines(list_paperte, wanted, {{"Totale", "838,81"}});
    const auto send = [&](bool is_sent) {
        EXPECT_GT(change_card<DBEF::Stored>(
                      number, [&](auto& card) { return card.set(DBEF::definitive, is_sent), 0; })
                      .code,
            0);
    };
    // With the bill at the bank both its invoice and its credit note are left out.
    send(true);
    expect_lines(list_paperte, wanted, {{"Totale", "427,00"}});
    send(false);
    transfer(31, "INC", bank, "C00002", "268", "411,81");  // what the bill was for, all for the invoice
    // Invoice 8 keeps 198,19 open and the credit note cancels it, so 427,00 remains.
    expect_lines(list_paperte, wanted, {{"Totale", "427,00"}});
    wanted.dates.to = 0;
    // An unpaid bill lets go of its credit note, which now lowers what is due today: 427,00 less
    // 198,19 is 228,81.
    ASSERT_GT(
        change_card<DBEF::Stored>(number, [](auto& card) { return card.set(DBEF::unpaid), 0; }).code, 0);
    expect_lines(list_paperte, wanted, {{"Totale", "228,81"}});
}

TEST_F(OpenItemPrints, a_credit_note_is_set_off_in_several_bills)
{
    using namespace DBEF::Document;
    invoice(20, "FV", "C00002", "7", "BB", {line(sales, "350", "22", "77")});
    invoice(21, "NCV", "C00002", "2/NC", "BB", {line(sales, "100,04", "22", "22,01")});
    // Two bills with nothing but credit notes take twice 50,00 of the 122,05 and twice 99,10 of
    // the 198,19.
    for (const int month : {4, 5}) {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, "C00002").set(DBEF::due, on(30, month));
        bill[DBEF::document[0]].set(reference, "2/NC").set(date, on(21)).set(instalment, rules::in_both(-50));
        bill[DBEF::document[1]].set(reference, "1/NC").set(date, on(17));
        bill[DBEF::document[1]].set(instalment, rules::in_both(rules::Dec::typed("-99,10")));
        ASSERT_TRUE(add_card(bill).ok());
    }
    LIPA::Options wanted = asked(reminders);
    wanted.parties = {"C00002", "C00002"};
    // The bills have 198,20 of a note of 198,19, and that cent too many must not raise the total:
    // 427,00 less 22,05 is 404,95.
    expect_lines(list_paperte, wanted, {{"Totale", "404,95"}});  // less the 22,05 that no bill has
}

TEST_F(OpenItemPrints, a_statement_tells_the_age_of_what_is_open)
{
    LIPA::Options wanted = asked(supplier_statements);
    wanted.ageing = true;
    // Neither supplier has anything overdue: 1.491,20 falls due on 30 April and 381,13 on 6 April.
    expect_lines(list_paperte, wanted, {{"1.491,20", "0,00"}, {"0,00", "0,00", "381,13"}});
}

TEST_F(OpenItemPrints, how_all_pay_stands_in_no_customers_letter)
{
    Printed printed;
    list_paperte(asked(customer_statements));
    // The month has three customers, so a fourth page shows that something besides their letters
    // was printed.
    ASSERT_GT(printed.pages.size(), 3u);
    // lines counts the pages from 1, the vector of pages from 0.
    for (std::size_t page = 1; page <= printed.pages.size(); ++page) {
        const bool is_letter = std::ranges::any_of(
            printed.pages[page - 1].texts, [](const auto& text) { return text.text == "SPETTABILE"; });
        const auto lines = printed.lines(page);
        const bool has_average = std::ranges::any_of(
            lines, [](const std::string& line) { return line.starts_with("Giorni di pagamento"); });
        // Unequal means one of the two: a letter without the average, or a page with the average
        // that is no letter.
        EXPECT_NE(is_letter, has_average) << page;
    }
}

TEST_F(OpenItemPrints, a_credit_note_lowers_what_is_overdue)
{
    invoice(20, "FV", "C00002", "7", "BB", {line(sales, "350", "22", "77")});
    auto customer = find_record(DBCF::by_code("C00002"));
    ASSERT_GE(store_record(customer.set(DBCF::CFFI, rules::in_both(300)), customer.id), 0);
    const LIPA::Options wanted = aged_statement("C00002");
    // 427,00 less the credit note of 198,19 is 228,81. A CFFI of 300 leaves 71,19 over, and one of
    // 228,81 below leaves nothing.
    expect_lines(list_paperte, wanted, {{"Saldo Totale", "228,81"}, {"228,81", "71,19"}});
    ASSERT_GE(
        store_record(customer.set(DBCF::CFFI, rules::in_both(rules::Dec::typed("228,81"))), customer.id), 0);
    expect_lines(list_paperte, wanted, {{"228,81", "0,00", "0,00", "0,00", "0,00", "0,00", "0,00"}});
}

TEST_F(OpenItemPrints, bills_that_came_back_without_costs_wait_for_their_customer_from_then_on)
{
    invoice(5, "FV", "C00001", "9", "RB3060", {line(sales, "1000", "22", "220")});
    // The scan meets the fixture's invoice 3 as well, but that is of 31 March and so later than
    // both statements.
    for (const auto& item : scan(DBPA::by_document("C00001")))
        draw_bills(item, [](auto&) {});
    // This entry clears the customer and that of the 20th charges him again. The statement to the
    // 9th is from before both and has 1.220,00 in one figure; that to the 30th has the two
    // instalments of 610,00.
    transfer(10, "GIRE", "11.02.001", "C00001", "269", "1220");
    transfer(20, "INSO", "C00001", bank, "269", "1220");
    expect_lines(list_paperte, aged_statement("C00001", on(30)),
        {{"0,00", "0,00", "0,00", "610,00", "610,00", "0,00"}});
    expect_lines(list_paperte, aged_statement("C00001", on(9)),
        {{"0,00", "1.220,00", "0,00", "0,00", "0,00", "0,00"}});
}

TEST_F(OpenItemPrints, a_bill_that_was_marked_as_unpaid_later_was_still_collected_on_a_past_day)
{
    invoice(5, "FV", "C00002", "9", "RB3060", {line(sales, "1000", "22", "220")});
    draw_bills(find_record(DBPA::by_document("C00002", "26", "9")), [](auto&) {});
    // The mark is made today, 31 March, on the first of the two bills. To the 9th it must not
    // count, so 1.220,00 still stands in one figure; to the 31st the two 610,00 stand apart.
    BillCard(archive(DBEF::code)).press(1, unpaid);
    expect_lines(list_paperte, aged_statement("C00002", on(9)),
        {{"0,00", "1.220,00", "0,00", "0,00", "0,00", "0,00"}});
    // The credit note of 17 March comes in here, and was too late for the statement to the 9th.
    expect_lines(list_paperte, aged_statement("C00002", on(31)),
        {{"-198,19", "610,00", "610,00", "0,00", "0,00", "0,00"}});
}

TEST_F(OpenItemPrints, money_on_account_pays_what_is_due_first)
{
    transfer(20, "INC", bank, "C00001", "", "1000");
    transfer(20, "INC", bank, "C00002", "", "50");
    // Bar Aurora's 1.000,00 comes off both 2.539,73 and 2.341,54. The 50,00 of Hotel Gabbiano
    // comes off neither, as he has nothing open but a credit note.
    expect_lines(list_paperte, asked(customers),
        {{"In acconto", "-1.000,00", "-1.000,00"}, {"Totale Bar Aurora", "969,73"},
            {"Totale generale", "1.539,73", "1.341,54"}});
    LIPA::Options wanted = asked(customers);
    wanted.dates = {on(1, 5), on(31, 5)};  // 984,87 of it is for April
    // What is left of the 1.000,00 lowers the instalment of May: 984,86 less 15,13 is 969,73.
    expect_lines(list_paperte, wanted, {{"In acconto", "-15,13"}, {"Totale generale", "969,73"}});

    const auto reminded = [](DayNumber until) {
        LIPA::Options wanted = asked(reminders);
        wanted.parties = {"C00001", "C00001"};
        wanted.dates.to = until;
        Printed printed;
        list_paperte(wanted);
        return printed.pages.empty() ? "" : printed.text();
    };
    EXPECT_EQ(reminded(on(30, 4)), "") << "he has paid that";
    // Up to May the letter shows the payment in full: 1.969,73 less 1.000,00 is 969,73.
    EXPECT_NE(reminded(on(31, 5)).find("In acconto  -1.000,00\nTotale  969,73"), std::string::npos)
        << reminded(on(31, 5));
}

TEST_F(OpenItemPrints, a_statement_has_the_money_on_account_of_its_days)
{
    transfer(10, "INC", bank, "C00003", "", "300");
    transfer(10, "INC", bank, "C00002", "", "40");
    // Moves the 300 from the account to invoice 2: the customer is debited in one row and credited
    // on item 262 in the other, with # as the opposite side of both.
    JournalEntry taken = new_entry(DBPN::general, "COMP", on(25));
    taken.rows = {{"C00003", "#", "", 300, {}, {}}, {"#", "C00003", "262", {}, 300, {}}};
    ASSERT_GT(write_entry(taken).code, 0);
    const auto statement = [](const std::string& customer, DayNumber from, DayNumber to) {
        LIPA::Options wanted = aged_statement(customer, to);
        wanted.dates.from = from;
        Printed printed;
        list_paperte(wanted);
        return printed.pages.empty() ? "" : printed.text();
    };
    const auto has = [](const std::string& text, std::string_view words) {
        return text.find(words) != std::string::npos;
    };
    // On the 24th the 300,00 is still on account: 570,00 less 300,00 is 270,00, and the ageing
    // must come to the same.
    const std::string before = statement("C00003", 0, on(24));
    EXPECT_TRUE(has(before, "In acconto  -300,00\nSaldo Totale  270,00")) << before;
    EXPECT_TRUE(has(before, "0,00  0,00  270,00")) << before;
    // After the entry of the 25th the invoice itself stands at 270,00, and nothing is on account.
    const std::string now = statement("C00003", 0, 0);
    EXPECT_FALSE(has(now, "In acconto")) << now;
    EXPECT_TRUE(has(now, "Saldo  270,00")) << now;
    // The first invoice of C00002 is of the 12th, so to the 11th there is nothing but the 40,00,
    // and that alone is enough for a statement.
    const std::string alone = statement("C00002", 0, on(11));
    EXPECT_TRUE(has(alone, "Hotel Gabbiano") && has(alone, "In acconto  -40,00")) << alone;
    // Neither his documents nor the 40,00 fall in these days, so nothing is printed.
    EXPECT_EQ(statement("C00002", on(26), on(31)), "");
}

TEST_F(OpenItemPrints, money_on_account_is_on_the_statement_of_the_agent_whose_item_it_pays)
{
    invoice(31, "FV", "C00003", "7", "BB30", {line(sales, "100", "22", "22")});
    for (auto& item : scan(DBPA::by_document("C00003"))) {
        // A1 gets document 2, due on 19 April, and A2 gets document 7, due on 30 April.
        item.set(DBPA::agent, item[DBPA::document] == "7" ? "A2" : "A1");
        ASSERT_TRUE(store_record(item).ok());
    }
    transfer(30, "INC", bank, "C00003", "", "50");
    const auto statement_of = [](const std::string& agent, DayNumber until = 0) {
        LIPA::Options wanted = aged_statement("C00003", until);
        wanted.agents = {agent, agent};
        Printed printed;
        list_paperte(wanted);
        return printed.text();
    };
    const std::string first = statement_of("A1"), second = statement_of("A2");
    // The 50,00 pays what is due first, and that is A1's invoice: 570,00 less 50,00 is 520,00.
    EXPECT_NE(first.find("In acconto  -50,00\nSaldo Totale  520,00"), std::string::npos) << first;
    EXPECT_NE(second.find("122,00"), std::string::npos) << second;
    EXPECT_EQ(second.find("In acconto"), std::string::npos) << second;

    transfer(31, "INC", bank, "C00003", "", "600");  // more than the first owes
    // On the 31st there is 650,00 on account, 80,00 more than A1's invoice. The statement to the
    // 30th must know of the first 50,00 alone.
    const std::string earlier = statement_of("A1", on(30));
    EXPECT_NE(earlier.find("In acconto  -50,00\nSaldo Totale  520,00"), std::string::npos) << earlier;
}

TEST_F(OpenItemPrints, a_statement_goes_by_the_days_of_its_documents)
{
    // Written after invoice 3 and with a higher number, so it comes first by its date and nothing
    // else.
    invoice(9, "FV", "C00001", "9", "BB30", {line(sales, "100", "22", "22")});
    Printed printed;
    list_paperte(aged_statement("C00001"));
    const std::string text = printed.text();
    EXPECT_LT(text.find("09/03/2026  9"), text.find("31/03/2026  3")) << text;
}

TEST_F(OpenItemPrints, suppliers_invoices_go_by_their_days)
{
    // Written later than 214 and higher in number, but earlier in date.
    invoice(9, "FA", "F00004", "900", "BB30", {line("30.01.001", "100", "22", "22")});
    Printed printed;
    list_paperte(asked(invoices));
    const std::string text = printed.text();
    EXPECT_LT(text.find("09/03/2026  900"), text.find("25/03/2026  214")) << text;
}

TEST_F(OpenItemPrints, a_statement_to_a_past_day_has_the_ageing_of_that_day)
{
    LIPA::Options wanted = asked(customer_statements);
    wanted.ageing = true;
    wanted.dates.to = on(15);  // a day before the money came
    // The books have this invoice at 0,00 today, so its balance has to be worked back to the 15th.
    expect_lines(list_paperte, wanted, {{"1.364,39", "0,00"}});

    // By this clock the 570,00 is overdue, but on 31 March it was not, and the ageing goes by the
    // last day of the statement.
    install_clock([] { return DateRecord {.year = 2026, .month = 5, .day = 15}; });
    wanted.dates.to = on(31);
    wanted.parties = {"C00003", "C00003"};
    expect_lines(list_paperte, wanted, {{"0,00", "570,00", "0,00"}});  // due on 19 April
}

TEST_F(OpenItemPrints, what_was_paid_before_a_statement_begins_is_not_owed)
{
    transfer(10, "INC", bank, "C00003", "262", "570");
    LIPA::Options wanted = aged_statement("C00003");
    // The payment is older than this day and than the invoice it pays. It is printed all the same,
    // or the statement would claim 570,00 that nobody owes.
    wanted.dates.from = on(15);
    Printed printed;
    list_paperte(wanted);
    EXPECT_TRUE(printed.has_line({"19/03/2026", "570,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"10/03/2026", "-570,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Saldo", "0,00"})) << printed.text();
    // A 570,00 beside 0,00 would mean that the ageing still takes the invoice as open.
    EXPECT_FALSE(printed.has_line({"570,00", "0,00"})) << printed.text();
}

TEST_F(OpenItemPrints, a_schedule_of_past_days_says_whose_balances_it_has)
{
    // The balances are those of 10 May, while the due dates stop at 30 April, and the page has to
    // state both.
    install_clock([] { return DateRecord {.year = 2026, .month = 5, .day = 10}; });
    LIPA::Options wanted = asked(customers);
    wanted.dates.to = on(30, 4);
    Printed printed;
    list_paperte(wanted);
    EXPECT_NE(printed.text().find("Situazione al 10/05/2026"), std::string::npos) << printed.text();
    EXPECT_NE(printed.text().find("Scadenze fino al 30/04/2026"), std::string::npos) << printed.text();
}

TEST_F(OpenItemPrints, payments_count_by_their_own_day)
{
    LIPA::Options wanted = asked(payments);
    wanted.dates = {on(26), on(28)};  // the invoice is of the 25th
    expect_lines(list_paperte, wanted, {{"Totale", "1.000,00"}});
    // This range has the day of the invoice but not that of the payment, the 27th.
    wanted.dates = {on(25), on(26)};
    Printed none;
    list_paperte(wanted);
    EXPECT_TRUE(none.pages.empty()) << none.text();
}

// The last figure of each line that begins so, added up.
static std::string total_of(const LIPA::Options& wanted, std::string_view title)
{
    Printed printed;
    list_paperte(wanted);
    rules::Dec sum;
    // Takes a copy of the line, because the thousands points are removed before the figure is
    // read. The two spaces end the title, so that Totale does not match Totale generale.
    for (std::string line : printed.lines())
        if (std::erase(line, '.'); line.starts_with(std::string(title) + "  "))
            sum = sum + rules::Dec::typed(line.substr(line.rfind(' ') + 1));
    return sum.at(2).text();
}

TEST_F(OpenItemPrints, every_grouping_of_any_items_comes_to_their_balances)
{
    // The seed is fixed, so a failure comes back on the next run with the same items.
    std::mt19937 dice(13);
    const auto one_of
        = [&](std::initializer_list<const char*> all) { return all.begin()[dice() % all.size()]; };
    // The cents run from 10 to 99 and so have two digits.
    const auto amount
        = [&] { return std::to_string(1 + dice() % 900) + ',' + std::to_string(10 + dice() % 90); };
    // One supplier gets a bank and the other does not, which gives the print by bank two groups.
    auto banked = find_record(DBCF::by_code("F00004"));
    ASSERT_TRUE(store_record(banked.set(DBCF::CFbz, "BANCA"), banked.id).ok());
    for (int number = 300; number < 420; ++number) {
        const bool sale = dice() % 2;
        const std::string party
            = sale ? one_of({"C00001", "C00002", "C00003"}) : one_of({"F00004", "F00005"});
        const std::string reason = sale ? one_of({"FV", "FV", "NCV"}) : one_of({"FA", "FA", "NCA"});
        invoice(31, reason, party, std::to_string(number), one_of({"BB", "BB30FM", "RB3060"}),
            {line(sale ? sales : "30.01.001", amount(), "22", amount())});
        // None, one or two payments, whose random amounts need not fit the invoice, so a balance
        // may pass zero.
        for (auto payments = dice() % 3; payments > 0; --payments)
            transfer(31, sale ? "INC" : "PAG", sale ? bank : party, sale ? party : bank,
                "26" + std::to_string(number), amount());
    }
    // Added up by the first letter of the party, C or F, from the stored balances and not from a
    // print.
    std::map<char, rules::Dec> owed;
    for (auto& item : scan(DBPA::by_number())) {
        item.set(DBPA::agent, one_of({"", "A1", "A2"})).set(DBPA::group, one_of({"", "G1"}));
        ASSERT_TRUE(store_record(item).ok());
        owed[item[DBPA::party][0]] = owed[item[DBPA::party][0]] + item[DBPA::balance].euro;
        // About half of the customers' items get bills with random marks, and the totals below
        // must not depend on them.
        if (item[DBPA::party][0] == 'C' && dice() % 2)
            draw_bills(item, [&](auto& bill) {
                bill.set(DBEF::paid, dice() % 3 == 0).set(DBEF::unpaid, dice() % 3 == 0);
            });
    }
    transfer(31, "INC", bank, "C00001", "", "700");
    transfer(31, "INC", bank, "C00002", "", "33,33");
    transfer(31, "PAG", "F00004", bank, "", "1200");
    // Money on account is in no item's balance, so it is taken off by hand; 733,33 is 700 and
    // 33,33.
    owed['C'] = owed['C'] - rules::Dec::typed("733,33");
    owed['F'] = owed['F'] - rules::Dec::typed("1200");
    // Items may move between groups from print to print, but the grand total has to stay the same
    // figure.
    for (const auto detail : {LIPA::Detail::instalments, LIPA::Detail::lines}) {
        for (const auto print : {customers, customers_by_date, customers_by_agent})
            EXPECT_EQ(total_of(asked(print, detail), "Totale generale"), owed['C'].text()) << int(print);
        for (const auto print : {suppliers, suppliers_by_date, suppliers_by_bank})
            EXPECT_EQ(total_of(asked(print, detail), "Totale generale"), owed['F'].text()) << int(print);
    }
    EXPECT_EQ(total_of(asked(customers_by_age), "Totale"), owed['C'].text());
    EXPECT_EQ(total_of(asked(suppliers_by_age), "Totale"), owed['F'].text());
    // The cash flow sets what suppliers are owed against what customers owe.
    EXPECT_EQ(total_of(asked(cash_flow), "Totale"), (owed['C'] - owed['F']).text());
}

TEST_F(OpenItemPrints, the_dump_has_a_line_for_each_customer)
{
    const Unattended desk;
    // Has to come before program_folder is asked, so that the dump lands in the scratch folder of
    // the test.
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    ASSERT_TRUE(make_private_folder(program_folder()).ok());
    ASSERT_TRUE(dump_scadenzario_clienti().ok());
    // Tabs part the fields and a carriage return alone ends a line. Amounts have no thousands
    // point here, 1969,73 and not 1.969,73 as on the printed pages.
    EXPECT_EQ(contents_of(program_folder() + "/dump_scadenzario.txt"),
        "Codice cliente\tRagione sociale\tImporto scaduto\tImporto in scadenza\tImporto totale\r"
        "C00001\tBar Aurora\t0,00\t1969,73\t1969,73\rC00002\tHotel Gabbiano\t-198,19\t0,00\t-198,19\r"
        "C00003\tComune di Valfonda\t0,00\t570,00\t570,00\r");
}

}
