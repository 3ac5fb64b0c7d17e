/*
 * Runs the purchase and sales declarations over stock movements and documents of a company in the
 * European seed, then reads the DBDI records they leave. Purchases come from loads; sales come
 * from confirmed documents and from returns to suppliers. A run that writes also moves a mark in
 * the company settings up to its last day, and a period behind the mark is refused. Records then
 * follow changes to their goods, while goods entered late wait for the next run, so most tests
 * here run, change something, and run again.
 */
#include "common/errors-accounting.h"
#include "database/postings/movements.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/trade/nations.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "records/DBDI.h"
#include "records/TBTC.h"
#include "tests/database/failing_write.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <random>
#include <set>

using namespace norvo;

namespace {

// The tests share one set of options and alter its dates, section or writing between runs, so a
// value set for one run stays for the next.
class IntraEu : public Sales {
protected:
    IntraEu()
        : Sales("european")
    {
    }

    // Starting at day 1 takes in everything up to the end of March.
    GEIN::Options wanted {.dates = {1, march(31)}, .writes = true};
};

// FailingWrite is the first base, so it is constructed before Desk and destroyed after it.
class IntraEuOnAFullDisk : protected FailingWrite, public Desk {
protected:
    IntraEuOnAFullDisk()
        : Desk("european")
    {
    }
};

}

