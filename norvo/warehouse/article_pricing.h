// The prices on the card of a normal article: whichever is typed, those after it follow.
#pragma once

#include "records/DBMG.h"
#include "rules/article_prices.h"

#include <optional>
#include <string_view>

namespace norvo {

class CardLogic;
class Rules;

void pricing_rules(Rules& r);

// Once the next price has come, the card shows it as its price. The archive keeps the one before, too, for
// documents of earlier days.
class PriceOfToday {
public:
    void show(CardLogic& card);  // not to who may not change prices, nor in a card that isn't stored
    void take(RecordRef<DBMG::Stored> article);               // the same for who writes it without its card
    void keep_former(RecordRef<DBMG::Stored> article) const;  // unless another price was typed

private:
    std::optional<Record<DBMG::Stored>> former;  // the article as it is stored, while the card shows another
};

// Of a stored article: that price is made anew, and those after it. A mark-up that gives no price leaves all.
Result calc_all_prices_file(RecordRef<DBMG::Stored> article, rules::PricesFrom first);

// The catalogue price that is meant by one that was typed: some companies type them with VAT.
rules::LireEuro typed_catalogue_price(const rules::LireEuro& typed, std::string_view vat_code);

}
