// An article's price in the one list that the company has chosen for the cards of articles.
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <map>
#include <string>

namespace norvo {

class CardLogic;
class Rules;

class ArticleListPrice {
public:
    explicit ArticleListPrice(CardLogic& card)
        : card(card)
    {
    }

    void add_rules(Rules& r);
    void load();        // when a card is shown or begun: a copy has the prices of its original
    void open_lisat();  // chooses another list; what was typed for the old one stays
    Result write();     // in the card's save
    bool is_typed(std::int32_t list) const { return typed.contains(list); }
    // The lists where a copy has its original's typed price, though it costs something else: a sentence with
    // a blank before it, or nothing.
    std::string left_behind() const;

private:
    struct Typed {
        std::string currency;
        rules::LireEuro price;
        bool is_of_original = false;
    };

    void upd_listinos_in_fmg(std::int32_t list);  // shows the price in this list
    Result write(std::int32_t number, const Typed& typed);

    void take_prices_of(std::int32_t article);

    CardLogic& card;
    std::int32_t shown = 0;               // the article that a copy is made of
    rules::LireEuro of_original;          // its sale price
    std::string currency;                 // of the list as it is shown; what is typed is in it
    std::map<std::int32_t, Typed> typed;  // by list
};

}