// Loads and sales of a few months, entered late, corrected and deleted between the runs: in the end the
// records are those that one run makes of all that is left.
TEST_F(IntraEu, are_as_good_as_made_afresh)
{
    using Load = database::StockMovement;
    // The seed is fixed and the standard prescribes the engine's sequence, so a failure comes back
    // on every run.
    std::mt19937 dice {4};
    // The limit must not be zero, which is why a load below never loses its last row.
    const auto below = [&](std::size_t limit) { return dice() % limit; };
    // 1 to 40 pieces at 2 to 21 euro, of one of two articles.
    const auto row_of_load = [&] {
        const Dec pieces(1 + below(40)), price(2 + below(20));
        return Record<DBRM::Stored>()
            .set(DBRM::article, below(2) ? "MOKA" : "MAC")
            .set(DBRM::quantity, rules::RowQuantity(pieces))
            .set(DBRM::fiscal_quantity, pieces)
            .set(DBRM::unit_value, euro(price))
            .set(DBRM::fiscal_value, euro(price));
    };
    // Goods that go out have a place they come from and none they go to, and the reverse for
    // loads. The other side is emptied, so that a load turned around keeps no trace of its former
    // direction.
    const auto turn_into = [](Load& load, std::string_view causal) {
        const bool goes_out = causal == "RESF";
        load.head.set(DBMV::causal, causal).set(DBMV::kind, goes_out ? DBMV::unload : DBMV::load);
        for (const auto& [field, here] :
            {std::pair(DBMV::from_warehouse, goes_out), std::pair(DBMV::from_deposit, goes_out),
                std::pair(DBMV::to_warehouse, !goes_out), std::pair(DBMV::to_deposit, !goes_out)})
            load.head.set(field, here ? "01" : "");
    };
    // Makes one of seven random corrections: a row replaced, put in or taken away, or another
    // date, party, kind of movement or EU flag.
    const auto correct = [&](Load& load, DayNumber last) {
        const std::size_t place = below(load.rows.size());
        switch (below(7)) {
        case 0:
            load.rows[place] = row_of_load();
            break;
        case 1:
            load.rows.insert(load.rows.begin() + static_cast<std::ptrdiff_t>(place), row_of_load());
            break;
        case 2:
            // A single row is joined by another instead of being removed, so the load never
            // becomes empty.
            load.rows.size() > 1 ? load.rows.pop_back() : load.rows.push_back(row_of_load());
            break;
        case 3:
            // Up to 59 days before the end of the period, so the load may slip into a month that
            // has already been run.
            load.head.set(DBMV::date, static_cast<DayNumber>(last - below(60)));
            break;
        case 4:
            load.head.set(DBMV::party, below(2) ? "F00006" : "C00007");
            break;
        case 5:
            load.head.set(DBMV::transport_mode, 1 + below(3));
            turn_into(load, std::array {"ACQ", "RESC", "RESF"}[below(3)]);
            break;
        default:
            load.head.set(DBMV::intra_eu, !load.head[DBMV::intra_eu]);
        }
    };
    // Turns each record into a line of text. Its own number and the movement's row are left out,
    // and a multiset ignores order but counts duplicates, so records made in another sequence
    // compare equal while one declared twice doesn't.
    const auto declared = [&] {
        std::multiset<std::string> lines;
        for (const auto& record : all(DBDI::by_number()))
            lines.insert(std::to_string(record[DBDI::section]) + ' '
                + date_text(record[DBDI::date], date_form::separators) + ' ' + record[DBDI::party] + ' '
                + record[DBDI::vat_number] + ' ' + std::to_string(record[DBDI::month]) + ' '
                + record[DBDI::article] + ' ' + record[DBDI::mass].text() + " kg "
                + record[DBDI::value].euro.text() + ' ' + record[DBDI::statistical_value].euro.text() + " by "
                + std::to_string(record[DBDI::transport_mode]) + " for "
                + std::to_string(record[DBDI::nature]) + " of "
                + std::to_string(record[DBDI::document] + record[DBDI::movement]));
        return lines;
    };
    const Printed printed;
    // Both runs get the same dates, but each needs its own section set first.
    const auto run = [&](DayNumber from, DayNumber to) {
        wanted.dates = {from, to};
        wanted.section = GEIN::Section::purchases;
        EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
        wanted.section = GEIN::Section::sales;
        EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    };
    const DayNumber first = Kt2ToDate(2026, 1, 1);
    DayNumber from = first;
    for (int month = 3; month <= 9; ++month) {
        // The day before the first of the next month; the loop ends at September, so month + 1
        // stays a valid month.
        const auto last = static_cast<DayNumber>(Kt2ToDate(2026, month + 1, 1) - 1);
        for (int step = 0; step < 8; ++step) {
            const auto loads = all(DBMV::by_number());
            Load load;
            ASSERT_GE(read_card(loads[below(loads.size())][DBMV::number], load), 0);
            // Automatic movements are left alone here; only the others are copied, corrected or
            // deleted directly.
            const bool is_bought = !load.head[DBMV::automatic];
            if (below(4) == 0) {
                // Dated 12 March whatever the month of the loop, so from the second round on it
                // arrives late.
                confirmed(draft("DT", 12, "C00007", {{"MOKA", Dec(1 + below(5))}}));
            } else if (is_bought && below(3) == 0) {
                // Number 0 makes add_card store a new load instead of touching the one that was
                // read.
                load.head.set(DBMV::number, 0);
                correct(load, last);
                ASSERT_GT(add_card(load), 0);
            } else if (is_bought && loads.size() > 4 && below(6) == 0) {
                ASSERT_GE(ZRTDeleteArc(DBMV::code, load.number()), 0);
            } else if (is_bought) {
                ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(
                              load.number(), [&](auto& card) { return correct(card, last), 0; })),
                    0);
            }
        }
        run(from, last);
        // Periods join without gap or overlap: the first run covers January to March, the later
        // ones a month each.
        from = last + 1;
    }
    const auto followed = declared();
    // Guards against a comparison of two nearly empty sets, which would prove little.
    EXPECT_GT(followed.size(), 10u);
    for (const auto& record : all(DBDI::by_number()))
        ASSERT_GE(ZRTDeleteArc(DBDI::code, record[DBDI::number]), 0);
    // With the marks left in place the whole period would count as processed, and the records just
    // deleted would stay away.
    change_settings(
        [](auto status) { status.set(SYST::intrastat_purchases_to, 0).set(SYST::intrastat_sales_to, 0); });
    run(first, from);
    EXPECT_EQ(followed, declared());
}

// A trial run prints without writing. Then the state after a cut-off run is imitated: two records
// exist but the mark is back at 0, so the full run must add only the third.
TEST_F(IntraEu, loads_become_records_once_also_after_a_run_that_was_cut_off)
{
    ASSERT_GT(
        (change_card<DBMV::Stored, DBRM::Stored>(1,
            [](auto& load) {  // its forty pieces came in boxes of two
                // Only the quantity and its price change, to 20 boxes at 25 euro, which makes the
                // 500 expected below.
                load.rows[0].set(DBRM::quantity, rules::RowQuantity(20)).set(DBRM::unit_value, euro(25));
                return 0;
            })),
        0);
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
    // The run before has moved the mark, so the same period is now refused.
    EXPECT_EQ(genera_AcquistoDI_from_MV(wanted), refusal::purchases_processed);
}

