#include "common/errors-accounting.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "records/DBDI.h"
#include "tests/database/failing_write.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

using namespace norvo;

namespace {

class IntraEu : public Sales {
protected:
    IntraEu()
        : Sales("european")
    {
    }

    GEIN::Options wanted {.dates = {1, march(31)}, .writes = true};
};

class IntraEuOnAFullDisk : protected FailingWrite, public Desk {
protected:
    IntraEuOnAFullDisk()
        : Desk("european")
    {
    }
};

}

TEST_F(IntraEu, loads_become_records_once_also_after_a_run_that_was_cut_off)
{
    Printed printed;
    wanted.writes = false;
    EXPECT_EQ(genera_AcquistoDI_from_MV(wanted), 0);
    EXPECT_TRUE(printed.has_line({"Totale", "780,00"})) << printed.text();
    EXPECT_TRUE(all(DBDI::by_number()).empty());

    wanted.writes = true;
    EXPECT_GE(genera_AcquistoDI_from_MV({.dates = {1, Kt2ToDate(2026, 2, 15)}, .writes = true}), 0);
    EXPECT_EQ(all(DBDI::by_number()).size(), 2);
    change_settings([](auto status) { status.set(SYST::intrastat_purchases_to, 0); });

    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    const auto records = all(DBDI::by_number());
    ASSERT_EQ(records.size(), 3);
    EXPECT_EQ(records[0][DBDI::vat_number] + ' ' + records[0][DBDI::customs_code], "811234567 76151080");
    EXPECT_EQ(records[0][DBDI::mass], Dec(20));
    EXPECT_EQ(records[0][DBDI::statistical_value].euro, Dec(500));
    EXPECT_EQ(genera_AcquistoDI_from_MV(wanted), refusal::purchases_processed);
}

TEST_F(IntraEu, sales_are_of_the_day_of_their_document_and_goods_count_once)
{
    Document invoice = draft("FT", 12, "C00007", {{"MOKA", 4}});
    invoice.head.set(DBDF::intra_eu, true);
    invoice.rows.emplace_back().set(DBRI::article, "#");
    saved(invoice);
    confirmed(invoice);
    Document of_notes = draft("FT", 13, "C00007", {{"MOKA", 9}});
    of_notes.head.set(DBDF::intra_eu, true).set(DBDF::moved_elsewhere);
    confirmed(of_notes);
    confirmed(draft("FT", 13, hotel, {{"MOKA", 1}}));
    Printed printed;
    wanted.section = GEIN::Section::sales;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    const auto records = all(DBDI::by_number());
    ASSERT_EQ(records.size(), 1);
    EXPECT_EQ(records[0][DBDI::date], march(12));
    EXPECT_EQ(records[0][DBDI::value].euro, Dec(120));
    EXPECT_EQ(records[0][DBDI::origin_province], company_record()[TBUT::UTpr]);
    EXPECT_EQ(company_status()[SYST::intrastat_sales_to], march(31));
}

TEST_F(IntraEuOnAFullDisk, a_record_that_is_not_written_is_told_and_leaves_its_period_open)
{
    Printed printed;
    const auto generate = [] {
        EXPECT_GE(genera_AcquistoDI_from_MV({.dates = {1, march(31)}, .writes = true}), 0);
    };
    refuse_write(1);
    play({[&] { platform::post(generate); }, [] { ASSERT_TRUE(platform::front_window()); },
        key(platform::Key::enter)});
    EXPECT_FALSE(has_record(DBDI::by_number(1)));
    EXPECT_EQ(company_status()[SYST::intrastat_purchases_to], 0);
}
