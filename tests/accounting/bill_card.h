// A bill's card without its window, and its buttons.
#pragma once

#include "kt4/base/date.h"
#include "norvo/cards/open_card.h"
#include "norvo/session/unattended.h"
#include "records/DBEF.h"

#include <gtest/gtest.h>

namespace norvo {

// press hands these numbers to the command as they are, so the order counts: unpaid is 2, neither
// is 3.
enum Button { paid = 1, unpaid, neither };

// Is itself the holder that the card's logic calls back, in place of a window.
class BillCard final : public CardHolder {
public:
    explicit BillCard(const archinfo& bills)
        : card(bills)
    {
        // The logic now points at this object, which must therefore stay where it is as long as
        // the card is in use.
        card.logic->holder = this;
        desk.decides = [](std::string_view) { return true; };
    }
    // `type` changes the card first, which is saved with the mark.
    void press(std::int32_t bill, Button button, const std::function<void(CardLogic&)>& type = {})
    {
        ASSERT_TRUE(card.show(bill).ok());
        if (type) {
            ASSERT_TRUE(edit());
            type(*card.logic);
        }
        card.logic->command(id("xbut"), button);
        card.leave();
    }
    // A copy that falls due later. Answers its number.
    std::int32_t renew(std::int32_t bill)
    {
        // EXPECT and not ASSERT, since gtest's ASSERT macros need a function that returns void.
        EXPECT_TRUE(card.show(bill).ok());
        card.start_copy();
        card.logic->set(DBEF::due, static_cast<DayNumber>((*card.logic)[DBEF::due] + 90));
        EXPECT_EQ(card.check([](std::int32_t) { return true; }), 0);
        return card.save().code;
    }

    bool arch_modified() const override { return false; }
    bool edit() override { return card.state() == CardState::editing || card.edit().ok(); }
    bool save_and_stay() override
    {
        // A failed check ends the chain before anything is saved. Showing the same number
        // afterwards loads the stored card again.
        return card.check([](std::int32_t) { return true; }) == 0 && card.save().ok()
            && card.show(card.id()).ok();
    }
    void show_again() override { }
    void choose_type(int) override { }
    void go_to(FieldId, int) override { }

    Unattended desk;
    OpenCard card;
};

}