// Only the confirmed invoice of the 12th yields a record. The row with article "#" brings none,
// nor does the invoice whose goods moved elsewhere, nor the sale to the hotel.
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
    // Four pieces at 30.
    EXPECT_EQ(records[0][DBDI::value].euro, Dec(120));
    EXPECT_EQ(records[0][DBDI::origin_province], company_record()[TBUT::UTpr]);
    EXPECT_EQ(company_status()[SYST::intrastat_sales_to], march(31));
}

// The run itself still succeeds; the failed write shows in what is said to the user. The mark
// stays at 0, so the same period can be run again once writing works.
TEST_F(IntraEuOnAFullDisk, a_record_that_is_not_written_is_told_and_leaves_its_period_open)
{
    Printed printed;
    refuse_write(1);
    EXPECT_GE(genera_AcquistoDI_from_MV({.dates = {1, march(31)}, .writes = true}), 0);
    EXPECT_FALSE(printed.desk.said.empty());
    EXPECT_FALSE(has_record(DBDI::by_number(1)));
    EXPECT_EQ(company_status()[SYST::intrastat_purchases_to], 0);
}

// Returns to a supplier are declared with the sales. The first has a price of 12 and must pass
// unnamed, the second has none and must be named by date, article and party.
TEST_F(IntraEu, goods_without_a_value_are_named)
{
    wanted.section = GEIN::Section::sales;
    // Without writing, the mark stays where it is and the second round can run the same period.
    wanted.writes = false;
    for (const int price : {12, 0}) {
        database::StockMovement back;
        back.head.set(DBMV::causal, "RESF").set(DBMV::date, march(9)).set(DBMV::party, "F00006");
        back.head.set(DBMV::intra_eu, true).set(DBMV::from_warehouse, "01").set(DBMV::from_deposit, "01");
        back.rows.emplace_back()
            .set(DBRM::article, "MOKA")
            .set(DBRM::quantity, rules::RowQuantity(3))
            .set(DBRM::fiscal_quantity, 3)
            .set(DBRM::unit_value, euro(price))
            .set(DBRM::fiscal_value, euro(price));
        ASSERT_GT(add_card(back), 0);
        const Printed printed;
        EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
        const auto names_it = [](const std::string& words) {
            return words.find("09/03/2026, MOKA, Kaffeetechnik Rhein") != std::string::npos;
        };
        EXPECT_EQ(std::ranges::any_of(printed.desk.said, names_it), price == 0);
    }
}

// The rate is dollars for one euro: 6 × 50 = 300 dollars, divided by 1,25, are 240 euro.
TEST_F(IntraEu, a_sale_in_dollars_is_declared_in_euro)
{
    Document invoice = draft("FT", 12, "C00007", {{"MOKA", 6}});
    EXPECT_TRUE(invoice.head[DBDF::intra_eu]) << "by the customer's country";
    invoice.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, Dec::typed("1,25"));
    invoice.rows[0].set(DBRI::price, euro(50));
    confirmed(invoice);
    Printed printed;
    wanted.section = GEIN::Section::sales;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    EXPECT_EQ(all(DBDI::by_number()).at(0)[DBDI::value].euro, Dec(240));
}

