/*
 * Drives the database through its client calls and checks what cards, rows, notes, locks and
 * status fields look like afterwards. The tests start from a fresh company archive to which the
 * fixture adds a status record, and they save cards as requests made of a header, a master and
 * rows. The later tests log in a second session and switch the current one between calls, so that
 * two users take turns on one thread. What a call may do or see therefore depends on which session
 * was made current last.
 */
#include "company.h"

#include "database/protocol.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/dds.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBOR.h"
#include "records/DBRO.h"

class Cards : public Company {
protected:
    static constexpr Code orders = id("DBOR");
    static constexpr Code order_rows = id("DBRO");

    Cards()
    {
        // Both records are blank, so the counters and settings in them start at zero. A put
        // answers the id it wrote, hence the 1. These are EXPECTs because gtest's fatal assertions
        // can't be used in a constructor.
        EXPECT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
        EXPECT_EQ(ZRTPutRecordFromRecID(id("CMMN"), 1, RawRecord(70)), 1);
    }

    // Writes or checks a card whose rows carry these articles; answers the status, and the new number.
    static std::pair<std::int32_t, std::int32_t> send(int operation, std::int32_t card,
        const RawRecord& master, const std::vector<std::string>& articles, Code archive = orders)
    {
        std::vector<RawRecord> rows;
        // The article fills bytes 10 to 25 of a 378-byte row, padded with spaces: VITE takes 10 to
        // 13, and 14 to 25 are blank.
        for (const std::string& article : articles)
            put_text(rows.emplace_back(378), 10, article, 16);
        return send_card(archive, operation, card, master, rows);
    }

    static RawRecord order(std::string_view party)
    {
        RawRecord master(1608);
        put_text(master, 38, party, 6);
        return master;
    }

    static std::vector<std::string> articles_of(std::int32_t head)
    {
        std::vector<std::string> articles;
        RawRecord row(378);
        // Rows count from 1, and the first one that can't be read ends the list, so a deleted card
        // gives an empty list. Four characters are compared, so the articles in these tests have
        // four letters.
        for (int n = 1; ZRTGetNthDetail(order_rows, head, n, row).ok(); ++n)
            articles.emplace_back(text_at(row, 10, 4));
        return articles;
    }
};

TEST_F(Cards, a_card_is_written_with_its_rows_and_replaced_whole)
{
    EXPECT_EQ(send(request::check_new, 0, order("C00001"), {"VITE"}).first, 0);
    EXPECT_FALSE(ZRTKeyExists(orders, 4, key_bytes("C00001"))) << "a check writes nothing";
    const auto [status, number] = send(request::write_new, 0, order("C00001"), {"VITE", "DADO", "ASTA"});
    ASSERT_EQ(status, 0);
    ASSERT_EQ(number, 1);
    EXPECT_EQ(articles_of(1), (std::vector<std::string> {"VITE", "DADO", "ASTA"}));
    // Three rows become one, so the second and third must go as well, and key 4 must lead from the
    // new party to the same card.
    ASSERT_EQ(send(request::write_existing, 1, order("C00002"), {"DADO"}).first, 0);
    EXPECT_EQ(articles_of(1), std::vector<std::string> {"DADO"});
    EXPECT_EQ(ZRTKey2RecID(orders, 4, key_bytes("C00002")), 1);

    ZRTHeader header;
    ZRTFillSimpleHeader(header, orders, request::read_card, 1);
    ZRTRequest* request = ZRTInitNewReq(header);
    ASSERT_EQ(ZRTProcessReq(request), 0);
    // The header of the answer tells the number of rows, while the two data lengths show that
    // master and row come back in their stored size.
    EXPECT_EQ(ZRTGetHeader(request).rows, 1);
    EXPECT_EQ(ZRTGetMasterPtr(request).size(), DBOR::Stored::length);
    EXPECT_EQ(ZRTGetDetailPtr(request).size(), DBRO::Stored::length);
    ZRTDestroyReq(request);

    ASSERT_EQ(ZRTDeleteArc(orders, 1), 0);
    EXPECT_TRUE(articles_of(1).empty());
    // The deleted card can't be saved again under its old number, and the next new order gets 2
    // although 1 is free.
    EXPECT_EQ(send(request::write_existing, 1, order("C00002"), {}).first, database::code::write_refused);
    EXPECT_EQ(send(request::write_new, 0, order("C00002"), {}).second, 2) << "a number is given once";
}

