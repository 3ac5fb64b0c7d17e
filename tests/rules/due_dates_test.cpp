/*
 * Checks how payment terms turn a document into due dates and amounts, and which dates the session
 * year accepts. The tables go through fill_scadenze, the first looking only at dates and the
 * second only at amounts. Dates are written as ddmmyyyy and parsed by date(), so expected and
 * calculated days are compared as day numbers.
 */
#include "rules/due_dates.h"

#include "tests/rules/company.h"

using rules::Dec;
using rules::DueDay;
using rules::LireEuro;

class DueDates : public Company { };

static DayNumber date(const char* ddmmyyyy)
{
    DayNumber day = 0;
    EXPECT_TRUE(Kt2StringToDate(ddmmyyyy, ShortYears::around_now, &day).ok());
    return day;
}

TEST_F(DueDates, follow_the_payment_terms)
{
    // Thirty days count as a month: from 31 January they lead to 28 February and then to 31 March,
    // so the shorter month doesn't pull the later dates down. 45 is counted in days and gives 17
    // March. A fixed day that has already passed moves to the next month, as from 15 February to
    // 10 March, and one that the month doesn't have becomes its last.
    const struct {
        const char* document;
        std::vector<int> intervals;
        DueDay kind;
        int fixed_day;
        // A due date in one of these months moves on until it finds a month that isn't excluded,
        // into the next year if need be, and their order doesn't matter. 13 matches no month.
        std::array<int, 2> excluded;
        // The day taken in the month after an excluded one: 0 gives the first, 31 the last day of
        // a shorter month. Without a move it has no effect.
        int day;
        std::vector<const char*> due;
    } cases[] = {
        {"31012026", {30, 30, 30}, DueDay::any, 0, {}, 0, {"28022026", "31032026", "30042026"}},
        {"31012026", {0, 30, 30}, DueDay::any, 0, {}, 0, {"31012026", "28022026", "31032026"}},
        {"31012028", {30}, DueDay::any, 0, {}, 0, {"29022028"}},
        {"31012026", {45}, DueDay::any, 0, {}, 0, {"17032026"}},
        {"15062026", {30, 30}, DueDay::end_of_month, 0, {}, 0, {"31072026", "31082026"}},
        {"30062026", {60}, DueDay::end_of_month, 0, {8, 12}, 10, {"10092026"}},
        {"31102026", {60}, DueDay::end_of_month, 0, {8, 12}, 10, {"10012027"}},
        {"10012026", {30}, DueDay::fixed, 10, {}, 0, {"10022026"}},
        {"15012026", {30}, DueDay::fixed, 10, {}, 0, {"10032026"}},
        {"31012026", {0}, DueDay::fixed, 30, {}, 0, {"28022026"}},
        {"10022026", {0}, DueDay::fixed, 31, {}, 0, {"28022026"}},
        {"10022026", {0}, DueDay::middle_or_end, 0, {}, 0, {"15022026"}},
        {"16022026", {0}, DueDay::middle_or_end, 0, {}, 0, {"28022026"}},
        {"31052026", {90}, DueDay::any, 0, {8, 0}, 31, {"30092026"}},
        {"31052026", {90}, DueDay::any, 0, {9, 8}, 0, {"01102026"}},
        {"31052026", {90}, DueDay::any, 0, {13, 0}, 10, {"31082026"}},
    };
    for (const auto& c : cases) {
        rules::PaymentTerms terms;
        terms.instalments = static_cast<int>(c.intervals.size());
        terms.own_intervals = true;
        std::ranges::copy(c.intervals, terms.intervals.begin());
        terms.due_day = c.kind;
        terms.fixed_day = c.fixed_day;
        terms.excluded_months = c.excluded;
        const auto list = fill_scadenze(date(c.document), {}, {}, terms, c.day);
        // Fatal, because the loop below indexes the expected dates by the length of the list.
        ASSERT_EQ(list.size(), c.due.size());
        for (std::size_t i = 0; i < list.size(); ++i)
            EXPECT_EQ(list[i].due, date(c.due[i])) << c.document << ", " << date_text(list[i].due, 0);
    }
}

TEST_F(DueDates, instalments_add_up_to_the_cent)
{
    const struct {
        const char* taxable;
        const char* vat;
        // How VAT and taxable amount are laid over the instalments. 1 divides the whole equally; 2
        // puts all VAT into the first, 3 half of it into each of the first two. 4 makes the VAT an
        // instalment of its own, and 5 lets it overlap: 110, 110 + 500, 500. 6, 7 and 8 do as 2, 3
        // and 1, but by percentages. A single instalment takes everything.
        int split;
        std::vector<const char*> amounts;
    } cases[] = {
        {"1000", "220", 1, {"406,67", "406,67", "406,66"}},
        {"1000", "220", 2, {"553,33", "333,33", "333,34"}},
        {"1000", "220", 3, {"443,33", "443,33", "333,34"}},
        {"1000", "220", 4, {"220,00", "500,00", "500,00"}},
        {"1000", "220", 5, {"110,00", "610,00", "500,00"}},
        {"1000", "220,01", 8, {"366,00", "366,00", "488,01"}},
        {"100", "22", 6, {"52,00", "30,00", "40,00"}},
        {"100", "22,01", 7, {"41,01", "41,00", "40,00"}},
        {"-100", "-22", 0, {"-40,67", "-40,67", "-40,66"}},
        {"100", "22", 4, {"122,00"}},
        {"100", "22", 3, {"122,00"}},
    };
    for (const auto& c : cases) {
        rules::PaymentTerms terms;
        terms.instalments = static_cast<int>(c.amounts.size());
        terms.vat = c.split;
        // Set in each case, though only the splits 6 to 8 use them; the others must come out equal
        // in spite of them.
        terms.percentages = {30, 30, 40};
        const LireEuro taxable(0, Dec::typed(c.taxable));
        const auto list = fill_scadenze(date("15012026"), taxable, {0, Dec::typed(c.vat)}, terms);
        ASSERT_EQ(list.size(), c.amounts.size());
        // Compared as text, so that the two decimals count as well.
        for (std::size_t i = 0; i < list.size(); ++i)
            EXPECT_EQ(list[i].amount.euro.text(), c.amounts[i]) << "split " << c.split << ", " << i;
    }
}

TEST_F(DueDates, there_are_never_more_instalments_than_a_card_holds)
{
    rules::PaymentTerms terms;
    terms.instalments = 40;
    const auto list = fill_scadenze(date("15012026"), {0, 1200}, {}, terms);
    ASSERT_EQ(list.size(), 12u);
    // The amount is divided by the twelve that are left, not by the forty asked for: 1200 / 12.
    EXPECT_EQ(list.back().amount.euro, Dec(100));
}

TEST_F(DueDates, a_date_lies_in_the_session_year)
{
    rules::Settings company;
    company.this_year.start = date("01012026");
    company.this_year.end = date("31122026");
    xx_do_local_set(company);
    // The last day of the year still belongs to it; the day after is refused.
    EXPECT_EQ(check_data_in_esercizio_attivo(date("31122026")), 0);
    EXPECT_EQ(check_data_in_esercizio_attivo(date("01012027")), -4033);
    EXPECT_EQ(date_is_in_gestione(0, date("01012027")), 0);
}
