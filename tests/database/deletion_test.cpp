// A card that others refer to is only marked when it is deleted, and goes once nobody needs it.
#include "company.h"

#include "database/archive.h"
#include "database/marks.h"
#include "database/sqlite.h"

#include <csignal>
#include <sqlite3.h>
#include <sys/resource.h>

// Works with references written straight into records at fixed offsets. A test deletes a card,
// lets the server rest, and looks whether the card is there, marked or gone.
class Deletion : public Company {
protected:
    static constexpr Code customers = id("DBCF");
    static constexpr Code payees = id("DBPE");
    static constexpr Code zones = id("TBZO");
    static constexpr std::size_t customers_zone = 394;
    static constexpr std::size_t customers_payee = 490;
    static constexpr std::size_t payees_supplier = 402;
    static constexpr std::int32_t others_need_it = 3;

    // A record with its own code, and another card's somewhere. Answers its id.
    static std::int32_t add(
        Code archive, std::string_view code, std::size_t at = 0, std::string_view other = "")
    {
        const database::Archive& known = *database::find_archive(archive);
        RawRecord record(known.length);
        // The code is padded to the width of the first segment of key 1. The other card's code is
        // written in its own length, which is why some callers pass it with trailing spaces.
        if (!code.empty())
            put_text(record, 26, code, database::key_of(known, 1).segments[0].length);
        put_text(record, at, other, other.size());
        return ZRTPutRecordFromRecID(archive, 0, record);
    }

    enum State { there, marked, gone };
    static State state(Code archive, std::int32_t card)
    {
        // The first 26 bytes are enough to see the mark. A record that can't be read counts as
        // gone.
        RawRecord header(26);
        if (!ZRTGetRecordFromRecID(archive, card, header).ok())
            return gone;
        return is_marked(header, database::Mark::greyed) ? marked : there;
    }

    static void rest()
    {
        // Marked cards are removed in idle time, so several rounds are allowed before a test
        // looks.
        for (int i = 0; i < 5; ++i)
            ZRTServerIdle(0);
    }

    // The first zone is deleted while the first customer lives in it.
    static void delete_used_zone()
    {
        // A failed ASSERT leaves just this helper, not the test that called it.
        ASSERT_EQ(add(zones, "NO"), 1);
        ASSERT_EQ(add(customers, "C00001", customers_zone, "NO"), 1);
        ASSERT_EQ(ZRTDeleteArc(zones, 1), 0);
        rest();
        ASSERT_EQ(state(zones, 1), marked);
    }
    // Writes the customer afresh with code and name alone, so the zone field is blank and no
    // longer names NO.
    static void move_out() { ASSERT_EQ(ZRTPutRecordFromRecID(customers, 1, customer("C00001", "Rossi")), 1); }
};

TEST_F(Deletion, every_kind_of_reference_keeps_its_card)
{
    const struct {
        const char* kind;
        Code archive;
        const char* code;
        Code referrer;
        std::size_t at;
    } cases[] = {
        {"a field of a card", id("DBBA"), "B00001", id("DBBZ"), 72},
        {"a field that a key begins with", customers, "C00001", id("DBCS"), 26},
        {"a field that takes an account or a customer", customers, "C00002", id("TBCC"), 140},
        {"a field of a row", id("TBCT"), "FERRO ", id("DBRL"), 6},
        {"the same archive", customers, "C00003", customers, 446},
        {"the company's fixed codes", id("TBAI"), "E15 ", id("TBXF"), 690},
        {"a record without described fields", customers, "C00004", id("DBPA"), 26},
    };
    // The card can go freely at first, is held once the referrer exists, and is merely marked when
    // deleted. After the referrer has gone, the idle rounds must remove it.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.kind);
        const std::int32_t card = add(c.archive, c.code);
        EXPECT_EQ(ZRTAskDelete(c.archive, card), 0);
        const std::int32_t referrer = add(c.referrer, "", c.at, c.code);
        EXPECT_EQ(ZRTAskDelete(c.archive, card), others_need_it);
        ASSERT_EQ(ZRTDeleteArc(c.archive, card), 0);
        rest();
        EXPECT_EQ(state(c.archive, card), marked);
        if (c.referrer == id("TBXF"))  // nobody can delete them
            ASSERT_EQ(ZRTPutRecordFromRecID(c.referrer, referrer, RawRecord(1086)), referrer);
        else
            ASSERT_EQ(ZRTDeleteRecordFromRecID(c.referrer, referrer), 0);
        rest();
        EXPECT_EQ(state(c.archive, card), gone);
    }
}