TEST_F(IntraEu, records_follow_their_movement_and_what_comes_late_joins_the_next_run)
{
    Printed printed;
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    // Read afresh at each call, since the record is expected to change and then to vanish.
    const auto declared = [] { return find_record(DBDI::by_number(3)); };
    database::StockMovement load;
    ASSERT_GE(read_card(all(DBMV::by_number()).back()[DBMV::number], load), 0);
    load.rows[0].set(DBRM::quantity, 30).set(DBRM::fiscal_quantity, 30);
    ASSERT_GT(
        (change_card<DBMV::Stored, DBRM::Stored>(load.number(), [&](auto& card) { return card = load, 0; })),
        0);
    // Thirty pieces at 12 euro and half a kilo each, without another run.
    EXPECT_EQ(declared()[DBDI::value].euro, Dec(360));
    EXPECT_EQ(declared()[DBDI::mass], Dec(15));
    ASSERT_GE(ZRTDeleteArc(DBMV::code, load.number()), 0);
    EXPECT_FALSE(declared());

    // The same load comes back as a new one, dated in a period that has already been run.
    load.head.set(DBMV::number, 0);
    ASSERT_GT(add_card(load), 0);
    // add_card has given the load its number, so it is cleared again before the second copy is
    // stored as a return.
    load.head.set(DBMV::number, 0).set(DBMV::kind, DBMV::unload).set(DBMV::causal, "RESF");
    load.head.set(DBMV::from_warehouse, "01").set(DBMV::from_deposit, "01");
    load.rows[0].set(DBRM::quantity, 5).set(DBRM::fiscal_quantity, 5);
    ASSERT_GT(add_card(load), 0);
    wanted.dates = {Kt2ToDate(2026, 4, 1), Kt2ToDate(2026, 4, 30)};
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    ASSERT_EQ(all(DBDI::by_number()).size(), 3);
    EXPECT_EQ(all(DBDI::by_number()).back()[DBDI::value].euro, Dec(360));
    wanted.section = GEIN::Section::sales;
    // No sales run has been made yet, so this first one has to reach back to the return's own
    // date.
    wanted.dates.from = 1;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    EXPECT_EQ(all(DBDI::by_number()).back()[DBDI::section], DBDI::sales);
    // Five returned pieces at 12 euro.
    EXPECT_EQ(all(DBDI::by_number()).back()[DBDI::value].euro, Dec(60));
}

// The record must stay with its own row, wherever that moves. One of the new rows has the same
// article but 99 pieces, so a match by article alone would take the wrong one.
TEST_F(IntraEu, declared_goods_keep_their_record_when_rows_are_put_before_them)
{
    const Printed printed;
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    const auto declared = all(DBDI::by_number()).back();
    ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(declared[DBDI::movement],
                  [&](auto& load) {
                      auto more = load.rows[0], other = load.rows[0];
                      more.set(DBRM::quantity, 99).set(DBRM::fiscal_quantity, 99);
                      other.set(DBRM::article, declared[DBDI::article] == "MAC" ? "MOKA" : "MAC");
                      load.rows.insert(load.rows.begin(), {more, other});
                      return 0;
                  })),
        0);
    const auto followed = find_record(DBDI::by_number(declared[DBDI::number]));
    // Two rows were put before it, so the row number grows by two while the value stays.
    EXPECT_EQ(followed[DBDI::movement_row], declared[DBDI::movement_row] + 2);
    EXPECT_EQ(followed[DBDI::value].euro, declared[DBDI::value].euro);
}

// The record is stored by hand and tied to the return's first row; deleting the movement has to
// remove it although no run made it.
TEST_F(IntraEu, a_return_that_was_once_declared_as_bought_takes_its_record_along)
{
    database::StockMovement load;
    ASSERT_GE(read_card(all(DBMV::by_number()).back()[DBMV::number], load), 0);
    load.head.set(DBMV::number, 0).set(DBMV::causal, "RESC");
    ASSERT_GT(add_card(load), 0);
    ASSERT_GT(
        add_card(Record<DBDI::Stored>().set(DBDI::movement, load.number()).set(DBDI::movement_row, 1)), 0);
    ASSERT_GE(ZRTDeleteArc(DBMV::code, load.number()), 0);
    EXPECT_TRUE(all(DBDI::by_number()).empty());
}

TEST_F(IntraEu, a_record_that_was_deleted_stays_away_until_its_goods_change)
{
    Printed printed;
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    const auto declared = all(DBDI::by_number()).back();
    // The movement stays as it is, so the April run must not make this record again.
    ASSERT_GE(ZRTDeleteArc(DBDI::code, declared[DBDI::number]), 0);
    wanted.dates = {Kt2ToDate(2026, 4, 1), Kt2ToDate(2026, 4, 30)};
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    EXPECT_EQ(all(DBDI::by_number()).size(), 2);
    ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(declared[DBDI::movement],
                  [](auto& load) {
                      // A new quantity makes the goods wait again, and the May run declares them.
                      load.rows[0].set(DBRM::quantity, 7).set(DBRM::fiscal_quantity, 7);
                      return 0;
                  })),
        0);
    wanted.dates = {Kt2ToDate(2026, 5, 1), Kt2ToDate(2026, 5, 31)};
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    EXPECT_EQ(all(DBDI::by_number()).size(), 3);

    Sheet sheet(archive(DBDI::code));
    ASSERT_GE(sheet.card.show(all(DBDI::by_number()).back()[DBDI::number]), 0);
    // A copy gets a number of its own but no movement, so later changes to those goods don't reach
    // it.
    sheet.card.start_copy();
    const auto copy = record_by_id<DBDI::Stored>(sheet.card.save().code);
    EXPECT_NE(copy[DBDI::number], 0);
    EXPECT_EQ(copy[DBDI::movement], 0);
}

