/*
 * Checks two fixed-width reports, one of stock and one of sales, by letting the program write them
 * into a scratch folder and reading them back through the layouts kept here. The fixture agrees on
 * a dealer number and fills in one article card; its report method runs a writer, checks the
 * opening and closing records and hands over those between. The last tests leave that path: they
 * follow the schedule under a set clock, or export with a full disk or without settings, and look
 * at the files and at what the desk was told.
 */
#include "norvo/partners/reports/distributor_reports.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "norvo/exchange/schedule.h"
#include "norvo/session/unattended.h"
#include "tests/exchange/told_at_desk.h"
#include "tests/partners/report_fixture.h"

namespace norvo {
namespace {

// Fields are given as start, counted from 0, and length. The 175 includes the line ending: the
// last field ends at 172 + 1 = 173, and the two characters of the ending follow.
const DistributorFile gpx {175, "\r\n",
    {{"kind", {0, 3}}, {"dealer", {3, 3}}, {"day", {6, 8}}, {"article", {14, 26}}, {"text", {40, 58}},
        {"cost", {98, 10}}, {"quantity", {108, 8}}, {"price", {116, 10}}, {"barcode", {126, 40}},
        {"vat", {166, 4}}, {"unit", {170, 2}}, {"end", {172, 1}}}};
// Here time ends at 275 + 4 = 279, and the line ending makes 281.
const DistributorFile vpx {281, "\r\n",
    {{"kind", {0, 6}}, {"day", {6, 8}}, {"reference", {14, 30}}, {"M", {44, 1}}, {"article", {45, 26}},
        {"text", {71, 58}}, {"invoiced", {129, 1}}, {"sign", {130, 1}}, {"quantity", {131, 8}},
        {"price", {139, 10}}, {"cost", {149, 10}}, {"0", {159, 86}}, {"movement", {245, 30}},
        {"time", {275, 4}}}};

class DistributorReports : public PartnerReports {
protected:
    DistributorReports()
    {
        agree("quelp.concessionario = 042\n");
        // MAC gets the values that need converting: a price with half a cent to round, and a
        // second unit of 12 pieces.
        change(DBMG::by_code("MAC"), [](auto& card) {
            card.set(DBMG::alternative_code, "GRINDER 1").set(DBMG::price_with_vat, euro("231,80"_d));
            card[DBMG::supplier[0]].set(DBMG::Supplier::price, euro("80,005"_d));
            card.set(DBMG::barcode, "8001234500011").set(DBMG::second_unit, "SC").set(DBMG::conversion, 12);
        });
    }

    // The writer must answer 0. Its first and last records are checked and stripped, and sent
    // stays as the writer left it, so that a test can look at the path and at left_out afterwards.
    std::vector<DistributorRecord> report(const DistributorFile& file, Result (*write)(SentFile&))
    {
        sent = {};
        EXPECT_EQ(write(sent), 0);
        auto records = read_records(file, contents_of(sent.path));
        // The width comes from the layout, so one check fits both files: 000 and 999 for gpx,
        // 000000 and 999999 for vpx.
        const auto filled_with = [&](const DistributorRecord& record, char digit) {
            return record["kind"] == std::string(file.fields.at("kind").second, digit);
        };
        EXPECT_TRUE(filled_with(records.front(), '0') && filled_with(records.back(), '9'));
        return {records.begin() + 1, records.end() - 1};
    }
};

TEST_F(DistributorReports, tell_what_is_on_the_shelves)
{
    const auto records = report(gpx, quelp_esportazione_giacenze);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/GPX_042_20260331.TXT");
    // Amounts are cents without a comma, with blanks in front: 231,80 is 23180, and 80,005 rounds
    // up to 8001. A cost of zero still has three digits.
    const struct {
        const char* field;
        Texts texts;
    } expected[] = {{"kind", {"GPX", "GPX", "GPX"}}, {"dealer", {"042", "042", "042"}},
        {"day", {"20260331", "20260331", "20260331"}}, {"article", {"GRINDER 1", "TAZ.", "ZUC."}},
        {"text", {"Macinacaffe", "Tazzine", "Zucchero"}},
        {"cost", {"      8001", "       000", "       000"}},
        {"quantity", {"    6,00", "   70,00", "   70,00"}},
        {"price", {"     23180", "      2745", "      2860"}}, {"barcode", {"8001234500011", "", ""}},
        {"vat", {"2200", "2200", "1000"}}, {"unit", {"PZ", "CF", "CF"}}, {"end", {"S", "S", "S"}}};
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.field), e.texts) << e.field;
}