TEST_F(Cards, a_length_that_lies_is_refused)
{
    ZRTHeader header;
    ZRTFillSimpleHeader(header, orders, request::write_new, 0);
    // The header promises 1608 + 30000 * 378 = 11341608 bytes, but just the 1608 of the master are
    // appended. The request must be refused before rows are read from beyond its end.
    header.master_length = 1608;
    header.rows = 30000;
    header.row_length = 378;
    ZRTRequest* request = ZRTAppendData2Req(ZRTInitNewReq(header), RawRecord(1608));
    EXPECT_EQ(ZRTProcessReq(request), bad_argument);
    ZRTDestroyReq(request);
}

TEST_F(Cards, what_others_refer_to_is_marked_not_lost)
{
    const std::int32_t party = ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "Rossi"));
    ASSERT_EQ(send(request::write_new, 0, order("C00001"), {}).first, 0);
    // The order names C00001, so the customer is still needed. The deletion that follows answers 0
    // all the same, but it leaves the record and sets bit 0x4000 in the 16-bit word at offset 10;
    // ZRTKillDeleting clears that bit again.
    EXPECT_EQ(ZRTAskDelete(id("DBCF"), party), 3);
    ASSERT_EQ(ZRTDeleteArc(id("DBCF"), party), 0);
    RawRecord record(2176);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("DBCF"), party, record), 0);
    EXPECT_TRUE(load_little<std::uint16_t>(record.data() + 10) & 0x4000);
    ASSERT_EQ(ZRTKillDeleting(id("DBCF"), party), 0);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("DBCF"), party, record), 0);
    EXPECT_FALSE(load_little<std::uint16_t>(record.data() + 10) & 0x4000);

    // Without the order nothing holds the customer, so the same two calls now answer 0 and really
    // remove the record.
    ASSERT_EQ(ZRTDeleteArc(orders, 1), 0);
    EXPECT_EQ(ZRTAskDelete(id("DBCF"), party), 0);
    ASSERT_EQ(ZRTDeleteArc(id("DBCF"), party), 0);
    EXPECT_NE(ZRTGetRecordFromRecID(id("DBCF"), party, record), 0);
}

TEST_F(Cards, a_marked_article_goes_with_the_last_row_that_names_it)
{
    RawRecord article(DBMG::Stored::length);
    put_text(article, 26, "VITE", 16);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBMG"), 0, article), 1);
    ASSERT_EQ(send(request::write_new, 0, order("C00001"), {"DADO", "VITE"}).first, 0);
    ASSERT_EQ(ZRTDeleteArc(id("DBMG"), 1), 0);
    // Saves order 1 with these articles, lets the server do its idle work, which is when a marked
    // record goes, and answers whether VITE can still be found by its key.
    const auto stays_with = [](const std::vector<std::string>& articles) {
        EXPECT_EQ(send(request::write_existing, 1, order("C00001"), articles).first, 0);
        ZRTServerIdle(0);
        return ZRTKeyExists(id("DBMG"), 1, key_bytes("VITE"));
    };
    // VITE moves from the second row to the first. The row that named it is replaced, yet the card
    // still names it, so the article has to stay.
    EXPECT_TRUE(stays_with({"VITE"}));
    EXPECT_FALSE(stays_with({"DADO"}));
}