// MAC is typed first and MOKA second on the same sheet, so the second step also shows that the
// province "TV" doesn't linger once the article changes.
TEST_F(IntraEu, a_typed_sale_comes_from_the_companys_province_unless_its_article_names_another)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::origin_province, "TV"); });
    const std::string own = company_record()[TBUT::UTpr];
    Sheet sheet(archive(DBDI::code));
    sheet.card.start_new(DBDI::sales);
    for (const auto& [article, province] : {std::pair("MAC", std::string("TV")), std::pair("MOKA", own)}) {
        EXPECT_EQ(sheet.type(DBDI::article, article), 0);
        EXPECT_EQ(sheet.text(DBDI::origin_province), province);
    }
}

TEST_F(IntraEu, goods_wait_for_a_run_until_each_row_has_its_record)
{
    const Printed printed;
    const std::int32_t invoice = confirmed(draft("FT", 12, "C00007", {{"MOKA", 4}})).number();
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    wanted.section = GEIN::Section::sales;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    const std::int32_t load = all(DBDI::by_number()).front()[DBDI::movement];
    // Asks for the load and the invoice together, reading both from the database each time.
    const auto wait = [&] {
        return std::pair(awaits_intrastat(record_by_id<DBMV::Stored>(load)),
            awaits_intrastat(record_by_id<DBDF::Stored>(invoice)));
    };
    // Gives both cards the same date and number of rows; added rows are copies of the first.
    const auto correct = [&](DayNumber date, std::size_t rows) {
        const auto change = [&](auto& card, const auto& field) {
            card.head.set(field, date);
            card.rows.resize(rows, card.rows[0]);
            return 0;
        };
        ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(
                      load, [&](auto& card) { return change(card, DBMV::date); })),
            0);
        ASSERT_GT((change_card<DBDF::Stored, DBRI::Stored>(
                      invoice, [&](auto& card) { return change(card, DBDF::date); })),
            0);
    };
    correct(march(20), 1);
    EXPECT_EQ(wait(), std::pair(false, false)) << "their records have followed";
    // The second row has no record of its own yet, so both cards wait again although their first
    // rows are declared.
    correct(march(20), 2);
    EXPECT_EQ(wait(), std::pair(true, true));
}

// C00007 has terms "X" and C00002 none, so the second step proves that the 2 is cleared when the
// party changes.
TEST_F(IntraEu, a_typed_record_has_the_delivery_terms_of_its_own_party)
{
    ASSERT_GT(store_record(Record<TBTC::Stored>().set(TBTC::TCCD, "X").set(TBTC::TCin, 2), 0), 0);
    change(DBCF::by_code("C00007"), [](auto& customer) { customer.set(DBCF::delivery_terms, "X"); });
    Sheet sheet(archive(DBDI::code));
    sheet.card.start_new(DBDI::sales);
    for (const auto& [party, terms] : {std::pair("C00007", 2), std::pair("C00002", 0)}) {
        EXPECT_EQ(sheet.type(DBDI::party, party), 0);
        EXPECT_EQ(sheet.fields()[DBDI::delivery_terms], terms);
    }
}