TEST_F(DistributorReports, take_any_text_and_the_price_of_the_day)
{
    // A tab or line break copied as it is would shift fields or split a record, hence the counts
    // of records below.
    const std::string wild = "Caffè \"più\";\tda 5 €\r\nfine";
    change(DBMG::by_code("MAC"), [&](auto& card) {
        card.set(DBMG::description, wild).set(DBMG::alternative_code, "G\t;\"\r1");
        // From 31 March the new price displaces even the price with VAT set in the constructor:
        // 200 plus 22 % is 244, so 24400 and not 23180.
        card.set(DBMG::next_price, euro(200)).set(DBMG::next_price_from, march(31));
    });
    const auto shelves = report(gpx, quelp_esportazione_giacenze);
    EXPECT_EQ(shelves.size(), 3u);
    EXPECT_EQ(shelves[0]["price"], "     24400");
    saved(draft("FT", 19, bar, {{"MAC", 1}, {"TAZ", 1}}));
    EXPECT_EQ(
        report(vpx, [](SentFile& file) { return quelp_esportazione_sellout(today(), file); }).size(), 2u);
}

TEST_F(DistributorReports, leave_out_and_name_what_has_no_room)
{
    // 123456789 euros are 12345678900 cents, eleven digits for a field of ten. The article is
    // dropped and named, while the report still succeeds with the other two.
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::price_with_vat, euro(Dec(123456789))); });
    EXPECT_EQ(all(report(gpx, quelp_esportazione_giacenze), "article"), (Texts {"GRINDER 1", "ZUC."}));
    EXPECT_EQ(sent.left_out, Texts {"Articolo TAZ: una cifra è negativa o troppo lunga"});
}

TEST_F(DistributorReports, tell_what_was_sold_and_taken_back_since_the_month_before)
{
    Document boxes = draft("FT", 19, bar, {{"MAC", 2}, {"TAZ", 1}});
    DocumentTrade trade(boxes);
    // Two boxes at 2280 must come out as 2 x 12 = 24 pieces at 2280 / 12 = 190, written as 19000.
    trade.row(0).set(&OfRow::unit, "SC");
    trade.row(0).set(&OfRow::price, euro(2280));
    scrivo_rigastato(trade, trade.row(0));
    saved(boxes);
    saved(draft("NC", 20, hotel, {{"ZUC", 3}}));
    // The period for 31 March begins on 1 February, so this sale of 31 January and the one of 1
    // April fall just outside it.
    Document old = draft("FT", 1, bar, {{"ZUC", 1}});
    old.head.set(DBDF::date, Kt2ToDate(2026, 1, 31));
    saved(old);
    Document later = draft("FT", 1, bar, {{"ZUC", 1}});
    later.head.set(DBDF::date, Kt2ToDate(2026, 4, 1));
    saved(later);

    const auto records
        = report(vpx, [](SentFile& file) { return quelp_esportazione_sellout(march(31), file); });
    EXPECT_EQ(sent.path, scratch / "Prova_Out/VPX_042_20260331.TXT");
    // The reference is the movement's number followed by the row in at least three digits: row 1
    // of movement 2 is 2001. Goods taken back have a minus in sign, while their quantity stays
    // positive.
    const struct {
        const char* field;
        Texts texts;
    } expected[] = {{"kind", {"VPX042", "VPX042", "VPX042"}}, {"day", {"20260319", "20260319", "20260320"}},
        {"reference", {"2001", "2002", "3001"}}, {"M", {"M", "M", "M"}},
        {"article", {"GRINDER 1", "TAZ.", "ZUC."}}, {"sign", {"+", "+", "-"}},
        {"quantity", {"      24", "       1", "       3"}},
        {"price", {"     19000", "      2250", "      2600"}},
        {"cost", {"      8001", "       000", "       000"}}, {"0", {"0", "0", "0"}},
        {"movement", {"2", "2", "3"}}};
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.field), e.texts) << e.field;
    EXPECT_EQ(records[0]["time"].find_first_not_of("0123456789"), std::string::npos) << records[0]["time"];
    EXPECT_EQ(records[0]["time"].size(), 4);
}