TEST_F(Cards, notes_of_any_length_stay_with_their_card)
{
    // The length 4 is given because a plain literal would end at its zero byte. The 504 bytes show
    // that neither a zero in the middle nor a space at the end is lost.
    const std::string long_text = std::string(500, 'a') + std::string("\0 b ", 4);
    Buffer text;
    ASSERT_GE(DDSStuff(text, long_text.data(), static_cast<std::int32_t>(long_text.size())), 0);
    // Notes of a new card are written before the card has its number.
    ASSERT_EQ(ZRTWrite_Notes(id("DBCF"), 0, key_bytes("C00001"), 0, 0, text), 1);
    ASSERT_EQ(send(request::write_new, 0, customer("C00001", "Rossi"), {}, id("DBCF")).second, 1);
    Buffer read;
    ASSERT_GE(ZRTRead_Notes2(id("DBCF"), key_bytes("C00001"), read), 0);
    EXPECT_EQ(dds_text(read), long_text);
    // The notes were filed under the code C00001, so changing the code in the record has to take
    // them along to C00009.
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 1, customer("C00009", "Rossi")), 1);
    ASSERT_GE(ZRTRead_Notes2(id("DBCF"), key_bytes("C00009"), read), 0);
    EXPECT_EQ(dds_text(read), long_text) << "under the new code too";

    // A new card without notes reads as empty text and not as an error, and doesn't pick up those
    // of its neighbour.
    ASSERT_EQ(send(request::write_new, 0, customer("C00002", "Bianchi"), {}, id("DBCF")).second, 2);
    ASSERT_GE(ZRTRead_Notes2(id("DBCF"), key_bytes("C00002"), read), 0);
    EXPECT_EQ(dds_text(read), "");
    // The buffer is empty from the read before, so this write clears the notes of card 1.
    EXPECT_EQ(ZRTWrite_Notes(id("DBCF"), 1, key_bytes("C00009"), 1, 0, read), 0);
    ASSERT_GE(ZRTRead_Notes2(id("DBCF"), key_bytes("C00009"), read), 0);
    EXPECT_EQ(dds_text(read), "");
}

// ---- Two sessions

class TwoSessions : public Cards {
protected:
    // The base class has already logged in, so this is the session that Company opened; the login
    // below adds the other one.
    std::int32_t first = database::client_session();
    std::int32_t second = ZRTInternalLogin(0);

    static void as(std::int32_t session) { database::use_client_session(session); }

    // Leaves the given session current, so a test that calls it for both goes on as the one it
    // named last.
    static RawRecord status_read_as(std::int32_t session)
    {
        as(session);
        RawRecord status(946);
        EXPECT_EQ(ZRTUpdate_Local_Systatus(status), 0);
        return status;
    }
};

TEST_F(TwoSessions, numbers_are_given_once_and_status_fields_survive_each_other)
{
    // Both copies are taken before an order exists, so their counters are out of date when they
    // are written back. A write must therefore carry over just the fields that its session changed
    // since reading.
    RawRecord mine = status_read_as(first);
    RawRecord other = status_read_as(second);
    EXPECT_EQ(send(request::write_new, 0, order("C00001"), {}).second, 1);
    store_little<std::int32_t>(other.data() + 734, 2);
    ASSERT_EQ(ZRTWrite_Systatus(other), 0);
    as(first);
    EXPECT_EQ(send(request::write_new, 0, order("C00002"), {}).second, 2);
    store_little<std::int16_t>(mine.data() + 786, 7);
    store_little<std::int32_t>(mine.data() + 470, 40);  // a counter raised by hand
    ASSERT_EQ(ZRTWrite_Systatus(mine), 0);

    ASSERT_EQ(ZRTUpdate_Local_Systatus(mine), 0);
    // The copy in mine still held 0 here when it was written, and the two orders saved meanwhile
    // must not be undone by it. Offset 734 was likewise 0 in mine, but keeps the 2 from the other
    // session.
    EXPECT_EQ(load_little<std::int32_t>(mine.data() + 514), 2) << "orders given so far";
    EXPECT_EQ(load_little<std::int32_t>(mine.data() + 734), 2);
    EXPECT_EQ(load_little<std::int16_t>(mine.data() + 786), 7);
    EXPECT_EQ(load_little<std::int32_t>(mine.data() + 470), 40);

    // The sessions share one count: the first gets 1, the second 2, and asking for 20 gives 20.
    // With -1 the 20 has no effect, since 5 answers 5; asking for 3 after that still answers 5.
    EXPECT_EQ(ZRTUpdateULXX(0, 0), 1);
    as(second);
    EXPECT_EQ(ZRTUpdateULXX(0, 0), 2);
    EXPECT_EQ(ZRTUpdateULXX(20, 0), 20);
    EXPECT_EQ(ZRTUpdateULXX(5, -1), 5);
    EXPECT_EQ(ZRTUpdateULXX(3, -1), 5);
}

