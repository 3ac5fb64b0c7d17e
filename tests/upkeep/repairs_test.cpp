/*
 * Damages stored records and the keys that find them, or stores amounts and codes that don't
 * agree, then runs a repair and reads the records back. The fixture copies the key table before a
 * test changes it, so that rebuilt keys can be compared with the first ones, and it answers yes to
 * what the repairs ask. The cases cover rebuilding keys, deriving euro from lire, clearing codes
 * that lead nowhere, recalculating commissions and opening or closing the previous year. Several
 * also check what a repair must leave alone.
 */
#include "norvo/upkeep/repairs/data_repairs.h"

#include "database/records.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/repairs/euro_recalculation.h"
#include "norvo/upkeep/repairs/index_rebuild.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBLR.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBRI.h"
#include "records/IERR.h"
#include "records/TBCP.h"
#include "rules/deposits.h"
#include "tests/database/failing_write.h"
#include "tests/database/served.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {
namespace {

class Repairs : protected FailingWrite, public Cards {
protected:
    Repairs()
        : Cards("counter")
    {
        // The copy has to be made before a test touches any key, because changed_keys() measures
        // against it. Keyed records that a test stores later would count as differences too.
        execute("CREATE TEMP TABLE keys AS SELECT * FROM entry");
        desk.decides = [](std::string_view) { return true; };
    }

    // Keys that the file has now and hadn't at first, or the other way round.
    static int changed_keys()
    {
        // Both directions are needed: the first finds added keys, the second lost ones. An altered
        // key counts twice, once as the new row and once as the missing old one.
        return count("SELECT count(*) FROM (SELECT * FROM entry EXCEPT SELECT * FROM keys)")
            + count("SELECT count(*) FROM (SELECT * FROM keys EXCEPT SELECT * FROM entry)");
    }

    // From 20 % to 100 % more than the cost.
    static void pay_by_markup(const char* code)
    {
        Record<TBCP::Stored> category;
        category.set(TBCP::PVCD, "A")
            .set(TBCP::PVr1, "20")
            .set(TBCP::PVr2, "=5")
            .set(TBCP::PVp1, 1)
            .set(TBCP::PVp2, 8);
        EXPECT_GT(store_record(category, 0).code, 0);
        auto article = find_record(DBMG::by_code(code));
        // The comma sets the category first and then yields the result of the store, which is what
        // gets checked. The link is by the code "A", under which the category was stored above.
        EXPECT_TRUE((article.set(DBMG::commission_category, "A"), store_record(article)).ok());
    }

    Unattended desk;
};

}

TEST_F(Repairs, keys_follow_from_the_records_again)
{
    const std::int32_t articles = find_record(DBMG::by_code("TAZ")).id;
    // A place holds the number of the archive above bit 48 and the id of the record below it. The
    // 64-bit type is needed because such a shift doesn't fit in 32 bits.
    const auto place = std::int64_t {21} << 48 | articles;
    // One record loses its keys and another keeps them with a wrong value, so the rebuild has to
    // add missing entries as well as replace false ones.
    execute("DELETE FROM entry WHERE part >> 24 = 8 AND id = 2");
    execute("UPDATE entry SET key = 'ZZZ' WHERE part >> 24 = 21 AND id = 1");
    EXPECT_GT(changed_keys(), 5);
    IndexRebuild panel;
    panel.options.groups[RICO::Groups::customers] = true;
    panel.options.groups[RICO::Groups::articles] = true;
    EXPECT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(changed_keys(), 0);
    EXPECT_TRUE(has_record(DBCF::by_code("C00002")));

    // Blanks the contents but keeps their length, and leaves the sum as it was. The code can no
    // longer be read from the record, so a rebuild that trusted the blank data would change its
    // keys.
    execute("UPDATE record SET data = zeroblob(" + std::to_string(DBMG::Stored::length)
        + ") WHERE place = " + std::to_string(place));
    EXPECT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(changed_keys(), 0);  // it stays in its lists
    // The run still returns 0, so the damage shows up in the error record, which names the archive
    // and the id.
    const auto error = record_by_id<IERR::Stored>(1);
    EXPECT_EQ(static_cast<Code>(error[IERR::source]), DBMG::code);
    EXPECT_EQ(error[IERR::words], "Scheda " + std::to_string(articles));
}

TEST_F(Repairs, all_archives_are_those_without_a_window_too)
{
    Record<DBLR::Stored> cost;
    ASSERT_GT(store_record(cost.set(DBLR::article, "MAC"), 0).code, 0);
    // The record itself stays; without its entries the search by article no longer finds it, as
    // the next check shows.
    execute("DELETE FROM entry WHERE part >> 24 = 94");
    EXPECT_FALSE(has_record(DBLR::by_article("MAC")));
    IndexRebuild panel;
    // No group is chosen here, unlike in the other rebuild tests, and the keys of this archive
    // must still be back after both calls.
    EXPECT_EQ(panel.run_second(panel.options), 0);
    EXPECT_EQ(panel.run(panel.options), 0);
    EXPECT_TRUE(has_record(DBLR::by_article("MAC")));
}