// Three kinds of goods are told apart after the first run: a load from before its start, which is
// never taken; a deleted record, which stays away; and an invoice confirmed only later, which is
// late and must be taken.
TEST_F(IntraEu, a_run_takes_what_is_late_and_nothing_that_was_declared_before)
{
    const Printed printed;
    wanted.dates = {Kt2ToDate(2026, 2, 15), march(31)};
    Document draft_of_march = saved(draft("FT", 12, "C00007", {{"MOKA", 4}}));
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    wanted.section = GEIN::Section::sales;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    const auto made = all(DBDI::by_number());
    ASSERT_EQ(made.size(), 1) << "the load before the first run was declared elsewhere";
    ASSERT_GE(ZRTDeleteArc(DBDI::code, made[0][DBDI::number]), 0);
    // The note's number says nothing about the goods, so this change must not bring the deleted
    // record back.
    ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(made[0][DBDI::movement],
                  [](auto& load) { return load.head.set(DBMV::note_number, "77"), 0; })),
        0);

    ASSERT_EQ(confirm(draft_of_march), newly_confirmed);
    wanted.dates = {Kt2ToDate(2026, 4, 1), Kt2ToDate(2026, 4, 30)};
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    wanted.section = GEIN::Section::purchases;
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    const auto late = all(DBDI::by_number());
    ASSERT_EQ(late.size(), 1)
        << "the invoice that was a draft; neither the deleted record nor the first load";
    EXPECT_EQ(late[0][DBDI::document], draft_of_march.number());

    // Another article drops the record at once, and the next sales run makes one for MAC.
    ASSERT_GT((change_card<DBDF::Stored, DBRI::Stored>(draft_of_march.number(),
                  [](auto& invoice) { return invoice.rows[0].set(DBRI::article, "MAC"), 0; })),
        0);
    EXPECT_TRUE(all(DBDI::by_number()).empty());
    wanted.section = GEIN::Section::sales;
    wanted.dates = {Kt2ToDate(2026, 5, 1), Kt2ToDate(2026, 5, 31)};
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    ASSERT_EQ(all(DBDI::by_number()).size(), 1);
    EXPECT_EQ(all(DBDI::by_number())[0][DBDI::article], "MAC");
}

TEST_F(IntraEu, what_comes_late_is_declared_once_also_in_the_next_year)
{
    const Printed printed;
    // Runs both sections and returns by how many records the table has grown, so a repeated
    // declaration shows as a number above 0.
    const auto declared_by_run = [&](DayNumber from, DayNumber to) {
        const auto before = all(DBDI::by_number()).size();
        wanted.dates = {from, to};
        wanted.section = GEIN::Section::purchases;
        EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
        wanted.section = GEIN::Section::sales;
        EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
        return all(DBDI::by_number()).size() - before;
    };
    EXPECT_EQ(declared_by_run(1, Kt2ToDate(2026, 12, 31)), 3);
    ASSERT_GE(partenza_chiusura_esercizio(), 0);
    // Closing the year must not bring the three records of 2026 up again.
    EXPECT_EQ(declared_by_run(Kt2ToDate(2027, 1, 1), Kt2ToDate(2027, 1, 31)), 0);

    database::StockMovement load;
    ASSERT_GE(read_card(all(DBMV::by_number()).back()[DBMV::number], load), 0);
    load.head.set(DBMV::number, 0).set(DBMV::date, Kt2ToDate(2026, 12, 28));
    ASSERT_GT(add_card(load), 0);
    // The invoice belongs to December, so work is switched to the previous year while it is
    // written. The settings are computed again after each switch, and the switch is undone before
    // the next run.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    Document invoice = draft("FT", 12, "C00007", {{"MOKA", 7}});
    invoice.head.set(DBDF::date, Kt2ToDate(2026, 12, 28));
    confirmed(invoice);
    zrt_udp.previous_year = false;
    set_calculation_settings();
    // One late load and one late invoice; the run for March then finds nothing more.
    EXPECT_EQ(declared_by_run(Kt2ToDate(2027, 2, 1), Kt2ToDate(2027, 2, 28)), 2);
    EXPECT_EQ(declared_by_run(Kt2ToDate(2027, 3, 1), Kt2ToDate(2027, 3, 31)), 0);
}

TEST_F(IntraEu, a_first_run_begins_with_last_year_while_that_is_open)
{
    change_settings([](auto status) { status.set(SYST::previous_year_open); });
    rules::Settings settings = rules::settings();
    settings.previous_year.start = Kt2ToDate(2025, 1, 1);
    // The settings have to be in place before the panel prepares its dates from them.
    xx_do_local_set(settings);
    IntrastatPanel panel;
    panel.prepare();
    EXPECT_EQ(panel.options.dates.from, Kt2ToDate(2025, 1, 1));
}

