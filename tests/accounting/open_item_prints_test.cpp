#include "norvo/accounting/prints/open_item_prints.h"

#include "tests/accounting/month_fixture.h"

namespace norvo {

using enum LIPA::Print;
using OpenItemPrints = MarchBooks;

static LIPA::Options asked(LIPA::Print print, LIPA::Detail detail = LIPA::Detail::instalments)
{
    LIPA::Options wanted;
    wanted.print = print;
    wanted.detail = detail;
    return wanted;
}

TEST_F(OpenItemPrints, all_give_the_figures_of_the_month)
{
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
        {reminders, {{"Hotel Gabbiano"}, {"Totale", "-198,19"}}},
        {customers_by_age,
            {{"ALTR", "-198,19", "-198,19"}, {"Totale", "1.554,87", "0,00", "984,86", "2.539,73"}}},
        {suppliers_by_age, {{"ALTR", "1.872,33", "1.872,33"}}},
        {cash_flow, {{"ALTR", "-317,46", "984,86", "667,40"}}},
        {customers_by_agent, {{"Totale agente: Nessun Agente", "2.341,54"}, {"Totale generale", "2.341,54"}}},
        {reminders_by_agent, {{"Totale", "-198,19"}}},
        {suppliers_by_bank, {{"Totale Nessuna Banca assegnata", "1.872,33"}}},
        {payments, {{"Totale", "1.000,00"}}},
        {invoices, {{"Totale", "2.872,33"}}},
    };
    for (const auto& [print, lines] : cases)
        expect_lines(list_paperte, asked(print), lines);
}

TEST_F(OpenItemPrints, take_only_what_is_selected)
{
    LIPA::Options wanted = asked(customers);
    wanted.dates = {on(19, 4), on(30, 4)};
    expect_lines(list_paperte, wanted, {{"Totale generale", "1.554,87"}});
    wanted.parties = {"C00002", "F00005"};
    expect_lines(list_paperte, wanted, {{"Totale generale", "570,00"}});
    wanted.terms = "BB";
    Printed nothing;
    list_paperte(wanted);
    EXPECT_TRUE(nothing.pages.empty());
}

TEST_F(OpenItemPrints, bound_and_rank_what_is_overdue)
{
    invoice(31, "FV", "C00003", "4", "BB", {line(sales, "100", "22", "22")});
    invoice(31, "FV", "C00001", "5", "BB", {line(sales, "10", "22", "2,20")});
    LIPA::Options wanted = asked(customers, LIPA::Detail::lines);
    wanted.overdue = {rules::in_both(100), rules::in_both(122)};
    expect_lines(list_paperte, wanted, {{"Totale generale", "122,00", "570,00", "692,00"}});

    Printed ranking;
    list_paperte(asked(customers, LIPA::Detail::ranking));
    EXPECT_LT(ranking.text().find("Valfonda"), ranking.text().find("Aurora"));
    EXPECT_TRUE(ranking.has_line({"Totale generale", "134,20"})) << ranking.text();
}

TEST_F(OpenItemPrints, reminders_are_a_letter_each)
{
    LIPA::Options wanted = asked(reminders);
    wanted.dates.to = on(30, 4);
    Printed printed;
    list_paperte(wanted);
    EXPECT_EQ(printed.pages.size(), 3u);
    EXPECT_TRUE(printed.has_line({"Totale", "984,87"})) << printed.text();
}

TEST_F(OpenItemPrints, a_statement_tells_the_age_of_what_is_open)
{
    LIPA::Options wanted = asked(supplier_statements);
    wanted.ageing = true;
    expect_lines(list_paperte, wanted, {{"1.491,20", "-1.491,20"}, {"381,13", "-381,13"}});
}

}
