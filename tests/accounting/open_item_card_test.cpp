#include "common/errors-accounting.h"
#include "database/records.h"
#include "norvo/cards/rows.h"
#include "records/DBRP.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {

using DBPA::FM02::RPI1;
using DBPA::FM02::RPSC;
using rules::in_both;
using OpenItemCards = MarchBooks;

TEST_F(OpenItemCards, dated_instalments_close_up_and_go_with_a_copy)
{
    OpenCard card(archive(DBPA::code));
    card.start_new(DBPA::preset);
    CardLogic& item = *card.logic;
    item.set(DBPA::party, "C00001");
    item.set(DBPA::reason, "FV");
    item.set(DBPA::taxable, in_both(1220));
    for (const auto& [due, amount] : {std::pair<DayNumber, int> {on(1), 600}, {0, 7}, {on(2), 500}}) {
        Row& row = item.rows_of(RPSC).add();
        row.set(RPSC, due);
        row.set(RPI1, in_both(amount));
    }
    card.settle();
    EXPECT_EQ(item[DBPA::FM06::PASB].euro, 120);
    item.set(DBPA::terms, "BB30");
    EXPECT_EQ(item.typed(DBPA::terms), refusal::unsuitable_terms);
    item.clear(DBPA::terms);
    for (const char* document : {"90", "91"}) {
        item.set(DBPA::document, document);
        ASSERT_EQ(card.check(), 0);
        ASSERT_TRUE(card.save().ok());
        const auto stored = find_record(DBPA::by_document("C00001", "", document));
        EXPECT_EQ(stored[DBPA::instalments[1]][DBPA::Instalment::amount].euro, 500) << document;
        ASSERT_TRUE(card.show(stored.id).ok());
        card.start_copy();
    }
}

TEST_F(OpenItemCards, what_the_journal_made_stays_and_a_copy_is_free_of_it)
{
    const auto posted = find_record(database::item_key("F00004", "26214"));
    OpenCard card(archive(DBPA::code));
    ASSERT_TRUE(card.show(posted.id).ok());
    EXPECT_EQ(card.logic->may_delete(posted.id), refusal::linked_to_entry);
    card.start_copy();
    card.logic->set(DBPA::document, "215");
    ASSERT_EQ(card.check(), 0);
    ASSERT_TRUE(card.save().ok());
    const auto copy = find_record(database::item_key("F00004", "26215"));
    EXPECT_EQ(copy[DBPA::balance], posted[DBPA::balance]);
    EXPECT_EQ(card.logic->may_delete(copy.id), 0);
}

}