TEST_F(IntraEu, records_follow_the_party_and_the_rate_and_none_is_of_a_sale_overseas)
{
    Document invoice = draft("FT", 12, "C00007", {{"MOKA", 6}});
    invoice.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, Dec::typed("1,25"));
    invoice.rows[0].set(DBRI::price, euro(50));
    invoice = confirmed(invoice);
    const Printed printed;
    wanted.section = GEIN::Section::sales;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    ASSERT_GT((change_card<DBDF::Stored, DBRI::Stored>(invoice.number(),
                  [](auto& card) {
                      card.head.set(DBDF::exchange_rate, Dec::typed("1,5"));
                      return 0;
                  })),
        0);
    // 300 dollars at the new rate of 1,5 are 200 euro; at 1,25 they were 240.
    EXPECT_EQ(all(DBDI::by_number()).at(0)[DBDI::value].euro, Dec(200));

    wanted.section = GEIN::Section::purchases;
    EXPECT_GE(genera_AcquistoDI_from_MV(wanted), 0);
    // Position 0 is the sale's record, so position 1 is the first that the purchase run made.
    const std::int32_t load = all(DBDI::by_number()).at(1)[DBDI::movement];
    ASSERT_GT((change_card<DBMV::Stored, DBRM::Stored>(load,
                  [](auto& card) {
                      card.head.set(DBMV::party, "C00007");
                      return 0;
                  })),
        0);
    const auto followed = all(DBDI::by_number()).at(1);
    // Both the party and its VAT number have to change in the record.
    EXPECT_EQ(followed[DBDI::party] + ' ' + followed[DBDI::vat_number], "C00007 40123456824");

    for (const int outside : {british_iso_code, outside_union}) {
        change(DBCF::by_code("C00007"), [&](auto& party) { party.set(DBCF::CFCI, outside); });
        // Each draft is built anew, so its flag comes from the customer's country as it was just
        // set.
        EXPECT_FALSE(draft("FT", 13, "C00007", {{"MOKA", 1}}).head[DBDF::intra_eu]);
    }
    // Customer and supplier both move to San Marino: the sale is flagged, but the load from an
    // order is not.
    for (const char* party : {"C00007", "F00006"})
        change(DBCF::by_code(party), [](auto& card) { card.set(DBCF::CFCI, san_marino_iso_code); });
    EXPECT_TRUE(draft("FT", 13, "C00007", {{"MOKA", 1}}).head[DBDF::intra_eu]);
    const auto order = Record<DBAQ::Stored>().set(DBAQ::party, "F00006");
    EXPECT_FALSE(movement_head_of(order)[DBMV::intra_eu]) << "only what is sold there is declared";
}

// Nine thousand boxes of seven are 63000 pieces at half a kilo, so 31500 kg; the price of 100 is
// for a box, so 900000 euro.
TEST_F(IntraEu, boxes_are_declared_with_the_mass_and_the_value_of_their_pieces)
{
    change(
        DBMG::by_code("MOKA"), [](auto& pot) { pot.set(DBMG::second_unit, "SC").set(DBMG::conversion, 7); });
    Document invoice = draft("FT", 12, "C00007", {{"MOKA", 9000}});
    invoice.head.set(DBDF::intra_eu, true);
    // The fiscal quantity is left empty, so the pieces have to be worked out from the boxes.
    invoice.rows[0].set(DBRI::unit, "SC").set(DBRI::price, euro(100)).set(DBRI::fiscal_quantity, {});
    invoice = confirmed(invoice);
    wanted.section = GEIN::Section::sales;
    const Printed printed;
    EXPECT_GE(genera_CessioneDI_from_DF(wanted), 0);
    const auto declared = [] {
        const auto records = all(DBDI::by_number());
        return std::pair(records.at(0)[DBDI::mass], records.at(0)[DBDI::value].euro);
    };
    EXPECT_EQ(declared(), std::pair(Dec(31500), Dec(900000)));
    ASSERT_GT((change_card<DBDF::Stored, DBRI::Stored>(invoice.number(),
                  [](auto& card) {
                      card.rows[0].set(DBRI::quantity, 8000).set(DBRI::fiscal_quantity, {});
                      // The document is totalled again as part of the change. Its 8000 boxes then
                      // give 56000 pieces, 28000 kg and 800000 euro.
                      return total_document(card);
                  })),
        0);
    EXPECT_EQ(declared(), std::pair(Dec(28000), Dec(800000)));
}