TEST_F(Repairs, a_code_held_twice_is_named)
{
    const auto article = std::int64_t {21} << 48;
    // Record 2 receives the contents of record 1, so both yield the same code when the keys are
    // built again. The sum is set to 0 along with the new data.
    execute("UPDATE record SET data = (SELECT data FROM record WHERE place = " + std::to_string(article | 1)
        + "), sum = 0 WHERE place = " + std::to_string(article | 2));
    IndexRebuild panel;
    panel.options.companies = RICO::Companies::all;
    panel.options.groups[RICO::Groups::articles] = true;
    EXPECT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(record_by_id<IERR::Stored>(1)[IERR::error], database::code::key_present);
}

TEST_F(Repairs, euro_follow_from_lire)
{
    // Prices are expected with four decimals because of this setting, while the amounts of the
    // DBPA record below keep two.
    EXPECT_GE(ZRTWrite_Systatus(company_status().set(SYST::euro_price_decimals, 4)), 0);
    const rules::Dec lire = 100'000;
    // The first number is lire and the second euro. At 1936.27 lire to the euro, 100,000 lire are
    // 51.6457 euro, so 1 is plainly wrong. The negative pair checks that rounding mirrors: 51.65
    // and -51.65.
    const rules::LireEuro wrong {lire, 1}, mirrored {-lire, 1};
    Record<DBPA::Stored> item;
    item.set(DBPA::taxable, wrong).set(DBPA::vat, mirrored);
    const Result id = store_record(item, 0);
    auto article = find_record(DBMG::by_code("MAC"), get_magaref_from_code("01"));
    article.set(DBMG::MGPR, wrong).set(DBMG::purchase_offer, wrong);
    article[DBMG::stock[0]].set(DBMG::Stock::last_cost, wrong);
    EXPECT_TRUE(store_record(article).ok());

    // The second run must give the same amounts as the first, since the euro are derived from the
    // lire again and not from the euro already there.
    for (int run = 0; run < 2; ++run) {
        EXPECT_EQ(ricalcola_euro("DBPA DBRP DBMG DBMX", 1), 0);
        const auto changed = record_by_id<DBPA::Stored>(id.code);
        EXPECT_EQ(changed[DBPA::taxable], rules::LireEuro(lire, rules::Dec(5165, 2)));
        EXPECT_EQ(changed[DBPA::vat], rules::LireEuro(-lire, rules::Dec(-5165, 2)));
        const auto priced = find_record(DBMG::by_code("MAC"), get_magaref_from_code("01"));
        EXPECT_EQ(priced[DBMG::MGPR].euro, rules::Dec(516457, 4));
        // This price keeps its euro although it was stored with the same wrong pair as the other
        // two.
        EXPECT_EQ(priced[DBMG::purchase_offer].euro, rules::Dec(1));
        EXPECT_EQ(priced[DBMG::stock[0]][DBMG::Stock::last_cost].euro, rules::Dec(516457, 4));
    }
}

TEST_F(Repairs, dollars_stay_when_euro_follow_from_lire)
{
    // Equal numbers on both sides make a conversion visible: taken as lire, 200 would give about
    // 0.10 euro.
    const rules::LireEuro dollars {200, 200};
    for (const std::string_view currency : {"US", ""}) {
        const Result document = store_record(
            Record<DBDF::Stored>().set(DBDF::currency, currency).set(DBDF::taxable, dollars), 0);
        // The row is given no currency of its own. Whether its price may be converted depends on
        // the document that its head points to, so the document is stored first to have an id.
        const Result row = store_record(
            Record<DBRI::Stored>().set(DBRI::head, document.code).set(DBRI::price, dollars), 0);
        EXPECT_EQ(ricalcola_euro("DBDF DBRI", 1), 0);
        const bool stay = !currency.empty();
        EXPECT_EQ(record_by_id<DBDF::Stored>(document.code)[DBDF::taxable] == dollars, stay);
        EXPECT_EQ(record_by_id<DBRI::Stored>(row.code)[DBRI::price] == dollars, stay);
    }
}

TEST_F(Repairs, movements_lose_what_names_nobody)
{
    auto movement = find_record(DBMV::by_number(1));
    // The party exists, but neither the destination nor the delivery terms do. The destination
    // falls back to the party, whereas the terms become empty.
    movement.set(DBMV::party, "F00004").set(DBMV::destination, "C99999").set(DBMV::delivery_terms, "XX");
    EXPECT_TRUE(store_record(movement).ok());
    azzera_destini_sporchi_in_dbmv();
    azzera_tip_cons_sporchi_in_dbmv();
    movement = find_record(DBMV::by_number(1));
    EXPECT_EQ(movement[DBMV::destination], "F00004");
    EXPECT_EQ(movement[DBMV::delivery_terms], "");

    // A destination that exists stays even though it differs from the party, so the repair doesn't
    // simply copy the party.
    movement.set(DBMV::destination, "C00001").set(DBMV::delivery_terms, "02");
    EXPECT_TRUE(store_record(movement).ok());
    azzera_destini_sporchi_in_dbmv();
    azzera_tip_cons_sporchi_in_dbmv();
    movement = find_record(DBMV::by_number(1));
    EXPECT_EQ(movement[DBMV::destination], "C00001");
    EXPECT_EQ(movement[DBMV::delivery_terms], "02");

    // With an unknown party there is nothing to fall back on, so the record isn't corrected and
    // the count stays at 0.
    movement.set(DBMV::party, "C99999").set(DBMV::destination, "C99999");
    EXPECT_TRUE(store_record(movement).ok());
    azzera_destini_sporchi_in_dbmv();
    EXPECT_EQ(desk.said.back(), "Schede corrette: 0.");
}

