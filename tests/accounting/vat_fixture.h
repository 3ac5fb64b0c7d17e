// The books of a firm whose prints go to paper, and short ways to close its VAT registers.
#pragma once

#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/accounting/prints/vat_settlement_runs.h"
#include "norvo/accounting/prints/vat_year.h"
#include "norvo/session/company_records.h"
#include "tests/accounting/journal_fixture.h"
#include "tests/database/failing_write.h"
#include "tests/prints/printed.h"

namespace norvo {

// Tests close registers first and settle afterwards, with the prints captured in printed. The
// helpers work on records of March 2026 unless they are given other dates.
class Vat : protected FailingWrite, public JournalCards {
protected:
    explicit Vat(const std::string& seed = "emilia")
        : JournalCards(seed)
    {
    }

    // In the order of their codes
    enum {
        // Places count from 1, as close_registers does. A register whose code sorts in between
        // moves those after it.
        purchases_place = 1,
        intra_eu_place,
        takings_place,
        apportioned_place,
        sales_place,
        mirrors_place
    };

    // A definitive print, which also stores the sums that progressive reads.
    static Result close(int place, Period period = {march(1), march(31)})
    {
        return list_regiva({.place = place, .period = period, .definitive = true});
    }
    static Result settle(DayNumber to) { return list_liqiva({.to = to, .definitive = true}); }
    static void close_registers(DayNumber to)
    {
        // Stops at the first place that has no register, so the places must follow each other
        // without a gap.
        for (int place = 1; register_at(place); ++place)
            ASSERT_TRUE(close(place, {Kt2ToDate(2026, 1, 1), to}).ok()) << place;
    }
    static std::string progressive(std::string_view book, const auto& field)
    {
        // Finds the sums of code 22 only; amounts at other rates do not show here.
        return shown(find_record(TBPI::by_settlement(0, book, "22"))[field].euro);
    }
    static std::string waiting(std::int32_t document)
    {
        return shown(find_record(DBFD::by_number(document))[DBFD::outstanding].euro);
    }
    // By its settlement; the ledger must say the same.
    static std::string owed_for_march() { return owed_for({march(1), march(31)}); }
    static std::string owed_for(const Period& period)
    {
        Settlement settlement;
        // Debit balances are positive in the ledger, so both accounts are subtracted: with -220 on
        // sales and 88 on purchases, 220 - 88 = 132 is owed. These balances know no dates, so the
        // period must take in all the VAT posted to the two accounts.
        EXPECT_TRUE(sum_period(period, {}, settlement, Waits::to_the_end).ok());
        const auto fixed = fixed_codes();
        const rules::Dec by_settlement = settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted];
        rules::Dec by_ledger;
        for (const auto& account : {TBXF::sales_vat, TBXF::purchases_vat})
            by_ledger = by_ledger
                - find_record(DBSK::by_code(fixed[account]))[DBSK::totals[0]][DBSK::Totals::balance];
        EXPECT_EQ(shown(by_ledger), shown(by_settlement));
        return shown(by_settlement);
    }
    static JournalEntry dated(JournalEntry entry, int day, int month)
    {
        // Moves only the date of the entry; the date of its document stays.
        entry.head.set(DBPN::date, Kt2ToDate(2026, month, day));
        return entry;
    }
    static JournalEntry takings_to_apportion(std::string_view amount)
    {
        return invoice("CORV", "", "", {{.taxable = euro(amount)}}, DBPN::apportioned_takings);
    }
    // Of the first document with deferred VAT, unless another is named.
    static JournalEntry collection(std::string_view reason, const rules::Dec& vat, std::int32_t document = 1)
    {
        // The first account is debited: PAGC pays the supplier from the bank, and the other
        // reasons bring money in from the customer. The 100 has no bearing on the VAT that falls
        // due.
        JournalEntry entry = reason == "PAGC" ? transfer(reason, supplier, bank, "", "100")
                                              : transfer(reason, bank, customer, "", "100");
        entry.head.set(DBPN::deferred_document, document).set(DBPN::vat, vat);
        return entry;
    }

    void expect_lines(const std::vector<std::vector<std::string>>& lines)
    {
        for (const auto& texts : lines)
            EXPECT_TRUE(printed.has_line(texts)) << testing::PrintToString(texts) << '\n' << printed.text();
        // The next call sees only what is printed after this one, so lines of one print belong in
        // one call.
        printed.pages.clear();
    }

    const DayNumber years_end = Kt2ToDate(2026, 12, 31);
    Printed printed {destination::printer};
};

}
