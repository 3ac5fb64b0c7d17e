// A job writes a card while somebody has it open.
#include "card_fixture.h"

#include "database/protocol.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "records/DBEF.h"

namespace norvo {
namespace {

class BesideWindows : public Cards {
protected:
    BesideWindows()
        : Cards("emilia")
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
