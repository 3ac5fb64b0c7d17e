/*
 * Runs partenza_chiusura_esercizio, which opens the new year and, once the previous one is open,
 * closes that. One fixture has entries on both sides of the new year and compares all bytes of the
 * archives, so that a failed or stopped run can be seen to change nothing. The other has a year
 * that ends in June, where two business years share a calendar year and their invoices must share
 * one row of numbers. Which year is being worked in lies in zrt_udp, and the calculation settings
 * have to be set again when it changes.
 */
#include "norvo/upkeep/year_change.h"

#include "common/errors-accounting.h"
#include "common/transfers.h"
#include "common/year-books.h"
#include "database/records.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/reasons.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/year_question.h"
#include "norvo/upkeep/record_dump.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBSK.h"
#include "records/TBTD.h"
#include "rules/stock.h"
#include "tests/database/failing_write.h"
#include "tests/norvo/card_fixture.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

class YearChange : protected FailingWrite, public Cards {
protected:
    // Gives each part of the year change something to move: a sale in 2026, an entry of January
    // 2027 that must stay in the new year, a document, an agent's earnings and the last numbers of
    // two document types. The company is opened at the end, so that the program works with what
    // was stored.
    YearChange()
        : Cards("moved")
    {
        JournalEntry sale = new_entry(DBPN::invoice, "FV", Kt2ToDate(2026, 3, 31));
        sale.head.set(DBPN::document, "1");
        sale.party = "C00001";
        sale.vat_rows = {{"40.01.001", 100, "22", 22}};
        EXPECT_GT(write_entry(sale).code, 0);
        JournalEntry of_january = new_entry(DBPN::general, "GIRO", Kt2ToDate(2027, 1, 4));
        of_january.rows = {{"14.01.001", "20.01.001", "", 7, 7}};
        EXPECT_GT(write_entry(of_january).code, 0);
        EXPECT_GT(store_record(Record<DBDF::Stored>(), 0).code, 0);
        Record<DBAG::Stored> agent;
        // The second place in each list is filled, 2 fixed and 4 variable; the year change adds
        // them to 6 in the same place of the previous year.
        agent.set(DBAG::agent, "ZZ").set(DBAG::fixed_earned, {{}, 2}).set(DBAG::variable_earned, {{}, 4});
        EXPECT_GT(store_record(agent, 0).code, 0);
        for (const auto& [code, last] : {std::pair("FT", 12), std::pair("PV", -1)}) {
            auto type = find_record(TBTD::by_code(code));
            type.set(TBTD::TDu1, last).set(TBTD::TDd1, Kt2ToDate(2026, 3, 31));
            EXPECT_TRUE(store_record(type).ok());
        }
        open_company();
    }

    static Record<DBMG::Stored> article()
    {
        return find_record(DBMG::by_code("TAZ"), get_magaref_from_code("01"));
    }

    // Strings together the bytes of every record in ten archives, then the status and the
    // company's record. Two calls give the same bytes only if nothing in these has changed.
    static std::vector<std::byte> everything()
    {
        std::vector<std::byte> all;
        const auto add = [&]<class... Of>(const Of&...) {
            (
                [&] {
                    // An empty key leaves the scan unbounded, so it goes through the whole
                    // archive. The warehouse is given so that articles come with their stock.
                    for (const auto& record : scan(KeyValue<Of>(), get_magaref_from_code("01")))
                        std::ranges::copy(record.bytes(), std::back_inserter(all));
                }(),
                ...);
        };
        add(DBCF::Stored(), DBSK::Stored(), DBPN::Stored(), DBRN::Stored(), DBAG::Stored(), DBMG::Stored(),
            DBMV::Stored(), DBRM::Stored(), DBDF::Stored(), TBTD::Stored());
        // Reads status and company record from the file again; otherwise the comparison would see
        // what a failed run had left in memory.
        open_company();
        std::ranges::copy(zrt_udp.status, std::back_inserter(all));
        std::ranges::copy(zrt_udp.company_record, std::back_inserter(all));
        return all;
    }

    Unattended desk;
};

