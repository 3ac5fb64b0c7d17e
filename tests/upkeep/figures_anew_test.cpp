/*
 * Adds amounts straight to the totals on account cards, with no journal entry behind them, and has
 * take_back_doubled_totals decide what to undo. The first amounts are a second copy of the posted
 * entry and must vanish. The second set agrees with that entry on one account alone and must stay
 * whole. Both halves compare the text of debit less credit over the same four accounts.
 */
#include "norvo/upkeep/figures_anew.h"

#include "records/DBPN.h"
#include "records/DBSK.h"
#include "tests/upkeep/by_hand.h"

namespace norvo {

namespace {

class FiguresAnew : public ByHand {
protected:
    FiguresAnew()
        : ByHand("centred")
    {
    }

    // As if the card had brought it.
    static void bring(const char* account, const Dec& debit, const Dec& credit)
    {
        auto card = find_record(DBSK::by_code(account));
        card[DBSK::totals[0]].add(DBSK::Totals::debit, debit).add(DBSK::Totals::credit, credit);
        ASSERT_GE(store_record(card), 0);
    }
    static std::string totals()
    {
        std::string all;
        for (const char* const account : {"14.01.001", "30.01.001", "31.02.005", "12.01.001"}) {
            const auto card = find_record(DBSK::by_code(account));
            const auto of_year = card[DBSK::totals[0]];
            all += (of_year[DBSK::Totals::debit] - of_year[DBSK::Totals::credit]).text() + ' ';
        }
        return all;
    }
};

}

TEST_F(FiguresAnew, take_back_only_balances_that_the_entries_explain)
{
    JournalEntry entry = new_entry(DBPN::general, "GIRO", march(15));
    entry.rows = {{"31.02.005", "14.01.001", {}, 70, 70, {}}, {"30.01.001", "14.01.001", {}, 100, 100, {}}};
    ASSERT_GT(write_entry(entry), 0);
    const std::string posted = totals();

    bring("14.01.001", {}, 170);
    bring("30.01.001", 100, {});
    bring("31.02.005", 70, {});
    ASSERT_NE(totals(), posted);
    ASSERT_EQ(take_back_doubled_totals(DBPN::code), 0);
    EXPECT_EQ(totals(), posted);

    // A firm's openings, one of which happens to be what has moved.
    bring("14.01.001", {}, 900);
    // 100 is just what the entry debited here, but 900 against its 170 and 800 on an account that
    // it didn't touch don't fit, so the match on one account takes nothing back.
    bring("30.01.001", 100, {});
    bring("12.01.001", 800, {});
    const std::string opened = totals();
    ASSERT_EQ(take_back_doubled_totals(DBPN::code), 0);
    EXPECT_EQ(totals(), opened);
}

}
