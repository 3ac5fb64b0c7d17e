// A job writes a card while somebody has it open.
#include "card_fixture.h"

#include "database/protocol.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "norvo/cards/rows.h"
#include "records/DBAC.h"
#include "records/DBEF.h"
#include "records/DBRQ.h"

namespace norvo {
namespace {

class BesideWindows : public Cards {
protected:
    BesideWindows()
        : Cards("counter")
    {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, "C00001").set(DBEF::due, DayNumber {46000}).set(DBEF::kind, DBEF::bank_receipt);
        number = add_card(bill);
        EXPECT_GT(number, 0);
    }

    // Does it as another user of the same archive, who stays there with the locks that he took.
    template <class Work> static void as_a_colleague(const Work& work)
    {
        const std::int32_t own = database::client_session();
        ASSERT_GT(ZRTInternalLogin(0), 0);
        ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
        work();
        database::use_client_session(own);
    }

    Result mark() const
    {
        return change_card<DBEF::Stored>(number, [](auto& bill) { return bill.set(DBEF::in_list), 0; });
    }
    Record<DBEF::Stored> stored() const { return find_record(DBEF::by_number(number)); }

    std::int32_t number = 0;
};

TEST_F(BesideWindows, what_a_job_changes_stays_when_the_open_card_is_saved)
{
    const std::function<void()> jobs[] = {
        [&] { EXPECT_EQ(mark(), number); },
        [&] { as_a_colleague([&] { EXPECT_EQ(mark(), number); }); },
        [&] {  // it only looks at the card after somebody else wrote it
            EXPECT_EQ(store_record(stored().set(DBEF::in_list), number), number);
            WholeCard<DBEF::Stored, DBEF::Stored> read;
            EXPECT_EQ(read_card(number, read), 0);
        },
    };
    for (const auto& job : jobs) {
        EXPECT_EQ(store_record(stored().set(DBEF::in_list, false), number), number);
        Sheet bill(archive(DBEF::code));
        ASSERT_EQ(bill.card.show(number), 0);
        ASSERT_EQ(bill.card.edit(), 0);
        EXPECT_EQ(bill.type(DBEF::traceability, "CIG 1"), 0);
        job();
        EXPECT_EQ(bill.card.check(), 0);
        EXPECT_EQ(bill.card.save(), number);
        EXPECT_TRUE(stored()[DBEF::in_list]);
        EXPECT_EQ(stored()[DBEF::traceability], "CIG 1");
        EXPECT_EQ(store_record(stored().set(DBEF::traceability, ""), number), number);
    }
}

TEST_F(BesideWindows, rows_of_a_job_come_into_the_open_card_but_for_those_that_were_typed_into)
{
    using Agreement = WholeCard<DBAC::Stored, DBRQ::Stored>;
    const auto add = [](Agreement& to, const char* article, int quantity) {
        to.rows.emplace_back().set(DBRQ::article, article).set(DBRQ::quantity, quantity);
    };
    Agreement agreement;
    agreement.head.set(DBAC::ACCD, "A1").set(DBAC::ACDE, "Accordo");
    add(agreement, "MAC", 1);
    add(agreement, "TAZ", 2);
    add(agreement, "ZUC", 3);
    const std::int32_t stored = add_card(agreement);
    ASSERT_GT(stored, 0);
    Sheet sheet(archive(DBAC::code));
    ASSERT_EQ(sheet.card.show(stored), 0);
    ASSERT_EQ(sheet.card.edit(), 0);
    Rows& rows = sheet.fields().rows();
    rows.remove(rows[1]);
    rows[2].set(DBRQ::quantity, 30);
    EXPECT_EQ(rows[2].typed(DBRQ::quantity), 0);

    const auto job = [&](Agreement& now) {
        now.rows[1].set(DBRQ::quantity, 20);
        now.rows[2].set(DBRQ::quantity, 300);
        add(now, "POSA", 4);
        return 0;
    };
    EXPECT_EQ((change_card<DBAC::Stored, DBRQ::Stored>(stored, job)), stored);
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(sheet.card.save(), stored);
    std::string kept;
    for (const auto& row : scan(DBRQ::by_head(stored)))
        kept += row[DBRQ::article] + " " + row[DBRQ::quantity].at(0).text() + ", ";
    EXPECT_EQ(kept, "TAZ 20, ZUC 30, POSA 4, ");
}

TEST_F(BesideWindows, a_card_that_a_colleague_holds_is_changed_all_the_same)
{
    as_a_colleague([&] { EXPECT_EQ(ZRTLock(DBEF::code, number), 0); });
    EXPECT_EQ(mark(), number);
    EXPECT_TRUE(stored()[DBEF::in_list]);
}

TEST_F(BesideWindows, a_change_that_is_given_up_leaves_the_card_as_it_was)
{
    const auto gives_up = [](auto& bill) { return bill.set(DBEF::in_list), database::code::cancelled; };
    EXPECT_EQ(change_card<DBEF::Stored>(number, gives_up), database::code::cancelled);
    EXPECT_FALSE(stored()[DBEF::in_list]);
    EXPECT_EQ(change_card<DBEF::Stored>(number + 1, gives_up), database::code::key_not_found);
}

}
}
