// Whole prints, by way of the table of VAT rates.
#include "database/records.h"
#include "layouts/LINO.h"
#include "layouts/MVCC.h"
#include "layouts/SIMA.h"
#include "norvo/prints/ranking.h"
#include "norvo/tables/table_prints.h"
#include "records/TBAI.h"
#include "records/TBVE.h"
#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {

namespace {

// Stores records, prints them without windows, and compares the lines of the pages that come out.
// The table tests go through printtab; the others fill the bands of a Report themselves. A Printed
// object must exist before the print starts, since it is what catches the pages and the messages.
class Reports : public Cards {
protected:
    // Gives A100, A101 and so on, of equal length and in the order of their numbers. Up to 100
    // rates they begin with "A1", which is how the tests pick out the rows.
    static std::string code_of(int rate) { return "A" + std::to_string(100 + rate); }

    // The count is the total wanted, not the number to add: rates goes on from where the last call
    // stopped. The ASSERT inside needs a void function and leaves just this one when it fails.
    void add_rates(int count)
    {
        for (; rates < count; ++rates) {
            Record<TBAI::Stored> rate;
            // 2250 with two decimals prints as 22,50.
            rate.set(TBAI::AICD, code_of(rates))
                .set(TBAI::AIDE, "Aliquota già in uso")
                .set(TBAI::AIal, rules::Dec(2250, 2));
            ASSERT_GT(store_record(rate, 0), 0);
        }
    }

    void print_rates() { printtab(archive(TBAI::code), 1); }

    int rates = 0;
};

}

TEST_F(Reports, every_row_comes_once_under_the_headings_of_its_page)
{
    add_rates(100);
    Printed printed;
    print_rates();
    ASSERT_GT(printed.pages.size(), 1u);
    // Runs on across the pages, so a row that is lost, doubled or out of order at a page break
    // shows up as a wrong code.
    int next = 0;
    for (std::size_t page = 1; page <= printed.pages.size(); ++page) {
        const auto lines = printed.lines(page);
        EXPECT_TRUE(lines.front().starts_with("Aliquote IVA")) << lines.front();
        EXPECT_EQ(std::ranges::count_if(
                      lines, [](const auto& line) { return line.starts_with("Codice  Descrizione"); }),
            1);
        EXPECT_TRUE(std::ranges::any_of(
            lines, [&](const auto& line) { return line.ends_with("Pagina " + std::to_string(page)); }));
        for (const std::string& line : lines)
            if (line.starts_with("A1")) {
                EXPECT_TRUE(line.starts_with(code_of(next++) + "  Aliquota già in uso  22,50")) << line;
            }
    }
    // Catches rows missing at the end, which the loop above can't see.
    EXPECT_EQ(next, 100);
}

TEST_F(Reports, a_full_page_is_not_followed_by_an_empty_one)
{
    std::size_t pages = 0;
    std::ptrdiff_t on_last_page = 0;
    // Adds one rate per round until a second page appears, which finds the number of rows that
    // fill a page without having to know it.
    while (pages < 2) {
        add_rates(rates + 1);
        // A new one for each round, so that the pages of the round before aren't counted.
        Printed printed;
        print_rates();
        pages = printed.pages.size();
        on_last_page = std::ranges::count_if(
            printed.lines(pages), [](const auto& line) { return line.starts_with("A1"); });
        // With one page, all rows are on it. The first print with two pages must have exactly one
        // row on the second; a 0 would mean that a page just filled had drawn an empty one after
        // it.
        ASSERT_EQ(on_last_page, pages == 1 ? rates : 1);
    }
}

TEST_F(Reports, a_ranking_prints_its_best_and_adds_up_only_those)
{
    Ranking<int> ranking(std::greater<>(), 3);
    // The 2 has a place until 7 comes and pushes it out. What remains is 9, 7 and 5, which make
    // 21; with the 2 it would be 23.
    for (const int entry : {5, 9, 2, 7})
        ranking.add(entry);
    Printed printed;
    Report report(layouts::LINO::layout);
    // printhits hands over the entries from the best down and adds up what the callback is given.
    const int total = printhits(report, ranking, [&](int entry) {
        report.print(report.band(layouts::LINO::RONO).set(layouts::LINO::words, std::to_string(entry)));
    });
    EXPECT_TRUE(report.finish());
    EXPECT_EQ(total, 21);
    EXPECT_TRUE(printed.text().ends_with("\n9\n7\n5\n")) << printed.text();
}

TEST_F(Reports, points_stand_only_between_values_that_are_there)
{
    using namespace layouts::SIMA;
    Printed printed;
    Report report(layout);
    const auto print = [&](const char* code, const char* name, const char* measure) {
        report.print(report.band(ROSM).set(MGCD, code).set(MGDE, name).set(unit, measure));
    };
    // The four rows have all values, none at the end, none in the middle and none around the name.
    // A gap in the middle must leave one point, not two.
    print("MAC", "Macinacaffè", "PZ");
    print("TAZ", "Tazzine", "");
    print("ZUC", "", "CF");
    print("", "Posa in opera", "");
    EXPECT_TRUE(report.finish());
    // Given as one text, so the points must belong to the same printed text as the values, not to
    // texts of their own.
    for (const char* line : {"MAC · Macinacaffè · PZ", "TAZ · Tazzine", "ZUC · CF", "Posa in opera"})
        EXPECT_TRUE(printed.has_line({line})) << printed.text();
}

TEST_F(Reports, a_document_without_its_day_is_named_by_its_number)
{
    using namespace layouts::MVCC;
    Printed printed;
    Report report(layout);
    // The day isn't set here, so the word "del" must go along with it.
    report.print(report.band(ROMC).set(MCND, "5"));
    report.print(report.band(ROMC).set(MCND, "6").set(MCDD, Kt2ToDate(2026, 3, 10)));
    EXPECT_TRUE(report.finish());
    for (const char* document : {"Doc. 5", "Doc. 6 del 10/03/2026"})
        EXPECT_TRUE(printed.has_line({document})) << printed.text();
}

TEST_F(Reports, what_a_card_lacks_takes_no_room_in_the_print_of_its_table)
{
    Record<TBVE::Stored> carrier;
    ASSERT_GT(store_record(carrier.set(TBVE::VECD, "91").set(TBVE::VEDE, "Corriere Nord"), 0), 0);
    // The same record is changed and stored again, so 92 keeps the description of 91. The address
    // is set after 91 was stored, which leaves that one without.
    carrier.set(TBVE::VECD, "92").set(TBVE::VEin, "Via Po 1").set(TBVE::VEpr, "RE");
    ASSERT_GT(store_record(carrier, 0), 0);
    Printed printed;
    printtab(archive(TBVE::code), 1);
    // 91 has no second line at all, and the line of 92 names just the two details it has.
    EXPECT_TRUE(printed.text().ends_with(
        "\n91  Corriere Nord\n92  Corriere Nord\nIndirizzo: Via Po 1 · Provincia: RE\n"))
        << printed.text();
}

TEST_F(Reports, one_without_rows_says_so_and_prints_nothing)
{
    Printed printed;
    print_rates();
    EXPECT_TRUE(printed.pages.empty());
    // The table is empty at the start of the test, and the print says so once instead of giving a
    // page with bare headings.
    EXPECT_EQ(printed.desk.said.size(), 1u);
}

}