TEST_F(TwoSessions, a_locked_card_is_its_holders_and_keeps_what_jobs_changed)
{
    as(first);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "Rossi")), 1);
    ASSERT_EQ(ZRTLock(id("DBCF"), 1), 0);
    ZRTHeader header;
    ZRTFillSimpleHeader(header, id("DBCF"), request::read_card, 1);
    ZRTRequest* request = ZRTInitNewReq(header);
    ASSERT_EQ(ZRTProcessReq(request), 0);
    // Copied before the request is destroyed, because the master pointer leads into the request's
    // own data.
    RawRecord card(ZRTGetMasterPtr(request).begin(), ZRTGetMasterPtr(request).end());
    ZRTDestroyReq(request);

    as(second);
    std::int32_t holder = 0;
    EXPECT_EQ(ZRTLockEx(id("DBCF"), 1, &holder), database::code::held_elsewhere);
    EXPECT_EQ(holder, first);
    EXPECT_EQ(send(request::write_existing, 1, card, {}, id("DBCF")).first, database::code::write_refused);
    EXPECT_EQ(ZRTDeleteArc(id("DBCF"), 1), database::code::locked_by_another);
    RawRecord record(2176);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("DBCF"), 1, record), 0);
    put_text(record, 1888, "balance", 8);  // a job brings a derived figure up to date
    // The lock stops the other session from saving or deleting the card, but not from writing the
    // bare record, which is how jobs work.
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 1, record), 1);

    as(first);
    put_text(card, 32, "Rossi & Figli", 40);
    // This image was read before the job wrote at 1888 and doesn't contain the balance. The save
    // has to take the new name from it and still leave the job's figure alone.
    ASSERT_EQ(send(request::write_existing, 1, card, {}, id("DBCF")).first, 0);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("DBCF"), 1, record), 0);
    EXPECT_EQ(text_at(record, 32, 13), "Rossi & Figli");
    EXPECT_EQ(text_at(record, 1888, 7), "balance");
    ignore(ZRTLogout(), "its locks go with it");
    as(second);
    EXPECT_EQ(ZRTLock(id("DBCF"), 1), 0);
}

