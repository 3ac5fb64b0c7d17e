// What a card takes of orders, while colleagues may take the same: who saves second is asked.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/card.h"
#include "norvo/cards/rows.h"
#include "rules/evasion.h"

#include <map>
#include <utility>

namespace norvo {

class TakenOrders {
public:
    // The pieces that are taken of each row, by its order, as movements name it, and its place there.
    using Place = std::pair<std::int32_t, std::int32_t>;
    using Parts = std::map<Place, rules::Dec>;

    // What a card's row counts among them. Rows that others have removed from an order share one place, and
    // none of them makes up for another.
    static rules::Dec part_at(std::int32_t order_row, const rules::Dec& pieces)
    {
        return order_row == 0 ? pieces.absolute() : pieces;
    }

    void start() { *this = {}; }      // another card is shown
    void follow(const Parts& taken);  // from now on, but for those that it follows already

    // Others have inserted or removed rows in the orders: what the card has taken of them names them as they
    // stand now. Rows that are stored already are changed there.
    template <class Of>
    void follow_moved_rows(
        Rows& rows, const TypedField<Of, std::int32_t>& order, const TypedField<Of, std::int32_t>& order_row)
    {
        const std::map<Place, std::int32_t> moved = find_moved_rows();
        for (Row& row : rows)
            if (const auto now = moved.find({row[order], row[order_row]});
                now != moved.end() && row.stored_number() == 0)
                row.set(order_row, now->second);
    }

    // A stored row that is being changed keeps what was typed, but names its order's row as the archive does
    // `now`. What was `known` of the stored rows is so from then on.
    template <class Of>
    static void follow_stored_rows(Rows& rows, std::vector<Record<Of>>& known, std::vector<Record<Of>> now,
        const TypedField<Of, std::int32_t>& order, const TypedField<Of, std::int32_t>& order_row)
    {
        for (Row& row : rows) {
            const auto place = static_cast<std::size_t>(row.stored_number());
            if (place == 0 || place > std::min(known.size(), now.size()))
                continue;
            const Record<Of>&before = known[place - 1], &stored = now[place - 1];
            if (row[order] != 0 && row[order] == stored[order] && row[order_row] == before[order_row]
                && !std::ranges::equal(rows.stored(row), before.bytes()))
                row.set(order_row, stored[order_row]);
        }
        known = std::move(now);
    }

    // True when others have left less than the card takes beyond what is stored of it. After
    // follow_moved_rows(), which reads the orders.
    bool are_short(const Parts& unsaved);
    // Whoever corrects an order's price hears of no card that is still being typed: this one asks, once.
    // Empty, or the question. After are_short().
    std::string question_about_prices() { return std::exchange(price_question, {}); }
    // By article, what the card takes beyond what its orders had left. Of those that it follows.
    std::map<std::string, rules::Dec> taken_beyond(const Parts& unsaved) const;
    // For the save itself: whether all is as are_short() has seen it.
    Result are_as_seen() const;

    struct Ordered {  // by a row
        std::string article;
        rules::Dec open;
        rules::LireEuro price;

        bool operator==(const Ordered&) const = default;
    };

private:
    std::map<Place, std::int32_t> find_moved_rows();  // and follows them; to 0 if they are gone

    struct Open {
        rules::Dec when_taken;
        Ordered seen;
    };
    std::map<Place, Open> open;
    std::string price_question;
    struct SeenOrder {
        std::vector<rules::RowTraits> rows;
        std::vector<Ordered> ordered;  // by each of them
    };
    template <class Orders> static SeenOrder read(std::int32_t order);
    static SeenOrder read_order(std::int32_t reference);

    std::map<std::int32_t, SeenOrder> orders;  // as they were last read
};

}