TEST_F(Deletion, a_marked_card_waits_for_the_last_who_needs_it)
{
    delete_used_zone();
    ASSERT_EQ(add(customers, "C00002", customers_zone, "NO"), 2);
    move_out();
    rest();
    EXPECT_EQ(state(zones, 1), marked);
    // The last customer in the zone goes, but without a rest, so the removal is left to the
    // closing that follows.
    ASSERT_EQ(ZRTDeleteArc(customers, 2), 0);
    close();
    open();
    EXPECT_EQ(state(zones, 1), gone) << "at the latest when the company closes";
}

TEST_F(Deletion, a_damaged_card_that_nobody_names_any_more_stops_nothing)
{
    delete_used_zone();
    close();
    // Writes to the SQLite file directly, past the engine, so the company is closed before and
    // opened again after.
    database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(),
        "UPDATE record SET data = zeroblob(72) WHERE place >> 48 = 66");
    open();
    move_out();
    rest();
    close();
    open();
    EXPECT_EQ(state(customers, 1), there);
}

TEST_F(Deletion, a_card_that_was_restored_meanwhile_stays)
{
    delete_used_zone();
    move_out();
    // The zone is no longer needed, but its mark is taken away before the idle rounds. The removal
    // has to go by the mark as it is then.
    ASSERT_EQ(ZRTKillDeleting(zones, 1), 0);
    rest();
    EXPECT_EQ(state(zones, 1), there);
}

TEST_F(Deletion, a_transaction_that_is_given_up_frees_nothing)
{
    delete_used_zone();
    // Held in an optional so that the test can give it up at a chosen point by resetting it.
    std::optional<Transaction> transaction(std::in_place);
    move_out();
    rest();
    // The move isn't final yet, so the zone must wait; once it is given up, the customer lives
    // there again.
    EXPECT_EQ(state(zones, 1), marked);
    transaction.reset();
    rest();
    EXPECT_EQ(state(zones, 1), marked);
}

TEST_F(Deletion, a_card_is_needed_again_when_the_transaction_that_freed_it_is_given_up)
{
    constexpr std::size_t another_customer = 446;
    ASSERT_EQ(add(customers, "C00001"), 1);
    ASSERT_EQ(add(customers, "C00002", another_customer, "C00001"), 2);
    std::optional<Transaction> transaction(std::in_place);
    ASSERT_EQ(ZRTDeleteRecordFromRecID(customers, 2), 0);
    EXPECT_EQ(ZRTAskDelete(customers, 1), 0);
    transaction.reset();
    // The answer 0 from inside the transaction must not be remembered, since customer 2 is back
    // and names customer 1 at 446.
    EXPECT_EQ(ZRTAskDelete(customers, 1), others_need_it);
}

TEST_F(Deletion, a_card_stays_while_somebody_works_on_it)
{
    delete_used_zone();
    // The lock keeps the zone although nobody names it any more. Unlocking must not lose the
    // pending removal, which the next rest carries out.
    ASSERT_EQ(ZRTLock(zones, 1), 0);
    move_out();
    rest();
    EXPECT_EQ(state(zones, 1), marked);
    ZRTUnlock(zones, 1);
    rest();
    EXPECT_EQ(state(zones, 1), gone);
}

