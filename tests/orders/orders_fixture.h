// Orders as their cards write them, without a window.
#pragma once

#include "norvo/cards/rows.h"
#include "norvo/orders/order_confirmation.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

// Drives order cards the way a user does and hands tests the stored result. A sheet starts a new
// card, types date and party, adds rows and saves; the order fixture then changes the record,
// recalculates it, confirms it and reads it back. One template serves sales and purchases, with
// the differences taken from `Side`.
inline constexpr std::string_view wholesaler = "F00004";

template <class Side> class OrderSheet : public Sheet {
public:
    explicit OrderSheet(std::string_view party)
        : Sheet(*getnamedarchinfo(Side::Head::code))
    {
        card.start_new();
        EXPECT_EQ(choose(Side::fields.head.date, march(9)), 0);
        EXPECT_EQ(type(Side::fields.head.party, party), 0);
    }

    Row& order(std::string_view article, const Dec& quantity, const Dec& price = {})
    {
        Row& row = fields().rows().add();
        EXPECT_EQ(enter(row, Side::article, article), 0);
        EXPECT_EQ(enter(row, Side::ordered, rules::RowQuantity(quantity)), 0);
        // Zero types no price, so the one the card proposes stands; sales orders rely on this.
        if (price.sign() != 0) {
            EXPECT_EQ(enter(row, Side::fields.row.price, euro(price)), 0);
        }
        return row;
    }
    OrderOf<Side> save()
    {
        EXPECT_EQ(card.check(), 0);
        OrderOf<Side> stored;
        EXPECT_GE(read_card(card.save(), stored), 0);
        return stored;
    }
};

class Orders : public Sales {
protected:
    explicit Orders(const std::string& seed = "counter")
        : Sales(seed)
    {
    }

    // Of the ninth of March, and bought at 90, unless `change` says otherwise.
    template <class Side>
    static OrderOf<Side> confirmed_order(
        std::string_view party, const std::vector<Sold>& goods,
        const std::function<void(OrderOf<Side>&)>& change = [](auto&) {})
    {
        OrderSheet<Side> sheet(party);
        for (const Sold& sold : goods)
            sheet.order(sold.article, sold.quantity, Side::purchases ? 90 : 0)
                .set(Side::fields.row.discount, sold.discount);
        OrderOf<Side> order = sheet.save();
        // The change goes past the card's checks, so the totals are recalculated before the record
        // is put back and confirmed.
        change(order);
        OrderTrade<Side> trade(order);
        aggiorna_sip_dopo_dfsc(trade);
        EXPECT_GT(put_card(order), 0);
        EXPECT_EQ(confirm_order<Side>(order.number()), 0);
        EXPECT_GE(read_card(order.number(), order), 0);
        return order;
    }

    // So many of the 50 TAZ in the seed's order.
    static void deliver(const Dec& cups)
    {
        Document note = draft("DT", 10, bar, {{"TAZ", cups}});
        // Ties the note to row 1 of the order with internal number 1.
        note.rows[0].set(DBRI::order, 1).set(DBRI::order_row, 1);
        saved(note);
    }
};

}