// Refuses one write after another, each time in a new run, until a run succeeds because the
// refused write lies beyond its last. After every failure all must be as before, which also lets
// the next run start from the same state.
TEST_F(YearChange, whichever_write_fails_nothing_changes_and_in_the_end_all_is_last_years)
{
    const std::vector<std::byte> before = everything();
    const Record<DBMG::Stored> old_article = article();
    refuse_write(0);
    // Counts the writes that the start mark in the journal takes, so that the loop begins with the
    // write after them.
    mark_start(id("PNES"), 0);
    int nth = writes;  // a lost mark in the journal stops nothing
    for (refuse_write(++nth); !partenza_chiusura_esercizio().ok(); refuse_write(++nth)) {
        // Keeps the loop from going on for ever if the year change should fail for another reason.
        ASSERT_LT(nth, 2000);
        ASSERT_TRUE(desk.said.back().starts_with("Il nuovo esercizio non è stato aperto"))
            << desk.said.back();
        ASSERT_FALSE(company_status()[SYST::previous_year_open]);
        ASSERT_TRUE(everything() == before) << nth;
    }
    refuse_write(0);
    // Shows that a good number of writes were really refused, and that the loop didn't end at
    // once.
    EXPECT_GT(nth, 20);

    EXPECT_EQ(rules::settings().year().start, Kt2ToDate(2027, 1, 1));
    EXPECT_EQ(rules::settings().previous_year.end, Kt2ToDate(2026, 12, 31));
    EXPECT_EQ(company_status()[SYST::previous_year_entry_date], Kt2ToDate(2026, 12, 31));
    const auto customer = find_record(DBCF::by_code("C00001"));
    // The first totals are those of the current year, the third those of the previous one: the
    // sale of 100 and 22 VAT has moved from one to the other.
    EXPECT_EQ(customer[DBCF::totals[0]][DBCF::Totals::debit], 0);
    EXPECT_EQ(customer[DBCF::totals[2]][DBCF::Totals::debit], 122);
    EXPECT_EQ(find_record(DBSK::by_code("40.01.001"))[DBSK::totals[2]][DBSK::Totals::credit], 100);
    // The entry of January 2027 was already of the new year, so its 7 stays in the current totals.
    EXPECT_EQ(find_record(DBSK::by_code("14.01.001"))[DBSK::totals[0]][DBSK::Totals::debit], 7);
    EXPECT_TRUE(find_record(DBRN::by_account("C00001", DBRN::in_previous_year))[DBRN::previous_year]);
    EXPECT_TRUE(find_record(DBRM::by_article("TAZ", rules::StockYear::previous))[DBRM::previous_year]);
    const Record<DBMG::Stored> new_article = article();
    EXPECT_TRUE(new_article[DBMG::stock[2]] == old_article[DBMG::stock[0]]);
    EXPECT_FALSE(new_article[DBMG::stock[0]] == old_article[DBMG::stock[0]]);
    const auto agent = find_record(DBAG::by_code("ZZ"));
    EXPECT_EQ(agent[DBAG::previous_progressive[1]].euro, 6);
    EXPECT_TRUE(agent.blank(DBAG::variable_earned));
    const auto invoices = find_record(TBTD::by_code("FT"));
    // The last number 12 moves to the previous year, and the new one begins at 0 without a date.
    EXPECT_EQ(
        std::tuple(invoices[TBTD::TDu1], invoices[TBTD::TDu2], invoices[TBTD::TDd1]), std::tuple(0, 12, 0));
    // A -1 is no last number to be moved: it must outlive the change, or the type would begin to
    // count.
    EXPECT_EQ(find_record(TBTD::by_code("PV"))[TBTD::TDu1], -1);
}

TEST_F(YearChange, begins_the_pages_of_the_asset_register_anew)
{
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::last_asset_page, 7)), 0);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    EXPECT_EQ(company_status()[SYST::last_asset_page], 0);
}

TEST_F(YearChange, cant_be_undone_by_company_records_that_were_put_aside_before)
{
    // Sends the program's folder into the scratch folder, so that the records put aside don't land
    // in the home of whoever runs the tests.
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    ASSERT_EQ(dump_tbut_syst_cofix(), 0);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    const std::vector<std::byte> opened = everything();
    EXPECT_EQ(read_tbut_syst_cofix(), refusal::kept_in_another_year);
    // Without the company's record the others that were put aside must still be known as those of
    // another year.
    std::filesystem::remove(program_folder() + "/tbut.dump");
    EXPECT_EQ(read_tbut_syst_cofix(), refusal::kept_in_another_year);
    EXPECT_TRUE(everything() == opened);
    EXPECT_EQ(company_record()[TBUT::UTIC], Kt2ToDate(2027, 1, 1));
    unsetenv("XDG_DATA_HOME");
}

TEST_F(YearChange, a_stop_changes_nothing)
{
    const std::vector<std::byte> before = everything();
    // Stops in the middle of the work. What was done until then has to be undone, just as after a
    // failed write.
    desk.stop_after = 30;
    EXPECT_EQ(partenza_chiusura_esercizio(), database::code::cancelled);
    EXPECT_TRUE(everything() == before);
}

// The first call opens the new year, the later ones try to close the old. With the stock movements
// gone the refusal must name what is left, journal and documents; with those gone too it succeeds.
TEST_F(YearChange, the_previous_year_closes_once_nothing_of_it_is_left)
{
    const auto remove_all = []<class Of>(const Of&) {
        for (const auto& record : scan(KeyValue<Of>()))
            EXPECT_TRUE(remove_record(record).ok());
    };
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    remove_all(DBMV::Stored());
    desk.agrees = [](std::string_view) { return false; };  // to a copy
    EXPECT_EQ(partenza_chiusura_esercizio(), refusal::previous_year_movements);
    EXPECT_TRUE(desk.said.back().find(" in Prima nota, " + MGetString(DBDF::code) + ".") != std::string::npos)
        << desk.said.back();
    remove_all(DBPN::Stored());
    remove_all(DBDF::Stored());
    // Closes the year while it is the one being worked in: afterwards the program may not stay in
    // a year that is no longer open.
    zrt_udp.previous_year = true;
    EXPECT_TRUE(partenza_chiusura_esercizio().ok());
    EXPECT_FALSE(company_status()[SYST::previous_year_open] || zrt_udp.previous_year);
}

