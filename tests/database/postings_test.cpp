// What the database works out when a card is written.
#include "company.h"

#include "database/archive.h"
#include "kt4/base/date.h"
#include "records/DBAQ.h"
#include "records/DBEF.h"
#include "records/DBMC.h"
#include "records/DBOR.h"
#include "records/SYST.h"

// Sends order, bill and movement cards through the database and checks what changes elsewhere: the
// index entries of an order's rows, and the last dates held in the status record. The helpers take
// record lengths and the rows archive from the archive's own description, so a test needs only the
// code of the heads. Each test writes a new card first and then rewrites it as record 1, so the
// order of the calls matters.
class Postings : public Company {
protected:
    static RawRecord head_of(Code heads) { return RawRecord(database::find_archive(heads)->length); }
    static Code rows_of(Code heads) { return database::find_archive(heads)->rows; }
    static RawRecord row_of(Code heads) { return head_of(rows_of(heads)); }
};

TEST_F(Postings, the_rows_of_an_order_are_found_by_the_party_and_date_that_it_has_now)
{
    const struct {
        Code orders;
        std::size_t party;
        std::size_t date;
    } cases[] = {{id("DBOR"), 38, 36}, {id("DBAQ"), 36, 34}};
    for (const auto& c : cases) {
        SCOPED_TRACE(code_text(c.orders));
        const auto has_row
            = [&](std::string_view key) { return ZRTKeyExists(rows_of(c.orders), 4, key_bytes(key)); };
        RawRecord head = head_of(c.orders);
        put_text(head, c.party, "C00001", 6);
        // The two bytes are a little-endian day number: 0x9C41 is 40001. The key puts the party
        // before the date, although the date lies first in the head.
        put_text(head, c.date, "\x41\x9C", 2);
        ASSERT_EQ(send_card(c.orders, request::write_new, 0, head, {row_of(c.orders)}).first, 0);
        EXPECT_TRUE(has_row("C00001\x41\x9C"));
        put_text(head, c.party, "C00002", 6);
        ASSERT_EQ(send_card(c.orders, request::write_existing, 1, head, {row_of(c.orders)}).first, 0);
        EXPECT_FALSE(has_row("C00001"));
        EXPECT_TRUE(has_row("C00002\x41\x9C"));
    }
}

TEST_F(Postings, the_status_knows_the_last_day_of_orders_bills_and_centre_movements)
{
    const struct {
        Code archive;
        std::size_t date;
        TypedField<SYST::Stored, holds::Date> last;
    } cases[] = {{DBOR::code, DBOR::date.offset, SYST::last_customer_order_date},
        {DBAQ::code, DBAQ::date.offset, SYST::last_supplier_order_date},
        {DBMC::code, DBMC::date.offset, SYST::last_centre_movement_date},
        {DBEF::code, DBEF::document[1].offset + DBEF::Document::date.offset, SYST::last_bill_date}};
    // Record 1 must exist before the first card is sent; every case then shares it, each reading
    // its own field.
    ASSERT_EQ(ZRTPutRecordFromRecID(SYST::code, 1, Record<SYST::Stored>()), 1);
    for (const auto& c : cases) {
        SCOPED_TRACE(code_text(c.archive));
        const auto last_after = [&](int operation, DayNumber date) {
            RawRecord head = head_of(c.archive);
            store_little<DayNumber>(head.data() + c.date, date);
            // EXPECT rather than ASSERT, because a fatal assertion cannot be used in a lambda that
            // returns a value.
            EXPECT_EQ(
                send_card(c.archive, operation, operation == request::write_new ? 0 : 1, head, {}).first, 0);
            Record<SYST::Stored> status;
            EXPECT_GE(ZRTUpdate_Local_Systatus(status.bytes()), 0);
            return status[c.last];
        };
        EXPECT_EQ(last_after(request::write_new, 40000), 40000);
        EXPECT_EQ(last_after(request::write_existing, 40002), 40002) << "corrected";
        // This adds a second card, and the later date must stay: 40001 does not replace 40002.
        EXPECT_EQ(last_after(request::write_new, 40001), 40002) << "an earlier one, typed late";
    }
}