TEST_F(TwoSessions, who_reads_one_card_after_the_other_gets_each_as_it_is_now)
{
    std::map<int, std::vector<std::string>> expected;
    as(first);
    for (int number = 1; number <= 100; ++number) {
        // Cards 5, 10, 15 and so on have no rows. For them expected[number] creates the empty list
        // that is then sent and compared.
        if (number % 5 != 0)
            expected[number] = {"A" + std::to_string(number), "B" + std::to_string(number)};
        ASSERT_EQ(send(request::write_new, 0, order("C00001"), expected[number]).second, number);
    }
    const auto write = [](int number, const std::vector<std::string>& articles) {
        EXPECT_EQ(send(request::write_existing, number, order("C00001"), articles).first, 0);
    };
    const auto read = [](int number) {
        WholeCard<DBOR::Stored, DBRO::Stored> card;
        EXPECT_EQ(read_card(number, card), 0) << number;
        std::vector<std::string> articles;
        for (const auto& row : card.rows)
            articles.push_back(row[DBRO::article]);
        return articles;
    };
    // Mostly goes to the next number, but jumps from 8 to 11, from 16 to 19 and so on. Anything
    // prepared for the next card has to cope with both the steady walk and the gaps.
    for (int number = 1; number <= 100; number += number % 8 == 0 ? 3 : 1) {
        if (number % 11 == 0) {
            // The other session changes the card just before it is read, so a copy fetched ahead
            // of time would show the old rows.
            as(second);
            write(number, expected[number] = {"NEW"});
            as(first);
        }
        if (number % 13 == 0) {
            // Ends with the block and is given up. At 13, card 14 reads as LOST inside the
            // transaction, and the next round must find A14 and B14 again.
            const Transaction given_up;
            write(number + 1, {"LOST"});
            EXPECT_EQ(read(number), expected[number]);
            EXPECT_EQ(read(number + 1), std::vector<std::string> {"LOST"});
        }
        EXPECT_EQ(read(number), expected[number]) << number;
    }
}

TEST_F(TwoSessions, who_walks_through_the_heads_gets_each_card_as_it_is_now)
{
    as(first);
    for (int number = 1; number <= 40; ++number)
        ASSERT_EQ(send(request::write_new, 0, order("C00001"), {"A"}).second, number);
    const auto read = [](int number) {
        WholeCard<DBOR::Stored, DBRO::Stored> card;
        EXPECT_EQ(read_card(number, card), 0) << number;
        return card.head[DBOR::party];
    };
    int walked = 0;
    for (auto head : scan(DBOR::by_internal_number())) {
        // Stores the head alone under its own id while the scan is still running; an answer other
        // than that id fails the test.
        const auto write = [&](std::string_view party) {  // its rows stay as they are
            EXPECT_EQ(store_record(head.set(DBOR::party, party), head.id), head.id);
        };
        // Heads 7, 14, 21, 28 and 35 are changed by the other session. At 35 a transaction comes
        // on top: the party reads C00002, then C00003 inside it, and C00002 again once it is given
        // up.
        const bool changes = ++walked % 7 == 0;
        if (changes) {
            as(second);
            write("C00002");
            as(first);
        }
        if (walked % 5 == 0) {
            const Transaction given_up;
            write("C00003");
            EXPECT_EQ(read(head.id), "C00003");
        }
        EXPECT_EQ(read(head.id), changes ? "C00002" : "C00001") << head.id;
    }
    // Rewriting heads during the walk must neither repeat nor skip one of the 40.
    EXPECT_EQ(walked, 40);
}

TEST_F(TwoSessions, what_both_changed_in_one_field_is_the_last_ones_figure)
{
    constexpr std::size_t exported = 790;
    RawRecord mine = status_read_as(first);
    RawRecord other = status_read_as(second);
    // The two figures differ from 0 in different bytes. Merged byte by byte, 0x20000 and 3 would
    // give 0x20003, which nobody wrote, so the field has to be taken as a whole.
    store_little<std::int32_t>(other.data() + exported, 0x20000);
    ASSERT_EQ(ZRTWrite_Systatus(other), 0);
    as(first);
    store_little<std::int32_t>(mine.data() + exported, 3);
    ASSERT_EQ(ZRTWrite_Systatus(mine), 0);
    ASSERT_EQ(ZRTUpdate_Local_Systatus(mine), 0);
    EXPECT_EQ(load_little<std::int32_t>(mine.data() + exported), 3) << "never a mixture";
}

