// Whoever only looks at a card, or begins to change it and types nothing, leaves it without a question.
#include "database/archive.h"
#include "tests/firm/all_kinds.h"

namespace norvo {

// Opens the cards of tables with rows, first to look at and then to change, and fails when one
// counts as changed though nothing was typed. The fixture adds to the inherited firm a delivery
// tied to an order's row, cards_of lists what to open, and changes_by_itself walks the rows. At
// its end the test names the tables that must have been reached, so that it can't pass by skipping
// them.
class LookedAt : public FirmOfAllKinds {
protected:
    LookedAt()  // with a delivery of an order's last row, too
    {
        Document note = draft("DT", 13, bar, {{"ZUC", 5}});
        note.rows[0].set(DBRI::order, 1).set(DBRI::order_row, 2);
        saved(note);
    }

    static std::vector<std::int32_t> cards_of(const database::Archive& table)
    {
        std::vector<std::int32_t> cards;
        std::vector<std::byte> record(table.length);
        database::Walk walk(table.code, 1);
        // A card number of zero ends the walk.
        while (const std::int32_t card = walk.next(record))
            cards.push_back(card);
        return cards;
    }

    // The caret goes into each row.
    static bool changes_by_itself(OpenCard& card)
    {
        card.settle();
        Rows& rows = card.logic->rows();
        for (const Row& row : rows) {
            rows.go_to(row);
            card.settle();
        }
        return card.changed_outside_form();
    }
};

TEST_F(LookedAt, no_card_with_rows_counts_as_changed)
{
    std::set<std::string> seen;
    for (const database::Archive& table : database::archives()) {
        const archinfo* const known = table.rows ? getnamedarchinfo(table.code) : nullptr;
        if (!known)
            continue;
        OpenCard card(*known);
        for (const std::int32_t number : cards_of(table)) {
            const std::string name = code_text(table.code) + ' ' + std::to_string(number);
            ASSERT_EQ(card.show(number), 0) << name;
            // Whether the form has rows is known once a card is shown; without them the whole
            // table is left, and doesn't get into seen.
            if (!card.forms().rows())
                break;
            EXPECT_FALSE(changes_by_itself(card)) << name;
            ASSERT_EQ(card.edit(), 0) << name;
            EXPECT_FALSE(changes_by_itself(card)) << name << ", to be changed";
            seen.insert(code_text(table.code));
        }
    }
    for (const char* code : {"DBDF", "DBOR", "DBAQ", "DBOF", "DBMV", "DBPN", "DBCE"})
        EXPECT_TRUE(seen.contains(code)) << code;
}

}