TEST_F(DistributorReports, tell_the_rows_of_a_long_movement_apart)
{
    saved(draft("FT", 19, bar, {{"MAC", 1}, {"TAZ", 1}}));
    // The rows become 1234 and 1235, and the reference must keep the fourth digit: cut to the
    // first three, both would read 2123.
    for (const int number : {1, 2})
        change(DBRM::by_head(2, number), [&](auto& row) { row.set(DBRM::row, 1233 + number); });
    const auto records
        = report(vpx, [](SentFile& file) { return quelp_esportazione_sellout(march(31), file); });
    EXPECT_EQ(all(records, "reference"), (Texts {"21234", "21235"}));
}

TEST_F(DistributorReports, begin_in_december_when_it_is_january)
{
    Document old = draft("FT", 1, bar, {{"ZUC", 1}});
    // The first day of the period counts: for 15 January 2026 it opens on 1 December of the year
    // before.
    old.head.set(DBDF::date, Kt2ToDate(2025, 12, 1));
    saved(old);
    const auto records = report(
        vpx, [](SentFile& file) { return quelp_esportazione_sellout(Kt2ToDate(2026, 1, 15), file); });
    EXPECT_EQ(all(records, "day"), Texts {"20251201"});
}

TEST_F(DistributorReports, are_written_by_the_clock_and_say_only_what_went_wrong)
{
    const Unattended desk;
    install_clock(
        [] { return DateRecord {.year = 2070, .month = 3, .day = 31, .hour = 14}; });  // it has passed
    // The option must be on while the schedule is followed, and is switched off again before the
    // checks.
    turn(program_option::reports_to_distributor, true);
    follow_schedule();
    turn(program_option::reports_to_distributor, false);
    EXPECT_TRUE(std::filesystem::exists(scratch / "Prova_Out/GPX_042_20700331.TXT"));
    EXPECT_TRUE(std::filesystem::exists(scratch / "Prova_Out/VPX_042_20700331.TXT"));
    EXPECT_EQ(desk.said, Texts {});
}

TEST_F(DistributorReports, that_fail_are_no_files)
{
    const Unattended desk;
    {
        // The disk is full within this block alone, so the refusal further down comes from the
        // missing setting.
        const FullDisk disk;
        EXPECT_LT(quelp_esegui_export(distributor_report::stock | distributor_report::sell_out), 0);
    }
    // The empty text takes the place of the constructor's settings, and the dealer number goes
    // with them.
    agree("");
    EXPECT_EQ(quelp_esegui_export(distributor_report::stock), refusal::firm_setting_missing);
    EXPECT_NE(desk.said.back().find("quelp.concessionario"), std::string::npos) << desk.said.back();
    EXPECT_TRUE(
        !std::filesystem::exists(scratch / "Prova_Out") || std::filesystem::is_empty(scratch / "Prova_Out"));
    EXPECT_TRUE(told_at_desk().find("Il disco è pieno") != std::string::npos) << "when he is back";
}

}
}