TEST_F(TwoSessions, a_refused_save_can_be_tried_again_with_all_that_was_typed)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "Rossi")), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00002", "Bianchi")), 2);
    ASSERT_EQ(ZRTLock(id("DBCF"), 1), 0);
    ZRTHeader header;
    ZRTFillSimpleHeader(header, id("DBCF"), request::read_card, 1);
    ZRTRequest* request = ZRTInitNewReq(header);
    ASSERT_EQ(ZRTProcessReq(request), 0);
    ZRTDestroyReq(request);
    // Code C00002 belongs to card 2, so the save is refused. The refused image must not count as
    // the card's known state, or the next save would take the name for unchanged and leave it out.
    EXPECT_EQ(send(request::write_existing, 1, customer("C00002", "Rossi & Figli"), {}, id("DBCF")).first,
        database::code::key_present);
    ASSERT_EQ(send(request::write_existing, 1, customer("C00003", "Rossi & Figli"), {}, id("DBCF")).first, 0);
    RawRecord record(2176);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("DBCF"), 1, record), 0);
    EXPECT_EQ(text_at(record, 32, 13), "Rossi & Figli");
}

TEST_F(TwoSessions, movements_wait_while_another_rebuilds_the_stock)
{
    as(first);
    EXPECT_EQ(ZRTSetCommonFlag(3), bad_argument);
    ASSERT_EQ(ZRTSetCommonFlag(stock_is_rebuilt), 0);
    // The session that set the flag may go on writing movements itself; the other one can neither
    // add nor delete any.
    EXPECT_EQ(ZRTPutRecordFromRecID(id("DBMV"), 0, RawRecord(DBMV::Stored::length)), 1);
    as(second);
    EXPECT_EQ(
        ZRTPutRecordFromRecID(id("DBMV"), 0, RawRecord(DBMV::Stored::length)), database::code::write_refused);
    EXPECT_EQ(ZRTDeleteRecordFromRecID(id("DBMV"), 1), database::code::write_refused);
    as(first);
    ignore(ZRTLogout(), "its flags go with it");
    as(second);
    // The refused attempt used up no number, so this movement gets 2.
    EXPECT_EQ(ZRTPutRecordFromRecID(id("DBMV"), 0, RawRecord(DBMV::Stored::length)), 2);
}

TEST_F(TwoSessions, what_a_company_shares_is_as_before_after_a_transaction_that_is_given_up)
{
    as(first);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "Rossi")), 1);
    Transaction transaction;
    RawRecord status(946);
    ASSERT_EQ(ZRTGetRecordFromRecID(id("SYST"), 1, status), 0);
    // The setting and the new customer code are both written inside the transaction, so the old
    // code is gone for the moment.
    store_little<std::int32_t>(status.data() + 804, 1);  // customers of its own
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, status), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBCF"), 1, customer("C00009", "Rossi")), 1);
    EXPECT_FALSE(ZRTKeyExists(id("DBCF"), 1, key_bytes("C00001")));
    ignore(ZRTLogout(), "its transaction goes with it");
    as(second);
    // Asked by the other session after the first has logged out: the customer must be found under
    // the old code again.
    EXPECT_TRUE(ZRTKeyExists(id("DBCF"), 1, key_bytes("C00001")));
}

TEST_F(TwoSessions, who_goes_to_another_company_is_never_told_the_counts_of_the_one_before)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 2, RawRecord(946)), 2);
    const auto ask_status = [] {
        ZRTHeader header;
        ZRTFillSimpleHeader(header, 0, request::status, 0);
        ZRTRequest* request = ZRTInitNewReq(header);
        const Result status = ZRTProcessReq(request);
        ZRTDestroyReq(request);
        return status;
    };
    as(second);
    // Gives the second session an answer for its present company, which it can still get while the
    // colleague's transaction is open.
    ASSERT_EQ(ask_status(), 0);
    as(first);
    const Transaction of_colleague;
    as(second);
    EXPECT_EQ(ask_status(), 0) << "as it was";
    // For company 2 this session has no earlier answer. It must be told that the archive is busy,
    // not be given the status of company 1.
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    EXPECT_EQ(ask_status(), database::code::archive_busy);
    // The transaction was begun as first and ends with this scope, so that session is made current
    // again.
    as(first);
}
