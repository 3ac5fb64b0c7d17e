// What is typed may be goods that the program knows: ordered, in a delivery note that waits for its invoice,
// or at the customer's on trial. One window asks which they are, before anything follows from them.
#pragma once

#include "norvo/cards/card.h"

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace norvo {

struct GoodsSource {
    std::string name;                    // "Ordinata"
    std::string goods;                   // "MAC (ordine 1 del 31/03/2026)"
    std::function<std::int32_t()> take;  // makes the typed goods those; 0, or why the card can't be saved
};

// The first one is marked, and Return takes it. Answers what its `take` does, or that the person goes back to
// the card.
std::int32_t choose_goods(std::span<const GoodsSource> sources);

// What the person has said in a save that was refused for something else: the next try goes by it, and tells
// nothing twice.
class GivenAnswers {
public:
    void start_try() { last = std::exchange(now, {}); }
    void forget() { last = now = {}; }
    // As choose_goods. With other `goods` on the card it is another question.
    std::int32_t choose(std::span<const GoodsSource> sources, const std::string& goods);
    void tell(const std::string& text);
    // What `ask` answers to a question about this order.
    bool agrees(std::int32_t order, const std::string& question, const std::function<bool()>& ask);

private:
    struct Try {
        std::map<std::string, std::size_t> chosen;  // by the question
        std::set<std::string> told;
        std::multimap<std::pair<std::int32_t, std::string>, bool> agreed;  // two of its rows may be alike
    };
    Try last, now;
};

// For a `take` that can't be done on this card: tells what to do instead.
std::int32_t back_to_card(std::string_view advice);
// Where `take` has delivered orders: 0, or why they gave nothing, at the field that names an order.
std::int32_t answer_of_orders(CardLogic& card, FieldId order, std::int32_t refused);

}
