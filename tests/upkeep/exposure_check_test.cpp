/*
 * Spoils the exposures on customers' cards and expects the check to work them out again from the
 * documents. One test runs it while another session holds a card, the other while a write fails.
 * In both cases the remaining cards must still be corrected, and a later check mends the one left
 * over.
 */
#include "norvo/upkeep/exposure_check.h"

#include "database/protocol.h"
#include "norvo/cards/held_card.h"
#include "norvo/session/unattended.h"
#include "tests/database/failing_write.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

static ExposureCheck check()
{
    ExposureCheck check;
    EXPECT_EQ(check_exposures(check, [](std::string_view) { return true; }), 0);
    return check;
}

class Exposures : protected FailingWrite, public Sales { };

TEST_F(Exposures, are_corrected_where_they_differ_from_items_bills_and_notes)
{
    // This code is the beginning of another customer's code, whose documents must not be counted
    // for it.
    const Record<DBCF::Stored> with_shorter_code = Record<DBCF::Stored>().set(DBCF::CFCD, bar.substr(0, 5));
    ASSERT_GT(store_record(with_shorter_code, 0), 0);
    confirmed(draft("02", 19, bar, {{"TAZ", 2}}));    // two bank receipts
    confirmed(draft("DT", 20, hotel, {{"ZUC", 3}}));  // waits for its invoice
    EXPECT_EQ(check().log, "");

    const auto kept = find_record(DBCF::by_code(bar))[DBCF::CFf2];
    // Two fields of one card are wrong, which counts as one correction.
    change(
        DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFf2, euro(1)).set(DBCF::open_items, euro(7)); });
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFf3, euro(5)); });
    {
        RecordLock lock;
        ASSERT_EQ(hold_card(DBCF::code, find_record(DBCF::by_code(hotel)).id, lock), 0);
        const int session = database::client_session();
        // The check needs a session of its own, since the card is held by the first one.
        ASSERT_GT(ZRTInternalLogin(0), 0);
        open_company();
        const ExposureCheck while_in_use = check();
        EXPECT_EQ(std::pair(while_in_use.corrected, while_in_use.passed_over), std::pair(1, 1));
        EXPECT_EQ(while_in_use.log.substr(0, 22), "EF: C00001 - 1936 - ok");
        EXPECT_EQ(std::ranges::count(while_in_use.log, '\n'), 2);
        ASSERT_TRUE(ZRTLogout().ok());
        // The first session must be back before the lock goes at the end of the block.
        database::use_client_session(session);
    }
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2], kept);
    EXPECT_EQ(check().corrected, 1);
    EXPECT_EQ(check().corrected, 0);
}

TEST_F(Exposures, are_checked_behind_a_card_that_cannot_be_written)
{
    const Unattended desk;
    for (const std::string_view party : {bar, hotel})
        change(DBCF::by_code(party), [](auto& card) { card.set(DBCF::open_items, euro(7)); });
    refuse_write(1);
    ExposureCheck found;
    // The failure is returned, though the card behind it was corrected.
    EXPECT_LT(check_exposures(found, [](std::string_view) { return true; }), 0);
    EXPECT_EQ(found.corrected, 1);
    EXPECT_EQ(found.log.substr(0, 10), "PA: C00002");
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::open_items], euro(7));
    refuse_write(0);
    EXPECT_EQ(check().corrected, 1);
}

}
