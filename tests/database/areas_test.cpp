// Companies and warehouses that share their cards have balances and stock of their own.
#include "company.h"

#include "database/sqlite.h"
#include "records/DBMG.h"

#include <sqlite3.h>

class Areas : public Company {
protected:
    static constexpr Code articles = id("DBMG");
    static constexpr Code customers = id("DBCF");
    static constexpr std::int32_t milan = 0x3130;
    static constexpr std::int32_t rome = 0x3230;
    // Offsets into the card where the part kept for each warehouse, or for each company, is
    // tested; the offsets 26, 32 and 42 used below lie in the shared part.
    static constexpr std::size_t stock = 1012;
    static constexpr std::size_t balance = 1464;

    static std::string at(const RawRecord& record, std::size_t place)
    {
        // c_str() cuts the text at its first zero byte, so a part that was never written compares
        // equal to "".
        return text_at(record, place, 4).c_str();
    }
};

TEST_F(Areas, each_warehouse_has_its_own_stock_of_a_shared_article)
{
    RawRecord article(DBMG::Stored::length);
    put_text(article, 26, "VITE", 16);
    put_text(article, stock, "here", 4);
    ASSERT_EQ(ZRTClientSetREF(milan), 0);
    // Number 0 asks for a new record, and the result is the number it was given.
    ASSERT_EQ(ZRTPutRecordFromRecID(articles, 0, article), 1);
    ASSERT_EQ(ZRTGetArchFromREFRecID(articles, 1, rome, article), 0);
    EXPECT_EQ(at(article, 26), "VITE");
    EXPECT_EQ(at(article, stock), "");
    // One write changes both sorts of field: the stock should reach Rome only, the name everyone.
    put_text(article, stock, "away", 4);
    put_text(article, 42, "Vite lunga", 40);
    ASSERT_EQ(ZRTPutArchFromREFRecID(articles, 1, rome, article), 1);

    // Names no warehouse, so the one set by ZRTClientSetREF counts, which is Milan.
    ASSERT_EQ(ZRTGetRecordFromRecID(articles, 1, article), 0);
    EXPECT_EQ(at(article, stock), "here");
    EXPECT_EQ(text_at(article, 42, 10), "Vite lunga") << "the rest is shared";
    std::int32_t found = 0;
    // Rome's stock has to come along whichever way the article is reached: by number before, by
    // key here, by a scan below.
    ASSERT_EQ(ZRTGetArchDataFromREFKey(articles, 1, key_bytes("VITE"), rome, article, &found), 0);
    EXPECT_EQ(found, 1);
    EXPECT_EQ(at(article, stock), "away");
    const Result scan = ZRTScanArchOpenREF(articles, 1, rome);
    ASSERT_EQ(ZRTScanArchNext(articles, scan, article), 0);
    EXPECT_EQ(at(article, stock), "away");

    ASSERT_EQ(ZRTDeleteRecordFromRecID(articles, 1), 0);
    // Opened anew after the deletion, so the last number given must have been kept in the file:
    // the next article gets 2 although no record is left.
    close();
    open();
    put_text(article, 26, "DADO", 16);
    ASSERT_EQ(ZRTPutRecordFromRecID(articles, 0, article), 2) << "a number is given once";
}

TEST_F(Areas, what_the_warehouses_of_an_earlier_file_shared_stays_in_each_of_them)
{
    RawRecord article(DBMG::Stored::length);
    put_text(article, stock, "here", 4);
    // The comparison serves as the record number: 0 for Milan, which makes the article, then 1 for
    // Rome, which writes into the same one.
    for (const std::int32_t warehouse : {milan, rome})
        ASSERT_EQ(ZRTPutArchFromREFRecID(articles, warehouse == rome, warehouse, article), 1);
    close();
    // Takes the file back to the layout of version 5, where the value 7 stands once in the shared
    // record and not in the areas. 4020 bytes kept, 4 for the number and 12 zeros make 4036 again,
    // so the length doesn't change. The connection is a temporary and is closed before open()
    // below.
    database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(),
        "UPDATE area SET data = substr(data, 1, 3008), sum = NULL;"
        "UPDATE record SET data = CAST(substr(data, 1, 4020) || x'07000000' || zeroblob(12) AS BLOB),"
        " sum = NULL WHERE length(data) = 4036;"
        "PRAGMA user_version = 5");
    open();
    ASSERT_EQ(ZRTGetArchFromREFRecID(articles, 1, milan, article), 0);
    // Milan's copy is changed to 5 so that Rome's 7 proves to be a copy of its own, not the same
    // bytes read twice.
    RecordRef<DBMG::Stored>(article).set(DBMG::opened_for_others[0], 5);
    ASSERT_EQ(ZRTPutArchFromREFRecID(articles, 1, milan, article), 1);
    ASSERT_EQ(ZRTGetArchFromREFRecID(articles, 1, rome, article), 0);
    EXPECT_EQ(RecordView<DBMG::Stored>(article)[DBMG::opened_for_others[0]], 7);
    EXPECT_EQ(at(article, stock), "here");
}