// The year ends with June.
class JuneYear : public Sales {
protected:
    JuneYear()
    {
        auto company = record_by_id<TBUT::Stored>(1);
        // june is a member of this class and so has its value before the body of the constructor
        // runs.
        company.set(TBUT::UTIC, Kt2ToDate(2025, 7, 1)).set(TBUT::UTFC, june);
        EXPECT_TRUE(store_record(company).ok());
        open_company();
    }

    static Document issue(std::string_view type, DayNumber date, std::string_view customer = hotel)
    {
        Document document = draft(type, 12, customer, {{"TAZ", 1}});
        document.head.set(DBDF::date, date);
        return confirmed(document);
    }
    static std::int32_t number(std::string_view type, DayNumber date)
    {
        return issue(type, date).head[DBDF::number];
    }
    static void work_in(rules::StockYear year)
    {
        // The settings are made from this flag, so they are set after it; otherwise numbers and
        // dates would still go by the other year.
        zrt_udp.previous_year = year == rules::StockYear::previous;
        set_calculation_settings();
    }

    static constexpr auto old_year = rules::StockYear::previous;
    static constexpr auto new_year = rules::StockYear::current;
    const DayNumber june = Kt2ToDate(2026, 6, 30);
    const DayNumber july = Kt2ToDate(2026, 7, 10);
    Unattended desk;
};

// Invoices go on across the end of June: 1 in June, 2 in July, then 3 for one more of June and 4
// for July. DT has its own numbers in each business year: 1 in both, then 2 in the old one.
TEST_F(JuneYear, gives_no_number_to_two_invoices_of_a_calendar_year)
{
    EXPECT_EQ(number("FT", june - 5), 1);
    EXPECT_EQ(number("NC", june - 5), 1);
    EXPECT_EQ(number("DT", june - 5), 1);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    EXPECT_EQ(number("FT", july), 2);
    EXPECT_EQ(number("NC", july), 2);
    EXPECT_EQ(number("DT", july), 1);
    work_in(old_year);
    EXPECT_EQ(number("FT", june), 3);
    EXPECT_EQ(number("DT", june), 2);
    work_in(new_year);
    EXPECT_EQ(number("FT", july), 4);

    // In January somebody lets them begin anew.
    change(TBTD::by_code("02"), [](auto& type) { type.set(TBTD::TDu1, 0); });
    // A count set to 0 by hand is obeyed in the new year, though 1 is taken in June. The old year
    // still goes past the highest number given, 4.
    EXPECT_EQ(issue("FT", july + 1, bar).head[DBDF::number], 1);
    work_in(old_year);
    EXPECT_EQ(number("FT", june), 5);
}

TEST_F(JuneYear, gives_a_deleted_invoices_number_again_in_either_year)
{
    change_settings([](auto status) { status.set(SYST::posts_to_accounts, false); });
    issue("FT", june - 5);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    issue("FT", july);
    work_in(old_year);
    const Document last = issue("FT", june);
    EXPECT_EQ(last.head[DBDF::number], 3);
    EXPECT_EQ(ZRTDeleteArc(DBDF::code, last.number()), 0);
    // The deleted invoice had the highest number, so its 3 is free again. new_document doesn't use
    // it up: the invoice of July below gets the same 3.
    EXPECT_EQ(new_document("FT", june).head[DBDF::number], 3);
    work_in(new_year);
    EXPECT_EQ(number("FT", july), 3);
}

TEST_F(JuneYear, names_the_way_to_another_year_only_while_that_is_open)
{
    // Documents and journal entries must refuse a date for the same reason, so both are asked and
    // have to agree.
    const auto refused = [](DayNumber date) {
        const Result document = check_year(date);
        EXPECT_EQ(CheckDataRegPN(date, DateCheck::whole_year), document);
        return document;
    };
    const DayNumber before = Kt2ToDate(2025, 6, 30);
    EXPECT_EQ(refused(before), refusal::year_is_closed);
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    // The same June is now in the previous year, which is open, so the refusal differs from that
    // of a year already closed.
    EXPECT_EQ(refused(june), refusal::before_year_start);
    EXPECT_EQ(refused(before), refusal::year_is_closed);
    work_in(old_year);
    EXPECT_EQ(refused(before), refusal::year_is_closed);
}

TEST(YearAfter, an_end_on_the_last_day_of_a_month_stays_one)
{
    // The 28th of February 2027 becomes the 29th in the leap year 2028, and that the 28th again in
    // 2029. The 15th of June is no end of a month and keeps its day.
    const std::pair<DayNumber, DayNumber> ends[] = {{Kt2ToDate(2027, 2, 28), Kt2ToDate(2028, 2, 29)},
        {Kt2ToDate(2028, 2, 29), Kt2ToDate(2029, 2, 28)}, {Kt2ToDate(2026, 6, 15), Kt2ToDate(2027, 6, 15)}};
    for (const auto& [old_end, new_end] : ends)
        EXPECT_EQ(year_after(old_end).to, new_end);
}

}
}