TEST_F(Deletion, cards_that_name_only_each_other_go_together_and_free_what_they_kept)
{
    delete_used_zone();
    RawRecord supplier(2176);
    // The whole record is read and put back, so the customer keeps its zone and gains a payee,
    // which in turn names the customer.
    ASSERT_EQ(ZRTGetRecordFromRecID(customers, 1, supplier), 0);
    put_text(supplier, customers_payee, "P00001", 6);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 1, supplier), 1);
    ASSERT_EQ(add(payees, "P00001", payees_supplier, "C00001"), 1);
    const std::int32_t order = add(id("DBOR"), "", 38, "C00001");

    ASSERT_EQ(ZRTDeleteArc(customers, 1), 0);
    EXPECT_EQ(ZRTAskDelete(payees, 1), others_need_it) << "the order needs the one who needs it";
    ASSERT_EQ(ZRTDeleteArc(payees, 1), 0);
    rest();
    // The order holds the customer and the customer holds the payee, so both stay marked. Once the
    // order has gone they hold just each other, and with them goes the last need for the zone.
    EXPECT_EQ(state(payees, 1), marked);
    ASSERT_EQ(ZRTDeleteArc(id("DBOR"), order), 0);
    rest();
    EXPECT_EQ(state(customers, 1), gone);
    EXPECT_EQ(state(payees, 1), gone);
    EXPECT_EQ(state(zones, 1), gone);
}

TEST_F(Deletion, a_disk_that_takes_nothing_more_leaves_the_cards_marked)
{
    ASSERT_EQ(add(customers, "F00001", customers_payee, "P00001"), 1);
    ASSERT_EQ(add(payees, "P00001", payees_supplier, "F00001"), 1);
    const std::int32_t order = add(id("DBAQ"), "", 36, "F00001");
    ASSERT_EQ(ZRTDeleteArc(customers, 1), 0);
    ASSERT_EQ(ZRTDeleteArc(payees, 1), 0);
    // Now the two cards name just each other. No rest follows, so their removal falls to the
    // closing below, when writing is impossible.
    ASSERT_EQ(ZRTDeleteArc(id("DBAQ"), order), 0);

    rlimit usual {};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &usual), 0);
    // Lowers just the soft limit; the hard one is kept so that the old value can be set again
    // afterwards.
    const rlimit nothing {0, usual.rlim_max};
    // Exceeding the limit raises SIGXFSZ, which would end the process; ignored, it lets the write
    // fail with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &nothing), 0);
    close();  // doesn't try for ever
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &usual), 0);
    open();
    EXPECT_EQ(state(customers, 1), marked);
    EXPECT_EQ(state(payees, 1), marked);
}

TEST_F(Deletion, a_companys_settings_keep_only_its_own_cards)
{
    ASSERT_EQ(add(id("TBUT"), "UNO"), 1);
    ASSERT_EQ(add(id("TBUT"), "DUE", 496, "SEDE  "), 2);  // the bank that it proposes
    for (const std::int32_t company : {1, 2}) {
        ASSERT_EQ(ZRTClientSetCurrentAzienda(company), 0);
        // Both companies get a bank SEDE of their own, but just the settings record 2 names it, so
        // company 1 may delete its bank and company 2 may not.
        EXPECT_EQ(ZRTAskDelete(id("DBBZ"), add(id("DBBZ"), "SEDE")), company == 2 ? others_need_it : 0);
    }
}

// Each has its own banks, and says itself which of them a customer pays to.
TEST_F(Deletion, a_bank_stays_in_the_company_whose_customers_name_it)
{
    constexpr std::size_t our_bank = 368;
    for (const std::int32_t company : {1, 2})
        ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), company, RawRecord(946)), company);
    // The customer is added while company 2 is current, so its bank code means the SEDE of company
    // 2. The bank with the same code in company 1 stays free to go.
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    ASSERT_EQ(add(customers, "C00001", our_bank, "SEDE  "), 1);
    for (const std::int32_t company : {1, 2}) {
        ASSERT_EQ(ZRTClientSetCurrentAzienda(company), 0);
        EXPECT_EQ(ZRTAskDelete(id("DBBZ"), add(id("DBBZ"), "SEDE")), company == 2 ? others_need_it : 0);
    }
}
