// An article's price in the one list that the company has chosen for the cards of articles.
#pragma once

#include "kt4/base/error.h"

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
    void load();        // when a card is shown or begun
    void open_lisat();  // chooses another list; a price that was typed for the old one is dropped
    Result write();     // in the card's save

private:
    void upd_listinos_in_fmg(std::int32_t list);  // shows the price in this list

    CardLogic& card;
    std::string currency;  // of the list as it is shown; what is typed is in it
    bool is_typed = false;
};

}
