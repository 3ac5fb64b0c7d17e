// Emilia Forniture on 31 March 2026 with the month's entries, and the pages that are printed of them.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {

// The constructor writes a month for three customers and two suppliers, and the tests count on its
// balances: C00001 owes 1.969,73, C00002 has paid 1.364,39 and has a credit of 198,19, C00003 owes
// 570,00, while F00004 is owed 1.491,20 and F00005 381,13. A change to an amount here shifts the
// figures that the tests expect.
class MarchBooks : public Cards {
protected:
    static constexpr const char* bank = "14.01.001";
    static constexpr const char* sales = "40.01.001";

    MarchBooks()
        : Cards("emilia")
    {
        // Today is the last day of the month, so what falls due in April is not yet overdue.
        install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 31}; });
        invoice(6, "FA", "F00005", "88", "BB30", {line("31.02.005", "312,40", "22D4", "68,73")});
        invoice(12, "FV", "C00002", "1", "BB",
            {line(sales, "880,65", "22", "193,74"), line(sales, "247", "10", "24,70"),
                line("40.02.002", "15", "22", "3,30")});
        transfer(16, "INC", bank, "C00002", "261", "1364,39");
        invoice(17, "NCV", "C00002", "1/NC", "BB", {line(sales, "162,45", "22", "35,74")});
        invoice(19, "FVSP", "C00003", "2", "BB30", {line(sales, "570", "22", "125,40")});
        invoice(25, "FA", "F00004", "214", "BB30FM",
            {line("30.01.001", "960", "22", "211,20"), line("30.01.001", "1200", "10", "120")});
        transfer(27, "PAG", "F00004", bank, "26214", "1000");
        invoice(31, "FV", "C00001", "3", "RB3060",
            {line(sales, "911,25", "22", "200,48"), line(sales, "780", "10", "78")});
    }
    // Takes the fixed day off again, also one that a test body has installed in its place.
    ~MarchBooks() override { install_clock(nullptr); }

    // The month comes second: on(19, 4) is 19 April 2026.
    static DayNumber on(int day, int month = 3) { return Kt2ToDate(2026, month, day); }
    static VatRow line(std::string account, std::string_view taxable, std::string code, std::string_view vat)
    {
        return {account, rules::Dec::typed(taxable), code, rules::Dec::typed(vat)};
    }
    static void invoice(int day, std::string_view reason, std::string party, std::string_view document,
        std::string_view terms, std::vector<VatRow> rows)
    {
        JournalEntry entry = new_entry(DBPN::invoice, reason, on(day));
        entry.head.set(DBPN::document, document).set(DBPN::terms, terms);
        entry.party = party;
        entry.vat_rows = rows;
        EXPECT_GT(write_entry(entry).code, 0);
    }
    // The item is the year's two digits and then the document, so 26214 is document 214 of 2026.
    static void transfer(int day, std::string_view reason, std::string debited, std::string credited,
        std::string item, std::string_view amount)
    {
        JournalEntry entry = new_entry(DBPN::general, reason, on(day));
        // The amount stands once for the debited side and once for the credited one.
        entry.rows = {{debited, credited, item, rules::Dec::typed(amount), rules::Dec::typed(amount)}};
        EXPECT_GT(write_entry(entry).code, 0);
    }

    // The print has a line with each of these lists of texts.
    template <class Options>
    static void expect_lines(
        auto print, const Options& wanted, const std::vector<std::vector<std::string>>& lines)
    {
        // Has to exist before print runs, to catch its pages. The lines may come in any order and
        // among others.
        Printed printed;
        print(wanted);
        for (const auto& texts : lines)
            EXPECT_TRUE(printed.has_line(texts)) << testing::PrintToString(texts) << '\n' << printed.text();
    }
};

}