TEST_F(Areas, each_company_has_its_own_balance_of_a_shared_customer)
{
    RawRecord party = customer("C00001", "Rossi");
    put_text(party, balance, "one", 4);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, party), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    ASSERT_EQ(ZRTGetRecordFromRecID(customers, 1, party), 0);
    EXPECT_EQ(at(party, balance), "");
    put_text(party, balance, "two", 4);
    // Company 2 changes the shared name together with its own balance.
    put_text(party, 32, "Rossi & Figli", 40);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 1, party), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(1), 0);
    // Company 1 looks for the new name, by its beginning and in small letters: it sees the change
    // of company 2 but keeps its own balance.
    ASSERT_EQ(ZRTGetRecordFromKey(customers, 2, key_bytes("rossi & f"), party), 0);
    // put_text fills up with blanks, so three letters in a width of four come back with one behind
    // them.
    EXPECT_EQ(at(party, balance), "one ");
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    ASSERT_EQ(ZRTGetRecordFromKey(customers, 1, key_bytes("C00001"), party), 0);
    EXPECT_EQ(at(party, balance), "two ");
}

TEST_F(Areas, a_company_that_stops_sharing_takes_a_copy_along)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 2, RawRecord(946)), 2);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("CMMN"), 1, RawRecord(70)), 1);
    RawRecord party = customer("C00001", "Rossi");
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, party), 1);
    Buffer notes;
    ASSERT_GE(DDSStuff(notes, "note", 4), 0);
    ASSERT_EQ(ZRTWrite_Notes(customers, 1, key_bytes("C00001"), 1, 0, notes), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    put_text(party, balance, "two", 4);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 1, party), 1);

    RawRecord status(946);
    ASSERT_EQ(ZRTUpdateULXX(40, 0), 40);  // the last customer's code, while all count together
    // Fetches the present status before each change, so that only the 16-bit flag at byte 804
    // differs when it is written back.
    const auto share = [&](bool own) {
        ASSERT_EQ(ZRTUpdate_Local_Systatus(status), 0);
        store_little<std::int16_t>(status.data() + 804, own);
        ASSERT_EQ(ZRTWrite_Systatus(status), 0);
    };
    // Sharing is switched off explicitly first, so that the second call is a real change, and that
    // change makes the copy.
    share(false);
    share(true);
    // The company's own count goes on from the 40 it shared and doesn't start again.
    EXPECT_EQ(ZRTUpdateULXX(0, 0), 41);
    share(false);
    share(true);  // its own copy is there already
    // The second round must neither fail nor replace the copy: card, balance and notes are still
    // those of company 2.
    ASSERT_EQ(ZRTGetRecordFromKey(customers, 1, key_bytes("C00001"), party), 0);
    EXPECT_EQ(at(party, balance), "two ");
    ASSERT_GE(ZRTRead_Notes2(customers, key_bytes("C00001"), notes), 0);
    EXPECT_EQ(dds_text(notes), "note");
    // Removes the card in company 2 only; the check from company 1 shows that the two no longer
    // share it.
    ASSERT_EQ(ZRTDeleteRecordFromRecID(customers, 1), 0);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(1), 0);
    EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes("C00001"))) << "the others keep theirs";
}

TEST_F(Areas, a_shared_card_stays_while_any_company_refers_to_it)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 2, RawRecord(946)), 2);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Rossi")), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(2), 0);
    RawRecord order(1608);
    // The order refers to the customer by the code at byte 38, and it is stored while company 2 is
    // current.
    put_text(order, 38, "C00001", 6);
    ASSERT_EQ(ZRTPutRecordFromRecID(id("DBOR"), 0, order), 1);
    ASSERT_EQ(ZRTClientSetCurrentAzienda(1), 0);
    // Asked from company 1, under which no order was written: the one of company 2 has to count.
    EXPECT_EQ(ZRTAskDelete(customers, 1), 3);
    // The deletion reports success, yet the card must still be found by its key afterwards.
    ASSERT_EQ(ZRTDeleteArc(customers, 1), 0);
    EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes("C00001")));
}