TEST_F(Repairs, commissions_follow_the_markup)
{
    pay_by_markup("MAC");
    const Result document = store_record(Record<DBDF::Stored>(), 0);
    const struct {
        const char* article;
        int price;
        rules::Dec commission;
    } rows[] = {{"MAC", 120, 1}, {"MAC", 160, 4}, {"MAC", 250, 8}, {"NESSUNO", 160, 3}};
    // Against a cost of 100, a price of 120 is 20 % more and gives the lower rate, 1. 250 is 150 %
    // more, beyond the upper limit, and gives 8. 160 lies halfway between the limits; halfway
    // between the rates is 4.5, and 4 is expected. The article NESSUNO has no category set here,
    // so its row keeps the 3 it was stored with.
    int number = 0;
    for (const auto& row : rows) {
        Record<DBRI::Stored> stored;
        stored.set(DBRI::head, document.code).set(DBRI::row, ++number).set(DBRI::article, row.article);
        stored.set(DBRI::quantity, rules::RowQuantity(2))
            .set(DBRI::net_price, {0, row.price})
            .set(DBRI::cost, {0, 100});
        EXPECT_GT(
            store_record(stored.set(DBRI::fixed_commission, 3).set(DBRI::variable_commission, 2), 0).code, 0);
    }
    ricalcola_provvigioni_gosvard();
    // Moves in step with the scan, so the rows must come back in the order of their numbers, which
    // is the order in which they were stored.
    const auto* expected = rows;
    for (const auto& row : scan(DBRI::by_head(document.code)))
        EXPECT_EQ(row[DBRI::fixed_commission], expected++->commission) << row[DBRI::row];
}

TEST_F(Repairs, commissions_compare_pieces_in_the_currency_of_the_books)
{
    pay_by_markup("MAC");
    const Result document
        = store_record(Record<DBDF::Stored>().set(DBDF::currency, "US").set(DBDF::exchange_rate, 2), 0);
    // A box of 12 pieces, which cost 120 euro, for 384 dollars: 192 euro, 60 % more.
    Record<DBRI::Stored> box;
    // The cost is per piece and the price per box: 384 / 2 / 12 = 16 against 10. Without the
    // exchange rate it would be 32 against 10, and without the pieces 192 against 10; both lie
    // above 100 % and would give 8 instead of 4.
    box.set(DBRI::head, document.code).set(DBRI::row, 1).set(DBRI::article, "MAC");
    box.set(DBRI::quantity, rules::RowQuantity(1)).set(DBRI::fiscal_quantity, 12);
    const Result row = store_record(box.set(DBRI::cost, {0, 10}).set(DBRI::net_price, {0, 384}), 0);
    ricalcola_provvigioni_gosvard();
    EXPECT_EQ(record_by_id<DBRI::Stored>(row.code)[DBRI::fixed_commission], rules::Dec(4));
}

TEST_F(Repairs, the_previous_year_is_marked_and_nothing_else)
{
    force_esercizio(true);
    EXPECT_TRUE(record_by_id<SYST::Stored>(1)[SYST::previous_year_open]);
    force_esercizio(false);
    EXPECT_FALSE(record_by_id<SYST::Stored>(1)[SYST::previous_year_open]);
}

TEST_F(Repairs, nobody_goes_on_in_a_year_that_is_marked_as_closed)
{
    const auto works = [] { return ZRTLock(DBCF::code, 1); };
    // The year has to be open before the colleague starts, so that the two calls below succeed and
    // the later refusal can be put down to the closing.
    force_esercizio(true);
    const Served served;
    Colleague came_meanwhile(served.server);
    ASSERT_GE(came_meanwhile.does([] { return ZRTClientSetCurrentAzienda(1); }), 0);
    ASSERT_GE(came_meanwhile.does(works), 0);
    force_esercizio(false);
    Result now;
    // The colleague may first see a lost connection, so the call is repeated until it gets another
    // answer. A lock that succeeded would end the wait as well, which is why the final answer is
    // compared afterwards.
    EXPECT_TRUE(comes_true([&] {
        now = came_meanwhile.does(works);
        return now != database::code::connection_lost;
    }));
    EXPECT_EQ(now, database::code::session_ended);
}

}
